#pragma once

#include <json/value.h>

#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <source_location>
#include <string>
#include <vector>

#include "util/EngineOp.h"
#include "util/Log.h"
#include "util/Secret.h"

// Functions that the adaptors of both media engines share.

/// Returns a handle for a room that will be joined. Its lowest byte identifies the conference.
uint32_t NewRoomHandle(uint32_t confHandle);

/// Returns the user's name in conferences.
std::string OwnNameInConf();

/// Masks the user's names in the names of devices, such as "Anna's headset", for the log. Masks the whole
/// text while no name is known, as before the login. Any thread.
std::string HideOwnNames(std::string devices);
/// Masks the middle of a device's id, and the user's names in the rest: some ids contain the device's name.
std::string HideDeviceId(std::string id);

/// Decrypts a proxy's password, which is kept encrypted and as Base64. Returns nothing if the text was
/// changed since it was encrypted.
std::optional<SecretText> DecryptPassword(std::string_view stored);

/// Returns one list of all addresses. In each text, ";" separates the addresses.
Json::Value JoinAddressLists(std::initializer_list<std::string> lists);

/// Returns how the names of the service's media servers end, as their certificates show them: with a dot and
/// the domain, so that no other company's name ends like this. Returns an empty text if no domain is
/// configured.
std::string OwnDomainSuffix(std::source_location where = std::source_location::current());

/// Returns the number that the engines use for videos of this height.
constexpr uint32_t EngineVideoLevel(uint32_t height) {
    return height >= 1080 ? 4 : height >= 720 ? 3 : height >= 360 ? 2 : height >= 180 ? 1 : 0;
}

/// Lists an engine's microphones (type 0), speakers (1) or cameras (2). For type 3 the list is empty.
template <class AudioDevices, class VideoDevices, class Device>
tagSDKERR ListEngineDevices(uint32_t deviceType, const EngineRef<AudioDevices>& audio,
                            const EngineRef<VideoDevices>& video, std::vector<Device>& devices,
                            std::source_location where = std::source_location::current()) {
    enum Type : uint32_t { kMicrophones = 0, kSpeakers = 1, kCameras = 2, kNone = 3 };
    constexpr uint32_t kMaxDevices = 20;
    if (deviceType > kNone) return SDKERR_INVALID_ARGUMENT;
    if (!audio || !video) {
        LOG_AT(where, Error) << "audio or video is null";
        return SDKERR_INVALID_ARGUMENT;
    }
    if (deviceType == kNone) return SDKERR_SUCCESS;

    devices.resize(kMaxDevices);
    uint32_t count = kMaxDevices;
    const auto list = [&](const auto& manager, auto operation, const char* name) -> tagSDKERR {
        return manager.Call(operation, devices.data(), &count).Trace("%s called. deviceNum: %u", name, count);
    };
    const tagSDKERR result =
        deviceType == kMicrophones ? list(audio, &AudioDevices::getRecordingDevices, "getRecordingDevices")
        : deviceType == kSpeakers  ? list(audio, &AudioDevices::getPlaybackDevices, "getPlaybackDevices")
                                   : list(video, &VideoDevices::getVideoDevices, "getVideoDevices");
    devices.resize(result == SDKERR_SUCCESS ? std::min(count, kMaxDevices) : 0);
    return result;
}
