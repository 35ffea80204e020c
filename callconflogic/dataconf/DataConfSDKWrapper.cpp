/*
 * Puts the functions of the oko_conf library behind methods that take a conference's handle. With
 * a few exceptions the calls run through a Library object, which turns away handle 0, calls the
 * function and logs arguments and result under the name of the wrapper method. Settings go the
 * same way, as an id with a block of words, and GetParam reads them back into a zeroed value. Two
 * things are remembered between calls: whether the library is initialised, and which handles are
 * held until ReleaseHandle. The whiteboard methods work on documents and pages with the component
 * fixed, while those further down take the component from the caller.
 */
#include "dataconf/DataConfSDKWrapper.h"

#include <set>
#include <source_location>
#include <string_view>
#include <type_traits>

#include "oko_conf_sdk/messages.h"
#include "qvo/result_codes.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/LogValues.h"

namespace {

constexpr uint32_t kWhiteBoard = CONF_COMPONENT_WB;

bool s_isInitialised = false;
// Allocated once and never freed, so it can still be used while static objects are destroyed. Hold
// adds a handle, ReleaseHandle takes it out.
std::set<uint32_t>& s_heldHandles = *new std::set<uint32_t>;  // of conferences that are not released

/// Adds an argument to the text for the log. Records and pointers for answers are left out.
template <class Value>
void AppendArgument(std::string& text, const Value& value) {
    // Numbers of all kinds go through std::to_string, a bool as 1 or 0, so the arguments 7 and
    // true are logged as 7, 1.
    if constexpr (std::is_arithmetic_v<Value>) {
        text += std::to_string(value) + ", ";
    } else if constexpr (std::is_same_v<Value, const char*>) {
        text += LogStream::FilterWord(value ? value : "") + ", ";
    }
}
template <class... Values>
std::string ArgumentsText(const Values&... values) {
    std::string text;
    (AppendArgument(text, values), ...);
    return text;
}

/// Calls the library. The log names the function that has made this object.
class Library {
public:
    // The default argument is evaluated where the object is made, so each wrapper method writes
    // Library() itself; a shared helper that made the object would put its own name in the log.
    explicit Library(std::source_location where = std::source_location::current()) : m_where(where) {}

    // type_identity_t keeps the arguments out of deduction, so the parameter types come from the
    // library function alone. That lets a caller pass a braced list, as annoHitTestRect does for
    // its rectangle, or a bool where a number is expected.
    template <class... Params>
    int Call(int (*request)(Params...), std::type_identity_t<Params>... args) const {
        // A call without a conference ends here, unlogged, and leaves the caller's answer
        // variables as they were, which is why wrappers that return an answer zero it first.
        if (LacksConference(args...)) return SDKERR_CONF_NOT_EXIST;
        const int result = request(args...);
        LOG_AT(m_where, Info) << "args: " << ArgumentsText(args...) << "ret = " << result;
        return result;
    }
    int SetParam(uint32_t handle, uint32_t id, uint32_t value) const {
        return SetParam(handle, id, std::span(&value, 1));
    }
    int SetParam(uint32_t handle, uint32_t id, std::span<uint32_t> words) const {
        if (handle == 0) return SDKERR_CONF_NOT_EXIST;
        // The library gets the size in bytes: three words give 12. Of a longer block only the
        // first word is logged, and an empty one would be logged as value 0.
        const auto size = static_cast<uint32_t>(words.size_bytes());
        const int result = oko_conf_as_setparam(handle, {id, size, words.data()});
        LOG_AT(m_where, Info) << "id: " << id << ", value: " << (words.empty() ? 0 : words[0])
                              << ", ret = " << result;
        return result;
    }

private:
    /// The first argument of most operations is a conference's handle, which is 0 while there is no
    /// conference.
    static bool LacksConference(uint32_t handle, const auto&...) { return handle == 0; }
    // Chosen when the first argument is not a handle, as with the path in SetLogPath, or when
    // there is none, as in UnInit. The other overload is the closer match for a uint32_t.
    static bool LacksConference(const auto&...) { return false; }

    std::source_location m_where;
};

/// Returns zero if the library does not know the parameter.
template <class Value>
Value GetParam(uint32_t handle, uint32_t id) {
    // Zeroed first, because the library's result code is not looked at. Value must have the size
    // and layout that the library uses for this id, as it is filled in as raw memory.
    Value value{};
    if (handle == 0) return value;
    oko_conf_as_getparam(handle, {id, sizeof value, &value});
    return value;
}

tagOkoDisplayInfo ConvertQvoDisplayInfo(const tagQvoDisplayInfo& source) {
    tagOkoDisplayInfo display{};
    COPY_FIELDS(display, source, id, name, rotation, width, height, densityDPI, foldState);
    LOG(Info) << "id: " << display.id << ", name: " << LogStream::FilterWord(display.name)
              << ", width: " << display.width << ", height: " << display.height
              << ", rotation: " << display.rotation << ", densityDPI: " << display.densityDPI
              << ", foldState: " << display.foldState;
    return display;
}

tagOkoStartAnnoInfo ConvertAnnoInfo(const tagQvoIndStartAnnoInfo& source) {
    tagOkoStartAnnoInfo info{};
    COPY_FIELDS(info, source, width, height, ppix, ppiy, userNo, hwnd);
    return info;
}

}  // namespace

