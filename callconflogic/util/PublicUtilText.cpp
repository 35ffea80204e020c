// PublicUtil: texts, addresses and times.

#include <json/json.h>

#include <charconv>
#include <ctime>

#include "oko_commonlib/string_helper.h"
#include "oko_os_adapter/vesk.h"
#include "qvo_utils/public_util.h"
#include "util/PublicUtil.h"

namespace {

/// Splits "host", "host:port", "[v6]" or "[v6]:port". If a part is missing, that argument stays unchanged.
void SplitAuthority(std::string_view authority, std::string& host, int32_t& port) {
    // An IPv6 address has colons of its own, so the search for the port starts at the closing
    // bracket. In "[::1]:5060" the bracket is at 4 and the colon at 5, which gives the host
    // "[::1]", with its brackets, and the port 5060.
    const size_t hostEnd = authority.starts_with('[') ? authority.find(']') : 0;
    const size_t colon = authority.find(':', hostEnd == authority.npos ? 0 : hostEnd);
    host = authority.substr(0, colon);
    if (colon == authority.npos) return;
    const std::string_view digits = authority.substr(colon + 1);
    // from_chars leaves the port unchanged if there are no digits or the number does not fit. It
    // stops at the first character that is not a digit.
    std::from_chars(digits.data(), digits.data() + digits.size(), port);
}

// In UTF-8 the bytes after the first one of a character have the form 10xxxxxx.
bool BeginsCharacter(char byte) {
    return (static_cast<uint8_t>(byte) & 0xC0) != 0x80;
}

size_t CountCharacters(std::string_view text) {
    return static_cast<size_t>(std::count_if(text.begin(), text.end(), BeginsCharacter));
}

/// Replaces the characters from position `from` up to `to` by "*".
std::string Mask(std::string_view text, size_t from, size_t to) {
    // Positions count characters from 1, and the characters after `from` up to and including `to`
    // are hidden: "12345" from 1 to 4 becomes "1***5".
    std::string masked;
    size_t position = 0;
    for (const char byte : text) {
        const bool isFirstByte = BeginsCharacter(byte);
        if (isFirstByte) ++position;
        if (position <= from || position > to) {
            masked += byte;
        } else if (isFirstByte) {
            // Only the first byte writes a star and the other bytes are dropped, so a Chinese
            // character of three bytes becomes one star.
            masked += '*';
        }
    }
    return masked;
}

}  // namespace

std::string PublicUtil::FormatTime() {
    return FormatTime(VESK_GetSystemTime(), "%F %T");
}

std::string PublicUtil::FormatTime(uint64_t time, const char* format) {
    // The time is in milliseconds since 1970; the fraction of a second is cut off.
    const auto seconds = static_cast<time_t>(time / 1000);
    struct tm local {};
    tzset();  // the computer's time zone may have changed, and VESK_LocalTime_S may not notice that by itself
    VESK_LocalTime_S(&seconds, &local);
    char text[64] = "";
    // strftime returns 0 if the result does not fit into the 64 bytes, and then the returned text
    // is empty.
    return {text, std::strftime(text, sizeof text, format, &local)};
}

std::string PublicUtil::JsonToString(const Json::Value& value) {
    Json::StreamWriterBuilder builder;
    // Without indentation the writer puts everything on one line.
    builder["indentation"] = "";
    return Json::writeString(builder, value);
}

std::vector<std::string> PublicUtil::SplitString(std::string_view text, std::string_view separator) {
    return StringHelper::Split(text, separator);
}

// Without a scheme, "host:8443/a/b" gives the host "host" and the path "/a/b", while `port` keeps
// its value. With a scheme, a port in the URL is written to `port`. Without a slash, `path` stays
// unchanged.
void PublicUtil::SplitUrl(const std::string& url, std::string& host, std::string& path, int32_t& port) {
    if (url.starts_with("http") || url.find("://") != url.npos) {
        return GetAnonymousLinkInfo(url, host, path, port);
    }
    const size_t slash = url.find('/');
    int32_t ignoredPort = 0;
    SplitAuthority(std::string_view(url).substr(0, slash), host, ignoredPort);
    if (slash != url.npos) path = url.substr(slash);
}

void PublicUtil::GetAnonymousLinkInfo(const std::string& url, std::string& host, std::string& path,
                                      int32_t& port) {
    const std::vector<std::string> pieces = SplitString(url, "/");
    if (pieces.size() < 3) return;
    SplitAuthority(pieces[2], host, port);
    // The path is appended to what `path` already holds, so the caller should pass an empty one.
    for (size_t i = 3; i < pieces.size(); ++i) path += "/" + pieces[i];
}

std::string PublicUtil::MaskString(std::string_view text, MaskMode mode) {
    const size_t count = CountCharacters(text);
    switch (mode) {
        case MASK_SECOND_TO_FOURTH:
            // "13812" becomes "1***2". A text with fewer than 4 characters is hidden completely,
            // because little would be left to hide.
            return count < 4 ? Mask(text, 0, count) : Mask(text, 1, 4);
        case MASK_AFTER_FIRST:
            return Mask(text, 1, count);
        case MASK_AFTER_LAST_DOT:
            return Mask(text, CountCharacters(text.substr(0, text.rfind('.') + 1)), count);
        default:
            return commonutil::PublicUtil::FilterSensitiveWord(text);
    }
}

// Searches for the first occurrence. The result is empty both if the pattern is missing and if
// nothing follows it.
std::string PublicUtil::GetSubStringAfter(std::string_view text, std::string_view pattern) {
    const size_t at = text.find(pattern);
    return at == text.npos ? std::string() : std::string(text.substr(at + pattern.size()));
}
