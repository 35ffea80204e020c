// What the answer to a join tells the NMX engine, and the services beside it.

#include "conffactory/IConfFactory.h"
#include "conffactory/NMXConfJoin.h"
#include "conffactory/SipRegister.h"
#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/HttpUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/capi/client_records.h"
#include "qvo/capi/query_records.h"
#include "qvo/private.h"
#include "telemetry/JoinTiming.h"
#include "util/Copy.h"
#include "util/Settings.h"

namespace {

constexpr uint32_t kFromConf = 1;  // the source of a setting

void SetServers(const tagCONFCTRL_S_SIGNATURE_INFO& answer) {
    // JoinRefreshedRoom sets the id, the address and the backup addresses again if other media
    // servers are named. The remaining settings keep the values from this answer.
    NMXAdaptor::RtcSetAppId(answer.appId);
    NMXAdaptor::RtcSetRtcUrl(answer.mrcDomain);
    NMXAdaptor::RtcSetBackupIp(answer.mrcExternalIp, answer.mrcInternalIp, answer.extraMrcAddr1);
    NMXAdaptor::RtcSetEnableCollaborate(answer.enableCollaborate);
    NMXAdaptor::SetCMSEnableAdn(answer.enableAdn);
    NMXAdaptor::RtcSetNetConnectType(static_cast<int32_t>(GetSettings().netConnectType));
}

void SetSecurity() {
    const SipRegister& login = SipRegister::GetInstance();
    NMXAdaptor::RtcSetCaVerify(login.IsCaVerifyOn(), login.GetTlsParam().rootCertPath);
    const auto proxy = login.GetProxyParam();
    NMXAdaptor::RtcSetNetworkProxy({proxy->uri, proxy->port, proxy->userName, SecretText(proxy->password)});
}

void SetMediaParams(const tagCONFCTRL_S_SIGNATURE_INFO& answer) {
    NMXAdaptor::SetConfVideoLimit(answer.videoEncValue1, answer.videoEncValue2);
    NMXAdaptor::SetConfH265Enable(answer.enableH265);

    // A missing parameter becomes an empty text, which is still passed on. Otherwise the value
    // from an earlier conference would stay in force.
    const std::string vqeParam = answer.ulxVqeParam ? answer.ulxVqeParam : "";
    LOG(Info) << (answer.ulxVqeParam ? "set ulx vqe param. size: " : "clear ulx vqe param: ")
              << vqeParam.size();
    NMXAdaptor::SetULXAudioVqeParam(vqeParam, kFromConf);
    NMXAdaptor::SetAudioSampleRate(answer.audioSampleRate, kFromConf);
    NMXAdaptor::SetAudioCodecSampleRate(answer.audioCodecSampleRate);
    NMXAdaptor::SetULXKeyFrameInterval(static_cast<int32_t>(answer.keyFrameInterval), kFromConf);
}

void SetServices(const tagCONFCTRL_S_SIGNATURE_INFO& answer) {
    DataLogicManager::GetInstance().SetPingWaitMode(answer.pingWaitMode);
    SdkPrivateCallConfManager::SetPoorNetworkCmsSwitch(answer.poorNetworkSwitch);
    tagQvoConfExtendConfig& extendConfig = GetSettings().extendConfig;
    // Emptied first, so that fields not set below keep nothing from an earlier conference.
    extendConfig = {};
    extendConfig.maxBitrateValue = answer.extendConfig1;
    // One number serves as value and as switch: 0 turns the detection off, while 2000 turns it on
    // with a maximum of 2000.
    extendConfig.enableDetectMaxBWE = answer.extendConfig1 != 0;
    extendConfig.reserved1[1] = answer.extendConfig2;
    LOG(Info) << "maxBitrateValue: " << extendConfig.maxBitrateValue
              << ", enableDetectMaxBWE: " << extendConfig.enableDetectMaxBWE;
}

}  // namespace

// Runs on the raw answer, before the conference is entered. Servers and security settings are
// handed over before the wait for the engine, media settings after it.
void NMXConfJoin::PrepareEngine(const tagCONFCTRL_S_SIGNATURE_INFO& answer) {
    QueryConfInfo(answer.confId);
    UtEventNotify::SetConfInfoParam(answer.roomId, answer.selfUserId);
    jointiming::BeginStep(jointiming::kStepsAfterWaiting, "NMXInit");
    // FillNmxConfDetail copies this time into the conference's record later.
    SetJoinResultTime(VESK_GetSysRunTimeEx());

    SetServers(answer);
    UtEventNotify::AddUtEventCloudVrbkTypeResult(static_cast<int32_t>(NMXAdaptor::GetCloudVrbkType()),
                                                 answer.confId, answer.selfUserId);
    SetSecurity();
    // Logs the values of the answer beside those the adaptor returns, which shows whether the
    // settings above have arrived.
    LOG(Info) << "tempPrivateAppId = " << answer.joinText2 << ", tempDomainUrl = " << answer.mrcDomain
              << ", NMXAdaptor::RtcGetAppId() = " << NMXAdaptor::RtcGetAppId()
              << ", NMXAdaptor::RtcGetRtcUrl() = " << NMXAdaptor::RtcGetRtcUrl()
              << ", tlsParam.verifyMode = " << SipRegister::GetInstance().IsCaVerifyOn();
    // If the engine does not get ready, the join is not stopped here. The settings are still
    // passed on, and only the listing of sound devices is left out.
    const bool isEngineReady = NMXAdaptor::WaitNMXInit() == SDKERR_SUCCESS;
    NMXAdaptor::RtcSetLocalIp(HttpUtil::GetInstance().GetBasicInfo().localIpList);
    SetMediaParams(answer);
    if (isEngineReady) DeviceManager::GetInstance().ListSoundDevices();
    SetServices(answer);

    UtState& state = UtEventNotify::State();
    // Kept as the node in use. If the servers name another one later, JoinRefreshedRoom reports
    // this one as faulty.
    state.successNmxId = answer.mediaNodeName;
    UtEventNotify::UpdateCurrentNmxDomainUrls(answer.mrcDomain);
}
