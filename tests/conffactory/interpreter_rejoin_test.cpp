// An interpreter and the two language rooms of the task: breaks, changes and refusals.

#include <algorithm>
#include <optional>

#include "confctrl/LanguageRejoin.h"
#include "confctrl/NMXNotifyAdaptor.h"
#include "conffactory/broken_meeting.h"
#include "nmx_sdk/event_handler.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/nmx.h"
#include "sim/notices.h"
#include "util/Copy.h"

namespace {

using testing::_;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class Interpreter : public MediaRoomRejoin {
protected:
    Interpreter() : MediaRoomRejoin({.interpretation = {"German", "French"}}) {
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
        Confirm();
    }
    static void Confirm() {
        EXPECT_EQ(qvo_conf_interpreter_confirm(1), SDKERR_SUCCESS);
        sim::Settle();
    }
    void LoseTheTask() {
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
        sim::Settle();
    }
    void GetNewTask() {
        LoseTheTask();
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
    }
    /// The results of accepted tasks until `time` has passed.
    std::vector<std::string> AnswersAfter(std::chrono::seconds time) {
        sim::Settle();
        sim::Clock::Advance(time);
        sim::Settle();
        std::vector<std::string> answers = application.Heard();
        std::erase_if(answers,
                      [](const std::string& text) { return !text.starts_with("OnInterpreterConf"); });
        return answers;
    }
    /// Chooses the languages that the interpreter hears and speaks. The spoken one is German unless the test
    /// names another.
    static int Hear(uint32_t channel, uint32_t spoken = 2) {
        tagQvoLanguageChannelParam channels{1, channel, spoken, 0, 0};
        const int result = qvo_conf_set_language_channel(&channels);
        sim::Settle();
        return result;
    }
    std::vector<std::string> RoomsJoinedAfterConfirming(uint32_t channel) {
        world.ClearCalls();
        Confirm();
        EXPECT_EQ(Hear(channel), SDKERR_SUCCESS);
        std::vector<std::string> joined;
        for (const sim::Call& join : world.Calls("joinRoom")) joined.push_back(join.args[0]);
        return joined;
    }
    void ExpectTaskToEndWithoutRooms() {
        application.Heard();
        world.FailNext("refresh_rtc_signature", 7);
        conf->RejoinMedia(1);
        sim::Settle();
        EXPECT_THAT(application.Heard(),
                    Contains(testing::StartsWith("OnInterpreterConfirmResult 411000038")));
        EXPECT_FALSE(conf->User().Record().hasConfirm);
    }
    /// Breaks the connection, and returns the languages that the library asks for after the rejoin.
    tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM ChoiceAfterABreak() {
        world.ClearCalls();
        RejoinWithoutUserInFirstList([&] {
            conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
            conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 1);
        });
        const std::optional<sim::Call> choice = world.LastCall("set_language_channel");
        EXPECT_TRUE(choice);
        return choice ? choice->As<tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM>()
                      : tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM{};
    }
};

/// Whatever is refused, the servers must list the languages that the interpreter really hears and speaks,
/// because the other participants see them.
TEST_F(Interpreter, IsListedWithTheLanguagesReallyUsed) {
    const auto channelOf = [](NMXAdaptor::RoomIndex index) {
        return OnLogic([=] {
            const InterpretRoomInfo& room = NMXAdaptor::GetRoomInfo(index);
            return room.roomId.empty() ? 1 : room.channel;
        });
    };
    const std::function<void()> refusals[] = {
        [&] {
            world.RefuseNext("setRoomUserRole", 7);
            Hear(3);
        },
        [&] {
            world.FailNext("report_join_lan_channel_notify", 7);
            Hear(1, 3);
        },
        [&] {
            Hear(3);
            world.FailNext("report_join_lan_channel_notify", 7);
            Hear(1);
        },
        [&] {
            Hear(3);
            world.RefuseNext("report_join_lan_channel_notify", 7);
            Hear(3, 3);
        },
        [&] {
            world.RefuseNext("report_join_lan_channel_notify", 7);
            world.FailNext("report_join_lan_channel_notify", 7);  // when the change is made again
            Hear(1, 3);
        },
        [&] {
            Hear(3, 3);
            world.FailNext("report_join_lan_channel_notify", 7);  // for the rooms after the rejoin
            DuringRejoin([] {});
            Hear(3, 2);
        },
        [&] {
            Hear(3);
            for (int i = 0; i < 3; ++i) world.FailNext("refresh_rtc_signature", 7);
            conf->RejoinMedia(1);
        },
    };
    for (const auto& refuse : refusals) {
        SCOPED_TRACE(&refuse - refusals);
        refuse();
        OutcomesAfter(10s);
        EXPECT_EQ(conf->User().Record().listenChannel, channelOf(NMXAdaptor::kListenRoom));
        EXPECT_EQ(conf->User().Record().speakChannel, channelOf(NMXAdaptor::kSpeakRoom));
        Hear(1);
    }
}

