// What the user and other participants allow each other around a share, on each way of sharing.

#include "conffactory/CallOkoWrapper.h"
#include "join/joining_user.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/data.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/share_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/service.h"
#include "sim/data_conf.h"

namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::IsEmpty;

// Runs requests to draw on a share or to control the screen between the user and Anna, once for
// each way of sharing. A test enters the conference, starts a share, lets one side ask and the
// other answer, and compares the reports that Heard returns. Where the ways differ in their
// reports or rules, the tests branch on sharesOverEngine. Heard also moves the clock, so it is
// called after most steps even if its result is not used: this lets the step take effect and keeps
// its reports out of the next check.
struct Way {
    const char* name;
    sim::MediaEngine engine;
    bool sharesOverEngine;
};
void PrintTo(const Way& way, std::ostream* out) {
    *out << way.name;
}

class SharePermission : public JoiningUser, public testing::WithParamInterface<Way> {
protected:
    SharePermission() : JoiningUser(true) {
        OnLogic([] { CallOkoWrapper::SetEnableRequestAnnotation(1); });
    }
    // The reports that come with joining are dropped, so that a test starts with nothing heard.
    void Enter() {
        Join(conf.Id());
        Heard();
    }
    /// Lets two seconds pass. Returns what the application was told of drawing, the sharing state and remote
    /// control.
    std::vector<std::string> Heard() {
        for (int i = 0; i < 4; ++i) {
            sim::Settle();
            sim::Clock::Advance(500ms);
        }
        sim::Settle();
        std::vector<std::string> told = application.Heard();
        // A report stays if it contains at least one of the three words. An empty result therefore
        // means that nothing was told of these matters, not that the application heard nothing:
        // "OnAuxDataSharingListNotify [1]", for example, is removed.
        std::erase_if(told, [](const std::string& text) {
            return text.find("Anno") == text.npos && text.find("SharingState") == text.npos &&
                   text.find("RemoteControlStatus") == text.npos;
        });
        return told;
    }
    uint32_t AnnaId() {
        return OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
    }
    /// The report of this answer to the user's request to draw.
    std::string Answer(QVOSDK::tagStartAnnotationResult result) {
        // The two ways differ in the name of the report and in its last number: over the engine it
        // is the userId of Anna, who shares, and in a data conference it is the user's role as a
        // viewer.
        constexpr uint32_t kViewer = QVOSDK::START_ANNOTATION_ROLE_VIEWER;
        const bool isAux = GetParam().sharesOverEngine;
        return (isAux ? "OnAuxStartAnnotationNotify " : "OnStartAnnotationNotify ") + std::to_string(result) +
               ' ' + std::to_string(isAux ? AnnaId() : kViewer);
    }

    /// The RTC engine carries no shares, whatever is asked for.
    sim::Conference conf = world.AddConference(
        {.engine = GetParam().engine,
         .sharesOverEngine = GetParam().sharesOverEngine || GetParam().engine == sim::MediaEngine::Rtc});
    // Anna is created from conf, so she must be declared after it. She is in the conference before
    // the user joins.
    sim::Participant anna = conf.Join("Anna");
};
INSTANTIATE_TEST_SUITE_P(, SharePermission,
                         testing::Values(Way{"OverEngine", sim::MediaEngine::Nmx, true},
                                         Way{"InDataConf", sim::MediaEngine::Nmx, false},
                                         Way{"InDataConfOfRtc", sim::MediaEngine::Rtc, false}),
                         [](const auto& info) { return info.param.name; });

TEST_P(SharePermission, ParticipantCanAllowTheUserToDraw) {
    Enter();
    anna.StartShare();
    sim::Settle();
    QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> watched;
    QVOSDK::tagGeneralWatchItemParam share{};
    share.userId = AnnaId();
    share.watchType = QVOSDK::WATCH_AUX_SHARE;
    watched.push_back(&share);
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->GeneralWatch(&watched);
    Heard();
    // Three requests meet three fates: the first is lost and brings no report, the second fails
    // and is reported as failed, and the third is allowed. Each request returns 0, because the
    // outcome comes only with the report.
    world.LoseNext("request_annotation");
    EXPECT_EQ(qvo_conf_data_start_annotation(AnnaId()), 0);
    EXPECT_THAT(Heard(), IsEmpty()) << "Anna has not decided yet";
    world.FailNext("request_annotation", 1);
    EXPECT_EQ(qvo_conf_data_start_annotation(AnnaId()), 0);
    EXPECT_THAT(Heard(), testing::ElementsAre(Answer(QVOSDK::START_ANNOTATION_FAILED)));
    EXPECT_EQ(qvo_conf_data_start_annotation(AnnaId()), 0);
    EXPECT_THAT(Heard(), Contains(Answer(QVOSDK::START_ANNOTATION_ALLOWED)));
}

