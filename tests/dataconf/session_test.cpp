/*
 * Takes a data conference through joining, breaks and leaving on a simulated library, and checks
 * the library calls, the reports to the application and the state of the front. The tests start
 * inside a running conference. Faults such as a lost answer or an unreachable server are set up
 * first, then the join or event that meets them is raised, and waits give the retries time to run.
 * Since the library's calls add up until they are cleared, counts depend on where the last
 * clearing happened.
 */
#include "dataconf/ShareFollower.h"
#include "dataconf/in_data_conf.h"
#include "oko_conf_sdk/conf.h"
#include "oko_conf_sdk/sharing.h"
#include "sim/log_capture.h"
#include "sipreg/LoginInfo.h"
#include "util/Config.h"

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// The reports are compared as text: the result code, a message, then the details. The message of a
// successful start is empty, which leaves two spaces in a row.
constexpr char kStarted[] = "OnStartDataShareNotify 0  {}";
constexpr char kStopped[] = "OnDataShareStopNotify {}";

struct DataConfSession : InDataConf {
    // Takes what was heard since the last call and keeps only reports about shares and
    // reconnecting. The prefix "OnDataShar" is cut short so that it fits both
    // OnDataShareStopNotify and OnDataSharingNotify. A call whose result is dropped clears old
    // reports before the next step.
    std::vector<std::string> Shares() {
        std::vector<std::string> heard = Heard();
        std::erase_if(heard, [](const std::string& text) {
            return !text.starts_with("OnStartDataShare") && !text.starts_with("OnDataShar") &&
                   !text.starts_with("OnShareReconnect");
        });
        return heard;
    }
    bool IsIn() {
        return OnLogic([&] { return front.IsInDataConf(); });
    }
    // Without a recorded oko_conf_new this gives a default value, so a join that never got that
    // far fails the comparison instead of reading an empty optional.
    static DataConfNewInfo LastConference() {
        const auto call = Library().LastCall("oko_conf_new");
        return call ? call->As<DataConfNewInfo>() : DataConfNewInfo{};
    }
    /// Joins again. The data conference's library is initialised already.
    void Join(const DataConfInfo& info) {
        // Cleared first, so that later counts cover this join alone. The second of waiting is
        // needed because a new conference begins only one second after the old one was shut down.
        Library().ClearCalls();
        Do([&] { front.JoinConf(info); });
        Wait(1s);
    }
};

DataConfInfo Info() {
    DataConfInfo info;
    info.confId = "123";
    info.userid = "1";
    // Both fields name the same single server. A test that needs an alternative has to change one
    // of them.
    info.sbcAddress = info.sbcAddressList = "192.0.2.42:443";
    info.confServerType = QVOSDK::CONF_SERVER_NMX;
    return info;
}

// ---- Joining ----

TEST_F(DataConfSession, WaitsASecondBetweenTwoConferences) {
    // The old conference is shut down at once, the new one begins after exactly 1000 ms: nothing
    // at 999 ms, one call a millisecond later.
    Library().ClearCalls();
    OnLogic([&] { front.JoinConf(Info()); });
    EXPECT_EQ(Count("oko_conf_uninit"), 1u);
    Wait(999ms);
    EXPECT_EQ(Count("oko_conf_new"), 0u);
    Wait(1ms);
    EXPECT_EQ(Count("oko_conf_new"), 1u);
    EXPECT_TRUE(IsIn());
}

TEST_F(DataConfSession, UsesAServerThatAnswersInTheRightNetwork) {
    const struct {
        const char* addresses;
        uint32_t netConnectType;
        const char* unreachable;
        const char* chosen;
        size_t pings;
    } cases[] = {
        {"192.0.2.42:443", 0, "", "192.0.2.42", 0},
        {"8.8.8.8:443;10.0.0.1:443", 1, "", "10.0.0.1", 0},
        {"8.8.8.8:443;10.0.0.1:443", 2, "", "8.8.8.8", 0},
        {"10.0.0.1;10.0.0.2", 2, "10.0.0.1", "10.0.0.2", 1},
        {"[2001:db8::1]:443", 0, "", "2001:db8::1", 0},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.addresses);
        Library().SetReachable(row.unreachable, false);
        DataConfInfo info = Info();
        info.sbcAddress = row.addresses;
        info.netConnectType = row.netConnectType;
        info.cascadeIdHigh = 1;
        Join(info);
        EXPECT_STREQ(LastConference().bestAddr, row.chosen);
        EXPECT_EQ(Count("oko_conf_ping_request"), row.pings);
        EXPECT_TRUE(IsIn());
    }
}

