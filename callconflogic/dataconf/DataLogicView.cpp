// DataLogicManager: the current share, of the user or a participant: how it is shown, annotated and
// controlled, and the whiteboard's pages.

#include "dataconf/DataLogicManager.h"
#include "nmx_sdk/share.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_conf_sdk/messages.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/capi/client_records.h"
#include "qvo/capi/display_qos.h"
#include "qvo/notifications.h"
#include "qvo/sdk/share_callbacks.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/LogValues.h"
#include "util/Settings.h"

// ---- State ----

bool DataLogicManager::IsInDataConf() const {
    return Conf().isIn;
}

bool DataLogicManager::IsInSharing() const {
    return m_conf.Get()->IsInSharing();
}

// Covers both the screen or camera share and the whiteboard. GetQosData relies on this to tell
// sending from receiving.
bool DataLogicManager::IsSendSharing() const {
    return Conf().share.IsSelfSharing() || Conf().board.IsSendWhiteboard();
}

bool DataLogicManager::IsInRecvSharing() const {
    return IsInRecvScreenShare() || Conf().board.IsRecvWhiteboard();
}

bool DataLogicManager::IsInRecvScreenShare() const {
    return Conf().share.IsRecvScreenSharing();
}

bool DataLogicManager::IsInRecvCameraShare() const {
    // The sharing type does not tell who shares, so the direction has to be checked as well.
    return IsInRecvScreenShare() && Conf().share.GetSharingType() == DATA_SHARE_CAMERA;
}

// Does not ask who shares the camera. Callers that mean the user's own camera must also check
// IsSelfSharing, as HandleCameraShareDeviceChange does.
bool DataLogicManager::IsInSharingCamera() const {
    const DataShareService& share = Conf().share;
    const bool isCamera = share.GetSharingType() == DATA_SHARE_CAMERA;
    LOG_VALUES(Info, IsInDataConf(), share.IsInScreenSharing(), isCamera);
    return IsInDataConf() && share.IsInScreenSharing() && isCamera;
}

bool DataLogicManager::IsAnnoStatus() const {
    return Conf().share.IsAnnoStatus();
}

bool DataLogicManager::IsInRemoteAnnotation() const {
    return IsInRecvSharing() && IsAnnoStatus();
}

bool DataLogicManager::HasRecvKeyFrame() const {
    return Conf().share.HasRecvKeyFrame();
}

uint32_t DataLogicManager::GetCurrentShareType() const {
    constexpr uint32_t kScreen = 2;
    constexpr uint32_t kWhiteBoard = 3;
    // The whiteboard is what remains when something is shared and it is not a screen share. A
    // camera share counts as a screen share here and gives 2. The value 1 is not returned.
    const uint32_t type = !IsInSharing() ? 0 : Conf().share.IsInScreenSharing() ? kScreen : kWhiteBoard;
    LOG(Info) << "getCurrentShareType:" << type;
    return type;
}

uint32_t DataLogicManager::GetCaptureType() const {
    return Conf().share.GetCaptureType();
}

// ---- Requests that need the data conference, or at least the library's conference ----

bool DataLogicManager::CheckInDataConf(std::source_location where) const {
    // The warning is logged at the place passed in, so the log points to the method that was
    // refused and not to this helper.
    if (!IsInDataConf()) LOG_AT(where, Warn) << " not in dataconf";
    return IsInDataConf();
}

// Asks for less than CheckInDataConf: a handle other than 0 is enough, even if the data conference
// is not joined. The request runs at once, before this returns, and its result is passed on
// unchanged. Without a handle it does not run and the result is SDKERR_FAILED.
template <class Request>
tagSDKERR DataLogicManager::WithHandle(Request request, std::source_location where) const {
    if (Handle() != 0) return request(Handle());
    LOG_AT(where, Warn) << "m_confHandle has not created ";
    return SDKERR_FAILED;
}

// ---- Display ----

bool DataLogicManager::IsReceivedFrom(uint32_t userId) const {
    return Conf().share.IsReceivedFrom(userId);
}

tagSDKERR DataLogicManager::AttachHwnd(QvoWindowHandle hwnd, tagRenderMode renderMode) {
    // Only a refusal by the library is a failure. Outside a data conference nothing is attached, a
    // warning is logged and the result is still success.
    const bool isRefused =
        CheckInDataConf() && DataConfSdkWrapper::AttachHwnd(Handle(), hwnd, renderMode) != 0;
    return isRefused ? SDKERR_FAILED : SDKERR_SUCCESS;
}

