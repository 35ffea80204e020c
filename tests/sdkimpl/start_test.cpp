/*
 * These tests start, use and end the conference library through its C functions and its service
 * classes, with a simulated engine, clock and log capture in place of real ones. A Library fills
 * in the parameters that a start needs, and BusyLogicThread occupies the logic thread, so that a
 * call that waits for this thread would hang instead of passing. Calls travel from the test's
 * thread to the logic thread, and RunOnLogic serves as the point at which earlier tasks are
 * finished. Settings, callbacks and the started state belong to the process. Once qvo_conf_uninit
 * has succeeded, a later test can start the library only in a new process.
 */
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <latch>
#include <memory>
#include <set>
#include <stdexcept>
#include <thread>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmx_sdk/room.h"
#include "oko_cfg.h"
#include "process/ModuleInitializer.h"
#include "qvo/capi.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo/sdk/device_callbacks.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "qvo_utils/common_util.h"
#include "qvo_utils/private_manager.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/log_capture.h"
#include "sim/world.h"
#include "sqlite_plugin.h"
#include "support/temp_folder.h"
#include "util/Copy.h"
#include "util/Settings.h"

namespace {

using namespace std::chrono_literals;

// Holds parameters with which a start succeeds. Tests change param before they call Start, and may
// call Start again with the same record.
struct Library {
    Library() {
        // At most size - 1 characters are copied. As param is zeroed before the body of the
        // constructor runs, the last byte stays 0 and ends the text.
        logs.Path().copy(param.log_path, sizeof param.log_path - 1);
        param.log_level = QVO_LOG_INFO;
    }
    int Start() { return qvo_set_init_param(&param); }