TEST_P(SharePermission, UserCanAllowAParticipantToControlTheScreen) {
    const auto status = [&] { return application.Last<QVOSDK::tagRemoteControlStatus>(); };
    for (const bool isPossible : {false, true}) {
        SCOPED_TRACE(isPossible);
        qvo_conf_data_set_remotecontrol_capacity(isPossible);
        Enter();
        qvo_conf_start_multi_screen_share(0, 0, 0, 0);
        Heard();
        sim::AskForControl(anna);
        // The capacity matters in data conferences only.
        const bool isAsked = isPossible || GetParam().sharesOverEngine;
        // The bool serves as a count: the report must come once if the user is asked, and not at
        // all otherwise.
        EXPECT_THAT(Heard(), Contains("OnShareRemoteControlStatusNotify {}").Times(isAsked));
        if (isAsked) {
            EXPECT_EQ(status().status, uint32_t{QVO_REMOTE_CONTROL_REQUESTED});
            EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(status().userId, 1), 0);
            EXPECT_THAT(Heard(), Contains("OnShareRemoteControlStatusNotify {}"));
            EXPECT_EQ(status().status, uint32_t{QVO_REMOTE_CONTROL_STARTED});
        } else {
            // No request was reported, so there is no userId to answer. Instead the right is
            // offered to each listed member, and each attempt must fail. The count goes in as the
            // size of the array and comes back as the number of members filled in.
            tagQvoDataMemberInfo members[10];
            unsigned int count = std::size(members);
            qvo_conf_data_get_memberlist(members, &count);
            for (const tagQvoDataMemberInfo& member : std::span(members, count)) {
                EXPECT_NE(qvo_conf_data_grant_remotecontrol_right(member.dataUserId, 1), 0);
            }
            EXPECT_THAT(Heard(), IsEmpty());
        }
        qvo_conf_leave_conf();
        Heard();
    }
}

TEST_P(SharePermission, AnyValueButZeroGrantsControlOnBothWaysOfSharing) {
    qvo_conf_data_set_remotecontrol_capacity(1);
    Enter();
    qvo_conf_start_multi_screen_share(0, 0, 0, 0);
    Heard();
    sim::AskForControl(anna);
    Heard();
    const auto status = [&] { return application.Last<QVOSDK::tagRemoteControlStatus>(); };
    ASSERT_EQ(status().status, uint32_t{QVO_REMOTE_CONTROL_REQUESTED});
    // The tests above grant with 1; here 2 must have the same effect on each way of sharing.
    qvo_conf_data_grant_remotecontrol_right(status().userId, 2);
    Heard();
    EXPECT_EQ(status().status, uint32_t{QVO_REMOTE_CONTROL_STARTED});
}

/// A refusal ends the drawing, also if the library has granted the request by itself.
TEST_P(SharePermission, RefusalEndsDrawingOnTheUsersShare) {
    Enter();
    qvo_conf_start_multi_screen_share(0, 0, 0, 0);
    Heard();
    const uint32_t self =
        OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(conf.User().Id()); });
    sim::AskToDraw(anna);
    EXPECT_THAT(Heard(), Contains("OnRecvRequestAnnotationNotify"));
    const bool isAux = GetParam().sharesOverEngine;
    if (!isAux) {  // the user agrees at first
        EXPECT_EQ(qvo_conf_data_start_annotation(self), 0);
        EXPECT_THAT(Heard(), Contains("OnSharingStateNotify 1"));
    }
    // The same answer is reported differently: over the engine as the end of drawing for the
    // user's own userId, in a data conference as sharing state 0.
    EXPECT_EQ(qvo_conf_response_annotation_request(SDKERR_ANNOTATION_REFUSED), 0);
    EXPECT_THAT(Heard(), Contains(isAux ? "OnUserAnnoStatusNotify " + std::to_string(self) + " 0"
                                        : "OnSharingStateNotify 0"));
}

TEST_P(SharePermission, WindowCanShowOnlyAParticipantWhoShares) {
    constexpr QvoWindowHandle kWindow = 5;
    const sim::Participant ben = conf.Join("Ben");
    Enter();
    const uint32_t benId =
        OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(ben.Id()); });
    const auto attach = [](uint32_t userId) { return qvo_conf_data_attach_hwnd(userId, kWindow); };
    EXPECT_EQ(attach(AnnaId()), int{SDKERR_NOT_FOUND});
    anna.StartShare();
    Heard();
    EXPECT_EQ(attach(AnnaId()), 0);
    if (!GetParam().sharesOverEngine) {
        // In a data conference, the id that came with the report of the share is accepted as well
        // as Anna's userId.
        EXPECT_EQ(attach(application.Last<QVOSDK::tagScreenShareInfo>().shareUserId), 0);
    }
    // Ben is in the conference too, but a share by someone else does not make him a sharer.
    EXPECT_EQ(attach(benId), int{SDKERR_NOT_FOUND});
    anna.StopShare();
    Heard();
    EXPECT_EQ(attach(AnnaId()), int{SDKERR_NOT_FOUND});
    EXPECT_EQ(qvo_conf_data_attach_hwnd(AnnaId(), 0), 0) << "window 0 detaches the window";
}

