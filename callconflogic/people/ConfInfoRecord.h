#pragma once

#include <cstdint>
#include <cstring>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/status_records.h"
#include "qvo/capi/member_records.h"
#include "qvo/sdk/attendee.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/subtitle.h"
#include "qvo/sdk/waiting_room.h"
#include "util/MediaRecords.h"
#include "util/Secret.h"

// What the library knows of one conference. Logic thread only. Fields have the same names as in the records
// that they are copied from and to, for COPY_FIELDS.

/// The conference's passwords, one for each role. The destructor wipes them.
struct ConfPasswords {
    ConfPasswords() = default;
    ConfPasswords(const ConfPasswords&) = default;
    ConfPasswords& operator=(const ConfPasswords&) = default;
    ~ConfPasswords() { explicit_bzero(static_cast<void*>(this), sizeof *this); }

    /// The password for joining with this role. Without a password for hosts, hosts use the general one.
    const char* ForRole(int32_t role) const {
        if (role == QVOSDK::CONF_ROLE_CHAIRMAN && *chairmanPwd) return chairmanPwd;
        return role == QVOSDK::CONF_ROLE_AUDIENCE ? audiencePwd : generalPwd;
    }

    char chairmanPwd[192] = {};
    char generalPwd[192] = {};
    char audiencePwd[192] = {};
};

/// The state of the conference as the conference server last reported it, and what follows from it. Times are
/// texts: a decimal number of milliseconds since 1970.
struct ConfStatus : ConfPasswords {
    // ---- What it is ----
    char confId[16] = {};
    char vmrConfId[16] = {};
    char confUuid[129] = {};
    char confSubject[385] = {};
    char scheduserName[256] = {};
    uint32_t mediaType = 2;  ///< see PublicUtil::IsVideoMediaType
    uint32_t confModeType = 0;
    uint32_t confStateType = 0;
    char startTime[32] = {};
    char endTime[32] = {};
    char serverTime[32] = {};
    uint32_t remainingTime = 0;
    uint32_t scheduleDuration = 0;
    uint32_t vmrMaxDuration = 0;
    char chairJoinUri[256] = {};
    char guestJoinUri[256] = {};
    char audienceJoinUri[256] = {};
    uint32_t isP2PConf = 0;
    uint32_t isCtd = 0;
    uint32_t isPaused = 0;
    uint32_t isHighResolution = 0;
    uint32_t immediatelyConfStartMode = 0;
    uint32_t mediaStatus = 0;
    uint32_t enableQosBroadcast = 0;
    /// The server is changing who is muted. Until it has finished, the library does not correct differences
    /// between the microphone and the lists.
    uint32_t muteReconcileHold = 0;

    // ---- The user and the participants ----
    int32_t confRole = 0;  ///< the user's: 0 attendee, 1 host, 2 audience
    uint32_t isServiceSelfMute = 0;
    uint32_t hasHost = 0;
    uint32_t confHost = 0;  ///< userId of the host
    uint32_t videoMemberCount = 0;
    uint32_t audioMemberCount = 0;
    uint32_t offlineMemberCount = 0;
    uint32_t audienceSize = 0;
    uint32_t waitingSize = 0;
    uint32_t handsupCount = 0;
    uint32_t memberHandsupCount = 0;
    uint32_t audienceHandsupCount = 0;
    char handupName[256] = {};
    uint32_t handupUserId = 0;
    uint32_t showAudioMembersAsVideo = 0;

