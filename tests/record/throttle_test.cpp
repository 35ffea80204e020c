/*
 * Checks how a recording sheds pictures, by frame rate, by a slow encoder and by memory use. The
 * throttles get times and byte counts as arguments, so their tests need neither a real clock nor a
 * real shortage. MemoryThrottle only yields a rule, which FrameDropper applies frame by frame, and
 * the queue test uses the same dropper to choose the pictures that leave a RecordCommandList.
 */
#include "confctrl/record/FrameThrottle.h"

#include <gmock/gmock.h>

#include "confctrl/record/RecordCommandList.h"
#include "sim/log_capture.h"

namespace {

uint32_t CountDropped(FrameRateThrottle& throttle, uint64_t& now, uint64_t period, uint32_t frames) {
    uint32_t dropped = 0;
    // Moves the caller's clock, so successive calls with one throttle continue a single stream.
    for (uint32_t i = 0; i < frames; ++i) dropped += throttle.IsNeedDropCurrentFrame(now += period);
    return dropped;
}

TEST(FrameRate, IsReducedToAboutFifteen) {
    struct Case {
        uint64_t period;  // milliseconds
        uint32_t droppedOf60;
    };
    // 33 ms is about 30 frames a second, so half must go. At 45 ms 40 of 60 stay, which is 22.2 *
    // 2/3 = 14.8 a second. 66 ms is already about 15.
    for (const Case& c : {Case{33, 30}, Case{45, 20}, Case{52, 15}, Case{60, 10}, Case{66, 0}, Case{0, 0}}) {
        FrameRateThrottle throttle;
        uint64_t now = 1000;
        EXPECT_EQ(CountDropped(throttle, now, c.period, 29), 0u);  // the frame rate is not known yet
        CountDropped(throttle, now, c.period, 31);
        EXPECT_NEAR(CountDropped(throttle, now, c.period, 60), c.droppedOf60, 1) << c.period;
    }
}

TEST(Memory, IsNotFilledWhenTheEncoderIsSlow) {
    constexpr uint64_t kLimit = SlowEncoderThrottle::kMaxWaitingBytes;
    constexpr uint64_t kLastWrite = 100000;
    struct Case {
        uint64_t waitingBytes;
        uint64_t sinceLastWrite;
        bool isDropped;
    };
    SlowEncoderThrottle throttle;
    sim::LogCapture log;
    // The limit itself already counts as full. After more than 2000 without a write, even twice
    // the limit goes through.
    for (const Case& c : {Case{kLimit - 1, 100, false}, Case{kLimit, 100, true}, Case{kLimit, 0, true},
                          Case{2 * kLimit, 2000, true}, Case{2 * kLimit, 2001, false}}) {
        EXPECT_EQ(throttle.IsNeedDrop(c.waitingBytes, kLastWrite + c.sinceLastWrite, kLastWrite), c.isDropped)
            << c.waitingBytes << " after " << c.sinceLastWrite;
    }
    EXPECT_EQ(log.Count("pictures are left out"), 1u);
}

TEST(Memory, ShortageDropsMoreAndMoreFrames) {
    MemoryThrottle throttle;
    const auto droppedOf8 = [&] {
        // A new dropper for each count starts its pattern afresh.
        FrameDropper dropper;
        uint32_t dropped = 0;
        for (int i = 0; i < 8; ++i) dropped += dropper.IsNeedDrop(throttle.GetRule());
        return dropped;
    };
    constexpr uint64_t kMuch = 600 << 20;
    EXPECT_EQ(throttle.HandleMemorySize(100 << 20), MemoryThrottle::kNone);
    EXPECT_EQ(droppedOf8(), 0u);
    for (const uint32_t dropped : {2u, 4u, 6u}) {
        EXPECT_EQ(throttle.HandleMemorySize(kMuch), MemoryThrottle::kPurge);
        EXPECT_EQ(droppedOf8(), dropped);
    }
    EXPECT_EQ(throttle.HandleMemorySize(kMuch), MemoryThrottle::kNone);
    EXPECT_EQ(droppedOf8(), 8u);
    // The fifth report in a row above the limit gives up and also resets the rule, so no frame is
    // dropped afterwards.
    EXPECT_EQ(throttle.HandleMemorySize(kMuch), MemoryThrottle::kGiveUp);
    EXPECT_EQ(droppedOf8(), 0u);

    throttle.HandleMemorySize(kMuch);
    throttle.HandleMemorySize(70 << 20);
    EXPECT_EQ(droppedOf8(), 2u);
    throttle.HandleMemorySize(64 << 20);
    EXPECT_EQ(droppedOf8(), 0u);
}

TEST(Memory, OfTheQueueIsFreedWithoutLosingSound) {
    RecordCommandList list;
    constexpr uint64_t kPicture = 208 + 1280 * 720 * 3 / 2;
    constexpr uint64_t kSound = 208 + 320;
    for (int i = 0; i < 4; ++i) {
        list.PushBack(I420Picture(1280, 720));
        list.PushBack(RecordAudioFrame{std::vector<int16_t>(160), 16000});
    }
    EXPECT_EQ(list.GetMemorySize(), 4 * (kPicture + kSound));
    FrameDropper dropper;
    list.RemovePictures([&] { return dropper.IsNeedDrop({3, 4}); });
    EXPECT_EQ(list.GetMemorySize(), kPicture + 4 * kSound);
    // The rule {3, 4} drops the first three of four pictures, so three sounds come before the one
    // that is left.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(std::holds_alternative<RecordAudioFrame>(list.Take()));
    EXPECT_TRUE(std::holds_alternative<I420Picture>(list.Take()));
    EXPECT_EQ(list.GetMemorySize(), kSound);
}

}  // namespace
