#pragma once

// The conference as a whole: what it is, what it allows, and what its host has switched on.

#include "qvo/types.h"

namespace QVOSDK {

// ---- What it is ----

/// The media engine on which the conference runs.
enum tagConfServerType : uint32_t {
    CONF_SERVER_MCU = 0,
    CONF_SERVER_NMX = 1,
    CONF_SERVER_RTC = 5,
};

enum tagCommercialStatusType : uint32_t {
    COMMERCIAL_STATUS_DEFAULT = 1,
};

/// Who may join without an invitation. The numbers differ from those of tagQvoCallInRestrictionType.
enum tagConfAllowJoinUserType : uint32_t {
    CONF_ALLOW_JOIN_EVERYBODY = 0,
    CONF_ALLOW_JOIN_RESTRICTION_2 = 1,  ///< QVO_CALL_IN_RESTRICTION_2
    CONF_ALLOW_JOIN_RESTRICTION_3 = 2,  ///< QVO_CALL_IN_RESTRICTION_3
    CONF_ALLOW_JOIN_RESTRICTION_1 = 3,  ///< QVO_CALL_IN_RESTRICTION_1
};

/// How sound and pictures reach the user. Never reported.
enum tagConfMediaFlowMode : uint32_t {
    CONF_MEDIA_FLOW_DEFAULT = 0,
};

/// Times are seconds since 1970. Everybody who has the passwords and join addresses can join. The host's are
/// empty for other participants. On the second media engine `chairJoinUri` comes with the first list of
/// participants if the conference is among the user's own; otherwise it comes after qvo_conf_get_conf_info
/// was answered.
struct tagMeetingInfo {
    char confId[16];
    char vmrConfId[16];
    char confSubject[385];
    char scheduserName[256];
    char confUuid[129];
    int64_t startTime;  ///< this and the next two are seconds since 1970
    int64_t endTime;
    int64_t utcEndTime;
    /// The servers' time when the user joined, in milliseconds since 1970. Later reports repeat it.
    int64_t serverTime;
    uint32_t selfConfRole;  ///< a tagConfRole
    uint32_t isWebinar;
    tagConfServerType confServerType;
    uint32_t mediaType;  ///< 1: with video
    uint32_t confStateType;
    uint32_t isP2PConf;
    uint32_t isCtd;
    uint32_t isExperienceConf;  ///< always 0: see the conference's details
    uint32_t isBreakoutSubConf;

    char chairmanPwd[64];
    char generalPwd[64];
    char audiencePwd[64];
    char chairJoinUri[256];
    char guestJoinUri[256];
    char audienceJoinUri[256];

    uint32_t isSupportE2E;
    uint32_t isChipEncrypt;  ///< 1: the chip encrypts the user's sound in this conference
    uint32_t isSupport90P;
    uint32_t isHighResolution;
    uint32_t maxBitrateValue;  ///< always 0
    uint32_t isSupportCloudVirtualBackground;
    uint32_t isSupportCloudAINR;  ///< this and the next are always 0; try the function, and its report tells
                                  ///< whether it works
    uint32_t isSupportCloudPNR;
    uint32_t isUseConfctrlTempToken;
    uint32_t immediatelyConfStartMode;
    uint32_t scheduleDuration;
    uint32_t forbiddenOpenCamera;

    uint32_t recordMode;  ///< what the conference supports: 0 nothing, 1 live streaming, 2 recording, 3 both
    char recordServerType[10];
    uint32_t supportSummary;
    uint32_t defaultSummaryState;

    uint32_t shareState;  ///< always 0: `isSharing` of each participant tells who shares
    uint32_t enableCollaborate;
    uint32_t supportMultiShare;
    uint32_t multiShareType;
    uint32_t defaultViewSharePolicy;

