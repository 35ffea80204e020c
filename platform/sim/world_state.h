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

// The simulated world as the stand-ins see and change it. Conference control, the media engines and the data
// conference are views of this world. Each view shows the same state to the library in its own way.

namespace sim {

struct Meeting;

/// The handles of simulated participants begin here. The user's handles are lower.
inline constexpr uint32_t kFirstParticipantHandle = 0x10000;

enum class Place : uint8_t {
    Called,   ///< the conference is calling this participant
    Early,    ///< waits for the host
    Waiting,  ///< in the waiting room
    Inside,   ///< in the conference; with record.role 2 in its audience
    Gone,
};

/// The list in which the servers show a participant.
enum class Listing : uint8_t { None, Members, Audience, Waiting };

/// A participant of a conference. Also one who waits, is being called or has left.
struct Member {
    Meeting* meeting = nullptr;
    uint32_t handle = 0;  ///< identifies this participant in requests to conference control
    bool isUser = false;  ///< the user of the library, not a simulated participant
    bool isHostByRight = false;
    bool isAdmitted = false;  ///< need not wait in the waiting room any more
    Place place = Place::Gone;
    /// What all participants are told: isMute, cameraState (1 open), isSharing, isBroadcasted, role,
    /// rtcUserId …
    tagCONFCTRL_S_PARTICIPANT record{};
    uint64_t userNo = 0;       ///< the participant's number in the media engines; record.rtcUserId is the id
    uint32_t volume = 0;       ///< above 0 while this participant speaks
    bool sharesSound = false;  ///< shares the sound of the computer
    bool isInRoom = false;     ///< only for the user: an engine has joined the media room
    bool isSpeakable = false;  ///< in the audience, but allowed to speak
    bool hasSubtitles = false;
    bool hasSensitiveWords = false;  ///< was sent a list of such words
    uint32_t subtitleLanguage = 0;
    /// The other language of an interpreter, into which the interpreter does not speak now.
    uint32_t silentChannel = 0;
    uint32_t invitedBy = 0;  ///< the participant who has invited this one to share
    /// Was sent other media servers, because the first ones could not be reached.
    bool hasBackupServers = false;
    bool isConnectionFailed = false;  ///< only for the user: the connection to the media room has failed
    /// Only for the user: why the media servers have removed the user from the media room.
    uint32_t roomLossReason = 0;
    /// The keys that others have pressed for this participant, who takes part by telephone.
    std::vector<uint32_t> pressedKeys;
    CmsQualityReport network{};          ///< as this participant's client has last reported it
    std::optional<Network> seenNetwork;  ///< as the media servers have last reported it
    uint32_t topics = 0;                 ///< only for the user: what conference control has to report
    std::vector<uint32_t> received;      ///< events that were sent to this simulated participant alone

    /// What the user was last told about a member of the audience. A change reports only the values that are
    /// new.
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

