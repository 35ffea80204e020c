// Recordings of whole meetings, from the API to the file.

#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <thread>

#include "confctrl/record/LocalRecorder.h"
#include "confctrl/record/RunningRecord.h"
#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "oko_confctrl/request_records.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/control_records.h"
#include "qvo/sdk/device_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "record/mp4_file.h"
#include "sqlite_plugin.h"
#include "support/breakout_confs.h"
#include "util/Config.h"
#include "util/UserDisk.h"

namespace {

using namespace QVOSDK;
using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using testing::StartsWith;

// Heard uses these in place of the state notices, whose text does not show the state.
const std::string kStarted = "started";
const std::string kEnded = "ended";
const std::string kPaused = "paused";
const std::string kResumed = "resumed";

// Gives the stop notice as the application's list has it, with the reason as a number at the end.
std::string Why(tagLocalRecordStopReason reason) {
    return "OnLocalRecordStopNotify " + std::to_string(reason);
}

/// Whether this participant's video fills the picture, or a part of it.
bool Shows(const Mp4File::Picture& picture, const sim::Participant& person, PictureArea area = {}) {
    // An area without width stands for the whole picture.
    if (area.width == 0) area = {0, 0, picture.width, picture.height};
    const sim::Colour colour = person.PictureColour();
    // Compares only the two colour planes, so brightness has no influence. The tolerance of 12
    // leaves room for losses in encoding.
    const auto isSame = [&](uint32_t x, uint32_t y) {
        const I420Source view = picture.picture.View();
        // One colour sample covers 2 x 2 pixels. With a row length of 747, the pixel (30, 20) has
        // the index 10 * 747 + 15 = 7485.
        const size_t pixel = size_t{y / 2} * view.strideUV + x / 2;
        return std::abs(view.u[pixel] - colour.u) < 12 && std::abs(view.v[pixel] - colour.v) < 12;
    };
    constexpr uint32_t kFrame = 10;
    // Two opposite corners show that the video fills the area. The points lie 10 pixels inside,
    // away from blurred edges.
    return isSame(area.x + kFrame, area.y + kFrame) &&
           isSame(area.x + area.width - kFrame, area.y + area.height - kFrame);
}
/// Whether the picture is the white page of a share, on which a thin dark line moves.
bool IsPaper(const Mp4File::Picture& picture) {
    uint32_t bright = 0;
    for (uint32_t y = 0; y < picture.height; ++y) {
        // Looks at two columns and takes the brighter pixel, because the thin line can cover only
        // one of them at a time.
        bright +=
            std::max(picture.LumaAt(picture.width - 20, y), picture.LumaAt(picture.width - 60, y)) > 200;
    }
    // Up to a quarter of the rows may be dark, for example in bars above and below the page. Of
    // 720 rows, more than 540 must be bright.
    return bright > picture.height * 3 / 4;
}

/// The recordings that the history of conferences names.
std::string NamedInHistory(const std::string& confId) {
    OkoHistoryQuery query{.conditionCount = 1, .mode = HISTORY_MODE_BY_CONF};
    // Copies at most one byte less than the field has, so the zero at its end remains.
    confId.copy(query.conditions[0].value, sizeof query.conditions[0].value - 1);
    query.conditions[0].column = HISTORY_COLUMN_CONF_ID;
    OkoHistoryConf* rows = nullptr;
    uint32_t count = 0;
    // The history is written in the background. Without waiting, the query could read the row from
    // before the recording.
    UserDisk::WaitUntilDone();
    oko_sqlite_query_historyconf(query, &rows, &count);
    // A conference without a row gives an empty text. The names are copied before the rows are
    // freed, which is the caller's task.
    const std::string names = count > 0 ? rows->localRecordFile : "";
    std::free(rows);
    return names;
}

/// The user is in a conference with Anna, who speaks. The application shows Anna's video and can record.
class MeetingRecording : public JoiningUser {
protected:
    MeetingRecording() {
        // Makes sim::Settle wait for the recorder's files too. Tests can therefore read a file
        // right after Settle, or after Heard, which calls it.
        sim::AddSettler([] { LocalRecorder::WaitForFiles(false); });
        EXPECT_EQ(qvo_set_local_record_path(m_folder.Path().c_str()), 0);
        OnLogic([] { LocalRecorder::SetCpuLevel(9); });
        Enter();
    }

    // Also called by tests that need a fresh conference after leaving the first one. It replaces
    // conf and anna, so references to the earlier objects must not be used afterwards.
    void Enter() {
        conf = world.AddConference({.subject = "Plans"});
        anna = conf->Join(
            sim::Person{.name = "Anna", .role = sim::Role::Host, .isMuted = false, .hasCameraOpen = true});
        anna->Speak();
        Join(conf->Id());
        // Anna's user id can be looked up only when the join is done and she is known to the
        // client.
        sim::Settle();
        Watch({{.userId = UserId(*anna), .render = 5, .watchType = WATCH_CHOSEN}});
        // Drops what was reported while joining, so that a test sees only its own notices.
        Heard();
    }

    static uint32_t UserId(const sim::Participant& person) {
        return OnLogic(
            [&] { return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(person.RtcUserId()); });
    }
    static qvoconflogic::IConfCtrl& Control() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl();
    }
    static qvoconflogic::IDeviceMgr& Devices() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    }
    static void Watch(std::vector<tagGeneralWatchItemParam> items) {
        // The list gets pointers to the items, which live in the parameter until the call is over.
        // An empty vector asks for no video at all.
        QvoListImpl<tagGeneralWatchItemParam> videos;
        for (const auto& item : items) videos.push_back(&item);
        EXPECT_EQ(Control().GeneralWatch(&videos), 0);
    }

    // Moves the clock in steps of 50 ms and lets all threads catch up after each, so that pictures
    // and sound arrive as they would in real time. 1500 ms are 30 steps, and 75 ms would become
    // 100.
    static void Pass(std::chrono::milliseconds time) {
        for (; time > 0ms; time -= 50ms) {
            sim::Clock::Advance(50ms);
            sim::Settle();
        }
    }
    /// Arranges these participants side by side in the recording.
    static void Arrange(const std::vector<tagRecordWndInfo>& people) {
        tagRecordLayoutInfo gallery{1, 2};
        QvoListImpl<tagRecordWndInfo> windows;
        for (const tagRecordWndInfo& window : people) windows.push_back(&window);
        EXPECT_EQ(Control().LocalRecordLayout(&gallery, &windows), 0);
    }
    /// What the application was told of recordings since the last call.
    std::vector<std::string> Heard() {
        sim::Settle();
        // The order must match the values of the state in tagLocalRecordPathInfo, which is used as
        // the index.
        constexpr const std::string* kStates[] = {&kStarted, &kEnded, &kPaused, &kResumed};
        std::vector<std::string> told = application.Heard();
        // Other callbacks are dropped, so tests can list the exact notices about recordings.
        std::erase_if(told, [](const std::string& text) { return !text.starts_with("OnLocalRecord"); });
        for (std::string& text : told) {
            // The state comes from the newest notice. If a recording starts and ends between two
            // calls, both notices read "ended", so a test that checks the order must call this
            // after every change.
            if (text == "OnLocalRecordStateNotify {}") text = *kStates[Info().state];
        }
        return told;
    }
    tagLocalRecordPathInfo Info() { return application.Last<tagLocalRecordPathInfo>(); }

    // Opens the file in the folder of the newest notice. The numbers start at 1 in each folder.
    // Call Heard first, so that the notice has come and the file is complete.
    Mp4File Recording(int number) {
        return Mp4File(Info().path + ("meeting_" + std::to_string(number) + ".mp4"));
    }

    const TempFolder m_folder;
    // Enter fills both, and tests assign others to get a different kind of conference.
    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> anna;
};

/// The RTC engine hands out neither pictures nor sound.
class RtcRecording : public JoiningUser {
protected:
    RtcRecording() : JoiningUser(true) {}
};

