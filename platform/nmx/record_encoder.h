#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <vector>

#include "nmx/h264_encoder.h"
#include "nmx_sdk/engine.h"
#include "sim/activity.h"

namespace nmx {

/// Encodes the pictures of a local recording as H.264, on a separate thread. Any thread.
class RecordEncoder {
public:
    /// Gets each packet, on that thread.
    using Receiver = H264Encoder::Receiver;
    RecordEncoder(const sorvik::nmx::SRTCLocalRecordParam& param, Receiver receiver);
    /// Still encodes everything that was pushed.
    ~RecordEncoder();

    bool IsOpen() const { return m_codec != nullptr; }
    /// Takes a picture as I420. Pictures of another size are ignored.
    void Push(const sorvik::nmx::SRTCExternalVideoFrame& picture);

private:
    const sorvik::nmx::SRTCLocalRecordParam m_param;
    const Receiver m_receiver;
    const std::unique_ptr<H264Encoder> m_codec;   // null when there is no such encoder
    sim::EventThread m_thread{"record_encoder"};  // ends first
};

}  // namespace nmx
