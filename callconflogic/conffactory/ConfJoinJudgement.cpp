#include "conffactory/ConfJoinJudgement.h"

#include <utility>

#include "conffactory/ConfFactory.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/JoinTiming.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "qvo_utils/common_util.h"
#include "sipreg/SipRegister.h"
#include "util/Copy.h"

namespace {
constexpr uint32_t kLoginTimeout = 30000;  // ms
}

ConfJoinJudgement& ConfJoinJudgement::GetInstance() {
    static auto& instance = *new ConfJoinJudgement;
    return instance;
}

ConfJoinJudgement::ConfJoinJudgement()
    : m_loginWaitTimer("ConfJoinJudgement::ConfJoinJudgement", [this] {
          LOG(Warn) << "login timeout ";
          HandleJoinConfJudgement(SDKERR_LOGIN_TIMEOUT);
      }) {}

// ---- The join that waits ----

void ConfJoinJudgement::UpdateJoinConfByIdCache(const std::string& confId, const SecretText& confPwd,
                                                const tagQvoConfAdvanceSet& advanceSet) {
    m_confId = confId;
    m_confPwd = confPwd;
    m_advanceSet = advanceSet;
    m_advanceSet.projectionRole = QVO_PROJECTION_NONE;
    Keep(JoinType::ById);
}

void ConfJoinJudgement::UpdateJoinConfByNonceCache(const tagQvoNonceConfInfo& info) {
    m_nonceJoin = {.confId = info.confId,
                   .isOpenCam = info.isOpenCam,
                   .isOpenMic = info.isOpenMic,
                   .isOpenSpk = info.isOpenSpk,
                   .nonce = SecretText(copying::TextOf(info.confPwd))};
    Keep(JoinType::ByNonce);
}

void ConfJoinJudgement::Keep(JoinType type) {
    LOG(Info) << "start";
    m_currentJoinType = type;
    JoinOutcome::GetInstance().Begin();
    m_loginWaitTimer.Start(kLoginTimeout);
}

void ConfJoinJudgement::CleanCache() {
    LOG(Info) << "CleanCache in";
    m_currentJoinType = JoinType::None;
    m_loginWaitTimer.Stop();
    m_confPwd = {};
    m_nonceJoin = {};
}

// ---- The login ends, one way or the other ----

void ConfJoinJudgement::UpdateLoginResult(uint32_t resultCode) {
    LOG(Info) << "resultCode : " << resultCode;
    const bool isRefusedForGood = resultCode == SDKERR_LOGIN_REFUSED_FOR_GOOD;
    m_loginCount = resultCode == SDKERR_SUCCESS || isRefusedForGood ? kLoginHasEnded : m_loginCount + 1;
    if (resultCode == SDKERR_SUCCESS) return;  // the join goes on when the libraries below are set up
    if (IsCounterBelowLimit()) {
        LOG(Info) << "m_loginCount : " << m_loginCount;
    } else {
        HandleJoinConfJudgement(resultCode);
    }
}

void ConfJoinJudgement::CleanCounter() {
    LOG(Info) << "CleanCounter in ";
    m_loginCount = 0;
}

// ---- Joining ----

tagSDKERR ConfJoinJudgement::JoinConfUsingCache() {
    LOG(Info) << "m_currentJoinType in " << static_cast<int32_t>(m_currentJoinType);
    return HasCachedJoin() ? JoinCached() : static_cast<tagSDKERR>(SDKERR_JOIN_CACHE_TYPE);
}

void ConfJoinJudgement::HandleJoinConfJudgement(uint32_t resultCode) {
    const auto type = static_cast<int32_t>(m_currentJoinType);
    LOG(Info) << "resultCode : " << resultCode << "m_currentJoinType: " << type;
    if (!HasCachedJoin()) {
        LOG(Error) << "error,unrecoginzed type : " << type;
        return;
    }
    JoinCached();
}

/// The application was told that its join is under way: a refusal is a failure of that join.
tagSDKERR ConfJoinJudgement::JoinCached() {
    const bool isById = m_currentJoinType == JoinType::ById;
    const tagSDKERR result = isById ? JoinConfByIdUsingCache() : JoinConfByNonceUsingCache();
    CleanCache();
    if (result && JoinOutcome::GetInstance().IsOwed()) {
        CallbackToQvosdkHelper::OnJoinConfFailed(static_cast<int>(result));
    }
    return commonutil::CommonUtil::GetGlobalErrorCode(static_cast<int32_t>(result));
}

tagSDKERR ConfJoinJudgement::JoinConfByIdUsingCache() {
    LOG(Info) << "join_by_confid in";
    UtEventNotify::StartJoinConfTiming(UT_JOIN_BY_ID);
    UtEventNotify::UpdateIsYelLogined(SipRegister::GetInstance().IsYelLoggedIn());
    UtEventNotify::State().isProjectionConf = m_advanceSet.projectionRole != QVO_PROJECTION_NONE;
    jointiming::Begin(jointiming::kLocal);
    UtEventNotify::SetConfId(m_confId);
    UtEventNotify::AddUtEventJoinConfByCache(m_confId, 0);
    const SecretText confPwd = std::move(m_confPwd);
    const std::string confId = m_confId;
    const tagQvoConfAdvanceSet advanceSet = m_advanceSet;
    return ConfFactory::GetInstance().JoinById(confId, confPwd, advanceSet);
}

tagSDKERR ConfJoinJudgement::JoinConfByNonceUsingCache() {
    LOG(Info) << "JoinConfByNonceUsingCache in";
    const CachedNonceJoin join = m_nonceJoin;
    const bool hasFailed = GetConfFactory()->OfflineEnterConfByNonce(&join);
    UtEventNotify::AddUtEventJoinConfByCache(join.confId, 1);
    return hasFailed ? SDKERR_FAILED : SDKERR_SUCCESS;
}
