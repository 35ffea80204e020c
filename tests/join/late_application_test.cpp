// An application that registers its callback objects in the middle of a conference, or removes them for a
// while, for example to reload a plug-in.

#include "conffactory/ConfReconnector.h"
#include "join/joining_user.h"
#include "oko_confctrl/request_records.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/conf_share.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sim/nmx.h"
#include "support/engines.h"
#include "util/Config.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;
using Status = tagCONFCTRL_S_CONF_STATUS;

// The tests follow one pattern. Ignore takes a callback object away, the conference changes, and a
// bare call of Heard drops the reports so far. Then a setter registers the object again, and the
// next Heard shows what the library tells a newcomer.
class LateApplication : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    // The RTC engine must be enabled when the library starts, which happens once in a process, as
    // the tests also run on that engine.
    LateApplication() : JoiningUser(true) {}

    // Removes the objects for the named interfaces, from left to right. The other objects stay
    // registered.
    template <class... Interfaces>
    void Ignore() {
        (application.Ignore<Interfaces>(), ...);
    }
    template <class... Interfaces>
    void Listen() {
        (application.Listen<Interfaces>(), ...);
    }
    // Settles first, so that reports still on their way between threads are included. Unlike
    // Outcomes it does not filter them. Both take the reports out, so what one call returns is
    // missing from the next.
    std::vector<std::string> Heard() {
        sim::Settle();
        return application.Heard();
    }
    static qvoconflogic::IConfService& Service() { return *qvoconflogic::ConfServiceMgr::GetConfService(); }
};
ON_EACH_ENGINE(LateApplication);

// A suite of its own, because the engines are chosen for a whole suite. Its tests rest on
// behaviour that the RTC engine does not share.
class LateNmxApplication : public LateApplication {};
ON_NMX(LateNmxApplication);

// Two rounds. First three objects are missing from before the join until after the conference was
// locked. Then the state object alone is away while the lock is removed.
TEST_P(LateApplication, GetsTheCurrentStateAtOnce) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    conf.Join("Anna");
    Ignore<IQvoConfMgrResultCallback, IQvoConfMgrNotifyCallback, IQvoConfStateNotifyCallback>();
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    conf.Set(&Status::isLocked, 1);
    // Lets the lock arrive while no object is there, and drops the reports up to now. What is
    // heard below is therefore caused by the registration.
    Heard();
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    Service().GetConfMgr()->SetConfMgrResultCallback(&application);
    Service().GetConfMgr()->SetConfMgrNotifyCallback(&application);
    // The getters are asked without settling first. The library must have kept the lock and the
    // user's id although nobody was registered to hear of them.
    EXPECT_EQ(Service().GetConfState()->GetConfIsLocked(), 1u);
    EXPECT_NE(Service().GetConfState()->GetSelfUserId(), 0u);
    EXPECT_THAT(Heard(), IsSupersetOf({"OnMeetingInfoChanged {}", "OnConfIsLockedChanged 1",
                                       "OnAttendeeListChanged [1 2]"}));

    // A value that went back to 0 must be told too. The object heard 1 before, and would go on
    // showing the lock.
    Ignore<IQvoConfStateNotifyCallback>();
    conf.Set(&Status::isLocked, 0);
    Heard();
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), Contains("OnConfIsLockedChanged 0"));
}

/// The application opens its window, and registers the object, only when the user is in the conference.
TEST_P(LateApplication, HearsThatTheUserIsTheHost) {
    world.AddConference({.id = "1", .hostPassword = "host", .engine = GetParam()});
    // With 0 the message comes at once. With 1 it is still under way when the object is
    // registered, because the clock stands still until the test moves it.
    for (const int secondsToFirstList : {0, 1}) {
        SCOPED_TRACE(secondsToFirstList);
        Ignore<IQvoConfStateNotifyCallback>();
        world.DelayNext("report_joinconf", std::chrono::seconds(secondsToFirstList));
        EXPECT_EQ(Join("1", "host"), 0);
        Heard();
        Service().GetConfState()->SetConfStateNotifyCallback(&application);
        // The user joined with the host password, so the role must be told here, in the second
        // round even before the delayed message has come.
        EXPECT_THAT(Heard(), IsSupersetOf({"OnSelfRoleChanged 1", "OnConfIsAllowAudienceJoinChanged 1"}));
        // Lets the message that was delayed by one second arrive before the user leaves, so that
        // it does not reach into the next round.
        OutcomesAfter(std::chrono::seconds(1));
        qvo_conf_leave_conf();
        Heard();
    }
}

