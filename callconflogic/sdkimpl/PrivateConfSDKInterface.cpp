// Each function passes its arguments on to the object that needs them. If it does not wait for the result, it
// passes copies.

#include <algorithm>

#include "confctrl/NMXConfMediaManager.h"
#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/OfflineJoinTemplate.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/CpuDetect.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/InternalMsgIds.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/server_operations.h"
#include "oko_httptrans.h"
#include "process/ModuleInitializer.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/private.h"
#include "qvo_utils/private_manager.h"
#include "sdkimpl/ApiCall.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Bounded.h"
#include "util/Copy.h"
#include "util/Secret.h"
#include "util/Settings.h"

// ---- Login and account ----

void SdkPrivateCallConfManager::CleanLoginResult() {
    LOG(Info) << "In";
    // A conference may just have ended, and the application may join the next one inside the next report.
    AfterTask(
        "CleanLoginResult", [] { ConfJoinJudgement::GetInstance().CleanCounter(); }, TaskOrder::First);
}

void SdkPrivateCallConfManager::SetLoginResult(int result) {
    LOG(Info) << "result: " << result;
    PostApi([=] { ConfJoinJudgement::GetInstance().UpdateLoginResult(result); });
}

int SdkPrivateCallConfManager::DistributeAppAuthInfo(const char* appId, const char* thirdAccount) {
    LOG(Info) << "start";
    RunApi([&] {
        SipRegister::GetInstance().DistributeAppIdAuthInfo(appId ? appId : "",
                                                           thirdAccount ? thirdAccount : "");
    });
    return SDKERR_SUCCESS;
}

int SdkPrivateCallConfManager::DistributeAppUserId(const char* userId) {
    LOG(Info) << "start";
    if (userId) RunApi([&] { SipRegister::GetInstance().DistributeAppUserId(userId); });
    return SDKERR_SUCCESS;
}

int SdkPrivateCallConfManager::DistributeConfigures(const tagCK_CONF_S_KWZ_CONFIG_RESULT& config) {
    LOG(Info) << "[config] start";
    RunApi([&] { SipRegister::GetInstance().DistributeConfigures(*Bounded(config)); });
    return SDKERR_SUCCESS;
}

int SdkPrivateCallConfManager::DistributeCorpResource(const tagQvoCorpResourceParam& corpResource) {
    LOG(Info) << "start";
    return SipRegister::GetInstance().DistributeCorpResource(*Bounded(corpResource));
}

int SdkPrivateCallConfManager::DistributeUserResource(const tagQvoUserResourceParam& userResource) {
    return SipRegister::GetInstance().DistributeUserResource(*Bounded(userResource));
}

void SdkPrivateCallConfManager::SetSelfAccountInfo(const tagQvoAccountInfo& accountInfo) {
    PostApi([info = Bounded(accountInfo)] { GetConfFactory()->SetSelfAccountInfo(*info); });
}

void SdkPrivateCallConfManager::setAccountCorpID(const std::string& corpId) {
    PostApi([=] { GetConfFactory()->SetAccountCorpID(corpId); });
}

void SdkPrivateCallConfManager::setConfCorpID(const std::string& corpId) {
    PostApi([=] { GetConfFactory()->SetConfCorpID(corpId); });
}

void SdkPrivateCallConfManager::setConfRegionName(const std::string& regionName) {
    PostApi([=] { GetConfFactory()->SetConfRegionName(regionName); });
}

void SdkPrivateCallConfManager::setUserUuid(const std::string& userUuid) {
    PostApi([=] { GetConfFactory()->SetUserUuid(userUuid); });
}

void SdkPrivateCallConfManager::setYelLoginStatus(Qvo_LOGINLOGIC_E_YEL_STATUS status) {
    PostApi([=] { SipRegister::GetInstance().SetYelLoginStatus(status); });
}

int SdkPrivateCallConfManager::NotifyLogOut(bool /*isCleanAll*/) {
    return PostApi(Closing(Closes::Conf, [] { GetConfFactory()->HandleAccountLogout(); }));
}

void SdkPrivateCallConfManager::notifyLogoutLeaveConf() {
    PostApi(Closing(Closes::Conf, [] {
        IConfFactory& factory = *GetConfFactory();
        tagQvoConfEndInfo info{};
        factory.GetConfEndInfo(&info);
        // Outside of a conference, no end is reported through the C notification.
        const bool isOutside = !factory.IsInConf();
        factory.LeaveConfEx(QVO_LEAVE_CONF_LOGOUT, 0);
        CallbackToQvosdkHelper::OnConfEndedNotify(SDKERR_LEFT_BY_SELF, "", &info, isOutside);
    }));
}

