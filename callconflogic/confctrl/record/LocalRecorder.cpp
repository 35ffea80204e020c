/*
 * Runs the life of a local recording, from the search for a file to the usage event at its end.
 * StartLocalRecord has the file looked for on another thread, OnSearchEnded takes the answer, and
 * Begin creates the RunningRecord and publishes its session. From then on the engine's callbacks
 * fetch that session and hand it their frames, while its events return through OnRecordEvent.
 * StopLocalRecord withdraws the session, finishes the file and tells the application. The status,
 * the web share user and the session pointer are shared between threads; the Recorder belongs to
 * the logic thread.
 */
#include "confctrl/record/LocalRecorder.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <filesystem>
#include <future>
#include <memory>
#include <optional>

#include "confctrl/record/RecordContext.h"
#include "confctrl/record/RunningRecord.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "msgcenter/MsgTable.h"
#include "nmx_sdk/frames.h"
#include "nmx_sdk/stats.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_conf_sdk/conf.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/private_records.h"
#include "telemetry/UtEventNotify.h"
#include "telemetry/UtState.h"
#include "util/AskDisk.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/LocalRecordUtil.h"
#include "util/LockedSharedPtr.h"
#include "util/Log.h"
#include "util/Settings.h"

using namespace sorvik::nmx;
namespace fs = std::filesystem;

namespace {

constexpr uint32_t kNmxService = 1;
constexpr uint32_t kWhiteboard = 512;  // a component of the data conference
constexpr uint32_t kMultiPictureMode = 1;
constexpr uint32_t kNoUserId = 0xFFFFFFFF;
constexpr uint64_t kSlowFirstSoundMs = 10000;
constexpr uint32_t kEncoderTimeoutMs = 5000;  // without an encoder, the recording has no pictures
constexpr uint32_t kDiskTimeoutMs = 30000;    // for the place of the file

enum UtRecordType { kUtStart = 1, kUtStop = 2, kUtPause = 3, kUtResume = 4 };

constexpr const char* kStatusNames[] = {"LOCAL_RECORD_STATUS_INIT", "LOCAL_RECORD_STATUS_START",
                                        "LOCAL_RECORD_STATUS_END", "LOCAL_RECORD_STATUS_PAUSE",
                                        "LOCAL_RECORD_STATUS_RESUME"};
static_assert(std::size(kStatusNames) == LOCAL_RECORD_STATUS_ERROR,
              "one name for each LocalRecordStatus before ERROR, in its order");

/// What a stop means to the application and to the usage event.
struct StopRow {
    RecordStopReason reason;
    QVOSDK::tagLocalRecordStopReason told;
    const char* failure = nullptr;
};
constexpr StopRow kStops[] = {
    {RECORD_STOP_BY_USER, QVOSDK::LOCAL_RECORD_STOP_BY_USER},
    {RECORD_STOP_LEAVE_CONF, QVOSDK::LOCAL_RECORD_STOP_LEFT_CONF},
    {RECORD_STOP_ROLE_CHANGED, QVOSDK::LOCAL_RECORD_STOP_ROLE_CHANGED},
    {RECORD_STOP_DISK_FULL, QVOSDK::LOCAL_RECORD_STOP_DISK_FULL},
    {RECORD_STOP_CREATE_FILE_FAILED, QVOSDK::LOCAL_RECORD_STOP_FILE_ERROR, "create file failed"},
    {RECORD_STOP_NO_AUDIO, QVOSDK::LOCAL_RECORD_STOP_NO_AUDIO},
    {RECORD_STOP_ALLOCATE_FAILED, QVOSDK::LOCAL_RECORD_STOP_BUFFER_FULL, "allocate buffer failed"},
    {RECORD_STOP_WAITING_ROOM, QVOSDK::LOCAL_RECORD_STOP_WAITING_ROOM},
    {RECORD_STOP_IO_DELAY, QVOSDK::LOCAL_RECORD_STOP_IO_ERROR, "io operate delay"},
    {RECORD_STOP_IO_ERROR, QVOSDK::LOCAL_RECORD_STOP_IO_ERROR, "audio io operate error"},
    {RECORD_STOP_CREATE_FOLDER_FAILED, QVOSDK::LOCAL_RECORD_STOP_FILE_ERROR, "create file dir failed"},
    {RECORD_STOP_SEGMENT, QVOSDK::LOCAL_RECORD_STOP_SEGMENT},
    {RECORD_STOP_ENCODER_FAILED, QVOSDK::LOCAL_RECORD_STOP_ENCODER, "encoder failed"},
};
/// The file was removed, or its folder was moved. This is reported in place of the reason for which the
/// recording was stopped.
constexpr StopRow kFileIsGone = {RECORD_STOP_IO_ERROR, QVOSDK::LOCAL_RECORD_STOP_FILE_ERROR, "file is gone"};

// A reason without a row is treated like the first row, a stop by the user, so that row must stay
// first. The order of the others does not matter.
const StopRow& StopRowOf(RecordStopReason reason) {
    const auto row = std::ranges::find(kStops, reason, &StopRow::reason);
    return row == std::end(kStops) ? kStops[0] : *row;
}

/// The search for a place for the next file. The disk may be on a network and take long for it.
struct FileSearch {
    // isFolderNew is true if the conference had no folder yet, so the search may create one.
    // OnSearchEnded removes the folder of an unwanted answer only in that case.
    FileSearch(const RecordFolder& place, const std::string& path)
        : root(path), isFolderNew(!place.HasFolder()), folder(place) {}

