/*
 * Passes the application's share, annotation and whiteboard requests to the engine, partly through
 * NMXAdaptor and partly as a function code with a struct or numbered parameters through
 * CallAuxNativeSdkFunc. Where a request concerns one user's share, UserNoOf first turns the user
 * id into the number the engine goes by. The methods use no member of the object, so any order
 * among calls, such as start, update and done of a drawn annotation, is up to the caller. Answers
 * come back through pointers or references, usually cleared before the call so that an unanswered
 * request leaves zeros. Many methods drop the engine's result, and a few report success whatever
 * it was.
 */
#include "conffactory/share/AuxShareRequests.h"

#include <algorithm>
#include <cstring>

#include "conffactory/share/AuxCall.h"
#include "dataconf/DataLogicManager.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_conf_sdk/sharing.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;
using This = AuxShareRequests;

// ---- The conference ----

void This::SetConfInfo(const tagQvoAuxDataConfInfo& info) {
    // The session information goes to DataLogicManager; the engine is not called here.
    DataLogicManager::GetInstance().SetConfInitSession(info);
}

// The engine's room brings the parameters along.
tagSDKERR This::GetDataConfParam(uint32_t) {
    LOG(Info) << " no need to get confdata param";
    return SDKERR_SUCCESS;
}
void This::HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS*) {
    // The parameters are ignored whatever the result, in keeping with GetDataConfParam, which asks
    // for none.
    LOG(Info) << "Aux HandleBigParamNotify, do nothing, result: " << result;
}

void This::SetConfRunningMode(uint32_t mode) {
    NMXAdaptor::SetAuxConfRunningMode(mode);
}

// ---- The user's own share ----

tagSDKERR This::PrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    return NMXAdaptor::PrepareDataShare(info);
}
tagSDKERR This::ReleasePrepareDataShare() {
    return NMXAdaptor::ReleasePrepareDataShare();
}
tagSDKERR This::UpdateDisplayInfo(const tagQvoDisplayInfo& info) {
    NMXAdaptor::UpdateDisplayInfo(info);
    // Success in any case, so the caller does not learn here whether the engine took the display
    // information.
    return SDKERR_SUCCESS;
}
tagSDKERR This::SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) {
    // The handles are copied into the container the adaptor takes. An empty list is passed on too
    // and is not treated as an error.
    return NMXAdaptor::SetSkipPrivacyWindowInfo({windowIds.begin(), windowIds.end()});
}
void This::SetSharePreview(uint32_t preview) {
    NMXAdaptor::SetSharePreview(preview);
}
void This::ChangeResolution(uint32_t width, uint32_t height) {
    LOG(Info) << "Change Resolution to: " << width << "*" << height;
    NMXAdaptor::ChangeShareResolution(width, height);
}
tagSDKERR This::HandleCameraShareDeviceChange(tagOkoShareCamera* shared) {
    *shared = {};
    // The struct goes by reference and the engine fills it in place. It was emptied above, so the
    // caller sees no leftovers of an earlier camera; whether the answer counts is told by the
    // returned result.
    return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_CAMERA_SHARE_DEVICE, *shared);
}
tagSDKERR This::SetConfFrameRate(uint32_t frameRate) {
    // Only the named parameter is set, the others keep their defaults. The requests below that
    // carry a single number are built the same way.
    return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_FRAME_RATE, {.param1 = frameRate});
}
void This::UpdateForbiddenScreenShot(bool isForbidden) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_FORBID_SCREEN_SHOTS, {.param1 = isForbidden});
}
void This::UpdateAnnotCursorCaptureStatus(uint32_t isPaused) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_PAUSE_CURSOR_CAPTURE, {.param1 = isPaused});
}

// ---- What others share ----