TEST_F(RtcRecording, IsRefusedWithAnErrorCode) {
    const TempFolder folder;
    qvo_set_local_record_path(folder.Path().c_str());
    const auto conf = world.AddConference({.id = "5", .engine = sim::MediaEngine::Rtc});
    EXPECT_EQ(Join("5"), 0);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // The refusal is the return value itself. The checks below make sure that nothing else
    // happens: no state notice, no folder, and no report to the other participants.
    EXPECT_EQ(qvo_conf_start_local_record(), SDKERR_CONF_KIND_UNSUPPORTED);
    Outcomes();
    // There is nothing to pause or resume, so these calls must not report a state.
    qvo_conf_suspend_local_record();
    qvo_conf_resume_local_record();
    sim::Settle();
    EXPECT_THAT(application.Heard(), Not(Contains(StartsWith("OnSelfLocalRecordStateChanged"))));
    EXPECT_TRUE(std::filesystem::is_empty(folder.Path()));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::localRecordState), 0u);
}

TEST_F(MeetingRecording, HasPicturesAndSoundWithoutThePause) {
    // What the others are told: 1 while the user records, 2 in a pause and 0 without a recording.
    const auto shownToOthers = [&] { return conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::localRecordState); };
    EXPECT_EQ(qvo_conf_start_local_record(), 0);
    Pass(1500ms);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    EXPECT_EQ(shownToOthers(), 1u);

    EXPECT_EQ(qvo_conf_suspend_local_record(), 0);
    Pass(1500ms);
    EXPECT_THAT(Heard(), ElementsAre(kPaused));
    EXPECT_EQ(shownToOthers(), 2u);

    EXPECT_EQ(qvo_conf_resume_local_record(), 0);
    Pass(1500ms);
    EXPECT_THAT(Heard(), ElementsAre(kResumed));
    EXPECT_EQ(qvo_conf_end_local_record(), 0);
    EXPECT_THAT(Heard(), ElementsAre(kEnded, Why(LOCAL_RECORD_STOP_BY_USER)));
    EXPECT_EQ(shownToOthers(), 0u);

    const Mp4File file = Recording(1);
    // Twice 1.5 seconds were recorded, and the 1.5 seconds of the pause are cut out.
    EXPECT_NEAR(file.SoundSeconds(), 3, 0.2);
    EXPECT_NEAR(file.Pitch(), anna->VoicePitch(), 5);
    ASSERT_GT(file.pictures.size(), 20u);
    EXPECT_TRUE(std::all_of(file.pictures.begin() + 2, file.pictures.end(),
                            [&](const auto& picture) { return Shows(picture, *anna); }));
    // The times of the pictures close the gap as well. If they ran on during the pause, the last
    // one would be near 4.5 and picture and sound would drift apart.
    EXPECT_NEAR(file.pictures.back().time, 3, 0.2);
}

/// The servers may refuse the report that the user records. The other participants must know that they are
/// recorded.
TEST_F(MeetingRecording, IsReportedAgainWhenTheServersRefuseAtFirst) {
    const auto shownToOthers = [&] {
        // Long enough for the refused report to be sent again.
        Pass(15s);
        return conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::localRecordState);
    };
    world.RefuseNext("report_client_record_status", 7);
    EXPECT_EQ(qvo_conf_start_local_record(), 0);
    EXPECT_EQ(shownToOthers(), 1u);
    world.RefuseNext("report_client_record_status", 7);
    EXPECT_EQ(qvo_conf_end_local_record(), 0);
    EXPECT_EQ(shownToOthers(), 0u);
    // A late resume must not make the user look like someone who records.
    qvo_conf_resume_local_record();  // there is no recording any more
    EXPECT_EQ(shownToOthers(), 0u);
}

/// The user starts to record at once, and there is no sound before the media room is joined.
TEST_F(MeetingRecording, WaitsForASlowJoinOfTheMediaRoom) {
    // One join takes longer than ten seconds and the other a little less, so the start of the
    // sound falls on both sides of that time.
    for (const auto slowness : {12000ms, 9950ms}) {
        qvo_conf_leave_conf();
        Pass(3s);
        // In the second round this drops the notices about the first recording, which ended when
        // the user left.
        Heard();
        world.DelayNext("joinRoom", slowness);
        Join(conf->Id());
        sim::Settle();
        EXPECT_EQ(qvo_conf_start_local_record(), 0);
        // Covers the slow join and a good time after it. A lone "started" shows that the wait for
        // the first sound was not reported as an error.
        Pass(25s);
        EXPECT_THAT(Heard(), ElementsAre(kStarted)) << slowness.count();
    }

    // What is recorded already is kept, and the application hears that the sound is missing.
    world.DelayNext("joinRoom", 25s);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    // The room needs 25 seconds, so the sound is still missing after 20. The error is reported
    // once and the recording is not ended.
    Pass(20s);
    EXPECT_THAT(Heard(), ElementsAre("OnLocalRecordingError 1"));
}

/// A user with a closed microphone still records the other participants.
TEST_F(MeetingRecording, HasSoundAlthoughTheMicrophoneIsClosed) {
    // Looks at the last request to the engine, whose first argument switches the encoding of the
    // microphone.
    const auto isEncoded = [&] { return world.LastCall("setLocalAudioEncode")->args[0] == "1"; };
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), 0);
    qvo_conf_start_local_record();
    Pass(300ms);
    qvo_conf_suspend_local_record();
    EXPECT_EQ(qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF), 0);
    // During the pause a closed microphone does switch the encoding off.
    EXPECT_FALSE(isEncoded());
    qvo_conf_resume_local_record();
    // Resuming switches it on again although the microphone is still closed, because the recording
    // needs it to get sound.
    EXPECT_TRUE(isEncoded());
}

TEST_F(MeetingRecording, HasPicturesThatTheEngineEncodes) {
    OkoSetGlobalInt32Cfg(CFG_RECORD_H264, 1);
    qvo_conf_start_local_record();
    Pass(3000ms);
    qvo_conf_end_local_record();
    Heard();
    const Mp4File file = Recording(1);
    ASSERT_GT(file.pictures.size(), 20u);
    EXPECT_TRUE(Shows(file.pictures.back(), *anna));
}

/// If the recording went on, the user would notice too late that it has no pictures.
TEST_F(MeetingRecording, EndsWhenTheEngineDoesNotEncode) {
    OkoSetGlobalInt32Cfg(CFG_RECORD_H264, 1);
    constexpr char kOperation[] = "setLocalRecordParam";
    // The engine can report a failure, refuse the request or never answer. All three must end the
    // recording with the same reason.
    const std::function<void()> faults[] = {[&] { world.FailNext(kOperation, 5); },
                                            [&] { world.RefuseNext(kOperation, 5); },
                                            [&] { world.LoseNext(kOperation); }};
    for (const auto& plan : faults) {
        plan();
        EXPECT_EQ(qvo_conf_start_local_record(), 0);
        // Must be longer than the recorder waits for an answer, since the lost request is noticed
        // only by the time that passes.
        Pass(6000ms);
        EXPECT_THAT(Heard(), Contains(Why(LOCAL_RECORD_STOP_ENCODER)));
    }
    // A recording without a planned fault goes on for the same time, so the earlier failures have
    // left nothing behind.
    qvo_conf_start_local_record();
    Pass(6000ms);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
}

TEST_F(MeetingRecording, ShowsAParticipantsShare) {
    qvo_conf_start_local_record();
    Pass(600ms);
    anna->StartShare();
    Pass(1200ms);
    anna->StopShare();
    Pass(1200ms);
    qvo_conf_end_local_record();
    Heard();

    const Mp4File file = Recording(1);
    ASSERT_GT(file.pictures.size(), 20u);
    // Finds the first picture at or after this time. The result is used without a check, so the
    // time must lie within the film.
    const auto at = [&](double time) {
        return *std::ranges::find_if(file.pictures,
                                     [=](const auto& picture) { return picture.time >= time; });
    };
    // The share lasts from 0.6 to 1.8 seconds of 3. The checks look at 0.5, at 1.5 and at the end,
    // so the video must also come back after the share.
    EXPECT_TRUE(Shows(at(0.5), *anna));
    EXPECT_TRUE(IsPaper(at(1.5)));
    EXPECT_TRUE(Shows(file.pictures.back(), *anna));
}

