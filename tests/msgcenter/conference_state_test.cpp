// The application is told each change of the conference's state once, through one method.

#include <gmock/gmock.h>

#include <functional>

#include "people/ConfInfoRecord.h"
#include "support/application.h"
#include "told/CallbackToQvosdkHelper.h"

namespace {

using qvoconflogic::CallbackToQvosdkHelper;
using testing::ElementsAre;
using testing::IsEmpty;

// Holds one conference record that the tests change in place and report again. Since the same
// object is passed each time, what counts as a change can be found only by comparing with a state
// that was kept from the report before.
class ConferenceState : public testing::Test {
protected:
    void Report() {
        RunOnLogic("test", [this] { CallbackToQvosdkHelper::OnConfStateInfoChanged(record); });
    }
    /// What the application hears of this state, without the short texts about some of the changes.
    std::vector<std::string> Heard() {
        // Reports the record, then takes what the application has heard since the last call. The
        // texts are taken out by this, so a second call without a change gives an empty list.
        Report();
        std::vector<std::string> heard = application.Heard();
        std::erase_if(heard, [](const std::string& text) { return text.starts_with("OnConfEventInfo"); });
        return heard;
    }
    // Makes the first report, so that the tests start from a known state and hear just their own
    // changes. The engine is set before it because some fields are told on one engine and not on
    // the other. The one text expected here belongs to the initial state and is used up.
    ConferenceState() {
        record.m_confServerType = CONF_SERVER_NMX;
        EXPECT_THAT(Heard(), ElementsAre("OnConfAudioRecordStateChanged 0"));
    }

