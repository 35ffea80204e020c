/*
 * Tests the digital human, a synthetic voice that speaks in place of an interpreter. The tests
 * play the servers: they list interpreters and rooms, whereupon the library asks for a token,
 * opens a link to the speech service and sends it texts. The speech that comes back is checked
 * where it is heard, with Record() for the participants and Play() for the user. Count() adds up
 * calls until ClearCalls(), while Said() and States() give only what is new since they were last
 * asked. Time is simulated, so waits of minutes cost nothing.
 */
#include "conffactory/ConfReconnector.h"
#include "devicemgr/DeviceManager.h"
#include "interpreting_user.h"
#include "nmx_sdk/event_handler.h"
#include "oko_commonlib/base64.h"
#include "qvo/notifications.h"
#include "qvo/service/device_mgr.h"
#include "qvo/service/service.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/nmx.h"
#include "sim/telemetry.h"
#include "support/own_voice.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

// Adds the microphone and the answers of the speech service to the interpreting user. In Heard,
// `own` is sound that the library has left alone: the user's voice in Record(), the conference in
// Play().
class DigitalHuman : public InterpretingUser {
protected:
    // Takes the same public call as the application. The effect comes later on another path, so a
    // test must not look at the microphone before Settle().
    static void MuteMic(bool isMute) {
        qvo_media_set_mic_mute(isMute, tagQvoMicOperatorType{});
        sim::Settle();
    }
    // An open microphone does not mean that the user is heard. While the digital human has it, it
    // is open and Record() still gives silence or speech, but not the user's own voice.
    // OwnVoice::IsHeardIn() tells the difference.
    static bool IsMicOpen() { return DeviceManager::GetInstance().m_micDetail.IsOpen(); }
    /// Sends the answer of the speech service: speech, or an error code.
    void Answer(const char* errorCode, const std::string& speech, int32_t rate = 16000, bool isEnd = true) {
        tagCONFCTRL_S_TTS_VOICE_DATA voice{};
        strcpy(voice.errorCode, errorCode);
        voice.sample_rate = rate;
        voice.is_end = isEnd;
        // string::copy writes no terminator. The one extra byte has to be zero already.
        char* text = sim::NewInner<char>(speech.size() + 1);
        speech.copy(text, speech.size());
        voice.voiceData = text;
        Raise(CONFCTRL_E_EVT_GET_AVATRIX_TTS_VOICE_DATA, voice);
    }
    // Bytes of 1 make samples that are not zero, so speech can be told from silence. At 16000 Hz,
    // 320 bytes are 160 samples of 16 bits, which is one frame of 10 ms.
    static std::string Speech(size_t bytes) { return GLX_BASE64Encode(std::string(bytes, '\1')); }
};

/// The speech is as long as at its own rate, and continuous.
TEST_F(DigitalHuman, SpeaksAtTheRateOfTheConference) {
    TellInterpreters({UserAsInterpreter()});
    Room room = RoomFor(kGerman);
    room.ttsSr = 0;  // the room names none
    TellRooms({room});
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::speakerSpeechRecognitionMode, 1);
    // The library has to see a recorded frame before it can know the rate of the conference. It
    // then asks the speech service for that rate, since the room names none.
    Record(1, 48000);
    Recognise("Hallo");
    const auto text = world.LastCall("tts_text_drive");
    ASSERT_TRUE(text);
    EXPECT_EQ(text->As<tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM>().ttsSr, 48000);
    // Uses up the speech for "Hallo", which would otherwise be counted in the first round below.
    Record(1000, 48000);
    for (const int32_t rate : {8000, 16000, 24000, 44100, 48000, 96000}) {
        SCOPED_TRACE(rate);
        // The size of one frame at this rate. At 44100 Hz these are 441 samples, or 882 bytes, and
        // ten frames have 8820.
        const size_t bytes = static_cast<size_t>(rate / 100) * 2;
        Answer("0", Speech(10 * bytes), rate);
        // Ten frames stay ten frames at every rate. Speech that was not converted would last
        // longer or shorter: ten frames of 8000 Hz would fill less than two at 48000 Hz.
        EXPECT_EQ(Record(15, 48000), (Heard{.silent = 5, .speech = 10}));
    }
}

