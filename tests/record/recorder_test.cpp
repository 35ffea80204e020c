#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "confctrl/record/LocalRecorder.h"
#include "confctrl/record/RecordContext.h"
#include "confctrl/record/RecordFolder.h"
#include "confctrl/record/RecordSession.h"
#include "msgcenter/BlockedTime.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmx_sdk/frames.h"
#include "nmx_sdk/stats.h"
#include "oko_conf_sdk/conf.h"
#include "qvo/private_records.h"
#include "record/mp4_file.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/log_capture.h"
#include "sim/telemetry.h"
#include "support/temp_folder.h"

namespace {

using namespace QVOSDK;
using sorvik::nmx::SRTCAudioFrame;
using sorvik::nmx::SRTCCaptureInfo;
using sorvik::nmx::SRTCVideoFrame;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace fs = std::filesystem;

// The fixture names kUser as the recorder's own user, so those pictures arrive through the capture
// callback. Pictures of the others arrive through the render callback, under the text id in their
// view.
constexpr uint32_t kUser = 1;
constexpr uint32_t kAnna = 2;
constexpr uint32_t kBert = 3;

/// Takes the place of the conference that is recorded, and of the application that hears of the recording.
struct Conference : RecordContext {
    Conference() {
        views.local = {kUser, "me", 640, 360, true};
        members = {{kUser, {"Me"}}, {kAnna, {"Anna"}}, {kBert, {"Bert"}}};
    }
    bool IsInConf() override { return true; }
    bool IsSvcConf() override { return true; }
    // A stop that is requested through the context takes the same way as one that a test makes
    // itself.
    void StopLocalRecord(RecordStopReason reason) override { LocalRecorder::StopLocalRecord(reason); }
    void UpdateLocalConfRecordFile(const std::string& confId, const std::string& files,
                                   const std::string& before) override {
        // `before` comes without the conference id, while `history` keeps it as a prefix. With
        // "98765: a;" stored, the recorder has to pass "a;", and with nothing stored an empty
        // string. This shows that it builds on the latest list.
        EXPECT_EQ(history, before.empty() ? "" : confId + ": " + before);
        history = confId + ": " + files;
    }
    std::optional<uint64_t> GetDiskFreeSpace(const std::string&) override {
        // The answer is fixed before the wait, so a call that hangs reports the space there was
        // when it was made. The shift is done in 64 bits: 100000 megabytes are about 105 thousand
        // million bytes, too many for 32.
        const uint64_t bytes = freeMegabytes << 20;
        // Blocks as long as the flag is true and returns at once otherwise.
        DiskIsSilent().wait(true);
        return bytes;
    }
    static std::atomic<bool>& DiskIsSilent() {
        static auto& isSilent =
            *new std::atomic<bool>(false);  // a thread that waits for the disk may outlive all other objects
        return isSilent;
    }
    RecordViews GetViews() override { return views; }
    std::optional<Member> FindMember(uint32_t userId) override {
        const auto member = members.find(userId);
        return member == members.end() ? std::nullopt : std::optional(member->second);
    }
    bool IsAnyCameraOpen() override { return true; }
    bool IsSharing() override { return isSharing; }
    bool CanSeveralShare() override { return isSharerPicked; }
    uint32_t GetRecordedSharer(uint32_t preferred) override { return preferred; }
    // The shared bitmaps in these tests carry 200 as their last value, and a user number of 200
    // gives 2, which is kAnna.
    uint32_t FindSharer(uint64_t userNo) override { return static_cast<uint32_t>(userNo / 100); }
    void NotifyState(const tagLocalRecordPathInfo& info) override {
        // This runs on the logic thread. Another thread that needs the count while a recording is
        // active should go through CountOf.
        states.push_back(info.state);
        // The path ends with a slash, and Recording() relies on this when it appends the file
        // name.
        folder = info.path;
    }
    void NotifyStop(tagLocalRecordStopReason reason) override { stops.push_back(reason); }
    void NotifyError(tagLocalRecordingErrorType error) override { errors.push_back(error); }
    void EnableMixedAudio(bool enable) override {
        // Set before the call is passed on. BeginsWhenASlowDiskAnswers polls this flag to learn
        // that the recorder has got past its wait for the folder.
        hasBegun = enable;
        RecordContext::EnableMixedAudio(enable);
    }
    /// A page that does not change is sent again only on request.
    void UpdateShareLayout() override {
        // The page is delivered from within the request, so the recorder must cope with a bitmap
        // that arrives before its own call has returned.
        if (isSharing && page) LocalRecorder::DataRecordCallback(0, page);
        if (hearMeanwhile) hearMeanwhile();
    }

    // Not owned. The test that sets it keeps the bitmap and its pixels alive until its last
    // recording has stopped.
    const tagOkoRecordBitmap* page = nullptr;
    // A plain function pointer, so only lambdas without captures fit.
    void (*hearMeanwhile)() = nullptr;  // the engine delivers sound at any time
    RecordViews views;
    std::map<uint32_t, Member> members;
    bool isSharing = false;
    bool isSharerPicked = false;
    // Atomic, because the test thread reads it while the logic thread writes it.
    std::atomic<bool> hasBegun = false;
    uint64_t freeMegabytes = 100000;

    std::vector<tagLocalRecordState> states;
    std::vector<tagLocalRecordStopReason> stops;
    std::vector<tagLocalRecordingErrorType> errors;
    // Either empty or the conference id, a colon, a space and the paths, each followed by a
    // semicolon.
    std::string history;
    std::string folder;
};

}  // namespace

// Each refused call takes one off, so a test can let an exact number of calls fail and the next
// one succeed.
static std::atomic<int> g_refusedFolders{0};  // how many folders the disk still refuses
static std::atomic<int> g_silentCalls{0};     // how many calls the disk has left without an answer

