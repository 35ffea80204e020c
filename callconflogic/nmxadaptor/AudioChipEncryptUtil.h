#pragma once

#include <cstdint>

#include "qvo/capi/init_records.h"

/// Lets the application encrypt the sound of calls with a chip of its own. Logic thread only, except
/// WaitForFormerFunctions.
class AudioChipEncryptUtil {
public:
    static AudioChipEncryptUtil& GetInstance();

    static void SetEncDecrFunc(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt);
    /// Returns 1 if this is not possible, for example because encryption from end to end is on: only one of
    /// the two can be on. Switching the chip off removes the functions. In an encrypted conference it stays
    /// on.
    static uint32_t EnableChipEncrypt(bool enable);
    static bool IsEnabled();

    /// Waits until functions that have been replaced are not running any more. Does not wait on the logic
    /// thread, because the functions may wait for that thread, nor when one of the functions is the caller.
    static void WaitForFormerFunctions();
};
