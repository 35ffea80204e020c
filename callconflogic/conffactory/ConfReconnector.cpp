// Rejoining a conference: when, how often, and with what result.

#include "conffactory/ConfReconnector.h"

#include <algorithm>

#include "confctrl/CallConfController.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/OfflineJoin.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/server_operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/BreakoutConfs.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "qvo/capi/join_notify_records.h"
#include "qvo/notifications.h"
#include "qvo/private_records.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConfEventNotifier.h"
#include "told/UIDispatcher.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/ResultCodes.h"

namespace {

// If the conference ends within this time after a break, the break counts as the cause. In milliseconds.
constexpr uint64_t kEndAfterReconnected = 30000;
constexpr uint64_t kEndWhileReconnecting = 120000;

/// Whether there is a reason to keep the user out that will hardly pass. Then many attempts would not help.
bool IsKeptOut(int result) {
    return result == SDKERR_E2EE_SELF_TEST || IsRefusalForGood(static_cast<uint32_t>(result));
}

}  // namespace

const MsgRow<ConfReconnector> ConfReconnector::kRows[] = {
    {NOTIFY_RECONNECT_REJOIN_CONF, &ConfReconnector::OnRejoinMsg},
    {CONFCTRL_E_EVT_HEART_HANGUP, &ConfReconnector::OnHeartHangup},
};

ConfReconnector& ConfReconnector::GetInst() {
    return GetConfFactory()->Reconnector();
}

ConfReconnector::ConfReconnector(StayWishes& wishes)
    : m_wishes(wishes),
      m_everySecond("ConfReconnector::EverySecond", [this] { EverySecond(); }),
      m_timeToReopen("ConfReconnector::KeepSpeakerClosed", [] { KeepSpeakerClosed(); }),
      m_silence("ConfReconnector::HandleLongSilence", [this] { HandleLongSilence(); }),
      m_rejoinDelayTimer("ConfReconnector::ConfReconnector",
                         [this] {
                             LOG(Info) << "delayed rejoinType: " << m_delayedType;
                             MsgCenter::Post(NOTIFY_RECONNECT_REJOIN_CONF,
                                             static_cast<uint32_t>(m_delayedType));
                         }),
      m_roomRejoinTimer("ConfReconnector::NMXMediaLeaveRoom", [this] { NMXMediaRejoinFailed(); }),
      m_messages(*this, kRows) {}

void ConfReconnector::Close() {
    StopLooking();
    m_timeToReopen.Stop();
    m_silence.Stop();
    m_rejoinDelayTimer.Stop();
    m_roomRejoinTimer.Stop();
    m_messages.Close();
}

/// The servers do not get the heartbeat any more. Nothing is done during a join, which ends by itself, or for
/// a ringing call. A user in the waiting room keeps the place there, because the next join may be refused for
/// a while. Without the place, a host could not let the user in, and a lock would keep the user out. The
/// library only rejoins if the servers tell that they have dropped the user.
void ConfReconnector::OnHeartHangup(const OkoMsgData& msg) {
    IConfFactory& factory = *GetConfFactory();
    const bool isInConf = factory.HasConfOrJoin() && MayBeAbout(msg, factory.GetConfHandle()) &&
                          GetConfFactory()->Now() != ConfFactory::Where::Called;
    if (!isInConf || JoinOutcome::GetInstance().IsOutcomeDue()) {
        LOG(Info) << "not in conf";
        return;
    }
    if (!factory.GetConfObject() && factory.GetJoinStatus() == QVOSDK::JOIN_STATUS_WAITING_ROOM) {
        NoteBreak();
        GetConfFactory()->SubscribeAgain();
        return;
    }
    RejoinConfByReconnect(REJOIN_HEARTBEAT);
}

/// If the user has joined anew since the break, the broken connection does not matter any more.
void ConfReconnector::OnRejoinMsg(const OkoMsgData& msg) {
    const bool hasMovedOn = !m_isRejoinConf && GetConfFactory()->IsJoinUnanswered();
    if (std::exchange(m_isRejoinAsked, false) && !hasMovedOn)
        RejoinConfByReconnectAsync(static_cast<RejoinType>(msg.param1));
}

// ---- Whether the connection is broken ----