/// Takes the place of the system's function.
extern "C" int mkdir(const char* path, mode_t mode) noexcept {
    // Counted before the wait, so that a test can see that a call is stuck while it still is.
    if (Conference::DiskIsSilent()) ++g_silentCalls;
    Conference::DiskIsSilent().wait(true);
    // Looked at after the wait, so a refusal that is set up while the disk is silent also meets
    // the calls that are already waiting.
    if (g_refusedFolders > 0) {
        --g_refusedFolders;
        errno = EHOSTDOWN;
        return -1;
    }
    // Goes straight to the kernel, since a call of `mkdir` would end up here again. With AT_FDCWD
    // a relative path starts at the working directory, as it does for `mkdir`, and `syscall` sets
    // errno on failure in the usual way.
    return static_cast<int>(syscall(SYS_mkdirat, AT_FDCWD, path, mode));
}

namespace {

class Recorder : public testing::Test {
protected:
    Recorder() {
        // From here on tests move time with Advance, so that three hours pass in an instant and
        // time limits can be met to the second.
        sim::Clock::TakeOver();
        OnLogic([this] {
            RecordContext::Replace(&m_conf);
            LocalRecorder::SetRecordPath(m_folder.Path() + "/records");
            LocalRecorder::SetCpuLevel(9);
            LocalRecorder::SetRecordQuailty({28, 1});
            LocalRecorder::SetConfServiceType(1);
            // The subject holds a colon and a slash on purpose. A slash cannot be part of a folder
            // name, and a test below expects "Plans 12" instead.
            LocalRecorder::SetConfInfo("Plans: 1/2", "98765");
            LocalRecorder::SetSelfUserInfo(kUser);
        });
    }
    ~Recorder() override {
        // The order matters: the recorder is shut down, its remaining work runs out, and only then
        // is the context taken away. m_conf is destroyed after this body, so nothing may refer to
        // it by then.
        OnLogic([] { LocalRecorder::UnInit(); });
        Settle();
        OnLogic([] { RecordContext::Replace(nullptr); });
    }

    // Returns when the body has run. Bodies may therefore capture locals by reference, and an
    // empty body serves as a barrier behind the tasks queued earlier.
    static void OnLogic(auto body) { RunOnLogic("test", body); }
    /// What the application has heard is written on the logic thread.
    static size_t CountOf(const auto& told) {
        // Counting there keeps the read from meeting a push_back that moves the vector's memory.
        return RunOnLogic("test", [&] { return told.size(); });
    }
    static void Start() {
        OnLogic([] { LocalRecorder::StartLocalRecord(); });
    }
    static void Stop(RecordStopReason reason = RECORD_STOP_BY_USER) {
        OnLogic([=] { LocalRecorder::StopLocalRecord(reason); });
        // Without this the file might still be under its temporary name when a test opens it.
        Settle();
    }
    static void LetDiskAnswer() {
        Conference::DiskIsSilent() = false;
        // Changing the flag does not wake threads that are already blocked in `wait`; they need
        // the notification as well.
        Conference::DiskIsSilent().notify_all();
    }
    static void Settle() {
        // Work goes back and forth between threads: a task on the logic thread gives work to the
        // file threads, and their result comes back as a new task. The second round handles what
        // the first one has brought back.
        for (int i = 0; i < 2; ++i) {
            sim::Settle();
            OnLogic([] {});
            LocalRecorder::WaitForFiles(false);
        }
    }

    static void Hear(uint32_t milliseconds, uint32_t from = 0) {
        // 16000 samples a second are 16 for each millisecond, and each takes two bytes. 60 ms give
        // 960 samples and 1920 bytes. `from` is the position in the tone in milliseconds, so that
        // successive pieces join without a jump and the pitch stays measurable.
        auto samples = Tone(440, 16000, from * 16, milliseconds * 16);
        const SRTCAudioFrame frame{0, milliseconds * 16, 16000, 2, 1, samples.data(), milliseconds * 32};
        LocalRecorder::NMXRawDataMixedAudioFrameOutputCallback(&frame);
    }
    static SRTCVideoFrame FrameOf(I420Picture& picture, uint32_t width = 640, uint32_t height = 360) {
        // The frame points into the picture and owns nothing, so the picture has to live until the
        // callback has returned. The last two values are the size of the stream, here the same as
        // that of the picture.
        return {SRTCVideoFrame::kI420, width, height, picture.View().y, 0, width, height};
    }
    /// Delivers a picture of one brightness, as the engine does.
    static void See(const char* rtcUserId, uint8_t luma, uint32_t streamWidth = 640,
                    uint32_t streamHeight = 360) {
        // The pixels are 640 by 360 whatever the stream size says. A test can thus claim a stream
        // of 1280 by 720 without making a larger picture.
        I420Picture picture(640, 360);
        // Chroma of 128 is neutral, so the picture is plain grey and its brightness alone tells
        // the tests which source they see.
        YuvUtil::YuvClear(picture.View(), {luma, 128, 128});
        SRTCVideoFrame frame = FrameOf(picture);
        frame.streamWidth = streamWidth;
        frame.streamHeight = streamHeight;
        LocalRecorder::NMXRawDataRenderVideoFrameOutputCallback(rtcUserId, &frame);
    }
    static void SeeUser(uint8_t luma) {
        I420Picture picture(640, 360);
        YuvUtil::YuvClear(picture.View(), {luma, 128, 128});
        const SRTCVideoFrame frame = FrameOf(picture);
        const SRTCCaptureInfo camera{0, SRTCCaptureInfo::kCameraStream};
        LocalRecorder::NMXRawDataCaptureVideoFrameOutputCallback(&camera, &frame);
    }

    /// Lets time pass with sound, and calls `show` for each picture.
    template <class Show>
    static void Pass(uint32_t milliseconds, const Show& show) {
        // The time is rounded up to whole steps: 300 ms take 5 steps, and 500 ms take 9, which is
        // 540 ms. The tolerances of the tests allow for this.
        constexpr uint32_t kStep = 60;
        for (uint32_t time = 0; time < milliseconds; time += kStep) {
            Hear(kStep, time);
            show();
            sim::Clock::Advance(std::chrono::milliseconds(kStep));
            // Settling after each step keeps the threads together; otherwise the clock could run
            // ahead of frames that are still waiting.
            Settle();
        }
    }

