#pragma once

#include <string>
#include <string_view>

/// What the archive with a conference's log keys is called. Any thread may ask, also one that the logic
/// thread waits for.
namespace keylogname {

/// The conference that the user is in; two empty texts when he has left it.
void Set(std::string_view confId, std::string_view participantId);
std::string Get();  ///< empty outside a conference

}  // namespace keylogname
