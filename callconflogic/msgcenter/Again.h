#pragma once

#include <functional>
#include <utility>

#include "msgcenter/LogicTimer.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/result_codes.h"

/// Repeats an operation that a lower library has refused, until it is accepted: closing, muting, hiding,
/// ending, and what the library asks for by itself, such as lists and the shares of participants. Never used
/// for what the user opens or begins: the application was told that this has failed. Logic thread only.
class Again {
public:
    /// `act` performs the operation, as it is wanted by then, and passes the result to After.
    Again(const char* name, std::function<void()> act) : m_timer(name, std::move(act)) {}

    tagSDKERR After(tagSDKERR result) {
        constexpr uint32_t kPause = 5000;    // milliseconds
        constexpr uint32_t kMostTries = 12;  // a library may refuse to close what is closed already
        m_timer.Stop();
        const uint64_t now = VESK_GetSysRunTimeEx();
        const bool isNew =
            now - std::exchange(m_askedAt, now) > 2 * kPause;  // the earlier attempts were given up
        m_refusals = result == SDKERR_SUCCESS ? 0 : isNew ? 1 : m_refusals + 1;
        if (m_refusals != 0 && m_refusals < kMostTries) m_timer.Start(kPause);
        return result;
    }
    /// The operation is not wanted any more.
    void Stop() { After(SDKERR_SUCCESS); }
    bool IsDue() const { return m_timer.IsRunning(); }  ///< refused, and to be repeated

private:
    LogicTimer m_timer;
    uint32_t m_refusals = 0;  // in a row
    uint64_t m_askedAt = 0;   // running time, in ms
};