    const std::string root;
    const bool isFolderNew;
    RecordFolder folder;  // a copy, because the conference may end before the search
    // Written by the search thread before it posts its answer and fulfils the promise; the logic
    // thread must not read it earlier. Empty means that no place was found, and the folder object
    // then has the error.
    std::string file;
    std::promise<void> end;
    const std::future<void> hasEnded = end.get_future();
    // Logic thread only.
    bool isAnswerTaken = false;
    bool isOlder = false;  // than the recording that waits for it
};

/// Used by the logic thread only.
struct Recorder {
    // What the application has set.
    std::string recordPath;
    int32_t cpuLevel = 12;
    tagQvoRecordQualityParam quality{};
    bool hasAudioFile = false;
    std::optional<uint32_t> reportedLayoutMode;

    RecordConf conf;
    void (*tellEngine)(const std::string& folder) = nullptr;
    std::shared_ptr<FileSearch> search;  // goes on when the recording that needed it has ended
    /// Runs while a recording waits for its file.
    LogicTimer diskLimit{"LocalRecorder::diskLimit", [] {
                             // ReportStop reads this error. If it were still 0, the usage event
                             // would say that the record file is empty instead of naming the
                             // folder failure.
                             Get().fileError = ETIMEDOUT;
                             Get().search = nullptr;  // may never end, so the next recording begins a new one
                             RecordContext::Get().StopLocalRecord(RECORD_STOP_CREATE_FOLDER_FAILED);
                         }};
    std::unique_ptr<RunningRecord> running;
    bool isBeginTold = false;
    int fileError = 0;  // why the running recording has no file, and which step failed
    std::string failedStep;
    // Started by Begin if the engine encodes the pictures, and stopped by the first result with
    // isOpen set, even a failed one.
    LogicTimer encoderLimit{"LocalRecorder::encoderLimit",
                            [] { RecordContext::Get().StopLocalRecord(RECORD_STOP_ENCODER_FAILED); }};