// ---- The library ----

int DataConfSdkWrapper::Init(const std::string& logPath, uint8_t logLevel) {
    constexpr uint32_t kVersion = 1;
    tagOkoConfInitInfo info{};
    info.version = kVersion;
    info.flag = 1;
    for (uint8_t& level : info.logLevel) level = logLevel;
    CopyText(info.logPath, logPath);
    info.initValue1 = 0x5400;
    info.initValue4 = 2;
    // The version goes in twice, in the record and as the first argument. Only result 0 sets the
    // flag that IsInitialised returns, so a later Init that fails clears it.
    const int result = Library().Call(oko_conf_init, kVersion, info);
    s_isInitialised = result == 0;
    return result;
}

void DataConfSdkWrapper::UnInit() {
    Library().Call(oko_conf_uninit);
    s_isInitialised = false;
}

bool DataConfSdkWrapper::IsInitialised() {
    return s_isInitialised;
}

void DataConfSdkWrapper::SetLogPath(const std::string& path) {
    Library().Call(oko_conf_set_log_path, path.c_str());
}

// ---- A conference ----

void DataConfSdkWrapper::LoadComponent(uint32_t handle) {
    Library().Call(oko_conf_load_component, handle, CONF_COMPONENT_ALL);
}

void DataConfSdkWrapper::RegComponentCallback(uint32_t handle, DataConfDataCallback callback) {
    // The same callback serves all three components. Results are only logged, so one failed
    // registration does not keep the others from being made.
    for (const uint32_t ciid : {CONF_COMPONENT_AS, CONF_COMPONENT_WB, CONF_COMPONENT_BASE}) {
        Library().Call(oko_conf_reg_component_callback, handle, ciid, callback);
    }
}

int DataConfSdkWrapper::RegRecordCallback(uint32_t handle, OkoConfRecordCallback callback) {
    const int shareResult = Library().Call(oko_conf_reg_record_callback, handle, CONF_COMPONENT_AS, callback);
    const int whiteBoardResult =
        Library().Call(oko_conf_reg_record_callback, handle, CONF_COMPONENT_WB, callback);
    // Both registrations are tried before either result counts. With 5 and 0 the caller gets 5,
    // with 0 and 7 it gets 7, and with 5 and 7 the first wins, so 0 means that both succeeded.
    return shareResult ? shareResult : whiteBoardResult;
}

int DataConfSdkWrapper::Heart(uint32_t handle) {
    return Library().Call(oko_conf_heart, handle);
}

void DataConfSdkWrapper::ReleaseHandle(uint32_t handle) {
    // The prepared share goes first, while the handle still names a conference.
    ReleasePreparedDataShare(handle);
    Library().Call(oko_conf_release, handle);
    // IsHeld turns false only here, after the library was asked to let go of the conference, and
    // it does so even if the release returned an error.
    s_heldHandles.erase(handle);
}
void DataConfSdkWrapper::Hold(uint32_t handle) {
    s_heldHandles.insert(handle);
}
bool DataConfSdkWrapper::IsHeld(uint32_t handle) {
    return s_heldHandles.contains(handle);
}

void DataConfSdkWrapper::UpdateConfRunningMode(uint32_t handle, uint32_t confRunningMode) {
    Library().SetParam(handle, AS_PARAM_CONF_RUNNING_MODE, confRunningMode);
}

void DataConfSdkWrapper::SetParam(uint32_t handle, uint32_t id, uint32_t value) {
    Library().SetParam(handle, id, value);
}

int DataConfSdkWrapper::SetRecvMaxBandwidth(uint32_t handle, uint32_t bandwidth) {
    return Library().Call(oko_conf_set_max_recv_band_width, handle, bandwidth);
}

void DataConfSdkWrapper::AdjustCpuLevel(uint32_t handle, uint32_t level, uint32_t* result) {
    // The answer record starts at zero, so the caller's result is written in every case and is 0
    // if there is no conference. The pointer must not be null.
    tagOkoCpuLevelResult answer{};
    Library().Call(oko_conf_adjust_cpu_level, handle, level, &answer);
    *result = answer.level;
}

int DataConfSdkWrapper::SetOperateToken(uint32_t handle, uint32_t userId, uint8_t operType,
                                        uint32_t tokenType) {
    // Called directly, so handle 0 is not turned away here but goes to the library, and the line
    // below does the logging.
    const int ret = oko_conf_operate_token(handle, userId, operType, tokenType, 0, 0);
    LOG_VALUES(Info, userId, uint32_t{operType}, tokenType, ret);
    return ret;
}

