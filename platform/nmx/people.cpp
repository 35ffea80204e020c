#include "nmx/engine.h"
#include "sim/nmx.h"

namespace sim {
namespace {

media::Person PersonOf(const Participant& who) {
    Access world;
    const Member* member = world.FindMember(who.Handle());
    return member ? media::Person{member->record.rtcUserId, member->userNo} : media::Person{};
}

}  // namespace

void StartAuxWhiteBoard(const Participant& who) {
    nmx::Engine::Get().TellWhiteBoard(PersonOf(who), true);
}
void StopAuxWhiteBoard(const Participant& who) {
    nmx::Engine::Get().TellWhiteBoard(PersonOf(who), false);
}

void StartAnnotating(const Participant& who) {
    nmx::Engine::Get().TellAnnotator(PersonOf(who), true);
}
void StopAnnotating(const Participant& who) {
    nmx::Engine::Get().TellAnnotator(PersonOf(who), false);
}

void ControlScreen(const Participant& who, ScreenControl action) {
    RaiseNmxEvent([=, userId = who.RtcUserId()](auto& handler) {
        sorvik::nmx::tagSRTCRcInfo info{};
        userId.copy(info.userId, sizeof info.userId - 1);
        handler.onRcActionNotify(static_cast<sorvik::nmx::tagSRTCRcAction>(action), &info);
    });
}

void RaiseNmxEvent(std::function<void(sorvik::nmx::ISRTCEngineEventHandler&)> event) {
    nmx::Engine::Get().Raise(std::move(event));
}
void RaiseAuxMessage(uint32_t type, uint32_t param1, uint32_t param2, const void* record, size_t length) {
    nmx::Engine::Get().RaiseAux(type, param1, param2, {static_cast<const char*>(record), length});
}

}  // namespace sim
