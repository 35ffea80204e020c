// DeviceManager: how the user's own picture is captured, turned and displayed.

#include <utility>

#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/CurrentConf.h"
#include "qvo/notifications.h"
#include "qvo/sdk/quality_records.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

/// A desktop platform with foldable computers. There, windows are padded where the picture does not fill
/// them.
constexpr int32_t kPaddedPlatform = 10;
constexpr int32_t kPaddedDisplay = 1;
constexpr int32_t kFittedDisplay = 2;

constexpr QvoWindowHandle kInvalidWindow = 0xFFFFFFFF;  // the invalid handle, if it was passed in 32 bits
enum WindowType : uint32_t { WINDOW_LOCAL = 0, WINDOW_REMOTE = 1, WINDOW_PREVIEW = 3 };

}  // namespace

// ---- How the camera is held ----

tagSDKERR DeviceManager::SetCamOrient(int32_t orientType) {
    // The orientation is remembered even if the camera is closed, and the answer is then success.
    // Rotations are worked out for an open camera only, because they depend on which side it faces
    // and on whether there is a conference.
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    const uint32_t camera = m_camDetail.CurrentIndex();
    LOG(Info) << "SetCamOrient in oriType : " << orientType << "cameraOn:" << m_camDetail.status.load()
              << ",curUsingIndex:" << camera;
    m_camDetail.orientType = orientType;
    if (!m_camDetail.IsOpen()) return SDKERR_SUCCESS;

    const auto info =
        PublicUtil::GetVideoSetInfo(orientType, IsFrontCamera(camera), CurrentConf() != nullptr);
    LOG(Info) << " GetVideoSetInfo, captureRotation is : " << info.captureRotation
              << " displayRotation is : " << info.displayRotation;
    // Stored before the engine is asked, so the settings hold the new rotations even if it refuses
    // them.
    m_userDeviceConfig.captureRotation = info.captureRotation;
    m_userDeviceConfig.displayRotation = info.displayRotation;
    const tagSDKERR result = m_devicePolicy->SetCamOrient(camera, info);
    LOG(Info) << "set cam orient ret:" << result;
    return result;
}

tagSDKERR DeviceManager::SetCamRotation(uint32_t rotation) {
    // The rotation is kept even without an engine. hasBeenTurned can only become true here: 90
    // sets it, and a later 0 leaves it set. The engine is told for a closed camera too, but
    // telemetry is sent only for an open one.
    m_camDetail.localRotation = rotation;
    m_camDetail.hasBeenTurned |= rotation != 0;
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    const tagSDKERR result = m_devicePolicy->SetCamRotation(m_camDetail.CurrentIndex(), rotation);
    if (m_camDetail.IsOpen()) UtEventNotify::AddUtEventMirrorOrRotationParam("rotate", 0, rotation);
    LOG(Info) << "set cam rotation ret:" << result << ", rotation: " << rotation;
    return result;
}

