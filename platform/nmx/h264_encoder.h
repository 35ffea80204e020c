#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "nmx_sdk/frames.h"
#include "nmx_sdk/video.h"

namespace nmx {

/// Comes with a library of its own, which the first recording loads: FFmpeg takes longer to load than the
/// whole engine. One thread.
class H264Encoder {
public:
    using Receiver = std::function<void(const sorvik::nmx::SRTCEncodedVideoFrame& packet)>;

    /// Null when there is none.
    static std::unique_ptr<H264Encoder> Make(const sorvik::nmx::SRTCLocalRecordParam& param);
    virtual ~H264Encoder() = default;

    /// I420, in the size that the encoder was made for.
    virtual void Encode(const uint8_t* picture, const Receiver& receiver) = 0;
};

}  // namespace nmx
