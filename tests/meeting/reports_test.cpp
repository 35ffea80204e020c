// An application may show every report to its user. So nothing is reported that has not happened, and each
// change is reported once.

#include <atomic>
#include <filesystem>
#include <fstream>

#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/ConfReconnector.h"
#include "meeting/user.h"
#include "oko_cfg.h"
#include "oko_confctrl/chat_records.h"
#include "oko_confctrl/operations.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/private.h"
#include "qvo/private_records.h"
#include "qvo/sdk/attendee.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sim/devices.h"
#include "sim/log_capture.h"
#include "sim/notices.h"
#include "support/engines.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// Fixture for tests with one user and one conference, both made anew for each test. A test acts
// through the C interface, the simulated world or the library's inner objects, and then asks Heard
// for what the application was told.
class Reports : public testing::Test {
protected:
    /// Lets time pass, and returns the reports of these methods.
    std::vector<std::string> Heard(std::vector<std::string> methods, std::chrono::milliseconds time = 10s) {
        // The wait comes first because reports arrive some time after the action. Taking them also
        // empties the application's list, so a second call returns just what came since the first.
        User::Wait(time);
        std::vector<std::string> heard = user.application->Heard();
        // The space after the name keeps a method apart from another whose name merely begins the
        // same way. With an empty list of methods no report matches, so Heard({}) lets time pass
        // and throws away what has come. Reports of methods that are not named are lost too, so
        // methods to be compared must be asked for in one call.
        std::erase_if(heard, [&](const std::string& report) {
            return std::ranges::none_of(
                methods, [&](const std::string& method) { return report.starts_with(method + ' '); });
        });
        return heard;
    }

    // Members are made in this order and destroyed in reverse, so the user exists before the
    // conference is added.
    User user;
    sim::Conference conf = sim::World::Get().AddConference();
};

TEST_F(Reports, LeavingOutsideAConferenceReportsNothing) {
    // Both calls are refused by their return value, and a refused call must not also produce a
    // report.
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_CONF_NOT_EXIST);
    EXPECT_EQ(qvo_conf_reject_conf(4711), SDKERR_CONF_NOT_EXIST);
    EXPECT_THAT(Heard({"OnConfEndedNotify", "OnRejectConfResult"}), IsEmpty());
    user.Join(conf);
    Heard({});
    qvo_conf_leave_conf();
    // The count covers both methods together, so leaving may cause one report in all, not one from
    // each.
    EXPECT_THAT(Heard({"OnConfEndedNotify", "OnPrepareDataShareResult"}), testing::SizeIs(1));
}

TEST_F(Reports, FailedJoinNamesTheConference) {
    // A stay in another conference comes first. A failure report that still carried the id of that
    // stay would not pass the comparisons below.
    user.ExpectToJoinAndLeave(conf);
    const tagQvoConfAdvanceSet devices{};
    sim::World::Get().AddConference({.id = "4711", .password = "secret"});
    // The two ids fail for different reasons: 4711 exists but has another password, and 4712 has
    // not been added at all.
    for (const char* confId : {"4711", "4712"}) {
        qvo_conf_join_by_confid(confId, "wrong", &devices);
        EXPECT_THAT(Heard({"OnJoinConfFailed"}), testing::SizeIs(1));
        EXPECT_STREQ(user.application->Last<tagJoinConfFailedInfo>().confId, confId);
    }
    RunOnLogic("test", [] { ConfJoinJudgement::GetInstance().CleanCounter(); });  // a login has begun
    // Success means here that the request was taken. The user leaves without waiting for the
    // outcome, and the attempt must still end in one failure report with its own id, not with the
    // 4712 of the loop.
    EXPECT_EQ(qvo_conf_join_by_confid("4713", "", &devices), SDKERR_SUCCESS);
    qvo_conf_leave_conf();
    EXPECT_THAT(Heard({"OnJoinConfFailed"}), testing::SizeIs(1));
    EXPECT_STREQ(user.application->Last<tagJoinConfFailedInfo>().confId, "4713");
}

TEST_F(Reports, SpeakersAreReportedOnlyWhenTheyChange) {
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .isMuted = false});
    user.Join(conf);
    const std::vector<std::string> speakers{"OnSpeakerListChanged", "OnVideoMaxSpeakerChanged"};
    // Anna's microphone is open but she is silent, so joining her gives nothing to report about
    // speakers.
    EXPECT_THAT(Heard(speakers), IsEmpty());
    anna.Speak();
    EXPECT_THAT(Heard({"OnSpeakerListChanged"}), testing::SizeIs(1));
    anna.StopSpeaking();
    EXPECT_THAT(Heard({"OnSpeakerListChanged"}), testing::SizeIs(1));
    // After the report that the speaking has ended, another ten seconds must stay quiet. A report
    // repeated with an unchanged list would show up here.
    EXPECT_THAT(Heard(speakers), IsEmpty());
}

/// The media engine still counts what Anna said just before.
TEST_F(Reports, EndOfSpeakingIsReportedOnce) {
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .isMuted = false});
    user.Join(conf);
    User::Wait();
    // The lengths differ by a quarter of a second, so the end of speaking falls at different
    // moments of whatever the library does at intervals.
    for (const auto spoken : {3000ms, 3250ms, 3500ms, 3750ms, 4000ms}) {
        anna.Speak();
        User::Wait(spoken);
        // This drops the report of the beginning. The time of zero matters: the default would add
        // ten seconds of speaking to the length under test.
        Heard({}, 0ms);
        anna.StopSpeaking();
        EXPECT_THAT(Heard({"OnSpeakerListChanged"}), testing::SizeIs(1)) << spoken.count();
    }
}

