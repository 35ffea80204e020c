#pragma once

#include <string>
#include <string_view>

// Converts bytes to Base64 text and back. Any thread.

std::string GLX_BASE64Encode(std::string_view bytes);
/// Skips line breaks. If the text contains anything else that is not Base64, the result is empty.
std::string GLX_BASE64Decode(std::string_view text);
