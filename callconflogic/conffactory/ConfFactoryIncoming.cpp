// Calls and invitations of others.

#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/ConfRecords.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/P2PConfRecord.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "oko_confctrl/conf_records.h"
#include "oko_confctrl/operations.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "sipreg/SipRegister.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/UtEventNotify.h"

namespace {

constexpr uint32_t kBecomesConf = 2;  // the running call does

/// To the conference that a break has interrupted.
bool IsComingBack() {
    return ConfReconnector::GetInst().m_isRejoinConf;
}

}  // namespace

/// Also kept for whoever asks about the last call later.
const tagQvoConfIncomingInfo& ConfFactory::SaveIncomingCall(const tagCONFCTRL_S_CONF_INCOMING_INFO& info,
                                                            const OkoMsgData& msg) {
    tagQvoConfIncomingInfo& call = m_settings.incomingCall;
    call = ToLocal(info);
    call.confHandle = msg.param1;
    call.callId = msg.param2;
    return call;
}

// ---- Somebody calls ----

void ConfFactory::OnConfInComingResult(const OkoMsgData& msg) {
    LOG(Info) << "start";
    const auto* info = Payload<tagCONFCTRL_S_CONF_INCOMING_INFO>(msg);
    if (!info) {
        LOG(Error) << "Empty pObjParam.";
        return;
    }
    const tagQvoConfIncomingInfo& call = SaveIncomingCall(*info, msg);
    if (IsInConf() || IsComingBack()) return OnRejectConfInvite(call);
    JoinOutcome::GetInstance().AnswerCame();
    call.transType == kBecomesConf ? UninitForNmxTransToConf() : UnInit(false);

    const int32_t confServerType = call.confServerType;
    if (confServerType == QVOSDK::CONF_SERVER_MCU) return;
    if (confServerType != QVOSDK::CONF_SERVER_NMX && confServerType != QVOSDK::CONF_SERVER_RTC) {
        LOG(Error) << "comingInfo.confServerType : "
                   << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType) << " is error";
        return;
    }
    SetConfObject(MakeConference(call.isVideoConf != 0, static_cast<uint32_t>(confServerType)));
    if (confServerType == QVOSDK::CONF_SERVER_NMX && call.isP2PConf) {
        P2PConfRecord::GetInstance().UpdateP2PConfRecord(call, SipRegister::GetInstance().GetUserId());
    }
    ConfInfoRecord& record = m_conf->GetConfDetail();
    record.confHandle = call.confHandle;
    record.callId = call.callId;
    record.confStatus.mediaType = call.mediaType;
    record.joinText = call.accessNum;
    CopyText(record.confStatus.confSubject, call.subject);
    CopyText(record.confStatus.confId, call.confId);
    LOG(Info) << "comingInfo.confServerType = " << confServerType
              << ", comingInfo.confHandle = " << call.confHandle
              << ", comingInfo.vmrConfId = " << call.vmrConfId;
    CallbackToQvosdkHelper::GetJoinProgress().isInConf = 1;
    CallbackToQvosdkHelper::HandleIsPause(0);

    QVOSDK::tagConfIncommingInfo report{};
    COPY_FIELDS(report, call, confHandle, isVideoConf, confServerType, isP2PConf, confId, vmrConfId, subject,
                accessNum, number, name, aliasCN, aliasEN, thirdAccount, extendedField, corpId);
    CallbackToQvosdkHelper::OnConfIncommingNotify(SDKERR_SUCCESS, "", &report);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_INCOMING_NOTIFY, SDKERR_SUCCESS, 0, &call);
}

void ConfFactory::OnInviteIncommingNotify(const OkoMsgData& msg) {
    const auto* info = Payload<tagCONFCTRL_S_CONF_INCOMING_INFO>(msg);
    if (!info) {
        LOG(Error) << "Empty pObjParam.";
        return;
    }
    const tagQvoConfIncomingInfo& call = SaveIncomingCall(*info, msg);
    const bool isBusy = IsInConfOrJoinProcess();
    if (isBusy) {
        LOG(Info) << "one other is already in join process by local user,need to reject";
        OnRejectConfInvite(call);
    } else {
        LOG(Info) << "none is in join process, accept invite";
        CallbackToQvosdkHelper::SetIsInConfOrJoinProcess(1, "InviteIncomming", call.confId);
        JoinOutcome::GetInstance().AwaitAnswer();  // or no other conference could be joined any more
    }
    oko_confctrl_answer_invite_join_conf(*info, !isBusy, call.callId);
}

