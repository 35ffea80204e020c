// Requests about shares that need more than the sharing facade.

#include "confctrl/ConfCtrlManager.h"
#include "conffactory/ConfReconnector.h"
#include "dataconf/DataConfSDKWrapper.h"
#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_conf_sdk/conf.h"
#include "oko_conf_sdk/sharing.h"
#include "oko_confctrl/conf_operations.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentStay.h"
#include "qvo/sdk/ctrl_callbacks.h"
#include "qvo_utils/public_util.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/UIDispatcher.h"
#include "util/Config.h"
#include "util/LogValues.h"
#include "util/ResultCodes.h"

namespace {

constexpr uint32_t kNoRestart = 0;  // not the continuation of a share from before a break

// Note the two ways of calling below. Share().X asks the manager itself, for example which mode it
// is in, while Share()->X goes through the manager's operator-> to the object behind it. Dot and
// arrow are therefore not interchangeable.
AuxDataConfMang& Share() {
    return AuxDataConfMang::GetInstance();
}

// Names of displays and windows pass through the log's word filter first. A new log line that
// prints such a name has to do the same.
std::string ForLog(const char* name) {
    return LogStream::FilterWord(name);
}

/// The sharing facade numbers the two strategies the other way round.
uint32_t ShareStrategy(uint32_t isQualityFirst) {
    // 0 becomes 1, and every other value becomes 0. A caller's isQualityFirst of 1 thus reaches
    // the facade as strategy 0.
    return isQualityFirst == 0;
}

/// If the conference is being rejoined and not confirmed yet, or the media room that carries shares is being
/// rejoined, keeps the share until that is done, and returns true.
bool KeepForRejoin(DataShareParam share) {
    // The parameter is a copy, so it can be marked as new below without changing the caller's
    // value.
    ConfReconnector& reconnector = ConfReconnector::GetInst();
    // A share that was kept earlier, while there is no data conference yet, is still waiting for
    // its start. A new share must then take its place in the queue instead of starting beside it.
    // This is read before the stops below, which act on the earlier share.
    const bool hasEarlierWish = CurrentWishes().share && !Share()->IsInDataConf();
    const bool isMediaRoomPending = reconnector.IsRejoiningMediaRoom() || hasEarlierWish;
    const bool isConfPending = reconnector.IsRejoiningConf() || reconnector.IsConfUnconfirmed();
    // A pending conference is reason enough to wait. A pending media room counts only if shares
    // travel through it. For example, if the conference is confirmed and only the media room is
    // being rejoined, a share waits in aux share mode, but starts at once in a data conference.
    if (!isConfPending && !(isMediaRoomPending && Share().IsAuxShareMode())) return false;
    // An earlier share ends now. Otherwise it would come back when the new one is stopped.
    Share()->StopWhiteBoard();
    // Both stops come before the new share is saved, so they act on the earlier share alone. Saved
    // first, the new one could be ended by them too.
    Share()->StopShare();
    share.isNew = true;
    reconnector.SaveDataShareForReconnect(share);
    return true;
}

// DeviceManager::SetAudioMix gets the address of this function and reports the sample rate through
// it, so the signature has to match what that call expects. The result told here is always
// success. A failure to switch the mixing is returned by SetAudioMix itself.
void TellSampleRate(int sampleRate) {
    LOG(Info) << "sampleRate: " << sampleRate;
    Tell(&QVOSDK::IQvoPrivateConfCtrlNotifyCallback::OnStartAudioMixResult, SDKERR_SUCCESS, "", sampleRate);
}

}  // namespace

// ---- Starting and stopping ----

int ConfSDKInterfaceImpl::PrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    const tagQvoDisplayInfo& display = info.displayInfo;
    LOG(Info) << "bShareAudio: " << info.bShareAudio << ", bQualityFirst: " << info.bQualityFirst
              << ", start. id: " << display.id << ", name: " << ForLog(display.name)
              << ", width: " << display.width << ", height: " << display.height
              << ", rotation: " << display.rotation << ", densityDPI: " << display.densityDPI
              << ", pickerStyle: " << info.pickerStyle << ", bSelectDisplay: " << info.bSelectDisplay
              << ", id: " << info.windowId << ", window name: " << ForLog(info.windowName)
              << ", foldState: " << display.foldState;
    // The event is recorded before the request is made, so requests that fail are counted too.
    UtEventNotify::AddUtEventPrepareDataShare(info);
    return Share().PrepareDataShare(info);
}

