/*
 * Connects a conference to the NMX engine. Shared code calls the engine through the table
 * kNmxEngine, while the class handles what the engine and the server report. A successful join
 * fills m_confInfo, starts the timers that watch the media, and then joins the data conference.
 * Leaving stops these timers, and the engine's reason decides between a rejoin and the end of the
 * conference. The adaptor keeps the rooms of languages in three slots, and they are left before
 * the main room.
 */
#include "confctrl/NMXConferenceImpl.h"

#include <charconv>
#include <cstring>
#include <system_error>

#include "assistant/DigitalHumanMgr.h"
#include "confctrl/CallConfController.h"
#include "confctrl/Interpretation.h"
#include "confctrl/LanguageRejoin.h"
#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/NMXWatchPolicy.h"
#include "confctrl/NoStream.h"
#include "confctrl/record/LocalRecorder.h"
#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/Again.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxRooms.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "oko_track.h"
#include "people/ConfOwner.h"
#include "people/CurrentStay.h"
#include "people/P2PConfRecord.h"
#include "people/People.h"
#include "qvo/notifications.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/PublicUtil.h"
#include "util/ResultCodes.h"

/// Retried until the engine accepts it; otherwise the camera would film on without a conference, or during
/// one on the other engine.
static void CloseCamera() {
    static Again& again = *new Again("NMXConferenceImpl::CloseCamera", [] {
        // A retry may fire after the next conference has begun on this engine. The camera belongs
        // to that conference by then, so the retries end without touching it.
        if (kNmxEngine.IsInUse()) return;
        if (!NMXAdaptor::RtcGetVideoPreviewState()) return CloseCamera();
        // The preview uses the camera and would go dark. So the camera is closed after the preview. `Again`
        // gives up after some attempts, so its count is reset here.
        again.Stop();
        again.After(SDKERR_FAILED);
    });
    again.After(NMXAdaptor::RtcEnableLocalVideo(false));
}

/// Retried like the camera; otherwise the engine would go on listening.
static void CloseMicrophone() {
    static Again& again = *new Again("NMXConferenceImpl::CloseMicrophone", [] {
        // The retry looks for a conference again, since muting now would silence a user who has
        // just joined the next one.
        if (!kNmxEngine.IsInUse()) CloseMicrophone();
    });
    again.After(NMXAdaptor::RtcMuteMic(true));
}

const ConfEngine kNmxEngine = {
    .serverType = QVOSDK::CONF_SERVER_NMX,
    .name = "NMX",
    .roomHandle = &NMXAdaptor::GetCurrentRoomHandle,
    .confHandle = &NMXAdaptor::RtcGetConfHandle,
    .setUserRole = &NMXAdaptor::RtcSetUserRole,
    .changeSelfName = &NMXAdaptor::RtcChangeSelfName,
    .silence =
        [] {
            CloseMicrophone();
            NMXAdaptor::RtcMuteSpk(true);
            CloseCamera();
        },
    .muteAllAudio = &NMXAdaptor::RtcSetMuteAllAudio,
    .hideParticipants =
        [] {
            // Both calls are made before a result is looked at, so a failure with the shares does
            // not leave the videos visible. An error of the videos takes precedence; if just the
            // shares fail, their error is returned.
            const tagSDKERR shares = NMXAdaptor::RtcMuteAllRemoteAux();
            const tagSDKERR videos = NMXAdaptor::RtcMuteAllRemoteVideo(true);
            return videos != SDKERR_SUCCESS ? videos : shares;
        },
    .isCollaborating = &NMXAdaptor::RtcGetEnableCollaborate,
    .dataBandwidth =
        [](bool isVideoConf) { return DataLogicManager::GetInstance().AssignBandWidthForData(isVideoConf); },
    .applySettings =
        [] {
            NMXAdaptor::RtcStartAudioTNR();
            NMXAdaptor::RtcEnableHowlingDetect(PublicUtil::GetHowlingCheck());
            NMXAdaptor::RtcEnableHowlingControl(PublicUtil::GetHowlingControl());
            NMXAdaptor::RtcStartVideoBeauty();
            const UserDeviceConfig& config = DeviceManager::GetInstance().m_userDeviceConfig;
            NMXAdaptor::RtcMicPermission(config.micPermission);
            // Outside a conference the adaptor only stores them.
            NMXAdaptor::RtcSetOriginalSoundParams(true, config.enableHiFiMusicMode, config.enableAec);
        },
    .setRecordPath = [](const std::string& path) { NMXAdaptor::StartLocalRecordEngine(path); },
    .disableRecordCallback = &LocalRecorder::DisableNmxVideoRawCallback,
};

