/*
 * Makes up the part of the auxiliary-stream policy that hands requests on: overrides of
 * SharePolicy, grouped into the conference, the user's own share, received shares, annotation and
 * whiteboard pages. Callers hold a SharePolicy and need not know whether this stream or the data
 * conference carries the share. Results come back as an error code or through pointers that the
 * caller provides. The class keeps little state of its own: the data callback and a repeater for
 * FollowScreenShotBan. RepeatSettings is left to derived classes, which can reach it while holders
 * of a SharePolicy cannot.
 */
#pragma once

#include "msgcenter/Again.h"
#include "sharing/SharePolicy.h"

/// The requests that are passed to the engine's auxiliary stream as they are.
class AuxShareRequests : public SharePolicy {
public:
    // ---- The conference ----
    void SetConfInfo(const tagQvoAuxDataConfInfo& info) override;
    tagSDKERR GetDataConfParam(uint32_t confHandle) override;
    // The record is not const because a policy may write into it: the data-conference policy puts
    // the parameters it really uses there. A caller should not count on its record being unchanged
    // afterwards.
    void HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* params) override;
    void SetConfRunningMode(uint32_t mode) override;

    // ---- The user's own share ----
    tagSDKERR PrepareDataShare(const tagQvoPrepareDataShareInfo& info) override;
    tagSDKERR ReleasePrepareDataShare() override;
    tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info) override;
    tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) override;
    void SetSharePreview(uint32_t preview) override;
    void ChangeResolution(uint32_t width, uint32_t height) override;
    tagSDKERR HandleCameraShareDeviceChange(tagOkoShareCamera* shared) override;
    tagSDKERR SetConfFrameRate(uint32_t frameRate) override;
    void FollowScreenShotBan() override;
    void UpdateAnnotCursorCaptureStatus(uint32_t isPaused) override;

    // ---- What others share ----
    tagSDKERR AttachHwnd(uint32_t userId, QvoWindowHandle hwnd, tagRenderMode renderMode) override;
    void SetTransparentWnd(QvoWindowHandle hwnd, uint32_t transparent) override;
    // The userId tells whose share is meant. The data-conference policy ignores it in most of
    // these calls, but callers see only a SharePolicy, so they should pass the real sharer in
    // either case.
    void SetRenderViewSize(uint32_t userId, int32_t width, int32_t height) override;
    void SetViewAspectRatio(uint32_t userId, uint32_t viewAspectRatio) override;
    void SetSharePaintprop(uint32_t userId, uint32_t isDrawOrigin, int32_t offsetX, int32_t offsetY) override;
    void GetSharePaintprop(uint32_t userId, float* scale, int32_t* offsetX, int32_t* offsetY) override;
    void GetShareRenderScaleOffset(uint32_t userId, float* scaleX, float* scaleY, int32_t* offsetX,
                                   int32_t* offsetY) override;
    void GetShareViewFactor(uint32_t userId, float* viewFactor) override;
    tagSDKERR GetShareMonitorPPI(uint32_t userId, float* ppiX, float* ppiY) override;
    void UpdateViewDataInfo(const tagQvoViewDataInfo* viewInfo) override;
    void UpdateShareRenderFrameMode(uint32_t mode) override;
    void FlushScreendata(uint32_t userId) override;
    // Returns nothing and takes a const record, so a caller cannot expect the fields of its own
    // record to be filled in.
    void GetScreenData(const tagAUXScreenData* screenData) override;
    tagSDKERR SetRecvMaxBandwidth(uint32_t bandwidth, uint32_t isLeaveConfClean) override;
    void UpdateLocalRecordLayout() override;

    // ---- Annotation ----
    void DrawAnnotationStart(uint32_t userId, const tagQvoPoint* point) override;
    void DrawAnnotationUpdate(uint32_t userId, const tagQvoPoint* point) override;
    void DrawAnnotationDone(uint32_t userId, uint32_t doneParam) override;
    void DataEraseAnnotation(const tagQvoAnnotationSet* annotationSet) override;
    void ClearAnnotation(uint32_t userId) override;
    void DataHittestlineAnnotation(uint32_t userId, const tagQvoHitTestLineParam* line,
                                   tagQvoAnnotationSet* annotationSet) override;
    void DataHittestrectAnnotation(uint32_t userId, const tagQvoHitTestRectParam* rect,
                                   tagQvoAnnotationSet* annotationSet) override;
    void IsExistAnnoDets(uint32_t userId, uint32_t* isExist) override;
    void SetAnnoPen(const tagQvoPenInfo* pen) override;
    void SetAnnoBrush(const tagQvoBrushInfo* brush) override;
    void SetAnnoFollowPptScreening(uint32_t enable) override;
    void SetForegroundAnnoWindow() override;
    tagSDKERR SetAnnotWindowAttribute(uint32_t confHandle, uint32_t userId, uint32_t attribute,
                                      uint32_t value) override;
    uint32_t GetIsShowAnnotatorName() override;
    void SetShowAnnotatorName(uint32_t isShow) override;
    void PaintAnnotation() override;
    tagSDKERR SaveAnnoPic(const tagAuxAnnoWaterMarkItem* waterMark) override;
    tagSDKERR SavePic(uint32_t userId, const char* path) override;

    // ---- Whiteboard pages ----
    void CreateNewPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, int32_t pageWidth,
                       int32_t pageHeight, uint32_t* pageId) override;
    void DeletePage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId) override;
    void SetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId,
                        uint32_t sync) override;
    void GetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t* pageId) override;
    void SetBgcolor(tagAuxComponentIID ciid, uint32_t bgColor) override;
    void SetPageBgcolor(const tagQvoBgColor* bgColor) override;
    void SetZoom(const tagQvoDsZoom* zoom) override;
    void SetWhiteboardOrigin(const tagQvoSize* origin) override;
    void GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo) override;
    void GetWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) override;
    void LockWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) override;
    // Takes no argument that could say which lock is meant, so calls have to be kept in pairs with
    // LockWhiteboardSurface.
    void UnlockWhiteboardSurface() override;

    // ---- Passed on to the engine ----
    void SetAsParam(uint32_t confHandle, const tagQvoAsParam* param) override;
    void SetDataCallback(QvoDataCallback callback) override;

protected:
    // Takes no arguments, so what it repeats has to come from values kept earlier.
    void RepeatSettings();

private:
    // Null until a callback is set, so code that calls it has to check first.
    QvoDataCallback m_dataCallback = nullptr;
    // The function captures this, so the object has to stay at its address: a copy would repeat
    // the request on the old object. The call is virtual, so an override in a derived class is the
    // one that runs.
    Again m_banAgain{"AuxShareRequests::FollowScreenShotBan", [this] { FollowScreenShotBan(); }};
};
