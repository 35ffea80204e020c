#pragma once

// What an application with a login of its own tells the library about accounts, servers and joins of guests.
// Comments name the fields that are secrets; wipe such a record after the call.

#include "qvo/capi/client_records.h"
#include "qvo/capi/join_records.h"

// ---- Login ----

struct tagQvoServerAddr {
    char addr[256];
    uint16_t port;
};

struct tagQvoLoginProxy {
    char uri[256];  ///< its host; with "https://" before it, the way to the proxy is encrypted
    uint32_t port;
    char userName[256];
    char password[192];  ///< a password
};

struct tagQvoSipAccessServer {
    char sipUri[256];
    char sipUriStg[256];
    char msUri[256];
};

struct tagQvoSipSite {
    int32_t priority;  ///< the address with the lowest number is used first
    int32_t numOfAccessServer;
    char httpProxyUri[256];
    char backupHttpProxyUri[256];
    char httpProxyUriIPv6[256];
    char backupHttpProxyUriIPv6[256];
    char guaranteeHttpProxyIpv4[256];
    char guaranteeHttpProxyIpv6[256];
    char httpProxyDomain[256];  ///< entries separated by ";"
    char confUri[256];
    tagQvoSipAccessServer accessServers[10];
    char siteLabel[64];
    char selfStrategyName[64];
    char regionName[128];
    int32_t relationStrategyNum;
    char relationStrategyNames[10][64];
    char signalProxyUriAlt[256];
    char signalProxyUri[256];
    int32_t useConfManageSignalProxy;
    int32_t useConfCtrlSignalProxy;
    int32_t useWebsocketProxy;
    char confMangDomainUri[256];
    char websocketUri[256];
    char extraUri[256];
};

struct tagQvoSipRegisterParam {
    int32_t numOfSite;
    tagQvoSipSite sites[10];
    char sipDomain[256];
    char localIp[128];
    int32_t localSipPort;
    int32_t isStg;
    char userAgent[256];
    char rootCertPath[512];
    int32_t sipFireWallMode;
    int32_t mediaFireWallMode;
    int32_t dataFireWallMode;
    int32_t accountPwdType;
    char accountLabelName[128];
    char sipAccount[128];
    char sipImpi[128];
    char sipPassword[256];  ///< a password
    int32_t loginFlag;      ///< 2: the account has logged out
    int32_t enterForegroundCount;
    int32_t sno;
    int32_t recallIntent;
    int32_t yelStatus;
    int32_t firewallDetectStatus;
    int32_t fireWallDetectPort;
    int32_t isForceZub;
    int32_t needDetect;
    int32_t hasDetected;
    int32_t isDetectChange;
};

/// The result of a login. Allocate `ulxVqeParam` and `jwtToken` with malloc: the library frees them.
struct tagQvoLoginParam {
    char number[128];
    char stgAddress[256];
    char token[512];  ///< a token
    uint32_t loginValues[3];
    tagQvoTlsParam tls;
    tagQvoServerAddr server;
    tagQvoServerAddr backupServer;
    char serverTexts[2][256];
    tagQvoLoginProxy proxy;
    tagQvoSipRegisterParam sipRegisterParam;
    uint32_t loginValues2[2];
    char account[128];
    char serverTrellanAddress[256];
    uint32_t serverTrellanPort;
    uint32_t trellanOption;
    char userName[256];  ///< the name in conferences, unless qvo_conf_set_selfinfo sets another
    uint32_t zubNum;
    tagQvoServerAddr zubAddr[10];  ///< gateways
    uint32_t fireWallDetectPort;
    char userId[129];
    char rtcUrl[256];
    char appId[131];
    uint32_t confMode;  ///< the account's media engine, 1 or 5; with 0 the account cannot create conferences
    uint32_t confOption;
    char corpId[64];
    uint32_t dataConfParam1;
    uint32_t dataConfParam2;
    uint32_t useGlobalProxy;
    uint32_t useRegionProxy;
    uint32_t useWebsocketProxy;
    /// Any text that names this computer. While the management server is away, the user can join only if the
    /// login has filled in this, `localIpList` and `originYelAddr`.
    char deviceId[128];
    char* ulxVqeParam;
    int32_t keyFrameInterval;
    uint32_t audioSampleRate;
    uint32_t enableReportShareContent;
    char localIpList[128];  ///< this computer's addresses, separated by ";"; see `deviceId`
    uint32_t dataConfParam4;
    uint32_t dataConfParam5;
    uint32_t dataConfParam6;
    uint32_t dataConfParam3;
    uint32_t isSwitchTemplateOrRegion;
    uint32_t siteIndex;  ///< from 1; 0: the one with the best priority
    uint32_t useAltUserAgent;
    char altUserAgent[256];
    char* jwtToken;           ///< a token
    char originYelAddr[256];  ///< the gateway at which the account has logged in; see `deviceId`
    uint32_t shouldSwitchRegion;
};

