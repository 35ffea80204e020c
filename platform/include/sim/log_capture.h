#pragma once

#include <cstddef>
#include <memory>
#include <string_view>
#include <vector>

#include "oko_commonlib/log_stream.h"

namespace sim {

/// Keeps the lines that are logged while it exists. If there are several captures, only the latest one gets
/// the lines. Any thread.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<LogStream::Record> Lines() const;
    /// How many lines contain this text.
    size_t Count(std::string_view text) const;
    bool Contains(std::string_view text) const { return Count(text) > 0; }

private:
    struct State;
    // Shared, because a thread may still be writing a line when the capture ends.
    const std::shared_ptr<State> m_state;
};

}  // namespace sim
