/*
 * Starts and stops what the user shares and tells the event handler about shares, whiteboards,
 * annotations and remote control. A share is state in the world: StartShare and stopScreenShareAux
 * change it, and getAuxStreamStats reads it. The whiteboard, annotation and remote control calls
 * keep nothing here and just raise the answering event. The calls from the application are noted,
 * and end early with the refusal if there is one.
 */
#include <cstring>
#include <utility>

#include "nmx/engine.h"
#include "oko_os_adapter/vesk.h"

namespace nmx {
namespace {

constexpr uint32_t kRefused = 1;
constexpr uint32_t kScreenWidth = 1920;
constexpr uint32_t kScreenHeight = 1080;

}  // namespace

// A refusal is returned at once and raises no event. In all other cases the result is 0, even if
// the share fails, and the outcome comes with onAuxStatusResult.
uint32_t Engine::StartShare(const char* operation) {
    const sim::Fate fate = sim::NoteCall(operation);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    // The order of the conditions matters. world.StartShare changes the world, so it comes last
    // and runs only for a user in the room whose call is not meant to fail.
    const bool isStarted = user && user->isInRoom && !fate.failure && world.StartShare(*user);
    // A failure set for the call is reported as it is, say 7 as 7. Without one, a missing user or
    // a share that the world declines gives 1.
    const uint32_t error = isStarted ? 0 : fate.failure ? fate.failure : kRefused;
    Raise([error](auto& handler) { handler.onAuxStatusResult(SRTC_AUX_OWN_START, error); });
    return 0;
}

uint32_t Engine::startScreenShareAux(const SRTCScreenShareParam*) {
    return StartShare("startScreenShareAux");
}
uint32_t Engine::startCameraShareAux(const SRTCCameraShareParam*) {
    return StartShare("startCameraShareAux");
}
uint32_t Engine::StartCastShareParam(const SRTCCastShareParam*) {
    return StartShare("StartCastShareParam");
}

uint32_t Engine::stopScreenShareAux() {
    if (const uint32_t refusal = Note("stopScreenShareAux")) return refusal;
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    // Stopping without a running share returns 1 and leaves the world unchanged.
    if (!user || !user->record.isSharing) return kRefused;
    world.StopShare(*user);
    return 0;
}

uint32_t Engine::startWbShareAux(const SRTCWbShareParam* param) {
    if (const uint32_t refusal = Note("startWbShareAux", Optional(param))) return refusal;
    // The closure keeps its own copy of the parameters, because the caller's struct may be gone
    // when the handler runs.
    Raise([param = Optional(param)](auto& handler) {
        tagSRTCWbInfo info{};
        info.width = param.width;
        info.height = param.height;
        info.timeStamp = VESK_GetSystemTime();
        handler.onWbStatusNotify(SRTC_WB_OWN_START, &info);
    });
    return 0;
}
uint32_t Engine::stopWbShareAux() {
    if (const uint32_t refusal = Note("stopWbShareAux")) return refusal;
    Raise([](auto& handler) {
        const tagSRTCWbInfo info{};
        handler.onWbStatusNotify(SRTC_WB_OWN_STOP, &info);
    });
    return 0;
}

/// One stream while somebody shares.
uint32_t Engine::getAuxStreamStats(SRTCAuxStreamStats* stats, uint32_t* count) {
    // On entry `count` is the room in the array, on return the number of entries filled. It is set
    // to 0 first, so every early return reports none.
    const uint32_t room = std::exchange(*count, 0);
    if (const uint32_t refusal = Note("getAuxStreamStats")) return refusal;
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    const sim::Member* sharer = meeting ? meeting->Sharer() : nullptr;
    if (!sharer || room == 0) return 0;
    stats[0] = {};
    stats[0].userNo = sharer->userNo;
    // True if somebody else shares, false if the sharer is the user.
    stats[0].isRecvShare = !sharer->isUser;
    stats[0].width = kScreenWidth;
    stats[0].height = kScreenHeight;
    stats[0].frameRate = 15;
    stats[0].byteRate = 150000;
    // Loss and delay come from the world's network, whereas size, frame rate and byte rate are
    // fixed.
    stats[0].packetLoss = static_cast<float>(world.GetNetwork().lossPercent);
    stats[0].delay = static_cast<uint32_t>(world.GetNetwork().delay.count());
    *count = 1;
    return 0;
}

void Engine::OnShare(const media::Person& sharer, bool isSharing) {
    tagSRTCAuxInfoItem item{};
    // The negation gives 0 while the person shares and 1 once the share has ended.
    item.kind = !isSharing;
    item.userNo = sharer.userNo;
    Put(item.userId, sharer.userId);
    item.width = kScreenWidth;
    item.height = kScreenHeight;
    item.timeStamp = VESK_GetSystemTime();
    const tagSRTCAuxInfo info{1, &item, 0};
    Tell(&ISRTCEngineEventHandler::onAuxStatusNotify, SRTC_AUX_LIST, &info);
}

uint32_t Engine::startIndependentAnnotation(const SRTCIndAnnoParam* param) {
    if (const uint32_t refusal = Note("startIndependentAnnotation", Optional(param))) return refusal;
    Raise([param = Optional(param)](auto& handler) {
        tagSRTCAnnoInfoItem item{};
        item.width = param.width;
        item.height = param.height;
        // The id may fill its array without a terminating zero. strnlen stops at the end of the
        // array in that case.
        Put(item.userId, std::string_view(param.userId, strnlen(param.userId, sizeof param.userId)));
        handler.onAnnoStatusResult(SRTC_ANNO_OWN_START, &item);
    });
    return 0;
}
uint32_t Engine::stopIndependentAnnotation(const SRTCIndAnnoParam* param) {
    if (const uint32_t refusal = Note("stopIndependentAnnotation", Optional(param))) return refusal;
    Raise([](auto& handler) {
        const tagSRTCAnnoInfoItem item{SRTC_ANNO_OWN_STOP, 0, 0, 0, 0, 0, 0, {}};
        handler.onAnnoStatusResult(SRTC_ANNO_OWN_STOP, &item);
    });
    return 0;
}

uint32_t Engine::remoteControlAction(const char* userId, SRTCRemoteControlAction action) {
    if (const uint32_t refusal = Note("remoteControlAction", userId, action)) return refusal;
    // Building a std::string from a null pointer is not allowed, so a missing id becomes an empty
    // one.
    Raise([id = std::string(userId ? userId : "")](auto& handler) {
        tagSRTCRcInfo info{};
        Put(info.userId, id);
        handler.onRcActionResult(SRTC_RC_NOTIFY_ADD, &info);
    });
    return 0;
}

}  // namespace nmx
