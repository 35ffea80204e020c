// A user who listens to a language hears it again after a break, and may choose another one meanwhile.

#include <algorithm>

#include "confctrl/LanguageRejoin.h"
#include "confctrl/NMXNotifyAdaptor.h"
#include "conffactory/broken_meeting.h"
#include "nmx_sdk/event_handler.h"
#include "oko_confctrl/events.h"
#include "qvo/capi/interpret.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/nmx.h"
#include "util/Copy.h"

namespace {

using testing::Contains;
using testing::IsEmpty;

class ChosenLanguage : public MediaRoomRejoin {
protected:
    ChosenLanguage() : MediaRoomRejoin({.interpretation = {"German", "French"}}) {
        EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
        sim::Settle();
        application.Heard();
    }
    static int Choose(uint32_t channel) {
        tagQvoLanguageChannelParam language{0, channel, 1, 0, 0};
        return qvo_conf_set_language_channel(&language);
    }
    /// The next request for a language is refused at once, or by the servers' answer.
    void RefuseNextLanguage(bool isAnswered) {
        isAnswered ? world.FailNext("set_language_channel", 7) : world.RefuseNext("set_language_channel", 7);
    }
};

TEST_F(ChosenLanguage, IsRestoredAfterABreakAndTheWaitingRoom) {
    const auto heard = [&] {
        Outcomes();
        return conf->User().Record().listenChannel;
    };
    DuringRejoin([] {});
    EXPECT_EQ(heard(), 2u);
    anna->MoveToWaitingRoom(conf->User());
    Outcomes();
    anna->LetIn(conf->User());
    EXPECT_EQ(heard(), 2u);
    DuringRejoin([] { EXPECT_EQ(Choose(1), SDKERR_SUCCESS); });
    EXPECT_NE(heard(), 2u);
}

/// The engine has left the room by itself, or the media servers have ended it together with the main room.
TEST_F(ChosenLanguage, IsHeardAgainIfItsRoomHasEnded) {
    const std::function<void()> ends[] = {
        [] {
            sim::RaiseNmxEvent([](auto& handler) {
                handler.onLeaveRoom("room-123-2", sorvik::nmx::SRTC_LEAVE_TO_REJOIN, {});
            });
        },
        [&] { conf->PutOutOfMediaRoom(sorvik::nmx::SRTC_LEAVE_TO_REJOIN); },
        [&] {  // while no media arrive, so that the whole conference has to be rejoined
            world.BreakMedia();
            OutcomesAfter(1s);
            conf->PutOutOfMediaRoom(sorvik::nmx::SRTC_LEAVE_TO_REJOIN);
            OutcomesAfter(5s);
            world.HealMedia();
            OutcomesAfter(25s);
        },
    };
    for (const auto& end : ends) {
        SCOPED_TRACE(&end - ends);
        world.ClearCalls();
        end();
        OutcomesAfter(10s);
        EXPECT_THAT(
            world.Calls("joinRoom"),
            Contains(testing::Truly([](const sim::Call& call) { return call.args[0] == "room-123-2"; })));
        EXPECT_EQ(conf->User().Record().listenChannel, 2u);
    }
}

/// The user hears the original sound then, and must not be listed with the language.
TEST_F(ChosenLanguage, IsGivenUpIfTheServersRefuseItAfterTheWaitingRoom) {
    for (const bool isAnswered : {false, true}) {
        EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
        sim::Settle();
        anna->MoveToWaitingRoom(conf->User());
        Outcomes();
        RefuseNextLanguage(isAnswered);
        anna->LetIn(conf->User());
        Outcomes();
        EXPECT_EQ(conf->User().Record().listenChannel, 1u);
    }
}

/// The user accepts to interpret with a double click, when the host has just taken the task back.
TEST_F(ChosenLanguage, OutlastsARefusedTask) {
    for (int click = 0; click < 2; ++click) world.DelayNext("interpreter_confirm", 100ms);
    for (int click = 0; click < 2; ++click) EXPECT_EQ(qvo_conf_interpreter_confirm(1), 0);
    OutcomesAfter(1s);
    DuringRejoin([] {});
    Outcomes();
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

TEST_F(ChosenLanguage, CanBeChosenAgainAfterAFailedRejoin) {
    struct Fault {
        std::function<void()> happen;
        std::chrono::seconds noticedAfter;
    };
    const Fault kFaults[] = {
        {[&] { world.LoseNext("refresh_rtc_signature"); }, 30s},
        {[&] { world.FailNext("refresh_rtc_signature", 7); }, 0s},
    };
    for (const auto& [happen, noticedAfter] : kFaults) {
        happen();
        conf->RejoinMedia(1);
        OutcomesAfter(noticedAfter);
        EXPECT_EQ(conf->User().Record().listenChannel, 1u) << "the user must be listed in the original sound";
        EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
        sim::Settle();
    }
}

/// The user chooses the next language while no media arrive. The media engine may never answer, so the choice
/// must be reported as failed, and the user listed in the original sound, even if the servers refuse the
/// library's request for it.
TEST_F(ChosenLanguage, EndsWhenTheNextChoiceFailsWithoutMedia) {
    const std::function<void()> kAnswers[] = {
        [] {},
        [&] { RefuseNextLanguage(false); },
        [&] { RefuseNextLanguage(true); },
    };
    for (const auto& answer : kAnswers) {
        SCOPED_TRACE(&answer - kAnswers);
        world.BreakMedia();
        EXPECT_EQ(Choose(3), SDKERR_SUCCESS);
        OutcomesAfter(5s);
        world.HealMedia();
        application.Heard();
        answer();
        OutcomesAfter(5s);
        sim::Clock::Advance(20s);
        sim::Settle();
        EXPECT_THAT(application.Heard(),
                    Contains(testing::StartsWith("OnSetLanguageChannelResult 411000038")));
        EXPECT_EQ(conf->User().Record().listenChannel, 1u);
    }
}

/// The connection breaks just after the user has chosen a language, so the servers do not hear of it. The
/// next choice, during the break, must have exactly one result.
TEST_F(ChosenLanguage, HasOneResultDuringALongBreak) {
    world.DelayNext("joinRoom", 1s);
    EXPECT_EQ(Choose(3), SDKERR_SUCCESS);
    sim::Settle();
    world.BreakSignalling();
    OutcomesAfter(1s);
    EXPECT_EQ(Choose(1), SDKERR_SUCCESS);
    sim::Settle();
    sim::Clock::Advance(25s);
    sim::Settle();
    const std::vector<std::string> heard = application.Heard();
    EXPECT_EQ(std::ranges::count_if(
                  heard, [](const auto& text) { return text.starts_with("OnSetLanguageChannelResult"); }),
              1);
    world.HealSignalling();
    DuringRejoin([] {});
    EXPECT_EQ(conf->User().Record().listenChannel, 3u)
        << "the second choice was refused, so the first one must hold";
}

/// The room of the language ends in a long break. The servers answer neither the library's request for the
/// original sound nor the user's next choice. The choice after that must hold.
TEST_F(ChosenLanguage, CanBeChosenAgainAfterTwoRequestsWithoutAnswer) {
    const auto wait = [&](int seconds) {
        while (seconds-- > 0) OutcomesAfter(1s);
    };
    world.BreakSignalling();
    sim::RaiseNmxEvent(
        [](auto& handler) { handler.onLeaveRoom("room-123-2", sorvik::nmx::SRTC_LEAVE_TO_REJOIN, {}); });
    wait(25);
    EXPECT_EQ(Choose(3), SDKERR_SUCCESS);
    wait(34);
    EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
    wait(10);
    world.HealSignalling();
    wait(5);
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

/// A language may have a media server of its own, so its room can lose the connection alone. If all media are
/// lost, the rejoin of the conference restores the language too.
TEST_F(ChosenLanguage, IsRestoredWhenItsRoomLosesTheConnection) {
    using namespace sorvik::nmx;
    for (const bool isAlone : {true, false}) {
        SCOPED_TRACE(isAlone);
        if (!isAlone) {
            world.BreakSignalling();
            world.BreakMedia();
            OutcomesAfter(5s);
        }
        world.ClearCalls();
        sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
            events.onConnectStateChange("room-123-2", SRTC_CONN_FAILED, SRTC_CONN_REASON_LOST, "");
        });
        for (int i = 0; i < 4; ++i) OutcomesAfter(5s);
        if (!isAlone) {
            BreakConnection();
            world.Heal();
            OutcomesAfter(10s);
        }
        EXPECT_THAT(world.Calls("refresh_rtc_signature"), testing::SizeIs(isAlone));
        EXPECT_EQ(conf->User().Record().listenChannel, 2u);
    }
}

/// The media engine joins no room of a language before the main media room. A language that is chosen earlier
/// has to wait.
TEST_F(ChosenLanguage, CanBeChangedBeforeTheMediaRoomIsRejoined) {
    constexpr uint32_t kFrench = 3;
    world.DelayNext("server_state_detect", 1s);
    BreakConnection();
    Outcomes();
    EXPECT_EQ(Choose(kFrench), SDKERR_SUCCESS);
    EXPECT_EQ(Choose(1), SDKERR_LANGUAGE_CHANNEL_PENDING) << "each choice has one result";
    OutcomesAfter(2s);
    EXPECT_EQ(conf->User().Record().listenChannel, kFrench);
}

/// If another language is refused, the user goes on hearing German, also after a break.
TEST_F(ChosenLanguage, IsKeptWhenAnotherLanguageIsRefused) {
    for (const bool isAnswered : {true, false}) {
        RefuseNextLanguage(isAnswered);
        Choose(3);
        sim::Settle();
        EXPECT_EQ(conf->User().Record().listenChannel, 2u);
        DuringRejoin([] {});
        EXPECT_EQ(conf->User().Record().listenChannel, 2u);
    }
}

TEST_F(ChosenLanguage, IsKeptWhenServersRefuseTheUserAsInterpreter) {
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    world.FailNext("interpreter_confirm", 7);
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), SDKERR_SUCCESS);
    sim::Settle();
    DuringRejoin([] {});
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