TEST_F(Reports, NotificationFunctionGetsEachSpeakerChangeOnce) {
    // The counters are static because the notification function is a plain function pointer, so
    // the lambda can capture nothing. They are atomic so that the library may call it on a thread
    // other than the test's.
    static std::atomic<int> reports;
    static std::atomic<int> levels;
    // Without the application's callback objects, the notification function is the one way left
    // for a report to arrive.
    user.application.reset();
    qvo_set_uinotify_callback([](unsigned id, int, unsigned, const void*, unsigned) {
        // The comparison gives 0 or 1, so each counter grows for its own message id alone.
        reports += id == UIMSG_NOTIFY_SPEAKERS_LIST_NOTIFY;
        levels += id == UIMSG_NOTIFY_MIC_INPUT_LEVEL_CHANGE;
    });
    // The counter is cleared just before the change and read ten seconds later, so each number
    // belongs to one change.
    const auto reportsAfter = [](auto change) {
        reports = 0;
        change();
        User::Wait(10s);
        return reports.load();
    };
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .isMuted = false});
    EXPECT_EQ(reportsAfter([&] { user.Join(conf); }), 0);
    EXPECT_EQ(reportsAfter([&] { anna.Speak(); }), 1);
    EXPECT_EQ(reportsAfter([&] { anna.StopSpeaking(); }), 1);
    // The helper clears the count of speaker reports but not that of levels, which may have grown
    // during the steps before.
    levels = 0;
    EXPECT_EQ(reportsAfter([&] { conf.User().Speak(); }), 1);
    EXPECT_EQ(levels, 1);
}

TEST_F(Reports, MessagesOfTheUserNameTheirSender) {
    // Sends a message through the library's inner interface and checks the structure that reaches
    // the conference control, since the sender is filled in there and is not part of what the
    // caller passes.
    const auto expectSender = [](const std::string& uuid) {
        QVOSDK::tagSendChatMessageInfo message{};
        CopyText(message.content, "Good morning");
        qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->SendChatMessage(&message);
        const auto sent = sim::World::Get().LastCall("send_chat_message")->As<tagCONFCTRL_S_CHAT_MESSAGE>();
        EXPECT_STREQ(sent.senderName, "Olivia");
        EXPECT_EQ(sent.senderUuid, uuid);
    };
    user.Join(conf);
    User::Wait();
    // Inside the conference the sender's uuid has to be the one in the participant's own record.
    expectSender(conf.User().Record().userUuid);
    qvo_conf_leave_conf();
    User::Wait();
    user.Join(sim::World::Get().AddConference({.hasWaitingRoom = true}));
    User::Wait();
    expectSender("user-1");  // in the waiting room, only the login has named the user
}

TEST_F(Reports, FailedShareIsNotReportedAsStarted) {
    user.Join(conf);
    Heard({});
    constexpr QvoWindowHandle kNoSuchWindow = 4711;
    const std::vector<std::string> shares{"OnStartDataShareNotify", "OnSelfShareStateChanged"};
    qvo_conf_start_multi_screen_share(kNoSuchWindow, 0, 0, 0);
    // Exactly one report may come, and it holds the error code. A change of the share state beside
    // it would make two elements and fail the test.
    EXPECT_THAT(Heard(shares), ElementsAre(testing::HasSubstr(std::to_string(SDKERR_START_DATA_SHARE))));
    // The same call for screen 0 succeeds, and then both reports come. This shows that the silence
    // above was due to the failure.
    qvo_conf_start_multi_screen_share(0, 0, 0, 0);
    EXPECT_THAT(Heard(shares), testing::SizeIs(2));
}

/// The application hears of the failure, whichever library captures the screen.
TEST_F(Reports, ScreenThatDoesNotExistIsNotShared) {
    // Tells whether sharing this screen has started. A refusal may come in two ways: at once by
    // the return value, and then no report follows, or later by exactly one report whose result is
    // not 0. Both count as not shared, but the application must not get both or neither.
    const auto share = [&](uint32_t screen) {
        const int refusal = qvo_conf_start_multi_screen_share(0, screen, 0, 0);
        const std::vector<std::string> heard = Heard({"OnStartDataShareNotify"}, 30s);
        EXPECT_EQ(heard.size(), refusal == 0 ? 1u : 0u);
        return refusal == 0 && !heard.empty() && heard[0].starts_with("OnStartDataShareNotify 0");
    };
    // The two rounds send the screen by different ways, and the outcome has to be the same.
    for (const bool sharesOverEngine : {false, true}) {
        SCOPED_TRACE(sharesOverEngine);
        user.Join(sim::World::Get().AddConference({.sharesOverEngine = sharesOverEngine}));
        Heard({});
        EXPECT_FALSE(share(99));
        // Screens are counted from 0, so this is the last one that exists, and kScreenCount in the
        // next line is the first that does not. That request follows with no stop in between, so
        // it also covers a bad screen asked for after a good share.
        EXPECT_TRUE(share(sim::kScreenCount - 1));
        EXPECT_FALSE(share(sim::kScreenCount));
        qvo_conf_leave_conf();
        Heard({});
    }
}

TEST_F(Reports, NoParticipantListIsReportedAfterTheEnd) {
    user.Join(sim::World::Get().AddConference({.sharesOverEngine = true}));
    Heard({});
    // The user is sharing when the conference ends, so leaving has to take down the share as well
    // as the stay.
    qvo_conf_start_multi_screen_share(0, 0, 0, 0);
    EXPECT_THAT(Heard({"OnSelfShareStateChanged"}), ElementsAre("OnSelfShareStateChanged 1"));
    qvo_conf_leave_conf();
    // The single element says two things: the end is reported once, and no list of participants
    // comes before or after it.
    EXPECT_THAT(Heard({"OnAttendeeListChanged", "OnConfEndedNotify"}),
                ElementsAre(testing::StartsWith("OnConfEndedNotify")));
}

TEST_F(Reports, WaitingRoomInfoNamesTheConference) {
    user.Join(sim::World::Get().AddConference({.subject = "Budget", .hasWaitingRoom = true}));
    // Two reports are expected, and the subject is read from the last one. It must therefore name
    // the conference itself, even if the first one has already done so.
    EXPECT_THAT(Heard({"OnWaitingRoomInfoNotify"}), testing::SizeIs(2));
    EXPECT_STREQ(user.application->Last<tagWaitingRoomInfo>().confSubject, "Budget");
}

