// Usage events and traces, kept for tests.

#include "oko_track.h"

#include <cstdarg>
#include <cstdio>
#include <cstring>

#include "oko_commonlib/block_watch.h"
#include "oko_commonlib/log_stream.h"
#include "oko_os_adapter/vesk.h"
#include "sim/service_config.h"
#include "track/telemetry.h"

namespace {

// Building a std::string from a null pointer is undefined, so null becomes an empty text.
std::string Text(const char* text) {
    return text != nullptr ? text : "";
}

// Keeps null apart from an empty text: null gives no value, "" gives a value that is empty.
std::optional<std::string> OptionalText(const char* text) {
    return text != nullptr ? std::optional<std::string>(text) : std::nullopt;
}

// The index name, steps and duration stay at their defaults; telemetry::FinishEvent fills them in
// for timed events.
sim::UserTrack ToUserTrack(const TrackUserTrackParam& track) {
    return {.type = Text(track.type),
            .eventName = Text(track.eventName),
            .resultCode = OptionalText(track.resultCode),
            .confId = OptionalText(track.confId),
            .args = Text(track.args)};
}

// Shared by both trace functions, so texts from Track_AddTraceApiLogStr are also found under
// "Track_AddTraceApiLog". The record is made whether or not debug logging is on.
void AddTrace(int32_t from, int32_t to, std::string text) {
    if (LogStream::IsOn(LogStream::Debug)) {
        LogStream("api_trace", LogStream::Debug, __FILE__, "Track_AddTraceApiLog", __LINE__)
            << from << ">" << to << " " << text;
    }
    // The text is moved only here, because the log line above still reads it.
    telemetry::AddCall("Track_AddTraceApiLog", {std::to_string(from), std::to_string(to), std::move(text)});
}

// The first element counts the messages of module -1.
std::atomic<uint64_t> g_messageCounts[32];

// Module -1 becomes index 0 and module 30 becomes index 31, the last one. Module 31 is too large,
// and -2 wraps to the largest size_t, so a single comparison rejects both sides. Callers must
// check for null.
std::atomic<uint64_t>* MessageCount(int32_t module) {
    const size_t index = static_cast<size_t>(module) + 1;
    return index < std::size(g_messageCounts) ? &g_messageCounts[index] : nullptr;
}

// Whether the main thread counts as delayed. A test can set this; otherwise IsAnyTaskBlocked decides.
enum class Delay : uint8_t { AsMeasured, No, Yes };
std::atomic<Delay> g_mainThreadDelay{Delay::AsMeasured};

// Works on a copy of the configuration and returns the region by value, so callers may take a
// field straight from the result.
sim::ServiceConfig::Region RegionOf(bool isInternational) {
    const sim::ServiceConfig config = sim::GetServiceConfig();
    return isInternational ? config.international : config.domestic;
}

}  // namespace

int Track_AddUserTrack(const TrackUserTrackParam* track) {
    // As in the other functions here with a result, 1 means that the arguments cannot be used and
    // nothing was recorded.
    if (track == nullptr) return 1;
    telemetry::AddTrack(ToUserTrack(*track));
    return 0;
}

int Track_FinishEvent(const char* indexName, const TrackUserTrackParam* track) {
    if (indexName == nullptr || track == nullptr) return 1;
    // Events begun with CommonUtil::UTStartEvent are in the same map, so the name has to match the
    // one given there exactly. Without a match the track is still added, but without steps or a
    // measured time.
    telemetry::FinishEvent(indexName, ToUserTrack(*track));
    return 0;
}

int Track_SetConfInfoParam(const TrackConfInfoParam* info) {
    if (info == nullptr) return 1;
    telemetry::AddCall("Track_SetConfInfoParam", {Text(info->firstText), Text(info->secondText)});
    return 0;
}

void track_set_confid(const char* confId) {
    telemetry::AddCall("track_set_confid", {Text(confId)});
}

void MediaTrack_SetConfId(const char* confId) {
    telemetry::AddCall("MediaTrack_SetConfId", {Text(confId)});
}

void MediaTrack_SetConfServeType(const char* serverType) {
    telemetry::AddCall("MediaTrack_SetConfServeType", {Text(serverType)});
}

void MediaTrack_AddStaticShowInfo() {
    telemetry::AddCall("MediaTrack_AddStaticShowInfo", {});
}

void Track_AddTraceApiLog(int32_t from, int32_t to, const char* format, ...) {
    if (format == nullptr) return;
    va_list arguments;
    va_start(arguments, format);
    char* text = nullptr;
    // vasprintf allocates as much as the text needs, so long traces are not cut.
    const int length = vasprintf(&text, format, arguments);
    va_end(arguments);
    // After a failure the pointer has no defined value, so this return must come before the
    // pointer gets an owner.
    if (length < 0) return;
    // The buffer comes from malloc and needs free, not delete. The owner releases it even if
    // AddTrace throws.
    const std::unique_ptr<char, decltype(&free)> owner(text, free);
    AddTrace(from, to, std::string(text, static_cast<size_t>(length)));
}

