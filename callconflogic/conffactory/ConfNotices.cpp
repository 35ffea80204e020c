/*
 * Takes the messages that conference control and a few other modules send, and passes them on as
 * callbacks to the application, UI notices and usage events. A table pairs each message id with a
 * handler, and IsWanted decides whether a message concerns the user at all. A handler reads its
 * result from param1 or param2, depending on the message, and checks its payload for null before
 * use. What it needs to know about the conference comes from shared objects such as the conference
 * factory, the current conference record and the user's wishes. A few handlers also act on the
 * library or the media, for instance after the link comes back or when sharing could not start.
 */
#include "conffactory/ConfNotices.h"

#include <utility>

#include "confctrl/CallConfController.h"
#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/GivenUpJoins.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "oko_httptrans.h"
#include "people/ConfRecords.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo/sdk/attendee.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/Settings.h"

namespace {

// Used as the server type in the live event when there is no conference record to read it from.
constexpr int32_t kUnknownServer = 6;

// The three water mark handlers share one usage event, and this value tells their reports apart.
// The numbers go into the event as they are, so renumbering them changes what is reported.
enum WaterMarkType : int32_t { kPicture = 0, kGuardedAudio = 1, kGuardedVideo = 2 };

// Gives an empty id when there is no current conference, so callers need no check of their own.
// The id is a copy and stays valid if the record goes away.
std::string ConfId() {
    return CurrentConf() ? CurrentConf()->confStatus.confId : std::string();
}

}  // namespace

