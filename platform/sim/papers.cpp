/*
 * Keeps the documents, pages and strokes of a conference, tests where strokes lie and turns a page
 * into a picture. A document is found by its component and number together, a page by its number
 * within the document. New numbers come from one counter whose first value is 1, so 0 is free to
 * mean "none".
 */
#include "sim/papers.h"

#include <algorithm>
#include <cmath>

namespace sim {
namespace {

// Measures to the segment, not to the endless line. For the segment from (0, 0) to (10, 0), the
// point (13, 4) has the projection 1.3, which is cut to 1, so the distance is hypot(3, 4) = 5.
double DistanceToLine(tagOkoPoint point, tagOkoPoint from, tagOkoPoint to) {
    const double dx = to.x - from.x;
    const double dy = to.y - from.y;
    const double squaredLength = dx * dx + dy * dy;
    // If both ends coincide, 0 avoids a division by zero and the result is the distance to `from`.
    const double projection =
        squaredLength > 0 ? ((point.x - from.x) * dx + (point.y - from.y) * dy) / squaredLength : 0;
    const double fraction = std::clamp(projection, 0.0, 1.0);
    return std::hypot(point.x - from.x - fraction * dx, point.y - from.y - fraction * dy);
}

}  // namespace

bool Stroke::IsIn(const tagOkoRect& rect) const {
    // One point inside or on the border is enough. The lines between the points are not tested.
    return std::ranges::any_of(points, [&](tagOkoPoint point) {
        return point.x >= rect.left && point.x <= rect.right && point.y >= rect.top && point.y <= rect.bottom;
    });
}

bool Stroke::IsNear(tagOkoPoint from, tagOkoPoint to) const {
    constexpr double kNear = 10;
    return std::ranges::any_of(points,
                               [&](tagOkoPoint point) { return DistanceToLine(point, from, to) <= kNear; });
}

Picture Page::Draw(uint32_t pictureWidth, uint32_t pictureHeight) const {
    constexpr uint32_t kInk = 0xFF0000FF;
    Picture picture(pictureWidth, pictureHeight, color);
    for (const Stroke& stroke : strokes) {
        // Starts at 1 because each line joins a point to the one before it. A stroke with a single
        // point leaves nothing in the picture.
        for (size_t i = 1; i < stroke.points.size(); ++i) {
            picture.DrawLine(stroke.points[i - 1], stroke.points[i], kInk);
        }
    }
    return picture;
}

void Page::Erase(const std::vector<uint32_t>& strokeIds) {
    std::erase_if(strokes,
                  [&](const Stroke& stroke) { return std::ranges::count(strokeIds, stroke.id) > 0; });
}

uint32_t Papers::NewDocument(uint32_t ciid) {
    const uint32_t docId = NewNumber();
    // The look-up itself creates the empty document, so that NewPage and Find can see it.
    m_documents[{ciid, docId}];
    return docId;
}
bool Papers::DeleteDocument(uint32_t ciid, uint32_t docId) {
    return m_documents.erase({ciid, docId}) != 0;
}

uint32_t Papers::NewPage(uint32_t ciid, uint32_t docId, uint32_t width, uint32_t height) {
    const auto document = m_documents.find({ciid, docId});
    if (document == m_documents.end()) return 0;
    const uint32_t pageId = NewNumber();
    document->second[pageId] = {.width = width, .height = height};
    return pageId;
}
bool Papers::DeletePage(uint32_t ciid, uint32_t docId, uint32_t pageId) {
    const auto document = m_documents.find({ciid, docId});
    return document != m_documents.end() && document->second.erase(pageId) != 0;
}

Page* Papers::Find(uint32_t ciid, uint32_t docId, uint32_t pageId) {
    // Creates the document and the page on first use, so the result is not null here. `docId` is
    // ignored.
    if (ciid == CONF_COMPONENT_AS) return &m_documents[{ciid, 0}][pageId];
    const auto document = m_documents.find({ciid, docId});
    if (document == m_documents.end()) return nullptr;
    const auto page = document->second.find(pageId);
    return page == document->second.end() ? nullptr : &page->second;
}

bool Papers::IsAnythingDrawn(uint32_t ciid) const {
    return std::ranges::any_of(m_documents, [=](const auto& document) {
        return document.first.first == ciid && std::ranges::any_of(document.second, [](const auto& page) {
                   return !page.second.strokes.empty();
               });
    });
}

tagOkoPageInfo Papers::Describe(const Page& page, uint32_t docId) const {
    constexpr uint32_t kDefaultZoom = 100;
    const auto zoomed = zoom.find(docId);
    return {.width = page.width,
            .height = page.height,
            .orgX = page.origin.x,
            .orgY = page.origin.y,
            .zoomPercent = zoomed == zoom.end() ? kDefaultZoom : zoomed->second};
}

}  // namespace sim
