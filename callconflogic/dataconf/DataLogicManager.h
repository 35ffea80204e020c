#pragma once

#include <cstdint>
#include <optional>
#include <source_location>
#include <string>
#include <vector>

#include "dataconf/DataConference.h"
#include "msgcenter/MsgTable.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"
#include "util/LockedSharedPtr.h"

struct SharerInfo;
struct tagQvoMemberInfo;
struct tagQvoShareStreamInfo;

/// The data conference: shares of screens, windows and cameras, whiteboards and annotation. Other folders use
/// it through AuxDataConfMang, except for what only a data conference has. There is one share at a time, so
/// most functions do not say which share they mean. Outside a data conference, functions that need one fail
/// or do nothing. Logic thread only, except IsInSharing.
class DataLogicManager {
public:
    static DataLogicManager& GetInstance();

    // ---- The conference begins, moves and ends ----
    /// Joins with new parameters. The user's share goes on in the new data conference.
    void JoinConf(const DataConfInfo& info);
    void JoinAnew();    ///< joins again with the same parameters
    void DropConf();    ///< leaves the data conference, because another one follows
    void GiveUpConf();  ///< the data conference cannot be joined, so nothing can be shared
    /// Returns for how many milliseconds to wait before new parameters are requested. The pauses grow until
    /// sharing can begin, and are partly random, so that not all clients ask a server that is back at once.
    uint32_t PauseBeforeRetry();
    void LeaveDataConf();
    void JoinDataConfSuccess();                                     ///< sharing can begin
    void SetConfInitSession(const tagQvoAuxDataConfInfo& session);  ///< the media engine's room
    void HeartBeat();
    const std::string& GetConfId() const { return m_stay->way.info.confId; }

    // ---- What is shared ----
    bool IsInDataConf() const;
    bool IsInSharing() const;  ///< whether the user or a participant shares anything; any thread
    bool IsSendSharing() const;
    bool IsInRecvSharing() const;
    bool IsInRecvScreenShare() const;
    bool IsInRecvCameraShare() const;  ///< never called
    bool IsInSharingCamera() const;
    bool IsAnnoStatus() const;             ///< the share is being annotated
    bool IsInRemoteAnnotation() const;     ///< a participant's share is being annotated
    bool HasRecvKeyFrame() const;          ///< a participant's share can be seen
    uint32_t GetCurrentShareType() const;  ///< 2 a screen, a window or a camera, 3 a whiteboard, 0 nothing
    uint32_t GetCaptureType() const;       ///< as the capture last reported it

