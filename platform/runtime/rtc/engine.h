/*
 * Presents the simulated world to the library as a call engine. The library's calls come in
 * through the public overrides, and news of the room and the devices comes back through the
 * private listener methods, for which Tell raises the matching event of the library's handler. The
 * room is built with this object as its listener and with the event thread.
 */
#pragma once

#include "media/room.h"
#include "runtime/rtc/devices.h"
#include "sim/activity.h"

namespace rtc {

/// The engine as a view of the simulated world. Its events come from a thread of its own, which ends with it.
class Engine final : public EngineSettings,
                     private ISRTCMediaManager,
                     private media::RoomListener,
                     private media::DeviceListener {
public:
    Engine();

    uint32_t initialize(const SRTCInitParam* param) override;
    void release() override;
    ISRTCAudioDeviceManager* getAudioDeviceManager() override { return &m_audioDevices; }
    ISRTCVideoDeviceManager* getVideoDeviceManager() override { return &m_videoDevices; }
    ISRTCMediaManager* getMediaManager() override { return this; }

    uint32_t JoinRoom(const SRTCJoinParam* param) override;
    uint32_t LeaveRoom() override;
    uint32_t setupAllRemoteView(const SRTCRemoteView* views, uint32_t count) override;

private:
    // Private, so outside code can neither delete an engine nor put one on the stack.
    ~Engine();

    /// On the engine's thread.
    template <class... Params, class... Args>
    void Tell(void (ISRTCEngineEventHandler::*event)(Params...), const Args&... args) {
        // The handler is read once into a local, so it cannot become null between the test and the
        // call.
        if (ISRTCEngineEventHandler* handler = m_handler) (handler->*event)(args...);
    }

    void OnJoined(const media::JoinRequest& request, const media::Person& user) override;
    void OnRefused(const media::JoinRequest& request, uint32_t error) override;
    void OnConnection(const std::string& roomId, bool isUp) override;
    void OnFloor(const std::string& participantId) override;
    void OnDevice(sim::DeviceKind kind, const media::Device& device, bool isPlugged) override;

    uint32_t registerAudioFrameObserver(ISRTCAudioFrameObserver* observer) override;
    uint32_t registerVideoFrameObserver(ISRTCVideoFrameObserver* observer) override;

    std::atomic<ISRTCEngineEventHandler*> m_handler{nullptr};
    AudioDevices m_audioDevices;
    VideoDevices m_videoDevices;
    // Built before m_events, so the room's constructor may keep the reference but must not use the
    // thread yet.
    media::Room m_room{sim::MediaEngine::Rtc, *this, m_events};
    sim::EventThread m_events{"rtc"};  // ends first
};

}  // namespace rtc