int ConfSDKInterfaceImpl::UpdateDisplayInfo(const tagQvoDisplayInfo& info) {
    LOG(Info) << "id: " << info.id << ", name: " << ForLog(info.name) << ", width: " << info.width
              << ", height: " << info.height << ", rotation: " << info.rotation
              << ", densityDPI: " << info.densityDPI << ", foldState: " << info.foldState;
    UtEventNotify::AddUtEventDisplayInfo(info);
    return Share().UpdateDisplayInfo(info);
}

// A window handle selects a window share, and a null handle selects the share of a screen, which
// index then names. Success can also mean that the share was only kept for the time after a
// rejoin, so it does not prove that pictures are being sent.
int ConfSDKInterfaceImpl::StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index,
                                                uint32_t shareAudio, uint32_t isQualityFirst) {
    LOG(Info) << "start_multi_screen_share start";
    // The strategy is converted before it is kept, so the kept share holds the facade's numbering,
    // the same as the direct start below.
    if (KeepForRejoin({.shareType = shareHwnd ? DataShareParam::kWindow : DataShareParam::kScreen,
                       .shareHwnd = shareHwnd,
                       .index = index,
                       .shareAudio = shareAudio,
                       .shareStrategy = ShareStrategy(isQualityFirst)})) {
        return SDKERR_SUCCESS;
    }
    return Share()->StartMultiScreenShare(shareHwnd, index, shareAudio, ShareStrategy(isQualityFirst),
                                          kNoRestart);
}

int ConfSDKInterfaceImpl::StartCameraShare(uint32_t cameraIndex, uint32_t shareAudio,
                                           uint32_t isQualityFirst) {
    LOG(Info) << "start camera share start";
    // This is set before the decision to keep or to start, so the device manager knows the camera
    // in both cases.
    DeviceManager::GetInstance().SetShareCameraId(cameraIndex);
    DataShareParam share{.shareType = DataShareParam::kCamera,
                         .index = cameraIndex,
                         .shareAudio = shareAudio,
                         .shareStrategy = ShareStrategy(isQualityFirst)};
    const std::vector<DeviceBaseInfo>& cameras = DeviceManager::GetInstance().m_camDetail.deviceList;
    // An index outside the list is not refused. With two cameras and index 2, name and path stay
    // unset, and the request goes on with the index alone.
    if (cameraIndex < cameras.size()) {  // the camera's place in the list may change before the share starts
        share.cameraName = cameras[cameraIndex].name;
        share.cameraPath = cameras[cameraIndex].deviceId;
    }
    // Name and path matter only for a kept share. The direct start below happens at once and
    // passes just the index.
    if (KeepForRejoin(share)) return SDKERR_SUCCESS;
    return Share()->StartCameraShare(cameraIndex, shareAudio, ShareStrategy(isQualityFirst));
}

// Nothing is returned, so the caller cannot tell from this call whether the whiteboard was started
// or kept for the time after a rejoin.
void ConfSDKInterfaceImpl::StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor,
                                           uint32_t shareAudio, uint32_t isQualityFirst) {
    const uint32_t shareStrategy = ShareStrategy(isQualityFirst);
    if (KeepForRejoin({.shareType = DataShareParam::kWhiteBoard,
                       .isPrimaryMonitor = isPrimaryMonitor,
                       .shareAudio = shareAudio,
                       .shareStrategy = shareStrategy,
                       .width = width,
                       .height = height})) {
        return;
    }
    Share()->StartWhiteBoard(width, height, isPrimaryMonitor, shareAudio, shareStrategy, kNoRestart);
}

