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

/// Neighbours in the list of people differ as much as they can.
sim::Colour ColourOf(uint64_t userNo);
/// Somebody's video: a wave in that person's colour, which runs through the picture.
void DrawPerson(Picture& picture, uint64_t userNo, std::chrono::milliseconds time);
/// What somebody shares: black lines on white paper, which roll by.
void DrawShare(Picture& picture, uint64_t userNo, std::chrono::milliseconds time);

}  // namespace media