/// What the user's corporation allows.
struct tagQvoCorpResourceParam {
    uint32_t isVideo;
    uint32_t isPstn;
    uint32_t isAiMinutes;
    uint32_t supportVad;
    uint32_t shareProgrameType;
    uint32_t barrageSwitch;
    uint32_t maxBandWidth[4];  ///< in kbit/s, for the user's video: the first value, or the third in high
                               ///< resolution; 0: no limit of the company
    uint32_t h265Enable;
    uint32_t h265Delay;
    uint32_t corpVideoType;
    uint32_t enableOnlineDocsApplication;
    uint32_t dataConfFlag2;
    uint32_t renderMode;
    uint32_t nmxEngineOption;
    uint32_t confMode;  ///< as in tagQvoLoginParam; 0 changes nothing
    uint32_t enableDataconfRTN;
    uint32_t noLowestWatchLevel;
    uint32_t minResolution;
    uint32_t restrict90P;
};

struct tagQvoUserResourceParam {
    uint32_t enableBasicCallAbility;
};

struct tagQvoConfigItem {
    char key[257];
    char value[129];
};

/// Settings of the service for this account.
struct tagCK_CONF_S_KWZ_CONFIG_RESULT {
    int32_t count;
    const tagQvoConfigItem* items;
};

struct tagQvoAccountInfo {
    char account[256];
    char uuid[129];
};

enum tagQvoRegisterStateType : uint32_t {
    QVO_REGISTER_STATE_NONE = 0,
};

enum Qvo_LOGINLOGIC_E_YEL_STATUS : uint32_t {
    QVO_YEL_STATUS_NONE = 0,
    QVO_YEL_STATUS_LOGGED_IN = 2,
};

enum tagQvoNetConnectType : uint32_t {
    QVO_NET_CONNECT_UNKNOWN = 0,
};

// ---- Joins that the application's login carries out ----

enum tagCONFLOGIC_E_ANONYCONF_LOGIN_STATE : uint32_t {
    ANONY_CONF_LOGIN_STATE_SUCCESS = 0,
    ANONY_CONF_LOGIN_STATE_NEEDPWD = 1,
    ANONY_CONF_LOGIN_STATE_FAIL = 2,
    CONFLOGIC_E_ANONYCONF_LOGOUT_SUCCESS = 3,
    CONFLOGIC_E_ANONYCONF_LOGOUT_FAIL = 4,
    CONFLOGIC_E_ANONY_CONF_UI_LOGOUT_SUCCESS = 5,
};

enum tagQvoReconnectStatusType : uint32_t {
    QVO_RECONNECT_STATUS_INIT = 0,
    QVO_RECONNECT_STATUS_RECONNECTING = 1,
    QVO_RECONNECT_STATUS_RECONNECTED = 2,
};

struct tagQvoOneKeyEnterConfParam {
    char confId[32];
    char confPwd[64];  ///< a password
    char accessNum[64];
    uint32_t isVideoConf;
    tagQvoConfAdvanceSet advanceSet;
    uint32_t confServerType;
    uint32_t reserved1[5];
    uint32_t enableRequestAnnotation;
    char mediaTransMode[16];
    uint32_t tcp2UdpVersionCfg;
    uint32_t mediaDetectInterval;
    uint32_t isLiveWebinarAudience;
};

struct tagQvoAnonyLoginResult {
    uint32_t returnCode;
    char returnDesc[768];
    uint32_t isVideoConf;
    uint32_t reserved1;
    uint32_t role;
    uint32_t reserved2[3];
    char reserved3[256];
};