TEST_F(DigitalHuman, SpeaksForTheInterpreter) {
    StartTask();
    // The request repeats what the room has told. With a wrong project or voice, the service would
    // give a token for something else.
    const auto request = world.LastCall("get_avatrix_tts_token")->As<Room>();
    EXPECT_STREQ(request.zavoProjectId, "project");
    EXPECT_STREQ(request.ttsVoiceAssetId, "voice");
    EXPECT_EQ(request.language, static_cast<int32_t>(kGerman));
    const auto link = world.LastCall("start_tts_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>();
    // The room gives one address. The library has to split it into the host and the port.
    EXPECT_STREQ(link.serverParam.confMngServer.server_addr, "speech.example");
    EXPECT_EQ(link.serverParam.confMngServer.server_port, 8443);
    EXPECT_STREQ(link.projectId, "project");
    EXPECT_TRUE(IsMicOpen());

    conf.Set(&tagCONFCTRL_S_CONF_STATUS::speakerSpeechRecognitionMode, 1);
    EXPECT_EQ(Record(3), (Heard{.silent = 3}));  // the interpreter's own voice is not heard
    EXPECT_EQ(Play(1), (Heard{.own = 1}));
    // The room is German, so a French text must not be spoken.
    Recognise("Bonjour", kFrench);
    Recognise("Hallo");
    EXPECT_THAT(Said(), ElementsAre("Hallo"));
    // The simulated service makes ten frames of speech for each character, so "Hallo" lasts 50.
    EXPECT_EQ(Record(60), (Heard{.silent = 10, .speech = 50}));

    Recognise("Ja");
    EXPECT_THAT(States(), IsEmpty());  // the digital human still speaks
    // "Ja" lasts 20 frames. State 1 is reported only after 500 silent frames, which are 5 s, so
    // 499 are still too few. The ten silent frames after "Hallo" do not count, because the new
    // text has interrupted them.
    Record(20 + 499);
    EXPECT_THAT(States(), IsEmpty());
    Record(1);
    EXPECT_THAT(States(), ElementsAre(1));
    Recognise("Ja");
    sim::Settle();
    const auto report = world.LastCall("report_zavo_job_state")->As<tagCONFCTRL_S_ZAVO_JOB_STATE_PARAM>();
    EXPECT_STREQ(report.zavoRoomId, "room");
    EXPECT_STREQ(report.drivenAccount, "anna");
    EXPECT_EQ(report.language, static_cast<int32_t>(kGerman));
    // A new text ends the pause, and state 0 is reported.
    EXPECT_THAT(States(), ElementsAre(0));

    // Leaving has to close the link, report the pause to the servers, and give the microphone back
    // to the user's own voice.
    qvo_conf_leave_conf();
    EXPECT_EQ(Count("stop_tts_wss"), 1u);
    EXPECT_THAT(States(), ElementsAre(1));
    EXPECT_EQ(Record(1), (Heard{.own = 1}));
}

TEST_F(DigitalHuman, CanBeHeardByTheUserAlone) {
    qvo_media_set_speaker_switch(1);
    // With type 3, the speech goes to the user's speaker. The microphone is not opened, and
    // Record() passes the user's voice unchanged.
    StartTask(3);
    EXPECT_FALSE(IsMicOpen());
    EXPECT_EQ(Record(1), (Heard{.own = 1}));
    application.Heard();

    // The first text is in the language of the digital human, so that one is spoken and shown to
    // the application. The second goes back to the servers as the local subtitle.
    tagCONFCTRL_S_HIS_TEXT_INFO text{.textType = 2,
                                     .firstText = "Guten Tag",
                                     .secondText = "Good day",
                                     .firstLanguage = kGerman,
                                     .secondLanguage = 7};
    Raise(CONFCTRL_E_EVT_RECV_HIS_TEXT_NOTIFY, text);
    const auto report = world.LastCall("report_local_subtitle")->As<tagCONFCTRL_S_LOCAL_SUBTITLE_PARAM>();
    EXPECT_STREQ(report.drivenAccount, "anna");
    EXPECT_STREQ(report.text, "Good day");
    EXPECT_EQ(report.language, 7);
    EXPECT_EQ(report.isDriven, 1);
    EXPECT_THAT(application.Heard(),
                testing::IsSupersetOf({"OnRealTimeSubtitleNotify {}", "OnSubtitleNotify {}"}));
    const auto subtitle = application.Last<QVOSDK::tagSubtitleInfo>();
    EXPECT_STREQ(subtitle.msg, "Guten Tag");
    EXPECT_STREQ(subtitle.sequence, "1");
    EXPECT_EQ(subtitle.language, kGerman);
    const auto line = application.Last<QVOSDK::tagRealTimeSubtitleInfo>();
    EXPECT_EQ(line.isFinal, 1u);
    EXPECT_EQ(line.language, kGerman);
    EXPECT_THAT(Said(), ElementsAre("Guten Tag"));

    // Nine characters at ten frames each.
    EXPECT_EQ(Play(90), (Heard{.speech = 90}));
    qvo_media_set_speaker_switch(0);
    Raise(CONFCTRL_E_EVT_RECV_HIS_TEXT_NOTIFY, text);
    world.ClearCalls();
    // With the speaker switched off, the repeated text is not played. Its 90 frames do not delay
    // the report, and the 500 silent frames count from here.
    EXPECT_EQ(Play(499), (Heard{.silent = 499}));
    EXPECT_THAT(States(), IsEmpty());
    Play(1);
    EXPECT_THAT(States(), ElementsAre(1));

    // A text of type 1 is still reported as a subtitle, but marked as not driven, and it is not
    // spoken.
    text.textType = 1;
    Raise(CONFCTRL_E_EVT_RECV_HIS_TEXT_NOTIFY, text);
    EXPECT_EQ(world.LastCall("report_local_subtitle")->As<tagCONFCTRL_S_LOCAL_SUBTITLE_PARAM>().isDriven, 0);
    EXPECT_THAT(Said(), IsEmpty());
}

TEST_F(DigitalHuman, IsHeardByTheUserWhenTheMicrophoneHasFailed) {
    qvo_media_set_speaker_switch(1);
    StartTask(3);
    // The engine reports an error of the system's sound for the microphone. Speech for the user's
    // own ears must not depend on recording.
    sim::RaiseNmxEvent([](auto& engine) { engine.onLocalAudioSysApiErrNotify({1, 5}); });
    sim::Settle();
    Answer("0", Speech(320));
    EXPECT_EQ(Play(1), (Heard{.speech = 1}));
}

TEST_F(DigitalHuman, SaysEverythingWhileTheComputersSoundIsMixedIn) {
    qvo_media_set_speaker_switch(1);
    qvo_conf_set_audio_mix(1);
    StartTask();
    Answer("0", Speech(3200));  // ten frames
    // All ten frames have to come, one for each recorded frame, although the engine now also
    // handles the sound of the computer.
    EXPECT_EQ(Record(10), (Heard{.speech = 10}));

    // The change of listeners moves the speech from Record() to Play(), with the mixing still
    // switched on.
    StartTask(3);  // heard by the user alone
    Answer("0", Speech(3200));
    EXPECT_EQ(Record(10), (Heard{.own = 10}));
    EXPECT_EQ(Play(10), (Heard{.speech = 10}));
}

/// The mixing begins and ends with a share that has sound.
TEST_F(DigitalHuman, GoesOnSpeakingWhenTheComputersSoundIsMixedIn) {
    StartTask();
    Answer("0", Speech(6400));  // twenty frames
    // Switching on and switching off each happen in the middle of the speech. Ten and ten frames
    // make up all twenty, so neither change drops any.
    for (const uint32_t isMixed : {1, 0}) {
        qvo_conf_set_audio_mix(isMixed);
        sim::Settle();
        EXPECT_EQ(Record(10), (Heard{.speech = 10}));
    }
}

TEST_F(DigitalHuman, SaysSubtitlesOfMainSpeakersWhoseSpeechIsNotRecognised) {
    const sim::Participant ben = conf.Join("Ben");
    // Carl needs an account, because an interpreter is later assigned to him by that name.
    conf.Join("Carl").Set(&tagCONFCTRL_S_PARTICIPANT::accountId, "carl");
    (void)ben;
    qvo_conf_open_subtitle(1);
    StartTask();
    anna.Subtitle("from Anna");
    EXPECT_THAT(Said(), ElementsAre("from Anna"));
    // Ben is a participant like Anna, but the user interprets for Anna.
    sim::Participant(ben).Subtitle("from Ben");
    EXPECT_THAT(Said(), IsEmpty());

    // Anna speaks in the German channel herself. Speaking her words again in German would only
    // double them.
    anna.Set(&tagCONFCTRL_S_PARTICIPANT::speakChannel, kGerman);
    sim::Settle();
    anna.Subtitle("German already");
    EXPECT_THAT(Said(), IsEmpty());
    anna.Set(&tagCONFCTRL_S_PARTICIPANT::speakChannel, 1);
    // With recognition switched on, the text arrives as a recognised text. If the subtitle were
    // spoken too, each sentence would be heard twice.
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::speakerSpeechRecognitionMode, 1);
    sim::Settle();
    anna.Subtitle("recognised");
    EXPECT_THAT(Said(), IsEmpty());
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::speakerSpeechRecognitionMode, 0);

    // An interpreter of type 1 works for all main speakers who have no interpreter of their own. Carl has
    // one.
    Interpreter interpreterOfCarl{.account = "other", .type = 2, .mainSpeakerAccount = "carl"};
    TellInterpreters({UserAsInterpreter(1), interpreterOfCarl});
    // The list also has participants who do not matter here, such as the user, and they are
    // skipped.
    for (sim::Participant person : conf.Participants()) {
        if (person.Name() != "Anna" && person.Name() != "Ben" && person.Name() != "Carl") continue;
        person.Subtitle(person.Name());
    }
    EXPECT_THAT(Said(), ElementsAre("Anna", "Ben"));

    MuteMic(true);
    // Nobody could hear the speech, so the text is not even sent to the service.
    anna.Subtitle("for a closed microphone");
    EXPECT_THAT(Said(), IsEmpty());
}

