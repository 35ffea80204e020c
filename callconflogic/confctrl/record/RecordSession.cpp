/*
 * Carries sound, pictures and packets from the engines' threads through one command list to a
 * writing thread. Incoming pictures go into the cells that the type policy names; the pump's
 * thread composes those cells into a canvas, which goes to the list or to the engine for encoding.
 * Pause, resume and end travel through the same list, so they take effect in order with the
 * frames. After the end mark the writing thread completes and rewrites the file, while a
 * process-wide count lets WaitForFiles wait for it.
 */
#include "confctrl/record/RecordSession.h"

#include <condition_variable>
#include <new>
#include <thread>
#include <utility>

#include "msgcenter/MsgMainThreadMgr.h"
#include "nmx_sdk/frames.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_conf_sdk/conf.h"
#include "oko_os_adapter/vesk.h"
#include "util/Log.h"

using sorvik::nmx::SRTCAudioFrame;
using sorvik::nmx::SRTCEncodedVideoFrame;
using sorvik::nmx::SRTCVideoFrame;

namespace {

constexpr uint32_t kMemoryCheckInterval = 300;  // pieces of sound

constexpr uint32_t kBgraBitmap = 0;
constexpr uint32_t kRgbaBitmap = 1;

/// The recordings whose files are still being completed after their end.
class UnfinishedFiles {
public:
    // Never destroyed, because detached writing threads may still use it while the process exits.
    static UnfinishedFiles& Get() {
        static auto& files = *new UnfinishedFiles;
        return files;
    }
    void Add(int count) {
        const std::lock_guard lock(m_mutex);
        m_count += count;
        m_changed.notify_all();
    }
    void Wait() {
        std::unique_lock lock(m_mutex);
        m_changed.wait(lock, [this] { return m_count == 0; });
    }

    // The writers get a reference to this flag, so it must outlive them.
    std::atomic<bool> isQuitting = false;

private:
    std::mutex m_mutex;
    std::condition_variable m_changed;
    int m_count = 0;
};

}  // namespace

// The writing thread shares ownership and so keeps the session alive until the end mark is
// handled; a session that is never finished never goes away. The pump gets a plain pointer,
// because the session owns the pump and a shared one would make it own itself.
std::shared_ptr<RecordSession> RecordSession::Start(Params params, EventHandler onEvent) {
    auto session = std::make_shared<RecordSession>(std::move(params), std::move(onEvent));
    std::thread([session] { session->RecordThreadFunc(); }).detach();
    if (session->m_params.hasPictures) session->m_pump.emplace([self = session.get()] { self->PushFrame(); });
    return session;
}

// Report needs shared_from_this, which works only once make_shared has returned, so nothing may
// report during construction. The empty scene is set here because the frame methods dereference
// the scene without a null check.
RecordSession::RecordSession(Params params, EventHandler onEvent)
    : m_params(std::move(params)),
      m_onEvent(std::move(onEvent)),
      m_writer(m_params.file, UnfinishedFiles::Get().isQuitting,
               [this](RecordEvent event) { Report(std::move(event)); }) {
    m_scene.Set(std::make_shared<const RecordScene>());
}

// The flag falls before the mark is queued, so sound that arrives later is refused instead of
// landing behind the mark.
void RecordSession::Pause() {
    m_isTakingFrames = false;
    m_frameList.PushBack(RecordControl::kPause);
}

// The reverse order of Pause: the mark is queued before frames are let in, so no new sound gets
// ahead of it.
void RecordSession::Resume() {
    m_frameList.PushBack(RecordControl::kResume);
    m_isTakingFrames = true;
}

