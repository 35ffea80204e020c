#pragma once

#include <cstdint>
#include <vector>

#include "oko_conf_sdk/whiteboard.h"

namespace sim {

/// A picture with 32 bits per pixel, as BGRA.
class Picture {
public:
    Picture(uint32_t width, uint32_t height, uint32_t color);

    void DrawLine(tagOkoPoint from, tagOkoPoint to, uint32_t color);
    /// Writes a BMP file. Returns false if that fails.
    bool Save(const char* path) const;

    uint32_t Width() const { return m_width; }
    uint32_t Height() const { return m_height; }
    const void* Data() const { return m_pixels.data(); }

private:
    uint32_t m_width;
    uint32_t m_height;
    std::vector<uint32_t> m_pixels;
};

}  // namespace sim
