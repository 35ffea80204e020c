#pragma once

#include <cstdint>

// The participants of a conference as the conference server reports them, with the audience of a webinar, the
// waiting room, who speaks, and what is said. Arrays behind pointers are valid until the event is given back.

/// One entry of CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND.
struct tagCONFCTRL_S_PARTICIPANT {
    char participantId[128];
    char name[256];
    char number[128];
    uint32_t isMute;
    uint32_t isDeaf;
    uint32_t isHandup;
    uint32_t isBroadcasted;
    uint32_t isSelf;
    int32_t role;   ///< 0 attendee, 1 host, 2 audience
    int32_t state;  ///< 0 in the conference
    int32_t inviteResult;
    uint32_t mediaType;
    uint32_t isAnonymous;
    uint32_t mNumber;
    uint32_t tNumber;
    char addTime[32];
    int32_t clientDeviceType;
    int32_t cameraState;
    int32_t audioState;
    char orgId[32];
    char userUuid[129];
    char realNameAccount[129];
    char accountId[129];
    char rtcUserId[129];
    uint32_t isSharing;
    char thirdAccount[129];

    uint32_t isInterpreter;
    uint32_t hasConfirm;
    uint32_t interpretValue;
    uint32_t firstLanguage;
    uint32_t secondLanguage;
    uint32_t listenChannel;
    uint32_t speakChannel;
    uint32_t originalLanguage;

    uint32_t isCohost;
    char clientCapabilities[1024];  ///< numbers, separated by commas
    uint32_t canBeSetAsAudience;
    uint32_t hasLocalRecordPermission;
    uint32_t reserved1;
    uint32_t localRecordState;
    uint32_t audioRecordState;
    uint32_t isCreator;
    uint32_t isUnregister;
    uint32_t isInviteShare;
    uint32_t viewType;  ///< with viewPid: what the user has to see while a participant is broadcast or called
    char viewPid[128];
    uint32_t isRollCall;
    uint32_t isListenOriginalVoice;
    uint32_t shareMode;
    uint32_t arAssistState;
    uint32_t isCollaborator;
    uint32_t isEnableMusicMode;
    uint32_t askHelpStatus;
    char userAgent[256];
    uint32_t display;
    uint32_t delType;
    uint32_t hasRetrieveHostPermission;
    uint32_t viewPriority;
    uint32_t excludeOriginalVoiceSubType;
    int32_t projectionRole;
    char aliasCN[256];
    char aliasEN[256];
    char extendedField[2048];
    int32_t showDigitalMan;
    uint32_t isBroadcastedAuxPic;
    uint32_t reserved3;
    uint32_t removeState;  ///< 3 removed
    int32_t aiAttendeeType;
    uint32_t isRinging;
    uint32_t telCallState;
    uint32_t reserved4;
    uint32_t forbidden;
    uint32_t reserved5;
    uint32_t permissionChangeReason;
};
static_assert(sizeof(tagCONFCTRL_S_PARTICIPANT) == 5424);

/// A member of a webinar's audience. In a list of changes, a field that is followed by a field named …Changed
/// counts only if that one is set.
struct tagCONFCTRL_S_AUDIENCE {
    char participantId[128];
    char name[256];
    char number[128];
    uint32_t mode;  ///< 0 new or changed, 1 removed
    uint32_t isMute;
    uint32_t isMuteChanged;
    int32_t audioState;
    uint32_t audioStateChanged;
    uint32_t isHandup;
    uint32_t isHandupChanged;
    uint32_t isSelf;
    int32_t role;
    int32_t state;
    uint32_t mediaType;
    uint32_t isAnonymous;
    char addTime[32];
    char orderKey[32];
    uint32_t orderKeyChanged;
    int32_t clientDeviceType;
    uint32_t clientDeviceTypeChanged;
    char rtcUserId[128];
    uint32_t speakable;
    uint32_t speakableChanged;
    char allowSpeakTime[32];
    uint32_t allowSpeakTimeChanged;
    char orgId[32];
    char accountId[129];
    char userUuid[129];
    char thirdAccount[129];
    char clientCapabilities[1024];
    char userAgent[256];
    uint32_t listenChannel;
    uint32_t speakChannel;
    uint32_t originalLanguage;
    char aliasCN[256];
    char aliasEN[256];
    char extendedField[2048];
    char realNameAccount[129];
};
static_assert(sizeof(tagCONFCTRL_S_AUDIENCE) == 5212);

/// CONFCTRL_E_EVT_AUDIENCE_LIST_UPDATE_IND.
struct tagCONFCTRL_S_AUDIENCE_LIST {
    uint32_t msgMode;  ///< 0: the whole audience, otherwise changes
    uint32_t updateCount;
    tagCONFCTRL_S_AUDIENCE* audiences;
};

struct tagCONFCTRL_S_WAITING {
    char participantId[128];
    char name[256];
    char number[128];
    uint32_t mode;  ///< 0 new or changed, 1 removed
    char addTime[32];
    uint32_t isAnonymous;
    int32_t clientDeviceType;
    char orgId[32];
    char clientCapabilities[1024];
    char accountId[129];
    char userUuid[129];
    char thirdAccount[129];
    uint32_t waitingState;
    char userAgent[256];
    char aliasCN[256];
    char aliasEN[256];
    char extendedField[2048];
    char realNameAccount[129];
    uint32_t isHandup;
};
static_assert(sizeof(tagCONFCTRL_S_WAITING) == 4956);

/// CONFCTRL_E_EVT_WAITING_LIST_UPDATE_IND.
struct tagCONFCTRL_S_WAITING_LIST {
    uint32_t msgMode;
    uint32_t updateCount;
    tagCONFCTRL_S_WAITING* waitings;
};

// Who speaks, and what is said.

struct tagCONFCTRL_S_SPEAKER {
    char number[128];
    char participantId[128];
    int32_t clientDeviceType;
    uint32_t reserved1;
    uint32_t volume;
};
static_assert(sizeof(tagCONFCTRL_S_SPEAKER) == 268);

inline constexpr uint32_t kMaxSpeakers = 5;

/// CONFCTRL_E_EVT_FLOOR_ATTENDEE_IND.
struct tagCONFCTRL_S_SPEAKER_LIST {
    uint32_t speakerSize;
    tagCONFCTRL_S_SPEAKER speakers[kMaxSpeakers];
};

/// CONFCTRL_E_EVT_REALTIME_SUBTITLE_IND.
struct tagCONFCTRL_S_SUBTITLE {
    char participantId[128];
    char text[2048];
    char msg[2048];
    uint32_t isFinal;
    uint32_t language;
    char sequence[64];
    uint32_t reserved1[2];
    uint32_t values1[2];
    uint32_t values2[6];
    uint32_t noSpeakerCheck;  ///< 1: the subtitle is shown even if another participant speaks now
    char name[256];
    uint32_t hasName;
    uint32_t extraValue;  ///< counts only if hasExtra is set, like extraTexts
    char extraTexts[5][256];
    uint32_t hasExtra;
};
static_assert(sizeof(tagCONFCTRL_S_SUBTITLE) == 5888);
