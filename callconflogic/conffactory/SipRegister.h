#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "qvo/private_records.h"
#include "sipreg/LoginInfo.h"
#include "sipreg/SipRegInfo.h"
#include "util/Secret.h"

struct tagCONFCTRL_S_SERVER_PARAM;

/// Keeps the account's login as the client has reported it, and sets up the libraries below for it. Logic
/// thread only, except for the functions by which the client reports.
class SipRegister {
public:
    static SipRegister& GetInstance();

    // ---- What the client reports. Any thread may call these; copies go to the logic thread ----
    /// Both take over the record's two texts and clear its pointers to them.
    int ConfigAndRegisterSip(tagQvoLoginParam& loginParam);
    int ConfigByQuickAnonymousJoinConf(
        tagQvoLoginParam& loginParam);  ///< the account stays registered as it is
    int ConfigForRegSip();              ///< applies the last registered login once more
    int DistributeCorpResource(const tagQvoCorpResourceParam& corpResource);
    int DistributeUserResource(const tagQvoUserResourceParam& userResource);

    // ---- From here on the logic thread ----
    int DistributeAppIdAuthInfo(const char* appId, const char* thirdAccount);
    int DistributeAppUserId(const char* userId);
    int DistributeConfigures(const tagCK_CONF_S_KWZ_CONFIG_RESULT& config);
    void SetSipStatus(tagQvoRegisterStateType status);
    void SetYelLoginStatus(Qvo_LOGINLOGIC_E_YEL_STATUS status);
    void ConfigTlsParam(const tagQvoTlsParam& tls);
    /// Uses the proxy that a join names, whose password comes in clear text. It is used until the next login,
    /// or until the user has left the conference. If the join names none, that of the login is used.
    void ConfigProxyParam(const tagQvoLoginProxy& proxy);
    void DropJoinProxy();
    /// The computer's addresses have changed since the login.
    void SetLocalIps(const char* localIpList);

    // ---- The registration ----
    const SipRegInfo& GetSiteList() const { return m_regInfo; }
    bool IsYelLoggedIn() const;               ///< at the gateway
    bool HasLoggedOut() const;                ///< the values of the last login are not valid any more
    std::string GetSipRegisteredIP() const;   ///< the last login's, also after a logout
    std::string GetManagementServer() const;  ///< the same; empty before the first login
    std::string GetSbcInfo() const;  ///< the border controller's address and port, or empty; never called
    void LogOut();
    /// After the logout and the end of the conference: removes the user's ids, which usage events name, and
    /// the company's settings. Also ends the link, or calls for this account would go on ringing.
    void ForgetAccount();
    void DisconnectAgain();  ///< closes the link a little later, unless a conference needs it by then
    void NotifyLeaveConf(bool hasConfCorpId);
    /// If a link to the conference servers is missing, has the client renew the login.
    void LookForLink();
    void ReportMissingLink(int result, int value, uint32_t isControlServer = 1);

    // ---- The account ----
    uint32_t GetConfMode() const;  ///< 1 or 5: the media engine that the account uses
    std::string GetUserId() const;
    std::string GetLoginAppId() const;  ///< never called
    std::string GetCorpId() const;
    const tagQvoCorpResourceParam& GetCorpResourceInfo() const;
    // The application in which the account is known, and the user's ids there
    const std::string& GetAppId() const { return m_appId; }
    const std::string& GetAppUserId() const;  ///< for usage events
    std::string GetThirdUserId() const;       ///< as the application gave it

    // ---- Security ----
    bool IsCaVerifyOn() const;
    tagQvoTlsParam GetTlsParam() const;
    WipedRecord<tagQvoLoginProxy> GetProxyParam() const;  ///< the password encrypted, then in Base64

private:
    /// A login that was reported, with its two texts.
    struct Login {
        explicit Login(tagQvoLoginParam& reported);

        WipedRecord<tagQvoLoginParam> param;  // without pointers
        SecretText jwtToken;
        std::string ulxVqeParam;
    };
    using LoginPtr = std::shared_ptr<const Login>;

    SipRegister();
    void DoConfigAndRegSip(const LoginPtr& login, bool needSip);
    void ConfigNMX(const Login& login);
    void InitNmx(const Login& login);
    void ConfigRTC(const tagQvoLoginParam& login);
    void ConfigCall(const LoginPtr& login, SipRegInfo regInfo);
    static bool ConfParamIsChanged(const tagQvoLoginParam& stored, const tagQvoLoginParam& reported);
    static bool HasTokenForJoin(const Login& login);
    void DoDistributeCorpResource(const tagQvoCorpResourceParam& corpResource);
    void HandleConfctrlWebsocketFail(const OkoMsgData& msg);
    void HandleConfctrlReportSiteDetect(const OkoMsgData& msg);

    // The link to the conference servers, and what an offline join needs: SipRegisterServers.cpp
    /// Returns false if there is no link and none is being made. Then the logged-in user could not join any
    /// conference.
    bool ConfigWS(const Login& login, const SipRegInfo& regInfo);
    static void ConfigOfflineJoinParam(const Login& login);
    static std::string AccessServerOf(const std::vector<SipSiteInfo>& sites, uint32_t siteIndex);
    static bool SetServerFromSiteList(tagCONFCTRL_S_SERVER_PARAM& servers,
                                      const std::vector<SipSiteInfo>& sites, const std::string& sipUrl,
                                      uint32_t siteIndex);

    static const MsgRow<SipRegister> kRows[];

    LoginInfo& m_login = GetLoginInfo();
    SipRegInfo m_regInfo;
    tagQvoRegisterStateType m_sipStatus = QVO_REGISTER_STATE_NONE;
    Qvo_LOGINLOGIC_E_YEL_STATUS m_yelLoginStatus = QVO_YEL_STATUS_NONE;
    LoginPtr m_savedLogin;    // the last one that was registered
    LoginPtr m_dueNmxLogin;   // reported during a conference, and used after it
    std::string m_nmxUserId;  // the user whose login the engine has
    /// The login's proxy, while the proxy of a join replaces it.
    std::optional<WipedRecord<tagQvoLoginProxy>> m_proxyOfLogin;

    std::string m_appId;
    std::string m_thirdAccount;
    std::string m_thirdUserId;
    std::string m_appUserId;

    Again m_disconnectAgain;
    /// What is known of the links that the last login has set up.
    struct Links {
        bool isMngLost = false;  ///< that to the management server, which some companies do not have
        uint32_t looks = 0;      ///< at a link that was still being connected
    };
    Links m_links;
    LogicTimer m_missingLink;
    uint64_t m_lastBreakReport = 0;  // ms; 0: never
    MsgTable<SipRegister> m_messages;
};
