// The user's own share. Only one runs at a time: what is asked for while another one runs waits until that
// has ended. What ran when the data conference was joined anew is started again.

#include "ModuleInitializer.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareNotices.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/UIDispatcher.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_callbacks.h"
#include "util/Copy.h"
#include "util/LogValues.h"
#include "util/UtEventNotify.h"

using This = DataLogicManager;

// ---- Starting ----

tagSDKERR This::StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                      uint32_t shareStrategy) {
    return StartOrWait({.kind = ShareRequest::kScreen,
                        .hwnd = shareHwnd,
                        .index = index,
                        .shareAudio = shareAudio,
                        .shareStrategy = shareStrategy});
}

tagSDKERR This::StartCameraShare(uint32_t cameraIndex, uint32_t shareAudio, uint32_t shareStrategy) {
    const auto& cameras = DeviceManager::GetInstance().m_camDetail.deviceList;
    if (cameras.empty()) return SDKERR_DEVICE_NOT_FOUND;
    const DeviceBaseInfo& camera = cameras[cameraIndex < cameras.size() ? cameraIndex : 0];
    ShareRequest request{.kind = ShareRequest::kCamera,
                         .index = cameraIndex,
                         .shareAudio = shareAudio,
                         .shareStrategy = shareStrategy};
    CopyText(request.camera.name, camera.name);
    CopyText(request.camera.path, camera.devicePath);
    return StartOrWait(request);
}

void This::StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor, uint32_t shareAudio,
                           uint32_t shareStrategy) {
    LOG_VALUES(Info, isPrimaryMonitor);
    StartOrWait({.kind = ShareRequest::kWhiteBoard,
                 .width = width,
                 .height = height,
                 .shareAudio = shareAudio,
                 .shareStrategy = shareStrategy});
}

tagSDKERR This::StartOrWait(const ShareRequest& request) {
    const bool isSwitch = request.kind == ShareRequest::kCamera
                              ? m_shareService.IsSelfSharing(DATA_SHARE_CAMERA)
                              : request.hwnd != 0 && m_shareService.IsSelfSharing(DATA_SHARE_WINDOW);
    if (!IsInDataConf() || !IsShared() || !IsSendSharing() || isSwitch) return Start(request);
    LOG(Info) << "need to stop old share";
    m_shareAfterStop = request;
    m_shareService.IsInScreenSharing() ? StopScreen() : StopWhiteBoard();
    if (m_shareAfterStop) m_shareTimeOutManager.StartDataShareTimer();
    return SDKERR_SUCCESS;
}

tagSDKERR This::Start(const ShareRequest& request) {
    const bool isWhiteBoard = request.kind == ShareRequest::kWhiteBoard;
    if (!isWhiteBoard && !IsInDataConf()) {
        LOG(Warn) << " not in dataconf";
        return SDKERR_NOT_IN_DATA_CONF;
    }
    m_latestShare = request;
    m_shareTimeOutManager.StartDataShareTimer();
    SetIsRecordData(true);
    const bool shareAudio = request.shareAudio != 0;
    if (isWhiteBoard) {
        LOG(Info) << "start WB share";
        m_wbService.StartWhiteBoard(request.width, request.height, shareAudio, request.shareStrategy);
        return SDKERR_SUCCESS;
    }
    m_shareStartStage = SHARE_START_REQUEST_TOKEN;
    if (request.kind == ShareRequest::kCamera) {
        LOG(Info) << "start camera share";
        m_shareService.StartCameraShare(request.camera, request.index, shareAudio, request.shareStrategy);
    } else {
        LOG(Info) << "start screen share";
        m_shareService.StartMultiScreenShare(request.hwnd, request.index, shareAudio, request.shareStrategy);
    }
    return SDKERR_SUCCESS;
}

void This::HandleTokenMsg(const OkoMsgData& msg) {
    m_shareStartStage = SHARE_START_TOKEN_GOTTEN;
    m_shareService.HandleTokenMsg(msg);
    m_wbService.HandleTokenMsg(msg);
}

/// The user's share is not there in time.
void This::HandleStartShareTimerOutNotify() {
    constexpr const char* kStages[] = {"default", "request token", "token gotten", "channel created",
                                       "sharing success"};
    LOG(Info) << "DataLogicManager::GetInstance().IsInDataConf() = " << IsInDataConf()
              << ", DataLogicManager::GetInstance().IsSendSharing() = " << IsSendSharing();
    const bool waitsForOldShare = m_shareAfterStop.has_value();
    m_shareAfterStop.reset();
    if (!waitsForOldShare && IsInSharing() && IsSendSharing()) return;

    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATA_START_SHARE_RESULT, SDKERR_TIMEOUT);
    UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_start_data_share",
                                        .reason = SDKERR_TIMEOUT,
                                        .reasonDesc = kStages[m_shareStartStage],
                                        .isTimed = true,
                                        .isSender = true,
                                        .captureType = -1,
                                        .localIp = ModuleInitializer::GetInstance().GetLocalIp()});
    share::OnStartFailed(SDKERR_TIMEOUT);
    // Nor is it to begin later, now that the user has been told.
    const bool isWhiteBoard = m_latestShare && m_latestShare->kind == ShareRequest::kWhiteBoard;
    if (!waitsForOldShare) isWhiteBoard ? StopWhiteBoard() : StopScreen();
}

