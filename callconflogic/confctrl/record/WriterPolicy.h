#pragma once

#include <atomic>
#include <cstdint>
#include <cstdio>
#include <functional>
#include <memory>
#include <string>

#include "confctrl/record/FrameThrottle.h"
#include "confctrl/record/RecordCommandList.h"
#include "confctrl/record/RecordLibrary.h"
#include "telemetry/UtEventParams.h"

struct RecordFileParams {
    std::string file;  ///< without extension
    IFfmpegWriter::Params writer;
    std::string confId;
    uint32_t confServiceType = 0;
    bool isGuideEnglish = false;
};

/// What is reported while a recording is written.
struct RecordEvent {
    enum Kind { kOpened, kOpenFailed, kNoEncoder, kPaused, kResumed, kIoError, kIoDelay };

    Kind kind;
    int result = 0;
    std::string failedStep = {};
    UtFfmpegInitTime initTime = {};
    uint64_t handleTime = 0;  ///< milliseconds from the first sound to an open file
};

/// Writes one recording and all that belongs to it: the MP4 file, which has a temporary name until it is
/// complete; the bare sound; and a guide for a user who finds a recording that was cut off. One thread
/// writes.
class FfmpegWriterPolicy {
public:
    /// `isQuitting` becomes true when the application quits and waits for the files. `onEvent` is called on
    /// the writing thread.
    FfmpegWriterPolicy(RecordFileParams params, const std::atomic<bool>& isQuitting,
                       std::function<void(RecordEvent event)> onEvent);

    /// The first sound opens the file. A file that cannot be opened is not tried again.
    void WriteAudioFrame(const RecordAudioFrame& frame);
    void WriteVideoFrame(const I420Source& picture);
    void WriteVideoPacket(const RecordVideoPacket& packet);
    /// Completes the file and gives it its final name. Then it writes the audio file, if there is to be one.
    /// This may take long. If the end cannot be written, the file keeps its temporary name, by which the
    /// application notices the failure. If the application was already told that the disk has failed, the
    /// file gets its final name all the same.
    void EndRecording(bool hasAudioFile);
    /// To be called after that. Makes the file easier to play, unless the application quits.
    void Rewrite() const;

    // ---- Any thread ----
    bool IsEncoderStarted() const { return m_state == State::kOpen; }
    /// No file is opened from now on. Returns whether there is one already. `hasDiskFailed` is what the
    /// application is told of the recording's end.
    bool Close(bool hasDiskFailed);
    /// Whether the file was removed or moved after it had been opened.
    bool IsFileGone() const;
    std::string GetTempPath() const;
    std::string GetFinalPath() const;
    uint64_t GetStartTime() const { return m_startTime; }  ///< run time; 0 until the file is opened

    uint32_t GetAudioRecvCount() const { return m_audioRecordRecvCount; }
    uint32_t GetAudioCount() const { return m_audioRecordCount; }
    uint32_t GetVideoCount() const { return m_videoRecordCount; }

private:
    enum class State { kWaiting, kOpening, kOpen, kClosed };
    /// What the application has been told of the recording's end.
    enum class Told { kNothing, kDiskFailed, kEnded };
    struct CloseFile {
        void operator()(FILE* file) const { std::fclose(file); }
    };

    bool OpenFile(uint32_t sampleRate);
    void GenerateAudioRawFile();
    void GenerateGuide(uint32_t sampleRate) const;
    void HandleWriteFrameResult();
    void ReportTransCode(const char* type, uint64_t startTime, int result) const;

    const RecordFileParams m_params;
    const std::atomic<bool>& m_isQuitting;
    const std::function<void(RecordEvent event)> m_onEvent;
    std::string m_startText;  // the name of the folder for the bare sound

    const RecordLibrary* m_library = nullptr;  // set with the first sound, like m_writer
    std::unique_ptr<IFfmpegWriter> m_writer;
    std::unique_ptr<FILE, CloseFile> m_audioPcmFile;
    FrameRateThrottle m_frameRateThrottle;

    std::atomic<State> m_state{State::kWaiting};
    std::atomic<Told> m_told{Told::kNothing};
    std::atomic<uint64_t> m_startTime{0};
    std::atomic<uint32_t> m_audioRecordRecvCount{0};
    std::atomic<uint32_t> m_audioRecordCount{0};
    std::atomic<uint32_t> m_videoRecordCount{0};
};
