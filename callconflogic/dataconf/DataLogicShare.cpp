// DataLogicManager: the user's own share and its settings. Only one such share runs at a time: see OwnShare.

#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "oko_conf_sdk/messages.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_callbacks.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/LogValues.h"

// ---- Starting and stopping ----

tagSDKERR DataLogicManager::StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index,
                                                  uint32_t shareAudio, uint32_t shareStrategy) {
    // shareAudio arrives as a number, and a value other than 0 turns the sound on. Fields not
    // named here keep the defaults of ShareRequest.
    return Conf().own.Start({.kind = ShareRequest::kScreen,
                             .hwnd = shareHwnd,
                             .index = index,
                             .shareAudio = shareAudio != 0,
                             .shareStrategy = shareStrategy});
}

tagSDKERR DataLogicManager::StartCameraShare(uint32_t cameraIndex, uint32_t shareAudio,
                                             uint32_t shareStrategy) {
    const auto& cameras = DeviceManager::GetInstance().m_camDetail.deviceList;
    // This check must come first, because the next line falls back to element 0, which an empty
    // list does not have.
    if (cameras.empty()) return SDKERR_DEVICE_NOT_FOUND;
    // An index past the end picks the first camera instead of failing: with two cameras, index 5
    // gives cameras[0] and index 1 gives cameras[1].
    const DeviceBaseInfo& camera = cameras[cameraIndex < cameras.size() ? cameraIndex : 0];
    ShareRequest request{.kind = ShareRequest::kCamera,
                         .index = cameraIndex,
                         .shareAudio = shareAudio != 0,
                         .shareStrategy = shareStrategy};
    CopyText(request.camera.name, camera.name);
    // A camera without a device path is identified by its device id, so the path field is filled
    // from whichever of the two is known.
    CopyText(request.camera.path, camera.devicePath.empty() ? camera.deviceId : camera.devicePath);
    return Conf().own.Start(request);
}

void DataLogicManager::StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor,
                                       uint32_t shareAudio, uint32_t shareStrategy) {
    LOG_VALUES(Info, isPrimaryMonitor);
    const tagSDKERR result = Conf().own.Start({.kind = ShareRequest::kWhiteBoard,
                                               .width = width,
                                               .height = height,
                                               .shareAudio = shareAudio != 0,
                                               .shareStrategy = shareStrategy});
    // The method returns nothing, so this message with value 1 is how a failed start becomes
    // known. A successful start is not reported here.
    if (result != SDKERR_SUCCESS) MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 1);
}

void DataLogicManager::StopShare() {
    StopOwn(false);
}

void DataLogicManager::StopWB() {
    StopOwn(true);
}

void DataLogicManager::GiveUpShare(tagSDKERR reason) {
    Conf().own.GiveUp(reason);
}

// StopShare and StopWB both end up here. The flag keeps them apart, so that ending a screen or
// camera share does not end a whiteboard, or the reverse.
void DataLogicManager::StopOwn(bool isWhiteBoard) {
    CurrentWishes().ForgetShare(isWhiteBoard);  // also drops a share that was to be restored after a break
    if (!m_stay->wish) return Conf().own.StopAgain();
    // A wish of the other kind is left alone. If the user has a whiteboard and StopShare is
    // called, isWhiteBoard is false, the two differ and the whiteboard goes on.
    if (m_stay->wish->IsWhiteBoard() == isWhiteBoard) Conf().own.Stop();
}

void DataLogicManager::LimitWaitingShare() {
    const bool isWaiting = CurrentWishes().share.has_value();
    // A timer that already runs is not started again, so repeated calls cannot prolong the wait.
    if (isWaiting && !m_stay->timeOuts.IsDataShareTimerRunning()) m_stay->timeOuts.StartDataShareTimer();
}

void DataLogicManager::HandleStartShareTimerOutNotify() {
    CurrentRejoin().ReStartShareAfterReconnect();  // reports that a share cannot be restored
    Conf().own.HandleStartTimeOut();
}

