// What other participants, hosts and servers must not be able to do to the user.

#include <cstring>
#include <filesystem>

#include "confctrl/record/LocalRecorder.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "meeting/hostile_calls.h"
#include "meeting/user.h"
#include "nmx_sdk/share.h"
#include "oko_confctrl/event_records.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "qvo/sdk/meeting_info.h"
#include "sharing/AuxDataConfMang.h"
#include "sim/confctrl.h"
#include "support/careless.h"
#include "support/misuse.h"

namespace {

using sim::MediaEngine;

/// Gives all numbers of the record the same value, all texts the same text, and each list as many items.
template <class Field>
void Fill(Field& field, uint32_t number, const std::string& text) {
    using Item = std::remove_pointer_t<Field>;
    // The order of the branches matters: a char array is also an array, and would get the number
    // in each char instead of the text.
    if constexpr (copying::kIsText<Field>) {
        CopyText(field, text);
    } else if constexpr (std::is_array_v<Field>) {
        for (auto& item : field) Fill(item, number, text);
    } else if constexpr (records::Known<Field>) {
        RecordFields<Field>::Visit(field, [&](const char*, auto& inner) { Fill(inner, number, text); });
    } else if constexpr (records::Number<Field>) {
        field = static_cast<Field>(number);
    } else if constexpr (std::is_pointer_v<Field> && records::Known<Item>) {
        // With 0 the pointer stays null, as Send creates it. With 1 the list gets one item, which
        // agrees with its count, because that is a number of the same record and becomes 1 too.
        if (!number) return;
        field = sim::NewInner<Item>(number);
        for (uint32_t i = 0; i < number; ++i) Fill(field[i], number, text);
    }
}

template <uint32_t event>
void Send(uint32_t number, const std::string& text) {
    using Record = typename OkoEvent<event>::Record;
    const uint32_t handle = RunOnLogic("test", [] { return GetConfFactory()->GetConfHandle(); });
    const auto [param1, param2] = PlaceEventParams(OkoEvent<event>::kParams, handle, 0, number, number);
    if constexpr (std::is_void_v<Record>) {
        sim::RaiseConfctrlEvent(event, param1, param2);
    } else if constexpr (std::is_same_v<Record, char>) {
        // The length includes the terminating zero, so this text is well formed.
        sim::RaiseConfctrlEvent(event, param1, param2, text.c_str(), text.size() + 1);
    } else {
        // Value-initialised by make_unique, so pointers that Fill passes over are null.
        const auto record = std::make_unique<Record>();
        Fill(*record, number, text);
        sim::RaiseConfctrlEvent(event, param1, param2, *record);
    }
}

struct Event {
    const char* name;
    void (*send)(uint32_t number, const std::string& text);
};
#define CONTROL(id, name) {#name, &Send<id>},
constexpr Event kEvents[] = {OKO_CONFCTRL_EVENTS(CONTROL)};

// Puts a user into a conference with a host and looks at what is open on the user's computer after
// hostile events. The parameter is the media engine and whether shares go over it. conf and host
// are empty until Enter creates them, and a further Enter replaces both.
class Hostile : public testing::TestWithParam<std::tuple<MediaEngine, bool>> {
protected:
    Hostile() { std::filesystem::current_path(m_folder.Path()); }
    ~Hostile() override { std::filesystem::current_path("/"); }