void ConfReconnector::NotifyReconnectStatusForConf(tagQvoReconnectStatusType status,
                                                   tagQvoConfNetBreakReason reason) {
    LOG(Info) << "reconnectStatusType = " << status
              << ", m_reconnectInfo.reconnectedStatus = " << m_reconnectInfo.reconnectedStatus
              << ", breakReason = " << reason;
    if (status == QVO_RECONNECT_STATUS_RECONNECTING) {
        LOG(Info) << "start reconnect ";
        SaveRejoinConfParam();
        if (ConfJoin::IsWaitingToEnter(GetConfFactory()->GetJoinStatus())) NoteBreak();
        if (IConference* conf = GetConfFactory()->GetConfObject()) {
            UtEventNotify::AddUtEventRecallByNetworkChange(conf->GetConfDetail().confStatus.confId,
                                                           static_cast<int32_t>(status), reason);
        }
    } else if (status == QVO_RECONNECT_STATUS_RECONNECTED &&
               m_reconnectInfo.reconnectedStatus == QVO_RECONNECT_STATUS_RECONNECTING) {
        LOG(Info) << "reconnect success";
        m_reconnectInfo.reconnectedStatus = status;
        m_reconnectInfo.reconnectChangeTime = VESK_GetSysRunTimeEx();
    } else if (status == QVO_RECONNECT_STATUS_INIT && !m_isRejoinConf) {  // a rejoin needs the values
        LOG(Info) << "reconnect init";
        m_reconnectInfo = {};
        m_wishes.ForgetShare();
    } else {
        LOG(Info) << "error status";
    }
}

bool ConfReconnector::IsEndOfBreak() const {
    const tagQvoReconnectStatusType status = m_reconnectInfo.reconnectedStatus;
    const uint64_t elapsed = VESK_GetSysRunTimeEx() - m_reconnectInfo.reconnectChangeTime;
    return (status == QVO_RECONNECT_STATUS_RECONNECTED && elapsed < kEndAfterReconnected) ||
           (status == QVO_RECONNECT_STATUS_RECONNECTING && elapsed < kEndWhileReconnecting);
}

bool ConfReconnector::NeedRejoinByReconnect(const tagQvoConfEndInfo& endInfo) {
    const uint64_t now = VESK_GetSysRunTimeEx();
    const tagQvoReconnectStatusType status = m_reconnectInfo.reconnectedStatus;
    LOG(Info) << "m_reconnectInfo.reconnectedStatus = " << status
              << ", m_reconnectInfo.reconnectChangeTime = " << m_reconnectInfo.reconnectChangeTime
              << ", confEndInfo.reason = " << endInfo.returnDesc
              << ", confEndInfo.result = " << endInfo.result << ", curTime = " << now;
    if (!endInfo.returnDesc[0] && endInfo.result == 0 && m_reconnectInfo.rejoinParam->confId[0]) {
        if (m_isRejoinConf || IsEndOfBreak()) {
            LOG(Info) << "need rejoin by reconnect";
            return true;
        }
    }
    LOG(Info) << "no need rejoin by reconnect";
    return false;
}

// ---- Whether a rejoin can succeed ----

tagSDKERR ConfReconnector::ObstacleToRejoin() {
    if (oko_confctrl_get_confctrl_status() != kLinkConnected) return SDKERR_CONF_WEBSOCKET;
    const ConfInfoRecord* conf = CurrentConf();
    const bool isLockFinal = s_areLocksFinal || GetInst().m_isLockFinal;
    return conf && conf->confStatus.isLocked && isLockFinal ? SDKERR_SERVER_CONF_LOCKED : SDKERR_SUCCESS;
}

void ConfReconnector::NoteRefusal(int result) {
    if (IsBreakoutOver(result)) return;
    if (IsKeptOut(result) || result == SDKERR_MEDIA_UNREACHABLE) m_refusal = result;
    if (!IsKeptOut(result)) {
        m_keptOutSince = 0;
    } else if (!m_keptOutSince) {
        m_keptOutSince = m_attempts.Count();
    }
    if (result != SDKERR_SERVER_CONF_LOCKED) return;
    m_isLockFinal = true;
    // A lock also keeps out a user who has only waited to be let in, or has only watched the live stream.
    // That says nothing about other conferences.
    const ConfInfoRecord* conf = CurrentConf();
    const bool wasViewer =
        conf ? conf->isLiveWebinarAudience : m_reconnectInfo.rejoinParam->isLiveWebinarAudience;
    const bool hasOnlyWaited = !conf && m_isFromWaitingRoom;
    if (!wasViewer && !hasOnlyWaited) s_areLocksFinal = true;
}

/// A new running mode also waits for missing media, because without them the user could not come back. If
/// they stay away, a rejoin for that reason brings the mode along.
bool ConfReconnector::MustWait(RejoinType type) const {
    // Packets are counted every five seconds, and the first count in a break may have some from before it.
    constexpr uint64_t kTimeToNoticeBreak = 11000;
    const ConfInfoRecord* conf = CurrentConf();
    const bool isInMediaRoom = conf && conf->m_joinRoomTime != 0;
    const bool mayBeMissing =
        areMediaMissing || !m_dueRejoin || VESK_GetSysRunTimeEx() - m_dueSince < kTimeToNoticeBreak;
    const bool areMediaAwaited = type == REJOIN_RUNNING_MODE && isInMediaRoom && mayBeMissing;
    return areMediaAwaited || ObstacleToRejoin() != SDKERR_SUCCESS;
}

