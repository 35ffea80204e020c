#pragma once

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdlib>

#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/RawDataCallback.h"
#include "sim/activity.h"
#include "sim/clock.h"
#include "sim/world.h"

/// Tells whether the participants hear the user. It listens to the sound that the engine sends, after all
/// observers of the library have had it.
class OwnVoice {
public:
    /// Lets the user speak. No participant may speak meanwhile.
    static bool IsHeardIn(const sim::Conference& conf) {
        Listen();
        sim::Settle();  // the servers let only a participant with an open microphone speak
        sim::Participant(conf.User()).Speak(60);
        sim::Settle();
        s_loudest = 0;
        sim::Clock::Advance(std::chrono::milliseconds(100));
        sim::Settle();
        return s_loudest != 0;
    }

private:
    static constexpr uint32_t kConsumer = 4;

    static void Listen() {
        RunOnLogic("OwnVoice", [] {
            RawDataCallbackManager& frames = RawDataCallbackManager::GetInstance();
            frames.GetNmxRawDataCallback().SetNMXRawDataMixedAudioFrameOutputCallback(kConsumer, &Hear);
            frames.GetRtcRawDataCallback().SetRTCRawDataMixedAudioFrameOutputCallback(kConsumer, &Hear);
        });
    }
    template <class Frame>
    static void Hear(const Frame* frame) {
        const auto* samples = reinterpret_cast<const int16_t*>(frame->data);
        for (size_t i = 0; i < frame->dataLength / sizeof *samples; ++i) {
            s_loudest = std::max(s_loudest.load(), std::abs(int{samples[i]}));
        }
    }

    static inline std::atomic<int> s_loudest{0};
};
