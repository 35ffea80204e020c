// Tells whoever listens that a stand-in was used wrongly.

#include "sim/misuse.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace sim {

namespace {

struct Listener {
    std::mutex mutex;
    MisuseListener hear;
};

Listener& GetListener() {
    static auto* listener = new Listener;
    return *listener;
}

}  // namespace

void ReportMisuse(const std::string& what) {
    Listener& listener = GetListener();
    const std::lock_guard lock(listener.mutex);  // whoever is replaced is not called any more
    if (listener.hear) return listener.hear(what);
    std::fprintf(stderr, "Misuse: %s\n", what.c_str());
}

MisuseListener SetMisuseListener(MisuseListener listener) {
    std::lock_guard lock(GetListener().mutex);
    return std::exchange(GetListener().hear, std::move(listener));
}

}  // namespace sim
