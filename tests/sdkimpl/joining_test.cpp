// Conferences through the exported functions, as an application uses them.

#include "conffactory/CallOkoWrapper.h"
#include "oko_confctrl/chat_records.h"
#include "oko_confctrl/conf_records.h"
#include "qvo/capi.h"
#include "qvo/private.h"
#include "qvo/sdk/chat.h"
#include "qvo/service/conf_ctrl.h"
#include "qvo/service/service.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/world.h"
#include "support/application.h"
#include "support/temp_folder.h"
#include "told/CallbackToQvosdkHelper.h"

#include <gmock/gmock.h>

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

// Runs the exported functions against the simulated servers, on a clock that the test moves. The
// user is not logged in at first; a test calls LogIn when it needs that.
class JoinRequests : public testing::Test {
protected:
    JoinRequests() {
        tagQvoConfInitParam param{};
        // Leaves out the last byte, which stays zero from the initialization and ends the text.
        logs.Path().copy(param.log_path, sizeof param.log_path - 1);
        EXPECT_EQ(qvo_set_init_param(&param), SDKERR_SUCCESS);
        // From here on, sim::Settle also waits for the logic thread. Without this, Outcomes could
        // look before a report has been made.
        sim::AddSettler([] { MsgMainThreadMgr::GetInstance().WaitUntilIdle(); });
        sim::Clock::TakeOver();
        // Takes away what was reported during the start, so that a test sees its own outcomes.
        Outcomes();
    }
    // The members are destroyed after this body, so the application and the log folder still exist
    // while the library shuts down.
    ~JoinRequests() override { qvo_conf_uninit(); }

    // No login succeeds here. After three that timed out, a join no longer waits for one, as the
    // test WaitForTheLogin shows.
    static void LogIn() {
        for (int failed = 0; failed < 3; ++failed)
            SdkPrivateCallConfManager::SetLoginResult(SDKERR_LOGIN_TIMEOUT);
        sim::Settle();
    }
    static int JoinById(const char* confId) {
        const tagQvoConfAdvanceSet devices{};
        return qvo_conf_join_by_confid(confId, "", &devices);
    }
    static int JoinByOneKey(const char* confId) {
        tagQvoOneKeyEnterConfParamEx param{};
        std::string(confId).copy(param.confId, sizeof param.confId - 1);
        // Without a server type the request is refused, even while another join is waiting. The
        // refusal must leave no trace, as the same record is used again right away.
        EXPECT_EQ(static_cast<uint32_t>(qvo_conf_join_one_key_ex(&param)), SDKERR_CONF_KIND_UNSUPPORTED);
        param.confServerType = 1;
        return qvo_conf_join_one_key_ex(&param);
    }
    // Gives the results of joins and the ends of conferences since the last call. Other reports
    // are dropped and cannot be asked for later.
    std::vector<std::string> Outcomes() {
        sim::Settle();
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard, [](const std::string& text) {
            return !text.starts_with("OnJoinConf") && !text.starts_with("OnConfEnded");
        });
        return heard;
    }

    TempFolder logs;
    Application application;
};

TEST_F(JoinRequests, CanBeRepeatedAfterARefusal) {
    LogIn();
    for (const auto join : {&JoinById, &JoinByOneKey}) {
        // The first join fails inside the function itself, so its return value is the whole answer
        // and no callback may follow. The second one is accepted, and fails later through the
        // callback because there is no conference 404.
        sim::World::Get().RefuseNext("get_conf_authinfo", 1);
        EXPECT_NE(join("404"), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), IsEmpty());
        EXPECT_EQ(qvo_conf_is_inconf(), 0);

        EXPECT_EQ(join("404"), SDKERR_SUCCESS);
        EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed 111070005")));
    }
}

TEST_F(JoinRequests, WaitForTheLogin) {
    EXPECT_EQ(JoinById("404"), SDKERR_SUCCESS);
    // One join is already waiting for the login, so further ones are refused at once. That is why
    // a single outcome follows in the end.
    EXPECT_EQ(JoinById("405"), SDKERR_CONF_EXIST);
    EXPECT_EQ(JoinByOneKey("405"), SDKERR_CONF_EXIST);
    EXPECT_THAT(Outcomes(), IsEmpty());
    LogIn();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed 111070005")));
}

