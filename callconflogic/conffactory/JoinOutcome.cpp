/*
 * Keeps the two facts on which every report of an outcome depends: the Join object, held through a
 * reference to the factory's member, and m_isConfKnown. A success drops the join and sets the
 * flag; a failure drops the join and clears the flag. So a second success finds no join and is
 * only logged, while a failure after a success is still taken once, as the end of the conference.
 * EndIfRefused covers steps that are refused at once, before an answer can come.
 */
#include "conffactory/JoinOutcome.h"

#include <algorithm>
#include <utility>

#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/Join.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgMainThreadMgr.h"
#include "people/CurrentStay.h"
#include "people/SignatureInfo.h"
#include "qvo/sdk/attendee.h"
#include "qvo_utils/common_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/JoinReports.h"
#include "util/Config.h"
#include "util/Log.h"
#include "util/ResultCodes.h"

JoinOutcome& JoinOutcome::GetInstance() {
    return GetConfFactory()->GetJoinOutcome();
}

// ---- An outcome is expected ----

void JoinOutcome::Begin() {
    ConfReconnector::GetInst().LookForSleep();
    if (m_join) return;
    m_join = std::make_unique<Join>();
    // If the application knows of a conference, the switches were made for that and still count.
    if (!m_isConfKnown) GetDevices().ForgetSwitches();
}

void JoinOutcome::AwaitAnswer() {
    // Ensures that m_join is not null for the next line, also when no join was running.
    Begin();
    m_join->answerLimit.StartTimer();
}

void JoinOutcome::AnswerCame() {
    if (m_join) m_join->answerLimit.StopTimer();
}

bool JoinOutcome::IsOutcomeDue() const {
    return m_join && !m_join->IsCreating();
}

bool JoinOutcome::IsNoErrorOrSpecificError(uint32_t result) const {
    return !m_isConfKnown ||
           commonutil::CommonUtil::GetGlobalErrorCode(static_cast<int32_t>(result)) == SERVER_BREAKOUT_CLOSES;
}

// During a creation this returns false and leaves the join as it is.
bool JoinOutcome::TakeSuccess() {
    if (!IsOutcomeDue()) return false;
    Drop();
    m_isConfKnown = true;
    return true;
}

bool JoinOutcome::TakeFailure() {
    // The second condition takes a failure without a pending join. For example, after a success
    // the flag is true, so the first Fail passes and Reset clears the flag; another Fail finds
    // neither and is ignored.
    if (!IsOutcomeDue() && !m_isConfKnown) return false;
    Reset();
    return true;
}

void JoinOutcome::Reset() {
    m_isConfKnown = false;
    Drop();
}

/// One of the join's methods may be running, so the join is freed after the running task.
void JoinOutcome::Drop() {
    // m_join is already empty when Close runs, so a call that comes back here from Close finds no
    // join and returns.
    std::unique_ptr<Join> old = std::move(m_join);
    if (!old) return;
    old->Close();
    Retire(std::move(old));
    if (GetConfFactory()->Now() == ConfFactory::Where::Out) ConfReconnector::GetInst().StopLooking();
}

// ---- The outcome ----

void JoinOutcome::TellOnceJoined(const std::function<void()>& tell) {
    // No outcome is due during a creation either, so `tell` is then called at once.
    if (!IsOutcomeDue()) return tell();
    CurrentWishes().tellOnceJoined = tell;
}

void JoinOutcome::Succeed(const ConfInfoRecord& conf) {
    const auto tell = std::exchange(CurrentWishes().tellOnceJoined, nullptr);
    const int32_t runningMode = Cfg(CFG_CONF_RUNNING_MODE);
    // Must be read before TakeSuccess drops the join. Without a recorded mode, the current one is
    // compared with itself and the result is false; with 1 recorded and 2 set now, it is true.
    const bool isRunningModeChanged =
        m_join && m_join->runningModeAtAnswer.value_or(runningMode) != runningMode;
    if (!TakeSuccess()) {
        LOG(Warn) << "no join is pending for this success";
        return;
    }
    GetConfFactory()->NoteInside();
    qvoconflogic::TellConfOnJoining(conf);
    ConfReconnector& reconnector = ConfReconnector::GetInst();
    reconnector.NoteInside();
    // The state reports come first, because RejoinSuccessByReconnect ends the rejoin.
    if (reconnector.m_isRejoinConf) {
        reconnector.ReportAudioRecordStateByReconnect();
        if (IsMobilePlatform()) reconnector.ReportTelCallStateByReconnect();
        reconnector.RejoinSuccessByReconnect();
    }
    qvoconflogic::TellJoined(conf);
    // Comes after TellJoined, so this join's success is reported before another join is begun.
    if (isRunningModeChanged) reconnector.RejoinWhenPossible(REJOIN_RUNNING_MODE);
    if (tell) tell();
}

