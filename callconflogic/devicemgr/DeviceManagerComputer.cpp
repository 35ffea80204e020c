// DeviceManager: the type of this computer, and settings that depend on it.

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "devicemgr/DeviceManager.h"
#include "devicemgr/SpecialDeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/sdk/device_records.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"

// Turns what is known about the computer into engine switches and global configuration values. A
// hardware record and a text of rules both end in ApplySpecialDevice, so they may arrive in either
// order, and the switches are set again from what SpecialDeviceManager holds at that moment. The
// client type is kept in m_winClientType and read through GetWinClientType, which may answer
// differently for a remote session. PublishComputer reads the client type and the render bus rule
// when it is called; SetWinClientType alone does not publish.
void DeviceManager::DeviceHardWareChanged(const tagVeskDeviceInfo& info) {
    DeviceModelChanged(std::string(copying::TextOf(info.deviceModel)));
    SpecialDeviceManager::GetInstance().DeviceHardWareChanged(info);
    ApplySpecialDevice();
}

void DeviceManager::DeviceModelChanged(const std::string& model) {
    LOG(Info) << "device model changed from:" << m_deviceModel << " to: " << model
              << " m_bFirstDeviceModelChanged:" << m_bFirstDeviceModelChanged;
    // The member holds the new model before the report below, because the filter for sound device
    // types is matched against m_deviceModel.
    const std::string oldModel = std::exchange(m_deviceModel, model);
    // The first call only records the model. Later calls report the sound devices again if the
    // model is not empty and differs from the old one.
    if (std::exchange(m_bFirstDeviceModelChanged, false)) return;
    if (!model.empty() && model != oldModel) ReportSoundDeviceAttributes();
}

void DeviceManager::SetSpecialCapbilityConfig(const std::string& config) {
    SpecialDeviceManager::GetInstance().buildWithJson(config);
    ApplySpecialDevice();
}

void DeviceManager::ApplySpecialDevice() {
    constexpr uint32_t kByDevice = 1;
    std::string judge;
    SpecialDeviceManager::GetInstance().IsSpecialDevice(QVO_SPECIAL_DEVICE_VIDEO_H264_HARDWARE, judge);
    // Only the text "true" turns the switch on. The empty text that judge starts with turns it
    // off, whereas camera 2 falls back to the configuration.
    NMXAdaptor::SetH264HWSwitch(judge == "true", kByDevice);
    EnableCamera2OfCfg();
}

void DeviceManager::EnableCamera2OfCfg() {
    std::string judge;
    if (SpecialDeviceManager::GetInstance().IsSpecialDevice(QVO_SPECIAL_DEVICE_CAMERA2, judge)) {
        NMXAdaptor::EnableCamera2(judge == "true");
    } else {
        LOG(Info) << "not found enableCamera2 judge special.";
        NMXAdaptor::EnableCamera2(Cfg(CFG_CAMERA2, 1) != 0);
    }
}

bool DeviceManager::JudgeSpecialDevice(uint32_t business, tagCPU_LEVEL* cpuLevel) {
    static constexpr std::pair<std::string_view, tagCPU_LEVEL> kLevels[] = {
        {"high", CPU_LEVEL_HIGH}, {"middle", CPU_LEVEL_MIDDLE}, {"low", CPU_LEVEL_LOW}};
    LOG(Info) << "GetSpecialDeviceCpuLevel with type " << business;
    std::string judge;
    // Without a rule *cpuLevel is not written, so the caller must initialise it. A rule with an
    // unknown word sets it to CPU_LEVEL_NONE and also gives false.
    if (!SpecialDeviceManager::GetInstance().IsSpecialDevice(business, judge)) return false;
    const auto* level = std::ranges::find(kLevels, judge, [](const auto& row) { return row.first; });
    const bool isValidLevel = level != std::end(kLevels);
    if (!isValidLevel) LOG(Error) << "json config with wrong string";
    *cpuLevel = isValidLevel ? level->second : CPU_LEVEL_NONE;
    LOG(Info) << "GetSpecialDeviceCpuLevel result support:" << isValidLevel << " level:" << *cpuLevel;
    return isValidLevel;
}

QVOSDK::tagWinClientType DeviceManager::GetWinClientType() {
    // An unknown type is stored as desktop, so a later SetWinClientType with desktop changes
    // nothing and reports no event.
    if (m_winClientType == QVOSDK::WIN_CLIENT_UNKNOWN) m_winClientType = QVOSDK::WIN_CLIENT_DESKTOP;
    // Remote desktop servers set these variables.
    const bool isRemote = getenv("XRDP_SESSION") || getenv("CHROME_REMOTE_DESKTOP_SESSION");
    // The remote session is returned but not stored, and a type other than desktop wins over the
    // environment.
    if (m_winClientType != QVOSDK::WIN_CLIENT_DESKTOP || !isRemote) return m_winClientType;
    LOG(Info) << "RDP";
    return QVOSDK::WIN_CLIENT_REMOTE_SESSION;
}

void DeviceManager::SetWinClientType(QVOSDK::tagWinClientType winClientType) {
    // Once one of these two virtual types is set, later calls cannot replace it.
    const bool isFixed = m_winClientType == QVOSDK::WIN_CLIENT_VIRTUAL_DESKTOP ||
                         m_winClientType == QVOSDK::WIN_CLIENT_VIRTUAL_APPLICATION;
    if (isFixed || winClientType == m_winClientType) return;
    m_winClientType = winClientType;
    UtEventNotify::AddUtEventWinClientType(winClientType);
    LOG(Info) << "WinClientType: " << winClientType;
}

void DeviceManager::PublishComputer() {
    constexpr int32_t kLastKnown = 3;
    const int32_t client = GetWinClientType();
    const bool isKnown = client >= 0 && client <= kLastKnown;
    if (!isKnown) LOG(Error) << "error type :" << client;
    OkoSetGlobalInt32Cfg(CFG_CLIENT_TYPE, isKnown ? client : 1);

    constexpr uint32_t kRenderBus = 16;
    tagCPU_LEVEL level = CPU_LEVEL_NONE;
    const bool isSupported = JudgeSpecialDevice(kRenderBus, &level);
    LOG(Info) << "judge special device render bus support:" << isSupported << " level:" << level;
    // "middle" gives support 1 and type 1, "low" gives 1 and 0, and "high" gives 0 and 2. Without
    // a valid rule both are 0.
    OkoSetGlobalInt32Cfg(CFG_RENDER_BUS_SUPPORT, isSupported && level != CPU_LEVEL_HIGH);
    const int32_t type = level == CPU_LEVEL_MIDDLE ? 1 : level == CPU_LEVEL_HIGH ? 2 : 0;
    OkoSetGlobalInt32Cfg(CFG_RENDER_BUS_TYPE, isSupported ? type : 0);
}
