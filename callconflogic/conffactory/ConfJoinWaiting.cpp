// The time in which the user waits for the host, for a webinar to begin, or in the waiting room.

#include <algorithm>
#include <optional>
#include <utility>

#include "confctrl/CallConfController.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/JoinOutcome.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "oko_confctrl/server_operations.h"
#include "people/ConfInfoRecord.h"
#include "people/SignatureInfo.h"
#include "qvo/notifications.h"
#include "telemetry/JoinTiming.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/LogValues.h"
#include "util/ResultCodes.h"

// ---- Waiting ----

bool ConfJoin::IsWaitingToEnter(QVOSDK::tagJoinStatusType joinStatus) {
    return joinStatus == QVOSDK::JOIN_STATUS_AUDIENCE_WAITING ||
           joinStatus == QVOSDK::JOIN_STATUS_GUEST_WAITING || joinStatus == QVOSDK::JOIN_STATUS_WAITING_ROOM;
}

void ConfJoin::WaitForConf(const tagQvoSignatureInfo& joinResult) {
    SubscribeWhileWaiting();
    JoinOutcome::GetInstance().SucceedWaiting(joinResult);
    UtEventNotify::AddUtEventJoinConf(SDKERR_SUCCESS, "");
    OnWaiting();
}

void ConfJoin::HandleGuestWaitingBeforeConf(const tagQvoSignatureInfo& joinResult) {
    if (!m_isGuestWaitingRetryJoinRtcConf) return WaitForConf(joinResult);
    JoinOutcome::GetInstance().TakeSuccess();  // the wait itself counts as the success of the join
    CallbackToQvosdkHelper::OnGuestWaitingBeforeConfInfoChanged(joinResult);
    CallbackToQvosdkHelper::ReportMeetingInfo(joinResult);
    CallbackToQvosdkHelper::OnJoinStatusChanged(joinResult.joinStatus);
    OnWaiting();
    RetryIfWanted();
}

/// There is no conference object while the user waits, also if the user comes from a breakout conference.
void ConfJoin::EnterWaitingRoom(const tagQvoSignatureInfo& joinResult) {
    GetConfFactory()->DestroyConfObject();
    ConfReconnector::GetInst().NoteWaiting({joinResult.startTime, joinResult.roomId});
    ConfReconnector::GetInst().GiveUpShare();  // a rejoin may also end in the waiting room
    SubscribeWhileWaiting();
    tagQvoWaitingRoomInfo waitingRoomInfo{};
    COPY_FIELDS(waitingRoomInfo, joinResult, confId, confSubject);
    LOG_VALUES(Info, waitingRoomInfo.confId);
    CallbackToQvosdkHelper::OnWaitingRoomInfoNotify(&waitingRoomInfo);
    // If the user raised a hand here before a break, it is down now. If the user raised it inside the
    // conference, it stays up until the user is let in.
    const bool isRejoin = ConfReconnector::GetInst().m_isRejoinConf;
    const bool isHandUp =
        CurrentWishes().hand.IsKeptRaised() || (!isRejoin && CallbackToQvosdkHelper::GetSelfHandup());
    CallbackToQvosdkHelper::OnWaitingRoomSelfUpdate(isHandUp);
    JoinOutcome::GetInstance().SucceedWaiting(joinResult);
    UtEventNotify::AddUtEventJoinConf(SDKERR_SUCCESS, "");
    // Hosts see the user's name here and may change it. So a name that the user has chosen is set at once.
    ConfReconnector::GetInst().RenameAsWished({}, QVO_RENAME_IN_WAITING_ROOM);
}

void ConfJoin::KeepHandInWaitingRoom() {
    IConference* conf = GetConfFactory()->GetConfObject();
    if (!conf || !conf->SetJoinResultFlag(false) || CurrentWishes().hand.wanted != true) return;
    CurrentWishes().hand.RestoreLater(true);
    CallbackToQvosdkHelper::OnWaitingRoomSelfUpdate(1);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT, SDKERR_SUCCESS, 1);
}

/// Retried after each refusal, because a connection may be broken for long. Without the subscription, the
/// user would wait forever.
void ConfJoin::SubscribeWhileWaiting() {
    const uint32_t confHandle = m_confJoinContext.confHandle;
    const QVOSDK::tagJoinStatusType joinStatus = m_confJoinContext.joinResult.joinStatus;
    if (!IsWaitingToEnter(joinStatus)) return;
    const int refusal = joinStatus == QVOSDK::JOIN_STATUS_WAITING_ROOM
                            ? oko_confctrl_subscribe_by_msg(confHandle, 1, WaitingRoomTopics())
                            : oko_confctrl_subscribe_pre_conf_info(confHandle, 1);
    if (refusal) SubscribeLater();
}