// A new message needs a row here besides its handler, because the rows are the only link between
// the two. The ids are not all from conference control: the proxy error, the readiness of the data
// conference and the wake-up notice are in here too.
const MsgRow<ConfNotices> ConfNotices::kRows[] = {
    {CONFCTRL_E_EVT_ADD_ATTENDEE_WITH_PWD_RESULT, &ConfNotices::HandleAddAttendeeWithPwdResult},
    {CONFCTRL_E_EVT_UPLOAD_PSTN_MISS_CALL_INFO_RESULT, &ConfNotices::OnUploadPstnMissCallInfoResult},
    {CONFCTRL_E_EVT_RENAME_SITE_RESULT, &ConfNotices::HandleRenameSiteResult},
    {CONFCTRL_E_EVT_PAUSE_CONF_RESULT, &ConfNotices::OnPauseConfResult},
    {CONFCTRL_E_EVT_EXTEND_CONF_NOTIFY, &ConfNotices::OnExtendConfNotify},
    {CONFCTRL_E_EVT_RECORD_ERR_CONF_NOTIFY, &ConfNotices::OnConfCloudRecordErrorNotify},
    {CONFCTRL_E_EVT_NMX_LIVE_RESULT, &ConfNotices::OnRecvNmxLiveResult},
    {CONFCTRL_E_EVT_CONFERENCE_VOTE_INFO_NOTIFY, &ConfNotices::OnVoteInfoNotify},
    {CONFCTRL_E_EVT_RECV_MSG_FROM_CONTROLLER_NOTIFY, &ConfNotices::HandleRecvFromControllerNotify},
    {CONFCTRL_E_EVT_IMAGE_AUDIT_RESULT_NOTIFY, &ConfNotices::HandleImageAuditResultNotify},
    {CONFCTRL_E_EVT_APP_NOTIFY, &ConfNotices::HandleAppNotify},
    {CONFCTRL_E_EVT_ECHO_DETECTION, &ConfNotices::HandleEchoDetection},
    {CONFCTRL_E_EVT_SPEAKER_CHANGE_RESULT, &ConfNotices::OnReportSpeakerChangeNotify},
    {CONFCTRL_E_EVT_CONF_INFO_IND, &ConfNotices::OnConfInfoInd},
    {CONFCTRL_E_EVT_CTREAT_CALLID_RESULT, &ConfNotices::OnCreateCallIdResult},
    {CONFCTRL_E_EVT_REPORT_DEVICE_IND, &ConfNotices::OnReportDeviceIndNotify},
    {CONFCTRL_E_EVT_REPORT_SIMCALL_STATUS_CONFRECONNECT,
     &ConfNotices::HandleReportSimCallStatusConfReconnect},
    {CONFCTRL_E_EVT_SET_AUTOMUTE_RESULT, &ConfNotices::HandleSetAutoMuteResult},
    {CONFCTRL_E_EVT_SET_QA_MODE_RESULT, &ConfNotices::HandleSetQAModeResult},
    {CONFCTRL_E_EVT_SET_REC_PICTURE_RESULT, &ConfNotices::HandleSetRecPictureResult},
    {CONFCTRL_E_EVT_CALL_SECONDARY_DIALING_RESULT, &ConfNotices::HandleCallSecondaryDialingResult},
    {CONFCTRL_E_EVT_SET_CUSTOM_INFO_RESULT, &ConfNotices::HandleSetCustomInfoResult},
    {CONFCTRL_E_EVT_SET_FORBIDDEN_SCREEN_SHOTS_ENABLE_RESULT,
     &ConfNotices::HandleSetForbiddenScreenShotsEnableResult},
    {CONFCTRL_E_EVT_SET_WATER_MARK_ENABLE_RESULT, &ConfNotices::HandleSetWaterMarkEnableResult},
    {CONFCTRL_E_EVT_SET_DATA_GUARD_AUDIO_ENABLE_RESULT, &ConfNotices::HandleSetDataGuardAudioEnableResult},
    {CONFCTRL_E_EVT_SET_DATA_GUARD_VIDEO_ENABLE_RESULT, &ConfNotices::HandleSetDataGuardVideoEnableResult},
    {CONFCTRL_E_EVT_CONFCTRL_STATUS_CHANGE, &ConfNotices::OnConfCtrlStatusChange},
    {CONFCTRL_E_EVT_CONFCTRL_ESTABLISH_SUCCESS, &ConfNotices::OnConfCtrlEstablishSuccess},
    {CONFCTRL_E_EVT_HEARTBEAT_NOTIFY, &ConfNotices::HandleHeartbeatNotify},
    {CONFCTRL_E_EVT_PUBLIC_MEDIA_RESULT_NOTIFY, &ConfNotices::HandlePublicMediaResultNotify},
    {CONFCTRL_E_EVT_VIDEO_MAX_RECV_BANDWIDTH_NOTIFY, &ConfNotices::HandleVideoMaxRecvBandwidthNotify},
    {CONFCTRL_E_EVT_DATA_MAX_RECV_BANDWIDTH_NOTIFY, &ConfNotices::HandleDataMaxRecvBandwidthNotify},
    {CONFCTRL_E_EVT_OPERATE_NETWORK_ERROR_NOTIFY, &ConfNotices::HandleOperateNetworkErrNotify},
    {PROXY_AUTH_ERROR_DOT_DATA, &ConfNotices::HandleNetWorkProxyErrorDotData},
    {DATA_CONF_RECV_READY, &ConfNotices::HandleDataRecvReadyResult},
    {CONFCTRL_E_EVT_DATACONF_START_SHARE_FAILED, &ConfNotices::HandleDataConfStartShareFail},
    {CONFCTRL_E_EVT_DATACONF_SHARE_INIT_FAILED, &ConfNotices::HandleDataConfShareInitFail},
    {CONFCTRL_E_EVT_CLEAR_AND_SMOOTH_CHANGE_NOTIFY, &ConfNotices::HandleDataClearAndSmoothChangeNotify},
    {CONFCTRL_E_EVT_UT_EVENT_ADD_ARGS, &ConfNotices::HandleUtEventAddArgsNotify},
    {CONFCTRL_E_EVT_CONF_IM_NOTIFY, &ConfNotices::HandleConfIMNotify},
    {CONFCTRL_E_EVT_BROADCAST_IM_NOTIFY, &ConfNotices::HandleBroadcastImNotify},
    {CONFCTRL_E_EVT_WAITING_ROOM_IM_NOTIFY, &ConfNotices::HandleWaitingRoomImNofity},
    {CONFCTRL_E_EVT_SEND_CHAT_MESSAGE_RESULT, &ConfNotices::HandleSendChatMessageResult},
    {CONFCTRL_E_EVT_QUERY_CHAT_MESSAGE_RESULT, &ConfNotices::HandleQueryChatMessageResult},
    {CONFCTRL_E_EVT_RE_QUERY_CHAT_MESSAGE_NOTIFY, &ConfNotices::ReQueryChatMessageNotify},
    {WAKEUP_SDK_NOTIFY, &ConfNotices::HandleWakeupSDKNotify},
};

