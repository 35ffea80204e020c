#include "media/room.h"

#include <algorithm>
#include <utility>

using sim::Access;
using sim::Meeting;
using sim::Member;
using sim::milliseconds;

namespace media {
namespace {

// What the media servers answer.
constexpr uint32_t kNoSuchRoom = 90000012;
constexpr uint32_t kBadSignature = 90000013;

/// The conference whose people meet in the room; languages have rooms of their own.
Meeting* FindRoom(Access& world, const std::string& roomId) {
    if (Meeting* meeting = world.FindRoom(roomId)) return meeting;
    for (Meeting* meeting : world.Meetings()) {
        const auto isRoom = [&](const auto& channel) { return channel.roomId == roomId; };
        if (std::ranges::any_of(meeting->channels, isRoom)) return meeting;
    }
    return nullptr;
}

Person PersonOf(const Member& member) {
    return {member.record.rtcUserId, member.userNo};
}

bool IsOther(const Member& member) {
    return !member.isUser && member.place == sim::Place::Inside;
}

}  // namespace

Room::Room(sim::MediaEngine engine, RoomListener& listener, sim::EventThread& thread)
    : m_engine(engine), m_listener(listener), m_thread(thread) {
    sim::AddView(*this);
}

Room::~Room() {
    sim::RemoveView(*this);
    const Access world;
    m_attempts.reset();
}

// ---- In and out ----

void Room::Join(const JoinRequest& request, const sim::Fate& fate) {
    std::weak_ptr<char> attempt;
    {
        Access world;
        if (!world.GetNetwork().isMediaUp) return;  // lost on the way
        attempt = m_attempts;
    }
    for (uint32_t i = 0; i < fate.answers; ++i) {
        sim::After(fate.delay, [this, attempt, request, failure = fate.failure] {
            Access world;
            if (!attempt.expired()) Enter(world, request, failure);
        });
    }
}

void Room::Enter(Access& world, const JoinRequest& request, uint32_t failure) {
    Meeting* meeting = FindRoom(world, request.roomId);
    Member* user = meeting && meeting->info.engine == m_engine ? meeting->User() : nullptr;
    const uint32_t error = failure                                           ? failure
                           : !user                                           ? kNoSuchRoom
                           : sim::MediaSignature(*user) != request.signature ? kBadSignature
                                                                             : 0;
    if (error) return Tell(&RoomListener::OnRefused, request, error);
    Tell(&RoomListener::OnJoined, request, PersonOf(*user));
    Tell(&RoomListener::OnConnection, request.roomId, true);
    if (meeting->roomId != request.roomId) return;

    user->isInRoom = true;
    m_id = request.roomId;
    m_isConnected = true;
    for (const auto& [handle, member] : meeting->members) {
        if (IsOther(*member)) Tell(&RoomListener::OnPerson, m_id, PersonOf(*member));
    }
    TellFloor(*meeting);
    TellShare(*meeting);
}

std::string Room::Leave() {
    Access world;
    m_attempts = std::make_shared<char>();
    m_floor.clear();
    m_sharer = {};
    Meeting* meeting = m_id.empty() ? nullptr : world.FindRoom(m_id);
    if (Member* user = meeting ? meeting->User() : nullptr) user->isInRoom = false;
    return std::exchange(m_id, {});
}

uint64_t Room::CountPackets() {
    constexpr uint64_t kBetweenQuestions = 50;
    Access world;
    if (!m_id.empty() && world.GetNetwork().isMediaUp) m_packets += kBetweenQuestions;
    return m_packets;
}

// ---- What happens there ----

void Room::OnChange(const sim::Change& change) {
    if (m_id.empty() || change.meeting.roomId != m_id) return;
    TellPeople(change);
    if (change.isSpeakerChanged) TellFloor(change.meeting);
    TellShare(change.meeting);
}

void Room::OnNetwork(const sim::Network& network) {
    if (m_id.empty() || std::exchange(m_isConnected, network.isMediaUp) == network.isMediaUp) return;
    Tell(&RoomListener::OnConnection, m_id, bool{network.isMediaUp});
}

void Room::TellPeople(const sim::Change& change) {
    for (const Member* member : change.members) {
        if (member->shownIn == sim::Listing::None && IsOther(*member)) {
            Tell(&RoomListener::OnPerson, m_id, PersonOf(*member));
        }
    }
}

void Room::TellFloor(const Meeting& meeting) {
    const std::string floor =
        meeting.speaking.empty() ? "" : meeting.members.at(meeting.speaking.front())->record.participantId;
    if (std::exchange(m_floor, floor) != floor && !floor.empty()) Tell(&RoomListener::OnFloor, floor);
}

/// The user's own share is answered where he asks for it.
void Room::TellShare(Meeting& meeting) {
    const Member* member = meeting.Sharer();
    const Person sharer = member && !member->isUser ? PersonOf(*member) : Person{};
    const Person before = std::exchange(m_sharer, sharer);
    if (before.userNo == sharer.userNo) return;
    const bool isSharing = sharer.userNo != 0;
    Tell(&RoomListener::OnShare, isSharing ? sharer : before, isSharing);
}

}  // namespace media
