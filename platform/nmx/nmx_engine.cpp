/*
 * Creates the engine, hands out its interfaces and delivers its events. Happen leads to Play,
 * which records the call, and unless it is refused, Answer schedules the planned number of
 * answers. Each of them ends in Raise, which queues it for the engine's thread, where the handler
 * is called.
 */
#include "nmx/nmx_engine.h"

#include <cstdlib>
#include <cstring>

#include "nmx/engine_answers.h"
#include "nmx/informal.h"
#include "nmx/nmx_devices.h"
#include "with_manners.h"

namespace nmx {
namespace {

/// The only object of its kind, as the library gets it.
template <class Interface>
Interface* Outside(Interface& standIn) {
    // There is one wrapper for each Interface type, bound to the argument of the first call; later
    // arguments are ignored.
    static auto& object = *new WithManners<Interface>(standIn);
    return &object;
}

}  // namespace

Engine& Engine::Get() {
    static auto& engine = *new Engine;
    return engine;
}

Engine::Engine() {
    // Both registrations keep a reference to this object, which fits an engine that is never
    // deleted.
    media::AddDeviceListener(*this);
    sim::AddView(*this);
}

uint32_t Engine::queryInterface(uint32_t id, void** object) {
    const uint32_t refusal = Note("queryInterface", id);
    // An unknown id returns 1 and leaves *object untouched.
    if (refusal || id != kInformalInterface) return refusal ? refusal : 1;
    *object = Outside<ISRTCInformal>(Informal::Get());
    return 0;
}

uint32_t Engine::initialize(const SRTCInitParam* param, ISRTCEngineEventHandler* handler) {
    if (const uint32_t refusal = Note("initialize", Optional(param))) return refusal;
    m_handler = handler;
    return 0;
}

ISRTCAudioDeviceManager* Engine::getAudioDeviceManager() {
    return Outside<ISRTCAudioDeviceManager>(AudioDevices::Get());
}
ISRTCVideoDeviceManager* Engine::getVideoDeviceManager() {
    return Outside<ISRTCVideoDeviceManager>(VideoDevices::Get());
}
ISRTCMediaManager* Engine::getMediaManager() {
    return Outside<ISRTCMediaManager>(m_observers);
}

void Engine::Raise(Event event) {
    m_events.Post([this, event = std::move(event)] {
        // The handler is looked up when the event runs, not when it is posted; without one, the
        // event is dropped.
        if (ISRTCEngineEventHandler* handler = m_handler) event(*handler);
    });
}
void Engine::Answer(const sim::Fate& fate, const Event& event) {
    // With answers = 2 the event is raised twice after the same delay, with 0 not at all.
    for (uint32_t i = 0; i < fate.answers; ++i) sim::After(fate.delay, [this, event] { Raise(event); });
}

sim::Fate Engine::Play(sim::Call call) {
    // The row is dereferenced unchecked, so each operation given to Happen needs an entry in the
    // table.
    const AnswerRow& row = *FindAnswer(call.operation);
    // Notes a copy, because the original is moved into the answer below.
    const sim::Fate fate = sim::NoteCall(sim::Call(call));
    if (fate.refusal) return fate;
    Answer(fate, [&row, call = std::move(call), failure = fate.failure](auto& handler) {
        row.tell(handler, call, failure);
    });
    return fate;
}

/// The receiver frees the data.
void Engine::RaiseAux(uint32_t type, uint32_t param1, uint32_t param2, std::string data) {
    Raise([=](auto& handler) {
        // Allocated only once a handler is there to take ownership, and with malloc so that the
        // receiver can call free. Empty data gives a null pointer.
        void* copy = data.empty() ? nullptr : std::memcpy(std::malloc(data.size()), data.data(), data.size());
        AuxNativeSdkMsg msg{type, param1, param2, copy, static_cast<uint32_t>(data.size())};
        handler.onAuxNativeSdkMsg(&msg);
    });
}

}  // namespace nmx

sorvik::nmx::ISRTCEngine* createNmxEngine() {
    using namespace nmx;
    // A refusal gives the application a null engine.
    return Note("createNmxEngine") ? nullptr : Outside<ISRTCEngine>(Engine::Get());
}
