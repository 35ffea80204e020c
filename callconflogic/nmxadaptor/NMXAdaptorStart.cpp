// NMXAdaptor: the start and the end of the engine. When it has started, it gets the settings that were made
// before.

#include <optional>
#include <string>
#include <utility>

#include "msgcenter/EngineFollower.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxFrameObservers.h"
#include "nmxadaptor/NmxRooms.h"
#include "nmxadaptor/NmxSettings.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_commonlib/string_helper.h"
#include "qvo_utils/private_manager.h"
#include "telemetry/UtEventNotify.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/PublicUtil.h"
#include "util/TimedStep.h"

using namespace sorvik::nmx;
using InitFlags = PublicUtil::InitParamFlags;

namespace {

// Settings reach the engine in two stages. The setters above the start either call the engine
// object, which `RtcSetLogParam` creates, or keep a value in `NmxSettings`. `NMXInit` sends
// switches and callbacks, starts the engine and remembers the arguments if it is refused.
// `WaitNMXInit` repeats a refused start and, the first time it finds the engine ready, sends the
// kept settings through `ConfigNMXAfterInit`. `NMXUnInit` leaves the room, silences the devices
// and puts the settings back to their defaults.
constexpr char kOperation[] = "ConfSDKInterfaceImpl::SetInitParam";

/// Called on a thread of the engine.
void CountMessage(const char* module) {
    constexpr int32_t kMediaEngine = 10;
    // The null check has to come first, because a `string_view` can't be made from a null pointer.
    // Another module name is logged as an error and not counted.
    if (module && std::string_view(module) == "RTC_SDK") return Track_MsgDotCount(kMediaEngine);
    LOG(Error) << "RtcMsgDotCount Parameters Error";
}

void SetSwitches(ISRTCEngine& engine) {
    const auto& flags = PublicUtil::GetInitParamFlags().values;
    engine.setInitSwitchA(flags[InitFlags::kHighResolutionSvc] != 0);
    engine.setInitSwitchB(flags[7] != 0);
    engine.setInitSwitchC(flags[InitFlags::kCamera2] != 0);
    engine.setInitOptions(Cfg(CFG_INIT_OPTION), Cfg(CFG_INIT_OPTION_SWITCH) != 0);
    engine.setInitSwitchD(flags[InitFlags::kHardCodecForced] != 0);
    engine.setInitSwitchE(flags[InitFlags::kH265Disabled] != 0);
}

/// Restores the time limit for the connection to the media server, as the service has last set it.
void RestoreConnectTimeout() {
    std::string text;
    if (!commonutil::CommonUtilPrivateManager::getInst().queryConfigInfoByKey("MRC_CONNECT_TIMEOUT_INTERVAL",
                                                                              text)) {
        return;
    }
    const std::optional<int32_t> seconds = StringHelper::StringToInt(text);
    // With no stored value, or with text that is not a number, the global setting stays as it was.
    if (!seconds) return;
    OkoSetGlobalInt32Cfg(CFG_MRC_CONNECT_TIMEOUT, *seconds);
    LOG(Info) << "get from db, mrcTimeOutSecs: " << *seconds;
}

/// Adds a step of the engine's work to the timed usage event that it belongs to. Any thread.
void AddSubEvent(int (*add)(UtText, UtText), const char* index, const char* subEventName) {
    if (!index || !subEventName) {
        LOG(Error) << "param is null";
        return;
    }
    LOG(Info) << "From nmx, index: " << index << ", subEventName: " << subEventName;
    add(index, subEventName);
}

/// The path and the flag of a start that the engine has refused. It is tried again when the engine is needed.
std::optional<std::pair<std::string, uint32_t>>& RefusedStart() {
    // Never deleted, so no destructor runs at the end of the process while another thread may
    // still use it.
    static auto& start = *new std::optional<std::pair<std::string, uint32_t>>;
    return start;
}

// A step is entered as failed when it starts, and as succeeded by the function below when it
// finishes. A step that never finishes thus leaves only the failed entry.
void AddSubUtEventStartFunc(const char* index, const char* subEventName) {
    AddSubEvent(&UtEventNotify::AddUtSubEventFailed, index, subEventName);
}
void AddSubUtEventFinishFunc(const char* index, const char* subEventName) {
    AddSubEvent(&UtEventNotify::AddUtSubEventSucceeded, index, subEventName);
}

}  // namespace