void SdkPrivateCallConfManager::notifyNonceLoginFailed(unsigned int errorCode) {
    PostApi([=] { GetConfFactory()->HandleNonceLoginFailed(errorCode); });
}

void SdkPrivateCallConfManager::resetWssToken() {
    LOG(Info) << "clean token.";
    oko_confctrl_clean_token();
}

void SdkPrivateCallConfManager::resetWssDestoryAndStatus() {
    const int refusal = oko_confctrl_destory_wss_and_set_status();
    if (refusal) PostApi([] { SipRegister::GetInstance().DisconnectAgain(); });
}

// ---- Registration, servers and network ----

int SdkPrivateCallConfManager::ConfigAndRegisterSip(tagQvoLoginParam& loginParam) {
    LOG(Info) << "start, sno = " << loginParam.sipRegisterParam.sno
              << " , loginFlag = " << loginParam.sipRegisterParam.loginFlag;
    char(&password)[sizeof loginParam.proxy.password] = loginParam.proxy.password;
    const SecretText stored = SecretText::Take(
        commonutil::CommonUtilPrivateManager::getInst().EncryptThenBase64Encode(copying::TextOf(password)));
    if (copying::Field(password, stored.view()) != 0) LOG(Error) << "secure function return error";
    return SipRegister::GetInstance().ConfigAndRegisterSip(loginParam);
}

int SdkPrivateCallConfManager::ConfigAndRegSip() {
    return SipRegister::GetInstance().ConfigForRegSip();
}

void SdkPrivateCallConfManager::ConfigServiceByQuickAnonymousJoinConf(tagQvoLoginParam& loginParam) {
    SipRegister::GetInstance().ConfigByQuickAnonymousJoinConf(loginParam);
}

int SdkPrivateCallConfManager::InitAndSetSipCallback(QvoLoginEventCallback callback) {
    RunApi([=] { MsgCenter::GetInstance().SetSipCallback(callback); });
    return SDKERR_SUCCESS;
}

void SdkPrivateCallConfManager::SetSipStatus(tagQvoRegisterStateType status) {
    PostApi([=] { SipRegister::GetInstance().SetSipStatus(status); });
}

std::string SdkPrivateCallConfManager::GetSipRegisteredIP() {
    std::string ip;
    RunApi([&] { ip = SipRegister::GetInstance().GetSipRegisteredIP(); });
    return ip;
}

void SdkPrivateCallConfManager::SetYelServerAddr(const std::string& addr) {
    PostApi([=] { OfflineJoin::GetInstance().SetBasicInfo({addr, {}, {}, {}, {}}); });
}

void SdkPrivateCallConfManager::SetGuaranteedIpAddresses(const std::string& addrs) {
    LOG(Info) << "addrs: " << addrs;
    PostApi([=] { OfflineJoinTemplate::GetInstance().SetGuaranteedIpAddresses(addrs); });
}

void SdkPrivateCallConfManager::SetOnlineDocHost(const std::string& onlineDocHost) {
    LOG(Info) << "onlineDocHost: " << onlineDocHost;
    PostApi([=] { CallOkoWrapper::SetOnlineDocHost(onlineDocHost); });
}

void SdkPrivateCallConfManager::setNetworkMode(int mode, int connectType) {
    constexpr uint32_t kNetworkMode = 1;
    PostApi([=] { GetConfFactory()->SetNetConnectType(static_cast<tagQvoNetConnectType>(connectType)); });
    MsgCenter::OnOkoConfctrlNotify(QVOLOGIN_E_EVT_NOTIFY, kNetworkMode, static_cast<uint32_t>(mode), nullptr,
                                   0);
}

void SdkPrivateCallConfManager::setHasSorvikProxy(unsigned int hasProxy) {
    constexpr uint32_t kHasProxy = 2;
    MsgCenter::OnOkoConfctrlNotify(QVOLOGIN_E_EVT_NOTIFY, kHasProxy, hasProxy, nullptr, 0);
}

void SdkPrivateCallConfManager::SetProxyPasswordInClear(unsigned int isAllowed) {
    PostApi([=] {
        if (oko_http_allow_proxy_password_in_clear) oko_http_allow_proxy_password_in_clear(isAllowed != 0);
    });
}

