/*
 * Writes sound and pictures into a fragmented MP4 file with FFmpeg. Opening builds the streams,
 * encoders, resampler and output, then writes the header; until that has succeeded, the write
 * methods do nothing. Sound is resampled, queued and encoded in whole frames, and its sample count
 * is the clock from which pictures get their times. Pictures are either encoded here or arrive as
 * finished H.264 packets, and everything leaves through WritePacket. The methods share one packet
 * and take no lock, so calls must not overlap. DestroyFfmpegWriter has to drain the queue and the
 * encoders before the trailer.
 */
#include "confctrl/record/ffmpeg/FfmpegRecordWriter.h"

extern "C" {
#include <libavutil/intreadwrite.h>
#include <libavutil/opt.h>
}

#include <algorithm>
#include <array>
#include <cstdarg>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "oko_os_adapter/vesk.h"
#include "telemetry/UtEventParams.h"
#include "util/Log.h"

namespace {

constexpr char kProtocol[] = "file:";  // without it, a path may look like another protocol
constexpr AVRational kVideoTimeBase{1, 60};
constexpr int64_t kMaxSeconds = 4 * 3600;  // the next file begins after three hours, or somewhat later
constexpr int kErrorWindow = 100;
constexpr int kAudioBitRate = 64000;
// In microseconds. A fragment also ends after this time, because no picture may come for long.
constexpr int64_t kLongestFragment = 20 * 1000 * 1000;

// Up to the default preset, more threads gain nothing at some fifteen pictures a second, and cost memory.
// Slower presets need every core.
constexpr int kEncoderThreads = 2;
constexpr int kOneForEachCore = 0;
constexpr int kGop = 250;
constexpr int kMinKeyFrameInterval = 15;
constexpr int kGopOfOtherCodecs = 12;

// The colours of all pictures. The file names them, because players expect others for HD video.
constexpr AVColorSpace kColourSpace = AVCOL_SPC_SMPTE170M;
constexpr AVColorPrimaries kColourPrimaries = AVCOL_PRI_SMPTE170M;
constexpr AVColorTransferCharacteristic kColourTransfer = AVCOL_TRC_SMPTE170M;
constexpr AVColorRange kColourRange = AVCOL_RANGE_MPEG;

constexpr uint32_t kBestCrf = 18;
constexpr uint32_t kWorstCrf = 28;
constexpr size_t kDefaultPreset = 6;
constexpr std::array kPresets = {"ultrafast", "superfast", "veryfast", "faster",  "fast",
                                 "medium",    "slow",      "slower",   "veryslow"};  // from 1

// A value out of range becomes the best quality, not the nearest limit: 35 gives 18, not 28.
std::string CrfOf(const tagQvoRecordQualityParam& quality) {
    const bool isValid = quality.quality >= kBestCrf && quality.quality <= kWorstCrf;
    return std::to_string(isValid ? quality.quality : kBestCrf);
}
// Returns a number from 1 to 9, so it has to be reduced by 1 to index kPresets. Both 0 and 10 give
// 6, which is "medium".
size_t PresetOf(const tagQvoRecordQualityParam& quality) {
    const bool isValid = quality.presetIndex >= 1 && quality.presetIndex <= kPresets.size();
    return isValid ? quality.presetIndex : kDefaultPreset;
}

std::string ErrorText(int code) {
    char text[AV_ERROR_MAX_STRING_SIZE] = "";
    av_strerror(code, text, sizeof text);
    return text;
}

/// Runs a step, and adds the time that it takes.
auto Timed(uint64_t& milliseconds, auto step) {
    // The time is added, not stored, so several steps can share one counter.
    const uint64_t start = VESK_GetSysRunTimeEx();
    const auto result = step();
    milliseconds += VESK_GetSysRunTimeEx() - start;
    return result;
}

/// Removes the folders from a line. They are named after meetings, which the log must not tell.
std::string WithoutFolders(std::string line) {
    // "to 'file:/a/b/c.mp4'" becomes "to 'c.mp4'". All from "file:" to the last slash of the line
    // goes.
    const size_t begin = line.find("file:");
    const size_t end = line.rfind('/');
    if (begin != line.npos && end != line.npos && begin < end) line.erase(begin, end + 1 - begin);
    return line;
}

// FFmpeg may call this from the threads of its encoders, so it works on local variables only.
void LogFfmpegLine(void* context, int level, const char* format, va_list arguments) {
    if (level > av_log_get_level()) return;
    int isLineStart = 1;  // a line that comes in parts becomes several
    char line[1024];
    av_log_format_line(context, level, format, arguments, line, sizeof line, &isLineStart);
    std::string text = WithoutFolders(line);
    // For a line of nothing but line breaks, the search returns npos, and npos + 1 is 0. The text
    // becomes empty and is not logged.
    text.resize(text.find_last_not_of('\n') + 1);
    if (!text.empty()) QVO_LOG("qvo_ffmpeg", Info, LogSite::Here()) << "ffmpeg==" << text;
}

// The frame must be planar 4:2:0 with equal strides for both chroma planes, as a view holds only
// one stride for the two. The view is valid as long as the frame keeps its buffer.
I420View ViewOf(AVFrame& frame) {
    return {frame.data[0],
            frame.data[1],
            frame.data[2],
            frame.linesize[0],
            frame.linesize[1],
            static_cast<uint32_t>(frame.width),
            static_cast<uint32_t>(frame.height)};
}

/// If the disk is full, a file may end anywhere. Players show a part of a fragment, but do not open a file
/// that ends within the description before a fragment. Such a description is cut off here.
void CutOffBrokenDescription(const std::string& path) {
    std::error_code ignored;
    // On failure the size is the largest possible number, so nothing is cut off.
    const uintmax_t size = std::filesystem::file_size(path, ignored);
    std::ifstream file(path, std::ios::binary);
    char head[8];  // the length of what begins here, and its name
    // Steps from one length to the next and stops where no full head can be read. The step is at
    // least the 8 bytes of the head, because a length of 0 would keep the loop in place for ever.
    for (uintmax_t begin = 0; file.seekg(static_cast<std::streamoff>(begin)) && file.read(head, sizeof head);
         begin += std::max<uintmax_t>(AV_RB32(head), sizeof head)) {
        const bool isDescription = std::string_view(head + 4, 4) == "moof";
        // In a file of 5000 bytes, a description at 4900 with a length of 300 would need 5200
        // bytes, so the file is cut to 4900.
        if (isDescription && begin + AV_RB32(head) > size)
            return std::filesystem::resize_file(path, begin, ignored);
    }
}

}  // namespace