void ConfFactory::OnRejectConfInvite(const tagQvoConfIncomingInfo& call) {
    if (!IsInConf() && !IsComingBack()) return;
    LOG(Info) << "already exist one call, end this call.";
    if (AutoRejectConf(call.confHandle)) LOG(Error) << "reject conf failed in confInComming";
}

int ConfFactory::AutoRejectConf(uint32_t confHandle) {
    DeviceManager::GetInstance().StopRingAndIvr();
    LOG(Info) << "AutoRejectConf, confhandle = " << confHandle;
    return oko_confctrl_reject_conf(confHandle, 0);
}

// ---- The user's answer ----

tagSDKERR ConfFactory::AcceptConf(uint32_t confHandle, uint32_t isVideoConf, uint32_t projectionRole) {
    LOG(Info) << "accpetconf start";
    if (!m_conf) {
        LOG(Error) << "m_pConf is nullptr, so return";
        return SDKERR_CONF_NOT_EXIST;
    }
    JoinProgress& progress = CallbackToQvosdkHelper::GetJoinProgress();
    progress.isAcceptReported = false;
    progress.isAcceptedAsAudio = !isVideoConf;
    DeviceManager& devices = DeviceManager::GetInstance();
    CallbackToQvosdkHelper::OnDeviceStateChangeNotify(1, devices.m_spkDetail.IsOpen());
    devices.StopRingAndIvr();
    if (m_settings.incomingCall.isP2PConf) {
        UtEventNotify::AddUtEventNmxP2pConf(3, 0, 0);
        UtEventNotify::StartUtEvent("ut_index_join_conf_time_statistics");
        UtEventNotify::StartUtEvent("ut_index_join_conf_local");
        UtEventNotify::StartJoinConfTiming(UT_JOIN_ACCEPT_INCOMING);
    }
    const auto confServerType = static_cast<int32_t>(m_conf->GetConfDetail().m_confServerType);
    switch (confServerType) {
        case QVOSDK::CONF_SERVER_MCU:
            return AcceptMcuConfInvite(confHandle, isVideoConf);
        case QVOSDK::CONF_SERVER_NMX:
        case QVOSDK::CONF_SERVER_RTC:
            return AcceptByJoining(confServerType, isVideoConf, projectionRole);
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
    const bool isMicOpen = devices.m_micDetail.IsOpen();
    const tagCONFCTRL_S_ACCEPT_CONF_PARAM param{.cameraState = static_cast<uint32_t>(CameraStateForOko()),
                                                .isOpenMic = isMicOpen && info.rtcRole != 1};
    const tagSDKERR result = oko_confctrl_accept_conf(confHandle, isVideoConf, param);
    devices.PreSetCameraParams(true);
    devices.OpenMic(isMicOpen);
    CallbackToQvosdkHelper::OnAcceptConfResult(result, "", isVideoConf);
    return result;
}

tagSDKERR ConfFactory::AcceptByJoining(int32_t confServerType, uint32_t isVideoConf,
                                       uint32_t projectionRole) {
    const ConfInfoRecord& info = m_conf->GetConfDetail();
    const DeviceManager& devices = DeviceManager::GetInstance();
    tagQvoOneKeyEnterConfParamEx param{};
    CopyText(param.confId, info.confStatus.confId);
    param.isVideoConf = isVideoConf;
    param.advanceSet.isOpenCam = devices.m_camDetail.IsOpen();
    param.advanceSet.isOpenMic = devices.m_micDetail.IsOpen();
    param.advanceSet.isOpenSpk = devices.m_spkDetail.IsOpen();
    param.confServerType = confServerType;
    if (confServerType == QVOSDK::CONF_SERVER_NMX) {
        param.advanceSet.projectionRole = static_cast<tagQvoProjectionRole>(projectionRole);
    }
    const tagSDKERR result = EnterWithNewConfJoin(param, info.confHandle);
    CallbackToQvosdkHelper::OnAcceptConfResult(static_cast<int>(result), "", isVideoConf);
    return result;
}

tagSDKERR ConfFactory::RejectConf(uint32_t confHandle) {
    const bool isElsewhere = GetConfHandle() != 0 && GetConfHandle() != confHandle;
    if (isElsewhere) return AutoRejectConf(confHandle);  // the conference that the user is in goes on
    DeviceManager::GetInstance().StopRingAndIvr();
    DestroyConfObject();
    const int result = oko_confctrl_reject_conf(confHandle, 1);
    const bool isP2PConf = m_settings.incomingCall.isP2PConf != 0;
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
        oko_confctrl_process_invite_hangup_info(*info);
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
        CallbackToQvosdkHelper::HandleAutoRejectConf(SaveIncomingCall(*info, msg));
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