/// The user accepts the task to interpret during a break. The acceptance is lost, and the application must
/// hear of that once.
TEST_F(ChosenLanguage, IsKeptWhenAcceptingATaskFailsInABreak) {
    conf->User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    world.BreakSignalling();
    world.BreakMedia();
    OutcomesAfter(20s);
    application.Heard();
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), SDKERR_SUCCESS);
    std::vector<std::string> heard;
    const auto wait = [&] {
        for (int i = 0; i < 60; ++i) {
            sim::Clock::Advance(1s);
            sim::Settle();
            std::ranges::move(application.Heard(), std::back_inserter(heard));
        }
    };
    wait();
    world.Heal();
    wait();
    EXPECT_EQ(std::ranges::count_if(
                  heard, [](const auto& one) { return one.starts_with("OnInterpreterConfirmResult "); }),
              1);
    EXPECT_EQ(conf->User().Record().listenChannel, 2u);
}

TEST_F(ChosenLanguage, IsRestoredWhenTheEngineHasLeftItsRoom) {
    using namespace sorvik::nmx;
    world.ClearCalls();
    world.RefuseNext("leaveRoomById", 1);
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        events.onConnectStateChange("room-123-2", SRTC_CONN_DISCONNECTED, SRTC_CONN_REASON_SIGNATURE_EXPIRED,
                                    "");
    });
    sim::Settle();
    const auto join = world.LastCall("joinRoom");
    ASSERT_TRUE(join);
    EXPECT_EQ(join->args[0], "room-123-2");
    EXPECT_EQ(Choose(2), SDKERR_SUCCESS) << "the library must accept the next choice after the rejoin";
}