/// The application has not heard of the earlier conference. It must not be told the status from there while
/// the user is joining the next one.
/// The RTC engine lists participants before the media room is joined.
TEST_P(LateNmxApplication, GetsNoOldStatusDuringAJoin) {
    world.AddConference({.id = "1"});
    Ignore<IQvoConfStateNotifyCallback>();
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    qvo_conf_leave_conf();
    Heard();
    // Holds the second join halfway. The clock does not move by itself, so the user is still
    // joining when the object is registered.
    world.DelayNext("joinRoom", std::chrono::seconds(2));
    EXPECT_EQ(Join("1"), 0);
    Heard();
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), testing::Not(Contains(testing::StartsWith("OnJoinStatusChanged"))));
    // Three seconds are more than the delay of two, so the join can finish. Now the status belongs
    // to the present conference and must be told.
    sim::Clock::Advance(std::chrono::seconds(3));
    EXPECT_THAT(Heard(), Contains("OnJoinStatusChanged 0"));
}

/// The application opens a new window in each meeting. The window must be told all values, although an
/// earlier one was told the same.
TEST_P(LateApplication, GetsAllValuesInEachMeeting) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    conf.Set(&Status::waterMarkState, 1);
    conf.Set(&Status::multiShareType, 1);
    conf.Set(&Status::commercialStatus, 0);
    // The second meeting has the same values as the first. A library that compared them with those
    // of the last meeting would find no change and stay silent, and the new window would miss
    // them.
    for (const int meeting : {1, 2}) {
        SCOPED_TRACE(meeting);
        Ignore<IQvoConfStateNotifyCallback>();
        EXPECT_EQ(Join("1"), 0);
        sim::Settle();
        // The hand belongs to the meeting, so it is raised anew in each round. The other settings
        // stay with the simulated conference.
        EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
        conf.SetSensitiveWords({"word"});
        Heard();
        // A status of 0 is a value like others. The getter knows it before the object is
        // registered, and the object must be told it as well.
        EXPECT_EQ(Service().GetConfState()->GetCommercialStatus(), 0u);
        Service().GetConfState()->SetConfStateNotifyCallback(&application);
        EXPECT_THAT(Heard(), IsSupersetOf({"OnConfWaterMarkEnableChanged 1", "OnMultiShareTypeChanged 1",
                                           "OnSelfHandupChanged 1", "OnCommercialStatusChanged 0",
                                           "OnSensitiveWordChanged [1]"}));
        qvo_conf_leave_conf();
        Heard();
    }
}

/// The application closes its window before the user leaves, and opens another one before the next join. Each
/// window must be told each value once.
TEST_P(LateApplication, GetsEachValueOnce) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    conf.Set(&Status::waterMarkState, 1);
    for (const int meeting : {1, 2}) {
        SCOPED_TRACE(meeting);
        EXPECT_EQ(Join("1"), 0);
        // Counts instead of using Contains, because a second report of the same value would also
        // be wrong. In the second round the object was registered before the join, so both the
        // registration and the join could bring the value.
        EXPECT_EQ(std::ranges::count(Heard(), "OnConfWaterMarkEnableChanged 1"), 1);
        // The object goes before the user leaves, so it hears nothing of the end of the meeting.
        // Its successor is registered outside a conference and gets the value from the next join.
        Ignore<IQvoConfStateNotifyCallback>();
        qvo_conf_leave_conf();
        Heard();
        Service().GetConfState()->SetConfStateNotifyCallback(&application);
    }
}

/// These values may stay the same for long, so a new object must be told them at once.
TEST_P(LateApplication, GetsSpeakersAndTheBroadcastPicture) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    // Olga is the host, and the two requests below are made with her handle.
    const sim::Participant olga = conf.Join(sim::Person{.name = "Olga", .role = sim::Role::Host});
    Ignore<IQvoConfStateNotifyCallback>();
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    conf.User().Speak();
    EXPECT_EQ(oko_confctrl_invite_intelligent_assistant(olga.Handle()), 0);
    // The 2 in this request is what the new object must find as picNum at the end.
    EXPECT_EQ(oko_confctrl_broadcast_multi_picture(olga.Handle(), 1, 2), 0);
    const uint32_t userId = Service().GetConfState()->GetSelfUserId();
    // The object for the videos has been registered all the time.
    EXPECT_THAT(Heard(), Contains("OnVideoMaxSpeakerChanged " + std::to_string(userId)));
    // Nothing changes in the conference from here on. The assistant, the speaker and the picture
    // must come from what the library remembers.
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), Contains("OnIntelligentAssistantStateNotify 1"));
    EXPECT_EQ(application.Last<QVOSDK::tagSpeakerList>().speakerSize, 1u);
    EXPECT_EQ(application.Last<QVOSDK::CustomMultiPicInfo>().picNum, 2u);
}