TEST_F(DigitalHuman, UsesTheRoomOfTheInterpretersLanguage) {
    TellRooms({RoomFor(kGerman)});
    EXPECT_EQ(Count("get_avatrix_tts_token"),
              0u);  // the servers have not told yet for which speaker the user interprets
    // This entry names the right speaker but another account. It must not start a digital human
    // for this user.
    TellInterpreters({{.account = "else", .aiDigitalInfo = "voice", .mainSpeakerAccount = "anna"}});
    EXPECT_EQ(Count("get_avatrix_tts_token"), 0u);
    TellInterpreters({UserAsInterpreter()});
    EXPECT_EQ(Count("get_avatrix_tts_token"), 1u);

    // The German room is still listed and unchanged, so the running link must stay. A second room
    // alone is no reason to restart.
    TellRooms({RoomFor(kGerman), RoomFor(kFrench, "french")});
    EXPECT_EQ(Count("get_avatrix_tts_token"), 1u);
    // A new language needs another room, so the old link is closed and a token for the French
    // project is requested.
    SpeakInto(kFrench);
    EXPECT_EQ(Count("stop_tts_wss"), 1u);
    EXPECT_STREQ(world.LastCall("get_avatrix_tts_token")->As<Room>().zavoProjectId, "french");

    conf.Set(&tagCONFCTRL_S_CONF_STATUS::speakerSpeechRecognitionMode, 1);
    tagCONFCTRL_S_MODIFY_ZAVO_INFO faster{
        .account = "anna", .ttsSpeed = 150, .ttsVolume = -1, .language = kFrench, .digitalId = "voice"};
    Raise(CONFCTRL_E_EVT_MODIFY_ZAVO_INFO_NOTIFY, faster);
    // The first round changes nothing but the speed, so the counts stay at 1 and 2. The second
    // closes the link and opens a new one, which makes 2 and 3. The changed speed has to survive
    // that, although the list of rooms does not contain it.
    for (const bool isReset : {false, true}) {
        if (isReset) Raise(CONFCTRL_E_EVT_RESET_ZAVO_DRIVE_NOTIFY, 0);
        EXPECT_EQ(Count("stop_tts_wss"), isReset ? 2u : 1u);
        EXPECT_EQ(Count("get_avatrix_tts_token"), isReset ? 3u : 2u);
        Recognise("Oui", kFrench);
        EXPECT_EQ(world.LastCall("tts_text_drive")->As<tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM>().ttsSpeed, 150);
    }

    // French is still served by this list. Only the change to German leaves the user without a
    // room, so this closes the link for the third time.
    TellRooms({RoomFor(kFrench, "french")});
    SpeakInto(kGerman);
    EXPECT_EQ(Count("stop_tts_wss"), 3u);
    world.ClearCalls();
    // A reset must not bring back the former room, whose language the user no longer speaks.
    Raise(CONFCTRL_E_EVT_RESET_ZAVO_DRIVE_NOTIFY, 0);
    Recognise("Oui", kFrench);
    EXPECT_THAT(world.Calls("get_avatrix_tts_token"), IsEmpty());
    EXPECT_THAT(Said(), IsEmpty());
    EXPECT_EQ(Record(1), (Heard{.own = 1}));
}

// Neither the interpreter's entry nor the room names a voice here. The user then interprets in
// person, and the microphone passes the user's voice.
TEST_F(DigitalHuman, IsNotStartedWithoutAVoice) {
    Interpreter withoutDigitalHuman = UserAsInterpreter();
    withoutDigitalHuman.aiDigitalInfo[0] = '\0';
    Room withoutVoice = RoomFor(kGerman);
    withoutVoice.ttsVoiceAssetId[0] = '\0';
    TellInterpreters({withoutDigitalHuman});
    TellRooms({withoutVoice});
    EXPECT_EQ(Record(1), (Heard{.own = 1}));
    EXPECT_EQ(Count("get_avatrix_tts_token"), 0u);
}

TEST_F(DigitalHuman, IsStartedAgainWhenOnlyTheLanguageOrTheSpeakerChanges) {
    TellInterpreters({UserAsInterpreter()});
    Room roomForBen = RoomFor(kFrench);
    strcpy(roomForBen.drivenAccount, "ben");
    // The three rooms have the same project and differ only in language or speaker. A comparison
    // of projects would see no change and keep the wrong link.
    TellRooms({RoomFor(kGerman), RoomFor(kFrench), roomForBen});
    SpeakInto(kFrench);
    EXPECT_EQ(world.LastCall("get_avatrix_tts_token")->As<Room>().language, static_cast<int32_t>(kFrench));
    world.ClearCalls();
    Interpreter forBen = UserAsInterpreter();
    strcpy(forBen.mainSpeakerAccount, "ben");
    // The language stays French, and only the main speaker changes. That alone has to lead to
    // exactly one new token.
    TellInterpreters({forBen});
    EXPECT_EQ(Count("get_avatrix_tts_token"), 1u);
    // The speed is set for Ben's room before Ben has joined, and it has to hold for his first
    // text.
    tagCONFCTRL_S_MODIFY_ZAVO_INFO faster{
        .account = "ben", .ttsSpeed = 150, .ttsVolume = -1, .language = kFrench, .digitalId = "voice"};
    Raise(CONFCTRL_E_EVT_MODIFY_ZAVO_INFO_NOTIFY, faster);
    const sim::Participant ben = conf.Join("Ben");
    sim::Participant(ben).Set(&tagCONFCTRL_S_PARTICIPANT::accountId, "ben");
    qvo_conf_open_subtitle(1);
    sim::Settle();
    sim::Participant(ben).Subtitle("Salut");
    sim::Settle();
    EXPECT_EQ(world.LastCall("tts_text_drive")->As<tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM>().ttsSpeed, 150);
}

TEST_F(DigitalHuman, ChangesItsListenersWithTheInterpretersTask) {
    StartTask();
    // No text is spoken in this test, so silence marks the side that the digital human has taken
    // over, and `own` the side that it leaves alone.
    EXPECT_EQ(Record(1), (Heard{.silent = 1}));
    TellInterpreters({UserAsInterpreter(3)});
    EXPECT_FALSE(IsMicOpen());
    EXPECT_EQ(Record(1), (Heard{.own = 1}));
    EXPECT_EQ(Play(1), (Heard{.silent = 1}));
    // The way back from type 3 has to open the microphone again and return the sound of the
    // conference to the user.
    TellInterpreters({UserAsInterpreter(0)});
    EXPECT_TRUE(IsMicOpen());
    EXPECT_EQ(Record(1), (Heard{.silent = 1}));
    EXPECT_EQ(Play(1), (Heard{.own = 1}));
}

