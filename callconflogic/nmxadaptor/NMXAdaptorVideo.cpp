// NMXAdaptor: the user's own video: its camera, its windows, and how it is displayed.

#include <utility>

#include "msgcenter/ClosingClick.h"
#include "msgcenter/EngineFollower.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxRooms.h"
#include "nmxadaptor/NmxSettings.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/DeviceDetails.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;

// ---- Preview ----

namespace {

// Calls about the user's own picture are turned into engine calls here, with device choices read
// from `GetDevices`. The window, camera sharing and camera check methods share `StopPreview`, and
// both preview helpers ask the engine for its real state before they report a failure. Closing the
// camera goes through `RtcSetVideoMuteImage` or `RtcEnableLocalVideo`, which keep the camera state
// in `NmxEngine` in step with the engine. Beauty, brightness and the remote display values are
// kept in `NmxSettings`, to be sent again or to skip repeated requests.
enum PreviewKind : uint32_t { kOwnVideo = 0, kCameraToShare = 1 };

bool IsAudience() {
    return NmxRooms::Get().role == SRTC_ROLE_PLAYER;
}

void ReportPreview(const std::string& confId, bool isOpen) {
    UtEventNotify::AddUtEventPreviewParam(confId, "NMX", isOpen);
}

// Empty outside a conference, so a preview opened before joining is reported without an id.
std::string CurrentConfId() {
    ConfInfoRecord* conf = CurrentConf();
    return conf ? conf->confStatus.confId : "";
}

// May be null, so callers check it before they use the device id.
const DeviceBaseInfo* CurrentCamera() {
    return GetDevices().m_camDetail.Current();
}

/// If a preview runs already, the engine refuses another one, which is no failure.
tagSDKERR StartPreview(ISRTCEngine& engine, const DeviceBaseInfo& camera) {
    const uint32_t result = engine.startPreview(kOwnVideo, camera.deviceId.c_str());
    // Done whether or not the start was accepted, since a refused start can mean that a preview is
    // already on screen.
    NMXAdaptor::RestoreVirtualBackground();
    // With result 7 and a running preview this is a success. With result 7 and no preview, the
    // converted 7 is returned.
    if (result == 0 || engine.getVideoPreviewState()) return SDKERR_SUCCESS;
    LOG(Error) << "startPreview error, rtcRet : " << result;
    return ErrorCodeConvert(result);
}

tagSDKERR StopPreview(ISRTCEngine& engine) {
    const uint32_t result = engine.stopPreview();
    // A refused stop counts as a failure only while the preview still runs. If nothing was
    // running, the caller has what it wanted.
    return result == 0 || !engine.getVideoPreviewState() ? tagSDKERR{SDKERR_SUCCESS}
                                                         : ErrorCodeConvert(result);
}

// `where` is passed on so that the engine call is attributed to the caller and not to this helper.
// Only the result of `setVideoWindow` is returned.
EngineCall SetWindow(QvoWindowHandle render, uint32_t renderType, NmxWhere where = NmxWhere::current()) {
    const auto engine = Nmx(SDKERR_FAILED, where);
    const EngineCall call = engine.Call(&ISRTCEngine::setVideoWindow, render, renderType);
    engine.Call(&ISRTCEngine::setViewOption, 0);
    return call;
}

}  // namespace

