/*
 * Turns the application's requests about shares, annotation and whiteboard pages into calls of the
 * media engine, through NMXAdaptor or through CallAuxNativeSdkFunc with a function ID. Callers
 * name a participant by userId and the engine by userNo, so requests about one participant's share
 * translate with UserNoOf on the way. Getters clear their outputs before the call, so a request
 * that the engine does not answer leaves zeros and not old values. Several setters also store
 * their value in CurrentWishes(), and RepeatSettings sends these again to a new media room. A new
 * setting that has to outlast a change of room needs both halves.
 */
#include "sharing/AuxShareRequests.h"

#include <algorithm>
#include <cstring>

#include "dataconf/DataLogicManager.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_conf_sdk/sharing.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "sharing/AuxCall.h"
#include "util/LogValues.h"
#include "util/ResultCodes.h"

using namespace sorvik::nmx;

// ---- The conference ----

void AuxShareRequests::SetConfInfo(const tagQvoAuxDataConfInfo& info) {
    DataLogicManager::GetInstance().SetConfInitSession(info);
}

// The parameters come with the engine's media room, so they need not be requested.
tagSDKERR AuxShareRequests::GetDataConfParam(uint32_t) {
    LOG(Info) << " no need to get confdata param";
    return SDKERR_SUCCESS;
}
void AuxShareRequests::HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS*) {
    LOG(Info) << "Aux HandleBigParamNotify, do nothing, result: " << result;
}

void AuxShareRequests::SetConfRunningMode(uint32_t mode) {
    NMXAdaptor::SetAuxConfRunningMode(mode);
}

// ---- The user's own share ----

tagSDKERR AuxShareRequests::PrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    return NMXAdaptor::PrepareDataShare(info);
}
tagSDKERR AuxShareRequests::ReleasePrepareDataShare() {
    return NMXAdaptor::ReleasePrepareDataShare();
}
tagSDKERR AuxShareRequests::UpdateDisplayInfo(const tagQvoDisplayInfo& info) {
    NMXAdaptor::UpdateDisplayInfo(info);
    return SDKERR_SUCCESS;
}
tagSDKERR AuxShareRequests::SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) {
    // The braces build the adaptor's own container type from the range of handles.
    return NMXAdaptor::SetSkipPrivacyWindowInfo({windowIds.begin(), windowIds.end()});
}
void AuxShareRequests::SetSharePreview(uint32_t preview) {
    // Stored for RepeatSettings, which takes 0 as nothing to repeat.
    CurrentWishes().sharePreview = preview;
    NMXAdaptor::SetSharePreview(preview);
}
void AuxShareRequests::ChangeResolution(uint32_t width, uint32_t height) {
    LOG(Info) << "Change Resolution to: " << width << "*" << height;
    NMXAdaptor::ChangeShareResolution(width, height);
}
// The record is cleared first and then handed over as the output, so it stays empty if the engine
// fills in nothing.
tagSDKERR AuxShareRequests::HandleCameraShareDeviceChange(tagOkoShareCamera* shared) {
    *shared = {};
    return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_CAMERA_SHARE_DEVICE, *shared);
}
tagSDKERR AuxShareRequests::SetConfFrameRate(uint32_t frameRate) {
    // The wish is kept whatever the engine answers, so a rate that fails now is tried again in the
    // next media room.
    CurrentWishes().shareFrameRate = frameRate;
    return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_FRAME_RATE, {.param1 = frameRate});
}
// The ban belongs to the conference and not to the user's wishes, so it is read from the
// conference's status on each call. Any nonzero type becomes 1. Without a conference nothing is
// sent, and the engine keeps its last state.
void AuxShareRequests::FollowScreenShotBan() {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) return;
    const uint32_t isForbidden = conf->confStatus.forbiddenScreenShotsEnableType != 0;
    m_banAgain.After(static_cast<tagSDKERR>(
        CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_FORBID_SCREEN_SHOTS, {.param1 = isForbidden})));
}
void AuxShareRequests::UpdateAnnotCursorCaptureStatus(uint32_t isPaused) {
    // The ID used as the key here must be the one that RepeatSettings pairs with this method.
    CurrentWishes().shareParams[AS_PARAM_PAUSE_CURSOR_CAPTURE] = isPaused;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_PAUSE_CURSOR_CAPTURE, {.param1 = isPaused});
}

