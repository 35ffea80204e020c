#pragma once

#include "join/joining_user.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sim/confctrl.h"
#include "support/engines.h"
#include "util/Copy.h"

/// A participant invites the user to a conference. This invitation does not ring.
inline void Invite(sim::MediaEngine engine) {
    tagCONFCTRL_S_CONF_INCOMING_INFO call{};
    CopyText(call.confId, "100");
    call.confServerType = static_cast<int32_t>(engine);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_INVITE_INCOMMING, 77, 78, &call, sizeof call);
    sim::Settle();
}

/// Two conferences that the user can join. The tests run on both media engines.
class TwoConferences : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    TwoConferences() : JoiningUser(true) {}

    void Enter(const std::string& id) {
        EXPECT_EQ(Join(id), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), testing::ElementsAre("OnJoinConfSuccess"));
    }
    /// Joins and leaves at once. The answer to the join comes two seconds later.
    void CancelJoin(const std::string& id) {
        world.DelayNext("join_conf", std::chrono::seconds(2));
        Join(id);
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
    }
    /// Joins and gives up. The servers have let the user in, but their answer is lost, and the request to
    /// leave fails with `leaveResult`.
    void GiveUpJoinWithoutAnswer(const std::string& id, uint32_t leaveResult) {
        world.LoseNext("join_conf");
        world.FailNext("leave_conf", leaveResult);
        Join(id);
        OutcomesAfter(std::chrono::seconds(5));
        qvo_conf_leave_conf();
        Outcomes();
    }
    /// Expects that the join succeeds after `wait`, but not later than `time` after that, and that no other
    /// outcome follows.
    void ExpectToBeLetInForGood(const sim::Conference& conf, std::chrono::seconds wait,
                                std::chrono::seconds time) {
        for (; wait.count() > 0; wait -= std::chrono::seconds(1))
            EXPECT_THAT(OutcomesAfter(std::chrono::seconds(1)), testing::IsEmpty());
        EXPECT_THAT(OutcomesAfter(time), testing::ElementsAre("OnJoinConfSuccess"));
        EXPECT_THAT(OutcomesAfter(std::chrono::seconds(60)), testing::IsEmpty());
        EXPECT_TRUE(conf.User().IsPresent());
        qvo_conf_leave_conf();
        Outcomes();
    }
    static std::string Ended(uint32_t result) { return "OnConfEndedNotify " + std::to_string(result); }
    /// Whether the user's microphone, camera and speaker are open there.
    static std::vector<uint32_t> OpenDevices(const sim::Conference& conf) {
        const tagCONFCTRL_S_PARTICIPANT user = conf.User().Record();
        const uint32_t speaker =
            qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr()->GetSpeakerState();
        return {!user.isMute, uint32_t(user.cameraState), speaker};
    }

    sim::Conference first = world.AddConference({.id = "100", .engine = GetParam()});
    sim::Conference second = world.AddConference({.id = "200", .engine = GetParam()});
};
