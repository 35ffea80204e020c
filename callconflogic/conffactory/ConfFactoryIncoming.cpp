// Calls and invitations from participants.

#include <memory>
#include <string_view>
#include <utility>

#include "confctrl/IConference.h"
#include "confctrl/record/LocalRecorder.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/Invitation.h"
#include "conffactory/SipRegister.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfRecords.h"
#include "people/P2PConfRecord.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Settings.h"

namespace {

constexpr uint32_t kLongestRing = 60000;  // ms

tagQvoConfIncomingInfo CallOf(const tagCONFCTRL_S_CONF_INCOMING_INFO& info, const OkoMsgData& msg) {
    tagQvoConfIncomingInfo call = ToLocal(info);
    call.confHandle = msg.param1;
    call.callId = msg.param2;
    if (!*call.calleeUuid) CopyText(call.calleeUuid, SipRegister::GetInstance().GetUserId());
    return call;
}

/// A text that identifies the call. The handle alone does not, because another call may get the same one.
std::string NameOf(const tagQvoConfIncomingInfo& call) {
    return std::to_string(call.confHandle) + ' ' + call.confId + ' ' + call.number;
}

void ReportCall(const tagQvoConfIncomingInfo& call) {
    QVOSDK::tagConfIncommingInfo report{};
    COPY_FIELDS(report, call, confHandle, isVideoConf, confServerType, isP2PConf, confId, vmrConfId, subject,
                accessNum, number, name, aliasCN, aliasEN, thirdAccount, extendedField, corpId);
    CallbackToQvosdkHelper::OnConfIncommingNotify(SDKERR_SUCCESS, "", &report);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_CONF_INCOMING_NOTIFY>(SDKERR_SUCCESS, 0, &call);
}

bool IsKnownEngine(int32_t confServerType) {
    if (confServerType == QVOSDK::CONF_SERVER_NMX || confServerType == QVOSDK::CONF_SERVER_RTC) return true;
    LOG(Error) << "comingInfo.confServerType : "
               << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType) << " is error";
    return false;
}

}  // namespace

// ---- A call or an invitation comes ----

/// The servers may report a call once more before the user's refusal reaches them.
bool ConfFactory::IsJustRejected(const tagQvoConfIncomingInfo& call) const {
    constexpr uint64_t kRepeatTime = 1000;  // ms; a participant needs longer to call again
    return NameOf(call) == m_rejectedCall.name && VESK_GetSysRunTimeEx() - m_rejectedCall.time < kRepeatTime;
}

void ConfFactory::OnConfInComingResult(const OkoMsgData& msg) {
    LOG(Info) << "start";
    const auto* info = Payload<tagCONFCTRL_S_CONF_INCOMING_INFO>(msg);
    if (!info) {
        LOG(Error) << "Empty pObjParam.";
        return;
    }
    const tagQvoConfIncomingInfo call = CallOf(*info, msg);
    if (call.confHandle && call.confHandle == GetConfHandle()) return;  // the same call is reported again
    if (IsJustRejected(call)) return;
    const bool isForLastAccount = SipRegister::GetInstance().HasLoggedOut();
    if (isForLastAccount || IsInConf()) {
        LOG(Info) << (isForLastAccount ? "no account is logged in"
                                       : "already exist one call, end this call.");
        if (AutoRejectConf(call.confHandle)) LOG(Error) << "reject conf failed in confInComming";
        return;
    }
    if (call.confServerType == QVOSDK::CONF_SERVER_MCU) {
        UnInit(false);
    } else if (IsKnownEngine(call.confServerType)) {
        Ring(call);
    }
}

