#pragma once

#include <atomic>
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

/// What somebody who wants into a room brings along, and gets back with the answer.
struct JoinRequest {
    std::string roomId;
    std::string signature;
    std::string relay = {};        ///< that the request goes to
    std::string mediaServer = {};  ///< behind it
    std::string requestSn = {};
    uint32_t role = 0;
    bool wantsFastNetwork = false;  ///< if the conference has one
};

/// The conference whose people meet in the room; languages have rooms of their own.
sim::Meeting* FindRoom(sim::Access& world, const std::string& roomId);

struct Person {
    EngineId userId;
    uint64_t userNo = 0;
};

/// How many lines a picture has at the level that is asked for: 0 to 4.
uint32_t LinesOf(uint32_t level);

/// A picture that the user wants to see.
struct Wish {
    EngineId userId;  ///< "0" for whoever speaks
    uint32_t lines = 0;
    uint32_t frameRate = 0;  ///< 0: as usual
};

/// A picture that is sent or received.
struct Stream {
    Person person;
    EngineId watchedAs = {};  ///< the user id by which the user asked for it
    bool isShare = false;
    bool isBoard = false;    ///< of a whiteboard
    bool isOwn = false;      ///< shared by the user
    bool isCarried = false;  ///< the engine carries this share, and not a data conference
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t frameRate = 0;

    uint32_t BitRate() const;  ///< kbit/s
};

/// How media get through the network, in per cent and milliseconds.
struct Passage {
    uint32_t packetLoss = 0;
    uint32_t delay = 0;
    uint32_t jitter = 0;

    uint32_t Quality() const;  ///< from 1, the best, to 5
};

/// What there is to see and to hear at a moment.
struct Flow {
    std::string roomId;  ///< empty outside of a room
    uint64_t stay = 0;   ///< Room::IsOver tells when it has ended
    Voice user;
    bool isMuted = false;          ///< he
    std::vector<Voice> voices;     ///< of the others
    std::vector<Stream> sent;      ///< the user's own picture, or its preview outside of a room too
    std::vector<Stream> received;  ///< of those that he wants
    std::vector<Stream> shared;    ///< by whoever shares
    Passage network;
};

inline constexpr uint32_t kSoundBitRate = 64;    ///< kbit/s
inline constexpr uint32_t kUsualFrameRate = 15;  ///< of a camera

/// What the engine has been told about the user's own side. Any thread.
struct OwnSide {
    static constexpr uint32_t kWidth = 1280;
    static constexpr uint32_t kHeight = 720;

    std::atomic<bool> hasMicrophone{true};
    std::atomic<bool> hasCamera{false};
    std::atomic<bool> isPlayer{false};  ///< who only receives, whatever he has open
    std::atomic<bool> isPreviewing{false};
    std::atomic<bool> isExternal{false};  ///< the picture comes from the application, not from a camera
    std::atomic<uint32_t> frameRate{kUsualFrameRate};
    std::atomic<bool> hearsOthers{true};
    std::atomic<bool> usesTcp{false};  ///< for media, where UDP does not get through

    bool IsHeard() const { return hasMicrophone && !isPlayer; }
};

/// Hears what happens in the room. On the engine's thread, with no lock held.
class RoomListener {
public:
    virtual void OnJoined(const JoinRequest& request, const Person& user) = 0;
    virtual void OnRefused(const JoinRequest& request, uint32_t error) = 0;
    virtual void OnConnection(const std::string& roomId, bool isUp) = 0;
    /// It does not come back by itself.
    virtual void OnConnectionFailed(const std::string& roomId) = 0;
    /// The servers have ended the user's stay.
    virtual void OnPutOut(const std::string& roomId, uint32_t reason) = 0;
    virtual void OnPerson(const std::string&, const Person&) {}
    virtual void OnShare(const Person&, bool) {}
    virtual void OnAllShares(const std::vector<Person>&) {}
    virtual void OnSharedSound(const Person&, bool) {}
    virtual void OnFloor(const EngineId& speaker) = 0;
    virtual void OnSpeakingWhileMuted() = 0;
    /// There is a voice in what the user sends, or none any more.
    virtual void OnOwnVoice(bool) {}
    virtual void OnFirstPicture(const std::string& roomId, const Stream& picture) = 0;

    // Regularly, while media flow.
    virtual void OnVolumes(const Flow& flow) = 0;
    virtual void OnMeasured(const Flow& flow) = 0;
    virtual void OnPackets(const std::string& roomId, uint64_t count) = 0;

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
    void LeaveLanguage(const std::string& roomId);
    /// Media go through another server from now on.
    void SwitchTo(const std::string& mediaServer);
    std::string MediaServer();

    /// Replaces all wishes for videos, or for shares.
    void Watch(bool isShare, std::vector<Wish> wishes);
    /// Between reports of volumes.
    void SetVolumeInterval(std::chrono::milliseconds interval) { m_volumeInterval = interval; }
    /// A number that rises while media flow.
    uint64_t CountPackets();

    Flow Look();
    /// Whether the user has left since he looked.
    bool IsOver(const Flow& flow) const { return flow.stay != m_stay; }

    OwnSide own;

private:
    void Enter(sim::Access& world, const JoinRequest& request, uint32_t failure);
    std::string Clear();
    /// Whether media get through.
    bool IsFlowing(sim::Access& world) const;
    std::vector<Stream> Pictures(sim::Meeting& meeting, bool isShare) const;

    void OnChange(const sim::Change& change) override;
    void OnNetwork(const sim::Network& network) override;
    void TellPeople(const sim::Change& change);
    void TellFloor(sim::Meeting& meeting);
    void TellOwnVoice(const sim::Member* user);
    void TellShares(const sim::Meeting& meeting);
    void TellAllShares(const sim::Meeting& meeting);
    void TellSharers(std::map<uint64_t, EngineId>& told, std::map<uint64_t, EngineId> now,
                     void (RoomListener::*event)(const Person&, bool));
    void TellFirstPictures(sim::Meeting& meeting);
    void Report(void (RoomListener::*event)(const Flow& flow));

    /// Has the listener told on its thread.
    template <class... Params, class... Args>
    void Tell(void (RoomListener::*event)(Params...), Args... args) {
        m_thread.Post([this, event, ... args = std::move(args)] { (m_listener.*event)(args...); });
    }

    const sim::MediaEngine m_engine;
    RoomListener& m_listener;
    sim::EventThread& m_thread;
    std::atomic<uint64_t> m_stay{0};
    std::atomic<std::chrono::milliseconds> m_volumeInterval{std::chrono::seconds(1)};

    // Whoever holds the world may touch what follows.
    std::shared_ptr<char> m_attempts = std::make_shared<char>();  // given up when this is replaced
    std::string m_id;                                             // empty outside of a room
    std::set<std::string> m_inside;                               // with the rooms of languages
    std::string m_mediaServer;
    bool m_isConnected = false;
    bool m_hasFailed = false;
    bool m_isHeard = false;                  // the user, as told last
    EngineId m_floor;                        // as told last
    std::map<uint64_t, EngineId> m_sharers;  // ids by number, as told last
    std::map<uint64_t, EngineId> m_soundSharers;
    std::vector<Wish> m_wishes[2];  // for videos and for shares
    std::set<uint64_t> m_arrived;   // whose pictures have been told of
    uint64_t m_packets = 0;

    Pulse m_volumes;
    Pulse m_measurements;
    Pulse m_packetCounts;
};

}  // namespace media