/// Where several participants may share, the application names the sharer to record, or none.
TEST_F(MeetingRecording, ShowsTheShareThatTheUserWatches) {
    qvo_conf_leave_conf();
    conf = world.AddConference({.subject = "Plans", .sharesOverEngine = true});
    anna = conf->Join("Anna");
    Join(conf->Id());
    anna->StartShare();
    sim::Settle();
    constexpr uint32_t kAnySharer = 0;
    int number = 0;
    // The id 0 names no sharer. Anna's share must be recorded in both cases, as she is the one who
    // shares.
    for (const uint32_t watched : {UserId(*anna), kAnySharer}) {
        Watch({{.userId = watched, .render = 5, .watchType = WATCH_AUX_SHARE}});
        qvo_conf_start_local_record();
        Pass(1200ms);
        qvo_conf_end_local_record();
        Heard();
        // Both recordings belong to one stay in the conference and so to one folder, where they
        // are meeting_1 and meeting_2.
        EXPECT_TRUE(IsPaper(Recording(++number).pictures.back())) << watched;
    }
}

TEST_F(MeetingRecording, ShowsTheUsersShare) {
    int (*const kStarts[])() = {[] { return qvo_conf_start_multi_screen_share(0, 1, 0, 0); },
                                [] { return qvo_conf_data_start_whiteboard(640, 360, 1, 0, 0); }};
    // The share can reach the others over the media engine or not, and the recorder must get its
    // pictures both ways.
    for (const bool sharesOverEngine : {false, true}) {
        qvo_conf_leave_conf();
        conf = world.AddConference({.subject = "Plans", .sharesOverEngine = sharesOverEngine});
        Join(conf->Id());
        sim::Settle();
        for (const auto start : kStarts) {
            SCOPED_TRACE(testing::Message() << sharesOverEngine << " " << (start == kStarts[1]));
            qvo_conf_start_local_record();
            EXPECT_EQ(start(), 0);
            Pass(1200ms);
            qvo_conf_end_local_record();
            Heard();
            // Each conference has its own folder. In it the screen share is the first recording
            // and the whiteboard the second.
            EXPECT_TRUE(IsPaper(Recording(start == kStarts[1] ? 2 : 1).pictures.back()));
            // Both are stopped whichever was started, so the next round begins without a share.
            qvo_conf_data_stop_share();
            qvo_conf_data_stop_whiteboard();
            sim::Settle();
        }
    }
}

TEST_F(MeetingRecording, ShowsTheNextSharerAfterThePickedSharer) {
    qvo_conf_leave_conf();
    conf = world.AddConference({.subject = "Plans", .sharesOverEngine = true});
    anna = conf->Join(sim::Person{.name = "Anna", .hasCameraOpen = true});
    sim::Participant bert = conf->Join("Bert");
    Join(conf->Id());
    anna->StartShare();
    sim::Settle();
    const uint32_t annasId = UserId(*anna);
    Watch({{.userId = annasId, .render = 5, .watchType = WATCH_AUX_SHARE}});
    tagRecordLayoutInfo single{};
    QvoListImpl<tagRecordWndInfo> windows;
    // The arrangement names Anna's share and nothing else. It is not changed later, when Bert
    // shares.
    const tagRecordWndInfo window{.userId = annasId, .isShared = 1};
    windows.push_back(&window);
    EXPECT_EQ(Control().LocalRecordLayout(&single, &windows), 0);
    qvo_conf_start_local_record();
    Pass(1200ms);
    // The film has Anna's share until 1.2 seconds, her video until 2.4 and Bert's share until 3.6.
    anna->StopShare();
    Watch({{.userId = annasId, .render = 5, .watchType = WATCH_CHOSEN}});
    Pass(1200ms);
    bert.StartShare();
    sim::Settle();
    Watch({{.userId = UserId(bert), .render = 5, .watchType = WATCH_AUX_SHARE}});
    Pass(1200ms);
    qvo_conf_end_local_record();
    Heard();
    const Mp4File file = Recording(1);
    // A last picture after 3.2 seconds shows that the film did not stop with Anna's share, so the
    // page in it is Bert's.
    EXPECT_GT(file.pictures.back().time, 3.2);
    EXPECT_TRUE(IsPaper(file.pictures.back()));
}

TEST_F(MeetingRecording, IsInTheHistoryWithEarlierRecordings) {
    std::vector<std::string> files;
    for (int i = 0; i < 2; ++i) {
        qvo_conf_start_local_record();
        Pass(300ms);
        Heard();
        // Both files are called meeting_1, because each stay in the conference has its own folder.
        files.push_back(Info().path + std::string("meeting_1.mp4"));
        qvo_conf_end_local_record();
        qvo_conf_leave_conf();
        // The folder's name has the time to the second, so the second stay must begin in another
        // second to get a new folder.
        sim::Clock::Advance(1s);
        Join(conf->Id());
        sim::Settle();
    }
    // The newest recording comes first, and the one from the earlier stay is kept behind a
    // semicolon.
    EXPECT_EQ(NamedInHistory(conf->Id()), files[1] + ";" + files[0]);
}

/// The client may be killed before the user leaves.
TEST_F(MeetingRecording, IsInTheHistoryBeforeTheUserLeaves) {
    const auto record = [] {
        qvo_conf_start_local_record();
        Pass(300ms);
        qvo_conf_end_local_record();
        sim::Settle();
    };
    record();
    Heard();
    const std::string file = Info().path + std::string("meeting_");
    // Read while the user is still in the conference, so the entry cannot depend on leaving.
    EXPECT_EQ(NamedInHistory(conf->Id()), file + "1.mp4");
    record();
    EXPECT_EQ(NamedInHistory(conf->Id()), file + "1.mp4;" + file + "2.mp4;");
    constexpr int kTooMany = 12;  // more than the history has room for
    // Recordings 1 and 2 exist already, so this makes 12 in one folder.
    for (int i = 3; i <= kTooMany; ++i) record();
    // Removes all but the last recording. When the user leaves, the entry must name the one file
    // that still exists, although the list had become too long before.
    for (int i = 1; i < kTooMany; ++i) std::filesystem::remove(file + std::to_string(i) + ".mp4");
    qvo_conf_leave_conf();
    sim::Settle();
    EXPECT_EQ(NamedInHistory(conf->Id()), file + std::to_string(kTooMany) + ".mp4");
}

/// On a slow disk, there may be no file yet when the user ends the recording.
TEST_F(MeetingRecording, IsInTheHistoryWhenItsFileComesLate) {
    namespace fs = std::filesystem;
    qvo_conf_start_local_record();
    // The folder is there as soon as the start returns, and it is the only entry below the root.
    const fs::path folder = fs::directory_iterator(m_folder.Path())->path();
    const fs::path guide = folder / "录制失败请查阅.txt";
    ASSERT_EQ(mkfifo(guide.c_str(), 0600), 0);              // blocks the thread that writes this file
    // Moves the clock without Settle, which would wait for the recorder's files and never return
    // while their thread is blocked.
    for (int i = 0; i < 4; ++i) sim::Clock::Advance(50ms);  // until there is some sound
    while (std::distance(fs::directory_iterator(folder), {}) < 2) std::this_thread::yield();
    qvo_conf_end_local_record();
    // Opening the pipe for reading releases the blocked thread, so the recorder can now write its
    // file.
    const int reader = open(guide.c_str(), O_RDONLY | O_CLOEXEC);
    sim::Settle();
    // Closed only after Settle. Without a reader, writing into the pipe would fail.
    close(reader);
    qvo_conf_leave_conf();
    // The file was finished after the recording had ended, and the history must name it all the
    // same.
    EXPECT_EQ(NamedInHistory(conf->Id()), (folder / "meeting_1.mp4").string());
}

