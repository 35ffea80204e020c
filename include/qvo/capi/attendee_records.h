#ifndef QVO_CAPI_ATTENDEE_RECORDS_H
#define QVO_CAPI_ATTENDEE_RECORDS_H

/** The people of a conference that is not running here: whom to invite, and who took part in a past one. */

#include "qvo/types.h"

/** One person to invite. Zero the record, then fill at least a number or one of the other ways to reach the
 * person. Fields named `reserved…` are handed to the server as they are: leave them 0. */
typedef struct tagQvoAttendeeInfo {
    char number[128];
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char email[256];
    char sms[128];       /**< where short messages go */
    char accountId[258]; /**< up to 128 characters reach the server, here and in the next text */
    char userUuid[258];
    uint32_t isMute;
    uint32_t reserved1;
    int32_t role; /**< 0 attendee, 1 chairman */
    int32_t type; /**< kind of terminal, 0 to 11 */
    char appId[129];
    char thirdAccount[129];
    uint32_t reserved2;
    char realNameAccount[256];
    char extendedField[2048];
    int32_t reserved3; /**< 0 to 2 */
    char orgId[64];
} tagQvoAttendeeInfo;

/** UIMSG_NOTIFY_QUERY_HISTORY_CONF_ATTENDEE_RESULT: the people of a past conference. */
typedef struct tagQvoHistoryConfAttendeeList {
    uint32_t numOfAttendee;
    const tagQvoAttendeeInfo* attendees;
    char reservedText1[2048];
    char reservedText2[2048];
} tagQvoHistoryConfAttendeeList;

#ifdef __cplusplus
static_assert(sizeof(tagQvoAttendeeInfo) == 4448);
#endif

#endif
