// Leaving and ending a conference. All of this ends in DestroyConfAllInOne.

#include <string_view>
#include <utility>

#include "assistant/DigitalHumanMgr.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfEngine.h"
#include "confctrl/IConference.h"
#include "confctrl/Interpretation.h"
#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "oko_confctrl/server_operations.h"
#include "people/BreakoutConfs.h"
#include "people/ConfInfoRecord.h"
#include "people/P2PConfRecord.h"
#include "people/ParticipantUserHelper.h"
#include "people/SignatureInfo.h"
#include "qvo/capi/booking.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "qvo_utils/log_business.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/JoinReports.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/ResultCodes.h"
#include "util/UserDisk.h"

namespace {

constexpr uint32_t kConfLogs = 1;
constexpr uint32_t kEndTimeout = 20000;                       // ms
constexpr std::string_view kNoRealEnd = "Warning 11071106 ";  // in the text of an event that ends nothing

/// Has the client return to the servers that it used before the conference.
void RecoverDeployMode(int32_t mode, const char* occasion) {
    const tagQvoDeployMode record{mode, 1, 0};
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_DEPLOY_MODE, 0, 0, &record, sizeof record);
    LOG(Info) << occasion << mode;
}

/// Whether the servers have ended the conference without a reason: it has closed, or a break has ended it for
/// this user. They give a reason when a host has removed the user, or the other participant has hung up.
bool HasNoReason(const tagQvoConfEndInfo& end) {
    return end.result == 0 && !end.returnDesc[0];
}

/// Leaves a conference that the user has ended, but that the servers may not have ended. The user has left
/// its media already.
void LeaveWithoutEnd(uint32_t confHandle) {
    GivenUpJoins::GetInstance().NoteLeave(confHandle, oko_confctrl_leave_conf({confHandle, 0, 0, 0}));
}

}  // namespace

// ---- Leaving and ending ----

/// An offline join may have replaced the account's login.
bool ConfFactory::NeedsLoginAfterConf() const {
    return m_stay->isOfflineJoin && !OfflineJoin::GetInstance().IsOfGuest() &&
           !AnonymousJoinConf::GetInstance().IsAnonymousJoin();
}

tagSDKERR ConfFactory::LeaveConfEx(tagQvoLeaveConfMode leaveMode, uint32_t result) {
    LOG(Info) << "leaveMode = " << leaveMode;
    StopAwaitingEnd();
    const bool isForRejoin = leaveMode == QVO_LEAVE_CONF_TO_REJOIN;
    OkoSetGlobalInt32Cfg(CFG_IS_REJOINING, isForRejoin);
    DigitalHumanMgr::GetInstance().LeaveConf();  // reports its own end to the conference
    const uint32_t confHandle = GetConfHandle();
    const bool isUnanswered = !confHandle && m_confJoin && m_confJoin->IsAnswerDue();
    int leaveResult = 0;
    // Without a conference object, the devices may be open from before a break, or already for a join.
    // `m_now` still tells the state before this task, which may have ended the rejoin. A conference object
    // closes them itself.
    const bool hasOpenDevices = !m_conf && (m_confJoin || m_now == Where::Inside);
    if (hasOpenDevices && !isForRejoin) {
        kNmxEngine.silence();
        kRtcEngine.silence();
    }
    // The values are those of the last conference, and not of this call.
    if (m_call) UtEventNotify::ForgetConf();
    if (m_conf) {
        leaveResult = static_cast<int>(m_conf->LeaveConfEx(leaveMode, result));
    } else if (m_confJoin) {
        leaveResult = static_cast<int>(m_confJoin->LeaveConfEx(leaveMode, result));
    } else if (m_stay->reconnector.m_isRejoinConf && !isForRejoin) {
        m_stay->reconnector.ReportLeave(leaveMode, static_cast<int32_t>(result));
    }
    GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
    if (isForRejoin) {
        if (confHandle || isUnanswered) givenUp.NoteLeaveToRejoin(confHandle);
    } else {
        isUnanswered ? givenUp.NoteLeaveUnanswered(leaveResult) : givenUp.NoteLeave(confHandle, leaveResult);
        givenUp.GiveUpRejoin();
    }
    if (!isForRejoin && leaveMode != QVO_LEAVE_CONF_LOGOUT && NeedsLoginAfterConf()) {
        LOG(Info) << "start relogin by leave offline conf";
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_LOGIN_AGAIN);
    }
    const tagSDKERR outcome = DestroyConfAllInOne(leaveMode);
    // The id of the main conference is still needed if the user rejoins a breakout conference and that has
    // ended.
    const bool isRejoiningBreakout = isForRejoin && m_stay->reconnector.GetReconnectInfo().isBreakoutSubConf;
    if (!isRejoiningBreakout) BreakoutConfs::ClearMainConfId();
    return outcome;
}

