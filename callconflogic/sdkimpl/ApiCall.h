#pragma once

#include <exception>
#include <source_location>

#include "msgcenter/ClosingClick.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "util/Log.h"

// The frame of the exported functions. Each of them is a few lines:
//
//     int qvo_invite_share(unsigned int userId, unsigned int isShare) {
//         LOG(Info) << "in";
//         QVO_REFUSE_IF(userId == 0, "param userId is 0");
//         return RunApi([&] { return ConfSDKInterfaceImpl::QvoConfInviteShare(userId, isShare); });
//     }
//
// The methods of the interface objects are written in the same way. The task gets the name of the function
// that calls RunApi or PostApi.

constexpr TaskName ApiTaskName(std::source_location where) {
    const std::string_view operation = LogSite::At(where).operation;
    return {operation.find(':') == std::string_view::npos ? "_" : "", operation};
}

/// Runs the body on the logic thread while the caller waits; returns its result, or `failure` after shutdown.
template <class F, class R = std::invoke_result_t<F&>>
requires(!std::is_void_v<R>) R RunApi(F&& body, std::type_identity_t<R> failure = LogicFailure<R>(),
                                      std::source_location where = std::source_location::current()) {
    return RunOnLogic(ApiTaskName(where), body, std::move(failure));
}
/// A body without a result gives 0.
template <class F>
requires std::is_void_v<std::invoke_result_t<F&>>
int RunApi(F&& body, std::source_location where = std::source_location::current()) {
    const auto answering = [&] {
        body();
        return static_cast<int>(SDKERR_SUCCESS);
    };
    return RunApi(answering, SDKERR_FAILED, where);
}

/// Has the body run on the logic thread later and returns 0 at once. The body owns copies of what it uses.
template <class F>
int PostApi(F body, std::source_location where = std::source_location::current()) {
    PostToLogic(ApiTaskName(where), std::move(body));
    return SDKERR_SUCCESS;
}

/// The body of a function that closes something, for RunApi and PostApi: the click counts from here on, on
/// the caller's thread, until the logic thread has run the body or has refused it.
template <class F>
auto Closing(Closes what, F body) {
    return [click = ClosingClick(what), body = std::move(body)]() mutable {
        const ClosingClick running = click.Begin();
        return body();
    };
}
/// The same for a switch, which closes something only if it is switched off.
template <class F>
auto ClosingIf(bool isClosing, Closes what, F body) {
    return Closing(isClosing ? what : Closes::Nothing, std::move(body));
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
