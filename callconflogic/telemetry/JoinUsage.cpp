// Usage events about joining, leaving and rejoining conferences.

#include <utility>

#include "oko_confctrl/join_payloads.h"
#include "oko_track.h"
#include "telemetry/OnLogicThread.h"
#include "telemetry/UtContext.h"
#include "telemetry/UtSend.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"

using namespace ut;

namespace {

/// The servers of the last join, for other libraries.
struct ServerAddresses {
    char confMgrWssAddr[128];
    uint16_t confMgrWssPort;
    char confCtrlWssAddr[128];
    uint16_t confCtrlWssPort;
    char nmxMrcAddr[128];
    char nmxMgrAddr[128];
    uint16_t nmxMrcPort;
    uint16_t nmxMgrPort;
};
static_assert(sizeof(ServerAddresses) == 520);

void PublishServerAddresses(const UtState& state) {
    ServerAddresses addresses{};
    COPY_FIELDS(addresses, state, confMgrWssAddr, confMgrWssPort, confCtrlWssAddr, confCtrlWssPort,
                nmxMrcAddr, nmxMgrAddr, nmxMrcPort, nmxMgrPort);
    OkoSetGlobalCfg(CFG_SERVER_ADDRESSES, &addresses, sizeof addresses);
}

Json::Value EventArgs(const UtState& state) {
    Json::Value members;
    for (const auto& [key, value] : state.eventArgs) members[key] = value;
    return members;
}

/// Resets the values that only one event of a join may report. A join has several events if the user first
/// has to wait in the waiting room.
void ForgetJoin(UtState& state) {
    state.eventArgs.clear();
    state.isProjectionConf = 0;
    state.isSinkJoinConf = 0;
    state.currentConfNmxDomainUrls.clear();
    state.joinConfState = UtState().joinConfState;
    state.joinConfAction.clear();
    state.nmxMgrAddr.clear();
}

}  // namespace

int UtEventNotify::AddUtEventGetConfAuthInfo(int32_t result, const tagCONFCTRL_S_CONF_AUTHINFO& authInfo,
                                             int32_t serverType) {
    return UtSend(Direct("ut_event_sdk_get_conf_auth_info", result),
                  {ConfId(),
                   {"needpwd", authInfo.needPwd},
                   {"isVideoConf", authInfo.isVideoConf},
                   {"confServerType", GetConfServerTypeStr(serverType)},
                   ConfMode(),
                   ConfKeys()});
}

int UtEventNotify::AddUtEventJoinConf(int32_t result, UtText reason) {
    UtState& state = State();
    if (result && std::exchange(state.isFailureReported, true)) return SDKERR_SUCCESS;
    const UtContext::Devices devices = UtContext::Get().MediaDevices();
    const UtContext::Share share = UtContext::Get().Sharing();
    const bool isById = state.joinConfType == UT_JOIN_BY_ID;
    const bool mayProject = isById || state.joinConfType == UT_JOIN_ACCEPT;
    const bool isCreated = state.joinConfType == UT_JOIN_CREATE || state.joinConfType == UT_JOIN_CREATE_P2P;

    PublishServerAddresses(state);
    MediaTrack_AddStaticShowInfo();
    const int sent = UtSend(Timed("ut_index_join_conf_local", "ut_event_sdk_join_conf_local", result),
                            {IsSuccess(result),
                             {"reason", reason},
                             ConfId(),
                             {"type", state.joinConfType},
                             {"inviteMode", state.inviteMode},
                             ConfServerType(),
                             {"micState", Flag(devices.isMicOpen)},
                             {"cameraState", Flag(devices.isCameraOpen)},
                             IsWebinar(),
                             {"isNmxSimuInterpret", state.isNmxSimuInterpret},
                             {"firewallMode", UtContext::Get().MediaNetwork().currentMode},
                             {"joinStatus", state.joinStatus},
                             {"confCorpId", state.confCorpId},
                             {"accountCorpId", state.accountCorpId},
                             {"audioVqeMode", devices.audioVqeMode},
                             {"isOfflineJoin", state.isOfflineJoin},
                             {"faultNmxIds", state.faultNmxIds},
                             {"successNmxId", state.successNmxId},
                             {"joinConfByRefreshNmx", Flag(state.joinConfByRefreshNmx)},
                             {"concurrentParticipants", isCreated ? state.concurrentParticipants : 0},
                             {"upAudioTnr", devices.upAudioTnr},
                             When(isById, {"isYelLogined", Flag(state.isYelLogined)}),
                             {"isProjectionConf", mayProject ? state.isProjectionConf : 0},
                             Field(EventArgs(state)),
                             AccountKeys(),
                             {"WinClientType", state.winClientType},
                             {"nmxDomainUrls", state.currentConfNmxDomainUrls},
                             {"joinConfState", state.joinConfState},
                             {"confCtrlWssAddr", state.confCtrlWssAddr},
                             {"confMgrWssAddr", state.confMgrWssAddr},
                             {"joinConfAction", state.joinConfAction},
                             {"nmxMrcAddr", state.nmxMrcAddr},
                             {"nmxMgrAddr", state.nmxMgrAddr},
                             {"isAux", Flag(share.isAux)},
                             {"isAuxMultiShare", Flag(share.isAuxMultiShare)},
                             {"isSinkJoinConf", state.isSinkJoinConf},
                             {"cryptoSuiteType", state.cryptoSuiteType},
                             {"enableDataGuardAudio", Cfg(CFG_DATA_GUARD_AUDIO)},
                             {"enableDataGuardVideo", Cfg(CFG_DATA_GUARD_VIDEO)},
                             ConfKeys()});
    ForgetJoin(state);
    return sent;
}

