#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "oko_confctrl/chat_records.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/request_records.h"
#include "oko_confctrl/status_records.h"
#include "sim/misuse.h"
#include "sim/papers.h"
#include "sim/world.h"

// The world as the stand-ins see and change it. Conference control, the media engines and the data conference
// are views of it: each shows the library the same state in its own way.

namespace sim {

struct Meeting;

/// Handles of simulated people begin here; the user's are below.
inline constexpr uint32_t kFirstPersonHandle = 0x10000;

enum class Place : uint8_t {
    Called,   ///< the telephone rings
    Early,    ///< waits until a host is there
    Waiting,  ///< in the waiting room
    Inside,   ///< with record.role 2 in the audience
    Gone,
};

/// The servers list people by what they are.
enum class Listing : uint8_t { None, Members, Audience, Waiting };

/// Somebody in a conference, or at its door.
struct Member {
    Meeting* meeting = nullptr;
    uint32_t handle = 0;  ///< names this person in requests to conference control
    bool isUser = false;  ///< of the library, not a simulated person
    bool isHostByRight = false;
    bool isAdmitted = false;  ///< past the waiting room
    Place place = Place::Gone;
    /// What everybody is told: isMute, cameraState (1 open), isSharing, isBroadcasted, role, rtcUserId …
    tagCONFCTRL_S_PARTICIPANT record{};
    uint64_t userNo = 0;       ///< the media engines' number beside record.rtcUserId
    uint32_t volume = 0;       ///< above 0 while this person speaks
    bool sharesSound = false;  ///< of the computer
    bool isInRoom = false;     ///< the user's: an engine has joined the media room
    bool isSpeakable = false;  ///< in the audience, but may speak
    bool hasSubtitles = false;
    bool hasSensitiveWords = false;  ///< was told of some
    uint32_t subtitleLanguage = 0;
    uint32_t silentChannel = 0;         ///< an interpreter's other language, which he does not speak now
    uint32_t invitedBy = 0;             ///< to share
    bool hasOtherServers = false;       ///< was given them, when the first media servers could not be reached
    bool isConnectionFailed = false;    ///< the user's: to his media room
    uint32_t roomLossReason = 0;        ///< the user's: why the media servers have put him out of his room
    std::vector<uint32_t> pressedKeys;  ///< for a telephone, by others
    CmsQualityReport network{};         ///< as this person's client has told everybody
    std::optional<Network> seenNetwork;  ///< as the media servers have last told
    uint32_t topics = 0;                 ///< the user's: what conference control is to tell
    std::vector<uint32_t> received;      ///< events for a simulated person alone

    /// What the user knows of somebody in the audience. A change brings only what is new.
    struct AudienceState {
        uint32_t isMute;
        int32_t audioState;
        uint32_t isHandup;
        int32_t clientDeviceType;
        uint32_t isSpeakable;
        uint32_t listenChannel;
        uint32_t speakChannel;
        uint32_t originalLanguage;
    };
    std::optional<AudienceState> told;

    Listing shownIn = Listing::None;  ///< where the views saw this person last
    bool wasInside = false;           ///< then
    Listing ListedIn() const;
    bool IsHost() const { return record.role == static_cast<int32_t>(Role::Host); }
    bool IsAudience() const { return record.role == static_cast<int32_t>(Role::Audience); }

private:
    friend class Access;
    bool m_isTouched = false;
};

/// The smaller conferences that a conference is split into.
struct Breakout {
    std::vector<tagCONFCTRL_S_BREAKOUT_SUBCONF> subConfs;
    tagCONFCTRL_S_BREAKOUT_SETTING_PARAM settings{};
    std::map<std::string, std::string> places;  ///< breakout id by call number and user agent
    std::set<std::string> hosts;                ///< numbers of those who have gone to a group as the host
    bool isRunning = false;
};

/// What the user has settled for a conference that he has booked.
struct Booking {
    tagCONFCTRL_S_CONF_SETTINGS settings;  ///< without its array
    std::vector<tagCONFCTRL_S_ATTENDEE> invited;
};

inline constexpr char kGuest[] = "guest";

/// A conference that exists on the servers.
struct Meeting {
    ConferenceInfo info;
    std::string uuid;
    std::string roomId;                                   ///< of its media; MediaSignature lets one in
    tagCONFCTRL_S_CONF_STATUS status{};                   ///< without its arrays
    std::map<uint32_t, std::unique_ptr<Member>> members;  ///< by handle, in the order in which they came
    tagCONFCTRL_S_PARTICIPANT lastUser{};  ///< the user's record, when he has not left for good
    bool isLastUserSpeakable = false;      ///< … and his word in the audience
    std::vector<uint32_t> speaking;        ///< handles, the latest speaker first
    bool isOpen = false;                   ///< nobody waits for a host any more
    uint64_t startTime = 0;                ///< in milliseconds since 1970, as the end
    uint64_t endTime = 0;
    uint64_t prolongedBy = 0;  ///< during the meeting: the next one of a series is as long as planned
    uint32_t createdWith = 0;  ///< the user's handle for joining what he created
    uint32_t endResult = 0;    ///< why it is over, as members are told
    std::string endReason;
    int32_t endType = -1;
    bool isLasting = false;  ///< a room or a series: after each meeting there may be another
    std::string booker;      ///< the account in whose list it is; empty: in everybody's