tagSDKERR DeviceManager::SwitchCamera(bool isFoldStateChanged) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    SwitchDevicePolicy();
    const size_t cameraCount = m_camDetail.deviceList.size();
    LOG(Info) << "foldStatus: " << m_foldState << ", isFoldStateChanged: " << isFoldStateChanged
              << ", deviceList size: " << cameraCount << ", curUsingPosition: " << m_camDetail.position;
    if (!IsMobilePlatform()) {
        LOG(Error) << "Only mobile support this operate";
        return SDKERR_MOBILE_ONLY;
    }
    if (!m_camDetail.IsOpen() || !CurrentConf()) {
        LOG(Error) << "Camera is not open";
        return SDKERR_FAILED;
    }
    if (cameraCount <= 1) {
        LOG(Error) << "No camera can use, camera list size is: " << cameraCount;
        return SDKERR_DEVICE_NOT_FOUND;
    }

    constexpr uint32_t kBack = 0;
    constexpr uint32_t kFront = 1;
    // Only index 1 counts as the front. From 1 the switch goes to 0, and from any other index,
    // such as 2, it goes to 1. A third camera is therefore never chosen here.
    const uint32_t camera = m_camDetail.CurrentIndex() == kFront ? kBack : kFront;
    // Set before the camera is opened, so the settings already hold the mirroring of the side that
    // is about to be shown. SetRenderMirrorPolicy keeps one value for each side.
    m_userDeviceConfig.localRender.mirrorType =
        camera == kFront ? m_camDetail.frontMirrorType : m_camDetail.backMirrorType;
    const tagSDKERR result =
        OpenThroughGate(QVO_DEVICE_CAMERA, [&] { return m_devicePolicy->SwitchCamera(camera); });
    // The index changes only after success; after a failure CurrentIndex still names the old
    // camera. The position is reset because it was kept for the camera used before.
    if (result == SDKERR_SUCCESS) {
        m_camDetail.Use(camera);
        m_camDetail.position = QVO_CAMERA_UNKNOWN;
    }
    return result;
}

tagSDKERR DeviceManager::MediaSetFoldState(int32_t foldState) {
    constexpr int32_t kLastFoldState = VESK_FOLD_STATE_3;
    // A state outside the known range is answered with success and does not replace the kept one.
    if (foldState <= 0 || foldState > kLastFoldState) return SDKERR_SUCCESS;
    const int32_t oldState = std::exchange(m_foldState, foldState);
    const bool isPadded = PublicUtil::GetPlatformType() == kPaddedPlatform;
    const bool isHalfFolded = oldState == VESK_FOLD_STATE_2 || foldState == VESK_FOLD_STATE_2;
    // The camera stays if the state is unchanged, or if both states are known and neither is
    // VESK_FOLD_STATE_2. A move from VESK_FOLD_STATE_3 to VESK_FOLD_STATE_2, or from unknown to
    // VESK_FOLD_STATE_3, goes on to the switch. On the padded platform every accepted state goes
    // on, even a repeated one.
    const bool keepsCamera = oldState == foldState || (oldState != VESK_FOLD_STATE_UNKNOWN && !isHalfFolded);
    if (keepsCamera && !isPadded) return SDKERR_SUCCESS;

    // Asked for before SwitchCamera, which decides by the size of the camera list.
    GetDeviceInfoFromUlx(QVO_DEVICE_CAMERA);
    if (isPadded) ReportCameraState();
    UtEventNotify::AddUtEventFoldState(foldState);
    LOG(Info) << "Back Camera.isFront: " << IsFrontCamera(m_camDetail.CurrentIndex());
    return SwitchCamera(true);
}

// ---- Windows ----

VideoRenderSetting& DeviceManager::GetVideoRenderSetting(int32_t renderType) {
    // Returns the kept setting itself and not a copy, so callers change it in place. Every type
    // other than local and remote ends up at the preview.
    return renderType == RENDER_LOCAL    ? m_userDeviceConfig.localRender
           : renderType == RENDER_REMOTE ? m_userDeviceConfig.remoteRender
                                         : m_userDeviceConfig.previewRender;
}

tagSDKERR DeviceManager::CreateRender(uint32_t count, const tagQvoVideoWndBasicInfo* windows) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    if (!windows || count == 0) {
        LOG(Error) << "param err.";
        return SDKERR_INVALID_ARGUMENT;
    }
    SwitchDevicePolicy();
    LOG(Info) << "set video window count:" << count;
    tagSDKERR result = SDKERR_SUCCESS;
    // One bad window does not stop the others. The first error is returned: results of success,
    // error A and error B give A. A window with an invalid handle is logged and skipped and does
    // not count as an error, so a list of only such windows gives success.
    for (uint32_t i = 0; i < count; ++i) {
        const tagQvoVideoWndBasicInfo& window = windows[i];
        LOG(Info) << "renderview[" << i << "]  = " << window.renderView << ", SizeType: " << window.wndType
                  << ", displayType" << window.displayType;
        // Where handles are wider than 32 bits, these are two different numbers, so both have to
        // be tested. A handle of 0 passes, which ResetPreViewRender needs.
        if (window.render == ~QvoWindowHandle{0} || window.render == kInvalidWindow) {
            LOG(Error) << "videoWndInfo[" << i << "] error: render = " << window.render;
            continue;
        }
        const tagSDKERR windowResult = CreateRender(window);
        if (result == SDKERR_SUCCESS) result = windowResult;
    }
    return result;
}