// The text is not a format: "50%" is recorded as it stands.
void Track_AddTraceApiLogStr(int32_t from, int32_t to, const char* text) {
    AddTrace(from, to, Text(text));
}

// The flag is recorded as "1" or "0", not as "true" or "false".
void Track_AddNMXTrack(uint32_t first, uint32_t second, bool flag) {
    telemetry::AddCall("Track_AddNMXTrack",
                       {std::to_string(first), std::to_string(second), std::to_string(flag)});
}

void Track_TimeTakenDotData(const char* text) {
    telemetry::AddCall("Track_TimeTakenDotData", {Text(text)});
}

void track_rtc_error(const char* operation, int32_t result, const char* extra) {
    telemetry::AddCall("track_rtc_error", {Text(operation), std::to_string(result), Text(extra)});
}

void Track_ErrorAnalyze(const char* eventName, const char* text) {
    telemetry::AddCall("Track_ErrorAnalyze", {Text(eventName), Text(text)});
}

void Track_MsgDotCount(int32_t module) {
    // Relaxed order is enough, because no other data depends on the count. Modules outside -1 to
    // 30 are not counted.
    if (auto* count = MessageCount(module)) count->fetch_add(1, std::memory_order_relaxed);
}

bool Track_IsMainThreadDelay() {
    // Read once, so that both comparisons below see the same value even if a test changes it
    // meanwhile.
    const Delay setting = g_mainThreadDelay;
    return setting == Delay::AsMeasured ? IsAnyTaskBlocked() : setting == Delay::Yes;
}

int Track_ConfigDotSwitch(uint32_t enable) {
    telemetry::AddCall("Track_ConfigDotSwitch", {std::to_string(enable)});
    return 0;
}

int Track_SetMeetingSDKDotSwitch(uint32_t enable) {
    telemetry::AddCall("Track_SetMeetingSDKDotSwitch", {std::to_string(enable)});
    return 0;
}

void Track_ConfigKeyLogSwitch(uint32_t enable) {
    telemetry::AddCall("Track_ConfigKeyLogSwitch", {std::to_string(enable)});
}

// Either pointer may be null if the caller wants only one time. The base time comes from the same
// clock as the event durations, and the two are read directly after each other so that they
// describe nearly the same moment.
void Track_GetServerUtcTimeAndBaseTime(uint64_t* serverUtcTime, uint64_t* baseTime) {
    if (serverUtcTime != nullptr) *serverUtcTime = VESK_GetSystemTime();
    if (baseTime != nullptr) *baseTime = VESK_GetSysRunTimeEx();
}

int GetConfctrlAddr(bool isInternational, std::string& address) {
    // The old value is overwritten even when the result is 1; the address is then empty.
    address = RegionOf(isInternational).confctrlAddr;
    return address.empty() ? 1 : 0;
}

int GetNetDetectIps(std::vector<std::string>& addresses, bool isInternational) {
    // Replaces the list. An empty list still counts as success, unlike an empty address in
    // GetConfctrlAddr.
    addresses = RegionOf(isInternational).netDetectIps;
    return 0;
}

int GetWakeupKeyWords(std::set<std::string>& first, std::set<std::string>& second,
                      std::set<std::string>& third) {
    // tuple_cat turns the configured value into a plain tuple, which std::tie can assign to the
    // three references. Their earlier contents are replaced.
    std::tie(first, second, third) = std::tuple_cat(sim::GetServiceConfig().wakeupKeyWords);
    return 0;
}

int GetOrignalCorpTrustAppId(char* buffer, uint32_t size) {
    if (buffer == nullptr || size == 0) return 1;
    const std::string id = sim::GetServiceConfig().corpTrustAppId;
    // Strictly less, to leave room for the terminating null: an id of 8 characters needs a buffer
    // of 9.
    const bool fits = id.size() < size;
    // Copies the id with its null or nothing at all. A cut id could pass for another one, so the
    // buffer holds an empty string if the id does not fit.
    memcpy(buffer, id.c_str(), fits ? id.size() + 1 : 0);
    if (!fits) buffer[0] = '\0';
    return fits ? 0 : 1;
}

namespace sim {

// Returns 0 both for a module without messages and for one out of range. ClearTelemetry does not
// reset these counts, so a test that needs its own count has to subtract an earlier reading.
uint64_t TrackedMessages(int32_t module) {
    const auto* count = MessageCount(module);
    return count != nullptr ? count->load(std::memory_order_relaxed) : 0;
}

void SetMainThreadDelay(bool isDelayed) {
    // Either value replaces the measurement: from now on Track_IsMainThreadDelay no longer asks
    // IsAnyTaskBlocked.
    g_mainThreadDelay = isDelayed ? Delay::Yes : Delay::No;
}

}  // namespace sim
