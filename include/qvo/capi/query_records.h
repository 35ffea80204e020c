#ifndef QVO_CAPI_QUERY_RECORDS_H
#define QVO_CAPI_QUERY_RECORDS_H

/** What the servers tell about conferences that are planned, new or over.
 *
 * The C notification function receives these records as its `data`; each comment names the notification. They
 * are valid until the function returns. Times are in UTC. Fields named `reserved…` come from the server
 * unchanged. */

#include "qvo/capi/booking_records.h"

/** The conference that qvo_conf_get_conf_info asks about. Leave the reserved fields 0. */
typedef struct tagQvoGetConfInfoParam {
    char confId[16];
    uint32_t reserved1;
    uint32_t reserved2;
    char subConfId[16];
    uint32_t reserved3;
} tagQvoGetConfInfoParam;

/** When a conference repeats. The fields are those of tagQvoBookCycleConfParam. */
typedef struct tagQvoCycleConfInfo {
    char startDate[32];
    char endDate[32];
    int32_t cycleType;
    uint32_t interval;
    uint32_t numOfPoint;
    uint32_t* points;
    uint32_t preRemindDays;
} tagQvoCycleConfInfo;

/** One date of a conference that repeats. */
typedef struct tagQvoSubCycleConfInfo {
    char subConfID[129];
    uint32_t confMediaType;
    char startTime[32];
    char endTime[32];
    uint32_t isAutoRecord;
    uint32_t recordAuthType;
    int32_t callInRestriction;
    uint32_t allowGuestStartConf;
    int32_t joinBeforeHostTime;
} tagQvoSubCycleConfInfo;

/** A planned or running conference in a list. */
typedef struct tagQvoConfListInfo {
    uint32_t size;
    char confId[16];
    char subject[385];
    char accessNum[128];
    char chairmanPwd[192]; /**< a password */
    char generalPwd[192];  /**< a password */
    char audiencePwd[192]; /**< a password */
    char startTime[32];
    char endTime[32];
    char timeZone[32];
    uint32_t mediaType;
    int32_t confType;
    char reservedText5[128];
    char scheduserName[256];
    char reservedText6[256];
    char chairJoinUri[256];
    char guestJoinUri[256];
    char audienceJoinUri[256];
    char reservedText7[256];
    char reservedText8[256];
    char confUuid[256];
    char vmrId[128];
    char vmrConferenceId[128];
    uint32_t vmrIdType;
    uint32_t recordType;
    uint32_t reserved4;
    uint32_t vmrFlag;
    uint32_t reserved8;
    uint32_t reserved9;
    uint32_t reserved10;
    char reservedText9[32];
    tagQvoConfExConfigInfo exConfigInfo;
    char reservedText4[2048];
    int32_t confServerType; /**< the media engine: 1 or 5 */
    uint32_t isWebinar;
    int32_t role;
    uint32_t recordAuthType;
    uint32_t supportWaitingRoom;
    tagQvoCycleConfInfo cycleConfInfo;
    uint32_t numOfSubConf;
    tagQvoSubCycleConfInfo* subConfInfo;
    uint32_t conferenceType;
    char reservedText2[2048];
    uint32_t concurrentParticipants;
    int32_t confState;
} tagQvoConfListInfo;

/** UIMSG_NOTIFY_GET_CONF_LIST_RESULT: all conferences of the user; the next one comes first. */
typedef struct tagQvoConfList {
    uint32_t total_count;   /**< how many conferences the server has sent this time */
    uint32_t current_count; /**< the length of `confListInfo` */
    int32_t update_type;    /**< 0: the application has asked for the list; 1: new or changed conferences; 2:
                               some are gone */
    tagQvoConfListInfo* confListInfo;
} tagQvoConfList;

/** UIMSG_NOTIFY_GET_CONF_INFO_RESULT: everything about one conference.
 *
 * UIMSG_NOTIFY_CONF_INFO_WHEN_MEMBER_LIST_CHANGE: the conference that the user has joined, with its id and
 * passwords. If it is in the user's list, its subject, times and links are filled as well. */
typedef struct tagQvoConfInfo {
    tagQvoConfListInfo confListInfo;
    uint32_t numOfAttendee;
    tagQvoAttendeeInfo* attendees;
} tagQvoConfInfo;

/** UIMSG_NOTIFY_CREATECONF_RESULT: the conference that was created. */
typedef struct tagQvoCreateConfResult {
    char confId[32];
    char vmrConfId[32];
    char chairmanPwd[64]; /**< a password */
    uint32_t mediaType;
    int32_t confServerType;
    char accessNum[64];
    char scheduserName[256];
    int32_t confRole;
    char subject[385];
    char generalPwd[64]; /**< a password */
    char startTime[32];
    char endTime[32];
    char guestJoinUri[384];
    uint32_t createType; /**< 2: a call of two people has become this conference */
    uint32_t skipJoinRequest;
    tagQvoCycleConfInfo cycleConfInfo;
    uint32_t numOfSubConf;
    tagQvoSubCycleConfInfo* subConfInfo;
} tagQvoCreateConfResult;

