#pragma once

#include <json/value.h>

#include <string>
#include <string_view>

namespace commonutil {

/// Protects secrets in stored settings and records. They are encrypted with a key of this user, and written
/// as Base64 text. A secret of up to 113 bytes fits into a text field of 192 bytes. Any thread.
class EncryptUtils {
public:
    /// The result is empty if the secret is empty or cannot be encrypted.
    std::string EncryptThenBase64Encode(std::string_view secret) const;
    /// The result is empty if the text was changed, or was stored by another user. The caller wipes the
    /// result.
    std::string Base64DecodeThenDecrypt(std::string_view stored) const;
};

/// Any thread.
class PublicUtil {
public:
    static const EncryptUtils& getEncryptUtilsInst();

    /// Parses a text from outside. Returns false and a null value if the text is not JSON, is too large or
    /// nested too deeply. Never throws. The process's locale has no influence.
    static bool SafeParseJson(std::string_view text, Json::Value& value);
    /// Returns the address that the installed client uses for this purpose, or an empty text.
    static std::string GetUrlFromCommonConfig(std::string_view key);
    static std::string urlEncode(std::string_view text);
    /// Masks a number or name for the log. Enough of its ends stays readable to tell two such texts apart.
    static std::string FilterSensitiveWord(std::string_view text);
};

}  // namespace commonutil
