#include "sim/picture.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <fstream>

namespace sim {

Picture::Picture(uint32_t width, uint32_t height, uint32_t color)
    : m_width(width), m_height(height), m_pixels(size_t{width} * height, color) {}

void Picture::DrawLine(tagOkoPoint from, tagOkoPoint to, uint32_t color) {
    const int64_t dx = int64_t{to.x} - from.x;
    const int64_t dy = int64_t{to.y} - from.y;
    const bool isMostlyHorizontal = std::abs(dx) >= std::abs(dy);
    const int64_t length = isMostlyHorizontal ? dx : dy;
    // Each step goes on by one pixel along the line's longer side. Steps outside the picture are left out,
    // because a line may be much longer than the picture.
    const int64_t start = isMostlyHorizontal ? from.x : from.y;
    const int64_t end = int64_t{isMostlyHorizontal ? m_width : m_height} - 1;
    const int64_t first = std::max<int64_t>(0, length < 0 ? start - end : -start);
    const int64_t last = std::min(std::abs(length), length < 0 ? start : end - start);
    for (int64_t step = first; step <= last; ++step) {
        const double fraction = length == 0 ? 0 : static_cast<double>(step) / std::abs(length);
        const int64_t x = from.x + std::llround(dx * fraction);
        const int64_t y = from.y + std::llround(dy * fraction);
        if (x >= 0 && x < m_width && y >= 0 && y < m_height) m_pixels[y * m_width + x] = color;
    }
}

bool Picture::Save(const char* path) const {
    constexpr uint32_t kHeaderSize = 54;
    const uint32_t size = static_cast<uint32_t>(m_pixels.size() * sizeof(uint32_t));
    char header[kHeaderSize] = {'B', 'M'};
    const auto put = [&header](size_t at, uint32_t value) { std::memcpy(header + at, &value, sizeof value); };
    put(2, kHeaderSize + size);
    put(10, kHeaderSize);
    put(14, 40);  // the size of the second header
    put(18, m_width);
    put(22, -m_height);     // the first line is the top one
    put(26, 1 | 32 << 16);  // one plane, 32 bits a pixel
    put(34, size);
    std::ofstream file(path, std::ios::binary);
    file.write(header, sizeof header);
    file.write(reinterpret_cast<const char*>(m_pixels.data()), size);
    return file.good();
}

}  // namespace sim
