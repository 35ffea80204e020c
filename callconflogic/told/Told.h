#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "msgcenter/LogicTimer.h"
#include "people/ConfInfoRecord.h"
#include "qvo/capi/data_records.h"
#include "qvo/sdk/quality_records.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConfNotifyRegulator.h"
#include "told/ToldParticipants.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/Log.h"

// What the application has been told. CallbackToQvosdkHelper compares new values with it, and answers
// questions from it. Only the sources of this folder include this. Logic thread only, except the atomics.

namespace qvoconflogic {

// Report the lists of participants if they have changed, and return whether they have. Each is called through
// its ConfNotifyRegulator, or if the report must not wait.
/// Both lists, of the attendees and of those with video. With `isAll` they are reported in any case.
bool TellAttendeeLists(bool isAll = false);
bool TellAudienceList();
bool TellChangedAudience();  ///< the list alone, without the windows that follow it
bool TellWaitingList();
// The same, also in numbered notifications.
bool NotifyAudience();
bool NotifyWaitingList();
/// Called before a report that names a participant. If the application would only hear of that participant
/// when a pause has ended, the list is reported now.
void TellListWith(uint32_t userId);

/// What belongs to the meeting. Reset by ClearConfCache.
struct ToldMeeting {
    QVOSDK::tagLiveWebinarInfo liveWebinar = {};
    ConfInfoRecord detail;  ///< as last reported
    QVOSDK::tagMeetingInfo meetingInfo = {};
    QVOSDK::tagAudienceWaitingInfo audienceWaiting = {};
    QVOSDK::tagGuestWaitingBeforeConfInfo guestWaiting = {};
    uint32_t isSettingLanguageChannel = 0;  ///< the application waits for the result
    SharedItems<QVOSDK::tagSensitiveWordInfo> sensitiveWords;
    tagQvoWaitingRoomInfo waitingRoom = {};
    uint32_t audienceListLimit = 0;
    QVOSDK::tagConfRole selfConfRole{};
    bool isChipEncryptChecked = false;
    uint32_t audioDeviceErrors[2] = {};  ///< microphone and speaker, as last reported
};

/// What belongs to one stay in a conference. Reset by ClearVideoViewInfo.
struct ToldStay {
    // ---- Participants ----
    ToldParticipants<tagQvoMemberInfo> attendees;
    ToldParticipants<tagQvoMemberInfo> videoAttendees;
    ToldParticipants<tagQvoAudienceInfo> audience;
    ToldParticipants<tagQvoWaitingInfo> waitingList;
    // Whether these lists have changed since they were last reported.
    bool isAttendeeListToTell = false;
    bool isVideoListToTell = false;
    bool isAudienceToTell = false;
    bool isWaitingListToTell = false;
    // As last sent in numbered notifications.
    std::shared_ptr<std::vector<tagQvoAudienceInfo>> notifiedAudience;
    std::shared_ptr<std::vector<tagQvoWaitingInfo>> notifiedWaitingList;
    SharedItems<QVOSDK::tagConfSpeaker> speakers;
    SharedItems<QVOSDK::tagWaitingRoomManagerInfo> waitingRoomManagers;
    QVOSDK::tagAttendeeSizeInfo attendeeSize = {};
    QVOSDK::tagShowAudienceSizeInfo audienceSizes = {};
    QVOSDK::tagAttendeeInfo arAssistAttendee = {};
    uint32_t maxSpeakerUserId = 0;
    bool isAudienceCounted = false;

    // ---- The user ----
    QVOSDK::tagSelfConstantInfo selfConstant = {};
    QVOSDK::tagConfRole followedRole{};  ///< `selfConfRole` as last passed to the Follower
    QVOSDK::tagInterpreterInfo selfInterpreter = {};
    uint32_t selfHasCloudRecordPermission = 0;
    uint32_t selfHasCloudLivePermission = 0;
    QVOSDK::tagInviteOpenCameraInfo cameraInvitation = {};

