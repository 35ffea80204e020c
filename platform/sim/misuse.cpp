#include "sim/misuse.h"

#include <cstdio>
#include <mutex>
#include <utility>

#include "sim/world.h"

namespace sim {

namespace {

struct Listener {
    std::mutex mutex;
    MisuseListener hear;
    std::vector<std::string> reports;
};

Listener& GetListener() {
    static auto* listener = new Listener;
    return *listener;
}

}  // namespace

void ReportMisuse(const std::string& what) {
    Listener& listener = GetListener();
    MisuseListener hear;
    {
        std::lock_guard lock(listener.mutex);
        hear = listener.hear;
        listener.reports.push_back(what);
    }
    hear ? hear(what) : static_cast<void>(std::fprintf(stderr, "Misuse: %s\n", what.c_str()));
}

MisuseListener SetMisuseListener(MisuseListener listener) {
    std::lock_guard lock(GetListener().mutex);
    return std::exchange(GetListener().hear, std::move(listener));
}

std::vector<std::string> World::Misuses() const {
    std::lock_guard lock(GetListener().mutex);
    return GetListener().reports;
}

}  // namespace sim
