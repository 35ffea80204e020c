#include "ModuleInitializer.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/NMXConfMediaManager.h"
#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/OfflineJoinTemplate.h"
#include "cpudetect/CpuDetect.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/InternalMsgIds.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/server_operations.h"
#include "okowrapper/CallOkoWrapper.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/private.h"
#include "qvo_utils/private_manager.h"
#include "sdkimpl/ApiCall.h"
#include "sipreg/AnonymousJoinConf.h"
#include "sipreg/SipRegister.h"
#include "util/Bounded.h"
#include "util/Copy.h"
#include "util/Secret.h"
#include "util/Settings.h"

// Each method hands its arguments to whoever they are for: copies of them, where it does not wait.

using This = SdkPrivateCallConfManager;
using Told = qvoconflogic::CallbackToQvosdkHelper;

// ---- Login and account ----

void This::CleanLoginResult() {
    LOG(Info) << "In";
    PostApi([] { ConfJoinJudgement::GetInstance().CleanCounter(); });
}

void This::SetLoginResult(int result) {
    LOG(Info) << "result: " << result;
    PostApi([=] { ConfJoinJudgement::GetInstance().UpdateLoginResult(result); });
}

int This::DistributeAppAuthInfo(const char* appId, const char* thirdAccount) {
    LOG(Info) << "start";
    RunApi([&] {
        SipRegister::GetInstance().DistributeAppIdAuthInfo(appId ? appId : "",
                                                           thirdAccount ? thirdAccount : "");
    });
    return SDKERR_SUCCESS;
}

int This::DistributeAppUserId(const char* userId) {
    LOG(Info) << "start";
    if (userId) RunApi([&] { SipRegister::GetInstance().DistributeAppUserId(userId); });
    return SDKERR_SUCCESS;
}

int This::DistributeConfigures(const tagCK_CONF_S_KWZ_CONFIG_RESULT& config) {
    LOG(Info) << "[config] start";
    RunApi([&] { SipRegister::GetInstance().DistributeConfigures(*Bounded(config)); });
    return SDKERR_SUCCESS;
}

int This::DistributeCorpResource(const tagQvoCorpResourceParam& corpResource) {
    LOG(Info) << "start";
    return SipRegister::GetInstance().DistributeCorpResource(*Bounded(corpResource));
}

int This::DistributeUserResource(const tagQvoUserResourceParam& userResource) {
    return SipRegister::GetInstance().DistributeUserResource(*Bounded(userResource));
}

void This::SetSelfAccountInfo(const tagQvoAccountInfo& accountInfo) {
    PostApi([info = Bounded(accountInfo)] { GetConfFactory()->SetSelfAccountInfo(*info); });
}

void This::setAccountCorpID(const std::string& corpId) {
    PostApi([=] { GetConfFactory()->SetAccountCorpID(corpId); });
}

void This::setConfCorpID(const std::string& corpId) {
    PostApi([=] { GetConfFactory()->SetConfCorpID(corpId); });
}

void This::setConfRegionName(const std::string& regionName) {
    PostApi([=] { GetConfFactory()->SetConfRegionName(regionName); });
}

void This::setUserUuid(const std::string& userUuid) {
    PostApi([=] { GetConfFactory()->SetUserUuid(userUuid); });
}

void This::setYelLoginStatus(Qvo_LOGINLOGIC_E_YEL_STATUS status) {
    PostApi([=] { SipRegister::GetInstance().SetYelLoginStatus(status); });
}

int This::NotifyLogOut(bool /*isCleanAll*/) {
    return PostApi([] { GetConfFactory()->HandleAccountLogout(); });
}

void This::notifyLogoutLeaveConf() {
    PostApi([] {
        IConfFactory& factory = *GetConfFactory();
        tagQvoConfEndInfo info{};
        factory.GetConfEndInfo(&info);
        factory.LeaveConfEx(QVO_LEAVE_CONF_LOGOUT, 0);
        Told::OnConfEndedNotify(SDKERR_LEFT_BY_SELF, "", &info);
    });
}

void This::notifyNonceLoginFailed(unsigned int errorCode) {
    PostApi([=] { GetConfFactory()->HandleNonceLoginFailed(errorCode); });
}

void This::resetWssToken() {
    LOG(Info) << "clean token.";
    oko_confctrl_clean_token();
}

void This::resetWssDestoryAndStatus() {
    oko_confctrl_destory_wss_and_set_status();
}

// ---- Registration, servers and network ----