    std::optional<Booking> booking;
    tagCONFCTRL_S_CYCLE_CONF_INFO cycle{};  ///< without its array
    std::vector<uint32_t> cyclePoints;
    std::vector<tagCONFCTRL_S_SUB_CYCLE_CONF_INFO> occurrences;
    std::vector<tagCONFCTRL_S_CHAT_MESSAGE> chat;
    std::vector<tagCONFCTRL_S_LANGUAGE> channels;  ///< of simultaneous interpretation, each with its own room
    std::map<std::string, std::string> documents;  ///< names by id
    Breakout breakout;
    Papers papers;                                       ///< what is drawn on
    std::string mainConfId;                              ///< of what this one is a part of
    std::string breakoutId;                              ///< then: which part
    CONFCTRL_S_CUSTOM_MULTIPIC_INFO picture{};           ///< of several participants, for everybody
    tagCONFCTRL_S_SERVER_MULTIPIC_INFO serverPicture{};  ///< composed by the servers
    std::vector<std::string> sensitiveWords;
    bool isCall = false;                     ///< of two
    bool hasAudience = false;                ///< there is one, or has been
    std::optional<uint32_t> assistantState;  ///< once somebody has invited it or set its mode
    uint32_t questionAnswerMode = 2;

    Member* User();
    Member* Host();
    Member* Sharer();
    Member* FindById(const ParticipantId& id);
    Member* FindById(const EngineId& id);
    Member* FindByNumber(std::string_view number);
    uint32_t CountInside(bool isAudience = false) const;

private:
    friend class Access;
    std::unordered_map<std::string, Member*> m_byId;
};

/// A conference that is over.
struct PastMeeting {
    ConferenceInfo info;
    std::string uuid;
    uint64_t startTime;
    uint64_t endTime;
    std::vector<Person> people;
    bool isRecorded;
    uint32_t mediaType;
};

/// What a join answer gives to somebody for the media servers to check.
std::string MediaSignature(const Member& member);

/// What is new since the views were told last.
struct Change {
    Meeting& meeting;
    std::vector<Member*> members;  ///< who came, changed or went: compare shownIn with ListedIn
    bool isStatusChanged = false;
    bool isSpeakerChanged = false;
    bool hasOpened = false;  ///< who was early can come in
    bool isOver = false;     ///< the conference; its members are still there to look at
};

class View {
public:
    virtual ~View() = default;
    /// Comes with the world locked, in the order of the changes: look, copy, and post to a thread of your
    /// own.
    virtual void OnChange(const Change& change) = 0;
    virtual void OnNetwork(const Network&) {}
};
void AddView(View& view);
/// When it returns, the view is not being told.
void RemoveView(View& view);

/// The world, locked for as long as this lives. Then the views are told what was touched. Not to be made
/// while another one of the same thread lives, thus never in a view.
class Access {
public:
    Access();
    ~Access();
    Access(const Access&) = delete;
    Access& operator=(const Access&) = delete;

    Meeting* FindMeeting(std::string_view confId);
    Meeting* FindRoom(std::string_view roomId);
    Member* FindMember(uint32_t handle);
    /// The conference in which the user is, or at whose door.
    Meeting* UsersMeeting();
    std::vector<Meeting*> Meetings();
    std::vector<PastMeeting>& PastMeetings();
    Network& GetNetwork();
    MediaEngine& EngineOfNew();
    /// The number of the account that has logged in last. A guest has none, and `kGuest` for a number.
    std::string& Account();
    bool IsReachable(const std::string& address);

