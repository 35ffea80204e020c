// The links to the conference servers, and the services that have links of their own.

#include "confctrl/links.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <mutex>

#include "confctrl/conferences.h"
#include "confctrl/events.h"
#include "confctrl/people.h"
#include "confctrl/request.h"
#include "oko_commonlib/base64.h"
#include "oko_confctrl/server_operations.h"

namespace confctrl {

namespace {

// Keeps the state of the links to the conference servers and answers requests for detection,
// joining by a link, projection and speech. One Links object holds status, region and servers:
// starting stores the servers and marks the link as connecting, and the outcome then establishes
// or closes it. Later connects reuse the stored servers. Once ConnectLinks has registered the
// object, network changes move the link between connected and reconnecting. Requests for joining
// share one check of conference and password, and detection derives its numbers from the state of
// the simulated network.
constexpr uint32_t kNoLink = 0;
constexpr uint32_t kControlServer = 1;
constexpr uint32_t kManagementServer = 2;
// Stands in for a port of 0 when the servers are announced.
constexpr uint32_t kDefaultPort = 443;
constexpr uint32_t kMediaDetectInterval = 60;  // seconds

/// The links to the control server and to the management server. Both have the same state while the servers
/// can be reached. Any thread.
class Links : public sim::View {
public:
    static Links& Get() {
        // The object is never destroyed, so threads and answers that still run at exit can use it.
        // The lambdas below rely on this when they keep a reference to it.
        static auto* links = new Links;
        return *links;
    }

    // Reads an atomic and takes no lock, so it can be called while another thread changes the
    // region or the servers.
    uint32_t Status() const { return m_status; }

    std::string Region() {
        std::lock_guard lock(m_mutex);
        return m_region;
    }
    // Accepts the names that SetServers has stored and keeps the present region for any other.
    // Before the first SetServers the list is empty and every name is refused.
    bool SwitchRegion(const std::string& name) {
        std::lock_guard lock(m_mutex);
        const bool isKnown = std::find(m_regions.begin(), m_regions.end(), name) != m_regions.end();
        if (isKnown) m_region = name;
        return isKnown;
    }

    void SetServers(const tagCONFCTRL_S_SERVER_PARAM& param) {
        std::lock_guard lock(m_mutex);
        m_region = param.regionName;
        // The list starts anew with the main region, so regions of an earlier start are forgotten.
        m_regions = {m_region};
        // The second limit keeps the loop inside the array if the count is larger than the record
        // can hold.
        for (uint32_t i = 0; i < param.relationCount && i < kMaxRelationServers; ++i) {
            m_regions.emplace_back(param.relations[i].regionName);
        }
        m_control = param.confCtrlServer;
        m_management = param.confMngServer;
    }

    // Sets the status without an event. While connecting, changes of the network are ignored by
    // OnNetwork, so the outcome of the request decides what comes next.
    void Connect() { m_status = kLinkConnecting; }
    // A closed link stays closed when the network returns, because OnNetwork acts on connected and
    // reconnecting links alone.
    void Close() { m_status = kNoLink; }
    // Reconnecting is the one state from which OnNetwork can bring the link back without a new
    // request.
    void WaitForNetwork() { m_status = kLinkReconnecting; }

    /// The servers have answered.
    void Establish() {
        // The status is stored before the events, since TellStatus reads it from the member.
        m_status = kLinkConnected;
        std::unique_lock lock(m_mutex);
        // The servers are copied under the lock and announced after it is released. That way a
        // receiver that asks for the region while handling the event does not wait for a lock held
        // by its own thread.
        const auto control = m_control;
        const auto management = m_management;
        lock.unlock();
        TellServer(kControlServer, control);
        TellServer(kManagementServer, management);
        TellStatus();
        // The heartbeat's return is reported only if its loss was. The exchange clears the flag in
        // the same step, so one loss is answered by one return.
        if (m_isLost.exchange(false)) sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_HEARTBEAT_NOTIFY, 0);
    }

