#include "conffactory/ConfConnectTimerOutManager.h"

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/JoinOutcome.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"

namespace {
constexpr uint32_t kTimeout = 30000;  // ms
}

ConfConnectTimerOutManager::ConfConnectTimerOutManager()
    : m_timer("ConfConnectTimerOutManager::ConfConnectTimerOutManager", [this] { HandleTimerOutNotify(); }) {}

void ConfConnectTimerOutManager::StartTimer() {
    m_timer.Start(kTimeout);
}
void ConfConnectTimerOutManager::StopTimer() {
    m_timer.Stop();
}

void ConfConnectTimerOutManager::HandleTimerOutNotify() {
    LOG(Info) << "HandleTimerOutNotify UtEventNotify::m_joinConfType: "
              << UtEventNotify::State().joinConfType;
    // Read first, because a failure may end the rejoin.
    const bool isRejoin = ConfReconnector::GetInst().m_isRejoinConf;
    ConfFactory& factory = *GetConfFactory();
    if (!isRejoin && factory.ReturnToLiveWebinar(SDKERR_TIMEOUT)) return;
    if (!isRejoin && factory.ReturnFromBreakout(SDKERR_TIMEOUT)) return;
    if (ConfReconnector::GetInst().RejoinAfterFailedMove()) return;
    JoinOutcome::GetInstance().Fail(SDKERR_TIMEOUT, "join conf timeout", nullptr);
    GetConfFactory()->LeaveConfEx(isRejoin ? QVO_LEAVE_CONF_TO_REJOIN : QVO_LEAVE_CONF_JOIN_TIMEOUT, 0);
}