/// The host has changed the user's task. The user does not accept the new one, and listens to a language
/// instead. If the digital human kept the microphone, no participant would hear the user.
TEST_F(DigitalHuman, LeavesTheMicrophoneToAUserWhoStopsInterpreting) {
    StartTask();
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
    sim::Settle();
    // Without the confirmation, the digital human still holds the microphone. Only the user's
    // choice to listen, below, releases it.
    EXPECT_EQ(Record(1), (Heard{.silent = 1}));
    tagQvoLanguageChannelParam spanish{.isInterpreter = 0, .listenChannel = kSpanish, .speakChannel = 1};
    EXPECT_EQ(qvo_conf_set_language_channel(&spanish), SDKERR_SUCCESS);
    sim::Settle();
    EXPECT_EQ(Record(1), (Heard{.own = 1}));
}

/// If the digital human kept the microphone, no participant would hear the interpreter.
TEST_F(DigitalHuman, LeavesTheMicrophoneToTheUserInHumanInterpretation) {
    const auto interpretBy = [this](uint32_t type) {
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::simultaneousInterpretationType, type);
        sim::Settle();
    };
    StartTask();
    EXPECT_EQ(Record(1), (Heard{.silent = 1}));
    interpretBy(QVOSDK::SIMULTANEOUS_INTERPRET_HUMAN);
    EXPECT_EQ(Record(1), (Heard{.own = 1}));
    interpretBy(QVOSDK::SIMULTANEOUS_INTERPRET_DIGITAL_HUMAN);
    EXPECT_EQ(Record(1), (Heard{.silent = 1}));

    // The list of interpreters may come before the change.
    interpretBy(QVOSDK::SIMULTANEOUS_INTERPRET_HUMAN);
    TellInterpreters({});
    // The user gets a task and a room while people interpret. The digital human has to wait until
    // the type of interpretation changes, and then begin without another list.
    StartTask();
    EXPECT_EQ(Record(1), (Heard{.own = 1}));
    interpretBy(QVOSDK::SIMULTANEOUS_INTERPRET_DIGITAL_HUMAN);
    EXPECT_EQ(Record(1), (Heard{.silent = 1}));
}

TEST_F(DigitalHuman, OpensTheMicrophoneOnlyWhenTheUserBeginsToInterpret) {
    StartTask();
    EXPECT_TRUE(IsMicOpen());
    MuteMic(true);
    // Three ways in which a running digital human gets a new link: a reset, a German room of
    // another project, and another language. Their order matters, because the last one uses the
    // French room that the second has listed.
    const std::function<void()> restarts[] = {
        [&] { Raise(CONFCTRL_E_EVT_RESET_ZAVO_DRIVE_NOTIFY, 0); },
        [&] {
            TellRooms({RoomFor(kGerman, "other"), RoomFor(kFrench)});
        },
        [&] { SpeakInto(kFrench); },
    };
    for (const auto& restart : restarts) {
        world.ClearCalls();
        restart();
        EXPECT_EQ(Count("start_tts_wss"), 1u);
        // The user has closed the microphone, and a restart in the background must not undo that.
        EXPECT_FALSE(IsMicOpen());
    }
    // Ending the task and beginning a new one counts as a new start, which may open the microphone
    // again.
    TellInterpreters({});
    TellInterpreters({UserAsInterpreter()});
    EXPECT_TRUE(IsMicOpen());
}

/// The microphone cannot be opened while the application has disconnected the sound. If it stayed closed
/// afterwards, no participant would hear the digital human.
TEST_F(DigitalHuman, OpensTheMicrophoneWhenTheUserConnectsTheSound) {
    qvoconflogic::IDeviceMgr& devices = *qvoconflogic::ConfServiceMgr::GetConfService()->GetDeviceMgr();
    devices.SetAudioConnectState(QVOSDK::AUDIO_STATE_DISCONNECTED);
    // The task starts although no sound is connected. The opening of the microphone has to be
    // remembered, not tried once and forgotten.
    StartTask();
    EXPECT_FALSE(IsMicOpen());
    devices.SetAudioConnectState(QVOSDK::AUDIO_STATE_CONNECTED);
    sim::Settle();
    EXPECT_TRUE(IsMicOpen());
}

/// The participants must not hear the phone call, whatever happens to the digital human during it.
TEST_F(DigitalHuman, OpensTheMicrophoneOnlyAfterThePhoneCall) {
    // Sets the status inside OnLogic, as the reconnection below does too, and then waits for the
    // effects.
    const auto call = [](QVOSDK::tagTelCallStatusType status) {
        OnLogic([=] { ConfSDKInterfaceImpl::SetTelCallStatus(status); });
        sim::Settle();
    };
    call(QVOSDK::TEL_CALL_ACTIVE);
    StartTask();
    EXPECT_FALSE(IsMicOpen());
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::isAllowUnmute, 0);  // does not hold for interpreters
    // The end of the call makes up for the opening that was held back.
    call(QVOSDK::TEL_CALL_IDLE);
    EXPECT_TRUE(IsMicOpen());

    call(QVOSDK::TEL_CALL_ACTIVE);
    // The connection breaks during the call, which ends the digital human. The opening that was
    // held back has to be forgotten with it.
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    OutcomesAfter(1s);
    call(QVOSDK::TEL_CALL_IDLE);
    EXPECT_FALSE(IsMicOpen()) << "the participants would hear the user, because the digital human has ended";
}

/// Otherwise the participants would hear the user as soon as the digital human has ended.
TEST_F(DigitalHuman, ClosesTheMicrophoneThatItHasOpened) {
    const auto interpretBy = [this](uint32_t type) {
        conf.Set(&tagCONFCTRL_S_CONF_STATUS::simultaneousInterpretationType, type);
        sim::Settle();
    };
    // `end` takes the digital human away, and `begin` brings it back for the next row. The last
    // row has no way back, so it has to stay the last.
    const struct {
        const char* name;
        std::function<void()> end;
        std::function<void()> begin;
    } kEnds[] = {
        {"the conference is interpreted without digital humans",
         [&] { interpretBy(QVOSDK::SIMULTANEOUS_INTERPRET_HUMAN); },
         [&] { interpretBy(QVOSDK::SIMULTANEOUS_INTERPRET_DIGITAL_HUMAN); }},
        {"the user is no longer listed as an interpreter", [&] { TellInterpreters({}); },
         [&] { TellInterpreters({UserAsInterpreter()}); }},
        {"the servers list no room any more", [&] { TellRooms({}); }, [&] { TellRooms({RoomFor(kGerman)}); }},
        {"no room has the user's language", [&] { SpeakInto(kFrench); }, [&] { SpeakInto(kGerman); }},
        {"the connection breaks",
         [] {
             OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
             sim::Settle();
         },
         [] {}},
    };
    StartTask();
    for (const auto& [name, end, begin] : kEnds) {
        SCOPED_TRACE(name);
        // Also checks that `begin` of the row before has opened the microphone again. Otherwise
        // the check after `end` would prove nothing.
        EXPECT_TRUE(IsMicOpen());
        end();
        EXPECT_FALSE(IsMicOpen());
        begin();
    }
}

