// The ways into a conference, up to the join object that carries the join out.

#include <utility>

#include "ModuleInitializer.h"
#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/ConfRecords.h"
#include "conffactory/FactoryConfig.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/NMXConfJoin.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/OfflineJoinTemplate.h"
#include "conffactory/RTCConfJoin.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "sipreg/AnonymousJoinConf.h"
#include "sipreg/SipRegister.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/UtEventNotify.h"

namespace {

constexpr uint32_t kMngLinkTimeout = 10000;   // ms
constexpr uint32_t kAuthInfoTimeout = 15000;  // ms

bool HasGuaranteedAddresses() {
    return OfflineJoinTemplate::GetInstance().CheckGuaranteedIpAddresses();
}

std::string CurrentRegionName() {
    char name[64] = {};
    oko_confctrl_get_region_name(name, sizeof name);
    return name;
}

/// Answers to the question of the join that runs, as long as they may belong to an earlier one.
struct SameAnswers {
    std::string answer;
    uint32_t count = 0;
};
SameAnswers& AnswersSoFar() {
    static auto& answers = *new SameAnswers;
    return answers;
}

/// How often the same answer has come in a row.
uint32_t CountSame(uint32_t result, const tagCONFCTRL_S_CONF_AUTHINFO* info) {
    std::string answer = std::to_string(result);
    if (info) answer.append(reinterpret_cast<const char*>(info), sizeof *info);
    SameAnswers& soFar = AnswersSoFar();
    if (soFar.answer != answer) soFar = {std::move(answer), 0};
    return ++soFar.count;
}

void NotifyLogicText(uint32_t event, const std::string& text) {
    MsgCenter::GetInstance().NotifyLogicEvent(event, 0, 0, text.c_str(), static_cast<int>(text.size() + 1));
}

}  // namespace

// ---- By one key, and by id ----

tagSDKERR ConfFactory::EnterConfOneKey(const tagQvoOneKeyEnterConfParamEx* param, uint32_t*) {
    const bool isAccepted = BeginJoin(param->confId, SecretText(param->confPwd));
    m_join.param.isVideoConf = param->isVideoConf;
    m_join.param.joinOption = param->joinOption;
    m_join.param.isReconnectJoin = param->isReconnectJoin;
    // Who joins without video keeps his camera closed, whatever kind of conference it is.
    m_join.advanceSet.isOpenCam = param->isVideoConf && param->advanceSet.isOpenCam;
    m_join.advanceSet.isOpenMic = param->advanceSet.isOpenMic;
    m_join.advanceSet.isOpenSpk = param->advanceSet.isOpenSpk;
    m_join.advanceSet.projectionRole = param->advanceSet.projectionRole;
    tagQvoConfAdvanceSet wanted = param->advanceSet;
    wanted.isOpenCam = m_join.advanceSet.isOpenCam;
    return EndIfRefused(StartJoin(wanted), isAccepted);
}

tagSDKERR ConfFactory::EnterConfByConfId(const std::string& confId, const SecretText& confPwd,
                                         const tagQvoConfAdvanceSet* advanceSet) {
    if (IsInConfOrJoinProcess()) {
        LOG(Error) << "Is in join conf process";
        return SDKERR_CONF_EXIST;
    }
    if (!advanceSet) {
        LOG(Error) << "advanceSet is nullptr!";
        return SDKERR_INVALID_ARGUMENT;
    }
    return JoinById(confId, confPwd, *advanceSet);
}

tagSDKERR ConfFactory::JoinById(const std::string& confId, const SecretText& confPwd,
                                const tagQvoConfAdvanceSet& wanted) {
    GiveUpWaiting();
    const bool isAccepted = BeginJoin(confId, confPwd);
    m_join.param.projectionRole = wanted.projectionRole;
    m_join.advanceSet = wanted;
    m_join.advanceSet.reserved1 = 0;
    m_join.advanceSet.joinType = 0;
    CallbackToQvosdkHelper::GetJoinProgress().origin =
        wanted.isLinkJoin ? JoinOrigin::Link : JoinOrigin::None;
    return EndIfRefused(StartJoin(wanted), isAccepted);
}

/// Whoever waits for a host in vain may join another conference, and leaves the door with that.
void ConfFactory::GiveUpWaiting() {
    if (!m_confJoin || !m_confJoin->IsWaitingInVain()) return;
    const uint32_t confHandle = GetConfHandle();
    const auto result = static_cast<int>(m_confJoin->LeaveConfEx(QVO_LEAVE_CONF, 0));
    GivenUpJoins::GetInstance().NoteLeave(confHandle, result);
    DropConfJoin();
}

