// The request to join, its answer, and what follows from it. For the time in which the user waits, see
// ConfJoinWaiting.cpp.

#include "conffactory/ConfJoin.h"

#include <algorithm>
#include <utility>

#include "confctrl/ConfEngine.h"
#include "confctrl/IConference.h"
#include "confctrl/record/LocalRecorder.h"
#include "conffactory/AnonymousJoinConf.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/OfflineJoin.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/BreakoutConfs.h"
#include "people/ConfInfoRecord.h"
#include "people/SignatureInfo.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo_utils/common_util.h"
#include "telemetry/JoinTiming.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/PublicUtil.h"
#include "util/ResultCodes.h"
#include "util/Settings.h"

namespace {

/// If the user has switched the device since the request to join, the device stays as it is.
void SetOpen(DeviceBaseDetail& device, uint32_t isOpen) {
    if (!device.isSwitched) device.status = isOpen ? kDeviceOpen : kDeviceClosed;
}

/// If the user joins during a phone call, the microphone opens after that call.
void CloseMicDuringPhoneCall(DeviceManager& devices) {
    DeviceBaseDetail& mic = devices.m_micDetail;
    if (GetSettings().telCallStatus != QVOSDK::TEL_CALL_ACTIVE || !mic.IsOpen() || mic.isSwitched) return;
    LOG(Info) << "a phone call mutes the microphone";
    mic.status = kDeviceClosed;
    devices.m_devicesToReopen.micBeforePhoneCall = true;
}

}  // namespace

const MsgRow<ConfJoin> ConfJoin::kRows[] = {
    {CONFCTRL_E_EVT_JOIN_CONF_RESULT, &ConfJoin::OnRecvJoinConfResult},
    {CONFCTRL_E_EVT_WAITING_JOIN_CONF_IND, &ConfJoin::HandleWaitingJoinConfResult},
    {CONFCTRL_E_EVT_CONFJOIN_WEBSOCKET_FAILED, &ConfJoin::HandleConfctrlWebsocketFail},
    {CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_IND, &ConfJoin::HandleSentToWaitingRoom, true},
};

ConfJoin::ConfJoin(QVOSDK::tagConfServerType confServerType, const std::string& corpId)
    : m_confServerType(confServerType), m_corpId(corpId) {
    GivenUpJoins::GetInstance().StopListening();
    m_messages.emplace(*this, kRows);
}

void ConfJoin::Close() {
    m_messages->Close();
    GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
    givenUp.ForgetHeldBack();
    m_invitation.reset();  // refuses the invitation if it was not accepted yet
    const uint64_t age = VESK_GetSysRunTimeEx() - m_requestTime;
    if (age > GivenUpJoins::kLongestWait) m_missingAnswers = 0;
    // If the user has accepted an invitation, its answer is not counted.
    if (m_isAnswerDue) m_missingAnswers = std::max(m_missingAnswers, 1u);
    for (; m_missingAnswers; --m_missingAnswers)
        givenUp.Add(m_confJoinContext.confHandle, m_confJoinContext.confJoinParam.confId, age);
    m_isAnswerDue = false;
    m_earlyLetIn.reset();
    givenUp.StartListening();
    // The cache is kept during a rejoin, because only changes are reported after it.
    if (!ConfReconnector::GetInst().m_isRejoinConf) CallbackToQvosdkHelper::ClearConfCache();
}

// ---- The request ----

