// Joining conferences with an account, accepting calls, leaving and ending.

#include "confctrl/DetectUtils.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoinJudgement.h"
#include "conffactory/LateAnswers.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/OfflineJoinTemplate.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "qvo/login_events.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "telemetry/JoinTiming.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/LogValues.h"

namespace {

/// The call may have ended meanwhile. Then the values of the user's present conference must not change.
bool IsNoCallRinging(std::source_location where = std::source_location::current()) {
    // Only the state Called counts as ringing. The accepting methods ask this first and return
    // SDKERR_CONF_NOT_EXIST before they touch the timing, the telemetry or the wanted devices.
    const bool isNoCall = GetConfFactory()->Now() != ConfFactory::Where::Called;
    if (isNoCall) LOG_AT(where, Error) << "no such call rings";
    return isNoCall;
}

// A std::string must not be built from a null pointer, so null becomes an empty text.
std::string Text(const char* text) {
    return text ? text : "";
}
// As with Text, null becomes an empty value. The view avoids an intermediate std::string that
// would hold the password.
SecretText Secret(const char* text) {
    return SecretText(text ? std::string_view(text) : std::string_view());
}

}  // namespace

// ---- With an account ----

int ConfSDKInterfaceImpl::JoinByConfId(const char* confId, const char* confPwd,
                                       const tagQvoConfAdvanceSet* advanceSet) {
    constexpr bool kEndsWaiting = true;
    // A non-zero code ends the join here, before the timing, the cached join or the telemetry
    // changes.
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin(kEndsWaiting)) return refusal;
    LOG(Info) << "join_by_confid in";

    const SecretText password = Secret(confPwd);
    // Below the counter's limit, the join is only put into the judgement's cache. SDKERR_SUCCESS
    // then means that the join was kept, not that the user is in the conference. Otherwise the
    // method goes on below and enters at once.
    if (ConfJoinJudgement& judgement = ConfJoinJudgement::GetInstance(); judgement.IsCounterBelowLimit()) {
        GetConfFactory()->GiveUpWaiting();
        CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::None;
        // The join may be given up before it goes on, so its timing begins here. It begins again when the
        // join goes on.
        jointiming::Start(UT_JOIN_BY_ID);
        UtEventNotify::SetConfId(Text(confId));
        // The cache gets the contents of advanceSet and not the pointer, so advanceSet must not be
        // null.
        judgement.UpdateJoinConfByIdCache(Text(confId), password, *advanceSet);
        return SDKERR_SUCCESS;
    }
    jointiming::Start(UT_JOIN_BY_ID);
    UtEventNotify::UpdateIsYelLogined(SipRegister::GetInstance().IsYelLoggedIn());
    UtEventNotify::SetConfId(Text(confId));
    // Written for both outcomes, so that a true value from an earlier projection does not stay for
    // an ordinary join.
    UtEventNotify::State().isProjectionConf = advanceSet->projectionRole != QVO_PROJECTION_NONE;
    return static_cast<int>(GetConfFactory()->EnterConfByConfId(Text(confId), password, advanceSet));
}

int ConfSDKInterfaceImpl::JoinOneKeyEx(const tagQvoOneKeyEnterConfParamEx* enterConfParam) {
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    LOG(Info) << "is_video : " << enterConfParam->isVideoConf;
    LOG_VALUES(Info, enterConfParam->confServerType);
    jointiming::Start(UT_JOIN_ONE_KEY);
    CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::OneKey;
    UtEventNotify::SetConfId(enterConfParam->confId);
    // Set back to 0 before the new conference begins, as AcceptConf does for a call.
    DetectUtils::GetInstance().SetNoStreamSeriesTime(0);
    // The flag marks the library's own rejoins, which leave the devices as they are.
    WipedRecord<tagQvoOneKeyEnterConfParamEx> param(*enterConfParam);
    // Changes the local copy, since the application's record is const. Whatever the application
    // put into the flag, its own join goes on with 0.
    param->isReconnectJoin = 0;
    // The pointer leads to the local copy, which ends when this method returns.
    return static_cast<int>(GetConfFactory()->EnterConfOneKey(&*param));
}

