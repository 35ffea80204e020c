// Joins by a conference's id.

#include "conffactory/AnonymousJoinConf.h"

#include "confctrl/IConference.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/LateAnswers.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/OfflineJoinTemplate.h"
#include "conffactory/SipRegister.h"
#include "dataconf/MediaTransMode.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_commonlib/string_helper.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/server_operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo_utils/private_manager.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"
#include "util/ResultCodes.h"

using qvoconflogic::CallbackToQvosdkHelper;

namespace {

constexpr uint32_t kHttpsPort = 443;
// Ends a chain of servers that send the join on to one another.
constexpr uint32_t kMaxRedirects = 5;
constexpr uint32_t kClientDelay = 1000;    // ms, in which the client may not know yet that a join has ended
constexpr uint32_t kLongestLogin = 60000;  // ms, in which the client may still finish a login given up

constexpr char kUuidKey[] = "anonymousConfUUID@";  ///< followed by the host

/// Whether less than `time` has passed since `start`, both in milliseconds.
bool IsWithin(uint32_t time, uint64_t start) {
    // The subtraction is unsigned, so `start` must not lie in the future. With a `time` of 1000
    // and a `start` of 5000, the moment 5999 is within and 6000 is not.
    return VESK_GetSysRunTimeEx() - start < time;
}

}  // namespace

const MsgRow<AnonymousJoinConf> AnonymousJoinConf::kRows[] = {
    {CONFCTRL_E_EVT_LINK_CONF_RANDOM_RESULT, &AnonymousJoinConf::OnGetLinkConfRandomInfoNotify},
};

// The instance is created at the first call and never deleted, so it can still be used while
// static objects are destroyed at exit.
AnonymousJoinConf& AnonymousJoinConf::GetInstance() {
    static auto& instance = *new AnonymousJoinConf;
    return instance;
}

// m_takenLogin does nothing when it runs out. MayEnter only asks whether it is still running.
AnonymousJoinConf::AnonymousJoinConf()
    : m_verificationLimit("AnonymousJoinConf::HandleNoVerification", [this] { HandleNoVerification(); }),
      m_takenLogin("AnonymousJoinConf::MayEnter", [] {}),
      m_messages(*this, kRows) {}

// ---- Starting ----

int AnonymousJoinConf::AnonymousEnterConfWithConfid(const tagQvoAnonymousConfInfo& info) {
    // These values belong to the whole join and are reset here, not in AskForAuthorisation,
    // because redirects and repeated searches pass through that one as well. Reset there,
    // m_redirects would never reach its limit.
    m_searches.BeginJoin();
    m_phoneNumber.clear();
    m_autoRegMode = 0;
    m_redirects = 0;
    return AskForAuthorisation(info);
}

// Begins a join by id, or begins it again after a redirect or for a new search. The request is
// kept, since the question for the conference, the login and a later offline join are all filled
// from it. SearchAgain passes *m_request itself, so `info` may be the very record that is assigned
// here.
int AnonymousJoinConf::AskForAuthorisation(const tagQvoAnonymousConfInfo& info) {
    m_clientType = ClientTypeText(info.clientType);
    m_request = WipedRecord(info);
    m_random = {};
    m_isVerifyCodeRoute = false;
    // Completes the kept copy, so the later steps find the host and port that are really used.
    SetServerParams(*m_request);
    // A value means that the offline join has taken the place of the question to the server, and
    // its result is that of the whole call.
    if (const std::optional<int> result = StartBesideOfflineJoin(info)) return *result;

    WipedRecord<tagQvoAnonymousAuthRequest> request;
    COPY_FIELDS(*request, info, confId, confPwd);
    Ask(Join::Wait::Authorisation, LOGIC_EVENT_ANONYMOUS_AUTH, request);
    return SDKERR_SUCCESS;
}

// Goes straight to the login, without authorisation and without asking for the conference. The
// flag is cleared first, because AwaitLogin keeps the present name as the account's own only while
// it is false.
int AnonymousJoinConf::LoginAnonymousQuickJoinConf(const tagQvoAnonymousConfInfo& info) {
    m_isAnonymousConf = false;
    m_request = WipedRecord(info);
    m_random = {};
    if (const std::optional<int> result = StartBesideOfflineJoin(info)) return *result;
    AskLogin(LOGIC_EVENT_QUICK_ANONYMOUS_LOGIN, info);
    AwaitLogin(info.confId);
    return SDKERR_SUCCESS;
}

const char* AnonymousJoinConf::ClientTypeText(uint32_t clientType) {
    return clientType == 0 ? "ZimTel_PC" : clientType == 2 || clientType == 3 ? "ZimTel_Mobile" : "";
}

