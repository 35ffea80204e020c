/*
 * Hands the sound, pictures and shares of a room to the observers that an application registers,
 * after converting them to the SDK's frame structures. Registering puts an observer in its tap and
 * wakes `m_frames`, which was given this object as its receiver. Wants and its relatives say which
 * media are needed, and the On methods deliver them. Pass derives packets from the same media for
 * the packet observer. The record callback is separate: it gets shares and drawn whiteboards, but
 * no camera pictures.
 */
#include "nmx/observers.h"

#include <algorithm>
#include <array>
#include <optional>

#include "media/records.h"
#include "oko_conf_sdk/conf.h"
#include "sim/world_state.h"

using media::Tone;

namespace nmx {

template <class Observer>
uint32_t Observers::Set(media::Tap<Observer>& tap, const char* operation, Observer* observer) {
    // A refused call returns here, and the tap keeps the observer it had. A null observer takes
    // the same path as any other and is noted as false.
    if (const uint32_t refusal = Note(operation, observer != nullptr)) return refusal;
    tap.Set(observer);
    // Wake comes after the tap has changed, so whatever it sets going finds the new state.
    m_frames.Wake();
    return 0;
}

uint32_t Observers::registerAudioFrameObserver(ISRTCAudioFrameObserver* observer) {
    return Set(m_audio, "registerAudioFrameObserver", observer);
}
uint32_t Observers::registerVideoFrameObserver(ISRTCVideoFrameObserver* observer) {
    return Set(m_video, "registerVideoFrameObserver", observer);
}
uint32_t Observers::registerSpecifyNodesVqeObserver(ISRTCSpecifyNodesAudioFrameObserver* observer) {
    return Set(m_processed, "registerSpecifyNodesVqeObserver", observer);
}
uint32_t Observers::registerSpecifyNodesMicInObserver(ISRTCSpecifyNodesMicInAudioFrameObserver* observer) {
    return Set(m_microphone, "registerSpecifyNodesMicInObserver", observer);
}
uint32_t Observers::registerPacketFrameObserver(ISRTCPacketFrameObserver* observer) {
    return Set(m_packets, "registerPacketFrameObserver", observer);
}
uint32_t Observers::SetRecordCallback(SRTCRecordCallback callback) {
    // The callback sits in an atomic instead of a Tap, so the steps of Set are repeated here in
    // the same order: note, store, wake.
    if (const uint32_t refusal = Note("setRecordCallback", callback != nullptr)) return refusal;
    m_recordCallback = callback;
    m_frames.Wake();
    return 0;
}

bool Observers::HasObserver() {
    return m_audio.IsSet() || m_video.IsSet() || m_processed.IsSet() || m_microphone.IsSet() ||
           m_packets.IsSet() || m_recordCallback;
}

// ---- Sound ----

bool Observers::Wants(Tone tone) {
    // A packet observer alone makes Record and Playback wanted, because OnSound derives packets
    // from these two tones. The other tones depend on the answer of their own observer.
    switch (tone) {
        case Tone::Microphone:
            return m_microphone.Call([](auto& observer) { return observer.needSpecifyNodesAudioFrame(); });
        case Tone::Processed:
            return m_processed.Call([](auto& observer) { return observer.needSpecifyNodesAudioFrame(); });
        case Tone::Record:
            return m_packets.IsSet() ||
                   m_audio.Call([](auto& observer) { return observer.needRecordAudioFrame(); });
        case Tone::Playback:
            return m_packets.IsSet() ||
                   m_audio.Call([](auto& observer) { return observer.needPlaybackAudioFrame(); });
        case Tone::Mixed:
            return m_audio.Call([](auto& observer) { return observer.needMixedAudioFrame(); });
    }
    return false;
}

void Observers::OnSound(Tone tone, media::Samples& samples, uint32_t sampleRate) {
    auto frame = media::SoundFrame<SRTCAudioFrame>(samples, sampleRate);
    // A view of the samples, not a copy. The packets therefore show the samples as they are at the
    // moment of Pass.
    const std::span bytes(reinterpret_cast<const uint8_t*>(samples.data()), frame.dataLength);
    switch (tone) {
        case Tone::Microphone:
            m_microphone.Call([&](auto& observer) { return observer.onSpecifyNodesMicInAudioFrame(&frame); });
            return;
        case Tone::Processed:
            m_processed.Call([&](auto& observer) { return observer.onSpecifyNodesVQEAudioFrame(&frame); });
            return;
        case Tone::Record:
            // The need is asked again, because Wants is also true when there is just a packet
            // observer. An audio observer that declined this tone must not get it.
            m_audio.Call([&](auto& observer) {
                return observer.needRecordAudioFrame() && observer.onRecordAudioFrame(&frame);
            });
            // Outgoing sound becomes a packet after the observer has had it. Playback does the
            // reverse, as sound is received before it is heard. Since `bytes` views the samples,
            // the order can decide what a packet contains.
            return Pass(&ISRTCPacketFrameObserver::onSendAudioPacket, bytes);
        case Tone::Playback:
            Pass(&ISRTCPacketFrameObserver::onRecvAudioPacket, bytes);
            m_audio.Call([&](auto& observer) {
                return observer.needPlaybackAudioFrame() && observer.onPlaybackAudioFrame(&frame);
            });
            return;
        case Tone::Mixed:
            m_audio.Call([&](auto& observer) { return observer.onMixedAudioFrame(&frame); });
            return;
    }
}

// ---- Pictures ----

void Observers::OnOwnPicture(media::Picture& picture) {
    m_video.Call([&](auto& observer) {
        const SRTCCaptureInfo camera{0, SRTCCaptureInfo::kCameraStream};
        auto frame = media::PictureFrame<SRTCVideoFrame>(picture);
        // WantsPictures does not ask the observer what it needs, so that happens here, for each
        // picture.
        return observer.needCaptureVideoFrame() && observer.onCaptureVideoFrame(&camera, &frame);
    });
    Pass(&ISRTCPacketFrameObserver::onSendVideoPacket, picture.data);
}

/// Shares are left out here, and go to the recording's callback. In a frame, nothing would tell a share from
/// the video of the participant who shares.
void Observers::OnPicture(const media::Stream& stream, media::Picture& picture) {
    // This stands before the test for shares, so a share that arrives here still yields a packet
    // although the video observer does not see it.
    Pass(&ISRTCPacketFrameObserver::onRecvVideoPacket, picture.data);
    if (stream.isShare) return;
    m_video.Call([&](auto& observer) {
        auto frame = media::PictureFrame<SRTCVideoFrame>(picture);
        return observer.needRenderVideoFrame() &&
               observer.onRenderVideoFrame(stream.watchedAs.c_str(), &frame);
    });
}

void Observers::OnShared(const media::Stream& stream, media::Picture& picture) {
    // For a whiteboard, `picture` is not used: OnBoard draws the page itself.
    if (stream.isBoard) return OnBoard(stream);
    if (stream.isCarried && stream.isOwn) {
        Pass(&ISRTCPacketFrameObserver::onSendVideoPacket, picture.data);
    }
    constexpr uint32_t kI420 = 2;
    const tagOkoRecordBitmap bitmap{1,     picture.data.data(), picture.width, picture.height,
                                    kI420, stream.person.userNo};
    // The callback is loaded once into a local. If it were read again for the call, another thread
    // could have set it to null after the test.
    if (const SRTCRecordCallback callback = m_recordCallback) callback(CONF_COMPONENT_AS, &bitmap);
}

/// The picture does not say who owns the whiteboard. That was reported when the whiteboard began.
void Observers::OnBoard(const media::Stream& stream) {
    constexpr uint32_t kWidth = 640;
    constexpr uint32_t kHeight = 360;
    constexpr uint32_t kBgra = 0;
    std::optional<sim::Picture> drawn;
    {
        // The page is drawn into a picture of its own inside this block. Neither the observer nor
        // the callback then runs while the Access is held.
        sim::Access world;
        sim::Meeting* meeting = world.UsersMeeting();
        if (const sim::Page* page = meeting ? meeting->papers.Shown() : nullptr)
            drawn = page->Draw(kWidth, kHeight);
    }
    // Without a meeting or a shown page there is nothing to deliver, neither a packet nor a
    // bitmap.
    if (!drawn) return;
    if (stream.isCarried) {
        // BGRA takes four bytes for each pixel: 640 x 360 x 4 = 921600. Pass uses the first 1000
        // of them.
        const size_t size = size_t{4} * drawn->Width() * drawn->Height();
        Pass(stream.isOwn ? &ISRTCPacketFrameObserver::onSendVideoPacket
                          : &ISRTCPacketFrameObserver::onRecvVideoPacket,
             {static_cast<const uint8_t*>(drawn->Data()), size});
    }
    const SRTCRecordCallback callback = m_recordCallback;
    if (!callback) return;
    const tagOkoRecordBitmap bitmap{1, drawn->Data(), drawn->Width(), drawn->Height(), kBgra, 0};
    callback(CONF_COMPONENT_WB, &bitmap);
}

// ---- Packets ----

/// Passes on one packet for each frame. It stands for all packets of the frame.
void Observers::Pass(PacketEvent event, std::span<const uint8_t> media) {
    constexpr size_t kPayload = 1000;
    m_packets.Call([&](auto& observer) {
        // The observer gets a copy, so what it does to the packet does not reach the media. The
        // buffer holds 1200 bytes for at most 1000 of media, which leaves an observer at least 200
        // to lengthen the packet. For example, 921600 bytes of media give a size of 1000, and 640
        // bytes give 640. The buffer is gone after the call.
        std::array<uint8_t, kPayload + 200> buffer{};
        const size_t size = std::min(media.size(), kPayload);
        std::copy_n(media.begin(), size, buffer.begin());
        SRTCPacket packet{buffer.data(), static_cast<uint32_t>(size), buffer.size()};
        (observer.*event)(&packet);
        // The packet events return void, so the result for the tap is fixed.
        return true;
    });
}

}  // namespace nmx
