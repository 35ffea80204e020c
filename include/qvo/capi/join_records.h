#ifndef QVO_CAPI_JOIN_RECORDS_H
#define QVO_CAPI_JOIN_RECORDS_H

/** Types for join.h. Set a record to zero, then fill in what you need. Texts are UTF-8 and end with a zero;
 * flags are 0 or 1; fields named `reserved…` stay 0. */

#include "qvo/types.h"

typedef enum tagQvoProjectionRole QVO_32BIT {
    QVO_PROJECTION_NONE = 0,
    QVO_PROJECTION_SENDER = 1,
    QVO_PROJECTION_RECEIVER = 2
} tagQvoProjectionRole;

/** The user's devices at a join, and special kinds of joins. */
typedef struct tagQvoConfAdvanceSet {
    uint32_t isOpenCam;
    uint32_t isOpenMic;
    uint32_t isOpenSpk;
    uint32_t reserved1;
    uint32_t joinType;                   /**< sent to the conference server unchanged: leave it 0 */
    tagQvoProjectionRole projectionRole; /**< a projection can be joined without a conference id */
    uint32_t reserved2;
    uint32_t isLinkJoin; /**< 1: the conference id comes from a link */
} tagQvoConfAdvanceSet;

/** All parameters of a join. */
typedef struct tagQvoOneKeyEnterConfParamEx {
    char confId[32];
    char confPwd[64]; /**< a password */
    char accessNum[64];
    uint32_t isVideoConf; /**< 0: the camera stays closed, whatever `advanceSet` says */
    uint32_t joinOption;  /**< sent to the conference server unchanged: leave it 0 */
    tagQvoConfAdvanceSet advanceSet;
    uint32_t inviteMode;      /**< only for the usage statistics: leave it 0 */
    int32_t confServerType;   /**< the media engine: 1 or 5 */
    uint32_t isReconnectJoin; /**< marks the library's own rejoins: leave it 0 */
    uint32_t isOfflineJoin;   /**< marks joins without the management server: leave it 0 */
    uint32_t isUseTempToken;
    uint32_t isLiveWebinarAudience;
    uint32_t skipJoinRequest; /**< 1: the server has already let the user in */
    uint32_t joinExtra1;      /**< sent to the conference server unchanged, as the next two: leave them 0 */
    uint32_t joinExtra2;
    uint32_t joinExtra3;
} tagQvoOneKeyEnterConfParamEx;

/** The user's devices when a call is accepted. */
typedef struct tagQvoDeviceState {
    uint32_t isOpenCam;
    uint32_t isOpenMic;
    uint32_t isOpenSpk;
} tagQvoDeviceState;

/** A join by a link. `siteUrl` and `random` come from the link: see docs/applications.md. */
typedef struct tagQvoLinkConfInfo {
    char serverUrl[256];
    uint32_t serverPort;
    uint32_t clientType;      /**< 0 for a computer, 2 and 3 for a mobile device */
    uint32_t isZimtel;        /**< 1: this application is the collaboration application */
    char proxyServerUrl[256]; /**< empty: the proxy of the login is used */
    uint32_t proxyServerPort;
    char proxyAccount[129];
    char proxyPassword[64]; /**< a password */
    char localIp[1024];
    char siteUrl[256]; /**< the whole link */
    char random[128];  /**< the link's secret: everybody who has it can join */
    uint32_t isOpenCam;
    uint32_t isOpenMic;
    uint32_t isOpenSpk;
    char nickName[256];
    char confIdPrefix[32];
    uint32_t isOfflineJoin;
    char confId[16];
    uint32_t isLiveWebinarAudience;
} tagQvoLinkConfInfo;

/** A join by a link whose `random` is not known yet: the server returns it for `confId` and `passwordValue`.
 */
typedef struct tagQvoRandomConfInfo {
    char serverUrl[256];
    uint32_t serverPort;
    uint32_t clientType;
    uint32_t isZimtel;
    char proxyServerUrl[256]; /**< empty: the proxy of the login is used */
    uint32_t proxyServerPort;
    char proxyAccount[129];
    char proxyPassword[64]; /**< a password */
    char localIp[1024];
    uint32_t isOpenCam;
    uint32_t isOpenMic;
    uint32_t isOpenSpk;
    char nickName[256];
    char confId[16];
    char domain[256];
    char passwordValue[128]; /**< a password */
    uint32_t hasLogined;
    uint32_t linkJoinRoute; /**< 0: as qvo_conf_link_enter_conf; else as
                               qvo_conf_link_enter_conf_with_verifycode */
} tagQvoRandomConfInfo;

