// C functions that join and leave conferences.

#include "qvo/capi/join.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Bounded.h"
#include "util/LogValues.h"

// ---- With an account ----

int qvo_conf_join_by_confid(const char* confId, const char* confPwd, const tagQvoConfAdvanceSet* advanceSet) {
    LOG(Info) << "confid: " << confId;
    // This null test has to come before the next check, which already reads projectionRole through
    // the pointer.
    QVO_REFUSE_IF(!advanceSet, "advanceSet is empty");
    // A missing confId is refused only while projectionRole is zero. With a nonzero projectionRole
    // the call goes on, so JoinByConfId can receive a null or empty confId from here.
    QVO_REFUSE_IF((!confId || !*confId) && !advanceSet->projectionRole, "fail, param is empty");
    return RunApi([&] { return ConfSDKInterfaceImpl::JoinByConfId(confId, confPwd, advanceSet); });
}

// A request can be turned away at two points before RunApi: for a missing record or empty confId,
// and for a confServerType of CONF_SERVER_MCU. The second has its own code,
// SDKERR_CONF_KIND_UNSUPPORTED, so the caller can tell the two apart.
int qvo_conf_join_one_key_ex(const tagQvoOneKeyEnterConfParamEx* enterConfParam) {
    // The pointer test stands to the left because the confId test reads through it, as do both log
    // lines that follow.
    QVO_REFUSE_IF(!enterConfParam || !*enterConfParam->confId, "fail, param is empty");
    LOG(Info) << "is_video : " << enterConfParam->isVideoConf;
    LOG_VALUES(Info, enterConfParam->confServerType);
    if (enterConfParam->confServerType == QVOSDK::CONF_SERVER_MCU) return SDKERR_CONF_KIND_UNSUPPORTED;
    return RunApi([&] { return ConfSDKInterfaceImpl::JoinOneKeyEx(Bounded(enterConfParam)); });
}

// Stricter than qvo_conf_join_by_confid: an empty confId is refused here whatever projectionRole
// holds.
int qvo_conf_join_cascading_conf(const char* cascadeCode, const char* confId, const char* confPwd,
                                 const tagQvoConfAdvanceSet* advanceSet) {
    QVO_REFUSE_IF(!confId || !*confId, "fail, param is empty");
    QVO_REQUIRE(advanceSet);
    LOG(Info) << "confid: " << confId;
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::JoinCascadingConf(cascadeCode, confId, confPwd, advanceSet); });
}

// Only the pointer is tested. A record with empty fields still reaches JoinConfWithNonce.
int qvo_conf_join_conf_with_nonce(const tagQvoNonceConfInfo* nonceConfInfo) {
    LOG(Info) << "start!";
    QVO_REFUSE_IF(!nonceConfInfo, "fail, param is empty");
    return RunApi([&] { return ConfSDKInterfaceImpl::JoinConfWithNonce(Bounded(nonceConfInfo)); });
}

// Joins nothing. A call logs an error and returns SDKERR_INVALID_ARGUMENT without entering RunApi;
// qvo_conf_join_one_key_ex is the variant that takes a record and joins.
int qvo_conf_join_one_key() {
    LOG(Error) << "no support";
    return SDKERR_INVALID_ARGUMENT;
}

// Fails in the same way as qvo_conf_join_one_key.
int qvo_conf_join_by_conf_list() {
    LOG(Error) << "no support";
    return SDKERR_INVALID_ARGUMENT;
}

// ---- Through a link, or without an account ----

int qvo_conf_link_enter_conf(const tagQvoLinkConfInfo* linkConfInfo) {
    LOG(Info) << "start";
    QVO_REFUSE_IF(!linkConfInfo, "fail, enterConfParam is empty");
    // LinkEnterConf returns success even if the login is refused at the start, because that
    // refusal is reported as the outcome of the join. A refusal by PrepareForOwnJoin still comes
    // back as an error code.
    return RunApi([&] { return ConfSDKInterfaceImpl::LinkEnterConf(Bounded(linkConfInfo)); });
}

int qvo_conf_link_enter_conf_with_verifycode(const tagQvoLinkConfInfo* linkConfInfo) {
    LOG(Info) << "start!";
    QVO_REFUSE_IF(!linkConfInfo, "fail, enterConfParam is empty");
    // Unlike LinkEnterConf, this implementation returns an error of the join itself and does not
    // report it as an outcome.
    return RunApi([&] { return ConfSDKInterfaceImpl::LinkEnterConfWithVerifyCode(Bounded(linkConfInfo)); });
}

int qvo_conf_link_enter_conf_with_password_value(const tagQvoRandomConfInfo* randomConfInfo) {
    LOG(Info) << "start!";
    // The confId must not be empty here, while the two link functions above test only the pointer.
    QVO_REFUSE_IF(!randomConfInfo || !*randomConfInfo->confId, "fail, param is empty");
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::LinkEnterConfWithPasswordValue(Bounded(randomConfInfo)); });
}