// ---- Before the start ----

tagSDKERR NMXAdaptor::RtcSetLogParam(const std::string& logPath, int32_t level) {
    if (logPath.empty()) return SDKERR_INVALID_ARGUMENT;
    // The engine object is created here if needed, and `NMXInit` gives up without one, so this
    // call has to come before the start.
    if (!NmxEngine::Get().Create()) return SDKERR_CREATE_ENGINE;
    const TimedStep step(kOperation, "m_pRtcEngine->setLogParam");
    // `param` holds only a pointer into this string, so the string has to live until the engine
    // call is over.
    const std::string folder = path::WithSeparator(path::Join(logPath, "nmx"));
    const SRTCLogParam param{level, folder.c_str()};
    return Nmx()
        .Call(&ISRTCEngine::setLogParam, true, &param)
        .Trace("RtcSetLogParam called. logPath: %s", LogStream::FilterWord(logPath).c_str());
}

tagSDKERR NMXAdaptor::RtcSetConfigFilePath(const std::string& path) {
    return Nmx(SDKERR_INVALID_ARGUMENT)
        .Call(&ISRTCEngine::setConfigFilePath, path.c_str())
        .Trace("RtcSetConfigFilePath called. configFilePath: %s", LogStream::FilterWord(path).c_str());
}

uint32_t NMXAdaptor::RtcSetTerminalParam(const char* first, uint32_t firstSize, const char* second,
                                         uint32_t secondSize) {
    return Nmx(SDKERR_SUCCESS)
        .Call(&ISRTCEngine::setTerminalParam, first, firstSize, second, secondSize)
        .Raw();
}

// Only stored. `NMXInit` copies the device id and the app info into the start parameters, so a
// call after the start changes nothing but the stored value.
void NMXAdaptor::RtcSetInitParamString(const std::string& deviceId) {
    NmxSettings::Get().deviceId = deviceId;
}
void NMXAdaptor::RtcSetAppInfo(const std::string& appInfo) {
    NmxSettings::Get().appInfo = appInfo;
}
// Used by `ConfigNMXAfterInit`, which hands it to `SetDefaultCapture`.
void NMXAdaptor::RtcSetDefPicPath(const std::string& path) {
    NmxSettings::Get().defPicPath = path;
}

void NMXAdaptor::SetTerminalType(const std::string& terminalType) {
    // Stored as well as sent, because `NMXInit` sends the stored value again just before it
    // initializes the engine.
    NmxSettings::Get().terminalType = terminalType;
    Nmx().Call(&ISRTCEngine::setTerminalType, terminalType.c_str());
}

tagSDKERR NMXAdaptor::NMXSetUlxConfig(const std::string& config) {
    LOG(Info) << "config " << config;
    // Waits here until `ConfigNMXAfterInit` takes it out and passes it on.
    NmxSettings::Get().ulxMediaConfig = config;
    return SDKERR_SUCCESS;
}

// ---- The start ----

