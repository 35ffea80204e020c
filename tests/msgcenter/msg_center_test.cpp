/*
 * Tests the way of a message from the modules that raise it to the observer that handles it.
 * MsgCenter takes events of conference control, of the data conference and of the program itself,
 * copies or owns their data, and delivers them on the logic thread. There a MsgTable leads an id
 * to a method of its observer. Besides the delivery, the tests cover the release of memory, the
 * closing of observers and callbacks during messages, and LogicTimer, whose expiries also wait
 * their turn on that thread.
 */
#include "msgcenter/MsgCenter.h"

#include <gmock/gmock.h>

#include <atomic>
#include <future>
#include <thread>

#include "msgcenter/BlockedTime.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "msgcenter/MsgTable.h"
#include "oko_conf_sdk/events.h"
#include "oko_confctrl/confctrl.h"
#include "oko_confctrl/event_payloads.h"
#include "qvo/login_events.h"
#include "qvo/private.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/confctrl.h"
#include "sim/log_capture.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A list as events carry it: the items lie in a separate block of memory, which has to be released
// apart from the record.
struct Record {
    uint32_t count;
    uint32_t* items;
};

class Observer {
public:
    void OnMsg(const OkoMsgData& msg) { seen.push_back(msg.msgId); }
    void OnRecord(const OkoMsgData& msg) {
        seen.push_back(msg.msgId);
        // Adds the last item behind the id, which proves that the inner memory can still be read
        // at delivery. The record must have at least one item, since a count of 0 would wrap
        // around in the index.
        if (const Record* record = Payload<Record>(msg)) seen.push_back(record->items[record->count - 1]);
    }
    void OnText(const OkoMsgData& msg) { text = PayloadText(msg); }

    std::vector<uint32_t> seen;
    // Differs from an empty text, so a message with an empty text can be told from no message.
    std::string text = "none";
};

void Flush() {
    // Messages are handled on the logic thread, so a test has to wait here before it looks at the
    // results.
    MsgMainThreadMgr::GetInstance().WaitUntilIdle();
}

/// Events that conference control raises on its own thread.
class Events : public testing::Test {
protected:
    Events() {
        oko_confctrl_init();
        // From here on the events of conference control go to the message centre. The library has
        // to be started first.
        oko_confctrl_register_process_notifiy(&MsgCenter::OnOkoConfctrlNotify);
        // Lets sim::Settle wait for the logic thread as well, and not just for the thread that
        // raises the events.
        sim::AddSettler(Flush);
    }
    ~Events() override { oko_confctrl_uninit(); }

    static void Raise(uint32_t event) {
        // The block comes from the simulation, which counts it until it is released. Its last item
        // is the 42 that OnRecord reads.
        Record record{3, sim::NewInner<uint32_t>(3)};
        record.items[2] = 42;
        sim::RaiseConfctrlEvent(event, 1, 2, record);
    }

    Observer m_observer;
};

constexpr MsgRow<Observer> kRecordRow[] = {{CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, &Observer::OnRecord}};

TEST_F(Events, ReachTheirObserverAndAreReleasedOnce) {
    MsgTable<Observer> messages(m_observer, kRecordRow);
    Raise(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND);
    Raise(4711);                               // an id that the message centre does not know
    Raise(CONFCTRL_E_EVT_CONF_CONNECTED_IND);  // has no observer
    sim::Settle();
    // Just the first event has an observer. It adds its id and then the 42, the last of the three
    // items.
    EXPECT_THAT(m_observer.seen, ElementsAre(CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND, 42));
    // Three blocks were allocated, and those of the unknown id and of the event without observer
    // have to be released too.
    EXPECT_EQ(sim::InnerMemoryInUse(), 0u);
}