tagSDKERR DeviceManager::CreateRender(const tagQvoVideoWndBasicInfo& window) {
    // Every type other than 0 and 1 is treated as a preview, so 2 is handled like 3.
    const RenderType renderType = window.wndType == WINDOW_LOCAL    ? RENDER_LOCAL
                                  : window.wndType == WINDOW_REMOTE ? RENDER_REMOTE
                                                                    : RENDER_PREVIEW;
    VideoRenderSetting& setting = GetVideoRenderSetting(renderType);
    setting.render = window.render;
    if (renderType != RENDER_PREVIEW) setting.displayType = kPaddedDisplay;
    // On this platform a local or a preview window sets the display type of both, so the two stay
    // alike. Elsewhere a preview keeps the display type it had.
    if (renderType != RENDER_REMOTE && PublicUtil::GetPlatformType() == kPaddedPlatform) {
        LOG(Info) << "ostrel pc, use RATIO_PAD";
        m_userDeviceConfig.previewRender.displayType = kPaddedDisplay;
        m_userDeviceConfig.localRender.displayType = kPaddedDisplay;
    }
    return CreateRenderWithSavedSetting(renderType);
}

tagSDKERR DeviceManager::CreateRenderWithSavedSetting(int32_t renderType) {
    const VideoRenderSetting& setting = GetVideoRenderSetting(renderType);
    // Comes before the engine check, so the helper learns of the local window even while there is
    // no engine.
    if (renderType == RENDER_LOCAL) CallbackToQvosdkHelper::InitLocalRender(setting.render);
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    return m_devicePolicy->CreateRender(renderType, setting);
}

void DeviceManager::ResetPreViewRender() {
    // Copied before the loop, because creating the window with handle 0 overwrites the stored
    // handle.
    const QvoWindowHandle render = m_userDeviceConfig.previewRender.render;
    LOG(Info) << "foldStatus: " << m_foldState << ", render: " << render;
    if (!render) return;
    // The preview is first given handle 0 and then its own again, so the engine sees a change of
    // window and not the same one twice.
    for (const QvoWindowHandle handle : {QvoWindowHandle{0}, render}) {
        const tagQvoVideoWndBasicInfo window{WINDOW_PREVIEW, handle, 0, 0};
        CreateRender(1, &window);
    }
}

void DeviceManager::SetDisplayType(int32_t renderType, int32_t displayType) {
    if (!HasPolicy()) return;
    LOG(Info) << "SetDisplayType videoWndType: " << renderType << " displayType: " << displayType;
    // Other types are ignored here, because GetVideoRenderSetting would take them for the preview.
    // The value is only stored; CreateRenderWithSavedSetting hands it to the engine.
    if (renderType == RENDER_LOCAL || renderType == RENDER_REMOTE) {
        GetVideoRenderSetting(renderType).displayType = displayType;
    }
}

void DeviceManager::ResetDisplayType() {
    m_userDeviceConfig.localRender.displayType = kFittedDisplay;
    m_userDeviceConfig.remoteRender.displayType = kPaddedDisplay;
}

