#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "dataconf/ShareRecords.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

namespace QVOSDK {
struct tagGeneralWatchItemParam;
}
namespace sorvik::nmx {
struct AuxWatchedUser;
struct WbBoardInfo;
}  // namespace sorvik::nmx
struct tagCONFCTRL_S_DATACONF_PARAMS;
struct tagOkoShareCamera;
struct tagQvoAuxDataConfInfo;
struct tagQvoShareStreamInfo;

/// One way of sharing screens, windows, cameras and whiteboards, of annotating them, and of controlling
/// somebody else's screen. AuxDataConfMang holds the one in use.
///
/// A userId says whose share is meant, where several may share at a time. What has a body here concerns one
/// of the two ways only. Logic thread only, but for IsInSharing.
class SharePolicy {
public:
    virtual ~SharePolicy() = default;

    // ---- The conference begins, changes its network and ends ----
    /// Asks the server for the data conference's parameters. They come as an event, for HandleBigParamNotify.
    virtual tagSDKERR GetDataConfParam(uint32_t confHandle) = 0;
    virtual void SetDataConfParam(uint32_t /*confHandle*/) {}  ///< the data conference's handle
    virtual void JoinDataConfSuccess() {}
    virtual void SetConfInfo(const tagQvoAuxDataConfInfo& /*info*/) {}
    virtual void ReJoinDataConf(uint32_t /*result*/, tagCONFCTRL_S_DATACONF_PARAMS* /*params*/) {}
    virtual void SwitchMediaNet(tagCONFCTRL_S_DATACONF_PARAMS* /*params*/, uint32_t /*mode*/) {}
    virtual void CheckSwitchRoleState(bool /*isToAudience*/) {}
    virtual void SetConfRunningMode(uint32_t mode) = 0;

    // ---- The members, as each attendee list changes them ----
    virtual void RefreshShareMemberState() {}  ///< puts who shares back into the lists
    virtual void TellMultiShareSupport() {}    ///< to the engine, whenever the conference's changes
    virtual void HandleParticipantCountChanged(uint32_t /*count*/) {}
    virtual void HandleAttendeeListUpdate() {}
    /// Somebody else has begun (1) or ended a share.
    virtual void HandleSharingParticipantState(uint32_t /*isSharing*/) {}
    virtual void HandleAllMemberInfo(const SharerInfo& /*sharer*/) {}
    virtual void CheckNeedReNoticeRecWhiteBoard(uint32_t /*userId*/) {}
    virtual void UpdateMemberName(const std::string& name, const std::string& number, uint32_t isSharing,
                                  int32_t clientDeviceType) = 0;
    virtual uint32_t GetMemberCount() = 0;
    virtual void GetMembers(tagQvoDataMemberInfo* members,
                            uint32_t* count) = 0;  ///< count: room, then how many

    // ---- What is shared ----
    virtual bool IsInDataConf() = 0;
    virtual bool IsInSharing() = 0;  ///< anybody, anything. Any thread
    virtual bool IsInSendShare() = 0;
    virtual bool IsInSendScreenShare() { return false; }
    virtual bool IsInWbSharing() { return false; }  ///< the user shares a whiteboard
    virtual bool IsInSharingCamera() = 0;
    virtual bool IsInRecvSharing(uint32_t userId) = 0;
    /// Whose share is recorded: the preferred one's as long as the user watches it, else his own or another
    /// one that he watches. 0 for nobody's.
    virtual uint32_t GetRecordedSharer(uint32_t /*preferred*/) { return 0; }
    virtual bool IsAuxMultiShare() { return false; }   ///< several may share at a time
    virtual bool CheckInterruptSharePermission() = 0;  ///< may the user share while somebody else does?

