// Queries to the servers, and to what this computer keeps.

#include "confctrl/ConfHistory.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/with_factory.h"
#include "join/joining_user.h"
#include "oko_cfg.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/request_records.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/capi/control_records.h"
#include "qvo/capi/document_records.h"
#include "qvo/capi/query_records.h"
#include "qvo/sdk/list.h"
#include "qvo/sdk/mgr_callbacks.h"
#include "qvo/sdk/mgr_records.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/confctrl.h"
#include "sim/service_config.h"
#include "support/application.h"
#include "util/Copy.h"

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

// A request returns only whether it was accepted, and its outcome comes later as a report to the
// application. The tests therefore send a request, let the simulated servers answer and then
// compare the list of reports. An exact list also shows that nothing was reported twice.
class Queries : public WithFactory {
protected:
    // Heard() gives only what was reported since the last call. Reports from the set-up are
    // dropped here, or they would appear in the first list that a test compares.
    Queries() { application.Heard(); }

    /// Expects that the request is accepted, and returns what the application hears then.
    template <class F>
    std::vector<std::string> HeardAfter(F request) {
        // Some tests add the codes of two requests, so 0 means that both were accepted. Requests
        // that are refused at once cannot use this helper and call OnLogic() themselves.
        EXPECT_EQ(OnLogic(request), 0u);
        // The answer arrives after the request has returned, so reading the reports without this
        // step could give an empty list.
        sim::Settle();
        return application.Heard();
    }

    // Keeps each report as a text with the callback's name, the code and the arguments. Last()
    // gives the latest record of a type, for tests that need one of its fields.
    Application application;
};

TEST_F(Queries, EachAnswerIsReportedForItsQuery) {
    sim::World::Get().AddConference({.id = "123", .subject = "Plan", .isInUsersList = true});
    EXPECT_THAT(HeardAfter([&] { return factory.QueryHistoryConflist(0, 1); }),
                ElementsAre(StartsWith("OnQueryHistoryConflistResult 0")));
    EXPECT_THAT(HeardAfter([&] { return factory.QueryBasicConfInfo("123", nullptr); }),
                ElementsAre(StartsWith("OnQueryBasicConfInfoResult 0")));
    tagQvoGetConfInfoParam param{};
    CopyText(param.confId, "123");
    EXPECT_THAT(HeardAfter([&] { return factory.GetConfInfo(&param); }),
                ElementsAre(StartsWith("OnQueryConfInfoResult 0")));
    // No conference has this id. The request is still accepted with 0, and the failure appears
    // only in the report.
    CopyText(param.confId, "404");
    EXPECT_THAT(HeardAfter([&] { return factory.GetConfInfo(&param); }),
                ElementsAre(StartsWith("OnQueryConfInfoResult 111070005")));
}

TEST_F(Queries, EmptyListWithoutARecordIsASuccess) {
    // The simulated server's own answer is dropped, so the query keeps waiting and the test can
    // raise an answer of its own. The empty list of reports shows that nothing is reported before
    // that.
    sim::World::Get().LoseNext("query_history_conflist");
    EXPECT_THAT(HeardAfter([&] { return factory.QueryHistoryConflist(0, 1); }), IsEmpty());
    // The event has neither a result code nor a record. For a list this means that there are no
    // entries, so the outcome must be 0 and not a failure.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_QUERY_HISTORY_CONFLIST_RESULT);
    sim::Settle();
    EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnQueryHistoryConflistResult 0")));
    // The application has no query waiting here, so this list is reported as a change. Other
    // reports may come with it, hence Contains.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_GET_CONF_LIST_RESULT);
    sim::Settle();
    EXPECT_THAT(application.Heard(), testing::Contains(StartsWith("OnConfListInfoChanged")));
}

/// The application opens this address, so only that of a web page may be reported.
TEST_F(Queries, OnlyWebAddressesOfRecordingsAreReported) {
    // Each address needs a query of its own, because an answer is reported once and only while a
    // query waits for it.
    const auto heardOf = [&](std::string_view address) {
        sim::World::Get().LoseNext("query_history_conf_record_file");
        EXPECT_THAT(HeardAfter([&] { return factory.QueryHistoryConfRecordFile("1"); }), IsEmpty());
        // The address travels as plain characters with their count and not as a record. The count
        // does not include the terminating zero.
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_HISTORY_RECORD_FILE_RESULT, 0, 0, address.data(),
                                address.size());
        sim::Settle();
        return application.Heard();
    };
    EXPECT_THAT(heardOf("https://qvo.example/7"),
                ElementsAre("OnQueryHistoryConfRecordFileResult 0  https://qvo.example/7"));
    for (const char* address : {"file:///home/olivia/letter", "smb://q.example/x", "/home/olivia/letter"}) {
        // A refused address does not swallow the answer. The application still gets its one
        // report, with null in place of the address.
        EXPECT_THAT(heardOf(address), ElementsAre(testing::EndsWith(" null"))) << address;
    }
}