// A desktop position has one mirror setting and goes to SetLocalMirrorType. Front and back each
// keep their own, and other positions are ignored. Telemetry is sent before these tests, so it
// also covers a request that is then ignored.
void DeviceManager::SetRenderMirrorPolicy(int32_t position, int32_t mirrorType) {
    if (m_camDetail.IsOpen()) UtEventNotify::AddUtEventMirrorOrRotationParam("mirror", mirrorType, 0);
    if (position == QVO_CAMERA_DESKTOP) return SetLocalMirrorType(mirrorType);
    if (position != QVO_CAMERA_BACK && position != QVO_CAMERA_FRONT) return;
    if (!m_devicePolicy) return;
    SwitchDevicePolicy();

    const bool isFront = position == QVO_CAMERA_FRONT;
    (isFront ? m_camDetail.frontMirrorType : m_camDetail.backMirrorType) = mirrorType;
    // A setting for the side that is not in use is only remembered. With the back camera in use, a
    // new front mirroring changes frontMirrorType but not the picture; SwitchCamera applies it
    // later.
    if (isFront != IsFrontCamera(m_camDetail.CurrentIndex())) return;
    VideoRenderSetting& local = m_userDeviceConfig.localRender;
    local.mirrorType = mirrorType;
    m_devicePolicy->SetVideoRender({RENDER_LOCAL, local.displayType, mirrorType, 0});
}

void DeviceManager::SetLocalMirrorType(int32_t mirrorType) {
    if (!m_devicePolicy) return;
    SwitchDevicePolicy();
    m_camDetail.localMirrorType = mirrorType;
    m_userDeviceConfig.localRender.mirrorType = mirrorType;
    m_devicePolicy->SetVideoRender({RENDER_LOCAL, kPaddedDisplay, mirrorType, 0});
}

tagSDKERR DeviceManager::SetRemoteVideoRender(const QVOSDK::tagRemoteVideoRenderInfo& info) {
    return KeepAndTell(m_userDeviceConfig.remoteRender.devideOrientation, info.orientation,
                       &IDevicePolicy::SetRemoteOrientation);
}

void DeviceManager::SetVideoRenderExt(int32_t mode) {
    // Without external capture the mode is dropped and not kept for later. ResetVideoRenderExt
    // comes through here too, so it changes nothing while external capture is off.
    if (m_extCapture.enable) m_extCapture.renderMode = mode;
}

void DeviceManager::ResetVideoRenderExt() {
    SetVideoRenderExt(ThridExtCaptureSetting().renderMode);
}

int32_t DeviceManager::GetVideoRenderMode() {
    if (!m_devicePolicy) return 0;
    SwitchDevicePolicy();
    return m_devicePolicy->GetVideoRenderMode();
}

void DeviceManager::SetVideoPreview(QvoWindowHandle view) {
    if (!HasPolicy()) return;
    SwitchDevicePolicy();
    m_devicePolicy->SetVideoPreview(view);
}

tagSDKERR DeviceManager::SetCameraSharePreview(QvoWindowHandle render, uint32_t cameraIndex) {
    // A window starts the preview for sharing and 0 ends it. The flag is true exactly while no
    // such window is set, whatever the engine answers.
    m_bCamPreviewSelectable = render == 0;
    if (render) {
        // Repeats that are still waiting are cancelled before the engine shows the camera in the
        // new window, so a late one cannot interfere with it.
        m_checkAgain.Stop();
        m_previewAgain.Stop();
    }
    const tagSDKERR result = NMXAdaptor::RtcSetCameraSharePreview(render, cameraIndex);
    // The normal preview comes back only after the engine was told to let go of the window.
    if (render == 0) RestorePreview();
    return result;
}

// ---- Where pictures come from, and how large they are sent ----