    std::string Recording(int number) const {
        // Refers to the folder that was reported last, so it is of use only after the first
        // notification of a state.
        return m_conf.folder + "meeting_" + std::to_string(number) + ".mp4";
    }

    // Declared before m_conf and so destroyed after it.
    const TempFolder m_folder;
    Conference m_conf;
};

/// A recording that was cut off can still be saved after another one has been made.
TEST_F(Recorder, ExplainsHowToSaveEachFile) {
    for (int i = 0; i < 2; ++i) {
        Start();
        Pass(500, [&] { SeeUser(60); });
        Stop();
    }
    std::ifstream guide(m_conf.folder + "录制失败请查阅.txt");
    // Both names have to be in one text, so the second recording must leave the entry of the first
    // in place.
    const std::string text{std::istreambuf_iterator(guide), {}};
    EXPECT_THAT(text, HasSubstr("meeting_1.tmp"));
    EXPECT_THAT(text, HasSubstr("meeting_2.tmp"));
}

TEST_F(Recorder, WritesPicturesAndSoundToAFile) {
    const sim::LogCapture log;
    Start();
    uint8_t luma = 60;
    // Fifty steps of 3 raise the brightness from 60 to 210, which still fits into a byte. As it
    // keeps changing, the last picture of the file can be told from the early ones.
    Pass(3000, [&] { SeeUser(luma += 3); });
    Stop();

    EXPECT_THAT(m_conf.states, ElementsAre(LOCAL_RECORD_START, LOCAL_RECORD_STOP));
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_BY_USER));
    EXPECT_THAT(m_conf.folder, HasSubstr(" Plans 12 98765/"));
    EXPECT_TRUE(log.Contains("to 'meeting_1.tmp'"));
    // The subject of a conference is private and must stay out of the log, although it is part of
    // the folder's name.
    EXPECT_FALSE(log.Contains("Plans"));
    EXPECT_FALSE(fs::exists(m_conf.folder + "meeting_1.tmp"));
    EXPECT_TRUE(fs::exists(m_conf.folder + "录制失败请查阅.txt"));

    const Mp4File file(Recording(1));
    EXPECT_NEAR(file.duration, 3, 0.2);
    EXPECT_NEAR(file.Pitch(), 440, 5);
    // 3000 ms bring 50 pictures; the limit leaves room for some that are dropped.
    ASSERT_GT(file.pictures.size(), 30u);
    // The source is only 640 wide, so the picture has been enlarged to the size of the recording.
    EXPECT_EQ(file.pictures[0].width, 1280u);
    EXPECT_NEAR(file.pictures.back().LumaAt(640, 360), luma, 8);
    EXPECT_NEAR(file.pictures.back().time, 3, 0.2);

    const auto events = sim::UserTracks("ut_event_sdk_local_record");
    ASSERT_EQ(events.size(), 2u);
    EXPECT_THAT(events[1].args, HasSubstr("\"confId\":\"98765\""));
    // The second event has to carry the size of the finished file, so it cannot be sent before the
    // file is complete.
    EXPECT_THAT(events[1].args, testing::Not(HasSubstr("\"fileSize\":\"0\"")));
    EXPECT_EQ(sim::UserTracks("ut_event_sdk_local_record_transcode").size(), 1u);
}

TEST_F(Recorder, LeavesPausesOut) {
    Start();
    Pass(1200, [] { SeeUser(100); });
    OnLogic(&LocalRecorder::PauseLocalRecord);
    EXPECT_EQ(LocalRecorder::GetRecordStatus(), LOCAL_RECORD_STATUS_PAUSE);
    Pass(1200, [] { SeeUser(200); });
    // All three calls run in one task, with no frame between them. Each change must still be
    // reported, and the recording must go on afterwards.
    OnLogic([] {
        LocalRecorder::ResumeLocalRecord();
        LocalRecorder::PauseLocalRecord();  // at once
        LocalRecorder::ResumeLocalRecord();
    });
    Pass(1200, [] { SeeUser(100); });
    Stop();
    EXPECT_THAT(m_conf.states, ElementsAre(LOCAL_RECORD_START, LOCAL_RECORD_PAUSE, LOCAL_RECORD_RESUME,
                                           LOCAL_RECORD_PAUSE, LOCAL_RECORD_RESUME, LOCAL_RECORD_STOP));
    const Mp4File file(Recording(1));
    // Two stretches of 1.2 s count; the one in the pause does not.
    EXPECT_NEAR(file.SoundSeconds(), 2.4, 0.2);
    // Every picture is checked, because a single one of brightness 200 would mean that the pause
    // has leaked into the file.
    for (const auto& picture : file.pictures) EXPECT_LT(picture.LumaAt(640, 100), 120);
}

TEST_F(Recorder, NumbersItsFilesAndListsThemInTheHistory) {
    for (int i = 0; i < 2; ++i) {
        Start();
        Start();  // refused
        Pass(300, [] {});
        Stop();
        Stop();  // refused
    }
    EXPECT_EQ(m_conf.stops.size(), 2u);
    EXPECT_TRUE(fs::exists(Recording(1)) && fs::exists(Recording(2)));
    const fs::recursive_directory_iterator all(m_conf.folder);
    // Counts by file name through all subfolders. A count of 1 would mean that the two recordings
    // share one working folder and one has overwritten the other's sound.
    EXPECT_EQ(std::ranges::count(begin(all), end(all), "audio.pcm",
                                 [](const auto& entry) { return entry.path().filename(); }),
              2);  // although both began in the same second
    // The history is compared after the shutdown, when both files have to be in it.
    OnLogic(&LocalRecorder::UnInit);
    EXPECT_EQ(m_conf.history, "98765: " + Recording(1) + ";" + Recording(2) + ";");
    EXPECT_EQ(LocalRecorder::GetRecordStatus(), LOCAL_RECORD_STATUS_INIT);
}

