#ifndef QVO_CAPI_BOOKING_H
#define QVO_CAPI_BOOKING_H

/** Creating, booking, changing and ending conferences.
 *
 * Any thread may call these functions. They wait until the request was sent and return a code of
 * qvo/result_codes.h, 0 for success. The servers' answer comes later, through the callback objects of
 * conference management or the C notification function. */

#include "qvo/capi/booking_records.h"

/** Creates a conference and joins it. If no account is logged in, this waits for a login for up to 45
 * seconds, and then OnCreateConfResult reports SDKERR_NOT_LOGGED_IN. qvo_conf_leave_conf ends the wait at
 * once.
 *
 * A record that is set to zero opens camera, microphone and speaker: `isCloseCam`, `isCloseMic` and
 * `isCloseSpk` keep them closed.
 *
 * Refused like a join (qvo/capi/join.h), and with SDKERR_CONF_KIND_UNSUPPORTED if the login has
 * named no media engine for the account (`confMode`, qvo/private_records.h). Answered by OnCreateConfResult.
 * If the conference was created, OnJoinConfSuccess follows, or OnConfEndedNotify if the join fails. */
QVO_API int qvo_conf_create_conf(const tagQvoCreateConfInfo* createConfInfo);
/** Calls one other person. The list of attendees must hold the user, with role 1, and the person who is
 * called; otherwise the call's record has no names. Answered like qvo_conf_create_conf. */
QVO_API int qvo_conf_create_p2p_conf(const tagQvoCreateConfInfo* createConfInfo);
/** Answered by OnBookConfResult. */
QVO_API int qvo_conf_book_conf(tagQvoBookConfInfo* bookConfInfo);
/** Books a conference that the server begins by calling all its attendees. Returns SDKERR_CONF_EXIST if the
 * user is in a conference. Answered by OnBookCtdConfResult. */
QVO_API int qvo_conf_book_ctd_conf(const tagQvoBookConfInfo* bookConfInfo);
/** Answered by OnBookCycleConfResult (not in C). */
QVO_API int qvo_conf_book_cycle_conf(const tagQvoBookCycleConfParam* cycleConfParam);
/** Answered by OnModifyConfResult. */
QVO_API int qvo_conf_modify_conf(const tagQvoModifyConfInfo* modifyConfInfo);
/** Answered by OnModifyCycleConfResult (not in C). */
QVO_API int qvo_conf_modify_cycle_conf(const tagQvoModifyCycleConfParam* cycleConfParam);
/** Cancels a booked conference. If the conference runs already, `flag` 1 also ends it for all participants.
 * Answered by OnCancelConfResult. */
QVO_API int qvo_conf_cancel_conf(const char* confId, unsigned int flag);

/* ---- Virtual meeting rooms ---- */

/** Answered by OnModifyVmrInfoResult. */
QVO_API int qvo_conf_change_vmr_info(const tagQvoChangeVmrInfo* vmrInfo);
/** Asks for the user's virtual meeting rooms. Answered by OnGetVmrListResult. */
QVO_API int qvo_conf_get_vmr_list(void);

/* ---- The current conference ---- */

/** How a conference is ended for all participants. A projection can be ended in four ways, which are reported
 * with different result codes. On the second media engine all of them do the same as QVO_END_CONF. */
typedef enum tagQvoEndConfMode QVO_32BIT {
    QVO_END_PROJECTION_0 = 0, /**< reported with SDKERR_CONF_ENDED_REASON_0, and the next three likewise */
    QVO_END_PROJECTION_1 = 1,
    QVO_END_PROJECTION_2 = 2,
    QVO_END_PROJECTION_3 = 3,
    QVO_END_CONF = 0x7FFFFFFF
} tagQvoEndConfMode;

/** Ends the conference for all participants. Answered by OnEndConfResult, or for a projection by
 * OnEndProjectionConfResult, and then by OnConfEndedNotify; the C notification function is not told of
 * OnConfEndedNotify. Returns SDKERR_FAILED outside of a conference, and while the library rejoins one.
 *
 * In a breakout conference, only that one ends: the user has left, and the main conference goes on. While a
 * call or an invitation rings, this refuses it, like qvo_conf_reject_conf.
 *
 * When this has returned 0, the user has left. If the servers refuse to end the conference, it goes on for
 * the others, and the answer has the servers' error. Until the servers have answered, joins return
 * SDKERR_CONF_EXIST.
 *
 * While the user is still joining, this only gives up the join, and is answered like qvo_conf_leave_conf. But
 * if the join succeeds a moment before the call, or if the user has created the conference, it ends for all
 * participants. So call qvo_conf_leave_conf to give up a join.
 *
 * If the connection to the servers is broken, the answer is SDKERR_TIMEOUT after 20 seconds, and the
 * conference ends for the others when the connection is restored. If that takes more than five minutes, or if
 * the user joins another conference or logs out before, it goes on for the others. */
QVO_API int qvo_conf_end_conf(tagQvoEndConfMode endMode);
/** Pauses the conference (1) or resumes it (0). Answered by OnPauseConfResult. */
QVO_API int qvo_conf_pause_conf(unsigned int pauseFlag);
/** Removes the conference's id from the usage reports. Does not wait. */
QVO_API void qvo_conf_clear_conf_info(void);
/** Tells that a phone call on this device's own SIM card has begun (0) or ended (1). */
QVO_API int qvo_conf_do_when_sim_call(unsigned int isSimCallEnd);

#endif
