/*
 * Wraps calls into the application, so that an exception does not reach the logic thread and slow
 * calls are logged. CallApplication stores the report's identity in two atomics, then makes a
 * counter odd before the call and even after it. FindReportThatHangs polls that counter: the same
 * odd value in two polls means that one call has lasted from one to the other.
 */
#include "msgcenter/ReportCall.h"

#include <algorithm>
#include <atomic>
#include <span>
#include <utility>

#include "oko_os_adapter/vesk.h"
#include "util/Log.h"

namespace {

constexpr uint64_t kSlowReportMs = 1000;  // a slower one is logged, because it delays everything else

/// Odd while the application is in a report. The two variables below are written before this becomes odd.
std::atomic<uint64_t> g_calls{0};
std::atomic<const std::type_info*> g_interface{nullptr};
std::atomic<uintptr_t> g_number{0};

std::string NameOf(const std::type_info* interface, uintptr_t number) {
    if (!interface) return "notification " + std::to_string(number);
    const std::span reports(kNamedReports, kNamedReportCount);
    const auto found = std::ranges::find_if(reports, [=](const NamedReport& row) {
        // Compares the type_info objects and not their addresses, because one type may have
        // several.
        return *row.report.interface == *interface && row.report.number == number;
    });
    return found != reports.end() ? found->name : interface->name();
}

void LogThrown(ReportId report, const char* what) {
    LOG(Error) << "the application has thrown an exception out of " << NameOf(report.interface, report.number)
               << ": " << what;
}

}  // namespace

void CallApplication(ReportId report, void (*call)(void* context), void* context) {
    g_interface.store(report.interface, std::memory_order_relaxed);
    g_number.store(report.number, std::memory_order_relaxed);
    const uint64_t calls = g_calls.load(std::memory_order_relaxed);
    // The release order lets a thread that reads this odd value also see the two stores above.
    g_calls.store(calls + 1, std::memory_order_release);
    const uint64_t begin = VESK_GetSysRunTimeEx();
    try {
        call(context);
    } catch (const std::exception& error) {
        LogThrown(report, error.what());
    } catch (...) {
        LogThrown(report, "of a type of its own");
    }
    g_calls.store(calls + 2, std::memory_order_release);
    if (const uint64_t used = VESK_GetSysRunTimeEx() - begin; used > kSlowReportMs) {
        LOG(Warn) << "the application has needed " << used << " ms for "
                  << NameOf(report.interface, report.number);
    }
}

std::string FindReportThatHangs() {
    static uint64_t lastSeen = 0, lastReturned = 0;
    const uint64_t calls = g_calls.load(std::memory_order_acquire);
    const bool isRunning = calls % 2 == 1;
    const bool isSame = calls == std::exchange(lastSeen, calls);
    // If successive polls read 4, 5, 5 and 5, the third names the report and the fourth returns
    // nothing.
    if (!isRunning || !isSame || calls == lastReturned) return {};
    lastReturned = calls;
    return NameOf(g_interface.load(std::memory_order_relaxed), g_number.load(std::memory_order_relaxed));
}
