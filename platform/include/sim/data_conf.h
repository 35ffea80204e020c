#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <type_traits>

#include "sim/world.h"

// What participants do in the data conference, besides sharing (Participant::StartShare). A user who joins
// later is told of a whiteboard that is still there. The user is told of everything else only while the user
// is in the data conference.

namespace sim {

/// Returns false if there is a whiteboard already.
bool StartWhiteBoard(const Participant& who);
void StopWhiteBoard(const Participant& who);
void TurnWhiteBoardPage(const Participant& who);  ///< to a new page

/// The participant asks to control what the user shares, also if the conference shares over the media engine.
/// The user's client answers.
void AskForControl(const Participant& who);
/// The participant asks to draw on what the user shares, in both kinds of conferences.
void AskToDraw(const Participant& who);

/// A window of this computer that can be shared.
uintptr_t OpenWindow(const std::string& title);
void CloseWindow(uintptr_t window);

/// Raises an event of the data-conference library from its thread. The record's bytes are copied.
void RaiseDataConfEvent(uint32_t msgId, uint32_t param1 = 0, uint32_t param2 = 0,
                        const void* record = nullptr, size_t length = 0);
template <class Record>
requires std::is_trivially_copyable_v<Record>
void RaiseDataConfEvent(uint32_t msgId, uint32_t param1, uint32_t param2, const Record& record) {
    RaiseDataConfEvent(msgId, param1, param2, &record, sizeof record);
}

}  // namespace sim
