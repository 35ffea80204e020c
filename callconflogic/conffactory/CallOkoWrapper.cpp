/*
 * Takes the settings that come with the login, the company's resources and the server, hands part
 * of them to the device manager, the NMX engine, the detection utilities and conference control,
 * and holds the rest for later readers. What is held lives in one State object, which the first
 * call creates. Until a login has been kept, GetServers gives zeroed records. The volume calls and
 * the requests at the end hold nothing here: they check or convert their arguments and return what
 * the call below them gives.
 */
#include "conffactory/CallOkoWrapper.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "confctrl/DetectUtils.h"
#include "conffactory/ConfFactory.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfRequests.h"
#include "msgcenter/LogicTimer.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/WatchLevels.h"
#include "oko_commonlib/log_stream.h"
#include "oko_confctrl/operations.h"
#include "qvo/capi/booking_records.h"
#include "qvo/capi/control_records.h"
#include "qvo_utils/private_manager.h"
#include "qvo_utils/public_util.h"
#include "sipreg/LoginInfo.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Secret.h"
#include "util/Settings.h"

namespace {

// Both setters refuse a larger value before the engine sees it: 100 passes and 101 gives
// SDKERR_INVALID_ARGUMENT. The volume is unsigned, so there is no lower bound to check.
constexpr uint32_t kLoudest = 100;

// The function of configWait captures this, so a State has to stay at one address and must not be
// copied or moved.
struct State {
    CallOkoWrapper::Servers servers{};
    SecretText token;
    std::string localIpList;

    uint32_t barrageSwitch = 0;
    uint32_t enableOnlineDocsApplication = 0;
    uint32_t enableRequestAnnotation = 0;
    std::string onlineDocHost;

    /// Runs while a configuration waits for the conference to end.
    LogicTimer configWait{"CallOkoWrapper::ExecServerCfgFunc", [this] {
                              if (GetConfFactory()->IsInConf()) return;
                              LOG(Info) << "exit";
                              configWait.Stop();
                          }};
};

State& GetState() {
    // The object is never deleted, so no destructor runs at process exit and the references from
    // GetServers and GetOnlineDocHost stay valid. Their contents still change with the next login
    // or the next SetOnlineDocHost.
    static auto& state = *new State;
    return state;
}

// Every server address, local address or user name that is logged here goes through this filter
// first.
std::string Hidden(const char* text) {
    return commonutil::CommonUtilPrivateManager::getInst().FilterWord(text);
}

bool IsSameServer(const tagQvoServerAddr& a, const tagQvoServerAddr& b) {
    return copying::TextOf(a.addr) == copying::TextOf(b.addr) && a.port == b.port;
}

/// A value that the login leaves out does not count as changed.
bool IsLoginParamChanged(const tagQvoLoginParam& login) {
    const State& state = GetState();
    // The servers are compared only if the login names a backup server. Then a change of address
    // or port in either of the two is enough. Without a backup server, the token alone decides.
    const bool areServersNew =
        *login.backupServer.addr && (!IsSameServer(login.server, state.servers.server) ||
                                     !IsSameServer(login.backupServer, state.servers.backupServer));
    return areServersNew || (*login.token && state.token != copying::TextOf(login.token));
}

// The comparison needs the values of the previous login, so it has to run before the servers are
// overwritten below.
void KeepLoginParam(const tagQvoLoginParam& login) {
    State& state = GetState();
    if (IsLoginParamChanged(login)) {
        const std::string_view number = copying::TextOf(login.number);
        state.token = SecretText(copying::TextOf(login.token));
        LoginInfo& info = GetLoginInfo();
        // Keeps what stands before the first '@': "7001@host" gives "7001". Without an '@', find
        // returns npos and substr keeps the whole number.
        info.selfBindNumber = number.substr(0, number.find('@'));
        info.stgAddress = copying::TextOf(login.stgAddress);
        LOG(Info) << "selfBindNumber: " << commonutil::PublicUtil::FilterSensitiveWord(info.selfBindNumber)
                  << ", stgAddress: " << Hidden(login.stgAddress);
    }
    // The servers and the local addresses are replaced with every login, even if the check above
    // found no change.
    state.servers = {login.server, login.backupServer};
    LOG(Info) << "localIp: " << Hidden(login.localIpList)
              << ", m_preLocalIp: " << Hidden(state.localIpList.c_str())
              << ", isInConfDuration: " << GetConfFactory()->IsInConf();
    // Replaced only after the log line above, which shows the new list next to the previous one.
    state.localIpList = copying::TextOf(login.localIpList);
}

}  // namespace