// There is no separate call to start: the table gets the receiver, the rows, the module and the
// filter here.
ConfNotices::ConfNotices() : m_messages(*this, kRows, CK_MSG_MODULE_OKO, &ConfNotices::IsWanted) {}

// A message passes on either of two grounds: it is an answer that has to be told in any case, or
// it may be about the present conference. The handle is asked for anew each time, so the filter
// follows the user from one conference to the next.
bool ConfNotices::IsWanted(const OkoMsgData& msg) const {
    return IsAnswerToTell(msg) || MayBeAbout(msg, GetConfFactory()->GetConfHandle());
}

// ---- Conference management ----

void ConfNotices::HandleAddAttendeeWithPwdResult(const OkoMsgData& msg) {
    // Here the result is in param1. Other messages carry it in param2, as in OnPauseConfResult, so
    // check the message before copying a handler.
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ADD_ATTENDEE_WITH_PWD_RESULT, static_cast<int>(msg.param1));
}

void ConfNotices::OnUploadPstnMissCallInfoResult(const OkoMsgData& msg) {
    const auto* call = Payload<tagCONFCTRL_S_PSTN_MISS_CALL_INFO>(msg);
    // The usage event is built from the call's record, so without one there is nothing to report.
    if (!call) {
        LOG(Error) << "OnUploadPstnMissCallInfoResult  has no result";
        return;
    }
    LOG(Info) << "OnUploadPstnMissCallInfoResult ret : " << msg.param1;
    UtEventNotify::AddUtEventUploadPstnMissCallFail(*call, static_cast<int32_t>(msg.param1));
}

void ConfNotices::HandleRenameSiteResult(const OkoMsgData& msg) {
    LOG(Info) << "HandleRenameSiteResult in";
    const auto result = static_cast<int>(msg.param1);
    const bool isNewestName = !CurrentWishes().isNameResultDue;  // the user has chosen no other name since
    // A refused name is forgotten, but only while it is still the latest one. Otherwise the
    // failure of an older name would erase the one chosen after it.
    if (result != 0 && isNewestName) CurrentWishes().name.clear();
    // The event is reported for each answer, even for one that the UI is not told about below.
    UtEventNotify::AddUtEventSelfRename(result, GetConfFactory()->JoinedConfId(),
                                        static_cast<int32_t>(msg.param2));
    // The name may have been sent twice, by the user and after a rejoin. Only the first answer is reported,
    // because the other may have got lost.
    const bool isAwaited = std::exchange(CurrentWishes().isNameAsked, false) ||
                           !std::exchange(CurrentWishes().isNameAnswerForLibrary, false);
    // Suppose both flags are set. The first answer finds isNameAsked set and clears it, and the
    // short circuit leaves the other flag alone, so the UI is told. The second finds isNameAsked
    // clear and isNameAnswerForLibrary set, clears that too, and stays silent. With both flags
    // clear, an answer is told again.
    if (isAwaited) MsgCenter::NotifyUI(UIMSG_NOTIFY_RENAME_SITE_RESULT, result);
}

// ---- The running conference ----

