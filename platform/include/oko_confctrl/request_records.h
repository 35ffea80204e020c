#pragma once

#include <cstdint>

// The records of requests for one conference. A record belongs to the caller: when the request returns, the
// library has copied what it needs, including what pointers refer to. Texts end with a zero. The server
// refuses an empty participant id where one is needed. The records for servers, links and detection are in
// server_records.h.

// Joining and leaving.

struct tagCONFCTRL_S_JOIN_CONF_PARAM {
    uint32_t confHandle;  ///< 0, unless the user has just created the conference
    char confId[16];
    char confPwd[192];  ///< secret
    char selfConfName[256];
    char reserved1[512];
    uint32_t joinOption;
    uint32_t isOpenMic;
    uint32_t isLiveWebinarAudience;
    uint32_t cameraState;  ///< 0 closed, 1 open, 3 no camera
    uint32_t joinType;     ///< 4: the server has asked the user to rejoin
    uint32_t serverMultiPicType;
    uint32_t serverCodecType;
    uint32_t projectionRole;
    uint32_t joinExtra1;
    uint32_t joinExtra2;
};
static_assert(sizeof(tagCONFCTRL_S_JOIN_CONF_PARAM) == 1020);

struct tagCONFCTRL_S_LEAVE_CONF_PARAM {
    uint32_t confHandle;  ///< 0 until the join has been answered
    uint32_t isAnonymous;
    uint32_t isRejoin;  ///< the user will join again at once
    uint32_t isUseTempToken;
};

struct tagCONFCTRL_S_ACCEPT_CONF_PARAM {
    uint32_t cameraState;  ///< as for joining
    uint32_t isOpenMic;
};

/// Leaving a conference to join one of its breakout conferences, or to return to the main one.
struct tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM {
    char preLeaveConfId[16];  ///< the conference to join
    char participantId[128];
    char breakoutId[16];  ///< the id of that breakout conference; "0" is the main one
    uint32_t leaveType;
};
static_assert(sizeof(tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM) == 164);

/// Asks whether the servers still list the user in the conference, after a connection that broke. Without a
/// check record only the first two fields are filled.
struct tagCONFCTRL_S_PARTICIPANT_IN_CONF_PARAM {
    char confUuid[129];
    char participantId[128];
    char userUuid[256];
    char confId[16];
    char checkText1[129];
    char checkText2[129];
    char checkText3[64];
    uint32_t reserved1;
    uint32_t checkValue1;
    uint32_t checkValue2;
    char checkText4[128];
    char checkText5[512];
    char checkText6[512];
    uint32_t checkValue3;
    uint32_t isQuickAnonymous;
    uint32_t hasCheckInfo;
    uint32_t reserved2;
};
static_assert(sizeof(tagCONFCTRL_S_PARTICIPANT_IN_CONF_PARAM) == 2032);

/// The state of the user's devices right after the user has joined the media room.
struct tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM {
    uint32_t is_mute;
    uint32_t camera_state;  ///< 2 for a conference without video, else as for joining
    uint32_t is_video;
    uint32_t audioState;
    uint32_t enableCollaborate;
};

/// Answers CONFCTRL_E_EVT_REPORT_DEVICE_IND.
struct tagCONFCTRL_S_TERMINAL_DEVICE_PARAM {
    char speakerInfo[512];
    char cameraInfo[512];
    char microphoneInfo[512];
    char firewallType[32];
    char sbcMediaIP[128];
    char msIP[128];
    char deviceId[128];
    char reportUUid[64];
    uint32_t reportType;
};
static_assert(sizeof(tagCONFCTRL_S_TERMINAL_DEVICE_PARAM) == 2020);

