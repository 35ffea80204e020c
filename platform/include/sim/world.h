#pragma once

#include <chrono>
#include <cstdint>
#include <cstring>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "oko_commonlib/person_ids.h"
#include "oko_confctrl/status_records.h"

// The world behind the stand-ins: conferences with people in them, the servers between, and a network that
// may break. All libraries of the platform show the same world. A test, the demo or a benchmark tells its
// story:
//
//     auto conf = sim::World::Get().AddConference({.id = "123456", .password = "x"});
//     auto anna = conf.Join("Anna");
//     anna.RaiseHand();
//
// Any thread may call anything here. A change has happened when its call returns; what the library hears of
// it arrives on the threads of the stand-ins, and has arrived when sim::Settle() returns.

namespace sim {

using std::chrono::milliseconds;

enum class MediaEngine : uint32_t { Nmx = 1, Rtc = 5 };
enum class Role : int32_t { Attendee = 0, Host = 1, Audience = 2 };

// What the conference servers answer when they refuse.
inline constexpr uint32_t kNoSuchConference = 111070005;  ///< or none any more
inline constexpr uint32_t kWrongPassword = 111070009;
inline constexpr uint32_t kNoPermission = 111070012;
inline constexpr uint32_t kNoSuchParticipant = 111070013;
inline constexpr uint32_t kNoSuchEntry = 111070015;  ///< another thing that the request names
inline constexpr uint32_t kConferenceLocked = 111070014;
inline constexpr uint32_t kConferenceFull = 111070016;
inline constexpr uint32_t kAudienceFull = 112051014;
inline constexpr uint32_t kInAnotherConference = 111071106;
inline constexpr uint32_t kRemovedByHost = 111070017;
inline constexpr uint32_t kNoAnswer = 414100003;  ///< said by the library itself: none came in time
inline constexpr uint32_t kLinkBroken = 414100008;

struct ConferenceInfo {
    std::string id = {};            ///< up to 15 characters; made up when empty
    std::string password = {};      ///< without one everybody may come
    std::string hostPassword = {};  ///< makes its user the host
    std::string subject = "Weekly meeting";
    std::string organizer = "Olivia";
    MediaEngine engine = MediaEngine::Nmx;
    bool isVideo = true;
    bool isWebinar = false;          ///< guests are its audience
    bool hasWaitingRoom = false;     ///< guests come in when the host lets them
    bool waitsForHost = false;       ///< guests come in when a host is there
    bool isLiveForAudience = false;  ///< the audience of this webinar watches a live stream
    bool sharesOverEngine = false;   ///< over its auxiliary stream, not in a data conference
    uint32_t joinStatus = 0;         ///< of those inside: 0, 5 or 6
    uint32_t limit = 10000;          ///< for members
    uint32_t audienceLimit = 10000;
    /// Languages into which interpreters speak. They are numbered from 2 on in this order, whatever their
    /// names: begin with "English", which is 2 everywhere else.
    std::vector<std::string> interpretation = {};
    bool isCallOfTwo = false;    ///< of whoever comes first to the user
    bool isInUsersList = false;  ///< among the conferences that the user has booked or is invited to
    std::string corpId = {};     ///< whose service it belongs to, if not the user's
    std::string region = {};
    bool isEncrypted = false;  ///< end to end
    /// Its media may also go over an accelerated network, and do so at first.
    bool hasSecondNetwork = false;
};

/// Somebody who comes to a conference.
struct Person {
    std::string name;
    Role role = Role::Attendee;
    bool isMuted = true;
    bool hasCameraOpen = false;
    bool isGuest = false;  ///< without an account
    int32_t deviceType = 0;
    std::string number = {};  ///< made up when empty
    std::string capabilities = "1,2,4,7,8,10,11,12,14,23,24,37,40,42";
};

/// The two chroma values that are all over somebody's picture.
struct Colour {
    uint8_t u;
    uint8_t v;
    bool operator==(const Colour&) const = default;
};

/// Somebody in a conference. A copy means the same person; who has left does nothing any more.
class Participant {
public:
    ParticipantId Id() const;  ///< the server's
    EngineId RtcUserId() const;
    std::string Name() const;
    // How to know this person in the frames of a media engine.
    Colour PictureColour() const;
    uint32_t VoicePitch() const;  ///< in hertz