    // ---- The user's own share. A new one waits until the old one has ended ----
    /// Window 0 shares the display with this index.
    tagSDKERR StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                    uint32_t shareStrategy);
    tagSDKERR StartCameraShare(uint32_t cameraIndex, uint32_t shareAudio, uint32_t shareStrategy);
    void StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor, uint32_t shareAudio,
                         uint32_t shareStrategy);
    void StopShare();  ///< stops any share except a whiteboard
    void StopWB();
    /// Sets a time limit for a share that waits to be restored after a rejoin.
    void LimitWaitingShare();
    /// Ends the user's share of any kind, because the user may not share any more.
    void GiveUpShare(tagSDKERR reason = SDKERR_SUCCESS);
    tagSDKERR ShareAudio(uint32_t isOpen);
    tagSDKERR SetShareStrategy(uint32_t shareStrategy);
    tagSDKERR PrepareDataShare(const tagQvoPrepareDataShareInfo& info);
    tagSDKERR ReleasePreparedDataShare();
    tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info);
    tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds);
    void SetSharingAppHwnd(uint32_t confHandle, QvoWindowHandle shareHwnd, uint32_t action);
    /// Never called. `count` is the size of `windows`, and then the number of windows that can be shared.
    tagSDKERR GetAppWindowList(tagQvoAppWndInfo* windows, uint32_t* count);
    /// Writes the shared camera to `shared`.
    tagSDKERR HandleCameraShareDeviceChange(tagOkoShareCamera* shared);
    void StartCastShare(const tagQvoCastShareConfig* config);
    void SetSharePreview(uint32_t preview);
    tagSDKERR SetConfFrameRate(uint32_t frameRate);
    tagSDKERR ChangeResolution(uint32_t width, uint32_t height);
    void FlushScreendata();
    void SetDataDotFeq(uint32_t frequency);  ///< takes effect with the next share, or with DeployDataDotFeq
    void DeployDataDotFeq();
    void OnCapTypeChange(uint32_t captureType);

    // ---- Time limits for the start of shares ----
    void HandleStartShareTimerOutNotify();
    /// The conference reports that a participant shares (1) or not (0).
    void HandleSharingParticipantState(uint32_t isSharing);
    void UpdateSharerInfo(const SharerInfo& sharer);

    // ---- What others share ----
    /// `userId` is the sharer's userId or number in the data conference, or 0 for any sharer.
    bool IsReceivedFrom(uint32_t userId) const;
    tagSDKERR AttachHwnd(QvoWindowHandle hwnd, tagRenderMode renderMode);
    void DetachHwnd();
    void setTransparentWindow(QvoWindowHandle hwnd, uint32_t transparent);
    void SetRenderViewSize(int32_t width, int32_t height);
    void SetViewAspectRatio(uint32_t viewAspectRatio);
    tagSDKERR UpdateViewDataInfo(const tagQvoViewDataInfo* info);
    void UpdateShareRenderFrameMode(uint32_t mode);
    void UpdateConfRunningMode(uint32_t mode);
    tagSDKERR GetShareViewFactor(float* viewFactor);
    tagSDKERR GetRemotePPI(float* ppiX, float* ppiY);
    void getPaintProp(float* scale, int32_t* offsetX, int32_t* offsetY);
    void setPaintProp(uint32_t isDrawOrigin, int32_t offsetX, int32_t offsetY);
    void GetShareRenderScaleOffset(float* scaleX, float* scaleY, int32_t* offsetX, int32_t* offsetY);
    void GetQosData(tagQvoShareStreamInfo* info);  ///< all zero while nothing is shared
    tagSDKERR SetRecvMaxBandwidth(uint32_t bandwidth, uint32_t isLeaveConfClean);
    uint32_t AssignBandWidthForData(bool isVideoConf);  ///< in kbit/s, beside the NMX engine's video
    /// Slows the share down or speeds it up as the processor allows; `result` is the library's answer.
    void SetCPUAutoControlResult(uint32_t isRaise, uint32_t* result);

    // ---- Remote control. `dataUserId` is a member's number in the data conference ----
    tagSDKERR RequestRemoteControl();
    tagSDKERR ReleaseRemoteControl();
    tagSDKERR RejectRemoteControl(uint32_t dataUserId);
    tagSDKERR GrantRemoteControlRightToAttendee(uint32_t dataUserId, uint32_t isGrant);
    void SetRemoteControlCapacity(uint32_t hasCapacity);  ///< takes effect with the next join
    /// The user's mouse and keyboard input for a screen that the user controls.
    tagSDKERR sendDataConfWndMsg(uint32_t message, uintptr_t wParam, intptr_t lParam, void* data,
                                 uint32_t length);

    // ---- Annotation, on what is shared ----
    void StartShareAnnotation();
    tagSDKERR StopShareAnnotation();
    void DrawAnnotationStart(const tagQvoPoint& point);
    void AnnotationCreateUpdate(const tagQvoPoint& point);
    void createAnnoDone();
    void EraseAnnotation(const tagQvoAnnotationSet* annotationSet);
    void ClearAnnotation();
    void HitTestAnnotationLine(const tagQvoHitTestLineParam* line, tagQvoAnnotationSet* found);
    void HitTestAnnotationRect(const tagQvoHitTestRectParam* rect, tagQvoAnnotationSet* found);
    uint32_t IsExistAnnoDets();
    void setAnnoPenAttr(const tagQvoPenInfo& pen);
    void SetAnnoBrush(const tagQvoBrushInfo& brush);
    /// Sets the user's pen and brush again, after the data conference was joined again.
    void RepeatPens(uint32_t component) const;
    void SetAnnoFollowPptScreening(uint32_t enable);
    void SetForegroundAnnoWindow();
    void SetShowAnnotatorName(uint32_t isShow);
    uint32_t IsShowAnnotatorName();
    void SetEnableAnnonatorDynamicBackground(bool enable);
    int GetAnnoDynamicBackground(uint32_t* ability);
    void SetAnnoDynamicBackgroundAbility(uint32_t ability);
    static std::optional<tagQvoMemberInfo> FindAnnotator(uint64_t userNo);
    void FollowScreenShotBan();
    void UpdateAnnotCursorCaptureStatus(uint32_t isPaused);
    tagSDKERR saveAnnoPic(const std::string& path);
    tagSDKERR SaveAnnoPic(const tagAuxAnnoWaterMarkItem* waterMark);  ///< of a whiteboard

    // ---- Annotation on a layer of its own, over the NMX engine ----
    int AttachIndWindow(QvoWindowHandle hwnd);
    int StartIndAnno(const tagQvoIndStartAnnoInfo* info);
    int StopIndAnno();

    // ---- Whiteboard pages ----
    void CreateNewPage(tagAuxComponentIID ciid, uint32_t docId, int32_t pageWidth, int32_t pageHeight,
                       uint32_t* pageId);
    void DeletePage(tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId);
    void SetCurrentPage(tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId, uint32_t sync);
    void GetCurrentPage(tagAuxComponentIID ciid, uint32_t docId, uint32_t* pageId);
    void SetBgcolor(tagAuxComponentIID ciid, uint32_t bgColor);
    void SetPageBgcolor(const tagQvoBgColor* bgColor);
    void SetZoom(const tagQvoDsZoom* zoom);
    void SetWhiteboardCanvasSize(const tagQvoSize& size, uint32_t redraw);
    void SetWhiteboardOrigin(int32_t x, int32_t y);
    void GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo);
    void FlushWhiteBoardData();
    /// The picture belongs to the data-conference library.
    void getWBSurfaceBMP(uint32_t* width, uint32_t* height, void** surface);
    void getWBLockSurfaceBMP(uint32_t* width, uint32_t* height, void** surface);
    void UnlockWhiteboardSurface();

    // ---- Members ----
    uint32_t GetMemberCount();
    /// `count` is the size of `members`, and then the number of entries.
    void GetMembers(tagQvoDataMemberInfo* members, uint32_t* count);
    void UpdateMemberName(const std::string& number, const std::string& name, uint32_t isSharing,
                          int32_t clientDeviceType, const std::string& oldName);

    // ---- Pictures of what is shared, for the local recording ----
    void EnableRecordCallback();
    void DisableRecordCallback();
    uint32_t GetRecordCallbackState() const;
    void SetIsRecordData(bool isRecordData);
    int EnableHookFrames(bool enable);

    // ---- Settings ----
    void SetLogPath(const std::string& path, uint32_t level);
    int SetDataConfThreadInfo(const tagQvoDataConfThreadInfo* info);
    void SetMediaTransMode(uint32_t mode, uint32_t setType);  ///< see MediaTransMode
    void SetHasProxy(uint32_t hasProxy);
    void SetPingWaitMode(uint32_t mode);

