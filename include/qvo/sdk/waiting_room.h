#pragma once

// Waiting before a conference: in the waiting room, for the host, or for a webinar to begin.

#include "qvo/types.h"

namespace QVOSDK {

enum tagJoinStatusType : uint32_t {
    JOIN_STATUS_NONE = 0xFFFFFFFF,
    JOIN_STATUS_IN_CONF = 0,
    JOIN_STATUS_AUDIENCE_WAITING = 1,  ///< the webinar has not begun
    JOIN_STATUS_PAUSED = 2,
    JOIN_STATUS_GUEST_WAITING = 3,  ///< the host has not come yet
    JOIN_STATUS_WAITING_ROOM = 4,
    JOIN_STATUS_BREAKOUT = 5,
    JOIN_STATUS_BACK_IN_MAIN = 6,  ///< the user has returned from a breakout conference
};

struct tagWaitingRoomInfo {
    char confId[16];
    char confSubject[385];
    char waitingRoomNotice[512];  ///< empty in the first report, which comes before the servers send it
    char confText24[24];
    char confText32[32];
    char confText188[188];
    uint32_t imType;  ///< always 1
};

/// What may change while the user waits.
struct tagWaitingRoomDynamicInfo {
    char confText24[24];
    char confText188[188];
    uint32_t imType;
};

/// A host to whom the user may write from the waiting room. It is not reported on the second media engine.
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

/// For a guest who waits for the host. Times are seconds since 1970.
struct tagGuestWaitingBeforeConfInfo {
    uint32_t result;  ///< 0, or why the server did not let the user in at the last attempt; the user goes on
                      ///< waiting
    uint32_t reserved1;
    int64_t startTime;
    int64_t utcStartTime;
    uint32_t allowGuestStartConf;
    uint32_t joinBeforeHostTime;  ///< how long before the start guests may join
    uint32_t isMicOn;             ///< how the devices will be in the conference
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