const MsgRow<NMXConferenceImpl> NMXConferenceImpl::kMessages[] = {
    {ZERO_WATCH_REQUEST, &NMXConferenceImpl::HandleZeroWatchRequest},
};

// The media manager gets *this while the members of this class are still being built. Its
// constructor may keep the reference, but must not reach those members through it.
NMXConferenceImpl::NMXConferenceImpl(bool isVideo)
    : ConferenceBase(kNmxEngine),
      m_mediaMgr(std::make_unique<NMXConfMediaManager>(*this)),
      m_packetErrorTimer("NMXConferenceImpl::HandleRtcNotifyParsePacketError",
                         [this] {
                             LOG(Info) << "HandleParsePacketErrorNotify";
                             oko_confctrl_refresh_rtc_signature(m_confInfo.confHandle, 0, 1);
                         }),
      m_messages(*this, kMessages) {
    if (Start<NMXWatchPolicy>(isVideo)) LocalRecorder::EnableNmxVideoRawCallback();
}

// Defined here, where NMXConfMediaManager is a complete type: std::unique_ptr needs that to delete
// it.
NMXConferenceImpl::~NMXConferenceImpl() = default;

void NMXConferenceImpl::CloseEngine() {
    // Messages and timers are shut off before the room handle is cleared, so that their handlers
    // do not run on a conference without a room. The media manager itself lives on until the
    // destructor.
    m_messages.Close();
    m_mediaMgr->Close();
    m_packetErrorTimer.Stop();
    NMXAdaptor::RtcSetCurrentRoomHandle(0);
}

void NMXConferenceImpl::RegisterRawDataCallback() {
    RawDataCallbackManager::GetInstance().GetNmxRawDataCallback().RegisterNMXFrameObservers();
}

// ---- The media room is joined ----

void NMXConferenceImpl::HandleRtcNotifyJoinRoomSuccess(
    const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site, const tagQvoAuxDataJoinInfo& auxJoin,
    sorvik::nmx::SRTCCloudVirtualBackgroundType cloudVrbkType, const tagQvoMediaCapControlResult& mediaCap) {
    // A repeated event must end here. The steps below would add the elapsed time to the server
    // time twice and join the data conference again.
    if (HasBegun()) return LOG(Info) << "the room has been joined already";
    m_refusedRooms.clear();
    if (P2PConfRecord::GetInstance().IsValid()) P2PConfRecord::GetInstance().UpdateJoinRoomTime();
    FixServerCurrentTime();
    StoreRoom(nego, site);
    NoteServers(site);
    m_confInfo.m_cloudVrbkType = cloudVrbkType;
    m_confInfo.m_mediaCapControlResult = mediaCap;
    UtEventNotify::UpdateJoinConfAction("JoinConfNotify");
    // By now m_confInfo holds the new servers, the capabilities and the corrected time, so
    // whatever this call sets off finds them there.
    HandleRoomJoined(site);

    auto& devices = DeviceManager::GetInstance();
    devices.SetCamRotation(devices.m_camDetail.localRotation);
    const UserDeviceConfig& sound = devices.m_userDeviceConfig;
    const std::string confId = m_confInfo.confStatus.confId;
    UtEventNotify::AddUtEventOriginalVoiceParam(confId.empty() ? UtEventNotify::State().confId : confId,
                                                sound.activeOriginSound, sound.enableHiFiMusicMode,
                                                sound.enableAec);
    devices.SwitchDevicePolicy();
    m_mediaMgr->StartAudioQualityCheckTimer();
    NoStream::Current().StartMediaAvailabilityTimer(true);
    JoinDataConf(auxJoin);
}

