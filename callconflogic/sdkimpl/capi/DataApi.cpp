// C functions for sharing, annotation, whiteboards and remote control.

#include "qvo/capi/data.h"

#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sharing/AuxDataConfMang.h"
#include "util/Bounded.h"
#include "util/LogValues.h"

// Calls that need no decision go directly to the sharing facade.
static AuxDataConfMang& Share() {
    return AuxDataConfMang::GetInstance();
}

/// A copy of the bytes that a pointer points to. If the size is 0, only the pointer is kept.
class Bytes {
public:
    Bytes(void* data, size_t size) : m_pointer(data) {
        if (data && size) m_bytes.assign(static_cast<char*>(data), static_cast<char*>(data) + size);
    }
    void* Data() { return m_bytes.empty() ? m_pointer : m_bytes.data(); }

private:
    void* m_pointer;
    std::vector<char> m_bytes;
};

// ---- Sharing ----

int qvo_conf_data_prepare_data_share(const tagQvoPrepareDataShareInfo* prepareInfo) {
    QVO_REQUIRE(prepareInfo);
    LOG(Info) << "PrepareDataShare. bShareAudio: " << prepareInfo->bShareAudio
              << ", bQualityFirst: " << prepareInfo->bQualityFirst
              << ", bUseSurfaceMode: " << prepareInfo->bUseSurfaceMode
              << ", pickerStyle: " << prepareInfo->pickerStyle
              << ", bSelectDisplay: " << prepareInfo->bSelectDisplay;
    return RunApi([&] { return ConfSDKInterfaceImpl::PrepareDataShare(*Bounded(prepareInfo)); });
}

int qvo_conf_data_release_prepare_data_share() {
    return RunApi([] { return Share()->ReleasePrepareDataShare(); });
}

int qvo_conf_data_update_displayinfo(const tagQvoDisplayInfo* displayInfo) {
    QVO_REQUIRE(displayInfo);
    return RunApi([&] { return ConfSDKInterfaceImpl::UpdateDisplayInfo(*Bounded(displayInfo)); });
}

int qvo_conf_data_set_sharing_app(unsigned int confHandle, QvoWindowHandle shareHwnd, unsigned int action) {
    LOG(Info) << "action:" << action;
    return RunApi([&] { DataLogicManager::GetInstance().SetSharingAppHwnd(confHandle, shareHwnd, action); });
}

int qvo_conf_data_set_share_strategy(unsigned int shareStrategy) {
    LOG(Info) << "shareStrategy:" << shareStrategy;
    return RunApi([&] { ConfSDKInterfaceImpl::SetShareStrategy(shareStrategy); });
}

int qvo_conf_data_share_audio(unsigned int isOpen) {
    LOG(Info) << "isOpen:" << isOpen;
    return RunApi([&] { return ConfSDKInterfaceImpl::ShareAudio(isOpen); });
}

int qvo_conf_data_start_camera_share(unsigned int index, unsigned int shareAudio,
                                     unsigned int isQualityFirst) {
    LOG(Info) << "index:" << index << ",shareAudio:" << shareAudio << ",isQualityFirst:" << isQualityFirst;
    return RunApi([&] { return ConfSDKInterfaceImpl::StartCameraShare(index, shareAudio, isQualityFirst); });
}

int qvo_conf_data_start_cast_share(const tagQvoCastShareConfig* castShareConfig) {
    QVO_REQUIRE(castShareConfig);
    return RunApi([&] { Share()->SetCastShareParam(Bounded(castShareConfig)); });
}

int qvo_conf_data_stop_share() {
    LOG(Info) << "start";
    return RunApi(Closing(Closes::Share, [] { return ConfSDKInterfaceImpl::DataStopShare(); }));
}

int qvo_conf_data_set_skip_privacy_window(const std::vector<QvoWindowHandle>& windowIds) {
    return RunApi([&] { return Share().SetSkipPrivacyWindowInfo(windowIds); });
}