void ConfNotices::OnPauseConfResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param2);
    const uint32_t* isPause = Payload<uint32_t>(msg);
    // Without the payload it is unknown whether this answers a pause or its opposite, so the UI
    // gets the bare result and the usage event is not finished.
    if (!isPause) return MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_PAUSE_RESULT, result);
    // The id is left empty unless the user is in the conference, even if a record of one exists.
    const std::string confId = GetConfFactory()->IsInConf() ? ConfId() : "";
    UtEventNotify::FinishUtEventConfPause(result, confId, *isPause);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_PAUSE_RESULT, result, *isPause);
}

void ConfNotices::OnExtendConfNotify(const OkoMsgData& msg) {
    const auto* info = Payload<tagCONFCTRL_S_EXTEND_CONF_NOTIFY>(msg);
    if (!info) {
        LOG(Error) << "param is null.";
        return;
    }
    LOG(Info) << "endNotifyInfo->uiReturnCode = " << info->uiReturnCode
              << ", endNotifyInfo->finalEndTime = " << info->finalEndTime
              << ", endNotifyInfo->serverCurrentTime = " << info->serverCurrentTime;
    CallbackToQvosdkHelper::OnExtendConfNotify(info);
}

void ConfNotices::OnConfCloudRecordErrorNotify(const OkoMsgData& msg) {
    LOG(Info) << "in";
    CallbackToQvosdkHelper::OnConfCloudRecordErrorNotify(msg.param2);
}

void ConfNotices::OnRecvNmxLiveResult(const OkoMsgData& msg) {
    const auto error = static_cast<int32_t>(msg.param1);
    const ConfInfoRecord* conf = CurrentConf();
    // The answer is still passed on and reported when there is no current conference, so the
    // record may be null here.
    const int32_t serverType = conf ? static_cast<int32_t>(conf->m_confServerType) : kUnknownServer;
    CallbackToQvosdkHelper::OnOperateCloudLiveResult(error, msg.param2);
    // The event carries both a plain outcome and the exact code: an error of 5 is reported as
    // SDKERR_FAILED and 5, an error of 0 as 0 and 0.
    UtEventNotify::AddUtEventCloudLive(error ? SDKERR_FAILED : 0, ConfId(), serverType,
                                       static_cast<int32_t>(msg.param2), error, 0);
}

void ConfNotices::OnVoteInfoNotify(const OkoMsgData& msg) {
    LOG(Info) << "OnVoteInfoNotify in";
    // Without a conference the notice is dropped as a whole, including its usage event.
    if (!CurrentConf()) {
        LOG(Error) << "not in conf";
        return;
    }
    const auto* okoVote = Payload<tagCONFCTRL_S_VOTE_INFO>(msg);
    if (!okoVote) return;
    const auto result = static_cast<int32_t>(msg.param1);
    // A failure does not end the handler here, because the usage event below must still report it
    // with the reason from the record.
    if (result) LOG(Error) << "OnVoteInfoNotify:eror ";
    const tagQvoVoteInfo vote = ToLocal(*okoVote);
    const std::string confId = ConfId();
    const std::string pid = SelfPid();
    UtEventNotify::AddUtEventInitVote(result, {.confId = confId, .pid = pid, .reason = vote.returnDesc},
                                      vote.voteStatus != 0, vote.voteUrl);
    // The application hears only of success. It gets a pointer to a local variable, which is valid
    // just for the duration of this call.
    if (!result) CallbackToQvosdkHelper::OnVoteInfoNotify(&vote);
}

void ConfNotices::HandleRecvFromControllerNotify(const OkoMsgData& msg) {
    LOG(Info) << "HandleRecvFromControllerNotify in ";
    const std::string text = PayloadText(msg);
    // An empty text has nothing to tell the application, so it is dropped without a log entry.
    if (!text.empty()) CallbackToQvosdkHelper::OnRecvMsgFromControllerNotify(text);
}