TEST_F(Recorder, WritesAnAudioFileOnRequest) {
    OnLogic([] { LocalRecorder::SetEnableAudioRecordFile(1); });
    Start();
    Pass(1200, [] {});
    Stop();
    const Mp4File sound(m_conf.folder + "meeting_1.m4a");
    EXPECT_FALSE(sound.hasVideo);
    EXPECT_NEAR(sound.SoundSeconds(), 1.2, 0.2);
}

TEST_F(Recorder, KeepsTheVideoWhenNoSharerIsPicked) {
    Start();
    Pass(600, [] { SeeUser(60); });
    m_conf.isSharing = true;
    std::vector<uint8_t> white(800 * 600 * 4, 255);
    // Points to the pixels of `white`, so filling that vector later changes the page without a new
    // bitmap.
    tagOkoRecordBitmap bitmap{1, white.data(), 800, 600, 0, 200};
    const auto share = [&] {
        SeeUser(60);
        LocalRecorder::DataRecordCallback(0, &bitmap);
    };
    Pass(1200, share);
    m_conf.isSharerPicked = true;  // but no sharer was picked
    Pass(120, [] {});
    // The page is now 0 and was 255 before, while the video is 60. The last check can therefore
    // tell all three apart.
    std::ranges::fill(white, 0);
    Pass(1200, share);
    Stop();
    const Mp4File file(Recording(1));
    // The fourth picture dates from the 600 ms before sharing began.
    EXPECT_NEAR(file.pictures[3].LumaAt(640, 360), 60, 5);
    EXPECT_NEAR(file.pictures.back().LumaAt(640, 360), 60, 5);  // the video is still recorded
}

TEST_F(Recorder, ArrangesVideosAndNamesParticipantsWithoutVideo) {
    m_conf.views.normal = {{kAnna, {kAnna, "anna", 640, 360, true}},
                           {kBert, {kBert, "bert", 640, 360, true}}};
    // Pictures of brightness 150 still arrive for Bert, but his cell must show his name instead.
    m_conf.members[kBert].hasVideo = false;
    const tagRecordLayoutInfo gallery{1, 2};
    const std::vector<tagRecordWndInfo> windows{{0, kAnna, 0, 0}, {1, kBert, 0, 0}, {1, kUser, 0, 0}};
    OnLogic([&] { LocalRecorder::UpdateLocalRecordLayout(&gallery, windows); });
    Start();
    Pass(1200, [] {
        See("anna", 200);
        See("bert", 150);
        SeeUser(100);
    });
    Stop();
    const Mp4File file(Recording(1));
    ASSERT_FALSE(file.pictures.empty());
    const auto& picture = file.pictures.back();
    // Two cells of 640 and a margin of 107 on each side: 107 + 1280 + 107 = 1494. Anna's cell has
    // its centre at 107 + 320 = 427, and the second column begins at 747.
    EXPECT_EQ(picture.width, 1494u);
    EXPECT_NEAR(picture.LumaAt(107 + 320, 180), 200, 8);
    EXPECT_NEAR(picture.LumaAt(107 + 640 + 30, 40), 56, 8);  // Bert's name on grey
    EXPECT_NEAR(picture.LumaAt(107 + 320, 540), 100, 8);
    // The fourth cell has no window, so the background shows.
    EXPECT_NEAR(picture.LumaAt(107 + 960, 540), 42, 8);
    EXPECT_EQ(sim::UserTracks("ut_event_sdk_local_record_layout_info").size(), 3u);
}

TEST_F(Recorder, KeepsItsLayoutUntilTheNextRecording) {
    m_conf.views.major = {kAnna, "anna", 640, 360, true};
    const auto arrange = [](const tagRecordLayoutInfo& layout, std::vector<tagRecordWndInfo> windows) {
        OnLogic([&] { LocalRecorder::UpdateLocalRecordLayout(&layout, windows); });
    };
    arrange({1, 2}, {{0, kAnna, 0, 0}});
    Start();
    Pass(300, [] { See("anna", 100); });
    // Arrives during the recording and must not change the size of its pictures. The next
    // recording takes it up and is 1280 wide.
    arrange({}, {});
    Pass(600, [] { See("anna", 200); });
    Stop();
    // 747 is the middle of a picture 1494 wide, so this also holds only if the first layout is
    // still in use.
    EXPECT_NEAR(Mp4File(Recording(1)).pictures.back().LumaAt(747, 360), 200, 8);
    Start();
    Pass(300, [] { See("anna", 200); });
    Stop();
    EXPECT_EQ(Mp4File(Recording(2)).pictures.back().width, 1280u);
}

/// While the network is poor, pictures may come in another size than the one asked for.
TEST_F(Recorder, TakesPicturesOfAnotherSizeUnlessTheRightOneComes) {
    m_conf.views.major = {kAnna, "anna", 1280, 720, true};
    const std::vector<tagRecordWndInfo> windows{{0, kAnna, 0, 0}};
    for (const uint32_t layoutMode : {0, 1}) {
        const tagRecordLayoutInfo layout{layoutMode, 2};
        OnLogic([&] { LocalRecorder::UpdateLocalRecordLayout(&layout, windows); });
        Start();
        // The view asks for 1280 by 720, but only 640 by 360 comes. A small picture is better than
        // none.
        Pass(1200, [] { See("anna", 200); });
        Pass(1200, [] {
            See("anna", 100, 1280, 720);
            // The small picture comes after the right one in each step, so a recorder that simply
            // took the latest would show 200.
            See("anna", 200);
        });
        Stop();
        const Mp4File file(Recording(1 + static_cast<int>(layoutMode)));
        const auto lumaAt = [&](double time) {
            const auto picture = std::ranges::find_if(
                file.pictures, [=](const auto& candidate) { return candidate.time > time; });
            // Takes the first picture after the given time. If there is none the result is 0,
            // which fails both checks below.
            return picture == file.pictures.end() ? 0 : picture->LumaAt(640, 360);
        };
        EXPECT_NEAR(lumaAt(0.9), 200, 8) << layoutMode;
        // 0.9 s lies in the first stretch and 2.1 s in the second, both well away from the change
        // at 1.2 s.
        EXPECT_NEAR(lumaAt(2.1), 100, 8) << layoutMode;
    }
}