int qvo_conf_anonymous_enter_conf_with_confid(const tagQvoAnonymousConfInfo* anonymousConfInfo) {
    LOG(Info) << "start";
    QVO_REFUSE_IF(!anonymousConfInfo, "fail, enterConfParam is empty");
    // The implementation adds a check of its own: an empty serverUrl is refused with
    // SDKERR_INVALID_ARGUMENT if AnonymousJoinConf has no own server either.
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::AnonymousEnterConfWithConfId(Bounded(anonymousConfInfo)); });
}

int qvo_conf_anonymous_quick_enter_conf(const tagQvoAnonymousConfInfo* anonymousConfInfo) {
    LOG(Info) << "start";
    QVO_REFUSE_IF(!anonymousConfInfo, "fail, enterConfParam is empty");
    // Takes the same record type as the join above, but the implementation neither tests serverUrl
    // nor passes the record to SetWanted.
    return RunApi([&] { return ConfSDKInterfaceImpl::AnonymousQuickEnterConf(Bounded(anonymousConfInfo)); });
}

// ---- Verification that a person is joining ----

int qvo_conf_check_need_slider_auth(const char* phoneNumber, const char* extraText) {
    LOG(Info) << "start";
    // Only null is refused. A caller without extra text passes an empty string.
    QVO_REFUSE_IF(!phoneNumber || !extraText, "fail, phoneNumber is empty");
    return RunApi([&] { return ConfSDKInterfaceImpl::CheckNeedSliderAuth(phoneNumber, extraText); });
}

int qvo_conf_refresh_slider() {
    LOG(Info) << "start";
    return RunApi([] { return ConfSDKInterfaceImpl::RefreshSlider(); });
}

int qvo_conf_request_verifycode(unsigned int sliderPointX, unsigned int costSlideTime) {
    LOG(Info) << "sliderPointX:" << sliderPointX << ", costSlideTime:" << costSlideTime;
    // One call carries both the slider's result and the request for the code, since the
    // implementation gives both values to CheckSliderAndRequestVerifycode.
    return RunApi([&] { return ConfSDKInterfaceImpl::RequestVerifyCode(sliderPointX, costSlideTime); });
}

// Takes no conference record. The implementation reads the proxy settings from the request that
// AnonymousJoinConf holds, so that request has to be in place first.
int qvo_conf_join_anonymous_conf_by_verifycode(const char* verifyCode, int autoRegMode) {
    LOG(Info) << "start";
    QVO_REFUSE_IF(!verifyCode, "fail, verifyCode is empty");
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::JoinAnonymousConfByVerifyCode(verifyCode, autoRegMode); });
}

// ---- Calls ----

int qvo_conf_accept_conf(unsigned int confHandle, unsigned int isVideoConf) {
    // A handle of 0 stands for no call, so it is refused here before RunApi, as in the other
    // functions of this group.
    QVO_REFUSE_IF(confHandle == 0, "fail, param is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::AcceptConf(confHandle, isVideoConf); });
}

int qvo_conf_accept_conf_ex(unsigned int confHandle, unsigned int isVideoConf,
                            const tagQvoDeviceState* deviceState, tagQvoProjectionRole projectionRole) {
    LOG(Info) << "start";
    QVO_REFUSE_IF(confHandle == 0 || !deviceState, "fail, param is 0");
    return RunApi([&] {
        return ConfSDKInterfaceImpl::AcceptConfEx(confHandle, isVideoConf, deviceState, projectionRole);
    });
}

int qvo_conf_reject_conf(unsigned int confHandle) {
    LOG(Info) << "conf_handle: " << confHandle;
    QVO_REFUSE_IF(confHandle == 0, "fail, param is 0");
    return RunApi([&] { return ConfSDKInterfaceImpl::RejectConf(confHandle); });
}

// ---- Leaving ----

int qvo_conf_leave_conf() {
    LOG(Info) << "start";
    // Both ways of leaving go through Closing with Closes::Conf, so a change to the wrapper in one
    // belongs in the other too.
    return RunApi(Closing(Closes::Conf, [] { return ConfSDKInterfaceImpl::LeaveConf(); }));
}

int qvo_conf_leave_conf_ex(tagQvoLeaveConfMode leaveMode) {
    LOG(Info) << "leaveMode: " << leaveMode;
    // The caller chooses only the mode. The second argument of LeaveConfEx is fixed to
    // SDKERR_SUCCESS on this path.
    return RunApi(
        Closing(Closes::Conf, [&] { return ConfSDKInterfaceImpl::LeaveConfEx(leaveMode, SDKERR_SUCCESS); }));
}

// Stands among the functions for leaving but is not wrapped in Closing, because it only passes on
// a result.
int qvo_conf_3L_webinar_pull_stream(unsigned int isSuccess) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::Handle3LWebinarPullStreamResult(isSuccess); });
}