void This::AttachHwnd(uint32_t userId, QvoWindowHandle hwnd, tagRenderMode renderMode) {
    // The render mode is an enumeration on this side and a plain 32-bit number in the struct,
    // hence the cast.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_ATTACH_HWND,
                         AuxAttachWindow{hwnd, UserNoOf(userId), static_cast<uint32_t>(renderMode)});
}
void This::SetTransparentWnd(QvoWindowHandle hwnd, uint32_t transparent) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_TRANSPARENT_WND, AuxTransparentWindow{hwnd, transparent});
}
void This::SetRenderViewSize(uint32_t userId, int32_t width, int32_t height) {
    // Neither size may be negative: the cast to unsigned would turn -1 into 4294967295.
    NMXAdaptor::SetAuxRenderViewSize(UserNoOf(userId), static_cast<uint32_t>(width),
                                     static_cast<uint32_t>(height));
}
void This::SetViewAspectRatio(uint32_t userId, uint32_t viewAspectRatio) {
    LOG_VALUES(Info, viewAspectRatio);
    // Here the user number is the data of the call and the ratio is param1. FlushScreendata and
    // ClearAnnotation have no other data and send the user number as param4, so the place differs
    // from function to function.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_VIEW_ASPECT_RATIO, UserNoOf(userId),
                         {.param1 = viewAspectRatio});
}
void This::SetSharePaintprop(uint32_t userId, uint32_t isDrawOrigin, int32_t offsetX, int32_t offsetY) {
    NMXAdaptor::SetAuxSharePaintprop(UserNoOf(userId), isDrawOrigin, offsetX, offsetY);
}
void This::GetSharePaintprop(uint32_t userId, float* scale, int32_t* offsetX, int32_t* offsetY) {
    *scale = 0;
    *offsetX = *offsetY = 0;
    // The outputs were cleared above, so the caller reads 0 and not stale memory if the adaptor
    // writes nothing. A scale of 0 therefore has to be handled before anything is divided by it.
    // None of the pointers may be null.
    NMXAdaptor::GetAuxSharePaintprop(UserNoOf(userId), scale, offsetX, offsetY);
}
void This::GetShareRenderScaleOffset(uint32_t userId, float* scaleX, float* scaleY, int32_t* offsetX,
                                     int32_t* offsetY) {
    *scaleX = *scaleY = 0;
    *offsetX = *offsetY = 0;
    // As in GetSharePaintprop the outputs start at 0, here with a scale for each axis.
    NMXAdaptor::GetAuxShareRenderScaleOffset(UserNoOf(userId), scaleX, scaleY, offsetX, offsetY);
}
void This::GetShareViewFactor(uint32_t userId, float* viewFactor) {
    // One struct carries both question and answer: the user number goes in, and the engine
    // overwrites the factor, which starts at 0. The result is not looked at, so a failed call
    // shows only as a factor of 0.
    AuxViewFactor factor{0, UserNoOf(userId)};
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_GET_VIEW_FACTOR, factor);
    *viewFactor = factor.viewFactor;
}
tagSDKERR This::GetShareMonitorPPI(uint32_t userId, float* ppiX, float* ppiY) {
    *ppiX = *ppiY = 0;
    // Unlike the getters above, this one returns the result, so a failure can be told from a true
    // value.
    return NMXAdaptor::GetAuxShareMonitorPPI(UserNoOf(userId), ppiX, ppiY);
}
void This::UpdateViewDataInfo(const tagQvoViewDataInfo* viewInfo) {
    NMXAdaptor::UpdateAuxViewDataInfo(viewInfo);
}
void This::UpdateShareRenderFrameMode(uint32_t mode) {
    NMXAdaptor::UpdateAuxShareRenderFrameMode(mode);
}
void This::FlushScreendata(uint32_t userId) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_FLUSH_SCREEN_DATA, {.param4 = UserNoOf(userId)});
}
void This::GetScreenData(const tagAUXScreenData* screenData) {
    // The adaptor takes a pointer to non-const, so the const is cast away. The caller's struct
    // must not itself be a const object if the adaptor writes to it, since that would be undefined
    // behaviour.
    NMXAdaptor::GetAuxScreenData(const_cast<tagAUXScreenData*>(screenData));
}
tagSDKERR This::SetRecvMaxBandwidth(uint32_t bandwidth, uint32_t isLeaveConfClean) {
    LOG_VALUES(Info, bandwidth, isLeaveConfClean);
    return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_MAX_RECV_BANDWIDTH,
                                {.param1 = bandwidth, .param2 = isLeaveConfClean});
}
void This::UpdateLocalRecordLayout() {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_REFRESH_RECORD_LAYOUT);
}

// ---- Annotation ----

void This::DrawAnnotationStart(uint32_t userId, const tagQvoPoint* point) {
    // The point is read without a check, so it must not be null; the same goes for
    // DrawAnnotationUpdate.
    LOG(Info) << "DrawAnnotationStart: " << point->x;
    NMXAdaptor::DrawAnnotationStart(UserNoOf(userId), point->x, point->y);
}
void This::DrawAnnotationUpdate(uint32_t userId, const tagQvoPoint* point) {
    NMXAdaptor::DrawAnnotationUpdate(UserNoOf(userId), point->x, point->y);
}
void This::DrawAnnotationDone(uint32_t userId, uint32_t doneParam) {
    LOG(Info) << "DrawAnnotationDone: ";
    // Any value other than 0 counts as true, so 1 and 2 have the same effect.
    NMXAdaptor::DrawAnnotationDone(UserNoOf(userId), doneParam != 0);
}
void This::DataEraseAnnotation(const tagQvoAnnotationSet* annotationSet) {
    // The count comes from the caller and is capped at QVO_MAX_ANNOTATION_IDS, the same limit
    // HitTest keeps when it fills such a set. A larger count would have the engine read past the
    // ids.
    const uint32_t count = std::min<uint32_t>(annotationSet->count, QVO_MAX_ANNOTATION_IDS);
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_ERASE_ANNO,
                         AuxEraseAnno{UserNoOf(annotationSet->userId), annotationSet->ids, count});
}
void This::ClearAnnotation(uint32_t userId) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_CLEAR_ANNO, {.param4 = UserNoOf(userId)});
}