TEST_F(Recorder, ShowsASharedWindowOfOddSize) {
    m_conf.isSharing = true;
    // I420 keeps colour at half the width and height, so odd sizes leave a last column and row
    // without a partner.
    std::vector<uint8_t> white(801 * 601 * 4, 255);
    const tagOkoRecordBitmap bitmap{1, white.data(), 801, 601, 0, 200};
    Start();
    Pass(600, [&] { LocalRecorder::DataRecordCallback(0, &bitmap); });
    Stop();
    EXPECT_GT(Mp4File(Recording(1)).pictures.back().LumaAt(640, 360), 220);
}

/// A shared page is not sent again until it changes.
TEST_F(Recorder, KeepsASharedPageWhenTheLayoutChanges) {
    m_conf.views.normal = {{kAnna, {kAnna, "anna", 640, 360, true}}};
    const tagRecordLayoutInfo gallery{1, 2};
    const std::vector<tagRecordWndInfo> windows{{0, kBert, 1, 0}, {1, kAnna, 0, 0}};
    OnLogic([&] { LocalRecorder::UpdateLocalRecordLayout(&gallery, windows); });
    m_conf.isSharing = true;
    Start();
    Pass(300, [] {});
    std::vector<uint8_t> white(800 * 600 * 4, 255);
    const tagOkoRecordBitmap bitmap{1, white.data(), 800, 600, 0, 200};
    // Sent only once. What the file shows at its end must have been kept by the recorder through
    // both changes that follow.
    LocalRecorder::DataRecordCallback(0, &bitmap);
    m_conf.views.normal[kAnna].width = 320;
    Pass(300, [] {});
    const tagRecordLayoutInfo strip{1, 1};
    OnLogic([&] { LocalRecorder::UpdateLocalRecordLayout(&strip, windows); });
    Pass(600, [] {});
    Stop();
    m_conf.isSharing = false;
    Start();
    Pass(600, [] {});
    Stop();
    EXPECT_GT(Mp4File(Recording(1)).pictures.back().LumaAt(373, 360), 220);
    // The page belonged to the earlier recording and must not turn up here; only the background is
    // left.
    EXPECT_NEAR(Mp4File(Recording(2)).pictures.back().LumaAt(373, 360), 42, 5);
}

TEST_F(Recorder, ShowsAComposedPictureOfAParticipantWithoutVideo) {
    m_conf.views.serverMultiPicture = {kAnna, "mix", 640, 360, true};
    // Without the composed picture this participant would appear as a name on grey.
    m_conf.members[kAnna].hasVideo = false;
    Start();
    Pass(600, [] { See("mix", 200); });
    Stop();
    EXPECT_NEAR(Mp4File(Recording(1)).pictures.back().LumaAt(640, 360), 200, 8);
}

TEST_F(Recorder, ReportsItsStartBeforeItsEnd) {
    // All of this is one task, so the news that the file is open cannot be handled before the
    // stop. The start must be reported first all the same.
    OnLogic([] {
        LocalRecorder::StartLocalRecord();
        Hear(20);
        LocalRecorder::WaitForFiles(false);
        LocalRecorder::StopLocalRecord(RECORD_STOP_BY_USER);
    });
    Settle();
    EXPECT_THAT(m_conf.states, ElementsAre(LOCAL_RECORD_START, LOCAL_RECORD_STOP));
}

TEST_F(Recorder, DoesNotBeginWithAnEmptyFrameOfSound) {
    Start();
    int16_t nothing = 0;
    // No samples and a rate of 0. The format of the file's sound must come from the first frame
    // that has content.
    const SRTCAudioFrame empty{0, 0, 0, 2, 1, &nothing, 0};
    LocalRecorder::NMXRawDataMixedAudioFrameOutputCallback(&empty);
    Settle();
    Pass(1200, [] { SeeUser(100); });
    Stop();
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_BY_USER));
    EXPECT_NEAR(Mp4File(Recording(1)).duration, 1.2, 0.2);
}

TEST_F(Recorder, EndsWhenNoSoundComes) {
    Start();
    // No sound has come since the start, which ends the recording. Sound that breaks off later is
    // only reported as an error, as the next test shows.
    sim::Clock::Advance(std::chrono::seconds(10));
    Settle();
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_NO_AUDIO));
    EXPECT_EQ(LocalRecorder::GetRecordStatus(), LOCAL_RECORD_STATUS_END);
}

TEST_F(Recorder, ReportsThatTheSoundHasStopped) {
    Start();
    Pass(300, [] {});
    sim::Clock::Advance(std::chrono::seconds(20));
    Settle();
    EXPECT_THAT(m_conf.errors, ElementsAre(LOCAL_RECORDING_NO_AUDIO));
    EXPECT_THAT(m_conf.stops, IsEmpty());
}

TEST_F(Recorder, ReportsNoMissingSoundAfterABlockedLogicThread) {
    Start();
    Pass(300, [] {});
    OnLogic([] {
        for (uint32_t second = 0; second < 25; ++second) {
            // The sound keeps coming while the logic thread is busy, so none is missing, though 25
            // s go by before that thread can look.
            Hear(1000, second * 1000);
            sim::Clock::Advance(std::chrono::seconds(1));
        }
        // Tells the recorder how long the thread was held up: 25 rounds of one second.
        AddBlockedTime(25000);
    });
    Settle();
    EXPECT_THAT(m_conf.errors, IsEmpty());
    EXPECT_THAT(m_conf.stops, IsEmpty());
}

