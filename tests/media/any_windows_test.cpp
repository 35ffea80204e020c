// Random stories of the video windows. What they were told last has to be what the servers know of the
// participants in them, whether these are on the panel of a webinar or in its audience, and before and after
// each break.

#include <gmock/gmock.h>

#include <random>

#include "join/joining_user.h"
#include "oko_confctrl/attendee_operations.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/control_records.h"
#include "qvo/sdk/list.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/conf_state.h"
#include "qvo/service/service.h"
#include "support/engines.h"
#include "support/stories.h"
#include "told/UIDispatcher.h"

namespace {

using namespace std::chrono_literals;
using Record = tagCONFCTRL_S_PARTICIPANT;

/// What is drawn around a picture.
struct Shown {
    std::string name;
    uint32_t isMute = 0;
    uint32_t audioState = 0;
    uint32_t isHandup = 0;
    uint32_t streamType = 0;
    uint32_t priority = 0;
    uint32_t callState = 0;
    // Truth() never sets this, so a comparison demands level 4: either no level was reported, or
    // the last report after the losses ended said 4 again.
    uint32_t quality = 4;
    bool operator==(const Shown&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Shown& shown) {
        return out << shown.name << ", mute " << shown.isMute << ", audio " << shown.audioState << ", hand "
                   << shown.isHandup << ", stream " << shown.streamType << ", priority " << shown.priority
                   << ", call " << shown.callState << ", quality " << shown.quality;
    }
};

/// The application's object for one kind of window.
struct Windows : QVOSDK::IQvoVideoInfoNotifyCallback {
    explicit Windows(VideoView kind) : kind(kind) { Callback(kind).Set(this); }
    ~Windows() { Callback(kind).Set(nullptr); }
    void OnVideoNameChanged(unsigned int user, const char* name) override { told[user].name = name; }
    void OnVideoAudioStateChanged(unsigned int user, unsigned int isMute, unsigned int state) override {
        told[user].isMute = isMute;
        told[user].audioState = state;
    }
    void OnVideoHandupChanged(unsigned int user, unsigned int isUp) override { told[user].isHandup = isUp; }
    void OnVideoStreamTypeChanged(unsigned int user, unsigned int type) override {
        told[user].streamType = type;
    }
    void OnVideoNetQualityChanged(unsigned int user, unsigned int level) override {
        told[user].quality = level;
    }
    void OnVideoPriorityChanged(unsigned int user, unsigned int value) override {
        told[user].priority = value;
    }
    void OnVideoCallStatusChanged(unsigned int user, tagTelCallStatusType state) override {
        told[user].callState = state;
    }
    const VideoView kind;
    // Entries stay when a window closes or its participant leaves, so this holds the last word
    // about a user id, not who is visible now.
    std::map<uint32_t, Shown> told;
};

// One random story for an engine and a seed. GoOn() takes a step, Wait() lets simulated time pass,
// and Compare() holds the reports and the answers of the getters against the server's record. All
// choices draw from one generator, so adding or moving a call of Below() changes what a seed
// tells.
class AnyWindows : public JoiningUser, public testing::WithParamInterface<std::tuple<sim::MediaEngine, int>> {
protected:
    // The members are initialised before this body runs, so the windows are registered in time for
    // the reports of the join.
    AnyWindows() : JoiningUser(true) {
        for (int i = 0; i < 4; ++i) {
            const std::string name = "Q" + std::to_string(i);
            people.push_back(
                conf.Join({.name = name, .hasCameraOpen = Below(2) == 0, .number = "77" + name}));
        }
        Join("123");
        Wait(3s);
        if (isWebinar && Below(2)) host.SwitchRole(conf.User(), sim::Role::Attendee);
        Wait(3s);
        Watch();
    }

    // Gives 0 to limit - 1, and the limit must not be 0. The values of mt19937 are fixed by the
    // standard, so a seed repeats its choices.
    uint32_t Below(uint32_t limit) { return static_cast<uint32_t>(random() % limit); }
    static uint32_t UserIdOf(const sim::Participant& person) {
        return OnLogic(
            [&] { return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(person.RtcUserId()); });
    }
    static bool IsInAudience(const sim::Participant& person) {
        return person.Record().role == static_cast<int32_t>(sim::Role::Audience);
    }

    void Wait(std::chrono::seconds time) {
        // Settles before the first step, so Wait(0s) still handles pending work without moving the
        // clock. Wait(3s) settles four times and advances three times by one second.
        for (sim::Settle(); time > 0s; time -= 1s) {
            sim::Clock::Advance(1s);
            sim::Settle();
        }
        constexpr std::string_view kLarge = "OnMajorVideoUserChanged ";
        for (const std::string& text : application.Heard()) {
            // A later report overwrites an earlier one, so the last in the list wins.
            if (text.starts_with(kLarge)) toldLarge = std::stoul(text.substr(kLarge.size()));
        }
    }