void DataLogicManager::DetachHwnd() {
    if (CheckInDataConf()) DataConfSdkWrapper::DetachHwnd(Handle());
}

void DataLogicManager::setTransparentWindow(QvoWindowHandle hwnd, uint32_t transparent) {
    DataConfSdkWrapper::setTransparentWindow(Handle(), hwnd, transparent != 0);
}

void DataLogicManager::SetRenderViewSize(int32_t width, int32_t height) {
    if (CheckInDataConf()) DataConfSdkWrapper::setASRenderViewSize(Handle(), width, height);
}

void DataLogicManager::SetViewAspectRatio(uint32_t viewAspectRatio) {
    // The comma expression drops what the call returns and yields 0, because WithHandle needs a
    // value to return.
    WithHandle(
        [=](uint32_t handle) { return DataConfSdkWrapper::SetViewAspectRatio(handle, viewAspectRatio), 0; });
}

tagSDKERR DataLogicManager::UpdateViewDataInfo(const tagQvoViewDataInfo* info) {
    // The lambda copies the pointer, not the record. This is enough because WithHandle runs it
    // before returning. With a handle, info must not be null.
    return WithHandle([=](uint32_t handle) { return DataConfSdkWrapper::AsViewUpdataDataEx(handle, *info); });
}

tagSDKERR DataLogicManager::ChangeResolution(uint32_t width, uint32_t height) {
    return WithHandle(
        [=](uint32_t handle) { return DataConfSdkWrapper::ChangeResolution(handle, width, height); });
}

void DataLogicManager::UpdateShareRenderFrameMode(uint32_t mode) {
    SetParam(AS_PARAM_RENDER_FRAME_MODE, mode);
}

void DataLogicManager::UpdateConfRunningMode(uint32_t mode) {
    DataConfSdkWrapper::UpdateConfRunningMode(Handle(), mode);
}

tagSDKERR DataLogicManager::GetShareViewFactor(float* viewFactor) {
    // On failure *viewFactor is left as it was, so callers must look at the result before they use
    // it.
    if (!IsInDataConf()) return SDKERR_FAILED;
    *viewFactor = DataConfSdkWrapper::GetAsViewFactor(Handle());
    LOG_VALUES(Info, *viewFactor);
    return SDKERR_SUCCESS;
}

tagSDKERR DataLogicManager::GetRemotePPI(float* ppiX, float* ppiY) {
    // As in GetShareViewFactor, neither output is written on failure.
    if (!IsInDataConf()) return SDKERR_FAILED;
    DataConfSdkWrapper::GetRemotePPIVal(Handle(), ppiX, ppiY);
    LOG_VALUES(Info, *ppiX, *ppiY);
    return SDKERR_SUCCESS;
}

void DataLogicManager::getPaintProp(float* scale, int32_t* offsetX, int32_t* offsetY) {
    DataConfSdkWrapper::getPaintProp(Handle(), scale, offsetX, offsetY);
}

void DataLogicManager::setPaintProp(uint32_t isDrawOrigin, int32_t offsetX, int32_t offsetY) {
    // The offsets are passed on as 16-bit numbers, so they keep their value only between -32768
    // and 32767.
    DataConfSdkWrapper::setPaintProp(Handle(), isDrawOrigin, static_cast<int16_t>(offsetX),
                                     static_cast<int16_t>(offsetY));
}

void DataLogicManager::GetShareRenderScaleOffset(float* scaleX, float* scaleY, int32_t* offsetX,
                                                 int32_t* offsetY) {
    DataConfSdkWrapper::GetShareRenderScaleOffset(Handle(), scaleX, scaleY, offsetX, offsetY);
}

// ---- Quality ----

void DataLogicManager::GetQosData(tagQvoShareStreamInfo* info) {
    *info = {};
    // The record has been cleared by now, so a caller gets zeros, not old numbers, when nothing is
    // shared.
    if (!IsInSharing()) return;
    tagOkoShareQos qos{};
    DataConfSdkWrapper::GetQosData(Handle(), &qos);
    COPY_FIELDS(*info, qos, width, height, frameRate, byteRate, codecVersion);
    // Something is known to be shared at this point, so if the user is not sending, the stream is
    // a received one.
    info->isRecvShare = !IsSendSharing();
    // From here on the names of the two records differ, so these fields cannot go through
    // COPY_FIELDS and are set one by one.
    info->reserved2 = qos.qosValue1;
    info->packetLoss = static_cast<uint32_t>(qos.pktLoss);
    info->delay = qos.rtt;
    info->jitter = qos.qosValue2;
    LOG_FREQUENT(Info) << "streamInfo.isRecvShare = " << info->isRecvShare
                       << ", streamInfo.width = " << info->width << ", streamInfo.height = " << info->height
                       << ", streamInfo.frameRate = " << info->frameRate
                       << ", streamInfo.rtt = " << info->delay
                       << ", streamInfo.codecVersion = " << info->codecVersion;
}

