#include <gmock/gmock.h>

#include <functional>

#include "confctrl/ConfInfoRecord.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "support/application.h"

// What the application hears of the conference's state: each change once, by one method.

namespace {

using qvoconflogic::CallbackToQvosdkHelper;
using testing::ElementsAre;
using testing::IsEmpty;

class ConferenceState : public testing::Test {
protected:
    void Report() {
        RunOnLogic("test", [this] { CallbackToQvosdkHelper::OnConfStateInfoChanged(record); });
    }
    /// The first report also tells that the sound is not being recorded.
    ConferenceState() {
        record.m_confServerType = CONF_SERVER_NMX;
        Report();
        application.Heard();
    }

    Application application;
    ConfInfoRecord record;
    ConfStatus& status = record.confStatus;
};

TEST_F(ConferenceState, IsToldOncePerChange) {
    Report();
    EXPECT_THAT(application.Heard(), IsEmpty());

    const struct {
        const char* told;
        std::function<void()> change;
    } kCases[] = {
        {"OnConfIsShareLockedChanged 1", [&] { status.isShareLocked = 1; }},
        {"OnConfAudienceSizeChanged 12", [&] { status.audienceSize = 12; }},
        {"OnConfHandupInfoChanged {}", [&] { status.handsupCount = 2; }},
        {"OnConfLocalRecordChanged {}", [&] { status.isLocalRecording = 1; }},
        {"OnConfIsSupportSubtitleChanged 1", [&] { status.isSupportSubtitle = 4; }},
        {"OnConfLiveTypeChanged 1", [&] { status.liveType = 1; }},
        {"OnConfPermissionChanged [1]", [&] { status.scope = 3; }},
        {"OnLiveAddrTypeChanged [2]", [&] { strcpy(status.liveAddrTypes, "first,second"); }},
        {"OnConfWaterMarkEnableChanged 1", [&] { status.waterMarkState = 1; }},
        {"OnConfAudioRecordStateChanged 1", [&] { status.audioRecordState = 2; }},
        {"OnConfSupportSimuInterpretChanged 1", [&] { status.nmxIsSupportSimuInterpret = 1; }},
        {"OnAnnotationPermissionChanged 2 1", [&] { status.confLevelAnnotationPermission = 2; }},
        {"OnBreakoutConfStateChanged 2", [&] { status.breakoutConfStatus = 2; }},
    };
    for (const auto& [told, change] : kCases) {
        change();
        Report();
        EXPECT_THAT(application.Heard(), ElementsAre(told));
        Report();
        EXPECT_THAT(application.Heard(), IsEmpty()) << told;
    }
}

TEST_F(ConferenceState, AnnouncesLanguagesWithoutTheHiddenOne) {
    constexpr uint32_t kHidden = 37;
    status.interpretChannels.count = 3;
    for (uint32_t i = 0; i < 3; ++i) status.interpretChannels.channels[i].language = 35 + i;
    Report();
    EXPECT_THAT(application.Heard(), ElementsAre("OnConfSimuInterpretChanged [2]"));

    status.interpretChannels.count = 1;
    status.interpretChannels.channels[0].language = kHidden;
    Report();
    EXPECT_THAT(application.Heard(), ElementsAre("OnConfSimuInterpretChanged [0]"));

    status.interpretChannels.count = 0xFFFFFFFF;  // came from outside; 31 are there, two of them hidden
    Report();
    EXPECT_THAT(application.Heard(), ElementsAre("OnConfSimuInterpretChanged [29]"));
}

TEST_F(ConferenceState, KeepsForAConferenceOfThePhoneEngineWhatItDoesNotTell) {
    record.m_confServerType = CONF_SERVER_RTC;
    status.isLocalRecording = 1;
    status.cloudRecordState = 1;
    Report();
    EXPECT_THAT(application.Heard(), IsEmpty());
    record.m_confServerType = CONF_SERVER_NMX;
    Report();
    EXPECT_THAT(application.Heard(), IsEmpty());
    EXPECT_EQ(RunOnLogic("test", &CallbackToQvosdkHelper::GetConfLocalRecord).isLocalRecording, 1u);
}

TEST_F(ConferenceState, WaitsForTheApplicationToListen) {
    application.Ignore<IQvoConfStateNotifyCallback>();
    status.isLocked = 1;
    Report();
    application.Listen<IQvoConfStateNotifyCallback>();
    Report();
    EXPECT_THAT(application.Heard(), testing::Contains("OnConfIsLockedChanged 1"));
}

}  // namespace
