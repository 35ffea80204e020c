/*
 * Takes a join from its start to the entry into the conference's servers, and keeps the waits on
 * the way. Start chooses between the offline join, the management server and sink mode. With the
 * management server, the link comes first, then the authentication information, and HandleAuthInfo
 * or HandleAuthFailure decides how the join goes on. m_wait says what is being awaited and m_limit
 * bounds that wait, so GoOn has to end one step before the next one begins. An offline join can
 * run beside the normal one, and the process status in OfflineJoin settles which of them yields.
 */
#include "conffactory/Join.h"

#include <utility>

#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/AuthInfoQuestions.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/LateAnswers.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/OfflineJoinTemplate.h"
#include "conffactory/OkoLink.h"
#include "conffactory/SipRegister.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo/sdk/meeting_info.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/ResultCodes.h"

namespace {

// Time limits, in milliseconds.
constexpr uint32_t kRunningLoginTimeout = 30000;
constexpr uint32_t kMngLinkTimeout = 10000;
// Limits the wait for authentication information only when a conference is being rejoined.
// GetConfAuthInfo starts no such wait for a first join.
constexpr uint32_t kMngAnswerTimeout = 10000;
constexpr uint32_t kLoginOrServersTimeout = 45000;

bool HasGuaranteedAddresses() {
    return OfflineJoinTemplate::GetInstance().CheckGuaranteedIpAddresses();
}

/// The application was told that the join goes on, so a refusal is reported as a failure.
void FailIfRefused(tagSDKERR result) {
    JoinOutcome::GetInstance().EndIfRefused(result, true);
}

}  // namespace

// Either message can arrive when the join has already moved on. Both handlers therefore check the
// present wait or the pending records first, and do nothing if theirs is over.
const MsgRow<Join> Join::kRows[] = {
    {CONFCTRL_E_EVT_CONF_OPERATE_TIMEOUT, &Join::OnConfOperateTimeOut},
    {JOIN_CONF_YEL_MNG_LINK_TIMER_TIME_OUT, &Join::HandleJoinConfYelMngLinkTimerTimeout},
};

// One timer serves the different waits. HandleLimit reads m_wait and m_isLoginUnderWay to find out
// which of them has run out.
Join::Join() : m_limit("Join::HandleLimit", [this] { HandleLimit(); }), m_messages(*this, kRows) {}

/// Also ends the login of a guest or by a nonce, which would otherwise lead into the conference.
void Join::Close() {
    // Has to be read before GoOn, which sets m_wait to Nothing. The logout at the end depends on
    // it.
    const bool isNonceUnused = m_wait == Wait::Nonce;
    if (m_wait == Wait::GuestLogin) AnonymousJoinConf::GetInstance().GiveUpLogin();
    GoOn();
    answerLimit.StopTimer();
    m_messages.Close();
    LateAnswers::GetInstance().GiveUp();
    AuthInfoQuestions::GetInstance().GiveUp();
    if (creater) creater->Close();
    if (isNonceUnused) GetConfFactory()->LogoutNonceConf();
}

// ---- Waiting ----

void Join::Await(Wait wait, uint32_t limit) {
    // Replaces an earlier wait, since there is one m_wait and one timer. The pending records and
    // m_isLoginUnderWay are left as they are, which lets AwaitLogin and AwaitServers set theirs
    // first.
    m_wait = wait;
    m_limit.Start(limit);
}

// Ends the present wait and drops whatever was kept for it. Call it before the next step and not
// after, because that step may begin a wait of its own, which this would cancel. References into
// the pending records are invalid afterwards.
void Join::GoOn() {
    m_wait = Wait::Nothing;
    m_isLoginUnderWay = false;
    m_limit.Stop();
    m_pendingJoin.reset();
    m_pendingCreation.reset();
}

