// The user, other participants, the servers and the network act at random around shares. In the end, the
// application, the getters and the servers must agree on what is shared.

#include "join/joining_user.h"
#include "nmx_sdk/aux_messages.h"
#include "oko_conf_sdk/messages.h"
#include "qvo/capi/data.h"
#include "sharing/AuxDataConfMang.h"
#include "sim/data_conf.h"
#include "sim/devices.h"
#include "sim/nmx.h"
#include "sim/share.h"
#include "support/answer_faults.h"
#include "support/stories.h"

namespace {

using namespace std::chrono_literals;

// Only OverEngine makes the conference share over the engine. The other two ways share in a data
// conference and differ just in the media engine that is simulated.
enum class Way { OverEngine, InDataConf, InDataConfOfRtc };

void PrintTo(Way way, std::ostream* out) {
    // The value of way is the index, so the names must stand in the order of the enumerators. A
    // new way without a name here would read past the end of the array.
    static constexpr const char* kNames[] = {"OverEngine", "InDataConf", "InDataConfOfRtc"};
    *out << kNames[static_cast<size_t>(way)];
}

// Plays a random story and keeps score of it. GoOn and SpoilAnAnswer make things happen, Listen
// turns the notifications into four flags, and the test compares these with the servers and the
// getters. The choices come from one generator with the seed of the test parameter, so a failed
// story can be played again with the same seed.
class AnyShare : public JoiningUser, public testing::WithParamInterface<std::tuple<Way, int>> {
protected:
    // The members below are initialised before this body runs, so the conference and its two other
    // participants exist when the user joins.
    AnyShare() : JoiningUser(true) { Join("123"); }

    // Gives 0 to limit - 1, so the limit must not be 0. Each call moves the generator on: an added
    // or removed call changes all later choices of a seed.
    uint32_t Below(size_t limit) { return static_cast<uint32_t>(random() % limit); }
    bool IsSharing(const sim::Participant& who) {
        return who.Get(&tagCONFCTRL_S_PARTICIPANT::isSharing) != 0;
    }
    /// Anna can start a whiteboard only while there is none.
    bool IsBoardTaken() {
        // The only way to find out is to try. A start that succeeds is undone at once, but it may
        // still cause notifications, so the test listens again after this check.
        if (!sim::StartWhiteBoard(anna)) return true;
        sim::StopWhiteBoard(anna);
        return false;
    }

    void Listen() {
        sim::Settle();
        for (const std::string& text : application.Heard()) {
            const bool isEnd = text.starts_with("OnConfEnded");
            // This decides only what is printed in the story. The flags below are set from every
            // text, printed or not.
            const bool isMeant = isEnd || text.find("DataShar") != text.npos ||
                                 text.find("WhiteBoard") != text.npos || text.starts_with("OnJoinConf") ||
                                 text.find("Waiting") != text.npos || text.find("Reconnect") != text.npos;
            if (isMeant) story += "    " + text + '\n';
            if (text.starts_with("OnStartDataShareNotify 0")) isOwnShown = true;
            if (text.starts_with("OnDataSharingNotify")) isOtherShown = true;
            if (text.starts_with("OnDataShareStopNotify")) {
                isOwnShown = false;
                // Over the engine this text ends only the user's own share, and the list below
                // tells about the others. In a data conference it ends whichever share there was,
                // so both flags fall.
                if (way != Way::OverEngine) isOtherShown = false;
            }
            // The list tells the whole state: a text with "[0]" clears the flag and any other one
            // sets it, whatever was heard before.
            if (text.starts_with("OnAuxDataSharingListNotify")) isOtherShown = text.find("[0]") == text.npos;
            // The number differs in meaning. After a start it is the result, where 0 is success;
            // after a stop, 1 stands for the user's own whiteboard and 0 for that of somebody
            // else.
            if (text.starts_with("OnStartWhiteBoardNotify 0")) isOwnBoard = true;
            if (text.starts_with("OnStopWhiteBoardNotify 1")) isOwnBoard = false;
            if (text.starts_with("OnReceiveWhiteBoardNotify")) isOtherBoard = true;
            if (text.starts_with("OnStopWhiteBoardNotify 0")) isOtherBoard = false;
        }
    }
    /// Waits in steps, so that timers which start meanwhile run as well.
    void Wait(std::chrono::seconds time, std::chrono::seconds step = 1s) {
        // The first Settle lets work that is already due start its timers before the clock moves.
        // The step must be above 0, and it should divide the time, or the wait gets longer than
        // asked: 200s in steps of 4s are 50 rounds.
        for (sim::Settle(); time > 0s; time -= step) {
            sim::Clock::Advance(step);
            sim::Settle();
        }
        Listen();
    }

