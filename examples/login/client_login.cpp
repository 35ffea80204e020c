#include "login/client_login.h"

#include <qvo/capi/display.h>
#include <qvo/login_events.h>
#include <qvo/private.h>
#include <qvo/result_codes.h>
#include <sim/login.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <mutex>
#include <string_view>
#include <utility>

using Account = ClientAccount;
using Library = SdkPrivateCallConfManager;
using sim::LoginServers;

namespace {

constexpr uint32_t kHttpsPort = 443;
constexpr int32_t kLoggedInAtGateway = 2;
constexpr uint32_t kVideoLimits[] = {4096, 4096, 8192, 5120};  // in kbit/s

constexpr std::chrono::seconds kFirstPause{1};  // between two logins without an answer
constexpr std::chrono::seconds kLongestPause{60};

/// The user's account, and the application's function for the results of its logins.
struct OwnAccount : Account {
    std::function<void(uint32_t result)> tell;
};

std::mutex g_mutex;
OwnAccount g_account;

OwnAccount CurrentAccount() {
    std::lock_guard lock(g_mutex);
    return g_account;
}

template <size_t N>
void Put(char (&field)[N], std::string_view text) {
    memset(field, 0, N);
    text.copy(field, N - 1);
}

template <class Record>
const Record& As(const void* record) {
    return *static_cast<const Record*>(record);
}

// ---- What the library needs to know of a login ----

void PutServers(tagQvoSipRegisterParam& registration, const std::string& region) {
    registration.numOfSite = 1;
    tagQvoSipSite& site = registration.sites[0];
    site.numOfAccessServer = 1;
    Put(site.httpProxyUri, "confctrl.qvo.example:443");
    Put(site.httpProxyDomain, "confctrl.qvo.example");
    Put(site.confUri, "meeting.qvo.example:443");
    Put(site.websocketUri, "ws.qvo.example:443");
    Put(site.accessServers[0].sipUri, "sip.qvo.example:5061");
    Put(site.accessServers[0].msUri, "media.qvo.example:443");
    Put(site.regionName, region);
    Put(registration.userAgent, "meeting/1.0");
    registration.yelStatus = kLoggedInAtGateway;
}

/// Guests are at the same computer as the user. Its network may have changed since the login began.
void PutComputer(tagQvoLoginParam& login) {
    const Account own = CurrentAccount();
    Put(login.deviceId, own.deviceId);
    Put(login.localIpList, own.localIps);
    Put(login.sipRegisterParam.localIp, own.localIps.substr(0, own.localIps.find(';')));
    Put(login.proxy.uri, own.proxy);
    login.proxy.port = own.proxyPort;
    Put(login.proxy.userName, own.proxyUserName);
    Put(login.proxy.password, own.proxyPassword);
}

tagQvoLoginParam LoginOf(const Account& account, const std::string& token) {
    tagQvoLoginParam login{};
    PutServers(login.sipRegisterParam, account.region);
    PutComputer(login);
    Put(login.server.addr, "meeting.qvo.example");
    login.server.port = kHttpsPort;
    Put(login.token, token);
    Put(login.number, account.number);
    Put(login.account, account.number);
    Put(login.userName, account.name);
    Put(login.userId, account.userId);
    Put(login.corpId, account.corpId);
    Put(login.appId, "meeting");
    Put(login.rtcUrl, "rtc.qvo.example");
    Put(login.originYelAddr, "gateway.qvo.example");
    Put(login.serverTrellanAddress, "portal.qvo.example");
    login.serverTrellanPort = kHttpsPort;
    login.confMode = account.mediaEngine;
    login.audioSampleRate = 16000;  // or 48000
    login.tls.verifyMode = login.tls.verifyServerMode = 1;
    return login;
}

/// Without this call, the second media engine does not use the proxy.
void TellWhetherProxyLeadsOut(const tagQvoLoginParam& login) {
    constexpr int kUnknownPlace = 0;  // inside the company's own network, or outside
    Library::setNetworkMode(*login.proxy.uri ? 1 : 0, kUnknownPlace);
}

std::atomic<bool> g_isLoggedIn = false;  // also true while the login is running
std::atomic<bool> g_hasToken = false;    // the account's last login holds, also while it is renewed
std::atomic<bool> g_isGuest = false;     // the guest's login has replaced the account's
std::atomic<uint32_t> g_logouts = 0;     // after a logout, answers to earlier logins are ignored
std::atomic<uint32_t> g_logins = 0;      // only the newest login is tried again

void TellAccount(const Account& account) {
    tagQvoAccountInfo self{};
    Put(self.account, account.number);
    Put(self.uuid, account.userId);
    Library::SetSelfAccountInfo(self);
}

void LogInTo(const OwnAccount& account, std::chrono::seconds pause = kFirstPause) {
    g_isLoggedIn = true;
    // Before the service has answered, the library shows the account's past conferences, which it keeps on
    // this computer.
    TellAccount(account);
    // From here on, joins wait for the result. They need not wait while a login is only renewed.
    if (!g_hasToken) Library::CleanLoginResult();
    const uint32_t number = ++g_logins;
    LoginServers::LogIn(account.number, [=, logouts = g_logouts.load()](uint32_t result) {
        // A failure of an earlier login tells nothing, because a newer one is under way.
        if (logouts != g_logouts || (result && number != g_logins)) return;
        // If no answer comes, the login is tried again, because joins wait for it. The network may be broken,
        // and that may also be the reason why the library has asked for a new login. Whatever the service has
        // not sent itself is no answer either, such as the page of a hotel's portal.
        if (result == sim::kNoAnswer) {
            return LoginServers::After(pause, [=] {
                const bool isNeeded = logouts == g_logouts && number == g_logins;
                if (isNeeded) LogInTo(account, std::min(pause * 2, kLongestPause));
            });
        }
        if (result) {
            // The next attempt would be refused as well, so joins must not wait for it.
            if (!g_hasToken) {
                g_isLoggedIn = false;
                Library::SetSelfAccountInfo({});
            }
            Library::SetLoginResult(SDKERR_LOGIN_REFUSED_FOR_GOOD);
            if (account.tell) account.tell(result);
            return;
        }
        g_hasToken = true;
        Library::SetLoginResult(0);
        Library::setAccountCorpID(account.corpId);
        Library::DistributeAppUserId(account.userId.c_str());
        tagQvoCorpResourceParam rights{};
        rights.isVideo = rights.supportVad = 1;
        std::ranges::copy(kVideoLimits, rights.maxBandWidth);
        rights.confMode = account.mediaEngine;
        Library::DistributeCorpResource(rights);
        tagQvoLoginParam login = LoginOf(account, "token of " + account.number);
        TellWhetherProxyLeadsOut(login);
        Library::ConfigAndRegisterSip(login);
        Library::setYelLoginStatus(QVO_YEL_STATUS_LOGGED_IN);
        Library::SetSipStatus(tagQvoRegisterStateType{1});
        if (account.tell) account.tell(0);
    });
}

/// After the guest has left, logs the account in again. Also called while the guest is still being logged in.
void LogInAfterGuest() {
    if (g_isGuest.exchange(false) && g_isLoggedIn) LogInTo(CurrentAccount());
}

// ---- Joins without an account, or with another one ----

std::atomic<uint32_t> g_conferencesLeft = 0;

/// A join that the user may give up while the servers are being asked.
struct Attempt {
    explicit Attempt(const auto& wanted) : name(wanted.nickName) {
        devices.isOpenCam = wanted.isOpenCam;
        devices.isOpenMic = wanted.isOpenMic;
        devices.isOpenSpk = wanted.isOpenSpk;
        Put(proxy.uri, wanted.proxyServerUrl);
        proxy.port = wanted.proxyServerPort;
        Put(proxy.userName, wanted.proxyAccount);
        Put(proxy.password, wanted.proxyPassword);
    }
    bool IsOver() const { return number != g_conferencesLeft; }