// ---- The login ----

int CallOkoWrapper::SetOkoCfgFromLogin(const tagQvoLoginParam&, const tagQvoLoginParam& login) {
    if (GetSettings().isInitialised) {
        LOG(Info) << "login.fireWallDetectPort:" << login.fireWallDetectPort
                  << ", loginParam.zubNum:" << login.zubNum << ", login.proxy.port:" << login.proxy.port
                  << ", login.proxy.uri:" << Hidden(login.proxy.uri)
                  << ", userName:" << Hidden(login.userName);
        // This is a reference to the list in LoginInfo, so it is cleared first. Otherwise the
        // gateways of the previous login would stay in front of the new ones.
        std::vector<std::string>& gateways = GetLoginInfo().zubAddrList;
        gateways.clear();
        // The count comes from the caller, so it is limited to the size of the array. A larger
        // zubNum must not make the loop read past the end.
        const size_t count = std::min<size_t>(login.zubNum, std::size(login.zubAddr));
        for (size_t i = 0; i < count; ++i) gateways.emplace_back(copying::TextOf(login.zubAddr[i].addr));
        DetectUtils::GetInstance().SetCurrentPort(login.fireWallDetectPort);
        DetectUtils::GetInstance().SetDetectLoginParams(login.proxy);
        SetProxy(login.proxy);
    } else {
        LOG(Error) << "oko_call not inited.";
    }
    // Runs in both cases, so a login that comes before the initialisation still leaves its servers
    // and token for later readers.
    KeepLoginParam(login);
    return 0;
}

void CallOkoWrapper::SetProxy(const tagQvoLoginProxy& proxy) {
    WipedRecord<tagCONFCTRL_S_HTTP_PROXY_PARAM> param;
    CopyText(param->proxyAccount, proxy.userName);
    // The decrypted password is written straight into the record for the request, with the size of
    // the field as the limit, so no further local variable holds it.
    commonutil::CommonUtilPrivateManager::getInst().Base64DecodeThenDecrypt(
        copying::TextOf(proxy.password), param->proxyPassword, sizeof param->proxyPassword);
    CopyText(param->proxyServerUrl, proxy.uri);
    param->proxyServerPort = proxy.port;
    LogStream::AddSensitiveWord(copying::TextOf(proxy.uri));
    oko_confctrl_http_set_proxy(*param);
}

const CallOkoWrapper::Servers& CallOkoWrapper::GetServers() {
    return GetState().servers;
}

// ---- Company and server ----

void CallOkoWrapper::SetCorpResourceInfo(const tagQvoCorpResourceParam& corpResource) {
    const int32_t cpuLevel = CpuLevelInUse();
    LOG(Info) << "support Vad: " << corpResource.supportVad << ", cpuLevel: " << cpuLevel;
    DeviceManager& devices = DeviceManager::GetInstance();
    // Needs both: the company must allow it and the processor must not be a weak one.
    devices.SetVoiceBasedDenoising(corpResource.supportVad != 0 && !IsWeakCpu(cpuLevel));
    MaxBandWidthConfig limits;
    // Zero means that the company sets no limit, and the default of MaxBandWidthConfig stays. With
    // a default of 1500, a company value of 0 leaves 1500, while 800 replaces it.
    const auto take = [&](uint32_t& limit, uint32_t ofCompany) { limit = ofCompany ? ofCompany : limit; };
    take(limits.maxBandWidth, corpResource.maxBandWidth[0]);
    take(limits.value2, corpResource.maxBandWidth[1]);
    take(limits.highResolutionMaxBandWidth, corpResource.maxBandWidth[2]);
    take(limits.value4, corpResource.maxBandWidth[3]);
    devices.SetCorpResourceInfo(limits, {corpResource.h265Enable, corpResource.h265Delay},
                                static_cast<int32_t>(corpResource.corpVideoType));
    State& state = GetState();
    state.barrageSwitch = corpResource.barrageSwitch;
    state.enableOnlineDocsApplication = corpResource.enableOnlineDocsApplication;
    NMXAdaptor::RtcSetRenderMode(corpResource.renderMode);
}

