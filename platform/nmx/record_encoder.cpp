/*
 * Checks the pictures of a recording on the caller's thread and encodes them on its own, in the
 * order they were posted.
 */
#include "nmx/record_encoder.h"

#include <utility>

using namespace sorvik::nmx;

namespace nmx {

RecordEncoder::RecordEncoder(const SRTCLocalRecordParam& param, Receiver receiver)
    : m_param(param), m_receiver(std::move(receiver)), m_codec(H264Encoder::Make(param)) {}
RecordEncoder::~RecordEncoder() = default;

void RecordEncoder::Push(const SRTCExternalVideoFrame& picture) {
    // I420 needs one and a half bytes for each pixel: 1920 x 1080 gives 3110400.
    const uint32_t size = picture.width * picture.height * 3 / 2;
    const bool fits = m_codec && picture.width == m_param.width && picture.height == m_param.height;
    if (!fits || !picture.data || picture.dataLength < size) return;
    // The pixels are copied, because the caller may reuse its buffer as soon as Push returns.
    m_thread.Post([this, copy = std::vector(picture.data, picture.data + size)] {
        m_codec->Encode(copy.data(), m_receiver);
    });
}

}  // namespace nmx
