#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <mutex>
#include <vector>

#include "nmx_sdk/stats.h"

/// Mixes frames of synthetic speech into the sound of the microphone, so that both reach the conference as
/// one stream. Any thread: speech is made on one, and media threads take it.
class AudioMix {
public:
    static AudioMix& GetInstance();

    /// Appends a copy of 16-bit samples; the oldest frame goes when far too many wait.
    void PushAudioData(const int16_t* samples, size_t count);
    /// Mixes the oldest frame into a recorded block of the same length. False when none was used up.
    bool MixAudioData(int16_t* block, size_t count);
    void ClearAudioDatalist();

    // Without a working microphone nothing is kept or mixed, unless it goes to the loudspeaker.
    void SetNeedsMicrophone(bool needsMicrophone) { m_needsMicrophone = needsMicrophone; }
    void HandleMicRecordErrNotify(const sorvik::nmx::SRTCMicRecordErrInfo& error);
    void HandleSysApiErrNotify(uint32_t type, uint32_t error);

private:
    using Frame = std::vector<int16_t>;

    AudioMix() = default;
    bool IsCutOff() const { return m_isMicErr && m_needsMicrophone; }

    std::mutex m_mutex;
    std::deque<Frame> m_frames;
    std::atomic<bool> m_isMicErr{false};
    std::atomic<bool> m_needsMicrophone{true};
    std::atomic<uint32_t> m_emptyCalls{0};
};
