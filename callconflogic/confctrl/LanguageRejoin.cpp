/*
 * Takes the user out of the language rooms and joins them again with new signatures, for instance
 * after the main room's media was lost. Each room has a slot in m_interpretRooms: a filled roomId
 * means it was left, isRejoining that the join has begun. Control runs from leaving, through the
 * signature request and its answer, to success, which empties the slot. Once every slot is empty,
 * a postponed change runs or Interpretation is told. A timeout, a failed join or an unusable
 * answer instead gives up the remaining slots and returns the user to the original sound.
 */
#include "confctrl/LanguageRejoin.h"

#include <algorithm>

#include "confctrl/Interpretation.h"
#include "confctrl/NMXNotifyImpl.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/SignatureInfo.h"
#include "qvo/sdk/attendee.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"

namespace {

constexpr uint32_t kInterpreter = 2;
constexpr const char* kRoomNames[] = {"listen", "speak", "silent"};
// With three names, kSilentRoom must be 2. This checks the number of names but not their order,
// which has to be kept by hand.
static_assert(std::size(kRoomNames) == NMXAdaptor::kSilentRoom + 1,
              "one name for each NMXAdaptor::RoomIndex, in its order");
// FindLeftRoom returns the first match, so the speak slot wins if a room is in several slots. The
// other loops over this array don't depend on the order.
constexpr uint32_t kSearchOrder[] = {NMXAdaptor::kSpeakRoom, NMXAdaptor::kListenRoom,
                                     NMXAdaptor::kSilentRoom};

/// The role of a user who only listens.
InterpretRole ListenerRole() {
    // Without a current conference the result is Listener, and MaySpeak() is not asked.
    return CurrentConf() && !MaySpeak() ? InterpretRole::Audience : InterpretRole::Listener;
}

bool IsRoomInUse(const std::string& roomId) {
    return !roomId.empty() && std::ranges::any_of(kSearchOrder, [&](uint32_t index) {
        return NMXAdaptor::GetRoomInfo(index).roomId == roomId;
    });
}

LanguageRejoin* g_current = nullptr;

}  // namespace

LanguageRejoin::LanguageRejoin()
    : m_signatureTimer("LanguageRejoin::AwaitInterpretSignature", [this] {
          // The main room is still being rejoined. If that fails, the whole conference is rejoined, and the
          // languages are restored with it.
          CurrentRejoin().m_isRejoinConf ? AwaitInterpretSignature() : HandleNoInterpretSignature();
      }) {
    g_current = this;
}
LanguageRejoin& LanguageRejoin::Current() {
    // Runs once, at the first call. If no object exists by then, the constructor of this one sets
    // g_current, so the dereference below is valid. An object constructed later takes its place.
    [[maybe_unused]] static auto* const beforeTheFirstStay = g_current ? nullptr : new LanguageRejoin;
    return *g_current;
}

// ---- Leaving the rooms ----

void LanguageRejoin::NMXMediaInterpretLeaveRoomForReJoin() {
    // Ends a countdown in HandleMainRoomMedia, which would otherwise start a second rejoin.
    m_reportsToAwait = 0;
    // After a break the user is in the rooms before a list tells who interprets. Only an interpreter has a
    // silent room.
    const bool isInterpreter = CallbackToQvosdkHelper::GetSelfInterpre().interpreterState == kInterpreter ||
                               !NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId.empty();
    const InterpretRoomInfo speak = NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom);
    const InterpretRoomInfo listen = NMXAdaptor::GetRoomInfo(NMXAdaptor::kListenRoom);
    LOG(Info) << "start to leave room, speak room info: " << speak.roomId << ", channel: " << speak.channel
              << ", listen room info: " << listen.roomId << ", channel: " << listen.channel;
    // One room serves both directions here, so it is left once and recorded in the speak slot
    // alone, with a role that covers both.
    if (isInterpreter && !speak.roomId.empty() && speak.roomId == listen.roomId) {
        LOG(Info) << "start to rejoin listen and speak room";
        LeaveRoomForRejoin(NMXAdaptor::kSpeakRoom, InterpretRole::SpeakingListener);
        return LeaveRoomForRejoin(NMXAdaptor::kSilentRoom, InterpretRole::Silent);
    }
    LeaveRoomForRejoin(NMXAdaptor::kListenRoom,
                       isInterpreter ? InterpretRole::ListeningInterpreter : ListenerRole());
    if (!isInterpreter) return;
    LeaveRoomForRejoin(NMXAdaptor::kSpeakRoom, InterpretRole::Speaker);
    // If the silent room is also the listen room, it was left above already, and a second slot for
    // it would wait for a join of its own.
    const bool isSilentRoomHeard = NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId == listen.roomId;
    if (!isSilentRoomHeard) LeaveRoomForRejoin(NMXAdaptor::kSilentRoom, InterpretRole::Silent);
}

