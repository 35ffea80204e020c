#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "qvo/capi/data_records.h"

/// A member of the data conference.
struct DataMemberInfo {
    uint32_t dataUserId = 0;  ///< as the data conference numbers its members
    uint32_t deviceType = 0;  ///< as the data conference numbers devices: see ConvertDeviceType
    uint32_t capability = 0;
    std::string name;
    std::string number;
    bool isSelf = false;
    bool isRemoteController = false;  ///< controls the shared screen

    /// The member's userId everywhere else; 0 while the conference does not list such a participant.
    uint32_t GetUserId() const;
    tagQvoDataMemberInfo ToRecord() const;
};

/// Who is in one data conference. Logic thread only.
class DataMemManager {
public:
    /// Also replaces a member. Whoever the conference lists goes by the name that he has there.
    void AddMember(DataMemberInfo member);
    void RemoveMember(uint32_t dataUserId);
    /// Null when there is no such member. Valid until the members change.
    const DataMemberInfo* FindMember(uint32_t dataUserId) const;
    uint32_t GetMemberCount() const { return static_cast<uint32_t>(m_members.size()); }
    /// `count` is the room in `members`, and then how many were filled in.
    void GetMemList(tagQvoDataMemberInfo* members, uint32_t* count) const;

    void SetRemoteController(uint32_t dataUserId, bool isRemoteController);
    /// Renames the member with this number and, unless it is 0, this type of device. Null when there is none,
    /// or nobody knows which.
    const DataMemberInfo* UpdateName(const std::string& number, uint32_t deviceType, const std::string& name);

    /// 0 for a device that the data conference does not know.
    static constexpr uint32_t ConvertDeviceType(int32_t clientDeviceType) {
        return clientDeviceType == 0 ? 1 : clientDeviceType == 1 ? 3 : clientDeviceType == 2 ? 4 : 0;
    }

private:
    std::map<uint32_t, DataMemberInfo> m_members;
    std::multiset<std::string> m_numbers;  ///< theirs: nobody looks through all of a large conference
};
