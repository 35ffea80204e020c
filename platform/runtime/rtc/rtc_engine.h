/*
 * Joins the library's engine interface to the simulated room, its frames, its level meters and the
 * devices. The library never gets the engine or its managers directly, but the WithManners objects
 * that are built around them. Calls pass through these to the public overrides, which change the
 * atomic flags and the room; news comes back through the private overrides and Tell. The order of
 * the members matters, because later ones are built from earlier ones and the event thread has to
 * end before the rest.
 */
#pragma once

#include "media/frames.h"
#include "media/room.h"
#include "media/tap.h"
#include "runtime/rtc/rtc_devices.h"
#include "sim/activity.h"
#include "with_manners.h"

namespace rtc {

/// The engine as a view of the simulated world. Its events come from a separate thread, which ends with the
/// engine.
class Engine final : public EngineSettings,
                     private ISRTCMediaManager,
                     private media::FrameReceiver,
                     private media::RoomListener,
                     private media::DeviceListener {
public:
    Engine();

    uint32_t initialize(const SRTCInitParam* param) override;
    void release() override;
    ISRTCAudioDeviceManager* getAudioDeviceManager() override { return &m_outsideAudioDevices; }
    ISRTCVideoDeviceManager* getVideoDeviceManager() override { return &m_outsideVideoDevices; }
    ISRTCMediaManager* getMediaManager() override { return &m_outsideMedia; }
    ISRTCEngine* Outside() { return &m_outsideEngine; }  ///< as the library gets it

    uint32_t JoinRoom(const SRTCJoinParam* param) override;
    uint32_t LeaveRoom() override;
    uint32_t SetUserRole(bool isPlayer, uint32_t, uint32_t, uint32_t) override;
    uint32_t setStatsInterval(uint32_t interval) override;

    uint32_t muteLocalAudio(bool isMute) override;
    uint32_t muteLocalAudioStream(uint32_t stream, bool isMute) override;
    uint32_t adjustRecordingVolume(uint32_t volume) override;
    uint32_t enableHowlingDetect(bool enable) override;
    uint32_t muteAllRemoteAudio(bool isMute) override;
    uint32_t pushLocalVideo(bool enable) override;
    uint32_t setExtCaptureInput(const SRTCExternalVideoFrame* frame) override;
    uint32_t pullAllRemoteVideo(bool enable) override;
    uint32_t setupAllRemoteView(const SRTCRemoteView* views, uint32_t count) override;

private:
    ~Engine();

    /// To be called on the engine's thread.
    template <class... Params, class... Args>
    void Tell(void (ISRTCEngineEventHandler::*event)(Params...), const Args&... args) {
        // Reads the handler once, so that release cannot clear it between the test and the call.
        // Without a handler the event is dropped. The types of the arguments are deduced apart
        // from those of the event, so the usual conversions apply, such as from "" to const char*.
        if (ISRTCEngineEventHandler* handler = m_handler) (handler->*event)(args...);
    }

    /// Three operations mute the user, who is heard only if none of them does.
    uint32_t SetMute(std::atomic<bool>& mute, bool isMute, uint32_t refusal);

    void OnJoined(const media::JoinRequest& request, const media::Person& user) override;
    void OnRefused(const media::JoinRequest& request, uint32_t error) override;
    void OnConnection(const std::string& roomId, bool isUp) override;
    void OnConnectionFailed(const std::string& roomId) override;
    void OnRemovedByServers(const std::string& roomId, uint32_t reason) override;
    void OnActiveSpeaker(const EngineId& speaker) override;
    void OnSpeakingWhileMuted() override;
    void OnFirstPicture(const std::string& roomId, const media::Stream& picture) override;
    void OnVolumes(const media::RoomMedia& flow) override;
    void OnMeasured(const media::RoomMedia& flow) override;
    void OnPackets(const std::string& roomId, uint64_t count) override;
    void OnDevice(sim::DeviceKind kind, const media::Device& device, bool isPlugged) override;
    void OnFault(sim::DeviceKind kind, uint32_t error) override;
    void OnHowling(bool isOn) override;

    uint32_t registerAudioFrameObserver(ISRTCAudioFrameObserver* observer) override;
    uint32_t registerVideoFrameObserver(ISRTCVideoFrameObserver* observer) override;
    // One observer of either kind is enough, while WantsPictures asks for the video observer
    // alone.
    bool HasObserver() override { return m_audio.IsSet() || m_video.IsSet(); }
    bool Wants(media::Tone tone) override;
    void OnSound(media::Tone tone, media::Samples& samples, uint32_t sampleRate) override;
    bool WantsPictures() override { return m_video.IsSet(); }
    void OnOwnPicture(media::Picture& picture) override;
    void OnPicture(const media::Stream& stream, media::Picture& picture) override;

    // Null until initialize and again from release on. Atomic, because the library's calls write
    // it while the engine's thread reads it.
    std::atomic<ISRTCEngineEventHandler*> m_handler{nullptr};
    std::atomic<bool> m_hearsHowling{false};
    // These three flags are kept apart so that lifting one mute does not lift the others; SetMute
    // combines them.
    std::atomic<bool> m_isSoundMuted{false};
    std::atomic<bool> m_isStreamMuted{false};
    std::atomic<bool> m_isVolumeZero{false};
    media::Tap<ISRTCAudioFrameObserver> m_audio;
    media::Tap<ISRTCVideoFrameObserver> m_video;
    // The room, and the meters below, receive m_events before it is constructed. Their
    // constructors may keep the reference but must not post to it.
    media::Room m_room{sim::MediaEngine::Rtc, *this, m_events};
    // Has to follow m_room, which it is built from, as do the two meters.
    media::Frames m_frames{m_room, *this};
    media::LevelMeter m_microphoneLevel{
        m_room, sim::DeviceKind::Microphone, m_events,
        [this](uint32_t level) { Tell(&ISRTCEngineEventHandler::onLocalAudioLevel, level, 0u); }};
    media::LevelMeter m_speakerLevel{m_room, sim::DeviceKind::Speaker, m_events, [this](uint32_t level) {
                                         // The speaker's level goes into the second field: a level
                                         // of 40 is sent as {0, 40}. The struct is local, so the
                                         // pointer is valid only during the event.
                                         const SRTCLocalAudioLevels levels{0, level};
                                         Tell(&ISRTCEngineEventHandler::onLocalAudioLevels, &levels);
                                     }};
    // Keeps references to the two meters, so it has to be declared after them.
    AudioDevices m_audioDevices{m_microphoneLevel, m_speakerLevel};
    VideoDevices m_videoDevices;
    // The engine and its parts as the library gets them.
    WithManners<ISRTCEngine> m_outsideEngine{*this};
    WithManners<ISRTCAudioDeviceManager> m_outsideAudioDevices{m_audioDevices};
    WithManners<ISRTCVideoDeviceManager> m_outsideVideoDevices{m_videoDevices};
    WithManners<ISRTCMediaManager> m_outsideMedia{*this};
    // As the last member it is destroyed first. Its destructor finishes the queued events and
    // joins the thread while the members that those events use still exist.
    sim::EventThread m_events{"rtc"};  // ends first
};

}  // namespace rtc
