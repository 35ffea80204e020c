// The application's lists of participants follow those of the conference.

#include "told/PersonRecords.h"

#include <gmock/gmock.h>

#include <cstddef>
#include <numeric>
#include <random>

#include "people/SortedContainer.h"

namespace qvoconflogic {
namespace {

using testing::ElementsAre;

// Applications are compiled with this record, so none of its fields may move.
#define AT(field, place) static_assert(offsetof(QVOSDK::tagAttendeeInfo, field) == place)
AT(email, 384);
AT(userUuid, 736);
AT(isMute, 864);
AT(isSelf, 1004);
AT(userAgent, 1016);
AT(extendedField, 2040);
AT(orgId, 4096);
AT(userId, 4160);
AT(joinTime, 4440);
AT(isBroadcasted, 4456);
AT(interpreInfo, 4480);
AT(canBeSetAsCohost, 4520);
AT(isRollCall, 4544);
AT(hasCIMCapability, 4584);
AT(viewPriority, 4600);
AT(projectionRole, 4612);
AT(hasModifyCustomInfoInConfCapability, 4632);
AT(audioRecordState, 4648);
#undef AT

class ParticipantList : public testing::Test {
protected:
    /// Brings the application's list up to date. Returns the userIds whose items were updated.
    std::vector<uint32_t> Follow() {
        std::vector<const tagQvoMemberInfo*> order;
        for (const uint32_t userId : userIds) {
            if (!members.Find(userId)) Change(userId, "");
            order.push_back(members.Find(userId));
        }
        std::vector<uint32_t> taken;
        const auto take = [&](QVOSDK::tagAttendeeInfo& item, const tagQvoMemberInfo& member) {
            taken.push_back(member.userId);
            return TakeParticipant(item, member);
        };
        isChanged = told.Follow(members, order, take);
        return taken;
    }
    void Change(uint32_t userId, const char* name) {
        tagQvoMemberInfo member{};
        member.userId = userId;
        strcpy(member.name, name);
        members.Add(member);
    }
    std::vector<uint32_t> ToldIds() const {
        std::vector<uint32_t> ids;
        for (const QVOSDK::tagAttendeeInfo& item : *told) ids.push_back(item.userId);
        return ids;
    }

    SortMemberMap members;
    std::vector<uint32_t> userIds;
    ToldParticipants<tagQvoMemberInfo> told;
    bool isChanged = false;
};

TEST_F(ParticipantList, UpdatesOnlyChangedParticipants) {
    userIds = {1, 2, 3, 4};
    EXPECT_THAT(Follow(), ElementsAre(1, 2, 3, 4));
    Change(3, "new");
    EXPECT_THAT(Follow(), ElementsAre(3));
    EXPECT_TRUE(isChanged);
    EXPECT_STREQ((*told)[2].name, "new");
    Change(3, "new");
    told.Touch(2);
    EXPECT_THAT(Follow(), ElementsAre(3, 2));
    EXPECT_FALSE(isChanged);

    userIds = {1, 3, 2, 4};  // another order is a change, but no item is updated
    EXPECT_THAT(Follow(), ElementsAre());
    EXPECT_TRUE(isChanged);
    EXPECT_STREQ((*told)[1].name, "new");
}

/// Copying the list of a large meeting takes long, so it must not move whenever a participant joins.
TEST_F(ParticipantList, HasSpareRoomForLaterParticipants) {
    userIds.resize(100);
    std::iota(userIds.begin(), userIds.end(), 1);
    Follow();
    const auto* place = told->data();
    for (const uint32_t late : {101, 102}) {
        userIds.insert(userIds.begin(), late);
        Follow();
        EXPECT_EQ(told->data(), place);
        EXPECT_EQ(ToldIds(), userIds);
    }
}

TEST_F(ParticipantList, IsCorrectAfterRandomChanges) {
    std::mt19937 random(7);
    for (int round = 0; round < 3000; ++round) {
        std::vector<uint32_t> before = userIds;
        userIds.clear();
        for (const uint32_t userId : before) {
            if (random() % 8) userIds.push_back(userId);
        }
        for (uint32_t userId = 1; userId < 12; ++userId) {
            if (random() % 8 == 0 && !std::ranges::count(userIds, userId)) {
                userIds.insert(userIds.begin() + random() % (userIds.size() + 1), userId);
            }
        }
        if (userIds.size() > 1 && random() % 4 == 0) {
            std::swap(userIds[random() % userIds.size()], userIds[random() % userIds.size()]);
        }
        if (!before.empty() && round % 3 == 0) {  // only one participant moves, as after raising a hand
            userIds = before;
            const uint32_t moved = userIds[random() % userIds.size()];
            std::erase(userIds, moved);
            userIds.insert(userIds.begin() + random() % (userIds.size() + 1), moved);
            if (random() % 2) Change(moved, "");
        }
        const auto kept = told.Share();  // the application still holds the old list
        Follow();
        ASSERT_EQ(ToldIds(), userIds) << "round " << round;
        ASSERT_EQ(isChanged, before != userIds);
        ASSERT_EQ(kept->size(), before.size());
    }
}

}  // namespace
}  // namespace qvoconflogic