    // ---- What is allowed ----
    uint32_t isLocked = 0;
    uint32_t isAllMuted = 0;
    uint32_t isAllowUnmute = 0;
    uint32_t isAllowRename = 1;
    uint32_t isAllowOpenCamera = 0;
    uint32_t enableAllowOpenCamera = 0;
    uint32_t enableForceCloseCamera = 0;
    uint32_t forbiddenOpenCamera = 0;
    uint32_t enableOriginVoice = 0;
    uint32_t chatPermission = 0;
    uint32_t imType = 0;
    uint32_t allowJoinUserType = 0;
    uint32_t isAllowAudienceJoin = 0;
    uint32_t isInviteOpenMic = 0;  ///< the user is asked before the host opens the microphone
    uint32_t isSupportInviteMic = 0;
    uint32_t isSupportInviteCamera = 0;
    uint32_t isSupportCohost = 0;
    uint32_t isSupportWaitingRoom = 0;
    uint32_t isOpenWaitingRoom = 0;
    uint32_t isAutoMute = 0;
    uint32_t isHardTerminalAutoMute = 0;
    uint32_t isInviteMobileAutoMute = 0;
    uint32_t enableInviteMobileAutoMuteControl = 0;
    uint32_t supportGuestInviteAttendee = 0;
    uint32_t isSupportSecondaryDialing = 0;
    uint32_t permissionType = 0;  ///< `scope` tells who has the permission
    uint32_t scope = 0;

    // ---- Views and sharing ----
    uint32_t participantLockView = 0;
    uint32_t audienceVideoLayout = 0;
    uint32_t onlyOpenCameraShowState = 0;
    uint32_t supportWebinarGallery = 0;
    uint32_t audienceSupportMaxSpeaker = 0;
    uint32_t audienceSupportSubtitles = 0;
    uint32_t isShareLocked = 0;
    uint32_t shareState = 0;
    uint32_t interruptSharePermission = 0;
    uint32_t isSupportInviteShare = 0;
    uint32_t enableCancelShare = 0;
    uint32_t supportMultiShare = 0;
    uint32_t multiShareType = 0;
    int32_t viewShareState = -1;
    uint32_t supportAnnotationPermission = 0;
    uint32_t annotationPermission = 0;
    uint32_t confLevelAnnotationPermission = 0;
    uint32_t arAssistState = 0;

    // ---- Recording and live streaming ----
    uint32_t cloudRecordState = 0;
    uint32_t cloudRecordOccurred = 0;
    uint32_t recordType = 0;  ///< as ConfInfoState::recordType
    char recordServerType[10] = {};
    uint32_t recordPictureLayoutAbilities = 0;  ///< bits 0 to 3
    uint32_t recordShareVideo = 0;
    uint32_t recordAuxAddVideoPic = 0;
    uint32_t supportLocalRecord = 0;
    uint32_t isLocalRecording = 0;
    uint32_t clientRecordMode = 0;
    uint32_t audioRecordState = 0;
    uint32_t supportAudioSubscribeControl = 0;
    uint32_t isSupportAiRecord = 0;
    uint32_t cloudLiveState = 0;
    uint32_t liveType = 0;
    char liveAddrTypes[32] = {};  ///< separated by commas

    // ---- Languages ----
    uint32_t isSupportSubtitle = 0;
    QVOSDK::tagConfSubtitleLanguageInfoList subtitleSrcLanguages = {};
    QVOSDK::tagConfSubtitleLanguageInfoList subtitleDstLanguages = {};
    QVOSDK::tagSimuInterpretInfo interpretChannels = {};
    uint32_t isSimuInterpretOpened = 0;  ///< for MCU conferences; `nmxIs…` is for the NMX engine
    uint32_t nmxIsSimuInterpretOpened = 0;
    uint32_t isSupportSimuInterpret = 0;
    uint32_t nmxIsSupportSimuInterpret = 0;
    uint32_t simultaneousInterpretationType = 0;
    uint32_t speakerSpeechRecognitionMode = 0;  ///< 1: what the main speakers say is always recognised

    // ---- Protection ----
    uint32_t isSupportWatermark = 0;
    uint32_t forceWatermark = 0;
    uint32_t corpEnableWatermark = 0;
    uint32_t waterMarkState = 0;
    uint32_t supportForbiddenScreenShots = 0;
    uint32_t corpEnableForbidScreenShots = 0;
    uint32_t forbiddenScreenShotsEnableType = 0;
    uint32_t supportForbiddenMobileViewShare = 0;
    int32_t forbiddenMobileViewShareState = -1;
    uint32_t enableDataGuardAudio = 0;
    uint32_t enableDataGuardVideo = 0;
    uint32_t corpEnableDataGuardAudio = 0;
    uint32_t corpEnableDataGuardVideo = 0;

