// NMXAdaptor: how the user's own video is encoded.

#include <algorithm>

#include "msgcenter/EngineFollower.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "nmxadaptor/WatchLevels.h"
#include "qvo/sdk/device_records.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"

using namespace sorvik::nmx;

namespace {

/// The numbers of tagQvoVideoResolutionMode, and 0 for more than 720p.
enum EncodeMode : int32_t { kHighResolution = 0, k720p = 1, kAuto = 2, k360p = 3, k180p = 4 };

// Returns a reference into the shared settings, so a write through it is seen by every later
// reader.
NmxSettings::VideoEncoding& Encoding() {
    return NmxSettings::Get().encoding;
}

// ---- Levels and bandwidth ----

int32_t CurrentMode() {
    // Saving mode wins over everything else. After it, high resolution needs both the general
    // switch and the conference's flag; with only one of them, the stored mode applies.
    if (IsSavingMode()) return k360p;
    return PublicUtil::GetEnableConfHighResolution() && Encoding().isHighResolutionConf ? kHighResolution
                                                                                        : Encoding().mode;
}

// Tells how many encode levels a mode offers. Automatic mode gives 3 on a weak processor and 4
// otherwise. A mode without a case of its own, such as 7, gets 3, the same as k360p.
uint32_t LevelCount(int32_t mode, int32_t cpuLevel) {
    switch (mode) {
        case kHighResolution:
            return 5;
        case k720p:
            return 4;
        case kAuto:
            return IsWeakCpu(cpuLevel) ? 3 : 4;
        case k180p:
            return 2;
        default:
            return 3;
    }
}

}  // namespace

tagSDKERR NMXAdaptor::RtcSetVideoEncParam() {
    const auto engine = Nmx();
    if (!engine) return SDKERR_SUCCESS;
    const int32_t mode = CurrentMode();
    const int32_t cpuLevel = NmxSettings::Get().CpuLevel();
    const uint32_t levelCount = LevelCount(mode, cpuLevel);
    const MaxBandWidthConfig& configured = Encoding().maxBandWidth;
    // This is a reference, so the figure worked out below stays in the settings, where
    // GetMaxBandWidth finds it.
    uint32_t& bandWidth = Encoding().appliedBandWidth;
    bandWidth = mode == kHighResolution ? configured.highResolutionMaxBandWidth : configured.maxBandWidth;
    // A conference figure other than 0 replaces the configured one and is not compared with it.
    // With 1500 configured, 800 gives 800 and 2000 gives 2000, while 0 leaves 1500.
    if (Encoding().confBandWidth != 0) {
        bandWidth = Encoding().confBandWidth;
        LOG(Info) << "m_limitResolutionType : " << Encoding().limitResolutionType
                  << "m_maxBandWidth : " << bandWidth;
    }

    SRTCEncodeLevel levels[SRTCEncodeLevel::kMaxLevels] = {};
    // Only the first levelCount entries are numbered, from 0. The count must not exceed
    // kMaxLevels, so check that constant before LevelCount returns more than its present highest,
    // 5.
    for (uint32_t level = 0; level < levelCount; ++level) levels[level].level = level;
    engine->setVideoEncodeMode(static_cast<uint32_t>(mode));
    engine->setVideoEncodeParam(bandWidth, levels, levelCount, static_cast<uint32_t>(cpuLevel));
    OkoSetGlobalInt32Cfg(CFG_CPU_LEVEL, cpuLevel);
    // On the weakest level H.265 is switched off here only for modes with fewer than 4 levels;
    // k720p and kHighResolution skip this call.
    if (cpuLevel == CPU_LEVEL_SUPER_LOW && levelCount < 4) engine->setH265(false, 0);
    EngineFollower::Get().PublishComputer();
    Track_AddTraceApiLog(0, 3,
                         "SetVideoEncParam called. maxBandWidth: %u, mode: %d, corpVideoType: %d, "
                         "bUsgH265Enable: %d, m_level: %d",
                         bandWidth, mode, Encoding().corpVideoType, Encoding().gatewayH265, cpuLevel);
    return SDKERR_SUCCESS;
}

tagSDKERR NMXAdaptor::SetVideoResolutionMode(int32_t mode, const MaxBandWidthConfig& maxBandWidth,
                                             int32_t corpVideoType, int32_t h265Enable) {
    // All four values are stored before the call below, because RtcSetVideoEncParam reads them
    // from the settings. They remain stored even if there is no engine yet.
    Encoding().mode = mode;
    Encoding().maxBandWidth = maxBandWidth;
    Encoding().corpVideoType = corpVideoType;
    Encoding().gatewayH265 = h265Enable;
    return RtcSetVideoEncParam();
}

/// The servers number the resolutions differently. An unknown number leaves the earlier limit as it is.
tagSDKERR NMXAdaptor::SetConfVideoLimit(uint32_t maxBandWidth, uint32_t resolutionType) {
    // The limit is only stored and takes effect when RtcSetVideoEncParam next runs. A 0 removes
    // it.
    Encoding().confBandWidth = maxBandWidth;
    uint32_t& limitType = Encoding().limitResolutionType;
    // 2 becomes 3, 3 becomes 1 and 4 becomes 0, which are the EncodeMode numbers for 360p, 720p
    // and high resolution. CurrentMode does not read this value.
    limitType = resolutionType == 2 ? 3 : resolutionType == 3 ? 1 : resolutionType == 4 ? 0 : limitType;
    return SDKERR_SUCCESS;
}