TEST_F(Reports, ChangedWaitingRoomInfoIsReported) {
    const auto budget = sim::World::Get().AddConference({.hasWaitingRoom = true});
    user.Join(budget);
    Heard({});
    // Asks for the information instead of waiting for a report. The structure starts zeroed, so an
    // untouched one reads as an empty text.
    const auto asked = [] {
        tagWaitingRoomDynamicInfo info{};
        qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr()->GetWaitingRoomDynamicInfo(&info);
        return std::string(info.confText24);
    };
    // This plays the event that the conference control sends when the text changes while the user
    // waits.
    sim::Notify<CONFCTRL_E_EVT_CONFCTRL_WAITINGROOM_DYNAMIC_INF>(
        budget, tagCONFCTRL_S_WAITING_ROOM_DYNAMIC_INFO{"chat", ""});
    EXPECT_THAT(Heard({"OnWaitingRoomDynamicInfoNotify"}), testing::SizeIs(1));
    EXPECT_EQ(asked(), "chat");
    qvo_conf_leave_conf();
    User::Wait();
    // The text belonged to the conference that was left, so asking after the end must not return
    // it.
    EXPECT_EQ(asked(), "");
}

/// What the library does in a conference does not depend on callback objects.
TEST_F(Reports, ConferenceWorksWithoutCallbackObjects) {
    user.application.reset();
    // The generic lambda becomes a function pointer of whatever signature is needed, and it
    // ignores what it is told. Neither it nor a callback object could do any of the work checked
    // below.
    qvo_set_uinotify_callback([](auto...) {});
    user.Join(conf);
    User::Wait();
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::forbiddenScreenShotsEnableType, 1);
    User::Wait();
    constexpr uint32_t kCfgForbidScreenShots = 64;
    // The flag of the conference has to reach the global configuration by the library's own doing.
    EXPECT_EQ(OkoGetGlobalInt32CfgWithDefVal(kCfgForbidScreenShots, 0), 1);

    // Each call prepares one more failure, so the first three attempts to join again find the
    // conference locked.
    for (int attempt = 0; attempt < 3; ++attempt)
        sim::World::Get().FailNext("join_conf", sim::kConferenceLocked);
    // Calls made so far are forgotten, so the release looked for at the end can come only from the
    // failed rejoin.
    sim::World::Get().ClearCalls();
    RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    // The attempts follow one another with pauses, so the test gives them ten waits before it
    // looks for the release.
    for (int i = 0; i < 10; ++i) User::Wait();
    EXPECT_TRUE(sim::World::Get().LastCall("releaseInformal"));
}

/// An application in C may want the list of participants as well.
TEST_F(Reports, StateIsReportedAlsoBesideTheNotificationFunction) {
    // Only these two kinds of callback are given up. The other callback objects stay registered
    // next to the function, and the list of participants must still arrive through them.
    user.application->Ignore<QVOSDK::IQvoConfMgrResultCallback>();
    user.application->Ignore<QVOSDK::IQvoConfMgrNotifyCallback>();
    qvo_set_uinotify_callback([](auto...) {});
    user.Join(conf);
    conf.Join("Anna");
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::forbiddenScreenShotsEnableType, 1);
    // The number of reports is left open, since the joining of the user and of Anna may both
    // change the list.
    EXPECT_THAT(Heard({"OnAttendeeListChanged"}), testing::Not(IsEmpty()));
    constexpr uint32_t kCfgForbidScreenShots = 64;
    EXPECT_EQ(OkoGetGlobalInt32CfgWithDefVal(kCfgForbidScreenShots, 0), 1);
}

TEST_F(Reports, BrokenSignallingIsReported) {
    user.Join(conf);
    Heard({});
    sim::World::Get().BreakSignalling();
    // The state is 1 while the connection is broken and 0 once it is back. Each change is told
    // once, however long the break lasts.
    EXPECT_THAT(Heard({"OnConfCtrlStateNotify"}), ElementsAre("OnConfCtrlStateNotify 1"));
    sim::World::Get().HealSignalling();
    EXPECT_THAT(Heard({"OnConfCtrlStateNotify"}), ElementsAre("OnConfCtrlStateNotify 0"));
}

/// The library repeats its requests on each new connection, and several servers may confirm them.
TEST_F(Reports, RequestIsAnsweredOnceDespiteRejoins) {
    // Starts a rejoin as a missed heartbeat would. It runs through RunOnLogic, as do the other
    // direct uses of the reconnector here.
    const auto rejoin = [] {
        RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    };
    const auto ask = [](unsigned language) {
        tagQvoLanguageChannelParam choice{.isInterpreter = 0, .listenChannel = language, .speakChannel = 1};
        EXPECT_EQ(qvo_conf_set_language_channel(&choice), SDKERR_SUCCESS);
        EXPECT_EQ(qvo_conf_open_subtitle(1), SDKERR_SUCCESS);
    };
    const std::vector<std::string> answers{"OnSetLanguageChannelResult", "OnOpenSubtitleResult"};
    // The two answers may come in either order, but each has to come once and with result 0.
    const auto areBoth = testing::UnorderedElementsAre(testing::StartsWith("OnSetLanguageChannelResult 0"),
                                                       testing::StartsWith("OnOpenSubtitleResult 0"));
    user.Join(sim::World::Get().AddConference({.interpretation = {"German", "French"}}));
    Heard({});
    ask(2);
    EXPECT_THAT(Heard(answers), areBoth);
    // The rejoin sends both choices again. Their confirmations belong to requests that were
    // already answered, so the application hears nothing.
    rejoin();
    EXPECT_THAT(Heard(answers), IsEmpty());
    // Here new requests follow the rejoin without a wait, so confirmations of the repeated old
    // choices and of the new ones can overlap. The application still gets one answer to each new
    // request.
    rejoin();
    ask(3);
    EXPECT_THAT(Heard(answers), areBoth);
}

