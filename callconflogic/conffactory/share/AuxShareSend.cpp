// The user's own share over the auxiliary stream, as the application asks for it. The engine captures and
// encodes; AuxOwnShare has what becomes of it.

#include "confctrl/CurrentStay.h"
#include "conffactory/share/AuxCall.h"
#include "conffactory/share/AuxSharePolicy.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/UIDispatcher.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/sdk/share_callbacks.h"
#include "util/LogValues.h"
#include "util/ResultCodes.h"
#include "util/UtEventNotify.h"

using namespace sorvik::nmx;
using This = AuxSharePolicy;
using Notify = QVOSDK::IQvoPrivateConfShareNotifyCallback;

// ---- Starting ----

tagSDKERR This::StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                      uint32_t shareStrategy, uint32_t isRestart) {
    LOG_VALUES(Info, shareHwnd, index, shareAudio, shareStrategy);
    // Whoever shares cannot go on controlling somebody else's screen, so that control is released
    // first; 0 means whoever is controlled. If the release fails, no share is started and its
    // error is the answer.
    if (m_remoteControl.IsControlling()) {
        if (const tagSDKERR result = m_remoteControl.Release(0)) {
            LOG(Error) << "Release Remote Control failed! ret: " << result;
            return result;
        }
    }
    // The window handle decides the kind: 0 means a whole screen, anything else that window. A
    // restart carries the time stamp kept in the settings, a new share carries 0.
    const AuxShareWish wish{.kind = shareHwnd != 0 ? AuxShareWish::kWindow : AuxShareWish::kScreen,
                            .shareHwnd = shareHwnd,
                            .index = index,
                            .shareAudio = shareAudio,
                            .shareStrategy = shareStrategy,
                            .timeStamp = isRestart ? m_settings.timeStamp : 0};
    // Only a change from one window to another is a switch. With window A shown, asking for window
    // B goes to SwitchWindow; asking for a screen, or for B while a screen is shown, goes through
    // Start.
    const bool isWindowShown = IsInSendScreenShare() && m_own.Wish().kind == AuxShareWish::kWindow;
    if (!isWindowShown || shareHwnd == 0) return m_own.Start(wish);
    return m_own.SwitchWindow(wish);
}

tagSDKERR This::StartCameraShare(uint32_t index, uint32_t shareAudio, uint32_t shareStrategy) {
    LOG_VALUES(Info, index, shareAudio, shareStrategy);
    const auto& cameras = DeviceManager::GetInstance().m_camDetail.deviceList;
    if (cameras.empty()) {
        LOG(Error) << "cam device is empty";
        return SDKERR_DEVICE_NOT_FOUND;
    }
    // An index beyond the list falls back to the first camera: with two cameras, index 5 gives the
    // name and path of camera 0. The list is known not to be empty here, so element 0 exists. The
    // wish itself still carries the index as asked.
    const DeviceBaseInfo& camera = cameras[index < cameras.size() ? index : 0];
    return m_own.Start({.kind = AuxShareWish::kCamera,
                        .index = index,
                        .shareAudio = shareAudio,
                        .shareStrategy = shareStrategy,
                        .cameraName = camera.name,
                        .cameraPath = camera.devicePath});
}

void This::SetCastShareParam(const tagQvoCastShareConfig* config) {
    LOG(Info) << "param->width = " << config->width << ", param->height = " << config->height;
    // This method returns nothing, so StartAndTell is used in place of Start, whose result would
    // be lost here. The configuration is read at once and must not be null.
    m_own.StartAndTell({.kind = AuxShareWish::kCast, .shareAudio = config->shareAudio, .cast = *config});
}

void This::StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor, uint32_t shareAudio,
                           uint32_t shareStrategy, uint32_t isRestart) {
    LOG_VALUES(Info, width, height, isPrimaryMonitor, shareAudio, shareStrategy);
    // The whiteboard has a time stamp of its own, apart from that of the other shares, so
    // restarting one does not pick up the stamp of the other.
    m_own.StartAndTell({.kind = AuxShareWish::kWhiteBoard,
                        .shareAudio = shareAudio,
                        .shareStrategy = shareStrategy,
                        .timeStamp = isRestart ? m_settings.whiteBoardTimeStamp : 0,
                        .width = width,
                        .height = height,
                        .isPrimaryMonitor = isPrimaryMonitor});
}

// ---- How it went ----

void This::StartScreenShareNotify(tagSDKERR result) {
    m_own.OnScreenAnswer(result);
}
void This::HandleStartShareTimerOutNotify() {
    m_own.OnTimeOut();
}