/// Returns whether the application was told already that its join goes on.
bool ConfFactory::BeginJoin(const std::string& confId, const SecretText& confPwd) {
    JoinConfParam param;
    param.confId = confId;
    param.confPassword = confPwd;
    m_join.advanceSetConfId = confId;
    m_join.advanceSet = {};
    m_join.param = std::move(param);
    CallbackToQvosdkHelper::GetJoinProgress().isJoinReported = false;

    JoinOutcome& outcome = JoinOutcome::GetInstance();
    const bool isAccepted = outcome.IsOwed();
    outcome.Begin();
    return isAccepted;
}

/// A join that is refused must not be in the way of the next. Whoever was told that it goes on hears of its
/// failure; others have the result.
tagSDKERR ConfFactory::EndIfRefused(tagSDKERR result, bool isAccepted) {
    JoinOutcome& outcome = JoinOutcome::GetInstance();
    if (result == SDKERR_SUCCESS) return result;
    if (isAccepted && outcome.IsOwed()) CallbackToQvosdkHelper::OnJoinConfFailed(result, "", nullptr);
    outcome.Reset();
    return result;
}

tagSDKERR ConfFactory::StartJoin(const tagQvoConfAdvanceSet& advanceSet) {
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    if (offlineJoin.GetCouldJoinUseOfflineJoinProcess()) {
        return offlineJoin.StartNormalOfflineJoin(m_join.param, advanceSet);
    }
    if (HasGuaranteedAddresses() && !offlineJoin.GetConfMngDetectOk()) {
        offlineJoin.StartNormalOfflineJoin(m_join.param, advanceSet);  // beside the normal one
    }
    if (NeedWaitYelMngLinkEstablished()) return SDKERR_SUCCESS;
    if (NeedBuildMngWss()) return GetConfAuthInfo();

    const bool isReconnectJoin = m_join.param.isReconnectJoin != 0;
    LOG(Info) << "join in sink mode,isReconnectJoin: " << isReconnectJoin;
    ConfReconnector::GetInst().SetIsReconnectJoin(isReconnectJoin);
    return JoinSinkConf();
}

/// False where conferences have no management server.
bool ConfFactory::NeedBuildMngWss() {
    const bool isSinkMode = Cfg(CFG_DEPLOY_MODE, -1) == 1 || Cfg(CFG_SINK_MODE_114) == 1 ||
                            Cfg(CFG_SINK_MODE_115) != 0 || Cfg(CFG_SINK_MODE_92) == 1 ||
                            AnonymousJoinConf::GetInstance().IsAnonymousJoin();
    if (isSinkMode) LOG(Info) << "In sink mode, do not need yel wss";
    return !isSinkMode;
}

bool ConfFactory::NeedWaitYelMngLinkEstablished() {
    if (!NeedBuildMngWss()) return false;
    if (oko_confctrl_get_link_status(kMngLink) != kLinkConnecting) {
        LOG(Info) << "link is not connecting";
        return false;
    }
    m_join.isWaitingForMngLink = m_timers && m_timers->mngLink.Start(kMngLinkTimeout);
    LOG(Info) << "needWait = " << m_join.isWaitingForMngLink;
    return m_join.isWaitingForMngLink;
}

/// How to enter, if that was said for this conference.
tagQvoConfAdvanceSet ConfFactory::AdvanceSet() const {
    return m_join.advanceSetConfId == m_join.param.confId ? m_join.advanceSet : tagQvoConfAdvanceSet{};
}

tagSDKERR ConfFactory::JoinSinkConf() {
    UtEventNotify::State().isSinkJoinConf = 1;
    WipedRecord<tagQvoOneKeyEnterConfParamEx> param;
    param->advanceSet = AdvanceSet();
    if (m_join.advanceSetConfId == m_join.param.confId && !m_join.param.isReconnectJoin) {
        DeviceManager& devices = DeviceManager::GetInstance();
        devices.m_camDetail.status = param->advanceSet.isOpenCam != 0;
        devices.m_micDetail.status = param->advanceSet.isOpenMic != 0;
        devices.m_spkDetail.status = param->advanceSet.isOpenSpk != 0;
        LOG(Info) << "m_joinAdvSet.second.isOpenCam = " << param->advanceSet.isOpenCam
                  << ", m_joinAdvSet.second.isOpenMic = " << param->advanceSet.isOpenMic
                  << ", m_joinAdvSet.second.isOpenSpk = " << param->advanceSet.isOpenSpk;
    }
    COPY_FIELDS(*param, m_join.param, confId, isVideoConf, joinOption, inviteMode, isReconnectJoin,
                isOfflineJoin, isUseTempToken, isLiveWebinarAudience, joinExtra2);
    CopyText(param->confPwd, m_join.param.confPassword.view());
    param->confServerType = QVOSDK::CONF_SERVER_NMX;
    param->joinExtra1 = 1;
    m_join.param.confPassword = {};
    const tagSDKERR result = EnterConfOneKeyEx(&*param);
    LOG(Info) << "join in sink mode,result: " << result;
    return result;
}

// ---- The conference's authentication information ----