/// What the client supports. The server does not send or offer anything else.
struct tagCONFCTRL_S_CLIENT_CAPABILITY {
    uint32_t isSupportCohosts;
    uint32_t isSupportInviteSharing;
    uint32_t isSupportSwitchGuestAudience;
    uint32_t isSupportWaitingRoom;
    uint32_t isSupportInviteTurnOnMicrophone;
    uint32_t isSupportInviteOpenCamera;
    uint32_t isSupportPrivateChat;
    uint32_t isSupportClientLocalRecording;
    uint32_t isSupportChairmanCloseCamera;
    uint32_t isSupportGuestWaiting;
    uint32_t isSupportRequestAnnotation;
    uint32_t isSupportBreakoutConf;
    uint32_t isSupportIvrPlay;
    uint32_t isSupportWaitingRoomChat;
    uint32_t isSupportNmxInterpret;
    uint32_t isSupportRequestCloudRecord;
    uint32_t isSupportRequestLocalRecordAbility;
    uint32_t reserved1;  ///< contains the flag that the application's record has in this place
    uint32_t isSupportForbidScreenShot;
    uint32_t isSupportConfIM;
    uint32_t reserved2;
    uint32_t isSupportForbiddenMobileViewShare;
    uint32_t isSupportAudienceInterpret;
    uint32_t isSupportCustomErrorCode;
    uint32_t isSupportVoiceCtrlParticipantView;
    uint32_t isSupportEnableWaterMarkInConf;
    uint32_t isSupportEnableForbidScreenShotInConf;
    uint32_t isSupportParticipantCarouselByServer;
    uint32_t isSupportIntelligentVoiceAssistant;
    uint32_t isSupportDataGuardAudio;
    uint32_t isSupportDataGuardVideo;
    uint32_t isSupportModifyCustomInfoInConf;
    uint32_t isSupportP2pForPstnNotPlayedLocalRingback;
    uint32_t isSupportThirdAudioRecordControl;
};
static_assert(sizeof(tagCONFCTRL_S_CLIENT_CAPABILITY) == 34 * sizeof(uint32_t));

// Participants and their rights.

/// Changes the user's name. Possible also while the join is still running.
struct tagCONFCTRL_S_RENAME_SITE_PARAM {
    uint32_t confHandle;
    char participantId[128];
    char newName[256];
    uint32_t renameType;
};
static_assert(sizeof(tagCONFCTRL_S_RENAME_SITE_PARAM) == 392);

struct tagCONFCTRL_S_MUTE_CONF_PARAM {
    uint32_t isMute;
    uint32_t allowUnmute;  ///< always 1 when unmuting
    char reserved1[132];
};
static_assert(sizeof(tagCONFCTRL_S_MUTE_CONF_PARAM) == 140);

/// Also the record of CONFCTRL_E_EVT_SWITCH_ROLE_BY_CHAIRMAN_RESULT.
struct tagCONFCTRL_S_SWITCH_ROLE_PARAM {
    char participantId[128];
    uint32_t confRole;
};
static_assert(sizeof(tagCONFCTRL_S_SWITCH_ROLE_PARAM) == 132);

struct tagCONFCTRL_S_REMOVE_WAITING_ITEM {
    char number[128];
    char participantId[128];
};

struct tagCONFCTRL_S_REMOVE_WAITING_PARAM {
    uint32_t isRemoveAll;
    uint32_t count;
    const tagCONFCTRL_S_REMOVE_WAITING_ITEM* attendees;
};

/// The host's answer to the request of a participant who wants to record, or to invite the assistant.
struct tagCONFCTRL_S_ANSWER_REQUEST_PARAM {
    char participantId[128];  ///< the participant who has asked
    uint32_t isAccept;
};
static_assert(sizeof(tagCONFCTRL_S_ANSWER_REQUEST_PARAM) == 132);

struct tagCONFCTRL_S_PERMISSION_ANSWER_PARAM {
    char participantId[128];  ///< the participant who has asked
    uint32_t permissionPoint;
    uint32_t answer;
};

struct tagCONFCTRL_S_PERMISSION_POINT_LIST {
    uint32_t count;
    const uint32_t* permissionPoints;
};