    // ---- The conference ----
    bool isConnected = false;
    bool isAudioRecordStateTold = false;
    /// The time that the servers have after the first attendee list to report which states go on. Then the
    /// rest of KnownBefore is reported as ended.
    std::unique_ptr<LogicTimer> comparison;
    QVOSDK::tagConfModeType confModeType{};
    QVOSDK::tagRollCallInfo rollCall = {};
    QVOSDK::tagBroadcastInfo broadcast = {};
    QVOSDK::tagBroadcastAuxPicInfo broadcastAuxPic = {};
    QVOSDK::CustomMultiPicInfo customMultiPic = {};  ///< without its list
    std::vector<QVOSDK::tagCustomMultiPicItemInfo> customMultiPicItems;
    bool needUpdateCustomMultiPic = false;
    QVOSDK::tagWaitingRoomDynamicInfo waitingRoomDynamic = {};
    QVOSDK::tagLiveWebinarShareInfo liveWebinarShare = {};
    uint32_t confCtrlState = 0;
    uint32_t supportSecondaryDialing = 0;
    uint32_t virtualHumanDriveState = 0;
    uint32_t breakoutImType = 1;

    // ---- Sharing ----
    SharedItems<QVOSDK::tagScreenShareInfo> auxShares;
    QVOSDK::tagScreenShareInfo dataShare = {};
    QVOSDK::tagWhiteBoardInfo whiteBoard = {};
    std::optional<tagQvoDataConfJoinResult> shareConf;  ///< once shares can be seen
    std::optional<QVOSDK::tagScreenShareInfo> ownShare;
    std::optional<QVOSDK::tagWhiteBoardInfo> ownWhiteBoard;
    std::set<std::string> pendingSoundSharers;  ///< by the media engine's id
    std::set<uint32_t> soundSharers;            ///< participants whose shared sound was reported, by userId
    uint64_t lastRequestAnnotation = 0;  ///< running time in milliseconds; 0: the next request is reported

    // ---- Video windows ----
    SvcVideoViewInfo majorView;
    SvcVideoViewInfo localView;
    std::map<uint32_t, SvcVideoViewInfo> normalViews;  ///< by userId
    /// The small windows as the application wants them, also for participants whom no list contains yet.
    std::map<uint32_t, SvcVideoViewInfo> watchedViews;
    uint32_t majorVideoUserId = 0;
    uint32_t specifiedAttendee = 0;  ///< the participant whom the application has chosen for the large window
    uint32_t toldMajorUserId = 0;    ///< the participant in the large window, as last reported
    bool isSuperResolutionOn = false;