TEST_F(Recorder, EndsWhenItsFolderCannotBeCreated) {
    // A plain file stands where a folder is needed, so nothing can be created below it.
    std::ofstream(m_folder.Path() + "/file") << "no folder";
    OnLogic([this] { LocalRecorder::SetRecordPath(m_folder.Path() + "/file/records"); });
    Start();
    Settle();
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_FILE_ERROR));
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_local_record").back().args,
                HasSubstr("create file dir failed"));
    EXPECT_EQ(LocalRecorder::GetRecordStatus(), LOCAL_RECORD_STATUS_END);
}

TEST_F(Recorder, EndsWhenItsFileCannotBeOpened) {
    Start();
    // The folder exists when Start returns, but the media file is opened only with the first
    // sound. The test uses this gap.
    const fs::path folder = fs::directory_iterator(m_folder.Path() + "/records")->path();
    fs::remove_all(folder);
    // Puts an empty file in place of the folder, so that no path below it can be opened.
    std::ofstream{folder};
    Hear(20);
    Settle();
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_FILE_ERROR));
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_local_record").back().args, HasSubstr("avio_open "));
}

TEST_F(Recorder, EndsWhenItsLibraryCannotBeLoaded) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizers open files to look at objects";
#endif
    Start();
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    // Lowers the soft limit only. The hard limit stays, so the old value can be restored without
    // privileges, and descriptors that are open already keep working.
    const rlimit none{0, files.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    Hear(20);
    Settle();
    // Restored before the checks, since the rest of the test needs to open files again.
    setrlimit(RLIMIT_NOFILE, &files);
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_FILE_ERROR));
    EXPECT_THAT(sim::UserTracks("ut_event_sdk_local_record").back().args, HasSubstr("libqvo_record.so"));
    Start();  // works when files can be opened again
    Pass(300, [] {});
    Stop();
    // The failed recording has used up number 1.
    EXPECT_TRUE(Mp4File(Recording(2)).hasAudio);
}

TEST_F(Recorder, ReportsThatItsFolderWasMovedOrRemoved) {
    const fs::path elsewhere = m_folder.Path() + "/elsewhere";
    Start();
    Pass(300, [] {});
    // An open file follows its folder, so the sound goes on into the moved one. Only the final
    // change of name fails, because it uses the old path.
    fs::rename(m_conf.folder, elsewhere);
    Stop();
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_FILE_ERROR));
    EXPECT_TRUE(Mp4File(elsewhere / "meeting_1.tmp").hasAudio);

    Start();
    Pass(300, [] {});
    fs::remove_all(m_conf.folder);
    sim::Clock::Advance(std::chrono::minutes(1));
    Settle();
    EXPECT_EQ(m_conf.stops.size(), 2u);  // noticed before the recording ends
    OnLogic(&LocalRecorder::UnInit);
    // Neither file is where it was recorded, so neither may be listed.
    EXPECT_THAT(m_conf.history, IsEmpty());
}

TEST_F(Recorder, EndsBeforeTheDiskIsFull) {
    Start();
    Pass(300, [] {});
    m_conf.freeMegabytes = 501;
    sim::Clock::Advance(std::chrono::minutes(1));
    Settle();
    EXPECT_THAT(m_conf.stops, IsEmpty());
    // 501 megabytes are still enough and 500 are not, so the limit itself already ends the
    // recording. The space is looked at again within a minute.
    m_conf.freeMegabytes = 500;
    sim::Clock::Advance(std::chrono::minutes(1));
    Settle();
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_DISK_FULL));
    EXPECT_TRUE(Mp4File(Recording(1)).hasAudio);
}

/// The application was told that the user has ended the recording. The name of the file is the only sign that
/// its end is missing.
TEST_F(Recorder, KeepsTheTemporaryNameIfTheDiskIsFullAtTheEnd) {
    // Writing past the limit set below raises this signal, which would kill the process. When it
    // is ignored, the write fails with an error instead, as on a full disk.
    std::signal(SIGXFSZ, SIG_IGN);
    const auto fileOf = [this](int number) {
        return fs::path(Recording(number)).replace_extension(RecordFolder::kTempExtension);
    };
    for (const bool isNoticedBefore : {false, true}) {
        SCOPED_TRACE(isNoticedBefore);
        const int number = isNoticedBefore ? 2 : 1;
        Start();
        Pass(25000, [] { SeeUser(60); });  // the file grows every twenty seconds
        rlimit limit{};
        getrlimit(RLIMIT_FSIZE, &limit);
        // Leaves 1000 bytes beyond the present size, too few for the rest. The limit holds for
        // every file of the process, so it is lifted before the checks.
        const rlimit full{fs::file_size(fileOf(number)) + 1000, limit.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        OnLogic([&] {
            if (isNoticedBefore) {  // but the logic thread hears of it after the user's click
                // Forty seconds of sound force the file to grow while the logic thread is busy
                // here. The failure is then waiting in its queue when the stop is made.
                for (int i = 0; i < 4; ++i) Hear(10000);
                LocalRecorder::WaitForFiles(false);
            }
            LocalRecorder::StopLocalRecord(RECORD_STOP_BY_USER);
        });
        Settle();
        setrlimit(RLIMIT_FSIZE, &limit);
        EXPECT_FALSE(fs::exists(Recording(number)));
        // What was written in the first twenty seconds must still be playable.
        EXPECT_GT(Mp4File(fileOf(number)).SoundSeconds(), 10);
    }
    Start();
    Pass(300, [] {});
    Stop();
    EXPECT_TRUE(Mp4File(Recording(3)).hasAudio);
    EXPECT_TRUE(fs::exists(fileOf(1)));
    EXPECT_THAT(m_conf.stops, Each(LOCAL_RECORD_STOP_BY_USER));
}

/// The disk may be on a network, and not answer.
TEST_F(Recorder, DoesNotWaitForASilentDisk) {
    const sim::LogCapture log;
    Start();
    Pass(300, [] {});
    Conference::DiskIsSilent() = true;
    // Makes the regular look at the free space come due, and that call now hangs.
    sim::Clock::Advance(std::chrono::minutes(1));
    OnLogic([] {});  // would wait for ever if the logic thread waited for the disk
    LetDiskAnswer();
    Stop();
    EXPECT_TRUE(Mp4File(Recording(1)).hasAudio);

    Conference::DiskIsSilent() = true;
    // Makes the recorder look for its folder anew, so that the next start depends on the disk.
    OnLogic(&LocalRecorder::ClearConfRecordDirectory);
    Start();
    // After thirty seconds without an answer the recorder gives up.
    sim::Clock::Advance(std::chrono::seconds(30));
    Settle();
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_BY_USER, LOCAL_RECORD_STOP_FILE_ERROR));
    while (g_silentCalls == 0) OnLogic([] {});
    Conference::DiskIsSilent() = false;  // for new calls; the earlier one goes on waiting
    Start();
    Pass(300, [] {});
    // Now the call from the failed recording returns as well. Its result must be dropped and not
    // disturb the one that is running.
    LetDiskAnswer();
    while (!log.Contains("no recording needs the late answer")) OnLogic([] {});
    Stop();
    EXPECT_TRUE(Mp4File(Recording(1)).hasAudio);
}