/// The account's login knows it, also after a logout. Before the first login the installation does.
std::string AnonymousJoinConf::OwnServer() {
    const std::string ofLogin = SipRegister::GetInstance().GetManagementServer();
    return ofLogin.empty() ? commonutil::PublicUtil::GetUrlFromCommonConfig("qvo_domain") : ofLogin;
}

// Completes the address in `info` and gives it to the conference control and to the client.
// Without a host, both host and port come from OwnServer. A port that is still 0 becomes 443. If
// the conference control refuses the address, this is only logged and the join goes on.
void AnonymousJoinConf::SetServerParams(tagQvoAnonymousConfInfo& info) {
    if (!*info.serverUrl) {
        const auto [host, port] = StringHelper::ParseIpAndPort(OwnServer());
        CopyText(info.serverUrl, host);
        info.serverPort = port;
    }
    if (!info.serverPort) info.serverPort = kHttpsPort;
    tagCONFCTRL_S_SERVER_INFO server{};
    CopyText(server.server_addr, info.serverUrl);
    server.server_port = static_cast<uint16_t>(info.serverPort);
    if (const int result = oko_confctrl_set_anonymous_server_params(server)) {
        LOG(Error) << "oko_confctrl_set_anonymous_server_params error, result = " << result;
    }
    tagQvoAnonymousServer address{};
    COPY_FIELDS(address, info, serverUrl, serverPort);
    AskLogin(LOGIC_EVENT_ANONYMOUS_SERVER, address);
    CallOkoWrapper::SetProxy(*SipRegister::GetInstance().GetProxyParam());
}

// ---- Waiting for the login ----

template <class Record>
void AnonymousJoinConf::Ask(Join::Wait answer, uint32_t event, const WipedRecord<Record>& request) {
    // The lambda holds its own copy of the request, so it does not depend on the caller's record.
    // The question is noted inside it, right where it is sent, and the comma operator makes the
    // result 0 whatever AskLogin returns.
    LateAnswers::GetInstance().Ask(answer, [=, this] {
        m_searches.NoteQuestion();
        return AskLogin(event, *request), 0;
    });
    Await(answer);
}

// Called right after the client was asked to log the guest in. The id is kept for MayEnter, which
// tells this login from earlier ones by it. It may be empty, for a link that names no conference.
void AnonymousJoinConf::AwaitLogin(const char* confId) {
    // If the user is a guest already, the present name is the guest's, and not the account's.
    if (!m_isAnonymousConf) GetConfFactory()->KeepOwnName();
    m_loginConfId = confId;
    Await(Join::Wait::GuestLogin);
}

// Moves the awaited login to the list of those given up, with the present time, so that MayEnter
// recognises it if the client finishes it after all. Entries that are 60 seconds old or older are
// removed on this occasion. Without an awaited login nothing happens.
void AnonymousJoinConf::GiveUpLogin() {
    if (!m_loginConfId) return;
    std::erase_if(m_givenUpLogins, [](const auto& login) { return !IsWithin(kLongestLogin, login.second); });
    m_givenUpLogins[*std::exchange(m_loginConfId, std::nullopt)] = VESK_GetSysRunTimeEx();
}

// Relies on a join being there once Begin has returned. What it waits for is recorded in the join,
// and TakeAnswer compares with that.
void AnonymousJoinConf::Await(Join::Wait answer) {
    JoinOutcome::GetInstance().Begin();
    GetConfFactory()->GetJoin()->AwaitAnswer(answer);
}

/// Returns false for an answer that comes twice, or after the join was given up.
bool AnonymousJoinConf::TakeAnswer(Join::Wait answer, const std::string& confId) {
    // LateAnswers is asked first, and then the join must still be waiting for just this kind of
    // answer. Callers must stop on false, since there may be no join at all by then.
    if (!LateAnswers::GetInstance().Take(answer, confId)) return false;
    Join* join = GetConfFactory()->GetJoin();
    if (!join || !join->IsWaitingFor(answer)) {
        LOG(Warn) << "no join waits for this answer";
        return false;
    }
    join->GoOn();
    return true;
}

// ---- The conference is found ----

