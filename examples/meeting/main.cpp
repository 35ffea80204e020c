// A small meeting client. It logs in, joins or creates a conference, opens the camera, watches the
// participant who speaks, records, shares the screen, goes through a break of the network, leaves and quits.
//
//     meeting [--create] [--conf ID] [--password TEXT] [--engine 1|5]
//             [--seconds N] [--break N] [--folder PATH]
//
// Without options, it joins the conference 123456 (password "secret") for ten seconds, and the network is
// broken for two of them. With --break 60, the library loses the connection and rejoins the conference. Logs
// and the recording are written to the folder, by default "qvo_meeting" in the home folder. On engine 5,
// nothing is recorded. The exit code is 0 if everything was reported that should be.
//
// A real client does the same as this file. Only the login (login/) and the other participants (others.cpp)
// are simulated.

#include <qvo/capi.h>
#include <qvo/service/service.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <future>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>

#include "login/client_login.h"
#include "meeting/others.h"
#include "meeting/quiet_callbacks.h"

using Seconds = std::chrono::duration<double>;

/// The library refuses a folder that other accounts of the computer can write to.
std::string DefaultFolder() {
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/qvo_meeting";
}

struct Options {
    bool isToCreate = false;
    std::string conf = "123456";
    std::string password = "secret";
    uint32_t mediaEngine = 1;
    Seconds time{10};
    Seconds breakTime{2};
    std::string folder = DefaultFolder();
};

Options ReadOptions(int argc, char** argv) {
    Options options;
    for (int i = 1; i < argc; ++i) {
        const std::string name = argv[i];
        if (name == "--create") {
            options.isToCreate = true;
            continue;
        }
        const char* value = i + 1 < argc ? argv[++i] : "";
        if (name == "--conf") {
            options.conf = value;
        } else if (name == "--password") {
            options.password = value;
        } else if (name == "--engine") {
            options.mediaEngine = static_cast<uint32_t>(std::atoi(value));
        } else if (name == "--seconds") {
            options.time = Seconds(std::atof(value));
        } else if (name == "--break") {
            options.breakTime = Seconds(std::atof(value));
        } else if (name == "--folder") {
            options.folder = value;
        } else {
            std::fprintf(stderr, "No such option: %s. The first lines of main.cpp describe them.\n", argv[i]);
            std::exit(2);
        }
    }
    return options;
}

std::string NameOf(tagSDKERR code) {
#define CASE(number, name) \
    case name:             \
        return #name;
    const auto name = [&] {
        switch (code) { QVO_RESULT_CODES(CASE) }
        return "code";
    };
#undef CASE
    return name() + (" " + std::to_string(code));
}

std::string Explain(tagSDKERR code) {
    switch (code) {
        case SDKERR_SERVER_WRONG_PASSWORD:
            return "the password is wrong";
        case SDKERR_SERVER_NO_SUCH_CONF:
            return "there is no such conference";
        case SDKERR_SERVER_REMOVED_BY_HOST:
            return "the host has removed you";
        case SDKERR_LEFT_BY_SELF:
            return "you wanted it";
        case SDKERR_TIMEOUT:
            return "the service does not answer";
        default:
            return NameOf(code);
    }
}

/// Hosts may record. Other participants need the permission of a host.
bool MayRecord() {
    qvoconflogic::IConfState& state = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState();
    const QVOSDK::tagConfRole role = state.GetSelfRole();
    return role == QVOSDK::CONF_ROLE_CHAIRMAN || role == QVOSDK::CONF_ROLE_COHOST ||
           state.GetSelfHasLocalRecordPermission();
}

/// Receives what the library reports. The library calls these methods on its own thread, one at a time, and
/// waits for each of them. So they only print or store something, and return. A record is valid until the
/// method returns.
class Client final : public QuietCallbacks {
public:
    // ---- Joining and leaving a conference ----