/// The server has sent its time before the join. The time that has passed since then is added for the
/// application.
void NMXConferenceImpl::FixServerCurrentTime() {
    constexpr uint64_t kTooLongAgo = 30000;  // milliseconds
    char(&serverTime)[32] = m_confInfo.confStatus.serverTime;
    // The subtraction is unsigned: a join time later than now wraps to a huge number and is turned
    // down below, like a gap of 30 seconds or more. With "1000000" sent and 2500 milliseconds
    // passed, the field becomes "1002500".
    const uint64_t elapsed = VESK_GetSysRunTimeEx() - m_confInfo.joinRunTime;
    if (elapsed == 0 || elapsed >= kTooLongAgo || !serverTime[0]) return;

    int64_t time = 0;
    // Reads the leading digits and ignores what follows them. Text that does not start with a
    // number, or a number out of range, is logged and stays as it was. Zero and negative values
    // stay too, without a log entry.
    const auto parsed = std::from_chars(serverTime, serverTime + strlen(serverTime), time);
    if (parsed.ec != std::errc()) {
        LOG(Error) << "exception, code:" << std::make_error_code(parsed.ec).message();
    } else if (time > 0) {
        // The sum replaces the value in place, so a second run would add the time again. Its 20
        // digits at most fit into the 32 characters.
        CopyText(serverTime, std::to_string(static_cast<uint64_t>(time) + elapsed));
    }
}

void NMXConferenceImpl::StoreRoom(const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site) {
    m_confInfo.m_mrcNegoInfo = nego;
    m_confInfo.m_mediaSrvDomain = site.mediaSrvDomain;
    m_confInfo.m_mediaEipAddr = site.mediaEipAddr;
    m_confInfo.m_mrcIp = site.mrcAddr;
    m_confInfo.m_mediaEipPort = site.mediaEipPort;
    m_confInfo.m_mediaEipTcpPort = site.mediaEipTcpPort;
    m_confInfo.m_mediaAdnPort = site.mediaAdnPort;
    m_confInfo.m_mediaAdnTcpPort = site.mediaAdnTcpPort;
}

/// For the usage event of the join.
void NMXConferenceImpl::NoteServers(const tagQvoMediaSiteInfo& site) {
    UtState& usage = UtEventNotify::State();
    usage.nmxMrcAddr = site.mrcAddr;
    usage.nmxMrcPort = site.mediaSrvTcpPort;
    usage.nmxMgrAddr = site.mediaSrvAddr;
    usage.nmxMgrPort = site.mediaSrvUdpPort;
    LOG(Info) << "JoinConfSuccess: " << site.mediaSrvAddr << ":" << site.mediaSrvUdpPort
              << ", isSupportIce: " << site.isSupportIce << ", mrcAddr: " << site.mrcAddr
              << ", mediaSrvTcpPort: " << site.mediaSrvTcpPort;
}

// A rejoin renews the record and reports to the server. It does not repeat the device setup, the
// timers and the data conference of the first join.
void NMXConferenceImpl::HandleRoomRejoined(const tagQvoMrcNegoInfo& nego, const tagQvoMediaSiteInfo& site) {
    oko_confctrl_report_join_nmxmedia(m_confInfo.confHandle, DevicesInRoom());
    StoreRoom(nego, site);
    StoreMediaSite(site);
}

/// Shares go over the engine, or over the data conference, whose session needs the engine's room.
void NMXConferenceImpl::JoinDataConf(const tagQvoAuxDataJoinInfo& auxJoin) {
    m_auxDataConfInfo = auxJoin.confInfo;
    // The assignment above replaces the whole record, so the user id has to be written after it.
    m_auxDataConfInfo.userId = m_confInfo.m_selfInfo.userId;
    LOG(Info) << " serverip:" << m_auxDataConfInfo.mediaSrvAddr
              << " port:" << m_auxDataConfInfo.mediaSrvUdpPort << " userNo:" << m_auxDataConfInfo.userNo;
    AuxDataConfMang::GetInstance()->JoinDataConfSuccess();
    AuxDataConfMang::GetInstance()->SetConfInfo(m_auxDataConfInfo);
}

void NMXConferenceImpl::MoveDataConfToRoom(const tagQvoAuxDataConfInfo& room) {
    m_auxDataConfInfo = room;
    m_auxDataConfInfo.userId = m_confInfo.m_selfInfo.userId;
    DataLogicManager::GetInstance().SetConfInitSession(m_auxDataConfInfo);
}

