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
enum class Span { Whole, Local, Remote };  ///< each with the ones before it

/// Measures how long a join takes that the application asks for.
inline void Start(UtJoinType type, Span span = Span::Local) {
    UtEventNotify::StartJoinConfTiming(type);
    if (span >= Span::Local) Begin(kLocal);
    if (span >= Span::Remote) Begin(kRemote);
}
/// A step counts as failed until it has ended.
inline void BeginStep(const char* event, const char* step) {
    UtEventNotify::AddUtSubEventFailed(event, step);
}
inline void EndStep(const char* event, const char* step) {
    UtEventNotify::AddUtSubEventSucceeded(event, step);
}

}  // namespace jointiming