    void OnCreateConfResult(tagSDKERR code, const char*, const QVOSDK::tagCreateConfResult* conf) override {
        if (code == SDKERR_SUCCESS) return Say("The conference " + std::string(conf->confId) + " exists");
        Happened("outcome", "You could not create a conference: " + Explain(code));
    }
    /// Also called after a break, when the library has rejoined the conference.
    void OnJoinConfSuccess(const QVOSDK::tagJoinConfResultInfo* info) override {
        const QVOSDK::tagJoinStatusType status = info->joinStatus;
        if (status == QVOSDK::JOIN_STATUS_WAITING_ROOM) return Say("Please wait to be let in");
        const bool isEarly =
            status == QVOSDK::JOIN_STATUS_GUEST_WAITING || status == QVOSDK::JOIN_STATUS_AUDIENCE_WAITING;
        if (isEarly) return Say("Please wait until it begins");
        {
            const std::lock_guard lock(m_mutex);
            m_confId = info->meetingInfo.confId;
        }
        Happened("joined", "You are in \"" + std::string(info->meetingInfo.confSubject) + '"');
        Happened("outcome");
    }
    void OnJoinConfFailed(tagSDKERR code, const char*, const QVOSDK::tagJoinConfFailedInfo*) override {
        Happened("outcome", "You could not join: " + Explain(code));
    }
    /// The audience of some webinars gets a live stream instead of sound and pictures. A client that cannot
    /// play it joins the conference itself.
    void OnLiveWebinarAudienceInfo(const QVOSDK::tagLiveWebinarInfo* info) override {
        if (info->isLiveWebinarAudience) qvo_conf_3L_webinar_pull_stream(0);
    }
    void OnConfEndedNotify(tagSDKERR code, const char*, const QVOSDK::tagConfEndInfo*) override {
        Happened("left", "You have left: " + Explain(code));
        Happened("outcome");  // the only report if the user has created a conference, but cannot join it
    }

    // ---- A break of the network ----

    void OnConfCtrlStateNotify(unsigned int state) override {
        Say(state ? "The conference server does not answer" : "The conference server answers again");
    }
    void OnConfNoStreamNotify(unsigned int seconds) override {
        Say("Nothing to hear or see for " + std::to_string(seconds) + " seconds");
    }
    void OnStartReconnectNotify(unsigned int) override {
        Happened("lost", "The connection is lost. Joining again ...");
    }
    void OnReconnectSuccessNotify(unsigned int) override { Happened("back", "The connection is back"); }

    // ---- Participants ----

    /// Gets the whole list whenever something about a participant has changed.
    void OnAttendeeListChanged(const QVOSDK::tagAttendeeList* list) override {
        std::map<uint32_t, Person> now;
        for (uint32_t i = 0; i < list->attendeeSize; ++i) {
            const QVOSDK::tagAttendeeInfo& attendee = list->attendees[i];
            if (attendee.state != kInConference) continue;  // participants who have left may stay in the list
            now[attendee.userId] = {attendee.name, attendee.isHandup != 0};
        }
        for (const auto& [userId, person] : now) {
            const auto before = m_people.find(userId);
            if (before == m_people.end()) Say(person.name + " is here");
            if (person.hasHandUp && (before == m_people.end() || !before->second.hasHandUp)) {
                Say(person.name + " raises a hand");
            }
        }
        for (const auto& [userId, person] : m_people) {
            if (!now.contains(userId)) Say(person.name + " has gone");
        }
        m_people = std::move(now);
        if (m_people.size() > 1) Happened("met somebody");
    }
    void OnSpeakerListChanged(const QVOSDK::tagSpeakerList* list) override {
        if (list->speakerSize > 0) Say(std::string(list->speakers[0].name) + " speaks");
    }
    void OnChatMessageRefreshNotify(const QVOSDK::tagLatestChatMessageInfo* latest) override {
        for (uint32_t i = 0; i < latest->messageSize; ++i) {
            Say(std::string(latest->messages[i].senderName) + " writes: " + latest->messages[i].content);
        }
    }

    // ---- Camera, share and recording ----

    void OnCameraStateNotify(unsigned int state) override {
        const bool isOpen = state == QVOSDK::CAMERA_STATE_OPEN;
        if (std::exchange(m_isCameraOpen, isOpen) == isOpen) return;
        Happened(isOpen ? "camera open" : "camera closed",
                 isOpen ? "Others can see you" : "You are not seen");
    }
    /// Called a moment after the join. From now on, sharing is possible.
    void OnShareConfJoinNotify(int result, const char*, unsigned int, unsigned int, unsigned int) override {
        if (result == SDKERR_SUCCESS) Happened("sharing possible");
    }
    void OnStartDataShareNotify(tagSDKERR code, const char*, const QVOSDK::tagScreenShareInfo*) override {
        Happened("shared", code ? "Sharing failed: " + Explain(code) : "Others can see your screen");
    }
    void OnDataShareStopNotify(const QVOSDK::tagDataShareStopInfo*) override { Say("The share has ended"); }
    void OnLocalRecordStateNotify(const QVOSDK::tagLocalRecordPathInfo* record) override {
        if (record->state != QVOSDK::LOCAL_RECORD_START) return;
        const std::lock_guard lock(m_mutex);
        m_film = record->path + std::string("meeting_1.mp4");
        Say("The recording runs");
    }
    void OnLocalRecordStopNotify(unsigned int reason) override {
        const bool isWhole = reason == QVOSDK::LOCAL_RECORD_STOP_BY_USER;
        Happened("recorded",
                 isWhole ? "The recording has been stopped" : "The recording has ended by itself");
    }

