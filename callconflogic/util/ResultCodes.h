#pragma once

#include <cstdint>
#include <initializer_list>

#include "qvo/result_codes.h"

// Results of the servers and of the lower libraries, and how they are converted to results of this library.

/// Codes of the servers that this library reacts to, and that have no name in qvo/result_codes.h.
enum ServerCode : uint32_t {
    SERVER_CONF_NOT_STARTED = 111070003,
    SERVER_WANTS_MORE = 111070010,  ///< the user has to enter more, for example after a wrong password
    SERVER_WANTS_MORE_OF_GUEST = 111072065,
    SERVER_HOST_NOT_THERE = 111081006,
    /// The guest has to move a slider, to prove that the guest is a person.
    SERVER_SLIDER_NEEDED = 111100005,
    SERVER_MOVED = 111100012,            ///< the message ends with the other server's address
    SERVER_BREAKOUT_CLOSES = 111500307,  ///< the host is ending the breakout conferences
    SERVER_SUBSCRIPTION_GONE = 111502000,
    SERVER_SUBSCRIPTION_GONE_LAST = 111502099,
};

/// Whether the servers name a reason why the user may not join. After any other failure, such as that of a
/// busy server, the same request may succeed soon.
constexpr bool IsRefusalForGood(uint32_t result) {
    switch (result) {
        case SDKERR_SERVER_NO_SUCH_CONF:
        case SDKERR_SERVER_WRONG_PASSWORD:
        case SDKERR_SERVER_NO_PERMISSION:
        case SDKERR_SERVER_NO_SUCH_PARTICIPANT:
        case SDKERR_SERVER_CONF_LOCKED:
        case SDKERR_SERVER_NO_SUCH_ENTRY:
        case SDKERR_SERVER_CONF_FULL:
        case SDKERR_SERVER_REMOVED_BY_HOST:
        case SDKERR_SERVER_IN_ANOTHER_CONF:
        case SDKERR_SERVER_GUEST_REFUSED:
        case SDKERR_SERVER_AUDIENCE_FULL:
        case SERVER_CONF_NOT_STARTED:
        case SERVER_WANTS_MORE:
        case SERVER_WANTS_MORE_OF_GUEST:
        case SERVER_HOST_NOT_THERE:
        case SERVER_SLIDER_NEEDED:
        case SERVER_MOVED:
        case SERVER_BREAKOUT_CLOSES:
            return true;
        default:
            return false;
    }
}

/// Codes of the media engines that this library reacts to. ErrorCodeConvert converts them to results of this
/// library.
enum EngineCode : uint32_t {
    ENGINE_MISSING = 90000001,
    ENGINE_NO_APP_ID = 90000005,
    ENGINE_NO_CONF = 90000018,
    ENGINE_NONE_REACHABLE = 90000021,  ///< none of the room's media servers can be reached
    ENGINE_JOINED_ALREADY = 90000051,
    ENGINE_TOO_MANY = 90000060,  ///< too many participants share or draw
};

/// Returns the first result that is not 0, or 0 if all calls have succeeded.
constexpr tagSDKERR FirstFailure(std::initializer_list<tagSDKERR> results) {
    for (const tagSDKERR result : results) {
        if (result != SDKERR_SUCCESS) return result;
    }
    return SDKERR_SUCCESS;
}

/// Adds a base to a result, unless the result is 0 or already has the base.
constexpr tagSDKERR OffsetErrorCode(uint32_t result, uint32_t base) {
    return result == 0 || result >= base ? result : result + base;
}

/// Converts the result of a media engine. Two codes of this library stay as they are.
constexpr tagSDKERR ErrorCodeConvert(uint32_t engineResult) {
    if (engineResult == SDKERR_MEDIA_NOT_READY || engineResult == SDKERR_NO_RTC_ENGINE) return engineResult;
    return OffsetErrorCode(engineResult, SDKERR_ENGINE_BASE);
}

/// Converts a failure of the wake-word engine.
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

/// Converts a result of the data-conference library.
constexpr tagSDKERR DataConfErrorToSdkError(uint32_t result) {
    return result >= 1401 && result <= 1409 ? result + SDKERR_DATA_CONF_BASE : result;
}
