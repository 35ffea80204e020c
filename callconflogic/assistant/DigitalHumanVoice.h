#pragma once

#include <atomic>
#include <cstdint>

namespace sorvik::nmx {
struct SRTCAudioFrame;
}

/// The speech of the digital human on its way from AudioMix into the frames of the media engine, whose own
/// sound it takes the place of. Whether it speaks just now is told by DIGITAL_HUMAN_START_SPEAKING and
/// DIGITAL_HUMAN_STOP_SPEAKING.
class DigitalHumanVoice {
public:
    enum Place : uint32_t {
        NOWHERE,
        MICROPHONE,   ///< the conference hears it
        LOUDSPEAKER,  ///< only the user does
    };

    // ---- Logic thread ----
    void SpeakInto(Place place);
    bool IsFor(Place place) const { return m_place == place; }
    /// After so much silence it no longer speaks.
    void SetSilenceTime(uint32_t milliseconds) { m_digitalSilenceTime = milliseconds; }
    void SetSpeaking(bool isSpeaking);
    bool IsSpeaking() const { return m_isSpeaking; }

    /// A frame of the place's, every 10 ms. The engine's threads.
    void MixAvaTrixTtsData(Place place, const sorvik::nmx::SRTCAudioFrame& frame);

private:
    void HandleFrameMixed(bool hasTTSAudio);

    std::atomic<Place> m_place{NOWHERE};
    std::atomic<uint32_t> m_digitalSilenceTime{5000};
    std::atomic<bool> m_isSpeaking{false};
    std::atomic<uint32_t> m_slienceCnt{0};  // frames without speech, one after the other
    std::atomic<uint32_t> m_frameCount{0};
};
