// Settings of the data conference. Those that need the library's conference are dropped without one; others
// are kept for the next.

#include "confctrl/LocalRecorder.h"
#include "dataconf/DataConfSDKWrapper.h"
#include "dataconf/DataJoinService.h"
#include "dataconf/ShareNotices.h"
#include "nmxadaptor/MediaRecords.h"
#include "util/Copy.h"
#include "util/LogValues.h"

using This = DataJoinService;

namespace {

/// The way that media take, in the fields of one word.
struct MediaTransMode {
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

bool This::IsConfCreated(std::source_location where) const {
    if (!HasConfHandle()) LOG_AT(where, Warn) << "m_confHandle has not created ";
    return HasConfHandle();
}

void This::SetLogPath(const std::string& path, uint32_t level) {
    if (path.empty()) return LOG(Error) << "invalid param";
    LOG(Info) << "logPath length: " << path.size();
    if (IsConfCreated()) DataConfSdkWrapper::SetLogPath(path);
    m_logLevel = static_cast<uint8_t>(level);
}

void This::SetConfInitSession(const tagQvoAuxDataConfInfo& session) const {
    if (!IsConfCreated()) return;
    DataConfSessionInfo tc{};
    tc.channelId = session.cid;
    tc.sessionId = session.sid;
    tc.userNo = session.userNo;
    CopyText(tc.serverAddr, session.mediaSrvAddr);
    CopyText(tc.udpPort, std::to_string(session.mediaSrvUdpPort));
    LOG_VALUES(Info, tc.channelId, tc.sessionId, tc.userNo, tc.tcpPort, tc.udpPort);
    oko_conf_init_session(m_confHandle, tc);
}

void This::StartCastShare(const tagQvoCastShareConfig& config) const {
    constexpr uint32_t kBitsPerPixel = 32;
    constexpr uint32_t kCastFrames = 3;
    constexpr uint32_t kCaptureCastFrames = 5;
    LOG(Info) << "StartCastShare in,captureType: " << config.captureType;
    DataConfSdkWrapper::SetShareRole(m_confHandle, 0);
    DataConfSdkWrapper::SetDataConfCodec(m_confHandle, m_joinParams.dataCodecVer);
    DataConfSdkWrapper::SetEncoderMethod(m_confHandle, config.captureType);
    oko_conf_as_view_create(m_confHandle, config.width, config.height, kBitsPerPixel);
    SetConfFrameRate(config.frameRate);
    if (config.captureType == kCastFrames) {
        DataConfSdkWrapper::SetCaptureType(m_confHandle, kCaptureCastFrames);
    }
    DataConfSdkWrapper::SetCameraCastType(m_confHandle, config.cameraCastType);
    DataConfSdkWrapper::SetCameraDeviceType(m_confHandle, config.cameraDeviceType);
}

int This::SetConfFrameRate(uint32_t frameRate) const {
    LOG(Info) << "m_confHandle = " << m_confHandle << ", frameRate = " << frameRate;
    return HasConfHandle() ? oko_conf_set_frame_rate(m_confHandle, frameRate) : 0;
}

void This::SetSharePreview(uint32_t preview) const {
    LOG(Info) << "SetSharePreview in ";
    oko_conf_set_surfaceview_handle(preview);
}

void This::SetMediaTransMode(uint32_t mode, uint32_t setType) {
    constexpr uint32_t kChangedMeanwhile = 1;
    constexpr uint32_t kEnterpriseDetects = 3;
    constexpr uint32_t kOldVersion = 1;
    constexpr uint32_t kToTcp = 2;
    const MediaTransMode now(mode);
    LOG(Info) << "type: " << setType << ", mediaTransMode=> detect: " << now.detect
              << ", enterpriseCfg: " << now.enterpriseCfg << ", noStreamDetect: " << now.noStreamDetect
              << ", tcp2UdpVersionCfg: " << now.tcp2UdpVersionCfg << ", currVersion: " << kOldVersion;
    const MediaTransMode before(std::exchange(m_mediaTransMode, mode));
    if (setType != kChangedMeanwhile || before.enterpriseCfg != kEnterpriseDetects) return;
    if (now.tcp2UdpVersionCfg == kOldVersion) {
        const uint32_t change = now.noStreamDetect <= kToTcp ? now.noStreamDetect : 0;
        oko_conf_mediatrans_mode_notify(m_confHandle, change);
    } else if (now.noStreamDetect == kToTcp) {
        oko_conf_mediatrans_mode_notify(m_confHandle, kToTcp);
    }
}

void This::SetHasProxy(uint32_t hasProxy) {
    LOG(Info) << "m_bHasProxy: " << m_bHasProxy << ", bHasProxy: " << hasProxy;
    m_bHasProxy = hasProxy;
}

void This::SetPingWaitMode(uint32_t mode) {
    LOG(Info) << "m_bPingWaitMode: " << m_bPingWaitMode << ", bPingWaitMode: " << mode;
    m_bPingWaitMode = mode;
}

void This::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo& info) {
    LOG_VALUES(Info, info.threadNum, info.customThreadType);
    m_threadNum = info.threadNum;
    m_customThreadType = info.customThreadType;
}

void This::SetShowAnnotatorName(uint32_t isShow) {
    LOG_VALUES(Info, isShow);
    m_joinParams.boolShowAnnotatorName = isShow;
}

uint32_t This::IsShowAnnotatorName() const {
    LOG_VALUES(Info, m_joinParams.boolShowAnnotatorName);
    return m_joinParams.boolShowAnnotatorName;
}

void This::SetEnableAnnonatorDynamicBackground(bool enable) const {
    if (IsConfCreated()) DataConfSdkWrapper::SetEnableAnnonatorDynamicBackground(m_confHandle, enable);
}

void This::SetRemoteControlCapacity(uint32_t hasCapacity) {
    LOG(Info) << "DataJoinService::SetRemoteControlWB start hasCapacity = " << hasCapacity;
    m_bRemoteControlCapacity = hasCapacity != 0;
}

void This::EnableHookFrames(bool enable) {
    LOG_VALUES(Info, enable);
    m_bHookFrames = enable;
    if (HasConfHandle()) DataConfSdkWrapper::AsSetCaptureTrace(m_confHandle, enable);
}

void This::EnableRecordCallback(bool enable) {
    m_bEnableRecordCallback = enable;
    LOG_VALUES(Info, m_bEnableRecordCallback);
    if (!HasConfHandle()) return LOG(Error) << "m_confHandle is null";
    DataConfSdkWrapper::RegRecordCallback(m_confHandle,
                                          enable ? &LocalRecorder::DataRecordCallback : nullptr);
}

void This::HandleDataTrackMsg(const OkoMsgData& msg) const {
    share::OnTrackLog(m_joinParams.confId, msg.param1, PayloadText(msg));
}
