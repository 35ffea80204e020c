#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "dataconf/ShareRecords.h"
#include "people/ParticipantUserHelper.h"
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

/// One way of sharing screens, windows, cameras and whiteboards, of annotating them, and of remote control.
/// AuxDataConfMang holds the policy in use.
///
/// A userId says whose share is meant, because several participants may share at the same time. A function
/// that has a body here is needed for only one of the two ways. Logic thread only, except IsInSharing.
class SharePolicy {
public:
    virtual ~SharePolicy() = default;

    // ---- The conference begins, changes its network and ends ----
    /// Asks the server for the data conference's parameters. The answer comes to HandleBigParamNotify.
    virtual tagSDKERR GetDataConfParam(uint32_t confHandle) = 0;
    virtual void SetDataConfParam(uint32_t /*confHandle*/) {}  ///< the data conference's handle
    virtual void JoinDataConfSuccess() {}
    virtual void SetConfInfo(const tagQvoAuxDataConfInfo& /*info*/) {}
    virtual void ReJoinDataConf(uint32_t /*result*/, tagCONFCTRL_S_DATACONF_PARAMS* /*params*/) {}
    virtual void SwitchMediaNet(tagCONFCTRL_S_DATACONF_PARAMS* /*params*/, uint32_t /*mode*/) {}
    virtual void CheckSwitchRoleState(bool /*isToAudience*/) {}
    virtual void SetConfRunningMode(uint32_t mode) = 0;

    // ---- Changes in the list of participants ----
    virtual void RefreshShareMemberState() {}  ///< marks the participants who share in a new list
    /// Tells the engine whether several participants may share. Called whenever this changes.
    virtual void TellMultiShareSupport() {}
    virtual void HandleParticipantCountChanged(uint32_t /*count*/) {}
    virtual void HandleAttendeeListUpdate() {}
    /// A participant has begun (1) or ended (0) a share.
    virtual void HandleSharingParticipantState(uint32_t /*isSharing*/) {}
    virtual void HandleAllMemberInfo(const SharerInfo& /*sharer*/) {}
    virtual void CheckNeedReNoticeRecWhiteBoard(uint32_t /*userId*/) {}
    /// Several participants may have the same number. `oldName` tells which one has the new name.
    virtual void UpdateMemberName(const std::string& name, const std::string& number, uint32_t isSharing,
                                  int32_t clientDeviceType, const std::string& oldName) = 0;
    virtual uint32_t GetMemberCount() = 0;
    /// `count` is the size of `members`, and then the number of entries.
    virtual void GetMembers(tagQvoDataMemberInfo* members, uint32_t* count) = 0;

    // ---- What is shared ----
    virtual bool IsInDataConf() = 0;
    virtual bool IsInSharing() = 0;  ///< whether the user or a participant shares anything; any thread
    virtual bool IsInSendShare() = 0;
    virtual bool IsInSendScreenShare() { return false; }
    virtual bool IsInWbSharing() { return false; }  ///< the user shares a whiteboard
    virtual bool IsInSharingCamera() = 0;
    virtual bool IsInRecvSharing(uint32_t userId) = 0;
    /// Returns whose share is recorded: that of `preferred` as long as the user watches it, otherwise the
    /// user's own or another one that the user watches. 0 if there is none.
    virtual uint32_t GetRecordedSharer(uint32_t /*preferred*/) { return 0; }
    /// Whether several participants may share at the same time.
    virtual bool IsAuxMultiShare() { return false; }
    /// Whether the user may share while a participant does.
    virtual bool CheckInterruptSharePermission() = 0;