/// Sets the user's wishes again, because a new media room does not know them.
void AuxShareRequests::RepeatSettings() {
    const StayWishes& wishes = CurrentWishes();
    // Calls the setter if a value was stored under the ID. A missing key means that the user chose
    // nothing, so the engine's default stays, while a stored 0 is sent. The setter writes the same
    // value back under the existing key, so the map gets no new entry during the call.
    const auto repeat = [&](uint32_t id, void (AuxShareRequests::*set)(uint32_t)) {
        const auto kept = wishes.shareParams.find(id);
        if (kept != wishes.shareParams.end()) (this->*set)(kept->second);
    };
    repeat(AS_PARAM_PAUSE_CURSOR_CAPTURE, &AuxShareRequests::UpdateAnnotCursorCaptureStatus);
    repeat(AS_PARAM_ANNO_FOLLOW_PPT, &AuxShareRequests::SetAnnoFollowPptScreening);
    repeat(AS_PARAM_RENDER_FRAME_MODE, &AuxShareRequests::UpdateShareRenderFrameMode);
    // For the frame rate and the preview, 0 stands for no wish, unlike the stored parameters
    // above.
    if (wishes.shareFrameRate != 0) SetConfFrameRate(wishes.shareFrameRate);
    if (wishes.sharePreview != 0) SetSharePreview(wishes.sharePreview);
    // Tests whether there is a value, not what it is, so a wish to hide the names is repeated too.
    if (wishes.areAnnotatorsNamed) SetShowAnnotatorName(*wishes.areAnnotatorsNamed);
    // The pointer leads to the stored wish itself, which SetAnnoPen then assigns to itself. This
    // works as long as the setter does not clear the wish before reading the pen. The same holds
    // for the brush.
    if (wishes.pen) SetAnnoPen(&*wishes.pen);
    if (wishes.brush) SetAnnoBrush(&*wishes.brush);
    // The callback is a member of this object and not one of the wishes, but a new media room
    // needs it as well.
    if (m_dataCallback) SetDataCallback(m_dataCallback);
    FollowScreenShotBan();  // also without a ban, because the last conference may have had one
}

// ---- What others share ----

