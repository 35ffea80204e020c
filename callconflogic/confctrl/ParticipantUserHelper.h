#pragma once

#include <cstdint>
#include <string>

/// People have a userId here, a participant id (pid) at the conference server and another id in the media
/// engine. This knows which belong together: 0 or empty for whoever is in none of the lists. Logic thread
/// only.
class ParticipantUserHelper {
public:
    static ParticipantUserHelper& GetInstance();

    std::string GetPidByUserId(uint32_t userId) const;
    std::string GetRtcUserIdByUserId(uint32_t userId) const;
    uint32_t GetUserIdByPid(const std::string& pid, bool isLogged = true) const;
    uint32_t GetUserIdByRtcUserId(const std::string& rtcUserId) const;

    void Clear();
};
