#pragma once

#include "telemetry/UtEventNotify.h"

/// The timed usage events of a join, and the steps that two of them consist of.
namespace jointiming {

inline constexpr char kLocal[] = "ut_index_join_conf_local";
inline constexpr char kRemote[] = "ut_index_join_conf_remote";
inline constexpr char kSignature[] = "ut_index_get_rtc_signature_info";
inline constexpr char kSteps[] = "ut_index_join_conf_time_statistics";
inline constexpr char kStepsAfterWaiting[] = "ut_index_waiting_enter_conf_statistics";

inline void Begin(const char* event) {
    UtEventNotify::StartUtEvent(event);
}
enum class Span { Whole, Local, Remote };  ///< each includes the events of the ones before it

/// Starts to measure how long a join takes, when the application asks for it.
inline void Start(UtJoinType type, Span span = Span::Local) {
    UtEventNotify::StartJoinConfTiming(type);
    if (span >= Span::Local) Begin(kLocal);
    if (span >= Span::Remote) Begin(kRemote);
}
/// The step is reported as failed unless EndStep is called.
inline void BeginStep(const char* event, const char* step) {
    UtEventNotify::AddUtSubEventFailed(event, step);
}
inline void EndStep(const char* event, const char* step) {
    UtEventNotify::AddUtSubEventSucceeded(event, step);
}

}  // namespace jointiming
