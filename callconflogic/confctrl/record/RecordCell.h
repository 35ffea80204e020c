#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "confctrl/record/RecordLayoutPolicy.h"
#include "confctrl/record/YuvUtil.h"

/// Whose pictures belong into a cell.
struct RecordCellContent {
    bool isShare = false;
    bool isLocalUser = false;
    uint32_t userId = 0;
    std::string pId;  ///< whose remote pictures; "0" for a stream that follows the speaker
    uint32_t originWidth = 0;
    uint32_t originHeight = 0;

    bool operator==(const RecordCellContent&) const = default;
    /// In whatever size his pictures come.
    bool IsOfSame(const RecordCellContent& other) const {
        return isShare == other.isShare && isLocalUser == other.isLocalUser && userId == other.userId &&
               pId == other.pId;
    }
};

/// A place on the recorded canvas, with the newest picture for it. Whoever brings a picture scales it on its
/// own thread; neither he nor who composes the canvas waits for the other. Any thread.
class RecordCell {
public:
    RecordCell(RecordCellContent content, const LayoutRect& rect) : content(std::move(content)), rect(rect) {}

    /// Scales the picture to fit the cell.
    void PushUserFrame(const I420Source& picture, YuvUtil::Filter filter);
    /// Begins with the newest picture of another cell.
    void TakeOver(const RecordCell& other);
    /// False when there is no picture yet.
    bool DrawTo(const I420View& canvas) const;
    /// Where the picture lies in the cell.
    PictureArea GetRenderArea() const;

    const RecordCellContent content;
    const LayoutRect rect;

private:
    struct FittedPicture {
        I420Picture picture;
        PictureArea area;
    };
    std::shared_ptr<const FittedPicture> Latest() const;

    mutable std::mutex m_mutex;
    std::shared_ptr<FittedPicture> m_latest;
    std::shared_ptr<FittedPicture> m_spare;  // nobody reads it any more
};

using RecordCells = std::vector<std::shared_ptr<RecordCell>>;
