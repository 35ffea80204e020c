// An interpreter and his two rooms: through breaks, moves and refusals.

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

class Interpreting : public RoomRejoining {
protected:
    Interpreting() : RoomRejoining({.interpretation = {"German", "French"}}) {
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
    void BeAskedAgain() {
        LoseTheTask();
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
    }
    /// What he hears of the tasks that he has accepted.
    std::vector<std::string> AnswersAfter(std::chrono::seconds time) {
        sim::Settle();
        sim::Clock::Advance(time);
        sim::Settle();
        std::vector<std::string> answers = application.Heard();
        std::erase_if(answers,
                      [](const std::string& text) { return !text.starts_with("OnInterpreterConf"); });
        return answers;
    }
    /// He speaks German, until he turns round.
    static int Hear(uint32_t channel, uint32_t spoken = 2) {
        tagQvoLanguageChannelParam channels{1, channel, spoken, 0, 0};
        const int result = qvo_conf_set_language_channel(&channels);
        sim::Settle();
        return result;
    }
    std::vector<std::string> RoomsWhenHeConfirmsAndHears(uint32_t channel) {
        world.ClearCalls();
        Confirm();
        EXPECT_EQ(Hear(channel), SDKERR_SUCCESS);
        std::vector<std::string> joined;
        for (const sim::Call& join : world.Calls("joinRoom")) joined.push_back(join.args[0]);
        return joined;
    }
    void ExpectTheTaskToEndWithHisRooms() {
        application.Heard();
        world.FailNext("refresh_rtc_signature", 7);
        conf->RejoinMedia(1);
        sim::Settle();
        EXPECT_THAT(application.Heard(),
                    Contains(testing::StartsWith("OnInterpreterConfirmResult 411000038")));
        EXPECT_FALSE(conf->User().Record().hasConfirm);
    }
    /// The languages that the library asks for by itself.
    tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM ChoiceAfterABreak() {
        world.ClearCalls();
        ComeBackAmongOthers([&] {
            conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
            conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 1);
        });
        const std::optional<sim::Call> choice = world.LastCall("set_language_channel");
        EXPECT_TRUE(choice);
        return choice ? choice->As<tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM>()
                      : tagCONFCTRL_S_LANGUAGE_CHANNEL_PARAM{};
    }
};

