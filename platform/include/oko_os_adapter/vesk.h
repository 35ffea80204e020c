#pragma once

#include <cstddef>
#include <cstdint>
#include <ctime>
#include <string>
#include <string_view>
#include <vector>

// The operating system as the library sees it. Every function may be called from any thread. What the C++
// library has in a better form (memory, threads, reading and writing files) is not repeated here.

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
/// Starts a timer, or starts it anew when it runs. Returns 0, or an error when there is no such timer, or
/// when a procedure restarts its own timer while another thread is stopping it.
int VESK_StartRelTimer(VESK_TIMER timer, uint32_t milliseconds, void* userData);
/// After both of these the procedure is not running and will not run, unless they are called from the
/// procedure itself. An unknown handle is an error and no more.
int VESK_StopRelTimer_Safe(VESK_TIMER timer);
int VESK_FreeRelTimer(VESK_TIMER timer);

// ---- Threads ---------------------------------------------------------------------------------------------

uint64_t VESK_GetTID();
/// Names the calling thread, with the first 15 bytes of the text. Returns 0.
int VESK_PthreadSetName(const char* name);
/// Not for timer procedures: they hold up all other timers.
void VESK_SleepMs(uint32_t milliseconds);

// ---- Machine ---------------------------------------------------------------------------------------------

/// 9 for the weakest machines, 10 for low ones, 11 for the middle and 12 for strong ones, judged by the
/// cores.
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

// ---- Files and folders -----------------------------------------------------------------------------------
// Paths are UTF-8. What returns a number returns 0, or -1 with the reason in VESK_GetLastErr.

/// The calling thread's last error, an errno value.
int VESK_GetLastErr();

/// True for folders as well.
bool VESK_IsFileExist(const std::string& path);
bool VESK_IsDir(const std::string& path);
/// Makes one folder: the one above it has to exist, and itself must not.
int VESK_MkDir(const std::string& path, uint32_t mode);
/// Removes a file or an empty folder.
int VESK_Remove(const std::string& path);
/// Replaces a target that exists.
int VESK_CopyFile(const std::string& source, const std::string& target);
/// The sorted names of all that lies in a folder; nothing when it cannot be read.
std::vector<std::string> VESK_ScanDir(const std::string& path);

struct VESK_STAT {
    uint64_t size;
    int64_t modified;  ///< seconds since 1970
};
int VESK_Stat(const std::string& path, VESK_STAT* status);
/// The bytes that this user may still write to the volume of an existing path.
int VESK_GetDiskFreeSpace(const std::string& path, uint64_t* bytes);

// ---- Addresses and texts ---------------------------------------------------------------------------------

/// Addresses come without brackets and without a port.
bool VESK_IsIpv4(const std::string& address);
bool VESK_IsIpv6(const std::string& address);
/// True for a host name that is no address.
bool VESK_IsDomain(std::string_view name);

constexpr uint32_t VESK_NO_ADDRESS = 0xFFFFFFFF;
/// An IPv4 text as a number in network byte order; VESK_NO_ADDRESS for any other text.
uint32_t VESK_InetAddr(const std::string& address);
/// The text of a binary address in network byte order. The family is AF_INET or AF_INET6; empty for another
/// one.
std::string VESK_Inet_Ntop(int family, const void* address);

/// 0 for texts that are equal but for the case of their ASCII letters, else the sign of their order.
int VESK_StriCmp(std::string_view one, std::string_view other);
