/*
 * Fills a recorder up to its byte limit and then up to its packet limit, and counts the refusals
 * by their log lines. That count runs on through the whole test, while each start gives the
 * recorder its full room again.
 */
#include <gtest/gtest.h>

#include "devicemgr/VoiceDataRecorder.h"
#include "sim/log_capture.h"

namespace {

TEST(VoiceDataRecorder, RefusesPacketsBeyondItsLimits) {
    const std::vector<char> packet(1024);
    const sim::LogCapture log;
    const auto refusals = [&] { return log.Count("invalid param"); };
    VoiceDataRecorder recorder;
    recorder.InputVoiceData(packet.data(), 1);
    EXPECT_EQ(refusals(), 1);  // not started

    ASSERT_EQ(recorder.StartVoiceDataRecorder(), SDKERR_SUCCESS);
    // 1024 packets of 1024 bytes make 1048576 bytes, so a single further byte is too many.
    for (int i = 0; i < 1024; ++i) recorder.InputVoiceData(packet.data(), packet.size());
    EXPECT_EQ(refusals(), 1);  // filled to the last byte
    recorder.InputVoiceData(packet.data(), 1);
    EXPECT_EQ(refusals(), 2);

    ASSERT_EQ(recorder.StartVoiceDataRecorder(), SDKERR_SUCCESS);
    for (uint32_t i = 0; i < VoiceDataRecorder::kMaxPackets; ++i) recorder.InputVoiceData(packet.data(), 1);
    EXPECT_EQ(refusals(), 2);
    recorder.InputVoiceData(packet.data(), 1);
    EXPECT_EQ(refusals(), 3);
}

}  // namespace