    tagQvoConfAdvanceSet devices{};
    std::string name;  ///< the name that the guest has chosen
    tagQvoLoginProxy proxy{};
    uint32_t number = g_conferencesLeft;
};

void Enter(const sim::ConferenceInfo& conf, const tagQvoConfAdvanceSet& devices) {
    tagQvoOneKeyEnterConfParam param{};
    Put(param.confId, conf.id);
    Put(param.confPwd, conf.password);
    param.isVideoConf = conf.isVideo;
    param.confServerType = static_cast<uint32_t>(conf.engine);
    param.advanceSet = devices;
    param.isLiveWebinarAudience = conf.isLiveForAudience;
    Library::EnterAnonymouseConf(param);
}

/// Logs the user in as a guest, who gets a token for this conference alone. Then joins.
void LogInAndEnter(const sim::ConferenceInfo& conf, const Attempt& attempt) {
    if (attempt.IsOver()) return;
    g_isGuest = true;
    LoginServers::LogIn("guest", [=](uint32_t result) {
        if (attempt.IsOver()) return;
        tagQvoAnonyLoginResult login{};
        login.returnCode = result;
        login.isVideoConf = conf.isVideo;
        if (result) {
            g_isGuest = false;
            Put(login.returnDesc, "the guest cannot log in");
            Library::NotifyAnonymousLoginStatus(ANONY_CONF_LOGIN_STATE_FAIL, login);
            return;
        }
        tagQvoLoginParam guest = LoginOf({.number = "guest", .userId = "guest"}, "token of a guest");
        if (*attempt.proxy.uri) guest.proxy = attempt.proxy;
        TellWhetherProxyLeadsOut(guest);
        Library::ConfigServiceByQuickAnonymousJoinConf(guest);
        if (!attempt.name.empty()) {
            tagQvoNameInfo self{};
            Put(self.confName, attempt.name);
            qvo_conf_set_selfinfo(&self);
        }
        Library::NotifyAnonymousLoginStatus(ANONY_CONF_LOGIN_STATE_SUCCESS, login);
        Enter(conf, attempt.devices);
    });
}

/// Joins the conference that this random number belongs to.
void EnterThrough(const std::string& random, const Attempt& attempt) {
    LoginServers::FindConference(random, [=](uint32_t result, const sim::ConferenceInfo& conf) {
        if (attempt.IsOver()) return;
        if (result == 0) return LogInAndEnter(conf, attempt);
        tagQvoAnonyLoginResult failure{};
        failure.returnCode = result;
        Library::NotifyAnonymousLoginStatus(ANONY_CONF_LOGIN_STATE_FAIL, failure);
    });
}

void EnterByLink(const tagQvoLinkConfInfo& link) {
    EnterThrough(link.random, Attempt(link));
}

void EnterQuickly(const tagQvoAnonymousConfInfo& info) {
    const std::string confId = info.confId;
    LoginServers::Authorise(
        confId, info.confPwd, [attempt = Attempt(info)](uint32_t result, const std::string& random) {
            if (attempt.IsOver()) return;
            if (result) {
                tagQvoAnonyLoginResult failure{};
                failure.returnCode = result;
                const bool needsPassword = result == sim::kWrongPassword;
                Library::NotifyAnonymousLoginStatus(
                    needsPassword ? ANONY_CONF_LOGIN_STATE_NEEDPWD : ANONY_CONF_LOGIN_STATE_FAIL, failure);
                return;
            }
            EnterThrough(random, attempt);
        });
}

void EnterAsGuest(const tagQvoAnonymousLogin& login) {
    sim::ConferenceInfo conf{.id = login.confId, .password = login.confPwd};
    conf.engine = static_cast<sim::MediaEngine>(login.confServerType);
    conf.isVideo = std::string_view(login.mediaType).find("Video") != std::string_view::npos;
    LogInAndEnter(conf, Attempt(login));
}

void LogInByNonce(const tagQvoNonceConfInfo&) {
    g_isGuest = true;
    LoginServers::LogIn("nonce", [account = CurrentAccount(), logouts = g_logouts.load()](uint32_t result) {
        g_isGuest = false;
        if (logouts != g_logouts) return;
        result ? Library::notifyNonceLoginFailed(result) : LogInTo(account);
    });
}

// ---- Single questions ----

void Authorise(const tagQvoAnonymousAuthRequest& request) {
    LoginServers::Authorise(request.confId, request.confPwd, [](uint32_t result, const std::string& random) {
        tagQvoAnonymousAuthResult answer{};
        Put(answer.random, random);
        Put(answer.siteUrl, "meeting.qvo.example");
        Put(answer.returnDesc, result ? "refused, see: other.qvo.example" : "");
        Library::OnAnonymousAuthConfResult(result, answer);
    });
}

void FindConference(const tagQvoAnonymousConfRequest& request) {
    LoginServers::FindConference(request.random, [](uint32_t result, const sim::ConferenceInfo& conf) {
        tagQvoAnonymousGetConfInfoResultFromServer answer{};
        Put(answer.confId, conf.id);
        Put(answer.confPwd, conf.password);
        Put(answer.mediaType, conf.isVideo ? "HDVideo" : "Voice");
        Put(answer.uuid, "guest-7");
        answer.confServerType = static_cast<uint32_t>(conf.engine);
        answer.isWebinar = conf.isWebinar;
        Library::OnAnonymousGetConfInfoResult(result, answer);
    });
}

unsigned char* CopyForLibrary(const std::string& bytes) {
    void* copy = malloc(bytes.size());
    return static_cast<unsigned char*>(memcpy(copy, bytes.data(), bytes.size()));
}

void GetSlider() {
    LoginServers::GetSlider([](uint32_t result, const std::string& shadow, const std::string& piece) {
        tagQvoAnonymousGetSliderResult answer{};
        if (result == 0) {
            answer.shadowImage = CopyForLibrary(shadow);
            answer.shadowImageLen = static_cast<uint32_t>(shadow.size());
            answer.cutImage = CopyForLibrary(piece);
            answer.cutImageLen = static_cast<uint32_t>(piece.size());
        }
        answer.pointY = 40;
        Put(answer.sliderKey, "slider-1");
        Library::OnAnonymousGetSliderResult(result, answer);
    });
}

void CheckSlider(const tagQvoSliderCheck& check) {
    LoginServers::CheckSlider(check.pointX, [](uint32_t result) {
        tagQvoAnonymousCheckSliderResult answer{};
        Put(answer.token, "solved");
        Library::OnAnonymousCheckSliderResult(result, answer);
    });
}

void SwitchServers(const tagQvoTemplateSwitch& request) {
    // Without a corporation, the library asks for the account's own servers. The account may have logged out.
    if (!*request.corpId && !g_isLoggedIn) return;
    OwnAccount account = CurrentAccount();
    if (*request.corpId) {
        account.corpId = request.corpId;
        account.tell = {};  // if these servers refuse the account, it is still logged in at its own ones
    }
    if (*request.regionName) account.region = request.regionName;
    LogInTo(account);
}

void FindCascadedConference(const tagQvoCascadingConfRequest& request) {
    tagQvoJoinCascadingConfResult answer{};
    Put(answer.confId, request.confId);
    Put(answer.password, request.confPwd);
    LoginServers::Authorise(request.confId, request.confPwd, [=](uint32_t result, const std::string&) {
        Library::OnJoinCascadingConfResult(result, answer);
    });
}

}  // namespace