// ---- Sending ----

int DataConfSdkWrapper::PrepareDataShare(uint32_t handle, const tagQvoPrepareDataShareInfo& info) {
    tagOkoPrepareDataShareInfo share{};
    COPY_FIELDS(share, info, bShareAudio, bQualityFirst, pickerStyle, bSelectDisplay, windowId, windowName,
                bUseSurfaceMode, values);
    share.displayInfo = ConvertQvoDisplayInfo(info.displayInfo);
    // Without an array the count is forced to 0, so that the library is not told of entries that
    // are not there: null values with a valueCount of 4 give 0.
    share.valueCount = info.values ? info.valueCount : 0;
    return Library().Call(oko_conf_prepare_data_share_info, handle, share);
}

int DataConfSdkWrapper::ReleasePreparedDataShare(uint32_t handle) {
    return Library().Call(oko_conf_release_prepared_data_share_info, handle);
}

int DataConfSdkWrapper::UpdateDisplayInfo(uint32_t handle, const tagQvoDisplayInfo& display) {
    return Library().Call(oko_conf_update_display_info, handle, ConvertQvoDisplayInfo(display));
}

int DataConfSdkWrapper::StartASShare(uint32_t handle) {
    // The capture type is taken from the configuration at each start and set before the share
    // begins, so that capturing starts with it.
    SetCaptureType(handle, Cfg(CFG_CAPTURE_TYPE));
    return Library().Call(oko_conf_as_start, handle);
}

int DataConfSdkWrapper::StopASShare(uint32_t handle) {
    return Library().Call(oko_conf_as_stop, handle);
}

int DataConfSdkWrapper::SetShareType(uint32_t handle, uint32_t shareType) {
    return Library().Call(oko_conf_as_set_sharetype, handle, shareType);
}

int DataConfSdkWrapper::SetSharingDisplay(uint32_t handle, uint32_t index) {
    return Library().Call(oko_conf_as_set_sharing_display, handle, index);
}

int DataConfSdkWrapper::SetSharingAppHwnd(uint32_t handle, QvoWindowHandle shareHwnd, bool isShared) {
    return Library().Call(oko_conf_as_setsharingapp, handle, shareHwnd, isShared);
}

int DataConfSdkWrapper::SetCameraInfo(uint32_t handle, const tagOkoShareCamera& camera) {
    // Bypasses Library::Call: only failures are logged, and handle 0 reaches the library.
    const int result = oko_conf_as_set_sharing_camera(handle, camera);
    if (result != 0) LOG(Error) << "oko_conf_as_set_sharing_camera failed: " << result;
    return result;
}

int DataConfSdkWrapper::AsGetSharingCamera(uint32_t handle, tagOkoShareCamera* camera) {
    return Library().Call(oko_conf_as_get_sharing_camera, handle, camera);
}

int DataConfSdkWrapper::SetSkipPrivacyWindow(uint32_t handle, const std::vector<QvoWindowHandle>& windows) {
    return Library().Call(oko_conf_set_skip_privacy_window, handle, windows.data(),
                          static_cast<uint32_t>(windows.size()));
}

std::vector<tagOkoAppWndInfo> DataConfSdkWrapper::GetApplist(uint32_t handle) {
    constexpr uint32_t kUsualCount = 128;
    std::vector<tagOkoAppWndInfo> windows;
    uint32_t count = kUsualCount;
    // count goes in as the room in the array and comes back as the number of windows. If 90 are
    // reported, the first round of 128 is enough and the list is cut to 90; if 200 are, a second
    // round asks again with 200 entries. An error sets count to 0, which ends the loop and returns
    // an empty list.
    while (windows.size() < count) {
        windows.assign(count, {});
        if (Library().Call(oko_conf_as_getapplist, handle, windows.data(), &count) != 0) count = 0;
        LOG(Info) << "*pappcount = " << count;
    }
    windows.resize(count);
    return windows;
}

int DataConfSdkWrapper::ChangeResolution(uint32_t handle, uint32_t width, uint32_t height) {
    constexpr uint32_t kBitsPerPixel = 32;
    return Library().Call(oko_conf_as_resolution_changed, handle, width, height, kBitsPerPixel);
}

void DataConfSdkWrapper::FlushScreendata(uint32_t handle) {
    Library().Call(oko_conf_as_flush_screendata, handle);
}

void DataConfSdkWrapper::SetDataDotFeq(uint32_t handle, uint32_t frequency) {
    Library().Call(oko_conf_as_set_data_dot_frequence, handle, frequency);
}

int DataConfSdkWrapper::AsSetCaptureTrace(uint32_t handle, bool enable) {
    return Library().Call(oko_conf_as_set_capture_trace, handle, enable);
}

void DataConfSdkWrapper::SetCaptureType(uint32_t handle, uint32_t captureType) {
    Library().SetParam(handle, AS_PARAM_CAPTURE_TYPE, captureType);
}

