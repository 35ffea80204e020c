#pragma once

#include <cstdint>
#include <string>

#include "conffactory/IConfFactory.h"
#include "qvo/result_codes.h"
#include "util/Secret.h"

/// Knows whether the account is still logging in. Until then a join waits. It goes on when the login has
/// succeeded or failed. Logic thread only.
class ConfJoinJudgement {
public:
    static ConfJoinJudgement& GetInstance();

    /// Whether the login still runs. Then a join is handed over to one of the next two functions.
    bool IsCounterBelowLimit() const { return m_loginCount < kLoginHasEnded; }
    void UpdateJoinConfByIdCache(const std::string& confId, const SecretText& confPwd,
                                 const tagQvoConfAdvanceSet& advanceSet);
    void UpdateJoinConfByNonceCache();

    /// A login has succeeded (0) or failed.
    void UpdateLoginResult(uint32_t resultCode);
    void CleanCounter();  ///< a new login begins
    /// Whether a new login was announced and has not come yet. This is less than IsCounterBelowLimit, because
    /// some clients do not tell the result of each login.
    bool IsNewLoginDue() const { return m_isNewLoginDue && IsCounterBelowLimit(); }
    void NoteLogin() { m_isNewLoginDue = false; }  ///< the account's login has come
    /// The account has logged out. A login that was still running will not be completed.
    void EndLogin() { m_loginCount = kLoginHasEnded; }
    /// Goes on with the waiting join, because the libraries below were set up after a login, or because the
    /// login takes too long. Fails if no join waits.
    tagSDKERR JoinConfUsingCache();

private:
    /// The value of `m_loginCount` from which on the login has ended: after as many failures in a row, or at
    /// once after a success or a final refusal.
    static constexpr int32_t kLoginHasEnded = 3;

    ConfJoinJudgement() = default;
    static tagSDKERR JoinConfByIdUsingCache();
    static tagSDKERR JoinConfByNonceUsingCache();

    int32_t m_loginCount = 0;
    bool m_isNewLoginDue = false;
};
