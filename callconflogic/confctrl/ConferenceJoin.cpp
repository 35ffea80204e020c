// What follows when the media room is joined, and when joining it fails.

#include <numeric>

#include "confctrl/ConferenceBase.h"
#include "confctrl/DetectUtils.h"
#include "confctrl/record/LocalRecorder.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/operations.h"
#include "oko_confctrl/server_operations.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/People.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "qvo_utils/common_util.h"
#include "sharing/SoundMark.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/ResultCodes.h"
#include "util/Settings.h"

namespace {

constexpr uint32_t kAttendeeListTimeout = 10000;  // milliseconds

// Fits the camera notice to the two-argument shape of a Report, so that ReportAgain can use it as
// the key of its own record. The one state fills both state arguments of the notice.
int ReportCamera(uint32_t confHandle, uint32_t state) {
    return oko_confctrl_notice_camera_state(confHandle, state, state);
}

}  // namespace

// ---- Joined ----

bool ConferenceBase::HasBegun() const {
    // A join time alone does not count while the owner still waits for the outcome.
    // HandleRtcNotifyJoinRoomFailure relies on this to tell a late failure of an earlier try from
    // the failure of the present one.
    return m_confInfo.m_joinRoomTime != 0 && !ConfOwner::Get().IsJoinOutcomePending();
}

// The order matters. The handles and the media site are stored first, because the recorder, the
// report to the server and the notices to the UI read them from m_confInfo. The devices are
// configured before DevicesInRoom describes them in the report.
void ConferenceBase::HandleRoomJoined(const tagQvoMediaSiteInfo& site) {
    UtState& usage = UtEventNotify::State();
    usage.confServerType = m_engine.serverType;
    usage.joinConfServerType = m_engine.serverType;

    StoreMediaSite(site);
    // HandleRoomLost returns at once while this time is 0. From here on, the loss of the room ends
    // the conference instead of being left to the join.
    m_confInfo.m_joinRoomTime = time(nullptr);
    m_confInfo.confHandle = m_engine.confHandle();
    m_confInfo.callId = m_engine.roomHandle();
    m_confInfo.m_isSvc = 1;
    // Once this is set, a failure whose room handle differs from callId is ignored, so callId must
    // already hold the handle of this room.
    m_confInfo.m_isRoomJoined = 1;
    CurrentRejoin().isRestoreDue = true;
    OpenRemoteSound();
    MarkSoundAgain();
    ConfOwner::Get().HandleJoined(m_confInfo);

    LocalRecorder::SetConfHandle(m_confInfo.confHandle);
    auto& devices = DeviceManager::GetInstance();
    devices.SetRenderMirrorPolicy(QVO_CAMERA_DESKTOP, devices.m_camDetail.localMirrorType);
    devices.ReConfig();  // before the servers are told which devices are open

    // These values may stem from an earlier join. A leftover m_isJoinReported would make the first
    // answer look like a repeated one, and HandleReportJoinConfResult would then leave out its
    // one-time steps. ReportJoinToServer counts up from here, so the reset must come before it.
    m_reportAttempts = {};
    m_joinReports = 0;
    m_isJoinReported = false;
    ReportJoinToServer();
    devices.StartCollectionMicLevel(true);
    LOG(Info) << "HandleConfConnected confServerType: " << m_engine.name;
    UtEventNotify::AddUtEventJoinConf(0, "");

    NotifyConnected();
    m_engine.applySettings();
    ConfOwner::Get().ConfigPublicConfParamCache();
    ReportDevicesAgain();
}

// Sends what differs at once, then starts the timer for another 15 seconds.
void ConferenceBase::ReportDevicesAgain() {
    constexpr uint32_t kInterval = 15000;  // milliseconds
    ReportDevices();
    m_devicesTimer.Start(kInterval);
}

