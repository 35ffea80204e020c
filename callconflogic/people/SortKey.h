#pragma once

#include <string>

/// The text by which a name is sorted. Chinese names are sorted by their sound, among all others.
std::string SortKeyOf(const std::string& name);
