#pragma once

#include "nmx_sdk/engine.h"
#include "util/EngineDevices.h"
#include "util/EngineOp.h"

/// The process's NMX engine, for the sources of NMXAdaptor only. Once created, it is never deleted.
struct NmxEngine {
    sorvik::nmx::ISRTCEngine* engine = nullptr;
    sorvik::nmx::ISRTCInformal* informal = nullptr;
    bool isInitFinish = false;
    EngineCamera camera;
    EngineMute microphone;
    EngineMute speaker;
    /// The engine sends the application's pictures in place of the camera's.
    bool isCaptureExternal = false;

    static NmxEngine& Get();
    /// Returns false if there is no engine and none can be created.
    bool Create();
};

// References to the engine and its parts. The first argument is the result of a call when there is no engine.

using NmxWhere = std::source_location;

inline EngineRef<sorvik::nmx::ISRTCEngine> Nmx(tagSDKERR noEngine = SDKERR_FAILED,
                                               NmxWhere where = NmxWhere::current()) {
    return {NmxEngine::Get().engine, noEngine, where};
}
/// For calls that the engine accepts only after its start.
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