TEST_F(MeetingRecording, GoesOnInABreakoutConference) {
    OpenBreakoutConfs(*conf, *anna);
    qvo_conf_start_local_record();
    Pass(600ms);
    const tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(Control().JoinBreakoutConfById(&breakoutConf), 0);
    Pass(600ms);
    // The user has left the main conference, but the recording takes no notice of that and no
    // "ended" is heard.
    EXPECT_FALSE(conf->User().IsPresent());
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    qvo_conf_leave_conf();
    EXPECT_THAT(Heard(), ElementsAre(kEnded, Why(LOCAL_RECORD_STOP_LEFT_CONF)));
    // One file has the sound of both conferences, twice 0.6 seconds.
    EXPECT_NEAR(Recording(1).SoundSeconds(), 1.2, 0.3);
    // The entry belongs to the main conference, where the recording began.
    EXPECT_THAT(NamedInHistory(conf->Id()), testing::EndsWith("meeting_1.mp4"));
}

/// Leaves as soon as the user has joined a breakout conference, before its list of participants comes.
struct LeavingApplication : EveryCallback<LeavingApplication> {
    // EveryCallback passes each callback on by its name, so one method is enough to react to any
    // of them.
    template <class... Args>
    void Hear(const std::string& method, const Args&...) {
        if (method == "OnJoinBreakoutConfSuccess") qvo_conf_leave_conf();
    }
};

TEST_F(MeetingRecording, IsInTheHistoryAfterAShortBreakoutConf) {
    OpenBreakoutConfs(*conf, *anna);
    qvo_conf_start_local_record();
    Pass(600ms);
    LeavingApplication leavingApplication;
    // The object is set for two callback interfaces and taken out of both again below, because it
    // is gone when the test ends.
    UIDispatcher::GetInstance().Set<IQvoConfCtrlNotifyCallback>(&leavingApplication);
    UIDispatcher::GetInstance().Set<IQvoConfCtrlResultCallback>(&leavingApplication);
    const tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(Control().JoinBreakoutConfById(&breakoutConf), 0);
    Pass(600ms);
    UIDispatcher::GetInstance().Set<IQvoConfCtrlNotifyCallback>(nullptr);
    UIDispatcher::GetInstance().Set<IQvoConfCtrlResultCallback>(nullptr);
    // The user never got the breakout conference's list of participants, and the file must still
    // be entered for the main conference.
    EXPECT_THAT(NamedInHistory(conf->Id()), testing::EndsWith("meeting_1.mp4"));
}

TEST_F(MeetingRecording, EndsWhenBreakoutAndMainConferenceRefuseTheUser) {
    OpenBreakoutConfs(*conf, *anna);
    qvo_conf_start_local_record();
    Pass(600ms);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    // The first failure hits the join of the breakout conference, the second one the way back to
    // the main conference. Only then is the user in no conference, and the recording has to end.
    for (int i = 0; i < 2; ++i) world.FailNext("join_conf", sim::kNoPermission);
    const tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(Control().JoinBreakoutConfById(&breakoutConf), 0);
    Pass(600ms);
    EXPECT_THAT(Heard(), ElementsAre(kEnded, Why(LOCAL_RECORD_STOP_LEFT_CONF)));
    Enter();
    // The next conference begins without a recording, so nothing is left of the one that was
    // ended.
    EXPECT_EQ(LocalRecorder::GetRecordStatus(), LOCAL_RECORD_STATUS_INIT);
}

TEST_F(MeetingRecording, ArrangesTheSpeakerAndOtherParticipants) {
    const sim::Participant bert = conf->Join(sim::Person{.name = "Bert", .hasCameraOpen = true});
    const sim::Participant carl = conf->Join("Carl");
    sim::Settle();
    const uint32_t bertsId = UserId(bert);
    Watch({{.userId = 0, .render = 5, .watchType = WATCH_SPEAKER},
           {.userId = bertsId, .render = 6, .watchType = WATCH_NORMAL}});
    // The id 0 stands for whoever speaks, here Anna. Carl has no camera, so his cell can show only
    // his name.
    Arrange({{.userId = 0}, {.userId = bertsId}, {.userId = UserId(carl)}});
    qvo_conf_start_local_record();
    Pass(1500ms);
    qvo_conf_end_local_record();
    Heard();

    const Mp4File file = Recording(1);
    ASSERT_FALSE(file.pictures.empty());
    const Mp4File::Picture& picture = file.pictures.back();
    // Three windows get a grid of 2 x 2 cells, each 640 x 360. With the margin of 107, the second
    // one starts at 107 + 640 = 747 and the third one below the first.
    EXPECT_TRUE(Shows(picture, *anna, {107, 0, 640, 360}));
    EXPECT_TRUE(Shows(picture, bert, {747, 0, 640, 360}));
    // The point lies near the corner of the cell, away from the letters in the middle, so it has
    // the brightness of the background.
    EXPECT_NEAR(picture.LumaAt(107 + 30, 360 + 40), 56, 8);  // Carl's name on grey
}

/// Anna is seen in three windows: as the speaker, in a small one, and in the servers' composed picture. The
/// user's own video has no window.
TEST_F(MeetingRecording, ArrangesVideosFromAllKindsOfWindows) {
    sim::Participant bert = conf->Join(sim::Person{.name = "Bert", .hasCameraOpen = true});
    const auto cameras = std::make_unique<tagQvoDeviceInfoNotify>();
    qvo_media_get_devices(QVO_DEVICE_CAMERA, cameras.get());
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    conf->ComposePicture(*anna);
    sim::Settle();
    const sim::Participant user = conf->User();
    const uint32_t annasId = UserId(*anna);
    // The engine now delivers Anna three times in different ways, and the recording must choose
    // one stream for her cell.
    Watch({{0, 5, WATCH_SPEAKER, QVO_WATCH_720P},
           {annasId, 6, WATCH_NORMAL, QVO_WATCH_180P},
           {UserId(bert), 7, WATCH_NORMAL, QVO_WATCH_180P},
           {annasId, 8, WATCH_SERVER_MULTI_PIC, QVO_WATCH_720P}});
    Arrange({{.userId = annasId}, {.userId = UserId(bert)}, {.userId = UserId(user)}});
    qvo_conf_start_local_record();
    Pass(1500ms);
    // Bert's camera closes halfway through the 3 seconds. The picture at one third still has his
    // video, and the last one must have his name instead.
    bert.CloseCamera();
    Pass(1500ms);
    qvo_conf_end_local_record();
    Heard();

    const Mp4File file = Recording(1);
    ASSERT_GT(file.pictures.size(), 20u);
    EXPECT_TRUE(Shows(file.pictures[file.pictures.size() / 3], bert, {747, 0, 640, 360}));
    const Mp4File::Picture& picture = file.pictures.back();
    EXPECT_TRUE(Shows(picture, *anna, {107, 0, 640, 360}));
    EXPECT_NEAR(picture.LumaAt(747 + 30, 40), 56, 8);  // Bert's name on grey
    // The user's video comes from the own camera, so the cell is filled without any watched
    // window.
    EXPECT_TRUE(Shows(picture, user, {107, 360, 640, 360}));
}