FfmpegWriter::~FfmpegWriter() {
    // Completes a recording that the caller has not ended. The result is lost here, so whoever
    // needs it must call DestroyFfmpegWriter first.
    if (m_isStarted) DestroyFfmpegWriter();
}

// ---- Opening ----

int FfmpegWriter::InitFfmpegWriter(const Params& params, UtFfmpegInitTime& times, std::string& failedStep) {
    if (params.path.empty()) {
        failedStep = "Invalid ouput path ";
        LOG(Error) << "Invalid ouput path";
        return -1;
    }
    // The callback is global to FFmpeg, not tied to this writer.
    av_log_set_callback(&LogFfmpegLine);
    // Drops what an earlier recording or attempt left, without a trailer. A recording that is
    // still open must therefore be ended before this call.
    ResetState();
    const int result = OpenFile(params, times, failedStep);
    if (result < 0) {
        LOG(Error) << "Could not open the recording, step: " << failedStep << "err: " << ErrorText(result);
        // A failure may leave some of the streams, encoders and the output set up. They are
        // released here, so that another attempt starts from nothing.
        ResetState();
    }
    m_isStarted = result >= 0;
    return std::min(result, 0);
}

// The name of each step is stored before the step runs, so an early return leaves the one that
// failed. It is cleared only at the very end.
int FfmpegWriter::OpenFile(const Params& params, UtFfmpegInitTime& times, std::string& failedStep) {
    const std::string url = kProtocol + params.path;
    AVFormatContext* file = nullptr;
    failedStep = "avformat_alloc_output_context2 ";
    if (int result = avformat_alloc_output_context2(&file, nullptr, "mp4", url.c_str()); result < 0)
        return result;
    m_file.reset(file);
    // This has no effect before a fragment ends.
    file->flags |= AVFMT_FLAG_FLUSH_PACKETS;
    m_packet.reset(av_packet_alloc());
    if (!m_packet) return AVERROR(ENOMEM);

    failedStep = "video encoder ";
    if (int result = AddVideo(params); result < 0) return result;
    failedStep = "audio encoder ";
    if (int result = AddAudio(params); result < 0) return result;
    // The resampler converts to the encoder's format and rate, which are known only after
    // AddAudio.
    failedStep = "swr_init ";
    if (int result = Timed(times.swrInit, [&] { return OpenResampler(params.sampleRate); }); result < 0)
        return result;
    // av_dump_format returns nothing, so the comma supplies the value that Timed hands back.
    Timed(times.avDumpFormat, [&] { return av_dump_format(file, 0, url.c_str(), 1), 0; });

    // The muxer writes through file->pb, so the output must be open before the header is written.
    failedStep = "avio_open ";
    if (int result =
            Timed(times.avioOpen, [&] { return m_output.Open(*file, params.path, params.isQuitting); });
        result < 0)
        return result;
    // The header has to wait for the engine's first packets, because they contain the description of their
    // stream.
    const bool isH264 = m_video.stream->codecpar->codec_id == AV_CODEC_ID_H264;
    // With frag_keyframe a new fragment starts at a key frame, so a recording that breaks off can
    // keep the fragments that were finished.
    const char* const flags = params.useSelfVideoEncode ? "frag_keyframe+delay_moov"
                              : isH264                  ? "frag_keyframe+empty_moov"
                                                        : "frag_keyframe";
    AVDictionary* options = nullptr;
    Timed(times.avDictSet, [&] { return av_dict_set(&options, "movflags", flags, 0); });
    av_dict_set_int(&options, "frag_duration", kLongestFragment, 0);
    failedStep = "avformat_write_header ";
    const int result =
        Timed(times.avformatWriteHeader, [&] { return avformat_write_header(file, &options); });
    // avformat_write_header leaves the options that it did not use in the dictionary, so it is
    // freed before the result is checked.
    av_dict_free(&options);
    if (result < 0) return result;
    // The header may still be in the buffer. Flushing brings out an error such as a full disk now,
    // while opening can still be reported as failed.
    avio_flush(file->pb);
    if (file->pb->error < 0) return file->pb->error;
    failedStep.clear();
    return 0;
}

