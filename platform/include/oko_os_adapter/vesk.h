#pragma once

#include <cstddef>
#include <cstdint>
#include <ctime>
#include <string>
#include <string_view>
#include <vector>

// The operating system as the library sees it. Any thread may call these functions. There are none for what
// the C++ library does better: memory, threads, reading and writing files.

// ---- Time ------------------------------------------------------------------------------------------------

/// Milliseconds since 1970, UTC. Follows changes of the system's clock.
uint64_t VESK_GetSystemTime();
/// Milliseconds of a clock that only moves forward. Use it to measure durations.
uint64_t VESK_GetSysRunTimeEx();

struct VESK_TIMEVAL {
    int64_t sec;
    int64_t usec;
};
/// The date and time, UTC. Returns 0.
int VESK_GetTimeOfDay(VESK_TIMEVAL* now);
/// Converts to local calendar time. Returns 0, or -1 for a time that does not exist in the calendar.
int VESK_LocalTime_S(const time_t* time, struct tm* local);
/// How many minutes local standard time is behind UTC. East of Greenwich the value is negative.
int VESK_GetTimezone();

// ---- Relative timers -------------------------------------------------------------------------------------

using VESK_TIMER = uint64_t;  // 0 is no timer; a handle is never used twice
using VESK_TimerProc = void (*)(void* userData);

enum VESK_TIMER_MODE : uint32_t {
    VESK_TIMER_REPEAT = 0,     ///< fires every period until stopped
    VESK_TIMER_ONE_SHOT = 1,   ///< fires once after each start, and may be started again
    VESK_TIMER_SELF_FREE = 2,  ///< fires once and is then freed
};

/// Makes a timer, which does not run yet. All timer procedures are called on the same thread, with no lock
/// held. Returns 0 if the timer cannot be made.
VESK_TIMER VESK_CreateRelTimerM(VESK_TimerProc proc, uint32_t mode, const char* name);
VESK_TIMER VESK_CreateRelTimer(VESK_TimerProc proc, uint32_t mode);
/// Starts a timer. A running timer starts again from the beginning. Returns 0, or an error if there is no
/// such timer, or if a procedure restarts its own timer while another thread is stopping it.
int VESK_StartRelTimer(VESK_TIMER timer, uint32_t milliseconds, void* userData);
/// After either of these functions has returned, the procedure is not running and will not run. This does not
/// hold if the procedure itself makes the call. An unknown handle has no effect except the error code.
int VESK_StopRelTimer_Safe(VESK_TIMER timer);
int VESK_FreeRelTimer(VESK_TIMER timer);

// ---- Threads ---------------------------------------------------------------------------------------------

uint64_t VESK_GetTID();
/// Gives the calling thread a name: the first 15 bytes of the text. Returns 0.
int VESK_PthreadSetName(const char* name);
/// Do not use this in timer procedures: it would delay all other timers.
void VESK_SleepMs(uint32_t milliseconds);

// ---- Machine ---------------------------------------------------------------------------------------------

/// Rates the computer by its number of cores: 9 very weak, 10 weak, 11 medium, 12 strong.
int VESK_GetCpuPerformanceLevel(uint32_t cores, uint32_t processors, const char* processorName);

struct VESK_DESKTOP {
    int32_t width;
    int32_t height;
    int32_t dpiX;
    int32_t dpiY;
};
/// The size of the desktop in pixels. It is 1920 x 1080 at 96 dpi until VESK_SetDesktop changes it.
VESK_DESKTOP VESK_GetDesktop();
void VESK_SetDesktop(const VESK_DESKTOP& desktop);

// ---- Random numbers --------------------------------------------------------------------------------------

uint32_t VESK_Random();
/// Fills the buffer with new random letters and digits, and a terminating zero. Returns 0.
int VESK_Gen_Sequence(char* buffer, uint32_t size);

// ---- Files and folders -----------------------------------------------------------------------------------
// Paths are UTF-8. Functions that return a number return 0, or -1; VESK_GetLastErr then gives the reason.

/// The calling thread's last error, an errno value.
int VESK_GetLastErr();

/// Returns true for folders as well.
bool VESK_IsFileExist(const std::string& path);
bool VESK_IsDir(const std::string& path);
/// Makes one folder. The folder above it has to exist, and the folder itself must not.
int VESK_MkDir(const std::string& path, uint32_t mode);
/// Removes a file or an empty folder.
int VESK_Remove(const std::string& path);
/// An existing target is replaced.
int VESK_CopyFile(const std::string& source, const std::string& target);
/// Returns the sorted names of everything in a folder. Empty if the folder cannot be read.
std::vector<std::string> VESK_ScanDir(const std::string& path);

struct VESK_STAT {
    uint64_t size;
    int64_t modified;  ///< seconds since 1970
};
int VESK_Stat(const std::string& path, VESK_STAT* status);
/// The bytes that this user may still write to the volume of an existing path.
int VESK_GetDiskFreeSpace(const std::string& path, uint64_t* bytes);

// ---- Addresses and texts ---------------------------------------------------------------------------------

/// These functions expect addresses without brackets and without a port.
bool VESK_IsIpv4(const std::string& address);
bool VESK_IsIpv6(const std::string& address);
/// Returns true for a host name, and false for an address.
bool VESK_IsDomain(std::string_view name);

constexpr uint32_t VESK_NO_ADDRESS = 0xFFFFFFFF;
/// An IPv4 text as a number in network byte order; VESK_NO_ADDRESS for any other text.
uint32_t VESK_InetAddr(const std::string& address);
/// Returns the text of a binary address in network byte order. The family is AF_INET or AF_INET6; for any
/// other one the result is empty.
std::string VESK_Inet_Ntop(int family, const void* address);

/// Compares two texts, ignoring the case of ASCII letters. Returns 0 if they are equal, else the sign of
/// their order.
int VESK_StriCmp(std::string_view one, std::string_view other);
