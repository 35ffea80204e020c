#pragma once

extern "C" {
#include <libavformat/avformat.h>
}

#include <atomic>
#include <cstdint>
#include <string>

/// A file that FFmpeg writes. A network drive may refuse a write and accept it a moment later, but FFmpeg
/// writes nothing more after a failure. So a refused write is repeated here for some seconds. It is given up
/// at once if the disk is full, and soon if the application quits.
class OutputFile {
public:
    OutputFile() = default;
    ~OutputFile() { Close(); }
    OutputFile(const OutputFile&) = delete;
    OutputFile& operator=(const OutputFile&) = delete;

    /// Makes an empty file for what `format` writes. Returns 0 or a negative FFmpeg code. Nothing more is
    /// written as soon as the interrupt callback of `format` asks for that. `isQuitting` may be null.
    int Open(AVFormatContext& format, const std::string& path, const std::atomic<bool>* isQuitting);
    /// Returns 0 or a negative FFmpeg code. Some network drives tell only here that they could not store what
    /// they had accepted.
    int Close();

private:
    int Write(const uint8_t* data, size_t size);
    int WriteOnce(const uint8_t* data, size_t size) const;
    uint64_t GetPatienceMs() const;

    int m_file = -1;
    int64_t m_position = 0;
    AVIOContext* m_context = nullptr;
    AVIOInterruptCB m_interrupt{};
    const std::atomic<bool>* m_isQuitting = nullptr;
};
