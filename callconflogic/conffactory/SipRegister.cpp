#include "conffactory/SipRegister.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/OkoLink.h"
#include "msgcenter/HttpUtil.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_commonlib/base64.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/server_operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/login_events.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo_utils/private_manager.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "util/Bounded.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"

namespace {

constexpr uint32_t kFromLogin = 0;  // sources of media settings
constexpr int32_t kLoggedOut = 2;   // a registration's loginFlag

constexpr uint32_t kReportInterval = 150000;  // ms, between two reports of a missing link
constexpr uint32_t kConnectingTime = 5000;  // ms, after which a link that is being connected is checked again
constexpr uint32_t kConnectingLooks = 3;    // at the third one, the link counts as missing

/// Takes over a text that was allocated with malloc, and clears the pointer.
SecretText TakeText(char*& text) {
    const size_t length = text ? strlen(text) : 0;
    SecretText taken(std::string_view(text, length));
    if (text) explicit_bzero(text, length);
    free(std::exchange(text, nullptr));
    return taken;
}

/// The same password is encrypted to a different text each time.
bool IsSamePassword(std::string_view stored, std::string_view other) {
    return stored == other || DecryptPassword(stored) == DecryptPassword(other);
}

template <class Field>
bool IsSame(const Field& one, const Field& other) {
    if constexpr (copying::kIsText<Field>) {
        return copying::TextOf(one) == copying::TextOf(other);
    } else if constexpr (std::is_array_v<Field>) {
        return std::ranges::equal(one, other);
    } else {
        return one == other;
    }
}

/// Begins a creation that has waited for the login.
void GoOnWithCreation() {
    const Join* join = GetConfFactory()->GetJoin();
    if (join && join->PendingCreation()) GetConfFactory()->OnLoginStatusChanged(1);
}

}  // namespace

const MsgRow<SipRegister> SipRegister::kRows[] = {
    {CONFCTRL_E_EVT_CONF_CTRL_BREAK_RESULT, &SipRegister::HandleConfctrlWebsocketFail},
    {CONFCTRL_E_EVT_REPORT_SITE_DETECT_RESULT, &SipRegister::HandleConfctrlReportSiteDetect},
};

SipRegister& SipRegister::GetInstance() {
    static auto& instance = *new SipRegister;
    return instance;
}

SipRegister::SipRegister()
    : m_disconnectAgain("SipRegister::DisconnectAgain",
                        [this] {
                            // The user may be in a conference as a guest.
                            if (GetConfFactory()->IsInConfOrJoinProcess()) return;
                            m_disconnectAgain.After(oko_confctrl_destory_wss_and_set_status());
                        }),
      m_missingLink("SipRegister::LookForLink", [this] { LookForLink(); }),
      m_messages(*this, kRows) {}

// ---- What the client reports ----

SipRegister::Login::Login(tagQvoLoginParam& reported)
    : jwtToken(TakeText(reported.jwtToken)), ulxVqeParam(TakeText(reported.ulxVqeParam).view()) {
    *param = reported;
    EndTexts(*param);
}

int SipRegister::ConfigAndRegisterSip(tagQvoLoginParam& loginParam) {
    PostToLogic("ConfigAndRegisterSip", [this, login = std::make_shared<const Login>(loginParam)] {
        DoConfigAndRegSip(login, true);
    });
    return SDKERR_SUCCESS;
}

int SipRegister::ConfigByQuickAnonymousJoinConf(tagQvoLoginParam& loginParam) {
    const auto login = std::make_shared<Login>(loginParam);
    char(&password)[sizeof tagQvoLoginProxy::password] = login->param->proxy.password;  // comes in clear text
    const SecretText stored = SecretText::Take(
        commonutil::CommonUtilPrivateManager::getInst().EncryptThenBase64Encode(copying::TextOf(password)));
    CopyText(password, stored.view());
    PostToLogic("ConfigByQuickAnonymousJoinConf", [=, this] { DoConfigAndRegSip(login, false); });
    return SDKERR_SUCCESS;
}

int SipRegister::ConfigForRegSip() {
    PostToLogic("ConfigForRegSip", [this] {
        tagQvoLoginParam none{};
        DoConfigAndRegSip(m_savedLogin ? m_savedLogin : std::make_shared<const Login>(none), true);
    });
    return SDKERR_SUCCESS;
}

int SipRegister::DistributeCorpResource(const tagQvoCorpResourceParam& corpResource) {
    PostToLogic("DistributeCorpResource", [=, this] { DoDistributeCorpResource(corpResource); });
    return SDKERR_SUCCESS;
}

