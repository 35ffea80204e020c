#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "media/room.h"
#include "nmx/engine_settings.h"
#include "sim/papers.h"

namespace nmx {

/// Runs `f` (papers, page) with what a participant shares: the whiteboard, or else the screen.
template <class F>
uint32_t WithShareOf(uint64_t userNo, F f) {
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    if (!meeting) return kRefused;
    sim::Papers& papers = meeting->papers;
    for (const auto& [handle, member] : meeting->members) {
        if (member->userNo != userNo) continue;
        sim::Page* shown = papers.board.owner == handle ? papers.Shown() : nullptr;
        return f(papers, shown ? *shown : *papers.Find(CONF_COMPONENT_AS, 0, handle));
    }
    return kRefused;
}

/// The user's side of whiteboards and annotation: what the user draws, and what the user was told. The
/// world's lock guards it.
struct Drawing {
    std::string roomId;  ///< the room whose auxiliary stream the user has joined; empty without one

    std::optional<sim::Stroke> stroke;  ///< on the share of `strokeUserNo`
    uint64_t strokeUserNo = 0;
    std::vector<uint32_t> found;  ///< ids that the last hit test has found
    std::optional<sim::Picture> surface;
    bool areNamesShown = false;
    tagOkoPoint paintOffset{};

    // As the user was last told.
    sim::WhiteBoard board;
    media::Person boardOwner;
    std::map<uint32_t, media::Person> annotators;  ///< by handle
};

}  // namespace nmx
