#pragma once

#include "nmx_sdk/engine.h"
#include "util/EngineOp.h"

/// The process's NMX engine, for the adaptor's own sources. Once created it stays.
struct NmxEngine {
    sorvik::nmx::ISRTCEngine* engine = nullptr;
    sorvik::nmx::ISRTCInformal* informal = nullptr;
    bool isInitFinish = false;

    static NmxEngine& Get();
    /// False when there is no engine and none can be created.
    bool Create();
};

// The engine and its parts, with what the calling operation answers when there is none. A part is asked for
// anew each time, because the engine may have none at the moment.

using NmxWhere = std::source_location;

inline EngineRef<sorvik::nmx::ISRTCEngine> Nmx(tagSDKERR noEngine = SDKERR_FAILED,
                                               NmxWhere where = NmxWhere::current()) {
    return {NmxEngine::Get().engine, noEngine, where};
}
inline EngineRef<sorvik::nmx::ISRTCInformal> NmxInformal(tagSDKERR noEngine = SDKERR_FAILED,
                                                         NmxWhere where = NmxWhere::current()) {
    return {NmxEngine::Get().informal, noEngine, where};
}
inline EngineRef<sorvik::nmx::ISRTCAudioDeviceManager> NmxAudioDevices(tagSDKERR noEngine = SDKERR_FAILED,
                                                                       NmxWhere where = NmxWhere::current()) {
    auto* engine = NmxEngine::Get().engine;
    return {engine ? engine->getAudioDeviceManager() : nullptr, noEngine, where};
}
inline EngineRef<sorvik::nmx::ISRTCVideoDeviceManager> NmxVideoDevices(tagSDKERR noEngine = SDKERR_FAILED,
                                                                       NmxWhere where = NmxWhere::current()) {
    auto* engine = NmxEngine::Get().engine;
    return {engine ? engine->getVideoDeviceManager() : nullptr, noEngine, where};
}
inline EngineRef<sorvik::nmx::ISRTCMediaManager> NmxMedia(tagSDKERR noEngine = SDKERR_FAILED,
                                                          NmxWhere where = NmxWhere::current()) {
    auto* engine = NmxEngine::Get().engine;
    return {engine ? engine->getMediaManager() : nullptr, noEngine, where};
}
