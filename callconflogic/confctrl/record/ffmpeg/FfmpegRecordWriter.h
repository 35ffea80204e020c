/*
 * Declares a recorder that encodes pictures and 16-bit sound with FFmpeg and writes both into one
 * file. Sound goes through the resampler into a queue and is encoded from there. Video comes in
 * either as I420 pictures or as packets that are encoded already. Both streams share one packet
 * object, one file and one count of failed writes.
 */
#pragma once

#include <atomic>

#include "confctrl/record/RecordLibrary.h"
#include "confctrl/record/ffmpeg/FfmpegPtr.h"
#include "confctrl/record/ffmpeg/OutputFile.h"

/// MP4 with H.264 and AAC.
class FfmpegWriter final : public IFfmpegWriter {
public:
    ~FfmpegWriter() override;

    int InitFfmpegWriter(const Params& params, UtFfmpegInitTime& times, std::string& failedStep) override;
    void WriteAudioFrame(std::span<const int16_t> samples, uint32_t sampleRate) override;
    void WriteVideoFrame(const I420Source& picture) override;
    void WriteVideoPacket(std::span<const uint8_t> data, bool isKeyFrame) override;
    int DestroyFfmpegWriter() override;
    int GetWriteResult() const override { return m_writeErrorRate; }
    uint64_t GetDuration() const override { return m_durationMs; }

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

    // Declared before the format context and so destroyed after it, because members are destroyed
    // in reverse order. The format context holds a pointer to the I/O context that belongs to this
    // object.
    OutputFile m_output;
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
    // Atomic, so GetDuration may be called on another thread without a lock.
    std::atomic<uint64_t> m_durationMs{0};
};
