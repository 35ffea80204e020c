/*
 * Checks which sound parameter text reaches the engine through SetUlxVqeParam when a login, a
 * conference or a change of server supplies settings. Each test clears the recorded calls,
 * triggers the changes and compares the complete list in order. An unwanted or repeated call
 * therefore fails a test just as a missing one does.
 */
#include "join/joining_user.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo_utils/private_manager.h"

namespace {

using testing::ElementsAre;

enum Source : uint32_t { kFromUser = 0, kFromConf = 1 };

/// The settings of a company for the sound of its users' microphones and speakers.
class SoundSettings : public JoiningUser {
protected:
    /// What the engine was told since the last call.
    std::vector<std::string> Heard() {
        std::vector<std::string> told;
        for (const sim::Call& call : world.Calls("SetUlxVqeParam")) told.push_back(call.args.at(0));
        // Emptying the record here lets a test check in phases: a second call returns only what
        // the engine was told after the first.
        world.ClearCalls();
        return told;
    }
    static void LogIn(const std::string& param, bool isOtherAccount) {
        OnLogic([&] { NMXAdaptor::SetLoginVqeParam(param, isOtherAccount); });
    }
};

TEST_F(SoundSettings, EndWhenAnotherAccountLogsIn) {
    world.ClearCalls();
    LogIn("theirs", true);
    LogIn("", false);  // the same account logs in again
    EXPECT_THAT(Heard(), ElementsAre("theirs"));
    // Under another account an empty text must reach the engine, because it replaces "theirs". The
    // same empty text with the flag false, two lines up, must cause no call.
    LogIn("", true);
    OnLogic([] { NMXAdaptor::SetULXAudioVqeParam("the conference's", kFromConf); });
    EXPECT_THAT(Heard(), ElementsAre("", "the conference's"));
}

TEST_F(SoundSettings, StayWhenAConferenceWithOtherSettingsEnds) {
    world.ClearCalls();
    OnLogic([] { NMXAdaptor::SetULXAudioVqeParam("the conference's", kFromConf); });
    LogIn("ours", false);
    // By now "ours" has replaced the conference's text, so an empty text from the conference must
    // not cause a third call.
    OnLogic([] { NMXAdaptor::SetULXAudioVqeParam("", kFromConf); });
    EXPECT_THAT(Heard(), ElementsAre("the conference's", "ours"));
}

/// The client has stored these settings for each server.
TEST_F(SoundSettings, OfTheUserReplaceThoseOfTheCompany) {
    auto& stored = commonutil::CommonUtilPrivateManager::getInst();
    constexpr char kOfCompany[] =
        R"({"paramList":[{"paramKey":"corpULXConfig","paramValue":"the company's"}]})";
    constexpr char kOfUser[] = R"({"paramList":[{"paramKey":"userULXConfig","paramValue":"the user's"}]})";
    stored.SingleAddConfigCache({"one", std::string("{\"corpCfg\":") + kOfCompany + "}"});
    stored.SingleAddConfigCache(
        {"two", std::string("{\"corpCfg\":") + kOfCompany + ",\"userCfg\":" + kOfUser + "}"});
    world.ClearCalls();
    // "one" has only the company's text and "two" has both, so the user's wins there. Nothing is
    // stored here for "three", and the engine must then hear an empty text, or the settings of
    // "two" would stay in force.
    for (const char* server : {"one", "two", "three"}) qvo_conf_set_origin_server_addr(server);
    sim::Settle();
    EXPECT_THAT(Heard(), ElementsAre("the company's", "the user's", ""));
}

}  // namespace
