#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <vector>

#include "nmx_sdk/engine.h"
#include "sim/activity.h"

struct AVCodecContext;
struct AVFrame;
struct AVPacket;

namespace nmx {

/// Encodes the pictures of a local recording as H.264, on a thread of its own. Any thread.
class RecordEncoder {
public:
    /// Hears of each packet, on that thread.
    using Receiver = std::function<void(const sorvik::nmx::SRTCEncodedVideoFrame& packet)>;
    RecordEncoder(const sorvik::nmx::SRTCLocalRecordParam& param, Receiver receiver);
    /// Encodes what has been pushed.
    ~RecordEncoder();

    bool IsOpen() const { return m_codec != nullptr; }
    /// I420. Pictures of another size are left out.
    void Push(const sorvik::nmx::SRTCExternalVideoFrame& picture);

private:
    void Encode(const std::vector<uint8_t>& picture);

    struct Free {
        void operator()(AVCodecContext* codec) const;
        void operator()(AVFrame* frame) const;
        void operator()(AVPacket* packet) const;
    };
    const Receiver m_receiver;
    std::unique_ptr<AVCodecContext, Free> m_codec;  // null when there is no such encoder
    std::unique_ptr<AVFrame, Free> m_frame;
    std::unique_ptr<AVPacket, Free> m_packet;
    sim::EventThread m_thread{"record_encoder"};  // ends first
};

}  // namespace nmx
