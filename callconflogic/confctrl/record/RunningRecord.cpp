/*
 * Keeps one running recording supplied with the state of the conference and watches over it. Ten
 * times a second a new scene is built and handed to the session, for other threads to read. Slower
 * timers check the free disk space and whether sound and pictures still come, by comparing a count
 * of the session or its writer with the one stored earlier. A finding leads to a report, an error
 * for the application or a stop, while a full segment leads to a stop and a new start.
 */
#include "confctrl/record/RunningRecord.h"

#include <json/value.h>

#include <filesystem>
#include <utility>

#include "confctrl/record/LocalRecorder.h"
#include "confctrl/record/RecordContext.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/result_codes.h"
#include "telemetry/UtEventNotify.h"
#include "util/AskDisk.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

constexpr uint32_t kSceneIntervalMs = 100;
constexpr uint32_t kCheckDiskIntervalMs = 60000;
constexpr uint32_t kAudioFrameIntervalMs = 10000;
constexpr uint32_t kDataFrameTimeoutMs = 5000;
constexpr uint32_t kMainFrameTimeoutMs = 10000;

// Counted in disk checks, so 180 × 60,000 ms make the three hours. Another check interval would
// also change the length of a segment.
constexpr uint32_t kChecksOfSegment = 180;  // three hours
// Both limits are compared with the free bytes shifted right by 20, and having exactly that much
// left already counts as too little.
constexpr uint64_t kMegabytesForSegment = 5120;
constexpr uint64_t kMegabytesNeeded = 500;

Json::Value ToJson(const PictureArea& area) {
    Json::Value json;
    json["x"] = area.x;
    json["y"] = area.y;
    json["width"] = area.width;
    json["height"] = area.height;
    return json;
}

}  // namespace

void RecordConf::Report(UtLocalRecord record) const {
    record.isFfmpegPolicy = true;
    record.isH264 = Cfg(CFG_RECORD_H264) != 0;
    record.confId = folder.GetConfId();
    record.serverType = static_cast<int32_t>(confServiceType);
    UtEventNotify::AddUtEventLocalRecord(record);
}

// `conf` is kept by reference, so it must outlive this object, and changes to it show in the next
// scene. The members are initialized in the order of their declaration: the folder and the policy
// are read from `params` before the session takes it over by move. The timers are declared last
// and so are destroyed first, while the session that their callbacks use still exists. Appending
// "" leaves a separator at the end of the folder, so "/a/b/rec" gives "/a/b/".
RunningRecord::RunningRecord(const RecordConf& conf, const std::string& recordPath,
                             RecordSession::Params params, RecordSession::EventHandler onEvent)
    : m_conf(conf),
      m_recordPath(recordPath),
      m_folder(std::filesystem::path(params.file.file).parent_path() / ""),
      m_typePolicy(params.typePolicy),
      m_session(RecordSession::Start(std::move(params), std::move(onEvent))),
      m_sceneTimer("RunningRecord::RefreshScene", [this] { RefreshScene(); }),
      m_checkDiskTimer("RunningRecord::HandleCheckDiskSpace", [this] { HandleCheckDiskSpace(); }),
      m_audioFrameCountTimer("RunningRecord::HandleAudioFrameRecvCount",
                             [this] { HandleAudioFrameRecvCount(); }),
      m_dataFrameCountTimer("RunningRecord::HandleDataFrameTimeout", [this] { HandleDataFrameTimeout(); }),
      m_mainFrameCountTimer("RunningRecord::HandleMainFrameTimeout", [this] { HandleMainFrameTimeout(); }) {
    m_sceneTimer.StartRepeating(kSceneIntervalMs);
    m_checkDiskTimer.StartRepeating(kCheckDiskIntervalMs);
    ExpectSound();
    SetIsRecordData(conf.isRecordData);
    RefreshScene();
}

// ---- What the conference looks like ----

