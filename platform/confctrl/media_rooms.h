#pragma once

#include "confctrl/request.h"

namespace confctrl {

/// What it takes to join a media room as this participant. With `isSecondServer`, the two servers are
/// exchanged: the first one becomes the backup.
void PutRoom(tagCONFCTRL_S_RTC_JOIN_INFO& info, const Member& member, const std::string& roomId,
             bool isSecondServer = false);
/// The same for the main room, with data of the conference.
void PutMainRoom(tagCONFCTRL_S_NMX_JOIN_INFO& info, const Member& member, bool isSecondServer = false);

/// What it takes to join the data conference as this participant.
tagCONFCTRL_S_DATACONF_PARAMS DataConfParams(const Member& member);

/// Tells the user to join again: the media room (1), the data conference (2) or both (3).
inline constexpr uint32_t kMediaRoom = 1;
void OrderRejoin(Member& member, uint32_t rejoinKind);

}  // namespace confctrl