/// The connection breaks just after the interpreter has accepted the task. The servers do not answer over the
/// old connection, and may not even have received the acceptance.
TEST_F(Interpreter, HearsOneResultForATaskAcceptedBeforeABreak) {
    for (const bool isHeard : {true, false}) {
        GetNewTask();
        world.DelayNext("interpreter_confirm", 10s);
        Confirm();
        if (!isHeard) conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
        application.Heard();
        BreakConnection();
        EXPECT_THAT(AnswersAfter(20s), ElementsAre("OnInterpreterConfirmResult 0 "));
        EXPECT_TRUE(conf->User().Record().hasConfirm);
    }
}

/// The interpreter accepts the task during the rejoin, and the answer comes over the new connection.
TEST_F(Interpreter, HearsOneResultForATaskAcceptedDuringRejoin) {
    GetNewTask();
    world.DelayNext("joinRoom", 1s);
    BreakConnection();
    sim::Settle();
    world.DelayNext("interpreter_confirm", 2s);
    application.Heard();
    Confirm();
    EXPECT_THAT(AnswersAfter(1s), IsEmpty());
    EXPECT_THAT(AnswersAfter(10s), ElementsAre("OnInterpreterConfirmResult 0 "));
}

TEST_F(Interpreter, DoesNotGetAReturnedTaskAgainAfterABreak) {
    GetNewTask();
    world.RefuseNext("joinRoom", 7);
    world.DelayNext("interpreter_confirm", 3s);
    application.Heard();
    Confirm();
    EXPECT_THAT(AnswersAfter(5s), ElementsAre("OnInterpreterConfirmResult 900000007 "));
    DuringRejoin([] {});
    EXPECT_FALSE(conf->User().Record().hasConfirm);
}

/// After a refused change, the library reports the present languages to the servers by itself. The servers
/// may refuse that too, and the application must not hear of it.
TEST_F(Interpreter, HearsOneResultForEachChangeOfLanguages) {
    const auto results = [&] {
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard, [](const auto& one) { return !one.starts_with("OnSetLanguageChannelResult"); });
        return heard;
    };
    Hear(1);
    results();
    for (int report = 0; report < 2; ++report) world.FailNext("report_join_lan_channel_notify", 7);
    Hear(1, 3);
    EXPECT_THAT(results(), ElementsAre("OnSetLanguageChannelResult 7  0"));
    world.RefuseNext("report_join_lan_channel_notify", 7);
    Hear(1, 3);
    sim::Clock::Advance(5s);
    sim::Settle();
    EXPECT_THAT(results(), ElementsAre("OnSetLanguageChannelResult 0  1"));

    // Here the interpreter only listens to another language, or has just begun. There is no change of
    // direction to undo, so the library just repeats the refused report.
    world.FailNext("report_join_lan_channel_notify", 7);
    Hear(3, 3);
    EXPECT_THAT(results(), ElementsAre("OnSetLanguageChannelResult 0  3"));
    GetNewTask();
    world.FailNext("report_join_lan_channel_notify", 7);
    Confirm();
    EXPECT_THAT(results(), IsEmpty());
}

