#ifndef QVO_CAPI_BOOKING_RECORDS_H
#define QVO_CAPI_BOOKING_RECORDS_H

/** What describes a conference that is created at once, booked for later, changed or repeated.
 *
 * Zero a record, then fill what you use. Texts are UTF-8 and end with a zero; flags are 0 or 1. Fields named
 * `reserved…` are handed to the server as they are: leave them 0. */

#include "qvo/capi/attendee_records.h"

/** Settings that instant and booked conferences share. */
typedef struct tagQvoConfExConfigInfo {
    uint32_t isGuestFreePwd; /**< guests join without a password */
    uint32_t isSendNotify;   /**< tell the attendees */
    uint32_t isSendSms;
    uint32_t isSendCalendarNotify;
    int32_t callInRestriction; /**< who may call in: 0 everybody, or a tagQvoCallInRestrictionType */
    uint32_t reserved1;        /**< always sent as 0 */
    uint32_t isOpenWaitingRoom;
    uint32_t allowGuestStartConf; /**< guests may start the conference */
    int32_t joinBeforeHostTime;   /**< how early guests may join */
    uint32_t isExperienceConf;    /**< for a change; a booking has a field of its own */
    uint32_t forbidScreenShots;
    uint32_t defaultSummaryState; /**< a booking has fields of its own for this and the next one */
    uint32_t autoPublishSummary;
    uint32_t isAutoMute; /**< in answers alone, as the next one: ask with `autoMuteMode` */
    uint32_t isHardTerminalAutoMute;
    uint32_t supportMultiShare; /**< several people may share at once */
    uint32_t reserved2;
    uint32_t enableDataGuardAudio;
    uint32_t enableDataGuardVideo;
    uint32_t reserved3;
} tagQvoConfExConfigInfo;

/** A conference that starts now, and a call of two. */
typedef struct tagQvoCreateConfInfo {
    char subject[385];
    char accessNum[128];
    uint32_t multiStreamFlag;
    uint32_t mediaType; /**< bits of a QvoConfMediaType */
    uint32_t confFlag;  /**< 0 or 1 */
    uint32_t confMode;  /**< 0 to 2 */
    uint32_t confLevel; /**< 0 to 2 */
    uint32_t numOfAttendee;
    const tagQvoAttendeeInfo* attendees;
    char timeZone[32]; /**< its number in the service's list: "26" is UTC; empty: this computer's */
    uint32_t noPassword;
    uint32_t reserved3;
    uint32_t isRecordConf;
    uint32_t reserved4;
    uint32_t vmrFlag; /**< held in the virtual meeting room `vmrId` */
    char vmrId[128];
    uint32_t vmrIdType;
    char chairmanPwd[64]; /**< a password */
    char generalPwd[64];  /**< a password */
    tagQvoConfExConfigInfo exConfigInfo;
    uint32_t callId;
    uint32_t callType; /**< 1 for a call of two */
    uint32_t reserved5;
    uint32_t isCloseCam; /**< 1 closes the creator's camera; with 0 he is seen at once */
    uint32_t isCloseMic; /**< with 0 he is heard at once */
    uint32_t isCloseSpk;
    uint32_t reserved6[4];
    char reservedText1[2048];
    char reservedText2[2048];
    uint32_t useConfResource; /**< 1 when `confResType` and `concurrentParticipants` count */
    uint32_t concurrentParticipants;
    uint32_t reserved7;
    int32_t confResType;
    int32_t autoMuteMode;             /**< 1: attendees come in muted, 2: as they like */
    int32_t hardTerminalAutoMuteMode; /**< the same for room devices */
    char reservedText3[129];
} tagQvoCreateConfInfo;

