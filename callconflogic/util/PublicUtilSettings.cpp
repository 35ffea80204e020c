// PublicUtil: switches of the process.

#include <atomic>
#include <mutex>

#include "util/Config.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

// Each of these switches is atomic by itself, so any thread may read or set it without a lock.
// Nothing keeps two of them consistent with each other.
std::atomic<int32_t> g_platformType{0};
std::atomic<int32_t> g_devFoldedState{0};
std::atomic<bool> g_howlingControl{false};
std::atomic<bool> g_howlingCheck{true};
std::atomic<uint32_t> g_monitorNumber{1};
std::atomic<bool> g_isDualMonitor{false};
std::atomic<int32_t> g_videoResolutionMode{2};
std::atomic<uint32_t> g_enableHighResolution{0};
std::atomic<uint32_t> g_highResolutionPriority{0};
std::atomic<uint32_t> g_enableHighResolutionSvcMode{0};
std::atomic<uint32_t> g_enableConfHighResolution{0};

// Guards g_flags, which is copied as a whole and so needs a lock rather than an atomic.
std::mutex g_flagsMutex;
PublicUtil::InitParamFlags g_flags{};

// Returns the value just stored, not the previous one. The index is not checked, so it must be one
// of the constants of InitParamFlags.
int32_t SetFlag(size_t index, int32_t value) {
    std::lock_guard lock(g_flagsMutex);
    g_flags.values[index] = static_cast<uint32_t>(value);
    return value;
}

}  // namespace

void PublicUtil::SetPlatformType(int32_t platformType) {
    LOG(Info) << "platformType: " << platformType;
    // The configuration is written first, so a thread that sees the new type in g_platformType
    // knows that this call has already been made.
    OkoSetGlobalInt32Cfg(CFG_PLATFORM_TYPE, platformType);
    g_platformType = platformType;
}

// GetNoStreamTimeout and GetVideoSetInfo choose their results by this value. It is 0 until the
// type is set.
int32_t PublicUtil::GetPlatformType() {
    return g_platformType;
}

// GetVideoSetInfo takes only the value 1 as folded.
void PublicUtil::SetDevFoldedState(int32_t state) {
    g_devFoldedState = state;
}
int32_t PublicUtil::GetDevFoldedState() {
    return g_devFoldedState;
}

void PublicUtil::SetHowlingControl(bool enable) {
    g_howlingControl = enable;
}
bool PublicUtil::GetHowlingControl() {
    return g_howlingControl;
}
void PublicUtil::SetHowlingCheck(bool enable) {
    g_howlingCheck = enable;
}
bool PublicUtil::GetHowlingCheck() {
    return g_howlingCheck;
}

// The two values are stored one after the other. A reader on another thread may briefly see the
// new number together with the old flag.
void PublicUtil::SetDualMonitorInfo(uint32_t monitor, bool isDualMonitor) {
    g_monitorNumber = monitor;
    g_isDualMonitor = isDualMonitor;
}

uint32_t PublicUtil::GetMonitorNumber() {
    return g_monitorNumber;
}
bool PublicUtil::IsDualMonitor() {
    return g_isDualMonitor;
}

void PublicUtil::SetVideoResolutionMode(int32_t mode) {
    LOG(Info) << "mode = " << mode;
    g_videoResolutionMode = mode;
}

int32_t PublicUtil::GetVideoResolutionMode() {
    return g_videoResolutionMode;
}

void PublicUtil::SetEnableHighResolution(uint32_t enable) {
    LOG(Info) << "enableHighResolution = " << enable;
    g_enableHighResolution = enable;
}

void PublicUtil::SetEnableHighResolutionPriority(uint32_t enable) {
    LOG(Info) << "highResolutionPriority = " << enable;
    g_highResolutionPriority = enable;
}

uint32_t PublicUtil::GetEnableHighResolutionPriority() {
    return g_highResolutionPriority;
}

void PublicUtil::SetEnableHighResolutionSvcMode(uint32_t enable) {
    // The exchange reads the old value and stores the new one in a single step, so the logged old
    // value is really the one that was replaced, even if two threads call this at once.
    const uint32_t old = g_enableHighResolutionSvcMode.exchange(enable);
    LOG(Info) << "m_enableHighResolutionSvcMode = " << old << ", enable = " << enable;
}

// Either source is enough: setting the mode to 0 does not switch SVC off if the flag from the
// initial parameters is set. The atomic is tested first, so the lock is taken only when it is 0.
bool PublicUtil::IsHighResolutionSvcEnabled() {
    return g_enableHighResolutionSvcMode != 0 ||
           GetInitParamFlags().values[InitParamFlags::kHighResolutionSvc] != 0;
}

void PublicUtil::SetEnableConfHighResolution(uint32_t enable) {
    const uint32_t old = g_enableConfHighResolution.exchange(enable);
    LOG(Info) << "m_enableConfHighResolution = " << old << ", enable = " << enable;
}

uint32_t PublicUtil::GetEnableConfHighResolution() {
    return g_enableConfHighResolution;
}

// Replaces all flags at once, including those set earlier by SetH265Disabled and
// SetHardCodecForced. Call those two afterwards if their values are to last.
void PublicUtil::SetInitParamFlags(const InitParamFlags& flags) {
    std::lock_guard lock(g_flagsMutex);
    g_flags = flags;
}

// Returns a copy made under the lock, so the caller sees a consistent set. Changing the copy has
// no effect on the process.
PublicUtil::InitParamFlags PublicUtil::GetInitParamFlags() {
    std::lock_guard lock(g_flagsMutex);
    return g_flags;
}

// Changes this one flag and leaves the others as they are. Any value other than 0 is stored as it
// is, not reduced to 1.
int32_t PublicUtil::SetH265Disabled(int32_t disabled) {
    return SetFlag(InitParamFlags::kH265Disabled, disabled);
}
int32_t PublicUtil::SetHardCodecForced(int32_t forced) {
    return SetFlag(InitParamFlags::kHardCodecForced, forced);
}
