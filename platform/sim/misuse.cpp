// Reports the wrong use of a stand-in to the listener.

#include "sim/misuse.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace sim {

namespace {

struct Listener {
    std::mutex mutex;
    MisuseListener callback;
};

Listener& GetListener() {
    static auto* listener = new Listener;
    return *listener;
}

}  // namespace

void ReportMisuse(const std::string& what) {
    Listener& listener = GetListener();
    // Locked during the call, so that a listener is not called any more after it has been replaced.
    const std::lock_guard lock(listener.mutex);
    if (listener.callback) return listener.callback(what);
    std::fprintf(stderr, "Misuse: %s\n", what.c_str());
}

MisuseListener SetMisuseListener(MisuseListener listener) {
    std::lock_guard lock(GetListener().mutex);
    return std::exchange(GetListener().callback, std::move(listener));
}

}  // namespace sim
