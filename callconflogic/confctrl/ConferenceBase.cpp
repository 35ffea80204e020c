#include "confctrl/ConferenceBase.h"

#include "confctrl/AudioConfPolicy.h"
#include "confctrl/CallConfController.h"
#include "confctrl/DetectUtils.h"
#include "confctrl/record/LocalRecorder.h"
#include "dataconf/DataLogicManager.h"
#include "devicemgr/CpuDetect.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_confctrl/operations.h"
#include "oko_track.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "sharing/AuxDataConfMang.h"
#include "sipreg/LoginInfo.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

constexpr uint32_t kLeaveByEnd = 7;             // for the usage event
constexpr uint32_t kSwitchRoleTimeout = 10000;  // milliseconds
// Roles in the media room.
constexpr int32_t kJoiner = 0;  // sends and receives
constexpr int32_t kPlayer = 2;  // only receives: the audience

IConference* g_current = nullptr;

/// The application has switched off the sound of all participants, in every conference.
bool IsOutputUnwanted() {
    return DeviceManager::GetInstance().m_userDeviceConfig.audioOutputStatus == 0;
}

}  // namespace

IConference* CurrentConference() {
    return g_current;
}
void SetCurrentConference(IConference* conf) {
    g_current = conf;
    SetCurrentConf(conf ? &conf->GetConfDetail() : nullptr);
}

bool IConference::IsAboutThisConf(const OkoMsgData& event) {
    return MayBeAbout(event, GetConfDetail().confHandle);
}

void IConference::LeaveLiveStream() {
    if (std::exchange(GetConfDetail().isLiveWebinarAudience, 0)) {
        CurrentRejoin().RejoinWhenPossible(REJOIN_HEARTBEAT);
    }
}

bool ConfEngine::IsInUse() const {
    const ConfInfoRecord* conf = CurrentConf();
    return conf && conf->m_confServerType == serverType;
}

// ---- Beginning and end ----

ConferenceBase::ConferenceBase(const ConfEngine& engine)
    : m_engine(engine),
      m_bigParamTimer("ConferenceBase::GetBigParamTimerProc", [this] { RetryDataConfParam(); }),
      m_listTimer("ConferenceBase::ReportJoinToServer", [this] { HandleNoAttendeeList(); }),
      m_devicesTimer("ConferenceBase::ReportDevicesAgain", [this] { ReportDevicesAgain(); }),
      m_soundAgain("ConferenceBase::SetRemoteSound", [this] { SetRemoteSound(); }),
      m_hidingAgain("ConferenceBase::HideParticipants", [this] { HideParticipants(); }),
      m_switchRoleTimer("ConferenceBase::SwitchRoleTimeoutProc", [this] { GiveUpRoleSwitch(); }),
      m_roleAgain("ConferenceBase::RtcSetUserRole", [this] { RtcSetUserRole(m_confInfo.rtcRole); }),
      m_audienceAgain("ConferenceBase::SubscribeAudience", [this] { SubscribeAudience(); }),
      m_views(*this),
      m_speakers(*this),
      m_breakouts(*this),
      m_confMemMgr(*this, m_views, m_breakouts),
      m_confCtrlMgr(*this) {
    m_confInfo.m_confServerType = engine.serverType;
    m_confInfo.m_isSupport90P = GetLoginInfo().corpResource.restrict90P == 0;
    LOG(Info) << "m_confInfo.m_isSupport90P = " << m_confInfo.m_isSupport90P;
}

ConferenceBase::~ConferenceBase() = default;

bool ConferenceBase::CanWatchVideo() {
    constexpr int32_t kPlatformWithoutVideos = 5;
    return PublicUtil::GetPlatformType() != kPlatformWithoutVideos;
}

bool ConferenceBase::StartWith(std::unique_ptr<IConfPolicy> videoPolicy, bool isVideo) {
    m_confPolicy = isVideo ? std::move(videoPolicy) : std::make_unique<AudioConfPolicy>();
    if (!m_confPolicy) {
        LOG(Error) << "new m_confPolicy failed";
        return false;
    }
    LocalRecorder::SetConfServiceType(m_engine.serverType);
    MediaTrack_SetConfServeType(m_engine.name);
    Track_MsgDotCount(-1);
    return true;
}

void ConferenceBase::Close() {
    LOG(Info) << "m_confInfo.confHandle = " << m_confInfo.confHandle
              << ", m_confInfo.callId = " << m_confInfo.callId;
    m_confCtrlMgr.Close();
    m_confMemMgr.Close();
    m_breakouts.Close();
    m_speakers.Close();
    m_views.Close();
    StopTimers();
    CloseEngine();

    ConfMemberManager::ClearAll();
    CallbackToQvosdkHelper::ClearVideoViewInfo(false);
    m_breakouts.Clear();
    DetectUtils::GetInstance().ForgetRequests();
    RawDataCallbackManager::GetInstance().DropMixedAudio();
}

