// Start and end of the library, and where its files lie.

#include <cstdio>
#include <random>

#include "confctrl/record/LocalRecorder.h"
#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/WakeupAdaptor.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_httptrans.h"
#include "process/ModuleInitializer.h"
#include "qvo_utils/common_util.h"
#include "qvo_utils/log_business.h"
#include "qvo_utils/private_manager.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "telemetry/UtEventNotify.h"
#include "told/JoinReports.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/Path.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"
#include "util/TimedStep.h"
#include "util/UserDisk.h"

namespace {

/// Keeps a path. Null is refused.
template <size_t N>
int KeepPath(char (&field)[N], const char* path,
             std::source_location where = std::source_location::current()) {
    if (!path) return SDKERR_FAILED;
    LOG_AT(where, Info) << "fileName: " << path::LoggedName(path);
    return CopyText(field, path, where);
}

/// For an application that gives this computer no id. The servers should find the same one in each
/// conference, so it is kept among the user's settings.
std::string OwnDeviceGuid() {
    char made[33];
    std::random_device random;
    snprintf(made, sizeof made, "%08x%08x%08x%08x", random(), random(), random(), random());
    const auto find = [guid = std::string(made)] {
        constexpr char kKey[] = "deviceGuid";
        auto& settings = commonutil::CommonUtilPrivateManager::getInst();
        std::string kept;
        settings.queryConfigInfoByKey(kKey, kept);
        if (kept.empty()) settings.addConfigInfo(kKey, guid);
        return kept.empty() ? guid : kept;
    };
    return UserDisk::Ask(find).value_or(made);
}

ModuleInitializer::ModelPaths& ModelPaths() {
    return ModuleInitializer::GetInstance().modelPaths;
}

}  // namespace

// ---- Start and end ----

int ConfSDKInterfaceImpl::SetInitParam(const tagQvoConfInitParam* initParam) {
    constexpr char kOperation[] = "ConfSDKInterfaceImpl::SetInitParam";
    StartTimeTaken(TimedStep::kCategory, kOperation);

    const std::string logPath = initParam->log_path;
    if (!logPath.empty()) commonutil::LogBusiness::DeleteOldVersionLogFiles(logPath);
    LOG(Info) << " logpath : " << PublicUtil::MaskString(logPath, PublicUtil::MASK_MIDDLE);
    LOG(Info) << " conf_logic builded in " << __DATE__ << ", " << __TIME__;

    auto& util = commonutil::CommonUtil::getInst();
    // Without this function, the settings stay in the home folder.
    const auto move = &commonutil::CommonUtil::MoveUserDataPath;
    // The library uses a folder of its own, because the application may have a "config.db" too.
    if (move && *initParam->config_file_path) {
        (util.*move)(path::Join(initParam->config_file_path, "qvo_conf"));
    }
    const std::string deviceGuid = *initParam->device_guid ? initParam->device_guid : OwnDeviceGuid();
    util.SetDeviceGuid(deviceGuid);
    DeviceManager& devices = DeviceManager::GetInstance();
    devices.SetRingPath(initParam->ring_path);
    LOG(Info) << " DeviceManager::GetInst().SetRingPath done ";
    devices.SetDefPicPath(initParam->picture_path);
    NMXAdaptor::RtcSetInitParamString(deviceGuid);
    NMXAdaptor::RtcSetDefPicPath(initParam->picture_path);
    RTCAdaptor::RtcSetDefPicPath(initParam->picture_path);
    const char* appInfo = *initParam->app_info ? initParam->app_info : initParam->app_version;
    NMXAdaptor::RtcSetAppInfo(appInfo);
    RTCAdaptor::RtcSetAppInfo(appInfo);
    LOG(Info) << " DeviceManager::GetInst().SetDefPicPath(initParam->picture_path) done ";

    // The next steps follow whatever the result is.
    const int result = ModuleInitializer::GetInstance().SetInitParam(initParam);
    {
        const TimedStep step(kOperation, "oko_http_update_config_file_path");
        const auto addressInLibrary = reinterpret_cast<const void*>(&ConfSDKInterfaceImpl::SetInitParam);
        const std::string folder = commonutil::CommonUtil::GetModulePath(addressInLibrary);
        oko_http_update_config_file_path(path::WithSeparator(folder).c_str(), logPath.c_str());
    }
    AnonymousJoinConf::GetInstance().SetInitParamString(initParam->config_file_path);
    LOG(Info) << " AnonymousJoinConf::getInst().SetCacheDataPath done ";
    {
        const TimedStep step(kOperation, "IConfFactory::GetInst");
        GetConfFactory()->SetServerMultiPicType(initParam->server_multi_pic_type);
    }
    FinishTimeTaken(TimedStep::kCategory, kOperation);
    if (result == SDKERR_SUCCESS) ModuleInitializer::GetInstance().MarkInitialised();
    return result;
}

