#ifndef QVO_CAPI_JOIN_H
#define QVO_CAPI_JOIN_H

/** Joining and leaving conferences.
 *
 * Any thread may call these functions. Each attempt that was accepted (0) ends in one report, which may come
 * before the call has returned. They return SDKERR_FAILED before the start of the library (InitParam), and
 * SDKERR_CONF_EXIST in a conference that the user has joined or accepted. A join refuses a call that rings,
 * and leaves a conference into which the library has accepted an invitation by itself. */

#include "qvo/capi/join_records.h"

/* ---- With an account ---- */

/** Joins a conference by its id. If the account is not logged in yet, the join waits for the login for up to
 * 30 seconds, and then tries without it. If the conference has no password, `confPwd` is an empty text, not
 * null. Answered by OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_by_confid(const char* confId, const char* confPwd,
                                    const tagQvoConfAdvanceSet* advanceSet);
/** Answered by OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_one_key_ex(const tagQvoOneKeyEnterConfParamEx* enterConfParam);
/** Joins a conference on the servers of another corporation. `cascadeCode` has up to four characters.
 * Answered by OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_cascading_conf(const char* cascadeCode, const char* confId, const char* confPwd,
                                         const tagQvoConfAdvanceSet* advanceSet);
/** Answered by OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_conf_with_nonce(const tagQvoNonceConfInfo* nonceConfInfo);
/** This function and the next are not supported: they always return SDKERR_INVALID_ARGUMENT. */
QVO_API int qvo_conf_join_one_key(void);
QVO_API int qvo_conf_join_by_conf_list(void);

/* ---- Through a link, or without an account ---- */

/** Joins by a link: the application's login logs in with it (LOGIC_EVENT_LINK_JOIN). Fill in `confId`, or the
 * login for a link that the user has given up may lead into the wrong conference. Answered by
 * OnJoinConfSuccess or OnJoinConfFailed, as are the next three. */
QVO_API int qvo_conf_link_enter_conf(const tagQvoLinkConfInfo* linkConfInfo);
/** Joins by a link as a guest, with the link's `random`. */
QVO_API int qvo_conf_link_enter_conf_with_verifycode(const tagQvoLinkConfInfo* linkConfInfo);
/** Joins by a link whose `random` is not known yet. */
QVO_API int qvo_conf_link_enter_conf_with_password_value(const tagQvoRandomConfInfo* randomConfInfo);
/** Joins as a guest, by the conference's id and password. */
QVO_API int qvo_conf_anonymous_enter_conf_with_confid(const tagQvoAnonymousConfInfo* anonymousConfInfo);
/** Does the same, but the application's login finds the conference (LOGIC_EVENT_QUICK_ANONYMOUS_LOGIN).
 * Answered by OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_anonymous_quick_enter_conf(const tagQvoAnonymousConfInfo* anonymousConfInfo);

/* ---- Proving that a guest is a person ---- */

/* If a guest's join fails with 111100011, the service wants a code that it sends to the guest's phone. Before
 * it sends the code, it may want a slider to be moved. */

/** Asks for the code. Answered by OnCheckNeedSliderAuthResultForAnonymous: with a record, whose pictures show
 * a slider that the guest has to move first; without a record, the code is on its way. `extraText` is passed
 * to the service. */
QVO_API int qvo_conf_check_need_slider_auth(const char* phoneNumber, const char* extraText);
/** Asks for another slider. Answered by OnCheckNeedSliderAuthResult, with its pictures. */
QVO_API int qvo_conf_refresh_slider(void);
/** Tells where the guest left the slider, and how many milliseconds the movement took. Answered by
 * OnRequestVerifycodeResult, or by OnCheckNeedSliderAuthResult with the pictures of another slider. */
QVO_API int qvo_conf_request_verifycode(unsigned int sliderPointX, unsigned int costSlideTime);
/** Tries the guest's join again, with the code. Answered by OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_anonymous_conf_by_verifycode(const char* verifyCode, int autoRegMode);

/* ---- Incoming conferences ---- */

/** Accepts a call, with the devices as they were at the end of the last conference, or as the user has
 * switched them while the call rang. So others may see and hear the user at once; qvo_conf_accept_conf_ex
 * takes the state of the devices as an argument. Answered by OnAcceptConfResult (not in C), and then by
 * OnJoinConfSuccess, or by OnConfEndedNotify if the join fails. */
QVO_API int qvo_conf_accept_conf(unsigned int confHandle, unsigned int isVideoConf);
/** Answered like qvo_conf_accept_conf. */
QVO_API int qvo_conf_accept_conf_ex(unsigned int confHandle, unsigned int isVideoConf,
                                    const tagQvoDeviceState* deviceState,
                                    tagQvoProjectionRole projectionRole);
/** Refuses a call. Answered by OnRejectConfResult and OnConfEndedNotify, but the C notification function
 * receives neither. Returns SDKERR_CONF_NOT_EXIST if the call has ended, or if the library has accepted it by
 * itself; in the second case call qvo_conf_leave_conf. */
QVO_API int qvo_conf_reject_conf(unsigned int confHandle);

/* ---- Leaving ---- */

/** Leaves the conference. Answered by OnConfEndedNotify and OnLeaveConfResult, mostly before the call
 * returns; the C notification function receives neither. Outside of a conference it returns
 * SDKERR_CONF_NOT_EXIST, and only OnLeaveConfResult comes, with the same code. */
QVO_API int qvo_conf_leave_conf(void);
/** Answered like qvo_conf_leave_conf. */
QVO_API int qvo_conf_leave_conf_ex(tagQvoLeaveConfMode leaveMode);
/** Tells whether the application could play the live stream of a webinar. After 0 the user joins the
 * conference itself. The C notification function is not told of the stream: an application in C passes 0 if
 * CONF_INFO_WHEN_MEMBER_LIST_CHANGE comes and UPDATE_CONFINFO_NOTIFY has not come. */
QVO_API int qvo_conf_3L_webinar_pull_stream(unsigned int isSuccess);

#endif
