#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>

#include "sim/world.h"

namespace sorvik::nmx {
class ISRTCEngineEventHandler;
}

// What other participants do in a media room of the NMX engine, besides speaking and sharing
// (Participant::StartShare). The user is told of it while the user is in that room, if the conference shares
// over the engine.

namespace sim {

void StartAuxWhiteBoard(const Participant& who);  ///< also takes the whiteboard over from another participant
void StopAuxWhiteBoard(const Participant& who);

/// The participant opens a layer to draw on shares. A participant who shares also does this when the user
/// asks to draw on the share. A test can let "request_annotation" fail (the participant refuses), or lose its
/// answer (the participant has not decided yet).
void StartAnnotating(const Participant& who);
void StopAnnotating(const Participant& who);

enum class ScreenControl : uint32_t {
    Give = 0,  ///< the user may control this participant's screen
    Ask = 1,   ///< this participant asks to control the user's screen
    Refuse = 2,
    End = 3,
};
void ControlScreen(const Participant& who, ScreenControl action);

/// All participants also hear the sound of this participant's computer.
void ShareSound(const Participant& who, bool isOn = true);

// What the media servers notice about a participant and report to all others: how well the participant's
// media get through, and that the participant's computer is too slow.
void TellNetworkOf(const Participant& who, const Network& network);
void TellFreezingOf(const Participant& who, bool isFreezing = true);

// What the engine hears around the user, once the library has asked it to listen. A test can plan what
// happens to such a report by the name of its event, as in World::LoseNext("onBGMDetectResult").

void PlayMusic();
void Howl(bool isOn = true);  ///< the user's microphone picks up the user's loudspeaker; on both engines
void Echo(const Participant& who);  ///< this participant's microphone picks up this participant's loudspeaker
void DistortVoice();                ///< noise reduction damages the user's voice

/// Another application wants the user's microphone or loudspeaker, for one of the reasons from 1 to 5.
void InterruptSound(uint32_t hint);
/// Media packets arrive that the engine cannot read.
void GarblePackets(uint32_t reason);

/// Makes the engine report any other event, from its own thread.
void RaiseNmxEvent(std::function<void(sorvik::nmx::ISRTCEngineEventHandler&)> event);
/// Raises a message of nmx_sdk/aux_messages.h. The record's bytes are copied.
void RaiseAuxMessage(uint32_t type, uint32_t param1 = 0, uint32_t param2 = 0, const void* record = nullptr,
                     size_t length = 0);
template <class Record>
requires std::is_class_v<Record> && std::is_trivially_copyable_v<Record>
void RaiseAuxMessage(uint32_t type, const Record& record) {
    RaiseAuxMessage(type, 0, 0, &record, sizeof record);
}

}  // namespace sim
