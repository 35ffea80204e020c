// Joining and leaving conferences.

#include "told/JoinReports.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/join_payloads.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/DeviceDetails.h"
#include "people/P2PConfRecord.h"
#include "people/SignatureInfo.h"
#include "qvo/notifications.h"
#include "qvo/sdk/recording.h"
#include "telemetry/UtEventNotify.h"
#include "told/ConfEventNotifier.h"
#include "told/ConflogicDataConvert.h"
#include "told/Follower.h"
#include "told/Told.h"
#include "util/DataConvert.h"
#include "util/LogValues.h"
#include "util/OwnedRecord.h"
#include "util/ResultCodes.h"
#include "util/WebAddress.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

// The application gets SDKERR_ENGINE_LEFT_ROOM in place of this code.
constexpr tagSDKERR kEngineLeftItself = SDKERR_ENGINE_LEAVE_BASE + 10;

bool IsRejoining() {
    return CurrentRejoin().m_isRejoinConf;
}

/// Joins by one key, through a link or with a nonce are answered to the private callback objects, if the
/// application has registered them.
bool IsAnsweredPrivately() {
    return CallbackToQvosdkHelper::GetAsked().origin >= JoinOrigin::OneKey && HasPrivateConfMgrCallbacks();
}

/// Called when the user is in no conference any more.
void ForgetJoinStatus() {
    Told& told = GetTold();
    told.isRinging = false;
    told.detail.joinStatus = JOIN_STATUS_NONE;
}

// ---- Success ----

void SetDevices(auto& info) {
    const DeviceState& devices = GetDevices();
    info.isCamOn = devices.m_camDetail.IsOpen();
    info.isMicOn = devices.m_micDetail.IsOpen();
    info.isSpkOn = devices.m_spkDetail.IsOpen();
}

void TellSuccess(const OwnedRecord<tagJoinConfResultInfo>& info) {
    if (IsAnsweredPrivately()) {
        Tell(&IQvoPrivateConfMgrResultCallback::OnJoinConfSuccess, info.Share());
    } else {
        Tell(&IQvoConfMgrResultCallback::OnJoinConfSuccess, info.Share());
    }
}

void KeepGuestWaiting(const tagQvoSignatureInfo& join, tagSDKERR result) {
    tagGuestWaitingBeforeConfInfo& told = GetTold().guestWaiting;
    told.result = result;
    told.startTime = told.utcStartTime = ConflogicDataConvert::StringToInt64OrZero(join.guestStartTime);
    COPY_FIELDS(told, join, allowGuestStartConf, joinBeforeHostTime);
    SetDevices(told);
    LOG(Info) << "IsNeedSaveGuestWaitingBeforeConfInfo, result: " << result
              << ", allowGuestStartConf: " << told.allowGuestStartConf
              << ", joinBeforeHostTime: " << told.joinBeforeHostTime;
}

/// The user waits to be let in. Reports the devices as they will be then.
void TellDevices() {
    const DeviceState& devices = GetDevices();
    CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_MIC, devices.m_micDetail.IsOpen());
    CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_SPEAKER, devices.m_spkDetail.IsOpen());
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_STATE, QVO_DEVICE_CAMERA,
                        devices.m_camDetail.StateForApplication());
}

// ---- Failure and end ----

/// The id of the conference, or of the join if there was no conference yet.
std::string ConfIdOfJoin() {
    const std::string known = GetTold().meetingInfo.confId;
    return known.empty() ? UtEventNotify::State().confId : known;
}

/// The conference with which the failed join is in conflict, and the message for the result that needs one.
std::shared_ptr<const tagJoinConfFailedInfo> FailureOf(const tagQvoConflictConfInfo* conflict, tagSDKERR code,
                                                       const char* message) {
    const OwnedRecord<tagJoinConfFailedInfo> info;
    if (conflict) {
        ConflogicDataConvert::ConfLogicToQvoSDKConfConflictInfo(*conflict, *info);
    } else {
        CopyText(info->confId, ConfIdOfJoin());
    }
    const std::string_view text = code == SERVER_MOVED && message ? message : "";
    char* copy = info.NewArray<char>(text.size() + 1);
    text.copy(copy, text.size());
    info->message = copy;
    return info;
}

