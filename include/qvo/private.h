#pragma once

// For a client that logs in by itself: it reports its login, servers and settings here, beside the public
// API.
//
// Any thread may call these functions. They copy what they are given and return at once unless a comment says
// otherwise; those that return int return 0 and tell nothing about the outcome.

#include <string>
#include <vector>

#include "qvo/private_records.h"

/// Receives login events, mostly on the logic thread: what the client's login is to do. `data` is valid
/// during the call only.
using QvoLoginEventCallback = void (*)(unsigned int eventId, int param1, int param2, void* data, int dataLen);

class SdkPrivateCallConfManager {
public:
    // Login and account.

    /// A login begins, or is to follow a logout: joins wait for it.
    static void CleanLoginResult();
    /// 0, or a failure. A join that waits for the login goes on without it after the third, or at once after
    /// SDKERR_LOGIN_REFUSED_FOR_GOOD.
    static void SetLoginResult(int result);
    /// These three wait.
    static int DistributeAppAuthInfo(const char* appId, const char* thirdAccount);
    static int DistributeAppUserId(const char* userId);
    static int DistributeConfigures(const tagCK_CONF_S_KWZ_CONFIG_RESULT& config);
    static int DistributeCorpResource(const tagQvoCorpResourceParam& corpResource);
    static int DistributeUserResource(const tagQvoUserResourceParam& userResource);
    static void SetSelfAccountInfo(const tagQvoAccountInfo& accountInfo);
    static void setAccountCorpID(const std::string& corpId);
    static void setConfCorpID(const std::string& corpId);
    static void setConfRegionName(const std::string& regionName);
    static void setUserUuid(const std::string& userUuid);
    static void setYelLoginStatus(Qvo_LOGINLOGIC_E_YEL_STATUS status);
    /// Ends the current conference as well, and forgets what the user has set. To log in again, report the
    /// new login alone.
    static int NotifyLogOut(bool isCleanAll);
    /// Ends the current conference because the account logged out. C++ objects hear OnConfEndedNotify even if
    /// there is none.
    static void notifyLogoutLeaveConf();
    static void notifyNonceLoginFailed(unsigned int errorCode);
    static void resetWssToken();
    static void resetWssDestoryAndStatus();

    // Registration, servers and network.

    /// Configures everything from the login. Takes the proxy's password in clear each time, and leaves it
    /// encrypted in the record.
    static int ConfigAndRegisterSip(tagQvoLoginParam& loginParam);
    /// The same with the login reported last.
    static int ConfigAndRegSip();
    /// For an anonymous join, without registration. Takes the proxy's password in clear.
    static void ConfigServiceByQuickAnonymousJoinConf(tagQvoLoginParam& loginParam);
    /// Null ends the login events. Waits: when it returns, the old callback is not running any more.
    static int InitAndSetSipCallback(QvoLoginEventCallback callback);
    static void SetSipStatus(tagQvoRegisterStateType status);
    /// Waits. As the last login told it, also after a logout; empty before the first.
    static std::string GetSipRegisteredIP();
    static void SetYelServerAddr(const std::string& addr);
    static void SetGuaranteedIpAddresses(const std::string& addrs);
    static void SetOnlineDocHost(const std::string& onlineDocHost);
    /// `mode`: 1 when the login's proxy leads out of the user's network; otherwise the second media engine
    /// does not use it. `connectType`: 1 inside the company's own network, 2 outside, 0 unknown.
    static void setNetworkMode(int mode, int connectType);
    static void setHasSorvikProxy(unsigned int hasProxy);
    static void SetBasicNetwork(const std::string& params);
    static void NotifyConfSdkIpChanged();
    /// "MCU", "NMX", "RTC", or a text with the number.
    static std::string ConfServerTypeToStr(int type);

    // Joins that the client runs itself.

    static int EnterAnonymouseConf(const tagQvoOneKeyEnterConfParam& param);
    static int NotifyAnonymousLoginStatus(tagCONFLOGIC_E_ANONYCONF_LOGIN_STATE state,
                                          const tagQvoAnonyLoginResult& loginResult);
    static void OnAnonymousAuthConfResult(unsigned int result, const tagQvoAnonymousAuthResult& info);
    static void OnAnonymousGetConfInfoResult(unsigned int result,
                                             const tagQvoAnonymousGetConfInfoResultFromServer& info);
    static void OnAnonymousGetSliderResult(unsigned int result, const tagQvoAnonymousGetSliderResult& info);
    static void OnAnonymousCheckSliderResult(unsigned int result,
                                             const tagQvoAnonymousCheckSliderResult& info);
    static void OnAnonymousSendSmsResult(unsigned int result);
    static void resetAnonyConfStateSucess();
    static void JoinOfflineLinkConf(const tagQvoLinkJoinConfInfo& info);
    static void OnJoinCascadingConfResult(unsigned int result, const tagQvoJoinCascadingConfResult& info);
    static void JoinConfActionNotify(const std::string& action);
    static void notifyReconnectStatus(tagQvoReconnectStatusType status);
    static void notifySwitchTemplateFailed();
    static void setRejoinAbnormityLeavedConf(unsigned int enable);
    /// If that is enabled, asks whether the user still counts as being in a conference that he left by a
    /// crash. OnAbnormalLeaveMeetingNotify tells when he does; joining it again is the application's.
    static void startRejoinAbnormityLeavedConf();
    static void setDisableCheckAbnormalLeaveMeetingInfo(unsigned int disable);

