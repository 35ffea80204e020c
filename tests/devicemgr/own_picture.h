/*
 * Registers frame callbacks with both media engines and counts the frames that arrive in 200 ms of
 * simulated time, which tells whether the user's picture is being captured.
 */
#pragma once

#include <atomic>
#include <chrono>

#include "msgcenter/MsgMainThreadMgr.h"
#include "nmxadaptor/RawDataCallback.h"
#include "sim/activity.h"
#include "sim/clock.h"

/// Tells whether the participants see the user. Without a preview, the engine only makes the pictures that it
/// sends.
class OwnPicture {
public:
    static bool IsSent() {
        RunOnLogic("OwnPicture", [] {
            RawDataCallbackManager& frames = RawDataCallbackManager::GetInstance();
            frames.GetNmxRawDataCallback().SetNMXRawDataCaptureVideoFrameOutputCallback(
                kConsumer, [](const auto*, const auto*) { ++s_pictures; });
            frames.GetRtcRawDataCallback().SetRTCRawDataCaptureVideoFrameOutputCallback(
                kConsumer, [](const auto*) { ++s_pictures; });
        });
        sim::Settle();
        // Frames that came while the callbacks were being set must not count, so counting restarts
        // just before the measured 200 ms.
        s_pictures = 0;
        sim::Clock::Advance(std::chrono::milliseconds(200));
        sim::Settle();
        return s_pictures != 0;
    }

private:
    static constexpr uint32_t kConsumer = 4;
    static inline std::atomic<int> s_pictures{0};
};
