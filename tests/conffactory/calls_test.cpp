// Calls from other participants, and the ends of conferences.

#include "confctrl/IConference.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/joining.h"
#include "msgcenter/MsgCenter.h"
#include "oko_confctrl/events.h"
#include "people/ConfInfoRecord.h"
#include "qvo/login_events.h"
#include "util/Copy.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

// Two starting points are used here: either the simulated world calls the user, or PutUserInto
// builds a conference that is already running. The control library and the factory hold separate
// records of a conference, so both must be given the same handle.
class Calls : public JoiningByFactory {
protected:
    /// Adds a conference and puts the user into it.
    sim::Conference PutUserInto(const std::string& confId) {
        const sim::Conference conf = sim::World::Get().AddConference({.id = confId});
        tagCONFCTRL_S_JOIN_CONF_PARAM join{};
        // std::string::copy writes no terminating zero. Leaving out the last byte of the zeroed
        // array keeps the text terminated, and a longer id is cut.
        confId.copy(join.confId, sizeof join.confId - 1);
        join.confHandle = kHandle;
        // This request goes past the factory straight to the control library, so it only makes the
        // user a participant on the servers' side. The block below gives the factory its matching
        // conference object.
        oko_confctrl_join_conf(join);
        sim::Settle();
        Do([&] {
            ConfInfoRecord& detail =
                factory.SetConfObject(MakeConference(true, QVOSDK::CONF_SERVER_NMX))->GetConfDetail();
            detail.confHandle = kHandle;
            confId.copy(detail.confStatus.confId, sizeof detail.confStatus.confId - 1);
        });
        // Drops the notices of the setup, so that a test can expect an empty list right after this
        // call.
        application.Heard();
        return conf;
    }
    uint32_t IncomingHandle() {
        return OnLogic([&] { return factory.GetConfHandle(); });
    }
    // Settling first lets notices that are still under way arrive. Reading the list also empties
    // it, so an empty result means that nothing new came since the last call.
    std::vector<std::string> Heard() {
        sim::Settle();
        return application.Heard();
    }

    static constexpr uint32_t kHandle = 4711;
};

TEST_F(Calls, CallRingsAndCanBeAccepted) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true}).CallUser("Olivia");
    EXPECT_THAT(Heard(), Contains(StartsWith("OnConfIncommingNotify")));
    // A call that only rings already counts as being in a conference, before the user accepts it.
    EXPECT_TRUE(OnLogic([&] { return factory.IsInConf(); }));
    Do([&] { factory.AcceptConf(factory.GetConfHandle(), 1, 0); });
    EXPECT_THAT(Heard(), Contains(StartsWith("OnAcceptConfResult 0")));
    EXPECT_TRUE(sim::World::Get().LastCall("join_conf"));
}

TEST_F(Calls, CallThatIsReportedAgainGoesOnRinging) {
    sim::Conference conf = sim::World::Get().AddConference({.id = "1"});
    conf.CallUser("Olivia");
    Heard();
    tagCONFCTRL_S_CONF_INCOMING_INFO call{};
    call.confServerType = QVOSDK::CONF_SERVER_NMX;
    // The event carries the handle of the call that is ringing already. It must neither notify the
    // application again nor be taken for a second call that a busy user rejects.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_INCOMING_IND, IncomingHandle(), 1, call);
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_TRUE(sim::World::Get().Calls("reject_conf").empty());
}

TEST_F(Calls, CallCanBeRejected) {
    sim::Conference conf = sim::World::Get().AddConference({.id = "1"});
    conf.CallUser("Olivia");
    EXPECT_THAT(Heard(), Contains(StartsWith("OnConfIncommingNotify")));
    EXPECT_EQ(OnLogic([&] { return factory.RejectConf(factory.GetConfHandle()); }), 0u);
    EXPECT_THAT(Heard(), Contains(StartsWith("OnRejectConfResult 0")));
    EXPECT_FALSE(OnLogic([&] { return factory.IsInConf(); }));
    // After the rejection no call is left to accept, so the factory answers with an error at once.
    EXPECT_EQ(OnLogic([&] { return factory.AcceptConf(1, 1, 0); }), SDKERR_CONF_NOT_EXIST);
}