    // The object is never deleted, so no destructor touches its timers or its recording while the
    // program exits.
    static Recorder& Get() {
        static auto& recorder = *new Recorder;
        return recorder;
    }
};

// Used by all threads.
std::atomic<LocalRecordStatus> g_recordStatus{LOCAL_RECORD_STATUS_INIT};
std::atomic<uint64_t> g_webShareUserNo{0};
// Set by Begin and emptied by StopLocalRecord, so it is null while a recording still waits for its
// file. A callback holds its own shared pointer, which keeps the session alive until that call
// returns, even if the recording is stopped meanwhile.
LockedSharedPtr<RecordSession>& Session() {
    static auto& session = *new LockedSharedPtr<RecordSession>;
    return session;
}

bool IsStatusAllowed(std::initializer_list<LocalRecordStatus> allowed, const char* operation) {
    const LocalRecordStatus status = g_recordStatus;
    if (std::ranges::find(allowed, status) != allowed.end()) return true;
    LOG(Warn) << operation << " failed, m_recordStatus is " << LocalRecorder::GetRecordStatusName(status);
    return false;
}

void Report(UtRecordType type, UtLocalRecord record = {}) {
    record.type = type;
    Recorder::Get().conf.Report(record);
}

void NotifyState(QVOSDK::tagLocalRecordState state) {
    QVOSDK::tagLocalRecordPathInfo info{};
    info.state = state;
    if (const auto& running = Recorder::Get().running) CopyText(info.path, running->GetFolder());
    RecordContext::Get().NotifyState(info);
}

// Layout mode 1 alone is not enough: without a service type, or outside an SVC conference, the
// recording falls back to RecordSinglePolicy. MakeParams asks this once, as the recording begins.
bool IsMultiPicture() {
    const RecordConf& conf = Recorder::Get().conf;
    return conf.layout.layoutMode == kMultiPictureMode && conf.confServiceType != 0 &&
           RecordContext::Get().IsSvcConf();
}

/// Makes the engine encode pictures of this size for the recording. With null it stops that.
void SetSelfVideoEncodeParam(const RecordResolution* resolution) {
    SRTCLocalRecordParam param{};
    if (resolution) param = {1, resolution->width, resolution->height, 120, 3072, 15};
    NMXAdaptor::SetLocalRecordParam(param);
}

/// The engine also saves the sound in a file of its own, if the application has asked for that. Ending this
/// is retried, because it must not go on after the recording.
void SaveSoundByEngine(bool isOn) {
    static auto& again = *new Again("SaveSoundByEngine", [] { SaveSoundByEngine(false); });
    // This is only checked at the start, because the conference may have ended before the recording.
    if (isOn && Recorder::Get().conf.confServiceType != kNmxService) return;
    const auto& config = DeviceManager::GetInstance().m_userDeviceConfig;
    const tagSDKERR result = NMXAdaptor::EnableSpecifyNodesAudioCallback(
        isOn && config.saveTempAudioRecordFile, config.hookAudioLevel);
    // A failed start is passed on as a success, because the call to be repeated is
    // SaveSoundByEngine(false), which fits only a failed end.
    again.After(isOn ? tagSDKERR{SDKERR_SUCCESS} : result);
}

/// Takes shared content from now on, and asks for the present page, which would not come again until it
/// changes.
void TakeSharedContent() {
    RecordContext::Get().EnableSharedContent(true);
    RecordContext::Get().UpdateShareLayout();
}

void TellBegin() {
    // The flag is cleared by StartLocalRecord alone, so the application hears of a begin at most
    // once per recording: when the file opens or, if the stop overtakes that event, just before
    // the stop is told.
    if (!std::exchange(Recorder::Get().isBeginTold, true)) NotifyState(QVOSDK::LOCAL_RECORD_START);
}

void OnFileOpened(const RecordEvent& event) {
    const RecordConf& conf = Recorder::Get().conf;
    const bool isSlow = event.handleTime >= kSlowFirstSoundMs;
    LOG(Info) << "first audio frame handleTime:" << event.handleTime;
    UtEventNotify::AddUtEventLocalRecordFirstAudioFrameHandleTime(
        isSlow ? SDKERR_FAILED : 0, true, conf.folder.GetConfId(), static_cast<int32_t>(conf.confServiceType),
        static_cast<int32_t>(LocalRecorder::GetRecordStatus()), std::to_string(event.handleTime));
    TellBegin();
    if (conf.confHandle != 0)
        LocalRecorder::ReportClientRecordStatus(conf.confHandle, LocalRecorder::GetClientRecordStatus());
}

// Events can arrive after StopLocalRecord has withdrawn their session, or when the next one is
// already published. Comparing the pointers keeps a late error from stopping the new recording.
void OnRecordEvent(const std::shared_ptr<RecordSession>& session, const RecordEvent& event) {
    if (session != Session().Get()) return;  // about a recording that has ended
    Recorder& recorder = Recorder::Get();
    RecordContext& context = RecordContext::Get();
    switch (event.kind) {
        case RecordEvent::kOpened:
            UtEventNotify::AddUtEventFfmpegInitTime(event.initTime);
            return OnFileOpened(event);
        case RecordEvent::kOpenFailed:
        case RecordEvent::kNoEncoder:
            UtEventNotify::AddUtEventFfmpegInitTime(event.initTime);
            recorder.fileError = event.result;
            recorder.failedStep = event.failedStep;
            return context.StopLocalRecord(event.kind == RecordEvent::kNoEncoder
                                               ? RECORD_STOP_ENCODER_FAILED
                                               : RECORD_STOP_CREATE_FILE_FAILED);
        // PauseLocalRecord and ResumeLocalRecord send only usage events themselves. The
        // application is told here, once the session has reported the change.
        case RecordEvent::kPaused:
            return NotifyState(QVOSDK::LOCAL_RECORD_PAUSE);
        case RecordEvent::kResumed:
            return NotifyState(QVOSDK::LOCAL_RECORD_RESUME);
        case RecordEvent::kIoError:
            return context.StopLocalRecord(RECORD_STOP_IO_ERROR);
        case RecordEvent::kIoDelay:
            return context.StopLocalRecord(RECORD_STOP_IO_DELAY);
    }
}

RecordSession::Params MakeParams(const std::string& file) {
    const Recorder& recorder = Recorder::Get();
    const RecordConf& conf = recorder.conf;
    RecordSession::Params params;
    if (IsMultiPicture()) {
        params.typePolicy = std::make_shared<RecordMultiPolicy>(recorder.cpuLevel);
    } else {
        params.typePolicy = std::make_shared<RecordSinglePolicy>(recorder.cpuLevel);
    }
    params.subject = conf.folder.GetSubject();
    params.hasPictures = conf.confServiceType == kNmxService;
    params.file.file = file;
    params.file.confId = conf.folder.GetConfId();
    params.file.confServiceType = conf.confServiceType;
    params.file.isGuideEnglish = GetSettings().IsEnglish();
    params.file.writer.resolution = params.typePolicy->GetRecordResolution();
    params.file.writer.quality = recorder.quality;
    params.file.writer.useSelfVideoEncode = params.hasPictures && Cfg(CFG_RECORD_H264) != 0;
    return params;
}

/// The size so far. The rest is still being written, and then the file gets its final name.
uint64_t SizeOnDisk(const FfmpegWriterPolicy& writer) {
    // The temporary name is tried first. If the file has just been renamed, that call fails and
    // the final name is found; if neither exists, the size stays 0.
    const auto readSize = [temporary = writer.GetTempPath(), complete = writer.GetFinalPath()] {
        VESK_STAT status{};
        if (VESK_Stat(temporary, &status) != 0) VESK_Stat(complete, &status);
        return status.size;
    };
    return AskDisk(readSize).value_or(0);
}

/// True if the file exists neither under this name nor under its temporary one.
bool IsFileMissing(const std::string& file) {
    return !VESK_IsFileExist(fs::path(file).replace_extension(RecordFolder::kTempExtension)) &&
           !VESK_IsFileExist(file);
}

/// Called as soon as there is a file, because the application may be ended before the user has left.
void NameFilesInHistory() {
    RecordConf& conf = Recorder::Get().conf;
    // Works on a copy. recordFileList itself keeps the missing files, so one that appears later is
    // named by a later call, for example the one in UnInit.
    const auto remaining = AskDisk([files = conf.recordFileList]() mutable {
        std::erase_if(files, &IsFileMissing);  // not there yet, or removed since
        return files;
    });
    const std::vector<std::string> list = remaining.value_or(conf.recordFileList);
    std::string files;
    for (const std::string& file : list) files += file + ";";
    // A single file is stored without a separator, as in "a", while two files give "a;b;" with a
    // semicolon at the end too.
    if (list.size() == 1) files.pop_back();
    const std::string before = std::exchange(conf.filesInHistory, files);
    if (files.empty() && before.empty()) return;
    RecordContext::Get().UpdateLocalConfRecordFile(conf.folder.GetConfId(), files, before);
}

/// Sends the usage event, which tells how the recording went.
void ReportStop(const StopRow& stop, const RecordSession* session, bool hasFile) {
    const Recorder& recorder = Recorder::Get();
    UtLocalRecord record;
    // A missing file without an error comes first, whatever the reason for the stop. A disk that
    // timed out has set ETIMEDOUT, so it goes on to the failure branch with "create file dir
    // failed". An ordinary stop with a file sends size and duration.
    if (!hasFile && recorder.fileError == 0) {
        record.result = SDKERR_FAILED;
        record.reason = "record file is empty";
    } else if (stop.failure) {
        record.result = recorder.fileError;
        record.reason = stop.failure;
        record.returnDesc = recorder.failedStep;
    } else if (hasFile) {
        const FfmpegWriterPolicy& writer = session->GetWriter();
        record.fileSize = SizeOnDisk(writer);
        record.duration = static_cast<uint32_t>((VESK_GetSysRunTimeEx() - writer.GetStartTime()) / 1000);
    }
    UtEventNotify::State().allocMemoryFailed = session ? session->GetAllocFailedRanges() : "";
    Report(kUtStop, record);
    UtEventNotify::State().allocMemoryFailed.clear();
}

/// Stops the recording if the data conference has no memory for shared content.
class AllocateFailures {
public:
    void Observe() { m_messages.Register(LOCALRECORDER_ALLOCATE_BUFFER_FAILED); }
    void Ignore() { m_messages.Unregister(LOCALRECORDER_ALLOCATE_BUFFER_FAILED); }
    static AllocateFailures& Get() {
        static auto& failures = *new AllocateFailures;
        return failures;
    }

private:
    void OnFailure(const OkoMsgData&) { RecordContext::Get().StopLocalRecord(RECORD_STOP_ALLOCATE_FAILED); }