void ConfReconnector::RejoinWhenPossible(RejoinType type) {
    if (type == REJOIN_RUNNING_MODE && m_dueRejoin) {
        // There are two modes, so the servers know this one. Another rejoin brings the mode along.
        if (m_dueRejoin == REJOIN_RUNNING_MODE) m_dueRejoin.reset();
        return;
    }
    if (MustWait(type)) {
        LOG(Warn) << "the rejoin has to wait: " << ObstacleToRejoin()
                  << ", areMediaMissing: " << areMediaMissing;
        m_dueRejoin = type;
        m_dueSince = VESK_GetSysRunTimeEx();
        return;
    }
    m_dueRejoin.reset();
    RejoinConfByReconnect(type);
}

void ConfReconnector::EverySecond() {
    CheckSleep();
    ConfInfoRecord* conf = CurrentConf();
    const bool isJoining = m_isRejoinConf || m_isRejoinAsked || JoinOutcome::GetInstance().IsOutcomeDue();
    if (!m_dueRejoin || isJoining || !conf) return;
    if (m_dueRejoin == REJOIN_HEARTBEAT && !MaySpeak()) {
        // A host had let a viewer of the live stream speak, and has taken that back. The user goes on
        // watching.
        m_dueRejoin.reset();
        conf->isLiveWebinarAudience = 1;
    }
    if (!m_dueRejoin || MustWait(*m_dueRejoin)) return;
    RejoinConfByReconnect(*std::exchange(m_dueRejoin, std::nullopt));
}

// ---- An attempt ----

void ConfReconnector::RejoinConfByReconnect(RejoinType type) {
    // Otherwise all clients of a conference would rejoin at once.
    constexpr uint32_t kLongestDelay = 5000;  // ms
    const bool areMediaLost = type == REJOIN_NO_STREAM || type == REJOIN_MEDIA_LOST;
    BeginAttempt(type, areMediaLost ? VESK_Random() % kLongestDelay : 0);
}

void ConfReconnector::BeginAttempt(RejoinType type, uint32_t delay) {
    LOG(Info) << "send msg: NOTIFY_RECONNECT_REJOIN_CONF, " << type
              << "m_rejoinCount: " << m_attempts.Count();
    m_isRejoinAsked = true;
    m_isTimeOver = m_attempts.IsOver();
    m_rejoinDelayTimer.Stop();
    if (delay) {
        LOG(Info) << "delay=" << delay;
        m_delayedType = type;
        if (m_rejoinDelayTimer.Start(delay)) return;
    }
    MsgCenter::Post(NOTIFY_RECONNECT_REJOIN_CONF, static_cast<uint32_t>(type));
}

void ConfReconnector::RejoinConfByReconnectAsync(RejoinType type) {
    constexpr uint32_t kReasonBreak = 9;
    constexpr uint32_t kReasonRunningMode = 25;
    LOG(Info) << "recv msg: NOTIFY_RECONNECT_REJOIN_CONF, " << type;
    LookForSleep();
    Tell(&QVOSDK::IQvoConfMgrNotifyCallback::OnStartReconnectNotify,
         type == REJOIN_RUNNING_MODE ? kReasonRunningMode : kReasonBreak);
    ConfEventNotifier::NotifyRejoin();
    m_roomRejoinTimer.Stop();  // the whole conference is rejoined, and not only the room
    m_isLeavingRoom = false;
    m_wishes.hand.RestoreLater(m_wishes.hand.IsKeptRaised());
    UpdateRejoinParam();
    const bool hasConfId = *m_reconnectInfo.rejoinParam->confId != '\0';
    if (!hasConfId) LOG(Error) << "rejoin failed cause no data again";
    if (!hasConfId || m_isTimeOver || HasSleptLong()) return ReJoinFailedByReconnect(false);
    if (type != REJOIN_ROOM_FAILED) m_rejoinType = type;
    SaveLocalRecordInfo();
    m_attempts.NoteBegin();
    if (m_refusal == SDKERR_MEDIA_UNREACHABLE) m_refusal = 0;  // that was true for the attempt before
    if (m_reconnectInfo.isBreakoutSubConf) return RejoinBreakoutConf();

    LOG(Info) << "rejoin conf, rejoinType: " << type;
    m_isRejoinConf = true;
    m_reconnectInfo.rejoinParam->isReconnectJoin = 1;
    if (const uint32_t confHandle = GetConfFactory()->GetConfHandle()) m_lastConfHandle = confHandle;
    LeaveByRejoin();

    HandleRefusal(JoinAgain());
}

