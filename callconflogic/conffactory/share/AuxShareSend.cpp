// The user's own share over the auxiliary stream. The engine captures and encodes; what is decided here is
// the order of requests, and what the application is told.

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "confctrl/LocalRecorder.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/share/AuxCall.h"
#include "conffactory/share/AuxSharePolicy.h"
#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/UIDispatcher.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/notifications.h"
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
    m_isStopWanted = false;
    if (m_remoteControl.IsControlling()) {
        if (const tagSDKERR result = m_remoteControl.Release(0)) {
            LOG(Error) << "Release Remote Control failed! ret: " << result;
            return result;
        }
    }
    StartShareParam& share = m_startShareParam;
    const uint32_t oldStrategy = std::exchange(share.shareStrategy, shareStrategy);
    share.shareHwnd = shareHwnd;
    share.index = index;
    share.shareAudio = shareAudio;
    share.type = shareHwnd != 0 ? StartShareParam::kWindow : StartShareParam::kScreen;

    if (IsInSendScreenShare() && m_appShareHwnd != 0 && shareHwnd != 0) {
        SwitchSharedWindow(shareHwnd);
        if (shareStrategy != oldStrategy) SetShareStrategy(shareStrategy);
        StartScreenShareNotify(SDKERR_SUCCESS);
        return SDKERR_SUCCESS;
    }
    if (CheckIsInScreenShare(share.needReStart) || GetWbService().CheckIsInWbShare(share.needReStart)) {
        return SDKERR_SUCCESS;
    }
    m_appShareHwnd = shareHwnd;
    constexpr uint32_t kIsPrimaryMonitor = 0;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_PREPARE_SCREEN_SHARE,
                         AuxScreenShare{shareHwnd, kIsPrimaryMonitor, shareAudio, shareStrategy, index});
    NMXAdaptor::StartScreenShare({.shareHwnd = shareHwnd,
                                  .index = index,
                                  .shareAudio = shareAudio,
                                  .shareStrategy = shareStrategy,
                                  .isAppShare = shareHwnd != 0,
                                  .timeStamp = isRestart ? share.timeStamp : 0});
    UtEventNotify::StartUtEvent("ut_index_data_close_share");
    return SDKERR_SUCCESS;
}

/// The share goes on with another window.
void This::SwitchSharedWindow(QvoWindowHandle hwnd) {
    LOG(Info) << "is change app handle, m_appShareHwnd = " << m_appShareHwnd << ", shareHwnd = " << hwnd;
    StopOwnAnnotation();
    SetAppShareHwnd(m_appShareHwnd, false);
    SetAppShareHwnd(hwnd, true);
    m_appShareHwnd = hwnd;
}
void This::SetAppShareHwnd(QvoWindowHandle hwnd, bool isAdd) const {
    LOG_VALUES(Info, hwnd, isAdd, m_startShareParam.index);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_APP_SHARE_HWND,
                         AuxAppWindow{hwnd, isAdd, m_startShareParam.index});
}

tagSDKERR This::StartCameraShare(uint32_t index, uint32_t shareAudio, uint32_t shareStrategy) {
    LOG_VALUES(Info, index, shareAudio, shareStrategy);
    m_isStopWanted = false;
    const auto& cameras = DeviceManager::GetInstance().m_camDetail.deviceList;
    if (cameras.empty()) {
        LOG(Error) << "cam device is empty";
        return SDKERR_DEVICE_NOT_FOUND;
    }
    const DeviceBaseInfo& camera = cameras[index < cameras.size() ? index : 0];
    m_cameraName = camera.name;
    m_cameraPath = camera.devicePath;
    StartShareParam& share = m_startShareParam;
    share.type = StartShareParam::kCamera;
    share.shareHwnd = 0;
    share.index = index;
    share.shareAudio = shareAudio;
    share.shareStrategy = shareStrategy;

    if (CheckIsInScreenShare(share.needReStart) || GetWbService().CheckIsInWbShare(share.needReStart)) {
        return SDKERR_SUCCESS;
    }
    m_appShareHwnd = 0;
    AuxCameraShare request{index, shareStrategy, {}, {}};
    CopyText(request.cameraName, m_cameraName);
    CopyText(request.cameraPath, m_cameraPath);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_PREPARE_CAMERA_SHARE, request);
    NMXAdaptor::StartCameraShare(m_cameraName, m_cameraPath, shareAudio, shareStrategy);
    return SDKERR_SUCCESS;
}

