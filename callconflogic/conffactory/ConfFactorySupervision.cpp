// What keeps joins and creations from hanging, and the links that they wait for.

#include <utility>

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/FactoryConfig.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/JoinOutcome.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "qvo/login_events.h"
#include "sipreg/AnonymousJoinConf.h"
#include "sipreg/SipRegister.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Secret.h"
#include "util/UtEventNotify.h"

namespace {

constexpr uint32_t kConfOperateTimeout = 45000;  // ms

}  // namespace

ConfFactory::Timers::Timers(ConfFactory& factory)
    : confOperate("ConfFactory::ConfOperateTimerProc",
                  [] {
                      LOG(Warn) << "timeout.";
                      oko_confctrl_conf_operate_timeout();
                  }),
      mngLink("ConfFactory::YelMngLinkTimerProc",
              [&factory] { factory.HandleJoinConfYelMngLinkTimerTimeout({}); }),
      authInfo("ConfFactory::AuthInfo", [&factory] { factory.HandleLostAuthInfo(); }),
      ending("ConfFactory::EndConf", [&factory] { factory.FinishEnding(SDKERR_TIMEOUT, -1); }),
      crashRecord("ConfFactory::SaveConfParams", [&factory] { factory.ConfigPublicConfParamCache(); }) {}

// ---- An answer that does not come ----

void ConfFactory::StartCheckConfTimerOut() {
    LOG(Info) << "StartCheckConfTimerOut";
    if (m_timers) m_timers->joinAnswer.StartTimer();
}

void ConfFactory::StopCheckConfTimerOut() {
    LOG(Info) << "StopCheckConfTimerOut";
    if (m_timers) m_timers->joinAnswer.StopTimer();
}

// ---- A join that waits for its links ----

void ConfFactory::StartConfOperateTimer() {
    if (!m_timers) return;
    LOG(Info) << "start timer.";
    m_timers->confOperate.Start(kConfOperateTimeout);
}

void ConfFactory::StopConfOperateTimer() {
    if (!m_timers || !m_timers->confOperate.IsRunning()) return;
    LOG(Info) << "stop timer.";
    m_timers->confOperate.Stop();
}

void ConfFactory::OnConfOperateTimeOut(const OkoMsgData&) {
    if (!m_join.pendingCreate && !m_join.pendingJoin && !m_join.IsNonceWaiting()) return;  // it went on
    LOG(Warn) << "conf operate time out.";
    const bool isCreation = m_join.pendingCreate.has_value();
    if (isCreation) {
        const tagQvoCreateConfInfo& pending = **m_join.pendingCreate;
        // Nothing has become of the rest, such as who was invited.
        WipedRecord<tagQvoCreateConfInfo> reported;
        COPY_FIELDS(*reported, pending, subject, mediaType, noPassword, isRecordConf);
        reported->exConfigInfo.isOpenWaitingRoom = pending.exConfigInfo.isOpenWaitingRoom;
        UtEventNotify::AddUtEventCreateConf(SDKERR_CONF_OPERATE_TIMEOUT, *reported, "", "");
    }
    StopConfOperateTimer();
    CleanConfCache();
    if (isCreation) {
        NotifyLeaveConf();  // a join does so by leaving
        const bool isLoggedIn = SipRegister::GetInstance().IsYelLoggedIn();
        TellCreationFailed(isLoggedIn ? SDKERR_CONF_OPERATE_TIMEOUT : SDKERR_NOT_LOGGED_IN);
    } else if (m_timers) {
        m_timers->joinAnswer.HandleTimerOutNotify();
    }
}

/// Also of the nonce, whose login would lead into the conference otherwise.
void ConfFactory::EndWaits() {
    m_join.pendingJoin.reset();
    m_join.isWaitingForMngLink = false;
    m_join.isWaitingForCascade = false;
    m_authQuestions.isAwaited = false;
    if (m_timers) m_timers->mngLink.Stop();
    if (m_join.IsNonceWaiting()) LogoutNonceConf();
    AnonymousJoinConf::GetInstance().ForgetAnswers();
}

// ---- The link to the management server ----

void ConfFactory::HandleYelMngLinkStatusChange(const OkoMsgData&) {
    if (oko_confctrl_get_confctrl_status() == kLinkConnected) GivenUpJoins::GetInstance().LeaveAgain();
    LOG(Info) << "m_isWaitYelMngLinkEstablished = " << m_join.isWaitingForMngLink
              << ", m_joinParam.confId = " << m_join.param.confId;
    if (!m_join.isWaitingForMngLink || m_join.param.confId.empty()) return;
    m_join.isWaitingForMngLink = false;
    if (m_timers) m_timers->mngLink.Stop();
    EndIfRefused(GetConfAuthInfo(), true);
}

void ConfFactory::HandleJoinConfYelMngLinkTimerTimeout(const OkoMsgData&) {
    if (!std::exchange(m_join.isWaitingForMngLink, false)) return;
    LOG(Warn) << "timeout";
    if (oko_confctrl_get_link_status(kMngLink) == kLinkConnected) {
        EndIfRefused(GetConfAuthInfo(), true);
    } else {
        HandleAuthFailure(SDKERR_TIMEOUT, "");
        m_join.param.confPassword = {};
    }
}

// ---- Events of the links ----

void ConfFactory::HandleWebsocketFail(const OkoMsgData& msg) {
    LOG(Info) << "start";
    if (msg.param1 == 0) return;
    LOG(Info) << "send notify to login";
    const uint32_t nothing = 0;
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_WEBSOCKET_FAILED, static_cast<int>(msg.param1),
                                              static_cast<int>(msg.param2), &nothing, sizeof nothing);
}

void ConfFactory::HandleWebsocketAuthFail(const OkoMsgData& msg) {
    LOG(Info) << "HandleWebsocketAuthFail in";
    CallbackToQvosdkHelper::OnWebsocketAuthFail(msg.param1);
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
    if (IsInConf()) {
        m_conference.isTemplateSwitchPending = true;
        return;
    }
    LOG(Info) << "not in conf switch tp";
    SwitchTemplateBack();
}

void ConfFactory::OnReportJoinConfResult(const OkoMsgData& msg) {
    LOG(Info) << "OnReportJoinConfResult";
    if (!m_conf || m_conf->GetConfDetail().confHandle != msg.param1) return;
    const uint32_t result = msg.param2;
    oko_confctrl_report_audio_state(msg.param1, DeviceManager::GetInstance().GetAudioState());
    ConfReconnector::GetInst().ReportAudioRecordStateByReconnect();
    if (result != SDKERR_SUCCESS && ConfReconnector::GetInst().RejoinOnceMore()) return;
    const bool isEndToReport = CallbackToQvosdkHelper::IsNoErrorOrSpecificError(result);
    m_conf->HandleReportJoinConfResult(msg);
    if (result == SDKERR_SUCCESS) return;
    tagQvoConfEndInfo endInfo{};
    GetConfEndInfo(&endInfo);
    LeaveConfEx(QVO_LEAVE_CONF_ROOM_JOIN_FAILED, 0);
    if (isEndToReport) CallbackToQvosdkHelper::OnConfEndedNotify(SDKERR_LEFT_BY_SELF, "", &endInfo);
}
