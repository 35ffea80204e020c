/*
 * Lets the simulation say phrases and checks which groups reach an observer of the message centre.
 * Audio is accepted only between a successful WakeupInit and the next WakeupUnInit. Say waits
 * after each write, so that a notification has arrived before the test looks at the groups.
 */
#include "devicemgr/WakeupAdaptor.h"

#include <gmock/gmock.h>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "sim/activity.h"
#include "sim/wakeup.h"

namespace {

using testing::ElementsAre;

class Groups final : public IMsgObserver {
public:
    Groups() { MsgCenter::GetInstance().GetMsgDispatcher().RegisterObserver(WAKEUP_SDK_NOTIFY, *this); }
    ~Groups() override { MsgCenter::GetInstance().GetMsgDispatcher().RemoveObserver(*this); }
    void OnRecvOkoMsg(const OkoMsgData& msg) override { heard.push_back(msg.param1); }

    std::vector<uint32_t> heard;
};

tagSDKERR Say(const char* word) {
    // The samples stay zero, because the simulation is told the phrase separately.
    static int16_t sound[160];
    sim::SayWakeWord(word);
    const tagSDKERR result = WakeupAdaptor::WriteAudio({sound, sizeof sound});
    sim::Settle();
    RunOnLogic("deliver", [] {});
    return result;
}

TEST(Wakeup, ReportsTheGroupOfAWakeWord) {
    Groups groups;
    EXPECT_EQ(Say("hello assistant"), SDKERR_MEDIA_NOT_READY);
    // Removes the phrase of the refused write, so that it cannot be recognised after the start.
    sim::TakeSpokenWords();
    EXPECT_EQ(WakeupAdaptor::WakeupInit("/log", ""), SDKERR_MEDIA_NOT_READY);

    for (int i = 0; i < 2; ++i) ASSERT_EQ(WakeupAdaptor::WakeupInit("/log", "/model"), SDKERR_SUCCESS);
    EXPECT_EQ(Say("goodbye"), SDKERR_SUCCESS);
    EXPECT_EQ(Say("good morning"), SDKERR_SUCCESS);
    EXPECT_EQ(Say("hello assistant"), SDKERR_SUCCESS);
    // Three phrases give two groups, so one of them is no wake word.
    EXPECT_THAT(groups.heard, ElementsAre(2, 0));
    EXPECT_EQ(WakeupAdaptor::WriteAudio({nullptr, 0}), SDKERR_INVALID_ARGUMENT);

    EXPECT_EQ(WakeupAdaptor::WakeupUnInit(), 0);
    // Starts are not counted: after two of them, the first stop already ends the detector.
    EXPECT_EQ(WakeupAdaptor::WakeupUnInit(), 1);
    EXPECT_EQ(Say("goodbye"), SDKERR_MEDIA_NOT_READY);
    EXPECT_THAT(groups.heard, ElementsAre(2, 0));
}

}  // namespace