int FfmpegWriter::AddVideo(const Params& params) {
    m_video.stream = avformat_new_stream(m_file.get(), nullptr);
    if (!m_video.stream) return AVERROR(ENOMEM);
    m_video.stream->time_base = kVideoTimeBase;
    const auto& [width, height, bitRate] = params.resolution;
    // For finished packets only the stream is described and no encoder is made. The missing
    // encoder is what later tells the other methods which kind of input to accept.
    if (params.useSelfVideoEncode) {
        AVCodecParameters& parameters = *m_video.stream->codecpar;
        parameters.codec_type = AVMEDIA_TYPE_VIDEO;
        parameters.codec_id = AV_CODEC_ID_H264;
        parameters.format = AV_PIX_FMT_YUV420P;
        parameters.width = static_cast<int>(width);
        parameters.height = static_cast<int>(height);
        parameters.color_space = kColourSpace;
        parameters.color_primaries = kColourPrimaries;
        parameters.color_trc = kColourTransfer;
        parameters.color_range = kColourRange;
        return 0;
    }
    const AVCodec* codec = avcodec_find_encoder(m_file->oformat->video_codec);
    m_video.encoder.reset(codec ? avcodec_alloc_context3(codec) : nullptr);
    if (!m_video.encoder) return AVERROR_ENCODER_NOT_FOUND;

    AVCodecContext& encoder = *m_video.encoder;
    encoder.width = static_cast<int>(width);
    encoder.height = static_cast<int>(height);
    encoder.time_base = kVideoTimeBase;
    encoder.pix_fmt = AV_PIX_FMT_YUV420P;
    const size_t preset = PresetOf(params.quality);
    encoder.thread_count = preset > kDefaultPreset ? kOneForEachCore : kEncoderThreads;
    encoder.colorspace = kColourSpace;
    encoder.color_primaries = kColourPrimaries;
    encoder.color_trc = kColourTransfer;
    encoder.color_range = kColourRange;
    if (codec->id == AV_CODEC_ID_H264) {
        // A key frame comes after 250 pictures at the latest. At fifteen pictures a second that is
        // about 17 seconds, just within kLongestFragment.
        encoder.gop_size = kGop;
        // With B-frames, the file would not begin at 0, but later by the time between the first pictures.
        encoder.max_b_frames = 0;
        encoder.keyint_min = kMinKeyFrameInterval;
        // These options must be set before OpenEncoder, because the encoder reads them when it is
        // opened. H.264 is steered by quality; only other codecs get a bit rate.
        av_opt_set(encoder.priv_data, "preset", kPresets[preset - 1], 0);
        av_opt_set(encoder.priv_data, "crf", CrfOf(params.quality).c_str(), 0);
    } else {
        encoder.gop_size = kGopOfOtherCodecs;
        encoder.bit_rate = bitRate;
    }
    m_video.frame.reset(av_frame_alloc());
    if (!m_video.frame) return AVERROR(ENOMEM);
    m_video.frame->format = encoder.pix_fmt;
    m_video.frame->width = encoder.width;
    m_video.frame->height = encoder.height;
    // The buffer is sized from the format, width and height, so these have to be set first.
    if (int result = av_frame_get_buffer(m_video.frame.get(), 0); result < 0) return result;
    return OpenEncoder(m_video);
}

