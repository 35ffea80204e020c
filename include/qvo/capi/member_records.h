#ifndef QVO_CAPI_MEMBER_RECORDS_H
#define QVO_CAPI_MEMBER_RECORDS_H

/** The participants as notifications describe them: attendees, the audience of a webinar, the waiting room,
 * speakers and subtitles. A userId is the library's own number for a participant. It is valid for one
 * conference. */

#include "qvo/types.h"

/* ---- Participants, audience, waiting room ---- */

/** No notification brings this record. IConfState has the list of participants, and
 * qvo_conf_data_get_memberlist their names. */
typedef struct tagQvoMemberInfo {
    char participantId[128]; /**< the conference server's id */
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char displayName[256]; /**< `name`, `aliasCN` or `aliasEN`, by the language of the application */
    char namePinyin[256];  /**< the list is sorted by it */
    char number[128];
    uint32_t isMute;
    uint32_t isDeaf;
    uint32_t isHandup;
    uint32_t isBroadcasted;
    uint32_t isBroadcastedAuxPic; /**< 1: all participants see what this one shares */
    uint32_t isSelf;
    int32_t role;  /**< 0 attendee, 1 host, 2 audience */
    int32_t state; /**< 0 in the conference, 1 being called, 3 has left */
    int32_t inviteResult;
    uint32_t mediaType;
    uint32_t isAnonymous;
    uint32_t mNumber;
    uint32_t tNumber;
    int32_t clientDeviceType;
    uint32_t userId;
    uint32_t priorityLevel;
    int32_t cameraState; /**< 0 closed, 1 or 2 open, 3 no camera */
    int32_t audioState;  /**< 0 connected, 1 disconnected */
    char orgId[32];
    char userUuid[129];
    char accountId[129];
    char realNameAccount[256];
    char addTime[32];
    char rtcUserId[128];
    uint32_t reserved1;
    uint32_t confServerType;
    uint32_t isSharing;
    char thirdAccount[129];

    uint32_t interpreterState;
    uint32_t isInterpreter;
    uint32_t hasConfirm;
    uint32_t interpretValue;
    uint32_t firstLanguage;
    uint32_t secondLanguage;
    uint32_t listenChannel;
    uint32_t speakChannel;
    uint32_t originalLanguage;

    uint32_t isCohost;
    char clientCapabilities[1024]; /**< numbers, separated by commas */
    uint32_t hasLocalRecordPermission;
    uint32_t localRecordState;
    uint32_t audioRecordState;
    uint32_t canBeSetAsAudience;
    uint32_t isCreator;
    uint32_t isInviteShare;
    uint32_t hasLocalRecordCapability;
    uint32_t capability42;
    uint32_t hasInviteOpenMicCapability;
    uint32_t hasInviteOpenCamCapability;
    uint32_t reserved2;
    uint32_t isRollCall;
    uint32_t shareMode;
    uint32_t isListenOriginalVoice;
    uint32_t hasInviteShareCapability;
    uint32_t hasMoveWaitRoomCapability;
    uint32_t hasPrivateChatCapability;
    uint32_t capability12;
    uint32_t hasWaitingRoomChatCapability;
    uint32_t hasCIMCapability;
    uint32_t canBeSetAsCohost;
    uint32_t arAssistState;
    uint32_t isCollaborator;
    uint32_t isEnableMusicMode;
    uint32_t hasRequestAnnotationCapability;
    uint32_t askHelpStatus;
    char userAgent[256];
    uint32_t display;
    uint32_t delType;
    uint32_t hasRetrieveHostPermission;
    uint32_t viewPriority;
    uint32_t excludeOriginalVoiceSubType;
    uint32_t hasChipEncryptCapability;
    uint32_t hasCapabilities; /**< 0: the server has not reported the capabilities yet */
    int32_t projectionRole;
    int32_t showDigitalMan;
    char extendedField[2048];
    uint32_t reserved3;
    uint32_t removeState;
    int32_t aiAttendeeType;
    uint32_t isRinging;
    uint32_t telCallState;
    uint32_t hasModifyCustomInfoInConfCapability;
    uint32_t capability37;
    uint32_t forbidden; /**< despite the name, what is allowed: bit 0 is a local recording */
    uint32_t permissionChangeReason;
} tagQvoMemberInfo;

