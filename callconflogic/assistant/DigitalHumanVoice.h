#pragma once

#include <atomic>
#include <cstdint>

namespace sorvik::nmx {
struct SRTCAudioFrame;
}

/// Puts the speech of the digital human from AudioMix into the media engine's frames, in place of their own
/// sound. DIGITAL_HUMAN_START_SPEAKING and DIGITAL_HUMAN_STOP_SPEAKING tell when the digital human begins and
/// stops speaking.
class DigitalHumanVoice {
public:
    enum Place : uint32_t {
        NOWHERE,
        MICROPHONE,   ///< every participant hears it
        LOUDSPEAKER,  ///< only the user hears it
    };

    // ---- Logic thread ----
    void SpeakInto(Place place);
    bool IsFor(Place place) const { return m_place == place; }
    /// Whether there is a link to the speech service. Without one, an interpreter who only listens hears the
    /// conference. The sound of the microphone is replaced all the same, because the user does not expect to
    /// be heard.
    void SetReady(bool isReady) { m_isReady = isReady; }
    /// After this time without speech, the digital human counts as silent.
    void SetSilenceTime(uint32_t milliseconds) { m_digitalSilenceTime = milliseconds; }
    void SetSpeaking(bool isSpeaking);
    bool IsSpeaking() const { return m_isSpeaking; }
    /// Of the frames that the speech is put into; 0 before the first one.
    uint32_t GetSampleRate() const { return m_sampleRate; }

    /// Called every 10 ms on the engine's threads, with a frame of this place.
    void MixAvaTrixTtsData(Place place, const sorvik::nmx::SRTCAudioFrame& frame);

private:
    void HandleFrameMixed(bool hasTTSAudio);

    std::atomic<Place> m_place{NOWHERE};
    std::atomic<bool> m_isReady{false};
    std::atomic<uint32_t> m_digitalSilenceTime{5000};
    std::atomic<bool> m_isSpeaking{false};
    std::atomic<uint32_t> m_sampleRate{0};
    std::atomic<uint32_t> m_slienceCnt{0};  // frames without speech in a row
    std::atomic<uint32_t> m_frameCount{0};
};