// Two queries of the same kind wait together and each must get its own report. An answer that the
// server sends twice must still give one report.
TEST_F(Queries, EachQueryHasOneAnswer) {
    sim::World& world = sim::World::Get();
    world.AddConference({.id = "123"});
    tagQvoGetConfInfoParam known{}, unknown{};
    CopyText(known.confId, "123");
    CopyText(unknown.confId, "404");
    EXPECT_THAT(
        HeardAfter([&] { return factory.GetConfInfo(&known) + factory.GetConfInfo(&unknown); }),
        ElementsAre(StartsWith("OnQueryConfInfoResult 0"), StartsWith("OnQueryConfInfoResult 111070005")));
    // The server sends this answer twice. The second copy finds no waiting query and must be
    // dropped.
    world.RepeatNext("query_history_conflist");
    EXPECT_THAT(HeardAfter([&] { return factory.QueryHistoryConflist(0, 1); }),
                ElementsAre(StartsWith("OnQueryHistoryConflistResult 0")));
}

/// An application may ask for several conferences in a row.
TEST_F(Queries, RepeatedAnswerIsNotTakenForTheNextQuery) {
    sim::World::Get().AddConference({.id = "123"});
    sim::World::Get().AddConference({.id = "456"});
    // The answers arrive as 123, 123, 456. If the second copy were taken for the query of 456,
    // that query would be used up and the last record would still be that of 123.
    sim::World::Get().RepeatNext("get_conf_info");
    const tagQvoGetConfInfoParam first{.confId = "123"}, second{.confId = "456"};
    EXPECT_THAT(HeardAfter([&] { return factory.GetConfInfo(&first) + factory.GetConfInfo(&second); }),
                ElementsAre(StartsWith("OnQueryConfInfoResult 0"), StartsWith("OnQueryConfInfoResult 0")));
    EXPECT_STREQ(application.Last<QVOSDK::tagConfDetailInfo>().baseInfo.confId, "456");

    // The same holds for the other kind of query. Here only the last record is compared, because
    // it shows which answer the second query got.
    sim::World::Get().RepeatNext("query_basic_conf_info");
    HeardAfter([&] { return factory.QueryBasicConfInfo("123", "") + factory.QueryBasicConfInfo("456", ""); });
    EXPECT_STREQ(application.Last<QVOSDK::tagBasicConfInfo>().confId, "456");
}

/// A query by a link does not name the conference's id, so its answer cannot be recognised by that.
TEST_F(Queries, QueryByLinkIsAnsweredAlsoAfterALaterQuery) {
    // Both answers are lost, so a query by link and a later one by id wait side by side.
    for (const auto& [id, link] : {std::pair("", "link"), std::pair("123", "")}) {
        sim::World::Get().LoseNext("query_basic_conf_info");
        HeardAfter([&] { return factory.QueryBasicConfInfo(id, link); });
    }
    // The answer 123 fits the query by id. Nobody asked for 456 by id, so that answer can only
    // belong to the link. Each must give one report, although the link was asked first and is
    // answered last.
    for (const char* id : {"123", "456"}) {
        tagCONFCTRL_S_BASIC_CONF_INFO answer{};
        CopyText(answer.confId, id);
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_LOGINED_GET_CONF_RESULT, 0, 0, answer);
        sim::Settle();
        EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnQueryBasicConfInfoResult 0")));
    }
}

/// Both queries get the same answer. Because some time has passed, the second answer is no repetition of the
/// first.
TEST_F(Queries, ConferenceIdCanBeWrittenInAnotherWayLater) {
    sim::Clock::TakeOver();
    // The second spelling has spaces, but the server answers with "123" both times. The ids must
    // be compared without the spaces, or the second query would never find its answer.
    for (const char* id : {"123", "1 2 3"}) {
        sim::World::Get().LoseNext("query_basic_conf_info");
        HeardAfter([&] { return factory.QueryBasicConfInfo(id, ""); });
        tagCONFCTRL_S_BASIC_CONF_INFO answer{};
        CopyText(answer.confId, "123");
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_LOGINED_GET_CONF_RESULT, 0, 0, answer);
        sim::Settle();
        EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnQueryBasicConfInfoResult 0")));
        // Without this pause, the second answer would look like another copy of the first, as both
        // name the same conference.
        sim::Clock::Advance(std::chrono::seconds(30));
    }
}

