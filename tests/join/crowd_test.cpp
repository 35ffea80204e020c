// Conferences with so many participants that a report of the whole list takes long.

#include "join/joining_user.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/notifications.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "support/engines.h"

namespace {

using namespace std::chrono_literals;

// Selects the list under test. Fill and Enter derive the kind of conference and the role of the
// guests from it, so the two have to get the same value.
enum class List { Attendees, Audience, WaitingRoom };

class Crowd : public JoiningUser, public testing::WithParamInterface<sim::MediaEngine> {
protected:
    // Must be large enough for reports to be held back. The small lists of these tests have at
    // most seven guests and are reported without a pause.
    static constexpr int kMany = 60;

    Crowd() : JoiningUser(true) {}

    /// The user is the host of a conference, and `count` participants are in the list.
    sim::Conference Fill(List list, int count) {
        // Guests reach the audience only in a webinar, and the waiting room only if the conference
        // has one, so both options follow from the list.
        sim::Conference conf = world.AddConference({.hostPassword = "host",
                                                    .engine = GetParam(),
                                                    .isWebinar = list == List::Audience,
                                                    .hasWaitingRoom = list == List::WaitingRoom});
        EXPECT_EQ(Join(conf.Id(), "host"), 0);
        OutcomesAfter(1s);
        // The guests enter without time passing between them, so filling costs few reports.
        for (int i = 0; i < count; ++i) Enter(conf, list);
        OutcomesAfter(1s);
        OutcomesAfter(1s);  // the last report has begun a pause
        return conf;
    }
    static sim::Participant Enter(sim::Conference& conf, List list) {
        const auto role = list == List::Audience ? sim::Role::Audience : sim::Role::Attendee;
        return conf.Join(sim::Person{.name = "Guest", .role = role, .isGuest = true});
    }
    // Returns what the application has heard once the time has passed. The first Settle finishes
    // work from before the call, so that its timers are set before the clock moves; the second
    // runs what has become due. With 0ms, a report held back by a pause stays back.
    std::vector<std::string> HeardAfter(std::chrono::milliseconds time) {
        sim::Settle();
        sim::Clock::Advance(time);
        sim::Settle();
        return application.Heard();
    }
    /// The lengths of the lists in these reports.
    static std::vector<int> Lengths(const std::vector<std::string>& heard, const std::string& method) {
        std::vector<int> lengths;
        for (const std::string& text : heard) {
            if (!text.starts_with(method + " [")) continue;
            lengths.push_back(text.ends_with("[]") ? 0 : static_cast<int>(std::ranges::count(text, ' ')));
        }
        return lengths;
    }
    static qvoconflogic::IConfState& State() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    }
};
ON_EACH_ENGINE(Crowd);

TEST_P(Crowd, IsReportedTogetherAndSmallListsAtOnce) {
    struct {
        List list;
        const char* method;
        int others;  ///< the user is in the list as well
        // Asks the SDK for the present length, independent of the reports. A plain function
        // pointer suffices because State() is static and the lambdas capture nothing.
        int (*length)();
    } const lists[] = {
        {List::Attendees, "OnAttendeeListChanged", 1,
         [] {
             QVOSDK::QvoListImpl<QVOSDK::tagAttendeeInfo> people;
             State().GetAttendeeList(&people);
             return static_cast<int>(people.size());
         }},
        {List::Audience, "OnAudienceListChanged", 0,
         [] {
             QVOSDK::QvoListImpl<QVOSDK::tagAttendeeInfo> people;
             State().GetAudienceList(&people);
             return static_cast<int>(people.size());
         }},
        {List::WaitingRoom, "OnWaitingListChanged", 0,
         [] { return static_cast<int>(State().GetWaitingAttendeeSize()); }},
    };
    for (const auto& [list, method, others, length] : lists) {
        SCOPED_TRACE(method);
        sim::Conference small = Fill(list, 3);
        // The list holds three guests, so the first newcomer makes four, or five with the user
        // among the attendees. No time passes, so a held-back report would fail here.
        for (int i = 4; i < 8; ++i) {
            Enter(small, list);
            EXPECT_EQ(Lengths(HeardAfter(0ms), method), std::vector{i + others});
        }
        qvo_conf_leave_conf();
        Outcomes();

        sim::Conference large = Fill(list, kMany);
        // Fill has let the last pause run out, so the first of these five is reported at once and
        // begins a new pause, in which the other four enter.
        for (int i = 0; i < 5; ++i) {
            Enter(large, list);
            sim::Settle();
        }
        // Asked during the pause: 65 guests are there, though the last report told of 61.
        EXPECT_EQ(length(), kMany + 5 + others) << "an answer must not be older than the next report";
        EXPECT_EQ(Lengths(HeardAfter(0ms), method), std::vector{kMany + 1 + others});
        // The four who entered in the pause come in one report of 65, not in four.
        EXPECT_EQ(Lengths(HeardAfter(1s), method), std::vector{kMany + 5 + others});
        EXPECT_EQ(Lengths(HeardAfter(1s), method), std::vector<int>());

        // The conference ends in a pause.
        Enter(large, list);
        // This entry is still unreported when the user leaves, and its report must not follow
        // afterwards.
        Enter(large, list);
        EXPECT_EQ(Lengths(HeardAfter(0ms), method).size(), 1u);
        qvo_conf_leave_conf();
        HeardAfter(0ms);
        EXPECT_EQ(Lengths(HeardAfter(1s), method), std::vector<int>());
    }
}

