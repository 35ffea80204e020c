/*
 * Routes the events of conference control to the methods that handle them, and sums up the cloud
 * recording for the end of a conference. The constructor gives the table from Messages to
 * m_messages, together with IsOfThisConf, which looks at an event and answers yes or no. Dispatch
 * in the header then passes each event to m_messages, which calls the handler on this manager. The
 * table holds pointers to methods and no objects, so one table serves every manager.
 * GetCloudRecording is separate from this path and only reads the conference record.
 */
#include "confctrl/ConfCtrlManager.h"

#include "confctrl/IConference.h"
#include "oko_confctrl/events.h"
#include "people/ConfInfoRecord.h"
#include "qvo/sdk/attendee.h"
#include "util/Copy.h"
#include "util/Log.h"

// The timer's function and m_messages both refer to this object, so it must stay at the same
// address while they exist. m_messages is declared last in the class, so the timer and
// m_membersAgain are built before it and destroyed after it.
ConfCtrlManager::ConfCtrlManager(IConference& conf)
    : m_conf(conf),
      m_preLeaveTimer("ConfCtrlManager::PreLeaveTimerProc", [this] { HandlePreLeaveLost(); }),
      m_messages(*this, Messages(), CK_MSG_MODULE_OKO, &ConfCtrlManager::IsOfThisConf) {}

/// All events of conference control that the manager handles. Results that are only passed on to the
/// application share one handler.
std::span<const MsgRow<ConfCtrlManager>> ConfCtrlManager::Messages() {
    // Built on the first call and never deleted. The returned span points into this vector, so it
    // stays valid for each later manager and also while the program shuts down.
    static const auto& rows = *new std::vector<MsgRow<ConfCtrlManager>>([] {
        // PlainResults supplies the first rows, and the events with handlers of their own follow.
        // A new event needs a row in one of the two places, or Dispatch ignores it. Both region
        // control results go to the same handler, which therefore has to cope with either event.
        std::vector<MsgRow<ConfCtrlManager>> all = PlainResults();
        all.insert(
            all.end(),
            {// Results that change something
             {CONFCTRL_E_EVT_ASYN_ADD_ATTENDEE_RESULT, &ConfCtrlManager::HandleAsynAddAttendeeResult},
             {CONFCTRL_E_EVT_CALL_ATTENDEE_RESULT, &ConfCtrlManager::HandleCallAttendeeResult},
             {CONFCTRL_E_EVT_MUTE_ATTENDEE_RESULT, &ConfCtrlManager::HandleMuteAttendeeResult},
             {CONFCTRL_E_EVT_ALLOW_WAITING_ATTENDEE_ENTER_RESULT,
              &ConfCtrlManager::HandleAllowWaitingAttendeeEnterResult},
             {CONFCTRL_E_EVT_SET_COHOST_RESULT, &ConfCtrlManager::HandleSetCohostResult},
             {CONFCTRL_E_EVT_SWITCH_ROLE_BY_CHAIRMAN_RESULT,
              &ConfCtrlManager::HandleSwitchRoleByChairmanResult},
             {CONFCTRL_E_EVT_ALLOW_ATTENDEE_RECORD_RESULT, &ConfCtrlManager::HandleGrantAttendeeRecordResult},
             {CONFCTRL_E_EVT_ALLOW_ATTENDEE_OPEN_CAMERA_RESULT,
              &ConfCtrlManager::HandleAllowAttendeeOpenCameraResult},
             {CONFCTRL_E_EVT_RECORD_CONF_RESULT, &ConfCtrlManager::HandleOperateRecordResult},
             {CONFCTRL_E_EVT_OPEN_SUBTITLE_RESULT, &ConfCtrlManager::HandleOpenSubtitleResult},
             {CONFCTRL_E_EVT_INTERPRETER_CONFIRM_RESULT, &ConfCtrlManager::HandleInterpreterConfirmResult},
             {CONFCTRL_E_EVT_CONFCTRL_CONTROL_BC_RESULT, &ConfCtrlManager::HandleControlBCResult},
             {CONFCTRL_E_EVT_CONFCTRL_BC_ASK_HELP_RESULT, &ConfCtrlManager::HandleBCAskHelpResult},
             {CONFCTRL_E_EVT_CONFCTRL_BC_ANSWER_HELP_RESULT, &ConfCtrlManager::HandleBCAnswerHelpResult},
             {CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_RESULT, &ConfCtrlManager::HandleBCMoveAttendeeResult},
             {CONFCTRL_E_EVT_CONFCTRL_PRE_LEAVECONF_RESULT, &ConfCtrlManager::HandlePreLeaveConfResult},
             {CONFCTRL_E_EVT_QUERY_REGION_CONTROL_INFO_RESULT,
              &ConfCtrlManager::HandleQueryRegionControlResult},
             {CONFCTRL_E_EVT_QUERY_REGION_CONTROL_INFO_EX_RESULT,
              &ConfCtrlManager::HandleQueryRegionControlResult},
             {CONFCTRL_E_EVT_INIVTE_SHARE_RESULT, &ConfCtrlManager::HandleInviteShareResult},
             {CONFCTRL_E_EVT_ANSWER_SHARE_RESULT, &ConfCtrlManager::HandleAnswerShareResult},

             // What the server reports by itself
             {CONFCTRL_E_EVT_MUTE_ATTENDEE, &ConfCtrlManager::HandleMuteAttendee},
             {CONFCTRL_E_EVT_MUTE_ALL, &ConfCtrlManager::HandleMuteAllNotify},
             {CONFCTRL_E_EVT_REFUSE_OPEN_MIC, &ConfCtrlManager::HandleRefuseOpenMic},
             {CONFCTRL_E_EVT_INVITE_OPEN_CAMERA, &ConfCtrlManager::HandleInviteOpenCameraNotify},
             {CONFCTRL_E_EVT_REFUSE_OPEN_CAMERA, &ConfCtrlManager::HandleRefuseOpenCamera},
             {CONFCTRL_E_EVT_SWITCH_ROLE, &ConfCtrlManager::HandleSwitchRole},
             {CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT,
              &ConfCtrlManager::HandleJoinLanChannelNotify},
             {CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE, &ConfCtrlManager::HandleBCMoveAttendeeNotify},
             {CONFCTRL_E_EVT_CONFCTRL_ASK_HELP, &ConfCtrlManager::HandleAskHelpNotify},
             {CONFCTRL_E_EVT_CONFCTRL_ANSWER_HELP, &ConfCtrlManager::HandleAnswerHelpNotify},
             {CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED, &ConfCtrlManager::HandleStopBreakoutConfNotify},
             {CONFCTRL_E_EVT_CONFCTRL_IVR_PLAY, &ConfCtrlManager::HandleIvrPlayNotify},
             {CONFCTRL_E_EVT_WAITING_STATE_RESET_IND, &ConfCtrlManager::HandleWaitingStateResetNotify},
             {CONFCTRL_E_EVT_CONF_MNG_STATE_NOTIFY, &ConfCtrlManager::HandleConfMngStateNotify},
             {CONFCTRL_E_EVT_INTELLIGENT_ASSISTANT_STATE_NOTIFY,
              &ConfCtrlManager::HandleIntelligentAssistantStateNotify},
             {CONFCTRL_E_EVT_SENSITIVE_WORD_UPDATE_IND, &ConfCtrlManager::HandleSensitiveWordUpdate}});
        return all;
    }());
    return rows;
}

