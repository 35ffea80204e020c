#include "conffactory/ConfFactory.h"

#include <algorithm>
#include <utility>

#include "people/KeyLogName.h"

#include "assistant/DigitalHumanMgr.h"
#include "confctrl/DetectUtils.h"
#include "confctrl/IConference.h"
#include "confctrl/record/LocalRecorder.h"
#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/ConfPair.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/OfflineJoin.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/CpuDetect.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/ConfRequests.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "people/BreakoutConfs.h"
#include "people/CurrentConf.h"
#include "people/P2PConfRecord.h"
#include "qvo/login_events.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

/// Closes an object and returns it. The caller frees it by Retire, because one of its methods may be running.
template <class T>
std::unique_ptr<T> Closed(std::unique_ptr<T>& object) {
    std::unique_ptr<T> old = std::move(object);
    if (old) old->Close();
    return old;
}

/// Tells the login and the libraries below.
void TellWhetherBusy(bool isBusy) {
    ConfRequests::GetInstance().SetInConf(isBusy);
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_IN_CONF_OR_JOINING, isBusy, 0, nullptr, 0,
                                              TaskOrder::First);
    OkoSetGlobalInt32Cfg(CFG_IS_IN_CONF_OR_JOIN_PROCESS, isBusy);
    LOG(Info) << "is in a conference or on the way: " << isBusy;
}

}  // namespace

ConfFactory* GetConfFactory() {
    static auto* const factory = new ConfFactory;
    return factory;
}

ConfFactory::ConfFactory() : m_confPair(std::make_unique<ConfPair>()) {
    ConfOwner::Set(*this);
    DigitalHumanMgr::GetInstance();  // created now, because it observes messages from the start
}

ConfFactory::~ConfFactory() = default;

const MsgRow<ConfFactory> ConfFactory::kMessages[] = {
    {CONFCTRL_E_EVT_END_CONF_IND, &ConfFactory::OnConfEnded},
    {CONFCTRL_E_EVT_CONF_INCOMING_IND, &ConfFactory::OnConfInComingResult},
    {CONFCTRL_E_EVT_CREATE_CONF_RESULT, &ConfFactory::OnCreateConfResult},
    {CONFCTRL_E_EVT_BE_TRANS_TO_CONF_IND, &ConfFactory::OnBeTransToConfInd},
    {CONFCTRL_E_EVT_END_CONF_RESULT, &ConfFactory::OnEndConfResult},
    {CONFCTRL_E_EVT_CONF_LIST_BREAK_RESULT, &ConfFactory::HandleWebsocketFail},
    {CONFCTRL_E_EVT_CONF_CONNECTED_IND, &ConfFactory::OnConfConnected},
    {CONFCTRL_E_EVT_TRANS_TO_CONF_RESULT, &ConfFactory::OnTransToConfResult},
    {CONFCTRL_E_EVT_SUBSCRIBE_CONFINFO_RESULT, &ConfFactory::OnSubscribeConfResult},
    {CONFCTRL_E_EVT_REPORT_JOIN_CONF_RESULT, &ConfFactory::OnReportJoinConfResult},
    {CONFCTRL_E_EVT_CONFERENCE_STATE_NOTIFY, &ConfFactory::OnConferenceStateNotify},
    {CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_TOKEN, &ConfFactory::OnWebSocketReconnerWithRefreshToken},
    {CONFCTRL_E_EVT_WSS_RECONNER_WITH_REFRESH_USERDATA, &ConfFactory::OnWebSocketReconnerWithRefreshUserData},
    {CONFCTRL_E_EVT_PARTICIPANT_REACH_MAX_NUM_CONF_NOTIFY, &ConfFactory::OnParticipantReachMaxNumNotify},
    {QVOLOGIN_E_EVT_NOTIFY, &ConfFactory::OnQvoLoginNotify},
    {CONFCTRL_E_EVT_CONFCTRL_INVITE_INCOMMING, &ConfFactory::OnInviteIncommingNotify},
    {CONFCTRL_E_EVT_WEBSOCKET_AUTH_FAIL, &ConfFactory::HandleWebsocketAuthFail},
    {CONFCTRL_E_EVT_INCOMING_HANGUP, &ConfFactory::HandleIncomingHangup},
    {CONFCTRL_E_EVT_SCAN_JOIN_CONF_BY_PROXY_RESULT, &ConfFactory::OnScanJoinConfByProxyResult},
    {CONFCTRL_E_EVT_TRANSFER_CHAIRMAN_NOTIFY, &ConfFactory::HandleTransferChairManNotify},
    {CONFCTRL_E_EVT_CONFCTRL_WEBSOCKT_CREATE_INFO_NOTIFY, &ConfFactory::HandleCreateWssInfoNotify},
    {CONFCTRL_E_EVT_CONFCTRL_JOIN_CONF_ACTION_NOTIFY, &ConfFactory::HandleJoinConfActionNotify},
    {CONFCTRL_E_EVT_PARTICIPANT_IN_CONF_RESULT, &ConfFactory::HandleParticipantInConfResult},
    {CONFCTRL_E_EVT_YEL_MNG_LINK_STATUS_CHANGE, &ConfFactory::HandleYelMngLinkStatusChange},
    {CONFCTRL_E_EVT_CONFCTRL_BC_MOVE_ATTENDEE_NOTIFY, &ConfFactory::OnMoveBreakoutConfAttendeeNotify},
    {CONFCTRL_E_EVT_WEBINAR_STATES_RESULT, &ConfFactory::OnWebinarAudienceIsPaused},
    {CONFCTRL_E_EVT_HANGUP_ATTENDEE_RESULT_NO_CONF, &ConfFactory::HandleHangupAttendeeResult},
    {CONFCTRL_E_EVT_RECV_CORP_SERVICE_TP_CHANGE, &ConfFactory::HandleSwitchServiceTemplate},
    {CONFCTRL_E_EVT_INVITE_HANGUP_INFO, &ConfFactory::HandleInviteHangupInfo},
    {CONFCTRL_E_EVT_SEND_P2P_CONF_RECORD_NOTIFY, &ConfFactory::HandleSendP2PConfRecordNotify},
};