    // ---- Devices ----
    QVOSDK::tagCameraState cameraState{};
    bool isCameraStateTold = false;
    int32_t micState = 0;
    uint32_t localNetQuality = 0;
    /// empty until the first report
    std::optional<std::vector<QVOSDK::tagVideoResolutionItem>> videoResolutions;
    uint64_t lastOwnEcho = 0;  ///< running times in milliseconds; 0: none yet
    uint64_t lastOtherEcho = 0;
    uint32_t lastEchoUserId = 0;
};

/// What the application knew of an earlier conference or connection, until the state of the next one is
/// known. So it can also be told what has ended in between: during a break, on the way to another conference,
/// or between two conferences.
struct KnownBefore {
    struct User {
        SelfInfo info;
        QVOSDK::tagInterpreterInfo interpreter = {};
        uint32_t hasCloudRecordPermission = 0;
        uint32_t hasCloudLivePermission = 0;
        SvcVideoViewInfo window;  ///< of the user's own video
    };
    /// What was shown to all participants.
    struct Views {
        uint32_t confModeType = 0;
        bool isRollCalling = false;
        bool isBroadcasting = false;
        bool isBroadcastingAuxPic = false;
        bool hasCustomMultiPic = false;
        bool hasServerMultiPic = false;
    };
    std::optional<ConfStatus> status;
    std::optional<User> user;
    Views views;
    QVOSDK::tagConfRole role{};  ///< the user's role in the last meeting
    QVOSDK::tagJoinStatusType joinStatus = QVOSDK::JOIN_STATUS_IN_CONF;
    bool hasCloudBackground = false;
    bool hasMultiShare = false;  ///< several participants may share at a time
    bool hasSecondaryDialing = false;
    bool isLiveWebinarAudience = false;
    bool hasLiveWebinarShare = false;
    bool hasAttendees = false;
    bool hasVideoAttendees = false;
    bool hasMajorVideoUser = false;
    bool hasSpeakers = false;
    bool hasAudience = false;
    bool hasWaiting = false;
    bool hasSensitiveWords = false;
    bool hasBreakoutPlan = false;
    bool hasAudienceSizes = false;
    uint32_t audienceListLimit = 0;
    /// No callback object was registered when the user joined.
    bool isJoinMissed = false;
    /// The conference's state was reported while no callback object was registered for it.
    bool isStateMissed = false;
};

/// Returns and clears the mark that the application knew of this in the earlier conference. The mark stays
/// while no callback object is registered for the conference's state, because the next object has to be told
/// of the end.
bool TakeMark(bool& wasHeard);
/// True once, for something that the application knew of and that is not there now.
inline bool HasEnded(bool& wasHeard, bool isThere) {
    return TakeMark(wasHeard) && !isThere;
}

/// What the library and the application still ask about a meeting after its end.
struct MeetingIdentity {
    char confId[16] = {};
    QVOSDK::tagConfServerType confServerType = QVOSDK::CONF_SERVER_MCU;
    uint32_t isP2PConf = 0;
};

/// Values that are kept as long as the process runs.
struct ToldAlways {
    KnownBefore heard;
    MeetingIdentity lastMeeting;  ///< the last one that had an id
    std::string confId;           ///< of the current or last conference
    std::shared_ptr<const std::vector<QVOSDK::tagConfListItem>> confList =
        std::make_shared<const std::vector<QVOSDK::tagConfListItem>>();
    QVOSDK::tagConfPermissionMode permissionMode = {};
    QVOSDK::tagServerMultiPicInfo serverMultiPic = {};
    SvcVideoViewInfo serverMultiPicView;
    SvcVideoViewInfo maxSpeakerView;
    std::map<uint32_t, uint32_t> netQualityLevels;  ///< by userId
    /// The user's own, as last told. Only counts while RejoinState::isNetworkPoor is true.
    QVOSDK::tagPoorNetWorkQualityInfo ownNetwork = {};
    bool isSharerToAnnounce = false;
    bool isVoteOpen = false;            ///< also while the user is in a breakout conference
    bool isArAssistOn = false;          ///< as last reported, like the next two
    uint32_t toldRecordPermission = 0;  ///< the permission for local recordings
    uint32_t toldForbidden = 0;
    bool isRinging = false;  ///< the callee still rings, in a call between two participants

    uint32_t commercialStatus = QVOSDK::COMMERCIAL_STATUS_DEFAULT;
    uint32_t enableRequestAnnotation = 0;  ///< reported once after the login, like the next one
    uint32_t enableAnnotatorDynamicBackground = 0;
    uint32_t pairState = 0;
    /// detail.m_confServerType, for any thread.
    std::atomic<QVOSDK::tagConfServerType> confServerType{QVOSDK::CONF_SERVER_MCU};
    uint32_t superResolutionSwitch = 0;
    uint32_t superResolutionEnabled = 0;  ///< as the application has set it for the engine, with its mode
    uint32_t superResolutionMode = 0;
    uint64_t echoInterval = 60000;  ///< in which each source of an echo is told once, in milliseconds
    bool isCollaborating = false;   ///< shares run over the media engine
    // Each of these lists is reported as a whole, which takes long if there are thousands of participants.
    ConfNotifyRegulator attendeeReports{"OnAttendeeListChanged", [] { return TellAttendeeLists(); }};
    ConfNotifyRegulator audienceReports{"OnAudienceListChanged", &NotifyAudience};
    ConfNotifyRegulator waitingListReports{"OnWaitingListChanged", &NotifyWaitingList};
    uint32_t micInputLevel = 0;  ///< as last told, like the next one
    uint32_t spkOutputLevel = 0;
    std::atomic<uint32_t> algoAbility{QVOSDK::ALGO_ABILITY_UNKNOWN};
};

struct Told : ToldMeeting, ToldStay, ToldAlways {
    ConfStatus& Status() { return detail.confStatus; }
    SelfInfo& Self() { return detail.m_selfInfo; }
    /// Keeps a value that is reported on its own. In `heard` it changes as well, so that the next comparison
    /// does not report it again.
    template <class Value>
    void KeepReported(Value ConfStatus::*field, const Value& value) {
        Status().*field = value;
        if (heard.status) (*heard.status).*field = value;
    }

