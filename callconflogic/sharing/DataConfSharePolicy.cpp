// Sharing over the data conference.

#include <cstring>

#include "dataconf/DataConfSDKWrapper.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "msgcenter/MsgCenter.h"
#include "oko_conf_sdk/sharing.h"
#include "oko_conf_sdk/whiteboard.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/People.h"
#include "qvo/capi/display_qos.h"
#include "qvo/notifications.h"
#include "sharing/SharePolicy.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/LogValues.h"

using qvoconflogic::CallbackToQvosdkHelper;

/// Shares over the data conference. It has one share at a time, so most functions ignore the userId.
class DataConfSharePolicy final : public SharePolicy {
public:
    // ---- The conference ----
    tagSDKERR GetDataConfParam(uint32_t confHandle) override {
        // Sends a request; the parameters themselves come later through HandleBigParamNotify. A
        // result of 0 therefore does not mean that the data conference is joined.
        const int result = oko_confctrl_get_data_conf_param(confHandle, nullptr);
        if (result != 0) {
            LOG(Error) << "oko_confctrl_get_data_conf_param failed,ret : " << result
                       << ",confHandle:" << confHandle;
        }
        return static_cast<tagSDKERR>(result);
    }
    /// The servers send the parameters on request, and by themselves when the data conference moves. If the
    /// same parameters come again, the data conference is not joined again, because that would interrupt the
    /// share.
    void HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* params) override {
        // The comparison uses the parameters as they were received, since m_usedParams can differ
        // from them by the chosen server. Outside the data conference, even identical parameters
        // lead to a join.
        if (result == 0 && params && Data().IsInDataConf() &&
            std::memcmp(params, &m_receivedParams, sizeof m_receivedParams) == 0) {
            // The caller's record gets the parameters in use, as it would after a join. Otherwise
            // it would keep the servers' version without the chosen server.
            LOG(Info) << "nothing new";
            *params = m_usedParams;
            return;
        }
        Join(result, params);
    }
    // Unlike HandleBigParamNotify, this joins even if the parameters are the ones received last
    // time.
    void ReJoinDataConf(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* params) override {
        LOG(Info) << "rejoin dataconf";
        Join(result, params);
    }
    void SwitchMediaNet(tagCONFCTRL_S_DATACONF_PARAMS* params, uint32_t mode) override {
        LOG(Info) << "rejoin dataconf by SwitchMediaNet, mode: " << mode;
        // Only m_usedParams is updated. m_receivedParams keeps what the servers sent, so the same
        // parameters arriving again are still recognised and then answered with the ones now in
        // use. params must not be null.
        ShareFollower::Get().HandleBigParamNotify(0, params, mode);
        m_usedParams = *params;
    }
    // Neither record of parameters is cleared here. The IsInDataConf test in HandleBigParamNotify
    // is what lets the same parameters lead to a new join afterwards.
    void LeaveConfProc() override { Data().LeaveDataConf(); }
    void SetConfRunningMode(uint32_t mode) override { Data().UpdateConfRunningMode(mode); }

    // ---- The members ----
    void HandleSharingParticipantState(uint32_t isSharing) override {
        Data().HandleSharingParticipantState(isSharing);
    }
    void HandleAllMemberInfo(const SharerInfo& sharer) override { Data().UpdateSharerInfo(sharer); }
    void UpdateMemberName(const std::string& name, const std::string& number, uint32_t isSharing,
                          int32_t clientDeviceType, const std::string& oldName) override {
        // DataLogicManager takes the number before the name, the reverse of this function. Both
        // are strings here, so the compiler would not notice if they were swapped.
        Data().UpdateMemberName(number, name, isSharing, clientDeviceType, oldName);
    }
    uint32_t GetMemberCount() override { return Data().GetMemberCount(); }
    void GetMembers(tagQvoDataMemberInfo* members, uint32_t* count) override {
        Data().GetMembers(members, count);
    }

    // ---- What is shared ----
    bool IsInDataConf() override { return Data().IsInDataConf(); }
    bool IsInSharing() override { return Data().IsInSharing(); }
    bool IsInSendShare() override { return Data().IsSendSharing(); }
    bool IsInSharingCamera() override { return Data().IsInSharingCamera(); }
    // A true result says that a share is being received, not that it comes from the user asked
    // about. AttachHwnd makes that check with IsReceivedFrom.
    bool IsInRecvSharing(uint32_t) override { return Data().IsInRecvSharing(); }
    bool CheckInterruptSharePermission() override;

    // ---- The user's own share ----
    tagSDKERR StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                    uint32_t shareStrategy, uint32_t) override {
        // The unnamed last argument says whether this is a restart. It makes no difference here,
        // as no time stamp is passed on as it is on the auxiliary stream.
        return Data().StartMultiScreenShare(shareHwnd, index, shareAudio, shareStrategy);
    }
    tagSDKERR StartCameraShare(uint32_t index, uint32_t shareAudio, uint32_t shareStrategy) override {
        return Data().StartCameraShare(index, shareAudio, shareStrategy);
    }
    void StopShare() override { Data().StopShare(); }
    tagSDKERR PrepareDataShare(const tagQvoPrepareDataShareInfo& info) override {
        return Data().PrepareDataShare(info);
    }
    tagSDKERR ReleasePrepareDataShare() override { return Data().ReleasePreparedDataShare(); }
    tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info) override {
        return Data().UpdateDisplayInfo(info);
    }
    void SetCastShareParam(const tagQvoCastShareConfig* config) override {
        constexpr uint32_t kQualityFirst = 0;
        // The request brings no strategy as an argument, so strategy 0 is set, after the start. A
        // strategy chosen earlier does not carry over to a cast.
        Data().StartCastShare(config);
        Data().SetShareStrategy(kQualityFirst);
    }
    tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) override {
        return Data().SetSkipPrivacyWindowInfo(windowIds);
    }
    void SetSharePreview(uint32_t preview) override { Data().SetSharePreview(preview); }
    void SetShareStrategy(uint32_t shareStrategy) override { Data().SetShareStrategy(shareStrategy); }
    tagSDKERR ShareAudio(uint32_t isOpen) override { return Data().ShareAudio(isOpen); }
    void ChangeResolution(uint32_t width, uint32_t height) override {
        Data().ChangeResolution(width, height);
    }
    tagSDKERR HandleCameraShareDeviceChange(tagOkoShareCamera* shared) override {
        return Data().HandleCameraShareDeviceChange(shared);
    }
    tagSDKERR SetConfFrameRate(uint32_t frameRate) override { return Data().SetConfFrameRate(frameRate); }
    void FollowScreenShotBan() override { Data().FollowScreenShotBan(); }
    void UpdateAnnotCursorCaptureStatus(uint32_t isPaused) override {
        Data().UpdateAnnotCursorCaptureStatus(isPaused);
    }
    void HandleStartShareTimerOutNotify() override { Data().HandleStartShareTimerOutNotify(); }

    // ---- What others share ----
    tagSDKERR AttachHwnd(uint32_t userId, QvoWindowHandle hwnd, tagRenderMode renderMode) override {
        // A window can be attached only for the participant whose share is received: if user 8
        // shares, a window for user 5 gives SDKERR_NOT_FOUND. A handle of 0 skips this check, so
        // it gets through even after the share has ended.
        if (hwnd != 0 && !Data().IsReceivedFrom(userId)) return SDKERR_NOT_FOUND;
        return Data().AttachHwnd(hwnd, renderMode);
    }
    void DetachHwnd(uint32_t) override { Data().DetachHwnd(); }
    void SetTransparentWnd(QvoWindowHandle hwnd, uint32_t transparent) override {
        // Any value but 0 counts as transparent.
        Data().setTransparentWindow(hwnd, transparent != 0);
    }
    void SetRenderViewSize(uint32_t, int32_t width, int32_t height) override {
        Data().SetRenderViewSize(width, height);
    }
    void SetViewAspectRatio(uint32_t, uint32_t viewAspectRatio) override {
        Data().SetViewAspectRatio(viewAspectRatio);
    }
    void SetSharePaintprop(uint32_t, uint32_t isDrawOrigin, int32_t offsetX, int32_t offsetY) override {
        Data().setPaintProp(isDrawOrigin, offsetX, offsetY);
    }
    void GetSharePaintprop(uint32_t, float* scale, int32_t* offsetX, int32_t* offsetY) override {
        Data().getPaintProp(scale, offsetX, offsetY);
    }
    void GetShareRenderScaleOffset(uint32_t, float* scaleX, float* scaleY, int32_t* offsetX,
                                   int32_t* offsetY) override {
        Data().GetShareRenderScaleOffset(scaleX, scaleY, offsetX, offsetY);
    }
    void GetShareViewFactor(uint32_t, float* viewFactor) override { Data().GetShareViewFactor(viewFactor); }
    tagSDKERR GetShareMonitorPPI(uint32_t, float* ppiX, float* ppiY) override {
        return Data().GetRemotePPI(ppiX, ppiY);
    }
    void UpdateViewDataInfo(const tagQvoViewDataInfo* viewInfo) override {
        Data().UpdateViewDataInfo(viewInfo);
    }
    void UpdateShareRenderFrameMode(uint32_t mode) override { Data().UpdateShareRenderFrameMode(mode); }
    void FlushScreendata(uint32_t) override { Data().FlushScreendata(); }
    tagSDKERR SetRecvMaxBandwidth(uint32_t bandwidth, uint32_t isLeaveConfClean) override {
        return Data().SetRecvMaxBandwidth(bandwidth, isLeaveConfClean);
    }
    tagSDKERR GetQosData(tagQvoShareStreamInfo* entries, uint32_t* count) override;
    void SetDataDotFeq(uint32_t feq) override { Data().SetDataDotFeq(feq); }
    // The answer is fixed at 0 and says nothing about how the deployment went.
    uint32_t DeployDataDotFeq() override {
        Data().DeployDataDotFeq();
        return 0;
    }

    // ---- Pictures for the local recording ----
    void EnableRecordCallback() override { Data().EnableRecordCallback(); }
    void DisableRecordCallback() override { Data().DisableRecordCallback(); }
    uint32_t GetRecordCallbackState() override { return Data().GetRecordCallbackState(); }
    void UpdateLocalRecordLayout() override { Data().FlushWhiteBoardData(); }

    // ---- Annotation ----
    tagSDKERR ViewerStartAnno(uint32_t userId) override;
    // Passes the result as the first number of the message and the role as the second; the userId
    // is dropped. ViewerStartAnno uses it too, so a request that fails before it is sent reaches
    // the application in the same form.
    void NotifyAnnotationRequest(uint32_t, uint32_t result, uint32_t role) override {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_START_ANNOTATION_RESULT, static_cast<int>(result), role);
    }
    void StartShareAnnotation(uint32_t) override {
        CurrentWishes().isDrawingRefused = false;  // all participants can draw from now on
        Data().StartShareAnnotation();
    }
    tagSDKERR StopShareAnnotation(uint32_t) override { return Data().StopShareAnnotation(); }
    bool IsUserInAnnotation(uint32_t) override { return Data().IsInRemoteAnnotation(); }
    bool IsAnnoStatus(uint32_t) override { return Data().IsAnnoStatus(); }

    void DrawAnnotationStart(uint32_t, const tagQvoPoint* point) override {
        // A stroke is one call of DrawAnnotationStart, then updates, then DrawAnnotationDone. The
        // point is read already for the log, so it must not be null.
        LOG(Info) << "DrawAnnotationStart: " << point->x;
        Data().DrawAnnotationStart(*point);
    }
    void DrawAnnotationUpdate(uint32_t, const tagQvoPoint* point) override {
        Data().AnnotationCreateUpdate(*point);
    }
    void DrawAnnotationDone(uint32_t, uint32_t) override {
        LOG(Info) << "DrawAnnotationDone: ";
        // A stroke ends the same way whatever the second argument is.
        Data().createAnnoDone();
    }
    void DataEraseAnnotation(const tagQvoAnnotationSet* annotationSet) override {
        Data().EraseAnnotation(annotationSet);
    }
    void ClearAnnotation(uint32_t) override { Data().ClearAnnotation(); }
    void DataHittestlineAnnotation(uint32_t, const tagQvoHitTestLineParam* line,
                                   tagQvoAnnotationSet* annotationSet) override {
        Data().HitTestAnnotationLine(line, annotationSet);
    }
    void DataHittestrectAnnotation(uint32_t, const tagQvoHitTestRectParam* rect,
                                   tagQvoAnnotationSet* annotationSet) override {
        Data().HitTestAnnotationRect(rect, annotationSet);
    }
    // The answer goes out through the pointer, so it has to be valid.
    void IsExistAnnoDets(uint32_t, uint32_t* isExist) override { *isExist = Data().IsExistAnnoDets(); }
    void SetAnnoPen(const tagQvoPenInfo* pen) override { Data().setAnnoPenAttr(*pen); }
    void SetAnnoBrush(const tagQvoBrushInfo* brush) override {
        LOG(Info) << "SetAnnoBrush: " << brush->values[0];
        Data().SetAnnoBrush(*brush);
    }
    void SetAnnoFollowPptScreening(uint32_t enable) override { Data().SetAnnoFollowPptScreening(enable); }
    void SetForegroundAnnoWindow() override { Data().SetForegroundAnnoWindow(); }
    tagSDKERR SetAnnotWindowAttribute(uint32_t confHandle, uint32_t, uint32_t attribute,
                                      uint32_t value) override {
        // The handle goes straight to the library instead of through DataLogicManager, so it is
        // checked here first. A handle that is not held gives SDKERR_CONF_NOT_EXIST, and the
        // library is not called.
        if (!DataConfSdkWrapper::IsHeld(confHandle)) return SDKERR_CONF_NOT_EXIST;
        return static_cast<tagSDKERR>(
            oko_conf_annotation_set_annot_window_attribute(confHandle, attribute, value));
    }
    uint32_t GetIsShowAnnotatorName() override { return Data().IsShowAnnotatorName(); }
    void SetShowAnnotatorName(uint32_t isShow) override { Data().SetShowAnnotatorName(isShow); }
    tagSDKERR SaveAnnoPic(const tagAuxAnnoWaterMarkItem* waterMark) override {
        return Data().SaveAnnoPic(waterMark);
    }
    tagSDKERR SavePic(uint32_t, const char* path) override { return Data().saveAnnoPic(path); }

    // ---- Whiteboard ----
    void StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor, uint32_t shareAudio,
                         uint32_t shareStrategy, uint32_t) override {
        // As with a screen, the restart argument is left out.
        Data().StartWhiteBoard(width, height, isPrimaryMonitor, shareAudio, shareStrategy);
    }
    void StopWhiteBoard() override { Data().StopWB(); }
    void CreateNewPage(uint32_t, tagAuxComponentIID ciid, uint32_t docId, int32_t pageWidth,
                       int32_t pageHeight, uint32_t* pageId) override {
        Data().CreateNewPage(ciid, docId, pageWidth, pageHeight, pageId);
    }
    void DeletePage(uint32_t, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId) override {
        Data().DeletePage(ciid, docId, pageId);
    }
    void SetCurrentPage(uint32_t, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId,
                        uint32_t sync) override {
        Data().SetCurrentPage(ciid, docId, pageId, sync);
    }
    void GetCurrentPage(uint32_t, tagAuxComponentIID ciid, uint32_t docId, uint32_t* pageId) override {
        Data().GetCurrentPage(ciid, docId, pageId);
    }
    void SetBgcolor(tagAuxComponentIID ciid, uint32_t bgColor) override { Data().SetBgcolor(ciid, bgColor); }
    void SetPageBgcolor(const tagQvoBgColor* bgColor) override { Data().SetPageBgcolor(bgColor); }
    void SetZoom(const tagQvoDsZoom* zoom) override { Data().SetZoom(zoom); }
    void SetWhiteboardCanvasSize(const tagQvoSize* size) override {
        // Each change of size asks for a redraw; callers have no way to put it off.
        constexpr uint32_t kRedraw = 1;
        Data().SetWhiteboardCanvasSize(*size, kRedraw);
    }
    void SetWhiteboardOrigin(const tagQvoSize* origin) override {
        // The origin comes in a size record: width carries the horizontal value and height the
        // vertical one.
        Data().SetWhiteboardOrigin(origin->width, origin->height);
    }
    void GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo) override { Data().GetWhiteboardPageInfo(pageInfo); }
    void GetWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) override {
        Data().getWBSurfaceBMP(width, height, surface);
    }
    void LockWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) override {
        // Has to be followed by UnlockWhiteboardSurface, even if the caller gives up on drawing.
        Data().getWBLockSurfaceBMP(width, height, surface);
    }
    void UnlockWhiteboardSurface() override { Data().UnlockWhiteboardSurface(); }

    // ---- Remote control ----
    tagSDKERR RequestRemoteControl(uint32_t) override { return Data().RequestRemoteControl(); }
    tagSDKERR ReleaseRemoteControl(uint32_t) override { return Data().ReleaseRemoteControl(); }
    // A rejection and a grant answer one participant, so the userId matters here. A request or a
    // release concerns the single share and needs none.
    tagSDKERR RejectRemoteControl(uint32_t userId) override { return Data().RejectRemoteControl(userId); }
    tagSDKERR GrantRemoteControlRightToAttendee(uint32_t userId, uint32_t isGrant) override {
        return Data().GrantRemoteControlRightToAttendee(userId, isGrant != 0);
    }
    tagSDKERR OkoConfAsInputWndMsg(uint32_t, uint32_t message, unsigned long wParam, long lParam, void* data,
                                   uint32_t length) override {
        return Data().sendDataConfWndMsg(message, wParam, lParam, data, length);
    }

    // ---- Passed on to the data-conference library ----
    void SetAsParam(uint32_t confHandle, const tagQvoAsParam* param) override {
        // With a handle that is not held, the call is dropped, and as nothing is returned, the
        // caller does not learn of it.
        if (!DataConfSdkWrapper::IsHeld(confHandle)) return;
        // The initializer has no field names, so its order has to match the library's record: id,
        // size, value.
        oko_conf_as_setparam(confHandle, {param->id, param->size, param->value});
    }

