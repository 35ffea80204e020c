#pragma once

#include <cstdint>
#include <vector>

#include "confctrl/record/YuvUtil.h"

/// The size and the bit rate of a recording's pictures.
struct RecordResolution {
    uint32_t width;
    uint32_t height;
    int64_t bitRate;

    static RecordResolution Of(int32_t cpuLevel, bool isMultiPicture);
};

/// A place on the canvas. What lies in layer 1 covers layer 0.
struct LayoutRect : PictureArea {
    uint32_t layer = 0;

    bool operator==(const LayoutRect&) const = default;
};

enum RecordLayoutType : uint32_t {
    RECORD_LAYOUT_INSET = 0,       ///< a main picture with a small one in its corner
    RECORD_LAYOUT_SIDE_STRIP = 1,  ///< a main picture with a column of small ones
    RECORD_LAYOUT_GALLERY = 2,     ///< pictures of one size
};

/// Arranges several pictures on one canvas.
class RecordLayoutPolicy {
public:
    RecordLayoutPolicy(uint32_t width, uint32_t height) : m_width(width), m_height(height) {}

    std::vector<LayoutRect> Build(uint32_t layoutType, uint32_t windowCount) const;

private:
    std::vector<LayoutRect> BuildGalleryLayout(uint32_t windowCount) const;
    std::vector<LayoutRect> BuildCenteredMainLayout() const;
    std::vector<LayoutRect> BuildMainWithSideStripLayout() const;
    uint32_t MainWidth() const;

    uint32_t m_width;
    uint32_t m_height;
};
