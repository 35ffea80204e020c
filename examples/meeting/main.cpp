// A user joins a conference, watches others come, speak, raise a hand and go, and leaves it again.
//
//     meeting [--seconds N]
//
// The conference and the people in it are simulated; everything that the user does and hears goes through the
// library. The exit code is 0 when the join, the list of people and the end were reported.

#include <qvo/capi.h>
#include <qvo/service/service.h>

#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <map>
#include <mutex>
#include <string>
#include <thread>

#include "login/client_login.h"
#include "meeting/quiet_callbacks.h"
#include "sim/world.h"

using Clock = std::chrono::steady_clock;

/// Prints what the library reports. It is called on a thread of the library's.
class Reporter final : public QuietCallbacks {
public:
    void OnJoinConfSuccess(const QVOSDK::tagJoinConfResultInfo*) override {
        Happened(m_hasJoined, "You have joined");
    }
    void OnJoinConfFailed(tagSDKERR result, const char*, const QVOSDK::tagJoinConfFailedInfo*) override {
        Say("You could not join: " + std::to_string(result));
    }
    void OnConfConnectedNotify(const QVOSDK::tagConfConnectedInfo* info) override {
        Say("Sound and pictures flow in \"" + std::string(info->confSubject) + "\"");
    }
    void OnConfEndedNotify(tagSDKERR, const char*, const QVOSDK::tagConfEndInfo*) override {
        Happened(m_hasLeft, "You have left");
    }

    /// The whole list, whenever something about anybody in it has changed.
    void OnAttendeeListChanged(const QVOSDK::tagAttendeeList* list) override {
        std::map<uint32_t, Person> now;
        for (uint32_t i = 0; i < list->attendeeSize; ++i) {
            const QVOSDK::tagAttendeeInfo& attendee = list->attendees[i];
            if (attendee.state != kInConference) continue;  // who has gone may stay in the list
            now[attendee.userId] = {attendee.name, attendee.isMute != 0, attendee.isHandup != 0};
        }
        for (const auto& [userId, person] : now) {
            const auto before = m_people.find(userId);
            if (before == m_people.end()) {
                Say(person.name + " is here");
                ++m_arrivals;
                continue;
            }
            if (person.isMuted != before->second.isMuted)
                Say(person.name + (person.isMuted ? " is muted" : " can be heard"));
            if (person.hasHandUp && !before->second.hasHandUp) Say(person.name + " raises a hand");
        }
        for (const auto& [userId, person] : m_people) {
            if (!now.contains(userId)) Say(person.name + " has gone");
        }
        m_people = std::move(now);
        if (m_people.size() > 1) Happened(m_hasSeenPeople, {});
    }
    void OnSpeakerListChanged(const QVOSDK::tagSpeakerList* list) override {
        const uint32_t speaker = list->speakerSize > 0 ? list->speakers[0].userId : 0;
        if (speaker != 0 && speaker != m_speaker) Say(m_people[speaker].name + " speaks");
        m_speaker = speaker;
    }

    /// Once the library is down.
    int CountOthers() const { return m_arrivals - 1; }

    bool WaitForJoin() { return Wait(m_hasJoined); }
    bool WaitForEnd() { return Wait(m_hasLeft); }
    bool HasSeenPeople() { return Wait(m_hasSeenPeople); }

private:
    static constexpr int32_t kInConference = 0;

    struct Person {
        std::string name;
        bool isMuted;
        bool hasHandUp;
    };

    void Say(const std::string& text) const {
        const std::chrono::duration<double> time = Clock::now() - m_start;
        std::printf("%5.1f s  %s\n", time.count(), text.c_str());
        std::fflush(stdout);
    }
    void Happened(bool& flag, const std::string& text) {
        if (!text.empty()) Say(text);
        const std::lock_guard lock(m_mutex);
        flag = true;
        m_changed.notify_all();
    }
    bool Wait(const bool& flag) {
        std::unique_lock lock(m_mutex);
        return m_changed.wait_for(lock, std::chrono::seconds(10), [&] { return flag; });
    }

    const Clock::time_point m_start = Clock::now();
    std::map<uint32_t, Person> m_people;
    uint32_t m_speaker = 0;
    int m_arrivals = 0;

    std::mutex m_mutex;
    std::condition_variable m_changed;
    bool m_hasJoined = false;
    bool m_hasSeenPeople = false;
    bool m_hasLeft = false;
};

/// What the others do, spread over the time that the meeting lasts.
void Meet(sim::Conference& conference, sim::Participant& anna, std::chrono::duration<double> length) {
    const auto pause = [&] { std::this_thread::sleep_for(length / 7); };
    pause();
    auto ben = conference.Join(sim::Person{.name = "Ben", .isMuted = false});
    pause();
    auto carla = conference.Join("Carla");
    pause();
    anna.Speak();
    pause();
    carla.RaiseHand();
    pause();
    anna.Mute(ben);
    pause();
    ben.Leave();
    pause();
}

int main(int argc, char** argv) {
    const double seconds = argc == 3 && !std::strcmp(argv[1], "--seconds") ? std::atof(argv[2]) : 10;

    // 1. Register for reports, and set the library up.
    Reporter reporter;
    reporter.Register();
    qvoconflogic::IConfService* service = qvoconflogic::ConfServiceMgr::GetConfService();

    const std::string logs = std::filesystem::temp_directory_path() / "qvo_meeting";
    std::filesystem::create_directories(logs);
    QVOSDK::tagConfInitParam param{};
    param.log_path = logs.c_str();
    if (const int result = service->InitParam(&param); result != SDKERR_SUCCESS) {
        std::fprintf(stderr, "The library does not start: %d\n", result);
        return 1;
    }

    // 2. The application logs its user in, and says so.
    ClientLogin login;
    login.LogIn();

    // 3. Join. The outcome is reported.
    auto conference = sim::World::Get().AddConference({.id = "123456", .password = "secret"});
    auto anna = conference.Join(sim::Person{.name = "Anna", .role = sim::Role::Host, .isMuted = false});
    const tagQvoConfAdvanceSet devices{};  // camera, microphone and speaker stay closed
    qvo_conf_join_by_confid("123456", "secret", &devices);
    const bool hasJoined = reporter.WaitForJoin();
    if (hasJoined) Meet(conference, anna, std::chrono::duration<double>(seconds));

    // 4. Leave, and take the library down.
    qvo_conf_leave_conf();
    const bool isWhole = hasJoined && reporter.HasSeenPeople() && reporter.WaitForEnd();
    service->UnInit();
    if (isWhole) {
        std::printf("You met %d others in %.0f seconds. ", reporter.CountOthers(), seconds);
    } else {
        std::printf("Something was not reported. ");
    }
    std::printf("The log is in %s\n", logs.c_str());
    return isWhole ? 0 : 1;
}
