#pragma once

#include <cstdint>
#include <string>

#include "nmx_sdk/aux_calls.h"
#include "oko_commonlib/person_ids.h"
#include "qvo/result_codes.h"

/// Parameters of a call to the engine's auxiliary stream, in addition to its data.
struct AuxParams {
    uint32_t param1 = 0;
    uint32_t param2 = 0;
    uint64_t param4 = 0;
};

/// Calls a function of the NMX engine's auxiliary stream. Returns the engine's result (0 for success), or
/// SDKERR_INVALID_ARGUMENT if there is no engine.
uint32_t CallAuxNativeSdkFunc(sorvik::nmx::AuxNativeSdkFunc function, AuxParams params = {},
                              const void* data = nullptr, size_t length = 0);
template <class Record>
uint32_t CallAuxNativeSdkFunc(sorvik::nmx::AuxNativeSdkFunc function, const Record& data,
                              AuxParams params = {}) {
    return CallAuxNativeSdkFunc(function, params, &data, sizeof data);
}

// The engine's two names for a participant: an id and a number. Empty or 0 if the participant is not known.
// If two computers of the participant have the same userId for a while, these are the names of the one that
// shares.
EngineId RtcUserIdOf(uint32_t userId);
uint64_t UserNoOf(uint32_t userId);

/// Whether the user is in the audience of a webinar and may not speak. Such a user has no annotation layer,
/// but sees the layers of others.
bool IsAudience();

/// Converts a participant's kind of device to the number that the records of shares use.
uint32_t ShareDeviceType(int32_t clientDeviceType);

/// Starts or stops sending the computer's sound with the user's share.
tagSDKERR SwitchShareSound(bool isOn);
/// Does the same at the user's request, and reports the result to the application. With `isAskedFirst`, the
/// media server has to allow the sound first. Its answer comes to SharePolicy::OnShareAudioResult.
tagSDKERR ShareSound(bool isOn, bool isAskedFirst);
/// Reports to the application that the computer's sound is not shared.
void TellSoundRefused(tagSDKERR refusal);
