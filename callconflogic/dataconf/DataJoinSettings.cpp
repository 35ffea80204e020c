// DataJoinService: settings. Those that need the library's conference have no effect without one; the others
// are kept for the next conference.

#include "dataconf/DataConfSDKWrapper.h"
#include "dataconf/DataConference.h"
#include "dataconf/ShareFollower.h"
#include "dataconf/ShareNotices.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "util/Copy.h"
#include "util/LogValues.h"

namespace {

/// The transport of media, as MediaTransMode::Get packs it into one word.
struct MediaTransMode {
    // Example: 0x1213 gives enterpriseCfg 3, detect 1, noStreamDetect 2 and tcp2UdpVersionCfg 1.
    // Bits from 20 upwards are ignored.
    explicit MediaTransMode(uint32_t word)
        : enterpriseCfg(word & 0xF),
          detect(word >> 4 & 0xF),
          noStreamDetect(word >> 8 & 0xF),
          tcp2UdpVersionCfg(word >> 12 & 0xFF) {}
    uint32_t enterpriseCfg;
    uint32_t detect;
    uint32_t noStreamDetect;
    uint32_t tcp2UdpVersionCfg;
};

}  // namespace

// The default argument is evaluated where the function is called, so the warning names the caller.
// A call through a helper would log the helper's name instead.
bool DataJoinService::IsConfCreated(std::source_location where) const {
    if (m_conf.handle == 0) LOG_AT(where, Warn) << "m_confHandle has not created ";
    return m_conf.handle != 0;
}

void DataJoinService::SetLogPath(const std::string& path, uint32_t level) {
    if (path.empty()) return LOG(Error) << "invalid param";
    LOG(Info) << "logPath length: " << path.size();
    // The path goes only to an existing conference and is not kept here; InitDataConf takes its
    // path from the join data. The level is the reverse: it is stored for the next start of the
    // library.
    if (IsConfCreated()) DataConfSdkWrapper::SetLogPath(path);
    m_conf.settings.logLevel = static_cast<uint8_t>(level);
}

// The codec comes from the join data, the rest from config. None of it is stored, so a call
// without a conference is lost.
void DataJoinService::StartCastShare(const tagQvoCastShareConfig& config) const {
    constexpr uint32_t kBitsPerPixel = 32;
    constexpr uint32_t kCastFrames = 3;
    constexpr uint32_t kCaptureCastFrames = 5;
    LOG(Info) << "StartCastShare in,captureType: " << config.captureType;
    if (!IsConfCreated()) return;
    DataConfSdkWrapper::SetShareRole(m_conf.handle, 0);
    DataConfSdkWrapper::SetDataConfCodec(m_conf.handle, Info().dataCodecVer);
    DataConfSdkWrapper::SetEncoderMethod(m_conf.handle, config.captureType);
    oko_conf_as_view_create(m_conf.handle, config.width, config.height, kBitsPerPixel);
    SetConfFrameRate(config.frameRate);
    // This type needs a capture type of its own, 5. For other types the capture type is not
    // touched here.
    if (config.captureType == kCastFrames) {
        DataConfSdkWrapper::SetCaptureType(m_conf.handle, kCaptureCastFrames);
    }
    DataConfSdkWrapper::SetCameraCastType(m_conf.handle, config.cameraCastType);
    DataConfSdkWrapper::SetCameraDeviceType(m_conf.handle, config.cameraDeviceType);
}

int DataJoinService::SetConfFrameRate(uint32_t frameRate) const {
    LOG(Info) << "m_confHandle = " << m_conf.handle << ", frameRate = " << frameRate;
    // Returns 0 without a conference too, so 0 does not prove that the rate was applied.
    return m_conf.handle != 0 ? oko_conf_set_frame_rate(m_conf.handle, frameRate) : 0;
}

void DataJoinService::SetSharePreview(uint32_t preview) const {
    LOG(Info) << "SetSharePreview in ";
    oko_conf_set_surfaceview_handle(m_conf.handle, preview);
}