void This::StartScreenShareTrack() {
    /// As usage events number what is shared.
    enum UtShareType : int32_t { UT_SHARE_SCREEN = 1, UT_SHARE_WINDOW = 3, UT_SHARE_CAMERA = 4 };
    // Only camera and window have a number of their own below. Every other kind is counted as a
    // screen, so a cast is reported as 1.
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

void This::UpdateShare() {
    LOG(Info) << "update share. timestamp: " << m_settings.timeStamp;
    // Sends the stamp as it stands in the settings, the same one a restarted screen or window
    // share takes up.
    NMXAdaptor::AuxUpdateShare(m_settings.timeStamp);
}

tagQvoScreenShareInfo This::OwnShareInfo() const {
    tagQvoScreenShareInfo info{};
    info.confHandle = m_confHandle;
    // The record names both the user it is meant for and the one who shares. For the user's own
    // share they are the same person.
    info.selfUserId = info.shareUserId = m_selfUserId;
    info.isSupportShareStrategy = 1;
    // Called once the ids are in place; it adds what is known of the sharer to the same record.
    // Fields that nobody sets stay zero from the initialisation above.
    DescribeSharer(m_selfUserId, info);
    return info;
}

// ---- Stopping. What was to begin again after a break is not wanted any more either ----

void This::StopShare() {
    // Both steps have to get the same flag, or one kind of share would be forgotten and the other
    // stopped. StopWhiteBoard differs in nothing but this value.
    constexpr bool kIsWhiteBoard = false;
    ForgetKeptShare(kIsWhiteBoard);
    m_own.Stop(kIsWhiteBoard);
}
void This::StopWhiteBoard() {
    constexpr bool kIsWhiteBoard = true;
    ForgetKeptShare(kIsWhiteBoard);
    m_own.Stop(kIsWhiteBoard);
}

void This::ForgetKeptShare(bool isWhiteBoard) {
    CurrentWishes().ForgetShare(isWhiteBoard);
}

void This::StopOwnAnnotation() {
    // Without an entry for the user nothing is stopped and the application hears nothing, so this
    // may be called when no annotation is running.
    if (!m_annoStatusSet.contains(m_selfUserId)) return;
    StopAnnoProc(m_selfUserId);
    NMXAdaptor::RtcStopIndAnno(RtcUserIdOf(m_selfUserId));
    // Told last, after the local state and the engine have been dealt with; the 0 is the status
    // that goes with the stop.
    Tell(&Notify::OnUserAnnoStatusNotify, m_selfUserId, 0u);
}

// ---- The computer's sound, which goes with a share ----

tagSDKERR This::ShareAudio(uint32_t isOpen) {
    return m_own.ShareAudio(isOpen);
}

void This::OnShareAudioResult(bool isSharing, int32_t engineResult) {
    // The engine's code is signed while the conversion takes an unsigned one. The converted result
    // goes to the application whether the sound went on or off.
    const tagSDKERR result = ErrorCodeConvert(static_cast<uint32_t>(engineResult));
    LOG(Info) << "isSharing: " << isSharing << ", result: " << result;
    // The end of the sound is told in any case, even if the share it belonged to is gone.
    if (!isSharing) return Tell(&Notify::OnShareAudioNotify, result, QVOSDK::SHARE_AUDIO_OFF);
    // The engine answers later, and by then the share may have been stopped, or replaced by one
    // without sound. Such a late answer is dropped: nothing is switched and nothing told.
    if (!m_own.IsWanted() || !m_own.Wish().shareAudio) return;
    SwitchShareSound(true);
    Tell(&Notify::OnShareAudioNotify, result, QVOSDK::SHARE_AUDIO_ON);
}

// ---- Settings ----

void This::SetShareStrategy(uint32_t shareStrategy) {
    LOG_VALUES(Info, shareStrategy);
    // Kept with the user's own share and also sent to the engine at once, without asking whether a
    // share is running.
    m_own.SetStrategy(shareStrategy);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_SHARE_STRATEGY, shareStrategy);
}

void This::EnableRecordCallback() {
    LOG(Info) << "enable record callback";
    // The choice is noted beside the registration itself, and DisableRecordCallback undoes both.
    // Change one only together with the other.
    m_settings.isRecordCallbackEnabled = true;
    NMXAdaptor::SetRecordCallback(ShareFollower::Get().GetRecordCallback());
}
void This::DisableRecordCallback() {
    LOG(Info) << "diasble record callback";
    m_settings.isRecordCallbackEnabled = false;
    // The null pointer replaces the follower's callback, so the engine has none to call from then
    // on.
    NMXAdaptor::SetRecordCallback(nullptr);
}
