// A user who gives up while joining is out of the conference, whatever the servers still answer, and can join
// the next one.

#include <functional>

#include "conffactory/ConfFactory.h"
#include "join/joining_user.h"
#include "join/two_conferences.h"
#include "login/client_login.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

// Way and End hold functions that take a Story, which itself is defined further down.
struct Story;

// One way to be caught in the middle of joining. After begin, the attempt has started but the user
// is not yet in the conference.
struct Way {
    const char* name;
    std::function<void(Story&)> begin;
    bool isOfOthers = false;  ///< begun by another participant: the user's own join replaces it
};
struct End {
    const char* name;
    std::function<void(Story&)> act;
};

void PrintTo(const Way& way, std::ostream* out) {
    *out << way.name;
}
void PrintTo(const End& end, std::ostream* out) {
    *out << end.name;
}

/// What a step of a story may use.
struct Story {
    sim::World& world;
    sim::MediaEngine engine;
    sim::Conference conf;
    ClientLogin& login;
    // Gives the free functions below access to the fixture's Join.
    std::function<int(const std::string&)> join;
};

// Success means just that the request was taken; the outcome would be reported later.
void Ask(Story& story) {
    EXPECT_EQ(story.join("100"), SDKERR_SUCCESS);
}
void JoinWithNonce(Story&) {
    tagQvoNonceConfInfo info{};
    CopyText(info.confId, "100");
    info.isOpenMic = 1;
    EXPECT_EQ(qvo_conf_join_conf_with_nonce(&info), SDKERR_SUCCESS);
}
void Create(Story&) {
    tagQvoCreateConfInfo info{};
    CopyText(info.subject, "Now");
    info.mediaType = 17;
    EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
}
uint32_t RingingHandle() {
    return RunOnLogic("test", [] { return GetConfFactory()->GetConfHandle(); });
}

// Disturbances are set before the request goes out, since they apply to the next call of that
// name. A late answer takes 12 s, so after an immediate end it arrives during the 20 s in which
// the user joins the next conference. The room's call is delayed under both spellings, because the
// engines name it differently.
const Way kWays[] = {
    {"LateAuthentication", [](Story& s) { s.world.DelayNext("get_conf_authinfo", 12s), Ask(s); }},
    {"LostAuthentication", [](Story& s) { s.world.LoseNext("get_conf_authinfo"), Ask(s); }},
    {"LateAnswer", [](Story& s) { s.world.DelayNext("join_conf", 12s), Ask(s); }},
    {"LostAnswer", [](Story& s) { s.world.LoseNext("join_conf"), Ask(s); }},
    {"LateRoom",
     [](Story& s) { s.world.DelayNext("joinRoom", 12s), s.world.DelayNext("JoinRoom", 12s), Ask(s); }},
    {"BrokenConnection", [](Story& s) { s.world.BreakSignalling(), Ask(s); }},
    {"LateLogin", [](Story& s) { s.world.DelayNext("log_in", 12s), JoinWithNonce(s); }},
    {"LateCascade",
     [](Story& s) {
         s.world.DelayNext("anonymous_auth", 12s);
         const tagQvoConfAdvanceSet devices{};
         EXPECT_EQ(qvo_conf_join_cascading_conf("ab", "100", "", &devices), SDKERR_SUCCESS);
     }},
    {"LateCreation", [](Story& s) { s.world.DelayNext("create_conf", 12s), Create(s); }},
    {"LostCreation", [](Story& s) { s.world.LoseNext("create_conf"), Create(s); }},
    {"Ringing", [](Story& s) { s.conf.CallUser("Olivia"); }, true},
    {"AcceptedCall",
     [](Story& s) {
         s.conf.CallUser("Olivia");
         // The call has to arrive before its handle can be read.
         sim::Settle();
         // Set after the ringing, so that the user has accepted but the join stays unanswered.
         s.world.LoseNext("join_conf");
         EXPECT_EQ(qvo_conf_accept_conf(RingingHandle(), 0), SDKERR_SUCCESS);
     }},
    {"Invitation", [](Story& s) { Invite(s.engine); }, true},
};

const End kEnds[] = {
    {"Leaves", [](Story&) { qvo_conf_leave_conf(); }},
    {"LogsOut", [](Story& s) { s.login.LogOut(); }},
    {"WaitsFirst",
     [](Story&) {
         sim::Clock::Advance(80s);
         sim::Settle();
         // After 80 s a late answer has long come and the user may be in, while a lost one may
         // have ended the attempt by itself. So there is not in each case something to leave.
         if (qvo_conf_is_inconf()) qvo_conf_leave_conf();
     }},
};

class GivingUpWhileJoining : public JoiningUser,
                             public testing::WithParamInterface<std::tuple<Way, End, sim::MediaEngine>> {
protected:
    GivingUpWhileJoining() : JoiningUser(true) {
        world.SetEngineOfNew(Engine());
        login.LogIn();
        Outcomes();
    }
    static sim::MediaEngine Engine() { return std::get<2>(GetParam()); }

    // Declared before the story, which keeps a reference to it.
    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(Engine())}};
    Story story{world, Engine(), world.AddConference({.id = "100", .engine = Engine()}), login,
                [this](const std::string& id) { return Join(id); }};
};

TEST_P(GivingUpWhileJoining, UserIsOutAndCanJoinAnotherConference) {
    const auto& [way, end, engine] = GetParam();
    way.begin(story);
    sim::Settle();
    if (!way.isOfOthers) {
        // An unfinished join already blocks a second one. Conference 200 does not exist yet, so
        // this error can't come from looking it up.
        EXPECT_EQ(Join("200"), SDKERR_CONF_EXIST);
    }
    end.act(story);
    Outcomes();
    // Signalling stays broken while the user gives up, and is restored for the next join.
    if (std::string_view(way.name) == "BrokenConnection") world.HealSignalling();
    // Needed after LogsOut; the other ends leave the login in place.
    login.LogIn();

    auto next = world.AddConference({.id = "200", .engine = engine});
    EXPECT_EQ(Join("200"), SDKERR_SUCCESS);
    // Exactly one outcome: a report about the abandoned attempt would fail here too.
    EXPECT_THAT(OutcomesAfter(20s), ElementsAre("OnJoinConfSuccess"));
    // Leaves time for leftovers of the first attempt to pull the user out of the new conference or
    // into the old one.
    OutcomesAfter(60s);
    EXPECT_TRUE(next.User().IsPresent());
    EXPECT_FALSE(story.conf.User().IsPresent());
    EXPECT_EQ(qvo_conf_is_inconf(), 1);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_FALSE(next.User().IsPresent());
}

// GoogleTest wants unique names of letters, digits and underscores, such as LateAnswerLeavesNmx.
std::string NameOf(const testing::TestParamInfo<GivingUpWhileJoining::ParamType>& info) {
    const auto& [way, end, engine] = info.param;
    return std::string(way.name) + end.name + (engine == sim::MediaEngine::Nmx ? "Nmx" : "Rtc");
}

// 13 ways, 3 ends and 2 engines give 78 tests.
INSTANTIATE_TEST_SUITE_P(All, GivingUpWhileJoining,
                         testing::Combine(testing::ValuesIn(kWays), testing::ValuesIn(kEnds),
                                          testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc)),
                         NameOf);

}  // namespace
