#pragma once

// Small records of conference control: what some requests take, and what some results bring.

#include "qvo/types.h"

namespace QVOSDK {

// ---- Requests ----

struct tagRenameParam {
    int32_t userId;       ///< -1 is the user
    uint32_t renameType;  ///< a tagQvoRenameType
    char newName[256];
};

/// Whose terminals come in muted. Which types there are is up to the conference server; in the simulated
/// world 1 are those of meeting rooms, and the others everybody else's.
enum tagTerminalType : uint32_t {
    TERMINAL_TYPE_0 = 0,
    TERMINAL_TYPE_1 = 1,
    TERMINAL_TYPE_2 = 2,
};

/// A key pressed for a participant who is behind a telephone menu.
struct tagSecondaryDialingInfo {
    uint32_t userId;
    uint32_t keyCode;  ///< 0 to 9, 10 the star, 11 the hash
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

/// The user becomes audience, or one of the attendees again.
struct tagSwitchRoleNotify {
    uint32_t role;
    uint32_t outcome;  ///< 0 begun, 1 done, 2 timed out, 3 anything else
};

/// The host invites the user to share.
struct tagInviteShareInfo {
    uint32_t userId;  ///< who invites
};

/// What became of inviting somebody to share, or of the answer.
struct tagShareStateInfo {
    uint32_t state;  ///< from 0 to 3, as the servers say it: go by the result code beside it
    uint32_t userId;
};

struct tagAddAttendeeResultInfo {
    char number[128];
    char accountId[129];
    char orgId[64];
    uint32_t result;
    char extendedField[2048];  ///< what the server says about it
};

/// Who could be invited and who not.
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

/// Something for an application inside the conference.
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