tagSDKERR NMXAdaptor::RtcSetVideoWindow(QvoWindowHandle render, uint32_t renderType) {
    constexpr uint32_t kPreview = 1;
    // The audience sends no video of its own, so only the preview window, type 1, is open to it.
    if (IsAudience() && renderType != kPreview) {
        LOG(Error) << "plays do not support set local windows";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << "lclRender = " << render;
    const auto engine = Nmx();
    if (!engine) return SDKERR_FAILED;
    tagSDKERR previewResult = SDKERR_SUCCESS;
    // For the preview, a null window means stop and any other window means start. Other window
    // types leave the preview alone.
    if (renderType == kPreview && !render) {
        previewResult = StopPreview(*engine);
        ReportPreview(CurrentConfId(), false);
    } else if (renderType == kPreview) {
        // Without a camera nothing is started or reported, but the window is still set and
        // `previewResult` stays a success.
        if (const DeviceBaseInfo* camera = CurrentCamera()) {
            previewResult = StartPreview(*engine, *camera);
            ReportPreview(CurrentConfId(), true);
        }
    }
    // Set even if the preview has failed. `FirstFailure` then names the preview's error ahead of
    // the window's.
    const EngineCall window = SetWindow(render, renderType);
    window.Trace("RtcSetVideoWindow called. render: %u; viewMode: %d; renderType: %u",
                 static_cast<uint32_t>(render & 0xFFFF), 0, renderType);
    return FirstFailure({previewResult, window});
}

tagSDKERR NMXAdaptor::RtcSetCameraSharePreview(QvoWindowHandle render, uint32_t cameraIndex) {
    const auto engine = Nmx();
    if (!engine) return SDKERR_FAILED;
    // Whatever preview is running has to end first, because the engine refuses a second one.
    const tagSDKERR stopResult = StopPreview(*engine);
    const auto& cameras = GetDevices().m_camDetail.deviceList;
    if (render && !cameras.empty()) {
        // An index past the end falls back to the first camera. With three cameras, index 2 takes
        // the last one and index 5 takes the first.
        const DeviceBaseInfo& camera = cameras[cameraIndex < cameras.size() ? cameraIndex : 0];
        engine->startPreview(kCameraToShare, camera.deviceId.c_str());
    }
    const EngineCall window = SetWindow(render, 1);
    window.Trace("RtcSetCameraSharePreview called. render: %u; index: %u",
                 static_cast<uint32_t>(render & 0xFFFF), cameraIndex);
    // With a window, the stop was only preparation and its result is dropped. With a null window,
    // stopping was the whole request, so its failure counts.
    return render ? window : FirstFailure({stopResult, window});
}

void NMXAdaptor::SetVideoPreview(QvoWindowHandle view) {
    Nmx().Call(&ISRTCEngine::setVideoPreview, view);
}
bool NMXAdaptor::RtcGetVideoPreviewState() {
    const auto engine = Nmx();
    // Without an engine there is no preview, so the answer is false.
    return engine && engine->getVideoPreviewState();
}

tagSDKERR NMXAdaptor::RtcStartCameraCheck() {
    const DeviceBaseInfo* camera = CurrentCamera();
    if (!camera) {
        LOG(Error) << "deviceList is empty!";
        return SDKERR_FAILED;
    }
    const auto engine = Nmx();
    if (!engine) return SDKERR_FAILED;
    // The check needs a running preview. If that can't be had, the method ends before the check
    // starts and before anything is reported.
    if (const tagSDKERR refusal = StartPreview(*engine, *camera)) return refusal;
    const EngineCall check = engine.Call(&ISRTCEngine::startCameraCheck);
    // Reported even if the check itself was refused, because the preview is open by now.
    ReportPreview("", true);
    return check;
}
tagSDKERR NMXAdaptor::RtcStopCameraCheck() {
    const auto engine = Nmx();
    if (!engine) return SDKERR_FAILED;
    // The reverse order of `RtcStartCameraCheck`: the check ends before the preview that it looks
    // at.
    engine->stopCameraCheck();
    const tagSDKERR result = StopPreview(*engine);
    ReportPreview("", false);
    return result;
}

// ---- The camera, and the picture while it is closed ----

tagSDKERR NMXAdaptor::RtcEnableLocalVideo(bool enable) {
    // A lambda, so that a waiting click to close the camera is looked up when `CallToOpen` asks
    // and not before. It is false for every call that closes.
    const auto isOpening = [&] { return enable && !ClosingClick::IsWaiting(Closes::Camera); };
    const tagSDKERR result = Nmx(SDKERR_SUCCESS)
                                 .CallToOpen(isOpening, &ISRTCEngine::enableLocalVideo, enable)
                                 .LogFailure("enableLocalVideo error, rtcRet : ")
                                 .Trace("EnableLocalVideo called. enabled: %u", enable);
    if (!enable) {  // what hides the user has to be accepted again for the next conference
        // These two are reset even if the engine refuses to close the camera.
        NmxEngine::Get().isCaptureExternal = false;
        NmxSettings::Get().model.accepted.reset();
    }
    // Marked as closed only after the engine has agreed, so that `MayFilm` doesn't deny a camera
    // that may still be running.
    if (!enable && result == SDKERR_SUCCESS) NmxEngine::Get().camera.Close();
    return result;
}
bool NMXAdaptor::MayFilm() {
    return NmxEngine::Get().camera.MayFilm();
}

/// Closes the camera, even if there is no picture to send instead.
tagSDKERR NMXAdaptor::RtcSetVideoMuteImage(const std::string& path, uint32_t mode) {
    const auto engine = Nmx();
    if (!engine) {
        LOG(Error) << "m_pRtcEngine is null";
        return SDKERR_FAILED;
    }
    tagSDKERR result = engine.Call(&ISRTCEngine::muteLocalVideo, true)
                           .LogFailure("muteLocalVideo error, rtcRet : ")
                           .Trace("MuteLocalVideo called. isMute: true");
    if (result == SDKERR_SUCCESS) {
        NmxEngine::Get().camera.Close();
    } else if (MayFilm()) {  // either call closes the camera. This one also ends a preview.
        result = RtcEnableLocalVideo(false);
    }
    // Comes after the camera is dealt with, and its failure is only logged: the returned result is
    // about the camera.
    engine.Call(&ISRTCEngine::setVideoMuteImage, path.c_str(), mode)
        .LogFailure("setVideoMuteImage error, rtcRet : ")
        .Trace("SetVideoMuteImage called. imagePath: %s", LogStream::FilterWord(path).c_str());
    if (IsAudience()) {
        engine.Call(&ISRTCEngine::setupLocalView, 0).LogFailure("setupLocalView error, rtcRet : ");
    }
    return result;
}

// `ConfigNMXAfterInit` calls this once the engine has started, so the camera begins closed, with
// this picture set.
tagSDKERR NMXAdaptor::SetDefaultCapture(const std::string& path) {
    constexpr uint32_t kMode = 10;
    return RtcSetVideoMuteImage(path, kMode);
}

// Returns the engine's own code, not one converted to `tagSDKERR`.
uint32_t NMXAdaptor::EnableVideoMuteForceImage(uint32_t enable) {
    const EngineCall call = Nmx(SDKERR_SUCCESS).SendParams({{"video.capture.enable_force_image", enable}});
    return call.Trace("EnableVideoMuteForceImage called. enable: %u, ret: %u", enable, call.Raw()).Raw();
}

tagSDKERR NMXAdaptor::RtcFilpCamera(uint32_t captureIndex) {
    return Nmx()
        .Call(&ISRTCEngine::SwitchCamera, captureIndex)
        .Trace("SwitchCamera called. captureIndex: %u", captureIndex);
}

void NMXAdaptor::EnableCamera2(bool enable) {
    const auto engine = Nmx();
    // Without an engine nothing is stored either, so `GetEnableCamera2` goes on giving the last
    // value that was passed to an engine.
    if (!engine) return;
    NmxSettings::Get().isCamera2Enabled = enable;
    LOG(Info) << "enableCamera2: " << enable;
    engine->enableCamera2(enable);
    // The cameras are listed anew only while they matter, during a preview or a conference.
    if (!engine->getVideoPreviewState() && !ConfOwner::Get().IsInConf()) return;
    EngineFollower::Get().ListDevices(QVO_DEVICE_CAMERA);
}
bool NMXAdaptor::GetEnableCamera2() {
    return NmxSettings::Get().isCamera2Enabled;
}

// ---- Beauty and brightness ----

namespace {

// Sends the stored value, so `RtcStartVideoBrighten` can repeat the user's choice without knowing
// it.
EngineCall SendBrighten(NmxWhere where = NmxWhere::current()) {
    const bool isOn = NmxSettings::Get().isBrightenOn;
    const EngineCall call = Nmx(SDKERR_SUCCESS, where).Call(&ISRTCEngine::setVideoBrighten, isOn);
    return call.Trace("SetVideoBrighten called. isBrighten: %d, rtcRet: %u", isOn, call.Raw());
}

}  // namespace

tagSDKERR NMXAdaptor::RtcSetVideoBeauty(bool enable) {
    // Stored before it is sent, because `RtcStartVideoBeauty` reads it from there. That method can
    // also be called alone to send the choice again.
    NmxSettings::Get().isBeautyOn = enable;
    return RtcStartVideoBeauty();
}
tagSDKERR NMXAdaptor::RtcStartVideoBeauty() {
    const bool isOn = NmxSettings::Get().isBeautyOn;
    return Nmx(SDKERR_SUCCESS)
        .Call(&ISRTCEngine::setVideoBeauty, isOn)
        .Trace("SetVideoBeauty called. isBeauty: %d", isOn);
}

tagSDKERR NMXAdaptor::RtcSetVideoBrighten(bool enable) {
    NmxSettings::Get().isBrightenOn = enable;
    return SendBrighten();
}
tagSDKERR NMXAdaptor::RtcStartVideoBrighten() {
    return SendBrighten();
}

// ---- How videos are drawn ----

namespace {

enum WindowType : uint32_t { kRemoteWindow = 0, kLocalWindow = 1 };

const VideoRenderSetting& RemoteRender() {
    return GetDevices().m_userDeviceConfig.remoteRender;
}

}  // namespace

tagSDKERR NMXAdaptor::RtcSetVideoRender(uint32_t wndType, uint32_t displayType, uint32_t rotation,
                                        uint32_t mirrorType, uint32_t devideOrientation) {
    LOG_VALUES(Info, wndType, displayType, rotation, mirrorType, devideOrientation);
    // Remembered for `RtcSaveDevideOrientation`, which compares with it. The local window must not
    // change it.
    if (wndType == kRemoteWindow) NmxSettings::Get().remoteOrientation = devideOrientation;
    const SRTCRenderParam param{.wndType = wndType,
                                .displayType = EngineDisplayType(displayType),
                                .rotation = rotation,
                                .mirrorType = mirrorType,
                                .orientation = devideOrientation};
    NmxInformal()
        .Call(&ISRTCInformal::setRenderParam, &param)
        .Trace(
            "SetRenderParam called. wndType: %u, displayType: %u, rotation: %u, mirroType: %u, "
            "orientation: %u, renderMode: %d, renderFrameRate: %d",
            wndType, param.displayType, rotation, mirrorType, devideOrientation, 0, 0);
    // The engine's answer goes to the trace only, so callers can't learn of a refusal from this
    // result.
    return SDKERR_SUCCESS;
}

tagSDKERR NMXAdaptor::SetLocalDisplayType(uint32_t displayType) {
    const DeviceState& devices = GetDevices();
    // Only the display type is new. Mirroring and orientation are taken from the current device
    // settings, so that they are not lost.
    return RtcSetVideoRender(kLocalWindow, displayType, 0,
                             static_cast<uint32_t>(devices.m_camDetail.localMirrorType),
                             static_cast<uint32_t>(devices.m_userDeviceConfig.localRender.devideOrientation));
}

tagSDKERR NMXAdaptor::RtcSaveDevideDisplayType(uint32_t displayType) {
    // The exchange stores and compares in one step. If 1 is stored, a call with 2 stores 2 and
    // sends it, and a second call with 2 ends here.
    if (std::exchange(NmxSettings::Get().remoteDisplayType, displayType) == displayType)
        return SDKERR_SUCCESS;
    LOG_VALUES(Info, displayType);
    return RtcSetVideoRender(kRemoteWindow, displayType, 0, 0,
                             static_cast<uint32_t>(RemoteRender().devideOrientation));
}

tagSDKERR NMXAdaptor::RtcSaveDevideOrientation(uint32_t orientation) {
    // Only compares, unlike the method above, because `RtcSetVideoRender` stores the orientation
    // for the remote window.
    if (NmxSettings::Get().remoteOrientation == orientation) return SDKERR_SUCCESS;
    LOG_VALUES(Info, orientation);
    return RtcSetVideoRender(kRemoteWindow, static_cast<uint32_t>(RemoteRender().displayType), 0, 0,
                             orientation);
}

tagSDKERR NMXAdaptor::RtcSetCaptureRotation(uint32_t captureIndex, uint32_t captureRotation) {
    LOG_VALUES(Info, captureIndex, captureRotation);
    const SRTCCaptureParam param{captureIndex, captureRotation, 0};
    return NmxInformal(SDKERR_SUCCESS)
        .Call(&ISRTCInformal::setCaptureParam, &param)
        .Trace("setCaptureParam called.captureRotation: %u, userRotation: %d", captureRotation, 0);
}

/// Has no effect, because the engine rotates the display by itself.
tagSDKERR NMXAdaptor::RtcSetDisplayRotation() {
    return SDKERR_SUCCESS;
}

// Only logged: neither the engine nor the settings are changed.
void NMXAdaptor::RtcSetRenderMode(uint32_t renderMode) {
    LOG(Info) << "renderMode: " << renderMode;
}
int32_t NMXAdaptor::GetVideoRenderMode() {
    const auto engine = Nmx();
    // 0 is also the answer when there is no engine.
    return engine ? engine->getVideoRenderMode() : 0;
}
