#ifndef QVO_CAPI_BOOKING_H
#define QVO_CAPI_BOOKING_H

/** Creating, booking, changing and ending conferences.
 *
 * Any thread may call these functions. They wait until the request is on its way and return a code of
 * qvo/result_codes.h, 0 for success; what the servers make of it comes later, through the callbacks of
 * conference management or the C notification function. */

#include "qvo/capi/booking_records.h"

/** Starts a conference and joins it; while nobody is logged in it waits for that, up to 45 seconds.
 * SDKERR_CONF_EXIST while there is one, SDKERR_CONF_KIND_UNSUPPORTED when the login has named no media engine
 * for the account (`confMode`, qvo/private_records.h). Answered by OnCreateConfResult, and if the conference
 * exists by OnJoinConfSuccess, or by OnConfEndedNotify when the user does not get in. */
QVO_API int qvo_conf_create_conf(const tagQvoCreateConfInfo* createConfInfo);
/** Calls one other person. The attendees are the user himself, with role 1, and whom he calls: without them
 * the call's record names nobody. Answered like qvo_conf_create_conf. */
QVO_API int qvo_conf_create_p2p_conf(const tagQvoCreateConfInfo* createConfInfo);
/** Answered by OnBookConfResult. */
QVO_API int qvo_conf_book_conf(tagQvoBookConfInfo* bookConfInfo);
/** Books a conference that the server puts together by calling everybody. SDKERR_CONF_EXIST while there is
 * one. Answered by OnBookCtdConfResult. */
QVO_API int qvo_conf_book_ctd_conf(const tagQvoBookConfInfo* bookConfInfo);
/** Answered by OnBookCycleConfResult. */
QVO_API int qvo_conf_book_cycle_conf(const tagQvoBookCycleConfParam* cycleConfParam);
/** Answered by OnModifyConfResult. */
QVO_API int qvo_conf_modify_conf(const tagQvoModifyConfInfo* modifyConfInfo);
/** Answered by OnModifyCycleConfResult. */
QVO_API int qvo_conf_modify_cycle_conf(const tagQvoModifyCycleConfParam* cycleConfParam);
/** Cancels a booked conference. With 1 as `flag` it also ends for everybody who is in it already. Answered by
 * OnCancelConfResult. */
QVO_API int qvo_conf_cancel_conf(const char* confId, unsigned int flag);

/* ---- Virtual meeting rooms ---- */

/** Answered by OnModifyVmrInfoResult. */
QVO_API int qvo_conf_change_vmr_info(const tagQvoChangeVmrInfo* vmrInfo);
/** Asks for the user's rooms. Answered by OnGetVmrListResult. */
QVO_API int qvo_conf_get_vmr_list(void);

/* ---- The running conference ---- */

/** How a conference is ended for everybody. Ending a projection has four ways, told apart in the result code
 * that the end is reported with. On the second media engine they count as QVO_END_CONF. */
typedef enum tagQvoEndConfMode QVO_32BIT {
    QVO_END_PROJECTION_0 = 0, /**< reported with SDKERR_CONF_ENDED_REASON_0, and so on */
    QVO_END_PROJECTION_1 = 1,
    QVO_END_PROJECTION_2 = 2,
    QVO_END_PROJECTION_3 = 3,
    QVO_END_CONF = 0x7FFFFFFF
} tagQvoEndConfMode;

/** SDKERR_FAILED outside a conference, and while the library brings the user back to one. Answered by
 * OnEndConfResult, or for a projection OnEndProjectionConfResult, and then OnConfEndedNotify, which the C
 * notification function does not hear.
 *
 * The user is out once it has returned 0: if the servers do not let him end it, it goes on without him, and
 * only the C notification function hears of their refusal. Until they have answered, joins return
 * SDKERR_CONF_EXIST.
 *
 * Until they have answered a join it only gives that up, and is answered like qvo_conf_leave_conf. Who wants
 * no more than that calls that one: a moment later, and where the user has created it, the conference ends
 * for everybody.
 *
 * Without a line to the servers he hears of the end after 20 s, and it ends for the others when the line is
 * back. If that takes more than five minutes, or he joins a conference before, they go on without him. */
QVO_API int qvo_conf_end_conf(tagQvoEndConfMode endMode);
/** Pauses the conference (1) or lets it go on (0). Answered by OnPauseConfResult. */
QVO_API int qvo_conf_pause_conf(unsigned int pauseFlag);
/** Forgets what usage reports carry about the conference. Does not wait. */
QVO_API void qvo_conf_clear_conf_info(void);
/** A phone call on the device's own SIM card begins (0) or has ended. */
QVO_API int qvo_conf_do_when_sim_call(unsigned int isSimCallEnd);

#endif
