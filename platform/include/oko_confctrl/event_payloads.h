#pragma once

#include <cstdint>

#include "oko_confctrl/request_records.h"
#include "oko_confctrl/server_records.h"

// The records of events in a running conference, in the order of the events' numbers. The records of events
// while joining are in join_payloads.h. Arrays behind pointers are valid until the event is given back.
// event_records.h says which event carries which record.

// Detection.

/// One measured address. For CONFCTRL_E_EVT_DETECT_NET_RESULT the state names the address: 1 outside the
/// company, 2 the conference network, 3 the media server.
struct tagCONFCTRL_S_DETECT_RESULT {
    uint32_t sn;
    uint32_t current_state;
    uint32_t reserved1;
    uint32_t result;
    uint32_t average_delay;
    uint32_t reserved2[2];
    uint32_t discard;
};

struct tagCONFCTRL_S_ANY_PORT_RESULT_ENTRY {
    uint32_t itemCount;
    uint32_t itemStatus[4];  ///< in the order of the request; 1 answered
};

struct tagCONFCTRL_S_ANY_PORT_RESULT {
    uint32_t sn;
    uint32_t num;
    uint32_t reserved1;
    tagCONFCTRL_S_ANY_PORT_RESULT_ENTRY entries[6];
};

// Participants, and what they ask of each other.

struct tagCONFCTRL_S_MUTE_ATTENDEE_RESULT {
    uint32_t isMute;
    char participantId[128];
};

/// The host mutes or unmutes the user.
struct tagCONFCTRL_S_MUTE_ATTENDEE_NOTIFY {
    uint32_t isMute;
    uint32_t reserved1;
    uint32_t operationType;
    char participantId[128];  ///< who has muted or unmuted the user
};

struct tagCONFCTRL_S_REPORT_DEVICE_NOTIFY {
    char report_uuid[64];
    uint32_t report_type;
};

struct tagCONFCTRL_S_ADD_ATTENDEE_RESULT_ITEM {
    char number[128];
    char accountId[129];
    uint32_t result;
    char returnDesc[2048];
    char orgId[64];
};

struct tagCONFCTRL_S_ADD_ATTENDEE_RESULT {
    uint32_t count;
    tagCONFCTRL_S_ADD_ATTENDEE_RESULT_ITEM* attendees;
};

struct tagCONFCTRL_S_SET_COHOST_RESULT {
    uint32_t isSet;
    char participantId[128];
};

struct tagCONFCTRL_S_ALLOW_RECORD_RESULT {
    char participantId[128];
    uint32_t isAllow;
};

/// An invitation to share. Also the result of sending one, and of answering one.
struct tagCONFCTRL_S_INVITE_SHARE_INFO {
    uint32_t isShare;
    char participantId[128];
};

struct tagCONFCTRL_S_ANSWER_SHARE_INFO {
    uint32_t answer;  ///< 3 accepted
    uint32_t reason;
    char participantId[128];
};

struct tagCONFCTRL_S_ALLOW_WAITING_RESULT {
    uint32_t flags;  ///< bit 0: into the current meeting, bit 1: all who wait
    char participantId[128];
};

struct tagCONFCTRL_S_INVITE_OPEN_CAMERA {
    char inviteKind[766];  ///< "onlyAllowOpenCameraToJoin": a participant who does not open the camera has to
                           ///< leave
    char participantId[128];
};

struct tagCONFCTRL_S_SENSITIVE_WORD {
    char word[4096];
    uint32_t wordType;
};

struct tagCONFCTRL_S_SENSITIVE_WORD_LIST {
    uint32_t count;
    tagCONFCTRL_S_SENSITIVE_WORD* sensitive_words;  ///< null when the list is empty
};

/// The answer to an annotation request.
struct tagCONFCTRL_S_CUSTOM_TRANS {
    uint32_t transType;
    char participantId[128];
};

struct tagCONFCTRL_S_CHAIRMAN_INFO {
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char participantId[128];
};

struct tagCONFCTRL_S_TRANSFER_CHAIRMAN {
    tagCONFCTRL_S_CHAIRMAN_INFO oldChairman;
    tagCONFCTRL_S_CHAIRMAN_INFO newChairman;
};
static_assert(sizeof(tagCONFCTRL_S_TRANSFER_CHAIRMAN) == 1792);

struct tagCONFCTRL_S_ASK_HELP_RESULT {
    uint32_t askHelpType;
    char callNumber[128];
};

