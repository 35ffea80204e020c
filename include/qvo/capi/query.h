#ifndef QVO_CAPI_QUERY_H
#define QVO_CAPI_QUERY_H

/** Questions about conferences that are planned or over.
 *
 * Any thread may call these functions. They return a code of qvo/result_codes.h; 0 means that the question
 * was sent, and the answer comes later in a report. Times are milliseconds since 1970. */

#include "qvo/capi/query_records.h"

/** Answered by OnQueryConfInfoResult. */
QVO_API int qvo_conf_get_conf_info(const tagQvoGetConfInfoParam* getConfInfoParam);

/** Asks the server for past conferences that started between the two times. Answered by
 * OnQueryHistoryConflistResult. */
QVO_API int qvo_conf_query_history_conflist(unsigned long long beginTime, unsigned long long endTime);
/** Reads past conferences from this computer, which keeps them for 15 days: those of the account that
 * SdkPrivateCallConfManager::SetSelfAccountInfo has named, also without a network, and those that were joined
 * without an account. Answered by OnQueryLocalHistoryConflistResult. */
QVO_API int qvo_conf_query_local_history_conflist(unsigned long long beginTime, unsigned long long endTime);
/** Answered by OnQueryHistoryConfAttendeeResult. */
QVO_API int qvo_conf_query_history_conf_attendee(const char* confUuid);
/** Answered by OnQueryHistoryConfRecordFileResult. */
QVO_API int qvo_conf_query_history_conf_record_file(const char* confUuid);

#endif