    TempFolder logs;
    tagQvoConfInitParam param{};
};

/// Keeps the logic thread busy until LetGo is called.
class BusyLogicThread {
public:
    // Returns only when the logic thread is inside the task. Whatever is posted afterwards
    // therefore queues behind it until LetGo.
    BusyLogicThread() {
        // The task holds its own reference to the latches. It may still be returning from wait
        // when this object is destroyed, and the latches must outlive that.
        PostToLogic("busy", [states = m_states] {
            states->begun.count_down();
            states->free.wait();
        });
        m_states->begun.wait();
    }
    ~BusyLogicThread() { LetGo(); }
    void LetGo() {
        // The destructor calls this again after an explicit LetGo. Counting a latch below zero is
        // undefined behaviour, so the flag lets only the first call through.
        if (!std::exchange(m_isFree, true)) m_states->free.count_down();
    }

private:
    struct States {
        std::latch begun{1};
        std::latch free{1};
    };
    std::shared_ptr<States> m_states = std::make_shared<States>();
    bool m_isFree = false;
};

// ---- Start and end ----

TEST(Start, FailsWithoutALogFolder) {
    tagQvoConfInitParam param{};
    sim::LogCapture log;
    EXPECT_EQ(qvo_set_init_param(&param), SDKERR_INVALID_ARGUMENT);
    EXPECT_TRUE(log.Contains("param error"));
    EXPECT_FALSE(log.Contains("build at version"));

    Library library;
    EXPECT_EQ(library.Start(), SDKERR_SUCCESS);  // the library can still be started properly
}

// Four starts are tried: one without a log folder, one that the engine refuses, one that succeeds
// and one repetition. Only the second and the third may log the version, which gives the count of
// 2.
TEST(Start, CanBeRepeatedUntilItSucceeds) {
    qvoconflogic::IConfService& service = *qvoconflogic::ConfServiceMgr::GetConfService();
    // Callers may keep this pointer, so failed and repeated starts must not replace the object. It
    // is compared again at the end.
    const auto* state = service.GetConfState();
    QVOSDK::tagConfInitParam param{};
    sim::LogCapture log;
    EXPECT_EQ(service.InitParam(&param), SDKERR_INVALID_ARGUMENT);

    Library library;
    const std::string tooLong(64, 'v');
    param.log_path = library.param.log_path;
    param.app_version = tooLong.c_str();
    // The engine's own error number has to come back unchanged from InitParam, so the test uses 7
    // and expects 7.
    sim::World::Get().RefuseNext("init", 7);
    EXPECT_EQ(service.InitParam(&param), 7);
    EXPECT_EQ(service.InitParam(&param), SDKERR_SUCCESS);
    EXPECT_EQ(log.Count("build at version"), 2u) << "the start after a failed one must log the version again";
    EXPECT_EQ(service.InitParam(&param), SDKERR_SUCCESS);
    EXPECT_EQ(log.Count("build at version"), 2u);
    EXPECT_EQ(service.GetConfState(), state);
    EXPECT_EQ(GetSettings().appVersion, "") << "a version that is too long must be left out";
}

TEST(Start, PassesEarlierSettingsToTheEngine) {
    // This is set before the start, so the library has to keep the value until it sets up the
    // engine.
    qvoconflogic::ConfServiceMgr::GetConfService()->SetH265Disabled(1);
    Library library;
    CopyText(library.param.device_guid, "this computer");
    CopyText(library.param.app_version, "1.2");
    CopyText(library.param.nmx_init_text, "/engine");
    library.param.nmx_init_flag = 1;
    EXPECT_EQ(library.Start(), SDKERR_SUCCESS);
    const auto engine = sim::World::Get().LastCall("initialize")->As<sorvik::nmx::SRTCInitParam>();
    EXPECT_STREQ(engine.deviceId, "this computer");
    EXPECT_STREQ(engine.appInfo, "1.2")
        << "without a text for the engine, it must get the version of the application";
    EXPECT_STREQ(engine.path, "/engine");
    EXPECT_TRUE(engine.flag);
    EXPECT_THAT(sim::World::Get().LastCall("setInitSwitchE")->args, testing::ElementsAre("1"));
    EXPECT_THAT(sim::World::Get().LastCall("setInitSwitchD")->args, testing::ElementsAre("0"));
}

/// The second start reads what the first one has stored.
TEST(Start, GivesTheComputerAnIdThatStays) {
    Library library;
    std::set<std::string> ids;
    // The first start fails with 7 and the second succeeds, but the id is read after both. A
    // failed start must already leave an id that can be used.
    for (const int failure : {7, 0}) {
        if (failure) sim::World::Get().RefuseNext("init", failure);
        EXPECT_EQ(library.Start(), failure);
        char id[128] = {};
        commonutil::CommonUtil::getInst().GetDeviceGuid(id, sizeof id);
        ids.insert(id);
    }
    // A set drops duplicates, so exactly one element that is not empty shows that both rounds gave
    // the same id.
    EXPECT_THAT(ids, testing::ElementsAre(testing::Ne("")));
}

// After the end, calls have to report failure instead of waiting for an answer. Functions that
// return a plain value give a fixed one, such as 0 for the preview state or an empty address.
TEST(Start, CallsReturnAtOnceAfterTheEnd) {
    Library library;
    ASSERT_EQ(library.Start(), SDKERR_SUCCESS);
    ASSERT_EQ(qvo_conf_uninit(), SDKERR_SUCCESS);

    tagQvoDeviceInfoNotify devices{};
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_FAILED);
    EXPECT_EQ(qvo_media_get_devices(QVO_DEVICE_MIC, &devices), SDKERR_FAILED);
    EXPECT_EQ(qvo_conf_lock_conf(1), SDKERR_FAILED);
    tagQvoConfExtendConfig config{};
    EXPECT_EQ(qvo_conf_get_conf_extend_config(&config), SDKERR_FAILED);
    EXPECT_EQ(qvo_media_get_video_preview_state(), 0u);
    EXPECT_EQ(qvo_conf_set_terminal_type("late"), SDKERR_SUCCESS);  // this call does not wait for a result
    EXPECT_EQ(qvo_set_init_param(&library.param),
              SDKERR_FAILED);  // a process can start the library only once
    EXPECT_EQ(qvo_conf_uninit(), SDKERR_FAILED);
    EXPECT_EQ(SdkPrivateCallConfManager::GetSipRegisteredIP(), "");
    EXPECT_EQ(qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetConfIsAllowRename(), 1u);
}

