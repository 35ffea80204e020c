// Usage events about joining without the management server, and joining as a guest.

#include "oko_confctrl/server_records.h"
#include "telemetry/UtSend.h"

using namespace ut;

namespace {

/// The server that was last asked for a user's token or for a link's `random`.
Json::Value& TokenQuery() {
    static auto& query =
        *new Json::Value(Body({{"server", ""}, {"port", 0}, {"confId", ""}, {"useSignalProxy", 0}}));
    return query;
}

void KeepTokenQuery(const auto& request) {
    TokenQuery() = Body({{"server", request.serverParam.server_addr},
                         {"port", request.serverParam.server_port},
                         {"confId", request.confId},
                         {"useSignalProxy", request.isUseSignalProxy}});
}

}  // namespace

void UtEventNotify::KeepRequest(const tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM& request) {
    KeepTokenQuery(request);
}
void UtEventNotify::KeepRequest(const tagCONFCTRL_S_LINK_JOIN_AUTH_PARAM& request) {
    KeepTokenQuery(request);
}

int UtEventNotify::AddUtEventStartOfflineJoin(UtText confId, int32_t joinType, bool hasUseOfflineJoin) {
    return UtSend(Instant("ut_event_sdk_start_offline_join"),
                  {{"hasUseOfflineJoin", hasUseOfflineJoin}, {"confId", confId}, {"joinConfType", joinType}});
}

int UtEventNotify::AddUtEventOfflineJoinFailed(UtText confId, int32_t joinType, int32_t result) {
    return UtSend(Instant("ut_event_sdk_offline_join_failed"),
                  {{"result", result}, {"confId", confId}, {"joinConfType", joinType}});
}

int UtEventNotify::AddUtEventOfflineJoinQueryConfInfo(int32_t result, UtText confId) {
    return UtSend(Instant("ut_event_sdk_offline_join_query_conf_info"),
                  {{"result", result}, {"confId", confId}});
}

int UtEventNotify::AddUtEventOfflineJoinRestartConfctlrWss(const UtOfflineJoinWss& wss) {
    return UtSend(Instant("ut_event_sdk_offline_join_restart_confctlr_wss"),
                  {{"server", wss.server},
                   {"port", wss.port},
                   {"useSignalProxy", wss.useSignalProxy},
                   {"useJwtToken", wss.useJwtToken},
                   {"requestId", wss.requestId},
                   {"token", Masked(wss.token)}});
}

int UtEventNotify::AddUtEventOfflineJoinRestartConfctlrWssResult(UtText requestId, bool isSuccess) {
    return UtSend(Instant("ut_event_sdk_offline_join_restart_confctlr_wss_result"),
                  {{"requestId", requestId}, {"isSuccess", isSuccess}});
}

int UtEventNotify::FinishUtEventOfflineJoinConfMgrHttpsDetect(uint32_t result) {
    return UtSend(DirectTimed("ut_index_offline_join_conf_mgr_https_detect",
                              "ut_event_sdk_offline_join_conf_mgr_https_detect"),
                  {{"result", result}, ConfKeys()});
}

int UtEventNotify::FinishUtEventOfflineJoinSignalProxyDetect(UtText result) {
    return UtSend(DirectTimed("ut_index_offline_join_signal_proxy_detect",
                              "ut_event_sdk_offline_join_signal_proxy_detect"),
                  {{"originResult", result}});
}

int UtEventNotify::FinishUtEventOfflineJoinQueryConfToken(int32_t result) {
    return UtSend(
        DirectTimed("ut_index_offline_join_query_conf_token", "ut_event_sdk_offline_join_query_conf_token"),
        {Field(TokenQuery()), {"result", result}});
}

int UtEventNotify::AddUtEventGuaranteedIpAddresses(UtText addrs, int32_t addrNums, UtText resolveAddrs) {
    return UtSend(Instant("ut_event_sdk_guaranteed_ip_addresses"),
                  {{"addrs", addrs}, {"addrNums", addrNums}, {"resolveAddrs", resolveAddrs}});
}

int UtEventNotify::AddUtEventAnonyAuthorizeConf(int32_t result, const UtAnonyAuthorizeConf& answer) {
    return UtSend(
        Instant("ut_event_sdk_anony_authorize_conf", result),
        {{"confId", answer.confId}, {"returnDesc", answer.returnDesc}, {"siteUrl", answer.siteUrl}});
}

int UtEventNotify::AddUtEventAnonyGetConfInfo(int32_t result, const UtAnonyConfInfo& answer) {
    return UtSend(Instant("ut_event_sdk_anony_get_conf_info", result), {{"confId", answer.confId},
                                                                        {"mediaType", answer.mediaType},
                                                                        {"account", Masked(answer.account)},
                                                                        {"accessUrl", answer.accessUrl},
                                                                        {"userRole", answer.userRole},
                                                                        {"accountType", answer.accountType}});
}

int UtEventNotify::AddUtEventAnonyGetSlider(UtText confId, int32_t result, int32_t shadowImageLen,
                                            int32_t cutImageLen, int32_t pointY, UtText expire) {
    return UtSend(Instant("ut_event_sdk_anony_get_slider", result), {{"confId", confId},
                                                                     {"shadowImageLen", shadowImageLen},
                                                                     {"cutImageLen", cutImageLen},
                                                                     {"pointY", pointY},
                                                                     {"expire", expire}});
}

int UtEventNotify::AddUtEventAnonyCheckSlider(UtText confId, int32_t result, UtText expire) {
    return UtSend(Instant("ut_event_sdk_anony_check_slider", result),
                  {{"confId", confId}, {"expire", expire}});
}

int UtEventNotify::AddUtEventAnonySendSms(int32_t result, UtText confId) {
    return AddUtEvent("ut_event_sdk_anony_send_sms", result, confId, {});
}
