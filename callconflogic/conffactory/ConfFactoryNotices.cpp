// Results and notices that are for the application: looked at, counted for telemetry, and handed on.

#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfInfoRecord.h"
#include "confctrl/IConference.h"
#include "confctrl/ParticipantUserHelper.h"
#include "conffactory/AuxDataConfMang.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/ConfJoin.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/ConfRecords.h"
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/MsgCenter.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "okowrapper/CallOkoWrapper.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/UtEventNotify.h"

namespace {
// Handlers here turn a message from the conference library into something the rest of the client
// can use: a UI message, an SDK callback, a telemetry event, or a call into the media and data
// code. A handler pulls the outcome from param1, param2 or a typed payload, and which of them
// holds the result differs from message to message. Work that needs a conference is guarded by
// m_conf, since such a message can come when there is none. The one member assigned directly here
// is m_stay, which keeps the data conference parameters beyond the message that brought them.
constexpr int32_t kUnknownServer = 6;
}

// ---- Conference management ----

void ConfFactory::OnRecvDeleteConfResult(const OkoMsgData& msg) {
    const auto* info = Payload<tagCONFCTRL_S_DELETE_CONF_RESULT>(msg);
    // The result in the record wins and param1 stands in when there is no record, so the UI and
    // the SDK callback get the same number either way.
    const int result = static_cast<int>(info ? info->result : msg.param1);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DEL_CONF_RESULT, result);
    CallbackToQvosdkHelper::OnCancelConfResult(result);
}

void ConfFactory::OnRecvGetVmrListResult(const OkoMsgData& msg) {
    const auto* okoInfo = Payload<tagCONFCTRL_S_VMR_INFO>(msg);
    const int result = ResultOf(msg, okoInfo);
    // A failure goes out as a bare code without a list. Below this line okoInfo is dereferenced,
    // so the code relies on ResultOf giving a non-zero value when the payload is absent.
    if (result) return MsgCenter::NotifyUI(UIMSG_NOTIFY_GET_VMR_LIST_RESULT, result);
    const std::shared_ptr<tagQvoVmrInfo> info = ToLocal(*okoInfo);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_GET_VMR_LIST_RESULT>(result, 0, info);
}

void ConfFactory::OnChangeVmrInfoResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param1);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CHANGE_VMR_INFO_RESULT, result);
    if (result) return;
    LOG(Info) << "get vmrlist by change";
    // After a successful change the list is requested anew from the configured server instead of
    // being patched here. A failed change has returned above and costs no request.
    CallOkoWrapper::GetVmrList(CallOkoWrapper::GetServers().server);
}

void ConfFactory::HandleAddAttendeeWithPwdResult(const OkoMsgData& msg) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ADD_ATTENDEE_WITH_PWD_RESULT, static_cast<int>(msg.param1));
}

void ConfFactory::OnUploadPstnMissCallInfoResult(const OkoMsgData& msg) {
    const auto* call = Payload<tagCONFCTRL_S_PSTN_MISS_CALL_INFO>(msg);
    // The payload describes the missed call itself, while param1 says how its upload went. Without
    // the record there is nothing to report, so no event is added.
    if (!call) {
        LOG(Error) << "OnUploadPstnMissCallInfoResult  has no result";
        return;
    }
    LOG(Info) << "OnUploadPstnMissCallInfoResult ret : " << msg.param1;
    // The event is added whatever param1 holds, zero included, in spite of the name of the call.
    UtEventNotify::AddUtEventUploadPstnMissCallFail(*call, static_cast<int32_t>(msg.param1));
}

void ConfFactory::HandleRenameSiteResult(const OkoMsgData& msg) {
    LOG(Info) << "HandleRenameSiteResult in";
    const auto result = static_cast<int>(msg.param1);
    // The id comes from the join object, not from m_conf, and is empty when no join object exists;
    // the rename is reported in both cases.
    const std::string confId = m_confJoin ? m_confJoin->GetConfJoinContext().confJoinParam.confId : "";
    UtEventNotify::AddUtEventSelfRename(result, confId, static_cast<int32_t>(msg.param2));
    MsgCenter::NotifyUI(UIMSG_NOTIFY_RENAME_SITE_RESULT, result);
}

