#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "media/room.h"
#include "sim/papers.h"

namespace nmx {

/// The user's side of whiteboards and layers: what he is drawing, and what he has been shown. The world's
/// lock guards it.
struct Drawing {
    std::string roomId;  ///< where his auxiliary stream is; empty without one

    std::optional<sim::Stroke> stroke;  ///< on the share of `strokeUserNo`
    uint64_t strokeUserNo = 0;
    std::vector<uint32_t> found;  ///< by the last hit test
    std::optional<sim::Picture> surface;
    bool areNamesShown = false;
    tagOkoPoint paintOffset{};

    // As he was told last.
    sim::WhiteBoard board;
    media::Person boardOwner;
    std::map<uint32_t, media::Person> annotators;  ///< by handle
};

}  // namespace nmx
