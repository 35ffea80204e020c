// AuxSharePolicy: the application's requests for the user's own share. AuxOwnShare carries them out and
// handles the engine's answers.

#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "dataconf/ShareNotices.h"
#include "devicemgr/DeviceManager.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/CurrentStay.h"
#include "qvo/sdk/share_callbacks.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxSharePolicy.h"
#include "telemetry/UtEventNotify.h"
#include "told/UIDispatcher.h"
#include "util/LogValues.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

// ---- Starting ----

tagSDKERR AuxSharePolicy::StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index,
                                                uint32_t shareAudio, uint32_t shareStrategy,
                                                uint32_t isRestart) {
    LOG_VALUES(Info, shareHwnd, index, shareAudio, shareStrategy);
    // A user who is controlling remotely gives up control before sharing. If the release returns
    // anything but 0, that code is returned and m_own is not touched, so a share that is already
    // running stays as it is.
    if (m_remoteControl.IsControlling()) {
        if (const tagSDKERR result = m_remoteControl.Release(0)) {
            LOG(Error) << "Release Remote Control failed! ret: " << result;
            return result;
        }
    }
    // The window handle alone decides the kind: 0 means a screen, chosen by index, and other
    // values mean that window. A restart carries the stored time stamp, a new share carries 0.
    const AuxShareWish wish{.kind = shareHwnd != 0 ? AuxShareWish::kWindow : AuxShareWish::kScreen,
                            .shareHwnd = shareHwnd,
                            .index = index,
                            .shareAudio = shareAudio,
                            .shareStrategy = shareStrategy,
                            .timeStamp = isRestart ? m_settings.timeStamp : 0};
    // Only a change from one window to another goes through SwitchWindow. From window to screen,
    // from screen to window or with no share running, Start gets the wish.
    const bool isWindowShown = IsInSendScreenShare() && m_own.Wish().kind == AuxShareWish::kWindow;
    if (!isWindowShown || shareHwnd == 0) return m_own.Start(wish);
    return m_own.SwitchWindow(wish);
}

tagSDKERR AuxSharePolicy::StartCameraShare(uint32_t index, uint32_t shareAudio, uint32_t shareStrategy) {
    LOG_VALUES(Info, index, shareAudio, shareStrategy);
    const auto& cameras = DeviceManager::GetInstance().m_camDetail.deviceList;
    if (cameras.empty()) {
        LOG(Error) << "cam device is empty";
        return SDKERR_DEVICE_NOT_FOUND;
    }
    // The list is not empty here, so entry 0 exists as a fallback. With two cameras, index 1 takes
    // the second, and index 5 takes the first.
    const DeviceBaseInfo& camera = cameras[index < cameras.size() ? index : 0];
    return m_own.Start({.kind = AuxShareWish::kCamera,
                        .index = index,
                        .shareAudio = shareAudio,
                        .shareStrategy = shareStrategy,
                        .cameraName = camera.name,
                        .cameraPath = camera.devicePath});
}

void AuxSharePolicy::SetCastShareParam(const tagQvoCastShareConfig* config) {
    // config is read at once, so it must not be null. As nothing is returned, the start goes
    // through StartAndTell, whereas the camera start returns the result of Start to its caller.
    LOG(Info) << "param->width = " << config->width << ", param->height = " << config->height;
    m_own.StartAndTell({.kind = AuxShareWish::kCast, .shareAudio = config->shareAudio, .cast = *config});
}

void AuxSharePolicy::StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor,
                                     uint32_t shareAudio, uint32_t shareStrategy, uint32_t isRestart) {
    LOG_VALUES(Info, width, height, isPrimaryMonitor, shareAudio, shareStrategy);
    // A whiteboard has its own time stamp, which HandleOwnWhiteBoard stores when the engine lists
    // the board. It is kept apart from m_settings.timeStamp, so restarting one does not reuse the
    // stamp of the other.
    m_own.StartAndTell({.kind = AuxShareWish::kWhiteBoard,
                        .shareAudio = shareAudio,
                        .shareStrategy = shareStrategy,
                        .timeStamp = isRestart ? m_settings.whiteBoardTimeStamp : 0,
                        .width = width,
                        .height = height,
                        .isPrimaryMonitor = isPrimaryMonitor});
}

// ---- Results ----

void AuxSharePolicy::StartScreenShareNotify(tagSDKERR result) {
    m_own.OnScreenAnswer(result);
}
void AuxSharePolicy::HandleStartShareTimerOutNotify() {
    m_own.OnTimeOut();
}

// Reports success unconditionally, so it belongs after a start that worked. Kinds other than
// camera and window count as a screen: kCast, for example, is sent as 1.
void AuxSharePolicy::StartScreenShareTrack() {
    /// The numbers of shares in usage events.
    enum UtShareType : int32_t { UT_SHARE_SCREEN = 1, UT_SHARE_WINDOW = 3, UT_SHARE_CAMERA = 4 };
    const AuxShareWish::Kind kind = m_own.Wish().kind;
    UtEventNotify::AddUtEventDataShare(
        {.eventName = "ut_event_sdk_start_data_share",
         .confId = m_confId,
         .isSuccess = true,
         .shareType = kind == AuxShareWish::kCamera   ? UT_SHARE_CAMERA
                      : kind == AuxShareWish::kWindow ? UT_SHARE_WINDOW
                                                      : UT_SHARE_SCREEN,
         .isSender = true,
         .captureType = static_cast<int32_t>(DataLogicManager::GetInstance().GetCaptureType())});
}