bool RecordSession::Finish(bool hasDiskFailed, bool hasAudioFile) {
    m_isTakingFrames = false;
    // The pump ends before the end mark is queued, since a picture behind the mark would never be
    // taken from the list.
    m_pump.reset();
    // Must be set before the end mark, after which the writing thread reads it.
    m_hasAudioFile = hasAudioFile;
    const bool hasFile = m_writer.Close(hasDiskFailed);
    if (hasDiskFailed) m_frameList.Clear();
    // Counted before the mark is queued. Otherwise a quick writing thread could subtract first:
    // with one other file open the count would go from 1 to 0, and a waiter would leave while that
    // file is unfinished.
    UnfinishedFiles::Get().Add(1);
    m_frameList.PushBack(RecordControl::kEnd);
    return hasFile;
}

// ---- Frames come in ----

void RecordSession::OnCaptureVideoFrame(const SRTCVideoFrame& frame) {
    if (!m_isTakingFrames || !frame.data) return;
    // The temporary pointer holds the scene until the end of the statement, even if SetScene
    // replaces it meanwhile.
    const RecordCells cells = m_params.typePolicy->FindCaptureCells(*m_scene.Get());
    if (cells.empty()) return;
    if (frame.format == SRTCVideoFrame::kRgba) {
        PushPixels(cells, frame.data, frame.width, frame.height, YuvUtil::kRgba, YuvUtil::kFast,
                   m_captureConverter);
        return;
    }
    const I420Source picture = I420Source::Packed(frame.data, frame.width, frame.height);
    for (const auto& cell : cells) cell->PushUserFrame(picture, YuvUtil::kFast);
}

void RecordSession::OnRenderVideoFrame(const char* rtcUserId, const SRTCVideoFrame& frame) {
    if (!m_isTakingFrames || !rtcUserId || !frame.data) return;
    // The stream's size decides which cells want the picture; the frame's own size describes the
    // data.
    const RecordCells cells =
        m_params.typePolicy->FindUserCells(*m_scene.Get(), rtcUserId, frame.streamWidth, frame.streamHeight);
    const I420Source picture = I420Source::Packed(frame.data, frame.width, frame.height);
    for (const auto& cell : cells) cell->PushUserFrame(picture, YuvUtil::kFast);
}

void RecordSession::OnSharedContent(const tagOkoRecordBitmap& bitmap, uint64_t userNo) {
    // Counted before any check, so refused and dropped pictures are included.
    ++m_dataFrameRecvTotalCount;
    const auto scene = m_scene.Get();
    if (!m_isTakingFrames || !scene->isSharing) return;
    if (!bitmap.hasPicture || !bitmap.data) {
        LOG_FREQUENT(Error) << "recorddat is null";
        return;
    }
    {
        // Shared pictures may come on several threads, and the dropper keeps state between calls.
        // Dropping here also saves the conversion.
        const std::lock_guard lock(m_dropMutex);
        if (m_dataConfDropper.IsNeedDrop(m_memoryThrottle.GetRule())) return;
    }
    if (!m_senders->IsNeedRecordShareUser(userNo)) return;
    const RecordCells cells = m_params.typePolicy->FindShareCells(*scene);
    if (cells.empty()) return;
    if (bitmap.format == kBgraBitmap || bitmap.format == kRgbaBitmap) {
        PushPixels(cells, bitmap.data, bitmap.width, bitmap.height,
                   bitmap.format == kRgbaBitmap ? YuvUtil::kRgba : YuvUtil::kBgra, YuvUtil::kSmooth,
                   m_shareConverter);
        return;
    }
    const auto* data = static_cast<const uint8_t*>(bitmap.data);
    const I420Source picture = I420Source::Packed(data, bitmap.width, bitmap.height);
    for (const auto& cell : cells) cell->PushUserFrame(picture, YuvUtil::kSmooth);
}

// The converter's picture is a buffer used again for the next frame, so the lock is held until the
// cells have been given it.
void RecordSession::PushPixels(const RecordCells& cells, const void* pixels, uint32_t width, uint32_t height,
                               YuvUtil::PixelOrder order, YuvUtil::Filter filter, Converter& converter) {
    const std::lock_guard lock(converter.mutex);
    // Colour is stored at half size in both directions, so odd sizes are rounded down: 1367 by 769
    // becomes 1366 by 768. The conversion still gets the full source width.
    converter.picture.Resize(width & ~1U, height & ~1U);
    YuvUtil::YuvConvert(static_cast<const uint8_t*>(pixels), width, order, converter.picture.View());
    for (const auto& cell : cells) cell->PushUserFrame(converter.picture.View(), filter);
}

