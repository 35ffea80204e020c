#include "confctrl/RTCConferenceImpl.h"

#include "confctrl/NMXConferenceImpl.h"
#include "confctrl/RTCConfMediaManager.h"
#include "confctrl/RTCWatchPolicy.h"
#include "confctrl/record/LocalRecorder.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/WakeupAdaptor.h"
#include "msgcenter/Again.h"
#include "nmxadaptor/RawDataCallback.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

/// The bandwidth that the user's video leaves for shares, in kbit/s.
uint32_t AssignBandWidthForData(bool isVideoConf) {
    constexpr uint32_t kWithoutVideo = 2048;
    constexpr struct {
        uint32_t below;
        uint32_t data;
    } kSteps[] = {{384, 128}, {512, 192}, {768, 256}, {1024, 384}, {1536, 512}, {2880, 768}, {3840, 1536}};
    constexpr uint32_t kMaxForData = 1920;

    if (!isVideoConf) {
        LOG(Info) << "audio conf, default data bandwidth: 2M";
        return kWithoutVideo;
    }
    const uint32_t video = RTCAdaptor::GetMaxBandWidth();
    if (video == 0) return kMaxForData;
    if (video < 256) return video / 2;
    for (const auto& step : kSteps) {
        if (video < step.below) return step.data;
    }
    return kMaxForData;
}

/// Retried until the engine accepts it; otherwise the camera would film on without a conference, or during
/// one on the other engine.
void CloseCamera() {
    static auto& again = *new Again("RTCConferenceImpl::CloseCamera", [] {
        if (!kRtcEngine.IsInUse() && RTCAdaptor::IsInitFinish()) CloseCamera();
    });
    const std::string& image = DeviceManager::GetInstance().m_camDetail.defaultCapturePath;
    again.After(RTCAdaptor::RtcSetDefaultVideoMuteImage(image));
}

/// Retried like the camera; otherwise the engine would go on listening.
void CloseMicrophone() {
    static auto& again = *new Again("RTCConferenceImpl::CloseMicrophone", [] {
        if (!kRtcEngine.IsInUse() && RTCAdaptor::IsInitFinish()) CloseMicrophone();
    });
    if (again.After(RTCAdaptor::RtcMuteMic(true))) LOG(Error) << "the microphone stays open";
}

}  // namespace

const ConfEngine kRtcEngine = {
    .serverType = QVOSDK::CONF_SERVER_RTC,
    .name = "RTC",
    .roomHandle = &RTCAdaptor::GetCurrentRoomHandle,
    .confHandle = &RTCAdaptor::RtcGetConfHandle,
    .setUserRole = &RTCAdaptor::RtcSetUserRole,
    .changeSelfName = &RTCAdaptor::RtcChangeSelfName,
    .silence =
        [] {
            if (!RTCAdaptor::IsInitFinish()) return;
            CloseMicrophone();
            CloseCamera();
        },
    .muteAllAudio = &RTCAdaptor::RtcSetMuteAllAudio,
    .hideParticipants = [] { return RTCAdaptor::RtcMuteAllRemoteVideo(true); },
    .isCollaborating = [] { return false; },
    .dataBandwidth = &AssignBandWidthForData,
    .applySettings =
        [] {
            RTCAdaptor::RtcStartAudioTNR();
            RTCAdaptor::RtcEnableHowlingDetect(PublicUtil::GetHowlingCheck());
            RTCAdaptor::RtcEnableHowlingControl(PublicUtil::GetHowlingControl());
            RTCAdaptor::RtcStartVideoBeauty();
        },
    .setRecordPath = [](const std::string& path) { RTCAdaptor::RtcSetLocalRecordPath(path); },
    .disableRecordCallback = &LocalRecorder::DisableRtcRawCallback,
};

void KeepForAnswers(std::unique_ptr<IConference> lost) {
    static auto& kept = *new std::unique_ptr<IConference>;
    if (kept) kept->GetConfCtrlMgr()->Close();
    Retire(std::exchange(kept, std::move(lost)));
    if (kept) kept->GetConfCtrlMgr()->HandleResultsOnly();
}

std::unique_ptr<IConference> MakeConference(bool isVideo, QVOSDK::tagConfServerType confServerType) {
    KeepForAnswers(nullptr);
    if (confServerType == QVOSDK::CONF_SERVER_RTC) return std::make_unique<RTCConferenceImpl>(isVideo);
    return std::make_unique<NMXConferenceImpl>(isVideo);
}

RTCConferenceImpl::RTCConferenceImpl(bool isVideo)
    : ConferenceBase(kRtcEngine), m_mediaMgr(std::make_unique<RTCConfMediaManager>(*this)) {
    if (!Start<RTCWatchPolicy>(isVideo)) return;
    LocalRecorder::EnableRtcRawCallback();
    RegisterRawDataCallback();
    m_memoryDetect.StartDetectTimer();
}

RTCConferenceImpl::~RTCConferenceImpl() = default;

void RTCConferenceImpl::CloseEngine() {
    m_mediaMgr->Close();
}

void RTCConferenceImpl::RegisterRawDataCallback() {
    RawDataCallbackManager::GetInstance().GetRtcRawDataCallback().RegisterRTCFrameObservers();
}

void RTCConferenceImpl::HandleRtcNotifyJoinRoomSuccess(const tagQvoMediaSiteInfo& site) {
    if (HasBegun()) return LOG(Info) << "the room has been joined already";
    DeviceManager::GetInstance().StartRingByName("dingdong", 1);
    HandleRoomJoined(site);
}

void RTCConferenceImpl::HandleRtcNotifyLeaveRoom(sorvik::rtc::SRTCLeaveReason reason) {
    LOG(Info) << "HandleLeaveRtcRoomNotify Enter, reason = " << reason;
    if (reason != 0) HandleRoomLost(reason, QVO_LEAVE_CONF_RTC_ROOM_LEFT);
}

tagSDKERR RTCConferenceImpl::LeaveMediaRooms() {
    LOG(Info) << "start";
    DeviceManager::GetInstance().StopRingAndIvr();
    LocalRecorder::DisableRtcRawCallback();
    m_mediaMgr->ResetNoStreamCount();
    // Otherwise it would also listen to a later conference on the other engine.
    WakeupAdaptor::ListenToConf(false);
    return RTCAdaptor::RtcLeaveConf();
}
