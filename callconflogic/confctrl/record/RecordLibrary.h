#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "confctrl/record/RecordLayoutPolicy.h"
#include "confctrl/record/YuvUtil.h"
#include "qvo/private_records.h"

struct UtFfmpegInitTime;

/// Writes sound and pictures to an MP4 file. At any time the file is complete up to its last fragment, even
/// if the process is ended. Each picture gets its time from the sound. One thread at a time, except
/// GetDuration.
class IFfmpegWriter {
public:
    struct Params {
        std::string path{};
        RecordResolution resolution{};
        uint32_t sampleRate = 16000;
        tagQvoRecordQualityParam quality{};
        bool useSelfVideoEncode = false;  ///< the video comes as packets
        /// Whether the application quits and waits for the file. Then a disk that refuses to write is given
        /// up soon.
        const std::atomic<bool>* isQuitting = nullptr;
    };

    virtual ~IFfmpegWriter() = default;

    /// Returns 0, or a negative FFmpeg code and the name of the step that failed. After a failure no file is
    /// left open.
    virtual int InitFfmpegWriter(const Params& params, UtFfmpegInitTime& times, std::string& failedStep) = 0;

    /// One channel. The rate may change from call to call.
    virtual void WriteAudioFrame(std::span<const int16_t> samples, uint32_t sampleRate) = 0;
    /// A picture of another size is fitted into the video's. Dropped while the video is ahead of the sound.
    virtual void WriteVideoFrame(const I420Source& picture) = 0;
    /// H.264. Packets before the first key frame are dropped.
    virtual void WriteVideoPacket(std::span<const uint8_t> data, bool isKeyFrame) = 0;

    /// Completes the file. Returns 0 or a negative FFmpeg code.
    virtual int DestroyFfmpegWriter() = 0;

    /// How many of the last hundred writes of sound failed.
    virtual int GetWriteResult() const = 0;
    virtual uint64_t GetDuration() const = 0;  ///< milliseconds; any thread
};

/// All that recordings need of FFmpeg and Pango. They take longer to load than everything else together, so
/// they come with a library of their own, which the first recording loads. Any thread.
class RecordLibrary {
public:
    /// Null when it cannot be loaded; `error` says why.
    static const RecordLibrary* Load(std::string& error);

    /// Returns null if another FFmpeg in this process has taken the place of the library's.
    virtual std::unique_ptr<IFfmpegWriter> MakeWriter() const = 0;

    /// Rewrites an MP4 file of fragments as one whole, in which players find any moment at once. The old file
    /// is replaced only if that succeeds. Nothing is encoded anew, but it takes as long as copying the file,
    /// unless `isCutOff` becomes true. Returns 0 or a negative FFmpeg code.
    virtual int TransCode(const std::string& path, const std::atomic<bool>& isCutOff) const = 0;
    /// Writes the sound of a recording to a file of its own, in the same way. This is not cut off if the
    /// application quits, but then a disk that refuses to write is given up soon.
    virtual int AudioTransCode(const std::string& path, const std::string& audioPath,
                               const std::atomic<bool>& isQuitting) const = 0;

    /// A name in white on grey, in any script, centred and as large as the picture allows.
    virtual bool YuvName(const std::string& name, const I420View& target) const = 0;

protected:
    ~RecordLibrary() = default;
};
