/*
 * Draws a name once and then serves it from a list ordered by use, from whose end the oldest entry
 * is dropped.
 */
#include "confctrl/record/RecordNameCacheMgr.h"

#include <algorithm>

#include "confctrl/record/RecordLibrary.h"

namespace {

constexpr uint32_t kWidth = 640;
constexpr uint32_t kHeight = 360;

}  // namespace

const I420Picture* RecordNameCacheMgr::GetNameImage(const std::string& name) {
    const auto known = std::ranges::find(m_names, name, &RecordNameCache::name);
    if (known != m_names.end()) {
        // Relinks the entry at the front without copying its picture.
        m_names.splice(m_names.begin(), m_names, known);
        return &m_names.front().picture;
    }
    I420Picture picture(kWidth, kHeight);
    std::string error;
    const RecordLibrary* library = RecordLibrary::Load(error);
    // A failure is not kept, so the next call draws again.
    if (!library || !library->YuvName(name, picture.View())) return nullptr;
    m_names.push_front({name, std::move(picture)});
    if (m_names.size() > kMaxNames) m_names.pop_back();
    return &m_names.front().picture;
}