    void OnChange(const sim::Change&) override {}
    void OnNetwork(const sim::Network& network) override {
        const bool isUp = network.isSignallingUp;
        uint32_t expected = isUp ? kLinkReconnecting : kLinkConnected;
        // Does nothing unless the link is in the state that this change can leave. If the network
        // fails while connected, the status becomes reconnecting; a second report of the failure
        // finds no connected link and raises no event. Links that are closed or still connecting
        // are left alone.
        if (!m_status.compare_exchange_strong(expected, isUp ? kLinkConnected : kLinkReconnecting)) return;
        TellStatus();
        // Remembered for Establish, which has to report the heartbeat's return if a request
        // restores the link before the network does.
        m_isLost = !isUp;
        // Only a loss raises the break. The heartbeat that follows is sent both ways, with 1 for
        // lost and 0 for back.
        if (!isUp) sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_CTRL_BREAK_RESULT, sim::kLinkBroken, 1);
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_HEARTBEAT_NOTIFY, !isUp);
    }

private:
    // Both links share one status, so the two events carry the same number.
    void TellStatus() {
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONFCTRL_STATUS_CHANGE, m_status);
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_YEL_MNG_LINK_STATUS_CHANGE, m_status);
    }

    void TellServer(uint32_t kind, const tagCONFCTRL_S_SERVER_INFO& server) {
        // A server given without a port is announced with 443.
        const uint32_t port = server.server_port ? server.server_port : kDefaultPort;
        Raise(
            MakeEvent<CONFCTRL_E_EVT_CONFCTRL_WEBSOCKT_CREATE_INFO_NOTIFY>({kind, port}, server.server_addr));
    }

    // Atomic because OnNetwork and the requests change it without taking the mutex.
    std::atomic<uint32_t> m_status = kNoLink;
    std::atomic<bool> m_isLost = false;  ///< as last reported
    // Guards the region, the list of regions and both servers. The two atomics above do not need
    // it.
    std::mutex m_mutex;
    std::string m_region;
    std::vector<std::string> m_regions;
    tagCONFCTRL_S_SERVER_INFO m_control{};
    tagCONFCTRL_S_SERVER_INFO m_management{};
};

/// Records a call for tests. For settings that these servers do not need.
template <class... Args>
int RecordCall(std::string_view operation, const Args&... args) {
    // Returns the refusal of the call, or 0 if it was accepted. Callers that store something check
    // this first.
    return sim::NoteCall(operation, args...).refusal;
}

bool IsReachable(Access& world, const char* address) {
    // Both are needed: media must get through at all, and this address must answer. Detection of
    // the management server asks the world directly and does not depend on media.
    return world.GetNetwork().isMediaUp && world.IsReachable(address);
}

tagCONFCTRL_S_DETECT_RESULT Measure(Access& world, uint32_t sn, const char* address) {
    const sim::Network& network = world.GetNetwork();
    const bool isReachable = IsReachable(world, address);
    tagCONFCTRL_S_DETECT_RESULT result{};
    result.sn = sn;
    // Here 1 means reachable, unlike the codes in other results, where 0 is success.
    result.result = isReachable;
    result.average_delay = isReachable ? static_cast<uint32_t>(network.delay.count()) : 0;
    // An unreachable server has lost everything: 100 percent loss and a delay of 0. With a
    // reachable one, a network with a delay of 40 and 2 percent loss gives 40 and 2.
    result.discard = isReachable ? network.lossPercent : 100;
    return result;
}

constexpr char kAlwaysSupported[] = "12,24,37,42";  // no client tells these

