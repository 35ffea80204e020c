#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "confctrl/record/RecordLayoutPolicy.h"
#include "confctrl/record/RecordPolicy.h"
#include "confctrl/record/YuvUtil.h"

/// The source of the pictures for a cell.
struct RecordCellContent {
    bool isShare = false;
    bool isLocalUser = false;
    uint32_t userId = 0;
    /// The engine's id of the sender of remote pictures. "0" for a stream that follows the speaker.
    std::string pId;
    uint32_t originWidth = 0;
    uint32_t originHeight = 0;

    bool operator==(const RecordCellContent&) const = default;
    /// Whether the pictures have the same source, in whatever size they come.
    bool HasSameSource(const RecordCellContent& other) const {
        return isShare == other.isShare && isLocalUser == other.isLocalUser && userId == other.userId &&
               pId == other.pId;
    }
};

/// A place on the recorded canvas, with the newest picture for it. The engines' threads bring twice as many
/// pictures as are recorded, so a picture is copied when it comes, and scaled when the canvas is composed.
/// Neither thread waits for the other. Any thread, except for DrawTo.
class RecordCell {
public:
    RecordCell(RecordCellContent content, const LayoutRect& rect) : content(std::move(content)), rect(rect) {}

    /// `filter` is for scaling it to the cell's size.
    void PushUserFrame(const I420Source& picture, YuvUtil::Filter filter);
    /// Begins with the newest picture of another cell.
    void TakeOver(const RecordCell& other);
    /// False if there is no picture yet. Called only on the thread that composes the canvas.
    bool DrawTo(const I420View& canvas);
    /// The part of the cell that the newest picture covers.
    PictureArea GetRenderArea() const;

    const RecordCellContent content;
    const LayoutRect rect;
    SizeFilter sizes;

private:
    struct NewPicture {
        I420Picture picture;
        YuvUtil::Filter filter;
        uint64_t number;  ///< from 1
    };
    std::shared_ptr<const NewPicture> Latest() const;
    PictureArea AreaOf(const NewPicture& latest) const;

    mutable std::mutex m_mutex;
    std::shared_ptr<NewPicture> m_latest;
    std::shared_ptr<NewPicture> m_spare;  // memory for the next picture
    uint64_t m_count = 0;

    // Used by the composing thread.
    I420Picture m_fitted;
    uint64_t m_fittedNumber = 0;  // of the picture that m_fitted was scaled from
};

using RecordCells = std::vector<std::shared_ptr<RecordCell>>;
