// Shares over the auxiliary stream.

#include "nmx/nmx_engine.h"
#include "nmx_sdk/aux_messages.h"
#include "oko_os_adapter/vesk.h"
#include "sim/devices.h"

namespace nmx {
namespace {

constexpr uint32_t kShare = 1;  // as opposed to a whiteboard
constexpr uint32_t kUsualCapture = 1;
// Every share is reported with this size, whatever screen, window or camera it shows: in the list
// of shares, in the statistics and in the message about the screen size.
constexpr uint32_t kScreenWidth = 1920;
constexpr uint32_t kScreenHeight = 1080;

tagSRTCAuxInfoItem ShareOf(const media::Person& sharer, bool isSharing) {
    tagSRTCAuxInfoItem item{};
    // 0 for a share that is on, 1 for one that has ended.
    item.kind = !isSharing;
    item.userNo = sharer.userNo;
    Put(item.userId, sharer.userId);
    item.width = kScreenWidth;
    item.height = kScreenHeight;
    item.timeStamp = VESK_GetSystemTime();
    return item;
}

}  // namespace

uint32_t Engine::setCollaborate(bool enable) {
    // JoinAuxStream looks at the flag when a room is joined, so it must be set by then. Setting it
    // later does not join the stream of the current room.
    m_isCollaborating = enable;
    return Note("setCollaborate", enable);
}

/// The user joins the auxiliary stream with the conference's own room, if the conference shares over the
/// engine.
void Engine::JoinAuxStream(const std::string& roomId) {
    // Shared by all engines, so two of them do not get the same handle. The first one is 1.
    static uint32_t s_lastHandle = 0;
    sim::Access world;
    const sim::Meeting* meeting = world.FindRoom(roomId);
    if (!meeting || !m_isCollaborating) return;
    m_drawing.roomId = roomId;
    RaiseAux(AUX_NATIVE_SDK_MSG_JOIN, AuxJoinInfo{++s_lastHandle, 1, 0});
    TellDrawing(*meeting);
}

// ---- The user's own share ----

uint32_t Engine::StartShare(const sim::Fate& fate, const tagOkoShareCamera& camera) {
    // All kinds of shares start here. A refusal is returned at once. A failure is not: the call
    // then returns 0, and the error comes later in onAuxStatusResult.
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    // Remembered so that the answer can be dropped if this room is over by the time it is due.
    const media::RoomMedia room = m_room.Look();
    sim::Access world;
    // The media servers do not get the request, and so do not answer.
    if (!world.GetNetwork().isMediaUp) return 0;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    if (!user || !user->isInRoom) return kRefused;
    // The planned failure is tested first, because world.StartShare would already change the
    // meeting.
    const bool isStarted = !fate.failure && world.StartShare(*user);
    if (isStarted) {
        m_sharedCamera = camera;
        RaiseAux(AUX_NATIVE_SDK_MSG_CAPTURE_TYPE, kUsualCapture, 0, {});
    }
    // A planned failure keeps its own code. If the meeting itself did not let the share start, the
    // answer carries kRefused.
    const uint32_t error = isStarted ? 0 : fate.failure ? fate.failure : kRefused;
    Answer(fate, [this, error, room](auto& handler) {
        if (!m_room.IsOver(room)) handler.onAuxStatusResult(SRTC_AUX_OWN_START, error);
    });
    return 0;
}

uint32_t Engine::startScreenShareAux(const SRTCScreenShareParam* param) {
    const SRTCScreenShareParam asked = Optional(param);
    const sim::Fate fate = sim::NoteCall("startScreenShareAux", asked);
    // A window handle takes precedence, and the index of the screen is then ignored. Without one
    // the index must be below kScreenCount.
    const bool doesScreenExist = asked.shareHwnd != 0 || asked.index < sim::kScreenCount;
    return doesScreenExist ? StartShare(fate) : kRefused;
}
uint32_t Engine::startCameraShareAux(const SRTCCameraShareParam* param) {
    const SRTCCameraShareParam asked = Optional(param);
    // The camera goes along with the request and is stored only if the share really starts, so a
    // failed attempt does not replace the previous one.
    tagOkoShareCamera camera{};
    Put(camera.name, Text(asked.cameraName));
    Put(camera.path, Text(asked.cameraPath));
    return StartShare(sim::NoteCall("startCameraShareAux", asked), camera);
}
uint32_t Engine::StartCastShareParam(const SRTCCastShareParam* param) {
    return StartShare(sim::NoteCall("StartCastShareParam", Optional(param)));
}

uint32_t Engine::stopScreenShareAux() {
    if (const uint32_t refusal = Note("stopScreenShareAux")) return refusal;
    sim::Access world;
    // The media servers do not get the request, so all others still see the share.
    if (!world.GetNetwork().isMediaUp) return 0;
    sim::Meeting* meeting = world.UsersMeeting();
    sim::Member* user = meeting ? meeting->User() : nullptr;
    if (!user || !user->record.isSharing) return kRefused;
    world.StopShare(*user);
    // From here on the question for the shared camera is refused, because its name is empty.
    m_sharedCamera = {};
    return 0;
}

uint32_t Engine::enableAudioShare(bool enable) {
    return static_cast<uint32_t>(Happen("enableAudioShare", enable).refusal);
}

// ---- All shares ----

/// There is one stream while a participant shares.
uint32_t Engine::getAuxStreamStats(SRTCAuxStreamStats* stats, uint32_t* count) {
    // On entry the count is the room in `stats`, on return the number of entries filled. It is set
    // to 0 first, so that all the early returns report no streams.
    const uint32_t room = std::exchange(*count, 0);
    if (const uint32_t refusal = Note("getAuxStreamStats")) return refusal;
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    const sim::Member* sharer = meeting ? meeting->Sharer() : nullptr;
    if (!sharer || room == 0) return 0;
    stats[0] = {};
    stats[0].userNo = sharer->userNo;
    // The user's own share is sent, and that of anyone else is received.
    stats[0].isRecvShare = !sharer->isUser;
    stats[0].width = kScreenWidth;
    stats[0].height = kScreenHeight;
    stats[0].frameRate = 15;
    stats[0].byteRate = 150000;
    stats[0].packetLoss = static_cast<float>(world.GetNetwork().lossPercent);
    stats[0].delay = static_cast<uint32_t>(world.GetNetwork().delay.count());
    stats[0].jitter = static_cast<uint32_t>(world.GetNetwork().jitter.count());
    *count = 1;
    return 0;
}

// How a received share lies in its window: in full size, moved by the offset that the application has set.

uint32_t Engine::getAuxShareRenderScaleOffset(uint64_t userNo, float* scaleX, float* scaleY, int32_t* offsetX,
                                              int32_t* offsetY) {
    *scaleY = 1;
    // The horizontal scale and the offsets come from the other function, so the call is noted
    // under that function's name.
    return getAuxSharePaintprop(userNo, scaleX, offsetX, offsetY);
}
uint32_t Engine::getAuxShareMonitorPPI(uint64_t userNo, float* ppiX, float* ppiY) {
    *ppiX = *ppiY = 96;
    return Note("getAuxShareMonitorPPI", userNo);
}
uint32_t Engine::getAuxSharePaintprop(uint64_t userNo, float* scale, int32_t* offsetX, int32_t* offsetY) {
    const sim::Access world;
    *scale = 1;
    *offsetX = m_drawing.paintOffset.x;
    *offsetY = m_drawing.paintOffset.y;
    return Note("getAuxSharePaintprop", userNo);
}
uint32_t Engine::setAuxSharePaintprop(uint64_t userNo, bool isDrawOrigin, int32_t offsetX, int32_t offsetY) {
    // A refused call keeps the old offset. There is one offset for all shares: the user number is
    // noted but does not select anything.
    if (const uint32_t refusal = Note("setAuxSharePaintprop", userNo, isDrawOrigin, offsetX, offsetY)) {
        return refusal;
    }
    const sim::Access world;
    m_drawing.paintOffset = {offsetX, offsetY};
    return 0;
}

void Engine::OnShare(const media::Person& sharer, bool isSharing) {
    // The flag tells a single change from the full list that OnAllShares sends. With a full list,
    // shares that are not in it are over, so an empty one has a meaning too.
    TellShares({ShareOf(sharer, isSharing)}, false);
}
void Engine::OnAllShares(const std::vector<media::Person>& sharers) {
    std::vector<tagSRTCAuxInfoItem> items;
    for (const media::Person& sharer : sharers) items.push_back(ShareOf(sharer, true));
    TellShares(std::move(items), true);
    TellWhiteBoardAgain();
}
void Engine::TellShares(std::vector<tagSRTCAuxInfoItem> items, bool isAll) {
    // The record points into `items`, which ends with this function, so neither may be kept beyond
    // the call.
    const tagSRTCAuxInfo info{static_cast<uint32_t>(items.size()), items.data(), isAll};
    Tell(&ISRTCEngineEventHandler::onAuxStatusNotify, SRTC_AUX_LIST, &info);
}

void Engine::OnSharedSound(const media::Person& sharer, bool isSharing) {
    Happen("onRecvShareSound", sharer.userId.c_str(), isSharing);
}

/// Begins to watch shares: their pictures start to arrive.
uint32_t Engine::setupAllRemoteAux(uint32_t count, const SRTCAuxView* views) {
    std::vector<media::Wish> shares;
    std::string userIds;
    for (const SRTCAuxView& view : std::span(views, count)) {
        // One entry for each view and in the same order, since the loop below uses one index for
        // both lists.
        shares.push_back({EngineId(Text(view.pid))});
        userIds += (userIds.empty() ? "" : " ") + Text(view.pid);
    }
    if (const uint32_t refusal = Note("setupAllRemoteAux", userIds.c_str(), std::span(views, count)))
        return refusal;
    m_room.Watch(true, shares);
    sim::Access world;
    sim::Meeting* meeting = world.UsersMeeting();
    // The old set is kept for comparison while the new one is built from nothing. Outside of a
    // meeting the new set stays empty, so all earlier shares end.
    const std::set<uint64_t> before = std::exchange(m_watchedShares, {});
    for (uint32_t i = 0; meeting && i < count; ++i) {
        const sim::Member* sharer = meeting->FindById(shares[i].userId);
        // A view is passed over when its participant is absent or not sharing, or when it is for a
        // whiteboard. The room has been asked for it all the same.
        if (!sharer || !sharer->record.isSharing || views[i].watchType != kShare) continue;
        m_watchedShares.insert(sharer->userNo);
        if (!before.contains(sharer->userNo)) {
            RaiseAux(AUX_NATIVE_SDK_MSG_SCREEN_SIZE,
                     AuxScreenSize{kScreenWidth, kScreenHeight, sharer->userNo});
        }
        RaiseAux(AUX_NATIVE_SDK_MSG_WATCH_USER_RECEIVE_SHARE, AuxWatchedUser{sharer->userNo, kShare});
        const sim::Fate fate = sim::NoteCall("keyframe");  // a test can let it get lost
        if (fate.answers) RaiseAux(AUX_NATIVE_SDK_MSG_RECV_FIRST_KEY_FRAME_NOTIFY, sharer->userNo);
    }
    // Must come after the loop, because it compares the old set with the finished new one.
    TellUnwatched(before);
    return 0;
}
uint32_t Engine::muteAllRemoteAux() {
    if (const uint32_t refusal = Note("muteAllRemoteAux")) return refusal;
    m_room.Watch(true, {});
    const sim::Access world;
    // The set is emptied before the comparison, so each share watched until now is told. A second
    // call finds nothing to tell.
    TellUnwatched(std::exchange(m_watchedShares, {}));
    return 0;
}
void Engine::TellUnwatched(const std::set<uint64_t>& before) {
    for (const uint64_t userNo : before) {
        if (m_watchedShares.contains(userNo)) continue;
        RaiseAux(AUX_NATIVE_SDK_MSG_CALCEL_WATCH_USER_RECEIVE_SHARE, AuxWatchedUser{userNo, kShare});
    }
}

// ---- Remote control: the servers confirm what the user does. The rest is up to the other participants ----

uint32_t Engine::remoteControlAction(const char* userId, SRTCRemoteControlAction action) {
    const sim::Fate fate = sim::NoteCall("remoteControlAction", userId, action);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);
    // Granting adds a controller, and both releasing and revoking remove one. An action that is
    // not named here is confirmed as a rejection.
    const tagSRTCRcAction confirmedAction = action == SRTC_RC_GRANT     ? SRTC_RC_NOTIFY_ADD
                                            : action == SRTC_RC_REQUEST ? SRTC_RC_NOTIFY_REQUEST
                                            : action == SRTC_RC_RELEASE || action == SRTC_RC_REVOKE
                                                ? SRTC_RC_NOTIFY_DELETE
                                                : SRTC_RC_NOTIFY_REJECT;
    tagSRTCRcInfo info{};
    info.errorCode = fate.failure;
    Put(info.userId, userId ? userId : "");
    // The lambda holds its own copy of `info`, because the answer can come after this function has
    // returned. A failure is reported with the same action and a code other than 0.
    Answer(fate, [=](auto& handler) { handler.onRcActionResult(confirmedAction, &info); });
    // Only a successful release brings this second event. A revocation gets just its result.
    if (action == SRTC_RC_RELEASE && !fate.failure) {  // the other participant's client ends it as well
        Answer(fate, [=](auto& handler) { handler.onRcActionNotify(SRTC_RC_NOTIFY_DELETE, &info); });
    }
    return 0;
}

}  // namespace nmx
