// Report functions that decide by themselves whether the application is told something, and what.

#include <gmock/gmock.h>

#include <thread>

#include "conffactory/IConfFactory.h"
#include "msgcenter/InternalMsgIds.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgTable.h"
#include "nmx_sdk/stats.h"
#include "oko_cfg.h"
#include "oko_httptrans.h"
#include "people/P2PConfRecord.h"
#include "people/SignatureInfo.h"
#include "people/SortedContainer.h"
#include "process/ConfFollower.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/capi/media_records.h"
#include "qvo/login_events.h"
#include "qvo/private_records.h"
#include "qvo/sdk/join_records.h"
#include "qvo/sdk/waiting_room.h"
#include "qvo_utils/public_util.h"
#include "sim/clock.h"
#include "support/application.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConfEventNotifier.h"
#include "told/JoinReports.h"
#include "told/Told.h"

namespace {

using qvoconflogic::CallbackToQvosdkHelper;
using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::chrono_literals;

// Each test calls report functions directly and compares what the application hears. Fields that
// the recorded texts do not show are read from the last record of their type.
class SingleReports : public testing::Test {
protected:
    // Runs f on the logic thread and returns the texts recorded since the last call of Heard().
    // Calls whose result is ignored serve to prepare a state and drop its texts.
    template <class F>
    std::vector<std::string> HeardAfter(F f) {
        RunOnLogic("test", f);
        return application.Heard();
    }