TEST_F(JoinRequests, UserStaysOutAfterLeavingBeforeTheLogin) {
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    EXPECT_EQ(JoinById("1"), SDKERR_SUCCESS);
    qvo_conf_leave_conf();
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfFailed 411000114"),
                                        StartsWith("OnConfEndedNotify 414100045")));
    LogIn();
    // Gives a join that was merely put off the time to start after all.
    sim::Clock::Advance(1min);
    EXPECT_THAT(Outcomes(), IsEmpty());
    EXPECT_TRUE(sim::World::Get().Calls("join_conf").empty());

    // The join that was given up must not count as still waiting, or this one would be refused.
    EXPECT_EQ(JoinById("1"), SDKERR_SUCCESS);
    EXPECT_THAT(Outcomes(), ElementsAre(StartsWith("OnJoinConfSuccess")));
}

TEST_F(JoinRequests, ChatMessageIsSentWithItsReceivers) {
    LogIn();
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    EXPECT_EQ(JoinById("1"), SDKERR_SUCCESS);
    Outcomes();

    QVOSDK::tagChatReceiverInfo receivers[] = {{"u1", "Anna"}, {"u2", "Ben"}};
    QVOSDK::tagSendChatMessageInfo message{};
    strcpy(message.content, "hello");
    message.messageType = static_cast<QVOSDK::tagChatMessageType>(3);
    message.receiverSize = 2;
    message.receivers = receivers;
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->SendChatMessage(&message);
    const auto sent = sim::World::Get().LastCall("send_chat_message");
    ASSERT_TRUE(sent);
    const auto record = sent->As<tagCONFCTRL_S_CHAT_MESSAGE>();
    EXPECT_STREQ(record.content, "hello");
    // The message of type 3 with two receivers goes out as a private message of type 0.
    EXPECT_EQ(record.receiverSize, 2u);
    EXPECT_EQ(record.isPrivate, 1u);
    EXPECT_EQ(record.messageType, 0u);
}

/// An application that fills the record with strncpy leaves a text without an end if it is too long.
TEST_F(JoinRequests, UnterminatedTextsEndWithAWholeCharacter) {
    LogIn();
    sim::World::Get().AddConference({.id = "1"});
    EXPECT_EQ(JoinById("1"), SDKERR_SUCCESS);
    Outcomes();
    // The single "x" makes the characters end at odd lengths. A cut at an even length would split
    // one: 8999 = 1 + 2 * 4499 and 255 = 1 + 2 * 127 are both whole.
    std::string text = "x";
    while (text.size() < 10000) text += "\u00e9";  // takes two bytes

    QVOSDK::tagSendChatMessageInfo message{};
    // Fills the field to its last byte. std::string::copy adds no zero at the end.
    text.copy(message.content, sizeof message.content);
    qvoconflogic::ConfServiceMgr::GetConfService()->GetConfCtrl()->SendChatMessage(&message);
    const auto sent = sim::World::Get().LastCall("send_chat_message");
    ASSERT_TRUE(sent);
    EXPECT_EQ(sent->As<tagCONFCTRL_S_CHAT_MESSAGE>().content, text.substr(0, 8999));

    tagQvoAttendeeInfo attendee{.number = "123"};
    text.copy(attendee.name, sizeof attendee.name);
    EXPECT_EQ(qvo_conf_add_attendee(&attendee, 1), SDKERR_SUCCESS);
    const auto invited = sim::World::Get().LastCall("add_attendee");
    ASSERT_TRUE(invited);
    EXPECT_EQ(invited->As<tagCONFCTRL_S_ATTENDEE>().name, text.substr(0, 255));
}

// ---- What other parts of the library ask about the running conference ----

TEST_F(JoinRequests, ServerSettingsWaitForTheEndOfTheConference) {
    const auto set = [] {
        const tagCK_CONF_S_KWZ_CONFIG_RESULT config{.count = 1};
        return RunOnLogic("test", [&] { return CallOkoWrapper::SetCfgFromServer(config); });
    };
    LogIn();
    sim::World::Get().AddConference({.id = "1", .hasWaitingRoom = true});
    ASSERT_EQ(JoinById("1"), SDKERR_SUCCESS);
    Outcomes();
    // Accepted, but kept back while the conference is running. There is room for one such set, so
    // the next call fails.
    EXPECT_EQ(set(), SDKERR_SUCCESS);
    sim::Clock::Advance(1s);
    EXPECT_EQ(set(), SDKERR_FAILED) << "the earlier settings must still be waiting";
    qvo_conf_leave_conf();
    Outcomes();
    // The settings that were kept back need a moment after the conference to be taken over. Then
    // there is room again.
    sim::Clock::Advance(1s);
    sim::Settle();
    EXPECT_EQ(set(), SDKERR_SUCCESS);
}

}  // namespace