// Asks the engine which annotations a line or rectangle touches and copies their ids into the
// caller's set. The engine gets the addresses of two local variables and sets them to its own list
// and the length of it; the ids are copied at once, so the caller never holds the engine's
// pointer. The set can go straight to DataEraseAnnotation.
static void HitTest(AuxNativeSdkFunc function, uint32_t userId, const void* shape,
                    tagQvoAnnotationSet* found) {
    // Stays null when the engine does not answer, which the count below relies on.
    const uint32_t* annoIds = nullptr;
    uint32_t count = 0;
    CallAuxNativeSdkFunc(function, AuxHitTest{UserNoOf(userId), shape, &annoIds, &count});
    found->userId = userId;  // for erasing what was found
    // A missing list counts as empty even if a count was given: null with a count of 5 yields 0. A
    // list longer than the set is cut off at QVO_MAX_ANNOTATION_IDS, and the rest is dropped
    // without notice.
    found->count = annoIds ? std::min<uint32_t>(count, QVO_MAX_ANNOTATION_IDS) : 0;
    // With a count of 0 nothing is read, so a null list does no harm here. Ids in the set beyond
    // the count keep their old values and must not be read.
    std::copy_n(annoIds, found->count, found->ids);
}
void This::DataHittestlineAnnotation(uint32_t userId, const tagQvoHitTestLineParam* line,
                                     tagQvoAnnotationSet* annotationSet) {
    HitTest(AUX_NATIVE_SDK_FUNC_HIT_TEST_LINE, userId, line, annotationSet);
}
void This::DataHittestrectAnnotation(uint32_t userId, const tagQvoHitTestRectParam* rect,
                                     tagQvoAnnotationSet* annotationSet) {
    HitTest(AUX_NATIVE_SDK_FUNC_HIT_TEST_RECT, userId, rect, annotationSet);
}
void This::IsExistAnnoDets(uint32_t userId, uint32_t* isExist) {
    *isExist = 0;
    // The engine writes its answer into *isExist, while the user it is asked about goes along as
    // param4. The result is dropped, so a failure reads as 0, the same as no annotation.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_IS_EXIST_ANNO, *isExist, {.param4 = UserNoOf(userId)});
}

void This::SetAnnoPen(const tagQvoPenInfo* pen) {
    const auto& values = pen->values;
    LOG(Info) << "SetAnnoPen: " << values[0];
    // The values are passed by position, so their order in the pen's record has to match the
    // adaptor's parameters. Only the first one is logged.
    NMXAdaptor::SetAnnoPen(values[0], values[1], values[2], values[3]);
}
void This::SetAnnoBrush(const tagQvoBrushInfo* brush) {
    LOG(Info) << "SetAnnoBrush: " << brush->values[0];
    NMXAdaptor::SetAuxAnnoBrush(brush->values[0], brush->values[1]);
}
void This::SetAnnoFollowPptScreening(uint32_t enable) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_ANNO_FOLLOW_PPT, {.param1 = enable});
}
void This::SetForegroundAnnoWindow() {
    LOG(Info) << "SetForegroundAnnoWindow";
    NMXAdaptor::SetForegroundAnnoWindow();
}
tagSDKERR This::SetAnnotWindowAttribute(uint32_t, uint32_t userId, uint32_t attribute, uint32_t value) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_ANNO_WINDOW_ATTRIBUTE,
                         AuxAnnoWindowAttribute{UserNoOf(userId), attribute, value});
    // The engine's result is dropped and success reported, so a refused attribute goes unnoticed
    // by the caller. The first parameter is not used.
    return SDKERR_SUCCESS;
}
uint32_t This::GetIsShowAnnotatorName() {
    // The value the caller gets if the engine does not answer.
    uint32_t isShow = 0;
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_IS_SHOW_ANNOTATOR_NAME, isShow);
    return isShow;
}
void This::SetShowAnnotatorName(uint32_t isShow) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_SHOW_ANNOTATOR_NAME, {.param1 = isShow});
}
void This::PaintAnnotation() {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_PAINT_ANNO);
}
void This::SaveAnnoPic(const tagAuxAnnoWaterMarkItem* waterMark) {
    // The watermark is passed by reference after being dereferenced, so null is not allowed, even
    // for a picture without one.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SAVE_ANNO_PICTURE, *waterMark);
}
tagSDKERR This::SavePic(uint32_t userId, const char* path) {
    // The length includes the terminating zero, so the engine receives a complete C string:
    // "a.png" is sent with length 6. The path must not be null, as strlen reads it.
    return CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SAVE_PICTURE, {.param4 = UserNoOf(userId)}, path,
                                strlen(path) + 1);
}

