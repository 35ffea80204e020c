// The network that carries the media, the encryption of the media, and their quality.

#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/RTCConfMediaManager.h"
#include "conffactory/CallOkoWrapper.h"
#include "dataconf/DataLogicManager.h"
#include "nmxadaptor/AudioChipEncryptUtil.h"
#include "nmxadaptor/E2EEUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"

// ---- Modems, priorities and proxies ----

int ConfSDKInterfaceImpl::GetModemThreshold(int32_t& high, int32_t& low) {
    // The engine writes straight into the caller's variables, so the log line has to follow the
    // call. The return value does not depend on what the engine delivered.
    NMXAdaptor::RtcGetModemThreshold(&high, &low);
    LOG(Info) << "modem:high:" << high << " low:" << low;
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::GetPriorityDscp(int32_t& dscp) {
    // As in GetModemThreshold, the value comes back through the reference and is logged
    // afterwards.
    NMXAdaptor::RtcGetPriorityDscp(&dscp);
    LOG(Info) << "modem:dscp:" << dscp;
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::ModemThresholdEvent(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime) {
    LOG(Info) << "modem:rate:" << rate << " lowBufferTime:" << lowBufferTime
              << " highBufferTime:" << highBufferTime;
    // ResponseModemBuf takes the same three values but calls another function of the engine. The
    // two are not interchangeable.
    NMXAdaptor::RtcModemThresholdEvent(rate, lowBufferTime, highBufferTime);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::NotifyGetModemBuf() {
    LOG(Info) << "modem:";
    NMXAdaptor::RtcNotifyGetModemBuf();
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::ResponseModemBuf(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime) {
    LOG(Info) << "modem:rate:" << rate << " lowBufferTime:" << lowBufferTime
              << " highBufferTime:" << highBufferTime;
    NMXAdaptor::RtcResponseModemBuf(rate, lowBufferTime, highBufferTime);
    return SDKERR_SUCCESS;
}

void ConfSDKInterfaceImpl::SetOriginServerAddr(const std::string& addr) {
    NMXAdaptor::SetOriginServerAddr(addr);
}

// Only adds a telemetry event that names the application's proxy as the source. No proxy setting
// changes here.
void ConfSDKInterfaceImpl::SetProxyDotData() {
    constexpr uint32_t kProxyOfApplication = 1;
    UtEventNotify::AddUtEventNetworProxyError(kProxyOfApplication);
}

int ConfSDKInterfaceImpl::GetBarrageSwitch(uint32_t* barrageSwitch) {
    *barrageSwitch = CallOkoWrapper::GetBarrageSwitch();
    return SDKERR_SUCCESS;
}

// ---- Encryption ----

int ConfSDKInterfaceImpl::SetVoipEncDecrFunc(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt) {
    LOG(Info) << "start";
    AudioChipEncryptUtil::SetEncDecrFunc(encrypt, decrypt);
    return SDKERR_SUCCESS;
}

// The return value depends on EnableChipEncrypt alone: 0 is success, anything else is
// SDKERR_FAILED.
int ConfSDKInterfaceImpl::SwitchAudioChipEncrypt(uint32_t isOpen) {
    LOG(Info) << "start , isOpen : " << isOpen;
    LOG(Info) << "not support call, no matter";
    // The application asked for encryption: it has to know when there is none.
    return AudioChipEncryptUtil::EnableChipEncrypt(isOpen != 0) == 0 ? SDKERR_SUCCESS : SDKERR_FAILED;
}

/// Ends a share in a data conference if the user wants encryption, because such shares are sent without it.
static tagSDKERR EndUnencryptedShare(tagSDKERR result) {
    // The E2EE call is this function's argument, so it has finished before the wish is read here,
    // and a change it makes to the wish already counts. The share is given up even if result is an
    // error; result itself passes through unchanged.
    if (E2EEUtil::IsWanted()) DataLogicManager::GetInstance().GiveUpShare(SDKERR_SHARE_NOT_ENCRYPTED);
    return result;
}

tagSDKERR ConfSDKInterfaceImpl::EnableE2EE(uint32_t enable) {
    return EndUnencryptedShare(E2EEUtil::EnableE2EE(enable));
}

tagSDKERR ConfSDKInterfaceImpl::SetE2EEConfig(const QVOSDK::tagE2EEConfig* config) {
    // A new configuration is treated like switching: if encryption is wanted, a share in a data
    // conference ends here too.
    return EndUnencryptedShare(E2EEUtil::SetE2EEConfig(config));
}

// ---- Quality ----

// A conference has only the manager of its own media engine, so there are no statistics of the other engine.

int ConfSDKInterfaceImpl::GetNmxQosData(tagQvoRtcDialogStreamInfo* info) {
    IConference* conf = GetConfFactory()->GetConfObject();
    // Without a conference, or with one on the other engine, info stays untouched and the method
    // still returns SDKERR_SUCCESS. The caller cannot learn from the code whether data was filled
    // in.
    if (NMXConfMediaManager* media = conf ? conf->GetNMXConfMediaMgr() : nullptr) media->GetQosData(info);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::GetRtcQosData(tagQvoRtcDialogStreamInfo* info) {
    IConference* conf = GetConfFactory()->GetConfObject();
    RTCConfMediaManager* media = conf ? conf->GetRTCConfMediaMgr() : nullptr;
    // Leaves before the share's statistics, so these are added only for a conference on the RTC
    // engine.
    if (!media) return SDKERR_SUCCESS;
    media->GetQosData(info);
    // Tells the next call how many entries the array can hold. It has to be set after the media
    // manager's call, which gets the same record and could change the count.
    info->shareCount = static_cast<uint32_t>(std::size(info->share));
    // The share's statistics are marked valid only if this call succeeds. A failure does not spoil
    // the media statistics above, and the method still reports success.
    if (AuxDataConfMang::GetInstance()->GetQosData(info->share, &info->shareCount) == SDKERR_SUCCESS) {
        info->isShareValid = 1;
    }
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetShareQosInfo(const QVOSDK::tagShareQosInfo* info) {
    IConference* conf = GetConfFactory()->GetConfObject();
    NMXConfMediaManager* media = conf ? conf->GetNMXConfMediaMgr() : nullptr;
    // Without an NMX conference the information is dropped and counts as accepted.
    return media ? media->SetShareQosInfo(info) : static_cast<int>(SDKERR_SUCCESS);
}
