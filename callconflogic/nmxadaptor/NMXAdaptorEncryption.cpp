// NMXAdaptor: encryption of media from end to end.

#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxFrameObservers.h"
#include "nmxadaptor/NmxSettings.h"
#include "qvo_utils/common_util.h"
#include "util/Log.h"

using namespace sorvik::nmx;

/// Returns 0 if the engine refuses a state that it has already.
static uint32_t EncryptTransport(bool isOn) {
    const auto engine = StartedNmx();
    if (!engine) return 0;
    bool& isInClear = NmxSettings::Get().isTransportInClear;
    const uint32_t refusal = engine->enableSrtp(isOn);
    if (refusal == 0) isInClear = !isOn;
    return isInClear == isOn ? refusal : 0;
}

tagSDKERR NMXAdaptor::ConfigE2EE(const E2EEEngineConfig& config) {
    const auto address = [](MediaCryptFunc function) { return reinterpret_cast<const void*>(function); };
    LOG(Info) << "ConfigE2EE enable:" << config.enable
              << ", audioEncrytFunc:" << address(config.audioEncrytFunc)
              << ", videoEncrytFunc:" << address(config.videoEncrytFunc)
              << ", audioDecrytFunc:" << address(config.audioDecrytFunc)
              << ", videoDecrytFunc:" << address(config.videoDecrytFunc);
    // The engine may still be leaving the last room. If it refuses this, it is asked again before the next
    // one.
    if (!config.enable) EncryptTransport(true);
    NmxSettings::Get().isE2EEOn = config.enable;
    NmxFrameObservers::Get().packets.SetFunctions(config.enable ? config : E2EEEngineConfig{});
    return commonutil::CommonUtil::GetGlobalErrorCode(0);
}

uint32_t NMXAdaptor::GetE2EEEnable() {
    return NmxSettings::Get().isE2EEOn;
}

/// The transport's own encryption is switched off only when that from end to end is on, and switched on
/// before that ends. With `needEnableSrtp` it stays on. If encryption from end to end is off already, the
/// engine may refuse to switch it off. This is not a failure, because otherwise the user could not join the
/// next conference.
tagSDKERR NMXAdaptor::EnableE2EE(uint32_t enable, bool needEnableSrtp) {
    LOG(Info) << "enableE2EE:" << enable << ", needEnableSrtp" << needEnableSrtp;
    const auto engine = StartedNmx();
    if (!engine) {
        LOG(Error) << "m_pRtcEngine is null";
        return enable ? SDKERR_MEDIA_NOT_READY : SDKERR_SUCCESS;
    }
    NmxSettings& settings = NmxSettings::Get();
    const uint32_t transportResult = enable && !needEnableSrtp ? 0 : EncryptTransport(true);
    SNMXPacketFrameObserver* observer = enable ? &NmxFrameObservers::Get().packets : nullptr;
    const EngineCall call = NmxMedia(enable ? SDKERR_MEDIA_NOT_READY : SDKERR_SUCCESS)
                                .Call(&ISRTCMediaManager::registerPacketFrameObserver, observer);
    if (call.Raw() == 0) settings.isEncrypting = enable != 0;
    const uint32_t packets = enable || settings.isEncrypting ? call.Raw() : 0;
    if (packets != 0 && enable) {
        LOG(Error) << "packets cannot be encrypted: " << packets;
        return commonutil::CommonUtil::GetGlobalErrorCode(static_cast<int32_t>(packets));
    }
    if (enable && !needEnableSrtp) EncryptTransport(false);
    const H265Config h265 = enable ? H265Config{} : GetEnableH265();
    engine->setH265(h265.enable != 0, h265.delayTime);
    return commonutil::CommonUtil::GetGlobalErrorCode(
        static_cast<int32_t>(transportResult ? transportResult : packets));
}