TEST_F(Reports, InterpretedLanguagesAreReportedByName) {
    user.Join(sim::World::Get().AddConference({.languages = {"French", "English", "German"}}));
    Heard({});
    const auto told = user.application->Last<tagSimuInterpretInfo>();
    // This has to stop the test on failure, because the next line reads the first three channels.
    ASSERT_EQ(told.count, 3u);
    // The tuple holds references into told, which lives until the end of the test, so nothing is
    // copied and the names stay valid.
    const auto& [french, english, german] = std::tie(told.channels[0], told.channels[1], told.channels[2]);
    EXPECT_STREQ(french.name, "French");
    // English is second in the list but keeps its own fixed number. French gets the first of the
    // numbers for languages known by name, so the application has to show the name that comes with
    // it.
    EXPECT_EQ(french.language, uint32_t{QVO_LANGUAGE_CUSTOM_FIRST});
    EXPECT_EQ(english.language, uint32_t{QVO_LANGUAGE_ENGLISH});
    EXPECT_STREQ(german.name, "German");
    // The number is passed back just as it was reported, so the library has to find the German
    // channel from it again.
    tagQvoLanguageChannelParam choice{.listenChannel = german.language, .speakChannel = 1};
    EXPECT_EQ(qvo_conf_set_language_channel(&choice), SDKERR_SUCCESS);
    EXPECT_THAT(Heard({"OnSetLanguageChannelResult"}),
                ElementsAre(testing::StartsWith("OnSetLanguageChannelResult 0")));
}

TEST_F(Reports, LanguageIsNotRestoredAfterInterpretationHasEnded) {
    sim::World& world = sim::World::Get();
    sim::Conference talk = world.AddConference({.interpretation = {"German"}});
    user.Join(talk);
    Heard({});
    tagQvoLanguageChannelParam german{.isInterpreter = 0, .listenChannel = 2, .speakChannel = 1};
    EXPECT_EQ(qvo_conf_set_language_channel(&german), SDKERR_SUCCESS);
    Heard({});
    // The interpretation ends while the user's choice of German is still remembered.
    talk.Set(&tagCONFCTRL_S_CONF_STATUS::nmxIsSimuInterpretOpened, 0);
    Heard({});
    // The choice above was itself such a call. It has to be forgotten here, or the check for an
    // empty list would fail.
    world.ClearCalls();
    RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Heard({});
    EXPECT_THAT(world.Calls("set_language_channel"), IsEmpty());
}

TEST_F(Reports, OnlyTheLastSubtitleRequestIsAnswered) {
    user.Join(conf);
    Heard({});
    // Opens and then closes without waiting. Each answer is held back for a second, so the second
    // request is made before the first is answered. DelayNext applies to the next call and so has
    // to come before each request.
    for (const unsigned isOpen : {1U, 0U}) {
        sim::World::Get().DelayNext("open_subtitle", 1s);
        EXPECT_EQ(qvo_conf_open_subtitle(isOpen), SDKERR_SUCCESS);
    }
    // The first number is the result and the last one the state that was asked for, so this is the
    // answer to the closing.
    EXPECT_THAT(Heard({"OnOpenSubtitleResult"}), ElementsAre("OnOpenSubtitleResult 0  0"));
}

/// The last answer is a late repetition of the first, which says that the subtitles are closed.
TEST_F(Reports, ReopenedSubtitlesAreRestoredAfterABreak) {
    user.Join(conf);
    Heard({});
    EXPECT_EQ(qvo_conf_open_subtitle(1), SDKERR_SUCCESS);
    Heard({});
    // Applies to the next call, which is the closing. Its answer comes once in time and again a
    // second later, by when the subtitles have been opened again.
    sim::World::Get().RepeatNext("open_subtitle", 1s);
    for (const unsigned isOpen : {0U, 1U}) {
        EXPECT_EQ(qvo_conf_open_subtitle(isOpen), SDKERR_SUCCESS);
        sim::Settle();
    }
    // A third element would mean that the late repetition was passed on as an answer.
    EXPECT_THAT(Heard({"OnOpenSubtitleResult"}),
                ElementsAre("OnOpenSubtitleResult 0  0", "OnOpenSubtitleResult 0  1"));
    sim::World::Get().ClearCalls();
    RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    Heard({});
    // The request is sent again only if the library still takes the subtitles for open. Had it
    // believed the late answer, there would be nothing to restore.
    EXPECT_TRUE(sim::World::Get().LastCall("open_subtitle"));
}

TEST_F(Reports, ClosingOfSubtitlesIsAnsweredAfterABreak) {
    user.Join(conf);
    Heard({});
    EXPECT_EQ(qvo_conf_open_subtitle(1), SDKERR_SUCCESS);
    Heard({});
    // The closing is asked for while nothing can get through, and the rejoin starts before the
    // connection is back. The request must neither be lost on the way nor be answered twice.
    sim::World::Get().BreakSignalling();
    EXPECT_EQ(qvo_conf_open_subtitle(0), SDKERR_SUCCESS);
    RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    sim::World::Get().HealSignalling();
    EXPECT_THAT(Heard({"OnOpenSubtitleResult"}), ElementsAre(testing::StartsWith("OnOpenSubtitleResult 0")));
}

TEST_F(Reports, UserCanLeaveDuringABreak) {
    user.Join(conf);
    Heard({});
    RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    // There is no wait after the rejoin has started, so the user leaves in the middle of it. Both
    // reports still come, once each and in either order.
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_THAT(
        Heard({"OnLeaveConfResult", "OnConfEndedNotify"}),
        testing::UnorderedElementsAre("OnLeaveConfResult 0 ", testing::StartsWith("OnConfEndedNotify")));
}

TEST_F(Reports, RaisedHandIsNotReportedAgainAfterARejoin) {
    // Counts the result and the change of state together. A request that takes effect gives 2, one
    // of each, and a silent restoration gives 0.
    const auto answersAfter = [this](auto action) {
        action();
        return Heard({"OnHandsUpResult", "OnSelfHandupChanged"}).size();
    };
    const auto rejoin = [] {
        RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    };
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    user.Join(conf);
    Heard({});
    EXPECT_EQ(answersAfter([] { qvo_conf_attendee_handsup(0, 1); }), 2u);
    EXPECT_EQ(answersAfter(rejoin), 0u);
    // The silence must not come from a forgotten hand: the new record in the conference has it
    // raised again.
    EXPECT_EQ(conf.User().Record().isHandup, 1u);

    // With the waiting room open, the next rejoin ends there and not in the conference. The hand
    // has to be remembered until Anna lets the user in.
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
    EXPECT_EQ(answersAfter(rejoin), 0u);
    ASSERT_TRUE(conf.User().IsWaiting());
    EXPECT_EQ(answersAfter([&] { anna.LetIn(conf.User()); }), 0u);
    EXPECT_EQ(conf.User().Record().isHandup, 1u);
    // Lowering gives both reports again, which shows that the library itself still knew the hand
    // as raised.
    EXPECT_EQ(answersAfter([] { qvo_conf_attendee_handsup(0, 0); }), 2u);
}