tagSDKERR DeviceManager::SetExternalVideoCapture(bool enable) {
    // The wish is stored even without a policy. A repeated call still reaches the engine, but only
    // a real change goes on to the camera.
    const bool isNew = std::exchange(m_extCapture.enable, enable) != enable;
    if (!HasPolicy()) return 1;
    const tagSDKERR result = m_devicePolicy->SetExternalVideoCapture(enable);
    if (!isNew) return result;
    if (!enable) {
        // The user wanted to be seen in the application's pictures only.
        if (m_camDetail.status == kCameraHeldBack) m_camDetail.status = kDeviceClosed;
        // Runs after a camera that was held back has been marked as closed. The other way round,
        // FollowBackground could take it for one waiting for a virtual background and reopen it.
        // It can also change the status itself, so the test below reads the status afterwards.
        FollowBackground();
        if (m_currentPolicy == POLICY_RTC && CurrentConf() && m_camDetail.status == kDeviceOpen) {
            // This engine sends the camera's pictures again only after the camera was closed.
            m_devicePolicy->SetDefaultCapture();
            ReopenCamera();
        }
    } else if (result != SDKERR_SUCCESS && CurrentConf() && m_camDetail.IsToStayOpen()) {
        // If the engine refuses the application's pictures, a camera that is meant to be on is
        // held back in a conference, so that its own pictures do not go out instead.
        HoldCameraBack();
        NoticeCameraState(m_camDetail.status);
    }
    return result;
}

tagSDKERR DeviceManager::SupportMaxStream(bool isDataShare) {
    // Before the start, the adaptor keeps the setting for the engine.
    if (!m_devicePolicy) return NMXAdaptor::SupportMaxStream(isDataShare);
    return m_devicePolicy->SupportMaxStream(isDataShare);
}

tagSDKERR DeviceManager::SetExtCaptureInput(const ExtVideoFrameInfo& frame) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    // The usual path: the frame goes straight to the engine. Only a frame that arrives while the
    // camera is held back for external capture opens the camera first.
    if (!m_extCapture.enable || m_camDetail.status != kCameraHeldBack) {
        return m_devicePolicy->SetExtCaptureInput(frame);
    }
    // With POLICY_RTC, HidingState answers QVO_BG_READY for external capture only while this flag
    // is set. It therefore covers just the opening of the camera for this frame and is cleared
    // before the result is looked at.
    m_hasOwnPicture = true;
    tagSDKERR result = OpenCameraAt(m_camDetail.CurrentIndex());
    m_hasOwnPicture = false;
    if (result == SDKERR_SUCCESS) result = m_devicePolicy->SetExtCaptureInput(frame);
    if (result == SDKERR_SUCCESS) {
        m_camDetail.isFailing = false;
        SetUpOpenCamera();
    } else {  // the engine would send the camera's pictures
        StopCamera();
        // Back to waiting, so the next frame tries the whole opening again. If StopCamera did not
        // close the camera, the status stays open and the notices below still go out.
        if (!m_camDetail.IsOpen()) m_camDetail.status = kCameraHeldBack;
    }
    if (m_camDetail.IsOpen()) {
        NoticeCameraState(m_camDetail.status);
        NotifyCameraState(m_camDetail.StateForApplication());
    }
    return result;
}

// ---- What the user hides: the room, or everything but the application's pictures ----

tagQvoBgTypeErr DeviceManager::HidingState() {
    // External capture is looked at first and hides the virtual background from this answer. If
    // nothing is to be hidden, the state is QVO_BG_READY. With a virtual background the engine is
    // asked, so m_devicePolicy must not be null then; FollowBackground tests that before it calls.
    if (m_extCapture.enable) {
        // The RTC engine sends the camera's pictures until the application delivers one.
        const bool isHidden =
            m_currentPolicy == POLICY_RTC ? m_hasOwnPicture : NMXAdaptor::IsVideoCaptureExternal();
        return isHidden ? QVO_BG_READY : QVO_BG_LOADING;
    }
    const bool isRoomHidden = m_userDeviceConfig.virtualBackgroundMode != 0;
    return isRoomHidden ? m_devicePolicy->GetBackgroudProcessResult() : QVO_BG_READY;
}

void DeviceManager::ReopenCamera() {
    OpenCamera(kDeviceOpen, true);
    NotifyCameraState(m_camDetail.StateForApplication());  // the user has not switched it
}

