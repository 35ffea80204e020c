#pragma once

#include <algorithm>
#include <source_location>
#include <string_view>

#include "oko_commonlib/log_stream.h"

/// A place in the code, for the log.
struct LogSite {
    std::string_view operation;  ///< "ConfFactory::CreateConf"
    std::string_view file;
    uint32_t line;

    static consteval LogSite Here(std::source_location where = std::source_location::current()) {
        return At(where);
    }
    static constexpr LogSite At(std::source_location where) {
        return {OperationOf(where.function_name()), where.file_name(), where.line()};
    }

private:
    static constexpr std::string_view OperationOf(std::string_view signature) {
        size_t end = signature.find('(');
        if (signature.substr(std::min(end, signature.size())).starts_with("(anonymous namespace)"))
            end = signature.find('(', end + 1);
        end = std::min(end, signature.size());
        size_t begin = end;
        for (int depth = 0; begin > 0; --begin) {
            const char c = signature[begin - 1];
            if (c == '>' || c == ')') ++depth;
            if (c == '<' || c == '(') --depth;
            if (c == ' ' && depth == 0) break;
        }
        return signature.substr(begin, end - begin);
    }
};

namespace logging {

inline constexpr char kModule[] = "native_sdk";
inline constexpr char kFrequentModule[] = "native_sdk_frequency";

inline LogStream Line(const char* module, LogStream::Level level, const LogSite& site) {
    return LogStream(module, level, site.file, site.operation, site.line);
}

/// Makes a log statement an expression without a value, so that it can stand anywhere.
struct Statement {
    void operator&(const LogStream&) const {}
};

}  // namespace logging

#define QVO_LOG(module, level, site)   \
    !LogStream::IsOn(LogStream::level) \
        ? (void)0                      \
        : logging::Statement{} & logging::Line(module, LogStream::level, site)

/// LOG(Info) << "start, confId: " << id; each line also has the operation, the file and the line number.
/// Levels: Error for failures, Warn for refusals, Info for ordinary progress, Debug for detail.
#define LOG(level) QVO_LOG(logging::kModule, level, LogSite::Here())
/// For lines that are written many times a second. They go to a log of their own.
#define LOG_FREQUENT(level) QVO_LOG(logging::kFrequentModule, level, LogSite::Here())
/// Logs with the name of a function's caller. The function needs the last parameter `std::source_location
/// where = std::source_location::current()`.
#define LOG_AT(where, level) QVO_LOG(logging::kModule, level, LogSite::At(where))
