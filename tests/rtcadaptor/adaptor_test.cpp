// What the library asks of the RTC engine.

#include "qvo_utils/private_manager.h"
#include "rtc_sdk/records.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "rtcadaptor/rtc_user.h"
#include "util/Copy.h"
#include "util/MediaRecords.h"

namespace {

using namespace sorvik::rtc;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

class RtcRequests : public RtcUser {
protected:
    /// The engine starts with the first join.
    void Start() {
        Join("123");
        Outcomes();
        // Args counts calls since the last ClearCalls, so the tests see only what follows the
        // start.
        world.ClearCalls();
    }
};

TEST_F(RtcRequests, RepeatTheNetworkSettingsAtEachJoin) {
    // The proxy password is kept encrypted. The engine must get the plain text, which is why the
    // expected argument below is "secret" again.
    const auto stored = commonutil::CommonUtilPrivateManager::getInst().EncryptThenBase64Encode("secret");
    const NetworkProxy proxy{.uri = "proxy", .port = 80, .userName = "me", .password = SecretText(stored)};
    const struct {
        int32_t mode;
        const char* isProxyUsed;
        const char* password;
    } kCases[] = {{1, "1", "secret"}, {2, "0", ""}};
    for (const auto& [mode, isProxyUsed, password] : kCases) {
        // The settings are made before the joins. The init capture copies the structured binding,
        // which not every compiler lets a lambda capture by name.
        OnLogic([&, mode = mode] {
            RTCAdaptor::RtcSetNetworkProxy(proxy);
            RTCAdaptor::RtcSetHasSorvikProxy(true);
            RTCAdaptor::RtcSetNetworkMode(mode);
        });
        Start();
        qvo_conf_leave_conf();
        Outcomes();
        Join("123");
        Outcomes();
        // Start has cleared the calls of the first join, so this single entry comes from the time
        // after it. It shows that the second join repeats the setting, and does so once. Mode 2
        // switches the proxy off and hands over no password.
        EXPECT_THAT(Args("setNetworkProxy"), ElementsAre(ElementsAre(isProxyUsed, password)));
        EXPECT_THAT(Args("setAccessResourceType"), ElementsAre(ElementsAre(isProxyUsed)));
        const std::string modeJson = R"({"experimental.set_network_mode":)" + std::to_string(mode) + "}";
        // Several settings travel through setParameters, so the list may hold other entries too.
        EXPECT_THAT(Args("setParameters"), Contains(ElementsAre(modeJson)));
        EXPECT_THAT(Args("setParameters"),
                    Contains(ElementsAre(R"({"experimental.set_has_sorvik_proxy":true})")));
        qvo_conf_leave_conf();
        Outcomes();
    }
}

/// The engine starts with the first conference. The application may have named its models long before.
TEST_F(RtcRequests, NameTheModelToAnEngineThatStartsLater) {
    tagQvoAiModelParam model{.confServerType = QVOSDK::CONF_SERVER_RTC, .loadType = 1, .modelType = 1};
    CopyText(model.modelPath, "speech.model");
    // No conference has been joined yet, so the request can only be stored, and still it succeeds.
    EXPECT_EQ(qvo_media_set_ai_model_param(&model), SDKERR_SUCCESS);
    for (int conference = 0; conference < 2; ++conference) {
        Join("123");
        Outcomes();
        qvo_conf_leave_conf();
        Outcomes();
    }
    // Two conferences, but one load: the stored model goes to the engine once and not again at the
    // second join.
    EXPECT_THAT(Args("LoadVoiceActivityDetectionModel"), ElementsAre(ElementsAre("0", "speech.model")));
}

TEST_F(RtcRequests, FailWithoutAnAppId) {
    // The engine's own error number is added to SDKERR_ENGINE_BASE. The failure ends the
    // initialisation before the padding image is set.
    EXPECT_EQ(OnLogic([] { return RTCAdaptor::RTCInit(); }), SDKERR_ENGINE_BASE + 90000005);
    EXPECT_THAT(Args("setVideoPaddingImage"), IsEmpty());
    EXPECT_FALSE(OnLogic([] { return RTCAdaptor::IsInitFinish(); }));
    uint32_t handle = 7;
    const auto join = [&] { return RTCAdaptor::RtcOnekeyJoinConf(1, &handle, {}, {}); };
    EXPECT_EQ(OnLogic(join), SDKERR_FAILED);
    // A join that fails leaves the caller's handle as it was.
    EXPECT_EQ(handle, 7u);
}

TEST_F(RtcRequests, NameTheSizesOfWatchedVideos) {
    Start();
    const auto watch = [](const std::vector<SvcBindDecoderInfo>& views) {
        return OnLogic([&] { return RTCAdaptor::RtcSetAllSvcVideo(views); });
    };
    std::vector<SvcBindDecoderInfo> views;
    // The heights lie on both sides of each threshold. The render number equals the height, so the
    // window lookups below tell which view was chosen.
    for (const uint32_t height : {1080, 1079, 720, 360, 359, 180, 179}) {
        SvcBindDecoderInfo& view = views.emplace_back();
        view.height = height;
        view.render = height;
        view.pid = "user";
    }
    // An eighth view with neither user nor height. It is found under the user ID "0".
    views.emplace_back().render = 5;
    EXPECT_EQ(watch(views), SDKERR_SUCCESS);
    const auto call = world.LastCall("setupAllRemoteView");
    std::vector<uint32_t> levels;
    for (size_t i = 0; i < views.size(); ++i) levels.push_back(call->As<SRTCRemoteView>(i).level);
    // At least 1080 gives level 4, 720 level 3, 360 level 2 and 180 level 1; anything lower gives
    // 0. So 1079 falls to 3 and 359 to 1.
    EXPECT_THAT(levels, ElementsAre(4, 3, 3, 2, 1, 1, 0, 0));
    EXPECT_EQ(call->As<SRTCRemoteView>(5).enable, 1u);
    // The view of height 179 has level 0 and is passed on as not enabled, while 180 is the
    // smallest enabled one.
    EXPECT_EQ(call->As<SRTCRemoteView>(6).enable, 0u);
    constexpr char kIsNoMirror[] = "2";
    EXPECT_EQ(world.LastCall("setRemoteRenderParam")->args.back(), kIsNoMirror);

    const auto window = [](const char* userId, uint32_t width, uint32_t height) {
        return OnLogic([&] { return RTCAdaptor::RtcGetViewByUserId(userId, width, height); });
    };
    // Without a size the lookup gives the first and largest view. With a size it goes by level:
    // 720 is level 3, and the first view of that level is the one with 1079; 90 is level 0, which
    // leads to 179. An unknown user gives 0.
    EXPECT_EQ(window("user", 0, 0), 1080u);
    EXPECT_EQ(window("user", 1280, 720), 1079u);
    EXPECT_EQ(window("user", 160, 90), 179u);
    EXPECT_EQ(window("0", 1280, 720), 5u);
    EXPECT_EQ(window("other", 0, 0), 0u);

    // 26 views are the most that one request may hold. An empty list is refused like one that is
    // too long.
    views.resize(26);
    EXPECT_EQ(watch(views), SDKERR_SUCCESS);
    views.resize(27);
    EXPECT_EQ(watch(views), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(watch({}), SDKERR_INVALID_ARGUMENT);
}

TEST_F(RtcRequests, NameTheSizesOfTheUsersVideo) {
    Start();
    const struct {
        int32_t mode;
        int32_t corpVideoType;
        uint32_t bandWidth;
        uint32_t levels;
        bool isEnabled;
    } kCases[] = {{0, 0, 4096, 5, true},
                  {0, 1, 8192, 5, true},
                  {1, 1, 4096, 4, true},
                  {2, 1, 4096, 4, false},
                  {3, 0, 4096, 3, true}};
    for (const auto& [mode, corpVideoType, bandWidth, levels, isEnabled] : kCases) {
        OnLogic([mode = mode, type = corpVideoType] {
            return RTCAdaptor::RtcSetVideoResolutionMode(mode, {}, type);
        });
        const auto call = world.LastCall("setVideoEncodeParam");
        EXPECT_THAT(call->args, ElementsAre(std::to_string(bandWidth), std::to_string(levels)));
        // Levels are numbered from 0 in the order of the array, so the last of five has level 4.
        const auto last = call->As<SRTCEncodeLevel>(levels - 1);
        EXPECT_EQ(last.level, levels - 1);
        EXPECT_EQ(last.enable, isEnabled);
        EXPECT_EQ(OnLogic(&RTCAdaptor::GetMaxBandWidth), bandWidth);
    }
}

TEST_F(RtcRequests, EndAMicrophoneTestOnce) {
    const auto start = [] { return RTCAdaptor::RtcStartMicDeviceTest(300); };
    // Before the engine has started, the request is refused as an invalid argument.
    EXPECT_EQ(OnLogic(start), SDKERR_INVALID_ARGUMENT);
    Start();
    EXPECT_EQ(OnLogic(start), SDKERR_SUCCESS);
    world.RefuseNext("finishEchoTest", 3);
    // A refused finish leaves the test running, so the second request asks the engine again. The
    // third finds no test to end and succeeds without a call, hence two calls for three requests.
    for (const uint32_t result : {SDKERR_ENGINE_BASE + 3, 0, 0}) {
        EXPECT_EQ(OnLogic(&RTCAdaptor::RtcFinishMicDeviceTest), result);
    }
    EXPECT_EQ(Args("finishEchoTest").size(), 2u);
}

TEST_F(RtcRequests, FailOnlyIfTheirDecisiveStepFails) {
    Start();
    const struct {
        const char* step;
        // Whether a refusal of this step becomes the result of the whole request. Otherwise the
        // request still reports success.
        bool decides;
        tagSDKERR (*request)();
    } kCases[] = {
        {"muteLocalAudio", false, [] { return RTCAdaptor::RtcMuteMic(true); }},
        {"adjustRecordingVolume", false, [] { return RTCAdaptor::RtcMuteMic(true); }},
        {"muteLocalAudioStream", true, [] { return RTCAdaptor::RtcMuteMic(false); }},
        {"setVideoPaddingImage", false, [] { return RTCAdaptor::RtcSetDefaultVideoMuteImage(""); }},
        {"pushLocalVideo", true, [] { return RTCAdaptor::RtcSetDefaultVideoMuteImage("/me.png"); }},
    };
    for (const auto& [step, decides, request] : kCases) {
        world.RefuseNext(step, 5);
        EXPECT_EQ(OnLogic(request), decides ? SDKERR_ENGINE_BASE + 5 : 0) << step;
        // RefuseNext holds for one call, so the same request must work the second time, whatever
        // the first one left behind.
        EXPECT_EQ(OnLogic(request), SDKERR_SUCCESS) << step;
    }
}

TEST_F(RtcRequests, RefuseTheVideoWindowOfAUserWhoOnlyReceives) {
    Start();
    const auto show = [] { return RTCAdaptor::RtcSetVideoWindow(5, 0); };
    // The role is set for the current conference only: after leaving, the same window request
    // succeeds.
    OnLogic([] { return RTCAdaptor::RtcSetUserRole(2); });
    EXPECT_EQ(OnLogic(show), SDKERR_INVALID_ARGUMENT);
    qvo_conf_leave_conf();
    Outcomes();
    EXPECT_EQ(OnLogic(show), SDKERR_SUCCESS);
    // One call for two requests, so the refused one did not reach the engine.
    EXPECT_THAT(Args("setVideoWindow"), ElementsAre(ElementsAre("5", "0")));
}

}  // namespace
