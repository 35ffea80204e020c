// Requests about breakout conferences. The application's records become those of conference control.

#include <string>
#include <vector>

#include "confctrl/ConfCtrlManager.h"
#include "msgcenter/ConfRequests.h"
#include "oko_confctrl/operations.h"
#include "people/BreakoutConfs.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentStay.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"

/// The id of the conference that is split up. The host may be in one of its breakout conferences.
static std::string MainConfId(const ConfInfoRecord& conf) {
    return conf.IsBreakoutSubConf() ? BreakoutConfs::GetMainConfId() : conf.confStatus.confId;
}

// The return value only tells whether the request was sent. ConfRequests::Note gets that result
// along with CONFCTRL_E_EVT_CONFCTRL_CREATE_BC_RESULT, the event that brings the server's answer.
// The other requests here that go through Note name their own result event in the same way.
tagSDKERR ConfCtrlManager::CreateBreakoutConf(const QVOSDK::tagCreateBreakoutConfParam* param) {
    if (!param) return SDKERR_BREAKOUT_CONF_NOT_EXIST;
    LOG(Info) << "breakoutType:" << param->breakoutType << " groupNumber:" << param->groupNumber;

    // The braces set the whole record to zero, so a field that is not copied below goes out as
    // zero and not as leftover memory.
    tagCONFCTRL_S_CREATE_BREAKOUT_PARAM request{};
    // The id names the main conference, while the handle passed below is that of the conference
    // the user is in. The two differ when the host sits in a breakout conference.
    CopyText(request.confId, MainConfId(Detail()));
    COPY_FIELDS(request, *param, groupNumber, breakoutType);
    CopyText(request.breakoutName, param->defaultName);
    // Comes after the copying, because the event reads the name from the request.
    UtEventNotify::AddUtEventCreateBreakoutConf(param->groupNumber, param->breakoutType,
                                                request.breakoutName);
    return ConfRequests::Note<CONFCTRL_E_EVT_CONFCTRL_CREATE_BC_RESULT>(
        oko_confctrl_create_breakout_conf(Detail().confHandle, request));
}

// Sends no conference id, unlike the requests that create or change breakout conferences. The
// handle alone tells which conference is meant.
tagSDKERR ConfCtrlManager::SetBreakoutConfBasicSetting(const QVOSDK::tagBreakoutConfBasicSetting* setting) {
    if (!setting) return SDKERR_BREAKOUT_CONF_NOT_EXIST;
    LOG(Info) << "SetBreakoutConfBasicSetting in :";

    tagCONFCTRL_S_BREAKOUT_SETTING_PARAM request{};
    COPY_FIELDS(request, *setting, duration, freeAccess, allowReturn, forceMove, autoStop, stopConfirm,
                stopCountdown, countdownSeconds, byeText);
    UtEventNotify::AddUtEventSetBreakoutConfBasicInfo(request, request.byeText);
    return ConfRequests::Note<CONFCTRL_E_EVT_CONFCTRL_SET_BC_PURE_RESULT>(
        oko_confctrl_set_bc_pure_setting_info(Detail().confHandle, request));
}

// The result of sending is returned directly, without ConfRequests::Note.
// CONFCTRL_E_EVT_CONFCTRL_CONTROL_BC_RESULT has a handler of its own in the message table.
tagSDKERR ConfCtrlManager::ControlBreakoutConf(QVOSDK::ControlBreakoutType type) {
    LOG(Info) << "ControlBreakoutConf in :" << type;
    UtEventNotify::AddUtEventControlBreakoutConf(type);
    // MainConfId returns a new string, and this variable owns the characters that c_str() points
    // to during the call.
    const std::string confId = MainConfId(Detail());
    return oko_confctrl_control_breakout_conf(Detail().confHandle, type, confId.c_str());
}

