// Parsing JSON, finding addresses, and masking names.

#include "qvo_utils/public_util.h"

#include <json/reader.h>

#include <algorithm>
#include <charconv>
#include <exception>

#include "sim/service_config.h"

namespace commonutil {
namespace {

constexpr size_t kMaxJsonSize = 16 * 1024 * 1024;
constexpr int kMaxJsonDepth = 100;

Json::CharReaderBuilder JsonSettings() {
    Json::CharReaderBuilder settings;
    settings["collectComments"] = false;
    // Beyond this depth jsoncpp throws instead of returning false. SafeParseJson() catches that.
    settings["stackLimit"] = kMaxJsonDepth;
    return settings;
}

/// Writes "12.5" as "125e-1". jsoncpp reads decimal numbers with the C++ locale of the process, in which "."
/// may not be the decimal point.
std::string WithoutDecimalPoints(std::string_view json) {
    constexpr std::string_view kDigits = "0123456789";
    std::string result;
    result.reserve(json.size());
    bool isInText = false;
    // With "1.25E+3", the "1" is copied, the point is dropped, "25" is appended, and the exponent
    // becomes 3 - 2 = 1. The result is "125e1".
    for (size_t i = 0; i < json.size(); ++i) {
        const char c = json[i];
        // A comment, in which a quote may have no counterpart.
        if (c == '/' && !isInText) return result.append(json.substr(i));
        if (c == '"') isInText = !isInText;
        // Copies the backslash and steps to the escaped character, which is appended below. So an
        // escaped quote does not end the text. After a backslash at the very end, substr gives an
        // empty piece.
        if (c == '\\' && isInText) result += json[i++];
        const bool isPoint = c == '.' && !isInText && i > 0 && kDigits.find(json[i - 1]) != kDigits.npos;
        if (!isPoint) {
            result.append(json.substr(i, 1));
            continue;
        }
        const size_t end = std::min(json.find_first_not_of(kDigits, i + 1), json.size());
        const char* rest = json.data() + end;
        int32_t exponent = 0;
        if (end < json.size() && (*rest == 'e' || *rest == 'E')) {
            // from_chars accepts a minus sign but no plus sign, so a plus is skipped here.
            const char* digits = json.substr(end + 1).starts_with('+') ? rest + 2 : rest + 1;
            const auto read = std::from_chars(digits, json.data() + json.size(), exponent);
            if (read.ec != std::errc()) return result.append(json.substr(i));  // not a number
            rest = read.ptr;
        }
        result.append(json.substr(i + 1, end - i - 1));
        // Computed in 64 bits, because an exponent close to the lowest int32_t would overflow when
        // the digits are subtracted.
        result += 'e' + std::to_string(exponent - static_cast<int64_t>(end - i - 1));
        // `rest` is the first character after the number. The loop adds the 1 again.
        i = static_cast<size_t>(rest - json.data()) - 1;
    }
    return result;
}

bool IsUnreserved(char c) {
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '-' ||
           c == '_' || c == '.' || c == '~';
}

/// One character of a text: its number of bytes in UTF-8, and its number of units in UTF-16.
struct Character {
    size_t bytes;
    size_t units;
};

// The text must not be empty. A sequence that is cut off or broken counts as one character up to
// the first byte that does not fit, so `bytes` is at least 1 and the loops of the callers always
// advance.
Character FirstCharacter(std::string_view text) {
    const auto lead = static_cast<uint8_t>(text.front());
    size_t bytes = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : lead >= 0xC0 ? 2 : 1;
    for (size_t i = 1; i < bytes; ++i) {
        if (i >= text.size() || (static_cast<uint8_t>(text[i]) & 0xC0) != 0x80) bytes = i;
    }
    // A character of four bytes lies beyond U+FFFF and takes two units in UTF-16, a surrogate
    // pair.
    return {bytes, bytes == 4 ? size_t{2} : size_t{1}};
}

size_t CountUnits(std::string_view text) {
    size_t units = 0;
    while (!text.empty()) {
        const Character next = FirstCharacter(text);
        units += next.units;
        text.remove_prefix(next.bytes);
    }
    return units;
}

}  // namespace

const EncryptUtils& PublicUtil::getEncryptUtilsInst() {
    static const EncryptUtils instance;
    return instance;
}

// On false, `value` is null, also if the parser had already filled a part of it.
bool PublicUtil::SafeParseJson(std::string_view text, Json::Value& value) {
    // Built once, and never destroyed, so that threads can still parse while the process ends.
    static const Json::CharReaderBuilder& settings = *new Json::CharReaderBuilder(JsonSettings());
    value = Json::Value();
    if (text.empty() || text.size() > kMaxJsonSize) return false;
    try {
        const std::unique_ptr<Json::CharReader> reader(settings.newCharReader());
        const std::string json = WithoutDecimalPoints(text);
        if (reader->parse(json.data(), json.data() + json.size(), &value, nullptr)) return true;
    } catch (const std::exception&) {
        // In most cases, the text is nested too deeply.
    }
    value = Json::Value();
    return false;
}

std::string PublicUtil::GetUrlFromCommonConfig(std::string_view key) {
    const sim::ServiceConfig config = sim::GetServiceConfig();
    const auto found = config.urls.find(key);
    return found != config.urls.end() ? found->second : std::string();
}

std::string PublicUtil::urlEncode(std::string_view text) {
    constexpr char kDigits[] = "0123456789ABCDEF";
    std::string encoded;
    for (const char c : text) {
        if (IsUnreserved(c)) {
            encoded += c;
        } else {
            // Without the cast, a byte from 0x80 on could be negative and index before the digits.
            // "é" is C3 A9 in UTF-8 and becomes "%C3%A9".
            const auto byte = static_cast<uint8_t>(c);
            encoded.append({'%', kDigits[byte >> 4], kDigits[byte & 15]});
        }
    }
    return encoded;
}

// Lengths are counted in units of UTF-16. "Peter" has 5, so head is 1 and tail 0: "P****". With 14
// units, two at the front and three at the end stay, and nine become stars.
std::string PublicUtil::FilterSensitiveWord(std::string_view text) {
    const size_t length = CountUnits(text);
    const size_t head = length < 4 ? 0 : length <= 13 ? 1 : 2;
    // The tail is 0 for short texts, so `length - tail` below cannot wrap around.
    const size_t tail = length < 6 ? 0 : length <= 13 ? 1 : 3;
    std::string masked;
    for (size_t position = 0; !text.empty();) {
        const Character next = FirstCharacter(text);
        // A surrogate pair that lies only partly in the head or the tail is masked as a whole. It
        // gives two stars, so the number of units stays the same.
        const bool isShown = position + next.units <= head || position >= length - tail;
        isShown ? masked.append(text.substr(0, next.bytes)) : masked.append(next.units, '*');
        position += next.units;
        text.remove_prefix(next.bytes);
    }
    return masked;
}

}  // namespace commonutil