tagSDKERR AuxShareRequests::AttachHwnd(uint32_t userId, QvoWindowHandle hwnd, tagRenderMode renderMode) {
    // AuxSharePolicy checks that the participant shares something before it calls this. The
    // engine's result is converted, because callers expect an SDK code.
    const AuxAttachWindow window{hwnd, UserNoOf(userId), static_cast<uint32_t>(renderMode)};
    return ErrorCodeConvert(CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_ATTACH_HWND, window));
}
void AuxShareRequests::SetTransparentWnd(QvoWindowHandle hwnd, uint32_t transparent) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_TRANSPARENT_WND, AuxTransparentWindow{hwnd, transparent});
}
void AuxShareRequests::SetRenderViewSize(uint32_t userId, int32_t width, int32_t height) {
    // The sizes must not be negative: the cast would turn -1 into 4294967295.
    NMXAdaptor::SetAuxRenderViewSize(UserNoOf(userId), static_cast<uint32_t>(width),
                                     static_cast<uint32_t>(height));
}
void AuxShareRequests::SetViewAspectRatio(uint32_t userId, uint32_t viewAspectRatio) {
    LOG_VALUES(Info, viewAspectRatio);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_VIEW_ASPECT_RATIO, UserNoOf(userId),
                         {.param1 = viewAspectRatio});
}
void AuxShareRequests::SetSharePaintprop(uint32_t userId, uint32_t isDrawOrigin, int32_t offsetX,
                                         int32_t offsetY) {
    NMXAdaptor::SetAuxSharePaintprop(UserNoOf(userId), isDrawOrigin, offsetX, offsetY);
}
void AuxShareRequests::GetSharePaintprop(uint32_t userId, float* scale, int32_t* offsetX, int32_t* offsetY) {
    *scale = 0;
    *offsetX = *offsetY = 0;
    NMXAdaptor::GetAuxSharePaintprop(UserNoOf(userId), scale, offsetX, offsetY);
}
void AuxShareRequests::GetShareRenderScaleOffset(uint32_t userId, float* scaleX, float* scaleY,
                                                 int32_t* offsetX, int32_t* offsetY) {
    *scaleX = *scaleY = 0;
    *offsetX = *offsetY = 0;
    NMXAdaptor::GetAuxShareRenderScaleOffset(UserNoOf(userId), scaleX, scaleY, offsetX, offsetY);
}
void AuxShareRequests::GetShareViewFactor(uint32_t userId, float* viewFactor) {
    // One record serves both directions: it carries the userNo in and the factor out. The factor
    // starts at 0, which is what the caller gets if the engine does not set it.
    AuxViewFactor factor{0, UserNoOf(userId)};
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_GET_VIEW_FACTOR, factor);
    *viewFactor = factor.viewFactor;
}
tagSDKERR AuxShareRequests::GetShareMonitorPPI(uint32_t userId, float* ppiX, float* ppiY) {
    *ppiX = *ppiY = 0;
    return NMXAdaptor::GetAuxShareMonitorPPI(UserNoOf(userId), ppiX, ppiY);
}
void AuxShareRequests::UpdateViewDataInfo(const tagQvoViewDataInfo* viewInfo) {
    NMXAdaptor::UpdateAuxViewDataInfo(viewInfo);
}
void AuxShareRequests::UpdateShareRenderFrameMode(uint32_t mode) {
    CurrentWishes().shareParams[AS_PARAM_RENDER_FRAME_MODE] = mode;
    NMXAdaptor::UpdateAuxShareRenderFrameMode(mode);
}
void AuxShareRequests::FlushScreendata(uint32_t userId) {
    // The participant travels in param4 here, while SetViewAspectRatio passes the userNo as an
    // argument of its own.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_FLUSH_SCREEN_DATA, {.param4 = UserNoOf(userId)});
}
void AuxShareRequests::GetScreenData(const tagAUXScreenData* screenData) {
    // The adaptor takes a pointer to non-const data, so the caller's record should not be an
    // object that is itself defined as const.
    NMXAdaptor::GetAuxScreenData(const_cast<tagAUXScreenData*>(screenData));
}
tagSDKERR AuxShareRequests::SetRecvMaxBandwidth(uint32_t bandwidth, uint32_t isLeaveConfClean) {
    LOG_VALUES(Info, bandwidth, isLeaveConfClean);
    return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_MAX_RECV_BANDWIDTH,
                                {.param1 = bandwidth, .param2 = isLeaveConfClean});
}
void AuxShareRequests::UpdateLocalRecordLayout() {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_REFRESH_RECORD_LAYOUT);
}

// ---- Annotation ----

void AuxShareRequests::DrawAnnotationStart(uint32_t userId, const tagQvoPoint* point) {
    LOG(Info) << "DrawAnnotationStart: " << point->x;
    NMXAdaptor::DrawAnnotationStart(UserNoOf(userId), point->x, point->y);
}
void AuxShareRequests::DrawAnnotationUpdate(uint32_t userId, const tagQvoPoint* point) {
    NMXAdaptor::DrawAnnotationUpdate(UserNoOf(userId), point->x, point->y);
}
void AuxShareRequests::DrawAnnotationDone(uint32_t userId, uint32_t doneParam) {
    LOG(Info) << "DrawAnnotationDone: ";
    // Any nonzero doneParam counts as true.
    NMXAdaptor::DrawAnnotationDone(UserNoOf(userId), doneParam != 0);
}
void AuxShareRequests::DataEraseAnnotation(const tagQvoAnnotationSet* annotationSet) {
    // A larger count is cut to the limit, and the IDs beyond it are not erased. HitTest uses the
    // same limit, so its results can be passed here unchanged.
    const uint32_t count = std::min<uint32_t>(annotationSet->count, QVO_MAX_ANNOTATION_IDS);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_ERASE_ANNO,
                         AuxEraseAnno{UserNoOf(annotationSet->userId), annotationSet->ids, count});
}
void AuxShareRequests::ClearAnnotation(uint32_t userId) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_CLEAR_ANNO, {.param4 = UserNoOf(userId)});
}