void DataConfSdkWrapper::SetDataConfCodec(uint32_t handle, uint32_t dataCodec) {
    Library().SetParam(handle, AS_PARAM_DATA_CODEC, dataCodec);
}

void DataConfSdkWrapper::SetShareStrategy(uint32_t handle, uint32_t shareStrategy) {
    Library().SetParam(handle, AS_PARAM_SHARE_STRATEGY, shareStrategy);
}

void DataConfSdkWrapper::SetShareAudio(uint32_t handle, bool enable) {
    Library().SetParam(handle, AS_PARAM_SHARE_AUDIO, enable);
}

void DataConfSdkWrapper::SetEnableReportShareContent(uint32_t handle, uint32_t enable) {
    Library().SetParam(handle, AS_PARAM_REPORT_SHARE_CONTENT, enable);
}

void DataConfSdkWrapper::SetEnableFilterMsKeyFrameReq(uint32_t handle, bool enable) {
    Library().SetParam(handle, AS_PARAM_FILTER_KEYFRAME_REQ, enable);
}

int DataConfSdkWrapper::SetForbiddenScreenShot(uint32_t handle, bool isForbidden) {
    return Library().SetParam(handle, AS_PARAM_FORBIDDEN_SCREEN_SHOT, isForbidden);
}

void DataConfSdkWrapper::setAppShareBgColor(uint32_t handle) {
    constexpr uint32_t kGrey = 0x808080;
    // Two settings under the same id, each of three words or 12 bytes, need two calls; the log
    // tells them apart by the first word, 0 and then 1.
    uint32_t colors[][3] = {{0, 0, kGrey}, {1, 0, 0}};
    for (auto& color : colors) Library().SetParam(handle, AS_PARAM_BG_COLOR, color);
}

// ---- Casting from another device ----

int DataConfSdkWrapper::SetShareRole(uint32_t handle, uint32_t isViewer) {
    // The library's flag has the opposite sense: isViewer 0 is passed as true, and 1 or more as
    // false.
    return Library().Call(oko_conf_set_share_role, handle, isViewer == 0);
}

int DataConfSdkWrapper::SetEncoderMethod(uint32_t handle, uint32_t method) {
    return Library().Call(oko_conf_set_encoder_method, handle, method);
}

void DataConfSdkWrapper::SetCameraCastType(uint32_t handle, uint32_t castType) {
    Library().SetParam(handle, AS_PARAM_CAMERA_CAST_TYPE, castType);
}

void DataConfSdkWrapper::SetCameraDeviceType(uint32_t handle, uint32_t deviceType) {
    Library().SetParam(handle, AS_PARAM_CAMERA_DEVICE_TYPE, deviceType);
}

// ---- Receiving ----

int DataConfSdkWrapper::AttachHwnd(uint32_t handle, QvoWindowHandle hwnd, uint32_t renderMode) {
    const int result = Library().Call(oko_conf_as_attach, handle, kShareViewChannel, hwnd, renderMode);
    // Set after each attempt to attach, even a failed one; the caller gets the result of the
    // attaching. DetachHwnd does not set the mode back.
    setConfMode(handle, 1);
    return result;
}

void DataConfSdkWrapper::DetachHwnd(uint32_t handle) {
    Library().Call(oko_conf_as_detach, handle, kShareViewChannel);
}

int DataConfSdkWrapper::setTransparentWindow(uint32_t handle, QvoWindowHandle hwnd, bool isTransparent) {
    return Library().Call(oko_conf_as_set_transparentwindow, handle, hwnd, isTransparent);
}

void DataConfSdkWrapper::setConfMode(uint32_t handle, uint32_t confMode) {
    Library().SetParam(handle, AS_PARAM_CONF_MODE, confMode);
}

void DataConfSdkWrapper::setASRenderViewSize(uint32_t handle, uint32_t width, uint32_t height) {
    uint32_t size[] = {width, height};
    Library().SetParam(handle, AS_PARAM_RENDER_VIEW_SIZE, size);
}

void DataConfSdkWrapper::SetViewAspectRatio(uint32_t handle, uint32_t viewAspectRatio) {
    Library().SetParam(handle, AS_PARAM_VIEW_ASPECT_RATIO, viewAspectRatio);
}

int DataConfSdkWrapper::AsViewUpdataDataEx(uint32_t handle, const tagQvoViewDataInfo& info) {
    // Bound as an array of exactly six, so the code stops compiling if the record's array changes
    // its length, instead of leaving values out.
    const uint32_t(&values)[6] = info.values;
    return Library().Call(oko_conf_as_view_updata_data_ex, handle, values[0], values[1], values[2], values[3],
                          values[4], values[5]);
}

