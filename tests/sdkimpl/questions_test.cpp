// Each question gets its own answer, however many are on their way.

#include "meeting/user.h"
#include "oko_confctrl/conf_records.h"
#include "qvo/capi/booking.h"
#include "qvo/private.h"
#include "qvo/private_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "sim/log_capture.h"
#include "sim/notices.h"
#include "support/breakout_confs.h"
#include "support/careless.h"
#include "util/Copy.h"

namespace {

using sim::World;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

qvoconflogic::IConfService& Service() {
    return *qvoconflogic::ConfServiceMgr::GetConfService();
}

class ApiRequests : public testing::Test {
protected:
    // Waits, then gives the reports whose text begins with the method. The others are lost,
    // because the application hands over what came since the last call. One prefix can cover
    // several methods: "OnBook" takes in OnBookConfResult, OnBookCtdConfResult and
    // OnBookCycleConfResult. The records themselves can still be read with Last.
    std::vector<std::string> Heard(const std::string& method) {
        User::Wait();
        std::vector<std::string> heard = user.application->Heard();
        std::erase_if(heard, [&](const std::string& report) { return !report.starts_with(method); });
        return heard;
    }
    User user;
};

/// The application has started the library and logged in with C functions alone.
TEST_F(ApiRequests, ConferenceIsCreated) {
    tagQvoCreateConfInfo info{};
    CopyText(info.subject, "Planning");
    info.mediaType = QVO_CONF_MEDIA_AUDIO | QVO_CONF_MEDIA_VIDEO | QVO_CONF_MEDIA_DATA;
    EXPECT_EQ(qvo_conf_create_conf(&info), SDKERR_SUCCESS);
    EXPECT_THAT(Heard("OnCreateConfResult"), ElementsAre(StartsWith("OnCreateConfResult 0 ")));
}

TEST_F(ApiRequests, EachBookingIsReportedWithItsType) {
    tagQvoBookConfInfo info{};
    CopyText(info.subject, "Planning");
    CopyText(info.startTime, "2031-01-02 10:00");
    info.confLen = 30;
    // Both bookings have to be unanswered at the same time, so that the library must tell their
    // answers apart.
    World::Get().BreakSignalling();  // no answer comes yet
    EXPECT_EQ(qvo_conf_book_conf(&info), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_book_ctd_conf(&info), SDKERR_SUCCESS);
    // Both kinds go to the servers as the same operation and differ in this member.
    EXPECT_TRUE(World::Get().LastCall("book_conf")->As<tagCONFCTRL_S_BOOK_CONF_INFO>().isCtd);
    World::Get().HealSignalling();
    const auto heard = Heard("OnBook");
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_THAT(heard, Contains(StartsWith("OnBookConfResult 0")));
    EXPECT_THAT(heard, Contains(StartsWith("OnBookCtdConfResult 0")));
}

TEST_F(ApiRequests, BookingTypeIsReportedAlsoWhenAnswersChangeOrder) {
    tagQvoBookConfInfo called{.startTime = "2031-01-02 10:00", .subject = "Called"}, other = called;
    CopyText(other.subject, "Other");
    // Holds back the answer to the first booking, so that the second one is answered before it.
    World::Get().DelayNext("book_conf", std::chrono::seconds(5));
    EXPECT_EQ(qvo_conf_book_ctd_conf(&called), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_book_conf(&other), SDKERR_SUCCESS);
    EXPECT_THAT(Heard("OnBook"), ElementsAre(StartsWith("OnBookConfResult 0")));
    // Lets the rest of the 5 s pass. The check above also shows that the delayed booking was not
    // reported too early.
    User::Wait();
    EXPECT_THAT(Heard("OnBook"), ElementsAre(StartsWith("OnBookCtdConfResult 0")));
}

TEST_F(ApiRequests, RepeatedAnswerIsNotTakenForTheNextBooking) {
    using namespace std::chrono_literals;
    // Books one conference and one series, so that both operations are tried with the same
    // subject.
    const auto book = [](const char* subject) {
        tagQvoBookCycleConfParam series{.startDate = "2031-01-01", .endDate = "2031-01-03"};
        CopyText(series.bookBaseInfo.subject, subject);
        EXPECT_EQ(qvo_conf_book_conf(&series.bookBaseInfo), SDKERR_SUCCESS);
        EXPECT_EQ(qvo_conf_book_cycle_conf(&series), SDKERR_SUCCESS);
    };
    for (const char* operation : {"book_conf", "book_cycle_conf"}) {
        // The answers to the first two bookings come a second time while the next two are still
        // waiting for theirs. A library that took any answer for the newest booking would report
        // the old subject again.
        World::Get().RepeatNext(operation, 3s);
        World::Get().DelayNext(operation, 5s);
    }
    book("Planning");
    EXPECT_EQ(Heard("OnBook").size(), 2u);
    book("Review");
    User::Wait(5s);
    EXPECT_EQ(Heard("OnBook").size(), 2u);
    EXPECT_STREQ(user.application->Last<QVOSDK::tagCreateConfResult>().subject, "Review");
}

/// The application's record may still have the values of the last conference. They must be cleared.
TEST_F(ApiRequests, NoShareIsCountedWithoutAConference) {
    QVOSDK::tagDataConfQOSInfo info{};
    info.shareCount = 1;
    Service().GetConfState()->GetDataConfQOSInfo(&info);
    EXPECT_EQ(info.shareCount, 0u);
}

/// An application that changes a booking has to send all of it again, so it needs every value.
TEST_F(ApiRequests, BookingIsReportedWithAllItsValues) {
    tagQvoAttendeeInfo guest{.number = "+99100078", .name = "Клео"};
    tagQvoBookConfInfo info{.timeZone = "26", .startTime = "2031-07-02 10:00", .confLen = 45};
    info.numOfAttendee = 1;
    info.attendees = &guest;
    info.autoMuteMode = 1;
    info.exConfigInfo.isSendSms = info.exConfigInfo.forbidScreenShots = 1;
    info.exConfigInfo.joinBeforeHostTime = 10;
    info.isExperienceConf = info.vmrFlag = 1;
    CopyText(info.vmrId, "room");
    EXPECT_EQ(qvo_conf_book_conf(&info), SDKERR_SUCCESS);
    User::Wait();
    // Takes away the reports so far. The record of the booking is still there for Last.
    user.application->Heard();
    tagQvoGetConfInfoParam question{};
    // The servers choose the number of the conference, so it is known from the answer to the
    // booking.
    CopyText(question.confId, user.application->Last<QVOSDK::tagCreateConfResult>().confId);
    EXPECT_EQ(qvo_conf_get_conf_info(&question), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnQueryConfInfoResult 0").size(), 1u);
    const auto told = user.application->Last<QVOSDK::tagConfDetailInfo>();
    EXPECT_EQ(told.attendeeList.attendeeSize, 1u);
    EXPECT_STREQ(told.timeZone, "26");
    EXPECT_EQ(told.baseInfo.role, 1u);
    EXPECT_EQ(told.baseInfo.autoMuteMode, 1u);
    EXPECT_EQ(told.isSendSms, 1u);
    EXPECT_EQ(told.forbiddenScreenShots, 1u);
    // Some values come back under other names: joinBeforeHostTime as allowGuestStartConfTime,
    // vmrFlag as isVmr.
    EXPECT_EQ(told.allowGuestStartConfTime, 10);
    EXPECT_EQ(told.baseInfo.isExperienceConf, 1u);
    EXPECT_EQ(told.isVmr, 1u);
    EXPECT_STREQ(told.vmrId, "room");
}

TEST_F(ApiRequests, ChangedBookingHasItsNewValues) {
    tagQvoBookConfInfo info{.mediaType = QVO_CONF_MEDIA_AUDIO, .startTime = "2031-07-02 10:00"};
    EXPECT_EQ(qvo_conf_book_conf(&info), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnBookConfResult 0").size(), 1u);
    // The new values differ from the booked ones, so an answer with the old record would show.
    tagQvoModifyConfInfo change{.mediaType = QVO_CONF_MEDIA_VIDEO, .generalPwd = "246810"};
    CopyText(change.confId, user.application->Last<QVOSDK::tagCreateConfResult>().confId);
    change.exConfigInfo.isOpenWaitingRoom = change.exConfigInfo.allowGuestStartConf = 1;
    EXPECT_EQ(qvo_conf_modify_conf(&change), SDKERR_SUCCESS);
    User::Wait();

    tagQvoGetConfInfoParam question{};
    CopyText(question.confId, change.confId);
    EXPECT_EQ(qvo_conf_get_conf_info(&question), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnQueryConfInfoResult 0").size(), 1u);
    const auto told = user.application->Last<QVOSDK::tagConfDetailInfo>();
    EXPECT_EQ(told.baseInfo.mediaType, 1u);
    EXPECT_EQ(told.isOpenWaitingRoom, 1u);
    sim::Conference conf = World::Get().Find(change.confId);
    // Looks at the running conference too: the waiting room has to work, not just be reported.
    EXPECT_TRUE(conf.Join("Anna").IsWaiting());
    user.Join(conf);
    user.Outcomes();
    EXPECT_FALSE(conf.User().IsPresent()) << "the user must not get in without the new password";
}

/// The servers send the list only with the login and when it changes. An application that sets its callbacks
/// later can still ask the library for it.
TEST_F(ApiRequests, BookingsAreListedForCallbacksSetAfterTheLogin) {
    // Without an application nobody hears of the new booking, so the list below has to come from
    // what the library itself has kept.
    user.application.reset();
    tagQvoBookConfInfo info{.startTime = "2031-07-02 10:00"};
    EXPECT_EQ(qvo_conf_book_conf(&info), SDKERR_SUCCESS);
    User::Wait();
    user.ReplaceCallbacks();
    QVOSDK::QvoListImpl<QVOSDK::tagConfListItem> list;
    EXPECT_EQ(Service().GetConfMgr()->GetConfListInfo(&list), 0);
    EXPECT_EQ(list.size(), 1u);
}

/// A running conference has other numbers for this restriction than a booking.
TEST_F(ApiRequests, JoinRestrictionIsReportedAsItIsNow) {
    tagQvoBookConfInfo info{.mediaType = QVO_CONF_MEDIA_AUDIO, .startTime = "2031-07-02 10:00"};
    // The user joins below without a password and with no host there, so the booking must allow
    // both.
    info.noPassword = info.exConfigInfo.allowGuestStartConf = 1;
    info.exConfigInfo.callInRestriction = QVO_CALL_IN_RESTRICTION_1;
    EXPECT_EQ(qvo_conf_book_conf(&info), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnBookConfResult 0").size(), 1u);
    tagQvoGetConfInfoParam question{};
    CopyText(question.confId, user.application->Last<QVOSDK::tagCreateConfResult>().confId);
    const sim::Conference conf = World::Get().Find(question.confId);
    user.Join(conf);
    User::Wait();
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::role, 1);
    User::Wait();

    // Compares two sources for the same restriction: the state of the running conference and a new
    // query about the booking. Each has its own set of numbers.
    const auto expect = [&](QVOSDK::tagConfAllowJoinUserType now, int32_t restriction) {
        EXPECT_EQ(Service().GetConfState()->GetConfAllowJoinUserType(), now);
        EXPECT_EQ(qvo_conf_get_conf_info(&question), SDKERR_SUCCESS);
        User::Wait();
        EXPECT_EQ(user.application->Last<QVOSDK::tagConfDetailInfo>().callInRestriction, restriction);
    };
    expect(QVOSDK::CONF_ALLOW_JOIN_RESTRICTION_1, QVO_CALL_IN_RESTRICTION_1);
    EXPECT_EQ(qvo_conf_set_call_in_restriction(QVO_CALL_IN_RESTRICTION_2), SDKERR_SUCCESS);
    User::Wait();
    expect(QVOSDK::CONF_ALLOW_JOIN_RESTRICTION_2, QVO_CALL_IN_RESTRICTION_2);
}

TEST_F(ApiRequests, RoomsAndSeriesOutlastTheirConferences) {
    // Asks for the rooms again on each call, so the result shows what the servers have now. Line
    // by line, the tests below compare it with the changed values.
    const auto room = [&] {
        EXPECT_EQ(qvo_conf_get_vmr_list(), SDKERR_SUCCESS);
        EXPECT_THAT(Heard("OnGetVmrListResult"), Contains(StartsWith("OnGetVmrListResult 0")));
        return user.application->Last<QVOSDK::tagVmrInfo>();
    };
    tagQvoChangeVmrInfo change{.vmrName = "Mine", .chairmanPwd = "111111", .generalPwd = "222222"};
    // The servers know the room by this number, so it has to be asked for before the change.
    CopyText(change.vmrId, room().vmrId);
    EXPECT_EQ(qvo_conf_change_vmr_info(&change), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnGetVmrListResult").size(), 1u) << "the changed room must be reported without a query";

    tagQvoBookCycleConfParam weekly{.startDate = "2031-01-01", .endDate = "2031-01-31", .cycleType = 1};
    CopyText(weekly.bookBaseInfo.startTime, "2031-01-01 10:00");
    EXPECT_EQ(qvo_conf_book_cycle_conf(&weekly), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnBookCycleConfResult 0").size(), 1u);
    const auto series = user.application->Last<QVOSDK::tagCreateConfResult>();

    // The second round is the one that matters: it fails if the end of the first conference has
    // removed the room or the series.
    for (int meeting = 0; meeting < 2; ++meeting) {
        for (const auto& [confId, password] : {std::pair<std::string, std::string>{room().confId, "111111"},
                                               {series.confId, series.chairmanPwd}}) {
            const tagQvoConfAdvanceSet devices{};
            EXPECT_EQ(qvo_conf_join_by_confid(confId.c_str(), password.c_str(), &devices), SDKERR_SUCCESS);
            // "S" stands for a join that succeeded, "E" for the end of the conference and, further
            // down, "F" for a join that failed.
            EXPECT_EQ(user.Outcomes(), "S");
            EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
            EXPECT_EQ(user.Outcomes(), "E");
        }
    }
    EXPECT_STREQ(room().vmrName, "Mine");
    EXPECT_STREQ(room().vmrId, change.vmrId);
}

TEST_F(ApiRequests, BookingEndsWithItsConferenceButASeriesDoesNot) {
    const auto listed = [] {
        QVOSDK::QvoListImpl<QVOSDK::tagConfListItem> list;
        Service().GetConfMgr()->GetConfListInfo(&list);
        return list.size();
    };
    // Joins whatever was booked last, as the host. After the series is booked, the same lambda
    // therefore joins the series.
    const auto join = [&] {
        const auto conf = user.application->Last<QVOSDK::tagCreateConfResult>();
        const tagQvoConfAdvanceSet devices{};
        EXPECT_EQ(qvo_conf_join_by_confid(conf.confId, conf.chairmanPwd, &devices), SDKERR_SUCCESS);
        return user.Outcomes();
    };
    tagQvoBookConfInfo once{.startTime = "2031-07-02 10:00", .confLen = 30};
    EXPECT_EQ(qvo_conf_book_conf(&once), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnBookConfResult 0").size(), 1u);
    EXPECT_EQ(join(), "S");
    // The booking stays in the list while its conference is running, and goes with its end.
    EXPECT_EQ(listed(), 1u);
    EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
    EXPECT_EQ(user.Outcomes(), "E");
    EXPECT_EQ(listed(), 0u);

    tagQvoBookCycleConfParam series{.startDate = "2031-01-01", .endDate = "2031-01-03"};
    CopyText(series.bookBaseInfo.startTime, "2031-01-01 10:00");
    EXPECT_EQ(qvo_conf_book_cycle_conf(&series), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnBookCycleConfResult 0").size(), 1u);
    for (int meeting = 0; meeting < 2; ++meeting) {
        EXPECT_EQ(join(), "S");
        const auto info = Service().GetConfState()->GetMeetingInfo();
        // No length was given, and each meeting gets an hour. The second one also starts with 3600
        // s, so the extension of the first must not be carried over.
        EXPECT_EQ(info.endTime - info.startTime, 3600) << meeting;
        Service().GetConfCtrl()->SetExtendConfDuration(30);
        // In minutes: 30 of them move the end by 1800 s.
        User::Wait();
        EXPECT_EQ(Service().GetConfState()->GetMeetingInfo().endTime, info.endTime + 1800);
        // Stays in the second meeting, so that the series can be cancelled while it is running.
        if (meeting == 1) break;
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_CONF), SDKERR_SUCCESS);
        user.Outcomes();
    }
    // The series is cancelled while the user is in a meeting. That meeting goes on until the user leaves.
    QVOSDK::tagCancelCycleConfParam cancel{};
    CopyText(cancel.confId, user.application->Last<QVOSDK::tagCreateConfResult>().confId);
    Service().GetConfMgr()->CancelCycleConf(&cancel);
    EXPECT_EQ(user.Outcomes(), "");
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    EXPECT_EQ(user.Outcomes(), "E");
    // The number of the series was good for two meetings. Now that the series is cancelled, it no
    // longer leads into one.
    EXPECT_EQ(join(), "F");
}

/// The library also asks about conferences when a room device or the user is to join one. The application
/// must not hear these answers.
TEST_F(ApiRequests, ApplicationHearsOnlyAnswersToItsOwnQueries) {
    const sim::Conference conf = World::Get().AddConference({.id = "1"});
    tagQvoGetConfInfoParam question{};
    CopyText(question.confId, "1");
    const auto ask = [&] { EXPECT_EQ(qvo_conf_get_conf_info(&question), SDKERR_SUCCESS); };

    ask();
    // Also makes the library ask about conference 1, at the same time as the application. One
    // report has to remain, the one for ask().
    EXPECT_EQ(qvo_conf_join_pair_conf("1"), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnQueryConfInfoResult").size(), 1u);
    EXPECT_EQ(qvo_conf_join_pair_conf("1"), SDKERR_SUCCESS) << "the first request must have been answered";
    ask();
    EXPECT_EQ(Heard("OnQueryConfInfoResult").size(), 1u);

    // The user's own join must not show up as an answer either.
    user.Join(conf);
    EXPECT_THAT(Heard("OnQueryConfInfoResult"), IsEmpty());
}

/// The first conference of the history.
struct HistoryReader final : QVOSDK::IQvoPrivateConfMgrResultCallback {
    void OnQueryHistoryConflistResult(tagSDKERR, const char*,
                                      const QVOSDK::tagHistoryConfListInfo* list) override {
        // Without a result, conf keeps its first values. The copy can still be read after the
        // callback is over.
        if (list && list->confSize) conf = *list->confInfo;
    }
    // Starts with a media type that the test does not expect, so a report that never came is not
    // taken for audio, which is 0.
    QVOSDK::tagHistoryConfInfo conf{.mediaType = 7};
};

TEST_F(ApiRequests, AudioConferenceIsReportedAsAudioBeforeAndAfter) {
    const sim::Conference conf = World::Get().AddConference({.id = "1", .isVideo = false});
    EXPECT_EQ(Service().GetConfMgr()->QueryBasicConfInfo("1", ""), SDKERR_SUCCESS);
    EXPECT_EQ(Heard("OnQueryBasicConfInfoResult 0").size(), 1u);
    EXPECT_EQ(user.application->Last<QVOSDK::tagBasicConfInfo>().mediaType, 0u);
    EXPECT_EQ(user.application->Last<QVOSDK::tagBasicConfInfo>().hasPwd, 0u);
    user.ExpectToJoinAndLeave(conf);
    // End is called on a copy, because conf is const. The copy stands for the same conference.
    sim::Conference(conf).End();

    HistoryReader past;
    // The library keeps a pointer to this local object, so it is taken back before the test ends.
    Service().GetConfMgr()->SetPrivateConfMgrResultCallback(&past);
    EXPECT_EQ(qvo_conf_query_history_conflist(0, UINT64_MAX), SDKERR_SUCCESS);
    User::Wait();
    Service().GetConfMgr()->SetPrivateConfMgrResultCallback(nullptr);
    EXPECT_STREQ(past.conf.confId, "1");
    EXPECT_EQ(past.conf.mediaType, 0u);
}

TEST_F(ApiRequests, FailureToOpenAVoteIsReported) {
    constexpr char kAnswer[] = "OnQueryNonceByTypeResult";
    const auto ask = [] {
        EXPECT_EQ(Service().GetConfMgr()->QueryNonceByType(QVOSDK::NONCE_VOTE), SDKERR_SUCCESS);
    };
    user.Join(World::Get().AddConference());
    User::Wait();
    ask();
    EXPECT_THAT(Heard(kAnswer), ElementsAre(StartsWith("OnQueryNonceByTypeResult 0 ")));
    // The servers answer with an error, and its own code reaches the application.
    World::Get().FailNext("query_vote_nonce", sim::kNoPermission);
    ask();
    EXPECT_THAT(Heard(kAnswer), ElementsAre(StartsWith("OnQueryNonceByTypeResult 111070012 ")));
    World::Get().LoseNext("query_vote_nonce");
    ask();
    // A lost answer becomes a timeout with another code. The wait has to be longer than the
    // library's patience.
    User::Wait(std::chrono::seconds(30));
    EXPECT_THAT(Heard(kAnswer), ElementsAre(StartsWith("OnQueryNonceByTypeResult 414100003 ")));
}

TEST_F(ApiRequests, NewHostHearsOfTheVoteAlsoAfterARefusal) {
    sim::Conference conf = World::Get().AddConference();
    sim::Participant anna = conf.Join({.name = "Anna", .role = sim::Role::Host});
    user.Join(conf);
    // Every report begins with the empty text, so this takes away whatever came during the join.
    Heard("");
    // The new host's first question about the vote is refused. Nothing may be reported for that,
    // but the library has to ask again by itself within the next seconds.
    World::Get().RefuseNext("init_vote_after_switch_role", 7);
    anna.MakeHost(conf.User());
    EXPECT_THAT(Heard("OnVoteInfoNotify"), IsEmpty());
    User::Wait(std::chrono::seconds(5));
    EXPECT_THAT(Heard("OnVoteInfoNotify"), testing::SizeIs(1));
}

TEST_F(ApiRequests, VoteEndsWithItsConference) {
    // The count is taken first, because Heard waits for the reports to arrive. Only then is the
    // last status the current one.
    const auto heard = [&] {
        const size_t count = Heard("OnVoteInfoNotify").size();
        return std::pair(count, user.application->Last<QVOSDK::tagVoteInfo>().voteStatus);
    };
    sim::Conference conf = World::Get().AddConference();
    user.Join(conf);
    User::Wait();
    const tagCONFCTRL_S_VOTE_INFO open{.voteStatus = 1};
    sim::Send(conf, sim::MakeNotice<CONFCTRL_E_EVT_CONFERENCE_VOTE_INFO_NOTIFY>(open));
    EXPECT_EQ(heard(), std::pair(size_t{1}, 1u));
    World::Get().BreakSignalling();
    World::Get().BreakMedia();
    // Signalling and media are both gone for 40 s, so the user drops out and has to be brought
    // back by the library.
    User::Wait(std::chrono::seconds(40));
    World::Get().Heal();
    User::Wait();
    // The second interruption: the user leaves the main conference for a breakout conference and
    // returns. Neither may look like the end of the vote.
    OpenBreakoutConfs(conf, conf.Join({.name = "Harry", .role = sim::Role::Host}));
    const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
    const QVOSDK::tagReturnConfParam devices{};
    Service().GetConfCtrl()->JoinBreakoutConfById(&breakoutConf);
    User::Wait();
    EXPECT_FALSE(conf.User().IsPresent());
    Service().GetConfCtrl()->ReturnMainconf(&devices);
    EXPECT_EQ(heard().first, 0u) << "the vote must go on during a break and in a breakout conference";
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    // The end of the vote is told once, with status 0. No notice from the servers is needed for
    // it, as the user has left.
    EXPECT_EQ(heard(), std::pair(size_t{1}, 0u));
}

TEST_F(ApiRequests, RightToDocumentsEndsWithTheConference) {
    using namespace std::chrono_literals;
    SdkPrivateCallConfManager::DistributeCorpResource({.isVideo = 1, .enableOnlineDocsApplication = 1});
    const sim::Conference conf = World::Get().AddConference();
    user.Join(conf);
    User::Wait();
    // The answer about the documents is still on its way when the user leaves, and would arrive in
    // the next conference.
    World::Get().DelayNext("app_doc_operate_right", 5s);
    sim::Notify<CONFCTRL_E_EVT_APPLICATIONS_NOTIFY>(conf, "{}");
    sim::Settle();
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    user.Join(World::Get().AddConference());
    User::Wait(5s);
    // One report with an error code, and nothing after it: the late answer must not give a right
    // in a conference it was not meant for.
    EXPECT_THAT(Heard("OnApplyDocOperateRightResult"),
                ElementsAre(StartsWith("OnApplyDocOperateRightResult 411000003 ")));
}

TEST_F(ApiRequests, UserCanEndACastToARoomDevice) {
    const QVOSDK::tagStartProjectionParam device{.projectionCode = "1234"};
    for (const bool isAnswerLost : {false, true}) {
        EXPECT_EQ(Service().GetConfMgr()->StartProjection(&device), SDKERR_SUCCESS);
        ASSERT_EQ(Heard("OnStartProjectionSuccess").size(), 1u);
        const std::string confId = user.application->Last<QVOSDK::tagStartProjectionResult>().confId;
        const tagQvoConfAdvanceSet sender{.projectionRole = QVO_PROJECTION_SENDER};
        EXPECT_EQ(qvo_conf_join_by_confid(confId.c_str(), "", &sender), SDKERR_SUCCESS);
        User::Wait();
        // The answer is lost, not the request. The conference has to be over in both rounds, and
        // the user is told so, but the result of ending it is a timeout.
        if (isAnswerLost) World::Get().LoseNext("end_conf");
        const std::string result = std::to_string(isAnswerLost ? SDKERR_TIMEOUT : SDKERR_SUCCESS);
        EXPECT_EQ(qvo_conf_end_conf(QVO_END_PROJECTION_2), SDKERR_SUCCESS);
        User::Wait(std::chrono::seconds(30));
        // Other reports may come as well, so the two expected ones have to be among them in any
        // order.
        EXPECT_THAT(user.application->Heard(),
                    testing::IsSupersetOf({StartsWith("OnEndProjectionConfResult " + result + ' '),
                                           StartsWith("OnConfEndedNotify 414100084 ")}));
        EXPECT_FALSE(World::Get().Find(confId).IsRunning());
    }
}

/// The connection breaks before the first list of participants tells the user's role in the cast.
TEST_F(ApiRequests, CastToARoomDeviceGoesOnAfterAnEarlyBreak) {
    struct : QVOSDK::IQvoConfMgrResultCallback {
        // Breaks the connection from inside the callback, the earliest moment at which the user
        // counts as joined.
        void OnJoinConfSuccess(const QVOSDK::tagJoinConfResultInfo*) override {
            World::Get().BreakSignalling();
            World::Get().BreakMedia();
        }
    } breaker;
    const QVOSDK::tagStartProjectionParam device{.projectionCode = "1234"};
    EXPECT_EQ(Service().GetConfMgr()->StartProjection(&device), SDKERR_SUCCESS);
    ASSERT_EQ(Heard("OnStartProjectionSuccess").size(), 1u);
    const std::string confId = user.application->Last<QVOSDK::tagStartProjectionResult>().confId;
    // Set after the cast has been started, because that answer is still read through the
    // application.
    Service().GetConfMgr()->SetConfMgrResultCallback(&breaker);
    const tagQvoConfAdvanceSet sender{.projectionRole = QVO_PROJECTION_SENDER};
    EXPECT_EQ(qvo_conf_join_by_confid(confId.c_str(), "", &sender), SDKERR_SUCCESS);
    User::Wait();
    // Taken back before the connection heals, so that another reported join cannot break it again.
    // It also keeps the library from using the local object later.
    Service().GetConfMgr()->SetConfMgrResultCallback(nullptr);
    User::Wait(std::chrono::seconds(40));
    World::Get().Heal();
    User::Wait(std::chrono::seconds(20));
    const sim::Participant self = World::Get().Find(confId).User();
    EXPECT_TRUE(self.IsPresent());
    // No list has told the role before the break, so the library must have kept the one given with
    // the join.
    EXPECT_EQ(self.Get(&tagCONFCTRL_S_PARTICIPANT::projectionRole), QVO_PROJECTION_SENDER);
}

/// Here the user's computer receives the cast, and is called.
TEST_F(ApiRequests, CastToTheUserGoesOnAfterABreak) {
    sim::Conference conf = World::Get().AddConference();
    conf.CallUser("Anna");
    User::Wait();
    user.application->Heard();
    // The handle names the call that is accepted below. It comes with the report of the incoming
    // call.
    const uint32_t call = user.application->Last<QVOSDK::tagConfIncommingInfo>().confHandle;
    const tagQvoDeviceState devices{.isOpenSpk = 1};
    EXPECT_EQ(qvo_conf_accept_conf_ex(call, 1, &devices, QVO_PROJECTION_RECEIVER), SDKERR_SUCCESS);
    // The first round checks the role right after accepting, the second one after a break and the
    // return.
    for (int connection = 0; connection < 2; ++connection) {
        User::Wait(std::chrono::seconds(20));
        EXPECT_TRUE(conf.User().IsPresent());
        EXPECT_EQ(conf.User().Get(&tagCONFCTRL_S_PARTICIPANT::projectionRole), QVO_PROJECTION_RECEIVER);
        World::Get().BreakSignalling();
        World::Get().BreakMedia();
        User::Wait(std::chrono::seconds(40));
        World::Get().Heal();
    }
}

/// The application must not wait for ever for a booking, even if other questions are answered meanwhile.
TEST_F(ApiRequests, LostAnswerIsReportedWhileOtherAnswersArrive) {
    tagQvoBookConfInfo info{.startTime = "2031-07-02 10:00"};
    World::Get().LoseNext("book_conf");
    EXPECT_EQ(qvo_conf_book_conf(&info), SDKERR_SUCCESS);
    // Three rounds of 15 s are 45 s in which other questions are asked and answered. If their
    // answers restarted the wait for the booking, its timeout would not have come by then.
    for (int i = 0; i < 3; ++i) {
        User::Wait(std::chrono::seconds(15));
        EXPECT_EQ(qvo_conf_get_vmr_list(), SDKERR_SUCCESS);
    }
    EXPECT_THAT(Heard("OnBook"), ElementsAre(StartsWith("OnBookConfResult 414100003")));
}

/// The library gets these settings once, with the login, and needs them in each conference.
TEST_F(ApiRequests, AnnotationSettingsAreKnownInEachConference) {
    // Settings that were cleared with the first conference would be missing in the second.
    for (int meeting = 0; meeting < 2; ++meeting) {
        user.ExpectToJoinAndLeave(World::Get().AddConference());
        EXPECT_EQ(Service().GetConfState()->GetEnableRequestAnnotation(), 1u);
        EXPECT_EQ(Service().GetConfState()->GetEnableAnnotatorDynamicBackground(), 1u);
    }
}

TEST_F(ApiRequests, ShareFunctionsReturnZeroWithoutAShare) {
    constexpr uint32_t kOldHandle = 1;
    // The results start with 7, and the surface with a pointer that is not null. A function that
    // returns success without writing its result would therefore be noticed.
    uint32_t page = 7, width = 7, height = 7;
    float factor = 7, ppiX = 7, ppiY = 7;
    void* surface = &page;
    tagQvoAnnotationSet found{.count = 7};
    const tagQvoHitTestLineParam line{};
    const tagQvoCastShareConfig cast{};
    EXPECT_EQ(qvo_conf_data_get_currentpage(0, QVO_COMPONENT_WHITEBOARD, 0, &page), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_data_get_whiteboard_surface(&width, &height, &surface), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_data_get_share_viewfactor(0, &factor), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_data_hittestline_annotation(0, &line, &found), SDKERR_SUCCESS);
    // Unsigned values of this size add up to 0 only if each of them is 0.
    EXPECT_EQ(page + width + height + found.count, 0u);
    qvo_conf_data_get_share_monitorppi(0, &ppiX, &ppiY);
    EXPECT_EQ(factor + ppiX + ppiY, 0);
    EXPECT_EQ(surface, nullptr);
    // These calls do not reach the lower library, which would not survive them.
    EXPECT_EQ(qvo_conf_data_lock_whiteboard_surface(&width, &height, &surface), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_data_start_cast_share(&cast), SDKERR_SUCCESS);
    EXPECT_EQ(qvo_conf_data_set_sharing_app(kOldHandle, 1, 1), SDKERR_SUCCESS);

    user.Join(World::Get().AddConference());
    User::Wait();
    // Inside a conference but still without a share, this request is refused, while the functions
    // above report success.
    EXPECT_EQ(Service().GetConfCtrl()->RequestAnnotation(1), int{SDKERR_FAILED});
}

TEST_F(ApiRequests, EmptyNamesAreRefused) {
    const sim::Conference conf = World::Get().AddConference({.hostPassword = "host"});
    const tagQvoConfAdvanceSet devices{};
    // Joins with the host's password, since one of the two calls below is meant for the host.
    EXPECT_EQ(qvo_conf_join_by_confid(conf.Id().c_str(), "host", &devices), SDKERR_SUCCESS);
    User::Wait();
    const uint32_t self = Service().GetConfState()->GetSelfUserId();
    EXPECT_EQ(qvo_conf_attendee_change_name("", QVO_RENAME_IN_CONF), int{SDKERR_INVALID_ARGUMENT});
    EXPECT_EQ(qvo_conf_chairman_rename(self, "", QVO_RENAME_IN_CONF), int{SDKERR_INVALID_ARGUMENT});
    // The refused names must not have reached the conference either.
    EXPECT_STRNE(conf.User().Name().c_str(), "");
}

/// The application may pass a list that it has used before, with any old texts in it.
TEST_F(ApiRequests, ListsCanHaveUnterminatedTexts) {
    // Each text in the record is filled to its last byte and has no zero at the end.
    auto video = BadRecord<QVOSDK::tagVideoQOSInfo>(BadInput::Unterminated);
    QVOSDK::QvoListImpl<QVOSDK::tagVideoQOSInfo> list;
    list.push_back(&video);
    // The entry is looked for in the log, and this detail is not certain to be written at a lower
    // level.
    LogStream::SetLevel(LogStream::Debug);
    const sim::LogCapture log;
    Service().GetConfState()->GetVideoQOSInfo(&list);
    // The text has to stop one character before the end of its field, and the next member has to
    // follow directly. Reading on into the neighbouring bytes would put something between them.
    EXPECT_TRUE(log.Contains(",codecName=" + std::string(sizeof video.codecName - 1, 'A') + ",width"));
}

}  // namespace
