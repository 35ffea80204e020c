/*
 * Turns meeting states and operation results into small JSON objects and hands them to the
 * application's callback object. The notifying methods choose a text, by a condition or by using
 * the value as an index into a table, and all of them end in Send. States that begin at 0 take the
 * way through SendState, which consults the one shared flag, s_isOtherMeeting. A FirstStates
 * object sets that flag and must therefore live around the calls that report a conference's first
 * state.
 */
#include "told/ConfEventNotifier.h"

#include <initializer_list>
#include <iterator>
#include <span>
#include <string>
#include <utility>

#include <json/value.h>

#include "qvo/sdk/recording.h"
#include "qvo/sdk/waiting_room.h"
#include "told/UIDispatcher.h"
#include "util/PublicUtil.h"

namespace {

constexpr const char* kCloudLiveStates[] = {"cloud_live_stopped", "cloud_live_running"};
constexpr const char* kCloudRecordStates[] = {"cloud_record_stopped", "cloud_record_running",
                                              "cloud_record_suspend"};
// The index is the join status. The empty texts for 0 to 2 make NotifyWaitingState send nothing,
// while 3 gives "waiting_for_host".
constexpr const char* kJoinStatuses[] = {
    "", "", "", "waiting_for_host", "in_waiting_room", "join_breakout_room", "return_to_main_conf"};
static_assert(std::size(kJoinStatuses) == QVOSDK::JOIN_STATUS_BACK_IN_MAIN + 1,
              "one text for each tagJoinStatusType, in its order");
constexpr const char* kLocalRecordStates[] = {"start", "stop", "pause", "resume"};
constexpr const char* kLocalRecordStopReasons[] = {
    "input_ui",           "leave_conf",         "role_changed",           "disk_space_not_enough",
    "create_file_failed", "audio_frame_empty",  "allocate_buffer_failed", "moveto_waitingroom",
    "io_error_delay",     "segmented_recording"};
static_assert(std::size(kLocalRecordStopReasons) == QVOSDK::LOCAL_RECORD_STOP_SEGMENT + 1,
              "in the order of tagLocalRecordStopReason, whose last value has no text");
constexpr const char* kLiveOperations[] = {"stop", "start"};

// The index of "stop" in kLocalRecordStates; both must change together.
constexpr uint32_t kLocalRecordStopped = 1;

/// Empty for a value that has no name.
std::string NameOf(std::span<const char* const> names, uint32_t value) {
    // The bounds check lets callers pass values from outside unchecked: with the two live states,
    // 1 gives "cloud_live_running" and 2 gives an empty text.
    return value < names.size() ? names[value] : "";
}

// Any failure other than 0 counts, negative ones too: "start" with 5 becomes "start_fail".
std::string WithFailure(std::string status, int failure) {
    return failure ? status + "_fail" : status;
}

void Send(std::initializer_list<std::pair<const char*, std::string>> members) {
    // Without a callback object there is no receiver, so the JSON is not even built.
    if (!Callback<QVOSDK::IQvoPrivateConfStateNotifyCallback>().Get()) return;
    Json::Value event;
    for (const auto& [name, value] : members) event[name] = value;
    Tell(&QVOSDK::IQvoPrivateConfStateNotifyCallback::OnConfEventInfoNotify, PublicUtil::JsonToString(event));
}

void SendStatus(const char* event, const std::string& status) {
    Send({{"event", event}, {"status", status}});
}

// True only while a FirstStates made with true lives. It has no lock, so all calls must stay on
// one thread.
bool s_isOtherMeeting = false;

/// Reports a state of the meeting. 0 is the state in which each meeting begins, so it is not reported for a
/// new one.
void SendState(uint32_t state, const std::string& status) {
    // With the flag set, NotifyLockState(0) sends nothing but NotifyLockState(1) still sends
    // "locked". With the flag clear, 0 sends "unlocked".
    if (state || !s_isOtherMeeting) SendStatus("meeting_status", status);
}

}  // namespace

ConfEventNotifier::FirstStates::FirstStates(bool isOtherMeeting) {
    s_isOtherMeeting = isOtherMeeting;
}
ConfEventNotifier::FirstStates::~FirstStates() {
    // Sets false rather than the earlier value, so these objects must not be nested: the inner one
    // would end the suppression for the outer one.
    s_isOtherMeeting = false;
}

