// RTCAdaptor: the engine's library, its start and its end.

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "msgcenter/EngineFollower.h"
#include "nmxadaptor/WatchLevels.h"
#include "qvo/capi/init_records.h"
#include "qvo_utils/public_util.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "rtcadaptor/RTCEngine.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/Path.h"
#include "util/PublicUtil.h"
#include "util/ResultCodes.h"
#include "util/RuntimeLibrary.h"
#include "util/TimedStep.h"

using namespace sorvik::rtc;

RtcEngine& RtcEngine::Get() {
    // The object is not deleted, so it outlives other static objects at exit. RTCUnInit replaces
    // its contents in place, so references to it stay valid.
    static RtcEngine& instance = *new RtcEngine;
    return instance;
}

RtcSettings& RtcSettings::Get() {
    static RtcSettings& instance = *new RtcSettings;
    return instance;
}

bool RtcSettings::IsWeakCpu() {
    // The leading :: is needed: without it the name would find this member, which takes no
    // argument, and the call would not compile.
    return ::IsWeakCpu(CpuLevelInUse());
}

// ---- The library ----

namespace {

// The function pointers are usable only as long as file keeps the library loaded, so RTCUnInit
// resets them together with it.
struct RtcLibrary {
    std::unique_ptr<RuntimeLibrary> file;
    std::string folder;
    decltype(&createSRtcEngine) create = nullptr;
    decltype(&testConfig) test = nullptr;
    decltype(&getVersion) version = nullptr;
};
RtcLibrary& g_library = *new RtcLibrary;

// The library must be loaded before this is used. A missing function is logged and leaves a null
// pointer, but loading still succeeds, so the pointer has to be tested before each use, as
// CreateEngine and TestConfig do.
template <class Function>
void Find(const char* name, const char* memberName, Function& function) {
    function = g_library.file->Find<Function>(name);
    if (!function) LOG(Error) << memberName << " get error";
}

bool LoadRtcLibrary() {
    constexpr char kFileName[] = "librtc_sdk.so";
    // A library that is already loaded is kept. A folder given later takes effect only after
    // RTCUnInit has dropped the library.
    if (g_library.file) return true;
    LOG(Info) << "strDllPath: "
              << (g_library.folder.empty() ? kFileName : path::Join(g_library.folder, kFileName));
    std::string error;
    {
        // The inner braces end the timed step right after the load, so looking up the functions is
        // not part of it.
        const TimedStep step("RTCAdaptor::LoadRtcLibrary", "LoadLibrary");
        g_library.file = RuntimeLibrary::Load(kFileName, g_library.folder, error);
    }
    if (!g_library.file) {
        LOG(Error) << "not find rtc_sdk, error=" << error;
        return false;
    }
    Find("createSRtcEngine", "m_fnCreateEngine", g_library.create);
    Find("testConfig", "m_fnTestConfig", g_library.test);
    Find("getVersion", "m_fnGetVersion", g_library.version);
    LOG(Info) << "success";
    return true;
}

bool CreateEngine() {
    // This is a reference to the pointer in RtcEngine, so the assignment below stores the engine
    // there. An engine that exists is reused, not replaced.
    ISRTCEngine*& engine = RtcEngine::Get().engine;
    if (engine) return true;
    if (g_library.version) {
        Track_AddTraceApiLog(0, 3, "createSRtcEngine called. sdkversion: %s", g_library.version());
    }
    if (g_library.create) engine = g_library.create();
    if (!engine) LOG(Error) << "createRtcEngine failed";
    return engine != nullptr;
}

// The answer is only logged, so a failed test does not stop MakeEngine. Without a configured
// address or without the function, the test is skipped.
void TestConfig() {
    const std::string url = commonutil::PublicUtil::GetUrlFromCommonConfig("zq_rtc_domain");
    if (url.empty() || !g_library.test) return;
    LOG(Info) << "testConfig " << url;
    if (g_library.test(url.c_str()) != 0) LOG(Error) << "testconfig failed";
}

// The library comes first because it supplies the function that creates the engine, and the error
// code tells which of the two steps failed. Repeating the call is harmless to an existing engine,
// but runs TestConfig again.
tagSDKERR MakeEngine() {
    if (!LoadRtcLibrary()) return SDKERR_NO_RTC_ENGINE;
    if (!CreateEngine()) return SDKERR_CREATE_ENGINE;
    TestConfig();
    return SDKERR_SUCCESS;
}

// ---- Its log ----

std::string LogFolderIn(const std::string& logPath) {
    return path::WithSeparator(path::Join(logPath, "rtc2"));
}

// The folder pointer leads into RtcSettings, so the result must be used before logFolder changes.
SRTCLogParam LogParam() {
    return {.level = 3, .folder = RtcSettings::Get().logFolder.c_str(), .fileSize = 10240, .enable = true};
}

}  // namespace

