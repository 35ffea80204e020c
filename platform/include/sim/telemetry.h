#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sim {

// For tests: what the library has passed to telemetry. The newest few thousand entries are kept. Any thread.

/// A usage event, whichever function reported it.
struct UserTrack {
    std::string type;
    std::string eventName;
    std::optional<std::string> resultCode;
    std::optional<std::string> confId;
    std::string args;  ///< JSON

    struct Step {
        std::string name;
        bool isSuccess;
        bool operator==(const Step&) const = default;
    };
    // For timed events only
    std::string indexName = {};
    std::vector<Step> steps = {};
    /// Since the start of the event; empty if it was never started.
    std::optional<uint64_t> milliseconds = {};
};
/// Returns the usage events with this name, or all if the name is empty, in the order of the calls.
std::vector<UserTrack> UserTracks(std::string_view eventName = {});

/// The arguments of all calls of another telemetry function, as texts. Example: TrackCalls("track_rtc_error")
/// gives {{"rtc JoinRoom", "17", ""}}.
std::vector<std::vector<std::string>> TrackCalls(std::string_view function);

/// How often Track_MsgDotCount was called with this number, from -1 to 30.
uint64_t TrackedMessages(int32_t module);

void ClearTelemetry();

/// Sets what Track_IsMainThreadDelay returns from now on, independent of the real state of the threads.
void SetMainThreadDelay(bool isDelayed);

}  // namespace sim
