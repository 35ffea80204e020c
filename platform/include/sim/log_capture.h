#pragma once

#include <cstddef>
#include <memory>
#include <string_view>
#include <vector>

#include "oko_commonlib/log_stream.h"

namespace sim {

/// Keeps the lines that are logged while it lives. The latest one gets them. Any thread.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<LogStream::Record> Lines() const;
    /// How many lines have this in their text.
    size_t Count(std::string_view text) const;
    bool Contains(std::string_view text) const { return Count(text) > 0; }

private:
    struct State;
    const std::shared_ptr<State> m_state;  // a line may be on its way when the capture ends
};

}  // namespace sim
