#pragma once

#include <cstdint>
#include <string>

#include "qvo/private_records.h"
#include "util/Secret.h"

/// The account's login, as the application has reported it.
class SipRegister {
public:
    static SipRegister& GetInstance();

    // ---- What the client reports of its login. Any thread may call these; copies go to the logic thread
    // ----
    /// Takes over the record's two text buffers.
    int ConfigAndRegisterSip(const tagQvoLoginParam& loginParam);
    int ConfigForRegSip();  ///< the same with the last one
    int ConfigByQuickAnonymousJoinConf(const tagQvoLoginParam& loginParam);
    int DistributeCorpResource(const tagQvoCorpResourceParam& corpResource);
    int DistributeUserResource(const tagQvoUserResourceParam& userResource);

    // ---- From here on the logic thread ----
    int DistributeAppIdAuthInfo(const char* appId, const char* thirdAccount);
    int DistributeAppUserId(const char* userId);
    int DistributeConfigures(const tagCK_CONF_S_KWZ_CONFIG_RESULT& config);
    void SetSipStatus(tagQvoRegisterStateType status);
    std::string GetSbcInfo() const;          ///< the border controller's address and port; empty: unknown
    std::string GetSipRegisteredIP() const;  ///< empty while nothing is registered
    void SetYelLoginStatus(Qvo_LOGINLOGIC_E_YEL_STATUS status);
    bool IsYelLoggedIn() const;  ///< at the gateway
    void ConfigTlsParam(const tagQvoTlsParam& tls);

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
    uint32_t GetEnableReportShareContent() const;

    void LogOut();
    void NotifyLeaveConf(bool hasConfCorpId);
};