TEST_F(Recorder, BeginsWhenASlowDiskAnswers) {
    for (const bool isPaused : {false, true}) {
        SCOPED_TRACE(isPaused);
        // The loop below waits for the first state of this round, so those of the round before
        // have to go.
        m_conf.states.clear();
        Conference::DiskIsSilent() = true;
        OnLogic(&LocalRecorder::ClearConfRecordDirectory);
        Start();
        if (isPaused) {
            OnLogic(&LocalRecorder::PauseLocalRecord);
            // Lets sound arrive in the middle of the recorder's own start. As it is paused, this
            // must not open a file.
            m_conf.hearMeanwhile = [] { Hear(60); };
        }
        // One second short of the limit at which a start is given up.
        sim::Clock::Advance(std::chrono::seconds(29));
        Settle();
        EXPECT_EQ(LocalRecorder::GetClientRecordStatus(), isPaused ? 2u : 1u);
        LetDiskAnswer();
        while (!m_conf.hasBegun) OnLogic([] {});  // the clock stands still, because a second is left
        while (CountOf(m_conf.states) == 0) Pass(60, [] { SeeUser(200); });
        if (isPaused) {
            Pass(1200, [] { SeeUser(200); });
            EXPECT_THAT(m_conf.states, ElementsAre(LOCAL_RECORD_PAUSE));  // no file has been opened
            OnLogic(&LocalRecorder::ResumeLocalRecord);
        }
        Pass(1200, [] { SeeUser(100); });
        Stop();
        // Sound from before the resumption must not count, or the paused round would be twice as
        // long.
        EXPECT_NEAR(Mp4File(Recording(isPaused ? 2 : 1)).SoundSeconds(), 1.2, 0.2);
    }
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_BY_USER, LOCAL_RECORD_STOP_BY_USER));
}

TEST_F(Recorder, LeavesNoFolderWhenTheDiskAnswersTooLate) {
    const sim::LogCapture log;
    Conference::DiskIsSilent() = true;
    Start();
    Stop();
    // The folder is created only now, when nobody wants it. The log is awaited first, and then the
    // removal of the folder, which leaves "records" empty.
    LetDiskAnswer();
    while (!log.Contains("no recording needs the late answer")) OnLogic([] {});
    while (!fs::is_empty(m_folder.Path() + "/records")) OnLogic([] {});
    EXPECT_EQ(LocalRecorder::GetRecordStatus(), LOCAL_RECORD_STATUS_END);
    Start();
    Pass(300, [] {});
    Stop();
    EXPECT_TRUE(Mp4File(Recording(1)).hasAudio);
}

/// While the disk is silent, the user may stop a recording and start the next one.
TEST_F(Recorder, IsNotEndedByAnEarlierFailure) {
    Conference::DiskIsSilent() = true;
    // One task holds it all, so whatever the first start brings back reaches the logic thread when
    // the second recording is already under way.
    OnLogic([] {
        LocalRecorder::StartLocalRecord();
        LetDiskAnswer();
        LocalRecorder::StopLocalRecord(RECORD_STOP_BY_USER);
        LocalRecorder::StartLocalRecord();
    });
    Pass(300, [] {});
    Stop();
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_BY_USER, LOCAL_RECORD_STOP_BY_USER));
    EXPECT_TRUE(Mp4File(Recording(1)).hasAudio);
}

/// When a network drive comes back, the calls from before may fail.
TEST_F(Recorder, IsNotEndedByTheFailureOfAnEarlierSearch) {
    Conference::DiskIsSilent() = true;
    // Both refusals are used up by the search of the first recording, so the second finds a disk
    // that works.
    g_refusedFolders = 2;  // with the subject and without it
    Start();
    Stop();
    Start();
    LetDiskAnswer();
    while (CountOf(m_conf.states) < 2) Pass(60, [] {});
    Stop();
    // The first recording never began, so it reports its stop without a start.
    EXPECT_THAT(m_conf.states, ElementsAre(LOCAL_RECORD_STOP, LOCAL_RECORD_START, LOCAL_RECORD_STOP));

    // A failure of its own ends a recording, once.
    Conference::DiskIsSilent() = true;
    OnLogic([this] {
        LocalRecorder::ClearConfRecordDirectory();
        LocalRecorder::SetRecordPath(m_folder.Path() + "/other");
    });
    g_refusedFolders = 2;
    Start();
    LetDiskAnswer();
    while (CountOf(m_conf.stops) < 3) Pass(60, [] {});
    // The time limit for the folder passes as well. It must not end the recording a second time.
    sim::Clock::Advance(std::chrono::seconds(30));
    Settle();
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_BY_USER, LOCAL_RECORD_STOP_BY_USER,
                                          LOCAL_RECORD_STOP_FILE_ERROR));
}