/// Whatever is refused: others see what he hears, and look for him in the language that he speaks.
TEST_F(Interpreting, IsListedAsItIs) {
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
            world.FailNext("report_join_lan_channel_notify", 7);  // when it is made again
            Hear(1, 3);
        },
        [&] {
            Hear(3, 3);
            world.FailNext("report_join_lan_channel_notify", 7);  // of the rooms in which he begins anew
            WhileAway([] {});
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

/// The servers answer nobody on a connection that he has left, and may not even have heard him.
TEST_F(Interpreting, HasOneAnswerForTheTaskThatHeAcceptsAsTheLineBreaks) {
    for (const bool isHeard : {true, false}) {
        BeAskedAgain();
        world.DelayNext("interpreter_confirm", 10s);
        Confirm();
        if (!isHeard) conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
        application.Heard();
        Lose();
        EXPECT_THAT(AnswersAfter(20s), ElementsAre("OnInterpreterConfirmResult 0 "));
        EXPECT_TRUE(conf->User().Record().hasConfirm);
    }
}

/// That connection brings the answer.
TEST_F(Interpreting, HasOneAnswerForTheTaskThatHeAcceptsAsHeComesBack) {
    BeAskedAgain();
    world.DelayNext("joinRoom", 1s);
    Lose();
    sim::Settle();
    world.DelayNext("interpreter_confirm", 2s);
    application.Heard();
    Confirm();
    EXPECT_THAT(AnswersAfter(1s), IsEmpty());
    EXPECT_THAT(AnswersAfter(10s), ElementsAre("OnInterpreterConfirmResult 0 "));
}

TEST_F(Interpreting, HasNoTaskAfterABreakThatWasGivenBackBeforeTheServersHaveAnswered) {
    BeAskedAgain();
    world.RefuseNext("joinRoom", 7);
    world.DelayNext("interpreter_confirm", 3s);
    application.Heard();
    Confirm();
    EXPECT_THAT(AnswersAfter(5s), ElementsAre("OnInterpreterConfirmResult 900000007 "));
    WhileAway([] {});
    EXPECT_FALSE(conf->User().Record().hasConfirm);
}

/// The library then tells the servers by itself where he is, and may be refused again.
TEST_F(Interpreting, HasOneOutcomeForEachChange) {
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

    // Nothing is taken back from who hears it by then, or has only begun.
    world.FailNext("report_join_lan_channel_notify", 7);
    Hear(3, 3);
    EXPECT_THAT(results(), ElementsAre("OnSetLanguageChannelResult 0  3"));
    BeAskedAgain();
    world.FailNext("report_join_lan_channel_notify", 7);
    Confirm();
    EXPECT_THAT(results(), IsEmpty());
}

TEST_F(Interpreting, IsNotReportedToTheNextConference) {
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

TEST_F(Interpreting, GoesOnForWhoHearsTheOriginalSound) {
    for (const uint32_t heard : {3, 1}) EXPECT_EQ(Hear(heard), SDKERR_SUCCESS);
    conf->RejoinMedia(1);
    sim::Settle();
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    OutcomesAfter(60s);
    EXPECT_TRUE(conf->User().Record().hasConfirm);
}

/// The room that he hears may be the one that he keeps for turning round, or his own.
TEST_F(Interpreting, GoesOnWhicheverLanguageHeHears) {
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

/// The servers take no note of that before the connection is lost. He is given his languages when he is back.
TEST_F(Interpreting, TurnsRoundInABreakAsHeIsTold) {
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
    wait(18);  // the way back begins at random, but before the servers' answer would be given up
    results.clear();
    EXPECT_EQ(Hear(1, 3), SDKERR_SUCCESS);
    wait(60);
    world.Heal();
    wait(60);
    EXPECT_EQ(conf->User().Record().speakChannel, 3u);
    EXPECT_THAT(results, ElementsAre(testing::StartsWith("OnSetLanguageChannelResult 0 ")));
}

/// He is told that it has failed.
TEST_F(Interpreting, IsHeardInTheSameLanguageWhenNobodyAnswersForTheNext) {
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

TEST_F(Interpreting, GoesOnAfterABreak) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    EXPECT_TRUE(ChoiceAfterABreak().isInterpreter);
}

TEST_F(Interpreting, GoesOnIntoTheLanguageThatTheServersHaveLeftHim) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    world.LoseNext("report_join_lan_channel_notify");
    EXPECT_EQ(Hear(3, 3), SDKERR_SUCCESS);
    const tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT refused{.result = 7};
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT, 0, 1, refused);
    sim::Settle();
    EXPECT_EQ(ChoiceAfterABreak().speakChannel, 2u);
}

/// The servers' note of his first rooms is still to come, or lost, or they lead him into one of them twice.
TEST_F(Interpreting, GoesOnWhenHisMediaServerChangesAtOnce) {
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
        BeAskedAgain();
        happen();
        Confirm();
        conf->RejoinMedia(1);
        OutcomesAfter(3s);
        EXPECT_TRUE(conf->User().Record().hasConfirm);
    }
}

/// The servers have named his new rooms when he was out of the old ones.
TEST_F(Interpreting, TurnsRoundAlsoWhenHisMediaServerChangesMeanwhile) {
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

/// He was told that it has failed.
TEST_F(Interpreting, DoesNotTurnRoundLaterWhenOneOfHisRoomsHasStayedShut) {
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
    EXPECT_THAT(world.Calls("setRoomUserRole"), IsEmpty()) << "nobody would hear him";
}

/// He speaks the conference's own language, and nobody would hear him after turning round.
TEST_F(Interpreting, IsOverWithHisOtherRoom) {
    for (const auto& heard : std::vector<std::vector<uint32_t>>{{2}, {2, 1}}) {
        LoseTheTask();
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::firstLanguage, 1);
        conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
        Confirm();
        for (const uint32_t channel : heard) EXPECT_EQ(Hear(channel, 1), SDKERR_SUCCESS);
        ExpectTheTaskToEndWithHisRooms();
    }
}