int qvo_conf_data_set_share_preview(unsigned int preview) {
    return RunApi([&] { Share()->SetSharePreview(preview); });
}

int qvo_conf_data_change_resolution(unsigned int width, unsigned int height) {
    return RunApi([&] { Share()->ChangeResolution(width, height); });
}

int qvo_conf_data_frame_rate(unsigned int frameRate) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::SetConfFrameRate(frameRate); });
}

// ---- Showing the shares of participants ----

int qvo_conf_data_attach_hwnd(unsigned int userId, QvoWindowHandle renderHwnd) {
    LOG(Info) << "renderHwnd: " << renderHwnd;
    return RunApi([&] { return ConfSDKInterfaceImpl::DataAttachHwnd(userId, renderHwnd); });
}

int qvo_conf_data_detach_hwnd(unsigned int userId) {
    LOG(Info) << "start";
    return RunApi([&] { Share()->DetachHwnd(userId); });
}

int qvo_conf_data_attach_ind_wnd(QvoWindowHandle hwnd) {
    LOG(Info) << " start hwnd:" << hwnd;
    return RunApi([&] { return DataLogicManager::GetInstance().AttachIndWindow(hwnd); });
}

int qvo_conf_data_set_transparent_wnd(QvoWindowHandle hwnd, unsigned int transparent) {
    return PostApi([=] { Share()->SetTransparentWnd(hwnd, transparent); });
}

int qvo_conf_data_set_rendersize(unsigned int userId, int width, int height) {
    LOG(Info) << "userId:" << userId << "width:" << width << ",height:" << height;
    return PostApi([=] { Share()->SetRenderViewSize(userId, width, height); });
}

int qvo_conf_data_set_share_paintprop(unsigned int userId, unsigned int isDrawOrigin, int offsetX,
                                      int offsetY) {
    LOG(Info) << "start";
    return PostApi([=] { Share()->SetSharePaintprop(userId, isDrawOrigin, offsetX, offsetY); });
}

int qvo_conf_data_get_share_paintprop(unsigned int userId, float* scale, int* offsetX, int* offsetY) {
    QVO_REQUIRE(scale && offsetX && offsetY);
    return RunApi([&] { Share()->GetSharePaintprop(userId, scale, offsetX, offsetY); });
}

int qvo_conf_data_get_share_render_scale_offset(unsigned int userId, float* scaleX, float* scaleY,
                                                int* offsetX, int* offsetY) {
    QVO_REQUIRE(scaleX && scaleY && offsetX && offsetY);
    return RunApi([&] { Share()->GetShareRenderScaleOffset(userId, scaleX, scaleY, offsetX, offsetY); });
}

int qvo_conf_data_get_share_viewfactor(unsigned int userId, float* viewFactor) {
    LOG(Info) << "start";
    QVO_REQUIRE(viewFactor);
    *viewFactor = 0;
    return RunApi([&] { Share()->GetShareViewFactor(userId, viewFactor); });
}

int qvo_conf_data_get_share_monitorppi(unsigned int userId, float* ppiX, float* ppiY) {
    LOG(Info) << "start";
    QVO_REQUIRE(ppiX && ppiY);
    *ppiX = *ppiY = 0;
    return RunApi([&] { return Share()->GetShareMonitorPPI(userId, ppiX, ppiY); });
}

int qvo_conf_data_flush_screen_data(unsigned int userId) {
    LOG(Info) << " start";
    return RunApi([&] { Share()->FlushScreendata(userId); });
}

int qvo_conf_data_get_screen_data(const tagAUXScreenData* screenData) {
    QVO_REQUIRE(screenData);
    return RunApi([&] { Share()->GetScreenData(screenData); });
}

int qvo_conf_data_update_view_info(const tagQvoViewDataInfo* viewInfo) {
    QVO_REQUIRE(viewInfo);
    return RunApi([&] { Share()->UpdateViewDataInfo(viewInfo); });
}

