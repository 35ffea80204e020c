#pragma once

#include <cstdint>
#include <string>

#include "sim/world.h"

// What happens to shares while they run, in the data conference or over the media engine. The user's
// conference uses one of the two, and that one reports the event. Some events exist only in one of them.

namespace sim {

enum class ShareEvent : uint32_t {
    // ---- The user's own share. If a comment names two things, they are `value` and `secondValue` ----
    StartFailed,     ///< an error code
    StartAbandoned,  ///< an error code; the library does not wait for the start any more. Only by the engine
    CaptureFailed,   ///< the module that failed, and an error code
    OutOfMemory,
    MonitorRemoved,  ///< the monitor that is shared
    SecondMonitorGone,
    ScreenLocked,
    WindowInBackground,
    WindowState,  ///< as the system numbers it
    CaptureFellBack,
    CaptureNeedsSwitch,
    BackgroundAbility,  ///< whether the background may move while it is annotated
    DataNeeded,         ///< the engine asks for the picture again; only by the engine
    EngineStopped,      ///< the engine ends the share, and will start it again; only by the engine
    EngineRestarted,    ///< the engine has started the share again; only by the engine
    ControlTakenAway,   ///< the participant who controls the screen is not allowed to any more; only by the
                        ///< engine

    // ---- Others' shares ----
    RenderFailed,    ///< 1: the renderer itself has failed
    PictureChanged,  ///< two values
    Codec,
    PacketsLost,        ///< so many that another network may be better
    NoRecordingMemory,  ///< above 0: no memory is left
    WindowLoaded,       ///< only by the engine

    // ---- The connection to the data conference ----
    PutOut,
    Lost,        ///< 1: the connection broke, 0: it works again
    Unreadable,  ///< how many packets could not be decrypted
    ServerBack,

    // ---- For telemetry ----
    TrackLog,       ///< a number and a text
    ApiTrace,       ///< a direction and a text
    ThreadBlocked,  ///< a text
};
/// Returns false when the user is in no conference where this can happen.
bool HappenToShare(ShareEvent event, uint32_t value = 0, uint32_t secondValue = 0,
                   const std::string& text = {});

// Only over the media engine:

/// The participant starts a new share while the user still watches the previous one.
void ResumeShare(const Participant& who);
/// The engine has removed what the participant had drawn on a share.
void WipeAnnotation(const Participant& who);
/// The participant draws on the whiteboard that is open.
void DrawOnWhiteBoard(const Participant& who);

/// The engine reports a measurement of its share, for telemetry. `measurement` is the record that belongs to
/// this AuxCommonTrack::Kind.
void MeasureShare(uint32_t kind, const void* measurement, size_t length);
template <class Measurement>
void MeasureShare(uint32_t kind, const Measurement& measurement) {
    MeasureShare(kind, &measurement, sizeof measurement);
}

}  // namespace sim