/// What a client supports, as the numbers that lists of participants have for it.
std::string ListOf(const tagCONFCTRL_S_CLIENT_CAPABILITY& told) {
    // Pairs each flag of this client with its number, so the table has to be built anew for every
    // call.
    const std::pair<uint32_t, const char*> kNumbers[] = {
        {told.isSupportCohosts, "1"},
        {told.isSupportInviteSharing, "2"},
        {told.isSupportWaitingRoom, "4"},
        {told.isSupportPrivateChat, "7"},
        {told.isSupportClientLocalRecording, "8"},
        {told.isSupportInviteTurnOnMicrophone, "10"},
        {told.isSupportInviteOpenCamera, "11"},
        {told.isSupportRequestAnnotation, "14"},
        {told.isSupportWaitingRoomChat, "17"},
        {told.isSupportConfIM, "23"},
        {told.isSupportModifyCustomInfoInConf, "40"},
    };
    // The fixed numbers come first and the others follow in the order of the table, so the list is
    // not sorted. A client with cohosts and private chat gets "12,24,37,42,1,7".
    std::string list = kAlwaysSupported;
    for (const auto& [isSupported, number] : kNumbers) {
        if (isSupported) list += "," + std::string(number);
    }
    return list;
}

}  // namespace

// One string for the user of this process, holding the fixed numbers until a client tells more. It
// has no lock of its own; oko_confctrl_set_client_capability holds an Access while writing, and
// other users of the reference should do the same.
std::string& UserCapabilities() {
    static auto& capabilities = *new std::string(kAlwaysSupported);
    return capabilities;
}

void ConnectLinks() {
    // From here on the world tells the links about the network. Without it, a lost network would
    // leave the status at connected.
    sim::AddView(Links::Get());
}

bool IsMembersPassword(const Meeting& conf, std::string_view password) {
    // The password for members counts in webinars alone, that of the host in every conference.
    return (conf.info.isWebinar && password == conf.status.generalPwd) ||
           (!password.empty() && password == conf.info.hostPassword);
}
uint32_t FindToJoin(Access& world, const char* confId, const char* password, const Meeting*& conf,
                    std::string_view random) {
    // The conference is handed back through the reference even if the password turns out wrong,
    // and is null if there is none. Callers have to check the code before they use it.
    conf = world.FindMeeting(confId);
    if (!conf) return sim::kNoSuchConference;
    // One match is enough: no password set, the conference's own, one for members, or the random
    // part of the guest link. The password must not be null, because it is compared as a string.
    const bool isOpen = conf->info.password.empty() || conf->info.password == password ||
                        IsMembersPassword(*conf, password) || random == RandomOf(*conf);
    return isOpen ? 0 : sim::kWrongPassword;
}
std::string RandomOf(const Meeting& conf) {
    const std::string_view link = conf.status.guestJoinUri;
    // Takes what follows the last slash, so a link ending in "/join/abc" gives "abc". Without a
    // slash, rfind returns npos, adding 1 wraps to 0, and the whole text is returned.
    return std::string(link.substr(link.rfind('/') + 1));
}

}  // namespace confctrl

using namespace confctrl;

/// A secret that a request's record points to. The library has to free it.
using OwnedSecret = std::unique_ptr<char, decltype([](char* secret) { std::free(secret); })>;

// ---- The conference servers ----

int oko_confctrl_start_wss(const tagCONFCTRL_S_START_WSS_PARAM& param) {
    // Takes the token over at once, so it is freed on every way out of the function. It lives
    // until after the request has been made with param.
    const OwnedSecret jwtToken(param.jwtToken);
    Links& links = Links::Get();
    // The servers have to be stored before the link is established, because Establish announces
    // the stored ones.
    links.SetServers(param.serverParam);
    links.Connect();
    const auto connect = [&links](Access& world, const auto& outcome) {
        if (outcome.result) {
            // A failed start closes the link instead of waiting for the network, so a new start is
            // needed. The only event is the failed authentication.
            links.Close();
            return outcome.template Give<CONFCTRL_E_EVT_WEBSOCKET_AUTH_FAIL>();
        }
        // Servers and status are announced before the success event. The settings and the list of
        // conferences follow after it.
        links.Establish();
        outcome.template Give<CONFCTRL_E_EVT_CONFCTRL_ESTABLISH_SUCCESS>();
        tagCONFCTRL_S_APP_CONF_CTRL_PARA para{};
        para.enableRequestAnnotation = 1;
        para.enableAnnotatorDynamicBackground = 1;
        para.mediaAvailabilityDetectInterval = kMediaDetectInterval;
        Raise(MakeEvent<CONFCTRL_E_EVT_APP_CONF_CTRL_PARA>({0, 0}, para));
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_REPORT_SITE_DETECT_RESULT);
        TellConferenceList(world);
    };
    const int refusal = Request::OfUser("start_wss", param).SendOutside(connect);
    // A refused request must not leave the status at connecting.
    if (refusal) links.Close();
    return refusal;
}