/// Tries again after a refusal, unless the join has failed already and that was handled.
void ConfReconnector::HandleRefusal(tagSDKERR result) {
    if (result && m_isRejoinConf && !m_isRejoinAsked) ReJoinFailedByReconnect(true);
}

/// Updates the parameters of the next attempt. If the user has been inside the conference, its present values
/// are used. If the conference was only being rejoined, the stored values are better. Without a conference
/// object, there are only the parameters of the join.
void ConfReconnector::UpdateRejoinParam() {
    tagQvoOneKeyEnterConfParamEx& rejoinParam = *m_reconnectInfo.rejoinParam;
    IConference* conf = GetConfFactory()->GetConfObject();
    const bool isInWaitingRoom = !conf && ConfJoin::IsWaitingToEnter(GetConfFactory()->GetJoinStatus());
    if (conf || isInWaitingRoom) m_isFromWaitingRoom = isInWaitingRoom;  // otherwise, an attempt has failed
    // The last wish counts, even if no list of participants has shown it yet.
    const std::optional<bool> hand = m_wishes.hand.wanted;
    if (hand && !isInWaitingRoom) m_wishes.hand.RestoreLater(*hand);
    if (!conf) {
        // While the user waits, the last join counts, and not the role that the user had inside before a
        // break.
        if (isInWaitingRoom || !*rejoinParam.confId) GetConfFactory()->CopyJoin(rejoinParam);
        if (isInWaitingRoom) m_reconnectInfo.isBreakoutSubConf = 0;  // that was true for an earlier break
        return;
    }
    // The user left the live stream to raise a hand, and the connection broke before the join was through.
    const bool hasLeftStream = conf->SetJoinResultFlag(false);
    if (hasLeftStream && hand == true)
        MsgCenter::NotifyUI(UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT, SDKERR_SUCCESS, 1);
    const ConfInfoRecord& detail = conf->GetConfDetail();
    const std::string_view id = detail.confStatus.confId;
    const bool isOnlyRejoining = id.empty() || (id == rejoinParam.confId && !detail.m_hasRecvPartInfo);
    if (*rejoinParam.confId && isOnlyRejoining) return;
    SaveRejoinConfParam();
    if (!hand) m_wishes.hand.RestoreLater(detail.m_selfInfo.isHandup != 0);
}

void ConfReconnector::AwaitList() {
    // A missing list of participants is asked for again after 10 seconds, and the library rejoins after 20.
    constexpr uint32_t kLongestSilence = 15000;  // ms
    if (IsConfUnconfirmed()) m_silence.StartRepeating(kLongestSilence);
}

void ConfReconnector::NoteInside() {
    constexpr uint32_t kTimeToReopen = 2000;  // ms
    LookForSleep();
    AwaitList();
    m_timeToReopen.Start(kTimeToReopen);
    const bool isWaiting = !GetConfFactory()->GetConfObject();
    if (!isWaiting) m_awaitedConf.reset();
    m_dueRejoin.reset();  // this join has brought what was due
    m_rejoinDelayTimer.Stop();
    m_isRejoinAsked = false;
    m_lastConfHandle = 0;
    m_refusal = 0;
    m_keptOutSince = 0;
    if (!m_isRejoinConf) m_attempts = {};  // the user has come inside before the next attempt began
    // The connection has broken during the join, when there was no conference yet that could be rejoined.
    if (oko_confctrl_get_confctrl_status() == kLinkReconnecting)
        NotifyReconnectStatusForConf(QVO_RECONNECT_STATUS_RECONNECTING, BREAK_WEBSOCKET);
}

void ConfReconnector::LookForSleep() {
    if (m_everySecond.IsRunning()) return CheckSleep();
    m_sleep.Start();
    m_everySecond.StartRepeating(1000);
}

void ConfReconnector::StopLooking() {
    m_everySecond.Stop();
    m_sleep.Stop();
}

/// A user who was on air when the computer fell asleep, or is on the way into a conference, does not expect
/// to be seen and heard after a sleep that is longer than the breaks that the library gets over.
void ConfReconnector::CheckSleep() {
    if (m_everySecond.IsRunning() && m_sleep.HasSlept()) GoOffAir();
}

