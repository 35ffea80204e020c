#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "oko_conf_sdk/conf.h"
#include "oko_conf_sdk/sharing.h"
#include "oko_conf_sdk/whiteboard.h"
#include "qvo/capi/data_records.h"

struct tagCOMPT_ANNO_NAME_INFO;

/// Where annotations are drawn: on a page of a document, or on a share, which has only a component id.
struct AnnoPage {
    uint32_t ciid = CONF_COMPONENT_AS;
    uint32_t docId = 0;
    uint32_t pageId = 0;
};

/// All calls to the data-conference library. Each function makes one request, logs it with its result, and
/// converts records if the library uses different ones. Results are the library's, 0 for success. `handle` is
/// the conference's handle. Logic thread only.
class DataConfSdkWrapper {
public:
    // ---- The library ----
    [[nodiscard]] static int Init(const std::string& logPath, uint8_t logLevel);
    static void UnInit();
    static bool IsInitialised();
    static void SetLogPath(const std::string& path);

    // ---- A conference ----
    static void LoadComponent(uint32_t handle);
    static void RegComponentCallback(uint32_t handle, DataConfDataCallback callback);
    /// Null ends the recording.
    static int RegRecordCallback(uint32_t handle, OkoConfRecordCallback callback);
    static int Heart(uint32_t handle);
    static void ReleaseHandle(uint32_t handle);
    /// Remembers the handle until ReleaseHandle. Applications pass handles to the library as well, and may do
    /// so after the conference has ended.
    static void Hold(uint32_t handle);
    static bool IsHeld(uint32_t handle);
    static void UpdateConfRunningMode(uint32_t handle, uint32_t confRunningMode);
    /// Sets a parameter for which this class has no function of its own.
    static void SetParam(uint32_t handle, uint32_t id, uint32_t value);
    static int SetRecvMaxBandwidth(uint32_t handle, uint32_t bandwidth);
    static void AdjustCpuLevel(uint32_t handle, uint32_t level, uint32_t* result);
    /// Asks for the right to share (1) or gives it back (0). Type 1 is for shares, 2 for whiteboards.
    static int SetOperateToken(uint32_t handle, uint32_t userId, uint8_t operType, uint32_t tokenType);

    // ---- Sending ----
    static int PrepareDataShare(uint32_t handle, const tagQvoPrepareDataShareInfo& info);
    static int ReleasePreparedDataShare(uint32_t handle);
    static int UpdateDisplayInfo(uint32_t handle, const tagQvoDisplayInfo& display);
    static int StartASShare(uint32_t handle);
    static int StopASShare(uint32_t handle);
    [[nodiscard]] static int SetShareType(uint32_t handle, uint32_t shareType);
    static int SetSharingDisplay(uint32_t handle, uint32_t index);
    static int SetSharingAppHwnd(uint32_t handle, QvoWindowHandle shareHwnd, bool isShared);
    [[nodiscard]] static int SetCameraInfo(uint32_t handle, const tagOkoShareCamera& camera);
    static int AsGetSharingCamera(uint32_t handle, tagOkoShareCamera* camera);
    static int SetSkipPrivacyWindow(uint32_t handle, const std::vector<QvoWindowHandle>& windows);
    /// Returns the windows that can be shared. Their titles are valid until the next call.
    static std::vector<tagOkoAppWndInfo> GetApplist(uint32_t handle);
    static int ChangeResolution(uint32_t handle, uint32_t width, uint32_t height);
    static void FlushScreendata(uint32_t handle);
    static void SetDataDotFeq(uint32_t handle, uint32_t frequency);
    static int AsSetCaptureTrace(uint32_t handle, bool enable);
    static void SetCaptureType(uint32_t handle, uint32_t captureType);
    static void SetDataConfCodec(uint32_t handle, uint32_t dataCodec);
    static void SetShareStrategy(uint32_t handle, uint32_t shareStrategy);
    static void SetShareAudio(uint32_t handle, bool enable);
    static void SetEnableReportShareContent(uint32_t handle, uint32_t enable);
    static void SetEnableFilterMsKeyFrameReq(uint32_t handle, bool enable);
    static int SetForbiddenScreenShot(uint32_t handle, bool isForbidden);
    static void setAppShareBgColor(uint32_t handle);

    // ---- Casting from another device ----
    static int SetShareRole(uint32_t handle, uint32_t isViewer);
    static int SetEncoderMethod(uint32_t handle, uint32_t method);
    static void SetCameraCastType(uint32_t handle, uint32_t castType);
    static void SetCameraDeviceType(uint32_t handle, uint32_t deviceType);

    // ---- Receiving ----
    static int AttachHwnd(uint32_t handle, QvoWindowHandle hwnd, uint32_t renderMode);
    static void DetachHwnd(uint32_t handle);
    static int setTransparentWindow(uint32_t handle, QvoWindowHandle hwnd, bool isTransparent);
    static void setConfMode(uint32_t handle, uint32_t confMode);
    static void setASRenderViewSize(uint32_t handle, uint32_t width, uint32_t height);
    static void SetViewAspectRatio(uint32_t handle, uint32_t viewAspectRatio);
    static int AsViewUpdataDataEx(uint32_t handle, const tagQvoViewDataInfo& info);
    static float GetAsViewFactor(uint32_t handle);
    static uint32_t GetRemotePPIVal(uint32_t handle, float* ppiX, float* ppiY);
    static void getPaintProp(uint32_t handle, float* scale, int32_t* offsetX, int32_t* offsetY);
    static void setPaintProp(uint32_t handle, uint32_t isDrawOrigin, int16_t offsetX, int16_t offsetY);
    static void GetShareRenderScaleOffset(uint32_t handle, float* scaleX, float* scaleY, int32_t* offsetX,
                                          int32_t* offsetY);
    static void GetQosData(uint32_t handle, tagOkoShareQos* qos);