    static constexpr MsgRow<AllocateFailures> kRows[] = {
        {LOCALRECORDER_ALLOCATE_BUFFER_FAILED, &AllocateFailures::OnFailure, true}};
    MsgTable<AllocateFailures> m_messages{*this, kRows};
};

// Called once the file is known. The session has to be complete, and paused if need be, before
// Session().Set makes it visible to the callback threads. Sound and shared content are switched on
// only after that, since they arrive through it.
void Begin(const FileSearch& search) {
    Recorder& recorder = Recorder::Get();
    // Appending an empty name leaves a separator at the end, so for the file /r/c/x the engine is
    // told /r/c/.
    if (recorder.tellEngine) recorder.tellEngine(fs::path(search.file).parent_path() / "");
    RecordSession::Params params = MakeParams(search.file);
    const bool useSelfVideoEncode = params.file.writer.useSelfVideoEncode;
    if (useSelfVideoEncode) {
        SetSelfVideoEncodeParam(&params.typePolicy->GetRecordResolution());
        recorder.encoderLimit.Start(kEncoderTimeoutMs);
    }
    recorder.running =
        std::make_unique<RunningRecord>(recorder.conf, search.root, std::move(params), &OnRecordEvent);
    RecordSession& session = recorder.running->GetSession();
    // The user may have paused while the disk was asked. Then no sound may come in, not even at first.
    const bool isPaused = g_recordStatus == LOCAL_RECORD_STATUS_PAUSE;
    if (isPaused) session.Pause();
    Session().Set(session.shared_from_this());
    UtEventNotify::State().saveTempRecordFile =
        DeviceManager::GetInstance().m_userDeviceConfig.saveTempAudioRecordFile;
    AllocateFailures::Get().Observe();
    RecordContext::Get().EnableMixedAudio(true);
    if (!isPaused) {
        SaveSoundByEngine(true);
        TakeSharedContent();
    }
    NMXAdaptor::SetAudioEncoding();
}

void OnSearchEnded(std::shared_ptr<FileSearch> search);

void SearchFile(const std::string& root) {
    Recorder& recorder = Recorder::Get();
    recorder.search = std::make_shared<FileSearch>(recorder.conf.folder, root);
    // The thread shares ownership of the search, so it can finish even after recorder.search was
    // dropped. It touches nothing else of the Recorder, which belongs to the logic thread.
    RunOnNewThread([search = recorder.search] {
        search->file = search->folder.NextFile(search->root);
        PostToLogic("OnSearchEnded", [search] { OnSearchEnded(search); });
        search->end.set_value();
    });
}

/// Begins the recording that waits for this answer. The user may have ended it meanwhile.
void OnSearchEnded(std::shared_ptr<FileSearch> search) {
    // The same answer can come twice: StartLocalRecord takes it directly if the disk is quick, and
    // the call posted by the search thread still follows. The second one must not begin another
    // recording.
    if (std::exchange(search->isAnswerTaken, true)) return;
    Recorder& recorder = Recorder::Get();
    const bool isCurrent = recorder.search == search;
    if (isCurrent) recorder.search = nullptr;
    const bool isRecording = LocalRecorder::GetClientRecordStatus() != 0;
    if (!isCurrent || !isRecording) {
        // fs::remove deletes a folder only when it is empty, so one that holds files stays, and
        // the resulting error is ignored.
        const auto removeIfEmpty = [folder = fs::path(search->file).parent_path()] {
            std::error_code ignored;
            fs::remove(folder, ignored);
        };
        // The present recording may have got the same folder.
        const bool isFolderNeeded =
            isRecording && search->root == recorder.recordPath &&
            search->folder.GetConfInfoTime() == recorder.conf.folder.GetConfInfoTime();
        if (search->isFolderNew && !search->file.empty() && !isFolderNeeded) RunOnNewThread(removeIfEmpty);
        LOG(Info) << "no recording needs the late answer of the disk";
        return;
    }
    // The disk may have come back since that search began.
    if (search->file.empty() && search->isOlder) return SearchFile(search->root);
    // Reached only with a final answer. A repeated search returns above and leaves the limit
    // running, so both searches together have to fit into its 30 seconds.
    recorder.diskLimit.Stop();
    recorder.conf.folder.TakePlace(search->folder);
    if (!search->file.empty()) return Begin(*search);
    recorder.fileError = search->folder.GetError();
    // The application gets the result of its call before it hears of the end. The user may have started
    // another recording by then.
    PostToLogic("OnSearchEnded", [] {
        if (!Recorder::Get().running && !Recorder::Get().search)
            RecordContext::Get().StopLocalRecord(RECORD_STOP_CREATE_FOLDER_FAILED);
    });
}

}  // namespace

