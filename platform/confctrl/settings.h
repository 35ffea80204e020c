#pragma once

#include <string>

namespace confctrl {

/// The name under which the user appears unless a join brings another. Any thread.
std::string LocalConfName();

}  // namespace confctrl
