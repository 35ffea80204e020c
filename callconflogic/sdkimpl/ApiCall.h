#pragma once

#include <exception>
#include <source_location>

#include "msgcenter/MsgMainThreadMgr.h"
#include "util/Log.h"

// The frame of the exported functions. Each of them is a few lines:
//
//     int qvo_invite_share(unsigned int userId, unsigned int isShare) {
//         LOG(Info) << "in";
//         QVO_REFUSE_IF(userId == 0, "param userId is 0");
//         return RunApi([&] { return Impl::QvoConfInviteShare(userId, isShare); });
//     }
//
// The task is named after the function that calls these.

/// Runs the body on the logic thread while the caller waits; returns its result, or `failure` after shutdown.
template <class F, class R = std::invoke_result_t<F&>>
R RunApi(F&& body, std::type_identity_t<R> failure = LogicFailure<R>(),
         std::source_location where = std::source_location::current()) {
    return RunOnLogic({"_", LogSite::At(where).operation}, body, failure);
}

/// Has the body run on the logic thread later and returns 0 at once. The body owns copies of what it uses.
template <class F>
int PostApi(F body, std::source_location where = std::source_location::current()) {
    PostToLogic({"_", LogSite::At(where).operation}, std::move(body));
    return SDKERR_SUCCESS;
}

/// Refuses a call before anything is queued.
#define QVO_REFUSE_IF(condition, text)      \
    do {                                    \
        if (condition) {                    \
            LOG(Error) << text;             \
            return SDKERR_INVALID_ARGUMENT; \
        }                                   \
    } while (false)

/// Refuses a null pointer.
#define QVO_REQUIRE(pointer) QVO_REFUSE_IF(!(pointer), #pointer " is null")
