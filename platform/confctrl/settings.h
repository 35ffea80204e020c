#pragma once

#include <string>

namespace confctrl {

/// The user's name in conferences, unless a join brings another one. Any thread.
std::string LocalConfName();

}  // namespace confctrl
