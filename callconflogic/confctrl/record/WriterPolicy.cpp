/*
 * Writes a recording under a temporary name and gives it the final one at the end, with the bare
 * sound and a guide for recovery beside it. The first audio frame opens the encoder, because it
 * brings the sample rate; video that comes earlier is counted but not written. An atomic state
 * admits a single attempt to open, and m_told keeps a disk failure from being announced twice or
 * after Close. EndRecording has to rename the file before Rewrite can find it.
 */
#include "confctrl/record/WriterPolicy.h"

#include <filesystem>
#include <fstream>

#include "confctrl/record/RecordFolder.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "oko_os_adapter/vesk.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/PublicUtil.h"

namespace {

constexpr int kTooManyErrors = 90;  // percent
constexpr uint32_t kFolderMode = 0700;
// Negative like a failed InitFfmpegWriter, so one test of the result covers both. It also stands
// for a library that makes no writer.
constexpr int kNoLibrary = -1;

constexpr char kEnglishGuide[] = "RECORDING_FAILURES.txt";
constexpr char kChineseGuide[] = "录制失败请查阅.txt";

/// Whether the disk has room for a second copy of the file. True if that is not known.
bool HasRoomToRewrite(const std::string& path) {
    // What must remain after the copy: a file of 2000 MB needs more than 2500 MB free.
    constexpr uintmax_t kMinRemaining = 500 << 20;
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(path, error);
    const std::filesystem::space_info disk = std::filesystem::space(path, error);
    return error || disk.available > size + kMinRemaining;
}

}  // namespace

FfmpegWriterPolicy::FfmpegWriterPolicy(RecordFileParams params, const std::atomic<bool>& isQuitting,
                                       std::function<void(RecordEvent event)> onEvent)
    : m_params(std::move(params)),
      m_isQuitting(isQuitting),
      m_onEvent(std::move(onEvent)),
      m_startText(PublicUtil::FormatTime(VESK_GetSystemTime(), "%Y%m%d%H%M%S")) {}

// The first count rises before the file is opened and the second after the frame has gone to the
// encoder. RunningRecord tells from the two whether sound never came or could not be handled.
void FfmpegWriterPolicy::WriteAudioFrame(const RecordAudioFrame& frame) {
    ++m_audioRecordRecvCount;
    if (!IsEncoderStarted() && !OpenFile(frame.sampleRate)) return;
    if (m_audioPcmFile) {
        std::fwrite(frame.samples.data(), sizeof(int16_t), frame.samples.size(), m_audioPcmFile.get());
    }
    m_writer->WriteAudioFrame(frame.samples, frame.sampleRate);
    ++m_audioRecordCount;
    HandleWriteFrameResult();
}

void FfmpegWriterPolicy::WriteVideoFrame(const I420Source& picture) {
    ++m_videoRecordCount;
    // Before the encoder has started, the throttle is not asked, so early pictures do not affect
    // its pace.
    if (IsEncoderStarted() && !m_frameRateThrottle.IsNeedDropCurrentFrame(VESK_GetSysRunTimeEx()))
        m_writer->WriteVideoFrame(picture);
}

void FfmpegWriterPolicy::WriteVideoPacket(const RecordVideoPacket& packet) {
    ++m_videoRecordCount;
    // Packets bypass the throttle: they are already encoded, and later ones may depend on any that
    // would be dropped.
    if (IsEncoderStarted()) m_writer->WriteVideoPacket(packet.data, packet.isKeyFrame);
}

