#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <mutex>
#include <vector>

#include "nmx_sdk/stats.h"

/// Mixes frames of synthetic speech into the sound of the microphone, so that both reach the conference as
/// one stream. Any thread may call it: one thread makes the speech, and media threads take it.
class AudioMix {
public:
    static AudioMix& GetInstance();

    /// Adds a frame: a copy of these 16-bit samples. If far too many frames are waiting, the oldest one is
    /// removed.
    void PushAudioData(const int16_t* samples, size_t count);
    /// Mixes the oldest frame into a recorded block of the same length. Returns false if no frame was used.
    bool MixAudioData(int16_t* block, size_t count);
    void ClearAudioDatalist();

    // Sets whether the speech needs a working microphone. It does not if it is played by the loudspeaker. If
    // it does, frames are dropped while the microphone does not work.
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