tagSDKERR ConfFactory::GetConfAuthInfo() {
    LOG(Info) << "start GetConfAuthInfo confId = " << m_join.param.confId;
    UtEventNotify::State().isSinkJoinConf = 0;
    UtEventNotify::StartUtEvent("ut_index_get_conf_auth_info");

    struct Query {
        char confId[32];
        char confPwd[64];
    };
    WipedRecord<Query> query;
    CopyText(query->confId, m_join.param.confId);
    CopyText(query->confPwd, m_join.param.confPassword.view());
    Expect(CONFCTRL_E_EVT_CONF_AUTHINFO);
    const tagSDKERR result = oko_confctrl_get_conf_authinfo(query->confId, sizeof query->confId,
                                                            query->confPwd, sizeof query->confPwd);
    if (result) {
        if (m_authQuestions.due == 0) StopExpecting(CONFCTRL_E_EVT_CONF_AUTHINFO);
        UtEventNotify::AddUtEventJoinConf(result, "oko_confctrl_get_conf_authinfo fail");
        LOG(Error) << "fail, oko ret:" << result;
        return result;
    }
    if (!m_authQuestions.isAwaited) AnswersSoFar() = {};
    m_authQuestions.isMixed = m_authQuestions.due++ > 0;
    m_authQuestions.isAwaited = true;
    if (m_timers) m_timers->authInfo.Start(kAuthInfoTimeout);
    JoinOutcome::GetInstance().AwaitAnswer();
    LOG(Info) << "success, oko ret:" << result;
    return result;
}

/// Answers that are still due by now will not come.
void ConfFactory::HandleLostAuthInfo() {
    m_authQuestions.due = 0;
    if (m_authQuestions.isAwaited && m_authQuestions.isMixed) EndIfRefused(GetConfAuthInfo(), true);
}

void ConfFactory::OnRecvAuthInfoResult(const OkoMsgData& msg) {
    AuthQuestions& questions = m_authQuestions;
    if (questions.due > 0) --questions.due;
    if (questions.due == 0) StopExpecting(CONFCTRL_E_EVT_CONF_AUTHINFO);
    if (!questions.isAwaited || !JoinOutcome::GetInstance().IsOwed()) {
        LOG(Warn) << "the join has failed already";
        return;
    }
    const auto* authInfo = Payload<tagCONFCTRL_S_CONF_AUTHINFO>(msg);
    const auto result = static_cast<uint32_t>(ResultOf(msg, authInfo));
    // It counts when it has come more often than the answers to others could.
    if (questions.isMixed && CountSame(result, authInfo) <= questions.due) {
        EndIfRefused(GetConfAuthInfo(), true);
        return;
    }
    questions.isAwaited = false;
    if (m_timers) m_timers->authInfo.Stop();
    JoinOutcome::GetInstance().AnswerCame();
    if (result) {
        HandleAuthFailure(result, authInfo ? authInfo->returnDesc : "");
    } else {
        HandleAuthInfo(*authInfo);
    }
    m_join.param.confPassword = {};  // whoever still needs it has it
}

void ConfFactory::HandleAuthFailure(uint32_t result, const std::string& returnDesc) {
    LOG(Error) << "fail, param1: " << result;
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    if (offlineJoin.CheckNeedOfflineJoin(result)) {
        const bool hasAddresses = HasGuaranteedAddresses();
        const bool isUnwanted = offlineJoin.GetConfMngProcessStatus() == OfflineJoin::PROCESS_UNWANTED;
        const bool isRejoinConf = ConfReconnector::GetInst().m_isRejoinConf;
        LOG(Info) << "result: " << result << ", bIpAddrs" << hasAddresses << ", bFinishStatus: " << isUnwanted
                  << ", isRejoinConf: " << isRejoinConf;
        if (!hasAddresses) {
            offlineJoin.SetLastErrorCode(result);
            if (offlineJoin.StartNormalOfflineJoin(m_join.param, AdvanceSet())) {
                CallbackToQvosdkHelper::OnJoinConfFailed(result, returnDesc.c_str(), nullptr);
            }
            return;
        }
        if (!isUnwanted && !isRejoinConf) {
            // The offline join that was started beside this one goes on, and reports for both.
            offlineJoin.SetLastErrorCode(result);
            offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_AUTH_YIELDS);
            JoinOutcome::GetInstance().AwaitAnswer();
            return;
        }
        offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_IDLE);
    }
    LogoutNonceConf();
    LOG(Error) << "OnRecvAuthInfoResult failed, ret = " << result << " , param.returnDesc = " << returnDesc;
    tagQvoNeedPwdInfo info{};
    CopyText(info.returnDesc, returnDesc);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_JOINCONF_NEEDPWD_NOTIFY>(result, 0, &info);
    CallbackToQvosdkHelper::OnJoinConfFailed(result, returnDesc.c_str(), nullptr);
}

