/*
 * Starts the library, applies the application's settings for logs, name, CPU level and uploads,
 * and shuts everything down again. Creating the instance connects the followers; SetInitParam then
 * stores the settings and calls StartLibraries, which needs the log path to be stored already. The
 * log path, the folder for audio frequency data below it and the upload settings depend on each
 * other, so a new path sets up all three anew. A user's stored refusal overrides later requests to
 * upload.
 */
#include "process/ModuleInitializer.h"

#include <cstring>

#include "confctrl/CallConfController.h"
#include "confctrl/record/LocalRecorder.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/MemoryDetect.h"
#include "devicemgr/WakeupAdaptor.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/WatchLevels.h"
#include "oko_confctrl/confctrl.h"
#include "oko_os_adapter/vesk.h"
#include "oko_track.h"
#include "process/ConfFollower.h"
#include "process/ConfShareFollower.h"
#include "process/MediaFollower.h"
#include "process/UsageContext.h"
#include "qvo/capi/display_records.h"
#include "qvo/login_events.h"
#include "qvo_utils/log_business.h"
#include "qvo_utils/private_manager.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "telemetry/UtEventNotify.h"
#include "told/UIDispatcher.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/PublicUtil.h"
#include "util/TimedStep.h"
#include "util/UserDisk.h"

#ifndef QVO_BUILD_ID
// Used if the build sets no id: the time at which this source file was compiled. It does not
// change when only other sources are compiled anew.
#define QVO_BUILD_ID __DATE__ " " __TIME__
#endif

namespace {

// The key under which SetUploadKeyLog stores the user's choice and HasRefusedUpload reads it. With
// another key, refusals stored earlier would no longer be found.
constexpr char kUploadKeyLogChoice[] = "UPLOAD_KEY_LOG_SWITCH_USER_CONFIG";
constexpr int kLogFileKb = 5120;

/// Whether the user has refused that logs are uploaded. The sound tells more than a log, so it is refused
/// too.
bool HasRefusedUpload() {
    // Without a stored choice nothing is refused. A stored "0" is a refusal, and so is a text that
    // does not start with a number, because atoi returns 0 for it; "1" is not.
    std::string choice;
    return commonutil::CommonUtilPrivateManager::getInst().queryConfigInfoByKey(kUploadKeyLogChoice,
                                                                                choice) &&
           std::atoi(choice.c_str()) == 0;
}

std::string MaskedName(const char* name) {
    return PublicUtil::MaskString(name, PublicUtil::MASK_AFTER_FIRST);
}

}  // namespace

ModuleInitializer& ModuleInitializer::GetInstance() {
    static auto& instance = *new ModuleInitializer;
    return instance;
}

ModuleInitializer::ModuleInitializer() {
    UIDispatcher::GetInstance();  // has to exist before the other objects send notifications
    SipRegister::GetInstance();
    ConnectUsageEvents();
    // The followers are registered before the factory's Init, so that whatever is reported from
    // then on finds them in place.
    ConnectFollower();
    ConnectShareFollower();
    ConnectMediaFollower();
    GetConfFactory()->Init();
    LOG(Info) << "module initial";
}

