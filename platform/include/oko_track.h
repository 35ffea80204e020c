#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

// Telemetry: usage events, traces of the calls between libraries, and the data that the service gives to its
// clients. Any thread may call these functions, and they return at once. Results are 0 for success.

// ---- Usage events ----------------------------------------------------------------------------------------

/// The texts are only read during the call.
struct TrackUserTrackParam {
    const char* type = nullptr;
    const char* eventName = nullptr;
    const char* resultCode = nullptr;  ///< null when the event has no result
    const char* confId = nullptr;      ///< may be null
    const char* args = nullptr;        ///< JSON
    uint32_t reserved1 = 0;
    uint32_t reserved2 = 0;
};
int Track_AddUserTrack(const TrackUserTrackParam* track);
/// Ends the timed event that CommonUtil::UTStartEvent began.
int Track_FinishEvent(const char* indexName, const TrackUserTrackParam* track);

// ---- The conference that events belong to ----------------------------------------------------------------

struct TrackConfInfoParam {
    const char* firstText;
    const char* secondText;
};
int Track_SetConfInfoParam(const TrackConfInfoParam* info);
void track_set_confid(const char* confId);
void MediaTrack_SetConfId(const char* confId);
void MediaTrack_SetConfServeType(const char* serverType);  ///< "NMX" or "RTC"
void MediaTrack_AddStaticShowInfo();

// ---- Traces and errors -----------------------------------------------------------------------------------

/// One line of the trace of calls between two libraries, named by their numbers.
void Track_AddTraceApiLog(int32_t from, int32_t to, const char* format, ...)
    __attribute__((format(printf, 3, 4)));
void Track_AddTraceApiLogStr(int32_t from, int32_t to, const char* text);
void Track_AddNMXTrack(uint32_t first, uint32_t second, bool flag);
void Track_TimeTakenDotData(const char* text);
void track_rtc_error(const char* operation, int32_t result, const char* extra);
void Track_ErrorAnalyze(const char* eventName, const char* text);

/// Counts one finished task: of the logic thread (0) or the media engine (10). Fast enough to be called for
/// every task.
void Track_MsgDotCount(int32_t module);
/// Whether the logic thread gets too little processor time at present.
bool Track_IsMainThreadDelay();

// ---- Switches --------------------------------------------------------------------------------------------

int Track_ConfigDotSwitch(uint32_t enable);
int Track_SetMeetingSDKDotSwitch(uint32_t enable);
void Track_ConfigKeyLogSwitch(uint32_t enable);

// ---- What the service provides to its clients ------------------------------------------------------------

/// Returns the service's time in milliseconds since 1970, and the local running time that belongs to it.
void Track_GetServerUtcTimeAndBaseTime(uint64_t* serverUtcTime, uint64_t* baseTime);
/// Returns 1 when no address is configured.
int GetConfctrlAddr(bool isInternational, std::string& address);
int GetNetDetectIps(std::vector<std::string>& addresses, bool isInternational);
int GetWakeupKeyWords(std::set<std::string>& first, std::set<std::string>& second,
                      std::set<std::string>& third);
/// Leaves the buffer empty when the text does not fit.
int GetOrignalCorpTrustAppId(char* buffer, uint32_t size);
