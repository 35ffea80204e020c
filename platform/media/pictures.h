#pragma once

#include <cstdint>
#include <vector>

#include "sim/world.h"

namespace media {

struct Picture {
    static constexpr uint32_t kI420 = 100;  ///< the planes Y, U and V one after the other

    uint32_t format = kI420;
    uint32_t width = 0;
    uint32_t height = 0;
    std::vector<uint8_t> data;

    void Resize(uint32_t newWidth, uint32_t newHeight);
};

/// Participants who follow each other in the list get colours that differ as much as possible.
sim::Colour ColourOf(uint64_t userNo);
/// A participant's video: a wave in the participant's colour, which moves through the picture.
void DrawPerson(Picture& picture, uint64_t userNo, std::chrono::milliseconds time);
/// What a participant shares: black lines on white paper, which scroll.
void DrawShare(Picture& picture, uint64_t userNo, std::chrono::milliseconds time);

}  // namespace media
