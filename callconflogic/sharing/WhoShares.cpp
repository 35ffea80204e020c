/*
 * Keeps one current sharer in MemberLists, fed from two sides that both end in KeepSharer.
 * DealShareState takes a single report of the engine and also updates the member's records and
 * tells the application. ShareChanges follows a whole list: construct it before the first Follow,
 * because HasAny compares the sharer's id noted then with the one that remains.
 */
#include "sharing/WhoShares.h"

#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/ParticipantUserHelper.h"
#include "people/SortedContainer.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"

namespace {

/// Remembers who began to share last. `member` is null for a participant who is in none of the lists.
void KeepSharer(const std::string& participantId, bool isSharing, const tagQvoMemberInfo* member) {
    SharingParticipant& sharer = MemberLists::Get().sharer;
    // An empty id would equal that of a cleared sharer and be taken for a known one.
    if (participantId.empty()) return;
    const bool isKnownSharer = sharer.participantId == participantId;
    // Nothing changes if the known sharer goes on, or if another participant does not share.
    if (isKnownSharer == isSharing) return;
    // Only the known sharer can clear the record. If B begins while A shares, B replaces A, and
    // A's later end is ignored.
    if (isKnownSharer) {
        sharer = {};
        return;
    }
    sharer.participantId = participantId;
    sharer.isSharing = 1;
    sharer.isSelf = member && member->isSelf;
    sharer.hasRequestAnnotationCapability = member && member->hasRequestAnnotationCapability;
    LOG(Info) << "m_stShareingPart.hasRequesiAnnoCapability = " << sharer.hasRequestAnnotationCapability
              << ", m_stShareingPart.share = " << sharer.isSharing
              << ", m_stShareingPart.participantId = " << sharer.participantId;
}

}  // namespace

void DealShareState(uint32_t userId, bool isSharing, bool notify) {
    MemberLists& lists = MemberLists::Get();
    SortMemberMap::Ptr member = lists.video.Share(userId);
    if (!member) member = lists.audio.Share(userId);
    if (member && member->isSharing != static_cast<uint32_t>(isSharing)) {
        // The change goes into a copy, so whoever still holds the old pointer keeps an unchanged
        // record.
        const auto changed = std::make_shared<tagQvoMemberInfo>(*member);
        changed->isSharing = isSharing;
        member = changed;
        for (SortMemberMap* list : {&lists.video, &lists.audio, &lists.realAudio, &lists.handsUp}) {
            // A list that lacks the user is skipped, so a share report puts nobody into it.
            if (list->IsExistMem(userId)) list->Add(member);
        }
        if (lists.all.IsExistMem(userId)) CallbackToQvosdkHelper::NotifyAttendeeListChanged({member});
    }
    // Shares end with the conference. The application has been told of that end already.
    const bool isConfOver = CallbackToQvosdkHelper::GetJoinStatus() == QVOSDK::JOIN_STATUS_NONE;
    if (member && notify && !isConfOver) {
        CallbackToQvosdkHelper::OnAttendeeListChanged(true);
        if (ConfInfoRecord* conf = CurrentConf()) {
            SelfInfo& self = conf->m_selfInfo;
            LOG(Info) << "pConf->GetConfDetail().m_selfInfo.isShare = " << self.isSharing
                      << ", share = " << isSharing << ", selfUserId: " << self.userId
                      << ", sharedId: " << userId;
            if (self.userId == userId) {
                self.isSharing = isSharing;
                CallbackToQvosdkHelper::OnSelfStateInfoChanged(*conf);
            }
        }
    }
    // Runs even if the member is unknown or the application is not told; the sharer is then kept
    // without the member's details.
    KeepSharer(ParticipantUserHelper::GetInstance().GetPidByUserId(userId), isSharing, member.get());
}

ShareChanges::ShareChanges() : m_previousSharer(MemberLists::Get().sharer.participantId) {}

bool ShareChanges::HasAny() const {
    return m_hasChanged || MemberLists::Get().sharer.participantId != m_previousSharer;
}

void ShareChanges::Follow(const tagQvoMemberInfo& member) {
    // Comes before the check for the user, whose own share HasAny notices by the changed id alone.
    KeepSharer(member.participantId, member.isSharing != 0, &member);
    if (member.isSelf) return;
    if (m_previousSharer == member.participantId) {
        m_hasChanged |= !member.isSharing;
    } else if (member.isSharing) {
        m_isAnotherSharing = true;
        m_hasChanged = true;
    }
}