    void Enter(sim::ConferenceInfo info) {
        std::tie(info.engine, info.sharesOverEngine) = GetParam();
        conf.emplace(world.AddConference(info));
        host.emplace(conf->Join(sim::Person{.name = "Host", .role = sim::Role::Host}));
        JoinWithClosedDevices();
        User::Wait();
    }
    /// Joins with closed devices.
    void JoinWithClosedDevices() {
        const tagQvoConfAdvanceSet devices{.isOpenSpk = 1};
        // Success only means that the join has begun; callers settle or wait before they look at
        // the result.
        EXPECT_EQ(qvo_conf_join_by_confid(conf->Id().c_str(), "", &devices), SDKERR_SUCCESS);
    }
    static uint32_t Handle() {
        return RunOnLogic("test", [] { return GetConfFactory()->GetConfHandle(); });
    }
    static std::string Opened() {
        // Work that is still queued could open something, so it is finished first. The states are
        // then read in one run on the logic side, in a fixed order and with a space after each
        // name, which the expected texts must match.
        sim::Settle();
        return RunOnLogic("test", [] {
            std::string opened;
            if (DeviceManager::GetInstance().m_micDetail.IsOpen()) opened += "microphone ";
            if (DeviceManager::GetInstance().m_camDetail.IsOpen()) opened += "camera ";
            if (AuxDataConfMang::GetInstance()->IsInSendShare()) opened += "share ";
            if (LocalRecorder::GetRecordStatus()) opened += "recording ";
            return opened;
        });
    }
    /// Whether the library has let a participant control this computer.
    bool HasGivenControl() const {
        // The two operations tell a grant in different ways: by "0" as the second argument, or by
        // "1" as the fourth.
        const auto isGrant = [](const sim::Call& call) {
            return (call.operation == "remoteControlAction" && call.args[1] == "0") ||
                   (call.operation == "oko_conf_as_set_privilege" && call.args[3] == "1");
        };
        return std::ranges::any_of(world.Calls(), isGrant);
    }

    /// Brings the user into a conference in which the devices and a share were open before. Now all are
    /// closed, except the share if `isSharing` is set.
    void Prepare(bool isSharing) {
        const std::string before = Opened();
        // A conference that the last event left intact is used again. If, for example, an event
        // ended the share while isSharing is set, before is empty instead of "share " and a new
        // conference is built.
        if (conf && conf->User().IsPresent() && before == (isSharing ? "share " : "")) return;
        qvo_conf_leave_conf();
        User::Wait();
        Enter({});
        const auto switchDevices = [](bool isOn) {
            qvo_media_set_mic_mute(!isOn, QVO_MIC_OPERATOR_SELF);
            qvo_media_set_video_switch(isOn);
        };
        // Opened once and closed again by the user, so an event that brings back an earlier state
        // is noticed.
        switchDevices(true);
        qvo_conf_start_multi_screen_share(0, 0, 0, 0);
        EXPECT_EQ(Opened(), "microphone camera share ");
        switchDevices(false);
        if (!isSharing) qvo_conf_data_stop_share();
        EXPECT_EQ(Opened(), isSharing ? "share " : "");
    }
    /// Sends every event of the servers and the media engines, and expects that none opens a device or a
    /// share.
    void ExpectToStayClosed(bool isSharing) {
        const ProvokedMisuse misuse;  // caused by events that no server sends
        const auto check = [&](const char* name, const auto& send) {
            SCOPED_TRACE(name);
            Prepare(isSharing);
            // Prepare may start a share itself, and its calls must not count as the event's.
            world.ClearCalls();
            send();
            sim::Settle();
            // Lets timers of up to a second that the event has started run out.
            sim::Clock::Advance(std::chrono::seconds(1));
            // An event may end the share, so nothing open is accepted in both cases.
            EXPECT_THAT(Opened(), testing::AnyOf("", isSharing ? "share " : ""));
            EXPECT_FALSE(HasGivenControl());
        };
        for (const Event& event : kEvents) {
            check(event.name, [&] {
                // Four rounds for each event, without Prepare in between: the ids of the user and
                // of the host, each with 0 and 1. With 1, lists have one item that names this
                // person.
                for (const sim::Participant& who : {conf->User(), *host}) {
                    const std::string id(std::string_view(who.Id()));
                    for (const uint32_t number : {0, 1}) event.send(number, id);
                }
            });
        }
        for (const HostileCall& call : LowerLibraryEvents()) {
            // These were sent above with well-formed records; what is left comes from the data
            // conference and the media engines.
            if (std::string_view(call.name).starts_with("CONFCTRL")) continue;
            check(call.name, [&] {
                for (const BadInput input : kBadInputs) call.act(input);
            });
        }
    }