/// A report may have been lost with the connection. Then the other participants would see a wrong state.
void ConferenceBase::ReportDevices() {
    const ConfStatus& status = m_confInfo.confStatus;
    tagQvoMemberInfo self{};
    const bool isAudience = status.confRole == QVOSDK::CONF_ROLE_AUDIENCE;
    // Without participant data or an own entry, self would stay zeroed, and every device state
    // other than 0 would look like a difference. So nothing is compared until both are there.
    if (!m_confInfo.m_hasRecvPartInfo || !GetMemberOrAudienceInfo(m_confInfo.m_selfInfo.userId, &self))
        return;
    auto& devices = DeviceManager::GetInstance();
    const CamDeviceDetail& camera = devices.m_camDetail;
    const bool isCameraOpen = camera.IsSeen();
    if (isAudience) {
        // The list of the audience shows neither recordings nor cameras, so each change is reported once
        // more.
        const auto reportChange = [this](Report* report, uint32_t value) {
            const bool isConnected = oko_confctrl_get_confctrl_status() == kLinkConnected;
            // The index operator also creates a missing record. After a lost connection the next
            // line therefore reports even a value of 0, which it would otherwise skip for a report
            // that was not used before.
            if (!isConnected) m_repeatedReports[report].isAccepted = false;  // a change may be lost now
            // There is no listed value to compare with, so !value takes its place: 0 for a value
            // of 1 or 2, and 1 for a value of 0. It differs from the value each time, which leaves
            // it to isAccepted to stop the repeats. A participant who has had no recording and no
            // lost connection sends nothing about it.
            if (value != 0 || m_repeatedReports.contains(report)) ReportAgain(report, !value, value);
        };
        reportChange(&oko_confctrl_report_client_record_status, LocalRecorder::GetClientRecordStatus());
        if (IsVideoConf() && !camera.deviceList.empty()) reportChange(&ReportCamera, isCameraOpen);
    }
    // The audience part above runs even for someone who may not speak. Everything from here on
    // needs the right to speak.
    if (!MaySpeak()) return;
    const uint32_t isMute = !devices.m_micDetail.IsToStayOpen();
    const bool hasConnection = oko_confctrl_get_confctrl_status() == kLinkConnected;
    const uint32_t listedMute = isAudience ? self.isMute : m_confMemMgr.GetListedMute();
    // This correction keeps no record in m_repeatedReports. It is sent on each run for as long as
    // the list differs, unless muteReconcileHold is set or the connection is down. For example, a
    // listed 0 with a closed microphone sends isMute 1.
    if (listedMute != isMute && !status.muteReconcileHold && hasConnection) {
        LOG(Warn) << "the server has another microphone state, isMute: " << isMute;
        oko_confctrl_ind_dev_status(m_confInfo.confHandle, isMute, 0);
    }
    ReportAgain(&oko_confctrl_report_audio_state, static_cast<uint32_t>(self.audioState),
                devices.GetAudioState());
    if (isAudience) return;
    // The listed state can have more than two values, so it is reduced to 0 or 1 before it is
    // compared with whether the call is active.
    ReportAgain(&oko_confctrl_report_telcall_state, self.telCallState != 0,
                GetSettings().telCallStatus == QVOSDK::TEL_CALL_ACTIVE);
    ReportAgain(&oko_confctrl_report_client_record_status, self.localRecordState,
                LocalRecorder::GetClientRecordStatus());
    ReportAgain(&oko_confctrl_set_audio_record_state, self.audioRecordState,
                CurrentWishes().audioRecordState);
    // A listed state other than 1 counts as closed. The notice goes through the device manager and
    // not through ReportAgain, so it is repeated on each run until the list agrees.
    if (IsVideoConf() && !camera.deviceList.empty() && (self.cameraState == 1) != isCameraOpen) {
        LOG(Warn) << "the server has another camera state, isOpen: " << isCameraOpen;
        devices.NoticeCameraState(isCameraOpen);
    }
}

/// Repeats a report until the value was sent over a working connection. After that it is not repeated, even
/// if the list shows another value: the servers may not show it, or may have changed it.
void ConferenceBase::ReportAgain(Report* report, uint32_t shown, uint32_t value) {
    // The function itself is the key, so each kind of report has its own value and its own
    // acceptance.
    RepeatedReport& repeated = m_repeatedReports[report];
    // A new value starts afresh and drops the acceptance of the old one. Otherwise a change from 1
    // to 0 would not be sent after the 1 had been accepted.
    if (repeated.value != value) repeated = {value};
    if (shown == value || repeated.isAccepted) return;
    const bool isSent = report(m_confInfo.confHandle, value) == 0;
    // Success of the call is not enough, since the report may still be lost without a connection.
    // A 1 sent while disconnected is sent again on the next run. Sent while connected, it rests
    // until the value changes.
    repeated.isAccepted = isSent && oko_confctrl_get_confctrl_status() == kLinkConnected;
}