    // ---- The user's own share. A new one waits until the old one has ended ----
    /// Window 0 shares the display with this index. `isRestart` continues the share before a break.
    virtual tagSDKERR StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                            uint32_t shareStrategy, uint32_t isRestart) = 0;
    virtual tagSDKERR StartCameraShare(uint32_t index, uint32_t shareAudio, uint32_t shareStrategy) = 0;
    virtual void StopShare() = 0;
    virtual void SetShareStopFlag() {}  ///< the next stop is because the screen was locked
    virtual tagSDKERR ReleasePrepareDataShare() = 0;
    virtual tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info) = 0;
    virtual void SetCastShareParam(const tagQvoCastShareConfig* config) = 0;
    /// Windows that nobody else is to see.
    virtual tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) = 0;
    virtual void SetSharePreview(uint32_t preview) = 0;
    virtual void SetShareStrategy(uint32_t shareStrategy) = 0;
    virtual tagSDKERR ShareAudio(uint32_t isOpen) = 0;
    virtual void ChangeResolution(uint32_t width, uint32_t height) = 0;
    virtual tagSDKERR HandleCameraShareDeviceChange(tagOkoShareCamera* shared) = 0;  ///< fills in the camera
    virtual tagSDKERR SetConfFrameRate(uint32_t frameRate) = 0;
    virtual void FollowScreenShotBan() = 0;  ///< as the host wants it by now
    virtual void UpdateAnnotCursorCaptureStatus(uint32_t isPaused) = 0;

    // ---- How it went ----
    virtual void StartScreenShareTrack() {}
    virtual void OnShareAudioResult(bool /*isSharing*/, int32_t /*result*/) {}
    virtual void HandleStartShareTimerOutNotify() = 0;  ///< it did not begin in time
    virtual void UpdateShare() {}
    virtual void StopShareByReconnect() {}
    virtual void ReStartShareAfterReconnect() {}

    // ---- What others share ----
    virtual void HandleAuxStatusChangeNotify(const std::vector<AuxNotifyRecord>& /*started*/,
                                             const std::vector<AuxNotifyRecord>& /*stopped*/,
                                             uint32_t /*isAll*/) {}
    virtual void HandleWatchingUserStartShare(const sorvik::nmx::AuxWatchedUser& /*user*/) {}
    virtual void HandleCancelWatchAux(const sorvik::nmx::AuxWatchedUser& /*user*/) {}
    virtual void HandleRecvShareTimerOutNotify() {}  ///< no picture has come
    virtual void NotifyUiRecvDataShareInfo() {}      ///< reports all of them again
    virtual void NotifyLoadWindow() {}               ///< the first picture of one is on its way
    virtual void ResetShareState() {}                ///< forgets them

    virtual tagSDKERR AttachHwnd(uint32_t userId, QvoWindowHandle hwnd, tagRenderMode renderMode) = 0;
    virtual void DetachHwnd(uint32_t /*userId*/) {}
    virtual void SetTransparentWnd(QvoWindowHandle hwnd, uint32_t transparent) = 0;
    virtual void SetRenderViewSize(uint32_t userId, int32_t width, int32_t height) = 0;
    virtual void SetViewAspectRatio(uint32_t userId, uint32_t viewAspectRatio) = 0;
    virtual void SetSharePaintprop(uint32_t userId, uint32_t isDrawOrigin, int32_t offsetX,
                                   int32_t offsetY) = 0;
    virtual void GetSharePaintprop(uint32_t userId, float* scale, int32_t* offsetX, int32_t* offsetY) = 0;
    virtual void GetShareRenderScaleOffset(uint32_t userId, float* scaleX, float* scaleY, int32_t* offsetX,
                                           int32_t* offsetY) = 0;
    virtual void GetShareViewFactor(uint32_t userId, float* viewFactor) = 0;
    virtual tagSDKERR GetShareMonitorPPI(uint32_t userId, float* ppiX, float* ppiY) = 0;
    virtual void UpdateViewDataInfo(const tagQvoViewDataInfo* viewInfo) = 0;
    virtual void UpdateShareRenderFrameMode(uint32_t mode) = 0;
    virtual void FlushScreendata(uint32_t userId) = 0;
    virtual void GetScreenData(const tagAUXScreenData* /*screenData*/) {}
    virtual tagSDKERR SetRecvMaxBandwidth(uint32_t bandwidth, uint32_t isLeaveConfClean) = 0;
    /// Fills in up to `count` entries, and says how many.
    virtual tagSDKERR GetQosData(tagQvoShareStreamInfo* entries, uint32_t* count) = 0;
    virtual uint32_t DeployDataDotFeq() { return 0; }

    // ---- Pictures of what is shared, for the local recording ----
    virtual void EnableRecordCallback() = 0;
    virtual void DisableRecordCallback() = 0;
    virtual uint32_t GetRecordCallbackState() = 0;
    virtual void UpdateLocalRecordLayout() = 0;

    // ---- Annotation ----
    virtual tagSDKERR ViewerStartAnno(uint32_t userId) = 0;  ///< asks who shares
    virtual void NotifyAnnotationRequest(uint32_t userId, uint32_t result, uint32_t role) = 0;
    virtual void SetShareSessionId(const std::string& /*participantId*/) {}  ///< who has asked to annotate
    virtual tagSDKERR ResponseAnnotationRequest(int32_t /*result*/) { return SDKERR_SUCCESS; }
    virtual void StartShareAnnotation(uint32_t userId) = 0;
    virtual tagSDKERR StopShareAnnotation(uint32_t userId) = 0;
    /// One that the application asks the engine for, without a share, or wants no more.
    virtual void ExpectOtherLayer(const EngineId& /*rtcUserId*/) {}
    virtual void ForgetOtherLayer() {}
    virtual bool IsUserInAnnotation(uint32_t userId) = 0;
    virtual bool IsAnnoStatus(uint32_t userId) = 0;
    virtual void HandleAnnoStatusChangeNotify(const std::vector<AuxAnnoInfo>& /*started*/,
                                              const std::vector<AuxAnnoInfo>& /*stopped*/) {}
    virtual void OnIndependentAnnoResult(uint32_t /*status*/, const AuxAnnoInfo& /*info*/) {}

    virtual void DrawAnnotationStart(uint32_t userId, const tagQvoPoint* point) = 0;
    virtual void DrawAnnotationUpdate(uint32_t userId, const tagQvoPoint* point) = 0;
    virtual void DrawAnnotationDone(uint32_t userId, uint32_t doneParam) = 0;
    virtual void DataEraseAnnotation(const tagQvoAnnotationSet* annotationSet) = 0;
    virtual void ClearAnnotation(uint32_t userId) = 0;
    virtual void DataHittestlineAnnotation(uint32_t userId, const tagQvoHitTestLineParam* line,
                                           tagQvoAnnotationSet* annotationSet) = 0;
    virtual void DataHittestrectAnnotation(uint32_t userId, const tagQvoHitTestRectParam* rect,
                                           tagQvoAnnotationSet* annotationSet) = 0;
    virtual void IsExistAnnoDets(uint32_t userId, uint32_t* isExist) = 0;
    virtual void SetAnnoPen(const tagQvoPenInfo* pen) = 0;
    virtual void SetAnnoBrush(const tagQvoBrushInfo* brush) = 0;
    virtual void SetAnnoFollowPptScreening(uint32_t enable) = 0;
    virtual void SetForegroundAnnoWindow() = 0;
    virtual tagSDKERR SetAnnotWindowAttribute(uint32_t confHandle, uint32_t userId, uint32_t attribute,
                                              uint32_t value) = 0;
    virtual uint32_t GetIsShowAnnotatorName() = 0;
    virtual void SetShowAnnotatorName(uint32_t isShow) = 0;
    virtual void PaintAnnotation() {}
    virtual tagSDKERR SaveAnnoPic(const tagAuxAnnoWaterMarkItem* waterMark) = 0;
    virtual tagSDKERR SavePic(uint32_t userId, const char* path) = 0;

    // ---- Whiteboard ----
    virtual void StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor,
                                 uint32_t shareAudio, uint32_t shareStrategy, uint32_t isRestart) = 0;
    virtual void StopWhiteBoard() = 0;
    virtual void HandleWbShareNotify(uint32_t /*status*/, uint32_t /*errorCode*/,
                                     const WbNotifyInfo& /*board*/) {}
    virtual void StartWhiteBoardMediaSuccess(const sorvik::nmx::WbBoardInfo& /*board*/) {}
    virtual void RecvWhiteBoardDrawDataNotify() {}
    virtual void GetWbNotifyInfo() {}                   ///< reports the whiteboard again
    virtual uint32_t GetWbShareOwnerId() { return 0; }  ///< not 0 while somebody shares one

    virtual void CreateNewPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, int32_t pageWidth,
                               int32_t pageHeight, uint32_t* pageId) = 0;
    virtual void DeletePage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId) = 0;
    virtual void SetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId,
                                uint32_t sync) = 0;
    virtual void GetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId,
                                uint32_t* pageId) = 0;
    virtual void SetBgcolor(tagAuxComponentIID ciid, uint32_t bgColor) = 0;
    virtual void SetPageBgcolor(const tagQvoBgColor* bgColor) = 0;
    virtual void SetZoom(const tagQvoDsZoom* zoom) = 0;
    virtual void SetWhiteboardCanvasSize(const tagQvoSize* size) = 0;
    virtual void SetWhiteboardOrigin(const tagQvoSize* origin) = 0;
    virtual void GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo) = 0;
    virtual void GetWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) = 0;
    virtual void LockWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) = 0;
    virtual void UnlockWhiteboardSurface() = 0;

    // ---- Control of somebody else's screen ----
    virtual tagSDKERR RequestRemoteControl(uint32_t userId) = 0;
    virtual tagSDKERR ReleaseRemoteControl(uint32_t userId) = 0;
    virtual tagSDKERR RejectRemoteControl(uint32_t userId) = 0;
    /// Anything but 1 takes the right back.
    virtual tagSDKERR GrantRemoteControlRightToAttendee(uint32_t userId, uint32_t isGrant) = 0;
    virtual void RemoteCtrlNotify(const RemoteControlRecord& /*record*/, const EngineId& /*rtcUserId*/) {}
    virtual void RemoteCtrlResult(const RemoteControlRecord& /*record*/) {}
    virtual void RemoteCtrlLost() {}
    /// What the user does in the window of a screen that he controls.
    virtual tagSDKERR OkoConfAsInputWndMsg(uint32_t userId, uint32_t message, unsigned long wParam,
                                           long lParam, void* data, uint32_t length) = 0;

    // ---- Passed on to the library below ----
    virtual void SetAsParam(uint32_t confHandle, const tagQvoAsParam* param) = 0;
    virtual void SetDataCallback(QvoDataCallback /*callback*/) {}

