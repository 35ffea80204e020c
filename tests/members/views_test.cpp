// Which participant is shown to all, which participants speak, and their subtitles.

#include "members/in_conference_with_participants.h"
#include "msgcenter/ConfOfEvent.h"
#include "sim/confctrl.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Participant = tagCONFCTRL_S_PARTICIPANT;

TEST_F(WithParticipants, RollCallAndBroadcastAreReported) {
    Enter({.id = "123"});
    auto anna = world->Join("Anna");
    auto bert = world->Join("Bert");
    const std::string annaId = std::to_string(Find("Anna").userId);
    // The result is dropped on purpose: reports are handed out once, so this clears away those of
    // entering and joining.
    Heard("");

    anna.Set(&Participant::isRollCall, 1);
    // The mode is reported as a number: 2 is a roll call, 3 a broadcast, and 0 neither.
    EXPECT_THAT(Heard("OnConfModeType"), ElementsAre("OnConfModeTypeChanged 2"));
    EXPECT_EQ(application.Last<QVOSDK::tagRollCallInfo>().userId, Find("Anna").userId);
    bert.Set(&Participant::isBroadcasted, 1);
    EXPECT_THAT(Heard("OnConfModeType"), ElementsAre("OnConfModeTypeChanged 3"));
    bert.Rename("Berta");  // brings a list without Anna, whose roll call goes on
    EXPECT_THAT(Heard("OnConf"), IsEmpty());
    // Nobody ends the broadcast; it ends because its participant is gone. Anna is still marked, so
    // the mode falls back to the roll call.
    bert.Leave();
    EXPECT_THAT(Heard("OnConfModeType"), ElementsAre("OnConfModeTypeChanged 2"));
    anna.Set(&Participant::isRollCall, 0);
    EXPECT_THAT(Heard("OnConfModeType"), ElementsAre("OnConfModeTypeChanged 0"));
}

/// The event is about the conference that the user has just left. A handle that belongs to no conference is
/// ignored, and the event counts.
TEST_F(WithParticipants, ViewOfAnotherConferenceIsNotReported) {
    Enter({.id = "123"});
    const uint32_t confHandle = conf->GetConfDetail().confHandle;
    const CONFCTRL_S_CUSTOM_MULTIPIC_INFO locked{.lockView = 1};
    Heard("");
    // Makes the handle one that is known to belong to a conference. Without this it would be as
    // unknown as the 7 below, and the event would count.
    OnLogic([&] { NoteConf(confHandle + 1); });
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PARTICIPANT_VIEW_NOTIFY, confHandle + 1, 0, locked);
    EXPECT_THAT(Heard("OnConfModeType"), IsEmpty());
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_PARTICIPANT_VIEW_NOTIFY, 7, 0, locked);
    EXPECT_THAT(Heard("OnConfModeType"), testing::SizeIs(1));
}

TEST_F(WithParticipants, ComposedPictureListsItsParticipants) {
    EnterAsHost({.id = "123"});
    auto anna = world->Join("Anna");
    sim::Settle();
    application.Heard();
    oko_confctrl_broadcast_multi_picture(world->User().Handle(), 1, 4);
    EXPECT_THAT(Heard("OnCustomMultiPic"), ElementsAre("OnCustomMultiPicChanged {}"));
    const auto picture = [&] {
        // Copies the picture itself, not the pointer to it, so that the test does not look into a
        // record that may change later.
        return Ask([](const ConfInfoRecord& detail) { return *detail.broadcastPicture; });
    };
    // The user is in the picture as well, so there are two entries and Anna is the second.
    EXPECT_EQ(picture().picNum, 2u);
    EXPECT_EQ(picture().picInfos[1].userId, Find("Anna").userId);
    EXPECT_EQ(Ask([](auto& detail) { return detail.confStatus.confModeType; }), 1u);

    anna.RaiseHand();  // the picture stays the same
    EXPECT_THAT(Heard("OnCustomMultiPic"), IsEmpty());
    // With 0 the picture ends, and as nobody is called or broadcast, the mode goes back to 0.
    oko_confctrl_broadcast_multi_picture(world->User().Handle(), 0, 0);
    EXPECT_THAT(Heard("OnConfModeType"), ElementsAre("OnConfModeTypeChanged 0"));
}

