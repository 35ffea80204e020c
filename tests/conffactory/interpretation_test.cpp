// The media rooms of interpreted languages, which exist beside the conference's main media room.

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/event_handler.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/confctrl.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/request_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/nmx.h"
#include "sim/notices.h"
#include "support/breakout_confs.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

const std::vector<std::string> kLanguages = {"de", "fr", "es", "it"};

/// The servers' name for the room of a language. Other names stay as they are.
std::string RoomOf(const std::string& language) {
    const auto found = std::ranges::find(kLanguages, language);
    return found == kLanguages.end() ? language : "room-1-" + std::to_string(found - kLanguages.begin() + 2);
}
std::string LanguageOf(const std::string& room) {
    const auto found = std::ranges::find(kLanguages, room, RoomOf);
    return found == kLanguages.end() ? room : *found;
}

struct Rooms {
    std::string heard;
    std::string spoken;
    std::string silent;
};
enum Who { kListener, kNewInterpreter, kInterpreter };  // a new interpreter has just accepted the task
struct Choice {
    const char* name;
    Who who;
    Rooms before;
    Rooms wanted;  ///< the rooms that the servers name
    std::vector<std::string> done;
    const char* relay = nullptr;  ///< a relay other than the conference's
};

class Interpretation : public JoiningUser, public testing::WithParamInterface<Choice> {
protected:
    Interpretation() {
        Join(conf.Id());
        sim::Settle();
        oko_confctrl_register_process_notifiy(&Hear);
        tagQvoLanguageChannelParam german{1, 2, 2, 0, 0};
        qvo_conf_set_language_channel(&german);
        sim::Settle();
    }
    /// Fills in the room of a language. All rooms are reached in the same way, so the rest is copied from the
    /// first one.
    static void NameRoom(tagCONFCTRL_S_RTC_JOIN_INFO& room, const std::string& language) {
        room = s_room;
        if (GetParam().relay) CopyText(room.mrcDomain, GetParam().relay);
        CopyText(room.roomId, RoomOf(language));
    }
    std::vector<std::string> Done() {
        sim::Settle();
        std::vector<std::string> done;
        for (const sim::Call& call : world.Calls()) {
            if (call.operation == "joinRoom") done.push_back("join " + LanguageOf(call.args[0]));
            if (call.operation == "leaveRoomById") done.push_back("leave " + LanguageOf(call.args[0]));
            if (call.operation == "setRoomUserRole")
                done.push_back(RoleName(call.args[1]) + LanguageOf(call.args[0]));
            if (call.operation == "report_join_lan_channel_notify") {
                const auto rooms = call.As<tagCONFCTRL_S_REPORT_LANGUAGE_CHANNEL_PARAM>();
                done.push_back("report " + LanguageOf(rooms.listenRoomId) + " " +
                               LanguageOf(rooms.speakRoomId) + " " + std::to_string(rooms.mode));
            }
        }
        return done;
    }
    static std::string RoleName(const std::string& role) {
        using namespace sorvik::nmx;
        switch (std::stoul(role)) {
            case SRTC_ROLE_LANGUAGE_SPEAKING_LISTENER:
                return "hear and speak ";
            case SRTC_ROLE_LANGUAGE_SPEAKER:
                return "speak ";
            case SRTC_ROLE_LANGUAGE_INTERPRETER_LISTENING:
                return "hear ";
            case SRTC_ROLE_LANGUAGE_SILENT:
                return "silent ";
            default:
                return role + " ";
        }
    }

    sim::Conference conf = world.AddConference({.id = "1", .interpretation = kLanguages});

private:
    static void Hear(uint32_t event, uint32_t param1, uint32_t param2, void* record, uint32_t length) {
        if (event != CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY || s_room.roomId[0]) {
            return MsgCenter::OnOkoConfctrlNotify(event, param1, param2, record, length);
        }
        s_room = static_cast<const tagCONFCTRL_S_LANGUAGE_ROOM_INFO*>(record)->speakRoom;
    }
    static inline tagCONFCTRL_S_RTC_JOIN_INFO s_room{};
};

TEST_P(Interpretation, JoinsAndLeavesOnlyTheNeededRooms) {
    const Choice& choice = GetParam();
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, choice.who != kListener);
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, choice.who != kListener);
    sim::Settle();
    OnLogic([&] {
        NMXAdaptor::UpdateRoomInfo(RoomOf(choice.before.heard), 1, NMXAdaptor::kListenRoom);
        NMXAdaptor::UpdateRoomInfo(RoomOf(choice.before.spoken), 2, NMXAdaptor::kSpeakRoom);
        NMXAdaptor::UpdateRoomInfo(RoomOf(choice.before.silent), 3, NMXAdaptor::kSilentRoom);
    });
    world.ClearCalls();
    tagCONFCTRL_S_LANGUAGE_ROOM_INFO wanted{};
    NameRoom(wanted.listenRoom, choice.wanted.heard);
    NameRoom(wanted.speakRoom, choice.wanted.spoken);
    NameRoom(wanted.silentRoom, choice.wanted.silent);
    wanted.isConfirmedByClient = choice.who == kNewInterpreter;
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_NMX_INTERRET_JOINROOM_NOTIFY, 0, 0, wanted);
    EXPECT_EQ(Done(), choice.done);
}

