#include "people/ParticipantUserHelper.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <type_traits>

#include "people/SortedContainer.h"
#include "qvo_utils/public_util.h"
#include "util/Log.h"

namespace {

constexpr int32_t kUnregistered = 99;  // kind of device of a participant without an account
constexpr int32_t kLastDeviceType = 11;

std::string KeyOf(const std::string& number, int32_t clientDeviceType) {
    return number + '_' + std::to_string(clientDeviceType);
}

/// The key of a number, and those of the participant's account and name with this number. Several
/// participants may use the number of their company.
template <class Record>
std::vector<std::string> KeysOf(const Record& participant) {
    std::vector<std::string> keys{KeyOf(participant.number, participant.clientDeviceType)};
    for (const char* identity : {participant.accountId, participant.name}) {
        if (*identity) keys.push_back(keys[0] + '\n' + identity);
    }
    return keys;
}

/// Whether the conference has made up this id, which then does not identify a participant.
bool IsMadeUp(const char* pid) {
    return strstr(pid, "inner") != nullptr;
}

bool IsSelf(const tagQvoWaitingInfo&) {
    return false;
}
template <class Record>
bool IsSelf(const Record& participant) {
    return participant.isSelf != 0;
}

/// Whether a new connection may be a rejoin of this participant. If the name is only the number, it proves
/// nothing, because callers may share a number. The connection of this client is never matched with another
/// one of the same account: that may be a connection of another computer, or an old one that the servers
/// still list.
template <class Record>
bool MayBeRejoin(const Record& participant, const Record& other) {
    return strcmp(participant.name, other.name) == 0 && strcmp(participant.name, participant.number) != 0 &&
           strcmp(participant.accountId, other.accountId) == 0 && IsSelf(participant) == IsSelf(other);
}

bool IsConnected(const tagQvoMemberInfo& member) {
    constexpr uint32_t kRemoved = 3;
    return member.state == 0 && member.removeState != kRemoved;
}

/// Also true for a participant of an earlier conference, but not for one who is being called.
bool HasLeft(uint32_t userId) {
    constexpr int32_t kLeft = 3;
    const MemberLists& lists = MemberLists::Get();
    const tagQvoMemberInfo* absent = lists.offline.Find(userId);
    const bool isCalled = absent && absent->state < kLeft;
    return !isCalled && !lists.video.Find(userId) && !lists.audio.Find(userId) &&
           !lists.audience.Find(userId) && !lists.waiting.Find(userId);
}

/// Notes an assumed rejoin if `earlier`, the record listed under this userId, is another connection: both may
/// still be there.
template <class Record>
void NoteRejoin(AssumedRejoins<Record>& rejoins, std::shared_ptr<const Record> earlier,
                const Record& connected) {
    if (!earlier || IsSelf(connected) || strcmp(earlier->participantId, connected.participantId) == 0) return;
    if (!IsMadeUp(earlier->participantId) && !IsMadeUp(connected.participantId))
        rejoins.Begin(std::move(earlier));
}

/// If this connection was the earlier one of an assumed rejoin, it is listed by itself from now on. It may
/// have moved from the audience to the attendees.
template <class Record>
void ForgetRejoin(AssumedRejoins<Record>& rejoins, uint32_t userId, const char* pid) {
    const auto earlier = rejoins.Find(userId);
    if (earlier && strcmp(earlier->participantId, pid) == 0) rejoins.Take(userId);
}

template <class Map, class Key>
typename Map::mapped_type Lookup(const Map& map, const Key& key) {
    const auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type{} : found->second;
}

/// -1 for a kind that conference control does not have.
int32_t FromDataConf(int32_t deviceType) {
    switch (deviceType) {
        case 0:
        case 2:
        case 5:
        case 6:
        case 7:
        case 10:
        case 11:
            return 11;
        case 1:
            return 0;
        case 3:
            return 1;
        case 4:
            return 2;
        case 12:
            return 7;
        default:
            return -1;
    }
}

}  // namespace

ParticipantUserHelper& ParticipantUserHelper::GetInstance() {
    static auto& instance = *new ParticipantUserHelper;
    return instance;
}

// ---- Giving userIds. Without a number, only the participant id identifies a participant ----

uint32_t ParticipantUserHelper::GenerateUserId(const tagQvoMemberInfo& member) {
    const uint32_t known = FindByPid(member.participantId);
    MemberLists& lists = MemberLists::Get();
    const tagQvoMemberInfo* listed = lists.all.Find(known);
    const bool isSameNumber = listed && listed->clientDeviceType == member.clientDeviceType &&
                              strcmp(listed->number, member.number) == 0;
    const bool isNew = IsConnected(member) && !(listed && IsConnected(*listed));
    uint32_t userId = isSameNumber ? known : FindByNumber(member, isNew);
    if (userId == 0) userId = known;
    if (known != userId) lists.Delete(known);  // the participant was listed with this userId before
    if (isNew) {
        const SortMemberMap::Ptr earlier = lists.video.Share(userId);
        NoteRejoin(lists.rejoins, earlier ? earlier : lists.audio.Share(userId), member);
    }
    if (userId == 0 && !*member.number && member.clientDeviceType == kUnregistered) {
        LOG(Info) << "unregistered user, need new ID";
    }
    return StoreAllIds(userId, member);
}

