// What conference control reports about the state of the conference, also while the user waits to be let in.

#include "confctrl/ConfCtrlManager.h"
#include "confctrl/IConfPolicy.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/PingUtils.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo_utils/common_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/PublicUtil.h"
#include "util/ResultCodes.h"

namespace {

// TookTooLong compares this with a difference of two VESK_GetSysRunTimeEx values, so joinTime has
// to come from that same clock.
constexpr uint64_t kLongestJoin = 150000;  // ms

/// The server does not know the subscription any more.
bool IsSubscriptionGone(uint32_t result) {
    // Both ends belong to the range.
    return result >= SERVER_SUBSCRIPTION_GONE && result <= SERVER_SUBSCRIPTION_GONE_LAST;
}

bool TookTooLong(uint64_t joinTime) {
    const uint64_t now = VESK_GetSysRunTimeEx();
    // A joinTime of 0 means that no join is being timed, and is never too long. The test now >
    // joinTime keeps the unsigned subtraction from wrapping round to a huge number. With joinTime
    // 1000, a now of 151000 gives exactly 150000 and is still in time; 151001 is too long.
    return joinTime != 0 && now > joinTime && now - joinTime > kLongestJoin;
}

// Only the states that OnConferenceStateNotify tests for have names; other numbers can arrive and
// fall into its else branches.
enum ConferenceState : uint32_t { kCanEnter = 0, kCancelled = 2 };

}  // namespace

// ---- The answer to the subscription, which completes the join ----

void ConfFactory::OnSubscribeConfResult(const OkoMsgData& msg) {
    // The event carries the handle of its conference and the result. The handle decides the path:
    // the conference that the user is in comes first, then the join that still waits. An answer
    // that matches neither is dropped.
    LOG(Info) << "OnSubscribeConfResult";
    const uint32_t confHandle = msg.param1;
    const uint32_t result = msg.param2;
    if (m_conf && m_conf->GetConfDetail().confHandle == confHandle) {
        // While a rejoin runs, the answer belongs to the stay that is being replaced. Returning
        // before the exchange leaves joinResultTime untouched.
        if (m_stay->reconnector.IsRejoiningConf()) return;
        // Reads the time and clears it in one step, so one join is timed once. A second answer
        // finds 0, for which TookTooLong is false.
        const uint64_t joinTime = std::exchange(m_conf->GetConfDetail().joinResultTime, 0);
        if (result == SDKERR_SUCCESS) {
            SetCameraStateToOko();
            m_conf->ReportLocalRecordStatus();
            return;
        }
        LOG(Error) << "HandleSubscribeConfResult : " << result;
        // A user who has received participant information counts as subscribed before, which turns
        // a failure now into the end of a conference instead of a failed join.
        const bool wasSubscribed = m_conf->GetConfDetail().m_hasRecvPartInfo != 0;
        const bool isOver = wasSubscribed && result == SDKERR_SERVER_NO_SUCH_CONF;
        const ConfCtrlManager* control = m_conf->GetConfCtrlMgr();
        // The servers may have let the user go already, to a breakout conference that the user has asked for.
        if (isOver && control && control->IsPreLeavePending()) return;
        // After a break, the conference may be over for this user alone. When a breakout conference is over,
        // the main one may go on.
        const bool mayJoinAgain =
            m_stay->reconnector.IsEndOfBreak() || m_conf->GetConfDetail().IsBreakoutSubConf();
        if (isOver && mayJoinAgain) {
            // The details are collected before the conference is ended, while they still describe
            // it.
            tagQvoConfEndInfo endInfo{};
            GetConfEndInfo(&endInfo);
            return EndConfByCall(endInfo);
        }
        HandleSubscribeFailure(result, joinTime, wasSubscribed, false);
    } else if (m_confJoin && m_confJoin->GetConfJoinContext().confHandle == confHandle) {
        HandleSubscribedWhileWaiting(result);
    }
}

