// The user's settings on this computer, and stored secrets.

#include "qvo_utils/private_manager.h"

#include <openssl/crypto.h>

#include <algorithm>
#include <cstring>

#include "oko_commonlib/log_stream.h"
#include "qvo_utils/public_util.h"
#include "utils/user_config.h"

namespace commonutil {
namespace {

constexpr char kListSeparators[] = ";, \t\r\n";

bool IsIpv6(std::string_view address) {
    return std::count(address.begin(), address.end(), ':') > 1;
}

}  // namespace

CommonUtilPrivateManager& CommonUtilPrivateManager::getInst() {
    static CommonUtilPrivateManager instance;
    return instance;
}

bool CommonUtilPrivateManager::addConfigInfo(const std::string& key, const std::string& value) {
    return SingleAddConfigCache({key, value}) == 0;
}

bool CommonUtilPrivateManager::queryConfigInfoByKey(const std::string& key, std::string& value) {
    return UserConfig::Get().Read(key, value) == SQLITE_OK;
}

int CommonUtilPrivateManager::SingleAddConfigCache(const QvoConfigCache& entry) {
    return BatchAddConfigCache(&entry, 1);
}

int CommonUtilPrivateManager::BatchAddConfigCache(const QvoConfigCache* entries, uint32_t count) {
    return entries != nullptr ? UserConfig::Get().Write({entries, count}) : SQLITE_MISUSE;
}

// `count` goes both ways: the caller passes the room in `entries`, at least 1, and gets back 1 or
// 0. After SQLITE_MISUSE it is unchanged.
int CommonUtilPrivateManager::QueryConfigCacheByKey(const std::string& key, QvoConfigCache* entries,
                                                    int32_t* count) {
    if (entries == nullptr || count == nullptr || *count < 1) return SQLITE_MISUSE;
    const int error = UserConfig::Get().Read(key, entries->m_strValue);
    if (!error) entries->m_strKey = key;
    *count = error ? 0 : 1;
    return error;
}

std::string CommonUtilPrivateManager::EncryptThenBase64Encode(std::string_view secret) {
    return PublicUtil::getEncryptUtilsInst().EncryptThenBase64Encode(secret);
}

bool CommonUtilPrivateManager::Base64DecodeThenDecrypt(std::string_view stored, char* secret,
                                                       size_t capacity) {
    if (secret == nullptr || capacity == 0) return false;
    // From here on, a caller that ignores the result finds an empty text instead of old bytes.
    secret[0] = '\0';
    if (stored.empty()) return true;
    std::string plaintext = PublicUtil::getEncryptUtilsInst().Base64DecodeThenDecrypt(stored);
    // The terminator needs a byte too, so a capacity of 16 takes at most 15 characters. A longer
    // secret is refused, not cut off. An empty plaintext counts as a failure, whereas an empty
    // `stored` above is a success.
    const bool isCopied = !plaintext.empty() && plaintext.size() < capacity;
    if (isCopied) memcpy(secret, plaintext.c_str(), plaintext.size() + 1);
    // A plain memset before the string dies could be optimised away, and the secret would stay in
    // memory.
    OPENSSL_cleanse(plaintext.data(), plaintext.size());
    return isCopied;
}

std::string CommonUtilPrivateManager::FilterWord(std::string_view text, int32_t /*type*/) {
    return LogStream::FilterWord(text);
}

std::vector<std::string> CommonUtilPrivateManager::ParseIPList(std::string_view list) {
    std::vector<std::string> addresses;
    for (size_t begin = 0; (begin = list.find_first_not_of(kListSeparators, begin)) != list.npos;) {
        // The last address has no separator after it. find_first_of then gives npos, which min
        // turns into the end of the list.
        const size_t end = std::min(list.find_first_of(kListSeparators, begin), list.size());
        addresses.emplace_back(list.substr(begin, end - begin));
        begin = end;
    }
    return addresses;
}

void CommonUtilPrivateManager::CheckSbcAddressByMrcIp(char* addresses, const char* mrcIp, size_t capacity) {
    if (addresses == nullptr || mrcIp == nullptr || *mrcIp == '\0') return;
    std::string chosen;
    for (const std::string& address : ParseIPList({addresses, strnlen(addresses, capacity)})) {
        if (IsIpv6(address) == IsIpv6(mrcIp)) chosen += (chosen.empty() ? "" : ";") + address;
    }
    // If no address fits, the list stays as it was, so the caller still has something to try.
    if (!chosen.empty() && chosen.size() < capacity) memcpy(addresses, chosen.c_str(), chosen.size() + 1);
}

}  // namespace commonutil