/// If the servers refuse at once, the user stays in the conference. Otherwise the user has left it, but can
/// join no other before the servers have answered, because they would list the user in both.
tagSDKERR ConfFactory::EndConf(tagQvoEndConfMode endMode) {
    LOG(Info) << "start";
    if (m_call) return RejectConf(m_call->info.confHandle);  // the user is in no conference yet
    StopAwaitingEnd();
    // During a rejoin, the servers do not list the user yet, so the user cannot end the conference.
    if (!m_conf && m_stay->reconnector.m_isRejoinConf) return SDKERR_FAILED;
    tagQvoConfEndInfo endInfo{};
    GetConfEndInfo(&endInfo);
    const uint32_t confHandle = GetConfHandle();
    // A conference that the user is creating ends for all participants, also if the user has not joined it
    // yet.
    if (m_join && m_join->creater) m_join->creater->SetToEnd();
    // If the join is not answered yet, there is no other conference that the user could end.
    const bool isJoining = m_confJoin || m_joinOutcome.IsOutcomeDue();
    if (isJoining && !confHandle) return LeaveAndTell(QVO_LEAVE_CONF, SDKERR_SUCCESS);
    tagSDKERR result = SDKERR_SUCCESS;
    if (m_conf) {
        result = m_conf->EndConf(endMode);
    } else if (m_confJoin) {
        result = m_confJoin->EndConf();
    } else {
        LOG(Error) << "Creating conf process has been stopped!";
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DEL_CONF_RESULT, SDKERR_SUCCESS);
        DestroyConfAllInOne(QVO_LEAVE_CONF_ENDED_LOCALLY);
        return result;
    }
    if (result) return result;
    NoteLeftByUser();
    // The subscription is the account's, and would also hold in the next conference.
    SubscribeSubtitleLang(0);
    const bool needsLogin = NeedsLoginAfterConf();
    // Only conferences on the NMX engine can end in several ways, and only for a user who is inside.
    const bool isProjection = endMode <= QVO_END_PROJECTION_3 && m_conf && m_conf->GetNMXConference();
    DestroyConfAllInOne(QVO_LEAVE_CONF_ENDED_LOCALLY);
    P2PConfRecord& call = P2PConfRecord::GetInstance();
    const int32_t projectionEnd = isProjection ? static_cast<int32_t>(endMode) : -1;
    m_ending = EndingConf{confHandle, endInfo.confId, projectionEnd, needsLogin, call};
    call.ClearAll();
    if (m_timers) m_timers->ending.Start(kEndTimeout);
    return result;
}

/// The user goes on before the servers have confirmed the end of the last conference. This counts as a
/// success.
void ConfFactory::StopAwaitingEnd() {
    if (!m_ending) return;
    LeaveWithoutEnd(m_ending->confHandle);
    FinishEnding(SDKERR_SUCCESS);
}

/// Called once for each conference that the user has ended.
void ConfFactory::FinishEnding(uint32_t result) {
    const EndingConf conf = *std::exchange(m_ending, std::nullopt);
    if (m_timers) m_timers->ending.Stop();
    if (result == SDKERR_TIMEOUT && oko_confctrl_get_confctrl_status() != kLinkConnected) {
        // Otherwise the other participants would stay in it.
        GivenUpJoins::GetInstance().EndLater(conf.confHandle);
    } else if (result != SDKERR_SUCCESS) {
        LeaveWithoutEnd(conf.confHandle);
    }
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_ENDED_RESULT, result);
    const P2PConfRecord nextCall = std::exchange(P2PConfRecord::GetInstance(), conf.call);
    const bool isOver = result == SDKERR_SERVER_NO_SUCH_CONF;  // another host may have ended it just before
    CallbackToQvosdkHelper::OnEndConfResult(isOver ? 0 : static_cast<int>(result), "", conf.confId.c_str(),
                                            conf.projectionEnd);
    P2PConfRecord::GetInstance() = nextCall;
    if (conf.needsLogin) MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_LOGIN_AGAIN);
}