    bool IsMcu() const { return detail.m_confServerType == QVOSDK::CONF_SERVER_MCU; }
    bool IsNmx() const { return detail.m_confServerType == QVOSDK::CONF_SERVER_NMX; }
    bool IsRtc() const { return detail.m_confServerType == QVOSDK::CONF_SERVER_RTC; }
};

Told& GetTold();

/// Copies what the application knows to KnownBefore. Called before it is reset, and while the application has
/// no callback objects.
void KeepWhatWasKnown();
/// Notes a missed report if no callback object is registered for the conference's state. Called with reports
/// that no later list of participants repeats.
void NoteIfMissed();
/// Whether the application has registered its callback object after missing reports. Then TellWhatWasMissed
/// will soon report everything.
bool IsStateToTell();
/// Report what differs from what the application knew when it removed its callback object.
void TellMissedState(const ConfInfoRecord& record);
void TellMissedSelf(const ConfInfoRecord& record);

// ---- Used by several sources. "Tell" reports a value that has been kept already ----

/// The user's role, with a value of its own for co-hosts.
QVOSDK::tagConfRole EffectiveRole(const SelfInfo& self);
/// Keeps and reports the role if it differs from told.selfConfRole. Returns whether it does.
bool KeepSelfRole(QVOSDK::tagConfRole role);
/// Keeps and reports the status if the application knows another one.
void KeepJoinStatus(QVOSDK::tagJoinStatusType status);
/// For a user in the waiting room, whose application may still show the conference: reports the end of
/// everything that it was told of. With `isAll`, this is reported even if the application was not told of it.
void TellEndOfEarlierConf(bool isAll);
MeetingIdentity CurrentOrLastMeeting();
void TellMeetingInfo();
/// The same, after taking over what the record says of the meeting. The user's role is reported separately.
void TellMeetingInfo(const ConfInfoRecord& record);
QVOSDK::tagNameInfo OwnNames();
void TellCustomMultiPic();
/// Reports that there is no composed picture any more.
void ResetCustomMultiPic();
void TellSuperResolution(uint32_t streamType);

/// Reports the finished P2PConfRecord, if there is one.
void TellP2PRecord(tagSDKERR result, const char* message);

// Answers to the application that need more than one field
QVOSDK::tagNameInfo LocalVideoNames();
/// The user's own window, or without one what is known of the user.
SvcVideoViewInfo LocalVideo();
QVOSDK::tagBreakoutConfBasicSetting BreakoutSetting();
QVOSDK::tagBasicConfInfoInBreakoutConf BreakoutMainConf();
QVOSDK::tagBreakoutConfAttendeeInfo SelfInBreakout();

/// Publishes the values for the getters that any thread may call. Call it after such a value has changed.
void PublishValues();

/// Publishes the video windows for the local recorder. Call it after a change of them.
void PublishViews();
/// Compares all windows with the lists of participants. Called after each change of a list, because a window
/// may show a participant with or without video, in the audience or not.
void UpdateViews();
void FollowOwnCamera();  ///< updates the user's own window
/// Whether the participant is in the conference or in its audience.
bool IsListedInConf(uint32_t userId);
void ClearMajorView();
void EmptyMajorView();  ///< keeps the window for the next participant
/// Empties the large window if its participant has left. If the application had chosen that participant, it
/// is told.
void LeaveMajorViewIfGone();
void TellMajorVideoUser(uint32_t userId);

/// Reports to the window with the user's own video, once the user has a userId.
template <class... Params, class... Args>
void TellOwnView(void (QVOSDK::IQvoVideoInfoNotifyCallback::*method)(uint32_t, Params...),
                 const Args&... values) {
    const uint32_t userId = GetTold().selfConstant.userId;
    if (userId != 0) TellView(VideoView::Local, method, userId, values...);
}

}  // namespace qvoconflogic
