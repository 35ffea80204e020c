// What the engine is told of the user, the company and the network, and what it keeps from one conference to
// the next.

#include <filesystem>

#include "conffactory/CallOkoWrapper.h"
#include "devicemgr/DeviceManager.h"
#include "join/joining_user.h"
#include "login/client_login.h"
#include "nmx_sdk/room.h"
#include "nmx_sdk/share.h"
#include "nmx_sdk/video.h"
#include "nmxadaptor/E2EEUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/private.h"
#include "qvo/sdk/device_records.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "qvo_utils/private_manager.h"
#include "sharing/AuxDataConfMang.h"
#include "sim/service_config.h"
#include "util/Copy.h"
#include "util/MediaRecords.h"

namespace {

using sim::MediaEngine;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// Settings go in through the public functions or, with OnLogic, through NMXAdaptor. The tests then
// read from world which calls reached the simulated engine and with which arguments.
class EngineSettings : public JoiningUser {
protected:
    EngineSettings() : JoiningUser(true) {}

    // The outcome list must hold exactly the one success, so an outcome left over from an earlier
    // step would fail here.
    void Enter(const sim::ConferenceInfo& info = {}) {
        Join(world.AddConference(info).Id());
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
    }
    // Takes the outcomes of leaving, so that the next Enter sees only its own, and forgets the
    // recorded calls. What LastArgs finds afterwards was sent after this point.
    void Leave() {
        qvo_conf_leave_conf();
        Outcomes();
        world.ClearCalls();
    }
    // Gives an empty list if the operation was not called. Tests that read at(0) then fail with an
    // exception instead of reading a missing element.
    std::vector<std::string> LastArgs(const std::string& operation) {
        const auto call = world.LastCall(operation);
        return call ? call->args : std::vector<std::string>{};
    }
};

// ---- The network ----

TEST_F(EngineSettings, ContainTheNetworkAccess) {
    const tagQvoUtilPublicParam param{.access = "wifi", .text2 = "office", .accessSubtype = "5G"};
    EXPECT_EQ(qvo_conf_set_public_param(&param), 0);
    const auto told = world.LastCall("setUtPublicParam")->As<sorvik::nmx::SRTCUtPublicParam>();
    EXPECT_STREQ(told.access, "wifi");
    EXPECT_STREQ(told.text2, "office");
    EXPECT_STREQ(told.accessSubType, "5G");
    // The caller has not set this field; the library fills it in itself.
    EXPECT_STREQ(told.client, "native-ZR");
}

TEST_F(EngineSettings, CutTheTitleOfASharedWindowToItsField) {
    Enter({.sharesOverEngine = true});
    tagQvoPrepareDataShareInfo window{.windowId = 7};
    std::string title;
    // The letter takes two bytes in UTF-8, so the title has 300 bytes. The expected 254 bytes are
    // 127 whole letters; a cut at 255 would leave half of the 128th.
    for (int i = 0; i < 150; ++i) title += "Ж";
    title.copy(window.windowName, sizeof window.windowName - 1);
    qvo_conf_data_prepare_data_share(&window);
    const auto told = world.LastCall("prepareDataShare")->As<sorvik::nmx::SRTCPrepareDataShareParam>();
    EXPECT_EQ(told.windowName, title.substr(0, 254));
}

TEST_F(EngineSettings, VerifyServersInTheCompanysOwnDomain) {
    Enter();
    EXPECT_EQ(LastArgs("setCaVerify").at(0), "1")
        << "certificates must be verified unless a login switches that off";
    // A host name usually loses its first label: "meeting.sorvik.example" gives ".sorvik.example".
    // "company.example" keeps both labels, since ".example" alone would match foreign servers, and
    // "company.or.jp" keeps three. An address or a single label is used as it is. If the relay is
    // "company.example" itself or an address, that domain is told without the leading dot, because
    // a suffix with a dot would not match the bare name. A port and a final dot do not matter, and
    // "other-company.example" is not part of the domain.
    const struct {
        const char* domain;
        const char* suffix;
        // Used by the rows that name no relay. It lies outside all the domains in the table.
        const char* relay = "relay1.qvo.example";
    } kCases[] = {{"meeting.sorvik.example", ".sorvik.example"},
                  {"conf.company.example", ".company.example"},
                  {"company.example", ".company.example"},
                  {"company.example", "company.example", "company.example"},
                  {"company.example", "company.example", "company.example.:443"},
                  {"company.example", "company.example", "192.0.2.7"},
                  {"company.example", ".company.example", "other-company.example"},
                  {"conf.company.example", ".company.example", "conf.company.example"},
                  {"conf.company.example", ".company.example", "192.0.2.7"},
                  {"meeting.company.com.cn", ".company.com.cn"},
                  {"company.or.jp", ".company.or.jp"},
                  {"Company.OR.JP", ".Company.OR.JP"},
                  {"192.0.2.7", "192.0.2.7"},
                  {"meeting", "meeting"}};
    for (const auto& [domain, suffix, relay] : kCases) {
        sim::ServiceConfig config = sim::GetServiceConfig();
        config.urls["qvo_domain"] = domain;
        sim::SetServiceConfig(config);
        OnLogic([relay] {
            // Puts the first relay back, so that no row starts with the relay of the row before.
            // The last call may change the suffix, and the check below reads what was sent last.
            NMXAdaptor::RtcSetRtcUrl("relay1.qvo.example");
            NMXAdaptor::RtcSetCaVerify(true, "/ca.pem");
            NMXAdaptor::RtcSetRtcUrl(relay);  // another relay may be found during the join
        });
        const std::vector<std::string> told = LastArgs("setCaVerify");
        ASSERT_EQ(told.size(), 4u);
        EXPECT_EQ(told.front(), "1");
        EXPECT_EQ(told.back(), suffix);
    }
}

TEST_F(EngineSettings, TrustTheSystemsCertificatesIfTheLoginNamesNone) {
    Enter();
    constexpr char kFile[] = "/etc/ssl/certs/ca-certificates.crt";
    // The expected path depends on the computer that runs the test: where this file is missing,
    // the engine gets an empty path.
    EXPECT_EQ(LastArgs("setCaVerify").at(1), std::filesystem::exists(kFile) ? kFile : "");
}

TEST_F(EngineSettings, LeaveOutAProxyWhosePasswordIsUnreadable) {
    world.ClearCalls();
    const NetworkProxy proxy{
        .uri = "proxy", .port = 80, .userName = "me", .password = SecretText("tampered")};
    EXPECT_EQ(OnLogic([&] { return NMXAdaptor::RtcSetNetworkProxy(proxy); }), SDKERR_INVALID_ARGUMENT);
    // The refusal must come before the engine is asked. Otherwise it would use the proxy with a
    // wrong password or with none.
    EXPECT_THAT(world.Calls("setNetworkProxy"), IsEmpty());
}

TEST_F(EngineSettings, ReportALanguageWithoutAMediaServer) {
    Enter();
    application.Heard();
    // The room has an id but no server, which is what makes the join fail.
    const InterpretRoomInfo room{{.roomId = "de"}};
    // The call itself returns 0. The failure comes later as a report to the application, hence the
    // wait before Heard().
    EXPECT_EQ(OnLogic([&] { return NMXAdaptor::RtcJoinRoomForInterpreter(room); }), 0u);
    sim::Settle();
    EXPECT_THAT(application.Heard(), Contains(testing::StartsWith("OnSetLanguageChannelResult 990000021")));
}

// ---- Settings that come after the engine's start ----

TEST_F(EngineSettings, FollowTheOptionOfTheAccountsCompany) {
    // The user id contains the option, so each round logs in another account. The final 0 shows
    // that the 9 of the account before does not stay in force.
    for (const uint32_t option : {7u, 9u, 0u}) {
        tagQvoCorpResourceParam rights{};
        rights.confMode = QVOSDK::CONF_SERVER_NMX;
        rights.nmxEngineOption = option;
        SdkPrivateCallConfManager::DistributeCorpResource(rights);
        tagQvoLoginParam login{};
        login.confMode = QVOSDK::CONF_SERVER_NMX;
        CopyText(login.userId, "user-" + std::to_string(option));
        CopyText(login.account, login.userId);
        SdkPrivateCallConfManager::ConfigAndRegisterSip(login);
        sim::Settle();
        EXPECT_THAT(LastArgs("setStoredOption"), ElementsAre("0", std::to_string(option)));
    }
}

TEST_F(EngineSettings, FollowTheOptionAgainWhenTheSameAccountLogsInAgain) {
    // Both logins use the same user id, token and option, so nothing in the data tells the second
    // from the first.
    const auto logIn = [] {
        SdkPrivateCallConfManager::DistributeCorpResource(
            {.isVideo = 1, .nmxEngineOption = 7, .confMode = QVOSDK::CONF_SERVER_NMX});
        tagQvoLoginParam login{};
        login.confMode = QVOSDK::CONF_SERVER_NMX;
        CopyText(login.userId, std::string("user"));
        CopyText(login.token, std::string("token"));
        SdkPrivateCallConfManager::ConfigAndRegisterSip(login);
        sim::Settle();
    };
    logIn();
    SdkPrivateCallConfManager::NotifyLogOut(false);
    sim::Settle();
    // Logging out takes the option back to 0. The second login must therefore send 7 again, even
    // though the account's data have not changed.
    EXPECT_THAT(LastArgs("setStoredOption"), ElementsAre("0", "0"));
    logIn();
    EXPECT_THAT(LastArgs("setStoredOption"), ElementsAre("0", "7"));
}

TEST_F(EngineSettings, NameTheModelsThatRateReceivedVideo) {
    Enter();
    EXPECT_EQ(qvo_set_vqa_modules_path("/models"), 0);
    // No mode has been chosen yet, so the path goes out with mode 0. The later change of the mode
    // must send the same path again, since the engine gets both values in one call.
    EXPECT_THAT(LastArgs("enableVideoQualityAssessment"), ElementsAre("0", "/models"));
    SdkPrivateCallConfManager::setVqaMode(2);
    sim::Settle();
    EXPECT_THAT(LastArgs("enableVideoQualityAssessment"), ElementsAre("2", "/models"));
}

// ---- Sound ----

TEST_F(EngineSettings, ReplaceAStoredVolumeThatIsOutOfRange) {
    // The value is kept as text and may hold anything. 0 and 70 are accepted, a negative number
    // and 500 become 30, and so does 99999999999, which does not fit into 32 bits.
    const std::pair<const char*, uint32_t> kCases[] = {
        {"70", 70}, {"0", 0}, {"-3", 30}, {"500", 30}, {"99999999999", 30}};
    for (const auto& [kept, volume] : kCases) {
        commonutil::CommonUtilPrivateManager::getInst().SingleAddConfigCache({"ORIGIN_AUDIO_VOLUME", kept});
        EXPECT_EQ(OnLogic(&NMXAdaptor::RtcGetOriginAudioVolume), volume) << kept;
    }
}

TEST_F(EngineSettings, RefuseAVolumeThatIsOutOfRange) {
    EXPECT_EQ(qvo_set_origin_audio_volume(100), 0);
    // 0 and 101 lie just outside the range that can be set. A stored 0 is nevertheless accepted,
    // as the test above shows.
    for (const uint32_t volume : {0u, 101u, 500u}) {
        EXPECT_EQ(qvo_set_origin_audio_volume(volume), static_cast<int>(SDKERR_INVALID_ARGUMENT));
        // The valid 100 is still the last volume the engine was told, and the getter below agrees,
        // so a refused value changes neither side.
        EXPECT_THAT(LastArgs("setOriginAudioVolume"), ElementsAre("100"));
        EXPECT_EQ(qvo_get_origin_audio_volume(), 100u);
    }
}

/// The user chose this volume when the application ran last time.
TEST_F(EngineSettings, RestoreTheStoredVolumeOfOriginalSound) {
    commonutil::CommonUtilPrivateManager::getInst().SingleAddConfigCache({"ORIGIN_AUDIO_VOLUME", "70"});
    Enter();
    ASSERT_TRUE(world.LastCall("setOriginAudioVolume"));
    EXPECT_THAT(world.LastCall("setOriginAudioVolume")->args, ElementsAre("70"));
}

TEST_F(EngineSettings, HideTheUsersVoiceprintFromOtherAccounts) {
    namespace fs = std::filesystem;
    const TempFolder folder;
    // This folder does not exist yet. The library has to create it as well as the path below it,
    // and both must be open to their owner alone.
    const std::string parent = folder.Path() + "/voices";
    OnLogic([&] { DeviceManager::GetInstance().SetVoiceprintFilePath(parent.c_str()); });
    const fs::path voice = OnLogic(&NMXAdaptor::RtcCreateVoiceprintRecordFilePath);
    EXPECT_EQ(fs::status(voice).permissions(), fs::perms::owner_all);
    EXPECT_EQ(fs::status(parent).permissions(), fs::perms::owner_all);

    // The length is one more than the field can hold. The feature must be refused, since reading
    // that many bytes would go beyond the field.
    const QVOSDK::tagVoiceprintFeature feature{.content = "voice", .length = sizeof feature.content + 1};
    EXPECT_EQ(OnLogic([&] { return NMXAdaptor::RegisterVoiceprint(&feature); }), SDKERR_INVALID_ARGUMENT);
}

TEST_F(EngineSettings, DetectDamagedSoundOnlyOnAStrongComputer) {
    world.ClearCalls();
    OnLogic([] { NMXAdaptor::RtcSetCpuLevel(CPU_LEVEL_NONE); });
    SdkPrivateCallConfManager::setAnomalySoundDetectConfig(1, 2000);
    sim::Settle();
    // The level was set to NONE above, so the expectation follows the level of the computer that
    // runs the test. As a bool it compares with the number of calls: one on a strong computer,
    // none on a weak one.
    const bool isStrong = PublicUtil::GetCpuLevel() >= int{CPU_LEVEL_MIDDLE};
    EXPECT_EQ(world.Calls("setAnomalySoundDetectConfig").size(), isStrong);
}

TEST_F(EngineSettings, DenoiseByVoiceOnlyOnAStrongComputer) {
    // The limit lies between LOW and MIDDLE. Both neighbours are listed, so a limit moved by one
    // level would be noticed.
    const std::pair<tagCPU_LEVEL, const char*> kCases[] = {
        {CPU_LEVEL_SUPER_LOW, "0"}, {CPU_LEVEL_LOW, "0"}, {CPU_LEVEL_MIDDLE, "1"}, {CPU_LEVEL_HIGH, "1"}};
    Enter();
    for (const auto& [level, isOn] : kCases) {
        OnLogic([&] {
            // The level must be set first, because the company's rights are applied with the level
            // known at that moment. supportVad is 1 in every round, so only the level decides.
            NMXAdaptor::RtcSetCpuLevel(level);
            CallOkoWrapper::SetCorpResourceInfo({.supportVad = 1});
        });
        EXPECT_THAT(LastArgs("enableVoiceBasedDenoising"), ElementsAre(isOn)) << level;
    }
}

TEST_F(EngineSettings, LetTheApplicationProvideTheSoundAtAnyTime) {
    EXPECT_EQ(qvo_media_set_external_audio_capture(1, 48000, 1), 0);
    // No conference has been entered, so the setting has to reach the engine at once. Switching
    // off sends zeros for the format too.
    EXPECT_THAT(LastArgs("setExternalAudioCapture"), ElementsAre("1", "48000", "1"));
    EXPECT_EQ(qvo_media_set_external_audio_capture(0, 0, 0), 0);
    EXPECT_THAT(LastArgs("setExternalAudioCapture"), ElementsAre("0", "0", "0"));
    // This function names no format.
    EXPECT_EQ(qvoconflogic::ConfServiceMgr::GetConfService()->EnableExternalAudioCapture(1), 0);
    EXPECT_THAT(LastArgs("setExternalAudioCapture"), ElementsAre("1", "48000", "1"));
}

TEST_F(EngineSettings, KeepOriginalSoundThatWasChosenBeforeTheConference) {
    EXPECT_EQ(qvo_conf_set_original_sound_param(1, 0), 0);
    Enter();
    EXPECT_THAT(LastArgs("setOriginalSound"), ElementsAre("0", "1", "0"));
}

// ---- Pictures ----

TEST_F(EngineSettings, SetAMinimumResolutionForTheSpeaker) {
    std::vector<SvcBindDecoderInfo> views(2);
    views[0].height = 720;
    views[0].pid = "anna";
    OnLogic([&] {
        NMXAdaptor::RtcSetVideoQualityMode(0);
        NMXAdaptor::RtcSetAllSvcVideo(views, false);
    });
    const auto call = world.LastCall("setupAllRemoteView");
    // The entries come in the order of the views. The first, with its height of 720 and an id,
    // gets no minimum, while the second, left at its defaults, gets 1.
    EXPECT_EQ(call->As<sorvik::nmx::SRTCRemoteView>(0).minResolution, 0u);
    EXPECT_EQ(call->As<sorvik::nmx::SRTCRemoteView>(1).minResolution, 1u);
}

TEST_F(EngineSettings, UseNoH265WhileMediaAreEncrypted) {
    const auto isUsed = [this](bool isEncrypted) {
        OnLogic([&] {
            NMXAdaptor::EnableE2EE(isEncrypted, false);
            // The configuration asks for H.265 in both rounds and comes after the encryption was
            // set. It must not override the encryption, and the second round shows that H.265
            // returns once the media are no longer encrypted.
            NMXAdaptor::SetH265Config({1, 5});  // the company's setting may come at any time
        });
        return LastArgs("setH265").at(0) == "1";
    };
    EXPECT_FALSE(isUsed(true));
    EXPECT_TRUE(isUsed(false));
}

/// Otherwise the next conference would have no encryption at all, or media that the participants cannot read.
TEST_F(EngineSettings, SwitchEncryptionOffBeforeTheNextConference) {
    // PrepareConf changes two engine settings and tries a second time if one is refused. This test
    // lets each of them fail in turn and checks that the two never end up contradicting each
    // other.
    const auto prepare = [](bool isEncrypted) {
        return OnLogic([=] { return E2EEUtil::PrepareConf(isEncrypted); });
    };
    // The application has encrypted the media of the last conference, so the transport did not.
    const auto encrypt = [] { return OnLogic([] { return NMXAdaptor::EnableE2EE(1, false); }); };
    for (const char* const operation : {"enableSrtp", "registerPacketFrameObserver"}) {
        EXPECT_EQ(encrypt(), 0u);
        // Makes the next call of this operation return 7 and leaves later ones alone, so the first
        // attempt fails and the second goes through.
        world.RefuseNext(operation, 7);
        EXPECT_EQ(prepare(false), 0u) << "the second attempt must succeed";

        EXPECT_EQ(encrypt(), 0u);
        // Two refusals use up both attempts, so the error is returned. The next call of prepare
        // must still repair the state: transport encryption on and the observer off.
        for (int i = 0; i < 2; ++i) world.RefuseNext(operation, 7);
        EXPECT_NE(prepare(false), 0u);
        EXPECT_EQ(prepare(false), 0u);
        EXPECT_THAT(LastArgs("enableSrtp"), ElementsAre("1"));
        EXPECT_THAT(LastArgs("registerPacketFrameObserver"), ElementsAre("0"));
    }

    // The first attempt has changed one of the two settings. The engine may refuse to set it again.
    EXPECT_EQ(encrypt(), 0u);
    // The first attempt removes the observer (result 0) but fails at enableSrtp. In the second,
    // enableSrtp works and the observer call returns 7 because there is nothing left to remove.
    // That refusal must not count as a failure, so the result is 0.
    world.RefuseNext("enableSrtp", 7);
    for (const int result : {0, 7}) world.RefuseNext("registerPacketFrameObserver", result);
    EXPECT_EQ(prepare(false), 0u);

    // After a break, the engine may also refuse to encrypt again.
    EXPECT_EQ(prepare(true), 0u);
    world.ClearCalls();
    world.RefuseNext("registerPacketFrameObserver", 7);
    EXPECT_EQ(prepare(true), 0u);
    std::string asked;
    for (const sim::Call& call : world.Calls("registerPacketFrameObserver")) asked += call.args[0];
    // The three calls in order: switching on is refused, so the observer is switched off and then
    // on again.
    EXPECT_EQ(asked, "101");
}

TEST_F(EngineSettings, LimitTheVideoToTheCompanysBandwidth) {
    Enter();
    // Four limits are given, and the first of them, 1000, is the one that applies here.
    OnLogic([] { CallOkoWrapper::SetCorpResourceInfo({.maxBandWidth = {1000, 2000, 3000, 4000}}); });
    EXPECT_EQ(LastArgs("setVideoEncodeParam").at(0), "1000");
    // The conference's limit of 500 is below the company's 1000 and wins. SetConfVideoLimit is
    // followed by RtcSetVideoEncParam, which sends the result to the engine.
    OnLogic([] {
        NMXAdaptor::SetConfVideoLimit(500, 2);  // as the answer to a join sets it
        NMXAdaptor::RtcSetVideoEncParam();
    });
    EXPECT_EQ(LastArgs("setVideoEncodeParam").at(0), "500");
}

/// A real media server refuses a user without the room, the id and the signature that the conference servers
/// have given out.
TEST_F(EngineSettings, SendTheUsersSignatureToTheMediaServer) {
    for (const MediaEngine engine : {MediaEngine::Nmx, MediaEngine::Rtc}) {
        const sim::Conference conf = world.AddConference({.engine = engine});
        Join(conf.Id());
        EXPECT_THAT(Outcomes(), ElementsAre("OnJoinConfSuccess"));
        const std::string user = conf.User().RtcUserId();
        const std::string room = "room-" + conf.Id() + "_floor";
        // The simulated server signs in this form. For the id "123" the room is "room-123_floor"
        // and the signature starts with "signed:room-123_floor:", followed by the user's id.
        const std::string signature = "signed:" + room + ':' + user;
        if (engine == MediaEngine::Nmx) {
            // ElementsAre fixes the position of each argument. The signature is passed twice to
            // this engine, but once to the other.
            EXPECT_THAT(LastArgs("joinRoom"),
                        ElementsAre(room, "1", "0", user, signature, signature, "qvo-media"));
        } else {
            EXPECT_THAT(LastArgs("JoinRoom"), ElementsAre(room, user, conf.User().Name(), signature));
        }
        Leave();
    }
}

TEST_F(EngineSettings, RestoreTheBackgroundInEveryConference) {
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    qvo_set_virtual_background_model_path(&models);
    // Only the first round chooses a background. The second enters without choosing one, so the
    // library has to send the picture again by itself.
    for (int i = 0; i < 2; ++i) {
        Enter();
        if (i == 0) {
            qvo_conf_set_virtual_background(1, "/beach.png");
            EXPECT_EQ(qvo_conf_set_virtual_background_memory(0, nullptr, 0, 0), 0)
                << "this must not remove a background that comes from a file";
        }
        sim::Settle();
        // Leave has cleared the calls of the first round, so 0 in the second means that the model
        // stayed loaded between the conferences.
        EXPECT_EQ(world.Calls("loadBackgroundProcessModel").size(), i == 0 ? 1u : 0u)
            << "participants would see the user's room while the model is loaded again";
        EXPECT_THAT(LastArgs("setVirtualBackground"), ElementsAre("1", "/beach.png")) << i;
        Leave();
    }
    // From here on, calls count only if the preview causes them. The background has to be there
    // outside a conference too.
    world.ClearCalls();
    const tagQvoVideoWndBasicInfo preview{3, 7, 0, 0};
    EXPECT_EQ(qvo_conf_set_video_window(1, &preview), 0);
    sim::Settle();
    EXPECT_THAT(LastArgs("setVirtualBackground"), ElementsAre("1", "/beach.png"));
}

TEST_F(EngineSettings, RemoveTheBackgroundWhenTheAccountLogsOut) {
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    qvo_set_virtual_background_model_path(&models);
    // The background may be kept separately for each engine, so logging out is tested with both.
    for (const MediaEngine engine : {MediaEngine::Nmx, MediaEngine::Rtc}) {
        ClientLogin login{{.mediaEngine = static_cast<uint32_t>(engine)}};
        login.LogIn();
        Enter();
        qvo_conf_set_virtual_background(1, "/family.png");
        Leave();
        login.LogOut();
        login.LogIn();
        sim::Settle();
        // Starts the camera without a conference. This is the first moment at which the next
        // account could see the old picture.
        qvo_media_start_camera_check();
        EXPECT_THAT(LastArgs("setVirtualBackground"), ElementsAre("0", ""))
            << "the next account must not get this background";
        qvo_media_stop_camera_check();
    }
}

TEST_F(EngineSettings, UseTheBandwidthThatTheExamplesLoginSets) {
    ClientLogin login;
    // One login serves both rounds, so the bandwidth must reach whichever engine the conference
    // uses.
    login.LogIn();
    for (const MediaEngine engine : {MediaEngine::Nmx, MediaEngine::Rtc}) {
        Enter({.engine = engine});
        EXPECT_EQ(LastArgs("setVideoEncodeParam").at(0), "4096");
        Leave();
    }
}

/// Otherwise the noise reduction would remove the voice of the next user.
TEST_F(EngineSettings, RemoveTheVoiceprintWhenTheAccountLogsOut) {
    auto& devices = *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    const tagQvoMediaCapbilityParam background{.imageName = "family", .enableVirtualBackground = 1};
    // The voice and the background picture for processing by the server are further traces of the
    // account, besides the switch set by EnablePnr.
    const QVOSDK::tagNoiseReductioCapabilityInfo byServer{.type = 3, .content = "voice"};
    for (const MediaEngine last : {MediaEngine::Nmx, MediaEngine::Rtc}) {
        ClientLogin login{{.mediaEngine = static_cast<uint32_t>(last)}};
        login.LogIn();
        Enter();
        EXPECT_EQ(devices.EnablePnr(1), 0);
        EXPECT_EQ(devices.SetNoiseReductionCapablility(&byServer), 0);
        EXPECT_EQ(qvo_conf_set_media_capbility(&background), 0);
        Leave();
        login.LogOut();
        login.LogIn();
        Enter();
        // Starts as true, so the test also fails if the new conference never sends the setting.
        // The loop keeps the last value that was sent.
        bool isVoiceKnown = true;
        for (const sim::Call& call : world.Calls("setParameters")) {
            // The closing quote belongs to the search text, so that longer parameter names with
            // the same beginning do not match.
            if (call.args[0].find("vqe.pnr\"") != std::string::npos) {
                isVoiceKnown = call.args[0].find("vqe.pnr\":1") != std::string::npos;
            }
        }
        EXPECT_FALSE(isVoiceKnown);
        EXPECT_THAT(world.Calls("mediaCapControl"), IsEmpty());
        // Switching the background on without naming a picture shows what is still remembered. The
        // path must be empty and not "family".
        qvo_conf_enable_cloud_virtual_background(1);
        EXPECT_STREQ(world.LastCall("mediaCapControl")->As<sorvik::nmx::SRTCMediaCapControl>().path, "");
        Leave();
    }
}

TEST_F(EngineSettings, LoadTheBackgroundModelAgainAfterALateAnswer) {
    const tagQvoVirtualBackgroundModelPaths models{
        .npuPath = "", .vinoPath = "", .mnnPath = "/model", .procPath = "/processor"};
    qvo_set_virtual_background_model_path(&models);
    Enter();
    // The engine's answer about the model arrives five seconds late, when the user has already
    // left.
    world.DelayNext("loadBackgroundProcessModel", std::chrono::seconds(5));
    qvo_conf_set_virtual_background(1, "/beach.png");
    qvo_conf_set_virtual_background(0, "");  // the model is given back when the user leaves
    Leave();
    sim::Clock::Advance(std::chrono::seconds(5));
    sim::Settle();
    // Forgets the first load. The single load expected at the end then proves that the late answer
    // did not make the library believe the model was still there.
    world.ClearCalls();
    Enter();
    qvo_conf_set_virtual_background(1, "/beach.png");
    EXPECT_EQ(world.Calls("loadBackgroundProcessModel").size(), 1u);
}

// ---- The other engine ----

TEST_F(EngineSettings, ListDevicesFromTheAccountsEngine) {
    Enter({.engine = MediaEngine::Rtc});
    Leave();
    // make_unique value-initialises the record, so the check below can tell a list that was filled
    // in from one that was left alone.
    const auto cameras = std::make_unique<tagQvoDeviceInfoNotify>();
    qvo_media_get_devices(QVO_DEVICE_CAMERA, cameras.get());
    EXPECT_STRNE(cameras->devices[0].devicePath, "");
}

TEST_F(EngineSettings, KeepTheMediaConfigUntilTheEngineIsUsed) {
    Enter({.engine = MediaEngine::Rtc});
    // The configuration comes while the other engine runs the conference. Leave clears the
    // recorded calls, so the one found at the end was made after it.
    SdkPrivateCallConfManager::SetUlxMediaConfig("{\"a\":1}");
    sim::Settle();
    Leave();
    Enter();
    EXPECT_THAT(LastArgs("setMediaConfig"), ElementsAre("{\"a\":1}"));
}

TEST_F(EngineSettings, ShareOverTheEngineOnlyIfTheConferenceDoes) {
    const auto isShared = [] { return AuxDataConfMang::GetInstance().IsAuxShareMode(); };
    Enter({.sharesOverEngine = true});
    EXPECT_TRUE(OnLogic(isShared));
    Leave();
    // The conference before this one shared over the engine. Its mode must not carry over to a
    // conference that does not ask for it.
    Enter({.engine = MediaEngine::Rtc});
    EXPECT_FALSE(OnLogic(isShared));
}

}  // namespace
