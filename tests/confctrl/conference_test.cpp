/*
 * Follows one conference object through leaving, a change of role, the join of the media room and
 * the choice of a route to the data conference. The tests enter a simulated conference, then call
 * the object's handlers directly on the logic thread, in place of the engine or the servers. They
 * judge the result by the conference's detail record, by the notices told and by the calls that
 * reached the simulated servers.
 */
#include "confctrl/NMXConferenceImpl.h"
#include "confctrl/in_conference.h"
#include "conffactory/JoinOutcome.h"
#include "nmxadaptor/NmxRooms.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/request_records.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/capi/join_records.h"
#include "support/misuse.h"
#include "util/Copy.h"

namespace {

using namespace std::chrono_literals;
using sim::World;
using std::chrono::milliseconds;

// ---- Leaving ----

TEST_F(InConference, LeavingTellsTheServersWhetherTheUserWillRejoin) {
    Enter({.id = "123"});
    for (const uint32_t reason : {QVO_LEAVE_CONF, QVO_LEAVE_CONF_TO_REJOIN}) {
        OnLogic([&] { conf->LeaveConfEx(reason, 0); });
        const auto leave = World::Get().LastCall("leave_conf");
        ASSERT_TRUE(leave);
        const auto request = leave->As<tagCONFCTRL_S_LEAVE_CONF_PARAM>();
        EXPECT_EQ(request.isRejoin, reason == QVO_LEAVE_CONF_TO_REJOIN);
        EXPECT_EQ(request.isUseTempToken, 0u);
    }
}

TEST_F(InConference, OnlyTheAccessNumberIsKeptAfterLeaving) {
    Enter({.id = "123"});
    // The reference is taken before the reset and read after it, so ResetAfterLeave has to clear
    // the record in place. Everything runs in one task, so no other work on the logic thread comes
    // between the reset and the checks.
    OnLogic([&] {
        ConfInfoRecord& detail = conf->GetConfDetail();
        detail.joinText = "+1 555";
        detail.confStatus.isPaused = 1;
        detail.broadcastPicture.emplace();
        conf->ResetAfterLeave(QVO_LEAVE_CONF);
        EXPECT_EQ(detail.joinText, "+1 555");
        EXPECT_EQ(detail.confHandle, 0u);
        EXPECT_EQ(detail.confStatus.isPaused, 0u);
        EXPECT_FALSE(detail.broadcastPicture);
    });
}

// ---- Roles ----

TEST_F(InConference, ChangeOfRoleMaySucceedAfterItsTimeLimit) {
    Enter({.id = "123", .isWebinar = true});
    sim::Clock::TakeOver();
    // Notices are not forgotten between calls, so the list grows: it is empty, then {2}, then {2,
    // 1}.
    const auto outcomes = [&] {
        std::vector<uint32_t> all;
        for (const Notice& notice : Told(UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY)) {
            const auto change = notice.As<tagQvoSwitchRoleNotify>();
            EXPECT_EQ(change.role, 2u);
            all.push_back(change.outcome);
        }
        return all;
    };
    Do([&] { conf->SwitchRoleStart(2); });
    // The limit is ten seconds. At 9999 ms nothing may be told yet, and the next millisecond
    // brings outcome 2.
    sim::Clock::Advance(9999ms);
    EXPECT_THAT(outcomes(), testing::IsEmpty());
    sim::Clock::Advance(1ms);
    EXPECT_THAT(outcomes(), testing::ElementsAre(2));

    // The confirmation comes after the timeout was reported. It still counts: outcome 1 follows,
    // and the conference takes over the role.
    Do([&] { conf->SwitchRoleEnd(2); });
    EXPECT_THAT(outcomes(), testing::ElementsAre(2, 1));
    EXPECT_EQ(OnLogic([&] { return conf->GetConfDetail().confStatus.confRole; }), 2);
}

// ---- The media room ----

TEST_F(InConference, ServersTimeIsUpdatedWhenTheMediaRoomIsJoined) {
    const ProvokedMisuse misuse;  // no engine has joined a media room, so the reports have no handle
    Enter({.id = "123"});
    sim::Clock::TakeOver();
    // Sets the start of the join back by `elapsed`, so the handler measures exactly that duration
    // while the test controls the clock. Gives the server time as the handler leaves it.
    const auto timeAfter = [&](milliseconds elapsed, const char* told) {
        return OnLogic([&] {
            ConfInfoRecord& detail = conf->GetConfDetail();
            detail.joinRunTime = VESK_GetSysRunTimeEx() - elapsed.count();
            CopyText(detail.confStatus.serverTime, told);
            conf->GetNMXConference()->HandleRtcNotifyJoinRoomSuccess(
                {}, {}, {}, sorvik::nmx::SRTC_CLOUD_VIRTUAL_BACKGROUND_OFF, {});
            return std::string(detail.confStatus.serverTime);
        });
    };
    // The duration of the join is added to the servers' milliseconds: 1700000000000 + 500. The
    // text stays as it was after a join of 30 seconds, and when it is zero, not a number, or too
    // large for a signed 64-bit integer, as 2^63 in the last case is.
    EXPECT_EQ(timeAfter(500ms, "1700000000000"), "1700000000500");
    EXPECT_EQ(timeAfter(30000ms, "1700000000000"), "1700000000000");
    EXPECT_EQ(timeAfter(500ms, "0"), "0");
    EXPECT_EQ(timeAfter(500ms, "soon"), "soon");
    EXPECT_EQ(timeAfter(500ms, "9223372036854775808"), "9223372036854775808");

    std::vector<uint32_t> order;
    for (const Notice& notice : Told()) order.push_back(notice.id);
    // The five calls above each send notices, and only the order of the first three matters. If
    // there were fewer, resize would add zeros and the comparison would fail.
    order.resize(3);
    EXPECT_THAT(order,
                testing::ElementsAre(UIMSG_NOTIFY_IS_SRTP_MODE_NOTIFY, UIMSG_NOTIFY_MOBILE_CONF_CONNECTED,
                                     UIMSG_NOTIFY_UPDATE_CONFINFO_NOTIFY));
}

TEST_F(InConference, TwoOtherMediaServersAreTriedBeforeTheJoinFails) {
    constexpr uint32_t kJoinedAlready = 90000051;
    Enter({.id = "123"});
    Do([] { JoinOutcome::GetInstance().Begin(); });
    // Numbers the requests from 1 to 4, so that no two failures arrive under the same currentSn.
    // Returns how many times another media server has been asked for so far.
    auto fail = [&, request = 0](uint32_t error) mutable {
        NmxRooms::Get().currentSn = std::to_string(++request);
        Do([&] { conf->GetNMXConference()->HandleRtcNotifyJoinRoomFailure(error, "no answer"); });
        return World::Get().Calls("Apply_Refresh_Nmx").size();
    };
    // This error does not use up an attempt: no other server is asked for, and two are still tried
    // afterwards.
    EXPECT_EQ(fail(kJoinedAlready), 0u);
    EXPECT_EQ(fail(7), 1u);
    EXPECT_EQ(fail(7), 2u);
    EXPECT_THAT(Told(UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED), testing::IsEmpty());
    // The third real failure asks for no further server, so the count stays at 2. The failure is
    // told now, as 900000000 plus the error: 900000007.
    EXPECT_EQ(fail(7), 2u);
    const auto told = Told(UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0].result, 900000007);
}