/// If the call is an invitation, `invitation` takes the user's answer.
void ConfFactory::Ring(const tagQvoConfIncomingInfo& call, std::unique_ptr<Invitation> invitation) {
    GiveUpWaitingForCall();
    UnInit(false);
    const int32_t confServerType = call.confServerType;
    SetConfObject(
        MakeConference(call.isVideoConf != 0, static_cast<QVOSDK::tagConfServerType>(confServerType)));
    SetCurrentConference(nullptr);  // the user is in no conference before accepting the call
    if (invitation && m_timers) m_timers->ringing.Start(kLongestRing);
    m_call = RingingCall{call, std::move(invitation)};
    NoteConf(call.confHandle);  // the end of this call may come late, and must not end the next join
    // An earlier conference with this handle is not left any more.
    GivenUpJoins::GetInstance().NoteJoin(call.confHandle);
    if (confServerType == QVOSDK::CONF_SERVER_NMX && call.isP2PConf) {
        P2PConfRecord::GetInstance().UpdateP2PConfRecord(call);
    }
    ConfInfoRecord& record = m_conf->GetConfDetail();
    record.confHandle = call.confHandle;
    record.callId = call.callId;
    record.confStatus.mediaType = call.mediaType;
    record.joinText = call.accessNum;
    CopyText(record.confStatus.confSubject, call.subject);
    CopyText(record.confStatus.confId, call.confId);
    LocalRecorder::SetConfInfo(call.subject, call.confId);  // a recording may begin before the join
    LOG(Info) << "comingInfo.confServerType = " << confServerType
              << ", comingInfo.confHandle = " << call.confHandle
              << ", comingInfo.vmrConfId = " << call.vmrConfId;
    CallbackToQvosdkHelper::HandleIsPause(0);
    ReportCall(call);
}

void ConfFactory::OnInviteIncommingNotify(const OkoMsgData& msg) {
    const auto* info = Payload<tagCONFCTRL_S_CONF_INCOMING_INFO>(msg);
    if (!info) {
        LOG(Error) << "Empty pObjParam.";
        return;
    }
    const tagQvoConfIncomingInfo call = CallOf(*info, msg);
    const uint32_t knownHandle = m_call ? m_call->info.confHandle : m_stay->acceptedInvitation;
    if ((call.confHandle && call.confHandle == knownHandle) || IsJustRejected(call))
        return;  // it is a repetition
    auto invitation = std::make_unique<Invitation>(*info, call.confHandle, call.callId);
    const bool isWaitingForHost = Now() == Where::WaitingForHost;
    // If the user has chosen to wait for a host, only an invitation to that conference ends the wait. The
    // user may have joined by the id of a meeting room.
    const std::string awaitedId = isWaitingForHost ? JoinedConfId() : "";
    const bool isAwaited = !awaitedId.empty() && (awaitedId == call.confId || awaitedId == call.vmrConfId);
    const bool isFree = !IsInConf() || isAwaited || (isWaitingForHost && m_stay->isInvited);
    if (!isFree || !IsKnownEngine(call.confServerType)) return;
    if (!SipRegister::GetInstance().IsYelLoggedIn()) {
        LOG(Warn) << "no account is logged in";
        return;
    }
    const bool isOnTelephone = GetSettings().telCallStatus == QVOSDK::TEL_CALL_ACTIVE;
    const bool mustAsk = !isAwaited && (isOnTelephone || m_leftConfs.IsAboutThisConf(call));
    if (mustAsk) return Ring(call, std::move(invitation));
    const bool isOwnChoice = isAwaited && !m_stay->isInvited;
    JoinByInvitation(call, std::move(invitation), isOwnChoice);
}

/// If the user waits for a host, ends that for a call or an invitation, and reports it.
void ConfFactory::GiveUpWaitingForCall() {
    tagQvoConfEndInfo endInfo{};
    GetConfEndInfo(&endInfo);
    constexpr bool kIsInvited = true;
    if (GiveUpWaiting(kIsInvited))
        CallbackToQvosdkHelper::OnConfEndedNotify(SDKERR_LEFT_BY_SELF, "", &endInfo, true);
}

