/*
 * Checks the device manager and its playback helper against a mocked policy, comparing the calls
 * that reach the engine and the state kept afterwards. The fixture installs the mock and has the
 * manager read the device names put into it; a test then changes those names and sends a device
 * event, and the manager must find the device in use at its new index. The manager is a singleton
 * that outlives the mock, so a second mock can stand for another engine that takes over the
 * settings.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <memory>

#include "mock_policy.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "qvo/sdk/device_records.h"
#include "qvo/sdk/mgr_records.h"
#include "sim/clock.h"
#include "support/temp_folder.h"

namespace {

using testing::_;
using testing::EndsWith;
using testing::InSequence;
using testing::Return;
using namespace std::chrono_literals;

enum EngineDevice { kSpeaker = 0, kMicrophone = 1, kCamera = 2 };  // as the engines' events number them

constexpr tagSDKERR kEngineFault = SDKERR_ENGINE_BASE + 5;

class Devices : public testing::Test {
protected:
    ~Devices() override { DeviceManagerPeer::Remove(); }

    void Plug(std::vector<std::string> microphones, std::vector<std::string> speakers,
              std::vector<std::string> cameras) {
        policy.names[QVO_DEVICE_MIC] = std::move(microphones);
        policy.names[QVO_DEVICE_SPEAKER] = std::move(speakers);
        policy.names[QVO_DEVICE_CAMERA] = std::move(cameras);
        for (uint32_t type : {0, 1, 2}) manager.GetDeviceInfoFromUlx(type);
    }

    // Goes through the static handler that takes an engine's events. The new names must already be
    // in the mock, because the handler reads the list again; the id may be empty.
    static void Change(const std::string& deviceId, int32_t deviceType, int32_t deviceState) {
        DeviceManager::HandleDeviceStateChange(DeviceManager::POLICY_NMX, deviceId, deviceType, deviceState);
    }

    // Members are initialised in the order of their declaration, so the mock is in place before
    // the fixture asks for the manager.
    DeviceManagerPeer::Policy& policy = DeviceManagerPeer::Install();
    DeviceManager& manager = DeviceManager::GetInstance();
};

// ---- Lists and selection ----

TEST_F(Devices, AreListedUpToTheSizeOfTheRecord) {
    Plug({}, {}, std::vector<std::string>(40, "Camera"));
    auto devices = std::make_unique<tagQvoDeviceInfoNotify>();
    ASSERT_EQ(manager.GetCameraDeviceList(devices.get()), SDKERR_SUCCESS);
    EXPECT_EQ(devices->deviceCount, 32);
    EXPECT_EQ(devices->devices[31].index, 31);
    EXPECT_STREQ(devices->devices[31].deviceId, "id of Camera");
    EXPECT_EQ(devices->isClosed, 1);

    // A list that could not be read is read again at the next request.
    EXPECT_CALL(policy, GetDeviceListFromUlx(QVO_DEVICE_MIC, _))
        .Times(2)
        .WillRepeatedly(Return(kEngineFault));
    // This is the first of the two expected reads, and it fails. The request below makes the
    // second, and as that fails too it answers SDKERR_REFRESH_DEVICES and not the engine's code.
    manager.GetDeviceInfoFromUlx(QVO_DEVICE_MIC);
    EXPECT_EQ(manager.GetMicDeviceList(devices.get()), SDKERR_REFRESH_DEVICES);
}

TEST_F(Devices, ChosenCameraIsNotOpenedOutsideAConference) {
    Plug({}, {}, {"Front", "Back"});
    EXPECT_CALL(policy, SetCamIndex).Times(0);
    EXPECT_EQ(manager.SetCamIndex(2), SDKERR_DEVICE_NOT_FOUND);
    EXPECT_EQ(manager.m_camDetail.CurrentIndex(), 0);

    EXPECT_EQ(manager.SetCamIndex(1), SDKERR_SUCCESS);
    EXPECT_EQ(manager.m_camDetail.CurrentIndex(), 1);
}

TEST_F(Devices, KindOfASoundDeviceComesFromItsName) {
    // Words are separated by bars and looked for anywhere in the name, with regard to case. The
    // empty words between the two bars and after the last one must be skipped, as an empty word
    // would be found in any name and make "buds" a Bluetooth device.
    manager.SetMicBlueToothFilterList("AirSet||Buds|");
    manager.SetMicEarphoneFilterList("Set");
    manager.SetMicExternalFilterList("Desk");
    manager.SetSpeakerExternalFilterList("AirSet");
    const struct {
        const char* name;
        uint32_t deviceType;
        // For a microphone, UNKNOWN and NONE leave the decision to the words. EARPHONE stands only
        // if the name has a word of the earphone list: "My AirSet" contains "Set", but "Buds" has
        // none and becomes UNKNOWN, although it is in the Bluetooth list. BUILT_IN and 6 are
        // passed on as they are.
        int32_t engineAnswer;
        int32_t expected;
    } kCases[] = {
        {"My AirSet", QVO_DEVICE_MIC, QVO_SOUND_DEVICE_UNKNOWN, QVO_SOUND_DEVICE_BLUETOOTH},
        {"My AirSet", QVO_DEVICE_MIC, QVO_SOUND_DEVICE_NONE, QVO_SOUND_DEVICE_BLUETOOTH},
        {"My AirSet", QVO_DEVICE_MIC, QVO_SOUND_DEVICE_EARPHONE, QVO_SOUND_DEVICE_EARPHONE},
        {"Buds", QVO_DEVICE_MIC, QVO_SOUND_DEVICE_EARPHONE, QVO_SOUND_DEVICE_UNKNOWN},
        {"Buds", QVO_DEVICE_MIC, QVO_SOUND_DEVICE_BUILT_IN, QVO_SOUND_DEVICE_BUILT_IN},
        {"Buds", QVO_DEVICE_MIC, 6, 6},  // a kind that only a later engine knows
        {"buds", QVO_DEVICE_MIC, QVO_SOUND_DEVICE_UNKNOWN, QVO_SOUND_DEVICE_UNKNOWN},
        {"My AirSet", QVO_DEVICE_SPEAKER, QVO_SOUND_DEVICE_UNKNOWN, QVO_SOUND_DEVICE_EXTERNAL},
        {"My AirSet", QVO_DEVICE_CAMERA, QVO_SOUND_DEVICE_UNKNOWN, QVO_SOUND_DEVICE_NONE},
    };
    for (const auto& [name, deviceType, engineAnswer, expected] : kCases) {
        // The newest default action wins, so each row replaces the answer of the row before. The
        // action outlives the row and therefore holds a copy.
        ON_CALL(policy, GetUlxSoundDeviceType)
            .WillByDefault([answer = engineAnswer](uint32_t, const std::string&, int32_t* out) {
                *out = answer;
                return SDKERR_SUCCESS;
            });
        EXPECT_EQ(manager.CheckSoundDeviceType(name, "", deviceType), expected)
            << name << " " << engineAnswer;
    }

    // Words that are newer than the list count as well.
    ON_CALL(policy, GetUlxSoundDeviceType).WillByDefault(testing::Return(SDKERR_SUCCESS));
    // The device is read while no list contains "Clip", so its kind must not be fixed at the time
    // of reading.
    Plug({"Clip"}, {}, {});
    manager.SetMicBlueToothFilterList("AirSet|Buds|Clip");
    const auto listed = std::make_unique<tagQvoDeviceInfoNotify>();
    EXPECT_EQ(manager.GetMicDeviceList(listed.get()), SDKERR_SUCCESS);
    EXPECT_EQ(listed->devices[0].soundDeviceType, QVO_SOUND_DEVICE_BLUETOOTH);

    // On some computers, the engine must not be asked.
    tagVeskDeviceInfo computer{};
    strcpy(computer.deviceModel, "Slate 7");
    manager.DeviceHardWareChanged(computer);
    manager.SetAudioDeviceFilterList("Tower|Slate");
    EXPECT_CALL(policy, GetUlxSoundDeviceType).Times(0);
    EXPECT_EQ(manager.CheckSoundDeviceType("Buds", "", QVO_DEVICE_MIC), QVO_SOUND_DEVICE_BLUETOOTH);
}

// ---- Devices come and go ----

TEST_F(Devices, SpeakerInUseIsKeptWhenDevicesChange) {
    // B moves from 1 to 0 when A goes. If B itself goes, the choice falls back to index 0,
    // whatever is there. A "Stereo" entry gives way to the "Hands-Free" entry of the same headset,
    // also behind the prefix "default: ", but stays if, like "Built-in Stereo", it has no such
    // partner.
    const struct {
        std::vector<std::string> before;
        uint32_t inUse;
        std::vector<std::string> after;
        uint32_t expected;
    } kCases[] = {
        {{"A", "B"}, 1, {"B"}, 0},
        {{"A", "B"}, 1, {"C", "A"}, 0},
        // A headset that plays stereo has its microphone off.
        {{"A", "Set Stereo"}, 1, {"A", "Set Hands-Free", "Set Stereo"}, 1},
        {{"A", "default: Set Stereo"}, 1, {"A", "default: Set Stereo", "Set Hands-Free"}, 2},
        {{"Built-in Stereo", "A"}, 0, {"Built-in Stereo"}, 0},
        {{"A", "Built-in Stereo"}, 1, {"A", "Built-in Stereo", "B"}, 1},
    };
    for (const auto& [before, inUse, after, expected] : kCases) {
        Plug({}, before, {});
        manager.SetSpkIndex(inUse);
        policy.names[QVO_DEVICE_SPEAKER] = after;
        EXPECT_CALL(policy, SetSpkIndex(expected));
        Change("", kSpeaker, 0);
        EXPECT_EQ(manager.m_spkDetail.CurrentIndex(), expected) << after.back();
        // The rows share one mock. An expectation left in place would also judge the next row's
        // SetSpkIndex(inUse), which may carry another index.
        testing::Mock::VerifyAndClearExpectations(&policy);
    }
}

TEST_F(Devices, MicrophoneInUseIsNotSetAgain) {
    // Equal names give equal ids, so only the position tells the first two apart. Without "Desk",
    // index 1 is still valid and is not set again; when one "Set" remains, index 1 is gone and 0
    // has to be set.
    Plug({"Set", "Set", "Desk"}, {}, {});
    manager.SetMicIndex(1);
    EXPECT_CALL(policy, SetMicIndex).Times(0);
    policy.names[QVO_DEVICE_MIC] = {"Set", "Set"};
    Change("", kMicrophone, 0);
    testing::Mock::VerifyAndClearExpectations(&policy);

    EXPECT_CALL(policy, SetMicIndex(0));
    policy.names[QVO_DEVICE_MIC] = {"Set"};
    Change("", kMicrophone, 0);
}

TEST_F(Devices, SoundDevicesStayInUseWhenTheirIndexChanges) {
    Plug({"A", "B"}, {"A", "B"}, {});
    EXPECT_CALL(policy, SetMicIndex(1));
    EXPECT_CALL(policy, SetSpkIndex(1));
    policy.names[QVO_DEVICE_MIC] = policy.names[QVO_DEVICE_SPEAKER] = {"New", "A", "B"};
    Change("id of New", kMicrophone, 0);
    Change("id of New", kSpeaker, 0);
}

TEST_F(Devices, ChosenCameraStaysChosenAndClosedOutsideAConference) {
    Plug({}, {}, {"A", "B"});
    manager.SetCamIndex(1);
    manager.m_camDetail.status = kDeviceOpen;  // as the last conference has left it
    // The open status must not be enough to open the camera: without a conference the choice is
    // only followed, from 1 to 2 and then to 0.
    EXPECT_CALL(policy, SetCamIndex).Times(0);
    policy.names[QVO_DEVICE_CAMERA] = {"New", "A", "B"};
    Change("id of New", kCamera, 0);
    EXPECT_EQ(manager.m_camDetail.CurrentIndex(), 2);
    policy.names[QVO_DEVICE_CAMERA] = {"B"};
    Change("id of A", kCamera, 2);
    EXPECT_EQ(manager.m_camDetail.CurrentIndex(), 0);

    policy.names[QVO_DEVICE_CAMERA] = {"A", "IR Camera"};
    Change("id of B", kCamera, 2);
    EXPECT_EQ(manager.m_camDetail.CurrentIndex(), 1);
}

/// The user has two webcams of the same make, and the other engine gives them other ids.
TEST_F(Devices, EqualCamerasAreToldApartOnTheOtherEngine) {
    DeviceBaseDetail cameras(QVO_DEVICE_CAMERA);
    const auto list = [&](const char* first, const char* second) {
        cameras.deviceList = {{.name = "Webcam", .deviceId = first}, {.name = "Webcam", .deviceId = second}};
    };
    list("usb-1", "usb-2");
    cameras.Use(1);
    list("{1}", "{2}");
    // Neither id is known on this engine, so the place among equal names decides: the second,
    // index 1.
    EXPECT_EQ(cameras.Find(), 1u);
    list("usb-2", "usb-1");
    // The id usb-2 is found again and outweighs the place. This also needs the search before to
    // have left the remembered id untouched.
    EXPECT_EQ(cameras.Find(), 0u);
}

TEST_F(Devices, RefusedMicrophoneDoesNotComeIntoUse) {
    Plug({"A", "B"}, {}, {});
    EXPECT_EQ(manager.SetMicIndex(1), SDKERR_SUCCESS);
    EXPECT_CALL(policy, SetMicIndex(0)).WillOnce(Return(kEngineFault));
    EXPECT_EQ(manager.SetMicIndex(0), kEngineFault);
    EXPECT_EQ(manager.m_micDetail.CurrentIndex(), 1);
    // The largest uint32_t goes to the engine as it is, although there are only two devices, and
    // the current index then reads 0.
    EXPECT_CALL(policy, SetMicIndex(4294967295));
    EXPECT_EQ(manager.SetMicIndex(4294967295), SDKERR_SUCCESS);
    EXPECT_EQ(manager.m_micDetail.CurrentIndex(), 0);
}

// ---- Opening ----

TEST_F(Devices, CameraThatFailsToOpenSendsTheDefaultPicture) {
    EXPECT_EQ(manager.OpenCamera(kDeviceOpen, false), SDKERR_DEVICE_NOT_FOUND);
    Plug({}, {}, {"A"});
    InSequence order;
    EXPECT_CALL(policy, SetCamIndex(0)).WillOnce(Return(kEngineFault));
    EXPECT_CALL(policy, SetDefaultCapture);
    EXPECT_EQ(manager.OpenCamera(kDeviceOpen, false), kEngineFault);
    EXPECT_EQ(manager.m_camDetail.status, kDeviceClosed);
}

TEST_F(Devices, SoundStaysOffWhileItIsDisconnected) {
    manager.SetAudioState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    // Only closing may reach the engine: with this expectation set, a call OpenMic(true) would
    // match nothing and fail the test.
    EXPECT_CALL(policy, OpenMic(false));
    EXPECT_EQ(manager.OpenMic(true), SDKERR_AUDIO_DISCONNECTED);
    EXPECT_EQ(manager.OpenSpeaker(true), SDKERR_AUDIO_DISCONNECTED);
    EXPECT_EQ(manager.OpenMic(false), SDKERR_SUCCESS);
    EXPECT_EQ(manager.m_micDetail.status, kDeviceClosed);

    manager.SetAudioState(QVOSDK::AUDIO_STATE_CONNECTED);
    // After a refusal the status is the opposite of what was asked: a speaker that cannot be
    // closed still counts as open, and one that cannot be opened counts as closed.
    EXPECT_CALL(policy, OpenSpeaker).WillRepeatedly(Return(kEngineFault));
    manager.OpenSpeaker(false);
    EXPECT_EQ(manager.m_spkDetail.status, kDeviceOpen);
    manager.OpenSpeaker(true);
    EXPECT_EQ(manager.m_spkDetail.status, kDeviceClosed);
}

TEST_F(Devices, InvalidWindowsAreSkipped) {
    // The two windows in the middle have handles with all bits set, once in the full width of the
    // type and once in 32 bits. Both forms are skipped, which leaves 7 and 8.
    const tagQvoVideoWndBasicInfo windows[] = {
        {0, 7, 0, 0}, {1, ~QvoWindowHandle{0}, 0, 0}, {1, 0xFFFFFFFF, 0, 0}, {3, 8, 0, 0}};
    EXPECT_CALL(policy, CreateRender(RENDER_LOCAL, testing::Field(&VideoRenderSetting::render, 7)))
        .WillOnce(Return(kEngineFault));
    EXPECT_CALL(policy, CreateRender(RENDER_PREVIEW, testing::Field(&VideoRenderSetting::render, 8)));
    RunOnLogic("test", [&] {
        EXPECT_EQ(manager.CreateRender(4, windows), kEngineFault) << "the first failure";
        EXPECT_EQ(manager.CreateRender(0, windows), SDKERR_INVALID_ARGUMENT);
    });
    // The manager keeps its configuration when the mock is removed, so these handles would still
    // be there for a later test.
    manager.m_userDeviceConfig.localRender.render = 0;
    manager.m_userDeviceConfig.previewRender.render = 0;
}

// ---- Another engine ----

TEST_F(Devices, SettingsAreSetAgainOnANewEngine) {
    manager.SetFaceBeauty(true);
    manager.SetAudioTnr(1);
    manager.EnableAudioModel("down_anr", 0);
    manager.EnableAudioModel("rawplay", 1);
    manager.SetVirtualBackground(1, "/beach.png");
    DeviceManagerPeer::Remove();
    // Without an engine the setting is refused and not kept: the new engine is given
    // SetBrighten(false) below.
    EXPECT_EQ(manager.SetBrighten(true), SDKERR_MEDIA_NOT_READY);
    EXPECT_EQ(manager.EnableLocalAudio(QVOSDK::AUDIO_IO_BOTH, true), SDKERR_MEDIA_NOT_READY);

    auto& other = DeviceManagerPeer::Install();
    EXPECT_CALL(other, CreateRender).Times(0);
    EXPECT_CALL(other, SetFaceBeauty(true));
    EXPECT_CALL(other, SetBrighten(false));
    EXPECT_CALL(other, SetAudioTNR(1));
    EXPECT_CALL(other, EnableAudioModel("down_anr", 0));
    EXPECT_CALL(other, EnableAudioModel("rawplay", 1));
    EXPECT_CALL(other, SetVirtualBackground(1, "/beach.png"));
    EXPECT_CALL(other, EnableLocalAudio(QVOSDK::AUDIO_IO_INPUT, true));
    EXPECT_CALL(other, EnableLocalAudio(QVOSDK::AUDIO_IO_OUTPUT, true));
    manager.ReapplyUserDeviceConfig();
}

TEST_F(Devices, PlaybackAndMicrophoneTestMoveToTheOtherEngine) {
    ON_CALL(policy, OpenAudioPreview).WillByDefault([](uint32_t* id) { return *id = 5, SDKERR_SUCCESS; });
    ON_CALL(policy, StartPlayFile).WillByDefault([](int32_t, const std::string&, int32_t* handle, bool) {
        return *handle = 6, SDKERR_SUCCESS;
    });
    DevicePlayback playback;
    uint32_t sessionId = 0;
    int32_t playHandle = 0;
    EXPECT_EQ(playback.StartMicTest(policy, &sessionId), SDKERR_SUCCESS);
    EXPECT_EQ(playback.Start(policy, {.path = "/song.wav", .loopCount = 1}, &playHandle), SDKERR_SUCCESS);

    // Pause stops both on the engine that runs them, by that engine's numbers 5 and 6, but keeps
    // the requests for Resume.
    EXPECT_CALL(policy, StopAudioPreview(5));
    EXPECT_CALL(policy, StopPlayFile(6));
    EXPECT_CALL(policy, SetMicLevelTimer(false));
    playback.Pause(policy);
    DeviceManagerPeer::Policy other;
    EXPECT_CALL(other, SetMicLevelTimer(true));
    EXPECT_CALL(other, OpenAudioPreview).WillOnce([](uint32_t* id) { return *id = 8, SDKERR_SUCCESS; });
    EXPECT_CALL(other, StartRing(1, "/song.wav", _, false))
        .WillOnce(
            [](int32_t, const std::string&, int32_t* handle, bool) { return *handle = 9, SDKERR_SUCCESS; });
    playback.Resume(other);
    testing::Mock::VerifyAndClearExpectations(&other);

    // The end reported for 9 is translated back to 6, and the file is forgotten, so that StopFile
    // below succeeds without a call to the engine.
    EXPECT_EQ(playback.HandleEnd(9), 6) << "the application knows the number of the first engine";
    EXPECT_CALL(other, StopRing).Times(0);
    EXPECT_EQ(playback.StopFile(other), SDKERR_SUCCESS);
    EXPECT_CALL(other, StopAudioPreview(8));
    EXPECT_CALL(other, SetMicLevelTimer(false));
    EXPECT_EQ(playback.StopMicTest(other, 7), SDKERR_SUCCESS) << "any number stops the only test";
}

TEST_F(Devices, RefusedPlaybackIsNotResumedOnTheOtherEngine) {
    DevicePlayback playback;
    uint32_t sessionId = 0;
    int32_t playHandle = 0;
    EXPECT_CALL(policy, SetMicLevelTimer).Times(0);
    // The second request reaches the engine as well, so a refused test does not count as running.
    // Both expected calls are then used up, and a Resume that opened a preview would be a third
    // and fail.
    EXPECT_CALL(policy, OpenAudioPreview).Times(2).WillRepeatedly(Return(kEngineFault));
    for (int i = 0; i < 2; ++i) EXPECT_EQ(playback.StartMicTest(policy, &sessionId), kEngineFault);
    EXPECT_CALL(policy, StartPlayFile).WillOnce(Return(kEngineFault));
    EXPECT_EQ(playback.Start(policy, {.path = "/none.wav"}, &playHandle), kEngineFault);
    EXPECT_CALL(policy, StartRing).Times(0);
    playback.Resume(policy);
}

TEST_F(Devices, StopRingDoesNotStopALaterFile) {
    DevicePlayback playback;
    int32_t playHandle = 0;
    playback.Start(policy, {.isRing = true, .path = "/ring.wav", .loopCount = 1}, &playHandle);
    // The ring has ended before the song begins, so StopRing must find nothing of its own;
    // stopping whatever plays now would cut off the song.
    playback.HandleEnd(1);
    playback.Start(policy, {.path = "/song.wav"}, &playHandle);
    EXPECT_CALL(policy, StopRing).Times(0);
    EXPECT_CALL(policy, StopPlayFile).Times(0);
    playback.StopRing(policy);
}

TEST_F(Devices, MicrophoneLevelsEndWithTheLastRequestForThem) {
    InSequence order;
    EXPECT_CALL(policy, SetMicLevelTimer(true));
    EXPECT_CALL(policy, SetMicLevelTimer(false));
    // A stop before any start must be silent, since the sequence begins with true. The two starts
    // switch the timer on once, and of the stops after them just one switches it off.
    manager.StopCollectionMicLevel(false);
    manager.StartCollectionMicLevel(false);
    manager.StartCollectionMicLevel(false);
    manager.StopCollectionMicLevel(true);  // no conference has started them
    manager.StopCollectionMicLevel(false);
    manager.StopCollectionMicLevel(false);
}

// ---- Rings ----

class Rings : public Devices {
protected:
    Rings() {
        std::filesystem::create_directories(path + "/zh-cn");
        manager.SetRingPath(path.c_str());
    }
    void Add(const std::string& file) { std::ofstream(path + "/" + file) << "sound"; }

    const TempFolder folder;
    const std::string path = folder.Path() + "/rings";
};

TEST_F(Rings, AreFoundInTheirFolderOrTheLanguageFolder) {
    // This file exists, so the refusal below is due to the name, which leads out of the ring
    // folder, and not to a missing file.
    Add("../outside.wav");
    EXPECT_EQ(manager.StartRing("../outside", 1, true, 0), SDKERR_INVALID_ARGUMENT);
    EXPECT_EQ(manager.StartRing("hello", 1, true, 0), SDKERR_INVALID_ARGUMENT);

    InSequence order;
    // Each file added below is preferred to those before it: the MP3 of the ring folder comes
    // first, then the MP3 of the language folder, then the WAV of the ring folder. The whole path
    // is compared, as both MP3 files end in "/hello.mp3".
    const auto plays = [&](const char* file) {
        EXPECT_CALL(policy, StartRing(1, EndsWith(path + file), _, false));
        EXPECT_EQ(manager.StartRing("hello", 1, true, 0), SDKERR_SUCCESS);
    };
    Add("hello.wav");
    plays("/hello.wav");
    Add("zh-cn/hello.mp3");
    plays("/zh-cn/hello.mp3");
    Add("hello.mp3");
    plays("/hello.mp3");
}

TEST_F(Rings, EndAtTheirTimeLimit) {
    sim::Clock::TakeOver();
    Add("prompt.wav");
    ON_CALL(policy, StartRing).WillByDefault([](int32_t, const std::string&, int32_t* playHandle, bool) {
        return *playHandle = 1, SDKERR_SUCCESS;
    });
    const auto pass = [](std::chrono::milliseconds time) {
        sim::Clock::Advance(time);
        RunOnLogic("expire", [] {});
    };
    EXPECT_CALL(policy, StopRing(1)).Times(0);
    manager.StartRing("prompt", 0, false, 5);
    pass(4999ms);
    testing::Mock::VerifyAndClearExpectations(&policy);
    EXPECT_CALL(policy, StopRing(1));
    pass(1ms);
    testing::Mock::VerifyAndClearExpectations(&policy);

    // The time limit of a prompt does not end the ring that follows it.
    manager.StartRing("prompt", 0, false, 5);
    // The one expected stop belongs to the prompt that the ring replaces. Both have the handle 1,
    // so the prompt's old limit of 5 s, if it still ran, would stop the ring within the 10 s as a
    // second call.
    EXPECT_CALL(policy, StopRing(1)).Times(1);
    manager.StartRing("prompt", 1, false, 0);
    pass(10s);
    testing::Mock::VerifyAndClearExpectations(&policy);
    EXPECT_CALL(policy, StopRing(1));
    manager.StopRingAndIvr();
    manager.StopRingAndIvr();
}

}  // namespace
