#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "conffactory/ShareRecords.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

namespace QVOSDK {
struct tagGeneralWatchItemParam;
}
namespace sorvik::nmx {
struct AuxWatchedUser;
struct SRTCAuxSdpParam;
struct WbBoardInfo;
}  // namespace sorvik::nmx
struct OkoMsgData;
struct SharerInfo;
struct tagCONFCTRL_S_DATACONF_PARAMS;
struct tagOkoShareCamera;
struct tagQvoAuxDataConfInfo;
struct tagQvoShareStreamInfo;
struct tagQvoSignatureInfo;
class IConference;

/// The door to sharing, whiteboard, annotation and remote control, whether they run over the data conference
/// or over the engine's auxiliary stream. Logic thread only, but for IsInSharing.
class AuxDataConfMang {
public:
    static AuxDataConfMang& GetInstance();

    void ConfigShareMode(uint32_t mode);  ///< 1 over the auxiliary stream, 0 over the data conference
    bool IsAuxShareMode();

    // ---- The conference begins, changes its network and ends ----
    void HandleJoinConfResult(const tagQvoSignatureInfo& joinResult, uint32_t confHandle);
    /// Asks the server for the data conference's parameters. They come as an event, for OnBigParamNotify.
    tagSDKERR GetDataConfParam(uint32_t confHandle);
    void OnBigParamNotify(const OkoMsgData& msg, IConference* conf);
    void JoinDataConfSuccess(const sorvik::nmx::SRTCAuxSdpParam& auxSdp);
    void SetConfInfo(const tagQvoAuxDataConfInfo& info);
    void ReJoinDataConf(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* params);
    void SwitchMediaNet(tagCONFCTRL_S_DATACONF_PARAMS* params, uint32_t mode);
    void LeaveConfByReconnect(uint32_t isLeaveConf);
    void LeaveConfProc();
    void CheckSwitchRoleState(bool isToAudience);
    void UpdateForbiddenScreenShot(bool isForbidden);

    // ---- The members, as each attendee list changes them ----
    void RefreshShareMemberState();  ///< puts who shares back into the lists
    void HandleParticipantCountChanged(uint32_t count);
    void HandleAttendeeListUpdate();
    /// Somebody else has begun (1) or ended a share.
    void HandleSharingParticipantState(uint32_t isSharing);
    void HandleAllMemberInfo(const SharerInfo& sharer);
    void CheckNeedReNoticeRecWhiteBoard(uint32_t userId);
    void UpdateMemberName(const std::string& name, const std::string& number, uint32_t isSharing,
                          int32_t clientDeviceType);