const Choice kChoices[] = {
    {"ListenerReturnsToTheOriginalSound",
     kListener,
     {"de", "", ""},
     {"", "1_floor", ""},
     {"leave de", "report 1_floor 1_floor 2"}},
    {"ListenerChoosesAnotherLanguage",
     kListener,
     {"de", "", ""},
     {"", "fr", ""},
     {"leave de", "join fr", "report fr fr 1"}},
    {"InterpreterBegins",
     kNewInterpreter,
     {"es", "", ""},
     {"", "de", "fr"},
     {"leave es", "join fr", "join de", "report  de 1"}},
    {"InterpreterBeginsOnAnotherRelay",
     kNewInterpreter,
     {"", "", ""},
     {"", "de", "fr"},
     {"join fr", "join de", "report  de 1"},
     "relay2.qvo.example"},
    {"InterpreterBeginsAgainInTheOtherDirection",
     kNewInterpreter,
     {"", "de", "fr"},
     {"", "fr", "de"},
     {"leave fr", "silent de", "join fr", "report  fr 1"}},
    {"InterpreterHearsAThirdLanguage",
     kInterpreter,
     {"es", "de", "fr"},
     {"it", "", ""},
     {"leave es", "join it", "report it de 0"}},
    {"InterpreterHearsTheOtherLanguageOfTheTask",
     kInterpreter,
     {"es", "de", "fr"},
     {"fr", "", ""},
     {"hear fr", "leave es", "report fr de 0"}},
    {"InterpreterHearsTheSpokenLanguage",
     kInterpreter,
     {"es", "de", "fr"},
     {"de", "", ""},
     {"hear and speak de", "leave es", "report de de 0"}},
    {"InterpreterChangesDirection",
     kInterpreter,
     {"es", "de", "fr"},
     {"", "fr", ""},
     {"silent de", "speak fr", "report es fr 1"}},
    {"InterpreterSwapsHeardAndSpokenLanguage",
     kInterpreter,
     {"fr", "de", "fr"},
     {"de", "fr", ""},
     {"silent fr", "hear and speak de", "report de de 0", "hear de", "speak fr", "report de fr 1"}},
    {"InterpreterSpeaksTheHeardLanguage",
     kInterpreter,
     {"fr", "de", "fr"},
     {"", "fr", ""},
     {"hear and speak fr", "silent de", "report fr fr 1"}},
    {"InterpreterStopsSpeakingTheHeardLanguage",
     kInterpreter,
     {"de", "de", "fr"},
     {"", "fr", ""},
     {"hear de", "speak fr", "report de fr 1"}},
    {"InterpreterHearsAThirdInsteadOfTheSpokenLanguage",
     kInterpreter,
     {"de", "de", "fr"},
     {"es", "", ""},
     {"speak de", "join es", "report es de 0"}},
};
/// Languages that are chosen through the API. Channel 1 is the conference's own language.
class Languages : public JoiningUser {
protected:
    Languages() {
        Join(conf.Id());
        sim::Settle();
    }
    /// The host asks the user to interpret, and the user accepts.
    void BeginToInterpret() {
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
        EXPECT_EQ(qvo_conf_interpreter_confirm(1), 0);
        sim::Settle();
    }
    void Choose(uint32_t isInterpreter, uint32_t heard, uint32_t spoken) {
        tagQvoLanguageChannelParam channels{isInterpreter, heard, spoken, 0, 0};
        EXPECT_EQ(qvo_conf_set_language_channel(&channels), 0);
        sim::Settle();
    }
    std::vector<std::string> Calls(const char* operation) {
        std::vector<std::string> rooms;
        for (const sim::Call& call : world.Calls(operation)) rooms.push_back(LanguageOf(call.args[0]));
        world.ClearCalls();
        return rooms;
    }
    /// The user's roles in the language rooms, as the media engine was told.
    std::vector<std::string> Roles() {
        std::vector<std::string> roles;
        for (const sim::Call& call : world.Calls("setRoomUserRole")) {
            roles.push_back(LanguageOf(call.args[0]) + ' ' + call.args[1]);
        }
        return roles;
    }
    sim::Conference conf = world.AddConference({.id = "1", .interpretation = kLanguages});
};

TEST_F(Languages, ListenerJoinsAndLeavesTheRoomOfALanguage) {
    world.ClearCalls();
    Choose(0, 3, 1);
    EXPECT_THAT(Calls("joinRoom"), testing::ElementsAre("fr"));
    Choose(0, 1, 1);
    EXPECT_THAT(world.Calls("joinRoom"), testing::IsEmpty());
    EXPECT_THAT(Calls("leaveRoomById"), testing::Contains("fr"));
    EXPECT_EQ(conf.User().Record().listenChannel, 1u);
}

TEST_F(Languages, ChoiceSucceedsAlsoWhenOneAnswerIsLost) {
    application.Heard();
    world.LoseNext("set_language_channel");
    Choose(0, 3, 1);
    EXPECT_THAT(application.Heard(), testing::Contains("OnSetLanguageChannelResult 0  3"));
}

/// A new role needs new signatures for all rooms, also for the main one. The user chooses a language
/// meanwhile.
TEST_F(Languages, ChoiceDuringARoleChangeReachesTheServers) {
    using std::chrono_literals::operator""ms;
    sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Host});
    for (const bool isChoiceSlow : {false, true}) {
        anna.SwitchRole(conf.User(), sim::Role::Audience);
        sim::Settle();
        Choose(0, 1, 1);
        for (int i = 0; i < 2; ++i) world.DelayNext("refresh_rtc_signature", 200ms);
        anna.SwitchRole(conf.User(), sim::Role::Attendee);
        sim::Settle();
        if (isChoiceSlow) world.BreakSignalling();
        Choose(0, 2, 1);
        OutcomesAfter(200ms);
        world.HealSignalling();
        sim::Settle();
        EXPECT_EQ(conf.User().Record().listenChannel, 2u) << isChoiceSlow;
    }
}