tagSDKERR DataLogicManager::SetRecvMaxBandwidth(uint32_t bandwidth, uint32_t isLeaveConfClean) {
    // Stored before anything can fail, so the limit is remembered even if there is no handle and
    // the method returns SDKERR_FAILED.
    m_settings.recvMaxBandwidth = bandwidth;
    LOG(Info) << "m_recvMaxBandwidthFromOps: " << bandwidth << ", isLeaveConfClean: " << isLeaveConfClean;
    // With this flag only the stored value changes. The limit of a running conference is not
    // touched.
    if (isLeaveConfClean != 0) return SDKERR_SUCCESS;
    return WithHandle(
        [=](uint32_t handle) { return DataConfSdkWrapper::SetRecvMaxBandwidth(handle, bandwidth); });
}

// Derives the bandwidth for shared data from the maximum for video: first a row of the table, then
// two corrections for very low or unknown values, and last a possible raise towards the configured
// maximum. A conference without video skips all of this and gets a fixed value.
uint32_t DataLogicManager::AssignBandWidthForData(bool isVideoConf) {
    constexpr uint32_t kBandwidthWithoutVideo = 2048;
    constexpr uint32_t kMaxBandwidth = 1920;
    struct DataBandwidth {
        uint32_t videoBelow;
        uint32_t forData;
    };
    // The rows must stay in ascending order of videoBelow, because the search takes the first one
    // that fits.
    static constexpr DataBandwidth kDataBandwidths[] = {{384, 128},  {512, 192},  {768, 256},  {1024, 384},
                                                        {1536, 512}, {2880, 768}, {3840, 1536}};
    if (!isVideoConf) {
        LOG(Info) << "audio conf, default data bandwidth: 2M";
        return kBandwidthWithoutVideo;
    }
    const uint32_t videoBandwidth = NMXAdaptor::GetMaxBandWidth();
    // The comparison is strict: 383 finds the first row and gives 128, while 384 finds the second
    // and gives 192. A value of 1000 gives 384. From 3840 on no row fits, and kMaxBandwidth is
    // taken.
    const auto* share = std::ranges::find_if(
        kDataBandwidths, [=](const DataBandwidth& row) { return videoBandwidth < row.videoBelow; });
    uint32_t bandwidth = share == std::end(kDataBandwidths) ? kMaxBandwidth : share->forData;
    // Without this line a maximum of 0 would match the first row and give only 128. It is treated
    // like a very high one instead.
    if (videoBandwidth == 0) bandwidth = kMaxBandwidth;
    // The first row would give data 128 even if there is hardly more in total. Below 256 data gets
    // half: a maximum of 200 gives 100.
    if (videoBandwidth > 0 && videoBandwidth < 256) bandwidth = videoBandwidth / 2;

    const tagQvoConfExtendConfig& config = GetSettings().extendConfig;
    // The configured maximum can only raise the result. One that is equal or lower changes
    // nothing.
    if (config.enableDetectMaxBWE != 0 && config.maxBitrateValue > bandwidth) {
        // Goes half of the way up: 384 with a configured maximum of 2000 gives 1192.
        bandwidth = (bandwidth + config.maxBitrateValue) / 2;
        LOG(Info) << "enable detect BWE. bandwidth: " << bandwidth;
    }
    return bandwidth;
}

void DataLogicManager::SetCPUAutoControlResult(uint32_t isRaise, uint32_t* result) {
    DataConfSdkWrapper::AdjustCpuLevel(Handle(), isRaise, result);
}

// ---- The user's own share ----

tagSDKERR DataLogicManager::PrepareDataShare(const tagQvoPrepareDataShareInfo& info) {
    return Conf().share.PrepareDataShare(info);
}

tagSDKERR DataLogicManager::ReleasePreparedDataShare() {
    return Conf().share.ReleasePreparedDataShare();
}