    // ---- Sharing ----
    tagSDKERR StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                    uint32_t shareStrategy, uint32_t isRestart);
    tagSDKERR StartCameraShare(uint32_t index, uint32_t shareAudio, uint32_t shareStrategy);
    void StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor, uint32_t shareAudio,
                         uint32_t shareStrategy, uint32_t isRestart);
    void StopShare();
    void StopWhiteBoard();
    tagSDKERR PrepareDataShare(const tagQvoPrepareDataShareInfo& info);
    tagSDKERR ReleasePrepareDataShare();
    tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info);
    void SetCastShareParam(const tagQvoCastShareConfig* config);
    /// Windows that nobody else is to see.
    tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds);
    void SetSharePreview(uint32_t preview);
    void SetShareStrategy(uint32_t shareStrategy);
    tagSDKERR ShareAudio(uint32_t isOpen);
    void ChangeResolution(uint32_t width, uint32_t height);
    void SetConfRunningMode(uint32_t mode);
    uint32_t SetDataDotFeq(uint32_t frequency);
    uint32_t DeployDataDotFeq();
    void SetSuperResolution(bool enable);
    tagSDKERR HandleCameraShareDeviceChange(tagOkoShareCamera* shared);  ///< fills in the shared camera
    tagSDKERR SetConfFrameRate(uint32_t frameRate);
    tagSDKERR SetRecvMaxBandwidth(uint32_t bandwidth, uint32_t isLeaveConfClean);
    void EnableRecordCallback();
    uint32_t GetRecordCallbackState();

    bool IsInSharing();  ///< any thread
    bool IsInSendShare();
    bool IsInSendScreenShare();
    bool IsInWbSharing();
    bool IsInSharingCamera();
    bool IsInRecvSharing(uint32_t userId);

    // ---- What others share ----
    void AttachHwnd(uint32_t userId, QvoWindowHandle hwnd, tagRenderMode renderMode);
    void DetachHwnd(uint32_t userId);
    void SetTransparentWnd(QvoWindowHandle hwnd, uint32_t transparent);
    void SetRenderViewSize(uint32_t userId, int32_t width, int32_t height);
    void SetViewAspectRatio(uint32_t userId, uint32_t viewAspectRatio);
    void SetZoom(tagQvoDsZoom* zoom);
    void SetSharePaintprop(uint32_t userId, uint32_t isDrawOrigin, int32_t offsetX, int32_t offsetY);
    void GetSharePaintprop(uint32_t userId, float* scale, int32_t* offsetX, int32_t* offsetY);
    void GetShareRenderScaleOffset(uint32_t userId, float* scaleX, float* scaleY, int32_t* offsetX,
                                   int32_t* offsetY);
    void GetShareViewFactor(uint32_t userId, float* viewFactor);
    tagSDKERR GetShareMonitorPPI(uint32_t userId, float* ppiX, float* ppiY);
    void UpdateViewDataInfo(const tagQvoViewDataInfo* viewInfo);
    void UpdateShareRenderFrameMode(uint32_t mode);
    void UpdateAnnotCursorCaptureStatus(uint32_t isPaused);
    void FlushScreendata(uint32_t userId);
    void GetScreenData(const tagAUXScreenData* screenData);
    /// Fills in up to `count` entries, and says how many.
    tagSDKERR GetQosData(tagQvoShareStreamInfo* entries, uint32_t* count);
    /// Sorts what the application wants to see into remote videos and shares.
    void HandleGeneralWatchAux(const std::vector<QVOSDK::tagGeneralWatchItemParam>& items,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& videos,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& shares);
    void HandleDataRecvReady(uint32_t value1, uint32_t value2);
    void NotifyUiRecvDataShareInfo();
    void GetWbNotifyInfo();        ///< reports the whiteboard again
    uint32_t GetWbShareOwnerId();  ///< 0 while nobody shares one

    // ---- Annotation ----
    void StopShareAnnotation(uint32_t userId);
    void DrawAnnotationStart(uint32_t userId, const tagQvoPoint* point);
    void DrawAnnotationUpdate(uint32_t userId, const tagQvoPoint* point);
    void DrawAnnotationDone(uint32_t userId, uint32_t doneParam);
    void DataEraseAnnotation(const tagQvoAnnotationSet* annotationSet);
    void ClearAnnotation(uint32_t userId);
    void DataHittestlineAnnotation(uint32_t userId, const tagQvoHitTestLineParam* line,
                                   tagQvoAnnotationSet* annotationSet);
    void DataHittestrectAnnotation(uint32_t userId, const tagQvoHitTestRectParam* rect,
                                   tagQvoAnnotationSet* annotationSet);
    void IsExistAnnoDets(uint32_t userId, uint32_t* isExist);
    void SetAnnoPen(const tagQvoPenInfo* pen);
    void SetAnnoBrush(const tagQvoBrushInfo* brush);
    void SetAnnoFollowPptScreening(uint32_t enable);
    void SetForegroundAnnoWindow();
    tagSDKERR SetAnnotWindowAttribute(uint32_t confHandle, uint32_t userId, uint32_t attribute,
                                      uint32_t value);
    uint32_t GetIsShowAnnotatorName();
    void SetShowAnnotatorName(uint32_t isShow);
    void PaintAnnotation();
    void SaveAnnoPic(const tagAuxAnnoWaterMarkItem* waterMark);
    tagSDKERR ResponseAnnotationRequest(int32_t result);
    tagSDKERR ViewerStartAnno(uint32_t userId);
    void StartShareAnnotation(uint32_t userId);
    void NotifyAnnotationRequest(uint32_t userId, uint32_t result, uint32_t param);
    void SetShareSessionId(const std::string& participantId);  ///< who has asked to annotate
    bool IsUserInAnnotation(uint32_t userId);
    bool IsAnnoStatus(uint32_t userId);

    // ---- Whiteboard pages ----
    void CreateNewPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, int32_t pageWidth,
                       int32_t pageHeight, uint32_t* pageId);
    void DeletePage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId);
    void SetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId,
                        uint32_t sync);
    void GetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t* pageId);
    void SetBgcolor(tagAuxComponentIID ciid, uint32_t bgColor);
    void SetPageBgcolor(tagQvoBgColor* bgColor);
    void SetWhiteboardCanvasSize(const tagQvoSize* size);
    void SetWhiteboardOrigin(const tagQvoSize* size);
    void GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo);
    void GetWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface);
    void LockWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface);
    void UnlockWhiteboardSurface();
    tagSDKERR SavePic(uint32_t userId, const char* path);

    // ---- Control of somebody else's screen ----
    tagSDKERR RequestRemoteControl(uint32_t userId);
    tagSDKERR ReleaseRemoteControl(uint32_t userId);
    tagSDKERR RejectRemoteControl(uint32_t userId);
    tagSDKERR GrantRemoteControlRightToAttendee(uint32_t userId, uint32_t isGrant);
    /// What the user does in the window of a screen that he controls.
    tagSDKERR OkoConfAsInputWndMsg(uint32_t userId, uint32_t message, unsigned long wParam, long lParam,
                                   void* data, uint32_t length);

    // ---- The data conference itself ----
    bool IsInDataConf();
    uint32_t GetMemberCount();
    void GetMembers(tagQvoDataMemberInfo* members, uint32_t* count);
    void InitDataConfParams(const tagQvoMobileDataConfParams* params);
    void SetAsParam(uint32_t confHandle, const tagQvoAsParam* param);
    void SetDataCallback(QvoDataCallback callback);

    // ---- What the data conference tells ----
    void SetDataConfParam(uint32_t confHandle);  ///< its handle
    void HandleStartShareTimerOutNotify();       ///< the user's share did not begin in time
    void HandleRecvShareTimerOutNotify();        ///< nor did somebody else's

    // ---- Events of the auxiliary stream ----
    void StartScreenShareTrack();
    void UpdateShare();
    void SetShareStopFlag();  ///< the next stop is because the screen was locked
    void StopShareByReconnect();
    void ReStartShareAfterReconnect();
    void HandleWatchingUserStartShare(const sorvik::nmx::AuxWatchedUser& user);
    void HandleCancelWatchAux(const sorvik::nmx::AuxWatchedUser& user);
    void StartWhiteBoardMediaSuccess(const sorvik::nmx::WbBoardInfo& board);
    void RecvWhiteBoardDrawDataNotify();
    void HandleAuxStatusChangeNotify(const std::vector<AuxNotifyRecord>& started,
                                     const std::vector<AuxNotifyRecord>& stopped, uint32_t isAll);
    void StartScreenShareNotify(tagSDKERR result);
    void OnShareAudioResult(bool isSharing, int32_t result);
    void HandleAnnoStatusChangeNotify(const std::vector<AuxAnnoInfo>& started,
                                      const std::vector<AuxAnnoInfo>& stopped);
    void OnIndependentAnnoResult(uint32_t status, const AuxAnnoInfo& info);
    void HandleWbShareNotify(uint32_t status, uint32_t errorCode, const WbNotifyInfo& board);
    void RemoteCtrlNotify(const RemoteControlRecord& record, const std::string& rtcUserId);
    void RemoteCtrlResult(const RemoteControlRecord& record);
};

/// Runs a function of the NMX engine's auxiliary stream, by its number.
uint32_t CallAuxNativeSdkFunc(uint32_t id, uint64_t param1 = 0, uint64_t param2 = 0, uint64_t param3 = 0,
                              uint64_t param4 = 0, uint64_t param5 = 0, uint64_t param6 = 0);