int UtEventNotify::AddUtEventJoinConfLocal(UtText confId, int32_t joinType, const UtPingResult& ping) {
    constexpr int32_t kNoResponse = 408;
    return UtSend(
        Instant("ut_event_sdk_join_conf_local", kNoResponse),
        {{"type", joinType},
         {"confId", confId},
         {"isSuccess", 0},
         {"reason", "onkeyjoinconf receive call end:\"SS280000F114L932[00000] No Response From Network\""},
         PingFigures(ping),
         IsWebinar(),
         {"isAuxMultiShare", Flag(UtContext::Get().Sharing().isAuxMultiShare)}});
}

int UtEventNotify::AddUtEventJoinConfByCache(UtText confId, uint32_t joinType) {
    return UtSend(Instant("ut_event_sdk_join_conf_by_cache"),
                  {{"confId", confId}, {"joinConfType", joinType}});
}

int UtEventNotify::AddUtEventNonceJoinConf(UtText confId, UtText nonce, int32_t clientType) {
    return UtSend(Instant("ut_event_sdk_nonce_join_conf"),
                  {{"confId", confId}, {"nonce", Masked(nonce)}, {"clientType", clientType}});
}

int UtEventNotify::FinishUtEventJoinConfRemote(const UtJoinConfRemote& conf) {
    const UtState& state = State();
    const auto flags = PublicUtil::GetInitParamFlags();
    return UtSend(Timed("ut_index_join_conf_remote", "ut_event_sdk_join_conf_remote"),
                  {{"confId", conf.confId},
                   {"confUuid", state.confUuid},
                   {"isSuccess", 1},
                   {"type", state.joinConfType},
                   {"reason", ""},
                   {"inviteMode", state.inviteMode},
                   Role(),
                   IsWebinar(),
                   ConfServerType(),
                   {"micState", conf.micState},
                   {"cameraState", conf.cameraState},
                   {"mediaType", conf.mediaType},
                   {"isOfflineJoin", state.isOfflineJoin},
                   {"enableCamera2UI", flags.values[PublicUtil::InitParamFlags::kCamera2]},
                   {"enableCamera2Config", Flag(UtContext::Get().MediaDevices().isCamera2Enabled)},
                   AccountKeys(),
                   {"isChipEncrypt", Flag(conf.isChipEncrypt)},
                   {"isAuxMultiShare", conf.isAuxMultiShare},
                   ConfKeys()});
}

int UtEventNotify::FinishUtEventJoinConfTimeStatistics(UtText label, UtText confId) {
    const UtState& state = State();
    return UtSend({.name = "ut_event_sdk_join_conf_time_statistics",
                   .indexName = "ut_index_join_conf_time_statistics",
                   .result = std::string(label),
                   .isDirect = true},
                  {{"confId", confId.empty() ? UtText(state.confId) : confId},
                   {"joinConfType", state.joinConfType},
                   {"isAsynDetectMrcAddress", Flag(state.isAsynDetectMrcAddress)},
                   ConfKeys()});
}

int UtEventNotify::FinishUtEventWaitingEnterConfTimeStatistics() {
    OnLogicThread("FinishUtEventWaitingEnterConfTimeStatistics", [] {
        UtSend(DirectTimed("ut_index_waiting_enter_conf_statistics",
                           "ut_event_sdk_waiting_enter_conf_time_statistics"),
               {ConfId(), ConfKeys()});
    });
    return SDKERR_SUCCESS;
}

int UtEventNotify::FinishUtEventSelfInMeetingResult(int32_t result,
                                                    const tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT* info) {
    if (info == nullptr) {
        LOG(Error) << "pInfo is null";
        return SDKERR_INVALID_ARGUMENT;
    }
    return UtSend(Instant("ut_index_event_sdk_self_in_meeting"),
                  {{"confId", info->confId}, {"isInConf", info->isInConf}, {"result", result}});
}