void Join::HandleLimit() {
    if (m_wait == Wait::MngLink) return HandleJoinConfYelMngLinkTimerTimeout({});
    // Giving up the question first keeps its answer from competing with the timeout. The failure
    // then takes the same path as a refusal by the server, with no record to go with it.
    if (m_wait == Wait::MngAnswer) {
        AuthInfoQuestions::GetInstance().GiveUp();
        return HandleAuthAnswer(SDKERR_TIMEOUT, nullptr);
    }
    LOG(Warn) << "timeout.";
    // A login that is under way gets 30 seconds, and then the join is attempted with cached data.
    // In the other waits, conference control is asked to raise its timeout event, and the handler
    // is called directly only if that request fails.
    if (m_isLoginUnderWay) {
        ConfJoinJudgement::GetInstance().JoinConfUsingCache();
    } else if (oko_confctrl_conf_operate_timeout()) {  // otherwise its event ends the wait
        OnConfOperateTimeOut({});
    }
}

// Gives the present wait a fresh 45 seconds without changing what is awaited.
void Join::StartConfOperateTimer() {
    m_limit.Start(kLoginOrServersTimeout);
}

// The flag decides both the length of the wait and what follows it: 30 seconds and then
// JoinConfUsingCache if it is true, 45 seconds and then the operation timeout if it is false.
void Join::AwaitLogin(Wait login, bool isUnderWay) {
    m_isLoginUnderWay = isUnderWay;
    Await(login, isUnderWay ? kRunningLoginTimeout : kLoginOrServersTimeout);
}

// From here on answerLimit bounds the join, not m_limit, which GoOn has stopped. m_wait has to be
// set after GoOn, which would reset it.
void Join::AwaitAnswer(Wait answer) {
    GoOn();
    m_wait = answer;
    answerLimit.StartTimer();
}

void Join::AwaitLoginToCreate(const tagQvoCreateConfInfo& info) {
    // The record is kept so that OnConfOperateTimeOut can tell a creation from a join and report
    // its values.
    m_pendingCreation.emplace(info);
    // With an earlier login, the creation can go on if the new one takes too long.
    AwaitLogin(Wait::Login, SipRegister::GetInstance().IsYelLoggedIn());
}

void Join::AwaitServers(const tagQvoOneKeyEnterConfParamEx& pending) {
    if (m_pendingJoin) return;  // other servers are needed by now, but the time limit stays
    m_pendingJoin.emplace(pending);
    Await(Wait::Servers, kLoginOrServersTimeout);
}

void Join::OnConfOperateTimeOut(const OkoMsgData&) {
    // The join has gone on already.
    if (!m_pendingCreation && !m_pendingJoin && m_wait != Wait::Nonce) return;
    // Joins and nonce logins end as if answerLimit had expired. A creation has its own ending
    // below, with a usage event and FailCreation.
    LOG(Warn) << "conf operate time out.";
    if (!m_pendingCreation) return answerLimit.HandleTimerOutNotify();

    const tagQvoCreateConfInfo& pending = **m_pendingCreation;
    // The other values, such as the invited participants, are left out, because they had no effect.
    WipedRecord<tagQvoCreateConfInfo> reported;
    COPY_FIELDS(*reported, pending, subject, mediaType, noPassword, isRecordConf);
    reported->exConfigInfo.isOpenWaitingRoom = pending.exConfigInfo.isOpenWaitingRoom;
    UtEventNotify::AddUtEventCreateConf(SDKERR_CONF_OPERATE_TIMEOUT, *reported, "", "");
    GetConfFactory()->NotifyLeaveConf();  // a join does this when it leaves
    // Tells the two causes apart: with a login it was the operation that took too long, without
    // one the login never came about.
    const bool isLoggedIn = SipRegister::GetInstance().IsYelLoggedIn();
    GetConfFactory()->FailCreation(isLoggedIn ? SDKERR_CONF_OPERATE_TIMEOUT : SDKERR_NOT_LOGGED_IN);
}

// ---- To the management server ----

