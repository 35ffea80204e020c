/*
 * Decides where pictures go in a recording and composes its canvas. Find methods return the cells
 * that want an incoming picture, and the caller fills them; GetOneFrameData later draws the cells,
 * or names where there is no video. The single policy keeps one cell and replaces it when the
 * source changes, while the multi policy gets its cells from LocalRecordLayout. A mutex guards the
 * cells in both, and cells are shared pointers, so a thread may still fill one that has just been
 * replaced.
 */
#include "confctrl/record/RecordTypePolicy.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr uint32_t kFrameWidth = 2;  // of the line around each picture

/// Decides which pictures go into which window. The large stream goes to one window only, because a
/// participant who has two windows gets a stream for each.
class WindowAssignment {
public:
    // The large view counts as taken from the start if it follows the speaker or if a window does,
    // because that stream then arrives under the speaker's id. The views are kept by reference and
    // must outlive this object.
    WindowAssignment(const std::vector<QVOSDK::tagRecordWndInfo>& windows, const RecordViews& views)
        : m_views(views),
          m_isMajorTaken(views.major.pid == RtcRecorderPolicy::kActiveSpeaker ||
                         std::ranges::any_of(windows, IsSpeakerWindow)) {}

    // Must be called once per window, in order, because the first window of the participant in the
    // large view gets the large stream and later ones fall back to the normal view. If no case
    // fits, the participant id stays empty and the cell can show just a name.
    RecordCellContent Next(const QVOSDK::tagRecordWndInfo& window) {
        RecordCellContent content{.userId = window.userId, .pId = {}};
        if (window.isShared) {
            content.isShare = true;
        } else if (window.isServerMultiPic) {
            CopyView(content, m_views.serverMultiPicture);
        } else if (IsSpeakerWindow(window) && m_views.majorUserId != 0 &&
                   m_views.majorUserId == m_views.local.userId) {  // the user is the speaker
            // The window's own id is 0 here, so the user's id is filled in for finding the name.
            // The pictures come from the camera, not from the conference.
            content.userId = m_views.local.userId;
            content.pId = m_views.local.pid;
            content.isLocalUser = true;
        } else if (IsSpeakerWindow(window)) {
            // No size is set, because FindUserCells takes the speaker's stream in any size.
            content.pId = RtcRecorderPolicy::kActiveSpeaker;
        } else if (window.userId == m_views.local.userId) {
            content.pId = m_views.local.pid;
            content.isLocalUser = true;
        } else if (window.userId == m_views.major.userId && !m_isMajorTaken) {
            CopyView(content, m_views.major);
            m_isMajorTaken = true;
        } else if (const auto view = m_views.normal.find(window.userId); view != m_views.normal.end()) {
            CopyView(content, view->second);
        }
        return content;
    }

private:
    static bool IsSpeakerWindow(const QVOSDK::tagRecordWndInfo& window) {
        return !window.isShared && !window.isServerMultiPic && window.userId == 0;
    }
    static void CopyView(RecordCellContent& content, const RecordView& view) {
        // The size is that of the view, with which FindUserCells compares arriving streams.
        content.pId = view.pid;
        content.originWidth = view.width;
        content.originHeight = view.height;
    }

    const RecordViews& m_views;
    bool m_isMajorTaken;
};

RecordCells Select(const RecordCells& cells, const auto& isWanted) {
    RecordCells selected;
    std::ranges::copy_if(cells, std::back_inserter(selected),
                         [&](const auto& cell) { return isWanted(cell->content); });
    return selected;
}

void DrawFrame(const I420View& cell) {
    // Below 4 pixels the opposite lines would overlap, and at 1 pixel the unsigned subtraction
    // below would wrap around.
    if (cell.width < 2 * kFrameWidth || cell.height < 2 * kFrameWidth) return;
    YuvUtil::YuvClear(cell.Part({0, 0, cell.width, kFrameWidth}));
    YuvUtil::YuvClear(cell.Part({0, 0, kFrameWidth, cell.height}));
    YuvUtil::YuvClear(cell.Part({0, cell.height - kFrameWidth, cell.width, kFrameWidth}));
    YuvUtil::YuvClear(cell.Part({cell.width - kFrameWidth, 0, kFrameWidth, cell.height}));
}

/// Whether a window that follows the speaker is empty. Its last picture may be of a participant who has left,
/// or of a share.
bool HasNoSpeaker(const RecordScene& scene) {
    return scene.views.majorUserId == 0 && !scene.isCameraOpen;
}

}  // namespace

void IRecordTypePolicy::DrawPlaceholderFrame(const I420View& canvas, const std::string& subject) {
    YuvUtil::YuvClear(canvas);
    DrawName(subject, canvas);
}