void AnonymousJoinConf::OnAnonymousAuthConfNotify(uint32_t result, const tagQvoAnonymousAuthResult& info) {
    // Telemetry and the count of searches come before TakeAnswer, so they also cover answers that
    // no join takes any more.
    UtEventNotify::AddUtEventAnonyAuthorizeConf(
        static_cast<int32_t>(result),
        {.confId = m_request->confId, .returnDesc = info.returnDesc, .siteUrl = info.siteUrl});
    m_searches.NoteAnswer();
    if (!TakeAnswer(Join::Wait::Authorisation)) return;
    if (result == SDKERR_SUCCESS) {
        // Needed twice: for the question about the conference, and for an offline join without a
        // password.
        m_random = SecretText(copying::TextOf(info.random));
        // Captures only `this`. If the function is kept for later, it uses the request and random
        // value held at that time.
        const auto goOn = [this] { RequestAnonymousConfInfo("", GetUuidByKey(), 0); };
        if (!YieldToOfflineJoin(OfflineJoin::PROCESS_AUTH_DONE, goOn)) goOn();
        return;
    }
    // The new address is the part of the description after ": ". If that is empty, or if five
    // redirects have been followed already, the answer is handled as an ordinary failure below.
    const std::string otherServer = result == SERVER_MOVED && m_redirects < kMaxRedirects
                                        ? PublicUtil::GetSubStringAfter(info.returnDesc, ": ")
                                        : std::string();
    if (!otherServer.empty()) {
        MsgCenter::NotifyUI<UIMSG_NOTIFY_SITE_INFO_NOTIFY>(static_cast<int>(result), 0, otherServer.c_str(),
                                                           0);
        // A copy, because AskForAuthorisation replaces m_request. Apart from the host it is
        // unchanged, so the port stays the one that SetServerParams settled before.
        WipedRecord<tagQvoAnonymousConfInfo> redirected = m_request;
        CopyText(redirected->serverUrl, otherServer);
        ++m_redirects;
        if (const int refusal = AskForAuthorisation(*redirected)) {
            JoinOutcome::GetInstance().Fail(refusal);
        }
        return;
    }
    // Three ways on: if the offline join takes over, nothing is reported yet. If nobody does, the
    // UI hears the server's code here. If the offline join was refused, the join fails as well,
    // but this message is not sent.
    const Successor successor = HandOver(result, [this] { return StartAnonymousOfflineJoin(*m_request); });
    if (successor == Successor::OfflineJoin) return;
    if (successor == Successor::Nobody) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_ANONY_ENTER_CONF_WITH_CONFID_RESULT, static_cast<int>(result));
    }
    JoinOutcome::GetInstance().Fail(static_cast<int>(result), info.returnDesc);
}

/// The key under which the user's id at this server is stored. A server knows the user by the id that it gave
/// out. So no other server may see it, and links and redirects may lead to any server.
std::string AnonymousJoinConf::UuidKey() const {
    // Host names ignore case, so "HostA" and "hosta" must give one key, "anonymousConfUUID@hosta".
    // Setting bit 0x20 turns 'A' (0x41) into 'a' (0x61). Only ASCII letters are changed, whatever
    // the locale.
    std::string key = kUuidKey;
    for (const char c : copying::TextOf(m_request->serverUrl)) key += c >= 'A' && c <= 'Z' ? c | 0x20 : c;
    return key;
}

// Returns an empty string if nothing is stored for this server, which the request then carries as
// it is. The text decides, and the result code is only logged.
std::string AnonymousJoinConf::GetUuidByKey() const {
    commonutil::QvoConfigCache entry;
    int32_t count = 1;
    const int result =
        commonutil::CommonUtilPrivateManager::getInst().QueryConfigCacheByKey(UuidKey(), &entry, &count);
    if (entry.m_strValue.empty()) LOG(Warn) << "[annomous] read uuid result:" << result;
    return entry.m_strValue;
}

// Asks the server which conference the random value leads to. m_random and the server in m_request
// must be set before. Success means only that the question was asked; the answer comes to
// OnAnonymousGetConfInfoNotify.
int AnonymousJoinConf::RequestAnonymousConfInfo(const std::string& verifyCode, const std::string& uuid,
                                                uint32_t autoRegMode) {
    WipedRecord<tagQvoAnonymousConfRequest> request;
    CopyText(request->random, m_random.view());
    CopyText(request->verifyCode, verifyCode);
    CopyText(request->uuid, uuid);
    request->autoRegMode = autoRegMode;
    request->reserved1 = 1;
    COPY_FIELDS(*request, *m_request, serverUrl, serverPort);
    Ask(Join::Wait::GuestConf, LOGIC_EVENT_GET_ANONYMOUS_CONF, request);
    return SDKERR_SUCCESS;
}