    Application application;
};

// A null text stands for a call that must stay silent. An unknown code does not always mean
// silence: stop reason 12 still produces the event, with an empty reason.
TEST_F(SingleReports, MeetingEventsAreShortTexts) {
    // In NotifyLiveStream the first argument is a failure code and the second picks the action.
    // With 9 and 1 the status is "start_fail", and with 9 and the unknown action 5 just the suffix
    // "_fail" is left.
    const struct {
        const char* text;
        std::function<void()> tell;
    } kCases[] = {
        {R"({"event":"meeting_status","status":"audio_mutedAll"})",
         [] { ConfEventNotifier::NotifyMuteAllState(1); }},
        {R"({"event":"record","reason":"disk_space_not_enough","status":"stop","type":"local"})",
         [] { ConfEventNotifier::NotifyLocalRecordStop(3); }},
        {R"({"event":"record","reason":"","status":"stop","type":"local"})",
         [] { ConfEventNotifier::NotifyLocalRecordStop(12); }},
        {R"({"event":"record","status":"","type":"local"})",
         [] { ConfEventNotifier::NotifyLocalRecordState(7); }},
        {nullptr, [] { ConfEventNotifier::NotifyLocalRecordState(1); }},
        {R"({"event":"live_stream","status":"start_fail"})",
         [] { ConfEventNotifier::NotifyLiveStream(9, 1); }},
        {R"({"event":"live_stream","status":"_fail"})", [] { ConfEventNotifier::NotifyLiveStream(9, 5); }},
        {R"({"event":"meeting_status","status":""})", [] { ConfEventNotifier::NotifyCloudLiveState(2); }},
        {R"({"event":"host_change"})", [] { ConfEventNotifier::NotifyHostChange(1); }},
        {nullptr, [] { ConfEventNotifier::NotifyHostChange(2); }},
        {nullptr, [] { ConfEventNotifier::NotifyWaitingState(2); }},
        {nullptr, [] { ConfEventNotifier::NotifyWaitingState(0xFFFFFFFF); }},
        {nullptr, [] { ConfEventNotifier::NotifyCaptions(7, 0); }},
    };
    for (const auto& [text, tell] : kCases) {
        const auto heard = HeardAfter(tell);
        if (text) {
            EXPECT_THAT(heard, ElementsAre(std::string("OnConfEventInfoNotify ") + text));
        } else {
            EXPECT_THAT(heard, IsEmpty());
        }
    }
}

// The interval runs from the last reported request, not from the last one that arrived. The
// request after 9 s is dropped, and the one after 11 s is reported although it comes just 2 s
// after the dropped one.
TEST_F(SingleReports, AnnotationRequestsAreReportedAtMostEveryTenSeconds) {
    sim::Clock::TakeOver();
    const auto ask = [&] {
        return HeardAfter(&CallbackToQvosdkHelper::OnRecvRequestAnnotationNotify).size();
    };
    EXPECT_EQ(ask(), 1u);
    sim::Clock::Advance(9s);
    EXPECT_EQ(ask(), 0u);
    sim::Clock::Advance(2s);
    EXPECT_EQ(ask(), 1u);
    HeardAfter([] {
        CallbackToQvosdkHelper::OnSharingStateNotify(1);
    });  // the user annotates now, so a new request counts
    EXPECT_EQ(ask(), 1u);
}

// Starting a broadcast for user 8 ends the roll call of user 7. Both changes are reported, the
// broadcast first, and the roll call record then says that no roll call is running.
TEST_F(SingleReports, RollCallAndBroadcastEndEachOther) {
    HeardAfter([] { CallbackToQvosdkHelper::OnRollCallInfoChanged(1, 7, 0); });
    EXPECT_THAT(HeardAfter([] { CallbackToQvosdkHelper::OnBroadcastInfoChanged(1, 8, 0); }),
                ElementsAre("OnConfBroadcastInfoChanged {}", "OnConfRollCallInfoChanged {}"));
    EXPECT_EQ(application.Last<tagRollCallInfo>().isRollCalling, 0u);
    EXPECT_EQ(RunOnLogic("test", &CallbackToQvosdkHelper::GetConfBroadcastInfo).userId, 8u);
}

// While a forced start is waiting for its answer, the end of the old pairing is reported as the
// result of that start. This uses up the request, so the second end is reported as an ordinary
// one.
TEST_F(SingleReports, EndOfAPairingAnswersTheWaitingStart) {
    const auto end = [&] { return HeardAfter([] { CallbackToQvosdkHelper::OnEndQrCodePairResult(0); }); };
    Asked& asked = CallbackToQvosdkHelper::GetAsked();
    asked.isQrCodePairStarted = asked.isQrCodePairForced = true;
    EXPECT_THAT(end(), ElementsAre(testing::StartsWith("OnStartQrCodePairForceResult")));
    EXPECT_THAT(end(), ElementsAre("OnEndQrCodePairResult 0 "));
}

/// The client opens these addresses.
TEST_F(SingleReports, OnlyHttpsAddressesAreReported) {
    // The scheme is compared without regard to case, and the address is passed on as it was sent.
    // Any other address here is replaced by an empty text, including "https" without the rest of
    // the prefix. The report itself is still sent.
    const std::pair<const char*, const char*> kCases[] = {
        {"https://vote.qvo.example/7", "https://vote.qvo.example/7"},
        {"HTTPS://vote.qvo.example/7", "HTTPS://vote.qvo.example/7"},
        {"file:///home/user/notes", ""},
        {"http://vote.qvo.example/7", ""},
        {"https", ""},
    };
    for (const auto& [sent, told] : kCases) {
        tagQvoVoteInfo vote{};
        strcpy(vote.voteUrl, sent);
        HeardAfter([&] { CallbackToQvosdkHelper::OnVoteInfoNotify(&vote); });
        EXPECT_STREQ(application.Last<tagVoteInfo>().voteUrl, told);

        // One waiting outcome fills two records with the cover page, and both must hold the
        // filtered address.
        tagQvoSignatureInfo waitingInfo{};
        waitingInfo.joinStatus = QVOSDK::JOIN_STATUS_AUDIENCE_WAITING;
        waitingInfo.coverPageUri = sent;
        HeardAfter([&] { qvoconflogic::TellWaitingOutcome(waitingInfo); });
        EXPECT_STREQ(application.Last<QVOSDK::tagAudienceWaitingInfo>().coverPageUri, told);
        EXPECT_STREQ(application.Last<QVOSDK::tagJoinConfResultInfo>().coverPageUri, told);
    }
}

// A code of 0 counts as cleared just when an error came before it. The sequence 0, 5, 0, 0
// therefore gives 0, 0, 1, 0.
TEST_F(SingleReports, ErrorsOfSoundDevicesAreClearedOnce) {
    const auto isCleared = [&](int32_t code) {
        sorvik::nmx::SRTCAudioDeviceErrInfo error{};
        error.iErrCode = code;
        HeardAfter([&] { CallbackToQvosdkHelper::OnAudioDeviceSysApiErrorNotify(error); });
        return application.Last<tagAudioDeviceSysApiErrorInfo>().isCleared;
    };
    EXPECT_EQ(isCleared(0), 0u);
    EXPECT_EQ(isCleared(5), 0u);
    EXPECT_EQ(isCleared(0), 1u);
    EXPECT_EQ(isCleared(0), 0u);
}

// The last reported user is taken into account as well as the time. User 7 is told once, user 8 is
// told at once although the 60 s have not passed, and after 61 s user 8 is told again.
TEST_F(SingleReports, EchoSourceIsReportedOncePerInterval) {
    sim::Clock::TakeOver();
    RunOnLogic("test", [] { CallbackToQvosdkHelper::SetEchoDetectNotifyInterval(60); });
    const auto isTold = [](uint32_t userId) {
        const tagAudioEchoDetectedInfo echo{userId};
        return RunOnLogic("test",
                          [&] { return CallbackToQvosdkHelper::IsNeedReportAudioEchoDetected(echo); });
    };
    EXPECT_TRUE(isTold(7));
    EXPECT_FALSE(isTold(7));
    EXPECT_TRUE(isTold(8));
    sim::Clock::Advance(61s);
    EXPECT_TRUE(isTold(8));
}

/// Keeps what remains of the refused account for the usage event.
struct RefusedAccount {
    void Take(const OkoMsgData& msg) { error = *Payload<OkoProxyErrorInfo>(msg); }
    OkoProxyErrorInfo error{};
};

/// The store of the settings reports a refused account on any thread. The application hears only of the
/// account that it has set.
TEST_F(SingleReports, ProxyErrorIsReportedOnlyForTheCurrentAccount) {
    // The configured password is stored encrypted and encoded, while the refusal carries it as
    // plain text. The two have to be brought into the same form before they can be compared.
    OkoProxyAccount account{};
    strcpy(account.userName, "me");
    const std::string password =
        commonutil::PublicUtil::getEncryptUtilsInst().EncryptThenBase64Encode("secret");
    // copy() writes no terminating zero. The limit leaves the last byte of the zeroed field
    // untouched, so the text ends even if it fills the field.
    password.copy(account.password, sizeof account.password - 1);
    OkoSetGlobalCfg(130, &account, sizeof account);
    // Calls the report function on the test's own thread, not through RunOnLogic, because the
    // settings may report from any thread.
    const auto refuse = [&](const char* userName, const char* text) {
        OkoProxyErrorInfo error{1, 1};
        strcpy(error.userName, userName);
        strcpy(error.password, text);
        CallbackToQvosdkHelper::OnNetworkProxyErrorNotify(129, &error, sizeof error);
        return application.Heard().size();
    };
    RefusedAccount left;
    // The table passes the internal message to left, which shows what other receivers get to see
    // of the refusal.
    constexpr MsgRow<RefusedAccount> kRow[] = {{PROXY_AUTH_ERROR_DOT_DATA, &RefusedAccount::Take}};
    const MsgTable<RefusedAccount> messages(left, kRow);
    EXPECT_EQ(refuse("me", "secret"), 1u);
    EXPECT_EQ(left.error.requestType, 1u);
    // The whole fields are checked, not just their first characters, so remains of the name or
    // password behind a leading zero would be noticed. The request type must survive the wiping.
    const auto isZero = [](char c) { return c == 0; };
    EXPECT_TRUE(std::ranges::all_of(left.error.userName, isZero));
    EXPECT_TRUE(std::ranges::all_of(left.error.password, isZero));
    // Both the user name and the password must match the account that is set. A mismatch in either
    // one keeps the refusal from the application.
    EXPECT_EQ(refuse("me", "other"), 0u);
    EXPECT_EQ(refuse("you", "secret"), 0u);
    // A size of 0 is rejected even though the pointer is valid.
    CallbackToQvosdkHelper::OnNetworkProxyErrorNotify(129, &account, 0);
    EXPECT_THAT(application.Heard(), IsEmpty());
}

// Status 1 means open and -1 means unavailable. The status 5 is neither of them and is reported as
// closed.
TEST_F(SingleReports, CameraIsOpenClosedOrUnavailable) {
    const auto told = [&](int status) {
        return HeardAfter(
            [&] { CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_CAMERA, status); });
    };
    const auto is = [](tagCameraState state) {
        return ElementsAre("OnCameraStateNotify " + std::to_string(state));
    };
    EXPECT_THAT(told(1), is(CAMERA_STATE_OPEN));
    EXPECT_THAT(told(-1), is(CAMERA_STATE_UNAVAILABLE));
    EXPECT_THAT(told(5), is(CAMERA_STATE_CLOSED));
}

