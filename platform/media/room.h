#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "media/pulse.h"
#include "media/sound.h"
#include "sim/activity.h"
#include "sim/world_state.h"

namespace media {

/// What the user sends to join a room. The answer refers to it.
struct JoinRequest {
    std::string roomId;
    std::string signature;
    std::string relay = {};        ///< the media relay that the request goes to
    std::string mediaServer = {};  ///< the media server behind the relay
    std::string requestSn = {};
    uint32_t role = 0;
    bool wantsAcceleratedNetwork = false;  ///< uses the accelerated network, if the conference has one
};

/// Finds the conference that the room belongs to. It may be the room of an interpreted language.
sim::Meeting* FindRoom(sim::Access& world, const std::string& roomId);

struct Person {
    EngineId userId;
    uint64_t userNo = 0;
};

/// The number of lines of a picture at a requested level. Levels go from 0 to 4.
uint32_t LinesOf(uint32_t level);

/// A picture that the user wants to see.
struct Wish {
    EngineId userId;  ///< "0" for the participant who speaks
    uint32_t lines = 0;
    uint32_t frameRate = 0;  ///< 0: the usual rate
};

/// A picture that is sent or received.
struct Stream {
    Person person;
    EngineId watchedAs = {};  ///< the user id that the user had asked for
    bool isShare = false;
    bool isBoard = false;    ///< shows a whiteboard
    bool isOwn = false;      ///< shared by the user
    bool isCarried = false;  ///< the engine carries this share, and not a data conference
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t frameRate = 0;

    uint32_t BitRate() const;  ///< kbit/s
};

/// How well media get through the network, in per cent and milliseconds.
struct NetworkQuality {
    uint32_t packetLoss = 0;
    uint32_t delay = 0;
    uint32_t jitter = 0;

    uint32_t Quality() const;  ///< from 1, the best, to 5
};

/// What can be seen and heard at one moment.
struct RoomMedia {
    std::string roomId;  ///< empty outside of a room
    uint64_t stay = 0;   ///< tells Room::IsOver whether the user has left since then
    Voice user;
    bool isMuted = false;          ///< the user
    std::vector<Voice> voices;     ///< of the other participants
    std::vector<Stream> sent;      ///< the user's own picture; its preview is possible outside of a room, too
    std::vector<Stream> received;  ///< the pictures that the user wants to see
    std::vector<Stream> shared;    ///< all shares in the room
    NetworkQuality network;
};

inline constexpr uint32_t kSoundBitRate = 64;    ///< kbit/s
inline constexpr uint32_t kUsualFrameRate = 15;  ///< of a camera

/// What the library has told the engine about the user's own media. Any thread.
struct OwnSide {
    static constexpr uint32_t kWidth = 1280;
    static constexpr uint32_t kHeight = 720;

    std::atomic<bool> hasMicrophone{true};
    std::atomic<bool> hasCamera{false};
    std::atomic<bool> isPlayer{false};  ///< the user only receives, even with an open microphone or camera
    std::atomic<bool> isPreviewing{false};
    std::atomic<bool> isExternal{false};  ///< the picture comes from the application, not from a camera
    std::atomic<uint32_t> frameRate{kUsualFrameRate};
    std::atomic<bool> hearsOthers{true};
    std::atomic<bool> usesTcp{false};  ///< for media, because UDP does not get through

    bool IsHeard() const { return hasMicrophone && !isPlayer; }
};

/// Is told what happens in the room. Called on the engine's thread, with no lock held.
class RoomListener {
public:
    virtual void OnJoined(const JoinRequest& request, const Person& user) = 0;
    virtual void OnRefused(const JoinRequest& request, uint32_t error) = 0;
    virtual void OnConnection(const std::string& roomId, bool isUp) = 0;
    /// The connection has failed, and will not come back by itself.
    virtual void OnConnectionFailed(const std::string& roomId) = 0;
    /// The servers have removed the user from the room.
    virtual void OnRemovedByServers(const std::string& roomId, uint32_t reason) = 0;
    virtual void OnPerson(const std::string&, const Person&) {}
    virtual void OnShare(const Person&, bool) {}
    virtual void OnAllShares(const std::vector<Person>&) {}
    virtual void OnSharedSound(const Person&, bool) {}
    virtual void OnActiveSpeaker(const EngineId& speaker) = 0;
    virtual void OnSpeakingWhileMuted() = 0;
    /// The sound that the user sends begins or ceases to contain a voice.
    virtual void OnOwnVoice(bool) {}
    virtual void OnFirstPicture(const std::string& roomId, const Stream& picture) = 0;