/// Connects to known servers again. If that fails, the link waits until the network works again.
static int Connect(const Request& request) {
    Links& links = Links::Get();
    links.Connect();
    return request.SendOutside([&links](Access&, const auto& outcome) {
        // After a failure the status is reconnecting, so the next report of a working network
        // connects the link without another call.
        outcome.result ? links.WaitForNetwork() : links.Establish();
    });
}

int oko_confctrl_create_wss_link() {
    // Uses the servers and the region of the last start, as the call brings none of its own.
    return Connect(Request::OfUser("create_wss_link"));
}
int oko_confctrl_switch_region_name(const char* regionName) {
    const Request request = Request::OfUser("switch_region_name", regionName);
    // A null name is looked up as an empty one. An unknown name is refused by the return value
    // itself, and the region and the link stay as they were.
    if (!Links::Get().SwitchRegion(regionName ? regionName : "")) return static_cast<int>(sim::kNoSuchEntry);
    return Connect(request);
}
int oko_confctrl_ip_changed(uint32_t confHandle) {
    // The handle is merely passed on with the request. The link is connected again as a whole,
    // with the same servers.
    return Connect(Request::OfUser("ip_changed", confHandle));
}

int oko_confctrl_destory_wss_and_set_status() {
    // The status is cleared before the call is recorded, so the link is closed even if the call is
    // refused. No event tells of it.
    Links::Get().Close();
    return RecordCall("destory_wss_and_set_status");
}
uint32_t oko_confctrl_get_confctrl_status() {
    return Links::Get().Status();
}
uint32_t oko_confctrl_get_link_status(uint32_t link) {
    // Numbers of links in this call differ from those in the server event, where the management
    // server is 2.
    constexpr uint32_t kToManagementServer = 1;
    // The world is asked only for the management link. The temporary Access is gone at the end of
    // this statement, before the status is read.
    const bool isMissing = link == kToManagementServer && !sim::Access().IsReachable(sim::kManagementServer);
    return isMissing ? kNoLink : Links::Get().Status();
}
int oko_confctrl_get_region_name(char* name, uint32_t size) {
    // The size includes the terminating zero, so a region of 5 letters needs 6. If it does not
    // fit, strcpy_s returns an error that becomes the return value.
    return strcpy_s(name, size, Links::Get().Region().c_str());
}

int oko_confctrl_clean_token() {
    return RecordCall("clean_token");
}
int oko_confctrl_set_yel_server(const char* address, uint32_t) {
    return RecordCall("set_yel_server", address);
}
int oko_confctrl_set_anonymous_server_params(const tagCONFCTRL_S_SERVER_INFO& server) {
    if (!*server.server_addr || !server.server_port) {
        // The misuse is reported for tests, but the call is still recorded and its usual result
        // returned.
        sim::ReportMisuse("oko_confctrl_set_anonymous_server_params without a server");
    }
    return RecordCall("set_anonymous_server_params", server);
}
int oko_confctrl_http_set_proxy(const tagCONFCTRL_S_HTTP_PROXY_PARAM& proxy) {
    return RecordCall("http_set_proxy", proxy);
}
int oko_confctrl_enable_chip_encrypt(uint32_t enable) {
    return RecordCall("enable_chip_encrypt", enable);
}
int oko_confctrl_set_client_capability(const tagCONFCTRL_S_CLIENT_CAPABILITY& capability) {
    // A refused call leaves the earlier list in force.
    if (const int refusal = RecordCall("set_client_capability", capability)) return refusal;
    sim::Access world;
    // The list is replaced, not extended: a capability that the client no longer tells disappears.
    // The Access above is held meanwhile.
    UserCapabilities() = ListOf(capability);
    return 0;
}
/// The controller sends every message back.
int oko_confctrl_send_msg_to_controller(const char* message) {
    return Request::OfUser("send_msg_to_controller", message)
        .AnswerUser<CONFCTRL_E_EVT_RECV_MSG_FROM_CONTROLLER_NOTIFY>(
            [text = std::string(message ? message : "")](Access&, std::string& answer) {
                answer = text;
                return 0u;
            });
}