TEST_F(Reports, HandLoweredInABreakStaysDown) {
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    user.Join(conf);
    qvo_conf_attendee_handsup(0, 1);
    Heard({});
    // Tells the reconnector of a break without breaking anything, so the hand is lowered while the
    // library believes that it is reconnecting.
    RunOnLogic("test", [] {
        ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                BREAK_WEBSOCKET);
    });
    qvo_conf_attendee_handsup(0, 0);
    Heard({});
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isOpenWaitingRoom, 1);
    // The way through the waiting room and back is where a remembered hand would be raised again,
    // as in the test above.
    anna.MoveToWaitingRoom(conf.User());
    Heard({});
    anna.LetIn(conf.User());
    EXPECT_THAT(Heard({"OnSelfHandupChanged"}), IsEmpty());
    EXPECT_EQ(conf.User().Record().isHandup, 0u);
}

TEST_F(Reports, DigitalHumanIsRestoredAfterABreak) {
    user.Join(conf);
    Heard({});
    // The second round matters most: a library that kept the first state would show the digital
    // human again after it was hidden.
    for (const auto state : {QVOSDK::DIGITAL_MAN_SHOWN, QVOSDK::DIGITAL_MAN_HIDDEN}) {
        qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->SetShowDigitalMan(state);
        RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        Heard({});
        EXPECT_EQ(conf.User().Record().showDigitalMan, int32_t(state));
    }
}

TEST_F(Reports, RoleIsReportedOnlyWhenItChanges) {
    const auto rolesAfter = [this](auto action) {
        action();
        return Heard({"OnSelfRoleChanged"});
    };
    const auto rejoin = [] {
        RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    };
    conf = sim::World::Get().AddConference({.hostPassword = "host"});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    EXPECT_THAT(rolesAfter([&] { user.Join(conf); }), IsEmpty());
    // This is the first report of a role, since joining as an ordinary participant changed
    // nothing. The rejoin and the leaving after it are silent as well, so 1 stays the last role
    // the application knows.
    EXPECT_THAT(rolesAfter([&] { anna.MakeHost(conf.User()); }), ElementsAre("OnSelfRoleChanged 1"));
    EXPECT_THAT(rolesAfter(rejoin), IsEmpty());
    EXPECT_THAT(rolesAfter([] { qvo_conf_leave_conf(); }), IsEmpty());
    const sim::Conference next = sim::World::Get().AddConference();
    // Joining as an ordinary participant is reported this time, because the application was last
    // told 1. Without the 0 it would still take the user for the host.
    EXPECT_THAT(rolesAfter([&] { user.Join(next); }), ElementsAre("OnSelfRoleChanged 0"));
}

TEST_F(Reports, RaisedHandShowsTheParticipantsNewName) {
    sim::Participant anna = conf.Join("Anna");
    user.Join(conf);
    anna.RaiseHand();
    Heard({});
    anna.Rename("Annabel");
    // The hand was raised under the old name, so the new name must cause a report of its own.
    EXPECT_THAT(Heard({"OnConfHandupInfoChanged"}), testing::SizeIs(1));
    EXPECT_STREQ(qvoconflogic::CallbackToQvosdkHelper::GetConfHandpupInfo().handupName, "Annabel");
}

TEST_F(Reports, ResultOfLoweringAHandIsReported) {
    conf = sim::World::Get().AddConference({.hostPassword = "host"});
    sim::Participant anna = conf.Join("Anna");
    user.Join(conf);
    User::Wait();
    // The C interface names participants by a number of the library's own, which is looked up here
    // from the id used in the conference.
    const uint32_t id =
        RunOnLogic("test", [&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
    // The call returns success both times, because it only says that the request was sent. Whether
    // it was allowed is told by the report.
    const auto answersToLowering = [&] {
        anna.RaiseHand();
        Heard({});
        EXPECT_EQ(qvo_conf_attendee_handsup(id, 0), SDKERR_SUCCESS);
        return Heard({"OnHandsUpResult"});
    };
    EXPECT_THAT(answersToLowering(),
                ElementsAre("OnHandsUpResult " + std::to_string(sim::kNoPermission) + "  0"));
    // The host password gives the user the right that was missing, and the same request then ends
    // with result 0.
    qvo_conf_request_chairman_right("host");
    EXPECT_THAT(answersToLowering(), ElementsAre("OnHandsUpResult 0  0"));
}

TEST_F(Reports, RefusedUnmuteIsNotReportedAsAnEvent) {
    // Clears earlier events, checks what the action returns and gives back the events that it
    // caused.
    const auto eventsAfter = [this](auto action, int result) {
        Heard({});
        EXPECT_EQ(action(), result);
        return Heard({"OnConfEventInfoNotify"});
    };
    const auto mute = [] { return qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF); };
    const auto unmute = [] { return qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF); };
    EXPECT_THAT(eventsAfter(mute, SDKERR_NOT_IN_CALL_OR_CONF), IsEmpty());
    user.Join(conf);
    EXPECT_THAT(eventsAfter(mute, SDKERR_SUCCESS), ElementsAre(testing::HasSubstr("\"audio_muted\"")));
    auto& devices = *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    // With the audio disconnected, the user's microphone cannot be opened. The refusal comes as
    // the return value, and an event would tell the application of a change that did not take
    // place.
    EXPECT_EQ(devices.SetAudioState(QVOSDK::AUDIO_STATE_DISCONNECTED), SDKERR_SUCCESS);
    EXPECT_THAT(eventsAfter(unmute, SDKERR_AUDIO_DISCONNECTED), IsEmpty());
}