tagSDKERR DataLogicManager::UpdateDisplayInfo(const tagQvoDisplayInfo& info) {
    m_settings.display = info;  // for the next data conference too
    // The result tells only about the running conference. The copy stored above stays even if the
    // library refuses it.
    return DataConfSdkWrapper::UpdateDisplayInfo(Handle(), info) == 0 ? SDKERR_SUCCESS : SDKERR_FAILED;
}

tagSDKERR DataLogicManager::SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds) {
    m_settings.hiddenWindows = windowIds;  // for the next data conference too
    return DataConfSdkWrapper::SetSkipPrivacyWindow(Handle(), windowIds) == 0 ? SDKERR_SUCCESS
                                                                              : SDKERR_FAILED;
}

void DataLogicManager::SetSharingAppHwnd(uint32_t confHandle, QvoWindowHandle shareHwnd, uint32_t action) {
    // The test for 0 is needed because Handle() is 0 too while there is no conference, and the two
    // would match. A handle that belongs to another conference is ignored.
    if (confHandle != 0 && confHandle == Handle()) Conf().own.SetWindowAdded(shareHwnd, action != 0);
}

// On entry *count is the capacity of the array, on return the number of windows that exist, which
// may be higher. With room for 10 and 14 windows, 10 are copied and *count becomes 14. So a caller
// must not read more entries than it made room for, and can tell that it needs a larger array.
tagSDKERR DataLogicManager::GetAppWindowList(tagQvoAppWndInfo* windows, uint32_t* count) {
    const std::vector<tagOkoAppWndInfo> list = DataConfSdkWrapper::GetApplist(Handle());
    const size_t copyCount = std::min<size_t>(*count, list.size());
    for (size_t i = 0; i < copyCount; ++i) COPY_FIELDS(windows[i], list[i], hwnd, title, reserved1);
    *count = static_cast<uint32_t>(list.size());
    return SDKERR_SUCCESS;
}

tagSDKERR DataLogicManager::HandleCameraShareDeviceChange(tagOkoShareCamera* shared) {
    // IsInSharingCamera is also true for a participant's camera, so IsSelfSharing has to be asked
    // too.
    const bool isCamera = Conf().share.IsSelfSharing() && IsInSharingCamera();
    return isCamera ? DataConfSdkWrapper::AsGetSharingCamera(Handle(), shared) : SDKERR_FAILED;
}

void DataLogicManager::StartCastShare(const tagQvoCastShareConfig* config) {
    Conf().join.StartCastShare(*config);
}

void DataLogicManager::SetSharePreview(uint32_t preview) {
    // The wish is written down as well as carried out, so that it lasts beyond the call to the
    // current conference.
    CurrentWishes().sharePreview = preview;
    Conf().join.SetSharePreview(preview);
}

tagSDKERR DataLogicManager::SetConfFrameRate(uint32_t frameRate) {
    // Kept whatever the conference answers below. A failure does not take the wish back.
    CurrentWishes().shareFrameRate = frameRate;
    return Conf().join.SetConfFrameRate(frameRate);
}

void DataLogicManager::FlushScreendata() {
    DataConfSdkWrapper::FlushScreendata(Handle());
}

void DataLogicManager::SetDataDotFeq(uint32_t frequency) {
    LOG(Info) << "Set Data Dot Feq to " << frequency;
    // Only stores the value. Nothing is sent to the share from here.
    m_settings.dataDotFeq = frequency;
}

void DataLogicManager::DeployDataDotFeq() {
    Conf().share.DeployDataDotFeq();
}

// ---- Remote control ----

template <class Request>
tagSDKERR DataLogicManager::Control(bool isPossible, Request request, std::source_location where) const {
    // Being outside the data conference has an error of its own, so callers can tell it from a
    // refusal. The caller's place is handed on for the log.
    if (!CheckInDataConf(where)) return SDKERR_NOT_IN_DATA_CONF;
    // The request runs only if isPossible is true. Callers work out isPossible before the call, so
    // it is evaluated even outside a data conference. Whatever error the request gives becomes
    // SDKERR_FAILED.
    return isPossible && request(Handle()) == 0 ? SDKERR_SUCCESS : SDKERR_FAILED;
}

tagSDKERR DataLogicManager::RequestRemoteControl() {
    // The lambda ignores the handle it is given, because the request goes through the share
    // service and not straight to the library.
    return Control(Conf().share.IsInScreenSharing(),
                   [this](uint32_t) { return Conf().share.RequestRemoteControl(); });
}

tagSDKERR DataLogicManager::ReleaseRemoteControl() {
    return Control(Conf().share.IsInScreenSharing(),
                   [this](uint32_t) { return Conf().share.ReleaseRemoteControl(); });
}