/// A failure does not tell which query it answers.
TEST_F(Queries, AnswerIsReportedAfterALaterQueryHasFailed) {
    sim::World::Get().AddConference({.id = "123"});
    sim::Clock::TakeOver();
    // The answer for 123 comes three seconds late, so the failure for 404 overtakes it.
    sim::World::Get().DelayNext("query_basic_conf_info", std::chrono::seconds(3));
    EXPECT_THAT(HeardAfter([&] {
                    return factory.QueryBasicConfInfo("123", "") + factory.QueryBasicConfInfo("404", "");
                }),
                ElementsAre(StartsWith("OnQueryBasicConfInfoResult 111070005")));
    // The failure may end only one of the two waiting queries. If it ended both, or the wrong one
    // were forgotten for good, this late success would have no query left and would not be
    // reported.
    sim::Clock::Advance(std::chrono::seconds(3));
    sim::Settle();
    EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnQueryBasicConfInfoResult 0")));
}

/// An application may ask by either id, one after the other.
TEST_F(Queries, ConferenceInTheUsersRoomIsFoundByEitherId) {
    // One record carries both ids: that of the conference and that of the user's room.
    tagCONFCTRL_S_CONF_INFO answer{};
    CopyText(answer.confId, "123");
    CopyText(answer.vmrConferenceId, "900");
    // For "900" the answer's confId is "123", so only vmrConferenceId shows that it fits. The same
    // record also follows at once for the second query and must not be dropped as a copy.
    for (const char* id : {"123", "900"}) {
        sim::World::Get().LoseNext("get_conf_info");
        tagQvoGetConfInfoParam param{};
        CopyText(param.confId, id);
        HeardAfter([&] { return factory.GetConfInfo(&param); });
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_GET_CONF_INFO_RESULT, 0, 0, answer);
        sim::Settle();
        EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnQueryConfInfoResult 0")));
    }
}

TEST_F(Queries, AnswerInPartsIsReportedOnce) {
    sim::World::Get().LoseNext("get_conf_info");
    const tagQvoGetConfInfoParam param{.confId = "123"};
    EXPECT_THAT(HeardAfter([&] { return factory.GetConfInfo(&param); }), IsEmpty());
    // An answer with 1 in this place is followed by another part. It is not reported and leaves
    // the query waiting, so the parts 1, 1, 0 give 0, 0 and 1 reports. The records are empty, so
    // an answer without an id must also be accepted.
    for (const uint32_t more : {1u, 1u, 0u}) {
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_GET_CONF_INFO_RESULT, 0, more, tagCONFCTRL_S_CONF_INFO{});
        sim::Settle();
        EXPECT_EQ(application.Heard().size(), more ? 0u : 1u);
    }
}

/// The library itself makes this query with each join.
TEST_F(Queries, AnswerToTheQueryOfAJoinIsNotReported) {
    for (int i = 0; i < 2; ++i) sim::World::Get().LoseNext("get_conf_info");
    // With reserved3 set to 1 the query counts as the library's own. Both queries name the same
    // conference, so the id cannot tell their answers apart.
    const tagQvoGetConfInfoParam byJoin{.confId = "123", .reserved3 = 1};
    const tagQvoGetConfInfoParam byUser{.confId = "123"};
    EXPECT_THAT(HeardAfter([&] { return factory.GetConfInfo(&byJoin) + factory.GetConfInfo(&byUser); }),
                IsEmpty());
    tagCONFCTRL_S_CONF_INFO answer{};
    CopyText(answer.confId, "123");
    // The event's number tells the answers apart. The one with 0 is reported for the user's query,
    // and the one with 1 gives no report.
    for (const uint32_t askedBy : {0u, 1u}) {
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_GET_CONF_INFO_RESULT, 0, askedBy, answer);
        sim::Settle();
        EXPECT_EQ(application.Heard().size(), askedBy ? 0u : 1u);
    }
}

TEST_F(Queries, FailureWithAnEmptyRecordIsReported) {
    for (int i = 0; i < 2; ++i) sim::World::Get().LoseNext("get_conf_info");
    const tagQvoGetConfInfoParam byJoin{.confId = "123", .reserved3 = 1};
    const tagQvoGetConfInfoParam byUser{.confId = "404"};
    EXPECT_THAT(HeardAfter([&] { return factory.GetConfInfo(&byJoin) + factory.GetConfInfo(&byUser); }),
                IsEmpty());
    // The failure names no conference, so it cannot be matched by id. The user's query must still
    // get its one report, and the join's query, which also waits, must not add a second or hide
    // the first.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_GET_CONF_INFO_RESULT, 7, 0, tagCONFCTRL_S_CONF_INFO{});
    sim::Settle();
    EXPECT_EQ(application.Heard().size(), 1u);
}

// A query that a test can send in a loop. As send is a plain function pointer, its lambdas cannot
// capture anything and reach the factory through GetConfFactory().
struct Request {
    const char* operation;  ///< of conference control
    tagSDKERR (*send)();
    // The beginning of the expected report. Where a test appends the code, the text ends with a
    // space, so that "OnGetVmrListResult " and "0" give the start of the whole report.
    const char* outcome;
};