bool This::CheckIsInScreenShare(bool& needReStart) {
    LOG(Info) << "m_auxShareState.isInScreenShare() = " << IsInScreenShare()
              << ", m_auxShareState.isInSendScreenShare = " << IsInSendShare();
    if (!m_isInSendScreenShare) return false;
    LOG(Info) << "need to stop old share";
    needReStart = true;
    StopShare();
    return true;
}

void This::CheckNeedReStartShare() {
    const StartShareParam share = m_startShareParam;
    LOG(Info) << "stop share notify. needReStart: " << share.needReStart;
    if (!std::exchange(m_startShareParam.needReStart, false)) return;
    if (share.type == StartShareParam::kCamera) {
        StartCameraShare(share.index, share.shareAudio, share.shareStrategy);
    } else {
        StartMultiScreenShare(share.shareHwnd, share.index, share.shareAudio, share.shareStrategy, 0);
    }
}

// ---- How it went ----

/// As usage events number what is shared.
enum UtShareType : int32_t { UT_SHARE_SCREEN = 1, UT_SHARE_WINDOW = 3, UT_SHARE_CAMERA = 4 };

void This::StartScreenShareNotify(tagSDKERR result) {
    LOG(Info) << "StartScreenShareNotify errorCode: " << result;
    if (result != SDKERR_SUCCESS) {
        LOG(Error) << "start screen share failed.";
        UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_close_data_share",
                                            .confId = m_confId,
                                            .shareType = UT_SHARE_SCREEN,
                                            .reason = static_cast<int32_t>(result),
                                            .reasonDesc = "mrc failed",
                                            .isSender = true});
        return MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 1, result);
    }
    m_shareUserSet.Add(m_selfUserId);
    m_isInSendScreenShare = true;
    LogState();
    ShowScreenShareControl();
    StartShareMedia();
    if (m_startShareParam.shareAudio) ShareAudio(m_startShareParam.shareAudio);
    if (std::exchange(m_isStopWanted, false)) StopShare();
}

void This::ShowScreenShareControl() const {
    tagQvoScreenShareInfo info{};
    info.confHandle = m_confHandle;
    info.selfUserId = info.shareUserId = m_selfUserId;
    info.isAppShare = m_appShareHwnd != 0;
    info.isSupportShareStrategy = 1;
    info.shareHwnd = m_appShareHwnd;
    info.shareType = m_startShareParam.type;
    DescribeSharer(m_selfUserId, info);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 1, 1, &info);
}

void This::StartShareMedia() const {
    IConference* conf = GetConfFactory()->GetConfObject();
    if (!conf) return LOG(Error) << "conf is null";
    const uint32_t multiShareType = conf->GetConfDetail().confStatus.multiShareType;
    LOG_VALUES(Info, multiShareType);
    CallAuxNativeSdkFunc(multiShareType == QVOSDK::MULTI_SHARE_MULTIPLE
                             ? AUX_NATIVE_SDK_FUNC_START_MULTI_SHARE_MEDIA
                             : AUX_NATIVE_SDK_FUNC_START_SHARE_MEDIA);
}

void This::StartScreenShareTrack() {
    UtEventNotify::AddUtEventDataShare(
        {.eventName = "ut_event_sdk_start_data_share",
         .confId = m_confId,
         .isSuccess = true,
         .shareType = m_startShareParam.type == StartShareParam::kCamera ? UT_SHARE_CAMERA
                      : m_appShareHwnd != 0                              ? UT_SHARE_WINDOW
                                                                         : UT_SHARE_SCREEN,
         .captureType = static_cast<int32_t>(DataLogicManager::GetInstance().GetCaptureType())});
}

