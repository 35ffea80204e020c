#pragma once

// Breakout conferences: for a while, the participants of a conference meet in several smaller ones. First
// come the records that IConfCtrl takes, then those that callbacks and IConfState bring. `callNumber` and
// `userAgent` identify a participant.

#include "qvo/types.h"

namespace QVOSDK {

enum BreakoutConfStatus : uint32_t {
    BREAKOUT_CONF_NONE = 0,
    BREAKOUT_CONF_RUNNING = 1,
};

/// What to do with all breakout conferences.
enum ControlBreakoutType : uint32_t {
    CONTROL_BREAKOUT_DEFAULT = 0,  ///< does the same as the next
    CONTROL_BREAKOUT_START = 0,
    CONTROL_BREAKOUT_STOP = 1,
};

// ---- Preparing ----

/// The server defines the types, here and in moveType, askHelpType and answerHelpType below. Use 0.
struct tagCreateBreakoutConfParam {
    uint32_t groupNumber;  ///< the number of breakout conferences
    uint32_t breakoutType;
    char defaultName[256];
};

struct tagBreakoutConfBasicSetting {
    uint32_t freeAccess;   ///< 1: each participant chooses a conference
    uint32_t allowReturn;  ///< 1: participants may return to the main conference at any time
    uint32_t forceMove;
    uint32_t duration;
    uint32_t stopConfirm;
    uint32_t stopCountdown;
    uint32_t countdownSeconds;
    uint32_t autoStop;  ///< 1: the breakout conferences end when the duration is over
    char byeText[64];
};

struct tagAddBreakoutSubConfParam {
    char breakoutName[256];
};

struct tagModifyBreakoutSubConfParam {
    char breakoutId[16];
    char breakoutName[256];
};

struct tagDeleteBreakoutSubConfParam {
    char breakoutId[16];
};

struct tagMoveBeforeBreakoutConfAttendeeInfo {
    char callNumber[128];
    char userAgent[256];
    char targetBreakoutNumber[16];
};

struct tagMoveBeforeBreakoutConfAttendeeList {
    uint32_t count;
    tagMoveBeforeBreakoutConfAttendeeInfo* attendees;
};

// ---- While they run ----

/// Moves a participant; also the notice of such a move.
struct tagMoveBreakoutConfAttendeeInfo {
    char callNumber[128];
    char userAgent[256];
    uint32_t moveType;
    char targetBreakoutId[16];
    char targetBreakoutName[256];
    char operatorName[256];
};

struct tagMoveBreakoutConfAttendeeResult {
    uint32_t moveType;
};

/// A host has moved the user.
struct tagMoveBreakoutConfAttendeeNotifyInfo {
    uint32_t moveType;
    char operatorName[256];
    char operatorNameCn[256];
    char operatorNameEn[256];
    char targetBreakoutName[256];
};

struct tagJoinBreakoutConfByIdParam {
    char breakoutId[16];
    uint32_t isCamOn;  ///< has no effect in CONF_RUNNING_SAVING: the camera is closed there
    uint32_t isMicOn;
    uint32_t isSpkOn;
};

/// For returning to the main conference.
struct tagReturnConfParam {
    uint32_t isCamOn;
    uint32_t isMicOn;
    uint32_t isSpkOn;
};

/// For a request, fill in only the first two fields.
struct tagAskHelpParam {
    uint32_t askHelpType;
    char askerBreakoutId[16];
    char askerBreakoutName[192];
    char askerName[192];
    char askerNameCn[192];
    char askerNameEn[192];
    char callNumber[128];
    char userAgent[256];
};

/// Only the type and the number are filled.
struct tagAskHelpResult {
    char confId[16];
    uint32_t askHelpType;
    char callNumber[128];
    char userAgent[256];
    char askerBreakoutId[16];
};

struct tagAnswerHelpParam {
    uint32_t answerHelpType;
    char askerBreakoutId[16];
};

struct tagAnswerHelpResult {
    uint32_t answerHelpType;
    char askerBreakoutId[16];
};

// ---- The breakout conferences ----

struct tagBreakoutSubConfInfo {
    char breakoutId[16];
    char breakoutName[256];
    char breakoutConfId[16];
    char breakoutConfPwd[192];  ///< a password
};

struct tagBreakoutConfAttendeeInfo {
    char callNumber[128];
    char userAgent[256];
    char userUuid[64];
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char breakoutId[16];
    char breakoutName[256];
    int32_t askHelpStatus;
    int32_t isAnonymous;
    char orgId[32];
    uint32_t isJoined;
    uint32_t supportBreakoutConf;
    uint32_t role;
    char realNameAccount[256];
    char extendedField[2048];
};

struct tagBreakoutConfAttendeesList {
    uint32_t count;
    tagBreakoutConfAttendeeInfo* attendees;
};

/// The plan of the breakout conferences.
struct tagBreakoutConfSetting {
    uint32_t subConfCount;
    tagBreakoutSubConfInfo* subConfs;
    uint32_t attendeeCount;
    tagBreakoutConfAttendeeInfo* attendees;
    uint32_t freeAccess;
    uint32_t allowReturn;
    uint32_t forceMove;
    uint32_t duration;
    uint32_t stopConfirm;
    uint32_t autoStop;
    uint32_t stopCountdown;
    uint32_t countdownSeconds;
    char byeText[64];
};

/// The main conference, for a participant in a breakout conference.
struct tagBasicConfInfoInBreakoutConf {
    char mainConfId[16];
    char confId[16];
    char confSubject[385];
    uint64_t reserved1;
    uint64_t reserved2;
    uint64_t reserved3;
    char chairmanPwd[192];  ///< this and the next are passwords
    char generalPwd[192];
    char reservedText1[128];
    char reservedText2[128];
    char reservedText3[64];
    uint32_t reserved4;
    uint64_t startTimeMs;
    uint64_t endTimeMs;
    uint64_t startTime;  ///< seconds since 1970
    uint64_t endTime;
    uint32_t reserved5;
    uint32_t reserved6;
    char confText188[188];
    uint32_t imType;
};

/// The main conference, and the breakout conferences that run.
struct tagConfInfoInBreakoutConf {
    char mainConfId[16];
    char confId[16];
    char confSubject[385];
    uint64_t reserved1;
    uint64_t reserved2;
    uint64_t reserved3;
    char chairmanPwd[192];  ///< this and the next are passwords
    char generalPwd[192];
    char reservedText1[128];
    char reservedText2[128];
    uint32_t subConfCount;
    tagBreakoutSubConfInfo* subConfs;
    char reservedText3[64];
    uint32_t reserved4;
    uint64_t startTimeMs;
    uint64_t endTimeMs;
    uint64_t startTime;  ///< seconds since 1970
    uint64_t endTime;
    uint32_t reserved5;
    uint32_t reserved6;
    char confText188[188];
    uint32_t imType;
};

static_assert(sizeof(tagMoveBreakoutConfAttendeeInfo) == 916);
static_assert(sizeof(tagAskHelpParam) == 1172);
static_assert(sizeof(tagAskHelpResult) == 420);
static_assert(sizeof(tagBreakoutSubConfInfo) == 480);
static_assert(sizeof(tagBreakoutConfAttendeeInfo) == 3844);
static_assert(sizeof(tagBasicConfInfoInBreakoutConf) == 1392);

}  // namespace QVOSDK