TEST_F(Reports, FailedClosingOfSubtitlesIsNotReportedAsStop) {
    const auto eventsAfter = [this](unsigned isOpen) {
        Heard({});
        EXPECT_EQ(qvo_conf_open_subtitle(isOpen), SDKERR_SUCCESS);
        return Heard({"OnConfEventInfoNotify"});
    };
    user.Join(conf);
    EXPECT_THAT(eventsAfter(1), ElementsAre(testing::HasSubstr("\"start\"")));
    // The request is still accepted, and the failure comes with the answer, so the event has to
    // wait for that answer.
    sim::World::Get().FailNext("open_subtitle", 7);
    EXPECT_THAT(eventsAfter(0), IsEmpty());
    // The same request works now and gives the event, so the failed one has left the subtitles
    // marked as open.
    EXPECT_THAT(eventsAfter(0), ElementsAre(testing::HasSubstr("\"stop\"")));
}

TEST_F(Reports, MoveToTheWaitingRoomIsReported) {
    static std::atomic<int> waitingRoomReports;
    static std::atomic<int> levels;
    user.application.reset();
    qvo_set_uinotify_callback([](unsigned id, int, unsigned, const void*, unsigned) {
        waitingRoomReports += id == UIMSG_NOTIFY_WAITING_ROOM_INFO;
        levels += id == UIMSG_NOTIFY_MIC_INPUT_LEVEL_CHANGE;
    });
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    user.Join(conf);
    User::Wait();
    // Joining may have raised both counters, and only the move is to be counted.
    waitingRoomReports = levels = 0;
    anna.MoveToWaitingRoom(conf.User());
    User::Wait();
    EXPECT_EQ(waitingRoomReports, 2);  // the second one has the hosts' notice
    EXPECT_EQ(levels, 0);              // the microphone is not measured there
}

/// The user is told the same as a user who has waited from the start.
TEST_F(Reports, WaitingRoomManagersAreReportedAfterAMoveThere) {
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    user.Join(conf);
    Heard({});
    anna.MoveToWaitingRoom(conf.User());
    // Anna is the one manager in the list.
    EXPECT_THAT(Heard({"OnWaitingRoomManagerListChangedNotify"}),
                ElementsAre("OnWaitingRoomManagerListChangedNotify [1]"));
    EXPECT_STRNE(user.application->Last<tagWaitingRoomInfo>().waitingRoomNotice, "");
}

TEST_F(Reports, RequestToCloseTheCameraIsReportedAsSuch) {
    const sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    user.Join(conf);
    Heard({});
    // The request to close comes first, then the one to open. The report has to carry the number
    // that was sent, or the application would ask its user for the opposite.
    for (const uint32_t isOpen : {0u, 1u}) {
        EXPECT_EQ(oko_confctrl_invite_open_camera(anna.Handle(), conf.User().Id().c_str(), isOpen), 0);
        EXPECT_THAT(Heard({"OnInviteOpenCameraNotify"}),
                    ElementsAre(testing::StartsWith("OnInviteOpenCameraNotify " + std::to_string(isOpen))));
    }
}

TEST_F(Reports, AudienceGetsReportsOfPausesAndRoleChanges) {
    conf = sim::World::Get().AddConference({.isWebinar = true});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    user.Join(conf);
    Heard({});
    const std::vector<std::string> states{"OnConfIsPausedChanged", "OnJoinStatusChanged"};
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1);
    // The pause is told twice, as a flag and as a join status, in this order. The status is 2
    // during the pause and returns to 0 after it.
    EXPECT_THAT(Heard(states), ElementsAre("OnConfIsPausedChanged 1", "OnJoinStatusChanged 2"));
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 0);
    EXPECT_THAT(Heard(states), ElementsAre("OnConfIsPausedChanged 0", "OnJoinStatusChanged 0"));

    const tagQvoVideoWndBasicInfo window{0, 7, 0, 0};  // will be used when the user becomes an attendee
    qvo_conf_set_video_window(1, &window);
    anna.SwitchRole(conf.User(), sim::Role::Attendee);
    User::Wait();
    // The window was set while the user was still in the audience. It has to be kept and handed to
    // the engine after the change of role, which the 7 among the arguments shows.
    const auto shown = sim::World::Get().LastCall("setVideoWindow");
    ASSERT_TRUE(shown);
    EXPECT_THAT(shown->args, ElementsAre("7", "0"));
    qvo_conf_start_multi_screen_share(0, 0, 0, 0);
    EXPECT_THAT(Heard({"OnSelfShareStateChanged"}), ElementsAre("OnSelfShareStateChanged 1"));
    // The user does not stop the share. The change of role ends it, and the application has to
    // learn of that.
    anna.SwitchRole(conf.User(), sim::Role::Audience);
    EXPECT_THAT(Heard({"OnSelfShareStateChanged"}), ElementsAre("OnSelfShareStateChanged 0"));

    qvo_conf_attendee_handsup(0, 1);
    User::Wait();
    RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    User::Wait(10s);
    // The rejoin has made a new record for the user, and a hand raised in the audience must be up
    // in it too.
    EXPECT_EQ(conf.User().Record().isHandup, 1u);
}

TEST_F(Reports, UsersStateIsReportedAfterReturningToTheAudience) {
    conf = sim::World::Get().AddConference({.isWebinar = true});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    user.Join(conf);
    User::Wait();
    anna.SwitchRole(conf.User(), sim::Role::Attendee);
    User::Wait();
    // The hand is raised and the microphone opened as an attendee, so there is a state that the
    // return to the audience has to deal with.
    qvo_conf_attendee_handsup(0, 1);
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    Heard({});
    anna.SwitchRole(conf.User(), sim::Role::Audience);
    EXPECT_THAT(Heard({"OnVideoAudioStateChanged"}), ElementsAre(testing::EndsWith(" 1 0")));
    // Both changes are made after the return, so their reports show that the library still follows
    // its own user in the audience.
    qvo_conf_attendee_handsup(0, 0);
    qvo_conf_attendee_change_name("Olga", {});
    User::Wait();
    EXPECT_THAT(Heard({"OnVideoHandupChanged", "OnVideoNameChanged"}),
                testing::UnorderedElementsAre(testing::EndsWith(" 0"), testing::EndsWith(" Olga")));
}

