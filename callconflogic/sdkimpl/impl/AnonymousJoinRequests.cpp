// Joining conferences without an account or through a link, and the verification that a person is joining.

#include "confctrl/DetectUtils.h"
#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/SipRegister.h"
#include "people/DeviceDetails.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "telemetry/JoinTiming.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Secret.h"

namespace {

// Sets the origin before JoinOutcome begins, so that it is already known when an outcome of this
// join is reported.
void BeginJoin(JoinOrigin origin) {
    CallbackToQvosdkHelper::GetAsked().origin = origin;
    JoinOutcome::GetInstance().Begin();
}

/// These joins always report an outcome. So a refusal at the start is reported as a failure, which also ends
/// the join.
int ReportIfRefused(int result) {
    if (result == SDKERR_SUCCESS) return result;
    // AnonymousQuickEnterConf sets this flag before its login. A refused quick join must not leave
    // it on for the next join.
    AnonymousJoinConf::GetInstance().isQuickJoin = false;
    JoinOutcome::GetInstance().Fail(result);
    // The refusal has already gone out through JoinOutcome, so returning it too would tell the
    // caller about one failure twice. A result of SDKERR_INVALID_ARGUMENT, for example, becomes
    // Fail(SDKERR_INVALID_ARGUMENT) and a return of SDKERR_SUCCESS.
    return SDKERR_SUCCESS;
}

// A template, because the joins have different record types. A record only needs the four proxy
// fields that are read here.
void ConfigProxyParam(const auto& joinInfo, std::source_location where) {
    WipedRecord<tagQvoLoginProxy> proxy;
    // The three results are added up, so the log tells that a copy failed but not which one. The
    // join goes on either way.
    const int errors = copying::Field(proxy->uri, joinInfo.proxyServerUrl) +
                       copying::Field(proxy->userName, joinInfo.proxyAccount) +
                       copying::Field(proxy->password, joinInfo.proxyPassword);
    if (errors) LOG_AT(where, Error) << "secure fun return failed:" << errors;
    proxy->port = joinInfo.proxyServerPort;
    SipRegister::GetInstance().ConfigProxyParam(*proxy);
}

/// The first steps of all these joins.
void Prepare(const auto& joinInfo, UtJoinType type, jointiming::Span span = jointiming::Span::Local,
             std::source_location where = std::source_location::current()) {
    GivenUpJoins::GetInstance().LeaveInsteadOfEnding();
    // The default for where is evaluated at the call of Prepare, so an error in the log names the
    // join that was asked for and not this helper.
    ConfigProxyParam(joinInfo, where);
    jointiming::Start(type, span);
    UtEventNotify::SetConfId(joinInfo.confId);
}

}  // namespace

// ---- By the conference's id ----

int ConfSDKInterfaceImpl::AnonymousEnterConfWithConfId(const tagQvoAnonymousConfInfo* info) {
    // An empty serverUrl is allowed only if there is an own server to use in its place. The test
    // stands first, so a request refused here has not touched the state of another join.
    if (!*info->serverUrl && AnonymousJoinConf::OwnServer().empty()) return SDKERR_INVALID_ARGUMENT;
    // This refusal is returned as it is, without ReportIfRefused, because BeginJoin has not run
    // yet and no outcome is due.
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    LOG(Info) << "start";
    Prepare(*info, UT_JOIN_ANONYMOUS);
    GetDevices().SetWanted(*info);
    // Has to run before the login below, since ReportIfRefused ends a refused join through
    // JoinOutcome and needs one that has begun.
    BeginJoin(JoinOrigin::AnonymousById);
    return ReportIfRefused(AnonymousJoinConf::GetInstance().AnonymousEnterConfWithConfid(*info));
}

int ConfSDKInterfaceImpl::AnonymousQuickEnterConf(const tagQvoAnonymousConfInfo* info) {
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    // Set only after PrepareForOwnJoin has agreed. The early return above does not pass through
    // ReportIfRefused, so nothing would clear the flag there.
    AnonymousJoinConf::GetInstance().isQuickJoin = true;
    LOG(Info) << "start";
    Prepare(*info, UT_JOIN_QUICK_ANONYMOUS);
    DetectUtils::GetInstance().SetNoStreamSeriesTime(0);
    BeginJoin(JoinOrigin::AnonymousById);
    return ReportIfRefused(AnonymousJoinConf::GetInstance().LoginAnonymousQuickJoinConf(*info));
}