/// When a host lets the user in again, the library restores the earlier language. If the user chooses another
/// one inside any of the reports, that choice must hold.
TEST_F(Languages, ChoiceInsideAnyReportAfterTheWaitingRoomHolds) {
    sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Host});
    for (const auto& [before, chosen] : std::map<uint32_t, uint32_t>{{1, 2}, {2, 1}, {3, 2}}) {
        for (size_t report = 1; report <= 30; ++report) {
            Choose(0, before, 1);
            anna.MoveToWaitingRoom(conf.User());
            sim::Settle();
            application.Heard();
            int result = -1;
            application.CallDuringReport(report, [&result, chosen = chosen] {
                tagQvoLanguageChannelParam channels{0, chosen, 1, 0, 0};
                result = qvo_conf_set_language_channel(&channels);
            });
            anna.LetIn(conf.User());
            OutcomesAfter(std::chrono::seconds(3));
            application.CallDuringReport(0, {});  // there may be fewer reports
            if (result) continue;
            EXPECT_EQ(conf.User().Record().listenChannel, chosen) << before << ' ' << report;
        }
    }
}

/// If the chosen language is not interpreted any more, the servers name the main media room. Here they do so
/// before they answer the request.
TEST_F(Languages, UserHearsOriginalSoundWhenInterpretationHasEnded) {
    constexpr uint32_t kGone = 9;
    Choose(0, 3, 1);
    world.ClearCalls();
    world.DelayNext("set_language_channel", std::chrono::seconds(1));
    Choose(0, kGone, 1);
    EXPECT_THAT(Calls("leaveRoomById"), testing::Contains("fr"));
    EXPECT_EQ(conf.User().Record().listenChannel, 1u);
}

/// The media engine never answers the joins of the interpreter's rooms. The interpreter chooses other
/// languages before the library notices. The task must be given back all the same.
TEST_F(Languages, TaskEndsWhenInterpreterCannotJoinTheRooms) {
    using namespace std::chrono_literals;
    for (const uint32_t heard : {1, 2, 4}) {
        for (int room = 0; room < 2; ++room) world.LoseNext("joinRoom");
        BeginToInterpret();
        Choose(1, heard, 2);
        application.Heard();
        for (int i = 0; i < 31; ++i) {
            sim::Clock::Advance(1s);
            sim::Settle();
        }
        EXPECT_THAT(application.Heard(),
                    testing::Contains(testing::StartsWith("OnInterpreterConfirmResult 414100003")));
        EXPECT_FALSE(conf.User().Record().hasConfirm);
    }
}

/// The user begins to interpret while the media engine is still joining the room of a language. The task
/// needs the same room.
TEST_F(Languages, TaskCanUseARoomThatIsStillBeingJoined) {
    using namespace std::chrono_literals;
    world.DelayNext("joinRoom", 4s);
    Choose(0, 2, 1);
    world.DelayNext("joinRoom", 0s);
    world.DelayNext("joinRoom", 5s);
    BeginToInterpret();
    Choose(1, 4, 2);
    world.ClearCalls();
    for (int i = 0; i < 6; ++i) OutcomesAfter(1s);
    EXPECT_TRUE(conf.User().Record().hasConfirm);
    const auto role = world.LastCall("setRoomUserRole");
    ASSERT_TRUE(role);
    EXPECT_EQ(LanguageOf(role->args[0]), "de");
    EXPECT_EQ(role->args[1], std::to_string(sorvik::nmx::SRTC_ROLE_LANGUAGE_SPEAKER));
}

/// The media engine has joined the room already, because of a join that was given up. Its refusal to join
/// again counts as a success.
TEST_F(Languages, EngineAnswerThatUserHasJoinedAlreadyIsASuccess) {
    constexpr int kJoinedAlready = 90000051;
    const auto expect = [&](uint32_t heard, uint32_t spoken) {
        sim::Clock::Advance(std::chrono::seconds(3));
        sim::Settle();
        EXPECT_EQ(conf.User().Record().listenChannel, heard);
        EXPECT_EQ(conf.User().Record().speakChannel, spoken);
        EXPECT_THAT(application.Heard(), testing::Not(testing::Contains(testing::ContainsRegex(
                                             "^On(SetLanguageChannel|InterpreterConfirm)Result [^0]"))));
    };
    world.FailNext("joinRoom", kJoinedAlready);
    Choose(0, 4, 1);
    expect(4, 1);
    for (int room = 0; room < 2; ++room) world.FailNext("joinRoom", kJoinedAlready);
    BeginToInterpret();
    EXPECT_TRUE(conf.User().Record().hasConfirm);
    world.FailNext("joinRoom", kJoinedAlready);
    Choose(1, 4, 2);
    expect(4, 2);
    for (int room = 0; room < 3; ++room) {  // the main room comes first
        world.DelayNext("refresh_rtc_signature", std::chrono::seconds(1));
    }
    world.ClearCalls();
    conf.RejoinMedia(1);
    sim::Settle();
    EXPECT_THAT(Calls("joinRoom"), testing::SizeIs(1));
    for (int room = 0; room < 3; ++room) world.FailNext("joinRoom", kJoinedAlready);
    expect(4, 2);
    EXPECT_TRUE(conf.User().Record().hasConfirm);
    EXPECT_THAT(Calls("joinRoom"), testing::SizeIs(3));
}

/// The host takes the task back and gives it again. The media engine has lost the first joins, so the library
/// must repeat them.
TEST_F(Languages, RoomsAreJoinedAgainForATaskAcceptedTwice) {
    for (int room = 0; room < 2; ++room) world.LoseNext("joinRoom");
    BeginToInterpret();
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
    BeginToInterpret();
    for (int i = 0; i < 31; ++i) OutcomesAfter(std::chrono::seconds(1));
    EXPECT_TRUE(conf.User().Record().hasConfirm);
}

