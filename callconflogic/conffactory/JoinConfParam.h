#pragma once

#include <cstdint>
#include <string>

#include "util/Secret.h"

/// The parameters of a join.
struct JoinConfParam {
    std::string confId;
    std::string vmrConfId;  ///< another id of the same conference
    SecretText confPassword;
    std::string random;        ///< lets the holder of a link join
    uint32_t isVideoConf = 1;  ///< assumed until the conference's kind is known
    uint32_t joinOption = 1;
    int32_t confServerType = 0;  ///< 0 MCU, 1 NMX, 5 RTC
    uint32_t inviteMode = 0;
    uint32_t isReconnectJoin = 0;
    uint32_t isOfflineJoin = 0;
    uint32_t isUseTempToken = 0;
    uint32_t isLiveWebinarAudience = 0;
    uint32_t joinExtra2 = 0;
    uint32_t projectionRole = 0;
};