void ConfFactory::LeaveAndReportEnd(tagQvoLeaveConfMode leaveMode, uint32_t result, const char* message) {
    tagQvoConfEndInfo endInfo{};
    GetConfEndInfo(&endInfo);
    const bool wasCreating = FailCreation(result);
    const bool wasJoining = FailPendingJoin(result, message) || wasCreating;
    LeaveConfEx(leaveMode, 0);
    if (!wasJoining) CallbackToQvosdkHelper::OnConfEndedNotify(result, message, &endInfo);
}

void ConfFactory::LeaveForPushedMsg(tagQvoLeaveConfMode leaveMode) {
    if (IsInConf()) {
        LeaveAndReportEnd(leaveMode, SDKERR_LEFT_BY_SELF, "");
    } else {
        LeaveConfEx(leaveMode, 0);
    }
}

/// If the application still waits for the outcome of its join, reports a failure and returns true.
bool ConfFactory::FailPendingJoin(uint32_t result, const char* message) {
    if (!m_joinOutcome.IsOutcomeDue() || m_stay->reconnector.m_isRejoinConf) return false;
    m_joinOutcome.Fail(result ? result : tagSDKERR{SDKERR_CONF_ENDED_UNKNOWN}, message);
    return true;
}

/// A running join ends with its conference. If the application knows the conference already, only the
/// conference's end is reported, by the caller.
void ConfFactory::EndPendingJoin() {
    if (!m_joinOutcome.IsOutcomeDue() || m_stay->reconnector.m_isRejoinConf) return;
    m_joinOutcome.IsConfKnown() ? m_joinOutcome.Reset() : m_joinOutcome.Fail(SDKERR_LEFT_WHILE_JOINING);
}

// ---- The clean-up after each conference ----

/// Before a rejoin, this keeps what the next join needs. It also keeps the record for rejoining after a
/// crash, because the user may restart the application instead of waiting.
tagSDKERR ConfFactory::DestroyConfAllInOne(tagQvoLeaveConfMode leaveMode) {
    LOG(Info) << "start: " << leaveMode;
    const bool isForRejoin = leaveMode == QVO_LEAVE_CONF_TO_REJOIN;
    DigitalHumanMgr::GetInstance().EndTask();  // while the Stay still knows who has opened the microphone
    if (!isForRejoin) {
        FailCreation(SDKERR_LEFT_WHILE_JOINING);
        EndPendingJoin();
        ForgetJoinData();
    }
    m_joinOutcome.Reset();
    UtEventNotify::State().joinConfType = 0;
    UtEventNotify::UpdatJoinConfCryptoSuiteType(0);

    const tagSDKERR result = ReportRecordingAndLogs(isForRejoin);
    CleanConfCache();
    if (!isForRejoin) LeaveForGood(leaveMode, result);
    NMXAdaptor::SetVideoMaxRecvBandwidth(0);
    AuxDataConfMang::GetInstance()->SetRecvMaxBandwidth(0, 1);
    commonutil::LogBusiness::DoAsyncDelete(kConfLogs);
    CallbackToQvosdkHelper::ClearVideoViewInfo(!isForRejoin);
    if (!isForRejoin) ParticipantUserHelper::GetInstance().Clear();
    UnInit(isForRejoin);
    if (!isForRejoin) {
        DeviceManager& devices = DeviceManager::GetInstance();
        devices.ForgetDevicesToReopen();
        devices.RestorePreviewOutsideConf();
    }
    UtEventNotify::UpdateIsYelLogined(false);
    DigitalHumanMgr::GetInstance().LeaveConf();
    // If the application ended before the record for a rejoin is cleared, its next start would offer one.
    if (!isForRejoin) AskDisk([] { return true; }, &UserDisk::Post);
    return result;
}

void ConfFactory::ForgetJoinData() {
    UseAliases();  // the servers may have set other aliases
    if (Cfg(CFG_TOKEN_EXPIRY_IS_DUE) == 1) {
        LOG(Info) << "need notify jwtToken is expired";
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_TOKEN_EXPIRED, 1);
    }
    OkoSetGlobalInt32Cfg(CFG_TOKEN_EXPIRY_IS_DUE, 0);
    AuxDataConfMang::GetInstance()->SetShareSessionId("");
    AnonymousJoinConf::GetInstance().ClearAnonymousRequestInfoConfPwd();
}

