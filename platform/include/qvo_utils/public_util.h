#pragma once

#include <json/value.h>

#include <string>
#include <string_view>

namespace commonutil {

/// Keeps secrets in stored settings and records: encrypted under a key of this user, as Base64 text. A secret
/// of up to 113 bytes fits a text field of 192. Any thread.
class EncryptUtils {
public:
    /// An empty secret stays empty; so does one that cannot be encrypted.
    std::string EncryptThenBase64Encode(std::string_view secret) const;
    /// Empty when the text was tampered with, or was stored by another user. The caller wipes the result.
    std::string Base64DecodeThenDecrypt(std::string_view stored) const;
};

/// Any thread.
class PublicUtil {
public:
    static const EncryptUtils& getEncryptUtilsInst();

    /// For texts from outside: false, and a null value, for what is no JSON, too large or nested too deeply.
    /// Never throws.
    static bool SafeParseJson(std::string_view text, Json::Value& value);
    /// The installed client's address for a purpose, or nothing.
    static std::string GetUrlFromCommonConfig(std::string_view key);
    static std::string urlEncode(std::string_view text);
    /// A number or name for the log, with enough of its ends left to tell two apart.
    static std::string FilterSensitiveWord(std::string_view text);
};

}  // namespace commonutil