TEST_F(Interpreter, IsNotReportedToTheNextConference) {
    Hear(3);
    world.RefuseNext("report_join_lan_channel_notify", 7);
    Hear(1);
    qvo_conf_leave_conf();
    world.AddConference({.id = "124"});
    world.ClearCalls();
    Join("124");
    OutcomesAfter(5s);
    EXPECT_THAT(world.Calls("report_join_lan_channel_notify"), IsEmpty());
}

TEST_F(Interpreter, KeepsTheTaskWhileHearingTheOriginalSound) {
    for (const uint32_t heard : {3, 1}) EXPECT_EQ(Hear(heard), SDKERR_SUCCESS);
    conf->RejoinMedia(1);
    sim::Settle();
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    OutcomesAfter(60s);
    EXPECT_TRUE(conf->User().Record().hasConfirm);
}

/// The interpreter may listen to either room of the task: the one for the other direction, or the one into
/// which the interpreter speaks.
TEST_F(Interpreter, KeepsTheTaskWhileHearingEitherLanguage) {
    for (const uint32_t heard : {3, 2}) {
        for (const uint32_t channel : {1u, heard}) EXPECT_EQ(Hear(channel), SDKERR_SUCCESS);
        world.ClearCalls();
        conf->RejoinMedia(1);
        OutcomesAfter(60s);
        std::vector<std::string> rooms;
        for (const sim::Call& join : world.Calls("joinRoom")) rooms.push_back(join.args[0]);
        EXPECT_THAT(rooms, testing::IsSupersetOf({"room-123-2", "room-123-3"}));
        EXPECT_EQ(std::ranges::count(rooms, "room-123-3"), 1);
        EXPECT_TRUE(conf->User().Record().hasConfirm);
    }
}

/// The interpreter changes the direction just before the library notices the break. The servers did not hear
/// of it, so the library must ask for the new direction after the rejoin.
TEST_F(Interpreter, ChangesDirectionDuringABreak) {
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    std::vector<std::string> results;
    const auto wait = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) {
            sim::Clock::Advance(1s);
            sim::Settle();
            std::ranges::copy_if(application.Heard(), std::back_inserter(results), [](const auto& one) {
                return one.starts_with("OnSetLanguageChannelResult ");
            });
        }
    };
    world.BreakSignalling();
    world.BreakMedia();
    wait(18);  // the rejoin begins after a random time, but before the limit for the servers' answer
    results.clear();
    EXPECT_EQ(Hear(1, 3), SDKERR_SUCCESS);
    wait(60);
    world.Heal();
    wait(60);
    EXPECT_EQ(conf->User().Record().speakChannel, 3u);
    EXPECT_THAT(results, ElementsAre(testing::StartsWith("OnSetLanguageChannelResult 0 ")));
}

/// The servers do not confirm the new direction. The application hears of a failure, so the interpreter must
/// be heard in the same language as before.
TEST_F(Interpreter, KeepsTheLanguageWhenServersDoNotConfirmTheNext) {
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    world.LoseNext("report_join_lan_channel_notify");
    EXPECT_EQ(Hear(1, 3), SDKERR_SUCCESS);
    application.Heard();
    sim::Clock::Advance(30s);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnSetLanguageChannelResult 414100003")));
    EXPECT_EQ(conf->User().Record().speakChannel, 2u);
    EXPECT_EQ(OnLogic([] { return NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).channel; }), 2u);
}

TEST_F(Interpreter, KeepsTheTaskAfterABreak) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    EXPECT_TRUE(ChoiceAfterABreak().isInterpreter);
}

TEST_F(Interpreter, SpeaksTheLanguageThatServersKnowAfterABreak) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    world.LoseNext("report_join_lan_channel_notify");
    EXPECT_EQ(Hear(3, 3), SDKERR_SUCCESS);
    const tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT refused{.result = 7};
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT, 0, 1, refused);
    sim::Settle();
    EXPECT_EQ(ChoiceAfterABreak().speakChannel, 2u);
}