float DataConfSdkWrapper::GetAsViewFactor(uint32_t handle) {
    // The library gives this factor as a double; asking with a float would pass the wrong size. It
    // is 0 when there is no conference, so a caller must check before dividing by it.
    return static_cast<float>(GetParam<double>(handle, AS_PARAM_VIEW_FACTOR));
}

uint32_t DataConfSdkWrapper::GetRemotePPIVal(uint32_t handle, float* ppiX, float* ppiY) {
    constexpr double kTwipsPerInch = 1440.0;
    constexpr uint32_t kTwipsAt96Ppi = 15;  // for a screen that does not tell its value
    const auto twips = GetParam<uint32_t>(handle, AS_PARAM_REMOTE_PPI);
    // One word holds twips per pixel, x in the lower and y in the upper half, and 1440 twips make
    // an inch. 0x000F000C has x 12 and y 15, so the answers are 1440 / 12 = 120 and 1440 / 15 = 96
    // pixels per inch.
    const uint32_t x = twips & 0xFFFF;
    const uint32_t y = twips >> 16;
    *ppiX = static_cast<float>(kTwipsPerInch / (x != 0 ? x : kTwipsAt96Ppi));
    *ppiY = static_cast<float>(kTwipsPerInch / (y != 0 ? y : kTwipsAt96Ppi));
    // The raw word is returned, so 0 tells the caller that the 96 pixels per inch in both answers
    // are the assumed value.
    return twips;
}

void DataConfSdkWrapper::getPaintProp(uint32_t handle, float* scale, int32_t* offsetX, int32_t* offsetY) {
    // Mirrors the 8 bytes that the library fills in: a float and two 16-bit offsets. The order and
    // the types of the fields must stay; the offsets are widened only in the answers.
    struct Paint {
        float scale;
        int16_t offsetX;
        int16_t offsetY;
    };
    const auto paint = GetParam<Paint>(handle, AS_PARAM_PAINT_PROP);
    *scale = paint.scale;
    *offsetX = paint.offsetX;
    *offsetY = paint.offsetY;
}

void DataConfSdkWrapper::setPaintProp(uint32_t handle, uint32_t isDrawOrigin, int16_t offsetX,
                                      int16_t offsetY) {
    // Writing uses another layout than getPaintProp reads: a flag, then both offsets in one word,
    // x in the lower half. The casts to uint16_t stop the sign of x from spilling into y: -1 and 2
    // give 0x0002FFFF, whereas a sign-extended -1 would fill all 32 bits.
    uint32_t paint[] = {isDrawOrigin,
                        static_cast<uint16_t>(offsetX) | uint32_t{static_cast<uint16_t>(offsetY)} << 16};
    Library().SetParam(handle, AS_PARAM_PAINT_PROP, paint);
}

void DataConfSdkWrapper::GetShareRenderScaleOffset(uint32_t handle, float* scaleX, float* scaleY,
                                                   int32_t* offsetX, int32_t* offsetY) {
    struct ScaleOffset {
        float scaleX;
        float scaleY;
        int16_t offsetX;
        int16_t offsetY;
    };
    const auto view = GetParam<ScaleOffset>(handle, AS_PARAM_RENDER_SCALE_OFFSET);
    *scaleX = view.scaleX;
    *scaleY = view.scaleY;
    *offsetX = view.offsetX;
    *offsetY = view.offsetY;
}

void DataConfSdkWrapper::GetQosData(uint32_t handle, tagOkoShareQos* qos) {
    *qos = GetParam<tagOkoShareQos>(handle, AS_PARAM_QOS);
    LOG(Info) << "dwByteRate = " << qos->byteRate;
}

// ---- Remote control ----

namespace {
enum ControlAction : uint32_t { kRelease = 0, kGrant = 1, kReject = 4 };
}

int DataConfSdkWrapper::RequestRemoteControl(uint32_t handle) {
    // Asks on the user's own behalf, so no attendee is named; the three methods below act on the
    // attendee given by dataUserId.
    return Library().Call(oko_conf_as_request_privilege, handle, kPrivilegeControl);
}

int DataConfSdkWrapper::GrantRemoteControlRightToAttendee(uint32_t handle, uint32_t dataUserId,
                                                          bool isGrant) {
    // Taking the right away is the same as releasing it: with isGrant false this makes the same
    // call as ReleaseRemoteControl.
    const ControlAction action = isGrant ? kGrant : kRelease;
    return Library().Call(oko_conf_as_set_privilege, handle, dataUserId, kPrivilegeControl, action);
}

int DataConfSdkWrapper::ReleaseRemoteControl(uint32_t handle, uint32_t dataUserId) {
    return Library().Call(oko_conf_as_set_privilege, handle, dataUserId, kPrivilegeControl, kRelease);
}

int DataConfSdkWrapper::RejectRemoteControl(uint32_t handle, uint32_t dataUserId) {
    return Library().Call(oko_conf_as_set_privilege, handle, dataUserId, kPrivilegeControl, kReject);
}

