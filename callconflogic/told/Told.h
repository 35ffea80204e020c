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
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConfNotifyRegulator.h"
#include "told/ToldPeople.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/Log.h"

// The picture of the conference that the application has: what CallbackToQvosdkHelper compares with, keeps
// and answers from. Only its sources include this. Logic thread only, but for atomics.

namespace qvoconflogic {

/// What belongs to the meeting: starts anew with ClearConfCache.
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
};

/// What belongs to one stay in a conference: starts anew with ClearVideoViewInfo.
struct ToldStay {
    // ---- People ----
    ToldPeople<tagQvoMemberInfo> attendees;
    ToldPeople<tagQvoMemberInfo> videoAttendees;
    ToldPeople<tagQvoAudienceInfo> audience;
    ToldPeople<tagQvoWaitingInfo> waitingList;
    SharedItems<QVOSDK::tagConfSpeaker> speakers;
    SharedItems<QVOSDK::tagWaitingRoomManagerInfo> waitingRoomManagers;
    QVOSDK::tagAttendeeSizeInfo attendeeSize = {};
    QVOSDK::tagShowAudienceSizeInfo audienceSizes = {};
    QVOSDK::tagAttendeeInfo arAssistAttendee = {};
    uint32_t maxSpeakerUserId = 0;
    bool isAudienceCounted = false;

    // ---- The user ----
    QVOSDK::tagSelfConstantInfo selfConstant = {};
    QVOSDK::tagConfRole followedRole{};  ///< what the rest of the library knows of selfConfRole
    QVOSDK::tagInterpreterInfo selfInterpreter = {};
    uint32_t selfHasCloudRecordPermission = 0;
    uint32_t selfHasCloudLivePermission = 0;
    QVOSDK::tagInviteOpenCameraInfo cameraInvitation = {};

    // ---- The conference ----
    bool isConnected = false;
    bool isAudioRecordStateTold = false;
    /// With HeardBefore, while the servers still tell how things are.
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
    std::set<std::string> pendingSoundSharers;  ///< by the media engine's id
    std::set<uint32_t> soundSharers;            ///< whose shared sound the application knows of, by userId
    uint64_t lastRequestAnnotation = 0;         ///< running time in milliseconds; 0: the next one is told

    // ---- Video windows ----
    SvcVideoViewInfo majorView;
    SvcVideoViewInfo localView;
    std::map<uint32_t, SvcVideoViewInfo> normalViews;  ///< by userId
    uint32_t majorVideoUserId = 0;
    uint32_t specifiedAttendee = 0;  ///< whom the application has chosen for the large window
    uint32_t toldMajorUserId = 0;    ///< the last one that the application heard of
    bool isSuperResolutionOn = false;

    // ---- Devices ----
    QVOSDK::tagCameraState cameraState{};
    bool isCameraStateTold = false;
    int32_t micState = 0;
    uint32_t localNetQuality = 0;
    std::optional<std::vector<QVOSDK::tagVideoResolutionItem>> videoResolutions;  ///< none told yet
    uint32_t audioDeviceErrors[2] = {};  ///< microphone and speaker, as last reported
    uint64_t lastOwnEcho = 0;            ///< running times in milliseconds; 0: none yet
    uint64_t lastOtherEcho = 0;
    uint32_t lastEchoUserId = 0;
};

/// What the application heard in a conference that is over, until the next one has said how things are now.
/// So it is also told of what has ended meanwhile: in a break, on the way to another conference or between
/// two.
struct HeardBefore {
    struct User {
        SelfInfo info;
        QVOSDK::tagInterpreterInfo interpreter = {};
        uint32_t hasCloudRecordPermission = 0;
        uint32_t hasCloudLivePermission = 0;
        SvcVideoViewInfo window;  ///< his own
    };
    /// What everybody saw.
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
    QVOSDK::tagConfRole role{};  ///< in a meeting that is over
    QVOSDK::tagJoinStatusType joinStatus = QVOSDK::JOIN_STATUS_IN_CONF;
    bool hasCloudBackground = false;
    bool hasMultiShare = false;  ///< more than one may share at a time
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
    bool hasGroupPlan = false;
    bool hasAudienceSizes = false;
    uint32_t audienceListLimit = 0;
    bool isJoinMissed = false;  ///< nobody has listened when the user came in
    /// How the conference is: nobody had an object for it, or the C function alone was there.
    bool isStateMissed = false;
};

/// Whether the application saw this then. The mark stays while there is no callback object for the
/// conference's state: the next object has to hear of the end.
bool TakeMark(bool& wasHeard);
/// True once, for what the application saw then and does not see now.
inline bool HasEnded(bool& wasHeard, bool isThere) {
    return TakeMark(wasHeard) && !isThere;
}

/// What is still asked about a meeting when it is over.
struct MeetingIdentity {
    char confId[16] = {};
    QVOSDK::tagConfServerType confServerType = QVOSDK::CONF_SERVER_MCU;
    uint32_t isP2PConf = 0;
};

/// What lives as long as the process.
struct ToldAlways {
    HeardBefore heard;
    MeetingIdentity lastMeeting;  ///< the last one that had an id
    std::string confId;           ///< of the current or last conference
    std::shared_ptr<const std::vector<QVOSDK::tagConfListItem>> confList =
        std::make_shared<const std::vector<QVOSDK::tagConfListItem>>();
    QVOSDK::tagConfPermissionMode permissionMode = {};
    QVOSDK::tagServerMultiPicInfo serverMultiPic = {};
    SvcVideoViewInfo serverMultiPicView;
    SvcVideoViewInfo maxSpeakerView;
    std::map<uint32_t, uint32_t> netQualityLevels;  ///< by userId
    bool isSharerToAnnounce = false;
    bool isAttendeeListToTell = false;
    bool isVoteOpen = false;             ///< also while the user is in a group
    bool isArAssistOn = false;           ///< as the application has heard last, like the next two
    uint32_t heardRecordPermission = 0;  ///< to record here
    uint32_t heardForbidden = 0;
    bool isRinging = false;  ///< the other one of a call of two