/// The object for the videos may stay registered between two meetings. It must hear that the hand is down in
/// the second one.
TEST_P(LateApplication, RaisedHandOfTheLastMeetingIsNotShown) {
    world.AddConference({.id = "1", .engine = GetParam()});
    // In the first round the user leaves with the hand still raised. In the second nobody touches
    // it, so the report ending in 0 must come without a request, or the videos would keep showing
    // the hand.
    for (const bool isRaised : {true, false}) {
        Ignore<IQvoConfStateNotifyCallback>();
        EXPECT_EQ(Join("1"), 0);
        Heard();
        Service().GetConfState()->SetConfStateNotifyCallback(&application);
        if (isRaised) {
            EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
        }
        EXPECT_THAT(Heard(), Contains(isRaised ? "OnVideoHandupChanged 1 1" : "OnVideoHandupChanged 1 0"));
        qvo_conf_leave_conf();
        Heard();
    }
}

/// The quality of a network is not measured anew for a new window, so the library must report what it knows.
/// The RTC engine reports the quality all the time.
TEST_P(LateNmxApplication, GetsTheNetworkQualityOfParticipants) {
    sim::Conference conf = world.AddConference({.id = "1"});
    const sim::Participant anna = conf.Join("Anna");
    Ignore<IQvoVideoInfoNotifyCallback>();
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    const uint32_t userId = Service().GetConfState()->GetSelfUserId();
    // Gives Anna a poor quality through her own report, while the loss set below affects the
    // user's network. The test thus covers a remote participant and the user.
    oko_confctrl_report_poor_network_quality(anna.Handle(), {.audio = {.status = 3}});
    world.SetNetwork({.lossPercent = 30});
    // The time passes in twenty steps of a second and settles after each, so that work that recurs
    // can run in between. One jump of twenty seconds would not give it these turns.
    for (int i = 0; i < 20; ++i) OutcomesAfter(std::chrono::seconds(1));
    Listen<IQvoVideoInfoNotifyCallback>();
    const tagQvoVideoWndBasicInfo own{0, 7, 0, 0};
    // The user's quality is expected after the object is registered and a window for the user's
    // own video is set.
    EXPECT_EQ(qvo_conf_set_video_window(1, &own), 0);
    EXPECT_THAT(Heard(), Contains("OnVideoNetQualityChanged " + std::to_string(userId) + " 1"));
    // The simulated world and the API number participants differently, so Anna's id is translated,
    // on the logic thread.
    const uint32_t annasId =
        OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
    EXPECT_EQ(Service().GetConfState()->GetVideoNetQuality(annasId, 0), 1u);
}

// Anna speaks with an open camera, and the user watches the speaker, so the library has to choose
// her for the large view by itself. This happens while the object is missing, and the new object
// must be told the same id that the getter returns.
TEST_P(LateApplication, GetsTheParticipantInTheLargeView) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    conf.Join(sim::Person{.name = "Anna", .hasCameraOpen = true}).Speak();
    Ignore<IQvoConfStateNotifyCallback>();
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    QVOSDK::tagGeneralWatchItemParam speaker{0, 7, QVOSDK::WATCH_SPEAKER, QVO_WATCH_720P};
    QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> videos;
    videos.push_back(&speaker);
    EXPECT_EQ(Service().GetConfCtrl()->GeneralWatch(&videos), 0);
    Heard();
    const uint32_t userId = Service().GetConfState()->GetRemoteBigVideoUserId();
    // Without this check the comparison below could also succeed with the id 0, when nobody is in
    // the large view.
    EXPECT_NE(userId, 0u);
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), Contains("OnMajorVideoUserChanged " + std::to_string(userId)));
}

/// The application hears that the servers do not answer, and removes its object. The next object must hear
/// that they answer again.
TEST_P(LateApplication, HearsThatTheServersAnswerAgain) {
    world.AddConference({.id = "1", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    world.BreakSignalling();
    // The object must have heard of the failure before it is removed. Otherwise there would be
    // nothing for its successor to take back.
    EXPECT_THAT(Heard(), Contains("OnConfCtrlStateNotify 1"));
    Ignore<IQvoConfStateNotifyCallback>();
    world.HealSignalling();
    // Lets the library notice the recovery while nobody listens. The 0 below then comes from the
    // registration, not from the recovery itself.
    Heard();
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), Contains("OnConfCtrlStateNotify 0"));
}

// The user joins without the host password and therefore stays in the waiting room. The status is
// 4 there, and nothing changes it later, so a new object has to be told at once.
TEST_P(LateApplication, HearsThatUserIsInTheWaitingRoom) {
    world.AddConference({.id = "1", .hostPassword = "host", .engine = GetParam(), .hasWaitingRoom = true});
    Ignore<IQvoConfStateNotifyCallback>();
    EXPECT_EQ(Join("1"), 0);
    Heard();
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), Contains("OnJoinStatusChanged 4"));
}