int FfmpegWriter::AddAudio(const Params& params) {
    const AVCodec* codec = avcodec_find_encoder(m_file->oformat->audio_codec);
    m_audio.stream = avformat_new_stream(m_file.get(), nullptr);
    m_audio.encoder.reset(codec ? avcodec_alloc_context3(codec) : nullptr);
    m_audio.frame.reset(av_frame_alloc());
    if (!m_audio.stream || !m_audio.encoder || !m_audio.frame) return AVERROR_ENCODER_NOT_FOUND;

    AVCodecContext& encoder = *m_audio.encoder;
    encoder.sample_fmt = codec->sample_fmts ? codec->sample_fmts[0] : AV_SAMPLE_FMT_FLTP;
    encoder.sample_rate = static_cast<int>(params.sampleRate);
    // If the encoder does not support the rate of the sound, the first rate of its list is taken,
    // and the resampler bridges the difference. The list ends with 0.
    if (const int* rate = codec->supported_samplerates) {
        while (*rate != 0 && *rate != encoder.sample_rate) ++rate;
        if (*rate == 0) encoder.sample_rate = codec->supported_samplerates[0];
    }
    encoder.bit_rate = kAudioBitRate;
    // One unit is one sample, so the times of the sound are simply counts of samples.
    encoder.time_base = {1, encoder.sample_rate};
    av_channel_layout_default(&encoder.ch_layout, 1);
    m_audio.stream->time_base = encoder.time_base;
    if (int result = OpenEncoder(m_audio); result < 0) return result;

    // frame_size is known only once the encoder is open. The queue starts with room for one frame
    // and grows when more is written.
    m_sound.reset(av_audio_fifo_alloc(encoder.sample_fmt, 1, encoder.frame_size));
    if (!m_sound) return AVERROR(ENOMEM);
    m_audio.frame->format = encoder.sample_fmt;
    m_audio.frame->sample_rate = encoder.sample_rate;
    m_audio.frame->nb_samples = encoder.frame_size;
    av_channel_layout_copy(&m_audio.frame->ch_layout, &encoder.ch_layout);
    return av_frame_get_buffer(m_audio.frame.get(), 0);
}

