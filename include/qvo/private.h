#pragma once

// For an application whose own login tells the library the account, its servers and its settings.
//
// Any thread may call these functions. They copy their arguments and return at once, unless a comment says
// otherwise. Functions with an int return 0, whatever happens later.

#include <string>
#include <vector>

#include "qvo/private_records.h"

/// Receives login events: what the application's login has to do. It is called mostly on the library's own
/// thread. `data` is valid only during the call.
using QvoLoginEventCallback = void (*)(unsigned int eventId, int param1, int param2, void* data, int dataLen);

class SdkPrivateCallConfManager {
public:
    // Login and account.

    /// Tells that an account begins to log in, also if that is to replace the login of a guest or a nonce.
    /// Joins and creations wait for the result, for up to 30 seconds. So do not call this when a login is
    /// only renewed, or at a logout.
    static void CleanLoginResult();
    /// Tells the result of the login: 0, or a failure. A join that waits for the login goes on without it
    /// after the third failure, or at once after SDKERR_LOGIN_REFUSED_FOR_GOOD.
    static void SetLoginResult(int result);
    /// This function and the next two wait.
    static int DistributeAppAuthInfo(const char* appId, const char* thirdAccount);
    /// An empty or null id changes nothing: the last one holds until the account logs out.
    static int DistributeAppUserId(const char* userId);
    static int DistributeConfigures(const tagCK_CONF_S_KWZ_CONFIG_RESULT& config);
    static int DistributeCorpResource(const tagQvoCorpResourceParam& corpResource);
    static int DistributeUserResource(const tagQvoUserResourceParam& userResource);
    /// Names the account whose past conferences the user sees (qvo_conf_query_local_history_conflist). Call
    /// it when the service has accepted the login. Without a network, the service does not answer. So you may
    /// call it earlier, but only if this account was the last one that was logged in on this computer, and
    /// has not logged out. Otherwise anybody who types its number would see its past conferences.
    static void SetSelfAccountInfo(const tagQvoAccountInfo& accountInfo);
    static void setAccountCorpID(const std::string& corpId);
    static void setConfCorpID(const std::string& corpId);
    static void setConfRegionName(const std::string& regionName);
    static void setUserUuid(const std::string& userUuid);
    /// The account can create conferences after QVO_YEL_STATUS_LOGGED_IN came here or as `yelStatus` of
    /// tagQvoSipRegisterParam, and ConfigAndRegisterSip has told the login.
    static void setYelLoginStatus(Qvo_LOGINLOGIC_E_YEL_STATUS status);
    /// Tells that the account has logged out. This also ends the current conference and the connection over
    /// which calls come, and deletes the user's settings. To log in again, only report the new login.
    static int NotifyLogOut(bool isCleanAll);
    /// Ends the current conference because the account has logged out. C++ callback objects receive
    /// OnConfEndedNotify even if there is no conference.
    static void notifyLogoutLeaveConf();
    static void notifyNonceLoginFailed(unsigned int errorCode);
    static void resetWssToken();
    static void resetWssDestoryAndStatus();

    // Registration, servers and network.

    /// Applies the whole login. Write the proxy's password into the record in clear before each call; the
    /// library encrypts it there.
    static int ConfigAndRegisterSip(tagQvoLoginParam& loginParam);
    /// Applies the last login again.
    static int ConfigAndRegSip();
    /// Applies a guest's login, without registration. Write the proxy's password into the record in clear.
    static void ConfigServiceByQuickAnonymousJoinConf(tagQvoLoginParam& loginParam);
    /// Sets the function for login events. Null ends them. Waits: when it has returned, the old function is
    /// not running any more.
    static int InitAndSetSipCallback(QvoLoginEventCallback callback);
    static void SetSipStatus(tagQvoRegisterStateType status);
    /// Returns the address of the last login, also after a logout; it is empty before the first. Waits.
    static std::string GetSipRegisteredIP();
    static void SetYelServerAddr(const std::string& addr);
    static void SetGuaranteedIpAddresses(const std::string& addrs);
    static void SetOnlineDocHost(const std::string& onlineDocHost);
    /// `mode` is 1 if the login's proxy leads out of the user's network; otherwise the second media engine
    /// does not use it. `connectType` is 1 inside the company's own network, 2 outside of it, and 0 if that
    /// is not known.
    static void setNetworkMode(int mode, int connectType);
    static void setHasSorvikProxy(unsigned int hasProxy);
    /// Some proxies know only the method "Basic", by which the password travels unencrypted: another computer
    /// in the user's network could answer in the proxy's place and get it. So the library uses this method
    /// only where the proxy's `uri` begins with "https://", or after this function was called with 1.
    /// A SOCKS proxy gets the password only after such a call.
    static void SetProxyPasswordInClear(unsigned int isAllowed);
    static void SetBasicNetwork(const std::string& params);
    static void NotifyConfSdkIpChanged();
    /// Returns "MCU", "NMX", "RTC", or a text with the number.
    static std::string ConfServerTypeToStr(int type);