// ---- The recording ----

void LocalRecorder::StartLocalRecord(void (*tellEngine)(const std::string& folder)) {
    LOG(Info) << "start";
    if (!IsStatusAllowed({LOCAL_RECORD_STATUS_INIT, LOCAL_RECORD_STATUS_END}, "StartLocalRecord")) return;
    Recorder& recorder = Recorder::Get();
    // A stop leaves these values behind. An old error would otherwise appear in this recording's
    // usage event, and an old flag would suppress the message that it has begun.
    recorder.isBeginTold = false;
    recorder.fileError = 0;
    recorder.failedStep.clear();
    recorder.tellEngine = tellEngine;
    // Has to be set before the answer is taken, because OnSearchEnded may run inside this function
    // and would discard the file if the status were still INIT or END.
    g_recordStatus = LOCAL_RECORD_STATUS_START;
    recorder.diskLimit.Start(kDiskTimeoutMs);
    // A search left behind by an earlier, cancelled recording is reused if the path is the same.
    // Marked as older, it makes OnSearchEnded search again if it finds nothing. That new search is
    // unmarked, so its failure counts.
    if (recorder.search && recorder.search->root == recorder.recordPath) {
        recorder.search->isOlder = true;
    } else {
        SearchFile(recorder.recordPath);
    }
    // Most disks answer at once.
    if (recorder.search->hasEnded.wait_for(kDiskAnswerLimit) == std::future_status::ready) {
        // The argument is a copy of the pointer, because OnSearchEnded sets recorder.search to
        // null and goes on using the search.
        OnSearchEnded(recorder.search);
    } else {
        LOG(Warn) << "the recording begins when the disk answers";
    }
    Report(kUtStart);
}

