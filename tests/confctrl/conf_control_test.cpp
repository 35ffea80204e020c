/*
 * Checks the conference controls of ConfCtrlManager from inside a simulated conference. A table
 * pairs requests with the status field each one changes and the notification that reports it. One
 * test walks it after entering with the host password and expects success, another without the
 * password and expects refusal. The last two raise server events directly.
 */
#include <functional>

#include "confctrl/in_conference.h"
#include "oko_confctrl/event_records.h"
#include "sim/log_capture.h"

namespace {

using Status = tagCONFCTRL_S_CONF_STATUS;

struct Request {
    std::function<tagSDKERR(ConfCtrlManager&)> ask;
    uint32_t Status::*state;
    uint32_t value;
    uint32_t notification;
    // The value that the notification carries, given only where it differs from the one the
    // servers keep: SetCallInRestriction(3) leaves 2 in allowJoinUserType but reports 3. The
    // default reads `value`, so this member must stay declared after it.
    uint32_t told = value;
};
// MuteConf comes before UnmuteConf, so that isAllMuted is 1 when the later request has to bring it
// to 0.
const Request kRequests[] = {
    {[](ConfCtrlManager& m) { return m.MuteConf(0); }, &Status::isAllMuted, 1, UIMSG_NOTIFY_MUTE_CONF_RESULT},
    {[](ConfCtrlManager& m) { return m.EnableAttendeeUnmute(1); }, &Status::isAllowUnmute, 1,
     UIMSG_NOTIFY_MODIFY_UNMUTE_RESULT},
    {[](ConfCtrlManager& m) { return m.UnmuteConf(); }, &Status::isAllMuted, 0,
     UIMSG_NOTIFY_MUTE_CONF_RESULT},
    {[](ConfCtrlManager& m) { return m.AllowAttendeeRename(0); }, &Status::isAllowRename, 0,
     UIMSG_NOTIFY_ALLOW_ATTENDEERENAME_RESULT},
    {[](ConfCtrlManager& m) { return m.SetChatPermission(2); }, &Status::chatPermission, 2,
     UIMSG_NOTIFY_SET_CHAT_PERMISSION_RESULT},
    {[](ConfCtrlManager& m) { return m.OpenWaitingRoom(1); }, &Status::isOpenWaitingRoom, 1,
     UIMSG_NOTIFY_OPEN_WAITING_ROOM_RESULT},
    {[](ConfCtrlManager& m) { return m.SetCallInRestriction(3); }, &Status::allowJoinUserType, 2,
     UIMSG_NOTIFY_SET_CALL_IN_RESTRICTION_RESULT, 3},
    {[](ConfCtrlManager& m) { return m.ModifyInterruptSharePermission(1); },
     &Status::interruptSharePermission, 1, UIMSG_NOTIFY_MODIFY_INTERRUPT_SHARE_PERMISSION_RESULT},
};

TEST_F(InConference, RequestChangesTheConferenceAndReportsItsResult) {
    Enter({.id = "123", .hostPassword = "h"}, "h");
    for (const Request& request : kRequests) {
        EXPECT_EQ(OnLogic([&] { return request.ask(*conf->GetConfCtrlMgr()); }), 0u);
        const auto told = Told(request.notification);
        ASSERT_EQ(told.size(), 1u) << request.notification;
        EXPECT_EQ(told[0].result, 0) << request.notification;
        EXPECT_EQ(told[0].param, request.told) << request.notification;
        EXPECT_EQ(world->Get(request.state), request.value) << request.notification;
        // Two rows share UIMSG_NOTIFY_MUTE_CONF_RESULT, so without this the second of them would
        // find two notices instead of one.
        Forget();
    }
}

TEST_F(InConference, RequestReportsTheServersRefusal) {
    Enter({.id = "123", .hostPassword = "h"});
    for (const Request& request : kRequests) {
        OnLogic([&] { request.ask(*conf->GetConfCtrlMgr()); });
        const auto told = Told(request.notification);
        ASSERT_EQ(told.size(), 1u) << request.notification;
        EXPECT_EQ(told[0].result, static_cast<int>(sim::kNoPermission)) << request.notification;
        Forget();
    }
}

/// An event may come without its record. At least 83 of the events have an observer, which has to notice
/// that.
TEST_F(InConference, EventsWithoutTheirRecordsAreHarmless) {
    Enter({.id = "123"});
    sim::LogCapture log;
    for (const OkoEventRow& row : kOkoEventRows) sim::RaiseConfctrlEvent(row.event, 1, 1);
    sim::Settle();
    // With 90 rows, for example, at most 7 such lines may be logged. The subtraction is unsigned,
    // so the table needs at least 83 rows.
    EXPECT_LE(log.Count("msg id observer is null id is: "), std::size(kOkoEventRows) - 83);
}

TEST_F(InConference, EventsReachTheNewestConference) {
    Enter({.id = "123"});
    for (int i = 0; i < 200; ++i) {
        Do([&] {
            Drop();
            conf = NewConf({});
        });
    }
    // NewConf gives each replacement the handle that Enter obtained, so the handle cannot tell the
    // retired objects from the one assigned last.
    sim::RaiseConfctrlEvent(CONFCTRL_E_EVT_CONF_MNG_STATE_NOTIFY, 0, 1);
    sim::Settle();
    EXPECT_EQ(OnLogic([&] { return conf->GetConfDetail().m_confMngNotOk; }), 1u);
}

}  // namespace