int UtEventNotify::AddUtEventLeaveConf(UtText confId, int32_t leaveMode, int32_t serverType, int32_t reason) {
    const UtContext::Network network = UtContext::Get().MediaNetwork();
    const int sent = UtSend(Direct("ut_event_sdk_leave_conf", 0),
                            {{"confId", confId},
                             {"leaveMode", leaveMode},
                             {"currentMode", network.currentMode},
                             {"confServerType", GetConfServerTypeStr(serverType)},
                             Role(),
                             IsWebinar(),
                             {"recvAtdListUseTime", GetConfInfoNotifyElapsedTime()},
                             {"confDuration", GetJoinConfElapsedTime()},
                             {"reason", reason},
                             {"sdpMediaAddr", network.mediaIp},
                             {"recvCheckErrDataNum", UtContext::Get().RecvCheckErrDataNum()},
                             {"confRunningMode", Cfg(CFG_CONF_RUNNING_MODE)},
                             ConfKeys(),
                             AccountKeys()});
    UploadUtData();
    return sent;
}

int UtEventNotify::AddUtEventPreLeave(UtText preLeaveConfId, int32_t leaveType) {
    return UtSend(Instant("ut_event_sdk_pre_leave"),
                  {ConfId(), {"preLeaveConfId", preLeaveConfId}, {"leaveType", leaveType}});
}

int UtEventNotify::AddUtEventEndConfLocal(int32_t result, UtText confId, UtText reason, int32_t serverType) {
    return UtSend(Direct("ut_event_sdk_end_conf", result),
                  {{"confId", confId},
                   IsSuccess(result),
                   {"reason", reason},
                   {"confServerType", GetConfServerTypeStr(serverType)},
                   Role(),
                   IsWebinar(),
                   ConfKeys(),
                   AccountKeys()});
}

int UtEventNotify::FinishUtEventEndConf(int32_t result) {
    return UtSend(Timed("ut_index_end_conf", "ut_event_sdk_end_conf", result), {ConfId(),
                                                                                {"reason", result},
                                                                                IsSuccess(result),
                                                                                Role(),
                                                                                IsWebinar(),
                                                                                ConfServerType(),
                                                                                ConfKeys(),
                                                                                AccountKeys()});
}

int UtEventNotify::AddUtEventRejoinConfByReconnect(UtText confId, bool isSuccess, int32_t rejoinType,
                                                   int32_t tryCount) {
    return UtSend(Instant("ut_event_sdk_rejoin_conf_by_reconnect"), {{"isSuccess", isSuccess},
                                                                     {"confId", confId},
                                                                     {"rejoinType", rejoinType},
                                                                     {"tryCount", tryCount},
                                                                     ConfServerType()});
}

int UtEventNotify::AddUtEventRecallByNetworkChange(UtText confId, int32_t reconnectStatus,
                                                   int32_t breakReason) {
    return UtSend(Instant("ut_event_sdk_recall_by_network_change"),
                  {{"reconnectStatus", reconnectStatus},
                   {"breakReason", breakReason},
                   {"confId", confId},
                   {"confMode", GetJoinConfServerTypeStr()}});
}

int UtEventNotify::FinishUtEventRejoinRtcConfFromLiveWebinar(int32_t result) {
    return UtSend(Timed("ut_index_event_rejoin_rtc_conf_from_live_webinar",
                        "ut_event_sdk_rejoin_rtc_conf_from_live_webinar", result),
                  {ConfId(),
                   {"reason", State().liveWebinarRejoinReason},
                   IsSuccess(result),
                   Role(),
                   IsWebinar(),
                   {"m_isLiveWebinarAudience", State().isLiveWebinarAudience},
                   ConfServerType()});
}

int UtEventNotify::AddUtEventLiveWebinarAudience(uint32_t isLiveWebinarAudience) {
    return UtSend(Direct("ut_event_sdk_live_webinar_audience"),
                  {ConfId(), {"isLiveWebinarAudience", isLiveWebinarAudience}});
}

int UtEventNotify::AddUtEventBoardInvitedJoinConf(int32_t result, int32_t errorCode) {
    return UtSend(Instant("ut_event_sdk_board_invited_join_conf", result),
                  {IsSuccess(result), {"errorCode", errorCode}});
}

int UtEventNotify::AddUtEventParticipantNameEmptyError(UtText pid, int32_t clientType, UtText number,
                                                       int32_t state, UtText name) {
    return UtSend(Instant("ut_event_sdk_participant_name_empty_error"), {ConfId(),
                                                                         {"pid", pid},
                                                                         {"clientType", clientType},
                                                                         {"number", Masked(number)},
                                                                         {"state", state},
                                                                         {"name", Masked(name)}});
}
