#include "util/EngineCommon.h"

#include <libpsl.h>

#include <cctype>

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