uint32_t ParticipantUserHelper::GenerateAudienceUserId(const tagQvoAudienceInfo& member) {
    uint32_t userId = FindByPid(member.participantId);
    if (userId == 0) {
        userId = FindByNumber(member, member.mode == 0);
        MemberLists& lists = MemberLists::Get();
        if (member.mode == 0) NoteRejoin(lists.audienceRejoins, lists.audience.Share(userId), member);
    }
    return StoreAllIds(userId, member);
}

/// In the waiting room each connection is listed from the start, because a host lets in or removes one
/// connection at a time.
uint32_t ParticipantUserHelper::GenerateWaitingUserId(const tagQvoWaitingInfo& member) {
    uint32_t userId = FindByPid(member.participantId);
    if (userId == 0) userId = FindByNumber(member, false);
    return Meet(userId, member);
}

uint32_t ParticipantUserHelper::AssignUserId(uint32_t userId, const tagQvoMemberInfo& member) {
    return StoreAllIds(userId, member);
}
uint32_t ParticipantUserHelper::AssignUserId(uint32_t userId, const tagQvoAudienceInfo& member) {
    return StoreAllIds(userId, member);
}

/// Also 0 if the userId belongs to another participant id by now.
uint32_t ParticipantUserHelper::FindByPid(const char* pid) const {
    const uint32_t userId = Lookup(m_userIdsByPid, pid);
    const auto participant = m_people.find(userId);
    return participant != m_people.end() && participant->second.pid == pid ? userId : 0;
}

uint32_t ParticipantUserHelper::FindRejoined(const char* pid) const {
    const uint32_t userId = Lookup(m_userIdsByPid, pid);
    const auto participant = m_people.find(userId);
    return participant == m_people.end() || participant->second.pid == pid || IsMadeUp(pid) ? 0 : userId;
}

template <class Record>
uint32_t ParticipantUserHelper::FindByNumber(const Record& record, bool isHere) const {
    uint32_t userId = 0;
    if (*record.number) {
        const std::vector<std::string> keys = KeysOf(record);
        const OfNumber ofNumber = Lookup(m_userIdsByNumber, keys[0]);
        if (IsSelf(record)) userId = ofNumber.bySelf[true];
        for (size_t i = 1; i < keys.size() && userId == 0; ++i) {
            const OfNumber known = Lookup(m_userIdsByNumber, keys[i]);
            const uint32_t matchingUserId = known.bySelf[IsSelf(record)];
            userId = matchingUserId ? matchingUserId : known.latest;
        }
        // A host may have called this participant by another name.
        if (userId == 0 && !HasLeft(ofNumber.latest)) userId = ofNumber.latest;
    }
    const MemberLists& lists = MemberLists::Get();
    // If two connections share the userId already, a third one is not taken for a rejoin.
    const bool isAlreadyShared = lists.rejoins.Find(userId) || lists.audienceRejoins.Find(userId);
    const auto isOtherConnection = [&]<class Person>(const Person* participant) {
        if (!participant || strcmp(participant->participantId, record.participantId) == 0) return false;
        if constexpr (std::is_same_v<Person, Record>) {
            if (isHere && !isAlreadyShared && MayBeRejoin(*participant, record)) return false;
        }
        return !IsMadeUp(record.participantId) && !IsMadeUp(participant->participantId);
    };
    const bool isTaken =
        isOtherConnection(lists.video.Find(userId)) || isOtherConnection(lists.audio.Find(userId)) ||
        isOtherConnection(lists.audience.Find(userId)) || isOtherConnection(lists.waiting.Find(userId));
    return isTaken ? 0 : userId;
}

template <class Record>
uint32_t ParticipantUserHelper::Meet(uint32_t userId, const Record& record) {
    if (userId == 0) {
        if (m_lastUserId == std::numeric_limits<uint32_t>::max()) {
            LOG(Error) << " this is bigger than int max";
            m_lastUserId = 0;
        }
        userId = ++m_lastUserId;
        LOG_FREQUENT(Info) << "need new userid:" << userId << ", memInfo.clientDeviceType;"
                           << record.clientDeviceType << ", memInfo.number: "
                           << commonutil::PublicUtil::FilterSensitiveWord(record.number);
    }
    MemberLists& lists = MemberLists::Get();
    const uint32_t before = Lookup(m_userIdsByPid, record.participantId);
    ForgetRejoin(lists.rejoins, before, record.participantId);
    ForgetRejoin(lists.audienceRejoins, before, record.participantId);
    Person& participant = m_people[userId];
    if (*record.participantId) m_userIdsByPid[participant.pid = ParticipantId(record.participantId)] = userId;
    return userId;
}