// Shared by the line and the rectangle test, which differ in the function ID and in the type
// behind shape. The two must fit together, because the void pointer hides a mismatch from the
// compiler.
static void HitTest(AuxNativeSdkFunc function, uint32_t userId, const void* shape,
                    tagQvoAnnotationSet* found) {
    const uint32_t* annoIds = nullptr;
    uint32_t count = 0;
    // The engine answers with a pointer to a list of IDs and its length. The IDs are copied below,
    // so the caller's record does not depend on that list.
    CallAuxNativeSdkFunc(function, AuxHitTest{UserNoOf(userId), shape, &annoIds, &count});
    found->userId = userId;  // the caller passes the record back to erase these annotations
    // A null list gives a count of 0, whatever length was reported, so copy_n reads nothing from
    // it. Hits beyond the limit are dropped.
    found->count = annoIds ? std::min<uint32_t>(count, QVO_MAX_ANNOTATION_IDS) : 0;
    std::copy_n(annoIds, found->count, found->ids);
}
void AuxShareRequests::DataHittestlineAnnotation(uint32_t userId, const tagQvoHitTestLineParam* line,
                                                 tagQvoAnnotationSet* annotationSet) {
    HitTest(AUX_NATIVE_SDK_FUNC_HIT_TEST_LINE, userId, line, annotationSet);
}
void AuxShareRequests::DataHittestrectAnnotation(uint32_t userId, const tagQvoHitTestRectParam* rect,
                                                 tagQvoAnnotationSet* annotationSet) {
    HitTest(AUX_NATIVE_SDK_FUNC_HIT_TEST_RECT, userId, rect, annotationSet);
}
void AuxShareRequests::IsExistAnnoDets(uint32_t userId, uint32_t* isExist) {
    *isExist = 0;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_IS_EXIST_ANNO, *isExist, {.param4 = UserNoOf(userId)});
}

// The engine expects the values of pens and brushes in another order.
void AuxShareRequests::SetAnnoPen(const tagQvoPenInfo* pen) {
    // Values a, b, c, d go to the engine as b, c, a, d. The wish keeps the caller's order, so that
    // RepeatSettings can pass it through this method again and the values are reordered just once.
    const auto& values = pen->values;
    LOG(Info) << "SetAnnoPen: " << values[1];
    CurrentWishes().pen = *pen;
    NMXAdaptor::SetAnnoPen(values[1], values[2], values[0], values[3]);
}
void AuxShareRequests::SetAnnoBrush(const tagQvoBrushInfo* brush) {
    LOG(Info) << "SetAnnoBrush: " << brush->values[1];
    CurrentWishes().brush = *brush;
    // The two values are swapped: a, b go out as b, a. As with the pen, the stored wish stays in
    // the caller's order.
    NMXAdaptor::SetAuxAnnoBrush(brush->values[1], brush->values[0]);
}
void AuxShareRequests::SetAnnoFollowPptScreening(uint32_t enable) {
    CurrentWishes().shareParams[AS_PARAM_ANNO_FOLLOW_PPT] = enable;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_ANNO_FOLLOW_PPT, {.param1 = enable});
}
void AuxShareRequests::SetForegroundAnnoWindow() {
    LOG(Info) << "SetForegroundAnnoWindow";
    NMXAdaptor::SetForegroundAnnoWindow();
}
tagSDKERR AuxShareRequests::SetAnnotWindowAttribute(uint32_t, uint32_t userId, uint32_t attribute,
                                                    uint32_t value) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_ANNO_WINDOW_ATTRIBUTE,
                         AuxAnnoWindowAttribute{UserNoOf(userId), attribute, value});
    // Success means that the request was passed on. The engine's own result is not returned.
    return SDKERR_SUCCESS;
}
uint32_t AuxShareRequests::GetIsShowAnnotatorName() {
    // If the engine does not answer, the names count as not shown.
    uint32_t isShow = 0;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_IS_SHOW_ANNOTATOR_NAME, isShow);
    return isShow;
}
void AuxShareRequests::SetShowAnnotatorName(uint32_t isShow) {
    CurrentWishes().areAnnotatorsNamed = isShow;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_SHOW_ANNOTATOR_NAME, {.param1 = isShow});
}
void AuxShareRequests::PaintAnnotation() {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_PAINT_ANNO);
}
tagSDKERR AuxShareRequests::SaveAnnoPic(const tagAuxAnnoWaterMarkItem* waterMark) {
    return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SAVE_ANNO_PICTURE, *waterMark);
}
// The length includes the terminating zero, so "a.png" is passed with 6 bytes. The path must be a
// valid zero-terminated string, because strlen reads it without a check.
tagSDKERR AuxShareRequests::SavePic(uint32_t userId, const char* path) {
    return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SAVE_PICTURE, {.param4 = UserNoOf(userId)}, path,
                                strlen(path) + 1);
}