void CallOkoWrapper::SetUserResourceInfo(const tagQvoUserResourceParam& userResource) {
    LOG(Info) << "enableBasicCallAbility: " << userResource.enableBasicCallAbility;
}

int CallOkoWrapper::SetCfgFromServer(const tagCK_CONF_S_KWZ_CONFIG_RESULT& config) {
    constexpr uint32_t kCheckInterval = 1000;  // milliseconds
    LogicTimer& wait = GetState().configWait;
    if (!GetSettings().isInitialised) {
        LOG(Info) << "call not inited";
        return SDKERR_FAILED;
    }
    // One timer serves one waiting configuration, so a second one is refused until the first has
    // finished waiting.
    if (wait.IsRunning() || config.count < 1) {
        LOG(Error) << "Thread is running";
        return SDKERR_FAILED;
    }
    // Outside a conference nothing has to wait, and success is returned at once. In a conference
    // the timer checks every second, so its end is noticed up to a second late, and new
    // configurations are refused until then.
    if (GetConfFactory()->IsInConf()) wait.StartRepeating(kCheckInterval);
    return SDKERR_SUCCESS;
}

void CallOkoWrapper::ClearAllParam() {
    LOG(Info) << "in";
    GetState().configWait.Stop();
}

uint32_t CallOkoWrapper::GetBarrageSwitch() {
    return GetState().barrageSwitch;
}
uint32_t CallOkoWrapper::GetEnableOnlineDocsApplication() {
    return GetState().enableOnlineDocsApplication;
}
void CallOkoWrapper::SetEnableRequestAnnotation(uint32_t value) {
    GetState().enableRequestAnnotation = value;
}
uint32_t CallOkoWrapper::GetEnableRequestAnnotation() {
    return GetState().enableRequestAnnotation;
}
void CallOkoWrapper::SetOnlineDocHost(const std::string& host) {
    GetState().onlineDocHost = host;
}
const std::string& CallOkoWrapper::GetOnlineDocHost() {
    return GetState().onlineDocHost;
}

// ---- Volumes ----

int CallOkoWrapper::GetMicVolume(uint32_t* volume) {
    return NMXAdaptor::RtcGetMicVolume(volume);
}
int CallOkoWrapper::GetSpkVolume(uint32_t* volume) {
    return NMXAdaptor::RtcGetSpkVolume(volume);
}
int CallOkoWrapper::SetMicVolume(uint32_t volume) {
    if (volume > kLoudest) return SDKERR_INVALID_ARGUMENT;
    return NMXAdaptor::RtcSetMicVolume(volume);
}
int CallOkoWrapper::SetSpkVolume(uint32_t volume) {
    if (volume > kLoudest) return SDKERR_INVALID_ARGUMENT;
    return NMXAdaptor::RtcSetSpkVolume(volume);
}

// ---- Requests to conference control ----

int CallOkoWrapper::ChangeVmrInfo(const tagQvoChangeVmrInfo& info) {
    // The two records are of different types, so the fields are copied by name. A field that is
    // added to both has to be added to this list too, or it does not reach the servers.
    WipedRecord<tagCONFCTRL_S_CHANGE_VMR_INFO> request;
    COPY_FIELDS(*request, info, vmrId, vmrName, chairmanPwd, generalPwd, reserved1, reserved2, reserved3);
    return oko_confctrl_change_vmr_info(*request);
}

int CallOkoWrapper::DeleteConf(const char* confId, uint32_t endOnlineConf) {
    return oko_confctrl_delete_conf(confId, endOnlineConf);
}

int CallOkoWrapper::GetVmrList(const tagQvoServerAddr& server) {
    tagCONFCTRL_S_SERVER_INFO request{};
    CopyText(request.server_addr, server.addr);
    request.server_port = server.port;
    return oko_confctrl_get_vmr_list(request);
}

int CallOkoWrapper::AddAttendeeWithPwd(const tagQvoAddAttendeeWithPwdParam& param) {
    WipedRecord<tagCONFCTRL_S_ATTENDEE_WITH_PWD> request;
    COPY_FIELDS(*request, param, confId, confPwd, inviteText, number, inviteValue);
    // The result is passed through Note together with the event that will carry the answer. The
    // other requests here return the result of the call directly.
    return ConfRequests::Note<CONFCTRL_E_EVT_ADD_ATTENDEE_WITH_PWD_RESULT>(
        oko_confctrl_add_attendee_with_pwd(*request));
}
