#pragma once

#include <cstddef>
#include <cstdint>

#include "msgcenter/LogicTimer.h"

/// Limits how often something large is reported. After each report there is a pause, and one report at its
/// end stands for all changes within it. The pause begins when the application has returned from the report,
/// so a slow application leaves time for other calls. An object lives as long as the process. Logic thread
/// only.
class ConfNotifyRegulator {
public:
    /// `notify` reports the present state. It returns whether there was anything to report; otherwise no
    /// pause follows. The name must live as long as the program.
    ConfNotifyRegulator(const char* name, bool (*notify)());

    /// Something has changed. `pause` is the length of the pause after the next report, in milliseconds. With
    /// 0 that report is made at once, even during a pause.
    void Notify(uint32_t pause);
    bool IsNotifyDue() const { return m_isDue; }  ///< a report will follow at the end of the pause
    void Stop();                                  ///< there is nothing to report any more

    /// The pause after the report of a list. A small list is always reported at once.
    static constexpr uint32_t PauseAfterList(size_t size) {
        return size < 50 ? 0 : size < 100 ? 50 : size < 500 ? 100 : size < 1000 ? 150 : 200;
    }
    /// The pause after the present states were reported to a new callback object.
    static constexpr uint32_t kPauseAfterStates = 1000;

private:
    void NotifyNow();

    const char* const m_name;
    bool (*const m_notify)();
    LogicTimer m_timer;
    uint32_t m_pause = 0;
    bool m_isPausing = false;
    bool m_isDue = false;
};
