// Formats the lines of the log, and passes them on.

#include "oko_commonlib/log_stream.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "commonlib/log_folder.h"
#include "oko_os_adapter/vesk.h"
#include "os_adapter/folders.h"
#include "os_adapter/own_files.h"

namespace {

/// The places where lines go. This object is never changed, only replaced. So a thread needs the lock only to
/// get the object, not while it writes a line.
struct Outputs {
    std::shared_ptr<LogFolder> folder;
    std::function<void(const LogStream::Record&)> sink;
    std::vector<std::string> sensitiveWords;  // longest first: a word may be part of another
};

struct SharedOutputs {
    std::mutex mutex;
    std::shared_ptr<const Outputs> current = std::make_shared<Outputs>();
};

SharedOutputs& Shared() {
    static auto* const shared = new SharedOutputs;  // lines may come until the process has ended
    return *shared;
}

std::shared_ptr<const Outputs> CurrentOutputs() {
    std::lock_guard lock(Shared().mutex);
    return Shared().current;
}

template <class Change>
void ChangeOutputs(Change change) {
    std::shared_ptr<const Outputs> old;  // freed without the lock
    std::lock_guard lock(Shared().mutex);
    auto next = std::make_shared<Outputs>(*Shared().current);
    change(*next);
    old = std::exchange(Shared().current, std::move(next));
}

/// A thread keeps its text buffer for the next line, so that a line usually allocates no memory.
thread_local bool t_isEnding = false;
thread_local struct SpareText {
    std::string text;
    ~SpareText() { t_isEnding = true; }
} t_spare;
constexpr size_t kLargestSpare = 16 * 1024;

std::string TakeSpareText() {
    return t_isEnding ? std::string() : std::exchange(t_spare.text, {});
}

void KeepSpareText(std::string text) {
    if (t_isEnding || text.capacity() > kLargestSpare) return;
    text.clear();
    t_spare.text = std::move(text);
}

void MaskSensitiveWords(std::string& text, const std::vector<std::string>& words) {
    constexpr std::string_view kMask = "***";
    for (const std::string& word : words) {
        for (size_t at = text.find(word); at != text.npos; at = text.find(word, at + kMask.size())) {
            text.replace(at, word.size(), kMask);
        }
    }
}

/// "2026-12-22 23:55:06.123", valid until the thread's next call. The calendar is asked once a second.
std::string_view LocalTime() {
    thread_local int64_t second = -1;
    thread_local char text[64];
    thread_local size_t length = 0;

    VESK_TIMEVAL now{};
    VESK_GetTimeOfDay(&now);
    if (now.sec != second) {
        second = now.sec;
        const time_t time = now.sec;
        tm local{};
        VESK_LocalTime_S(&time, &local);
        length = std::strftime(text, sizeof text, "%F %T", &local);
    }
    return {text, static_cast<size_t>(fmt::format_to(text + length, ".{:03}", now.usec / 1000) - text)};
}

uint64_t ThreadId() {
    thread_local const uint64_t id = VESK_GetTID();
    return id;
}

std::string_view NameOf(LogStream::Level level) {
    constexpr std::string_view kNames[] = {"error", "warn", "info", "debug"};
    static_assert(std::size(kNames) == LogStream::Debug + 1, "one name for each Level, in its order");
    return kNames[level];
}

}  // namespace

std::atomic<int> LogStream::s_level{Info};

LogStream::LogStream(const char* module, Level level, std::string_view file, std::string_view operation,
                     uint32_t line)
    : m_module(module),
      m_level(level),
      m_line(line),
      m_file(file.substr(file.rfind('/') + 1)),
      m_operation(operation),
      m_text(TakeSpareText()) {}

LogStream::~LogStream() {
    try {
        const auto outputs = CurrentOutputs();
        if (outputs->folder || outputs->sink) {
            MaskSensitiveWords(m_text, outputs->sensitiveWords);
            // The text may come from another participant, who must not be able to add lines to the log.
            std::replace_if(
                m_text.begin(), m_text.end(), [](char c) { return c == '\n' || c == '\r'; }, ' ');
        }
        if (outputs->folder) {
            fmt::memory_buffer line;
            fmt::format_to(std::back_inserter(line), "{} {} {} {} {}:{} {} {}", LocalTime(), ThreadId(),
                           NameOf(m_level), m_module, m_file, m_line, m_operation, m_text);
            outputs->folder->Write(m_module, {line.data(), line.size()});
        }
        if (outputs->sink) {
            outputs->sink({m_module, m_level, std::string(m_file), std::string(m_operation), m_line, m_text});
        }
    } catch (const std::exception&) {
        // The line is lost, but the work goes on.
    }
    KeepSpareText(std::move(m_text));
}

LogStream& LogStream::operator<<(std::string_view text) {
    m_text += text;
    return *this;
}

LogStream& LogStream::operator<<(double value) {
    char text[32];
    return *this << std::string_view(text, std::to_chars(text, std::end(text), value).ptr);
}

LogStream& LogStream::operator<<(const void* address) {
    char text[16];
    const auto value = reinterpret_cast<uintptr_t>(address);
    return *this << "0x" << std::string_view(text, std::to_chars(text, std::end(text), value, 16).ptr);
}

LogStream& LogStream::AppendInteger(int64_t value) {
    char text[20];
    return *this << std::string_view(text, std::to_chars(text, std::end(text), value).ptr);
}

LogStream& LogStream::AppendUnsigned(uint64_t value) {
    char text[20];
    return *this << std::string_view(text, std::to_chars(text, std::end(text), value).ptr);
}

bool LogStream::SetFolder(const std::string& folder) {
    std::shared_ptr<LogFolder> next;
    if (!folder.empty()) {
        if (MakeFolders(folder, 0700) != 0) return false;  // only for the user: logs show who met whom
        if (!IsOwnFolder(folder) || access(folder.c_str(), W_OK | X_OK) != 0) return false;
        next = std::make_shared<LogFolder>(folder);
    }
    ChangeOutputs([&](Outputs& outputs) { outputs.folder = std::move(next); });
    return true;
}

void LogStream::SetSink(std::function<void(const Record&)> sink) {
    ChangeOutputs([&](Outputs& outputs) { outputs.sink = std::move(sink); });
}

void LogStream::AddSensitiveWord(std::string_view word) {
    if (word.empty()) return;
    ChangeOutputs([&](Outputs& outputs) {
        std::vector<std::string>& words = outputs.sensitiveWords;
        if (std::find(words.begin(), words.end(), word) != words.end()) return;
        const auto isLonger = [&](const std::string& other) { return other.size() > word.size(); };
        words.emplace(std::find_if_not(words.begin(), words.end(), isLonger), word);
    });
}