/** One participant in the audience of a webinar. UIMSG_NOTIFY_AUDIENCELIST_UPDATE brings an array of all of
 * them; its `result` is the length. */
typedef struct tagQvoAudienceInfo {
    char participantId[128];
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char number[128];
    uint32_t isMute;
    int32_t audioState;
    uint32_t isHandup;
    uint32_t isSelf;
    int32_t role; /**< always 2 */
    int32_t state;
    uint32_t mediaType;
    uint32_t isAnonymous;
    int32_t clientDeviceType;
    uint32_t userId;
    char orderKey[32];
    char addTime[32];
    char rtcUserId[128];
    uint32_t mode;      /**< always 0 */
    uint32_t speakable; /**< 1: may speak */
    char allowSpeakTime[32];
    char orgId[32];
    char accountId[129];
    char userUuid[129];
    char thirdAccount[129];
    char clientCapabilities[1024];
    char userAgent[256];
    uint32_t listenChannel;
    uint32_t speakChannel;
    uint32_t originalLanguage;
    uint32_t isListenOriginalVoice;
    uint32_t excludeOriginalVoiceSubType;
    char extendedField[2048];
    char realNameAccount[129];
} tagQvoAudienceInfo;

/** One participant in the waiting room. UIMSG_NOTIFY_WAITINGLIST_UPDATE brings an array of all of them; its
 * `result` is the length. */
typedef struct tagQvoWaitingInfo {
    uint32_t userId;
    char participantId[128];
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char number[128];
    uint32_t isAnonymous;
    int32_t clientDeviceType;
    char addTime[32];
    uint32_t mode; /**< always 0 */
    char orgId[32];
    char clientCapabilities[1024];
    char accountId[129];
    char userUuid[129];
    char thirdAccount[129];
    uint32_t waitingState; /**< 1: was let in, and is joining */
    char userAgent[256];
    char extendedField[2048];
    char realNameAccount[129];
    uint32_t isHandup;
} tagQvoWaitingInfo;

/* ---- Speakers and subtitles ---- */

typedef struct tagQvoSpeakerInfo {
    uint32_t userId;
    int32_t clientDeviceType;
    char number[256]; /**< or an id of the media engine: identify participants by their userId */
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    uint32_t reserved1;
    uint32_t volume;
} tagQvoSpeakerInfo;

/** UIMSG_NOTIFY_SPEAKERS_LIST_NOTIFY. */
typedef struct tagQvoSpeakerInfoList {
    uint32_t speakerSize;
    tagQvoSpeakerInfo speakers[5];
} tagQvoSpeakerInfoList;

/** UIMSG_NOTIFY_REFRESH_WINDOW_CELL: no participant is speaking now; draw the windows again. */
typedef struct tagQvoRefreshWindowCell {
    uint32_t isRefresh; /**< always 1 */
    char reserved1[900];
} tagQvoRefreshWindowCell;

/** UIMSG_NOTIFY_SUBTITLE_MSG_IND: a line of subtitles while it is being said, with its translation into the
 * user's language. Only the main speaker's lines come this way.
 *
 * Here and in the next record `language` is not a tagQvoConfSupportLanguageType: 0 is Chinese, 1 is English,
 * and 2 is not known; 3 to 15 are the same. A digital human that speaks only to its interpreter has no
 * userId, and its `name` is the account of the main speaker. */
typedef struct tagQvoSubtitleInfo {
    uint32_t userId; /**< the speaker */
    char text[2048]; /**< empty in the simulated world */
    char msg[2048];  /**< what was said */
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    uint32_t extraValue;
    char extraTexts[5][256];
    uint32_t hasExtra;
    uint32_t isFinal; /**< 0: the line will come again, longer or corrected */
    uint32_t language;
    uint32_t reserved1;
    uint32_t values2[6]; /**< these and the next as the server sent them */
    uint32_t values1[2];
} tagQvoSubtitleInfo;

/** UIMSG_NOTIFY_SUBTITLE_MSG_EX_IND: a complete line of any speaker, for example for a transcript. */
typedef struct tagQvoSubtitleInfoEx {
    uint32_t userId;
    char text[2048]; /**< empty in the simulated world */
    char msg[2048];  /**< what was said */
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char sequence[64];
    uint32_t reserved1;
    uint32_t values1[2];
    uint32_t extraValue;
    char extraTexts[5][256];
    uint32_t hasExtra;
    uint32_t isFinal;
    uint32_t language;
    uint32_t values2[6];
} tagQvoSubtitleInfoEx;