/// Only the NMX engine lets a digital human speak in place of the user. The servers offer one on the other
/// engine too.
TEST_F(DigitalHuman, OpensNoMicrophoneOnTheRtcEngine) {
    // The engine belongs to the conference, so the test has to leave and join another one.
    qvo_conf_leave_conf();
    OutcomesAfter(1s);
    conf = world.AddConference(
        {.engine = sim::MediaEngine::Rtc, .interpretation = {"German", "French", "Spanish"}});
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::simultaneousInterpretationType,
             QVOSDK::SIMULTANEOUS_INTERPRET_DIGITAL_HUMAN);
    Join(conf.Id());
    OutcomesAfter(5s);
    Interpret();
    constexpr uint32_t kBothChanged = 2;
    // On this engine, the test itself raises the event which says that the change of channels has
    // succeeded.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT, 0, kBothChanged,
                            tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT{.secondChannel = kGerman});
    sim::Settle();
    StartTask();
    // Both checks are needed: the microphone is closed, and the user's voice does not reach the
    // conference in another way.
    EXPECT_FALSE(IsMicOpen());
    EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
}

/// The engine refuses to close the microphone that the library has opened for the digital human.
TEST_F(DigitalHuman, KeepsTheUserSilentUntilTheMicrophoneIsClosed) {
    const auto rejoin = [] {
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        sim::Settle();
    };
    // Each row is tried twice, once with a microphone that the library has opened and once with
    // one that the user has opened, so there are eighteen rounds.
    const struct {
        const char* name;
        std::function<void()> end;
        bool closesMic = false;  // also if the user has opened it
    } kEnds[] = {
        {"people interpret again",
         [&] {
             conf.Set(&tagCONFCTRL_S_CONF_STATUS::simultaneousInterpretationType,
                      QVOSDK::SIMULTANEOUS_INTERPRET_HUMAN);
         }},
        {"the user has no digital human any more", [&] { TellInterpreters({}); }},
        {"there is no room any more", [&] { TellRooms({}); }},
        {"no room has the language", [&] { SpeakInto(kFrench); }},
        {"only the user hears it", [&] { TellInterpreters({UserAsInterpreter(3)}); }, true},
        {"the user listens instead",
         [&] {
             conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::hasConfirm, 0);
             sim::Settle();
             tagQvoLanguageChannelParam spanish{
                 .isInterpreter = 0, .listenChannel = kSpanish, .speakChannel = 1};
             qvo_conf_set_language_channel(&spanish);
         }},
        {"a break", rejoin},
        {"a break right after the end",
         [&] {
             TellInterpreters({});
             rejoin();
         }},
        {"another media room right after the end",
         [&] {
             TellInterpreters({});
             conf.RejoinMedia(1);
         }},
    };
    for (const bool isOpenedByUser : {false, true}) {
        for (const auto& [name, end, closesMic] : kEnds) {
            SCOPED_TRACE(name);
            conf.Set(&tagCONFCTRL_S_CONF_STATUS::simultaneousInterpretationType,
                     QVOSDK::SIMULTANEOUS_INTERPRET_DIGITAL_HUMAN);
            sim::Settle();
            Interpret();
            if (isOpenedByUser) MuteMic(false);
            StartTask();
            EXPECT_TRUE(IsMicOpen());
            EXPECT_FALSE(OwnVoice::IsHeardIn(conf));
            // The first attempt to turn the recording down fails with error 5. Until a later
            // attempt succeeds, the library has to keep the user silent by other means.
            if (!isOpenedByUser) world.RefuseNext("adjustRecordingVolume 0", 5);
            end();
            sim::Settle();
            // The user is heard only if the user had opened the microphone and this end leaves it
            // open. For the rows without `closesMic`, the user's own choice counts.
            EXPECT_EQ(OwnVoice::IsHeardIn(conf), isOpenedByUser && !closesMic);
            MuteMic(false);
            EXPECT_TRUE(OwnVoice::IsHeardIn(conf)) << "opened by the user";
            // An attempt to close the microphone may still be pending from the refusal. It must
            // not close what the user has opened in the meantime.
            OutcomesAfter(15s);
            EXPECT_TRUE(OwnVoice::IsHeardIn(conf));

            // Each round gets a fresh meeting, so that neither the state of the microphone nor a
            // list from the last round has an effect.
            qvo_conf_leave_conf();
            OutcomesAfter(1s);
            Join(conf.Id());
            OutcomesAfter(5s);
        }
    }
}

/// Otherwise the next call would be accepted with an open microphone.
TEST_F(DigitalHuman, ClosesTheMicrophoneAtTheEndOfTheConference) {
    StartTask();
    EXPECT_TRUE(IsMicOpen());
    // Here the conference ends by itself. The user does not leave, so the library has to clean up
    // without a call from the application.
    conf.End();
    OutcomesAfter(1s);
    EXPECT_FALSE(IsMicOpen());
}

TEST_F(DigitalHuman, LeavesTheMicrophoneOpenThatTheUserHasOpened) {
    // The user may open the microphone before the digital human starts or while it runs. In both
    // cases it belongs to the user afterwards, and the end of the task must not close it.
    for (const bool isOpenedBefore : {true, false}) {
        SCOPED_TRACE(isOpenedBefore);
        MuteMic(!isOpenedBefore);
        StartTask();
        if (!isOpenedBefore) MuteMic(false);
        EXPECT_TRUE(IsMicOpen());
        TellInterpreters({});
        EXPECT_TRUE(IsMicOpen());
    }
}

/// While the user changes the language, the participants must not hear the user's voice.
TEST_F(DigitalHuman, KeepsTheMicrophoneWhenItChangesTheRoom) {
    TellInterpreters({UserAsInterpreter()});
    TellRooms({RoomFor(kGerman), RoomFor(kFrench, "french")});
    // Drops the earlier notifications, so that the check below sees only those of the change.
    application.Heard();
    SpeakInto(kFrench);
    EXPECT_EQ(Record(1), (Heard{.silent = 1}));
    // Closing and opening again would also give silence at the end, but the application would be
    // told twice and the user's voice could slip through in between.
    EXPECT_THAT(application.Heard(),
                testing::Not(testing::Contains(testing::StartsWith("OnMicStateNotify"))));
}

/// The servers list the user as an interpreter, but the user has not agreed to that.
TEST_F(DigitalHuman, OpensNoMicrophoneBeforeTheUserAgreesToInterpret) {
    qvo_conf_leave_conf();
    OutcomesAfter(1s);
    Join(conf.Id());
    OutcomesAfter(5s);
    sim::Participant user = conf.User();
    user.Set(&tagCONFCTRL_S_PARTICIPANT::accountId, "me");
    user.Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 1);
    EXPECT_EQ(oko_confctrl_interpreter_confirm(user.Handle(), 1), 0);
    sim::Settle();
    SpeakInto(kGerman);
    StartTask();
    // The link may be prepared in advance. Only the microphone has to wait for the user's consent.
    EXPECT_EQ(Count("start_tts_wss"), 1u);
    EXPECT_FALSE(IsMicOpen());
}