/// A conference has its own way; this is for who waits to be let in.
void ConfFactory::HandleHandsUpResult(const OkoMsgData& msg) {
    if (m_conf) {
        // With a conference, the message belongs to its control manager. The return below keeps it
        // from also being treated as news for the waiting room, even when there is no manager to
        // take it.
        if (ConfCtrlManager* control = m_conf->GetConfCtrlMgr()) control->Dispatch(msg);
        return;
    }
    const uint32_t* isHandup = Payload<uint32_t>(msg);
    const int result = static_cast<int>(msg.param2);
    // The waiting room state changes only on success and with a payload, but the UI hears of every
    // outcome that gets here. For example, result 0 with payload 1 gives a self update of 1 and a
    // UI message (0, 1); result 5 with payload 1 gives just the UI message (5, 1).
    if (result == 0 && isHandup) CallbackToQvosdkHelper::OnWaitingRoomSelfUpdate(*isHandup);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT, result, isHandup ? *isHandup : 0);
}

// ---- The running conference ----

void ConfFactory::OnPauseConfResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param2);
    const uint32_t* isPause = Payload<uint32_t>(msg);
    // Without the payload it is unknown whether this was a pause or its opposite, so the UI gets
    // the result alone and the telemetry event is not finished.
    if (!isPause) return MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_PAUSE_RESULT, result);
    // Having an m_conf object is not enough here: IsInConf must hold too, or the event is finished
    // with an empty conference id.
    const std::string confId = m_conf && IsInConf() ? m_conf->GetConfDetail().confStatus.confId : "";
    UtEventNotify::FinishUtEventConfPause(result, confId, *isPause);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CONF_PAUSE_RESULT, result, *isPause);
}

void ConfFactory::OnExtendConfNotify(const OkoMsgData& msg) {
    const auto* info = Payload<tagCONFCTRL_S_EXTEND_CONF_NOTIFY>(msg);
    if (!info) {
        LOG(Error) << "param is null.";
        return;
    }
    LOG(Info) << "endNotifyInfo->uiReturnCode = " << info->uiReturnCode
              << ", endNotifyInfo->finalEndTime = " << info->finalEndTime
              << ", endNotifyInfo->serverCurrentTime = " << info->serverCurrentTime;
    // The callback is given the message's own record by pointer; no copy is made here.
    CallbackToQvosdkHelper::OnExtendConfNotify(info);
}

void ConfFactory::OnConfCloudRecordErrorNotify(const OkoMsgData& msg) {
    LOG(Info) << "in";
    CallbackToQvosdkHelper::OnConfCloudRecordErrorNotify(msg.param2);
}

void ConfFactory::OnRecvNmxLiveResult(const OkoMsgData& msg) {
    const auto error = static_cast<int32_t>(msg.param1);
    const std::string confId = m_conf ? m_conf->GetConfDetail().confStatus.confId : "";
    // A live result without a conference is still counted, with an empty conference id and 6 as
    // the server type.
    const int32_t serverType =
        m_conf ? static_cast<int32_t>(m_conf->GetConfDetail().m_confServerType) : kUnknownServer;
    CallbackToQvosdkHelper::OnOperateCloudLiveResult(error, msg.param2);
    // Telemetry gets the error twice: first folded to 0 or SDKERR_FAILED, then raw. An error of 17
    // goes out as SDKERR_FAILED and 17, an error of 0 as 0 and 0. The application above gets the
    // raw value.
    UtEventNotify::AddUtEventCloudLive(error ? SDKERR_FAILED : 0, confId, serverType,
                                       static_cast<int32_t>(msg.param2), error, 0);
}

