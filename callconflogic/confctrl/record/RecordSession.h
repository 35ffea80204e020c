#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "confctrl/record/FramePump.h"
#include "confctrl/record/FrameThrottle.h"
#include "confctrl/record/RecordCommandList.h"
#include "confctrl/record/RecordTypePolicy.h"
#include "confctrl/record/ShareSenders.h"
#include "confctrl/record/WriterPolicy.h"
#include "util/LockedSharedPtr.h"

struct tagOkoRecordBitmap;
namespace sorvik::nmx {
struct SRTCAudioFrame;
struct SRTCEncodedVideoFrame;
struct SRTCVideoFrame;
}  // namespace sorvik::nmx

/// One recording. The engines' threads bring frames, one thread composes pictures, and another writes
/// everything to the file. That thread completes the file after the end, and then ends by itself.
class RecordSession : public std::enable_shared_from_this<RecordSession> {
public:
    struct Params {
        RecordFileParams file;
        std::shared_ptr<IRecordTypePolicy> typePolicy;
        std::string subject;      ///< shown before the first picture
        bool hasPictures = true;  ///< else only sound and packets are written
    };
    /// Called on the logic thread, perhaps after the end of the recording.
    using EventHandler = std::function<void(const std::shared_ptr<RecordSession>&, const RecordEvent&)>;

    static std::shared_ptr<RecordSession> Start(Params params, EventHandler onEvent);
    RecordSession(Params params, EventHandler onEvent);

    // ---- The logic thread ----
    void Pause();
    void Resume();
    /// Takes no more frames. What has come is still written, unless the disk has failed. Returns whether
    /// there is a file. It is completed in the background.
    bool Finish(bool hasDiskFailed, bool hasAudioFile);
    /// The caller sets a new scene whenever something in it changes.
    void SetScene(std::shared_ptr<const RecordScene> scene) { m_scene.Set(std::move(scene)); }
    void SetRecordedSharer(std::optional<uint32_t> userId) { m_senders->SetRecorded(userId); }
    void SetEncoderReady(bool isReady) { m_isEncoderReady = isReady; }

    // ---- Frames, on any thread ----
    void OnCaptureVideoFrame(const sorvik::nmx::SRTCVideoFrame& frame);
    void OnRenderVideoFrame(const char* rtcUserId, const sorvik::nmx::SRTCVideoFrame& frame);
    void OnMixedAudioFrame(const sorvik::nmx::SRTCAudioFrame& frame);
    void OnEncodedVideoFrame(const sorvik::nmx::SRTCEncodedVideoFrame& frame);
    void OnSharedContent(const tagOkoRecordBitmap& bitmap, uint64_t userNo);

    // ---- Any thread ----
    bool IsEncodedByEngine() const { return m_params.file.writer.useSelfVideoEncode; }
    const FfmpegWriterPolicy& GetWriter() const { return m_writer; }
    uint32_t GetAudioRecvCount() const { return m_audioRecvCount; }
    uint32_t GetDataFrameCount() const { return m_dataFrameRecvTotalCount; }
    /// The numbers of the pictures for which there was no memory, as "[8,10][20,21]".
    std::string GetAllocFailedRanges() const;

    /// Waits until everything that has come is written.
    void WaitUntilIdle();
    /// Waits until the files of all finished recordings are complete and, unless the application quits,
    /// rewritten.
    static void WaitForFiles(bool isQuitting);

private:
    /// Turns packed pixels into a picture. Each source has one.
    struct Converter {
        std::mutex mutex;
        I420Picture picture;
    };
    void PushPixels(const RecordCells& cells, const void* pixels, uint32_t width, uint32_t height,
                    YuvUtil::PixelOrder order, YuvUtil::Filter filter, Converter& converter);

    void PushFrame();
    void PushFrameToEngine(I420Picture canvas);
    void AppendAllocFailedRange(bool hasFailed);

    void RecordThreadFunc();
    void HandleMemorySize();
    void Report(RecordEvent event);

    const Params m_params;
    const EventHandler m_onEvent;
    FfmpegWriterPolicy m_writer;

    // Shared by the threads.
    RecordCommandList m_frameList;
    LockedSharedPtr<const RecordScene> m_scene;
    MemoryThrottle m_memoryThrottle;
    const std::shared_ptr<ShareSenders> m_senders = std::make_shared<ShareSenders>();
    std::atomic<bool> m_isTakingFrames{true};
    std::atomic<bool> m_isEncoderReady{false};
    std::atomic<bool> m_isEngineBusy{false};
    std::atomic<bool> m_hasAudioFile{false};
    std::atomic<uint64_t> m_lastWriteTime{0};  // run time, in ms
    std::atomic<uint32_t> m_audioRecvCount{0};
    std::atomic<uint32_t> m_dataFrameRecvTotalCount{0};

    // Used by the threads that bring pictures.
    Converter m_captureConverter;
    Converter m_shareConverter;
    std::mutex m_dropMutex;
    FrameDropper m_dataConfDropper;

    // Used by the composing thread.
    bool m_isFirstFrame = true;
    SlowEncoderThrottle m_encoderThrottle;
    uint32_t m_pushFrameCount = 0;
    mutable std::mutex m_rangesMutex;
    std::string m_allocFailedRanges;

    // Used by the thread that brings the sound.
    FrameDropper m_frameListDropper;
    uint32_t m_memoryCheckCount = 0;

    std::optional<FramePump> m_pump;  // declared last, so that it ends first
};
