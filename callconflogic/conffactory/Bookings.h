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

/// Books, changes and cancels conferences for later, single or repeated ones. Each accepted request gets one
/// answer, which is reported to the application. Logic thread only.
class Bookings {
public:
    Bookings();

    tagSDKERR BookConf(const tagQvoBookConfInfo* info);
    /// Books a conference in which the servers call the attendees. Refused while the user is in a conference.
    tagSDKERR BookCtdConf(const tagQvoBookConfInfo* info);
    tagSDKERR ModifyConf(const tagQvoModifyConfInfo* info);
    tagSDKERR CancelConf(const char* confId, uint32_t endOnlineConf);

    tagSDKERR BookCycleConf(const tagQvoBookCycleConfParam* param);
    tagSDKERR ModifyCycleConf(const tagQvoModifyCycleConfParam* param);
    tagSDKERR ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param);
    tagSDKERR CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param);
    tagSDKERR CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param);

    // The user's own meeting rooms (VMR)
    tagSDKERR GetVmrList();
    tagSDKERR ChangeVmrInfo(const tagQvoChangeVmrInfo& info);
    /// Fails the requests whose answers contain passwords, because the next account must not get them.
    void HandleLogout();

private:
    /// What has to be known when the answer comes.
    struct Request {
        bool hasPasswords = false;  ///< the answer contains passwords
        bool isCtd = false;
        int32_t attendees = 0;
        int32_t emailAttendees = 0;
        std::string about = {};  ///< the subject of a new booking, or the id of one that is changed
    };

    /// Puts the request that the answer names first in the queue. Returns false if the answer only repeats an
    /// earlier one.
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