// Only the caller that moves the state from waiting to opening goes on. A failure leaves it
// closed, so later frames do not try again.
bool FfmpegWriterPolicy::OpenFile(uint32_t sampleRate) {
    State expected = State::kWaiting;
    if (!m_state.compare_exchange_strong(expected, State::kOpening)) return false;
    const uint64_t start = VESK_GetSysRunTimeEx();
    m_startTime = start;
    // Must come before the guide, since it may change m_startText, which the guide's command
    // names.
    GenerateAudioRawFile();
    GenerateGuide(sampleRate);

    RecordEvent event{RecordEvent::kOpened};
    IFfmpegWriter::Params params = m_params.writer;
    params.path = GetTempPath();
    params.sampleRate = sampleRate;
    params.isQuitting = &m_isQuitting;
    m_library = RecordLibrary::Load(event.failedStep);
    if (m_library) m_writer = m_library->MakeWriter();
    event.result =
        m_writer ? m_writer->InitFfmpegWriter(params, event.initTime, event.failedStep) : kNoLibrary;
    event.handleTime = VESK_GetSysRunTimeEx() - start;
    if (event.result < 0) {
        // kNoEncoder is for a library that loaded but made no writer. A missing library or a
        // failed start gives kOpenFailed.
        event.kind = m_library && !m_writer ? RecordEvent::kNoEncoder : RecordEvent::kOpenFailed;
        VESK_Remove(params.path);
    }
    // Set before the event is sent, so the handler already meets the final state.
    m_state = event.result < 0 ? State::kClosed : State::kOpen;
    m_onEvent(std::move(event));
    return IsEncoderStarted();
}

// Returns true if a file is open or being opened and so has to be ended. A waiting writer is
// closed here, and no later frame can open it. Setting m_told first keeps HandleWriteFrameResult
// from sending an I/O error from now on.
bool FfmpegWriterPolicy::Close(bool hasDiskFailed) {
    m_told = hasDiskFailed ? Told::kDiskFailed : Told::kEnded;
    State expected = State::kWaiting;
    return !m_state.compare_exchange_strong(expected, State::kClosed) && expected != State::kClosed;
}

void FfmpegWriterPolicy::EndRecording(bool hasAudioFile) {
    m_audioPcmFile.reset();
    if (!IsEncoderStarted()) return;
    const int result = m_writer->DestroyFfmpegWriter();
    // A failed ending normally leaves the temporary name, which the guide's command expects. After
    // a disk failure the file is renamed all the same, to keep what was written.
    if (result < 0 && m_told != Told::kDiskFailed) return;
    // The file can be played now. What follows may fail or be cut off.
    const std::string path = GetFinalPath();
    std::error_code error;
    std::filesystem::rename(GetTempPath(), path, error);
    if (error) {
        LOG(Error) << "The recording cannot be renamed, err: " << error.message();
        return;
    }
    if (result < 0 && m_isQuitting) return;  // the disk would only make the application wait again
    if (!hasAudioFile || !HasRoomToRewrite(path)) return;
    const uint64_t start = VESK_GetSystemTime();
    ReportTransCode("audio", start, m_library->AudioTransCode(path, m_params.file + ".m4a", m_isQuitting));
}

// Works on the final name, so it does nothing if EndRecording has not renamed the file. A result
// cut short by quitting is not reported, as it would count as a damaged file.
void FfmpegWriterPolicy::Rewrite() const {
    const std::string path = GetFinalPath();
    if (m_isQuitting || !IsEncoderStarted() || !VESK_IsFileExist(path)) return;
    if (!HasRoomToRewrite(path)) return LOG(Warn) << "no room to rewrite the recording";
    const uint64_t start = VESK_GetSystemTime();
    const int result = m_library->TransCode(path, m_isQuitting);
    if (!m_isQuitting) ReportTransCode("video", start, result);
}

bool FfmpegWriterPolicy::IsFileGone() const {
    // The order matters: the file may be renamed between the two tests. If the temporary name is
    // already missing, the final one exists by then; asked the other way round, both could seem
    // missing.
    return IsEncoderStarted() && !VESK_IsFileExist(GetTempPath()) && !VESK_IsFileExist(GetFinalPath());
}
std::string FfmpegWriterPolicy::GetTempPath() const {
    return m_params.file + RecordFolder::kTempExtension;
}
std::string FfmpegWriterPolicy::GetFinalPath() const {
    return m_params.file + RecordFolder::kExtension;
}

