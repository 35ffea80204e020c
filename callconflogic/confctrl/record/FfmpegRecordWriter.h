#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "confctrl/record/RecordLayoutPolicy.h"
#include "confctrl/record/YuvUtil.h"
#include "qvo/private_records.h"

struct AVAudioFifo;
struct AVCodec;
struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVPacket;
struct AVStream;
struct SwrContext;
struct UtFfmpegInitTime;

struct FfmpegFree {
    void operator()(AVAudioFifo* fifo) const;
    void operator()(AVCodecContext* encoder) const;
    void operator()(AVFormatContext* file) const;
    void operator()(AVFrame* frame) const;
    void operator()(AVPacket* packet) const;
    void operator()(SwrContext* resampler) const;
};
template <class T>
using FfmpegPtr = std::unique_ptr<T, FfmpegFree>;

/// Routes FFmpeg's log into ours, for the whole process.
void TakeOverFfmpegLog();

/// Writes sound and pictures to an MP4 file that is complete up to its last fragment at any time, whatever
/// becomes of the process. Pictures are timed by the sound. One thread at a time, but for GetDuration.
class FfmpegWriter {
public:
    struct Params {
        std::string path{};
        RecordResolution resolution{};
        uint32_t sampleRate = 16000;
        tagQvoRecordQualityParam quality{};
        bool useSelfVideoEncode = false;  ///< the video comes as packets
    };

    ~FfmpegWriter();

    /// Returns 0, or a negative FFmpeg code and the name of the step that failed. Nothing is left open then.
    int InitFfmpegWriter(const Params& params, UtFfmpegInitTime& times, std::string& failedStep);
    bool IsStarted() const { return m_isStarted; }

    /// One channel. The rate may change from call to call.
    void WriteAudioFrame(std::span<const int16_t> samples, uint32_t sampleRate);
    /// A picture of another size is fitted into the video's. Dropped while the video is ahead of the sound.
    void WriteVideoFrame(const I420Source& picture);
    /// H.264. Packets before the first key frame are dropped.
    void WriteVideoPacket(std::span<const uint8_t> data, bool isKeyFrame);

    /// Completes the file. Returns 0 or a negative FFmpeg code.
    int DestroyFfmpegWriter();

    /// How many of the last hundred writes of sound failed.
    int GetWriteResult() const { return m_writeErrorRate; }
    uint64_t GetDuration() const { return m_durationMs; }  ///< milliseconds; any thread

private:
    struct OutputStream {
        AVStream* stream = nullptr;
        FfmpegPtr<AVCodecContext> encoder;
        FfmpegPtr<AVFrame> frame;
        int64_t nextPts = 0;  // in the encoder's time base
    };

    int OpenFile(const Params& params, UtFfmpegInitTime& times, std::string& failedStep);
    int AddVideo(const Params& params);
    int AddAudio(const Params& params);
    int OpenEncoder(OutputStream& stream);
    int OpenResampler(uint32_t sampleRate);

    void EncodeQueuedSound(int samples);
    int WriteFrame(OutputStream& stream, const AVFrame* frame);
    int WritePacket(OutputStream& stream);
    void CountWrite(int result);
    int64_t TimeNextPicture();
    bool IsTooLong(const OutputStream& stream, const char* message);
    void ResetState();

    FfmpegPtr<AVFormatContext> m_file;
    FfmpegPtr<AVPacket> m_packet;
    OutputStream m_video;
    OutputStream m_audio;
    FfmpegPtr<SwrContext> m_resampler;
    FfmpegPtr<AVAudioFifo> m_sound;  // resampled, not yet encoded
    uint32_t m_inputSampleRate = 0;
    bool m_isStarted = false;
    bool m_waitKeyFrame = true;

    int m_writeCount = 0;
    int m_writeFailCount = 0;
    int m_writeErrorRate = 0;
    std::atomic<uint64_t> m_durationMs{0};
};