/// A host broadcasts Anna, and calls Bert meanwhile. When Bert's roll call ends, the application is told of
/// Anna again.
TEST_F(WithParticipants, BroadcastGoesOnAfterARollCall) {
    Enter({.id = "123"});
    auto anna = world->Join("Anna");
    auto bert = world->Join("Bert");
    anna.Set(&Participant::isBroadcasted, 1);
    // Anna stays marked as broadcast. The roll call goes first because it began later, and with
    // its end the mark that remained brings the broadcast back.
    bert.Set(&Participant::isRollCall, 1);
    const auto mode = [&] { return OnLogic(&CallbackToQvosdkHelper::GetConfModeType); };
    sim::Settle();
    EXPECT_EQ(mode(), QVOSDK::CONF_MODE_ROLL_CALL);
    EXPECT_EQ(application.Last<QVOSDK::tagRollCallInfo>().watchUserId, Find("Bert").userId);
    bert.Set(&Participant::isRollCall, 0);
    sim::Settle();
    EXPECT_EQ(mode(), QVOSDK::CONF_MODE_BROADCAST);
    EXPECT_EQ(application.Last<QVOSDK::tagBroadcastInfo>().userId, Find("Anna").userId);
}

TEST_F(WithParticipants, RollCallGoesOnAfterABroadcast) {
    Enter({.id = "123"});
    auto anna = world->Join("Anna");
    auto bert = world->Join("Bert");
    anna.Set(&Participant::isRollCall, 1);
    // The reverse of the test before: now the broadcast began later, so it goes first, though Anna
    // is still being called.
    bert.Set(&Participant::isBroadcasted, 1);
    EXPECT_EQ(Heard("OnConfRollCallInfoChanged").size(),
              2u);  // the second report: the broadcast has replaced the roll call
    bert.Set(&Participant::isBroadcasted, 0);
    // The roll call is reported anew when it comes back, although nothing has changed in Anna's
    // own record.
    EXPECT_EQ(Heard("OnConfRollCallInfoChanged").size(), 1u);
    EXPECT_EQ(application.Last<QVOSDK::tagRollCallInfo>().userId, Find("Anna").userId);
    EXPECT_EQ(OnLogic(&CallbackToQvosdkHelper::GetConfModeType), QVOSDK::CONF_MODE_ROLL_CALL);
}

/// A host has called the user in a roll call. When the host then lets the user watch another participant, the
/// roll call goes on.
TEST_F(WithParticipants, RollCallGoesOnWhenTheUsersViewChanges) {
    Enter({.id = "123"});
    auto anna = world->Join("Anna");
    auto bert = world->Join("Bert");
    auto user = world->User();
    anna.Set(&Participant::isBroadcasted, 1);
    user.Set(&Participant::viewType, 2);
    // The view is set before the roll call begins, so that the later change of viewPid is the only
    // thing that happens during it.
    user.Set(&Participant::viewPid, anna.Id());
    user.Set(&Participant::isRollCall, 1);
    user.Set(&Participant::viewPid, bert.Id());
    sim::Settle();
    EXPECT_EQ(OnLogic(&CallbackToQvosdkHelper::GetConfModeType), QVOSDK::CONF_MODE_ROLL_CALL);
    const auto told = application.Last<QVOSDK::tagRollCallInfo>();
    EXPECT_EQ(told.isRollCalling, 1u);
    // Here the user is the one who is called, so watchUserId names the participant whom the user
    // watches, and has to follow from Anna to Bert. When somebody else is called, it names that
    // participant.
    EXPECT_EQ(told.watchUserId, Find("Bert").userId);
}