// `initParam` must not be null. The flags, version and system name are stored before the log path
// is checked, so they stay set even if this returns an error.
int ModuleInitializer::SetInitParam(const tagQvoConfInitParam* initParam) {
    LOG(Info) << "terminal type:" << initParam->terminal_type;
    PublicUtil::SetPlatformType(0);
    PublicUtil::InitParamFlags flags{};
    // memcpy copies as many bytes as `flags.values` has. If the two arrays ever differ in size,
    // the build stops here instead of the copy reading too far or leaving flags out.
    static_assert(sizeof flags.values == sizeof initParam->init_flags);
    std::memcpy(flags.values.data(), initParam->init_flags, sizeof flags.values);
    const PublicUtil::InitParamFlags before = PublicUtil::GetInitParamFlags();
    // The application may have set these two before, by functions of their own. So earlier values are kept.
    for (const size_t flag : {flags.kHardCodecForced, flags.kH265Disabled}) {
        // This call can switch the two flags on but not off: 1 before and 0 now gives 1.
        flags.values[flag] |= before.values[flag];
    }
    PublicUtil::SetInitParamFlags(flags);

    Settings& settings = GetSettings();
    settings.appVersion = initParam->app_version;
    settings.osName = initParam->os_name;
    m_isRtcUsed = initParam->rtc_engine_enabled != 0;
    const std::string logPath = initParam->log_path;
    if (logPath.empty()) {
        LOG(Error) << "param error";
        return SDKERR_INVALID_ARGUMENT;
    }
    if (!commonutil::LogBusiness::SetLogPath(logPath)) {
        LOG(Error) << "log folder cannot be written to, or other accounts can change it";
        return SDKERR_FAILED;
    }
    // Stored only once the folder is accepted, so a refused path never gets into the settings.
    // StartLibraries reads it from there.
    settings.logPath = logPath;
    return StartLibraries(*initParam);
}

int ModuleInitializer::StartLibraries(const tagQvoConfInitParam& initParam) {
    constexpr char kOperation[] = "ConfSDKInterfaceImpl::SetInitParam";
    const MemoryDetect memoryLog;  // the constructor logs how much memory there is
    const std::string& logPath = GetSettings().logPath;

    // The engines and the conference control get their log settings before they are initialised,
    // so that the start itself is logged in the right place.
    NMXAdaptor::RtcSetLogParam(logPath, static_cast<int32_t>(initParam.log_level));
    {
        // The braces end the life of `step` right after this call, so that the following steps are
        // not counted in.
        const TimedStep step(kOperation, "RtcSetConfigFilePath");
        NMXAdaptor::RtcSetConfigFilePath(initParam.config_file_path);
    }
    if (initParam.rtc_engine_enabled == 1) {
        RTCAdaptor::RtcSetLogParam(logPath, initParam.rtc_log_path);
        RTCAdaptor::RtcSetConfigFilePath(initParam.config_file_path);
    }
    oko_confctrl_log_config(initParam.log_level, kLogFileKb, 1, logPath.c_str());
    {
        const TimedStep step(kOperation, "RtcSetTerminalParam");
        // The sizes are those of the whole arrays, not of the texts. If the fields became
        // pointers, sizeof would give the size of a pointer instead.
        const auto tell = [&](auto setTerminalParam) {
            setTerminalParam(initParam.os_name, sizeof initParam.os_name, initParam.app_version,
                             sizeof initParam.app_version);
        };
        tell(&NMXAdaptor::RtcSetTerminalParam);
        tell(&RTCAdaptor::RtcSetTerminalParam);
    }
    // Skipped if the library is already marked as initialised. The steps after this block run on
    // each call.
    if (!GetSettings().isInitialised) {
        LOG(Info) << "build at version: " << QVO_VERSION << ", " << QVO_BUILD_ID
                  << ", time zone: " << PublicUtil::FormatTime(VESK_GetSystemTime(), "%Z %z");
        CallConfController::GetInstance();
        UtEventNotify::StartUtEvent("ut_index_init_call_failed");
    }
    DeviceManager::GetInstance().Init();
    NMXAdaptor::NMXInit(initParam.nmx_init_text, initParam.nmx_init_flag);
    {
        const TimedStep step(kOperation, "oko_confctrl_init");
        // A failure ends the start: no notifications are registered, the audio folder is not made,
        // and the caller gets the code as it is.
        if (const int result = oko_confctrl_init(); result != 0) {
            LOG(Error) << "oko_confctrl_init failed";
            return result;
        }
    }
    {
        const TimedStep step(kOperation, "oko_confctrl_register_process_notifiy");
        oko_confctrl_register_process_notifiy(&MsgCenter::OnOkoConfctrlNotify);
    }
    {
        const TimedStep step(kOperation, "GenerateUploadAudioFrequencyFolder");
        GenerateUploadAudioFrequencyFolder();
    }
    UtEventNotify::InitCfgNotifyCallback();
    return SDKERR_SUCCESS;
}