// A fork copies only the calling thread, so the child has no logic thread. A call that waited for
// an answer from it would never return.
TEST(Start, CallsReturnAtOnceInAForkedProcess) {
    Library library;
    ASSERT_EQ(library.Start(), SDKERR_SUCCESS);
    const pid_t child = fork();
    if (child == 0) {
        // If a call hangs, SIGALRM ends the child after ten seconds. Then waitpid returns with a
        // status other than 0, and the test fails instead of hanging.
        alarm(10);
        // With _exit the child skips the exit handlers and the rest of the test run, which belong
        // to the parent.
        _exit(qvo_conf_leave_conf() == SDKERR_FAILED && qvo_conf_uninit() == SDKERR_FAILED ? 0 : 1);
    }
    int status = -1;
    EXPECT_EQ(waitpid(child, &status, 0), child);
    EXPECT_EQ(status, 0);
    // The child's attempt to end the library must not affect the parent, where it is still
    // running.
    EXPECT_EQ(qvo_conf_uninit(), SDKERR_SUCCESS);
}

// ---- Calls ----

/// A thread that they have left behind would run into unmapped memory.
TEST(End, UnloadsNoLibrary) {
    Library library;
    library.param.rtc_engine_enabled = 1;
    ASSERT_EQ(library.Start(), SDKERR_SUCCESS);
    ASSERT_EQ(qvo_set_wakeup_model_path("/models/wakeup"), SDKERR_SUCCESS);
    ASSERT_EQ(qvo_conf_uninit(), SDKERR_SUCCESS);
    for (const char* name : {"librtc_sdk.so", "libWakeUpSDK.so"}) {
        // RTLD_NOLOAD loads nothing: dlopen gives a handle only if the library is still in the
        // process. A null result means that it was unloaded, or was never loaded by the steps
        // above.
        EXPECT_TRUE(dlopen(name, RTLD_LAZY | RTLD_NOLOAD)) << name;
    }
}

TEST(Calls, CanBeMadeInsideACallback) {
    // The callback is a plain function pointer, so the lambda cannot capture anything and needs a
    // static variable. It is reset here because a static keeps its value when the test is repeated
    // in one process.
    static int answer;
    answer = -1;
    qvo_set_uinotify_callback([](unsigned int, int, unsigned int, const void*, unsigned int) {
        tagQvoConfInitParam param{};
        answer = qvo_set_platform_type(&param);
    });
    // The answer is read as soon as RunOnLogic returns, so the callback must have run by then. If
    // it runs on the logic thread, a call that queued a task there and waited for it would block
    // itself.
    RunOnLogic("notify", [] { MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_SERVER_TYPE_NOTIFY); });
    EXPECT_EQ(answer, SDKERR_SUCCESS);
    qvo_set_uinotify_callback(nullptr);
}

TEST(Calls, KeepCopiesOfTheirTexts) {
    sim::LogCapture log;
    // The thread must be busy before the call. Otherwise the task could read the text before it is
    // overwritten, and the test would pass even if only the pointer were kept.
    BusyLogicThread busy;
    char terminal[] = "desktop-7";
    qvo_conf_set_terminal_type(terminal);
    strcpy(terminal, "freed");
    busy.LetGo();
    // The empty task is queued behind the call's task, so the log line has been written when it
    // returns.
    RunOnLogic("flush", [] {});
    EXPECT_TRUE(log.Contains("terminalType: desktop-7"));
}