int FfmpegWriter::OpenEncoder(OutputStream& stream) {
    AVCodecContext* encoder = stream.encoder.get();
    // Such a file keeps the codec's description in its header instead of in the stream. The
    // encoder must know this before it is opened, and the parameters are copied afterwards because
    // opening creates the description.
    if (m_file->oformat->flags & AVFMT_GLOBALHEADER) encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    if (int result = avcodec_open2(encoder, nullptr, nullptr); result < 0) return result;
    return avcodec_parameters_from_context(stream.stream->codecpar, encoder);
}

int FfmpegWriter::OpenResampler(uint32_t sampleRate) {
    AVCodecContext& encoder = *m_audio.encoder;
    SwrContext* resampler = nullptr;
    int result =
        swr_alloc_set_opts2(&resampler, &encoder.ch_layout, encoder.sample_fmt, encoder.sample_rate,
                            &encoder.ch_layout, AV_SAMPLE_FMT_S16, static_cast<int>(sampleRate), 0, nullptr);
    m_resampler.reset(resampler);
    if (result >= 0) result = swr_init(resampler);
    // After a failure the stored rate is 0, which matches no valid sound, so the next sound tries
    // to open a resampler again.
    m_inputSampleRate = result < 0 ? 0 : sampleRate;
    return result;
}

// ---- Sound ----

void FfmpegWriter::WriteAudioFrame(std::span<const int16_t> samples, uint32_t sampleRate) {
    // A rate of 0 must be refused, because it would match the 0 that a failed OpenResampler
    // stores, and the unusable resampler would be called.
    if (!m_isStarted || samples.empty() || sampleRate == 0 ||
        IsTooLong(m_audio, "audio duration is more than 3 hours")) {
        return;
    }
    if (sampleRate != m_inputSampleRate && OpenResampler(sampleRate) < 0) {
        LOG(Error) << "Failed to initialize the resampling context, rate: " << sampleRate;
        return;
    }
    const int count = static_cast<int>(samples.size());
    // This is an upper limit that includes samples the resampler still holds. swr_convert returns
    // how many there really are.
    const int maxSamples = swr_get_out_samples(m_resampler.get(), count);
    uint8_t* converted = nullptr;
    if (av_samples_alloc(&converted, nullptr, 1, maxSamples, m_audio.encoder->sample_fmt, 0) < 0) return;
    const auto* input = reinterpret_cast<const uint8_t*>(samples.data());
    const int written = swr_convert(m_resampler.get(), &converted, maxSamples, &input, count);
    if (written < 0) LOG(Error) << "Error while converting";
    void* planes[] = {converted};
    if (written > 0) av_audio_fifo_write(m_sound.get(), planes, written);
    av_freep(&converted);

    // The encoder wants whole frames. With a frame size of 1024 and 2500 samples queued, two
    // frames are encoded and 452 samples wait for more sound or for the end.
    const int frameSize = m_audio.encoder->frame_size;
    while (av_audio_fifo_size(m_sound.get()) >= frameSize) EncodeQueuedSound(frameSize);
}

// The queue must hold at least this many samples, and they must not exceed the encoder's frame
// size, for which the frame's buffer was made.
void FfmpegWriter::EncodeQueuedSound(int samples) {
    AVFrame& frame = *m_audio.frame;
    // The encoder may still refer to the last frame's data. In that case the frame gets a new
    // buffer rather than overwriting it.
    if (av_frame_make_writable(&frame) < 0) return;
    frame.nb_samples = samples;
    av_audio_fifo_read(m_sound.get(), reinterpret_cast<void**>(frame.data), samples);
    frame.pts = m_audio.nextPts;
    m_audio.nextPts += samples;
    // At 48000 samples a second, 96000 samples give 2000 ms. The clock also advances when the
    // write below fails, so sound and pictures stay in step.
    m_durationMs = static_cast<uint64_t>(m_audio.nextPts) * 1000 / static_cast<uint64_t>(frame.sample_rate);
    CountWrite(WriteFrame(m_audio, &frame));
}