// The host never comes in either round. A webinar and an ordinary conference have different
// reports for this wait, and the new object must get the one that fits.
TEST_P(LateApplication, HearsWhatTheUserWaitsFor) {
    for (const bool isWebinar : {false, true}) {
        const sim::Conference conf =
            world.AddConference({.engine = GetParam(), .isWebinar = isWebinar, .waitsForHost = true});
        Ignore<IQvoConfStateNotifyCallback>();
        EXPECT_EQ(Join(conf.Id()), 0);
        Heard();
        Service().GetConfState()->SetConfStateNotifyCallback(&application);
        EXPECT_THAT(Heard(), Contains(isWebinar ? "OnAudienceWaitingInfoChanged {}"
                                                : "OnGuestWaitingBeforeConfInfoChanged {}"));
        qvo_conf_leave_conf();
        Heard();
    }
}

/// The application opens its window, and registers the objects, when the user is in the conference. The next
/// window does the same.
TEST_P(LateApplication, HearsWhichDevicesAreOpenAndWhatIsShared) {
    // Registers the objects without removing them first. If they are registered already, this is
    // the case of an application that sets the same object twice.
    const auto statesToldAgain = [&] {
        Service().GetDeviceMgr()->SetConfDeviceNotifyCallback(&application);
        Service().GetConfShare()->SetPrivateConfShareResultCallback(&application);
        Service().GetConfShare()->SetPrivateConfShareNotifyCallback(&application);
        std::vector<std::string> heard = Heard();
        // This report is taken out because the first comparison below names the exact list.
        std::erase_if(heard, [](const auto& text) { return text.starts_with("OnAlgoAbilityChanged"); });
        return heard;
    };
    // Removes the objects first, so that the library sees new ones. This stands for another
    // window.
    const auto statesForWindow = [&] {
        Ignore<IQvoConfDeviceNotifyCallback, IQvoPrivateConfShareResultCallback,
               IQvoPrivateConfShareNotifyCallback>();
        return statesToldAgain();
    };
    const tagQvoConfAdvanceSet open{.isOpenCam = 1, .isOpenMic = 1, .isOpenSpk = 1};
    // On Nmx the rounds are false and true. On the other engine the condition is false, so both
    // rounds share without the engine.
    for (const bool sharesOverEngine : {false, GetParam() == sim::MediaEngine::Nmx}) {
        SCOPED_TRACE(sharesOverEngine);
        sim::Conference conf =
            world.AddConference({.engine = GetParam(), .sharesOverEngine = sharesOverEngine});
        Ignore<IQvoConfDeviceNotifyCallback, IQvoPrivateConfShareResultCallback,
               IQvoPrivateConfShareNotifyCallback>();
        EXPECT_EQ(qvo_conf_join_by_confid(conf.Id().c_str(), "", &open), 0);
        OutcomesAfter(std::chrono::seconds(1));
        conf.Join("Anna").StartShare();
        OutcomesAfter(std::chrono::seconds(1));
        Heard();
        const auto inConf = testing::StartsWith("OnShareConfJoinNotify 0");
        const std::string shared =
            sharesOverEngine ? "OnAuxDataSharingListNotify [1]" : "OnDataSharingNotify {}";
        // ElementsAre also checks the order and that nothing else is told: first the three
        // devices, then the share conference, then Anna's share. Which report names the share
        // depends on the way it is sent.
        EXPECT_THAT(statesForWindow(), ElementsAre("OnCameraStateNotify 1", "OnMicStateNotify 1",
                                                   "OnSpeakerStateNotify 1", inConf, shared));
        EXPECT_THAT(statesToldAgain(), testing::IsEmpty())
            << "an application that registers the same object at each report would be told for ever";

        // Changes two states after the first window heard them. The next window must get the
        // present ones, the muted microphone and the user's own share, not those of the first.
        qvo_media_set_mic_mute(1, QVO_MIC_OPERATOR_SELF);
        EXPECT_EQ(qvo_conf_start_multi_screen_share(0, 0, 0, 0), 0);
        OutcomesAfter(std::chrono::seconds(1));
        Heard();
        std::vector<std::string> states = statesForWindow();
        EXPECT_THAT(states, IsSupersetOf({"OnMicStateNotify 0", "OnStartDataShareNotify 0  {}"}));
        qvo_conf_leave_conf();
        Heard();
        // The states belong to the conference. After leaving, a new window must not be told of
        // devices or shares from there.
        EXPECT_THAT(statesForWindow(), testing::IsEmpty());
    }
}