void AuxSharePolicy::UpdateShare() {
    LOG(Info) << "update share. timestamp: " << m_settings.timeStamp;
    NMXAdaptor::AuxUpdateShare(m_settings.timeStamp);
}

tagQvoScreenShareInfo AuxSharePolicy::OwnShareInfo() const {
    tagQvoScreenShareInfo info{};
    info.confHandle = m_confHandle;
    info.selfUserId = info.shareUserId = m_selfUserId;
    info.isSupportShareStrategy = 1;
    DescribeSharer(m_selfUserId, info);
    return info;
}

// ---- Stopping. This also drops a share that was to be restored after a break ----

void AuxSharePolicy::StopShare() {
    // The wish is dropped before the share is stopped, so nothing that runs during the stop finds
    // it still there to restore.
    constexpr bool kIsWhiteBoard = false;
    CurrentWishes().ForgetShare(kIsWhiteBoard);
    m_own.Stop(kIsWhiteBoard);
}
void AuxSharePolicy::StopWhiteBoard() {
    constexpr bool kIsWhiteBoard = true;
    CurrentWishes().ForgetShare(kIsWhiteBoard);
    m_own.Stop(kIsWhiteBoard);
}

tagSDKERR AuxSharePolicy::StopOwnAnnotation() {
    // Participants have asked to draw on the user's layer.
    const bool isLayerForParticipants = !m_annotationAskers.empty();
    if (IsLayerAwaited(m_selfUserId) && !isLayerForParticipants) StopShareAnnotation(m_selfUserId);
    // With no annotation of the user's, there is nothing to stop: the answer is success, and the
    // application is not told.
    if (!m_annoStatusSet.contains(m_selfUserId) && !IsAnnotating(m_selfUserId)) return SDKERR_SUCCESS;
    StopAnnoProc(m_selfUserId);
    const tagSDKERR result = StopShareAnnotation(m_selfUserId);
    // The application hears status 0 even if closing the layer returned an error; the error goes
    // to the caller.
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnUserAnnoStatusNotify, m_selfUserId, 0u);
    // Participants who asked to draw still need the layer, so it is opened again. The caller gets
    // the result of the stop, not of this start.
    if (isLayerForParticipants) StartShareAnnotation(m_selfUserId);
    return result;
}

// ---- The computer's sound, which belongs to a share ----

tagSDKERR AuxSharePolicy::ShareAudio(uint32_t isOpen) {
    return m_own.ShareAudio(isOpen);
}

void AuxSharePolicy::OnShareAudioResult(bool isSharing, int32_t engineResult) {
    const tagSDKERR result = ErrorCodeConvert(static_cast<uint32_t>(engineResult));
    LOG(Info) << "isSharing: " << isSharing << ", result: " << result;
    if (!isSharing) {
        // An answer to switching off can arrive after the user has switched the sound on again.
        // TakeSoundOffUnconfirmed comes first in the condition, so it runs for each such answer,
        // whether or not the computer is heard.
        const bool isOnAgain = m_own.TakeSoundOffUnconfirmed() && share::IsComputerHeard();
        if (isOnAgain) return LOG(Info) << "the user has shared it again since";
        return Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnShareAudioNotify, result,
                    QVOSDK::SHARE_AUDIO_OFF);
    }
    // A share that has not begun yet asks for its sound later.
    if (!m_own.IsShown() || !m_own.Wish().shareAudio) return;
    // An engine error does not count if the computer is already heard: SwitchShareSound then runs,
    // and its result is reported. If the computer is not heard, the switch is left out and the
    // engine's error is reported.
    const bool isAllowed = result == SDKERR_SUCCESS || share::IsComputerHeard();
    const tagSDKERR outcome = isAllowed ? SwitchShareSound(true) : result;
    m_own.SetSoundRefused(outcome != SDKERR_SUCCESS);
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnShareAudioNotify, outcome, QVOSDK::SHARE_AUDIO_ON);
}

// ---- Settings ----

void AuxSharePolicy::SetShareStrategy(uint32_t shareStrategy) {
    LOG_VALUES(Info, shareStrategy);
    m_own.SetStrategy(shareStrategy);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_SHARE_STRATEGY, shareStrategy);
}

void AuxSharePolicy::EnableRecordCallback() {
    LOG(Info) << "enable record callback";
    m_settings.isRecordCallbackEnabled = true;
    m_recordAgain.After(NMXAdaptor::SetRecordCallback(ShareFollower::Get().GetRecordCallback()));
}
void AuxSharePolicy::DisableRecordCallback() {
    LOG(Info) << "diasble record callback";
    m_settings.isRecordCallbackEnabled = false;
    // The repeater stops before the callback is cleared. Otherwise a repeat still waiting could
    // set the callback again.
    m_recordAgain.Stop();
    NMXAdaptor::SetRecordCallback(nullptr);
}