/// The queries of an account fail when it logs out. The next account must not hear of the late answers.
TEST_F(Queries, FailWhenTheAccountLogsOut) {
    constexpr Request kOfTheAccount[] = {
        {"query_history_conflist", [] { return GetConfFactory()->QueryHistoryConflist(0, 1); },
         "OnQueryHistoryConflistResult "},
        {"get_vmr_list", [] { return GetConfFactory()->Subjects().bookings.GetVmrList(); },
         "OnGetVmrListResult "},
        {"create_conf_doc",
         [] {
             const tagQvoQueryDocAccessUrlParam param{.confId = "123"};
             return GetConfFactory()->QueryDocAccessUrl(&param);
         },
         "OnQueryDocAccessUrlResult "},
    };
    const auto logIn = [] {  // the company's settings come with each login
        OnLogic([] { CallOkoWrapper::SetCorpResourceInfo({.enableOnlineDocsApplication = 1}); });
    };
    sim::World::Get().AddConference({.id = "123"});
    sim::Clock::TakeOver();
    for (const auto& [operation, send, outcome] : kOfTheAccount) {
        SCOPED_TRACE(operation);
        logIn();
        // The answer is to arrive after the logout, so it is delayed and not lost.
        sim::World::Get().DelayNext(operation, std::chrono::seconds(3));
        EXPECT_THAT(HeardAfter(send), IsEmpty());
        // The logout itself ends the waiting query with a failure. It may bring other reports too,
        // hence Contains.
        EXPECT_THAT(HeardAfter([&] { return factory.HandleAccountLogout(); }),
                    testing::Contains(StartsWith(outcome + std::to_string(SDKERR_NOT_LOGGED_IN))));
        // Now the late answer arrives. Its query has already been reported as failed, so a second
        // report would reach the wrong account.
        sim::Clock::Advance(std::chrono::seconds(3));
        sim::Settle();
        EXPECT_THAT(application.Heard(), IsEmpty());
        logIn();
        // The same query must work for the next account. This would fail if the old query still
        // counted as waiting, or if the late answer had changed what the library keeps.
        EXPECT_THAT(HeardAfter(send), ElementsAre(StartsWith(outcome + std::string("0"))));
    }
}

/// After a change, the library asks for the list of the account's rooms. It has their passwords, so the next
/// account must not get it.
TEST_F(Queries, NextAccountGetsNoListOfTheLastAccountsRooms) {
    sim::Clock::TakeOver();
    // The change succeeds on the server only after the account has logged out.
    sim::World::Get().DelayNext("change_vmr_info", std::chrono::seconds(3));
    HeardAfter(
        [] { return GetConfFactory()->Subjects().bookings.ChangeVmrInfo({.vmrId = "vmr-800100001"}); });
    EXPECT_THAT(
        HeardAfter([&] { return factory.HandleAccountLogout(); }),
        testing::Contains(StartsWith("OnModifyVmrInfoResult " + std::to_string(SDKERR_NOT_LOGGED_IN))));
    // The late success would normally make the library ask for the list of rooms. Neither the
    // success nor such a list may be reported now.
    sim::Clock::Advance(std::chrono::seconds(3));
    sim::Settle();
    EXPECT_THAT(application.Heard(), IsEmpty());
}

/// The answer to the last account's change was lost.
TEST_F(Queries, NextAccountCanChangeItsRoom) {
    const auto change = [] {
        return GetConfFactory()->Subjects().bookings.ChangeVmrInfo({.vmrId = "vmr-800100001"});
    };
    sim::World::Get().LoseNext("change_vmr_info");
    HeardAfter(change);
    HeardAfter([&] { return factory.HandleAccountLogout(); });
    // The lost change must not block this one. A success is followed by a new list of rooms, so it
    // need not be the only report.
    EXPECT_THAT(HeardAfter(change), testing::Contains(StartsWith("OnModifyVmrInfoResult 0")));
}

/// The answers to the last account's queries are lost.
TEST_F(Queries, NextAccountIsAnsweredDespiteLostAnswers) {
    const std::function<tagSDKERR()> requests[] = {
        [] { return GetConfFactory()->QueryHistoryConflist(0, 1); },
        [] { return GetConfFactory()->Subjects().bookings.GetVmrList(); },
        [] {
            const tagQvoGetConfInfoParam param{.confId = "123"};
            return GetConfFactory()->GetConfInfo(&param);
        },
        [] { return GetConfFactory()->QueryBasicConfInfo("123", nullptr); },
    };
    sim::World::Get().AddConference({.id = "123"});
    // One answer is lost for each kind, so all four queries are still waiting when the account
    // logs out.
    for (const char* operation :
         {"query_history_conflist", "get_vmr_list", "get_conf_info", "query_basic_conf_info"})
        sim::World::Get().LoseNext(operation);
    for (const auto& send : requests) HeardAfter(send);
    HeardAfter([&] { return factory.HandleAccountLogout(); });
    // The first round shows that the lost query does not take the new answer for itself. The
    // second shows that nothing is left over after it. Each time there must be exactly one report.
    for (const auto& send : requests) {
        EXPECT_THAT(HeardAfter(send), ElementsAre(testing::HasSubstr("Result 0")));
        EXPECT_THAT(HeardAfter(send), ElementsAre(testing::HasSubstr("Result 0")));
    }
}

