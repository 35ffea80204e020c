#pragma once

#include <cstdint>

// What the conference server reports about breakout conferences and the waiting room. Arrays behind pointers
// are valid until the event is given back.

struct tagCONFCTRL_S_BREAKOUT_SUBCONF {
    char breakoutId[16];
    char breakoutName[256];
    char breakoutConfId[16];
    char breakoutConfPwd[192];  ///< secret
};
static_assert(sizeof(tagCONFCTRL_S_BREAKOUT_SUBCONF) == 480);

/// callNumber and userAgent together identify the participant.
struct tagCONFCTRL_S_BREAKOUT_ATTENDEE {
    uint32_t updateFlag;  ///< 1 removed
    char callNumber[128];
    char userAgent[256];
    char userUuid[64];
    char name[256];
    char breakoutId[16];
    char breakoutName[256];
    int32_t askHelpStatus;
    int32_t isAnonymous;
    char orgId[32];
    uint32_t supportBreakoutConf;
    uint32_t role;
    char aliasCN[256];
    char aliasEN[256];
    char extendedField[2048];
    char realNameAccount[129];
};
static_assert(sizeof(tagCONFCTRL_S_BREAKOUT_ATTENDEE) == 3720);

/// CONFCTRL_E_EVT_BC_SETTING_NOTIFY: the plan for the breakout conferences.
struct tagCONFCTRL_S_BREAKOUT_SETTING_INFO {
    uint32_t subConfCount;
    tagCONFCTRL_S_BREAKOUT_SUBCONF* subConfs;
    uint32_t freeAccess;
    uint32_t allowReturn;
    uint32_t forceMove;
    uint32_t autoStop;
    char byeText[64];
    uint32_t duration;
    uint32_t stopConfirm;
    uint32_t stopCountdown;
    uint32_t countdownSeconds;
    uint32_t attendeeCount;
    tagCONFCTRL_S_BREAKOUT_ATTENDEE* attendees;
};

/// CONFCTRL_E_EVT_ALL_BC_ATTENDEE_NOTIFY: all participants. CONFCTRL_E_EVT_DYNAMIC_BC_ATTENDEES_NOTIFY: those
/// who are in a breakout conference.
struct tagCONFCTRL_S_BREAKOUT_ATTENDEE_LIST {
    uint32_t updateType;  ///< 0 the whole list, otherwise changes
    uint32_t count;
    tagCONFCTRL_S_BREAKOUT_ATTENDEE* attendees;
};

/// CONFCTRL_E_EVT_DYNAMIC_BC_SUBCONF_NOTIFY: the running breakout conferences, and the main one.
struct tagCONFCTRL_S_BREAKOUT_SUBCONF_LIST {
    char mainConfId[16];
    char confId[16];
    char confSubject[385];
    uint64_t reserved1;
    uint64_t reserved3;
    char chairmanPwd[192];  ///< secret, like the next one
    char generalPwd[192];
    char reservedText1[128];
    char reservedText2[128];
    uint32_t subConfCount;
    tagCONFCTRL_S_BREAKOUT_SUBCONF* subConfs;
    char reservedText3[32];
    uint32_t reserved4;
    uint64_t startTimeMs;
    uint64_t endTimeMs;
    uint32_t reserved5;
    uint32_t reserved6;
    char confText188[188];
};

// The waiting room.

/// CONFCTRL_E_EVT_WAITING_ROOM_INFO_IND.
struct tagCONFCTRL_S_WAITING_ROOM_INFO {
    uint32_t reserved1;
    char confId[16];
    char confSubject[385];
    char waitingRoomNotice[512];
    char confText24[24];
    char confText32[32];
    char confText188[192];
    uint32_t imType;
};
static_assert(sizeof(tagCONFCTRL_S_WAITING_ROOM_INFO) == 1172);

/// A host or co-host to whom waiting participants may write.
struct tagCONFCTRL_S_WAITING_ROOM_MANAGER {
    char participantId[128];
    char name[256];
    char number[128];
    int32_t clientDeviceType;
    uint32_t role;                  ///< 0 host, 1 co-host
    char clientCapabilities[1024];  ///< numbers, separated by commas
    char accountId[129];
    char userUuid[129];
    char thirdAccount[129];
    uint32_t reserved1;
    char orgId[32];
    char userAgent[256];
    char aliasCN[256];
    char aliasEN[256];
    char extendedField[2048];
    char realNameAccount[129];
};
static_assert(sizeof(tagCONFCTRL_S_WAITING_ROOM_MANAGER) == 4916);

struct tagCONFCTRL_S_WAITING_ROOM_MANAGER_UPDATE {
    uint32_t reserved1;
    tagCONFCTRL_S_WAITING_ROOM_MANAGER manager;
    uint32_t operation;  ///< 1 removed
    char participantId[128];
};
static_assert(sizeof(tagCONFCTRL_S_WAITING_ROOM_MANAGER_UPDATE) == 5052);

/// CONFCTRL_E_EVT_CONFCTRL_WAITINGROOM_MANGER_LIST.
struct tagCONFCTRL_S_WAITING_ROOM_MANAGER_LIST {
    uint32_t count;
    tagCONFCTRL_S_WAITING_ROOM_MANAGER_UPDATE* managers;
    uint32_t isIncremental;  ///< 0: the list is complete
};

/// CONFCTRL_E_EVT_WAITING_ROOM_SELF_UPDATE_IND: the user's own name and hand while waiting.
struct tagCONFCTRL_S_WAITING_SELF_UPDATE {
    char participantId[128];
    char name[256];
    uint32_t reserved1;
    uint32_t isChangedByOther;
    char aliasCN[256];
    char aliasEN[256];
    uint32_t isHandup;
};
static_assert(sizeof(tagCONFCTRL_S_WAITING_SELF_UPDATE) == 908);
