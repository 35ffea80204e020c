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

// The engine and its parts, with what the calling operation answers when there is none.

using NmxWhere = std::source_location;

inline EngineRef<sorvik::nmx::ISRTCEngine> Nmx(tagSDKERR noEngine = SDKERR_FAILED,
                                               NmxWhere where = NmxWhere::current()) {
    return {NmxEngine::Get().engine, noEngine, where};
}
/// For what the engine takes only after its start.
inline EngineRef<sorvik::nmx::ISRTCEngine> StartedNmx(tagSDKERR notStarted = SDKERR_SUCCESS,
                                                      NmxWhere where = NmxWhere::current()) {
    const NmxEngine& nmx = NmxEngine::Get();
    return {nmx.isInitFinish ? nmx.engine : nullptr, notStarted, where};
}
inline EngineRef<sorvik::nmx::ISRTCInformal> NmxInformal(tagSDKERR noEngine = SDKERR_FAILED,
                                                         NmxWhere where = NmxWhere::current()) {
    return {NmxEngine::Get().informal, noEngine, where};
}
inline EngineRef<sorvik::nmx::ISRTCAudioDeviceManager> NmxAudioDevices(tagSDKERR noEngine = SDKERR_FAILED,
                                                                       NmxWhere where = NmxWhere::current()) {
    return EnginePart(NmxEngine::Get().engine, &sorvik::nmx::ISRTCEngine::getAudioDeviceManager, noEngine,
                      where);
}
inline EngineRef<sorvik::nmx::ISRTCVideoDeviceManager> NmxVideoDevices(tagSDKERR noEngine = SDKERR_FAILED,
                                                                       NmxWhere where = NmxWhere::current()) {
    return EnginePart(NmxEngine::Get().engine, &sorvik::nmx::ISRTCEngine::getVideoDeviceManager, noEngine,
                      where);
}
inline EngineRef<sorvik::nmx::ISRTCMediaManager> NmxMedia(tagSDKERR noEngine = SDKERR_SUCCESS,
                                                          NmxWhere where = NmxWhere::current()) {
    return EnginePart(NmxEngine::Get().engine, &sorvik::nmx::ISRTCEngine::getMediaManager, noEngine, where);
}
