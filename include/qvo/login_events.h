#pragma once

// What the library tells the application's login, or wants it to do: the numbers that the function of
// SdkPrivateCallConfManager::InitAndSetSipCallback receives, and the records that come with some of them. A
// record is valid only during the call. Comments name the fields that are secrets.

#include <cstdint>

/// The comment names the record, if there is one, and in brackets the method of SdkPrivateCallConfManager
/// that the login calls as its answer.
enum LogicEvent : uint32_t {
    // ---- Joins that need the login ----
    /// The guest has to be logged out, or the nonce's account. That login has replaced the one of the user's
    /// own account, which now has to log in again, unless the user has logged it out.
    LOGIC_EVENT_ANONYMOUS_LOGOUT = 4,  ///< [NotifyAnonymousLoginStatus]
    LOGIC_EVENT_LINK_JOIN = 5,         ///< tagQvoLinkConfInfo [as LOGIC_EVENT_ANONYMOUS_LOGIN]
    /// tagQvoAnonymousLogin [NotifyAnonymousLoginStatus, then EnterAnonymouseConf]
    LOGIC_EVENT_ANONYMOUS_LOGIN = 10,
    /// The nonce brings its own account. tagQvoNonceConfInfo [ConfigAndRegisterSip, notifyNonceLoginFailed]
    LOGIC_EVENT_NONCE_JOIN = 18,
    LOGIC_EVENT_QUICK_ANONYMOUS_LOGIN = 23,  ///< tagQvoAnonymousConfInfo [as LOGIC_EVENT_ANONYMOUS_LOGIN]
    LOGIC_EVENT_ANONYMOUS_AUTH = 44,         ///< tagQvoAnonymousAuthRequest [OnAnonymousAuthConfResult]
    LOGIC_EVENT_SEND_VERIFY_CODE = 45,       ///< tagQvoVerifyCodeRequest [OnAnonymousSendSmsResult]
    LOGIC_EVENT_GET_SLIDER = 46,             ///< tagQvoSliderRequest [OnAnonymousGetSliderResult]
    LOGIC_EVENT_CHECK_SLIDER = 47,           ///< tagQvoSliderCheck [OnAnonymousCheckSliderResult]
    LOGIC_EVENT_GET_ANONYMOUS_CONF = 48,     ///< tagQvoAnonymousConfRequest [OnAnonymousGetConfInfoResult]
    LOGIC_EVENT_ANONYMOUS_SERVER = 49,       ///< tagQvoAnonymousServer, for the requests that follow
    LOGIC_EVENT_CASCADE = 50,                ///< tagQvoCascadingConfRequest [OnJoinCascadingConfResult]

    // ---- The login that is in use has to be renewed [ConfigAndRegisterSip] ----
    // That is the login that was made last. In a conference, it may be that of a nonce, of a guest [then
    // ConfigServiceByQuickAnonymousJoinConf], or one at other servers. Do not log in the user's account in
    // its place: the participants would see who the guest is, and the user would lose the link to the
    // conference's servers. After a logout no login is in use, and nothing has to be done.
    LOGIC_EVENT_WEBSOCKET_FAILED = 7,  ///< also during a join or a conference
    /// tagQvoTemplateSwitch: the login has to go on at these servers [or notifySwitchTemplateFailed].
    LOGIC_EVENT_SWITCH_TEMPLATE = 16,
    LOGIC_EVENT_REFRESH_TOKEN = 17,
    /// The region's name: the login has to go on at its servers, which the library does not know [the same].
    LOGIC_EVENT_REGION_SWITCH_FAILED = 33,
    LOGIC_EVENT_REFRESH_USER_DATA = 37,
    LOGIC_EVENT_LOGIN_AGAIN = 38,  ///< after a conference without the management server
    LOGIC_EVENT_TOKEN_EXPIRED = 52,

    // ---- Joins and conferences ----
    LOGIC_EVENT_SELF_NAME = 15,  ///< the user's name in conferences
    /// 1: the conference was one of another corporation, so the account has to log in at its own servers
    /// again, unless the user has logged it out. Without that login, it gets no invitations and cannot
    /// create conferences.
    LOGIC_EVENT_LEAVING_CONF = 27,
    LOGIC_EVENT_CONF_STARTED = 29,        ///< tagQvoStartedConf
    LOGIC_EVENT_IN_CONF_OR_JOINING = 34,  ///< 1 or 0
    /// The user has left a conference or given up a join. If a guest is logging in at that moment, log the
    /// guest out as well.
    LOGIC_EVENT_CONF_LEFT = 35,
    LOGIC_EVENT_MNG_DETECTED = 39,         ///< 1: the management server can be reached
    LOGIC_EVENT_REGION_CONTROL_INFO = 40,  ///< tagQvoRegionControlInfo: the answer to QueryRegionControlInfo
    LOGIC_EVENT_REGION_SWITCHED = 41,      ///< the region's name; a renewed login has to stay there
    LOGIC_EVENT_NMX_JOIN_STARTED = 42,
    LOGIC_EVENT_REGION_CONTROL_INFO_EX = 51,