tagSDKERR NMXAdaptor::NMXInit(const std::string& path, uint32_t flag) {
    NmxEngine& nmx = NmxEngine::Get();
    // This early return leaves `RefusedStart` untouched, so a start without an engine object is
    // not repeated by `WaitNMXInit`.
    if (!nmx.engine) return SDKERR_FAILED;
    const NmxSettings& settings = NmxSettings::Get();
    {
        // The inner blocks limit the life of the step objects, so that the preparation and the
        // start itself are timed apart.
        const TimedStep step(kOperation, "initNMX_before");
        nmx.engine->setUtSubEventCallbacks(&AddSubUtEventStartFunc, &AddSubUtEventFinishFunc);
        SetSwitches(*nmx.engine);
        nmx.engine->setTerminalType(settings.terminalType.c_str());
        nmx.engine->setMsgDotCountCallback(&CountMessage);
        RestoreConnectTimeout();
    }
    LOG(Info) << "m_terminalType: " << settings.terminalType
              << ", deviceId: " << LogStream::FilterWord(settings.deviceId);

    // The braces set the fields that are not filled below to zero.
    SRTCInitParam param{};
    COPY_FIELDS(param, settings, deviceId, appInfo);
    CopyText(param.path, path);
    // The engine learns only whether the flag is zero or not. The full value is kept for a
    // repeated start.
    param.flag = flag != 0;
    uint32_t result = 0;
    {
        const TimedStep step(kOperation, "initNMX");
        result = nmx.engine->initialize(&param, EngineFollower::Get().NmxEvents());
    }
    // Success clears the entry, so a start is repeated only while the last one was refused. If
    // `initialize` returns 5 for path p and flag 1, the pair (p, 1) is kept, and `WaitNMXInit`
    // calls `NMXInit(p, 1)` again.
    RefusedStart() = result ? std::optional(std::pair(path, flag)) : std::nullopt;
    if (result != 0) {
        LOG(Error) << "failed, ret=" << result;
        return ErrorCodeConvert(result);
    }
    EngineFollower::Get().OnNmxStarted();
    TellExternalAudioCapture();
    // Set last: until the two calls above are done, `IsInitFinish` still answers false and
    // `WaitNMXInit` reports that the engine is not ready.
    nmx.isInitFinish = true;
    LOG(Info) << "success";
    return SDKERR_SUCCESS;
}

bool NMXAdaptor::IsInitFinish() {
    return NmxEngine::Get().isInitFinish;
}

// ---- Settings that were made before the start ----

namespace {

void TellNetwork(const NmxSettings& settings) {
    // Empty values are not sent, so they can't replace what the engine already uses.
    if (!settings.networkParams.empty()) {
        Nmx().Call(&ISRTCEngine::setParameters, PublicUtil::JsonToString(settings.networkParams).c_str());
    }
    // Serves both as the index into the stored modes and as the argument that tells the engine
    // which mode is meant.
    constexpr uint32_t kByServer = 3;
    const std::string& transMode = settings.mediaTransModes[kByServer];
    if (!transMode.empty()) Nmx().Call(&ISRTCEngine::setMediaTransMode, transMode.c_str(), kByServer);
}

void EnableFeatures(ISRTCEngine& engine) {
    constexpr uint32_t kStatsInterval = 300;
    constexpr uint32_t kVolumeMode = 3;
    engine.enableFeatureA(true);
    engine.enableFeatureB(true);
    engine.enableFeatureC(true);
    engine.enableFeatureD(true);
    engine.setStatsInterval(kStatsInterval);
    engine.setVolumeIndicationMode(kVolumeMode);
    engine.enableFeatureE(true);
    // The sense is reversed: the switch is on when the value is 0.
    engine.enableInitSwitchF(PublicUtil::GetInitParamFlags().values[2] == 0);
}

void TellSound(ISRTCEngine& engine, NmxSettings& settings) {
    // On a weaker processor the engine is not told about either detection, even if it is on in the
    // settings.
    if (settings.IsStrongCpu()) {
        engine.setEchoDetectConfig(settings.echoDetection.isOn, settings.echoDetection.interval);
        engine.setAnomalySoundDetectConfig(settings.anomalyDetection.isOn,
                                           settings.anomalyDetection.interval);
    }
    // The engine counts model types from 1 and the container from 0. With two models, type 1 reads
    // `audioModels[0]` and type 2 reads `audioModels[1]`.
    for (uint32_t type = 1; type <= settings.audioModels.size(); ++type) {
        const NmxSettings::AudioModel& model = settings.audioModels[type - 1];
        if (model.isOn) {
            engine.LoadVoiceActivityDetectionModel(type, model.path.c_str());
        } else {
            engine.UnloadVoiceActivityDetectionModel(type);
        }
    }
    // Only the switched-on state is sent, here and in the next line. Otherwise the engine keeps
    // its own state.
    if (settings.isDenoisingByVoice) engine.enableVoiceBasedDenoising(true);
    if (settings.isHardwareParamPassed) engine.enablePassHardwareParam(true);
    NMXAdaptor::RtcGetOriginAudioVolume();  // also passes the volume to the engine
}

void ConfigNMXAfterInit() {
    NmxSettings& settings = NmxSettings::Get();
    // Not checked for null: `WaitNMXInit` comes here only after a finished start, which needs an
    // engine object.
    ISRTCEngine& engine = *NmxEngine::Get().engine;
    // The exchange empties the stored text before it is used, so it is passed on once.
    if (const std::string config = std::exchange(settings.ulxMediaConfig, {}); !config.empty()) {
        NMXAdaptor::RtcSetUlxMediaConfig(config);
    }
    TellNetwork(settings);
    // Also mutes the local video and closes the camera, by way of `RtcSetVideoMuteImage`.
    NMXAdaptor::SetDefaultCapture(settings.defPicPath);
    NmxInformal()
        .Call(&ISRTCInformal::registerInformalHandler, EngineFollower::Get().NmxInformalEvents())
        .LogFailure("rtc initializeCallback, ret=");
    EnableFeatures(engine);
    TellSound(engine, settings);
    NmxFrameObservers::Get().RegisterWanted();
    // 0 stands for no stored option. The three settings below are optionals instead, so any value
    // of theirs, even 0 or false, counts as set.
    if (settings.storedOption != 0) engine.setStoredOption(0, settings.storedOption);
    if (settings.windowResolution) NMXAdaptor::SetWindowResolution(*settings.windowResolution);
    if (settings.isMaxStreamSupported) NMXAdaptor::SupportMaxStream(*settings.isMaxStreamSupported);
    if (settings.cpuAndPcInfo) NMXAdaptor::SetCpuAndPcInfo(*settings.cpuAndPcInfo);
    NmxInformal().Call(&ISRTCInformal::getBackgroundProcessAbility);
    NMXAdaptor::RtcEnableVideoQualityAssessment();
    engine.setParameters(PublicUtil::JsonToString(settings.params).c_str());
}

}  // namespace