// Goes from the top down: first the conference, then the factory, the devices and files, and last
// the engines. If an engine fails to end, its code is returned at once and the steps after it do
// not run.
int ModuleInitializer::UnInit() {
    ConfFactory& factory = *GetConfFactory();
    if (factory.IsInConf()) factory.LeaveConfEx(QVO_LEAVE_CONF, 0);
    factory.Close();  // before the lower libraries end
    DeviceManager::GetInstance().UnInit();
    // Recordings and other writes to the disk are finished while the libraries below still run.
    LocalRecorder::WaitForFiles(true);
    UserDisk::WaitUntilDone();
    Track_ConfigKeyLogSwitch(0);
    oko_confctrl_uninit();
    LOG(Info) << "oko_confctrl_uninit ok";
    const tagSDKERR nmxResult = NMXAdaptor::NMXUnInit();
    LOG(Info) << "NMXUnInit ok";
    if (nmxResult != SDKERR_SUCCESS) return nmxResult;
    const tagSDKERR rtcResult = RTCAdaptor::RTCUnInit();
    LOG(Info) << "RTCUnInit ok";
    if (rtcResult != SDKERR_SUCCESS) return rtcResult;
    WakeupAdaptor::WakeupUnInit();
    return SDKERR_SUCCESS;
}

// The parameter is ignored; the type is 0, as in SetInitParam.
int ModuleInitializer::SetPlatformType(const tagQvoConfInitParam*) {
    PublicUtil::SetPlatformType(0);
    return SDKERR_SUCCESS;
}

// Changes nothing if the folder is refused. Otherwise each library is told the new path, with the
// same file size as at the start.
bool ModuleInitializer::SetLogPath(const std::string& path, tagLoggerLevel level) {
    if (!commonutil::LogBusiness::SetLogPath(path)) {
        LOG(Error) << "log folder cannot be written to, or other accounts can change it";
        return false;
    }
    GetSettings().logPath = path;
    NMXAdaptor::RtcSetLogParam(path, level);
    oko_confctrl_log_config(level, kLogFileKb, 1, path.c_str());
    if (m_isRtcUsed) RTCAdaptor::RTCUpdateLogPath(path);
    // The folder lies below the log path, so it has to be made anew before the next call, which
    // passes it to the engine along with the current upload setting.
    GenerateUploadAudioFrequencyFolder();
    SetUploadAudioFrequency(GetSettings().uploadAudioFrequency, m_uploadAudioFrequencyPeriod);
    return true;
}

void ModuleInitializer::SetCpuLevel(tagCPU_LEVEL level) {
    LOG(Info) << "set cpu level: " << level;
    OkoSetGlobalInt32Cfg(CFG_CPU_LEVEL, level);
    NMXAdaptor::RtcSetCpuLevel(level);
    // The recorder gets the result of CpuLevelInUse, not `level` itself, so it is asked for after
    // the new level is stored.
    LocalRecorder::SetCpuLevel(CpuLevelInUse());
}

void ModuleInitializer::SetSelfConfName(const tagQvoNameInfo* nameInfo) {
    if (!nameInfo) {
        LOG(Error) << "nameInfo is null";
        return;
    }
    LOG(Info) << "noSensitiveConfName = " << MaskedName(nameInfo->confName)
              << ", noSensitiveAliasCN = " << MaskedName(nameInfo->aliasCN)
              << ", noSensitiveAliasEN = " << MaskedName(nameInfo->aliasEN);
    // An empty name keeps the current one and sends no event. The aliases below are set in any
    // case, so an empty alias replaces an earlier one.
    if (const char* name = nameInfo->confName; *name) {
        LOG(Info) << "nickname:" << commonutil::CommonUtilPrivateManager::getInst().FilterWord(name);
        SetCfgText(CFG_SELF_NAME, name);
        oko_confctrl_set_local_confname(name);  // a rename in a conference sets only the configured name
        GetSettings().selfConfName = name;
        CurrentWishes().ownName.reset();  // the user has chosen a new one
        // The length leaves out the terminating zero, unlike that of the event in
        // SetUploadAudioFrequency.
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_SELF_NAME, 0, 0, name,
                                                  static_cast<int>(strlen(name)));
    }
    SetCfgText(CFG_SELF_ALIAS_CN, nameInfo->aliasCN);
    SetCfgText(CFG_SELF_ALIAS_EN, nameInfo->aliasEN);
}

