/*
 * Checks that a set of conferences is kept in the order of start times and that an update returns
 * a new set. Conf builds the records, and Ids reduces a set to its ids in order, so results can be
 * compared as short lists. The last two tests cover the arrays that a record points to.
 */
#include "people/SortConfSet.h"

#include <gmock/gmock.h>

#include <string>

namespace {

using testing::ElementsAre;

tagQvoConfListInfo Conf(std::string_view id, std::string_view startTime) {
    tagQvoConfListInfo conf{};
    // The zeroed arrays keep their last byte, which terminates the copied text.
    id.copy(conf.confId, sizeof conf.confId - 1);
    startTime.copy(conf.startTime, sizeof conf.startTime - 1);
    return conf;
}

std::vector<std::string> Ids(const SortConfSet& set) {
    std::vector<std::string> ids;
    for (const tagQvoConfListInfo& conf : set.Confs()) ids.emplace_back(conf.confId);
    return ids;
}

const tagQvoConfListInfo kThree[] = {Conf("1", "2031-01-03 10:00"), Conf("2", "2031-01-01 10:00"),
                                     Conf("3", "2031-01-02 10:00")};

TEST(ConfSet, NextConferenceComesFirst) {
    EXPECT_THAT(Ids(*SortConfSet().Updated(SortConfSet::kWholeList, kThree)), ElementsAre("2", "3", "1"));
}

TEST(ConfSet, UpdateMovesAddsAndRemovesConferences) {
    const auto whole = SortConfSet().Updated(SortConfSet::kWholeList, kThree);
    // Conference 2 moves from first to last, and 4 falls between 3 (2 January, 10:00) and 1 (3
    // January).
    const tagQvoConfListInfo changes[] = {Conf("2", "2031-02-01 10:00"), Conf("4", "2031-01-02 11:00")};
    const auto changed = whole->Updated(SortConfSet::kAddedOrChanged, changes);
    EXPECT_THAT(Ids(*changed), ElementsAre("3", "4", "1", "2"));
    // Removal goes by id alone, and the unknown id 9 is ignored.
    const tagQvoConfListInfo gone[] = {Conf("1", ""), Conf("9", "")};
    EXPECT_THAT(Ids(*changed->Updated(SortConfSet::kRemoved, gone)), ElementsAre("3", "4", "2"));
    // An unknown kind of update, here 7, changes nothing.
    EXPECT_THAT(Ids(*changed->Updated(7, kThree)), ElementsAre("3", "4", "1", "2"));
    EXPECT_THAT(Ids(*whole), ElementsAre("2", "3", "1"));  // the earlier set stays as it was
}

TEST(ConfSet, KeepsItsOwnCopiesOfArrays) {
    std::shared_ptr<const SortConfSet> updated;
    {
        std::vector<uint32_t> points = {1, 3, 5};
        std::vector<tagQvoSubCycleConfInfo> subConfs(2);
        subConfs[1].confMediaType = 42;
        tagQvoConfListInfo conf = Conf("1", "2031-01-03 10:00");
        conf.cycleConfInfo.points = points.data();
        conf.cycleConfInfo.numOfPoint = 3;
        conf.subConfInfo = subConfs.data();
        conf.numOfSubConf = 2;
        const auto set = SortConfSet().Updated(SortConfSet::kWholeList, {&conf, 1});
        // Leaving out the first element of kThree keeps the record with the arrays. Both the
        // arrays and the first set are gone after this block, so the updated set needs copies of
        // its own.
        updated = set->Updated(SortConfSet::kAddedOrChanged, std::span(kThree).subspan(1));
    }
    const tagQvoConfListInfo& conf = updated->Confs().back();
    ASSERT_EQ(conf.cycleConfInfo.numOfPoint, 3u);
    EXPECT_EQ(conf.cycleConfInfo.points[2], 5u);
    ASSERT_EQ(conf.numOfSubConf, 2u);
    EXPECT_EQ(conf.subConfInfo[1].confMediaType, 42u);
}

TEST(ConfSet, CountWithoutItsArrayIsSetToZero) {
    tagQvoConfListInfo conf = Conf("1", "2031-01-03 10:00");
    // The pointers are null here, so a count of 3 would lead readers to a missing array.
    conf.cycleConfInfo.numOfPoint = 3;
    conf.numOfSubConf = 2;
    const auto set = SortConfSet().Updated(SortConfSet::kWholeList, {&conf, 1});
    EXPECT_EQ(set->Confs()[0].cycleConfInfo.numOfPoint, 0u);
    EXPECT_EQ(set->Confs()[0].numOfSubConf, 0u);
}

}  // namespace