/// Closes microphone and camera, and ends the user's share. Nothing opens them again but the user.
void ConfReconnector::GoOffAir() const {
    LOG(Warn) << "closes microphone, camera and share";
    DeviceManager& devices = DeviceManager::GetInstance();
    GetConfFactory()->ForgetDevicesOfMainConf();
    devices.m_devicesToReopen.ofSpeaker = {};
    // The user may have asked for a breakout conference with open devices just before.
    devices.m_micDetail.isSwitched = devices.m_camDetail.isSwitched = true;
    m_wishes.isMicOpenedByUser = false;
    // Until the conference is found, only the request to join knows which devices are to open.
    ConfFactory& factory = *GetConfFactory();
    const bool isOnlyAsked = factory.Now() == ConfFactory::Where::Joining && !factory.HasConfOrJoin();
    if (isOnlyAsked || devices.m_micDetail.IsToStayOpen() || devices.m_devicesToReopen.HasMic())
        CallConfController::GetInstance().MuteSelf(1, 0);
    if (isOnlyAsked || devices.m_camDetail.IsToStayOpen()) {
        if (CallConfController::AreDeviceChangesDeferred()) {
            devices.m_camDetail.status = kDeviceClosed;
        } else {
            devices.OpenCamera(kDeviceClosed, true);
        }
        MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_STATE, QVO_DEVICE_CAMERA,
                            devices.m_camDetail.StateForApplication());
    }
    IConference::StopOwnShares();
}

void ConfReconnector::LeaveByRejoin() {
    IConfFactory& factory = *GetConfFactory();
    if (!factory.HasConfOrJoin()) return;
    LOG(Info) << "leave conf by rejoin";
    factory.LeaveConfEx(QVO_LEAVE_CONF_TO_REJOIN, 0);
}

tagSDKERR ConfReconnector::JoinAgain() {
    UtEventNotify::StartJoinConfTiming(UT_JOIN_RECONNECT);
    DeviceManager& devices = DeviceManager::GetInstance();
    devices.CloseCameraToSave();
    if (!m_wishes.name.empty()) SetCfgText(CFG_SELF_NAME, m_wishes.name.c_str());
    tagQvoOneKeyEnterConfParamEx& rejoinParam = *m_reconnectInfo.rejoinParam;
    rejoinParam.advanceSet.isOpenCam = devices.m_camDetail.IsToStayOpen();
    rejoinParam.advanceSet.isOpenMic = devices.m_micDetail.IsToStayOpen();
    rejoinParam.advanceSet.isOpenSpk = devices.m_spkDetail.IsOpen();
    OfflineJoin& offlineJoin = OfflineJoin::GetInstance();
    if (!GetConfFactory()->GetIsOfflineJoinConf() ||
        !offlineJoin.GetIsOfflineJoinConf(rejoinParam.confId, m_reconnectInfo.vmrConfId)) {
        CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::OneKey;
        UtEventNotify::SetConfId(rejoinParam.confId);
        return GetConfFactory()->EnterConfOneKey(&rejoinParam);
    }
    JoinConfParam joinParam;
    COPY_FIELDS(joinParam, rejoinParam, confId, isVideoConf, confServerType, inviteMode, isReconnectJoin);
    joinParam.projectionRole = rejoinParam.advanceSet.projectionRole;
    joinParam.confPassword = SecretText(copying::TextOf(rejoinParam.confPwd));
    joinParam.vmrConfId = m_reconnectInfo.vmrConfId;
    return JoinOutcome::GetInstance().EndIfRefused(
        offlineJoin.StartNormalOfflineJoin(joinParam, rejoinParam.advanceSet), false);
}

void ConfReconnector::RejoinBreakoutConf() {
    m_isRejoinConf = true;
    tagQvoOneKeyEnterConfParamEx& rejoinParam = *m_reconnectInfo.rejoinParam;
    rejoinParam.isReconnectJoin = 1;
    GetConfFactory()->ResetConfForRejoin();
    UtEventNotify::StartJoinConfTiming(UT_JOIN_RECONNECT);
    const SecretText confPwd(copying::TextOf(rejoinParam.confPwd));
    HandleRefusal(GetConfFactory()->EnterBreakoutConfOneKey(rejoinParam.confId, confPwd, false, true));
}

void ConfReconnector::TurnToMainConf() {
    const std::string mainConfId = BreakoutConfs::GetMainConfId();
    if (!m_isRejoinConf || !m_reconnectInfo.isBreakoutSubConf || mainConfId.empty()) return;
    tagQvoOneKeyEnterConfParamEx& rejoinParam = *m_reconnectInfo.rejoinParam;
    CopyText(rejoinParam.confId, mainConfId);
    CopyText(rejoinParam.confPwd, GetConfFactory()->MainConfPwd().view());
    rejoinParam.advanceSet.joinType = kReturnToMain;  // lets the user in even if the conference is locked
    GetConfFactory()->CloseDevicesOpenedForBreakout();
    GiveUpShare();  // the share was for the breakout conference
    m_reconnectInfo.isBreakoutSubConf = 0;
    // The value of the breakout conference does not count in the main one.
    m_reconnectInfo.wereAllMuted = true;
    m_reconnectInfo.vmrConfId.clear();
    m_attempts = {};
    noStreamCount = 0;
}

