/*
 * Offers the SRTC engine interface on top of a simulated room and simulated devices. Calls such as
 * LeaveRoom are first noted, and a nonzero answer is returned as the error code before anything
 * else happens. What happens in the room or to a device comes in through the On... methods, which
 * turn it into calls of ISRTCEngineEventHandler. An engine listens for devices from its
 * construction until release, which deletes it.
 */
#include "runtime/rtc/engine.h"

namespace rtc {
namespace {

constexpr uint32_t kNotInRoom = 1;
constexpr uint32_t kInvalidArgument = 2;

}  // namespace

Engine::Engine() {
    media::AddDeviceListener(*this);
}
// Stops listening first, so that no device change reaches an engine that is being taken apart.
Engine::~Engine() {
    media::RemoveDeviceListener(*this);
    m_room.Leave();
}

uint32_t Engine::initialize(const SRTCInitParam* param) {
    // Noted before the null check, so a call without parameters is noted too, and a refusal takes
    // precedence over kInvalidArgument.
    if (const uint32_t refusal = Note("initialize", Optional(param))) return refusal;
    if (!param) return kInvalidArgument;
    m_handler = param->handler;
    return 0;
}

void Engine::release() {
    Note("release");
    m_handler = nullptr;
    // The engine has to come from new, as in createSRtcEngine. Neither this method nor the caller
    // may use it afterwards.
    delete this;
}

// ---- The room ----

uint32_t Engine::JoinRoom(const SRTCJoinParam* param) {
    // Checked before the call is noted, so a join without a room ID leaves no note and returns 2.
    if (!param || !param->roomId) return kInvalidArgument;
    const sim::Fate fate = sim::NoteCall("JoinRoom", param->roomId, param->userId, param->userName);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    // The fate goes along with the request. The 0 below only means that the join was accepted for
    // processing; the outcome is told by OnJoined or OnRefused.
    m_room.Join({.roomId = param->roomId, .signature = Text(param->signature)}, fate);
    return 0;
}

uint32_t Engine::LeaveRoom() {
    if (const uint32_t refusal = Note("LeaveRoom")) return refusal;
    // An empty result means that there was no room to leave. The caller then gets 1, and no
    // onLeaveRoom follows.
    if (m_room.Leave().empty()) return kNotInRoom;
    m_events.Post(
        [this] { Tell(&ISRTCEngineEventHandler::onLeaveRoom, SRTC_LEAVE_BY_USER, SRTCStatsInfo{}); });
    return 0;
}

void Engine::OnJoined(const media::JoinRequest& request, const media::Person& user) {
    Tell(&ISRTCEngineEventHandler::onJoinRoomSuccess, request.roomId.c_str(), user.userId.c_str());
}
void Engine::OnRefused(const media::JoinRequest&, uint32_t error) {
    Tell(&ISRTCEngineEventHandler::onJoinRoomFailure, static_cast<int32_t>(error), "refused");
}
// A lost connection is told as reconnecting, not as leaving: the engine stays in the room, and a
// later call with true reports it as connected.
void Engine::OnConnection(const std::string&, bool isUp) {
    Tell(&ISRTCEngineEventHandler::onConnectionChangedNotify,
         isUp ? SRTC_CONN_CONNECTED : SRTC_CONN_RECONNECTING,
         isUp ? SRTC_CONN_REASON_NONE : SRTC_CONN_REASON_LOST, "");
}
void Engine::OnFloor(const std::string& participantId) {
    Tell(&ISRTCEngineEventHandler::onTopActiveSpeaker, participantId.c_str());
}

// Only notes the views. `views` must point to at least `count` elements.
uint32_t Engine::setupAllRemoteView(const SRTCRemoteView* views, uint32_t count) {
    return Note("setupAllRemoteView", std::span(views, count), count);
}

// ---- Devices ----

void Engine::OnDevice(sim::DeviceKind kind, const media::Device& device, bool isPlugged) {
    // Copies the ID, because the device may be gone when the event runs. The cast below needs
    // sim::DeviceKind and SRTCDeviceType to have the same numbers.
    m_events.Post([this, kind, id = device.id, isPlugged] {
        Tell(&ISRTCEngineEventHandler::onDeviceStateChangedNotify, id.c_str(),
             static_cast<SRTCDeviceType>(kind), isPlugged ? SRTC_DEVICE_ADDED : SRTC_DEVICE_REMOVED);
    });
}

// ---- Frames ----

uint32_t Engine::registerAudioFrameObserver(ISRTCAudioFrameObserver* observer) {
    // Notes only whether an observer was given. The pointer itself is not kept, so the engine sets
    // no demands on its lifetime.
    return Note("registerAudioFrameObserver", observer != nullptr);
}
uint32_t Engine::registerVideoFrameObserver(ISRTCVideoFrameObserver* observer) {
    return Note("registerVideoFrameObserver", observer != nullptr);
}

}  // namespace rtc

sorvik::rtc::ISRTCEngine* createSRtcEngine() {
    // A refusal shows as a null pointer, since there is no other way to return it. Otherwise the
    // caller ends the engine with release.
    return rtc::Note("createSRtcEngine") ? nullptr : new rtc::Engine;
}

int testConfig(const char* config) {
    return static_cast<int>(rtc::Note("testConfig", config));
}

const char* getVersion() {
    return "1.0";
}