    // ---- News from the servers about the account and its corporation ----
    /// The second value is the kind of the message:
    /// - 0 and 3: the servers have ended the login that is in use, for example because the account has logged
    ///   in on another computer. The user has left the conference already, and LOGIC_EVENT_CONF_LEFT comes
    ///   next. If it was the account's login, tell the user, and do not log in again by yourself: two
    ///   computers would put each other out for ever.
    /// - 4: a notice about conferences (IConfMgr::GetLatestConfNoticeInfo).
    /// Other kinds need no reaction.
    LOGIC_EVENT_PUSHED_MSG = 11,
    LOGIC_EVENT_PUSHED_RESULT = 13,
    LOGIC_EVENT_INVITATION_SETTING = 22,
    LOGIC_EVENT_CORP_PARAM_CHANGED = 24,
    LOGIC_EVENT_CORP_REAL_TIME_PARAM = 25,
    LOGIC_EVENT_SERVER_DOMAIN_CHANGED = 26,
    LOGIC_EVENT_CORP_TYPE_CHANGED = 31,
    LOGIC_EVENT_SHARE_VMR = 32,
    LOGIC_EVENT_DEPLOY_MODE = 53,  ///< tagQvoDeployMode

    // ---- Other work for the application ----
    LOGIC_EVENT_UPLOAD_KEY_LOG = 14,          ///< tagQvoKeyLogUpload
    LOGIC_EVENT_PAIR_SERVER = 21,             ///< a server for pairing with displays: 1 starts it, 0 ends it
    LOGIC_EVENT_UPLOAD_AUDIO_FREQUENCY = 28,  ///< 1 starts it, 0 ends it; with the folder
    LOGIC_EVENT_UPLOAD_AUDIO_LOG = 30,
};

// ---- Joins without an account ----
// `random` is a secret: it comes from the answer to tagQvoAnonymousAuthRequest, or from a link.

struct tagQvoAnonymousAuthRequest {
    char confId[16];
    char confPwd[128];  ///< a password
};
static_assert(sizeof(tagQvoAnonymousAuthRequest) == 144);

struct tagQvoVerifyCodeRequest {
    char random[128];
    char phoneNumber[128];
    char verifyParam[128];
    char checkToken[512];  ///< a token from the answer to tagQvoSliderCheck; empty before that
};
static_assert(sizeof(tagQvoVerifyCodeRequest) == 896);

struct tagQvoSliderRequest {
    char random[128];
    char clientType[128];
};
static_assert(sizeof(tagQvoSliderRequest) == 256);

struct tagQvoSliderCheck {
    char sliderKey[512];
    uint32_t pointX;
    uint32_t slideTime;
    char random[128];
};
static_assert(sizeof(tagQvoSliderCheck) == 648);

struct tagQvoAnonymousConfRequest {
    char random[128];
    char verifyCode[128];  ///< the code that was sent to the user's phone, or empty
    char uuid[64];         ///< the id that the servers have given to this user before, or empty
    uint32_t autoRegMode;
    uint32_t reserved1;
    char serverUrl[256];
    uint32_t serverPort;
};
static_assert(sizeof(tagQvoAnonymousConfRequest) == 588);

struct tagQvoAnonymousServer {
    char serverUrl[256];
    uint32_t serverPort;
};
static_assert(sizeof(tagQvoAnonymousServer) == 260);

/// The conference from the answer to tagQvoAnonymousConfRequest, and the parameters of the join.
struct tagQvoAnonymousLogin {
    char text1[128];
    char confId[32];
    char confPwd[64];  ///< a password
    char mediaType[128];
    char userRole[129];
    char account[256];
    char text3[192];
    char accessUrl[256];
    char text4[64];
    char uuid[64];
    char serverUrl[256];
    uint32_t serverPort;
    char proxyServerUrl[256];
    uint32_t proxyServerPort;
    char proxyAccount[129];
    char proxyPassword[64];  ///< a password
    char localIp[1024];
    char nickName[256];
    uint32_t isOpenCam;
    uint32_t isOpenMic;
    uint32_t isOpenSpk;
    uint32_t clientType;
    uint32_t isZimtel;
    uint32_t confServerType;
    uint32_t isWebinar;
    uint32_t role;
    uint32_t values[4];
    char text6[256];
    uint32_t accountType;
    char phoneNumber[128];
    char otherConfId[32];  ///< another conference that the account is in
    char text5[256];
    char text7[256];
    char text8[128];
};
static_assert(sizeof(tagQvoAnonymousLogin) == 4420);

// ---- Other servers ----

/// A change to the servers of another corporation or region. If all fields are 0, the login has to return to
/// the account's own servers.
struct tagQvoTemplateSwitch {
    char corpId[64];
    char regionName[128];
    int32_t confServerType;
};
static_assert(sizeof(tagQvoTemplateSwitch) == 196);

struct tagQvoCascadingConfRequest {
    char cascadeCode[5];
    char confId[16];
    char confPwd[128];  ///< a password
};
static_assert(sizeof(tagQvoCascadingConfRequest) == 149);

/// How the service's servers work from now on.
struct tagQvoDeployMode {
    int32_t mode;
    int32_t isRecovery;  ///< 1: back to the mode before the conference
    int32_t reason;
};
static_assert(sizeof(tagQvoDeployMode) == 12);

/// After a conference: pack the folder's files into an archive with this name and upload it, for the support.
struct tagQvoKeyLogUpload {
    uint32_t reserved1;
    char logFolder[512];
    char zipName[256];
    char reserved2[2564];
};
static_assert(sizeof(tagQvoKeyLogUpload) == 3336);

/// The conference that the user has joined.
struct tagQvoStartedConf {
    char participantId[128];
    char confId[16];
};
static_assert(sizeof(tagQvoStartedConf) == 144);