void ConfFactory::HandleAuthInfo(const tagCONFCTRL_S_CONF_AUTHINFO& authInfo) {
    if (authInfo.confServerType != QVOSDK::CONF_SERVER_NMX &&
        authInfo.confServerType != QVOSDK::CONF_SERVER_RTC) {
        return CallbackToQvosdkHelper::OnJoinConfFailed(SDKERR_CONF_KIND_UNSUPPORTED, "", nullptr);
    }
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    const int32_t processStatus = offlineJoin.GetConfMngProcessStatus();
    if (HasGuaranteedAddresses() && (processStatus == OfflineJoin::PROCESS_OFFLINE_AFTER_AUTH ||
                                     processStatus == OfflineJoin::PROCESS_OFFLINE_BESIDE_AUTH)) {
        LOG(Info) << " mngProcessStatus: " << processStatus;
        JoinOutcome::GetInstance().AwaitAnswer();
        return offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_AUTH_YIELDS);
    }
    offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_AUTH_DONE);

    const auto confServerType = static_cast<int32_t>(authInfo.confServerType);
    UtState& usage = UtEventNotify::State();
    usage.confServerType = usage.joinConfServerType = confServerType;
    tagQvoNeedPwdInfo info{};
    COPY_FIELDS(info, authInfo, needPwd, isVideoConf);
    CopyText(info.confId, m_join.param.confId);
    if (!authInfo.hasNoAccessNum) CopyText(info.accessNum, authInfo.accessNum);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_SERVER_TYPE_NOTIFY, confServerType);
    LOG(Info) << "param.confId = " << info.confId << ", param.needPwd = " << info.needPwd
              << ", param.isVideoConf = " << info.isVideoConf
              << ", confServerType = " << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_JOINCONF_NEEDPWD_NOTIFY>(SDKERR_SUCCESS, 0, &info);

    if (authInfo.needPwd) {
        offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_NEEDS_PASSWORD);
        CallbackToQvosdkHelper::OnJoinConfFailed(SDKERR_SERVER_WRONG_PASSWORD, "", nullptr);
    } else {
        EnterAuthorisedConf(authInfo, info.accessNum, confServerType);
    }
    LOG(Info) << "OnRecvAuthInfoResult confServerType:"
              << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType);
    UtEventNotify::AddUtEventGetConfAuthInfo(SDKERR_SUCCESS, authInfo, confServerType);
}

void ConfFactory::EnterAuthorisedConf(const tagCONFCTRL_S_CONF_AUTHINFO& authInfo, const char* accessNum,
                                      int32_t confServerType) {
    WipedRecord<tagQvoOneKeyEnterConfParamEx> param;
    param->advanceSet = AdvanceSet();
    if (m_join.advanceSetConfId != m_join.param.confId) {
        param->advanceSet.projectionRole = static_cast<tagQvoProjectionRole>(m_join.param.projectionRole);
    }
    COPY_FIELDS(*param, m_join.param, confId, joinOption, isReconnectJoin);
    CopyText(param->confPwd, m_join.param.confPassword.view());
    CopyText(param->accessNum, accessNum);
    param->isVideoConf = authInfo.isVideoConf;
    param->confServerType = confServerType;
    if (Cfg(CFG_NO_LIVE_WEBINAR_AUDIENCE) == 0) param->isLiveWebinarAudience = authInfo.isLiveWebinarAudience;

    if (!CheckSwitchTemplateJoinConf(authInfo.corpId, authInfo.regionName, confServerType) &&
        confServerType == QVOSDK::CONF_SERVER_NMX) {
        SetConfRegionName(authInfo.regionName);
    }
    const bool isReconnectJoin = param->isReconnectJoin != 0;
    LOG(Info) << (isReconnectJoin ? "reconnect join conf" : "not reconnect join conf");
    ConfReconnector::GetInst().SetIsReconnectJoin(isReconnectJoin);
    EndIfRefused(EnterConfOneKeyEx(&*param), true);
    m_join.param.isVideoConf = 0;
    m_join.param.isReconnectJoin = 0;
}

/// Asks the login to switch to the servers of the conference's corporation. True when it has to.
bool ConfFactory::CheckSwitchTemplateJoinConf(const std::string& corpId, const std::string& regionName,
                                              int32_t confServerType) {
    if (!ConfReconnector::GetInst().m_isRejoinConf) SetConfCorpID("");
    const std::string accountCorpId = SipRegister::GetInstance().GetCorpId();
    if (corpId.empty() || corpId == accountCorpId) return false;
    LOG(Info) << "switch template, corp id:" << corpId << ", current: " << accountCorpId
              << ", regionName: " << regionName;
    SetConfCorpID(corpId);
    tagQvoTemplateSwitch request{};
    CopyText(request.corpId, corpId);
    CopyText(request.regionName, regionName);
    request.confServerType = confServerType;
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_SWITCH_TEMPLATE, 0, 0, &request, sizeof request);
    return true;
}