/// The application has to know who is meant.
TEST_P(Crowd, ParticipantIsListedBeforeOtherReportsNameThem) {
    sim::Conference conf = Fill(List::Attendees, kMany);
    // Lets one guest use up the immediate report, so that the next one is in the list but still
    // unreported. Returns that second guest with the user id by which the reports name them.
    const auto newcomer = [&] {
        Enter(conf, List::Attendees);  // begins a pause
        sim::Settle();
        const sim::Participant anna = Enter(conf, List::Attendees);
        sim::Settle();
        const uint32_t userId =
            OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(anna.Id()); });
        // Drops what was heard so far, so that the search below sees later reports only.
        application.Heard();
        return std::pair(anna, std::to_string(userId));
    };
    const auto isListedBefore = [&](const std::string& userId, const std::string& report) {
        // No time passes, so the list can't have come from the end of the pause; the other report
        // must have brought it forward.
        const auto heard = HeardAfter(0ms);
        const auto list = std::ranges::find_if(heard, [&](const std::string& text) {
            return text.starts_with("OnAttendeeListChanged") && (text + ' ').find(userId) != text.npos;
        });
        const auto other =
            std::ranges::find_if(heard, [&](const std::string& text) { return text.starts_with(report); });
        // A list that was not found is heard.end(), which is not less than any position, so a
        // lacking list report fails as well.
        return list < other && other != heard.end();
    };
    auto [anna, annasId] = newcomer();
    anna.Speak();
    EXPECT_TRUE(isListedBefore(annasId, "OnSpeakerListChanged"));
    // Lets the pause end, or the next newcomer's first guest would not begin one.
    OutcomesAfter(1s);
    auto [bert, bertsId] = newcomer();
    conf.User().MakeHost(bert);
    EXPECT_TRUE(isListedBefore(bertsId, "OnConfHostChanged " + bertsId));
    OutcomesAfter(1s);
    auto [carl, carlsId] = newcomer();
    carl.RaiseHand();
    EXPECT_TRUE(isListedBefore(carlsId, "OnConfHandupInfoChanged"));
}

/// An application in C gets the same lists as arrays.
TEST_P(Crowd, IsReportedTogetherInC) {
    // Static because the callback captures nothing. It outlives the test, so it is emptied before
    // use.
    static std::vector<std::pair<unsigned int, int>> lists;
    application.Ignore<QVOSDK::IQvoConfMgrResultCallback>();
    qvo_set_uinotify_callback([](unsigned int id, int result, unsigned int, const void*, unsigned int) {
        if (id == UIMSG_NOTIFY_AUDIENCELIST_UPDATE || id == UIMSG_NOTIFY_WAITINGLIST_UPDATE)
            lists.emplace_back(id, result);
    });
    for (const auto& [list, id] : {std::pair(List::Audience, UIMSG_NOTIFY_AUDIENCELIST_UPDATE),
                                   std::pair(List::WaitingRoom, UIMSG_NOTIFY_WAITINGLIST_UPDATE)}) {
        sim::Conference conf = Fill(list, kMany);
        // Drops the reports from filling the conference.
        lists.clear();
        for (int i = 0; i < 5; ++i) {
            Enter(conf, list);
            sim::Settle();
        }
        HeardAfter(1s);
        // The same rhythm as above: 61 at once, then 65 for the rest. The user is in neither of
        // these lists, so nothing is added.
        EXPECT_THAT(lists, testing::ElementsAre(std::pair(id, kMany + 1), std::pair(id, kMany + 5)));
        qvo_conf_leave_conf();
        Outcomes();
    }
    qvo_set_uinotify_callback(nullptr);
}

}  // namespace