/// He would hear the language from before, whatever he chooses.
TEST_F(Interpreting, BeginsAlsoForWhoIsOnHisWayBackIntoALanguage) {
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

/// The engine's word of his last language crosses his beginning, and nobody would hear him.
TEST_F(Interpreting, GoesOnForWhomTheEngineHasJustLedIntoALanguage) {
    using namespace sorvik::nmx;
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        SRTCJoinSucParam joined{};
        joined.role = SRTC_ROLE_LANGUAGE_LISTENER;
        events.onJoinRoomSuccessEx("room-123-3", joined);
    });
    sim::Settle();
    EXPECT_EQ(conf->User().Record().speakChannel, 2u);
}

/// He was told that he still speaks German.
TEST_F(Interpreting, GoesOnIntoTheSameLanguageWhenTheEngineHasRefusedTheOther) {
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    world.RefuseNext("setRoomUserRole", 7);
    EXPECT_EQ(Hear(3, 3), SDKERR_SUCCESS);
    EXPECT_EQ(ChoiceAfterABreak().speakChannel, 2u);
}

/// Before he has turned round there is nothing to take back.
TEST_F(Interpreting, BeginsInTheLanguageOfHisTaskAlsoWhenTheServersDoNotNoteIt) {
    BeAskedAgain();
    world.ClearCalls();
    world.FailNext("report_join_lan_channel_notify", 7);
    Confirm();
    EXPECT_THAT(world.Calls("setRoomUserRole"), IsEmpty());
}

/// The answer to his last change is about rooms that he has left by then.
TEST_F(Interpreting, LetsWhoHasJustTurnedRoundListenWhenItIsOver) {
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

/// Whoever chose his language would hear nothing.
TEST_F(Interpreting, IsOverWithHisRoomsAlsoForWhoHasTurnedRound) {
    for (const uint32_t spoken : {2, 3}) EXPECT_EQ(Hear(1, spoken), SDKERR_SUCCESS);
    ExpectTheTaskToEndWithHisRooms();
}

/// The servers say only of the first rooms that he has just confirmed.
TEST_F(Interpreting, IsOverWithHisRoomsAlsoForWhoHasChosenAnotherLanguageSince) {
    EXPECT_EQ(Hear(1), SDKERR_SUCCESS);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, 0, 0,
                            tagCONFCTRL_S_LANGUAGE_ROOM_INFO{});
    sim::Settle();
    ExpectTheTaskToEndWithHisRooms();
}