TEST_F(DataConfSession, TriesAnotherServerWhenTheFirstIsUnreachable) {
    DataConfInfo info = Info();
    info.sbcAddressList = "192.0.2.43";
    Library().SetReachable("192.0.2.42", false);
    Join(info);
    // The first second goes to the server in sbcAddress, which does not answer. The next attempt
    // follows a second later and uses the one from the list.
    EXPECT_FALSE(IsIn());
    Wait(1s);
    EXPECT_STREQ(LastConference().bestAddr, "192.0.2.43");
    EXPECT_TRUE(IsIn());
}

TEST_F(DataConfSession, RepeatsAFailedJoinThatNamesNoConference) {
    constexpr uint32_t kServerUnreachable = 131;
    Library().LoseNext("oko_conf_join");
    Join(Info());
    EXPECT_FALSE(IsIn());
    // The fourth argument is 0, so the message names no conference and has to count for the
    // current one. A number of a different conference makes such a message void, as
    // IgnoresMessagesOfAnEarlierDataConf shows.
    MsgCenter::OnDataConfNotify(CONF_MSG_ON_CONFERENCE_JOIN, kServerUnreachable, 0, 0, nullptr);
    Wait(2s);
    EXPECT_TRUE(IsIn());
}

TEST_F(DataConfSession, TriesEachServerOnceButASingleOneThreeTimes) {
    for (const char* server : {"10.0.0.1", "10.0.0.2", "10.0.0.3", "10.0.0.4"}) {
        Library().SetReachable(server, false);
    }
    for (const auto& [servers, tries] :
         {std::pair("10.0.0.1", 3u), std::pair("10.0.0.1;10.0.0.2;10.0.0.3;10.0.0.4", 4u)}) {
        DataConfInfo info = Info();
        info.sbcAddress = "10.0.0.1";
        info.sbcAddressList = servers;
        Join(info);
        Wait(1min);
        EXPECT_EQ(Count("oko_conf_join"), tries) << servers;
        // Once the servers are used up, a share is refused at once. This differs from a break that
        // is still being repaired, where the request is accepted and kept.
        EXPECT_EQ(OnLogic([&] { return front.StartMultiScreenShare(0, 0, 0, 0); }), SDKERR_NOT_IN_DATA_CONF);
    }
    Join(Info());
    EXPECT_TRUE(IsIn());
}

TEST_F(DataConfSession, TellsEachDataConfTheMediaEnginesRoom) {
    Library().ClearCalls();
    OnLogic([&] {
        front.JoinConf(Info());
        // The session arrives during the one-second pause, before the new conference exists, so it
        // must be kept until then. The leave event forces a second conference, which has to get it
        // too: the calls are not cleared, hence 1 and then 2.
        front.SetConfInitSession({.cid = 1, .sid = 2, .userNo = 3});
    });
    for (const size_t conferences : {1, 2}) {
        Wait(1s);
        EXPECT_EQ(Count("oko_conf_init_session"), conferences);
        sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
    }
}

TEST_F(DataConfSession, StartsTheLibraryAgainAfterARefusal) {
    DataConfInfo info = Info();
    info.sbcAddressList = "10.0.0.1:443";  // this server does not help here
    for (const char* step : {"oko_conf_init", "oko_conf_new"}) {
        Library().RefuseNext(step, 5);
        Join(info);
        EXPECT_FALSE(IsIn());
        Wait(1s);
        EXPECT_TRUE(IsIn()) << step;
        EXPECT_STREQ(LastConference().bestAddr, "192.0.2.42");
    }
    // More refusals are queued than are used up, so the count of 3 comes from the limit on starts
    // and not from a start that finally worked.
    for (int i = 0; i < 9; ++i) Library().RefuseNext("oko_conf_init", 5);
    Join(info);
    Wait(9s);
    EXPECT_EQ(Count("oko_conf_init"), 3u);  // the conference tries again later
}

