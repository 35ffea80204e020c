// The time limits of joins, the links to the servers, and the servers' answer to the registration of the
// user.

#include "confctrl/ConfCtrlManager.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/operations.h"
#include "people/ConfInfoRecord.h"
#include "qvo/login_events.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"
#include "util/ResultCodes.h"
#include "util/Settings.h"

ConfFactory::Timers::Timers(ConfFactory& factory)
    : ending("ConfFactory::EndConf", [&factory] { factory.FinishEnding(SDKERR_TIMEOUT); }),
      crashRecord("ConfFactory::SaveConfParams", [&factory] { factory.ConfigPublicConfParamCache(); }),
      ringing("ConfFactory::Ring", [&factory] { factory.EndRinging(); }) {}

// ---- The limits of the join that runs ----

void ConfFactory::StartCheckConfTimerOut() {
    LOG(Info) << "StartCheckConfTimerOut";
    if (m_join) m_join->answerLimit.StartTimer();
}

void ConfFactory::StopCheckConfTimerOut() {
    LOG(Info) << "StopCheckConfTimerOut";
    if (m_join) m_join->answerLimit.StopTimer();
}

void ConfFactory::StartConfOperateTimer() {
    if (m_join) m_join->StartConfOperateTimer();
}

void ConfFactory::StopConfOperateTimer() {
    if (m_join) m_join->StopConfOperateTimer();
}

// ---- The link to the management server ----

void ConfFactory::HandleYelMngLinkStatusChange(const OkoMsgData&) {
    if (m_join) m_join->HandleYelMngLinkStatusChange();
}

// ---- Events of the links ----

void ConfFactory::HandleWebsocketFail(const OkoMsgData& msg) {
    LOG(Info) << "start";
    if (msg.param1 == 0) return;
    LOG(Info) << "send notify to login";
    constexpr uint32_t kIsControlServer = 0;
    SipRegister::GetInstance().ReportMissingLink(static_cast<int>(msg.param1), static_cast<int>(msg.param2),
                                                 kIsControlServer);
}

void ConfFactory::HandleWebsocketAuthFail(const OkoMsgData& msg) {
    LOG(Info) << "HandleWebsocketAuthFail in";
    CallbackToQvosdkHelper::OnWebsocketAuthFail(msg.param1);
    SipRegister::GetInstance().LookForLink();
}

void ConfFactory::OnWebSocketReconnerWithRefreshToken(const OkoMsgData& msg) {
    LOG(Info) << "on websocket reconner with refresh token";
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_REFRESH_TOKEN, static_cast<int>(msg.param1));
}

void ConfFactory::OnWebSocketReconnerWithRefreshUserData(const OkoMsgData& msg) {
    LOG(Info) << "on websocket reconnect with refresh userdata";
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_REFRESH_USER_DATA, static_cast<int>(msg.param1));
}

void ConfFactory::HandleSwitchServiceTemplate(const OkoMsgData&) {
    if (Now() != Where::Out) {
        m_settings.isTemplateSwitchPending = true;
        return;
    }
    LOG(Info) << "not in conf switch tp";
    SwitchTemplateBack();
}

/// The servers have refused to register the user, who is inside already. If they are only busy, the join is
/// reported again later. After a rejoin, the user rejoins once more instead, because microphone and camera
/// would close before a late list confirms the conference. A user who has moved from or to a breakout
/// conference also rejoins if the servers name a reason. Returns true if the refusal is not to be reported.
bool ConfFactory::RejoinUnreported(uint32_t result) {
    // The servers may have let the user go already, to a breakout conference that the user has asked for.
    const ConfCtrlManager* control = m_conf->GetConfCtrlMgr();
    if (result == SDKERR_SERVER_NO_SUCH_CONF && control && control->IsPreLeavePending()) return true;
    ConfReconnector& reconnector = m_stay->reconnector;
    if (reconnector.IsInsideByRejoin()) return reconnector.RejoinAgain();
    if (result != SDKERR_TIMEOUT && !IsRefusalForGood(result)) {
        reconnector.AwaitList();
        return m_conf->ReportJoinLater();
    }
    if (result != SDKERR_TIMEOUT && !HasMoved(m_conf->GetConfDetail().joinStatus)) return false;
    reconnector.RejoinConfByReconnect(REJOIN_HEARTBEAT);
    return true;
}

void ConfFactory::OnReportJoinConfResult(const OkoMsgData& msg) {
    LOG(Info) << "OnReportJoinConfResult";
    if (!m_conf || m_conf->GetConfDetail().confHandle != msg.param1) return;
    if (m_stay->reconnector.IsRejoiningConf()) return;
    const uint32_t result = msg.param2;
    oko_confctrl_report_audio_state(msg.param1, DeviceManager::GetInstance().GetAudioState());
    const uint32_t telCallStatus = GetSettings().telCallStatus;
    // The servers do not know of the phone call yet.
    if (telCallStatus) oko_confctrl_report_telcall_state(msg.param1, telCallStatus);
    m_stay->reconnector.ReportAudioRecordStateByReconnect();
    if (result != SDKERR_SUCCESS && RejoinUnreported(result)) return;
    const bool isEndToReport = m_joinOutcome.IsNoErrorOrSpecificError(result);
    m_conf->HandleReportJoinConfResult(msg);
    if (result == SDKERR_SUCCESS) return;
    tagQvoConfEndInfo endInfo{};
    GetConfEndInfo(&endInfo);
    LeaveConfEx(QVO_LEAVE_CONF_ROOM_JOIN_FAILED, 0);
    if (isEndToReport) CallbackToQvosdkHelper::OnConfEndedNotify(SDKERR_LEFT_BY_SELF, "", &endInfo);
}