int SipRegister::DistributeUserResource(const tagQvoUserResourceParam& userResource) {
    PostToLogic("DistributeUserResource", [=] { CallOkoWrapper::SetUserResourceInfo(userResource); });
    return SDKERR_SUCCESS;
}

void SipRegister::DoDistributeCorpResource(const tagQvoCorpResourceParam& corpResource) {
    m_login.corpResource = corpResource;
    LOG(Info) << "confMode: " << corpResource.confMode
              << "DistributeCropResource m_cropResource.isPstn: " << corpResource.isPstn
              << ", isAiMinutes: " << corpResource.isAiMinutes << ", renderMode: " << corpResource.renderMode
              << ", enableDataconfRTN: " << corpResource.enableDataconfRTN;
    if (corpResource.confMode) m_login.param->confMode = corpResource.confMode;
    CallOkoWrapper::SetCorpResourceInfo(corpResource);
}

int SipRegister::DistributeAppIdAuthInfo(const char* appId, const char* thirdAccount) {
    m_appId = copying::TextOf(appId);
    m_thirdAccount = copying::TextOf(thirdAccount);
    LOG(Info) << "m_appId: " << m_appId << " m_thirdAccount:" << LogStream::FilterWord(m_thirdAccount);
    return SDKERR_SUCCESS;
}

int SipRegister::DistributeAppUserId(const char* userId) {
    if (userId && *userId) {
        m_appUserId = userId;
        const std::string masked = PublicUtil::MaskString(m_appUserId, PublicUtil::MASK_SECOND_TO_FOURTH);
        m_thirdUserId = "uuid~" + GLX_BASE64Encode(masked);
    }
    LOG(Info) << "m_thirdUserId:" << LogStream::FilterWord(m_thirdUserId);
    return SDKERR_SUCCESS;
}

int SipRegister::DistributeConfigures(const tagCK_CONF_S_KWZ_CONFIG_RESULT& config) {
    LOG(Info) << "[config] count = " << config.count;
    CallOkoWrapper::SetCfgFromServer(config);
    return SDKERR_SUCCESS;
}

void SipRegister::SetSipStatus(tagQvoRegisterStateType status) {
    LOG(Info) << "[sip] sip status change from : " << m_sipStatus << "-------to--------" << status;
    m_sipStatus = status;
    GetConfFactory()->OnLoginStatusChanged(1);
}

void SipRegister::SetYelLoginStatus(Qvo_LOGINLOGIC_E_YEL_STATUS status) {
    LOG(Info) << "gateway login from " << m_yelLoginStatus << " to " << status;
    m_yelLoginStatus = status;
    GoOnWithCreation();
}

void SipRegister::ConfigTlsParam(const tagQvoTlsParam& tls) {
    m_login.param->tls = tls;
    HttpUtil::GetInstance().SetRootCert(tls.rootCertPath);
}

void SipRegister::ConfigProxyParam(const tagQvoLoginProxy& proxy) {
    if (!m_proxyOfLogin) m_proxyOfLogin.emplace(m_login.param->proxy);
    m_login.param->proxy = *proxy.uri ? proxy : **m_proxyOfLogin;
    if (!*proxy.uri) return;
    const SecretText stored =
        SecretText::Take(commonutil::CommonUtilPrivateManager::getInst().EncryptThenBase64Encode(
            copying::TextOf(proxy.password)));
    CopyText(m_login.param->proxy.password, stored.view());
}

void SipRegister::DropJoinProxy() {
    if (!m_proxyOfLogin) return;
    m_login.param->proxy = **m_proxyOfLogin;
    m_proxyOfLogin.reset();
    CallOkoWrapper::SetProxy(m_login.param->proxy);  // some joins have set their own proxy there
}

/// Changes the stored login, so that ConfigForRegSip does not bring the old addresses back.
void SipRegister::SetLocalIps(const char* localIpList) {
    if (!m_savedLogin) return;
    const auto login = std::make_shared<Login>(*m_savedLogin);
    constexpr size_t kMaxLength = sizeof login->param->localIpList - 1;
    std::string_view localIps = localIpList;
    if (localIps.size() > kMaxLength) localIps = localIps.substr(0, localIps.rfind(';', kMaxLength));
    CopyText(login->param->localIpList, localIps);
    m_savedLogin = login;
}

// ---- A login sets up the libraries below. If one step fails, the next ones are still done ----