int ConfSDKInterfaceImpl::DataStopShare() {
    LOG(Info) << "stop_share start";
    // The share is stopped before anything is checked, so it ends even if the call then returns an
    // error because there is no conference.
    Share()->StopShare();
    // During a break there may be no conference to find, although the user is still meant to be in
    // one. Without this line, stopping a share in the break would be reported as a failure.
    if (ConfReconnector::GetInst().IsBetweenConnections()) return SDKERR_SUCCESS;
    // The action does nothing, so WithConf serves here only to check that there is a conference.
    return WithConf({"data_stop_share fail, conf not exist"}, [](IConference&) { return SDKERR_SUCCESS; });
}

// If a share is kept during a break, these two functions change the kept share.

void ConfSDKInterfaceImpl::SetShareStrategy(uint32_t shareStrategy) {
    // This is a reference to the optional itself, so the assignment below changes the share that
    // will be started after the break. A copy would lose the change.
    std::optional<DataShareParam>& keptShare = CurrentWishes().share;
    if (!keptShare) return Share()->SetShareStrategy(shareStrategy);
    // The value is stored without ShareStrategy(), because this field holds the facade's
    // numbering. The start functions, in contrast, take isQualityFirst and convert it.
    keptShare->shareStrategy = shareStrategy;
}

// SetAudioMix calls this too, so switching the audio mix during a break also changes the kept
// share.
tagSDKERR ConfSDKInterfaceImpl::ShareAudio(uint32_t isOpen) {
    std::optional<DataShareParam>& keptShare = CurrentWishes().share;
    if (!keptShare) return Share()->ShareAudio(isOpen);
    keptShare->shareAudio = isOpen;
    return SDKERR_SUCCESS;
}

// ---- Who may share ----

int ConfSDKInterfaceImpl::QvoConfInviteShare(uint32_t userId, uint32_t isShare) {
    // The parameter type of the action decides what WithConf hands over: the control manager here,
    // the conference record in LockShare, the conference itself in DataStopShare. The log line is
    // inside the action, so it appears only when the action runs.
    return WithConf([&](ConfCtrlManager& control) {
        LOG(Info) << " start: userId: " << userId << ", isShare: " << isShare;
        return control.InviteShare(userId, isShare);
    });
}

int ConfSDKInterfaceImpl::QvoConfAnswerShare(uint32_t isAccept, uint32_t rejectReason) {
    return WithConf([&](ConfCtrlManager& control) {
        LOG(Info) << " start: isAccept: " << isAccept << ", RejectReason: " << rejectReason;
        return control.AnswerShare(isAccept, rejectReason);
    });
}

int ConfSDKInterfaceImpl::LockShare(uint32_t isLock, uint32_t cancelCurrentShare, uint32_t isLockShareEx) {
    // The return type is spelled out because the action returns both an error constant and the
    // result of a C call. Without it, a lambda needs the same type in all its returns.
    return WithConf([&](ConfInfoRecord& detail) -> int {
        // The record can exist while its handle is still 0. The check comes before the event, so
        // an attempt without a handle is not counted.
        if (!detail.confHandle) return SDKERR_NO_CONF_HANDLE;
        UtEventNotify::StartUtEvent("ut_index_conf_lock_share");
        return oko_confctrl_lock_share(detail.confHandle, isLock, cancelCurrentShare, isLockShareEx);
    });
}

int ConfSDKInterfaceImpl::ModifyInterruptSharePermission(tagQvoInterruptSharePermission permission) {
    return WithConf(
        [&](ConfCtrlManager& control) { return control.ModifyInterruptSharePermission(permission); });
}

int ConfSDKInterfaceImpl::SetMultiShareType(QVOSDK::tagMultiShareType type) {
    return WithConf(
        [&](ConfInfoRecord& detail) { return oko_confctrl_set_multi_share_type(detail.confHandle, type); });
}

// ---- Sound ----

int ConfSDKInterfaceImpl::SetAudioMix(uint32_t enable) {
    LOG(Info) << "set audio mix, enable:" << enable;
    ShareAudio(enable);
    // The mixing is switched even if ShareAudio has failed, and only the device manager's result
    // is returned. TellSampleRate passes the sample rate on.
    return DeviceManager::GetInstance().SetAudioMix(enable != 0, &TellSampleRate);
}

// ---- Shares of participants ----