    /// The library goes on recording when the user loses the right to record.
    void OnSelfHasLocalRecordPermissionChanged(unsigned int, unsigned int) override { FollowRightToRecord(); }
    void OnSelfRoleChanged(unsigned int) override { FollowRightToRecord(); }

    // ---- For the main thread ----

    /// A program with a user interface would do the next step when the report comes, instead of waiting for
    /// it.
    bool WaitFor(const char* event) {
        std::unique_lock lock(m_mutex);
        return m_changed.wait_for(lock, std::chrono::seconds(20), [&] { return m_happened.contains(event); });
    }
    bool Has(const char* event) {
        const std::lock_guard lock(m_mutex);
        return m_happened.contains(event);
    }
    std::string ConfId() {
        const std::lock_guard lock(m_mutex);
        return m_confId;
    }
    std::string Film() {
        const std::lock_guard lock(m_mutex);
        return m_film;
    }

private:
    static constexpr int32_t kInConference = 0;

    struct Person {
        std::string name;
        bool hasHandUp;
    };

    void FollowRightToRecord() {
        if (MayRecord()) return Happened("may record");
        qvo_conf_end_local_record();
    }
    void Say(const std::string& text) const {
        const Seconds time = std::chrono::steady_clock::now() - m_start;
        std::printf("%5.1f s  %s\n", time.count(), text.c_str());
        std::fflush(stdout);
    }
    void Happened(const char* event, const std::string& text = {}) {
        if (!text.empty()) Say(text);
        const std::lock_guard lock(m_mutex);
        m_happened.insert(event);
        m_changed.notify_all();
    }

    const std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
    std::map<uint32_t, Person> m_people;
    bool m_isCameraOpen = false;

    // The library is never called while this is locked, because reports lock it as well.
    std::mutex m_mutex;
    std::condition_variable m_changed;
    std::set<std::string> m_happened;
    std::string m_confId;
    std::string m_film;
};

/// A call returns whether the library has accepted the request. If it has, it reports the result later.
bool IsAccepted(const char* request, tagSDKERR result) {
    if (result == SDKERR_SUCCESS) return true;
    std::printf("         %s is refused: %s\n", request, NameOf(result).c_str());
    return false;
}

bool Join(const Options& options) {
    tagQvoConfAdvanceSet devices{};
    devices.isOpenMic = devices.isOpenSpk = 1;
    return IsAccepted("Joining",
                      qvo_conf_join_by_confid(options.conf.c_str(), options.password.c_str(), &devices));
}

bool Create() {
    tagQvoCreateConfInfo conf{};
    std::strcpy(conf.subject, "Small talk");
    conf.mediaType = QVO_CONF_MEDIA_AUDIO | QVO_CONF_MEDIA_VIDEO | QVO_CONF_MEDIA_DATA;
    conf.isCloseCam = 1;
    return IsAccepted("Creating a conference", qvo_conf_create_conf(&conf));
}

qvoconflogic::IConfCtrl& Control() {
    return *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl();
}

bool Write(const std::string& text) {
    QVOSDK::tagSendChatMessageInfo message{};
    text.copy(message.content, sizeof message.content - 1);
    return IsAccepted("Writing", Control().SendChatMessage(&message));
}

/// Pictures of other participants arrive only while they are watched. Only these pictures are recorded.
bool WatchWhoSpeaks() {
    constexpr QvoWindowHandle kWindow = 1;  // a real client has one; the simulated engines draw nothing
    QVOSDK::tagGeneralWatchItemParam speaker{};
    speaker.render = kWindow;
    speaker.watchType = QVOSDK::WATCH_SPEAKER;
    speaker.resolutionLevel = QVO_WATCH_720P;
    QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> videos;
    videos.push_back(&speaker);
    return IsAccepted("Watching", Control().GeneralWatch(&videos));
}

/// The conference has to be on the first media engine.
bool Record(Client& client) {
    if (!MayRecord()) {
        if (!IsAccepted("Asking to record", qvo_conf_request_local_record_permission())) return false;
        LetUserRecord(client.ConfId());
        if (!client.WaitFor("may record")) return false;
    }
    return IsAccepted("Recording", qvo_conf_start_local_record());
}

