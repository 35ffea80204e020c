// Shares of other participants. The application hears of a share when its sharer is listed, and chooses what
// to watch.

#include "people/CurrentStay.h"
#include "qvo/private.h"
#include "qvo/sdk/attendee.h"
#include "qvo/service/conf_mgr.h"
#include "qvo/service/conf_share.h"
#include "qvo/service/conf_state.h"
#include "sharing_user.h"
#include "sim/share.h"
#include "sim/telemetry.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

using namespace sorvik::nmx;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

class ReceivedShare : public SharingUser {
protected:
    bool IsInRecvSharing(uint32_t userId) {
        return Share([=](auto& share) { return share->IsInRecvSharing(userId); });
    }

    /// Anna shares, and the user has these wishes. The engine refuses `operation` once.
    void WatchRefused(const char* operation, const std::vector<Wish>& wishes) {
        anna->StartShare();
        sim::Settle();
        world.RefuseNext(operation, 7);
        Watch(wishes);
    }
    /// Whether the application sees the participant marked in the list.
    static bool IsListedAsSharing(const sim::Participant& person) {
        return OnLogic([userId = UserId(person)] {
            for (const auto& attendee : *qvoconflogic::CallbackToQvosdkHelper::GetAttendeeList()) {
                if (attendee.userId == userId) return attendee.isSharing != 0;
            }
            return false;
        });
    }
    /// What the library asks of the engine again by itself, after a pause.
    std::vector<std::string> AskedAgain() {
        Asked();
        sim::Clock::Advance(std::chrono::seconds(6));
        return Asked();
    }
};

TEST_F(ReceivedShare, IsReportedWhenItBeginsAndEnds) {
    anna->StartShare();
    EXPECT_THAT(Heard(), ElementsAre("OnAuxDataSharingListNotify [1]"));
    anna->StopShare();
    EXPECT_THAT(Heard(), ElementsAre("OnAuxDataSharingListNotify [0]"));
}

TEST_F(ReceivedShare, UsesTheRunningModeThatTheApplicationSets) {
    auto& conferences = *qvoconflogic::ConfServiceMgr::GetConfService()->GetConfMgr();
    const auto mode = [this] {
        Heard();
        const auto told = world.LastCall("setAuxConfRunningMode");
        return told ? told->args[0] : "";
    };
    for (const auto& [wanted, expected] :
         {std::pair(QVOSDK::CONF_RUNNING_SAVING, "1"), std::pair(QVOSDK::CONF_RUNNING_NORMAL, "0")}) {
        qvo_conf_leave_conf();
        Heard();
        conferences.SetConfRunningMode(wanted);
        world.ClearCalls();
        Enter();
        EXPECT_EQ(mode(), expected);
    }
    conferences.SetConfRunningMode(QVOSDK::CONF_RUNNING_SAVING);
    EXPECT_EQ(mode(), "1");
}

/// The engine reports either one change or a list of all shares.
TEST_F(ReceivedShare, HasEndedWhenAFullListLeavesItOut) {
    anna->StartShare();
    const auto isMarked = [this] {
        Heard();
        QVOSDK::tagAttendeeInfo attendee{};
        qvoconflogic::ConfServiceMgr::GetConfService()->GetConfState()->GetAttendeeByUserId(AnnaId(),
                                                                                            &attendee);
        return attendee.isSharing != 0;
    };
    EXPECT_TRUE(isMarked());
    const std::vector<AuxNotifyRecord> none;
    Share([&](auto& share) { share->HandleAuxStatusChangeNotify(none, none, 1u); });
    EXPECT_FALSE(isMarked());
}

/// After the break, the engine reports a list of all shares.
TEST_F(ReceivedShare, IsReportedAsEndedAfterAMediaBreak) {
    anna->StartShare();
    Heard();
    world.BreakMedia();
    anna->StopShare();
    EXPECT_THAT(Heard(), IsEmpty());
    world.HealMedia();
    EXPECT_THAT(Heard(), ElementsAre("OnAuxDataSharingListNotify [0]"));
}

/// After a rejoin of the media room, the engine may report the end once more.
TEST_F(ReceivedShare, HasOneEndInUsageEvents) {
    sim::ClearTelemetry();
    anna->StartShare();
    Heard();
    AuxNotifyRecord share{};
    share.pid = EngineId(anna->RtcUserId());
    share.userId = AnnaId();
    for (int i = 0; i < 2; ++i) {
        Share([&](auto& policy) { policy->HandleAuxStatusChangeNotify({}, {share}, 0u); });
    }
    sim::Settle();
    EXPECT_EQ(sim::UserTracks("ut_event_sdk_stop_recv_data_share").size(), 1u);
}