void ConfEventNotifier::NotifyMuteAllState(uint32_t isMuted) {
    SendState(isMuted, isMuted ? "audio_mutedAll" : "audio_unMutedAll");
}

void ConfEventNotifier::NotifyMuteAllByHost(int failure, uint32_t isMuted) {
    SendStatus("audio_video",
               WithFailure(isMuted ? "audio_mutedAll_byHost" : "audio_unMutedAll_byHost", failure));
}

void ConfEventNotifier::NotifyMutedByHost(uint32_t isMuted) {
    SendStatus("audio_video", isMuted ? "audio_muted_byHost" : "audio_unMuted_byHost");
}

void ConfEventNotifier::NotifyVideoOffByHost(uint32_t isOpen) {
    // Only switching off is an event here; a value other than 0 is dropped.
    if (!isOpen) SendStatus("audio_video", "video_off_byHost");
}

void ConfEventNotifier::NotifyMicMuteState(uint32_t isMute) {
    SendStatus("audio_video", isMute ? "audio_muted" : "audio_unMuted");
}

void ConfEventNotifier::NotifyVideoState(uint32_t isOpen) {
    SendStatus("audio_video", isOpen ? "video_on" : "video_off");
}

void ConfEventNotifier::NotifyAudioNone(uint32_t state) {
    if (state) SendStatus("audio_video", "audio_none");
}

void ConfEventNotifier::NotifyWaitingState(uint32_t joinStatus) {
    const std::string status = NameOf(kJoinStatuses, joinStatus);
    // Covers both the empty entries of the table and values beyond its end.
    if (!status.empty()) SendStatus("meeting_status", status);
}

void ConfEventNotifier::NotifyLockState(uint32_t isLocked) {
    SendState(isLocked, isLocked ? "locked" : "unlocked");
}

void ConfEventNotifier::NotifyHostChange(uint32_t selfRole) {
    // Sent only when the user's own role is now chairman, and without a status member.
    if (selfRole == QVOSDK::CONF_ROLE_CHAIRMAN) Send({{"event", "host_change"}});
}

void ConfEventNotifier::NotifyInterpretationState(uint32_t isOpened) {
    SendState(isOpened, isOpened ? "language_interpretation_start" : "language_interpretation_stop");
}

void ConfEventNotifier::NotifyRejoin() {
    SendStatus("meeting_status", "rejoin");
}

void ConfEventNotifier::NotifyCloudRecordState(uint32_t state) {
    SendState(state, NameOf(kCloudRecordStates, state));
}

// Tells how a request ended, whereas NotifyCloudRecordState tells the state itself. A failed start
// gives "start_fail".
void ConfEventNotifier::NotifyCloudRecordResult(int failure, uint32_t isStart) {
    Send({{"event", "record"},
          {"type", "cloud"},
          {"status", WithFailure(isStart ? "start" : "stop", failure)}});
}

void ConfEventNotifier::NotifyLocalRecordState(uint32_t state) {
    if (state == kLocalRecordStopped) return;  // NotifyLocalRecordStop tells it, with the reason
    Send({{"event", "record"}, {"type", "local"}, {"status", NameOf(kLocalRecordStates, state)}});
}

// The last stop reason has no text, so it goes out with an empty reason member.
void ConfEventNotifier::NotifyLocalRecordStop(uint32_t reason) {
    Send({{"event", "record"},
          {"type", "local"},
          {"status", "stop"},
          {"reason", NameOf(kLocalRecordStopReasons, reason)}});
}

void ConfEventNotifier::NotifyCloudLiveState(uint32_t state) {
    SendState(state, NameOf(kCloudLiveStates, state));
}

void ConfEventNotifier::NotifyLiveStream(int failure, uint32_t operation) {
    SendStatus("live_stream", WithFailure(NameOf(kLiveOperations, operation), failure));
}

void ConfEventNotifier::NotifyCaptions(int failure, uint32_t isOpen) {
    if (isOpen) {
        SendStatus("captions", WithFailure("start", failure));
    } else if (!failure) {
        // A failed stop is not reported, unlike a failed start, which sends "start_fail".
        SendStatus("captions", "stop");
    }
}
