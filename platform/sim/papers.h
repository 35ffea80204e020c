#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "oko_conf_sdk/whiteboard.h"
#include "sim/picture.h"

// What participants draw on. The world's lock guards it.

namespace sim {

/// One drawn line.
struct Stroke {
    uint32_t id = 0;
    /// The participant who drew it, by the id that the data conference uses; 0 for the media engine.
    uint32_t userId = 0;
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

/// The whiteboard: which participant owns it, and which page it shows.
struct WhiteBoard {
    uint32_t owner = 0;  ///< the participant's handle; 0 if there is no whiteboard
    uint32_t docId = 0;
    uint32_t pageId = 0;
    uint64_t startTime = 0;
};

/// The documents of a conference, by component and number, and its whiteboard. The data conference and the
/// media engines draw on the same documents.
class Papers {
public:
    uint32_t NewDocument(uint32_t ciid);
    bool DeleteDocument(uint32_t ciid, uint32_t docId);
    /// Returns 0 if there is no such document.
    uint32_t NewPage(uint32_t ciid, uint32_t docId, uint32_t width, uint32_t height);
    bool DeletePage(uint32_t ciid, uint32_t docId, uint32_t pageId);
    /// Returns null if there is no such page. A share has document 0, and its pages always exist.
    Page* Find(uint32_t ciid, uint32_t docId, uint32_t pageId);
    /// The page that the whiteboard shows.
    Page* Shown() { return Find(CONF_COMPONENT_WB, board.docId, board.pageId); }
    bool IsAnythingDrawn(uint32_t ciid) const;
    tagOkoPageInfo Describe(const Page& page, uint32_t docId) const;
    uint32_t NewNumber() { return ++m_lastNumber; }

    WhiteBoard board;
    std::map<uint32_t, uint32_t> zoom;  ///< in per cent, by document
    std::set<uint32_t> annotators;  ///< handles of the participants who have opened a layer to draw on shares

private:
    std::map<std::pair<uint32_t, uint32_t>, std::map<uint32_t, Page>> m_documents;
    uint32_t m_lastNumber = 0;  // the last number that a document, page or line got
};

}  // namespace sim