void LanguageRejoin::HandleMainRoomMedia(bool isHeard) {
    // Zero means that no countdown is running; then even a loss of media doesn't start one.
    if (m_reportsToAwait == 0) return;
    if (!isHeard) {
        m_reportsToAwait = kReportsAfterLoss;
        return;
    }
    // The count drops with each report of media, and a loss sets it back. If kReportsAfterLoss
    // were 3, then heard, heard, lost would call for three more reports. The decrement comes
    // first, so the count also runs out while rooms are still being rejoined, but then starts
    // nothing.
    const bool isDue = --m_reportsToAwait == 0 && !HasLeftRoom();
    if (isDue && std::ranges::any_of(m_lostRooms, IsRoomInUse)) NMXMediaInterpretLeaveRoomForReJoin();
}

void LanguageRejoin::LeaveRoomForRejoin(uint32_t index, InterpretRole role) {
    const InterpretRoomInfo room = NMXAdaptor::GetRoomInfo(index);
    // The main room is rejoined in another way.
    if (room.roomId.empty() || NMXAdaptor::IsFloorRoom(room.roomId)) return;
    LOG(Info) << "start to rejoin " << kRoomNames[index] << " room";
    // Also clears isRejoining from an earlier attempt; otherwise NMXMediaInterpretReJoinRoom would
    // skip the room when the new signature comes.
    m_interpretRooms[index] = {};
    m_interpretRooms[index].info = room;
    m_interpretRooms[index].info.joinType = role;
    Interpretation::Current().HandleJoinAnswered(room.roomId);  // rejoining has a time limit of its own
    // Started before the leave, because the failure path below may reach
    // HandleNoInterpretSignature, which stops the timer again.
    AwaitInterpretSignature();
    if (NMXAdaptor::RtcLeaveConf(room.roomId, 1) == SDKERR_SUCCESS) return;
    // The engine has left the room by itself, and will not report it again.
    NMXMediaInterpretRefreshSignature(room.roomId);
}

// ---- Rejoining the rooms, each with a new signature ----

tagSDKERR LanguageRejoin::NMXMediaInterpretRefreshSignature(const std::string& roomId) {
    const ConfInfoRecord* conf = CurrentConf();
    if (!conf) {
        LOG(Error) << "pConf is null";
        m_signatureTimer.Stop();
        return SDKERR_INVALID_ARGUMENT;
    }
    bool isRequestSent = false;
    for (uint32_t index = 0; index < m_interpretRooms.size(); ++index) {
        const InterpretRoomInfo& room = m_interpretRooms[index].info;
        LOG(Info) << kRoomNames[index] << " room info: " << room.roomId << ", channel: " << room.channel;
        if (room.roomId.empty() || room.roomId != roomId) continue;
        LOG(Info) << "start to rejoin " << kRoomNames[index] << " room";
        // One request that goes out is enough to keep waiting. If none does, the fallback below
        // runs, and the function still returns success: its result only tells whether there was a
        // conference.
        isRequestSent |= oko_confctrl_refresh_rtc_signature(conf->confHandle, 0, room.channel) == 0;
    }
    if (!isRequestSent) HandleNoInterpretSignature();
    return SDKERR_SUCCESS;
}

void LanguageRejoin::NMXMediaInterpretReJoinRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO& result) {
    bool isKnown = false;
    for (const auto* newRoom : {&result.speakRoom, &result.listenRoom, &result.silentRoom}) {
        LeftRoom* room = FindLeftRoom(newRoom->roomId);
        LOG(Info) << "start to rejoin room: " << newRoom->roomId
                  << ", speak roomId: " << m_interpretRooms[NMXAdaptor::kSpeakRoom].info.roomId
                  << ", listen roomId: " << m_interpretRooms[NMXAdaptor::kListenRoom].info.roomId;
        // If an answer comes twice, the user is back in the room already.
        isKnown |= room || IsRoomInUse(newRoom->roomId);
        // The answer may name one room twice, say for speaking and listening. The second pass
        // finds the same slot with isRejoining set and doesn't join again.
        if (!room || room->isRejoining) continue;
        FillRoomInfo(room->info, *newRoom);
        InterpretRole& role = room->info.joinType;
        const bool isListener = role == InterpretRole::Listener || role == InterpretRole::Audience;
        if (isListener) role = ListenerRole();  // the user's role may have changed meanwhile
        // Set before the join, because a failure leads at once to HandleNoInterpretSignature,
        // which leaves only rooms marked like this.
        room->isRejoining = true;
        if (NMXAdaptor::RtcJoinRoomForInterpreter(room->info)) NMXMediaInterpretReJoinFailed(newRoom->roomId);
    }
    if (!isKnown && !NMXAdaptor::IsFloorRoom(result.listenRoom.roomId)) HandleNoInterpretSignature();
}