// Stores the folders and makes the engine, but does not initialize it; that is left to RTCInit,
// which also passes the log folder on. The library folder has to be stored before MakeEngine,
// because LoadRtcLibrary reads it.
tagSDKERR RTCAdaptor::RtcSetLogParam(const std::string& logPath, const std::string& libraryFolder) {
    if (logPath.empty()) return SDKERR_INVALID_ARGUMENT;
    if (!libraryFolder.empty()) g_library.folder = libraryFolder;
    Track_AddTraceApiLog(0, 3, "RtcSetLogParam called. logPath: %s", LogStream::FilterWord(logPath).c_str());
    RtcSettings::Get().logFolder = LogFolderIn(logPath);
    // Stays set if MakeEngine fails, so GetRtcEngine tries again at its next call.
    RtcEngine::Get().isWanted = true;
    return MakeEngine();
}

tagSDKERR RTCAdaptor::RTCUpdateLogPath(const std::string& logPath) {
    if (logPath.empty()) return SDKERR_INVALID_ARGUMENT;
    // Stored before the engine is looked up, so the path is kept for Initialize even when
    // SDKERR_NO_RTC_ENGINE is returned.
    RtcSettings::Get().logFolder = LogFolderIn(logPath);
    const auto engine = CreatedRtc();
    if (!engine) return SDKERR_NO_RTC_ENGINE;
    const SRTCLogParam param = LogParam();
    return engine.Call(&ISRTCEngine::setLogParam, &param);
}

// ---- The start ----

namespace {

void TellProxy(ISRTCEngine& engine, const RtcSettings& settings) {
    const NetworkProxy& proxy = settings.proxy;
    SRTCProxyParam param{.enable = true};
    const bool isUsed = settings.isProxyAllowed && !proxy.uri.empty();
    // Declared outside the block because param points to its text until setNetworkProxy has been
    // called.
    std::optional<SecretText> password;
    if (isUsed) {
        LOG(Info) << "RTCInit with proxy";
        password = DecryptPassword(proxy.password.view());
        // The start goes on with an empty password.
        if (!password) LOG(Error) << "the password cannot be deciphered";
        param = {true, proxy.uri.c_str(), proxy.port, proxy.userName.c_str(),
                 password ? password->c_str() : ""};
    }
    // Called in both cases, so that the engine is also told when no proxy is to be used.
    engine.setNetworkProxy(isUsed, &param);
}

// Returns 0 on success. RTCInit converts any other number, including the one for the missing app
// id, with ErrorCodeConvert.
uint32_t Initialize(ISRTCEngine& engine, const RtcSettings& settings) {
    if (settings.appId.empty()) {
        LOG(Error) << "RTCInit failed, appId is empty";
        return ENGINE_NO_APP_ID;
    }
    const SRTCInitParam param{.appId = settings.appId.c_str(),
                              .reserved1 = 0,
                              .switches = {true, false, true, true, true},
                              .log = LogParam(),
                              .handler = EngineFollower::Get().RtcEvents()};
    return engine.initialize(&param);
}

/// No video is sent or received until this is requested.
void SetDefaults(ISRTCEngine& engine, const RtcSettings& settings) {
    constexpr uint32_t kVolumeMode = 0;
    constexpr uint32_t kStatsInterval = 300;
    engine.pullAllRemoteVideo(false);
    engine.pushLocalVideo(false);
    engine.setVolumeIndicationMode(kVolumeMode);
    engine.setStatsInterval(kStatsInterval);
    if (settings.isDenoisingByVoice) engine.enableVoiceBasedDenoising(true);
    // Observers requested before the start are installed now. RTCUnInit clears both wishes, so
    // they have to be requested again for the next engine.
    if (settings.isAudioObserverWanted) RTCAdaptor::EnableRtcAudioRawCallback();
    if (settings.isVideoObserverWanted) RTCAdaptor::EnableRtcVideoRawCallback();
}

}  // namespace

