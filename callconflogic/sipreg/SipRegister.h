#pragma once

#include <cstdint>
#include <string>

#include "qvo/private_records.h"
#include "util/Secret.h"

/// The account's login, as the application has reported it. Logic thread only.
class SipRegister {
public:
    static SipRegister& GetInstance();

    uint32_t GetConfMode() const;  ///< 1 or 5: the media engine that the account uses
    std::string GetUserId() const;
    std::string GetThirdUserId() const;
    std::string GetLoginAppId() const;
    std::string GetCorpId() const;
    const tagQvoCorpResourceParam& GetCorpResourceInfo() const;

    bool IsCaVerifyOn() const;
    tagQvoTlsParam GetTlsParam() const;
    WipedRecord<tagQvoLoginProxy> GetProxyParam() const;  ///< the password encrypted, then in Base64
    void ConfigProxyParam(const tagQvoLoginProxy& proxy);

    // Settings of the data conference, with the login record's names.
    uint32_t GetDataConfParam1() const;
    uint32_t GetDataConfParam2() const;
    uint32_t GetDataConfParam3() const;
    uint32_t GetDataConfParam4() const;
    uint32_t GetDataConfParam5() const;
    uint32_t GetDataConfParam6() const;

    void LogOut();
    void NotifyLeaveConf(bool hasConfCorpId);
};
