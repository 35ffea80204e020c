#pragma once

// Conferences that are planned, new or over, as lists, queries and bookings bring them. Arrays behind
// pointers are valid until the callback returns.
//
// Times are seconds since 1970. To know when a conference begins and ends, use the fields whose names begin
// with "utc". The server sends its times as texts in UTC; the fields without "utc" are the same texts, read
// as local time.

#include "qvo/sdk/attendee.h"

namespace QVOSDK {

/// When a conference repeats. The dates are shifted by the conference's time zone; fields whose names begin
/// with "plain" are not.
struct tagCycleConfParam {
    int64_t startDate;
    int64_t endDate;
    int64_t plainStartDate;
    int64_t plainEndDate;
    int32_t cycleType;
    uint32_t interval;
    char points[128];  ///< the days of each week or month: "1,3,5"
    uint32_t preRemindDays;
};

/// One date of a conference that repeats.
struct tagSubCycleConfParam {
    char subConfID[129];
    int64_t startTime;
    int64_t endTime;
    int64_t utcStartTime;
    int64_t utcEndTime;
    uint32_t confMediaType;  ///< 1: with video
    uint32_t isAutoRecord;
    uint32_t recordAuthType;
    int32_t callInRestriction;
    uint32_t allowGuestStartConf;
    int32_t joinBeforeHostTime;
};

/// What all records tell about a conference.
struct tagConfBaseInfo {
    char confId[16];
    char vmrConferenceId[16];
    char subject[385];
    int64_t startTime;
    int64_t endTime;
    int64_t utcStartTime;
    int64_t utcEndTime;
    char chairmanPwd[64];  ///< a password
    char generalPwd[64];   ///< a password
    uint32_t mediaType;    ///< 1: with video. Requests have a QvoConfMediaType instead, where 1 is sound only
    char confUuid[129];
    char scheduserName[256];
    char chairJoinUri[256];
    char guestJoinUri[256];
    char accessNum[64];
    uint32_t role;  ///< a tagConfRole
    uint32_t isWebinar;
    uint32_t confServerType;  ///< a tagConfServerType
    char audienceJoinUri[256];
    char audiencePwd[64];  ///< a password
    int32_t confType;
    uint32_t conferenceType;
    tagCycleConfParam cycleConfInfo;
    uint32_t numOfSubConf;
    tagSubCycleConfParam* subConfInfo;
    uint32_t isExperienceConf;
    uint32_t concurrentParticipants;

    /// In lists all these are 0. OnQueryConfInfoResult brings them, for changing a booked conference.
    uint32_t defaultSummaryState;
    uint32_t autoPublishSummary;
    uint32_t autoMuteMode;  ///< 1: participants join muted; 2: they choose
    uint32_t hardTerminalAutoMuteMode;
    uint32_t supportMultiShare;
    uint32_t enableDataGuardAudio;
    uint32_t enableDataGuardVideo;
    uint32_t reserved2;
    uint32_t reserved3;
};

struct tagConfListItem : tagConfBaseInfo {
    uint32_t size;
};

struct tagConfListInfo {
    uint32_t confListSize;
    tagConfListItem* confListItem;
};

/// Everything about one conference.
struct tagConfDetailInfo {
    tagConfBaseInfo baseInfo;
    uint32_t size;
    char timeZone[32];
    char reservedText2[2048];
    char reservedText4[2048];
    uint32_t isVmr;
    char vmrId[128];
    uint32_t vmrIdType;
    int32_t callInRestriction;
    uint32_t isAutoRecord;
    uint32_t recordType;
    uint32_t recordAuthType;
    uint32_t isSendNotify;
    uint32_t isSendSms;
    uint32_t isSendCalendarNotify;
    uint32_t isGuestFreePwd;
    uint32_t confLen;  ///< in minutes
    tagAttendeeList attendeeList;
    uint32_t isOpenWaitingRoom;
    uint32_t allowGuestStartConf;
    uint32_t forbiddenScreenShots;
    int32_t allowGuestStartConfTime;  ///< how long before the start guests may join
};

/// The conference that was created or booked.
struct tagCreateConfResult {
    char confId[16];
    char vmrConfId[16];
    char accessNum[64];
    char chairmanPwd[64];  ///< a password
    char generalPwd[64];   ///< a password
    char scheduserName[256];
    char subject[385];
    char startTime[32];  ///< this and the next are in UTC
    char endTime[32];
    char guestJoinUri[256];
    int64_t utcStartTime;
    int64_t utcEndTime;
    uint32_t mediaType;       ///< 1: with video
    uint32_t confServerType;  ///< a tagConfServerType
    uint32_t confRole;        ///< a tagConfRole
    tagCycleConfParam cycleConfInfo;
    uint32_t numOfSubConf;
    tagSubCycleConfParam* subConfInfo;
};

/// What is known about a conference before the user joins it.
struct tagBasicConfInfo {
    char random[128];  ///< everybody who has it can join
    char confId[16];
    char confPwd[128];  ///< a password
    uint32_t hasPwd;
    char returnDesc[2048];
    char scheduserName[256];
    char guestJoinUri[256];
    uint32_t reserved1;
    char reservedText1[128];
    char reservedText2[256];
    char reservedText3[128];
    char vmrConferenceId[16];
    char reservedText4[128];
    uint32_t mediaType;  ///< 1: with video
    uint32_t reserved2;
    uint32_t reserved3;
    char reservedText5[16];
    uint32_t reserved4;
    char subject[385];
    char reservedText6[16];
    int64_t startTime;
    int64_t utcStartTime;
    uint32_t confLen;  ///< in seconds
};

/// A virtual meeting room.
struct tagVmrInfo {
    uint32_t vmrType;  ///< 1: the user's own; 2: another that the user may use
    char vmrId[128];
    char vmrName[385];
    char confId[16];
    char chairmanPwd[192];  ///< a password
    char generalPwd[192];   ///< a password
    char chairJoinUri[256];
    char guestJoinUri[256];
    uint32_t allowGuestStartConf;
    uint32_t duration;
    uint32_t reserved5;
};

struct tagVmrInfoList {
    uint32_t vmrSize;
    tagVmrInfo* vmrs;
};

/// A conference that is over. Both times are in UTC. In the list that this computer keeps, the end and
/// `confUuid` are empty.
struct tagHistoryConfInfo {
    char confId[32];
    char confUuid[256];
    char subject[385];
    int64_t startTime;
    int64_t endTime;
    uint32_t mediaType;
    char vmrConferenceId[128];
    char scheduserUuid[256];
    char scheduserName[256];
    uint32_t isHasCloudRecordFile;
    uint32_t isHasLocalRecordFile;
    char localRecordFile[512];  ///< paths, separated by ";"; the last one may also end with ";"
    uint32_t recordAuthType;
    uint32_t isHasSummaryFile;
};

struct tagHistoryConfListInfo {
    uint32_t confSize;
    tagHistoryConfInfo* confInfo;
};

struct tagHistoryConfAttendeeResult {
    tagAttendeeList attendeeList;
    char reservedText1[2048];
    char reservedText2[2048];
};

static_assert(sizeof(tagBasicConfInfo) == 3960);

}  // namespace QVOSDK
