// What an account leaves behind for the next user of the process.

#include "devicemgr/devices_in_meetings.h"
#include "login/client_login.h"
#include "oko_cfg.h"
#include "qvo/private.h"
#include "sim/telemetry.h"
#include "support/engines.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"

namespace {

using Library = SdkPrivateCallConfManager;
using Values = std::map<std::string, std::string>;

// Records what the lower libraries are told as maps from name to text, so that joins can be
// compared entry by entry.
class AfterLogout : public DevicesOnEachEngine {
protected:
    /// Joins as a guest. Returns what the lower libraries were told last, and the values that all of them
    /// share.
    Values JoinAsGuest() {
        sim::ClearTelemetry();
        const sim::Conference conf = world.AddConference({.engine = GetParam()});
        tagQvoAnonymousConfInfo guest{};
        CopyText(guest.confId, conf.Id());
        CopyText(guest.nickName, std::string("Gustav"));
        // Opens both devices, so their settings are part of the comparison too.
        guest.isOpenCam = guest.isOpenMic = 1;
        qvo_conf_anonymous_enter_conf_with_confid(&guest);
        EXPECT_THAT(OutcomesAfter(std::chrono::seconds(3)), testing::ElementsAre("OnJoinConfSuccess"));
        // Taken before Leave, whose calls could replace some of these values.
        Values values = LastCalls();
        for (uint32_t id = 0; id < 200; ++id) {
            char value[1024] = {};
            if (OkoGetGlobalCfg(id, value, sizeof value) != 0) continue;
            // Keeps all 1024 bytes, so whatever stands behind the terminating zero is compared as
            // well.
            values["shared value " + std::to_string(id)] = std::string(value, sizeof value);
        }
        Leave();
        OutcomesAfter(std::chrono::seconds(3));
        return values;
    }

