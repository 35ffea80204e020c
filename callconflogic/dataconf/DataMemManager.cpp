#include "dataconf/DataMemManager.h"

#include <algorithm>
#include <string_view>

#include "people/ParticipantUserHelper.h"
#include "people/SortedContainer.h"
#include "util/Copy.h"

namespace {

constexpr uint32_t kCanBeControlled = 1 << 26;

/// A participant in one of the conference's lists. The name is valid until the lists change.
struct Listed {
    uint32_t userId = 0;
    std::string_view name;
};

/// Names of more than 63 bytes are cut between two characters, or left out.
bool IsCut(std::string_view name) {
    constexpr size_t kShortestCutName = 60;
    return name.empty() || name.size() >= kShortestCutName;
}

bool IsNameOf(const DataMemberInfo& member, std::string_view name) {
    return IsCut(member.name) ? !name.empty() && IsCut(name) && name.starts_with(member.name)
                              : name == member.name;
}

constexpr int kNameMatches = 3;
constexpr int kSure = 4;

/// How sure it is that the participant is this member. The name tells more than the kind of device. 0 for
/// another number, an earlier connection, and the user's other computer.
template <class Participant>
int MatchOf(const DataMemberInfo& member, const Participant& participant) {
    const bool isOther = participant.state != 0 || (participant.isSelf != 0) != member.isSelf;
    if (isOther || member.number != participant.number) return 0;
    const uint32_t deviceType = DataMemManager::ConvertDeviceType(participant.clientDeviceType);
    const bool isDevice = deviceType == 0 || deviceType == member.deviceType;
    return 1 + isDevice + 2 * IsNameOf(member, participant.name);
}

/// Several participants may have the number of their company. So the best match is taken. The name may not
/// match, because the data conference tells the name that the participant joined with. If it matches none of
/// several participants, none is taken: the user could allow the wrong one to control the screen.
Listed FindParticipant(const DataMemberInfo& member) {
    if (member.dataUserId == 0) return {};
    Listed best;
    int bestMatch = member.number.empty() ? kSure - 1 : 0;
    bool isOneOfSeveral = false;
    const auto isFound = [&](const auto* participant) {
        const int match = participant ? MatchOf(member, *participant) : 0;
        isOneOfSeveral |= match != 0 && best.userId != 0 && participant->userId != best.userId;
        if (match > bestMatch) {
            bestMatch = match;
            best = {participant->userId, participant->name};
        }
        return bestMatch == kSure;
    };
    const MemberLists& lists = MemberLists::Get();
    const std::vector<uint32_t> userIds = ParticipantUserHelper::GetInstance().BuildIdLists(member.number);
    for (const uint32_t userId : userIds) {
        if (isFound(lists.all.Find(userId)) || isFound(lists.audience.Find(userId))) return best;
    }
    // Only few members need a search through a list that may be long.
    if (member.number.empty() ? !IsCut(member.name) : userIds.empty()) return {};
    if (!std::ranges::any_of(lists.all.InOrderA(), isFound))
        (void)std::ranges::any_of(lists.audience.InOrder(), isFound);
    return isOneOfSeveral && bestMatch < kNameMatches ? Listed{} : best;
}

}  // namespace

uint32_t DataMemberInfo::GetUserId() const {
    return FindParticipant(*this).userId;
}

tagQvoDataMemberInfo DataMemberInfo::ToRecord() const {
    tagQvoDataMemberInfo record{};
    COPY_FIELDS(record, *this, dataUserId, name, number, isSelf, isRemoteController);
    const Listed participant = FindParticipant(*this);
    record.userId = participant.userId;
    if (participant.userId != 0) CopyText(record.name, participant.name);
    record.clientDeviceType = deviceType;
    record.isRemoteControlUnsupported = (capability & kCanBeControlled) == 0;
    return record;
}

void DataMemManager::AddMember(DataMemberInfo member) {
    if (member.isSelf) {  // only one member is the user
        for (auto& [otherId, other] : m_members) other.isSelf = false;
    }
    const uint32_t dataUserId = member.dataUserId;
    m_members[dataUserId] = std::move(member);
}

void DataMemManager::RemoveMember(uint32_t dataUserId) {
    m_members.erase(dataUserId);
}

const DataMemberInfo* DataMemManager::FindMember(uint32_t dataUserId) const {
    const auto found = m_members.find(dataUserId);
    return found == m_members.end() ? nullptr : &found->second;
}

void DataMemManager::GetMemList(tagQvoDataMemberInfo* members, uint32_t* count) const {
    const uint32_t capacity = *count;
    *count = 0;
    for (const auto& [dataUserId, member] : m_members) {
        if (*count == capacity) return;
        members[(*count)++] = member.ToRecord();
    }
}

void DataMemManager::SetRemoteController(uint32_t dataUserId, bool isRemoteController) {
    const auto found = m_members.find(dataUserId);
    if (found != m_members.end()) found->second.isRemoteController = isRemoteController;
}

const DataMemberInfo* DataMemManager::UpdateName(const std::string& number, uint32_t deviceType,
                                                 const std::string& name, std::string_view oldName) {
    const auto isMatch = [&](const auto& entry) {
        const DataMemberInfo& member = entry.second;
        return member.number == number && (deviceType == 0 || member.deviceType == deviceType);
    };
    auto found = std::ranges::find_if(m_members, isMatch);
    if (std::ranges::count_if(m_members, isMatch) > 1) {
        const auto hasOldName = [&](const auto& entry) {
            return isMatch(entry) && IsNameOf(entry.second, oldName);
        };
        if (std::ranges::count_if(m_members, hasOldName) > 1) return nullptr;
        found = std::ranges::find_if(m_members, hasOldName);
    }
    if (found == m_members.end()) return nullptr;
    // The data conference may not list the renamed participant yet, but another one with the same number.
    const std::string_view owner = FindParticipant(found->second).name;
    if (!IsNameOf(found->second, oldName) && owner != oldName && owner != name) return nullptr;
    found->second.name = name;
    return &found->second;
}