void SdkPrivateCallConfManager::SetBasicNetwork(const std::string& params) {
    PostApi([=] { NMXAdaptor::SetBasicNetwork(params); });
}

void SdkPrivateCallConfManager::NotifyConfSdkIpChanged() {
    PostApi([] { GetConfFactory()->NotifyIpChanged(); });
}

std::string SdkPrivateCallConfManager::ConfServerTypeToStr(int type) {
    switch (type) {
        case QVOSDK::CONF_SERVER_MCU:
            return "MCU";
        case QVOSDK::CONF_SERVER_NMX:
            return "NMX";
        case QVOSDK::CONF_SERVER_RTC:
            return "RTC";
        default:
            return "UNKNOW_" + std::to_string(type);
    }
}

// ---- Joins that the client runs itself ----

int SdkPrivateCallConfManager::EnterAnonymouseConf(const tagQvoOneKeyEnterConfParam& param) {
    LOG(Info) << "[anonymous] start";
    return PostApi(
        [param = Bounded(param)] { AnonymousJoinConf::GetInstance().EnterAnonymouseConf(*param); });
}

int SdkPrivateCallConfManager::NotifyAnonymousLoginStatus(tagCONFLOGIC_E_ANONYCONF_LOGIN_STATE state,
                                                          const tagQvoAnonyLoginResult& loginResult) {
    LOG(Info) << "[anonymous] start";
    return PostApi([=, result = Bounded(loginResult)] {
        AnonymousJoinConf::GetInstance().NotifyAnonymousLoginStatus(state, *result);
    });
}

void SdkPrivateCallConfManager::OnAnonymousAuthConfResult(unsigned int result,
                                                          const tagQvoAnonymousAuthResult& info) {
    PostApi([=, info = Bounded(info)] {
        AnonymousJoinConf::GetInstance().OnAnonymousAuthConfNotify(result, *info);
    });
}

void SdkPrivateCallConfManager::OnAnonymousGetConfInfoResult(
    unsigned int result, const tagQvoAnonymousGetConfInfoResultFromServer& info) {
    PostApi([=, info = Bounded(info)] {
        AnonymousJoinConf::GetInstance().OnAnonymousGetConfInfoNotify(result, *info);
    });
}

void SdkPrivateCallConfManager::OnAnonymousGetSliderResult(unsigned int result,
                                                           const tagQvoAnonymousGetSliderResult& info) {
    using Picture = std::unique_ptr<unsigned char, decltype(&free)>;
    PostApi([=, info = Bounded(info), shadow = Picture(info.shadowImage, &free),
             cut = Picture(info.cutImage, &free)] {
        AnonymousJoinConf::GetInstance().OnAnonymousGetSliderNotify(result, *info);
    });
}

void SdkPrivateCallConfManager::OnAnonymousCheckSliderResult(unsigned int result,
                                                             const tagQvoAnonymousCheckSliderResult& info) {
    PostApi([=, info = Bounded(info)] {
        AnonymousJoinConf::GetInstance().OnAnonymousCheckSliderNotify(result, *info);
    });
}

void SdkPrivateCallConfManager::OnAnonymousSendSmsResult(unsigned int result) {
    PostApi([=] { AnonymousJoinConf::GetInstance().OnAnonymousSendSmsNotify(result); });
}

void SdkPrivateCallConfManager::resetAnonyConfStateSucess() {
    PostApi([] { AnonymousJoinConf::GetInstance().ResetAnonyConfState(); });
}

void SdkPrivateCallConfManager::JoinOfflineLinkConf(const tagQvoLinkJoinConfInfo& info) {
    PostApi([info = Bounded(info)] { AnonymousJoinConf::GetInstance().JoinOfflineLinkConf(*info); });
}

void SdkPrivateCallConfManager::OnJoinCascadingConfResult(unsigned int result,
                                                          const tagQvoJoinCascadingConfResult& info) {
    PostApi([=, info = Bounded(info)] { GetConfFactory()->HandleEnterCascadingConfResult(*info, result); });
}

void SdkPrivateCallConfManager::JoinConfActionNotify(const std::string& action) {
    PostApi([=] { GetConfFactory()->UpdateJoinConfAction(action); });
}