void ConfJoin::TakeParam(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) {
    m_isGuestWaitingRetryJoinRtcConf = false;
    const tagQvoConfAdvanceSet& wanted = param.advanceSet;
    const uint32_t isOpenCam = param.isVideoConf && wanted.isOpenCam;
    DeviceManager& devices = DeviceManager::GetInstance();
    // Whether the microphone is open in the conference that the user comes from. During a phone call, only
    // the user can have opened it there.
    const bool wasMicOpen = wanted.joinType && devices.m_micDetail.IsToStayOpen();
    if (!param.isReconnectJoin) {  // after a break, the devices are already as the user wants them
        SetOpen(devices.m_camDetail, isOpenCam);
        devices.m_camDetail.isFailing = false;  // if the camera still fails, the engine reports it again
        SetOpen(devices.m_micDetail, wanted.isOpenMic);
        SetOpen(devices.m_spkDetail, wanted.isOpenSpk);
        CurrentWishes().isMicOpenedByUser =
            devices.m_micDetail.IsToStayOpen() || devices.m_devicesToReopen.HasMic();
        if (!wasMicOpen) CloseMicDuringPhoneCall(devices);
        // The option may still be set because media did not arrive in another conference.
        NMXAdaptor::SetNextJoinOption(0);
    }

    m_confJoinContext.confHandle = confHandle;
    ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    COPY_FIELDS(joinParam, param, confId, isVideoConf, joinOption, inviteMode, confServerType,
                isReconnectJoin, isOfflineJoin, isUseTempToken, isLiveWebinarAudience, joinExtra1, joinExtra2,
                joinExtra3);
    COPY_FIELDS(joinParam, wanted, joinType, projectionRole);
    joinParam.joinText = param.accessNum;
    joinParam.confPwd = SecretText(copying::TextOf(param.confPwd));

    LOG(Info) << "DeviceManager::GetInst().m_camDetail.status = " << devices.m_camDetail.IsOpen()
              << ", DeviceManager::GetInst().m_micDetail.status = " << devices.m_micDetail.IsOpen()
              << ", DeviceManager::GetInst().m_spkDetail.status = " << devices.m_spkDetail.IsOpen()
              << ", m_confJoinContext.confJoinParam.confId = " << joinParam.confId
              << ", m_confJoinContext.confJoinParam.inviteMode = " << joinParam.inviteMode;
    LOG(Info) << "enterParam.isVideoConf = " << param.isVideoConf << ", isOpenCam = " << isOpenCam
              << ", isOpenMic = " << wanted.isOpenMic << ", isOpenSpk = " << wanted.isOpenSpk
              << ", confServerType = "
              << SdkPrivateCallConfManager::ConfServerTypeToStr(param.confServerType);

    UtState& state = UtEventNotify::State();
    if (state.joinConfType != UT_JOIN_LINK) {
        jointiming::Begin(jointiming::kLocal);
        jointiming::Begin(jointiming::kRemote);
    }
    state.inviteMode = static_cast<int32_t>(param.inviteMode);
    // No earlier step has set this for calls and breakout conferences.
    state.joinConfServerType = m_confServerType;
    UtEventNotify::SetConfId(joinParam.confId);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_SERVER_TYPE_NOTIFY, param.confServerType);
}

int ConfJoin::SendJoinRequest(Occasion occasion) {
    GivenUpJoins::GetInstance().BeginJoin(m_confJoinContext.confHandle);
    m_roomAgain.Stop();       // the answer will name another room
    m_sentToWaitingRoom = 0;  // an earlier request may have left a value
    const std::unique_ptr<Invitation> invitation = std::move(m_invitation);  // it can be accepted only once
    const int result = invitation ? invitation->Accept() : AskToJoin(occasion);
    m_isAnswerDue = result == 0;
    m_requestTime = VESK_GetSysRunTimeEx();
    m_isHostAbsent = false;
    m_nextTry.Stop();  // this request replaces it
    if (result) {
        LOG(Error) << "fail, oko ret:" << result;
    } else {
        LOG(Info) << "success, oko ret:" << result;
    }
    return result;
}

int ConfJoin::AskToJoin(Occasion occasion) {
    m_attempts.NoteBegin();
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    const DeviceManager& devices = DeviceManager::GetInstance();
    WipedRecord<tagCONFCTRL_S_JOIN_CONF_PARAM> request;
    request->confHandle = m_confJoinContext.confHandle;
    CopyText(request->confId, joinParam.confId);
    CopyText(request->confPwd, joinParam.confPwd.view());
    OkoGetGlobalCfg(CFG_SELF_NAME, request->selfConfName, sizeof request->selfConfName);
    request->isOpenMic = devices.m_micDetail.IsToStayOpen();
    request->cameraState = devices.m_camDetail.StateForServers();
    FillJoinRequest(*request, occasion);

    if (occasion == Occasion::WaitingRoomLetIn) {
        if (joinParam.confPwd.empty()) {
            LOG(Info) << "use generalPwd";
            CopyText(request->confPwd, joinParam.generalPwd.view());
        }
        if (GetConfFactory()->GetWaitingJoinFlag()) request->cameraState = kDeviceClosed;
    }
    m_requestTime = VESK_GetSysRunTimeEx();
    const int result = oko_confctrl_join_conf(*request);
    if (result == 0) ++m_missingAnswers;
    return result;
}

