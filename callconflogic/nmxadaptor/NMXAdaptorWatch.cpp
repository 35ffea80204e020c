// NMXAdaptor: which videos of participants are received, in which quality, and in which windows.

#include <span>
#include <vector>

#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "people/DeviceDetails.h"
#include "qvo/capi/media_records.h"
#include "qvo/sdk/quality_records.h"
#include "sipreg/LoginInfo.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/LogValues.h"
#include "util/TextStream.h"

using namespace sorvik::nmx;

// ---- Videos ----

namespace {

constexpr char kActiveSpeaker[] = "0";

// Gives 0 or 1. A mode of 0 or more decides alone: 0 gives 0, and 2 gives 1. The initial -1, like
// other negative modes, leaves the choice to the company's setting from the login.
uint32_t MinResolution() {
    const int32_t mode = NmxSettings::Get().videoQualityMode;
    return mode >= 0 ? mode != 0 : GetLoginInfo().corpResource.minResolution != 0;
}

// The result borrows the text of view.pid, so the caller's record must outlive it with its pid
// unchanged. Callers must therefore pass a reference to the lasting record, not a loop's copy.
SRTCRemoteView EngineView(const SvcBindDecoderInfo& view) {
    constexpr uint32_t kWatchAux = 4;
    const uint32_t level = EngineVideoLevel(view.height);
    const bool hasUser = !view.pid.empty();
    SRTCRemoteView engineView{};
    COPY_FIELDS(engineView, view, render, decFrameRate, combineCoordinates, decWidth, reserved1);
    engineView.level = level;
    engineView.userId = hasUser ? view.pid.c_str() : kActiveSpeaker;
    // A view without a user gets 1 whatever its height and the quality mode. With a user, level 0
    // gives 0 even if MinResolution() is 1.
    engineView.minResolution = !hasUser || (level > 0 && MinResolution() != 0);
    engineView.isAux = view.watchType == kWatchAux;
    engineView.isCombined = view.isCombined != 0;
    engineView.displayMode = EngineDisplayType(view.displayMode);
    engineView.isMultiPicture = view.isMultiPicture != 0;
    engineView.isCameraOpen = view.isCameraOpen != 0;
    return engineView;
}

// Pairs the lists by index, so engineViews needs an entry for each view, in the same order. The
// default for where is evaluated at the call, so the log names the caller's place.
void LogViews(std::span<const SvcBindDecoderInfo> views, std::span<const SRTCRemoteView> engineViews,
              NmxWhere where = NmxWhere::current()) {
    if (!LogStream::IsOn(LogStream::Info)) return;
    TextStream text;
    text << "[view, userId, height, width, minResolution]:";
    for (size_t i = 0; i < views.size(); ++i) {
        text << '[' << views[i].render << ", " << engineViews[i].userId << ", " << views[i].height << ", "
             << views[i].width << ", " << engineViews[i].minResolution << ']';
    }
    LOG_AT(where, Info) << text.str();
}

}  // namespace

// Refuses an empty or too long list as a whole, before it asks for the engine. A missing engine
// gives SDKERR_FAILED instead, so the two cases can be told apart.
tagSDKERR NMXAdaptor::RtcSetAllSvcVideo(std::span<const SvcBindDecoderInfo> views, bool isBatch) {
    if (views.empty() || views.size() > SRTCRemoteView::kMaxViews) {
        LOG(Error) << "RtcSetAllSvcVideo error";
        return SDKERR_INVALID_ARGUMENT;
    }
    std::vector<SRTCRemoteView> engineViews;
    for (const SvcBindDecoderInfo& view : views) engineViews.push_back(EngineView(view));
    LogViews(views, engineViews);

    const auto count = static_cast<uint32_t>(views.size());
    const EngineCall call =
        Nmx().Call(isBatch ? &ISRTCEngine::setupAllRemoteViewForBatch : &ISRTCEngine::setupAllRemoteView,
                   count, engineViews.data());
    call.Trace("%s called. count: %u", isBatch ? "setupAllRemoteViewForBatch" : "setupAllRemoteView", count);
    // Runs even after a failed setup and has no part in the result, which is that of the setup
    // call.
    const VideoRenderSetting& remote = GetDevices().m_userDeviceConfig.remoteRender;
    RtcSetVideoRender(0, static_cast<uint32_t>(remote.displayType), 0, 0,
                      static_cast<uint32_t>(remote.devideOrientation));
    return call;
}

tagSDKERR NMXAdaptor::RtcMuteAllRemoteVideo(bool isMute) {
    return Nmx(SDKERR_INVALID_ARGUMENT)
        .Call(&ISRTCEngine::muteAllRemoteVideo, isMute)
        .Trace("RtcMuteAllRemoteVideo called. muted: %d", isMute)
        .ReportFailure("rtc muteAllRemoteVideo");
}

