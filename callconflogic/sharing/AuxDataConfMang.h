#pragma once

#include <atomic>
#include <cstdint>
#include <utility>
#include <vector>

#include "sharing/SharePolicy.h"
#include "util/Copy.h"
#include "util/LockedSharedPtr.h"

struct OkoMsgData;

/// The door to sharing, whiteboard, annotation and remote control, whether they run over the data conference
/// or over the engine's auxiliary stream. Logic thread only, but for IsInSharing.
class AuxDataConfMang {
public:
    static AuxDataConfMang& GetInstance();

    /// Mode 1 shares over the auxiliary stream. Another mode than before begins with nothing shared.
    void ConfigShareMode(uint32_t mode);
    bool IsAuxShareMode() const { return m_shareMode == kAuxStream; }
    bool IsSmartBoard() const { return m_quorbaAnnotationMethod == kDrawsByItself; }

    // ---- Decided here ----
    /// Also leave nothing behind for the next conference.
    void LeaveConfProc();
    void LeaveConfByReconnect(uint32_t isLeaveConf);
    void InitDataConfParams(const tagQvoMobileDataConfParams* params);
    void OnBigParamNotify(const OkoMsgData& msg);
    /// Sorts what the application wants to see into remote videos and shares, and begins to watch the shares.
    void HandleGeneralWatchAux(const std::vector<QVOSDK::tagGeneralWatchItemParam>& items,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& videos,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& shares);
    /// The first picture of a share has come; the sharer's number in two halves, the lower one first.
    void HandleDataRecvReady(uint32_t userNoLow, uint32_t userNoHigh);
    void StartScreenShareNotify(tagSDKERR result);
    tagSDKERR PrepareDataShare(const tagQvoPrepareDataShareInfo& info);
    // Both also hold for policies to come.
    uint32_t SetDataDotFeq(uint32_t feq);  ///< always 0
    void SetSuperResolution(bool enable);

    // ---- Everything else is the policy's: see there ----
#define QVO_PASS_ON(operation)                                         \
    template <class... Args>                                           \
    decltype(auto) operation(Args&&... args) {                         \
        return m_policy.Get()->operation(std::forward<Args>(args)...); \
    }
    QVO_FOR_EACH(QVO_PASS_ON, GetDataConfParam, SetDataConfParam, JoinDataConfSuccess, SetConfInfo,
                 ReJoinDataConf, SwitchMediaNet, CheckSwitchRoleState, SetConfRunningMode)
    QVO_FOR_EACH(QVO_PASS_ON, RefreshShareMemberState, HandleParticipantCountChanged,
                 HandleAttendeeListUpdate, HandleSharingParticipantState, HandleAllMemberInfo,
                 CheckNeedReNoticeRecWhiteBoard, UpdateMemberName, GetMemberCount, GetMembers)
    QVO_FOR_EACH(QVO_PASS_ON, IsInDataConf, IsInSharing, IsInSendShare, IsInSendScreenShare, IsInWbSharing,
                 IsInSharingCamera, IsInRecvSharing, GetRecordedSharer, IsAuxMultiShare,
                 CheckInterruptSharePermission)
    QVO_FOR_EACH(QVO_PASS_ON, StartMultiScreenShare, StartCameraShare, StopShare, SetShareStopFlag,
                 ReleasePrepareDataShare, UpdateDisplayInfo, SetCastShareParam, SetSkipPrivacyWindowInfo,
                 SetSharePreview, SetShareStrategy, ShareAudio, ChangeResolution,
                 HandleCameraShareDeviceChange, SetConfFrameRate, UpdateForbiddenScreenShot,
                 UpdateAnnotCursorCaptureStatus)
    QVO_FOR_EACH(QVO_PASS_ON, StartScreenShareTrack, OnShareAudioResult, HandleStartShareTimerOutNotify,
                 UpdateShare, StopShareByReconnect, ReStartShareAfterReconnect)
    QVO_FOR_EACH(QVO_PASS_ON, HandleAuxStatusChangeNotify, HandleWatchingUserStartShare, HandleCancelWatchAux,
                 HandleRecvShareTimerOutNotify, NotifyUiRecvDataShareInfo, ResetShareState, AttachHwnd,
                 DetachHwnd, SetTransparentWnd, SetRenderViewSize, SetViewAspectRatio, SetSharePaintprop,
                 GetSharePaintprop, GetShareRenderScaleOffset, GetShareViewFactor, GetShareMonitorPPI,
                 UpdateViewDataInfo, UpdateShareRenderFrameMode, FlushScreendata, GetScreenData,
                 SetRecvMaxBandwidth, GetQosData, DeployDataDotFeq)
    QVO_FOR_EACH(QVO_PASS_ON, EnableRecordCallback, DisableRecordCallback, GetRecordCallbackState,
                 UpdateLocalRecordLayout)
    QVO_FOR_EACH(QVO_PASS_ON, ViewerStartAnno, NotifyAnnotationRequest, SetShareSessionId,
                 ResponseAnnotationRequest, StartShareAnnotation, StopShareAnnotation, IsUserInAnnotation,
                 IsAnnoStatus, HandleAnnoStatusChangeNotify, OnIndependentAnnoResult, DrawAnnotationStart,
                 DrawAnnotationUpdate, DrawAnnotationDone, DataEraseAnnotation, ClearAnnotation,
                 DataHittestlineAnnotation, DataHittestrectAnnotation, IsExistAnnoDets, SetAnnoPen,
                 SetAnnoBrush, SetAnnoFollowPptScreening, SetForegroundAnnoWindow, SetAnnotWindowAttribute,
                 GetIsShowAnnotatorName, SetShowAnnotatorName, PaintAnnotation, SaveAnnoPic, SavePic)
    QVO_FOR_EACH(QVO_PASS_ON, StartWhiteBoard, StopWhiteBoard, HandleWbShareNotify,
                 StartWhiteBoardMediaSuccess, RecvWhiteBoardDrawDataNotify, GetWbNotifyInfo,
                 GetWbShareOwnerId, CreateNewPage, DeletePage, SetCurrentPage, GetCurrentPage, SetBgcolor,
                 SetPageBgcolor, SetZoom, SetWhiteboardCanvasSize, SetWhiteboardOrigin, GetWhiteboardPageInfo,
                 GetWhiteboardSurface, LockWhiteboardSurface, UnlockWhiteboardSurface)
    QVO_FOR_EACH(QVO_PASS_ON, RequestRemoteControl, ReleaseRemoteControl, RejectRemoteControl,
                 GrantRemoteControlRightToAttendee, RemoteCtrlNotify, RemoteCtrlResult, OkoConfAsInputWndMsg,
                 SetAsParam, SetDataCallback)
#undef QVO_PASS_ON

private:
    enum : uint32_t { kDataConf = 0, kAuxStream = 1 };
    static constexpr uint32_t kDrawsByItself = 1;

    AuxDataConfMang();
    void SwitchSharePolicy();
    void Use(std::unique_ptr<SharePolicy> policy);

    // Read by other threads too: a recording asks whether anything is shared while the policy is replaced.
    LockedSharedPtr<SharePolicy> m_policy;
    std::atomic<uint32_t> m_shareMode{kDataConf};
    std::atomic<uint32_t> m_quorbaAnnotationMethod{0};  // of a smart board
    std::atomic<uint32_t> m_dataDotFeq{0};
    bool m_hasSuperResolution = false;
};
