#include "told/ConfNotifyRegulator.h"

#include "oko_os_adapter/vesk.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Log.h"

namespace {

bool IsKnown(uint32_t type) {
    if (type == 0) return true;
    LOG(Error) << "type error";
    return false;
}

}  // namespace

ConfNotifyRegulator::ConfNotifyRegulator()
    : m_task("ConfNotifyRegulator::ConfNotifyRegulator", [] {
          LOG(Info) << "OnAttendeeListChanged";
          CallbackToQvosdkHelper::OnAttendeeListChangedOnlyNotify(true, true);
      }) {}

bool ConfNotifyRegulator::IsNeedRegulate(uint32_t type, uint64_t interval) {
    if (!IsKnown(type)) return false;
    if (m_task.IsRunning()) return true;
    const uint64_t now = VESK_GetSysRunTimeEx();
    const uint64_t due = m_lastNotifyTime + interval;
    if (now >= due) return false;

    // If the timer does not start, the notification is sent at once.
    LOG(Info) << "start task";
    return m_task.Start(static_cast<uint32_t>(due - now));
}

void ConfNotifyRegulator::SetLastNotifyTime(uint32_t type, uint64_t time) {
    if (IsKnown(type)) m_lastNotifyTime = time;
}

uint64_t ConfNotifyRegulator::GetLastNotifyTime(uint32_t type) const {
    return IsKnown(type) ? m_lastNotifyTime : 0;
}

bool ConfNotifyRegulator::GetTaskFlag(uint32_t type) const {
    return IsKnown(type) && m_task.IsRunning();
}
