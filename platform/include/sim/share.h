#pragma once

#include <cstdint>
#include <string>

#include "sim/world.h"

// What happens to shares while they run, whether in a data conference or over the media engine. Whichever of
// the two has the user's conference tells of it; what only one of them knows does not happen in the other.

namespace sim {

enum class ShareEvent : uint32_t {
    // ---- The user's own share. A second value goes along where two are named ----
    StartFailed,     ///< a code
    StartAbandoned,  ///< a code, when nobody waits for the start any more; only by the engine
    CaptureFailed,   ///< of a module, with a code
    OutOfMemory,
    MonitorRemoved,  ///< the one that is shared
    SecondMonitorGone,
    ScreenLocked,
    WindowInBackground,
    WindowState,  ///< as the system tells it
    CaptureFellBack,
    CaptureNeedsSwitch,
    BackgroundAbility,  ///< whether what is annotated may move
    DataNeeded,         ///< the engine wants the picture once more; only there, as are the next three
    EngineStopped,      ///< to begin anew
    EngineRestarted,    ///< and goes on
    ControlTakenAway,   ///< from whoever controls it

    // ---- Others' shares ----
    RenderFailed,    ///< 1: the renderer itself
    PictureChanged,  ///< two values
    Codec,
    PacketsLost,        ///< so many that another network may do better
    NoRecordingMemory,  ///< above 0
    WindowLoaded,       ///< only by the engine

    // ---- The way to the data conference ----
    PutOut,
    Lost,        ///< 1, or 0 when it is there again
    Unreadable,  ///< so many packets
    ServerBack,

    // ---- For telemetry ----
    TrackLog,       ///< a number and a text
    ApiTrace,       ///< a direction and a text
    ThreadBlocked,  ///< a text
};
/// False when the user is nowhere where it could happen.
bool HappenToShare(ShareEvent event, uint32_t value = 0, uint32_t secondValue = 0,
                   const std::string& text = {});

// Over the media engine only:

/// She begins to share again while the user still watches her.
void ResumeShare(const Participant& who);
/// The engine has taken away what she has drawn on a share.
void WipeAnnotation(const Participant& who);
/// She draws on the whiteboard that is there.
void DrawOnWhiteBoard(const Participant& who);

/// The engine measures its share for telemetry: `measurement` is the record of this AuxCommonTrack::Kind.
void MeasureShare(uint32_t kind, const void* measurement, size_t length);
template <class Measurement>
void MeasureShare(uint32_t kind, const Measurement& measurement) {
    MeasureShare(kind, &measurement, sizeof measurement);
}

}  // namespace sim
