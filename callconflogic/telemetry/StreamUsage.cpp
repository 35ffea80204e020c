// Usage events about the quality of streams and of the network, and about the load of the computer.

#include <json/value.h>
#include <json/writer.h>

#include <utility>

#include "nmx_sdk/stats.h"
#include "oko_confctrl/request_records.h"
#include "oko_nettools.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/capi/display_records.h"
#include "qvo/sdk/quality_records.h"
#include "telemetry/UtContext.h"
#include "telemetry/UtSend.h"
#include "util/Copy.h"
#include "util/MediaRecords.h"

using namespace ut;

namespace {

// Turns measurements of streams, of the network and of the computer into usage events. Small
// helpers build groups of keys from one record each, and the methods combine these groups with the
// conference data and pass them to UtSend. Two methods remember earlier calls in State() to hold
// back repeats: the performance indicator reports a change only after it has lasted for a while,
// and the TMMBR event skips repeated reports at the maximum. SetPerformanceIndicatorInfo() should
// run before the first performance sample, because the stored record supplies both the base speed
// for the throttling test and many of the reported values.
constexpr int32_t kNotMeasured = -1;
// The value of currentMode for which MediaAddress() reports the SBC address and ignores the probed
// media addresses.
constexpr int32_t kThroughTunnel = 3;
constexpr uint32_t kMediaPort = 443;

// Holds the one record shared by SetPerformanceIndicatorInfo(), IsThrottled() and the performance
// event. It is created with zeros on first use and returned by reference, so an assignment to the
// result changes the record for all of them.
tagGlobalPerformanceIndicatorInfo& Computer() {
    static tagGlobalPerformanceIndicatorInfo info{};
    return info;
}

// Two limits apply, and reaching one is enough. The fixed limit is exclusive, the one relative to
// the base speed is inclusive. With a base speed of 2400 and 50 percent the second limit is 1200:
// a speed of 1200 counts as throttled, while 1201 does not unless it is below cpuSpeedThreshold.
bool IsThrottled(uint32_t currCpuSpeed, const UtState::PerformanceIndicatorCfg& cfg) {
    // The product is computed in 64 bits, because base speed times percentage could overflow 32
    // bits. If the base speed or the percentage is 0, the second limit is 0 and practically no
    // longer applies.
    return currCpuSpeed < cfg.cpuSpeedThreshold ||
           currCpuSpeed <= uint64_t{Computer().CPUBaseSpeed} * cfg.cpuSpeedPercentageThreshold / 100;
}

// Keeps a missing measurement apart from a measured zero: -1 becomes "NA", 0 becomes "0". The
// numbers are therefore sent as text.
std::string OrNa(int32_t value) {
    return value == kNotMeasured ? "NA" : std::to_string(value);
}

// Describes the conference for which the network detection was made, which need not be the current
// one. The data must therefore come from the Network record and not from State().
Field DetectedConf(const UtContext::Network& network) {
    // joinRoomTime is in seconds and is multiplied by 1000 to match the system time. Joining at
    // 1700000000 with a system time of 1700000090500 gives 90500 milliseconds. The cast makes the
    // subtraction signed, so a clock that was set back gives a small negative number and not a
    // huge positive one.
    const auto millisecondsInMeeting =
        static_cast<int64_t>(VESK_GetSystemTime()) - network.joinRoomTime * 1000;
    return Field(Body({{"confId", network.confId},
                       {"attendeeNum", Masked(network.attendeeNum)},
                       {"pid", network.pid},
                       {"currentMode", network.currentMode},
                       {"meetingMilliSeconds", std::to_string(millisecondsInMeeting)}}));
}

Field MediaAddress(const UtContext::Network& network, std::span<const std::string> mediaAddrs) {
    const std::string port = ":" + std::to_string(kMediaPort);
    // This test comes first, so the probed addresses do not matter in this mode, and sbcAddress
    // goes out without an added port.
    if (network.currentMode == kThroughTunnel) return {"mediaAddr", network.sbcAddress};
    // Only the first probed address is reported, as "host:443" for an address "host". An empty
    // list must be caught here, because front() is undefined for an empty span.
    return mediaAddrs.empty() ? Field() : Field("mediaAddr", mediaAddrs.front() + port);
}

/// Adds the measurements of sound or video, with keys such as "audioSendLoss".
Field Figures(const std::string& medium, const UtMediaStats& stats) {
    Json::Value body;
    // The pairs hold pointers, so the statistics of the caller are read in place and not copied.
    // Both names decay to const char*, which gives the pairs the one type that the list in braces
    // needs.
    for (const auto& [direction, stream] : {std::pair("Send", &stats.send), std::pair("Recv", &stats.recv)}) {
        body[medium + direction + "Loss"] = stream->packetLoss;
        body[medium + direction + "Delay"] = stream->delay;
        body[medium + direction + "Jitter"] = stream->jitter;
    }
    return Field(std::move(body));
}

// The keys have no direction in them, as in "audioLoss"; the poor quality event names the
// direction once in a field of its own.
Field Reported(const std::string& medium, const MediaQualityReport& media) {
    Json::Value body;
    body[medium + "Status"] = static_cast<int32_t>(media.status);
    body[medium + "Loss"] = media.packetLoss;
    body[medium + "Delay"] = media.delay;
    body[medium + "Jitter"] = media.jitter;
    return Field(std::move(body));
}

Field AudioFigures(const std::string& direction, const UtStreamStats* stats) {
    // No statistics means no keys at all, so a missing stream cannot be mistaken for one with zero
    // loss and delay.
    if (!stats) return {};
    Json::Value body;
    body[direction + "PacketLoss"] = stats->packetLoss;
    body[direction + "Delay"] = stats->delay;
    body[direction + "Jitter"] = stats->jitter;
    return Field(std::move(body));
}

/// Adds the measurements of a ping, with keys such as "cloudDelayTimeNoStream".
Field PingAt(const std::string& moment, const UtPingResult& ping) {
    // If the ping has no valid state, all four values become "NA", whatever numbers the record
    // holds. Otherwise a delay of 35 becomes the text "35".
    const auto text = [&](uint32_t value) { return ping.state ? std::to_string(value) : std::string("NA"); };
    Json::Value body;
    body["cloudDelayTime" + moment] = text(ping.cloudDelayTime);
    body["cloudLossPacket" + moment] = text(ping.cloudLossPacket);
    body["sbcDelayTime" + moment] = text(ping.sbcDelayTime);
    body["sbcLossPacket" + moment] = text(ping.sbcLossPacket);
    return Field(std::move(body));
}

}  // namespace