// Takes the answer in three steps: the join must still wait for it, it must belong to this search,
// and then it is handled as a failure or a success. An answer that is not this search's own leads
// to a new question.
void AnonymousJoinConf::OnAnonymousGetConfInfoNotify(uint32_t result,
                                                     const tagQvoAnonymousGetConfInfoResultFromServer& info) {
    UtEventNotify::AddUtEventAnonyGetConfInfo(static_cast<int32_t>(result),
                                              {.confId = m_request->confId,
                                               .mediaType = info.mediaType,
                                               .account = info.account,
                                               .accessUrl = info.accessUrl,
                                               .userRole = info.userRole,
                                               .accountType = static_cast<int32_t>(info.accountType)});
    m_searches.NoteAnswer();
    if (!TakeAnswer(Join::Wait::GuestConf)) return;
    // A failure has no conference to compare, so its code takes the id's place: result 404 gives
    // "404".
    const std::string answer = result ? std::to_string(result) : info.confId;
    // A verification code is valid only once, so this question cannot be repeated.
    const bool isOwnAnswer = m_isVerifyCodeRoute || (!result && answer == m_request->confId);
    // A success with the very id that was asked for needs no further check. About the others
    // m_searches decides.
    if (!isOwnAnswer && !m_searches.IsOwn(answer)) return SearchAgain();
    const uint32_t notification = m_isVerifyCodeRoute ? UIMSG_NOTIFY_JOIN_ANONYMOUS_CONF_BY_VERIFYCODE_RESULT
                                                      : UIMSG_NOTIFY_ANONY_ENTER_CONF_WITH_CONFID_RESULT;
    result ? OnAnonymousGetConfInfoNotifyFailed(notification, result)
           : OnAnonymousGetConfInfoNotifySucceed(notification, info);
}

// For a link, the question about the conference is put once more with the random value at hand.
// For an id, the search starts again at authorisation, which drops the old random value.
// m_redirects is not reset, so the limit holds across repeated searches.
void AnonymousJoinConf::SearchAgain() {
    const bool isByLink = CallbackToQvosdkHelper::GetAsked().origin == JoinOrigin::Link;
    const int refusal =
        isByLink ? RequestAnonymousConfInfo("", GetUuidByKey(), 0) : AskForAuthorisation(*m_request);
    if (refusal) JoinOutcome::GetInstance().Fail(refusal);
}

// The client is told to log the guest out after each failure but SDKERR_SERVER_GUEST_REFUSED. The
// UI hears of the result before the join is ended.
void AnonymousJoinConf::OnAnonymousGetConfInfoNotifyFailed(uint32_t notification, uint32_t result) {
    MsgCenter::NotifyUI(notification, static_cast<int>(result));
    if (result != SDKERR_SERVER_GUEST_REFUSED) LogOutAnonymously();
    JoinOutcome::GetInstance().Fail(static_cast<int>(result), "OnAnonymousGetConfInfoNotifyFailed");
}

void AnonymousJoinConf::OnAnonymousGetConfInfoNotifySucceed(
    uint32_t notification, const tagQvoAnonymousGetConfInfoResultFromServer& info) {
    // Checked before anything is stored or a login is asked for, so there is nothing to undo. The
    // UI and the outcome of the join get different codes.
    if (info.confServerType == QVOSDK::CONF_SERVER_MCU) {
        LOG(Error) << "[annomous] not support call and muc conf";
        MsgCenter::NotifyUI(notification, SDKERR_INVALID_ARGUMENT);
        JoinOutcome::GetInstance().Fail(SDKERR_CONF_KIND_UNSUPPORTED,
                                        "OnAnonymousGetConfInfoNotifySucceed not support call and muc conf");
        return;
    }
    tagQvoAnonyConfInfoResult confInfo{};
    confInfo.isVideoConf = copying::TextOf(info.mediaType).find("Video") != std::string_view::npos;
    // With a record attached, the message is a template argument and must be known at compile
    // time, so the variable is turned into one of two calls.
    notification == UIMSG_NOTIFY_JOIN_ANONYMOUS_CONF_BY_VERIFYCODE_RESULT
        ? MsgCenter::NotifyUI<UIMSG_NOTIFY_JOIN_ANONYMOUS_CONF_BY_VERIFYCODE_RESULT>(SDKERR_SUCCESS, 0,
                                                                                     &confInfo)
        : MsgCenter::NotifyUI<UIMSG_NOTIFY_ANONY_ENTER_CONF_WITH_CONFID_RESULT>(SDKERR_SUCCESS, 0, &confInfo);

    // An id is stored only if the server sent one and m_autoRegMode is 0. If storing fails, the
    // login goes on all the same.
    if (m_autoRegMode == 0 && *info.uuid) {
        const int result =
            commonutil::CommonUtilPrivateManager::getInst().SingleAddConfigCache({UuidKey(), info.uuid});
        if (result) LOG(Error) << "[annomous] save uuid failed! result:" << result;
    }
    WipedRecord<tagQvoAnonymousLogin> login;
    FillLogin(*login, info);
    AskLogin(LOGIC_EVENT_ANONYMOUS_LOGIN, *login);
    // The id comes from the server's answer, and MayEnter compares the client's login with it.
    AwaitLogin(info.confId);
}

