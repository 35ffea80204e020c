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

// What the adaptors of both media engines do alike.

/// A handle for a room that is going to be joined. Its low byte tells the conference.
uint32_t NewRoomHandle(uint32_t confHandle);

/// How the user is called in conferences.
std::string OwnNameInConf();

/// A proxy's password in clear, from what the registration keeps: encrypted, then Base64. Nothing when that
/// was tampered with.
std::optional<SecretText> DecryptPassword(std::string_view stored);

/// Lists of addresses, each separated by ";", as one.
Json::Value JoinAddressLists(std::initializer_list<std::string> lists);

/// The end of the service's domain when that is the maker's own, else all of it. Empty when none is
/// configured.
std::string OwnDomainSuffix(std::source_location where = std::source_location::current());

/// The engines' level for a video of this height.
constexpr uint32_t EngineVideoLevel(uint32_t height) {
    return height >= 1080 ? 4 : height >= 720 ? 3 : height >= 360 ? 2 : height >= 180 ? 1 : 0;
}

/// An engine's microphones, speakers or cameras, by type: 0, 1 and 2. There are none of type 3.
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
