#include "confctrl/record/RecordCell.h"

void RecordCell::PushUserFrame(const I420Source& picture, YuvUtil::Filter filter) {
    if (!picture) return;
    std::shared_ptr<FittedPicture> next;
    {
        const std::lock_guard lock(m_mutex);
        next.swap(m_spare);
    }
    if (!next) next = std::make_shared<FittedPicture>();
    next->area = YuvUtil::CalcFitRect(rect.width, rect.height, picture.width, picture.height);
    next->picture.Resize(next->area.width, next->area.height);
    YuvUtil::YuvScale(picture, next->picture.View(), filter);

    const std::lock_guard lock(m_mutex);
    next.swap(m_latest);
    if (next.use_count() == 1) m_spare = std::move(next);
}

void RecordCell::TakeOver(const RecordCell& other) {
    if (const auto latest = other.Latest()) PushUserFrame(latest->picture.View(), YuvUtil::kFast);
}

std::shared_ptr<const RecordCell::FittedPicture> RecordCell::Latest() const {
    const std::lock_guard lock(m_mutex);
    return m_latest;
}

bool RecordCell::DrawTo(const I420View& canvas) const {
    const auto latest = Latest();
    if (!latest) return false;
    const auto& [x, y, width, height] = latest->area;
    YuvUtil::YuvCopy(latest->picture.View(), canvas.Part({rect.x + x, rect.y + y, width, height}));
    return true;
}

PictureArea RecordCell::GetRenderArea() const {
    const auto latest = Latest();
    return latest ? latest->area : PictureArea();
}
