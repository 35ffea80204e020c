#pragma once

#include <source_location>
#include <type_traits>

#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "qvo/result_codes.h"
#include "util/Log.h"

/// What a request logs and returns if there is no conference.
struct NoConf {
    const char* text = "fail, conf not exist";
    int result = SDKERR_CONF_NOT_EXIST;
};

/// Calls the request with the current conference, or with the part of it that the request needs, and returns
/// the request's result:
///
///     return WithConf([&](ConfCtrlManager& control) { return control.MuteConf(allowUnmute); });
///
/// The request takes one of these: the conference, its information record, its member manager, its control
/// manager, or the control manager and the record.
template <class F>
int WithConf(const NoConf& none, F&& request, std::source_location where = std::source_location::current()) {
    IConference* conf = GetConfFactory()->GetConfObject();
    const bool isBetween = conf && !conf->GetConfDetail().confHandle;  // the user is joining another one
    const bool isRinging = conf && !CurrentConf();                     // the object is that of a ringing call
    if (!conf || isBetween || isRinging) {
        LOG_AT(where, Error) << none.text;
        return none.result;
    }
    if constexpr (std::is_invocable_v<F&, IConference&>) {
        return request(*conf);
    } else if constexpr (std::is_invocable_v<F&, ConfInfoRecord&>) {
        return request(conf->GetConfDetail());
    } else if constexpr (std::is_invocable_v<F&, ConfMemberManager&>) {
        if (ConfMemberManager* members = conf->GetConfMemMgr()) return request(*members);
        return SDKERR_CONF_NOT_EXIST;
    } else {
        ConfCtrlManager* control = conf->GetConfCtrlMgr();
        if (!control) return SDKERR_CONF_NOT_EXIST;
        if constexpr (std::is_invocable_v<F&, ConfCtrlManager&>) {
            return request(*control);
        } else {
            return request(*control, conf->GetConfDetail());
        }
    }
}
template <class F>
int WithConf(F&& request, std::source_location where = std::source_location::current()) {
    return WithConf(NoConf{}, request, where);
}

/// For requests to conference control that may come while the user is still joining. The request gets the
/// conference's handle.
template <class F>
int WithConfHandle(F&& request, std::source_location where = std::source_location::current()) {
    const uint32_t confHandle = GetConfFactory()->GetConfHandle();
    if (confHandle) return request(confHandle);
    LOG_AT(where, Error) << "conf not exist.";
    return SDKERR_CONF_NOT_EXIST;
}
