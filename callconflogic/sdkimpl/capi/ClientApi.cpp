// C functions by which the application describes itself, its user and its network.

#include "qvo/capi/client.h"

#include <string>

#include "qvo/private.h"
#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Bounded.h"
#include "util/Settings.h"

// ---- Servers and network ----

int qvo_conf_config_tls_param(const tagQvoTlsParam* tlsParam) {
    QVO_REQUIRE(tlsParam);
    LOG(Info) << "verifyMode: " << tlsParam->verifyMode;
    return RunApi([&] { return ConfSDKInterfaceImpl::ConfigTlsParam(*Bounded(tlsParam)); });
}

int qvo_conf_set_public_param(const tagQvoUtilPublicParam* publicParam) {
    QVO_REQUIRE(publicParam);
    LOG(Info) << "access: " << publicParam->access << "accessSubtype: " << publicParam->accessSubtype;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetUTPublicParam(*Bounded(publicParam)); });
}

int qvo_conf_set_local_ip(const char* localIp) {
    QVO_REQUIRE(localIp);
    return RunApi([&] { return ConfSDKInterfaceImpl::SetLocalIp(localIp); });
}

void qvo_conf_set_origin_server_addr(const char* addr) {
    if (!addr) {
        LOG(Error) << "addr is null";
        return;
    }
    PostApi([addr = std::string(addr)] { ConfSDKInterfaceImpl::SetOriginServerAddr(addr); });
}

void qvo_conf_set_has_proxy(unsigned int hasProxy) {
    PostApi([=] { ConfSDKInterfaceImpl::SetHasProxy(hasProxy); });
}

void qvo_conf_set_proxy_dot_data() {
    PostApi([] { ConfSDKInterfaceImpl::SetProxyDotData(); });
}

int qvo_conf_deploy_data_dot_feq() {
    return PostApi([] { ConfSDKInterfaceImpl::DeployDataDotFeq(); });
}

// ---- The application and its user ----

int qvo_conf_set_terminal_type(const char* terminalType) {
    if (!terminalType) {
        LOG(Info) << "pTerminalType is null";
        return SDKERR_INVALID_ARGUMENT;
    }
    return PostApi(
        [terminalType = std::string(terminalType)] { ConfSDKInterfaceImpl::SetTerminalType(terminalType); });
}

int qvo_conf_set_client_capability(const tagQvoSupportCapability* capability) {
    LOG(Info) << "start";
    QVO_REFUSE_IF(!capability, "Parm error");
    return RunApi([&] { return ConfSDKInterfaceImpl::SetClientCapability(capability); });
}

int qvo_conf_set_user_setting_info(const tagQvoUserSettingParam* userSetting) {
    LOG(Info) << "in";
    QVO_REFUSE_IF(!userSetting, "userSetting is nullptr");
    return RunApi([&] { return ConfSDKInterfaceImpl::SetUserSettingInfo(userSetting); });
}

int qvo_conf_set_upload_key_log(unsigned int isUpload, unsigned int isUserConfig) {
    LOG(Info) << "isUpload:" << isUpload << ", isUserConfig:" << isUserConfig;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetUploadKeyLog(isUpload, isUserConfig); });
}

int qvo_conf_set_zimtel_app(unsigned int isZimtel) {
    return PostApi([=] { ConfSDKInterfaceImpl::SetZimtelApp(isZimtel); });
}

int qvo_conf_distribute_app_user_id(const char* userId) {
    LOG(Info) << "start";
    QVO_REFUSE_IF(!userId, "fail, userId is empty");
    return SdkPrivateCallConfManager::DistributeAppUserId(userId);
}

// ---- Questions ----

int qvo_conf_corp_has_pstn() {
    return RunApi([] { return ConfSDKInterfaceImpl::CorpHasPstn(); }, 0);
}

int qvo_conf_get_conf_extend_config(tagQvoConfExtendConfig* extendConfig) {
    QVO_REQUIRE(extendConfig);
    LOG(Info) << "maxBitrateValue:" << extendConfig->maxBitrateValue
              << ", enableDetectMaxBWE:" << extendConfig->enableDetectMaxBWE;
    const int result = RunApi([&] { *extendConfig = GetSettings().extendConfig; });
    LOG(Info) << "res: " << result;
    return result;
}

int qvo_conf_get_is_workspace_device(unsigned int* isWorkspaceDevice) {
    QVO_REFUSE_IF(!isWorkspaceDevice, "fail, param is empty");
    return RunApi([&] { return ConfSDKInterfaceImpl::GetIsWorkspaceDevice(isWorkspaceDevice); });
}

int qvo_conf_get_win_client_type(tagQvoWinClientType* winClientType) {
    LOG(Info) << "in";
    QVO_REQUIRE(winClientType);
    return RunApi([&] { return ConfSDKInterfaceImpl::GetWinClientType(winClientType); });
}

void qvo_conf_add_corp_trust_action_count(const char* corpTrustAppId) {
    if (corpTrustAppId) ConfSDKInterfaceImpl::AddCorpTrustActionCount(corpTrustAppId);
}