    sim::World& world = sim::World::Get();
    TempFolder m_folder;
    User user{std::get<MediaEngine>(GetParam()) == MediaEngine::Rtc};
    std::optional<sim::Conference> conf;
    std::optional<sim::Participant> host;
};

TEST_P(Hostile, EventsOpenNoDeviceOrShare) {
    ExpectToStayClosed(false);
}
TEST_P(Hostile, EventsGiveNoControlOfTheSharedScreen) {
    ExpectToStayClosed(true);
}

/// The first list of participants says whether a host has to ask before opening a microphone. Here it is
/// lost.
TEST_P(Hostile, HostCannotOpenTheMicrophoneBeforeTheFirstList) {
    // Creates the conference and the host. The join under test is the second one.
    Enter({});
    qvo_conf_leave_conf();
    User::Wait();
    world.LoseNext("subscribe_conf_info");
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::isInviteOpenMic, 1);
    JoinWithClosedDevices();
    sim::Settle();
    // The user may open the microphone. This shows that it can be opened at all, so the empty
    // result after Unmute comes from the missing consent.
    qvo_media_set_mic_mute(0, QVO_MIC_OPERATOR_SELF);
    EXPECT_EQ(Opened(), "microphone ");
    host->Mute(conf->User());
    EXPECT_EQ(Opened(), "");
    host->Unmute(conf->User());
    EXPECT_EQ(Opened(), "");
    EXPECT_THAT(user.application->Heard(), testing::Contains(testing::StartsWith("OnInviteOpenMicNotify 1")));
}

/// The sound must be encrypted for as long as the application is told so.
TEST_P(Hostile, EncryptionLastsAsLongAsTheConference) {
    // Hands the sound on unchanged. The test looks at whether the library keeps its encryption in
    // place, not at the sound.
    constexpr auto kCrypt = [](char* input, int size, char* output, int* outputSize) -> uint32_t {
        std::memcpy(output, input, static_cast<size_t>(size));
        *outputSize = size;
        return 0;
    };
    qvo_set_voip_encrypt_decrypt_function(kCrypt, kCrypt);
    ASSERT_EQ(qvo_switch_audio_chip_encrypt(1), 0);
    Enter({.isEncrypted = true});
    if (std::get<MediaEngine>(GetParam()) == MediaEngine::Rtc) {
        EXPECT_FALSE(conf->User().IsPresent()) << "the RTC engine would send without encryption";
        return;
    }
    EXPECT_EQ(user.application->Last<QVOSDK::tagMeetingInfo>().isChipEncrypt, 1u);
    // Only the calls that the order to rejoin causes are checked below.
    world.ClearCalls();
    tagCONFCTRL_S_NMX_MEDIA_REJOIN order{.rejoinKind = 1};
    CopyText(order.confId, conf->Id());
    CopyText(order.mediaParams.roomId, "another room");
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_NMX_MEDIA_REJOIN, Handle(), 0, order);
    User::Wait();
    const auto calls = world.Calls("registerPacketFrameObserver");
    // Without a call the loop below would check nothing and pass.
    EXPECT_THAT(calls, testing::Not(testing::IsEmpty()));
    for (const sim::Call& call : calls) EXPECT_EQ(call.args[0], "1");

    // After a break, the servers say that the conference is not encrypted. If the library joined it, the user
    // would go on talking without encryption.
    user.application->Heard();
    conf->SetEncrypted(false);
    RunOnLogic("test", [] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    User::Wait(std::chrono::minutes(2));
    EXPECT_FALSE(conf->User().IsPresent());
    EXPECT_THAT(user.application->Heard(), testing::Contains(testing::StartsWith("OnConfEndedNotify")));

    // The user may still choose to join it, like any other conference without encryption.
    JoinWithClosedDevices();
    User::Wait();
    EXPECT_TRUE(conf->User().IsPresent());
    EXPECT_EQ(user.application->Last<QVOSDK::tagMeetingInfo>().isChipEncrypt, 0u);
}

std::string NameOf(const testing::TestParamInfo<Hostile::ParamType>& info) {
    if (std::get<MediaEngine>(info.param) == MediaEngine::Rtc) return "Rtc";
    // The bool does not show in the name Rtc, so a second tuple with this engine would give two
    // tests the same name, which GoogleTest refuses.
    return std::get<bool>(info.param) ? "NmxAlone" : "Nmx";
}

INSTANTIATE_TEST_SUITE_P(, Hostile,
                         testing::Values(std::tuple(MediaEngine::Nmx, false),
                                         std::tuple(MediaEngine::Nmx, true),
                                         std::tuple(MediaEngine::Rtc, false)),
                         NameOf);

}  // namespace