TEST_F(DataConfSession, StartsTheLibraryAgainAlsoAfterUnreachableServers) {
    DataConfInfo info = Info();
    info.sbcAddress = "10.0.0.1";
    info.sbcAddressList = "10.0.0.1;10.0.0.2;192.0.2.42";
    for (const char* server : {"10.0.0.1", "10.0.0.2"}) Library().SetReachable(server, false);
    // A result of 0 lets that start pass. Refused and working starts alternate: each working one
    // meets an unreachable server, until the sixth start reaches 192.0.2.42. There are three
    // refusals in all, but never two in a row, so they must not add up to the limit of three.
    for (const int result : {5, 0, 5, 0, 5}) Library().RefuseNext("oko_conf_init", result);
    Join(info);
    Wait(7s);
    EXPECT_TRUE(IsIn());
}

TEST_F(DataConfSession, SearchesForAServerUntilTheUserLeaves) {
    DataConfInfo info = Info();
    info.sbcAddress = "10.0.0.1;10.0.0.2";
    info.cascadeIdHigh = 1;
    Library().SetReachable("10.0.0.1", false);
    Library().SetReachable("10.0.0.2", false);
    Join(info);
    Wait(22s);
    // One request covers both addresses, so three requests mean three rounds of searching. Leaving
    // must also cancel the round that is already planned, which the following minute checks.
    EXPECT_EQ(Count("oko_conf_ping_request"), 3u);
    Do([&] { front.LeaveDataConf(); });
    Wait(1min);
    EXPECT_EQ(Count("oko_conf_ping_request"), 3u);
}

TEST_F(DataConfSession, RepeatsASearchWithoutAnAnswer) {
    DataConfInfo info = Info();
    info.sbcAddress = "10.0.0.1;10.0.0.2";
    info.cascadeIdHigh = 1;
    // The servers are reachable here and only the answer is lost, so nothing but a time limit can
    // start the search again.
    Library().LoseNext("oko_conf_ping_request");
    Join(info);
    EXPECT_FALSE(IsIn());
    Wait(12s);
    EXPECT_TRUE(IsIn());
}

TEST_F(DataConfSession, DescribesTheConferenceAsTheServerExpects) {
    DataConfInfo info = Info();
    // This id does not fit a signed 32-bit number. With 65536 added it becomes 3000065536, which
    // still fits an unsigned one.
    info.userid = "3000000000";
    info.confText3 = std::string(40, 'x');
    info.selfBindNumber = "+991<01>";
    info.userInfoXml = "<UserInfo><UserType>2</UserType></UserInfo>";
    OnLogic([&] { front.SetMediaTransMode(0xFF3, 0); });
    // Only port 1130 keeps the mode that was set. The other ports, including text that is no
    // number, clear the bits 0xE0, which turns 0xFF3 into 0xF13.
    const std::pair<const char*, uint32_t> ports[] = {
        {"1130", 0xFF3}, {"1128", 0xF13}, {"0", 0xF13}, {"none", 0xF13}, {"", 0xF13}};
    for (const auto& [port, mode] : ports) {
        info.server_udp_port = port;
        Join(info);
        EXPECT_EQ(LastConference().mediaTransMode, mode) << port;
    }
    EXPECT_EQ(LastConference().confId, 123u);
    EXPECT_EQ(LastConference().userId, 65536u + 3000000000u);
    EXPECT_EQ(LastConference().confText3, std::string(31, 'x'));
    // The bind number goes in front of the existing elements with its angle brackets escaped. The
    // length includes the terminating zero, as sizeof of a literal does.
    EXPECT_EQ(LastConference().userInfoLength,
              sizeof "<UserInfo><BindNum>+991&lt;01&gt;</BindNum><UserType>2</UserType></UserInfo>");
}