TEST_F(Queries, LateAnswerToTheLastAccountIsNotReported) {
    sim::World::Get().AddConference({.id = "123"});
    sim::World::Get().AddConference({.id = "456"});
    const tagQvoGetConfInfoParam last{.confId = "123"}, next{.confId = "456"};
    sim::Clock::TakeOver();
    // The answer for 123 is held back until the next account has asked for 456 and got its answer.
    sim::World::Get().DelayNext("get_conf_info", std::chrono::seconds(3));
    HeardAfter([&] { return factory.GetConfInfo(&last); });
    HeardAfter([&] { return factory.HandleAccountLogout(); });
    EXPECT_THAT(HeardAfter([&] { return factory.GetConfInfo(&next); }),
                ElementsAre(StartsWith("OnQueryConfInfoResult 0")));
    // The code 0 alone would not show whose answer was reported, so the record's id is compared as
    // well.
    EXPECT_STREQ(application.Last<QVOSDK::tagConfDetailInfo>().baseInfo.confId, "456");
    sim::Clock::Advance(std::chrono::seconds(3));
    sim::Settle();
    EXPECT_THAT(application.Heard(), IsEmpty());
}

// The operation is the name by which the simulated server knows the call, so "loacl_projection"
// must keep this spelling. StartProjection() makes two calls in turn, and either answer can be
// lost, so it has two entries with the same request. Their outcome is only the common beginning of
// the names for success and failure.
const Request kRequests[] = {
    {"query_history_conflist", [] { return GetConfFactory()->QueryHistoryConflist(0, 1); },
     "OnQueryHistoryConflistResult"},
    {"get_conf_info",
     [] {
         const tagQvoGetConfInfoParam param{.confId = "123"};
         return GetConfFactory()->GetConfInfo(&param);
     },
     "OnQueryConfInfoResult"},
    {"cancel_cycle_conf",
     [] {
         const QVOSDK::tagCancelCycleConfParam param{.confId = "123"};
         return GetConfFactory()->CancelCycleConf(&param);
     },
     "OnCancelCycleConfResult"},
    {"delete_conf", [] { return GetConfFactory()->Subjects().bookings.CancelConf("404", 0); },
     "OnCancelConfResult"},
    {"create_conf_doc",
     [] {
         const tagQvoQueryDocAccessUrlParam param{.confId = "123"};
         return GetConfFactory()->QueryDocAccessUrl(&param);
     },
     "OnQueryDocAccessUrlResult"},
    {"start_projection",
     [] {
         const QVOSDK::tagStartProjectionParam param{.projectionCode = "ABC123"};
         return GetConfFactory()->StartProjection(&param);
     },
     "OnStartProjection"},
    {"loacl_projection",
     [] {
         const QVOSDK::tagStartProjectionParam param{.projectionCode = "ABC123"};
         return GetConfFactory()->StartProjection(&param);
     },
     "OnStartProjection"},
};

/// If an answer is lost, the application hears of a failure and may ask again.
TEST_F(Queries, LostAnswerIsReportedAsATimeout) {
    OnLogic([] { CallOkoWrapper::SetCorpResourceInfo({.enableOnlineDocsApplication = 1}); });
    sim::World::Get().AddConference({.id = "123"});
    sim::Clock::TakeOver();
    for (const Request& request : kRequests) {
        SCOPED_TRACE(request.operation);
        sim::World::Get().LoseNext(request.operation);
        EXPECT_THAT(HeardAfter(request.send), IsEmpty());
        // After 30 seconds the library must have given up waiting. The simulated clock is moved,
        // so the test does not wait itself.
        sim::Clock::Advance(std::chrono::seconds(30));
        sim::Settle();
        const std::string timeout = " " + std::to_string(SDKERR_TIMEOUT);
        EXPECT_THAT(application.Heard(), ElementsAre(AllOf(StartsWith(request.outcome), HasSubstr(timeout))));
        // After the timeout the same request is accepted again and gets one report. The code is
        // left open, because the conference 404 does not exist and cancelling it need not succeed.
        EXPECT_THAT(HeardAfter(request.send), ElementsAre(StartsWith(request.outcome)));
    }
}

// Gives the tests a user who can join a conference. It has no HeardAfter(), so they send, settle
// and read the reports themselves.
class QueriesInConference : public JoiningUser {};

