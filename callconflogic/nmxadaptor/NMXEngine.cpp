/*
 * Creates the process's engine on demand and keeps it, with its second interface, in one object
 * that all callers share.
 */
#include "nmxadaptor/NMXEngine.h"

#include "util/Log.h"

using namespace sorvik::nmx;

NmxEngine& NmxEngine::Get() {
    static NmxEngine& instance = *new NmxEngine;
    return instance;
}

bool NmxEngine::Create() {
    if (engine) return true;
    engine = createNmxEngine();
    if (!engine) {
        LOG(Error) << "createNmxEngine failed";
        return false;
    }
    void* object = nullptr;
    if (engine->queryInterface(ISRTCEngine::kInformalInterface, &object) != 0) {
        LOG(Error) << "queryInterface failed";
        // Counts as success because the engine exists; informal stays null.
        return true;
    }
    informal = static_cast<ISRTCInformal*>(object);
    return true;
}