// If the name is empty or cannot be drawn, the target keeps what it had, so callers clear it
// first. The cached picture is scaled to the target's size.
void IRecordTypePolicy::DrawName(const std::string& name, const I420View& target) {
    if (name.empty()) return;
    if (const I420Picture* picture = m_names.GetNameImage(name)) YuvUtil::YuvScale(picture->View(), target);
}

// ---- One picture ----

RecordCells RecordSinglePolicy::FindCaptureCells(const RecordScene& scene) {
    // While something is shared, the share has the only cell, so camera pictures must not replace
    // it.
    if (scene.isSharing || !scene.recorded.isLocal) return {};
    return UseCellFor({.isLocalUser = true, .pId = {}});
}

RecordCells RecordSinglePolicy::FindUserCells(const RecordScene& scene, const std::string& rtcUserId,
                                              uint32_t streamWidth, uint32_t streamHeight) {
    // During a share the size filter is not asked. After a share longer than half a second its
    // time has run out, so the first picture of any size is taken.
    if (scene.isSharing || !RtcRecorderPolicy::NeedRecordRtcSvcFrame(scene.recorded, rtcUserId, streamWidth,
                                                                     streamHeight, m_sizes)) {
        return {};
    }
    return UseCellFor({.pId = rtcUserId});
}

RecordCells RecordSinglePolicy::FindShareCells(const RecordScene& scene) {
    if (!scene.isSharing) return {};
    return UseCellFor({.isShare = true, .pId = {}});
}

bool RecordSinglePolicy::GetOneFrameData(const I420View& canvas, const RecordScene& scene) {
    YuvUtil::YuvClear(canvas);
    const RecordView& view = scene.recorded.view;
    const RecordScene::User user = scene.GetUser(view.userId);
    const std::string& composed = scene.views.serverMultiPicture.pid;
    // A picture of many participants. The view names only the first of them.
    const bool isComposed = !composed.empty() && view.pid == composed;
    // The user's own camera needs no window to be recorded, but a remote participant must be shown
    // in one.
    const bool isVideoAvailable = user.hasVideo && (scene.recorded.isLocal || view.isShown);
    if (!scene.isSharing && !isComposed && !isVideoAvailable) {
        DrawName(user.name, canvas);
        return true;
    }
    const std::lock_guard lock(m_mutex);
    // No source has delivered yet. False tells the caller to leave this picture out.
    if (!m_cell) return false;
    const RecordCellContent& content = m_cell->content;
    // The cell changes only when a picture of the new source arrives, so until then it may hold
    // the old source. For example, when a share has just begun the cell may still be the camera's,
    // and it must not be drawn.
    const bool isWanted = scene.isSharing          ? content.isShare
                          : scene.recorded.isLocal ? content.isLocalUser
                                                   : content.pId == RtcRecorderPolicy::kActiveSpeaker ||
                                                         (!content.pId.empty() && content.pId == view.pid);
    const bool isSpeakersWindow =
        !scene.isSharing && !scene.recorded.isLocal && view.pid == RtcRecorderPolicy::kActiveSpeaker;
    // The cleared canvas is recorded as it is, instead of the last speaker's picture.
    if (isSpeakersWindow && HasNoSpeaker(scene)) return true;
    return isWanted && m_cell->DrawTo(canvas);
}

std::vector<uint32_t> RecordSinglePolicy::GetUserIds(const RecordScene& scene) const {
    return {scene.recorded.view.userId};
}

/// A new source begins with an empty cell, so that no old picture of another source shows.
RecordCells RecordSinglePolicy::UseCellFor(RecordCellContent content) {
    const auto [width, height, bitRate] = GetRecordResolution();
    const std::lock_guard lock(m_mutex);
    // Equal content keeps the cell and its picture. After a change, a thread that still holds the
    // old cell fills one that is no longer drawn.
    if (!m_cell || m_cell->content != content) {
        m_cell = std::make_shared<RecordCell>(std::move(content), LayoutRect{{0, 0, width, height}});
    }
    return {m_cell};
}

// ---- Several pictures ----

