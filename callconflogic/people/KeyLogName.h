#pragma once

#include <string>
#include <string_view>

/// The file name of the archive with a conference's log keys. Any thread may call these functions, also one
/// that the logic thread waits for.
namespace keylogname {

/// Makes the name from these ids. Two empty texts mean that the user has left the conference.
void Set(std::string_view confId, std::string_view participantId);
std::string Get();  ///< empty outside a conference

}  // namespace keylogname