void ConfJoin::SubscribeLater() {
    constexpr uint32_t kPause = 5000;  // ms
    m_subscribeAgain.Start(kPause);
}

// ---- Sent to the waiting room before the join was answered ----

/// Observes whether a host sends the user to the waiting room. If there is a conference object, its list of
/// members does that.
void ConfJoin::ObserveWaitingRoom() {
    m_isWaitingRoomObserved = !GetConfFactory()->GetConfObject();
    if (m_isWaitingRoomObserved) m_messages->Register(CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_IND);
}

void ConfJoin::StopObservingWaitingRoom() {
    if (std::exchange(m_isWaitingRoomObserved, false))
        m_messages->Unregister(CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_IND);
}

/// A host has sent the user to the waiting room before the join was answered, and the answer does not show
/// that. If the user comes from the live stream, the event may be about the place there, which has the same
/// handle.
void ConfJoin::HandleSentToWaitingRoom(const OkoMsgData& msg) {
    const bool isFromStream = GivenUpJoins::GetInstance().IsChangingPlace(msg.param1);
    if ((m_isAnswerDue || m_unansweredTries) && !isFromStream) m_sentToWaitingRoom = msg.param1;
}

// ---- Joining once more: the host may have come, or the audience is let in ----

tagSDKERR ConfJoin::GuestWaitingEnterConf() {
    LOG(Info) << "start";
    if (m_isAnswerDue) {
        LOG(Warn) << "not received last result yet, return.";
        m_isRetryWanted = true;
        return SDKERR_SUCCESS;
    }
    m_isGuestWaitingRetryJoinRtcConf = true;
    m_attempts = {};
    return JoinAgain(Occasion::GuestRetry);
}

void ConfJoin::RetryIfWanted() {
    if (std::exchange(m_isRetryWanted, false)) GuestWaitingEnterConf();
}

tagSDKERR ConfJoin::AllowAudienceEnterConf() {
    LOG(Info) << "start";
    m_attempts = {};
    return JoinAgain(Occasion::AudienceLetIn);
}

tagSDKERR ConfJoin::JoinAgain(Occasion occasion) {
    jointiming::Begin(jointiming::kLocal);
    jointiming::Begin(jointiming::kSignature);
    const int result = SendJoinRequest(occasion);
    if (result == 0) {
        ObserveWaitingRoom();
        JoinOutcome::GetInstance().AwaitAnswer();
        return SDKERR_SUCCESS;
    }
    UtEventNotify::State().joinConfServerType = m_confServerType;
    UtEventNotify::AddUtEventJoinConf(result, "oko_confctrl_join_conf return fail:" + std::to_string(result));
    if (!AskAgainLater(static_cast<uint32_t>(result))) EndWaiting(static_cast<uint32_t>(result));
    return SDKERR_FAILED;
}

/// Whether the user waits to be let in, or was let in and the servers have not accepted the join that
/// follows.
bool ConfJoin::HasWaited() const {
    return m_isLetIn || IsWaitingToEnter(m_confJoinContext.joinResult.joinStatus);
}

/// Whether this is the first join of a conference that the user has created or was called to. Such a
/// conference has a handle before the join. For an invitation this is false, because the library can accept
/// an invitation only once.
bool ConfJoin::IsConfKnownBeforeJoin() const {
    return m_confJoinContext.joinResult.joinStatus == QVOSDK::JOIN_STATUS_NONE &&
           m_confJoinContext.confHandle && !m_confJoinContext.confJoinParam.joinType &&
           JoinOutcome::GetInstance().IsConfKnown();
}

/// The user may enter, but the servers are busy, or conference control has refused the request at once. The
/// library asks again after a pause. Meanwhile, a user who has waited goes on waiting. Returns false if the
/// library has asked for long enough, if the servers name a reason to keep the user out, or if the
/// application does not know the conference yet.
bool ConfJoin::AskAgainLater(uint32_t result) {
    QVOSDK::tagJoinStatusType& joinStatus = m_confJoinContext.joinResult.joinStatus;
    const std::optional<uint32_t> pause = m_attempts.PauseBeforeNext();
    const bool isFirstJoin = IsConfKnownBeforeJoin();
    if (!(HasWaited() || isFirstJoin) || !pause || IsRefusalForGood(result)) return false;
    LOG(Warn) << "the user may not enter yet: " << result << ", next attempt in ms: " << *pause;
    if (isFirstJoin) return m_nextTry.Start(*pause);
    JoinOutcome::GetInstance().TakeSuccess();  // the wait itself was reported as a success
    if (m_isLetIn) {
        joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
        GetConfFactory()->DestroyConfObject();
        CallbackToQvosdkHelper::OnJoinStatusChanged(joinStatus);
    }
    m_nextTry.Start(*pause);
    return true;
}