/// A whiteboard, an annotation or a shared sound may end while the user is not in the media room: the user
/// leaves the room to rejoin it, or the media servers remove the user from it.
TEST_F(ReceivedShare, ReportsPartsThatEndedDuringAMediaRejoin) {
    constexpr uint32_t kMediaRoom = 1;
    constexpr uint32_t kToRejoin = 11;
    const std::function<void()> breaks[] = {[&] { conf->RejoinMedia(kMediaRoom); },
                                            [&] { conf->PutOutOfMediaRoom(kToRejoin); }};
    WatchAnna();
    const struct {
        std::function<void()> begin, end;
        std::string told;
    } things[] = {
        {[&] { sim::StartAuxWhiteBoard(*anna); }, [&] { sim::StopAuxWhiteBoard(*anna); },
         "OnStopWhiteBoardNotify 0"},
        {[&] { sim::StartAnnotating(*anna); }, [&] { sim::StopAnnotating(*anna); },
         Text("OnUserAnnoStatusNotify", AnnaId(), 0)},
        {[&] { sim::ShareSound(*anna); }, [&] { sim::ShareSound(*anna, false); }, "OnAudioRecvShareSound {}"},
    };
    for (const auto& lose : breaks) {
        for (const auto& [begin, end, told] : things) {
            begin();
            Heard();
            world.DelayNext("joinRoom", std::chrono::seconds(1));
            lose();
            sim::Settle();
            end();
            sim::Settle();
            sim::Clock::Advance(std::chrono::seconds(1));
            EXPECT_THAT(Heard(), Contains(told).Times(1));
        }
    }
}

/// The engine has reported the whiteboard before the user left the room, but the library gets the report only
/// afterwards.
TEST_F(ReceivedShare, IsIgnoredWhileTheUserLeavesTheMediaRoom) {
    constexpr uint32_t kMediaRoom = 1;
    world.DelayNext("leaveRoom", std::chrono::seconds(1));
    conf->RejoinMedia(kMediaRoom);
    sim::Settle();
    WbNotifyInfo board{};
    board.pid = EngineId(anna->RtcUserId());
    board.userId = AnnaId();
    Share([&](auto& share) { share->HandleWbShareNotify(SRTC_WB_STARTED, 0, board); });
    sim::Settle();
    sim::Clock::Advance(std::chrono::seconds(1));
    sim::Settle();
    EXPECT_EQ(Share([](auto& share) { return share->GetWbShareOwnerId(); }), 0u);
}

/// The library does not know yet which participant shares the sound.
TEST_F(ReceivedShare, IgnoresSoundThatEndedBeforeItsSharerWasListed) {
    constexpr uint32_t kToRejoin = 11;
    world.BreakSignalling();
    sim::Participant ben = conf->Join("Ben");
    sim::ShareSound(ben);
    sim::Settle();
    world.DelayNext("joinRoom", std::chrono::seconds(3));
    conf->PutOutOfMediaRoom(kToRejoin);
    sim::Settle();
    sim::ShareSound(ben, false);
    sim::Settle();
    world.HealSignalling();
    EXPECT_THAT(Heard(), testing::Not(Contains("OnAudioRecvShareSound {}")));
}

TEST_F(ReceivedShare, IsReportedWhenItsSharerIsListed) {
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::multiShareType, QVOSDK::MULTI_SHARE_MULTIPLE);
    anna->StartShare();
    EXPECT_THAT(Heard(), ElementsAre("OnAuxDataSharingListNotify [1]"));
    world.BreakSignalling();
    sim::Participant ben = conf->Join("Ben");
    ben.StartShare();
    EXPECT_THAT(Heard(), IsEmpty());
    world.HealSignalling();
    EXPECT_THAT(Heard(), ElementsAre("OnAuxDataSharingListNotify [2]"));
    ben.RaiseHand();  // brings another list, in which the shares are the same
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(sim::UserTracks("ut_event_sdk_start_recv_data_share").size(), 2u);
}

QVOSDK::tagScreenShareInfo Received() {
    QVOSDK::tagScreenShareInfo share{};
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfShare()->GetRecvDataSharingInfo(&share);
    return share;
}