TEST_F(Events, AreAllAcceptedAndReleased) {
    uint32_t delivered = 0;
    sim::LogCapture log;
    const auto raise = [](uint32_t event) {
        // A count of 0 with a pointer that is not null. The memory has to be released even though
        // the list has no items.
        const uint64_t emptyList[] = {0, reinterpret_cast<uintptr_t>(sim::NewInnerBytes(1))};
        sim::RaiseConfctrlEvent(event, 1, 2, emptyList, sizeof emptyList);
    };
// Counts while raising, so the expected number follows the list of events by itself.
#define RAISE(id, name) \
    ++delivered;        \
    raise(id);
    OKO_CONFCTRL_EVENTS(RAISE)
#undef RAISE
    sim::Settle();
    // No observer is registered, so each event must leave this line once. An event turned away
    // earlier would be missing from the count.
    EXPECT_EQ(log.Count("msg id observer is null id is: "), delivered);
    EXPECT_EQ(sim::InnerMemoryInUse(), 0u);
}

/// The servers may send texts without a terminating zero, also in a list of lists. The message centre ends
/// them, so that no reader goes on behind a field.
TEST_F(Events, HaveTerminatedTextsAlsoInNestedLists) {
    using Groups = tagCONFCTRL_S_INTERPRETER_GROUP_LIST;
    struct Reader {
        void OnGroups(const OkoMsgData& msg) {
            const Groups& list = *Payload<Groups>(msg);
            for (uint32_t i = 0; i < list.count; ++i) {
                for (uint32_t k = 0; k < list.groups[i].count; ++k) {
                    const auto& account = list.groups[i].interpreters[k].thirdAccount;
                    lengths.push_back(strnlen(account, sizeof account));
                }
            }
        }
        std::vector<size_t> lengths;
    } reader;
    static constexpr MsgRow<Reader> kRows[] = {{CONFCTRL_E_EVT_INTERPRETER_GROUP_NOTIFY, &Reader::OnGroups}};
    MsgTable<Reader> messages(reader, kRows);
    Groups list{2, sim::NewInner<tagCONFCTRL_S_INTERPRETER_GROUP>(2)};
    // Only the second group gets interpreters, so the texts are reached just by going on past the
    // first group.
    list.groups[1] = {1, 2, sim::NewInner<tagCONFCTRL_S_INTERPRETER_INFO>(2)};
    // Overwrites both interpreters completely, so that no zero is left in any of their texts.
    memset(static_cast<void*>(list.groups[1].interpreters), 'A', 2 * sizeof(tagCONFCTRL_S_INTERPRETER_INFO));
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_INTERPRETER_GROUP_NOTIFY, 0, 0, list);
    sim::Settle();
    // Without a zero, strnlen would give the size of the whole field. Here each of the two
    // accounts keeps 127 characters before the zero that was put in.
    EXPECT_THAT(reader.lengths, ElementsAre(127, 127));
}

/// The length may leave out the terminating zero, or be that of the whole field, with old characters behind
/// the zero.
TEST_F(Events, HaveTheirTextWithOrWithoutTerminator) {
    constexpr MsgRow<Observer> kTextRow[] = {{CONFCTRL_E_EVT_MUTE_ALL, &Observer::OnText}};
    MsgTable<Observer> messages(m_observer, kTextRow);
    // The length of 4 covers the letters and not the zero behind them.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_MUTE_ALL, 0, 0, "anna", 4);
    sim::Settle();
    EXPECT_EQ(m_observer.text, "anna");
    // The 8 characters are "bert", a zero and "old". The text must end at that zero and not at the
    // given length.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_MUTE_ALL, 0, 0, "bert\0old", 8);
    sim::Settle();
    EXPECT_EQ(m_observer.text, "bert");
}

/// The lower library has ended by then, and must not be called any more.
TEST_F(Events, DroppedAtShutdownAreNotReleased) {
    constexpr uint32_t kEvent = CONFCTRL_E_EVT_ATTENDEE_LIST_UPDATE_IND;
    // This first event takes the usual way and is released, so the block counted at the end can
    // only be the one of the second event.
    Raise(kEvent);
    sim::Settle();
    Record record{3, sim::NewInner<uint32_t>(3)};
    RunOnLogic("uninit", [&] {
        // Called in the task that stops the thread, so the message is surely still waiting when
        // the stop comes.
        MsgCenter::OnOkoConfctrlNotify(kEvent, 1, 2, &record, sizeof record);
        MsgMainThreadMgr::GetInstance().Stop();
    });
    MsgMainThreadMgr::GetInstance().WaitForEnd();
    // One block is left in use, which shows that the dropped message did not call the library to
    // release it.
    EXPECT_EQ(sim::InnerMemoryInUse(), 1u);
}