void ConfFactory::HandleSubscribedWhileWaiting(uint32_t result) {
    LOG(Info) << "HandleSubscribeConfResult : " << result;
    // The time is taken out before it is cleared, as the exchange does for a user who is inside.
    // HandleSubscribeFailure gets the saved copy.
    const uint64_t joinTime = m_confJoin->GetJoinResultTime();
    m_confJoin->SetJoinResultTime(0);
    if (result == SDKERR_SUCCESS) {
        // From here on, a later failure is judged as the loss of a working subscription.
        m_stay->isSubscribedWhileWaiting = true;
        m_stay->reconnector.NoteSubscribedWhileWaiting();
        return;
    }
    // To a guest who waits, this result is taken as a cancelled webinar and reported with that
    // code. It has to be tested before the retry below, which might otherwise take it.
    const bool isCancelled =
        result == SERVER_CONF_NOT_STARTED && GetJoinStatus() == QVOSDK::JOIN_STATUS_GUEST_WAITING;
    if (isCancelled) return HandleSubscribeFailure(SDKERR_WEBINAR_CANCELLED, joinTime, false, true);
    const bool isGone = IsSubscriptionGone(result) || result == SDKERR_SERVER_NO_SUCH_CONF;
    const bool wasSubscribed = m_stay->isSubscribedWhileWaiting;
    // Tries again unless the conference is gone or a first subscription was refused for good.
    // After one success, even a refusal for good leads to another try, since the servers accepted
    // this user before.
    if (!isGone && (wasSubscribed || !IsRefusalForGood(result))) return m_confJoin->SubscribeLater();
    if (isGone) {
        // The servers may have lost only this user, perhaps once more after a rejoin.
        ConfReconnector& reconnector = m_stay->reconnector;
        // A user who came by a rejoin gets another one if RejoinAgain allows it; if it returns
        // false, the failure is reported below. A user who did not rejoin gets a rejoin only at
        // the end of a break.
        const bool isRejoin = reconnector.GetReconnectInfo().isReconnectJoin != 0;
        if (isRejoin && reconnector.RejoinAgain()) return;
        if (!isRejoin && reconnector.IsEndOfBreak())
            return reconnector.RejoinConfByReconnect(REJOIN_CONF_ENDED);
    }
    HandleSubscribeFailure(result, joinTime, wasSubscribed, true);
}

/// If the user was subscribed before, this is the end of a conference. Otherwise the join has failed.
void ConfFactory::HandleSubscribeFailure(uint32_t result, uint64_t joinTime, bool wasSubscribed,
                                         bool isWaiting) {
    tagQvoConfEndInfo endInfo{};
    GetConfEndInfo(&endInfo);
    // A waiting user who was subscribed gets here only when the conference is gone, because
    // HandleSubscribedWhileWaiting retries after other results. The time limit therefore concerns
    // only users who are inside.
    if (wasSubscribed) {
        if (IsSubscriptionGone(result) || result == SDKERR_SERVER_NO_SUCH_CONF) {
            CallbackToQvosdkHelper::OnConfEndedNotify(SDKERR_JOIN_TOO_LONG, "", &endInfo);
            LeaveConfEx(QVO_LEAVE_CONF_ENDED, 0);
        } else if (TookTooLong(joinTime)) {
            LOG(Error) << "join time exceed 150s, leave conf, joinConfTime: " << joinTime
                       << ", nowTime: " << VESK_GetSysRunTimeEx();
            CallbackToQvosdkHelper::OnConfEndedNotify(SDKERR_SUCCESS, "", &endInfo);
            LeaveConfEx(QVO_LEAVE_CONF_JOIN_TOO_LONG, 0);
        }
        // Other failures within the time limit, or with a joinTime of 0, change nothing: the user
        // stays in the conference.
        return;
    }
    // RejoinUnreported uses m_conf without a test, and a waiting user may have none, so isWaiting
    // must be checked first. True means that a rejoin or a later report deals with the result, or
    // that the user is leaving anyway.
    if (!isWaiting && RejoinUnreported(result)) return;
    // Asked before Fail hands the result to m_joinOutcome, so the answer reflects what was
    // recorded until now.
    const bool isEndToReport = isWaiting && m_joinOutcome.IsNoErrorOrSpecificError(result);
    m_joinOutcome.Fail(result, "HandleSubscribeConfResult failed");
    LeaveConfEx(QVO_LEAVE_CONF_ENDED, 0);
    if (isEndToReport) {
        // Sent after the user has left, with the details saved at the top. Only a waiting user
        // gets this notice; for one inside, Fail has to tell of the failure.
        CallbackToQvosdkHelper::OnConfEndedNotify(
            commonutil::CommonUtil::GetGlobalErrorCode(static_cast<int32_t>(result)), "", &endInfo);
    }
}