struct tagCONFCTRL_S_ANSWER_HELP_RESULT {
    uint32_t answerHelpType;
    char askerBreakoutId[16];
};

/// A participant was moved to another breakout conference.
struct tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY {
    uint32_t moveType;
    char operatorName[256];
    char operatorAliasCN[256];
    char operatorAliasEN[256];
    char targetBreakoutName[256];
};

// Pictures of several participants.

inline constexpr uint32_t kMaxMultiPictures = 64;

struct CONFCTRL_S_MULTIPIC_USER {
    char number[128];
    uint32_t reserved1;
    uint32_t isSharing;
    uint32_t deviceType;
};

struct CONFCTRL_S_MULTIPIC_PLACE {
    uint32_t picIndex;
    uint32_t left;
    uint32_t top;
    uint32_t width;
    uint32_t height;
};

struct CONFCTRL_S_CUSTOM_MULTIPIC_INFO {
    uint32_t reserved1;
    uint32_t picNum;
    uint32_t picMode;
    int32_t activeIndex;
    uint32_t imageType;
    uint32_t isChairViewMultiPic;
    uint32_t mode;
    CONFCTRL_S_MULTIPIC_USER picInfos[kMaxMultiPictures];
    uint32_t totalWidth;
    uint32_t totalHeight;
    CONFCTRL_S_MULTIPIC_PLACE places[kMaxMultiPictures];
    char operatorName[256];
    uint32_t lockView;
    char watchPid[128];
};
static_assert(sizeof(CONFCTRL_S_CUSTOM_MULTIPIC_INFO) == 10664);

/// The picture that the server composes.
struct tagCONFCTRL_S_SERVER_MULTIPIC_INFO {
    char confId[16];
    uint32_t multiPicState;
    char participantId[128];
    uint32_t vasType;
    uint32_t shareType;
};
static_assert(sizeof(tagCONFCTRL_S_SERVER_MULTIPIC_INFO) == 156);

// The conference as a whole.

struct tagCONFCTRL_S_DELETE_CONF_RESULT {
    char confId[16];
    uint32_t result;
};

struct tagCONFCTRL_S_CONF_NOTICE {
    char taskUuid[64];
    uint64_t createTime;
    uint32_t noticeType;
    char noticeText[256];
    uint32_t noticeValue;
};
static_assert(sizeof(tagCONFCTRL_S_CONF_NOTICE) == 336);

/// The conference will end soon. Times in milliseconds.
struct tagCONFCTRL_S_EXTEND_CONF_NOTIFY {
    uint32_t uiReturnCode;
    uint64_t finalEndTime;
    uint64_t serverCurrentTime;
};
static_assert(sizeof(tagCONFCTRL_S_EXTEND_CONF_NOTIFY) == 24);

/// Passed on to the login unchanged.
struct tagCONFCTRL_S_CORP_PARA_NOTIFY {
    char content[40];
};

struct tagCONFCTRL_S_PSTN_MISS_CALL_INFO {
    char callType[64];
    char callerName[256];
    char callNumber[128];
    char calledName[256];
    char calledUserId[128];
    char calledTime[64];
    uint32_t failedReason;
};

struct tagCONFCTRL_S_APP_CONF_CTRL_PARA {
    uint32_t enableRequestAnnotation;
    uint32_t reserved1;
    uint32_t enableAnnotatorDynamicBackground;
    char mediaTransMode[16];
    uint32_t tcp2UdpVersionCfg;
    uint32_t mediaAvailabilityDetectInterval;  ///< seconds
};

/// The server asks the client to play a voice prompt.
struct tagCONFCTRL_S_IVR_PLAY_INFO {
    char ivrId[20];
    uint32_t isStop;
    uint32_t playMode;
    uint32_t playTime;  ///< seconds
};

struct tagCONFCTRL_S_WAITING_ROOM_DYNAMIC_INFO {
    char confText24[24];
    char confText188[188];
};

/// A call or an invitation has ended before the user answered it.
struct tagCONFCTRL_S_HANGUP_INFO {
    char confId[16];
    int32_t hangUpType;
};

/// The quality of the media that another participant sends.
struct PoorNetworkQualityNotifyInfo {
    char from[128];
    MediaQualityReport audio;
    MediaQualityReport video;
    MediaQualityReport share;
};
static_assert(sizeof(PoorNetworkQualityNotifyInfo) == 176);

struct tagCONFCTRL_S_REGION_CONTROL_INFO {
    char regionUrl[256];
    char countryCode[16];
    char regionText[256];
};

