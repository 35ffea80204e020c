#pragma once

#include <cstdint>
#include <string_view>

/// The readings of the GBK characters, made when the library is built (cmake/MakePinyinTable.cpp).
namespace pinyin {

extern const std::string_view kReadings[];
extern const uint16_t kReadingOf[126][191];

}  // namespace pinyin