void ConferenceBase::StopTimers() {
    for (LogicTimer* timer : {&m_bigParamTimer, &m_listTimer, &m_devicesTimer, &m_switchRoleTimer}) {
        timer->Stop();
    }
    for (Again* again : {&m_soundAgain, &m_hidingAgain, &m_roleAgain, &m_audienceAgain}) again->Stop();
}

void ConferenceBase::SetCpuDetectEnable(uint32_t isEnabled) {
    CpuDetect::GetInstance().SetEnableFlag(isEnabled != 0);
}

bool ConferenceBase::IsVideoConf() const {
    return PublicUtil::IsVideoMediaType(static_cast<uint8_t>(m_confInfo.confStatus.mediaType));
}

// ---- Leaving ----

/// Only conferences on the NMX engine can be joined with a temporary token.
tagCONFCTRL_S_LEAVE_CONF_PARAM ConferenceBase::LeaveRequest(bool isRejoin) const {
    ConfOwner& owner = ConfOwner::Get();
    return {.confHandle = m_confInfo.confHandle,
            .isAnonymous = owner.IsAnonymousJoin(),
            .isRejoin = isRejoin,
            .isUseTempToken = IsNmx() && !isRejoin && owner.GetIsUseTempToken()};
}

tagSDKERR ConferenceBase::LeaveConfEx(uint32_t leaveMode, uint32_t result) {
    LOG(Info) << "leaveMode = " << leaveMode << ", m_confInfo.confHandle = " << m_confInfo.confHandle;
    if (leaveMode != QVO_LEAVE_CONF_TO_REJOIN) m_engine.silence();
    AuxDataConfMang::GetInstance().LeaveConfProc();
    UtEventNotify::AddUtEventLeaveConf(m_confInfo.confStatus.confId, leaveMode, m_engine.serverType, result);

    const bool isRejoin = leaveMode == QVO_LEAVE_CONF_TO_REJOIN;
    const int leaveResult = oko_confctrl_leave_conf(LeaveRequest(isRejoin));
    m_hasLeft = !isRejoin;
    LeaveRooms();
    return leaveResult;
}

tagSDKERR ConferenceBase::EndConf(uint32_t endType) {
    LOG(Info) << "start";
    // Only conferences on the NMX engine know several ways to end.
    const bool isKnownType = IsNmx() && endType <= 3;
    const int result =
        oko_confctrl_end_conf(m_confInfo.confHandle, isKnownType ? static_cast<int32_t>(endType) : -1);
    LOG(Info) << "LeaveConf confServerType: " << m_engine.name;

    const char* confId = m_confInfo.confStatus.confId;
    if (result) {  // the user stays in the conference
        LOG(Error) << "m_confInfo.confStatus.confId = " << confId << ", result = " << result;
        UtEventNotify::AddUtEventEndConfLocal(result, confId, "oko_confctrl_end_conf return failed",
                                              m_engine.serverType);
        return result;
    }
    UtEventNotify::AddUtEventLeaveConf(confId, kLeaveByEnd, m_engine.serverType, 0);
    UtEventNotify::StartUtEvent("ut_index_end_conf");
    m_engine.silence();
    AuxDataConfMang::GetInstance().LeaveConfProc();
    LeaveRooms();
    return result;
}

void ConferenceBase::ClearConfData() {
    m_engine.silence();  // until the user is let in from the waiting room again
    AuxDataConfMang::GetInstance().LeaveConfProc();
    m_engine.muteAllAudio(true);
    m_bigParamTimer.Stop();
    m_listTimer.Stop();
    LeaveRooms();
    CurrentRejoin().GiveUpMediaRoom();
}

tagSDKERR ConferenceBase::ResetAfterLeave(uint32_t leaveMode) {
    AuxDataConfMang::GetInstance().LeaveConfProc();
    StopTimers();
    m_switchRoleDestRole = -1;
    for (auto& [report, repeated] : m_repeatedReports) repeated.isAccepted = false;
    m_confCtrlMgr.GiveUpPreLeave();
    const tagSDKERR result = LeaveMediaRooms();
    DeviceManager::GetInstance().StopCollectionMicLevel(true);
    m_speakers.Clear();
    m_views.Clear();
    m_confMemMgr.Clear();
    CallbackToQvosdkHelper::ClearVideoViewInfo(leaveMode != QVO_LEAVE_CONF_TO_REJOIN);
    m_breakouts.Clear();
    m_confInfo.Reset();
    m_confInfo.m_confServerType = m_engine.serverType;  // a breakout conference runs on the same engine
    if (leaveMode != QVO_LEAVE_CONF_TO_REJOIN) {
        CurrentRejoin().GiveUpMediaRoom();
        CurrentWishes().videos.clear();  // the next conference has other participants and languages
        CurrentWishes().languages.reset();
    }
    return result;
}