// Merges two sources: what the server said about the conference, and what the user asked for, such
// as server, proxy, name and devices.
void AnonymousJoinConf::FillLogin(tagQvoAnonymousLogin& login,
                                  const tagQvoAnonymousGetConfInfoResultFromServer& info) const {
    COPY_FIELDS(login, info, text1, confId, confPwd, mediaType, userRole, account, text3, accessUrl, text4,
                uuid, isWebinar, role, text6, accountType, otherConfId, text5, text7, text8);
    COPY_FIELDS(login, *m_request, serverUrl, serverPort, proxyServerUrl, proxyServerPort, proxyAccount,
                proxyPassword, localIp, nickName, isOpenCam, isOpenMic, isOpenSpk, clientType, isZimtel);
    // For any other type the field of `login` is left as it was.
    const uint32_t serverType = info.confServerType;
    if (serverType == QVOSDK::CONF_SERVER_NMX || serverType == QVOSDK::CONF_SERVER_RTC) {
        login.confServerType = serverType;
    }
    // The login has these values in another order than the answer: {10, 20, 30} with a value4 of
    // 40 becomes {10, 30, 20, 40}.
    const uint32_t values[] = {info.values[0], info.values[2], info.values[1], info.value4};
    copying::Field(login.values, values);
    CopyText(login.phoneNumber, m_phoneNumber);
}

// ---- The user is logged in, or out ----

void AnonymousJoinConf::NotifyAnonymousLoginStatus(tagCONFLOGIC_E_ANONYCONF_LOGIN_STATE state,
                                                   const tagQvoAnonyLoginResult& result) {
    // Receives the client's reports about the guest's login and logout. Failures take the answer
    // here and end the join. After a success the join goes on waiting, and MayEnter releases it
    // when the client wants to enter the conference.
    LOG(Info) << "[anonymous] state: " << state << ", returnCode: " << result.returnCode;
    switch (state) {
        case ANONY_CONF_LOGIN_STATE_SUCCESS:
            m_isAnonymousConf = true;
            return OnLoggedIn(result);
        case ANONY_CONF_LOGIN_STATE_NEEDPWD:
            // Cleared even if no join waits any more, because this login has ended either way.
            m_loginConfId.reset();
            // While a faster offline join is running, the user is not asked for a password.
            // Nothing is passed to continue with, since this join cannot go on without one.
            if (!TakeAnswer(Join::Wait::GuestLogin) ||
                YieldToOfflineJoin(OfflineJoin::PROCESS_NEEDS_PASSWORD, nullptr))
                return;
            isQuickJoin = false;  // the user may join the next conference with the account
            MsgCenter::NotifyUI(UIMSG_NOTIFY_ANONY_JOINCONF_NEEDPWD);
            return JoinOutcome::GetInstance().Fail(SDKERR_SERVER_WRONG_PASSWORD);
        case ANONY_CONF_LOGIN_STATE_FAIL:
            m_loginConfId.reset();
            if (TakeAnswer(Join::Wait::GuestLogin)) OnLoginFailed(result);
            return;
        // m_isAnonymousConf stays as it is: LogOutAnonymously has cleared it, and the user may be a guest
        // again by now.
        case CONFLOGIC_E_ANONYCONF_LOGOUT_SUCCESS:
            return MsgCenter::NotifyUI(UIMSG_NOTIFY_ANONY_JOINCONF_LOGOUT_RESULT);
        case CONFLOGIC_E_ANONYCONF_LOGOUT_FAIL:
            return MsgCenter::NotifyUI(UIMSG_NOTIFY_ANONY_JOINCONF_LOGOUT_RESULT,
                                       static_cast<int>(result.returnCode));
        case CONFLOGIC_E_ANONY_CONF_UI_LOGOUT_SUCCESS:
            // The exchange lets the guest's name end once, even if the message is repeated. After
            // LogOutAnonymously the flag is false already, and that method has dealt with the
            // name.
            if (std::exchange(m_isAnonymousConf, false)) GetConfFactory()->EndGuestName();
            return;
    }
}