bool ConfJoin::HandleNoAnswer() {
    if (!m_isAnswerDue || !m_isLetIn || !AskAgainLater(SDKERR_TIMEOUT)) return false;
    m_isAnswerDue = false;
    ++m_unansweredTries;  // the answer may still come
    m_attempts = {};      // the time limit begins anew, as it would with a rejoin
    m_attempts.NoteBegin();
    return true;
}

// ---- Let in from the waiting room ----

void ConfJoin::HandleWaitingJoinConfResult(const OkoMsgData& msg) {
    LOG(Info) << "start";
    const auto* letIn = Payload<tagCONFCTRL_S_WAITING_JOIN_CONF>(msg);
    const uint32_t confHandle = m_confJoinContext.confHandle;  // 0 until the first answer
    if (!letIn || (confHandle ? !MayBeAbout(msg, confHandle) : !m_isAnswerDue)) return;
    if (m_isAnswerDue) {
        m_earlyLetIn = *letIn;
    } else {
        LetIn(*letIn);
    }
}

void ConfJoin::LetIn(const tagCONFCTRL_S_WAITING_JOIN_CONF& letIn) {
    const bool isForUser = letIn.selfUserId == m_confJoinContext.joinResult.selfUserId ||
                           m_earlierUserIds.contains(letIn.selfUserId);
    if (!letIn.isAll && !isForUser) return;
    const QVOSDK::tagJoinStatusType joinStatus = m_confJoinContext.joinResult.joinStatus;
    if (joinStatus != QVOSDK::JOIN_STATUS_WAITING_ROOM) {
        LOG(Info) << "is not in the waiting room, join status: " << joinStatus;
        return;
    }
    Enter(false);
}

/// A host has let the user in. With `isAnswered`, the join that follows from this has succeeded already.
void ConfJoin::Enter(bool isAnswered) {
    StopObservingWaitingRoom();  // the conference's list of members does that from now on
    m_isKeptOut = false;
    m_isLetIn = !isAnswered;
    m_attempts = {};
    IConference* conf = ProvideConf();
    if (conf)
        conf->GetConfDetail().confHandle = m_confJoinContext.confHandle;  // needed for leaving if this fails
    jointiming::Begin(jointiming::kLocal);
    OnLettingIn();
    if (GetConfFactory()->GetWaitingJoinFlag() && GetDevices().m_camDetail.IsOpen())
        CallConfController::KeepDeviceWish(QVO_DEVICE_CAMERA, false);
    if (const int result = isAnswered ? 0 : SendJoinRequest(Occasion::WaitingRoomLetIn)) {
        UtEventNotify::State().joinConfServerType = m_confServerType;
        UtEventNotify::AddUtEventJoinConf(result, "oko_confctrl_join_conf fail");
        return HandleRefusedTry(static_cast<uint32_t>(result));
    }
    JoinOutcome::GetInstance().AwaitAnswer();
    OnLetIn(conf);
}

// ---- Let in during a break, or while the servers were busy ----

void ConfJoin::TryToEnterLater() {
    constexpr uint32_t kPause = 3000;  // ms, in which the servers may tell by themselves
    const bool isInWaitingRoom = m_confJoinContext.joinResult.joinStatus == QVOSDK::JOIN_STATUS_WAITING_ROOM;
    if (!isInWaitingRoom && !m_nextTry.IsRunning()) return;
    m_attempts = {};
    m_attempts.NoteBegin();  // the answer to an earlier request may still come, and be a refusal
    m_nextTry.Start(kPause);
}

/// In the waiting room, this changes nothing and reports nothing, unless the answer lets the user in.
/// Repeated until there is an answer.
void ConfJoin::TryToEnter() {
    constexpr uint32_t kLongestWait = 30000;  // ms
    const QVOSDK::tagJoinStatusType joinStatus = m_confJoinContext.joinResult.joinStatus;
    const bool isFirstJoin = IsConfKnownBeforeJoin();
    if (!(IsWaitingToEnter(joinStatus) || isFirstJoin) || m_isAnswerDue) return;
    if (oko_confctrl_get_confctrl_status() != kLinkConnected) {
        m_nextTry.Start(kLongestWait);  // TryToEnterLater is called before, when the connection stands
        return;
    }
    if (m_isLetIn && m_unansweredTries && m_attempts.IsOver()) return EndWaiting(SDKERR_TIMEOUT);
    // This rejoin fails at once and ends the wait. Otherwise, a user who was let in during the sleep would
    // wait in vain.
    ConfReconnector& reconnector = ConfReconnector::GetInst();
    if (reconnector.HasSleptLong()) return reconnector.RejoinConfByReconnect(REJOIN_HEARTBEAT);
    if (joinStatus != QVOSDK::JOIN_STATUS_WAITING_ROOM) {
        const bool isGuest = joinStatus == QVOSDK::JOIN_STATUS_GUEST_WAITING;
        JoinAgain(isFirstJoin ? Occasion::FirstRequest
                  : isGuest   ? Occasion::GuestRetry
                              : Occasion::AudienceLetIn);
        return;
    }
    if (!m_isWaitingRoomObserved) ObserveWaitingRoom();
    if (!m_missingAnswers) m_sentToWaitingRoom = 0;
    GivenUpJoins::GetInstance().BeginJoin(m_confJoinContext.confHandle);
    if (const int result = AskToJoin(Occasion::WaitingRoomLetIn))
        return HandleRefusedTry(static_cast<uint32_t>(result));
    ++m_unansweredTries;
    m_nextTry.Start(kLongestWait);
}