int This::ConfigAndRegisterSip(tagQvoLoginParam& loginParam) {
    LOG(Info) << "start, sno = " << loginParam.sipRegisterParam.sno
              << " , loginFlag = " << loginParam.sipRegisterParam.loginFlag;
    char(&password)[sizeof loginParam.proxy.password] = loginParam.proxy.password;
    const SecretText stored = SecretText::Take(
        commonutil::CommonUtilPrivateManager::getInst().EncryptThenBase64Encode(copying::TextOf(password)));
    if (copying::Field(password, stored.view()) != 0) LOG(Error) << "secure function return error";
    return SipRegister::GetInstance().ConfigAndRegisterSip(loginParam);
}

int This::ConfigAndRegSip() {
    return SipRegister::GetInstance().ConfigForRegSip();
}

void This::ConfigServiceByQuickAnonymousJoinConf(tagQvoLoginParam& loginParam) {
    SipRegister::GetInstance().ConfigByQuickAnonymousJoinConf(loginParam);
}

int This::InitAndSetSipCallback(QvoLoginEventCallback callback) {
    MsgCenter::GetInstance().SetSipCallback(callback);
    return SDKERR_SUCCESS;
}

void This::SetSipStatus(tagQvoRegisterStateType status) {
    PostApi([=] { SipRegister::GetInstance().SetSipStatus(status); });
}

std::string This::GetSipRegisteredIP() {
    std::string ip;
    RunApi([&] { ip = SipRegister::GetInstance().GetSipRegisteredIP(); });
    return ip;
}

void This::SetYelServerAddr(const std::string& addr) {
    PostApi([=] { OfflineJoin::GetInstance().SetBasicInfo({addr, {}, {}, {}, {}}); });
}

void This::SetGuaranteedIpAddresses(const std::string& addrs) {
    LOG(Info) << "addrs: " << addrs;
    PostApi([=] { OfflineJoinTemplate::GetInstance().SetGuaranteedIpAddresses(addrs); });
}

void This::SetOnlineDocHost(const std::string& onlineDocHost) {
    LOG(Info) << "onlineDocHost: " << onlineDocHost;
    PostApi([=] { CallOkoWrapper::SetOnlineDocHost(onlineDocHost); });
}

void This::setNetworkMode(int mode, int connectType) {
    constexpr uint32_t kNetworkMode = 1;
    PostApi([=] { GetConfFactory()->SetNetConnectType(static_cast<tagQvoNetConnectType>(connectType)); });
    MsgCenter::OnOkoConfctrlNotify(QVOLOGIN_E_EVT_NOTIFY, kNetworkMode, static_cast<uint32_t>(mode), nullptr,
                                   0);
}

void This::setHasSorvikProxy(unsigned int hasProxy) {
    constexpr uint32_t kHasProxy = 2;
    MsgCenter::OnOkoConfctrlNotify(QVOLOGIN_E_EVT_NOTIFY, kHasProxy, hasProxy, nullptr, 0);
}

void This::SetBasicNetwork(const std::string& params) {
    PostApi([=] { NMXAdaptor::SetBasicNetwork(params); });
}

void This::NotifyConfSdkIpChanged() {
    PostApi([] { GetConfFactory()->NotifyIpChanged(); });
}

