/*
 * Checks on each media engine whom the library names as speakers, and how it treats speakers and
 * cameras in the audience of a webinar. The tests let simulated participants speak or open
 * cameras, move time on, and then read either the library's own lists or the reports that the
 * application got. Reports pile up until they are read, so tests that look for a certain report
 * first throw away the older ones. Several tests choose the order of events on purpose, so that
 * the engine speaks of somebody before the lists of participants do.
 */
#include "confctrl/IConfPolicy.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "media/in_meeting.h"
#include "support/engines.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

class Speaking : public InMeeting {
protected:
    using Volumes = std::vector<std::pair<sim::Participant, uint32_t>>;

    /// Lets these participants speak for a while. Returns the speakers that the application is told of: "Anna
    /// 60".
    std::vector<std::string> SpeakersAfter(const Volumes& volumes) {
        // All three are set in each call, and whoever is not in `volumes` gets 0. Speech from an
        // earlier call therefore does not run on into the next.
        for (sim::Participant person : {anna, bert, carla}) {
            const auto speaks = [&](const auto& entry) { return entry.first.Handle() == person.Handle(); };
            const auto speaker = std::ranges::find_if(volumes, speaks);
            person.Speak(speaker == volumes.end() ? 0 : speaker->second);
        }
        Wait(3s);
        return OnLogic([] {
            std::vector<std::string> speakers;
            // The texts are built inside the task, so the list itself is not used outside of it.
            for (const auto& speaker : *CallbackToQvosdkHelper::GetSpeakerList()) {
                speakers.push_back(speaker.name + (" " + std::to_string(speaker.volume)));
            }
            return speakers;
        });
    }

    sim::Participant carla = conf.Join("Carla");
};
ON_EACH_ENGINE(Speaking);

TEST_P(Speaking, TwoLoudestParticipantsAreReported) {
    // The volume told is four fifths of the spoken one: 75 gives 60 and 20 gives 16. Bert is left
    // out at 19 and named at 20. With three speakers the loudest comes first, and Anna is dropped
    // although her 30 would be enough by itself.
    EXPECT_THAT(SpeakersAfter({{anna, 75}, {bert, 19}}), ElementsAre("Anna 60"));
    EXPECT_THAT(SpeakersAfter({{anna, 75}, {bert, 20}}), ElementsAre("Anna 60", "Bert 16"));
    EXPECT_THAT(SpeakersAfter({{anna, 30}, {bert, 60}, {carla, 50}}), ElementsAre("Bert 48", "Carla 40"));
    EXPECT_THAT(SpeakersAfter({}), IsEmpty());
}

TEST_P(Speaking, ChangedOrderOfSpeakersIsReported) {
    const auto isTold = [&](const Volumes& volumes) {
        // Drops the reports of earlier steps, so that only those of this step are searched.
        application.Heard();
        SpeakersAfter(volumes);
        return std::ranges::any_of(application.Heard(), [](const std::string& report) {
            return report.starts_with("OnSpeakerListChanged");
        });
    };
    EXPECT_TRUE(isTold({{anna, 75}, {bert, 50}}));
    EXPECT_FALSE(isTold({{anna, 75}, {bert, 50}}));
    // Both still speak, but Anna is now quieter than Bert, so their places change.
    EXPECT_TRUE(isTold({{anna, 40}, {bert, 50}}));
}

/// The conference server reports the speaker first, and the engine later. Both reports must have the names.
TEST_P(Speaking, SpeakersHaveTheirNamesInEachLanguage) {
    anna.Set(&tagCONFCTRL_S_PARTICIPANT::aliasCN, "An Na");
    anna.Set(&tagCONFCTRL_S_PARTICIPANT::aliasEN, "Anne");
    Wait(1s);
    const auto names = [] {
        return OnLogic([] {
            std::string all;
            for (const auto& speaker : *CallbackToQvosdkHelper::GetSpeakerList()) {
                all += std::string(speaker.name) + '/' + speaker.aliasCN + '/' + speaker.aliasEN;
            }
            return all;
        });
    };
    anna.Speak();
    // Time does not move here, so this first check sees the early report. The three seconds that
    // follow let the engine's report come as well.
    sim::Settle();
    EXPECT_EQ(names(), "Anna/An Na/Anne");
    Wait(3s);
    EXPECT_EQ(names(), "Anna/An Na/Anne");
}