/** A conference that is over. In the list that this computer keeps, `endTime` and `confUuid` are empty. */
typedef struct tagQvoHistoryConfInfo {
    char confId[32];
    char confUuid[256];
    char subject[385];
    char startTime[32];
    char endTime[32];
    uint32_t mediaType;
    char vmrConferenceId[128];
    char scheduserUuid[256];
    char scheduserName[256];
    uint32_t isHasCloudRecordFile;
    uint32_t isHasLocalRecordFile;
    char localRecordFile[512]; /**< paths, separated by ";"; the last one may also end with ";" */
    uint32_t recordAuthType;
    uint32_t reserved1[6];
    uint32_t reserved2[14];
    uint32_t reserved3;
    uint32_t isHasSummaryFile;
} tagQvoHistoryConfInfo;

/** UIMSG_NOTIFY_QUERY_HISTORY_CONFLIST_RESULT and UIMSG_NOTIFY_QUERY_LOCAL_HISTORY_CONFLIST_RESULT. */
typedef struct tagQvoHistoryConfList {
    tagQvoHistoryConfInfo* confInfo;
    uint32_t numOfConf;
} tagQvoHistoryConfList;

/** A recording for a conference in the list that this computer keeps. */
typedef struct tagQvoHistoryConfInfoParam {
    char confId[16];
    char localRecordFile[1960];
} tagQvoHistoryConfInfoParam;

/** What is known about a conference before the user joins it. */
typedef struct tagQvoBasicConfInfo {
    char random[128]; /**< everybody who has it can join */
    char confId[16];
    char confPwd[192]; /**< a password */
    char pwdType[16];
    uint32_t result;
    char returnDesc[2048];
    char scheduserName[256];
    char guestJoinUri[256];
    uint8_t reserved1;
    char reservedText1[192];
    char reservedText2[256];
    char reservedText3[128];
    char vmrConferenceId[16];
    char reservedText4[192];
    uint32_t mediaType;
    uint32_t reserved2;
    uint32_t reserved3;
    char reservedText5[16];
    uint32_t reserved4;
    char reservedText6[16];
    char subject[385];
    uint64_t startTime; /**< milliseconds since 1970 */
    uint32_t confLen;   /**< minutes */
} tagQvoBasicConfInfo;

/** One virtual meeting room that the user may use. */
typedef struct tagQvoSpecVmrInfo {
    char vmrName[385];
    char vmrId[128];
    char confId[16];
    char chairmanPwd[192]; /**< a password */
    char generalPwd[192];  /**< a password */
    char chairJoinUri[256];
    char guestJoinUri[256];
    uint32_t reserved1;
    uint32_t duration;
    uint32_t reserved2;
    char reservedText1[256];
    char reservedText2[129];
    uint32_t reserved3[3];
    uint32_t forbidGuestStartConf;
    uint32_t reserved4[6];
    uint32_t reserved5;
} tagQvoSpecVmrInfo;

/** UIMSG_NOTIFY_GET_VMR_LIST_RESULT: the user's own virtual meeting room, and then the others. */
typedef struct tagQvoVmrInfo {
    char vmrName[385];
    char accessNum[128];
    char vmrId[128];
    char confId[16];
    char chairmanPwd[192]; /**< a password */
    char generalPwd[192];  /**< a password */
    char chairJoinUri[256];
    char guestJoinUri[256];
    char reservedText3[128];
    char returnDesc[766];
    uint32_t reserved1;
    char reservedText1[256];
    char reservedText2[129];
    uint8_t reserved2;
    uint32_t forbidGuestStartConf;
    uint32_t reserved4[6];
    uint32_t numOfSpecVmr;
    tagQvoSpecVmrInfo* specVmrInfo;
    uint32_t reserved6[4];
} tagQvoVmrInfo;

/** A secret that can be used once, for a service that belongs to the conference. */
typedef struct tagQvoNonceInfo {
    char nonce[512]; /**< everybody who has it can use the service */
    char returnDesc[766];
    int32_t nonceType;
    uint32_t reserved1;
} tagQvoNonceInfo;

/** A vote in the conference has begun, changed or ended. No notification brings this record: see
 * OnVoteInfoNotify. */
typedef struct tagQvoVoteInfo {
    char returnDesc[766];
    uint32_t voteStatus;
    uint32_t voteType;
    uint32_t reserved1;
    char voteUrl[256];
} tagQvoVoteInfo;

#ifdef __cplusplus
static_assert(sizeof(tagQvoGetConfInfoParam) == 44);
static_assert(sizeof(tagQvoSubCycleConfInfo) == 220);
static_assert(sizeof(tagQvoHistoryConfInfo) == 1996);
static_assert(sizeof(tagQvoBasicConfInfo) == 4160);
static_assert(sizeof(tagQvoSpecVmrInfo) == 1872);
static_assert(sizeof(tagQvoNonceInfo) == 1288);
static_assert(sizeof(tagQvoVoteInfo) == 1036);
#endif

#endif