bool RecordMultiPolicy::LocalRecordLayout(const QVOSDK::tagRecordLayoutInfo& layout,
                                          const std::vector<QVOSDK::tagRecordWndInfo>& windows,
                                          const RecordViews& views) {
    const auto [width, height, bitRate] = GetRecordResolution();
    const std::vector<LayoutRect> rects =
        RecordLayoutPolicy(width, height).Build(layout.layoutType, static_cast<uint32_t>(windows.size()));
    WindowAssignment assignment(windows, views);
    RecordCells cells;
    // Windows beyond the places of the layout get no cell, and places beyond the windows stay
    // empty.
    for (size_t i = 0; i < std::min(rects.size(), windows.size()); ++i) {
        cells.push_back(std::make_shared<RecordCell>(assignment.Next(windows[i]), rects[i]));
    }
    const auto isSame = [](const auto& one, const auto& other) {
        return one->content == other->content && one->rect == other->rect;
    };
    const RecordCells before = GetCells();
    if (std::ranges::equal(cells, before, isSame)) return false;
    // A participant who stays keeps the last picture, because the next one may be long in coming.
    for (auto& cell : cells) {
        const auto isOfSame = [&](const auto& other) { return other->content.HasSameSource(cell->content); };
        const auto old = std::ranges::find_if(before, [&](const auto& other) { return isSame(cell, other); });
        if (old != before.end()) {
            // The old cell itself is kept, and with it the state of its size filter.
            cell = *old;
        } else if (const auto moved = std::ranges::find_if(before, isOfSame); moved != before.end()) {
            // The place or another detail has changed but the source has not, so the new cell
            // starts with the old one's picture.
            cell->TakeOver(**moved);
        }
    }
    // Locked only for the swap; GetCells above takes the same mutex.
    const std::lock_guard lock(m_mutex);
    m_cells = std::move(cells);
    return true;
}

// Returns a copy of the list, so callers can draw or fill cells without the lock while a new
// layout is set.
RecordCells RecordMultiPolicy::GetCells() const {
    const std::lock_guard lock(m_mutex);
    return m_cells;
}

RecordCells RecordMultiPolicy::FindCaptureCells(const RecordScene&) {
    return Select(GetCells(), [](const auto& content) { return content.isLocalUser; });
}

RecordCells RecordMultiPolicy::FindUserCells(const RecordScene&, const std::string& rtcUserId,
                                             uint32_t streamWidth, uint32_t streamHeight) {
    RecordCells cells = Select(
        GetCells(), [&](const auto& content) { return !content.isLocalUser && content.pId == rtcUserId; });
    if (rtcUserId == RtcRecorderPolicy::kActiveSpeaker) return cells;
    // Every cell has its own filter. If a participant has windows of 1280 by 720 and 320 by 180,
    // each takes its own stream, and the other size only after half a second without the right
    // one. Asking a filter changes its state, so it is asked once per picture.
    std::erase_if(cells, [&](const auto& cell) {
        const RecordCellContent& content = cell->content;
        return !cell->sizes.Takes(content.originWidth == streamWidth && content.originHeight == streamHeight);
    });
    return cells;
}

RecordCells RecordMultiPolicy::FindShareCells(const RecordScene& scene) {
    if (!scene.isSharing) return {};
    RecordCells cells = Select(GetCells(), [](const auto& content) { return content.isShare; });
    // If several windows are for the share, the first one gets the pictures.
    if (cells.size() > 1) cells.resize(1);
    return cells;
}

bool RecordMultiPolicy::GetOneFrameData(const I420View& canvas, const RecordScene& scene) {
    const RecordCells cells = GetCells();
    YuvUtil::YuvClear(canvas);
    for (const auto& cell : cells) FillCell(*cell, canvas, scene);
    // The lines are drawn after all pictures, so that no picture covers them.
    for (const auto& cell : cells) DrawFrame(canvas.Part(cell->rect));
    // Cells without video show a name or stay cleared, so there is always a picture to record.
    return true;
}

// The list may contain 0 and repeated ids, for example when the speaker also has a window.
std::vector<uint32_t> RecordMultiPolicy::GetUserIds(const RecordScene& scene) const {
    std::vector<uint32_t> ids{scene.views.majorUserId};
    for (const auto& cell : GetCells()) ids.push_back(cell->content.userId);
    return ids;
}

void RecordMultiPolicy::FillCell(RecordCell& cell, const I420View& canvas, const RecordScene& scene) {
    const RecordCellContent& content = cell.content;
    // The cell may still hold the last picture of a share that has ended, so its place stays
    // cleared.
    if (content.isShare && !scene.isSharing) return;
    uint32_t userId = content.userId;
    // Unnamed cells are drawn without asking whether a user has video, and get no name in place of
    // a missing picture.
    bool isUnnamed = content.isShare;
    if (content.pId == RtcRecorderPolicy::kActiveSpeaker) {
        if (HasNoSpeaker(scene)) return;
        userId = scene.views.majorUserId;
        // The speaker is not known but the camera is open, so the cell's picture is drawn without
        // looking up a user.
        isUnnamed = userId == 0;
    } else if (!content.pId.empty() && content.pId == scene.views.serverMultiPicture.pid) {
        isUnnamed = true;
    }
    // A participant whom the application does not watch sends no pictures, although the camera may be open.
    const RecordScene::User user = scene.GetUser(userId);
    // The cell is not drawn if the user has no video, so the last picture before the camera was
    // closed does not stay in the recording.
    const bool hasPicture = (isUnnamed || user.hasVideo) && cell.DrawTo(canvas);
    if (!hasPicture && !isUnnamed) DrawName(user.name, canvas.Part(cell.rect));
}