void ConfFactory::OnVoteInfoNotify(const OkoMsgData& msg) {
    LOG(Info) << "OnVoteInfoNotify in";
    if (!m_conf) {
        LOG(Error) << "not in conf";
        return;
    }
    const auto* okoVote = Payload<tagCONFCTRL_S_VOTE_INFO>(msg);
    if (!okoVote) return;
    const auto result = static_cast<int32_t>(msg.param1);
    // A failed vote is logged but does not stop here, because the event below must record failures
    // together with the reason in returnDesc.
    if (result) LOG(Error) << "OnVoteInfoNotify:eror ";
    const tagQvoVoteInfo vote = ToLocal(*okoVote);
    const std::string pid = SelfPid();
    UtEventNotify::AddUtEventInitVote(
        result, {.confId = m_conf->GetConfDetail().confStatus.confId, .pid = pid, .reason = vote.returnDesc},
        vote.voteStatus != 0, vote.voteUrl);
    // The application hears of successful votes only. The pointer is to a local variable, so it is
    // good just for the duration of the call.
    if (!result) CallbackToQvosdkHelper::OnVoteInfoNotify(&vote);
}

void ConfFactory::HandleRecvFromControllerNotify(const OkoMsgData& msg) {
    LOG(Info) << "HandleRecvFromControllerNotify in ";
    const std::string text = PayloadText(msg);
    // Empty text, whether the payload was empty or gave no text, is dropped without a callback.
    if (!text.empty()) CallbackToQvosdkHelper::OnRecvMsgFromControllerNotify(text);
}

void ConfFactory::HandleImageAuditResultNotify(const OkoMsgData& msg) {
    const auto* audit = Payload<tagCONFCTRL_S_IMAGE_AUDIT_RESULT>(msg);
    if (!audit) {
        LOG(Error) << "params is null";
        return;
    }
    CallbackToQvosdkHelper::OnImageAuditResultNotify(audit);
    UtEventNotify::AddUtEventAuditTask(*audit);
}

void ConfFactory::HandleAppNotify(const OkoMsgData& msg) {
    const auto* notice = Payload<tagCONFCTRL_S_APP_NOTIFY_LIST>(msg);
    if (!notice) {
        LOG(Error) << "params is null";
        return;
    }
    // A null items pointer gives a size of 0 whatever count says, so the loop never reads through
    // it. With a valid pointer and a count of 3, three entries are made and filled field by field.
    std::vector<QVOSDK::tagAppNotifyInfo> items(notice->items ? notice->count : 0);
    for (size_t i = 0; i < items.size(); ++i) COPY_FIELDS(items[i], notice->items[i], text1, text2, text3);
    // The vector is moved into the shared list, so items must not be used after this line.
    CallbackToQvosdkHelper::OnAppNotify(SharedList<QVOSDK::tagAppNotifyList>(std::move(items)));
}

void ConfFactory::HandleEchoDetection(const OkoMsgData& msg) {
    const ParticipantId participantId(PayloadText(msg));
    if (participantId.empty()) return;
    const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByPid(participantId);
    // The UI knows users by number, so the participant id is translated first. Zero means that no
    // user was found, and the echo is then not shown for anyone.
    if (userId == 0) return;
    const QVOSDK::tagAudioEchoDetectedInfo echo{.userId = userId};
    // echo lives on the stack, so this pointer must not be kept after the call.
    MsgCenter::NotifyUI<UIMSG_NOTIFY_AUDIO_ECHO_DETECTED>(SDKERR_SUCCESS, 0, &echo);
}

void ConfFactory::OnReportSpeakerChangeNotify(const OkoMsgData&) {}  // others must not get it
// The body is empty, so the message ends here with no callback, UI message or telemetry.
void ConfFactory::OnConfInfoInd(const OkoMsgData&) {}
void ConfFactory::OnCreateCallIdResult(const OkoMsgData&) {}