    void SpoilAnAnswer() {
        static constexpr const char* kOverEngine[] = {"startScreenShareAux", "startWbShareAux",
                                                      "StartCastShareParam", "stopScreenShareAux",
                                                      "stopWbShareAux",      "joinRoom"};
        static constexpr const char* kInDataConf[] = {"oko_conf_operate_token", "oko_conf_as_start",
                                                      "oko_conf_join", "get_data_conf_param",
                                                      "oko_conf_as_stop"};
        const std::string operation = way == Way::OverEngine ? kOverEngine[Below(std::size(kOverEngine))]
                                                             : kInDataConf[Below(std::size(kInDataConf))];
        uint32_t kind = Below(kAnswerFaults);
        // The library leaves a data conference alone that refuses the user, so its join is only late or
        // repeated here. The answer about a whiteboard also tells the end of the last one, so it is neither
        // late nor lost.
        if (operation == "oko_conf_join") kind = 3 + Below(2);
        if (operation == "startWbShareAux") kind = Below(2);
        // An end may be refused for as long as half a minute.
        const bool isEnd = operation.find("stop") != operation.npos || operation == "oko_conf_operate_token";
        // These refusals come on top of the one that SpoilNextAnswer adds below. Below(6) gives 0
        // to 5 of them.
        if (isEnd && kind == 0) {
            for (uint32_t i = Below(6); i > 0; --i) world.RefuseNext(operation, 7);
        }
        // The kind is the index here and is also cast to AnswerFault, so both must have the same
        // order. The join above gets 3 or 4, which is "delay" or "repeat"; the whiteboard gets 0
        // or 1, "refuse" or "fail".
        static constexpr const char* kKinds[] = {"refuse ", "fail ", "lose ", "delay ", "repeat "};
        story += std::string("(") + kKinds[kind] + operation + ")\n";
        SpoilNextAnswer(operation, static_cast<AnswerFault>(kind), random);
    }
    // Runs one entry of the table, chosen at random. An entry that stands twice, such as "board",
    // is twice as likely. The name is written to the story before the action runs, so what is
    // heard during the action stands below it. A changed table gives other stories for the same
    // seeds.
    void GoOn() {
        const bool isAux = way == Way::OverEngine;
        const std::pair<const char*, std::function<void()>> actions[] = {
            {"screen", [] { qvo_conf_start_multi_screen_share(0, 0, 0, 0); }},
            {"window", [&] { qvo_conf_start_multi_screen_share(0x1001 + Below(2), 0, 0, 0); }},
            {"board", [] { qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0); }},
            {"board", [] { qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0); }},
            {"camera", [] { qvo_conf_data_start_camera_share(0, 0, 0); }},
            {"plug", [] { sim::PlugDevice(sim::DeviceKind::Camera, "back"); }},
            {"unplug", [] { sim::UnplugDevice(sim::DeviceKind::Camera, "back"); }},
            {"stop", [] { qvo_conf_data_stop_share(); }},
            {"stop board", [] { qvo_conf_data_stop_whiteboard(); }},
            {"Anna shares", [&] { anna.StartShare(); }},
            {"Anna stops", [&] { anna.StopShare(); }},
            {"Anna's board",
             [&] { isAux ? sim::StartAuxWhiteBoard(anna) : void(sim::StartWhiteBoard(anna)); }},
            {"Anna's board ends", [&] { isAux ? sim::StopAuxWhiteBoard(anna) : sim::StopWhiteBoard(anna); }},
            {"waiting room", [&] { olga.MoveToWaitingRoom(conf.User()); }},
            {"let in", [&] { olga.LetIn(conf.User()); }},
            {"rejoin media", [&] { conf.RejoinMedia(1 + Below(3)); }},
            {"media break", [&] { world.BreakMedia(); }},
            {"media are back", [&] { world.HealMedia(); }},
            {"the connection breaks", [&] { world.BreakSignalling(); }},
            {"the connection is back", [&] { world.HealSignalling(); }},
            {"the share restarts",
             [&] {
                 // In a data conference the restart is this single event, and the return keeps the
                 // engine's messages out. Over the engine it is a pair of messages, the stop
                 // before the restart.
                 if (!isAux) return sim::RaiseDataConfEvent(CONF_MSG_ON_CONFERENCE_LEAVE, 5);
                 sim::RaiseAuxMessage(sorvik::nmx::AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY);
                 sim::RaiseAuxMessage(sorvik::nmx::AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY);
             }},
            {"the capture fails", [] { sim::HappenToShare(sim::ShareEvent::CaptureFailed, 1, 2); }},
            {"leave", [] { qvo_conf_leave_conf(); }},
            {"join", [&] { Join("123"); }},
            {"wait", [&] { Wait(std::chrono::seconds(1 << Below(5))); }},
            {"settle", [] { sim::Settle(); }},
        };
        const auto& [name, action] = actions[Below(std::size(actions))];
        story += std::string(name) + '\n';
        action();
        // Two times out of three nobody listens here, so the next action can come while the work
        // of this one is still pending.
        if (Below(3) == 0) Listen();
    }

    // Members are initialised in the order of their declaration. The conference reads way, and
    // Olga and Anna join through the conference, so this order must stay.
    const Way way = std::get<0>(GetParam());
    std::mt19937 random{static_cast<uint32_t>(std::get<1>(GetParam()))};
    sim::Conference conf = world.AddConference(
        {.id = "123",
         .engine = way == Way::InDataConfOfRtc ? sim::MediaEngine::Rtc : sim::MediaEngine::Nmx,
         .sharesOverEngine = way == Way::OverEngine});
    sim::Participant olga = conf.Join({.name = "Olga", .role = sim::Role::Host});
    sim::Participant anna = conf.Join("Anna");
    std::string story;
    // The four flags hold what the application would show, known from notifications alone. Only
    // Listen changes them, and they are carried over from round to round.
    bool isOwnShown = false;
    bool isOtherShown = false;
    bool isOwnBoard = false;
    bool isOtherBoard = false;
};

