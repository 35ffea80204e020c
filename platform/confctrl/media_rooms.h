#pragma once

#include "confctrl/request.h"

namespace confctrl {

/// What it takes to join a media room as this member. The second servers replace the first ones.
void PutRoom(tagCONFCTRL_S_RTC_JOIN_INFO& info, const Member& member, const std::string& roomId,
             bool isSecondServer = false);
/// The same for the main room, with what the room is about.
void PutMainRoom(tagCONFCTRL_S_NMX_JOIN_INFO& info, const Member& member, bool isSecondServer = false);

/// Where the data conference of this member is.
tagCONFCTRL_S_DATACONF_PARAMS DataConfParams(const Member& member);

/// Sends the user to his rooms once more: to that of the media, to the data conference, or to both (3).
inline constexpr uint32_t kMediaRoom = 1;
void OrderRejoin(Member& member, uint32_t rejoinKind);

}  // namespace confctrl
