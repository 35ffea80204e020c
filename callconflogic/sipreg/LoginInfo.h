#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "qvo/private_records.h"
#include "util/Secret.h"

/// The values that the login has set. SipRegister updates them and configures the lower libraries with them.
/// Logic thread only.
struct LoginInfo {
    LoginInfo() { param->tls.verifyMode = 1; }  // unless the login switches it off

    WipedRecord<tagQvoLoginParam> param;  ///< in force; without pointers
    tagQvoCorpResourceParam corpResource{.isVideo = 1, .noLowestWatchLevel = 1};
    uint32_t enableReportShareContent = 0;
    std::string sbcAddress;      ///< the border controller's address and port; empty: unknown
    std::string selfBindNumber;  ///< the user's number, without its domain
    std::string stgAddress;
    std::vector<std::string> zubAddrList;  ///< gateways
};

inline LoginInfo& GetLoginInfo() {
    static auto& info = *new LoginInfo;
    return info;
}
