// Applications rely on the reports and on their order.

#include <algorithm>

#include "join/joining_user.h"
#include "login/client_login.h"
#include "util/Copy.h"

namespace {

// Joins a conference in one of five ways on one of two media engines, stays a while, leaves, and
// compares the reports the application heard with a table, including their order. Each way is a
// single bit, so a table row can name a set of ways for each engine. The fixture prepares the
// simulated world and logs in, Begin starts the joining, and Texts collects the reports in
// batches. The test then picks the rows for its way and engine and compares both texts as a whole,
// so a row's position matters as much as its wording.
enum Way : uint32_t { kById = 1, kCreation = 2, kGuest = 4, kLink = 8, kNonce = 16 };
constexpr uint32_t kNone = 0;
// The sum of all five bits. A new way must be added here too, or the rows that rely on the default
// masks would leave it out.
constexpr uint32_t kAll = 31;
constexpr uint32_t kNoAccount = kGuest | kLink | kNonce;
// 31 without bit 2 is 29: every way except creation.
constexpr uint32_t kOthers = kAll & ~kCreation;

/// A report that comes between joining and leaving, and for each engine the ways of joining after which it
/// comes.
struct Report {
    const char* text;
    // A row that gives only a text is expected after every way of joining, on both engines.
    uint32_t nmx = kAll;
    uint32_t rtc = kAll;
};
// clang-format off
const Report kReports[] = {
    {"OnConfCtrlFirstEstablishNotify", kNoAccount, kNoAccount},
    {"OnEnableRequestAnnotationNotify 1", kNoAccount, kNoAccount},
    {"OnEnableAnnotatorDynamicBackgroundNotify 1", kNoAccount, kNoAccount},
    {"OnConfListInfoChanged {}", kNoAccount, kNoAccount},
    {"OnCreateConfResult 0 create conf success {}", kCreation, kCreation},
    {"OnLiveWebinarAudienceInfo {}", kAll, kNone},
    {"OnSelfRoleChanged 1", kCreation, kCreation},
    {R"(OnConfEventInfoNotify {"event":"host_change"})", kCreation, kCreation},
    {"OnSupportSecondaryDialingNotify 1", kAll, kNone},
    {"OnMicDevicesAttributesChanged [2]", kNone, kGuest | kLink},
    {"OnSpeakerDevicesAttributesChanged [2]", kNone, kGuest | kLink},
    {"OnCameraStateNotify 0"},
    {"OnMicStateNotify 1"},
    {"OnSpeakerStateNotify 0", kOthers, kOthers},
    {"OnSpeakerStateNotify 1", kCreation, kCreation},
    {"OnConfIsAllowAudienceJoinChanged 1"},
    {"OnJoinStatusChanged 0", kOthers, kOthers},
    {"OnConfIsSupportCloudVirtualBackgroundChanged 1", kAll, kNone},
    {"OnJoinConfSuccess {}"},
    {"OnConfConnectedNotify {}"},
    {"OnSelfConstantInfoChanged {}"},
    {"OnVideoAudioStateChanged 1 0 0"},
    {"OnSelfNameChanged {}"},
    {"OnSelfInterpretationChanged {}"},
    {"OnViewShareStateChangedNotify 1"},
    {"OnForbiddenMobileViewShareStateChangedNotify 0"},
    {"OnMeetingInfoChanged {}"},
    {"OnConfSubtitleLanguageSrcChanged [2]"},
    {"OnConfSubtitleLanguageDstChanged [2]"},
    {"OnConfLocalRecordChanged {}", kAll, kNone},
    {"OnConfAudioRecordStateChanged 0"},
    {"OnConfSupportSimuInterpretChanged 1", kAll, kNone},
    {"OnConfIsSupportSubtitleChanged 1"},
    {"OnConfIsAllowUnmuteChanged 1"},
    {"OnInterruptSharePermissionChanged 1"},
    {"OnChatPermissionChanged 1"},
    {"OnConfSupportWatermarkChanged 1"},
    {"OnConfSupportCohostChanged 1"},
    {"OnConfAudienceVideoLayoutChanged 1"},
    {"OnConfSupportAiRecordChanged 1"},
    {"OnConfHasHostChanged 1", kCreation, kCreation},
    {"OnConfHostChanged 1", kCreation, kCreation},
    {"OnConfSupportWaitingRoomChanged 1"},
    {"OnSupportInviteShareChanged 1"},
    {"OnEnableAllowOpenCameraChanged 1"},
    {"OnIsAllowOpenCameraChanged 1"},
    {"OnSupportAnnotationPermissionChanged 1"},
    {"OnConfIsSupportIntelligentAssistantChanged 1"},
    {"OnAttendeeListChanged [1 2]", kOthers, kOthers},
    {"OnAttendeeListChanged [1]", kCreation, kCreation},
    {"OnConfAttendeeSizeChanged {}"},
    {"OnVideoNameChanged 1 Olivia"},
    {"OnVideoStreamTypeChanged 1 1"},
    {"OnVideoAttendeeListChanged [1 2]", kOthers, kOthers},
    {"OnMeetingInfoChanged {}"},
    {"OnJoinShareConfParamNotify {}"},
    {"OnShareConfJoinNotify 0   1 1 0"},
    {"OnVoteInfoNotify {}", kCreation, kCreation},
    {"OnMeetingInfoChanged {}", kCreation, kNone},
    {"OnConfEndedNotify 414100045  {}"},
    {"OnLeaveConfResult 0 "},
    {"OnAnonyJoinConfLogoutNotify 0 ", kNoAccount, kNoAccount},
    // After the guest's login has ended, the account logs in again.
    {"OnConfCtrlFirstEstablishNotify", kNoAccount, kNoAccount},
    {"OnEnableRequestAnnotationNotify 1", kNoAccount, kNoAccount},
    {"OnEnableAnnotatorDynamicBackgroundNotify 1", kNoAccount, kNoAccount},
    {"OnConfListInfoChanged {}", kNoAccount, kNoAccount},
};
// clang-format on

int Begin(Way way) {
    const tagQvoConfAdvanceSet devices{.isOpenMic = 1};
    tagQvoCreateConfInfo creation{};
    tagQvoAnonymousConfInfo guest{};
    tagQvoRandomConfInfo link{};
    tagQvoNonceConfInfo nonce{};
    creation.mediaType = 17;
    // The table expects "OnMicStateNotify 1" after every way, so these three requests ask for an
    // open microphone, as the devices for kById do.
    guest.isOpenMic = link.isOpenMic = nonce.isOpenMic = link.linkJoinRoute = 1;
    CopyText(creation.subject, "Now");
    // The id must be that of the conference which the fixture adds. The creation request names
    // none, because it makes a conference of its own.
    CopyText(guest.confId, "100");
    CopyText(link.confId, "100");
    CopyText(nonce.confId, "100");
    switch (way) {
        case kById:
            return qvo_conf_join_by_confid("100", "", &devices);
        case kCreation:
            return qvo_conf_create_conf(&creation);
        case kGuest:
            return qvo_conf_anonymous_enter_conf_with_confid(&guest);
        case kLink:
            return qvo_conf_link_enter_conf_with_password_value(&link);
        case kNonce:
            return qvo_conf_join_conf_with_nonce(&nonce);
    }
    // Reached only if the value is not exactly one of the five bits. The caller's check for
    // success then fails.
    return SDKERR_FAILED;
}

class OrderOfReports : public JoiningUser,
                       public testing::WithParamInterface<std::tuple<Way, sim::MediaEngine>> {
protected:
    // The members are initialized before this body runs, so conference "100" already exists and
    // has been given its engine explicitly. The last call takes away the reports of the login, so
    // that the first batch of the test starts with the joining.
    OrderOfReports() : JoiningUser(true) {
        world.SetEngineOfNew(Engine());
        login.LogIn();
        Outcomes();
    }
    static sim::MediaEngine Engine() { return std::get<sim::MediaEngine>(GetParam()); }

    /// The reports since the last call.
    std::string Texts() {
        sim::Settle();
        // The servers report the vote while the media engine starts, so either report may come first.
        std::string texts;
        std::string votes;
        // The vote goes to the end of its own batch, not of the whole text. A row below the vote
        // in the table, such as the last OnMeetingInfoChanged before the end after a creation with
        // Nmx, must therefore come in a later batch.
        for (const std::string& text : application.Heard()) {
            (text == "OnVoteInfoNotify {}" ? votes : texts) += text + '\n';
        }
        return texts + votes;
    }

    ClientLogin login{{.mediaEngine = static_cast<uint32_t>(Engine())}};
    sim::Conference conf = world.AddConference({.id = "100", .engine = Engine()});
};

TEST_P(OrderOfReports, MatchesTheTable) {
    const Way way = std::get<Way>(GetParam());
    // With Anna inside, the user is the second attendee, hence the lists [1 2] in the table. After
    // a creation the user is alone in another conference, hence [1].
    conf.Join(sim::Person{.name = "Anna"});
    // Without this delay, the servers may report the meeting before or after the devices are set up.
    constexpr std::chrono::milliseconds kLater{1};
    world.DelayNext("get_conf_info", kLater);
    EXPECT_EQ(Begin(way), SDKERR_SUCCESS);
    // This batch must be taken before the clock moves on, so that it holds only what comes ahead
    // of the delayed answer.
    std::string heard = Texts();
    sim::Clock::Advance(kLater);
    heard += Texts();
    sim::Clock::Advance(std::chrono::seconds(20));
    Texts();  // without the reports of media quality
    EXPECT_EQ(qvo_conf_leave_conf(), SDKERR_SUCCESS);
    heard += Texts();
    // Late reports count as well: one that comes within this minute and has no row makes the test
    // fail.
    sim::Clock::Advance(std::chrono::minutes(1));
    heard += Texts();

    std::string expected;
    for (const Report& report : kReports) {
        // A shared bit means that the row is expected. For kGuest, kNoAccount gives 28 & 4 = 4, so
        // the row counts; for kById, 28 & 1 = 0 leaves it out.
        const bool isHeard = (Engine() == sim::MediaEngine::Nmx ? report.nmx : report.rtc) & way;
        if (isHeard) expected += report.text + std::string("\n");
    }
    EXPECT_EQ(heard, expected);
}

// GoogleTest needs a unique name of letters, digits or underscores for each parameter, for example
// "GuestNmx" for kGuest with Nmx. A sixth way would also be called "Nonce" here and clash.
std::string NameOf(const testing::TestParamInfo<OrderOfReports::ParamType>& info) {
    const auto& [way, engine] = info.param;
    const char* name = way == kById       ? "ById"
                       : way == kCreation ? "Creation"
                       : way == kGuest    ? "Guest"
                       : way == kLink     ? "Link"
                                          : "Nonce";
    return std::string(name) + (engine == sim::MediaEngine::Nmx ? "Nmx" : "Rtc");
}

// Five ways times two engines give ten tests. The order of the two lists must match the tuple in
// the fixture's parameter type.
INSTANTIATE_TEST_SUITE_P(All, OrderOfReports,
                         testing::Combine(testing::Values(kById, kCreation, kGuest, kLink, kNonce),
                                          testing::Values(sim::MediaEngine::Nmx, sim::MediaEngine::Rtc)),
                         NameOf);

}  // namespace
