#pragma once

#include <atomic>
#include <cstdint>
#include <cstring>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

/// One line of the log. It is written when the object is destroyed. Always use the macro LOG (util/Log.h).
class LogStream {
public:
    enum Level : int { Error = 0, Warn = 1, Info = 2, Debug = 3 };

    LogStream(const char* module, Level level, std::string_view file, std::string_view operation,
              uint32_t line);
    ~LogStream();
    LogStream(const LogStream&) = delete;
    LogStream& operator=(const LogStream&) = delete;

    LogStream& operator<<(std::string_view text);
    /// A null pointer writes nothing.
    template <class Pointer>
    requires std::is_same_v < std::remove_cv_t<std::remove_pointer_t<Pointer>>,
    char > &&std::is_pointer_v<Pointer> LogStream& operator<<(const Pointer& text) {
        return text ? *this << std::string_view(text) : *this;
    }
    /// A text field of a record. It may lack the terminating zero.
    template <size_t N>
    LogStream& operator<<(const char (&text)[N]) {
        return *this << std::string_view(text, strnlen(text, N));
    }
    LogStream& operator<<(const std::string& text) { return *this << std::string_view(text); }
    LogStream& operator<<(char c) { return *this << std::string_view(&c, 1); }
    LogStream& operator<<(bool value) { return AppendInteger(static_cast<int64_t>(value)); }
    LogStream& operator<<(double value);
    LogStream& operator<<(const void* address);
    template <class T>
    LogStream& operator<<(const std::atomic<T>& value) {
        return *this << value.load();
    }
    template <class T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>) LogStream& operator<<(T value) {
        if constexpr (std::is_enum_v<T>) {
            return *this << static_cast<std::underlying_type_t<T>>(value);
        } else if constexpr (std::is_signed_v<T>) {
            return AppendInteger(static_cast<int64_t>(value));
        } else {
            return AppendUnsigned(static_cast<uint64_t>(value));
        }
    }

    static bool IsOn(Level level) { return level <= s_level.load(std::memory_order_relaxed); }
    static void SetLevel(Level level) { s_level.store(level, std::memory_order_relaxed); }

    /// From now on, writes to rotating files in this folder: "<module>.log" and older parts. An empty folder
    /// ends writing to files. If the folder cannot be written to, returns false, and the log stays where it
    /// was. If the disk fills up later, lines are lost, but the process goes on.
    static bool SetFolder(const std::string& folder);

    /// Adds a text that must never appear in the log. It is always written as "***".
    static void AddSensitiveWord(std::string_view word);
    /// Masks a personal text (a name, an address, a number). Enough of it stays readable to tell two such
    /// texts apart.
    static std::string FilterWord(std::string_view text);

    struct Record {
        std::string module;
        Level level;
        std::string file;
        std::string operation;
        uint32_t line;
        std::string text;
    };
    /// From now on, also passes every line to `sink`, on the thread that writes the line. An empty function
    /// ends this.
    static void SetSink(std::function<void(const Record&)> sink);

private:
    LogStream& AppendInteger(int64_t value);
    LogStream& AppendUnsigned(uint64_t value);

    static std::atomic<int> s_level;

    const char* m_module;
    Level m_level;
    uint32_t m_line;
    std::string_view m_file;
    std::string_view m_operation;
    std::string m_text;
};
