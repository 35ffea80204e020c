// The ways into a conference, up to the ConfJoin that carries the join out.

#include <utility>

#include "confctrl/ConfEngine.h"
#include "confctrl/IConference.h"
#include "confctrl/LanguageRejoin.h"
#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/ConfPair.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/LateAnswers.h"
#include "conffactory/NMXConfJoin.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/OkoLink.h"
#include "conffactory/RTCConfJoin.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/confctrl.h"
#include "oko_confctrl/operations.h"
#include "oko_track.h"
#include "people/BreakoutConfs.h"
#include "people/ConfInfoRecord.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/JoinReports.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/Settings.h"

namespace {

std::string CurrentRegionName() {
    char name[64] = {};
    oko_confctrl_get_region_name(name, sizeof name);
    return name;
}

void NotifyLogicText(uint32_t event, const std::string& text) {
    MsgCenter::GetInstance().NotifyLogicEvent(event, 0, 0, text.c_str(), static_cast<int>(text.size() + 1));
}

}  // namespace

// ---- By one key, and by id ----

tagSDKERR ConfFactory::EnterConfOneKey(const tagQvoOneKeyEnterConfParamEx* param, uint32_t*) {
    const bool isAccepted = BeginJoin(param->confId, SecretText(param->confPwd));
    COPY_FIELDS(m_join->param, *param, isVideoConf, joinOption, isReconnectJoin, isLiveWebinarAudience);
    tagQvoConfAdvanceSet wanted = param->advanceSet;
    // Without video, the camera stays closed, whatever kind of conference it is.
    wanted.isOpenCam = param->isVideoConf && wanted.isOpenCam;
    COPY_FIELDS(m_join->advanceSet, wanted, isOpenCam, isOpenMic, isOpenSpk, projectionRole);
    if (param->isReconnectJoin) m_join->advanceSet.joinType = wanted.joinType;
    return m_joinOutcome.EndIfRefused(m_join->Start(wanted), isAccepted);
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
    tagQvoConfEndInfo endInfo{};
    GetConfEndInfo(&endInfo);
    const bool needsLoginFirst =
        !m_servers.corpId.empty() || NeedsLoginAfterConf() || (IsAnonymousJoin() && *m_login.self.account);
    const bool hasWaited = GiveUpWaiting();
    CallbackToQvosdkHelper::GetAsked().origin = wanted.isLinkJoin ? JoinOrigin::Link : JoinOrigin::None;
    if (hasWaited && needsLoginFirst) {  // the account has to log in at its own servers again first
        ConfJoinJudgement::GetInstance().UpdateJoinConfByIdCache(confId, confPwd, wanted);
        return SDKERR_SUCCESS;
    }
    const bool isAccepted = BeginJoin(confId, confPwd);
    m_join->param.projectionRole = wanted.projectionRole;
    m_join->advanceSet = wanted;
    m_join->advanceSet.reserved1 = 0;
    m_join->advanceSet.joinType = 0;
    const tagSDKERR result = m_joinOutcome.EndIfRefused(m_join->Start(wanted), isAccepted);
    // `GiveUpWaiting` ended the wait for the host without a report. If the new join is refused, that end must
    // be reported here.
    if (result && hasWaited)
        CallbackToQvosdkHelper::OnConfEndedNotify(static_cast<int>(result), "", &endInfo);
    return result;
}

bool ConfFactory::GiveUpWaiting(bool isInvited) {
    if (!m_confJoin || !m_confJoin->IsWaitingForHost()) return false;
    if (!isInvited) NoteLeftByUser();
    const bool needsLogin = NeedsLoginAfterConf();
    const uint32_t confHandle = GetConfHandle();
    const auto result = static_cast<int>(m_confJoin->LeaveConfEx(QVO_LEAVE_CONF, 0));
    GivenUpJoins::GetInstance().NoteLeave(confHandle, result);
    DropConfJoin();
    EndStay();
    m_joinOutcome.ForgetConf();
    AnonymousJoinConf::GetInstance().LogoutAnonymousConf();  // the next conference is joined with the account
    if (!isInvited) NotifyLeaveConf();
    if (needsLogin) MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_LOGIN_AGAIN);
    return true;
}