int DataConfSdkWrapper::sendDataConfWndMsg(uint32_t handle, uint32_t message, uintptr_t wParam,
                                           intptr_t lParam, void* data, uint32_t length) {
    // Not logged: the user's keys.
    return oko_conf_as_inputwndmsg(handle, message, wParam, lParam, data, length);
}

// ---- The whiteboard's document and its pages ----

uint32_t DataConfSdkWrapper::createWBNewDoc(uint32_t handle) {
    uint32_t docId = 0;
    Library().Call(oko_conf_ds_new_doc, handle, kWhiteBoard, &docId);
    return docId;
}

void DataConfSdkWrapper::deleteWBDoc(uint32_t handle, uint32_t docId) {
    Library().Call(oko_conf_ds_delete_doc, handle, kWhiteBoard, docId);
}

uint32_t DataConfSdkWrapper::createWBNewPage(uint32_t handle, uint32_t docId, uint32_t width,
                                             uint32_t height) {
    uint32_t pageId = 0;
    CreateNewPage(handle, kWhiteBoard, docId, width, height, &pageId);
    return pageId;
}

int DataConfSdkWrapper::setWBCurrentPage(uint32_t handle, uint32_t docId, uint32_t pageId, uint32_t sync) {
    return Library().Call(oko_conf_ds_set_current_page, handle, kWhiteBoard, docId, pageId, sync);
}

void DataConfSdkWrapper::setWBPageBgColor(uint32_t handle, uint32_t docId, uint32_t pageId, uint32_t color) {
    DsSetPageBgcolor(handle, {kWhiteBoard, docId, pageId, color, 1});
}

int DataConfSdkWrapper::setWBPageOrg(uint32_t handle, uint32_t docId, uint32_t pageId,
                                     const tagQvoPoint& origin) {
    return Library().Call(oko_conf_ds_set_page_origin, handle, kWhiteBoard, docId, pageId, origin.x, origin.y,
                          0, 0);
}

int DataConfSdkWrapper::setWBZoomInfo(uint32_t handle, uint32_t docId) {
    constexpr uint32_t kByPercent = 5;
    // Same library call as in DsSetZoom, with zoomType 5, 100 percent, 0 for reserved1 and sync 1.
    return Library().Call(oko_conf_ds_set_zoom, handle, kWhiteBoard, docId, kByPercent, 100, 0, 1);
}

void DataConfSdkWrapper::SetWBBgColor(uint32_t handle, uint32_t color) {
    SetBgcolor(handle, kWhiteBoard, color);
}

int DataConfSdkWrapper::SetWBCanvasSize(uint32_t handle, const tagQvoSize& size, uint32_t redraw) {
    return Library().Call(oko_conf_ds_set_canvas_size, handle, kWhiteBoard, size.width, size.height, redraw);
}

tagOkoPageInfo DataConfSdkWrapper::getWBPageInfo(uint32_t handle, uint32_t docId, uint32_t pageId) {
    tagOkoPageInfo info{};
    Library().Call(oko_conf_ds_get_pageinfo, handle, kWhiteBoard, docId, pageId, &info);
    return info;
}

const void* DataConfSdkWrapper::getWBSurfaceBMP(uint32_t handle, uint32_t* width, uint32_t* height) {
    // Library::Call returns an int and cannot carry a pointer, so handle 0 is checked here. In
    // that case the answer is null and width and height are not written.
    return handle ? oko_conf_ds_get_surfacebmp(handle, kWhiteBoard, width, height) : nullptr;
}

const void* DataConfSdkWrapper::getWBLockSurfaceBMP(uint32_t handle, uint32_t* width, uint32_t* height) {
    // The surface stays locked until DsUnlockSurfacebmp is called, so each successful lock needs
    // one.
    return handle ? oko_conf_ds_lock_surfacebmp(handle, kWhiteBoard, width, height) : nullptr;
}

int DataConfSdkWrapper::DsUnlockSurfacebmp(uint32_t handle) {
    return Library().Call(oko_conf_ds_unlock_surfacebmp, handle, kWhiteBoard);
}

int DataConfSdkWrapper::saveWBDocPicture(uint32_t handle, uint32_t docId, uint32_t pageId,
                                         const std::string& path) {
    return Library().Call(oko_conf_ds_saveas_picture, handle, kWhiteBoard, docId, pageId, path.c_str());
}

int DataConfSdkWrapper::SaveWBAnnoPicEx(uint32_t handle, uint32_t docId, uint32_t pageId,
                                        const tagAuxAnnoWaterMarkItem& picture) {
    tagOkoSavePictureInfo info{};
    COPY_FIELDS(info, picture, value1, value2, value3, value4, value5, value6);
    return Library().Call(oko_conf_ds_saveas_pictureex, handle, kWhiteBoard, docId, pageId, picture.path,
                          info);
}

// ---- Documents of any component ----