/// The user was broadcast before moving to the audience.
TEST_F(Reports, BroadcastParticipantIsShownAfterMovingToTheAudience) {
    conf = sim::World::Get().AddConference({.isWebinar = true});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
    const sim::Participant bert = conf.Join("Bert");
    user.Join(conf);
    User::Wait();
    anna.SwitchRole(conf.User(), sim::Role::Attendee);
    User::Wait();
    // Anna starts the broadcast through her own connection, and the result is what the application
    // was last told about it.
    const auto broadcast = [&](const sim::Participant& speaker) {
        oko_confctrl_broadcast_attendee(anna.Handle(), speaker.Id().c_str(), 1);
        User::Wait(10s);
        return user.application->Last<QVOSDK::tagBroadcastInfo>();
    };
    EXPECT_NE(broadcast(conf.User()).watchUserId, 0u);
    anna.SwitchRole(conf.User(), sim::Role::Audience);
    User::Wait(10s);
    const QVOSDK::tagBroadcastInfo next = broadcast(bert);
    EXPECT_STREQ(next.userName, "Bert");
    // Bert is both the one broadcast and the one to watch, so nothing is left of the user's own
    // broadcast.
    EXPECT_EQ(next.watchUserId, next.userId);
}

TEST_F(Reports, DataConferenceGetsTheUsersAddress) {
    // Goes through a whole stay and returns the address last given to the data conference. The
    // text for a missing call makes the comparison fail with a clear message instead of reading an
    // empty result.
    const auto addressInNext = [&] {
        user.Join(conf);
        User::Wait();
        qvo_conf_leave_conf();
        User::Wait();
        const auto call = sim::World::Get().LastCall("oko_conf_set_local_ip");
        return call ? call->args[0] : "never set";
    };
    EXPECT_EQ(addressInNext(), "192.0.2.10");  // the address from the login
    // Several addresses are separated by semicolons, and the data conference gets the first.
    qvo_conf_set_local_ip("203.0.113.7;198.51.100.10");
    EXPECT_EQ(addressInNext(), "203.0.113.7");
    // The login still has its older address, which must not replace the one that the application
    // has set since.
    SdkPrivateCallConfManager::ConfigAndRegSip();  // logs in with the address from before
    EXPECT_EQ(addressInNext(), "203.0.113.7");
    // The first address has 13 characters and each of the four others adds 39 with its semicolon,
    // which makes 169. Whatever the login does with so long a list, the first address must reach
    // the data conference whole.
    std::string many = "198.51.100.20";  // more than fit into a login
    for (int i = 1; i < 5; ++i) many += ";2001:db8:1234:5678:9abc:def0:1234:567" + std::to_string(i);
    qvo_conf_set_local_ip(many.c_str());
    SdkPrivateCallConfManager::ConfigAndRegSip();
    EXPECT_EQ(addressInNext(), "198.51.100.20");
}

TEST_F(Reports, ChosenDeviceIsReportedOnce) {
    const std::pair<tagQvoDeviceType, const char*> kinds[] = {{QVO_DEVICE_MIC, "OnMicDevicesChanged"},
                                                              {QVO_DEVICE_SPEAKER, "OnSpeakerDevicesChanged"},
                                                              {QVO_DEVICE_CAMERA, "OnCameraDevicesChanged"}};
    for (const auto& [type, method] : kinds) {
        tagQvoDeviceInfoNotify devices{};
        EXPECT_EQ(qvo_media_get_devices(type, &devices), SDKERR_SUCCESS);
        // Gives 1 if the device in use has index 0, and otherwise 0, so it differs from the
        // current one. This needs at least two devices of each kind.
        const uint32_t other = devices.curUsingIndex == 0;
        EXPECT_EQ(qvo_media_set_device_index(type, other), SDKERR_SUCCESS);
        // The second request changes nothing and succeeds, but it must not cause a second report.
        EXPECT_EQ(qvo_media_set_device_index(type, other), SDKERR_SUCCESS);
        EXPECT_THAT(Heard({method}), testing::SizeIs(1)) << method;
    }
}

TEST(Start, NeedsAFolderForLogs) {
    const TempFolder folder;
    // The path names an ordinary file, in which no folder for logs can be made.
    const std::filesystem::path file = std::filesystem::path(folder.Path()) / "file";
    std::ofstream(file) << "a file";
    tagQvoConfInitParam param{};
    // The copy adds no terminating zero. The structure is zeroed and the last byte is left alone,
    // so the path ends properly even when it is cut off.
    file.string().copy(param.log_path, sizeof param.log_path - 1);
    EXPECT_EQ(qvo_set_init_param(&param), SDKERR_FAILED);
    // The folder's path is the beginning of the one used before. Without clearing, the old ending
    // would remain behind it and the start would fail again.
    param = {};
    folder.Path().copy(param.log_path, sizeof param.log_path - 1);
    EXPECT_EQ(qvo_set_init_param(&param), SDKERR_SUCCESS);
    qvo_conf_uninit();
}

// ---- Requests that are made before the library has noticed a break ----

class InABreak : public testing::TestWithParam<sim::MediaEngine> {};

