#pragma once

#include <cstdint>
#include <string>

#include "conffactory/IConfFactory.h"
#include "msgcenter/LogicTimer.h"
#include "qvo/result_codes.h"
#include "util/Secret.h"

/// Holds a join back while the account is still logging in, and carries it out once that has ended one way or
/// the other. The newest join counts. Logic thread only.
class ConfJoinJudgement {
public:
    static ConfJoinJudgement& GetInstance();

    /// Whether the login has not ended yet: joins are to be handed over here.
    bool IsCounterBelowLimit() const { return m_loginCount < kLoginHasEnded; }
    void UpdateJoinConfByIdCache(const std::string& confId, const SecretText& confPwd,
                                 const tagQvoConfAdvanceSet& advanceSet);
    void UpdateJoinConfByNonceCache(const tagQvoNonceConfInfo& info);
    bool HasCachedJoin() const { return m_currentJoinType != JoinType::None; }
    void CleanCache();

    /// A login has succeeded (0) or failed.
    void UpdateLoginResult(uint32_t resultCode);
    void CleanCounter();  ///< a new login begins
    /// The libraries below have been set up after a login: joins what waits. Fails when nothing does.
    tagSDKERR JoinConfUsingCache();

private:
    enum class JoinType : int32_t { None = -1, ById = 0, ByNonce = 1 };
    static constexpr int32_t kLoginHasEnded = 3;  ///< as many failures in a row, or any other end

    ConfJoinJudgement();
    void Keep(JoinType type);
    void HandleJoinConfJudgement(uint32_t resultCode);
    tagSDKERR JoinCached();
    tagSDKERR JoinConfByIdUsingCache();
    tagSDKERR JoinConfByNonceUsingCache();

    int32_t m_loginCount = 0;
    JoinType m_currentJoinType = JoinType::None;
    std::string m_confId;
    SecretText m_confPwd;
    tagQvoConfAdvanceSet m_advanceSet{};
    CachedNonceJoin m_nonceJoin;
    LogicTimer m_loginWaitTimer;
};