/// The first relay cannot be reached from the user's network.
TEST_F(ChosenLanguage, IsRestoredOverTheRelayThatAnswers) {
    using namespace sorvik::nmx;
    qvo_conf_leave_conf();
    for (const char* address : {"relay1.qvo.example", "192.0.2.21", "192.0.2.22"})
        world.SetReachable(address, false);
    Outcomes();
    Enter();
    EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
    sim::Settle();
    const std::function<void()> kChanges[] = {
        [] {
            sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
                events.onConnectStateChange("room-123-2", SRTC_CONN_DISCONNECTED,
                                            SRTC_CONN_REASON_SIGNATURE_EXPIRED, "");
            });
        },
        [&] { conf->RejoinMedia(1); },
    };
    for (const auto& change : kChanges) {
        change();
        OutcomesAfter(1s);
        EXPECT_EQ(conf->User().Record().listenChannel, 2u);
    }
}

/// The media engine is leaving the room in order to join it again. If a change were accepted now, the user
/// would be led back into the old language.
TEST_F(ChosenLanguage, CannotBeChangedBeforeTheEngineHasLeftItsRoom) {
    EXPECT_EQ(OnLogic([] {
                  LanguageRejoin::Current().NMXMediaInterpretLeaveRoomForReJoin();
                  return Choose(1);
              }),
              SDKERR_LANGUAGE_CHANNEL_PENDING);
    sim::Settle();
    EXPECT_EQ(Choose(1), SDKERR_SUCCESS);
}

