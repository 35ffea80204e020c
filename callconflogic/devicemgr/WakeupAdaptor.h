#pragma once

#include <string>

#include "nmx_sdk/frames.h"
#include "qvo/result_codes.h"
#include "wakeup_sdk/wakeup.h"

/// Listens for wake words in the sound of the conference. A recognised word goes to the message centre as
/// WAKEUP_SDK_NOTIFY with the number of its group. The library behind it is loaded at run time.
///
/// The logic thread, except for WriteAudio, which any thread may call.
class WakeupAdaptor {
public:
    static tagSDKERR WakeupInit(const std::string& logPath, const std::string& modelPath);
    /// Returns 1 when nothing was loaded. No word is reported afterwards.
    static int WakeupUnInit();

    /// Whether the conference's sound comes here. For each media room anew.
    static void ListenToConf(bool isWanted);
    /// A consumer of raw frames. Sound that comes before the start is dropped.
    static void WriteAudio(const sorvik::nmx::SRTCAudioFrame* frame);
    static tagSDKERR WriteAudio(const WAKEUPSDK::WakeUpAudioBlock& block);
};