TEST_F(Languages, InterpreterCanChangeDirectionRepeatedly) {
    sim::Participant user = conf.User();
    user.Set(&tagCONFCTRL_S_PARTICIPANT::firstLanguage, 2);
    user.Set(&tagCONFCTRL_S_PARTICIPANT::secondLanguage, 3);
    BeginToInterpret();
    for (const uint32_t spoken : {2, 3, 2, 3}) {
        Choose(1, 3, spoken);
        EXPECT_EQ(user.Record().speakChannel, spoken);
        const auto told = application.Last<QVOSDK::tagInterpreterInfo>();
        EXPECT_THAT(std::vector({told.firstLanguage, told.secondLanguage, told.listenChannel}),
                    testing::ElementsAre(2, 3, 3));
        EXPECT_EQ(told.speakChannel, spoken);
    }
    for (const uint32_t spoken : {2, 3, 2}) {
        const uint32_t heard = spoken == 2 ? 3 : 2;
        Choose(1, heard, spoken);
        EXPECT_EQ(user.Record().speakChannel, spoken);
        EXPECT_EQ(user.Record().listenChannel, heard);
    }
}

/// The room refuses the interpreter. If the same language is chosen again, the library must join the room,
/// and not just report a success.
TEST_F(Languages, InterpreterCanChooseAgainAfterARoomRefusal) {
    BeginToInterpret();
    const std::function<void()> kRefusals[] = {
        [&] { world.FailNext("joinRoom", 7); },
        [&] { world.RefuseNext("joinRoom", 7); },
    };
    for (const auto& refuse : kRefusals) {
        refuse();
        Choose(1, 4, 2);
        world.ClearCalls();
        Choose(1, 4, 2);
        EXPECT_THAT(Calls("joinRoom"), testing::ElementsAre("es"));
        Choose(1, 1, 2);
    }
}

/// The host gives the interpreter other languages, and asks again. The interpreter must leave the old rooms,
/// and would be heard there otherwise. Before each new task, the interpreter hears and speaks the same
/// language.
TEST_F(Languages, InterpreterWithNewTaskLeavesTheOldRooms) {
    sim::Participant user = conf.User();
    user.Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    std::vector<std::string> before;
    for (const uint32_t spoken : {2, 4, 2}) {
        user.Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
        user.Set(&tagCONFCTRL_S_PARTICIPANT::firstLanguage, spoken);
        user.Set(&tagCONFCTRL_S_PARTICIPANT::secondLanguage, spoken + 1);
        sim::Settle();
        world.ClearCalls();
        EXPECT_EQ(qvo_conf_interpreter_confirm(1), 0);
        sim::Settle();
        EXPECT_TRUE(user.Record().hasConfirm);
        EXPECT_THAT(Calls("leaveRoomById"), testing::UnorderedElementsAreArray(before));
        before = {kLanguages[spoken - 2], kLanguages[spoken - 1]};
        Choose(1, spoken, spoken);
    }
}

/// An interpreter needs the two rooms of the task, and may listen to a third one. When the servers take the
/// third one away, the library must leave only that room, also if the servers have never confirmed it.
TEST_F(Languages, InterpreterLeavesOnlyTheRoomThatServersTakeAway) {
    BeginToInterpret();
    for (const bool isNoted : {true, false}) {
        if (!isNoted) world.LoseNext("report_join_lan_channel_notify");
        Choose(1, 4, 2);
        if (!isNoted) OutcomesAfter(std::chrono::seconds(31));
        world.ClearCalls();
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::listenChannel, 1);
        sim::Settle();
        EXPECT_THAT(Calls("leaveRoomById"), testing::ElementsAre("es"));
    }
}

/// The conference's own language is spoken in the main media room, which is joined already and must not be
/// joined again.
TEST_F(Languages, InterpreterCanSpeakTheConferencesOwnLanguage) {
    sim::Participant user = conf.User();
    user.Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    user.Set(&tagCONFCTRL_S_PARTICIPANT::firstLanguage, 1);
    sim::Settle();
    world.ClearCalls();
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), 0);
    sim::Settle();
    EXPECT_THAT(Calls("joinRoom"), testing::ElementsAre("de"));
    for (const uint32_t spoken : {1, 2, 1}) {
        world.ClearCalls();
        Choose(1, 3 - spoken, spoken);
        EXPECT_THAT(world.Calls("report_join_lan_channel_notify"), testing::Not(testing::IsEmpty()));
        EXPECT_THAT(Calls("joinRoom"), testing::Each(testing::AnyOf("de", "fr")));
        EXPECT_EQ(user.Record().speakChannel, spoken);
    }
    Choose(1, 1, 1);
    Choose(1, 3, 2);  // both change at once
    EXPECT_EQ(user.Record().listenChannel, 3u);
    EXPECT_EQ(user.Record().speakChannel, 2u);
}

/// The host changes the task, and takes it away before the user has accepted the new one.
TEST_F(Languages, UserLeavesTheRoomsOfATaskTakenAway) {
    sim::Participant user = conf.User();
    BeginToInterpret();
    user.Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
    sim::Settle();
    world.ClearCalls();
    user.Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
    sim::Settle();
    EXPECT_THAT(Calls("leaveRoomById"), testing::UnorderedElementsAre("de", "fr"));
}