/// Other participants who are shown to all meanwhile cause no further report.
TEST_F(WithParticipants, BroadcastOfAShareIsReportedOnce) {
    EnterAsHost({.id = "123"});
    auto anna = world->Join("Anna");
    auto bert = world->Join("Bert");
    // Counts the reports since the last call, so the first call merely clears away those of
    // joining.
    const auto reports = [&] { return Heard("OnConfBroadcastAuxPicInfoChanged").size(); };
    reports();
    anna.Set(&Participant::isBroadcastedAuxPic, 1);
    EXPECT_EQ(reports(), 1u);
    bert.Set(&Participant::isBroadcasted, 1);
    bert.Set(&Participant::isBroadcasted, 0);
    // Anna's share is still on. Bert's broadcast begins and ends beside it, which must not look
    // like a change of the share.
    EXPECT_EQ(reports(), 0u);
    anna.Set(&Participant::isBroadcastedAuxPic, 0);
    EXPECT_EQ(reports(), 1u);
}

TEST_F(WithParticipants, LockOfAComposedPictureIsReported) {
    EnterAsHost({.id = "123"});
    world->Join("Anna");
    CONFCTRL_S_CUSTOM_MULTIPIC_INFO layout{};
    layout.picNum = layout.mode = 1;
    // Sends the same layout as a whole each time, so that a report can come only from what was
    // changed in it. Handle 0 belongs to no conference, and such an event counts.
    const auto show = [&] {
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CUSTOM_BROADCAST_MULTIPIC_NOTIFY, 0, 0, layout);
        return Heard("OnConfModeType");
    };
    Heard("");
    EXPECT_THAT(show(), ElementsAre("OnConfModeTypeChanged 1"));
    layout.lockView = 1;
    // The lock travels inside the picture event. The mode goes from 1 to 4 although the picture is
    // the same, and the third, unchanged event adds nothing.
    EXPECT_THAT(show(), ElementsAre("OnConfModeTypeChanged 4"));
    EXPECT_THAT(show(), IsEmpty());
}

/// A roll call or a broadcast goes before a composed picture, also after a lock of the view.
TEST_F(WithParticipants, RollCallIsShownAgainWhenTheViewIsUnlocked) {
    EnterAsHost({.id = "123"});
    world->Join("Anna").Set(&Participant::isRollCall, 1);
    // The picture begins after the roll call. The order would speak for the picture, but it does
    // not matter here: the unlock below leads to 2 and not to 1.
    oko_confctrl_broadcast_multi_picture(world->User().Handle(), 1, 1);
    sim::Settle();
    world->LockView();
    // Contains, not ElementsAre, since reports from before the lock may still be among these.
    EXPECT_THAT(Heard("OnConfModeType"), testing::Contains("OnConfModeTypeChanged 4"));
    world->UnlockView();
    EXPECT_THAT(Heard("OnConfModeType"), ElementsAre("OnConfModeTypeChanged 2"));
}

/// A participant in the picture is recognised after joining, with any kind of device.
TEST_F(WithParticipants, ComposedPictureNamesAParticipantWhoJoinsLater) {
    Enter({.id = "123"});
    CONFCTRL_S_CUSTOM_MULTIPIC_INFO layout{};
    // The entries are limited to 64, and picNum must be lowered with them, or it would count
    // entries that are not there.
    layout.picNum = 70;  // more than fit in
    layout.mode = 1;
    strcpy(layout.picInfos[0].number, "+99350");
    // Anna joins with device type 3, so an entry that also compared the type would never find her.
    // The number alone decides.
    layout.picInfos[0].deviceType = 99;
    world->Set(&tagCONFCTRL_S_CONF_STATUS::confModeType, 1);
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CUSTOM_BROADCAST_MULTIPIC_NOTIFY, 0, 0, layout);
    const auto shown = [&] {
        return Ask([](const ConfInfoRecord& detail) { return detail.broadcastPicture->picInfos[0].userId; });
    };
    // Nobody has the number yet, so the entry has no user id.
    EXPECT_EQ(shown(), 0u);
    world->Join(sim::Person{.name = "Anna", .deviceType = 3, .number = "+99350"});
    // No second picture event is raised. Joining alone has to fill in the id of an entry that was
    // stored without one.
    EXPECT_EQ(shown(), Find("Anna").userId);
    EXPECT_EQ(Ask([](auto& detail) { return detail.broadcastPicture->picNum; }), 64u);
}