void SdkPrivateCallConfManager::notifyReconnectStatus(tagQvoReconnectStatusType status) {
    PostApi([=] { ConfReconnector::GetInst().NotifyReconnectStatusForConf(status, BREAK_TOLD_BY_APP); });
}

void SdkPrivateCallConfManager::notifySwitchTemplateFailed() {
    PostApi([] { GetConfFactory()->HandleSwitchTemplateFailed(); });
}

void SdkPrivateCallConfManager::setRejoinAbnormityLeavedConf(unsigned int enable) {
    PostApi([=] { GetConfFactory()->SetRejoinAbnormityLeavedConf(enable != 0); });
}

void SdkPrivateCallConfManager::startRejoinAbnormityLeavedConf() {
    PostApi([] { GetConfFactory()->AutoStartRejoinAbnormityLeavedConf(); });
}

void SdkPrivateCallConfManager::setDisableCheckAbnormalLeaveMeetingInfo(unsigned int disable) {
    PostApi([=] { GetConfFactory()->SetDisableCheckAbnormalLeaveMeetingInfo(disable != 0); });
}

// ---- State of the conference ----

unsigned int SdkPrivateCallConfManager::IsInConf() {
    return GetConfFactory()->IsInConf();
}

unsigned int SdkPrivateCallConfManager::IsJoiningConf() {
    return 1;
}

unsigned int SdkPrivateCallConfManager::GetConfMngIsOk() {
    return RunApi([] { return static_cast<unsigned int>(GetConfFactory()->CheckConfDetailFlags()); }, 0);
}

void SdkPrivateCallConfManager::ConfMngDetect(unsigned int value) {
    PostApi([=] { OfflineJoin::GetInstance().StartConfMngDetect(value); });
}

void SdkPrivateCallConfManager::notifyCleanChangeName() {
    PostApi([] { GetSettings().selfConfName.clear(); });
}

void SdkPrivateCallConfManager::notifyUploadKeyLog(tagQvoUploadKeyLogInfo* info) {
    if (info) PostApi([info = Bounded(info)] { GetConfFactory()->notifyUploadKeyLog(info); });
}

std::string SdkPrivateCallConfManager::GetKeyLogZipName() {
    return GetConfFactory()->GetKeyLogZipName();
}

int SdkPrivateCallConfManager::QueryRegionControlInfo(const tagQvoQueryRegionControlParam& param) {
    return RunApi([&] { return GetConfFactory()->QueryRegionControlInfo(Bounded(param)); });
}

int SdkPrivateCallConfManager::QueryRegionControlInfoEx(const tagQvoQueryRegionControlExParam& param) {
    return RunApi([&] { return GetConfFactory()->QueryRegionControlInfoEx(Bounded(param)); });
}

int SdkPrivateCallConfManager::SwitchToBackground() {
    LOG(Info) << "IN";
    return PostApi([] { GetConfFactory()->SetWaitingJoinFlag(); });
}

int SdkPrivateCallConfManager::SwitchToForeground() {
    LOG(Info) << "IN";
    return PostApi([] { GetConfFactory()->ClearWaitingJoinFlag(); });
}

void SdkPrivateCallConfManager::SetLocalTakeoverModeChange(unsigned int mode) {
    PostApi([=] { GetConfFactory()->SetLocalTakeoverModeChange(mode); });
}

// ---- Devices ----

void SdkPrivateCallConfManager::SetAudioDeviceFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetAudioDeviceFilterList(filterList); });
}

void SdkPrivateCallConfManager::SetMicBlueToothFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetMicBlueToothFilterList(filterList); });
}

void SdkPrivateCallConfManager::SetMicEarphoneFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetMicEarphoneFilterList(filterList); });
}

void SdkPrivateCallConfManager::SetMicExternalFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetMicExternalFilterList(filterList); });
}

void SdkPrivateCallConfManager::SetSpeakerBlueToothFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetSpeakerBlueToothFilterList(filterList); });
}

void SdkPrivateCallConfManager::SetSpeakerEarphoneFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetSpeakerEarphoneFilterList(filterList); });
}

void SdkPrivateCallConfManager::SetSpeakerExternalFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetSpeakerExternalFilterList(filterList); });
}

void SdkPrivateCallConfManager::SetCapbilityJudgeConfig(const std::string& config) {
    LOG(Info) << "IN";
    PostApi([=] { DeviceManager::GetInstance().SetCapbilityJudgeConfigJson(config); });
}

