// The user, the host, other participants and the network do random things while the user joins a meeting and
// takes part in it. When that has ended, the application must have been told the present state, and its
// questions must get the same answers. A user who joins afterwards must get the same reports and answers.

#include <algorithm>
#include <cstdlib>

#include "join/joining_user.h"
#include "login/client_login.h"
#include "meeting/answers.h"
#include "oko_confctrl/operations.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/control.h"
#include "qvo/capi/data.h"
#include "qvo/capi/interpret.h"
#include "qvo/capi/media.h"
#include "qvo/capi/record.h"
#include "qvo/private_records.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/data_conf.h"
#include "sim/devices.h"
#include "sim/nmx.h"
#include "sim/notices.h"
#include "support/answer_faults.h"
#include "support/any_conference.h"
#include "support/breakout_confs.h"
#include "support/stories.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using Person = tagCONFCTRL_S_PARTICIPANT;
using Status = tagCONFCTRL_S_CONF_STATUS;

/// Keeps the last report of each kind on the state of the conference and the devices.
class Listener final : public EveryCallback<Listener> {
public:
    // The first Set names its interface as a template argument, the second takes it from the type
    // of the pointer. The cast chooses the device interface, because a plain this would be deduced
    // as Listener*.
    Listener() {
        UIDispatcher::GetInstance().Set<IQvoConfStateNotifyCallback>(this);
        UIDispatcher::GetInstance().Set(static_cast<IQvoConfDeviceNotifyCallback*>(this));
    }
    ~Listener() {
        UIDispatcher::GetInstance().Set<IQvoConfStateNotifyCallback>(nullptr);
        UIDispatcher::GetInstance().Set(static_cast<IQvoConfDeviceNotifyCallback*>(nullptr));
    }
    Texts Told() {
        std::lock_guard lock(m_mutex);
        return m_told;
    }
    // Hands over the lines gathered since the last call and empties the buffer under the same
    // lock, so each report enters the story once.
    std::string News() {
        std::lock_guard lock(m_mutex);
        return std::exchange(m_news, {});
    }

private:
    friend EveryCallback<Listener>;

    /// The first argument is the value.
    template <class Value, class... Rest>
    void Hear(const char* method, const Value& value, const Rest&...) {
        // A pointer to a record is followed, and a null one leaves texts empty. Pointers to
        // anything else, such as const char*, add no text either, so such a report appears in the
        // news by its name alone.
        Texts texts;
        if constexpr (std::is_pointer_v<Value> && std::is_class_v<std::remove_pointer_t<Value>>) {
            if (value) Write(texts, method, *value);
        } else if constexpr (!std::is_pointer_v<Value>) {
            Write(texts, method, value);
        }
        std::lock_guard lock(m_mutex);
        // A report of one plain value is logged with it, for example "OnConfIsLockedChanged 1". A
        // record with several fields is logged by name, and its fields are found in m_told.
        m_news += std::string("    ") + method + (texts.size() == 1 ? ' ' + texts[method] : "") + '\n';
        // Merges instead of replacing: a name that comes again gets the new text, and names that
        // the report does not contain keep their last one. Told() therefore gives the latest text
        // of each name since the listener was made.
        for (auto& [name, text] : texts) m_told[name] = text;
    }
    void Hear(const char*) {}

    std::mutex m_mutex;
    Texts m_told;
    std::string m_news;
};

/// "OnConfIsLockedChanged" and "GetConfIsLocked" are about "ConfIsLocked".
std::string SubjectOf(const std::string& name) {
    // Without a dot, find gives npos, and min turns that into the whole length. With one, just the
    // part before it is shortened: "GetConfCloudRecord.cloudRecordState" is split at 18 and
    // becomes "ConfCloudRecord.cloudRecordState".
    const size_t field = std::min(name.find('.'), name.size());
    std::string subject = name.substr(0, field);
    subject.erase(0, subject.starts_with("On") ? 2 : 3);
    // Notify is tried before Changed, so a name that ends in "ChangedNotify" loses both, while one
    // that ends in "NotifyChanged" loses just the last word.
    for (const std::string_view end : {"Notify", "Changed"}) {
        if (subject.ends_with(end)) subject.erase(subject.size() - end.size());
    }
    return subject + name.substr(field);
}

/// For a longer search: STORIES=1000 test_meeting --gtest_filter=*AnyMeeting*. STORY_WITHOUT=" 3 17 " leaves
/// these steps out of a story.
class AnyMeeting : public JoiningUser, public testing::WithParamInterface<std::tuple<sim::MediaEngine, int>> {
protected:
    AnyMeeting() : JoiningUser(true) {}

    /// The stories check videos, so the conference has video. The way of sharing stays as it is given.
    sim::ConferenceInfo Any(const sim::ConferenceInfo& plain) {
        std::mt19937 variety(static_cast<uint32_t>(std::get<1>(GetParam())));
        sim::ConferenceInfo any = VaryConference(plain, variety, story);
        any.isVideo = true;
        // Happen decides by the fixture's own sharesOverEngine how Anna's whiteboard starts and
        // stops, so the conference must not differ from it.
        any.sharesOverEngine = plain.sharesOverEngine;
        return any;
    }

