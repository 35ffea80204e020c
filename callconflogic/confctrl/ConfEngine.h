#pragma once

#include <cstdint>
#include <string>

#include "qvo/result_codes.h"
#include "qvo/sdk/meeting_info.h"

/// What a conference needs from its media engine. A function that the engine does not have does nothing.
struct ConfEngine {
    QVOSDK::tagConfServerType serverType;
    const char* name;

    uint32_t (*roomHandle)();  ///< of the media room that is joined now
    uint32_t (*confHandle)();  ///< the conference for which that room was joined
    tagSDKERR (*setUserRole)(uint32_t role);
    tagSDKERR (*changeSelfName)(const std::string& name);

    /// Stops the user's sound and picture, and what the user hears, before the user leaves for good.
    void (*silence)();
    tagSDKERR (*muteAllAudio)(bool isMute);
    tagSDKERR (*hideParticipants)();  ///< until a video is watched again

    bool (*isCollaborating)();                    ///< shares go over the engine, without the data conference
    uint32_t (*dataBandwidth)(bool isVideoConf);  ///< for the data conference, in kbit/s
    void (*applySettings)();                      ///< after a room was joined
    void (*setRecordPath)(const std::string& path);
    void (*disableRecordCallback)();

    /// Whether there is a conference on this engine. Such a conference switches the engine's devices itself.
    bool IsInUse() const;
};

extern const ConfEngine kNmxEngine;
extern const ConfEngine kRtcEngine;

inline const ConfEngine& EngineOf(uint32_t confServerType) {
    return confServerType == QVOSDK::CONF_SERVER_NMX ? kNmxEngine : kRtcEngine;
}
