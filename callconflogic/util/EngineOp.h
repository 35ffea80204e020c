#pragma once

#include <initializer_list>
#include <source_location>
#include <string>
#include <typeinfo>
#include <utility>

#include <json/json.h>

#include "oko_os_adapter/vesk.h"
#include "oko_track.h"
#include "util/Log.h"
#include "util/ResultCodes.h"

// Calls to a media engine that may not be there. An adaptor's operation is mostly one statement, which names
// the answer without an engine, the call and its trace:
//
//     tagSDKERR NMXAdaptor::RtcEnableHowlingDetect(bool enable) {
//         return Nmx(SDKERR_SUCCESS)
//             .Call(&ISRTCEngine::enableHowlingDetect, enable)
//             .Trace("EnableHowlingDetect called. isDetect: %d", enable);
//     }

/// The outcome of a call. It converts to a result of this library: the engine's result (ErrorCodeConvert), or
/// the given answer if there is no engine. In that case no trace is written and no failure is reported.
class EngineCall {
public:
    EngineCall(bool isMade, uint32_t result, std::source_location where)
        : m_isMade(isMade), m_result(result), m_where(where) {}

    operator tagSDKERR() const { return m_isMade ? ErrorCodeConvert(m_result) : m_result; }
    uint32_t Raw() const { return m_result; }  ///< the engine's own result, not converted

    /// Writes a line into the trace of calls between the libraries.
    const EngineCall& Trace(const char* format, ...) const __attribute__((format(printf, 2, 3)));
    /// Logs a failure, with the name of the operation.
    const EngineCall& LogFailure(const char* text = "rtcRet : ") const;
    /// Reports a failure as a usage event.
    const EngineCall& ReportFailure(const char* engineOperation) const;

private:
    bool m_isMade;
    uint32_t m_result;
    std::source_location m_where;
};

/// Engines take most settings by name, as one JSON object with dotted keys: {{"media.watch.nomark", 1}}.
using EngineSettings = std::initializer_list<std::pair<const char*, Json::Value>>;
Json::Value EngineObject(EngineSettings settings);  ///< for a setting whose value is an object
std::string EngineJson(EngineSettings settings);

/// A call that keeps its thread waiting for longer than this is logged.
inline constexpr uint64_t kSlowCallMs = 1000;

/// Tells the calls of the engines apart.
template <class Operation>
std::string EngineCallKey(Operation operation) {
    return typeid(Operation).name() +
           std::string(reinterpret_cast<const char*>(&operation), sizeof operation);
}
/// Logs which call an engine has answered with something else than 0. If that happens again within a few
/// seconds, it is not logged again.
void LogEngineAnswer(const std::string& callKey, uint32_t result, std::source_location where);
void LogSlowEngineCall(const std::string& callKey, uint64_t milliseconds, std::source_location where);

/// A reference to an engine or to a part of it, which may be null. It knows which operation uses it, and what
/// that operation returns if there is no engine.
template <class Engine>
class EngineRef {
public:
    EngineRef(Engine* engine, tagSDKERR noEngine, std::source_location where)
        : m_engine(engine), m_noEngine(noEngine), m_where(where) {}

    /// Logs, with the name of the operation, that there is no engine.
    const EngineRef& LogMissing(const char* text = "Engine is null") const {
        if (!m_engine) LOG_AT(m_where, Error) << text;
        return *this;
    }

    explicit operator bool() const { return m_engine != nullptr; }
    Engine& operator*() const { return *m_engine; }
    Engine* operator->() const { return m_engine; }

    template <class... Params, class... Args>
    EngineCall Call(uint32_t (Engine::*operation)(Params...), Args&&... args) const {
        if (!m_engine) return {false, m_noEngine, m_where};
        const uint64_t begin = VESK_GetSysRunTimeEx();
        const uint32_t result = (m_engine->*operation)(std::forward<Args>(args)...);
        const uint64_t used = VESK_GetSysRunTimeEx() - begin;
        if (used > kSlowCallMs) LogSlowEngineCall(EngineCallKey(operation), used, m_where);
        if (result != 0) LogEngineAnswer(EngineCallKey(operation), result, m_where);
        return {true, result, m_where};
    }
    /// Opening a device takes several calls, and only one answer decides whether the device has opened. This
    /// function makes the others. If the engine refused one, the device would be shown as open, but the
    /// participants would not hear or see the user. So the engine is asked once more at once, unless
    /// `isOpening` returns false by then: the user may have closed the device meanwhile.
    template <class IsOpening, class Operation, class... Args>
    EngineCall CallToOpen(IsOpening isOpening, Operation operation, const Args&... args) const {
        const EngineCall call = Call(operation, args...);
        return call.Raw() != 0 && isOpening() ? Call(operation, args...) : call;
    }
    EngineCall SendParams(EngineSettings settings) const {
        if (!m_engine) return {false, m_noEngine, m_where};
        return Call(&Engine::setParameters, EngineJson(settings).c_str());
    }
    /// Reads a value. Without an engine, `*value` stays unchanged.
    EngineCall Read(uint32_t (Engine::*getter)(uint32_t*), uint32_t* value, const char* name) const {
        return Call(getter, value).Trace("%s: %u", name, *value);
    }

private:
    Engine* m_engine;
    tagSDKERR m_noEngine;
    std::source_location m_where;
};

/// Asks the engine for one of its parts. This is done for each call, because the engine may have no such part
/// at the moment.
template <class Engine, class Part>
EngineRef<Part> EnginePart(Engine* engine, Part* (Engine::*part)(), tagSDKERR noEngine,
                           std::source_location where) {
    return {engine ? (engine->*part)() : nullptr, noEngine, where};
}

/// Writes a line into the trace of calls between the libraries, for a call that an engine makes.
#define TRACE_ENGINE_EVENT(...) Track_AddTraceApiLog(3, 0, __VA_ARGS__)