/// When no media arrive, the servers ask the client to examine the network.
int oko_confctrl_nostream_notify(uint32_t isNoStream) {
    return Request::OfUser("nostream_notify", isNoStream).AcceptUser([=](Access&) {
        // The report that media arrive again is accepted too, but asks for nothing.
        if (isNoStream) Raise({CONFCTRL_E_EVT_DETECT_NETWORK, {0, 0}, {}});
    });
}

/// This answer comes at once, even while the network is broken.
int oko_confctrl_conf_operate_timeout() {
    const sim::Fate fate = sim::NoteCall("conf_operate_timeout");
    // The event is raised here directly instead of through a Request, and a refused call raises
    // none.
    if (!fate.refusal) Raise(fate, {CONFCTRL_E_EVT_CONF_OPERATE_TIMEOUT, {0, 0}, {}});
    return fate.refusal;
}

// ---- Detection ----

/// The servers that oko_confctrl_detect_net examines. Guarded by the world's lock.
static DetectSrvsParam& DetectServers(Access&) {
    static auto* servers = new DetectSrvsParam{};
    return *servers;
}

int oko_confctrl_detect_any_port(uint32_t sn, const AnyPortDetectParam& param) {
    return Request::OfUser("detect_any_port", sn, param)
        .AnswerUser<CONFCTRL_E_EVT_DETECT_ANY_PORT_RESULT>([=](Access& world, auto& result) {
            result.sn = sn;
            // Counts beyond the size of the arrays are cut, and the result names the number
            // actually examined. The result's arrays must have room for as many entries and items
            // as the request's.
            result.num = std::min<uint32_t>(param.entryCount, std::size(param.entries));
            for (uint32_t i = 0; i < result.num; ++i) {
                const AnyPortDetectEntry& entry = param.entries[i];
                const uint32_t items = std::min<uint32_t>(entry.itemCount, std::size(entry.items));
                result.entries[i].itemCount = items;
                for (uint32_t item = 0; item < items; ++item) {
                    // Holds 1 or 0 for each address, at the same position as in the request.
                    result.entries[i].itemStatus[item] = IsReachable(world, entry.items[item].addr);
                }
            }
            return 0u;
        });
}

int oko_confctrl_detect_single_port(uint32_t sn, const SinglePortDetectParam& param) {
    return Request::OfUser("detect_single_port", sn, param)
        .AnswerUser<CONFCTRL_E_EVT_DETECT_SINGLE_PORT_RESULT>([=](Access& world, auto& result) {
            // Replaces the whole record, so any field set before this line would be lost.
            result = Measure(world, sn, param.addr);
            return 0u;
        });
}

int oko_confctrl_set_detect_srvs(const DetectSrvsParam& param) {
    const int refusal = RecordCall("set_detect_srvs", param);
    Access world;
    // The servers replace the earlier ones as a whole. After a refusal the old ones remain.
    if (!refusal) DetectServers(world) = param;
    return refusal;
}

int oko_confctrl_detect_net(uint32_t sn) {
    constexpr uint32_t kStates[] = {0, 0, 1, 2, 0, 3};  // by slot; only three slots have a state
    return Request::OfUser("detect_net", sn).SendOutside([=](Access& world, const Request::Outcome& outcome) {
        // The servers are read when the request is carried out, so a later
        // oko_confctrl_set_detect_srvs can still affect it.
        const DetectSrvsParam& param = DetectServers(world);
        for (uint32_t slot = 0; slot < std::size(param.servers); ++slot) {
            // Slots without an address get no event. With addresses in slots 0 and 3 there are two
            // events with the same sn, with states 0 and 2; without any address there is none.
            if (!*param.servers[slot].addr) continue;
            tagCONFCTRL_S_DETECT_RESULT result = Measure(world, sn, param.servers[slot].addr);
            // The table is indexed by slot, so it needs an entry for every slot of the record.
            result.current_state = kStates[slot];
            outcome.Give<CONFCTRL_E_EVT_DETECT_NET_RESULT>(result, 0);
        }
    });
}