std::string This::ConfServerTypeToStr(int type) {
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

int This::EnterAnonymouseConf(const tagQvoOneKeyEnterConfParam& param) {
    LOG(Info) << "[anonymous] start";
    return PostApi(
        [param = Bounded(param)] { AnonymousJoinConf::GetInstance().EnterAnonymouseConf(*param); });
}

int This::NotifyAnonymousLoginStatus(tagCONFLOGIC_E_ANONYCONF_LOGIN_STATE state,
                                     const tagQvoAnonyLoginResult& loginResult) {
    LOG(Info) << "[anonymous] start";
    return PostApi([=, result = Bounded(loginResult)] {
        AnonymousJoinConf::GetInstance().NotifyAnonymousLoginStatus(state, *result);
    });
}

void This::OnAnonymousAuthConfResult(unsigned int result, const tagQvoAnonymousAuthResult& info) {
    PostApi([=, info = Bounded(info)] {
        AnonymousJoinConf::GetInstance().OnAnonymousAuthConfNotify(result, *info);
    });
}

void This::OnAnonymousGetConfInfoResult(unsigned int result,
                                        const tagQvoAnonymousGetConfInfoResultFromServer& info) {
    PostApi([=, info = Bounded(info)] {
        AnonymousJoinConf::GetInstance().OnAnonymousGetConfInfoNotify(result, *info);
    });
}

void This::OnAnonymousGetSliderResult(unsigned int result, const tagQvoAnonymousGetSliderResult& info) {
    using Picture = std::unique_ptr<unsigned char, decltype(&free)>;
    PostApi([=, info = Bounded(info), shadow = Picture(info.shadowImage, &free),
             cut = Picture(info.cutImage, &free)] {
        AnonymousJoinConf::GetInstance().OnAnonymousGetSliderNotify(result, *info);
    });
}

void This::OnAnonymousCheckSliderResult(unsigned int result, const tagQvoAnonymousCheckSliderResult& info) {
    PostApi([=, info = Bounded(info)] {
        AnonymousJoinConf::GetInstance().OnAnonymousCheckSliderNotify(result, *info);
    });
}

void This::OnAnonymousSendSmsResult(unsigned int result) {
    PostApi([=] { AnonymousJoinConf::GetInstance().OnAnonymousSendSmsNotify(result); });
}

void This::resetAnonyConfStateSucess() {
    PostApi([] { AnonymousJoinConf::GetInstance().ResetAnonyConfState(); });
}

void This::JoinOfflineLinkConf(const tagQvoLinkJoinConfInfo& info) {
    PostApi([info = Bounded(info)] { AnonymousJoinConf::GetInstance().JoinOfflineLinkConf(*info); });
}

void This::OnJoinCascadingConfResult(unsigned int result, const tagQvoJoinCascadingConfResult& info) {
    PostApi([=, info = Bounded(info)] { GetConfFactory()->HandleEnterCascadingConfResult(*info, result); });
}

void This::JoinConfActionNotify(const std::string& action) {
    PostApi([=] { GetConfFactory()->UpdateJoinConfAction(action); });
}

void This::notifyReconnectStatus(tagQvoReconnectStatusType status) {
    PostApi([=] { ConfReconnector::GetInst().NotifyReconnectStatusForConf(status, BREAK_TOLD_BY_APP); });
}

void This::notifySwitchTemplateFailed() {
    PostApi([] { GetConfFactory()->HandleSwitchTemplateFailed(); });
}

void This::setRejoinAbnormityLeavedConf(unsigned int enable) {
    PostApi([=] { GetConfFactory()->SetRejoinAbnormityLeavedConf(enable != 0); });
}

void This::startRejoinAbnormityLeavedConf() {
    PostApi([] { GetConfFactory()->AutoStartRejoinAbnormityLeavedConf(); });
}

void This::setDisableCheckAbnormalLeaveMeetingInfo(unsigned int disable) {
    PostApi([=] { GetConfFactory()->SetDisableCheckAbnormalLeaveMeetingInfo(disable != 0); });
}

// ---- State of the conference ----

unsigned int This::IsInConf() {
    return GetConfFactory()->IsInConf();
}

unsigned int This::IsJoiningConf() {
    return 1;
}

unsigned int This::GetConfMngIsOk() {
    return RunApi([] { return static_cast<unsigned int>(GetConfFactory()->CheckConfDetailFlags()); }, 0);
}

void This::ConfMngDetect(unsigned int value) {
    PostApi([=] { OfflineJoin::GetInstance().StartConfMngDetect(value); });
}

void This::notifyCleanChangeName() {
    PostApi([] { GetSettings().selfConfName.clear(); });
}

void This::notifyUploadKeyLog(tagQvoUploadKeyLogInfo* info) {
    if (info) PostApi([info = Bounded(info)] { GetConfFactory()->notifyUploadKeyLog(info); });
}

std::string This::GetKeyLogZipName() {
    return GetConfFactory()->GetKeyLogZipName();
}

int This::QueryRegionControlInfo(const tagQvoQueryRegionControlParam& param) {
    return RunApi([&] { return GetConfFactory()->QueryRegionControlInfo(Bounded(param)); });
}

int This::QueryRegionControlInfoEx(const tagQvoQueryRegionControlExParam& param) {
    return RunApi([&] { return GetConfFactory()->QueryRegionControlInfoEx(Bounded(param)); });
}

int This::SwitchToBackground() {
    LOG(Info) << "IN";
    return PostApi([] { GetConfFactory()->SetWaitingJoinFlag(); });
}

int This::SwitchToForeground() {
    LOG(Info) << "IN";
    return PostApi([] { GetConfFactory()->ClearWaitingJoinFlag(); });
}

void This::SetLocalTakeoverModeChange(unsigned int mode) {
    PostApi([=] { GetConfFactory()->SetLocalTakeoverModeChange(mode); });
}

// ---- Devices ----

void This::SetAudioDeviceFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetAudioDeviceFilterList(filterList); });
}