/// Reports the end of a conference that ended before the join was complete.
void TellEndWhileJoining(int result, tagSDKERR code, const char* message,
                         const tagQvoConflictConfInfo* info) {
    LOG(Info) << "OnConfEndedNotify, result: " << code;
    ForgetJoinStatus();
    if (code == SERVER_BREAKOUT_CLOSES) {
        LOG(Info) << "breakoutConf is closing";
        Tell(&IQvoConfMgrNotifyCallback::OnJoinBreakoutConfFailedNotify, code, message,
             FailureOf(info, code, message));
    } else {
        tagConfEndInfo end{};
        end.isP2PConf = CallbackToQvosdkHelper::IsP2PConf();
        CopyText(end.confId, info ? std::string(info->confId) : ConfIdOfJoin());
        Tell(&IQvoConfMgrNotifyCallback::OnConfEndedNotify, code, message, &end);
    }
    TellP2PRecord(result, message);
}

}  // namespace

// ---- What the application has asked for, and the status of the join ----

Asked& CallbackToQvosdkHelper::GetAsked() {
    static Asked asked;
    return asked;
}

void CallbackToQvosdkHelper::OnJoinStatusChanged(tagJoinStatusType status) {
    LOG(Info) << "OnJoinStatusChanged";
    if (status == JOIN_STATUS_WAITING_ROOM) Follower::Get().OnSentToWaitingRoom();
    KeepJoinStatus(status);
}

void KeepJoinStatus(tagJoinStatusType status) {
    if (!HasConfCallbacks() || !Callback<IQvoConfStateNotifyCallback>().Get())
        GetTold().heard.isJoinMissed = true;
    const bool isUnchanged = std::exchange(GetTold().detail.joinStatus, status) == status;
    if (status == JOIN_STATUS_NONE) return;
    // For a created conference or a call, the status is set to "joined" before it is reported.
    if (std::exchange(GetTold().heard.joinStatus, status) == status && isUnchanged) return;
    LOG(Info) << "joinStatus:" << status;
    Tell(&IQvoConfStateNotifyCallback::OnJoinStatusChanged, status);
    ConfEventNotifier::NotifyWaitingState(status);
}

// ---- Joined ----

void TellConfOnJoining(const ConfInfoRecord& conf) {
    if (conf.m_hasRecvPartInfo) {  // the first list has reported all but the media room's values
        CallbackToQvosdkHelper::ReportMeetingInfo(conf, true);
    } else {
        CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(conf);
    }

    Told& told = GetTold();
    if (told.Status().isAllowAudienceJoin != conf.allowAudience) {
        told.KeepReported(&ConfStatus::isAllowAudienceJoin, conf.allowAudience);
        LOG(Info) << "OnJoinConfSuccess, allowAudience:" << conf.allowAudience;
        Tell(&IQvoConfStateNotifyCallback::OnConfIsAllowAudienceJoinChanged, conf.allowAudience);
    }
    // The answer to the join tells only the audience of a pause. For other users the first list does.
    const uint32_t isPaused = conf.confStatus.isPaused;
    if (conf.confStatus.confRole == CONF_ROLE_AUDIENCE && told.Status().isPaused != isPaused) {
        told.KeepReported(&ConfStatus::isPaused, isPaused);
        LOG(Info) << "OnJoinConfSuccess, isPause:" << isPaused;
        Tell(&IQvoConfStateNotifyCallback::OnConfIsPausedChanged, isPaused);
    }
    KeepJoinStatus(conf.joinStatus);
    TellCloudBackground(conf.m_cloudVrbkType);
}

void TellCloudBackground(uint32_t vrbkType) {
    if ((std::exchange(GetTold().detail.m_cloudVrbkType, vrbkType) == 0) == (vrbkType == 0)) return;
    Tell(&IQvoConfStateNotifyCallback::OnConfIsSupportCloudVirtualBackgroundChanged, vrbkType == 0);
}