void NMXAdaptor::RtcSetVideoQualityMode(int32_t mode) {
    LOG(Info) << "enter, mode:" << mode;
    // Sends nothing to the engine. The mode counts when EngineView or AuxWatch next builds a
    // record.
    NmxSettings::Get().videoQualityMode = mode;
}

// ---- Shared content on the auxiliary stream ----

tagSDKERR NMXAdaptor::RtcSetAllSvcAux(std::span<SvcBindDecoderInfo> views) {
    const auto engine = Nmx();
    if (!engine) return SDKERR_INVALID_ARGUMENT;
    LOG(Info) << "count = " << views.size();
    if (views.size() > SRTCAuxView::kMaxViews) {
        LOG(Error) << "aux watch max count exceed.";
        // Unlike RtcSetAllSvcVideo, this keeps the first kMaxViews entries and goes on. An empty
        // list is not refused either: the engine then gets a count of 0.
        views = views.first(SRTCAuxView::kMaxViews);
    }
    std::vector<SRTCAuxView> auxViews;
    for (SvcBindDecoderInfo& itor : views) {
        // Must come before c_str() is taken, since the assignment can move the text. It changes
        // the caller's record, hence the span of non-const entries, and the pointer stays valid
        // during the engine call.
        if (itor.pid.empty()) itor.pid = kActiveSpeaker;
        LOG_VALUES(Info, itor.watchType, itor.render, itor.pid, itor.auxValue);
        const bool isWhiteboard = itor.watchType == QVOSDK::WATCH_AUX_WHITEBOARD;
        auxViews.push_back({itor.render, itor.pid.c_str(), itor.auxValue, isWhiteboard ? 2u : 1u});
    }
    return engine.Call(&ISRTCEngine::setupAllRemoteAux, static_cast<uint32_t>(auxViews.size()),
                       auxViews.data());
}

// Asks for one auxiliary view at the fixed level 4, or cancels with a count of 0 and a null list.
// MinResolution() needs no check of the level here, because 4 is above 0.
tagSDKERR NMXAdaptor::AuxWatch(bool isCancel, const std::string& userId) {
    SRTCRemoteView view{};
    view.render = 1;
    view.level = 4;
    view.userId = userId.c_str();
    view.minResolution = MinResolution();
    view.isAux = 1;
    view.decFrameRate = 30;
    return Nmx()
        .Call(&ISRTCEngine::setupAllRemoteViewForBatch, isCancel ? 0 : 1, isCancel ? nullptr : &view)
        .Trace("setupAllRemoteViewForBatch called. count: %d", 1);
}

tagSDKERR NMXAdaptor::RtcMuteAllRemoteAux() {
    return Nmx(SDKERR_INVALID_ARGUMENT)
        .Call(&ISRTCEngine::muteAllRemoteAux)
        .Trace("RtcMuteAllRemoteAux called.")
        .ReportFailure("rtc muteAllRemoteAux");
}

// ---- Limits ----

void NMXAdaptor::SetVideoMaxRecvBandwidth(uint32_t bandwidth) {
    LOG(Info) << "videoMaxRecvBandwidth = " << bandwidth;
    // Kept under its name, so a later call replaces the value, and an engine that starts later can
    // still get it.
    KeepParams(NmxSettings::Get().params, {{"media.watch.recv_max_bandwidth", bandwidth}});
}

void NMXAdaptor::SetMediaWatchMinBandWidth(int32_t bandwidth720p, int32_t bandwidth1080p) {
    KeepParams(NmxSettings::Get().params, {{"media.watch.bandwidth_720p", bandwidth720p},
                                           {"media.watch.bandwidth_1080p", bandwidth1080p}})
        .Trace("SetMediaWatchMinBandWidth. minBandWidth720p: %d, minBandWidth1080p: %d", bandwidth720p,
               bandwidth1080p);
}

uint32_t NMXAdaptor::SupportMaxStream(bool isDataShare) {
    // Stored before the call, so the choice is kept even without an engine. From then on the
    // optional has a value, and false differs from never set.
    NmxSettings::Get().isMaxStreamSupported = isDataShare;
    return Nmx(1)
        .Call(&ISRTCEngine::supportMaxStream, isDataShare)
        .Trace("SupportMaxStream called. isDataShare: %d", isDataShare)
        .Raw();
}

void NMXAdaptor::SetWindowResolution(const tagWindowResolutionParam& resolution) {
    // Also kept before the call, whose result is dropped.
    NmxSettings::Get().windowResolution = resolution;
    Nmx().Call(&ISRTCEngine::setWindowResolution, resolution.width, resolution.height);
}

void NMXAdaptor::SetUIScreenMode(int32_t mode) {
    KeepParams(NmxSettings::Get().params, {{"media.watch.screen_mode", mode}})
        .Trace("SetUIScreenMode. mode: %d", mode);
}

void NMXAdaptor::SetEnableNoMark(uint32_t enable) {
    LOG_VALUES(Info, enable);
    KeepParams(NmxSettings::Get().params, {{"media.watch.nomark", enable}});
}