tagSDKERR ConfJoin::SendFirstRequest(bool isAnswerComing) {
    GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
    const auto sendLater = [this] {
        if (const tagSDKERR result = SendFirstRequest()) FailRoomJoin(result, "oko_confctrl_join_conf fail");
    };
    if (isAnswerComing) {
        givenUp.BeginJoin(m_confJoinContext.confHandle);
        m_attempts.NoteBegin();
        m_isAnswerDue = true;
        m_requestTime = VESK_GetSysRunTimeEx();
    } else if (!m_confJoinContext.confHandle &&
               givenUp.HoldBack(sendLater, m_confJoinContext.confJoinParam.confId)) {
        return SDKERR_SUCCESS;
    } else if (const int result = SendJoinRequest(Occasion::FirstRequest)) {
        return static_cast<tagSDKERR>(result);
    }
    ObserveWaitingRoom();
    return SDKERR_SUCCESS;
}

// ---- The answer ----

/// Returns false for an answer to a join that was given up, and for a repeated answer.
bool ConfJoin::IsOwnAnswer(const OkoMsgData& msg, const tagCONFCTRL_S_SIGNATURE_INFO* answer,
                           bool isRepeated) {
    const uint32_t confHandle = msg.param1;
    const uint32_t joinHandle = m_confJoinContext.confHandle;
    GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
    if (isRepeated && confHandle != joinHandle) {
        LOG(Warn) << "the answer to an earlier join, once more";
        const std::string& confId = m_confJoinContext.confJoinParam.confId;
        const bool isWanted = !confId.empty() && GivenUpJoins::NamesConf(*answer, confId);
        if (m_isAnswerDue && !joinHandle && isWanted) TakeLater(confHandle, *answer);
        return false;
    }
    // An answer with this join's handle belongs to this join, whatever id the conference has in it.
    const auto* answerToCheck = confHandle && confHandle == joinHandle ? nullptr : answer;
    // A refusal without a known handle may belong to this join or to one that was given up. If another answer
    // comes, it shows which. So the refusal is held back for a while.
    if (m_isAnswerDue && !joinHandle && msg.param2) {
        const auto refuseLater = [=, this, result = msg.param2,
                                  conflict = answer ? *answer : tagCONFCTRL_S_SIGNATURE_INFO{}] {
            OnRecvJoinConfResult({.param1 = confHandle, .param2 = result, .data = MsgPayload::Own(conflict)});
        };
        if (givenUp.HoldBack(refuseLater)) return false;
    }
    // Calls and created conferences have their handle before the answer.
    const bool isOwn = m_isAnswerDue && !(joinHandle && confHandle != joinHandle && givenUp.IsAnswerLikely());
    const auto wanted = isOwn ? std::optional(m_confJoinContext.confJoinParam.confId) : std::nullopt;
    if (givenUp.TakeAnswer(msg, answerToCheck, wanted)) return false;
    if (!m_isAnswerDue) LOG(Warn) << "the join was answered already";
    return m_isAnswerDue;
}

/// Takes an answer that looks repeated, unless another one comes first.
void ConfJoin::TakeLater(uint32_t confHandle, const tagCONFCTRL_S_SIGNATURE_INFO& answer) {
    const std::string voiceSettings = answer.ulxVqeParam ? answer.ulxVqeParam : "";
    m_takeDoubtful = [=, this, copy = WipedRecord(answer)]() mutable {
        copy->ulxVqeParam = voiceSettings.c_str();
        OnRecvJoinConfResult(
            {.param1 = confHandle, .data = MsgPayload::Borrow(&*copy, sizeof(tagCONFCTRL_S_SIGNATURE_INFO))});
    };
    m_doubt.Start(GivenUpJoins::kRepeatedWithin);
}