TEST_F(SingleReports, ChangesInTheUsersWindowAreReported) {
    tagQvoMemberInfo self{};
    self.userId = 5;
    self.isSelf = self.isMute = 1;
    strcpy(self.name, "me");
    // The user's id has to be known first, so that member 5 in the video list is recognised as the
    // user.
    HeardAfter([] {
        ConfInfoRecord record;
        record.m_selfInfo.userId = 5;
        CallbackToQvosdkHelper::OnSelfStateInfoChanged(record);
    });
    // Puts the changed member into the video list and compares the windows with it, which is the
    // step that produces the reports.
    const auto change = [&] {
        return HeardAfter([&] {
            MemberLists::Get().video.Add(self);
            qvoconflogic::UpdateViews();
        });
    };
    // The user's window shows the state of the microphone, because a list of the servers may be older.
    HeardAfter([] { CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_MIC, 0); });
    EXPECT_THAT(change(), ElementsAre("OnVideoNameChanged 5 me"));
    // The mute state in the list changes here, but the user's own window follows the microphone,
    // so nothing is reported.
    self.isMute = 0;
    EXPECT_THAT(change(), IsEmpty());
    // For another window, everything is reported anew.
    EXPECT_THAT(HeardAfter([] { CallbackToQvosdkHelper::InitLocalRender(3); }),
                ElementsAre("OnVideoAudioStateChanged 5 1 0", "OnVideoStreamTypeChanged 5 0",
                            "OnVideoHandupChanged 5 0", "OnVideoNameChanged 5 me",
                            "OnVideoPriorityChanged 5 0", "OnVideoCallStatusChanged 5 0"));
}