void ConfFactory::SetCameraStateToOko() {
    if (!m_conf) return;
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    constexpr uint32_t kModeUnknown = 2;  // the answer to the join has not said how the devices open
    const bool isFirstReport =
        info.joinMicMode == kModeUnknown || info.m_confServerType == QVOSDK::CONF_SERVER_MCU;
    // Reports only for a conference with video, and only if the microphone mode is still unknown
    // or the server is an MCU. Otherwise the servers get no camera state from here.
    if (!PublicUtil::IsVideoMediaType(static_cast<uint8_t>(info.confStatus.mediaType)) || !isFirstReport)
        return;
    const DeviceManager& devices = DeviceManager::GetInstance();
    const int32_t state = devices.m_camDetail.StateForServers();
    // The result is logged and has no other effect, so a failed report does not disturb the join.
    const int result = oko_confctrl_notice_camera_state(info.confHandle, devices.GetCameraState(), state);
    LOG(Info) << "oko_confctrl_notice_camera_state: " << state << " stateret:" << result;
}

// ---- The conference starts, or is cancelled, while the user waits for it ----

void ConfFactory::SubscribeAgain() {
    if (!m_confJoin) return;
    // Subscribing and the later attempt to enter happen even without a conference object; only
    // following the live webinar needs one.
    m_confJoin->SubscribeWhileWaiting();
    m_confJoin->TryToEnterLater();
    if (!m_conf || m_confJoin->IsAnswerDue()) return;  // the subscription begins with the answer to the join
    // Once the whole attendee list is there, the live webinar is not followed from here.
    if (!m_conf->GetConfDetail().hasWholeAttendeeList) m_confJoin->FollowLiveWebinar();
}

void ConfFactory::OnConferenceStateNotify(const OkoMsgData& msg) {
    LOG(Info) << "start";
    const auto* state = Payload<tagCONFCTRL_S_CONFERENCE_STATE>(msg);
    if (!state) return;
    LOG(Info) << "conferenceState->allowAudience = " << state->allowAudience
              << ", conferenceState->conferenceState = " << state->conferenceState;
    // The state matters only to a user who still waits. Without a join, or for another conference,
    // the event is ignored.
    if (!m_confJoin || !MayBeAbout(msg, GetConfHandle())) return;
    // A reference, so that audienceEnterPending set below stays in the join. The status in the
    // next line is a copy and keeps its value through this method.
    ConfJoinContext& context = m_confJoin->GetConfJoinContext();
    const QVOSDK::tagJoinStatusType joinStatus = context.joinResult.joinStatus;
    LOG(Info) << "joinStatus = " << joinStatus << ", confHandle = " << context.confHandle;

    // Newer servers may have more states. The library tries to join then, because the answer tells whether
    // the user can.
    if (joinStatus == QVOSDK::JOIN_STATUS_GUEST_WAITING) {
        if (state->conferenceState == kCancelled) {
            LOG(Info) << "GuestWaiting: chairman cancel the conf";
            LeaveAndReportEnd(QVO_LEAVE_CONF_ENDED_LOCALLY, SDKERR_WEBINAR_CANCELLED,
                              "Chairman cancel the conf");
        } else {
            LOG(Info) << "retry join nmx conf";
            // Each state except kCancelled leads here, so 0, 1 or an unknown 3 all make the guest
            // try to enter.
            m_confJoin->GuestWaitingEnterConf();
        }
    } else if (joinStatus == QVOSDK::JOIN_STATUS_AUDIENCE_WAITING) {
        // With allowAudience 1, state 1 lets the audience in and state 0 does not. State 2 would
        // pass this test too, which is why cancellation is checked first below.
        const bool isLetIn = state->allowAudience == 1 && state->conferenceState != kCanEnter;
        if (state->conferenceState == kCancelled) {
            LOG(Info) << "AudienceWaiting: chairman cancel the webinar";
            LeaveAndReportEnd(QVO_LEAVE_CONF_ENDED_LOCALLY, SDKERR_WEBINAR_CANCELLED,
                              "Chairman cancel the webinar");
        } else if (isLetIn && !context.joinResult.audienceEnterPending) {
            // Set before the entry starts, so that a repeated notice does not restart the timing
            // or enter a second time.
            context.joinResult.audienceEnterPending = 1;
            UtEventNotify::StartJoinConfTiming(UT_JOIN_CONF_STATE);
            m_confJoin->AllowAudienceEnterConf();
        }
    }
}

