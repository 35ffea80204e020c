/*
 * Reads an MP4 file back with FFmpeg, so that tests can look at its pictures and measure its
 * sound. The constructor opens one decoder for each stream, hands every packet to the decoder of
 * its stream and finally empties the decoders. The function made by take puts each decoded frame
 * into sound or pictures. Pitch and Loudness work on the collected samples, and Tone makes a
 * signal without any file.
 */
#include "record/mp4_file.h"

#include <cmath>
#include <numbers>

#include "confctrl/record/ffmpeg/FfmpegPtr.h"

extern "C" {
#include <libavutil/pixdesc.h>
}

namespace {

FfmpegPtr<AVCodecContext> OpenDecoder(const AVCodecParameters* parameters) {
    const AVCodec* codec = avcodec_find_decoder(parameters->codec_id);
    FfmpegPtr<AVCodecContext> decoder(avcodec_alloc_context3(codec));
    // The parameters must be copied before the decoder is opened, because they hold the setup data
    // that an MP4 file keeps outside its packets.
    avcodec_parameters_to_context(decoder.get(), parameters);
    return avcodec_open2(decoder.get(), codec, nullptr) == 0 ? std::move(decoder) : nullptr;
}

// Hands over every frame that becomes ready, as one packet can give none or several. A null packet
// ends the input and brings out the frames held back. The same frame object is filled again each
// time, so take must copy what it keeps.
template <class Take>
void Decode(AVCodecContext& decoder, const AVPacket* packet, const Take& take) {
    const FfmpegPtr<AVFrame> frame(av_frame_alloc());
    if (avcodec_send_packet(&decoder, packet) < 0) return;
    while (avcodec_receive_frame(&decoder, frame.get()) == 0) take(*frame);
}

}  // namespace

Mp4File::Mp4File(const std::string& path) {
    AVFormatContext* opened = nullptr;
    // After a failure all members keep their defaults, so hasVideo and hasAudio are false.
    if (avformat_open_input(&opened, path.c_str(), nullptr, nullptr) < 0) return;
    const FfmpegPtr<AVFormatContext> file(opened);
    avformat_find_stream_info(opened, nullptr);
    duration = static_cast<double>(opened->duration) / AV_TIME_BASE;

    std::vector<FfmpegPtr<AVCodecContext>> decoders;
    for (unsigned i = 0; i < opened->nb_streams; ++i) {
        // One decoder is added per stream, so a packet's stream index is also the index of its
        // decoder.
        decoders.push_back(OpenDecoder(opened->streams[i]->codecpar));
        if (!decoders.back()) return;
        const bool isVideo = decoders.back()->codec_type == AVMEDIA_TYPE_VIDEO;
        (isVideo ? hasVideo : hasAudio) = true;
        if (isVideo) colourSpace = av_color_space_name(opened->streams[i]->codecpar->color_space);
    }
    const auto take = [&](int index) {
        // A frame does not say which stream it is from, but its time counts in units of that
        // stream. So each stream gets its own function.
        return [this, stream = opened->streams[index]](const AVFrame& frame) {
            if (frame.sample_rate > 0) {
                sampleRate = static_cast<uint32_t>(frame.sample_rate);
                // Takes the first plane as floats, which suits a decoder with planar float output
                // such as FFmpeg's for AAC. Of several channels, the first is kept.
                const auto* samples = reinterpret_cast<const float*>(frame.data[0]);
                sound.insert(sound.end(), samples, samples + frame.nb_samples);
                return;
            }
            const auto width = static_cast<uint32_t>(frame.width);
            const auto height = static_cast<uint32_t>(frame.height);
            Picture picture{
                static_cast<double>(frame.pts) * av_q2d(stream->time_base), {width, height}, width, height};
            YuvUtil::YuvCopy({frame.data[0], frame.data[1], frame.data[2], frame.linesize[0],
                              frame.linesize[1], width, height},
                             picture.picture.View());
            pictures.push_back(std::move(picture));
        };
    };
    const FfmpegPtr<AVPacket> packet(av_packet_alloc());
    while (av_read_frame(opened, packet.get()) == 0) {
        Decode(*decoders[packet->stream_index], packet.get(), take(packet->stream_index));
        av_packet_unref(packet.get());
    }
    // Decoders may hold frames back. Without this step the last pictures or sounds of the file
    // would be missing.
    for (size_t i = 0; i < decoders.size(); ++i) Decode(*decoders[i], nullptr, take(static_cast<int>(i)));
}

// Counts how often the middle half of the samples rises through zero, which a pure tone does once
// per period. With 3 seconds of 440 Hz at 48000 samples per second, the half has 72000 samples and
// 660 rises: 660 * 48000 / 72000 = 440. The outer quarters are left out, so a silent start or end
// does not matter.
double Mp4File::Pitch() const {
    const size_t begin = sound.size() / 4;
    const size_t end = sound.size() * 3 / 4;
    int rises = 0;
    for (size_t i = begin + 1; i < end; ++i) rises += sound[i - 1] < 0 && sound[i] >= 0;
    return end > begin ? rises * static_cast<double>(sampleRate) / static_cast<double>(end - begin) : 0;
}

double Mp4File::Loudness() const {
    double sum = 0;
    for (const float sample : sound) sum += std::abs(sample);
    return sound.empty() ? 0 : sum / static_cast<double>(sound.size());
}

// The phase follows from first + i, so blocks join without a jump when each starts at the sample
// after the last one. The peak of 10000 fits well into 16 bits.
std::vector<int16_t> Tone(double hertz, uint32_t sampleRate, uint32_t first, uint32_t count) {
    std::vector<int16_t> samples(count);
    for (uint32_t i = 0; i < count; ++i) {
        samples[i] =
            static_cast<int16_t>(10000 * std::sin(2 * std::numbers::pi * hertz * (first + i) / sampleRate));
    }
    return samples;
}