// ---- The computer ----

void UtEventNotify::SetPerformanceIndicatorInfo(const tagGlobalPerformanceIndicatorInfo& info) {
    // Replaces the whole record and sends nothing. A member that the caller leaves empty therefore
    // also wipes the earlier value.
    Computer() = info;
}

// Reports the change into or out of throttling, and only once the new state has lasted longer than
// a set interval. lastDotDataTime is the last moment at which a sample agreed with the reported
// state. With an interval of 10 and the last agreement at 5000, a throttled sample at 10000 still
// waits, while one at 16000 is sent because 11000 exceeds 10000.
int UtEventNotify::AddUtEventPerformanceIndicator(const sorvik::nmx::tagGlobalSysInfo& sample) {
    constexpr double kLeastCredibleGhz = 0.2;
    // A slower reading is taken as a failed measurement. It leaves the state and the running
    // interval untouched.
    if (sample.usCurrentCpuSpeed < kLeastCredibleGhz) return SDKERR_SUCCESS;
    UtState& state = State();
    const uint64_t now = VESK_GetSysRunTimeEx();
    // Zero means that no sample has been seen yet. Starting the interval now keeps the first
    // sample from being compared with time zero and sent at once.
    if (state.lastDotDataTime == 0) state.lastDotDataTime = now;
    auto& cfg = state.performanceIndicatorCfg;
    // A percentage above 100 would count even the full base speed as throttled. Zero switches the
    // relative limit off, and as cfg is a reference the correction stays in the state.
    if (cfg.cpuSpeedPercentageThreshold > 100) cfg.cpuSpeedPercentageThreshold = 0;

    // Converts GHz to the unit of the configured limits, dropping the fraction: 1.5 becomes 1500.
    const auto currCpuSpeed = static_cast<uint32_t>(sample.usCurrentCpuSpeed * 1000);
    const uint32_t isThrottling = IsThrottled(currCpuSpeed, cfg);
    // A sample that agrees with the reported state restarts the interval. Short dips therefore do
    // not add up; only an unbroken run of differing samples leads to an event.
    if (isThrottling == state.isThrottling) {
        state.lastDotDataTime = now;
        return SDKERR_SUCCESS;
    }
    // Entering and leaving the throttled state have intervals of their own, so recovery can be
    // confirmed faster or slower than the slowdown.
    const uint32_t waitInterval = isThrottling ? cfg.interval : cfg.recoveryInterval;
    // The intervals are in seconds, the times in milliseconds. The first comparison guards the
    // unsigned subtraction, which would wrap round if now were smaller; in that case the change is
    // sent without waiting. A difference equal to the interval still waits.
    if (now >= state.lastDotDataTime && now - state.lastDotDataTime <= uint64_t{waitInterval} * 1000) {
        return SDKERR_SUCCESS;
    }
    LOG(Info) << "currCpuSpeed: " << currCpuSpeed << ", deviceCpuSpeed: " << sample.usCurrentCpuSpeed
              << ", m_lastDotDataTime: " << state.lastDotDataTime << ", currTime: " << now
              << ", m_isThrottling: " << state.isThrottling << ", isThrottling: " << isThrottling
              << ", waitInterval: " << waitInterval;
    // The new state is recorded before sending and whatever UtSend returns, so a failed send is
    // not repeated with the next sample.
    state.isThrottling = isThrottling;
    state.lastDotDataTime = now;

    const tagGlobalPerformanceIndicatorInfo& computer = Computer();
    // Mixes the stored record of the computer with the current sample. performanceIndicatorType is
    // 0 when throttling begins and 1 when it ends.
    return UtSend(Instant("ut_event_sdk_performance_indicator"),
                  {{"ACLineStatus", computer.ACLineStatus},
                   {"BatteryFlag", computer.BatteryFlag},
                   {"PowerMode", computer.PowerMode},
                   {"BIOSReleaseDate", copying::TextOf(computer.BIOSReleaseDate)},
                   {"BIOSVersion", copying::TextOf(computer.BIOSVersion)},
                   {"CPUBaseSpeed", computer.CPUBaseSpeed},
                   {"CPUMaxSpeed", computer.CPUMaxSpeed},
                   {"usCurrentCpuSpeed", sample.usCurrentCpuSpeed},
                   {"deviceCpu", sample.deviceCpu},
                   {"appCpu", sample.appCpu},
                   {"uiGdiNumber", sample.uiGdiNumber},
                   {"threadCount", sample.threadCount},
                   {"handleCount", sample.handleCount},
                   {"ullTotalPhys", sample.ullTotalPhys},
                   {"ullPrivateWS", sample.ullPrivateWS},
                   {"ullPrivateUsage", sample.ullPrivateUsage},
                   {"uiMemoryUsageRatio", sample.uiMemoryUsageRatio},
                   {"performanceIndicatorType", isThrottling ? 0 : 1}});
}

