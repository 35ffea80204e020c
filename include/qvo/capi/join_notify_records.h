#ifndef QVO_CAPI_JOIN_NOTIFY_RECORDS_H
#define QVO_CAPI_JOIN_NOTIFY_RECORDS_H

/** What the C notification function receives when the user joins or leaves a conference. Each comment names
 * the notification. Records are valid until the function returns. */

#include "qvo/types.h"

/** UIMSG_NOTIFY_JOINCONF_NEEDPWD_NOTIFY: whether the password is missing or wrong. If `result` is not 0, only
 * `returnDesc` is filled. */
typedef struct tagQvoNeedPwdInfo {
    char confId[16];
    char accessNum[64];
    uint32_t needPwd;
    uint32_t isVideoConf;
    char returnDesc[766];
} tagQvoNeedPwdInfo;

/** UIMSG_NOTIFY_JOIN_VMR_CONF_CONFLICT: the join that was refused, and the conference that is in its way. */
typedef struct tagQvoConflictConfInfo {
    char confId[32];
    char confPwd[64]; /**< a password */
    char accessNum[64];
    uint32_t isVideoConf;
    uint32_t isOpenCam;
    uint32_t isOpenMic;
    uint32_t isOpenSpk;
    uint32_t isConflict;
    char conflictConfId[32];
    char conflictConfSubject[385];
    char conflictConfOwner[256];
    uint32_t isOwnConflictConf;
} tagQvoConflictConfInfo;

/** UIMSG_NOTIFY_CONF_INCOMING_NOTIFY: another person calls the user. If the caller gives up,
 * UIMSG_NOTIFY_CONF_ENDED_IND comes. While the user is in a conference, the library refuses calls by itself,
 * and this does not come.
 *
 * If a participant of a running conference calls the user into it, the library has already accepted, with
 * camera and microphone closed. Then the notifications of a join follow, and accepting or refusing has no
 * effect. To leave, call qvo_conf_leave_conf. */
typedef struct tagQvoConfIncomingInfo {
    uint32_t mediaType;
    uint32_t isVideoConf;
    char reservedText1[128];
    char subject[385];
    char accessNum[128];
    char confId[16];
    uint32_t confHandle; /**< the argument of qvo_conf_accept_conf and qvo_conf_reject_conf */
    int32_t confServerType;
    uint32_t callId;
    uint32_t isP2PConf;
    uint32_t transType; /**< 2: the current call becomes a conference */
    uint32_t isVideoCall;
    uint32_t reserved1;
    char number[128]; /**< this field and the next seven describe the caller */
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char extendedField[2048];
    char vmrConfId[16];
    char thirdAccount[129];
    char calleeName[256]; /**< this field and the next three describe the person who is called */
    char calleeAliasCN[256];
    char calleeAliasEN[256];
    char calleeExtendedField[2048];
    char uuid[128];
    char calleeUuid[128];
    char corpId[64];
    uint64_t callTime;
} tagQvoConfIncomingInfo;

enum { QVO_MAX_REMOTE_VIDEOS = 26 };

/** UIMSG_NOTIFY_MOBILE_CONF_CONNECTED: sound and pictures can be received. */
typedef struct tagQvoConfConnectedInfo {
    uint32_t mediaType;
    uint32_t isConnected;
    uint8_t ssrcCount;
    uint32_t ssrcs[QVO_MAX_REMOTE_VIDEOS]; /**< the streams that remote videos may use */
    char subject[385];
} tagQvoConfConnectedInfo;

/** UIMSG_NOTIFY_UPDATE_CONFINFO_NOTIFY: the conference that was joined. */
typedef struct tagQvoJoinedConfInfo {
    uint32_t mediaType;
    char subject[385];
    char confId[16];
    /** The password with which the user has joined. For a host it is the hosts' password, so do not show it
     * to others: `generalPwd` of CONF_INFO_WHEN_MEMBER_LIST_CHANGE is for them. */
    char confPwd[192];
    uint32_t isConnected;
    uint32_t ssrcCount;
    uint32_t ssrcs[QVO_MAX_REMOTE_VIDEOS];
    char accessNum[128];
    char vmrConfId[128];
    uint32_t callType; /**< always 4 */
    uint32_t isVideoConf;
} tagQvoJoinedConfInfo;

/** UIMSG_NOTIFY_CONF_ENDED_IND: how the conference ended. */
typedef struct tagQvoConfEndInfo {
    uint32_t result;
    char returnDesc[1024];
    uint32_t endValue;
    char endText[256];
    int32_t endType;
    char confId[16];
} tagQvoConfEndInfo;

/** UIMSG_NOTIFY_CONF_NOSTREAM: no sound or picture has come for a while. If a field says that the conference
 * has to be left and joined again, the library does it by itself. */
typedef struct tagQvoNoStreamInfo {
    uint32_t second;
    uint32_t isNeedLeaveConf;
    uint32_t isNeedReEnterConf;
    uint32_t leaveType;  /**< how the library leaves the conference */
    uint32_t inviteMode; /**< how the library rejoins it */
} tagQvoNoStreamInfo;

/** UIMSG_NOTIFY_ANONY_ENTER_CONF_WITH_CONFID_RESULT, UIMSG_NOTIFY_JOIN_ANONYMOUS_CONF_BY_VERIFYCODE_RESULT.
 */
typedef struct tagQvoAnonyConfInfoResult {
    uint32_t isVideoConf;
    char returnDesc[766];
} tagQvoAnonyConfInfoResult;

/** UIMSG_NOTIFY_ANONY_JOINCONF_LOGINSUCCESS. */
typedef struct tagQvoAnonyLoginInfo {
    char returnCodeText[766];
    char returnDesc[766];
    uint32_t isVideoConf;
    uint32_t reserved1;
    uint32_t role;
    uint32_t reserved2;
    uint32_t reserved3;
    uint32_t reserved4;
    char reservedText1[256];
} tagQvoAnonyLoginInfo;

/** UIMSG_NOTIFY_CHECK_NEED_SLIDER_AUTH_RESULT: the pictures of the slider that the user has to move. */
typedef struct tagQvoSliderInfo {
    char shadowImagePath[512];
    char sliderImagePath[512];
    uint32_t pointY; /**< how far down the sliding piece is */
} tagQvoSliderInfo;

/** UIMSG_NOTIFY_CANCEL_PAIRING_REQ: a device asks for a pairing, or takes that back. */
typedef struct tagQvoPairReqInfo {
    uint32_t pairId;
    char name[256];
    char number[128];
} tagQvoPairReqInfo;

/** UIMSG_NOTIFY_PAIRED_OR_CANCELED. */
typedef struct tagQvoPairedInfo {
    uint32_t isPaired;
    uint32_t pairId;
} tagQvoPairedInfo;

#ifdef __cplusplus
static_assert(sizeof(tagQvoConfIncomingInfo) == 6936);
static_assert(sizeof(tagQvoConfConnectedInfo) == 504);
static_assert(sizeof(tagQvoConfEndInfo) == 1308);
static_assert(sizeof(tagQvoAnonyConfInfoResult) == 772);
static_assert(sizeof(tagQvoAnonyLoginInfo) == 1812);
static_assert(sizeof(tagQvoSliderInfo) == 1028);
#endif

#endif