/// The recorder's threads read the windows all the time.
TEST_F(SingleReports, WindowsCanBeReadWhileTheyChange) {
    // Atomic, because the test thread sets it while the recorder thread reads it.
    std::atomic<bool> isDone{false};
    std::thread recorder([&] {
        while (!isDone) {
            const auto views = CallbackToQvosdkHelper::GetViews();
            // The writer gives both fields the same number. Different values would mean that the
            // reader saw a half-changed state.
            EXPECT_EQ(views->serverMultiPic.userId, views->serverMultiPic.render);
        }
    });
    for (uint32_t i = 0; i < 1000; ++i) {
        RunOnLogic("test", [i] {
            SvcVideoViewInfo view;
            view.userId = view.render = i;
            // The name is too long for the buffer that common std::string implementations keep
            // inside the object. Each change therefore touches heap memory, which makes
            // unsynchronised access easier to detect.
            view.name = "somebody with a long name " + std::to_string(i);
            CallbackToQvosdkHelper::SetServerMultiPicVideoInfo(view);
        });
    }
    // The recorder loops until this is set, so it must come before join() or the test would never
    // end.
    isDone = true;
    recorder.join();
    EXPECT_EQ(CallbackToQvosdkHelper::GetViews()->serverMultiPic.userId, 999u);
}

// These are the values returned before anything was reported. Sharing views starts as 1 and not as
// 0, and the attendee list is an empty list, not a null pointer.
TEST_F(SingleReports, QuestionsAreAnsweredBeforeTheFirstReport) {
    RunOnLogic("test", [] {
        EXPECT_EQ(CallbackToQvosdkHelper::GetViewShareState(), 1u);
        EXPECT_EQ(CallbackToQvosdkHelper::GetForbiddenMobileViewShareState(), 0u);
        EXPECT_EQ(CallbackToQvosdkHelper::GetIntelligentAssistantState(), INTELLIGENT_ASSISTANT_NONE);
        EXPECT_EQ(CallbackToQvosdkHelper::GetQuestionAnswerMode(), QUESTION_ANSWER_MODE_DEFAULT);
        EXPECT_EQ(CallbackToQvosdkHelper::GetJoinStatus(), JOIN_STATUS_NONE);
        EXPECT_TRUE(CallbackToQvosdkHelper::GetVideoAttendeeList()->empty());
    });
}