TEST(MsgCenter, DistinguishesEqualIdsOfDifferentModules) {
    Observer control;
    Observer data;
    constexpr MsgRow<Observer> kSameNumber[] = {{1109, &Observer::OnMsg}};
    MsgTable<Observer> controlMessages(control, kSameNumber);
    // The same id is registered twice. It is the module, given here for the second table, that
    // keeps the two apart.
    MsgTable<Observer> dataMessages(data, kSameNumber, CK_MSG_MODULE_DATA);
    MsgCenter::OnDataConfNotify(1109, 0, 0, 0, nullptr);
    Flush();
    EXPECT_THAT(control.seen, IsEmpty());
    EXPECT_THAT(data.seen, ElementsAre(1109));
}

TEST(MsgCenter, CopiesTextsAndRecordsOfTheDataConference) {
    Observer observer;
    constexpr MsgRow<Observer> kRows[] = {{COMPT_TRACK_LOG_MSG, &Observer::OnText},
                                          {COMPT_MSG_AS_ON_SHARING_SESSION, &Observer::OnMsg}};
    MsgTable<Observer> messages(observer, kRows, CK_MSG_MODULE_DATA);
    char text[] = "shared";
    MsgCenter::OnDataConfNotify(COMPT_TRACK_LOG_MSG, 0, 0, 0, text);
    // Changes the caller's buffer right after the call. The observer must still get "shared", so
    // the text has to be copied before OnDataConfNotify returns.
    text[0] = '\0';
    Flush();
    EXPECT_EQ(observer.text, "shared");
    // The buffer is empty now. The message must still arrive and replace the earlier text.
    MsgCenter::OnDataConfNotify(COMPT_TRACK_LOG_MSG, 0, 0, 0, text);
    Flush();
    EXPECT_EQ(observer.text, "");
}

TEST(MsgCenter, InternalMessagesCanCarryAnyObject) {
    struct Result {
        std::string body;
    };
    struct Reader {
        void OnResult(const OkoMsgData& msg) {
            if (auto* result = Payload<Result>(msg)) body = result->body;
            // Asking for another type than the one stored must give null. The flag starts as true,
            // so false also proves that the method ran.
            isRecord = Payload<Record>(msg) != nullptr;
        }
        std::string body;
        bool isRecord = true;
    } reader;
    static constexpr MsgRow<Reader> kRows[] = {{HTTP_E_EVT_CALLBACK, &Reader::OnResult}};
    MsgTable<Reader> messages(reader, kRows);
    // A string of this length keeps its characters outside the object, so copying the plain bytes
    // of Result would not do. The message has to own the object itself.
    MsgCenter::Post(HTTP_E_EVT_CALLBACK, 0, 0, MsgPayload::Own(Result{std::string(10000, 'x')}));
    Flush();
    EXPECT_EQ(reader.body.size(), 10000u);
    EXPECT_FALSE(reader.isRecord);
}

TEST(MsgCenter, FirstObserverKeepsAnIdUntilItCloses) {
    constexpr MsgRow<Observer> kRows[] = {{PING_E_EVT_TIMER, &Observer::OnMsg}};
    Observer first;
    Observer second;
    auto firstMessages = std::make_unique<MsgTable<Observer>>(first, kRows);
    // The id is taken by the first table, so this one gets nothing for now.
    MsgTable<Observer> secondMessages(second, kRows);
    MsgCenter::Post(PING_E_EVT_TIMER);
    Flush();
    firstMessages.reset();
    // The first table is closed, but the second does not move up by itself. This message reaches
    // nobody.
    MsgCenter::Post(PING_E_EVT_TIMER);
    Flush();
    EXPECT_THAT(first.seen, ElementsAre(PING_E_EVT_TIMER));
    EXPECT_THAT(second.seen, IsEmpty());
    // The id is free now, so registering again succeeds and the next message arrives.
    secondMessages.Register(PING_E_EVT_TIMER);
    MsgCenter::Post(PING_E_EVT_TIMER);
    Flush();
    EXPECT_THAT(second.seen, ElementsAre(PING_E_EVT_TIMER));
}