/// The engine delivers the sharer's video and the share with the same user id.
TEST_F(MeetingRecording, ShowsTheSharerBesideTheShare) {
    qvo_conf_leave_conf();
    conf = world.AddConference({.subject = "Plans", .sharesOverEngine = true});
    anna = conf->Join(sim::Person{.name = "Anna", .hasCameraOpen = true});
    Join(conf->Id());
    anna->StartShare();
    sim::Settle();
    const uint32_t annasId = UserId(*anna);
    Watch({{.userId = annasId, .render = 5, .watchType = WATCH_AUX_SHARE},
           {.userId = annasId, .render = 6, .watchType = WATCH_NORMAL}});
    // Both cells have Anna's id and differ only in isShared, so mixing up the two streams would
    // swap or blend the cells.
    Arrange({{.userId = annasId}, {.userId = annasId, .isShared = 1}});
    qvo_conf_start_local_record();
    Pass(1500ms);
    qvo_conf_end_local_record();
    Heard();
    const Mp4File file = Recording(1);
    ASSERT_GT(file.pictures.size(), 10u);
    // Looks at five pictures in a row, because two streams that take turns in one cell could leave
    // a single picture right by chance.
    EXPECT_TRUE(std::all_of(file.pictures.end() - 5, file.pictures.end(), [&](const auto& picture) {
        return Shows(picture, *anna, {0, 150, 746, 420});
    }));
    // The right cell reaches from 746 to 1492. Two columns near its right edge are read, as the
    // moving line may cover one.
    EXPECT_GT(std::max(file.pictures.back().LumaAt(1434, 200), file.pictures.back().LumaAt(1474, 200)), 200);
}

TEST_F(MeetingRecording, CanBeRearrangedDuringARejoin) {
    const sim::Participant bert = conf->Join(sim::Person{.name = "Bert", .hasCameraOpen = true});
    sim::Settle();
    Watch({{.userId = UserId(*anna), .render = 5, .watchType = WATCH_NORMAL},
           {.userId = UserId(bert), .render = 6, .watchType = WATCH_NORMAL}});
    Arrange({{.userId = UserId(*anna)}});
    qvo_conf_start_local_record();
    Pass(600ms);
    // Delays the answer to the join by 500 ms, so that the new arrangement below comes while the
    // user is between leaving and returning.
    world.DelayNext("join_conf", 500ms);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    Arrange({{.userId = UserId(bert)}});
    Pass(2s);
    qvo_conf_end_local_record();
    Heard();
    // The arrangement made in the gap counts after the return: Bert alone in the one cell of 1280
    // x 720, and no longer Anna.
    EXPECT_TRUE(Shows(Recording(1).pictures.back(), bert, {107, 0, 1280, 720}));
}

/// If the recording kept the last picture, a viewer would take that participant for the speaker.
TEST_F(MeetingRecording, ShowsTheSpeakersNameWithoutWatchedVideos) {
    qvo_conf_start_local_record();
    Pass(1200ms);
    // An empty list ends the watching of Anna. She is still in the conference and still speaks.
    Watch({});
    Pass(1200ms);
    qvo_conf_end_local_record();
    Heard();
    const Mp4File file = Recording(1);
    ASSERT_GT(file.pictures.size(), 18u);
    EXPECT_TRUE(Shows(file.pictures[8], *anna));
    EXPECT_NEAR(file.pictures.back().LumaAt(20, 20), 56, 8);  // the name on grey
}

/// Whether there are letters in the middle of the picture, or of a part of it.
bool HasName(const Mp4File::Picture& picture, PictureArea area = {}) {
    if (area.width == 0) area = {0, 0, picture.width, picture.height};
    // Letters are white on grey, so one bright pixel in the middle row is enough. Names are drawn
    // in the middle, which makes that row cross them. A white page would count too.
    uint32_t white = 0;
    for (uint32_t x = area.x; x < area.x + area.width; ++x) {
        white += picture.LumaAt(x, area.y + area.height / 2) > 180;
    }
    return white > 0;
}

TEST_F(MeetingRecording, ShowsTheSpeakersNameWhenTheWatchedParticipantLeaves) {
    sim::Participant bert = conf->Join(sim::Person{.name = "Bert", .isMuted = false});
    qvo_conf_start_local_record();
    Pass(1200ms);
    // The only watched participant goes, and Bert, who speaks next, has no open camera. The film
    // must change to his name.
    anna->Leave();
    bert.Speak();
    Pass(3s);
    qvo_conf_end_local_record();
    Heard();
    const Mp4File file = Recording(1);
    ASSERT_GT(file.pictures.size(), 20u);
    EXPECT_TRUE(Shows(file.pictures[8], *anna));
    // 1.2 and 3 seconds were recorded. A time after 4 shows that pictures went on although no
    // video came any more.
    EXPECT_GT(file.pictures.back().time, 4);
    EXPECT_NEAR(file.pictures.back().LumaAt(20, 20), 56, 8);  // grey under a name
    EXPECT_TRUE(HasName(file.pictures.back()));
}

/// The application watches the speaker. When the speaker leaves or a share ends, and no other participant has
/// an open camera, the recording must not go on showing the last picture.
TEST_F(MeetingRecording, ShowsNobodyAfterTheSpeakerHasLeft) {
    // First the recorder chooses the view itself, then the application arranges the speaker beside
    // a share. The two ways must give the same result.
    for (const bool isArranged : {false, true}) {
        SCOPED_TRACE(isArranged);
        if (isArranged) Enter();
        Watch({{.userId = 0, .render = 5, .watchType = WATCH_SPEAKER}});
        sim::Participant bert = conf->Join("Bert");
        if (isArranged) Arrange({{.userId = 0}, {.userId = 0, .isShared = 1}});
        // The empty area stands for the whole picture. With two cells, the speaker has the left
        // one.
        const PictureArea area = isArranged ? PictureArea{0, 150, 746, 420} : PictureArea{};
        Pass(2s);
        qvo_conf_start_local_record();
        Pass(1s);
        // Anna leaves after 1 second. Bert's share lasts from 5 to 6 seconds, and the film ends at
        // 10.
        anna->Leave();
        Pass(4s);
        bert.StartShare();
        Pass(1s);
        bert.StopShare();
        Pass(4s);
        qvo_conf_end_local_record();
        Heard();
        const Mp4File file = Recording(1);
        const auto at = [&](double time) {
            return *std::ranges::find_if(file.pictures,
                                         [=](const auto& picture) { return picture.time >= time; });
        };
        EXPECT_TRUE(Shows(at(0.8), *anna, area));
        // Checked 3.5 seconds after Anna has left, when the recorder has had time to give up her
        // last picture.
        EXPECT_FALSE(Shows(at(4.5), *anna, area));
        EXPECT_FALSE(Shows(file.pictures.back(), *anna, area));
        // The end of the share is 4 seconds old here, so its last page must be gone too.
        EXPECT_FALSE(IsPaper(file.pictures.back()));
        // The film must go on with other pictures. If it had just stopped, the checks above would
        // look at an old picture.
        EXPECT_GT(file.pictures.back().time, 9);
        // The next round begins with Enter, which needs a user who is in no conference.
        qvo_conf_leave_conf();
    }
}

/// No participant has spoken yet. After a pause, and while no media arrive, the film goes on showing the last
/// picture of the participant whose camera is open.
TEST_F(MeetingRecording, KeepsTheLastPictureOfASilentParticipant) {
    for (const bool isArranged : {false, true}) {
        SCOPED_TRACE(isArranged);
        qvo_conf_leave_conf();
        Pass(3s);
        conf = world.AddConference({.subject = "Plans"});
        anna = conf->Join(sim::Person{.name = "Anna", .hasCameraOpen = true});
        Join(conf->Id());
        Pass(1s);
        // Watches the speaker, but nobody has spoken, so Anna can be chosen only because her
        // camera is open.
        Watch({{.userId = 0, .render = 5, .watchType = WATCH_SPEAKER}});
        if (isArranged) Arrange({{.userId = 0}, {.userId = 0, .isShared = 1}});
        const PictureArea area = isArranged ? PictureArea{0, 150, 746, 420} : PictureArea{};
        qvo_conf_start_local_record();
        Pass(1s);
        qvo_conf_suspend_local_record();
        Pass(4s);
        qvo_conf_resume_local_record();
        Pass(1s);
        // No media come for 4 seconds. Unlike after a departure, Anna is still there and her
        // picture must stay.
        world.BreakMedia();
        Pass(4s);
        world.HealMedia();
        qvo_conf_end_local_record();
        Heard();
        const Mp4File file = Recording(1);
        // About 6 seconds are recorded, 4 of them without media, so this many pictures need the
        // last one to be repeated.
        EXPECT_GT(file.pictures.size(), 40u);
        EXPECT_TRUE(std::all_of(file.pictures.begin() + 1, file.pictures.end(),
                                [&](const auto& picture) { return Shows(picture, *anna, area); }));
    }
}