// ---- Stopping ----

void This::StopShare() {
    m_shareAfterStop.reset();
    StopScreen();
}

void This::StopWB() {
    m_shareAfterStop.reset();
    StopWhiteBoard();
}

void This::StopScreen() {
    LOG(Info) << "stop current screen share. another one waits:" << m_shareAfterStop.has_value();
    StopDataShareTimer();
    if (!IsInDataConf()) return LOG(Info) << " not in dataconf";
    m_shareService.StopShareScreen();
}

void This::StopWhiteBoard() {
    LOG(Info) << "stop current WB share. another one waits:" << m_shareAfterStop.has_value();
    StopDataShareTimer();
    SetIsRecordData(false);
    m_wbService.StopWhiteBoard();
}

void This::StartShareAfterStop() {
    LOG(Info) << "stop old share finished. another one waits: " << m_shareAfterStop.has_value();
    const auto request = std::exchange(m_shareAfterStop, std::nullopt);
    if (!request) return;
    if (const tagSDKERR result = Start(*request); result != SDKERR_SUCCESS) share::OnStartFailed(result);
}

// ---- In the next data conference ----

void This::SetShareTypeAfterMigration(uint32_t shareType) {
    LOG(Info) << "shareType: " << shareType;
    m_shareTypeAfterMigration = shareType;
}

void This::StartShareAfterMigration() {
    if (std::exchange(m_shareTypeAfterMigration, 0) == 0 || !m_latestShare) return;
    const QvoWindowHandle hwnd = m_latestShare->hwnd;
    const auto windows = hwnd ? DataConfSdkWrapper::GetApplist(Handle()) : std::vector<tagOkoAppWndInfo>();
    if (hwnd && std::ranges::find(windows, hwnd, &tagOkoAppWndInfo::hwnd) == windows.end()) {
        return LOG(Info) << "app has been close";
    }
    Start(ShareRequest(*m_latestShare));
}

// ---- While it runs ----

tagSDKERR This::ShareAudio(uint32_t isOpen) {
    LOG(Info) << "isOpen:" << isOpen;
    if (!IsInDataConf() || !IsSendSharing()) {
        LOG(Warn) << "not in dataconf. isInDataConf: " << IsInDataConf()
                  << ", isSendSharing:" << IsSendSharing();
        return SDKERR_NOT_IN_DATA_CONF;
    }
    const bool shareAudio = isOpen != 0;
    UtEventNotify::AddUtEventIsShareAudio(shareAudio);
    m_shareService.SetIsShareAudio(shareAudio);
    if (m_latestShare) m_latestShare->shareAudio = shareAudio;
    share::SwitchComputerSound(m_joinService.GetConfServerType(), Handle(), shareAudio);
    return SDKERR_SUCCESS;
}

tagSDKERR This::SetShareStrategy(uint32_t shareStrategy) {
    if (!IsInDataConf()) {
        LOG(Warn) << " not in dataconf";
        return SDKERR_NOT_IN_DATA_CONF;
    }
    if (m_latestShare) m_latestShare->shareStrategy = shareStrategy;
    DataConfSdkWrapper::SetShareStrategy(Handle(), shareStrategy);
    return SDKERR_SUCCESS;
}

void This::OnCapTypeChange(uint32_t captureType) {
    using namespace QVOSDK;
    LOG(Info) << " onCapTypeChange:" << captureType;
    const tagShareCaptureType type = captureType == 1 || captureType == 2 ? SHARE_CAPTURE_TYPE_3
                                     : captureType == 10                  ? SHARE_CAPTURE_TYPE_2
                                     : captureType == 11                  ? SHARE_CAPTURE_TYPE_1
                                                                          : SHARE_CAPTURE_TYPE_OTHER;
    Tell(&IQvoPrivateConfShareNotifyCallback::OnShareCaptureTypeChange, type);
}

// ---- Somebody else's ----

void This::HandleSharingParticipantState(uint32_t isSharing) {
    LOG(Info) << "isSharing: " << isSharing;
    isSharing == 1 ? m_shareTimeOutManager.StartShareTimer() : m_shareTimeOutManager.StopShareTimer();
    SetIsRecordData(isSharing == 1);
}

void This::UpdateSharerInfo(const SharerInfo& sharer) {
    m_shareTimeOutManager.UpdateSharerInfo(sharer);
}

void This::StopDataShareTimer() {
    m_shareTimeOutManager.StopDataShareTimer();
}

void This::StopShareTimer() {
    m_shareTimeOutManager.StopShareTimer();
}