void NMXConferenceImpl::HandleJoinReported() {
    // The first call consumes the flag whether the hand is up or not, so a second report does not
    // raise it again. The exchange must stay to the left of &&; on the right it would be skipped
    // while the hand is down.
    if (std::exchange(m_joinResultFlag, false) && CurrentWishes().hand.wanted.value_or(false)) {
        // The server has given the user a new id, which no list has shown yet.
        const SelfInfo& self = m_confInfo.m_selfInfo;
        LOG(Info) << "3LWebinar audience hands up: " << self.participantId;
        if (const int error = oko_confctrl_handup(m_confInfo.confHandle, 1, self.participantId)) {
            // The request has failed, so the wish is dropped and the application told. Otherwise a
            // later join would try to raise the hand again.
            CurrentWishes().hand.wanted.reset();
            MsgCenter::NotifyUI(UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT, error, 1);
        }
    }
    ReportLocalRecordStatus();
}

/// The server names another media server in an event, and the join goes on there.
bool NMXConferenceImpl::RefreshMediaServer(uint32_t error, const std::string& reason) {
    constexpr uint32_t kMaxRefreshes = 2;
    const std::string& requestSn = NmxRooms::Get().currentSn;
    if (m_refusedRooms.contains(requestSn)) return true;  // the same failure was reported twice
    // The test for a repeated report comes before this limit. With two requests already refused,
    // another report of the second still returns true, while a third request gets false.
    if (error == 0 || CurrentRejoin().m_isRejoinConf || m_refusedRooms.size() >= kMaxRefreshes) {
        return false;
    }
    // Noted before the server is asked, so the attempt counts towards the limit even if the
    // request fails.
    m_refusedRooms.insert(requestSn);
    NMXAdaptor::SaveNmxRefreshInfo(reason);
    UtEventNotify::AddUtSubEventSucceeded("ut_index_join_conf_time_statistics", "FirstNmxFailed");
    return oko_confctrl_Apply_Refresh_Nmx(m_confInfo.confHandle,
                                          OffsetErrorCode(error, SDKERR_ENGINE_BASE)) == 0;
}

// ---- The media room is left ----

void NMXConferenceImpl::HandleRtcNotifyLeaveRoom(sorvik::nmx::SRTCLeaveReason reason) {
    LOG(Info) << "HandleLeaveRtcRoomNotify Enter, reason = " << reason;
    NoStream::Current().StopMediaAvailabilityTimer();
    m_mediaMgr->StopAudioQualityCheckTimer();
    m_packetErrorTimer.Stop();
    // With the time cleared, a packet error in the next room is acted on without waiting for the
    // 30 seconds of the old one to pass.
    m_packetErrorTime = 0;
    if (reason == sorvik::nmx::SRTC_LEAVE_BY_USER) return;
    if (reason == sorvik::nmx::SRTC_LEAVE_TO_REJOIN) {
        if (!HasBegun()) return LOG(Info) << "the event belongs to the room of the earlier connection";
        // Both registrations come before NMXMediaOneKeyJoin, so that they are in place when the
        // new room delivers its first frames.
        LocalRecorder::EnableNmxVideoRawCallback();
        RegisterRawDataCallback();
        // If the media servers have ended the room, the user has lost the rooms of languages with it.
        if (!CurrentRejoin().IsRejoiningMediaRoom())
            LanguageRejoin::Current().NMXMediaInterpretLeaveRoomForReJoin();
        CurrentRejoin().NMXMediaOneKeyJoin();
        return;
    }
    if (!HandleRoomLost(reason, QVO_LEAVE_CONF_NMX_ROOM_LEFT)) return;
    ConfOwner::Get().ForceLogoutAnonymousConf(QVO_LEAVE_CONF_NMX_ROOM_LEFT);
    NMXAdaptor::ClearJoinRoomId();
}