// ---- Through a link ----

int ConfSDKInterfaceImpl::LinkEnterConf(const tagQvoLinkConfInfo* info) {
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    LOG(Info) << "in";
    // Joins through a link are timed with Span::Remote; the joins by id keep the default,
    // Span::Local.
    Prepare(*info, UT_JOIN_LINK, jointiming::Span::Remote);
    GetDevices().SetWanted(*info);
    BeginJoin(JoinOrigin::Link);
    return ReportIfRefused(AnonymousJoinConf::GetInstance().LoginLinkConf(*info));
}

int ConfSDKInterfaceImpl::LinkEnterConfWithVerifyCode(const tagQvoLinkConfInfo* info) {
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    LOG(Info) << "start";
    Prepare(*info, UT_JOIN_LINK, jointiming::Span::Remote);
    GetDevices().SetWanted(*info);
    DetectUtils::GetInstance().SetNoStreamSeriesTime(0);
    BeginJoin(JoinOrigin::Link);
    const int result = AnonymousJoinConf::GetInstance().JoinConfByLink(*info);
    // This join returns its error to the caller, so it undoes the start by hand. Reset is used and
    // not Fail, since the caller learns of the failure from the return value, and the proxy that
    // Prepare configured is dropped again.
    if (result) {
        JoinOutcome::GetInstance().Reset();
        SipRegister::GetInstance().DropJoinProxy();
    }
    return result;
}

int ConfSDKInterfaceImpl::LinkEnterConfWithPasswordValue(const tagQvoRandomConfInfo* info) {
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    LOG(Info) << "start";
    Prepare(*info, UT_JOIN_LINK, jointiming::Span::Remote);
    GetDevices().SetWanted(*info);
    DetectUtils::GetInstance().SetNoStreamSeriesTime(0);
    JoinOutcome::GetInstance().Begin();
    return ReportIfRefused(AnonymousJoinConf::GetInstance().JoinConfByLinkWithPasswordValue(*info));
}

// ---- A slider, and a code sent to the phone ----

int ConfSDKInterfaceImpl::CheckNeedSliderAuth(const char* phoneNumber, const char* extraText) {
    LOG(Info) << "start";
    // Set before the request, so that the answer already finds it. RefreshSlider sets it to false,
    // which lets the two kinds of slider answer be told apart.
    CallbackToQvosdkHelper::GetAsked().isAnonymousSliderCheck = true;
    return AnonymousJoinConf::GetInstance().RequestVerifycodeOrGetSlider(phoneNumber, extraText);
}

int ConfSDKInterfaceImpl::RefreshSlider() {
    LOG(Info) << "start";
    CallbackToQvosdkHelper::GetAsked().isAnonymousSliderCheck = false;
    return AnonymousJoinConf::GetInstance().RefreshSlider();
}

int ConfSDKInterfaceImpl::RequestVerifyCode(uint32_t sliderPointX, uint32_t costSlideTime) {
    LOG(Info) << "start";
    return AnonymousJoinConf::GetInstance().CheckSliderAndRequestVerifycode(sliderPointX, costSlideTime);
}

int ConfSDKInterfaceImpl::JoinAnonymousConfByVerifyCode(const char* verifyCode, int32_t autoRegMode) {
    LOG(Info) << "start";
    // Unlike the other joins, this one runs neither Prepare nor BeginJoin, and a refusal by the
    // login is returned directly.
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    AnonymousJoinConf& guest = AnonymousJoinConf::GetInstance();
    // The call brings no record, so the proxy settings come from the request that the guest object
    // holds. The location is given by hand because ConfigProxyParam has no default for it.
    ConfigProxyParam(guest.GetRequest(), std::source_location::current());
    // The cast keeps the bits, so a negative mode arrives as a large number: -1 becomes
    // 4294967295.
    return guest.JoinAnonymousConfByVerifycode(verifyCode, static_cast<uint32_t>(autoRegMode));
}
