/*
 * Hands pictures from the engine's threads to the composing thread and keeps just the newest. A
 * picture no longer changes once it is in m_latest, so a reader needs the lock only to copy the
 * pointer; scaling and drawing run outside it.
 */
#include "confctrl/record/RecordCell.h"

void RecordCell::PushUserFrame(const I420Source& picture, YuvUtil::Filter filter) {
    if (!picture) return;
    std::shared_ptr<NewPicture> next;
    {
        const std::lock_guard lock(m_mutex);
        next.swap(m_spare);
    }
    if (!next) next = std::make_shared<NewPicture>();
    next->picture.Resize(picture.width, picture.height);
    YuvUtil::YuvCopy(picture, next->picture.View());
    next->filter = filter;

    const std::lock_guard lock(m_mutex);
    next->number = ++m_count;
    next.swap(m_latest);
    // After the swap, `next` holds the previous picture. A count of 1 means that no reader has it,
    // and none can get it any more, so its memory can be reused.
    if (next.use_count() == 1) m_spare = std::move(next);
}

void RecordCell::TakeOver(const RecordCell& other) {
    if (const auto latest = other.Latest()) PushUserFrame(latest->picture.View(), latest->filter);
}

std::shared_ptr<const RecordCell::NewPicture> RecordCell::Latest() const {
    const std::lock_guard lock(m_mutex);
    return m_latest;
}

PictureArea RecordCell::AreaOf(const NewPicture& latest) const {
    const I420Source picture = latest.picture.View();
    return YuvUtil::CalcFitRect(rect.width, rect.height, picture.width, picture.height);
}

bool RecordCell::DrawTo(const I420View& canvas) {
    const auto latest = Latest();
    if (!latest) return false;
    const auto [x, y, width, height] = AreaOf(*latest);
    // Numbers begin at 1 and m_fittedNumber at 0, so the first picture is scaled. One that is
    // drawn again is only copied.
    if (m_fittedNumber != latest->number) {
        m_fitted.Resize(width, height);
        YuvUtil::YuvScale(latest->picture.View(), m_fitted.View(), latest->filter);
        m_fittedNumber = latest->number;
    }
    YuvUtil::YuvCopy(m_fitted.View(), canvas.Part({rect.x + x, rect.y + y, width, height}));
    return true;
}

PictureArea RecordCell::GetRenderArea() const {
    const auto latest = Latest();
    return latest ? AreaOf(*latest) : PictureArea();
}
