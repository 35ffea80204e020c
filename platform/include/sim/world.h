#pragma once

#include <chrono>
#include <concepts>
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

// The simulated world behind the stand-ins: conferences with participants, the servers, and a network that
// can fail. All libraries of the platform show the same world. A test, the demo or a benchmark describes what
// happens in it:
//
//     auto conf = sim::World::Get().AddConference({.id = "123456", .password = "x"});
//     auto anna = conf.Join("Anna");
//     anna.RaiseHand();
//
// Any thread may call everything here. A change is complete when its call returns. The library is told of it
// on the threads of the stand-ins; all of that has arrived when sim::Settle() returns.

namespace sim {

using std::chrono::milliseconds;

enum class MediaEngine : uint32_t { Nmx = 1, Rtc = 5 };
enum class Role : int32_t { Attendee = 0, Host = 1, Audience = 2 };

// Result codes with which the conference servers refuse a request.
inline constexpr uint32_t kNoSuchConference = 111070005;  ///< the conference never existed, or has ended
inline constexpr uint32_t kWrongPassword = 111070009;
inline constexpr uint32_t kNoPermission = 111070012;
inline constexpr uint32_t kNoSuchParticipant = 111070013;
inline constexpr uint32_t kNoSuchEntry = 111070015;  ///< the request names something else that does not exist
inline constexpr uint32_t kConferenceLocked = 111070014;
inline constexpr uint32_t kConferenceFull = 111070016;
inline constexpr uint32_t kAudienceFull = 112051014;
inline constexpr uint32_t kInAnotherConference = 111071106;
inline constexpr uint32_t kRemovedByHost = 111070017;
/// No answer came in time; this code comes from the conference-control library itself.
inline constexpr uint32_t kNoAnswer = 414100003;
inline constexpr uint32_t kLinkBroken = 414100008;

struct ConferenceInfo {
    std::string id = {};            ///< up to 15 characters; made up when empty
    std::string password = {};      ///< empty: no password is needed
    std::string hostPassword = {};  ///< a user who joins with this password becomes the host
    std::string subject = "Weekly meeting";
    std::string organizer = "Olivia";
    MediaEngine engine = MediaEngine::Nmx;
    bool isVideo = true;
    bool isWebinar = false;          ///< guests join as its audience
    bool hasWaitingRoom = false;     ///< guests wait until the host lets them in
    bool waitsForHost = false;       ///< guests wait until a host has joined
    bool isLiveForAudience = false;  ///< the audience of this webinar watches a live stream
    /// Over the engine's auxiliary stream, not in a data conference. Has no effect on the RTC engine, which
    /// carries no shares.
    bool sharesOverEngine = false;
    uint32_t joinStatus = 0;  ///< what the answer to a join says for users who are let in: 0, 5 or 6
    uint32_t limit = 10000;   ///< the largest number of members
    uint32_t audienceLimit = 10000;
    /// Language channels with the numbers 2, 3 and so on, whatever the names are. The library takes them for
    /// languages that it knows and reports no names: the first one is English. To name languages, use
    /// `languages`.
    std::vector<std::string> interpretation = {};
    bool isCallOfTwo = false;    ///< a call of two people; it ends when one of them leaves
    bool isInUsersList = false;  ///< in the list of conferences that the user has booked or is invited to
    std::string corpId = {};     ///< the corporation that hosts it, if not the user's own
    std::string region = {};
    bool isEncrypted = false;  ///< end to end
    /// Its media may also use an accelerated network, and start there.
    bool hasSecondNetwork = false;
    /// Languages into which interpreters speak, up to 20. "English" has the number 2. All others are reported
    /// with their names, and have the numbers from 17 on, in this order.
    std::vector<std::string> languages = {};
};

/// Describes a participant who joins a conference.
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

/// The two chroma values that fill a participant's whole picture.
struct Colour {
    uint8_t u;
    uint8_t v;
    bool operator==(const Colour&) const = default;
};

/// A participant of a conference. A copy stands for the same participant. After the participant has left,
/// calls have no effect.
class Participant {
public:
    ParticipantId Id() const;  ///< as the servers know it
    EngineId RtcUserId() const;
    std::string Name() const;
    // How a test recognises this participant in the pictures and sounds of a media engine.
    Colour PictureColour() const;
    uint32_t VoicePitch() const;  ///< in hertz

