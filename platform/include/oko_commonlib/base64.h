#pragma once

#include <string>
#include <string_view>

// Bytes as text. Any thread.

std::string GLX_BASE64Encode(std::string_view bytes);
/// Line breaks are skipped. Anything else that is not base64 makes the result empty.
std::string GLX_BASE64Decode(std::string_view text);