// ---- The result of an attempt ----

/// Whether only a breakout conference is over. TurnToMainConf has just chosen the main one for the next
/// attempt.
bool ConfReconnector::IsBreakoutOver(int result) const {
    return result == SDKERR_SERVER_NO_SUCH_CONF && m_attempts.Count() == 0;
}

bool ConfReconnector::WillTryAgain(int result) const {
    constexpr uint32_t kMostRefusals = 3;
    const bool isConfOver = result == SDKERR_SERVER_NO_SUCH_CONF && !IsBreakoutOver(result);
    // A host may have locked the conference while the user, who waited to be let in, was not listed.
    const bool isWaitPossible = result == SDKERR_SERVER_CONF_LOCKED && m_isFromWaitingRoom;
    const bool isRefusedForGood = IsKeptOut(result) && !isWaitPossible && m_keptOutSince != 0 &&
                                  m_attempts.Count() - m_keptOutSince + 1 >= kMostRefusals;
    return m_isRejoinConf && !isConfOver && !isRefusedForGood && !m_attempts.IsOver();
}

bool ConfReconnector::HandleRoomRefused(int result) {
    ConfFactory& factory = *GetConfFactory();
    m_lastConfHandle = factory.GetConfHandle();
    // With these results, the library has not asked the engine: there is none, or it cannot encrypt.
    const bool canAskAgain = result != SDKERR_FAILED && result != SDKERR_E2EE_SELF_TEST;
    if (!m_isRejoinConf) {
        if (factory.ReturnToLiveWebinar(result) || factory.ReturnFromBreakout(result)) return true;
        // After a break, the servers may have let the user in and then removed the user.
        if (HasMoved(factory.GetJoinStatus()) || IsEndOfBreak()) return RejoinAfterFailedMove();
        return canAskAgain && JoinOutcome::GetInstance().IsConfKnown() &&
               (factory.AskForRoomAgain() || RejoinAfterFailedMove());
    }
    if (m_rejoinType == REJOIN_MEDIA_ROOM) {
        NMXMediaRejoinFailed();
        return true;
    }
    NoteRefusal(result);
    if (canAskAgain && factory.AskForRoomAgain()) return true;
    JoinOutcome::GetInstance().Fail(result);
    if (m_isRejoinConf) GetConfFactory()->LeaveConfEx(QVO_LEAVE_CONF_TO_REJOIN, 0);
    return true;
}

bool ConfReconnector::RejoinAfterFailedMove() {
    const ConfFactory& factory = *GetConfFactory();
    if (m_isRejoinConf || !JoinOutcome::GetInstance().IsConfKnown()) return false;
    WipedRecord<tagQvoOneKeyEnterConfParamEx> joinParam;
    factory.CopyJoin(*joinParam);
    const bool isFirstJoin = GetConfFactory()->GetJoinStatus() == QVOSDK::JOIN_STATUS_NONE;
    if (isFirstJoin && joinParam->advanceSet.joinType != kReturnToMain) return false;
    ClearReconnectInfo();  // drops the values of the breakout conference
    SaveRejoinConfParam();
    factory.CopyJoin(*m_reconnectInfo.rejoinParam);  // the conference object may not know its id yet
    m_isRejoinConf = true;                           // an answer that is still due is not awaited any more
    RejoinConfByReconnect(REJOIN_HEARTBEAT);
    return true;
}

bool ConfReconnector::RejoinAgain() {
    if (!m_reconnectInfo.isReconnectJoin || m_lastAttempts.IsOver()) return false;
    LOG(Warn) << "lost again after rejoin " << m_lastAttempts.Count();
    m_attempts = m_lastAttempts;
    BeginAttempt(m_rejoinType, m_attempts.PauseBeforeNext().value_or(0));
    return true;
}

void ConfReconnector::ReJoinFailedByReconnect(bool retry) {
    LOG(Info) << "ReJoinFailedByReconnect";
    UtEventNotify::AddUtEventRejoinConfByReconnect(m_reconnectInfo.rejoinParam->confId, false, m_rejoinType,
                                                   static_cast<int32_t>(m_attempts.Count()));
    if (retry && WillTryAgain(m_refusal)) {
        LOG(Info) << "rejoin count: " << m_attempts.Count();
        return BeginAttempt(m_rejoinType, m_attempts.PauseBeforeNext().value_or(0));
    }
    LOG(Error) << "rejoin count more than retryCount, end conf, retryCount:" << m_attempts.Count()
               << ", rejoinType:" << m_rejoinType;
    EndRejoin();
}

