#pragma once

// The time before one is in the conference: the waiting room, and waiting for the host or for a webinar to
// start.

#include "qvo/types.h"

namespace QVOSDK {

enum tagJoinStatusType : uint32_t {
    JOIN_STATUS_NONE = 0xFFFFFFFF,
    JOIN_STATUS_IN_CONF = 0,
    JOIN_STATUS_AUDIENCE_WAITING = 1,  ///< the webinar has not started
    JOIN_STATUS_PAUSED = 2,
    JOIN_STATUS_GUEST_WAITING = 3,  ///< for the host
    JOIN_STATUS_WAITING_ROOM = 4,
    JOIN_STATUS_BREAKOUT = 5,
    JOIN_STATUS_BACK_IN_MAIN = 6,  ///< after a breakout conference
};

struct tagWaitingRoomInfo {
    char confId[16];
    char confSubject[385];
    char waitingRoomNotice[512];
    char confText24[24];
    char confText32[32];
    char confText188[188];
    uint32_t imType;  ///< always 1
};

/// What may change while one waits.
struct tagWaitingRoomDynamicInfo {
    char confText24[24];
    char confText188[188];
    uint32_t imType;
};

/// Somebody whom one may write to from the waiting room. Not told on the second media engine.
struct tagWaitingRoomManagerInfo {
    char name[256];
    char orgId[32];
    char accountId[129];
    char thirdAccount[129];
    char userUuid[129];
    uint32_t role;
    int32_t clientDeviceType;
    uint32_t hasWaitingRoomChatCapability;
    uint32_t hasCIMCapability;
    uint32_t reserved1;
    char userAgent[256];
    char aliasCN[256];
    char aliasEN[256];
    char realNameAccount[256];
    char extendedField[2048];
    uint32_t hasModifyCustomInfoInConfCapability;
};

struct tagWaitingRoomManagerList {
    uint32_t count;
    tagWaitingRoomManagerInfo* managers;
};

/// For somebody without an account who waits for the host. Times in seconds since 1970.
struct tagGuestWaitingBeforeConfInfo {
    uint32_t result;  ///< why he was not let in when that was tried again; he waits on. Else 0
    uint32_t reserved1;
    int64_t startTime;
    int64_t utcStartTime;
    uint32_t allowGuestStartConf;
    uint32_t joinBeforeHostTime;  ///< how early guests may come
    uint32_t isMicOn;             ///< how the devices will be once inside
    uint32_t isSpkOn;
    uint32_t isCamOn;
    uint32_t reserved2;
};

struct tagAudienceWaitingInfo {
    char coverPageUri[256];
};

static_assert(sizeof(tagWaitingRoomInfo) == 1164);
static_assert(sizeof(tagWaitingRoomDynamicInfo) == 216);
static_assert(sizeof(tagWaitingRoomManagerInfo) == 3772);
static_assert(sizeof(tagGuestWaitingBeforeConfInfo) == 48);

}  // namespace QVOSDK
