#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace sim {

// What telemetry was given, for a test to read back. The newest few thousand entries are kept. Any thread.

/// A usage event, whichever road it took.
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
    // A timed event's only.
    std::string indexName = {};
    std::vector<Step> steps = {};
    std::optional<uint64_t> milliseconds = {};  ///< from its start; nothing when it never began
};
/// In the order of the calls; all of them when no name is given.
std::vector<UserTrack> UserTracks(std::string_view eventName = {});

/// The arguments of every call of another telemetry function, as texts:
/// TrackCalls("track_rtc_error") gives {{"rtc JoinRoom", "17", ""}}.
std::vector<std::vector<std::string>> TrackCalls(std::string_view function);

/// How often Track_MsgDotCount was called with this number, from -1 to 30.
uint64_t TrackedMessages(int32_t module);

void ClearTelemetry();

/// What Track_IsMainThreadDelay answers from now on, whatever the watch over the threads has seen.
void SetMainThreadDelay(bool isDelayed);

}  // namespace sim