/// The servers take the task away and give it back, and keep the confirmation. The user has left the rooms
/// meanwhile, and must not be listed as an interpreter.
TEST_F(Languages, UserIsAskedAgainForATaskThatComesBack) {
    sim::Participant user = conf.User();
    BeginToInterpret();
    user.Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
    sim::Settle();
    application.Heard();
    user.Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    EXPECT_FALSE(user.Record().hasConfirm);
    EXPECT_EQ(application.Last<QVOSDK::tagInterpreterInfo>().interpreterState, 1u);
    EXPECT_THAT(application.Heard(),
                testing::Not(testing::Contains(testing::StartsWith("OnInterpreterConfirmResult"))));
    world.ClearCalls();
    BeginToInterpret();
    EXPECT_THAT(Calls("joinRoom"), testing::UnorderedElementsAre("de", "fr"));
}

/// The user loses the task during a rejoin, and the first list after the break tells it.
TEST_F(Languages, UserLeavesTheRoomsOfATaskTakenAwayDuringRejoin) {
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    world.DelayNext("joinRoom", std::chrono::seconds(1));
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), 0);
    sim::Settle();
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
    world.ClearCalls();
    OutcomesAfter(std::chrono::seconds(1));
    EXPECT_THAT(Calls("leaveRoomById"), testing::UnorderedElementsAre("de", "fr"));
}

/// The interpreter has left the room that lost its connection. The other rooms still have theirs, so nothing
/// must be joined again.
TEST_F(Languages, LostRoomThatInterpreterHasLeftIsNotRejoined) {
    using namespace sorvik::nmx;
    BeginToInterpret();
    Choose(1, 4, 2);
    sim::RaiseNmxEvent([](ISRTCEngineEventHandler& events) {
        events.onConnectStateChange(RoomOf("es").c_str(), SRTC_CONN_FAILED, SRTC_CONN_REASON_LOST, "");
    });
    sim::Settle();
    Choose(1, 1, 2);
    world.ClearCalls();
    for (int i = 0; i < 4; ++i) OutcomesAfter(std::chrono::seconds(5));
    EXPECT_THAT(Calls("leaveRoomById"), testing::IsEmpty());
}

/// Two rooms have lost their connections. The interpreter leaves one of them, but still needs the other,
/// which must be joined again.
TEST_F(Languages, LostRoomThatInterpreterNeedsIsRejoined) {
    using namespace sorvik::nmx;
    BeginToInterpret();
    Choose(1, 4, 2);
    for (const char* lost : {"de", "es"}) {
        sim::RaiseNmxEvent([lost](ISRTCEngineEventHandler& events) {
            events.onConnectStateChange(RoomOf(lost).c_str(), SRTC_CONN_FAILED, SRTC_CONN_REASON_LOST, "");
        });
    }
    sim::Settle();
    Choose(1, 1, 2);
    world.ClearCalls();
    for (int i = 0; i < 4; ++i) OutcomesAfter(std::chrono::seconds(5));
    EXPECT_THAT(Calls("joinRoom"), testing::Contains("de"));
}

/// The host takes the task away. The servers may go on listing the user's languages.
static void LoseTask(sim::Participant user, bool areLanguagesListed) {
    tagCONFCTRL_S_PARTICIPANT record = user.Record();
    record.isInterpreter = record.hasConfirm = 0;
    if (!areLanguagesListed) record.listenChannel = record.speakChannel = 1;
    user.SetRecord(record);
    sim::Settle();
}

/// After losing the task, the user hears the original sound. This must stay so after a break.
TEST_F(Languages, FormerInterpreterHearsOriginalSoundAfterABreak) {
    BeginToInterpret();
    Choose(1, 4, 3);
    LoseTask(conf.User(), false);
    world.ClearCalls();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(std::chrono::seconds(3));
    EXPECT_THAT(Calls("joinRoom"), testing::ElementsAre("room-1_floor"));
}

TEST_F(Languages, LanguageThatServersTookAwayIsNotRestored) {
    for (const bool isInterpreter : {false, true}) {
        if (isInterpreter) BeginToInterpret();
        Choose(isInterpreter, 4, isInterpreter ? 2 : 1);
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::listenChannel, 1);
        sim::Settle();
        world.ClearCalls();
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        OutcomesAfter(std::chrono::seconds(3));
        EXPECT_THAT(Calls("joinRoom"), testing::Not(testing::Contains("es")));
        EXPECT_EQ(conf.User().Record().listenChannel, 1u);
        EXPECT_EQ(conf.User().Record().speakChannel, isInterpreter ? 2u : 1u);
    }
}

/// The list that has the user in the original sound comes after the user's new choice. The choice must hold
/// after a break.
TEST_F(Languages, LanguageThatUserChoseAgainIsRestored) {
    Choose(0, 3, 1);
    OnLogic([&] {
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::listenChannel, 1);
        tagQvoLanguageChannelParam again{0, 3, 1, 0, 0};
        EXPECT_EQ(qvo_conf_set_language_channel(&again), 0);
    });
    sim::Settle();
    world.ClearCalls();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(std::chrono::seconds(3));
    EXPECT_THAT(Calls("joinRoom"), testing::Contains("fr"));
}

TEST_F(Languages, FormerInterpreterIsListedInOriginalSound) {
    for (const bool isTakenInTwoUpdates : {false, true}) {
        BeginToInterpret();
        Choose(1, 4, 3);
        if (isTakenInTwoUpdates) conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
        sim::Settle();
        LoseTask(conf.User(), true);
        EXPECT_EQ(conf.User().Record().listenChannel, 1u) << isTakenInTwoUpdates;
    }
}

TEST_F(Languages, InterpreterCanSpeakTheLanguageHeardBefore) {
    Choose(0, 2, 1);
    BeginToInterpret();
    Choose(1, 2, 2);
    EXPECT_EQ(conf.User().Record().speakChannel, 2u);
    const auto role = world.LastCall("setRoomUserRole");
    ASSERT_TRUE(role);
    EXPECT_EQ(role->args[1], std::to_string(sorvik::nmx::SRTC_ROLE_LANGUAGE_SPEAKING_LISTENER));
}