/// A cell is empty when its participant has gone, and has a name while no picture of the participant comes.
TEST_F(MeetingRecording, ArrangesPresentParticipantsWithVideoOrName) {
    sim::Participant bert = conf->Join("Bert");
    sim::Settle();
    // Only Anna is watched, from the constructor. Bert gets a cell without any stream for it.
    Arrange({{.userId = UserId(*anna)}, {.userId = UserId(bert)}});
    constexpr PictureArea kLeft{0, 150, 746, 420};
    constexpr PictureArea kRight{746, 150, 746, 420};
    qvo_conf_start_local_record();
    Pass(1200ms);
    bert.OpenCamera();  // but Bert is not watched
    Pass(1200ms);
    anna->Leave();
    Pass(1200ms);
    qvo_conf_end_local_record();
    Heard();
    const Mp4File file = Recording(1);
    ASSERT_GT(file.pictures.size(), 25u);
    EXPECT_TRUE(Shows(file.pictures[8], *anna, kLeft));
    EXPECT_TRUE(HasName(file.pictures[8], kRight));
    // An open camera alone brings no picture, as nobody asked the engine for it. Bert's name must
    // stay and not give way to an empty cell.
    EXPECT_TRUE(HasName(file.pictures.back(), kRight));
    // The cell stays in its place after Anna has left, but has neither her video nor her name.
    EXPECT_FALSE(Shows(file.pictures.back(), *anna, kLeft));
    EXPECT_FALSE(HasName(file.pictures.back(), kLeft));
}

/// As soon as the user watches a video in place of the servers' composed picture, the engine delivers no more
/// of the latter.
TEST_F(MeetingRecording, ShowsAWatchedVideoAfterTheComposedPicture) {
    conf->ComposePicture(*anna);
    sim::Settle();
    Watch({{.userId = UserId(*anna), .render = 5, .watchType = WATCH_SERVER_MULTI_PIC}});
    qvo_conf_start_local_record();
    Pass(600ms);
    // From here on the engine sends Anna's video alone. A recorder that still waited for the
    // composed picture would show nothing new.
    Watch({{.userId = UserId(*anna), .render = 6, .watchType = WATCH_NORMAL}});
    // Gives the recorder several seconds to notice that the composed picture has ended.
    Pass(5000ms);
    qvo_conf_end_local_record();
    Heard();
    EXPECT_TRUE(Shows(Recording(1).pictures.back(), *anna));
}

TEST_F(MeetingRecording, ShowsTheUserInAnEmptyConference) {
    qvo_conf_leave_conf();
    conf = world.AddConference();
    Join(conf->Id());
    sim::Settle();
    const auto cameras = std::make_unique<tagQvoDeviceInfoNotify>();
    qvo_media_get_devices(QVO_DEVICE_CAMERA, cameras.get());
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    const sim::Participant user = conf->User();
    qvo_conf_start_local_record();
    // Nobody else is in the conference, so the user's own video is recorded without being watched.
    Pass(600ms);
    qvo_media_set_video_switch(0);
    Pass(600ms);
    qvo_conf_end_local_record();
    Heard();
    const Mp4File file = Recording(1);
    ASSERT_GT(file.pictures.size(), 10u);
    EXPECT_TRUE(Shows(file.pictures[5], user));
    // With the camera closed, the name replaces the video, and the last picture does not stay.
    EXPECT_NEAR(file.pictures.back().LumaAt(20, 20), 56, 8);  // the name on grey
}

/// The other participant has no open camera.
TEST_F(MeetingRecording, ShowsTheUserAsTheSpeaker) {
    qvo_conf_leave_conf();
    conf = world.AddConference();
    conf->Join("Carl");
    Join(conf->Id());
    sim::Settle();
    const auto cameras = std::make_unique<tagQvoDeviceInfoNotify>();
    qvo_media_get_devices(QVO_DEVICE_CAMERA, cameras.get());
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    // The microphone is opened, because the user is to speak.
    qvo_media_set_mic_mute(0, tagQvoMicOperatorType{});
    Watch({{.userId = 0, .render = 5, .watchType = WATCH_SPEAKER}});
    sim::Settle();
    sim::Participant user = conf->User();
    user.Speak();
    sim::Settle();
    qvo_conf_start_local_record();
    Pass(1200ms);
    qvo_conf_end_local_record();
    Heard();
    const Mp4File file = Recording(1);
    ASSERT_GT(file.pictures.size(), 10u);
    // Carl offers no video, and the speaker's window belongs to the user, who is not delivered by
    // the engine like the others.
    EXPECT_TRUE(Shows(file.pictures.back(), user));
}

/// The speaker's window changes between the user and the other participants.
TEST_F(MeetingRecording, ArrangesTheUserAsTheSpeaker) {
    const auto cameras = std::make_unique<tagQvoDeviceInfoNotify>();
    qvo_media_get_devices(QVO_DEVICE_CAMERA, cameras.get());
    EXPECT_EQ(qvo_media_set_video_switch(1), 0);
    qvo_media_set_mic_mute(0, tagQvoMicOperatorType{});
    const uint32_t annasId = UserId(*anna);
    Watch({{.userId = 0, .render = 5, .watchType = WATCH_SPEAKER},
           {.userId = annasId, .render = 6, .watchType = WATCH_NORMAL}});
    // The left cell follows the speaker, and the right one always belongs to Anna.
    Arrange({{.userId = 0}, {.userId = annasId}});
    sim::Participant user = conf->User();
    constexpr PictureArea kLeft{0, 150, 746, 420};
    int number = 0;
    for (sim::Participant* speaker : {&user, &*anna}) {
        (speaker == &user ? *anna : user).StopSpeaking();
        // The other one was stopped just before, so there is one speaker in each round: first the
        // user, then Anna.
        speaker->Speak();
        sim::Settle();
        qvo_conf_start_local_record();
        Pass(1200ms);
        qvo_conf_end_local_record();
        Heard();
        // The conference stays the same, so the two recordings are meeting_1 and meeting_2 in one
        // folder.
        const Mp4File file = Recording(++number);
        ASSERT_FALSE(file.pictures.empty());
        EXPECT_TRUE(Shows(file.pictures.back(), *speaker, kLeft));
        // In the second round Anna fills both cells. The speaker's cell must not take her video
        // away from her own.
        EXPECT_TRUE(Shows(file.pictures.back(), *anna, {746, 150, 746, 420}));
    }
}

TEST_F(MeetingRecording, EndsWhenTheUserNoLongerTakesPart) {
    // The functions use conf and anna when they are called, not when the table is made. So each
    // case works on the conference that Enter has made for it.
    const struct {
        const char* name;
        std::function<void()> end;
        tagLocalRecordStopReason reason;
    } kCases[] = {
        {"the user leaves", [] { qvo_conf_leave_conf(); }, LOCAL_RECORD_STOP_LEFT_CONF},
        {"the conference ends", [&] { conf->End(); }, LOCAL_RECORD_STOP_LEFT_CONF},
        {"the user has to wait", [&] { anna->MoveToWaitingRoom(conf->User()); },
         LOCAL_RECORD_STOP_WAITING_ROOM},
    };
    for (const auto& [name, end, reason] : kCases) {
        SCOPED_TRACE(name);
        qvo_conf_start_local_record();
        Pass(300ms);
        EXPECT_THAT(Heard(), ElementsAre(kStarted));
        end();
        // The application did not end the recording itself, so the reason is how it learns why.
        EXPECT_THAT(Heard(), ElementsAre(kEnded, Why(reason)));
        EXPECT_TRUE(Recording(1).hasAudio);
        // In the waiting room the user still has to leave, which must not change the entry in the
        // history.
        qvo_conf_leave_conf();
        EXPECT_EQ(NamedInHistory(conf->Id()), Info().path + std::string("meeting_1.mp4"));
        // Every case takes away the conference, so the next one needs another.
        Enter();
    }
}