/// The user allows the control of one window or screen, and sees only there what the participant does.
TEST_P(SharePermission, ControlEndsWhenTheUserSharesSomethingElse) {
    const auto status = [&] { return application.Last<QVOSDK::tagRemoteControlStatus>(); };
    const QvoWindowHandle first = sim::OpenWindow("Letter");
    const QvoWindowHandle second = sim::OpenWindow("Accounts");
    qvo_conf_data_set_remotecontrol_capacity(1);
    Enter();
    // Brings each round to the same point: the first window is shared and Anna controls it. Every
    // change below must then end that control.
    const auto grant = [&] {
        qvo_conf_start_multi_screen_share(first, 0, 0, 0);
        Heard();
        sim::AskForControl(anna);
        Heard();
        ASSERT_EQ(status().status, uint32_t{QVO_REMOTE_CONTROL_REQUESTED});
        EXPECT_EQ(qvo_conf_data_grant_remotecontrol_right(status().userId, 1), 0);
        Heard();
        EXPECT_EQ(status().status, uint32_t{QVO_REMOTE_CONTROL_STARTED});
    };
    std::vector<std::function<void()>> changes = {
        [&] { qvo_conf_start_multi_screen_share(second, 0, 0, 0); },
        [&] { qvo_conf_data_start_camera_share(0, 0, 0); },
        [&] { qvo_conf_data_reject_remotecontrol_right(status().userId); },  // a further request
    };
    if (!GetParam().sharesOverEngine) {  // the media engine adds no windows to a share
        changes.push_back([&] {
            const uint32_t conf = application.Last<QVOSDK::tagScreenShareInfo>().confHandle;
            // The first attempt to add the window is refused, so the share is unchanged and
            // control must go on without a report. Only the second, which succeeds, may end it.
            world.RefuseNext("oko_conf_as_setsharingapp", 7);
            qvo_conf_data_set_sharing_app(conf, second, 1);
            EXPECT_THAT(Heard(), IsEmpty());
            qvo_conf_data_set_sharing_app(conf, second, 1);
        });
    }
    for (const auto& change : changes) {
        grant();
        change();
        EXPECT_THAT(Heard(), Contains("OnShareRemoteControlStatusNotify {}"));
        EXPECT_EQ(status().status, uint32_t{QVO_REMOTE_CONTROL_ENDED});
        // The next round shares the first window anew, whatever the change has left behind.
        qvo_conf_data_stop_share();
        Heard();
    }
}

/// When the application answers, the user shares a camera, and would not see what the participant does.
TEST_P(SharePermission, ControlCannotBeAllowedWhileACameraIsShared) {
    qvo_conf_data_set_remotecontrol_capacity(1);
    Enter();
    qvo_conf_start_multi_screen_share(0, 0, 0, 0);
    Heard();
    sim::AskForControl(anna);
    Heard();
    // The id is kept from the request, which came while the screen was shared. The answer follows
    // only after the change to the camera, and must fail without a report.
    const uint32_t asker = application.Last<QVOSDK::tagRemoteControlStatus>().userId;
    EXPECT_EQ(qvo_conf_data_start_camera_share(0, 0, 0), 0);
    Heard();
    EXPECT_NE(qvo_conf_data_grant_remotecontrol_right(asker, 1), 0);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_P(SharePermission, RefusalToLetParticipantsDrawHoldsForTheShare) {
    Enter();
    const auto isUserAsked = [&] {
        // Six times two seconds make twelve, which is more than the ten. With a shorter pause, a
        // missing report could come from this limit and would not prove that the refusal holds.
        for (int i = 0; i < 6; ++i) Heard();  // this is reported every ten seconds at most
        sim::AskToDraw(anna);
        const auto heard = Heard();
        return std::ranges::count(heard, "OnRecvRequestAnnotationNotify") > 0;
    };
    const auto share = [&] {
        qvo_conf_start_multi_screen_share(0, 0, 0, 0);
        Heard();
    };
    share();
    EXPECT_TRUE(isUserAsked());
    EXPECT_EQ(qvo_conf_response_annotation_request(SDKERR_ANNOTATION_REFUSED), 0);
    Heard();
    // The user's own refusal must not be taken for the answer to Anna's second request, which the
    // library has to give by itself.
    world.ClearCalls();
    EXPECT_FALSE(isUserAsked());
    const auto answer = world.LastCall("resopnse_annotation");
    ASSERT_TRUE(answer);
    // Anything but "0" is a refusal; the user withdraws it with 0 further down.
    EXPECT_NE(answer->args[1], "0");
    world.BreakMedia();
    Heard();
    world.Heal();
    EXPECT_FALSE(isUserAsked()) << "the same share goes on after a break";
    EXPECT_EQ(qvo_conf_response_annotation_request(0), 0);
    EXPECT_TRUE(isUserAsked()) << "the user has changed the answer";
    // Refuses once more, so that the last check shows that a new share, and not the changed
    // answer, lets the user be asked again.
    EXPECT_EQ(qvo_conf_response_annotation_request(SDKERR_ANNOTATION_REFUSED), 0);
    qvo_conf_data_stop_share();
    Heard();
    share();
    EXPECT_TRUE(isUserAsked()) << "another share";
}

}  // namespace