/// Keeps the state of the cloud recording until the conference ends. The conference object may end before, in
/// a rejoin or in the waiting room, or begin anew in a breakout conference.
void ConfFactory::KeepCloudRecording() {
    const ConfCtrlManager* ctrlMgr = m_conf ? m_conf->GetConfCtrlMgr() : nullptr;
    if (const auto recording = ctrlMgr ? ctrlMgr->GetCloudRecording() : std::nullopt) {
        m_stay->cloudRecording = recording;
    }
}

tagSDKERR ConfFactory::ReportRecordingAndLogs(bool isForRejoin) {
    KeepCloudRecording();
    if (m_stay->cloudRecording && !isForRejoin) {
        MsgCenter::NotifyUI<UIMSG_NOTIFY_RECORD_WHEN_END_CONF>(0, 0, &*m_stay->cloudRecording);
    }
    if (m_conf) {
        OnUploadKeyLogNotify();
        UtEventNotify::SetConfId(m_conf->GetConfDetail().confStatus.confId);
        return SDKERR_SUCCESS;
    }
    if (m_confJoin) {
        LOG(Info) << "m_pConf is nullptr, m_confJoin exist";
        return SDKERR_SUCCESS;
    }
    // This task has ended a join, a creation or a rejoin, whose objects are gone already.
    if (m_now == Where::Joining || m_now == Where::Inside) return SDKERR_SUCCESS;
    LOG(Error) << "m_pConf not exist";
    return SDKERR_CONF_NOT_EXIST;
}

/// Ends the login that was made for the conference, and forgets what was kept for a rejoin.
void ConfFactory::LeaveForGood(tagQvoLeaveConfMode leaveMode, tagSDKERR result) {
    LogoutNonceConf();
    AnonymousJoinConf::GetInstance().ForceLogoutAnonymousConf(leaveMode);
    ClearPublicConfParamCache();
    // After a conference of another corporation, the account logs in to its own servers again anyway.
    if (!m_servers.corpId.empty()) m_settings.isTemplateSwitchPending = false;
    NotifyLeaveConf();
    CallbackToQvosdkHelper::ClearVideoQualityLevels();
    CallbackToQvosdkHelper::EndVote();
    // Only if the user has no virtual background. Otherwise the participants of the next conference would see
    // the user's room until the model is loaded again.
    if (GetDevices().m_userDeviceConfig.virtualBackgroundMode == 0) {
        NMXAdaptor::UnloadVideoBackgroundProcessModel();
    }
    if (const int32_t mode = Cfg(CFG_SERVER_DEPLOY_MODE, -1); mode > -1) {
        RecoverDeployMode(mode, "server notify: recover to ");
    }
    OkoSetGlobalInt32Cfg(CFG_SERVER_DEPLOY_MODE, -1);
    OkoSetGlobalInt32Cfg(CFG_SELF_ROLE, -1);
    m_stay->reconnector.ClearReconnectInfo();  // the reports below depend on whether the user rejoins
    if (leaveMode != QVO_LEAVE_CONF_ENDED_LOCALLY && leaveMode != QVO_LEAVE_CONF_REJOIN_FAILED) {
        CallbackToQvosdkHelper::OnLeaveConfResult(result, "");
    }
    CallbackToQvosdkHelper::ClearConfCache();
}

void ConfFactory::NotifyLeaveConf() {
    const bool hasConfCorpId = !m_servers.corpId.empty();
    LOG(Info) << "Reset Template: " << m_servers.corpId;
    SipRegister::GetInstance().NotifyLeaveConf(hasConfCorpId);
    if (hasConfCorpId) {
        oko_confctrl_destory_wss_and_set_status();
        SipRegister::GetInstance().LogOut();
        SetConfCorpID("");
    }
    SetConfRegionName("");
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_CONF_LEFT);
    // The client may answer the login before it gets this event.
    AnonymousJoinConf::GetInstance().GiveUpLogin();
    const bool wasQuickJoin = std::exchange(AnonymousJoinConf::GetInstance().isQuickJoin, false);
    if (const int32_t mode = Cfg(CFG_DEPLOY_MODE, -1); mode != -1 && wasQuickJoin) {
        RecoverDeployMode(mode, "recover deploy mode by leave conf ");
    }
}