tagSDKERR Join::Start(const tagQvoConfAdvanceSet& wanted) {
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    // If the conference was joined without the management server, ConfReconnector rejoins it in the same way,
    // and not from here.
    if (offlineJoin.GetCouldJoinUseOfflineJoinProcess() && !param.isReconnectJoin) {
        return offlineJoin.StartNormalOfflineJoin(param, wanted);
    }
    // Here both joins run at once. The result of the offline one is ignored, because the normal
    // join below decides what the caller gets. HandleAuthInfo and HandleAuthFailure later settle
    // which of the two goes on.
    if (HasGuaranteedAddresses() && !offlineJoin.GetConfMngDetectOk() && !param.isReconnectJoin) {
        offlineJoin.StartNormalOfflineJoin(param, wanted);  // beside the normal join
    }
    // Success means only that the join is waiting. HandleYelMngLinkStatusChange or the time limit
    // takes it further.
    if (NeedWaitYelMngLinkEstablished()) return SDKERR_SUCCESS;
    return NeedBuildMngWss() ? GetConfAuthInfo() : JoinSinkConf();
}

/// Returns false if conferences have no management server here.
bool Join::NeedBuildMngWss() {
    // One matching setting is enough. The comparisons differ: a value of 2 counts for
    // CFG_SINK_MODE_115, which needs only to be nonzero, but not for the others, which have to be
    // 1. A guest's join counts as well, whatever the settings are.
    const bool isSinkMode = Cfg(CFG_DEPLOY_MODE, -1) == 1 || Cfg(CFG_SINK_MODE_114) == 1 ||
                            Cfg(CFG_SINK_MODE_115) != 0 || Cfg(CFG_SINK_MODE_92) == 1 ||
                            AnonymousJoinConf::GetInstance().IsAnonymousJoin();
    if (isSinkMode) LOG(Info) << "In sink mode, do not need yel wss";
    return !isSinkMode;
}

bool Join::NeedWaitYelMngLinkEstablished() {
    // The order matters, because AwaitMngLink starts a wait. In sink mode it must not be reached.
    return NeedBuildMngWss() && AwaitMngLink();
}

/// Waits for the link to the management server. Returns false if it is not being made.
bool Join::AwaitMngLink() {
    if (oko_confctrl_get_link_status(kMngLink) != kLinkConnecting) {
        LOG(Info) << "link is not connecting";
        return false;
    }
    Await(Wait::MngLink, kMngLinkTimeout);
    return true;
}

// Skips the check for sink mode that Start makes. Success can mean that the link is still awaited.
tagSDKERR Join::GetConfAuthInfoWhenLinked() {
    return AwaitMngLink() ? tagSDKERR{SDKERR_SUCCESS} : GetConfAuthInfo();
}

void Join::HandleYelMngLinkStatusChange() {
    if (m_wait != Wait::MngLink) return;
    if (oko_confctrl_get_link_status(kMngLink) == kLinkConnecting) return;  // it is still being made
    // Any state but connecting ends the wait, even a failed link. The question is then asked all
    // the same, and a refusal of it is reported as the failure of the join.
    GoOn();
    FailIfRefused(GetConfAuthInfo());
}

void Join::HandleJoinConfYelMngLinkTimerTimeout(const OkoMsgData&) {
    // Both m_limit and the timer message lead here. Whichever comes second finds the wait over and
    // is ignored.
    if (m_wait != Wait::MngLink) return;
    LOG(Warn) << "timeout";
    GoOn();
    if (oko_confctrl_get_link_status(kMngLink) == kLinkConnected) {
        FailIfRefused(GetConfAuthInfo());
    } else {
        // Goes through the common failure path, so that a rejoin can still use the servers it
        // knows, and a first join can still turn to the offline join.
        HandleAuthFailure(SDKERR_TIMEOUT, "");
    }
}

