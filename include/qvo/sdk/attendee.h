#pragma once

// Participants, as lists and callbacks bring them. A userId is the library's own number for a participant,
// valid for one conference. It is 0 for a participant in another breakout conference.

#include "qvo/types.h"

namespace QVOSDK {

// ---- Roles and states ----

enum tagConfRole : uint32_t {
    CONF_ROLE_ATTENDEE = 0,
    CONF_ROLE_CHAIRMAN = 1,
    CONF_ROLE_AUDIENCE = 2,  ///< watches and listens to a webinar
    CONF_ROLE_COHOST = 3,
    CONF_ROLE_WAITING = 4,  ///< in the waiting room
};

/// Whether a participant has called the host into a breakout conference.
enum AskHelpStateType : uint32_t {
    ASK_HELP_NONE = 0,
    ASK_HELP_ASKED = 1,
};

/// Whether the user is on the telephone at the same time.
enum tagTelCallStatusType : uint32_t {
    TEL_CALL_IDLE = 0,
    TEL_CALL_ACTIVE = 1,
};

enum tagSpeakingStatus : uint32_t {
    SPEAKING_STATUS_SILENT = 0,
    SPEAKING_STATUS_SPEAKING = 1,
};

enum tagDigitalManState : uint32_t {
    DIGITAL_MAN_HIDDEN = 0,
    DIGITAL_MAN_SHOWN = 1,
};

// ---- One participant ----

/// The language channels that a participant hears and, as an interpreter, speaks into.
struct tagInterpreterInfo {
    uint32_t interpreterState;
    uint32_t isInterpreter;
    uint32_t hasConfirm;  ///< 1: has agreed to interpret
    uint32_t interpretValue;
    uint32_t firstLanguage;
    uint32_t secondLanguage;
    uint32_t listenChannel;  ///< 1 is the original sound, also in the next field
    uint32_t speakChannel;
    uint32_t isListenOriginalVoice;
    uint32_t excludeOriginalVoiceSubType;
};

struct tagAttendeeInfo {
    char number[128];
    char name[256];
    char email[96];
    char sms[128];
    char accountId[128];
    char userUuid[128];
    uint32_t isMute;
    uint32_t role;  ///< a tagConfRole
    uint32_t type;  ///< the kind of terminal
    char thirdAccount[128];
    uint32_t isSelf;
    uint32_t reserved1;
    uint32_t reserved2;
    char userAgent[256];
    char aliasCN[256];
    char aliasEN[256];
    char realNameAccount[256];
    char extendedField[2048];
    uint32_t reserved3;
    uint32_t reserved4;
    char orgId[64];

    uint32_t userId;
    uint32_t isHandup;
    int32_t state;  ///< 0 in the conference, 1 being called, 3 has left
    uint32_t isAnonymous;
    int32_t clientDeviceType;
    uint32_t isSpeaking;  ///< when the list was made; OnSpeakerListChanged tells who speaks now
    char reservedText1[256];
    uint64_t joinTime;  ///< seconds since 1970; 0 in the audience and the waiting room
    uint32_t reserved5;
    uint32_t reserved6;
    uint32_t isBroadcasted;
    uint32_t isBroadcastedAuxPic;  ///< 1: all participants see what this one shares
    uint32_t isSharing;
    uint32_t isInviteShare;
    /// 0 closed, 1 open, 2 joined without video, 3 no camera. The servers do not tell it of the audience of a
    /// webinar. There, it is 1 only while the application watches the participant and pictures arrive. So
    /// watch those with `speakable`.
    int32_t cameraState;
    int32_t audioState;  ///< a tagAudioState
    tagInterpreterInfo interpreInfo;

    uint32_t canBeSetAsCohost;
    uint32_t canBeSetAsAudience;
    uint32_t confMediaType;  ///< 1: with video
    uint32_t hasLocalRecordPermission;
    uint32_t localRecordState;
    uint32_t speakable;  ///< in the audience of a webinar: 1: may speak
    uint32_t isRollCall;
    uint32_t hasInviteOpenMicCapability;
    uint32_t hasInviteOpenCamCapability;
    uint32_t hasInviteShareCapability;
    uint32_t hasMoveWaitRoomCapability;
    uint32_t hasLocalRecordCapability;
    uint32_t hasPrivateChatCapability;
    uint32_t capability12;
    uint32_t hasWaitingRoomChatCapability;
    uint32_t hasRequestAnnotationCapability;
    uint32_t hasCIMCapability;
    int32_t arAssistState;
    uint32_t askHelpStatus;
    uint32_t waitingState;  ///< 1: was let in, and is joining
    uint32_t viewPriority;
    uint32_t hasChipEncryptCapability;  ///< this and the next are always 0
    uint32_t hasCapabilities;
    int32_t projectionRole;
    int32_t showDigitalMan;
    int32_t aiAttendeeType;
    uint32_t isRinging;
    uint32_t telCallState;
    uint32_t hasModifyCustomInfoInConfCapability;
    uint32_t capability37;
    uint32_t capability42;
    uint32_t forbidden;  ///< despite the name, what is allowed: bit 0 is a local recording
    int32_t audioRecordState;
};

/// A participant's name.
struct tagNameInfo {
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    uint32_t isChangedByOther;  ///< 1: in the waiting room a host has changed the name
};

/// Facts about the user that do not change during a conference.
struct tagSelfConstantInfo {
    uint32_t userId;
    char number[128];
    char orgId[32];
    char userUuid[129];
    char thirdAccount[129];
};

// ---- Lists and counts ----

struct tagAttendeeList {
    uint32_t attendeeSize;
    tagAttendeeInfo* attendees;
    uint32_t capacitySize;  ///< how many elements the array has room for; 0 in callbacks
};

struct tagAttendeeSizeInfo {
    uint32_t attendeeSize;       ///< how many have joined with sound alone
    uint32_t videoAttendeeSize;  ///< how many others there are
};

/// The number of people who watch a webinar, and whether it is shown unchanged or multiplied.
struct tagShowAudienceSizeInfo {
    uint32_t showAudienceMode;
    uint32_t audienceCountReal;
    uint32_t audienceCountMultiple;
};

struct tagConfHandupInfo {
    uint32_t handsupCount;
    uint32_t memberHandsupCount;
    uint32_t audienceHandsupCount;
    char handupName[256];  ///< one of these participants; the name stays the same until that hand is lowered
    uint32_t handupUserId;
};

struct tagConfSpeaker {
    uint32_t userId;
    int32_t clientDeviceType;
    char number[128];  ///< or an id of the media engine: identify participants by their userId
    char name[256];
    uint32_t reserved1;
    uint32_t volume;  ///< up to 100, when the list was made
    char aliasCN[256];
    char aliasEN[256];
};

struct tagSpeakerList {
    uint32_t speakerSize;
    tagConfSpeaker* speakers;
};

static_assert(sizeof(tagAttendeeInfo) == 4656);
static_assert(sizeof(tagConfSpeaker) == 912);

}  // namespace QVOSDK
