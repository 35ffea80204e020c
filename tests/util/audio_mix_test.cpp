/*
 * Checks how AudioMix adds queued speech to recorded microphone samples in place. PushAudioData
 * queues a frame, and MixAudioData takes the oldest one and returns whether it could be used. The
 * tests share one singleton, so the fixture's constructor resets it first.
 */
#include "util/AudioMix.h"

#include <gmock/gmock.h>

#include <thread>

namespace {

constexpr uint32_t kDevice = 1;

class AudioMixTest : public testing::Test {
protected:
    AudioMixTest() {
        // An error state would outlast the test that reported it, so 0 is reported as well as the
        // queue emptied.
        mix.HandleSysApiErrNotify(kDevice, 0);
        mix.ClearAudioDatalist();
    }
    int16_t MixOne(int16_t recorded, int16_t speech) {
        mix.PushAudioData(&speech, 1);
        EXPECT_TRUE(mix.MixAudioData(&recorded, 1));
        return recorded;
    }
    AudioMix& mix = AudioMix::GetInstance();
};

TEST_F(AudioMixTest, StaysWithinSixteenBits) {
    // Recorded sample, speech sample, expected mix. A plain sum of 16384 and 16384 is 32768, one
    // more than int16_t holds; 24576 is expected instead.
    const int16_t cases[][3] = {{0, 1234, 1234},       {16384, 16384, 24576},    {-16384, -16384, -24576},
                                {32767, 32767, 32767}, {-32768, -32768, -32768}, {32767, -32768, 32767},
                                {-32768, 32767, 32767}};
    for (const auto& [recorded, speech, mixed] : cases) {
        EXPECT_EQ(MixOne(recorded, speech), mixed) << recorded << " with " << speech;
    }
}

TEST_F(AudioMixTest, UsesEachFrameOnceAndDropsWhatDoesNotFit) {
    const std::vector<int16_t> speech(480, 7);
    std::vector<int16_t> block(960, 1);
    EXPECT_FALSE(mix.MixAudioData(block.data(), block.size())) << "no speech is waiting";
    mix.PushAudioData(speech.data(), speech.size());
    // A 480-sample frame cannot fill 960 samples, yet it is taken off the queue.
    EXPECT_FALSE(mix.MixAudioData(block.data(), block.size()));
    EXPECT_FALSE(mix.MixAudioData(block.data(), 480)) << "the frame that did not fit must have been dropped";
    EXPECT_THAT(block, testing::Each(1));

    // These 60,002 pushes queue 0, 0, 1, 1 and so on. Losing one frame leaves 0 and then 1, so the
    // second mix gives 1; losing none would give 0.
    for (int16_t i = 0; i < 30001; ++i) {
        mix.PushAudioData(&i, 1);
        mix.PushAudioData(&i, 1);
    }
    int16_t oldest = 0;
    mix.MixAudioData(&oldest, 1);
    mix.MixAudioData(&oldest, 1);
    EXPECT_EQ(oldest, 1) << "when 60,001 frames wait, the next one must replace the oldest";
    mix.ClearAudioDatalist();
    EXPECT_FALSE(mix.MixAudioData(&oldest, 1));
}

TEST_F(AudioMixTest, AddsNoSpeechWhileTheMicrophoneFails) {
    int16_t sample = 5;
    mix.PushAudioData(&sample, 1);
    mix.HandleSysApiErrNotify(kDevice, 3);
    mix.PushAudioData(&sample, 1);
    // One frame still comes off the queue, but 5 stays 5.
    EXPECT_TRUE(mix.MixAudioData(&sample, 1));
    EXPECT_EQ(sample, 5);
    EXPECT_FALSE(mix.MixAudioData(&sample, 1));
    mix.HandleSysApiErrNotify(kDevice, 0);
    EXPECT_EQ(MixOne(1, 1), 2);
    mix.HandleMicRecordErrNotify({8, 1});
    mix.HandleMicRecordErrNotify({8, 0});
    mix.PushAudioData(&sample, 1);
    EXPECT_FALSE(mix.MixAudioData(&sample, 1));
}

TEST_F(AudioMixTest, CanBeUsedFromTwoThreads) {
    const std::vector<int16_t> speech(480, 7);
    std::thread producer([&] {
        for (int i = 0; i < 2000; ++i) mix.PushAudioData(speech.data(), speech.size());
    });
    std::vector<int16_t> block(480);
    // Frame and block sizes match and 2000 frames stay below the queue's limit, so a lost frame
    // would keep the loop from ending.
    int mixed = 0;
    while (mixed < 2000) mixed += mix.MixAudioData(block.data(), block.size());
    producer.join();
}

}  // namespace