    /// An answer may still be spoilt. Then the library asks again after 15 seconds at the latest.
    static constexpr std::chrono::seconds kLongestPause = 20s;

    // Gives 0 to limit - 1 and takes one draw. A limit of 0 would divide by zero, so the tables
    // drawn from must not be empty.
    uint32_t Below(size_t limit) { return static_cast<uint32_t>(random() % limit); }

    // Settles first, so that reports still on their way arrive before they are collected. In the
    // story, what the application heard stands before the listener's news, whatever the order in
    // which they came.
    void Listen() {
        sim::Settle();
        for (const std::string& text : application.Heard()) {
            story += "    " + text + '\n';
            // After a join, a move or an end, the last request for Anna's video says nothing about
            // the present conference. The expectation becomes unknown, and the check of the videos
            // is skipped until a later Watch succeeds.
            const bool isElsewhere = text.starts_with("OnConfEnded") || text.starts_with("OnJoinConf") ||
                                     text.starts_with("OnJoinBreakoutConf");
            if (isElsewhere) isAnnaWatched.reset();
        }
        story += listener.News();
    }
    /// Waits in steps, so that timers which start meanwhile run as well.
    void Wait(std::chrono::seconds time, std::chrono::seconds step = 1s) {
        // The step must be positive, and a time that is no multiple of it is rounded up: Wait(60s,
        // 4s) advances 15 times, but Wait(10s, 4s) would advance 12 seconds.
        for (sim::Settle(); time > 0s; time -= step) {
            sim::Clock::Advance(step);
            sim::Settle();
        }
        Listen();
    }

    uint32_t UserIdOf(const sim::Participant& person) {
        return OnLogic([&] { return ParticipantUserHelper::GetInstance().GetUserIdByPid(person.Id()); });
    }

