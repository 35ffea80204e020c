/*
 * Computes the size of the recorded canvas and the places of the pictures on it. Build picks one
 * of three arrangements. The two with a main picture take its width from MainWidth and give the
 * rest of the canvas width to small pictures.
 */
#include "confctrl/record/RecordLayoutPolicy.h"

#include <algorithm>

namespace {

constexpr int32_t kStrongCpuLevels[] = {11, 12};
constexpr uint32_t kMaxGalleryWindows = 25;
constexpr uint32_t kSmallPictures = 6;  // in the column; the inset is as large as one of them

}  // namespace

RecordResolution RecordResolution::Of(int32_t cpuLevel, bool isMultiPicture) {
    const bool isStrong = std::ranges::find(kStrongCpuLevels, cpuLevel) != std::end(kStrongCpuLevels);
    if (isMultiPicture)
        return isStrong ? RecordResolution{1920, 924, 2097152} : RecordResolution{1494, 720, 2097152};
    return isStrong ? RecordResolution{1920, 1080, 2621440} : RecordResolution{1280, 720, 1258291};
}

// An unknown layout type gets the centered main picture. Only the gallery depends on
// `windowCount`.
std::vector<LayoutRect> RecordLayoutPolicy::Build(uint32_t layoutType, uint32_t windowCount) const {
    if (layoutType == RECORD_LAYOUT_GALLERY) return BuildGalleryLayout(windowCount);
    if (layoutType == RECORD_LAYOUT_SIDE_STRIP) return BuildMainWithSideStripLayout();
    return BuildCenteredMainLayout();
}

// Uses the smallest square grid that holds the windows, less the rows that stay empty. Five
// windows give 3 columns and 2 rows, so six cells are returned, one more than needed. On a canvas
// of 1920x1080 they are 640x360 each and begin at y = 180. A count of 0 is treated as 1.
std::vector<LayoutRect> RecordLayoutPolicy::BuildGalleryLayout(uint32_t windowCount) const {
    const uint32_t count = std::clamp(windowCount, 1U, kMaxGalleryWindows);
    uint32_t columns = 1;
    while (columns * columns < count) ++columns;
    const uint32_t rows = (count + columns - 1) / columns;

    // The largest area that cells of 16:9 fill.
    const uint32_t byWidth = m_width * 9 * rows;
    const uint32_t byHeight = m_height * 16 * columns;
    const uint32_t areaWidth = std::min(m_width, byHeight / (9 * rows));
    const uint32_t areaHeight = std::min(m_height, byWidth / (16 * columns));
    // Rounded down to even numbers, because the colour planes of I420 have half the width and
    // height.
    const uint32_t cellWidth = areaWidth / columns & ~1U;
    const uint32_t cellHeight = areaHeight / rows & ~1U;

    std::vector<LayoutRect> cells;
    for (uint32_t i = 0; i < rows * columns; ++i) {
        const uint32_t x = (m_width - areaWidth) / 2 + i % columns * cellWidth;
        const uint32_t y = (m_height - areaHeight) / 2 + i / columns * cellHeight;
        cells.push_back({{x, y, cellWidth, cellHeight}});
    }
    return cells;
}

// The inset covers the upper right corner of the main picture. On 1494x720 the main picture spans
// x = 107 to 1387, and the inset of 214x120 begins at x = 1173.
std::vector<LayoutRect> RecordLayoutPolicy::BuildCenteredMainLayout() const {
    const uint32_t mainWidth = MainWidth();
    const uint32_t insetWidth = m_width - mainWidth;
    const uint32_t mainRight = (m_width + mainWidth + 1) / 2;
    return {{{(m_width - mainWidth) / 2, 0, mainWidth, m_height}},
            {{mainRight - insetWidth, 0, insetWidth, m_height / kSmallPictures}, 1}};
}

// Returns seven cells, the main one first, then the column from top to bottom.
std::vector<LayoutRect> RecordLayoutPolicy::BuildMainWithSideStripLayout() const {
    const uint32_t mainWidth = MainWidth();
    const uint32_t smallHeight = m_height / kSmallPictures;
    std::vector<LayoutRect> cells{{{0, 0, mainWidth, m_height}}};
    for (uint32_t i = 0; i < kSmallPictures; ++i) {
        cells.push_back({{mainWidth, i * smallHeight, m_width - mainWidth, smallHeight}});
    }
    return cells;
}

/// Leaves room for a column of small pictures of about 16:9.
uint32_t RecordLayoutPolicy::MainWidth() const {
    // The canvas must be wider than the result: callers subtract it from the unsigned m_width.
    // 1920x924 leaves 275x154 for a small picture, 1494x720 leaves 214x120.
    return m_width == 1920 ? 1645 : 1280;
}
