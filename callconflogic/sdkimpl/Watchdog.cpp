// Checks from another thread whether the logic thread is blocked or late. Each tick of a timer registers an
// entry and posts a task that removes it. If the entry stays too long, the common library reports that the
// logic thread is blocked or late.

#include "sdkimpl/Watchdog.h"

#include <algorithm>
#include <atomic>
#include <mutex>

#include "msgcenter/MsgMainThreadMgr.h"
#include "msgcenter/ReportCall.h"
#include "oko_commonlib/block_watch.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/capi/init.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Log.h"

namespace {

constexpr uint32_t BLOCK_CLOSE_DETECT_TIME = 100000000;
constexpr uint32_t kMinBlockPeriodMs = 10000;
constexpr uint32_t kMinDelayPeriodMs = 5000;
constexpr uint64_t kMinBlockTimeMs = 5000;
constexpr uint64_t kDelayTimeMs = 800;
constexpr uint32_t kLogInterval = 16;

constexpr uint32_t kBlockEntryKind = 1;
constexpr char kBlockEntry[] = "qvo_conf_main_detect";
constexpr uint32_t kDelayEntryKind = 5;
constexpr char kDelayEntry[] = "qvo_conf_main_detect_delay";

std::mutex g_timersMutex;  // never taken by a tick: freeing a timer waits for its tick
VESK_TIMER g_blockTimer = 0;
VESK_TIMER g_delayTimer = 0;
std::atomic<uint64_t> g_blockTs{10000};

/// True on the 1st, 17th, 33rd ... call.
bool IsTimeToLog(std::atomic<uint32_t>& counter) {
    return counter.fetch_add(1) % kLogInterval == 0;
}

void Free(VESK_TIMER& timer) {
    if (timer) VESK_FreeRelTimer(std::exchange(timer, 0));
}

void qvo_conf_block_detect(void*) {
    if (MsgMainThreadMgr::IsStopped()) return;  // the entry would not be removed
    static std::atomic<uint32_t> ticks{0};
    if (IsTimeToLog(ticks)) LOG(Info) << "in g_blockTs: " << g_blockTs.load();
    if (const std::string report = FindReportThatHangs(); !report.empty()) {
        LOG(Error) << "the application does not return from " << report
                   << ": it may wait there for a thread that calls the library";
    }
    AddBlockTask(kBlockEntryKind, kBlockEntry, g_blockTs);
    PostToLogic("qvo_conf_block_detect", &ConfSDKInterfaceImpl::QvoConfBlockDetect);
}

void qvo_conf_delay_detect(void*) {
    if (MsgMainThreadMgr::IsStopped()) return;  // the entry would not be removed
    static std::atomic<uint32_t> ticks{0};
    if (IsTimeToLog(ticks)) LOG(Info) << "in";
    AddBlockTask(kDelayEntryKind, kDelayEntry, kDelayTimeMs);
    PostToLogic("qvo_conf_delay_detect", &ConfSDKInterfaceImpl::QvoConfDelayDetect);
}

}  // namespace

void qvo_start_block_timer(unsigned int timerTime) {
    std::lock_guard lock(g_timersMutex);
    if (MsgMainThreadMgr::IsStopped()) return;
    Free(g_blockTimer);
    LOG(Info) << "timerTime: " << timerTime;
    if (timerTime >= BLOCK_CLOSE_DETECT_TIME) {
        LOG(Info) << "close block detect timerTime: " << timerTime
                  << ", BLOCK_CLOSE_DETECT_TIME: " << BLOCK_CLOSE_DETECT_TIME;
        return;
    }
    g_blockTimer = VESK_CreateRelTimerM(&qvo_conf_block_detect, VESK_TIMER_REPEAT, "qvo_start_block_timer");
    if (!g_blockTimer) {
        LOG(Error) << "g_qvoConfBlockTimer create error!";
        return;
    }
    VESK_StartRelTimer(g_blockTimer, std::max(timerTime, kMinBlockPeriodMs), nullptr);
}

void qvo_start_delay_timer(unsigned int timerTime) {
    std::lock_guard lock(g_timersMutex);
    if (MsgMainThreadMgr::IsStopped()) return;
    Free(g_delayTimer);
    LOG(Info) << "timerTime: " << timerTime;
    g_delayTimer = VESK_CreateRelTimerM(&qvo_conf_delay_detect, VESK_TIMER_REPEAT, "qvo_start_delay_timer");
    if (!g_delayTimer) {
        LOG(Error) << "g_qvoConfDelayTimer create error!";
        return;
    }
    VESK_StartRelTimer(g_delayTimer, std::max(timerTime, kMinDelayPeriodMs), nullptr);
}

void qvo_conf_update_block_time(unsigned long long ts) {
    LOG(Info) << "block time. ts: " << ts;
    if (ts != 0) g_blockTs = std::max<uint64_t>(ts, kMinBlockTimeMs);
}

void qvo_conf_update_delay_time(unsigned long long ts) {
    LOG(Info) << "delay time. ts: " << ts;
    std::lock_guard lock(g_timersMutex);
    if (ts <= kDelayTimeMs || !g_delayTimer) return;
    LOG(Info) << "stop delay time.";
    Free(g_delayTimer);
}

void ConfSDKInterfaceImpl::QvoConfBlockDetect() {
    static std::atomic<uint32_t> calls{0};
    if (IsTimeToLog(calls)) LOG(Info) << "in";
    DeleteBlockTask(kBlockEntryKind, kBlockEntry);
}

void ConfSDKInterfaceImpl::QvoConfDelayDetect() {
    static std::atomic<uint32_t> calls{0};
    if (IsTimeToLog(calls)) LOG(Info) << "in";
    DeleteBlockTask(kDelayEntryKind, kDelayEntry);
}

void StopWatchdog() {
    std::lock_guard lock(g_timersMutex);
    Free(g_blockTimer);
    Free(g_delayTimer);
}
