#include "dataconf/DataMemManager.h"

#include <algorithm>
#include <map>

#include "confctrl/ConfMemberManager.h"
#include "confctrl/ParticipantUserHelper.h"
#include "util/Copy.h"

namespace {

constexpr uint32_t kEverybody = 0xFFFFFFFD;
constexpr uint32_t kCanBeControlled = 1 << 26;

std::map<uint32_t, DataMemberInfo>& Members() {
    static auto& members = *new std::map<uint32_t, DataMemberInfo>;
    return members;
}

DataMemberInfo* Find(uint32_t dataUserId) {
    const auto found = Members().find(dataUserId);
    return found == Members().end() ? nullptr : &found->second;
}

}  // namespace

uint32_t DataMemberInfo::GetUserId() const {
    const auto& people = ParticipantUserHelper::GetInstance();
    if (const uint32_t userId = people.GetUserIdByNumberAndType(number, deviceType)) return userId;
    const std::vector<uint32_t> onAnyDevice = people.BuildIdLists(number);
    return onAnyDevice.empty() ? 0 : onAnyDevice.front();
}

tagQvoDataMemberInfo DataMemberInfo::ToRecord() const {
    tagQvoDataMemberInfo record{};
    COPY_FIELDS(record, *this, dataUserId, name, number, isSelf, isRemoteController);
    record.userId = GetUserId();
    record.clientDeviceType = deviceType;
    record.isRemoteControlUnsupported = (capability & kCanBeControlled) == 0;
    return record;
}

void DataMemManager::AddMember(DataMemberInfo member) {
    tagQvoMemberInfo listed{};
    if (ConfMemberManager::GetMemberByNumAndDataDevcieType(member.number, member.deviceType, &listed)) {
        member.name = copying::TextOf(listed.name);
    }
    const uint32_t dataUserId = member.dataUserId;
    Members()[dataUserId] = std::move(member);
}

void DataMemManager::RemoveMember(uint32_t dataUserId) {
    Members().erase(dataUserId);
}

void DataMemManager::ClearMembers() {
    Members().clear();
}

const DataMemberInfo* DataMemManager::FindMember(uint32_t dataUserId) {
    return Find(dataUserId);
}

bool DataMemManager::IsMember(uint32_t dataUserId) {
    return dataUserId == kEverybody || Find(dataUserId);
}

uint32_t DataMemManager::GetMemberCount() {
    return static_cast<uint32_t>(Members().size());
}

void DataMemManager::GetMemList(tagQvoDataMemberInfo* members, uint32_t* count) {
    const uint32_t room = *count;
    *count = 0;
    for (const auto& [dataUserId, member] : Members()) {
        if (*count == room) return;
        members[(*count)++] = member.ToRecord();
    }
}

void DataMemManager::SetRemoteController(uint32_t dataUserId, bool isRemoteController) {
    if (DataMemberInfo* member = Find(dataUserId)) member->isRemoteController = isRemoteController;
}

const DataMemberInfo* DataMemManager::UpdateName(const std::string& number, uint32_t deviceType,
                                                 const std::string& name) {
    const auto found = std::ranges::find_if(Members(), [&](const auto& entry) {
        const DataMemberInfo& member = entry.second;
        return member.number == number && (deviceType == 0 || member.deviceType == deviceType);
    });
    if (found == Members().end()) return nullptr;
    found->second.name = name;
    return &found->second;
}
