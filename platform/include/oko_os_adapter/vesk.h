#pragma once

#include <cstddef>
#include <cstdint>
#include <ctime>

// The operating system as the library sees it. Every function may be called from any thread.

// ---- Time ------------------------------------------------------------------------------------------------

/// Milliseconds since 1970, UTC. Follows changes of the system's clock.
uint64_t VESK_GetSystemTime();
/// Milliseconds of a clock that only moves forward. For durations.
uint64_t VESK_GetSysRunTimeEx();

struct VESK_TIMEVAL {
    int64_t sec;
    int64_t usec;
};
/// The date and time, UTC. Returns 0.
int VESK_GetTimeOfDay(VESK_TIMEVAL* now);
/// Local calendar time. Returns 0, or -1 for a time that the calendar lacks.
int VESK_LocalTime_S(const time_t* time, struct tm* local);
/// Minutes that local standard time is behind UTC: east of Greenwich is negative.
int VESK_GetTimezone();

// ---- Relative timers -------------------------------------------------------------------------------------

using VESK_TIMER = uint64_t;  // 0 is no timer; a handle is never used twice
using VESK_TimerProc = void (*)(void* userData);

enum VESK_TIMER_MODE : uint32_t {
    VESK_TIMER_REPEAT = 0,     ///< fires every period until stopped
    VESK_TIMER_ONE_SHOT = 1,   ///< fires once a start, and may be started again
    VESK_TIMER_SELF_FREE = 2,  ///< fires once and is freed then
};

/// Makes a timer that does not run yet. Its procedure is called on the one timer thread, with no lock held.
/// Returns 0 when it cannot be made.
VESK_TIMER VESK_CreateRelTimerM(VESK_TimerProc proc, uint32_t mode, const char* name);
VESK_TIMER VESK_CreateRelTimer(VESK_TimerProc proc, uint32_t mode);
/// Starts a timer, or starts it anew when it runs. Returns 0, or an error when there is no such timer.
int VESK_StartRelTimer(VESK_TIMER timer, uint32_t milliseconds, void* userData);
/// After both of these the procedure is not running and will not run, unless they are called from the
/// procedure itself. An unknown handle is an error and no more.
int VESK_StopRelTimer_Safe(VESK_TIMER timer);
int VESK_FreeRelTimer(VESK_TIMER timer);

// ---- Threads ---------------------------------------------------------------------------------------------

uint64_t VESK_GetTID();
int VESK_PthreadSetName(const char* name);
void VESK_SleepMs(uint32_t milliseconds);

// ---- Machine ---------------------------------------------------------------------------------------------

/// From 0 (weak) to 10 (strong).
int VESK_GetCpuPerformanceLevel(uint32_t cores, uint32_t processors, const char* processorName);

struct VESK_DESKTOP {
    int32_t width;
    int32_t height;
    int32_t dpiX;
    int32_t dpiY;
};
/// The desktop's size in pixels: 1920 x 1080 at 96 dpi until VESK_SetDesktop says otherwise.
VESK_DESKTOP VESK_GetDesktop();
void VESK_SetDesktop(const VESK_DESKTOP& desktop);

// ---- Random numbers --------------------------------------------------------------------------------------

uint32_t VESK_Random();
/// Writes a fresh text of letters and digits that fills the buffer but for its end. Returns 0.
int VESK_Gen_Sequence(char* buffer, uint32_t size);
