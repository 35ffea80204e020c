#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "oko_confctrl/status_records.h"
#include "sim/world.h"

// The world as the stand-ins see and change it. Conference control, the media engines and the data conference
// are views of it: each shows the library the same state in its own way.

namespace sim {

struct Meeting;

enum class Place : uint8_t {
    Called,   ///< the telephone rings
    Early,    ///< waits for the host, or for the webinar to begin
    Waiting,  ///< in the waiting room
    Inside,   ///< with record.role 2 in the audience
    Gone,
};

/// Somebody in a conference, or at its door.
struct Member {
    Meeting* meeting = nullptr;
    uint32_t handle = 0;  ///< names this person in requests to conference control
    bool isUser = false;  ///< of the library, not a simulated person
    Place place = Place::Inside;
    /// What everybody is told: isMute, cameraState (1 open), isSharing, isBroadcasted, role, rtcUserId …
    tagCONFCTRL_S_PARTICIPANT record{};
    uint64_t userNo = 0;             ///< the media engines' number beside record.rtcUserId
    uint32_t volume = 0;             ///< above 0 while this person speaks
    bool isInRoom = false;           ///< the user's: an engine has joined the media room
    std::vector<uint32_t> received;  ///< events for a simulated person alone
};

/// A conference that exists on the servers.
struct Meeting {
    ConferenceInfo info;
    std::string roomId;                  ///< of its media; everybody's signature for it is MediaSignature
    tagCONFCTRL_S_CONF_STATUS status{};  ///< without its arrays
    std::map<uint32_t, std::unique_ptr<Member>> members;  ///< by handle, in the order in which they came

    Member* User();
    Member* Sharer();
    Member* FindById(std::string_view participantId);
    Member* FindByRtcUserId(std::string_view rtcUserId);
};

/// What a join answer gives to the user for the media server to check.
std::string MediaSignature(const Member& member);

/// What is new since a view was told last.
struct Change {
    Meeting& meeting;
    std::vector<Member*> members;  ///< who came, changed or went, as their places say
    bool isStatusChanged = false;
    bool isOver = false;  ///< the conference; everybody is gone
};

class View {
public:
    virtual ~View() = default;
    /// Comes with the world locked, in the order of the changes: look, copy, and post to a thread of your
    /// own.
    virtual void OnChange(const Change& change) = 0;
    virtual void OnNetwork(const Network&) {}
};
/// For good.
void AddView(View& view);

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
    const Network& GetNetwork();

    /// Say so after a change of somebody, or of a conference's status.
    void Touch(Member& member);
    void Touch(Meeting& meeting);

    /// Sharing has one place, which a new sharer takes over. False when the conference does not let her.
    bool StartShare(Member& member);
    void StopShare(Member& member);
};

/// What a test has planned for one call.
struct Fate {
    int refusal = 0;        ///< what the call returns, when not 0; nothing else happens then
    uint32_t failure = 0;   ///< what the answer brings, when not 0; nothing changes then
    milliseconds delay{0};  ///< of the answer
    uint32_t answers = 1;
};

Fate NoteCall(Call call);

/// For the head of each operation of a stand-in that a test may ask about: keeps the call with its arguments,
/// which are numbers, texts and at most one record.
template <class... Args>
Fate NoteCall(std::string_view operation, const Args&... args) {
    Call call{std::string(operation), {}, {}};
    const auto add = [&call]<class Arg>(const Arg& arg) {
        if constexpr (std::is_convertible_v<Arg, const char*>) {
            const char* text = arg;
            call.args.emplace_back(text ? text : "");
        } else if constexpr (std::is_arithmetic_v<Arg> || std::is_enum_v<Arg>) {
            call.args.push_back(
                std::to_string(+static_cast<std::conditional_t<std::is_enum_v<Arg>, int64_t, Arg>>(arg)));
        } else {
            static_assert(std::is_trivially_copyable_v<Arg>);
            call.record.assign(reinterpret_cast<const char*>(&arg), sizeof arg);
        }
    };
    (add(args), ...);
    return NoteCall(std::move(call));
}

/// Calls `answer` as late and as often as planned: at once when there is no delay, else on the timer thread.
void Deliver(const Fate& fate, std::function<void()> answer);

}  // namespace sim