int qvo_conf_data_set_view_aspect_ratio(unsigned int userId, unsigned int viewAspectRatio) {
    return RunApi([&] { Share()->SetViewAspectRatio(userId, viewAspectRatio); });
}

int qvo_conf_data_input_windowmsg(unsigned int userId, unsigned int message, unsigned long wParam,
                                  long lParam, void* data, unsigned int length) {
    return PostApi([=, bytes = Bytes(data, length)]() mutable {
        Share()->OkoConfAsInputWndMsg(userId, message, wParam, lParam, bytes.Data(), length);
    });
}

int qvo_conf_oko_conf_as_set_param(unsigned int confHandle, const tagQvoAsParam* param) {
    QVO_REQUIRE(param);
    return PostApi([=, copy = *param, bytes = Bytes(param->value, param->size)]() mutable {
        copy.value = bytes.Data();
        Share()->SetAsParam(confHandle, &copy);
    });
}

int qvo_conf_oko_conf_anno_set_window_attr(unsigned int confHandle, unsigned int userId,
                                           unsigned int attribute, unsigned int value) {
    return PostApi([=] { Share()->SetAnnotWindowAttribute(confHandle, userId, attribute, value); });
}

int qvo_conf_oko_conf_as_attatch(unsigned int confHandle, unsigned int userId, int channelType,
                                 QvoWindowHandle hwnd, tagRenderMode renderMode) {
    LOG(Info) << "as attatch handle: " << confHandle << ", hwnd: " << hwnd
              << ", channel_type: " << channelType;
    return PostApi(
        [=] { ConfSDKInterfaceImpl::OkoConfAsAttach(confHandle, userId, channelType, hwnd, renderMode); });
}

// ---- Annotation ----

int qvo_conf_data_start_annotation(unsigned int userId) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::DataStartAnnotation(userId); });
}

int qvo_conf_data_stop_annotation(unsigned int userId) {
    LOG(Info) << "start";
    return RunApi([&] { return Share()->StopShareAnnotation(userId); });
}

int qvo_conf_data_set_pen(const tagQvoPenInfo* penInfo) {
    QVO_REQUIRE(penInfo);
    return RunApi([&] { Share()->SetAnnoPen(penInfo); });
}

int qvo_conf_data_set_brush(const tagQvoBrushInfo* brushInfo) {
    QVO_REQUIRE(brushInfo);
    return RunApi([&] { Share()->SetAnnoBrush(brushInfo); });
}

int qvo_conf_data_drawannotation_Start(unsigned int userId, const tagQvoPoint* point) {
    LOG(Info) << "start";
    QVO_REQUIRE(point);
    return RunApi([&] { Share()->DrawAnnotationStart(userId, point); });
}

int qvo_conf_data_drawannotation_update(unsigned int userId, const tagQvoPoint* point) {
    QVO_REQUIRE(point);
    return RunApi([&] { Share()->DrawAnnotationUpdate(userId, point); });
}

int qvo_conf_data_drawannotation_done(unsigned int userId, unsigned int doneParam) {
    LOG(Info) << " start";
    return RunApi([&] { Share()->DrawAnnotationDone(userId, doneParam); });
}

int qvo_conf_data_erase_annotation(const tagQvoAnnotationSet* annotationSet) {
    LOG(Info) << "EraseAnnotation start";
    QVO_REQUIRE(annotationSet);
    return RunApi([&] { Share()->DataEraseAnnotation(annotationSet); });
}

int qvo_conf_data_clear_annotation(unsigned int userId) {
    LOG(Info) << "DataClearAnnotation start";
    return RunApi([&] { Share()->ClearAnnotation(userId); });
}