void SipRegister::DoConfigAndRegSip(const LoginPtr& login, bool needSip) {
    const tagQvoLoginParam& param = *login->param;
    LOG(Info) << "new confMode: " << param.confMode << ", old confMode: " << m_login.param->confMode
              << ", needSip: " << needSip << ", new appId :" << param.appId
              << ", old appId :" << m_login.param->appId << ", new corpId: " << param.corpId
              << ", old corpId: " << m_login.param->corpId << ", useGlobalProxy:" << param.useGlobalProxy
              << ", useRegionProxy: " << param.useRegionProxy
              << ", useWebsocketProxy: " << param.useWebsocketProxy;
    if (GetConfFactory()->GetIsOfflineJoinConf() &&
        CurrentRejoin().GetReconnectInfo().reconnectedStatus != QVO_RECONNECT_STATUS_INIT) {
        LOG(Warn) << "is in offline join conf reconnect,no need config";
        return;
    }
    SipRegInfo regInfo(param);
    const bool hasLink = ConfigWS(*login, regInfo);
    ConfigNMX(*login);
    ConfigRTC(param);
    ConfigOfflineJoinParam(*login);
    if (needSip) ConfigCall(login, std::move(regInfo));
    if (needSip) GetConfFactory()->TakeAccountName(param.userName);
    if (needSip && !hasLink) ReportMissingLink(SDKERR_FAILED, 0);  // a guest can simply join again
    if (needSip) ConfJoinJudgement::GetInstance().NoteLogin();
    if (HasTokenForJoin(*login)) ConfJoinJudgement::GetInstance().JoinConfUsingCache();
    if (needSip) GoOnWithCreation();
}

/// Whether a join that has waited for the login may go on with this one.
bool SipRegister::HasTokenForJoin(const Login& login) {
    const bool isJwtUsed = Cfg(CFG_DEPLOY_MODE, -1) == 1 || Cfg(CFG_SINK_MODE_115) != 0;
    return (isJwtUsed && !login.jwtToken.empty()) || *login.param->token;
}

void SipRegister::ConfigNMX(const Login& login) {
    const tagQvoLoginParam& param = *login.param;
    // If a join has set its proxy, the present settings are not those of the last login, so they are always
    // replaced. The last login's proxy is not restored later, because this login brings its own.
    const bool isJoinProxySet = m_proxyOfLogin.has_value();
    m_proxyOfLogin.reset();
    if (!isJoinProxySet && !ConfParamIsChanged(*m_login.param, param)) {
        if (IsSame(m_login.param->corpId, param.corpId)) return;
        CopyText(m_login.param->corpId, param.corpId);
        LOG(Info) << "update corpId:" << param.corpId;
        return;
    }
    CallOkoWrapper::SetOkoCfgFromLogin(*m_login.param, param);
    HttpUtil::GetInstance().InitParam(param);
    if (GetSettings().isInitialised) {
        m_login.param = login.param;
        LOG(Info) << "update corpId:" << param.corpId;
    }
    if (param.confMode == QVOSDK::CONF_SERVER_NMX) {
        // The engine of a running conference stays as it is until that is over.
        const bool isInConf = GetConfFactory()->IsConfJoined();
        m_dueNmxLogin = isInConf ? std::make_shared<const Login>(login) : nullptr;
        if (!isInConf) InitNmx(login);
    }
    // The user id shows after a crash whether the stored conference is the user's. So it is also set during a
    // conference.
    const bool isUserKnown = !NMXAdaptor::RtcGetUserId().empty() && !HasLoggedOut();
    if (param.confMode != QVOSDK::CONF_SERVER_NMX || !isUserKnown)
        GetConfFactory()->SetUserUuid(param.userId);
    const tagQvoLoginProxy& proxy = param.proxy;
    NMXAdaptor::RtcSetNetworkProxy({proxy.uri, proxy.port, proxy.userName, SecretText(proxy.password)});
}