    /// Say so after a change of somebody, or of a conference's status.
    void Touch(Member& member);
    void Touch(Meeting& meeting);

    // What happens in conferences. All of it touches whom it concerns.

    Meeting& Create(ConferenceInfo info);
    /// Its name, its passwords and who may come in as from now on. The id stays.
    void Amend(Meeting& meeting, ConferenceInfo info);
    void End(Meeting& meeting, uint32_t result = 0, const std::string& reason = {});
    static uint32_t NewUserHandle();
    /// Somebody comes to the door. Handle 0 is a simulated person.
    Member& Arrive(Meeting& meeting, const Person& person, uint32_t userHandle = 0);
    /// The conference calls somebody, who comes in with Enter.
    Member& Invite(Meeting& meeting, const Person& person);
    /// Lets her in as far as she may come now.
    void Enter(Member& member);
    /// Removed people vanish from the list, others stay in it as absent unless they are guests.
    void Leave(Member& member, bool isRemoved = false);
    /// The same for somebody who comes back at once. A call of two waits for her.
    void StepOut(Member& member, bool isRemoved = false);
    void MakeHost(Member& member);
    /// Who is early need not wait any longer.
    void Open(Meeting& meeting);
    void SetSpeaking(Member& member, uint32_t volume);
    void MoveToWaitingRoom(Member& member);
    /// Unless several may share at a time, a new sharer takes over. False when the conference does not let
    /// her.
    bool PrepareShare(Member& member);
    bool StartShare(Member& member);  ///< the same, and from now on everybody knows that she shares
    void StopShare(Member& member);
    /// The whiteboard shows another page, or has come to somebody else.
    void ShowWhiteBoard(Member& owner, uint32_t docId, uint32_t pageId);
    void StopWhiteBoard(Member& owner);  ///< when it is hers
    /// She opens a layer to draw on shares, or closes it.
    void SetAnnotating(Member& member, bool isOn);
    /// She records on her computer: 1, has paused: 2, or does not: 0. Everybody knows whether somebody does.
    void SetLocalRecording(Member& member, uint32_t state);

private:
    /// For the next meeting in the same place.
    void OpenAgain(const Meeting& over);
    Change& ChangeOf(Meeting& meeting);
    void Forget(Member& member);

    std::vector<Change> m_changes;
};

/// What a test has planned for one call.
struct Fate {
    int refusal = 0;        ///< what the call returns, when not 0; nothing else happens then
    uint32_t failure = 0;   ///< what the answer brings, when not 0; nothing changes then
    milliseconds delay{0};  ///< of the answer
    uint32_t answers = 1;
    milliseconds pause{0};  ///< between them
};

Fate NoteCall(Call&& call);

/// A call with its arguments, which are numbers, texts and at most one record or list of records.
template <class... Args>
Call CallOf(std::string_view operation, const Args&... args) {
    Call call{std::string(operation), {}, {}};
    [[maybe_unused]] const auto add = [&call]<class Arg>(const Arg& arg) {
        if constexpr (std::is_convertible_v<Arg, const char*>) {
            const char* text = arg;
            call.args.emplace_back(text ? text : "");
        } else if constexpr (std::is_same_v<Arg, std::string>) {
            call.args.push_back(arg);
        } else if constexpr (std::is_enum_v<Arg>) {
            call.args.push_back(std::to_string(static_cast<int64_t>(arg)));
        } else if constexpr (std::is_arithmetic_v<Arg>) {
            call.args.push_back(std::to_string(arg));
        } else if constexpr (requires { arg.data() + arg.size(); }) {
            call.record.assign(reinterpret_cast<const char*>(arg.data()), arg.size() * sizeof *arg.data());
        } else {
            static_assert(std::is_trivially_copyable_v<Arg>);
            call.record.assign(reinterpret_cast<const char*>(&arg), sizeof arg);
        }
    };
    (add(args), ...);
    return call;
}
/// For the head of each operation of a stand-in that a test may ask about.
template <class... Args>
Fate NoteCall(std::string_view operation, const Args&... args) {
    return NoteCall(CallOf(operation, args...));
}

/// Calls `work` on the timer thread after the delay, or at once when there is none.
void After(milliseconds delay, std::function<void()> work);

}  // namespace sim