TEST_F(QueriesInConference, QueryForTheVoteIsAnswered) {
    world.AddConference({.id = "123"});
    EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
    // Takes away the reports of the join, so that ask() finds only the answer to its own query.
    Outcomes();
    const auto ask = [&] {
        EXPECT_EQ(OnLogic([] { return GetConfFactory()->QueryNonceByType(QVOSDK::NONCE_VOTE); }), 0u);
        sim::Settle();
        return application.Heard();
    };
    EXPECT_THAT(ask(), ElementsAre(StartsWith("OnQueryNonceByTypeResult 0")));
    // The request is still accepted, and the missing permission shows only in the report as
    // 111070012.
    world.FailNext("query_vote_nonce", sim::kNoPermission);
    EXPECT_THAT(ask(), ElementsAre(StartsWith("OnQueryNonceByTypeResult 111070012")));
}

TEST_F(QueriesInConference, FolderIsCreatedWithTheUsersName) {
    OnLogic([] { CallOkoWrapper::SetCorpResourceInfo({.enableOnlineDocsApplication = 1}); });
    const sim::Conference conf = world.AddConference({.id = "123"});
    EXPECT_EQ(Join("123"), SDKERR_SUCCESS);
    Outcomes();
    const tagQvoQueryDocAccessUrlParam query{.confId = "123"};
    // Asking for the documents of a conference makes the library create a folder on the server.
    // The name it sends can be seen in that call's parameter.
    EXPECT_EQ(OnLogic([&] { return GetConfFactory()->QueryDocAccessUrl(&query); }), 0u);
    sim::Settle();
    const auto folder = world.LastCall("create_conf_doc")->As<tagCONFCTRL_S_CREATE_CONF_DOC_PARAM>();
    EXPECT_EQ(folder.name, conf.User().Name());
}

TEST_F(Queries, LocalHistoryKeepsConferencesForTwoWeeks) {
    // The function returns an error code and writes the count through the pointer, so both are
    // checked separately.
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
        // The subject has both kinds of quotation mark. They must be stored as part of the text
        // and not end it early, as must the apostrophe in the file's path below.
        CopyText(conf.subject, "Anna's \"review\"");
        EXPECT_EQ(OnLogic([&] { return ConfHistory::AddLocalHistoryConfInfo(&conf); }), 0u);
    };
    sim::Clock::TakeOver();
    add("1");
    EXPECT_EQ(OnLogic([&] { return factory.UpdateLocalConfRecordFile("1", "/tmp/it's.mp4"); }), 0u);
    EXPECT_EQ(count("1"), 1u);
    // The id must be compared as text. Read as a condition it would be true for conference 1 and
    // the count would be 1.
    EXPECT_EQ(count("' or 1 or '"), 0u);

    // Conference 1 is now 16 days old and past the limit of 14, while conference 2 is new.
    sim::Clock::Advance(std::chrono::hours(24 * 16));
    add("2");
    // The end of the range is the largest signed 64-bit number, so it takes in all times that can
    // be stored.
    EXPECT_THAT(HeardAfter([&] { return factory.QueryLocalHistoryConflist(0, UINT64_MAX / 2); }),
                ElementsAre(StartsWith("OnQueryLocalHistoryConflistResult 0")));
    EXPECT_EQ(count("1"), 0u);
    // Adding one hour minus the present time sets the date to 3600000 ms after the start of 1970.
    // Two weeks before that is -1206000000 ms. As an unsigned number this would be huge, and each
    // conference would seem older than the limit.
    sim::Clock::MoveDate(std::chrono::hours(1) - std::chrono::milliseconds(VESK_GetSystemTime()));
    HeardAfter([&] { return factory.QueryLocalHistoryConflist(0, 1); });
    EXPECT_EQ(count("2"), 1u) << "a computer whose date is in 1970 must keep its history";
}

/// All meetings of a series have the same id, and so have those in the user's own room. Only the last one is
/// kept.
TEST_F(Queries, LocalHistoryKeepsTheLastConferenceOfASeries) {
    const auto meet = [](const char* day) {
        tagQvoHistoryConfInfo conf{};
        CopyText(conf.confId, "weekly");
        CopyText(conf.startTime, day);
        EXPECT_EQ(OnLogic([&] { return ConfHistory::AddLocalHistoryConfInfo(&conf); }), 0u);
    };
    sim::Clock::TakeOver();
    // The second meeting is one week old at the end and within the two weeks. It can be gone only
    // because the third one replaced it, not because of its age.
    for (const char* day : {"2026-03-02 10:00", "2026-03-09 10:00", "2026-03-16 10:00"}) {
        sim::Clock::Advance(std::chrono::hours(24 * 7));
        meet(day);
    }
    const uint64_t now = VESK_GetSystemTime();
    // The range from 0 shows that just one entry is left. The range of a minute before and after
    // now shows that it is the last one, with the time at which it was added.
    for (const uint64_t begin : {uint64_t{0}, now - 60000}) {
        HeardAfter([&] { return factory.QueryLocalHistoryConflist(begin, now + 60000); });
        EXPECT_EQ(application.Last<QVOSDK::tagHistoryConfListInfo>().confSize, 1u);
    }
}