/// The user was not asked. So camera and microphone stay closed until the user opens them, and so does a
/// speaker that the user has closed in the last conference. The computer's sound is not mixed in any more.
void ConfFactory::JoinByInvitation(const tagQvoConfIncomingInfo& call, std::unique_ptr<Invitation> invitation,
                                   bool isOwnChoice) {
    StopAwaitingEnd();
    GiveUpWaitingForCall();
    CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::None;
    UtEventNotify::StartJoinConfTiming(UT_JOIN_ACCEPT_INCOMING);
    BeginJoin(call.confId, {});
    // A device that the user has opened for another conference, or that a phone call has closed there, stays
    // closed in this one.
    GetDevices().ForgetSwitches();
    GetDevices().m_devicesToReopen.ForgetMic();
    DeviceManager::GetInstance().SetAudioMix(false, nullptr);
    WipedRecord<tagQvoOneKeyEnterConfParamEx> param;
    COPY_FIELDS(*param, call, confId, isVideoConf, confServerType);
    param->advanceSet.isOpenSpk = GetDevices().m_spkDetail.status != kDeviceClosed;
    ReportCall(call);
    const tagSDKERR result = EnterWithNewConfJoin(*param, 0, std::move(invitation));
    m_joinOutcome.NoteConf();
    m_stay->acceptedInvitation = call.confHandle;
    if (result == SDKERR_SUCCESS) m_stay->invitedTo = call.confId;
    m_stay->caller = call.number;
    m_stay->isInvited = !isOwnChoice;
    CallbackToQvosdkHelper::OnAcceptConfResult(static_cast<int>(result), "", call.isVideoConf);
    m_joinOutcome.EndIfRefused(result, true);
}

/// Does not stop any sound, because a prompt that plays belongs to the user's conference.
int ConfFactory::AutoRejectConf(uint32_t confHandle) {
    LOG(Info) << "AutoRejectConf, confhandle = " << confHandle;
    const int result = oko_confctrl_reject_conf(confHandle, 0);
    // The refusal is repeated if it has got lost. Otherwise the call would go on ringing for the caller, and
    // the end of the call could be taken for that of a running join.
    GivenUpJoins::GetInstance().NoteLeave(confHandle, result);
    return result;
}

// ---- The user's answer ----

/// An invitation has rung for long. It is refused, because the servers may never report that the caller has
/// given up.
void ConfFactory::EndRinging() {
    if (m_call && m_call->invitation) LeaveAndReportEnd(QVO_LEAVE_CONF_ENDED, SDKERR_SUCCESS, "");
}

/// From now on, an invitation to this conference rings. A join that the user has begun and then given up does
/// not count, unless the user was already waiting to be let in.
void ConfFactory::NoteLeftByUser() {
    const bool isLeaving = m_call || m_stay->hasBeenInside || m_joinOutcome.IsConfKnown();
    if (isLeaving) m_leftConfs.Add(ConfIdForEnd(), m_call ? m_call->info.number : m_stay->caller);
}

tagSDKERR ConfFactory::PrepareForOwnJoin(bool endsWaiting, std::source_location where) {
    if (!GetSettings().isInitialised) {
        LOG_AT(where, Error) << "the library was not started: call InitParam first";
        return SDKERR_FAILED;
    }
    if (m_call) {
        RejectConf(m_call->info.confHandle);
    } else if (m_stay->isInvited && IsInConf()) {
        LeaveAndTell(QVO_LEAVE_CONF, SDKERR_SUCCESS);
    }
    if (endsWaiting && Now() == Where::WaitingForHost) return SDKERR_SUCCESS;
    return IsBusy(where) ? tagSDKERR{SDKERR_CONF_EXIST} : tagSDKERR{SDKERR_SUCCESS};
}