    // ---- Breakout conferences, assistant, summary ----
    uint32_t breakoutConfStatus = 0;
    uint32_t supportBreakoutConf = 0;
    uint32_t isBreakoutSubConf = 0;
    uint32_t breakoutConfLimit = 0;
    uint32_t intelligentVoiceAssistantState = 0;
    uint32_t supportIntelligentVoiceAssistant = 0;
    uint32_t questionAnswerMode = QVOSDK::QUESTION_ANSWER_MODE_DEFAULT;
    uint32_t intelligentAssistantState = QVOSDK::INTELLIGENT_ASSISTANT_NONE;
    uint32_t supportSummary = 0;
    uint32_t defaultSummaryState = 0;
    uint32_t summaryState = 0;
    uint32_t autoPublishSummary = 0;

    // ---- Passed on unchanged ----
    char confText16[16] = {};
    char confText24[24] = {};
    char confText32[32] = {};
    char confText32b[32] = {};
    char confText188[192] = {};
    char confText256[256] = {};
    char confText2048[2048] = {};
    char hostText[256] = {};
    char reservedText1[256] = {};
    uint32_t reserved1 = 0;
    uint32_t reserved2 = 0;
    uint32_t reserved3 = 0;
    uint32_t reserved4 = 0;
    uint32_t reserved5 = 0;
    uint32_t reserved6 = 0;
};

/// The user as a member of the conference.
struct SelfInfo : tagQvoMemberInfo {
    SelfInfo() : tagQvoMemberInfo{} {}

    uint32_t speakable = 0;  ///< the user is in the audience, and may speak
};

/// A participant in the composed picture, as the servers report it.
struct PictureUser {
    int32_t clientDeviceType = 0;
    uint32_t userStatus = 0;
    std::string number;
};

constexpr uint32_t kJoinWithClosedMic = 1;  ///< a value of `joinMicMode`

/// Whether the user has moved from the main conference to a breakout conference, or back.
inline bool HasMoved(QVOSDK::tagJoinStatusType joinStatus) {
    return joinStatus == QVOSDK::JOIN_STATUS_BREAKOUT || joinStatus == QVOSDK::JOIN_STATUS_BACK_IN_MAIN;
}

/// Values that are reset when the user has left the conference.
struct ConfInfoState {
    uint32_t callId = 0;      ///< of the media room; 0 when none
    uint32_t confHandle = 0;  ///< of conference control; 0 when none
    QVOSDK::tagConfServerType m_confServerType = QVOSDK::CONF_SERVER_MCU;
    uint32_t mediaServerType = 0;  ///< the same as the server reports it
    uint32_t m_isSvc = 1;
    uint32_t m_isWebinar = 0;

    ConfStatus confStatus;
    SelfInfo m_selfInfo;
    tagQvoWaitingRoomInfo waitingRoomInfo = {};
    uint32_t m_isEnterWaitingRoom = 0;  ///< the user is in the waiting room

    // ---- How the user came in ----
    QVOSDK::tagJoinStatusType joinStatus = QVOSDK::JOIN_STATUS_NONE;
    uint32_t hasVideo = 0;
    uint32_t allowAudience = 0;
    uint32_t joinMicMode = 2;  ///< 0 as it was, 1 closed, 2 not said
    uint32_t m_defaultViewSharePolicy = 0;
    uint32_t isLiveWebinarAudience = 0;
    uint32_t m_isUseConfctrlTempToken = 0;
    uint32_t m_islocalConf = 0;
    uint32_t isChipEncrypt = 0;   ///< sound is encrypted from end to end
    uint64_t joinResultTime = 0;  ///< that of VESK_GetSysRunTimeEx
    uint64_t joinRunTime = 0;  ///< milliseconds the computer had been running when the server told its time