TEST_F(WithParticipants, SpeakersAreReportedWhenTheyChange) {
    Enter({.id = "123"});
    auto anna = world->Join("Anna");
    auto bert = world->Join("Bert");
    auto cem = world->Join("Cem");
    Heard("");
    const auto told = [&] { return Heard("OnSpeakerListChanged"); };
    // The list of speakers goes from Anna to Anna and Bert, then to Bert alone, then to both
    // again. Each step is one report.
    anna.Speak();
    EXPECT_EQ(told().size(), 1u);
    EXPECT_TRUE(Find("Anna").isSpeaking);
    bert.Speak();
    EXPECT_EQ(told().size(), 1u);
    anna.StopSpeaking();
    EXPECT_EQ(told().size(), 1u);
    anna.Speak();  // the second place is taken again
    EXPECT_EQ(told().size(), 1u);
    // Brings news of a participant who does not speak, so the list of speakers stays as it was.
    cem.Rename("Can");
    EXPECT_THAT(told(), IsEmpty());
}

TEST_F(WithParticipants, SharedSoundIsReportedWhenItsSharerIsListed) {
    Enter({.id = "123"});
    Do([] {
        // Neither id belongs to a listed participant yet, so there is no user id to report. Both
        // notices have to be kept until their sharers are known.
        CallbackToQvosdkHelper::OnAudioRecvShareSoundNotify("rtc-anna", 1);
        CallbackToQvosdkHelper::OnAudioRecvShareSoundNotify("rtc-cem", 1);
    });
    // Bert is listed but has no notice waiting, so the two others stay where they are.
    world->Join("Bert").Set(&Participant::rtcUserId, "rtc-bert");
    EXPECT_THAT(Heard("OnAudioRecvShareSound"), IsEmpty());
    // Bert is known by now, so his notice is reported at once.
    Do([] { CallbackToQvosdkHelper::OnAudioRecvShareSoundNotify("rtc-bert", 0); });
    EXPECT_THAT(Heard("OnAudioRecvShareSound").size(), 1u);
    // The rtc id is set only after joining, so a waiting notice must be looked for on later
    // updates too, not just when somebody joins.
    world->Join("Anna").Set(&Participant::rtcUserId, "rtc-anna");
    EXPECT_THAT(Heard("OnAudioRecvShareSound").size(), 1u);
    EXPECT_EQ(application.Last<QVOSDK::tagAudioShareAudioInfo>().userId, Find("Anna").userId);
    world->Join("Cem").Set(&Participant::rtcUserId, "rtc-cem");
    EXPECT_THAT(Heard("OnAudioRecvShareSound").size(), 1u);
    // Both notices have been used up. One that stayed behind would be reported again with each new
    // list.
    world->Join("Dora");
    EXPECT_THAT(Heard("OnAudioRecvShareSound"), IsEmpty());
}

TEST_F(WithParticipants, SubtitlesAreShownOnlyForTheMainSpeaker) {
    Enter({.id = "123"});
    auto anna = world->Join("Anna");
    auto bert = world->Join("Bert");
    Do([&] { oko_confctrl_open_subtitle(conf->GetConfDetail().confHandle, 1); });
    // Speaking makes Anna the main speaker. Bert never speaks in this test, so his text must not
    // be shown in her place.
    anna.Speak();
    Heard("");
    anna.Subtitle("Hello");
    EXPECT_THAT(Heard("OnRealTimeSubtitle").size(), 1u);
    EXPECT_STREQ(application.Last<QVOSDK::tagRealTimeSubtitleInfo>().name, "Anna");
    bert.Subtitle("Me too");  // only for the transcript
    // Both counts are taken from one call, because a second call would no longer get the lines
    // that the first one took.
    const auto heard = Heard("On");
    EXPECT_EQ(std::ranges::count_if(heard, [](auto& line) { return line.starts_with("OnRealTime"); }), 0);
    EXPECT_EQ(std::ranges::count_if(heard, [](auto& line) { return line.starts_with("OnSubtitle"); }), 1);
}

}  // namespace