    /// Returns true in the conference or its audience, and false in the waiting room.
    bool IsPresent() const;
    bool IsWaiting() const;

    void PickUp();  ///< answers the call of the conference, and joins it
    void Leave();   ///< if the participant is being called: does not answer the call
    void Rename(const std::string& name);
    void RaiseHand();
    void LowerHand();
    void Mute();
    void Unmute();
    void OpenCamera();
    void CloseCamera();
    void Speak(uint32_t volume = 50);  ///< until StopSpeaking; the volume goes up to 100
    void StopSpeaking();
    void StartShare();
    void StopShare();
    void Write(const std::string& text);     ///< in the conference's chat
    void Subtitle(const std::string& text);  ///< says this text, for those who have opened subtitles

    // What this participant does as the host.
    void Mute(const Participant& other);
    void Unmute(const Participant& other);
    void Remove(const Participant& other);
    void LetIn(const Participant& other);  ///< from the waiting room
    void MoveToWaitingRoom(const Participant& other);
    void MakeHost(const Participant& other);
    void SwitchRole(const Participant& other, Role role);

    /// For everything else: this participant's own conference handle. Any request of
    /// oko_confctrl/operations.h that is made with this handle comes from this participant, and is carried
    /// out before the call returns.
    uint32_t Handle() const { return m_handle; }
    /// The codes of the keys that others have pressed for this participant, who was called by telephone.
    std::vector<uint32_t> PressedKeys() const;
    /// How often this participant was sent this event. Only events for one participant alone count:
    /// invitations, answers and results.
    uint32_t Received(uint32_t event) const;

    /// Sets a field of the servers' record: anna.Set(&tagCONFCTRL_S_PARTICIPANT::isRollCall, 1).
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

    /// Changes the record while the world is locked.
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

/// A conference. A copy stands for the same conference.
class Conference {
public:
    const std::string& Id() const { return m_id; }
    bool IsRunning() const;

    /// Takes a name. A template, so that Join({.name = "Anna", .isMuted = false}) means the function below.
    Participant Join(const std::convertible_to<std::string> auto& name) { return Join(Person{.name = name}); }
    Participant Join(const Person& person);
    /// Many participants join at once. Each name is the text and a number. The library is told of all in one
    /// event.
    std::vector<Participant> JoinMany(uint32_t count, const std::string& name = "Guest ");
    /// The library's user. Before the library has joined, this is no participant, and calls have no effect.
    Participant User() const;
    /// All participants on the servers' list, including those who are being called, wait or have left. The
    /// user comes first.
    std::vector<Participant> Participants() const;

    /// The servers end the conference. Users may read the reason.
    void End(uint32_t result = 0, const std::string& reason = {});
    /// The servers remove the user, who is told that the conference has ended. It goes on for the others.
    void DropUser(uint32_t result = 0, const std::string& reason = {});
    /// The servers tell the user's client to join its media room (1), its data conference (2) or both (3)
    /// again.
    void RejoinMedia(uint32_t rejoinKind);
    /// Whether media are encrypted from end to end, for all who join from now on.
    void SetEncrypted(bool isEncrypted);
    /// The media servers remove the user from the media room. After reason 11, a user of the NMX engine may
    /// join it again at once.
    void PutOutOfMediaRoom(uint32_t reason);
    /// The user's engine gives up its connection to the media room. There is no connection until the user
    /// joins the room again.
    void FailMediaConnection();
    /// The conference calls the user, with CONFCTRL_E_EVT_CONF_INCOMING_IND.
    void CallUser(const std::string& callerName);

    // What the servers or the host make all participants see. Participants who join later are told as well.

    /// Participants cannot choose any more what they watch. All see the composed picture, or this
    /// participant.
    void LockView();
    void LockView(const Participant& watched);
    void UnlockView();
    /// The servers compose one picture, in which this participant is the large one.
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

/// A call that a stand-in received from the library.
struct Call {
    std::string operation;          ///< without oko_confctrl_; for an engine, the full name of the method
    std::vector<std::string> args;  ///< numbers and texts, in the order of the call
    std::string record;             ///< the bytes of the record, or of all entries of a list

