#pragma once

#include "confctrl/request.h"

namespace confctrl {

/// A message of somebody to everybody, or to those that it names.
void Write(Scene& at, const tagCONFCTRL_S_CHAT_MESSAGE& message,
           const std::vector<tagCONFCTRL_S_CHAT_RECEIVER>& receivers);

}  // namespace confctrl