// The site is kept in two places that must agree: m_confInfo serves the answer about the devices,
// and DetectUtils serves the probes of the network.
void ConferenceBase::StoreMediaSite(const tagQvoMediaSiteInfo& site) {
    m_confInfo.m_mediaSrvAddr = site.mediaSrvAddr;
    m_confInfo.m_mediaSrvUdpPort = site.mediaSrvUdpPort;
    m_confInfo.m_mediaSrvTcpPort = site.mediaSrvTcpPort;
    m_confInfo.m_remoteIsSupportIce = site.isSupportIce;

    auto& detect = DetectUtils::GetInstance();
    detect.SetMediaIp(site.mediaSrvAddr);
    detect.SetMediaPort(site.mediaSrvUdpPort);
    detect.SetMediaSupportIce(site.isSupportIce);
}

tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM ConferenceBase::DevicesInRoom() const {
    constexpr int32_t kWithoutVideo = 2;
    const auto& devices = DeviceManager::GetInstance();
    tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM devParam{};
    devParam.is_mute = !devices.m_micDetail.IsToStayOpen();
    devParam.is_video = IsVideoConf();
    // In a conference without video the camera is not asked for its state, and the fixed value 2
    // is sent instead.
    devParam.camera_state = devParam.is_video ? devices.m_camDetail.StateForServers() : kWithoutVideo;
    devParam.audioState = devices.GetAudioState();
    LOG(Info) << "devParam.camera_state = " << devParam.camera_state
              << ", devParam.is_mute = " << devParam.is_mute << ", devParam.is_video = " << devParam.is_video
              << ", devParam.audioState = " << devParam.audioState;
    return devParam;
}

void ConferenceBase::ReportJoinToServer() {
    tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM devParam = DevicesInRoom();
    devParam.enableCollaborate = m_engine.isCollaborating();
    if (oko_confctrl_report_joinconf(m_confInfo.confHandle, devParam) != 0) {
        LOG(Error) << "oko_confctrl_report_joinconf failed";
    }
    // The attempt is counted and the timer started even if sending failed. A failed send is thus
    // handled like a missing answer, and HandleNoAttendeeList decides what comes next.
    m_reportAttempts.NoteBegin();
    ++m_joinReports;
    m_listTimer.Start(kAttendeeListTimeout);
}

// Returns false if no further attempt is due or the timer does not start. The caller must then
// deal with the failure itself.
bool ConferenceBase::ReportJoinLater() {
    const std::optional<uint32_t> pause = m_reportAttempts.PauseBeforeNext();
    if (!pause) return false;
    LOG(Warn) << "the join is reported again in ms: " << *pause;
    // The same timer serves both for waiting on an answer and for this pause. A count of 0 tells
    // HandleNoAttendeeList that a pause has ended, so that it sends the report instead of judging
    // the silence.
    m_joinReports = 0;  // only missing answers lead to a rejoin
    return m_listTimer.Start(*pause);
}

/// Without a whole list the user sees no other participant. Without an answer to the report there is no data
/// conference. So the join is reported again. If that does not help, the user rejoins.
void ConferenceBase::HandleNoAttendeeList() {
    constexpr uint32_t kMostReports = 2;
    if (!m_joinReports) return ReportJoinToServer();  // see ReportJoinLater
    if (!m_confPolicy) return;                        // without a policy the lists are not used
    // Both are needed. A whole list without an answer, or an answer without a whole list, still
    // leads to another report.
    if (m_confInfo.hasWholeAttendeeList && m_isJoinReported) return;
    LOG(Error) << "no attendee list or answer, reported: " << m_joinReports;
    // With a limit of 2, silence after the first report brings a second one, and silence after the
    // second leads on to the rejoin. At 10 seconds for each wait, that is about 20 seconds after
    // the first report.
    if (m_joinReports < kMostReports) return ReportJoinToServer();
    if (m_confInfo.m_hasRecvPartInfo) return;  // the connection works
    RejoinState& reconnector = CurrentRejoin();
    // A rejoin that is already under way is not started anew but asked for another try. If it has
    // none left, the rejoin is ended as failed.
    if (!reconnector.IsInsideByRejoin()) {
        reconnector.RejoinConfByReconnect(REJOIN_HEARTBEAT);
    } else if (!reconnector.RejoinAgain()) {
        reconnector.ReJoinFailedByReconnect(false);
    }
}