void ConfFactory::SwitchTemplateBack() {
    const tagQvoTemplateSwitch ownServers{};
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_SWITCH_TEMPLATE, 0, 0, &ownServers,
                                              sizeof ownServers);
}

// ---- The server ends the conference ----

/// The conference is over for all participants, or for the user alone: a host has removed the user, or the
/// servers have lost the connection.
void ConfFactory::OnConfEnded(const OkoMsgData& msg) {
    const uint32_t confHandle = msg.param1;
    const QVOSDK::tagJoinStatusType joinStatus = GetJoinStatus();
    LOG(Info) << "OnConfEnded " << confHandle << ", joinStatus: " << static_cast<int32_t>(joinStatus);
    const auto* info = Payload<tagCONFCTRL_S_END_CONF_INFO>(msg);
    // 0 while the user returns from a breakout conference.
    const uint32_t currentHandle = m_conf ? m_conf->GetConfDetail().confHandle : 0;
    const bool isCurrent = currentHandle && currentHandle == confHandle;
    const bool isBeingJoined = !currentHandle && m_confJoin && m_confJoin->MayBeAboutThisJoin(msg);
    const bool isWaiting = isBeingJoined && ConfJoin::IsWaitingToEnter(joinStatus);
    // When a host removes the user, a rejoin may have begun before this event comes, because the media
    // servers refuse the user first. Or the user had just left to rejoin.
    const bool isRemoved = info && info->result == SDKERR_SERVER_REMOVED_BY_HOST &&
                           m_stay->reconnector.WasLastConnection(confHandle);
    if (!info || !(isCurrent || isBeingJoined || isRemoved)) {
        LOG(Warn) << "conf not exist";
        return;
    }
    tagQvoConfEndInfo endInfo{};
    GetConfEndInfo(&endInfo);
    COPY_FIELDS(endInfo, *info, result, returnDesc, endValue, endText);
    endInfo.endType = info->endType >= 0 && info->endType <= 3 ? info->endType : -1;
    if (!isWaiting) return EndConfByCall(endInfo);

    // The break may have ended the conference for this user alone.
    if (HasNoReason(endInfo) && m_stay->reconnector.IsEndOfBreak()) {
        return m_stay->reconnector.RejoinConfByReconnect(REJOIN_CONF_ENDED);
    }
    LOG(Info) << "conf end on waiting";
    LeaveConfEx(QVO_LEAVE_CONF_ENDED_LOCALLY, endInfo.result);
    CallbackToQvosdkHelper::OnConfEndedNotify(endInfo.result, endInfo.returnDesc, &endInfo);
}

