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

QVO_API int qvo_conf_join_by_confid(const char* confId, const char* confPwd,
                                    const tagQvoConfAdvanceSet* advanceSet);
QVO_API int qvo_conf_join_one_key_ex(const tagQvoOneKeyEnterConfParamEx* enterConfParam);
/** Joins a conference of another corporation's servers; `cascadeCode` has up to four characters. */
QVO_API int qvo_conf_join_cascading_conf(const char* cascadeCode, const char* confId, const char* confPwd,
                                         const tagQvoConfAdvanceSet* advanceSet);
QVO_API int qvo_conf_join_conf_with_nonce(const tagQvoNonceConfInfo* nonceConfInfo);
/** Not supported: always SDKERR_INVALID_ARGUMENT. */
QVO_API int qvo_conf_join_one_key(void);
QVO_API int qvo_conf_join_by_conf_list(void);

/* ---- Through a link, or without an account ---- */

QVO_API int qvo_conf_link_enter_conf(const tagQvoLinkConfInfo* linkConfInfo);
QVO_API int qvo_conf_link_enter_conf_with_verifycode(const tagQvoLinkConfInfo* linkConfInfo);
QVO_API int qvo_conf_link_enter_conf_with_password_value(const tagQvoRandomConfInfo* randomConfInfo);
QVO_API int qvo_conf_anonymous_enter_conf_with_confid(const tagQvoAnonymousConfInfo* anonymousConfInfo);
/** The same, with the login left to the application's login layer. */
QVO_API int qvo_conf_anonymous_quick_enter_conf(const tagQvoAnonymousConfInfo* anonymousConfInfo);

/* ---- Showing that a person joins: a slider, then a code sent to the phone ---- */

/** Sends the code at once, or reports the pictures of a slider to be solved first. */
QVO_API int qvo_conf_check_need_slider_auth(const char* phoneNumber, const char* extraText);
QVO_API int qvo_conf_refresh_slider(void);
/** Where the slider was left, and the milliseconds it took. */
QVO_API int qvo_conf_request_verifycode(unsigned int sliderPointX, unsigned int costSlideTime);
QVO_API int qvo_conf_join_anonymous_conf_by_verifycode(const char* verifyCode, int autoRegMode);

/* ---- Incoming conferences ---- */

/** Leaves the devices as they are; the next one chooses them. OnAcceptConfResult, and then the outcome of a
 * join. */
QVO_API int qvo_conf_accept_conf(unsigned int confHandle, unsigned int isVideoConf);
QVO_API int qvo_conf_accept_conf_ex(unsigned int confHandle, unsigned int isVideoConf,
                                    const tagQvoDeviceState* deviceState,
                                    tagQvoProjectionRole projectionRole);
QVO_API int qvo_conf_reject_conf(unsigned int confHandle);

/* ---- Leaving ---- */

QVO_API int qvo_conf_leave_conf(void);
QVO_API int qvo_conf_leave_conf_ex(tagQvoLeaveConfMode leaveMode);
/** Whether the application could play the live stream of a webinar. If not, the user joins the conference
 * itself. */
QVO_API int qvo_conf_3L_webinar_pull_stream(unsigned int isSuccess);

#endif