// Takes its values from the conference record at the time of the call, so the role is the one the
// user holds then.
std::optional<tagQvoRecordWhenEndInfo> ConfCtrlManager::GetCloudRecording() const {
    const ConfInfoRecord& detail = Detail();
    LOG(Info) << "m_ptrConf->GetConfDetail().m_haveRecord = " << detail.m_haveRecord;
    // Only the value 1 counts as a recording. With 0 or 2, for example, the caller gets no record
    // at all, not one filled with zeros.
    if (detail.m_haveRecord != 1) return std::nullopt;

    tagQvoRecordWhenEndInfo info{};
    info.haveRecord = detail.m_haveRecord;
    info.recordType = detail.recordType;
    // The role and the creator are separate facts. A user who created the conference but is not
    // its chairman now gets isCreator from the record and a false isChairMan.
    info.isChairMan = detail.confStatus.confRole == QVOSDK::CONF_ROLE_CHAIRMAN;
    info.isCreator = detail.isCreator;
    CopyText(info.creator, detail.confStatus.scheduserName);
    // Judged by the copied text, so the flag matches what the application finds in the record. An
    // empty scheduler name leaves a zero as the first character, and hasCreator becomes false.
    info.hasCreator = info.creator[0] != '\0';
    // The creator's name passes through FilterWord on its way to the log, because it names a
    // person. The other values are logged as they are.
    LOG(Info) << "recordInfoWhenConfEnd.haveRecord = " << info.haveRecord
              << ", recordInfoWhenConfEnd.recordType = " << info.recordType
              << ", recordInfoWhenConfEnd.isChairMan = " << info.isChairMan
              << ", recordInfoWhenConfEnd.isCreator = " << info.isCreator
              << ", createor = " << LogStream::FilterWord(info.creator);
    return info;
}