/// Handles the end for a user who does not wait to be let in. After a break, the library joins again. When a
/// breakout conference closes, it returns to the main conference. In all other cases, also when a host has
/// removed the user, the user leaves, and the application is told.
void ConfFactory::EndConfByCall(const tagQvoConfEndInfo& endInfo) {
    LOG(Info) << "EndConfByCall";
    if (std::string_view(endInfo.returnDesc).find(kNoRealEnd) != std::string_view::npos) return;
    ConfReconnector& reconnector = m_stay->reconnector;
    // A call is not rejoined after a break if the user has not accepted it, or if the servers were too busy
    // to let the user in. The next conference may have the same id.
    const bool isRefused = GetJoinStatus() == QVOSDK::JOIN_STATUS_NONE && !IsJoinUnanswered() &&
                           !m_stay->hasBeenInside && !reconnector.m_isRejoinConf;
    if (!m_call && !isRefused && reconnector.NeedRejoinByReconnect(endInfo)) {
        // A join that is not answered yet could let the user into the conference that has ended. So another
        // join replaces it.
        const bool isReplaced = IsJoinUnanswered() && (ReturnFromBreakout(SERVER_BREAKOUT_CLOSES) ||
                                                       reconnector.RejoinAfterFailedMove());
        if (!isReplaced) reconnector.RejoinConfByReconnect(REJOIN_CONF_ENDED);
        return;
    }
    const bool isClosed = HasNoReason(endInfo);
    // Once a host has stopped all breakout conferences, the servers may name any reason for their end.
    const bool areBreakoutsStopped = endInfo.result != SDKERR_SERVER_REMOVED_BY_HOST &&
                                     BreakoutConfs::GetDynamicBreakoutSubcofList().empty();
    const bool isBreakoutClosed = isClosed || areBreakoutsStopped;
    if (isBreakoutClosed && (ReturnFromBreakout(SERVER_BREAKOUT_CLOSES) || ReturnFromClosedBreakout()))
        return;
    // The user was let in from the waiting room during a break, and NeedRejoinByReconnect does not know the
    // conference yet.
    const bool isFromWaitingRoom = isClosed && m_joinOutcome.IsConfKnown() && reconnector.IsEndOfBreak();
    // A join that is not answered yet goes on: if the conference is over, the media room refuses the user. A
    // viewer of the live stream has no media room, so the library joins again.
    const bool canJoinGoOn =
        IsJoinUnanswered() && !m_confJoin->GetConfJoinContext().confJoinParam.isLiveWebinarAudience;
    if (isFromWaitingRoom && (canJoinGoOn || reconnector.RejoinAfterFailedMove())) return;
    LOG(Info) << "Leave conf. result: " << endInfo.result << ", reason: " << endInfo.returnDesc;
    const bool isReturning =
        m_confJoin && m_confJoin->GetConfJoinContext().confJoinParam.joinType == kReturnToMain;
    // A user who was inside is told only of the end.
    if (reconnector.m_isRejoinConf || isReturning) m_joinOutcome.Reset();
    const bool wasJoining = FailPendingJoin(endInfo.result, endInfo.returnDesc);
    LeaveConfEx(QVO_LEAVE_CONF_ENDED, endInfo.result);
    if (!wasJoining) CallbackToQvosdkHelper::OnConfEndedNotify(endInfo.result, "", &endInfo);
}

void ConfFactory::HandleConfOver() {
    tagQvoConfEndInfo endInfo{};
    GetConfEndInfo(&endInfo);
    m_stay->reconnector.ClearReconnectInfo();
    if (ReturnFromClosedBreakout()) return;
    LOG(Info) << "the conference is over";
    m_joinOutcome.Reset();  // a user who was inside is told only of the end
    LeaveConfEx(QVO_LEAVE_CONF_ENDED, 0);
    CallbackToQvosdkHelper::OnConfEndedNotify(SDKERR_SUCCESS, "", &endInfo);
}

void ConfFactory::OnEndConfResult(const OkoMsgData& msg) {
    const uint32_t confHandle = msg.param1;
    const uint32_t result = msg.param2;
    if (!m_ending || m_ending->confHandle != confHandle) {
        LOG(Warn) << "no request is pending for the end of " << confHandle;
        return;
    }
    UtEventNotify::FinishUtEventEndConf(static_cast<int32_t>(result));
    commonutil::LogBusiness::DoAsyncDelete(kConfLogs);

    const auto* info = Payload<tagCONFCTRL_S_END_CONF_RESULT>(msg);
    if (info) m_ending->projectionEnd = info->projectionEndReason;
    if (info && *info->confId) m_ending->confId = info->confId;
    LOG(Info) << "OnEndConfResult start, confHandle: " << confHandle << ", result: " << result
              << ", projectionEndReason: " << m_ending->projectionEnd;
    FinishEnding(result);

    DeviceManager& devices = DeviceManager::GetInstance();
    devices.StopCollectionMicLevel(true);
    devices.ResetVideoRenderExt();
}

/// The id to report a conference's end with: that of the main conference, or of the join.
std::string ConfFactory::ConfIdForEnd() {
    if (m_conf) {
        std::string mainConfId = BreakoutConfs::GetMainConfId();
        return mainConfId.empty() ? m_conf->GetConfDetail().confStatus.confId : mainConfId;
    }
    if (m_confJoin) return m_confJoin->GetConfJoinContext().confJoinParam.confId;
    return m_stay->reconnector.GetReconnectInfo().rejoinParam->confId;
}