TEST_F(DataConfSession, PassesTheSettingsOfTheConferenceOn) {
    DataConfInfo info = Info();
    info.shareProgrameType = 3;
    info.dataConfParam3 = 4;
    info.dataConfParam4 = 5;
    OnLogic([&] {
        front.SetRemoteControlCapacity(1);
        OkoSetGlobalInt32Cfg(CFG_CONF_RUNNING_MODE, 2);
        GetLoginInfo().enableReportShareContent = 1;
    });
    Join(info);
    EXPECT_EQ(LastConference().capability, 0x4000000u);
    EXPECT_EQ(LastConference().isNmxConf, 1u);
    EXPECT_EQ(LastConference().dataConfParam3, 4u);
    std::map<std::string, int> settings;
    // The parameter's id is recorded as text and its value as raw bytes. Reading the first byte is
    // enough for the small values used here, and a repeated id keeps its last value.
    for (const sim::Call& call : Library().Calls("oko_conf_as_setparam")) {
        settings[call.args[1]] = call.args[2][0];
    }
    // The first three values come from the settings made above. The last two are expected in this
    // conference although the test does not ask for them.
    const std::pair<uint32_t, int> expected[] = {{AS_PARAM_SHARE_PROGRAM_TYPE, 3},
                                                 {AS_PARAM_CONF_RUNNING_MODE, 2},
                                                 {AS_PARAM_REPORT_SHARE_CONTENT, 1},
                                                 {AS_PARAM_FILTER_KEYFRAME_REQ, 1},
                                                 {AS_PARAM_DYNAMIC_ANNO_BG, 1}};
    for (const auto& [id, value] : expected) EXPECT_EQ(settings[std::to_string(id)], value) << id;
}

// ---- Breaks ----

/// A server that could not be reached in one break may be the only one left in the next.
TEST_F(DataConfSession, SearchesAllServersAgainAfterEachBreak) {
    using Servers = std::vector<std::string>;
    const std::pair<std::string, std::vector<Servers>> cases[] = {
        {"10.0.0.1;10.0.0.2;10.0.0.3", {{"10.0.0.1"}, {"10.0.0.2"}, {"10.0.0.3", "10.0.0.2"}}},
        {"10.0.0.1", {{"10.0.0.1"}, {"10.0.0.1"}, {"10.0.0.1"}}},
    };
    for (const auto& [servers, breaks] : cases) {
        DataConfInfo info = Info();
        info.sbcAddress = "10.0.0.1";
        info.sbcAddressList = servers;
        Join(info);
        for (const Servers& away : breaks) {
            for (const std::string& server : away) Library().SetReachable(server, false);
            sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
            Wait(1s);
            // True only for the case with one server, where the whole list equals that name. It
            // must come back during the break, because there is nothing else to join.
            if (away.front() == servers) Library().SetReachable(servers, true);
            Wait(2s);
            EXPECT_TRUE(IsIn()) << servers << " without " << away.front();
            for (const std::string& server : away) Library().SetReachable(server, true);
        }
    }
}

TEST_F(DataConfSession, BeginsAShareRequestedDuringABreak) {
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
    sim::Settle();
    EXPECT_FALSE(IsIn());
    EXPECT_EQ(OnLogic([&] { return front.StartMultiScreenShare(0, 0, 0, 0); }), SDKERR_SUCCESS);
    Wait(1s);
    EXPECT_THAT(Shares(), ElementsAre(kStarted));
}

// A break without a share is not reported. With a share, the first break gives 0 and then 1.
// Another break 10 seconds later gives only the 1, so the report of the loss is not repeated that
// soon.
TEST_F(DataConfSession, ReportsBreaksOnlyWhileTheUserShares) {
    Library().BreakMedia();
    Library().HealMedia();
    EXPECT_THAT(Shares(), IsEmpty());
    Wait(16s);
    ShareScreen();
    Library().BreakMedia();
    Library().HealMedia();
    EXPECT_THAT(Shares(), ElementsAre("OnShareReconnectResult 0", "OnShareReconnectResult 1"));
    Wait(10s);
    Library().BreakMedia();
    Library().HealMedia();
    EXPECT_THAT(Shares(), ElementsAre("OnShareReconnectResult 1"));
}