int ConfSDKInterfaceImpl::Uninit() {
    LOG(Info) << "start";
    CallOkoWrapper::ClearAllParam();
    LOG(Info) << "start 1";
    ModuleInitializer::GetInstance().UnInit();
    LOG(Info) << "start 2";
    MsgMainThreadMgr::GetInstance().Stop();
    LOG(Info) << "start 3";
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetPlatformType(const tagQvoConfInitParam* initParam) {
    LOG(Info) << "platform is " << initParam->terminal_type;
    return ModuleInitializer::GetInstance().SetPlatformType(initParam);
}

int ConfSDKInterfaceImpl::SetUlxInitCallback(QvoNotifyCallback callback) {
    LOG(Info) << "start";
    UIDispatcher::GetInstance().SetUlxInitCallback(reinterpret_cast<void*>(callback));
    return SDKERR_SUCCESS;
}

void ConfSDKInterfaceImpl::SetUiNotifyCallback(QvoNotifyCallback callback) {
    UIDispatcher::GetInstance().SetUiNotifyCallback(callback);
    if (callback) PostToLogic("TellWhatWasMissed", &qvoconflogic::TellWhatWasMissed);
}

// ---- Paths ----

int ConfSDKInterfaceImpl::SetLogPath(const char* logPath, tagLoggerLevel level) {
    if (!logPath || !*logPath) {
        LOG(Error) << "logPath invalid";
        return SDKERR_INVALID_ARGUMENT;
    }
    constexpr size_t kLongestPath = 511;
    const std::string dataConfPath = path::Join(logPath, "dataconf");
    if (dataConfPath.size() > kLongestPath) {
        LOG(Error) << "logPath is too long";
        return SDKERR_FAILED;
    }
    if (!ModuleInitializer::GetInstance().SetLogPath(logPath, level)) return SDKERR_FAILED;
    DataLogicManager::GetInstance().SetLogPath(dataConfPath, level);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetLocalRecordPath(const char* path) {
    if (path) LocalRecorder::SetRecordPath(path);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetBsmodulesPath(const char* path) {
    return path ? KeepPath(ModelPaths().backgroundSegmentation, path) : EINVAL;
}
int ConfSDKInterfaceImpl::SetBsmodulesCpuPath(const char* path) {
    return KeepPath(ModelPaths().backgroundSegmentationCpu, path);
}
int ConfSDKInterfaceImpl::SetSegProcPath(const char* path) {
    return KeepPath(ModelPaths().segmentationProcess, path);
}
int ConfSDKInterfaceImpl::SetSegCoordPath(const char* path) {
    return KeepPath(ModelPaths().segmentationCoordinator, path);
}

int ConfSDKInterfaceImpl::SetSrmodulesPath(const char* path) {
    UtEventNotify::AddUtEventSetSuperResolutionModelPath(path ? path : "");
    if (!path) {
        LOG(Error) << "filePath is null";
        return -1;
    }
    const int result = KeepPath(ModelPaths().superResolution, path);
    DeviceManager::GetInstance().SetSuperResolutionModelPath(path);
    return result;
}

int ConfSDKInterfaceImpl::SetVqaModulesPath(const char* path) {
    if (!path) {
        LOG(Error) << "filePath is null";
        return SDKERR_INVALID_ARGUMENT;
    }
    LOG(Info) << "fileName: " << path::LoggedName(path);
    NMXAdaptor::RtcSetVideoQualityAssessmentModelPath(path);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetVirtualBackGroundProcessModel(const tagQvoVirtualBackgroundModelPaths* paths) {
    NMXAdaptor::SetVirtualBackGroundProcessModel(*paths);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetWakeupModelPath(const char* path) {
    char(&kept)[sizeof ModelPaths().wakeup] = ModelPaths().wakeup;
    if (!path || !*path || strcmp(path, kept) == 0) return SDKERR_FAILED;
    LOG(Info) << "begin init";
    const tagSDKERR result = WakeupAdaptor::WakeupInit(GetSettings().logPath, path);
    LOG(Info) << "end init";
    // After a failure, the same path may be tried again.
    CopyText(kept, result == SDKERR_SUCCESS ? path : "");
    return result;
}
