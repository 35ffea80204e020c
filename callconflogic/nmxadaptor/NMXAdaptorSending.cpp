// NMXAdaptor: how the user's sound is captured, encoded and sent.

#include "msgcenter/EngineFollower.h"
#include "nmxadaptor/AudioChipEncryptUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/DeviceDetails.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;

// ---- Sample rates ----

namespace {

constexpr uint32_t kNormalRate = 16000;
constexpr uint32_t kHighRate = 48000;
constexpr uint32_t kHighCodecRate = 24000;

}  // namespace

tagSDKERR NMXAdaptor::SetAudioSampleRate(uint32_t sampleRate, uint32_t sourceType) {
    constexpr uint32_t kFromConf = 1;
    const uint32_t wanted = IsSavingMode() ? kNormalRate : sampleRate;
    NmxSettings::Get().requestedSampleRate = wanted;
    const uint32_t applied = wanted == kHighRate ? kHighRate : kNormalRate;
    if (applied != wanted && sourceType == kFromConf) {
        LOG(Info) << "conf param is 0, set corp param: " << applied;
    } else if (applied != wanted) {
        LOG(Error) << "error sample rate: " << wanted;
    }
    NmxSettings::Get().appliedSampleRate = applied;
    Nmx()
        .Call(&ISRTCEngine::setAudioSampleRate, applied)
        .Trace("SetAudioSampleRate called. sampleRate: %u, sourceType: %u", sampleRate, sourceType);
    return SDKERR_SUCCESS;
}

/// The codec's higher rate is possible only if sound is captured at the higher rate too.
tagSDKERR NMXAdaptor::SetAudioCodecSampleRate(uint32_t sampleRate) {
    LOG(Info) << "audio codec sample rate: " << sampleRate;
    const uint32_t capturedRate = NmxSettings::Get().appliedSampleRate;
    const uint32_t wanted = IsSavingMode() ? kNormalRate : sampleRate;
    const uint32_t applied =
        wanted == kHighCodecRate && capturedRate == kHighRate ? kHighCodecRate : kNormalRate;
    Nmx().Call(&ISRTCEngine::setAudioCodecSampleRate, applied);
    UtEventNotify::AddUtEventAudioSampleRate(static_cast<int32_t>(NmxSettings::Get().requestedSampleRate),
                                             static_cast<int32_t>(capturedRate), static_cast<int32_t>(wanted),
                                             static_cast<int32_t>(applied));
    return SDKERR_SUCCESS;
}

// ---- Capturing and encoding, only while they are needed ----

namespace {

NmxSettings::Encoding NeededEncoding() {
    const DeviceState& devices = GetDevices();
    const bool micOpen = devices.m_micDetail.IsOpen();
    const bool localAudioEnable = devices.m_userDeviceConfig.audioInputStatus != kDeviceClosed;
    const bool shareBGM = NMXAdaptor::RtcGetShareComputerSound();
    const bool localRecord = EngineFollower::Get().IsRecordingLocally();
    const NmxSettings::Encoding needed{(micOpen || shareBGM || localRecord) && localAudioEnable,
                                       localAudioEnable};
    LOG(Info) << "micMute = " << !micOpen << ", localAudioEnable = " << localAudioEnable
              << ", shareBGM = " << shareBGM << ", localRecord = " << localRecord
              << ", needEncoder = " << needed.needEncoder << ", needCapture = " << needed.needCapture;
    return needed;
}

bool IsChipEncryptCall() {
    ConfInfoRecord* conf = CurrentConf();
    return conf && conf->isChipEncrypt && AudioChipEncryptUtil::IsEnabled();
}

}  // namespace

bool NMXAdaptor::GetEnableAudioEncoding() {
    return NeededEncoding().needEncoder;
}

uint32_t NMXAdaptor::SetAudioEncoding() {
    const NmxSettings::Encoding needed = NeededEncoding();
    const auto engine = Nmx();
    if (!engine) return SDKERR_FAILED;
    const auto encode = [&](bool needEncoder, bool needCapture) {
        const auto isOpening = [=] { return needEncoder; };
        return engine.CallToOpen(isOpening, &ISRTCEngine::setLocalAudioEncode, needEncoder, needCapture)
            .Raw();
    };
    auto& last = NmxSettings::Get().lastEncoding;
    if (IsChipEncryptCall()) {
        LOG(Info) << "isChipEncryptCall";
        last.reset();  // the chip needs both, even if `needed` has neither
        // If the application has switched the user's sound off, the microphone is muted instead.
        const tagSDKERR refusal = needed.needCapture ? tagSDKERR{SDKERR_SUCCESS} : RtcMuteMic(true);
        return refusal ? refusal : encode(true, true);
    }
    if (last == needed) return 0;
    const uint32_t result = encode(needed.needEncoder, needed.needCapture);
    last.reset();  // after a refusal, the next call asks again
    if (result == 0) last = needed;
    return result;
}

