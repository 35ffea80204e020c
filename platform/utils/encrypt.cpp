// A stored secret is the Base64 form of nonce, tag and AES-256-GCM ciphertext.

#include <fcntl.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <filesystem>
#include <optional>

#include "oko_commonlib/log_stream.h"
#include "qvo_utils/public_util.h"
#include "utils/data_folder.h"

namespace commonutil {
namespace {

constexpr size_t kNonceSize = 12;
constexpr size_t kTagSize = 16;
// The nonce takes bytes 0 to 11, the tag 12 to 27, and the ciphertext starts at 28. GCM keeps the
// length of the secret, so 10 bytes become 38, or 52 characters of Base64.
constexpr size_t kHeadSize = kNonceSize + kTagSize;
constexpr size_t kMaxSecretSize = 64 * 1024;

using Key = std::array<uint8_t, 32>;
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

// A file with fewer than 32 bytes counts as no key. O_NOFOLLOW makes the call fail if the path
// itself is a symbolic link.
std::optional<Key> ReadKey(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NOFOLLOW);
    if (file < 0) return std::nullopt;
    Key key;
    const bool isWhole = read(file, key.data(), key.size()) == static_cast<ssize_t>(key.size());
    close(file);
    return isWhole ? std::optional(key) : std::nullopt;
}

/// Several processes of the user may do this at the same time. The first link stays, and all of them read
/// that file.
void WriteKey(const Key& key, const std::string& path) {
    // mkostemp writes the chosen name over the X characters. The draft is in the folder of the
    // key, so that linking and renaming stay within one file system.
    std::string draft = path + ".XXXXXX";
    const int file = mkostemp(draft.data(), O_CLOEXEC);  // only the user can read it
    if (file < 0) return;
    // fsync comes before the link, so the final name does not appear before the contents are on
    // the disk.
    const bool isWritten =
        write(file, key.data(), key.size()) == static_cast<ssize_t>(key.size()) && fsync(file) == 0;
    close(file);
    // Stays clear if the write failed, so an incomplete draft is neither linked nor renamed.
    std::error_code failure;
    if (isWritten) std::filesystem::create_hard_link(draft, path, failure);
    // Some file systems have no links. And an incomplete key file has to be replaced, because it could never
    // be read.
    if (failure && !ReadKey(path)) std::rename(draft.c_str(), path.c_str());
    // After a link, the key lives on under its final name. After a rename, there is no draft left
    // to remove.
    unlink(draft.c_str());
}

std::optional<Key> LoadKey(const std::string& folder) {
    const std::string path = folder + "/secret.key";
    if (const auto key = ReadKey(path)) return key;
    Key newKey;
    if (RAND_bytes(newKey.data(), newKey.size()) != 1) return std::nullopt;
    WriteKey(newKey, path);
    // Reads the file again instead of trusting newKey: if another process linked its key first,
    // secrets encrypted with newKey could not be decrypted later.
    if (const auto key = ReadKey(path)) return key;
    LogStream("qvo_utils", LogStream::Error, __FILE__, __func__, __LINE__)
        << "no key can be kept: secrets stored now are lost with this process";
    // UserKey keeps this key, so this process can still decrypt its own secrets while the folder
    // stays the same.
    return newKey;
}

std::optional<Key> UserKey() {
    struct Loaded {
        std::mutex lock;
        std::string folder;
        std::optional<Key> key;
    };
    static Loaded& loaded = *new Loaded;
    // DataFolder takes and releases its own lock first, so the two locks are never held together.
    const std::string folder = DataFolder();
    const std::lock_guard guard(loaded.lock);
    // Each folder has its own key, so a change of folder loads again. So does an earlier failure,
    // as no key was kept then.
    if (!loaded.key || folder != loaded.folder) {
        loaded.key = LoadKey(folder);
        loaded.folder = folder;
    }
    return loaded.key;
}

std::string Base64(const std::vector<uint8_t>& bytes) {
    // Each group of up to 3 bytes becomes 4 characters: 4 bytes give 8. EVP_EncodeBlock also
    // writes a null, which falls on the string's own terminator.
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), bytes.data(), static_cast<int>(bytes.size()));
    return text;
}