void This::UpdateShare() {
    LOG(Info) << "update share. timestamp: " << m_startShareParam.timeStamp;
    NMXAdaptor::AuxUpdateShare(m_startShareParam.timeStamp);
}

// ---- Stopping ----

void This::StopShare() {
    LOG_VALUES(Info, IsInSendShare(), m_annoStatusSet.count(m_selfUserId));
    if (!m_isInSendScreenShare) {
        // One that is about to begin must not stay.
        m_isStopWanted = true;
        m_startShareParam.needReStart = false;
        return LOG(Info) << "not sending share. return.";
    }
    StopOwnAnnotation();
    LOG(Info) << "stop share media.";
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_STOP_SHARE);
    SwitchShareSound(false);
    NMXAdaptor::StopScreenShare();
    ConfMemberManager::DealShareState(m_selfUserId, false, true);
    m_remoteControl.End();

    constexpr tagSDKERR kAsAsked = 1;
    const bool isScreenLocked = std::exchange(m_shareStopFlag, false);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 0,
                        isScreenLocked ? tagSDKERR{SDKERR_SHARE_SCREEN_LOCKED} : kAsAsked);
    UtEventNotify::AddUtEventDataShare(
        {.eventName = "ut_event_sdk_close_data_share",
         .confId = m_confId,
         .isSuccess = true,
         .shareType = m_appShareHwnd != 0 ? UT_SHARE_WINDOW : UT_SHARE_SCREEN});
    m_isInSendScreenShare = false;
}

void This::StopOwnAnnotation() {
    if (!m_annoStatusSet.contains(m_selfUserId)) return;
    StopAnnoProc(m_selfUserId);
    NMXAdaptor::RtcStopIndAnno(RtcUserIdOf(m_selfUserId));
    Tell(&Notify::OnUserAnnoStatusNotify, m_selfUserId, 0u);
}

// ---- The computer's sound, which goes with a share ----

tagSDKERR This::ShareAudio(uint32_t isOpen) {
    LOG(Info) << "IsWbSender: " << GetWbService().IsWbSender();
    if (GetWbService().IsWbSender()) return GetWbService().ShareAudio(isOpen);
    m_startShareParam.shareAudio = m_castShareParam.shareAudio = isOpen;
    IConference* conf = GetConfFactory()->GetConfObject();
    return ShareSound(isOpen != 0, !conf || conf->GetConfDetail().confStatus.supportMultiShare != 0);
}

void This::OnShareAudioResult(bool isSharing, int32_t engineResult) {
    const tagSDKERR result = ErrorCodeConvert(static_cast<uint32_t>(engineResult));
    const bool isWbSender = GetWbService().IsWbSender();
    LOG(Info) << "IsWbSender: " << isWbSender << ", result: " << result;
    if (!isSharing) return Tell(&Notify::OnShareAudioNotify, result, QVOSDK::SHARE_AUDIO_OFF);
    if (!(isWbSender ? GetWbService().IsSharingAudio() : m_startShareParam.shareAudio != 0)) return;
    SwitchShareSound(true);
    Tell(&Notify::OnShareAudioNotify, result, QVOSDK::SHARE_AUDIO_ON);
}

// ---- Settings ----

void This::SetShareStrategy(uint32_t shareStrategy) {
    LOG_VALUES(Info, shareStrategy);
    m_startShareParam.shareStrategy = shareStrategy;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_SHARE_STRATEGY, shareStrategy);
}

void This::SetCastShareParam(const tagQvoCastShareConfig* config) {
    LOG(Info) << "param->width = " << config->width << ", param->height = " << config->height;
    m_castShareParam = *config;
    NMXAdaptor::SetCastShareParam(config);
}

void This::EnableRecordCallback() {
    LOG(Info) << "enable record callback";
    m_isRecordCallbackEnabled = true;
    NMXAdaptor::SetRecordCallback(&LocalRecorder::DataRecordCallback);
}
void This::DisableRecordCallback() {
    LOG(Info) << "diasble record callback";
    m_isRecordCallbackEnabled = false;
    NMXAdaptor::SetRecordCallback(nullptr);
}
