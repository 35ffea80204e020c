/*
 * Makes voices as sine tones and sums sounds into 16-bit buffers. AddVoice and Mix both add to
 * what the buffer already holds, so they can follow one another in any order until a sum reaches
 * the limits, where it is clamped instead of wrapping.
 */
#include "media/sound.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <limits>
#include <numbers>

namespace media {
namespace {

void Add(int16_t& sample, int32_t value) {
    using Limits = std::numeric_limits<int16_t>;
    sample = static_cast<int16_t>(std::clamp<int32_t>(sample + value, Limits::min(), Limits::max()));
}

}  // namespace

bool IsFile(const char* path) {
    std::error_code ignored;
    return path && std::filesystem::is_regular_file(path, ignored);
}

void AddVoice(Samples& samples, const Voice& voice, uint64_t frame) {
    constexpr double kAmplitude = 80;  // for a volume of 1
    const uint64_t rate = samples.size() * kFramesOfSoundPerSecond;
    const uint64_t pitch = PitchOf(voice.userNo);
    for (size_t i = 0; i < samples.size(); ++i) {
        // Counted in whole numbers from frame 0, so the tone has no jump between frames. With 480
        // samples and a pitch of 210, frame 1 starts at 480 * 210 % 48000 = 4800, a tenth of a
        // cycle.
        const uint64_t phase = (frame * samples.size() + i) * pitch % rate;
        const double angle = 2 * std::numbers::pi * static_cast<double>(phase) / static_cast<double>(rate);
        Add(samples[i], static_cast<int32_t>(kAmplitude * voice.volume * std::sin(angle)));
    }
}

void Mix(Samples& samples, const Samples& others) {
    for (size_t i = 0; i < std::min(samples.size(), others.size()); ++i) Add(samples[i], others[i]);
}

// From 200 to 990 in steps of 10. Numbers that differ by 80 share a pitch.
uint32_t PitchOf(uint64_t userNo) {
    return static_cast<uint32_t>(200 + userNo % 80 * 10);
}

}  // namespace media