struct tagCONFCTRL_S_IMAGE_AUDIT_RESULT {
    uint32_t code;
    char fileId[64];
    uint32_t auditResult;
    uint32_t operation;
};

struct tagCONFCTRL_S_APP_NOTIFY_ITEM {
    char text1[128];
    char text2[128];
    char text3[128];
};

struct tagCONFCTRL_S_APP_NOTIFY_LIST {
    uint32_t count;
    tagCONFCTRL_S_APP_NOTIFY_ITEM* items;
};

struct tagCONFCTRL_S_START_PROJECTION_RESULT {
    char reserved1[64];
    char deviceNumber[128];
    char reserved2[128];
    int32_t result;
    char reason[384];
    char deviceToken[256];  ///< secret
    char deviceAddress[256];
};

struct tagCONFCTRL_S_LOCAL_PROJECTION_RESULT {
    uint32_t reserved1;
    char confId[16];
    char reserved2[112];
    char random[64];
};

struct tagCONFCTRL_S_INTELLIGENT_ASSISTANT_STATE {
    uint32_t state;
    uint32_t questionAnswerMode;
    uint32_t errorCode;
};

/// An argument to add to a usage event that has not ended yet.
struct tagCONFCTRL_S_UT_EVENT_ARGS {
    char actionType[64];
    char argsKey[64];
    char argsValue[32];
};
static_assert(sizeof(tagCONFCTRL_S_UT_EVENT_ARGS) == 160);

// Digital humans and interpretation.

struct tagCONFCTRL_S_AVATRIX_ROOM_LIST {
    uint32_t count;
    tagCONFCTRL_S_AVATRIX_ROOM_INFO* rooms;
};

struct tagCONFCTRL_S_INTERPRETER_INFO {
    char firstId[128];
    char account[64];
    char participantId[128];
    char orgId[32];
    int32_t language;
    int32_t type;  ///< 2: only for one main speaker, 3: heard on this device only
    char aiDigitalInfo[128];
    char interpreterText1[32];
    char mainSpeakerAccount[128];
    char secondMainSpeakerAccount[128];
    char interpreterText2[128];
    char confId[16];
    char name[256];
    char aliasCN[256];
    int32_t interpreterValue;
    char aliasEN[256];
    char thirdAccount[128];
};

struct tagCONFCTRL_S_INTERPRETER_GROUP {
    int32_t groupType;  ///< 1: the interpreters who are replaced by a digital human
    uint32_t count;
    tagCONFCTRL_S_INTERPRETER_INFO* interpreters;
};

struct tagCONFCTRL_S_INTERPRETER_GROUP_LIST {
    uint32_t count;
    tagCONFCTRL_S_INTERPRETER_GROUP* groups;
};

struct tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_ITEM {
    char confId[16];
    char interpreterPID[128];
    uint32_t state;
    char driveKey[128];
    char driveText[128];
    uint32_t driveValue;
    uint32_t language;
};
static_assert(sizeof(tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_ITEM) == 412);

struct tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_LIST {
    uint32_t count;
    tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_ITEM* items;
};

struct tagCONFCTRL_S_SPEECH_CONTENT {
    int32_t channel;
    char text[1024];
};

struct tagCONFCTRL_S_SPEAKER_SPEECH {
    char account[128];
    char secondAccount[128];
    uint32_t count;
    tagCONFCTRL_S_SPEECH_CONTENT* contents;
};

struct tagCONFCTRL_S_SPEAKER_SPEECH_LIST {
    uint32_t count;
    tagCONFCTRL_S_SPEAKER_SPEECH* speakers;
};

/// A piece of synthesised speech.
struct tagCONFCTRL_S_TTS_VOICE_DATA {
    char errorCode[64];  ///< "0" success, "401" the token is not accepted
    char message[256];
    int32_t is_end;
    int32_t sample_rate;
    char requestId[64];     ///< the id of the spoken text follows an at sign
    const char* voiceData;  ///< 16-bit samples as Base64 text
};

struct tagCONFCTRL_S_HIS_TEXT_INFO {
    char confId[16];
    int32_t textType;  ///< 2 final
    char firstText[2048];
    char secondText[2048];
    int32_t firstLanguage;
    int32_t secondLanguage;
};

/// A negative speed or volume means no change.
struct tagCONFCTRL_S_MODIFY_ZAVO_INFO {
    char account[128];
    int32_t ttsSpeed;
    int32_t ttsVolume;
    int32_t language;
    char digitalId[64];
};
