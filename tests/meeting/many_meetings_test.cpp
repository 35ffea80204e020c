// A client runs for weeks, so a meeting must leave nothing behind.

#include <malloc.h>

#include <filesystem>

#include "meeting/answers.h"
#include "meeting/user.h"
#include "sim/telemetry.h"

namespace {

size_t Count(const char* folder) {
    return std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator());
}

struct InUse {
    InUse() {
        sim::World::Get().ClearCalls();
        sim::ClearTelemetry();
        memory = mallinfo2().uordblks;  // 0 under a sanitizer, which looks for leaks itself
    }
    size_t memory;
    size_t threads = Count("/proc/self/task");
    size_t files = Count("/proc/self/fd");
};

TEST(Meetings, LeaveNoMemoryThreadsOrFilesBehind) {
    constexpr int kMeetings = 100;
    constexpr size_t kBytes = 200;  // for each meeting, because the heap is never quite the same

    User user;
    const sim::Conference conf = sim::World::Get().AddConference();
    const auto meet = [&](int times) {
        for (int i = 0; i < times; ++i) user.ExpectToJoinAndLeave(conf);
    };
    meet(kMeetings);  // fills what is kept on purpose
    InUse before;
    // Freed memory that a thread keeps for later counts as in use. Its growth becomes smaller from round to
    // round; that of a leak does not.
    constexpr int kRounds = 4;
    for (int round = 0; round < kRounds; ++round) {
        meet(kMeetings);
        const InUse after;
        // The system may still list one or two threads that have just ended.
        EXPECT_LT(after.threads, before.threads + kMeetings / 10);
        EXPECT_LE(after.files, before.files);
        if (after.memory <= before.memory + kMeetings * kBytes) return;
        before = after;
    }
    FAIL() << "each meeting leaves memory behind";
}

/// After a meeting of any kind, the library gives the same answers as before it.
TEST(Meetings, DoNotChangeLaterAnswers) {
    User user;
    user.ExpectToJoinAndLeave(sim::World::Get().AddConference());
    const auto before = Answers();
    for (const sim::ConferenceInfo& info :
         {sim::ConferenceInfo{.interpretation = {"German"}}, {.isWebinar = true}, {.hasWaitingRoom = true}}) {
        sim::Conference conf = sim::World::Get().AddConference(info);
        const sim::Participant anna = conf.Join(sim::Person{.name = "Anna", .role = sim::Role::Host});
        conf.ComposePicture(anna);
        user.Join(conf);
        User::Wait();
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::isAllMuted, 1);
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::cloudLiveState, 1);
        conf.LockView(anna);
        User::Wait();
        qvo_conf_leave_conf();
        User::Wait();
        EXPECT_THAT(Answers(), testing::ElementsAreArray(before));
    }
}

}  // namespace