    Listing shownIn = Listing::None;  ///< the list in which the views have last seen this participant
    bool wasInside = false;           ///< whether the participant was in the conference at that time
    Listing ListedIn() const;
    bool IsHost() const { return record.role == static_cast<int32_t>(Role::Host); }
    bool IsAudience() const { return record.role == static_cast<int32_t>(Role::Audience); }

private:
    friend class Access;
    bool m_isTouched = false;
};

/// The breakout conferences of a conference.
struct Breakout {
    std::vector<tagCONFCTRL_S_BREAKOUT_SUBCONF> subConfs;
    tagCONFCTRL_S_BREAKOUT_SETTING_PARAM settings{};
    /// The breakout id of each participant, by call number and user agent.
    std::map<std::string, std::string> places;
    /// Numbers of the participants who have joined a breakout conference as the host.
    std::set<std::string> hosts;
    bool isRunning = false;
};

/// What the user has set for a booked conference.
struct Booking {
    tagCONFCTRL_S_CONF_SETTINGS settings;  ///< without its array
    std::vector<tagCONFCTRL_S_ATTENDEE> invited;
};

inline constexpr char kGuest[] = "guest";

/// A conference that exists on the servers.
struct Meeting {
    ConferenceInfo info;
    std::string uuid;
    std::string roomId;                  ///< of its media room; MediaSignature gives access to it
    tagCONFCTRL_S_CONF_STATUS status{};  ///< without its arrays
    std::map<uint32_t, std::unique_ptr<Member>> members;  ///< by handle, in the order in which they arrived
    tagCONFCTRL_S_PARTICIPANT lastUser{};                 ///< the user's record, kept for a rejoin
    bool wasUserSpeakable = false;  ///< whether that user was in the audience and allowed to speak
    /// That user was inside, and has left to rejoin or was lost in a break. A lock does not keep the user
    /// out.
    bool mayUserRejoin = false;
    std::vector<uint32_t> speaking;  ///< handles, the latest speaker first
    bool isOpen = false;             ///< participants do not have to wait for the host any more
    uint64_t startTime = 0;          ///< start and end are in milliseconds since 1970
    uint64_t endTime = 0;
    /// How much this meeting was extended. The next one of a series has the planned length again.
    uint64_t extendedBy = 0;
    /// The handle with which the user joins a conference that the user has created.
    uint32_t creatorHandle = 0;
    uint32_t endResult = 0;  ///< why it ended, as participants are told
    std::string endReason;
    int32_t endType = -1;
    bool isReusable = false;  ///< a meeting room or a series: after each meeting there may be another one
    std::string booker;       ///< the account whose list contains it; empty: it is in all lists

    std::optional<Booking> booking;
    tagCONFCTRL_S_CYCLE_CONF_INFO cycle{};  ///< without its array
    std::vector<uint32_t> cyclePoints;
    std::vector<tagCONFCTRL_S_SUB_CYCLE_CONF_INFO> occurrences;
    std::vector<tagCONFCTRL_S_CHAT_MESSAGE> chat;
    std::vector<tagCONFCTRL_S_LANGUAGE> channels;  ///< of simultaneous interpretation, each with its own room
    std::map<std::string, std::string> documents;  ///< names by id
    Breakout breakout;
    Papers papers;                                       ///< what participants draw on
    std::string mainConfId;                              ///< of a breakout conference: the main conference
    std::string breakoutId;                              ///< of a breakout conference: its id among them
    CONFCTRL_S_CUSTOM_MULTIPIC_INFO picture{};           ///< of several participants, shown to all
    tagCONFCTRL_S_SERVER_MULTIPIC_INFO serverPicture{};  ///< composed by the servers
    std::vector<std::string> sensitiveWords;
    bool isCall = false;       ///< between two participants
    bool hasAudience = false;  ///< true as soon as there has been an audience
    /// Empty until a participant has invited the assistant or set its mode.
    std::optional<uint32_t> assistantState;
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

/// The signature that the answer to a join contains. The media servers check it.
std::string MediaSignature(const Member& member);

/// What has changed since the views were last told.
struct Change {
    Meeting& meeting;
    std::vector<Member*> members;  ///< who arrived, changed or left: compare shownIn with ListedIn
    bool isStatusChanged = false;
    bool isSpeakerChanged = false;
    bool hasOpened = false;  ///< participants who wait for the host can come in
    bool isOver = false;     ///< the conference has ended; its members can still be read
};

class View {
public:
    virtual ~View() = default;
    /// Called in the order of the changes, while the world is locked. Only read and copy here. Post
    /// everything else to a thread of the view.
    virtual void OnChange(const Change& change) = 0;
    virtual void OnNetwork(const Network&) {}
};
void AddView(View& view);
/// When this returns, the view is no longer being called.
void RemoveView(View& view);

/// The simulated world, which is locked as long as this object exists. The destructor tells the views what
/// was touched. A thread must not make a second Access while it has one. So a view must not make any while it
/// is being called.
class Access {
public:
    Access();
    ~Access();
    Access(const Access&) = delete;
    Access& operator=(const Access&) = delete;

