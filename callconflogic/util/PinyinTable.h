#pragma once

#include <cstdint>
#include <string_view>

/// How the GBK characters are pronounced. The build makes this table (cmake/MakePinyinTable.cpp).
namespace pinyin {

extern const std::string_view kReadings[];
extern const uint16_t kReadingOf[126][191];

}  // namespace pinyin