template <class Record>
uint32_t ParticipantUserHelper::StoreAllIds(uint32_t userId, const Record& record) {
    userId = Meet(userId, record);
    if (*record.rtcUserId)
        m_userIdsByRtcUserId[m_people[userId].rtcUserId = EngineId(record.rtcUserId)] = userId;
    if (*record.number) {
        m_userIdsByNumber.erase(KeyOf(record.number, kUnregistered));  // this number has an account after all
        for (const std::string& key : KeysOf(record)) {
            OfNumber& known = m_userIdsByNumber[key];
            known.latest = known.bySelf[IsSelf(record)] = userId;
        }
    }
    return userId;
}

void ParticipantUserHelper::ForgetUnlisted() {
    constexpr size_t kKeysOfEach = 3;
    if (std::max(m_people.size(), m_userIdsByNumber.size() / kKeysOfEach) < m_forgetLimit) return;
    const MemberLists& lists = MemberLists::Get();
    const auto isUnlisted = [&lists](uint32_t userId) {
        return !lists.all.Find(userId) && !lists.video.Find(userId) && !lists.audio.Find(userId) &&
               !lists.offline.Find(userId) && !lists.audience.Find(userId) && !lists.waiting.Find(userId);
    };
    std::erase_if(m_people, [&](const auto& entry) { return isUnlisted(entry.first); });
    const auto forgetIn = [&](auto& userIds) {
        std::erase_if(userIds, [&](const auto& entry) { return isUnlisted(entry.second); });
    };
    forgetIn(m_userIdsByPid);
    forgetIn(m_userIdsByRtcUserId);
    std::erase_if(m_userIdsByNumber, [&](const auto& entry) { return isUnlisted(entry.second.latest); });
    forgetIn(m_userIdsByUserNo);
    m_forgetLimit = 2 * std::max<size_t>(m_people.size(), 1000);
}

// ---- Lookups ----

ParticipantId ParticipantUserHelper::GetPidByUserId(uint32_t userId) const {
    const auto participant = m_people.find(userId);
    if (participant != m_people.end()) return participant->second.pid;
    LOG(Error) << "userId not find pid,userId:" << userId;
    return {};
}

EngineId ParticipantUserHelper::GetRtcUserIdByUserId(uint32_t userId) const {
    const auto participant = m_people.find(userId);
    if (participant != m_people.end()) return participant->second.rtcUserId;
    LOG(Error) << "userId not find pid,userId:" << userId;
    return {};
}

uint32_t ParticipantUserHelper::GetUserIdByPid(const ParticipantId& pid, bool isLogged) const {
    const uint32_t userId = Lookup(m_userIdsByPid, pid);
    if (userId == 0 && isLogged) LOG(Error) << "pid not find userId,pid:" << pid;
    return userId;
}

uint32_t ParticipantUserHelper::GetUserIdByRtcUserId(const EngineId& rtcUserId) const {
    const uint32_t userId = Lookup(m_userIdsByRtcUserId, rtcUserId);
    if (userId == 0) LOG(Error) << "userId not find userid, rtc userid:" << rtcUserId;
    return userId;
}

uint32_t ParticipantUserHelper::GetUserIdByUserNo(uint64_t userNo) const {
    const uint32_t userId = Lookup(m_userIdsByUserNo, userNo);
    if (userId == 0) LOG(Error) << "userNo not find userid, userNo:" << userNo;
    return userId;
}

void ParticipantUserHelper::SetUserIdByUserNo(uint64_t userNo, uint32_t userId) {
    if (userNo != 0 && userId != 0) m_userIdsByUserNo[userNo] = userId;
}

uint32_t ParticipantUserHelper::FindUserIdByNumberAndType(const std::string& number,
                                                          int32_t clientDeviceType) const {
    return number.empty() ? 0 : Lookup(m_userIdsByNumber, KeyOf(number, clientDeviceType)).latest;
}

uint32_t ParticipantUserHelper::GetUserIdByNumberAndType(const std::string& number,
                                                         int32_t dataDeviceType) const {
    const int32_t clientDeviceType = FromDataConf(dataDeviceType);
    return clientDeviceType < 0 ? 0 : FindUserIdByNumberAndType(number, clientDeviceType);
}

std::vector<uint32_t> ParticipantUserHelper::BuildIdLists(const std::string& number) const {
    std::vector<uint32_t> userIds;
    for (int32_t type = 0; type <= kLastDeviceType; ++type) {
        if (const uint32_t userId = FindUserIdByNumberAndType(number, type)) userIds.push_back(userId);
    }
    if (const uint32_t userId = FindUserIdByNumberAndType(number, kUnregistered)) userIds.push_back(userId);
    return userIds;
}

void ParticipantUserHelper::Clear() {
    m_people.clear();
    m_userIdsByPid.clear();
    m_userIdsByRtcUserId.clear();
    m_userIdsByUserNo.clear();
}