void ConfJoin::OnRecvJoinConfResult(const OkoMsgData& msg) {
    NoteConf(msg.param1);
    const uint32_t confHandle = msg.param1;
    const auto* answer = Payload<tagCONFCTRL_S_SIGNATURE_INFO>(msg);
    const uint32_t joinHandle = m_confJoinContext.confHandle;
    const bool isRepeated = GivenUpJoins::GetInstance().IsRepeated(msg);
    if (!isRepeated && m_missingAnswers && (!joinHandle || confHandle == joinHandle)) --m_missingAnswers;
    const bool mayAnswerTry = m_unansweredTries && confHandle == joinHandle;
    if (mayAnswerTry && !TakeAnswerToTry(msg, answer)) return;
    if (!IsOwnAnswer(msg, answer, isRepeated)) return;
    GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
    m_isAnswerDue = false;
    m_doubt.Stop();
    m_takeDoubtful = nullptr;
    givenUp.ForgetHeldBack();
    givenUp.NoteChangeOfPlace(0);  // the answer to the leave may have got lost
    if (msg.param2 == 0) givenUp.NoteLetIn(confHandle);
    StopObservingWaitingRoom();
    JoinOutcome::GetInstance().AnswerCame();

    const uint32_t result = msg.param2 == 0 && !answer ? uint32_t{SDKERR_FAILED} : msg.param2;
    OnAnswer(result);
    result == SDKERR_SUCCESS ? DealJoinConfSuccess(*answer, confHandle)
                             : DealJoinConfFailed(result, answer, confHandle);
    if (const auto letIn = std::exchange(m_earlyLetIn, std::nullopt)) LetIn(*letIn);
}

void ConfJoin::DealJoinConfSuccess(const tagCONFCTRL_S_SIGNATURE_INFO& answer, uint32_t confHandle) {
    const bool wasLetIn = std::exchange(m_isLetIn, false);
    if (wasLetIn) ConfReconnector::GetInst().HandleReconnected();  // an earlier break is over
    PrepareEngine(answer);
    ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    joinParam.isVideoConf = PublicUtil::IsVideoMediaType(static_cast<uint8_t>(answer.mediaType));
    joinParam.inviteMode = 0;
    joinParam.confServerType = m_confServerType;
    SettleCamera(answer);
    m_confJoinContext.joinResult.audienceEnterPending = 0;
    UtEventNotify::AddUtEventGetRtcSignature(answer.confId, m_confServerType);

    tagQvoSignatureInfo joinResult = ToSignatureInfo(answer);
    joinResult.confServerType = m_confServerType;
    const uint32_t sentToWaitingRoom = std::exchange(m_sentToWaitingRoom, 0);
    const bool isSentBack = sentToWaitingRoom && sentToWaitingRoom == confHandle;
    if (isSentBack) joinResult.joinStatus = QVOSDK::JOIN_STATUS_WAITING_ROOM;
    HandleJoinConfResult(joinResult, confHandle);
    // If the user waits, this may be the answer to an earlier request.
    if (wasLetIn || isSentBack) TryToEnterLater();
    LOG(Info) << "OnRecvJoinConfResult::joinConf: RTC, forbiddenOpenCamera: "
              << joinResult.forbiddenOpenCamera;
}

/// The devices stay as the user has set them, also while the user has waited. In a first join, the camera
/// opens only if the conference has video and the server allows the camera.
void ConfJoin::SettleCamera(const tagCONFCTRL_S_SIGNATURE_INFO& answer) const {
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    if (joinParam.isReconnectJoin) return;
    const bool isAllowed = answer.isAllowOpenCamera && answer.forbiddenOpenCamera != 1;
    if (!joinParam.isVideoConf || !isAllowed) GetDevices().m_camDetail.status = kDeviceClosed;
}