    Application application;
    ConfInfoRecord record;
    // Refers into `record`, so a field written through it is part of the next report.
    ConfStatus& status = record.confStatus;
};

TEST_F(ConferenceState, IsReportedOncePerChange) {
    using S = ConfStatus;
    // Each row names the text expected after one field is set, or nullptr if the application must
    // hear nothing. Values other than 1 show how a field is passed on: an audience size of 12 is
    // told as 12, while a subtitle support of 4 is told as 1. Texts and lists do not fit the field
    // type and have tests of their own below.
    constexpr struct {
        const char* told;
        uint32_t S::*field;
        uint32_t value = 1;
    } kCases[] = {
        {"OnConfAudioSubscribeControlChanged 1", &S::supportAudioSubscribeControl, 3},
        {"OnConfPermissionChanged [1]", &S::permissionType},
        {"OnConfPermissionChanged [1]", &S::scope},
        {"OnConfHandupInfoChanged {}", &S::handsupCount},
        {"OnConfHandupInfoChanged {}", &S::handupUserId},
        {"OnConfLocalRecordChanged {}", &S::isLocalRecording},
        {"OnRecordPictureLayoutAbilitiesChanged {}", &S::recordPictureLayoutAbilities},
        {"OnRecordShareVideoChanged 1", &S::recordShareVideo},
        {"OnConfAudioRecordStateChanged 1", &S::audioRecordState, 2},
        {"OnConfCloudRecordChanged {}", &S::cloudRecordState},
        {"OnConfCloudRecordChanged {}", &S::cloudRecordOccurred},
        {"OnConfCloudLiveChanged 1", &S::cloudLiveState, 2},
        {"OnConfLiveTypeChanged 1", &S::liveType},
        {"OnConfIsSimuInterpretOpenedChanged 1", &S::nmxIsSimuInterpretOpened},
        {"OnConfSupportSimuInterpretChanged 1", &S::nmxIsSupportSimuInterpret},
        {nullptr, &S::isSupportSimuInterpret},  // belongs to the RTC engine
        {"OnConfIsSupportSubtitleChanged 1", &S::isSupportSubtitle, 4},
        {"OnConfIsAllMutedChanged 1", &S::isAllMuted},
        {"OnConfIsAllowUnmuteChanged 1", &S::isAllowUnmute},
        {"OnConfIsLockedChanged 1", &S::isLocked},
        {"OnConfIsShareLockedChanged 1", &S::isShareLocked},
        {"OnInterruptSharePermissionChanged 1", &S::interruptSharePermission},
        {"OnChatPermissionChanged 2", &S::chatPermission, 2},
        {"OnEnableOriginVoiceChanged 1", &S::enableOriginVoice},
        {"OnAnnotationPermissionChanged 2 0", &S::annotationPermission, 2},
        {"OnAnnotationPermissionChanged 2 1", &S::confLevelAnnotationPermission, 2},
        {nullptr, &S::immediatelyConfStartMode},
        {"OnConfWaterMarkEnableChanged 1", &S::waterMarkState},
        {"OnConfDataGuardAudioEnableChanged 1", &S::enableDataGuardAudio},
        {"OnConfDataGuardVideoEnableChanged 1", &S::enableDataGuardVideo},
        {"OnConfForbiddenScreenShotsEnableChanged 2", &S::forbiddenScreenShotsEnableType, 2},
        {"OnConfSupportWatermarkChanged 1", &S::isSupportWatermark},
        {"OnConfSupportCohostChanged 1", &S::isSupportCohost},
        {"OnConfAudienceSizeChanged 12", &S::audienceSize, 12},
        {"OnConfAudienceVideoLayoutChanged 2", &S::audienceVideoLayout, 2},
        {"OnConfIsAllowAudienceJoinChanged 1", &S::isAllowAudienceJoin},
        {"OnConfSupportAiRecordChanged 1", &S::isSupportAiRecord},
        {"OnConfHasHostChanged 1", &S::hasHost},
        {"OnConfHostChanged 7", &S::confHost, 7},
        {"OnConfAllowJoinTypeChanged 2", &S::allowJoinUserType, 2},
        {"OnConfIsOpenWaitingRoomChanged 1", &S::isOpenWaitingRoom},
        {"OnConfSupportWaitingRoomChanged 1", &S::isSupportWaitingRoom},
        {"OnSupportInviteShareChanged 1", &S::isSupportInviteShare},
        {"OnConfEnableCancelShareChanged 1", &S::enableCancelShare},
        {"OnIsInviteOpenMicChanged 1", &S::isInviteOpenMic},
        {"OnEnableAllowOpenCameraChanged 1", &S::enableAllowOpenCamera},
        {"OnEnableForceCloseCameraChanged 1", &S::enableForceCloseCamera},
        {"OnIsAllowOpenCameraChanged 1", &S::isAllowOpenCamera},
        {"OnSupportAnnotationPermissionChanged 1", &S::supportAnnotationPermission},
        {nullptr, &S::arAssistState},
        {"OnConfVmrMaxDurationChanged 60", &S::vmrMaxDuration, 60},
        {"OnConfIsAutoMuteChanged 1", &S::isAutoMute},
        {"OnConfIsHardTerminalAutoMuteChanged 1", &S::isHardTerminalAutoMute},
        {"OnConfIsInviteMobileAutoMuteChanged 1", &S::isInviteMobileAutoMute},
        {"OnSimultaneousInterpretationTypeChanged 1", &S::simultaneousInterpretationType},
        {nullptr, &S::forceWatermark},
        {"OnConfIsIntelligentAssistantOpenedChanged 1", &S::intelligentVoiceAssistantState},
        {"OnConfIsSupportIntelligentAssistantChanged 1", &S::supportIntelligentVoiceAssistant},
        {nullptr, &S::isSupportInviteMic},
        {"OnBreakoutConfStateChanged 2", &S::breakoutConfStatus, 2},
        {"OnOnlyOpenCameraShowStateChanged 1", &S::onlyOpenCameraShowState},
        {"OnSummaryStateChangedNotify 1", &S::summaryState},
    };
    // The report of the constructor must have left nothing behind, or the first row would get a
    // text that is not its own.
    EXPECT_THAT(Heard(), IsEmpty());
    // The rows build on each other, because no field is set back. The order matters for methods
    // that tell two fields: the first annotation row expects "2 0", and the next one "2 1", since
    // the permission of 2 from the row before is still set. A row put between others must not
    // change what later rows expect.
    for (const auto& [told, field, value] : kCases) {
        // Names the row in a failure message. A silent row has no text, and a null pointer must
        // not be given here.
        SCOPED_TRACE(told ? told : "silent");
        status.*field = value;
        if (told) {
            EXPECT_THAT(Heard(), ElementsAre(told));
        }
        // For a row with a text this is the second report of the same state, which must be silent.
        // For a row without one it is the first report after the change, so it shows that the
        // change itself is not told.
        EXPECT_THAT(Heard(), IsEmpty());
    }
}

TEST_F(ConferenceState, ReportsTheKindsOfLiveAddresses) {
    // The empty part between the two commas counts as well, which makes three kinds.
    strcpy(status.liveAddrTypes, "a,,b");
    EXPECT_THAT(Heard(), ElementsAre("OnLiveAddrTypeChanged [3]"));
    // An empty text means no kinds at all, not one kind with an empty name.
    status.liveAddrTypes[0] = '\0';
    EXPECT_THAT(Heard(), ElementsAre("OnLiveAddrTypeChanged [0]"));
}

TEST_F(ConferenceState, ReportsTheEndOfTheComposedPicture) {
    RunOnLogic("test", [] {
        // Tells the application of a composed picture first, so that there is one whose end can be
        // reported.
        const tagQvoCustomMultiPicInfo picture{.picNum = 2};
        CallbackToQvosdkHelper::OnCustomMultiPicChanged(&picture, 1);
    });
    EXPECT_EQ(application.Last<CustomMultiPicInfo>().picNum, 2u);
    status.confModeType = CONF_MODE_MULTI_PICTURE;
    // The result is not needed, but the call is. It reports the mode with several pictures, so
    // that the next report shows a change from that mode to the free one, and it uses up the texts
    // heard on the way.
    Heard();
    status.confModeType = CONF_MODE_FREE;
    EXPECT_THAT(Heard(), ElementsAre("OnCustomMultiPicChanged {}"));
    // The end is told as a picture count of 0, through the same method that told the 2 before.
    EXPECT_EQ(application.Last<CustomMultiPicInfo>().picNum, 0u);
}

TEST_F(ConferenceState, ReportsLanguagesWithoutTheHiddenOne) {
    constexpr uint32_t kHidden = 37;
    status.interpretChannels.count = 3;
    // Gives the languages 35, 36 and 37. The last is the hidden one, so two are told.
    for (uint32_t i = 0; i < 3; ++i) status.interpretChannels.channels[i].language = 35 + i;
    // Uses Report and the application directly instead of Heard, so the short texts are not
    // filtered out here and would make the comparison fail.
    Report();
    EXPECT_THAT(application.Heard(), ElementsAre("OnConfSimuInterpretChanged [2]"));

    status.interpretChannels.count = 1;
    // With the hidden language alone, the application must still hear of the change, as an empty
    // list.
    status.interpretChannels.channels[0].language = kHidden;
    Report();
    EXPECT_THAT(application.Heard(), ElementsAre("OnConfSimuInterpretChanged [0]"));

    // The servers may send any number. There is room for 31 languages, and two of them are hidden here.
    status.interpretChannels.count = 0xFFFFFFFF;
    // The count is cut to the 31 places. Channel 0 was set to 37 just now and channel 2 still has
    // it from the first step, so 31 - 2 = 29 languages are told.
    Report();
    EXPECT_THAT(application.Heard(), ElementsAre("OnConfSimuInterpretChanged [29]"));
}

/// On the RTC engine the user cannot record, but hosts can.
TEST_F(ConferenceState, TellsOnBothEnginesThatTheUserIsRecorded) {
    for (const tagConfServerType engine : {CONF_SERVER_NMX, CONF_SERVER_RTC}) {
        SCOPED_TRACE(engine);
        record.m_confServerType = engine;
        // Ends with 0, so that setting 1 is a change again when the next engine has its turn.
        for (const uint32_t isRecorded : {1, 0}) {
            // Both fields change in one report, and the application hears of them in a fixed
            // order, the local recording first.
            status.isLocalRecording = status.cloudRecordState = isRecorded;
            EXPECT_THAT(Heard(), ElementsAre("OnConfLocalRecordChanged {}", "OnConfCloudRecordChanged {}"));
            EXPECT_EQ(application.Last<tagLocalRecordInfo>().isLocalRecording, isRecorded);
            EXPECT_EQ(application.Last<tagCloudRecordInfo>().cloudRecordState, isRecorded);
        }
    }
    // The record is still on the RTC engine after the loop. There the user cannot record, so this
    // ability must not be told.
    status.supportLocalRecord = 1;
    EXPECT_THAT(Heard(), IsEmpty());
}

}  // namespace