/// The application builds its panel anew at each report, and each panel registers an object.
TEST_P(LateApplication, CanReplaceItsObjectAtEachReport) {
    const sim::Conference conf = world.AddConference({.engine = GetParam()});
    EXPECT_EQ(Join(conf.Id()), 0);
    // Lets the reports of the join pass and drops them, so that the counts below start at nothing.
    OutcomesAfter(std::chrono::seconds(2));
    // Counts the reports since the last call by how they begin, as the values do not matter here.
    // The three numbers stand for the microphone, the sound abilities and the share conference.
    const auto timesTold = [&] {
        const auto heard = Heard();
        const auto count = [&](const char* report) {
            return std::ranges::count_if(heard, [=](const auto& text) { return text.starts_with(report); });
        };
        return std::vector{count("OnMicStateNotify"), count("OnAlgoAbilityChanged"),
                           count("OnShareConfJoin")};
    };
    // Ten new objects come while the clock stands still. Telling each of them at once would make
    // an application that registers at each report go round for ever, so one report of each kind
    // is expected.
    for (int i = 0; i < 10; ++i) {
        Ignore<IQvoConfDeviceNotifyCallback, IQvoPrivateConfShareNotifyCallback>();
        Service().GetDeviceMgr()->SetConfDeviceNotifyCallback(&application);
        Service().GetConfShare()->SetPrivateConfShareNotifyCallback(&application);
        sim::Settle();
    }
    EXPECT_THAT(timesTold(), ElementsAre(1, 1, 1));
    // Moves the clock directly, as OutcomesAfter would take the reports out before they are
    // counted. After one second the last object gets its states once, and after two more there is
    // nothing left to tell.
    sim::Clock::Advance(std::chrono::seconds(1));
    EXPECT_THAT(timesTold(), ElementsAre(1, 1, 1)) << "the last object has to know the present states";
    sim::Clock::Advance(std::chrono::seconds(2));
    EXPECT_THAT(timesTold(), ElementsAre(0, 0, 0));
}

/// While the object is missing, the application can still ask.
TEST_P(LateApplication, CanAskForTheListsWithoutAnObject) {
    sim::Conference conf = world.AddConference(
        {.id = "1", .hostPassword = "host", .engine = GetParam(), .isWebinar = true, .hasWaitingRoom = true});
    EXPECT_EQ(Join("1", "host"), 0);
    sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Audience});
    sim::Participant bert = conf.Join("Bert");
    sim::Settle();
    // The host lets in Anna but not Bert. One person is then in the audience and one is waiting,
    // which gives the pair of 1 and 1.
    conf.User().LetIn(anna);
    // Settles and uses a fresh list at each call, so the sizes are the present ones and no earlier
    // entries are counted.
    const auto sizes = [] {
        sim::Settle();
        QVOSDK::QvoListImpl<QVOSDK::tagAttendeeInfo> audience;
        Service().GetConfState()->GetAudienceList(&audience);
        return std::pair(audience.size(), Service().GetConfState()->GetWaitingAttendeeSize());
    };
    EXPECT_EQ(sizes(), std::pair(1u, 1u));
    Ignore<IQvoConfStateNotifyCallback>();
    // Both leave while nobody listens. The getters must follow, and the new object must be given
    // empty lists, or it would keep the two on display.
    anna.Leave();
    bert.Leave();
    EXPECT_EQ(sizes(), std::pair(0u, 0u));
    Heard();
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), IsSupersetOf({"OnAudienceListChanged []", "OnWaitingListChanged []"}));
}

TEST_P(LateApplication, GetsTheRaisedHandInTheWaitingRoom) {
    world.AddConference({.id = "1", .engine = GetParam(), .hasWaitingRoom = true});
    // In the first round the object is away from before the join. In the second, the one
    // registered at the end of the first round hears of the waiting room and is then removed. The
    // raised hand must be told in both cases.
    for (const bool hasHeardOfTheRoom : {false, true}) {
        SCOPED_TRACE(hasHeardOfTheRoom);
        if (!hasHeardOfTheRoom) Ignore<IQvoConfStateNotifyCallback>();
        EXPECT_EQ(Join("1"), 0);
        sim::Settle();
        Ignore<IQvoConfStateNotifyCallback>();
        EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
        Heard();
        Service().GetConfState()->SetConfStateNotifyCallback(&application);
        EXPECT_THAT(Heard(), Contains("OnSelfHandupChanged 1"));
        qvo_conf_leave_conf();
        Heard();
    }
}