// Sends a name but no breakoutId. ModifyBreakoutSubConf and DeleteBreakoutSubConf do send one, to
// say which breakout conference they mean.
tagSDKERR ConfCtrlManager::AddBreakoutSubConf(const QVOSDK::tagAddBreakoutSubConfParam* param) {
    if (!param) return SDKERR_BREAKOUT_CONF_NOT_EXIST;
    LOG(Info) << "AddBreakoutSubConf in:";

    tagCONFCTRL_S_ADD_BREAKOUT_PARAM request{};
    CopyText(request.confId, MainConfId(Detail()));
    COPY_FIELDS(request, *param, breakoutName);
    UtEventNotify::AddUtEventAddBreakoutSubconf(request.breakoutName);
    return ConfRequests::Note<CONFCTRL_E_EVT_CONFCTRL_ADD_SUB_BC_RESULT>(
        oko_confctrl_add_breakout_subconf(Detail().confHandle, request));
}

tagSDKERR ConfCtrlManager::ModifyBreakoutSubConf(const QVOSDK::tagModifyBreakoutSubConfParam* param) {
    if (!param) return SDKERR_BREAKOUT_CONF_NOT_EXIST;
    LOG(Info) << "ModifyBreakoutSubConf in";

    tagCONFCTRL_S_MODIFY_BREAKOUT_PARAM request{};
    CopyText(request.confId, MainConfId(Detail()));
    COPY_FIELDS(request, *param, breakoutId, breakoutName);
    UtEventNotify::AddUtEventModifyBreakoutSubconf(request.breakoutId, request.breakoutName);
    return ConfRequests::Note<CONFCTRL_E_EVT_CONFCTRL_MODIFY_SUB_BC_RESULT>(
        oko_confctrl_modify_breakout_subconf(Detail().confHandle, request));
}

tagSDKERR ConfCtrlManager::DeleteBreakoutSubConf(const QVOSDK::tagDeleteBreakoutSubConfParam* param) {
    if (!param) return SDKERR_BREAKOUT_CONF_NOT_EXIST;
    LOG(Info) << "DeleteBreakoutSubConf in:";

    tagCONFCTRL_S_DELETE_BREAKOUT_PARAM request{};
    CopyText(request.confId, MainConfId(Detail()));
    COPY_FIELDS(request, *param, breakoutId);
    UtEventNotify::AddUtEventDeleteBreakoutSubconf(request.breakoutId);
    return ConfRequests::Note<CONFCTRL_E_EVT_CONFCTRL_DELETE_SUB_BC_RESULT>(
        oko_confctrl_delete_breakout_subconf(Detail().confHandle, request));
}

// Places attendees by targetBreakoutNumber, several in one request. MoveAttendeeInBreakoutConf
// instead moves one attendee and names the target by id and name.
tagSDKERR ConfCtrlManager::MoveAttendeeBeforeBreakoutConf(
    const QVOSDK::tagMoveBeforeBreakoutConfAttendeeList* list) {
    LOG(Info) << "MoveAttendeeBeforeBreakoutConf in :";
    if (!list) return SDKERR_BREAKOUT_CONF_NOT_EXIST;

    // A null array counts as empty, whatever the count says: with count 3 and no array, the vector
    // has size 0, the loop does not run, and the request goes out with a count of 0.
    std::vector<tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM> attendees(list->attendees ? list->count : 0);
    for (size_t i = 0; i < attendees.size(); ++i) {
        COPY_FIELDS(attendees[i], list->attendees[i], callNumber, userAgent, targetBreakoutNumber);
    }
    UtEventNotify::AddUtEventMoveAttendeeBeforeBreakoutConf(attendees);
    // The array belongs to the local vector, so the pointer in the request is valid only until
    // this method returns.
    return ConfRequests::Note<CONFCTRL_E_EVT_CONFCTRL_ADJUST_BC_ATTENDEES_RESULT>(
        oko_confctrl_adjust_BC_attendees(Detail().confHandle,
                                         {static_cast<uint32_t>(attendees.size()), attendees.data()}));
}