void ConfJoin::DealJoinConfFailed(uint32_t result, const tagCONFCTRL_S_SIGNATURE_INFO* answer,
                                  uint32_t confHandle) {
    LOG(Error) << "sdk error code:" << result;
    if (result == SDKERR_TIMEOUT) LOG(Warn) << "the join gets no answer from the conference server";
    const bool isGuestRetry = m_confJoinContext.joinResult.joinStatus == QVOSDK::JOIN_STATUS_GUEST_WAITING &&
                              m_isGuestWaitingRetryJoinRtcConf;
    if (isGuestRetry && (result == SERVER_HOST_NOT_THERE || result == SDKERR_SERVER_WRONG_PASSWORD)) {
        OfflineJoin::GetInstance().SetConfMngProcessStatus(OfflineJoin::PROCESS_IDLE);
        JoinOutcome::GetInstance().TakeSuccess();  // the wait itself was reported as a success
        m_isHostAbsent = true;
        CallbackToQvosdkHelper::OnGuestWaitingBeforeConfInfoChanged(
            commonutil::CommonUtil::GetGlobalErrorCode(static_cast<int32_t>(result)));
        return RetryIfWanted();
    }

    const int code = static_cast<int>(result);
    if (ReturnToLiveWebinar(code)) return;
    // After a time-out, the user rejoins, but not if a host has let the user in. A rejoin may lead back to
    // the waiting room.
    if ((m_isLetIn || result != SDKERR_TIMEOUT) && AskAgainLater(result)) return;
    ConfReconnector& reconnector = ConfReconnector::GetInst();
    // The handle is needed for leaving. It is not set during a rejoin, because the end of the rejoin leaves
    // as well, and one request is enough.
    if (!reconnector.m_isRejoinConf) m_confJoinContext.confHandle = confHandle;
    if (GetConfFactory()->ReturnFromBreakout(code)) return;
    // The user has left the breakout conference already, in which the servers may still list the user. So the
    // return is repeated, unless the servers name another reason to keep the user out.
    const bool isReturnToMain = m_confJoinContext.confJoinParam.joinType == kReturnToMain;
    const bool isStillListed = isReturnToMain && result == SDKERR_SERVER_IN_ANOTHER_CONF;
    const bool isTemporary = isStillListed || !IsRefusalForGood(result);
    const bool hasAskedForLong = HasWaited() && m_attempts.IsOver();
    if (isTemporary && !hasAskedForLong && reconnector.RejoinAfterFailedMove()) return;

    // The whole conference has ended while the user was in a breakout conference.
    if (isReturnToMain && result == SDKERR_SERVER_NO_SUCH_CONF && !reconnector.m_isRejoinConf) {
        IConference* conf = GetConfFactory()->GetConfObject();
        if (conf) conf->GetConfDetail().confHandle = confHandle;  // needed for leaving
        return GetConfFactory()->HandleConfOver();
    }

    if (result == SERVER_BREAKOUT_CLOSES || result == SDKERR_SERVER_NO_SUCH_CONF)
        reconnector.TurnToMainConf();
    const bool isRejoinGoingOn = reconnector.WillTryAgain(code);
    m_confJoinContext.joinResult.audienceEnterPending = 0;
    if (reconnector.m_isRejoinConf) {
        JoinOutcome::GetInstance().Fail(code);  // only the failure of the last attempt is reported
    } else if (result == SDKERR_SERVER_IN_ANOTHER_CONF) {
        ReportConflict(result, answer);
    } else {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_ONEKEY_JOIN_CONF_NOTIFY, code);
        JoinOutcome::GetInstance().Fail(code);
    }
    OnFailure(result);

    IConfFactory& factory = *GetConfFactory();
    const tagCONFCTRL_S_LEAVE_CONF_PARAM leaveRequest = LeaveRequest(confHandle, isRejoinGoingOn);
    // If there is a conference object, the user comes from a conference and has open devices.
    if (!isRejoinGoingOn && factory.GetConfObject()) EngineOf(m_confServerType).silence();
    factory.DestroyConfJoin();
    if (confHandle) {
        const int refusal = oko_confctrl_leave_conf(leaveRequest);
        // If the servers have refused a first join, they do not list the user, and one request is enough.
        const bool mayBeListed =
            result == SDKERR_TIMEOUT || m_confJoinContext.joinResult.joinStatus != QVOSDK::JOIN_STATUS_NONE;
        if (mayBeListed) GivenUpJoins::GetInstance().NoteLeave(confHandle, refusal);
    }
    if (isRejoinGoingOn) return;
    AnonymousJoinConf::GetInstance().LogoutAnonymousConf();
    factory.LogoutNonceConf();
    factory.NotifyLeaveConf();
}