// Also ends a recording that is paused or still waits for its file; in the latter case there is no
// session, and only the stop is told. The inputs are switched off first, then the session is
// withdrawn and finished. A second stop is refused by the status, but leaving the conference still
// clears the folder.
void LocalRecorder::StopLocalRecord(RecordStopReason reason) {
    Recorder& recorder = Recorder::Get();
    LOG(Info) << "reason " << reason;
    const bool isRunning =
        IsStatusAllowed({LOCAL_RECORD_STATUS_START, LOCAL_RECORD_STATUS_PAUSE, LOCAL_RECORD_STATUS_RESUME},
                        "StopLocalRecord");
    if (isRunning) {
        AllocateFailures::Get().Ignore();
        recorder.diskLimit.Stop();
        recorder.encoderLimit.Stop();
        SaveSoundByEngine(false);
        RecordContext::Get().EnableMixedAudio(false);
        RecordContext::Get().EnableSharedContent(false);
        // From here on new callbacks find no session, and OnRecordEvent ignores events that still
        // arrive from this one.
        const std::shared_ptr<RecordSession> session = Session().Set(nullptr);
        const bool hasDiskFailed = reason == RECORD_STOP_IO_DELAY || reason == RECORD_STOP_IO_ERROR;
        const bool isGone =
            session && AskDisk([session] { return session->GetWriter().IsFileGone(); }).value_or(false);
        const bool hasBegun = session && session->Finish(hasDiskFailed, recorder.hasAudioFile);
        const bool hasFile = hasBegun && !isGone;
        // With an error set, ReportStop gives "file is gone" as the reason and not "record file is
        // empty".
        if (isGone) recorder.fileError = ENOENT;
        if (hasFile) {
            // The final name is listed at once, although the file may still have its temporary
            // one. IsFileMissing accepts either.
            recorder.conf.recordFileList.push_back(session->GetWriter().GetFinalPath());
            NameFilesInHistory();
        }
        if (session && session->IsEncodedByEngine()) SetSelfVideoEncodeParam(nullptr);
        // Up to this point GetClientRecordStatus still reports a recording. The application is
        // told after the change, so it finds the status END when it asks.
        g_recordStatus = LOCAL_RECORD_STATUS_END;
        NMXAdaptor::SetAudioEncoding();

        const StopRow& stop = isGone ? kFileIsGone : StopRowOf(reason);
        ReportStop(stop, session.get(), hasFile);
        if (hasBegun) TellBegin();  // the stop came before this was told
        // NotifyState takes the folder from recorder.running, so this has to come before Retire.
        NotifyState(QVOSDK::LOCAL_RECORD_STOP);
        RecordContext::Get().NotifyStop(stop.told);
        Retire(std::move(recorder.running));  // one of its timers may have called this function
        LocalRecordUtil::AsyncDelOutOfDateFile(recorder.recordPath);
    }
    if (reason == RECORD_STOP_LEAVE_CONF) ClearConfRecordDirectory();
}

// While the recording still waits for its file, there is no session to pause and the status is
// what counts. Begin reads it and pauses the new session before publishing it.
void LocalRecorder::PauseLocalRecord() {
    LOG(Info) << "start";
    if (!IsStatusAllowed({LOCAL_RECORD_STATUS_START, LOCAL_RECORD_STATUS_RESUME}, "PauseLocalRecord")) return;
    RecordContext::Get().EnableSharedContent(false);
    SaveSoundByEngine(false);
    if (const auto session = Session().Get()) session->Pause();
    g_recordStatus = LOCAL_RECORD_STATUS_PAUSE;
    Report(kUtPause);
}

void LocalRecorder::ResumeLocalRecord() {
    LOG(Info) << "start";
    if (!IsStatusAllowed({LOCAL_RECORD_STATUS_PAUSE}, "ResumeLocalRecord")) return;
    // Without a running recording the file is still being searched for. The status set below is
    // enough then, because Begin finds no pause and switches on sound and shared content itself.
    if (const auto& running = Recorder::Get().running) {
        SaveSoundByEngine(true);
        running->GetSession().Resume();
        TakeSharedContent();
        running->ExpectSound();
    }
    g_recordStatus = LOCAL_RECORD_STATUS_RESUME;
    NMXAdaptor::SetAudioEncoding();  // the user may have closed the microphone during the pause
    Report(kUtResume);
}