struct tagQvoAnonymousAuthResult {
    char siteUrl[256];
    char random[128];  ///< a token
    char returnDesc[766];
};

struct tagQvoAnonymousGetConfInfoResultFromServer {
    char text1[128];
    char confId[16];
    char confPwd[192];  ///< a password
    char mediaType[128];
    char userRole[256];
    char account[129];
    char text3[256];
    char accessUrl[256];
    char text4[195];
    uint32_t accountType;
    char otherConfId[16];  ///< another conference that the account is in
    char text5[128];
    char uuid[64];
    uint32_t confServerType;
    uint32_t isWebinar;
    uint32_t role;
    char text6[256];
    uint32_t values[3];
    char text7[64];
    char text8[64];
    uint32_t value4;
};

/// The pictures of the slider that the guest has to move. Allocate them with malloc: the library frees them.
struct tagQvoAnonymousGetSliderResult {
    unsigned char* shadowImage;
    uint32_t shadowImageLen;
    unsigned char* cutImage;
    uint32_t cutImageLen;
    uint32_t pointY;
    char sliderKey[512];
    char expire[64];
};

struct tagQvoAnonymousCheckSliderResult {
    char token[512];  ///< a token
    char expire[64];
};

struct tagQvoLinkJoinConfInfo {
    char siteUrl[256];
    char random[128];  ///< a token
    uint32_t isOpenCam;
    uint32_t isOpenMic;
    uint32_t isOpenSpk;
    char nickName[256];
    char confIdPrefix[32];
    uint32_t isOfflineJoin;
    char confId[16];
    uint32_t reserved1;
};

struct tagQvoJoinCascadingConfResult {
    uint32_t reserved1;
    char corpId[64];
    char regionName[64];
    char confId[16];
    char password[128];  ///< a password
};

// ---- Settings ----

struct tagQvoQueryRegionControlParam {
    char countryCode[32];
    char regionText[32];
    uint32_t queryType;
};

struct tagQvoQueryRegionControlExParam {
    char countryCode[32];
    char regionText[32];
    uint32_t queryType;
};

/// The answer to both: LOGIC_EVENT_REGION_CONTROL_INFO and LOGIC_EVENT_REGION_CONTROL_INFO_EX.
struct tagQvoRegionControlInfo {
    char countryCode[32];
    char regionUrl[256];
    char regionText[256];
};
static_assert(sizeof(tagQvoRegionControlInfo) == 544);

/// Quality is from 18 (best) to 28; speed is from 1 (fastest) to 9.
struct tagQvoRecordQualityParam {
    uint32_t quality;
    uint32_t presetIndex;
};

struct tagQvoUploadKeyLogInfo {
    uint32_t value;
    char text1[256];
    char text2[256];
    char text3[2048];
    char text4[256];
    char text5[256];
};

/// A limit for a resource of the computer. In conferences, after each interval, OnResourceUsageStateChanged
/// tells whether the average is beyond the limit. The codes:
///
///     0x20101 processor          0x20301 graphics processor    in percent, from 1 to 100
///     0x20201 memory             0x20401 disk
///     0x20202 page file
///     0x20102 processor speed    MHz, and in the upper 16 bits a part of its standard speed in percent, or 0
///     0x20501 handles            their number
struct tagEnvCheckNotifyConfig {
    uint32_t code;
    int32_t threshold;
    int32_t interval;  ///< in milliseconds; 0: no reports
};

static_assert(sizeof(tagQvoLoginProxy) == 708);
static_assert(sizeof(tagQvoSipSite) == 11928);
static_assert(sizeof(tagQvoConfigItem) == 386);
static_assert(sizeof(tagQvoOneKeyEnterConfParam) == 252);
static_assert(sizeof(tagQvoAnonyLoginResult) == 1052);
static_assert(sizeof(tagQvoAnonymousAuthResult) == 1150);
static_assert(sizeof(tagQvoAnonymousGetConfInfoResultFromServer) == 2180);
static_assert(sizeof(tagQvoAnonymousCheckSliderResult) == 576);
static_assert(sizeof(tagQvoLinkJoinConfInfo) == 708);
static_assert(sizeof(tagQvoJoinCascadingConfResult) == 276);
static_assert(sizeof(tagQvoUploadKeyLogInfo) == 3076);