uint32_t NMXAdaptor::GetMaxBandWidth() {
    // This is the figure from the last RtcSetVideoEncParam that found an engine, so a limit set
    // since then does not show yet.
    return Encoding().appliedBandWidth;
}

void NMXAdaptor::SetEncParamOption(uint32_t option) {
    // CurrentMode reads this flag, so it counts from the next RtcSetVideoEncParam on.
    Encoding().isHighResolutionConf = option != 0;
}

// ---- Codecs ----

H265Config NMXAdaptor::GetEnableH265() {
    constexpr uint32_t kDefaultDelay = 10;
    const H265Config& deviceConfig = Encoding().h265;
    const int32_t cpuLevel = NmxSettings::Get().cpuLevel;
    // Either condition rules H.265 out, whatever the device or the conference asks for.
    const bool isPossible = cpuLevel != CPU_LEVEL_SUPER_LOW && !NmxSettings::Get().isEncrypting;
    // One wish is enough. With the device at 0, the conference at 1 and a delay of 0, the result
    // is on with a delay of 10, provided nothing rules it out.
    const H265Config applied{(deviceConfig.enable || Encoding().confH265) && isPossible,
                             deviceConfig.delayTime ? deviceConfig.delayTime : kDefaultDelay};
    LOG(Info) << "m_h265Config.enable = " << deviceConfig.enable
              << ", m_isEnableH265FromConfCtrl = " << Encoding().confH265 << ", m_level = " << cpuLevel
              << ", enable = " << applied.enable << ", delayTime = " << applied.delayTime;
    return applied;
}

namespace {

/// Without an engine, the value is not kept.
template <class Value>
tagSDKERR SetH265(Value& kept, const Value& value) {
    const auto engine = Nmx();
    if (!engine) return SDKERR_SUCCESS;
    // The value must be stored before GetEnableH265 runs, since that method reads it back from the
    // settings. The engine then gets the combined result, so switching one wish off leaves H.265
    // on while the other remains.
    kept = value;
    const H265Config applied = NMXAdaptor::GetEnableH265();
    engine->setH265(applied.enable != 0, applied.delayTime);
    return SDKERR_SUCCESS;
}

}  // namespace

tagSDKERR NMXAdaptor::SetH265Config(const H265Config& config) {
    return SetH265(Encoding().h265, config);
}
tagSDKERR NMXAdaptor::SetConfH265Enable(uint32_t enable) {
    return SetH265(Encoding().confH265, enable);
}

/// Hardware encoding is on while the application or the device wants it. The lower four bits hold the
/// device's wish, the next four the application's.
void NMXAdaptor::SetH264HWSwitch(uint32_t enable, uint32_t switchType) {
    enum SwitchType : uint32_t { kByApplication = 0, kByDevice = 1 };
    constexpr uint32_t kFourBits = 0xF;
    uint32_t& bits = Encoding().h264HardwareBits;
    // From bits 0x01, an application wish of 1 gives 0x11. If the device then sends 0, 0x10
    // remains and encoding stays on. Only the lower four bits of enable count, so 16 acts as 0.
    if (switchType == kByApplication) bits = (bits & kFourBits) | (enable & kFourBits) << 4;
    if (switchType == kByDevice) bits = (bits & ~kFourBits) | (enable & kFourBits);
    // This is sent for an unknown switchType too, with the bits unchanged.
    KeepParams(NmxSettings::Get().params, {{"video.coder.h264_encoder", bits != 0 ? 1 : 0}})
        .Trace("SetH264HWSwitch. enableH264HW: %u, switchType: %u", enable, switchType);
}

uint32_t NMXAdaptor::SetULXKeyFrameInterval(int32_t interval, uint32_t sourceType) {
    enum Source : uint32_t { kFromCorp = 0, kFromConf = 1 };
    constexpr int32_t kLongest = 3600;  // seconds
    TRACE_ENGINE_EVENT("keyFrameInterval = %d, sourceType = %u", interval, sourceType);
    // The corp value is stored as it came, before the range check, so a later fallback to it is
    // checked again below.
    if (sourceType == kFromCorp) Encoding().corpKeyFrameInterval = interval;
    // Only a negative conference value falls back to the corp one. A 0 does not, and becomes 3600
    // below.
    if (sourceType == kFromConf && interval < 0) {
        interval = Encoding().corpKeyFrameInterval;
        LOG(Info) << "conf param is null, set corp param: " << interval;
    }
    // Values from 1 to 3600 pass unchanged. Anything else becomes the longest interval: 0, -1 and
    // 5000 all give 3600.
    const int32_t applied = interval >= 1 && interval <= kLongest ? interval : kLongest;
    return Nmx(1).Call(&ISRTCEngine::setKeyFrameInterval, applied).Raw();
}