    /// Watches some participants in small windows, and one or the speaker in the large window.
    void Watch() {
        QVOSDK::QvoListImpl<QVOSDK::tagGeneralWatchItemParam> items;
        const auto add = [&](uint32_t userId, uint32_t window, QVOSDK::tagWatchType type) {
            const QVOSDK::tagGeneralWatchItemParam item{
                .userId = userId, .render = window, .watchType = type, .resolutionLevel = QVO_WATCH_360P};
            items.push_back(&item);
        };
        story += "watch";
        watched.clear();
        // With four people this gives 0 to 4. Up to 3 it picks the participant for the large
        // window; 4 picks the speaker, who is asked for with user id 0.
        const uint32_t chosen = Below(static_cast<uint32_t>(people.size()) + 1);
        bool hasLarge = chosen == people.size();
        if (hasLarge) add(0, 99, QVOSDK::WATCH_SPEAKER);
        for (uint32_t i = 0; i < people.size(); ++i) {
            const uint32_t userId = people[i].IsPresent() ? UserIdOf(people[i]) : 0;
            // Someone absent or without an id is left out even if chosen, and then nobody is asked
            // for in the large window. Of the others about one in three is skipped, but never the
            // chosen one.
            if (userId == 0 || (i != chosen && Below(3) == 0)) continue;
            hasLarge |= i == chosen;
            add(userId, i == chosen ? 99 : userId, i == chosen ? QVOSDK::WATCH_CHOSEN : QVOSDK::WATCH_NORMAL);
            if (i != chosen) watched.push_back(i);
            story += (i == chosen ? " LARGE " : " ") + std::to_string(i);
        }
        story += '\n';
        EXPECT_EQ(service.GetConfCtrl()->GeneralWatch(&items), SDKERR_SUCCESS);
        Wait(0s);
        // Has to follow the wait, which may still pick up a report about the former large window.
        if (!hasLarge) toldLarge = 0;  // the application has closed this window
    }

    void GoOn() {
        // Actions 0 to 4 concern the windows or the world, 5 to 15 one person, who is the user in
        // about one step of five. 14 and 15 both reach the default branch, so the camera is drawn
        // about twice as often as another action.
        const uint32_t number = Below(static_cast<uint32_t>(people.size()));
        const bool isUser = Below(5) == 0;
        sim::Participant person = isUser ? conf.User() : people[number];
        const uint32_t action = Below(16);
        story += (isUser ? "user" : std::to_string(number)) + ": " + std::to_string(action) + '\n';
        if (action == 0) return Watch();
        if (action == 1) return world.BreakMedia();
        if (action == 2) return world.BreakSignalling();
        if (action == 3) return world.Heal();
        if (action == 4) return world.SetNetwork({.delay = 0ms, .lossPercent = 40});
        // For any of the personal actions, someone absent comes back instead, with the last name
        // and the number of the index, such as 77Q2. An absent user stays away.
        if (!person.IsPresent()) {
            if (!isUser)
                people[number] = conf.Join({.name = person.Name(), .number = "77Q" + std::to_string(number)});
            return;
        }
        const Record record = person.Record();
        // The getter answers for the user alone, and the value is used only in the user's
        // branches: in the audience, microphone and camera are left alone until speaking is
        // allowed.
        const bool maySpeak = !IsInAudience(person) || service.GetConfState()->GetSelfAllowSpeak();
        switch (action) {
            case 5:
                return person.Rename("N" + std::to_string(++names));
            case 6:
                return record.isHandup ? person.LowerHand() : person.RaiseHand();
            case 7:
                return person.Speak();
            case 8:
                return person.Set(&Record::viewPriority, Below(3));
            case 9:
                return person.Set(&Record::telCallState, Below(2));
            case 10:
                return isUser ? host.Mute(person) : person.Leave();
            case 11:
                if (isWebinar)
                    host.SwitchRole(person, IsInAudience(person) ? sim::Role::Attendee : sim::Role::Audience);
                return;
            case 12:
                if (IsInAudience(person))
                    oko_confctrl_allow_audience_speak(host.Handle(), person.Id().c_str(), 1);
                return;
            case 13:
                if (!isUser) return record.isMute ? person.Unmute() : person.Mute();
                if (maySpeak) qvo_media_set_mic_mute(!record.isMute, {});
                return;
            default:
                if (!isUser) return record.cameraState ? person.CloseCamera() : person.OpenCamera();
                if (maySpeak) qvo_media_set_video_switch(!record.cameraState);
                return;
        }
    }