void This::SetMicBlueToothFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetMicBlueToothFilterList(filterList); });
}

void This::SetMicEarphoneFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetMicEarphoneFilterList(filterList); });
}

void This::SetMicExternalFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetMicExternalFilterList(filterList); });
}

void This::SetSpeakerBlueToothFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetSpeakerBlueToothFilterList(filterList); });
}

void This::SetSpeakerEarphoneFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetSpeakerEarphoneFilterList(filterList); });
}

void This::SetSpeakerExternalFilterList(const std::string& filterList) {
    LOG(Info) << "filterListString: " << filterList;
    PostApi([=] { DeviceManager::GetInstance().SetSpeakerExternalFilterList(filterList); });
}

void This::SetCapbilityJudgeConfig(const std::string& config) {
    LOG(Info) << "IN";
    PostApi([=] { DeviceManager::GetInstance().SetCapbilityJudgeConfigJson(config); });
}

void This::SetSpecialCapbilityConfig(const std::string& config) {
    LOG(Info) << "config: " << config;
    PostApi([=] { DeviceManager::GetInstance().SetSpecialCapbilityConfig(config); });
}

// ---- Media ----

int This::SetIsZimtelApp(unsigned int isZimtel) {
    LOG(Info) << "isZimtel: " << isZimtel;
    return PostApi([=] { NMXAdaptor::SetIsZimtelApp(isZimtel); });
}

void This::EnableH264Hard(unsigned int enable) {
    constexpr uint32_t kByApplication = 0;
    LOG(Info) << "enable: " << enable;
    PostApi([=] { NMXAdaptor::SetH264HWSwitch(enable, kByApplication); });
}

void This::setEnableH264Hardware(unsigned int enable) {
    PostApi([=] { GetConfFactory()->SetEnableH264Hardware(enable); });
}

void This::setEnableMagCapture(unsigned int enable) {
    PostApi([=] { GetConfFactory()->SetEnableMagCapture(enable); });
}

void This::setDisableVrbk(unsigned int disableULXVrbk, unsigned int disable360Vrbk) {
    PostApi([=] { GetConfFactory()->SetDisableVrbk(disableULXVrbk, disable360Vrbk); });
}

void This::setDisableAudioForceForwording(unsigned int disable) {
    PostApi([=] { GetConfFactory()->SetDisableAudioForceForwording(disable); });
}

void This::setDisableReconnectWhenParsePacketError(unsigned int disable) {
    PostApi([=] { GetConfFactory()->SetDisableReconnectWhenParsePacketError(disable); });
}

void This::setDisablePortAttackDefense(unsigned int disable) {
    PostApi([=] { GetConfFactory()->SetNmxJoinRoomParam(disable); });
}

void This::setEnableWin7FfmpegH264(unsigned int enable) {
    PostApi([=] { GetConfFactory()->SetLocalRecordParam(enable); });
}

void This::setEnableBGMCaptureExcludeApp(unsigned int enable) {
    PostApi([=] { NMXAdaptor::RtcSetEnableBGMCaptureExcludeApp(enable); });
}

void This::setEchoDetectConfig(unsigned int enable, unsigned int interval) {
    PostApi([=] { NMXAdaptor::RtcSetEchoDetectConfig(enable, interval); });
}

void This::setAnomalySoundDetectConfig(unsigned int enable, unsigned int interval) {
    PostApi([=] { NMXAdaptor::RtcSetAnomalySoundDetectConfig(enable, interval); });
}

void This::SetEchoAcceptabilityThreshold(float threshold) {
    PostApi([=] { NMXAdaptor::SetEchoAcceptabilityThreshold(threshold); });
}

void This::SetEchoDetectNotifyInterval(int interval) {
    PostApi([=] {
        NMXAdaptor::SetEchoDetectNotifyInterval(interval);
        qvoconflogic::CallbackToQvosdkHelper::SetEchoDetectNotifyInterval(static_cast<uint32_t>(interval));
    });
}

void This::setSupportMusicDetectLevel(const std::string& level) {
    PostApi([=] { NMXAdaptor::SetSupportMusicDetectLevel(level); });
}