/// The engine may report Dora before the list of participants does.
TEST_P(Speaking, CurrentSpeakerIsFoundOnceListed) {
    const auto floor = [] {
        return OnLogic([] { return GetConfFactory()->GetConfObject()->GetConfPolicy()->GetZeroUserId(); });
    };
    // Keeps Dora off the list while her speech still arrives through the engine; her user id is 0
    // until the signalling is back.
    world.BreakSignalling();
    sim::Participant dora = conf.Join(sim::Person{.name = "Dora", .hasCameraOpen = true});
    dora.Speak();
    Wait(1s);
    EXPECT_EQ(UserIdOf(dora), 0u);
    world.HealSignalling();
    Wait(1s);
    // Checked first, because two zeros would also satisfy the next line. Dora does not start to
    // speak again, so the early report must have been kept.
    EXPECT_NE(UserIdOf(dora), 0u);
    EXPECT_EQ(floor(), UserIdOf(dora));
}

class InWebinar : public InMeeting {
protected:
    InWebinar() : InMeeting({.id = "123", .engine = GetParam(), .isWebinar = true}) {}
};
ON_EACH_ENGINE(InWebinar);

/// After a join, the list of the audience is the last that arrives.
TEST_P(InWebinar, SpeakerInTheAudienceIsNamedAfterAJoin) {
    qvo_conf_leave_conf();
    sim::Settle();
    // Dora speaks before the user joins, so the library hears of the speaker before it has her
    // name.
    sim::Participant dora = conf.Join(sim::Person{.name = "Dora", .role = sim::Role::Audience});
    dora.Speak();
    Join("123");
    Wait(1s);
    application.Heard();
    Watch({anna}, QVOSDK::WATCH_SPEAKER);
    EXPECT_THAT(HeardAfter(1s),
                testing::Contains("OnMajorVideoUserChanged " + std::to_string(UserIdOf(dora))));
}

/// The servers do not tell whether a camera in the audience is open. Only its pictures do.
TEST_P(InWebinar, CameraInTheAudienceIsListedAsOpenWhileItsPicturesArrive) {
    sim::Participant hanna = conf.Join(sim::Person{.name = "Hanna", .role = sim::Role::Host});
    sim::Participant dora = conf.Join(sim::Person{.name = "Dora", .role = sim::Role::Audience});
    // Dora is in the audience, so the host first allows her to speak.
    oko_confctrl_allow_audience_speak(hanna.Handle(), dora.Id().c_str(), 1);
    const auto expectListed = [&](int32_t cameraState, bool isReported = true) {
        const auto isList = testing::Contains(testing::StartsWith("OnAudienceListChanged"));
        const std::vector<std::string> heard = HeardAfter(5s);
        if (isReported) {
            EXPECT_THAT(heard, isList);
        } else {
            EXPECT_THAT(heard, testing::Not(isList));
        }
        QVOSDK::QvoListImpl<QVOSDK::tagAttendeeInfo> audience;
        service.GetConfState()->GetAudienceList(&audience);
        // The audience holds Dora and the user in either order, so her entry is found by its id.
        const bool isDoraFirst = audience[0].userId == UserIdOf(dora);  // the user is in the audience as well
        EXPECT_EQ(audience[isDoraFirst ? 0 : 1].cameraState, cameraState);
    };
    expectListed(0);
    dora.OpenCamera();
    // Opening the camera alone changes nothing, since the user does not receive her pictures yet.
    // The state becomes 1 once she is watched.
    expectListed(0, false);
    Watch({dora});
    expectListed(1);
    expectListed(1, false);
    dora.CloseCamera();
    expectListed(0);
    dora.OpenCamera();
    expectListed(1);
    // Dora's camera stays open, but her pictures no longer come when Anna is watched instead, so
    // the state falls back to 0.
    Watch({anna});
    expectListed(0);
}

}  // namespace
