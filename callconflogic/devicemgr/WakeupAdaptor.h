#pragma once

#include <string>

#include "nmx_sdk/frames.h"
#include "qvo/result_codes.h"
#include "wakeup_sdk/wakeup.h"

/// Listens for wake words in the sound of the conference. A recognised word goes to the message centre as
/// WAKEUP_SDK_NOTIFY with the number of its group. The wake-word library is loaded at run time.
///
/// Logic thread only, except WriteAudio, which any thread may call.
class WakeupAdaptor {
public:
    static tagSDKERR WakeupInit(const std::string& logPath, const std::string& modelPath);
    /// Returns 1 when nothing was loaded. No word is reported afterwards.
    static int WakeupUnInit();

    /// Starts or stops listening to the conference's sound. Has to be called for each media room.
    static void ListenToConf(bool isWanted);
    /// Takes raw frames. Sound that comes before WakeupInit is dropped.
    static void WriteAudio(const sorvik::nmx::SRTCAudioFrame* frame);
    static tagSDKERR WriteAudio(const WAKEUPSDK::WakeUpAudioBlock& block);
};
