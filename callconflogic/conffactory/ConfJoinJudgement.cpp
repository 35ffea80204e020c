/*
 * Holds a join back while the login runs and resumes it once the login has ended. The join itself
 * is stored in the conference factory; the state kept here is a count of failed logins and a flag
 * for an announced one. The cache functions mark the stored join as waiting, and
 * JoinConfUsingCache later picks it up and chooses the path by the kind of wait.
 */
#include "conffactory/ConfJoinJudgement.h"

#include "conffactory/ConfFactory.h"
#include "conffactory/SipRegister.h"
#include "qvo_utils/common_util.h"
#include "telemetry/JoinTiming.h"
#include "util/Log.h"

ConfJoinJudgement& ConfJoinJudgement::GetInstance() {
    // Never deleted, so it stays usable while static objects are destroyed at exit.
    static auto& instance = *new ConfJoinJudgement;
    return instance;
}

// ---- The join that waits ----

void ConfJoinJudgement::UpdateJoinConfByIdCache(const std::string& confId, const SecretText& confPwd,
                                                const tagQvoConfAdvanceSet& advanceSet) {
    ConfFactory& factory = *GetConfFactory();
    factory.GetJoinOutcome().Begin();
    Join& join = *factory.GetJoin();
    join.param.confId = confId;
    join.param.confPassword = confPwd;
    join.advanceSet = advanceSet;
    join.AwaitLogin(Join::Wait::Login, true);
}

/// The factory has stored the request already.
void ConfJoinJudgement::UpdateJoinConfByNonceCache() {
    if (Join* join = GetConfFactory()->GetJoin()) join->AwaitLogin(Join::Wait::Nonce, true);
}

// ---- The login succeeds or fails ----

void ConfJoinJudgement::UpdateLoginResult(uint32_t resultCode) {
    LOG(Info) << "resultCode : " << resultCode;
    const bool isRefusedForGood = resultCode == SDKERR_LOGIN_REFUSED_FOR_GOOD;
    // After CleanCounter, two ordinary failures give 1 and 2, and the join keeps waiting; the
    // third gives 3 and releases it. A final refusal jumps straight to 3, so the join is then
    // tried without a login.
    m_loginCount = resultCode == SDKERR_SUCCESS || isRefusedForGood ? kLoginHasEnded : m_loginCount + 1;
    if (resultCode == SDKERR_SUCCESS) return;  // the join goes on when the libraries below are set up
    if (IsCounterBelowLimit()) {
        LOG(Info) << "m_loginCount : " << m_loginCount;
    } else {
        JoinConfUsingCache();
    }
}

void ConfJoinJudgement::CleanCounter() {
    LOG(Info) << "CleanCounter in ";
    m_loginCount = 0;
    m_isNewLoginDue = true;
}

// ---- Joining ----

tagSDKERR ConfJoinJudgement::JoinConfUsingCache() {
    Join* join = GetConfFactory()->GetJoin();
    // A fourth failure in a row raises the count to 4 and calls this again, possibly with nothing
    // waiting.
    if (!join || !join->IsLoginUnderWay()) return SDKERR_JOIN_CACHE_TYPE;
    // The factory resumes a waiting creation itself, so the caller gets success whatever becomes
    // of it.
    if (join->PendingCreation()) {
        join->AwaitLogin(Join::Wait::Login, false);  // the account may not be logged in now
        GetConfFactory()->OnLoginStatusChanged(1);
        return SDKERR_SUCCESS;
    }
    const bool isById = join->IsWaitingFor(Join::Wait::Login);
    const tagSDKERR result = isById ? JoinConfByIdUsingCache() : JoinConfByNonceUsingCache();
    return commonutil::CommonUtil::GetGlobalErrorCode(static_cast<int32_t>(result));
}

/// The application was told that the join goes on, so a refusal is reported as a failure.
tagSDKERR ConfJoinJudgement::JoinConfByIdUsingCache() {
    LOG(Info) << "join_by_confid in";
    ConfFactory& factory = *GetConfFactory();
    // Copies, so the values hold even if JoinById changes the stored join.
    const JoinConfParam param = factory.GetJoin()->param;
    const tagQvoConfAdvanceSet advanceSet = factory.GetJoin()->advanceSet;
    UtEventNotify::StartJoinConfTiming(UT_JOIN_BY_ID);
    UtEventNotify::UpdateIsYelLogined(SipRegister::GetInstance().IsYelLoggedIn());
    UtEventNotify::State().isProjectionConf = advanceSet.projectionRole != QVO_PROJECTION_NONE;
    jointiming::Begin(jointiming::kLocal);
    UtEventNotify::SetConfId(param.confId);
    UtEventNotify::AddUtEventJoinConfByCache(param.confId, 0);
    return factory.JoinById(param.confId, param.confPassword, advanceSet);
}

tagSDKERR ConfJoinJudgement::JoinConfByNonceUsingCache() {
    LOG(Info) << "JoinConfByNonceUsingCache in";
    // Copied before the join starts, because the telemetry below still needs it.
    const std::string confId = GetConfFactory()->GetJoin()->param.confId;
    // True means failure here.
    const bool hasFailed = GetConfFactory()->OfflineEnterConfByNonce();
    UtEventNotify::AddUtEventJoinConfByCache(confId, 1);
    return hasFailed ? SDKERR_FAILED : SDKERR_SUCCESS;
}