    // Joins that the application's login carries out.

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
    /// After a crash of the application, asks the server whether the user still counts as a participant of
    /// the conference. If so, OnAbnormalLeaveMeetingNotify comes, and the application may join again. Has no
    /// effect unless setRejoinAbnormityLeavedConf(1) was called.
    static void startRejoinAbnormityLeavedConf();
    static void setDisableCheckAbnormalLeaveMeetingInfo(unsigned int disable);

    // State of the conference.

    static unsigned int IsInConf();
    static unsigned int IsJoiningConf();  ///< always 1
    /// Returns 0 while the current conference has no connection to its management server. Waits.
    static unsigned int GetConfMngIsOk();
    static void ConfMngDetect(unsigned int value);
    static void notifyCleanChangeName();
    static void notifyUploadKeyLog(tagQvoUploadKeyLogInfo* info);
    /// Returns an empty text if no log has to be uploaded.
    static std::string GetKeyLogZipName();
    /// This function and the next wait and return a result code.
    static int QueryRegionControlInfo(const tagQvoQueryRegionControlParam& param);
    static int QueryRegionControlInfoEx(const tagQvoQueryRegionControlExParam& param);
    static int SwitchToBackground();
    static int SwitchToForeground();
    static void SetLocalTakeoverModeChange(unsigned int mode);

    // Devices. A list is one text; "|" separates its entries.

    static void SetAudioDeviceFilterList(const std::string& filterList);
    static void SetMicBlueToothFilterList(const std::string& filterList);
    static void SetMicEarphoneFilterList(const std::string& filterList);
    static void SetMicExternalFilterList(const std::string& filterList);
    static void SetSpeakerBlueToothFilterList(const std::string& filterList);
    static void SetSpeakerEarphoneFilterList(const std::string& filterList);
    static void SetSpeakerExternalFilterList(const std::string& filterList);
    /// JSON. The first has rules for judging how powerful a computer is, the second the computers that need
    /// special treatment.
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
    /// For this function and the next, `interval` is in milliseconds, at least 1000.
    static void setEchoDetectConfig(unsigned int enable, unsigned int interval);
    static void setAnomalySoundDetectConfig(unsigned int enable, unsigned int interval);
    static void SetEchoAcceptabilityThreshold(float threshold);
    static void SetEchoDetectNotifyInterval(int interval);  ///< seconds
    /// `level` is "high", "middle" or "low".
    static void setSupportMusicDetectLevel(const std::string& level);
    static int SetMediaWatchMinBandWidth(int minBandWidth720p, int minBandWidth1080p);
    static void SetEnableSuperResolution(bool enable);
    static void SetEnableNoMark(unsigned int enable);
    static void SetNoNeedFrameCheckListConfig(const std::string& config);
    static void setRecordQualityParam(const tagQvoRecordQualityParam& param);
    /// Settings that the media engine reads by itself.
    static void SetUlxMediaConfig(const std::string& config);
    static void SetUlxVoiceDamageDetectSim(int threshold);

    // Quality.

    static void EnableCpuAutoControl(unsigned int enable);
    /// For this function and the next, a `key` is a text such as "notGood.packetLoss" or "veryBad.jitter".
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
