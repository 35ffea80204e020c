#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

#include "rtc_sdk/engine.h"
#include "util/EngineDevices.h"
#include "util/EngineOp.h"
#include "util/MediaRecords.h"

/// The process's RTC engine, for the sources of RTCAdaptor only.
struct RtcEngine {
    sorvik::rtc::ISRTCEngine* engine = nullptr;
    bool isWanted = false;  ///< the application has started the library with this engine
    bool isInitFinish = false;
    bool isMicTestRunning = false;
    EngineCamera camera;
    EngineMute microphone;
    EngineMute speaker;

    static RtcEngine& Get();
};

/// All settings of the engine, also those that it gets when it starts. They live as long as the process. For
/// the sources of RTCAdaptor only.
struct RtcSettings {
    static RtcSettings& Get();
    static bool IsWeakCpu();

    // ---- Start ----
    std::string logFolder;
    std::string appId;
    std::string rtcUrl;
    std::string defPicPath;

    // ---- Network ----
    std::string proxyJson;
    std::string networkModeJson;
    bool isProxyAllowed = false;
    NetworkProxy proxy;

    // ---- The room ----
    uint32_t confHandle = 0;
    uint32_t roomHandle = 0;
    std::string roomId;
    std::string leftRoomId;  ///< the last one that was left
    std::string userId;
    std::string joinText;
    SecretText confPwd;
    bool isPlayer = false;  ///< the user only receives media

    // ---- Sound ----
    /// The engine has not muted the microphone yet, or has refused that. Silence takes the place of its
    /// sound.
    std::atomic<bool> isMuteDue{false};
    bool isTnrOn = false;
    bool isDenoisingByVoice = false;
    static constexpr uint32_t kOnlyModel = 0;  ///< the engine has only one, whatever type the caller names
    std::string modelPath;                     ///< empty: none

    // ---- Raw frames, which the engine is asked for when it has started ----
    bool isAudioObserverWanted = false;
    bool isVideoObserverWanted = false;
};

// References to the engine and its parts. They also hold the result of a call when there is no engine.

using RtcWhere = std::source_location;

inline EngineRef<sorvik::rtc::ISRTCEngine> Rtc(tagSDKERR noEngine = SDKERR_INVALID_ARGUMENT,
                                               RtcWhere where = RtcWhere::current()) {
    return EngineRef(RtcEngine::Get().engine, noEngine, where).LogMissing();
}
/// For settings that are kept until there is an engine.
inline EngineRef<sorvik::rtc::ISRTCEngine> RtcIfAny(RtcWhere where = RtcWhere::current()) {
    return {RtcEngine::Get().engine, SDKERR_SUCCESS, where};
}
/// For calls that the engine accepts only after its start.
inline EngineRef<sorvik::rtc::ISRTCEngine> RtcIfStarted(RtcWhere where = RtcWhere::current()) {
    const RtcEngine& rtc = RtcEngine::Get();
    return {rtc.isInitFinish ? rtc.engine : nullptr, SDKERR_SUCCESS, where};
}
/// For calls whose result has to tell that the engine was never created.
inline EngineRef<sorvik::rtc::ISRTCEngine> CreatedRtc(RtcWhere where = RtcWhere::current()) {
    return EngineRef(RtcEngine::Get().engine, SDKERR_NO_RTC_ENGINE, where)
        .LogMissing("m_pRtcEngine not created");
}
inline EngineRef<sorvik::rtc::ISRTCAudioDeviceManager> RtcAudioDevices(RtcWhere where = RtcWhere::current()) {
    return EnginePart(RtcEngine::Get().engine, &sorvik::rtc::ISRTCEngine::getAudioDeviceManager,
                      SDKERR_INVALID_ARGUMENT, where)
        .LogMissing();
}
inline EngineRef<sorvik::rtc::ISRTCVideoDeviceManager> RtcVideoDevices(RtcWhere where = RtcWhere::current()) {
    return EnginePart(RtcEngine::Get().engine, &sorvik::rtc::ISRTCEngine::getVideoDeviceManager,
                      SDKERR_INVALID_ARGUMENT, where)
        .LogMissing();
}