/// The media server changes just after the user has accepted the task: the servers' confirmation of the rooms
/// is lost, the rooms are still being joined, or a signature comes twice.
TEST_F(Interpreter, KeepsTheTaskWhenTheMediaServerChangesAtOnce) {
    const std::function<void()> kFaults[] = {
        [&] { world.LoseNext("report_join_lan_channel_notify"); },
        [&] {
            for (int room = 0; room < 2; ++room) world.DelayNext("joinRoom", 1s);
        },
        [&] {
            world.RepeatNext("refresh_rtc_signature", 1s);
            world.DelayNext("refresh_rtc_signature", 2s);
        },
    };
    for (const auto& happen : kFaults) {
        GetNewTask();
        happen();
        Confirm();
        conf->RejoinMedia(1);
        OutcomesAfter(3s);
        EXPECT_TRUE(conf->User().Record().hasConfirm);
    }
}

/// The servers name the new rooms when the library has left the old ones because of the rejoin.
TEST_F(Interpreter, ChangesDirectionWhileTheMediaServerChanges) {
    world.ClearCalls();
    OnLogic([] {
        tagQvoLanguageChannelParam french{1, 1, 3, 1, 0};
        EXPECT_EQ(qvo_conf_set_language_channel(&french), SDKERR_SUCCESS);
        LanguageRejoin::Current().NMXMediaInterpretLeaveRoomForReJoin();
    });
    sim::Settle();
    std::map<std::string, std::string> roles;
    for (const sim::Call& call : world.Calls()) {
        if (call.operation == "joinRoom") roles[call.args[0]] = call.args[2];
        if (call.operation == "setRoomUserRole") roles[call.args[0]] = call.args[1];
    }
    EXPECT_EQ(roles["room-123-3"], std::to_string(sorvik::nmx::SRTC_ROLE_LANGUAGE_SPEAKER));
    EXPECT_EQ(roles["room-123-2"], std::to_string(sorvik::nmx::SRTC_ROLE_LANGUAGE_SILENT));
    EXPECT_EQ(conf->User().Record().speakChannel, 3u);
}

/// The application has heard that the change of direction failed, so it must not happen later.
TEST_F(Interpreter, DoesNotChangeDirectionAfterAReportedFailure) {
    world.DelayNext("set_language_channel", 1s);
    tagQvoLanguageChannelParam french{1, 1, 3, 1, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&french), SDKERR_SUCCESS);
    world.DelayNext("refresh_rtc_signature", 2s);
    world.LoseNext("refresh_rtc_signature");
    world.RefuseNext("set_language_channel", 7);  // an interpreter cannot just listen
    conf->RejoinMedia(1);
    for (const auto time : {1s, 1s, 30s}) OutcomesAfter(time);
    world.ClearCalls();
    conf->RejoinMedia(1);
    OutcomesAfter(3s);
    EXPECT_THAT(world.Calls("setRoomUserRole"), IsEmpty()) << "the interpreter must keep the old direction";
}

/// The interpreter speaks the conference's own language in the main media room. If the other room is lost,
/// the task must end, because the interpreter would not be heard after a change of direction.
TEST_F(Interpreter, LosesTheTaskWhenTheOtherRoomIsLost) {
    for (const auto& heard : std::vector<std::vector<uint32_t>>{{2}, {2, 1}}) {
        LoseTheTask();
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::firstLanguage, 1);
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
        Confirm();
        for (const uint32_t channel : heard) EXPECT_EQ(Hear(channel, 1), SDKERR_SUCCESS);
        ExpectTaskToEndWithoutRooms();
    }
}

/// The user accepts the task while the room of an earlier language is being joined again. That room must not
/// be joined any more, or the interpreter would go on hearing the earlier language.
TEST_F(Interpreter, DoesNotRejoinTheRoomOfAnEarlierLanguage) {
    LoseTheTask();
    tagQvoLanguageChannelParam french{0, 3, 1, 0, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&french), SDKERR_SUCCESS);
    sim::Settle();
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    world.DelayNext("refresh_rtc_signature", 1s);
    conf->RejoinMedia(1);
    sim::Settle();
    Confirm();
    world.ClearCalls();
    OutcomesAfter(1s);
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty());
}