/// The host changes the task, and the user does not accept the new one.
TEST_F(Languages, FormerInterpreterCanListenToTheLanguages) {
    sim::Participant user = conf.User();
    BeginToInterpret();
    Choose(1, 3, 2);
    user.Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
    sim::Settle();
    world.ClearCalls();
    EXPECT_EQ(qvo_conf_interpreter_confirm(0), 0);
    sim::Settle();
    EXPECT_THAT(Calls("leaveRoomById"), testing::UnorderedElementsAre("de", "fr"));
    EXPECT_EQ(user.Record().listenChannel, 1u);
    std::vector<std::string> before;
    for (const uint32_t heard : {3, 2}) {
        world.ClearCalls();
        Choose(0, heard, 1);
        EXPECT_THAT(Calls("leaveRoomById"), testing::UnorderedElementsAreArray(before));
        before = {kLanguages[heard - 2]};
        EXPECT_EQ(user.Record().listenChannel, heard);
    }
}

/// The user gives two different answers to the host's request. Only the last one counts. The user listened to
/// Spanish before.
TEST_F(Languages, LastOfTwoAnswersToTheHostCounts) {
    Choose(0, 4, 1);
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    for (const bool isAccepted : {false, true}) {
        world.ClearCalls();
        world.BreakSignalling();
        for (const bool answer : {!isAccepted, isAccepted})
            EXPECT_EQ(qvo_conf_interpreter_confirm(answer), 0);
        sim::Settle();
        world.HealSignalling();
        sim::Settle();
        EXPECT_EQ(conf.User().Record().hasConfirm, isAccepted);
        EXPECT_EQ(conf.User().Record().listenChannel, 1u);
        EXPECT_THAT(Calls("joinRoom"), testing::SizeIs(isAccepted ? 2 : 0));
    }
}

/// An interpreter keeps the languages of the task in every kind of rejoin, and a third one to listen to as
/// well.
TEST_F(Languages, InterpretersLanguagesAreRestoredInEveryRejoin) {
    using namespace sorvik::nmx;
    sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Host});
    BeginToInterpret();
    const std::function<void()> kRejoins[] = {
        [&] {
            anna.MoveToWaitingRoom(conf.User());
            sim::Settle();
            anna.LetIn(conf.User());
        },
        [] { OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); }); },
        [&] { conf.RejoinMedia(1); },
    };
    for (const uint32_t heard : {1, 2, 4}) {
        Choose(1, heard, 3);
        std::map<std::string, int> wanted{{"de", SRTC_ROLE_LANGUAGE_SILENT},
                                          {"fr", SRTC_ROLE_LANGUAGE_SPEAKER}};
        if (heard != 1) wanted[kLanguages[heard - 2]] = SRTC_ROLE_LANGUAGE_INTERPRETER_LISTENING;
        for (const auto& enterAgain : kRejoins) {
            world.ClearCalls();
            enterAgain();
            OutcomesAfter(std::chrono::seconds(3));
            std::map<std::string, int> roles;
            for (const sim::Call& call : world.Calls()) {
                const bool isJoin = call.operation == "joinRoom";
                if (!isJoin && call.operation != "setRoomUserRole") continue;
                const std::string language = LanguageOf(call.args[0]);
                if (language != call.args[0]) roles[language] = std::stoi(call.args[isJoin ? 2 : 1]);
            }
            EXPECT_EQ(roles, wanted) << heard;
            EXPECT_EQ(conf.User().Record().speakChannel, 3u);
        }
    }
}

/// The interpreter changes the direction before the media engine has joined both rooms.
TEST_F(Languages, InterpreterCanChangeDirectionBeforeRoomsAreJoined) {
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    for (const int seconds : {0, 1}) world.DelayNext("joinRoom", std::chrono::seconds(seconds));
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), 0);
    sim::Settle();
    Choose(1, 1, 3);
    OutcomesAfter(std::chrono::seconds(1));
    EXPECT_EQ(conf.User().Record().speakChannel, 3u);
    conf.RejoinMedia(1);
    OutcomesAfter(std::chrono::seconds(3));
    EXPECT_TRUE(conf.User().Record().hasConfirm)
        << "the interpreter must keep the task after the rejoin of both rooms";
}

/// The user chooses a language and then accepts the task to interpret. The servers hear of the language's
/// room when they have accepted the interpreter already.
TEST_F(Languages, AcceptedTaskReplacesAnEarlierChoice) {
    using namespace std::chrono_literals;
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    world.DelayNext("joinRoom", 1s);
    Choose(0, 4, 1);
    world.BreakSignalling();
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), 0);
    OutcomesAfter(1s);
    world.HealSignalling();
    sim::Settle();
    EXPECT_EQ(conf.User().Record().listenChannel, 1u) << "the interpreter must hear the original sound";
    Choose(1, 3, 2);
    EXPECT_EQ(conf.User().Record().listenChannel, 3u);
}