// ---- The join object ----

tagSDKERR ConfFactory::EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx* param) {
    DropConfJoin();
    JoinOutcome::GetInstance().Begin();
    const int32_t confServerType = param->confServerType;
    switch (confServerType) {
        case QVOSDK::CONF_SERVER_MCU:
            CallbackToQvosdkHelper::OnJoinConfFailed(SDKERR_CONF_KIND_UNSUPPORTED, "not support mcu conf",
                                                     nullptr);
            LeaveConfEx(QVO_LEAVE_CONF, 0);
            return SDKERR_SUCCESS;
        case QVOSDK::CONF_SERVER_NMX:
        case QVOSDK::CONF_SERVER_RTC:
            if (!CheckJoinConf(*param)) return SDKERR_SUCCESS;
            break;
        default:
            LOG(Error) << "enterParam.confServerType:"
                       << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType) << " is  error";
            return 1;
    }
    if (confServerType == QVOSDK::CONF_SERVER_NMX) {
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_NMX_JOIN_STARTED);
    }
    StopConfOperateTimer();
    CleanJoinConfCache();
    const uint32_t confHandle = m_confCreater ? m_confCreater->GetConfHandle() : 0;
    CallbackToQvosdkHelper::GetJoinProgress().isJoinReported = false;
    return BeginWith(*param, confHandle);
}

tagSDKERR ConfFactory::BeginWith(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) {
    const tagSDKERR result = m_confJoin->EnterConfOneKeyEx(param, confHandle);
    result ? DropConfJoin() : JoinOutcome::GetInstance().AwaitAnswer();
    return result;
}

/// Makes the join object, or puts the join off until the link to the right servers stands.
bool ConfFactory::CheckJoinConf(const tagQvoOneKeyEnterConfParamEx& param) {
    const bool isNmx = param.confServerType == QVOSDK::CONF_SERVER_NMX;
    const char* engine = isNmx ? "nmx" : "rtc";
    const std::string accountCorpId = SipRegister::GetInstance().GetCorpId();
    LOG(Info) << "m_confCorpId:  " << m_join.confCorpId << ", GetCorpId: " << accountCorpId;

    const uint32_t status = oko_confctrl_get_confctrl_status();
    if (status != kLinkConnected && status != kLinkConnecting && status != kLinkReconnecting) {
        oko_confctrl_create_wss_link();
    }
    const bool isOtherCorp = !m_join.confCorpId.empty() && m_join.confCorpId != accountCorpId;
    if (isOtherCorp || status != kLinkConnected) {
        DeferJoin(param);
        LOG(Info) << "wss is not ok for join " << engine << ", corpId: " << accountCorpId
                  << ", confCorpId:" << m_join.confCorpId;
        return false;
    }
    if (!m_join.confRegionName.empty() && NeedSwitchRegionJoinConf()) {
        DeferJoin(param);
        LOG(Info) << "region need switch for join " << engine << ", switch region: " << m_join.confRegionName;
        m_join.confRegionName.clear();
        return false;
    }
    if (isNmx) m_join.confRegionName.clear();
    m_confJoin = NewConfJoin(param.confServerType);
    return true;
}

std::unique_ptr<ConfJoin> ConfFactory::NewConfJoin(int32_t confServerType) {
    const std::string corpId = SipRegister::GetInstance().GetCorpId();
    if (confServerType == QVOSDK::CONF_SERVER_RTC) return std::make_unique<RTCConfJoin>(corpId);
    return std::make_unique<NMXConfJoin>(corpId);
}

void ConfFactory::DeferJoin(const tagQvoOneKeyEnterConfParamEx& param) {
    if (m_join.pendingJoin) return;
    m_join.pendingJoin.emplace(param);
    StartConfOperateTimer();
}

void ConfFactory::DeferCreateConf(const tagQvoCreateConfInfo& info) {
    m_join.pendingCreate.emplace(info);
    StartConfOperateTimer();
}

/// True when another region's servers were asked for. They answer with a change of the link.
bool ConfFactory::NeedSwitchRegionJoinConf() {
    const std::string& regionName = m_join.confRegionName;
    const std::string current = CurrentRegionName();
    LOG(Info) << "join conf region name: " << regionName;
    if (regionName.empty() || regionName == current) return false;

    LOG(Info) << "switch region, region name: " << regionName << ", current: " << current;
    const bool isSwitching = oko_confctrl_switch_region_name(regionName.c_str()) == 0;
    if (!isSwitching) {
        LOG(Warn) << "switch region direct failed, request userservicedata, region name: " << regionName;
    }
    NotifyLogicText(isSwitching ? LOGIC_EVENT_REGION_SWITCHED : LOGIC_EVENT_REGION_SWITCH_FAILED, regionName);
    return true;
}

