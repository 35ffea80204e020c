/*
 * Keeps the record of one call in a single object that the whole process shares. An
 * UpdateP2PConfRecord call starts it, the setters add the answer and the joining time, and
 * GetP2PConfRecord stamps the end, hands the record out and clears it. All times come from Now,
 * which relies on the clock reading taken in Begin.
 */
#include "people/P2PConfRecord.h"

#include "oko_os_adapter/vesk.h"
#include "qvo/capi/attendee_records.h"
#include "qvo/capi/booking_records.h"
#include "qvo/capi/join_notify_records.h"
#include "util/Copy.h"

P2PConfRecord& P2PConfRecord::GetInstance() {
    static auto& instance = *new P2PConfRecord;
    return instance;
}

// The order matters: ClearAll would wipe fields set before it, and UpdateStartTime needs
// m_runTimeBegan.
void P2PConfRecord::Begin(uint32_t isCaller, bool isVideoConf) {
    ClearAll();
    m_isValid = true;
    // The moment when the run time was zero: system time 1,700,000,100,000 less run time 100,000
    // gives 1,700,000,000,000. At run time 160,000, Now then returns 1,700,000,160 seconds.
    m_runTimeBegan = static_cast<int64_t>(VESK_GetSystemTime() - VESK_GetSysRunTimeEx());
    m_record.isCaller = isCaller;
    m_record.isVideoConf = isVideoConf;
    UpdateStartTime();
}

void P2PConfRecord::UpdateP2PConfRecord(const tagQvoCreateConfInfo& conf, bool isVideoConf) {
    constexpr int32_t kCallerRole = 1;
    Begin(1, isVideoConf);
    // The record stays valid, but both parties are left empty.
    if (conf.numOfAttendee != 2) return;
    for (const tagQvoAttendeeInfo* attendee = conf.attendees; attendee != conf.attendees + 2; ++attendee) {
        QVOSDK::tagP2PPartyInfo& party =
            attendee->role == kCallerRole ? m_record.callerInfo : m_record.calleeInfo;
        COPY_FIELDS(party, *attendee, number, name, thirdAccount, aliasCN, aliasEN, extendedField);
        CopyText(party.corpId, attendee->orgId);
    }
}

void P2PConfRecord::UpdateP2PConfRecord(const tagQvoConfIncomingInfo& call) {
    Begin(0, call.isVideoCall == 1);
    COPY_FIELDS(m_record.callerInfo, call, number, name, thirdAccount, aliasCN, aliasEN, extendedField, uuid,
                corpId);
    CopyText(m_record.calleeInfo.uuid, call.calleeUuid);
}

bool P2PConfRecord::IsAnsweredBy(std::string_view number, std::string_view thirdAccount) const {
    const QVOSDK::tagP2PPartyInfo& callee = m_record.calleeInfo;
    // Empty texts never match, or two participants without a number would pass for the same one.
    const auto isSame = [](std::string_view one, const char* other) { return !one.empty() && one == other; };
    return !m_record.isCaller || isSame(number, callee.number) || isSame(thirdAccount, callee.thirdAccount);
}

void P2PConfRecord::UpdateStartTime() {
    m_record.startTime = m_record.startTimeStamp = Now();
}
void P2PConfRecord::UpdateJoinRoomTime() {
    if (m_record.joinRoomTime != 0) return;  // the user has rejoined
    m_record.joinRoomTime = m_record.joinRoomTimeStamp = Now();
}

void P2PConfRecord::GetP2PConfRecord(QVOSDK::tagP2PConfRecordInfo* record) {
    m_record.endTime = m_record.endTimeStamp = Now();
    *record = m_record;
    ClearAll();
}

int64_t P2PConfRecord::Now() const {
    return (m_runTimeBegan + static_cast<int64_t>(VESK_GetSysRunTimeEx())) / 1000;
}

void P2PConfRecord::ClearAll() {
    m_isValid = false;
    m_record = {};
}