tagSDKERR Join::JoinSinkConf() {
    const bool isReconnectJoin = param.isReconnectJoin != 0;
    LOG(Info) << "join in sink mode,isReconnectJoin: " << isReconnectJoin;
    ConfReconnector& reconnector = ConfReconnector::GetInst();
    reconnector.SetIsReconnectJoin(isReconnectJoin);
    UtEventNotify::State().isSinkJoinConf = 1;
    WipedRecord<tagQvoOneKeyEnterConfParamEx> joinParam;
    joinParam->advanceSet = advanceSet;
    COPY_FIELDS(*joinParam, param, confId, isVideoConf, joinOption, inviteMode, isReconnectJoin,
                isOfflineJoin, isUseTempToken, isLiveWebinarAudience, joinExtra2);
    CopyText(joinParam->confPwd, param.confPassword.view());
    // No management server names the engine in this mode. A rejoin takes the one from before the
    // break, and any other join uses NMX.
    joinParam->confServerType = reconnector.m_isRejoinConf  // a guest's conference may use either engine
                                    ? reconnector.GetReconnectInfo().rejoinParam->confServerType
                                    : static_cast<int32_t>(QVOSDK::CONF_SERVER_NMX);
    joinParam->joinExtra1 = 1;
    const tagSDKERR result = GetConfFactory()->EnterConfOneKeyEx(&*joinParam);
    LOG(Info) << "join in sink mode,result: " << result;
    return result;
}

// ---- The conference's authentication information ----

tagSDKERR Join::GetConfAuthInfo() {
    LOG(Info) << "start GetConfAuthInfo confId = " << param.confId;
    UtEventNotify::State().isSinkJoinConf = 0;
    const tagSDKERR result = AuthInfoQuestions::GetInstance().Ask(
        param.confId, param.confPassword,
        [this](uint32_t result, const tagCONFCTRL_S_CONF_AUTHINFO* info) { HandleAuthAnswer(result, info); });
    // A first join hands the result to its caller. A rejoin returns success in either case: if the
    // question was refused, it enters with what it knows, and otherwise it waits up to 10 seconds
    // for the answer.
    if (!ConfReconnector::GetInst().m_isRejoinConf) return result;
    if (result) {
        EnterConfOfBreak();
    } else {
        Await(Wait::MngAnswer, kMngAnswerTimeout);
    }
    return SDKERR_SUCCESS;
}

/// The management server is away. After a break, the conference is still on the same servers.
void Join::EnterConfOfBreak() {
    LOG(Warn) << "rejoins without the management server";
    const auto& before = ConfReconnector::GetInst().GetReconnectInfo().rejoinParam;
    // The fields that are not copied stay zero or empty. HandleAuthInfo therefore sees no need for
    // a password, and no corporation whose servers the login would have to switch to.
    tagCONFCTRL_S_CONF_AUTHINFO known{};
    COPY_FIELDS(known, *before, isVideoConf, accessNum);
    known.confServerType = static_cast<uint32_t>(before->confServerType);
    HandleAuthInfo(known);
}

// On failure authInfo may be null, as it is after a timeout. A result of 0 must come with a
// record, which is then read without a check.
void Join::HandleAuthAnswer(uint32_t result, const tagCONFCTRL_S_CONF_AUTHINFO* authInfo) {
    if (m_wait == Wait::MngAnswer) GoOn();
    if (result) {
        HandleAuthFailure(result, authInfo ? authInfo->returnDesc : "");
    } else {
        HandleAuthInfo(*authInfo);
    }
}