void ConfFactory::OnReportDeviceIndNotify(const OkoMsgData& msg) {
    LOG(Info) << "OnReportDeviceIndNotify";
    // The conference does the real work; without one the message goes no further than the log
    // line.
    if (m_conf) m_conf->HandleReportDeviceIndNotify(msg);
}

void ConfFactory::HandleReportSimCallStatusConfReconnect(const OkoMsgData&) {
    const uint32_t confHandle = GetConfHandle();
    // The state of the phone call is reported on mobile platforms only, and the report needs a
    // conference handle; zero counts as having none.
    if (!IsMobilePlatform() || !confHandle) return;
    // The status is read from the reconnector at this moment. What the message itself carries is
    // not looked at.
    oko_confctrl_report_telcall_state(confHandle, ConfReconnector::GetInst().GetTelCallStatus());
}

// ---- How requests of conference control went ----

void ConfFactory::HandleSetAutoMuteResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnSetAutoMuteResult(static_cast<int>(msg.param1));
}
// This result is in param2, while the one for auto mute above is in param1. The messages share no
// fixed layout, so check the parameter before copying one handler to make another.
void ConfFactory::HandleSetQAModeResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnSetQuestionAnswerModeResult(static_cast<int>(msg.param2));
}
void ConfFactory::HandleSetRecPictureResult(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnSetConfRecordPictureLayoutConfigResult(static_cast<int>(msg.param2));
}
void ConfFactory::HandleCallSecondaryDialingResult(const OkoMsgData& msg) {
    // Telemetry is given param2 as it came, the callback the same value as a signed int.
    UtEventNotify::AddUtEventSecondaryDialing(msg.param2);
    CallbackToQvosdkHelper::OnCallSecondaryDialingResult(static_cast<int>(msg.param2));
}
void ConfFactory::HandleSetCustomInfoResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    UtEventNotify::AddUtEventSetCustomInfo(result);
    CallbackToQvosdkHelper::OnSetCustomInfoResult(result);
}
void ConfFactory::HandleSetForbiddenScreenShotsEnableResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    // param2 is the setting that the result is about and param1 the outcome; telemetry takes the
    // setting first. The callback gets the outcome alone.
    UtEventNotify::AddUtEventSetForbiddenScreenShots(static_cast<int32_t>(msg.param2), result);
    CallbackToQvosdkHelper::OnSetForbiddenScreenShotsEnableResult(result);
}

namespace {
// These values are the last argument of AddUtEventSetWaterMark, which the three handlers below
// share. They are what tells the three apart in telemetry, so renumbering them would change the
// meaning of the records.
enum WaterMarkType : int32_t { kPicture = 0, kGuardedAudio = 1, kGuardedVideo = 2 };
}

void ConfFactory::HandleSetWaterMarkEnableResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    UtEventNotify::AddUtEventSetWaterMark(static_cast<int32_t>(msg.param2), result, kPicture);
    CallbackToQvosdkHelper::OnSetWaterMarkEnableResult(result);
}
void ConfFactory::HandleSetDataGuardAudioEnableResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    LOG(Info) << "msgData->param1 = " << msg.param1 << ", msgData->param2 = " << msg.param2;
    UtEventNotify::AddUtEventSetWaterMark(static_cast<int32_t>(msg.param2), result, kGuardedAudio);
    // Unlike the picture watermark above, the audio and video guards also tell the application the
    // setting in param2, so it can match the outcome to what was switched.
    CallbackToQvosdkHelper::OnSetDataGuardAudioEnableResult(result, msg.param2);
}
void ConfFactory::HandleSetDataGuardVideoEnableResult(const OkoMsgData& msg) {
    const auto result = static_cast<int32_t>(msg.param1);
    LOG(Info) << "msgData->param1 = " << msg.param1 << ", msgData->param2 = " << msg.param2;
    UtEventNotify::AddUtEventSetWaterMark(static_cast<int32_t>(msg.param2), result, kGuardedVideo);
    CallbackToQvosdkHelper::OnSetDataGuardVideoEnableResult(result, msg.param2);
}