void NMXConferenceImpl::HandleRtcNotifyParsePacketError(uint32_t reason) {
    constexpr uint32_t kLongestDelay = 5000;  // milliseconds, so that not all clients rejoin at once
    constexpr uint64_t kAnswerTimeout = 30000;
    const uint64_t now = VESK_GetSysRunTimeEx();
    const uint32_t delay = VESK_Random() % kLongestDelay;
    LOG(Info) << "HandleRtcNotifyParsePacketError res=" << reason << ",delay=" << delay
              << ", m_packetErrorTime: " << m_packetErrorTime;
    // Tracked before the tests below, so that an error is recorded even if reconnecting is
    // disabled or an answer is still awaited.
    const std::string text = " reason:" + std::to_string(reason) + " delay:" + std::to_string(delay);
    Track_ErrorAnalyze("parse_packet_error", text.c_str());
    if (NMXAdaptor::GetDisableReconnectWhenParsePacketError()) {
        LOG(Info) << "DisableReconnectWhenParsePacketError,so return";
        return;
    }
    // An error at 100000 with a delay of 1200 leads to a request at 101200, and further errors are
    // ignored until 130000. A time of 0 means that no answer is awaited. It is set only if the
    // timer has started, so after a failed start the next error may try again.
    if (m_packetErrorTime != 0 && now - m_packetErrorTime < kAnswerTimeout) {
        LOG(Info) << "m_packetErrorTimerId already exist or mediaReJoinLeaveRoomProcess is true,so return";
        return;
    }
    if (m_packetErrorTimer.Start(delay)) m_packetErrorTime = now;
}

tagSDKERR NMXConferenceImpl::LeaveMediaRooms() {
    constexpr uint32_t kAudioRecognition = 3;
    LOG(Info) << "start";
    DeviceManager::GetInstance().StopRingAndIvr();
    NoStream::Current().StopMediaAvailabilityTimer();
    NoStream::Current().NoStreamNotify(0);  // for the next room the count begins anew
    // Stopped already here and not just at the engine's event, because a check in between would
    // rate a room that is being left.
    m_mediaMgr->StopAudioQualityCheckTimer();
    NMXAdaptor::RtcSetAudioForcedForwarding(false);
    // The rooms of languages go before the main room. Failures there are not passed on: the result
    // below is that of the main room alone.
    LeaveAllInterpretRoom();
    RawDataCallbackManager::GetInstance()
        .GetNmxRawDataCallback()
        .SetNMXRawDataSpecifyNodesVQEAudioFrameOutputCallback(kAudioRecognition, nullptr);
    return NMXAdaptor::RtcLeaveRoom(0);
}

tagSDKERR NMXConferenceImpl::ResetAfterLeave(uint32_t leaveMode) {
    m_refusedRooms.clear();
    m_mediaMgr->ResetNoStreamCount();
    const tagSDKERR result = ConferenceBase::ResetAfterLeave(leaveMode);
    // In a rejoin the same participants are met again. What the application was told of them has
    // to stay, or it would not hear of their recovery.
    if (leaveMode != QVO_LEAVE_CONF_TO_REJOIN) m_mediaMgr->ForgetOthers();
    NoStream::Current().ResetMediaTransSwitchCount();
    return result;
}

void NMXConferenceImpl::ClearConfData() {
    ConferenceBase::ClearConfData();
    NMXAdaptor::RtcEnableWaitingRoomMode(false);
}

// ---- Rooms of languages ----

void NMXConferenceImpl::LeaveAllInterpretRoom() {
    LOG(Info) << "LeaveAllInterpretRoom start";
    // One room can serve two purposes. With A for speaking and listening and B for silence, A is
    // left once and then B. The ids are copied here, before the slots are cleaned below.
    const std::string speakRoom = NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).roomId;
    const std::string listenRoom = NMXAdaptor::GetRoomInfo(NMXAdaptor::kListenRoom).roomId;
    const std::string silentRoom = NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId;
    if (!speakRoom.empty()) NMXAdaptor::RtcLeaveConf(speakRoom, 0);
    if (!listenRoom.empty() && listenRoom != speakRoom) NMXAdaptor::RtcLeaveConf(listenRoom, 0);
    if (!silentRoom.empty() && silentRoom != listenRoom) NMXAdaptor::RtcLeaveConf(silentRoom, 0);

    LanguageRejoin::Current().ClearInterpretRejoin();
    for (const auto room : {NMXAdaptor::kListenRoom, NMXAdaptor::kSpeakRoom, NMXAdaptor::kSilentRoom}) {
        NMXAdaptor::CleanRoomInfo(room);
    }
    Interpretation::Current().HandleRoomsLeft();
    RtcSetEnableOriginalChannel(0, 0);
    NMXAdaptor::SetInterpreterLocalConfirmed(0);
    DigitalHumanMgr::GetInstance().EndTask();
}