void Join::HandleAuthFailure(uint32_t result, const std::string& returnDesc) {
    LOG(Error) << "fail, param1: " << result;
    // Comes before the offline join and the reports, so that a rejoin fails here only if the
    // refusal is final.
    if (ConfReconnector::GetInst().m_isRejoinConf && !IsRefusalForGood(result)) return EnterConfOfBreak();
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    if (offlineJoin.CheckNeedOfflineJoin(result)) {
        const bool hasAddresses = HasGuaranteedAddresses();
        const bool isOfflineJoining = offlineJoin.IsUnderWay();
        const bool isRejoinConf = ConfReconnector::GetInst().m_isRejoinConf;
        LOG(Info) << "result: " << result << ", bIpAddrs" << hasAddresses
                  << ", isOfflineJoining: " << isOfflineJoining << ", isRejoinConf: " << isRejoinConf;
        if (!hasAddresses) {
            offlineJoin.SetLastErrorCode(result);
            // If the offline join cannot start, control falls through and the original result is
            // reported, not that of the offline join.
            if (offlineJoin.StartNormalOfflineJoin(param, advanceSet) == SDKERR_SUCCESS) return;
        } else if (isOfflineJoining && !isRejoinConf) {
            // The offline join that was started beside this one goes on, and reports for both.
            offlineJoin.SetLastErrorCode(result);
            offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_AUTH_YIELDS);
            answerLimit.StartTimer();
            return;
        } else {
            offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_IDLE);
        }
    }
    // The next attempt to rejoin needs the login as well.
    if (!ConfReconnector::GetInst().WillTryAgain(static_cast<int>(result)))
        GetConfFactory()->LogoutNonceConf();
    LOG(Error) << "OnRecvAuthInfoResult failed, ret = " << result << " , param.returnDesc = " << returnDesc;
    tagQvoNeedPwdInfo info{};
    CopyText(info.returnDesc, returnDesc);
    // The application gets the description of the failure in this notice before the join itself is
    // ended.
    MsgCenter::NotifyUI<UIMSG_NOTIFY_JOINCONF_NEEDPWD_NOTIFY>(result, 0, &info);
    JoinOutcome::GetInstance().Fail(result, returnDesc.c_str());
}

void Join::HandleAuthInfo(const tagCONFCTRL_S_CONF_AUTHINFO& authInfo) {
    if (authInfo.confServerType != QVOSDK::CONF_SERVER_NMX &&
        authInfo.confServerType != QVOSDK::CONF_SERVER_RTC) {
        return JoinOutcome::GetInstance().Fail(SDKERR_CONF_KIND_UNSUPPORTED);
    }
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    const int32_t processStatus = offlineJoin.GetConfMngProcessStatus();
    // True if the offline join has got ahead, according to the status it left. The status is read
    // before it is overwritten below.
    const bool isOfflineFaster =
        HasGuaranteedAddresses() && (processStatus == OfflineJoin::PROCESS_OFFLINE_AFTER_AUTH ||
                                     processStatus == OfflineJoin::PROCESS_OFFLINE_BESIDE_AUTH);
    // The offline join supports no other engine.
    if (isOfflineFaster && authInfo.confServerType == QVOSDK::CONF_SERVER_NMX) {
        LOG(Info) << " mngProcessStatus: " << processStatus;
        answerLimit.StartTimer();
        // The record is captured by value, since the caller's may be gone when the join resumes.
        // Returning here also holds back the notices and usage data below, so the application
        // hears of the normal join only if it really goes on.
        continueNormalJoin = [this, authInfo] { HandleAuthInfo(authInfo); };
        return offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_AUTH_YIELDS);
    }
    offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_AUTH_DONE);
    if (isOfflineFaster) isOfflineUnderWay = false;

    const auto confServerType = static_cast<int32_t>(authInfo.confServerType);
    UtState& usage = UtEventNotify::State();
    usage.confServerType = usage.joinConfServerType = confServerType;
    tagQvoNeedPwdInfo info{};
    COPY_FIELDS(info, authInfo, needPwd, isVideoConf);
    CopyText(info.confId, param.confId);
    // Without an access number the field stays empty, and the same empty text is passed to
    // EnterAuthorisedConf.
    if (!authInfo.hasNoAccessNum) CopyText(info.accessNum, authInfo.accessNum);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_SERVER_TYPE_NOTIFY, confServerType);
    LOG(Info) << "param.confId = " << info.confId << ", param.needPwd = " << info.needPwd
              << ", param.isVideoConf = " << info.isVideoConf
              << ", confServerType = " << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_JOINCONF_NEEDPWD_NOTIFY>(SDKERR_SUCCESS, 0, &info);

    if (authInfo.needPwd) {
        // Replaces PROCESS_AUTH_DONE from above. The notice just sent already carries needPwd, so
        // the application knows why the join fails.
        offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_NEEDS_PASSWORD);
        JoinOutcome::GetInstance().Fail(SDKERR_SERVER_WRONG_PASSWORD);
    } else {
        EnterAuthorisedConf(authInfo, info.accessNum, confServerType);
    }
    LOG(Info) << "OnRecvAuthInfoResult confServerType:"
              << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType);
    UtEventNotify::AddUtEventGetConfAuthInfo(SDKERR_SUCCESS, authInfo, confServerType);
}