/// The servers of data conferences expect a sign of life. Elsewhere it has no effect.
class Heartbeat {
public:
    ~Heartbeat() {
        m_end.set_value();
        m_thread.join();
    }

private:
    std::promise<void> m_end;
    std::thread m_thread{[end = m_end.get_future()] {
        do {
            qvo_conf_data_heartbeat();
        } while (end.wait_for(std::chrono::seconds(30)) == std::future_status::timeout);
    }};
};

/// What the user does in the conference. Returns true if all of it was confirmed.
bool Meet(Client& client, const Options& options) {
    const Seconds step = std::max(options.time - options.breakTime, Seconds(0)) / 4;
    const Others others(client.ConfId(), options.time);
    const Heartbeat heartbeat;

    bool isWhole = client.WaitFor("met somebody");  // the list of participants also brings the user's role
    isWhole &= IsAccepted("Opening the camera", qvo_media_set_video_switch(1));
    isWhole &= WatchWhoSpeaks();
    const bool isRecorded = options.mediaEngine == 1 && Record(client);
    std::this_thread::sleep_for(step);

    isWhole &= client.WaitFor("sharing possible") &&
               IsAccepted("Sharing", qvo_conf_start_multi_screen_share(0, 0, 0, 0)) &&
               client.WaitFor("shared");
    isWhole &= Write("This is what I mean");
    std::this_thread::sleep_for(step);

    // After a break, the library restores the camera, the share and the recording. The client need not do
    // anything.
    if (options.breakTime > Seconds(0)) BreakNetwork(options.breakTime);
    if (client.Has("lost")) client.WaitFor("back");
    std::this_thread::sleep_for(step);

    isWhole &= IsAccepted("Ending the share", qvo_conf_data_stop_share());
    std::this_thread::sleep_for(step);
    if (isRecorded) {
        isWhole &=
            IsAccepted("Ending the recording", qvo_conf_end_local_record()) && client.WaitFor("recorded");
    }
    return isWhole && client.Has("camera open");
}

int main(int argc, char** argv) {
    const Options options = ReadOptions(argc, argv);

    // 1. Register for the library's reports, and start the library.
    Client client;
    client.Register();
    qvoconflogic::IConfService* service = qvoconflogic::ConfServiceMgr::GetConfService();
    QVOSDK::tagConfInitParam param{};
    param.log_path = options.folder.c_str();
    param.rtc_engine_enabled = 1;
    if (const int result = service->InitParam(&param); result != SDKERR_SUCCESS) {
        std::fprintf(stderr, "The library does not start: %s\n", Explain(result).c_str());
        return 1;
    }
    IsAccepted("The language", qvo_conf_set_local_language("en-us"));
    IsAccepted("The microphone", Control().SetDevicePermission(QVOSDK::DEVICE_PERMISSION_MICROPHONE));
    tagQvoSupportCapability capabilities{};  // the servers offer nothing else
    capabilities.isSupportWaitingRoom = capabilities.isSupportGuestWaiting = 1;
    capabilities.isSupportClientLocalRecording = capabilities.isSupportRequestLocalRecordAbility = 1;
    IsAccepted("What this client can do", qvo_conf_set_client_capability(&capabilities));
    const std::string recordings = options.folder + "/recordings";
    std::filesystem::create_directories(recordings);
    IsAccepted("The folder for recordings", qvo_set_local_record_path(recordings.c_str()));

    // 2. Log the user in. The library leaves this to the application, which tells it the result.
    ClientLogin login({.mediaEngine = options.mediaEngine});
    login.LogIn();
    tagQvoNameInfo name{};
    std::strcpy(name.confName, "Olivia");
    IsAccepted("The name", qvo_conf_set_selfinfo(&name));

    // 3. Join or create a conference. The library reports the outcome.
    AddConference("123456", "secret", options.mediaEngine);
    const bool isAccepted = options.isToCreate ? Create() : Join(options);
    const bool hasJoined = isAccepted && client.WaitFor("outcome") && client.Has("joined");
    bool isWhole = hasJoined && Meet(client, options);

    // 4. Leave, and shut the library down.
    if (hasJoined) {
        isWhole &= IsAccepted("Leaving", qvo_conf_leave_conf()) && client.WaitFor("left");
    }
    service->UnInit();
    if (!client.Film().empty()) std::printf("The recording: %s\n", client.Film().c_str());
    std::printf("%s Logs are in %s\n", isWhole ? "That was all." : "Something was refused or not reported.",
                options.folder.c_str());
    return isWhole ? 0 : 1;
}