int qvo_conf_data_hittestline_annotation(unsigned int userId, const tagQvoHitTestLineParam* hitTestLine,
                                         tagQvoAnnotationSet* annotationSet) {
    LOG(Info) << "HitTestLineAnnotation start";
    QVO_REQUIRE(hitTestLine && annotationSet);
    annotationSet->count = 0;
    return RunApi([&] { Share()->DataHittestlineAnnotation(userId, hitTestLine, annotationSet); });
}

int qvo_conf_data_hittestrect_annotation(unsigned int userId, const tagQvoHitTestRectParam* hitTestRect,
                                         tagQvoAnnotationSet* annotationSet) {
    LOG(Info) << "HitTestRectAnnotation start";
    QVO_REQUIRE(hitTestRect && annotationSet);
    annotationSet->count = 0;
    return RunApi([&] { Share()->DataHittestrectAnnotation(userId, hitTestRect, annotationSet); });
}

int qvo_conf_data_is_exist_anno_dets(unsigned int userId, unsigned int* isExist) {
    LOG(Info) << "start";
    QVO_REQUIRE(isExist);
    return RunApi([&] { Share()->IsExistAnnoDets(userId, isExist); });
}

int qvo_conf_data_paint_annotation() {
    LOG(Info) << " start";
    return PostApi([] { Share()->PaintAnnotation(); });
}

int qvo_conf_data_set_anno_follow_pptscreening(unsigned int enable) {
    LOG(Info) << " start";
    return RunApi([&] { Share()->SetAnnoFollowPptScreening(enable); });
}

int qvo_conf_data_set_anno_wnd_foreground() {
    LOG(Info) << "start";
    return PostApi([] { Share()->SetForegroundAnnoWindow(); });
}

int qvo_conf_data_is_show_annotator_name(unsigned int* isShow) {
    QVO_REQUIRE(isShow);
    return RunApi([&] { *isShow = Share()->GetIsShowAnnotatorName(); });
}

int qvo_conf_data_get_anno_dynamic_bg(unsigned int* ability) {
    LOG(Info) << "start";
    QVO_REQUIRE(ability);
    return RunApi([&] { return DataLogicManager::GetInstance().GetAnnoDynamicBackground(ability); });
}

int qvo_conf_data_save_anno_pic(const tagAuxAnnoWaterMarkItem* waterMark) {
    LOG(Info) << "SaveAnnoPic start";
    QVO_REQUIRE(waterMark);
    return RunApi([&] { return Share()->SaveAnnoPic(Bounded(waterMark)); });
}

int qvo_conf_data_start_ind_anno(const tagQvoIndStartAnnoInfo* startAnnoInfo) {
    LOG(Info) << " start";
    QVO_REQUIRE(startAnnoInfo);
    return RunApi([&] { return ConfSDKInterfaceImpl::StartIndAnno(Bounded(startAnnoInfo)); });
}

int qvo_conf_data_stop_ind_anno() {
    LOG(Info) << " start";
    return RunApi([] { return ConfSDKInterfaceImpl::StopIndAnno(); });
}

// ---- Whiteboard ----

int qvo_conf_data_start_whiteboard(unsigned int width, unsigned int height, unsigned int isPrimaryMonitor,
                                   unsigned int shareAudio, unsigned int isQualityFirst) {
    LOG(Info) << "width:" << width << ",height:" << height << ",isPrimaryMonitor:" << isPrimaryMonitor
              << ",shareAudio:" << shareAudio << ",isQualityFirst:" << isQualityFirst;
    return RunApi([&] {
        ConfSDKInterfaceImpl::StartWhiteBoard(width, height, isPrimaryMonitor, shareAudio, isQualityFirst);
    });
}

int qvo_conf_data_stop_whiteboard() {
    LOG(Info) << "start";
    return RunApi(Closing(Closes::WhiteBoard, [] { Share()->StopWhiteBoard(); }));
}