/// The media engine refuses the room at once. The other participants must not see the user as a listener of
/// this language.
TEST_F(ChosenLanguage, EndsWhenTheEngineRefusesItsRoom) {
    world.RefuseNext("joinRoom", 7);
    EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnSetLanguageChannelResult 900000007")));
    EXPECT_EQ(conf->User().Record().listenChannel, 1u);
}

/// The servers are renewing the signature of the room when the user goes back to the original sound. The room
/// must not be joined again afterwards.
TEST_F(ChosenLanguage, CanBeLeftWhileItsSignatureIsRenewed) {
    using namespace sorvik::nmx;
    world.DelayNext("refresh_rtc_signature", 2s);
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        events.onConnectStateChange("room-123-2", SRTC_CONN_DISCONNECTED, SRTC_CONN_REASON_SIGNATURE_EXPIRED,
                                    "");
    });
    sim::Settle();
    tagCONFCTRL_S_LANGUAGE_ROOM_INFO original{};
    CopyText(original.speakRoom.roomId, "123_floor");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, 0, 0, original);
    sim::Settle();
    world.ClearCalls();
    OutcomesAfter(2s);
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty());
}

/// The servers confirm one change when the user has made the next already.
TEST_F(ChosenLanguage, CanBeLeftWhileTheServersAreSlow) {
    world.DelayNext("report_join_lan_channel_notify", 1s);
    for (const uint32_t heard : {1, 2}) {
        EXPECT_EQ(Choose(heard), SDKERR_SUCCESS);
        sim::Settle();
    }
    OutcomesAfter(1s);
    world.ClearCalls();
    EXPECT_EQ(Choose(1), SDKERR_SUCCESS);
    sim::Settle();
    const auto leave = world.LastCall("leaveRoomById");
    ASSERT_TRUE(leave);
    EXPECT_EQ(leave->args[0], "room-123-2");
}

/// The signature must be renewed for the language that was chosen last. For the number of the original sound,
/// the servers would name the main media room again.
TEST_F(ChosenLanguage, IsRestoredRightAfterTheChoice) {
    EXPECT_EQ(Choose(1), SDKERR_SUCCESS);
    sim::Settle();
    world.DelayNext("joinRoom", 3s);
    EXPECT_EQ(Choose(2), SDKERR_SUCCESS);
    sim::Settle();
    world.FailNext("refresh_rtc_signature", 7);  // or the servers would name that room for ever
    conf->RejoinMedia(1);
    sim::Settle();
    const auto question = world.LastCall("refresh_rtc_signature");
    ASSERT_TRUE(question);
    EXPECT_EQ(question->args[2], "2");
}

/// The main media room is on another server now, so the library first has to find the server of the language.
/// Meanwhile the user goes back to the original sound.
TEST_F(ChosenLanguage, CanBeLeftBeforeItsServerIsFound) {
    conf->RejoinMedia(1);
    sim::Settle();
    EXPECT_EQ(Choose(1), SDKERR_SUCCESS);
    sim::Settle();
    world.ClearCalls();
    world.DelayNext("server_state_detect", 3s);
    for (const uint32_t heard : {2, 1}) {
        EXPECT_EQ(Choose(heard), SDKERR_SUCCESS);
        sim::Settle();
    }
    OutcomesAfter(3s);
    EXPECT_FALSE(world.Calls("server_state_detect").empty());
    EXPECT_THAT(world.Calls("joinRoom"), IsEmpty());
}

}  // namespace
