#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <mutex>

#include "qvo/result_codes.h"

namespace sorvik::nmx {
struct SRTCAudioFrame;
}

/// Keeps the first seconds of a voice in memory. At present, no code starts it. Any thread.
class VoiceDataRecorder {
public:
    static constexpr uint32_t kMaxPackets = 1500;
    static constexpr size_t kBufferSize = 1024 * 1024;

    /// Begins with an empty buffer.
    tagSDKERR StartVoiceDataRecorder();
    void StopVoiceDataRecorder();
    /// Refuses a packet that does not fit completely.
    void InputVoiceData(const void* data, uint32_t length);

    /// Passes a raw frame to the process's own recorder.
    static void InputAudioFrame(const sorvik::nmx::SRTCAudioFrame* frame);
    static VoiceDataRecorder& GetInstance();

private:
    std::mutex m_mutex;
    uint32_t m_curAudioPacketNum = 0;
    std::unique_ptr<std::byte[]> m_buffer;
    size_t m_audioDataLen = 0;
};
