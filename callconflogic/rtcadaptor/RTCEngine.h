#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "rtc_sdk/engine.h"
#include "util/EngineOp.h"
#include "util/MediaRecords.h"

/// The process's RTC engine, for the adaptor's own sources.
struct RtcEngine {
    sorvik::rtc::ISRTCEngine* engine = nullptr;
    bool isInitFinish = false;
    bool isMicTestRunning = false;

    static RtcEngine& Get();
};

/// What the engine has been told, or will be when it starts: for as long as the process lives, and for the
/// adaptor's own sources.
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
    bool isPlayer = false;  ///< only receives

    // ---- Sound ----
    bool isTnrOn = false;
    bool isDenoisingByVoice = false;
    static constexpr uint32_t kOnlyModel = 0;  ///< the engine has one, whatever its type is elsewhere
    std::string modelPath;                     ///< empty: none

    // ---- Raw frames, as soon as the engine has started ----
    bool isAudioObserverWanted = false;
    bool isVideoObserverWanted = false;
};

// The engine and its parts, with what the calling operation answers when there is none.

using RtcWhere = std::source_location;

inline EngineRef<sorvik::rtc::ISRTCEngine> Rtc(tagSDKERR noEngine = SDKERR_INVALID_ARGUMENT,
                                               RtcWhere where = RtcWhere::current()) {
    return EngineRef(RtcEngine::Get().engine, noEngine, where).LogMissing();
}
/// For what is kept until there is one.
inline EngineRef<sorvik::rtc::ISRTCEngine> RtcIfAny(RtcWhere where = RtcWhere::current()) {
    return {RtcEngine::Get().engine, SDKERR_SUCCESS, where};
}
/// For what the engine takes only after its start.
inline EngineRef<sorvik::rtc::ISRTCEngine> RtcIfStarted(RtcWhere where = RtcWhere::current()) {
    const RtcEngine& rtc = RtcEngine::Get();
    return {rtc.isInitFinish ? rtc.engine : nullptr, SDKERR_SUCCESS, where};
}
/// For who has to know that there never was one.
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