// ---- Start and end ----

int ConfFactory::Init() {
    if (!m_messages) m_messages.emplace(*this, kMessages);
    if (!m_timers) m_timers.emplace(*this);
    MsgMainThreadMgr::GetInstance().OnEachTaskDone([] { GetConfFactory()->Publish(); });
    return OkoGlobalCfgAddCallback(CFG_NETWORK_PROXY_ERROR,
                                   CallbackToQvosdkHelper::OnNetworkProxyErrorNotify);
}

void ConfFactory::Close() {
    StopAwaitingEnd();
    UnInit(false);
    m_joinOutcome.Reset();
    ConfCreater::GiveUpAll();
    GivenUpJoins::GetInstance().LeaveAgain();  // the last chance to leave these conferences
    m_messages.reset();
    m_timers.reset();
    m_subjects.EndLogin();
    m_login = {};
    m_servers = {};
}

void ConfFactory::UnInit(bool isReconnect) {
    LOG(Info) << "uninit in,isReconnect:" << isReconnect;
    if (!isReconnect) DestroyLocalRecord();
    DropConfAndJoin();
    isReconnect ? m_stay->RenewConnection() : EndStay();
}

/// When the user leaves from the waiting room, there is no conference object any more, but there may be a
/// recording from before.
void ConfFactory::DestroyLocalRecord() {
    if (!m_conf) return LocalRecorder::UnInit();
    m_conf->DestroyLocalRecordForLeave();
    LOG(Info) << "DestroyLocalRecordForLeave";
}

// ---- What the factory owns ----

/// During a rejoin, the user's Stay goes on.
void ConfFactory::DestroyConfJoin() {
    const bool needsLogin = NeedsLoginAfterConf() && OfflineJoin::GetInstance().HasOwnLink();
    DropConfAndJoin();
    if (m_stay->reconnector.m_isRejoinConf) return;
    DestroyLocalRecord();  // a recording of the conference that the user comes from
    if (m_timers && m_timers->crashRecord.IsRunning()) ClearPublicConfParamCache();
    EndStay();
    DeviceManager::GetInstance().RestorePreviewOutsideConf();
    if (needsLogin) MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_LOGIN_AGAIN);
}

void ConfFactory::DropConfAndJoin() {
    DropConfJoin();
    DestroyConfObject();
}