tagSDKERR ConfCtrlManager::MoveAttendeeInBreakoutConf(const QVOSDK::tagMoveBreakoutConfAttendeeInfo* info) {
    if (!info) return SDKERR_BREAKOUT_CONF_NOT_EXIST;
    LOG(Info) << "MoveAttendeeInBreakoutConf in :";

    tagCONFCTRL_S_MOVE_BREAKOUT_PARAM request{};
    COPY_FIELDS(request, *info, callNumber, userAgent, moveType, targetBreakoutId, targetBreakoutName,
                operatorName);
    UtEventNotify::AddUtEventMoveAttendeeInBreakoutConf(request);
    return oko_confctrl_move_bc_attendee(Detail().confHandle, request);
}

tagSDKERR ConfCtrlManager::AskHelp(const QVOSDK::tagAskHelpParam* param) {
    if (!param) return SDKERR_BREAKOUT_CONF_NOT_EXIST;
    LOG(Info) << "AskHelp in :";

    tagCONFCTRL_S_ASK_HELP_PARAM request{};
    COPY_FIELDS(request, *param, askHelpType, askerBreakoutId);
    // The user's name and participant id go into the usage event only. The request itself carries
    // just the type of help and the breakout conference.
    const SelfInfo& self = Detail().m_selfInfo;
    UtEventNotify::AddUtEventAskHelp({.askHelpType = static_cast<int32_t>(param->askHelpType),
                                      .askerBreakoutId = request.askerBreakoutId,
                                      .askerName = self.name,
                                      .pid = self.participantId});
    return oko_confctrl_ask_help(Detail().confHandle, request);
}

tagSDKERR ConfCtrlManager::AnswerHelp(const QVOSDK::tagAnswerHelpParam* param) {
    if (!param) return SDKERR_BREAKOUT_CONF_NOT_EXIST;
    LOG(Info) << "AnswerHelp in :";

    tagCONFCTRL_S_ANSWER_HELP_PARAM request{};
    COPY_FIELDS(request, *param, answerHelpType, askerBreakoutId);
    UtEventNotify::AddUtEventAnswerHelp(param->answerHelpType, request.askerBreakoutId);
    return oko_confctrl_answer_help(Detail().confHandle, request);
}

/// Refused while an earlier request waits for its answer: if the server accepts that one, the user has left
/// this conference and cannot ask again.
tagSDKERR ConfCtrlManager::PreLeaveConf(const tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM& param) {
    // The running timer is the only sign that a request is pending, and IsPreLeavePending reads
    // the same one. A refused call sends nothing and leaves the first wait as it is.
    if (m_preLeaveTimer.IsRunning()) return SDKERR_CONF_EXIST;
    UtEventNotify::AddUtEventPreLeave(param.preLeaveConfId, param.leaveType);
    constexpr uint32_t kLongestWait = 30000;  // milliseconds
    const int result = oko_confctrl_pre_leaveconf(Detail().confHandle, param);
    // If sending fails, no timer starts, so the next call is not refused and m_membersAgain goes
    // on as before.
    if (result == 0) {
        m_membersAgain.Stop();
        // After 30 seconds without an answer, the timer calls HandlePreLeaveLost.
        m_preLeaveTimer.Start(kLongestWait);
    }
    return result;
}

// Close calls this too, so it must also work when no request is pending. In that case it only
// stops m_membersAgain and reports nothing.
void ConfCtrlManager::GiveUpPreLeave() {
    m_membersAgain.Stop();
    if (!m_preLeaveTimer.IsRunning()) return;
    // Stopped before anything is reported. Otherwise HandlePreLeaveLost could run later, report a
    // second timeout and start a rejoin.
    m_preLeaveTimer.Stop();
    // The application hears the timeout only if the user is rejoining or in the waiting room. When
    // the user leaves in another way, the request ends without a result.
    const bool isStaying = CurrentRejoin().m_isRejoinConf || Detail().m_isEnterWaitingRoom;
    if (isStaying) CallbackToQvosdkHelper::OnPreLeaveConfResult(SDKERR_TIMEOUT);
}

/// The servers may have let the user out although no answer came. So the user rejoins.
void ConfCtrlManager::HandlePreLeaveLost() {
    LOG(Error) << "the request to leave for another conference was not answered";
    // The application gets the result of its request before the rejoin starts.
    CallbackToQvosdkHelper::OnPreLeaveConfResult(SDKERR_TIMEOUT);
    CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT);
}
