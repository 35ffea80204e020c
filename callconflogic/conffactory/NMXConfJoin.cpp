/*
 * Takes a join on the NMX engine from the request, through the answer and perhaps a waiting room,
 * into the media room. JoinRtcConf sends the request, the ConfJoin hooks react to the answer, and
 * EnterConf fills the conference's record before JoinRoom either closes a stream viewer's devices
 * or asks the engine to join. If the servers name other media servers, JoinRefreshedRoom asks the
 * engine once more. A viewer changes to the conference, or back, by leaving and sending a new
 * request; isLiveWebinarAudience in the join parameters decides which of the two is asked for.
 */
#include "conffactory/NMXConfJoin.h"

#include <utility>

#include "confctrl/CallConfController.h"
#include "confctrl/IConference.h"
#include "confctrl/record/LocalRecorder.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/GivenUpJoins.h"
#include "conffactory/JoinOutcome.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "nmxadaptor/E2EEUtil.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/SignatureInfo.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "telemetry/JoinTiming.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/ResultCodes.h"

/// Only if the user is changing from the live stream to the conference.
static void ReportRejoinFromLiveWebinar(uint32_t result) {
    // The reason is reset after the report, so a rejoin is reported once, whether by OnAnswer or
    // by a request that could not be sent.
    if (UtEventNotify::State().liveWebinarRejoinReason == 0) return;
    UtEventNotify::FinishUtEventRejoinRtcConfFromLiveWebinar(static_cast<int32_t>(result));
    UtEventNotify::State().liveWebinarRejoinReason = 0;
}

const MsgRow<NMXConfJoin> NMXConfJoin::kRows[] = {
    {CONFCTRL_E_EVT_REJOIN_CONF_RESULT, &NMXConfJoin::HandleRejoinConfFail},
    {CONFCTRL_E_EVT_APP_REFRESH_NMX_RESULT, &NMXConfJoin::HandleAppRefreshNmxResult},
};

NMXConfJoin::NMXConfJoin(const std::string& corpId)
    : ConfJoin(QVOSDK::CONF_SERVER_NMX, corpId), m_messages(*this, kRows) {
    LOG(Info) << "NMXConfJoin(corpId), corpId: " << corpId;
}

void NMXConfJoin::Close() {
    m_messages.Close();
    ConfJoin::Close();
    LOG(Info) << " nmxConfJoin destructor";
}

// ---- The request ----

tagSDKERR NMXConfJoin::EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle) {
    jointiming::EndStep(jointiming::kSteps, "CheckConfWss");
    // Has to come before JoinRtcConf, which reads the request from m_confJoinContext and not from
    // `param`.
    TakeParam(param, confHandle);
    UtEventNotify::State().isOfflineJoin = param.isOfflineJoin;
    UtEventNotify::UpdateCurrentJoinConfState("confctrl");
    GetConfFactory()->SetIsOfflineJoinConf(param.isOfflineJoin != 0);
    GetConfFactory()->SetIsUseTempToken(param.isUseTempToken != 0);
    return JoinRtcConf(param.skipJoinRequest != 0);
}

// Used for the first join and for both changes between live stream and conference, which set
// isLiveWebinarAudience beforehand. Zero means only that the request is on its way; the outcome
// comes with the answer.
tagSDKERR NMXConfJoin::JoinRtcConf(bool skipJoinRequest) {
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    LOG(Info) << "start JoinRtcConf confId " << joinParam.confId << ",joinType: " << joinParam.joinType
              << ", projectionRole: " << joinParam.projectionRole
              << ", isLiveWebinarAudience: " << joinParam.isLiveWebinarAudience;
    jointiming::Begin(jointiming::kSignature);
    UtState& state = UtEventNotify::State();
    state.isLiveWebinarAudience = joinParam.isLiveWebinarAudience;
    if (joinParam.isLiveWebinarAudience) {
        UtEventNotify::AddUtEventLiveWebinarAudience(joinParam.isLiveWebinarAudience);
    }
    jointiming::BeginStep(jointiming::kSteps, "JoinRtc");
    return SendFirstRequest(skipJoinRequest);
}