void TellJoined(const ConfInfoRecord& conf) {
    const OwnedRecord<tagJoinConfResultInfo> joinConfResultInfo;
    tagJoinConfResultInfo& info = *joinConfResultInfo;
    info.joinStatus = conf.joinStatus;
    info.meetingInfo = CallbackToQvosdkHelper::GetMeetingInfo();
    info.isSupportCloudVirtualBackground = conf.m_cloudVrbkType == 0;
    SetDevices(info);
    LOG_VALUES(Info, info.meetingInfo.selfConfRole, info.isCamOn, info.isMicOn, info.joinStatus,
               info.meetingInfo.isExperienceConf, info.meetingInfo.isCtd);
    if (HasMoved(info.joinStatus)) {
        Tell(&IQvoConfCtrlResultCallback::OnJoinBreakoutConfSuccess, joinConfResultInfo.Share());
    } else {
        TellSuccess(joinConfResultInfo);
    }
}

void TellWaitingOutcome(const tagQvoSignatureInfo& joinResult) {
    LOG(Info) << "OnJoinConfSuccess, joinStatus:" << joinResult.joinStatus;
    KeepJoinStatus(joinResult.joinStatus);
    TellEndOfEarlierConf(false);  // of the conference in which the user was before

    Told& told = GetTold();
    const OwnedRecord<tagJoinConfResultInfo> info;
    info->joinStatus = joinResult.joinStatus;
    SetDevices(*info);
    switch (info->joinStatus) {
        case JOIN_STATUS_AUDIENCE_WAITING:
            CopyText(told.audienceWaiting.coverPageUri, WebAddressOnly(joinResult.coverPageUri));
            CopyText(info->coverPageUri, told.audienceWaiting.coverPageUri);
            Tell(&IQvoConfStateNotifyCallback::OnAudienceWaitingInfoChanged, &told.audienceWaiting);
            break;
        case JOIN_STATUS_GUEST_WAITING:
            KeepGuestWaiting(joinResult, SDKERR_SUCCESS);
            COPY_FIELDS(*info, told.guestWaiting, startTime, allowGuestStartConf, joinBeforeHostTime);
            Tell(&IQvoConfStateNotifyCallback::OnGuestWaitingBeforeConfInfoChanged, &told.guestWaiting);
            break;
        case JOIN_STATUS_WAITING_ROOM:
            COPY_FIELDS(*info, joinResult, confId, confSubject);
            COPY_FIELDS(told.waitingRoom, joinResult, confId, confSubject);
            break;
        default:
            break;
    }
    CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(joinResult);
    info->meetingInfo = CallbackToQvosdkHelper::GetMeetingInfo();
    TellSuccess(info);
    TellDevices();
}

void CallbackToQvosdkHelper::OnGuestWaitingBeforeConfInfoChanged(const tagQvoSignatureInfo& joinResult) {
    LOG(Info) << "OnGuestWaitingBeforeConfInfoChanged";
    KeepGuestWaiting(joinResult, SDKERR_SUCCESS);
    Tell(&IQvoConfStateNotifyCallback::OnGuestWaitingBeforeConfInfoChanged, &GetTold().guestWaiting);
}

void CallbackToQvosdkHelper::OnGuestWaitingBeforeConfInfoChanged(tagSDKERR result) {
    LOG(Info) << "OnGuestWaitingBeforeConfInfoChanged, result:" << result;
    GetTold().guestWaiting.result = result;
    Tell(&IQvoConfStateNotifyCallback::OnGuestWaitingBeforeConfInfoChanged, &GetTold().guestWaiting);
}

void CallbackToQvosdkHelper::OnConfConnectNotify(const ConfInfoRecord& record) {
    LOG(Info) << "OnConfConnectedNotify";
    Told& told = GetTold();
    told.isConnected = true;
    told.confId = record.confStatus.confId;
    COPY_FIELDS(told.Status(), record.confStatus, confId, vmrConfId, confSubject, mediaType);
    IsNeedSaveMeetingInfo(record);
    tagConfConnectedInfo info{};
    ConflogicDataConvert::ConfLogicToQvoSDKConfConnectedInfo(record, info);

    const auto status = told.detail.joinStatus;
    Follower::Get().OnConnected(status);
    if (HasMoved(status)) {
        if (status == JOIN_STATUS_BREAKOUT && CurrentConf()) {
            UtEventNotify::SetConfId(told.confId);
        }
        if (HasConfCallbacks()) Tell(&IQvoConfCtrlNotifyCallback::OnBreakoutConfConnectedNotify, &info);
    } else {
        if (HasConfCallbacks()) Tell(&IQvoConfMgrNotifyCallback::OnConfConnectedNotify, &info);
    }
    UtEventNotify::FinishUtEventJoinConfTimeStatistics("OnConfConnectedNotify", told.confId);
}