/// A participant speaks in the first conference. The application removes its object there, and registers it
/// again after two further conferences.
TEST_P(LateApplication, GetsAnEmptyListOfSpeakersLater) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    conf.Join("Anna").Speak();
    world.AddConference({.id = "2", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    OutcomesAfter(std::chrono::seconds(2));
    // The object is removed while it knows of one speaker. This is the stale value that has to be
    // replaced at the end.
    EXPECT_EQ(application.Last<QVOSDK::tagSpeakerList>().speakerSize, 1u);
    Ignore<IQvoConfStateNotifyCallback>();
    // Two silent conferences follow. Between the second and the first of them the list does not
    // change, so comparing with the last meeting is not enough. The library must go by what the
    // application was told.
    for (const char* id : {"2", "2"}) {
        qvo_conf_leave_conf();
        sim::Settle();
        EXPECT_EQ(Join(id), 0);
        OutcomesAfter(std::chrono::seconds(2));
    }
    qvo_conf_leave_conf();
    Heard();
    // Registered outside a conference, so the empty list has to come with the next join. Without a
    // report, the last list would still be the one with Anna.
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_EQ(Join("2"), 0);
    OutcomesAfter(std::chrono::seconds(2));
    EXPECT_EQ(application.Last<QVOSDK::tagSpeakerList>().speakerSize, 0u);
}

/// A webinar is closed to its audience during a break, and the user goes on to another conference.
TEST_P(LateApplication, GetsAnEmptyListOfTheAudienceLater) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    webinar.Join(sim::Person{.name = "Harry", .role = sim::Role::Host});
    world.AddConference({.id = "2", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    EXPECT_THAT(Heard(), Contains(testing::StartsWith("OnAudienceListChanged [")));
    // The object goes after it was given an audience list. From here on it cannot learn that this
    // list is out of date.
    Ignore<IQvoConfStateNotifyCallback>();
    world.BreakSignalling();
    // Starts the rejoin directly on the logic thread, so the test need not wait until the library
    // notices the break.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    // The webinar is closed while the signalling is down, so the library meets this only when it
    // tries to return. Changing it after the connection has healed could let the user in first.
    webinar.Set(&Status::isAllowAudienceJoin, 0);
    world.HealSignalling();
    OutcomesAfter(std::chrono::seconds(2));
    qvo_conf_leave_conf();
    sim::Settle();
    EXPECT_EQ(Join("2"), 0);
    OutcomesAfter(std::chrono::seconds(2));
    qvo_conf_leave_conf();
    Heard();
    // By now the user has left the second conference, which is no webinar. The next join must
    // still clear the list from the first one.
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_EQ(Join("2"), 0);
    EXPECT_THAT(Heard(), Contains("OnAudienceListChanged []"));
}

/// The user was the only member of the audience, and became the host just before the connection broke. The
/// object that is registered during the break must hear of it.
TEST_P(LateApplication, HearsThatTheAudienceIsEmpty) {
    sim::Conference webinar = world.AddConference({.id = "1", .engine = GetParam(), .isWebinar = true});
    sim::Participant harry = webinar.Join(sim::Person{.name = "Harry", .role = sim::Role::Host});
    EXPECT_EQ(Join("1"), 0);
    EXPECT_THAT(Heard(), Contains("OnConfAudienceSizeChanged 1"));
    Ignore<IQvoConfStateNotifyCallback>();
    // Harry first takes the user out of the audience and then hands over the host role. The size
    // falls from 1 to 0 while the object is missing.
    harry.SwitchRole(webinar.User(), sim::Role::Attendee);
    harry.MakeHost(webinar.User());
    sim::Settle();
    world.BreakSignalling();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    sim::Settle();
    // The object comes while the rejoin cannot succeed yet, as the signalling is still broken. The
    // size must reach it once the connection is back.
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    world.HealSignalling();
    sim::Settle();
    // Moves the clock without OutcomesAfter, which would take out the report that the last line
    // looks for.
    sim::Clock::Advance(std::chrono::seconds(2));
    EXPECT_THAT(Heard(), Contains("OnConfAudienceSizeChanged 0"));
}

/// The audience has left, and the connection has broken, while the object was away.
TEST_P(LateApplication, HearsThatTheAudienceHasLeftBeforeABreak) {
    sim::Conference webinar =
        world.AddConference({.id = "1", .hostPassword = "h", .engine = GetParam(), .isWebinar = true});
    sim::Participant anna = webinar.Join(sim::Person{.name = "Anna", .role = sim::Role::Audience});
    // The user joins as host here, so the audience of 1 is Anna alone.
    EXPECT_EQ(Join("1", "h"), 0);
    EXPECT_THAT(Heard(), Contains("OnConfAudienceSizeChanged 1"));
    Ignore<IQvoConfStateNotifyCallback>();
    anna.Leave();
    OutcomesAfter(std::chrono::seconds(4));
    // The rejoin is started although the signalling works, and the ten steps give it time to
    // finish. The 0 must outlast it, for the object and for the getter.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    for (int i = 0; i < 10; ++i) OutcomesAfter(std::chrono::seconds(1));
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), Contains("OnConfAudienceSizeChanged 0"));
    EXPECT_EQ(Service().GetConfState()->GetConfAudienceSize(), 0u);
}

// The user is the host, and Anna comes to the waiting room while the object is away. Her arrival
// is dropped with the other reports, so the list must come from the registration.
TEST_P(LateApplication, GetsTheListOfWaitingParticipants) {
    sim::Conference conf = world.AddConference(
        {.id = "1", .hostPassword = "host", .engine = GetParam(), .hasWaitingRoom = true});
    EXPECT_EQ(Join("1", "host"), 0);
    sim::Settle();
    Ignore<IQvoConfStateNotifyCallback>();
    conf.Join("Anna");
    Heard();
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), Contains(testing::StartsWith("OnWaitingListChanged [")));
}