void ConfJoin::ReportConflict(uint32_t result, const tagCONFCTRL_S_SIGNATURE_INFO* answer) const {
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    const DeviceManager& devices = DeviceManager::GetInstance();
    WipedRecord<tagQvoConflictConfInfo> info;
    COPY_FIELDS(*info, joinParam, confId, isVideoConf);
    CopyText(info->confPwd, joinParam.confPwd.view());
    CopyText(info->accessNum, joinParam.joinText);
    info->isOpenCam = devices.m_camDetail.IsToStayOpen();
    info->isOpenMic = devices.m_micDetail.IsToStayOpen();
    info->isOpenSpk = devices.m_spkDetail.IsOpen();
    info->isConflict = 1;
    if (answer) {
        COPY_FIELDS(*info, *answer, conflictConfId, conflictConfSubject, conflictConfOwner,
                    isOwnConflictConf);
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_JOIN_VMR_CONF_CONFLICT>(static_cast<int>(result), 0, &*info);
    JoinOutcome::GetInstance().Fail(static_cast<int>(result), "", &*info);
}

// ---- An accepted join goes on: into the conference, or to a wait for it ----

tagSDKERR ConfJoin::HandleJoinConfResult(const tagQvoSignatureInfo& joinResult, uint32_t confHandle) {
    if (std::exchange(m_clearCacheOnNextResult, false)) {
        CallbackToQvosdkHelper::ClearConfCache();
        CallbackToQvosdkHelper::ClearVideoViewInfo(true);
        if (IConference* conf = GetConfFactory()->GetConfObject()) conf->ForgetLists();
        ConfReconnector::GetInst().ClearReconnectInfo();
    }
    m_confJoinContext.confHandle = confHandle;
    // A user who comes from a breakout conference may have to wait here, and leaves through the conference
    // object, which needs the new handle.
    if (IConference* conf = GetConfFactory()->GetConfObject()) conf->GetConfDetail().confHandle = confHandle;
    const QVOSDK::tagJoinStatusType statusBefore = m_confJoinContext.joinResult.joinStatus;
    const bool hasWaited = statusBefore == QVOSDK::JOIN_STATUS_GUEST_WAITING;
    UpdateJoinContext(joinResult);
    if (hasWaited && joinResult.joinStatus != QVOSDK::JOIN_STATUS_GUEST_WAITING) {
        oko_confctrl_subscribe_pre_conf_info(confHandle, 0);
    }
    LOG(Info) << "Join " << (m_confServerType == QVOSDK::CONF_SERVER_NMX ? "nmx" : "rtc")
              << " conf, join status:" << joinResult.joinStatus
              << ", m_isGuestWaitingRetryJoinRtcConf:" << m_isGuestWaitingRetryJoinRtcConf;

    UtState& state = UtEventNotify::State();
    state.selfRole = static_cast<int32_t>(joinResult.role);
    state.isWebinar = joinResult.isWebinar;
    state.isNmxSimuInterpret = joinResult.isSimuInterpret;
    state.joinStatus = joinResult.joinStatus;
    state.joinConfServerType = m_confServerType;
    OnAccepted(joinResult);

    // The devices may still be open from before a break, or from a breakout conference. They have to be
    // closed while the user waits, and before the user sends anything to a conference that may be the next
    // one.
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    const bool hasComeBack = joinParam.isReconnectJoin || joinParam.joinType;
    ConfReconnector& reconnector = ConfReconnector::GetInst();
    if (statusBefore == QVOSDK::JOIN_STATUS_NONE)
        reconnector.isConfDoubtful = hasComeBack && joinParam.joinType != kJoinBreakout;
    const bool isUuidKnown = reconnector.confUuids.contains(joinResult.confId);
    if (hasComeBack && (IsWaitingToEnter(joinResult.joinStatus) || isUuidKnown))
        EngineOf(m_confServerType).silence();
    switch (joinResult.joinStatus) {
        case QVOSDK::JOIN_STATUS_AUDIENCE_WAITING:
            WaitForConf(joinResult);
            return SDKERR_SUCCESS;
        case QVOSDK::JOIN_STATUS_GUEST_WAITING:
            HandleGuestWaitingBeforeConf(joinResult);
            return SDKERR_SUCCESS;
        case QVOSDK::JOIN_STATUS_WAITING_ROOM:
            HandleEnterWaitingRoom(joinResult);
            return SDKERR_SUCCESS;
        default:
            break;
    }
    reconnector.HandleEntry({joinResult.startTime, joinResult.roomId});
    // No list could confirm this conference. The servers may name no uuid for breakout conferences.
    if (!isUuidKnown) reconnector.isConfDoubtful = false;
    JoinOutcome::GetInstance().AwaitAnswer();  // the answer of the media room
    IConference* conf = ProvideConf();
    return conf ? EnterConf(*conf, joinResult) : FailRoomJoin(SDKERR_FAILED, "no conference object");
}

void ConfJoin::QueryConfInfo(const char* confId) {
    tagQvoGetConfInfoParam query{};
    CopyText(query.confId, confId);
    query.reserved3 = 1;  // a join asks
    GetConfFactory()->GetConfInfo(&query);
}

void ConfJoin::UpdateJoinContext(const tagQvoSignatureInfo& joinResult) {
    COPY_FIELDS(m_confJoinContext.joinResult, joinResult, joinStatus, confId, startTime, roomId, selfUserId,
                hasVideo, role);
}

/// Returns the present conference object, or a new one.
IConference* ConfJoin::ProvideConf() const {
    ConfFactory& factory = *GetConfFactory();
    if (IConference* conf = factory.GetConfObject()) return conf;
    const char* name =
        m_confServerType == QVOSDK::CONF_SERVER_NMX ? "NMXConferenceImpl" : "RTCConferenceImpl";
    LOG(Info) << "new " << name;
    const bool isVideo = m_confJoinContext.joinResult.hasVideo || m_confJoinContext.confJoinParam.isVideoConf;
    auto conf = MakeConference(isVideo, m_confServerType);
    if (!conf) {
        LOG(Error) << "new " << name << " failed";
        return nullptr;
    }
    return factory.SetConfObject(std::move(conf));
}

void ConfJoin::FillConfDetail(ConfInfoRecord& detail, const tagQvoSignatureInfo& joinResult) const {
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    detail.confHandle = m_confJoinContext.confHandle;
    detail.vmrConfId = joinResult.vmrConfId;
    detail.joinText = joinParam.joinText;
    detail.m_confSecretText = joinParam.confPwd;
    detail.m_confServerType = m_confServerType;
    detail.m_isWebinar = joinResult.isWebinar;
    COPY_FIELDS(detail, joinResult, joinStatus, hasVideo, allowAudience, joinMicMode);
    DevicesToReopen& toReopen = GetDevices().m_devicesToReopen;
    // For the audience, the microphone is closed as well. It stays closed when a phone call ends, or when the
    // computer's sound is available again.
    const bool isAudience = joinResult.role == QVOSDK::CONF_ROLE_AUDIENCE;
    // But a user who spoke in the audience may go on after the phone call.
    if (isAudience) toReopen.ofSpeaker.mic |= toReopen.micBeforePhoneCall;
    if (isAudience || detail.joinMicMode == kJoinWithClosedMic) toReopen.ForgetMic();
    if (isAudience) CurrentWishes().isMicOpenedByUser = false;  // the audience cannot speak

    ConfStatus& status = detail.confStatus;
    COPY_FIELDS(status, joinResult, confId, vmrConfId, confSubject, scheduserName, startTime, endTime,
                serverTime, audienceJoinUri, mediaType);
    CopyText(status.audiencePwd, joinResult.audiencePwd.view());
    status.viewShareState = joinResult.viewShare;
    status.isPaused = joinResult.joinStatus == QVOSDK::JOIN_STATUS_PAUSED;
    status.confRole = detail.joinedRole = static_cast<int32_t>(joinResult.role);
    detail.m_selfInfo.role = status.confRole;
    detail.rtcRole = isAudience ? joinResult.role : 0;  // the role with which the media room is joined
    detail.m_selfInfo.projectionRole = static_cast<int32_t>(joinParam.projectionRole);
    // A recording may begin before the list of participants comes. In a breakout conference, it belongs to
    // the main conference.
    if (!detail.IsBreakoutSubConf()) LocalRecorder::SetConfInfo(status.confSubject, status.confId);
    CopyText(detail.m_selfInfo.participantId, joinResult.selfUserId);

    LOG(Info) << "vmrId:" << joinResult.vmrId << ", confId:" << joinResult.confId
              << ", mediaType:" << joinResult.mediaType << ", role:" << joinResult.role
              << ", allowAudience:" << joinResult.allowAudience << ", viewShare: " << joinResult.viewShare
              << ", m_islocalConf: " << joinResult.isLocalConf;
    if (joinResult.viewShare == 0) UtEventNotify::AddUtEventForbiddenMobileViewShare(joinResult.confId);
}

bool ConfJoin::MayBeAboutThisJoin(const OkoMsgData& msg) const {
    const uint32_t confHandle = m_confJoinContext.confHandle;
    return confHandle ? msg.param1 == confHandle : m_isAnswerDue && MayBeAbout(msg, confHandle);
}

RoomUserInfo ConfJoin::GetRoomUserInfo() const {
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    return {.confId = m_confJoinContext.joinResult.confId,
            .joinText = joinParam.joinText,
            .confPwd = joinParam.confPwd,
            .inviteMode = joinParam.inviteMode};
}

tagSDKERR ConfJoin::FailRoomJoin(tagSDKERR result, const char* reason) {
    const int code = static_cast<int>(result);
    UtEventNotify::AddUtEventJoinConf(code, reason);
    if (ReturnToLiveWebinar(code)) return result;
    if (ConfReconnector::GetInst().HandleRoomRefused(code)) return result;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ONEKEY_JOIN_CONF_NOTIFY, code);
    JoinOutcome::GetInstance().Fail(code);
    GetConfFactory()->LeaveConfEx(QVO_LEAVE_CONF_ROOM_JOIN_FAILED, 0);
    return result;
}