int qvo_conf_data_create_newpage(unsigned int userId, tagAuxComponentIID ciid, unsigned int docId,
                                 int pageWidth, int pageHeight, unsigned int* pageId) {
    LOG(Info) << " start";
    QVO_REQUIRE(pageId);
    *pageId = 0;
    return RunApi([&] { Share()->CreateNewPage(userId, ciid, docId, pageWidth, pageHeight, pageId); });
}

int qvo_conf_data_delete_page(unsigned int userId, tagAuxComponentIID ciid, unsigned int docId,
                              unsigned int pageId) {
    LOG(Info) << " start";
    return RunApi([&] { Share()->DeletePage(userId, ciid, docId, pageId); });
}

int qvo_conf_data_get_currentpage(unsigned int userId, tagAuxComponentIID ciid, unsigned int docId,
                                  unsigned int* pageId) {
    LOG(Info) << " start";
    QVO_REQUIRE(pageId);
    *pageId = 0;
    return RunApi([&] { Share()->GetCurrentPage(userId, ciid, docId, pageId); });
}

int qvo_conf_data_set_currentpage(unsigned int userId, tagAuxComponentIID ciid, unsigned int docId,
                                  unsigned int pageId, unsigned int sync) {
    LOG(Info) << " start";
    return RunApi([&] { Share()->SetCurrentPage(userId, ciid, docId, pageId, sync); });
}

int qvo_conf_data_set_bg_color(tagAuxComponentIID ciid, unsigned int bgColor) {
    LOG(Info) << " start";
    return RunApi([&] { Share()->SetBgcolor(ciid, bgColor); });
}

int qvo_conf_data_set_page_bg_color(tagQvoBgColor* bgColor) {
    LOG(Info) << " start";
    QVO_REQUIRE(bgColor);
    return RunApi([&] { Share()->SetPageBgcolor(bgColor); });
}

int qvo_conf_data_set_zoom(tagQvoDsZoom* zoom) {
    LOG(Info) << " start";
    QVO_REQUIRE(zoom);
    return RunApi([&] { Share()->SetZoom(zoom); });
}

int qvo_conf_data_get_whiteboard_pageinfo(tagQvoPageInfo* pageInfo) {
    LOG(Info) << "start";
    QVO_REQUIRE(pageInfo);
    return RunApi([&] {
        Share()->GetWhiteboardPageInfo(pageInfo);
        LOG_VALUES(Info, pageInfo->width, pageInfo->height, pageInfo->orgX, pageInfo->orgY,
                   pageInfo->zoomPercent);
    });
}

int qvo_conf_data_get_whiteboard_surface(unsigned int* width, unsigned int* height, void** surface) {
    LOG(Info) << "start";
    QVO_REQUIRE(width && height && surface);
    *width = *height = 0;
    return RunApi([&] { Share()->GetWhiteboardSurface(width, height, surface); });
}

int qvo_conf_data_lock_whiteboard_surface(unsigned int* width, unsigned int* height, void** surface) {
    LOG(Info) << "start";
    QVO_REQUIRE(width && height && surface);
    *width = *height = 0;
    return RunApi([&] { Share()->LockWhiteboardSurface(width, height, surface); });
}

int qvo_conf_data_unlock_whiteboard_surface() {
    LOG(Info) << "start";
    return RunApi([] { Share()->UnlockWhiteboardSurface(); });
}

int qvo_conf_data_set_whiteboard_canvassize(const tagQvoSize* size) {
    LOG(Info) << "start";
    QVO_REQUIRE(size);
    LOG_VALUES(Info, size->width, size->height);
    return RunApi([&] { Share()->SetWhiteboardCanvasSize(size); });
}

int qvo_conf_data_set_whiteboard_origin(const tagQvoSize* size) {
    LOG(Info) << "start";
    QVO_REQUIRE(size);
    LOG_VALUES(Info, size->width, size->height);
    return RunApi([&] { Share()->SetWhiteboardOrigin(size); });
}

