#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "oko_commonlib/person_ids.h"
#include "qvo/capi/member_records.h"

/// Gives each participant a userId, and knows the participant's other ids: the participant id (pid) of the
/// conference servers, the id in the media engine, and the number with the kind of device, which stay the
/// same in the next conference. The result for an unknown participant is 0 or an empty text. Logic thread
/// only.
class ParticipantUserHelper {
public:
    static ParticipantUserHelper& GetInstance();

    // Return the userId of a participant whom the server reports. A participant who rejoins keeps the userId.
    // If the server has not said yet that the earlier connection has ended, this adds an assumed rejoin to
    // MemberLists.
    uint32_t GenerateUserId(const tagQvoMemberInfo& member);
    uint32_t GenerateAudienceUserId(const tagQvoAudienceInfo& member);
    uint32_t GenerateWaitingUserId(const tagQvoWaitingInfo& member);

    /// For two connections that share a userId by mistake: gives this one `userId`, or a new one if that is
    /// 0. Returns the userId.
    uint32_t AssignUserId(uint32_t userId, const tagQvoMemberInfo& member);
    uint32_t AssignUserId(uint32_t userId, const tagQvoAudienceInfo& member);

    /// The userId of a participant who had this participant id before a rejoin, or 0. If the server removes
    /// the old id, that participant is still there.
    uint32_t FindRejoined(const char* pid) const;

    ParticipantId GetPidByUserId(uint32_t userId) const;
    EngineId GetRtcUserIdByUserId(uint32_t userId) const;
    uint32_t GetUserIdByPid(const ParticipantId& pid, bool isLogged = true) const;
    uint32_t GetUserIdByRtcUserId(const EngineId& rtcUserId) const;
    /// By the number that identifies a participant in the data conference and in shares.
    uint32_t GetUserIdByUserNo(uint64_t userNo) const;
    void SetUserIdByUserNo(uint64_t userNo, uint32_t userId);

    uint32_t FindUserIdByNumberAndType(const std::string& number, int32_t clientDeviceType) const;
    /// The same, with the data conference's number for the kind of device. Never called.
    uint32_t GetUserIdByNumberAndType(const std::string& number, int32_t dataDeviceType) const;
    /// All userIds with this number, whatever the kind of device.
    std::vector<uint32_t> BuildIdLists(const std::string& number) const;

    /// Forgets the participants who are in no list, once there are many. Must not be called while a whole
    /// list is being taken over: participants who are still to follow would get new userIds.
    void ForgetUnlisted();
    /// Called after a conference. Keeps only the userIds of numbers, because all other ids change with the
    /// conference.
    void Clear();

private:
    struct Person {
        ParticipantId pid;
        EngineId rtcUserId;
    };
    /// The userIds of one number and kind of device. If the user is connected with another computer as well,
    /// that connection has its own userId.
    struct OfNumber {
        uint32_t latest = 0;
        uint32_t bySelf[2] = {};  ///< [1] is the user at this computer
    };
    uint32_t FindByPid(const char* pid) const;
    /// The userId of a participant who rejoins with the same name or account, even if the server has not said
    /// yet that the earlier connection has ended. 0 if another participant with this number is connected, or
    /// was. `isHere` means that the record is a new connection.
    template <class Record>
    uint32_t FindByNumber(const Record& record, bool isHere) const;
    /// Stores the participant id, and returns the userId. 0 stands for a new participant, who gets a userId.
    /// In the waiting room no other id is stored.
    template <class Record>
    uint32_t Meet(uint32_t userId, const Record& record);
    /// The same with all ids of the participant.
    template <class Record>
    uint32_t StoreAllIds(uint32_t userId, const Record& record);

    uint32_t m_lastUserId = 0;
    /// ForgetUnlisted does nothing while fewer participants are known.
    size_t m_forgetLimit = 2000;
    std::unordered_map<uint32_t, Person> m_people;
    std::unordered_map<std::string, uint32_t> m_userIdsByPid;
    std::unordered_map<std::string, uint32_t> m_userIdsByRtcUserId;
    std::unordered_map<std::string, OfNumber> m_userIdsByNumber;  ///< by KeysOf
    std::unordered_map<uint64_t, uint32_t> m_userIdsByUserNo;
};
