/*
 * Tests how Forward carries a report from the logic thread to the object in a CallbackSlot.
 * Arguments are copied at the call, the delivery follows when the running handler has ended, and
 * the receiver is looked up at that time. Application notes what it hears in `seen`, and its
 * `then` lets a test act in the middle of a report. The tests share g_slot, so each puts its own
 * object there before it reports.
 */
#include "msgcenter/Forward.h"

#include <gmock/gmock.h>

#include <thread>
#include <vector>

namespace {

using testing::ElementsAre;

struct Record {
    char name[16];
    int value;
};
struct List {
    int count;
    const Record* records;
};

class Callback {
public:
    virtual void OnRecord(int, const char*, const Record*) = 0;
    virtual void OnList(const List*) = 0;
};

class Application final : public Callback {
public:
    void OnRecord(int result, const char* text, const Record* record) override {
        seen.push_back(std::to_string(result) + (text ? text : "null") + (record ? record->name : "null"));
        // Empties `then` before the call, so that it runs once and not again for the reports that
        // follow.
        if (then) std::exchange(then, nullptr)();
    }
    void OnList(const List* list) override { seen.push_back("list of " + std::to_string(list->count)); }

    std::vector<std::string> seen;
    std::function<void()> then;
};

CallbackSlot<Callback> g_slot;

void Report(int number) {
    // Null pointers are allowed and arrive as null, which shows as "nullnull" behind the number.
    Forward(g_slot, &Callback::OnRecord, number, nullptr, nullptr);
}

TEST(Forward, DeliversCopiesWhenTheHandlerHasReturned) {
    Application application;
    g_slot.Set(&application);
    RunOnLogic("handler", [&] {
        Record record{"one", 1};
        std::string text = "text";
        Forward(g_slot, &Callback::OnRecord, 7, text.c_str(), &record);
        Forward(g_slot, &Callback::OnRecord, 8, nullptr, nullptr);
        auto records = std::make_shared<std::vector<Record>>(3);
        Forward(g_slot, &Callback::OnList, std::make_shared<const List>(List{3, records->data()}));
        // Changes both sources while the reports are still waiting. The application must hear the
        // old values, "text" and "one".
        record = {"changed", 2};
        text = "gone";
        // Still inside the handler, so nothing may have been delivered yet.
        EXPECT_TRUE(application.seen.empty());
    });
    // Needs no further waiting, because RunOnLogic returns after the deliveries that its handler
    // caused.
    EXPECT_THAT(application.seen, ElementsAre("7textone", "8nullnull", "list of 3"));
}

TEST(Forward, ReportFromInsideAReportIsDeliveredAfterIt) {
    Application application;
    g_slot.Set(&application);
    application.then = [&] {
        // Runs while report 1 is being delivered. Report 2 is already waiting by then, so report 3
        // goes behind it, and "end of 1" is noted before both.
        RunOnLogic("call", [&] { Report(3); });
        application.seen.push_back("end of 1");
    };
    RunOnLogic("handler", [] {
        Report(1);
        Report(2);
    });
    EXPECT_THAT(application.seen, ElementsAre("1nullnull", "end of 1", "2nullnull", "3nullnull"));
}

TEST(Forward, ObjectSetInsideAReportGetsTheLaterReports) {
    Application first;
    Application second;
    g_slot.Set(&first);
    // Report 2 was forwarded while `first` was still set. That it reaches `second` shows that the
    // slot is read at delivery, not at the call of Forward.
    first.then = [&] { g_slot.Set(&second); };
    RunOnLogic("handler", [] {
        Report(1);
        Report(2);
    });
    EXPECT_THAT(first.seen, ElementsAre("1nullnull"));
    EXPECT_THAT(second.seen, ElementsAre("2nullnull"));
}

TEST(Forward, ObjectCanBeDeletedOnceItIsRemoved) {
    for (int i = 0; i < 200; ++i) {
        auto application = std::make_unique<Application>();
        g_slot.Set(application.get());
        // Posting does not wait, so the slot is emptied below while some of these reports may be
        // under way.
        for (int report = 0; report < 10; ++report) PostToLogic("handler", [report] { Report(report); });
        // Must not return while a report is running inside the object, because the object is
        // deleted right after it.
        g_slot.Set(nullptr);
        application.reset();
    }
    // Waits for the tasks left over from the last rounds, so that none of them runs into the next
    // test.
    RunOnLogic("flush", [] {});
}

TEST(Forward, NothingIsDeliveredAfterShutdown) {
    Application application;
    g_slot.Set(&application);
    RunOnLogic("uninit", [] {
        Report(1);
        // Stops the thread in the task that made the report, so the report is still waiting and
        // must be dropped.
        MsgMainThreadMgr::GetInstance().Stop();
    });
    g_slot.Set(nullptr);
    EXPECT_TRUE(application.seen.empty());
    EXPECT_EQ(g_slot.Get(), nullptr);
}

}  // namespace