void DeviceManager::FollowBackground() {
    // Does nothing with external capture, because then the virtual background does not decide
    // whether the camera may be seen.
    if (!m_devicePolicy || !CurrentConf() || m_extCapture.enable || !m_camDetail.IsToStayOpen()) return;
    const tagQvoBgTypeErr state = HidingState();
    const bool isHeldBack = m_camDetail.status == kCameraHeldBack;
    // A camera held back waits while the state is QVO_BG_LOADING, reopens once a virtual
    // background is ready, and becomes closed if it failed or the mode is 0. A camera that is not
    // held back is held back for every state other than QVO_BG_READY and otherwise left alone.
    if (isHeldBack && state == QVO_BG_LOADING) return;
    // Who no longer hides the room has not asked to be filmed in it: the user sees a closed camera.
    const bool isRoomHidden = m_userDeviceConfig.virtualBackgroundMode != 0 && state == QVO_BG_READY;
    if (isHeldBack && !isRoomHidden) {
        m_camDetail.status = kDeviceClosed;
    } else if (isHeldBack) {
        ReopenCamera();
    } else if (state != QVO_BG_READY) {
        HoldCameraBack();
        NoticeCameraState(m_camDetail.status);
    }
}

/// A picture that cannot be read has been reported already.
void DeviceManager::ReportMissingBackground() {
    // HidingState would speak of the application's pictures here and not of the background.
    // Otherwise QVO_BG_LOADING is reported like a failure. With a virtual background set, the
    // caller has to make sure that there is an engine.
    if (m_extCapture.enable) return;
    const tagQvoBgTypeErr state = HidingState();
    if (state != QVO_BG_READY && state != QVO_BG_FAILED_8)
        MsgCenter::NotifyUI(UIMSG_NOTIFY_BP_RESULT_NOTIFY, state);
}

tagSDKERR DeviceManager::GetCapture(uint32_t index, uint32_t* maxCap) {
    if (!HasPolicy()) return SDKERR_FAILED;
    SwitchDevicePolicy();
    return m_devicePolicy->GetCapture(index, maxCap);
}

tagSDKERR DeviceManager::SetVideoResolutionMode(int32_t mode) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    // The engine takes the mode together with the bandwidth, the video type and the H.265 switch.
    // SetCorpResourceInfo sends the same four with the kept mode, so the two can be called in
    // either order. Without an engine neither keeps its values.
    m_userDeviceConfig.videoResolutionMode = mode;
    return Tell(&IDevicePolicy::SetVideoResolutionMode, mode, m_userDeviceConfig.maxBandWidth,
                m_userDeviceConfig.corpVideoType, m_userDeviceConfig.h265.enable);
}

tagSDKERR DeviceManager::SetCorpResourceInfo(const MaxBandWidthConfig& maxBandWidth, const H265Config& h265,
                                             int32_t corpVideoType) {
    if (!m_devicePolicy) return SDKERR_MEDIA_NOT_READY;
    m_userDeviceConfig.maxBandWidth = maxBandWidth;
    m_userDeviceConfig.h265 = h265;
    m_userDeviceConfig.corpVideoType = corpVideoType;
    m_devicePolicy->SetVideoResolutionMode(m_userDeviceConfig.videoResolutionMode, maxBandWidth,
                                           corpVideoType, h265.enable);
    // Only this answer is returned; the result of the resolution call above is dropped.
    return m_devicePolicy->SetEnableH265(h265);
}

tagSDKERR DeviceManager::SetDefPicPath(const char* path) {
    // A refused path leaves the earlier picture in place. An accepted one is only stored, without
    // a test whether the file exists.
    if (!path || !*path) return SDKERR_INVALID_ARGUMENT;
    LOG(Info) << " default image " << LogStream::FilterWord(path);
    m_camDetail.defaultCapturePath = path;
    return SDKERR_SUCCESS;
}