/// Returns whether the application was told already that its join goes on.
bool ConfFactory::BeginJoin(const std::string& confId, const SecretText& confPwd) {
    const bool isAccepted = m_joinOutcome.IsOutcomeDue();
    GivenUpJoins::GetInstance().LeaveInsteadOfEnding();
    m_joinOutcome.Begin();
    m_join->GoOn();
    m_join->param = {};
    m_join->param.confId = confId;
    m_join->param.confPassword = confPwd;
    m_join->advanceSet = {};
    return isAccepted;
}

// ---- To a ConfJoin ----

tagSDKERR ConfFactory::EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx* param) {
    DropConfJoin();
    m_joinOutcome.Begin();
    const int32_t confServerType = param->confServerType;
    switch (confServerType) {
        case QVOSDK::CONF_SERVER_MCU:
            m_joinOutcome.Fail(SDKERR_CONF_KIND_UNSUPPORTED, "not support mcu conf");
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
    m_join->GoOn();
    const uint32_t confHandle = m_join->creater ? m_join->creater->GetConfHandle() : 0;
    return BeginWith(*param, confHandle);
}

tagSDKERR ConfFactory::BeginWith(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) {
    const tagSDKERR result = m_confJoin->EnterConfOneKeyEx(param, confHandle);
    if (result) {
        if (ReturnFromBreakout(result) || m_stay->reconnector.RejoinAfterFailedMove()) return SDKERR_SUCCESS;
        DropConfJoin();
        return result;
    }
    m_joinOutcome.AwaitAnswer();
    m_join->isOfflineUnderWay = false;   // an offline join beside this one comes too late
    Retire(std::move(m_join->creater));  // ConfJoin takes care of the conference from now on
    return result;
}

/// Makes the ConfJoin. Returns false if the join has to wait for the link to the right servers.
bool ConfFactory::CheckJoinConf(const tagQvoOneKeyEnterConfParamEx& param) {
    const bool isNmx = param.confServerType == QVOSDK::CONF_SERVER_NMX;
    const char* engine = isNmx ? "nmx" : "rtc";
    const std::string accountCorpId = SipRegister::GetInstance().GetCorpId();
    LOG(Info) << "m_confCorpId:  " << m_servers.corpId << ", GetCorpId: " << accountCorpId;

    const uint32_t status = oko_confctrl_get_confctrl_status();
    if (!IsLinkThere(status)) oko_confctrl_create_wss_link();
    const bool isOtherCorp = !m_servers.corpId.empty() && m_servers.corpId != accountCorpId;
    if (isOtherCorp || status != kLinkConnected) {
        m_join->AwaitServers(param);
        LOG(Info) << "wss is not ok for join " << engine << ", corpId: " << accountCorpId
                  << ", confCorpId:" << m_servers.corpId;
        return false;
    }
    if (!m_servers.regionName.empty() && NeedSwitchRegionJoinConf()) {
        m_join->AwaitServers(param);
        LOG(Info) << "region need switch for join " << engine << ", switch region: " << m_servers.regionName;
        m_servers.regionName.clear();
        return false;
    }
    if (isNmx) m_servers.regionName.clear();
    m_confJoin = NewConfJoin(param.confServerType);
    return true;
}

void ConfFactory::NoteInside() {
    m_stay->hasBeenInside = true;
    if (m_confJoin) m_confJoin->HandleInside();
}

std::unique_ptr<ConfJoin> ConfFactory::NewConfJoin(int32_t confServerType) {
    const std::string corpId = SipRegister::GetInstance().GetCorpId();
    if (confServerType == QVOSDK::CONF_SERVER_RTC) return std::make_unique<RTCConfJoin>(corpId);
    return std::make_unique<NMXConfJoin>(corpId);
}

/// Returns true if the library switches to another region's servers. The join goes on when the link has
/// changed.
bool ConfFactory::NeedSwitchRegionJoinConf() {
    const std::string& regionName = m_servers.regionName;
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

void ConfFactory::CleanConfCache() {
    LOG(Info) << "CleanConfCache start";
    CallbackToQvosdkHelper::ResetCachedTime();
    OfflineJoin::GetInstance().ClearDetectReqQueue();
    LanguageRejoin::Current().ClearInterpretSignatureRefresh();
    OkoSetGlobalInt32Cfg(CFG_SIM_CALL, 0);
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
    if (IsBusy()) return;
    if (!info) {
        LOG(Error) << "Invalid param";
        return;
    }
    BeginJoin(info->confId, SecretText(copying::TextOf(info->confPwd)));
    COPY_FIELDS(m_join->advanceSet, *info, isOpenCam, isOpenMic, isOpenSpk);
    m_join->AwaitLogin(Join::Wait::Nonce, false);
    m_servers.isNonceLogin = true;
}

/// A nonce is used only once. The login may also be that of an earlier nonce, whose join was given up.
tagSDKERR ConfFactory::JoinByNonce() {
    if (!LateAnswers::GetInstance().Take(Join::Wait::Nonce)) return SDKERR_SUCCESS;
    m_join->GoOn();
    return m_joinOutcome.EndIfRefused(m_join->GetConfAuthInfoWhenLinked(), true);
}

bool ConfFactory::OfflineEnterConfByNonce() {
    LOG(Info) << "EnterConfByNonce in cache";
    if (!m_join || !m_join->IsWaitingFor(Join::Wait::Nonce)) {
        LOG(Warn) << "nonce has been used";
        return false;
    }
    return JoinByNonce() != SDKERR_SUCCESS;
}

void ConfFactory::HandleNonceLoginFailed(uint32_t errorCode) {
    LOG(Error) << "HandleNonceLoginFailed in. errorCode = " << errorCode;
    if (!LateAnswers::GetInstance().Take(Join::Wait::Nonce)) return;
    if (!m_join || !m_join->IsWaitingFor(Join::Wait::Nonce)) return;
    m_servers.isNonceLogin = false;
    m_joinOutcome.Fail(errorCode, "HandleNonceLoginFailed");
}

void ConfFactory::LogoutNonceConf() {
    LOG(Info) << "is nonce conf:" << m_servers.isNonceLogin;
    if (!std::exchange(m_servers.isNonceLogin, false)) return;
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_ANONYMOUS_LOGOUT);
}

// ---- Into a breakout conference, and back ----

void ConfFactory::SetBreakoutJoinParam(const BreakoutJoinParam* param) {
    m_move = *param;
    m_move.confPwd = {};  // the servers' answer contains it
    m_move.keepsMicClosed = !param->isOpenMic;
    GetDevices().ForgetSwitches();
}

tagSDKERR ConfFactory::EnterBreakoutConfOneKey(const std::string& confId, const SecretText& confPwd,
                                               bool isReturn, bool isRejoin) {
    DeviceManager& devices = DeviceManager::GetInstance();
    const bool isCameraSaved = devices.CloseCameraToSave();
    WipedRecord<tagQvoOneKeyEnterConfParamEx> param;
    if (!isRejoin) UtEventNotify::StartJoinConfTiming(UT_JOIN_OTHER);
    // Whether the user has asked for this move, to a breakout conference or back. The library's list of
    // breakout conferences does not decide this, because it may be out of date.
    const bool isRequestedMove = !isReturn && !isRejoin;
    // If the user has switched a device since the request, that counts: a microphone that was closed stays
    // closed.
    const auto isToOpen = [=](const DeviceBaseDetail& device, uint32_t wanted) {
        return isRequestedMove && !device.isSwitched ? wanted : uint32_t{device.IsToStayOpen()};
    };
    param->advanceSet.isOpenCam = isToOpen(devices.m_camDetail, m_move.isOpenCam);
    param->advanceSet.isOpenMic = isToOpen(devices.m_micDetail, m_move.isOpenMic);
    param->advanceSet.isOpenSpk = isToOpen(devices.m_spkDetail, m_move.isOpenSpk);
    if (isCameraSaved) param->advanceSet.isOpenCam = 0;
    if (isRequestedMove && m_move.keepsMicClosed && !devices.m_micDetail.isSwitched) {
        devices.m_devicesToReopen.ForgetMic();
    }
    param->confServerType = m_conf ? static_cast<int32_t>(m_conf->GetConfDetail().m_confServerType)
                                   : m_stay->reconnector.GetReconnectInfo().rejoinParam->confServerType;
    param->isVideoConf = 1;
    param->isReconnectJoin = isRejoin;
    param->isOfflineJoin = m_stay->isOfflineJoin;  // the link to the servers stays the same
    param->isUseTempToken = m_stay->isUseTempToken;
    param->advanceSet.joinType = isReturn ? kReturnToMain : isRejoin ? kRejoin : m_move.joinType;
    CopyText(param->confId, confId);
    CopyText(param->confPwd, confPwd.view());
    LOG(Info) << "preleave result confId: " << confId;

    if (!m_conf && !isRejoin) {  // a failed rejoin may have dropped it
        LOG(Error) << "m_pConf is null.";
        CallbackToQvosdkHelper::OnPreLeaveConfResult(SDKERR_INVALID_ARGUMENT, "");
        return SDKERR_INVALID_ARGUMENT;
    }
    m_stay->reconnector.SetIsReconnectJoin(isRejoin);
    // The user has asked for this breakout conference, also if it was closed and opened again meanwhile.
    if (isRequestedMove && m_move.joinType != kReturnToMain) m_stay->reconnector.confUuids.erase(confId);
    const tagSDKERR result = EnterWithNewConfJoin(*param, m_conf ? m_conf->GetConfDetail().confHandle : 0);
    if (result && !isRejoin) {  // the user has left the previous conference
        FailPendingJoin(result, "");
        EngineOf(param->confServerType).silence();
        DestroyConfAllInOne(QVO_LEAVE_CONF_ENDED_LOCALLY);
    }
    return result;
}

SecretText ConfFactory::MainConfPwd() const {
    return m_stay->mainConf.pwd.empty() ? BreakoutConfs::GetMainConfPwd() : m_stay->mainConf.pwd;
}

/// What the user has opened for the breakout conference is closed for the main one. This also holds for a
/// microphone that a phone call has muted meanwhile.
void ConfFactory::CloseDevicesOpenedForBreakout() const {
    DeviceManager& devices = DeviceManager::GetInstance();
    const Stay::MainConf& before = m_stay->mainConf;
    if (!before.isCameraOpen) devices.m_camDetail.status = kDeviceClosed;
    // A phone call that has ended meanwhile has opened the microphone for both conferences.
    const bool isPhoneCallActive = GetSettings().telCallStatus == QVOSDK::TEL_CALL_ACTIVE;
    if (before.isMicOpen || (before.isMicToOpen && !isPhoneCallActive)) return;
    devices.m_micDetail.status = kDeviceClosed;
    if (before.isMicToOpen) return;
    devices.m_devicesToReopen.ForgetMic();
    m_stay->wishes.isMicOpenedByUser = false;
}

void ConfFactory::ForgetDevicesOfMainConf() {
    Stay::MainConf& before = m_stay->mainConf;
    before.isCameraOpen = before.isMicOpen = before.isMicToOpen = false;
}

/// The user has left the main conference already, so without this return the user would be in no conference.
/// The application is told how the return ends.
bool ConfFactory::ReturnFromBreakout(int result) {
    const std::string mainConfId = BreakoutConfs::GetMainConfId();
    const bool isJoiningBreakout = m_conf && m_confJoin && m_joinOutcome.IsOutcomeDue() &&
                                   m_confJoin->GetConfJoinContext().confJoinParam.joinType == kJoinBreakout;
    if (!isJoiningBreakout || mainConfId.empty()) return false;
    LOG(Warn) << "back to the main conference: " << result;
    m_joinOutcome.AnswerCame();
    qvoconflogic::TellBreakoutRefused(result);
    JoinOutcome::ReportFailure(result, "");
    ResetConfForRejoin();
    // If only the media room has refused the user, the servers list the user in the breakout conference. This
    // may also be so if they have not answered.
    const bool mayBeListed =
        GetJoinStatus() != QVOSDK::JOIN_STATUS_NONE || IsJoinUnanswered() || result == SDKERR_TIMEOUT;
    if (mayBeListed) {
        const uint32_t confHandle = m_confJoin->GetConfJoinContext().confHandle;
        const int refusal = static_cast<int>(m_confJoin->LeaveConfEx(QVO_LEAVE_CONF_ROOM_JOIN_FAILED, 0));
        GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
        confHandle ? givenUp.NoteLeave(confHandle, refusal) : givenUp.NoteLeaveUnanswered(refusal);
    }
    // The end of the breakout conference may still be reported, and must not end the main one.
    m_conf->GetConfDetail().confHandle = 0;
    CloseDevicesOpenedForBreakout();
    const uint32_t isChoosingLanguage = CallbackToQvosdkHelper::GetIsSettingLanguageChannel();
    if (EnterBreakoutConfOneKey(mainConfId, MainConfPwd(), true, false) == SDKERR_SUCCESS) {
        // The user's request for a language is still open, and goes to the main conference.
        CallbackToQvosdkHelper::SetIsSettingLanguageChannel(isChoosingLanguage);
    }
    return true;
}

/// `confHandle` is the handle that conference control has given already, or 0.
tagSDKERR ConfFactory::EnterWithNewConfJoin(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle,
                                            std::unique_ptr<Invitation> invitation) {
    DropConfJoin();
    m_confJoin = NewConfJoin(param.confServerType);
    m_confJoin->SetInvitation(std::move(invitation));
    LOG(Info) << "enterParam.confId = " << param.confId
              << ", m_pConf->GetConfDetail().confHandle = " << confHandle;
    m_joinOutcome.Begin();
    return BeginWith(param, confHandle);
}

// ---- Cascading conferences: the application finds the conference's servers first ----

tagSDKERR ConfFactory::EnterCascadingConf(const std::string& cascadeCode, const std::string& confId,
                                          const SecretText& confPwd, const tagQvoConfAdvanceSet* advanceSet) {
    if (IsInConfOrJoinProcess()) {
        LOG(Error) << "Is in join conf process";
        return SDKERR_CONF_EXIST;
    }
    if (!advanceSet) {
        LOG(Error) << "advanceSet is nullptr!";
        return SDKERR_INVALID_ARGUMENT;
    }
    GiveUpWaiting();
    BeginJoin(confId, confPwd);
    m_join->param.projectionRole = advanceSet->projectionRole;
    COPY_FIELDS(m_join->advanceSet, *advanceSet, isOpenCam, isOpenMic, isOpenSpk, projectionRole);

    WipedRecord<tagQvoCascadingConfRequest> request;
    CopyText(request->cascadeCode, cascadeCode);
    CopyText(request->confId, confId);
    CopyText(request->confPwd, confPwd.view());
    m_join->AwaitAnswer(Join::Wait::Cascade);
    const auto ask = [request] {
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_CASCADE, 0, 0, &*request, sizeof *request);
        return 0;
    };
    LateAnswers::GetInstance().Ask(Join::Wait::Cascade, ask, confId);
    return SDKERR_SUCCESS;
}

