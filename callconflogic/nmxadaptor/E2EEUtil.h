#pragma once

#include <cstdint>

#include "qvo/result_codes.h"
#include "qvo/sdk/frame_records.h"

/// Encryption of media from end to end, by functions of the application: those of a library that it names, or
/// of its callback object. They are used only if a test frame is unchanged after encryption and decryption.
/// Encryption by a chip (AudioChipEncryptUtil) cannot be on at the same time. The conference decides whether
/// its media are encrypted. If they are not, encryption cannot be switched on there. Logic thread only.
class E2EEUtil {
public:
    /// Loads the library that the record names, tests its functions and has the engine use them. The first
    /// library stays for the life of the process.
    static tagSDKERR SetE2EEConfig(const QVOSDK::tagE2EEConfig* config);
    /// Does the same with the functions of the callback object.
    static tagSDKERR EnableE2EE(uint32_t enable);

    /// Whether the user is in a conference that is not encrypted.
    static bool IsConfInClear();
    /// Whether the user is in an encrypted conference, or is rejoining one. The application cannot switch its
    /// encryption off there, because the other participants rely on it.
    static bool IsConfEncrypted();
    /// Whether the application wants this encryption, and not that by a chip.
    static bool IsWanted();
    /// Whether the user can only join a conference that is encrypted. With encryption by a chip, this holds
    /// only for a rejoin to a conference that was encrypted.
    static bool IsRequired();
    /// Has to be called before any media of a conference are sent. Has the engine encrypt them, if the
    /// conference is encrypted. Fails if the engine cannot do that, or if encryption is required and the
    /// conference has none.
    static tagSDKERR PrepareConf(uint32_t isEncrypted);
};