/// If the disk is full or gone, every write fails. A single failure means nothing.
void FfmpegWriter::CountWrite(int result) {
    // Only sound frames are counted. As the window has 100 writes, the number of failures is also
    // the percentage: 7 failures give 7. The rate stays as it was until the next window is full.
    if (result < 0) ++m_writeFailCount;
    if (++m_writeCount < kErrorWindow) return;
    m_writeErrorRate = m_writeFailCount;
    m_writeCount = m_writeFailCount = 0;
}

// ---- Pictures ----

void FfmpegWriter::WriteVideoFrame(const I420Source& picture) {
    if (!m_isStarted || !m_video.encoder || !picture) return;
    // Drops a picture that would run ahead of the sound. With 0.1 seconds of sound, time 6 of 1/60
    // second is accepted and 7 is not. This also limits the file to 60 pictures a second.
    if (av_compare_ts(m_video.nextPts, kVideoTimeBase, m_audio.nextPts, m_audio.encoder->time_base) > 0)
        return;
    if (IsTooLong(m_video, "video duration is more than 3 hours")) return;

    AVFrame& frame = *m_video.frame;
    if (av_frame_make_writable(&frame) < 0) {
        LOG(Error) << "Could not allocate video frame";
        return;
    }
    const I420View target = ViewOf(frame);
    if (picture.width == target.width && picture.height == target.height) {
        YuvUtil::YuvCopy(picture, target);
    } else {
        // The frame is reused, so without this the borders could show parts of an earlier picture.
        YuvUtil::YuvClear(target, YuvUtil::kBlack);
        const PictureArea area =
            YuvUtil::CalcFitRect(target.width, target.height, picture.width, picture.height);
        YuvUtil::YuvScale(picture, target.Part(area), YuvUtil::kSmooth);
    }
    // This advances the picture clock, so it is called once for each picture, and only after all
    // checks that may drop it.
    frame.pts = TimeNextPicture();
    WriteFrame(m_video, &frame);
}

void FfmpegWriter::WriteVideoPacket(std::span<const uint8_t> data, bool isKeyFrame) {
    // The counterpart to WriteVideoFrame: packets are accepted only if there is no encoder.
    if (!m_isStarted || m_video.encoder || data.empty()) return;
    // The pictures after a key frame build on it, so nothing can be shown before the first one.
    // From then on no packet is skipped for being ahead of the sound, since later ones may need
    // it.
    if (m_waitKeyFrame && !isKeyFrame) return;
    m_waitKeyFrame = false;
    if (av_new_packet(m_packet.get(), static_cast<int>(data.size())) < 0) return;
    std::ranges::copy(data, m_packet->data);
    if (isKeyFrame) m_packet->flags |= AV_PKT_FLAG_KEY;
    // One time serves for decoding and showing, so the packets must arrive in the order in which
    // they are shown.
    m_packet->pts = m_packet->dts = TimeNextPicture();
    WritePacket(m_video);
}

/// The time of the sound, but always later than that of the last picture.
int64_t FfmpegWriter::TimeNextPicture() {
    // Rounds down, so that a picture is not placed after the sound: 1024 samples at 48000 a second
    // are 1.28 units, which gives 1. If the last picture already had time 1, the next gets 2.
    const int64_t soundClock =
        av_rescale_q_rnd(m_audio.nextPts, m_audio.encoder->time_base, kVideoTimeBase, AV_ROUND_ZERO);
    const int64_t pts = std::max(m_video.nextPts, soundClock);
    m_video.nextPts = pts + 1;
    return pts;
}

// ---- Sound and pictures ----