void RecordSession::OnMixedAudioFrame(const SRTCAudioFrame& frame) {
    ++m_audioRecvCount;
    // Only 16-bit sound with one channel is taken.
    if (!m_isTakingFrames || !frame.data || frame.channels != 1 || frame.bytesPerSample != sizeof(int16_t))
        return;
    // An empty frame must not open the file.
    if (frame.samplesPerChannel == 0 || frame.sampleRate == 0) return;
    m_frameList.PushBack(
        RecordAudioFrame{{frame.data, frame.data + frame.samplesPerChannel}, frame.sampleRate});
    // Checked on this thread, because the writing thread may wait for a disk that does not answer.
    if (++m_memoryCheckCount % kMemoryCheckInterval == 0) HandleMemorySize();
}

/// Packets are also written during a pause, because later ones build on them.
void RecordSession::OnEncodedVideoFrame(const SRTCEncodedVideoFrame& frame) {
    if (!frame.data || !IsEncodedByEngine()) return;
    m_frameList.PushBack(RecordVideoPacket{{frame.data, frame.data + frame.dataLength},
                                           frame.frameType == SRTCEncodedVideoFrame::kKeyFrame});
}

// ---- Pictures are composed ----

void RecordSession::PushFrame() {
    // One scene is used for the whole picture, even if a new one is set while it is composed.
    const auto scene = m_scene.Get();
    if (!m_isTakingFrames || !m_writer.IsEncoderStarted() || scene->isRejoining) return;
    if (IsEncodedByEngine() && !m_isEncoderReady) return;
    if (m_encoderThrottle.IsNeedDrop(m_frameList.GetMemorySize(), VESK_GetSysRunTimeEx(), m_lastWriteTime))
        return;

    IRecordTypePolicy& policy = *m_params.typePolicy;
    const auto& [width, height, bitRate] = policy.GetRecordResolution();
    I420Picture canvas;
    // A picture for which there is no memory is left out, and the recording goes on. Both outcomes
    // are noted, so that the numbers count attempts.
    try {
        canvas.Resize(width, height);
        AppendAllocFailedRange(false);
    } catch (const std::bad_alloc&) {
        AppendAllocFailedRange(true);
        LOG(Error) << "data is null";
        return;
    }
    // Reached only after the canvas has its memory, so a failed attempt does not use up the
    // opening picture with the subject.
    if (std::exchange(m_isFirstFrame, false)) {
        policy.DrawPlaceholderFrame(canvas.View(), m_params.subject);
    } else if (!policy.GetOneFrameData(canvas.View(), *scene)) {
        // The policy has nothing to show yet, so no picture is added this time.
        return;
    }
    IsEncodedByEngine() ? PushFrameToEngine(std::move(canvas)) : m_frameList.PushBack(std::move(canvas));
}

/// The engine is called on the logic thread. While that has no time for a picture, the next ones are left
/// out.
void RecordSession::PushFrameToEngine(I420Picture canvas) {
    // The exchange returns the old value: true means that an earlier picture still waits for the
    // logic thread, and this one is dropped.
    if (m_isEngineBusy.exchange(true)) return;
    PostToLogic("PushFrameToEngine", [self = shared_from_this(), canvas = std::move(canvas)] {
        const auto& [width, height, bitRate] = self->m_params.typePolicy->GetRecordResolution();
        const std::vector<uint8_t>& data = canvas.Data();
        // The data belongs to the canvas inside this task and is gone when the task ends.
        NMXAdaptor::PushRecordVideoFrame({.width = width,
                                          .height = height,
                                          .data = data.data(),
                                          .dataLength = static_cast<uint32_t>(data.size())});
        self->m_isEngineBusy = false;
    });
}

