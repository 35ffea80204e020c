/*
 * Creates the one engine, gives access to its managers and passes events to the application's
 * handler.
 */
#include "nmx/engine.h"

#include "nmx/devices.h"
#include "nmx/informal.h"

sorvik::nmx::ISRTCEngine* createNmxEngine() {
    return nmx::Note("createNmxEngine") ? nullptr : &nmx::Engine::Get();
}

namespace nmx {

Engine& Engine::Get() {
    static auto& engine = *new Engine;
    return engine;
}

Engine::Engine() {
    media::AddDeviceListener(*this);
}

uint32_t Engine::queryInterface(uint32_t id, void** object) {
    const uint32_t refusal = Note("queryInterface", id);
    // A refusal wins over the unknown id, which gives 1. In both cases *object is left untouched.
    if (refusal || id != kInformalInterface) return refusal ? refusal : 1;
    *object = static_cast<ISRTCInformal*>(&Informal::Get());
    return 0;
}

uint32_t Engine::initialize(const SRTCInitParam* param, ISRTCEngineEventHandler* handler) {
    if (const uint32_t refusal = Note("initialize", Optional(param))) return refusal;
    m_handler = handler;
    return 0;
}

ISRTCAudioDeviceManager* Engine::getAudioDeviceManager() {
    return &AudioDevices::Get();
}
ISRTCVideoDeviceManager* Engine::getVideoDeviceManager() {
    return &VideoDevices::Get();
}
ISRTCMediaManager* Engine::getMediaManager() {
    return &m_observers;
}

void Engine::Raise(std::function<void(ISRTCEngineEventHandler&)> event) {
    // The handler is read when the event runs, not when it is posted, so an event raised before
    // initialize can still reach it. Without a handler the event is dropped.
    m_events.Post([this, event = std::move(event)] {
        if (ISRTCEngineEventHandler* handler = m_handler) event(*handler);
    });
}

}  // namespace nmx