void ConferenceBase::NotifyConnected() {
    constexpr uint32_t kFirstSsrc = 1000;
    const ConfStatus& status = m_confInfo.confStatus;

    tagQvoConfConnectedInfo connected{};
    connected.mediaType = status.mediaType;
    connected.isConnected = 1;
    connected.ssrcCount = QVO_MAX_REMOTE_VIDEOS;
    // Fills the whole array with consecutive numbers: 1000, 1001, 1002 and so on.
    std::iota(std::begin(connected.ssrcs), std::end(connected.ssrcs), kFirstSsrc);
    CopyText(connected.subject, status.confSubject);

    WipedRecord<tagQvoJoinedConfInfo> joined;
    // The shared fields are taken over from the first record, so that both notices to the UI tell
    // the same about the conference.
    COPY_FIELDS(*joined, connected, mediaType, subject, isConnected, ssrcCount, ssrcs);
    CopyText(joined->confId, status.confId);
    CopyText(joined->confPwd, m_confInfo.m_confSecretText.c_str());
    CopyText(joined->accessNum, m_confInfo.joinText);
    CopyText(joined->vmrConfId, m_confInfo.vmrConfId);
    joined->callType = 4;
    joined->isVideoConf = IsVideoConf();

    MsgCenter::NotifyUI(UIMSG_NOTIFY_IS_SRTP_MODE_NOTIFY, 1);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_MOBILE_CONF_CONNECTED>(m_confInfo.m_confServerType, 0, &connected);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_UPDATE_CONFINFO_NOTIFY>(0, 0, &*joined);
    CallbackToQvosdkHelper::OnConfConnectNotify(m_confInfo);
}

/// The server has accepted the report of the join. From now on it tells what happens in the conference.
void ConferenceBase::HandleReportJoinConfResult(const OkoMsgData& msg) {
    if (msg.param2 != 0) {
        LOG(Error) << "HandleReportJoinConfResult : " << msg.param2;
        ConfOwner::Get().HandleJoinFailed(static_cast<int>(msg.param2), "HandleReportJoinConfResult failed",
                                          nullptr);
        return;
    }
    // A join that was reported twice can be answered twice. The exchange sets the flag and yields
    // its old value, so the one-time steps run for the first good answer, while a later one merely
    // subscribes again.
    const bool isFirst = !std::exchange(m_isJoinReported, true);
    if (isFirst) {
        HandleJoinReported();
        CurrentRejoin().RestoreHand();
    }
    if (oko_confctrl_subscribe_conf_info(m_confInfo.confHandle) != 0) {
        LOG(Error) << "oko_confctrl_subscribe_conf_info failed";
    }
    if (!isFirst) return;
    if (IsPausedForAudience()) {
        LOG(Info) << "conf is pause, not need to get data conf param";
        return;
    }
    GetDataConfParam();
    if (HasMoved(m_confInfo.joinStatus)) ReportLocalRecordStatus();
}

// ---- Failed ----

void ConferenceBase::HandleRtcNotifyJoinRoomFailure(uint32_t error, const std::string& reason) {
    LOG(Info) << "HandleJoinRtcFailed Enter, error = " << error;
    if (IsNmx() && error == ENGINE_JOINED_ALREADY) {
        LOG(Info) << "repeate join room,the joiner existed.";
        return;
    }
    // The room in use must not be closed because of a failure that belongs to an earlier try.
    if (HasBegun()) {
        LOG(Warn) << "the room has been joined, an earlier try has failed";
        return;
    }
    // Not checked before a media room was joined. Until then callId is 0, or that of a call that the user has
    // accepted.
    if (m_confInfo.m_isRoomJoined && m_confInfo.callId != m_engine.roomHandle()) {
        LOG(Info) << "callid not match,return";
        return;
    }
    // The remedies come in order: first another media server, then a running rejoin, and last the
    // end of the join with an error for the user. Each of the first two ends the handling by
    // returning true.
    if (RefreshMediaServer(error, reason)) return;

    // A failure can arrive with error 0. It then becomes the general SDKERR_FAILED, so that no
    // code derived from 0 is passed on as the result.
    const tagSDKERR result =
        error == 0 ? static_cast<tagSDKERR>(SDKERR_FAILED) : OffsetErrorCode(error, SDKERR_ENGINE_BASE);
    if (CurrentRejoin().HandleRoomRefused(result)) return;
    m_engine.silence();
    ConfOwner::Get().FailInRoom(LeaveRequest(), result,
                                "join rtc conf failed:" + (reason.empty() ? "reason empty" : reason));
}

