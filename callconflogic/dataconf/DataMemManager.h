#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "qvo/capi/data_records.h"

/// A member of the data conference.
struct DataMemberInfo {
    uint32_t dataUserId = 0;  ///< the member's number in the data conference
    uint32_t deviceType = 0;  ///< in the data conference's numbers: see ConvertDeviceType
    uint32_t capability = 0;
    std::string name;  ///< as the data conference tells it: a long name is cut, or empty
    std::string number;
    bool isSelf = false;
    bool isRemoteController = false;  ///< controls the shared screen

    /// The member's userId in the rest of the library. 0 while the conference does not list this participant.
    uint32_t GetUserId() const;
    /// With the name from the list of participants, if the conference lists this one.
    tagQvoDataMemberInfo ToRecord() const;
};

/// The members of one data conference. Logic thread only.
class DataMemManager {
public:
    void AddMember(DataMemberInfo member);
    void RemoveMember(uint32_t dataUserId);
    /// Null when there is no such member. Valid until the members change.
    const DataMemberInfo* FindMember(uint32_t dataUserId) const;
    uint32_t GetMemberCount() const { return static_cast<uint32_t>(m_members.size()); }
    /// `count` is the size of `members`, and then the number of entries.
    void GetMemList(tagQvoDataMemberInfo* members, uint32_t* count) const;

    void SetRemoteController(uint32_t dataUserId, bool isRemoteController);
    /// Renames the member with this number and, unless it is 0, this type of device. If there are several, it
    /// is the one with the old name. Returns null if there is no such member, or if it is not clear which one
    /// is meant.
    const DataMemberInfo* UpdateName(const std::string& number, uint32_t deviceType, const std::string& name,
                                     std::string_view oldName);

    /// 0 for a device that the data conference does not know.
    static constexpr uint32_t ConvertDeviceType(int32_t clientDeviceType) {
        return clientDeviceType == 0 ? 1 : clientDeviceType == 1 ? 3 : clientDeviceType == 2 ? 4 : 0;
    }

private:
    std::map<uint32_t, DataMemberInfo> m_members;
};