/// The user has just begun to interpret when a late report of the media engine arrives: that the user is a
/// listener in one of the rooms. The interpreter must still be heard.
TEST_F(Interpreter, IsHeardDespiteALateReportAsListener) {
    using namespace sorvik::nmx;
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        SRTCJoinSucParam joined{};
        joined.role = SRTC_ROLE_LANGUAGE_LISTENER;
        events.onJoinRoomSuccessEx("room-123-3", joined);
    });
    sim::Settle();
    EXPECT_EQ(conf->User().Record().speakChannel, 2u);
}

/// The media engine refused the change, and the application heard that the interpreter still speaks German.
/// The library must ask for German after the break.
TEST_F(Interpreter, KeepsTheLanguageAfterARefusedChangeAndABreak) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    world.RefuseNext("setRoomUserRole", 7);
    EXPECT_EQ(Hear(3, 3), SDKERR_SUCCESS);
    EXPECT_EQ(ChoiceAfterABreak().speakChannel, 2u);
}

/// The servers refuse to note the first rooms. The direction has not changed, so no roles have to be
/// restored.
TEST_F(Interpreter, KeepsTheRolesWhenServersRefuseToNoteTheRooms) {
    GetNewTask();
    world.ClearCalls();
    world.FailNext("report_join_lan_channel_notify", 7);
    Confirm();
    EXPECT_THAT(world.Calls("setRoomUserRole"), IsEmpty());
}

/// The answer to the interpreter's last change comes when the task is over. It is about rooms that the user
/// has left.
TEST_F(Interpreter, CanListenAfterLosingTheTaskDuringAChange) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    world.DelayNext("report_join_lan_channel_notify", 1s);
    EXPECT_EQ(Hear(3, 3), SDKERR_SUCCESS);
    LoseTheTask();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnSetLanguageChannelResult 411000038")));
    tagQvoLanguageChannelParam german{0, 2, 1, 0, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&german), SDKERR_SUCCESS);
    OutcomesAfter(1s);
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

/// If the rooms cannot be joined again, the task must end. Otherwise listeners of this language would hear
/// nothing.
TEST_F(Interpreter, LosesTheTaskWithTheRoomsAfterAChangeOfDirection) {
    for (const uint32_t spoken : {2, 3}) EXPECT_EQ(Hear(1, spoken), SDKERR_SUCCESS);
    ExpectTaskToEndWithoutRooms();
}

/// The servers mark only the first rooms as those of a new task. When they name others later, the rooms still
/// belong to the task.
TEST_F(Interpreter, LosesTheTaskWithRoomsThatServersNamedLater) {
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, 0, 0,
                            tagCONFCTRL_S_LANGUAGE_ROOM_INFO{});
    sim::Settle();
    ExpectTaskToEndWithoutRooms();
}

/// The user listens to a language, and then begins to interpret into it. The servers confirm the first choice
/// only then.
TEST_F(Interpreter, CanHearTheSpokenLanguageAfterListeningToIt) {
    LoseTheTask();
    world.DelayNext("report_join_lan_channel_notify", 1s);
    tagQvoLanguageChannelParam german{0, 2, 1, 0, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&german), SDKERR_SUCCESS);
    sim::Settle();
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    Confirm();
    OutcomesAfter(1s);
    EXPECT_EQ(Hear(2), SDKERR_SUCCESS);
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

/// The servers have not confirmed the language that the user listened to last.
TEST_F(Interpreter, JoinsBothRoomsAfterListeningToOneOfThem) {
    LoseTheTask();
    for (const uint32_t heard : {3, 2}) {
        if (heard == 2) world.DelayNext("report_join_lan_channel_notify", 2s);
        tagQvoLanguageChannelParam channels{0, heard, 1, 0, 0};
        EXPECT_EQ(qvo_conf_set_language_channel(&channels), SDKERR_SUCCESS);
        sim::Settle();
    }
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    EXPECT_THAT(RoomsJoinedAfterConfirming(1), testing::UnorderedElementsAre("room-123-2", "room-123-3"));
    EXPECT_TRUE(conf->User().Record().hasConfirm);
}