    // State of the conference.

    static unsigned int IsInConf();
    static unsigned int IsJoiningConf();  ///< always 1
    /// Waits. 0 while the current conference has lost its management server, or is held without one.
    static unsigned int GetConfMngIsOk();
    static void ConfMngDetect(unsigned int value);
    static void notifyCleanChangeName();
    static void notifyUploadKeyLog(tagQvoUploadKeyLogInfo* info);
    /// Empty when no log is to be uploaded.
    static std::string GetKeyLogZipName();
    /// These two wait and return a result code.
    static int QueryRegionControlInfo(const tagQvoQueryRegionControlParam& param);
    static int QueryRegionControlInfoEx(const tagQvoQueryRegionControlExParam& param);
    static int SwitchToBackground();
    static int SwitchToForeground();
    static void SetLocalTakeoverModeChange(unsigned int mode);

    // Devices. A list is one text with its entries separated by "|".

    static void SetAudioDeviceFilterList(const std::string& filterList);
    static void SetMicBlueToothFilterList(const std::string& filterList);
    static void SetMicEarphoneFilterList(const std::string& filterList);
    static void SetMicExternalFilterList(const std::string& filterList);
    static void SetSpeakerBlueToothFilterList(const std::string& filterList);
    static void SetSpeakerEarphoneFilterList(const std::string& filterList);
    static void SetSpeakerExternalFilterList(const std::string& filterList);
    /// JSON: rules that judge a computer's level, and the models that need particular treatment.
    static void SetCapbilityJudgeConfig(const std::string& config);
    static void SetSpecialCapbilityConfig(const std::string& config);

    // Media.

    static int SetIsZimtelApp(unsigned int isZimtel);
    static void EnableH264Hard(unsigned int enable);
    static void setEnableH264Hardware(unsigned int enable);
    static void setEnableMagCapture(unsigned int enable);
    static void setDisableVrbk(unsigned int disableULXVrbk, unsigned int disable360Vrbk);
    static void setDisableAudioForceForwording(unsigned int disable);
    static void setDisableReconnectWhenParsePacketError(unsigned int disable);
    static void setDisablePortAttackDefense(unsigned int disable);
    static void setEnableWin7FfmpegH264(unsigned int enable);
    static void setEnableBGMCaptureExcludeApp(unsigned int enable);
    /// Intervals in milliseconds, at least 1000.
    static void setEchoDetectConfig(unsigned int enable, unsigned int interval);
    static void setAnomalySoundDetectConfig(unsigned int enable, unsigned int interval);
    static void SetEchoAcceptabilityThreshold(float threshold);
    static void SetEchoDetectNotifyInterval(int interval);  ///< seconds
    /// "high", "middle" or "low".
    static void setSupportMusicDetectLevel(const std::string& level);
    static int SetMediaWatchMinBandWidth(int minBandWidth720p, int minBandWidth1080p);
    static void SetEnableSuperResolution(bool enable);
    static void SetEnableNoMark(unsigned int enable);
    static void SetNoNeedFrameCheckListConfig(const std::string& config);
    static void setRecordQualityParam(const tagQvoRecordQualityParam& param);
    /// Settings that the media engine reads itself.
    static void SetUlxMediaConfig(const std::string& config);
    static void SetUlxVoiceDamageDetectSim(int threshold);

    // Quality.

    static void EnableCpuAutoControl(unsigned int enable);
    /// Keys as "notGood.packetLoss" and "veryBad.jitter".
    static int SetAudioQualityThreshold(const std::string& key, unsigned int value);
    static int SetPoorNetworkQualityThreshold(const std::string& key, unsigned int value);
    static int SetPoorNetworkCmsSwitch(unsigned int enableQosBroadcast);
    static void setVqaMode(unsigned int mode);
    static void setEnvCheckConfig(const std::vector<tagEnvCheckNotifyConfig>& configs);
    static void OnConfigChanged();

    // Usage reports.

    static void SetAllDotSwitch(bool enable);
    static void SetMeetingSDKDotSwitch(bool enable);
    static void SetDataDotFeq(unsigned int frequency);
    static void SetMediaDotConfig(unsigned int value1, unsigned int value2, unsigned int value3);
    static void transcodeInfoDotData();
    static int SetEnableCHRParam(unsigned int enabled);
    static void setUploadAudioFrequencyParam(unsigned int enableUpload, unsigned int period);
};