// ---- Whiteboard pages ----

void This::CreateNewPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, int32_t pageWidth,
                         int32_t pageHeight, uint32_t* pageId) {
    *pageId = 0;
    // The page calls share one struct, filled by position: user number, component, document, page,
    // width, height, sync and the place for an answer. A new page has no id yet, hence the 0 in
    // fourth place; the engine writes the id through the last pointer. If *pageId is still 0
    // afterwards, no id was given.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_NEW_PAGE,
                         AuxPage{UserNoOf(userId), ciid, docId, 0, pageWidth, pageHeight, 0, pageId});
}
void This::DeletePage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId) {
    // The page is named by its id, the sizes do not matter, and no answer is awaited, hence the
    // null pointer.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_DELETE_PAGE,
                         AuxPage{UserNoOf(userId), ciid, docId, pageId, 0, 0, 0, nullptr});
}
void This::SetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId,
                          uint32_t sync) {
    // The only one of the page calls that passes sync, in seventh place; the sizes before it stay
    // 0.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_CURRENT_PAGE,
                         AuxPage{UserNoOf(userId), ciid, docId, pageId, 0, 0, sync, nullptr});
}
void This::GetCurrentPage(uint32_t userId, tagAuxComponentIID ciid, uint32_t docId, uint32_t* pageId) {
    *pageId = 0;
    // The page field is 0 because the page is what is being asked for. The answer arrives through
    // the last pointer, as in CreateNewPage.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_GET_CURRENT_PAGE,
                         AuxPage{UserNoOf(userId), ciid, docId, 0, 0, 0, 0, pageId});
}
void This::SetBgcolor(tagAuxComponentIID ciid, uint32_t bgColor) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_BG_COLOR, AuxBgColor{ciid, bgColor, {}});
}
void This::SetPageBgcolor(const tagQvoBgColor* bgColor) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_PAGE_BG_COLOR, *bgColor);
}
void This::SetZoom(const tagQvoDsZoom* zoom) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_ZOOM, *zoom);
}
void This::SetWhiteboardOrigin(const tagQvoSize* origin) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_ORIGIN, *origin);
}
void This::GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo) {
    *pageInfo = {};
    // The struct holds pointers into the caller's own record, so the engine writes the fields
    // directly and nothing is copied back. Fields of tagQvoPageInfo without a pointer here stay at
    // the zero set above.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_GET_PAGE_INFO,
                         AuxPageInfo{&pageInfo->reserved1, &pageInfo->width, &pageInfo->height,
                                     &pageInfo->orgX, &pageInfo->orgY, &pageInfo->zoomPercent});
}

static void GetSurface(AuxNativeSdkFunc function, const AuxSurface& wanted) {
    *wanted.width = *wanted.height = 0;
    *wanted.surface = nullptr;
    // The struct is const, but its pointers lead to the caller's variables, and that is where the
    // answer lands. They were cleared above, so a failed call leaves a null surface of 0 by 0;
    // callers have to check the pointer before drawing.
    CallAuxNativeSdkFunc(function, wanted);
}
void This::GetWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) {
    GetSurface(AUX_NATIVE_SDK_FUNC_GET_SURFACE, {width, height, surface});
}
void This::LockWhiteboardSurface(uint32_t* width, uint32_t* height, void** surface) {
    // Differs from GetWhiteboardSurface only in the function code. The counterpart is
    // UnlockWhiteboardSurface, which takes no surface.
    GetSurface(AUX_NATIVE_SDK_FUNC_LOCK_SURFACE, {width, height, surface});
}
void This::UnlockWhiteboardSurface() {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_UNLOCK_SURFACE);
}

// ---- For the library below ----

void This::SetAsParam(uint32_t, const tagQvoAsParam* param) {
    // The fields are copied one by one into the library's own type, so a field added to
    // tagQvoAsParam does not reach the engine until it is added here. The first parameter is not
    // used.
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_AS_PARAM,
                         tagOkoAsParam{param->id, param->size, param->value});
}
void This::SetDataCallback(QvoDataCallback callback) {
    CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_SET_DATA_CALLBACK, callback);
}