void NMXConfJoin::FillJoinRequest(tagCONFCTRL_S_JOIN_CONF_PARAM& request, Occasion occasion) const {
    constexpr uint32_t kJoinTypeRunningMode = 4;
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    COPY_FIELDS(request, joinParam, isLiveWebinarAudience, projectionRole, joinExtra1, joinExtra2);
    request.serverMultiPicType = GetConfFactory()->GetServerMultiPicType();
    request.serverCodecType = GetConfFactory()->GetServerCodecType();
    // Requests on other occasions carry only the fields above. The join option and the join type
    // belong to the first one.
    if (occasion != Occasion::FirstRequest) return;
    request.joinOption = joinParam.joinOption;
    // A join type of 0 becomes 4 while rejoining for a new running mode. A type that the caller
    // has set, such as 2, is sent unchanged.
    const bool isNewRunningMode = ConfReconnector::GetInst().m_rejoinType == REJOIN_RUNNING_MODE;
    request.joinType =
        joinParam.joinType == 0 && isNewRunningMode ? kJoinTypeRunningMode : joinParam.joinType;
}

// ---- The answer ----

void NMXConfJoin::OnAnswer(uint32_t result) {
    // The step may have been begun by JoinRtcConf or, after a wait, by OnLettingIn. Each uses its
    // own list of steps, so it is ended in both.
    jointiming::EndStep(jointiming::kSteps, "JoinRtc");
    jointiming::EndStep(jointiming::kStepsAfterWaiting, "JoinRtc");
    ReportRejoinFromLiveWebinar(result);
}

void NMXConfJoin::OnAccepted(const tagQvoSignatureInfo& joinResult) {
    OkoSetGlobalInt32Cfg(CFG_HAS_VIDEO, static_cast<int32_t>(joinResult.hasVideo));
    OkoSetGlobalInt32Cfg(CFG_JOIN_SWITCH_61, 0);
    OkoSetGlobalInt32Cfg(CFG_JOIN_SWITCH_62, 0);
    // Only the audience can watch a live stream.
    if (joinResult.role != QVOSDK::CONF_ROLE_AUDIENCE)
        m_confJoinContext.confJoinParam.isLiveWebinarAudience = 0;
    // The camera's state is reported here only to a user who has to wait. The others go on without
    // this message.
    if (!IsWaitingToEnter(joinResult.joinStatus)) return;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_STATE, QVO_DEVICE_CAMERA,
                        GetDevices().m_camDetail.StateForApplication());
}

void NMXConfJoin::OnWaiting() {
    GetConfFactory()->ClearPublicConfParamCache();
}

void NMXConfJoin::OnFailure(uint32_t result) {
    // Other failures leave the cached conference and the video views as they are here.
    if (result != SDKERR_SERVER_AUDIENCE_FULL) return;
    LOG(Error) << "Normal audience num reach max: " << result;
    CallbackToQvosdkHelper::ClearConfCache();
    CallbackToQvosdkHelper::ClearVideoViewInfo(true);
}

// ---- The waiting room ----

void NMXConfJoin::HandleEnterWaitingRoom(const tagQvoSignatureInfo& joinResult) {
    KeepHandInWaitingRoom();
    EnterWaitingRoom(joinResult);
    // A local recording must not run on while the user waits, so it is stopped and its end
    // reported with this join's handle.
    LocalRecorder::StopLocalRecord(RECORD_STOP_WAITING_ROOM);
    LocalRecorder::ReportClientRecordStatus(m_confJoinContext.confHandle, 0);
    OnWaiting();
    NMXAdaptor::RtcEnableWaitingRoomMode(false);
}

