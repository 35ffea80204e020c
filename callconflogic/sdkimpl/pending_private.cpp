#include "qvo/private.h"
#include "qvo/result_codes.h"
#include "util/Pending.h"

// clang-format off
QVO_PENDING void SdkPrivateCallConfManager::CleanLoginResult() {}
QVO_PENDING void SdkPrivateCallConfManager::SetLoginResult(int) {}
QVO_PENDING int SdkPrivateCallConfManager::DistributeAppAuthInfo(const char*, const char*) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::DistributeAppUserId(const char*) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::DistributeConfigures(const tagCK_CONF_S_KWZ_CONFIG_RESULT&) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::DistributeCorpResource(const tagQvoCorpResourceParam&) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::DistributeUserResource(const tagQvoUserResourceParam&) { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::SetSelfAccountInfo(const tagQvoAccountInfo&) {}
QVO_PENDING void SdkPrivateCallConfManager::setAccountCorpID(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::setConfCorpID(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::setConfRegionName(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::setUserUuid(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::setYelLoginStatus(Qvo_LOGINLOGIC_E_YEL_STATUS) {}
QVO_PENDING int SdkPrivateCallConfManager::NotifyLogOut(bool) { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::notifyLogoutLeaveConf() {}
QVO_PENDING void SdkPrivateCallConfManager::notifyNonceLoginFailed(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::resetWssToken() {}
QVO_PENDING void SdkPrivateCallConfManager::resetWssDestoryAndStatus() {}
QVO_PENDING int SdkPrivateCallConfManager::ConfigAndRegisterSip(tagQvoLoginParam&) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::ConfigAndRegSip() { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::ConfigServiceByQuickAnonymousJoinConf(tagQvoLoginParam&) {}
QVO_PENDING int SdkPrivateCallConfManager::InitAndSetSipCallback(QvoLoginEventCallback) { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::SetSipStatus(tagQvoRegisterStateType) {}
QVO_PENDING std::string SdkPrivateCallConfManager::GetSipRegisteredIP() { return {}; }
QVO_PENDING void SdkPrivateCallConfManager::SetYelServerAddr(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetGuaranteedIpAddresses(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetOnlineDocHost(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::setNetworkMode(int, int) {}
QVO_PENDING void SdkPrivateCallConfManager::setHasSorvikProxy(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::SetBasicNetwork(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::NotifyConfSdkIpChanged() {}
QVO_PENDING std::string SdkPrivateCallConfManager::ConfServerTypeToStr(int) { return {}; }
QVO_PENDING int SdkPrivateCallConfManager::EnterAnonymouseConf(const tagQvoOneKeyEnterConfParam&) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::NotifyAnonymousLoginStatus(tagCONFLOGIC_E_ANONYCONF_LOGIN_STATE, const tagQvoAnonyLoginResult&) { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::OnAnonymousAuthConfResult(unsigned int, const tagQvoAnonymousAuthResult&) {}
QVO_PENDING void SdkPrivateCallConfManager::OnAnonymousGetConfInfoResult(unsigned int, const tagQvoAnonymousGetConfInfoResultFromServer&) {}
QVO_PENDING void SdkPrivateCallConfManager::OnAnonymousGetSliderResult(unsigned int, const tagQvoAnonymousGetSliderResult&) {}
QVO_PENDING void SdkPrivateCallConfManager::OnAnonymousCheckSliderResult(unsigned int, const tagQvoAnonymousCheckSliderResult&) {}
QVO_PENDING void SdkPrivateCallConfManager::OnAnonymousSendSmsResult(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::resetAnonyConfStateSucess() {}
QVO_PENDING void SdkPrivateCallConfManager::JoinOfflineLinkConf(const tagQvoLinkJoinConfInfo&) {}
QVO_PENDING void SdkPrivateCallConfManager::OnJoinCascadingConfResult(unsigned int, const tagQvoJoinCascadingConfResult&) {}
QVO_PENDING void SdkPrivateCallConfManager::JoinConfActionNotify(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::notifyReconnectStatus(tagQvoReconnectStatusType) {}
QVO_PENDING void SdkPrivateCallConfManager::notifySwitchTemplateFailed() {}
QVO_PENDING void SdkPrivateCallConfManager::setRejoinAbnormityLeavedConf(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::startRejoinAbnormityLeavedConf() {}
QVO_PENDING void SdkPrivateCallConfManager::setDisableCheckAbnormalLeaveMeetingInfo(unsigned int) {}
QVO_PENDING unsigned int SdkPrivateCallConfManager::IsInConf() { return {}; }
QVO_PENDING unsigned int SdkPrivateCallConfManager::IsJoiningConf() { return {}; }
QVO_PENDING unsigned int SdkPrivateCallConfManager::GetConfMngIsOk() { return {}; }
QVO_PENDING void SdkPrivateCallConfManager::ConfMngDetect(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::notifyCleanChangeName() {}
QVO_PENDING void SdkPrivateCallConfManager::notifyUploadKeyLog(tagQvoUploadKeyLogInfo*) {}
QVO_PENDING std::string SdkPrivateCallConfManager::GetKeyLogZipName() { return {}; }
QVO_PENDING int SdkPrivateCallConfManager::QueryRegionControlInfo(const tagQvoQueryRegionControlParam&) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::QueryRegionControlInfoEx(const tagQvoQueryRegionControlExParam&) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::SwitchToBackground() { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::SwitchToForeground() { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::SetLocalTakeoverModeChange(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::SetAudioDeviceFilterList(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetMicBlueToothFilterList(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetMicEarphoneFilterList(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetMicExternalFilterList(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetSpeakerBlueToothFilterList(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetSpeakerEarphoneFilterList(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetSpeakerExternalFilterList(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetCapbilityJudgeConfig(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetSpecialCapbilityConfig(const std::string&) {}
QVO_PENDING int SdkPrivateCallConfManager::SetIsZimtelApp(unsigned int) { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::EnableH264Hard(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setEnableH264Hardware(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setEnableMagCapture(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setDisableVrbk(unsigned int, unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setDisableAudioForceForwording(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setDisableReconnectWhenParsePacketError(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setDisablePortAttackDefense(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setEnableWin7FfmpegH264(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setEnableBGMCaptureExcludeApp(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setEchoDetectConfig(unsigned int, unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setAnomalySoundDetectConfig(unsigned int, unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::SetEchoAcceptabilityThreshold(float) {}
QVO_PENDING void SdkPrivateCallConfManager::SetEchoDetectNotifyInterval(int) {}
QVO_PENDING void SdkPrivateCallConfManager::setSupportMusicDetectLevel(const std::string&) {}
QVO_PENDING int SdkPrivateCallConfManager::SetMediaWatchMinBandWidth(int, int) { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::SetEnableSuperResolution(bool) {}
QVO_PENDING void SdkPrivateCallConfManager::SetEnableNoMark(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::SetNoNeedFrameCheckListConfig(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::setRecordQualityParam(const tagQvoRecordQualityParam&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetUlxMediaConfig(const std::string&) {}
QVO_PENDING void SdkPrivateCallConfManager::SetUlxVoiceDamageDetectSim(int) {}
QVO_PENDING void SdkPrivateCallConfManager::EnableCpuAutoControl(unsigned int) {}
QVO_PENDING int SdkPrivateCallConfManager::SetAudioQualityThreshold(const std::string&, unsigned int) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::SetPoorNetworkQualityThreshold(const std::string&, unsigned int) { return SDKERR_FAILED; }
QVO_PENDING int SdkPrivateCallConfManager::SetPoorNetworkCmsSwitch(unsigned int) { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::setVqaMode(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::setEnvCheckConfig(const std::vector<tagEnvCheckNotifyConfig>&) {}
QVO_PENDING void SdkPrivateCallConfManager::OnConfigChanged() {}
QVO_PENDING void SdkPrivateCallConfManager::SetAllDotSwitch(bool) {}
QVO_PENDING void SdkPrivateCallConfManager::SetMeetingSDKDotSwitch(bool) {}
QVO_PENDING void SdkPrivateCallConfManager::SetDataDotFeq(unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::SetMediaDotConfig(unsigned int, unsigned int, unsigned int) {}
QVO_PENDING void SdkPrivateCallConfManager::transcodeInfoDotData() {}
QVO_PENDING int SdkPrivateCallConfManager::SetEnableCHRParam(unsigned int) { return SDKERR_FAILED; }
QVO_PENDING void SdkPrivateCallConfManager::setUploadAudioFrequencyParam(unsigned int, unsigned int) {}
