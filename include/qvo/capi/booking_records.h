#ifndef QVO_CAPI_BOOKING_RECORDS_H
#define QVO_CAPI_BOOKING_RECORDS_H

/** Conferences that are created, booked, changed or repeated.
 *
 * Set a record to zero, then fill in what you need. Texts are UTF-8 and end with a zero; flags are 0 or 1.
 * Fields named `reserved…` are sent to the server unchanged: leave them 0. */

#include "qvo/capi/attendee_records.h"

/** Settings for created and for booked conferences. */
typedef struct tagQvoConfExConfigInfo {
    uint32_t isGuestFreePwd; /**< guests join without a password */
    uint32_t isSendNotify;   /**< the server notifies the attendees */
    uint32_t isSendSms;
    uint32_t isSendCalendarNotify;
    int32_t callInRestriction; /**< who may join without an invitation: a tagQvoCallInRestrictionType */
    uint32_t reserved1;        /**< always sent as 0 */
    uint32_t isOpenWaitingRoom;
    uint32_t allowGuestStartConf; /**< guests may start the conference */
    int32_t joinBeforeHostTime;   /**< how long before the start guests may join */
    uint32_t isExperienceConf;    /**< only for changing a conference; to book one, see tagQvoBookConfInfo */
    uint32_t forbidScreenShots;
    uint32_t defaultSummaryState; /**< this and the next are only for changing a conference, too */
    uint32_t autoPublishSummary;
    uint32_t isAutoMute; /**< this and the next only come in answers; a request has `autoMuteMode` */
    uint32_t isHardTerminalAutoMute;
    uint32_t supportMultiShare; /**< several participants may share at the same time */
    uint32_t reserved2;
    uint32_t enableDataGuardAudio;
    uint32_t enableDataGuardVideo;
    uint32_t reserved3;
} tagQvoConfExConfigInfo;

/** A conference that starts at once, or a call of one other person. */
typedef struct tagQvoCreateConfInfo {
    char subject[385];
    char accessNum[128];
    uint32_t multiStreamFlag;
    uint32_t mediaType; /**< bits of a QvoConfMediaType */
    uint32_t confFlag;  /**< 0 or 1 */
    uint32_t confMode;  /**< a number of the service, 0 to 2; 0 if it has told you none */
    uint32_t confLevel; /**< the same */
    uint32_t numOfAttendee;
    const tagQvoAttendeeInfo* attendees;
    char timeZone[32]; /**< a number of the service's list, such as "26" for UTC; empty: this computer's time
                          zone */
    uint32_t noPassword;
    uint32_t reserved3;
    uint32_t isRecordConf;
    uint32_t reserved4;
    uint32_t vmrFlag; /**< 1: the conference takes place in the virtual meeting room `vmrId` */
    char vmrId[128];
    uint32_t vmrIdType;
    char chairmanPwd[64]; /**< a password */
    char generalPwd[64];  /**< a password */
    tagQvoConfExConfigInfo exConfigInfo;
    uint32_t callId;
    uint32_t callType; /**< 1 for a call of one other person */
    uint32_t reserved5;
    uint32_t isCloseCam; /**< 1 closes the user's camera; with 0 the others see the user at once */
    uint32_t isCloseMic; /**< 1 mutes the user's microphone; with 0 the others hear the user at once */
    uint32_t isCloseSpk;
    uint32_t reserved6[4];
    char reservedText1[2048];
    char reservedText2[2048];
    uint32_t useConfResource; /**< 1: `confResType` and `concurrentParticipants` are used */
    uint32_t concurrentParticipants;
    uint32_t reserved7;
    int32_t confResType;
    int32_t autoMuteMode;             /**< 1: participants join muted; 2: they choose */
    int32_t hardTerminalAutoMuteMode; /**< the same for room devices */
    char reservedText3[129];
} tagQvoCreateConfInfo;

/** A conference that is booked for later. */
typedef struct tagQvoBookConfInfo {
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t mediaType; /**< bits of a QvoConfMediaType */
    char timeZone[32];  /**< a number of the service's list, such as "26" for UTC; empty: this computer's time
                           zone */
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
    uint32_t vmrFlag; /**< 1: the conference takes place in the virtual meeting room `vmrId` */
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
    int32_t autoMuteMode;             /**< 1: participants join muted; 2: they choose */
    int32_t hardTerminalAutoMuteMode; /**< the same for room devices */
} tagQvoBookConfInfo;

/** A changed conference. All fields are used: also fill in what stays the same. */
typedef struct tagQvoModifyConfInfo {
    char confId[16];
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t mediaType; /**< bits of a QvoConfMediaType, unlike `mediaType` in tagConfDetailInfo */
    char timeZone[32];  /**< a number of the service's list, such as "26" for UTC; empty: this computer's time
                           zone */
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

/** A conference that repeats. The conference server defines `cycleType` and `points`. In the simulated world
 * `cycleType` is 0 for days, 1 for weeks and 2 for months. `points` are weekdays (0 is Sunday) or days of the
 * month (from 1).
 *
 * `startDate`, `endDate` and `points` are days in the conference's time zone (`timeZone`), while `startTime`
 * is in UTC. So a conference on Mondays at 8:00 in Tokyo has a `startTime` on a Sunday, at 23:00. */
typedef struct tagQvoBookCycleConfParam {
    tagQvoBookConfInfo bookBaseInfo;
    char startDate[32]; /**< "2030-01-31" */
    char endDate[32];
    int32_t cycleType;
    uint32_t interval;      /**< 2: every second day, week or month */
    uint32_t numOfPoint;    /**< the number of `points` */
    const uint32_t* points; /**< the days of a week or month on which the conference takes place */
    uint32_t preRemindDays; /**< how many days before the conference the server reminds the attendees */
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

/** A changed virtual meeting room of the user. All fields are sent: also fill in what stays the same, the
 * passwords included. */
typedef struct tagQvoChangeVmrInfo {
    char vmrId[128];
    char vmrName[256];
    char chairmanPwd[192]; /**< a password */
    char generalPwd[192];  /**< a password */
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t reserved3;
} tagQvoChangeVmrInfo;

/** Bits of `mediaType`. 0x04 and 0x08 are other kinds of video. */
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