std::vector<uint8_t> FromBase64(std::string_view text) {
    // EVP_DecodeBlock counts padding as zero bytes: "TQ==" gives 3, of which 2 must go to leave
    // the single real byte.
    const size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    std::vector<uint8_t> bytes(text.size() / 4 * 3);
    const int size = EVP_DecodeBlock(bytes.data(), reinterpret_cast<const uint8_t*>(text.data()),
                                     static_cast<int>(text.size()));
    // Malformed text gives -1, which is below any padding, so the result is empty.
    if (size < static_cast<int>(padding)) return {};
    bytes.resize(static_cast<size_t>(size) - padding);
    return bytes;
}

}  // namespace

std::string EncryptUtils::EncryptThenBase64Encode(std::string_view secret) const {
    // An empty result stands for failure in both directions, so an empty secret could not be told
    // from an error.
    if (secret.empty() || secret.size() > kMaxSecretSize) return {};
    // The tag is the test for text that is already encrypted: ordinary text, even valid Base64,
    // fails it. Text sealed under another key fails too and is encrypted once more.
    if (std::string decrypted = Base64DecodeThenDecrypt(secret); !decrypted.empty()) {
        OPENSSL_cleanse(decrypted.data(), decrypted.size());
        return std::string(secret);  // already encrypted: records are often used again
    }
    auto key = UserKey();
    const CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    if (!key || !context) return {};

    std::vector<uint8_t> sealed(kHeadSize + secret.size());
    uint8_t* nonce = sealed.data();
    int size = 0;
    // The order matters: the nonce must be filled before the cipher reads it, and the tag exists
    // only after the final step. GCM must not use a nonce twice with one key, so each call draws a
    // new one.
    const bool isSealed =
        RAND_bytes(nonce, kNonceSize) == 1 &&
        EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key->data(), nonce) == 1 &&
        EVP_EncryptUpdate(context.get(), sealed.data() + kHeadSize, &size,
                          reinterpret_cast<const uint8_t*>(secret.data()),
                          static_cast<int>(secret.size())) == 1 &&
        EVP_EncryptFinal_ex(context.get(), sealed.data() + kHeadSize + size, &size) == 1 &&
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, nonce + kNonceSize) == 1;
    // Wipes only this copy; UserKey keeps its own for the next call.
    OPENSSL_cleanse(key->data(), key->size());
    return isSealed ? Base64(sealed) : std::string();
}

std::string EncryptUtils::Base64DecodeThenDecrypt(std::string_view stored) const {
    // Leaves room for the longest result of encryption: 65536 bytes and the head make 87420
    // characters, below the limit of 131072.
    if (stored.size() > 2 * kMaxSecretSize) return {};
    std::vector<uint8_t> sealed = FromBase64(stored);
    // With 28 bytes or fewer there is no ciphertext after the head.
    if (sealed.size() <= kHeadSize) return {};
    auto key = UserKey();
    const CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    if (!key || !context) return {};

    const uint8_t* nonce = sealed.data();
    std::string secret(sealed.size() - kHeadSize, '\0');
    auto* plaintext = reinterpret_cast<uint8_t*>(secret.data());
    int size = 0;
    // EVP_DecryptUpdate writes plaintext before anything is verified. Only the final step compares
    // the tag, which has to be set by then, so the text must not be used unless the whole chain
    // succeeds.
    const bool isGenuine =
        EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key->data(), nonce) == 1 &&
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, sealed.data() + kNonceSize) == 1 &&
        EVP_DecryptUpdate(context.get(), plaintext, &size, sealed.data() + kHeadSize,
                          static_cast<int>(secret.size())) == 1 &&
        EVP_DecryptFinal_ex(context.get(), plaintext + size, &size) == 1;
    OPENSSL_cleanse(key->data(), key->size());
    if (isGenuine) return secret;
    // What was decrypted without a matching tag is wiped and not returned.
    OPENSSL_cleanse(secret.data(), secret.size());
    return {};
}

}  // namespace commonutil
