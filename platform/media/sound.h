#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "oko_commonlib/person_ids.h"

namespace media {

/// Who speaks, and how loud: 1 to 100.
struct Voice {
    EngineId userId;
    uint64_t userNo = 0;
    uint32_t volume = 0;
};

inline constexpr uint32_t kFramesOfSoundPerSecond = 100;

/// What an engine refuses to play: there is no such file.
inline constexpr uint32_t kNoSuchFile = 2;
bool IsFile(const char* path);

/// Ten milliseconds of 16 bits a sample.
using Samples = std::vector<int16_t>;

/// In hertz.
uint32_t PitchOf(uint64_t userNo);
/// Adds what a voice says in one frame: a tone of its own pitch.
void Sing(Samples& samples, const Voice& voice, uint64_t frame);
void Mix(Samples& samples, const Samples& others);

}  // namespace media