/// A window's thread makes these calls for each movement of the mouse, also while the logic thread waits for
/// that window.
TEST(Calls, FromTheThreadOfAWindowDoNotWait) {
    char key[] = "key";
    const tagQvoAsParam param{1, key, sizeof key};
    // Nothing but this test frees the logic thread, so if one of these calls waited for it, the
    // test would hang here. The two getters have to answer meanwhile as well.
    BusyLogicThread busy;
    EXPECT_EQ(qvo_conf_data_input_windowmsg(1, 0x200, 0, 0, key, sizeof key), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_oko_conf_as_set_param(1, &param), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_oko_conf_anno_set_window_attr(1, 1, 1, 1), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_oko_conf_as_attatch(1, 1, 1, 0, QVO_RENDER_MODE_DEFAULT), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_oko_conf_set_data_callback(1, nullptr), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_set_audio_mix(0), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_update_share_render_frame_mode(0), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_update_annot_cursor_capture_status(0), SDKERR_SUCCESS);
    EXPECT_EQ(SdkPrivateCallConfManager::GetKeyLogZipName(), "");
    EXPECT_EQ(qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetConfHost(), 0u);
    busy.LetGo();
    RunOnLogic("flush", [] {});  // with handles that belong to no conference, the calls have no effect
}

TEST(Calls, CanComeFromManyThreads) {
    constexpr int kThreads = 8;
    constexpr int kCalls = 300;
    std::vector<std::thread> threads;
    std::atomic<int> failures = 0;
    for (int t = 0; t < kThreads; ++t) {
        threads.emplace_back([&, t] {
            for (int i = 0; i < kCalls; ++i) {
                tagQvoCameraPosition position{};
                if (qvo_media_get_using_camera_position(&position) != 0 || position != QVO_CAMERA_DESKTOP)
                    ++failures;
                qvo_set_cpu_level(t % 2 ? CPU_LEVEL_HIGH : CPU_LEVEL_MIDDLE);
                qvo_conf_update_block_time(5000 + t);
                // This is true for i = 0, 100 and 200, so each thread restarts the timer three
                // times while the others make their calls.
                if (i % 100 == 0) qvo_start_block_timer(20000 + t);
            }
        });
    }
    for (auto& thread : threads) thread.join();
    EXPECT_EQ(failures, 0);
}