void ConfFactory::OnConfConnected(const OkoMsgData& msg) {
    LOG(Info) << "OnConfConnected " << msg.param1;
    // A late event of an earlier conference has another handle and must not start the pings.
    if (!m_conf || m_conf->GetConfDetail().confHandle != msg.param1) return;
    PingUtils::GetInstance().StartPingCloudAndSBCAddr(PingUtils::kConfConnected);
}

// ---- Pauses and views ----

/// The event does not name its conference, so it is taken for one of the current conference. A panelist has
/// no pauses; the conference object sees to that.
void ConfFactory::OnWebinarAudienceIsPaused(const OkoMsgData& msg) {
    // If no conference exists, the call below only logs a warning and the pause is not remembered.
    OnConfPauseStateChange(msg.param1);
}

void ConfFactory::OnConfPauseStateChange(uint32_t isPaused) {
    if (m_conf) return m_conf->OnConfPauseStateChange(isPaused);
    LOG(Warn) << "conf not exit";
}

tagSDKERR ConfFactory::PauseConf(uint32_t isPause) {
    LOG(Info) << "start";
    if (m_conf) return m_conf->PauseConf(isPause);
    LOG(Error) << "fail, conf not exist";
    return SDKERR_CONF_NOT_EXIST;
}

IConfPolicy* ConfFactory::WatchPolicy() const {
    // Null has two meanings, no conference or a conference without a policy, so each caller tests
    // the pointer before using it.
    return m_conf ? m_conf->GetConfPolicy() : nullptr;
}

tagSDKERR ConfFactory::HandleModeSwith(uint32_t viewMode) {
    LOG(Info) << "viewMode = " << viewMode;
    if (!m_conf) {
        LOG(Error) << "HandleModeSwith fail, conf not exist";
        return SDKERR_CONF_NOT_EXIST;
    }
    // A conference without a policy ignores the request and the caller still gets success. Only a
    // missing conference is an error.
    if (IConfPolicy* policy = WatchPolicy()) policy->HandleModeSwitch(viewMode);
    return SDKERR_SUCCESS;
}

void ConfFactory::HandleDataConfModeSwith(bool isOpen) {
    LOG(Info) << "start, isOpen:" << isOpen;
    // There is no return here, because WatchPolicy gives null without a conference and the next
    // line then does nothing. SwitchDataSendingToVideo relies on the same.
    if (!m_conf) LOG(Error) << "HandleDataConfModeSwith fail, conf not exist";
    if (IConfPolicy* policy = WatchPolicy()) policy->HandleDataConfModeSwitch(isOpen);
}

tagSDKERR ConfFactory::OpenSvcWatchSwitch(uint32_t isClose, uint32_t value) {
    if (!m_conf) {
        LOG(Error) << "ck_conf_svc_watch_cell fail, conf not exist";
        return SDKERR_CONF_NOT_EXIST;
    }
    // The parameter says closed while the policy wants open, so it is turned round: 0 passes true,
    // 1 passes false.
    if (IConfPolicy* policy = WatchPolicy()) policy->OpenSvcWatchSwitch(isClose == 0, value);
    return SDKERR_SUCCESS;
}