/// A null frame makes the encoder give back all that it still holds.
int FfmpegWriter::WriteFrame(OutputStream& stream, const AVFrame* frame) {
    if (int result = avcodec_send_frame(stream.encoder.get(), frame); result < 0) {
        LOG(Error) << "Error sending a frame to the encoder: " << result;
        return result;
    }
    for (;;) {
        // One frame may yield no packet or several. Both streams share m_packet, so each packet is
        // written before the next is fetched.
        const int result = avcodec_receive_packet(stream.encoder.get(), m_packet.get());
        // The encoder wants more input, or has given back everything after a null frame. Both are
        // the normal end of the loop.
        if (result == AVERROR(EAGAIN) || result == AVERROR_EOF) return 0;
        if (result < 0) {
            LOG(Error) << "Error encoding a frame:" << result;
            return result;
        }
        if (int written = WritePacket(stream); written < 0) return written;
    }
}

int FfmpegWriter::WritePacket(OutputStream& stream) {
    m_packet->stream_index = stream.stream->index;
    // Otherwise a fragment that ends before the next picture is known may reach up to the one after it, and
    // the file cannot be rewritten.
    if (&stream == &m_video) m_packet->duration = 1;
    // The muxer may replace a stream's time base when it writes the header. If it chose 1/15360,
    // time 3 of 1/60 second becomes 768.
    av_packet_rescale_ts(m_packet.get(), stream.encoder ? stream.encoder->time_base : kVideoTimeBase,
                         stream.stream->time_base);
    // FFmpeg may hold packets back to order both streams by time, so an error can belong to an
    // earlier packet. It takes over the data even on failure and leaves m_packet empty for reuse.
    const int result = av_interleaved_write_frame(m_file.get(), m_packet.get());
    if (result < 0) LOG(Error) << "Error while writing output packet:" << result;
    return result;
}

bool FfmpegWriter::IsTooLong(const OutputStream& stream, const char* message) {
    const AVRational timeBase = stream.encoder ? stream.encoder->time_base : kVideoTimeBase;
    // The two sides have different units, which av_compare_ts allows for. For pictures the limit
    // is 4 * 3600 * 60 = 864000, and exactly that is still accepted.
    if (av_compare_ts(stream.nextPts, timeBase, kMaxSeconds, {1, 1}) <= 0) return false;
    LOG_FREQUENT(Warn) << message;
    return true;
}

int FfmpegWriter::DestroyFfmpegWriter() {
    // A second call does nothing and returns 0, even if the first one failed.
    if (!m_isStarted) return 0;
    // The last frame of sound may be shorter than the others. It has to be queued before the null
    // frames, after which an encoder takes no more input.
    if (const int rest = av_audio_fifo_size(m_sound.get()); rest > 0) EncodeQueuedSound(rest);
    if (m_video.encoder) WriteFrame(m_video, nullptr);
    WriteFrame(m_audio, nullptr);
    LOG(Info) << "av_write_trailer";
    const int trailerResult = av_write_trailer(m_file.get());
    // The error and the path are read now, because ResetState frees m_file. pb->error also shows
    // failures of earlier writes that the trailer's own result may not.
    const int writeResult = m_file->pb->error;
    const std::string path = m_file->url + std::strlen(kProtocol);
    // Errors are negative, so the smallest value is an error if there was one, and otherwise 0.
    // The output is closed in either case.
    const int result = std::min({trailerResult, writeResult, m_output.Close(), 0});
    ResetState();
    if (result < 0) {
        LOG(Error) << "The recording's end cannot be written, err: " << ErrorText(result);
        // Comes after the output is closed, so that no buffered data can follow the cut.
        CutOffBrokenDescription(path);
    }
    return result;
}

/// The duration is kept, because it may be asked for after the end.
void FfmpegWriter::ResetState() {
    m_isStarted = false;
    m_waitKeyFrame = true;
    // The stream pointers belong to m_file, so they are cleared before it is freed.
    m_video = {};
    m_audio = {};
    m_resampler.reset();
    m_sound.reset();
    m_packet.reset();
    m_file.reset();
    // Freeing the context does not close its output. After DestroyFfmpegWriter this is a second
    // call, so Close has to allow for that.
    m_output.Close();
    m_writeCount = m_writeFailCount = m_writeErrorRate = 0;
}
