// NMXAdaptor: the user's computer, and values for telemetry.

#include <utility>

#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxSettings.h"
#include "qvo/capi/client_records.h"
#include "qvo/capi/media_records.h"
#include "util/Copy.h"
#include "util/Log.h"

using namespace sorvik::nmx;

// ---- Telemetry ----

tagSDKERR NMXAdaptor::RtcSetUTPublicParam(const tagQvoUtilPublicParam& param) {
    const auto engine = Nmx();
    // An empty accessSubtype ends the call just as a missing engine does, before a record is built
    // or sent.
    if (!engine || !param.accessSubtype[0]) {
        LOG(Error) << "m_pRtcEngine is null";
        return SDKERR_FAILED;
    }
    SRTCUtPublicParam engineRecord{};
    // The four results are added rather than joined with ||, so every copy runs and one test
    // covers them all. A sum other than 0 ends the call before the engine sees a partly filled
    // record.
    if (CopyText(engineRecord.accessSubType, param.accessSubtype) +
            CopyText(engineRecord.text2, param.text2) + CopyText(engineRecord.access, param.access) +
            CopyText(engineRecord.client, "native-ZR") !=
        0) {
        return SDKERR_FAILED;
    }
    engine->setUtPublicParam(&engineRecord);
    // The sub type reaches the engine twice: inside the record, and here on its own from the
    // record's copy.
    engine->setAccessSubType(engineRecord.accessSubType);
    return SDKERR_SUCCESS;
}

void NMXAdaptor::RtcSetDotServerTime() {
    uint64_t serverUtcTime = 0;
    uint64_t baseTime = 0;
    // Both numbers start at 0, so zeros go to the engine if this call leaves them unwritten.
    Track_GetServerUtcTimeAndBaseTime(&serverUtcTime, &baseTime);
    Nmx().Call(&ISRTCEngine::setServerUtcTime, serverUtcTime, baseTime);
    LOG(Info) << "setSetverUtcTime  serverUtcTime = " << serverUtcTime << ", baseTime = " << baseTime;
}

void NMXAdaptor::SetTrackInfo(const tagTrackInfo& info) {
    Nmx().Call(&ISRTCEngine::setTrackInfo, &info);
}

void NMXAdaptor::SetMediaDotConfig(uint32_t first, uint32_t second, uint32_t third) {
    Nmx().Call(&ISRTCEngine::setMediaDotConfig, first, second, third);
}

void NMXAdaptor::SetEnableCHRParam(uint32_t enabled) {
    Nmx()
        .Call(&ISRTCEngine::setEnableCHRParam, enabled != 0)
        .Trace("SetEnableCHRParam. enabled: %u", enabled);
}

void NMXAdaptor::SetStoredOption(uint32_t option) {
    // std::exchange stores the new option and returns the old one. With 2 stored, another 2 stops
    // here, while 3 is stored and sent on.
    if (std::exchange(NmxSettings::Get().storedOption, option) == option) return;
    StartedNmx().Call(&ISRTCEngine::setStoredOption, 0, option);
}

// ---- The computer ----

void NMXAdaptor::RtcSetCpuLevel(int32_t level) {
    LOG(Info) << "cpuLevel = " << level;
    // The level is only stored. Nothing goes to the engine until a method that reads it runs, such
    // as GetEnableH265.
    NmxSettings::Get().cpuLevel = level;
}
int32_t NMXAdaptor::RtcGetCpuLevel() {
    return NmxSettings::Get().cpuLevel;
}

void NMXAdaptor::SetCpuAndPcInfo(const tagQvoCpuAndPcParam& info) {
    // The settings keep the record even if there is no engine to receive it.
    NmxSettings::Get().cpuAndPcInfo = info;
    SRTCCpuAndPcInfo engineRecord{};
    COPY_FIELDS(engineRecord, info, coreCount, reserved1, uiCpuFrequency, cpuInfo, pcInfo);
    Nmx().Call(&ISRTCEngine::setCpuAndPcInfo, &engineRecord);
}

void NMXAdaptor::CpuAutoControlResult(int32_t result) {
    Nmx()
        .SendParams({{"media.cpu.auto_control", result}})
        .Trace("SetCpuAutoContrlResult. result: %d", result);
}

void NMXAdaptor::SetAuxCpuAutoControl(uint32_t isRaise) {
    Nmx().Call(&ISRTCEngine::setAuxCpuAutoControl, isRaise);
}

uint32_t NMXAdaptor::GetSystemInfo(tagGlobalSysInfo* info) {
    const auto engine = Nmx();
    // Without an engine the answer is 1 and info stays untouched. A 0 says only that the engine
    // was asked.
    if (!engine) return 1;
    engine->getSystemInfo(info);
    return 0;
}

tagSDKERR NMXAdaptor::ReportDeviceStatus(const SRTCDeviceStatus& status) {
    return Nmx()
        .Call(&ISRTCEngine::reportDeviceStatus, &status)
        .LogFailure("report device status error, rtcRet : ");
}

void NMXAdaptor::RtcUpdateDevicdGuid(const tagVeskDeviceInfo& info) {
    // Only the GUID passes through FilterWord. The other fields are logged as they come.
    LOG(Info) << "deviceGuid = " << LogStream::FilterWord(copying::TextOf(info.deviceGuid))
              << ", osName = " << copying::TextOf(info.osName)
              << ", osVersion = " << copying::TextOf(info.osVersion)
              << ", brand = " << copying::TextOf(info.brand)
              << ", thirdAppVersion = " << copying::TextOf(info.thirdAppVersion);
    Nmx().Call(&ISRTCEngine::setTerminalInfo, &info);
}

int32_t NMXAdaptor::GetRecvCheckErrDataNum() {
    const auto engine = Nmx();
    // A caller cannot tell a missing engine from a count of 0.
    return engine ? engine->getRecvCheckErrDataNum() : 0;
}