/// In the audience, the user can record the watched videos. The recording ends when an attendee is moved to
/// the audience.
TEST_F(MeetingRecording, IsPossibleInTheAudience) {
    qvo_conf_leave_conf();
    conf = world.AddConference({.isWebinar = true});
    anna = conf->Join(
        sim::Person{.name = "Anna", .role = sim::Role::Host, .isMuted = false, .hasCameraOpen = true});
    anna->Speak();
    Join(conf->Id());
    sim::Settle();
    Watch({{.userId = 0, .render = 5, .watchType = WATCH_SPEAKER}});
    Heard();
    qvo_conf_start_local_record();
    Pass(600ms);
    // First comes a rejoin in the audience, then the change from the audience to attendee. Both
    // must leave the recording alone.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Pass(600ms);
    anna->SwitchRole(conf->User(), sim::Role::Attendee);
    Pass(600ms);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    // The opposite change, from attendee to audience, is the one that ends it.
    anna->SwitchRole(conf->User(), sim::Role::Audience);
    EXPECT_THAT(Heard(), ElementsAre(kEnded, Why(LOCAL_RECORD_STOP_ROLE_CHANGED)));
    const Mp4File file = Recording(1);
    // Three parts of 0.6 seconds, so neither the rejoin nor the first change of role has cut out
    // sound.
    EXPECT_NEAR(file.SoundSeconds(), 1.8, 0.3);
    EXPECT_NEAR(file.Pitch(), anna->VoicePitch(), 5);
    EXPECT_TRUE(Shows(file.pictures.back(), *anna));
}

/// Until a participant speaks, the large window shows the host.
TEST_F(MeetingRecording, ShowsTheHostToTheAudienceBeforeAnySpeaker) {
    qvo_conf_leave_conf();
    conf = world.AddConference({.isWebinar = true});
    // Anna is muted and does not speak, so the window for the speaker can show her only as the
    // host.
    anna = conf->Join(sim::Person{.name = "Anna", .role = sim::Role::Host, .hasCameraOpen = true});
    Join(conf->Id());
    sim::Settle();
    Watch({{.userId = 0, .render = 5, .watchType = WATCH_SPEAKER}});
    qvo_conf_start_local_record();
    Pass(1s);
    qvo_conf_end_local_record();
    Heard();
    EXPECT_TRUE(Shows(Recording(1).pictures.back(), *anna));
}

TEST_F(MeetingRecording, ShowsTheNameOfASpeakerInTheAudience) {
    qvo_conf_leave_conf();
    conf = world.AddConference({.isWebinar = true});
    anna = conf->Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    // Carl has no open camera, so his name is all that can be shown of him.
    sim::Participant carl = conf->Join(sim::Person{.name = "Carl", .role = sim::Role::Audience});
    Join(conf->Id());
    sim::Settle();
    Watch({{.userId = 0, .render = 5, .watchType = WATCH_SPEAKER}});
    // The host must unmute a participant in the audience before he can speak.
    anna->Unmute(carl);
    carl.Speak();
    qvo_conf_start_local_record();
    Pass(1s);
    qvo_conf_end_local_record();
    Heard();
    const Mp4File file = Recording(1);
    ASSERT_FALSE(file.pictures.empty());
    EXPECT_TRUE(HasName(file.pictures.back()));
}

/// Starts to record as soon as the user has joined a conference or accepted a call.
struct RecordingApplication : EveryCallback<RecordingApplication> {
    template <class... Args>
    void Hear(const std::string& method, const Args&...) {
        // The recording starts inside the callback, at the earliest moment at which the
        // application knows of the conference.
        if (method == "OnJoinConfSuccess" || method == "OnAcceptConfResult") qvo_conf_start_local_record();
    }
};

TEST_F(MeetingRecording, IsNamedAfterTheConferenceWhenStartedAtOnce) {
    RecordingApplication recordingApplication;
    for (const bool isCalled : {false, true}) {
        qvo_conf_leave_conf();
        Heard();
        conf = world.AddConference({.subject = "Plans"});
        if (isCalled) conf->CallUser("Anna");
        sim::Settle();
        // Set after the user has left the last conference and just before the next begins, so it
        // reacts to this one alone.
        UIDispatcher::GetInstance().Set<IQvoConfMgrResultCallback>(&recordingApplication);
        EXPECT_EQ(isCalled ? qvo_conf_accept_conf(ConfHandle(), 1) : Join(conf->Id()), 0);
        Pass(300ms);
        EXPECT_THAT(Heard(), ElementsAre(kStarted));
        // The subject and the id must be known by the time of the callback. Otherwise the folder
        // would get a name without them and keep it.
        EXPECT_THAT(Info().path, testing::EndsWith(" Plans " + conf->Id() + "/"));
        // The object is local to the test, so it must be taken out again.
        UIDispatcher::GetInstance().Set<IQvoConfMgrResultCallback>(nullptr);
    }
}

TEST_F(MeetingRecording, IsOnTheDiskWhenTheApplicationQuits) {
    qvo_conf_start_local_record();
    Pass(1200ms);
    Heard();
    // The recording is neither ended nor waited for. Nothing settles after this call, so the file
    // must be complete when it returns.
    EXPECT_EQ(qvo_conf_uninit(), 0);
    EXPECT_NEAR(Recording(1).SoundSeconds(), 1.2, 0.2);
}

TEST_F(MeetingRecording, GoesOnAfterABreak) {
    qvo_conf_start_local_record();
    Pass(600ms);
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Pass(1200ms);
    // The break is not reported as an end and a new start, and there is one file for both parts.
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    qvo_conf_end_local_record();
    EXPECT_THAT(Heard(), ElementsAre(kEnded, Why(LOCAL_RECORD_STOP_BY_USER)));
    const Mp4File file = Recording(1);
    // 0.6 seconds before the rejoin and 1.2 after its beginning are in the file.
    EXPECT_NEAR(file.SoundSeconds(), 1.8, 0.3);
    EXPECT_TRUE(Shows(file.pictures.back(), *anna));
    // Pictures must come again after the return. A film that stopped at the break would end near
    // 0.6.
    EXPECT_GT(file.pictures.back().time, 1.5);
}