struct tagCONFCTRL_S_PERMISSION_MODE {
    uint32_t permissionType;
    uint32_t scope;
};

struct tagCONFCTRL_S_PERMISSION_MODE_LIST {
    uint32_t count;
    const tagCONFCTRL_S_PERMISSION_MODE* permissionModes;
};

// Breakout conferences.

struct tagCONFCTRL_S_CREATE_BREAKOUT_PARAM {
    char confId[16];
    uint32_t groupNumber;
    uint32_t breakoutType;
    char breakoutName[256];  ///< default name of a breakout conference
};
static_assert(sizeof(tagCONFCTRL_S_CREATE_BREAKOUT_PARAM) == 280);

struct tagCONFCTRL_S_BREAKOUT_SETTING_PARAM {
    uint32_t duration;
    uint32_t freeAccess;
    uint32_t allowReturn;
    uint32_t forceMove;
    uint32_t autoStop;
    uint32_t stopConfirm;
    uint32_t stopCountdown;
    uint32_t countdownSeconds;
    char byeText[256];
};
static_assert(sizeof(tagCONFCTRL_S_BREAKOUT_SETTING_PARAM) == 288);

struct tagCONFCTRL_S_ADD_BREAKOUT_PARAM {
    char confId[16];
    char breakoutName[256];
};
static_assert(sizeof(tagCONFCTRL_S_ADD_BREAKOUT_PARAM) == 272);

struct tagCONFCTRL_S_MODIFY_BREAKOUT_PARAM {
    char confId[16];
    char breakoutId[16];
    char breakoutName[256];
};
static_assert(sizeof(tagCONFCTRL_S_MODIFY_BREAKOUT_PARAM) == 288);

struct tagCONFCTRL_S_DELETE_BREAKOUT_PARAM {
    char confId[16];
    char breakoutId[16];
};
static_assert(sizeof(tagCONFCTRL_S_DELETE_BREAKOUT_PARAM) == 32);

struct tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM {
    char callNumber[128];
    char userAgent[256];
    char targetBreakoutNumber[16];
};
static_assert(sizeof(tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM) == 400);

/// Which participant goes to which breakout conference when they start.
struct tagCONFCTRL_S_ADJUST_BREAKOUT_PARAM {
    uint32_t count;
    const tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM* attendees;
};

/// Moves one participant while the breakout conferences run. Also what
/// CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE carries.
struct tagCONFCTRL_S_MOVE_BREAKOUT_PARAM {
    char callNumber[128];
    char userAgent[256];
    uint32_t moveType;
    char targetBreakoutId[16];
    char operatorName[256];
    char targetBreakoutName[256];
};
static_assert(sizeof(tagCONFCTRL_S_MOVE_BREAKOUT_PARAM) == 916);

/// Also the record of CONFCTRL_E_EVT_CONFCTRL_ASK_HELP. A request fills in only the type and the breakout id.
struct tagCONFCTRL_S_ASK_HELP_PARAM {
    char confId[16];
    uint32_t askHelpType;
    char callNumber[128];
    char userAgent[256];
    char askerBreakoutId[16];
    char askerBreakoutName[256];
    char askerName[256];
    char askerAliasCN[256];
    char askerAliasEN[256];
};
static_assert(sizeof(tagCONFCTRL_S_ASK_HELP_PARAM) == 1444);

/// Also the record of CONFCTRL_E_EVT_CONFCTRL_ANSWER_HELP. A request fills in only the type and the breakout
/// id.
struct tagCONFCTRL_S_ANSWER_HELP_PARAM {
    char confId[16];
    uint32_t answerHelpType;
    char callNumber[128];
    char userAgent[256];
    char askerBreakoutId[16];
};
static_assert(sizeof(tagCONFCTRL_S_ANSWER_HELP_PARAM) == 420);

// Languages, recording and quality.

