#include "commonlib/log_folder.h"

#include <fcntl.h>
#include <spdlog/pattern_formatter.h>

#include "oko_os_adapter/vesk.h"
#include "os_adapter/own_files.h"

namespace {

constexpr size_t kFileSize = 10 * 1024 * 1024;
constexpr size_t kOlderFiles = 5;
// After a failure, a file is not opened again for each line, because that takes a while.
constexpr uint64_t kRetryMs = 10000;

std::unique_ptr<spdlog::sinks::rotating_file_sink_st> Open(const std::string& path) {
    spdlog::file_event_handlers files;
    files.before_open = [](const std::string& name) {
        if (!MakeOwnFile(name)) throw spdlog::spdlog_ex("not a file of the user's own");
    };
    files.after_open = [](const std::string&, FILE* file) { fcntl(fileno(file), F_SETFD, FD_CLOEXEC); };
    auto sink =
        std::make_unique<spdlog::sinks::rotating_file_sink_st>(path, kFileSize, kOlderFiles, false, files);
    sink->set_formatter(
        std::make_unique<spdlog::pattern_formatter>("%v", spdlog::pattern_time_type::local, "\n"));
    return sink;
}

}  // namespace

void LogFolder::Write(std::string_view module, std::string_view line) {
    std::lock_guard lock(m_mutex);
    File& file = FileOf(module);
    if (!file.sink && VESK_GetSysRunTimeEx() < file.retryAt) return;
    try {
        if (!file.sink) file.sink = Open(m_path + "/" + std::string(module) + ".log");
        file.sink->log({{}, {}, {}, spdlog::level::info, {line.data(), line.size()}});
        file.sink->flush();  // the lines just before a crash are the important ones
    } catch (const std::exception&) {
        file.sink.reset();  // after a failure it may contain a closed file
        file.retryAt = VESK_GetSysRunTimeEx() + kRetryMs;
    }
}

LogFolder::File& LogFolder::FileOf(std::string_view module) {
    const auto found = m_files.find(module);
    return found != m_files.end() ? found->second : m_files[std::string(module)];
}
