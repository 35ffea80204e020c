/*
 * Reports at once when no pause is running, and otherwise marks a report as due for the timer to
 * make. A report that had something to tell opens the next pause.
 */
#include "told/ConfNotifyRegulator.h"

#include "msgcenter/MsgMainThreadMgr.h"
#include "util/Log.h"

ConfNotifyRegulator::ConfNotifyRegulator(const char* name, bool (*notify)())
    : m_name(name), m_notify(notify), m_timer(name, [this] {
          m_isPausing = false;
          if (!m_isDue) return;
          LOG(Info) << m_name;
          NotifyNow();
      }) {}

void ConfNotifyRegulator::Notify(uint32_t pause) {
    m_pause = pause;
    if (pause == 0 || !m_isPausing) return NotifyNow();
    if (!std::exchange(m_isDue, true)) LOG(Info) << "start task";
}

void ConfNotifyRegulator::NotifyNow() {
    Stop();
    m_isPausing = m_notify() && m_pause != 0;
    if (!m_isPausing) return;
    // Stop may be called before this task runs, so the flag is tested again before the timer
    // starts.
    AfterTask(m_name, [this] {
        // If the timer does not start, the next change is reported at once.
        if (m_isPausing) m_isPausing = m_timer.Start(m_pause);
    });
}

void ConfNotifyRegulator::Stop() {
    m_timer.Stop();
    m_isPausing = m_isDue = false;
}