void DataConfSdkWrapper::CreateNewPage(uint32_t handle, uint32_t ciid, uint32_t docId, uint32_t width,
                                       uint32_t height, uint32_t* pageId) {
    Library().Call(oko_conf_ds_new_page, handle, ciid, docId, width, height, pageId);
    // Reads the page id even if the call was turned away, so pageId must point to an initialised
    // variable, as it does in createWBNewPage.
    LOG_VALUES(Info, *pageId);
}

void DataConfSdkWrapper::DeletePage(uint32_t handle, uint32_t ciid, uint32_t docId, uint32_t pageId) {
    Library().Call(oko_conf_ds_delete_page, handle, ciid, docId, pageId);
}

void DataConfSdkWrapper::GetCurrentPage(uint32_t handle, uint32_t ciid, uint32_t docId, uint32_t* pageId) {
    Library().Call(oko_conf_ds_get_current_page, handle, ciid, docId, pageId);
}

void DataConfSdkWrapper::SetCurrentPage(uint32_t handle, uint32_t ciid, uint32_t docId, uint32_t pageId,
                                        uint32_t sync) {
    Library().Call(oko_conf_ds_set_current_page, handle, ciid, docId, pageId, sync);
}

int DataConfSdkWrapper::SetBgcolor(uint32_t handle, uint32_t ciid, uint32_t color) {
    return Library().Call(oko_conf_ds_set_bgcolor, handle, ciid, color);
}

void DataConfSdkWrapper::DsSetDispMode(uint32_t handle, uint32_t ciid, uint32_t dispMode) {
    Library().Call(oko_conf_ds_set_dispmode, handle, ciid, dispMode);
}

void DataConfSdkWrapper::DsSetPageBgcolor(uint32_t handle, const tagQvoBgColor& info) {
    Library().Call(oko_conf_ds_set_page_bgcolor, handle, info.ciid, info.docId, info.pageId, info.color,
                   info.sync);
}

void DataConfSdkWrapper::DsSetZoom(uint32_t handle, const tagQvoDsZoom& info) {
    Library().Call(oko_conf_ds_set_zoom, handle, info.ciid, info.docId, info.zoomType, info.zoomPercent,
                   info.reserved1, info.sync);
}

void DataConfSdkWrapper::FlushWitheBoardData(uint32_t handle, uint32_t ciid) {
    Library().Call(oko_conf_ds_flush_current_page, handle, ciid);
}

// ---- Annotation ----

int DataConfSdkWrapper::beginAnnotation(uint32_t handle) {
    return Library().Call(oko_conf_as_begin_annotation, handle);
}

int DataConfSdkWrapper::endAnnotation(uint32_t handle) {
    return Library().Call(oko_conf_as_end_annotation, handle);
}

void DataConfSdkWrapper::createAnnoStart(uint32_t handle, const AnnoPage& page, const tagQvoPoint& point) {
    constexpr uint32_t kFreehand = 12;
    // A stroke takes three steps in this order: createAnnoStart with its first point,
    // AnnotationCreateUpdate for each further point and createAnnoDone to finish it. Only the
    // first step names the document and the page.
    Library().Call(oko_conf_annotation_create_start, handle, page.ciid, page.docId, page.pageId, kFreehand, 1,
                   point.x, point.y);
}

int DataConfSdkWrapper::AnnotationCreateUpdate(uint32_t handle, uint32_t ciid, const tagQvoPoint& point) {
    return oko_conf_annotation_create_update(handle, ciid, {point.x, point.y});  // not logged: too many
}

void DataConfSdkWrapper::createAnnoDone(uint32_t handle, uint32_t ciid) {
    // The library hands out the new annotation's id through a pointer; it is not passed on to the
    // caller.
    uint32_t annoId = 0;
    Library().Call(oko_conf_annotation_create_done, handle, ciid, 0, &annoId);
}

void DataConfSdkWrapper::deleteAnnotation(uint32_t handle, const AnnoPage& page,
                                          std::span<const uint32_t> annoIds) {
    Library().Call(oko_conf_annotation_delete, handle, page.ciid, page.docId, page.pageId, annoIds.data(),
                   static_cast<uint32_t>(annoIds.size()));
}

void DataConfSdkWrapper::ClearAnnotation(uint32_t handle, const AnnoPage& page) {
    Library().Call(oko_conf_annotation_clear, handle, page.ciid, page.docId, page.pageId);
}

std::span<const uint32_t> DataConfSdkWrapper::AnnoHitTestLine(uint32_t handle, const AnnoPage& page,
                                                              const tagQvoHitTestLineParam& line,
                                                              uint32_t userId) {
    const uint32_t* ids = nullptr;
    uint32_t count = 0;
    // The library sets ids to a list of its own; the span returned only views it and copies
    // nothing, so it lasts no longer than that list.
    Library().Call(oko_conf_annotation_hittest_line, handle, page.ciid, page.docId, page.pageId, line.startX,
                   line.startY, line.endX, line.endY, line.hitMode, userId, &ids, &count);
    // If the library gives no list, a left-over count is ignored, so the span never claims entries
    // behind a null pointer.
    return {ids, ids ? count : 0};
}