void ConfNotices::HandleImageAuditResultNotify(const OkoMsgData& msg) {
    const auto* audit = Payload<tagCONFCTRL_S_IMAGE_AUDIT_RESULT>(msg);
    if (!audit) {
        LOG(Error) << "params is null";
        return;
    }
    CallbackToQvosdkHelper::OnImageAuditResultNotify(audit);
    UtEventNotify::AddUtEventAuditTask(*audit);
}

void ConfNotices::HandleAppNotify(const OkoMsgData& msg) {
    const auto* notice = Payload<tagCONFCTRL_S_APP_NOTIFY_LIST>(msg);
    if (!notice) {
        LOG(Error) << "params is null";
        return;
    }
    // The count is used only if there is an array. With a null array and a count of 3 the list is
    // empty, and the application still gets the notice, without items.
    std::vector<QVOSDK::tagAppNotifyInfo> items(notice->items ? notice->count : 0);
    // Copies the three texts of each item, so that the list handed on has entries of its own type
    // instead of the library's.
    for (size_t i = 0; i < items.size(); ++i) COPY_FIELDS(items[i], notice->items[i], text1, text2, text3);
    CallbackToQvosdkHelper::OnAppNotify(SharedList<QVOSDK::tagAppNotifyList>(std::move(items)));
}

void ConfNotices::HandleEchoDetection(const OkoMsgData& msg) {
    const ParticipantId participantId(PayloadText(msg));
    if (participantId.empty()) return;
    // The library names the participant by a text id, but the application knows users by number,
    // so the id is looked up first. A result of 0 means there is no such user, and a notice about
    // nobody is not sent.
    const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(participantId);
    if (userId == 0) return;
    const QVOSDK::tagAudioEchoDetectedInfo echo{.userId = userId};
    MsgCenter::NotifyUI<UIMSG_NOTIFY_AUDIO_ECHO_DETECTED>(SDKERR_SUCCESS, 0, &echo);
}

// These events are observed here so that no other part of the library gets them.
void ConfNotices::OnReportSpeakerChangeNotify(const OkoMsgData&) {}
void ConfNotices::OnConfInfoInd(const OkoMsgData&) {}
void ConfNotices::OnCreateCallIdResult(const OkoMsgData&) {}

void ConfNotices::OnReportDeviceIndNotify(const OkoMsgData& msg) {
    LOG(Info) << "OnReportDeviceIndNotify";
    // The conference object does the work and gets the message unchanged. If there is no such
    // object, the report is dropped.
    if (IConference* conf = GetConfFactory()->GetConfObject()) conf->HandleReportDeviceIndNotify(msg);
}

void ConfNotices::HandleReportSimCallStatusConfReconnect(const OkoMsgData&) {
    const uint32_t confHandle = GetConfFactory()->GetConfHandle();
    // The state of a phone call is reported from mobile platforms only, and a handle of 0 means
    // there is no conference to report it to.
    if (!IsMobilePlatform() || !confHandle) return;
    // The state comes from the settings and not from the message, so what is reported after a
    // reconnection is the state as it is now.
    oko_confctrl_report_telcall_state(confHandle, GetSettings().telCallStatus);
}

// ---- Results of requests to conference control ----

void ConfNotices::HandleSetAutoMuteResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnSetAutoMuteResult(static_cast<int>(msg.param1));
}
void ConfNotices::HandleSetQAModeResult(const OkoMsgData& msg) {
    // For this answer and the next two the result is in param2, while the auto mute answer above
    // has it in param1.
    CallbackToQvosdkHelper::OnSetQuestionAnswerModeResult(static_cast<int>(msg.param2));
}
void ConfNotices::HandleSetRecPictureResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnSetConfRecordPictureLayoutConfigResult(static_cast<int>(msg.param2));
}
void ConfNotices::HandleCallSecondaryDialingResult(const OkoMsgData& msg) {
    UtEventNotify::AddUtEventSecondaryDialing(msg.param2);
    CallbackToQvosdkHelper::OnCallSecondaryDialingResult(static_cast<int>(msg.param2));
}
void ConfNotices::HandleSetCustomInfoResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    UtEventNotify::AddUtEventSetCustomInfo(result);
    CallbackToQvosdkHelper::OnSetCustomInfoResult(result);
}
void ConfNotices::HandleSetForbiddenScreenShotsEnableResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    // param2 goes into the usage event only. The application gets just the result.
    UtEventNotify::AddUtEventSetForbiddenScreenShots(static_cast<int32_t>(msg.param2), result);
    CallbackToQvosdkHelper::OnSetForbiddenScreenShotsEnableResult(result);
}

void ConfNotices::HandleSetWaterMarkEnableResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    // Handled like the two data guard answers below, except that the application is not given
    // param2 here.
    UtEventNotify::AddUtEventSetWaterMark(static_cast<int32_t>(msg.param2), result, kPicture);
    CallbackToQvosdkHelper::OnSetWaterMarkEnableResult(result);
}
void ConfNotices::HandleSetDataGuardAudioEnableResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    LOG(Info) << "msgData->param1 = " << msg.param1 << ", msgData->param2 = " << msg.param2;
    UtEventNotify::AddUtEventSetWaterMark(static_cast<int32_t>(msg.param2), result, kGuardedAudio);
    // The application gets param2 along with the result, unlike for the picture water mark.
    CallbackToQvosdkHelper::OnSetDataGuardAudioEnableResult(result, msg.param2);
}
void ConfNotices::HandleSetDataGuardVideoEnableResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    LOG(Info) << "msgData->param1 = " << msg.param1 << ", msgData->param2 = " << msg.param2;
    UtEventNotify::AddUtEventSetWaterMark(static_cast<int32_t>(msg.param2), result, kGuardedVideo);
    CallbackToQvosdkHelper::OnSetDataGuardVideoEnableResult(result, msg.param2);
}

// ---- Links and media ----

void ConfNotices::OnConfCtrlStatusChange(const OkoMsgData&) {
    GivenUpJoins& givenUp = GivenUpJoins::GetInstance();
    // The status is asked from the library instead of being taken from the message. A message that
    // arrives late therefore acts on the link as it is now, not as it was when the message was
    // sent.
    if (oko_confctrl_get_confctrl_status() == kLinkConnected) {
        // Counterpart of NoteBreak below: joins that the user gave up are left again once the link
        // is back. This comes before the steps that restore the present conference, and the
        // reconnector is told last.
        givenUp.LeaveAgain();
        GetConfFactory()->SubscribeAgain();
        CallConfController::ReportMicAfterBreak();
        ConfReconnector::GetInst().HandleReconnected();
    } else {
        // Any status other than connected counts as a break, so this can run several times before
        // the link is back.
        givenUp.NoteBreak();
    }
    // Runs for both outcomes, after the steps above have been taken.
    GetConfFactory()->OnLoginStatusChanged(0);
}
void ConfNotices::OnConfCtrlEstablishSuccess(const OkoMsgData&) {
    CallbackToQvosdkHelper::OnConfCtrlFirstEstablishNotify();
}
void ConfNotices::HandleHeartbeatNotify(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnConfCtrlStateNotify(msg.param1);
}
void ConfNotices::HandlePublicMediaResultNotify(const OkoMsgData& msg) {
    NMXAdaptor::SetPublicMedia(msg.param1);
}

// These limits name no conference. If the user has left, they must not hold in the next one.
void ConfNotices::HandleVideoMaxRecvBandwidthNotify(const OkoMsgData& msg) {
    // A join that is still under way counts too, so a limit that arrives before the user is in the
    // conference is not lost.
    if (!GetConfFactory()->HasConfOrJoin()) return;
    UtEventNotify::AddUtEventAdjustAppMaxRecvBw("adjustAppVideoMaxRecvBw", static_cast<int32_t>(msg.param1));
    NMXAdaptor::SetVideoMaxRecvBandwidth(msg.param1);
}
void ConfNotices::HandleDataMaxRecvBandwidthNotify(const OkoMsgData& msg) {
    // The same condition as for video. Dropping it would let a late limit act on the data
    // conference of the next meeting.
    if (!GetConfFactory()->HasConfOrJoin()) return;
    UtEventNotify::AddUtEventAdjustAppMaxRecvBw("adjustAppDataMaxRecvBw", static_cast<int32_t>(msg.param1));
    AuxDataConfMang::GetInstance()->SetRecvMaxBandwidth(msg.param1, 0);
}