// A trailing comma marks an open range. If attempts 8 and 9 fail and 10 succeeds, "[8," is added
// at 8, nothing at 9 and "10]" at 10, so the second number is the first that succeeded.
void RecordSession::AppendAllocFailedRange(bool hasFailed) {
    const std::lock_guard lock(m_rangesMutex);
    const bool isOpen = m_allocFailedRanges.ends_with(',');
    const std::string number = std::to_string(m_pushFrameCount++);
    if (hasFailed && !isOpen) m_allocFailedRanges += "[" + number + ",";
    if (!hasFailed && isOpen) m_allocFailedRanges += number + "]";
}

// A range still open is closed in the returned text alone: after a failure at 20 the count is 21,
// which gives "[20,21]", while the member stays open.
std::string RecordSession::GetAllocFailedRanges() const {
    const std::lock_guard lock(m_rangesMutex);
    const bool isOpen = m_allocFailedRanges.ends_with(',');
    return isOpen ? m_allocFailedRanges + std::to_string(m_pushFrameCount) + "]" : m_allocFailedRanges;
}

// ---- Everything is written ----

void RecordSession::RecordThreadFunc() {
    VESK_PthreadSetName("record_writer");
    for (;;) {
        const RecordCommand command = m_frameList.Take();
        // Set before the write, so during a slow write the time grows old, which PushFrame passes
        // to the encoder throttle.
        m_lastWriteTime = VESK_GetSysRunTimeEx();
        if (const auto* sound = std::get_if<RecordAudioFrame>(&command)) {
            m_writer.WriteAudioFrame(*sound);
        } else if (const auto* picture = std::get_if<I420Picture>(&command)) {
            m_writer.WriteVideoFrame(picture->View());
        } else if (const auto* packet = std::get_if<RecordVideoPacket>(&command)) {
            m_writer.WriteVideoPacket(*packet);
        } else if (const RecordControl control = std::get<RecordControl>(command);
                   control == RecordControl::kEnd) {
            break;
        } else {
            // Reported when the mark is reached, so what was queued before it has already been
            // handed to the writer.
            Report({control == RecordControl::kPause ? RecordEvent::kPaused : RecordEvent::kResumed});
        }
    }
    m_writer.EndRecording(m_hasAudioFile);
    m_writer.Rewrite();
    // Comes last, because WaitForFiles may return as soon as the count is zero.
    UnfinishedFiles::Get().Add(-1);
}

void RecordSession::HandleMemorySize() {
    const auto action = m_memoryThrottle.HandleMemorySize(m_frameList.GetMemorySize());
    // Giving up is only reported here; the recording goes on until the handler ends it.
    if (action == MemoryThrottle::kGiveUp) Report({RecordEvent::kIoDelay});
    if (action != MemoryThrottle::kPurge) return;
    m_frameList.RemovePictures([this] { return m_frameListDropper.IsNeedDrop(m_memoryThrottle.GetRule()); });
}

// The task shares ownership of the session, so the handler can still be called after its other
// owners have let go.
void RecordSession::Report(RecordEvent event) {
    PostToLogic("RecordEvent",
                [self = shared_from_this(), event = std::move(event)] { self->m_onEvent(self, event); });
}

void RecordSession::WaitUntilIdle() {
    // The pump comes first because it feeds the list; the other way round, a last picture could
    // enter a list already found empty.
    if (m_pump) m_pump->WaitUntilIdle();
    m_frameList.WaitUntilIdle();
}

void RecordSession::WaitForFiles(bool isQuitting) {
    UnfinishedFiles& files = UnfinishedFiles::Get();
    // Set before the wait so that writers in progress see it, and cleared afterwards so that later
    // recordings are not treated as quitting.
    files.isQuitting = isQuitting;
    files.Wait();
    files.isQuitting = false;
}