// ---- The data conference ----

struct Route {
    uint32_t netSwitchType;
    bool hasAdn;
    const char* address;
    const char* port;
};

TEST_F(InConference, TheDataConferenceIsReachedOverTheNetworkInUse) {
    Enter({.id = "123"});
    // Type 0 takes the server's own address, type 1 the sbc address, and type 2 the adn address.
    // The last two rows differ only in hasAdn: without that support, type 2 falls back to the sbc
    // address.
    for (const auto& [netSwitchType, hasAdn, address, port] : {
             Route{0, true, "first", "1"},
             Route{1, true, "border", "2"},
             Route{2, true, "adn", "3"},
             Route{2, false, "border", "2"},
         }) {
        tagCONFCTRL_S_DATACONF_PARAMS params{};
        CopyText(params.server_address, "first");
        CopyText(params.server_udp_port, "1");
        CopyText(params.sbcAddress, "border");
        CopyText(params.sbc_udp_port, "2");
        CopyText(params.adnDomain, "adn");
        CopyText(params.adn_udp_port, "3");
        CopyText(params.sbcdomian, "domain");
        Do([&] {
            conf->GetConfDetail().m_mrcNegoInfo.isSupportAdn = hasAdn;
            conf->HandleBigParamNotify(0, &params, netSwitchType);
        });
        const auto told = Told(UIMSG_NOTIFY_BIG_CONF_PARAMS_NOTIFY);
        ASSERT_EQ(told.size(), 1u);
        const auto param = told[0].As<QVOSDK::tagJoinShareConfParamInfo>();
        // This field carries the chosen address whatever the route, so it is "first" for type 0.
        EXPECT_STREQ(param.sbcAddress, address);
        EXPECT_STREQ(param.ports[2], port);
        // Only the adn route has no backup. The string_view makes this a comparison of text, not
        // of pointers.
        EXPECT_STREQ(param.backupAddress, std::string_view(address) == "adn" ? "" : "domain");
        // The handler also writes its choice back into the caller's record, which is why `params`
        // is built anew for each route.
        EXPECT_STREQ(params.server_address, address);
        Forget();
    }
}

}  // namespace