void LanguageRejoin::NMXMediaInterpretReJoinSuccess(const std::string& roomId) {
    LeftRoom* room = FindLeftRoom(roomId);
    LOG(Info) << "rejoin interpret room success: " << roomId << ", "
              << m_interpretRooms[NMXAdaptor::kSpeakRoom].info.roomId;
    if (!room) return;
    // The distance from the start of the array is the room's index: a pointer to the third slot
    // gives 2, the silent room.
    const auto index = static_cast<uint32_t>(room - m_interpretRooms.data());
    if (index == NMXAdaptor::kSpeakRoom) {
        DeviceManager& devices = DeviceManager::GetInstance();
        const bool isMicOpen = devices.m_micDetail.IsToStayOpen();
        LOG(Info) << "open mic: " << isMicOpen;
        if (CurrentConf()) devices.OpenMic(isMicOpen);
    }
    if (index != NMXAdaptor::kSilentRoom) RestoreWorkState(roomId);
    if (index == NMXAdaptor::kListenRoom) {
        LOG(Info) << "set enable origin channel: " << m_originalChannel.isInclude;
        NMXAdaptor::RtcSetEnableOriginalChannel(m_originalChannel.isInclude, m_originalChannel.subType);
    }
    *room = {};
    LOG(Info) << "clear " << kRoomNames[index] << " channel";
    // The slot was emptied just above, so this is true only while other rooms are still due. The
    // timer keeps running for them.
    if (HasLeftRoom()) return;
    m_signatureTimer.Stop();
    // The member is emptied before the call, so a change that postpones another one doesn't have
    // it wiped afterwards. If a change runs, HandleRoomsJoinedAgain is not called.
    if (const auto change = std::exchange(m_changeAfterwards, nullptr)) return change();
    Interpretation::Current().HandleRoomsJoinedAgain();
}

void LanguageRejoin::NMXMediaInterpretReJoinFailed(const std::string& roomId) {
    LOG(Error) << "rejoin interpret room failed: " << roomId;
    // A late failure for a room without a slot is ignored. One failure for a room still due gives
    // up all rooms that are due.
    if (FindLeftRoom(roomId)) HandleNoInterpretSignature();
}

/// The rooms cannot be rejoined. So the user returns to the original sound.
void LanguageRejoin::HandleNoInterpretSignature() {
    m_signatureTimer.Stop();
    // Several paths lead here for the same rejoin. The first empties the slots, so later ones stop
    // at this line and the user is returned only once.
    if (!HasLeftRoom()) return;
    LOG(Error) << "the rooms of languages cannot be rejoined";
    m_changeAfterwards = nullptr;
    // The slots are empty before the calls below, so code that asks HasLeftRoom during them gets
    // false. The loop works on the old contents.
    for (const LeftRoom& room : std::exchange(m_interpretRooms, {})) {
        if (room.info.roomId.empty()) continue;
        // A room still waiting for its signature has been left already; only one whose join has
        // begun must be left again.
        if (room.isRejoining) NMXAdaptor::RtcLeaveConf(room.info.roomId, 0);
        for (const uint32_t index : kSearchOrder) {  // one room may have several uses
            if (NMXAdaptor::GetRoomInfo(index).roomId == room.info.roomId) NMXAdaptor::CleanRoomInfo(index);
        }
    }
    NMXNotifyImpl::ReturnToOriginalSound(SDKERR_JOIN_INTERPRET_ROOM, SDKERR_JOIN_INTERPRET_ROOM);
}

// ---- What is known of the rooms ----

LanguageRejoin::LeftRoom* LanguageRejoin::FindLeftRoom(const std::string& roomId) {
    for (const uint32_t index : kSearchOrder) {
        // Unused slots have an empty id, so without the first test an empty roomId would match one
        // of them.
        if (!roomId.empty() && m_interpretRooms[index].info.roomId == roomId) return &m_interpretRooms[index];
    }
    return nullptr;
}

// False while a left room still waits for its signature; HasLeftRoom covers that phase too.
bool LanguageRejoin::IsRejoiningInterpretRoom() const {
    return std::any_of(m_interpretRooms.begin(), m_interpretRooms.end(),
                       [](const LeftRoom& room) { return room.isRejoining; });
}

bool LanguageRejoin::HasLeftRoom() const {
    return std::any_of(m_interpretRooms.begin(), m_interpretRooms.end(),
                       [](const LeftRoom& room) { return !room.info.roomId.empty(); });
}

// Forgets the rejoin without leaving rooms or returning to the original sound. The recorded work
// states and the original channel setting stay.
void LanguageRejoin::ClearInterpretRejoin() {
    m_interpretRooms = {};
    m_reportsToAwait = 0;
    m_changeAfterwards = nullptr;
    m_signatureTimer.Stop();
}

// Keeps the latest state for each room, so that RestoreWorkState can set it again once the room is
// rejoined.
void LanguageRejoin::NMXMediaInterpretWorkStateRecord(const std::string& roomId, uint32_t state) {
    LOG(Info) << "record work state, roomId: " << roomId << ", state: " << state;
    m_interpretWorkStates[roomId] = state;
}

void LanguageRejoin::RestoreWorkState(const std::string& roomId) const {
    const auto found = m_interpretWorkStates.find(roomId);
    if (found == m_interpretWorkStates.end()) return;
    LOG(Info) << "set working state: " << found->second;
    NMXAdaptor::SetInterpreterWorking(roomId, found->second);
}

// Only records the setting; it is applied when the listen slot has been rejoined.
void LanguageRejoin::NMXMediaInterpretSetEnableOriginalChannel(uint32_t isInclude, uint32_t subType) {
    LOG(Info) << "record enable origin channel, roomId: " << isInclude;
    m_originalChannel = {isInclude, subType};
}
