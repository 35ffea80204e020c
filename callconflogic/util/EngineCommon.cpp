#include "util/EngineCommon.h"

#include <libpsl.h>

#include <algorithm>
#include <cctype>
#include <functional>
#include <iterator>
#include <mutex>
#include <set>
#include <utility>

#include "oko_commonlib/crypt.h"
#include "oko_os_adapter/vesk.h"
#include "qvo_utils/private_manager.h"
#include "qvo_utils/public_util.h"
#include "util/Config.h"
#include "util/PublicUtil.h"

uint32_t NewRoomHandle(uint32_t confHandle) {
    uint32_t random = 0;
    OKO_CPYPT_RealRandom(&random, sizeof random);
    return (random & 0x7FFFFF00) | (confHandle & 0xFF);
}

std::string OwnNameInConf() {
    char name[256] = {};
    OkoGetGlobalCfg(CFG_SELF_NAME, name, sizeof name - 1);
    return name;
}

namespace {

constexpr std::string_view kMask = "***";

bool IsLetterOrDigit(unsigned char c) {
    return std::isalnum(c) || c >= 0x80;  // characters beyond ASCII have several bytes
}

/// Masks the word where a word of the text begins with it: "Anna" also in "annas". Some languages have no
/// spaces between words, so a word beyond ASCII may stand anywhere.
void MaskWord(std::string& text, std::string_view word) {
    const auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    for (size_t from = 0;;) {
        const auto found = std::search(text.begin() + static_cast<ptrdiff_t>(from), text.end(), word.begin(),
                                       word.end(), isSame);
        if (found == text.end()) return;
        const auto at = static_cast<size_t>(found - text.begin());
        const bool isInsideWord = at > 0 && std::isalnum(static_cast<unsigned char>(text[at - 1])) &&
                                  std::isalnum(static_cast<unsigned char>(text[at]));
        if (!isInsideWord) text.replace(at, word.size(), kMask);
        from = at + (isInsideWord ? 1 : kMask.size());
    }
}

}  // namespace

std::string HideOwnNames(std::string devices) {
    constexpr ptrdiff_t kShortest = 2;  // an initial would be masked nearly everywhere
    // Also the words of earlier names, because a headset keeps its name when the user takes another one for a
    // conference. The longest of several similar words comes first.
    static auto& words = *new std::set<std::string, std::greater<>>;
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    for (const int32_t id : {CFG_SELF_NAME, CFG_SELF_ALIAS_CN, CFG_SELF_ALIAS_EN}) {
        char name[256] = {};
        OkoGetGlobalCfg(id, name, sizeof name - 1);
        const char* const end = std::end(name);
        for (const char* word = name; word != end;) {
            const char* const next = std::find_if_not(word, end, &IsLetterOrDigit);
            if (next - word >= kShortest) words.emplace(word, next);
            word = std::find_if(next, end, &IsLetterOrDigit);
        }
    }
    if (words.empty()) return devices.empty() ? "" : std::string(kMask);
    for (const std::string& word : words) MaskWord(devices, word);
    return devices;
}

std::string HideDeviceId(std::string id) {
    return LogStream::FilterWord(HideOwnNames(std::move(id)));
}

std::optional<SecretText> DecryptPassword(std::string_view stored) {
    if (stored.empty()) return SecretText();
    WipedRecord<char[192]> password;
    const bool isDecrypted = commonutil::CommonUtilPrivateManager::getInst().Base64DecodeThenDecrypt(
        stored, *password, sizeof *password);
    return isDecrypted ? std::optional(SecretText(*password)) : std::nullopt;
}

Json::Value JoinAddressLists(std::initializer_list<std::string> lists) {
    Json::Value all(Json::arrayValue);
    for (const std::string& list : lists) {
        for (const std::string& address : PublicUtil::SplitString(list, ";")) all.append(address);
    }
    return all;
}

namespace {

/// Whether names in this domain may belong to different companies, as in "com" and "co.jp".
bool IsPublicSuffix(std::string domain) {
    for (char& letter : domain) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return psl_is_public_suffix(psl_builtin(), domain.c_str()) != 0;
}

}  // namespace

std::string OwnDomainSuffix(std::source_location where) {
    const std::string domain = commonutil::PublicUtil::GetUrlFromCommonConfig("qvo_domain");
    const size_t suffix = domain.find(".sor");
    if (suffix != std::string::npos) return domain.substr(suffix);
    LOG_AT(where, Warn) << "pos == npos; qvo_domain: [" << domain << "]";
    const size_t dot = VESK_IsDomain(domain) ? domain.find('.') : std::string::npos;
    if (dot == std::string::npos) return domain;  // an address, or a name within the company's network
    // A company's own service: its media relays have other names in the same domain.
    return IsPublicSuffix(domain.substr(dot + 1)) ? "." + domain : domain.substr(dot);
}
