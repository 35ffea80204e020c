#pragma once

// The conference as a whole: what it is, what it allows, and what its host has switched on.

#include "qvo/types.h"

namespace QVOSDK {

// ---- What it is ----

/// Which media engine carries the conference.
enum tagConfServerType : uint32_t {
    CONF_SERVER_MCU = 0,
    CONF_SERVER_NMX = 1,
    CONF_SERVER_RTC = 5,
};

enum tagCommercialStatusType : uint32_t {
    COMMERCIAL_STATUS_DEFAULT = 1,
};

/// Who may come in without an invitation. The numbers are others than those of a tagQvoCallInRestrictionType.
enum tagConfAllowJoinUserType : uint32_t {
    CONF_ALLOW_JOIN_EVERYBODY = 0,
    CONF_ALLOW_JOIN_RESTRICTION_2 = 1,  ///< QVO_CALL_IN_RESTRICTION_2
    CONF_ALLOW_JOIN_RESTRICTION_3 = 2,  ///< QVO_CALL_IN_RESTRICTION_3
    CONF_ALLOW_JOIN_RESTRICTION_1 = 3,  ///< QVO_CALL_IN_RESTRICTION_1
};

/// How media reaches the user. Never reported.
enum tagConfMediaFlowMode : uint32_t {
    CONF_MEDIA_FLOW_DEFAULT = 0,
};

/// Times in seconds since 1970. Passwords and join addresses are secrets; the chairman's are empty for
/// others. On the second media engine, `chairJoinUri` comes with the first list of people when the conference
/// is among the user's own, and otherwise once qvo_conf_get_conf_info has been answered.
struct tagMeetingInfo {
    char confId[16];
    char vmrConfId[16];
    char confSubject[385];
    char scheduserName[256];
    char confUuid[129];
    int64_t startTime;  ///< in seconds since 1970, as the next two
    int64_t endTime;
    int64_t utcEndTime;
    int64_t serverTime;     ///< in milliseconds
    uint32_t selfConfRole;  ///< a tagConfRole
    uint32_t isWebinar;
    tagConfServerType confServerType;
    uint32_t mediaType;  ///< 1 with video
    uint32_t confStateType;
    uint32_t isP2PConf;
    uint32_t isCtd;
    uint32_t isExperienceConf;  ///< always 0: a conference's details tell it
    uint32_t isBreakoutSubConf;

    char chairmanPwd[64];
    char generalPwd[64];
    char audiencePwd[64];
    char chairJoinUri[256];
    char guestJoinUri[256];
    char audienceJoinUri[256];

    uint32_t isSupportE2E;
    uint32_t isChipEncrypt;
    uint32_t isSupport90P;
    uint32_t isHighResolution;
    uint32_t maxBitrateValue;  ///< always 0
    uint32_t isSupportCloudVirtualBackground;
    uint32_t isSupportCloudAINR;  ///< always 0, as the next one: whoever tries it hears how it went
    uint32_t isSupportCloudPNR;
    uint32_t isUseConfctrlTempToken;
    uint32_t immediatelyConfStartMode;
    uint32_t scheduleDuration;
    uint32_t forbiddenOpenCamera;

    uint32_t recordMode;  ///< of the conference: 0 none, 1 live stream, 2 recording, 3 both
    char recordServerType[10];
    uint32_t supportSummary;
    uint32_t defaultSummaryState;

    uint32_t shareState;  ///< always 0: each person's isSharing tells who shares
    uint32_t enableCollaborate;
    uint32_t supportMultiShare;
    uint32_t multiShareType;
    uint32_t defaultViewSharePolicy;

    uint32_t autoMuteMode;  ///< 1 on, 2 off; so are the next two
    uint32_t hardTerminalAutoMuteMode;
    uint32_t inviteMobileAutoMuteMode;
    uint32_t enableInviteMobileAutoMuteControl;
    uint32_t supportGuestInviteAttendee;
    uint32_t supportBreakoutConf;
    uint32_t breakoutConfLimit;
    uint32_t imType;  ///< says nothing of who may write: GetChatPermission does

    uint32_t supportWebinarGallery;
    uint32_t audienceSupportMaxSpeaker;
    uint32_t audienceSupportSubtitles;

    uint32_t corpEnableWatermark;
    uint32_t corpEnableForbidScreenShots;
    uint32_t corpEnableDataGuardAudio;
    uint32_t corpEnableDataGuardVideo;
    uint32_t intelligentVoiceAssistantState;
    uint32_t supportIntelligentVoiceAssistant;

    char confText16[16];  ///< these as the conference server sent them
    char confText24[128];
    char confText32[32];
    char confText32b[32];
    char confText64[64];
    char confText188[188];
    char confText256[256];
    char confText2048[2048];
    uint32_t reserved1;
};

/// The conference is running out of time. Times in milliseconds since 1970.
struct tagConfEndNotifyInfo {
    uint32_t uiReturnCode;
    uint64_t finalEndTime;
    uint64_t serverCurrentTime;
};

/// A vote was opened, changed or closed.
struct tagVoteInfo {
    uint32_t voteStatus;
    uint32_t voteType;
    char voteUrl[256];
};

/// For those who watch a webinar as a live stream.
struct tagLiveWebinarInfo {
    uint32_t isLiveWebinarAudience;
    char audienceText1[256];
    char audienceText2[256];
    char audienceText3[256];
};

struct tagLiveWebinarShareInfo {
    uint32_t isInSharing;
    uint32_t userId;
    char name[256];
};

/// What one has to know before joining a conference that a scanned code names.
struct tagScanJoinConfResultParam {
    char serverUrl[256];
    char confId[16];
    char random[64];
};

// ---- Protection of what is shown and said ----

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

/// A word that the company does not want to be used.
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

/// The simulated world makes the value the assistant's state, and of 0 the state 1: it is there.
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