const char* NMXConfJoin::WaitingRoomTopics() const {
    // The two literals form one list separated by commas. The comma at the end of the first must
    // stay, or two topics would merge into one unknown name.
    return "WaitingRoomInfoNotify,LocalControl,WaitingRoomManagerListNotify,WaitingListForUserNotify,"
           "WaitingRoomImNotify";
}

void NMXConfJoin::OnLettingIn() {
    using namespace jointiming;
    // The time spent waiting is not part of the join, so timing starts again here. OnAnswer ends
    // this step, and JoinRoom ends the "NMXInit" step that PrepareEngine begins.
    Begin(kStepsAfterWaiting);
    BeginStep(kStepsAfterWaiting, "JoinRtc");
    UtEventNotify::StartJoinConfTiming(UT_JOIN_FROM_WAITING_ROOM);
    UtEventNotify::SetConfId(m_confJoinContext.confJoinParam.confId);
}

// ---- Into the conference ----

tagSDKERR NMXConfJoin::EnterConf(IConference& conf, const tagQvoSignatureInfo& joinResult) {
    // The room is saved first, for ConfReconnector. The record must be complete before the checks
    // below, because FillNmxConfDetail sets detail.isLiveWebinarAudience.
    ConfReconnector::GetInst().NMXMediaSaveJoinRoomInfo(joinResult, joinResult.isSupportE2E);
    ConfInfoRecord& detail = conf.GetConfDetail();
    FillConfDetail(detail, joinResult);
    FillNmxConfDetail(detail, joinResult);
    // A host has moved the user to the audience during the break, so no list will show a change.
    const bool isMoved = m_confJoinContext.confJoinParam.isReconnectJoin &&
                         !ConfReconnector::GetInst().GetReconnectInfo().wasAudience;
    if (isMoved && joinResult.role == QVOSDK::CONF_ROLE_AUDIENCE) {
        LocalRecorder::StopLocalRecord(RECORD_STOP_ROLE_CHANGED);
        CallConfController::SetAudioRecordState(0, 0);
    }
    if (detail.isLiveWebinarAudience) {
        FollowLiveWebinar();
        // A stream that is paused already is reported from the answer, as the subscription has
        // only just been asked for.
        if (joinResult.joinStatus == QVOSDK::JOIN_STATUS_PAUSED) CallbackToQvosdkHelper::HandleIsPause(1);
    }
    const tagSDKERR result = JoinRoom(conf, joinResult);
    // The wish is cleared even if the room could not be joined, so that it does not affect a later
    // join. With the wish set and result 0, the user goes straight on to the conference; with
    // another result, that result is returned.
    if (!std::exchange(m_isStreamUnwanted, false) || result) return result;
    return RejoinRtcConfFromLiveWebinar();
}

/// Retried after a refusal. Otherwise the user would not be told of pauses and other events.
void NMXConfJoin::FollowLiveWebinar() {
    // The retry runs this method again, so this check also ends the retries once the user has left
    // the stream.
    if (!m_confJoinContext.confJoinParam.isLiveWebinarAudience) return;
    m_followAgain.After(oko_confctrl_subscribe_conf_info_for_3L_audience(m_confJoinContext.confHandle, 1));
}

void NMXConfJoin::FillNmxConfDetail(ConfInfoRecord& detail, const tagQvoSignatureInfo& joinResult) const {
    const ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    detail.isLiveWebinarAudience = joinParam.isLiveWebinarAudience;
    detail.m_isUseConfctrlTempToken = joinParam.isUseTempToken;
    // PrepareEngine has noted this time when the answer came, while joinRunTime is taken now. The
    // two differ by the time spent on preparing the engine and the conference.
    detail.joinResultTime = GetJoinResultTime();
    detail.joinRunTime = VESK_GetSysRunTimeEx();
    detail.m_islocalConf = joinResult.isLocalConf != 0;
    detail.m_defaultViewSharePolicy = joinResult.defaultViewSharePolicy;

    ConfStatus& status = detail.confStatus;
    COPY_FIELDS(status, joinResult, isP2PConf, immediatelyConfStartMode, isCtd, isHighResolution,
                forbiddenOpenCamera, isSupportSecondaryDialing);
    status.forbiddenScreenShotsEnableType = joinResult.forbidScreenShotsEnableType;
    OkoSetGlobalInt32Cfg(CFG_FORBID_SCREEN_SHOTS,
                         static_cast<int32_t>(joinResult.forbidScreenShotsEnableType));
    NMXAdaptor::SetEncParamOption(joinResult.isHighResolution);
}