/// The application hears of the window as soon as the share's first picture is on its way.
TEST_F(ReceivedShare, NamesItsSharerInTheReportOfItsWindow) {
    WatchAnna();
    sim::HappenToShare(sim::ShareEvent::WindowLoaded);
    EXPECT_THAT(Heard(), ElementsAre("OnDataShareLoadWindowNotify {}"));
    const auto told = application.Last<QVOSDK::tagScreenShareInfo>();
    EXPECT_STREQ(told.name, "Anna");
    EXPECT_EQ(told.shareUserId, AnnaId());
    EXPECT_EQ(told.width, 1920u);
    EXPECT_EQ(Received().shareUserId, AnnaId());
    anna->StopShare();
    Heard();
    EXPECT_EQ(Received().isReceived, 0u) << "the share has ended";
}

TEST_F(ReceivedShare, CannotBeAttachedToAWindowThatIsRefused) {
    for (const bool sharesOverEngine : {true, false}) {
        qvo_conf_leave_conf();
        conf = world.AddConference({.sharesOverEngine = sharesOverEngine});
        anna = conf->Join("Anna");
        Join(conf->Id());
        anna->StartShare();
        Heard();
        world.RefuseNext(sharesOverEngine ? "sendAuxData " + std::to_string(AUX_NATIVE_SDK_FUNC_ATTACH_HWND)
                                          : "oko_conf_as_attach",
                         7);
        EXPECT_NE(qvo_conf_data_attach_hwnd(AnnaId(), 5), 0) << sharesOverEngine;
        EXPECT_EQ(qvo_conf_data_attach_hwnd(AnnaId(), 5), 0) << sharesOverEngine;
    }
}

TEST_F(ReceivedShare, CountsAsReceivedWhileAnyParticipantShares) {
    const auto isReceived = [this] {
        Heard();
        return Received().isReceived != 0;
    };
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::multiShareType, QVOSDK::MULTI_SHARE_MULTIPLE);
    sim::Participant ben = conf->Join("Ben");
    anna->StartShare();
    ben.StartShare();
    Heard();
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_SHARE}, {UserId(ben), QVOSDK::WATCH_AUX_SHARE}});
    sim::HappenToShare(sim::ShareEvent::WindowLoaded);
    EXPECT_TRUE(isReceived());
    ben.StopShare();
    EXPECT_TRUE(isReceived());
    ShareScreen();
    EXPECT_TRUE(isReceived());
    anna->StopShare();
    EXPECT_FALSE(isReceived()) << "only the user shares";
}

/// The participant that the application has picked for the recording counts only while that share is watched.
TEST_F(ReceivedShare, IsRecordedOnlyWhileItIsWatched) {
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::multiShareType, QVOSDK::MULTI_SHARE_MULTIPLE);
    sim::Participant ben = conf->Join("Ben");
    anna->StartShare();
    ben.StartShare();
    Heard();
    const uint32_t picked = AnnaId();
    const auto recorded = [&] {
        return Share([=](auto& share) { return share->GetRecordedSharer(picked); });
    };
    Watch({{UserId(ben), QVOSDK::WATCH_AUX_SHARE}, {picked, QVOSDK::WATCH_AUX_SHARE}});
    EXPECT_EQ(recorded(), picked);
    Watch({{UserId(ben), QVOSDK::WATCH_AUX_SHARE}});
    EXPECT_EQ(recorded(), UserId(ben));

    anna->StopShare();
    sim::StartAuxWhiteBoard(*anna);
    Heard();
    EXPECT_EQ(recorded(), UserId(ben));
    Watch({{UserId(ben), QVOSDK::WATCH_AUX_SHARE}, {picked, QVOSDK::WATCH_AUX_WHITEBOARD}});
    EXPECT_EQ(recorded(), picked);
}

TEST_F(ReceivedShare, IsRecordedInPlaceOfTheUsersShare) {
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::multiShareType, QVOSDK::MULTI_SHARE_MULTIPLE);
    anna->StartShare();
    ShareScreen();
    constexpr uint32_t kAnySharer = 0;
    Watch({{kAnySharer, QVOSDK::WATCH_AUX_SHARE}});
    const uint32_t picked = AnnaId();
    EXPECT_EQ(Share([=](auto& share) { return share->GetRecordedSharer(picked); }), picked);
}

