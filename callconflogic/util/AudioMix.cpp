/*
 * Queues frames of speech under a mutex and adds one to each recorded block that asks for it.
 * Samples are mixed after the lock is released, so the media thread holds it only briefly. The
 * error handlers share an atomic flag that, while the speech needs the microphone, turns new
 * frames away and leaves blocks unchanged.
 */
#include "util/AudioMix.h"

#include "util/Log.h"

namespace {

constexpr size_t kMaxFrames = 60000;  // of 10 ms each: ten minutes of speech
constexpr uint32_t kEmptyLogInterval = 2048;
constexpr uint32_t kRecordingFailed = 8;

/// Adds two samples. Large sums are reduced so that they fit into 16 bits.
int16_t Mix(int32_t a, int32_t b) {
    // The product term keeps the sum in range without clipping: 20000 and 20000 give 40000 - 12207
    // = 27793, and twice -32768 gives -32768.
    const int32_t sum = a < 0 && b < 0 ? a + b + a * b / 32768 : a + b - a * b / 32767;
    return static_cast<int16_t>(sum);
}

}  // namespace

AudioMix& AudioMix::GetInstance() {
    static auto& instance = *new AudioMix;
    return instance;
}

void AudioMix::PushAudioData(const int16_t* samples, size_t count) {
    if (!samples || IsCutOff()) return;
    Frame frame(samples, samples + count);
    Frame dropped;  // declared before the lock, so that it is freed after the lock is released
    const std::lock_guard lock(m_mutex);
    if (m_frames.size() > kMaxFrames) {
        dropped = std::move(m_frames.front());
        m_frames.pop_front();
    }
    m_frames.push_back(std::move(frame));
}

bool AudioMix::MixAudioData(int16_t* block, size_t count) {
    Frame frame;
    {
        const std::lock_guard lock(m_mutex);
        if (m_frames.empty()) {
            if (m_emptyCalls++ % kEmptyLogInterval == 0) LOG(Info) << "IsEmpty!";
            return false;
        }
        if (block) {
            frame = std::move(m_frames.front());
            m_frames.pop_front();
        }
    }
    if (!block) {
        LOG(Error) << "Callback data is null!";
        return false;
    }
    // The frame has already left the queue, so one of another length is lost.
    if (frame.size() != count) {
        LOG(Error) << "buffLen: " << frame.size() << " not equal dataLen:" << count;
        return false;
    }
    if (IsCutOff()) return true;
    for (size_t i = 0; i < count; ++i) block[i] = Mix(block[i], frame[i]);
    return true;
}

void AudioMix::ClearAudioDatalist() {
    LOG(Info) << "Clear audio data";
    std::deque<Frame> cleared;
    const std::lock_guard lock(m_mutex);
    cleared.swap(m_frames);
}

void AudioMix::HandleMicRecordErrNotify(const sorvik::nmx::SRTCMicRecordErrInfo& error) {
    // This only sets the flag; clearing it takes HandleSysApiErrNotify with a nonzero type and
    // error 0.
    if (error.type == kRecordingFailed && error.value) m_isMicErr = true;
    LOG(Info) << "m_isMicErr: " << m_isMicErr.load();
}

void AudioMix::HandleSysApiErrNotify(uint32_t type, uint32_t error) {
    if (type) m_isMicErr = error != 0;
    LOG(Info) << "m_isMicErr: " << m_isMicErr.load();
}