TEST(Calls, RefuseMissingRecordsAtOnce) {
    const BusyLogicThread busy;  // a queued call would wait for ever
    EXPECT_EQ(qvo_set_init_param(nullptr), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(qvo_conf_join_by_confid("1", "", nullptr), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(qvo_conf_create_conf(nullptr), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(qvo_conf_hangup_attendee(0), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(qvo_conf_data_set_pen(nullptr), SDKERR_INVALID_ARGUMENT);
}

// ---- The watchdog ----

TEST(Watchdog, LogsThatTheLogicThreadIsBlocked) {
    constexpr char kBlocked[] = "task blocked, kind: 1, name: qvo_conf_main_detect";
    // Settle follows each step, so that the work set off by the new time is done before the log is
    // read.
    const auto pass = [](std::chrono::seconds time) {
        sim::Clock::Advance(time);
        sim::Settle();
    };
    // The clock is taken over before the timer starts, so that the timer runs on simulated time
    // from its beginning.
    sim::Clock::TakeOver();
    sim::LogCapture log;
    qvo_start_block_timer(1);  // the library takes ten seconds instead
    pass(9s);
    EXPECT_FALSE(log.Contains("in g_blockTs"));
    {
        const BusyLogicThread busy;
        // This reaches 10 s, when the first check falls due while the thread is busy. At 20 s the
        // next one finds the thread still blocked and logs it once.
        pass(1s);
        EXPECT_TRUE(log.Contains("in g_blockTs"));
        pass(10s);
        EXPECT_EQ(log.Count(kBlocked), 1u);
    }
    for (int i = 0; i < 3; ++i) {
        // The logic thread works off its queue before the next ten seconds pass, so these three
        // checks find it responsive and the count stays at 1.
        RunOnLogic("flush", [] {});
        pass(10s);
    }
    EXPECT_EQ(log.Count(kBlocked), 1u);
    sim::Clock::Release();
}

/// The application waits in a report for a thread that calls the library. The line in the log is the only
/// hint for the application's developer.
TEST(Watchdog, NamesTheReportInWhichTheApplicationIsBlocked) {
    struct Waiting : QVOSDK::IQvoConfDeviceNotifyCallback {
        void OnAlgoAbilityChanged(QVOSDK::tagAlgoAbility) override {
            begun.count_down();
            free.wait();
        }
        std::latch begun{1}, free{1};
    } application;
    sim::Clock::TakeOver();
    sim::LogCapture log;
    qvo_start_block_timer(10000);
    auto* const devices = qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    // Registering the callback leads to the report, which blocks. It happens on a thread of its
    // own, so that the test can go on and move the clock.
    std::thread applicationThread([&] { devices->SetConfDeviceNotifyCallback(&application); });
    // The clock may move only when the application is inside the report. Otherwise the time could
    // pass before there is anything to detect.
    application.begun.wait();
    // Forty seconds pass in four steps, but the report must be named once and not at each check.
    for (int i = 0; i < 4; ++i) {
        sim::Clock::Advance(10s);
        sim::Settle();
    }
    EXPECT_EQ(log.Count("the application does not return from OnAlgoAbilityChanged"), 1u);
    // The report has to be released before the join, which would otherwise wait for ever.
    application.free.count_down();
    applicationThread.join();
    devices->SetConfDeviceNotifyCallback(nullptr);
}

TEST(Reports, ExceptionOfTheApplicationIsLoggedWithTheReport) {
    struct Careless : QVOSDK::IQvoConfDeviceNotifyCallback {
        void OnAlgoAbilityChanged(QVOSDK::tagAlgoAbility) override {
            throw std::runtime_error("no such row");
        }
    } application;
    sim::LogCapture log;
    auto* const devices = qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    devices->SetConfDeviceNotifyCallback(&application);
    EXPECT_TRUE(log.Contains("out of OnAlgoAbilityChanged: no such row"));
    devices->SetConfDeviceNotifyCallback(nullptr);

    // An int carries no text, unlike the runtime_error above. The expected log line therefore
    // names the notification and is checked only up to the colon.
    qvo_set_uinotify_callback([](unsigned int, int, unsigned int, const void*, unsigned int) { throw 7; });
    RunOnLogic("test", [] { MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_PAIR_RESULT, 0); });
    EXPECT_TRUE(log.Contains("out of notification " + std::to_string(UIMSG_NOTIFY_CONF_PAIR_RESULT) + ": "));
    qvo_set_uinotify_callback(nullptr);
}

// ---- Paths ----

/// Another account that can change the folder could read in the logs which participants have met, or make the
/// library write into the user's files.
TEST(Paths, LogFolderThatAnotherAccountCanChangeIsRefused) {
    namespace fs = std::filesystem;
    const TempFolder temp;
    const fs::path base = temp.Path();
    // With an error code, the iterator of a missing or unreadable folder equals the end, so such a
    // folder counts as 0 files instead of throwing.
    const auto filesIn = [](const fs::path& logs) {
        std::error_code ignored;
        return std::distance(fs::directory_iterator(logs, ignored), {});
    };
    const auto start = [&](const fs::path& logs) {
        tagQvoConfInitParam param{};
        CopyText(param.log_path, logs.string());
        param.log_level = QVO_LOG_INFO;
        const auto before = filesIn(logs);
        const int result = qvo_set_init_param(&param);
        // Both ways to set the log folder must come to the same decision. A refused folder must
        // also hold as many files as before.
        EXPECT_EQ(qvo_set_log_path(logs.c_str(), QVO_LOG_INFO) == SDKERR_SUCCESS, result == SDKERR_SUCCESS);
        if (result != SDKERR_SUCCESS) {
            EXPECT_EQ(filesIn(logs), before) << logs;
        }
        return result;
    };
    const auto make = [&](const char* name, int mode) {
        fs::create_directories(base / name);
        // The mode is set in a second step because the umask reduces the mode at creation: with a
        // umask of 022, 0777 would become 0755.
        fs::permissions(base / name, fs::perms{static_cast<unsigned>(mode)});
        return base / name;
    };
    EXPECT_EQ(start(make("own", 0755)), SDKERR_SUCCESS);
    // In a folder with the sticky bit, other accounts cannot rename or replace a subfolder that
    // the user owns. The same folder is refused as the log folder itself, since others can add
    // files to it.
    EXPECT_EQ(start(make("as the common one", 01777) / "own"), SDKERR_SUCCESS);
    EXPECT_EQ(start(make("for all", 0777)), SDKERR_FAILED);
    EXPECT_EQ(start(make("for all to add to", 01777)), SDKERR_FAILED);
    EXPECT_EQ(start(make("to be replaced", 0777) / "own"), SDKERR_FAILED);
    EXPECT_EQ(start(make("of a team", 0775) / "own"), SDKERR_SUCCESS)
        << "a folder like /var/log must be accepted";
    fs::create_directory_symlink(base / "own", base / "link");
    EXPECT_EQ(start(base / "link"), SDKERR_SUCCESS);

    constexpr uid_t kOther = 12345;
    const fs::path others = make("of another", 0755);
    if (chown(others.c_str(), kOther, kOther) != 0) GTEST_SKIP() << "only root can act as another account";
    EXPECT_EQ(start(others), SDKERR_FAILED);
    EXPECT_EQ(start(others / "below"), SDKERR_FAILED);
    // The value is copied into a string at once, because setenv may invalidate the pointer that
    // getenv returned.
    const std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", others.c_str(), 1);
    EXPECT_EQ(start(others), SDKERR_SUCCESS)
        << "root must accept the folder of the account that owns its home";
    setenv("HOME", home.c_str(), 1);
    // lchown changes the link itself and not its target. The target still belongs to the user and
    // was accepted through this link before, so only the link's owner can cause the refusal.
    EXPECT_EQ(lchown((base / "link").c_str(), kOther, kOther), 0);
    EXPECT_EQ(start(base / "link"), SDKERR_FAILED) << "a link that another account owns must be refused";
}

/// Existing users have their settings in the home folder, which all applications used before.
TEST(Paths, SettingsAreKeptInTheApplicationsFolder) {
    namespace fs = std::filesystem;
    auto& store = commonutil::CommonUtilPrivateManager::getInst();
    const auto stored = [&](const char* key) {
        std::string value;
        return store.queryConfigInfoByKey(key, value) ? value : "";
    };
    store.addConfigInfo("volume", "70");
    // This is encrypted before the settings move. Decrypting it after the start shows that the key
    // moved along with them.
    const std::string secret = store.EncryptThenBase64Encode("a password");
    OkoHistoryConf conf{};
    CopyText(conf.confId, "7");
    oko_sqlite_add_historyconf(conf);
    // The path has to be read before the start, which switches the library to the new folder.
    const fs::path home = commonutil::CommonUtil::getInst().GetUserDataPath();

    const TempFolder temp;
    const fs::path configFolder = fs::path(temp.Path()) / "client" / "settings";
    const fs::path folder = configFolder / "qvo_conf";
    fs::create_directories(configFolder);
    // The temporary stream is closed at the end of the statement, so the file is complete before
    // the start. Its text has 21 characters, and the size checked later shows that the library
    // left it alone.
    std::ofstream(configFolder / "config.db") << "the application's own";
    Library library;
    CopyText(library.param.config_file_path, configFolder.string() + '/');
    EXPECT_EQ(library.Start(), SDKERR_SUCCESS);
    store.addConfigInfo("camera", "2");
    for (const char* name : {"config.db", "history.db", "secret.key"}) {
        EXPECT_TRUE(fs::exists(folder / name)) << name;
        EXPECT_TRUE(fs::exists(home / name)) << name << ": must stay for other applications";
        EXPECT_EQ(fs::status(folder / name).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    }
    EXPECT_EQ(stored("volume"), "70");
    char password[192];
    EXPECT_TRUE(store.Base64DecodeThenDecrypt(secret, password, sizeof password));
    EXPECT_STREQ(password, "a password");

    EXPECT_EQ(fs::file_size(configFolder / "config.db"), 21u);
    // The two folders now differ: 80 in the new one and 70 in the home folder, which never got the
    // camera either. The next start must not copy the old 70 over the 80.
    store.addConfigInfo("volume", "80");
    commonutil::CommonUtil::getInst().SetUserDataPath(home);
    EXPECT_EQ(stored("volume"), "70");
    EXPECT_EQ(stored("camera"), "");
    EXPECT_EQ(library.Start(), SDKERR_SUCCESS);
    EXPECT_EQ(stored("volume"), "80") << "settings that are in the folder already must stay";

    const fs::path forAll = fs::path(temp.Path()) / "for all";
    fs::create_directory(forAll);
    fs::permissions(forAll, fs::perms::all);
    CopyText(library.param.config_file_path, forAll.string());
    // The start succeeds although the folder is open to other accounts. An empty subfolder is made
    // there, but no settings are copied into it.
    EXPECT_EQ(library.Start(), SDKERR_SUCCESS);
    EXPECT_EQ(stored("camera"), "2") << "the settings must stay in the earlier folder";
    EXPECT_TRUE(fs::is_empty(forAll / "qvo_conf"));
}

/// If only some of the files moved, an old setting would come back, or a password could not be read any more.
TEST(Paths, SettingsMoveTogetherOrNotAtAll) {
    namespace fs = std::filesystem;
    auto& store = commonutil::CommonUtilPrivateManager::getInst();
    const auto volume = [&] {
        std::string value;
        return store.queryConfigInfoByKey("volume", value) ? value : "";
    };
    const TempFolder temp;
    const fs::path home = fs::path(temp.Path()) / "home";
    const fs::path folder = fs::path(temp.Path()) / "qvo_conf";
    commonutil::CommonUtil::getInst().SetUserDataPath(home);
    store.addConfigInfo("volume", "70");
    fs::create_directory(home / "history.db");  // cannot be copied

    Library library;
    CopyText(library.param.config_file_path, std::string(temp.Path()));
    EXPECT_EQ(library.Start(), SDKERR_SUCCESS);
    // The failure of one file must leave none of the others behind. The start itself still
    // succeeds, and the settings stay in use where they were.
    EXPECT_TRUE(fs::is_empty(folder));
    EXPECT_EQ(volume(), "70");
    // This goes to the home folder, as nothing has moved yet. After the obstacle is removed, the
    // next start has to bring along this 80 and not the earlier 70.
    store.addConfigInfo("volume", "80");

    fs::remove(home / "history.db");
    EXPECT_EQ(library.Start(), SDKERR_SUCCESS);
    EXPECT_EQ(volume(), "80");
    EXPECT_TRUE(fs::exists(folder / "config.db"));

    CopyText(library.param.config_file_path, "/proc");  // no folder can be made there
    EXPECT_EQ(library.Start(), SDKERR_SUCCESS);
    EXPECT_EQ(volume(), "80");
}

TEST(Paths, LogsCanMoveToAnotherFolder) {
    Library library;
    library.param.rtc_engine_enabled = 1;
    EXPECT_EQ(library.Start(), SDKERR_SUCCESS);
    // The start configures the logs too. Its calls are dropped here, so that the two counted below
    // come from the change of folder.
    sim::World::Get().ClearCalls();
    const TempFolder logs;
    EXPECT_EQ(qvo_set_log_path(std::string(logs.Path()).c_str(), QVO_LOG_INFO), SDKERR_SUCCESS);
    EXPECT_TRUE(std::filesystem::exists(std::filesystem::path(logs.Path()) / "native_sdk.log"));
    EXPECT_THAT(sim::World::Get().Calls("setLogParam"), testing::SizeIs(2))
        << "each engine must get the new folder";
}

TEST(Paths, UnusablePathsAreRefused) {
    // The limit lies between these two lines: 255 characters are accepted and 256 are refused.
    EXPECT_EQ(qvo_set_segproc_path(std::string(255, 'p').c_str()), 0);
    EXPECT_NE(qvo_set_segproc_path(std::string(256, 'p').c_str()), 0);
    EXPECT_EQ(qvo_set_segcoord_path(nullptr), SDKERR_FAILED);
    EXPECT_EQ(qvo_set_log_path("", QVO_LOG_INFO), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(qvo_set_log_path(std::string(600, 'p').c_str(), QVO_LOG_INFO), SDKERR_FAILED);
    EXPECT_EQ(qvo_set_log_path("/proc/no/such/folder", QVO_LOG_INFO), SDKERR_FAILED);

    EXPECT_EQ(qvo_set_srmodules_path(nullptr), -1);

    // The engine's -2 becomes an error code of the library. The failed attempt must not count as
    // loaded, so the same path works next, and a slash at its end does not make it a different
    // model.
    sim::World::Get().RefuseNext("initWakeUp", -2);
    EXPECT_EQ(qvo_set_wakeup_model_path("/models/wakeup"), SDKERR_MEDIA_NOT_READY);
    EXPECT_EQ(qvo_set_wakeup_model_path("/models/wakeup"), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_set_wakeup_model_path("/models/wakeup/"), SDKERR_FAILED);  // this model is loaded already
}

// ---- What the process remembers ----

TEST(ModuleInitializer, UsersChoiceAboutLogsOverridesDefaults) {
    ModuleInitializer& module = ModuleInitializer::GetInstance();
    RunOnLogic("test", [&] {
        module.SetUploadKeyLog(1, 0);
        EXPECT_TRUE(GetSettings().isKeyLogUploaded);
        module.SetUploadAudioFrequency(1, 0);
        // The second argument marks the user's own choice. It switches off both the key log and
        // the audio frequency, and the two later calls without the mark must not switch them on
        // again.
        module.SetUploadKeyLog(0, 1);
        EXPECT_FALSE(GetSettings().isKeyLogUploaded);
        EXPECT_EQ(GetSettings().uploadAudioFrequency, 0u);
        module.SetUploadKeyLog(1, 0);
        module.SetUploadAudioFrequency(1, 0);
        EXPECT_FALSE(GetSettings().isKeyLogUploaded);
        EXPECT_EQ(GetSettings().uploadAudioFrequency, 0u);
    });
}

TEST(ModuleInitializer, EmptyNameKeepsTheOldOne) {
    constexpr uint32_t kName = 40, kAliasCN = 34;
    const auto set = [](const char* name, const char* alias) {
        tagQvoNameInfo info{};
        strcpy(info.confName, name);
        strcpy(info.aliasCN, alias);
        RunOnLogic("test", [&] { ModuleInitializer::GetInstance().SetSelfConfName(&info); });
    };
    const auto kept = [](uint32_t id) {
        char text[256] = {};
        OkoGetGlobalCfg(id, text, sizeof text);
        return std::string(text);
    };
    set("Olivia", "first");
    set("", "second");
    // The record is taken field by field: the second call has an empty name, which leaves "Olivia"
    // in place, while its alias replaces "first".
    EXPECT_EQ(kept(kName), "Olivia");
    EXPECT_EQ(kept(kAliasCN), "second");
}

}  // namespace
