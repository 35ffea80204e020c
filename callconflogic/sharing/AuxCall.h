#pragma once

#include <cstdint>
#include <string>

#include "nmx_sdk/aux_calls.h"
#include "oko_commonlib/person_ids.h"
#include "qvo/result_codes.h"

/// What goes along with a function of the auxiliary stream, beside its data.
struct AuxParams {
    uint32_t param1 = 0;
    uint32_t param2 = 0;
    uint64_t param4 = 0;
};

/// Runs a function of the NMX engine's auxiliary stream. The result is the engine's, 0 for success, or
/// SDKERR_INVALID_ARGUMENT without an engine.
uint32_t CallAuxNativeSdkFunc(sorvik::nmx::AuxNativeSdkFunc function, AuxParams params = {},
                              const void* data = nullptr, size_t length = 0);
template <class Record>
uint32_t CallAuxNativeSdkFunc(sorvik::nmx::AuxNativeSdkFunc function, const Record& data,
                              AuxParams params = {}) {
    return CallAuxNativeSdkFunc(function, params, &data, sizeof data);
}

// How the engine names people: by its own id, and by a number. Empty or 0 for who is not there.
EngineId RtcUserIdOf(uint32_t userId);
uint64_t UserNoOf(uint32_t userId);

/// The user is among a webinar's audience and may not speak. He has no layer to annotate on, but sees the
/// others'.
bool IsAudience();

/// A kind of device, as the records of shares number it.
uint32_t ShareDeviceType(int32_t clientDeviceType);

/// The computer's sound goes with the user's share, or no longer.
tagSDKERR SwitchShareSound(bool isOn);
/// The same as the user wishes it, and tells him. Where several people may share, the media server is asked
/// first, and SharePolicy::OnShareAudioResult brings its answer.
tagSDKERR ShareSound(bool isOn, bool isAskedFirst);
void TellSoundRefused(tagSDKERR refusal);  ///< nobody hears it