TEST(MsgCenter, ObserverCanCloseOnAnotherThreadDuringMessages) {
    constexpr MsgRow<Observer> kRows[] = {{PING_E_EVT_TIMER, &Observer::OnMsg}};
    std::atomic<bool> isOver{false};
    std::thread sender([&] {
        while (!isOver) {
            MsgCenter::Post(PING_E_EVT_TIMER);
            Flush();
        }
    });
    for (int i = 0; i < 500; ++i) {
        // A new observer in each round, deleted at its end. A delivery that went on after Close
        // would use memory that is gone.
        auto observer = std::make_unique<Observer>();
        MsgTable<Observer> messages(*observer, kRows);
        // Runs on the test's thread while the logic thread may be inside OnMsg, and has to wait
        // for it.
        messages.Close();
    }
    isOver = true;
    sender.join();
}

/// This also holds if a message is delivered inside the delivery of another one.
TEST(MsgCenter, CloseWaitsUntilTheDeliveryHasEnded) {
    struct Inner {
        void OnMsg(const OkoMsgData&) {
            hasBegun.set_value();
            while (!isClosing) std::this_thread::yield();
            // Gives Close time to return too early. If it did not wait, `hasEnded` would most
            // likely still be false at the check.
            for (int i = 0; i < 1000; ++i) std::this_thread::yield();
        }
        std::promise<void> hasBegun;
        std::atomic<bool> isClosing{false};
    } inner;
    struct Outer {
        void OnMsg(const OkoMsgData&) {
            // Delivers a second message directly, inside the delivery of the first. The end of the
            // inner one must not be taken for the end of the outer one.
            MsgCenter::GetInstance().GetMsgDispatcher().NotifyObs({.msgId = PING_E_EVT_CALLBACK, .data = {}});
            hasEnded = true;
        }
        std::atomic<bool> hasEnded{false};
    } outer;
    static constexpr MsgRow<Inner> kInnerRow[] = {{PING_E_EVT_CALLBACK, &Inner::OnMsg}};
    static constexpr MsgRow<Outer> kOuterRow[] = {{PING_E_EVT_TIMER, &Outer::OnMsg}};
    MsgTable<Inner> innerMessages(inner, kInnerRow);
    MsgTable<Outer> outerMessages(outer, kOuterRow);
    MsgCenter::Post(PING_E_EVT_TIMER);
    // Close is called after the inner delivery has begun, so there is surely something to wait
    // for.
    inner.hasBegun.get_future().wait();
    // Has to be set before Close. The inner method waits for it, and Close waits for that method,
    // so the other order would block both.
    inner.isClosing = true;
    outerMessages.Close();
    EXPECT_TRUE(outer.hasEnded);
}

TEST(MsgCenter, LogicEventsArriveAfterTheTaskWithCopiedData) {
    // Static, because the callback below captures nothing and can reach just such variables.
    static std::vector<std::string> seen;
    MsgCenter& center = MsgCenter::GetInstance();
    sim::LogCapture log;
    // No callback is set yet, so the event must be dropped without a line in the log.
    center.NotifyLogicEvent(15, 0, 0, "name", 4);
    EXPECT_FALSE(log.Contains("[login]"));
    center.SetSipCallback([](uint32_t id, int, int, void* data, int length) {
        seen.push_back(std::to_string(id) + std::string(static_cast<char*>(data), length));
    });
    RunOnLogic("handler", [&] {
        char name[] = "name";
        center.NotifyLogicEvent(15, 0, 0, name, 4);
        // The event is still waiting. The expected "15name" shows that the name was copied at the
        // call.
        name[0] = 'X';
        EXPECT_TRUE(seen.empty());
    });
    EXPECT_THAT(seen, ElementsAre("15name"));
}

