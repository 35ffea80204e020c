#include "dataconf/DataMemManager.h"

#include <algorithm>

#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "util/Copy.h"

namespace {

constexpr uint32_t kCanBeControlled = 1 << 26;

}  // namespace

uint32_t DataMemberInfo::GetUserId() const {
    const auto& people = ParticipantUserHelper::GetInstance();
    if (const uint32_t userId = people.GetUserIdByNumberAndType(number, deviceType)) return userId;
    const std::vector<uint32_t> userIds = people.BuildIdLists(number);
    return userIds.empty() ? 0 : userIds.front();
}

tagQvoDataMemberInfo DataMemberInfo::ToRecord() const {
    tagQvoDataMemberInfo record{};
    COPY_FIELDS(record, *this, dataUserId, name, number, isSelf, isRemoteController);
    record.userId = GetUserId();
    record.clientDeviceType = deviceType;
    record.isRemoteControlUnsupported = (capability & kCanBeControlled) == 0;
    return record;
}

/// The library reports only the name that the member had when joining. If the list of participants has a
/// newer one, that is used.
void DataMemManager::AddMember(DataMemberInfo member) {
    RemoveMember(member.dataUserId);
    const bool isNumberInUse = m_numbers.contains(member.number);
    const uint32_t userId = isNumberInUse ? ParticipantUserHelper::GetInstance().GetUserIdByNumberAndType(
                                                member.number, member.deviceType)
                                          : member.GetUserId();
    tagQvoMemberInfo participant{};
    // An entry of an earlier connection, or of the user's other computer, does not count.
    const bool isListed = GetMemberOrAudienceInfo(userId, &participant) && participant.state == 0;
    if (isListed && (participant.isSelf != 0) == member.isSelf) {
        const uint32_t deviceType = ConvertDeviceType(participant.clientDeviceType);
        if (deviceType == 0 || deviceType == member.deviceType)
            member.name = copying::TextOf(participant.name);
    }
    if (member.isSelf) {  // only one member is the user
        for (auto& [otherId, other] : m_members) other.isSelf = false;
    }
    m_numbers.insert(member.number);
    const uint32_t dataUserId = member.dataUserId;
    m_members[dataUserId] = std::move(member);
}

void DataMemManager::RemoveMember(uint32_t dataUserId) {
    const auto found = m_members.find(dataUserId);
    if (found == m_members.end()) return;
    m_numbers.erase(m_numbers.find(found->second.number));
    m_members.erase(found);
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
    // Several guests without a number cannot be told apart.
    if (number.empty() && std::ranges::count_if(m_members, isMatch) > 1) return nullptr;
    found->second.name = name;
    return &found->second;
}
