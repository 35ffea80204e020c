#pragma once

#include <string>

#include "confctrl/request.h"

namespace confctrl {

/// The record of a call that asks the user to join this conference.
tagCONFCTRL_S_CONF_INCOMING_INFO CallTo(const Meeting& conf, const std::string& callerName);

}  // namespace confctrl
