#pragma once

#include <memory>
#include <string>

#include "sim/activity.h"
#include "sim/world_state.h"

namespace media {

/// What somebody who wants into a room brings along, and gets back with the answer.
struct JoinRequest {
    std::string roomId;
    std::string signature;
    std::string server;
    uint32_t role = 0;
};

struct Person {
    std::string userId;
    uint64_t userNo = 0;
};

/// Hears what happens in the room. On the engine's thread, with no lock held.
class RoomListener {
public:
    virtual void OnJoined(const JoinRequest& request, const Person& user) = 0;
    virtual void OnRefused(const JoinRequest& request, uint32_t error) = 0;
    virtual void OnConnection(const std::string& roomId, bool isUp) = 0;
    /// The floor belongs to a participant, as conference control names people.
    virtual void OnFloor(const std::string& participantId) = 0;
    virtual void OnPerson(const std::string&, const Person&) {}
    virtual void OnShare(const Person&, bool) {}

protected:
    ~RoomListener() = default;
};

/// The media room that the user of an engine is in, and his way into it. Any thread.
class Room final : private sim::View {
public:
    Room(sim::MediaEngine engine, RoomListener& listener, sim::EventThread& thread);
    /// The thread may still hold events of the room's, and so has to end before the room is gone.
    ~Room();

    /// Starts to join. The rooms of interpreted languages are joined beside the conference's own.
    void Join(const JoinRequest& request, const sim::Fate& fate);
    /// Returns which room it was, or nothing. A join on its way is given up.
    std::string Leave();

    /// A number that rises while media flow.
    uint64_t CountPackets();

private:
    void Enter(sim::Access& world, const JoinRequest& request, uint32_t failure);
    void OnChange(const sim::Change& change) override;
    void OnNetwork(const sim::Network& network) override;
    void TellPeople(const sim::Change& change);
    void TellFloor(const sim::Meeting& meeting);
    void TellShare(sim::Meeting& meeting);

    /// Has the listener told on its thread.
    template <class... Params, class... Args>
    void Tell(void (RoomListener::*event)(Params...), Args... args) {
        m_thread.Post([this, event, ... args = std::move(args)] { (m_listener.*event)(args...); });
    }

    const sim::MediaEngine m_engine;
    RoomListener& m_listener;
    sim::EventThread& m_thread;

    // Whoever holds the world may touch what follows.
    std::shared_ptr<char> m_attempts = std::make_shared<char>();  // given up when this is replaced
    std::string m_id;                                             // empty outside of a room
    bool m_isConnected = false;
    std::string m_floor;  // as told last
    Person m_sharer;
    uint64_t m_packets = 0;
};

}  // namespace media
