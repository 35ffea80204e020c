#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "oko_commonlib/person_ids.h"
#include "qvo/capi/member_records.h"

/// Names people. Each has a userId here, a participant id (pid) at the conference server, a number and a kind
/// of device that outlive the conference, and an id in the media engine. This knows which belong together: 0
/// or empty for whoever it has not met. Logic thread only.
class ParticipantUserHelper {
public:
    static ParticipantUserHelper& GetInstance();

    // The userId of somebody whom the server reports. Who leaves and comes back has the same one. While the
    // server has not said that the earlier connection has ended, MemberLists has it among the assumed
    // rejoins.
    uint32_t GenerateUserId(const tagQvoMemberInfo& member);
    uint32_t GenerateAudienceUserId(const tagQvoAudienceInfo& member);
    uint32_t GenerateWaitingUserId(const tagQvoWaitingInfo& member);

    /// Two connections have turned out to share a userId. This gives one of them the userId back, or for 0 a
    /// new one, which it returns.
    uint32_t GiveUserId(uint32_t userId, const tagQvoMemberInfo& member);
    uint32_t GiveUserId(uint32_t userId, const tagQvoAudienceInfo& member);

    /// Whose participant id this was until he came back under another one: that it has gone says nothing of
    /// him. 0 for nobody.
    uint32_t FindWhoCameBack(const char* pid) const;

    ParticipantId GetPidByUserId(uint32_t userId) const;
    EngineId GetRtcUserIdByUserId(uint32_t userId) const;
    uint32_t GetUserIdByPid(const ParticipantId& pid, bool isLogged = true) const;
    uint32_t GetUserIdByRtcUserId(const EngineId& rtcUserId) const;
    /// By the number that the data conference and shares give people.
    uint32_t GetUserIdByUserNo(uint64_t userNo) const;
    void SetUserIdByUserNo(uint64_t userNo, uint32_t userId);

    uint32_t FindUserIdByNumberAndType(const std::string& number, int32_t clientDeviceType) const;
    /// The same for a kind of device as the data conference numbers them.
    uint32_t GetUserIdByNumberAndType(const std::string& number, int32_t dataDeviceType) const;
    /// With whatever device somebody has come.
    std::vector<uint32_t> BuildIdLists(const std::string& number) const;

    /// Now and then forgets all who are in no list, so that strangers who come and go do not add up. Not
    /// while a whole list comes in: those who are still to come would be other people afterwards.
    void ForgetStrangers();
    /// After a conference: keeps the userIds of numbers, as everything else means nothing in the next one.
    void Clear();

private:
    struct Person {
        ParticipantId pid;
        EngineId rtcUserId;
    };
    /// The user may be there with another computer, too, which keeps a userId of its own.
    struct OfNumber {
        uint32_t latest = 0;
        uint32_t bySelf[2] = {};  ///< another's, and the user's here
    };
    uint32_t FindByPid(const char* pid) const;
    /// The userId of a participant who rejoins, also when the server has not said that the earlier connection
    /// has ended. 0 if another participant with this number is connected. `isHere` is for a new connection.
    template <class Record>
    uint32_t FindByNumber(const Record& record, bool isHere) const;
    /// Takes note of somebody's participant id, which is all that tells apart those who wait; userId 0 stands
    /// for one not met before.
    template <class Record>
    uint32_t Meet(uint32_t userId, const Record& record);
    /// The same with all his names.
    template <class Record>
    uint32_t MeetInConf(uint32_t userId, const Record& record);

    uint32_t m_lastUserId = 0;
    size_t m_enough = 2000;  ///< people known when it is time to forget some
    std::unordered_map<uint32_t, Person> m_people;
    std::unordered_map<std::string, uint32_t> m_userIdsByPid;
    std::unordered_map<std::string, uint32_t> m_userIdsByRtcUserId;
    std::unordered_map<std::string, OfNumber> m_userIdsByNumber;  ///< "number_clientDeviceType"
    std::unordered_map<uint64_t, uint32_t> m_userIdsByUserNo;
};