int ConfSDKInterfaceImpl::DataAttachHwnd(uint32_t userId, QvoWindowHandle hwnd) {
    const int32_t client = DeviceManager::GetInstance().GetWinClientType();
    // The caller gives no render mode here, unlike in OkoConfAsAttach, so it follows from the kind
    // of client. Virtual desktops and virtual applications share one mode.
    const bool isVirtual = client == QVO_CLIENT_VIRTUAL_DESKTOP || client == QVO_CLIENT_VIRTUAL_APPLICATION;
    return Share()->AttachHwnd(userId, hwnd,
                               isVirtual ? QVO_RENDER_MODE_VIRTUAL_DESKTOP : QVO_RENDER_MODE_DEFAULT);
}

int ConfSDKInterfaceImpl::OkoConfAsAttach(uint32_t confHandle, uint32_t userId, int32_t channelType,
                                          QvoWindowHandle hwnd, tagRenderMode renderMode) {
    constexpr int32_t kAuxiliaryStream = 6;
    if (!Share().IsAuxShareMode()) {
        // The handle comes from the caller and may belong to a conference that has ended, so it is
        // checked before it reaches the C interface.
        if (!DataConfSdkWrapper::IsHeld(confHandle)) return SDKERR_CONF_NOT_EXIST;
        return oko_conf_as_attach(confHandle, static_cast<uint32_t>(channelType), hwnd, renderMode);
    }
    // In aux share mode, only channel 6 has a window to attach. Any other channel type returns
    // success without doing anything, and confHandle is not used.
    if (channelType == kAuxiliaryStream) Share()->AttachHwnd(userId, hwnd, renderMode);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetDataShareWatchParam(uint32_t isWatching,
                                                 tagQvoGeneralWatchResolutionLevel resolutionLevel) {
    return WithConf({"data_share_set_param fail, conf not exist"}, [&](IConference&) {
        LOG(Info) << "isWatching: " << isWatching << ", resolutionLevel: " << resolutionLevel;
        return SDKERR_SUCCESS;
    });
}

int ConfSDKInterfaceImpl::SetIsInWindowFolded(uint32_t isFolded) {
    LOG(Info) << "isFolded: " << isFolded << ", isSaving: " << IsSavingMode();
    // A folded window slows the pictures down only in a data conference. The media engine may have taken over
    // the shares since, with this setting, so unfolding always ends it.
    const bool isSlowerPossible = !Share().IsAuxShareMode();
    // With saving on and aux share mode, isFolded 1 is ignored, but 0 still gets through and
    // restores the normal rate. With saving off, neither value has an effect here.
    if (IsSavingMode() && (isSlowerPossible || !isFolded)) Share()->UpdateShareRenderFrameMode(isFolded != 0);
    return SDKERR_SUCCESS;
}

// ---- Annotation ----

int ConfSDKInterfaceImpl::DataStartAnnotation(uint32_t userId) {
    LOG(Info) << "start";
    return GetConfFactory()->StartShareAnnotation(userId);
}

int ConfSDKInterfaceImpl::StartIndAnno(const tagQvoIndStartAnnoInfo* info) {
    constexpr int kNotSupported = 1;
    if (!NMXAdaptor::RtcGetEnableCollaborate()) return kNotSupported;
    // The layer is announced before the annotation starts, so it is already expected when it
    // appears. The user id is converted to the engine's id for this. info must not be null, since
    // it is read here.
    Share()->ExpectDirectLayer(EngineId(info->userId));
    return DataLogicManager::GetInstance().StartIndAnno(info);
}

int ConfSDKInterfaceImpl::StopIndAnno() {
    constexpr int kNotSupported = 1;
    if (!NMXAdaptor::RtcGetEnableCollaborate()) return kNotSupported;
    // This undoes the announcement made in StartIndAnno. If one of the two functions changes, the
    // other has to follow.
    Share()->ForgetDirectLayer();
    return DataLogicManager::GetInstance().StopIndAnno();
}

int ConfSDKInterfaceImpl::RequestAnnotation(int32_t userId) {
    return WithConf(
        [&](ConfCtrlManager& control) { return control.RequestAnnotation(static_cast<uint32_t>(userId)); });
}

int ConfSDKInterfaceImpl::ResponseAnnotationRequest(int32_t result) {
    constexpr uint32_t kAnyUser = 0;
    const bool isRefused = static_cast<uint32_t>(result) == SDKERR_ANNOTATION_REFUSED;
    // The answer is remembered before the modes part, so it is known in both of them. Any answer
    // other than the refusal clears an earlier refusal.
    CurrentWishes().isDrawingRefused = isRefused;
    if (Share().IsAuxShareMode()) return Share()->ResponseAnnotationRequest(result);
    // All participants draw on a share that is annotated.
    const bool isAnnotated = Share()->IsInSendShare() && Share()->IsAnnoStatus(kAnyUser);
    // In a data conference, an answer has an effect only if it is a refusal while the user's own
    // share is being annotated. The annotation then ends for everyone, as user 0 stands for all.
    // Any other answer is logged and still returns success.
    if (isRefused && isAnnotated) return Share()->StopShareAnnotation(kAnyUser);
    LOG(Error) << "not support in dataconf";
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetAnnotationPermission(tagQvoAnnotationPermission permission, uint32_t value) {
    return GetConfFactory()->SetAnnotationPermission(permission, value);
}

// ---- The data conference itself ----

int ConfSDKInterfaceImpl::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo* threadInfo) {
    // Null leaves both global settings as they are, but is still passed on to the factory.
    if (threadInfo) {
        OkoSetGlobalInt32Cfg(CFG_THREAD_NUM, static_cast<int32_t>(threadInfo->threadNum));
        OkoSetGlobalInt32Cfg(CFG_CUSTOM_THREAD_TYPE, threadInfo->customThreadType);
    }
    return GetConfFactory()->SetDataConfThreadInfo(threadInfo);
}

int ConfSDKInterfaceImpl::SetConfFrameRate(uint32_t frameRate) {
    return GetConfFactory()->SetConfFrameRate(frameRate);
}

int ConfSDKInterfaceImpl::OkoConfSetDataCallback(uint32_t confHandle, QvoDataCallback callback) {
    if (!Share().IsAuxShareMode()) {
        if (!DataConfSdkWrapper::IsHeld(confHandle)) return SDKERR_CONF_NOT_EXIST;
        return oko_conf_set_data_callback(confHandle, callback);
    }
    constexpr uint32_t kSetCallback = 47;
    // The receiver reads this as raw memory, so the order and types of the two fields are a
    // contract with it and must not change on one side alone.
    const struct {
        uint32_t confHandle;
        QvoDataCallback callback;
    } listener{confHandle, callback};
    sorvik::nmx::AuxNativeSdkCallRecord call{};
    call.functionId = kSetCallback;
    // The record points to a local variable, so the data is valid only until this function
    // returns. The receiver has to take what it needs during the call.
    call.data = &listener;
    call.dataLength = sizeof listener;
    return static_cast<int>(ErrorCodeConvert(NMXAdaptor::AuxSendAnnotationData(call)));
}

void ConfSDKInterfaceImpl::SetHasProxy(uint32_t hasProxy) {
    DataLogicManager::GetInstance().SetHasProxy(hasProxy);
}

int ConfSDKInterfaceImpl::MediaEnableHookFrames(const char* params) {
    bool enable = false;
    // The hook is enabled only by a real boolean true under params. Text that cannot be parsed, a
    // missing field, or enableHook given as the number 1 all leave it false, and the call then
    // switches the hook off. Each isObject check must come before the access by name, which
    // JsonCpp does not allow on values such as numbers or arrays.
    if (Json::Value json;
        commonutil::PublicUtil::SafeParseJson(params ? params : "", json) && json.isObject()) {
        const Json::Value& inner = json["params"];
        enable = inner.isObject() && inner["enableHook"].isBool() && inner["enableHook"].asBool();
    }
    LOG_VALUES(Info, enable);
    const int result = DataLogicManager::GetInstance().EnableHookFrames(enable);
    // A failure shows only in the log. The caller gets success either way.
    if (result != SDKERR_SUCCESS) LOG(Error) << "dataconf enable hook failed: " << result;
    return SDKERR_SUCCESS;
}