private:
    friend class AuxDataConfMang;

    // ---- For AuxDataConfMang alone, which does more about it ----
    virtual void HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* params) = 0;
    virtual void LeaveConfByReconnect(uint32_t /*isLeaveConf*/) {}
    virtual void LeaveConfProc() = 0;
    /// Who takes over when a conference has been left. Null: this one goes on.
    virtual std::unique_ptr<SharePolicy> ForNextConf() const { return nullptr; }
    virtual tagSDKERR PrepareDataShare(const tagQvoPrepareDataShareInfo& info) = 0;
    virtual void StartScreenShareNotify(tagSDKERR /*result*/) {}
    virtual void UpdateAuxWatchList(const std::vector<QVOSDK::tagGeneralWatchItemParam>& /*shares*/) {}
    virtual void NotifyUIRecvShare(uint64_t /*userNo*/) {}  ///< the first picture has come
    virtual void SetSuperResolution(bool /*enable*/) {}
    virtual void SetDataDotFeq(uint32_t feq) = 0;  ///< how often the quality is reported to telemetry
    virtual void StartWatchWb(uint32_t /*userId*/) {}
    virtual void StopWatchWb() {}
};

/// Over the data conference.
std::unique_ptr<SharePolicy> MakeDataConfSharePolicy();
/// Over the auxiliary stream of the NMX engine.
std::unique_ptr<SharePolicy> MakeAuxSharePolicy();