// Only informs the UI. If there is a conference object, the user's role in it replaces the one
// from the login.
void AnonymousJoinConf::OnLoggedIn(const tagQvoAnonyLoginResult& result) {
    tagQvoAnonyLoginInfo info{};
    CopyText(info.returnCodeText, std::to_string(result.returnCode));
    COPY_FIELDS(info, result, returnDesc, isVideoConf, reserved1, role);
    info.reserved2 = result.reserved2[0];
    info.reserved3 = result.reserved2[1];
    info.reserved4 = result.reserved2[2];
    CopyText(info.reservedText1, result.reserved3);
    if (IConference* conf = GetConfFactory()->GetConfObject()) {
        info.role = static_cast<uint32_t>(conf->GetConfDetail().m_selfInfo.role);
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_ANONY_JOINCONF_LOGINSUCCESS>(SDKERR_SUCCESS, 0, &info);
}

// Follows the same three ways as a failed authorisation, but also leaves the conference with the
// server's code. That comes last, when the outcome of the join is already recorded.
void AnonymousJoinConf::OnLoginFailed(const tagQvoAnonyLoginResult& result) {
    const auto code = static_cast<int>(result.returnCode);
    const Successor successor =
        HandOver(result.returnCode, [this] { return StartAnonymousOfflineJoin(*m_request); });
    if (successor == Successor::OfflineJoin) return;
    if (successor == Successor::Nobody) {
        MsgCenter::NotifyUI<UIMSG_NOTIFY_ANONY_JOINCONF_FAIL>(code, 0, result.returnDesc);
    }
    JoinOutcome::GetInstance().Fail(code, result.returnDesc);
    GetConfFactory()->LeaveConfEx(QVO_LEAVE_CONF_ENDED_LOCALLY, result.returnCode);
}

// ---- Into the conference ----

/// Whether the client may enter this conference, either for the join that waits for the login, or for a new
/// one that the client begins.
bool AnonymousJoinConf::MayEnter(std::string_view confId) {
    // The order of the checks matters. A join that waits for the login comes first, then a login
    // whose join the user has left, then a conference that the user is in, and then a repeated
    // login. What passes them all is a join begun by the client itself.
    ConfFactory& factory = *GetConfFactory();
    Join* join = factory.GetJoin();
    if (join && join->IsWaitingFor(Join::Wait::GuestLogin)) {
        // m_loginConfId is kept and the join goes on waiting, because its own login may still
        // come.
        if (IsOfGivenUpJoin(confId)) {
            LOG(Warn) << "[anonymous] the user has gone on to another conference";
            return false;
        }
        join->GoOn();
        m_loginConfId.reset();
        // For the next second, a call that finds no waiting join is taken for this same login once
        // more.
        m_takenLogin.Start(kClientDelay);
        return true;
    }
    // If the user is in another conference, it may need the guest's login, which must not end then.
    const bool isElsewhere = join || factory.IsConfJoined();
    const auto isRecent = [](const auto& login) { return IsWithin(kLongestLogin, login.second); };
    // The id is not compared here: without a join or a conference, one login given up in the last
    // 60 seconds is enough. The age is checked again because old entries are removed only in
    // GiveUpLogin.
    if (!isElsewhere && std::ranges::any_of(m_givenUpLogins, isRecent)) {
        LOG(Warn) << "[anonymous] the user left before the login was through";
        LogOutAnonymously();
        return false;
    }
    if (factory.Now() != ConfFactory::Where::Out) {
        LOG(Error) << "[anonymous] another conference is joined already";
        m_loginConfId.reset();
        return false;
    }
    if (m_takenLogin.IsRunning()) {
        LOG(Warn) << "[anonymous] the same login once more, whose join has failed already";
        LogOutAnonymously();
        return false;
    }
    return true;
}

/// Whether the client has logged the guest in for a join that was given up, and not for the one that waits.
bool AnonymousJoinConf::IsOfGivenUpJoin(std::string_view confId) const {
    // Without an id nothing can be compared, and the awaited id is accepted even if it was given
    // up before.
    if (confId.empty() || confId == m_loginConfId) return false;
    // Suppose the login for 111 was given up 20 seconds ago. If 222 is awaited now, a login for
    // 111 is turned away, since 20000 is below 60000. If the awaited id is empty, it is let in,
    // since 20000 is not below 1000.
    const auto wasGivenUp = [this](std::string_view id, uint32_t time) {
        const auto login = m_givenUpLogins.find(id);
        return login != m_givenUpLogins.end() && IsWithin(time, login->second);
    };
    // A link that names no conference may lead to the one that was given up before. Then only a login that
    // comes at once counts as that of the earlier join.
    if (m_loginConfId.value_or("").empty()) return wasGivenUp(confId, kClientDelay);
    // If the link that was given up names none, its conference may be any other one.
    return wasGivenUp(confId, kLongestLogin) || wasGivenUp("", kLongestLogin);
}

// MayEnter has ended the waiting by then, so no further answer would end the join. A refused start
// must therefore be reported here.
void AnonymousJoinConf::JoinOfflineLinkConf(const tagQvoLinkJoinConfInfo& link) {
    if (!MayEnter(link.confId)) return;
    if (const tagSDKERR result = OfflineJoin::GetInstance().StartLinkOfflineJoin(link)) {
        JoinOutcome::GetInstance().Fail(static_cast<int>(result));
    }
}

// The function may run long after this call, if the offline join is ahead and fails later. So it
// holds its own copy of `param`.
void AnonymousJoinConf::EnterAnonymouseConf(const tagQvoOneKeyEnterConfParam& param) {
    if (!MayEnter(param.confId)) return;
    const auto goOn = [kept = WipedRecord(param)] { EnterAsGuest(*kept); };
    if (!YieldToOfflineJoin(OfflineJoin::PROCESS_AUTH_DONE, goOn)) goOn();
}

void AnonymousJoinConf::EnterAsGuest(const tagQvoOneKeyEnterConfParam& param) {
    MsgCenter::NotifyUI<UIMSG_NOTIFY_CREATE_VIDEO_PREVIEW_WND>(1, 0, &param);
    // Without a mode in the parameter, the media settings stay as an earlier conference left them.
    if (*param.mediaTransMode) {
        MediaTransMode::Set(param.mediaTransMode, MediaTransMode::kEnterprise);
        MediaTransMode::Set(std::to_string(param.tcp2UdpVersionCfg), MediaTransMode::kVersion);
        GetConfFactory()->SetMediaAvailabilityDetectInterval(param.mediaDetectInterval);
        MediaTransMode::Set("", MediaTransMode::kDetectSetting);
    }
    WipedRecord<tagQvoOneKeyEnterConfParamEx> joinParam;
    COPY_FIELDS(*joinParam, param, confId, confPwd, accessNum, isVideoConf, confServerType);
    COPY_FIELDS(joinParam->advanceSet, param.advanceSet, isOpenCam, isOpenMic, isOpenSpk);
    if (Cfg(CFG_NO_LIVE_WEBINAR_AUDIENCE) == 0)
        joinParam->isLiveWebinarAudience = param.isLiveWebinarAudience;
    JoinOutcome::GetInstance().EndIfRefused(GetConfFactory()->EnterConfOneKeyEx(&*joinParam), true);
}

// ---- Logging the guest out ----

void AnonymousJoinConf::LogOutAnonymously() {
    // Whatever the client answers, the next conference is joined with the account.
    if (std::exchange(m_isAnonymousConf, false)) GetConfFactory()->ForgetOwnName();
    // Sent even if m_isAnonymousConf was false, because a join may fail before the client has
    // reported its login as done.
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_ANONYMOUS_LOGOUT);
}