    /// In the conference or its audience, not in the waiting room.
    bool IsPresent() const;
    bool IsWaiting() const;

    void PickUp();  ///< comes in, after the conference has called
    void Leave();   ///< or does not pick up
    void Rename(const std::string& name);
    void RaiseHand();
    void LowerHand();
    void Mute();
    void Unmute();
    void OpenCamera();
    void CloseCamera();
    void Speak(uint32_t volume = 50);  ///< until StopSpeaking, up to 100
    void StopSpeaking();
    void StartShare();
    void StopShare();
    void Write(const std::string& text);     ///< in the conference's chat
    void Subtitle(const std::string& text);  ///< says it, for who has opened subtitles

    // As the host.
    void Mute(const Participant& other);
    void Unmute(const Participant& other);
    void Remove(const Participant& other);
    void LetIn(const Participant& other);  ///< from the waiting room
    void MoveToWaitingRoom(const Participant& other);
    void MakeHost(const Participant& other);
    void SwitchRole(const Participant& other, Role role);

    /// For everything else: a handle of this person's own. Any request of oko_confctrl/operations.h is this
    /// person's when it is made with it, and is carried out before it returns.
    uint32_t Handle() const { return m_handle; }
    /// The codes of the keys that others have pressed for this person, who is called by telephone.
    std::vector<uint32_t> PressedKeys() const;
    /// How often this person was sent an event that is for one person alone: an invitation, an answer, a
    /// result.
    uint32_t Received(uint32_t event) const;

    /// A field as the servers report it: anna.Set(&tagCONFCTRL_S_PARTICIPANT::isRollCall, 1).
    template <class Field, class Value>
    void Set(Field tagCONFCTRL_S_PARTICIPANT::*field, const Value& value) {
        Change([&](tagCONFCTRL_S_PARTICIPANT& record) { Assign(record.*field, value); });
    }
    template <class Field>
    Field Get(Field tagCONFCTRL_S_PARTICIPANT::*field) const {
        return Record().*field;
    }
    tagCONFCTRL_S_PARTICIPANT Record() const;
    void SetRecord(const tagCONFCTRL_S_PARTICIPANT& record);

private:
    friend class Conference;
    explicit Participant(uint32_t handle) : m_handle(handle) {}

    /// Meanwhile nobody else changes anything.
    void Change(const std::function<void(tagCONFCTRL_S_PARTICIPANT&)>& change);

    template <size_t size>
    static void Assign(char (&field)[size], std::string_view value) {
        std::memset(field, 0, size);
        value.copy(field, size - 1);
    }
    template <class Field, class Value>
    requires std::is_arithmetic_v<Field>
    static void Assign(Field& field, Value value) { field = static_cast<Field>(value); }

    uint32_t m_handle;
};

/// A conference. A copy means the same one.
class Conference {
public:
    const std::string& Id() const { return m_id; }
    bool IsRunning() const;

    Participant Join(const std::string& name) { return Join(Person{.name = name}); }
    Participant Join(const Person& person);
    /// Many at once, named by the text and a number. The library hears of them in one event.
    std::vector<Participant> JoinMany(uint32_t count, const std::string& name = "Guest ");
    /// The user of the library, who is not there before the library has joined.
    Participant User() const;
    /// Everybody who is listed, also those who are called, wait or have left. The user comes first.
    std::vector<Participant> Participants() const;

    /// The servers end it, for a reason that users may read.
    void End(uint32_t result = 0, const std::string& reason = {});
    /// The servers lose the user, who is told that it has ended for him. The others go on.
    void DropUser(uint32_t result = 0, const std::string& reason = {});
    /// The servers send the user to his media room (1), his data conference (2) or both (3) once more.
    void RejoinMedia(uint32_t rejoinKind);
    /// Whether media are encrypted from end to end, for whoever joins from now on.
    void SetEncrypted(bool isEncrypted);
    /// The media servers put the user out of his media room. For one reason, 11, the NMX engine's may come
    /// back at once.
    void PutOutOfMediaRoom(uint32_t reason);
    /// The user's engine gives up its connection to that room, which stays away until he joins it again.
    void FailMediaConnection();
    /// The user is called into it, as CONFCTRL_E_EVT_CONF_INCOMING_IND tells.
    void CallUser(const std::string& callerName);