TEST_F(MeetingRecording, CanBePausedAndEndedDuringARejoin) {
    // Runs the action while the user is between two joins: the answer is held back for 500 ms, and
    // the second that follows lets the rejoin finish.
    const auto whileAway = [&](int (*action)()) {
        world.DelayNext("join_conf", 500ms);
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
        EXPECT_EQ(action(), 0);
        Pass(1s);
    };
    const auto shownToOthers = [&] { return conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::localRecordState); };
    const auto wantsShares = [&] {
        const auto call = world.LastCall("oko_conf_reg_record_callback");
        // Without a call the answer is false. Otherwise the last argument of the newest call
        // decides.
        return call && call->args.back() == "1";
    };
    const auto isSavedByEngine = [&] { return world.LastCall("enableSpecifyNodesAudio")->args[0] == "1"; };
    // Asks for the temporary sound file, so that the test can see when the engine is told to save
    // and when to stop.
    Devices().EnableSaveTempAudioRecordFile(1, tagHookAudioLevel{});
    qvo_conf_start_local_record();
    Pass(600ms);
    Heard();
    EXPECT_TRUE(isSavedByEngine());
    whileAway(&qvo_conf_suspend_local_record);
    EXPECT_FALSE(isSavedByEngine());
    EXPECT_THAT(Heard(), ElementsAre(kPaused));
    // The pause was made while the user was away, so the others must learn of it after the return.
    EXPECT_EQ(shownToOthers(), 2u);
    Pass(11s);  // in a pause, missing sound is no error
    qvo_conf_resume_local_record();
    Pass(600ms);
    EXPECT_THAT(Heard(), ElementsAre(kResumed));
    EXPECT_TRUE(wantsShares());
    // Forgets the earlier calls, so the check after the end sees whether shares were asked for
    // again during or after the rejoin.
    world.ClearCalls();
    whileAway(&qvo_conf_end_local_record);
    EXPECT_FALSE(wantsShares());
    EXPECT_THAT(Heard(), ElementsAre(kEnded, Why(LOCAL_RECORD_STOP_BY_USER)));
    EXPECT_EQ(shownToOthers(), 0u);
    // Only the two parts of 0.6 seconds count, not the long pause between them.
    EXPECT_NEAR(Recording(1).SoundSeconds(), 1.2, 0.3);
}

/// If these requests were not repeated, the recording would have no shares, or the engine would go on saving
/// sound after its end.
TEST_F(MeetingRecording, RepeatsItsRequestsWhenTheyAreRefused) {
    // Refuses the operation once, runs the action and counts the calls within 6 seconds, the
    // refused one included.
    const auto countAfter = [&](const char* operation, int (*action)()) {
        world.ClearCalls();
        world.RefuseNext(operation, 7);
        EXPECT_EQ(action(), 0);
        Pass(6s);
        return world.Calls(operation).size();
    };
    Devices().EnableSaveTempAudioRecordFile(1, tagHookAudioLevel{});
    EXPECT_EQ(countAfter("oko_conf_reg_record_callback", &qvo_conf_start_local_record), 4u);
    // One refused request and one repetition, and no more after it has succeeded.
    EXPECT_EQ(countAfter("enableSpecifyNodesAudio", &qvo_conf_end_local_record), 2u);
    qvo_conf_start_local_record();
    Pass(300ms);
    // Leaving ends the recording as well. The request must be repeated although the user is no
    // longer in the conference.
    EXPECT_EQ(countAfter("enableSpecifyNodesAudio", &qvo_conf_leave_conf), 2u);
}

/// If a participant leaves without ending the recording, the servers know that it is over.
TEST_F(MeetingRecording, IsOverForAllWhenTheRecordingParticipantLeaves) {
    // Asks this client's state whether anyone records, after all messages have arrived.
    const auto isKnown = [] {
        sim::Settle();
        return qvoconflogic::ConfServiceMgr::GetConfService()
            ->GetConfState()
            ->GetConfLocalRecord()
            .isLocalRecording;
    };
    const std::function<void(sim::Participant&)> kWays[] = {
        [](sim::Participant& bert) { bert.Leave(); },
        [&](sim::Participant& bert) { anna->Remove(bert); },
        [&](sim::Participant& bert) { anna->MoveToWaitingRoom(bert); },
    };
    for (const auto& go : kWays) {
        sim::Participant bert = conf->Join("Bert");
        // Reports in Bert's name that he records. He never reports the end, so the state can
        // change only because he goes.
        oko_confctrl_report_client_record_status(bert.Handle(), 1);
        EXPECT_EQ(isKnown(), 1u);
        go(bert);
        EXPECT_EQ(isKnown(), 0u);
    }
    qvo_conf_start_local_record();
    Pass(300ms);
    EXPECT_EQ(isKnown(), 1u);
    // The same for the user, who leaves in the middle of a recording and finds none on return.
    qvo_conf_leave_conf();
    Join(conf->Id());
    EXPECT_EQ(isKnown(), 0u);
}

TEST_F(MeetingRecording, EndsWhenItsFolderCannotBeCreated) {
    // A plain file stands where the root should be, so no folder can be made below it.
    const std::string file = m_folder.Path() + "/file";
    std::ofstream{file} << "no folder";
    qvo_set_local_record_path(file.c_str());
    // The start itself succeeds. The failure comes as notices afterwards, and an application has
    // to listen to them.
    EXPECT_EQ(qvo_conf_start_local_record(), 0);
    EXPECT_THAT(Heard(), ElementsAre(kEnded, Why(LOCAL_RECORD_STOP_FILE_ERROR)));
    // The others must not go on seeing a recording that never came about.
    EXPECT_EQ(conf->User().Get(&tagCONFCTRL_S_PARTICIPANT::localRecordState), 0u);
    qvo_set_local_record_path(m_folder.Path().c_str());
    qvo_conf_start_local_record();
    Pass(300ms);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
}

TEST_F(MeetingRecording, KeepsItsFileWhenTheDiskIsFull) {
    // By default this signal ends the process when a file grows beyond the limit. When it is
    // ignored, the write fails with an error, like on a full disk.
    std::signal(SIGXFSZ, SIG_IGN);
    // No file of this process may grow beyond 20000 bytes, which a few seconds of film reach.
    const rlimit limit{20000, RLIM_INFINITY};
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &limit), 0);
    qvo_conf_start_local_record();
    Pass(300ms);
    EXPECT_THAT(Heard(), ElementsAre(kStarted));
    anna->StartShare();  // a very different picture makes the encoder write what it has
    std::vector<std::string> told;
    // It depends on the encoder when the limit is met, so the test waits for the first notice, but
    // at most 30 seconds.
    for (int seconds = 0; seconds < 30 && told.empty(); ++seconds) {
        Pass(1s);
        told = Heard();
    }
    EXPECT_THAT(told, ElementsAre(kEnded, Why(LOCAL_RECORD_STOP_IO_ERROR)));
    // What was written before the failure must still open as a film.
    EXPECT_TRUE(Recording(1).hasVideo);
}

TEST_F(MeetingRecording, LetsTheUserLeaveWhenNoThreadCanStart) {
    qvo_conf_start_local_record();
    Pass(300ms);
    pthread_attr_t usual, endless;
    pthread_getattr_default_np(&usual);
    endless = usual;
    // 1 << 50 bytes are a pebibyte. Threads that are started with the default attributes now fail
    // to start.
    pthread_attr_setstacksize(&endless, size_t{1} << 50);  // more than there is memory for
    pthread_setattr_default_np(&endless);
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    // Restored before Settle and the next join, which need threads again.
    pthread_setattr_default_np(&usual);
    sim::Settle();
    EXPECT_FALSE(conf->User().IsPresent());
    EXPECT_EQ(Join(conf->Id()), SDKERR_SUCCESS);
}

/// A browser that is started during the recording must not inherit its files. It would keep them open, and
/// the disk in use.
TEST_F(MeetingRecording, KeepsItsFilesClosedInStartedPrograms) {
    qvo_conf_start_local_record();
    Pass(300ms);
    int files = 0;
    // Each entry is an open descriptor of this process, and the link behind it names the file.
    for (const auto& open : std::filesystem::directory_iterator("/proc/self/fd")) {
        std::error_code ignored;
        // A descriptor may be closed while the loop runs. Its name is then empty and is skipped
        // below.
        const std::string file = std::filesystem::read_symlink(open, ignored);
        if (!file.starts_with(m_folder.Path()) && !file.ends_with(".log")) continue;
        // The entry's name is the number of the descriptor. With FD_CLOEXEC, the system closes it
        // when another program is started.
        EXPECT_TRUE(fcntl(std::stoi(open.path().filename()), F_GETFD) & FD_CLOEXEC) << file;
        ++files;
    }
    // The exact number makes sure that the loop has found the files at all. With none, every check
    // above would be left out.
    EXPECT_EQ(files, 3);
}

}  // namespace