/// The application may leave the conference during one of these reports. Then nothing more is done.
tagSDKERR NMXConfJoin::JoinRoom(IConference& conf, const tagQvoSignatureInfo& joinResult) {
    // Compares addresses only, so it can be asked even after the conference is gone. `conf` and
    // `detail` refer to that conference and may be used after a report only if this returns true.
    const auto isCurrent = [&conf] { return GetConfFactory()->GetConfObject() == &conf; };
    ConfInfoRecord& detail = conf.GetConfDetail();
    if (HasMoved(joinResult.joinStatus)) conf.RegisterRawDataCallback();
    DeviceManager::GetInstance().SwitchDevicePolicy();
    NMXAdaptor::RtcSetConfCorpId(m_corpId);
    jointiming::EndStep(jointiming::kSteps, "NMXInit");
    jointiming::EndStep(jointiming::kStepsAfterWaiting, "NMXInit");
    LOG(Info) << "isLiveWebinarAudience: " << detail.isLiveWebinarAudience;

    const uint32_t isVideo = m_confJoinContext.confJoinParam.isVideoConf;
    if (detail.isLiveWebinarAudience) {
        // The rest of the audience joins a media room, which closes the devices. A viewer of the live stream
        // has none, so they are closed here.
        DeviceManager& devices = DeviceManager::GetInstance();
        devices.OpenCamera(kDeviceClosed, true);
        devices.OpenMic(false);
        // The speaker is set to the state it already has, so unlike the camera and the microphone
        // it is not closed.
        devices.OpenSpeaker(devices.m_spkDetail.IsOpen());
        ConfReconnector::GetInst().isRestoreDue = true;
        // The engine is not asked to join for a viewer and will not answer, so the join is settled
        // as a success here.
        JoinOutcome::GetInstance().Succeed(detail);
        UtEventNotify::AddUtEventJoinConf(SDKERR_SUCCESS, "");  // no media room reports it
    } else if (const tagSDKERR refusal = E2EEUtil::PrepareConf(joinResult.isSupportE2E)) {
        FailRoomJoin(refusal, "media cannot be encrypted as wanted");
        // If the room is asked for again, the user is still on the way in. The reports below go
        // out as usual, and the method returns success although this attempt was refused.
        if (!IsRoomAskedAgain()) return refusal;  // otherwise, the rest is told now
    } else {
        uint32_t joinId = 0;
        const tagSDKERR result = NMXAdaptor::RtcOnekeyJoinConf(m_confJoinContext.confHandle, &joinId, isVideo,
                                                               GetRoomUserInfo(), joinResult);
        // The join may have been settled, or the conference left, during the call. The failure is
        // then not handled a second time.
        if (result && isCurrent() && JoinOutcome::GetInstance().IsOutcomeDue()) {
            return FailRoomJoin(result, "NMXAdaptor::RtcOnekeyJoinConf fail");
        }
    }
    // Ordinary members get this report too, with isLiveWebinarAudience 0, so the application also
    // learns that the user is no longer a viewer.
    QVOSDK::tagLiveWebinarInfo webinar{};
    webinar.isLiveWebinarAudience = m_confJoinContext.confJoinParam.isLiveWebinarAudience;
    COPY_FIELDS(webinar, joinResult, audienceText1, audienceText2, audienceText3);
    CallbackToQvosdkHelper::OnLiveWebinarAudienceInfo(&webinar);
    if (!isCurrent()) {
        LOG(Error) << "join conf failed destroyed pconf.";
        return SDKERR_FAILED;
    }

    // After a break or a wait, the conference may not be encrypted any more.
    if (joinResult.isSupportE2E || CallbackToQvosdkHelper::GetMeetingInfo().isSupportE2E) {
        CallbackToQvosdkHelper::ReportMeetingInfo(joinResult);
    }
    // JoinRefreshedRoom takes the wish for encryption from this flag if the media servers are
    // replaced later.
    detail.isChipEncrypt = joinResult.isSupportE2E != 0;
    ReportJoinedConf(detail);
    return SDKERR_SUCCESS;
}