std::span<const uint32_t> DataConfSdkWrapper::annoHitTestRect(uint32_t handle, const AnnoPage& page,
                                                              const tagQvoHitTestRectParam& rect,
                                                              uint32_t userId) {
    const uint32_t* ids = nullptr;
    uint32_t count = 0;
    // The inner braces build the library's rectangle in the order left, top, right, bottom. As in
    // AnnoHitTestLine, the result views the library's list.
    Library().Call(oko_conf_annotation_hittest_rect, handle, page.ciid, page.docId, page.pageId,
                   {rect.left, rect.top, rect.right, rect.bottom}, rect.hitMode, userId, &ids, &count);
    return {ids, ids ? count : 0};
}

uint32_t DataConfSdkWrapper::isExistAnnoDets(uint32_t handle, uint32_t ciid) {
    uint32_t isExist = 0;
    Library().Call(oko_conf_annotation_is_exist_anno_dets, handle, ciid, &isExist);
    return isExist;
}

void DataConfSdkWrapper::setAnnoPenAttr(uint32_t handle, uint32_t ciid, const tagOkoAnnoPen& pen) {
    constexpr uint32_t kPenType = 1;
    // The library gives back the former pen in this record, which is dropped; the same goes for
    // the brush in AnnotationSetBrush.
    tagOkoAnnoPen old{};
    Library().Call(oko_conf_annotation_set_pen, handle, ciid, kPenType, pen, &old);
}

int DataConfSdkWrapper::AnnotationSetBrush(uint32_t handle, uint32_t ciid, uint32_t value1, uint32_t value2) {
    tagOkoAnnoBrush old{};
    return Library().Call(oko_conf_annotation_set_brush, handle, ciid, value1, value2, &old);
}

void DataConfSdkWrapper::setAnnonatorNameDisplayCtrl(uint32_t handle, uint32_t ciid, uint32_t isDisplay) {
    Library().Call(oko_conf_annotation_set_annoname_display_ctrl, handle, ciid, isDisplay);
}

void DataConfSdkWrapper::SetAnnoNameDisplay(uint32_t handle, uint32_t ciid,
                                            const tagCOMPT_ANNO_NAME_INFO& name) {
    Library().Call(oko_conf_annotation_add_annot_name, handle, ciid, name);
}

void DataConfSdkWrapper::RegCustomType(uint32_t handle, uint32_t ciid) {
    constexpr uint32_t kTypes[] = {0x300000, 0x380001, 0xA0002};
    // The number of types, 3, is passed twice; both are taken from the array and so follow when a
    // type is added.
    Library().Call(oko_conf_annotation_reg_customer_type, handle, ciid, kTypes, std::size(kTypes),
                   std::size(kTypes));
}

int DataConfSdkWrapper::saveAnnoPic(uint32_t handle, const std::string& path) {
    return Library().Call(oko_conf_as_save, handle, path.c_str());
}

int DataConfSdkWrapper::AsSetparam(uint32_t handle) {
    // The empty braces select the overload that takes one number, since they match a uint32_t more
    // closely than a span, so the setting goes out as a single word 0 of 4 bytes.
    return Library().SetParam(handle, AS_PARAM_REFRESH, {});
}

void DataConfSdkWrapper::SetDynaicAnnoBackGroundParam(uint32_t handle) {
    Library().SetParam(handle, AS_PARAM_DYNAMIC_ANNO_BG, 1);
}

void DataConfSdkWrapper::SetEnableAnnonatorDynamicBackground(uint32_t handle, bool enable) {
    Library().SetParam(handle, AS_PARAM_ANNOTATOR_DYNAMIC_BG, enable);
}

// ---- Annotation on a layer of its own ----

int DataConfSdkWrapper::StartAuxAnno(uint32_t handle, const tagQvoIndStartAnnoInfo& info) {
    return Library().Call(oko_conf_as_begin_annotation_new, handle, ConvertAnnoInfo(info));
}

int DataConfSdkWrapper::StartIndAnno(uint32_t handle, const tagQvoIndStartAnnoInfo& info) {
    // The user's own layer starts a new share, while another's is opened for receiving with the
    // given width and height. If this step fails, its error is returned and annotation is not
    // begun.
    const int ret = info.isSelf ? Library().Call(oko_conf_as_start_new, handle)
                                : Library().Call(oko_conf_as_recv_start, handle, info.width, info.height);
    return ret != 0 ? ret : StartAuxAnno(handle, info);
}

int DataConfSdkWrapper::StopIndAnno(uint32_t handle) {
    // Undoes StartIndAnno in reverse, annotation before the share. The result of endAnnotation is
    // only logged; the caller gets that of StopASShare.
    endAnnotation(handle);
    return StopASShare(handle);
}
