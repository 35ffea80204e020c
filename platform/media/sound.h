#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "oko_commonlib/person_ids.h"

namespace media {

/// A participant who speaks, and the volume: 1 to 100.
struct Voice {
    EngineId userId;
    uint64_t userNo = 0;
    uint32_t volume = 0;
};

inline constexpr uint32_t kFramesOfSoundPerSecond = 100;

/// The error code for a file that does not exist.
inline constexpr uint32_t kNoSuchFile = 2;
bool IsFile(const char* path);

/// Ten milliseconds of sound, with 16 bits per sample.
using Samples = std::vector<int16_t>;

/// The pitch of a participant's voice, in hertz.
uint32_t PitchOf(uint64_t userNo);
/// Adds one frame of a participant's voice: a tone with the participant's own pitch.
void AddVoice(Samples& samples, const Voice& voice, uint64_t frame);
void Mix(Samples& samples, const Samples& others);

}  // namespace media
