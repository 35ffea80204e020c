#ifndef QVO_CAPI_JOIN_H
#define QVO_CAPI_JOIN_H

/** Entering and leaving conferences.
 *
 * Any thread may call these functions. They wait until the attempt has started and return a code of
 * qvo/result_codes.h, 0 for success. Each accepted attempt ends in one report, success or failure, through
 * the callbacks of conference management: OnJoinConfSuccess or OnJoinConfFailed, which may come before the
 * call has returned. While there is a conference or another attempt they return SDKERR_CONF_EXIST. */

#include "qvo/capi/join_records.h"

/* ---- With an account ---- */

/** While nobody is logged in it waits for that, up to 30 seconds, and then tries without. Answered by
 * OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_by_confid(const char* confId, const char* confPwd,
                                    const tagQvoConfAdvanceSet* advanceSet);
/** Answered by OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_one_key_ex(const tagQvoOneKeyEnterConfParamEx* enterConfParam);
/** Joins a conference of another corporation's servers; `cascadeCode` has up to four characters. Answered by
 * OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_cascading_conf(const char* cascadeCode, const char* confId, const char* confPwd,
                                         const tagQvoConfAdvanceSet* advanceSet);
/** Answered by OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_conf_with_nonce(const tagQvoNonceConfInfo* nonceConfInfo);
/** Not supported, nor is the next one: always SDKERR_INVALID_ARGUMENT. */
QVO_API int qvo_conf_join_one_key(void);
QVO_API int qvo_conf_join_by_conf_list(void);

/* ---- Through a link, or without an account ---- */

/** The client's login logs in with the link. Answered by OnJoinConfSuccess or OnJoinConfFailed, as are the
 * next three. */
QVO_API int qvo_conf_link_enter_conf(const tagQvoLinkConfInfo* linkConfInfo);
/** Joins as a guest, with the link's `random`. */
QVO_API int qvo_conf_link_enter_conf_with_verifycode(const tagQvoLinkConfInfo* linkConfInfo);
QVO_API int qvo_conf_link_enter_conf_with_password_value(const tagQvoRandomConfInfo* randomConfInfo);
QVO_API int qvo_conf_anonymous_enter_conf_with_confid(const tagQvoAnonymousConfInfo* anonymousConfInfo);
/** The same, with the login left to the application's login layer. Answered by OnJoinConfSuccess or
 * OnJoinConfFailed. */
QVO_API int qvo_conf_anonymous_quick_enter_conf(const tagQvoAnonymousConfInfo* anonymousConfInfo);

/* ---- Showing that a person joins: a slider, then a code sent to the phone. The service wants it when a
 * guest's join has failed with 111100011 ---- */

/** Sends the code at once, or reports the pictures of a slider to be solved first. Answered by
 * OnCheckNeedSliderAuthResultForAnonymous; without a record, the code is on its way. `extraText` goes to the
 * service as it is. */
QVO_API int qvo_conf_check_need_slider_auth(const char* phoneNumber, const char* extraText);
/** Answered by OnCheckNeedSliderAuthResult, with other pictures. */
QVO_API int qvo_conf_refresh_slider(void);
/** Where the slider was left, and the milliseconds it took. Answered by OnRequestVerifycodeResult, or by
 * OnCheckNeedSliderAuthResult with the pictures of another slider. */
QVO_API int qvo_conf_request_verifycode(unsigned int sliderPointX, unsigned int costSlideTime);
/** The guest's join once more, with the code. Answered by OnJoinConfSuccess or OnJoinConfFailed. */
QVO_API int qvo_conf_join_anonymous_conf_by_verifycode(const char* verifyCode, int autoRegMode);

/* ---- Incoming conferences ---- */

/** The user comes in with the devices as the last conference left them, or as they were switched while it
 * rang, and may be seen and heard at once; the next one chooses them. Answered by OnAcceptConfResult, and
 * then by OnJoinConfSuccess, or by OnConfEndedNotify when the user does not get in. */
QVO_API int qvo_conf_accept_conf(unsigned int confHandle, unsigned int isVideoConf);
/** Answered like qvo_conf_accept_conf. */
QVO_API int qvo_conf_accept_conf_ex(unsigned int confHandle, unsigned int isVideoConf,
                                    const tagQvoDeviceState* deviceState,
                                    tagQvoProjectionRole projectionRole);
/** SDKERR_CONF_NOT_EXIST when nobody calls with this handle any more, or the library has accepted by itself:
 * qvo_conf_leave_conf leaves again then. Answered by OnRejectConfResult and OnConfEndedNotify; the C
 * notification function hears neither. */
QVO_API int qvo_conf_reject_conf(unsigned int confHandle);

/* ---- Leaving ---- */

/** Answered by OnConfEndedNotify and OnLeaveConfResult, mostly before it returns. The C notification function
 * hears nothing of it. Outside a conference SDKERR_CONF_NOT_EXIST, and no end is reported. */
QVO_API int qvo_conf_leave_conf(void);
/** Answered like qvo_conf_leave_conf. */
QVO_API int qvo_conf_leave_conf_ex(tagQvoLeaveConfMode leaveMode);
/** Whether the application could play the live stream of a webinar. If not, the user joins the conference
 * itself. The C notification function is not told of the stream: when CONF_INFO_WHEN_MEMBER_LIST_CHANGE comes
 * and UPDATE_CONFINFO_NOTIFY has not, pass 0. */
QVO_API int qvo_conf_3L_webinar_pull_stream(unsigned int isSuccess);

#endif
