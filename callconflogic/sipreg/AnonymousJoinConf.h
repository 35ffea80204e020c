#pragma once

#include <cstdint>
#include <string>

/// Joins of users without an account. Logic thread only.
class AnonymousJoinConf {
public:
    static AnonymousJoinConf& GetInstance();

    void SetInitParamString(const std::string& cachePath);
    bool IsAnonymousJoin() const;
    void LogoutAnonymousConf();
    void ForceLogoutAnonymousConf(uint32_t leaveMode);  ///< a tagQvoLeaveConfMode
    void ClearAnonymousRequestInfoConfPwd();
};