private:
    // The share state lives in this one instance; the policy itself keeps just the two records of
    // parameters below. A second DataConfSharePolicy would therefore act on the same share.
    static DataLogicManager& Data() { return DataLogicManager::GetInstance(); }
    void Join(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* params) {
        // A failure, or a missing record, is still passed on to ShareFollower, but both stored
        // records keep their last good values.
        const bool isSuccess = result == 0 && params;
        if (isSuccess) m_receivedParams = *params;
        // This call can change the record, because a server is chosen from it. So the received
        // version is stored before it and the used version after it; otherwise the next comparison
        // would be made against a changed record.
        ShareFollower::Get().HandleBigParamNotify(result, params, 0);
        if (isSuccess) m_usedParams = *params;
    }

    // The last parameters: as the servers have sent them, and with the server that was chosen from them.
    tagCONFCTRL_S_DATACONF_PARAMS m_receivedParams{};
    tagCONFCTRL_S_DATACONF_PARAMS m_usedParams{};
};

// The class is defined in this source file alone, so other code gets one through this function,
// and the caller owns it.
std::unique_ptr<SharePolicy> MakeDataConfSharePolicy() {
    return std::make_unique<DataConfSharePolicy>();
}

/// The host and co-hosts may always interrupt a share, other participants only if the conference allows it.
bool DataConfSharePolicy::CheckInterruptSharePermission() {
    // This comes before the lookup of the conference, so a permission of 1 is enough even without
    // a current conference. Any other value leaves the decision to the role.
    if (CallbackToQvosdkHelper::GetInterruptSharePermission() == 1) return true;
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) {
        LOG(Error) << "conf is null";
        return false;
    }
    const int32_t role = conf->confStatus.confRole;
    const uint32_t isCoHost = conf->m_selfInfo.isCohost;
    LOG_VALUES(Info, role, isCoHost);
    // Either is enough: a co-host whose role is not chairman passes, and so does a chairman
    // without the co-host flag.
    if (role == QVOSDK::CONF_ROLE_CHAIRMAN || isCoHost) return true;
    LOG(Info) << "role is not chairman. cannot share. role: " << role;
    return false;
}