// ---- Not joined ----

void ForgetFailedJoin() {
    Told& told = GetTold();
    told.isRinging = false;
    if (told.detail.joinStatus != JOIN_STATUS_GUEST_WAITING) ForgetJoinStatus();
}

void TellNotJoined(int result, const char* message, const tagQvoConflictConfInfo* conflict, bool isEnd) {
    const tagSDKERR errorCode = commonutil::CommonUtil::GetGlobalErrorCode(result);
    LOG_VALUES(Info, errorCode, isEnd);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED, static_cast<int>(errorCode));
    CallbackToQvosdkHelper::GetAsked().isAcceptedAsAudio = false;
    if (isEnd) return TellEndWhileJoining(result, errorCode, message, conflict);
    GetTold().lastMeeting = {};  // the last meeting is not the one that could not be joined
    LOG(Info) << "OnJoinConfFailed result:" << result;
    const auto failure = FailureOf(conflict, errorCode, message);
    if (IsAnsweredPrivately()) {
        Tell(&IQvoPrivateConfMgrResultCallback::OnJoinConfFailed, errorCode, message, failure);
    } else {
        Tell(&IQvoConfMgrResultCallback::OnJoinConfFailed, errorCode, message, failure);
    }
}

void TellBreakoutRefused(int result) {
    const tagSDKERR errorCode = commonutil::CommonUtil::GetGlobalErrorCode(result);
    LOG(Info) << "OnJoinBreakoutConfFailedNotify, errorCode: " << errorCode;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED, static_cast<int>(errorCode));
    Tell(&IQvoConfMgrNotifyCallback::OnJoinBreakoutConfFailedNotify, errorCode, "",
         FailureOf(nullptr, errorCode, ""));
}

void CallbackToQvosdkHelper::OnPreLeaveConfResult(int result, const char* message) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ONE_KEY_ENTER_CONF_FAILED, result);
    if (!HasConfCallbacks()) return;
    const OwnedRecord<tagJoinConfFailedInfo> info;
    info->message = "";
    TellResult(&IQvoConfMgrResultCallback::OnJoinConfFailed, result, message, info.Share());
}

// ---- Ends ----

/// The record of a call is also reported if more participants have joined, so that it is no longer a call
/// between two.
void TellP2PRecord(tagSDKERR result, const char* message) {
    P2PConfRecord& call = P2PConfRecord::GetInstance();
    if (!call.IsValid()) return;
    tagP2PConfRecordInfo record{};
    call.GetP2PConfRecord(&record);
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnP2PConfRecordNotify, result, message, &record);
}

void CallbackToQvosdkHelper::OnConfEndedNotify(int result, const char* message, const tagQvoConfEndInfo* info,
                                               bool isAskedFor) {
    const bool hasNotifyReceiver = UIDispatcher::GetInstance().HasNotifyReceiver();
    if (hasNotifyReceiver && !isAskedFor) {
        MsgCenter::NotifyUI<UIMSG_NOTIFY_CONF_ENDED_IND>(result, 0, info);
    }
    ForgetJoinStatus();
    GetAsked().isAcceptedAsAudio = false;
    Follower::Get().OnEnded();
    tagConfEndInfo end{};
    end.isP2PConf = IsP2PConf();
    if (info) {
        COPY_FIELDS(end, *info, endValue, returnDesc, endText, confId);
        if (result == SDKERR_CONF_ENDED) result = ConvertConfEndReasonToError(info->endType);
    } else {
        CopyText(end.confId, GetTold().lastMeeting.confId);
    }
    tagSDKERR code = commonutil::CommonUtil::GetGlobalErrorCode(result);
    LOG(Info) << "OnConfEndedNotify, confid: " << end.confId << ", result: " << code;
    if (!HasConfCallbacks()) return;
    if (!HasPrivateConfMgrCallbacks()) {
        LOG(Warn) << "OnConfEndedNotify needs both private objects of conference management";
        return;
    }

    TellP2PRecord(result, message);
    if (end.isP2PConf) UtEventNotify::AddUtEventNmxP2pConf(2, 0, code);
    if (code == kEngineLeftItself) code = SDKERR_ENGINE_LEFT_ROOM;
    Tell(&IQvoConfMgrNotifyCallback::OnConfEndedNotify, code, message, &end);
}

