// Collects lines of the log, for tests.

#include "sim/log_capture.h"

#include <algorithm>
#include <mutex>

namespace sim {

// Owned jointly by the capture and its sink, because a thread that is just writing a line may call
// the sink after the capture is gone.
struct LogCapture::State {
    std::mutex mutex;
    std::vector<LogStream::Record> lines;
};

namespace {

std::mutex g_mutex;  // guards the pointer and the log's sink together
const LogCapture* g_latest = nullptr;

}  // namespace

LogCapture::LogCapture() : m_state(std::make_shared<State>()) {
    std::lock_guard lock(g_mutex);
    // The newest capture takes over the sink; an older one keeps its lines but gets no more.
    g_latest = this;
    LogStream::SetSink([state = m_state](const LogStream::Record& line) {
        std::lock_guard lock(state->mutex);
        state->lines.push_back(line);
    });
}

LogCapture::~LogCapture() {
    std::lock_guard lock(g_mutex);
    // An older capture must not remove the sink of a newer one.
    if (g_latest == this) LogStream::SetSink({});
}

std::vector<LogStream::Record> LogCapture::Lines() const {
    std::lock_guard lock(m_state->mutex);
    return m_state->lines;
}

size_t LogCapture::Count(std::string_view text) const {
    std::lock_guard lock(m_state->mutex);
    // Counts lines, not occurrences: "a a" counts once for "a".
    const auto hasText = [&](const LogStream::Record& line) { return line.text.find(text) != text.npos; };
    return static_cast<size_t>(std::count_if(m_state->lines.begin(), m_state->lines.end(), hasText));
}

}  // namespace sim