/// No attempt has succeeded, so the user leaves the conference.
void ConfReconnector::EndRejoin() {
    const bool isMediaRoom = m_rejoinType == REJOIN_MEDIA_ROOM;
    const tagSDKERR refusal = m_refusal ? static_cast<tagSDKERR>(m_refusal) : tagSDKERR{SDKERR_REJOIN};
    const tagSDKERR result = isMediaRoom ? tagSDKERR{SDKERR_REJOIN_AFTER_BREAK} : refusal;
    const auto leaveMode = isMediaRoom ? QVO_LEAVE_CONF_ROOM_REJOIN_FAILED : QVO_LEAVE_CONF_REJOIN_FAILED;
    m_isRejoinConf = false;
    m_attempts = {};
    if (!GetConfFactory()->HasConfOrJoin()) ReportLeave(leaveMode, 0);
    if (m_refusal == SDKERR_SERVER_NO_SUCH_CONF) return GetConfFactory()->HandleConfOver();
    GetConfFactory()->LeaveAndTell(leaveMode, result);
}

void ConfReconnector::ReportLeave(int32_t leaveMode, int32_t result) const {
    const tagQvoOneKeyEnterConfParamEx& rejoinParam = *m_reconnectInfo.rejoinParam;
    UtEventNotify::AddUtEventLeaveConf(rejoinParam.confId, leaveMode, rejoinParam.confServerType, result);
}

/// The user was in the waiting room, and may be in the next conference with the same id now, where the user
/// does not expect to be seen and heard: the servers name another start or, after a break, another media
/// room, or the user is inside after a rejoin although no host has let the user in. Servers that name no
/// start leave this open after a break.
///
/// After a rejoin, a list of participants tells whether this is still the same conference. If the connection
/// broke before the first list, only the start can tell that.
void ConfReconnector::HandleEntry(const ConfMarks& conf) {
    const bool hasWaited = CallbackToQvosdkHelper::GetJoinStatus() == QVOSDK::JOIN_STATUS_WAITING_ROOM;
    const bool hasBeenInside = GetConfFactory()->HasBeenInside();
    isEntryOfRejoin = m_isRejoinConf;
    const bool isLetIn = !m_isRejoinConf || !hasWaited || hasBeenInside;
    const auto isSame = [&](const ConfMarks& awaited) {
        if (conf.startTime != awaited.startTime) return false;
        if (!isConfDoubtful) return true;  // without a break, the end would have been reported
        const bool areRoomsKnown = !conf.roomId.empty() && !awaited.roomId.empty();
        return !conf.startTime.empty() && !(areRoomsKnown && conf.roomId != awaited.roomId);
    };
    const bool isAwaited = !m_awaitedConf || isSame(*m_awaitedConf);
    if (m_awaitedConf && hasBeenInside) isConfDoubtful = true;  // the list will tell
    const auto entered = std::exchange(m_enteredStart, conf.startTime);
    const bool isUnlisted = m_isRejoinConf && !hasListCome && entered;
    const bool isOther = isUnlisted && (conf.startTime.empty() || conf.startTime != *entered);
    if (isLetIn && isAwaited && !isOther) return;
    LOG(Warn) << "inside without having been let in, or in another conference";
    m_wishes.isMicOpenedByUser = false;
    CallConfController::KeepDeviceWish(QVO_DEVICE_MIC, false);
    CallConfController::KeepDeviceWish(QVO_DEVICE_CAMERA, false);
}

/// The devices are shown as the user wants them, but nothing is sent. They really close now, so that the user
/// is not heard and seen all of a sudden when a list comes much later. If lists have come and none names a
/// uuid, the user may open the devices at once. Otherwise they open with the list, if the user wants that.
void ConfReconnector::HandleLongSilence() {
    if (!IsConfUnconfirmed()) return m_silence.Stop();
    GoOffAir();
    if (!CurrentConf()->m_hasRecvPartInfo) return;
    isConfDoubtful = false;
    // Otherwise the videos would only come back with a further list.
    CurrentConference()->GetConfMemMgr()->RestoreWishes();
}

/// With each join, the application is told that the devices of the audience are closed. After a moment, the
/// user does not expect any more that they open without a click. If another join runs, the time begins anew
/// after it.
void ConfReconnector::KeepSpeakerClosed() {
    if (!JoinOutcome::GetInstance().IsOutcomeDue()) GetDevices().m_devicesToReopen.ofSpeaker = {};
}

