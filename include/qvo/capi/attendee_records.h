#ifndef QVO_CAPI_ATTENDEE_RECORDS_H
#define QVO_CAPI_ATTENDEE_RECORDS_H

/** People who are invited to a conference, and the participants of a past one. */

#include "qvo/types.h"

/** A person to invite. Set the record to zero, then fill in the number or another address of the person.
 * Fields named `reserved…` are sent to the server unchanged: leave them 0. */
typedef struct tagQvoAttendeeInfo {
    char number[128];
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char email[256];
    char sms[128];       /**< the phone number for short messages */
    char accountId[258]; /**< of this text and the next, only the first 128 characters are sent */
    char userUuid[258];
    uint32_t isMute;
    uint32_t reserved1;
    int32_t role; /**< 0 attendee, 1 host */
    int32_t type; /**< the kind of terminal, 0 to 11 */
    char appId[129];
    char thirdAccount[129];
    uint32_t reserved2;
    char realNameAccount[256];
    char extendedField[2048];
    int32_t reserved3; /**< 0 to 2 */
    char orgId[64];
} tagQvoAttendeeInfo;

/** UIMSG_NOTIFY_QUERY_HISTORY_CONF_ATTENDEE_RESULT: the participants of a past conference. */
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