int This::SetMediaWatchMinBandWidth(int minBandWidth720p, int minBandWidth1080p) {
    LOG(Info) << "minBandWidth720p: " << minBandWidth720p << ",minBandWidth1080p: " << minBandWidth1080p;
    return PostApi([=] { NMXAdaptor::SetMediaWatchMinBandWidth(minBandWidth720p, minBandWidth1080p); });
}

void This::SetEnableSuperResolution(bool enable) {
    PostApi([=] {
        Told::SetSuperResolutionEnable(enable);
        GetConfFactory()->SetEnableSuperResolution(enable);
    });
}

void This::SetEnableNoMark(unsigned int enable) {
    PostApi([=] { NMXAdaptor::SetEnableNoMark(enable); });
}

void This::SetNoNeedFrameCheckListConfig(const std::string& config) {
    LOG(Info) << "config: " << config;
    PostApi([=] { GetConfFactory()->SetNoNeedFrameCheckListConfig(config); });
}

void This::setRecordQualityParam(const tagQvoRecordQualityParam& param) {
    PostApi([=] { GetConfFactory()->SetRecordQuailty(param); });
}

void This::SetUlxMediaConfig(const std::string& config) {
    LOG(Info) << "config: " << config;
    PostApi([=] { DeviceManager::GetInstance().TransMediaConfigToULX(config); });
}

void This::SetUlxVoiceDamageDetectSim(int threshold) {
    LOG(Info) << "SetUlxVoiceDamageDetectSim: " << threshold;
    PostApi([=] { DeviceManager::GetInstance().SetUlxVoiceDamageDetectSim(threshold); });
}

// ---- Quality ----

void This::EnableCpuAutoControl(unsigned int enable) {
    LOG(Info) << "EnableCpuAutoControl. enable: " << enable;
    PostApi([=] { CpuDetect::GetInstance().SetEnableCpuAutoControl(enable); });
}

int This::SetAudioQualityThreshold(const std::string& key, unsigned int value) {
    LOG(Info) << "key: " << key << ",value: " << value;
    return PostApi([=] { NMXConfMediaManager::SetAudioQualityThreshold(key, value); });
}

int This::SetPoorNetworkQualityThreshold(const std::string& key, unsigned int value) {
    return PostApi([=] { NMXConfMediaManager::SetPoorNetworkQualityThreshold(key, value); });
}

int This::SetPoorNetworkCmsSwitch(unsigned int enableQosBroadcast) {
    LOG(Info) << "enableQosBroadcast: " << enableQosBroadcast;
    return PostApi([=] { NMXConfMediaManager::SetPoorNetworkCmsSwitch(enableQosBroadcast); });
}

void This::setVqaMode(unsigned int mode) {
    PostApi([=] { NMXAdaptor::SetVqaMode(mode); });
}

void This::setEnvCheckConfig(const std::vector<tagEnvCheckNotifyConfig>& configs) {
    LOG(Info) << "envCheckCfgVec size: " << configs.size();
    PostApi([=] { Told::SetEnvCheckConfig(configs); });
}

void This::OnConfigChanged() {
    PostApi(&Told::OnConfigChanged);
}

// ---- Usage reports ----

void This::SetAllDotSwitch(bool enable) {
    PostApi([=] { GetConfFactory()->ConfigDotSwitch(enable); });
}

void This::SetMeetingSDKDotSwitch(bool enable) {
    PostApi([=] { GetConfFactory()->SetMeetingSDKDotSwitch(enable); });
}

void This::SetDataDotFeq(unsigned int frequency) {
    PostApi([=] { GetConfFactory()->SetDataDotFeq(frequency); });
}

void This::SetMediaDotConfig(unsigned int value1, unsigned int value2, unsigned int value3) {
    PostApi([=] { GetConfFactory()->SetNmxEngineOption(value1, value2, value3); });
}

void This::transcodeInfoDotData() {
    PostApi([] { GetConfFactory()->TranscodeInfoDotData(); });
}

int This::SetEnableCHRParam(unsigned int enabled) {
    LOG(Info) << "enabled: " << enabled;
    return PostApi([=] { NMXAdaptor::SetEnableCHRParam(enabled); });
}

void This::setUploadAudioFrequencyParam(unsigned int enableUpload, unsigned int period) {
    PostApi([=] { ModuleInitializer::GetInstance().SetUploadAudioFrequency(enableUpload, period); });
}