void RunningRecord::RefreshScene() {
    RecordContext& context = RecordContext::Get();
    // A new object each time, because other threads may still read the previous one. It must not
    // be changed after SetScene.
    const auto scene = std::make_shared<RecordScene>();
    // No value means that there is no choice to make among sharers, 0 that nobody's content is
    // recorded. An empty optional differs from 0U, so in the first case isSharing below depends on
    // the conference alone.
    const std::optional<uint32_t> sharer =
        context.CanSeveralShare() ? std::optional(context.GetRecordedSharer(m_conf.needRecordUserId))
                                  : std::nullopt;
    scene->isSharing = context.IsSharing() && sharer != 0U;  // if not, the videos are recorded
    scene->isRejoining = context.IsRejoining();
    scene->views = context.GetViews();
    // As long as the user is in no list, the list has not come yet. Then every participant counts as present,
    // with a video.
    const bool hasList = context.FindMember(m_conf.selfUserId).has_value();
    scene->isCameraOpen = !hasList || context.IsAnyCameraOpen();
    // Without a list, an unknown participant yields a default Member. With a list, one who is
    // missing or not present yields nothing, and so gets no entry in `users`.
    const auto findPresent = [&](uint32_t userId) {
        auto member = context.FindMember(userId);
        if (!member && !hasList) return std::optional(RecordContext::Member());
        return member && member->isPresent ? member : std::nullopt;
    };
    // Has to precede GetUserIds, which receives the scene and may choose by its views and its
    // recorded picture.
    scene->recorded = RtcRecorderPolicy::GetRecordViewInfo(
        scene->views, m_conf.selfUserId, [&](uint32_t userId) { return findPresent(userId).has_value(); });
    // True only after a change, otherwise the layout events would be sent ten times a second.
    // RecordSinglePolicy inherits the version that returns false, so it causes none.
    if (m_typePolicy->LocalRecordLayout(m_conf.layout, m_conf.windows, scene->views))
        UpdateLayoutFromMembers();
    for (const uint32_t userId : m_typePolicy->GetUserIds(*scene)) {
        if (const auto member = findPresent(userId)) scene->users[userId] = {member->name, member->hasVideo};
    }
    m_session->SetScene(scene);
    m_session->SetRecordedSharer(sharer);
    // The first page of the share may have come before this was known, so it is asked for again.
    constexpr uint32_t kAnySharer = 0xFFFFFFFF;
    // 0 means that no share is recorded. If the value goes from 0 to 7, the page is requested
    // once; while it stays 7 or falls back to 0, nothing is requested.
    const uint32_t recorded = scene->isSharing ? sharer.value_or(kAnySharer) : 0;
    if (std::exchange(m_recordedSharer, recorded) != recorded && recorded != 0) context.UpdateShareLayout();
}

void RunningRecord::UpdateLayoutFromMembers() const {
    // Shared by all recordings of the process and raised once per call, so the events for the
    // cells of one layout carry the same index. It needs no lock, as this runs on the logic
    // thread.
    static int layoutIndex = 0;
    ++layoutIndex;
    for (const auto& cell : m_typePolicy->GetCells()) {
        const RecordCellContent& content = cell->content;
        const auto member = RecordContext::Get().FindMember(content.userId);
        const PictureArea renderArea = cell->GetRenderArea();
        Json::Value body;
        body["confId"] = m_conf.folder.GetConfId();
        body["name"] = LogStream::FilterWord(member ? member->name : "");
        body["pid"] = content.pId;
        body["userId"] = content.userId;
        body["isShare"] = uint32_t{content.isShare};
        body["isSetUp"] = 1U;
        body["isLocalUser"] = uint32_t{content.isLocalUser};
        body["originWidth"] = content.originWidth;
        body["originHeight"] = content.originHeight;
        body["layoutType"] = m_conf.layout.layoutType;
        body["layoutIndex"] = layoutIndex;
        body["trackType"] = 0U;
        body["wndItem"] = ToJson(cell->rect);
        // Added after the assignment above, which replaces the whole object.
        body["wndItem"]["z"] = cell->rect.layer;
        body["renderArea"] = ToJson(renderArea);
        UtEventNotify::AddUtEventLocalRecordLayoutInfo(PublicUtil::JsonToString(body));
    }
}

// ---- The disk ----

void RunningRecord::HandleCheckDiskSpace() {
    // Stays true after the 180th check, so if the disk does not answer then, the next check that
    // gets an answer still changes the segment.
    const bool isSegmentFull = ++m_checkDiskCount >= kChecksOfSegment;
    // An empty result means that the disk gave no answer, which differs from an unknown size:
    // UINT64_MAX passes both limits below.
    const auto freeBytes = AskDisk([&context = RecordContext::Get(), path = m_recordPath] {
        // If the free space is not known, it counts as enough.
        return context.GetDiskFreeSpace(path).value_or(UINT64_MAX);
    });
    if (!freeBytes) return LOG(Warn) << "the disk does not answer";
    struct File {
        std::optional<uint64_t> size;
        bool isGone;
    };
    // Asked separately: a network drive may write all that is pending before it tells the size.
    const auto file = AskDisk([session = m_session] {
        const FfmpegWriterPolicy& writer = session->GetWriter();
        VESK_STAT status{};
        const bool exists = VESK_Stat(writer.GetTempPath(), &status) == 0;
        return File{exists ? std::optional<uint64_t>(status.size) : std::nullopt, writer.IsFileGone()};
    });
    // With a known size, the odd checks report it, which is every two minutes. A file without a
    // size is reported at each check.
    if (file && (!file->size || m_checkDiskCount % 2 == 1)) {
        UtEventNotify::AddUtEventLocalRecordFileControl(
            m_conf.folder.GetConfId(), static_cast<int32_t>(m_conf.confServiceType),
            static_cast<int32_t>(LocalRecorder::GetRecordStatus()),
            file->size ? std::to_string(*file->size) : "", file->size.has_value());
    }
    // If the second question got no answer, the space is still judged. With 5120 MB free, an
    // ordinary check goes on, but a full segment ends the recording for good, because the next
    // segment would have too little room.
    if (file && file->isGone) {
        RecordContext::Get().StopLocalRecord(RECORD_STOP_IO_ERROR);
    } else if ((*freeBytes >> 20) <= (isSegmentFull ? kMegabytesForSegment : kMegabytesNeeded)) {
        LOG(Warn) << "Space is not enough";
        RecordContext::Get().StopLocalRecord(RECORD_STOP_DISK_FULL);
    } else if (isSegmentFull) {
        // Read before the stop, which ends the recording that this status belongs to. The steps
        // after the stop use no member, so they do not depend on this object.
        const bool isPaused = LocalRecorder::GetRecordStatus() == LOCAL_RECORD_STATUS_PAUSE;
        LocalRecorder::StopLocalRecord(RECORD_STOP_SEGMENT);
        LocalRecorder::StartLocalRecord();
        if (isPaused) LocalRecorder::PauseLocalRecord();
    }
}