// ---- Network errors ----

void ConfNotices::HandleOperateNetworkErrNotify(const OkoMsgData& msg) {
    LOG(Info) << "HandleOperateNetworkErrNotify in";
    CallbackToQvosdkHelper::OnOperateNetworkErrNotify(static_cast<int>(msg.param2));
}

void ConfNotices::HandleNetWorkProxyErrorDotData(const OkoMsgData& msg) {
    // The record is only reported as a usage event. The application is not told from here.
    const auto* error = Payload<OkoProxyErrorInfo>(msg);
    if (!error) {
        LOG(Error) << "params is null";
        return;
    }
    UtEventNotify::AddUtEventNetworProxyError(0, error->requestType, error->linkType, error->url,
                                              error->errorCode);
}

// ---- The data conference ----

void ConfNotices::HandleDataRecvReadyResult(const OkoMsgData& msg) {
    const auto* ready = Payload<std::array<uint32_t, 2>>(msg);
    // A missing payload is logged but does not stop the handler: the data conference is told that
    // it can receive, with 0 for both values.
    if (!ready) LOG(Error) << "msgData->pObjParam == nullptr!";
    AuxDataConfMang::GetInstance().HandleDataRecvReady(ready ? (*ready)[0] : 0, ready ? (*ready)[1] : 0);
}

void ConfNotices::HandleDataConfStartShareFail(const OkoMsgData& msg) {
    const ConfInfoRecord* conf = CurrentConf();
    // The user may have left that conference, and be joining another one.
    if (!conf || conf->confHandle == 0) {
        LOG(Error) << "param error.";
        return;
    }
    LOG(Info) << "msgData->param1 = " << msg.param1;
    // The handle is the one in the current record, since the message does not supply one here. The
    // library is told before the event and the UI.
    oko_confctrl_report_start_share_failed(conf->confHandle);
    UtEventNotify::AddUtEventDataconfStartShareFail(msg.param1);
    // A param2 other than 0 means the failure has been reported already, so the UI notice is left
    // out. The library and the usage event get the failure either way.
    const bool isReported = msg.param2 != 0;
    if (!isReported) MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 1, msg.param1);
}

void ConfNotices::HandleDataConfShareInitFail(const OkoMsgData& msg) {
    LOG(Error) << "moduleType:" << msg.param1 << ", errCode:" << msg.param2;
    // The failure is logged and reported as a usage event, and goes no further from here.
    UtEventNotify::AddUtEventDataconfShareInitFail(msg.param1, msg.param2);
}

void ConfNotices::HandleDataClearAndSmoothChangeNotify(const OkoMsgData& msg) {
    LOG(Info) << "isClearAndSmooth: " << msg.param1;
    // Exactly 1 means on. Both 0 and 2, for example, reach the application as false.
    CallbackToQvosdkHelper::OnAppDataClearAndSmoothChangeChange(msg.param1 == 1);
}

// ---- Telemetry ----

void ConfNotices::HandleUtEventAddArgsNotify(const OkoMsgData& msg) {
    const auto* args = Payload<tagCONFCTRL_S_UT_EVENT_ARGS>(msg);
    if (!args) {
        LOG(Error) << "param invalid.";
        return;
    }
    LOG(Info) << "actionType: " << args->actionType << ", argsKey: " << args->argsKey
              << ", argsValue: " << args->argsValue;
    // The library supplies the key and value itself, and they are added to the usage events
    // without being interpreted here.
    UtEventNotify::AddUtEventArgsNotify(*args);
}

