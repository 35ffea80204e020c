#include "confctrl/ConfCtrlManager.h"

#include "confctrl/IConference.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/events.h"
#include "people/ConfInfoRecord.h"
#include "qvo/notifications.h"
#include "util/Copy.h"
#include "util/Log.h"

ConfCtrlManager::ConfCtrlManager(IConference& conf)
    : m_conf(conf),
      m_preLeaveTimer("ConfCtrlManager::PreLeaveTimerProc", [this] { HandlePreLeaveLost(); }),
      m_messages(*this, Messages(), CK_MSG_MODULE_OKO, &ConfCtrlManager::IsOfThisConf) {}

/// Whatever conference control sends for the manager. Results that only go on to the application share one
/// handler.
std::span<const MsgRow<ConfCtrlManager>> ConfCtrlManager::Messages() {
    using M = ConfCtrlManager;
    static const auto& rows = *new std::vector<MsgRow<M>>([] {
        std::vector<MsgRow<M>> all = PlainResults();
        all.insert(
            all.end(),
            {// Results that change something
             {CONFCTRL_E_EVT_CALL_ATTENDEE_RESULT, &M::HandleCallAttendeeResult},
             {CONFCTRL_E_EVT_MUTE_ATTENDEE_RESULT, &M::HandleMuteAttendeeResult},
             {CONFCTRL_E_EVT_ALLOW_WAITING_ATTENDEE_ENTER_RESULT, &M::HandleAllowWaitingAttendeeEnterResult},
             {CONFCTRL_E_EVT_SET_COHOST_RESULT, &M::HandleSetCohostResult},
             {CONFCTRL_E_EVT_SWITCH_ROLE_BY_CHAIRMAN_RESULT, &M::HandleSwitchRoleByChairmanResult},
             {CONFCTRL_E_EVT_ALLOW_ATTENDEE_RECORD_RESULT, &M::HandleGrantAttendeeRecordResult},
             {CONFCTRL_E_EVT_ALLOW_ATTENDEE_OPEN_CAMERA_RESULT, &M::HandleAllowAttendeeOpenCameraResult},
             {CONFCTRL_E_EVT_RECORD_CONF_RESULT, &M::HandleOperateRecordResult},
             {CONFCTRL_E_EVT_OPEN_SUBTITLE_RESULT, &M::HandleOpenSubtitleResult},
             {CONFCTRL_E_EVT_INTERPRETER_CONFIRM_RESULT, &M::HandleInterpreterConfirmResult},
             {CONFCTRL_E_EVT_CONFCTRL_CONTROL_BC_RESULT, &M::HandleControlBCResult},
             {CONFCTRL_E_EVT_CONFCTRL_BC_ASK_HELP_RESULT, &M::HandleBCAskHelpResult},
             {CONFCTRL_E_EVT_CONFCTRL_BC_ANSWER_HELP_RESULT, &M::HandleBCAnswerHelpResult},
             {CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_RESULT, &M::HandleBCMoveAttendeeResult},
             {CONFCTRL_E_EVT_CONFCTRL_PRE_LEAVECONF_RESULT, &M::HandlePreLeaveConfResult},
             {CONFCTRL_E_EVT_QUERY_REGION_CONTROL_INFO_RESULT, &M::HandleQueryRegionControlResult},
             {CONFCTRL_E_EVT_QUERY_REGION_CONTROL_INFO_EX_RESULT, &M::HandleQueryRegionControlResult},
             {CONFCTRL_E_EVT_INIVTE_SHARE_RESULT, &M::HandleInviteShareResult},
             {CONFCTRL_E_EVT_ANSWER_SHARE_RESULT, &M::HandleAnswerShareResult},

             // What the server says on its own
             {CONFCTRL_E_EVT_MUTE_ATTENDEE, &M::HandleMuteAttendee},
             {CONFCTRL_E_EVT_MUTE_ALL, &M::HandleMuteAllNotify},
             {CONFCTRL_E_EVT_REFUSE_OPEN_MIC, &M::HandleRefuseOpenMic},
             {CONFCTRL_E_EVT_INVITE_OPEN_CAMERA, &M::HandleInviteOpenCameraNotify},
             {CONFCTRL_E_EVT_REFUSE_OPEN_CAMERA, &M::HandleRefuseOpenCamera},
             {CONFCTRL_E_EVT_SWITCH_ROLE, &M::HandleSwitchRole},
             {CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT, &M::HandleJoinLanChannelNotify},
             {CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE, &M::HandleBCMoveAttendeeNotify},
             {CONFCTRL_E_EVT_CONFCTRL_ASK_HELP, &M::HandleAskHelpNotify},
             {CONFCTRL_E_EVT_CONFCTRL_ANSWER_HELP, &M::HandleAnswerHelpNotify},
             {CONFCTRL_E_EVT_CONFCTRL_BC_STOPPED, &M::HandleStopBreakoutConfNotify},
             {CONFCTRL_E_EVT_CONFCTRL_IVR_PLAY, &M::HandleIvrPlayNotify},
             {CONFCTRL_E_EVT_CONFCTRL_WAITINGROOM_DYNAMIC_INF, &M::HandleWaitingRoomDynamicInfoNotify},
             {CONFCTRL_E_EVT_WAITING_STATE_RESET_IND, &M::HandleWaitingStateResetNotify},
             {CONFCTRL_E_EVT_CONF_MNG_STATE_NOTIFY, &M::HandleConfMngStateNotify},
             {CONFCTRL_E_EVT_INTELLIGENT_ASSISTANT_STATE_NOTIFY, &M::HandleIntelligentAssistantStateNotify},
             {CONFCTRL_E_EVT_SENSITIVE_WORD_UPDATE_IND, &M::HandleSensitiveWordUpdate}});
        return all;
    }());
    return rows;
}

void ConfCtrlManager::DealEndConf() {
    const ConfInfoRecord& detail = Detail();
    LOG(Info) << "m_ptrConf->GetConfDetail().m_haveRecord = " << detail.m_haveRecord;
    if (detail.m_haveRecord != 1) return;

    tagQvoRecordWhenEndInfo info{};
    info.haveRecord = detail.m_haveRecord;
    info.recordType = detail.recordType;
    info.isChairMan = detail.confStatus.confRole == 1;
    info.isCreator = detail.isCreator;
    CopyText(info.creator, detail.confStatus.scheduserName);
    info.hasCreator = info.creator[0] != '\0';
    LOG(Info) << "recordInfoWhenConfEnd.haveRecord = " << info.haveRecord
              << ", recordInfoWhenConfEnd.recordType = " << info.recordType
              << ", recordInfoWhenConfEnd.isChairMan = " << info.isChairMan
              << ", recordInfoWhenConfEnd.isCreator = " << info.isCreator
              << ", createor = " << LogStream::FilterWord(info.creator);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_RECORD_WHEN_END_CONF>(0, 0, &info);
}