// ---- Missing streams ----

int UtEventNotify::AddUtEventNmxNoStream(uint32_t noStreamSeconds, std::span<const UtProbedAddress> addresses,
                                         uint32_t availabilityDetect) {
    // All probed addresses go into one text, because their number varies. Every entry ends with
    // "], ", including the last one, and an empty list gives an empty text under the same key.
    std::string addrInfo;
    for (const UtProbedAddress& probed : addresses) {
        addrInfo.append("[addr:").append(probed.addr);
        addrInfo.append(",detect_protocol:").append(oko_get_detect_protocol_type_str(probed.detectProtocol));
        addrInfo.append(",port:").append(std::to_string(probed.port));
        addrInfo.append(",trans_type:").append(oko_get_trans_protocol_type_str(probed.transType));
        addrInfo.append(",use_proxy:").append(probed.useProxy ? "1" : "0");
        addrInfo.append(",result:").append(std::to_string(probed.result)).append("], ");
    }
    return UtSend(Instant("ut_event_sdk_conf_nmx_no_stream"), {DetectedConf(UtContext::Get().MediaNetwork()),
                                                               {"second", noStreamSeconds},
                                                               {"confMode", GetJoinConfServerTypeStr()},
                                                               {"availabilityDetect", availabilityDetect},
                                                               {"addrInfo", addrInfo}});
}