tagSDKERR ConfFactory::LeaveAndTell(tagQvoLeaveConfMode leaveMode, tagSDKERR result) {
    tagQvoConfEndInfo info{};
    GetConfEndInfo(&info);
    info.result = result;
    if (result == SDKERR_SUCCESS) NoteLeftByUser();
    // The end of a conference that the user has ended is reported separately.
    const bool isOutside = !IsInConf();
    EndPendingJoin();
    // A creation that is given up has no conference yet whose end could be reported.
    const bool wasCreating = FailCreation(SDKERR_LEFT_WHILE_JOINING);
    if (result || !(isOutside || wasCreating)) {
        CallbackToQvosdkHelper::OnConfEndedNotify(result ? result : tagSDKERR{SDKERR_LEFT_BY_SELF}, "", &info,
                                                  result == SDKERR_SUCCESS);
    }
    ClearPublicConfParamCache();
    return LeaveConfEx(leaveMode, 0);
}

// ---- The media room has refused the user ----

bool ConfFactory::ReturnToLiveWebinar(int result) {
    return m_confJoin && m_confJoin->ReturnToLiveWebinar(result);
}

bool ConfFactory::HandleNoAnswer() {
    return m_confJoin && m_confJoin->HandleNoAnswer();
}
bool ConfFactory::AskForRoomAgain() {
    return m_confJoin && m_confJoin->AskForRoomAgain();
}
void ConfFactory::StopAskingForRoom() {
    if (m_confJoin) m_confJoin->StopAskingForRoom();
}

void ConfFactory::FailInRoom(const tagCONFCTRL_S_LEAVE_CONF_PARAM& leaveRequest, tagSDKERR result,
                             const std::string& message) {
    GivenUpJoins::GetInstance().NoteLeave(leaveRequest.confHandle, oko_confctrl_leave_conf(leaveRequest));
    m_joinOutcome.Fail(result, message.c_str());
    DestroyConfJoin();
    AnonymousJoinConf::GetInstance().LogoutAnonymousConf();
    DeviceManager::GetInstance().StopCollectionMicLevel(true);
    LogoutNonceConf();
    NotifyLeaveConf();
}

void ConfFactory::ForceLogoutAnonymousConf(tagQvoLeaveConfMode leaveMode) {
    AnonymousJoinConf::GetInstance().ForceLogoutAnonymousConf(leaveMode);
}

// ---- Moves that do not end the user's Stay ----

int ConfFactory::ResetConfForBreakoutLeave() {
    KeepCloudRecording();
    if (m_conf) OnUploadKeyLogNotify();
    const tagSDKERR result = m_conf ? m_conf->ResetAfterLeave(QVO_LEAVE_CONF) : tagSDKERR{SDKERR_SUCCESS};
    if (CallbackToQvosdkHelper::GetIsSettingLanguageChannel()) {  // the answer will not come any more
        CallbackToQvosdkHelper::OnSetLanguageChannelResult(SDKERR_JOIN_INTERPRET_ROOM, kNoLanguageChannel);
    }
    CallbackToQvosdkHelper::OnEndBreakoutConfNotify();
    return static_cast<int>(result);
}

void ConfFactory::MoveToBreakoutConf(const std::string& confId, const SecretText& confPwd) {
    const ConfStatus* presentConf = m_conf ? &m_conf->GetConfDetail().confStatus : nullptr;
    if (presentConf && presentConf->confId == BreakoutConfs::GetMainConfId()) {
        const DeviceState& devices = GetDevices();
        m_stay->mainConf = {.pwd = SecretText(presentConf->ForRole(presentConf->confRole)),
                            .isCameraOpen = devices.m_camDetail.IsToStayOpen(),
                            .isMicOpen = devices.m_micDetail.IsToStayOpen(),
                            .isMicToOpen = devices.m_devicesToReopen.HasMic()};
    }
    ResetConfForBreakoutLeave();
    EnterBreakoutConfOneKey(confId, confPwd, false, false);
}

/// The user may have asked to leave the breakout conference. Then the answer may not come any more, and if
/// the user wanted to go to another breakout conference, that closes as well.
bool ConfFactory::ReturnFromClosedBreakout() {
    const std::string mainConfId = BreakoutConfs::GetMainConfId();
    if (!m_conf || !m_conf->GetConfDetail().IsBreakoutSubConf() || mainConfId.empty()) return false;
    const ConfCtrlManager* control = m_conf->GetConfCtrlMgr();
    const bool hasAskedToLeave = control && control->IsPreLeavePending();
    const bool isReturnWanted = hasAskedToLeave && m_move.joinType == kReturnToMain;
    if (hasAskedToLeave && !isReturnWanted) qvoconflogic::TellBreakoutRefused(SERVER_BREAKOUT_CLOSES);
    if (!isReturnWanted) CloseDevicesOpenedForBreakout();
    ResetConfForBreakoutLeave();
    EnterBreakoutConfOneKey(mainConfId, MainConfPwd(), !isReturnWanted, false);
    return true;
}

