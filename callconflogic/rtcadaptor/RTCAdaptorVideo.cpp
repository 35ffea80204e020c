// RTCAdaptor: the user's own video, and which videos of participants are received, in which quality, and in
// which windows.

#include <array>
#include <span>
#include <vector>

#include "nmxadaptor/WatchLevels.h"
#include "people/DeviceDetails.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "rtcadaptor/RTCEngine.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/LogValues.h"
#include "util/TextStream.h"

using namespace sorvik::rtc;

// ---- How videos are drawn ----

namespace {

enum WindowType : uint32_t { kRemoteWindow = 0, kLocalWindow = 1 };

// Keeps the last choice made with RtcSetVideoRender, so that RtcSetVideoWindow can apply it to a
// window that is set later.
struct {
    uint32_t displayType = 0;  ///< the engine's number
    // The caller's number, unlike displayType; MirrorMode converts it at each use.
    uint32_t mirrorType = 0;
} g_localRender;

/// A window that shows a participant.
struct View {
    QvoWindowHandle view;
    Resolution size;
    // The active speaker's view holds "0" here instead of a participant's id.
    std::string userId;
};
// Holds the views of the last list that RtcSetAllSvcVideo accepted, in the same order, even if the
// engine then refused them.
std::vector<View>& g_views = *new std::vector<View>;

/// Converts the way in which a picture fills its window to this engine's number.
constexpr uint32_t RenderDisplayType(uint32_t displayType) {
    // 0 becomes 2, 2 becomes 1, and any other value, 1 included, becomes 0.
    return displayType == 0 ? 2 : displayType == 2 ? 1 : 0;
}
constexpr uint32_t MirrorMode(uint32_t mirrorType) {
    // The engine's number for an unmirrored picture is 2, not 0, so mirrorType cannot be passed on
    // as it is.
    return mirrorType != 0 ? 1 : 2;
}

// Makes one engine call for each view in g_views, so it has to run again whenever that list
// changes. The answers are not checked.
void DrawRemoteVideos() {
    constexpr uint32_t kMirrorType = 0;  // only the user's own picture may be mirrored
    constexpr uint32_t mirrorMode = MirrorMode(kMirrorType);
    // Read anew at each run, so a changed setting reaches the engine the next time the views or
    // the orientation change.
    const VideoRenderSetting& remote = GetDevices().m_userDeviceConfig.remoteRender;
    const uint32_t displayType = RenderDisplayType(static_cast<uint32_t>(remote.displayType));
    for (const View& view : g_views) {
        RtcIfAny().Call(&ISRTCEngine::setRemoteRenderParam, view.userId.c_str(), displayType, mirrorMode);
    }
    Track_AddTraceApiLog(0, 3,
                         "rtc RtcSetRemoteVideoRender called. wndType: %u, renderDisplayType: %u, "
                         "displayType: %d, mirrorMode: %u, mirrorType: %u",
                         kRemoteWindow, displayType, remote.displayType, mirrorMode, kMirrorType);
}

}  // namespace

/// For the user's own video only. Remote videos follow the settings of DeviceManager, see
/// RtcSaveDevideOrientation.
tagSDKERR RTCAdaptor::RtcSetVideoRender(uint32_t wndType, uint32_t displayType, uint32_t rotation,
                                        uint32_t mirrorType, uint32_t devideOrientation) {
    LOG_VALUES(Info, wndType, displayType, rotation, mirrorType, devideOrientation);
    if (wndType != kLocalWindow) return SDKERR_SUCCESS;
    // The choice is kept before the engine is called, and the engine's answer is only traced.
    // Success therefore means that the choice was stored; RtcSetVideoWindow sends it again.
    g_localRender = {RenderDisplayType(displayType), mirrorType};
    const uint32_t mirrorMode = MirrorMode(mirrorType);
    Rtc()
        .Call(&ISRTCEngine::SetRenderParam, g_localRender.displayType, mirrorMode)
        .Trace(
            "rtc SetRenderParam called. wndType: %u, renderDisplayType: %u, displayType: %u, mirrorMode: "
            "%u, mirrorType: %u",
            wndType, g_localRender.displayType, displayType, mirrorMode, mirrorType);
    return SDKERR_SUCCESS;
}

tagSDKERR RTCAdaptor::RtcSaveDevideOrientation(uint32_t orientation) {
    // The orientation itself is not sent to the engine; a change only causes the remote videos to
    // be set up again. Because the value starts at 1, a first call with 1 does nothing.
    static uint32_t m_devideOrientation = 1;
    if (orientation == m_devideOrientation) return SDKERR_SUCCESS;
    m_devideOrientation = orientation;
    LOG_VALUES(Info, m_devideOrientation);
    DrawRemoteVideos();
    return SDKERR_SUCCESS;
}

