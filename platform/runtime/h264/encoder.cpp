// Encodes the pictures of recordings as H.264.

#include "nmx/h264_encoder.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavutil/imgutils.h>
#include <libavutil/opt.h>
}

using namespace sorvik::nmx;

namespace {

// Keeps one frame and one packet for its whole life and reuses them for each picture. Encode needs
// an open codec, which NewH264Encoder ensures by handing out only encoders that are open.
class Encoder final : public nmx::H264Encoder {
public:
    explicit Encoder(const SRTCLocalRecordParam& param);
    bool IsOpen() const { return m_codec != nullptr; }
    void Encode(const uint8_t* picture, const Receiver& receiver) override;

private:
    struct Free {
        void operator()(AVCodecContext* codec) const { avcodec_free_context(&codec); }
        void operator()(AVFrame* frame) const { av_frame_free(&frame); }
        void operator()(AVPacket* packet) const { av_packet_free(&packet); }
    };
    std::unique_ptr<AVCodecContext, Free> m_codec;
    const std::unique_ptr<AVFrame, Free> m_frame{av_frame_alloc()};
    const std::unique_ptr<AVPacket, Free> m_packet{av_packet_alloc()};
};

Encoder::Encoder(const SRTCLocalRecordParam& param) {
    const AVCodec* codec = avcodec_find_encoder(AV_CODEC_ID_H264);
    m_codec.reset(codec ? avcodec_alloc_context3(codec) : nullptr);
    if (!m_codec) return;
    m_codec->width = static_cast<int>(param.width);
    m_codec->height = static_cast<int>(param.height);
    m_codec->pix_fmt = AV_PIX_FMT_YUV420P;
    m_codec->gop_size = static_cast<int>(param.value1);
    // value2 is in kilobits per second: 2000 becomes 2,000,000 bits. It is widened first, so that
    // the product does not overflow 32 bits.
    m_codec->bit_rate = int64_t{param.value2} * 1000;
    // One tick is one picture, since Encode raises pts by 1. With value3 = 25, pts 25 is one
    // second.
    m_codec->time_base = {1, static_cast<int>(param.value3)};
    // B-frames refer to later pictures, so packets would come out in another order than the
    // pictures went in.
    m_codec->max_b_frames = 0;
    av_opt_set(m_codec->priv_data, "preset", "ultrafast", 0);
    // Keeps x264 from holding back pictures to look ahead, so that a picture's packet is ready
    // right after it is sent.
    av_opt_set(m_codec->priv_data, "tune", "zerolatency", 0);
    // The settings above only count if they are made before the codec is opened. On failure the
    // empty pointer makes IsOpen return false.
    if (avcodec_open2(m_codec.get(), codec, nullptr) < 0) m_codec.reset();
    m_frame->pts = 0;
}

void Encoder::Encode(const uint8_t* picture, const Receiver& receiver) {
    AVFrame& frame = *m_frame;
    frame.format = m_codec->pix_fmt;
    frame.width = m_codec->width;
    frame.height = m_codec->height;
    // Only points the frame into the picture, without copying. Alignment 1 means rows without
    // padding, with the Y, U and V planes one after another: a 4x2 picture takes 8 + 2 + 2 = 12
    // bytes.
    av_image_fill_arrays(frame.data, frame.linesize, picture, m_codec->pix_fmt, frame.width, frame.height, 1);
    if (avcodec_send_frame(m_codec.get(), &frame) < 0) return;
    // Reached only for a picture that the codec took, so a refused one leaves no gap in the times.
    ++frame.pts;
    // One picture may yield no packet or several. The loop ends when the codec wants more input.
    while (avcodec_receive_packet(m_codec.get(), m_packet.get()) == 0) {
        const bool isKeyFrame = m_packet->flags & AV_PKT_FLAG_KEY;
        receiver({.data = m_packet->data,
                  .dataLength = static_cast<uint32_t>(m_packet->size),
                  .frameType = isKeyFrame ? SRTCEncodedVideoFrame::kKeyFrame : 1,
                  .width = static_cast<uint32_t>(frame.width),
                  .height = static_cast<uint32_t>(frame.height),
                  .pts = static_cast<uint32_t>(m_packet->pts),
                  .dts = static_cast<uint32_t>(m_packet->dts)});
        // Releases the encoded data, so the receiver has to copy what it needs after its call.
        av_packet_unref(m_packet.get());
    }
}

}  // namespace

// The caller owns the returned encoder. Null means that FFmpeg has no H.264 encoder or could not
// open it with these settings.
extern "C" nmx::H264Encoder* NewH264Encoder(const SRTCLocalRecordParam& param) {
    auto encoder = std::make_unique<Encoder>(param);
    return encoder->IsOpen() ? encoder.release() : nullptr;
}