/// The language that the user listens to and, as an interpreter, speaks.
struct tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM {
    uint32_t isInterpreter;
    uint32_t listenChannel;
    uint32_t speakChannel;
    uint32_t includeOriginalVoice;
    uint32_t originalVoiceSubType;
};
static_assert(sizeof(tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM) == 20);

/// The interpretation rooms in which the user is now.
struct tagCONFCTRL_S_REPORT_LANGUAGE_CHANNEL_PARAM {
    char listenRoomId[64];
    char speakRoomId[64];
    uint32_t isInterpreter;
    /// 0: the room to listen to has changed, 1: the room to speak into, 2: both, or the main room.
    uint32_t mode;
};
static_assert(sizeof(tagCONFCTRL_S_REPORT_LANGUAGE_CHANNEL_PARAM) == 136);

struct tagCONFCTRL_S_PICTURE_LAYOUT_PARAM {
    uint32_t layout1;
    uint32_t layout2;
    uint32_t layout3;
};

/// The quality of one kind of media, received or sent.
struct MediaQualityReport {
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
    uint32_t status;  ///< quality level, 0 to 3
};

struct CmsQualityReport {
    MediaQualityReport audio;
    MediaQualityReport video;
    MediaQualityReport share;
};
static_assert(sizeof(CmsQualityReport) == 48);

/// An echo in the sound of `participantId`, and the participants who may cause it.
struct tagCONFCTRL_S_ECHO_DETECTION_PARAM {
    char participantId[128];
    uint32_t count;
    const char (*echoParticipantIds)[128];
};

// Documents, notices and projection.

struct tagCONFCTRL_S_CREATE_CONF_DOC_PARAM {
    char confId[16];
    uint32_t permissionType;
    char name[256];
};
static_assert(sizeof(tagCONFCTRL_S_CREATE_CONF_DOC_PARAM) == 276);

struct tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM {
    uint32_t appType;
    char confId[16];
    uint32_t isAnonymous;  ///< the user has no account at the document service
};
static_assert(sizeof(tagCONFCTRL_S_DOC_OPERATE_RIGHT_PARAM) == 24);

struct tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM {
    char folderGuid[256];
    uint32_t queryValue1;
    uint32_t reserved1;
    uint32_t queryValue3;
    uint32_t queryValue4;
    uint32_t queryValue5;
    uint32_t queryValue6;
};
static_assert(sizeof(tagCONFCTRL_S_DOC_QUERY_FILE_LIST_PARAM) == 280);

/// Confirms that a CONFCTRL_S_CONF_NOTICE has arrived.
struct tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM {
    char taskUuid[64];
    uint64_t createTime;
    uint32_t noticeType;
    uint32_t noticeResult;
    char appVersion[16];
    char osName[16];
    char participantId[256];
    char confId[16];
    uint32_t confValue;  ///< the value that came with the join
};
static_assert(sizeof(tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM) == 392);

struct tagCONFCTRL_S_START_PROJECTION_PARAM {
    char projectionCode[128];
    char localIp[64];
    char deviceId[64];
    char projectionType[256];
    char projectionText2[128];
    char projectionText3[32];
};
static_assert(sizeof(tagCONFCTRL_S_START_PROJECTION_PARAM) == 672);

/// The second step of a projection, with the values from CONFCTRL_E_EVT_START_PROJECTION_RESULT.
struct tagCONFCTRL_S_LOCAL_PROJECTION_PARAM {
    char projectionCode[128];
    char deviceAddress[256];
    char deviceToken[256];  ///< secret
    char deviceNumber[128];
};
static_assert(sizeof(tagCONFCTRL_S_LOCAL_PROJECTION_PARAM) == 768);

struct tagCONFCTRL_S_REGION_CONTROL_PARAM {
    uint32_t confHandle;
    uint32_t queryType;
    char countryCode[16];
    char regionText[32];
};
static_assert(sizeof(tagCONFCTRL_S_REGION_CONTROL_PARAM) == 56);