tagSDKERR RTCAdaptor::RtcSetCaptureRotation(uint32_t, uint32_t) {
    return SDKERR_SUCCESS;
}
tagSDKERR RTCAdaptor::RtcSetDisplayRotation() {
    return SDKERR_SUCCESS;
}

// ---- The user's own video ----

tagSDKERR RTCAdaptor::RtcSetVideoWindow(QvoWindowHandle lclRender, QvoWindowHandle renderView) {
    // The flag comes from the role at the join or from a later RtcSetUserRole, so the same call
    // can succeed again after a change of role.
    if (RtcSettings::Get().isPlayer) {
        LOG(Error) << "plays do not support set local windows";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG_VALUES(Info, lclRender, renderView);
    const auto engine = Rtc();
    const uint32_t mirrorMode = MirrorMode(g_localRender.mirrorType);
    // setVideoWindow takes the display type but not the mirror mode, so the mode is sent
    // separately, before the window. Only the result of setVideoWindow is returned.
    engine.Call(&ISRTCEngine::SetRenderParam, g_localRender.displayType, mirrorMode);
    return engine.Call(&ISRTCEngine::setVideoWindow, lclRender, g_localRender.displayType)
        .Trace("RtcSetVideoWindow called. render: %u; viewMode: %u; mirrorMode: %u, view: %u, mirrorType: %u",
               static_cast<uint32_t>(lclRender), g_localRender.displayType, mirrorMode,
               static_cast<uint32_t>(renderView), g_localRender.mirrorType);
}

void RTCAdaptor::SetVideoPreview(QvoWindowHandle view) {
    LOG(Info) << "rtc set video preview, view: " << view;
    Rtc().Call(&ISRTCEngine::setupLocalView, view);
}

/// Closes the camera, even if there is no picture to send instead.
tagSDKERR RTCAdaptor::RtcSetVideoMuteImage(const std::string& path, uint32_t mode) {
    const auto engine = Rtc();
    // A failure here is logged and does not end the method; the result depends on pushLocalVideo
    // alone.
    engine.Call(&ISRTCEngine::setVideoPaddingImage, path.c_str(), mode)
        .LogFailure("setVideoPaddingImage error, rtcRet : ");
    const tagSDKERR mute =
        engine.Call(&ISRTCEngine::pushLocalVideo, false)
            .LogFailure("pushLocalVideo error, rtcRet : ")
            .Trace("MuteLocalVideo called. isMute: true, SetVideoMuteImage called. imagePath: %s",
                   LogStream::FilterWord(path).c_str());
    // The kept camera state follows the engine: if the engine did not stop the video, the camera
    // is not marked as closed.
    if (mute == SDKERR_SUCCESS) RtcEngine::Get().camera.Close();
    if (RtcSettings::Get().isPlayer) {
        // The window handle 0 detaches the local view, which a player does not use.
        engine.Call(&ISRTCEngine::setupLocalView, 0).LogFailure("setupLocalView error, rtcRet : ");
    }
    return mute;
}
tagSDKERR RTCAdaptor::RtcSetDefaultVideoMuteImage(const std::string& path) {
    constexpr uint32_t kMode = 10;
    // RTCInit comes through here, so a start also ends with the user's video not being sent.
    return RtcSetVideoMuteImage(path, kMode);
}

bool RTCAdaptor::MayFilm() {
    // Answers from the same kept camera state that RtcSetVideoMuteImage closes, without asking the
    // engine.
    return RtcEngine::Get().camera.MayFilm();
}

namespace {
// Kept so that RtcStartVideoBeauty without arguments can send the last choice again.
bool g_isBeautyOn = false;
}

tagSDKERR RTCAdaptor::RtcStartVideoBeauty(bool enable) {
    g_isBeautyOn = enable;
    return RtcStartVideoBeauty();
}
tagSDKERR RTCAdaptor::RtcStartVideoBeauty() {
    constexpr float kStrength = 0.7F;
    return Rtc()
        .Call(&ISRTCEngine::SetVideoBeauty, g_isBeautyOn, kStrength, kStrength)
        .Trace("SetVideoBeauty called. isBeauty: %d", g_isBeautyOn);
}

uint32_t RTCAdaptor::SetExtCaptureInput(const ExtVideoFrameInfo& frame) {
    // The fields are matched by position, so their order has to follow SRTCExternalVideoFrame. The
    // picture itself is not copied here, so frame.data must stay valid during the call.
    const SRTCExternalVideoFrame engineFrame{frame.format, frame.width,      frame.height,
                                             frame.data,   frame.dataLength, frame.rotation};
    return Rtc(1).Call(&ISRTCEngine::setExtCaptureInput, &engineFrame).Raw();
}
uint32_t RTCAdaptor::SetExternalVideoCapture(bool) {
    return 1;
}
tagSDKERR RTCAdaptor::RtcGetCapture(uint32_t, uint32_t*) {
    // Nothing is written through the pointer, so the caller must not read a value from it.
    return SDKERR_FAILED;
}

// ---- How the user's own video is sent ----

namespace {

/// The numbers of tagQvoVideoResolutionMode, and 0 for more than 720p.
enum ResolutionMode : int32_t { kHighResolution = 0, k720p = 1, kAuto = 2 };

// Keeps the last request, so that RtcOnekeyJoinConf can send it before each join. Until
// RtcSetVideoResolutionMode is called, the automatic mode applies.
struct {
    int32_t mode = kAuto;
    MaxBandWidthConfig bandWidth;
    int32_t corpVideoType = 0;
    // Updated by RtcSetVideoEncParam only when there is an engine. Until then GetMaxBandWidth
    // returns the default or the earlier value.
    uint32_t maxBandWidth = MaxBandWidthConfig().maxBandWidth;  ///< the engine's current value
} g_encoding;

/// Returns in how many sizes the video is sent.
uint32_t EncodeLevels() {
    // The count must not exceed SRTCEncodeLevel::kMaxLevels, because RtcSetVideoEncParam fills an
    // array of that size. An unknown mode gets 3 sizes, as many as a weak CPU gets in the
    // automatic mode.
    switch (g_encoding.mode) {
        case kHighResolution:
            return 5;
        case k720p:
            return 4;
        case kAuto:
            return RtcSettings::IsWeakCpu() ? 3 : 4;
        default:
            return 3;
    }
}

}  // namespace

tagSDKERR RTCAdaptor::RtcSetVideoResolutionMode(int32_t mode, const MaxBandWidthConfig& maxBandWidth,
                                                int32_t corpVideoType) {
    g_encoding.mode = mode;
    g_encoding.bandWidth = maxBandWidth;
    g_encoding.corpVideoType = corpVideoType;
    return RtcSetVideoEncParam();
}

tagSDKERR RTCAdaptor::RtcSetVideoEncParam() {
    constexpr int32_t kHighResolutionCorp = 1;
    constexpr uint32_t kEncodeMode = 2;
    const auto engine = RtcIfAny();
    // Having no engine is not an error here: the request stays in g_encoding, and the next join
    // sends it.
    if (!engine) return SDKERR_SUCCESS;

    const int32_t mode = g_encoding.mode;
    const uint32_t count = EncodeLevels();
    std::array<SRTCEncodeLevel, SRTCEncodeLevel::kMaxLevels> levels{};
    // With k720p, levels 0 to 3 are sent with enable true. With kAuto on a CPU that is not weak,
    // the same four are sent with enable false. Entries from count onwards stay zero and are not
    // announced to the engine.
    for (uint32_t i = 0; i < count; ++i) levels[i] = {.level = i, .enable = mode != kAuto};
    // The larger bandwidth needs both the mode and the corporation's type. Mode 0 with type 0
    // still sends 5 sizes, but within the ordinary maxBandWidth.
    const bool isHighResolution = mode == kHighResolution && g_encoding.corpVideoType == kHighResolutionCorp;
    g_encoding.maxBandWidth = isHighResolution ? g_encoding.bandWidth.highResolutionMaxBandWidth
                                               : g_encoding.bandWidth.maxBandWidth;

    // The engine's answer is only traced, so success from this method does not prove that the
    // engine took the parameters.
    engine.Call(&ISRTCEngine::setVideoEncodeParam, g_encoding.maxBandWidth, levels.data(), count)
        .Trace(
            "SetVideoEncParam called. maxBandWidth: %u, mode: %d, corpVideoType: %d, bYelH265Enable: %d, "
            "bCpuH265Enable: %d, encNum:%u",
            g_encoding.maxBandWidth, mode, g_encoding.corpVideoType, 0, 0, count);
    engine->setVideoEncodeMode(kEncodeMode);
    return SDKERR_SUCCESS;
}

uint32_t RTCAdaptor::GetMaxBandWidth() {
    return g_encoding.maxBandWidth;
}

tagSDKERR RTCAdaptor::SetEnableH265(const H265Config&) {
    // Success lets the caller go on; the configuration is neither stored nor passed to the engine.
    LOG(Info) << "rtc not support H265 ";
    return SDKERR_SUCCESS;
}
bool RTCAdaptor::RtcIsSupportSuperResolution() {
    return false;
}
tagSDKERR RTCAdaptor::RtcSetSuperResolution(bool, int32_t) {
    LOG(Info) << "rtc not support RtcSetSuperResolution rtcRet :" << SDKERR_SUCCESS;
    return SDKERR_SUCCESS;
}
uint32_t RTCAdaptor::RtcGetEnableSuperResolution() {
    return 0;
}

// ---- Videos of others ----

namespace {

View ToView(const SvcBindDecoderInfo& watched) {
    constexpr char kActiveSpeaker[] = "0";
    constexpr Resolution kSizeOfSpeaker{1280, 720};
    constexpr uint32_t kSmallestSize = 4;  // the engine counts sizes in the opposite direction
    // An empty pid stands for the active speaker. Its view is kept as 1280x720, whatever height
    // was requested.
    if (watched.pid.empty()) return {watched.render, kSizeOfSpeaker, kActiveSpeaker};
    // Level 4 becomes 0 and level 1 becomes 3. The level must not be above 4, because the
    // subtraction is unsigned and would wrap to a huge number.
    const tagQvoGeneralWatchResolutionLevel level{kSmallestSize - EngineVideoLevel(watched.height)};
    return {watched.render, GetRtcResolutionByLevel(level), watched.pid};
}

// A default argument is evaluated where the function is called, so the log line can name the
// caller's position instead of this helper's.
void LogViews(std::span<const SvcBindDecoderInfo> watched, RtcWhere where = RtcWhere::current()) {
    // Spares the work of building the text when it would not be logged.
    if (!LogStream::IsOn(LogStream::Info)) return;
    TextStream text;
    text << "[view, userId, height, width]:";
    for (const SvcBindDecoderInfo& view : watched) {
        text << '[' << view.render << ", " << view.pid << ", " << view.height << ", " << view.width << ']';
    }
    LOG_AT(where, Info) << text.str();
}

}  // namespace

tagSDKERR RTCAdaptor::RtcSetAllSvcVideo(std::span<const SvcBindDecoderInfo> views) {
    // The list is refused before g_views is touched, so the earlier views stay in force. An empty
    // list therefore cannot be used to remove the views.
    if (views.empty() || views.size() > SRTCRemoteView::kMaxViews) {
        LOG(Error) << "RtcSetAllSvcVideo error";
        return SDKERR_INVALID_ARGUMENT;
    }
    LogViews(views);
    // The list is filled completely before the loop below takes pointers to its ids. Adding a view
    // later could move the strings and leave those pointers dangling. Both lists keep the order of
    // the request, so index i means the same view in each.
    g_views.clear();
    for (const SvcBindDecoderInfo& view : views) g_views.push_back(ToView(view));

    std::vector<SRTCRemoteView> engineViews;
    for (size_t i = 0; i < views.size(); ++i) {
        // Level 0 means that no video is wanted: the view stays in the list, but with enable
        // false.
        const uint32_t level = EngineVideoLevel(views[i].height);
        engineViews.push_back({.view = views[i].render,
                               .level = level,
                               .userId = g_views[i].userId.c_str(),
                               .reserved1 = 0,
                               .enable = level > 0});
    }
    const auto count = static_cast<uint32_t>(engineViews.size());
    const EngineCall call = Rtc()
                                .Call(&ISRTCEngine::setupAllRemoteView, engineViews.data(), count)
                                .Trace("setupAllRemoteView called. count: %u", count)
                                .LogFailure("setupAllRemoteView err: ");
    // The drawing parameters are set for each user id, so new views need them too. This runs even
    // if the engine refused the list, and the result is still that of setupAllRemoteView.
    DrawRemoteVideos();
    return call;
}

QvoWindowHandle RTCAdaptor::RtcGetViewByUserId(const std::string& userId, uint32_t width, uint32_t height) {
    for (const View& view : g_views) {
        // Width 0 accepts any size, and the height is then ignored. Otherwise both must equal the
        // size that ToView derived from the level, which need not be the size that was requested.
        const bool hasSize = width == 0 || view.size == Resolution{width, height};
        // If a participant has several matching windows, the first one in the order of the request
        // is returned.
        if (hasSize && view.userId == userId) return view.view;
    }
    // 0 means that no window shows this participant in this size.
    return 0;
}

tagSDKERR RTCAdaptor::RtcMuteAllRemoteVideo(bool muted) {
    // The engine's switch turns receiving on, so it is the reverse of muted. SetDefaults starts
    // with it off, so a call with muted false is what lets the videos in.
    return CreatedRtc()
        .Call(&ISRTCEngine::pullAllRemoteVideo, !muted)
        .Trace("RtcMuteAllRemoteVideo called. muted: %d", muted)
        .ReportFailure("rtc muteAllRemoteVideo");
}

// ---- Local recording takes its pictures from the raw frames ----

tagSDKERR RTCAdaptor::RtcSetLocalRecordPath(const std::string&) {
    return SDKERR_SUCCESS;
}
