#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "oko_conf_sdk/conf.h"
#include "oko_conf_sdk/messages.h"
#include "oko_conf_sdk/sharing.h"
#include "sim/world_state.h"

// The data conference as this library shows it: a view of the simulated world, in which the user takes part.
// The world's lock guards all of it.
//
//     int oko_conf_as_stop(uint32_t confHandle) {
//         return Request(__func__, confHandle).Do([](Scene& scene) { scene.conf.StopSending(); });
//     }

namespace confsdk {

using sim::Access;
using sim::Meeting;
using sim::Member;
using sim::Page;
using sim::Papers;

inline constexpr uint32_t kCanBeControlled = 1 << 26;  ///< a member's capability

/// What requests return when they cannot be carried out.
enum Refusal : int { kNotInitialized = 1, kNoSuchConference = 2, kNotPossible = 3 };

/// The whiteboard as the user was last told.
struct ShownBoard {
    uint32_t owner = 0;
    uint32_t docId = 0;
    uint32_t pageId = 0;
};

/// An event on its way to the library. A test can plan how late and how often an answer comes.
struct Event {
    uint32_t msgId;
    uint32_t param1 = 0;
    uint32_t param2 = 0;
    std::string record = {};
};
template <class Record>
std::string Bytes(const Record& record) {
    static_assert(std::is_trivially_copyable_v<Record>);
    return {reinterpret_cast<const char*>(&record), sizeof record};
}

struct Conference {
    uint32_t handle = 0;
    uint32_t self = 0;  ///< the user's id
    std::string meetingId;
    std::string server;
    bool canBeControlled = false;  ///< whether other participants may control the user's screen
    bool isJoined = false;
    uint32_t components = 0;
    std::map<uint32_t, std::string> params;

    DataConfDataCallback callback = nullptr;
    std::map<uint32_t, DataConfDataCallback> componentCallbacks;
    std::map<uint32_t, OkoConfRecordCallback> recordCallbacks;
    DataConfAppCallback appCallback = nullptr;

    std::set<uint32_t> members;  ///< as the user was last told
    uint32_t sharer = 0;         ///< another participant who shares; 0 if there is none
    bool hasShareToken = false;
    bool isSending = false;
    bool isPrepared = false;  ///< whether a share is prepared
    bool isAnnotated = false;
    bool isSharerAnnotating = false;
    uint32_t controller = 0;

    uint32_t shareType = 0;
    uintptr_t sharedWindow = 0;
    tagOkoShareCamera camera{};

    ShownBoard board;
    sim::milliseconds lastBoardReportTime{
        0};  ///< the run time at which the last report about the whiteboard arrives
    std::optional<sim::Stroke> stroke;         ///< the line that is being drawn
    std::pair<uint32_t, uint32_t> strokePage;  ///< the document and the page that it is on
    bool areNamesShown = false;
    std::vector<uint32_t> found;  ///< ids that the last hit test has found
    tagOkoAnnoPen pen{};
    tagOkoAnnoBrush brush{};
    std::optional<sim::Picture> surface;

    void Raise(Event event) const { Raise({}, std::move(event)); }
    void Raise(const sim::Fate& fate, Event event) const;

    /// Tells the user what has changed in the world since the last report: who is there, and who shares what.
    void Follow(Meeting& meeting);
    void ReportBoard(const Meeting& meeting, sim::Fate fate = {});
    void StartSending();
    void StopSending();
    void SetAnnotated(bool isOn);
    void ReportAnnotation(const Meeting& meeting, const Member& sharing);
    /// Remote control ends with the share, or when one of the two participants has left.
    void EndControl();
};

uint32_t DataUserId(const Member& member);

/// The conference that the user has joined, or null.
Conference* JoinedConference();
Conference* FindConference(uint32_t handle);
Conference* AnyConference();
Conference& NewConference();
void RemoveConference(uint32_t handle);

/// The library's thread runs from Start to End.
void Start();
void End();
/// Runs `work` on that thread. Returns false if the thread is not running.
bool Post(std::function<void()> work);

struct Scene {
    Access& world;
    Conference& conf;
    const sim::Fate& fate;

    Meeting* FindMeeting() { return world.FindMeeting(conf.meetingId); }
    Member* User() {
        Meeting* meeting = FindMeeting();
        return meeting ? meeting->User() : nullptr;
    }
};

class Request {
public:
    /// The arguments are recorded for tests.
    template <class... Args>
    Request(std::string_view operation, uint32_t confHandle, const Args&... args)
        : m_operation(operation),
          m_handle(confHandle),
          m_fate(sim::NoteCall(operation, confHandle, args...)) {}

    /// `f` (scene) may return an error code to refuse the request.
    template <class F>
    int Do(F f) const {
        if (m_fate.refusal) return m_fate.refusal;
        Access world;
        Conference* conf = FindConference(m_handle);
        if (!conf) return ReportNoConference();
        Scene scene{world, *conf, m_fate};
        if constexpr (std::is_void_v<std::invoke_result_t<F, Scene&>>) {
            f(scene);
            return 0;
        } else {
            return f(scene);
        }
    }
    /// For settings without an effect here.
    int Accept() const {
        return Do([](Scene&) {});
    }

private:
    int ReportNoConference() const {
        sim::ReportMisuse(std::string(m_operation) +
                          (m_handle ? " after the conference was released" : " without a conference"));
        return kNoSuchConference;
    }

    std::string_view m_operation;
    uint32_t m_handle;
    sim::Fate m_fate;
};

}  // namespace confsdk
