/*
 * Keeps the strokes and annotation layers of a drawing behind one mutex, which each method takes
 * for itself. A stroke grows through Begin, Extend and Finish, and only a finished one can be
 * found or erased.
 */
#include "nmx/drawing.h"

#include <algorithm>
#include <utility>

namespace nmx {

using Lock = std::lock_guard<std::mutex>;

bool Drawing::SetLayer(const std::string& userId, bool isOn) {
    const Lock lock(m_mutex);
    // Returns whether anything changed: switching on a layer that is already on gives false.
    return isOn ? m_layers.insert(userId).second : m_layers.erase(userId) != 0;
}

void Drawing::Begin(uint64_t userNo, Point point) {
    const Lock lock(m_mutex);
    // Ids start at 1, so 0 marks the lack of a current stroke, which Finish checks.
    m_current = {++m_lastId, userNo, {point}};
}
void Drawing::Extend(Point point) {
    const Lock lock(m_mutex);
    m_current.points.push_back(point);
}
void Drawing::Finish(bool isKept) {
    const Lock lock(m_mutex);
    Stroke stroke = std::exchange(m_current, {});
    if (isKept && stroke.id) m_strokes.push_back(std::move(stroke));
}

// The corners may come in any order: (10, 5) and (2, 8) span x 2 to 10 and y 5 to 8, edges
// included. The next call overwrites the returned list.
const std::vector<uint32_t>& Drawing::Find(uint64_t userNo, Point one, Point other) {
    const auto [left, right] = std::minmax(one.x, other.x);
    const auto [top, bottom] = std::minmax(one.y, other.y);
    const auto isInside = [=](Point point) {
        return point.x >= left && point.x <= right && point.y >= top && point.y <= bottom;
    };
    const Lock lock(m_mutex);
    m_found.clear();
    for (const Stroke& stroke : m_strokes) {
        if (stroke.userNo == userNo && std::ranges::any_of(stroke.points, isInside))
            m_found.push_back(stroke.id);
    }
    return m_found;
}

bool Drawing::IsAny(uint64_t userNo) {
    const Lock lock(m_mutex);
    return std::ranges::any_of(m_strokes, [=](const Stroke& stroke) { return stroke.userNo == userNo; });
}
void Drawing::Erase(const std::vector<uint32_t>& ids) {
    const Lock lock(m_mutex);
    std::erase_if(m_strokes, [&](const Stroke& stroke) { return std::ranges::count(ids, stroke.id) != 0; });
}
void Drawing::Clear(uint64_t userNo) {
    const Lock lock(m_mutex);
    std::erase_if(m_strokes, [=](const Stroke& stroke) { return stroke.userNo == userNo; });
}
void Drawing::Reset() {
    const Lock lock(m_mutex);
    m_layers.clear();
    m_strokes.clear();
    // m_lastId is not reset, so ids are not reused.
    m_current = {};
}

}  // namespace nmx