    uint32_t autoMuteMode;  ///< this and the next two: 1 on, 2 off
    uint32_t hardTerminalAutoMuteMode;
    uint32_t inviteMobileAutoMuteMode;
    uint32_t enableInviteMobileAutoMuteControl;
    uint32_t supportGuestInviteAttendee;
    uint32_t supportBreakoutConf;
    uint32_t breakoutConfLimit;
    uint32_t imType;  ///< does not tell who may write: see GetChatPermission

    uint32_t supportWebinarGallery;
    uint32_t audienceSupportMaxSpeaker;
    uint32_t audienceSupportSubtitles;

    uint32_t corpEnableWatermark;
    uint32_t corpEnableForbidScreenShots;
    uint32_t corpEnableDataGuardAudio;
    uint32_t corpEnableDataGuardVideo;
    uint32_t intelligentVoiceAssistantState;
    uint32_t supportIntelligentVoiceAssistant;

    char confText16[16];  ///< this and the next ones come from the conference server unchanged
    char confText24[128];
    char confText32[32];
    char confText32b[32];
    char confText64[64];
    char confText188[188];
    char confText256[256];
    char confText2048[2048];
    uint32_t reserved1;
};

/// The conference will end soon, because its time is over. Times are milliseconds since 1970.
struct tagConfEndNotifyInfo {
    uint32_t uiReturnCode;
    uint64_t finalEndTime;
    uint64_t serverCurrentTime;
};

/// A vote has begun, changed or ended.
struct tagVoteInfo {
    uint32_t voteStatus;
    uint32_t voteType;
    char voteUrl[256];
};

/// For users who watch a webinar as a live stream.
struct tagLiveWebinarInfo {
    uint32_t isLiveWebinarAudience;  ///< 1: no sound and no picture arrives, see OnLiveWebinarAudienceInfo
    char audienceText1[256];         ///< the address of the stream
    char audienceText2[256];
    char audienceText3[256];
};

struct tagLiveWebinarShareInfo {
    uint32_t isInSharing;
    uint32_t userId;
    char name[256];
};

/// What the application needs to know before it joins a conference by a scanned code.
struct tagScanJoinConfResultParam {
    char serverUrl[256];
    char confId[16];
    char random[64];
};

// ---- Protection of sound and pictures ----

enum tagWaterMarkEnableType : uint32_t {
    WATER_MARK_ENABLE_0 = 0,
    WATER_MARK_ENABLE_1 = 1,
    WATER_MARK_ENABLE_2 = 2,
};

enum tagForbiddenScreenShotsEnableType : uint32_t {
    FORBIDDEN_SCREEN_SHOTS_ENABLE_0 = 0,
    FORBIDDEN_SCREEN_SHOTS_ENABLE_1 = 1,
    FORBIDDEN_SCREEN_SHOTS_ENABLE_2 = 2,
};

/// A word that the user's company forbids.
struct tagSensitiveWordInfo {
    char word[4096];
    uint32_t wordType;
};

struct tagSensitiveWordList {
    uint32_t count;
    tagSensitiveWordInfo* sensitiveWords;
};

// ---- Assistant and summary ----

enum tagSummaryState : uint32_t {
    SUMMARY_OFF = 0,
    SUMMARY_ON = 1,
};

enum tagIntelligentAssistantState : uint32_t {
    INTELLIGENT_ASSISTANT_ERROR = 6,
    INTELLIGENT_ASSISTANT_NONE = 7,
};

/// In the simulated world this value becomes the assistant's state; 0 becomes 1, which means that the
/// assistant is there.
enum tagIntelligentAssistantOperation : uint32_t {
    INTELLIGENT_ASSISTANT_OPERATION_DEFAULT = 0,
};

enum tagQuestionAnswerMode : uint32_t {
    QUESTION_ANSWER_MODE_DEFAULT = 2,
};

static_assert(sizeof(tagConfEndNotifyInfo) == 24);
static_assert(sizeof(tagSensitiveWordInfo) == 4100);
static_assert(sizeof(tagScanJoinConfResultParam) == 336);

}  // namespace QVOSDK