// Uploads the telemetry in each case, but logs out only a guest, and not while a reconnection is
// under way.
void AnonymousJoinConf::LogoutAnonymousConf() {
    UtEventNotify::UploadUtData();
    if (ConfReconnector::GetInst().GetReconnectInfo().reconnectedStatus != QVO_RECONNECT_STATUS_INIT) {
        LOG(Info) << "[anonymous] In conf and Resuming, can not logout";
    } else if (m_isAnonymousConf) {
        LogOutAnonymously();
    }
}

// Decides by the way the conference was left and, unlike LogoutAnonymousConf, does not look at a
// reconnection. It also covers a quick join on the listed platforms, because its login may not
// have set m_isAnonymousConf yet.
void AnonymousJoinConf::ForceLogoutAnonymousConf(tagQvoLeaveConfMode leaveMode) {
    constexpr int32_t kPlatformsWithQuickJoin[] = {10, 11, 12};
    constexpr uint32_t kModesWithoutLogout[] = {8, 9, 12, QVO_LEAVE_CONF_TO_REJOIN};
    const bool isLoggedInByJoin =
        isQuickJoin && std::ranges::count(kPlatformsWithQuickJoin, PublicUtil::GetPlatformType());
    if (!m_isAnonymousConf && !isLoggedInByJoin) return;
    if (std::ranges::count(kModesWithoutLogout, leaveMode)) {
        LOG(Info) << "not need LogoutAnonymousConf";
        return;
    }
    LOG(Info) << "[anonymous] force LogoutAnonymousConf";
    LogOutAnonymously();
}

/// Keeps the rest of the request, because a verification code may continue the join, through the same proxy.
void AnonymousJoinConf::ClearAnonymousRequestInfoConfPwd() {
    // explicit_bzero is not optimised away, as a memset might be if nothing reads the memory
    // afterwards.
    explicit_bzero(m_request->confPwd, sizeof m_request->confPwd);
    m_randomLinkRequest = {};
}