/// The servers report the call a second time just when the user has rejected it. A second later, the same
/// handle may belong to a new call.
TEST_F(Calls, RejectedCallDoesNotRingAgainAtOnce) {
    // The result depends on whether a second has gone by since the rejection, so the test must
    // control the time itself.
    sim::Clock::TakeOver();
    sim::World::Get().AddConference({.id = "1"}).CallUser("Olivia");
    // The comma operator runs Heard first, and the call has then reached the factory before its
    // handle is read.
    const uint32_t handle = (Heard(), IncomingHandle());
    const std::string number = application.Last<QVOSDK::tagConfIncommingInfo>().number;
    Do([&] { factory.RejectConf(handle); });
    Heard();
    tagCONFCTRL_S_CONF_INCOMING_INFO call{};
    call.confServerType = QVOSDK::CONF_SERVER_NMX;
    CopyText(call.confId, "1");
    CopyText(call.number, number);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_INCOMING_IND, handle, 1, call);
    EXPECT_THAT(Heard(), IsEmpty());
    // Same handle, but another number: the handle alone must not silence a call within the second.
    tagCONFCTRL_S_CONF_INCOMING_INFO other = call;
    CopyText(other.number, "+99300002");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_INCOMING_IND, handle, 2, other);
    EXPECT_THAT(Heard(), Contains(StartsWith("OnConfIncommingNotify")))
        << "a call from another number must ring";
    Do([&] { factory.RejectConf(handle); });
    Heard();
    // Now the same handle and number as in the silenced report ring again, because the second is
    // over.
    sim::Clock::Advance(std::chrono::seconds(1));
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_INCOMING_IND, handle, 1, call);
    EXPECT_THAT(Heard(), Contains(StartsWith("OnConfIncommingNotify")));
}

/// If a join was given up before its answer, the library asks the servers to leave it without naming a
/// handle. They may get this request while a call rings, and it must not end the call.
TEST_F(Calls, CallRingsOnWhenAnEarlierJoinIsLeft) {
    sim::Conference conf = sim::World::Get().AddConference({.id = "1"});
    conf.CallUser("Olivia");
    Heard();
    // Zeroed parameters are the request that names no handle.
    oko_confctrl_leave_conf({});
    Heard();
    // The called user is listed as a participant while the call rings, so one entry means that the
    // call is still alive.
    EXPECT_EQ(conf.Participants().size(), 1u);
}

/// If the servers have not received the rejection, the call goes on ringing for the caller.
TEST_F(Calls, RejectionIsRepeatedAfterABreak) {
    sim::Conference conf = sim::World::Get().AddConference({.id = "1"});
    conf.CallUser("Olivia");
    Heard();
    sim::World::Get().BreakSignalling();
    Do([&] { factory.RejectConf(factory.GetConfHandle()); });
    // The rejection is made during the break and cannot arrive. It has to be sent again within the
    // 30 seconds after the link is healed, and only then does the called user vanish from the
    // list.
    Wait(30s);
    sim::World::Get().HealSignalling();
    Wait(30s);
    EXPECT_TRUE(conf.Participants().empty());
}

/// The user's corporation gets other servers. The client changes to them when no conference or call needs the
/// old ones any more, also after a rejected call.
TEST_F(Calls, ClientChangesServersAfterARejectedCall) {
    // Being static, the counter can be used by the lambda without a capture. Each matching event
    // adds 1, the others add 0.
    static uint32_t switches = 0;
    MsgCenter::GetInstance().SetSipCallback(
        [](uint32_t event, int, int, void*, int) { switches += event == LOGIC_EVENT_SWITCH_TEMPLATE; });
    sim::World::Get().AddConference({.id = "1"}).CallUser("Olivia");
    Heard();
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_RECV_CORP_SERVICE_TP_CHANGE);
    Heard();
    // The ringing call still needs the old servers, so the change is put off and must follow as
    // soon as the call is rejected.
    EXPECT_EQ(switches, 0u);
    Do([&] { factory.RejectConf(factory.GetConfHandle()); });
    Heard();
    EXPECT_EQ(switches, 1u);
    // The message centre is a singleton that outlives this test, so the callback is taken out
    // again.
    MsgCenter::GetInstance().SetSipCallback(nullptr);
}

