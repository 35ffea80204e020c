#include "conffactory/with_factory.h"
#include "oko_cfg.h"
#include "qvo/capi/control_records.h"
#include "qvo/capi/query_records.h"
#include "qvo/sdk/mgr_records.h"
#include "support/application.h"
#include "util/Copy.h"

// Questions to the servers, and to what this computer keeps.

namespace {

using testing::ElementsAre;
using testing::StartsWith;

class Queries : public WithFactory {
protected:
    Queries() { application.Heard(); }

    /// What the application hears of a request that is accepted.
    template <class F>
    std::vector<std::string> HeardAfter(F request) {
        EXPECT_EQ(OnLogic(request), 0u);
        sim::Settle();
        return application.Heard();
    }

    Application application;
};

TEST_F(Queries, AnswersComeToWhoAsked) {
    sim::World::Get().AddConference({.id = "123", .subject = "Plan", .isInUsersList = true});
    EXPECT_THAT(HeardAfter([&] { return factory.QueryHistoryConflist(0, 1); }),
                ElementsAre(StartsWith("OnQueryHistoryConflistResult 0")));
    EXPECT_THAT(HeardAfter([&] { return factory.QueryBasicConfInfo("123", ""); }),
                ElementsAre(StartsWith("OnQueryBasicConfInfoResult 0")));
    tagQvoGetConfInfoParam param{};
    CopyText(param.confId, "123");
    EXPECT_THAT(HeardAfter([&] { return factory.GetConfInfo(&param); }),
                ElementsAre(StartsWith("OnQueryConfInfoResult 0")));
    CopyText(param.confId, "404");
    EXPECT_THAT(HeardAfter([&] { return factory.GetConfInfo(&param); }),
                ElementsAre(StartsWith("OnQueryConfInfoResult 111070005")));
}

TEST_F(Queries, EachHasOneAnswer) {
    sim::World& world = sim::World::Get();
    world.AddConference({.id = "123"});
    tagQvoGetConfInfoParam known{}, unknown{};
    CopyText(known.confId, "123");
    CopyText(unknown.confId, "404");
    EXPECT_THAT(
        HeardAfter([&] { return factory.GetConfInfo(&known) + factory.GetConfInfo(&unknown); }),
        ElementsAre(StartsWith("OnQueryConfInfoResult 0"), StartsWith("OnQueryConfInfoResult 111070005")));
    world.RepeatNext("query_history_conflist");
    EXPECT_THAT(HeardAfter([&] { return factory.QueryHistoryConflist(0, 1); }),
                ElementsAre(StartsWith("OnQueryHistoryConflistResult 0")));
}

TEST_F(Queries, ThisComputerKnowsItsConferencesForTwoWeeks) {
    const auto count = [&](const char* confId) {
        return OnLogic([&] {
            uint32_t found = 0;
            EXPECT_EQ(factory.QueryLocalHistoryConfCount(confId, &found), 0u);
            return found;
        });
    };
    const auto add = [&](const char* confId) {
        tagQvoHistoryConfInfo conf{};
        CopyText(conf.confId, confId);
        CopyText(conf.subject, "Anna's \"review\"");
        EXPECT_EQ(OnLogic([&] { return factory.AddLocalHistoryConfInfo(&conf); }), 0u);
    };
    sim::Clock::TakeOver();
    add("1");
    add("1");  // once is enough
    EXPECT_EQ(OnLogic([&] { return factory.UpdateLocalConfRecordFile("1", "/tmp/it's.mp4"); }), 0u);
    EXPECT_EQ(count("1"), 1u);
    EXPECT_EQ(count("' or 1 or '"), 0u);

    sim::Clock::Advance(std::chrono::hours(24 * 16));
    add("2");
    EXPECT_THAT(HeardAfter([&] { return factory.QueryLocalHistoryConflist(0, UINT64_MAX / 2); }),
                ElementsAre(StartsWith("OnQueryLocalHistoryConflistResult 0")));
    EXPECT_EQ(count("1"), 0u);
    EXPECT_EQ(count("2"), 1u);
}

TEST_F(Queries, SomeServersKeepNoHistory) {
    constexpr uint32_t kSinkMode = 115;
    OkoSetGlobalInt32Cfg(kSinkMode, 1);
    EXPECT_EQ(OnLogic([&] { return factory.QueryHistoryConflist(0, 1); }), SDKERR_CYCLE_AND_HISTORY_OFF);
    EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnQueryHistoryConflistResult")));
}

TEST_F(Queries, TheWayToDocumentsStartsWithAFolder) {
    tagQvoQueryDocAccessUrlParam param{};
    EXPECT_EQ(OnLogic([&] { return factory.QueryDocAccessUrl(&param); }), SDKERR_INVALID_ARGUMENT);
    EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnQueryDocAccessUrlResult")));
    CopyText(param.folderGuid, "folder");
    EXPECT_THAT(HeardAfter([&] { return factory.QueryDocAccessUrl(&param); }),
                ElementsAre(StartsWith("OnQueryDocAccessUrlResult 0")));
}

TEST_F(Queries, AProjectionFindsItsDevice) {
    QVOSDK::tagStartProjectionParam param{};
    CopyText(param.projectionCode, "ABC123");
    const auto heard = HeardAfter([&] { return factory.StartProjection(&param); });
    EXPECT_THAT(heard, ElementsAre(StartsWith("OnStartProjectionSuccess")));
}

}  // namespace