/// A user who only waits to be let in goes on waiting in any case.
void ConfJoin::HandleRefusedTry(uint32_t result) {
    constexpr uint32_t kLongestPause = 30000;  // ms
    if (AskAgainLater(result)) return;
    if (m_isLetIn) return EndWaiting(result);
    if (!IsRefusalForGood(result)) m_nextTry.Start(kLongestPause);
}

/// Returns true if the answer to TryToEnter lets the user in. If a host has let the user in since, the
/// library has joined once more, and the first answer that lets the user in counts. If the servers keep the
/// user out twice, they do not list the user as waiting any more.
bool ConfJoin::TakeAnswerToTry(const OkoMsgData& msg, const tagCONFCTRL_S_SIGNATURE_INFO* answer) {
    m_nextTry.Stop();
    constexpr uint32_t kReasons[] = {SDKERR_SERVER_CONF_LOCKED, SDKERR_SERVER_CONF_FULL,
                                     SDKERR_SERVER_AUDIENCE_FULL, SDKERR_SERVER_REMOVED_BY_HOST};
    const bool isAccepted = msg.param2 == SDKERR_SUCCESS && answer;
    const bool isKeptOut = std::ranges::count(kReasons, msg.param2) != 0;
    const bool wasKeptOut = std::exchange(m_isKeptOut, isKeptOut);
    if (isAccepted) {
        ConfReconnector::GetInst().isConfDoubtful = true;
        ConfReconnector::GetInst().HandleReconnected();  // the servers have answered, so the break is over
    }
    if (isAccepted && answer->joinStatus != QVOSDK::JOIN_STATUS_WAITING_ROOM) {
        m_unansweredTries = 0;
        if (!m_isAnswerDue) Enter(true);
        m_isAnswerDue = true;
        return true;
    }
    if (--m_unansweredTries == 0) StopObservingWaitingRoom();
    LOG(Info) << "the user still waits: " << msg.param2;
    if (m_isAnswerDue) return false;
    std::string& selfUserId = m_confJoinContext.joinResult.selfUserId;
    if (msg.param2 == SDKERR_SERVER_NO_SUCH_CONF || (isKeptOut && wasKeptOut)) {
        EndWaiting(msg.param2);
    } else if (isKeptOut) {
        TryToEnterLater();
    } else if (!isAccepted) {
        HandleRefusedTry(msg.param2);
    } else {
        // This may be the answer to a request from before the user was let in.
        if (std::exchange(m_isLetIn, false)) TryToEnterLater();
        if (selfUserId == answer->selfUserId) return false;
        // The servers list the user anew.
        m_earlierUserIds.insert(std::exchange(selfUserId, answer->selfUserId));
        SubscribeWhileWaiting();
    }
    return false;
}

// ---- Nothing left to wait for ----

void ConfJoin::HandleConfctrlWebsocketFail(const OkoMsgData& msg) {
    LOG(Info) << "start";
    const bool isGuestWaiting = m_confJoinContext.joinResult.joinStatus == QVOSDK::JOIN_STATUS_GUEST_WAITING;
    if (msg.param1 != 0 && isGuestWaiting) EndWaiting(SDKERR_CONF_WEBSOCKET);
}

/// There is nothing left to wait for. The wait was reported as a success, so this is reported as the end of a
/// conference.
void ConfJoin::EndWaiting(uint32_t result) {
    JoinOutcome::GetInstance().TakeSuccess();
    IConfFactory& factory = *GetConfFactory();
    tagQvoConfEndInfo endInfo{};
    factory.GetConfEndInfo(&endInfo);
    factory.LeaveConfEx(QVO_LEAVE_CONF_ENDED_LOCALLY, result);
    CallbackToQvosdkHelper::OnConfEndedNotify(static_cast<int>(result), "", &endInfo);
}