// Sorts token messages by operation. An answer goes to the own share whatever the token type, a
// new owner counts only for the whiteboard and only with result 0, and a release is handled for
// both types. Other combinations are ignored.
void DataLogicManager::HandleTokenMsg(const OkoMsgData& msg) {
    enum Operation : uint32_t { kAnswer = 1, kOwner = 2, kReleased = 3 };
    const auto* token = Payload<tagCOMPT_TOKEN_INFO>(msg);
    if (!token) return LOG(Error) << "token msg is null";
    DataConference& conf = Conf();
    const auto type = static_cast<DataToken>(token->tokenType);
    const bool isBoard = type == DATA_TOKEN_WHITEBOARD;
    const bool isOwn = token->userId == conf.selfUserId;
    if (token->operation == kAnswer) {
        conf.own.HandleAnswer(*token);
    } else if (token->operation == kOwner && isBoard && token->result == 0) {
        // Returning here keeps the user from being entered as a participant who owns the
        // whiteboard.
        if (isOwn) return conf.own.HandleGranted(type);
        conf.own.HandleReleased(type);  // the user may have had the token until now
        conf.board.HandleOwner(token->userId);
    } else if (token->operation == kReleased) {
        if (isBoard) conf.board.HandleReleased();
        const bool isOwnerUnknown = token->userId == 0;
        // User id 0 names no owner, so a whiteboard released that way may have been the user's and
        // is treated as such. For another token type, the message must carry the user's own id.
        if (isOwn || (isBoard && isOwnerUnknown)) conf.own.HandleReleased(type);
    }
}

// ---- While a share runs ----

tagSDKERR DataLogicManager::ShareAudio(uint32_t isOpen) {
    LOG(Info) << "isOpen:" << isOpen;
    if (!m_stay->wish) {
        LOG(Warn) << "nothing is shared. isInDataConf: " << IsInDataConf();
        return SDKERR_NOT_IN_DATA_CONF;
    }
    return Conf().own.SetShareAudio(isOpen != 0);
}

tagSDKERR DataLogicManager::SetShareStrategy(uint32_t shareStrategy) {
    // Either condition is enough: a share that is wished for can be given its strategy before the
    // data conference has been joined.
    if (!IsInDataConf() && !m_stay->wish) {
        LOG(Warn) << " not in dataconf";
        return SDKERR_NOT_IN_DATA_CONF;
    }
    Conf().own.SetShareStrategy(shareStrategy);
    return SDKERR_SUCCESS;
}

void DataLogicManager::OnCapTypeChange(uint32_t captureType) {
    using namespace QVOSDK;
    LOG(Info) << " onCapTypeChange:" << captureType;
    // The incoming numbers do not run parallel to the enum, so a cast would not do: 11 becomes
    // type 1, 10 becomes type 2, and both 1 and 2 become type 3. An unknown number becomes OTHER.
    const tagShareCaptureType type = captureType == 1 || captureType == 2 ? SHARE_CAPTURE_TYPE_3
                                     : captureType == 10                  ? SHARE_CAPTURE_TYPE_2
                                     : captureType == 11                  ? SHARE_CAPTURE_TYPE_1
                                                                          : SHARE_CAPTURE_TYPE_OTHER;
    Tell(&IQvoPrivateConfShareNotifyCallback::OnShareCaptureTypeChange, type);
}

// ---- Shares of participants ----

void DataLogicManager::HandleSharingParticipantState(uint32_t isSharing) {
    LOG(Info) << "isSharing: " << isSharing;
    // During a break, neither the timer nor the record flag is touched for the audience.
    if (IsAudienceInPause()) return LOG(Info) << "a break, nothing to watch";
    isSharing == 1 ? m_stay->timeOuts.StartShareTimer() : m_stay->timeOuts.StopShareTimer();
    // The end of a participant's share does not simply clear the flag. The conference works it out
    // again from its own state.
    isSharing == 1 ? SetIsRecordData(true) : Conf().UpdateIsRecordData();
}

void DataLogicManager::UpdateSharerInfo(const SharerInfo& sharer) {
    m_stay->timeOuts.UpdateSharerInfo(sharer);
}