// A choice by the user is stored and applied; any other request gives way to a stored refusal.
// After a call with (0, 1), a call with (1, 0) still ends with 0, until the user allows the upload
// with (1, 1).
void ModuleInitializer::SetUploadKeyLog(uint32_t isUpload, uint32_t isUserConfig) {
    LOG(Info) << "isUpload: " << isUpload << ", isUserConfig: " << isUserConfig;
    if (isUserConfig) {
        auto& store = commonutil::CommonUtilPrivateManager::getInst();
        // If storing fails, the choice still applies now, but a later request will not find it.
        if (!store.addConfigInfo(kUploadKeyLogChoice, std::to_string(isUpload)))
            LOG(Error) << "error to save db";
        // A refusal also stops the upload of sound. Allowing logs again does not restart it.
        if (!isUpload) SetUploadAudioFrequency(0, 0);
    } else if (HasRefusedUpload()) {
        LOG(Info) << "user config in db false, set false";
        isUpload = 0;
    }
    GetSettings().isKeyLogUploaded = isUpload != 0;
    Track_ConfigKeyLogSwitch(isUpload != 0);
}

void ModuleInitializer::SetUploadAudioFrequency(uint32_t isUpload, uint32_t period) {
    constexpr uint32_t kDefaultPeriod = 300;

    if (isUpload && HasRefusedUpload()) {
        LOG(Info) << "user config in db false, set false";
        isUpload = 0;
    }
    // A reference into the settings, so the assignment below stores the new value. An equal value
    // is only logged, not skipped, because the folder or the period may have changed.
    uint32_t& current = GetSettings().uploadAudioFrequency;
    if (isUpload == current) LOG(Info) << "upload value is same";
    LOG(Info) << "isUpload: " << isUpload << ", period: " << period;
    current = isUpload;
    // A period of 0 stands for the default of 300.
    m_uploadAudioFrequencyPeriod = period ? period : kDefaultPeriod;
    if (isUpload) {
        LOG(Info) << "upload audio frequency path: " << path::LoggedName(m_uploadAudioFrequencyFolder)
                  << "; period: " << m_uploadAudioFrequencyPeriod;
        NMXAdaptor::ConfigAudioFrequencyParam(isUpload, m_uploadAudioFrequencyPeriod,
                                              m_uploadAudioFrequencyFolder);
    } else {
        NMXAdaptor::ConfigAudioFrequencyParam(0, 0, "");
    }
    // Sent for both on and off, with the folder in either case. The length counts the terminating
    // zero.
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_UPLOAD_AUDIO_FREQUENCY, static_cast<int>(isUpload),
                                              0, m_uploadAudioFrequencyFolder.c_str(),
                                              static_cast<int>(m_uploadAudioFrequencyFolder.size() + 1));
}

void ModuleInitializer::GenerateUploadAudioFrequencyFolder() {
    // Only the user's account may read the folder, because it contains the user's sound.
    constexpr uint32_t kMode = 0700;

    const std::string folder =
        path::Join(path::Join(GetSettings().logPath, "sdk_abstract_log"), "audio_frequency");
    if (!path::MakeFolder(folder, kMode)) {
        LOG(Error) << "mkdir failed: " << VESK_GetLastErr();
        return;
    }
    // Set only when the folder exists. If making it fails, the earlier folder stays in use.
    m_uploadAudioFrequencyFolder = folder;
}