void ConfFactory::CleanJoinConfCache() {
    LOG(Info) << "CleanJoinConfCache start";
    m_join.pendingCreate.reset();
    m_join.pendingJoin.reset();
}

void ConfFactory::CleanConfCache() {
    LOG(Info) << "CleanConfCache start";
    m_join.pendingCreate.reset();
    m_join.pendingJoin.reset();
    CallbackToQvosdkHelper::ResetCachedTime();
    m_conference.enableAnnotatorDynamicBackground = 0;
    m_conference.tcp2udpCount = 0;
    m_conference.noStreamSecond = 0;
    OfflineJoin::GetInstance().ClearDetectReqQueue();
    ConfReconnector::GetInst().ClearInterpretSignatureRefresh();
    OkoSetGlobalInt32Cfg(CFG_SIM_CALL, 0);
    SetSimCallIncoming(0);
    constexpr char kNoAddresses[520] = {};
    OkoSetGlobalCfg(CFG_SERVER_ADDRESSES, kNoAddresses, sizeof kNoAddresses);
}

void ConfFactory::HandleCreateWssInfoNotify(const OkoMsgData& msg) {
    UtState& state = UtEventNotify::State();
    const auto port = static_cast<uint16_t>(msg.param2);
    if (msg.param1 == 1) {
        state.confCtrlWssAddr = PayloadText(msg);
        state.confCtrlWssPort = port;
    } else if (msg.param1 == 2) {
        state.confMgrWssAddr = PayloadText(msg);
        state.confMgrWssPort = port;
    }
}

// ---- By nonce ----

void ConfFactory::SetNonceConfParam(const tagQvoNonceConfInfo* info) {
    if (Now() != Where::Out) {
        LOG(Error) << "Is in join conf process";
        return;
    }
    if (!info) {
        LOG(Error) << "Invalid param";
        return;
    }
    m_join.nonceParam = WipedRecord<tagQvoNonceConfInfo>(*info);
    m_join.isNonceConf = true;
    m_join.hasNonceJoined = false;
    JoinOutcome::GetInstance().Begin();
    StartConfOperateTimer();  // the login may never come
}

tagSDKERR ConfFactory::JoinByNonce(const std::string& confId, const SecretText& confPwd,
                                   const tagQvoDeviceState& devices) {
    m_join.hasNonceJoined = true;
    const bool isAccepted = BeginJoin(confId, confPwd);
    COPY_FIELDS(m_join.advanceSet, devices, isOpenCam, isOpenMic, isOpenSpk);
    return EndIfRefused(GetConfAuthInfo(), isAccepted);
}

bool ConfFactory::OfflineEnterConfByNonce(const CachedNonceJoin* join) {
    LOG(Info) << "EnterConfByNonce in cache";
    if (!m_join.IsNonceWaiting()) {
        LOG(Warn) << "nonce has been used";
        return false;
    }
    return JoinByNonce(join->confId, join->nonce, {join->isOpenCam, join->isOpenMic, join->isOpenSpk}) != 0;
}

void ConfFactory::HandleNonceLoginFailed(uint32_t errorCode) {
    LOG(Error) << "HandleNonceLoginFailed in. errorCode = " << errorCode;
    if (!m_join.IsNonceWaiting()) return;
    m_join.isNonceConf = false;
    CallbackToQvosdkHelper::OnJoinConfFailed(errorCode, "HandleNonceLoginFailed", nullptr);
}

void ConfFactory::LogoutNonceConf() {
    LOG(Info) << "is nonce conf:" << m_join.isNonceConf;
    if (!m_join.isNonceConf) return;
    m_join.isNonceConf = false;
    m_join.hasNonceJoined = false;
    m_join.nonceParam = {};
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_ANONYMOUS_LOGOUT);
}

// ---- Into a breakout conference, and back ----

void ConfFactory::SetBreakoutJoinParam(const BreakoutJoinParam* param) {
    const int32_t confServerType =
        m_conf ? static_cast<int32_t>(m_conf->GetConfDetail().m_confServerType) : m_join.param.confServerType;
    m_join.param = {};
    m_join.param.confId = param->confId;
    m_join.param.confPassword = param->confPwd;
    m_join.param.confServerType = confServerType;
    m_join.advanceSetConfId = param->confId;
    m_join.advanceSet = {};
    COPY_FIELDS(m_join.advanceSet, *param, isOpenCam, isOpenMic, isOpenSpk, joinType);
}