// Each of the six rounds has up to nine actions, one in four of them after a spoilt answer. Then
// all faults are healed, and the states are compared only after everything has come to rest.
TEST_P(AnyShare, IsTheSameForApplicationAndServers) {
    Wait(3s);
    for (int round = 0; round < 6; ++round) {
        story += "----\n";
        for (uint32_t i = Below(10); i > 0; --i) {
            if (Below(4) == 0) SpoilAnAnswer();
            GoOn();
        }
        world.Heal();
        Wait(200s, 4s);
        // The story may have left the user in the waiting room or outside the conference. Both are
        // put right before the second long wait, so that a late join gets as much time to settle
        // as the rest.
        olga.LetIn(conf.User());
        Wait(5s);
        if (!conf.User().IsPresent()) Join("123");
        Wait(200s, 4s);
        if (!conf.User().IsPresent()) continue;  // not in the conference: a later round will compare

        const bool isUser = IsSharing(conf.User());
        const bool isAnna = IsSharing(anna);
        if (way == Way::OverEngine) {
            const bool hasBoard = OnLogic([] { return AuxDataConfMang::GetInstance()->IsInWbSharing(); });
            EXPECT_EQ(isOwnShown, isUser) << story;
            // The list that sets isOtherShown counts the user's own share as well. If the user
            // alone shares, both flags are expected to be true.
            EXPECT_EQ(isOtherShown, isUser || isAnna) << story;
            EXPECT_EQ(hasBoard, isOwnBoard) << story;
        } else {
            // Here the check is only whether anybody shares, not who.
            EXPECT_EQ(isOwnShown || isOtherShown, isUser || isAnna) << story;
        }
        const bool isSending = OnLogic([] { return AuxDataConfMang::GetInstance()->IsInSendShare(); });
        // In a data conference the user's own whiteboard counts as sending too, although it is not
        // part of isUser there.
        EXPECT_EQ(isSending, isUser || (way != Way::OverEngine && isOwnBoard)) << story;
        EXPECT_EQ(isOwnBoard || isOtherBoard, IsBoardTaken()) << story;
        Listen();
        // A later round would build on a state that is already wrong, so the story ends with the
        // first failure.
        if (HasFailure()) return;
    }
}

// PrintToString uses PrintTo above: OverEngine with seed 3 becomes "OverEngine3". Way and seed
// together keep the names unique.
std::string NameOf(const testing::TestParamInfo<std::tuple<Way, int>>& info) {
    return testing::PrintToString(std::get<0>(info.param)) + std::to_string(std::get<1>(info.param));
}
INSTANTIATE_TEST_SUITE_P(
    , AnyShare,
    testing::Combine(testing::Values(Way::OverEngine, Way::InDataConf, Way::InDataConfOfRtc), StorySeeds(4)),
    NameOf);

}  // namespace
