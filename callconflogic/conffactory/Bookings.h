#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "msgcenter/AnswerTable.h"

namespace QVOSDK {
struct tagCancelCycleConfParam;
struct tagCancelSubCycleConfParam;
struct tagModifySubCycleConfParam;
}  // namespace QVOSDK
struct tagCONFCTRL_S_CREATE_CONF_RESULT;
struct tagQvoBookConfInfo;
struct tagQvoBookCycleConfParam;
struct tagQvoChangeVmrInfo;
struct tagQvoModifyConfInfo;
struct tagQvoModifyCycleConfParam;

/// Conferences for later: booking, changing and cancelling them, one by one or repeated. Each request that is
/// accepted has one answer, which is told to the application. Logic thread only.
class Bookings {
public:
    Bookings();

    tagSDKERR BookConf(const tagQvoBookConfInfo* info);
    /// The servers call those who take part. Only for who is in no conference.
    tagSDKERR BookCtdConf(const tagQvoBookConfInfo* info);
    tagSDKERR ModifyConf(const tagQvoModifyConfInfo* info);
    tagSDKERR CancelConf(const char* confId, uint32_t endOnlineConf);

    tagSDKERR BookCycleConf(const tagQvoBookCycleConfParam* param);
    tagSDKERR ModifyCycleConf(const tagQvoModifyCycleConfParam* param);
    tagSDKERR ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param);
    tagSDKERR CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param);
    tagSDKERR CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param);

    // The user's own meeting rooms (VMR).
    tagSDKERR GetVmrList();
    tagSDKERR ChangeVmrInfo(const tagQvoChangeVmrInfo& info);
    /// Passwords of conferences and rooms are not for the next account. Whoever waits for them has a failure.
    void HandleLogout();

private:
    /// What the report of a booking needs to know.
    struct Request {
        bool hasPasswords = false;  ///< the answer
        bool isCtd = false;
        int32_t attendees = 0;
        int32_t emailAttendees = 0;
        std::string about = {};  ///< the subject of a new booking, or the id of one that is changed
    };

    /// Finds the request that is answered, if the answer tells what it is about. False when that has been
    /// answered already.
    bool IsDue(const OkoMsgData& msg, std::string_view confId, std::string_view about);

    void OnBookConfResult(const OkoMsgData& msg);
    void OnModifyConfResult(const OkoMsgData& msg);
    void OnRecvDeleteConfResult(const OkoMsgData& msg);
    void OnBookCycleConfResult(const OkoMsgData& msg);
    void OnModifyCycleConfResult(const OkoMsgData& msg);
    void OnModifySubCycleConfResult(const OkoMsgData& msg);
    void OnCancelCycleConfResult(const OkoMsgData& msg);
    void OnCancelSubCycleConfResult(const OkoMsgData& msg);
    void OnRecvGetVmrListResult(const OkoMsgData& msg);
    void OnChangeVmrInfoResult(const OkoMsgData& msg);

    static const MsgRow<Bookings> kRows[];
    AnswerTable<Bookings, Request> m_answers;
};