/// The application opens another window whenever the user's status changes.
TEST_P(LateApplication, CanRegisterAgainInsideACallback) {
    // Each callback removes the window and registers it again while the library is still calling
    // it. Taking it out first matters, since setting an object that is already registered is not
    // the same as a new one.
    struct Window : IQvoConfStateNotifyCallback,
                    IQvoConfDeviceNotifyCallback,
                    IQvoPrivateConfShareResultCallback,
                    IQvoPrivateConfShareNotifyCallback {
        void OnJoinStatusChanged(QVOSDK::tagJoinStatusType) override {
            // A library that answered each registration from inside the callback would never end.
            // At 100 the window stops registering, so the test fails by its count and does not
            // hang.
            if (++told == 100) return;  // an endless loop
            Service().GetConfState()->SetConfStateNotifyCallback(nullptr);
            Service().GetConfState()->SetConfStateNotifyCallback(this);
        }
        void OnSpeakerStateNotify(int) override {
            if (++speakerTold == 100) return;
            Service().GetDeviceMgr()->SetConfDeviceNotifyCallback(nullptr);
            Service().GetDeviceMgr()->SetConfDeviceNotifyCallback(this);
        }
        void OnShareConfJoinNotify(int, const char*, uint32_t, uint32_t, uint32_t) override {
            if (++sharesTold == 100) return;
            SetShareObjects(nullptr);
            SetShareObjects(this);
        }
        // Sets both share objects together, as shares are not reported while one of them is
        // missing.
        static void SetShareObjects(Window* window) {
            Service().GetConfShare()->SetPrivateConfShareResultCallback(window);
            Service().GetConfShare()->SetPrivateConfShareNotifyCallback(window);
        }
        int told = 0;
        int speakerTold = 0;
        int sharesTold = 0;
    } window;
    Service().GetConfState()->SetConfStateNotifyCallback(&window);
    Service().GetDeviceMgr()->SetConfDeviceNotifyCallback(&window);
    Window::SetShareObjects(&window);
    world.AddConference({.id = "1", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    // The status comes once. The registration made inside this report must not bring the same
    // status again.
    EXPECT_EQ(window.told, 1);
    EXPECT_EQ(window.speakerTold, 2);  // by the join, and as a new object
    // As with the speaker, there is one report by the join and one for the new object. The second
    // report registers again too, but no third one follows while the clock stands still.
    EXPECT_EQ(window.sharesTold, 2);
    // The window dies at the end of this test, before the fixture leaves the conference and
    // settles. If it stayed registered, the library would call a destroyed object.
    Window::SetShareObjects(nullptr);
    Service().GetConfState()->SetConfStateNotifyCallback(nullptr);
    Service().GetDeviceMgr()->SetConfDeviceNotifyCallback(nullptr);
}

/// The application opens another window while the library rejoins the conference.
TEST_P(LateApplication, GetsAllValuesAfterABreak) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    conf.Set(&Status::waterMarkState, 1);
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    EXPECT_EQ(qvo_conf_attendee_handsup(0, 1), 0);
    sim::Settle();
    Ignore<IQvoConfStateNotifyCallback>();
    world.BreakSignalling();
    world.BreakMedia();
    // Forty seconds without signalling and media, in steps, so that the attempts of the library
    // can follow one another. The object is registered only after them, in the middle of the
    // break.
    for (int i = 0; i < 40; ++i) OutcomesAfter(std::chrono::seconds(1));
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    world.Heal();
    // OutcomesAfter would be shorter, but it takes the reports out at each step. They must be kept
    // for the check below.
    for (int i = 0; i < 20; ++i) {
        sim::Settle();
        sim::Clock::Advance(std::chrono::seconds(1));
    }
    EXPECT_THAT(Heard(), IsSupersetOf({"OnConfWaterMarkEnableChanged 1", "OnSelfHandupChanged 1"}));
}

/// The servers name the composed picture during the rejoin. The library must keep it even if no object is
/// registered then.
TEST_P(LateApplication, FindsTheComposedPictureAfterABreak) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    // The picture is composed before the user joins, and no object is registered at any time in
    // this test. Only the getter can show whether the library kept it.
    conf.ComposePicture(conf.Join("Anna"));
    Ignore<IQvoConfStateNotifyCallback>();
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    world.BreakSignalling();
    world.BreakMedia();
    for (int i = 0; i < 40; ++i) OutcomesAfter(std::chrono::seconds(1));
    world.Heal();
    // The reports may be dropped here, unlike in the test before, because the result is read with
    // a getter.
    for (int i = 0; i < 20; ++i) OutcomesAfter(std::chrono::seconds(1));
    QVOSDK::tagServerMultiPicInfo picture{};
    Service().GetConfState()->GetServerMultiPictureInfo(&picture);
    EXPECT_EQ(picture.multiPicState, 1u);
}

/// No later list repeats that the view is locked, so a new object must be told at once.
TEST_P(LateApplication, HearsThatTheViewIsLocked) {
    sim::Conference conf = world.AddConference({.id = "1", .engine = GetParam()});
    const sim::Participant anna = conf.Join("Anna");
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    Ignore<IQvoConfStateNotifyCallback>();
    // The view is locked while the object is away. The mode 4 expected below is therefore the one
    // the library kept.
    conf.LockView(anna);
    Heard();
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), Contains("OnConfModeTypeChanged 4"));
}

