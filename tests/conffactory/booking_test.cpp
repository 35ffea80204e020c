/*
 * Books, changes and cancels conferences through the factory and checks the answers that come back
 * from the simulated servers. A request goes out on the logic thread, the servers answer later
 * with an event, and the library then sends a notification and updates the sorted list of planned
 * conferences. Several tests make the servers refuse, lose, delay or repeat an answer, because the
 * library must match each answer to the right request and the right account.
 */
#include "conffactory/with_factory.h"
#include "oko_cfg.h"
#include "oko_confctrl/conf_records.h"
#include "people/SortConfSet.h"
#include "support/application.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"

namespace {

class Booking : public WithFactory {
protected:
    // A valid booking of 30 minutes without attendees. Tests change only the fields they are
    // about.
    static tagQvoBookConfInfo Meeting() {
        tagQvoBookConfInfo info{};
        CopyText(info.subject, "Planning");
        CopyText(info.startTime, "2031-01-02 10:00");
        info.confLen = 30;
        info.mediaType = QVO_CONF_MEDIA_AUDIO | QVO_CONF_MEDIA_VIDEO | QVO_CONF_MEDIA_DATA;
        return info;
    }
    std::shared_ptr<const SortConfSet> Planned() {
        return OnLogic([&] { return factory.GetSortConfSet(); });
    }
    // Sends a request that must be accepted at once, then waits for the simulation to settle, so
    // the answer is normally in when this returns. A test that expects an immediate refusal has to
    // call the factory itself.
    template <class Info>
    void Ask(tagSDKERR (IConfFactory::*request)(const Info*), const Info& info) {
        EXPECT_EQ(OnLogic([&] { return (factory.*request)(&info); }), 0u);
        sim::Settle();
    }
};

TEST_F(Booking, BookedConferenceIsListedAndCanBeChanged) {
    std::vector<tagQvoAttendeeInfo> attendees(2);
    CopyText(attendees[0].name, "Anna");
    CopyText(attendees[1].name, "Ben");
    tagQvoBookConfInfo info = Meeting();
    // The record only points to the attendees, so the vector has to outlive the request.
    info.attendees = attendees.data();
    info.numOfAttendee = 2;
    Ask(&IConfFactory::BookConf, info);

    const auto told = Told(UIMSG_NOTIFY_BOOKCONF_RESULT);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].result, 0);
    const auto planned = Planned();
    ASSERT_EQ(planned->Confs().size(), 1u);
    EXPECT_STREQ(planned->Confs()[0].subject, "Planning");
    EXPECT_STREQ(planned->Confs()[0].startTime, "2031-01-02 10:00");
    const auto sent = sim::World::Get().LastCall("book_conf")->As<tagCONFCTRL_S_BOOK_CONF_INFO>();
    EXPECT_EQ(sent.numOfAttendee, 2u);
    EXPECT_EQ(sent.confLen, 30u);

    tagQvoModifyConfInfo change{};
    CopyText(change.confId, planned->Confs()[0].confId);
    CopyText(change.subject, "Review");
    CopyText(change.startTime, "2031-01-03 10:00");
    Ask(&IConfFactory::ModifyConf, change);
    ASSERT_EQ(Told(UIMSG_NOTIFY_MODIFYCONF_RESULT).size(), 1u);
    // The list is fetched again, since `planned` was obtained before the change. One entry shows
    // that the change replaced the booking and did not add another.
    ASSERT_EQ(Planned()->Confs().size(), 1u);
    EXPECT_STREQ(Planned()->Confs()[0].subject, "Review");
}

TEST_F(Booking, RefusalIsReportedOnce) {
    sim::World::Get().FailNext("book_conf", sim::kNoPermission);
    Ask(&IConfFactory::BookConf, Meeting());
    const auto told = Told(UIMSG_NOTIFY_BOOKCONF_RESULT);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].result, static_cast<int>(sim::kNoPermission));
    EXPECT_TRUE(Planned()->Confs().empty());
}

TEST_F(Booking, IsReportedAlsoWhenServersChangeTheSubject) {
    // The second subject is sent with a space at its end, but the answer below says "Planning"
    // both times. The booking must be reported even though the subjects differ.
    for (const auto& [id, subject] : {std::pair("701", "Planning"), std::pair("702", "Planning ")}) {
        // The simulated servers' own answer is dropped, so that the event raised below is the only
        // one.
        sim::World::Get().LoseNext("book_conf");
        tagQvoBookConfInfo info = Meeting();
        CopyText(info.subject, subject);
        Ask(&IConfFactory::BookConf, info);
        tagCONFCTRL_S_CREATE_CONF_RESULT answer{.subject = "Planning"};
        CopyText(answer.confId, id);
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_TRELLAN_BOOK_CONF_RESULT, 0, 0, answer);
    }
    EXPECT_EQ(Told(UIMSG_NOTIFY_BOOKCONF_RESULT).size(), 2u);
}