tagSDKERR DataLogicManager::RejectRemoteControl(uint32_t dataUserId) {
    // Only the one who shares can reject, so this asks for the user's own share, while requesting
    // and releasing control need just a screen share.
    return Control(Conf().share.IsSelfSharing(),
                   [=, this](uint32_t) { return Conf().share.RejectRemoteControl(dataUserId); });
}

tagSDKERR DataLogicManager::GrantRemoteControlRightToAttendee(uint32_t dataUserId, uint32_t isGrant) {
    // The user may have changed to a camera since the request: the participant would control the screen
    // unseen.
    const bool isPossible = isGrant == 0 || (Conf().canBeControlled && !IsInSharingCamera());
    // Taking the right away, with isGrant 0, skips the checks for the camera and for
    // canBeControlled. So control can still be withdrawn after the user has changed to a camera.
    // The user's own share is needed in both cases.
    return Control(isPossible && Conf().share.IsSelfSharing(),
                   [=, this](uint32_t) { return Conf().share.GrantRemoteControl(dataUserId, isGrant != 0); });
}

tagSDKERR DataLogicManager::sendDataConfWndMsg(uint32_t message, uintptr_t wParam, intptr_t lParam,
                                               void* data, uint32_t length) {
    return Control(Conf().share.IsInScreenSharing(), [=](uint32_t handle) {
        return DataConfSdkWrapper::sendDataConfWndMsg(handle, message, wParam, lParam, data, length);
    });
}

// ---- Annotation ----

std::optional<AnnoPage> DataLogicManager::ActivePage() const {
    // A default page stands for the shared screen. The screen comes before the whiteboard here,
    // while DrawingComponent asks for the whiteboard first.
    if (Conf().share.IsInScreenSharing()) return AnnoPage();
    if (Conf().board.IsWhiteboardActive()) return Conf().board.GetPage();
    return std::nullopt;
}

/// Pens and brushes are for the whiteboard if there is one, otherwise for the shared screen.
std::optional<uint32_t> DataLogicManager::DrawingComponent() const {
    if (Conf().board.IsWhiteboardActive()) return CONF_COMPONENT_WB;
    // The explicit optional type is needed because the component constant and nullopt have no
    // common type for the conditional operator.
    return Conf().share.IsInScreenSharing() ? std::optional<uint32_t>(CONF_COMPONENT_AS) : std::nullopt;
}

void DataLogicManager::StartShareAnnotation() {
    const bool hasBegun = CheckInDataConf() && DataConfSdkWrapper::beginAnnotation(Handle()) == 0;
    // The result reaches the UI only as this message: 0 for begun, 1 for a refusal and also for
    // not being in the data conference.
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_START_ANNOTATION_RESULT, hasBegun ? 0 : 1);
}

tagSDKERR DataLogicManager::StopShareAnnotation() {
    const bool isRefused = CheckInDataConf() && Conf().share.StopAnnotation() != 0;
    // A refusal counts only while annotation is still on. Stopping one that has already ended is a
    // success.
    return isRefused && IsAnnoStatus() ? SDKERR_FAILED : SDKERR_SUCCESS;
}

void DataLogicManager::DrawAnnotationStart(const tagQvoPoint& point) {
    // The start of a stroke is given the whole page. The update and the end below name only the
    // component.
    if (const auto page = ActivePage()) DataConfSdkWrapper::createAnnoStart(Handle(), *page, point);
}

void DataLogicManager::AnnotationCreateUpdate(const tagQvoPoint& point) {
    if (const auto page = ActivePage())
        DataConfSdkWrapper::AnnotationCreateUpdate(Handle(), page->ciid, point);
}

void DataLogicManager::createAnnoDone() {
    if (const auto page = ActivePage()) DataConfSdkWrapper::createAnnoDone(Handle(), page->ciid);
}

void DataLogicManager::ClearAnnotation() {
    if (const auto page = ActivePage()) DataConfSdkWrapper::ClearAnnotation(Handle(), *page);
}

void DataLogicManager::EraseAnnotation(const tagQvoAnnotationSet* annotationSet) {
    // An empty set is turned away like a null pointer, so the library is not asked to delete
    // nothing.
    if (!annotationSet || annotationSet->count == 0) {
        return LOG(Error) << "annotationIdSet_ is NULL, return! ";
    }
    // The count comes from the caller, so it is capped before a span is laid over the ids. Ids
    // beyond the limit are not deleted.
    const size_t count = std::min<size_t>(annotationSet->count, QVO_MAX_ANNOTATION_IDS);
    LOG(Info) << "numOfAnnotationId = " << count;
    if (const auto page = ActivePage()) {
        DataConfSdkWrapper::deleteAnnotation(Handle(), *page, std::span(annotationSet->ids, count));
    }
}