    /// Returns the record, or one entry of the list. Its pointers are no longer valid.
    template <class Record>
    Record As(size_t index = 0) const {
        Record copy{};
        if ((index + 1) * sizeof copy <= record.size()) {
            std::memcpy(static_cast<void*>(&copy), record.data() + index * sizeof copy, sizeof copy);
        }
        return copy;
    }
};

/// The network between the user and the servers. The media engines report its quality.
struct Network {
    milliseconds delay{20};  ///< of media
    milliseconds jitter{5};
    uint32_t lossPercent = 0;
    uint32_t bandwidth = 0;  ///< for media, in kbit/s. Packets beyond it are lost; 0 means no limit
    bool isSignallingUp = true;
    bool isMediaUp = true;
    bool isUdpOpen = true;  ///< for media; if closed, media get through over TCP only
};

/// What real engines and servers may do, although those of this world do not. The library must not rely on
/// any of this. Everything is off by default.
struct Manners {
    /// The media engines carry these calls out, and answer 1 all the same. "muteLocalVideo" stands for each
    /// call of this method, "muteLocalVideo 1" for those with this first argument.
    std::vector<std::string> answeredWithOne = {};
    /// The same, for each call that asks for the state that there is already.
    bool areRepetitionsAnsweredWithOne = false;
    /// Servers close a breakout conference at once, and do not wait until its participants have left it.
    bool areBreakoutsClosedAtOnce = false;
    /// Servers do not send later what they could not send during a break of the signalling.
    bool isUnsentForgotten = false;
    /// How long calls of the media engines take, named in the same way: {"enableLocalVideo 1", 1500ms}. The
    /// caller waits before the call is carried out. If the clock was taken over, the call moves it, so that
    /// timers become due meanwhile. A call with nothing but numbers is only slow if it changes them.
    std::vector<std::pair<std::string, milliseconds>> slowCalls = {};
    /// How long the media engines take to leave a room. Until they have reported that they have left, they
    /// refuse to join another one.
    milliseconds leavingTime = {};
};

/// Stands for the address of the conference-management server, which is reached through the other servers.
inline constexpr char kManagementServer[] = "management";

class World {
public:
    static World& Get();

    Conference AddConference(ConferenceInfo info = {});
    /// Also finds conferences that the library has created or booked.
    Conference Find(const std::string& id) { return Conference(id); }
    std::vector<Conference> Conferences() const;
    /// Sets the media engine of conferences that the library creates or books from now on.
    void SetEngineOfNew(MediaEngine engine);
    void SetManners(const Manners& manners);

    // Plans a failure of the library's next call of an operation that waits for an answer. "join_conf" stands
    // for oko_confctrl_join_conf, "joinRoom" for the media engine's method, and "sendAuxData 23" for a call
    // whose first argument is 23 (further arguments may follow). Several plans for one operation apply to one
    // call after the other.

    /// The call returns the code, and no answer comes.
    void RefuseNext(const std::string& operation, int code);
    /// The answer has this code, and nothing changes.
    void FailNext(const std::string& operation, uint32_t code);
    void LoseNext(const std::string& operation);  ///< the request is carried out, but no answer comes
    void DelayNext(const std::string& operation, milliseconds delay);
    /// The answer comes twice. For conference control, `pause` lies between the two.
    void RepeatNext(const std::string& operation, milliseconds pause = {});
    void ForgetPlans();  ///< what was planned for calls that have not come

    // While signalling is broken, requests wait until it works again. After 20 seconds they are answered with
    // kNoAnswer.

    void BreakSignalling();
    void HealSignalling();
    void BreakMedia();
    void HealMedia();
    void Heal();  ///< restores both at once, so that a user who rejoins finds all servers
    void SetNetwork(const Network& network);
    Network GetNetwork() const;
    /// Whether detection can reach this address, and whether a server with this address answers.
    void SetReachable(const std::string& address, bool isReachable);

    /// The library's calls in their order, up to the newest few thousand. Without an operation, all calls.
    std::vector<Call> Calls(std::string_view operation = {}) const;
    std::optional<Call> LastCall(std::string_view operation) const;
    void ClearCalls();

private:
    World() = default;
};

}  // namespace sim