void ConfReconnector::HandleConfirmed() {
    m_silence.Stop();
    DeviceManager::GetInstance().ReConfig();
}

void ConfReconnector::RejoinSuccessByReconnect() {
    constexpr uint32_t kReasonRejoined = 8;
    LOG(Info) << "RejoinSuccessByReconnect, hasLocalRecordPrivildge: "
              << m_reconnectInfo.hasLocalRecordPrivildge;
    UtEventNotify::AddUtEventRejoinConfByReconnect(m_reconnectInfo.rejoinParam->confId, true, m_rejoinType,
                                                   static_cast<int32_t>(m_attempts.Count()));
    // A waiting user cannot record. If a list of participants has come already, it has told whether the user
    // may record.
    IConference* conf = GetConfFactory()->GetConfObject();
    if (conf && !conf->GetConfDetail().m_hasRecvPartInfo) {
        CallbackToQvosdkHelper::RestoreSelfLocalRecordPermission(m_reconnectInfo.hasLocalRecordPrivildge);
    }
    Tell(&QVOSDK::IQvoConfMgrNotifyCallback::OnReconnectSuccessNotify, kReasonRejoined);
    GivenUpJoins::GetInstance().NoteRejoined();
    m_isRejoinConf = false;
    m_lastAttempts = std::exchange(m_attempts, {});
}

// ---- What a rejoin needs ----

void ConfReconnector::NoteBreak() {
    m_reconnectInfo.reconnectedStatus = QVO_RECONNECT_STATUS_RECONNECTING;
    m_reconnectInfo.reconnectChangeTime = VESK_GetSysRunTimeEx();
}

void ConfReconnector::SaveRejoinConfParam() {
    IConference* conf = GetConfFactory()->GetConfObject();
    if (!conf) {
        LOG(Info) << "not in conf, no need reconnect for conf";
        return;
    }
    const ConfInfoRecord& detail = conf->GetConfDetail();
    const ConfStatus& status = detail.confStatus;
    NoteBreak();
    // A breakout conference is being rejoined, and its values are stored already.
    if (IsRejoiningConf() && !*status.confId) return;
    m_reconnectInfo.isBreakoutSubConf = detail.IsBreakoutSubConf();
    m_reconnectInfo.vmrConfId = detail.vmrConfId;
    if (detail.m_hasRecvPartInfo) m_reconnectInfo.wereAllMuted = status.isAllMuted != 0;
    m_reconnectInfo.wasAudience = status.confRole == QVOSDK::CONF_ROLE_AUDIENCE;

    tagQvoOneKeyEnterConfParamEx& rejoinParam = *m_reconnectInfo.rejoinParam;
    CopyText(rejoinParam.confId, status.confId);
    CopyText(rejoinParam.accessNum, detail.joinText);
    CopyText(rejoinParam.confPwd, ConfFactory::PresentPassword(detail));
    rejoinParam.confServerType = static_cast<int32_t>(detail.m_confServerType);
    rejoinParam.isVideoConf = PublicUtil::IsVideoMediaType(static_cast<uint8_t>(status.mediaType));
    // The user may have asked to leave the live stream for the conference, without an answer yet.
    rejoinParam.isLiveWebinarAudience = detail.isLiveWebinarAudience && GetConfFactory()->Get3LWebinar();
    rejoinParam.advanceSet.projectionRole =
        static_cast<tagQvoProjectionRole>(detail.m_selfInfo.projectionRole);
    LOG(Info) << "m_reconnectInfo.reconnectChangeTime = " << m_reconnectInfo.reconnectChangeTime
              << ", m_reconnectInfo.isOpenSubtitle = " << m_wishes.hasSubtitles
              << ", pConf->GetConfDetail().m_selfInfo.projectionRole = " << detail.m_selfInfo.projectionRole;
}

// ---- Forgetting ----

void ConfReconnector::ClearReconnectInfo() {
    LOG(Info) << "clear reconnector info";
    m_reconnectInfo = {};
    m_isRejoinConf = false;
    m_attempts = {};
    m_rejoinType = REJOIN_ROOM_FAILED;
    m_roomRejoinTimer.Stop();
    m_isLeavingRoom = false;
}

void ConfReconnector::GiveUpMediaRoom() {
    // The delayed rejoin was for media that did not arrive there.
    if (m_rejoinDelayTimer.IsRunning()) m_isRejoinAsked = false;
    m_rejoinDelayTimer.Stop();
    noStreamCount = 0;
    GiveUpShare();
    isRestoreDue = false;
    if (IsRejoiningMediaRoom()) ClearReconnectInfo();
}