void NMXConferenceImpl::LeaveStaleListenRoom() {
    const std::string listenRoom = NMXAdaptor::GetRoomInfo(NMXAdaptor::kListenRoom).roomId;
    // A listen room that also serves for speaking or silence is still needed, so neither the room
    // nor its slot is touched.
    if (listenRoom.empty() || listenRoom == NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).roomId ||
        listenRoom == NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId) {
        return;
    }
    NMXAdaptor::RtcLeaveConf(listenRoom, 0);
    NMXAdaptor::CleanRoomInfo(NMXAdaptor::kListenRoom);
}

void NMXConferenceImpl::RtcSetEnableOriginalChannel(uint32_t isInclude, uint32_t subType) {
    LOG(Info) << "isIncludeOriginalChannel changed by server: " << isInclude;
    // Both places must get the same values. Calling the adaptor alone would leave LanguageRejoin
    // with an older choice.
    LanguageRejoin::Current().NMXMediaInterpretSetEnableOriginalChannel(isInclude, subType);
    NMXAdaptor::RtcSetEnableOriginalChannel(isInclude, subType);
}

// ---- Pausing and roles ----

void NMXConferenceImpl::HandlePaused() {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE);
    if (AuxDataConfMang::GetInstance()->GetWbShareOwnerId() != 0) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB);
    }
}

void NMXConferenceImpl::HandleStarted() {
    auto& share = AuxDataConfMang::GetInstance();
    // If the first attendee list ends the pause, it reports the state itself.
    if (m_confInfo.m_hasRecvPartInfo) CallbackToQvosdkHelper::OnConfStateInfoChanged(m_confInfo);
    // HandlePaused has sent its notices without data, so the current share and whiteboard are
    // announced again.
    share->NotifyUiRecvDataShareInfo();
    if (share->GetWbShareOwnerId() != 0) share->GetWbNotifyInfo();
}

void NMXConferenceImpl::HandleRoleSwitched(int32_t role) {
    const uint32_t confHandle = m_confInfo.confHandle;
    if (role == sorvik::nmx::SRTC_ROLE_PLAYER) {
        oko_confctrl_subscribe_by_msg(confHandle, 0, "AudiencesNotify");
        oko_confctrl_subscribe_by_msg(confHandle, 0, "DynamicLanguageInfoNotify");
        CallConfController::SetAudioRecordState(0, 0);
    }

    // The signature of a room holds for one role.
    if (!m_confInfo.confStatus.nmxIsSimuInterpretOpened) return;
    for (const auto room : {NMXAdaptor::kListenRoom, NMXAdaptor::kSpeakRoom, NMXAdaptor::kSilentRoom}) {
        // A slot without a channel has no signature to renew. The others are requested one by one,
        // each for its own channel.
        const uint32_t channel = NMXAdaptor::GetRoomInfo(room).channel;
        if (channel != InterpretRoomInfo::kNoChannel)
            oko_confctrl_refresh_rtc_signature(confHandle, 1, channel);
    }
}

void NMXConferenceImpl::RtcSetUserRoleInRoom(const std::string& roomId, uint32_t role) {
    // Interpretation is given what the adaptor returns and not the role that was asked for. The
    // cast checks nothing, so the caller must pass a value of InterpretRole.
    Interpretation::Current().NoteRoles(NMXAdaptor::RtcSetUserRole(roomId, static_cast<InterpretRole>(role)));
}

/// The application watches no video any more. So the library chooses the participant for the large window.
void NMXConferenceImpl::HandleZeroWatchRequest(const OkoMsgData&) {
    // Works on a copy, so the id and the name stay together even if the choice changes the record
    // they come from.
    const tagQvoMemberInfo shown = CopyMemberInfo();
    GetConfSpeakers().ChooseForWindow(shown.userId, shown.name);
}
