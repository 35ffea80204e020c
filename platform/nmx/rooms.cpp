#include <algorithm>
#include <cstring>

#include "nmx/engine.h"
#include "oko_os_adapter/vesk.h"

using sim::Access;
using sim::Meeting;
using sim::Member;
using sim::milliseconds;

namespace nmx {
namespace {

constexpr uint32_t kNotInRoom = 1;
// What the media servers answer.
constexpr uint32_t kNoSuchRoom = 90000012;
constexpr uint32_t kBadSignature = 90000013;
constexpr uint32_t kMediaPort = 8443;

std::string Text(const char* text) {
    return text ? text : "";
}

/// The conference whose people meet in the room; languages have rooms of their own.
Meeting* FindRoom(Access& world, const std::string& roomId) {
    if (Meeting* meeting = world.FindRoom(roomId)) return meeting;
    for (Meeting* meeting : world.Meetings()) {
        const auto isRoom = [&](const auto& channel) { return channel.roomId == roomId; };
        if (std::ranges::any_of(meeting->channels, isRoom)) return meeting;
    }
    return nullptr;
}

/// 0 when the servers let the user in.
uint32_t Check(Meeting* meeting, const Member* user, const std::string& signature) {
    if (!meeting || !user) return kNoSuchRoom;
    return sim::MediaSignature(*user) == signature ? 0 : kBadSignature;
}

}  // namespace

uint32_t Engine::joinRoom(const SRTCJoinParam* param, const char* roomId, uint32_t mediaType) {
    if (!param || !roomId) return kNotInRoom;
    const std::string room = roomId;
    const sim::Fate fate = sim::NoteCall("joinRoom", room, mediaType);
    if (fate.refusal) return static_cast<uint32_t>(fate.refusal);

    const std::string signature =
        Text(param->signature).empty() ? Text(param->joinText1) : Text(param->signature);
    const SRTCRoleType role = param->role;
    const std::string mrcAddr = Text(param->mrcAddr);
    const auto answer = [this, room, signature, role, mrcAddr, failure = fate.failure] {
        Access world;
        Meeting* meeting = FindRoom(world, room);
        Member* user = meeting ? meeting->User() : nullptr;
        const uint32_t error = failure ? failure : Check(meeting, user, signature);
        if (error) {
            return Raise(
                [=](auto& handler) { handler.onJoinRoomFailure(room.c_str(), role, error, "refused"); });
        }
        const std::string userId = user->record.rtcUserId;
        const uint64_t userNo = user->userNo;
        Raise([=](auto& handler) {
            SRTCJoinSucParam joined{};
            joined.role = role;
            joined.userId = userId.c_str();
            joined.mediaSrvAddr = joined.mrcAddr = mrcAddr.c_str();
            joined.mediaSrvDomain = joined.mediaEipAddr = "";
            joined.mediaSrvUdpPort = joined.mediaSrvTcpPort = kMediaPort;
            joined.userNo = userNo;
            handler.onJoinRoomSuccessEx(room.c_str(), joined);
            handler.onConnectStateChange(room.c_str(), SRTC_CONN_CONNECTED, SRTC_CONN_REASON_NONE, "");
        });
        if (meeting->roomId != room) return;
        user->isInRoom = true;
        {
            const std::lock_guard lock(m_mutex);
            m_mainRoom = room;
        }
        for (const auto& [handle, member] : meeting->members) {
            if (member->place != sim::Place::Inside || member->isUser) continue;
            Raise([room, id = std::string(member->record.rtcUserId), no = member->userNo](auto& handler) {
                handler.onUserJoined(room.c_str(), id.c_str(), 0, no);
            });
        }
        TellSpeakers(*meeting);
        TellShares(*meeting);
    };
    milliseconds delay{0};
    {
        Access world;
        delay = world.GetNetwork().isMediaUp ? world.GetNetwork().delay : milliseconds(-1);
    }
    if (delay < milliseconds(0)) return 0;  // lost on the way
    for (uint32_t i = 0; i < fate.answers; ++i) sim::After(delay + fate.delay, answer);
    return 0;
}

uint32_t Engine::leaveRoom(uint32_t leaveMode) {
    if (const uint32_t refusal = Note("leaveRoom", leaveMode)) return refusal;
    std::string room;
    {
        const std::lock_guard lock(m_mutex);
        room.swap(m_mainRoom);
        m_lastSpeaker.clear();
        m_lastSharer = 0;
    }
    if (room.empty()) return kNotInRoom;
    {
        Access world;
        Meeting* meeting = world.FindRoom(room);
        if (Member* user = meeting ? meeting->User() : nullptr) user->isInRoom = false;
    }
    Raise([room](auto& handler) { handler.onLeaveRoom(room.c_str(), SRTC_LEAVE_BY_USER, {}); });
    return 0;
}

uint32_t Engine::leaveRoomById(const char* roomId, uint32_t mode) {
    if (const uint32_t refusal = Note("leaveRoomById", roomId, mode)) return refusal;
    Raise(
        [room = Text(roomId)](auto& handler) { handler.onLeaveRoom(room.c_str(), SRTC_LEAVE_BY_USER, {}); });
    return 0;
}

uint32_t Engine::setUserRole(SRTCRoleType role) {
    return Note("setUserRole", role);
}
uint32_t Engine::changeUserName(const char* name) {
    return Note("changeUserName", name);
}

uint32_t Engine::getUserNoByUserId(SRTCUserNoInfo* info) {
    if (const uint32_t refusal = Note("getUserNoByUserId", info->userId)) return refusal;
    Access world;
    info->userNo = 0;
    for (Meeting* meeting : world.Meetings()) {
        if (const Member* member = meeting->FindById(info->userId)) info->userNo = member->userNo;
    }
    return info->userNo ? 0 : kNotInRoom;
}

uint32_t Engine::getUserIdByUserNo(SRTCUserNoInfo* info) {
    if (const uint32_t refusal = Note("getUserIdByUserNo", info->userNo)) return refusal;
    Access world;
    std::memset(info->userId, 0, sizeof info->userId);
    for (Meeting* meeting : world.Meetings()) {
        for (const auto& [handle, member] : meeting->members) {
            if (member->userNo != info->userNo) continue;
            std::string_view(member->record.rtcUserId).copy(info->userId, sizeof info->userId - 1);
            return 0;
        }
    }
    return kNotInRoom;
}

/// Rises while media flow.
uint64_t Engine::getTotalPacketCount() {
    Access world;
    const std::lock_guard lock(m_mutex);
    if (!m_mainRoom.empty() && world.GetNetwork().isMediaUp) m_packets += 50;
    return m_packets;
}

uint32_t Engine::getSystemInfo(tagGlobalSysInfo* info) {
    if (const uint32_t refusal = Note("getSystemInfo")) return refusal;
    *info = {};
    info->deviceCpu = 20;
    info->appCpu = 5;
    info->usCurrentCpuSpeed = 2.5;
    info->threadCount = 40;
    info->ullTotalPhys = uint64_t{16} << 30;
    info->ullPrivateWS = info->ullPrivateUsage = uint64_t{300} << 20;
    info->uiMemoryUsageRatio = 50;
    return 0;
}

uint32_t Engine::mediaCapControl(const SRTCMediaCapControl* control) {
    return control ? Note("mediaCapControl", *control) : kNotInRoom;
}

// ---- What happens in the world ----

void Engine::OnChange(const sim::Change& change) {
    std::string room;
    {
        const std::lock_guard lock(m_mutex);
        room = m_mainRoom;
    }
    if (room.empty() || change.meeting.roomId != room) return;
    TellPeople(change);
    if (change.isSpeakerChanged) TellSpeakers(change.meeting);
    TellShares(change.meeting);
}

void Engine::OnNetwork(const sim::Network& network) {
    const std::lock_guard lock(m_mutex);
    if (m_mainRoom.empty()) return;
    Raise([room = m_mainRoom, isUp = network.isMediaUp](auto& handler) {
        handler.onConnectStateChange(room.c_str(), isUp ? SRTC_CONN_CONNECTED : SRTC_CONN_RECONNECTING,
                                     isUp ? SRTC_CONN_REASON_NONE : SRTC_CONN_REASON_LOST, "");
    });
}

void Engine::TellPeople(const sim::Change& change) {
    for (const Member* member : change.members) {
        const bool hasCome = member->shownIn == sim::Listing::None && member->place == sim::Place::Inside;
        if (!hasCome || member->isUser) continue;
        Raise([room = change.meeting.roomId, id = std::string(member->record.rtcUserId), no = member->userNo](
                  auto& handler) { handler.onUserJoined(room.c_str(), id.c_str(), 0, no); });
    }
}

void Engine::TellSpeakers(const Meeting& meeting) {
    std::vector<SRTCVolumeInfo> volumes;
    for (const uint32_t handle : meeting.speaking) {
        const Member& member = *meeting.members.at(handle);
        SRTCVolumeInfo& info = volumes.emplace_back();
        std::string_view(member.record.rtcUserId).copy(info.userId, sizeof info.userId - 1);
        info.volume = member.volume;
    }
    // The floor belongs to a participant, as conference control names people.
    const std::string loudest =
        meeting.speaking.empty() ? "" : meeting.members.at(meeting.speaking.front())->record.participantId;
    const std::lock_guard lock(m_mutex);
    const bool isOther = std::exchange(m_lastSpeaker, loudest) != loudest;
    Raise([room = meeting.roomId, volumes = std::move(volumes), loudest, isOther](auto& handler) {
        const std::shared_ptr<SRTCVolumeInfo[]> array(new SRTCVolumeInfo[volumes.size()]);
        std::ranges::copy(volumes, array.get());
        uint32_t total = 0;
        for (const SRTCVolumeInfo& info : volumes) total = std::max(total, info.volume);
        handler.onUserVolumeStats(room.c_str(), array, static_cast<uint32_t>(volumes.size()), total);
        if (isOther && !loudest.empty()) handler.onActiveSpeaker(loudest.c_str());
    });
}

}  // namespace nmx