// The cascade code and the password may be null: Text and Secret turn them into empty values. The
// conference ID is handed on as it came.
int ConfSDKInterfaceImpl::JoinCascadingConf(const char* cascadeCode, const char* confId, const char* confPwd,
                                            const tagQvoConfAdvanceSet* advanceSet) {
    constexpr bool kEndsWaiting = true;
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin(kEndsWaiting)) return refusal;
    LOG(Info) << "JoinCascadingConf in";
    jointiming::Start(UT_JOIN_OTHER);
    UtEventNotify::SetConfId(confId);
    CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::None;
    return GetConfFactory()->EnterCascadingConf(Text(cascadeCode), confId, Secret(confPwd), advanceSet);
}

int ConfSDKInterfaceImpl::JoinConfWithNonce(const tagQvoNonceConfInfo* info) {
    if (const tagSDKERR refusal = GetConfFactory()->PrepareForOwnJoin()) return refusal;
    // The lambda owns a copy of the request, because info belongs to the caller and may be gone
    // when the lambda runs. The event carries the address and size of that copy.
    LateAnswers::GetInstance().Ask(Join::Wait::Nonce, [request = WipedRecord(*info)] {
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_NONCE_JOIN, 0, 0, &*request, sizeof *request);
        return 0;
    });
    jointiming::Start(UT_JOIN_NONCE);
    // Hands the nonce's data to the factory before the offline join below reads its parameters
    // from the factory's join.
    GetConfFactory()->SetNonceConfParam(info);
    ConfJoinJudgement& judgement = ConfJoinJudgement::GetInstance();
    // If the nonce's login takes too long, the join must not go on with an earlier login of another user.
    const bool hasOther = judgement.IsNewLoginDue() && SipRegister::GetInstance().IsYelLoggedIn();
    if (judgement.IsCounterBelowLimit() && !hasOther) judgement.UpdateJoinConfByNonceCache();

    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    // The offline join starts only if the check of the guaranteed addresses succeeds and the
    // detection has not reported success. It does not depend on whether the join was cached above.
    if (OfflineJoinTemplate::GetInstance().CheckGuaranteedIpAddresses() &&
        !offlineJoin.GetConfMngDetectOk()) {
        // The parameters come from the factory's join and not from info. The join is dereferenced,
        // so it has to exist by now.
        const Join& join = *GetConfFactory()->GetJoin();
        offlineJoin.StartNormalOfflineJoin(join.param, join.advanceSet);
    }
    CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::Nonce;
    UtEventNotify::SetConfId(info->confId);
    UtEventNotify::AddUtEventNonceJoinConf(info->confId, info->nonce, static_cast<int32_t>(info->clientType));
    // Says only that the steps were begun. Neither the login nor the offline join has its result
    // returned here.
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::JoinPairConf(const char* confId) {
    LOG(Info) << "start";
    return GetConfFactory()->JoinPairConf(confId);
}

// ---- Calls ----

int ConfSDKInterfaceImpl::AcceptConf(uint32_t confHandle, uint32_t isVideoConf) {
    if (IsNoCallRinging()) return SDKERR_CONF_NOT_EXIST;
    // Must stay after the check for a ringing call, or a late accept would restart the timing of
    // the present conference. This method times the whole span; AcceptConfEx uses the default one.
    jointiming::Start(UT_JOIN_ACCEPT, jointiming::Span::Whole);
    DetectUtils::GetInstance().SetNoStreamSeriesTime(0);
    // This variant has no projection role and no device states, so the role is none and the wanted
    // devices stay unchanged.
    return GetConfFactory()->AcceptConf(confHandle, isVideoConf, QVO_PROJECTION_NONE);
}

