/*
 * Appends voice packets to one fixed buffer, whose existence marks the recorder as started.
 * Starting and stopping both set the counters back to zero. One mutex guards the buffer and the
 * counters, so a packet cannot be copied while the buffer is replaced.
 */
#include "devicemgr/VoiceDataRecorder.h"

#include <cstring>

#include "nmx_sdk/frames.h"
#include "util/Log.h"

VoiceDataRecorder& VoiceDataRecorder::GetInstance() {
    static auto& instance = *new VoiceDataRecorder;
    return instance;
}

tagSDKERR VoiceDataRecorder::StartVoiceDataRecorder() {
    // Allocated before the lock is taken, so that packets do not wait for it. On failure the
    // pointer is null.
    std::unique_ptr<std::byte[]> buffer(new (std::nothrow) std::byte[kBufferSize]);
    std::lock_guard lock(m_mutex);
    m_buffer = std::move(buffer);
    m_curAudioPacketNum = 0;
    m_audioDataLen = 0;
    if (!m_buffer) {
        LOG(Error) << "malloc failed";
        return SDKERR_NO_MEMORY;
    }
    return SDKERR_SUCCESS;
}

void VoiceDataRecorder::StopVoiceDataRecorder() {
    std::lock_guard lock(m_mutex);
    m_buffer.reset();
    m_curAudioPacketNum = 0;
    m_audioDataLen = 0;
}

void VoiceDataRecorder::InputVoiceData(const void* data, uint32_t length) {
    std::lock_guard lock(m_mutex);
    // The subtraction cannot wrap, because the used length stays within the buffer. With 1,048,000
    // bytes used, 576 are left, and a packet of 577 is refused.
    if (!m_buffer || !data || m_curAudioPacketNum >= kMaxPackets || length > kBufferSize - m_audioDataLen) {
        LOG(Error) << "invalid param, m_audioDataLen = " << m_audioDataLen
                   << ", m_curAudioPacketNum = " << m_curAudioPacketNum;
        return;
    }
    std::memcpy(m_buffer.get() + m_audioDataLen, data, length);
    m_audioDataLen += length;
    ++m_curAudioPacketNum;
}

void VoiceDataRecorder::InputAudioFrame(const sorvik::nmx::SRTCAudioFrame* frame) {
    if (frame) GetInstance().InputVoiceData(frame->data, frame->dataLength);
}