/// Call this after the conference and its join are closed, because these still use the Stay.
void ConfFactory::EndStay() {
    BreakoutConfs::ClearMainConfId();
    DropGuestName();
    if (const auto ownName = m_stay->wishes.ownName) UseName(*ownName);
    // However the user has got out: the participant must not bring the user back without asking.
    if (!m_stay->invitedTo.empty()) m_leftConfs.Add(m_stay->invitedTo, m_stay->caller);
    SipRegister::GetInstance().DropJoinProxy();
    NoteEndOfStay();
    // The user may have to wait for the next conference to begin, and has no media server until then.
    DetectUtils::GetInstance().SetMediaIp("");
    OkoSetGlobalInt32Cfg(CFG_FORBID_SCREEN_SHOTS, 0);  // the host has forbidden them in this conference only
    if (m_stay->reconnector.areMediaMissing) oko_confctrl_nostream_notify(0);
    KeepForAnswers(nullptr);
    DeviceManager& devices = DeviceManager::GetInstance();
    // Neither the end of a phone call nor a new microphone may open it in the next conference. If the user
    // was not inside this one, the microphone counts as open again.
    DevicesToReopen& toReopen = devices.m_devicesToReopen;
    const bool wasMicOpen = toReopen.micBeforePhoneCall || toReopen.missingMic;
    toReopen.micBeforePhoneCall = toReopen.missingMic = false;
    if (wasMicOpen && !m_stay->hasBeenInside) devices.m_micDetail.status = kDeviceOpen;
    if (std::exchange(toReopen.missingSpeaker, false)) devices.m_spkDetail.status = kDeviceOpen;
    StayWishes unusedWishes;
    if (m_stay->hasBeenInside) {
        devices.ResetDisplayType();
    } else {  // the user's wishes are for the next conference
        unusedWishes = m_stay->wishes.ForAnyConf();
    }
    if (m_stay->hasBeenInside || m_stay->wishes.isSoundChosen) {
        devices.ReconnectSound();
        devices.ForgetDevicesToReopen();
    }
    m_stay->Close();
    Retire(std::exchange(m_stay, std::make_unique<Stay>()));
    m_stay->wishes = std::move(unusedWishes);
}

void ConfFactory::DropConfJoin() {
    // If the servers have not let the user in, no invitation has brought the user anywhere. A rejoin follows
    // a join that they have accepted.
    const ConfJoinContext* join = m_confJoin ? &m_confJoin->GetConfJoinContext() : nullptr;
    const bool wasLetIn = !join || join->confJoinParam.isReconnectJoin || !join->joinResult.confId.empty();
    if (!wasLetIn && !m_stay->hasBeenInside) m_stay->invitedTo.clear();
    Retire(Closed(m_confJoin));
}
void ConfFactory::DestroyConfObject() {
    KeepCloudRecording();
    keylogname::Set("", "");
    m_call.reset();
    SetCurrentConference(nullptr);
    std::unique_ptr<IConference> old = Closed(m_conf);
    const bool isInWaitingRoom = GetJoinStatus() == QVOSDK::JOIN_STATUS_WAITING_ROOM;
    const bool mayGetAnswers = old && (m_stay->reconnector.m_isRejoinConf || isInWaitingRoom);
    mayGetAnswers ? KeepForAnswers(std::move(old)) : Retire(std::move(old));
}

IConference* ConfFactory::SetConfObject(std::unique_ptr<IConference> conf) {
    DestroyConfObject();
    m_conf = std::move(conf);
    SetCurrentConference(m_conf.get());
    if (const auto& threshold = m_settings.cpuThreshold; threshold.above != 0) {
        CpuDetect::GetInstance().SetCpuAutoControlParam(threshold.above, threshold.belowSlow,
                                                        threshold.belowQuick);
    }
    return m_conf.get();
}

IConference* ConfFactory::GetConfObject() {
    return m_conf.get();
}

// ---- The conference and the join in progress ----

bool ConfFactory::HasConfOrJoin() {
    return m_confJoin || m_conf;
}

/// The state follows from the objects that exist. No flag repeats it.
ConfFactory::Where ConfFactory::Now() const {
    if (!MsgMainThreadMgr::IsLogicThread()) return m_now;
    if (m_call) return Where::Called;
    if (m_ending) return Where::Ending;
    if (m_conf || m_stay->reconnector.m_isRejoinConf) return Where::Inside;
    if (m_join) return Where::Joining;
    if (!m_confJoin) return Where::Out;
    return m_confJoin->IsWaitingForHost() ? Where::WaitingForHost : Where::Inside;
}

bool ConfFactory::IsBusy(std::source_location where) const {
    const bool isBusy = Now() != Where::Out;
    if (isBusy) LOG_AT(where, Error) << "fail, conf exist";
    return isBusy;
}