int oko_confctrl_conf_mng_detect(const tagCONFCTRL_S_CONF_MNG_DETECT_PARAM& param) {
    return Request::OfUser("conf_mng_detect", param)
        .AnswerUser<CONFCTRL_E_EVT_CONF_MNG_DETECT_RESULT>([=](Access& world, auto& result) {
            const bool isReachable = world.IsReachable(param.serverParam.server_addr);
            // The management server counts as reachable only if the given server is. So if the
            // given one fails, both results are kNoAnswer; if only management fails, the first is
            // 0.
            const bool isManagementUp = isReachable && world.IsReachable(sim::kManagementServer);
            result.serverResult = isReachable ? 0 : sim::kNoAnswer;
            result.confMngResult = isManagementUp ? 0 : sim::kNoAnswer;
            Put(result.requestId, param.requestId);
            return 0u;
        });
}

// ---- Joining by a link, or without the management server ----

static uint32_t PutRandom(tagCONFCTRL_S_LINK_CONF_RANDOM_RESULT& result, const Meeting& conf) {
    Put(result.siteUrl, "https://meeting.qvo.example");
    Put(result.random, RandomOf(conf));
    Put(result.confId, conf.info.id);
    result.isLiveWebinarAudience = conf.info.isLiveForAudience;
    // The 0 is the code for success, which lets callers return this call directly as their answer.
    return 0;
}

int oko_confctrl_get_link_conf_random(const tagCONFCTRL_S_LINK_CONF_RANDOM_PARAM& param) {
    return Request::OfUser("get_link_conf_random", param)
        .AnswerUser<CONFCTRL_E_EVT_LINK_CONF_RANDOM_RESULT>([=](Access& world, auto& result) {
            const Meeting* conf = nullptr;
            const uint32_t code = FindToJoin(world, param.confId, param.passwordValue, conf);
            // The conference may be dereferenced in the second case only, since a code other than
            // 0 can mean that none was found.
            return code ? code : PutRandom(result, *conf);
        });
}

int oko_confctrl_link_join_auth_conf(const tagCONFCTRL_S_LINK_JOIN_AUTH_PARAM& param) {
    return Request::OfUser("link_join_auth_conf", param)
        .AnswerUser<CONFCTRL_E_EVT_LINK_JOIN_AUTH_CONF_RESULT>([=](Access& world, auto& result) {
            const Meeting* conf = nullptr;
            const uint32_t code = FindToJoin(world, param.confId, param.passwordValue, conf);
            // Filled exactly like the answer of oko_confctrl_get_link_conf_random, from the same
            // check.
            return code ? code : PutRandom(result, *conf);
        });
}

int oko_confctrl_query_conf_info_for_join(uint32_t reserved,
                                          const tagCONFCTRL_S_QUERY_CONF_FOR_JOIN_PARAM& param) {
    return Request::OfUser("query_conf_info_for_join", reserved, param)
        .AnswerUser<CONFCTRL_E_EVT_QUERY_CONF_INFO_FOR_JOIN_RESULT>([=](Access& world, auto& result) {
            const Meeting* conf = nullptr;
            // The random part of the link is passed on as well, so someone who came by the link
            // needs no password.
            const uint32_t code = FindToJoin(world, param.confId, param.confPassword, conf, param.random);
            if (code) return code;
            result.isAllowed = 1;
            // Someone admitted by the random part may not know the password, so the answer carries
            // the conference's own and not the one that was typed.
            Put(result.confPassword, conf->info.password);
            // Written as unsigned because all returns of the lambda must have the same type as the
            // code above.
            return 0u;
        });
}

