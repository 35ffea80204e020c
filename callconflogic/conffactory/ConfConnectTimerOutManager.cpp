/*
 * Limits how long a join may wait: after 30 seconds the handler offers the timeout to several
 * fallbacks in turn, and only if none takes it is the join reported as failed and left.
 */
#include "conffactory/ConfConnectTimerOutManager.h"

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/JoinOutcome.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "telemetry/UtEventNotify.h"
#include "util/Log.h"

namespace {
constexpr uint32_t kTimeout = 30000;  // ms

/// The server that has not answered the join, for the log.
const char* SilentServer() {
    // The order matters: while the join request itself is unanswered, the media server cannot be
    // blamed yet. Without a conference record, the last text is used.
    if (GetConfFactory()->IsJoinUnanswered()) return "the conference server";
    const ConfInfoRecord* conf = CurrentConf();
    if (conf && conf->m_joinRoomTime == 0) return "the media server";
    return "the login, the management server or the link to the conference server";
}

}  // namespace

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
    LOG(Warn) << "the join gets no answer from " << SilentServer();
    // Read first, because a failure may end the rejoin.
    const bool isRejoin = ConfReconnector::GetInst().m_isRejoinConf;
    ConfFactory& factory = *GetConfFactory();
    // The first step that returns true has dealt with the timeout, and the rest must not run. The
    // returns to a webinar or from a breakout are skipped for a rejoin.
    if (!isRejoin && factory.ReturnToLiveWebinar(SDKERR_TIMEOUT)) return;
    if (factory.HandleNoAnswer()) return;
    if (!isRejoin && factory.ReturnFromBreakout(SDKERR_TIMEOUT)) return;
    if (ConfReconnector::GetInst().RejoinAfterFailedMove()) return;
    JoinOutcome::GetInstance().Fail(SDKERR_TIMEOUT, "join conf timeout", nullptr);
    GetConfFactory()->LeaveConfEx(isRejoin ? QVO_LEAVE_CONF_TO_REJOIN : QVO_LEAVE_CONF_JOIN_TIMEOUT, 0);
}