// Copies as many ids as the set can hold and drops the rest without notice. The count is the
// number copied, not the number found.
static void Fill(tagQvoAnnotationSet* found, std::span<const uint32_t> ids) {
    found->count = static_cast<uint32_t>(std::min<size_t>(ids.size(), QVO_MAX_ANNOTATION_IDS));
    std::copy_n(ids.begin(), found->count, found->ids);
}

void DataLogicManager::HitTestAnnotationLine(const tagQvoHitTestLineParam* line, tagQvoAnnotationSet* found) {
    if (!line) return LOG(Error) << "hitTestLine is NULL, return! ";
    // Without a page the set is not written at all, so a caller should clear its count beforehand.
    if (const auto page = ActivePage()) {
        Fill(found, DataConfSdkWrapper::AnnoHitTestLine(Handle(), *page, *line, Conf().selfUserId));
    }
}

void DataLogicManager::HitTestAnnotationRect(const tagQvoHitTestRectParam* rect, tagQvoAnnotationSet* found) {
    if (!rect) return LOG(Error) << "hitTestLine is NULL, return! ";
    // The same holds here: no page, no change to the set.
    if (const auto page = ActivePage()) {
        Fill(found, DataConfSdkWrapper::annoHitTestRect(Handle(), *page, *rect, Conf().selfUserId));
    }
}

uint32_t DataLogicManager::IsExistAnnoDets() {
    const auto page = ActivePage();
    return page ? DataConfSdkWrapper::isExistAnnoDets(Handle(), page->ciid) : 0;
}

static void SetPen(uint32_t handle, uint32_t component, const tagQvoPenInfo& pen) {
    // Binding to an array of exactly four makes the build fail if the pen record ever gets another
    // size, before values could be lost or read past the end.
    const uint32_t(&values)[4] = pen.values;
    DataConfSdkWrapper::setAnnoPenAttr(handle, component, {values[0], values[1], values[2], values[3]});
}

void DataLogicManager::setAnnoPenAttr(const tagQvoPenInfo& pen) {
    // Remembered even if there is nothing to draw on yet. RepeatPens hands it to a component
    // later.
    CurrentWishes().pen = pen;
    if (const auto component = DrawingComponent()) SetPen(Handle(), *component, pen);
}

static void SetBrush(uint32_t handle, uint32_t component, const tagQvoBrushInfo& brush) {
    DataConfSdkWrapper::AnnotationSetBrush(handle, component, brush.values[0], brush.values[1]);
}

void DataLogicManager::SetAnnoBrush(const tagQvoBrushInfo& brush) {
    // Kept for RepeatPens in the same way as the pen.
    CurrentWishes().brush = brush;
    if (const auto component = DrawingComponent()) SetBrush(Handle(), *component, brush);
}

// Gives a component the pen and brush that the user chose earlier. What the user has not chosen is
// not sent, so the component keeps its own setting.
void DataLogicManager::RepeatPens(uint32_t component) const {
    const StayWishes& wishes = CurrentWishes();
    if (wishes.pen) SetPen(Handle(), component, *wishes.pen);
    if (wishes.brush) SetBrush(Handle(), component, *wishes.brush);
}

void DataLogicManager::SetAnnoFollowPptScreening(uint32_t enable) {
    SetParam(AS_PARAM_ANNO_FOLLOW_PPT, enable);
}

void DataLogicManager::SetForegroundAnnoWindow() {
    if (Conf().share.IsInScreenSharing()) DataConfSdkWrapper::AsSetparam(Handle());
}

void DataLogicManager::FollowScreenShotBan() {
    Conf().join.FollowScreenShotBan();
}

void DataLogicManager::UpdateAnnotCursorCaptureStatus(uint32_t isPaused) {
    SetParam(AS_PARAM_PAUSE_CURSOR_CAPTURE, isPaused != 0);
}

tagSDKERR DataLogicManager::saveAnnoPic(const std::string& path) {
    const auto page = ActivePage();
    if (!page) return SDKERR_FAILED;
    // The shared screen is saved by the handle alone, whereas a whiteboard picture also needs the
    // document and the page.
    return page->ciid == CONF_COMPONENT_AS
               ? DataConfSdkWrapper::saveAnnoPic(Handle(), path)
               : DataConfSdkWrapper::saveWBDocPicture(Handle(), page->docId, page->pageId, path);
}

