/*
 * Holds the process's one engine and its one settings object, each reached through a Get() that
 * builds its holder on first use. KeepParams links the two: values go into the settings first,
 * then to the engine.
 */
#include "nmxadaptor/NmxEngine.h"

#include <algorithm>

#include "nmxadaptor/NmxSettings.h"
#include "util/Log.h"
#include "util/PublicUtil.h"
#include "util/TimedStep.h"

using namespace sorvik::nmx;

NmxEngine& NmxEngine::Get() {
    static NmxEngine& instance = *new NmxEngine;
    return instance;
}

bool NmxEngine::Create() {
    if (engine) return true;
    const TimedStep step("ConfSDKInterfaceImpl::SetInitParam", "queryInterface");
    engine = createNmxEngine();
    if (!engine) {
        LOG(Error) << "createNmxEngine failed";
        return false;
    }
    void* object = nullptr;
    if (engine->queryInterface(ISRTCEngine::kInformalInterface, &object) != 0) {
        LOG(Error) << "queryInterface failed";
        return true;
    }
    informal = static_cast<ISRTCInformal*>(object);
    return true;
}

NmxSettings& NmxSettings::Get() {
    static NmxSettings& instance = *new NmxSettings;
    return instance;
}

int32_t NmxSettings::CpuLevel() {
    // The level is looked up once and then reused, unless it was set before.
    if (cpuLevel == CPU_LEVEL_NONE) cpuLevel = PublicUtil::GetCpuLevel();
    return cpuLevel;
}

EngineCall KeepParams(Json::Value& kept, EngineSettings settings, NmxWhere where) {
    for (const auto& [key, value] : settings) kept[key] = value;
    // A missing engine counts as success, because the values are already kept.
    return Nmx(SDKERR_SUCCESS, where).SendParams(settings);
}

SRTCAuxSdpParam WithKnownCodecs(SRTCAuxSdpParam sdp) {
    // The limit must come first: the fill starts at codecNum and would otherwise start past the
    // array's end.
    sdp.codecNum = std::min(sdp.codecNum, SRTCAuxSdpParam::kMaxCodecs);
    std::fill(sdp.codecs + sdp.codecNum, std::end(sdp.codecs), SRTCAuxCodec{});
    return sdp;
}