bool Join::ContinueNormalJoin() {
    // Emptied before the call, so a second call returns false, while the local copy keeps the
    // captured record alive as it runs.
    const std::function<void()> goOn = std::exchange(continueNormalJoin, nullptr);
    if (!goOn) return false;
    answerLimit.StopTimer();
    isOfflineUnderWay = false;
    // Has to come before goOn. HandleAuthInfo runs again from the top, and with the old status it
    // could yield to the offline join once more.
    OfflineJoin::GetInstance().SetConfMngProcessStatus(OfflineJoin::PROCESS_IDLE);
    goOn();
    return true;
}

// ---- To the conference's servers ----

void Join::EnterAuthorisedConf(const tagCONFCTRL_S_CONF_AUTHINFO& authInfo, const char* accessNum,
                               int32_t confServerType) {
    WipedRecord<tagQvoOneKeyEnterConfParamEx> joinParam;
    joinParam->advanceSet = advanceSet;
    COPY_FIELDS(*joinParam, param, confId, joinOption, isReconnectJoin);
    CopyText(joinParam->confPwd, param.confPassword.view());
    CopyText(joinParam->accessNum, accessNum);
    // The server's answer decides whether this is a video conference, not the user's request,
    // which is left out of the copied fields above.
    joinParam->isVideoConf = authInfo.isVideoConf;
    joinParam->confServerType = confServerType;
    // If the user has left the live stream, a rejoin does not lead back to it.
    const bool isLive = param.isReconnectJoin ? param.isLiveWebinarAudience : authInfo.isLiveWebinarAudience;
    // The setting overrides both sources: with a value of 1, even a conference reported as a live
    // stream is entered with false here.
    joinParam->isLiveWebinarAudience = isLive && Cfg(CFG_NO_LIVE_WEBINAR_AUDIENCE) == 0;

    // If a switch is requested, the region name travels in that request and is not set here.
    // EnterConfOneKeyEx is called below in either case.
    if (!CheckSwitchTemplateJoinConf(authInfo.corpId, authInfo.regionName, confServerType) &&
        confServerType == QVOSDK::CONF_SERVER_NMX) {
        GetConfFactory()->SetConfRegionName(authInfo.regionName);
    }
    const bool isReconnectJoin = joinParam->isReconnectJoin != 0;
    LOG(Info) << (isReconnectJoin ? "reconnect join conf" : "not reconnect join conf");
    ConfReconnector::GetInst().SetIsReconnectJoin(isReconnectJoin);
    // The join was told to go on before the answer came, so the result cannot be returned to a
    // caller and is reported.
    FailIfRefused(GetConfFactory()->EnterConfOneKeyEx(&*joinParam));
}

/// If the conference belongs to another corporation, asks the login to switch to that one's servers, and
/// returns true.
bool Join::CheckSwitchTemplateJoinConf(const std::string& corpId, const std::string& regionName,
                                       int32_t confServerType) {
    IConfFactory& factory = *GetConfFactory();
    // A first join clears the corporation left by an earlier conference. A rejoin keeps it,
    // because the record from EnterConfOfBreak names none.
    if (!ConfReconnector::GetInst().m_isRejoinConf) factory.SetConfCorpID("");
    const std::string accountCorpId = SipRegister::GetInstance().GetCorpId();
    // For an account of corporation A, a conference of A or of an unnamed corporation needs no
    // switch, while one of B sends the event below.
    if (corpId.empty() || corpId == accountCorpId) return false;
    LOG(Info) << "switch template, corp id:" << corpId << ", current: " << accountCorpId
              << ", regionName: " << regionName;
    factory.SetConfCorpID(corpId);
    tagQvoTemplateSwitch request{};
    CopyText(request.corpId, corpId);
    CopyText(request.regionName, regionName);
    request.confServerType = confServerType;
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_SWITCH_TEMPLATE, 0, 0, &request, sizeof request);
    return true;
}
