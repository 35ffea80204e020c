#pragma once

#include <functional>
#include <utility>

#include "msgcenter/LogicTimer.h"
#include "oko_os_adapter/vesk.h"
#include "qvo/result_codes.h"

/// For what has to hold and may be refused: closing, muting, hiding, ending, and what the library asks for by
/// itself, such as lists and what others share. It is done again a little later, by what is wanted then,
/// until it is taken. Never for what the user opens or begins: he was told that it has not begun. Logic
/// thread only.
class Again {
public:
    /// `act` passes its result to After each time.
    Again(const char* name, std::function<void()> act) : m_timer(name, std::move(act)) {}

    tagSDKERR After(tagSDKERR result) {
        constexpr uint32_t kPause = 5000;    // milliseconds
        constexpr uint32_t kMostTries = 12;  // a library may refuse what is so already
        m_timer.Stop();
        const uint64_t now = VESK_GetSysRunTimeEx();
        const bool isNew = now - std::exchange(m_askedAt, now) > 2 * kPause;  // the last was given up
        m_refusals = result == SDKERR_SUCCESS ? 0 : isNew ? 1 : m_refusals + 1;
        if (m_refusals != 0 && m_refusals < kMostTries) m_timer.Start(kPause);
        return result;
    }
    /// The opposite is wanted now, or nothing any more.
    void Stop() { After(SDKERR_SUCCESS); }
    bool IsDue() const { return m_timer.IsRunning(); }  ///< refused, and wanted still

private:
    LogicTimer m_timer;
    uint32_t m_refusals = 0;  // in a row
    uint64_t m_askedAt = 0;   // running time, in ms
};