// ---- Whiteboard pages ----

void AuxShareRequests::CreateNewPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId,
                                     int32_t pageWidth, int32_t pageHeight, uint32_t* pageId) {
    *pageId = 0;
    // AuxPage is shared by the four page requests, and fields that a request does not use are 0 or
    // null. Here pageId goes in as 0, and the new page's ID comes back through the pointer at the
    // end.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_NEW_PAGE,
                         AuxPage{UserNoOf(userId), ciid, docId, 0, pageWidth, pageHeight, 0, pageId});
}
void AuxShareRequests::DeletePage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_DELETE_PAGE,
                         AuxPage{UserNoOf(userId), ciid, docId, pageId, 0, 0, 0, nullptr});
}
void AuxShareRequests::SetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId,
                                      uint32_t pageId, uint32_t sync) {
    // The value before the last is sync, which the other page requests leave at 0. The final
    // pointer is null because no page ID is returned.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_CURRENT_PAGE,
                         AuxPage{UserNoOf(userId), ciid, docId, pageId, 0, 0, sync, nullptr});
}
void AuxShareRequests::GetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId,
                                      uint32_t* pageId) {
    *pageId = 0;
    // Asks for a page ID, so the pageId field is 0 and the answer arrives through the last
    // pointer.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_GET_CURRENT_PAGE,
                         AuxPage{UserNoOf(userId), ciid, docId, 0, 0, 0, 0, pageId});
}
void AuxShareRequests::SetBgcolor(tagAuxComponentIID ciid, uint32_t bgColor) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_BG_COLOR, AuxBgColor{ciid, bgColor, {}});
}
void AuxShareRequests::SetPageBgcolor(const tagQvoBgColor* bgColor) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_PAGE_BG_COLOR, *bgColor);
}
void AuxShareRequests::SetZoom(const tagQvoDsZoom* zoom) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_ZOOM, *zoom);
}
void AuxShareRequests::SetWhiteboardOrigin(const tagQvoSize* origin) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_ORIGIN, *origin);
}
void AuxShareRequests::GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo) {
    *pageInfo = {};
    // The engine gets pointers to the single fields and writes straight into the caller's record.
    // The order of the pointers matters, since a swap of two fields of the same type would still
    // compile.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_GET_PAGE_INFO,
                         AuxPageInfo{&pageInfo->reserved1, &pageInfo->width, &pageInfo->height,
                                     &pageInfo->orgX, &pageInfo->orgY, &pageInfo->zoomPercent});
}

// The outputs are pointers inside a const record: the pointers are fixed, but their targets can be
// written. All three must be valid, because they are cleared before the engine is called.
static void GetSurface(AuxNativeSdkFunc function, const AuxSurface& outputs) {
    *outputs.width = *outputs.height = 0;
    *outputs.surface = nullptr;
    CallAuxNativeSdkFunc(function, outputs);
}
void AuxShareRequests::GetWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) {
    GetSurface(AUX_NATIVE_SDK_FUNC_GET_SURFACE, {width, height, surface});
}
// Gives the same three outputs as GetWhiteboardSurface but asks the engine for a lock, which
// UnlockWhiteboardSurface gives back.
void AuxShareRequests::LockWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) {
    GetSurface(AUX_NATIVE_SDK_FUNC_LOCK_SURFACE, {width, height, surface});
}
void AuxShareRequests::UnlockWhiteboardSurface() {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_UNLOCK_SURFACE);
}

// ---- Passed on to the engine ----

void AuxShareRequests::SetAsParam(uint32_t, const tagQvoAsParam* param) {
    // Copies the three fields into the engine's record type. The first argument of the method is
    // not used, and the parameter is not kept among the wishes.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_AS_PARAM,
                         tagOkoAsParam{param->id, param->size, param->value});
}
void AuxShareRequests::SetDataCallback(QvoDataCallback callback) {
    // Kept so that RepeatSettings can register it in a new media room. A null callback is passed
    // on here too, but it is not repeated later.
    m_dataCallback = callback;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_DATA_CALLBACK, callback);
}
