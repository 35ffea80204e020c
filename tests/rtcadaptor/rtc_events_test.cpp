/*
 * Calls the handler of engine events directly, as the engine would, while no conference exists.
 * Sound levels are checked by the notifications that reach the application, camera and device
 * states by the log. The last test is about threads and missing records: the handler has to return
 * without help from the logic thread and must cope with null pointers.
 */
#include <gmock/gmock.h>

#include <thread>

#include "confctrl/RTCNotifyAdaptor.h"
#include "sim/log_capture.h"
#include "support/application.h"
#include "support/with_world.h"

namespace {

using namespace sorvik::rtc;
using testing::ElementsAre;
using testing::IsEmpty;

/// Events of the engine while the user is in no conference.
class RtcEvents : public WithWorld {
protected:
    ISRTCEngineEventHandler& events = GetRTCNotifyAdaptor();
    Application application;
};

TEST_F(RtcEvents, ReportSoundLevelsFrom0To10) {
    // Levels from 0 to 100 are rounded to tenths: 5 becomes 1, 4 becomes 0 and 94 becomes 9.
    const auto heardOf = [&](uint32_t level) {
        events.onLocalAudioLevel(level, 0);
        return application.Heard();
    };
    EXPECT_THAT(heardOf(5), ElementsAre("OnMicInputLevelChanged 1"));
    EXPECT_THAT(heardOf(4), ElementsAre("OnMicInputLevelChanged 0"));
    EXPECT_THAT(heardOf(94), ElementsAre("OnMicInputLevelChanged 9"));
    // The level must be capped before it is rounded. Adding 5 to 0xFFFFFFFF in 32 bits would wrap
    // to 4 and give 0 instead of 10.
    EXPECT_THAT(heardOf(0xFFFFFFFF), ElementsAre("OnMicInputLevelChanged 10"));
    events.onLocalAudioLevel(50, 1);  // not the microphone's level
    const SRTCLocalAudioLevels silence{};
    events.onLocalAudioLevels(&silence);
    EXPECT_THAT(application.Heard(), IsEmpty());
    const SRTCLocalAudioLevels levels{.micLevel = 20, .spkLevel = 30};
    events.onLocalAudioLevels(&levels);
    EXPECT_THAT(application.Heard(), ElementsAre("OnMicInputLevelChanged 2", "OnSpkOutputLevelChanged 3"));
}

TEST_F(RtcEvents, ReportACameraThatFails) {
    const auto errorOf = [&](uint32_t state, uint32_t reason) {
        // A new capture for each event keeps the messages of earlier ones out of the search.
        const sim::LogCapture log;
        events.onLocalVideoStateChangedNotify(state, reason);
        sim::Settle();
        for (const uint32_t error : {0u, 0xF0000001, 0xF0000004}) {
            // The comma marks the end of the number, so a longer one that begins alike does not
            // match.
            if (log.Contains("errorCode: " + std::to_string(error) + ",")) return std::to_string(error);
        }
        return std::string("none");
    };
    // State 1 with a reason logs no error, whereas the same reason in state 2 does.
    EXPECT_EQ(errorOf(1, 5), "none");
    EXPECT_EQ(errorOf(1, 0), "0");
    EXPECT_EQ(errorOf(2, 0), "0");
    EXPECT_EQ(errorOf(2, 5), std::to_string(0xF0000004));
    EXPECT_EQ(errorOf(2, 6), std::to_string(0xF0000001));
}

TEST_F(RtcEvents, MayLackRecordsAndNeverWaitForTheLogicThread) {
    const sim::LogCapture log;
    // An engine may be released on the logic thread, which then waits for the end of the engine's event
    // thread.
    Do([&] {
        // The logic thread is blocked in join below. A handler that waited for it would never
        // return, and the test would hang.
        std::thread engine([&] {
            events.onDeviceStateChangedNotify(nullptr, SRTCDeviceType(3), SRTCDeviceState(7));
            events.onWarning(1, nullptr);
            events.onJoinRoomSuccess(nullptr, nullptr);
            events.onJoinRoomFailure(5, nullptr);
            events.onLeaveRoom(SRTC_LEAVE_BY_USER, {});
            events.onFirstRemoteVideoDecoded(nullptr, nullptr, 0, 0);
            events.onConnectionChangedNotify(SRTC_CONN_CONNECTED, SRTC_CONN_REASON_NONE, nullptr);
            // The counts say 5 although the arrays are null, so a handler may not rely on the
            // count alone.
            events.onVideoStatsNotify(nullptr, 5, nullptr, 5);
            events.onAudioStatsNotify(nullptr, 5, nullptr, 5);
            events.onUserVolumeStatsNotify(nullptr, 5, 0);
            events.onNetworkQualityNotify(nullptr, 5, nullptr, 5);
            events.onRemoteVideoStateChangedNotify(nullptr, nullptr, 0, 0);
            events.onTopActiveSpeaker(nullptr);
            events.onLocalAudioLevels(nullptr);
            events.onMediaRecvPacketCount(nullptr);
        });
        engine.join();
    });
    // The device type 3 and state 7 passed above are both logged as 2.
    EXPECT_TRUE(log.Contains("rtc device status change deviceType:2deviceState:2"));
}

}  // namespace