// ---- The offline join to the same conference ----

bool AnonymousJoinConf::HasGuaranteedAddresses() {
    return OfflineJoinTemplate::GetInstance().CheckGuaranteedIpAddresses();
}

// Returns 0 if the offline join has started. The guest's name is handed over before the start.
int AnonymousJoinConf::StartAnonymousOfflineJoin(const tagQvoAnonymousConfInfo& info) const {
    JoinConfParam param;
    param.confId = info.confId;
    param.confPassword = SecretText(copying::TextOf(info.confPwd));
    // A password is preferred. The random value takes its place, and is itself empty until
    // authorisation has succeeded.
    if (param.confPassword.empty()) param.random = m_random.view();
    tagQvoConfAdvanceSet advanceSet{};
    COPY_FIELDS(advanceSet, info, isOpenCam, isOpenMic, isOpenSpk);
    GetConfFactory()->TakeGuestName(info.nickName);
    return static_cast<int>(OfflineJoin::GetInstance().StartAnnoymousOfflineJoin(param, advanceSet));
}

/// Starts the offline join where that may help. Returns its result if the management server is not asked.
std::optional<int> AnonymousJoinConf::StartBesideOfflineJoin(const tagQvoAnonymousConfInfo& info) const {
    // There are three cases. If the offline process can be used for this join, it alone runs and
    // its result is returned. If there are guaranteed addresses and the management server was not
    // found reachable, both run side by side, and the offline join's result is dropped because the
    // server may still answer. Otherwise only the server is asked.
    const OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    if (offlineJoin.GetCouldJoinUseOfflineJoinProcess()) return StartAnonymousOfflineJoin(info);
    if (HasGuaranteedAddresses() && !offlineJoin.GetConfMngDetectOk()) StartAnonymousOfflineJoin(info);
    return {};
}

/// After a failure: lets the offline join go on, or starts it.
AnonymousJoinConf::Successor AnonymousJoinConf::HandOver(uint32_t result,
                                                         const std::function<int()>& startOfflineJoin) {
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    JoinOutcome::GetInstance().AnswerCame();
    if (!offlineJoin.CheckNeedOfflineJoin(result)) return Successor::Nobody;
    // Without guaranteed addresses, no offline join was started beside the question, so it starts
    // now. A result other than 0 means that it was refused.
    if (!HasGuaranteedAddresses()) {
        offlineJoin.SetLastErrorCode(result);
        return startOfflineJoin() ? Successor::RefusedOfflineJoin : Successor::OfflineJoin;
    }
    if (!offlineJoin.IsUnderWay()) {  // a join through a link starts none
        // Read before the reset below. A status other than idle, with no offline join under way,
        // means that one has been tried already. It is then not started a second time, and the
        // server's failure stands.
        const bool hasFailed = offlineJoin.GetConfMngProcessStatus() != OfflineJoin::PROCESS_IDLE;
        offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_IDLE);
        if (hasFailed || startOfflineJoin()) return Successor::Nobody;
    }
    offlineJoin.SetLastErrorCode(result);
    // Reached both by an offline join that was running and by one just started. From here on, the
    // outcome depends on it alone.
    offlineJoin.SetConfMngProcessStatus(OfflineJoin::PROCESS_AUTH_YIELDS);
    JoinOutcome::GetInstance().AwaitAnswer();
    return Successor::OfflineJoin;
}

/// After a success: returns true if the offline join was faster. If that one fails after all, `goOn`
/// continues this join. If `goOn` is empty, the join then fails.
bool AnonymousJoinConf::YieldToOfflineJoin(int32_t statusOtherwise, std::function<void()> goOn) {
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    JoinOutcome::GetInstance().AnswerCame();
    const int32_t status = offlineJoin.GetConfMngProcessStatus();
    // Just these two statuses count as being ahead, and only with guaranteed addresses. In any
    // other case the caller continues at once, and the status becomes `statusOtherwise`.
    const bool isFaster = HasGuaranteedAddresses() && (status == OfflineJoin::PROCESS_OFFLINE_AFTER_AUTH ||
                                                       status == OfflineJoin::PROCESS_OFFLINE_BESIDE_AUTH);
    if (isFaster) {
        LOG(Info) << " mngProcessStatus: " << status;
        JoinOutcome::GetInstance().AwaitAnswer();
        // Kept in the join object, so it belongs to this join and not to a later one.
        GetConfFactory()->GetJoin()->continueNormalJoin = std::move(goOn);
    }
    offlineJoin.SetConfMngProcessStatus(isFaster ? OfflineJoin::PROCESS_AUTH_YIELDS : statusOtherwise);
    return isFaster;
}