uint32_t NMXAdaptor::EnableAudioUpstream(bool enable) {
    LOG(Info) << "EnableAudioUpstream enable:" << enable;
    // While a chip encrypted, the microphone was muted instead (see SetAudioEncoding). The chip may be off
    // now.
    const ConfInfoRecord* conf = CurrentConf();
    const bool mayMicBeMuted = enable && conf && conf->isChipEncrypt;
    const tagSDKERR refusal = mayMicBeMuted ? EngineFollower::Get().ApplyMic() : tagSDKERR{SDKERR_SUCCESS};
    const uint32_t result = SetAudioEncoding();
    return refusal ? refusal : result;
}

uint32_t NMXAdaptor::EnableAudioDownstream(bool enable) {
    LOG(Info) << "EnableAudioDownstream enable:" << enable;
    return Nmx(1).Call(&ISRTCEngine::MuteAllRemoteAudio, !enable).Raw();
}

tagSDKERR NMXAdaptor::SetAudioLowLatency(uint32_t enable) {
    return Nmx().SendParams({{"experimental.audio.low_latency", enable}});
}

void NMXAdaptor::SetAudioRouteMode(uint32_t mode) {
    LOG(Info) << "nmx set rote mode: " << mode;
    Nmx().Call(&ISRTCEngine::setAudioRouteMode, mode);
}

tagSDKERR NMXAdaptor::RtcSetBypassSystemAPOS() {
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::setBypassSystemAPOS).Trace("setBypassSystemAPOS called");
}

// ---- The computer's sound ----

tagSDKERR NMXAdaptor::RtcSetShareComputerSound(bool enable) {
    LOG(Info) << "enabled = " << enable;
    NmxSettings::Get().isComputerSoundShared = enable;
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::setShareComputerSound, enable).LogFailure();
}
bool NMXAdaptor::RtcGetShareComputerSound() {
    const NmxSettings& settings = NmxSettings::Get();
    return settings.isComputerSoundShared || settings.mixing.isSentWithoutMic;
}
void NMXAdaptor::SetAudioMixState(bool enable) {
    if (Nmx()) NmxSettings::Get().mixing.isSentWithoutMic = enable;
}

tagSDKERR NMXAdaptor::RtcEnableAudioShare(bool enable) {
    return Nmx(SDKERR_INVALID_ARGUMENT)
        .Call(&ISRTCEngine::enableAudioShare, enable)
        .Trace("RtcEnableAudioShare called. enable: %u", enable)
        .ReportFailure("rtc RtcEnableAudioShare");
}

tagSDKERR NMXAdaptor::RtcSetAudioForcedForwarding(bool enable) {
    LOG(Info) << "enabled = " << enable;
    return Nmx()
        .Call(&ISRTCEngine::setAudioForcedForwarding,
              enable && !NmxSettings::Get().isForcedForwardingDisabled)
        .LogFailure();
}
void NMXAdaptor::SetDisableAudioForceForwording(uint32_t disable) {
    LOG_VALUES(Info, disable);
    NmxSettings::Get().isForcedForwardingDisabled = disable != 0;
}

// ---- Measuring ----

void NMXAdaptor::ConfigAudioFrequencyParam(uint32_t enable, uint32_t period, const std::string& folder) {
    const auto engine = StartedNmx();
    if (!engine) {
        LOG(Info) << "not init, failed";
        return;
    }
    engine.Call(&ISRTCEngine::configAudioFrequency, enable != 0, period, folder.c_str())
        .Trace("ConfigAudioFrequencyParam called. enable: %u, period: %u, filePath: %s", enable, period,
               LogStream::FilterWord(folder).c_str());
}

tagSDKERR NMXAdaptor::ExtractAudioEMB(uint32_t first, uint32_t second) {
    return Nmx(SDKERR_INVALID_ARGUMENT)
        .Call(&ISRTCEngine::ExtractAudioEMB, 0, first, second)
        .ReportFailure("ExtractAudioEMB ");
}