/// After a break, the library rejoins only a conference that the user was in.
TEST_F(Calls, RingingCallIsNotRejoinedAfterABreak) {
    sim::Conference conf = sim::World::Get().AddConference({.id = "1"});
    conf.CallUser("Olivia");
    Heard();
    Do([] {
        ConfReconnector::GetInst().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING,
                                                                BREAK_WEBSOCKET);
    });
    // The lost heartbeat is reported for the ringing call's own handle. For a conference that the
    // user was in, this would be a reason to rejoin; here nothing may be reported or sent, and the
    // call must stay known so that its end is still announced below.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_HEART_HANGUP, IncomingHandle());
    EXPECT_THAT(Heard(), IsEmpty());
    conf.End();
    EXPECT_THAT(Heard(), Contains(StartsWith("OnConfEndedNotify")));
    EXPECT_FALSE(OnLogic([&] { return factory.IsInConf(); }));
    EXPECT_FALSE(sim::World::Get().LastCall("join_conf"));
}

TEST_F(Calls, CallDoesNotRingDuringAConference) {
    PutUserInto("1");
    sim::World::Get().AddConference({.id = "2"}).CallUser("Olivia");
    EXPECT_THAT(Heard(), IsEmpty());
    // The library turns the second call down by itself, without telling the application.
    EXPECT_EQ(sim::World::Get().Calls("reject_conf").size(), 1u);
    Do([&] { factory.RejectConf(kHandle + 1); });  // a click that comes late
    EXPECT_THAT(Heard(), IsEmpty());
    // The late click names 4712, which is not the running conference 4711, so that conference
    // stays the current one.
    EXPECT_EQ(IncomingHandle(), kHandle);
}

TEST_F(Calls, RejectionOfACallToABusyUserIsRepeated) {
    PutUserInto("1");
    sim::Conference other = sim::World::Get().AddConference({.id = "2"});
    // This must be set before the call comes, because the library rejects a call to a busy user at
    // once. Only the first attempt is refused, so a repetition within five seconds gets through.
    sim::World::Get().RefuseNext("reject_conf", 7);
    other.CallUser("Olivia");
    Heard();
    Wait(5s);
    EXPECT_TRUE(other.Participants().empty());
}

TEST_F(Calls, EndByTheServersIsReportedOnce) {
    sim::Conference conf = PutUserInto("1");
    conf.End(0, "time is up");
    EXPECT_THAT(Heard(), Contains(StartsWith("OnConfEndedNotify")).Times(1));
    EXPECT_FALSE(OnLogic([&] { return factory.IsInConf(); }));
    // The ended conference must leave nothing behind in the factory that would block another join.
    EXPECT_EQ(Enter("404"), 0u);  // and the next join is possible
}

TEST_F(Calls, SomeServerMessagesEndTheConference) {
    constexpr uint32_t kOther = 7;
    const auto push = [&](uint32_t result, uint32_t kind) {
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PUSH_USER_MSG_RESULT, result, kind);
        return Heard();
    };
    // Kinds 0 and 3 end the conference, but only with result 0 and only when there is one. The
    // order matters: first the message without a conference, then two that must be ignored (kind
    // 7, and a result other than 0), and last the one that ends it. The next pass therefore has to
    // put the user into a conference again.
    for (const uint32_t kind : {0, 3}) {
        EXPECT_THAT(push(0, kind), testing::Not(Contains(StartsWith("OnConfEndedNotify"))));
        PutUserInto("1");
        EXPECT_THAT(push(0, kOther), IsEmpty());
        EXPECT_THAT(push(SDKERR_PUSHED_RESULT, kind), IsEmpty());
        EXPECT_THAT(push(0, kind), Contains(StartsWith("OnConfEndedNotify 414100045")).Times(1));
        EXPECT_FALSE(OnLogic([&] { return factory.HasConfOrJoin(); }));
    }
}

TEST_F(Calls, UserIsNotListedAfterLeaving) {
    const sim::Conference conf = PutUserInto("1");
    EXPECT_EQ(conf.Participants().size(), 1u);
    Leave();
    // The servers' own list is checked as well as the factory, since the leave request must really
    // have reached them.
    EXPECT_TRUE(conf.Participants().empty());
    EXPECT_FALSE(OnLogic([&] { return factory.HasConfOrJoin(); }));
    Leave();  // twice does no harm
}

TEST_F(Calls, LogoutLeavesTheConference) {
    PutUserInto("1");
    EXPECT_EQ(OnLogic([&] { return factory.HandleAccountLogout(); }), 0u);
    // Leaving by logout is still announced to the application, and exactly once.
    EXPECT_THAT(Heard(), Contains(StartsWith("OnConfEndedNotify")).Times(1));
    EXPECT_FALSE(OnLogic([&] { return factory.HasConfOrJoin(); }));
}

}  // namespace