void SipRegister::InitNmx(const Login& login) {
    const tagQvoLoginParam& param = *login.param;
    LOG(Info) << "NMX Mode Init, appId:" << param.appId;
    NMXAdaptor::RtcSetDotServerTime();
    NMXAdaptor::RtcSetUserId(param.userId);
    NMXAdaptor::RtcSetAppId(param.appId);
    NMXAdaptor::RtcSetRtcUrl(param.rtcUrl);
    NMXAdaptor::RtcSetYelAddr(param.serverTrellanAddress);
    NMXAdaptor::SetStoredOption(m_login.corpResource.nmxEngineOption);
    NMXAdaptor::RtcSetCaVerify(param.tls.verifyMode == 1, param.tls.rootCertPath);
    NMXAdaptor::WaitNMXInit();
    NMXAdaptor::RtcSetLocalIp(HttpUtil::GetInstance().GetBasicInfo().localIpList);
    LOG(Info) << "set vqe param: " << login.ulxVqeParam;
    const std::string lastUser = std::exchange(m_nmxUserId, param.userId);
    NMXAdaptor::SetLoginVqeParam(login.ulxVqeParam, !lastUser.empty() && lastUser != m_nmxUserId);
    NMXAdaptor::SetAudioSampleRate(param.audioSampleRate, kFromLogin);
    NMXAdaptor::SetULXKeyFrameInterval(param.keyFrameInterval, kFromLogin);
    m_login.enableReportShareContent = param.enableReportShareContent;
}

bool SipRegister::ConfParamIsChanged(const tagQvoLoginParam& stored, const tagQvoLoginParam& reported) {
#define QVO_IS_SAME(field) &&IsSame(stored.field, reported.field)
    const bool isSame =
        true QVO_FOR_EACH(QVO_IS_SAME, number, stgAddress, token, loginValues, tls.rootCertPath,
                          tls.verifyMode, tls.verifyServerMode, backupServer.addr, backupServer.port,
                          server.addr, server.port, proxy.uri, proxy.port, proxy.userName, loginValues2,
                          account, serverTrellanAddress, serverTrellanPort, trellanOption, confOption) &&
        IsSamePassword(stored.proxy.password, reported.proxy.password);
#undef QVO_IS_SAME
    if (!isSame) LOG(Info) << "need config conf param!";
    return !isSame;
}

/// The engine gets the proxy when it starts next, also if there is none any more.
void SipRegister::ConfigRTC(const tagQvoLoginParam& login) {
    LOG(Info) << "RTC Mode Init, appId:" << login.appId;
    const tagQvoLoginProxy& proxy = login.proxy;
    RTCAdaptor::RtcSetNetworkProxy({proxy.uri, proxy.port, proxy.userName, SecretText(proxy.password)});
}

void SipRegister::ConfigCall(const LoginPtr& login, SipRegInfo regInfo) {
    m_savedLogin = login;
    if (!GetSettings().isInitialised) {
        LOG(Error) << "call not inited,return";
        return;
    }
    regInfo.ToInfoLog(true);
    m_regInfo.ToInfoLog(false);
    m_regInfo = std::move(regInfo);
    m_login.sbcAddress = AccessServerOf(m_regInfo.siteInfo, login->param->siteIndex);
    LOG(Info) << "no need to deregister.";
}

// ---- The registration ----

/// The client may tell the gateway's state before the login. Nothing can be created until the login has come.
bool SipRegister::IsYelLoggedIn() const {
    const bool isLoggedIn =
        m_regInfo.yelStatus == QVO_YEL_STATUS_LOGGED_IN || m_yelLoginStatus == QVO_YEL_STATUS_LOGGED_IN;
    return isLoggedIn && m_savedLogin && !HasLoggedOut();
}
bool SipRegister::HasLoggedOut() const {
    return m_regInfo.loginFlag == kLoggedOut;
}
std::string SipRegister::GetSipRegisteredIP() const {
    return m_regInfo.localIp;
}
std::string SipRegister::GetSbcInfo() const {
    return m_login.sbcAddress;
}

void SipRegister::LogOut() {
    LOG(Info) << "[sip] DeregisterSip and ClearSelfConfNameState";
    m_regInfo.loginFlag = kLoggedOut;
    m_regInfo.recallIntent = 0;
}

void SipRegister::ForgetAccount() {
    m_appId.clear();
    m_thirdAccount.clear();
    m_thirdUserId.clear();
    m_appUserId.clear();
    m_login.param->token[0] = '\0';  // the next login sets everything again, also if it is the same one
    m_login.corpResource = LoginInfo().corpResource;
    CallOkoWrapper::SetCorpResourceInfo(m_login.corpResource);
    NMXAdaptor::SetStoredOption(m_login.corpResource.nmxEngineOption);
    m_yelLoginStatus = QVO_YEL_STATUS_NONE;
    // Otherwise the next join by an id would connect as this account again.
    oko_confctrl_clean_token();
    m_disconnectAgain.After(oko_confctrl_destory_wss_and_set_status());
}

/// Closes the link after a pause, and repeats that after a refusal. Otherwise calls would still ring after
/// the logout.
void SipRegister::DisconnectAgain() {
    m_disconnectAgain.After(SDKERR_FAILED);
}