// ---- Links and media ----

void ConfFactory::OnConfCtrlStatusChange(const OkoMsgData&) {
    // A change of the control link is treated as a change of the login status, with a fixed 0;
    // nothing is read from the message.
    OnLoginStatusChanged(0);
}
void ConfFactory::OnConfCtrlEstablishSuccess(const OkoMsgData&) {
    CallbackToQvosdkHelper::OnConfCtrlFirstEstablishNotify();
}
void ConfFactory::HandleHeartbeatNotify(const OkoMsgData& msg) {
    CallbackToQvosdkHelper::OnConfCtrlStateNotify(msg.param1);
}
void ConfFactory::HandlePublicMediaResultNotify(const OkoMsgData& msg) {
    // param1 goes straight to the media adaptor; neither the UI nor the application is told.
    NMXAdaptor::SetPublicMedia(msg.param1);
}

void ConfFactory::HandleVideoMaxRecvBandwidthNotify(const OkoMsgData& msg) {
    // Video and data limits share one telemetry event, and this text is what tells them apart. The
    // limit itself then goes to a different owner: the media adaptor for video, the data
    // conference manager for data.
    UtEventNotify::AddUtEventAdjustAppMaxRecvBw("adjustAppVideoMaxRecvBw", static_cast<int32_t>(msg.param1));
    NMXAdaptor::SetVideoMaxRecvBandwidth(msg.param1);
}
void ConfFactory::HandleDataMaxRecvBandwidthNotify(const OkoMsgData& msg) {
    UtEventNotify::AddUtEventAdjustAppMaxRecvBw("adjustAppDataMaxRecvBw", static_cast<int32_t>(msg.param1));
    AuxDataConfMang::GetInstance().SetRecvMaxBandwidth(msg.param1, 0);
}

// ---- The data conference ----

void ConfFactory::OnBigParamNotify(const OkoMsgData& msg) {
    // The manager gets the message first and in every case, even a failed one. Its second argument
    // is null when there is no conference.
    AuxDataConfMang::GetInstance().OnBigParamNotify(msg, m_conf.get());
    const auto* params = Payload<tagCONFCTRL_S_DATACONF_PARAMS>(msg);
    // Only a successful message with a payload replaces the stored parameters, so a failure leaves
    // the earlier ones in place. The record is copied by value and outlives the message.
    if (msg.param2 == 0 && params) m_stay->connection.dataConfParams = *params;
}

void ConfFactory::HandleDataRecvReadyResult(const OkoMsgData& msg) {
    // The payload is read as exactly two 32-bit numbers, passed on in the order they stand.
    const auto* ready = Payload<std::array<uint32_t, 2>>(msg);
    if (!ready) LOG(Error) << "msgData->pObjParam == nullptr!";
    // A missing payload is logged but does not end the handling: the manager is still called, with
    // two zeros.
    AuxDataConfMang::GetInstance().HandleDataRecvReady(ready ? (*ready)[0] : 0, ready ? (*ready)[1] : 0);
}

void ConfFactory::HandleDataConfStartShareFail(const OkoMsgData& msg) {
    if (!m_conf) {
        LOG(Error) << "param error.";
        return;
    }
    LOG(Info) << "msgData->param1 = " << msg.param1;
    // The report needs the handle of the running conference, which is why the handler gives up
    // early without one.
    oko_confctrl_report_start_share_failed(m_conf->GetConfDetail().confHandle);
    UtEventNotify::AddUtEventDataconfStartShareFail(msg.param1);
    // A non-zero param2 suppresses the UI message and nothing else; the report to the library and
    // the telemetry event have gone out by then.
    const bool isTold = msg.param2 != 0;
    if (!isTold) MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, 1, msg.param1);
}