tagSDKERR ConfFactory::EnterBreakoutConfOneKey(const std::string& confId, const SecretText& confPwd,
                                               bool isReturn, bool isRejoin) {
    const DeviceManager& devices = DeviceManager::GetInstance();
    const bool isCameraSaved =
        Cfg(CFG_CONF_RUNNING_MODE) == QVOSDK::CONF_RUNNING_SAVING && !devices.m_camDetail.runningModeOpen;
    WipedRecord<tagQvoOneKeyEnterConfParamEx> param;
    param->advanceSet.isOpenCam = devices.m_camDetail.IsOpen();
    param->advanceSet.isOpenMic = devices.m_micDetail.IsOpen();
    param->advanceSet.isOpenSpk = devices.m_spkDetail.IsOpen();
    if (!isRejoin) UtEventNotify::StartJoinConfTiming(UT_JOIN_OTHER);
    const bool isOwnMove = !isReturn && !isRejoin && m_join.advanceSetConfId == confId;
    if (isOwnMove) COPY_FIELDS(param->advanceSet, m_join.advanceSet, isOpenCam, isOpenMic, isOpenSpk);
    if (isCameraSaved) param->advanceSet.isOpenCam = 0;
    param->confServerType = m_join.param.confServerType;
    param->isVideoConf = 1;
    if (isReturn) m_join.advanceSet.joinType = 3;
    if (isRejoin) m_join.advanceSet.joinType = 1;
    param->advanceSet.joinType = isReturn || isRejoin ? m_join.advanceSet.joinType : AdvanceSet().joinType;
    CopyText(param->confId, confId);
    CopyText(param->confPwd, confPwd.view());
    LOG(Info) << "preleave result confId: " << confId;

    if (!m_conf && !isRejoin) {  // an attempt to come back before may have cost it
        LOG(Error) << "m_pConf is null.";
        CallbackToQvosdkHelper::OnPreLeaveConfResult(SDKERR_INVALID_ARGUMENT, "");
        return SDKERR_INVALID_ARGUMENT;
    }
    const tagSDKERR result = EnterWithNewConfJoin(*param, m_conf ? m_conf->GetConfDetail().confHandle : 0);
    if (result && !isRejoin) {  // he has left the one before
        FailOwedJoin(result, "");
        DestroyConfAllInOne(QVO_LEAVE_CONF_ENDED_LOCALLY);
    }
    return result;
}

/// For joins into a conference whose handle is known.
tagSDKERR ConfFactory::EnterWithNewConfJoin(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) {
    DropConfJoin();
    m_confJoin = NewConfJoin(param.confServerType);
    LOG(Info) << "enterParam.confId = " << param.confId
              << ", m_pConf->GetConfDetail().confHandle = " << confHandle;
    JoinOutcome::GetInstance().Begin();
    return BeginWith(param, confHandle);
}

// ---- Cascading conferences: the application finds the conference's servers first ----

tagSDKERR ConfFactory::EnterCascadingConf(const std::string& cascadeCode, const std::string& confId,
                                          const SecretText& confPwd, const tagQvoConfAdvanceSet* advanceSet) {
    if (Now() != Where::Out) {
        LOG(Error) << "Is in join conf process";
        return SDKERR_CONF_EXIST;
    }
    if (!advanceSet) {
        LOG(Error) << "advanceSet is nullptr!";
        return SDKERR_INVALID_ARGUMENT;
    }
    BeginJoin(confId, confPwd);
    m_join.param.projectionRole = advanceSet->projectionRole;
    COPY_FIELDS(m_join.advanceSet, *advanceSet, isOpenCam, isOpenMic, isOpenSpk, projectionRole);

    WipedRecord<tagQvoCascadingConfRequest> request;
    CopyText(request->cascadeCode, cascadeCode);
    CopyText(request->confId, confId);
    CopyText(request->confPwd, confPwd.view());
    m_join.isWaitingForCascade = true;
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_CASCADE, 0, 0, &*request, sizeof *request);
    JoinOutcome::GetInstance().AwaitAnswer();
    return SDKERR_SUCCESS;
}

int ConfFactory::HandleEnterCascadingConfResult(const tagQvoJoinCascadingConfResult& result,
                                                uint32_t resultCode) {
    if (!std::exchange(m_join.isWaitingForCascade, false)) {
        LOG(Warn) << "nobody waits for a cascading conference";
        return SDKERR_SUCCESS;
    }
    JoinOutcome::GetInstance().AnswerCame();
    if (resultCode) {
        LOG(Error) << "Enter Cascading Conf Failed!";
        CallbackToQvosdkHelper::OnJoinConfFailed(resultCode, "", nullptr);
        return SDKERR_SUCCESS;
    }
    const tagQvoConfAdvanceSet advanceSet = AdvanceSet();
    if (result.corpId[0]) m_join.confCorpId = result.corpId;
    if (result.regionName[0]) m_join.confRegionName = result.regionName;
    LOG(Info) << "confId: " << result.confId << ", m_confCorpId: " << m_join.confCorpId
              << ", m_joinConfRegionName: " << m_join.confRegionName;
    return static_cast<int>(JoinById(result.confId, SecretText(result.password), advanceSet));
}

// ---- The login changes ----

