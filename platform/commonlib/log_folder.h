#pragma once

#include <spdlog/sinks/rotating_file_sink.h>

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

/// A folder with one rotating file for each module. The file is made with the module's first line. Any
/// thread.
class LogFolder {
public:
    explicit LogFolder(std::string path) : m_path(std::move(path)) {}

    /// While the disk is full or the folder cannot be written to, lines are lost. Writing is tried again from
    /// time to time.
    void Write(std::string_view module, std::string_view line);

private:
    struct File {
        std::unique_ptr<spdlog::sinks::rotating_file_sink_st> sink;
        uint64_t retryAt = 0;
    };
    File& FileOf(std::string_view module);

    const std::string m_path;
    std::mutex m_mutex;
    std::map<std::string, File, std::less<>> m_files;
};
