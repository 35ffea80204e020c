// The date and the run time, from the clock that a test may stop.

#include "oko_os_adapter/vesk.h"
#include "os_adapter/process_clock.h"

using namespace std::chrono;

uint64_t VESK_GetSystemTime() {
    return static_cast<uint64_t>(floor<milliseconds>(process_clock::SystemTime()).count());
}

uint64_t VESK_GetSysRunTimeEx() {
    return static_cast<uint64_t>(floor<milliseconds>(process_clock::RunTime()).count());
}

// floor rounds towards the past, so the microseconds stay between 0 and 999999 even before 1970:
// -0.25 s becomes -1 s and 750000 µs.
int VESK_GetTimeOfDay(VESK_TIMEVAL* now) {
    if (!now) return -1;
    const auto time = floor<microseconds>(process_clock::SystemTime());
    const auto whole = floor<seconds>(time);
    *now = {whole.count(), (time - whole).count()};
    return 0;
}

int VESK_LocalTime_S(const time_t* time, struct tm* local) {
    return time && local && localtime_r(time, local) ? 0 : -1;
}

// Minutes west of UTC, so UTC+1 gives -60. Daylight saving time is not included. tzset has to come
// first, because it sets timezone.
int VESK_GetTimezone() {
    tzset();
    return static_cast<int>(timezone / 60);
}