/** A conference for later. */
typedef struct tagQvoBookConfInfo {
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t mediaType; /**< bits of a QvoConfMediaType */
    char timeZone[32];  /**< its number in the service's list: "26" is UTC; empty: this computer's */
    char startTime[32]; /**< "2030-01-31 09:00:00", in UTC */
    uint32_t confLen;   /**< in minutes */
    char subject[385];
    uint32_t multiStreamFlag;
    uint32_t confFlag;  /**< 0 or 1 */
    uint32_t confMode;  /**< 0 to 2 */
    uint32_t confLevel; /**< 0 to 2 */
    uint32_t numOfAttendee;
    const tagQvoAttendeeInfo* attendees;
    uint32_t noPassword;
    uint32_t reserved3;
    uint32_t recordType;
    uint32_t reserved4;
    uint32_t vmrFlag; /**< held in the virtual meeting room `vmrId` */
    char vmrId[128];
    uint32_t vmrIdType;
    char chairmanPwd[64]; /**< a password */
    char generalPwd[64];  /**< a password */
    tagQvoConfExConfigInfo exConfigInfo;
    uint32_t callType;
    uint32_t isUseServerAutoInvite; /**< the server calls the attendees when the conference starts */
    uint32_t isExperienceConf;
    char reservedText1[2048];
    char reservedText2[2048];
    uint32_t concurrentParticipants;
    int32_t confResType;
    uint32_t defaultSummaryState;
    uint32_t autoPublishSummary;
    int32_t autoMuteMode;             /**< 1: attendees come in muted, 2: as they like */
    int32_t hardTerminalAutoMuteMode; /**< the same for room devices */
} tagQvoBookConfInfo;

/** A booked conference as it shall be from now on: every field counts, not only what changed. */
typedef struct tagQvoModifyConfInfo {
    char confId[16];
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t mediaType; /**< bits of a QvoConfMediaType */
    char timeZone[32];  /**< its number in the service's list: "26" is UTC; empty: this computer's */
    char startTime[32]; /**< "2030-01-31 09:00:00", in UTC */
    uint32_t confLen;   /**< in minutes */
    char subject[385];
    uint32_t multiStreamFlag;
    uint32_t confFlag;  /**< 0 or 1 */
    uint32_t confMode;  /**< 0 to 2 */
    uint32_t confLevel; /**< 0 to 2 */
    uint32_t numOfAttendee;
    const tagQvoAttendeeInfo* attendees;
    uint32_t noPassword;
    uint32_t reserved3;
    uint32_t recordType;
    uint32_t reserved4;
    uint32_t vmrFlag;
    char vmrId[128];
    uint32_t vmrIdType;
    char chairmanPwd[64]; /**< a password */
    char generalPwd[64];  /**< a password */
    tagQvoConfExConfigInfo exConfigInfo;
    uint32_t callType;
    uint32_t isUseServerAutoInvite;
    char reservedText1[2048];
    char reservedText2[2048];
    uint32_t concurrentParticipants;
    int32_t autoMuteMode;
    int32_t hardTerminalAutoMuteMode;
} tagQvoModifyConfInfo;

/** A conference that repeats. What `cycleType` and `points` mean is up to the conference server; the
 * simulated world has 0 for days, 1 for weeks with weekdays from 0, Sunday, and 2 for months with their days
 * from 1. */
typedef struct tagQvoBookCycleConfParam {
    tagQvoBookConfInfo bookBaseInfo;
    char startDate[32]; /**< "2030-01-31" */
    char endDate[32];
    int32_t cycleType;
    uint32_t interval;      /**< every so many days, weeks or months */
    uint32_t numOfPoint;    /**< how many days of each cycle … */
    const uint32_t* points; /**< … and which */
    uint32_t preRemindDays; /**< days between the reminder and the conference */
} tagQvoBookCycleConfParam;

typedef struct tagQvoModifyCycleConfParam {
    tagQvoModifyConfInfo modifyBaseInfo;
    char startDate[32];
    char endDate[32];
    int32_t cycleType;
    uint32_t interval;
    uint32_t numOfPoint;
    const uint32_t* points;
    uint32_t preRemindDays;
} tagQvoModifyCycleConfParam;

/** One of the user's virtual meeting rooms as it shall be from now on. The servers get every field: fill in
 * what is to stay as well, the passwords above all. */
typedef struct tagQvoChangeVmrInfo {
    char vmrId[128];
    char vmrName[256];
    char chairmanPwd[192]; /**< a password */
    char generalPwd[192];  /**< a password */
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t reserved3;
} tagQvoChangeVmrInfo;

/** What a conference carries: the bits of `mediaType`. 0x04 and 0x08 are further kinds of video. */
typedef enum QvoConfMediaType QVO_32BIT {
    QVO_CONF_MEDIA_AUDIO = 0x01,
    QVO_CONF_MEDIA_VIDEO = 0x02,
    QVO_CONF_MEDIA_DATA = 0x10
} QvoConfMediaType;

#ifdef __cplusplus
static_assert(sizeof(tagQvoConfExConfigInfo) == 80);
static_assert(sizeof(tagQvoChangeVmrInfo) == 780);
#endif

#endif