LocalRecordStatus LocalRecorder::GetRecordStatus() {
    return g_recordStatus;
}

// Gives 1 while recording, 2 while paused and 0 otherwise. A recording that waits for its file
// already counts, which OnSearchEnded relies on to tell a wanted answer from a late one.
uint32_t LocalRecorder::GetClientRecordStatus() {
    const LocalRecordStatus status = g_recordStatus;
    return IsRecording(status) ? 1 : status == LOCAL_RECORD_STATUS_PAUSE ? 2 : 0;
}

const char* LocalRecorder::GetRecordStatusName(LocalRecordStatus status) {
    return status < std::size(kStatusNames) ? kStatusNames[status] : "LOCAL_RECORD_STATUS_ERROR";
}

void LocalRecorder::ReportClientRecordStatus(uint32_t confHandle, uint32_t clientRecordStatus) {
    oko_confctrl_report_client_record_status(confHandle, clientRecordStatus);
}

void LocalRecorder::WaitForFiles(bool isQuitting) {
    RunOnLogic("WaitForFiles", [] {
        if (const auto session = Session().Get()) session->WaitUntilIdle();
    });
    RecordSession::WaitForFiles(isQuitting);
}

// ---- The conference ----

void LocalRecorder::SetConfServiceType(uint32_t confServiceType) {
    // The type decides in MakeParams whether there are pictures, and at a resume whether the
    // engine saves the sound, so it has to stay the same for a whole recording.
    if (!IsStatusAllowed({LOCAL_RECORD_STATUS_INIT, LOCAL_RECORD_STATUS_END}, "SetConfServiceType")) return;
    Recorder::Get().conf.confServiceType = confServiceType;
}

void LocalRecorder::SetConfHandle(uint32_t confHandle) {
    Recorder::Get().conf.confHandle = confHandle;
}

void LocalRecorder::SetConfInfo(const std::string& subject, const std::string& confId) {
    Recorder::Get().conf.folder.SetConfInfo(subject, confId);
}

void LocalRecorder::SetSelfUserInfo(uint32_t userId) {
    Recorder::Get().conf.selfUserId = userId;
}

// The stop and the naming of the files need conf, so it is reset after them. Path, quality and CPU
// level lie outside conf and stay for the next conference.
void LocalRecorder::UnInit() {
    if (GetClientRecordStatus() != 0) StopLocalRecord(RECORD_STOP_LEAVE_CONF);
    NameFilesInHistory();
    ClearConfRecordDirectory();
    Recorder::Get().conf = {};
    g_webShareUserNo = 0;
    g_recordStatus = LOCAL_RECORD_STATUS_INIT;
    NMXAdaptor::EnableVideoMuteForceImage(0);
}

// ---- Settings ----

void LocalRecorder::SetRecordPath(const std::string& path) {
    Recorder::Get().recordPath = path;
}

void LocalRecorder::SetCpuLevel(int32_t level) {
    Recorder::Get().cpuLevel = level;
}

void LocalRecorder::SetRecordQuailty(const tagQvoRecordQualityParam& quality) {
    Recorder::Get().quality = quality;
}

uint32_t LocalRecorder::SetEnableAudioRecordFile(uint32_t enable) {
    // Read when StopLocalRecord finishes the session, so it can still be changed during the
    // recording.
    Recorder::Get().hasAudioFile = enable != 0;
    return SDKERR_SUCCESS;
}

void LocalRecorder::UpdateLocalRecordLayout(const QVOSDK::tagRecordLayoutInfo* layout,
                                            std::span<const QVOSDK::tagRecordWndInfo> windows) {
    Recorder& recorder = Recorder::Get();
    RecordContext& context = RecordContext::Get();
    if (!layout || !context.IsInConf()) {
        LOG(Error) << (layout ? "LocalRecordLayout fail, conf not exist" : "layoutInfo is null");
        return;
    }
    LOG(Info) << "wndList size " << windows.size() << ", layoutMode " << layout->layoutMode << ",layoutType "
              << layout->layoutType;
    // A layout in another mode than 1 that comes without windows changes just the mode; the other
    // layout fields and the windows keep their last values. Otherwise both are replaced, in mode 1
    // even by an empty list.
    if (layout->layoutMode != kMultiPictureMode && windows.empty()) {
        recorder.conf.layout.layoutMode = layout->layoutMode;  // for the next recording; this one goes on
    } else {
        recorder.conf.layout = *layout;
        recorder.conf.windows.assign(windows.begin(), windows.end());
    }

    const auto isShared = [](const auto& window) { return window.isShared != 0; };
    // A shared window with user 0 or 0xFFFFFFFF names nobody, so it does not count as a sharer.
    const auto isSharer = [](const auto& window) {
        return window.isShared != 0 && window.userId != 0 && window.userId != kNoUserId;
    };
    // The first sharer in the list is taken. Without one, needRecordUserId keeps its earlier
    // value.
    if (const auto sharer = std::ranges::find_if(windows, isSharer); sharer != windows.end()) {
        recorder.conf.needRecordUserId = sharer->userId;
        LOG(Info) << "need record userid: " << sharer->userId;
    }
    if (recorder.reportedLayoutMode != layout->layoutMode) {
        recorder.reportedLayoutMode = layout->layoutMode;
        UtEventNotify::AddUtEventLocalRecordLayoutMode(layout->layoutMode);
    }
    if (!context.IsSvcConf()) LOG(Info) << "mcu no need start multimode";
    if (recorder.running) recorder.running->RefreshScene();
    // Shared content is sent again, for its new place.
    if (windows.empty() || std::ranges::any_of(windows, isShared)) context.UpdateShareLayout();
}