void ConfFactory::OnLoginStatusChanged(uint32_t isSipStatus) {
    LOG(Info) << "OnLoginStatusChanged, m_isNonceConf:" << m_join.isNonceConf
              << " m_bHasNonceJoined: " << m_join.hasNonceJoined;
    if (m_join.pendingCreate) {
        LOG(Info) << "m_qvoCreateConfInfo not null.";
        if (!SipRegister::GetInstance().IsYelLoggedIn()) return;  // the same wait goes on
        const ConfCreater::CreateConfParam info = *m_join.pendingCreate;
        m_join.pendingCreate.reset();
        if (const tagSDKERR result = CreateConf(&*info)) TellCreationFailed(result);
    } else if (m_join.pendingJoin) {
        LOG(Info) << "m_qvoOneKeyEnterConfParamEx not null.";
        const WipedRecord<tagQvoOneKeyEnterConfParamEx> param = *m_join.pendingJoin;
        if (isSipStatus && param->confServerType == QVOSDK::CONF_SERVER_NMX) {
            LOG(Info) << "sip status change no need join";
        } else {
            EndIfRefused(EnterConfOneKeyEx(&*param), true);
        }
    } else if (m_join.IsNonceWaiting()) {
        LOG(Info) << "EnterConfByNonce in";
        const tagQvoNonceConfInfo& info = *m_join.nonceParam;
        JoinByNonce(info.confId, SecretText(info.confPwd), {info.isOpenCam, info.isOpenMic, info.isOpenSpk});
    }
}

void ConfFactory::OnQvoLoginNotify(const OkoMsgData& msg) {
    const uint32_t value = msg.param2;
    if (msg.param1 == 1) {
        LOG(Info) << "SetNetworkMode: " << value;
        NMXAdaptor::RtcSetNetworkMode(static_cast<int32_t>(value));
        RTCAdaptor::RtcSetNetworkMode(static_cast<int32_t>(value));
        SetAccessType(value);
        OfflineJoin::GetInstance().SetNetworkMode(value);
    } else if (msg.param1 == 2) {
        LOG(Info) << "SetHasSorvikProxy: " << value;
        NMXAdaptor::RtcSetHasSorvikProxy(value != 0);
        RTCAdaptor::RtcSetHasSorvikProxy(value != 0);
    }
}

tagSDKERR ConfFactory::HandleAccountLogout() {
    LOG(Info) << "handle account logout";
    SipRegister::GetInstance().LogOut();
    if (const Where now = Now(); now != Where::Out && now != Where::Ending) {
        LeaveAndReportEnd(QVO_LEAVE_CONF_LOGOUT, SDKERR_LEFT_BY_SELF, "");
    }
    ForgetAskers();
    m_login = {};
    DeviceManager::GetInstance().SwitchDevicePolicy();
    StopConfOperateTimer();
    CleanConfCache();
    SetConfCorpID("");
    OfflineJoin::GetInstance().ClearCfgInfo();
    SetConfRegionName("");
    PostToLogic("SetUploadKeyLog", [] { ModuleInitializer::GetInstance().SetUploadKeyLog(false, false); });
    return SDKERR_SUCCESS;
}

/// Only a join waits for other servers. Whoever has reached his conference meanwhile stays there.
void ConfFactory::HandleSwitchTemplateFailed() {
    if (!JoinOutcome::GetInstance().IsOwed()) {
        LOG(Warn) << "no join waits for other servers";
        return;
    }
    CallbackToQvosdkHelper::OnJoinConfFailed(SDKERR_SWITCH_TEMPLATE, "switch template failed", nullptr);
    if (!ConfReconnector::GetInst().m_isRejoinConf) LeaveConfEx(QVO_LEAVE_CONF_ENDED_LOCALLY, 0);
}

// ---- Notices on the way ----

void ConfFactory::HandleJoinConfActionNotify(const OkoMsgData& msg) {
    UpdateJoinConfAction(PayloadText(msg));
}
void ConfFactory::UpdateJoinConfAction(const std::string& action) {
    UtEventNotify::UpdateJoinConfAction(action);
}

void ConfFactory::OnScanJoinConfByProxyResult(const OkoMsgData& msg) {
    LOG(Info) << "OnScanJoinConfByProxy IN";
    const auto* result = Payload<tagCONFCTRL_S_SCAN_JOIN_CONF_RESULT>(msg);
    if (!result) {
        LOG(Error) << "msgData->pObjParam is NULL";
        return;
    }
    QVOSDK::tagScanJoinConfResultParam param{};
    COPY_FIELDS(param, *result, serverUrl, confId, random);
    CallbackToQvosdkHelper::OnScanJoinConfNotify(&param);
}

void ConfFactory::OnMoveBreakoutConfAttendeeNotify(const OkoMsgData& msg) {
    const auto* info = Payload<tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY>(msg);
    if (!info) {
        LOG(Error) << "params is null";
        return;
    }
    CallbackToQvosdkHelper::OnMoveBreakoutConfAttendeeNotify(info);
}