void SdkPrivateCallConfManager::SetSpecialCapbilityConfig(const std::string& config) {
    LOG(Info) << "config: " << config;
    PostApi([=] { DeviceManager::GetInstance().SetSpecialCapbilityConfig(config); });
}

// ---- Media ----

int SdkPrivateCallConfManager::SetIsZimtelApp(unsigned int isZimtel) {
    LOG(Info) << "isZimtel: " << isZimtel;
    return PostApi([=] { NMXAdaptor::SetIsZimtelApp(isZimtel); });
}

void SdkPrivateCallConfManager::EnableH264Hard(unsigned int enable) {
    constexpr uint32_t kByApplication = 0;
    LOG(Info) << "enable: " << enable;
    PostApi([=] { NMXAdaptor::SetH264HWSwitch(enable, kByApplication); });
}

void SdkPrivateCallConfManager::setEnableH264Hardware(unsigned int enable) {
    PostApi([=] { GetConfFactory()->SetEnableH264Hardware(enable); });
}

void SdkPrivateCallConfManager::setEnableMagCapture(unsigned int enable) {
    PostApi([=] { GetConfFactory()->SetEnableMagCapture(enable); });
}

void SdkPrivateCallConfManager::setDisableVrbk(unsigned int disableULXVrbk, unsigned int disable360Vrbk) {
    PostApi([=] { GetConfFactory()->SetDisableVrbk(disableULXVrbk, disable360Vrbk); });
}

void SdkPrivateCallConfManager::setDisableAudioForceForwording(unsigned int disable) {
    PostApi([=] { GetConfFactory()->SetDisableAudioForceForwording(disable); });
}

void SdkPrivateCallConfManager::setDisableReconnectWhenParsePacketError(unsigned int disable) {
    PostApi([=] { GetConfFactory()->SetDisableReconnectWhenParsePacketError(disable); });
}

void SdkPrivateCallConfManager::setDisablePortAttackDefense(unsigned int disable) {
    PostApi([=] { GetConfFactory()->SetNmxJoinRoomParam(disable); });
}

void SdkPrivateCallConfManager::setEnableWin7FfmpegH264(unsigned int enable) {
    PostApi([=] { GetConfFactory()->SetLocalRecordParam(enable); });
}

void SdkPrivateCallConfManager::setEnableBGMCaptureExcludeApp(unsigned int enable) {
    PostApi([=] { NMXAdaptor::RtcSetEnableBGMCaptureExcludeApp(enable); });
}

void SdkPrivateCallConfManager::setEchoDetectConfig(unsigned int enable, unsigned int interval) {
    PostApi([=] { NMXAdaptor::RtcSetEchoDetectConfig(enable, interval); });
}

void SdkPrivateCallConfManager::setAnomalySoundDetectConfig(unsigned int enable, unsigned int interval) {
    PostApi([=] { NMXAdaptor::RtcSetAnomalySoundDetectConfig(enable, interval); });
}

void SdkPrivateCallConfManager::SetEchoAcceptabilityThreshold(float threshold) {
    PostApi([=] { NMXAdaptor::SetEchoAcceptabilityThreshold(threshold); });
}

void SdkPrivateCallConfManager::SetEchoDetectNotifyInterval(int interval) {
    PostApi([interval = std::max(0, interval)] {
        NMXAdaptor::SetEchoDetectNotifyInterval(interval);
        qvoconflogic::CallbackToQvosdkHelper::SetEchoDetectNotifyInterval(static_cast<uint32_t>(interval));
    });
}

void SdkPrivateCallConfManager::setSupportMusicDetectLevel(const std::string& level) {
    PostApi([=] { NMXAdaptor::SetSupportMusicDetectLevel(level); });
}

int SdkPrivateCallConfManager::SetMediaWatchMinBandWidth(int minBandWidth720p, int minBandWidth1080p) {
    LOG(Info) << "minBandWidth720p: " << minBandWidth720p << ",minBandWidth1080p: " << minBandWidth1080p;
    return PostApi([=] { NMXAdaptor::SetMediaWatchMinBandWidth(minBandWidth720p, minBandWidth1080p); });
}

void SdkPrivateCallConfManager::SetEnableSuperResolution(bool enable) {
    PostApi([=] {
        CallbackToQvosdkHelper::SetSuperResolutionEnable(enable);
        GetConfFactory()->SetEnableSuperResolution(enable);
    });
}