/// The media engine accepts the first half of a change and refuses the second. The library must undo the
/// first half, or the interpreter would not be heard at all.
TEST_F(Languages, HalfAChangeIsUndoneWhenTheEngineRefusesTheRest) {
    using namespace sorvik::nmx;
    sim::Participant user = conf.User();
    BeginToInterpret();
    Choose(1, 1, 2);
    world.ClearCalls();
    world.RefuseNext("setRoomUserRole", 0);
    world.RefuseNext("setRoomUserRole", 7);
    Choose(1, 1, 3);
    EXPECT_THAT(Roles(), testing::ElementsAre("de " + std::to_string(SRTC_ROLE_LANGUAGE_SILENT),
                                              "fr " + std::to_string(SRTC_ROLE_LANGUAGE_SPEAKER),
                                              "de " + std::to_string(SRTC_ROLE_LANGUAGE_SPEAKER)));
    EXPECT_EQ(user.Record().speakChannel, 2u);
    Choose(1, 1, 3);
    EXPECT_EQ(user.Record().speakChannel, 3u);
}

/// A change fails, and the media engine refuses at first to restore the old roles. The library must try
/// again, or the interpreter would be heard in the wrong language or in none.
TEST_F(Languages, OldRolesAreRestoredAlsoWhenEngineRefusesAtFirst) {
    using namespace sorvik::nmx;
    BeginToInterpret();
    Choose(1, 1, 2);
    for (const std::vector<int>& results : {std::vector{0, 0, 7}, std::vector{0, 7, 7}}) {
        if (results[1] == 0) world.FailNext("report_join_lan_channel_notify", 5);
        for (const int result : results) world.RefuseNext("setRoomUserRole", result);
        Choose(1, 1, 3);
        world.ClearCalls();
        OutcomesAfter(std::chrono::seconds(10));
        EXPECT_THAT(Roles(),
                    testing::UnorderedElementsAre("de " + std::to_string(SRTC_ROLE_LANGUAGE_SPEAKER),
                                                  "fr " + std::to_string(SRTC_ROLE_LANGUAGE_SILENT)));
    }
}

/// The media engine has not answered the joins of the interpreter's rooms. When their time limit ends, the
/// library is joining the rooms again already, so the task must stay.
TEST_F(Languages, TaskHoldsWhileTheRoomsAreRejoined) {
    using namespace std::chrono_literals;
    for (int room = 0; room < 2; ++room) world.LoseNext("joinRoom");
    BeginToInterpret();
    for (int i = 0; i < 28; ++i) OutcomesAfter(1s);
    for (int room = 0; room < 3; ++room) world.DelayNext("refresh_rtc_signature", 4s);
    conf.RejoinMedia(1);
    for (int i = 0; i < 10; ++i) OutcomesAfter(1s);
    EXPECT_TRUE(conf.User().Record().hasConfirm);
}

/// The user chooses a language and then moves to a breakout conference. No answer comes from the conference
/// that was left, so the library must report a failure.
TEST_F(Languages, ChoiceFailsWhenUserJoinsABreakoutConf) {
    OpenBreakoutConfs(conf, conf.Join({.name = "Harry", .role = sim::Role::Host}));
    for (const char* step : {"set_language_channel", "joinRoom"}) {
        world.DelayNext(step, std::chrono::seconds(1));
    }
    Choose(0, 3, 1);
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }), 0);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnSetLanguageChannelResult 411000038  4"));
}

/// The user chooses a language while joining a breakout conference, and then has to return. The language must
/// be asked for in the main conference.
TEST_F(Languages, ChoiceHoldsWhenTheBreakoutConfRefusesTheUser) {
    OpenBreakoutConfs(conf, conf.Join({.name = "Harry", .role = sim::Role::Host}));
    world.LoseNext("joinRoom");
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    EXPECT_EQ(OnLogic([&] { return ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf); }), 0);
    sim::Settle();
    Choose(0, 3, 1);
    sim::Clock::Advance(std::chrono::seconds(30));
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnSetLanguageChannelResult 0  3"));
}

/// The servers' answer about a language arrives when the user has chosen the next one. It must not be
/// reported as the result of the new choice, and the user cannot change that choice before the servers have
/// answered it.
TEST_F(Languages, LateAnswerIsNotTakenForTheNextChoice) {
    Choose(0, 2, 1);
    world.DelayNext("report_join_lan_channel_notify", std::chrono::seconds(1));
    Choose(0, 3, 1);
    application.Heard();
    world.BreakSignalling();  // the next request takes long
    Choose(0, 4, 1);
    sim::Clock::Advance(std::chrono::seconds(1));  // the answer about the earlier room
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Not(testing::Contains(testing::StartsWith("OnSetLanguage"))));
    tagQvoLanguageChannelParam back{0, 3, 1, 0, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&back), SDKERR_LANGUAGE_CHANNEL_PENDING);
    world.HealSignalling();
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains("OnSetLanguageChannelResult 0  4"));
    EXPECT_EQ(conf.User().Record().listenChannel, 4u);
}

INSTANTIATE_TEST_SUITE_P(, Interpretation, testing::ValuesIn(kChoices),
                         [](const auto& choice) { return std::string(choice.param.name); });

class WebinarLanguages : public JoiningUser {
protected:
    void ListenToGerman() {
        Join("1");
        sim::Settle();
        tagQvoLanguageChannelParam german{0, 2, 1, 0, 0};
        EXPECT_EQ(qvo_conf_set_language_channel(&german), 0);
        sim::Settle();
    }

    void Interpret() {
        Join("1", "member-1");
        sim::Settle();
        webinar.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
        sim::Settle();
        EXPECT_EQ(qvo_conf_interpreter_confirm(1), 0);
        sim::Settle();
    }

    sim::Conference webinar =
        world.AddConference({.id = "1", .isWebinar = true, .interpretation = kLanguages});
    sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
};