/// The conference into which the servers have let the user, while its media room is still to be joined.
IConference* ConfJoin::ConfWithoutRoom() const {
    const bool isAnswered =
        !m_isAnswerDue && m_confJoinContext.joinResult.joinStatus != QVOSDK::JOIN_STATUS_NONE;
    const bool isRoomDue = isAnswered && JoinOutcome::GetInstance().IsOutcomeDue();
    return isRoomDue ? GetConfFactory()->GetConfObject() : nullptr;
}

bool ConfJoin::AskForRoomAgain() {
    constexpr uint32_t kPause = 2000;  // ms, as the next
    constexpr uint32_t kRandomPart = 2000;
    return ConfWithoutRoom() && m_roomAgain.Start(kPause + VESK_Random() % kRandomPart);
}

// ---- Leaving ----

tagSDKERR ConfJoin::LeaveConfEx(uint32_t leaveMode, uint32_t result) {
    LOG(Info) << "start";
    const QVOSDK::tagJoinStatusType joinStatus = m_confJoinContext.joinResult.joinStatus;
    const uint32_t confHandle = m_confJoinContext.confHandle;
    ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    if (joinStatus == QVOSDK::JOIN_STATUS_AUDIENCE_WAITING ||
        joinStatus == QVOSDK::JOIN_STATUS_GUEST_WAITING) {
        oko_confctrl_subscribe_pre_conf_info(confHandle, 0);
    }
    UtEventNotify::AddUtEventLeaveConf(joinParam.confId, static_cast<int32_t>(leaveMode), m_confServerType,
                                       static_cast<int32_t>(result));
    // Before the answer there is no handle. If the join is accepted later, GivenUpJoins leaves then.
    const bool isJoinSent = confHandle || m_isAnswerDue;
    const bool isRejoin = leaveMode == QVO_LEAVE_CONF_TO_REJOIN;
    const int refusal = isJoinSent ? oko_confctrl_leave_conf(LeaveRequest(confHandle, isRejoin)) : 0;
    joinParam.confPwd = {};
    joinParam.generalPwd = {};
    return static_cast<tagSDKERR>(refusal);
}