TEST_P(InABreak, EachRequestIsAnswered) {
    User user(true);
    sim::Conference conf = sim::World::Get().AddConference(
        {.hostPassword = "host", .engine = GetParam(), .hasWaitingRoom = true});
    // Ben comes while the waiting room is open, so somebody is there for the request that lets
    // everyone in.
    conf.Join("Ben");
    const tagQvoConfAdvanceSet devices{};
    qvo_conf_join_by_confid(conf.Id().c_str(), "host", &devices);
    User::Wait(10s);
    // The user has joined with the host password and may close the waiting room. Anna then comes
    // straight into the conference and can be the target of the requests about a participant.
    qvo_conf_open_waiting_room(0);
    User::Wait();
    const sim::Participant anna = conf.Join("Anna");
    User::Wait();
    const uint32_t id =
        RunOnLogic("test", [&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
    // Joins the report that must answer a request, the name under which the simulated world knows
    // the operation, and the call that makes the request.
    struct Request {
        const char* report;
        const char* operation;
        std::function<int()> ask;
    };
    const Request requests[] = {
        {"OnMuteConfResult", "mute_conf", [] { return qvo_conf_mute_all(1, 0); }},
        {"OnLockConfResult", "lockconf", [] { return qvo_conf_lock_conf(1); }},
        {"OnMuteAttendeeResult", "mute_attendee", [=] { return qvo_conf_mute_attendee(id, 1); }},
        {"OnDeleteAttendeeResult", "remove_attendee", [=] { return qvo_conf_remove_attendee(id); }},
        {"OnSetCohostResult", "set_cohost", [=] { return qvo_conf_set_cohost_right(id, 1); }},
        {"OnTransferChairmanResult", "transfer_chairman",
         [=] { return qvo_conf_transfer_chairman_right(id); }},
        {"OnAllowAllWaitingAttendeeEnterResult", "allow_waiting_attendee_enter",
         [] { return qvo_conf_allow_waiting_attendee_enter(0, 1, 0); }},
        {"OnOperateCloudRecordResult", "record_broadcast",
         [] { return qvo_conf_cloud_record(QVO_CLOUD_RECORD_START, 0); }},
        {"OnHandsUpResult", "handup", [] { return qvo_conf_attendee_handsup(0, 1); }},
        {"OnInviteShareResult", "invite_share", [=] { return qvo_invite_share(id, 1); }},
        {"OnGrantLocalRecordPermissionResult", "allow_attendee_record",
         [=] { return qvo_conf_local_record_grant_attendee(id, 1); }},
        {"OnSwitchRoleByChairmanResult", "switch_role_by_chairman",
         [=] { return qvo_conf_switch_role_by_chairman(id, QVO_CONF_ROLE_AUDIENCE); }},
    };
    std::vector<std::string> heard;
    const auto ask = [&] {
        // Throws away earlier reports at once, so that the answers counted later belong to this
        // round.
        user.application->Heard();
        for (const Request& request : requests) EXPECT_EQ(request.ask(), SDKERR_SUCCESS) << request.report;
    };
    const auto answers = [&](const std::string& report) {
        return std::ranges::count_if(heard,
                                     [&](const std::string& text) { return text.starts_with(report + ' '); });
    };
    const auto expectAnswers = [&] {
        User::Wait(60s);
        EXPECT_TRUE(conf.User().IsPresent());
        // Reads all reports in one go, because reading empties the list, and then counts the
        // answers in this copy. The result in an answer is left open: a failure counts as well as
        // a success, but there must be exactly one.
        heard = user.application->Heard();
        for (const Request& request : requests) EXPECT_EQ(answers(request.report), 1) << request.report;
    };
    const auto breakShortly = [] {
        RunOnLogic("test", [] { CurrentRejoin().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        User::Wait();
    };
    // Both connections are down before the requests are made, and they stay down for another
    // minute after them. Each request must still be accepted, and each must have its one answer
    // after the connections are back.
    sim::World::Get().BreakSignalling();
    sim::World::Get().BreakMedia();
    User::Wait(20s);
    ask();
    User::Wait(60s);
    sim::World::Get().Heal();
    expectAnswers();

    // The user has rejoined before the answers come.
    for (const Request& request : requests) sim::World::Get().DelayNext(request.operation, 10s);
    // The answers are held back for ten seconds and the rejoin begins meanwhile. An answer on the
    // old connection and one to a repeated request must not both be passed on.
    ask();
    breakShortly();
    expectAnswers();

    // The user is in another conference when the answer comes.
    sim::World::Get().DelayNext("mute_conf", 10s);
    EXPECT_EQ(qvo_conf_mute_all(1, 0), SDKERR_SUCCESS);
    breakShortly();
    qvo_conf_leave_conf();
    User::Wait();
    user.Join(sim::World::Get().AddConference({.engine = GetParam()}));
    User::Wait(60s);
    heard = user.application->Heard();
    // The count covers everything since the last round, so the answer may appear neither on
    // leaving nor in the new conference, which it does not concern.
    EXPECT_EQ(answers("OnMuteConfResult"), 0);
}

// A suite with parameters runs only once it is given values, here the media engines.
ON_EACH_ENGINE(InABreak);

// ---- The log ----

class LogOfAMeeting : public testing::TestWithParam<sim::MediaEngine> {};

/// The author of an application looks for mistakes among the errors in the log.
TEST_P(LogOfAMeeting, HasNoErrorWithoutAFailure) {
    // Made before the user, so that the capture covers the start of the library, and destroyed
    // after it.
    const sim::LogCapture log;
    User user(true);
    sim::Conference conf = sim::World::Get().AddConference({.engine = GetParam()});
    sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .isMuted = false, .hasCameraOpen = true});
    user.Join(conf);
    User::Wait();
    // The meeting includes a watched video, since a plain join would leave that part of the
    // library out of the log.
    QVOSDK::tagGeneralWatchItemParam speaker{};
    speaker.watchType = QVOSDK::WATCH_SPEAKER;
    speaker.render = 7;
    speaker.resolutionLevel = QVO_WATCH_720P;
    QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> videos;
    videos.push_back(&speaker);
    auto* service = qvoconflogic::ConfServiceMgr::GetConfService();
    EXPECT_EQ(service->GetConfCtrl()->GeneralWatch(&videos), SDKERR_SUCCESS);
    anna.Speak();
    User::Wait(10s);
    qvo_conf_leave_conf();
    // Waits once more, so that errors written while the conference is being closed are caught too.
    User::Wait(10s);

    std::vector<std::string> errors;
    for (const LogStream::Record& line : log.Lines()) {
        // Other modules and lower levels are left out.
        if (line.module == "native_sdk" && line.level == LogStream::Error) errors.push_back(line.text);
    }
    // These two texts are tolerated. An empty list passes as well, and any other error is shown
    // with its text.
    EXPECT_THAT(errors, testing::Each(testing::AnyOf("Has not set ring path",
                                                     testing::StartsWith("msg id observer is null"))));
}

ON_EACH_ENGINE(LogOfAMeeting);

}  // namespace