    // ---- Remote control ----
    static int RequestRemoteControl(uint32_t handle);
    static int GrantRemoteControlRightToAttendee(uint32_t handle, uint32_t dataUserId, bool isGrant);
    static int ReleaseRemoteControl(uint32_t handle, uint32_t dataUserId);
    static int RejectRemoteControl(uint32_t handle, uint32_t dataUserId);
    static int sendDataConfWndMsg(uint32_t handle, uint32_t message, uintptr_t wParam, intptr_t lParam,
                                  void* data, uint32_t length);

    // ---- The whiteboard's document and its pages. A new one has id 0 after a failure ----
    static uint32_t createWBNewDoc(uint32_t handle);
    static void deleteWBDoc(uint32_t handle, uint32_t docId);
    static uint32_t createWBNewPage(uint32_t handle, uint32_t docId, uint32_t width, uint32_t height);
    static int setWBCurrentPage(uint32_t handle, uint32_t docId, uint32_t pageId, uint32_t sync);
    static void setWBPageBgColor(uint32_t handle, uint32_t docId, uint32_t pageId, uint32_t color);
    static int setWBPageOrg(uint32_t handle, uint32_t docId, uint32_t pageId, const tagQvoPoint& origin);
    static int setWBZoomInfo(uint32_t handle, uint32_t docId);
    static void SetWBBgColor(uint32_t handle, uint32_t color);
    static int SetWBCanvasSize(uint32_t handle, const tagQvoSize& size, uint32_t redraw);
    static tagOkoPageInfo getWBPageInfo(uint32_t handle, uint32_t docId, uint32_t pageId);
    static const void* getWBSurfaceBMP(uint32_t handle, uint32_t* width, uint32_t* height);
    static const void* getWBLockSurfaceBMP(uint32_t handle, uint32_t* width, uint32_t* height);
    static int DsUnlockSurfacebmp(uint32_t handle);
    static int saveWBDocPicture(uint32_t handle, uint32_t docId, uint32_t pageId, const std::string& path);
    static int SaveWBAnnoPicEx(uint32_t handle, uint32_t docId, uint32_t pageId,
                               const tagAuxAnnoWaterMarkItem& picture);

    // ---- Documents of any component ----
    static void CreateNewPage(uint32_t handle, uint32_t ciid, uint32_t docId, uint32_t width, uint32_t height,
                              uint32_t* pageId);
    static void DeletePage(uint32_t handle, uint32_t ciid, uint32_t docId, uint32_t pageId);
    static void GetCurrentPage(uint32_t handle, uint32_t ciid, uint32_t docId, uint32_t* pageId);
    static void SetCurrentPage(uint32_t handle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                               uint32_t sync);
    static int SetBgcolor(uint32_t handle, uint32_t ciid, uint32_t color);
    static void DsSetDispMode(uint32_t handle, uint32_t ciid, uint32_t dispMode);
    static void DsSetPageBgcolor(uint32_t handle, const tagQvoBgColor& info);
    static void DsSetZoom(uint32_t handle, const tagQvoDsZoom& info);
    static void FlushWitheBoardData(uint32_t handle, uint32_t ciid);

    // ---- Annotation ----
    static int beginAnnotation(uint32_t handle);
    static int endAnnotation(uint32_t handle);
    static void createAnnoStart(uint32_t handle, const AnnoPage& page, const tagQvoPoint& point);
    static int AnnotationCreateUpdate(uint32_t handle, uint32_t ciid, const tagQvoPoint& point);
    static void createAnnoDone(uint32_t handle, uint32_t ciid);
    static void deleteAnnotation(uint32_t handle, const AnnoPage& page, std::span<const uint32_t> annoIds);
    static void ClearAnnotation(uint32_t handle, const AnnoPage& page);
    /// Returns the annotations there that the user may change. The ids belong to the library and are valid
    /// until the next call of one of these two functions.
    static std::span<const uint32_t> AnnoHitTestLine(uint32_t handle, const AnnoPage& page,
                                                     const tagQvoHitTestLineParam& line, uint32_t userId);
    static std::span<const uint32_t> annoHitTestRect(uint32_t handle, const AnnoPage& page,
                                                     const tagQvoHitTestRectParam& rect, uint32_t userId);
    static uint32_t isExistAnnoDets(uint32_t handle, uint32_t ciid);
    static void setAnnoPenAttr(uint32_t handle, uint32_t ciid, const tagOkoAnnoPen& pen);
    static int AnnotationSetBrush(uint32_t handle, uint32_t ciid, uint32_t value1, uint32_t value2);
    static void setAnnonatorNameDisplayCtrl(uint32_t handle, uint32_t ciid, uint32_t isDisplay);
    static void SetAnnoNameDisplay(uint32_t handle, uint32_t ciid, const tagCOMPT_ANNO_NAME_INFO& name);
    static void RegCustomType(uint32_t handle, uint32_t ciid);
    static int saveAnnoPic(uint32_t handle, const std::string& path);
    static int AsSetparam(uint32_t handle);  ///< brings the window with the annotations to the front
    static void SetDynaicAnnoBackGroundParam(uint32_t handle);
    static void SetEnableAnnonatorDynamicBackground(uint32_t handle, bool enable);

    // ---- Annotation on a layer of its own. Never called: NMXAdaptor has the same ----
    static int StartAuxAnno(uint32_t handle, const tagQvoIndStartAnnoInfo& info);
    static int StartIndAnno(uint32_t handle, const tagQvoIndStartAnnoInfo& info);
    static int StopIndAnno(uint32_t handle);
};