TEST_F(DataConfSession, RestoresTheShareAfterARemoval) {
    const QvoWindowHandle window = sim::OpenWindow("Report");
    OnLogic([&] { front.StartMultiScreenShare(window, 0, 0, 0); });
    Shares();
    for (const uint32_t event : {CONF_MSG_ON_CONFERENCE_LEAVE, CONF_MSG_DECRYPE_FAILED_COUNT}) {
        sim::RaiseDataConfEvent(event, 5);
        EXPECT_THAT(Shares(), ElementsAre(kStopped));
        EXPECT_FALSE(IsIn());
        Wait(1s);
        EXPECT_THAT(Shares(), ElementsAre(kStarted));
    }
    // The share can be restored only while its window exists. With the window gone, the conference
    // must still come back, just without the share.
    sim::CloseWindow(window);
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
    Wait(1s);
    EXPECT_TRUE(IsIn());
    EXPECT_FALSE(OnLogic([&] { return front.IsSendSharing(); }));
}

// Both servers stay away for the given time, then one returns and gets 15 seconds to be found.
// After 15 seconds away the share resumes; after 45 the conference resumes alone. Stopping the
// share at the end gives both rounds the same start.
TEST_F(DataConfSession, DoesNotRestoreTheShareAfterALongBreak) {
    DataConfInfo info = Info();
    info.sbcAddress = "10.0.0.1;10.0.0.2";
    info.cascadeIdHigh = 1;
    Join(info);
    for (const sim::milliseconds time : {15s, 45s}) {
        ShareScreen();
        Library().SetReachable("10.0.0.1", false);
        Library().SetReachable("10.0.0.2", false);
        sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
        Wait(time);
        Library().SetReachable("10.0.0.1", true);
        Wait(15s);
        EXPECT_TRUE(IsIn());
        EXPECT_EQ(OnLogic([&] { return front.IsSendSharing(); }), time == 15s);
        OnLogic([&] { front.StopShare(); });
    }
}

TEST_F(DataConfSession, KeepsSettingsAndCurrentMembersAfterABreak) {
    auto anna = world->Join("Anna");
    OnLogic([&] {
        front.EnableHookFrames(true);
        front.SetSharePreview(7);
        front.SetEnableAnnonatorDynamicBackground(true);
        front.UpdateDisplayInfo({.id = 1, .name = {}, .rotation = 90, .width = 1080, .height = 1920});
    });
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
    sim::Settle();
    // Cleared after the break has begun and before the new conference exists, so the calls found
    // below belong to the new one. Anna leaves in between, and a member list carried over from
    // before the break would still count her.
    Library().ClearCalls();
    anna.Leave();
    Wait(1s);
    EXPECT_EQ(LastConference().boolAnnotatorDynamicBackground, 1u);
    EXPECT_EQ(OnLogic([&] { return front.GetMemberCount(); }), 1u);
    ASSERT_EQ(Count("oko_conf_update_display_info"), 1u);
    EXPECT_EQ(Library().LastCall("oko_conf_update_display_info")->As<tagOkoDisplayInfo>().rotation, 90);
    EXPECT_EQ(Library().LastCall("oko_conf_as_set_capture_trace")->args[1], "1");
    const auto preview = Library().LastCall("oko_conf_set_surfaceview_handle");
    ASSERT_TRUE(preview);
    // The first argument must be the handle that was just joined. A preview set on the old handle
    // would be lost with the old conference.
    EXPECT_THAT(preview->args, ElementsAre(Library().LastCall("oko_conf_join")->args[0], "7"));
}

TEST_F(DataConfSession, KeepsTheNewLogFolderAfterABreak) {
    // The library is running already and gets its log folder in oko_conf_init, so the break is
    // needed to make it start again and show the new folder.
    OnLogic([&] { front.SetLogPath("/logs/dataconf", 3); });
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
    Wait(1s);
    const auto start = Library().LastCall("oko_conf_init")->As<tagOkoConfInitInfo>();
    EXPECT_STREQ(start.logPath, "/logs/dataconf");
    EXPECT_EQ(start.logLevel[0], 3);
}