    uint32_t commercialStatus = QVOSDK::COMMERCIAL_STATUS_DEFAULT;
    uint32_t enableRequestAnnotation = 0;  ///< told once, after the login, as the next one
    uint32_t enableAnnotatorDynamicBackground = 0;
    uint32_t pairState = 0;
    /// detail.m_confServerType, for any thread.
    std::atomic<QVOSDK::tagConfServerType> confServerType{QVOSDK::CONF_SERVER_MCU};
    uint32_t superResolutionSwitch = 0;
    uint32_t superResolutionEnabled = 0;  ///< as the application has set it for the engine, with its mode
    uint32_t superResolutionMode = 0;
    uint64_t echoInterval = 60000;  ///< in which each source of an echo is told once, in milliseconds
    bool isCollaborating = false;   ///< shares run over the media engine
    std::unique_ptr<ConfNotifyRegulator> regulator;  ///< of the list of attendees; null: nothing is held back
    uint32_t micInputLevel = 0;                      ///< as last told, like the next one
    uint32_t spkOutputLevel = 0;
    std::atomic<uint32_t> algoAbility{QVOSDK::ALGO_ABILITY_UNKNOWN};
};

struct Told : ToldMeeting, ToldStay, ToldAlways {
    ConfStatus& Status() { return detail.confStatus; }
    SelfInfo& Self() { return detail.m_selfInfo; }
    /// Told by itself, before the rest of the state is compared with what was heard before.
    template <class Value>
    void HearFirst(Value ConfStatus::*field, const Value& value) {
        Status().*field = value;
        if (heard.status) (*heard.status).*field = value;
    }

    bool IsMcu() const { return detail.m_confServerType == QVOSDK::CONF_SERVER_MCU; }
    bool IsNmx() const { return detail.m_confServerType == QVOSDK::CONF_SERVER_NMX; }
    bool IsRtc() const { return detail.m_confServerType == QVOSDK::CONF_SERVER_RTC; }
};

Told& GetTold();

/// Before anything starts anew, and while nobody listens.
void KeepWhatWasHeard();
/// For what no list of people brings again.
void NoteIfMissed();
/// Whether all of it is told in a moment, to who has begun to listen.
bool IsStateToTell();
/// To who listens again: what differs from what he heard last.
void TellMissedState(const ConfInfoRecord& record);
void TellMissedSelf(const ConfInfoRecord& record);

// ---- What several sources use. "Tell": the value has been kept already ----

/// The user's role with co-hosts apart.
QVOSDK::tagConfRole EffectiveRole(const SelfInfo& self);
/// When it is another one than told.selfConfRole: keeps and tells it.
bool KeepSelfRole(QVOSDK::tagConfRole role);
/// When it is another one than the application has: keeps and tells it.
void KeepJoinStatus(QVOSDK::tagJoinStatusType status);
void ForgetRecordings(ConfStatus& status);
/// Who waits outside still looks at the conference: he sees everything end that he saw. With `isAll` it is
/// told whether he saw it or not.
void EndWhatWasSeen(bool isAll);
MeetingIdentity CurrentOrLastMeeting();
void TellMeetingInfo();
/// Keeps what the record says of the meeting first, but for the user's role.
void TellMeetingInfo(const ConfInfoRecord& record);
QVOSDK::tagNameInfo OwnNames();
void TellCustomMultiPic();
/// The picture is no longer composed.
void ResetCustomMultiPic();
void TellSuperResolution(uint32_t streamType);

/// The conference that is being recorded as a call of two, for its end.
void TellP2PRecord(tagSDKERR result, const char* message);

// The answers that take more than a field
QVOSDK::tagNameInfo LocalVideoNames();
SvcVideoViewInfo LocalVideo();  ///< of what is known only: the user's sound and hand
QVOSDK::tagBreakoutConfBasicSetting BreakoutSetting();
QVOSDK::tagBasicConfInfoInBreakoutConf BreakoutMainConf();
QVOSDK::tagBreakoutConfAttendeeInfo SelfInBreakout();

/// For the getters that any thread may call. Call it after a change of what they answer.
void PublishValues();

/// Publishes the video windows for the local recorder. Call it after a change of them.
void PublishViews();
/// Brings the windows that show a member up to date.
void UpdateViewsOf(const tagQvoMemberInfo& member);
void FollowOwnCamera();  ///< in the user's own window
void UpdateViewsOf(const tagQvoAudienceInfo& member);
void ClearMajorView();
void EmptyMajorView();        ///< the window is there still, for the next one
void LeaveMajorViewIfGone();  ///< whoever is in it may have been there with his voice alone
void TellMajorVideoUser(uint32_t userId);

/// To the window of the user's own picture, as soon as the conference knows him.
template <class... Params, class... Args>
void TellOwnView(void (QVOSDK::IQvoVideoInfoNotifyCallback::*method)(uint32_t, Params...),
                 const Args&... values) {
    const uint32_t userId = GetTold().selfConstant.userId;
    if (userId != 0) TellView(VideoView::Local, method, userId, values...);
}

}  // namespace qvoconflogic
