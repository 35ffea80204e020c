#pragma once

#include <cstdint>
#include <string>

#include "conffactory/IConfFactory.h"
#include "qvo/result_codes.h"
#include "util/Secret.h"

/// Whether the account is still logging in. Meanwhile a join waits, and goes on once that has ended one way
/// or the other. Logic thread only.
class ConfJoinJudgement {
public:
    static ConfJoinJudgement& GetInstance();

    /// Whether the login has not ended yet: joins are to be handed over here.
    bool IsCounterBelowLimit() const { return m_loginCount < kLoginHasEnded; }
    void UpdateJoinConfByIdCache(const std::string& confId, const SecretText& confPwd,
                                 const tagQvoConfAdvanceSet& advanceSet);
    void UpdateJoinConfByNonceCache();

    /// A login has succeeded (0) or failed.
    void UpdateLoginResult(uint32_t resultCode);
    void CleanCounter();  ///< a new login begins
    /// The libraries below have been set up after a login, or it takes too long: joins what waits. Fails when
    /// nothing does.
    tagSDKERR JoinConfUsingCache();

private:
    static constexpr int32_t kLoginHasEnded = 3;  ///< as many failures in a row, or any other end

    ConfJoinJudgement() = default;
    static tagSDKERR JoinConfByIdUsingCache();
    static tagSDKERR JoinConfByNonceUsingCache();

    int32_t m_loginCount = 0;
};