/// Called after each task.
void ConfFactory::Publish() {
    const Where now = Now();
    P2PConfRecord& call = P2PConfRecord::GetInstance();
    if (now == Where::Out && call.IsValid()) call.ClearAll();  // the end of this call was not reported
    const Where before = m_now.load(std::memory_order_relaxed);
    if (now == before) return;
    m_now = now;
    const auto isBusy = [](Where where) { return where == Where::Joining || where == Where::Inside; };
    if (isBusy(now) != isBusy(before)) TellWhetherBusy(isBusy(now));
    if (now == Where::Out) {  // a join may have failed before it reached these servers
        if (!m_servers.corpId.empty()) SetConfCorpID("");
        m_servers.regionName.clear();
    }
    if (now == Where::Out && std::exchange(m_settings.isTemplateSwitchPending, false)) {
        LOG(Info) << "leave conf switch tp";
        SwitchTemplateBack();
    }
}

bool ConfFactory::IsInConfOrJoinProcess() {
    const Where now = Now();
    return now != Where::Out && now != Where::WaitingForHost;
}
bool ConfFactory::IsInConf() {
    const Where now = Now();
    return now != Where::Out && now != Where::Ending;
}
bool ConfFactory::IsConfJoined() {
    const Where now = Now();
    return now == Where::Inside || now == Where::WaitingForHost;
}

uint32_t ConfFactory::GetConfHandle() {
    if (m_confJoin) return m_confJoin->GetConfJoinContext().confHandle;
    return m_conf ? m_conf->GetConfDetail().confHandle : 0;
}

std::string ConfFactory::GetSelfPid() {
    if (m_confJoin) return m_confJoin->GetConfJoinContext().joinResult.selfUserId;
    return SelfPid();
}

QVOSDK::tagJoinStatusType ConfFactory::GetJoinStatus() {
    return m_confJoin ? m_confJoin->GetConfJoinContext().joinResult.joinStatus : QVOSDK::JOIN_STATUS_NONE;
}

bool ConfFactory::IsJoinOutcomePending() {
    return m_joinOutcome.IsOutcomeDue();
}
bool ConfFactory::IsAnonymousJoin() {
    return AnonymousJoinConf::GetInstance().IsAnonymousJoin();
}

void ConfFactory::UpdateJoinConfPassword(const SecretText& generalPwd) {
    if (m_confJoin) m_confJoin->GetConfJoinContext().confJoinParam.generalPwd = generalPwd;
}

void ConfFactory::UpdateJoinConfPassword(const std::string& confId, const SecretText& generalPwd) {
    if (!m_confJoin) return;
    // The user may have joined by the id of a meeting room, so both ids are compared.
    const ConfJoinContext& joined = m_confJoin->GetConfJoinContext();
    if (joined.confJoinParam.confId == confId || joined.joinResult.confId == confId) {
        UpdateJoinConfPassword(generalPwd);
    }
}

bool ConfFactory::IsJoinUnanswered() const {
    return m_confJoin && m_confJoin->IsAnswerDue();
}

std::string ConfFactory::JoinedConfId() const {
    return m_confJoin ? m_confJoin->GetConfJoinContext().confJoinParam.confId : std::string();
}

void ConfFactory::CopyJoin(tagQvoOneKeyEnterConfParamEx& to) const {
    if (!m_confJoin) return;
    const ConfJoinContext::JoinParam& joined = m_confJoin->GetConfJoinContext().confJoinParam;
    CopyText(to.confId, joined.confId);
    CopyText(to.accessNum, joined.joinText);
    // A user who was called has entered no password and gets the general one. The audience does not get it,
    // because it would make them members.
    const bool isAudience = m_confJoin->GetConfJoinContext().joinResult.role == QVOSDK::CONF_ROLE_AUDIENCE;
    const bool isCalled = joined.confPwd.empty() && !isAudience;
    CopyText(to.confPwd, (isCalled ? joined.generalPwd : joined.confPwd).view());
    COPY_FIELDS(to, joined, isVideoConf, confServerType, isLiveWebinarAudience);
    to.advanceSet.projectionRole = static_cast<tagQvoProjectionRole>(joined.projectionRole);
    // With this type, a user who returns from a breakout conference gets into a locked conference. It is not
    // kept while the user waits, because a host may have sent the user to the waiting room.
    to.advanceSet.joinType =
        ConfJoin::IsWaitingToEnter(m_confJoin->GetConfJoinContext().joinResult.joinStatus) ? 0
                                                                                           : joined.joinType;
}

bool ConfFactory::CheckConfDetailFlags() {
    if (!m_conf) return true;
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    return info.m_confMngNotOk == 0 && info.m_islocalConf == 0;
}

void ConfFactory::GetConfEndInfo(tagQvoConfEndInfo* info) {
    if (!info) return;
    if (const std::string confId = ConfIdForEnd(); !confId.empty()) CopyText(info->confId, confId);
}