void NMXConfJoin::JoinRoomAgain(IConference& conf) {
    ConfReconnector::GetInst().JoinMediaRoom(conf);
}

void NMXConfJoin::ReportJoinedConf(const ConfInfoRecord& detail) const {
    // These reports read the conference's record, so they come last, after the check that the
    // conference still exists.
    CallbackToQvosdkHelper::OnSelfRoleChanged(detail);
    CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(detail);
    CallbackToQvosdkHelper::HandleForbiddenScreenShotsEnable(detail);
    CallbackToQvosdkHelper::HandleIsOnlyOpenCamera(detail);
    CallbackToQvosdkHelper::OnSelfShareModeChanged(detail);
    CallbackToQvosdkHelper::OnSupportSecondaryDialingNotify(detail.confStatus.isSupportSecondaryDialing);
}

// ---- Later events ----

void NMXConfJoin::HandleRejoinConfFail(const OkoMsgData& msg) {
    // Only a timeout that may concern this conference leads to a rejoin. Other results are logged
    // and dropped.
    if (msg.param2 != SDKERR_TIMEOUT || !MayBeAbout(msg, m_confJoinContext.confHandle)) {
        LOG(Error) << "illegal";
        return;
    }
    LOG(Info) << "HandleRejoinConfFail for breakoutconf";
    ConfReconnector::GetInst().RejoinConfByReconnect(REJOIN_NO_STREAM);
}

/// The servers name other media servers, because those of the join could not be reached.
void NMXConfJoin::HandleAppRefreshNmxResult(const OkoMsgData& msg) {
    // JoinRefreshedRoom begins this step whenever it asks the engine, so a further message about
    // other servers ends it.
    jointiming::EndStep(jointiming::kSteps, "SecondNmxFailed");
    const auto* refresh = Payload<tagCONFCTRL_S_REFRESH_NMX_RESULT>(msg);
    // A late message must not disturb a join that is already settled, or another conference.
    if (!JoinOutcome::GetInstance().IsOutcomeDue() || !MayBeAbout(msg, m_confJoinContext.confHandle)) {
        LOG(Warn) << "no join waits for other media servers";
        return;
    }
    // Without a payload there is no result to read, so the join fails as if the servers had not
    // answered in time.
    if (!refresh) {
        FailRoomJoin(static_cast<tagSDKERR>(SDKERR_TIMEOUT), "the servers have named no other media servers");
        return;
    }
    const auto result = static_cast<int32_t>(refresh->result);
    UtEventNotify::AddUtEventApplyRefreshNmxResult(result, refresh->returnDesc, refresh->sdkErrorCode);
    if (result) {
        // A copy, taken before the stored text is cleared below, because Fail still needs it.
        const std::string errorMsg = NMXAdaptor::GetNmxRefreshInfo();
        LOG(Error) << "RefreshNmx failed: " << result << " errorMsg: " << errorMsg;
        NMXAdaptor::SaveNmxRefreshInfo("");
        const int code = static_cast<int>(refresh->sdkErrorCode);
        // If the reconnector deals with the refusal, the join is neither failed nor the conference
        // left here.
        if (ConfReconnector::GetInst().HandleRoomRefused(code)) return;
        // The outcome is settled with the servers' code before the conference is left, so the
        // leaving does not decide what is reported.
        JoinOutcome::GetInstance().Fail(code, errorMsg.c_str());
        GetConfFactory()->LeaveConfEx(QVO_LEAVE_CONF_REFRESH_FAILED, 0);
        return;
    }
    IConference* conf = GetConfFactory()->GetConfObject();
    // The user may have left while the servers were looking for other media servers.
    if (!conf) {
        LOG(Error) << "pConf is null ,no need to refresh nmx";
        FailRoomJoin(ENGINE_NO_CONF, "no conference for other media servers");
        return;
    }
    JoinRefreshedRoom(*conf, *refresh);
}

