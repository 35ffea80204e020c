#pragma once

#include <cstdint>

#include "qvo/capi/init_records.h"

/// Lets the application encrypt the sound of calls with a chip of its own. Logic thread only.
class AudioChipEncryptUtil {
public:
    static AudioChipEncryptUtil& GetInstance();

    static void SetEncDecrFunc(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt);
    /// Returns 1 while encryption from end to end is on, which excludes this one.
    static uint32_t EnableChipEncrypt(bool enable);
    static bool IsEnabled();
};
