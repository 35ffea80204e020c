// What an engine was told once holds in all later conferences and after a rejoin, whichever engine was in use
// when it was set.

#include "conffactory/ConfReconnector.h"
#include "devicemgr/devices_in_meetings.h"
#include "nmx_sdk/video.h"
#include "qvo/capi/display_records.h"
#include "qvo/private.h"
#include "qvo/sdk/quality_records.h"
#include "support/engines.h"

namespace {

using namespace std::chrono_literals;

// SetAll and ExpectAllInEngine belong together and have to be extended together. The tests that
// use both differ in when SetAll runs: before the first conference, in one on the other engine, or
// before a rejoin.
class KeptSettings : public DevicesOnEachEngine {
protected:
    void SetAll() {
        qvo_conf_set_face_beauty(1);
        qvo_conf_set_brighten(1);
        qvo_media_set_howling_control(1);
        qvo_media_set_mic_auto_volume(1);
        qvo_conf_set_original_sound_param(1, 1);
        Devices().EnablePnr(1);
        const QVOSDK::tagRemoteVideoRenderInfo turned{.orientation = 2};
        Devices().SetRemoteVideoRender(&turned);
        // The 300 given here is what the table below expects at the start of setVideoEncodeParam.
        // confMode names the engine under test, also when this runs in a conference on the other
        // one.
        SdkPrivateCallConfManager::DistributeCorpResource({.isVideo = 1,
                                                           .supportVad = 1,
                                                           .maxBandWidth = {300},
                                                           .confMode = static_cast<uint32_t>(GetParam())});
        sim::Settle();
    }

    void ExpectAllInEngine() {
        const struct {
            // The engines' functions, or names of settings for setParameters. Null if the engine lacks it.
            const char* nmx;
            const char* rtc;
            // Compared as a prefix. A value taken from setParameters is followed by the rest of
            // the JSON text, and the arguments of a call are joined with a blank after each, as in
            // "0 1 1 ".
            const char* value;
        } kSettings[] = {
            {"setVideoBeauty", "SetVideoBeauty", "1"},
            {"setVideoBrighten", nullptr, "1"},
            {"enableHowlingControl", nullptr, "1"},
            {"experimental.audio.publish.vqe.avc", "experimental.audio.publish.vqe.avc", "1"},
            {"setOriginalSound", nullptr, "0 1 1 "},
            {"experimental.audio.publish.vqe.pnr", nullptr, "1"},
            {"enableVoiceBasedDenoising", "enableVoiceBasedDenoising", "1"},
            {"setVideoEncodeParam", "setVideoEncodeParam", "300"},
        };
        for (const auto& setting : kSettings) {
            const char* const operation = isNmx ? setting.nmx : setting.rtc;
            if (!operation) continue;
            EXPECT_TRUE(ToldLast(operation).starts_with(setting.value))
                << operation << ": " << ToldLast(operation);
        }
    }

    /// The arguments of the last call, or the last value of a setting by name.
    std::string ToldLast(const std::string& name) {
        // Stays if the engine was not told at all. No expected value begins like this, so a
        // missing call fails the comparison.
        std::string told = "never";
        // The quotes and the colon keep a longer name with the same ending from matching. In
        // {"experimental.audio.publish.vqe.pnr":0} the text after the key is 0}, which is what
        // gets returned.
        const std::string key = '"' + name + "\":";
        // Runs through the whole history, so a later call replaces what an earlier one said,
        // whichever of the two forms it has.
        for (const sim::Call& call : world.Calls()) {
            if (call.operation == name) {
                told.clear();
                for (const std::string& arg : call.args) told += arg + ' ';
            } else if (call.operation == "setParameters") {
                const size_t at = call.args.at(0).find(key);
                if (at != std::string::npos) told = call.args[0].substr(at + key.size());
            }
        }
        return told;
    }

    // Can be derived from isNmx because members of the base class are initialised before this one.
    const sim::MediaEngine other = isNmx ? sim::MediaEngine::Rtc : sim::MediaEngine::Nmx;
};

TEST_P(KeptSettings, HoldIfSetBeforeTheFirstConference) {
    SetAll();
    Enter(GetParam());
    ExpectAllInEngine();
}

TEST_P(KeptSettings, HoldIfSetInAConferenceOnTheOtherEngine) {
    // Lets the engine under test run once before the settings are made, so it cannot pick them up
    // merely by being started for the first time.
    Enter(GetParam());
    Leave();
    Enter(other);
    SetAll();
    Leave();
    // Some functions have the same name on both engines. Without this, calls made to the other
    // engine would pass for calls made to the tested one.
    world.ClearCalls();
    Enter(GetParam());
    ExpectAllInEngine();
}

TEST_P(KeptSettings, HoldAfterARejoin) {
    Enter(GetParam());
    SetAll();
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(30s);
    ExpectAllInEngine();
}

TEST_F(DevicesInMeetings, TurnOtherParticipantsAsSetLast) {
    constexpr uint32_t kRemoteWindow = 0;
    // The first value must not come back: 2 is set on NMX, then 0 on the RTC engine, and the NMX
    // conference afterwards has to use 0.
    const std::pair<sim::MediaEngine, int32_t> kMeetings[] = {{sim::MediaEngine::Nmx, 2},
                                                              {sim::MediaEngine::Rtc, 0}};
    for (const auto& [engine, orientation] : kMeetings) {
        Enter(engine);
        const QVOSDK::tagRemoteVideoRenderInfo turned{.orientation = orientation};
        EXPECT_EQ(Devices().SetRemoteVideoRender(&turned), 0);
        Leave();
    }
    Enter(sim::MediaEngine::Nmx);
    sorvik::nmx::SRTCRenderParam param{};
    for (const sim::Call& call : world.Calls("setRenderParam")) {
        const auto set = call.As<sorvik::nmx::SRTCRenderParam>();
        // The calls concern several types of window, so those for others are skipped and the last
        // one for this type counts.
        if (set.wndType == kRemoteWindow) param = set;
    }
    EXPECT_EQ(param.orientation, 0u);
}

/// A guest has no company that allows or forbids it.
TEST_P(KeptSettings, EnginesDecideWhatNobodyHasSet) {
    Enter(other);
    Leave();
    // Both engines have been in use by now. The history is not cleared in between, so neither may
    // have been told.
    Enter(GetParam());
    EXPECT_EQ(ToldLast("enableVoiceBasedDenoising"), "never");
}

ON_EACH_ENGINE(KeptSettings);

/// The computer's sound is mixed in until the user switches that off, whichever way shares take.
TEST_F(DevicesInMeetings, MixTheComputersSoundWithAndWithoutAShare) {
    for (const bool sharesOverEngine : {false, true}) {
        SCOPED_TRACE(sharesOverEngine);
        Join(world.AddConference({.sharesOverEngine = sharesOverEngine}).Id());
        Outcomes();
        // Both settings are required, since the sound has to be encoded and also forwarded. The
        // wait gives changes around a share the time to reach the engine.
        const auto isHeard = [&] {
            OutcomesAfter(2s);
            return Last("setAudioForcedForwarding") == "1" && Last("setLocalAudioEncode") == "1";
        };
        EXPECT_EQ(qvo_conf_set_audio_mix(1), 0);
        EXPECT_TRUE(isHeard());
        qvo_conf_start_multi_screen_share(0, 0, 0, 0);
        EXPECT_TRUE(isHeard());
        qvo_conf_data_stop_share();
        EXPECT_TRUE(isHeard());
        EXPECT_EQ(qvo_conf_set_audio_mix(0), 0);
        EXPECT_FALSE(isHeard());
        Leave();
    }
}

}  // namespace