/// Copies the lists inside the report, because they are freed after it.
struct ListReader : QVOSDK::IQvoPrivateConfMgrResultCallback {
    void OnQueryHistoryConflistResult(tagSDKERR, const char*,
                                      const QVOSDK::tagHistoryConfListInfo* list) override {
        // The list can be null or empty, and then the last id stays. Otherwise the first
        // conference's id is kept for the query of its attendees.
        if (list && list->confSize > 0) uuid = list->confInfo[0].confUuid;
    }
    void OnQueryHistoryConfAttendeeResult(tagSDKERR, const char*,
                                          const QVOSDK::tagHistoryConfAttendeeResult* result) override {
        for (const auto& person :
             std::span(result->attendeeList.attendees, result->attendeeList.attendeeSize))
            names.emplace_back(person.name);
    }
    void OnCreateFolderResult(tagSDKERR, const char*, const char* id) override { uuid = id; }
    void OnQueryDocFileListsResult(tagSDKERR, const char*,
                                   const QVOSDK::tagQueryFileListsResult* result) override {
        QVOSDK::tagDocFileInfo file{};
        // get() fails at the first index past the end, which ends the loop. The same record is
        // filled anew in each round, so the name is copied out at once.
        for (uint32_t i = 0; result->docListInfo->get(i, &file); ++i) names.emplace_back(file.fileName);
    }

    // The id of a folder or of a past conference, whichever was reported last. It must be used
    // before the next report replaces it.
    std::string uuid;
    // Names of attendees or of documents. Reports add to the list and do not clear it.
    std::vector<std::string> names;
};

TEST_F(Queries, ListAttendeesAndDocumentsOfAConference) {
    ListReader reader;
    qvoconflogic::IConfMgr& manager = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr();
    // The service keeps a pointer to this local object, so it is taken back at the end of the
    // test, before the reader is destroyed.
    manager.SetPrivateConfMgrResultCallback(&reader);
    sim::Conference conf = sim::World::Get().AddConference({.id = "123", .isInUsersList = true});
    conf.Join("Anna");
    conf.Join("Ben");

    const tagQvoCreateFolderParam folder{.confId = "123", .name = "Papers"};
    HeardAfter([&] { return ConfSDKInterfaceImpl::CreateConfDoc(&folder); });
    tagQvoQueryFileListsParam files{};
    // At this point the id is that of the folder just created. The history query below replaces
    // it.
    CopyText(files.folderGuid, reader.uuid);
    HeardAfter([&] { return ConfSDKInterfaceImpl::GetDocFileList(&files); });
    // Reads the names and empties the list in one step. Otherwise "Papers" would stand before the
    // attendees later.
    EXPECT_THAT(std::exchange(reader.names, {}), ElementsAre("Papers"));

    // The conference has to end before it is looked up in the history, where it gets the id that
    // the query of its attendees needs.
    conf.End();
    HeardAfter([&] { return factory.QueryHistoryConflist(0, UINT64_MAX); });
    HeardAfter([&] { return factory.QueryHistoryConfAttendee(reader.uuid.c_str()); });
    EXPECT_THAT(reader.names, ElementsAre("Anna", "Ben"));
    manager.SetPrivateConfMgrResultCallback(nullptr);
}

TEST_F(Queries, QueryFailsWhereServersKeepNoHistory) {
    constexpr uint32_t kSinkMode = 115;
    OkoSetGlobalInt32Cfg(kSinkMode, 1);
    // The request is refused at once, and the application gets a report as well. No Settle() is
    // needed before reading it, because no server has to answer.
    EXPECT_EQ(OnLogic([&] { return factory.QueryHistoryConflist(0, 1); }), SDKERR_CYCLE_AND_HISTORY_OFF);
    EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnQueryHistoryConflistResult")));
}

TEST_F(Queries, DocumentAddressNeedsAConferenceOrFolder) {
    tagQvoQueryDocAccessUrlParam param{};
    // With neither a conference nor a folder, the error is returned and also reported. A folder
    // alone is enough for the second request.
    EXPECT_EQ(OnLogic([&] { return factory.QueryDocAccessUrl(&param); }), SDKERR_INVALID_ARGUMENT);
    EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnQueryDocAccessUrlResult")));
    CopyText(param.folderGuid, "folder");
    EXPECT_THAT(HeardAfter([&] { return factory.QueryDocAccessUrl(&param); }),
                ElementsAre(StartsWith("OnQueryDocAccessUrlResult 0")));
}

/// A success without an address would make the application open an empty page.
TEST_F(Queries, DocumentsWithoutAnAddressAreAFailure) {
    sim::ServiceConfig config;
    // The servers now name no address for documents, so none can be built for the folder. The
    // request is accepted, but the report must be a failure.
    config.urls.erase("onlineDocBaseUrl");
    sim::SetServiceConfig(config);
    const tagQvoQueryDocAccessUrlParam param{.folderGuid = "folder"};
    EXPECT_THAT(HeardAfter([&] { return factory.QueryDocAccessUrl(&param); }),
                ElementsAre(StartsWith("OnQueryDocAccessUrlResult 411000001")));
}

