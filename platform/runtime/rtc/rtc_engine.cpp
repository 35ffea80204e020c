/*
 * Carries out the library's calls on a simulated room and turns what happens there into the
 * library's events. A call is usually noted first, and a refusal from Note is returned before the
 * state changes; LeaveRoom is the exception. The room's settings are gathered in m_room.own, which
 * the mute, video and role operations update. Events reach the handler through Tell, and the
 * device callbacks post theirs to the engine's thread first. The expected order of calls is
 * initialize, JoinRoom, LeaveRoom, release, and departures from it are reported as misuse.
 */
#include "runtime/rtc/rtc_engine.h"

#include "media/records.h"
#include "media/servers.h"

using media::Tone;

namespace rtc {
namespace {

constexpr uint32_t kNotInRoom = 1;
constexpr uint32_t kInvalidArgument = 2;
constexpr uint32_t kStillInRoom = 3;
// Goes up in the constructor and down in the destructor, so it shows whether an earlier engine
// still exists.
std::atomic<uint32_t> s_count{0};  // of engines

}  // namespace

Engine::Engine() {
    // The test sees the count before the increment: the first engine sees 0 and passes, while a
    // second one made before release sees 1 and is reported.
    if (s_count++ > 0) sim::ReportMisuse("createSRtcEngine before release");
    m_room.own.usesTcp = true;  // this engine changes to TCP by itself
    media::AddDeviceListener(*this);
}
// Sources of new events are shut off here, in the body, while all members still exist. Then the
// members end in reverse order, m_events first: its destructor runs the events that are still
// queued and joins the thread, so those events can still use the room and the frames.
Engine::~Engine() {
    --s_count;
    media::RemoveDeviceListener(*this);
    m_microphoneLevel.Stop();
    m_speakerLevel.Stop();
    m_room.Leave();
}

uint32_t Engine::initialize(const SRTCInitParam* param) {
    // Noted before the null check, so a call without a parameter is recorded too.
    if (const uint32_t refusal = Note("initialize", Optional(param))) return refusal;
    if (!param) return kInvalidArgument;
    m_handler = param->handler;
    return 0;
}

// The engine frees itself, so nothing may use it or its device and media managers afterwards. It
// must not run on the engine's own thread, because the destructor joins that thread.
void Engine::release() {
    Note("release");
    if (!m_room.Look().roomId.empty()) sim::ReportMisuse("release before LeaveRoom");
    // Cleared before the delete, so that events still queued when the thread ends find no handler
    // and are dropped.
    m_handler = nullptr;
    delete this;
}

// ---- The room ----

uint32_t Engine::JoinRoom(const SRTCJoinParam* param) {
    // Has to come before the call is noted, since noting reads the fields of param.
    if (!param || !param->roomId) return kInvalidArgument;
    if (!m_handler) sim::ReportMisuse("JoinRoom before initialize");
    if (!m_room.Look().roomId.empty()) sim::ReportMisuse("JoinRoom before LeaveRoom");
    // Uses sim::NoteCall and not Note, because the room needs the whole fate and not only the
    // refusal.
    const sim::Fate fate =
        sim::NoteCall("JoinRoom", param->roomId, param->userId, param->userName, param->signature);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    // An earlier LeaveRoom may not have finished yet. The library then gets 3 and has to try
    // again.
    if (m_room.IsLeaving()) return kStillInRoom;
    // Set before Join, so that the room has the role from the start.
    m_room.own.isPlayer = param->isPlayer != 0;
    m_room.Join({.roomId = param->roomId,
                 .signature = Text(param->signature),
                 .mediaServer = media::kServers[0].address},
                fate);
    return 0;
}

// A refusal takes precedence in the result. If Note refuses with 7 while the user is in a room,
// the user leaves, 7 is returned and no onLeaveRoom follows from here. Without a refusal, the
// result is 1 if there was no room, and otherwise 0 with the event to follow.
uint32_t Engine::LeaveRoom() {
    const uint32_t refusal = Note("LeaveRoom");
    const bool wasInRoom = !m_room.Leave().empty();  // the user has left even if the call is refused
    if (refusal || !wasInRoom) return refusal ? refusal : kNotInRoom;
    m_room.AfterLeaving(
        [this] { Tell(&ISRTCEngineEventHandler::onLeaveRoom, SRTC_LEAVE_BY_USER, SRTCStatsInfo{}); });
    return 0;
}

// Only the role counts; the three unnamed numbers are neither noted nor used.
uint32_t Engine::SetUserRole(bool isPlayer, uint32_t, uint32_t, uint32_t) {
    if (const uint32_t refusal = Note("SetUserRole", isPlayer)) return refusal;
    m_room.own.isPlayer = isPlayer;
    return 0;
}

void Engine::OnJoined(const media::JoinRequest& request, const media::Person& user) {
    m_frames.Wake();
    Tell(&ISRTCEngineEventHandler::onJoinRoomSuccess, request.roomId.c_str(), user.userId.c_str());
}
// One refusal raises two events with the same code, the general error first and then the failure
// to join.
void Engine::OnRefused(const media::JoinRequest&, uint32_t error) {
    Tell(&ISRTCEngineEventHandler::onError, static_cast<int32_t>(error), "the room cannot be joined");
    Tell(&ISRTCEngineEventHandler::onJoinRoomFailure, static_cast<int32_t>(error), "refused");
}
// A loss raises a warning and then the change to reconnecting; a return raises only the change to
// connected.
void Engine::OnConnection(const std::string&, bool isUp) {
    if (!isUp) Tell(&ISRTCEngineEventHandler::onWarning, SRTC_CONN_REASON_LOST, "no way to the media server");
    Tell(&ISRTCEngineEventHandler::onConnectionChangedNotify,
         isUp ? SRTC_CONN_CONNECTED : SRTC_CONN_RECONNECTING,
         isUp ? SRTC_CONN_REASON_NONE : SRTC_CONN_REASON_LOST, "");
}
void Engine::OnConnectionFailed(const std::string&) {
    Tell(&ISRTCEngineEventHandler::onConnectionChangedNotify, SRTC_CONN_FAILED, SRTC_CONN_REASON_LOST, "");
}
// Raises the same event as LeaveRoom, but with the servers' reason, whose number is cast unchanged
// and so has to be a valid SRTCLeaveReason.
void Engine::OnRemovedByServers(const std::string&, uint32_t reason) {
    Tell(&ISRTCEngineEventHandler::onLeaveRoom, static_cast<SRTCLeaveReason>(reason), SRTCStatsInfo{});
}
void Engine::OnActiveSpeaker(const EngineId& speaker) {
    Tell(&ISRTCEngineEventHandler::onTopActiveSpeaker, speaker.c_str());
}

void Engine::OnSpeakingWhileMuted() {
    Tell(&ISRTCEngineEventHandler::onLocalAudioMutedStatusDetected);
}
// The change of state is told before the first decoded picture, both for the same room and user.
void Engine::OnFirstPicture(const std::string& roomId, const media::Stream& picture) {
    constexpr uint32_t kPlaying = 2;
    Tell(&ISRTCEngineEventHandler::onRemoteVideoStateChangedNotify, roomId.c_str(),
         picture.person.userId.c_str(), kPlaying, 0u);
    Tell(&ISRTCEngineEventHandler::onFirstRemoteVideoDecoded, roomId.c_str(), picture.person.userId.c_str(),
         picture.width, picture.height);
}

// ---- Settings ----

/// The interval is only for volumes. Streams are measured at a fixed interval.
uint32_t Engine::setStatsInterval(uint32_t interval) {
    if (const uint32_t refusal = Note("setStatsInterval", interval)) return refusal;
    m_room.SetVolumeInterval(std::chrono::milliseconds(interval));
    return 0;
}

// The caller's Note runs while the arguments are evaluated, so the call is already noted here, and
// a refused one leaves the flag alone. The microphone is then worked out from all three flags:
// after muteLocalAudio(true) and adjustRecordingVolume(0), muteLocalAudio(false) still leaves it
// off, until a volume above 0 arrives.
uint32_t Engine::SetMute(std::atomic<bool>& mute, bool isMute, uint32_t refusal) {
    if (refusal) return refusal;
    mute = isMute;
    m_room.own.hasMicrophone = !m_isSoundMuted && !m_isStreamMuted && !m_isVolumeZero;
    return 0;
}
uint32_t Engine::muteLocalAudio(bool isMute) {
    return SetMute(m_isSoundMuted, isMute, Note("muteLocalAudio", isMute));
}
uint32_t Engine::muteLocalAudioStream(uint32_t stream, bool isMute) {
    // The stream number is only noted. All streams share one flag, so the latest call decides for
    // all of them.
    return SetMute(m_isStreamMuted, isMute, Note("muteLocalAudioStream", stream, isMute));
}
uint32_t Engine::adjustRecordingVolume(uint32_t volume) {
    // Only zero matters: volume 0 mutes, while 1 and 100 have the same effect.
    return SetMute(m_isVolumeZero, volume == 0, Note("adjustRecordingVolume", volume));
}
uint32_t Engine::enableHowlingDetect(bool enable) {
    if (const uint32_t refusal = Note("enableHowlingDetect", enable)) return refusal;
    m_hearsHowling = enable;
    return 0;
}
uint32_t Engine::muteAllRemoteAudio(bool isMute) {
    if (const uint32_t refusal = Note("muteAllRemoteAudio", isMute)) return refusal;
    m_room.own.hearsOthers = !isMute;
    return 0;
}
uint32_t Engine::pushLocalVideo(bool enable) {
    if (const uint32_t refusal = Note("pushLocalVideo", enable)) return refusal;
    m_room.own.hasCamera = enable;
    // Cleared for `true` and `false` alike. The next accepted setExtCaptureInput sets it again.
    m_room.own.isExternal = false;
    return 0;
}
uint32_t Engine::setExtCaptureInput(const SRTCExternalVideoFrame* frame) {
    if (const uint32_t refusal = Note("setExtCaptureInput", Optional(frame))) return refusal;
    m_room.own.isExternal = true;
    m_frames.ShowOwn(media::PictureOf(frame));
    return 0;
}
/// After `false`, no videos arrive until the library requests videos again.
uint32_t Engine::pullAllRemoteVideo(bool enable) {
    if (const uint32_t refusal = Note("pullAllRemoteVideo", enable)) return refusal;
    if (!enable) m_room.Watch(false, {});
    return 0;
}

// Hands the room the complete list of wanted videos, one for each view, with the view's level
// turned into a number of lines. A count of 0 gives an empty list, which asks for the same as
// pullAllRemoteVideo(false).
uint32_t Engine::setupAllRemoteView(const SRTCRemoteView* views, uint32_t count) {
    if (const uint32_t refusal = Note("setupAllRemoteView", std::span(views, count), count)) return refusal;
    std::vector<media::Wish> videos;
    for (const SRTCRemoteView& view : std::span(views, count)) {
        videos.push_back({EngineId(Text(view.userId)), media::LinesOf(view.level)});
    }
    m_room.Watch(false, std::move(videos));
    return 0;
}

// ---- Measurements ----

void Engine::OnVolumes(const media::RoomMedia& flow) {
    const auto volumes = media::Volumes<SRTCVolumeInfo>(flow);
    Tell(&ISRTCEngineEventHandler::onUserVolumeStatsNotify, volumes.data(),
         static_cast<uint32_t>(volumes.size()), media::Loudest(volumes));
}

void Engine::OnMeasured(const media::RoomMedia& flow) {
    const auto sound = media::SoundStats<SRTCLocalAudioStats>(flow.network);
    // The same figures serve as both arrays, each with one entry.
    Tell(&ISRTCEngineEventHandler::onAudioStatsNotify, &sound, 1u, &sound, 1u);
    const auto sent = media::PictureStats<SRTCLocalVideoStats>(flow.sent, flow.network);
    const auto received = media::PictureStats<SRTCRemoteVideoStats>(flow.received, flow.network);
    Tell(&ISRTCEngineEventHandler::onVideoStatsNotify, sent.data(), static_cast<uint32_t>(sent.size()),
         received.data(), static_cast<uint32_t>(received.size()));
    const auto own = media::QualityOf<SRTCQualityInfo>(flow, flow.user.userId);
    const auto others = media::ReceivedQualities<SRTCQualityInfo>(flow);
    Tell(&ISRTCEngineEventHandler::onNetworkQualityNotify, &own, 1u, others.data(),
         static_cast<uint32_t>(others.size()));
}

void Engine::OnPackets(const std::string&, uint64_t count) {
    // Only the count is filled in; the first member keeps its default value.
    const SRTCPacketCountInfo info{{}, count};
    Tell(&ISRTCEngineEventHandler::onMediaRecvPacketCount, &info);
}

// ---- Devices ----

void Engine::OnDevice(sim::DeviceKind kind, const media::Device& device, bool isPlugged) {
    // The event runs later on the engine's thread, so the id is copied: the reference to the
    // device need not be valid by then. The kind is cast by number, so sim::DeviceKind and
    // SRTCDeviceType have to agree in their values.
    m_events.Post([this, kind, id = device.id, isPlugged] {
        Tell(&ISRTCEngineEventHandler::onDeviceStateChangedNotify, id.c_str(),
             static_cast<SRTCDeviceType>(kind), isPlugged ? SRTC_DEVICE_ADDED : SRTC_DEVICE_REMOVED);
    });
}

void Engine::OnFault(sim::DeviceKind kind, uint32_t error) {
    enum State : uint32_t { kCapturing = 1, kFailed = 2 };
    if (kind != sim::DeviceKind::Camera) return;  // this engine reports failures of cameras only
    m_events.Post([this, error] {
        // Error 0 means that the camera works: it gives state 1 with 0, while error 5 gives state
        // 2 with 5.
        Tell(&ISRTCEngineEventHandler::onLocalVideoStateChangedNotify, error ? kFailed : kCapturing, error);
    });
}

void Engine::OnHowling(bool isOn) {
    // Tested when the howling changes and not when the event runs, so an event that is already
    // queued still arrives after the detection is switched off.
    if (!m_hearsHowling) return;
    m_events.Post([this, isOn] {
        Tell(isOn ? &ISRTCEngineEventHandler::onHowlingUpDetected
                  : &ISRTCEngineEventHandler::onHowlingDownDetected,
             1u);
    });
}

// ---- Frames ----

uint32_t Engine::registerAudioFrameObserver(ISRTCAudioFrameObserver* observer) {
    if (const uint32_t refusal = Note("registerAudioFrameObserver", observer != nullptr)) return refusal;
    m_audio.Set(observer);
    // Wakes the frames, as joining a room does, so it does not matter whether the observer or the
    // room comes first.
    m_frames.Wake();
    return 0;
}
uint32_t Engine::registerVideoFrameObserver(ISRTCVideoFrameObserver* observer) {
    if (const uint32_t refusal = Note("registerVideoFrameObserver", observer != nullptr)) return refusal;
    m_video.Set(observer);
    m_frames.Wake();
    return 0;
}

// Lets through the two tones that OnSound can deliver. OnSound treats everything but Record as
// mixed, so a tone added here needs a branch there.
bool Engine::Wants(Tone tone) {
    return m_audio.IsSet() && (tone == Tone::Record || tone == Tone::Mixed);
}
void Engine::OnSound(Tone tone, media::Samples& samples, uint32_t sampleRate) {
    auto frame = media::SoundFrame<SRTCAudioFrame>(samples, sampleRate);
    m_audio.Call([&](auto& observer) {
        return tone == Tone::Record ? observer.onRecordAudioFrame(&frame)
                                    : observer.onMixedAudioFrame(&frame);
    });
}

void Engine::OnOwnPicture(media::Picture& picture) {
    auto frame = media::PictureFrame<SRTCVideoFrame>(picture);
    m_video.Call([&](auto& observer) {
        // The observer is asked first, and gets the picture only if it needs one; otherwise the
        // result is false.
        return observer.needCaptureVideoFrame() && observer.onCaptureVideoFrame(&frame);
    });
}
void Engine::OnPicture(const media::Stream& stream, media::Picture& picture) {
    auto frame = media::PictureFrame<SRTCVideoFrame>(picture);
    m_video.Call([&](auto& observer) {
        return observer.needRenderVideoFrame() &&
               observer.onRenderVideoFrame(stream.person.userId.c_str(), &frame);
    });
}

}  // namespace rtc

// A refused call gives null and creates no engine. Otherwise the library gets the outer wrapper,
// and has to end the engine with release, as the destructor is private.
sorvik::rtc::ISRTCEngine* createSRtcEngine() {
    return rtc::Note("createSRtcEngine") ? nullptr : (new rtc::Engine)->Outside();
}

int testConfig(const char* config) {
    return static_cast<int>(rtc::Note("testConfig", config));
}

const char* getVersion() {
    return "1.0";
}
