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

/// Whether the participant may be this member. An entry of an earlier connection, or of the user's other
/// computer, does not count.
template <class Participant>
bool MayBe(const DataMemberInfo& member, const Participant& participant) {
    const uint32_t deviceType = DataMemManager::ConvertDeviceType(participant.clientDeviceType);
    return participant.state == 0 && (participant.isSelf != 0) == member.isSelf &&
           (deviceType == 0 || deviceType == member.deviceType) && member.number == participant.number;
}

/// Compares the member with one participant, if there is one with this userId.
bool IsMember(const DataMemberInfo& member, uint32_t userId, Listed& found) {
    const auto compare = [&](const auto* participant) {
        if (!participant || !MayBe(member, *participant) || !IsNameOf(member, participant->name))
            return false;
        found = {participant->userId, participant->name};
        return true;
    };
    const MemberLists& lists = MemberLists::Get();
    return compare(lists.all.Find(userId)) || compare(lists.audience.Find(userId));
}

/// Several participants may have the number of their company. So the name decides between them. A single
/// participant with the number is the member under any name, because the data conference tells the name that
/// the participant joined with.
Listed FindParticipant(const DataMemberInfo& member) {
    if (member.dataUserId == 0) return {};
    Listed found;
    const std::vector<uint32_t> userIds = ParticipantUserHelper::GetInstance().BuildIdLists(member.number);
    for (const uint32_t userId : userIds) {
        if (IsMember(member, userId, found)) return found;
    }
    // Only few members need a search through a list that may be long.
    if (member.number.empty() ? !IsCut(member.name) : userIds.empty()) return {};
    size_t count = 0;
    const auto search = [&](const auto& participants) {
        for (const auto* participant : participants) {
            if (!MayBe(member, *participant)) continue;
            found = {participant->userId, participant->name};
            if (IsNameOf(member, participant->name)) return true;
            ++count;
        }
        return false;
    };
    const MemberLists& lists = MemberLists::Get();
    if (search(lists.all.InOrderA()) || search(lists.audience.InOrder())) return found;
    return count == 1 && !member.number.empty() ? found : Listed();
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
                                                 const std::string& name) {
    const auto isMatch = [&](const auto& entry) {
        const DataMemberInfo& member = entry.second;
        return member.number == number && (deviceType == 0 || member.deviceType == deviceType);
    };
    const auto found = std::ranges::find_if(m_members, isMatch);
    if (found == m_members.end()) return nullptr;
    // Several guests without a number, or participants with the number of their company, cannot be told
    // apart.
    if (std::ranges::count_if(m_members, isMatch) > 1) return nullptr;
    found->second.name = name;
    return &found->second;
}
