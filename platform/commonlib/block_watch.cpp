// Tasks that have to end in time. If a task does not, the log says so.

#include "oko_commonlib/block_watch.h"

#include <algorithm>
#include <limits>
#include <map>
#include <mutex>
#include <string>
#include <utility>

#include "commonlib/log.h"
#include "oko_os_adapter/vesk.h"
#include "sim/activity.h"

namespace {

using Key = std::pair<uint32_t, std::string>;

struct Entry {
    VESK_TIMER timer;
    uint64_t start;
    bool isLate = false;
};

struct Watch {
    std::mutex mutex;
    std::map<Key, Entry> entries;
};

Watch& TheWatch() {
    static auto* const watch = new Watch;  // the watched threads may live until the process ends
    return *watch;
}

void ReportBlocked(const Key& key) {
    PLATFORM_LOG(Error) << "task blocked, kind: " << key.first << ", name: " << key.second;
}

/// Called on the timer thread. It must not wait for a slow disk, because it serves all other timers as well.
void OnTimeOver(void* timer) {
    static auto* const reporter = new sim::EventThread("block_watch");
    std::lock_guard lock(TheWatch().mutex);
    for (auto& [key, entry] : TheWatch().entries) {
        if (entry.timer != reinterpret_cast<uintptr_t>(timer)) continue;
        entry.isLate = true;
        reporter->Post([key = key] { ReportBlocked(key); });
    }
}

}  // namespace

void AddBlockTask(uint32_t kind, const char* name, uint64_t milliseconds) {
    const VESK_TIMER timer = VESK_CreateRelTimerM(&OnTimeOver, VESK_TIMER_SELF_FREE, "block_watch");
    bool isNew = false;
    {
        std::lock_guard lock(TheWatch().mutex);
        isNew = TheWatch().entries.try_emplace({kind, name}, Entry{timer, VESK_GetSysRunTimeEx()}).second;
    }
    if (!isNew) {
        VESK_FreeRelTimer(timer);
        return;
    }
    constexpr uint64_t kMaxTimerDelay = std::numeric_limits<uint32_t>::max();
    VESK_StartRelTimer(timer, static_cast<uint32_t>(std::min(milliseconds, kMaxTimerDelay)),
                       reinterpret_cast<void*>(static_cast<uintptr_t>(timer)));
}

bool IsAnyTaskBlocked() {
    std::lock_guard lock(TheWatch().mutex);
    return std::ranges::any_of(TheWatch().entries, [](const auto& entry) { return entry.second.isLate; });
}

void DeleteBlockTask(uint32_t kind, const char* name) {
    std::unique_lock lock(TheWatch().mutex);
    const auto removed = TheWatch().entries.extract({kind, name});
    lock.unlock();
    if (!removed) return;

    const Entry& entry = removed.mapped();
    VESK_FreeRelTimer(entry.timer);
    if (!entry.isLate) return;
    PLATFORM_LOG(Warn) << "blocked task went on, kind: " << kind << ", name: " << name
                       << ", took(ms): " << VESK_GetSysRunTimeEx() - entry.start;
}