// ---- Folders ----

void LocalRecorder::ClearConfRecordDirectory() {
    Recorder::Get().conf.folder.Clear();
    // A search that still runs is only let go. When its answer comes, OnSearchEnded sees that it
    // is not the current one and has its folder removed if that was new and is empty.
    Recorder::Get().search = nullptr;
}

// ---- Frames ----

void LocalRecorder::EnableNmxVideoRawCallback() {
    RecordContext::Get().EnableVideo(true);
}
void LocalRecorder::DisableNmxVideoRawCallback() {
    RecordContext::Get().EnableVideo(false);
}
void LocalRecorder::EnableRtcRawCallback() {}
void LocalRecorder::DisableRtcRawCallback() {}

void LocalRecorder::SetIsRecordData(bool isRecordData) {
    LOG(Info) << "bSet = " << isRecordData;
    Recorder& recorder = Recorder::Get();
    recorder.conf.isRecordData = isRecordData;
    if (recorder.running && g_recordStatus != LOCAL_RECORD_STATUS_PAUSE)
        recorder.running->SetIsRecordData(isRecordData);
}

void LocalRecorder::SetWebShareUserNo(uint64_t userNo) {
    LOG(Info) << "SetWebShareUserNo: " << userNo;
    g_webShareUserNo = userNo;
}

uint32_t LocalRecorder::HandleLocalRecordEncoderResult(const tagLocalRecordEncoderResult* result) {
    if (!result) {
        LOG(Error) << "resultInfo is null";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << "m_encoderResultInfo.result = " << result->result
              << ", m_encoderResultInfo.isOpen = " << result->isOpen;
    // With isOpen 1 and result 0 the session becomes ready. With isOpen 1 and another result the
    // wait ends too, but the recording is stopped. With isOpen 0 the session is marked as not
    // ready and the recording goes on.
    if (result->isOpen) Recorder::Get().encoderLimit.Stop();
    if (const auto session = Session().Get()) session->SetEncoderReady(result->isOpen && result->result == 0);
    if (result->isOpen == 1 && result->result != 0)
        RecordContext::Get().StopLocalRecord(RECORD_STOP_ENCODER_FAILED);
    return SDKERR_SUCCESS;
}

// The frame callbacks from here to the end touch only state that is shared between threads, not
// the Recorder. Without a session they drop the frame. This one also drops captured frames of
// streams other than the camera.
void LocalRecorder::NMXRawDataCaptureVideoFrameOutputCallback(const SRTCCaptureInfo* capture,
                                                              const SRTCVideoFrame* frame) {
    const auto session = Session().Get();
    if (session && frame && capture && capture->stream == SRTCCaptureInfo::kCameraStream) {
        session->OnCaptureVideoFrame(*frame);
    }
}

void LocalRecorder::NMXRawDataRenderVideoFrameOutputCallback(const char* rtcUserId,
                                                             const SRTCVideoFrame* frame) {
    const auto session = Session().Get();
    if (session && frame) session->OnRenderVideoFrame(rtcUserId, *frame);
}

void LocalRecorder::NMXRawDataMixedAudioFrameOutputCallback(const SRTCAudioFrame* frame) {
    const auto session = Session().Get();
    if (session && frame) session->OnMixedAudioFrame(*frame);
}

void LocalRecorder::NMXRawDataEncodeVideoFrameOutputCallback(const SRTCEncodedVideoFrame* frame) {
    const auto session = Session().Get();
    if (session && frame) session->OnEncodedVideoFrame(*frame);
}

void LocalRecorder::DataRecordCallback(uint32_t componentId, const tagOkoRecordBitmap* bitmap) {
    const auto session = Session().Get();
    if (!session || !bitmap) return;
    // Whiteboard content, component 512, is recorded under the user set by SetWebShareUserNo, or
    // under 0 if none was set. Other components name their user in the bitmap.
    session->OnSharedContent(*bitmap, componentId == kWhiteboard ? g_webShareUserNo.load() : bitmap->userNo);
}
