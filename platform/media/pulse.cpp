#include "media/pulse.h"

#include <utility>

#include "os_adapter/process_clock.h"

namespace media {

Pulse::Pulse(sim::EventThread& thread, std::function<void()> beat)
    : m_thread(thread),
      m_beat(std::move(beat)),
      m_timer(VESK_CreateRelTimerM([](void* self) { static_cast<Pulse*>(self)->Count(); }, VESK_TIMER_REPEAT,
                                   "media::Pulse")) {}
Pulse::~Pulse() {
    VESK_FreeRelTimer(m_timer);
}

void Pulse::Start(std::chrono::milliseconds period) {
    VESK_StartRelTimer(m_timer, static_cast<uint32_t>(period.count()), this);
}
void Pulse::Stop() {
    VESK_StopRelTimer_Safe(m_timer);
}

void Pulse::Count() {
    constexpr uint32_t kMostDue = 20;
    // A test that moves the clock waits until all work is done. So nothing may be left out then.
    if (m_due > kMostDue && !process_clock::IsTakenOver()) return;
    if (m_due++ == 0) m_thread.Post([this] { Run(); });
}

void Pulse::Run() {
    do {
        m_beat();
    } while (--m_due > 0);
}

}  // namespace media