void CallbackToQvosdkHelper::OnEndConfResult(int result, const char* message, const char* confId,
                                             int endType) {
    ForgetJoinStatus();
    GetAsked().isAcceptedAsAudio = false;
    if (!HasConfCallbacks() || !HasPrivateConfMgrCallbacks()) return;
    const bool isProjection = endType != -1;
    TellResult(isProjection ? &IQvoConfCtrlResultCallback::OnEndProjectionConfResult
                            : &IQvoConfCtrlResultCallback::OnEndConfResult,
               result, message);

    tagConfEndInfo end{};
    end.isP2PConf = GetTold().lastMeeting.isP2PConf;
    CopyText(end.endText, "end self conf");
    CopyText(end.confId, confId);
    LOG(Info) << "OnEndConfResult confid: " << end.confId;
    TellP2PRecord(SDKERR_SUCCESS, message);
    Tell(&IQvoConfMgrNotifyCallback::OnConfEndedNotify,
         isProjection ? ConvertConfEndReasonToError(endType) : tagSDKERR{SDKERR_CONF_ENDED_UNKNOWN}, message,
         &end);
}

void CallbackToQvosdkHelper::OnLeaveConfResult(int result, const char* message) {
    ForgetJoinStatus();
    LOG(Info) << "OnLeaveConfResult";
    if (IsRejoining()) return LOG(Info) << "no stream leave conf";
    GetAsked().isAcceptedAsAudio = false;
    if (!Callback<IQvoConfCtrlResultCallback>().Get()) return;
    TellResult(&IQvoConfCtrlResultCallback::OnLeaveConfResult, result, message);
}

void CallbackToQvosdkHelper::OnAbnormalLeaveMeetingNotify(
    const SecretText& password, const tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT* info) {
    if (!HasPrivateConfMgrCallbacks() || !info || info->isInConf == 0) return;
    const OwnedRecord<tagAbnormalLeaveMeetingInfo> left;
    CopyText(left->confId, info->confId);
    CopyText(left->message, password.view());
    LOG(Info) << "start, confId: " << left->confId;
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnAbnormalLeaveMeetingNotify, left.Share());
}

// ---- Missing media ----

void CallbackToQvosdkHelper::OnConfNoStreamNotify(const tagQvoNoStreamInfo* info) {
    if (info) Tell(&IQvoConfStateNotifyCallback::OnConfNoStreamNotify, info->second);
}

// ---- Reports that only depend on the registered callback objects ----

void CallbackToQvosdkHelper::OnJoinShareConfParamNotify(const tagJoinShareConfParamInfo* param) {
    if (!HasPrivateConfMgrCallbacks()) return;
    LOG(Info) << "OnJoinShareConfParamNotify";
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnJoinShareConfParamNotify, param);
}

void CallbackToQvosdkHelper::OnMediaTransModeNotify(uint32_t mode) {
    if (!HasPrivateConfMgrCallbacks()) return;
    LOG(Info) << "mediaTransMode: " << mode;
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnMediaTransModeNotify, mode);
}

void CallbackToQvosdkHelper::OnDataConfJoinNotify() {
    if (!HasPrivateConfMgrCallbacks()) return;
    LOG(Info) << "OnDataConfJoinNotify";
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnDataConfJoinNotify);
}

void CallbackToQvosdkHelper::OnDataConfLeaveNotify() {
    if (!HasPrivateConfMgrCallbacks()) return;
    LOG(Info) << "OnDataConfLeaveNotify";
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnDataConfLeaveNotify);
}

void CallbackToQvosdkHelper::OnTmpUserInfoNotify(const tagTmpUserInfo* info) {
    LOG(Info) << "OnTmpUserInfoNotify";
    if (HasConfCallbacks()) Tell(&IQvoConfMgrNotifyCallback::OnTmpUserInfoNotify, info);
}

}  // namespace qvoconflogic