int ConfFactory::HandleEnterCascadingConfResult(const tagQvoJoinCascadingConfResult& result,
                                                uint32_t resultCode) {
    if (!LateAnswers::GetInstance().Take(Join::Wait::Cascade, resultCode ? "" : result.confId) || !m_join ||
        !m_join->IsWaitingFor(Join::Wait::Cascade)) {
        LOG(Warn) << "no join of a cascading conference is pending";
        return SDKERR_SUCCESS;
    }
    m_join->GoOn();
    m_joinOutcome.AnswerCame();
    if (resultCode) {
        LOG(Error) << "Enter Cascading Conf Failed!";
        m_joinOutcome.Fail(resultCode);
        return SDKERR_SUCCESS;
    }
    const tagQvoConfAdvanceSet advanceSet = m_join->advanceSet;
    if (result.corpId[0]) m_servers.corpId = result.corpId;
    if (result.regionName[0]) m_servers.regionName = result.regionName;
    LOG(Info) << "confId: " << result.confId << ", m_confCorpId: " << m_servers.corpId
              << ", m_joinConfRegionName: " << m_servers.regionName;
    return static_cast<int>(JoinById(result.confId, SecretText(result.password), advanceSet));
}

// ---- The login changes ----

void ConfFactory::OnLoginStatusChanged(uint32_t isSipStatus) {
    if (!m_join) return;
    if (m_join->PendingCreation()) {
        LOG(Info) << "m_qvoCreateConfInfo not null.";
        const bool isLoggedIn = SipRegister::GetInstance().IsYelLoggedIn();
        if (m_join->IsLoginUnderWay() || !isLoggedIn) return;  // the same wait goes on
        m_stay->reconnector.LookForSleep();                    // the login may be the first event after it
        ConfCreater::CreateConfParam info = *m_join->PendingCreation();
        const DeviceState& devices = GetDevices();  // the user may have switched some since then
        if (devices.m_camDetail.isSwitched) info->isCloseCam = !devices.m_camDetail.IsOpen();
        if (devices.m_micDetail.isSwitched) info->isCloseMic = !devices.m_micDetail.IsOpen();
        if (devices.m_spkDetail.isSwitched) info->isCloseSpk = !devices.m_spkDetail.IsOpen();
        if (const tagSDKERR result = StartCreation(*info)) TellCreationFailed(result);
    } else if (m_join->PendingJoin()) {
        LOG(Info) << "m_qvoOneKeyEnterConfParamEx not null.";
        const WipedRecord<tagQvoOneKeyEnterConfParamEx> param = *m_join->PendingJoin();
        if (isSipStatus && param->confServerType == QVOSDK::CONF_SERVER_NMX) {
            LOG(Info) << "sip status change no need join";
        } else {
            m_joinOutcome.EndIfRefused(EnterConfOneKeyEx(&*param), true);
        }
    } else if (m_join->IsWaitingFor(Join::Wait::Nonce)) {
        LOG(Info) << "EnterConfByNonce in";
        JoinByNonce();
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

void ConfFactory::UseName(const std::string& name) {
    CurrentWishes().ownName.reset();
    GetSettings().selfConfName = name;
    SetCfgText(CFG_SELF_NAME, name.c_str());
    UseAliases();
    oko_confctrl_set_local_confname(name.c_str());
}

void ConfFactory::UseAliases() {
    const tagQvoNameInfo& accountNames = m_login.names;
    const bool isAccountNameUsed = OwnNameInConf() == accountNames.confName;
    SetCfgText(CFG_SELF_ALIAS_CN, isAccountNameUsed ? accountNames.aliasCN : "");
    SetCfgText(CFG_SELF_ALIAS_EN, isAccountNameUsed ? accountNames.aliasEN : "");
}

void ConfFactory::KeepOwnName() {
    if (!m_login.isNamedAsGuest) m_login.nameBefore = OwnNameInConf();
}

void ConfFactory::ForgetOwnName() {
    m_login.isNamedAsGuest = false;
    UseName(m_login.nameBefore);
}

void ConfFactory::TakeGuestName(const std::string& name) {
    if (name.empty()) return;
    if (!AnonymousJoinConf::GetInstance().IsAnonymousJoin()) KeepOwnName();
    m_login.isNamedAsGuest = true;
    UseName(name);
}

void ConfFactory::NoteOwnNames(const tagQvoNameInfo& names, const std::string& before) {
    m_login.names = names;
    const std::string name = names.confName;
    if (name.empty() || name == before) return;  // a late login has set the guest's name again
    const std::string guestName = AnonymousJoinConf::GetInstance().GetRequest().nickName;
    if (!m_login.isNamedAsGuest && m_join && m_join->IsWaitingFor(Join::Wait::GuestLogin)) {
        // The login sets the guest's name last. The names before it are the account's, or the one that the
        // guest has entered.
        if (!IsAnonymousJoin() && before != guestName) m_login.nameBefore = before;
        return;
    }
    const bool isAccountName =
        IsJoinOutcomePending() ? !guestName.empty() && name != guestName : IsConfJoined();
    if (!m_login.isNamedAsGuest && !(IsAnonymousJoin() && isAccountName)) return;
    m_login.nameBefore = name;
    UseName(before);  // a rejoin after a break uses this name as well
}

void ConfFactory::TakeAccountName(const std::string& name) {
    // A renewed login changes nothing, because the user may have changed the name since.
    if (name.empty() || name == m_login.accountName) return;
    const std::string last = std::exchange(m_login.accountName, name);
    const bool isGuest = m_login.isNamedAsGuest || IsAnonymousJoin();
    const std::string present = isGuest ? m_login.nameBefore : OwnNameInConf();
    const bool hasOtherName = *m_login.names.confName && !present.empty() && present != last;
    if (hasOtherName) return;
    m_login.nameBefore = name;
    if (!isGuest) UseName(name);
}

void ConfFactory::DropGuestName() {
    if (m_login.isNamedAsGuest) ForgetOwnName();
}

void ConfFactory::EndGuestName() {
    m_login.isNamedAsGuest = true;
    if (!IsInConf()) DropGuestName();
}

tagSDKERR ConfFactory::HandleAccountLogout() {
    LOG(Info) << "handle account logout";
    SipRegister::GetInstance().LogOut();
    if (m_ending) m_ending->needsLogin = false;
    NoteLeftByUser();
    if (IsInConf()) LeaveAndReportEnd(QVO_LEAVE_CONF_LOGOUT, SDKERR_LEFT_BY_SELF, "");
    StopAwaitingEnd();  // the links end with the login, so the answer will not come
    m_subjects.EndLogin();
    if (CallbackToQvosdkHelper::GetAsked().isQrCodePairStarted) m_confPair->EndPairWithPeripherals();

    // From here on: ends all that belongs to the account, because a guest or another account may use this
    // process next. What a login sets has to be reset here.
    m_login = {};
    ConfJoinJudgement::GetInstance().EndLogin();
    m_servers.isNonceLogin = false;
    m_settings.askedConfId.clear();  // the next account must not get the answer
    m_settings.askedConfPwd = {};
    CallbackToQvosdkHelper::ClearConfListInfo();
    ForgetOwnName();
    DeviceManager& devices = DeviceManager::GetInstance();
    devices.SwitchDevicePolicy();
    devices.ForgetUser();
    SipRegister::GetInstance().ForgetAccount();
    CleanConfCache();
    SetAccountCorpID("");
    SetConfCorpID("");
    OfflineJoin::GetInstance().ClearCfgInfo();
    SetConfRegionName("");
    // Later, because the client is just being asked to upload the logs of the conference that has ended.
    AfterTask("SetUploadKeyLog", [] {
        Settings& settings = GetSettings();
        settings.isKeyLogUploaded = false;
        Track_ConfigKeyLogSwitch(0);
        if (!std::exchange(settings.uploadAudioFrequency, 0)) return;
        NMXAdaptor::ConfigAudioFrequencyParam(0, 0, "");
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_UPLOAD_AUDIO_FREQUENCY, 0, 0, "", 1);
    });
    return SDKERR_SUCCESS;
}

/// Only a join waits for other servers. If the user is in the conference already, the user stays there.
void ConfFactory::HandleSwitchTemplateFailed() {
    if (!m_joinOutcome.IsOutcomeDue()) {
        LOG(Warn) << "no join waits for other servers";
        return;
    }
    m_joinOutcome.Fail(SDKERR_SWITCH_TEMPLATE, "switch template failed");
    if (!m_stay->reconnector.m_isRejoinConf) LeaveConfEx(QVO_LEAVE_CONF_ENDED_LOCALLY, 0);
}

// ---- Notices during a join ----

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
    if (!MayBeAbout(msg, GetConfHandle())) return;
    const auto* info = Payload<tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY>(msg);
    if (!info) {
        LOG(Error) << "params is null";
        return;
    }
    CallbackToQvosdkHelper::OnMoveBreakoutConfAttendeeNotify(info);
}