tagSDKERR NMXAdaptor::WaitNMXInit() {
    static bool s_isConfigured = false;
    // Otherwise no conference on this engine could be joined until the process ends.
    if (const auto refused = RefusedStart()) NMXInit(refused->first, refused->second);
    if (!IsInitFinish()) return SDKERR_MEDIA_NOT_READY;
    // The flag is set before the work starts, so a nested call to this method would not configure
    // the engine a second time.
    if (!std::exchange(s_isConfigured, true)) ConfigNMXAfterInit();
    return SDKERR_SUCCESS;
}

// ---- The end ----

/// The engine object stays. Its camera and microphone are closed, and it hands out no more frames.
tagSDKERR NMXAdaptor::NMXUnInit() {
    LOG(Info) << "NMXUnInit interface in ";
    // With no join on record there is no room to leave.
    if (!NmxRooms::Get().joins.empty()) RtcLeaveRoom(0);
    NmxRooms::Get().exit.Reset();
    // A result that tests as true is an error code.
    if (Nmx().Call(&ISRTCEngine::stopPreview)) {
        // Tried again at once, because nothing runs later that could do it.
        Nmx().Call(&ISRTCEngine::stopPreview);
    }
    Nmx().Call(&ISRTCEngine::muteLocalVideo, true).LogFailure("muteLocalVideo error, rtcRet : ");
    Nmx().Call(&ISRTCEngine::adjustRecordingVolume, 0).LogFailure("adjustRecordingVolume error, rtcRet : ");
    NmxFrameObservers::Get().Unregister();
    // Otherwise a later `WaitNMXInit` would repeat a start that belongs to the time before this
    // end.
    RefusedStart().reset();
    NmxInformal().Call(&ISRTCInformal::releaseInformal).Trace("NMXUnInit called.");
    NmxSettings::Get() = NmxSettings();
    LOG(Info) << "NMXUnInit end ";
    // Failures of the steps above don't stop the shutdown and are not returned to the caller.
    return SDKERR_SUCCESS;
}