int oko_confctrl_query_user_token(const tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM& param) {
    return Request::OfUser("query_user_token", param)
        .AnswerUser<CONFCTRL_E_EVT_QUERY_USER_TOKEN_RESULT>([=](Access& world, auto& result) {
            const Meeting* conf = nullptr;
            const uint32_t code = FindToJoin(world, param.confId, param.confPassword, conf, param.random);
            if (code) return code;
            result.isAllowed = 1;
            // Derived from the conference alone, so all users who ask for the same conference get
            // the same token.
            Put(result.jwtToken, "token-" + conf->uuid);
            Put(result.tmpUserInfo, param.selfConfName);
            Put(result.confPassword, conf->info.password);
            return 0u;
        });
}

int oko_confctrl_start_confctrl_wss(const tagCONFCTRL_S_START_CONFCTRL_WSS_PARAM& param) {
    // The token is freed when this function returns. The lambda below has its own copy of param,
    // but the pointer in it must not be read there.
    const OwnedSecret jwtToken(param.jwtToken);
    Links& links = Links::Get();
    links.Connect();
    return Request::OfUser("start_confctrl_wss", param)
        .SendOutside([=, &links](Access& world, Request::Outcome outcome) {
            // The request names its own server, and if that one cannot be reached the request
            // fails whatever the outcome was so far.
            if (!world.IsReachable(param.conf_control_server.server_addr)) outcome.result = sim::kNoAnswer;
            if (!outcome.result) links.Establish();
            outcome.Give<CONFCTRL_E_EVT_CONFCTRL_WEBSOCKT_LINK_STATUS_NOTIFY>(param.requestId, 0);
        });
}

// ---- Projection to a room device ----

int oko_confctrl_start_projection(const tagCONFCTRL_S_START_PROJECTION_PARAM& param) {
    return Request::OfUser("start_projection", param)
        .AnswerUser<CONFCTRL_E_EVT_START_PROJECTION_RESULT>([=](Access&, auto& result) {
            // An empty code matches no device. Any other code is accepted.
            if (!*param.projectionCode) return sim::kNoSuchEntry;
            // Number and token are built from the code, so the same code always leads to the same
            // device: 123456 gives "+99200123456" and "token-123456".
            Put(result.deviceNumber, "+99200" + std::string(param.projectionCode));
            Put(result.deviceToken, "token-" + std::string(param.projectionCode));
            Put(result.deviceAddress, "192.0.2.51");
            return uint32_t{0};
        });
}

/// The device waits for the user in a separate conference.
int oko_confctrl_loacl_projection(const tagCONFCTRL_S_LOCAL_PROJECTION_PARAM& param) {
    return Request::OfUser("loacl_projection", param)
        .AnswerUser<CONFCTRL_E_EVT_LOCAL_PROJECTION_RESULT>([=](Access& world, auto& result) {
            Meeting& conf = world.Create({.subject = "Projection", .engine = world.EngineOfNewMeetings()});
            Member& device = world.Arrive(conf, {.name = "Room device", .number = param.deviceNumber});
            // The role is set after the device has arrived but before it enters, so it is already
            // in the record at that moment.
            device.record.projectionRole = 2;  // receives what is cast
            world.Enter(device);
            Put(result.confId, conf.info.id);
            // Uses at most 40 characters of the uuid; a shorter one is taken whole.
            Put(result.random, "random-" + conf.uuid.substr(0, 40));
            return 0u;
        });
}

int oko_confctrl_switch_projection_to_conf(uint32_t confHandle) {
    return Request("switch_projection_to_conf", confHandle)
        .Do([](Scene& at) {
            // A role of 0 ends the projection. The user's member remains in the same conference
            // and is marked as changed.
            at.me.record.projectionRole = 0;
            at.world.Touch(at.me);
        })
        .Answer<CONFCTRL_E_EVT_SWITCH_PROJECTION_TO_CONF_RESULT>();
}

// ---- Speech and translation ----