    static qvoconflogic::IConfCtrl& Control() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl();
    }
    static qvoconflogic::IDeviceMgr& Devices() {
        return *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    }

    /// Moves the user into the breakout conference or back, if there is one.
    static int Move(bool isBack) {
        const QVOSDK::tagJoinBreakoutConfByIdParam breakoutConf{.breakoutId = "2"};
        const QVOSDK::tagReturnConfParam devices{};
        return OnLogic([&] {
            return isBack ? ConfSDKInterfaceImpl::ReturnMainconf(&devices)
                          : ConfSDKInterfaceImpl::JoinBreakoutConfById(&breakoutConf);
        });
    }

    /// The host does something with the conference or with a participant.
    void Host() {
        // These draws come before the draw of the action, so changing their order or number makes
        // the same seed play another step. The user is the target in two cases of three, Anna in
        // the third.
        const uint32_t isOn = Below(2);
        const sim::Participant other = Below(3) ? conf.User() : anna;
        const std::string id = other.Id();
        const uint32_t me = olga.Handle();
        // The table is built anew in each call because its entries refer to the local values
        // above, but just the drawn entry runs. An entry added or removed changes the limit of the
        // draw, so the same seeds then tell other stories.
        const std::pair<const char*, std::function<int()>> actions[] = {
            {"lock", [&] { return oko_confctrl_lockconf(me, isOn); }},
            {"lock shares", [&] { return oko_confctrl_lock_share(me, isOn, Below(2), 0); }},
            {"waiting room", [&] { return oko_confctrl_open_waiting_room(me, isOn); }},
            {"set who may call in", [&] { return oko_confctrl_set_call_in_restriction(me, Below(4)); }},
            {"mute all",
             [&] {
                 return oko_confctrl_mute_conf(me, {isOn, Below(2)});
             }},
            {"mute", [&] { return oko_confctrl_mute_attendee(me, id.c_str(), isOn); }},
            {"may unmute", [&] { return oko_confctrl_modify_ummute(me, isOn); }},
            {"may rename", [&] { return oko_confctrl_allow_attendee_rename(me, isOn); }},
            {"may open cameras", [&] { return oko_confctrl_allow_attendee_open_camera(me, isOn); }},
            {"cameras", [&] { return oko_confctrl_set_camera_permission(me, isOn); }},
            {"ask to open the camera", [&] { return oko_confctrl_invite_open_camera(me, id.c_str(), isOn); }},
            {"chat", [&] { return oko_confctrl_set_chat_permission(me, Below(4)); }},
            {"annotation", [&] { return oko_confctrl_set_label_permission(me, Below(3), isOn); }},
            {"cohost", [&] { return oko_confctrl_set_cohost(me, id.c_str(), isOn); }},
            {"give the role away", [&] { return oko_confctrl_transfer_chairman(me, id.c_str()); }},
            {"take the role back", [&] { return oko_confctrl_retrieve_chairman(me, olga.Id().c_str()); }},
            {"broadcast", [&] { return oko_confctrl_broadcast_attendee(me, anna.Id().c_str(), isOn); }},
            {"broadcast the share",
             [&] { return oko_confctrl_broadcast_aux_pic(me, anna.Id().c_str(), isOn); }},
            {"record", [&] { return oko_confctrl_record_broadcast(me, isOn, 0); }},
            {"live", [&] { return oko_confctrl_nmx_live(me, isOn); }},
            {"minutes", [&] { return oko_confctrl_set_ai_conf_record(me, isOn); }},
            {"how to record", [&] { return oko_confctrl_set_client_record_mode(me, Below(3)); }},
            {"may record", [&] { return oko_confctrl_allow_attendee_record(me, id.c_str(), isOn); }},
            {"ask to share", [&] { return oko_confctrl_invite_share(me, isOn, id.c_str()); }},
            {"pause", [&] { return oko_confctrl_pause_conf(me, isOn); }},
            {"rename",
             [&] { return oko_confctrl_chairman_rename(me, conf.User().Id().c_str(), isOn ? "A" : "B", 0); }},
            {"lower the hand", [&] { return oko_confctrl_handup(me, 0, id.c_str()); }},
            {"remove the user",
             [&] { return oko_confctrl_remove_attendee(me, "", conf.User().Id().c_str()); }},
            {"to the waiting room",
             [&] { return oko_confctrl_move_to_waiting_room(me, conf.User().Id().c_str()); }},
            {"let in", [&] { return oko_confctrl_allow_waiting_attendee_enter(me, id.c_str(), isOn, 0); }},
            {"several shares", [&] { return oko_confctrl_set_multi_share_type(me, Below(3)); }},
            {"may take over", [&] { return oko_confctrl_modify_interrupt_share_permission(me, isOn); }},
            {"watermark", [&] { return oko_confctrl_set_water_mark_enable(me, isOn); }},
            {"screen shots", [&] { return oko_confctrl_set_forbidden_screen_shots_enable(me, isOn); }},
            {"audience layout", [&] { return oko_confctrl_set_audience_video_layout(me, Below(3)); }},
            {"extend the conference", [&] { return oko_confctrl_set_extend_conf_duration(me, 0, 15); }},
            {"assistant", [&] { return oko_confctrl_invite_intelligent_assistant(me); }},
            {"questions", [&] { return oko_confctrl_set_qa_mode(me, Below(3)); }},
            {"compose", [&] { return isOn ? conf.ComposePicture(anna) : conf.StopComposing(), 0; }},
            {"lock the view", [&] { return isOn ? conf.LockView(anna) : conf.UnlockView(), 0; }},
            {"interpret", [&] { return sim::Interpret(conf, "German", isOn), 0; }},
            {"other role",
             [&] {
                 return olga.SwitchRole(conf.User(), isOn ? sim::Role::Audience : sim::Role::Attendee), 0;
             }},
            {"start or stop the breakout conferences",
             [&] { return oko_confctrl_control_breakout_conf(me, isOn, "123"); }},
            {"assign to a breakout conference",
             [&] {
                 tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM item{};
                 CopyText(item.callNumber, conf.User().Record().number);
                 CopyText(item.userAgent, conf.User().Record().userAgent);
                 CopyText(item.targetBreakoutNumber, "1");
                 return oko_confctrl_adjust_BC_attendees(me, {1, &item});
             }},
            {"words", [&] { return conf.SetSensitiveWords({isOn ? "x" : "y"}), 0; }},
            {"open breakout conferences", [&] { return OpenBreakoutConfs(conf, olga), 0; }},
        };
        const auto& [name, action] = actions[Below(std::size(actions))];
        story += std::string("Olga: ") + name + ' ' + other.Name() + ' ' + std::to_string(isOn) + '\n';
        action();
    }

    // An empty list of items asks for no video at all, which is how watching is ended.
    int Watch(const sim::Participant& who, bool isOn) {
        std::vector<QVOSDK::tagGeneralWatchItemParam> items;
        if (isOn) items.push_back({.userId = UserIdOf(who), .render = 5, .watchType = QVOSDK::WATCH_NORMAL});
        // Hears outstanding reports before asking. A join reported after the request would
        // otherwise reset the expectation that is set below.
        Listen();
        const int result = OnLogic([&] { return ConfSDKInterfaceImpl::GeneralWatch(items); });
        if (result == 0) isAnnaWatched = isOn;
        return result;
    }
    /// Whether the engine has been asked for videos in its present room.
    bool IsAnythingWatched() {
        // Replays the recorded calls in order, and the last one that matters decides. A
        // setupAllRemoteView with views gives true, a following pullAllRemoteVideo with "0" gives
        // false, and a pullAllRemoteVideo with "1" after that does not bring it back: that takes
        // another setupAllRemoteView.
        bool isWatched = false;
        for (const sim::Call& call : world.Calls()) {
            // The rooms for languages have no pictures.
            if (call.operation == "joinRoom" && call.args[0].ends_with("_floor")) isWatched = false;
            if (call.operation == "muteAllRemoteVideo" && call.args[0] != "0") isWatched = false;
            if (call.operation == "pullAllRemoteVideo" && call.args[0] == "0") isWatched = false;
            if (call.operation == "setupAllRemoteView") isWatched = !call.record.empty();
        }
        return isWatched;
    }

    /// Olivia calls the user from another conference.
    int Answer(bool isAccepted) {
        // The call must have reached the application before its handle is read, so Listen settles
        // in between.
        other.CallUser("Olivia");
        Listen();
        const uint32_t call = ConfHandle();
        return isAccepted ? qvo_conf_accept_conf(call, 0) : qvo_conf_reject_conf(call);
    }

    /// The user does something.
    void Act() {
        const uint32_t isOn = Below(2);
        const uint32_t user = UserIdOf(conf.User());
        const uint32_t other = UserIdOf(anna);
        const std::pair<const char*, std::function<int()>> actions[] = {
            {"mute", [&] { return qvo_media_set_mic_mute(isOn, {}); }},
            {"speaker", [&] { return qvo_media_set_speaker_switch(isOn); }},
            {"camera", [&] { return qvo_media_set_video_switch(isOn); }},
            {"hand", [&] { return qvo_conf_attendee_handsup(user, isOn); }},
            {"rename", [&] { return qvo_conf_attendee_change_name(isOn ? "Me" : "I", {}); }},
            {"subtitles", [&] { return qvo_conf_open_subtitle(isOn); }},
            {"language",
             [&] {
                 tagQvoLanguageChannelParam language{.listenChannel = 1 + isOn, .speakChannel = 1};
                 return qvo_conf_set_language_channel(&language);
             }},
            {"become the host", [&] { return qvo_conf_request_chairman_right("h"); }},
            {"give up the host's role", [&] { return qvo_conf_release_chairman_right(); }},
            {"take the host's role back", [&] { return qvo_conf_retrieve_chairman_right(); }},
            {"lock", [&] { return qvo_conf_lock_conf(isOn); }},
            {"lock shares", [&] { return qvo_conf_lock_share(isOn, 0, Below(2)); }},
            {"mute all", [&] { return qvo_conf_mute_all(isOn, Below(2)); }},
            {"mute Anna", [&] { return qvo_conf_mute_attendee(other, isOn); }},
            {"broadcast Anna", [&] { return qvo_conf_broadcast_attendee(other, isOn); }},
            {"chat", [&] { return qvo_conf_set_chat_permission(QvoChatPermission(Below(4))); }},
            {"record", [&] { return qvo_conf_cloud_record(tagQvoCloudRecordType(isOn), 0); }},
            {"live", [&] { return qvo_conf_cloud_live(tagQvoCloudLiveType(isOn)); }},
            {"waiting room", [&] { return qvo_conf_open_waiting_room(isOn); }},
            {"share", [&] { return qvo_conf_start_multi_screen_share(0, 0, 0, 0); }},
            {"stop sharing", [&] { return qvo_conf_data_stop_share(); }},
            {"watch Anna", [&] { return Watch(anna, isOn); }},
            {"board", [&] { return qvo_conf_data_start_whiteboard(800, 600, 1, 0, 0); }},
            {"stop the board", [&] { return qvo_conf_data_stop_whiteboard(); }},
            {"move between the main and the breakout conference", [&] { return Move(isOn); }},
            {"go to the breakout conference",
             [&] { return OpenBreakoutConfs(conf, olga), sim::Settle(), Move(false); }},
            {"disconnect the sound",
             [&] { return Devices().SetAudioConnectState(QVOSDK::tagAudioState(isOn)); }},
            {"telephone", [&] { return Control().SetTelCallStatus(QVOSDK::tagTelCallStatusType(isOn)); }},
            {"mix", [&] { return qvo_conf_set_audio_mix(isOn); }},
            {"another conference", [&] { return Join("9"); }},
            {"answer a call", [&] { return Answer(isOn); }},
            {"leave", [&] { return qvo_conf_leave_conf(); }},
            {"log out", [&] { return login.LogOut(), 0; }},
            {"join", [&] { return Join("123"); }},
        };
        const auto& [name, action] = actions[Below(std::size(actions))];
        // The name is written before the action runs, because Watch and Answer call Listen, which
        // adds to the story itself. Their reports therefore stand between the name and the result.
        story += std::string("User: ") + name + ' ' + std::to_string(isOn);
        story += " -> " + std::to_string(action()) + '\n';
    }

    /// Another participant, the servers, the network or a device does something.
    void Happen() {
        // Faults begun here last beyond the step, until the opposite entry is drawn or Rest ends
        // them. 1 << Below(6) gives 1, 2, 4, 8, 16 or 32, taken as minutes for the sleeping
        // computer and as seconds for a wait. "Anna joins" replaces the participant that later
        // steps use.
        const std::pair<const char*, std::function<void()>> actions[] = {
            {"Anna's hand", [&] { Below(2) ? anna.RaiseHand() : anna.LowerHand(); }},
            {"Anna speaks", [&] { Below(2) ? anna.Speak() : anna.StopSpeaking(); }},
            {"Anna shares", [&] { Below(2) ? anna.StartShare() : anna.StopShare(); }},
            {"Anna's board",
             [&] { sharesOverEngine ? sim::StartAuxWhiteBoard(anna) : void(sim::StartWhiteBoard(anna)); }},
            {"Anna's board ends",
             [&] { sharesOverEngine ? sim::StopAuxWhiteBoard(anna) : sim::StopWhiteBoard(anna); }},
            {"a call that is not answered",
             [&] { other.CallUser("Olivia"), Below(2) ? sim::GiveUpCalling(other) : void(); }},
            {"Anna's camera", [&] { Below(2) ? anna.OpenCamera() : anna.CloseCamera(); }},
            {"Anna leaves", [&] { anna.Leave(); }},
            {"Anna joins", [&] { anna = conf.Join("Anna"); }},
            {"the connection breaks", [&] { world.BreakSignalling(); }},
            {"the connection is back", [&] { world.HealSignalling(); }},
            {"media fail", [&] { world.BreakMedia(); }},
            {"media work again", [&] { world.HealMedia(); }},
            {"the servers lose the user", [&] { conf.DropUser(5, "lost"); }},
            {"rejoin media", [&] { conf.RejoinMedia(1 + Below(3)); }},
            {"removed from the media room", [&] { conf.PutOutOfMediaRoom(Below(2) ? 11 : 3); }},
            {"the media connection fails", [&] { conf.FailMediaConnection(); }},
            {"the network is bad", [&] { world.SetNetwork({.delay = 400ms, .lossPercent = 30}); }},
            {"the network is good", [&] { world.SetNetwork({.delay = 0ms}); }},
            {"the computer sleeps", [&] { sim::Clock::MoveDate(std::chrono::minutes(1 << Below(6))); }},
            {"a device fails", [&] { sim::FailDevice(sim::DeviceKind(Below(3)), Below(2)); }},
            {"Anna wants control", [&] { sim::AskForControl(anna); }},
            {"Anna annotates", [&] { Below(2) ? sim::StartAnnotating(anna) : sim::StopAnnotating(anna); }},
            {"invited to another conference", [&] { sim::InviteUser(other, "Olivia"); }},
            {"plug", [&] { sim::PlugDevice(sim::DeviceKind(Below(3)), "New"); }},
            {"unplug", [&] { sim::UnplugDevice(sim::DeviceKind(Below(3)), Below(2) ? "New" : "Camera 1"); }},
            {"wait", [&] { Wait(std::chrono::seconds(1 << Below(6))); }},
        };
        const auto& [name, action] = actions[Below(std::size(actions))];
        story += std::string(name) + '\n';
        action();
    }

    void SpoilAnAnswer() {
        // The fault waits for the next answer to this operation, which may come some steps later
        // or during Rest. That is why Rest and TakeRoleBack try several times.
        static constexpr const char* kOperations[] = {"lockconf",
                                                      "lock_share",
                                                      "mute_conf",
                                                      "handup",
                                                      "rename_site",
                                                      "open_subtitle",
                                                      "set_language_channel",
                                                      "request_chairman",
                                                      "release_chairman",
                                                      "retrieve_chairman",
                                                      "broadcast_attendee",
                                                      "set_chat_permission",
                                                      "record_broadcast",
                                                      "nmx_live",
                                                      "open_waiting_room",
                                                      "join_conf",
                                                      "joinRoom",
                                                      "leave_conf",
                                                      "subscribe_conf_info",
                                                      "get_conf_authinfo",
                                                      "oko_conf_join",
                                                      "get_data_conf_param"};
        // kind serves both as the index of these words and as the AnswerFault, so the words must
        // stand in the order of that enum, with one for each value below kAnswerFaults.
        static constexpr const char* kKinds[] = {"refuse ", "fail ", "lose ", "delay ", "repeat "};
        const char* operation = kOperations[Below(std::size(kOperations))];
        uint32_t kind = Below(kAnswerFaults);
        // The library does not try again to join a data conference that has refused the user. So this answer
        // is only delayed or repeated here.
        if (operation == std::string_view("oko_conf_join")) kind = 3 + Below(2);
        story += std::string("(") + kKinds[kind] + operation + ")\n";
        SpoilNextAnswer(operation, static_cast<AnswerFault>(kind), random);
    }

    /// Each step depends on its number only, not on the steps before it. So a story can be played without
    /// some of its steps.
    void GoOn() {
        // The spaces on both sides make the number a whole word: " 7 " is not found in " 3 17 ".
        // The step is counted before it can be left out, so the later ones keep their numbers.
        const std::string number = ' ' + std::to_string(++steps) + ' ';
        // Step 5 of story 2 gets the seed 2005. The factor 1000 keeps the seeds of different
        // stories apart as long as a story has fewer than 1000 steps; here it has at most 24.
        random.seed(static_cast<uint32_t>(std::get<1>(GetParam()) * 1000 + steps));
        const char* leftOut = std::getenv("STORY_WITHOUT");
        if (leftOut && std::string_view(leftOut).find(number) != std::string_view::npos) return;
        story += number;
        if (Below(6) == 0) SpoilAnAnswer();
        const uint32_t who = Below(5);
        // 0 and 1 are the host, 2 and 3 the user, and 4 is everything else. So on average two
        // steps in five go to each of the first two and one to the last.
        who < 2 ? Host() : who < 4 ? Act() : Happen();
        // About half of the steps are not awaited, so the next one can meet a library that is
        // still busy with them.
        if (Below(2)) Listen();
    }

    /// Makes Olga the host again. The next answer may still be spoilt, so this is tried several times.
    void TakeRoleBack() {
        for (int i = 0; i < 3; ++i) oko_confctrl_retrieve_chairman(olga.Handle(), olga.Id().c_str());
    }
    /// Ends all faults, and waits until the user is in the conference and nothing happens any more. Spoilt
    /// answers may make several attempts necessary.
    bool Rest() {
        // The order matters: the faults end first, then the account is logged in again, and Olga
        // gets her role back before she acts as the host below. The user's sound connection and
        // telephone call are reset too, since Act may have changed them.
        story += "-- rest\n";
        world.SetNetwork({.delay = 0ms});
        world.Heal();
        for (const auto kind :
             {sim::DeviceKind::Speaker, sim::DeviceKind::Microphone, sim::DeviceKind::Camera}) {
            sim::FailDevice(kind, 0);
        }
        login.LogIn();
        Wait(60s, 4s);
        TakeRoleBack();
        (void)Devices().SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
        Control().SetTelCallStatus(QVOSDK::TEL_CALL_IDLE);
        oko_confctrl_control_breakout_conf(olga.Handle(), 1, "123");
        olga.SwitchRole(conf.User(), sim::Role::Attendee);
        Wait(10s, 2s);
        const auto user = [&] { return conf.User(); };
        // Each attempt takes a minute of simulated time, and there are at most ten. A user in the
        // waiting room needs Olga to let them in, not another join.
        for (int i = 0; i < 10 && !user().IsPresent(); ++i) {
            if (user().IsWaiting()) {
                olga.LetIn(user());
            } else {
                story += "join\n";
                // The attempts with i = 3 and i = 7 leave first, which can get the user out of
                // another conference or a join that hangs.
                if (i % 4 == 3) qvo_conf_leave_conf();
                Join("123");
            }
            Wait(60s, 4s);
        }
        olga.SwitchRole(user(), sim::Role::Attendee);  // a user who joins a webinar is in its audience
        qvo_conf_data_stop_whiteboard();               // the servers do not count a whiteboard as a share
        Wait(20s, 4s);
        // False means that the attempts were used up, and the test then goes on to the next round
        // without the comparisons that follow.
        return user().IsPresent();
    }
    /// Gives the user the state of a participant who has just joined.
    void ResetUser() {
        TakeRoleBack();
        olga.SwitchRole(conf.User(), sim::Role::Attendee);
        // A user who has just joined has none of these marks, so they are cleared on the servers
        // before the answers are kept for the comparison with the next join.
        for (const auto field : {&Person::isHandup, &Person::isCohost, &Person::isInviteShare,
                                 &Person::hasRetrieveHostPermission, &Person::hasLocalRecordPermission}) {
            conf.User().Set(field, 0);
        }
        qvo_conf_data_stop_share();
        Wait(kLongestPause, 4s);
    }

    /// All answers, including those that only the C API gives.
    static Texts AllAnswers() {
        Texts answers = Answers();
        const std::pair<const char*, int (*)(unsigned int*)> kQuestions[] = {
            {"qvo_conf_data_is_in_data_conf", &qvo_conf_data_is_in_data_conf},
            {"qvo_conf_data_get_membercount", &qvo_conf_data_get_membercount},
            {"qvo_conf_data_is_show_annotator_name", &qvo_conf_data_is_show_annotator_name},
        };
        for (const auto& [name, ask] : kQuestions) {
            // The value starts at 0, so a call that fails without writing it gives a fixed text.
            // The result stands before the value, as in "0 1", so a changed result shows even when
            // the value is the same.
            unsigned int value = 0;
            const int result = ask(&value);
            answers[name] = std::to_string(result) + ' ' + std::to_string(value);
        }
        answers["qvo_conf_is_inconf"] = std::to_string(qvo_conf_is_inconf());
        return answers;
    }

    /// The state of the conference and the user on the servers, by the name of the question or report.
    Texts Truth() {
        // Names that begin with Get are meant for the comparison with the answers, those that
        // begin with On for the reports. Differences skips what the other map lacks, so one map
        // serves for both.
        static constexpr std::pair<const char*, uint32_t Status::*> kOfAll[] = {
            {"GetConfIsLocked", &Status::isLocked},
            {"GetConfIsShareLocked", &Status::isShareLocked},
            {"GetConfIsAllMuted", &Status::isAllMuted},
            {"GetConfIsAllowUnmute", &Status::isAllowUnmute},
            {"GetConfIsAllowRename", &Status::isAllowRename},
            {"GetConfIsOpenWaitingRoom", &Status::isOpenWaitingRoom},
            {"GetConfAllowJoinUserType", &Status::allowJoinUserType},
            {"GetChatPermission", &Status::chatPermission},
            {"GetIsAllowOpenCamera", &Status::isAllowOpenCamera},
            {"GetEnableForceCloseCamera", &Status::enableForceCloseCamera},
            {"GetConfCloudRecord.cloudRecordState", &Status::cloudRecordState},
            {"GetConfCloudLive", &Status::cloudLiveState},
            {"GetSummaryState", &Status::summaryState},
            {"GetInterruptSharePermission", &Status::interruptSharePermission},
        };
        const Person me = conf.User().Record();
        // The servers keep an invitation to share for a user who cannot share any more.
        const bool isInAudience = me.role == int32_t(sim::Role::Audience);
        // The servers keep a cohost as role 0 with isCohost set, which the library must show as
        // role 3; any other role stays as it is. A listenChannel of 0 counts as 1. The microphone
        // is the opposite of isMute: isMute 0 gives "1".
        Texts truth{
            {"GetSelfName.name", me.name},
            {"GetSelfRole", std::to_string(me.role == 0 && me.isCohost ? 3 : me.role)},
            {"GetSelfHandup", std::to_string(me.isHandup)},
            {"GetSelfShareState", std::to_string(me.isSharing)},
            {"GetSelfIsInviteShare", std::to_string(isInAudience ? 0 : me.isInviteShare)},
            {"GetSelfInterpre.listenChannel", std::to_string(std::max(me.listenChannel, 1u))},
            {"OnMicStateNotify", std::to_string(!me.isMute)},
            {"OnCameraStateNotify", std::to_string(me.cameraState)},
        };
        for (const auto& [name, field] : kOfAll) truth[name] = std::to_string(conf.Get(field));
        return truth;
    }
    /// What the engine has been told to send.
    Texts Sent() {
        const bool isNmx = std::get<0>(GetParam()) == sim::MediaEngine::Nmx;
        const auto microphone = world.LastCall(isNmx ? "adjustRecordingVolume" : "muteLocalAudio");
        const auto camera = world.LastCall(isNmx ? "muteLocalVideo" : "pushLocalVideo");
        Texts sent;
        // Nmx has the microphone on when the volume is not "0", the other engine when
        // muteLocalAudio is "0". Comparing with isNmx turns the condition round: for
        // muteLocalAudio with "0" it is false == false, which gives "1".
        if (microphone) sent["OnMicStateNotify"] = isNmx == (microphone->args[0] != "0") ? "1" : "0";
        // Here the Nmx call is the negated one: muteLocalVideo with "0" gives true == true and
        // pushLocalVideo with "1" gives false == false, both "1". Without any such call the name
        // is left out and so not compared.
        if (camera) sent["OnCameraStateNotify"] = isNmx == (camera->args[0] == "0") ? "1" : "0";
        return sent;
    }

    /// Lists the values that are in both and differ.
    static std::string Differences(const Texts& first, const Texts& second) {
        std::string differences;
        for (const auto& [name, text] : first) {
            const auto other = second.find(name);
            // A name that is missing in the second map is no difference, so maps with different
            // questions can be compared. The callers expect an empty string, and a failure prints
            // lines such as "GetConfIsLocked: 1 | 0", with the text of the first map on the left.
            if (other == second.end() || other->second == text) continue;
            differences += '\n' + name + ": " + text + " | " + other->second;
        }
        return differences;
    }
    /// Leaves out the values that are new in each conference or depend on the user.
    static Texts Lasting(Texts texts) {
        // Each entry removes all names that contain it, with regard to case: "confId" takes away
        // "GetMeetingInfo.confId", "ConfId" would not. A short entry can thus remove more
        // questions from the comparisons than intended.
        static const std::string kNew[] = {"Uuid",
                                           "confId",
                                           "JoinUri",
                                           "Time",
                                           "ConfId",
                                           "SelfName",
                                           "LocalVideo",
                                           "MicState",
                                           "CameraState",
                                           "SpeakerState",
                                           "VideoResolution",
                                           "SelfInterpre",
                                           "InviteOpenCamera",
                                           "DevicesAttributes",
                                           "SpeakerList",
                                           "Breakout",
                                           "JoinStatus",
                                           "handupUserId",
                                           "WaitingRoomInfo",
                                           "ServerMultiPicture",
                                           "ErrorNotify"};
        std::erase_if(texts, [](const auto& entry) {
            return std::ranges::any_of(
                kNew, [&](const std::string& name) { return entry.first.find(name) != std::string::npos; });
        });
        return texts;
    }
    /// The answers in a conference where nothing has happened yet.
    Texts AnswersInNew(const std::string& id) {
        // Copies the settings of the story's conference, but without a host password and
        // languages. The test calls this before and after the story with different ids, so equal
        // answers show that the story has left no trace in them.
        sim::ConferenceInfo freshInfo = info;
        freshInfo.id = id;
        freshInfo.hostPassword = {};
        freshInfo.interpretation = {};
        const sim::Conference fresh = world.AddConference(freshInfo);
        for (int i = 0; i < 10 && !fresh.User().IsPresent(); ++i) {
            Join(id);
            Wait(60s, 4s);
        }
        Texts answers = Lasting(AllAnswers());
        answers.erase("GetMeetingInfo.generalPwd");  // each webinar has its own password
        qvo_conf_leave_conf();
        Wait(5s);
        return answers;
    }
    // Names with the same subject fall together, and the last in the order of the map wins.
    // Reports and answers are converted separately, so neither hides the other.
    static Texts BySubject(const Texts& texts) {
        Texts subjects;
        for (const auto& [name, text] : texts) subjects[SubjectOf(name)] = text;
        return subjects;
    }

    // Members are made in the order of their declaration. Any adds to story while info is made, so
    // story must stay above info, and conf above its participants.
    std::mt19937 random{static_cast<uint32_t>(std::get<1>(GetParam()))};
    // Of the Nmx stories, those with an even number share over the engine; with the other engine
    // none do.
    const bool sharesOverEngine =
        std::get<0>(GetParam()) == sim::MediaEngine::Nmx && std::get<1>(GetParam()) % 2 == 0;
    // Stories 3, 7, 11 and so on are webinars. These numbers are odd, so no webinar is asked for
    // together with sharing over the engine.
    const bool isWebinar = std::get<1>(GetParam()) % 4 == 3;
    std::string story;
    const sim::ConferenceInfo info = Any({.id = "123",
                                          .hostPassword = "h",
                                          .engine = std::get<0>(GetParam()),
                                          .isWebinar = isWebinar,
                                          .sharesOverEngine = sharesOverEngine,
                                          .interpretation = {"German"}});
    sim::Conference conf = world.AddConference(info);
    sim::Conference other = world.AddConference({.id = "9", .engine = std::get<0>(GetParam())});
    sim::Participant olga = conf.Join({.name = "Olga", .role = sim::Role::Host});
    sim::Participant anna = conf.Join("Anna");
    ClientLogin login;
    Listener listener;
    std::optional<bool> isAnnaWatched;  ///< empty when it is not known
    int steps = 0;
};

