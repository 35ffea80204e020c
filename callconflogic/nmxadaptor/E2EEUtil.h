#pragma once

#include <cstdint>

#include "qvo/result_codes.h"
#include "qvo/sdk/frame_records.h"

/// Encryption of media from end to end, by functions that the application brings: those of a library that it
/// names, or its callback object. Nothing is switched on that does not give back in a test what went in.
/// Excludes encryption by a chip (AudioChipEncryptUtil). The conference decides whether its media are
/// encrypted: in one without, nobody can switch it on. Logic thread only.
class E2EEUtil {
public:
    /// Loads the library that the record names, tests its functions and has the engine use them. The first
    /// library stays for the life of the process.
    static tagSDKERR SetE2EEConfig(const QVOSDK::tagE2EEConfig* config);
    /// The same with the callback object.
    static tagSDKERR EnableE2EE(uint32_t enable);

    /// The user is in a conference that is not encrypted.
    static bool IsConfInClear();
    /// By the application, and not by a chip.
    static bool IsWanted();
    /// Whether media must not leave in clear. While a chip encrypts, other conferences may be joined, but one
    /// that was encrypted does not go on without.
    static bool IsRequired();
    /// Before any media of a conference leave: has the engine encrypt them, if the conference is encrypted.
    /// Fails when it cannot, and when the application wants encryption that the conference does not have.
    static tagSDKERR PrepareConf(uint32_t isEncrypted);
};
