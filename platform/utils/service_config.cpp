// The configuration of the service, which a test can change.

#include "sim/service_config.h"

namespace {

struct SharedConfig {
    std::mutex lock;
    sim::ServiceConfig config;
};

SharedConfig& TheSharedConfig() {
    static SharedConfig& shared = *new SharedConfig;
    return shared;
}

}  // namespace

namespace sim {

ServiceConfig GetServiceConfig() {
    SharedConfig& shared = TheSharedConfig();
    const std::lock_guard guard(shared.lock);
    return shared.config;
}

void SetServiceConfig(ServiceConfig config) {
    SharedConfig& shared = TheSharedConfig();
    const std::lock_guard guard(shared.lock);
    shared.config = std::move(config);
}

}  // namespace sim