    // Called regularly while the user is in the room.
    virtual void OnVolumes(const RoomMedia& flow) = 0;
    virtual void OnMeasured(const RoomMedia& flow) = 0;
    virtual void OnPackets(const std::string& roomId, uint64_t count) = 0;

protected:
    ~RoomListener() = default;
};

/// The media room that an engine's user is in or joins. Any thread.
class Room final : private sim::View {
public:
    Room(sim::MediaEngine engine, RoomListener& listener, sim::EventThread& thread);
    /// The thread may still hold events of this room. So it has to end before the room is destroyed.
    ~Room();

    /// Starts to join. The user may be in the rooms of interpreted languages and in the conference's own room
    /// at the same time.
    void Join(const JoinRequest& request, const sim::Fate& fate);
    /// Returns the id of the room that the user was in, or an empty text. A join that is still running is
    /// given up.
    std::string Leave();
    /// Calls `tell` on the listener's thread when the engine has left (Manners::leavingTime).
    void AfterLeaving(std::function<void()> tell);
    /// The engine refuses to join another room.
    bool IsLeaving() const;
    void LeaveLanguage(const std::string& roomId);
    /// Media go through another server from now on.
    void SwitchTo(const std::string& mediaServer);
    std::string MediaServer();

    /// Replaces all wishes for videos, or for shares.
    void Watch(bool isShare, std::vector<Wish> wishes);
    /// The time between two reports of volumes.
    void SetVolumeInterval(std::chrono::milliseconds interval) { m_volumeInterval = interval; }
    /// Returns a number that grows while media arrive.
    uint64_t CountPackets();

    RoomMedia Look();
    /// Whether the user has left since Look returned this flow.
    bool IsOver(const RoomMedia& flow) const { return flow.stay != m_stay; }

    OwnSide own;

private:
    void Enter(sim::Access& world, const JoinRequest& request, uint32_t failure);
    std::string Clear();
    /// Whether media get through.
    bool IsFlowing(sim::Access& world) const;
    std::vector<Stream> Pictures(sim::Meeting& meeting, bool isShare) const;

    void OnChange(const sim::Change& change) override;
    void OnNetwork(const sim::Network& network) override;
    void ReportParticipants(const sim::Change& change);
    void TellFloor(sim::Meeting& meeting);
    void TellOwnVoice(const sim::Member* user);
    void TellShares(const sim::Meeting& meeting);
    void TellAllShares(const sim::Meeting& meeting);
    void TellSharers(std::map<uint64_t, EngineId>& told, std::map<uint64_t, EngineId> now,
                     void (RoomListener::*event)(const Person&, bool));
    void TellFirstPictures(sim::Meeting& meeting);
    void Report(void (RoomListener::*event)(const RoomMedia& flow));

    /// Calls the listener on its thread.
    template <class... Params, class... Args>
    void Tell(void (RoomListener::*event)(Params...), Args... args) {
        m_thread.Post([this, event, ... args = std::move(args)] { (m_listener.*event)(args...); });
    }

    const sim::MediaEngine m_engine;
    RoomListener& m_listener;
    sim::EventThread& m_thread;
    std::atomic<uint64_t> m_stay{0};
    std::atomic<uint64_t> m_leavesUntil{0};  // run time in milliseconds
    std::atomic<std::chrono::milliseconds> m_volumeInterval{std::chrono::seconds(1)};

    // The world's lock guards all that follows.
    std::shared_ptr<char> m_attempts = std::make_shared<char>();  // replaced when running joins are given up
    std::string m_id;                                             // empty outside of a room
    std::set<std::string> m_inside;                               // all joined rooms, with those of languages
    std::string m_mediaServer;
    bool m_isConnected = false;
    bool m_hasFailed = false;
    bool m_isHeard = false;                  // whether the user's voice is sent, as last reported
    EngineId m_floor;                        // as last reported
    std::map<uint64_t, EngineId> m_sharers;  // ids by number, as last reported
    std::map<uint64_t, EngineId> m_soundSharers;
    std::vector<Wish> m_wishes[2];  // for videos and for shares
    std::set<uint64_t> m_arrived;   // participants whose first picture was reported
    uint64_t m_packets = 0;
    std::shared_ptr<char> m_life = std::make_shared<char>();

    Pulse m_volumes;
    Pulse m_measurements;
    Pulse m_packetCounts;
};

}  // namespace media