/// After a break, the servers name the interpreters before the first list of participants comes, which has
/// the user's account.
TEST_F(DigitalHuman, IsStartedAgainAfterABreak) {
    StartTask();
    world.ClearCalls();
    // With this delay, the steps of the rejoining are spread over time, and the loop below can act
    // between them in steps of 1 ms.
    world.SetNetwork({.delay = 10ms});
    OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
    for (bool isTold = false; Count("subscribe_conf_info") == 0;) {
        EXPECT_FALSE(IsMicOpen());
        // The user's record is written in each step, because the servers have to have it complete
        // before the library subscribes to the participants.
        sim::Participant user = conf.User();
        tagCONFCTRL_S_PARTICIPANT record = user.Record();
        CopyText(record.accountId, "me");
        record.isInterpreter = record.hasConfirm = 1;
        user.SetRecord(record);
        // exchange makes sure that the list is sent only once, in the first step in which the user
        // is present again. Repeated lists would hide a library that forgets the early one.
        if (user.IsPresent() && !std::exchange(isTold, true)) TellInterpreters({UserAsInterpreter()});
        OutcomesAfter(1ms);
    }
    OutcomesAfter(1s);
    OutcomesAfter(1s);
    // The early list has to lead to one link. None would mean that the list was lost, and two that
    // it was handled twice.
    EXPECT_EQ(Count("start_tts_wss"), 1u);
    EXPECT_TRUE(IsMicOpen());
}

/// The connection breaks, and the servers list the user as an interpreter again at once.
TEST_F(DigitalHuman, LeavesTheMicrophoneAsTheUserSetItAfterABreak) {
    for (const int32_t type : {0, 3}) {
        TellInterpreters({});
        StartTask(type);
        // Turns the microphone to the opposite of what the task has set. Type 0 has opened it, so
        // the user closes it; type 3 has left it closed, so the user opens it.
        MuteMic(IsMicOpen());
        const bool wasOpen = IsMicOpen();
        world.ClearCalls();
        world.SetNetwork({.delay = 10ms});
        OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
        while (Count("subscribe_conf_info") == 0) {
            sim::Participant user = conf.User();
            tagCONFCTRL_S_PARTICIPANT record = user.Record();
            CopyText(record.accountId, "me");
            record.isInterpreter = record.hasConfirm = 1;
            user.SetRecord(record);
            // The library may learn only later which participant the user is.
            TellInterpreters({UserAsInterpreter(type)});
            OutcomesAfter(1ms);
        }
        OutcomesAfter(1s);
        // The next round sets up its task without delays again.
        world.SetNetwork({.delay = 0ms});
        StartTask(type);
        EXPECT_EQ(Count("start_tts_wss"), 1u);
        // The restart after the break looks like a new task, but it must not override the user's
        // choice.
        EXPECT_EQ(IsMicOpen(), wasOpen);
    }
}

TEST_F(DigitalHuman, IsStartedAgainAfterAFailure) {
    world.FailNext("get_avatrix_tts_token", 7);
    StartTask();
    // Without a token there is nobody to speak, so the microphone is not opened until the second
    // attempt succeeds after 60 s.
    EXPECT_FALSE(IsMicOpen());
    OutcomesAfter(60s);
    EXPECT_TRUE(IsMicOpen());
    // A broken link and a rejected token (401) are tried again after 1 s. The other errors wait 60
    // s.
    const struct {
        std::function<void()> fail;
        std::chrono::seconds delay;
    } kFailures[] = {
        {[&] { sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_TTS_WEBSOCKT_STATUS_NOTIFY, 5, 1); }, 1s},
        {[&] { Answer("401", ""); }, 1s},
        {[&] { Answer("500", ""); }, 60s},
        {[&] { Answer("0", "no base64!"); }, 60s},
        {[&] { Raise(CONFCTRL_E_EVT_GET_AVATRIX_TTS_TOKEN, '\0'); }, 60s},
        {[&] { sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_GET_AVATRIX_TTS_TOKEN, 7); }, 60s},
    };
    for (const auto& [fail, delay] : kFailures) {
        // Speech that arrives ends the series of failures. Without it, these rounds would add up,
        // and after three failures in a row the library gives up.
        Answer("0", Speech(320));
        world.ClearCalls();
        fail();
        // The same failure may be reported twice. The link must be closed once and only one
        // restart be planned.
        fail();
        EXPECT_EQ(Count("stop_tts_wss"), 1u);
        // Checks the delay to the millisecond: nothing after 999 ms for a delay of 1 s, and the
        // request 1 ms later.
        sim::Clock::Advance(delay - 1ms);
        EXPECT_EQ(Count("get_avatrix_tts_token"), 0u);
        sim::Clock::Advance(1ms);
        EXPECT_EQ(Count("get_avatrix_tts_token"), 1u);
        EXPECT_EQ(Count("start_tts_wss"), 1u);
    }
    // The user closes the microphone before the last failure, and the restart has to leave it
    // closed.
    MuteMic(true);
    kFailures[0].fail();
    EXPECT_THAT(OutcomesAfter(1s), IsEmpty());
    EXPECT_FALSE(IsMicOpen());
}

TEST_F(DigitalHuman, IsStartedAgainAfterARefusal) {
    // Here the call itself returns an error, so no answer will ever come. The first attempt ends
    // at the token, the second after 60 s at the link, and the third after another 60 s succeeds.
    world.RefuseNext("get_avatrix_tts_token", 5);
    StartTask();
    world.RefuseNext("start_tts_wss", 5);
    OutcomesAfter(60s);
    world.ClearCalls();
    OutcomesAfter(60s);
    EXPECT_EQ(Count("start_tts_wss"), 1u);
}

TEST_F(DigitalHuman, IsStartedAgainWhenTheServersDoNotAnswer) {
    world.LoseNext("get_avatrix_tts_token");
    world.LoseNext("start_tts_wss");
    StartTask();
    // A request without an answer is given up after 30 s, and the next attempt follows 60 s later.
    // The lost token and then the lost link each cost 90 s.
    OutcomesAfter(30s);
    EXPECT_EQ(Count("start_tts_wss"), 0u);
    OutcomesAfter(60s);
    EXPECT_EQ(Count("start_tts_wss"), 1u);
    OutcomesAfter(30s);
    OutcomesAfter(60s);
    EXPECT_EQ(Count("start_tts_wss"), 2u);
    world.ClearCalls();
    // Once the link works, no timer of the earlier attempts may fire any more.
    OutcomesAfter(10min);
    EXPECT_EQ(Count("get_avatrix_tts_token"), 0u);
}