/// The servers confirm the rooms when the user has lost the task already.
TEST_F(Interpreter, JoinsTheRoomsAgainAfterLosingTheTaskForAMoment) {
    world.DelayNext("report_join_lan_channel_notify", 3s);
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
    OutcomesAfter(3s);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    EXPECT_THAT(RoomsJoinedAfterConfirming(3), Contains("room-123-2"));
}

/// The servers name the rooms of the task just when the host has moved the user to the waiting room.
TEST_F(Interpreter, JoinsBothRoomsThatWereNamedInTheWaitingRoom) {
    anna->MoveToWaitingRoom(conf->User());
    sim::Settle();
    tagCONFCTRL_S_LANGUAGE_ROOM_INFO rooms{.speakChannel = 2, .silentChannel = 3, .isConfirmedByClient = 1};
    CopyText(rooms.speakRoom.roomId, "room-123-2");
    CopyText(rooms.silentRoom.roomId, "room-123-3");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, 0, 0, rooms);
    sim::Settle();
    world.ClearCalls();
    anna->LetIn(conf->User());
    Outcomes();
    std::vector<std::string> joined;
    for (const sim::Call& join : world.Calls("joinRoom")) joined.push_back(join.args[0]);
    EXPECT_THAT(joined, testing::IsSupersetOf({"room-123-2", "room-123-3"}));
    EXPECT_TRUE(conf->User().Record().hasConfirm);
}

/// One room refuses the interpreter, so the library leaves the other one too. The report that the other one
/// was joined comes late.
TEST_F(Interpreter, CanAcceptTheTaskAgainAfterARoomRefusal) {
    GetNewTask();
    world.FailNext("joinRoom", 7);
    Confirm();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    EXPECT_THAT(RoomsJoinedAfterConfirming(3), Contains("room-123-2"));
}

/// The media server changes before any list of participants has told the library that the user interprets.
TEST_F(Interpreter, RejoinsRoomsWhenTheMediaServerChangesAfterABreak) {
    world.ClearCalls();
    world.DelayNext("report_joinconf", 1s);
    BreakConnection();
    sim::Settle();
    conf->RejoinMedia(1);
    OutcomesAfter(3s);
    std::vector<std::string> joined;
    for (const sim::Call& join : world.Calls("joinRoom")) joined.push_back(join.args[0]);
    EXPECT_EQ(std::ranges::count(joined, "room-123-2"), 2)
        << "the room must be joined before the change of the media server and after it";
}

/// One room refuses the interpreter while the media engine is still joining the other one.
TEST_F(Interpreter, LeavesTheOtherRoomWhenOneRefuses) {
    GetNewTask();
    world.FailNext("joinRoom", 7);
    world.DelayNext("joinRoom", 2s);
    Confirm();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    world.ClearCalls();
    OutcomesAfter(2s);
    const std::optional<sim::Call> leaving = world.LastCall("leaveRoomById");
    ASSERT_TRUE(leaving) << "the interpreter must leave the other room";
    EXPECT_EQ(leaving->args[0], "room-123-2");
}

/// The main media room is on another server now, so the library has to find the servers of the languages. The
/// search for one of them is refused.
TEST_F(Interpreter, JoinsNoRoomWhenTheSearchForOneServerIsRefused) {
    GetNewTask();
    conf->RejoinMedia(1);
    sim::Settle();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PUBLIC_MEDIA_RESULT_NOTIFY, 1, 0);
    sim::Settle();
    world.ClearCalls();
    world.RefuseNext("server_state_detect", 7);
    Confirm();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty()) << "the interpreter must join neither room";
    EXPECT_EQ(RoomsJoinedAfterConfirming(1).size(), 2u);
}

