/*
 * Answers questions about participants by looking them up in the lists of MemberLists, which
 * nothing here changes. A lookup by userId tries the participants first, including those who have
 * left, and some functions then try the audience. While a rejoin is unclear, the video id and the
 * camera state both come from the earlier connection if only its camera is open, so CameraIdOf and
 * GetMemberOrAudienceInfo agree.
 */
#include "people/People.h"

#include <algorithm>
#include <charconv>

#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/DeviceDetails.h"
#include "people/MemberRecords.h"
#include "people/ParticipantUserHelper.h"
#include "people/SortedContainer.h"
#include "qvo/sdk/share_records.h"

/// Also finds a participant who has left.
static const tagQvoMemberInfo* FindMember(uint32_t userId) {
    const MemberLists& lists = MemberLists::Get();
    // The offline list comes last, so the record of a departed participant is used only if neither
    // list of connected ones has the userId.
    for (const SortMemberMap* list : {&lists.video, &lists.audio, &lists.offline}) {
        if (const tagQvoMemberInfo* member = list->Find(userId)) return member;
    }
    return nullptr;
}

/// The earlier of two connections that still have a common entry in the list, if only its camera is open.
/// Otherwise null.
static SortMemberMap::Ptr FindEarlierWithCamera(uint32_t userId) {
    constexpr uint32_t kOpen = 1;
    const SortMemberMap::Ptr earlier = MemberLists::Get().rejoins.Find(userId);
    if (!earlier || earlier->cameraState != kOpen) return nullptr;
    const tagQvoMemberInfo* listed = FindMember(userId);
    // With the earlier camera at 1 and the listed one at 0, the earlier connection wins. If both
    // are at 1, or no list has the userId, the result is null and callers use the listed
    // connection.
    return listed && listed->cameraState != kOpen ? earlier : nullptr;
}

EngineId CameraIdOf(uint32_t userId) {
    if (userId == 0) return {};  // this window shows the speaker
    // ParticipantUserHelper holds a single media id for each userId, so the id of the earlier
    // connection has to come from that connection's own record.
    if (const SortMemberMap::Ptr earlier = FindEarlierWithCamera(userId)) return EngineId(earlier->rtcUserId);
    return ParticipantUserHelper::GetInstance().GetRtcUserIdByUserId(userId);
}

bool IsCameraSeen(const tagQvoAudienceInfo& listener) {
    if (listener.isSelf) return GetDevices().m_camDetail.IsSeen();
    const ConfInfoRecord* conf = CurrentConf();
    return conf && conf->arrivedStreams.contains(listener.userId);
}

bool GetMemberOrAudienceInfo(uint32_t userId, tagQvoMemberInfo* member) {
    if (const tagQvoMemberInfo* found = FindMember(userId)) {
        *member = *found;
        // Only the camera state is replaced. The ids in the record stay those of the listed
        // connection, so the video has to be requested with CameraIdOf.
        if (const SortMemberMap::Ptr earlier = FindEarlierWithCamera(userId))
            member->cameraState = earlier->cameraState;
        return true;
    }
    const tagQvoAudienceInfo* audience = MemberLists::Get().audience.Find(userId);
    if (!audience) return false;
    CopyAudienceToParticipant(*member, *audience);
    member->cameraState = IsCameraSeen(*audience);
    return true;
}

bool GetWaitingMemberInfo(uint32_t userId, tagQvoWaitingInfo* member) {
    const tagQvoWaitingInfo* found = MemberLists::Get().waiting.Find(userId);
    if (found) *member = *found;
    return found != nullptr;
}

tagQvoMemberInfo CopyMemberInfo() {
    const MemberLists& lists = MemberLists::Get();
    for (const SortMemberMap* list : {&lists.video, &lists.audio}) {
        for (const tagQvoMemberInfo* member : list->InOrderA()) {
            if (!member->isSelf && (list == &lists.audio || member->state == 0)) return *member;
        }
    }
    return {};
}

std::string GetMemberNameByUserId(uint32_t userId) {
    // A participant who has left still has a name here. The waiting room is not searched, so its
    // userIds give an empty text.
    if (const tagQvoMemberInfo* member = FindMember(userId)) return member->name;
    const tagQvoAudienceInfo* audience = MemberLists::Get().audience.Find(userId);
    return audience ? audience->name : "";
}

std::vector<const tagQvoMemberInfo*> GetMembersInConf() {
    const SortMemberMap::Order& audio = MemberLists::Get().audio.InOrderA();
    SortMemberMap::Order members = MemberLists::Get().video.InOrderA();
    members.insert(members.end(), audio.begin(), audio.end());
    return members;
}

const SharingParticipant& GetSharingParticipantParam() {
    return MemberLists::Get().sharer;
}

bool IsShareOfOtherShown(uint32_t boardSharer) {
    const ConfInfoRecord* conf = CurrentConf();
    // When several shares may run side by side, a new one ends no other, so the answer is no.
    if (!conf || conf->confStatus.multiShareType == QVOSDK::MULTI_SHARE_MULTIPLE) return false;
    return std::ranges::any_of(GetMembersInConf(), [&](const tagQvoMemberInfo* member) {
        if (!member->isSharing || member->isSelf || member->userId == boardSharer) return false;
        // After a break, the servers may still list the user's earlier connection.
        const SelfInfo& self = conf->m_selfInfo;
        // Number and name must both match to count as the user. Somebody with the same number but
        // another name is another participant.
        return std::string_view(member->number) != self.number || std::string_view(member->name) != self.name;
    });
}

void ParseIndexListToFlags(std::string_view text, std::bitset<1024>& flags) {
    while (!text.empty()) {
        const std::string_view item = text.substr(0, text.find(','));
        // The 1 is for the comma, which the last item lacks. "7,23" loses two characters and
        // leaves "23"; then min(3, 2) removes the rest and the loop ends.
        text.remove_prefix(std::min(item.size() + 1, text.size()));
        size_t index = 0;
        // from_chars does not skip spaces itself. For an empty or blank item the search returns
        // npos, and the limit turns that into an empty range, which from_chars rejects.
        const char* begin = item.data() + std::min(item.find_first_not_of(' '), item.size());
        const auto [end, error] = std::from_chars(begin, item.data() + item.size(), index);
        // Items without a number and numbers from 1024 on are ignored. Flags that were already set
        // stay set.
        if (error == std::errc() && index < flags.size()) flags.set(index);
    }
}