void SdkPrivateCallConfManager::SetEnableNoMark(unsigned int enable) {
    PostApi([=] { NMXAdaptor::SetEnableNoMark(enable); });
}

void SdkPrivateCallConfManager::SetNoNeedFrameCheckListConfig(const std::string& config) {
    LOG(Info) << "config: " << config;
    PostApi([=] { GetConfFactory()->SetNoNeedFrameCheckListConfig(config); });
}

void SdkPrivateCallConfManager::setRecordQualityParam(const tagQvoRecordQualityParam& param) {
    PostApi([=] { GetConfFactory()->SetRecordQuailty(param); });
}

void SdkPrivateCallConfManager::SetUlxMediaConfig(const std::string& config) {
    LOG(Info) << "config: " << config;
    PostApi([=] { DeviceManager::GetInstance().TransMediaConfigToULX(config); });
}

void SdkPrivateCallConfManager::SetUlxVoiceDamageDetectSim(int threshold) {
    LOG(Info) << "SetUlxVoiceDamageDetectSim: " << threshold;
    PostApi([=] { DeviceManager::GetInstance().SetUlxVoiceDamageDetectSim(threshold); });
}

// ---- Quality ----

void SdkPrivateCallConfManager::EnableCpuAutoControl(unsigned int enable) {
    LOG(Info) << "EnableCpuAutoControl. enable: " << enable;
    PostApi([=] { CpuDetect::GetInstance().SetEnableCpuAutoControl(enable); });
}

int SdkPrivateCallConfManager::SetAudioQualityThreshold(const std::string& key, unsigned int value) {
    LOG(Info) << "key: " << key << ",value: " << value;
    return PostApi([=] { NMXConfMediaManager::SetAudioQualityThreshold(key, value); });
}

int SdkPrivateCallConfManager::SetPoorNetworkQualityThreshold(const std::string& key, unsigned int value) {
    return PostApi([=] { NMXConfMediaManager::SetPoorNetworkQualityThreshold(key, value); });
}

int SdkPrivateCallConfManager::SetPoorNetworkCmsSwitch(unsigned int enableQosBroadcast) {
    LOG(Info) << "enableQosBroadcast: " << enableQosBroadcast;
    return PostApi([=] { NMXConfMediaManager::SetPoorNetworkCmsSwitch(enableQosBroadcast); });
}

void SdkPrivateCallConfManager::setVqaMode(unsigned int mode) {
    PostApi([=] { NMXAdaptor::SetVqaMode(mode); });
}

void SdkPrivateCallConfManager::setEnvCheckConfig(const std::vector<tagEnvCheckNotifyConfig>& configs) {
    LOG(Info) << "envCheckCfgVec size: " << configs.size();
    PostApi([=] { CallbackToQvosdkHelper::SetEnvCheckConfig(configs); });
}

void SdkPrivateCallConfManager::OnConfigChanged() {
    PostApi(&CallbackToQvosdkHelper::OnConfigChanged);
}

// ---- Usage reports ----

void SdkPrivateCallConfManager::SetAllDotSwitch(bool enable) {
    PostApi([=] { GetConfFactory()->ConfigDotSwitch(enable); });
}

void SdkPrivateCallConfManager::SetMeetingSDKDotSwitch(bool enable) {
    PostApi([=] { GetConfFactory()->SetMeetingSDKDotSwitch(enable); });
}

void SdkPrivateCallConfManager::SetDataDotFeq(unsigned int frequency) {
    PostApi([=] { GetConfFactory()->SetDataDotFeq(frequency); });
}

void SdkPrivateCallConfManager::SetMediaDotConfig(unsigned int value1, unsigned int value2,
                                                  unsigned int value3) {
    PostApi([=] { GetConfFactory()->SetNmxEngineOption(value1, value2, value3); });
}

void SdkPrivateCallConfManager::transcodeInfoDotData() {
    PostApi([] { GetConfFactory()->TranscodeInfoDotData(); });
}

int SdkPrivateCallConfManager::SetEnableCHRParam(unsigned int enabled) {
    LOG(Info) << "enabled: " << enabled;
    return PostApi([=] { NMXAdaptor::SetEnableCHRParam(enabled); });
}

void SdkPrivateCallConfManager::setUploadAudioFrequencyParam(unsigned int enableUpload, unsigned int period) {
    PostApi([=] { ModuleInitializer::GetInstance().SetUploadAudioFrequency(enableUpload, period); });
}
