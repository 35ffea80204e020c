// Joins wait for the account's login, but not for ever.

#include "join/joining_user.h"
#include "oko_cfg.h"
#include "qvo/capi/media.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// Checks when a held join may go on. The constructor resets ConfJoinJudgement's counter and joins,
// and nothing is reported, because the join is kept until more is known about the login. The tests
// then release or drop it in different ways: JoinConfUsingCache(), three failed logins, thirty
// seconds of waiting, or leaving.
class JoiningBeforeLogin : public JoiningUser {
protected:
    JoiningBeforeLogin() {
        OnLogic([] { ConfJoinJudgement::GetInstance().CleanCounter(); });
        EXPECT_EQ(Join("1"), SDKERR_SUCCESS);
        // The held join already counts as the user's conference, so a second one is refused at
        // once.
        EXPECT_EQ(Join("123", "x"), SDKERR_CONF_EXIST);
        EXPECT_THAT(Outcomes(), IsEmpty());
    }
    static void EndLogin(uint32_t result) {
        OnLogic([=] { ConfJoinJudgement::GetInstance().UpdateLoginResult(result); });
    }

    // Built before the constructor's body runs, so conference 1 exists when that body joins it.
    sim::Conference conf = world.AddConference({.id = "1"});
};

TEST_F(JoiningBeforeLogin, BeginsWhenTheLowerLibrariesAreReady) {
    // A successful login alone starts nothing; the join still waits for JoinConfUsingCache().
    EndLogin(SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_EQ(OnLogic([] { return ConfJoinJudgement::GetInstance().JoinConfUsingCache(); }), 0u);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    // The first call has used up the held join. The half-minute limit must not start it again
    // either.
    EXPECT_EQ(OnLogic([] { return ConfJoinJudgement::GetInstance().JoinConfUsingCache(); }),
              SDKERR_JOIN_CACHE_TYPE);
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
}

TEST_F(JoiningBeforeLogin, BeginsAfterThreeFailedLogins) {
    EndLogin(SDKERR_FAILED);
    EndLogin(SDKERR_FAILED);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EndLogin(SDKERR_FAILED);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
}

TEST_F(JoiningBeforeLogin, DoesNotWaitLongerThanHalfAMinute) {
    EXPECT_THAT(OutcomesAfter(29s), IsEmpty());
    EXPECT_THAT(OutcomesAfter(1s), ElementsAre("OnJoinConfSuccess"));
}

TEST_F(JoiningBeforeLogin, CanBeGivenUp) {
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfFailed " + std::to_string(SDKERR_LEFT_WHILE_JOINING),
                                        "OnConfEndedNotify " + std::to_string(SDKERR_LEFT_BY_SELF)));
    EXPECT_THAT(OutcomesAfter(60s), IsEmpty());
    EXPECT_FALSE(conf.User().IsPresent());
}

TEST_F(JoiningBeforeLogin, KeepsTheProjectionRole) {
    // Drops the constructor's join, which has no role; otherwise the next one would get
    // SDKERR_CONF_EXIST.
    qvo_conf_leave_conf();
    const tagQvoConfAdvanceSet sender{.projectionRole = QVO_PROJECTION_SENDER};
    EXPECT_EQ(qvo_conf_join_by_confid("1", "", &sender), SDKERR_SUCCESS);
    EndLogin(SDKERR_SUCCESS);
    OnLogic([] { ConfJoinJudgement::GetInstance().JoinConfUsingCache(); });
    sim::Settle();
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::projectionRole), QVO_PROJECTION_SENDER);
}

TEST_F(JoiningBeforeLogin, MicrophoneOpenedMeanwhileStaysOpen) {
    constexpr int32_t kSinkMode = 114;  // the join then asks no management server first
    OkoSetGlobalInt32Cfg(kSinkMode, 1);
    // Switched before the user is in the conference, so the choice has to outlast the held join.
    EXPECT_EQ(qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF), SDKERR_SUCCESS);
    EndLogin(SDKERR_SUCCESS);
    OnLogic([] { ConfJoinJudgement::GetInstance().JoinConfUsingCache(); });
    EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::isMute), 0u);
}

}  // namespace