// ---- Chat ----

void ConfNotices::HandleConfIMNotify(const OkoMsgData& msg) {
    const auto* messages = Payload<tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO>(msg);
    if (!messages) {
        LOG(Error) << "params is null";
        return;
    }
    // Broadcast and waiting room messages pass through here as well, because they carry the same
    // record. A change to this handler affects all three kinds.
    CallbackToQvosdkHelper::OnConfIMNotify(ToLocal(*messages));
}
void ConfNotices::HandleBroadcastImNotify(const OkoMsgData& msg) {
    // Nothing is added to mark the message as a broadcast. Whatever tells the kinds apart has to
    // be in the record itself.
    HandleConfIMNotify(msg);
}
void ConfNotices::HandleWaitingRoomImNofity(const OkoMsgData& msg) {
    HandleConfIMNotify(msg);
}

void ConfNotices::HandleSendChatMessageResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param2);
    const auto* okoResult = Payload<tagCONFCTRL_S_SEND_CHAT_MESSAGE_RESULT>(msg);
    if (!okoResult) {
        LOG(Error) << "pObjParam is null ";
        // A result of 0 without a record would look like a message that was sent, so it is turned
        // into SDKERR_FAILED. Any other code is kept: 7 stays 7.
        return CallbackToQvosdkHelper::OnSendChatMessageResult(result ? result : int{SDKERR_FAILED}, nullptr);
    }
    const QVOSDK::tagSendChatMessageResultInfo message = ToLocal(*okoResult);
    // The pointer is to a local variable and is valid only during the call.
    CallbackToQvosdkHelper::OnSendChatMessageResult(result, &message);
}

void ConfNotices::HandleQueryChatMessageResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param2);
    // Stands for an answer without messages. It is static, so a pointer to it stays valid.
    static constexpr tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT kNone{};
    const auto* messages = Payload<tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT>(msg);
    // A query that succeeds without a payload has found nothing, which is no failure, unlike in
    // HandleSendChatMessageResult. With result 0 the application gets an empty answer, with result
    // 5 it gets 5 and a null pointer. If there is a payload, it is passed on whatever the result
    // is.
    if (!messages && result == 0) messages = &kNone;
    if (!messages) {
        LOG(Error) << "pObjParam is null ";
        return CallbackToQvosdkHelper::OnQueryChatMessageResult(result, nullptr);
    }
    CallbackToQvosdkHelper::OnQueryChatMessageResult(result, ToLocal(*messages));
}

void ConfNotices::ReQueryChatMessageNotify(const OkoMsgData&) {
    // Only asks the application to query again. No query is sent from here.
    CallbackToQvosdkHelper::OnReQueryChatMessageNotify();
}

// ---- The word that wakes the assistant ----

void ConfNotices::HandleWakeupSDKNotify(const OkoMsgData& msg) {
    IConference* conf = GetConfFactory()->GetConfObject();
    // Having a conference object is not enough: its NMX conference must exist as well before the
    // assistant is called.
    if (!conf || !conf->GetNMXConference()) {
        LOG(Error) << "params is null";
        return;
    }
    const ConfInfoRecord& info = conf->GetConfDetail();
    const QVOSDK::tagInterpreterInfo self = CallbackToQvosdkHelper::GetSelfInterpre();
    // The notice is ignored, without a log entry, for the audience and for interpreters who have
    // confirmed their role. An interpreter who has not confirmed yet can still wake the assistant.
    if (info.m_selfInfo.role == QVOSDK::CONF_ROLE_AUDIENCE || (self.isInterpreter && self.hasConfirm)) return;
    // param1 is handed on as the operation. A failure is only logged, and the application is not
    // told.
    if (const int result = oko_confctrl_operate_intelligent_assistant(info.confHandle, msg.param1)) {
        LOG(Error) << "operate failed " << result;
    }
}
