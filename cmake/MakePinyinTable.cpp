// Writes the reading of every GBK character as C++ source, without tones. The readings come from ICU, which
// knows the characters by their Unicode numbers. This program runs at build time, so that the library itself
// needs no ICU.

#include <unicode/translit.h>
#include <unicode/ucnv.h>

#include <cstdint>
#include <fstream>
#include <map>
#include <memory>
#include <string>

namespace {

constexpr size_t kLongestReading = 8;

std::string ReadingOf(const icu::Transliterator& toLatin, UConverter* gbk, int lead, int trail) {
    if (lead == 0x81 && trail == 0x40) return "yu";
    const char bytes[] = {static_cast<char>(lead), static_cast<char>(trail)};
    UErrorCode status = U_ZERO_ERROR;
    icu::UnicodeString text(bytes, sizeof bytes, gbk, status);
    if (U_FAILURE(status) || text.countChar32() != 1) return {};
    toLatin.transliterate(text);
    std::string reading;
    text.toUTF8String(reading);
    for (const char c : reading) {
        if (c < 'a' || c > 'z') return {};  // not a Chinese character
    }
    return reading.substr(0, kLongestReading);
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 2) return 2;
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::Transliterator> toLatin(
        icu::Transliterator::createInstance("Han-Latin; Latin-ASCII; Lower", UTRANS_FORWARD, status));
    UConverter* gbk = ucnv_open("GBK", &status);
    if (U_FAILURE(status)) return 1;
    ucnv_setToUCallBack(gbk, UCNV_TO_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &status);

    std::map<std::string, int> numbers{{"", 0}};
    std::string table;
    for (int lead = 0x81; lead <= 0xFE; ++lead) {
        table += "    {";
        for (int trail = 0x40; trail <= 0xFE; ++trail) {
            const std::string reading = ReadingOf(*toLatin, gbk, lead, trail);
            table += std::to_string(numbers.emplace(reading, numbers.size()).first->second) + ",";
        }
        table += "},\n";
    }
    ucnv_close(gbk);

    std::map<int, std::string> readings;
    for (const auto& [reading, number] : numbers) readings[number] = reading;
    std::ofstream out(argv[1]);
    out << "#include \"util/PinyinTable.h\"\n\nnamespace pinyin {\n\nconst std::string_view kReadings[] = "
           "{\n";
    for (const auto& entry : readings) out << "    \"" << entry.second << "\",\n";
    out << "};\n\nconst uint16_t kReadingOf[126][191] = {\n" << table << "};\n\n}  // namespace pinyin\n";
    return out.flush() ? 0 : 1;
}