int UtEventNotify::AddUtEventConfNoStreamNew(const UtNoStreamDetail& detail,
                                             std::span<const std::string> mediaAddrs) {
    // One copy of the network data serves all fields, so the conference, the mode and the
    // addresses in the event belong to the same detection.
    const UtContext::Network network = UtContext::Get().MediaNetwork();
    return UtSend(Instant("ut_event_sdk_conf_no_stream_new"),
                  {DetectedConf(network),
                   {"second", detail.second},
                   {"outerNetAverageDelay", OrNa(detail.outerNetAverageDelay)},
                   {"outerNetDiscard", OrNa(detail.outerNetDiscard)},
                   {"bmeetingAverageDelay", OrNa(detail.meetingAverageDelay)},
                   {"bmeetingDiscard", OrNa(detail.meetingDiscard)},
                   {"mediaAverageDelay", OrNa(detail.mediaAverageDelay)},
                   {"mediaDiscard", OrNa(detail.mediaDiscard)},
                   {"confMode", GetJoinConfServerTypeStr()},
                   MediaAddress(network, mediaAddrs),
                   {"sdpMediaAddr", network.mediaIp},
                   {"isLinkUnestablish", network.isLinkUnestablish}});
}

// The event name comes from the caller. The same ping figures are given for two moments, entering
// the conference and losing the stream, and the suffix passed to PingAt() keeps their keys apart.
int UtEventNotify::AddUtEventPingStatistics(UtText eventName, const UtPingStatistics& statistics) {
    return UtSend(Instant(eventName), {{"confId", statistics.confId},
                                       {"attendeeNum", statistics.attendeeNum},
                                       {"pid", statistics.pid},
                                       PingAt("EnterConf", statistics.enterConf),
                                       PingAt("NoStream", statistics.noStream),
                                       {"networkChange", std::to_string(statistics.networkChange)}});
}

// ---- Quality ----

int UtEventNotify::AddUtEventConfHowl(UtText confId, int32_t isMute, UtText reason) {
    return UtSend(Instant("ut_event_sdk_conf_howl"), {{"confId", confId},
                                                      {"isMute", isMute},
                                                      {"reason", reason},
                                                      ConfMode(),
                                                      IsWebinar(),
                                                      {"accessPointBSSID", State().accessPointBSSID}});
}

int UtEventNotify::AddUtEventLocalNetworkSignalLevel(int32_t level, const UtMediaStats& audio,
                                                     const UtMediaStats& video, const UtMediaStats& share) {
    // Each call of Figures() adds six keys, three per direction. The name of the medium at the
    // front of the keys prevents the three groups from overwriting one another.
    return UtSend(Instant("ut_event_sdk_local_network_signal_level"), {{"level", level},
                                                                       ConfId(),
                                                                       Figures("audio", audio),
                                                                       Figures("video", video),
                                                                       Figures("share", share)});
}

int UtEventNotify::AddUtEventReportPoorNetwordQuality(UtText direction, const CmsQualityReport& quality) {
    return UtSend(Instant("ut_event_sdk_report_poor_netword_quality"), {{"direction", direction},
                                                                        Reported("audio", quality.audio),
                                                                        Reported("video", quality.video),
                                                                        Reported("share", quality.share)});
}

int UtEventNotify::AddUtEventAppBroadcastPoorNetwork(UtText confId, UtText operType) {
    return UtSend(Instant("ut_event_sdk_app_broadcast_poor_network"),
                  {{"confId", confId}, {"operType", operType}});
}

int UtEventNotify::AddUtEventAudioQuality(UtText confId, int32_t sendQuality, int32_t recvQuality,
                                          const UtStreamStats* send, const UtStreamStats* recv) {
    // The two quality levels are sent even if the detailed figures are missing; a null send or
    // recv drops only the three keys of that direction.
    return UtSend(Instant("ut_event_sdk_audio_quality"), {{"confId", confId},
                                                          {"sendQuality", sendQuality},
                                                          {"recvQuality", recvQuality},
                                                          AudioFigures("send", send),
                                                          AudioFigures("recv", recv)});
}

int UtEventNotify::AddUtEventAdjustAppMaxRecvBw(UtText adjust, int32_t bandwidth) {
    return UtSend(Instant("ut_event_sdk_adjust_app_max_recv_bw"),
                  {{"adjust", adjust}, {"bandwidth", bandwidth}});
}