int qvo_conf_data_save_pic(unsigned int userId, const char* path) {
    LOG(Info) << "SavePic start";
    QVO_REQUIRE(path);
    return RunApi([&] { return Share()->SavePic(userId, path); });
}

// ---- Control of a shared screen ----

int qvo_conf_data_request_remotecontrol_right(unsigned int userId) {
    LOG(Info) << "start";
    return RunApi([&] { return Share()->RequestRemoteControl(userId); });
}

int qvo_conf_data_release_remotecontrol_right(unsigned int userId) {
    LOG(Info) << "start";
    return RunApi([&] { return Share()->ReleaseRemoteControl(userId); });
}

int qvo_conf_data_reject_remotecontrol_right(unsigned int userId) {
    LOG(Info) << "start";
    return RunApi([&] { return Share()->RejectRemoteControl(userId); });
}

int qvo_conf_data_grant_remotecontrol_right(unsigned int userId, unsigned int isGrant) {
    LOG(Info) << "isGrant:" << isGrant;
    // The ways of sharing would take other values differently.
    return RunApi([&] { return Share()->GrantRemoteControlRightToAttendee(userId, isGrant != 0); });
}

int qvo_conf_data_set_remotecontrol_capacity(unsigned int hasCapacity) {
    LOG(Info) << "hasCapacity = " << hasCapacity;
    return RunApi([&] { DataLogicManager::GetInstance().SetRemoteControlCapacity(hasCapacity); });
}

// ---- Detection of background music ----

int qvo_conf_data_start_bgm_detect() {
    LOG(Info) << "start ";
    return RunApi([] { return DeviceManager::GetInstance().StartBGMDetect(); });
}

int qvo_conf_data_stop_bgm_detect() {
    LOG(Info) << "start";
    return RunApi([] { return DeviceManager::GetInstance().StopBGMDetect(); });
}

int qvo_conf_data_set_bgm_detect_sensitivity(unsigned int level) {
    LOG(Info) << "level = " << level;
    return RunApi(
        [&] { return DeviceManager::GetInstance().SetBGMDetectSensitivity(static_cast<int32_t>(level)); });
}

// ---- State, members and set-up ----

int qvo_conf_data_is_in_data_conf(unsigned int* isInDataConf) {
    QVO_REQUIRE(isInDataConf);
    return RunApi([&] {
        *isInDataConf = Share()->IsInDataConf();
        LOG(Info) << "isInDataConf:" << *isInDataConf;
    });
}

int qvo_conf_data_get_membercount(unsigned int* count) {
    return RunApi([&] {
        if (count) *count = Share()->GetMemberCount();
    });
}

int qvo_conf_data_get_memberlist(tagQvoDataMemberInfo* members, unsigned int* count) {
    QVO_REQUIRE(members && count);
    return RunApi([&] { Share()->GetMembers(members, count); });
}

int qvo_conf_data_heartbeat() {
    return RunApi([] { DataLogicManager::GetInstance().HeartBeat(); });
}

int qvo_conf_data_init_data_conf_params(const tagQvoMobileDataConfParams* params) {
    QVO_REQUIRE(params);
    return RunApi([&] { Share().InitDataConfParams(Bounded(params)); });
}

int qvo_conf_data_thread_info(const tagQvoDataConfThreadInfo* threadInfo) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetDataConfThreadInfo(threadInfo); });
}

int qvo_conf_data_set_data_callback(QvoDataCallback callback) {
    LOG(Info) << "SetDataCallback start";
    return RunApi([&] { Share().SetDataCallback(callback); });
}

int qvo_conf_oko_conf_set_data_callback(unsigned int confHandle, QvoDataCallback callback) {
    LOG(Info) << "set data callback: " << reinterpret_cast<uintptr_t>(callback);
    return PostApi([=] { ConfSDKInterfaceImpl::OkoConfSetDataCallback(confHandle, callback); });
}