void SipRegister::NotifyLeaveConf(bool hasConfCorpId) {
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_LEAVING_CONF, hasConfCorpId);
    // The account may log out now. Then a guest's id and password must not go to the other corporation.
    if (hasConfCorpId) m_regInfo.siteInfo.clear();
    if (!m_dueNmxLogin) return;
    AfterTask("InitNmx", [this] {
        if (GetConfFactory()->IsConfJoined()) return;  // it is done after that conference
        const LoginPtr login = std::exchange(m_dueNmxLogin, nullptr);
        if (!login) return;
        InitNmx(*login);
        // An account that uses the RTC engine may have logged in since.
        NMXAdaptor::RtcSetUserId(m_login.param->userId);
    });
}

// ---- The link to the conference servers ----

void SipRegister::HandleConfctrlWebsocketFail(const OkoMsgData& msg) {
    LOG(Info) << "start";
    if (msg.param1 == SDKERR_REGISTRATION_WEBSOCKET && msg.param2 == 1) {
        CurrentRejoin().NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING, BREAK_WEBSOCKET);
        return;
    }
    if (msg.param1 == SDKERR_SUCCESS) return;
    ReportMissingLink(static_cast<int>(msg.param1), static_cast<int>(msg.param2));
}

/// Without these links, the account would get no calls and no list of conferences, and the user could neither
/// join nor, after a break, rejoin a conference.
void SipRegister::LookForLink() {
    const bool isLoggedIn =
        (m_savedLogin && !HasLoggedOut()) || AnonymousJoinConf::GetInstance().IsAnonymousJoin();
    if (!isLoggedIn) return;
    uint32_t status = oko_confctrl_get_confctrl_status();
    const bool isControlServer = status != kLinkConnected;
    if (!isControlServer && m_links.isMngLost) status = oko_confctrl_get_link_status(kMngLink);
    if (status == kLinkConnected) {
        m_links = {};
    } else if (IsLinkThere(status) && ++m_links.looks < kConnectingLooks) {
        // The refusal may have been the answer to this attempt, and no other event may follow.
        m_missingLink.Start(kConnectingTime);
    } else {
        ReportMissingLink(SDKERR_FAILED, 0, isControlServer);
    }
}

/// Has the client renew the login. That may fail, so it is not reported too often. The link is checked again
/// later.
void SipRegister::ReportMissingLink(int result, int value, uint32_t isControlServer) {
    if (!isControlServer) m_links.isMngLost = true;
    const uint64_t now = VESK_GetSysRunTimeEx();
    const uint64_t sinceReport = now - m_lastBreakReport;
    if (m_lastBreakReport && sinceReport <= kReportInterval) {
        m_missingLink.Start(kReportInterval + 1 - sinceReport);  // the interval is over by then
        return;
    }
    LOG(Info) << "confctrl websocket broke. s_lastTime:" << m_lastBreakReport << ", currTime: " << now
              << ", intv: " << sinceReport;
    m_lastBreakReport = now;
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_WEBSOCKET_FAILED, result, value, &isControlServer,
                                              sizeof isControlServer);
}

void SipRegister::HandleConfctrlReportSiteDetect(const OkoMsgData& msg) {
    LOG(Info) << "report site detect, return code : " << msg.param1;
}

// ---- The account ----

uint32_t SipRegister::GetConfMode() const {
    return m_login.param->confMode;
}
std::string SipRegister::GetUserId() const {
    return m_login.param->userId;
}
std::string SipRegister::GetLoginAppId() const {
    return m_login.param->appId;
}
std::string SipRegister::GetCorpId() const {
    return m_login.param->corpId;
}
const std::string& SipRegister::GetAppUserId() const {
    return m_thirdAccount.empty() ? m_thirdUserId : m_thirdAccount;
}
std::string SipRegister::GetThirdUserId() const {
    return m_appUserId;
}

const tagQvoCorpResourceParam& SipRegister::GetCorpResourceInfo() const {
    LOG(Debug) << "supportVad = " << m_login.corpResource.supportVad
               << "shareProgrameType = " << m_login.corpResource.shareProgrameType;
    return m_login.corpResource;
}

bool SipRegister::IsCaVerifyOn() const {
    return m_login.param->tls.verifyMode == 1;
}
tagQvoTlsParam SipRegister::GetTlsParam() const {
    return m_login.param->tls;
}
WipedRecord<tagQvoLoginProxy> SipRegister::GetProxyParam() const {
    return WipedRecord(m_login.param->proxy);
}
