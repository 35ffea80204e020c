// What the application reports about itself, its computer and its user.

#include <algorithm>

#include "conffactory/ConfFactory.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/HttpUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/attendee_operations.h"
#include "people/ConfInfoRecord.h"
#include "process/ModuleInitializer.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"

// ---- The application ----

int ConfSDKInterfaceImpl::ConfigTlsParam(const tagQvoTlsParam& param) {
    // Only the verify mode is logged; the other TLS parameters are kept out of the log.
    LOG(Info) << "verifyMode: " << param.verifyMode;
    SipRegister::GetInstance().ConfigTlsParam(param);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetClientCapability(const tagQvoSupportCapability* capability) {
    // The field names are listed once and used twice, for the log and for the copy, so that the
    // two cannot drift apart. Each name must exist in both structures. A capability missing from
    // the list is neither logged nor copied, and its field in the server structure stays zero.
    tagCONFCTRL_S_CLIENT_CAPABILITY serverCapability{};
    // clang-format off
#define QVO_CAPABILITIES \
    isSupportCohosts, isSupportInviteSharing, isSupportSwitchGuestAudience, isSupportWaitingRoom, \
    isSupportInviteTurnOnMicrophone, isSupportInviteOpenCamera, isSupportPrivateChat, isSupportClientLocalRecording, \
    isSupportChairmanCloseCamera, isSupportGuestWaiting, isSupportRequestAnnotation, isSupportBreakoutConf, \
    isSupportIvrPlay, isSupportWaitingRoomChat, isSupportNmxInterpret, isSupportRequestLocalRecordAbility, \
    isSupportRequestCloudRecord, isSupportForbidScreenShot, isSupportConfIM, isSupportForbiddenMobileViewShare, \
    isSupportAudienceInterpret, isSupportCustomErrorCode, isSupportVoiceCtrlParticipantView, \
    isSupportEnableWaterMarkInConf, isSupportEnableForbidScreenShotInConf, isSupportParticipantCarouselByServer, \
    isSupportIntelligentVoiceAssistant, isSupportDataGuardAudio, isSupportDataGuardVideo, \
    isSupportModifyCustomInfoInConf, isSupportP2pForPstnNotPlayedLocalRingback, isSupportThirdAudioRecordControl
    // clang-format on
#define QVO_LOG_CAPABILITY(name) << #name ":" << capability->name << ' '
    // For each name in the list, the macro writes the name as text, a colon, the caller's value
    // and a space, for example "isSupportCohosts:" followed by its value.
    LOG(Info) << "" QVO_FOR_EACH(QVO_LOG_CAPABILITY, QVO_CAPABILITIES);
    COPY_FIELDS(serverCapability, *capability, reserved1, QVO_CAPABILITIES);
    return oko_confctrl_set_client_capability(serverCapability);
}

int ConfSDKInterfaceImpl::SetUserSettingInfo(const tagQvoUserSettingParam* userSetting) {
    // Each group of settings has a flag of its own, and its values are read only if that flag is
    // set. A caller can therefore change one group without filling in the others, which keep what
    // was set before.
    if (userSetting->hasMonitorSetting) {
        LOG_VALUES(Info, userSetting->monitorNumber, userSetting->enableDualMonitor);
        PublicUtil::SetDualMonitorInfo(userSetting->monitorNumber, userSetting->enableDualMonitor != 0);
    }
    if (userSetting->hasHowlingSetting) {
        LOG_VALUES(Info, userSetting->enableDeviceHowlingDetection);
        PublicUtil::SetHowlingCheck(userSetting->enableDeviceHowlingDetection != 0);
        // The howling setting goes to two places, PublicUtil and the device manager. Both have to
        // be told, or they would disagree about it.
        DeviceManager::GetInstance().SetHowlingCheck(userSetting->enableDeviceHowlingDetection != 0);
    }
    if (userSetting->hasViewModeSetting) LOG_VALUES(Info, userSetting->defaultViewMode);
    return SDKERR_SUCCESS;
}

void ConfSDKInterfaceImpl::SetTerminalType(const std::string& terminalType) {
    LOG(Info) << "terminalType: " << terminalType;
    NMXAdaptor::SetTerminalType(terminalType);
}

int ConfSDKInterfaceImpl::SetZimtelApp(uint32_t isZimtel) {
    LOG(Info) << "isZimtel: " << isZimtel;
    NMXAdaptor::SetIsZimtelApp(isZimtel);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetUploadKeyLog(uint32_t isUpload, uint32_t isUserConfig) {
    LOG(Info) << "isUpload: " << isUpload << ", isUserConfig: " << isUserConfig;
    ModuleInitializer::GetInstance().SetUploadKeyLog(isUpload, isUserConfig);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetSelfInfo(const tagQvoNameInfo* nameInfo) {
    // Must be read before the next line sets the new name, because the factory is given the old
    // one along with the new ones.
    const std::string previousName = OwnNameInConf();
    ModuleInitializer::GetInstance().SetSelfConfName(nameInfo);
    // A null nameInfo still reaches SetSelfConfName above. Only this step needs the names
    // themselves and is left out.
    if (nameInfo) GetConfFactory()->NoteOwnNames(*nameInfo, previousName);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetLocalLanguage(const char* language) {
    // The null test has to come first, as the second test reads the first character. An empty
    // language is refused as well, so this method cannot blank the stored one.
    if (!language || !*language) return SDKERR_INVALID_ARGUMENT;
    GetSettings().localLanguage = language;
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::AddCorpTrustActionCount(const char* corpTrustAppId) {
    return UtEventNotify::AddUtEventCorpTrustActionCount(corpTrustAppId);
}

// ---- Its network ----

int ConfSDKInterfaceImpl::SetLocalIp(const char* localIp) {
    LOG(Info) << "network changed, network: [" << localIp << "]";
    // localIp may hold several addresses separated by semicolons. The three singletons and the NMX
    // adaptor get the whole text, while the settings keep only the first address.
    OfflineJoin::GetInstance().SetLocalIp(localIp);
    HttpUtil::GetInstance().SetLocalIps(localIp);
    SipRegister::GetInstance().SetLocalIps(localIp);
    // strcspn counts the characters before the first semicolon: "a;b" gives 1 and so "a". Without
    // a semicolon it gives the full length, and the whole text is stored.
    GetSettings().localIp = std::string(localIp, strcspn(localIp, ";"));
    NMXAdaptor::RtcSetLocalIp(localIp);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetUTPublicParam(const tagQvoUtilPublicParam& param) {
    LOG(Info) << "network changed, access: " << param.access << "accessSubType: " << param.accessSubtype;
    return NMXAdaptor::RtcSetUTPublicParam(param);
}

// ---- Usage reports ----

void ConfSDKInterfaceImpl::SetTrackInfo(const tagTrackInfo& info) {
    NMXAdaptor::SetTrackInfo(info);
}

// Despite the broad name, only the tracking information is reset. It is held both in the global
// configuration and by the NMX adaptor, so the same empty value is written to both.
int ConfSDKInterfaceImpl::ResetConfData() {
    LOG(Info) << "Clear";
    const tagTrackInfo emptyInfo{};
    OkoSetGlobalCfg(CFG_TRACK_INFO, &emptyInfo, sizeof emptyInfo);
    NMXAdaptor::SetTrackInfo(emptyInfo);
    return SDKERR_SUCCESS;
}

void ConfSDKInterfaceImpl::DeployDataDotFeq() {
    AuxDataConfMang::GetInstance()->DeployDataDotFeq();
}

// ---- The computer ----

void ConfSDKInterfaceImpl::SetCpuAndPcInfo(const tagQvoCpuAndPcParam& info) {
    // A core count of 0 is taken as no information: the processor stored earlier is kept. The NMX
    // adaptor is still given the structure as it came.
    if (info.coreCount != 0) {
        constexpr float kMegahertzPerGigahertz = 1000;
        // The frequency comes in megahertz and is stored in gigahertz. Dividing as float keeps the
        // fraction, so 2800 becomes 2.8.
        GetSettings().processor = {info.coreCount,
                                   static_cast<float>(info.uiCpuFrequency) / kMegahertzPerGigahertz};
        LOG(Info) << "coreCount: " << info.coreCount << "uiCpuFrequency: " << info.uiCpuFrequency;
    }
    NMXAdaptor::SetCpuAndPcInfo(info);
}

void ConfSDKInterfaceImpl::SetPerformanceIndicatorInfo(const tagGlobalPerformanceIndicatorInfo& info) {
    LOG(Info) << "ACLineStatus: " << info.ACLineStatus << ", BatteryFlag: " << info.BatteryFlag
              << ", PowerMode: " << info.PowerMode << ", BIOSReleaseDate: " << info.BIOSReleaseDate
              << ", BIOSVersion: " << info.BIOSVersion << ", CPUBaseSpeed: " << info.CPUBaseSpeed
              << ", CPUMaxSpeed: " << info.CPUMaxSpeed;
    UtEventNotify::SetPerformanceIndicatorInfo(info);
}

void ConfSDKInterfaceImpl::SetDeviceExtensionInfo(const tagQvoDeviceExtensionInfo& info) {
    LOG(Info) << "accessPointBSSID: " << info.accessPointBSSID;
    // The report carries the id of the running conference, so it is left out when there is none.
    // This method returns nothing, so the result of WithConf is dropped.
    WithConf([&](ConfInfoRecord& detail) {
        return UtEventNotify::AddUtEventDeviceExtensionInfo(detail.confStatus.confId, info.accessPointBSSID);
    });
}

int ConfSDKInterfaceImpl::SetCpuLevel(tagCPU_LEVEL level) {
    ModuleInitializer::GetInstance().SetCpuLevel(level);
    return SDKERR_SUCCESS;
}

// Works in two stages. The level judged from the configuration comes first, and only if that is
// CPU_LEVEL_NONE does the default of the device manager replace it. The result is written before
// it is read, so the caller need not initialise cpuLevel.
int ConfSDKInterfaceImpl::GetCpuLevelFromConfig(tagQvoDeviceInfoForGetCpu* deviceInfo,
                                                tagCPU_LEVEL* cpuLevel) {
    *cpuLevel = DeviceManager::GetInstance().GetCpuLevelAfterConfigJudge(deviceInfo);
    LOG(Info) << "The CpuLevel from config is " << *cpuLevel;
    if (*cpuLevel == CPU_LEVEL_NONE) {
        *cpuLevel = DeviceManager::GetCpuLevelFromConfig(deviceInfo);
        LOG(Info) << "The CpuLevel from default is " << *cpuLevel;
    }
    // Success is returned whichever stage supplied the level, so the caller has to look at
    // cpuLevel itself.
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::GetSpecialDeviceCpuLevel(tagQvoSpecialDeviceBusinessTypeMask type,
                                                   tagCPU_LEVEL& cpuLevel, uint32_t& support) {
    LOG(Info) << "type " << type;
    // The judgement goes into support, and cpuLevel is passed along for the level. The return
    // value is always success, so the caller must read support to learn the answer.
    support = DeviceManager::JudgeSpecialDevice(type, &cpuLevel);
    return SDKERR_SUCCESS;
}

void ConfSDKInterfaceImpl::SetCpuThreshold(uint32_t above, uint32_t belowSlow, uint32_t belowQuick) {
    // Values are limited to 100 before they are narrowed to eight bits. Without the limit, 300
    // would wrap round to 44; with it, the factory gets 100.
    const auto percent = [](uint32_t value) { return static_cast<uint8_t>(std::min(value, 100u)); };
    GetConfFactory()->SetCpuThreshold(percent(above), percent(belowSlow), percent(belowQuick));
}

void ConfSDKInterfaceImpl::SetCpuUsage(uint32_t enable) {
    GetConfFactory()->SetCpuUsage(enable);
}

int ConfSDKInterfaceImpl::GetWinClientType(tagQvoWinClientType* type) {
    LOG(Info) << "in";
    *type = static_cast<tagQvoWinClientType>(DeviceManager::GetInstance().GetWinClientType());
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::GetIsWorkspaceDevice(uint32_t* isWorkspaceDevice) {
    *isWorkspaceDevice = 0;
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::GetAICapability(tagQvoAICapability* capability) {
    LOG(Info) << "in";
    // The device manager's own result is returned, so unlike GetWinClientType this request can
    // report a failure.
    return DeviceManager::GetInstance().GetAICapability(capability);
}
