#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>

#include "sim/world.h"

namespace sorvik::nmx {
class ISRTCEngineEventHandler;
}

// What others do in a media room of the NMX engine, beside speaking and sharing (Participant::StartShare).
// The user hears of it when he is in that room and the conference shares over the engine.

namespace sim {

void StartAuxWhiteBoard(const Participant& who);  ///< also takes it over
void StopAuxWhiteBoard(const Participant& who);

/// Opens a layer to draw on shares. A participant who shares also does so when the user asks to draw on the
/// share. A test may have "request_annotation" fail (the participant refuses) or lose its answer (has not
/// decided).
void StartAnnotating(const Participant& who);
void StopAnnotating(const Participant& who);

enum class ScreenControl : uint32_t {
    Give = 0,  ///< the user may control her screen
    Ask = 1,   ///< she wants to control the user's
    Refuse = 2,
    End = 3,
};
void ControlScreen(const Participant& who, ScreenControl action);

/// Everybody hears her computer as well.
void ShareSound(const Participant& who, bool isOn = true);

// What the media servers see of somebody, and tell everybody: how her media get through, and that her
// computer does not keep up.
void TellNetworkOf(const Participant& who, const Network& network);
void TellFreezingOf(const Participant& who, bool isFreezing = true);

// What the engine hears around the user, while it has been asked to listen for it. A test plans what becomes
// of such a report by the name of its event, as in World::LoseNext("onBGMDetectResult").

void PlayMusic();
void Howl(bool isOn = true);        ///< his loudspeaker sounds back through his microphone; on both engines
void Echo(const Participant& who);  ///< her loudspeaker does, through hers
void DistortVoice();                ///< noise reduction damages his voice

/// Another application wants his microphone or loudspeaker, for one of the reasons from 1 to 5.
void InterruptSound(uint32_t hint);
/// Media arrive that cannot be read.
void GarblePackets(uint32_t reason);

/// Has the engine tell anything else, from its thread.
void RaiseNmxEvent(std::function<void(sorvik::nmx::ISRTCEngineEventHandler&)> event);
/// One of nmx_sdk/aux_messages.h. The record's bytes are copied.
void RaiseAuxMessage(uint32_t type, uint32_t param1 = 0, uint32_t param2 = 0, const void* record = nullptr,
                     size_t length = 0);
template <class Record>
requires std::is_class_v<Record> && std::is_trivially_copyable_v<Record>
void RaiseAuxMessage(uint32_t type, const Record& record) {
    RaiseAuxMessage(type, 0, 0, &record, sizeof record);
}

}  // namespace sim