TEST_F(DataConfSession, KeepsWindowsHiddenWhenAShareIsRestored) {
    const std::vector<QvoWindowHandle> windows{0x1001, 0x1002};
    EXPECT_EQ(OnLogic([&] { return front.SetSkipPrivacyWindowInfo(windows); }), SDKERR_SUCCESS);
    ShareScreen();
    Library().ClearCalls();
    sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
    Wait(1s);
    const auto calls = Library().Calls();
    const auto hidden = std::ranges::find(calls, "oko_conf_set_skip_privacy_window", &sim::Call::operation);
    const auto started = std::ranges::find(calls, "oko_conf_as_start", &sim::Call::operation);
    // Windows must be hidden before sharing starts, or they could be seen for a moment. The
    // comparison also fails if the hiding call is absent, as its iterator would then be the end.
    ASSERT_LT(hidden, started);
    ASSERT_NE(started, calls.end());
    EXPECT_EQ(hidden->As<QvoWindowHandle>(1), windows[1]);
}

TEST_F(DataConfSession, StartsTheLibraryAgainAtMostThreeTimesInARow) {
    for (int attempt = 1; attempt <= 4; ++attempt) {
        Library().ClearCalls();
        sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_JOIN_RESULT, 7);
        Wait(1s);
        // The calls are cleared in each round, so this counts the starts of one attempt. The first
        // three failures start the library again; the fourth is repaired without that, and the
        // user is still back within the second.
        EXPECT_EQ(Count("oko_conf_init"), attempt <= 3 ? 1u : 0u) << attempt;
        EXPECT_TRUE(IsIn());
    }
}

TEST_F(DataConfSession, RepeatsAnUnansweredJoin) {
    for (const bool isLossTold : {true, false}) {
        Library().LoseNext("oko_conf_join");
        Join(Info());
        if (isLossTold) sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_JOIN_RESULT, 7);
        // A loss that is told is repaired within a second. Without any message only a time limit
        // helps, so the wait is longer than 30 seconds.
        Wait(isLossTold ? 1s : 31s);
        EXPECT_TRUE(IsIn());
    }
}

TEST_F(DataConfSession, RepeatsAJoinThatWasRefusedAtOnce) {
    constexpr uint32_t kServerUnreachable = 131;
    // The reason may follow the refusal or not come at all. The join has to be repeated in both
    // cases.
    for (const bool isReasonTold : {true, false}) {
        Library().RefuseNext("oko_conf_join", 5);
        Join(Info());
        EXPECT_FALSE(IsIn());
        if (isReasonTold) {
            MsgCenter::OnDataConfNotify(CONF_MSG_ON_CONFERENCE_JOIN, kServerUnreachable, 0, 0, nullptr);
        }
        Wait(3s);
        EXPECT_TRUE(IsIn());
    }
}

// ---- Leaving ----

TEST_F(DataConfSession, IgnoresMessagesOfAnEarlierDataConf) {
    MsgCenter::OnDataConfNotify(CONF_MSG_ON_CONFERENCE_JOIN, 131, 0, 4711, nullptr);
    MsgCenter::OnDataConfNotify(CONF_MSG_ON_CONFERENCE_TERMINATE, 0, 0, 4711, nullptr);
    sim::Settle();
    EXPECT_TRUE(IsIn());
}

TEST_F(DataConfSession, RecordingExpectsNoShareAfterLeaving) {
    // A class inside a function cannot use the function's ordinary local variables, but it can use
    // static ones. It is atomic because it is written in a callback and read by the test.
    static std::atomic<bool> isExpected = false;
    struct Recording : ShareFollower {
        void SetIsRecordData(bool isRecordData) override { isExpected = isRecordData; }
    };
    static Recording recording;
    OnLogic([] { ShareFollower::Set(recording); });
    auto anna = world->Join("Anna");
    anna.StartShare();
    sim::Settle();
    EXPECT_TRUE(isExpected);
    OnLogic([&] { front.LeaveDataConf(); });
    // Checked directly after leaving, without settling first: the expectation has to be withdrawn
    // as part of leaving.
    EXPECT_FALSE(isExpected);
}

TEST_F(DataConfSession, EndsItsSharesWithTheConference) {
    ShareScreen();
    world->End();
    EXPECT_THAT(Shares(), testing::Contains(kStopped));
    EXPECT_FALSE(IsIn());
    EXPECT_EQ(OnLogic([&] { return front.GetMemberCount(); }), 0u);
}

}  // namespace