    // ---- The media room ----
    uint32_t m_isRoomJoined = 0;
    int64_t m_joinRoomTime = 0;  ///< seconds since 1970
    uint32_t rtcRole = 2;        ///< the user's in the room: 0 joiner, 2 receives only
    uint32_t m_mediaSrvUdpPort = 0;
    uint32_t m_mediaSrvTcpPort = 0;
    uint32_t m_mediaEipPort = 0;
    uint32_t m_mediaEipTcpPort = 0;
    uint32_t m_mediaAdnPort = 0;
    uint32_t m_mediaAdnTcpPort = 0;
    uint32_t m_remoteIsSupportIce = 0;
    tagQvoMrcNegoInfo m_mrcNegoInfo = {};
    uint32_t m_cloudVrbkType = sorvik::nmx::SRTC_CLOUD_VIRTUAL_BACKGROUND_OFF;
    tagQvoMediaCapControlResult m_mediaCapControlResult = {};
    uint32_t m_isSupportCloudAINR = 0;
    uint32_t m_isSupportCloudPNR = 0;
    uint32_t m_maxBitrate = 0;
    uint32_t linkUnestablish = 0;
    std::set<uint32_t> arrivedStreams;  ///< participants whose video is watched and arrives, by userId

    // ---- Recording and live streaming ----
    uint32_t m_isRecord = 0;  ///< the conference is recorded in the cloud
    uint32_t m_haveRecord = 0;
    uint32_t recordType = 0;  ///< what the conference may do: 1 record, 2 both, 3 stream live
    uint32_t isRecordType = 0;
    uint32_t isLiveType = 0;
    uint32_t recordStatus = 0;
    uint32_t liveStatus = 0;
    uint32_t isCreator = 0;

    // ---- Subtitles ----
    uint32_t isSubtitleOpen = 0;  ///< open, or the user has asked for them
    uint32_t hasSubtitles = 0;    ///< as the servers have answered last
    uint32_t subtitleSrcLang = 0;
    uint32_t subtitleDstLang = 0;

    int32_t joinedRole = 0;  ///< the role with which the user has joined

    // ---- What has been done already ----
    uint32_t confInfoNotified = 0;   ///< the conference's information went to the application
    uint32_t m_hasRecvPartInfo = 0;  ///< an attendee list was processed
    bool hasWholeAttendeeList = false;
    uint32_t isSelfFirstJoinConf = 1;  ///< until the first report about the user
    uint32_t muteSelfCheckPending = 0;
    uint32_t m_lastNmxMuteState = 0;
    /// Whether the microphone was muted when the servers were last told.
    uint32_t reportedMute = 0;
    /// The run time at which the microphone was last closed or opened on this computer. 0 if a host has muted
    /// all participants since.
    uint64_t selfMutedAt = 0;
    uint32_t deviceSizeChangeReported = 0;
    uint32_t lastLevitateMode = 0;  ///< of the application's floating window
    uint32_t m_confMngNotOk = 0;    ///< the management server does not answer

    /// The composed picture that all participants see.
    std::optional<tagQvoCustomMultiPicInfo> broadcastPicture;
};

/// All that a conference object knows of its conference. Other code reads it through
/// IConference::GetConfDetail, and keeps no pointer to it.
struct ConfInfoRecord : ConfInfoState {
    /// Called after the conference was left. Resets the values of the base class, and keeps the members
    /// below.
    void Reset() { static_cast<ConfInfoState&>(*this) = ConfInfoState(); }
    /// Also true before the servers have reported the state of the conference.
    bool IsBreakoutSubConf() const {
        return confStatus.isBreakoutSubConf || joinStatus == QVOSDK::JOIN_STATUS_BREAKOUT;
    }

    std::string joinText;         ///< the access number with which the user joined
    SecretText m_confSecretText;  ///< the password with which the user joined
    std::string vmrConfId;        ///< the virtual meeting room that the user joined by
    std::string corpId;

    std::string m_mediaSrvAddr;
    std::string m_mediaSrvDomain;
    std::string m_mediaEipAddr;
    std::string m_mrcIp;  ///< the media relay; when known, it decides which border address is taken

    uint32_t m_isSupport90P = 0;
    std::string subtitleSpeakerPid;
    std::vector<tagCONFCTRL_S_SPEAKER_ACCOUNT> speakerAccounts;
    PictureUser picUser[kMaxMultiPictures];  ///< by the picture's place
};