TEST_F(WebinarLanguages, SpeakingAudienceGetsANewRoleInMainRoomOnly) {
    Join("1");
    sim::Settle();
    for (const uint32_t heard : {2, 1}) {
        tagQvoLanguageChannelParam channels{0, heard, 1, 0, 0};
        EXPECT_EQ(qvo_conf_set_language_channel(&channels), 0);
        sim::Settle();
    }
    world.ClearCalls();
    oko_confctrl_allow_audience_speak(anna.Handle(), webinar.User().Id().c_str(), 1);
    sim::Settle();
    EXPECT_TRUE(world.LastCall("setUserRole"));
    EXPECT_THAT(world.Calls("setRoomUserRole"), testing::IsEmpty());
}

/// The media server changes at the same time as the user's role.
TEST_F(WebinarLanguages, LanguageRoomIsRejoinedWithTheNewRole) {
    using namespace sorvik::nmx;
    ListenToGerman();
    for (const auto& [role, wanted] : {std::pair{sim::Role::Attendee, SRTC_ROLE_LANGUAGE_LISTENER},
                                       std::pair{sim::Role::Audience, SRTC_ROLE_LANGUAGE_AUDIENCE}}) {
        world.ClearCalls();
        for (int room = 0; room < 4; ++room)
            world.DelayNext("refresh_rtc_signature", std::chrono::seconds(1));
        webinar.RejoinMedia(1);
        sim::Settle();
        anna.SwitchRole(webinar.User(), role);
        for (int second = 0; second < 4; ++second) OutcomesAfter(std::chrono::seconds(1));
        std::vector<std::string> roles;
        for (const sim::Call& join : world.Calls("joinRoom")) {
            if (join.args[0] == RoomOf("de")) roles.push_back(join.args[2]);
        }
        EXPECT_THAT(roles, testing::ElementsAre(std::to_string(wanted)));
    }
}

TEST_F(WebinarLanguages, InterpreterStateEndsInTheAudience) {
    Interpret();
    const auto state = [] {
        return OnLogic(
            [] { return qvoconflogic::CallbackToQvosdkHelper::GetSelfInterpre().interpreterState; });
    };
    EXPECT_EQ(state(), 2u);
    anna.SwitchRole(webinar.User(), sim::Role::Audience);
    sim::Settle();
    EXPECT_EQ(state(), 0u);
}

/// In the audience, the former interpreter hears the original sound, and the application must be told so.
TEST_F(WebinarLanguages, FormerInterpreterHearsOriginalSoundInTheAudience) {
    Interpret();
    tagQvoLanguageChannelParam spanish{1, 4, 2, 0, 0};
    EXPECT_EQ(qvo_conf_set_language_channel(&spanish), 0);
    sim::Settle();
    const auto heard = [] {
        return OnLogic([] { return qvoconflogic::CallbackToQvosdkHelper::GetSelfInterpre().listenChannel; });
    };
    EXPECT_EQ(heard(), 4u);
    anna.SwitchRole(webinar.User(), sim::Role::Audience);
    sim::Settle();
    EXPECT_EQ(heard(), 1u);
}

/// The user becomes an interpreter while the servers are still signing the user's new role for the language
/// that the user listened to.
TEST_F(WebinarLanguages, UserCanInterpretRightAfterAPromotion) {
    ListenToGerman();
    for (int room = 0; room < 2; ++room) world.DelayNext("refresh_rtc_signature", std::chrono::seconds(5));
    anna.SwitchRole(webinar.User(), sim::Role::Attendee);
    webinar.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    sim::Settle();
    EXPECT_EQ(qvo_conf_interpreter_confirm(1), 0);
    OutcomesAfter(std::chrono::seconds(5));
    EXPECT_EQ(world.LastCall("setRoomUserRole")->args[1],
              std::to_string(sorvik::nmx::SRTC_ROLE_LANGUAGE_SPEAKER));
}

/// A list with the interpreter's earlier languages comes late, as after a break. The new choice must hold.
TEST_F(Languages, LateListDoesNotUndoTheInterpretersChoice) {
    BeginToInterpret();
    world.ClearCalls();
    world.DelayNext("report_join_lan_channel_notify", std::chrono::seconds(1));
    Choose(1, 4, 2);
    for (const uint32_t heard : {1, 4}) {
        conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::listenChannel, heard);
        sim::Settle();
    }
    EXPECT_THAT(Calls("leaveRoomById"), testing::IsEmpty());
}

/// The media room has to be rejoined while the media engine is still joining the room of the language.
TEST_F(Languages, EngineKnowsOfTheInterpreterAfterAMediaRejoin) {
    sim::Interpret(conf, "fr");
    world.LoseNext("joinRoom");
    Choose(0, 3, 1);
    world.ClearCalls();
    conf.RejoinMedia(1);
    OutcomesAfter(std::chrono::seconds(1));
    const auto working = world.LastCall("setInterpreterWorking");
    ASSERT_TRUE(working);
    EXPECT_THAT(working->args, testing::ElementsAre(RoomOf("fr"), "1"));
}

TEST_F(Languages, InterpreterCanHearTheOriginalSoundAsWell) {
    sim::Participant user = conf.User();
    BeginToInterpret();
    Choose(1, 3, 2);
    for (const auto& [isIncluded, subType] : {std::pair{1U, 0U}, {0U, 0U}, {0U, 1U}, {0U, 0U}}) {
        tagQvoLanguageChannelParam channels{1, 3, 2, isIncluded, subType};
        EXPECT_EQ(qvo_conf_set_language_channel(&channels), 0);
        sim::Settle();
        EXPECT_EQ(user.Record().isListenOriginalVoice, isIncluded);
        EXPECT_EQ(user.Record().excludeOriginalVoiceSubType, subType);
        EXPECT_EQ(world.LastCall("setOriginalChannel")->args[0], std::to_string(isIncluded ? 2 : subType));
    }
}

}  // namespace
