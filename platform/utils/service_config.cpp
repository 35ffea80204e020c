// The configuration of the service, which a test can change.

#include "sim/service_config.h"

namespace {

struct Installed {
    std::mutex lock;
    sim::ServiceConfig config;
};

Installed& TheInstalled() {
    static Installed& installed = *new Installed;
    return installed;
}

}  // namespace

namespace sim {

ServiceConfig GetServiceConfig() {
    Installed& installed = TheInstalled();
    const std::lock_guard guard(installed.lock);
    return installed.config;
}

void SetServiceConfig(ServiceConfig config) {
    Installed& installed = TheInstalled();
    const std::lock_guard guard(installed.lock);
    installed.config = std::move(config);
}

}  // namespace sim
