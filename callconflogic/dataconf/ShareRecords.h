#pragma once

#include <cstdint>
#include <string>

#include "nmx_sdk/aux_calls.h"
#include "oko_commonlib/person_ids.h"

// Records about shares, annotation and remote control over the engine's auxiliary stream. Participants have
// two ids: the engine's, and the userId, which is 0 while a participant is not in the lists yet.

/// The participant who shares. The configuration has the same record for usage events.
struct SharerInfo {
    char participantId[128];
    int32_t clientDeviceType;
};
static_assert(sizeof(SharerInfo) == 132);

/// A share that has started or stopped, of the user or of a participant.
struct AuxNotifyRecord {
    uint32_t value1 = 0;
    uint32_t value2 = 0;
    uint32_t value3 = 0;
    uint32_t value4 = 0;
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t userId = 0;
    EngineId pid;
    uint64_t userNo = 0;
    uint64_t timeStamp = 0;
    uint32_t shareMode = 0;
    uint32_t shareType = 0;
    uint32_t superResolution = 0;
};

struct AuxAnnoInfo {
    uint32_t status = 0;
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t ppix = 0;
    uint32_t ppiy = 0;
    uint64_t userNo = 0;
    uint32_t isSelf = 0;
    EngineId userId;
    uint32_t qvoUserId = 0;
    uint32_t errorCode = 0;
};

/// A whiteboard, and who shares it.
struct WbNotifyInfo {
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t userId = 0;
    uint64_t userNo = 0;
    uint64_t timeStamp = 0;
    EngineId pid;
};

/// A remote control or a request for one: who controls whose screen.
using RemoteControlRecord = sorvik::nmx::AuxRemoteControlRecord;