    Meeting* FindMeeting(std::string_view confId);
    Meeting* FindRoom(std::string_view roomId);
    Member* FindMember(uint32_t handle);
    /// The conference that the user is in, or waits for.
    Meeting* UsersMeeting();
    std::vector<Meeting*> Meetings();
    std::vector<PastMeeting>& PastMeetings();
    Network& GetNetwork();
    MediaEngine& EngineOfNewMeetings();
    /// The number of the account that has logged in last. For a guest this is `kGuest`.
    std::string& Account();
    bool IsReachable(const std::string& address);

    /// To be called after changing a participant, or a conference's status.
    void Touch(Member& member);
    void Touch(Meeting& meeting);

    // What happens in conferences. These functions call Touch for everything that they change.

    Meeting& Create(ConferenceInfo info);
    /// Changes the conference's name, its passwords and who may join from now on. The id stays.
    void ChangeInfo(Meeting& meeting, ConferenceInfo info);
    void End(Meeting& meeting, uint32_t result = 0, const std::string& reason = {});
    static uint32_t NewUserHandle();
    /// A participant arrives, and does not join before Enter. Without a handle it is a simulated participant.
    Member& Arrive(Meeting& meeting, const Person& person, uint32_t userHandle = 0);
    /// The conference calls a participant, who then joins with Enter.
    Member& Invite(Meeting& meeting, const Person& person);
    /// The participant joins the conference, or has to wait in the waiting room or for the host.
    void Enter(Member& member);
    /// Participants who were removed disappear from the list. Others stay on it as absent, unless they are
    /// guests.
    void Leave(Member& member, bool isRemoved = false);
    /// The same for a participant who rejoins at once. A call between two does not end by this.
    void LeaveToRejoin(Member& member, bool isRemoved = false);
    void MakeHost(Member& member);
    /// Participants who wait for the host can come in.
    void Open(Meeting& meeting);
    void SetSpeaking(Member& member, uint32_t volume);
    void MoveToWaitingRoom(Member& member);
    /// Ends the share of another participant, unless several may share at a time. Returns false when the
    /// conference does not allow this participant to share.
    bool PrepareShare(Member& member);
    bool StartShare(Member& member);  ///< the same, and all participants are told of the share
    void StopShare(Member& member);
    /// The whiteboard shows another page, or has a new owner.
    void ShowWhiteBoard(Member& owner, uint32_t docId, uint32_t pageId);
    void StopWhiteBoard(Member& owner);  ///< has no effect when another participant owns the whiteboard
    /// The participant opens or closes a layer to draw on shares.
    void SetAnnotating(Member& member, bool isOn);
    /// The state of this participant's local recording: 0 none, 1 running, 2 paused. All participants are
    /// told whether there is any local recording.
    void SetLocalRecording(Member& member, uint32_t state);

private:
    /// Makes the conference for the next meeting of a meeting room or a series.
    void OpenAgain(const Meeting& over);
    Change& ChangeOf(Meeting& meeting);
    void Forget(Member& member);

    std::vector<Change> m_changes;
};

/// What a test has planned for one call.
struct Fate {
    int refusal = 0;        ///< if not 0, the call returns this, and nothing else happens
    uint32_t failure = 0;   ///< if not 0, the answer carries this, and nothing changes
    milliseconds delay{0};  ///< of the answer
    uint32_t answers = 1;
    milliseconds pause{0};  ///< between the answers
};

Fate NoteCall(Call&& call);

/// What a test has set with World::SetManners. Any thread may ask, also while the world is locked.
Manners GetManners();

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
/// To be called at the start of each operation of a stand-in that a test may ask about.
template <class... Args>
Fate NoteCall(std::string_view operation, const Args&... args) {
    return NoteCall(CallOf(operation, args...));
}

/// Calls `work` on the timer thread after the delay. Without a delay, calls it at once.
void After(milliseconds delay, std::function<void()> work);

}  // namespace sim
