#pragma once

#include <cstdint>
#include <string_view>

#include "qvo/sdk/join_records.h"

struct tagQvoConfIncomingInfo;
struct tagQvoCreateConfInfo;

/// The record of the current call between two participants: who called, when, and whether it was answered. A
/// new call replaces it. Logic thread only.
class P2PConfRecord {
public:
    static P2PConfRecord& GetInstance();

    /// Begins the record of an outgoing call.
    void UpdateP2PConfRecord(const tagQvoCreateConfInfo& conf, bool isVideoConf);
    /// Begins the record of an incoming call.
    void UpdateP2PConfRecord(const tagQvoConfIncomingInfo& call);
    void SetAttendeeRingingState(uint32_t isAnswered) { m_record.isAnswered = isAnswered; }
    void UpdateStartTime();
    void UpdateJoinRoomTime();

    bool IsValid() const { return m_isValid; }
    bool IsAnswered() const { return m_record.isAnswered != 0; }
    /// Whether this participant's arrival means that the call was answered. For an outgoing call only the
    /// callee's arrival counts.
    bool IsAnsweredBy(std::string_view number, std::string_view thirdAccount) const;
    /// Returns the finished record, and clears it.
    void GetP2PConfRecord(QVOSDK::tagP2PConfRecordInfo* record);
    void ClearAll();

private:
    P2PConfRecord() = default;
    void Begin(uint32_t isCaller, bool isVideoConf);
    /// Seconds since 1970. If the computer's clock is set during the call, the call's length stays right.
    int64_t Now() const;

    bool m_isValid = false;
    int64_t m_runTimeBegan = 0;  ///< milliseconds since 1970
    QVOSDK::tagP2PConfRecordInfo m_record{};
};
