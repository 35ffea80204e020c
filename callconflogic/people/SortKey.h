#pragma once

#include <string>

/// What a name sounds like, so that Chinese and other names sort together.
std::string SortKeyOf(const std::string& name);
