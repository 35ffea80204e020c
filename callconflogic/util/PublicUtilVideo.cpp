// PublicUtil: how pictures are turned and mirrored, depending on how the device is held.

#include <array>

#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

constexpr uint32_t kOrientations = 4;

/// One row for each orientation: first for the first camera, then for all other cameras.
using Rotations = std::array<PublicUtil::VideoSetInfo, 2 * kOrientations>;

constexpr Rotations kPhone = {
    {{3, 3, 1}, {2, 2, 0}, {1, 1, 1}, {0, 0, 0}, {1, 3, 1}, {2, 2, 0}, {3, 1, 1}, {0, 0, 0}}};
constexpr Rotations kPad = {
    {{1, 1, 1}, {2, 2, 0}, {3, 3, 1}, {0, 0, 0}, {1, 3, 1}, {2, 2, 0}, {3, 1, 1}, {0, 0, 0}}};
constexpr Rotations kType2 = {
    {{3, 3, 1}, {2, 2, 0}, {1, 1, 1}, {0, 0, 0}, {3, 3, 1}, {0, 2, 0}, {1, 1, 1}, {2, 0, 0}}};

}  // namespace

PublicUtil::VideoSetInfo PublicUtil::GetVideoSetInfo(int32_t orientation, bool isFirstCamera,
                                                     bool isSvcConf) {
    // Rows 0 to 3 belong to the first camera and rows 4 to 7 to the others: orientation 2 of
    // another camera uses row 6.
    const uint32_t paramIndex = static_cast<uint32_t>(orientation) + (isFirstCamera ? 0 : kOrientations);
    // The tables share one type and so one size, so this check covers whichever table is chosen
    // below.
    if (paramIndex >= kPhone.size()) {
        LOG(Error) << "paramIndex(" << paramIndex << ") is out of range";
        return {};
    }
    const int32_t platformType = GetPlatformType();
    const bool isFolded = GetDevFoldedState() == 1;
    LOG(Info) << "m_platformType: " << platformType << ", isSvcConf: " << isSvcConf
              << ", paramIndex: " << paramIndex << ", m_devFoldedState: " << GetDevFoldedState()
              << ", oriType: " << orientation;

    // With SVC the receiver turns the picture, so nothing is turned for display.
    const auto rowOf = [&](const Rotations& table) {
        // Works on a copy, because the tables are constant and the cases below may adjust the row
        // further.
        VideoSetInfo row = table[paramIndex];
        if (isSvcConf) row.displayRotation = 0;
        return row;
    };
    switch (platformType) {
        case 2:
            return rowOf(kType2);
        case 3:
            return rowOf(kPhone);
        case 4: {
            VideoSetInfo row = rowOf(kPhone);
            // This platform uses the phone's table for everything but the capture rotation.
            row.captureRotation = 0;
            return row;
        }
        case 6: {
            VideoSetInfo row = rowOf(kPad);
            if (isFolded) {
                LOG(Info) << "captureRotation: " << row.captureRotation;
                // Folding swaps 0 and 2, which is half a turn, and leaves 1 and 3 alone. The table
                // holds only values from 0 to 3, so the subtraction cannot wrap.
                if (row.captureRotation % 2 == 0) row.captureRotation = 2 - row.captureRotation;
            }
            return row;
        }
        case 10:
        case 11:
        case 12:
            // No table is used here; the orientation itself becomes the first field.
            return {static_cast<uint32_t>(orientation), 0, 0};
        default:
            // Platforms without a case, including the initial type 0, get a record of default
            // values.
            return {};
    }
}