void JoinOutcome::SucceedWaiting(const tagQvoSignatureInfo& joinResult) {
    if (!TakeSuccess()) {
        LOG(Warn) << "no join is pending for this success";
        return;
    }
    CurrentWishes().tellOnceJoined = nullptr;  // the reason for it may be over when the user is let in
    ConfReconnector& reconnector = ConfReconnector::GetInst();
    reconnector.NoteInside();
    if (reconnector.m_isRejoinConf) {
        reconnector.RejoinSuccessByReconnect();  // the rejoin ends here
        DeviceManager::GetInstance().RestorePreviewWhileWaiting();
    }
    // In the audience, microphone and camera will be closed, unless the user has spoken there before.
    const bool isAudience = joinResult.role == QVOSDK::CONF_ROLE_AUDIENCE;
    // An audience member with another join status who has been inside before keeps the present
    // device states.
    if (joinResult.joinStatus == QVOSDK::JOIN_STATUS_AUDIENCE_WAITING ||
        (isAudience && !GetConfFactory()->HasBeenInside())) {
        DeviceState& devices = GetDevices();
        devices.m_micDetail.status = devices.m_camDetail.status = kDeviceClosed;
        devices.m_devicesToReopen.ForgetMic();
        CurrentWishes().isMicOpenedByUser = false;
    }
    qvoconflogic::TellWaitingOutcome(joinResult);
}

void JoinOutcome::Fail(int result, const char* message, const tagQvoConflictConfInfo* conflict) {
    // TakeFailure clears the flag, but TellNotJoined needs its earlier value.
    const bool wasConfKnown = m_isConfKnown;
    if (!TakeFailure()) {
        LOG(Warn) << "no join is pending for failure " << result;
        return;
    }
    qvoconflogic::ForgetFailedJoin();
    // A rejoin returns here, so the guest name, the join proxy and the wishes are kept for a next
    // attempt, and no usage event is reported.
    if (ConfReconnector& reconnector = ConfReconnector::GetInst(); reconnector.m_isRejoinConf) {
        reconnector.NoteRefusal(result);
        return reconnector.ReJoinFailedByReconnect(true);
    }
    GetConfFactory()->DropGuestName();
    SipRegister::GetInstance().DropJoinProxy();
    DeviceManager::GetInstance().ForgetDevicesToReopen();  // the next join names the devices to open
    CurrentWishes().ForgetJoinWishes();
    qvoconflogic::TellNotJoined(result, message, conflict, wasConfKnown);
    OfflineJoin::GetInstance().ClearDetectReqQueue();
    ReportFailure(result, message);
}

void JoinOutcome::ReportFailure(int result, const char* message) {
    constexpr tagSDKERR kFailuresWithoutEvent[] = {SDKERR_SERVER_WRONG_PASSWORD, SDKERR_SERVER_GUEST_REFUSED};
    // Only the event is left out for these two results; the time statistics below are finished for
    // every result.
    if (!std::ranges::count(kFailuresWithoutEvent, commonutil::CommonUtil::GetGlobalErrorCode(result))) {
        UtEventNotify::AddUtEventJoinConf(result, message);
    }
    UtEventNotify::FinishUtEventJoinConfTimeStatistics("OnJoinConfFailed", {});  // {}: this join's conference
}

tagSDKERR JoinOutcome::EndIfRefused(tagSDKERR result, bool isAccepted) {
    if (result == SDKERR_SUCCESS) return result;
    // Both values are read before Fail, which can drop the join and end the rejoin.
    const bool isRejoin = ConfReconnector::GetInst().m_isRejoinConf;
    const bool mustReport = isAccepted && IsOutcomeDue();
    if (mustReport) Fail(static_cast<int>(result));
    // After Fail there may be nothing left to drop. For a refusal that is not reported, this is
    // what ends the join, and the caller learns of it only from the returned result.
    Reset();
    // The join may have logged in a guest or switched to other servers. Leaving undoes that.
    if (mustReport && !isRejoin) GetConfFactory()->LeaveConfEx(QVO_LEAVE_CONF_ENDED_LOCALLY, 0);
    return result;
}
