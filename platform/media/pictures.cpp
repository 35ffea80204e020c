/*
 * Draws moving pictures into I420 buffers. The content follows from the user number, the time and
 * the picture's size alone, so equal input gives equal bytes. Resize has to come first, because
 * the drawing functions take the size from the picture and write all three planes: brightness row
 * by row, then colour through Paint.
 */
#include "media/pictures.h"

#include <cmath>
#include <cstring>
#include <numbers>

namespace media {
namespace {

constexpr uint32_t kPeriod = 256;  // of the wave, in pixels

/// Fills the two colour planes.
void Paint(Picture& picture, sim::Colour colour) {
    // Resize makes both sides even, so a quarter is exactly one colour plane: 640x360 has 230400
    // bytes of luma and 57600 each for U and V.
    const size_t luma = size_t{picture.width} * picture.height;
    const size_t chroma = luma / 4;
    std::memset(picture.data.data() + luma, colour.u, chroma);
    std::memset(picture.data.data() + luma + chroma, colour.v, chroma);
}

}  // namespace

void Picture::Resize(uint32_t newWidth, uint32_t newHeight) {
    width = newWidth & ~1u;
    height = newHeight & ~1u;
    data.resize(size_t{width} * height * 3 / 2);
}

void DrawPerson(Picture& picture, uint64_t userNo, std::chrono::milliseconds time) {
    constexpr uint32_t kDarkest = 64;
    // The extra period lets a row start at any offset from 0 to 255 and still copy a full width.
    std::vector<uint8_t> wave(picture.width + kPeriod);
    for (uint32_t x = 0; x < wave.size(); ++x) {
        const uint32_t phase = x % kPeriod;
        wave[x] = static_cast<uint8_t>(kDarkest + (phase < kPeriod / 2 ? phase : kPeriod - phase));
    }
    const auto shift = static_cast<uint32_t>(time.count() / 5);
    for (uint32_t y = 0; y < picture.height; ++y) {
        std::memcpy(picture.data.data() + size_t{y} * picture.width, wave.data() + (y + shift) % kPeriod,
                    picture.width);
    }
    Paint(picture, ColourOf(userNo));
}

void DrawShare(Picture& picture, uint64_t userNo, std::chrono::milliseconds time) {
    constexpr uint8_t kPaper = 235;
    constexpr uint8_t kInk = 40;
    constexpr uint32_t kLineHeight = 16;
    constexpr uint32_t kFullLine = 100;  // per cent
    const auto shift = static_cast<uint32_t>(time.count() / 20);
    for (uint32_t y = 0; y < picture.height; ++y) {
        uint8_t* row = picture.data.data() + size_t{y} * picture.width;
        std::memset(row, kPaper, picture.width);
        const uint32_t line = (y + shift) / kLineHeight;
        if (line % 2 == 0) continue;
        // From 30 to 89 per cent. It depends on the line and not on the row, so a line keeps its
        // length while it scrolls.
        const uint32_t length = 30 + static_cast<uint32_t>((line * 37 + userNo) % 60);  // per cent
        std::memset(row, kInk, size_t{picture.width} * length / kFullLine);
    }
    Paint(picture, {128, 128});
}

sim::Colour ColourOf(uint64_t userNo) {
    constexpr double kRadius = 100;
    constexpr uint64_t kGoldenAngle = 137;
    // User 1 gets 137 degrees, hence u = 55 and v = 196. Results stay within 28 to 228, which fits
    // a byte.
    const double hue = static_cast<double>(userNo * kGoldenAngle % 360) * std::numbers::pi / 180;
    return {static_cast<uint8_t>(std::lround(128 + kRadius * std::cos(hue))),
            static_cast<uint8_t>(std::lround(128 + kRadius * std::sin(hue)))};
}

}  // namespace media