// ---- Whether frames arrive ----

void RunningRecord::SetIsRecordData(bool isRecordData) {
    // One of the two timers runs at a time. The count is stored before the timer starts, so only
    // what comes afterwards proves that frames arrive.
    if (isRecordData) {
        m_mainFrameCountTimer.Stop();
        m_dataFrameRecvPreCount = m_session->GetDataFrameCount();
        m_dataFrameCountTimer.Start(kDataFrameTimeoutMs);
    } else {
        m_dataFrameCountTimer.Stop();
        m_preVideoRecordCount = m_session->GetWriter().GetVideoCount();
        m_mainFrameCountTimer.Start(kMainFrameTimeoutMs);
    }
}

void RunningRecord::ExpectSound() {
    m_preAudioRecvCount = m_session->GetAudioRecvCount();
    m_wasJoining = RecordContext::Get().IsJoining();
    m_audioFrameCountTimer.StartRepeating(kAudioFrameIntervalMs);
}

/// Without sound there is no file. So the recording stops if no sound has come.
void RunningRecord::HandleAudioFrameRecvCount() {
    // The stored count and joining state are left alone during a pause.
    if (LocalRecorder::GetRecordStatus() == LOCAL_RECORD_STATUS_PAUSE) return;
    const FfmpegWriterPolicy& writer = m_session->GetWriter();
    const uint32_t received = m_session->GetAudioRecvCount();
    LOG(Info) << "audio frame timer, m_audioRecordCount:" << writer.GetAudioCount()
              << ", m_audioRecordRecvCount:" << writer.GetAudioRecvCount()
              << ", m_audioRecvCount:" << received;
    // Compares two checks ten seconds apart: 500 and then 500 means that the sound has stopped,
    // 500 and then 501 that it has not.
    const bool hasStopped = received == m_preAudioRecvCount;
    m_preAudioRecvCount = received;
    const bool wasJoining = std::exchange(m_wasJoining, RecordContext::Get().IsJoining());
    // Nothing has been written yet. Joining at this check or the previous one grants another
    // interval. The writer counts a frame as received before it opens the file, so a received
    // count above 0 points to the opening and not to missing sound.
    if (writer.GetAudioCount() == 0) {
        if (wasJoining || m_wasJoining) return;  // the user may have joined only a moment ago
        ReportMissing(writer.GetAudioRecvCount() ? "first audio frame handle over time"
                                                 : "not recv first audio frame, over time");
        RecordContext::Get().StopLocalRecord(RECORD_STOP_NO_AUDIO);
    } else if (hasStopped) {
        // A file with sound exists, so the recording goes on. The application is told again at
        // each check that finds no new sound.
        RecordContext::Get().NotifyError(QVOSDK::LOCAL_RECORDING_NO_AUDIO);
    }
}

void RunningRecord::HandleDataFrameTimeout() {
    const uint32_t count = m_session->GetDataFrameCount();
    LOG(Info) << "data frame timer, m_dataFrameRecvTotalCount: " << count
              << " m_dataFrameRecvPreCount:" << m_dataFrameRecvPreCount;
    if (count == m_dataFrameRecvPreCount) ReportMissing("data frame over time");
}

void RunningRecord::HandleMainFrameTimeout() {
    // The writer counts pictures even if it then drops them, so this tests their arrival and not
    // the encoding.
    const uint32_t count = m_session->GetWriter().GetVideoCount();
    LOG(Info) << "main frame timer, m_preVideoRecordCount:" << m_preVideoRecordCount
              << ", m_videoRecordCount:" << count;
    if (count == m_preVideoRecordCount) ReportMissing("video frame over time");
}

void RunningRecord::ReportMissing(const char* reason) const {
    LOG(Warn) << reason;
    UtLocalRecord record;
    record.result = SDKERR_FAILED;
    record.type = static_cast<int32_t>(LocalRecorder::GetRecordStatus());
    record.reason = reason;
    m_conf.Report(record);
}