// Both callback objects are removed, so nothing can be heard, yet the getters must return the new
// values. The language channel is marked as being set and the result call clears that mark, hence
// the expected 0.
TEST_F(SingleReports, StatesAreKeptWithoutAListener) {
    application.Ignore<IQvoConfStateNotifyCallback>();
    application.Ignore<IQvoConfCtrlResultCallback>();
    const auto change = [] {
        CallbackToQvosdkHelper::OnConfCtrlStateNotify(3);
        CallbackToQvosdkHelper::OnVirtualHumanDriveStateChanged(1);
        CallbackToQvosdkHelper::OnRequestAnnotationPermissionChange(1);
        CallbackToQvosdkHelper::SetIsSettingLanguageChannel(1);
        CallbackToQvosdkHelper::OnSetLanguageChannelResult(0, 1);
    };
    EXPECT_THAT(HeardAfter(change), IsEmpty());
    RunOnLogic("test", [] {
        EXPECT_EQ(CallbackToQvosdkHelper::GetConfCtrlState(), 3u);
        EXPECT_EQ(CallbackToQvosdkHelper::GetVirtualHumanDriveState(), 1u);
        EXPECT_EQ(CallbackToQvosdkHelper::GetEnableRequestAnnotation(), 1u);
        EXPECT_EQ(CallbackToQvosdkHelper::GetIsSettingLanguageChannel(), 0u);
    });
}

// A level that nobody heard must not count as reported. The same level 30 is therefore reported
// after a listener has been registered, and suppressed as a repetition the next time.
TEST_F(SingleReports, SpeakerLevelIsReportedToALateListener) {
    const auto level = [&] {
        return HeardAfter([] { CallbackToQvosdkHelper::OnSpkOutputLevelChanged(30); });
    };
    application.Ignore<IQvoConfDeviceNotifyCallback>();
    EXPECT_THAT(level(), IsEmpty());
    application.Listen<IQvoConfDeviceNotifyCallback>();
    // Drops whatever registering the listener has caused, so that the next check sees the level
    // alone.
    application.Heard();
    EXPECT_THAT(level(), ElementsAre("OnSpkOutputLevelChanged 30"));
    EXPECT_THAT(level(), IsEmpty());
}

// The number of entries decides, not their content: an empty list is dropped, while two empty
// entries are reported as "[2]".
TEST_F(SingleReports, EmptySensitiveWordListIsNotReported) {
    EXPECT_THAT(HeardAfter([] { CallbackToQvosdkHelper::OnSensitiveWordChanged({}); }), IsEmpty());
    EXPECT_THAT(HeardAfter([] {
                    CallbackToQvosdkHelper::OnSensitiveWordChanged({{}, {}});
                }),
                ElementsAre("OnSensitiveWordChanged [2]"));
}

// The error codes 8 and 9 are translated to the long codes that the application knows, and 0 stays
// 0. The 7 in the texts is the first argument, passed through unchanged.
TEST_F(SingleReports, AnnotationAnswersReportTheirErrorCodes) {
    const auto answer = [&](int errorCode) {
        return HeardAfter([=] { CallbackToQvosdkHelper::OnRequestAnnotationResult(7, 1, errorCode); });
    };
    EXPECT_THAT(answer(8), ElementsAre("OnRequestAnnotationResult 990000060  7"));
    EXPECT_THAT(answer(9), ElementsAre("OnRequestAnnotationResult 430600002  7"));
    EXPECT_THAT(answer(0), ElementsAre("OnRequestAnnotationResult 0  7"));
}

// The record says attendee, but the last argument of 1 turns the reported role into cohost.
TEST_F(SingleReports, NewCohostIsReportedAsCohost) {
    HeardAfter([] { CallbackToQvosdkHelper::OnSwitchRoleByChairmanResult(0, {7, CONF_ROLE_ATTENDEE}, 1); });
    EXPECT_EQ(application.Last<tagSwitchRoleResult>().confRole, CONF_ROLE_COHOST);
}

// ---- Speakers and calls ----

TEST_F(SingleReports, ZeroAsFirstIdEmptiesTheSpeakerList) {
    // Builds a list from the ids and returns the reported size together with the id that
    // GetMaxSpeakerUserId gives afterwards. The size serves as the index while the list is filled.
    const auto speak = [&](std::vector<uint32_t> userIds) {
        tagQvoSpeakerInfoList list{};
        for (const uint32_t userId : userIds) list.speakers[list.speakerSize++].userId = userId;
        HeardAfter([&] { CallbackToQvosdkHelper::OnSpeakerListChanged(list); });
        return std::pair(application.Last<tagSpeakerList>().speakerSize,
                         RunOnLogic("test", &CallbackToQvosdkHelper::GetMaxSpeakerUserId));
    };
    // Duplicates are kept, so 7, 8, 8 counts as three speakers. A leading 0 empties the list even
    // though 7 and 8 follow, and it also resets the loudest speaker to 0, just as an empty list
    // does.
    EXPECT_EQ(speak({7, 8, 8}), std::pair(3u, 7u));
    EXPECT_EQ(speak({0, 7, 8}), std::pair(0u, 0u));
    EXPECT_EQ(speak({7}), std::pair(1u, 7u));
    EXPECT_EQ(speak({}), std::pair(0u, 0u));
}

