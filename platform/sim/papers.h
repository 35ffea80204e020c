#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "oko_conf_sdk/whiteboard.h"
#include "sim/picture.h"

// What the people of a conference draw on. The world's lock guards it.

namespace sim {

/// Something drawn.
struct Stroke {
    uint32_t id = 0;
    uint32_t userId = 0;  ///< who has drawn it, as the library that he draws with names people
    std::vector<tagOkoPoint> points = {};

    bool IsIn(const tagOkoRect& rect) const;
    bool IsNear(tagOkoPoint from, tagOkoPoint to) const;
};

struct Page {
    uint32_t width = 0;
    uint32_t height = 0;
    tagOkoPoint origin{};
    uint32_t color = 0xFFFFFFFF;
    std::vector<Stroke> strokes = {};

    Picture Draw(uint32_t width, uint32_t height) const;
    void Erase(const std::vector<uint32_t>& strokeIds);
};

/// Whoever has the whiteboard, and the page that it shows.
struct WhiteBoard {
    uint32_t owner = 0;  ///< his handle; 0 for nobody
    uint32_t docId = 0;
    uint32_t pageId = 0;
    uint64_t startTime = 0;
};

/// The documents of a conference, by component and number, and its whiteboard. Sharing over the data
/// conference and over a media engine are two ways to the same ones.
class Papers {
public:
    uint32_t NewDocument(uint32_t ciid);
    bool DeleteDocument(uint32_t ciid, uint32_t docId);
    /// 0 when there is no such document.
    uint32_t NewPage(uint32_t ciid, uint32_t docId, uint32_t width, uint32_t height);
    bool DeletePage(uint32_t ciid, uint32_t docId, uint32_t pageId);
    /// Null when there is none. A share has document 0 and one page, which is always there.
    Page* Find(uint32_t ciid, uint32_t docId, uint32_t pageId);
    /// What the whiteboard shows.
    Page* Shown() { return Find(CONF_COMPONENT_WB, board.docId, board.pageId); }
    bool IsAnythingDrawn(uint32_t ciid) const;
    tagOkoPageInfo Describe(const Page& page, uint32_t docId) const;
    uint32_t NewNumber() { return ++m_lastNumber; }

    WhiteBoard board;
    std::map<uint32_t, uint32_t> zoom;  ///< in per cent, by document
    std::set<uint32_t> annotators;      ///< handles of those who have opened a layer to draw on shares

private:
    std::map<std::pair<uint32_t, uint32_t>, std::map<uint32_t, Page>> m_documents;
    uint32_t m_lastNumber = 0;  // of anything made here
};

}  // namespace sim