    /// The arguments of the last call of each function, and the last value of each setting by name.
    Values LastCalls() {
        Values values;
        // JoinAsGuest does not clear the calls, and a later call replaces an earlier one. A
        // setting that a join does not repeat therefore shows its old value.
        for (const sim::Call& call : world.Calls()) {
            std::string args;
            for (const std::string& arg : call.args) args += arg + ' ';
            Json::Value params;
            if (call.operation != "setParameters") {
                values[call.operation] = args;
            } else if (Json::Reader().parse(args, params)) {
                // One call may carry several settings, so each gets an entry of its own.
                for (const std::string& name : params.getMemberNames()) {
                    values[name] = PublicUtil::JsonToString(params[name]);
                }
            }
        }
        return values;
    }
};

TEST_P(AfterLogout, GuestsGetWhatANewProcessHas) {
    const auto engine = static_cast<uint32_t>(GetParam());
    ClientLogin login({.number = "+4700000",
                       .userId = "user-olivia",
                       .name = "Olivia",
                       .corpId = "corp-olivia",
                       .region = "region-olivia",
                       .mediaEngine = engine});
    // Two joins before the login show which values are stable. Only these are compared with the
    // join after the logout.
    const Values first = JoinAsGuest();
    const Values second = JoinAsGuest();  // differs in the ids of the conference

    login.LogIn();
    sim::Settle();
    Library::DistributeCorpResource({.isVideo = 1,
                                     .supportVad = 1,
                                     .barrageSwitch = 1,
                                     .maxBandWidth = {300, 300, 300, 300},
                                     .h265Enable = 1,
                                     .h265Delay = 7,
                                     .corpVideoType = 1,
                                     .nmxEngineOption = 3,
                                     .confMode = engine,
                                     .minResolution = 1,
                                     .restrict90P = 1});
    Library::setConfCorpID("corp-olivia");
    Library::DistributeAppAuthInfo("app-olivia", "olivia@company.example");
    Library::setUploadAudioFrequencyParam(1, 60);
    qvo_conf_set_upload_key_log(1, 0);
    Enter(GetParam(), {.isOpenCam = 1, .isOpenMic = 1});
    // Shows that the account's settings have arrived; otherwise finding none of them later would
    // prove nothing.
    EXPECT_EQ(Last("setVideoEncodeParam"), "300");
    EXPECT_EQ(Last("configAudioFrequency"), "1");
    login.LogOut();
    OutcomesAfter(std::chrono::seconds(3));

    const Values third = JoinAsGuest();
    for (const auto& [name, value] : second) {
        if (first.contains(name) && first.at(name) == value) {
            // at throws if the third join lacks the name, which fails the test too.
            EXPECT_EQ(third.at(name), value) << name;
        }
    }
    for (const auto& [name, value] : third)
        EXPECT_THAT(value, testing::Not(testing::HasSubstr("olivia"))) << name;
    for (const sim::UserTrack& event : sim::UserTracks())
        EXPECT_THAT(event.args, testing::Not(testing::HasSubstr("olivia"))) << event.eventName;
    EXPECT_EQ(Last("enableVoiceBasedDenoising"), "0");
    EXPECT_EQ(Last("configAudioFrequency"), "0");
    // Starts at 1, so the 0 below must come from the call.
    unsigned int barrageSwitch = 1;
    EXPECT_EQ(qvo_conf_get_barrage_switch(&barrageSwitch), 0);
    EXPECT_EQ(barrageSwitch, 0u);
    EXPECT_EQ(GetSettings().uploadAudioFrequency, 0u);
    EXPECT_FALSE(GetSettings().isKeyLogUploaded);
}

TEST_P(AfterLogout, NextAccountDoesNotSeeTheHistory) {
    const auto listed = [&] {
        // The upper end is the largest signed 64-bit number, so it sets no limit in practice.
        EXPECT_EQ(qvo_conf_query_local_history_conflist(0, UINT64_MAX / 2), SDKERR_SUCCESS);
        sim::Settle();
        application.Heard();
        return application.Last<QVOSDK::tagHistoryConfListInfo>().confSize;
    };
    // Both accounts visit twice. On the second visit of olivia, one conference is listed before
    // and two after, although peter has had one in between.
    for (const uint32_t visits : {1, 2}) {
        for (const char* user : {"olivia", "peter"}) {
            ClientLogin login({.userId = user, .mediaEngine = static_cast<uint32_t>(GetParam())});
            // The first attempt to log in gets no answer, so the account is not confirmed yet and
            // the list stays empty. Three seconds later it shows the earlier visits.
            world.FailNext("log_in", sim::kNoAnswer);  // there is no network yet
            login.LogIn();
            sim::Settle();
            EXPECT_EQ(listed(), 0u) << "anybody may have typed the number of " << user;
            OutcomesAfter(std::chrono::seconds(3));
            EXPECT_EQ(listed(), visits - 1) << user;
            Enter(GetParam());
            Leave();
            EXPECT_EQ(listed(), visits) << user;
            login.LogOut();
            OutcomesAfter(std::chrono::seconds(3));
            EXPECT_EQ(listed(), 0u);
        }
    }
    ClientLogin login({.userId = "peter", .isKnownHere = true});
    // For an account known here, the history shows without an answer from the server: 2 from the
    // visits above. The logout ends this, so the second attempt lists 0.
    for (const uint32_t expected : {2, 0}) {
        world.FailNext("log_in", sim::kNoAnswer);
        login.LogIn();
        sim::Settle();
        EXPECT_EQ(listed(), expected);
        login.LogOut();
        sim::Settle();
    }
    login.LogIn();
    sim::Settle();
    // The history was hidden, not deleted: after a login with an answer both conferences are back.
    EXPECT_EQ(listed(), 2u);
    world.FailNext("log_in", sim::kNoAnswer);
    login.SetAccount({.number = "+99100002", .userId = "rosa"});  // without a logout
    login.LogIn();
    sim::Settle();
    // The two conferences of peter were listed a moment ago and must vanish with the change of
    // account, even though nobody has logged out.
    EXPECT_EQ(listed(), 0u);
}

ON_EACH_ENGINE(AfterLogout);

}  // namespace