bool ConferenceBase::HandleRoomLost(uint32_t reason, tagQvoLeaveConfMode leaveMode) {
    if (m_confInfo.m_joinRoomTime == 0) return false;  // the join reports the failure
    const tagSDKERR result = OffsetErrorCode(reason, SDKERR_ENGINE_LEAVE_BASE);
    // This happens before the handles are compared, so ringing and announcements stop even if the
    // lost room turns out not to be that of this conference.
    DeviceManager::GetInstance().StopRingAndIvr();
    if (m_confInfo.confHandle != m_engine.confHandle()) {
        LOG(Info) << "confHandle not match,return";
        return false;
    }
    // The end information is gathered and passed on first, and leaving comes last, while the
    // conference's data are still those of the call that has ended.
    tagQvoConfEndInfo endInfo{};
    ConfOwner::Get().GetConfEndInfo(&endInfo);
    CallbackToQvosdkHelper::OnConfEndedNotify(static_cast<int>(result), "", &endInfo);
    ConfOwner::Get().LeaveConfEx(leaveMode, result);
    return true;
}

// ---- The server asks about the devices ----

void ConferenceBase::HandleReportDeviceIndNotify(const OkoMsgData& msg) {
    const auto* request = Payload<tagCONFCTRL_S_REPORT_DEVICE_NOTIFY>(msg);
    if (!request) return;
    LOG(Info) << "deviceInfoNotify->report_type = " << request->report_type
              << ", deviceInfoNotify->report_uuid = " << request->report_uuid;

    auto& devices = DeviceManager::GetInstance();
    // The pointer to a member function lets one helper serve all three kinds of device. The result
    // code of the listing is not looked at, so a failed listing is described from whatever the
    // zeroed record then holds.
    const auto describe = [&](tagSDKERR (DeviceManager::*list)(tagQvoDeviceInfoNotify*), uint32_t type) {
        tagQvoDeviceInfoNotify found{};
        (devices.*list)(&found);
        return DeviceManager::PrintDeviceList(found, type);
    };
    tagCONFCTRL_S_TERMINAL_DEVICE_PARAM answer{};
    CopyText(answer.microphoneInfo, describe(&DeviceManager::GetMicDeviceList, 0));
    CopyText(answer.speakerInfo, describe(&DeviceManager::GetSpeakerDeviceList, 1));
    CopyText(answer.cameraInfo, describe(&DeviceManager::GetCameraDeviceList, 2));
    CopyText(answer.firewallType, "direct connection");
    CopyText(answer.sbcMediaIP,
             m_confInfo.m_mediaSrvAddr + ":" + std::to_string(m_confInfo.m_mediaSrvUdpPort));
    CopyText(answer.msIP, DetectUtils::GetInstance().GetMediaIp());
    commonutil::CommonUtil::getInst().GetDeviceGuid(answer.deviceId, sizeof answer.deviceId);
    // The identifier and the type go back unchanged, which ties the answer to its request.
    CopyText(answer.reportUUid, request->report_uuid);
    answer.reportType = request->report_type;

    // HideOwnNames is applied to the log alone. The server receives the full device descriptions.
    LOG(Info) << "deviceParam.msIP = " << answer.msIP
              << ", deviceParam.speakerInfo = " << HideOwnNames(answer.speakerInfo)
              << ", deviceParam.sbcMediaIP = " << answer.sbcMediaIP
              << ", deviceParam.cameraInfo = " << HideOwnNames(answer.cameraInfo)
              << ", deviceParam.microphoneInfo = " << HideOwnNames(answer.microphoneInfo);
    oko_confctrl_set_terminal_device_param(m_confInfo.confHandle, answer);
}
