#pragma once

#include <cstdint>
#include <initializer_list>

#include "qvo/result_codes.h"

// Results of the servers and of the lower libraries, and how they become results of this one.

/// What servers answer that decides something here and has no name in qvo/result_codes.h.
enum ServerCode : uint32_t {
    SERVER_CONF_NOT_STARTED = 111070003,
    SERVER_WANTS_MORE = 111070010,  ///< than the user has said, as after a wrong password
    SERVER_WANTS_MORE_OF_GUEST = 111072065,
    SERVER_HOST_NOT_THERE = 111081006,
    SERVER_SLIDER_NEEDED = 111100005,     ///< to show that a person joins
    SERVER_NO_LOGOUT_NEEDED = 111100011,  ///< the guest was not let in
    SERVER_MOVED = 111100012,             ///< the message ends with the other server's address
    SERVER_BREAKOUT_CLOSES = 111500307,   ///< the host ends the breakout conferences
    SERVER_SUBSCRIPTION_GONE = 111502000,
    SERVER_SUBSCRIPTION_GONE_LAST = 111502099,
};

/// What media engines answer that decides something here. ErrorCodeConvert makes a result of it.
enum EngineCode : uint32_t {
    ENGINE_MISSING = 90000001,
    ENGINE_NO_APP_ID = 90000005,
    ENGINE_NO_CONF = 90000018,
    ENGINE_NONE_REACHABLE = 90000021,  ///< of the room's media servers
    ENGINE_JOINED_ALREADY = 90000051,
    ENGINE_TOO_MANY = 90000060,  ///< participants who share or annotate
};

/// What several calls have come to.
constexpr tagSDKERR FirstFailure(std::initializer_list<tagSDKERR> results) {
    for (const tagSDKERR result : results) {
        if (result != SDKERR_SUCCESS) return result;
    }
    return SDKERR_SUCCESS;
}

/// Raises a result by a base, unless it is 0 or has been raised already.
constexpr tagSDKERR OffsetErrorCode(uint32_t result, uint32_t base) {
    return result == 0 || result >= base ? result : result + base;
}

/// The result of a media engine. Two of our own codes pass through the engines unchanged.
constexpr tagSDKERR ErrorCodeConvert(uint32_t engineResult) {
    if (engineResult == SDKERR_MEDIA_NOT_READY || engineResult == SDKERR_NO_RTC_ENGINE) return engineResult;
    return OffsetErrorCode(engineResult, SDKERR_ENGINE_BASE);
}

/// A failure of the wake-word engine.
constexpr tagSDKERR WakeupErrorToSdkError(int32_t result) {
    switch (result) {
        case -3:
            return SDKERR_INVALID_ARGUMENT;
        case -2:
        case -1:
            return SDKERR_FAILED;
        default:
            return static_cast<uint32_t>(result) + SDKERR_WAKEUP_BASE;
    }
}

/// A result of the data-conference library.
constexpr tagSDKERR DataConfErrorToSdkError(uint32_t result) {
    return result >= 1401 && result <= 1409 ? result + SDKERR_DATA_CONF_BASE : result;
}