// Stores the mode for the next conference in any case. A running conference is told only of
// detected changes, and only if the transport was chosen automatically before.
void DataJoinService::SetMediaTransMode(uint32_t mode, uint32_t setType) {
    // The same values as in MediaTransMode.cpp.
    constexpr uint32_t kDetected = 1;
    constexpr uint32_t kAuto = 3;
    constexpr uint32_t kCurrentVersion = 1;
    constexpr uint32_t kTcp = 2;
    const MediaTransMode now(mode);
    LOG(Info) << "type: " << setType << ", mediaTransMode=> detect: " << now.detect
              << ", enterpriseCfg: " << now.enterpriseCfg << ", noStreamDetect: " << now.noStreamDetect
              << ", tcp2UdpVersionCfg: " << now.tcp2UdpVersionCfg << ", currVersion: " << kCurrentVersion;
    // The exchange returns the old word, and it is the old enterpriseCfg that is checked below,
    // not the new one.
    const MediaTransMode before(std::exchange(m_conf.settings.mediaTransMode, mode));
    if (m_conf.handle == 0 || setType != kDetected || before.enterpriseCfg != kAuto) return;
    if (now.tcp2UdpVersionCfg == kCurrentVersion) {
        // With version 1, values from 0 to 2 are passed on and larger ones become 0. Without it,
        // only a change to TCP is reported: after an automatic mode, 0x0213 notifies 2, while
        // 0x0113 notifies nothing.
        const uint32_t detectedMode = now.noStreamDetect <= kTcp ? now.noStreamDetect : 0;
        oko_conf_mediatrans_mode_notify(m_conf.handle, detectedMode);
    } else if (now.noStreamDetect == kTcp) {
        oko_conf_mediatrans_mode_notify(m_conf.handle, kTcp);
    }
}

void DataJoinService::SetHasProxy(uint32_t hasProxy) {
    LOG(Info) << "m_bHasProxy: " << m_conf.settings.hasProxy << ", bHasProxy: " << hasProxy;
    // Read by Ping, so it applies from the next request.
    m_conf.settings.hasProxy = hasProxy;
}

void DataJoinService::SetPingWaitMode(uint32_t mode) {
    LOG(Info) << "m_bPingWaitMode: " << m_conf.settings.pingWaitMode << ", bPingWaitMode: " << mode;
    m_conf.settings.pingWaitMode = mode;
}

void DataJoinService::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo& info) {
    LOG_VALUES(Info, info.threadNum, info.customThreadType);
    // Read when a conference is made, so an existing one keeps its threads. With 0 the limit
    // switch in the join data decides.
    m_conf.settings.threadNum = info.threadNum;
    m_conf.settings.customThreadType = info.customThreadType;
}

void DataJoinService::SetEnableAnnonatorDynamicBackground(bool enable) const {
    // Not kept without a conference. The next one takes its value from the join data.
    if (IsConfCreated()) DataConfSdkWrapper::SetEnableAnnonatorDynamicBackground(m_conf.handle, enable);
}

void DataJoinService::SetRemoteControlCapacity(uint32_t hasCapacity) {
    LOG(Info) << "DataJoinService::SetRemoteControlWB start hasCapacity = " << hasCapacity;
    // Reaches the library with the next conference; until then m_conf.canBeControlled holds what
    // it was told before.
    m_conf.settings.canBeControlled = hasCapacity != 0;
}

void DataJoinService::EnableHookFrames(bool enable) {
    LOG_VALUES(Info, enable);
    // Stored even without a handle, because HandleJoined applies it after the join.
    m_conf.stay->areFramesHooked = enable;
    if (m_conf.handle != 0) DataConfSdkWrapper::AsSetCaptureTrace(m_conf.handle, enable);
}

void DataJoinService::EnableRecordCallback(bool enable) {
    // Stored before the check of the handle, so that HandleJoined can register the callback later.
    // Turning it off passes nullptr in place of the callback.
    m_conf.settings.isRecordCallbackEnabled = enable;
    LOG_VALUES(Info, enable);
    if (m_conf.handle == 0) return LOG(Error) << "m_confHandle is null";
    m_recordAgain.After(DataConfSdkWrapper::RegRecordCallback(
        m_conf.handle, enable ? ShareFollower::Get().GetRecordCallback() : nullptr));
}

void DataJoinService::FollowScreenShotBan() {
    const ConfInfoRecord* conf = CurrentConf();
    // Nothing is lost by returning here without a handle, because HandleJoined calls this again.
    // The value is read from the conference record each time, including on a retry.
    if (!conf || m_conf.handle == 0) return;
    const bool isForbidden = conf->confStatus.forbiddenScreenShotsEnableType != 0;
    m_banAgain.After(DataConfSdkWrapper::SetForbiddenScreenShot(m_conf.handle, isForbidden));
}

void DataJoinService::HandleDataTrackMsg(const OkoMsgData& msg) const {
    share::OnTrackLog(Info().confId, msg.param1, PayloadText(msg));
}