    // What the servers or a host make everybody see. Who comes later is told as well.

    /// Nobody chooses any more whom he watches: it is the composed picture, or this person.
    void LockView();
    void LockView(const Participant& watched);
    void UnlockView();
    /// The servers compose one picture, in which this person is the large one.
    void ComposePicture(const Participant& large);
    void StopComposing();
    /// Words that may not be written in the chat.
    void SetSensitiveWords(const std::vector<std::string>& words);

    /// A field of the conference's state: conf.Set(&tagCONFCTRL_S_CONF_STATUS::isPaused, 1).
    template <class Value>
    void Set(uint32_t tagCONFCTRL_S_CONF_STATUS::*field, Value value) {
        SetNumber(field, static_cast<uint32_t>(value));
    }
    uint32_t Get(uint32_t tagCONFCTRL_S_CONF_STATUS::*field) const;

private:
    friend class World;
    explicit Conference(std::string id) : m_id(std::move(id)) {}
    void SetNumber(uint32_t tagCONFCTRL_S_CONF_STATUS::*field, uint32_t value);

    std::string m_id;
};

/// A call that a stand-in got from the library.
struct Call {
    std::string operation;          ///< without oko_confctrl_; an engine's as it is
    std::vector<std::string> args;  ///< numbers and texts, in their order
    std::string record;             ///< the bytes of a record, or of the entries of a list

    /// The record, or one entry. What it points to is gone.
    template <class Record>
    Record As(size_t index = 0) const {
        Record copy{};
        if ((index + 1) * sizeof copy <= record.size()) {
            std::memcpy(static_cast<void*>(&copy), record.data() + index * sizeof copy, sizeof copy);
        }
        return copy;
    }
};

/// The network between the user and the servers. The media engines report how well it does.
struct Network {
    milliseconds delay{20};  ///< of media
    milliseconds jitter{5};
    uint32_t lossPercent = 0;
    uint32_t bandwidth = 0;  ///< for media, in kbit/s; 0 is enough for all. What does not fit is lost.
    bool isSignallingUp = true;
    bool isMediaUp = true;
    bool isUdpOpen = true;  ///< for media; otherwise they only get through over TCP
};

/// An address that stands for the conference-management server, which is asked through the others.
inline constexpr char kManagementServer[] = "management";

class World {
public:
    static World& Get();

    Conference AddConference(ConferenceInfo info = {});
    /// The same for one that the library has created or booked.
    Conference Find(const std::string& id) { return Conference(id); }
    std::vector<Conference> Conferences() const;
    /// For the media of conferences that the library creates or books from now on.
    void SetEngineOfNew(MediaEngine engine);

    // What goes wrong with the library's next call of an operation that waits for an answer: "join_conf"
    // stands for oko_confctrl_join_conf, "joinRoom" for the engine's, "sendAuxData 23" for one whose first
    // argument is 23. Several for one operation are used up in turn.

    void RefuseNext(const std::string& operation, int code);     ///< the call returns the code
    void FailNext(const std::string& operation, uint32_t code);  ///< the answer does, and nothing changes
    void LoseNext(const std::string& operation);                 ///< the answer, not what it was about
    void DelayNext(const std::string& operation, milliseconds delay);
    /// The answer comes twice. Conference control may pause between them.
    void RepeatNext(const std::string& operation, milliseconds pause = {});

    // While signalling is broken, requests wait for it; after 20 seconds they are answered with kNoAnswer.

    void BreakSignalling();
    void HealSignalling();
    void BreakMedia();
    void HealMedia();
    void Heal();  ///< both at once: whoever is on his way back finds all servers
    void SetNetwork(const Network& network);
    Network GetNetwork() const;
    /// An address that no detection reaches, or a server that answers again.
    void SetReachable(const std::string& address, bool isReachable);

    /// What the library called, the newest few thousand in their order; all operations when none is given.
    std::vector<Call> Calls(std::string_view operation = {}) const;
    std::optional<Call> LastCall(std::string_view operation) const;
    void ClearCalls();

private:
    World() = default;
};

}  // namespace sim
