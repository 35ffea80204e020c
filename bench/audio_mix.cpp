// The cost of mixing speech into a block of recorded sound, for the media thread. A block has ten
// milliseconds at 48 kHz.

#include <benchmark/benchmark.h>

#include <algorithm>

#include "util/AudioMix.h"

namespace {

constexpr size_t kBlock = 480;

std::vector<int16_t> Noise(uint32_t seed) {
    std::vector<int16_t> samples(kBlock);
    for (int16_t& sample : samples) sample = static_cast<int16_t>((seed = seed * 1103515245 + 12345) >> 16);
    return samples;
}

void MixAudio(benchmark::State& state) {
    AudioMix& mix = AudioMix::GetInstance();
    const std::vector<int16_t> speech = Noise(1);
    const std::vector<int16_t> recorded = Noise(2);
    std::vector<int16_t> block = recorded;
    for (auto _ : state) {
        mix.PushAudioData(speech.data(), kBlock);
        std::ranges::copy(recorded, block.begin());
        if (!mix.MixAudioData(block.data(), kBlock)) state.SkipWithError("a frame was lost");
    }
    state.SetItemsProcessed(state.iterations() * kBlock);
}
BENCHMARK(MixAudio);

/// The same without the queue: only the sum, limited to 16 bits.
void AddAndClip(benchmark::State& state) {
    const std::vector<int16_t> speech = Noise(1);
    const std::vector<int16_t> recorded = Noise(2);
    std::vector<int16_t> block = recorded;
    for (auto _ : state) {
        const std::vector<int16_t> frame = speech;
        for (size_t i = 0; i < kBlock; ++i) {
            block[i] = static_cast<int16_t>(std::clamp(recorded[i] + frame[i], -32768, 32767));
        }
        benchmark::DoNotOptimize(block.data());
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations() * kBlock);
}
BENCHMARK(AddAndClip);

/// There is no speech. This is the cost of every recorded block.
void MixNothing(benchmark::State& state) {
    std::vector<int16_t> block(kBlock);
    AudioMix::GetInstance().ClearAudioDatalist();
    for (auto _ : state) benchmark::DoNotOptimize(AudioMix::GetInstance().MixAudioData(block.data(), kBlock));
}
BENCHMARK(MixNothing);

}  // namespace
