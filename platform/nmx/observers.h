/*
 * Keeps the observers an application registers and feeds them from a media room. The public
 * methods fill the taps, and the frame source reaches the private overrides through
 * media::FrameReceiver. That base is private, so other code cannot use this object as a receiver
 * and gets at the source through GetFrames.
 */
#pragma once

#include <span>

#include "media/frames.h"
#include "media/tap.h"
#include "nmx/engine_settings.h"

namespace nmx {

/// The observers that get the frames of the engine's room.
class Observers final : public ISRTCMediaManager, private media::FrameReceiver {
public:
    // `m_frames` receives this object while it is still under construction. The taps are ready by
    // then, because they are declared earlier.
    explicit Observers(media::Room& room) : m_frames(room, *this) {}

    uint32_t registerAudioFrameObserver(ISRTCAudioFrameObserver* observer) override;
    uint32_t registerVideoFrameObserver(ISRTCVideoFrameObserver* observer) override;
    uint32_t registerSpecifyNodesVqeObserver(ISRTCSpecifyNodesAudioFrameObserver* observer) override;
    uint32_t registerSpecifyNodesMicInObserver(ISRTCSpecifyNodesMicInAudioFrameObserver* observer) override;
    uint32_t registerPacketFrameObserver(ISRTCPacketFrameObserver* observer) override;
    /// The callback gets pictures of what is shared.
    uint32_t SetRecordCallback(SRTCRecordCallback callback);

    media::Frames& GetFrames() { return m_frames; }

private:
    template <class Observer>
    uint32_t Set(media::Tap<Observer>& tap, const char* operation, Observer* observer);

    bool HasObserver() override;
    bool Wants(media::Tone tone) override;
    void OnSound(media::Tone tone, media::Samples& samples, uint32_t sampleRate) override;
    bool WantsPictures() override { return m_video.IsSet() || m_packets.IsSet(); }
    void OnOwnPicture(media::Picture& picture) override;
    void OnPicture(const media::Stream& stream, media::Picture& picture) override;
    // A packet observer is reason enough, because OnShared also makes packets from carried shares
    // and whiteboards.
    bool WantsShares() override { return m_recordCallback || m_packets.IsSet(); }
    void OnShared(const media::Stream& stream, media::Picture& picture) override;
    void OnBoard(const media::Stream& stream);

    using PacketEvent = void (ISRTCPacketFrameObserver::*)(SRTCPacket*);
    void Pass(PacketEvent event, std::span<const uint8_t> media);

    media::Tap<ISRTCAudioFrameObserver> m_audio;
    media::Tap<ISRTCVideoFrameObserver> m_video;
    media::Tap<ISRTCSpecifyNodesAudioFrameObserver> m_processed;
    media::Tap<ISRTCSpecifyNodesMicInAudioFrameObserver> m_microphone;
    media::Tap<ISRTCPacketFrameObserver> m_packets;
    // Atomic, because it can be replaced while frames arrive. Readers take one copy and then test
    // and call that copy.
    std::atomic<SRTCRecordCallback> m_recordCallback{nullptr};
    // Has to stay the last member. It is destroyed first, so the taps and the callback outlive the
    // source that uses them.
    media::Frames m_frames;
};

}  // namespace nmx