/* ---- The picture that the host has composed for all participants ---- */

/** No notification brings this record and the next: see OnCustomMultiPicChanged. */
typedef struct tagQvoMultiPicItem {
    uint32_t picIndex;
    uint32_t left;
    uint32_t top;
    uint32_t width;
    uint32_t height;
    uint32_t isSharing; /**< 1: shows what the participant shares */
    uint32_t userId;
} tagQvoMultiPicItem;

typedef struct tagQvoCustomMultiPicInfo {
    uint32_t totalWidth;
    uint32_t totalHeight;
    uint32_t picNum;
    uint32_t picMode;
    int32_t activeIndex;
    uint32_t imageType;
    uint32_t isChairViewMultiPic;
    char operatorName[256];
    tagQvoMultiPicItem picInfos[64];
} tagQvoCustomMultiPicInfo;

/* ---- Results ---- */

/** UIMSG_NOTIFY_SET_COHOST_RESULT. */
typedef struct tagQvoSetCohostResult {
    uint32_t isSet;
    char participantId[128];
    uint32_t userId;
} tagQvoSetCohostResult;

/** UIMSG_NOTIFY_SWITCH_ROLE_BY_CHAIRMAN_RESULT. */
typedef struct tagQvoSwitchRoleResult {
    uint32_t userId;
    uint32_t confRole;
} tagQvoSwitchRoleResult;

/** UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY: the user moves to the audience, or becomes an attendee again. */
typedef struct tagQvoSwitchRoleNotify {
    uint32_t role;
    uint32_t outcome; /**< 0 begun, 1 done, 2 timed out */
} tagQvoSwitchRoleNotify;

/** UIMSG_NOTIFY_LOCAL_RECORD_GRANT_ATTENDEE_RESULT. */
typedef struct tagQvoGrantLocalRecordResult {
    uint32_t userId;
    uint32_t enable;
} tagQvoGrantLocalRecordResult;

/** UIMSG_NOTIFY_INVITE_SHARE_RESULT, UIMSG_NOTIFY_ANSWER_SHARE_RESULT. */
typedef struct tagQvoShareStateResult {
    uint32_t state; /**< 3 accepted */
    uint32_t userId;
} tagQvoShareStateResult;

/** UIMSG_NOTIFY_QUERY_ATTENDEE_NUMBER_NOTIFY. */
typedef struct tagQvoAudienceSizeInfo {
    uint32_t showAudienceMode;
    uint32_t audienceCountReal;
    uint32_t audienceCountMultiple;
} tagQvoAudienceSizeInfo;

/** UIMSG_NOTIFY_WAITING_ROOM_INFO. */
typedef struct tagQvoWaitingRoomInfo {
    char confId[16];
    char confSubject[385];
    char waitingRoomNotice[512];
    char confText24[24];
    char confText32[32];
    char confText188[192];
    uint32_t imType; /**< always 1 */
} tagQvoWaitingRoomInfo;

/** UIMSG_NOTIFY_RECORD_WHEN_END_CONF: where to find the recording of the conference that is ending. */
typedef struct tagQvoRecordWhenEndInfo {
    uint32_t haveRecord;
    uint32_t
        recordType; /**< what the conference supports: 0 nothing, 1 recording, 2 both, 3 live streaming */
    uint32_t isChairMan;
    uint32_t isCreator;
    uint32_t hasCreator;
    char creator[256];
} tagQvoRecordWhenEndInfo;

#ifdef __cplusplus
static_assert(sizeof(tagQvoMemberInfo) == 6004);
static_assert(sizeof(tagQvoAudienceInfo) == 5196);
static_assert(sizeof(tagQvoWaitingInfo) == 4960);
static_assert(sizeof(tagQvoSpeakerInfoList) == 5204);
static_assert(sizeof(tagQvoSubtitleInfo) == 6200);
static_assert(sizeof(tagQvoCustomMultiPicInfo) == 2076);
static_assert(sizeof(tagQvoSetCohostResult) == 136);
static_assert(sizeof(tagQvoWaitingRoomInfo) == 1168);
static_assert(sizeof(tagQvoRecordWhenEndInfo) == 276);
#endif

#endif