void ConferenceBase::ForgetLists() {
    m_confInfo.m_hasRecvPartInfo = 0;
    m_confInfo.hasWholeAttendeeList = false;
    m_confInfo.isSubtitleOpen = m_confInfo.hasSubtitles = 0;  // for the servers the user is a new participant
    m_speakers.Clear();
    m_views.Clear();
    m_confMemMgr.Clear();  // no list names the participants who have left meanwhile
}

/// The user no longer sees or hears the participants.
void ConferenceBase::LeaveRooms() {
    LeaveMediaRooms();
    ConfMemberManager::ClearMembers();
    m_confInfo.confInfoNotified = 0;
    DeviceManager::GetInstance().StopCollectionMicLevel(true);
}

// ---- A webinar that is paused for its audience ----

tagSDKERR ConferenceBase::PauseConf(uint32_t isPause) {
    LOG(Info) << "start";
    if (!m_confInfo.confHandle) return SDKERR_CONF_NOT_EXIST;  // the user is joining another one
    return oko_confctrl_pause_conf(m_confInfo.confHandle, isPause);
}

void ConferenceBase::OnConfPauseStateChange(uint32_t isPaused) {
    ConfStatus& status = m_confInfo.confStatus;
    LOG(Info) << "isPause:" << status.isPaused << ", newPauseState:" << isPaused;
    // The event of a pause is meant for the audience, and names no conference. For other users only the lists
    // count, which store the state themselves.
    if (status.confRole == QVOSDK::CONF_ROLE_AUDIENCE) status.isPaused = isPaused;
    // If the outcome of the join is still due, it reports the pause.
    QVOSDK::tagJoinStatusType& joinStatus = m_confInfo.joinStatus;
    if (joinStatus == QVOSDK::JOIN_STATUS_IN_CONF || joinStatus == QVOSDK::JOIN_STATUS_PAUSED)
        joinStatus = IsPausedForAudience() ? QVOSDK::JOIN_STATUS_PAUSED : QVOSDK::JOIN_STATUS_IN_CONF;
    // The event of a pause is lost if the connection breaks, and there was none for a user who joined during
    // the pause. So the application is told here.
    if (status.confRole == QVOSDK::CONF_ROLE_AUDIENCE) CallbackToQvosdkHelper::HandleIsPause(isPaused);
    FollowPause();
}

/// Only the audience has a pause. So for the user it also begins or ends with a change of role.
void ConferenceBase::FollowPause() {
    const bool isInBreak = IsPausedForAudience();
    if (isInBreak) CloseMicInPause();
    // A user who watches the live stream has no media room, and sees the pause in the stream.
    if (!m_confInfo.m_isRoomJoined || std::exchange(m_isInPause, isInBreak) == isInBreak) return;
    LOG(Info) << "isInBreak:" << isInBreak;
    SetRemoteSound();
    m_bigParamTimer.Stop();
    CallbackToQvosdkHelper::HandleIsPause(isInBreak);
    if (isInBreak) {
        HandlePaused();
        HideParticipants();
        if (!m_engine.isCollaborating()) AuxDataConfMang::GetInstance().LeaveConfProc();
    } else {
        HandleStarted();
        if (!m_engine.isCollaborating()) GetDataConfParam();
        CurrentRejoin().RestoreVideos();
    }
}

/// Participants do not hear the audience of a paused webinar. A user who was let speak opens the microphone
/// again after the pause; the library does not.
void ConferenceBase::CloseMicInPause() {
    const DeviceState& devices = GetDevices();
    if (!devices.m_micDetail.IsToStayOpen() && !devices.m_devicesToReopen.HasMic()) return;
    CallConfController::GetInstance().MuteSelf(1, 0);
    CurrentWishes().isMicOpenedByUser = false;
}

/// The engine may still be silent from an earlier room.
void ConferenceBase::OpenRemoteSound() {
    m_isInPause = IsPausedForAudience();
    SetRemoteSound();
}

/// Retried until the engine accepts it; otherwise the user would stay without remote sound.
void ConferenceBase::SetRemoteSound() {
    m_soundAgain.After(m_engine.muteAllAudio(m_isInPause || IsOutputUnwanted()));
}

/// The audience of a paused webinar sees no participant either. The videos that the user has chosen come back
/// after the pause.
void ConferenceBase::HideParticipants() {
    if (m_isInPause) m_hidingAgain.After(m_engine.hideParticipants());
}