bool ConfFactory::IsSentToWaitingRoomEarly(const OkoMsgData& msg) {
    if (!m_confJoin || !m_confJoin->IsAnswerDue()) return false;
    m_confJoin->HandleSentToWaitingRoom(msg);
    return true;
}

/// A password also decides the role. The user's own password is used only if the role has not changed since
/// the join and the password is still valid. Otherwise, and for a user who was called and has none, it is the
/// conference's password for the present role.
const char* ConfFactory::PresentPassword(const ConfInfoRecord& conf) {
    const ConfStatus& status = conf.confStatus;
    const SecretText& joinPassword = conf.m_confSecretText;
    const char* rolePassword = status.ForRole(status.confRole);
    const bool hasPasswordForRole = status.confRole == conf.joinedRole && !joinPassword.empty();
    const bool isValid = !*rolePassword || joinPassword == status.chairmanPwd ||
                         joinPassword == status.generalPwd || joinPassword == status.audiencePwd;
    return !conf.m_hasRecvPartInfo || (hasPasswordForRole && isValid) ? joinPassword.c_str() : rolePassword;
}

void ConfFactory::ReturnToWaitingRoom() {
    if (m_confJoin) {
        ConfJoinContext::JoinResult& joinResult = m_confJoin->GetConfJoinContext().joinResult;
        joinResult.joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
        m_stay->reconnector.NoteWaiting({joinResult.startTime, joinResult.roomId});
    }
    // The user is let in again with this password. The one of the join may have changed, or may belong to a
    // role that the user has handed on.
    const ConfInfoRecord* conf = m_conf ? &m_conf->GetConfDetail() : nullptr;
    if (m_confJoin && conf) {
        m_confJoin->GetConfJoinContext().confJoinParam.confPwd = SecretText(PresentPassword(*conf));
    }
    tagQvoSignatureInfo waitingRoom{};
    waitingRoom.joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
    if (conf) {
        const ConfStatus& status = conf->confStatus;
        COPY_FIELDS(waitingRoom, status, confId, vmrConfId, confSubject, scheduserName, startTime, endTime,
                    audienceJoinUri, mediaType, immediatelyConfStartMode, forbiddenOpenCamera);
        waitingRoom.audiencePwd = SecretText(copying::TextOf(status.audiencePwd));
        waitingRoom.role = static_cast<uint32_t>(status.confRole);
        waitingRoom.confServerType = conf->m_confServerType;
        waitingRoom.isWebinar = conf->m_isWebinar;
        waitingRoom.isSupportE2E = conf->isChipEncrypt;
        waitingRoom.defaultViewSharePolicy = conf->m_defaultViewSharePolicy;
    }
    ConfJoin::KeepHandInWaitingRoom();
    if (m_conf) OnUploadKeyLogNotify();  // the user may leave from there
    DestroyConfObject();
    DeviceManager::GetInstance().RestorePreviewWhileWaiting();
    if (m_confJoin) m_confJoin->SubscribeWhileWaiting();
    // The servers may never tell what a host has done after this, but still during the break.
    if (m_confJoin && m_stay->reconnector.IsEndOfBreak()) m_confJoin->TryToEnterLater();
    // The media room was still being joined, so the join ends in the waiting room.
    if (m_joinOutcome.IsOutcomeDue()) m_joinOutcome.SucceedWaiting(waitingRoom);
}

int ConfFactory::ResetConfForRejoin() {
    if (!m_conf) return SDKERR_SUCCESS;
    OkoSetGlobalInt32Cfg(CFG_IS_REJOINING, 1);  // until the user has joined the next media room
    const uint32_t confHandle = m_conf->GetConfDetail().confHandle;
    const tagSDKERR result = m_conf->ResetAfterLeave(QVO_LEAVE_CONF_TO_REJOIN);
    m_conf->GetConfDetail().confHandle = confHandle;
    return static_cast<int>(result);
}