tagSDKERR DataLogicManager::SaveAnnoPic(const tagAuxAnnoWaterMarkItem* waterMark) {
    // Asks the board itself and not ActivePage, which would give the page of a shared screen if
    // there is one. The watermark is only read after this check and must not be null then.
    if (!Conf().board.IsWhiteboardActive()) return SDKERR_FAILED;
    const AnnoPage page = Conf().board.GetPage();
    return DataConfSdkWrapper::SaveWBAnnoPicEx(Handle(), page.docId, page.pageId, *waterMark);
}

// ---- Who annotates ----

/// The setting also applies to later shares.
void DataLogicManager::SetShowAnnotatorName(uint32_t isShow) {
    LOG_VALUES(Info, isShow);
    CurrentWishes().areAnnotatorsNamed = isShow;
    // This is the copy that IsShowAnnotatorName reads.
    m_stay->way.info.boolShowAnnotatorName = isShow;
    // Both components are set whichever is in use, so the setting holds when the user goes from a
    // shared screen to the whiteboard.
    for (const uint32_t component : {CONF_COMPONENT_AS, CONF_COMPONENT_WB}) {
        DataConfSdkWrapper::setAnnonatorNameDisplayCtrl(Handle(), component, isShow);
    }
}

uint32_t DataLogicManager::IsShowAnnotatorName() {
    return m_stay->way.info.boolShowAnnotatorName;
}

/// The library knows annotators by number only, and asks which name to show beside their strokes.
void DataLogicManager::HandleAnnoNameRequset(const OkoMsgData& msg) {
    // The pointer is not const, because the name is written into the message's own payload, which
    // then serves as the answer.
    auto* name = Payload<tagCOMPT_ANNO_NAME_INFO>(msg);
    if (!name) return LOG(Error) << "param is null";
    // If nobody is found, the name stays as it came in the message, and the answer is sent all the
    // same.
    if (const auto annotator = FindAnnotator(name->userNo)) CopyText(name->name, annotator->name);
    DataConfSdkWrapper::SetAnnoNameDisplay(Handle(), CONF_COMPONENT_AS, *name);
}

// Gets from the library's number to a member in three steps: number to RTC user id, that to the
// user id, and that to the member record. Each step may fail, and each failure gives no value.
std::optional<tagQvoMemberInfo> DataLogicManager::FindAnnotator(uint64_t userNo) {
    const EngineId rtcUserId = NMXAdaptor::GetUserIdByUserNo(userNo);
    const uint32_t userId =
        rtcUserId.empty() ? 0 : ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(rtcUserId);
    // An unknown number ends here without an error in the log. The error below is for a user id
    // that is known but has no member record.
    if (userId == 0) return std::nullopt;
    tagQvoMemberInfo member{};
    if (GetMemberOrAudienceInfo(userId, &member)) return member;
    LOG(Error) << "GetMemberByUserId fail userid:" << userId;
    return std::nullopt;
}

// ---- The background that annotations may change ----

void DataLogicManager::SetEnableAnnonatorDynamicBackground(bool enable) {
    m_stay->way.info.boolAnnotatorDynamicBackground = enable;  // for the next conference
    Conf().join.SetEnableAnnonatorDynamicBackground(enable);
}

// Returns what SetAnnoDynamicBackgroundAbility stored last. The library is not asked.
int DataLogicManager::GetAnnoDynamicBackground(uint32_t* ability) {
    *ability = m_annoDynamicBackgroundAbility;
    LOG(Info) << "The AnnoDynamicBackgroundAbility is :" << *ability;
    return SDKERR_SUCCESS;
}

void DataLogicManager::SetAnnoDynamicBackgroundAbility(uint32_t ability) {
    LOG(Info) << "Get annoDynamicBackGroundAbility from DataConf: " << ability;
    // Stored before the callback is told, so a listener that calls GetAnnoDynamicBackground in
    // response gets the new value.
    m_annoDynamicBackgroundAbility = ability;
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnAnnoDynamicBackgroundNotify, ability);
}

// ---- Annotation on a layer of its own ----