/// The speech service may become reachable later, but the library does not wait for that without a limit.
TEST_F(DigitalHuman, IsStartedAgainWhenTheSpeechServiceCannotBeReached) {
    world.FailNext("start_tts_wss", 7);
    StartTask();
    OutcomesAfter(30s);
    OutcomesAfter(60s);
    EXPECT_EQ(Count("start_tts_wss"), 2u);

    // Status 0 tells that the link works, and 7 that it does not.
    const auto tellLink = [](uint32_t status) {
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_TTS_WEBSOCKT_STATUS_NOTIFY, status);
    };
    tellLink(7);
    // The link recovers by itself, so the restart that was planned for the 7 is dropped. The next
    // 7 stays, and leads to a new link after 30 s and 60 s.
    tellLink(0);
    OutcomesAfter(90s);
    EXPECT_EQ(Count("start_tts_wss"), 2u);
    tellLink(7);
    OutcomesAfter(30s);
    OutcomesAfter(60s);
    EXPECT_EQ(Count("start_tts_wss"), 3u);
}

/// The library has closed the link before it was ready. The token is still valid.
TEST_F(DigitalHuman, IsStartedAgainWhenTheSpeechServiceAnswersTooLate) {
    // 35 s is longer than the 30 s that the library waits. The late token is still used at once,
    // which gives the first link.
    world.DelayNext("get_avatrix_tts_token", 35s);
    world.DelayNext("start_tts_wss", 35s);
    StartTask();
    OutcomesAfter(30s);
    OutcomesAfter(5s);
    EXPECT_EQ(Count("start_tts_wss"), 1u);
    OutcomesAfter(30s);
    OutcomesAfter(5s);
    EXPECT_EQ(Count("get_avatrix_tts_token"), 1u);
    // The link was requested at 35 s and given up at 65 s. 60 s later, at 125 s, comes the next
    // attempt: 30 + 5 + 30 + 5 + 55.
    OutcomesAfter(55s);
    EXPECT_EQ(Count("start_tts_wss"), 2u);
    OutcomesAfter(10min);
    EXPECT_EQ(Count("start_tts_wss"), 2u);
}

/// A firewall may let the conference through, but not the link to the speech service. The user has to know
/// that no participant hears the translation.
TEST_F(DigitalHuman, LeavesTheInterpretationToTheUserWithoutTheSpeechService) {
    const auto tenMinutes = [this] {
        // Small steps, because each attempt sets the timer for the next one only when it has
        // failed.
        for (int i = 0; i < 20; ++i) OutcomesAfter(30s);
    };
    const struct {
        const char* what;
        std::function<void()> fail;
    } kFailures[] = {
        {"no link", [&] { world.FailNext("start_tts_wss", 7); }},
        {"refused link", [&] { world.RefuseNext("start_tts_wss", 5); }},
        {"no token", [&] { world.LoseNext("get_avatrix_tts_token"); }},
        {"error", [&] { world.FailNext("get_avatrix_tts_token", 7); }},
    };
    for (const auto& [what, fail] : kFailures) {
        for (const bool isMicOpenedByUser : {false, true}) {
            SCOPED_TRACE(what);
            MuteMic(!isMicOpenedByUser);
            // Three failures in a row are the limit. The count of three tokens below shows that no
            // fourth attempt follows in ten minutes.
            for (int i = 0; i < 3; ++i) fail();
            world.ClearCalls();
            StartTask();
            tenMinutes();
            EXPECT_EQ(Count("get_avatrix_tts_token"), 3u);
            // Closed even if the user had opened it before. The user believed that the digital
            // human was heard, and has to decide anew to be heard in person.
            EXPECT_FALSE(IsMicOpen());
            MuteMic(false);
            EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
            // After a break, the servers send the same task again. It must not give the microphone
            // back to a digital human that cannot speak.
            OnLogic([] { ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_HEARTBEAT); });
            OutcomesAfter(5s);
            StartTask();
            EXPECT_TRUE(OwnVoice::IsHeardIn(conf)) << "after a break";

            // The next task may have a digital human again.
            conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
            sim::Settle();
            Interpret();
            StartTask();
            EXPECT_EQ(Record(1), (Heard{.silent = 1}));
            TellInterpreters({});
            TellRooms({});
        }
    }
}

TEST_F(DigitalHuman, ReportsThatTheSpeechServiceCannotBeReached) {
    for (int i = 0; i < 3; ++i) world.FailNext("start_tts_wss", 7);
    StartTask();
    std::vector<std::string> heard;
    // The notifications come at different attempts, so they are collected over the ten minutes.
    for (int i = 0; i < 20; ++i) {
        sim::Settle();
        sim::Clock::Advance(30s);
        sim::Settle();
        std::ranges::copy(application.Heard(), std::back_inserter(heard));
    }
    // The application learns of it in two ways: the microphone is reported as closed, and the
    // interpretation as failed with its own error code.
    EXPECT_THAT(heard,
                testing::IsSupersetOf({"OnMicStateNotify 0", "OnInterpreterConfirmResult 420000008 "}));
}

/// A new link alone does not mean that the service works.
TEST_F(DigitalHuman, LeavesTheInterpretationToTheUserIfNoTextIsSpoken) {
    StartTask();
    for (int i = 0; i < 3; ++i) {
        // In each of the three rounds the digital human has started again and holds the
        // microphone. Token and link succeed, so only the failed texts can count here.
        EXPECT_EQ(Record(1), (Heard{.silent = 1}));
        Recognise("Hallo");
        Answer("500", "");
        // 90 s are enough for the restart, which follows 60 s after an error of this kind.
        for (int j = 0; j < 3; ++j) OutcomesAfter(30s);
    }
    MuteMic(false);
    EXPECT_TRUE(OwnVoice::IsHeardIn(conf));
}

/// Without a link to the speech service, an interpreter who only listens hears the conference.
TEST_F(DigitalHuman, LetsTheUserHearTheConferenceWithoutTheSpeechService) {
    const auto tellLink = [](uint32_t status) {
        sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_TTS_WEBSOCKT_STATUS_NOTIFY, status);
        sim::Settle();
    };
    qvo_media_set_speaker_switch(1);
    world.FailNext("start_tts_wss", 7);
    StartTask(3);
    // Without a link, silence would leave the user with nothing to hear. As soon as the link
    // works, the digital human takes over the speaker.
    EXPECT_EQ(Play(1), (Heard{.own = 1}));
    tellLink(0);
    EXPECT_EQ(Play(1), (Heard{.silent = 1}));
    Answer("0", Speech(3200));  // ten frames
    tellLink(7);
    EXPECT_EQ(Play(11), (Heard{.silent = 1, .speech = 10})) << "the speech that has come is heard";
    // The conference returns only after the 500 silent frames that also end a speech elsewhere,
    // and not in the middle of it.
    Play(500);
    sim::Settle();
    EXPECT_EQ(Play(1), (Heard{.own = 1}));
}