/// The servers' note of what he has listened to comes when he interprets into that.
TEST_F(Interpreting, CanBeHeardByHimselfAlsoWhereHeHasJustListened) {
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

/// The servers have not taken note of his last change yet.
TEST_F(Interpreting, BeginsInBothRoomsAlsoWhereHeHasJustListened) {
    LoseTheTask();
    for (const uint32_t heard : {3, 2}) {
        if (heard == 2) world.DelayNext("report_join_lan_channel_notify", 2s);
        tagQvoLanguageChannelParam channels{0, heard, 1, 0, 0};
        EXPECT_EQ(qvo_conf_set_language_channel(&channels), SDKERR_SUCCESS);
        sim::Settle();
    }
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    EXPECT_THAT(RoomsWhenHeConfirmsAndHears(1), testing::UnorderedElementsAre("room-123-2", "room-123-3"));
    EXPECT_TRUE(conf->User().Record().hasConfirm);
}

/// The servers take note of his rooms when he has lost the task already.
TEST_F(Interpreting, BeginsAnewForWhoLosesTheTaskForAMoment) {
    world.DelayNext("report_join_lan_channel_notify", 3s);
    EXPECT_EQ(Hear(3), SDKERR_SUCCESS);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
    OutcomesAfter(3s);
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    EXPECT_THAT(RoomsWhenHeConfirmsAndHears(3), Contains("room-123-2"));
}

/// The servers' word of his rooms has crossed the host's.
TEST_F(Interpreting, BeginsInBothRoomsAlsoWhenTheyWereNamedAtTheDoor) {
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

/// The engine's word that he is in the other one crosses his leaving it.
TEST_F(Interpreting, BeginsAnewAfterOneOfHisRoomsWasRefused) {
    BeAskedAgain();
    world.FailNext("joinRoom", 7);
    Confirm();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    EXPECT_THAT(RoomsWhenHeConfirmsAndHears(3), Contains("room-123-2"));
}

/// No list has said yet that he interprets.
TEST_F(Interpreting, GoesOnWhenHisMediaServerChangesRightAfterABreak) {
    world.ClearCalls();
    world.DelayNext("report_joinconf", 1s);
    Lose();
    sim::Settle();
    conf->RejoinMedia(1);
    OutcomesAfter(3s);
    std::vector<std::string> joined;
    for (const sim::Call& join : world.Calls("joinRoom")) joined.push_back(join.args[0]);
    EXPECT_EQ(std::ranges::count(joined, "room-123-2"), 2) << "before the change and after it";
}

/// The engine is slow with the other one.
TEST_F(Interpreting, IsOverInBothRoomsWhenOneWasRefused) {
    BeAskedAgain();
    world.FailNext("joinRoom", 7);
    world.DelayNext("joinRoom", 2s);
    Confirm();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    world.ClearCalls();
    OutcomesAfter(2s);
    const std::optional<sim::Call> leaving = world.LastCall("leaveRoomById");
    ASSERT_TRUE(leaving) << "else he would be heard there";
    EXPECT_EQ(leaving->args[0], "room-123-2");
}

/// The conference's room has moved, so the languages' servers have to be looked for.
TEST_F(Interpreting, IsOverInBothRoomsWhenOneServerCannotBeLookedFor) {
    BeAskedAgain();
    conf->RejoinMedia(1);
    sim::Settle();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PUBLIC_MEDIA_RESULT_NOTIFY, 1, 0);
    sim::Settle();
    world.ClearCalls();
    world.RefuseNext("server_state_detect", 7);
    Confirm();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty()) << "else he would be heard there";
    EXPECT_EQ(RoomsWhenHeConfirmsAndHears(1).size(), 2u);
}

/// Else he would be silent in both.
TEST_F(Interpreting, IsHeardInTheLanguageThatHeTurnsToBeforeItsServerIsFound) {
    BeAskedAgain();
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

/// He has begun anew since, and is in other rooms.
TEST_F(Interpreting, GoesOnWhenTheEngineRefusesARoomThatHeHasLeft) {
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

TEST_F(Interpreting, NeedsNoServerForTurningRoundAlsoWhenTheyNameTheMainRoom) {
    BeAskedAgain();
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

/// Else he could neither interpret nor confirm again.
TEST_F(Interpreting, IsGivenBackWithTheNextFailureWhenThatWasRefused) {
    BeAskedAgain();
    world.FailNext("joinRoom", 7);
    for (const int code : {0, 7}) world.RefuseNext("interpreter_confirm", code);
    Confirm();
    EXPECT_TRUE(conf->User().Record().hasConfirm);
    GetNMXNotifyAdaptor().onJoinRoomFailure("his other room", {}, 7, "");
    sim::Settle();
    EXPECT_FALSE(conf->User().Record().hasConfirm);
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), SDKERR_SUCCESS);
}

/// The servers answer his confirmation when he has lost the task already.
TEST_F(Interpreting, IsNoSuccessAfterItWasGivenBack) {
    BeAskedAgain();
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

TEST_F(Interpreting, IsGivenBackByWhoCannotGetIntoHisRooms) {
    const std::function<void()> kRefusals[] = {
        [&] { world.FailNext("joinRoom", 7); },
        [&] { world.RefuseNext("joinRoom", 7); },
    };
    for (const auto& refuse : kRefusals) {
        BeAskedAgain();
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