TEST_F(Recorder, BeginsANewFileAfterThreeHoursAndStaysPaused) {
    Start();
    Pass(300, [] {});
    OnLogic(&LocalRecorder::PauseLocalRecord);
    // The three hours count although the recording is paused.
    sim::Clock::Advance(std::chrono::hours(3));
    Settle();
    // A stop is reported for the full file, yet the recording goes on: its status is still that of
    // a pause, and the sound after it goes into file 2.
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_SEGMENT));
    EXPECT_EQ(LocalRecorder::GetRecordStatus(), LOCAL_RECORD_STATUS_PAUSE);
    OnLogic(&LocalRecorder::ResumeLocalRecord);
    Pass(300, [] {});
    Stop();
    EXPECT_TRUE(Mp4File(Recording(1)).hasAudio);
    EXPECT_TRUE(Mp4File(Recording(2)).hasAudio);
}

TEST_F(Recorder, EndsWhenMemoryRunsOutOrTheEncoderFails) {
    Start();
    MsgCenter::Post(LOCALRECORDER_ALLOCATE_BUFFER_FAILED);
    Settle();
    Start();
    OnLogic([] {
        // Two results arrive one after the other, but only one stop may come of them.
        sorvik::nmx::tagLocalRecordEncoderResult result{0, 5};
        LocalRecorder::HandleLocalRecordEncoderResult(&result);
        result.isOpen = 1;
        LocalRecorder::HandleLocalRecordEncoderResult(&result);
    });
    EXPECT_THAT(m_conf.stops, ElementsAre(LOCAL_RECORD_STOP_BUFFER_FULL, LOCAL_RECORD_STOP_ENCODER));
}

/// The engine may deliver packets when a pause has begun already. The pictures after the pause depend on
/// them.
TEST(RecordSession, KeepsPacketsThatTheEngineDeliversInAPause) {
    const TempFolder folder;
    RecordSession::Params params;
    params.typePolicy = std::make_shared<RecordSinglePolicy>(9);
    params.hasPictures = false;
    params.file.file = folder.Path() + "/meeting_1";
    params.file.writer.useSelfVideoEncode = true;
    const auto session = RecordSession::Start(std::move(params), [](const auto&, const RecordEvent&) {});
    session->Pause();
    uint8_t packet[] = {0, 0, 0, 1};
    session->OnEncodedVideoFrame({.data = packet, .dataLength = sizeof packet});
    // The packet is handled on another thread, so the count is read only when the session has
    // nothing left to do. Until then `packet` has to stay alive.
    session->WaitUntilIdle();
    EXPECT_EQ(session->GetWriter().GetVideoCount(), 1u);
    session->Finish(false, false);
    // The files must be closed before `folder` is destroyed at the end of the test.
    RecordSession::WaitForFiles(true);
}

TEST_F(Recorder, CanStopWhileFramesArrive) {
    std::atomic<bool> isOver{false};
    std::vector<std::thread> engine;
    // The plus signs turn the lambdas into plain function pointers. Each lambda has a type of its
    // own, and the list needs a common one.
    for (const auto& bring : {+[] { Hear(10); }, +[] { SeeUser(100); }, +[] { See("0", 100); }}) {
        // `bring` is copied, because the reference of the loop is gone when the thread runs;
        // `isOver` outlives the threads, which are joined below.
        engine.emplace_back([&isOver, bring] {
            while (!isOver) bring();
        });
    }
    for (int i = 0; i < 20; ++i) {
        Start();
        sim::Clock::Advance(std::chrono::milliseconds(60));
        // Nothing settles between the rounds, so a new start may fall into the time in which the
        // previous recording is still being finished.
        OnLogic([=] { LocalRecorder::StopLocalRecord(i % 2 ? RECORD_STOP_IO_DELAY : RECORD_STOP_BY_USER); });
    }
    isOver = true;
    for (auto& thread : engine) thread.join();
    Settle();
    // Each start has to lead to exactly one stop, whatever the frames do meanwhile.
    EXPECT_EQ(m_conf.stops.size(), 20u);
}

TEST_F(Recorder, ShowsASharedPageThatDoesNotChange) {
    const tagRecordLayoutInfo single{};
    const std::vector<tagRecordWndInfo> annas{{0, kAnna, 1, 0}};
    std::vector<uint8_t> paper(800 * 600 * 4);
    const tagOkoRecordBitmap bitmap{1, paper.data(), 800, 600, 0, 200};
    m_conf.page = &bitmap;
    int number = 0;
    for (const bool isSharerPicked : {false, true}) {
        m_conf.isSharerPicked = isSharerPicked;
        OnLogic([&] { LocalRecorder::UpdateLocalRecordLayout(&single, annas); });
        for (const bool isSharedBefore : {true, false}) {
            SCOPED_TRACE(testing::Message() << isSharerPicked << isSharedBefore);
            std::ranges::fill(paper, 255);
            // Sharing either is on from the start or begins after 300 ms. With and without a
            // choice of sharers this makes four recordings.
            m_conf.isSharing = isSharedBefore;
            Start();
            Pass(300, [] {});
            m_conf.isSharing = true;
            Pass(600, [] {});
            OnLogic(&LocalRecorder::PauseLocalRecord);
            // Changed in the pause and not sent by the test. Only a request for the page on
            // resuming can bring the black one into the file.
            std::ranges::fill(paper, 0);  // the page is turned
            OnLogic(&LocalRecorder::ResumeLocalRecord);
            Pass(600, [] {});
            Stop();
            const Mp4File file(Recording(++number));
            const auto isWhite = [](const auto& picture) { return picture.LumaAt(640, 360) > 220; };
            EXPECT_TRUE(std::ranges::any_of(file.pictures, isWhite));
            // Below 30 is darker than the background, which other tests find at about 42, so this
            // must be the black page and not an empty picture.
            EXPECT_LT(file.pictures.back().LumaAt(640, 360), 30);
        }
    }
}

}  // namespace
