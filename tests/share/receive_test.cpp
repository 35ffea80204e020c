#include "qvo/sdk/quality_records.h"
#include "qvo/sdk/share_records.h"
#include "sharing_user.h"

// What others share: the application hears of it once everybody is known, and watches what it wants to.

namespace {

using QVOSDK::tagGeneralWatchItemParam;
using testing::_;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

class ReceivingShare : public SharingUser {
protected:
    struct Watched {
        std::vector<tagGeneralWatchItemParam> videos;
        std::vector<tagGeneralWatchItemParam> shares;
    };
    Watched Watch(std::vector<tagGeneralWatchItemParam> items) {
        Watched watched;
        Share([&](auto& share) { share.HandleGeneralWatchAux(items, watched.videos, watched.shares); });
        return watched;
    }
    static tagGeneralWatchItemParam Item(uint32_t userId, QVOSDK::tagWatchType type) {
        tagGeneralWatchItemParam item{};
        item.userId = userId;
        item.watchType = type;
        return item;
    }
    uint32_t AnnaId() { return UserId(*anna); }
};

TEST_F(ReceivingShare, IsToldWithItsSharer) {
    EngineSaysShares(anna->RtcUserId(), true, 77);
    EXPECT_THAT(Told(), ElementsAre("OnAuxDataSharingListNotify [1]"));
    EngineSaysShares(anna->RtcUserId(), false);
    EXPECT_THAT(Told(), ElementsAre("OnAuxDataSharingListNotify [0]"));
}

TEST_F(ReceivingShare, WaitsUntilItsSharerIsListed) {
    world.BreakSignalling();
    sim::Participant ben = conf->Join("Ben");
    EngineSaysShares(anna->RtcUserId(), true);
    EXPECT_THAT(Told(), ElementsAre("OnAuxDataSharingListNotify [1]"));
    EngineSaysShares(ben.RtcUserId(), true);
    EXPECT_THAT(Told(), IsEmpty());
    world.HealSignalling();
    EXPECT_THAT(Told(), ElementsAre("OnAuxDataSharingListNotify [2]"));
    ben.RaiseHand();  // another list, and no news
    EXPECT_THAT(Told(), IsEmpty());
}

TEST_F(ReceivingShare, IsWatchedBesideVideosButNotTheUsersOwn) {
    EngineSaysShares(anna->RtcUserId(), true);
    const auto watched = Watch({Item(AnnaId(), QVOSDK::WATCH_NORMAL), Item(AnnaId(), QVOSDK::WATCH_AUX_SHARE),
                                Item(UserId(conf->User()), QVOSDK::WATCH_AUX_SHARE)});
    EXPECT_THAT(watched.videos,
                ElementsAre(Field(&tagGeneralWatchItemParam::watchType, QVOSDK::WATCH_NORMAL)));
    EXPECT_THAT(watched.shares, ElementsAre(Field(&tagGeneralWatchItemParam::userId, AnnaId())));
    EXPECT_TRUE(Share([&](auto& share) { return share.IsInRecvSharing(AnnaId()) && share.IsInSharing(); }));
    Watch({});
    EXPECT_FALSE(Share([&](auto& share) { return share.IsInRecvSharing(AnnaId()) || share.IsInSharing(); }));
}

TEST_F(ReceivingShare, TellsOfItsFirstPicture) {
    EngineSaysShares(anna->RtcUserId(), true);
    Share([](auto& share) { share.SetSuperResolution(true); });
    Told();
    engine::Asked();
    const uint64_t number = engine::NumberOf(anna->RtcUserId());
    Share([&](auto& share) { share.HandleDataRecvReady(number, number >> 32); });
    EXPECT_THAT(Told(), Contains("OnRecvKeyFrameNotify " + std::to_string(AnnaId())));
    EXPECT_THAT(engine::Asked(), Contains("call 60"));
}

TEST_F(ReceivingShare, IsForgottenWithTheConference) {
    EngineSaysShares(anna->RtcUserId(), true);
    Watch({Item(AnnaId(), QVOSDK::WATCH_AUX_SHARE)});
    Told();
    qvo_conf_leave_conf();
    EXPECT_THAT(Told(), Contains("OnAuxDataSharingListNotify [0]"));
    Enter();
    EXPECT_FALSE(Share([](auto& share) { return share.IsInSharing(); }));
}

TEST_F(ReceivingShare, ListsItsPeople) {
    tagQvoDataMemberInfo members[5]{};
    uint32_t count = 5;
    Share([&](auto& share) { share.GetMembers(members, &count); });
    ASSERT_EQ(count, 2u);
    EXPECT_EQ(members[0].isSelf + members[1].isSelf, 1u);
    EXPECT_STREQ(members[members[0].isSelf ? 1 : 0].name, "Anna");
    count = 1;
    Share([&](auto& share) { share.GetMembers(members, &count); });
    EXPECT_EQ(count, 1u);
}

}  // namespace