// Keeps the answers from outside a conference and from an untouched one, then plays up to three
// rounds. A round is eight random steps, a rest, a comparison of reports, answers, servers and
// engine, and then a leave and a rejoin whose answers are compared with the earlier ones. At the
// end a second untouched conference must answer like the first.
TEST_P(AnyMeeting, ReportsAndAnswersMatchTheServers) {
    login.LogIn();
    Wait(1s);
    const Texts outside = AllAnswers();
    const Texts inNew = AnswersInNew("1");
    Join("123");
    // A failed comparison ends the story, since later rounds would build on a state that is
    // already wrong.
    for (int round = 0; round < 3 && !HasFailure(); ++round) {
        for (int i = 0; i < 8; ++i) GoOn();
        if (!Rest()) continue;
        // One round in three, on average, is compared with the user in the audience, where the
        // expected invitation to share and the videos of a paused conference differ.
        if (Below(3) == 0) {
            story += "to the audience\n";
            olga.SwitchRole(conf.User(), sim::Role::Audience);
            Wait(kLongestPause, 4s);
        }
        // First the reports against the answers, then each against the servers, then what the
        // engine was told against the reports. The comparisons that fail together show which side
        // is out of step.
        EXPECT_EQ(Differences(BySubject(listener.Told()), BySubject(Answers())), "");
        EXPECT_EQ(Differences(Truth(), Answers()), "");
        EXPECT_EQ(Differences(Truth(), listener.Told()), "");
        EXPECT_EQ(Differences(Sent(), listener.Told()), "");
        if (isAnnaWatched && anna.IsPresent()) {
            // The audience of a paused conference gets no video, so nothing may be watched then,
            // even if Anna was asked for.
            const bool isPaused =
                conf.User().Record().role == int32_t(sim::Role::Audience) && conf.Get(&Status::isPaused);
            EXPECT_EQ(IsAnythingWatched(), *isAnnaWatched && !isPaused);
        }
        // Must come before the answers are kept; otherwise a raised hand or a cohost's role would
        // differ after the rejoin below.
        ResetUser();
        const Texts answers = AllAnswers();
        const Texts told = listener.Told();
        story += "-- leave\n";
        qvo_conf_leave_conf();
        Wait(5s);
        // Once outside, the library must answer as it did before the first join. Filtering one
        // side is enough, because Differences skips names that the other map lacks.
        EXPECT_EQ(Differences(Lasting(outside), AllAnswers()), "");
        if (!Rest()) continue;
        EXPECT_EQ(Differences(Lasting(answers), AllAnswers()), "");
        // Told() still holds the reports from before the leave, so a difference here means that a
        // later report brought another value.
        EXPECT_EQ(Differences(Lasting(told), listener.Told()), "");
        story += "-- go on\n";
        // After the first round this lets the second begin with a known expectation, if the
        // request succeeds. After the third the test leaves at once.
        if (round % 2 == 0) Watch(anna, true);
    }
    qvo_conf_leave_conf();
    Wait(5s);
    EXPECT_EQ(Differences(inNew, AnswersInNew("2")), "");
    // The numbers in the printed story are the ones that STORY_WITHOUT takes, so a failing story
    // can be shortened step by step.
    if (HasFailure()) std::printf("%s", story.c_str());
}

// Gives names such as "Nmx3" and "Rtc3". GoogleTest needs them to be unique and free of spaces and
// punctuation.
std::string NameOf(const testing::TestParamInfo<std::tuple<sim::MediaEngine, int>>& info) {
    return (std::get<0>(info.param) == sim::MediaEngine::Nmx ? "Nmx" : "Rtc") +
           std::to_string(std::get<1>(info.param));
}
INSTANTIATE_TEST_SUITE_P(, AnyMeeting,
                         testing::Combine(testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc),
                                          StorySeeds(4)),
                         NameOf);

}  // namespace