void ConfFactory::HandleDataConfShareInitFail(const OkoMsgData& msg) {
    // Here param2 is the error and param1 the module it came from. The failure is logged and
    // counted, and the UI is not told.
    LOG(Error) << "moduleType:" << msg.param1 << ", errCode:" << msg.param2;
    UtEventNotify::AddUtEventDataconfShareInitFail(msg.param1, msg.param2);
}

void ConfFactory::HandleDataClearAndSmoothChangeNotify(const OkoMsgData& msg) {
    LOG(Info) << "isClearAndSmooth: " << msg.param1;
    // Only the value 1 turns the mode on; 0, and also 2 or more, are passed on as false.
    CallbackToQvosdkHelper::OnAppDataClearAndSmoothChangeChange(msg.param1 == 1);
}

// ---- Telemetry ----

void ConfFactory::HandleUtEventAddArgsNotify(const OkoMsgData& msg) {
    const auto* args = Payload<tagCONFCTRL_S_UT_EVENT_ARGS>(msg);
    if (!args) {
        LOG(Error) << "param invalid.";
        return;
    }
    LOG(Info) << "actionType: " << args->actionType << ", argsKey: " << args->argsKey
              << ", argsValue: " << args->argsValue;
    // The record is handed over whole, so the meaning of key and value is left to the telemetry
    // code.
    UtEventNotify::AddUtEventArgsNotify(*args);
}

// ---- Chat ----

void ConfFactory::HandleConfIMNotify(const OkoMsgData& msg) {
    const auto* messages = Payload<tagCONFCTRL_S_LATEST_CHAT_MESSAGE_INFO>(msg);
    if (!messages) {
        LOG(Error) << "params is null";
        return;
    }
    CallbackToQvosdkHelper::OnConfIMNotify(ToLocal(*messages));
}
void ConfFactory::HandleBroadcastImNotify(const OkoMsgData& msg) {
    // Broadcast and waiting room messages carry the same record as conference chat and end in the
    // same callback, which is not told which of the three brought them. A change in
    // HandleConfIMNotify therefore affects all three.
    HandleConfIMNotify(msg);
}
void ConfFactory::HandleWaitingRoomImNofity(const OkoMsgData& msg) {
    HandleConfIMNotify(msg);
}

void ConfFactory::HandleSendChatMessageResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param2);
    const auto* okoResult = Payload<tagCONFCTRL_S_SEND_CHAT_MESSAGE_RESULT>(msg);
    if (!okoResult) {
        LOG(Error) << "pObjParam is null ";
        // The callback is made even without a record, so the sender still learns the result; the
        // application must be ready for a null pointer here.
        return CallbackToQvosdkHelper::OnSendChatMessageResult(result, nullptr);
    }
    const QVOSDK::tagSendChatMessageResultInfo sent = ToLocal(*okoResult);
    // The converted record is a local variable, so the pointer is valid only until the callback
    // returns.
    CallbackToQvosdkHelper::OnSendChatMessageResult(result, &sent);
}

void ConfFactory::HandleQueryChatMessageResult(const OkoMsgData& msg) {
    const int result = static_cast<int>(msg.param2);
    const auto* messages = Payload<tagCONFCTRL_S_QUERY_CHAT_MESSAGE_RESULT>(msg);
    if (!messages) {
        LOG(Error) << "pObjParam is null ";
        // As with sending, a query without a record is answered with its result and null, not left
        // unanswered.
        return CallbackToQvosdkHelper::OnQueryChatMessageResult(result, nullptr);
    }
    CallbackToQvosdkHelper::OnQueryChatMessageResult(result, ToLocal(*messages));
}

void ConfFactory::ReQueryChatMessageNotify(const OkoMsgData&) {
    // The message has no content to pass on: it is just a signal for the application to query the
    // chat again.
    CallbackToQvosdkHelper::OnReQueryChatMessageNotify();
}
