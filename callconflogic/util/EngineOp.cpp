/*
 * Records how calls to a media engine went, in the trace and the log, and builds the JSON settings
 * that engines take. The methods of EngineCall return the same object, so that an adaptor can
 * chain them after the call. EngineRef::Call itself runs the functions for slow calls and for
 * answers other than 0, which look up the call's name by its key.
 */
#include "util/EngineOp.h"

#include <cstdarg>
#include <cstdio>
#include <map>
#include <mutex>
#include <utility>

#include "EngineCalls.h"
#include "oko_track.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace {

// The trace names libraries by number.
constexpr int32_t kThisLibrary = 0;
constexpr int32_t kMediaEngine = 3;

constexpr size_t kMaxTraceLine = 1024;

}  // namespace

const EngineCall& EngineCall::Trace(const char* format, ...) const {
    if (!m_isMade) return *this;
    char line[kMaxTraceLine];
    va_list args;
    va_start(args, format);
    // A longer line is cut to 1023 characters and still ends with a zero.
    vsnprintf(line, sizeof line, format, args);
    va_end(args);
    Track_AddTraceApiLogStr(kThisLibrary, kMediaEngine, line);
    return *this;
}

const EngineCall& EngineCall::LogFailure(const char* text) const {
    if (m_isMade && m_result != 0) {
        LOG_AT(m_where, Error) << text << m_result << ", after convert: " << ErrorCodeConvert(m_result);
    }
    return *this;
}

const EngineCall& EngineCall::ReportFailure(const char* engineOperation) const {
    if (m_isMade && m_result != 0) track_rtc_error(engineOperation, static_cast<int32_t>(m_result), "");
    return *this;
}

static const char* NameOfCall(const std::string& callKey) {
#define NAME_OF_CALL(part, call) {EngineCallKey(&sorvik::part::call), #call},
    static const auto& names = *new std::map<std::string, const char*>{QVO_EVERY_ENGINE_CALL(NAME_OF_CALL)};
#undef NAME_OF_CALL
    const auto name = names.find(callKey);
    return name == names.end() ? "a call" : name->second;
}

void LogEngineAnswer(const std::string& callKey, uint32_t result, std::source_location where) {
    constexpr uint64_t kPause = 5000;  // milliseconds
    // Neither object is ever destroyed, so a thread that still calls an engine while the process
    // exits can use them.
    static auto& mutex = *new std::mutex;
    static auto& loggedAt = *new std::map<std::pair<std::string, uint32_t>, uint64_t>;
    {
        const std::lock_guard lock(mutex);
        const uint64_t now = VESK_GetSysRunTimeEx();
        const auto [last, isNew] = loggedAt.try_emplace({callKey, result}, now);
        // A skipped answer leaves the stored time alone, so a lasting failure is still logged
        // every 5 seconds: after a line at 10000, the same answer at 14999 is skipped and at 15000
        // logged.
        if (!isNew && now - last->second < kPause) return;
        last->second = now;
    }
    LOG_AT(where, Warn) << "the engine answers " << NameOfCall(callKey) << " with " << result;
}

void LogSlowEngineCall(const std::string& callKey, uint64_t milliseconds, std::source_location where) {
    LOG_AT(where, Warn) << "the engine has needed " << milliseconds << " ms for " << NameOfCall(callKey);
}

Json::Value EngineObject(EngineSettings settings) {
    Json::Value object(Json::objectValue);
    // A dotted key stays one flat member. If a key occurs twice, the later value wins.
    for (const auto& [key, value] : settings) object[key] = value;
    return object;
}

std::string EngineJson(EngineSettings settings) {
    return PublicUtil::JsonToString(EngineObject(settings));
}