private:
    DataLogicManager();

    // ---- Messages of the library ----
    bool IsOfThisConf(const OkoMsgData& msg) const;
    void HandleJoin(const OkoMsgData& msg);
    void HandleTerminate(const OkoMsgData& msg);
    void HandleReJoinData(const OkoMsgData& msg);
    void HandleConferenceRejoin(const OkoMsgData& msg);
    void HandleDisConnectData(const OkoMsgData& msg);
    void HandleReConnectData(const OkoMsgData& msg);
    void HandleMspConnect(const OkoMsgData& msg);
    void HandleConnectStatus(const OkoMsgData& msg);
    bool IsUser(const DataMemberInfo& member) const;
    void HandleUserEnter(const OkoMsgData& msg);
    void HandleUserLeave(const OkoMsgData& msg);
    void HandleTokenMsg(const OkoMsgData& msg);
    void HandleTrackLog(const OkoMsgData& msg);
    void HandleTrackApiInfo(const OkoMsgData& msg);
    void HandleAnnoNameRequset(const OkoMsgData& msg);
    void OnHighLoseRateNotify(const OkoMsgData& msg);
    static const MsgRow<DataLogicManager> kMessages[];

    void MakeConf();
    void RepeatSettings();
    void SetParam(uint32_t id, uint32_t value);
    void StopOwn(bool isWhiteBoard);

    // ---- What is shared now: DataLogicView.cpp ----
    DataConference& Conf() const { return *m_conf.Get(); }
    uint32_t Handle() const { return Conf().handle; }
    bool CheckInDataConf(std::source_location where = std::source_location::current()) const;
    template <class Request>
    tagSDKERR WithHandle(Request request, std::source_location where = std::source_location::current()) const;
    template <class Request>
    tagSDKERR Control(bool isPossible, Request request,
                      std::source_location where = std::source_location::current()) const;
    std::optional<AnnoPage> ActivePage() const;
    std::optional<uint32_t> DrawingComponent() const;

    DataConfSettings m_settings;
    std::shared_ptr<DataStay> m_stay;
    LockedSharedPtr<DataConference> m_conf;  // never null. Other threads ask it whether anything is shared

    uint32_t m_annoDynamicBackgroundAbility = 0;
    QvoWindowHandle m_indAnnoHwnd = 0;

    MsgTable<DataLogicManager> m_messages;
};
