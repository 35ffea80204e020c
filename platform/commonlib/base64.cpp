// Converts bytes to Base64 text and back.

#include "oko_commonlib/base64.h"

#include <openssl/evp.h>

#include <limits>
#include <memory>

namespace {

constexpr size_t kLongest =
    std::numeric_limits<int>::max() / 2;  // lengths are ints below, and the encoded text is longer

unsigned char* Bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}
const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

}  // namespace

std::string GLX_BASE64Encode(std::string_view bytes) {
    if (bytes.size() > kLongest) return {};
    // With the terminating zero, which is written as well.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(
        static_cast<size_t>(EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()))));
    return text;
}

std::string GLX_BASE64Decode(std::string_view text) {
    if (text.size() > kLongest || text.find('-') != text.npos)
        return {};  // OpenSSL would take a hyphen for the end of the text
    const std::unique_ptr<EVP_ENCODE_CTX, decltype(&EVP_ENCODE_CTX_free)> decoder(EVP_ENCODE_CTX_new(),
                                                                                  &EVP_ENCODE_CTX_free);
    if (!decoder) return {};
    std::string bytes(text.size() / 4 * 3 + 3, '\0');
    int length = 0;
    int rest = 0;
    EVP_DecodeInit(decoder.get());
    if (EVP_DecodeUpdate(decoder.get(), Bytes(bytes), &length, Bytes(text), static_cast<int>(text.size())) <
            0 ||
        EVP_DecodeFinal(decoder.get(), Bytes(bytes) + length, &rest) < 0) {
        return {};
    }
    bytes.resize(static_cast<size_t>(length + rest));
    return bytes;
}