tagSDKERR ConfFactory::AcceptConf(uint32_t confHandle, uint32_t isVideoConf, uint32_t projectionRole) {
    LOG(Info) << "accpetconf start";
    if (!m_call || m_call->info.confHandle != confHandle) {
        LOG(Error) << "no such call rings, so return";
        return SDKERR_CONF_NOT_EXIST;
    }
    RingingCall call = *std::exchange(m_call, std::nullopt);
    m_stay->caller = call.info.number;
    SetCurrentConference(m_conf.get());
    StopAwaitingEnd();
    CallbackToQvosdkHelper::GetAsked().origin = JoinOrigin::None;
    CallbackToQvosdkHelper::GetAsked().isAcceptedAsAudio = !isVideoConf;
    DeviceManager& devices = DeviceManager::GetInstance();
    // A user who accepts a call wants to hear it, unless the speaker was closed.
    if (devices.m_spkDetail.status == kDeviceStateUnknown) devices.m_spkDetail.status = kDeviceOpen;
    CallbackToQvosdkHelper::OnDeviceStateChangeNotify(
        QVO_DEVICE_SPEAKER, devices.m_spkDetail.IsOpen() && !devices.m_spkDetail.HasNone());
    devices.StopRingAndIvr();
    if (call.info.isP2PConf) {
        UtEventNotify::AddUtEventNmxP2pConf(3, 0, 0);
        UtEventNotify::StartUtEvent("ut_index_join_conf_local");
        UtEventNotify::StartJoinConfTiming(UT_JOIN_ACCEPT_INCOMING);
    }
    const auto confServerType = static_cast<int32_t>(m_conf->GetConfDetail().m_confServerType);
    switch (confServerType) {
        case QVOSDK::CONF_SERVER_MCU:
            return AcceptMcuConfInvite(confHandle, isVideoConf);
        case QVOSDK::CONF_SERVER_NMX:
        case QVOSDK::CONF_SERVER_RTC:
            return AcceptByJoining(confServerType, isVideoConf, projectionRole, std::move(call.invitation));
        default:
            LOG(Error) << "confServerType :" << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType)
                       << " is error";
            return SDKERR_INVALID_ARGUMENT;
    }
}

tagSDKERR ConfFactory::AcceptMcuConfInvite(uint32_t confHandle, uint32_t isVideoConf) {
    ConfInfoRecord& info = m_conf->GetConfDetail();
    UtEventNotify::StartUtEvent("ut_index_join_conf_local");
    UtEventNotify::StartUtEvent("ut_index_join_conf_remote");
    UtEventNotify::SetConfId(info.confStatus.confId);
    DeviceManager& devices = DeviceManager::GetInstance();
    const bool isMicOpen = devices.m_micDetail.IsToStayOpen();
    const tagCONFCTRL_S_ACCEPT_CONF_PARAM param{
        .cameraState = static_cast<uint32_t>(devices.m_camDetail.StateForServers()),
        .isOpenMic = isMicOpen && info.joinMicMode != kJoinWithClosedMic};
    const tagSDKERR result = oko_confctrl_accept_conf(confHandle, isVideoConf, param);
    devices.PreSetCameraParams(true);
    devices.OpenMic(isMicOpen);
    CallbackToQvosdkHelper::OnAcceptConfResult(result, "", isVideoConf);
    return result;
}

tagSDKERR ConfFactory::AcceptByJoining(int32_t confServerType, uint32_t isVideoConf, uint32_t projectionRole,
                                       std::unique_ptr<Invitation> invitation) {
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    const DeviceManager& devices = DeviceManager::GetInstance();
    tagQvoOneKeyEnterConfParamEx param{};
    CopyText(param.confId, info.confStatus.confId);
    param.isVideoConf = isVideoConf;
    param.advanceSet.isOpenCam = devices.m_camDetail.IsToStayOpen();
    param.advanceSet.isOpenMic = devices.m_micDetail.IsToStayOpen();
    param.advanceSet.isOpenSpk = devices.m_spkDetail.IsOpen();
    param.confServerType = confServerType;
    if (confServerType == QVOSDK::CONF_SERVER_NMX) {
        param.advanceSet.projectionRole = static_cast<tagQvoProjectionRole>(projectionRole);
    }
    const uint32_t confHandle = info.confHandle;
    const bool isInvitation = invitation != nullptr;
    if (isInvitation) {  // the conference gets its handle with the answer
        m_stay->acceptedInvitation = confHandle;
        m_stay->invitedTo = param.confId;
        DestroyConfObject();
    }
    const tagSDKERR result =
        EnterWithNewConfJoin(param, isInvitation ? 0 : confHandle, std::move(invitation));
    if (result == SDKERR_SUCCESS) {
        m_joinOutcome.NoteConf();
        CallbackToQvosdkHelper::OnAcceptConfResult(SDKERR_SUCCESS, "", isVideoConf);
        return result;
    }
    // The result tells the application of the failure, so no outcome is reported.
    m_joinOutcome.Reset();
    CallbackToQvosdkHelper::GetAsked().isAcceptedAsAudio = false;
    // The conference object still uses the handle for its reports, so it is dropped before the call is
    // refused.
    DestroyConfAllInOne(QVO_LEAVE_CONF_ENDED_LOCALLY);
    if (!isInvitation) AutoRejectConf(confHandle);  // an invitation refuses itself when it is dropped
    return result;
}

