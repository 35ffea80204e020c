#pragma once

#include <cstdint>

#include "qvo/capi/init_records.h"

/// Lets the application encrypt the sound of calls with a chip of its own. The logic thread only, but for
/// WaitForFormerFunctions.
class AudioChipEncryptUtil {
public:
    static AudioChipEncryptUtil& GetInstance();

    static void SetEncDecrFunc(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt);
    /// Returns 1 while encryption from end to end is on, which excludes this one. Switching it off forgets
    /// the functions.
    static uint32_t EnableChipEncrypt(bool enable);
    static bool IsEnabled();

    /// When this returns, functions that have been replaced are not running any more. The logic thread does
    /// not wait, because they may wait for it, nor does one of the functions itself.
    static void WaitForFormerFunctions();
};