TEST_F(Booking, FailedCancellationWithEmptyRecordIsAFailure) {
    sim::World::Get().LoseNext("delete_conf");
    Do([&] { EXPECT_EQ(factory.Subjects().bookings.CancelConf("123", 0), 0u); });
    // The record is empty and does not say which conference was meant. The failure shows only in
    // the event's first parameter, and it must still be reported with its code.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_DELETE_CONF_RESULT, sim::kNoPermission, 0,
                            tagCONFCTRL_S_DELETE_CONF_RESULT{});
    const auto told = Told(UIMSG_NOTIFY_DEL_CONF_RESULT);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].result, static_cast<int>(sim::kNoPermission));
}

TEST_F(Booking, ListIsEmptyAfterALogout) {
    Ask(&IConfFactory::BookConf, Meeting());
    // The application gets its list through this helper, separately from the factory's own list. A
    // logout has to empty both.
    const auto told = [&] { return OnLogic(&qvoconflogic::CallbackToQvosdkHelper::GetConfListInfo)->size(); };
    ASSERT_EQ(Planned()->Confs().size(), 1u);
    EXPECT_EQ(told(), 1u);
    Do([&] { factory.HandleAccountLogout(); });
    EXPECT_TRUE(Planned()->Confs().empty());
    EXPECT_EQ(told(), 0u);
    // The list must fill again after the logout, so clearing it may not stop later updates.
    Ask(&IConfFactory::BookConf, Meeting());
    EXPECT_FALSE(Planned()->Confs().empty());
}

/// The answer to a booking has the conference's passwords, so the next account must not get it.
TEST_F(Booking, IsNotReportedToTheNextAccount) {
    const auto results = [&] {
        std::vector<int> results;
        for (const Notice& notice : Told(UIMSG_NOTIFY_BOOKCONF_RESULT)) results.push_back(notice.result);
        return results;
    };
    sim::Clock::TakeOver();
    // Only the first booking is held back for three seconds. The logout ends it with
    // SDKERR_NOT_LOGGED_IN, and the second booking is answered while the first answer is still on
    // its way.
    sim::World::Get().DelayNext("book_conf", std::chrono::seconds(3));
    Ask(&IConfFactory::BookConf, Meeting());
    Do([&] { factory.HandleAccountLogout(); });
    EXPECT_THAT(results(), testing::ElementsAre(SDKERR_NOT_LOGGED_IN));
    tagQvoBookConfInfo next = Meeting();
    CopyText(next.subject, "Review");
    Ask(&IConfFactory::BookConf, next);
    // Now the answer to the first booking arrives. It must add nothing: the single 0 belongs to
    // the second booking, and a second 0 would be the old account's result.
    sim::Clock::Advance(std::chrono::seconds(3));
    EXPECT_THAT(results(), testing::ElementsAre(SDKERR_NOT_LOGGED_IN, 0));
}

TEST_F(Booking, RefusalIsReportedAlsoAfterARepeatedAnswer) {
    sim::World& world = sim::World::Get();
    tagQvoModifyConfInfo changes[2] = {{.confId = "123"}, {.confId = "456"}};
    for (const auto& change : changes) world.AddConference({.id = change.confId, .isInUsersList = true});
    for (const char* operation : {"modify_conf", "delete_conf"}) {
        // The plans apply to successive requests: the first is answered twice with success, and
        // the second is refused.
        world.RepeatNext(operation);
        world.FailNext(operation, sim::kNoPermission);
    }
    const auto results = [&](uint32_t id) {
        std::vector<uint32_t> results;
        for (const Notice& notice : Told(id)) results.push_back(static_cast<uint32_t>(notice.result));
        return results;
    };
    // Both requests go out in one task, so the second is already pending when the first answer is
    // repeated. If the repetition were taken for the second answer, the results would be 0 and 0,
    // and the refusal would be lost.
    OnLogic([&] {
        for (const auto& change : changes) factory.ModifyConf(&change);
    });
    EXPECT_THAT(results(UIMSG_NOTIFY_MODIFYCONF_RESULT), testing::ElementsAre(0, sim::kNoPermission));
    OnLogic([&] {
        for (const auto& change : changes) factory.Subjects().bookings.CancelConf(change.confId, 0);
    });
    EXPECT_THAT(results(UIMSG_NOTIFY_DEL_CONF_RESULT), testing::ElementsAre(0, sim::kNoPermission));
}