    // ---- The user's own share. A new one waits until the old one has ended ----
    /// Window 0 shares the display with this index. `isRestart` continues the share from before a break.
    virtual tagSDKERR StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                            uint32_t shareStrategy, uint32_t isRestart) = 0;
    virtual tagSDKERR StartCameraShare(uint32_t index, uint32_t shareAudio, uint32_t shareStrategy) = 0;
    virtual void StopShare() = 0;
    virtual void SetShareStopFlag() {}  ///< the next stop is reported with this reason: the screen was locked
    virtual tagSDKERR ReleasePrepareDataShare() = 0;
    virtual tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info) = 0;
    virtual void SetCastShareParam(const tagQvoCastShareConfig* config) = 0;
    /// Sets the windows that participants must not see.
    virtual tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) = 0;
    virtual void SetSharePreview(uint32_t preview) = 0;
    virtual void SetShareStrategy(uint32_t shareStrategy) = 0;
    virtual tagSDKERR ShareAudio(uint32_t isOpen) = 0;
    virtual void ChangeResolution(uint32_t width, uint32_t height) = 0;
    /// Writes the shared camera to `shared`.
    virtual tagSDKERR HandleCameraShareDeviceChange(tagOkoShareCamera* shared) = 0;
    virtual tagSDKERR SetConfFrameRate(uint32_t frameRate) = 0;
    /// Applies the host's current setting for screenshots.
    virtual void FollowScreenShotBan() = 0;
    virtual void UpdateAnnotCursorCaptureStatus(uint32_t isPaused) = 0;

    // ---- Results ----
    virtual void StartScreenShareTrack() {}
    virtual void OnShareAudioResult(bool /*isSharing*/, int32_t /*result*/) {}
    virtual void HandleStartShareTimerOutNotify() = 0;  ///< the user's share did not begin in time
    virtual void UpdateShare() {}
    virtual void StopShareByReconnect() {}
    virtual void ReStartShareAfterReconnect() {}

    // ---- What others share ----
    virtual void HandleAuxStatusChangeNotify(const std::vector<AuxNotifyRecord>& /*started*/,
                                             const std::vector<AuxNotifyRecord>& /*stopped*/,
                                             uint32_t /*isAll*/) {}
    virtual void HandleWatchingUserStartShare(const sorvik::nmx::AuxWatchedUser& /*user*/) {}
    virtual void HandleCancelWatchAux(const sorvik::nmx::AuxWatchedUser& /*user*/) {}
    virtual void HandleRecvShareTimerOutNotify() {}  ///< a share's first picture did not arrive in time
    virtual void NotifyUiRecvDataShareInfo() {}      ///< reports all shares again
    virtual void NotifyLoadWindow() {}               ///< the first picture of a share will arrive soon
    virtual void ResetShareState() {}                ///< forgets all shares
    /// The media engine's id of this participant, or of the participant's computer that shares.
    virtual EngineId SharerIdOf(uint32_t userId) const {
        return ParticipantUserHelper::GetInstance().GetRtcUserIdByUserId(userId);
    }

    /// Whether this connection of a participant shares, draws, or takes part in a remote control.
    virtual bool IsInUse(const EngineId& /*connection*/) const { return false; }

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
    /// Writes at most `count` entries, and sets `count` to their number.
    virtual tagSDKERR GetQosData(tagQvoShareStreamInfo* entries, uint32_t* count) = 0;
    virtual uint32_t DeployDataDotFeq() { return 0; }

    // ---- Pictures of what is shared, for the local recording ----
    virtual void EnableRecordCallback() = 0;
    virtual void DisableRecordCallback() = 0;
    virtual uint32_t GetRecordCallbackState() = 0;
    virtual void UpdateLocalRecordLayout() = 0;

    // ---- Annotation ----
    virtual tagSDKERR ViewerStartAnno(uint32_t userId) = 0;  ///< asks the sharer for permission to annotate
    virtual void NotifyAnnotationRequest(uint32_t userId, uint32_t result, uint32_t role) = 0;
    /// Adds a participant who has asked to annotate. An empty id removes all of them.
    virtual void SetShareSessionId(const std::string& /*participantId*/) {}
    virtual tagSDKERR ResponseAnnotationRequest(int32_t /*result*/) { return SDKERR_SUCCESS; }
    virtual void StartShareAnnotation(uint32_t userId) = 0;
    virtual tagSDKERR StopShareAnnotation(uint32_t userId) = 0;
    /// The application requests an annotation layer from the engine directly, without a share, or has given
    /// it up.
    virtual void ExpectDirectLayer(const EngineId& /*rtcUserId*/) {}
    virtual void ForgetDirectLayer() {}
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
    virtual uint32_t GetWbShareOwnerId() { return 0; }  ///< not 0 while a whiteboard is shared
    /// Whether a participant has a whiteboard that the user's would replace. In a data conference, the
    /// servers refuse a second one.
    virtual bool IsWhiteBoardOfOtherShown() { return false; }
    /// The participant who is marked in the list for a whiteboard, and shares nothing else. 0 if there is
    /// none.
    virtual uint32_t FindBoardSharer() { return 0; }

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

    // ---- Remote control ----
    virtual tagSDKERR RequestRemoteControl(uint32_t userId) = 0;
    virtual tagSDKERR ReleaseRemoteControl(uint32_t userId) = 0;
    virtual tagSDKERR RejectRemoteControl(uint32_t userId) = 0;
    /// `isGrant` is 1 to grant the right, and 0 to take it back.
    virtual tagSDKERR GrantRemoteControlRightToAttendee(uint32_t userId, uint32_t isGrant) = 0;
    virtual void RemoteCtrlNotify(const RemoteControlRecord& /*record*/, const EngineId& /*rtcUserId*/) {}
    virtual void RemoteCtrlResult(const RemoteControlRecord& /*record*/) {}
    virtual void RemoteCtrlLost() {}
    /// The user's mouse and keyboard input for a screen that the user controls.
    virtual tagSDKERR OkoConfAsInputWndMsg(uint32_t userId, uint32_t message, unsigned long wParam,
                                           long lParam, void* data, uint32_t length) = 0;

    // ---- Passed on to the data-conference library or the engine ----
    virtual void SetAsParam(uint32_t confHandle, const tagQvoAsParam* param) = 0;
    virtual void SetDataCallback(QvoDataCallback /*callback*/) {}

private:
    friend class AuxDataConfMang;

    // ---- Called by AuxDataConfMang only, whose functions of the same names do more ----
    virtual void HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* params) = 0;
    virtual void LeaveConfByReconnect(uint32_t /*isLeaveConf*/) {}
    virtual void LeaveConfProc() = 0;
    /// Returns the policy for the next conference. Null means that this one stays in use.
    virtual std::unique_ptr<SharePolicy> ForNextConf() const { return nullptr; }
    virtual tagSDKERR PrepareDataShare(const tagQvoPrepareDataShareInfo& info) = 0;
    virtual void StartScreenShareNotify(tagSDKERR /*result*/) {}
    virtual void UpdateAuxWatchList(const std::vector<QVOSDK::tagGeneralWatchItemParam>& /*shares*/) {}
    virtual void NotifyUIRecvShare(uint64_t /*userNo*/) {}  ///< the first picture has arrived
    virtual void SetSuperResolution(bool /*enable*/) {}
    virtual void SetDataDotFeq(uint32_t feq) = 0;  ///< how often the quality is reported to telemetry
    virtual void StartWatchWb(uint32_t /*userId*/) {}
    virtual void StopWatchWb() {}
};

/// Shares over the data conference.
std::unique_ptr<SharePolicy> MakeDataConfSharePolicy();
/// Shares over the auxiliary stream of the NMX engine.
std::unique_ptr<SharePolicy> MakeAuxSharePolicy();