// The clock stands still between the change and the reading of the record. A call that starts at
// the moment of the answer therefore has equal start and end times.
TEST_F(SingleReports, CallRecordStartsWhenTheCalleeAnswers) {
    RunOnLogic("test", &ConnectFollower);  // acts on reported changes
    sim::Clock::TakeOver();
    P2PConfRecord& call = P2PConfRecord::GetInstance();
    const auto ring = [&](uint32_t isRinging) {
        sim::Clock::Advance(10s);
        RunOnLogic("test", [&] {
            tagQvoMemberInfo other{};
            other.userId = 7;
            other.isRinging = isRinging;
            MemberLists::Get().all.Add(other);
            CallbackToQvosdkHelper::GetAttendeeList();
            CallbackToQvosdkHelper::AttendeeRingingStateChange();
        });
        return RunOnLogic("test", [&] {
            tagP2PConfRecordInfo record{};
            call.GetP2PConfRecord(&record);  // this call ends the record
            return std::pair(record.startTime == record.endTime, record.isAnswered);
        });
    };
    // The three steps are ringing, answered and unchanged. Going from 1 to 0 counts as the answer.
    // The second 0 is no change, so the new record is unanswered and its start and end differ.
    EXPECT_EQ(ring(1), std::pair(true, 0u));
    EXPECT_EQ(ring(0), std::pair(true, 1u));
    EXPECT_EQ(ring(0), std::pair(false, 0u));
}

// Clearing the windows must also forget the last level. If it left 0 behind as the last value, the
// first silent level after the break could pass for a repetition and go unreported.
TEST_F(SingleReports, SilentMicrophoneIsReportedAfterABreak) {
    const auto levelAfter = [&](uint32_t level) {
        return HeardAfter([=] { CallbackToQvosdkHelper::OnMicInputLevelChanged(level); });
    };
    EXPECT_THAT(levelAfter(7), ElementsAre("OnMicInputLevelChanged 7"));
    HeardAfter([] { CallbackToQvosdkHelper::ClearVideoViewInfo(false); });
    EXPECT_THAT(levelAfter(0), ElementsAre("OnMicInputLevelChanged 0"));
}

/// When the user is moved back to the waiting room, the application may still show the conference.
TEST_F(SingleReports, ConferenceStatesEndInTheWaitingRoom) {
    // Sets the join status, starts a roll call and discards those texts. The result holds just
    // what clearing reports.
    const auto leaveWith = [&](tagJoinStatusType status) {
        HeardAfter([=] {
            CallbackToQvosdkHelper::OnJoinStatusChanged(status);
            CallbackToQvosdkHelper::OnRollCallInfoChanged(1, 7, 0);
        });
        return HeardAfter([] { CallbackToQvosdkHelper::ClearVideoViewInfo(false); });
    };
    // When the status is still "in conference", clearing is silent. In the waiting room the states
    // of the conference are reported as ended, in this order.
    EXPECT_THAT(leaveWith(JOIN_STATUS_IN_CONF), IsEmpty());
    EXPECT_THAT(
        leaveWith(JOIN_STATUS_WAITING_ROOM),
        ElementsAre("OnConfModeTypeChanged 0", "OnConfRollCallInfoChanged {}",
                    "OnConfBroadcastInfoChanged {}", "OnConfBroadcastAuxPicInfoChanged {}",
                    "OnCustomMultiPicChanged {}", "OnConfCloudLiveChanged 0", "OnConfLiveTypeChanged 0",
                    "OnSelfHasCloudRecordPermissionChanged 0", "OnConfSupportAiRecordChanged 0"));
    // The roll call that leaveWith started has to be ended in the record too, not just mentioned
    // by a report.
    EXPECT_EQ(application.Last<tagRollCallInfo>().isRollCalling, 0u);
}

}  // namespace