int oko_confctrl_get_avatrix_tts_token(uint32_t confHandle, const tagCONFCTRL_S_AVATRIX_ROOM_INFO& room) {
    return Request("get_avatrix_tts_token", confHandle, room)
        .AnswerWith<CONFCTRL_E_EVT_GET_AVATRIX_TTS_TOKEN>([=](Scene&, std::string& token) {
            // The token depends on the project alone, so asking again for the same room gives the
            // same one.
            token = "speech-" + std::string(room.zavoProjectId);
            return 0u;
        });
}

int oko_confctrl_start_tts_wss(const tagCONFCTRL_S_START_WSS_PARAM& param) {
    const OwnedSecret accessToken(param.accessToken);
    // The result stays as it was created and the code is 0. This link is separate from Links, so
    // oko_confctrl_get_confctrl_status does not reflect it.
    return Request::OfUser("start_tts_wss", param)
        .AnswerUser<CONFCTRL_E_EVT_TTS_WEBSOCKT_STATUS_NOTIFY>([](Access&, auto&) { return 0u; });
}
int oko_confctrl_start_kvt_wss(const tagCONFCTRL_S_START_WSS_PARAM& param) {
    // As with the link for speech, the token belongs to this function and is freed on return.
    const OwnedSecret accessToken(param.accessToken);
    return Request::OfUser("start_kvt_wss", param)
        .AnswerUser<CONFCTRL_E_EVT_KVT_WEBSOCKT_STATUS_NOTIFY>([](Access&, auto&) { return 0u; });
}
int oko_confctrl_stop_tts_wss() {
    // Stopping raises no event here; the caller learns from the return value whether the call was
    // accepted.
    return RecordCall("stop_tts_wss");
}
int oko_confctrl_stop_kvt_wss() {
    return RecordCall("stop_kvt_wss");
}

/// Makes a tone instead of speech: a tenth of a second for each letter.
static std::string Speak(std::string_view text, uint32_t sampleRate) {
    constexpr double kPitch = 440;
    constexpr double kLoudness = 8000;
    // The length counts bytes, so a letter encoded in three bytes sounds for three tenths of a
    // second. "hello" at a rate of 16000 gives 5 * 16000 / 10 = 8000 samples, which is half a
    // second.
    std::vector<int16_t> samples(text.size() * sampleRate / 10);
    for (size_t i = 0; i < samples.size(); ++i) {
        // The loudness of 8000 stays well inside the range of 16 bits, so the cast cannot
        // overflow. At a rate of 16000 a wave takes about 36 samples, and sample 9 is near the
        // peak with 7999.
        samples[i] = static_cast<int16_t>(kLoudness * std::sin(2 * M_PI * kPitch * i / sampleRate));
    }
    // The samples are encoded as raw bytes in the machine's byte order, two for each sample, so
    // 8000 samples become 16000 bytes before encoding.
    return GLX_BASE64Encode(
        {reinterpret_cast<const char*>(samples.data()), samples.size() * sizeof(int16_t)});
}

int oko_confctrl_tts_text_drive(const tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM& param, uint32_t isReconnected) {
    return Request::OfUser("tts_text_drive", param, isReconnected)
        .AnswerUser<CONFCTRL_E_EVT_GET_AVATRIX_TTS_VOICE_DATA>([=](Access&, auto& voice) {
            constexpr int32_t kUsualRate = 16000;
            // A rate of 0 or less selects 16000. This also keeps a negative number from turning
            // into a huge unsigned one in the next line.
            voice.sample_rate = param.ttsSr > 0 ? param.ttsSr : kUsualRate;
            // Uses the rate stored in the answer, so the tone always fits the rate that the client
            // is told.
            const std::string speech = Speak(param.text, static_cast<uint32_t>(voice.sample_rate));
            // One more byte than the text, for the terminating zero. The copy below writes the
            // text alone and leaves that byte as NewInner made it.
            char* data = sim::NewInner<char>(speech.size() + 1);
            speech.copy(data, speech.size());
            voice.voiceData = data;
            // The whole speech is in this one event, so it is marked as the last part.
            voice.is_end = 1;
            Put(voice.errorCode, "0");
            Put(voice.requestId, "speech@" + std::string(param.requestId));
            return 0u;
        });
}
