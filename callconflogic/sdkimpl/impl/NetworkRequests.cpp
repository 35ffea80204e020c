// The network below the media: modems, priorities, proxies.

#include "conffactory/CallOkoWrapper.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"

int ConfSDKInterfaceImpl::GetModemThreshold(int32_t& high, int32_t& low) {
    NMXAdaptor::RtcGetModemThreshold(&high, &low);
    LOG(Info) << "modem:high:" << high << " low:" << low;
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::GetPriorityDscp(int32_t& dscp) {
    NMXAdaptor::RtcGetPriorityDscp(&dscp);
    LOG(Info) << "modem:dscp:" << dscp;
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::ModemThresholdEvent(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime) {
    LOG(Info) << "modem:rate:" << rate << " lowBufferTime:" << lowBufferTime
              << " highBufferTime:" << highBufferTime;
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

void ConfSDKInterfaceImpl::SetProxyDotData() {
    constexpr uint32_t kProxyOfApplication = 1;
    UtEventNotify::AddUtEventNetworProxyError(kProxyOfApplication);
}

int ConfSDKInterfaceImpl::GetBarrageSwitch(uint32_t* barrageSwitch) {
    *barrageSwitch = CallOkoWrapper::GetBarrageSwitch();
    return SDKERR_SUCCESS;
}