void NMXConfJoin::JoinRefreshedRoom(IConference& conf, const tagCONFCTRL_S_REFRESH_NMX_RESULT& refresh) {
    const tagCONFCTRL_S_NMX_JOIN_INFO& room = refresh.joinInfo;
    const ConfInfoRecord& detail = conf.GetConfDetail();
    MainRoomInfo info;
    // The message supplies the servers. Microphone mode, role and camera ban come from the
    // conference as it stands now, since they may have changed since the first answer.
    FillRoomInfo(info, room);
    info.joinMicMode = detail.joinMicMode;
    info.role = conf.RoleInRoom();
    info.forbiddenOpenCamera = detail.confStatus.forbiddenOpenCamera;

    NMXAdaptor::RtcSetAppId(room.appId);
    NMXAdaptor::RtcSetRtcUrl(room.mrcDomain);
    NMXAdaptor::RtcSetBackupIp(room.mrcExternalIp, room.mrcInternalIp, room.extraMrcAddr1);
    // Saved before the attempt, so that a later reconnection uses the new servers and not those
    // that could not be reached.
    ConfReconnector::GetInst().NMXMediaSaveJoinRoomInfo(info, detail.isChipEncrypt);
    UtState& state = UtEventNotify::State();
    state.joinConfByRefreshNmx = true;
    // The node used so far becomes the faulty one. With "a" stored and "b" named now, faultNmxIds
    // becomes "a" and successNmxId "b".
    state.faultNmxIds = std::exchange(state.successNmxId, room.mediaNodeName);
    UtEventNotify::UpdateCurrentNmxDomainUrls(room.mrcDomain);

    // A viewer of the live stream joins no media room. For a viewer, the new servers are only
    // stored.
    if (!detail.isLiveWebinarAudience) {
        if (const tagSDKERR result = E2EEUtil::PrepareConf(detail.isChipEncrypt)) {
            FailRoomJoin(result, "media cannot be encrypted as wanted");
            return;
        }
        jointiming::BeginStep(jointiming::kSteps, "SecondNmxFailed");
        JoinOutcome& outcome = JoinOutcome::GetInstance();
        // Must come before the call to the engine. An answer that arrives during the call then
        // finds a join waiting for it, and IsOutcomeDue below can tell whether it has been
        // settled.
        outcome.AwaitAnswer();
        uint32_t joinId = 0;
        const tagSDKERR result = NMXAdaptor::RtcOnekeyJoinConf(
            detail.confHandle, &joinId, m_confJoinContext.confJoinParam.isVideoConf, GetRoomUserInfo(), info);
        // Checked before the result, because the conference, and `detail` with it, may have gone
        // during the call.
        if (GetConfFactory()->GetConfObject() != &conf) {
            LOG(Error) << "join conf failed destroyed pconf.";
            return;
        }
        if (result && outcome.IsOutcomeDue()) {
            FailRoomJoin(result, "NMXAdaptor::RtcOnekeyJoinConf fail");
            return;
        }
    }
}

// ---- Watching a webinar as a live stream, and joining the conference from there ----