/** A join as a guest, without an account. */
typedef struct tagQvoAnonymousConfInfo {
    char serverUrl[256]; /**< the service's host; empty: that of the login or, before the first one, of the
                            installation. If none is known, SDKERR_INVALID_ARGUMENT is returned */
    uint32_t serverPort; /**< 0: 443 */
    char confId[32];
    char confPwd[64]; /**< a password */
    char reservedText1[128];
    uint32_t isOpenCam;
    uint32_t isOpenMic;
    uint32_t isOpenSpk;
    uint32_t clientType; /**< 0 for a computer, 2 and 3 for a mobile device */
    uint32_t isZimtel;
    char proxyServerUrl[256]; /**< empty: the proxy of the login is used */
    uint32_t proxyServerPort;
    char proxyAccount[129];
    char proxyPassword[64]; /**< a password */
    char localIp[1024];
    char nickName[256];
    char reservedText2[979];
} tagQvoAnonymousConfInfo;

/** A join with a nonce: a secret that can be used once. */
typedef struct tagQvoNonceConfInfo {
    char serverUrl[256];
    uint32_t serverPort;
    char confId[32];
    char confPwd[64]; /**< a password */
    char reservedText1[128];
    uint32_t isOpenCam;
    uint32_t isOpenMic;
    uint32_t isOpenSpk;
    uint32_t reserved1;
    uint32_t isZimtel;
    char proxyServerUrl[256];
    uint32_t proxyServerPort;
    char proxyAccount[129];
    char proxyPassword[64]; /**< a password */
    char localIp[1024];
    char nickName[256];
    char reservedText2[979];
    char nonce[128]; /**< everybody who has it can join */
    uint32_t clientType;
    uint32_t reserved2;
} tagQvoNonceConfInfo;

/** Why a conference is left. Applications pass QVO_LEAVE_CONF. The library uses the others for itself and for
 * the usage statistics. */
typedef enum tagQvoLeaveConfMode QVO_32BIT {
    QVO_LEAVE_CONF = 7,
    QVO_LEAVE_CONF_ENDED = 11,         /**< the server has ended the conference */
    QVO_LEAVE_CONF_NMX_ROOM_LEFT = 15, /**< the first media engine has left its room by itself */
    QVO_LEAVE_CONF_RTC_ROOM_LEFT = 16, /**< the second media engine has left its room by itself */
    QVO_LEAVE_CONF_REJOIN_FAILED = 17,
    QVO_LEAVE_CONF_TO_REJOIN = 18, /**< the devices stay open */
    QVO_LEAVE_CONF_ENDED_LOCALLY = 19,
    QVO_LEAVE_CONF_PUSHED_3 = 20, /**< the server has sent a message of this kind */
    QVO_LEAVE_CONF_LOGOUT = 21,
    QVO_LEAVE_CONF_PUSHED_0 = 22,
    QVO_LEAVE_CONF_ROOM_JOIN_FAILED = 23,
    QVO_LEAVE_CONF_REFRESH_FAILED = 24, /**< no other media server was found */
    QVO_LEAVE_CONF_JOIN_TIMEOUT = 26,
    QVO_LEAVE_CONF_ROOM_REJOIN_FAILED = 27,
    QVO_LEAVE_CONF_JOIN_TOO_LONG = 28,
    QVO_LEAVE_CONF_DIGITAL_HUMAN = 29
} tagQvoLeaveConfMode;

#ifdef __cplusplus
static_assert(sizeof(tagQvoConfAdvanceSet) == 32);
static_assert(sizeof(tagQvoOneKeyEnterConfParamEx) == 240);
static_assert(sizeof(tagQvoLinkConfInfo) == 2456);
static_assert(sizeof(tagQvoRandomConfInfo) == 2424);
static_assert(sizeof(tagQvoAnonymousConfInfo) == 3216);
static_assert(sizeof(tagQvoNonceConfInfo) == 3352);
#endif

#endif