void ConfFactory::SwitchDataSendingToVideo() {
    LOG(Info) << "ck_conf_stop_share start";
    if (!m_conf) LOG(Error) << "SwitchDataSendingToVideo fail, conf not exist";
    if (IConfPolicy* policy = WatchPolicy()) policy->SwitchDataSendingToVideo();
}

uint32_t ConfFactory::GetLastLevitateMode() {
    if (m_conf) return m_conf->GetConfDetail().lastLevitateMode;
    LOG(Error) << "GetLastLevitateMode fail, conf not exist";
    return SDKERR_CONF_NOT_EXIST;
}

// ---- A webinar watched as a live stream (3L), and joining the conference from there ----

bool ConfFactory::Get3LWebinar() {
    LOG(Info) << "start";
    if (m_confJoin) return m_confJoin->IsLiveWebinarAudience() != 0;
    LOG(Error) << "m_confJoin is null";
    return false;
}

tagSDKERR ConfFactory::Handle3LWebinarAudienceHandsUp() {
    // The flag is set before the rejoin starts, and only if there is a join to rejoin with.
    // Without one, LeaveLiveWebinar logs the error and returns SDKERR_FAILED.
    if (m_confJoin && m_conf) m_conf->SetJoinResultFlag(true);
    return LeaveLiveWebinar(1, "hands up");
}

tagSDKERR ConfFactory::Handle3LWebinarPullStreamResult(uint32_t isSuccess) {
    // A stream that plays, or a user who does not watch one, needs no action, and that counts as
    // success.
    if (isSuccess || !Get3LWebinar()) return SDKERR_SUCCESS;
    // If something stands in the way of a rejoin, its code goes back to the caller and the user is
    // not moved.
    if (const tagSDKERR obstacle = ConfReconnector::ObstacleToRejoin()) return obstacle;
    return LeaveLiveWebinar(2, "3L Webinar Pull Stream Failed");
}

tagSDKERR ConfFactory::LeaveLiveWebinar(int32_t reason, const char* text) {
    if (!m_confJoin) {
        LOG(Error) << "m_confJoin is null";
        return SDKERR_FAILED;
    }
    LOG(Info) << text;
    // Recorded before the rejoin, while the user still counts as live audience: 1 for raised
    // hands, 2 for a failed stream. Without that status the reason stays as it was, but the rejoin
    // is still asked for.
    if (Get3LWebinar()) UtEventNotify::State().liveWebinarRejoinReason = reason;
    return m_confJoin->RejoinRtcConfFromLiveWebinar();
}

// ---- Notices ----

void ConfFactory::OnParticipantReachMaxNumNotify(const OkoMsgData& msg) {
    LOG(Info) << "in";
    // The same filter as in the state notice: an event about another conference does not reach the
    // application.
    if (!MayBeAbout(msg, GetConfHandle())) return;
    CallbackToQvosdkHelper::OnParticipantReachMaxNumNotify(msg.param2);
}

void ConfFactory::HandleTransferChairManNotify(const OkoMsgData& msg) {
    if (!MayBeAbout(msg, GetConfHandle())) return;
    const auto* transfer = Payload<tagCONFCTRL_S_TRANSFER_CHAIRMAN>(msg);
    if (!transfer) {
        LOG(Error) << "params is null";
        return;
    }
    const auto convert = [](const tagCONFCTRL_S_CHAIRMAN_INFO& from) {
        QVOSDK::tagChairManInfo to{};
        COPY_FIELDS(to, from, name, aliasCN, aliasEN);
        // The event has only the participant id, so the user id is looked up. The other fields of
        // the record start at zero because of the braces above.
        to.userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(ParticipantId(from.participantId));
        return to;
    };
    const QVOSDK::tagTransferChairManResultInfo info{convert(transfer->oldChairman),
                                                     convert(transfer->newChairman)};
    // The record lives on this function's stack, so the pointer is valid only until the call
    // returns.
    CallbackToQvosdkHelper::OnTransferChairManNotify(&info);
}