TEST_F(DigitalHuman, UsesPort443WhenTheAddressHasNoPort) {
    Room room = RoomFor(kGerman);
    // 443 is the usual port of wss. The path after the host must not end up in the server's
    // address.
    strcpy(room.ttsAddress, "wss://speech.example/tts");
    TellInterpreters({UserAsInterpreter()});
    TellRooms({room});
    const auto link = world.LastCall("start_tts_wss")->As<tagCONFCTRL_S_START_WSS_PARAM>();
    EXPECT_STREQ(link.serverParam.confMngServer.server_addr, "speech.example");
    EXPECT_EQ(link.serverParam.confMngServer.server_port, 443);
}

TEST_F(DigitalHuman, NeedsANewRoomInTheNextConference) {
    StartTask();
    qvo_conf_leave_conf();
    OutcomesAfter(1s);
    Join(conf.Id());
    OutcomesAfter(5s);
    Interpret();
    // The interpreters are listed first. If the library had kept the room of the last conference,
    // it would already open a link here.
    TellInterpreters({UserAsInterpreter()});
    EXPECT_EQ(Count("start_tts_wss"), 0u);
    TellRooms({RoomFor(kGerman)});
    EXPECT_EQ(Count("start_tts_wss"), 1u);
}

TEST_F(DigitalHuman, ReportsItsEndWhenTheUserStopsInterpreting) {
    const std::string method = "OnVirtualHumanDriveStateChanged";
    // Other notifications arrive at the same time, so only those of the method in question are
    // kept.
    const auto heard = [&] {
        sim::Settle();
        std::vector<std::string> reports = application.Heard();
        std::erase_if(reports, [&](const std::string& report) { return !report.starts_with(method); });
        return reports;
    };
    // Tells the library that one virtual human speaks German. The application has to hear of that,
    // and also of the end, for which the servers send no list.
    const auto drive = [&] {
        auto* item = sim::NewInner<tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_ITEM>(1);
        item->language = kGerman;
        Raise(CONFCTRL_E_EVT_VIRTUAL_HUMAN_DRIVE_INFO, tagCONFCTRL_S_VIRTUAL_HUMAN_DRIVE_LIST{1, item});
        return heard();
    };
    EXPECT_THAT(drive(), ElementsAre(method + " 1"));
    conf.User().Set(&tagCONFCTRL_S_PARTICIPANT::isInterpreter, 0);
    EXPECT_THAT(heard(), ElementsAre(method + " 0"));

    Interpret();
    EXPECT_THAT(drive(), ElementsAre(method + " 1"));
    // Leaving is the second way to end, and the application must be told here as well.
    qvo_conf_leave_conf();
    EXPECT_THAT(heard(), ElementsAre(method + " 0"));
}

TEST_F(DigitalHuman, IgnoresAnswersAfterTheUserHasLeft) {
    // The token comes when the user has left.
    world.DelayNext("get_avatrix_tts_token", 5s);
    StartTask();
    qvo_conf_leave_conf();
    sim::Settle();
    sim::Clock::Advance(5s);
    EXPECT_EQ(Count("start_tts_wss"), 0u);

    // A lost link, a rejected token and some speech, which would each have an effect in a running
    // task. After the user has left, they have to be ignored.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_TTS_WEBSOCKT_STATUS_NOTIFY, 5, 1);
    Answer("401", "");
    Answer("0", Speech(3200));
    world.ClearCalls();
    // 60 s is the longest pause before a restart, so a restart planned by mistake would show up.
    sim::Clock::Advance(60s);
    EXPECT_EQ(Count("get_avatrix_tts_token"), 0u);
    EXPECT_THAT(States(), IsEmpty());
}

TEST_F(DigitalHuman, IsNotStartedAgainAfterItsEnd) {
    // The failure plans another attempt in 60 s. The end of the digital interpretation has to
    // cancel it.
    world.FailNext("get_avatrix_tts_token", 7);
    StartTask();
    conf.Set(&tagCONFCTRL_S_CONF_STATUS::simultaneousInterpretationType, 0);
    TellRooms({});
    world.ClearCalls();
    OutcomesAfter(60s);
    EXPECT_EQ(Count("get_avatrix_tts_token"), 0u);
}

TEST_F(DigitalHuman, PutsSpeechTogetherFromFragments) {
    StartTask();
    Answer("0", Speech(330), 16000, false);  // a frame has 320 bytes
    // 330 + 309 = 639 bytes are one frame and 319 bytes. One more byte below completes the second
    // frame.
    Answer("0", Speech(309), 16000, false);
    EXPECT_EQ(Record(2), (Heard{.silent = 1, .speech = 1}));
    Answer("0", Speech(1), 16000, false);
    EXPECT_EQ(Record(2), (Heard{.silent = 1, .speech = 1}));
    // A single byte, but marked as the end of the text. The rest is then filled up to a whole
    // frame and not kept back.
    Answer("0", Speech(1));
    EXPECT_EQ(Record(2), (Heard{.silent = 1, .speech = 1}));

    Answer("0", Speech(330), 16000, false);
    // The rate changes in the middle. The ten bytes left of the old rate are dropped, so there are
    // two frames of speech and not three.
    Answer("0", Speech(960), 48000);
    EXPECT_EQ(Record(1), (Heard{.speech = 1}));
    EXPECT_EQ(Record(2), (Heard{.silent = 1, .speech = 1}));
    // None of these rates may give any sound. 7999 lies just below the lowest rate that the first
    // test uses, and 0 and 99 would give frames without samples.
    for (const int32_t rate : {0, 99, -16000, 7999, 192001, INT32_MAX}) Answer("0", Speech(640), rate);
    EXPECT_EQ(Record(1), (Heard{.silent = 1}));

    Answer("0", Speech(3200));
    // Closing the microphone discards the ten waiting frames. Otherwise an old sentence would be
    // heard after the opening.
    MuteMic(true);
    MuteMic(false);
    EXPECT_EQ(Record(1), (Heard{.silent = 1}));
}

/// Otherwise half a sample of the old text would turn the next text into noise.
TEST_F(DigitalHuman, DropsTheRestOfATextThatWasCutOff) {
    StartTask();
    const std::function<void()> cuts[] = {
        [] {
            MuteMic(true);
            MuteMic(false);
        },
        [&] { Raise(CONFCTRL_E_EVT_RESET_ZAVO_DRIVE_NOTIFY, 0); },
    };
    for (const auto& cut : cuts) {
        // 11 bytes are five samples and a half. If they stayed, each sample of the next text would
        // be put together from halves of two.
        Answer("0", Speech(11), 16000, false);
        cut();
        Answer("0", Speech(320));
        // Exactly one frame of speech, so nothing is left over from the 11 bytes.
        EXPECT_EQ(Record(2), (Heard{.silent = 1, .speech = 1}));
    }
}

TEST_F(DigitalHuman, NeverMakesTheMediaEngineWait) {
    StartTask();
    OnLogic([&] {
        // The engine's thread records and plays while OnLogic is still busy waiting for it. If
        // Record() or Play() needed that work to finish first, both would wait for each other, and
        // the test would hang instead of failing.
        std::thread engine([] {
            Record(1000);
            Play(1000);
        });
        engine.join();
    });
}

}  // namespace