/// Opens the file for the bare sound: signed 16-bit samples of one channel, without a header. Each recording
/// has its own.
void FfmpegWriterPolicy::GenerateAudioRawFile() {
    const std::filesystem::path parent = std::filesystem::path(m_params.file).parent_path();
    const std::string folderName = m_startText;
    // If folder T already holds an audio.pcm, T_2 and then T_3 are tried. The suffix is added to
    // the original name, so suffixes do not pile up.
    for (int i = 2; VESK_IsFileExist(parent / m_startText / "audio.pcm"); ++i) {
        m_startText = folderName + "_" + std::to_string(i);
    }
    const std::string folder = std::filesystem::path(m_params.file).replace_filename(m_startText);
    // Mode "a" appends, "b" is binary and "e" closes the file in child processes that run another
    // program. Without this file the recording goes on, since WriteAudioFrame checks the pointer.
    if (path::MakeFolder(folder, kFolderMode))
        m_audioPcmFile.reset(std::fopen((folder + "/audio.pcm").c_str(), "abe"));
    if (!m_audioPcmFile) LOG(Error) << "create RecordFile failed; errno: " << VESK_GetLastErr();
}

/// The user pastes the commands of this text into a terminal. So it only contains names that the library has
/// chosen.
void FfmpegWriterPolicy::GenerateGuide(uint32_t sampleRate) const {
    const std::filesystem::path file = m_params.file;
    const std::string name = file.filename();
    // The text for earlier recordings in this folder stays.
    std::ofstream guide(file.parent_path() / (m_params.isGuideEnglish ? kEnglishGuide : kChineseGuide),
                        std::ios::app | std::ios::ate);
    // The stream starts at the end of the file, so a position above 0 means earlier text, which an
    // empty line separates.
    if (guide.tellp() > 0) guide << '\n';
    // The sound command has to state format, channel and rate, because audio.pcm has no header to
    // tell them.
    guide << (m_params.isGuideEnglish
                  ? "If " + name +
                        ".mp4 is missing here, the recording was cut off. To get what was recorded until "
                        "then, open a terminal in this folder and enter:"
                  : "如果此文件夹中没有 " + name +
                        ".mp4，说明录制被中断。请在此文件夹中打开终端并输入以下命令，"
                        "以恢复已录制的内容：")
          << "\n\n    ffmpeg -i " << name << RecordFolder::kTempExtension << " -vcodec copy -acodec copy "
          << name << "_final.mp4\n\n"
          << (m_params.isGuideEnglish ? "To get only the sound:" : "仅恢复声音：")
          << "\n\n    ffmpeg -f s16le -ac 1 -ar " << sampleRate << " -i " << m_startText << "/audio.pcm "
          << name << ".m4a\n";
}

void FfmpegWriterPolicy::HandleWriteFrameResult() {
    const int errorRate = m_writer->GetWriteResult();
    Told expected = Told::kNothing;
    // A rate of 89 is ignored and the first of 90 or more is announced. The exchange succeeds only
    // from kNothing, so later ones stay silent.
    if (errorRate < kTooManyErrors || !m_told.compare_exchange_strong(expected, Told::kDiskFailed)) return;
    LOG(Error) << "io errorRate: " << errorRate;
    m_onEvent({RecordEvent::kIoError, errorRate});
}

void FfmpegWriterPolicy::ReportTransCode(const char* type, uint64_t startTime, int result) const {
    // End time and duration are read now, not when the task runs, and the task uses copies instead
    // of this object. Only the pointer of `type` is copied, so callers must pass a string literal
    // or other lasting text.
    PostToLogic("ReportTransCode", [=, confId = m_params.confId, serverType = m_params.confServiceType,
                                    endTime = VESK_GetSystemTime(), duration = m_writer->GetDuration()] {
        UtLocalRecordTransCode info;
        info.confId = confId;
        info.serverType = static_cast<int32_t>(serverType);
        info.startTime = startTime;
        info.endTime = endTime;
        info.type = type;
        info.ffmpegOutput = result >= 0;
        info.isFileDamaged = result < 0;
        info.fileDuration = result < 0 ? 0 : duration;
        info.recordDuration = duration;
        UtEventNotify::AddUtEventLocalRecordTransCode(info);
    });
}