TEST(MsgCenter, RemovingTheLoginCallbackWaitsForItsEnd) {
    static std::promise<void> hasBegun;
    static std::atomic<bool> hasEnded{false};
    SdkPrivateCallConfManager::InitAndSetSipCallback([](unsigned, int, int, void*, int) {
        hasBegun.set_value();
        // Keeps the callback running for a while, so that a removal that does not wait would be
        // noticed.
        for (int i = 0; i < 1000; ++i) std::this_thread::yield();
        hasEnded = true;
    });
    PostToLogic("event", [] { MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_LOGIN_AGAIN); });
    hasBegun.get_future().wait();
    // Must not return before the running callback has ended, so that the caller can then give up
    // what the callback uses.
    SdkPrivateCallConfManager::InitAndSetSipCallback(nullptr);
    EXPECT_TRUE(hasEnded);
}

TEST(LogicTimer, RestartDropsAnEarlierExpiry) {
    sim::Clock::TakeOver();
    int expired = 0;
    LogicTimer timer("test", [&] { ++expired; });
    const auto onLogic = [](auto body) { RunOnLogic("test", body); };

    onLogic([&] { timer.Start(100); });
    // One millisecond short of the time, so nothing may expire. The next millisecond completes the
    // 100.
    sim::Clock::Advance(std::chrono::milliseconds(99));
    Flush();
    EXPECT_EQ(expired, 0);
    sim::Clock::Advance(std::chrono::milliseconds(1));
    Flush();
    EXPECT_EQ(expired, 1);

    onLogic([&] {
        timer.Start(100);
        sim::Clock::Advance(
            std::chrono::milliseconds(100));  // the message of the expired timer waits behind this task
        // The first expiry is already waiting as a message. This restart makes it out of date, so
        // `expired` stays 1 although that message still arrives.
        timer.Start(100);
    });
    Flush();
    EXPECT_EQ(expired, 1);

    onLogic([&] { timer.StartRepeating(10); });
    sim::Clock::Advance(std::chrono::milliseconds(30));
    Flush();
    onLogic([&] { timer.Stop(); });
    sim::Clock::Advance(std::chrono::milliseconds(1000));
    Flush();
    // The repeating timer adds three expiries in 30 milliseconds to the 1 from before. The second
    // after Stop adds none.
    EXPECT_EQ(expired, 4);
}

/// The logic thread is blocked while the application shows a dialog inside a report.
TEST(LogicTimer, BlockedTimeDoesNotCount) {
    using std::chrono::seconds;
    sim::Clock::TakeOver();
    int answers = 0;
    int ticks = 0;
    std::vector<int> answersAtTheLimit;
    LogicTimer limit("limit", [&] { answersAtTheLimit.push_back(answers); });
    LogicTimer tick("tick", [&] { ++ticks; });
    // Posted as a task itself, `ask` posts another one, so an answer takes two turns of the queue
    // to arrive.
    const auto ask = [&] { PostToLogic("answer", [&] { ++answers; }); };
    RunOnLogic("test", [&] {
        limit.Start(30000);
        tick.StartRepeating(10000);
    });
    RunOnLogic("test", [&] {
        PostToLogic("first answer", ask);
        // The clock passes the limit of 30 seconds while the thread is held up, and the next line
        // declares those 45 seconds as blocked.
        sim::Clock::Advance(seconds(45));
        AddBlockedTime(45000);
    });
    Flush();
    // A period of 10 seconds fits four times into 45, but the expiries missed meanwhile are told
    // as one.
    EXPECT_EQ(ticks, 1);
    sim::Clock::Advance(seconds(29));
    Flush();
    // Since the blocked time just 29 seconds have passed, one less than the limit. The ticks went
    // on meanwhile and came to 1 + 3.
    EXPECT_THAT(answersAtTheLimit, IsEmpty());
    EXPECT_EQ(ticks, 4);
    sim::Clock::Advance(seconds(1));
    Flush();
    // The limit expired once, after 30 seconds that were not blocked, and the answer that had
    // waited was handled before it.
    EXPECT_THAT(answersAtTheLimit, ElementsAre(1));

    RunOnLogic("test", [&] {
        sim::Clock::Advance(seconds(45));
        // This blocked time lies before the start of the timer, so it must not lengthen it: 30
        // seconds are enough below.
        AddBlockedTime(45000);
        limit.Start(30000);
    });
    sim::Clock::Advance(seconds(30));
    Flush();
    EXPECT_THAT(answersAtTheLimit, ElementsAre(1, 1));
}

}  // namespace
