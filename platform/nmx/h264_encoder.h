#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "nmx_sdk/frames.h"
#include "nmx_sdk/video.h"

namespace nmx {

/// The encoder is in a separate library, which the first recording loads: FFmpeg takes longer to load than
/// the whole engine. To be used on one thread.
class H264Encoder {
public:
    using Receiver = std::function<void(const sorvik::nmx::SRTCEncodedVideoFrame& packet)>;

    /// Returns null if there is no encoder.
    static std::unique_ptr<H264Encoder> Make(const sorvik::nmx::SRTCLocalRecordParam& param);
    virtual ~H264Encoder() = default;

    /// Encodes an I420 picture. It has to have the size for which the encoder was made.
    virtual void Encode(const uint8_t* picture, const Receiver& receiver) = 0;
};

}  // namespace nmx