TEST_F(Booking, SeriesCanBeBookedChangedAndCancelled) {
    // The record points to this variable, so it has to live until the request is done.
    uint32_t mondays = 1;
    tagQvoBookCycleConfParam param{};
    param.bookBaseInfo = Meeting();
    CopyText(param.startDate, "2031-01-01");
    CopyText(param.endDate, "2031-01-31");
    param.bookBaseInfo.recordType = 2;  // recorded automatically
    param.cycleType = 1;
    param.interval = 1;
    param.numOfPoint = 1;
    param.points = &mondays;
    Ask(&IConfFactory::BookCycleConf, param);
    const auto planned = Planned();
    ASSERT_EQ(planned->Confs().size(), 1u);
    // Refers into the list that `planned` keeps alive. The steps below take their IDs from here,
    // while the checks fetch the current list.
    const tagQvoConfListInfo& conf = planned->Confs()[0];
    // January 2031 has four Mondays: the 6th, 13th, 20th and 27th. The test stops here if there
    // are fewer, because it goes on to index the sub-conferences.
    ASSERT_EQ(conf.numOfSubConf, 4u);
    EXPECT_EQ(conf.subConfInfo[1].isAutoRecord, 1u);

    QVOSDK::tagModifySubCycleConfParam change{};
    CopyText(change.confId, conf.confId);
    CopyText(change.subConfID, conf.subConfInfo[1].subConfID);
    change.confMediaType = 1;
    change.callInRestriction = 2;
    // This is 2030-03-17 17:46:40 UTC. With 30 minutes added the end is 18:16:40, which the list
    // shows without seconds as 18:16.
    change.utcStartTime = 1900000000;
    change.confLen = 30;
    Ask(&IConfFactory::ModifySubCycleConf, change);
    EXPECT_STREQ(Planned()->Confs()[0].subConfInfo[1].endTime, "2030-03-17 18:16");
    const auto sent =
        sim::World::Get().LastCall("modify_sub_cycle_conf")->As<tagCONFCTRL_S_MODIFY_SUB_CYCLE_CONF_PARAM>();
    // The media type does not go out as given: 1 becomes 19, which is 1 with 2 and 16 added. The
    // call-in restriction is sent unchanged.
    EXPECT_EQ(sent.confMediaType, 19u);
    EXPECT_EQ(sent.callInRestriction, 2);

    QVOSDK::tagCancelSubCycleConfParam cancel{};
    CopyText(cancel.confId, conf.confId);
    CopyText(cancel.subConfID, conf.subConfInfo[0].subConfID);
    Ask(&IConfFactory::CancelSubCycleConf, cancel);
    // One of the four is gone and the series itself stays listed. Only CancelCycleConf below
    // removes the whole entry.
    EXPECT_EQ(Planned()->Confs()[0].numOfSubConf, 3u);

    QVOSDK::tagCancelCycleConfParam all{};
    CopyText(all.confId, conf.confId);
    Ask(&IConfFactory::CancelCycleConf, all);
    EXPECT_TRUE(Planned()->Confs().empty());
}

TEST_F(Booking, SeriesIsRefusedWhereServersHaveNone) {
    constexpr uint32_t kSinkMode = 115;
    OkoSetGlobalInt32Cfg(kSinkMode, 1);
    // Removes earlier calls, so that finding no book_cycle_conf proves the refusal came before
    // anything was sent.
    sim::World::Get().ClearCalls();
    // Has to exist before the request to hear the refusal, which is both returned to the caller
    // and told to the application.
    Application application;
    const tagQvoBookCycleConfParam param{};
    EXPECT_EQ(OnLogic([&] { return factory.BookCycleConf(&param); }), SDKERR_CYCLE_AND_HISTORY_OFF);
    EXPECT_FALSE(sim::World::Get().LastCall("book_cycle_conf"));
    const std::string refused = "OnBookCycleConfResult " + std::to_string(SDKERR_CYCLE_AND_HISTORY_OFF);
    EXPECT_THAT(application.Heard(), testing::ElementsAre(testing::StartsWith(refused)));
}

// A null record is refused through the return value.
TEST_F(Booking, RequestsWithoutARecordAreRefused) {
    OnLogic([&] {
        EXPECT_EQ(factory.BookConf(nullptr), SDKERR_INVALID_ARGUMENT);
        EXPECT_EQ(factory.BookCtdConf(nullptr), SDKERR_INVALID_ARGUMENT);
        EXPECT_EQ(factory.ModifyConf(nullptr), SDKERR_INVALID_ARGUMENT);
        EXPECT_EQ(factory.BookCycleConf(nullptr), SDKERR_INVALID_ARGUMENT);
        EXPECT_EQ(factory.ModifyCycleConf(nullptr), SDKERR_INVALID_ARGUMENT);
        EXPECT_EQ(factory.CancelCycleConf(nullptr), SDKERR_INVALID_ARGUMENT);
        EXPECT_EQ(factory.ModifySubCycleConf(nullptr), SDKERR_INVALID_ARGUMENT);
        EXPECT_EQ(factory.CancelSubCycleConf(nullptr), SDKERR_INVALID_ARGUMENT);
    });
}

}  // namespace