int DataLogicManager::AttachIndWindow(QvoWindowHandle hwnd) {
    // The window cannot be exchanged while a share is being annotated. The old one stays in place
    // and the caller gets a failure.
    if (IsAnnoStatus()) {
        LOG(Warn) << "in anno status,ingore";
        return SDKERR_FAILED;
    }
    m_indAnnoHwnd = hwnd;
    LOG_VALUES(Info, m_indAnnoHwnd);
    return SDKERR_SUCCESS;
}

int DataLogicManager::StartIndAnno(const tagQvoIndStartAnnoInfo* info) {
    // The window is set before the library starts, and it stays set whatever the start returns.
    // StopIndAnno clears it.
    m_indAnnoHwnd = info->hwnd;
    LOG_VALUES(Info, m_indAnnoHwnd);
    // Value-initialised, so that fields not copied below do not hold random data.
    sorvik::nmx::SRTCIndAnnoParam param{};
    COPY_FIELDS(param, *info, width, height, ppix, ppiy, isSelf, userId);
    return static_cast<int>(NMXAdaptor::RtcStartIndAnno(param));
}

int DataLogicManager::StopIndAnno() {
    m_indAnnoHwnd = 0;
    return static_cast<int>(NMXAdaptor::RtcStopIndAnno(""));
}

// ---- Pages ----

void DataLogicManager::CreateNewPage(tagAuxComponentIID ciid, uint32_t docId, int32_t pageWidth,
                                     int32_t pageHeight, uint32_t* pageId) {
    DataConfSdkWrapper::CreateNewPage(Handle(), ciid, docId, pageWidth, pageHeight, pageId);
}

void DataLogicManager::DeletePage(tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId) {
    DataConfSdkWrapper::DeletePage(Handle(), ciid, docId, pageId);
}

void DataLogicManager::SetCurrentPage(tagAuxComponentIID ciid, uint32_t docId, uint32_t pageId,
                                      uint32_t sync) {
    DataConfSdkWrapper::SetCurrentPage(Handle(), ciid, docId, pageId, sync);
}

void DataLogicManager::GetCurrentPage(tagAuxComponentIID ciid, uint32_t docId, uint32_t* pageId) {
    DataConfSdkWrapper::GetCurrentPage(Handle(), ciid, docId, pageId);
}

void DataLogicManager::SetBgcolor(tagAuxComponentIID ciid, uint32_t bgColor) {
    DataConfSdkWrapper::SetBgcolor(Handle(), ciid, bgColor);
}

void DataLogicManager::SetPageBgcolor(const tagQvoBgColor* bgColor) {
    // A null colour is ignored without a log entry, and so is a null zoom in SetZoom.
    if (bgColor) DataConfSdkWrapper::DsSetPageBgcolor(Handle(), *bgColor);
}

void DataLogicManager::SetZoom(const tagQvoDsZoom* zoom) {
    if (zoom) DataConfSdkWrapper::DsSetZoom(Handle(), *zoom);
}

void DataLogicManager::SetWhiteboardCanvasSize(const tagQvoSize& size, uint32_t redraw) {
    Conf().board.SetWhiteboardCanvasSize(size, redraw);
}

void DataLogicManager::SetWhiteboardOrigin(int32_t x, int32_t y) {
    Conf().board.SetWhiteboardOrigin(x, y);
}

void DataLogicManager::GetWhiteboardPageInfo(tagQvoPageInfo* pageInfo) {
    if (!pageInfo) return LOG(Error) << "QvoPageInfo is null,GetWhiteboardPageInfo return!";
    Conf().board.GetWhiteboardPageInfo(pageInfo);
}

void DataLogicManager::FlushWhiteBoardData() {
    if (Conf().board.IsWhiteboardActive())
        DataConfSdkWrapper::FlushWitheBoardData(Handle(), CONF_COMPONENT_WB);
}

// The surface comes from the library as const and loses that only to fit the void** of the
// interface. Callers should treat the pixels as read-only.
void DataLogicManager::getWBSurfaceBMP(uint32_t* width, uint32_t* height, void** surface) {
    *surface = const_cast<void*>(DataConfSdkWrapper::getWBSurfaceBMP(Handle(), width, height));
}

// The locked variant goes together with UnlockWhiteboardSurface, which has to be called once the
// caller has finished with the pixels.
void DataLogicManager::getWBLockSurfaceBMP(uint32_t* width, uint32_t* height, void** surface) {
    *surface = const_cast<void*>(DataConfSdkWrapper::getWBLockSurfaceBMP(Handle(), width, height));
}

void DataLogicManager::UnlockWhiteboardSurface() {
    DataConfSdkWrapper::DsUnlockSurfacebmp(Handle());
}