/// Also works while the user waits. The answer comes as an event.
tagSDKERR ConfJoin::EndConf() {
    LOG(Info) << "start";
    ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    const int result = oko_confctrl_end_conf(m_confJoinContext.confHandle, -1);
    if (result == 0) {
        UtEventNotify::AddUtEventLeaveConf(joinParam.confId, QVO_LEAVE_CONF, m_confServerType, 0);
        jointiming::Begin("ut_index_end_conf");
    } else {
        LOG(Error) << "m_confJoinContext.confJoinParam.confId = " << joinParam.confId
                   << ", EndConf confServerType: " << EngineOf(m_confServerType).name;
        UtEventNotify::AddUtEventEndConfLocal(result, joinParam.confId, "oko_confctrl_end_conf return failed",
                                              m_confServerType);
    }
    joinParam.confPwd = {};
    joinParam.generalPwd = {};
    return static_cast<tagSDKERR>(result);
}

tagCONFCTRL_S_LEAVE_CONF_PARAM ConfJoin::LeaveRequest(uint32_t confHandle, bool isRejoin) const {
    const bool isNmx = m_confServerType == QVOSDK::CONF_SERVER_NMX;
    return {.confHandle = confHandle,
            .isAnonymous = AnonymousJoinConf::GetInstance().IsAnonymousJoin(),
            .isRejoin = isRejoin,
            .isUseTempToken = isNmx && !isRejoin && GetConfFactory()->GetIsUseTempToken()};
}
