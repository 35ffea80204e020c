/*
 * Plays volume reports of the engine into a simulated meeting and reads the speaker list that the
 * application would get. The reports and the reading run in one task on the logic thread, so
 * nothing comes between them. Further tests check when a new list is announced and how the active
 * speaker is matched to a participant who is not listed yet.
 */
#include "confctrl/IConfPolicy.h"
#include "confctrl/ParticipantUserHelper.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "quality/in_meeting.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Speaking : public InMeeting {
protected:
    using Volumes = std::vector<std::pair<sim::Participant, uint32_t>>;

    /// Five reports of the engine, of which four count, and then the speakers that the application has: "Anna
    /// 60".
    std::vector<std::string> SpeakersAfter(const Volumes& volumes) {
        std::vector<sorvik::nmx::SRTCVolumeInfo> report;
        for (const auto& [person, volume] : volumes) {
            report.push_back({.volume = volume});
            // The copy adds no terminating zero. The entry starts out zeroed and its last byte is
            // left alone, so the id stays terminated.
            person.RtcUserId().copy(report.back().userId, sizeof report.back().userId - 1);
        }
        return OnLogic([&] {
            for (int i = 0; i < 5; ++i) Media().HandleRtcNotifyUserVolumeStats(report);
            std::vector<std::string> speakers;
            for (const auto& speaker : *CallbackToQvosdkHelper::GetSpeakerList()) {
                speakers.push_back(speaker.name + (" " + std::to_string(speaker.volume)));
            }
            return speakers;
        });
    }

    sim::Participant anna = conf.Join("Anna");
    sim::Participant ben = conf.Join("Ben");
    sim::Participant carla = conf.Join("Carla");
};

TEST_F(Speaking, TheTwoLoudestAreTold) {
    sim::Settle();
    // Four of five reports count, so 75 becomes 75 * 4 / 5 = 60. Ben's 19 is too quiet to be
    // listed, while 20 is enough and becomes 16.
    EXPECT_THAT(SpeakersAfter({{anna, 75}, {ben, 19}}), ElementsAre("Anna 60"));
    EXPECT_THAT(SpeakersAfter({{anna, 75}, {ben, 20}}), ElementsAre("Anna 60", "Ben 16"));
    EXPECT_THAT(SpeakersAfter({{anna, 30}, {ben, 60}, {carla, 50}}), ElementsAre("Ben 48", "Carla 40"));
    EXPECT_THAT(SpeakersAfter({}), IsEmpty());
}

TEST_F(Speaking, AnotherOrderIsNews) {
    sim::Settle();
    const auto reports = [&](const Volumes& volumes) {
        SpeakersAfter(volumes);
        return Reports("OnSpeakerListChanged").size();
    };
    EXPECT_EQ(reports({{anna, 75}, {ben, 50}}), 1u);
    // Anna is quieter but still ahead of Ben, and a change of volume alone is not announced.
    EXPECT_EQ(reports({{anna, 60}, {ben, 50}}), 0u);
    EXPECT_EQ(reports({{anna, 40}, {ben, 50}}), 1u);
}

TEST_F(Speaking, WhoHasTheFloorIsFoundOnceHeIsListed) {
    sim::Settle();
    const auto floor = [] { return GetConfFactory()->GetConfObject()->GetConfPolicy()->GetZeroUserId(); };
    const ParticipantId pid = OnLogic([&] {
        // Dora joins within this task, so her active speaker report comes before she has a userId.
        // It must be remembered until sim::Settle() has let the list catch up.
        const sim::Participant dora = conf.Join("Dora");
        Media().HandleRtcNotifyActiveSpeaker(dora.Id());
        EXPECT_EQ(floor(), 0u);
        return dora.Id();
    });
    sim::Settle();
    OnLogic([&] {
        EXPECT_NE(floor(), 0u);
        EXPECT_EQ(floor(), ParticipantUserHelper::GetInstance().GetUserIdByPid(pid));
    });
}

}  // namespace
