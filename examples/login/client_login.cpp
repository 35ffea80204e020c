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
#include <random>
#include <string_view>
#include <utility>

using Account = ClientAccount;
using Library = SdkPrivateCallConfManager;
using sim::LoginServers;

namespace {

constexpr uint32_t kHttpsPort = 443;
constexpr int32_t kLoggedInAtGateway = 2;
constexpr uint32_t kVideoLimits[] = {4096, 4096, 8192, 5120};  // in kbit/s

using std::chrono::milliseconds;
constexpr milliseconds kFirstPause{1000};  // between two logins without an answer
constexpr milliseconds kLongestPause{60000};

/// The user's account, and the application's function for the results of its logins.
struct OwnAccount : Account {
    std::function<void(uint32_t result)> tell;
};

enum class User { Nobody, Account, Nonce, Guest };

/// The login that the library has. A conference may need another one than the account's own: that of a guest
/// or a nonce, or one at other servers.
struct Login {
    bool IsForConference() const {
        return user == User::Nonce || user == User::Guest || !corpId.empty() || !region.empty();
    }

    User user = User::Nobody;
    std::string corpId = {};      ///< of the servers; empty: the user's own
    std::string region = {};      ///< the same
    tagQvoLoginProxy proxy = {};  ///< that the join has named, for a nonce or a guest
};

/// Also held while the library is told of a login or a logout. Otherwise an answer that comes at the moment
/// of the logout would log the user in again. It must be free while the application is called, and while this
/// login waits for the library's thread, because both may need it.
std::recursive_mutex g_mutex;
OwnAccount g_account;
Login g_inUse;

OwnAccount CurrentAccount() {
    std::lock_guard lock(g_mutex);
    return g_account;
}

Login LoginInUse() {
    std::lock_guard lock(g_mutex);
    return g_inUse;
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

std::atomic<bool> g_isLoggedIn = false;  // the account; also true while its login is running
std::atomic<bool> g_hasToken = false;    // the account's last login holds, also while it is renewed
std::atomic<bool> g_hasOther = false;    // the library has the login of a guest or a nonce
std::atomic<uint32_t> g_uses = 0;    // when another login comes into use, answers to earlier ones are ignored
std::atomic<uint32_t> g_logins = 0;  // only the newest login is tried again
std::atomic<bool> g_isHurryNeeded = false;  // joins wait for a login that pauses before its next attempt

/// Returns the number of this use.
uint32_t Use(Login login) {
    std::lock_guard lock(g_mutex);
    g_inUse = std::move(login);
    return ++g_uses;
}

/// The user of this login, at the servers that it is for.
OwnAccount AccountOf(const Login& login) {
    OwnAccount account = CurrentAccount();
    const uint32_t engine = account.mediaEngine;
    if (login.user == User::Nonce)
        account = {{.number = "nonce", .userId = "nonce", .mediaEngine = engine}, {}};
    if (login.user == User::Guest) account = {{.number = "guest", .userId = "guest"}, {}};
    if (!login.corpId.empty()) {
        account.corpId = login.corpId;
        account.tell = {};  // if these servers refuse the account, it is still logged in at its own ones
    }
    if (!login.region.empty()) account.region = login.region;
    return account;
}

void NameAccount(const Account& account) {
    tagQvoAccountInfo self{};
    Put(self.account, account.number);
    Put(self.uuid, account.userId);
    Library::SetSelfAccountInfo(self);
}

/// The service has accepted the login. Returns false if the login is not in use any more, for example because
/// the user has logged out.
bool Report(uint32_t use, const Login& login, const Account& account) {
    const bool isGuest = login.user == User::Guest;
    if (!isGuest) Library::DistributeAppUserId(account.userId.c_str());  // waits for the library's thread
    std::lock_guard lock(g_mutex);
    if (use != g_uses) return false;
    g_hasOther = login.user != User::Account;
    tagQvoLoginParam param = LoginOf(account, "token of " + account.number);
    if (*login.proxy.uri) param.proxy = login.proxy;
    TellWhetherProxyLeadsOut(param);
    if (isGuest) {
        Library::ConfigServiceByQuickAnonymousJoinConf(param);
        return true;
    }

    if (login.user == User::Account) {
        g_hasToken = true;
        NameAccount(account);
    }
    Library::SetLoginResult(0);
    Library::setAccountCorpID(account.corpId);
    tagQvoCorpResourceParam rights{};
    rights.isVideo = rights.supportVad = 1;
    std::ranges::copy(kVideoLimits, rights.maxBandWidth);
    rights.confMode = account.mediaEngine;
    Library::DistributeCorpResource(rights);
    Library::ConfigAndRegisterSip(param);
    Library::setYelLoginStatus(QVO_YEL_STATUS_LOGGED_IN);
    Library::SetSipStatus(tagQvoRegisterStateType{1});
    return true;
}

/// The service has refused the account. It would refuse the next attempt as well, so joins must not wait for
/// that. Returns false like Report.
bool ReportRefusal(uint32_t use) {
    std::lock_guard lock(g_mutex);
    if (use != g_uses) return false;
    if (!g_hasToken) {
        g_isLoggedIn = false;
        Use({});
        Library::SetSelfAccountInfo({});
    }
    Library::SetLoginResult(SDKERR_LOGIN_REFUSED_FOR_GOOD);
    return true;
}

/// Asks the service for a login. If it is busy, that counts as no answer. For a real service:
/// - Its answer brings a token. Pass that on to `Report`, which calls `LoginOf` with it.
/// - Call `answer` for each question, with `sim::kNoAnswer` after half a minute at the latest. Otherwise the
///   login would never be tried again.
/// - The logins of a guest and a nonce hold for one conference. To renew them, the service has to know it:
///   keep its id in `Login`, with its random number or the nonce.
void AskService(const std::string& number, std::function<void(uint32_t result)> answer) {
    LoginServers::LogIn(number, [=](uint32_t result) {
        const bool isBusy = result == 429 || result == 503;  // HTTP statuses
        answer(isBusy ? sim::kNoAnswer : result);
    });
}

/// Half of each pause is random. Otherwise all clients would log in at the same moment after an outage.
milliseconds PartOf(milliseconds pause) {
    thread_local std::minstd_rand random(std::random_device{}());
    return milliseconds(std::uniform_int_distribution(pause.count() / 2, pause.count())(random));
}

/// Makes the login that is in use, or makes it once more.
void Renew(milliseconds pause = kFirstPause) {
    std::unique_lock lock(g_mutex);
    const uint32_t use = g_uses;
    const uint32_t number = ++g_logins;
    g_isHurryNeeded = false;
    const Login login = g_inUse;
    if (login.user == User::Nobody) return;
    const bool isAccount = login.user == User::Account;
    // From here on, joins wait for the result. They need not wait while a login is only renewed. After a
    // guest's conference they have to, because the library still has the guest's login.
    const bool isAwaited = isAccount && (!g_hasToken || g_hasOther);
    if (isAwaited) Library::CleanLoginResult();
    const OwnAccount account = AccountOf(login);
    lock.unlock();
    AskService(account.number, [=](uint32_t result) {
        // A failure of an earlier login tells nothing, because a newer one is under way.
        if (use != g_uses || (result && number != g_logins)) return;
        // If no answer comes, the login is tried again, because joins wait for it. The network may be broken,
        // and that may also be the reason why the library has asked for a new login. Whatever the service has
        // not sent itself is no answer either, such as the page of a hotel's portal.
        if (result == sim::kNoAnswer) {
            g_isHurryNeeded = isAwaited;
            return LoginServers::After(PartOf(pause), [=] {
                if (use == g_uses && number == g_logins) Renew(std::min(pause * 2, kLongestPause));
            });
        }
        const bool isReported = result ? isAccount && ReportRefusal(use) : Report(use, login, account);
        if (isReported && account.tell) account.tell(result);
    });
}

/// The account's own login takes the place of any other, unless the user has logged out.
void ReturnToAccount() {
    {
        std::lock_guard lock(g_mutex);
        Use({g_isLoggedIn ? User::Account : User::Nobody});
    }
    Renew();
}

/// The user has left the conference, or does not join it.
void EndConferenceLogin() {
    if (LoginInUse().IsForConference()) ReturnToAccount();
}

/// The user has logged out, or the servers have ended the login.
void EndLogin() {
    std::lock_guard lock(g_mutex);
    g_isLoggedIn = g_hasToken = false;
    Use({});
    g_account.isKnownHere = false;
    Library::NotifyLogOut(false);
}

/// The servers may have ended the account's login, because the user has logged in on another computer. If
/// both logged in again by themselves, they would put each other out for ever. If a guest's login is in use,
/// or a nonce's, the servers have ended that one.
void HandleMessage(int kind) {
    const bool isEnd = kind == 0 || kind == 3;
    if (!isEnd || LoginInUse().user != User::Account) return;
    EndLogin();
    // This is the library's thread. The application may hold a lock while it waits for that thread.
    LoginServers::After({}, [] {
        const OwnAccount account = CurrentAccount();
        if (account.tell && !g_isLoggedIn) account.tell(SDKERR_NOT_LOGGED_IN);
    });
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
    const Login guest{.user = User::Guest, .proxy = attempt.proxy};
    const uint32_t use = Use(guest);
    AskService("guest", [=](uint32_t result) {
        if (attempt.IsOver() || use != g_uses) return;
        tagQvoAnonyLoginResult login{};
        login.returnCode = result;
        login.isVideoConf = conf.isVideo;
        if (result) {
            Put(login.returnDesc, "the guest cannot log in");
            Library::NotifyAnonymousLoginStatus(ANONY_CONF_LOGIN_STATE_FAIL, login);
            return;
        }
        if (!Report(use, guest, AccountOf(guest))) return;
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

/// A nonce brings its own account. The library joins the conference as soon as that is logged in.
void LogInByNonce(const tagQvoNonceConfInfo& info) {
    const Attempt attempt(info);
    const Login login{.user = User::Nonce, .proxy = attempt.proxy};
    const uint32_t use = Use(login);
    AskService("nonce", [=](uint32_t result) {
        if (attempt.IsOver() || use != g_uses) return;
        if (result) {
            EndConferenceLogin();
            Library::notifyNonceLoginFailed(result);
        } else {
            Report(use, login, AccountOf(login));
        }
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

/// Has the login that is in use continue at other servers. Without a corporation and a region, these are the
/// user's own.
void SwitchServers(std::string corpId, std::string region) {
    {
        std::lock_guard lock(g_mutex);
        if (g_inUse.user == User::Nobody) return Library::notifySwitchTemplateFailed();
        Use({g_inUse.user, std::move(corpId), std::move(region), g_inUse.proxy});
    }
    Renew();
}

/// The library has switched to another region by itself. A renewal must not lead back.
void StayIn(const char* region) {
    std::lock_guard lock(g_mutex);
    if (g_inUse.user != User::Nobody) g_inUse.region = region;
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
    g_isLoggedIn = g_hasToken = false;
    Use({});
    SetAccount(std::move(account));
    Library::InitAndSetSipCallback(&OnLoginEvent);
}

ClientLogin::~ClientLogin() {
    // A login that is still running must not call the application any more.
    std::unique_lock lock(g_mutex);
    Use({});
    g_account.tell = {};
    lock.unlock();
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
        // The library shows the past conferences of the account that it was told of last.
        if (g_account.isKnownHere) {
            NameAccount(g_account);
        } else if (!g_hasToken) {
            Library::SetSelfAccountInfo({});
        }
        g_isLoggedIn = true;
        if (g_inUse.user == User::Guest || g_inUse.user == User::Nonce) return;  // until the conference ends
        Use({User::Account, g_inUse.corpId, g_inUse.region});
    }
    Renew();
}

void ClientLogin::SetAccount(Account account) {
    std::lock_guard lock(g_mutex);
    if (account.number != g_account.number) g_hasToken = false;  // that was the other account's
    static_cast<Account&>(g_account) = std::move(account);
}

void ClientLogin::LogOut() {
    EndLogin();
}

void ClientLogin::OnLoginEvent(unsigned int event, int value, int param, void* record, int) {
    switch (event) {
        case LOGIC_EVENT_ANONYMOUS_LOGOUT:
            Library::NotifyAnonymousLoginStatus(CONFLOGIC_E_ANONYCONF_LOGOUT_SUCCESS, {});
            return EndConferenceLogin();
        case LOGIC_EVENT_WEBSOCKET_FAILED:
        case LOGIC_EVENT_REFRESH_TOKEN:
        case LOGIC_EVENT_REFRESH_USER_DATA:
        case LOGIC_EVENT_TOKEN_EXPIRED:
        case LOGIC_EVENT_LOGIN_AGAIN:
            return Renew();
        case LOGIC_EVENT_PUSHED_MSG:
            return HandleMessage(param);
        case LOGIC_EVENT_REGION_SWITCHED:
            return StayIn(static_cast<const char*>(record));
        case LOGIC_EVENT_REGION_SWITCH_FAILED:
            return SwitchServers(LoginInUse().corpId, static_cast<const char*>(record));
        case LOGIC_EVENT_SWITCH_TEMPLATE: {
            const auto& servers = As<tagQvoTemplateSwitch>(record);
            return SwitchServers(servers.corpId, servers.regionName);
        }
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
        case LOGIC_EVENT_IN_CONF_OR_JOINING:
            // The user's join waits for the login, but not longer than 30 seconds.
            if (value == 1 && g_isHurryNeeded) Renew();
            break;
        case LOGIC_EVENT_CONF_LEFT:
            ++g_conferencesLeft;
            return EndConferenceLogin();
        default:  // no reaction is needed, or the event is for clients with more functions
            break;
    }
}