/// Without callback objects, the library follows the conference all the same.
TEST_P(LateApplication, CanWorkWithoutCallbackObjects) {
    Ignore<IQvoConfMgrResultCallback, IQvoConfMgrNotifyCallback, IQvoConfStateNotifyCallback>();
    sim::Conference conf = world.AddConference({.id = "1", .hostPassword = "host", .engine = GetParam()});
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    const uint32_t userId = Service().GetConfState()->GetSelfUserId();
    EXPECT_NE(userId, 0u);
    // Uses the id from the getter, which must be right even though no object was ever told it.
    EXPECT_EQ(qvo_conf_attendee_handsup(userId, 1), 0);
    sim::Settle();
    // Looks at the record in the simulated conference, so the request must really have arrived
    // there.
    EXPECT_EQ(conf.User().Record().isHandup, 1u);
    conf.Set(&Status::forbiddenScreenShotsEnableType, 1);
    sim::Settle();
    // The default given here is 0, so a 1 shows that the library stored the setting of the
    // conference by itself.
    EXPECT_EQ(OkoGetGlobalInt32CfgWithDefVal(CFG_FORBID_SCREEN_SHOTS, 0), 1);
}

/// The RTC engine does not report shared sound.
TEST_P(LateNmxApplication, HearsWhichParticipantSharesSound) {
    sim::Conference conf = world.AddConference({.id = "1"});
    sim::Participant anna = conf.Join("Anna");
    Ignore<IQvoConfStateNotifyCallback>();
    EXPECT_EQ(Join("1"), 0);
    sim::Settle();
    // The sound starts while nobody listens, and its report is dropped below. The new object must
    // still be told that it is being shared.
    sim::ShareSound(anna);
    Heard();
    Service().GetConfState()->SetConfStateNotifyCallback(&application);
    EXPECT_THAT(Heard(), Contains("OnAudioRecvShareSound {}"));
}

TEST_P(LateApplication, FindsTheRunningShare) {
    for (const bool sharesOverEngine : {false, true}) {
        SCOPED_TRACE(sharesOverEngine);
        sim::Conference conf =
            world.AddConference({.engine = GetParam(), .sharesOverEngine = sharesOverEngine});
        EXPECT_EQ(Join(conf.Id()), 0);
        sim::Participant anna = conf.Join("Anna");
        sim::Settle();
        // Registers both objects and asks at once, without settling. A share may be found as the
        // single data share or in the auxiliary list, depending on how it is sent, so either of
        // them counts.
        const auto isShown = [&] {
            Listen<IQvoPrivateConfShareResultCallback, IQvoPrivateConfShareNotifyCallback>();
            QVOSDK::tagScreenShareInfo share{};
            Service().GetConfShare()->GetRecvDataSharingInfo(&share);
            QVOSDK::QvoListImpl<QVOSDK::tagScreenShareInfo> shares;
            Service().GetConfShare()->GetRecvAuxSharingInfoList(&shares);
            return share.isReceived != 0 || shares.size() != 0;
        };
        Ignore<IQvoPrivateConfShareResultCallback, IQvoPrivateConfShareNotifyCallback>();
        anna.StartShare();
        OutcomesAfter(std::chrono::seconds(1));
        EXPECT_TRUE(isShown());
        // The check above registered the objects, so they are removed again. The end of the share
        // must also be noticed without them.
        Ignore<IQvoPrivateConfShareResultCallback, IQvoPrivateConfShareNotifyCallback>();
        anna.StopShare();
        OutcomesAfter(std::chrono::seconds(1));
        EXPECT_FALSE(isShown());
        qvo_conf_leave_conf();
    }
}

/// Shares are not reported while one of the two objects is missing.
TEST_P(LateApplication, FindsTheRunningShareWithOneOfTwoObjects) {
    sim::Conference conf = world.AddConference({.engine = GetParam(), .sharesOverEngine = false});
    EXPECT_EQ(Join(conf.Id()), 0);
    sim::Participant anna = conf.Join("Anna");
    sim::Settle();
    // The object for the notifications stays. The share must not be reported to it alone, but the
    // getter must know of it, so that the application can find it later.
    Ignore<IQvoPrivateConfShareResultCallback>();
    Heard();
    anna.StartShare();
    OutcomesAfter(std::chrono::seconds(1));
    EXPECT_THAT(Heard(), testing::Not(Contains(testing::HasSubstr("OnDataSharingNotify"))));
    QVOSDK::tagScreenShareInfo share{};
    Service().GetConfShare()->GetRecvDataSharingInfo(&share);
    EXPECT_EQ(share.isReceived, 1u);
}

}  // namespace
