#pragma once

#include <cstdint>

#include "oko_confctrl/breakout_records.h"
#include "oko_confctrl/participant_records.h"

// The state of the running conference as the conference server reports it, with its participants.

/// A language of interpretation or subtitles. Its interpreters speak in the room `roomId`.
struct tagCONFCTRL_S_LANGUAGE {
    char name[256];
    uint32_t language;
    char secondName[256];
    char roomId[64];
    uint32_t isWorking;
    uint32_t channel;
};
static_assert(sizeof(tagCONFCTRL_S_LANGUAGE) == 588);

/// CONFCTRL_E_EVT_CONFCTRL_NMX_DYNAMIC_LAN_CHANNEL: the languages into which an interpreter speaks now.
struct tagCONFCTRL_S_DYNAMIC_LANGUAGE_LIST {
    uint32_t count;
    tagCONFCTRL_S_LANGUAGE* languages;
};

/// A main speaker, whose words the subtitles show.
struct tagCONFCTRL_S_SPEAKER_ACCOUNT {
    char account[128];
    char realNameAccount[128];
};

/// CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND. Times are texts: a decimal number of milliseconds since 1970.
struct tagCONFCTRL_S_CONF_STATUS {
    uint32_t reserved1;
    uint32_t cloudRecordState;
    uint32_t recordType;
    uint32_t isLocked;
    uint32_t isShareLocked;
    uint32_t interruptSharePermission;
    uint32_t isAllMuted;
    char confId[16];
    char scheduserName[256];
    char confSubject[385];
    uint32_t mediaType;
    uint32_t updateType;  ///< 0: all participants, otherwise only those that changed
    uint32_t reserved2;
    char reservedText1[256];
    uint32_t remainingTime;
    char chairmanPwd[192];  ///< secret, like the next two
    char generalPwd[192];
    char audiencePwd[192];
    uint32_t isAllowUnmute;
    uint32_t isSupportAiRecord;
    char confText32b[32];
    char guestJoinUri[256];
    char audienceJoinUri[256];
    char startTime[32];
    char endTime[32];
    uint32_t reserved3;
    char confText24[24];
    uint32_t chatPermission;
    uint32_t confModeType;  ///< as QVOSDK::tagConfModeType
    uint32_t isSupportSubtitle;

    uint32_t subtitleSrcCount;
    uint32_t subtitleDstCount;
    tagCONFCTRL_S_LANGUAGE* subtitleSrcLanguages;
    tagCONFCTRL_S_LANGUAGE* subtitleDstLanguages;

    uint32_t isAllowAudienceJoin;
    uint32_t isPaused;
    uint32_t isSupportWatermark;
    uint32_t forceWatermark;
    uint32_t corpEnableWatermark;
    uint32_t waterMarkState;

    uint32_t isSimuInterpretOpened;
    uint32_t nmxIsSimuInterpretOpened;
    uint32_t isSupportSimuInterpret;
    uint32_t nmxIsSupportSimuInterpret;
    tagCONFCTRL_S_LANGUAGE* interpretChannels;
    uint32_t interpretChannelCount;

    char audienceVideoLayout[64];  ///< "galleryVideoLayout" or another name
    uint32_t cloudRecordOccurred;
    uint32_t isSupportCohost;
    uint32_t supportLocalRecord;
    uint32_t isLocalRecording;
    uint32_t audioRecordState;
    uint32_t recordAuxAddVideoPic;
    uint32_t clientRecordMode;
    uint32_t isSupportWaitingRoom;
    uint32_t isOpenWaitingRoom;
    uint32_t allowJoinUserType;
    uint32_t isSupportInviteShare;
    uint32_t forbiddenScreenShotsEnableType;
    uint32_t commercialStatus;
    uint32_t isInviteOpenMic;
    uint32_t enableForceCloseCamera;
    uint32_t enableAllowOpenCamera;
    uint32_t isAllowOpenCamera;
    uint32_t enableOriginVoice;
    uint32_t isAllowRename;
    uint32_t enableCancelShare;
    uint32_t isSupportInviteMic;
    uint32_t isSupportInviteCamera;
    uint32_t reserved4;
    char confUuid[129];
    uint32_t supportAnnotationPermission;
    uint32_t annotationPermission;
    uint32_t confLevelAnnotationPermission;
    uint32_t arAssistState;
    uint32_t vmrMaxDuration;
    uint32_t scheduleDuration;
    uint32_t cloudLiveState;
    char confText256[256];
    uint32_t breakoutConfStatus;
    uint32_t supportBreakoutConf;
    uint32_t isBreakoutSubConf;
    char confText16[16];
    uint32_t breakoutConfLimit;
    char hostText[256];
    char recordServerType[10];  ///< "VRQ" takes the older way of recording
    uint32_t reserved5;
    char confText2048[2048];
    uint32_t mediaStatus;
    uint32_t onlyOpenCameraShowState;
    char confText188[192];
    uint32_t immediatelyConfStartMode;
    uint32_t supportForbiddenMobileViewShare;
    uint32_t supportForbiddenScreenShots;
    uint32_t corpEnableForbidScreenShots;
    uint32_t forbiddenMobileViewShareState;
    uint32_t reserved6;
    uint32_t supportSummary;
    uint32_t defaultSummaryState;
    uint32_t summaryState;
    uint32_t isAutoMute;
    uint32_t isHardTerminalAutoMute;
    uint32_t isInviteMobileAutoMute;
    uint32_t simultaneousInterpretationType;
    uint32_t speakerSpeechRecognitionMode;  ///< 1: what the main speakers say is always recognised
    uint32_t supportMultiShare;
    uint32_t multiShareType;
    uint32_t supportGuestInviteAttendee;
    uint32_t supportWebinarGallery;
    uint32_t audienceSupportMaxSpeaker;
    uint32_t audienceSupportSubtitles;

    uint32_t participantCount;
    tagCONFCTRL_S_PARTICIPANT* participants;

    uint32_t intelligentVoiceAssistantState;
    uint32_t supportIntelligentVoiceAssistant;
    uint32_t corpEnableDataGuardAudio;
    uint32_t corpEnableDataGuardVideo;
    uint32_t enableDataGuardAudio;
    uint32_t enableDataGuardVideo;
    uint32_t liveType;
    uint32_t enableInviteMobileAutoMuteControl;
    uint32_t supportAudioSubscribeControl;
    uint32_t permissionType;  ///< `scope` says which participants have this permission
    uint32_t scope;
    uint32_t recordPictureLayoutAbilities;  ///< bits 0 to 3
    uint32_t recordShareVideo;
    char liveAddrTypes[32];  ///< separated by commas

    uint32_t showAudienceMode;
    uint32_t audienceCountReal;
    uint32_t audienceCountMultiple;
    uint32_t audienceListLimit;
    uint32_t speakerAccountCount;
    tagCONFCTRL_S_SPEAKER_ACCOUNT* speakerAccounts;
    uint32_t enableQosBroadcast;
    uint32_t showAudioMembersAsVideo;
    /// The server is about to change who is muted; the client must not interfere.
    uint32_t muteReconcileHold;
    uint32_t historyValue;  ///< stored with the conference in the local history
};