// ---- The user's role ----

void ConferenceBase::SwitchRoleStart(int32_t destRole) {
    LOG(Info) << "start";
    m_switchRoleDestRole = destRole;
    if (destRole == kPlayer) StopOwnShares();
    if (destRole == kJoiner || destRole == kPlayer) {
        LOG(Info) << "my rtc role trans to " << (destRole == kJoiner ? "joiner" : "player");
        RtcSetUserRole(destRole);
    }
    m_switchRoleTimer.Start(kSwitchRoleTimeout);
}

uint32_t ConferenceBase::RoleInRoom() const {
    if (IsSwitchingRole()) return m_confInfo.rtcRole;
    const bool isSpeaker = m_confInfo.m_selfInfo.speakable != 0;  // in the audience
    return isSpeaker ? kJoiner : static_cast<uint32_t>(m_confInfo.confStatus.confRole);
}

/// Retried until the engine accepts it; otherwise no participant would hear a user who has become a panelist.
tagSDKERR ConferenceBase::RtcSetUserRole(uint32_t role) {
    m_confInfo.rtcRole = role;
    return m_roleAgain.After(m_engine.setUserRole(role));
}

void IConference::StopOwnShares() {
    auto& share = AuxDataConfMang::GetInstance();
    CurrentRejoin().GiveUpShare();
    // An application that waits for the share hears that it will not begin.
    DataLogicManager::GetInstance().GiveUpShare();
    share->StopWhiteBoard();
    share->StopShare();
}

void ConferenceBase::SwitchRoleEnd(int32_t destRole) {
    LOG(Info) << "start";
    // A late list, or a late answer to the join, may have changed the role in the media room.
    const bool isEngineBehind = m_confInfo.rtcRole != static_cast<uint32_t>(destRole);
    if (destRole != m_switchRoleDestRole || isEngineBehind) SwitchRoleStart(destRole);
    m_switchRoleDestRole = -1;
    m_switchRoleTimer.Stop();
    m_confInfo.confStatus.confRole = destRole;
    if (m_confPolicy) m_confPolicy->OnConfRoleChanged(destRole);

    m_audienceAgain.Stop();
    if (destRole == kJoiner) SubscribeAudience();
    HandleRoleSwitched(destRole);
    FollowPause();
    auto& devices = DeviceManager::GetInstance();
    devices.m_devicesToReopen.ofSpeaker = {};
    if (destRole == kPlayer) {
        StopOwnShares();  // the user may have begun a share meanwhile
        StopLocalRecord(RECORD_STOP_ROLE_CHANGED);
        devices.OpenMic(false);
        devices.m_devicesToReopen.ForgetMic();  // so that the library does not open it by itself
        CurrentWishes().isMicOpenedByUser = false;
    } else if (devices.m_userDeviceConfig.localRender.render) {
        devices.CreateRenderWithSavedSetting(RENDER_LOCAL);  // the engine refuses it for the audience
    }
    if (!devices.m_micDetail.IsOpen()) CallConfController::GetInstance().ReportClosedMic();
    devices.OpenCamera(kDeviceClosed, true);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_STATE, QVO_DEVICE_CAMERA,
                        devices.m_camDetail.StateForApplication());

    TellRoleSwitch(destRole, 1);
    UtEventNotify::AddUtEventSwitchRole(0, m_confInfo.confStatus.confId, destRole);
    if (destRole == kJoiner) LeaveLiveStream();
}

/// Retried until it is accepted; otherwise a user who has become a panelist would never see the audience.
void ConferenceBase::SubscribeAudience() {
    m_audienceAgain.After(oko_confctrl_re_subscribe_audience(m_confInfo.confHandle));
}

/// The servers have not changed the role, so the media room gets the old one back. Otherwise no participant
/// would hear a panelist any more.
void ConferenceBase::GiveUpRoleSwitch() {
    const int32_t destRole = std::exchange(m_switchRoleDestRole, -1);
    const uint32_t role = RoleInRoom() == QVOSDK::CONF_ROLE_AUDIENCE ? kPlayer : kJoiner;
    if (m_confInfo.rtcRole != role) RtcSetUserRole(role);
    TellRoleSwitch(destRole, 2);
    UtEventNotify::AddUtEventSwitchRole(SDKERR_FAILED, "", destRole);
}

void ConferenceBase::TellRoleSwitch(int32_t destRole, uint32_t outcome) {
    LOG(Info) << "send switch role msg, role: " << destRole << ", outcome: " << outcome;
    const tagQvoSwitchRoleNotify notify{static_cast<uint32_t>(destRole), outcome};
    MsgCenter::NotifyUI<UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY>(0, 0, &notify);
}