    static Shown Truth(const sim::Participant& person) {
        const Record record = person.Record();
        const bool isInAudience = IsInAudience(person);
        // Quality keeps its default. An open camera means stream type 2 and a closed one 1. For
        // the audience, priority and call state count as 0 whatever the record says.
        return {.name = person.Name(),
                .isMute = record.isMute,
                .audioState = static_cast<uint32_t>(record.audioState),
                .isHandup = record.isHandup,
                .streamType = record.cameraState == 1 ? 2u : 1u,
                .priority = isInAudience ? 0 : record.viewPriority,
                .callState = isInAudience ? 0 : static_cast<uint32_t>(record.telCallState)};
    }
    Shown Asked(uint32_t userId, bool isLarge) {
        qvoconflogic::IConfState& state = *service.GetConfState();
        return {.name = state.GetVideoNameByUserId(userId, isLarge).name,
                .isMute = state.GetVideoIsMuteByUserId(userId, isLarge),
                .audioState = static_cast<uint32_t>(state.GetVideoAudioStateByUserId(userId, isLarge)),
                .isHandup = state.GetVideoIsHandupByUserId(userId, isLarge),
                .streamType = static_cast<uint32_t>(state.GetVideoStreamType(userId, isLarge)),
                .callState = static_cast<uint32_t>(state.GetVideoCallStatusByUserId(userId)),
                .quality = state.GetVideoNetQuality(userId, isLarge)};
    }
    void Compare(Windows& windows, const sim::Participant& person) {
        const uint32_t userId = UserIdOf(person);
        Shown truth = Truth(person);
        // If nothing was reported for this id, operator[] adds an entry with an empty name, so a
        // missing report fails as well.
        EXPECT_EQ(windows.told[userId], truth) << userId << " in window " << static_cast<int>(windows.kind);
        truth.priority = 0;  // cannot be asked for
        EXPECT_EQ(Asked(userId, windows.kind == VideoView::Major), truth) << userId << " asked";
    }

    // The order of these members matters: random decides isWebinar, which goes into conf, which
    // the host joins.
    std::mt19937 random{static_cast<uint32_t>(std::get<1>(GetParam()))};
    const bool isWebinar = Below(3) != 0;
    sim::Conference conf =
        world.AddConference({.id = "123", .engine = std::get<0>(GetParam()), .isWebinar = isWebinar});
    sim::Participant host = conf.Join({.name = "Host", .role = sim::Role::Host});
    std::vector<sim::Participant> people;
    qvoconflogic::IConfService& service = *qvoconflogic::ConfServiceMgr::GetConfService();
    Windows own{VideoView::Local};
    Windows large{VideoView::Major};
    Windows small{VideoView::Normal};
    uint32_t toldLarge = 0;
    std::vector<uint32_t> watched;  ///< the participants in small windows
    int names = 0;
    std::string story;
};

TEST_P(AnyWindows, TellWhatTheServersKnow) {
    // Ends after the first round with a failure, so the printed story stops close to its cause.
    for (int round = 0; round < 6 && !HasFailure(); ++round) {
        for (int i = 0; i < 6; ++i) {
            GoOn();
            // In about two of three steps no time passes, so the next action can meet an
            // unfinished recovery. Otherwise it is 0 to 39 seconds.
            Wait(std::chrono::seconds(Below(3) ? 0 : Below(40)));
        }
        // Undoes breaks and losses and gives the library 90 simulated seconds to recover; before
        // that, windows and servers may rightly differ.
        world.Heal();
        world.SetNetwork({.delay = 0ms});
        Wait(90s);
        if (!conf.User().IsPresent()) break;  // a long break
        story += "-- compare\n";
        Compare(own, conf.User());
        for (const uint32_t i : watched) {
            if (people[i].IsPresent()) Compare(small, people[i]);
        }
        const uint32_t inLarge = service.GetConfState()->GetRemoteBigVideoUserId();
        EXPECT_EQ(toldLarge, inLarge);
        // If the large window shows someone outside this list, such as the host, only the id has
        // been compared.
        for (const sim::Participant& person : people) {
            if (person.IsPresent() && UserIdOf(person) == inLarge) Compare(large, person);
        }
    }
    if (HasFailure()) std::printf("%s", story.c_str());
}

// GoogleTest wants unique names of letters, digits and underscores; engine and seed give, for
// example, Nmx3.
std::string NameOf(const testing::TestParamInfo<std::tuple<sim::MediaEngine, int>>& info) {
    return (std::get<0>(info.param) == sim::MediaEngine::Nmx ? "Nmx" : "Rtc") +
           std::to_string(std::get<1>(info.param));
}
INSTANTIATE_TEST_SUITE_P(, AnyWindows,
                         testing::Combine(testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                                          StorySeeds(10)),
                         NameOf);

}  // namespace
