/*
 * Lets a test act for other participants. Whiteboards and annotations change the member in the
 * world under an Access, and do nothing if no member is found. Screen control and the two Raise
 * functions leave the world alone and go through the engine to its event handler.
 */
#include "nmx/engine.h"
#include "sim/nmx.h"

namespace sim {
void StartAuxWhiteBoard(const Participant& who) {
    Access world;
    Member* member = world.FindMember(who.Handle());
    if (!member) return;
    Papers& papers = member->meeting->papers;
    const uint32_t docId = papers.NewDocument(CONF_COMPONENT_WB);
    // The page belongs to the document made just before, so a second start shows a fresh page
    // instead of the earlier one.
    world.ShowWhiteBoard(*member, docId, papers.NewPage(CONF_COMPONENT_WB, docId, 1920, 1080));
}
void StopAuxWhiteBoard(const Participant& who) {
    Access world;
    if (Member* member = world.FindMember(who.Handle())) world.StopWhiteBoard(*member);
}

void StartAnnotating(const Participant& who) {
    Access world;
    if (Member* member = world.FindMember(who.Handle())) world.SetAnnotating(*member, true);
}
void StopAnnotating(const Participant& who) {
    Access world;
    if (Member* member = world.FindMember(who.Handle())) world.SetAnnotating(*member, false);
}

void ControlScreen(const Participant& who, ScreenControl action) {
    RaiseNmxEvent([=, userId = who.RtcUserId()](auto& handler) {
        sorvik::nmx::tagSRTCRcInfo info{};
        // At most one byte less than the array is copied. The zeroed last byte ends the id, even
        // one that was cut.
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