ClientLogin::ClientLogin(Account account) {
    {
        std::lock_guard lock(g_mutex);
        g_account = {std::move(account), {}};
    }
    Library::InitAndSetSipCallback(&OnLoginEvent);
}

ClientLogin::~ClientLogin() {
    ++g_logouts;  // a login that is still running must not call the application any more
    Library::InitAndSetSipCallback(nullptr);
}

void ClientLogin::LogIn(std::function<void(uint32_t result)> tell) {
    {
        std::lock_guard lock(g_mutex);
        // The library may ask for the login again, also before the first answer. So each login tells its
        // result, but only if it is another one.
        const auto last = std::make_shared<std::atomic<int64_t>>(-1);
        g_account.tell = [=](uint32_t result) {
            if (last->exchange(result) != result && tell) tell(result);
        };
    }
    LogInTo(CurrentAccount());
}

void ClientLogin::SetAccount(Account account) {
    std::lock_guard lock(g_mutex);
    static_cast<Account&>(g_account) = std::move(account);
}

void ClientLogin::LogOut() {
    g_isLoggedIn = g_hasToken = false;
    ++g_logouts;
    Library::NotifyLogOut(false);
}

void ClientLogin::OnLoginEvent(unsigned int event, int param, int, void* record, int) {
    switch (event) {
        case LOGIC_EVENT_LEAVING_CONF:
            // The user was in a conference of another corporation, and the login to its servers has replaced
            // the login to the user's own. The login to the other servers may still be running, so its answer
            // has to be ignored.
            if (param) ++g_logouts;
            if (param && g_isLoggedIn) LogInTo(CurrentAccount());
            break;
        case LOGIC_EVENT_ANONYMOUS_LOGOUT:
            Library::NotifyAnonymousLoginStatus(CONFLOGIC_E_ANONYCONF_LOGOUT_SUCCESS, {});
            LogInAfterGuest();
            break;
        case LOGIC_EVENT_WEBSOCKET_FAILED:  // maybe the connection of a guest
        case LOGIC_EVENT_REFRESH_TOKEN:
        case LOGIC_EVENT_REFRESH_USER_DATA:
        case LOGIC_EVENT_TOKEN_EXPIRED:
        case LOGIC_EVENT_LOGIN_AGAIN:
            if (g_isLoggedIn) LogInTo(CurrentAccount());
            break;
        case LOGIC_EVENT_REGION_SWITCH_FAILED:
            return LogInTo(CurrentAccount());
        case LOGIC_EVENT_SWITCH_TEMPLATE:
            return SwitchServers(As<tagQvoTemplateSwitch>(record));
        case LOGIC_EVENT_CASCADE:
            return FindCascadedConference(As<tagQvoCascadingConfRequest>(record));

        case LOGIC_EVENT_LINK_JOIN:
            return EnterByLink(As<tagQvoLinkConfInfo>(record));
        case LOGIC_EVENT_NONCE_JOIN:
            return LogInByNonce(As<tagQvoNonceConfInfo>(record));
        case LOGIC_EVENT_QUICK_ANONYMOUS_LOGIN:
            return EnterQuickly(As<tagQvoAnonymousConfInfo>(record));
        case LOGIC_EVENT_ANONYMOUS_AUTH:
            return Authorise(As<tagQvoAnonymousAuthRequest>(record));
        case LOGIC_EVENT_GET_ANONYMOUS_CONF:
            return FindConference(As<tagQvoAnonymousConfRequest>(record));
        case LOGIC_EVENT_ANONYMOUS_LOGIN:
            return EnterAsGuest(As<tagQvoAnonymousLogin>(record));

        case LOGIC_EVENT_SEND_VERIFY_CODE:
            return LoginServers::SendCode(As<tagQvoVerifyCodeRequest>(record).phoneNumber,
                                          [](uint32_t result) { Library::OnAnonymousSendSmsResult(result); });
        case LOGIC_EVENT_GET_SLIDER:
            return GetSlider();
        case LOGIC_EVENT_CHECK_SLIDER:
            return CheckSlider(As<tagQvoSliderCheck>(record));
        case LOGIC_EVENT_CONF_LEFT:
            ++g_conferencesLeft;
            LogInAfterGuest();
            break;
        default:  // no reaction is needed, or the event is for clients with more functions
            break;
    }
}