TEST_F(Queries, CreatedFolderIsNotTakenForTheQueriedOne) {
    OnLogic([] { CallOkoWrapper::SetCorpResourceInfo({.enableOnlineDocsApplication = 1}); });
    sim::World::Get().AddConference({.id = "123"});
    const auto heard = HeardAfter([&] {
        const tagQvoQueryDocAccessUrlParam query{.confId = "123"};
        // The query also creates a folder for the conference, so two such calls wait together.
        // Each answer must lead to the report of its own request.
        return factory.Subjects().documents.CreateConfDoc({.confId = "123"}) +
               factory.QueryDocAccessUrl(&query);
    });
    EXPECT_THAT(heard,
                ElementsAre(StartsWith("OnCreateFolderResult 0"), StartsWith("OnQueryDocAccessUrlResult 0")));
}

TEST_F(Queries, ProjectionWithoutADeviceFails) {
    const std::pair<const char*, uint32_t> kSteps[] = {
        {"start_projection", CONFCTRL_E_EVT_START_PROJECTION_RESULT},
        {"loacl_projection", CONFCTRL_E_EVT_LOCAL_PROJECTION_RESULT}};
    // In the second round the first step is answered as usual, and only the answer to the second
    // is replaced.
    for (const auto& [operation, answer] : kSteps) {
        SCOPED_TRACE(operation);
        sim::World::Get().LoseNext(operation);
        const QVOSDK::tagStartProjectionParam param{.projectionCode = "ABC123"};
        EXPECT_THAT(HeardAfter([&] { return factory.StartProjection(&param); }), IsEmpty());
        // An answer without a result code and a record is a failure here, unlike for a list,
        // because the projection cannot go on without the device.
        sim::RaiseConfctrlEvent(answer);
        sim::Settle();
        EXPECT_THAT(application.Heard(), ElementsAre(StartsWith("OnStartProjectionFailed 411000001")));
    }
}

TEST_F(Queries, ProjectionFailsWhenTheAccountLogsOut) {
    const QVOSDK::tagStartProjectionParam param{.projectionCode = "ABC123"};
    const auto start = [&] { return factory.StartProjection(&param); };
    sim::Clock::TakeOver();
    for (const char* operation : {"start_projection", "loacl_projection"}) {
        sim::World::Get().DelayNext(operation, std::chrono::seconds(3));
        EXPECT_THAT(HeardAfter(start), IsEmpty());
        EXPECT_THAT(HeardAfter([&] { return factory.HandleAccountLogout(); }),
                    testing::Contains(StartsWith("OnStartProjectionFailed")));
        // The late answer must not be reported. If it belongs to the first step, it must not start
        // the second one either, as that would end in a report of success.
        sim::Clock::Advance(std::chrono::seconds(3));
        sim::Settle();
        EXPECT_THAT(application.Heard(), IsEmpty());
        EXPECT_THAT(HeardAfter(start), ElementsAre(StartsWith("OnStartProjectionSuccess")));
    }
}

/// The servers have not answered for the first code.
TEST_F(Queries, ProjectionUsesTheCodeTypedLast) {
    const auto start = [&](const char* code) {
        QVOSDK::tagStartProjectionParam param{};
        CopyText(param.projectionCode, code);
        return HeardAfter([&] { return factory.StartProjection(&param); });
    };
    sim::World::Get().LoseNext("start_projection");
    EXPECT_THAT(start("ABC123"), IsEmpty());
    // The new request ends the one that still waits, so the failure of the first code comes before
    // the success of the second.
    EXPECT_THAT(start("DEF456"),
                ElementsAre(StartsWith("OnStartProjectionFailed"), StartsWith("OnStartProjectionSuccess")));
    const auto asked = sim::World::Get().LastCall("loacl_projection");
    ASSERT_TRUE(asked);
    const auto request = asked->As<tagCONFCTRL_S_LOCAL_PROJECTION_PARAM>();
    EXPECT_STREQ(request.projectionCode, "DEF456");
    // The simulated server makes the token from the code, so this shows that the second step uses
    // the answer for the new code and not one for the old.
    EXPECT_STREQ(request.deviceToken, "token-DEF456");
}

TEST_F(Queries, ProjectionFindsItsDevice) {
    QVOSDK::tagStartProjectionParam param{};
    CopyText(param.projectionCode, "ABC123");
    // With no answer lost or delayed, both steps follow each other without further calls and give
    // a single report.
    const auto heard = HeardAfter([&] { return factory.StartProjection(&param); });
    EXPECT_THAT(heard, ElementsAre(StartsWith("OnStartProjectionSuccess")));
}

}  // namespace