int UtEventNotify::AddUtEventTmmbrInfoTrack(const UtTmmbrInfo& info) {
    // The flag is kept per media type, so one medium does not hold back reports of another. It is
    // stored even when the report is skipped, and a report below the maximum clears it. With a
    // maximum of 1000, the values 500, 1000, 1000, 800, 1000 lead to events for all but the third.
    const bool isAtMax = info.tmmbr == info.maxTmmbr;
    // Of several reports in a row that are at the maximum, only the first is sent.
    if (std::exchange(State().tmmbrAtMax[info.mediaType], isAtMax) && isAtMax) return SDKERR_SUCCESS;
    // The braces allow only widening conversions, so a counter that became too wide for int32_t
    // would fail to compile here.
    return UtSend(Instant("ut_event_sdk_tmmbr_info_track"), {ConfId(),
                                                             {"mediaType", int32_t{info.mediaType}},
                                                             {"tmmbr", info.tmmbr},
                                                             {"state", int32_t{info.state}},
                                                             {"stateType", int32_t{info.stateType}},
                                                             {"lostRate", int32_t{info.lostRate}},
                                                             {"curRecBitrate", int32_t{info.curRecBitrate}},
                                                             {"curSendBitrate", int32_t{info.curSendBitrate}},
                                                             {"jitter", int32_t{info.jitter}},
                                                             {"delay", int32_t{info.delay}},
                                                             {"maxTmmbr", info.maxTmmbr}});
}

// ---- Videos ----

int UtEventNotify::AddUtEventSendKeyFrameRequst(uint32_t mediaType, uint32_t reason, uint32_t count,
                                                uint32_t ssrc) {
    return UtSend(Instant("ut_event_sdk_send_key_frame_requst"),
                  {ConfId(), {"mediaType", mediaType}, {"reason", reason}, {"count", count}, {"ssrc", ssrc}});
}

int UtEventNotify::AddUtEventRecvKeyFrame(UtText confId, uint32_t userId, UtText pid, bool isAux,
                                          uint32_t width) {
    // streamType is the inverse of isAux: a key frame of the auxiliary stream gives Flag(false),
    // any other Flag(true).
    return UtSend(Instant("ut_event_sdk_recv_key_frame"), {{"confId", confId},
                                                           {"userId", userId},
                                                           {"pid", pid},
                                                           {"inDataConf", 1},
                                                           {"streamType", Flag(!isAux)},
                                                           {"width", width}});
}

// Sends the event name that AddUtEventRecvKeyFrame() uses, but as a timed event under the index
// ut_index_key_frame and without the stream type and width.
int UtEventNotify::FinishUtEventRecvKeyFrame(UtText confId, uint32_t userId, UtText pid) {
    Event event = Timed("ut_index_key_frame", "ut_event_sdk_recv_key_frame");
    event.addsConfKeys = true;
    return UtSend(event, {{"confId", confId}, {"userId", userId}, {"pid", pid}, {"inDataConf", 1}});
}

// Sends one event per watch, so an empty list sends nothing. The results of the single sends are
// dropped and the method reports success in either case.
int UtEventNotify::AddUtEventWatchAux(UtText confId, std::span<const SvcBindDecoderInfo> watches) {
    for (const SvcBindDecoderInfo& watch : watches) {
        UtSend(Instant("ut_event_sdk_watch_aux"), {{"confId", confId},
                                                   {"watchType", static_cast<int32_t>(watch.watchType)},
                                                   {"pid", watch.pid},
                                                   {"userId", watch.userId},
                                                   {"width", watch.width},
                                                   {"height", watch.height}});
    }
    return SDKERR_SUCCESS;
}

int UtEventNotify::AddUtEventWatchAttendee(UtText confId, std::span<const UtWatch> watches,
                                           int32_t checkResult) {
    // Created as an array so that an empty list is written as [] and not as null.
    Json::Value params(Json::arrayValue);
    for (const UtWatch& watch : watches) {
        params.append(
            Body({{"watchType", watch.watchType}, {"pid", watch.pid}, {"resolution", watch.resolution}}));
    }
    // Unlike AddUtEventWatchAux(), this sends one event for all watches, also when there are none.
    // The list travels as JSON text inside a single field. writeString() does not end its text
    // with a line break, so one is added.
    return UtSend(Instant("ut_event_sdk_watch_attendee"),
                  {{"confId", confId},
                   {"watchParams", Json::writeString(Json::StreamWriterBuilder(), params) + "\n"},
                   {"count", static_cast<int32_t>(watches.size())},
                   {"checkResult", checkResult}});
}
