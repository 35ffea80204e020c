#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

#include "oko_os_adapter/vesk.h"

/// Tells when the next attempt to join begins, if the servers have refused one or have not answered. They may
/// have refused all clients in the same moment. So the pauses grow with the time since the first attempt, and
/// are random in part.
class Attempts {
public:
    void NoteBegin() {
        m_last = VESK_GetSysRunTimeEx();
        if (m_count++ == 0) m_first = m_last;
    }
    uint32_t Count() const { return m_count; }
    bool IsOver() const { return m_count != 0 && !PauseBeforeNext(); }
    /// The pause before the next attempt, in milliseconds. Empty if the attempts have gone on for long
    /// enough.
    std::optional<uint32_t> PauseBeforeNext() const {
        constexpr uint64_t kLongest = 100000;  // ms, as all below
        constexpr uint64_t kShortestInterval = 3000;
        constexpr uint32_t kRandomPart = 5000;
        const uint64_t now = VESK_GetSysRunTimeEx();
        if (m_count == 0 || now - m_first >= kLongest) return std::nullopt;
        const uint64_t next = m_last + std::max(kShortestInterval, (now - m_first) / 4);
        return static_cast<uint32_t>(next > now ? next - now : 0) + VESK_Random() % kRandomPart;
    }

private:
    uint32_t m_count = 0;
    uint64_t m_first = 0;  // running time in ms, as the next
    uint64_t m_last = 0;
};