/// If the user's click comes late, it must not refuse another call.
tagSDKERR ConfFactory::RejectConf(uint32_t confHandle) {
    if (!m_call || m_call->info.confHandle != confHandle) {
        // The servers may still wait for the answer, unless the user has accepted this call.
        const bool isAccepted = confHandle == GetConfHandle() || confHandle == m_stay->acceptedInvitation;
        if (confHandle && !isAccepted) AutoRejectConf(confHandle);
        return SDKERR_CONF_NOT_EXIST;
    }
    const bool isP2PConf = m_call->info.isP2PConf != 0;
    const std::string name = NameOf(m_call->info);
    DeviceManager::GetInstance().StopRingAndIvr();
    if (isP2PConf) UtEventNotify::SetConfId(m_call->info.confId);
    const bool isInvitation = m_call->invitation != nullptr;
    NoteLeftByUser();
    DestroyConfJoin();  // also drops the user's wishes for this call; an invitation refuses itself
    const int result = isInvitation ? 0 : oko_confctrl_reject_conf(confHandle, 1);
    if (result == 0) m_rejectedCall = {name, VESK_GetSysRunTimeEx()};
    if (!isInvitation) {
        // Repeated if it has got lost. Otherwise the call would go on ringing for the caller.
        GivenUpJoins::GetInstance().NoteLeave(confHandle, result);
    }
    CallbackToQvosdkHelper::HandleRejectConf(result, "", isP2PConf);
    if (isP2PConf) UtEventNotify::AddUtEventNmxP2pConf(4, 0, SDKERR_P2P_REJECTED);
    return static_cast<tagSDKERR>(result);
}

// ---- The caller gives up, or the call becomes something else ----

void ConfFactory::HandleIncomingHangup(const OkoMsgData& msg) {
    if (const auto* info = Payload<tagCONFCTRL_S_HANGUP_INFO>(msg)) {
        UtEventNotify::AddUtEventConfInviteResult(info->confId, info->hangUpType);
    } else {
        LOG(Error) << "Empty msgData.";
    }
}

void ConfFactory::HandleInviteHangupInfo(const OkoMsgData& msg) {
    if (const auto* info = Payload<tagCONFCTRL_S_HANGUP_INFO>(msg)) {
        const bool isRefused = oko_confctrl_process_invite_hangup_info(*info) != 0;
        const bool isRinging = m_call && m_call->info.confId == std::string_view(info->confId);
        // If conference control accepts this, it reports the end of a call. It never reports the end of an
        // invitation.
        if (isRinging && (isRefused || m_call->invitation)) {
            LeaveAndReportEnd(QVO_LEAVE_CONF_ENDED, SDKERR_SUCCESS, "");
        }
    } else {
        LOG(Error) << "inviteHangupInfo invalid.";
    }
}

void ConfFactory::HandleHangupAttendeeResult(const OkoMsgData&) {
    LOG(Info) << "in";
    MsgCenter::NotifyUI(UIMSG_NOTIFY_HANGUP_ATTENDEE_RESULT);
}

void ConfFactory::HandleSendP2PConfRecordNotify(const OkoMsgData& msg) {
    if (const auto* info = Payload<tagCONFCTRL_S_CONF_INCOMING_INFO>(msg)) {
        CallbackToQvosdkHelper::HandleAutoRejectConf(CallOf(*info, msg));
    } else {
        LOG(Error) << "Empty pObjParam.";
    }
}

void ConfFactory::OnBeTransToConfInd(const OkoMsgData&) {
    LOG(Info) << "ConfFactory OnBeTransToConfInd";
}
void ConfFactory::OnTransToConfResult(const OkoMsgData&) {
    LOG(Info) << "OnTransToConfResult";
}