int ConfSDKInterfaceImpl::AcceptConfEx(uint32_t confHandle, uint32_t isVideoConf,
                                       const tagQvoDeviceState* deviceState,
                                       tagQvoProjectionRole projectionRole) {
    LOG(Info) << "start";
    if (IsNoCallRinging()) return SDKERR_CONF_NOT_EXIST;
    jointiming::Start(UT_JOIN_ACCEPT);
    // Set on each accept, also to false, so the telemetry does not keep the role of an earlier
    // conference.
    UtEventNotify::State().isProjectionConf = projectionRole != QVO_PROJECTION_NONE;
    LOG(Info) << "isOpenCam: " << deviceState->isOpenCam << " isOpenMic: " << deviceState->isOpenMic
              << " isOpenSpk: " << deviceState->isOpenSpk << " join_video_conf: " << isVideoConf;
    // The wishes are stored before the call is accepted, so they are in place when the factory
    // begins to enter the conference.
    GetDevices().SetWanted(*deviceState);
    // The end of a phone call must not open a microphone that the user wants closed.
    if (!deviceState->isOpenMic) GetDevices().m_devicesToReopen.ForgetMic();
    return GetConfFactory()->AcceptConf(confHandle, isVideoConf, projectionRole);
}

int ConfSDKInterfaceImpl::RejectConf(uint32_t confHandle) {
    LOG(Info) << "start";
    return GetConfFactory()->RejectConf(confHandle);
}

// A missing conference is only logged. The device manager is told of the phone call in either
// case, and the result is SDKERR_SUCCESS.
int ConfSDKInterfaceImpl::DoWhenSimCall(uint32_t isSimCallEnd) {
    if (!GetConfFactory()->GetConfObject()) LOG(Error) << "conf not exist";
    DeviceManager::GetInstance().DealSimCall(static_cast<int32_t>(isSimCallEnd));
    return SDKERR_SUCCESS;
}

// ---- Leaving and ending ----

int ConfSDKInterfaceImpl::LeaveConf() {
    // Read for the log only, and before leaving, which may change the state. It has no influence
    // on how the conference is left.
    const bool isJoiningConf = GetConfFactory()->Now() == ConfFactory::Where::Joining;
    LOG(Info) << "start. isJoiningConf: " << isJoiningConf;
    return LeaveConfEx(QVO_LEAVE_CONF, SDKERR_SUCCESS);
}

int ConfSDKInterfaceImpl::LeaveConfEx(tagQvoLeaveConfMode leaveMode, tagSDKERR result) {
    LOG(Info) << "start";
    // Only the library leaves in order to rejoin. For the user, this is the end of the conference.
    if (leaveMode == QVO_LEAVE_CONF_TO_REJOIN) leaveMode = QVO_LEAVE_CONF;
    // By now the mode is never QVO_LEAVE_CONF_TO_REJOIN. The other modes and the result are passed
    // on as the application gave them.
    return GetConfFactory()->LeaveAndTell(leaveMode, result);
}

int ConfSDKInterfaceImpl::EndConf(tagQvoEndConfMode endMode) {
    IConfFactory& factory = *GetConfFactory();
    // Ending needs a conference or call, whereas LeaveConfEx hands its request to the factory
    // without this check.
    if (!factory.IsInConf()) {
        LOG(Error) << "Not in conf or call";
        return SDKERR_FAILED;
    }
    return factory.EndConf(endMode);
}

int ConfSDKInterfaceImpl::PauseConf(uint32_t isPause) {
    LOG(Info) << "start";
    // Checked before the telemetry event starts, so a refused pause leaves no event open.
    if (!GetConfFactory()->IsInConf()) return SDKERR_FAILED;
    UtEventNotify::StartUtEvent("ut_index_conf_pause");
    return GetConfFactory()->PauseConf(isPause);
}

int ConfSDKInterfaceImpl::Handle3LWebinarPullStreamResult(uint32_t isSuccess) {
    LOG(Info) << "start";
    if (!GetConfFactory()->IsInConf()) return SDKERR_FAILED;
    return GetConfFactory()->Handle3LWebinarPullStreamResult(isSuccess);
}

int ConfSDKInterfaceImpl::IsInConf() {
    return GetConfFactory()->IsInConf();
}
