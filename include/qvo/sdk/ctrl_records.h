#pragma once

// Small records of conference control, for requests and results.

#include "qvo/capi/notice_records.h"
#include "qvo/types.h"

namespace QVOSDK {

// ---- Requests ----

struct tagRenameParam {
    int32_t userId;       ///< -1: the user
    uint32_t renameType;  ///< a tagQvoRenameType
    char newName[256];
};

/// The kind of terminals that join muted. The conference server defines the values. In the simulated world 1
/// means room devices, and all other values mean the other terminals.
enum tagTerminalType : uint32_t {
    TERMINAL_TYPE_0 = 0,
    TERMINAL_TYPE_1 = 1,
    TERMINAL_TYPE_2 = 2,
};

/// A key that is pressed for a participant who is reached through a telephone menu.
struct tagSecondaryDialingInfo {
    uint32_t userId;
    uint32_t keyCode;  ///< 0 to 9; 10 is the star, 11 is the hash
};

// ---- Results and notices ----

struct tagSetCohostResult {
    uint32_t isSet;
    uint32_t userId;
};

struct tagSwitchRoleResult {
    uint32_t userId;
    uint32_t confRole;
};

/// The user moves to the audience, or becomes an attendee again.
struct tagSwitchRoleNotify {
    uint32_t role;
    uint32_t outcome;  ///< 0 begun, 1 done, 2 timed out, 3 any other result
};

/// The result of inviting a participant to share, or of answering such an invitation.
struct tagShareStateInfo {
    uint32_t state;  ///< 0 to 3, as the server sent it; use the result code instead
    uint32_t userId;
};

struct tagAddAttendeeResultInfo {
    char number[128];
    char accountId[129];
    char orgId[64];
    uint32_t result;
    char extendedField[2048];  ///< the server's description
};

/// Which people could be invited, and which not.
struct tagAddAttendeeResultList {
    uint32_t count;
    tagAddAttendeeResultInfo* attendees;
};

struct tagChairManInfo {
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    uint32_t userId;
};

struct tagTransferChairManResultInfo {
    tagChairManInfo oldChairman;
    tagChairManInfo newChairman;
};

/// A message for an application that runs inside the conference.
struct tagAppNotifyInfo {
    char text1[128];
    char text2[128];
    char text3[128];
};

struct tagAppNotifyList {
    uint32_t count;
    tagAppNotifyInfo* items;
};

static_assert(sizeof(tagTransferChairManResultInfo) == 1544);

}  // namespace QVOSDK