/// The interpreter changes the direction before the server is found. The library must join the room with the
/// new role, or the interpreter would be silent in both.
TEST_F(Interpreter, CanChangeDirectionBeforeTheServerIsFound) {
    GetNewTask();
    conf->RejoinMedia(1);
    sim::Settle();
    world.DelayNext("server_state_detect", 1s);
    Confirm();
    EXPECT_EQ(Hear(1, 3), SDKERR_SUCCESS);
    world.ClearCalls();
    OutcomesAfter(1s);
    const std::optional<sim::Call> join = world.LastCall("joinRoom");
    ASSERT_TRUE(join);
    EXPECT_THAT(join->args, ElementsAre("room-123-3", _,
                                        std::to_string(sorvik::nmx::SRTC_ROLE_LANGUAGE_SPEAKER), _, _, _, _));
}

/// The refused room belongs to an earlier task. The interpreter is in other rooms now.
TEST_F(Interpreter, KeepsTheTaskWhenARoomOfAnEarlierTaskIsRefused) {
    using namespace sorvik::nmx;
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    application.Heard();
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        events.onJoinRoomFailure("room-123-9", SRTC_ROLE_LANGUAGE_SPEAKER, 7, "");
    });
    sim::Settle();
    EXPECT_TRUE(conf->User().Record().hasConfirm);
    EXPECT_THAT(application.Heard(), IsEmpty());
}

TEST_F(Interpreter, ChangesDirectionWithoutAskingTheServers) {
    GetNewTask();
    world.LoseNext("report_join_lan_channel_notify");
    Confirm();
    tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT rooms{.firstChannel = 1, .secondChannel = 2};
    CopyText(rooms.firstRoomId, "123_floor");
    CopyText(rooms.secondRoomId, "room-123-2");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT, 0, 1, rooms);
    sim::Settle();
    world.ClearCalls();
    EXPECT_EQ(Hear(1, 3), SDKERR_SUCCESS);
    EXPECT_THAT(world.Calls("set_language_channel"), IsEmpty());
}

/// The request to give the task back was refused. The library must repeat it with the next failure, or the
/// user could neither interpret nor accept again.
TEST_F(Interpreter, GivesTheTaskBackWithTheNextFailureAfterARefusal) {
    GetNewTask();
    world.FailNext("joinRoom", 7);
    for (const int code : {0, 7}) world.RefuseNext("interpreter_confirm", code);
    Confirm();
    EXPECT_TRUE(conf->User().Record().hasConfirm);
    GetNMXNotifyAdaptor().onJoinRoomFailure("his other room", {}, 7, "");
    sim::Settle();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), SDKERR_SUCCESS);
}

/// The servers answer the acceptance when the task was given back already.
TEST_F(Interpreter, HearsNoSuccessForATaskGivenBack) {
    GetNewTask();
    world.DelayNext("interpreter_confirm", 2s);
    for (int room = 0; room < 2; ++room) world.FailNext("joinRoom", 7);
    Confirm();
    EXPECT_THAT(application.Heard(), Contains("OnInterpreterConfirmResult 7 "));
    sim::Clock::Advance(2s);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Not(Contains("OnInterpreterConfirmResult 0 ")));
    Confirm();
    EXPECT_THAT(application.Heard(), Contains("OnInterpreterConfirmResult 0 "));
}

TEST_F(Interpreter, GivesTheTaskBackWhenTheRoomsRefuse) {
    const std::function<void()> kRefusals[] = {
        [&] { world.FailNext("joinRoom", 7); },
        [&] { world.RefuseNext("joinRoom", 7); },
    };
    for (const auto& refuse : kRefusals) {
        GetNewTask();
        application.Heard();
        for (int room = 0; room < 2; ++room) refuse();
        Confirm();
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard, [](const auto& one) { return !one.starts_with("OnInterpreterConfirmResult"); });
        ASSERT_FALSE(heard.empty());
        EXPECT_FALSE(heard.back().starts_with("OnInterpreterConfirmResult 0"));
        EXPECT_FALSE(conf->User().Record().hasConfirm);
    }
}

}  // namespace