tagSDKERR DataConfSharePolicy::GetQosData(tagQvoShareStreamInfo* entries, uint32_t* count) {
    // count is read in this check and again in the log, so it must not be null.
    if (!entries || *count == 0) {
        LOG(Error) << "streamInfo is null or streamInfoCount is 0. streamInfoCount: " << *count;
        return SDKERR_INVALID_ARGUMENT;
    }
    *count = 1;
    // One share means one stream: a caller with room for 4 entries gets a count of 1 and reads
    // just the first.
    Data().GetQosData(entries);
    return SDKERR_SUCCESS;
}

// Asks the sharer to let the user draw. The two failures found before the request are told to the
// application as well as returned; the result of the request itself is returned without a
// notification from here.
tagSDKERR DataConfSharePolicy::ViewerStartAnno(uint32_t) {
    constexpr uint32_t kViewer = 1;
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) {
        NotifyAnnotationRequest(0, QVOSDK::START_ANNOTATION_NO_CONF, kViewer);
        return SDKERR_CONF_NOT_EXIST;
    }
    const auto& sharer = GetSharingParticipantParam();
    // Without the sharer's id there is no one to address the request to.
    if (sharer.participantId.empty()) {
        NotifyAnnotationRequest(0, QVOSDK::START_ANNOTATION_SHARER_UNABLE, kViewer);
        return SDKERR_FAILED;
    }
    const int result = oko_confctrl_request_annotation(conf->confHandle, sharer.participantId.c_str());
    // The event is reported for failed requests too, together with their result.
    UtEventNotify::AddUtEventRequestAnnotation(conf->confStatus.confId, result, 1,
                                               conf->m_selfInfo.participantId, sharer.participantId);
    LOG(Info) << "pConf->GetConfMemMgr()->GetSharingParticipantParam().participantId = "
              << sharer.participantId;
    return static_cast<tagSDKERR>(result);
}