tagSDKERR NMXConfJoin::RejoinRtcConfFromLiveWebinar() {
    ConfJoinContext::JoinParam& joinParam = m_confJoinContext.confJoinParam;
    // The flag is cleared further down, so a second call during the change does nothing and
    // returns success.
    if (!joinParam.isLiveWebinarAudience) return SDKERR_SUCCESS;
    // EnterConf finds the wish after it has joined the stream, and calls this method again.
    if (IsAnswerDue()) {  // there is nothing to leave yet
        m_isStreamUnwanted = true;
        return SDKERR_SUCCESS;
    }
    m_clearCacheOnNextResult = true;
    // Must be cleared before JoinRtcConf, since FillJoinRequest copies the flag into the request.
    // It also stops the retries of FollowLiveWebinar.
    joinParam.isLiveWebinarAudience = 0;
    UtEventNotify::State().isFailureReported = false;
    jointiming::Begin("ut_index_event_rejoin_rtc_conf_from_live_webinar");
    jointiming::Begin(jointiming::kLocal);
    jointiming::Begin(jointiming::kSteps);

    LOG(Info) << "start";
    const uint32_t confHandle = m_confJoinContext.confHandle;
    // Takes back the subscription made by FollowLiveWebinar, while the handle still stands for the
    // live stream.
    oko_confctrl_subscribe_conf_info_for_3L_audience(confHandle, 0);
    GivenUpJoins::GetInstance().NoteChangeOfPlace(confHandle);
    oko_confctrl_leave_conf(LeaveRequest(confHandle, true));
    // If the user has changed the name in the live stream, the conference has to get the new name.
    const std::string& name = CurrentWishes().name;
    // An empty name means that the user has not asked for another one, so the configured name
    // stays.
    if (!name.empty()) SetCfgText(CFG_SELF_NAME, name.c_str());
    if (const tagSDKERR result = JoinRtcConf(false)) {
        // No answer will come for a request that was not sent, so OnAnswer cannot make this
        // report.
        ReportRejoinFromLiveWebinar(result);
        return FailRoomJoin(result, "oko_confctrl_join_conf fail");
    }
    JoinOutcome::GetInstance().AwaitAnswer();
    return SDKERR_SUCCESS;
}

// Undoes a change to the conference that was refused: leaves the room and the conference, then
// joins the live stream again. Returns true once that request is sent. On false, the user has not
// been brought back to the stream, and the caller has to deal with the failure.
bool NMXConfJoin::ReturnToLiveWebinar(int result) {
    IConference* conf = GetConfFactory()->GetConfObject();
    // Without a conference there is nothing to return to. If the flag cannot be taken back,
    // nothing has been changed yet beyond that call.
    if (!conf || !conf->SetJoinResultFlag(false)) return false;
    conf->GetConfDetail().m_isRoomJoined = 0;  // the user is not in the room
    NMXAdaptor::RtcLeaveRoom(0);               // the engine may still be joining it
    LOG(Warn) << "the user stays a viewer, and the hand is not raised: " << result;
    ConfReconnector::GetInst().NoteRefusal(result);
    CurrentWishes().hand.wanted.reset();  // otherwise the next rejoin would raise it
    // Reported here because the join itself goes on: the next answer awaited is that for the live
    // stream, not for the refused change.
    JoinOutcome::ReportFailure(result, "");
    MsgCenter::NotifyUI(UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT, result, 1);
    // If only the engine has refused the user, the servers have let the user in.
    GivenUpJoins::GetInstance().NoteChangeOfPlace(m_confJoinContext.confHandle);
    oko_confctrl_leave_conf(LeaveRequest(m_confJoinContext.confHandle, true));
    // Set only after the leave request and before JoinRtcConf, so that the new request asks for
    // the live stream.
    m_confJoinContext.confJoinParam.isLiveWebinarAudience = 1;
    jointiming::Begin(jointiming::kLocal);
    // The refusal has been reported already, but the user is now in neither place, so the caller
    // must not treat this as a return.
    if (JoinRtcConf(false)) return false;
    JoinOutcome::GetInstance().AwaitAnswer();
    return true;
}
