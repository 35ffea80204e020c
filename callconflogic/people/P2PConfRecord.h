#pragma once

#include <cstdint>
#include <string_view>

#include "qvo/sdk/join_records.h"

struct tagQvoConfIncomingInfo;
struct tagQvoCreateConfInfo;

/// The record of the call of two that runs: who called whom, when, and whether it was answered. A new call
/// takes the place of the one before. Logic thread only.
class P2PConfRecord {
public:
    static P2PConfRecord& GetInstance();

    /// The user calls.
    void UpdateP2PConfRecord(const tagQvoCreateConfInfo& conf, bool isVideoConf);
    /// The user is called.
    void UpdateP2PConfRecord(const tagQvoConfIncomingInfo& call);
    void SetAttendeeRingingState(uint32_t isAnswered) { m_record.isAnswered = isAnswered; }
    void UpdateStartTime();
    void UpdateJoinRoomTime();

    bool IsValid() const { return m_isValid; }
    bool IsAnswered() const { return m_record.isAnswered != 0; }
    /// That somebody is there: whom the user has called, or anybody once he is there himself.
    bool IsAnsweredBy(std::string_view number, std::string_view thirdAccount) const;
    /// Ends the record: it is empty afterwards.
    void GetP2PConfRecord(QVOSDK::tagP2PConfRecordInfo* record);
    void ClearAll();

private:
    P2PConfRecord() = default;
    void Begin(uint32_t isCaller, bool isVideoConf);
    /// By the date at the beginning: whoever sets another one makes the call no longer or shorter.
    int64_t Now() const;

    bool m_isValid = false;
    int64_t m_runTimeBegan = 0;  ///< milliseconds since 1970
    QVOSDK::tagP2PConfRecordInfo m_record{};
};