// The proxy is set before initialize, and the kept parameters, the model, the mute picture and the
// defaults follow it. A failed initialize ends the start. A failure with the mute picture changes
// only the result: the defaults are still set and IsInitFinish stays true.
tagSDKERR RTCAdaptor::RTCInit() {
    LOG(Info) << "RTCInit interface in ";
    const auto engine = CreatedRtc();
    if (!engine) return SDKERR_NO_RTC_ENGINE;
    const RtcSettings& settings = RtcSettings::Get();
    TellProxy(*engine, settings);
    engine->enableStats(true);
    if (const uint32_t result = Initialize(*engine, settings); result != 0) {
        LOG(Error) << "RTCInit failed, ret=" << result;
        return ErrorCodeConvert(result);
    }
    // An empty text means that the setting was not made, so the engine keeps its own value.
    for (const std::string& json : {settings.proxyJson, settings.networkModeJson}) {
        if (!json.empty()) engine->setParameters(json.c_str());
    }
    // exchange returns the old value, so the first call sees false and loads the model, while a
    // repeated RTCInit sees true and does not load it again.
    const bool isFirstStart = !std::exchange(RtcEngine::Get().isInitFinish, true);
    if (isFirstStart && !settings.modelPath.empty())
        engine->LoadVoiceActivityDetectionModel(RtcSettings::kOnlyModel, settings.modelPath.c_str());

    // This also stops the sending of the user's video, and the result is that of the stop, not of
    // the picture.
    const tagSDKERR result = RtcSetDefaultVideoMuteImage(settings.defPicPath);
    Track_AddTraceApiLog(0, 3, "RTCInit called. result: %u", result);
    if (result != SDKERR_SUCCESS) LOG(Error) << "rtc initializeCallback, ret=" << result;
    SetDefaults(*engine, settings);
    return result;
}

bool RTCAdaptor::IsInitFinish() {
    return RtcEngine::Get().isInitFinish;
}
sorvik::rtc::ISRTCEngine* RTCAdaptor::GetRtcEngine() {
    const RtcEngine& rtc = RtcEngine::Get();
    // An engine is made on demand only after RtcSetLogParam has asked for one. The result is null
    // if there is none and it cannot be made.
    if (!rtc.engine && rtc.isWanted) MakeEngine();
    return rtc.engine;
}

// ---- The end ----

tagSDKERR RTCAdaptor::RTCUnInit() {
    LOG(Info) << "RTCUnInit interface in ";
    // The shared state is emptied before release, so code that reads it during the release no
    // longer finds the old engine.
    const RtcEngine rtc = std::exchange(RtcEngine::Get(), {});
    if (rtc.engine) rtc.engine->release();
    Exit().Reset();
    // Dropped only after release, whose code is in the library. The function pointers return to
    // null, while the folder is carried over so that a restart loads from the same place.
    g_library = {.folder = std::move(g_library.folder)};
    RtcSettings& settings = RtcSettings::Get();
    // These flags belong to the engine that has ended. The app id, the proxy and the kept
    // parameters stay for the next RTCInit.
    settings.isMuteDue = false;
    settings.isAudioObserverWanted = false;
    settings.isVideoObserverWanted = false;
    LOG(Info) << "RTCUnInit end ";
    return SDKERR_SUCCESS;
}

// ---- Settings that this engine does not need ----

tagSDKERR RTCAdaptor::RtcSetConfigFilePath(const std::string&) {
    return SDKERR_SUCCESS;
}
tagSDKERR RTCAdaptor::RtcSetTerminalParam(const char*, uint32_t, const char*, uint32_t) {
    return SDKERR_SUCCESS;
}
void RTCAdaptor::RtcSetAppInfo(const std::string&) {}