TEST_F(ReceivedShare, CanBeWatchedTogetherWithVideos) {
    anna->OpenCamera();
    anna->StartShare();
    sim::Settle();
    Watch({{AnnaId(), QVOSDK::WATCH_NORMAL},
           {AnnaId(), QVOSDK::WATCH_AUX_SHARE},
           {SelfId(), QVOSDK::WATCH_AUX_SHARE}});
    EXPECT_THAT(Asked(), Contains("setupAllRemoteAux " + anna->RtcUserId()));
    EXPECT_EQ(world.LastCall("setupAllRemoteView")->args[0], "1");
    EXPECT_TRUE(IsInRecvSharing(AnnaId()));
    const auto isAnythingShared = [this] { return Share([](auto& share) { return share->IsInSharing(); }); };
    EXPECT_TRUE(isAnythingShared());
    for (const bool isSharing : {false, true}) {
        isSharing ? anna->StartShare() : anna->StopShare();
        EXPECT_EQ(isAnythingShared(), isSharing);
    }
    Watch({});
    EXPECT_FALSE(IsInRecvSharing(AnnaId()));
    EXPECT_FALSE(Share([](auto& share) { return share->IsInSharing(); }));
}

TEST_F(ReceivedShare, IsRequestedAgainWhenTheEngineRefusesAtFirst) {
    for (const bool isVideo : {true, false}) {
        if (!isVideo) {
            qvo_conf_leave_conf();
            Outcomes();
            conf.emplace(world.AddConference({.id = "456", .isVideo = false, .sharesOverEngine = true}));
            anna.emplace(conf->Join("Anna"));
            Join("456");
            sim::Settle();  // until Anna is listed
        }
        WatchRefused("setupAllRemoteAux", {{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
        EXPECT_THAT(AskedAgain(), Contains("setupAllRemoteAux " + anna->RtcUserId())) << isVideo;
    }
}

/// If the library did not ask the engine again, it would go on drawing into a window that may be closed.
TEST_F(ReceivedShare, IsHiddenAfterTheEngineRefusedAtFirst) {
    WatchAnna();
    world.RefuseNext("muteAllRemoteAux", 7);
    Watch({});
    EXPECT_THAT(AskedAgain(), Contains("muteAllRemoteAux"));
}

/// If the library asked for the videos again as well, they would flicker.
TEST_F(ReceivedShare, IsRequestedAgainWithoutTheVideos) {
    anna->OpenCamera();
    WatchRefused("setupAllRemoteAux",
                 {{AnnaId(), QVOSDK::WATCH_NORMAL}, {AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
    sim::Settle();
    const size_t videos = world.Calls("setupAllRemoteView").size();
    EXPECT_THAT(AskedAgain(), Contains("setupAllRemoteAux " + anna->RtcUserId()));
    EXPECT_EQ(world.Calls("setupAllRemoteView").size(), videos);
}

/// If the user has moved to a breakout conference, the old window would show what is shared there.
TEST_F(ReceivedShare, IsNotRequestedAgainInTheNextConference) {
    WatchRefused("setupAllRemoteAux", {{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
    OnLogic([] { CurrentWishes().videos.clear(); });  // as the move to a breakout conference does
    EXPECT_THAT(AskedAgain(), IsEmpty());
}

/// An engine that shows no videos may refuse to hide them.
TEST_F(ReceivedShare, GoesOnWhenTheEngineRefusesToHideVideos) {
    WatchRefused("muteAllRemoteVideo", {{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
    EXPECT_THAT(Asked(), Contains("setupAllRemoteAux " + anna->RtcUserId()));
    const size_t hidden = world.Calls("muteAllRemoteVideo").size();
    EXPECT_THAT(AskedAgain(), testing::Not(Contains("setupAllRemoteAux " + anna->RtcUserId())));
    EXPECT_EQ(world.Calls("muteAllRemoteVideo").size(), hidden + 1);
}

TEST_F(ReceivedShare, ReportsItsFirstPicture) {
    anna->StartShare();
    Heard();
    Asked();
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
    EXPECT_THAT(Heard(), Contains(Text("OnRecvKeyFrameNotify", AnnaId())));
}

TEST_F(ReceivedShare, UsesSuperResolutionWhenItIsEnabled) {
    constexpr uint32_t kShares = 2;
    qvo_conf_leave_conf();
    Share([](auto& share) {
        share.ConfigShareMode(0);
    });  // as before the first conference that shares over the engine
    SdkPrivateCallConfManager::SetEnableSuperResolution(true);
    EXPECT_EQ(qvo_enable_super_resolution(1, kShares), 0);
    for (int conference = 0; conference < 2; ++conference) {
        Enter();
        WatchAnna();
        EXPECT_EQ(DataOf<uint64_t>(AUX_NATIVE_SDK_FUNC_SET_SUPER_RESOLUTION), NumberOf(*anna));
        for (const uint32_t isOn : {0, 1}) {  // while Anna shares
            world.ClearCalls();
            EXPECT_EQ(qvo_enable_super_resolution(isOn, kShares), 0);
            sim::Settle();
            const auto told = world.LastCall("sendAuxData");
            ASSERT_TRUE(told);
            EXPECT_EQ(told->args[0], std::to_string(AUX_NATIVE_SDK_FUNC_SET_SUPER_RESOLUTION));
            EXPECT_EQ(told->args[1], std::to_string(isOn));
        }
        world.ClearCalls();
        qvo_conf_leave_conf();
    }
}

/// The application may still wish for a share that has ended, and the library repeats the wish after a break.
TEST_F(ReceivedShare, ReportsMissingPicturesOnlyWhileAParticipantShares) {
    constexpr char kMissed[] = "OnRecvDataShareFailed";
    WatchAnna();
    anna->StopShare();
    Watch({{AnnaId(), QVOSDK::WATCH_AUX_SHARE}});
    sim::Clock::Advance(std::chrono::seconds(41));
    EXPECT_THAT(Heard(), testing::Not(Contains(kMissed)));
    Watch({});
    world.LoseNext("keyframe");
    WatchAnna();
    sim::Clock::Advance(std::chrono::seconds(41));
    EXPECT_THAT(Heard(), Contains(kMissed));

    anna->StopShare();
    Watch({});
    world.LoseNext("keyframe");
    WatchAnna();
    world.BreakMedia();
    anna->StopShare();  // the library learns of this only from the list of all shares
    Heard();
    world.HealMedia();
    Heard();
    sim::Clock::Advance(std::chrono::seconds(41));
    EXPECT_THAT(Heard(), testing::Not(Contains(kMissed)));
}

/// When the media are back, the engine reports a list of all shares.
TEST_F(ReceivedShare, EndsSuperResolutionDuringAndAfterABreak) {
    constexpr uint32_t kShares = 2;
    SdkPrivateCallConfManager::SetEnableSuperResolution(true);
    EXPECT_EQ(qvo_enable_super_resolution(1, kShares), 0);
    for (const bool endsInBreak : {true, false}) {
        WatchAnna();
        world.BreakMedia();
        if (endsInBreak) anna->StopShare();
        Heard();
        world.HealMedia();
        sim::Settle();
        if (!endsInBreak) anna->StopShare();
        sim::Settle();
        EXPECT_THAT(application.Heard(), Contains("OnSuperResolutionStateChangedNotify 0"));
    }
}

TEST_F(ReceivedShare, EndsWhenTheUserLeavesTheConference) {
    WatchAnna();
    qvo_conf_leave_conf();
    EXPECT_THAT(Heard(), Contains("OnAuxDataSharingListNotify [0]"));
    Share([](auto& share) {
        share.HandleDataRecvReady(1, 0);
    });  // this report was on its way when the user left
    EXPECT_THAT(Heard(), IsEmpty());
    anna->StopShare();
    Enter();
    EXPECT_FALSE(Share([](auto& share) { return share->IsInSharing(); }));
}

/// The next conference may run on the RTC engine, and share in a data conference.
class NextConference : public SharingUser {
protected:
    NextConference() : SharingUser(true) {}
};

TEST_F(NextConference, MayShareInADataConference) {
    qvo_conf_leave_conf();
    sim::Conference next = world.AddConference({.id = "456", .engine = sim::MediaEngine::Rtc});
    sim::Participant ben = next.Join("Ben");
    Join("456");
    sim::Settle();
    sim::Clock::Advance(std::chrono::seconds(5));
    Heard();
    ben.StartShare();
    EXPECT_THAT(Heard(), Contains("OnDataSharingNotify {}"));
    char data[] = "key";
    qvo_conf_data_input_windowmsg(0, 0x200, 1, 0x400030, data, 3);
    sim::Settle();  // the function returns before the input is passed on
    const auto input = world.LastCall("oko_conf_as_inputwndmsg");
    ASSERT_TRUE(input);
    EXPECT_THAT(std::vector(input->args.begin() + 1, input->args.end()), ElementsAre("512", "1", "4194352"));
    EXPECT_EQ(input->record, "key");
    ben.StopShare();
    sim::Settle();
    StartScreen();
    sim::Settle();
    EXPECT_EQ(next.User().Get(&tagCONFCTRL_S_PARTICIPANT::isSharing), 1u);
    EXPECT_FALSE(world.LastCall("startScreenShareAux"));
}

TEST_F(ReceivedShare, ReportsTheNewNameOfItsSharer) {
    anna->StartShare();
    Heard();
    anna->Rename("Annabel");
    EXPECT_THAT(Heard(), testing::Contains("OnShareMemberNameChangeNotify {}"));
    EXPECT_STREQ(application.Last<QVOSDK::tagDataMemberInfo>().name, "Annabel");
}

TEST_F(ReceivedShare, ListsTheUserAndTheParticipants) {
    tagQvoDataMemberInfo members[5]{};
    uint32_t count = 5;
    EXPECT_EQ(qvo_conf_data_get_memberlist(members, &count), 0);
    ASSERT_EQ(count, 2u);
    EXPECT_EQ(members[0].isSelf + members[1].isSelf, 1u);
    EXPECT_STREQ(members[members[0].isSelf ? 1 : 0].name, "Anna");
    count = 1;
    EXPECT_EQ(qvo_conf_data_get_memberlist(members, &count), 0);
    EXPECT_EQ(count, 1u);
}

/// Carl shares, and joins with a second computer that has the same names. Until the servers tell whether that
/// is a rejoin, both have one userId.
TEST_F(ReceivedShare, StaysWhenItsSharerJoinsWithASecondComputer) {
    const sim::Person person{.name = "Carl", .number = "+99350"};
    sim::Participant first = conf->Join(person);
    first.StartShare();
    sim::Settle();
    const uint32_t carlId = UserId(first);
    Watch({{carlId, QVOSDK::WATCH_AUX_SHARE}});
    EXPECT_THAT(Asked(), Contains("setupAllRemoteAux " + first.RtcUserId()));
    const sim::Participant second = conf->Join(person);
    sim::Settle();
    Watch({{carlId, QVOSDK::WATCH_AUX_SHARE}});
    EXPECT_THAT(Asked(), AllOf(Contains("setupAllRemoteAux " + first.RtcUserId()),
                               Not(Contains("setupAllRemoteAux " + second.RtcUserId()))));
    EXPECT_EQ(qvo_conf_data_attach_hwnd(carlId, 5), 0);
    WaitForTwoUserIds();
    ASSERT_NE(UserId(second), carlId);
    EXPECT_TRUE(IsListedAsSharing(first));
    EXPECT_FALSE(IsListedAsSharing(second));
}

TEST_F(ReceivedShare, WhiteboardStaysWhenItsSharerJoinsWithASecondComputer) {
    const sim::Person person{.name = "Carl", .number = "+99350"};
    const sim::Participant first = conf->Join(person);
    sim::StartAuxWhiteBoard(first);
    sim::Settle();
    const uint32_t carlId = UserId(first);
    Watch({{carlId, QVOSDK::WATCH_AUX_WHITEBOARD}});
    EXPECT_THAT(Asked(), Contains("setupAllRemoteAux " + first.RtcUserId()));
    const sim::Participant second = conf->Join(person);
    WaitForTwoUserIds();
    EXPECT_THAT(Asked(), Not(Contains("setupAllRemoteAux " + second.RtcUserId())));
    EXPECT_EQ(UserId(first), carlId);
}

TEST_F(ReceivedShare, IsListedForTheOneOfTwoComputersThatSendsIt) {
    conf->Set(&tagCONFCTRL_S_CONF_STATUS::multiShareType, QVOSDK::MULTI_SHARE_MULTIPLE);
    for (const auto& [doesFirst, doesSecond] :
         {std::pair(true, false), std::pair(false, true), std::pair(true, true)}) {
        const sim::Person person{.name = "Carl", .number = doesFirst && doesSecond ? "+1" : "+2"};
        sim::Participant first = conf->Join(person);
        sim::StartAuxWhiteBoard(first);
        sim::Settle();
        sim::Participant second = conf->Join(person);
        sim::Settle();
        sim::StopAuxWhiteBoard(first);
        if (doesFirst) first.StartShare();
        if (doesSecond) second.StartShare();
        WaitForTwoUserIds();
        EXPECT_NE(UserId(first), UserId(second));
        EXPECT_EQ(IsListedAsSharing(first), doesFirst);
        EXPECT_EQ(IsListedAsSharing(second), doesSecond);
        first.Leave();
        second.Leave();
        sim::Settle();
    }
}

}  // namespace
