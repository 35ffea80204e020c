// Which numbered notification goes to which callback object, and how.

#include <algorithm>
#include <concepts>
#include <iterator>
#include <source_location>
#include <string_view>

#include <json/value.h>

#include "msgcenter/NoticeRecords.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/capi/data_records.h"
#include "qvo/capi/display_qos.h"
#include "qvo/notifications.h"
#include "qvo_utils/public_util.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConfEventNotifier.h"
#include "told/ConflogicDataConvert.h"
#include "told/Follower.h"
#include "told/Told.h"
#include "told/UIDispatcher.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/DataConvert.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"

using namespace QVOSDK;
using qvoconflogic::GetTold;
namespace {

// Turns numbered notifications into calls on the application's callback objects. Dispatch packs
// result, parameter and data into a Notice and offers it to up to four tables, in which Deliver
// finds the row for the number and runs its function. Templates build these functions for the
// common shapes of callback; the rest are written by hand, because they filter, combine or convert
// values or keep state. The handlers for shares store what is shared before they tell the
// application. Static assertions check the order of the rows and the records that they read.
struct Notice {
    int result;  ///< not converted to the application's codes
    // Its meaning depends on the notification: a flag, a user, a reason or an error code.
    uint32_t param;
    // Only a reference, so a Notice must not be kept after the call to Dispatch that built it.
    const NotifyData& data;

    /// The application's code for the result.
    tagSDKERR Code() const { return commonutil::CommonUtil::GetGlobalErrorCode(result); }
    /// The record of the notification, or null.
    template <uint32_t msgId>
    const NoticeRecord<msgId>* Record() const {
        // The type follows from the number through NoticeRecord, so a handler that reads its data
        // this way cannot name a record that belongs to another number.
        return data.As<NoticeRecord<msgId>>();
    }
};

/// Tells types apart at compile time.
template <class Record>
consteval std::string_view NameOf() {
    // The name of this function contains the template argument as text, so different records give
    // different strings and the same record gives equal ones. The text itself has no meaning and
    // is good only for comparison.
    return std::source_location::current().function_name();
}

/// A way to deliver, with the record that it reads, if any.
struct Delivery {
    // Not explicit, so that a row can simply name a function or hold a lambda. A lambda with
    // captures does not convert to a plain function pointer and is rejected here. The record stays
    // empty for these, which tells HasItsRecord that there is nothing to compare.
    template <std::convertible_to<void (*)(const Notice& notice)> Function>
    constexpr Delivery(Function deliver, std::string_view record = {}) : deliver(deliver), record(record) {}
    // Lets a handler run another Delivery as one of its steps, as the row for the state of local
    // recording does with Record.
    void operator()(const Notice& notice) const { deliver(notice); }

    // A plain pointer keeps Delivery usable in constexpr tables, which need no construction at run
    // time.
    void (*deliver)(const Notice& notice);
    std::string_view record;
};

// One line of a table: the number that Deliver searches for, what to do with the notification, and
// a text to log first.
struct Row {
    uint32_t msgId;
    Delivery deliver;
    // Null where nothing is to be logged or where the function writes its own lines.
    const char* log = nullptr;

    // Checks one row at compile time. The switch gets a case for each entry of QVO_NOTICE_RECORDS,
    // and the record that the delivery was built for must be the one listed there. A delivery
    // without a record name passes, because it either reads nothing or gets its type from the
    // number.
    constexpr bool HasItsRecord() const {
        switch (msgId) {
#define QVO_CHECK_RECORD(msgId, Record) \
    case msgId:                         \
        return deliver.record.empty() || deliver.record == NameOf<Record>();
            QVO_NOTICE_RECORDS(QVO_CHECK_RECORD)
#undef QVO_CHECK_RECORD
        }
        // Reached by numbers that have no entry in the list. Their rows must not claim to read a
        // record.
        return deliver.record.empty();
    }
};

// ---- The ways to deliver ----

using ::Tell;
/// Shares are reported only while both private objects are registered.
template <class... Params, class... Args>
void Tell(void (IQvoPrivateConfShareNotifyCallback::*method)(Params...),
          Args&&... args) requires(sizeof...(Params) == sizeof...(Args)) {
    // Looks only at the result object; the notify object is left to the general Tell. The call
    // below needs its leading colons, because the plain name would find this overload again and
    // never end. Handlers that keep state do so themselves, whether or not this returns early.
    if (!Callback<IQvoPrivateConfShareResultCallback>().Get()) return;
    ::Tell(method, std::forward<Args>(args)...);
}

/// OnX(code, ""), and the parameter where the method takes one.
template <auto Method>
void Result(const Notice& notice) {
    // The number of parameters of the method decides at compile time which call is made. This
    // relies on Tell refusing a wrong number of arguments in its declaration, as the overload
    // above does with its requires clause. A mismatch that showed only in its body would stop the
    // compilation instead of choosing the other branch.
    if constexpr (requires { Tell(Method, notice.Code(), "", notice.param); }) {
        Tell(Method, notice.Code(), "", notice.param);
    } else {
        Tell(Method, notice.Code(), "");
    }
}

/// OnX(), OnX(result) or OnX(result, param), with the result as it is.
template <auto Method>
void Plain(const Notice& notice) {
    // Tries the longest call first and drops one argument at a time. A method with a single
    // parameter therefore gets the result, not the parameter of the notification; one that needs
    // only the latter has to have its own lambda.
    if constexpr (requires { Tell(Method, notice.result, notice.param); }) {
        Tell(Method, notice.result, notice.param);
    } else if constexpr (requires { Tell(Method, notice.result); }) {
        Tell(Method, notice.result);
    } else {
        Tell(Method);
    }
}

// Has no definition, so a function of a shape not listed below stops the compilation instead of
// giving a wrong record.
template <class>
struct ParameterOf;
// For converters and reports: the type of the first parameter without pointer, reference and
// const. A converter declared as void(const Source&, Target&) gives Source.
template <class Result, class Param, class... More>
struct ParameterOf<Result (*)(Param, More...)> {
    using Type = std::remove_cvref_t<std::remove_pointer_t<Param>>;
};
// For callback methods with exactly one parameter, a pointer. Methods that also take a code or a
// text match neither form and cannot be used with Record.
template <class T, class Param>
struct ParameterOf<void (T::*)(Param*)> {
    using Type = std::remove_const_t<Param>;
};
/// The record that a function takes first.
template <auto Function>
using RecordFor = typename ParameterOf<decltype(Function)>::Type;

/// OnX(record), when there is a record.
template <auto Method>
constexpr Delivery Record{[](const Notice& notice) {
                              // Without a record the application hears nothing. ConvertedRecord
                              // differs: it makes the call in that case too, with a record of
                              // zeros.
                              if (const auto record = notice.data.Share<RecordFor<Method>>())
                                  Tell(Method, record);
                          },
                          NameOf<RecordFor<Method>>()};

/// The record in the application's form. All zero if there was none.
template <class Source, class Target>
std::shared_ptr<const Target> Converted(void (*convert)(const Source&, Target&), const NotifyData& data) {
    // The const belongs to the owner and not to the record, which the converter fills through the
    // dereference below.
    const OwnedRecord<Target> target;
    if (const auto* source = data.As<Source>()) convert(*source, *target);
    return target;
}

// Names the source type of the converter and not the type that the application receives, because
// HasItsRecord compares with what the notification carries.
template <auto Method, auto Converter>
constexpr Delivery ConvertedRecord{
    [](const Notice& notice) { Tell(Method, Converted(Converter, notice.data)); },
    NameOf<RecordFor<Converter>>()};

/// OnX(code, "", record).
template <auto Method, auto Converter>
constexpr Delivery ConvertedResult{
    [](const Notice& notice) { Tell(Method, notice.Code(), "", Converted(Converter, notice.data)); },
    NameOf<RecordFor<Converter>>()};

/// Hands the record on to one of CallbackToQvosdkHelper's reports.
template <auto Report>
constexpr Delivery Helper{[](const Notice& notice) { Report(notice.data.As<RecordFor<Report>>()); },
                          NameOf<RecordFor<Report>>()};

// ---- Conference control ----

void OnSwitchRole(const Notice& notice) {
    // Without a record there is no role to report, so the notification is dropped.
    const auto* source = notice.Record<UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY>();
    if (!source) return;
    // Values above 2 are replaced, the role by 0 and the outcome by 3. A source with role 5 and
    // outcome 7 is told as {0, 3}, while {2, 1} passes unchanged.
    const tagSwitchRoleNotify info{source->role <= 2 ? source->role : 0,
                                   source->outcome <= 2 ? source->outcome : 3};
    Tell(&IQvoConfCtrlNotifyCallback::OnSwitchRoleNotify, &info);
}

void OnGrantLocalRecord(const Notice& notice) {
    // Stays zero when there is no record. The code is told all the same, so the application learns
    // the outcome even if user and permission are missing.
    tagGrantLocalRecordResult info{};
    if (const auto* source = notice.Record<UIMSG_NOTIFY_LOCAL_RECORD_GRANT_ATTENDEE_RESULT>()) {
        COPY_FIELDS(info, *source, userId, enable);
    }
    Tell(&IQvoConfCtrlResultCallback::OnGrantLocalRecordPermissionResult, notice.Code(), "", &info);
}

/// The video streams that are received and sent, with the sizes of their pictures.
void OnQosInfoChanged(const Notice& notice) {
    const auto* qos = notice.Record<UIMSG_NOTIFY_QOS_INFO_CHANGE_NOTIFY>();
    if (!qos) return LOG(Warn) << "no data";
    std::vector<tagVideoResolutionItem> items;
    // Appends one direction's streams to the common list, which is why it captures the list by
    // reference.
    const auto add = [&items](const auto& streams, uint32_t count, uint32_t isLocal) {
        // The count comes with the record and the array has a fixed size, so a larger count would
        // make the loop read past its end. False tells the caller to give up the whole report.
        if (count > std::size(streams)) return false;
        for (uint32_t i = 0; i < count; ++i) {
            items.push_back({streams[i].userId, isLocal, streams[i].width, streams[i].height});
        }
        return true;
    };
    // Streams that are sent come first and are marked with 1, received ones follow with 0. If
    // either count is too large nothing is reported, not even the direction that was read
    // correctly.
    if (!add(qos->videoSend, qos->videoSendCount, 1) || !add(qos->videoRecv, qos->videoRecvCount, 0)) return;
    CallbackToQvosdkHelper::OnVideoResolutionChanged(std::move(items));
}

// A new row has to go where its number belongs, because Deliver searches by halves. Dispatch
// offers this table only while both the result object and the notify object for conference control
// are registered, so the rows that call private interfaces depend on those two as well.
constexpr Row kConfCtrlRows[] = {
    {UIMSG_NOTIFY_REQ_CHAIRMAN_RESULT, Result<&IQvoConfCtrlResultCallback::OnRequestChairmanResult>},
    {UIMSG_NOTIFY_RELEASE_CHAIRMAN_RESULT, Result<&IQvoConfCtrlResultCallback::OnReleaseChairmanResult>},
    {UIMSG_NOTIFY_HANGUP_ATTENDEE_RESULT, Result<&IQvoConfCtrlResultCallback::OnHangupAttendeeResult>},
    {UIMSG_NOTIFY_MUTE_CONF_RESULT,
     [](const Notice& notice) {
         // Two receivers get the same outcome: the callback object first, then ConfEventNotifier.
         Result<&IQvoConfCtrlResultCallback::OnMuteConfResult>(notice);
         ConfEventNotifier::NotifyMuteAllByHost(notice.Code(), notice.param);
     }},
    {UIMSG_NOTIFY_MUTE_ATTENDEE_RESULT, Result<&IQvoConfCtrlResultCallback::OnMuteAttendeeResult>},
    {UIMSG_NOTIFY_ADD_ATTENDEE_RESULT, Result<&IQvoConfCtrlResultCallback::OnAddAttendeeResult>},
    {UIMSG_NOTIFY_DEL_ATTENDEE_RESULT, Result<&IQvoConfCtrlResultCallback::OnDeleteAttendeeResult>},
    {UIMSG_NOTIFY_TRANSFER_CHAIRMAN_RESULT, Result<&IQvoConfCtrlResultCallback::OnTransferChairmanResult>},
    {UIMSG_NOTIFY_BROADCAST_RESULT,
     [](const Notice& notice) {
         // Starting and cancelling a broadcast have separate numbers but share one callback. The
         // last argument tells them apart, 1 here and 0 in the next row.
         Tell(&IQvoConfCtrlResultCallback::OnBroadcastAttendeeResult, notice.Code(), "", 1u);
     }},
    {UIMSG_NOTIFY_CANCEL_BROADCAST_RESULT,
     [](const Notice& notice) {
         Tell(&IQvoConfCtrlResultCallback::OnBroadcastAttendeeResult, notice.Code(), "", 0u);
     }},
    {UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT, Result<&IQvoConfCtrlResultCallback::OnHandsUpResult>},
    {UIMSG_NOTIFY_HANDS_DOWN_ATTENDEE_RESULT, Result<&IQvoConfCtrlResultCallback::OnHandsUpResult>},
    {UIMSG_NOTIFY_OPERATE_RECORD_ERROR, Result<&IQvoConfCtrlResultCallback::OnOperateCloudRecordResult>},
    {UIMSG_NOTIFY_RECORD_WHEN_END_CONF, Helper<&CallbackToQvosdkHelper::OnRecordWhenEndConfNotify>},
    {UIMSG_NOTIFY_LOCAL_NET_QUALITY_CHANGE,
     [](const Notice& notice) { CallbackToQvosdkHelper::OnLocalNetQualityChanged(notice.param); }},
    {UIMSG_NOTIFY_ADD_ATTENDEE_WITH_PWD_RESULT,
     Result<&IQvoPrivateConfCtrlResultCallback::OnAddAttendeeWithPwdResult>},
    {UIMSG_NOTIFY_LOCK_CONF_RESULT, Result<&IQvoConfCtrlResultCallback::OnLockConfResult>},
    {UIMSG_NOTIFY_LOCK_SHARE_RESULT, Result<&IQvoConfCtrlResultCallback::OnLockShareResult>},
    {UIMSG_NOTIFY_AI_CONF_RECORD_RESULT, Result<&IQvoPrivateConfCtrlResultCallback::OnAiConfRecordResult>},
    {UIMSG_NOTIFY_EACH_WND_NET_QUALITY_CHANGE,
     [](const Notice& notice) {
         // The data is a list with one record per window, so it is read with Items and not with
         // Record. An empty list is passed on like any other.
         const auto windows = notice.data.Items<NoticeRecord<UIMSG_NOTIFY_EACH_WND_NET_QUALITY_CHANGE>>();
         CallbackToQvosdkHelper::OnNetQualityChanged({windows.begin(), windows.end()});
     }},
    {UIMSG_NOTIFY_MODIFY_UNMUTE_RESULT, Result<&IQvoConfCtrlResultCallback::OnModifyUnmuteResult>},
    {UIMSG_NOTIFY_RENAME_SITE_RESULT, Result<&IQvoConfCtrlResultCallback::OnRenameAttendeeResult>},
    {UIMSG_NOTIFY_SET_CHAT_PERMISSION_RESULT,
     Result<&IQvoPrivateConfCtrlResultCallback::OnSetChatPermissionResult>},
    {UIMSG_NOTIFY_ALLOW_AUDIENCE_SPEAK_RESULT,
     Result<&IQvoConfCtrlResultCallback::OnAllowAudienceSpeakResult>},
    {UIMSG_NOTIFY_ALLOW_AUDIENCE_JOIN_RESULT, Result<&IQvoConfCtrlResultCallback::OnAllowAudienceJoinResult>},
    {UIMSG_NOTIFY_CONF_PAUSE_RESULT, Result<&IQvoConfCtrlResultCallback::OnPauseConfResult>},
    {UIMSG_NOTIFY_OPEN_SUBTITLE_RESULT,
     [](const Notice& notice) {
         // As for muting all, the callback comes first and ConfEventNotifier gets the converted
         // code and the parameter after it.
         Result<&IQvoConfCtrlResultCallback::OnOpenSubtitleResult>(notice);
         ConfEventNotifier::NotifyCaptions(notice.Code(), notice.param);
     }},
    {UIMSG_NOTIFY_SUBTITLE_MSG_IND,
     ConvertedRecord<&IQvoConfCtrlNotifyCallback::OnRealTimeSubtitleNotify,
                     &ConflogicDataConvert::ConfLogicToQvoSDKRealTimeSubtitleInfo>},
    {UIMSG_NOTIFY_SET_LANGUAGE_CAHANNEL_RESULT,
     Result<&IQvoConfCtrlResultCallback::OnSetLanguageChannelResult>},
    {UIMSG_NOTIFY_INTERPRETER_CONFIRM_RESULT,
     Result<&IQvoConfCtrlResultCallback::OnInterpreterConfirmResult>},
    {UIMSG_NOTIFY_SUBTITLE_MSG_EX_IND, ConvertedRecord<&IQvoConfCtrlNotifyCallback::OnSubtitleNotify,
                                                       &ConflogicDataConvert::ConfLogicToQvoSDKSubtitleInfo>},
    {UIMSG_NOTIFY_SET_AUDIENCE_LAYOUT_RESULT, Result<&IQvoConfCtrlResultCallback::OnSetAudienceLayoutResult>},
    {UIMSG_NOTIFY_PROCESS_CIRCLE_NOTIFY, Helper<&CallbackToQvosdkHelper::OnVideoProcessCircleChanged>},
    {UIMSG_NOTIFY_CAPTURE_TYPE_CHANGED_NOTIFY, Helper<&CallbackToQvosdkHelper::OnMcuCaptureTypeChanged>},
    {UIMSG_NOTIFY_CHAIRMAN_RENAME_RESULT, Result<&IQvoConfCtrlResultCallback::OnRenameAttendeeResult>},
    {UIMSG_NOTIFY_SET_COHOST_RESULT,
     ConvertedResult<&IQvoConfCtrlResultCallback::OnSetCohostResult,
                     &ConflogicDataConvert::ConfLogicToQvoSDKSetCohostResult>},
    {UIMSG_NOTIFY_LOCAL_RECORD_MODE_CHANGE, Result<&IQvoConfCtrlResultCallback::OnSetLocalRecordModeResult>},
    {UIMSG_NOTIFY_LOCAL_RECORD_GRANT_ATTENDEE_RESULT, OnGrantLocalRecord},
    {UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY, OnSwitchRole},
    {UIMSG_NOTIFY_INVITE_SHARE, Record<&IQvoConfCtrlNotifyCallback::OnInviteShareNotify>},
    {UIMSG_NOTIFY_ANSWER_SHARE,
     [](const Notice& notice) {
         // Result does not fit, because this method takes the parameter before the code and has no
         // text.
         Tell(&IQvoConfCtrlNotifyCallback::OnAnswerShareNotify, notice.param, notice.Code());
     }},
    {UIMSG_NOTIFY_INVITE_SHARE_RESULT, ConvertedResult<&IQvoConfCtrlResultCallback::OnInviteShareResult,
                                                       &ConflogicDataConvert::ConfLogicToQvoSDKStateInfo>},
    {UIMSG_NOTIFY_ANSWER_SHARE_RESULT, ConvertedResult<&IQvoConfCtrlResultCallback::OnAnswerShareResult,
                                                       &ConflogicDataConvert::ConfLogicToQvoSDKStateInfo>},
    {UIMSG_NOTIFY_ALLOW_WAITING_ATTENDEE_ENTER_RESULT,
     [](const Notice& notice) {
         // The parameter selects the callback: 0 means that a single participant was let in, and
         // other values mean all who were waiting.
         notice.param == 0
             ? Result<&IQvoConfCtrlResultCallback::OnAllowWaitingAttendeeEnterResult>(notice)
             : Result<&IQvoConfCtrlResultCallback::OnAllowAllWaitingAttendeeEnterResult>(notice);
     }},
    {UIMSG_NOTIFY_MOVE_TO_WAITING_ROOM_RESULT,
     Result<&IQvoConfCtrlResultCallback::OnMoveToWaitingRoomResult>},
    {UIMSG_NOTIFY_OPEN_WAITING_ROOM_RESULT, Result<&IQvoConfCtrlResultCallback::OnOpenWaitingRoomResult>},
    {UIMSG_NOTIFY_SET_CALL_IN_RESTRICTION_RESULT,
     [](const Notice& notice) {
         // Result would pass the parameter as it is, but the application has its own numbering for
         // the restriction.
         Tell(&IQvoConfCtrlResultCallback::OnSetCallInRestrictionResult, notice.Code(), "",
              ConvertCallInRestrictionType(notice.param));
     }},
    {UIMSG_NOTIFY_REMOVE_WAITING_ATTENDEE_RESULT,
     [](const Notice& notice) {
         // The same choice as for letting participants in: 0 for a single one, otherwise for all.
         notice.param == 0 ? Result<&IQvoConfCtrlResultCallback::OnRemoveWaitingAttendeeResult>(notice)
                           : Result<&IQvoConfCtrlResultCallback::OnRemoveAllWaitingAttendeeResult>(notice);
     }},
    {UIMSG_NOTIFY_STOP_LOCAL_RECORD_REASON,
     [](const Notice& notice) {
         // The reason is told unconverted, and both receivers get the same value.
         Tell(&IQvoConfCtrlNotifyCallback::OnLocalRecordStopNotify, notice.param);
         ConfEventNotifier::NotifyLocalRecordStop(notice.param);
     }},
    {UIMSG_NOTIFY_ALLOW_ATTENDEERENAME_RESULT,
     Result<&IQvoConfCtrlResultCallback::OnAllowAttendeeRenameResult>},
    {UIMSG_NOTIFY_LOCAL_RECORD_AUDIO_NOTIFY,
     Record<&IQvoPrivateConfCtrlNotifyCallback::OnLocalRecordAudioFrameNotify>},
    {UIMSG_NOTIFY_LOCAL_RECORD_VIDEO_NOTIFY,
     Record<&IQvoPrivateConfCtrlNotifyCallback::OnLocalRecordVideoFrameNotify>},
    {UIMSG_NOTIFY_LOCAL_RECORD_DATA_NOTIFY,
     Record<&IQvoPrivateConfCtrlNotifyCallback::OnLocalRecordDataFrameNotify>},
    {UIMSG_NOTIFY_LOCAL_RECORD_IMAGE_NOTIFY,
     Record<&IQvoPrivateConfCtrlNotifyCallback::OnLocalRecordImageFrameNotify>},
    {UIMSG_NOTIFY_LOCAL_RECORD_STATE_NOTIFY,
     [](const Notice& notice) {
         // Record makes no call if the notification has no data, but ConfEventNotifier is told in
         // either case, because it needs only the parameter.
         Record<&IQvoConfCtrlNotifyCallback::OnLocalRecordStateNotify>(notice);
         ConfEventNotifier::NotifyLocalRecordState(notice.param);
     }},
    {UIMSG_NOTIFY_RETRIEVE_CHAIRMAN_RESULT, Result<&IQvoConfCtrlResultCallback::OnRetrieveChairmanResult>},
    {UIMSG_NOTIFY_REQUEST_LOCAL_RECORD_PERMISSION_RESULT,
     Result<&IQvoConfCtrlResultCallback::OnRequestLocalRecordPermissionResult>},
    {UIMSG_NOTIFY_REQUEST_STAET_CLOUD_RECORD_RESULT,
     Result<&IQvoConfCtrlResultCallback::OnRequestStartCloudRecordResult>},
    {UIMSG_NOTIFY_AUDIO_QUALITY, Record<&IQvoConfStateNotifyCallback::OnAudioQualityNotify>},
    {UIMSG_NOTIFY_AUDIO_ECHO_DETECTED,
     [](const Notice& notice) {
         const auto* echo = notice.Record<UIMSG_NOTIFY_AUDIO_ECHO_DETECTED>();
         // The test for null has to come first, since the helper is given the record by reference.
         // The helper then decides whether this echo is worth a report.
         if (echo && CallbackToQvosdkHelper::IsNeedReportAudioEchoDetected(*echo)) {
             Tell(&IQvoConfStateNotifyCallback::OnAudioEchoDetectedNotify, echo);
         }
     }},
    {UIMSG_NOTIFY_MODIFY_INTERRUPT_SHARE_PERMISSION_RESULT,
     [](const Notice& notice) {
         // Only 1 counts as permitted. Values such as 0 or 2 are told as false.
         Tell(&IQvoConfCtrlResultCallback::OnModifyInterruptSharePermissionResult, notice.Code(), "",
              notice.param == 1);
     }},
    {UIMSG_NOTIFY_AUDIO_BGM_DETECT, Plain<&IQvoConfStateNotifyCallback::OnAudioBGMDetectResult>},
    {UIMSG_NOTIFY_AUDIO_RECV_SHARE_SOUND, Record<&IQvoConfStateNotifyCallback::OnAudioRecvShareSound>},
    {UIMSG_NOTIFY_LOCK_SHARE_EX_RESULT, Result<&IQvoConfCtrlResultCallback::OnLockShareExResult>},
    {UIMSG_NOTIFY_QOS_INFO_CHANGE_NOTIFY, OnQosInfoChanged},
};

// ---- Conference management ----

void OnVmrList(const Notice& notice) {
    // Both pointers stay null if the query failed, so the application can tell a failure from a
    // successful query that found nothing.
    std::shared_ptr<const tagVmrInfo> ownVmr;
    std::shared_ptr<const tagVmrInfoList> list;
    if (notice.result == 0) {
        // The same data goes through two converters, one for a single entry and one for the whole
        // list.
        ownVmr = Converted(&ConflogicDataConvert::ConfLogicToQvoSDKVmrInfo, notice.data);
        const auto* source = notice.Record<UIMSG_NOTIFY_GET_VMR_LIST_RESULT>();
        // A successful query without a record gives an empty list and not null.
        list = source ? ConflogicDataConvert::ConfLogicToQvoSDKVmrInfoSet(*source)
                      : OwnedRecord<tagVmrInfoList>();
    }
    Tell(&IQvoConfMgrResultCallback::OnGetVmrListResult, notice.Code(), "", ownVmr, list);
}

void OnConfInfo(const Notice& notice) {
    LOG(Info) << "OnQueryConfInfoResult result: " << notice.result;
    // Stays null if the query failed. The callback is made in either case, so the application must
    // look at the code before it reads the details.
    std::shared_ptr<const tagConfDetailInfo> detail;
    if (notice.result == 0) {
        // Exists before the record is looked up, so that the log lines and the callback have
        // something to read when a successful answer carries no data.
        OwnedRecord<tagConfDetailInfo> info;
        if (const auto* source = notice.Record<UIMSG_NOTIFY_GET_CONF_INFO_RESULT>()) {
            info = ConflogicDataConvert::ConfLogicToQvoSDKConfDetailInfo(*source);
        }
        LOG(Info) << "confDetailInfo->isVmr = " << info->isVmr
                  << ", confDetailInfo->vmrIdType = " << info->vmrIdType
                  << ", confDetailInfo->allowGuestStartConf = " << info->allowGuestStartConf
                  << ", confDetailInfo->allowGuestStartConfTime = " << info->allowGuestStartConfTime
                  << ", confDetailInfo->forbiddenScreenShots = " << info->forbiddenScreenShots
                  << ", confDetailInfo->baseInfo.enableDataGuardAudio = "
                  << info->baseInfo.enableDataGuardAudio;
        // From here on both share the record, which therefore outlives this block.
        detail = info;
    }
    Tell(&IQvoConfMgrResultCallback::OnQueryConfInfoResult, notice.Code(), "", detail);
}

/// A command from a paired room device. The only known command is to join a conference.
void OnPairUniversalInfo(const Notice& notice) {
    // The application is told even if the text is missing or is not valid JSON; it then gets the
    // result with an empty number and password. A text that can be parsed but holds no command, or
    // an unknown one, ends the function without a call.
    const OwnedRecord<tagPairUniversalInfo> info;
    info->result = notice.result;
    Json::Value json;
    const char* text = notice.Record<UIMSG_NOTIFY_PAIR_UNIVERSAL_INFO>();
    if (text && commonutil::PublicUtil::SafeParseJson(text, json)) {
        // JsonCpp permits access by name only on objects and null values, so an array or a plain
        // number is replaced by a null value first. That is not a string and ends at the next
        // check. The reference avoids a copy and stays valid as long as the parsed document.
        const Json::Value& command = json.isObject() ? json["command_seq"] : Json::Value::nullSingleton();
        if (!command.isString()) return LOG(Warn) << "No command_seq!";
        if (command.asString() != "WEB_JoinConfAPI") {
            return LOG(Warn) << "command_seq: " << command.asString() << ", not WEB_JoinConfAPI";
        }
        // The command was found by name, so the document is known to be an object here. If the
        // member is missing this is a null value, and both fields stay empty.
        const Json::Value& param = json["param"];
        // Fills one field of the record and leaves it empty if the value is missing or has another
        // type.
        const auto copy = [&param](auto& field, const char* name) {
            const char* begin = nullptr;
            const char* end = nullptr;
            // The test for an object comes first because access by name is not permitted on
            // arrays. Only strings are accepted: the value "123" is copied, the number 123 is not.
            // The text is taken by its two ends, so its length does not depend on a terminating
            // zero.
            if (param.isObject() && param[name].getString(&begin, &end)) {
                CopyText(field, std::string_view(begin, end - begin));
            }
        };
        copy(info->confId, "confId");
        copy(info->confPwd, "confPas");
    }
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnPairUniversalInfoNotify, info.Share());
}

void OnSiteInfo(const Notice& notice) {
    // The record of this number is a text. Without it not even the code is told.
    const char* site = notice.Record<UIMSG_NOTIFY_SITE_INFO_NOTIFY>();
    if (!site) return LOG(Warn) << "data is null";
    LOG(Info) << "OnSiteInfoNotify, site: " << site;
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnSiteInfoNotify, notice.Code(), "", site);
}

// Offered only while HasConfMgrCallbacks is true. The order of the numbers matters here as in the
// other tables.
constexpr Row kConfMgrRows[] = {
    {UIMSG_NOTIFY_GET_VMR_LIST_RESULT, OnVmrList},
    {UIMSG_NOTIFY_GET_CONF_INFO_RESULT, OnConfInfo},
    {UIMSG_NOTIFY_CHANGE_VMR_INFO_RESULT, Result<&IQvoConfMgrResultCallback::OnModifyVmrInfoResult>,
     "OnModifyVmrInfoResult"},
    {UIMSG_NOTIFY_ANONY_JOINCONF_LOGOUT_RESULT,
     Result<&IQvoPrivateConfMgrNotifyCallback::OnAnonyJoinConfLogoutNotify>, "OnAnonyJoinConfLogoutNotify"},
    {UIMSG_NOTIFY_CONF_PAIR_RESULT,
     [](const Notice& notice) {
         // The helper gets the result as it is, not the application's code.
         CallbackToQvosdkHelper::OnStartQrCodePairResult(notice.result, "", notice.param);
     },
     "OnStartQrCodePairResult"},
    {UIMSG_NOTIFY_CONF_PAIR_CANCEL,
     [](const Notice& notice) { CallbackToQvosdkHelper::OnEndQrCodePairResult(notice.result, ""); },
     "OnEndQrCodePairResult"},
    {UIMSG_NOTIFY_ENTER_PAIR_CONF_RESULT,
     [](const Notice& notice) {
         // The parameter counts as a reason only after a failure. Result 0 with parameter 5 is
         // told as 0, result 1 with parameter 5 as 5.
         const uint32_t reason = notice.result != 0 ? notice.param : 0;
         LOG(Info) << "OnJoinPairConfResult = " << reason;
         TellResult(&IQvoPrivateConfMgrResultCallback::OnJoinPairConfResult, reason, "");
     }},
    {UIMSG_NOTIFY_PAIR_UNIVERSAL_INFO, OnPairUniversalInfo},
    {UIMSG_NOTIFY_PAIRED_OR_CANCELED,
     ConvertedRecord<&IQvoPrivateConfMgrNotifyCallback::OnPairedOrCanceledNotify,
                     &ConflogicDataConvert::ConfLogicToQvoSDKPairedInfo>,
     "OnPairedOrCanceledNotify"},
    {UIMSG_NOTIFY_CANCEL_PAIRING_REQ,
     ConvertedRecord<&IQvoPrivateConfMgrNotifyCallback::OnPairRequestNotify,
                     &ConflogicDataConvert::ConfLogicToQvoSDKPairReqInfo>,
     "OnPairRequestNotify"},
    {UIMSG_NOTIFY_UPLOAD_KEY_LOG_NOTIFY, Helper<&CallbackToQvosdkHelper::OnUploadKeyLogNotify>,
     "OnUploadKeyLogNotify"},
    {UIMSG_NOTIFY_SITE_INFO_NOTIFY, OnSiteInfo},
};

// ---- Devices ----

constexpr Row kDeviceRows[] = {
    {UIMSG_NOTIFY_DEVICES_STATE,
     [](const Notice& notice) {
         // The states of microphone and speaker are reported to C++ objects directly.
         if (notice.result != QVO_DEVICE_CAMERA) return;
         // For this number the result field holds the kind of device and the parameter its state,
         // so neither is an outcome. Only the camera gets this far.
         CallbackToQvosdkHelper::OnDeviceStateChangeNotify(QVO_DEVICE_CAMERA, notice.param);
     },
     "OnDeviceStateChangeNotify"},
    {UIMSG_NOTIFY_DEVICES_HOWL_STATUS,
     [](const Notice& notice) {
         // The result is a status here, not an error code. The values 1 and 2 are passed on, and
         // others, such as 3, are told as 0.
         const bool isKnown = notice.result == 1 || notice.result == 2;
         Tell(&IQvoConfDeviceNotifyCallback::OnDevicesHowlStatusNotify, isKnown ? notice.result : 0);
     },
     "OnDevicesHowlStatusNotify"},
    {UIMSG_NOTIFY_VIDEO_BW_SWITCH_CAMERA,
     [](const Notice& notice) {
         // The result is a level in the logic's own numbering and is translated for the
         // application, not treated as an error.
         Tell(&IQvoConfDeviceNotifyCallback::OnNetJitterTMMBRNotify, ConvertNetJitterLevel(notice.result));
     },
     "OnNetJitterTMMBRNotify"},
    {UIMSG_NOTIFY_MIC_INPUT_LEVEL_CHANGE,
     [](const Notice& notice) { CallbackToQvosdkHelper::OnMicInputLevelChanged(notice.result); }},
    {UIMSG_NOTIFY_LOW_NET_QUALITY_NOTIFY,
     [](const Notice& notice) {
         Tell(&IQvoConfDeviceNotifyCallback::OnLowNetQualityNotify, ConvertLowNetQualityLevel(notice.result));
     },
     "OnLowNetQualityNotify"},
    {UIMSG_NOTIFY_SPK_OUTPUT_LEVEL_CHANGE,
     [](const Notice& notice) { CallbackToQvosdkHelper::OnSpkOutputLevelChanged(notice.result); }},
    {UIMSG_NOTIFY_IS_SYS_MUTE_NOTIFY, Plain<&IQvoConfDeviceNotifyCallback::OnSysMicIsMutedNotify>,
     "OnSysMicIsMutedNotify"},
    {UIMSG_NOTIFY_HIGH_CPU_CAMERA_CLOSE_NOTIFY, Plain<&IQvoConfDeviceNotifyCallback::OnCPUUsageTooHighNotify>,
     "OnCPUUsageTooHighNotify"},
    {UIMSG_NOTIFY_VOICE_DETECT_NOTIFY, Plain<&IQvoConfDeviceNotifyCallback::OnVoiceDetectNotify>,
     "OnVoiceDetectNotify"},
    {UIMSG_NOTIFY_CAMERA_START_ERR,
     [](const Notice& notice) {
         const bool isCheck = notice.param != 0;  // OnCameraCheckNotify reports it
         if (!isCheck) Tell(&IQvoConfDeviceNotifyCallback::OnCameraStartErrorNotify, notice.result);
     },
     "OnCameraStartErrorNotify"},
    {UIMSG_NOTIFY_BP_RESULT_NOTIFY, Plain<&IQvoConfDeviceNotifyCallback::OnVirtualBackgroundErrorNotify>,
     "OnBPResultNotify"},
    {UIMSG_NOTIFY_AUDIO_FRAME_NOTIFY, Record<&IQvoConfDeviceNotifyCallback::OnAudioFrameNotify>},
    {UIMSG_NOTIFY_AUDIO_START_PLAY_RESULT,
     [](const Notice& notice) {
         // Written before the next call reduces each failure to the same code, so the log is where
         // the exact value can be found.
         LOG(Info) << "AudioStartPlayResult:" << notice.result;
         Tell(&IQvoConfDeviceNotifyCallback::OnAudioStartPlayResult,
              notice.result ? SDKERR_START_PLAY_AUDIO : 0, "");
     }},
};

// ---- Sharing ----

constexpr tagSDKERR kUnknownFailure = 0xFFFFFFFF;

/// Whether the user is in the audience of a paused webinar. New shares are not reported then, but the end of
/// known shares is.
bool IsPausedAudience() {
    // Both conditions are read at the moment of the call. Callers first work out whether the
    // notification ends something that is known, and ask this only if it does not.
    const bool isPaused = CallbackToQvosdkHelper::GetSelfRole() == CONF_ROLE_AUDIENCE &&
                          CallbackToQvosdkHelper::GetConfIsPaused() == 1;
    if (isPaused) LOG(Info) << "No notice is required for audience pauses";
    return isPaused;
}

// The order of the tests is the order of importance: if the camera was unplugged while the
// conference is being rejoined, the reason told is the reconnection. Without either condition the
// stop counts as normal.
tagDataShareStopReason GetShareStopReason() {
    const int32_t isCameraUnplugged = Cfg(CFG_IS_CAMERA_UNPLUGGED);
    LOG(Info) << "bCameraUnplugged: " << isCameraUnplugged;
    return Cfg(CFG_IS_REJOINING) ? DATA_SHARE_STOP_RECONNECT
           : isCameraUnplugged   ? DATA_SHARE_STOP_CAMERA_UNPLUGGED
                                 : DATA_SHARE_STOP_NORMAL;
}

// The application hears first and the Follower second. The Follower is also told when Tell finds
// no callback object, because Tell simply returns then.
void TellShareStopped(const tagDataShareStopInfo& stop) {
    Tell(&IQvoPrivateConfShareNotifyCallback::OnDataShareStopNotify, &stop);
    qvoconflogic::Follower::Get().OnOwnShareStopped();
}

// A value of 0 for isReceived means that the flag stays as the converter set it. It cannot be used
// to clear the flag.
tagScreenShareInfo ConvertShare(const tagQvoScreenShareInfo& source, uint32_t isReceived = 0) {
    tagScreenShareInfo share{};
    ConflogicDataConvert::QvoSDKToScreenShareInfo(source, share);
    if (isReceived) share.isReceived = isReceived;
    return share;
}

/// The user's own share has started or ended.
void OnShowControl(const Notice& notice) {
    LOG(Info) << "NativeSDKConfShareShowControl";
    // The value 1 reports a start, whether it succeeded or not; others report the end of the
    // share.
    if (notice.result != 1) {
        // Forgotten before the application is told, so the stored state already matches the
        // message.
        GetTold().ownShare.reset();
        if (notice.param == SDKERR_SHARE_SCREEN_LOCKED)
            return TellShareStopped({1, DATA_SHARE_STOP_SCREEN_LOCKED});
        // Two error codes in the parameter are turned into reasons of their own, and the first
        // field becomes 1. Other values go through below unchanged, with a reason taken from the
        // configuration.
        if (notice.param == SDKERR_SHARE_NOT_ENCRYPTED)
            return TellShareStopped({1, DATA_SHARE_STOP_NOT_ENCRYPTED});
        return TellShareStopped({notice.param, GetShareStopReason()});
    }
    const auto started = &IQvoPrivateConfShareNotifyCallback::OnStartDataShareNotify;
    // The presence of a record separates success from failure: a start that failed arrives with
    // result 1 as well, but without data.
    if (const auto* source = notice.Record<UIMSG_NOTIFY_DATACONF_SHOW_CONTROL>()) {
        LOG(Info) << "OnStartDataShareResult";
        // Replaces a share that may still be stored. The callback gets a pointer to the stored
        // copy and not to a temporary one.
        const tagScreenShareInfo& share = GetTold().ownShare.emplace(ConvertShare(*source));
        return Tell(started, SDKERR_SUCCESS, "", &share);
    }
    LOG(Warn) << "OnStartDataShareResult fail";
    // On this path the parameter is the error code of the failed start.
    const uint32_t code = DataConvert::ConvertShareErrorCode(notice.param);
    // The comparison is signed, so a code with its highest bit set counts as negative: 0xFFFFFFFF
    // is -1 and not the largest number. Codes below the limit are replaced by kUnknownFailure.
    const bool isSdkErrorCode = static_cast<int32_t>(code) >= static_cast<int32_t>(SDKERR_START_DATA_SHARE);
    const tagScreenShareInfo none{};
    Tell(started, isSdkErrorCode ? code : kUnknownFailure, "request token failed", &none);
}

/// A participant's share has started or ended.
void OnShowRecv(const Notice& notice) {
    LOG(Info) << "NativeSDKConfShareShowRecv";
    // Start and end are told apart by the record alone; the result is not looked at.
    if (const auto* source = notice.Record<UIMSG_NOTIFY_DATACONF_SHOW_RECV>()) {
        LOG(Info) << "OnDataSharingNotify";
        // The second argument marks the share as received, whatever the source says.
        const tagScreenShareInfo share = ConvertShare(*source, 1);
        CallbackToQvosdkHelper::SetDataSharingInfo(share);
        return Tell(&IQvoPrivateConfShareNotifyCallback::OnDataSharingNotify, &share);
    }
    // An empty record stands for no received share. It is stored before the application hears of
    // the stop.
    CallbackToQvosdkHelper::SetDataSharingInfo({});
    TellShareStopped({notice.param, GetShareStopReason()});
}

void OnLoadWindow(const Notice& notice) {
    LOG(Info) << "NativeSDKConfLoadingWindowtNotify";
    const auto* source = notice.Record<UIMSG_NOTIFY_LOAD_WINDOW>();
    if (!source) return;
    LOG(Info) << "OnDataSharingNotify";
    const tagScreenShareInfo share = ConvertShare(*source, 1);
    // Stored like a share that has started, so that OnReceiveDataShare can later check whether the
    // one on display is still in the list.
    CallbackToQvosdkHelper::SetDataSharingInfo(share);
    Tell(&IQvoPrivateConfShareNotifyCallback::OnDataShareLoadWindowNotify, &share);
}

void OnReceiveDataShare(const Notice& notice) {
    // Result 0 is an end only if some share was known. With an empty list it ends nothing and is
    // held back from a paused audience like a new share.
    const bool isEnd = notice.result == 0 && !CallbackToQvosdkHelper::GetRecvAuxSharingInfoList()->empty();
    if (!isEnd && IsPausedAudience()) return;
    const auto sources = notice.data.Items<NoticeRecord<UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE>>();
    // An announcement without any records changes nothing, so the stored list stays and the
    // application is not called.
    if (notice.result != 0 && sources.empty()) return;
    std::vector<tagScreenShareInfo> shares;
    // With result 0 the list stays empty, which is how the end of the shares is stored and told.
    if (notice.result != 0) {
        for (const tagQvoScreenShareInfo& source : sources) shares.push_back(ConvertShare(source));
    }
    // 0 if the user watches several shares, because OnLoadWindow names none of them.
    const uint32_t shownUserId = CallbackToQvosdkHelper::GetRecvDataSharingInfo().shareUserId;
    // If the shown user is known, only that user's share counts. With 0, a share of somebody other
    // than the user is enough.
    const auto isShown = [=](const tagQvoScreenShareInfo& share) {
        return shownUserId ? share.shareUserId == shownUserId : share.shareUserId != share.selfUserId;
    };
    // Clears the share on display when it is no longer among those announced. If user 7 is shown
    // and the new list holds users 5 and 9, nobody matches and the record is emptied.
    if (notice.result == 0 || std::ranges::none_of(sources, isShown)) {
        CallbackToQvosdkHelper::SetDataSharingInfo({});
    }
    // Has to come before the callback, which reads the list back from the helper. The application
    // thus gets the stored list itself.
    CallbackToQvosdkHelper::SetAuxSharingInfoList(std::move(shares));
    Tell(&IQvoPrivateConfShareNotifyCallback::OnAuxDataSharingListNotify,
         SharedList<tagScreenShareInfoList>(CallbackToQvosdkHelper::GetRecvAuxSharingInfoList()));
}

void OnShowWhiteBoard(const Notice& notice) {
    const bool isBoardReceived = CallbackToQvosdkHelper::GetRecvWhiteBoardInfo().isReceived != 0;
    // A stop counts as an end only while a participant's whiteboard is stored as received.
    const bool isEnd = notice.result != 1 && isBoardReceived;
    if (!isEnd && IsPausedAudience()) return;
    if (notice.result != 1) {
        LOG(Info) << "OnStopWhiteBoardNotify";
        const bool isOwn = notice.param != 0;  // a participant's whiteboard may still be shown
        // Clears only the whiteboard that has ended. The user's own and a received one are stored
        // separately and may exist together.
        isOwn ? GetTold().ownWhiteBoard.reset() : CallbackToQvosdkHelper::SetRecvWhiteBoardInfo({});
        return Tell(&IQvoPrivateConfShareNotifyCallback::OnStopWhiteBoardNotify, isOwn);
    }
    // Zeroed, because the failure path below passes it to the application without filling it.
    tagWhiteBoardInfo board{};
    const auto* source = notice.Record<UIMSG_NOTIFY_DATACONF_SHOW_WB>();
    if (!source) {
        LOG(Warn) << "OnStartWhiteBoardResult fail";
        // The fallback for parameters that are not listed: 5 is told as 0xFFFFFFFF, while 8 and 2
        // have codes of their own. The code for a share that is not encrypted is passed on as it
        // came.
        tagSDKERR code = kUnknownFailure;
        if (notice.param == 8) code = SDKERR_START_WHITEBOARD;
        if (notice.param == 2) code = SDKERR_START_WHITEBOARD_BUSY;
        if (notice.param == SDKERR_SHARE_NOT_ENCRYPTED) code = notice.param;
        return Tell(&IQvoPrivateConfShareNotifyCallback::OnStartWhiteBoardNotify, code,
                    "start whiteboard failed", &board);
    }
    ConflogicDataConvert::QvoSDKToWhiteBoradInfo(*source, board);
    // One notification serves both directions. This flag of the converted record decides whether
    // the whiteboard is the user's own or a participant's, and so where it is stored and which
    // method is called.
    if (board.isSender) {
        LOG(Info) << "OnStartWhiteBoardResult";
        GetTold().ownWhiteBoard = board;
        return Tell(&IQvoPrivateConfShareNotifyCallback::OnStartWhiteBoardNotify, SDKERR_SUCCESS, "", &board);
    }
    LOG(Info) << "OnReceiveWhiteBoardNotify";
    // Set by hand because the next stop notification looks at this flag in the stored record to
    // see whether a received whiteboard is ending.
    board.isReceived = 1;
    CallbackToQvosdkHelper::SetRecvWhiteBoardInfo(board);
    Tell(&IQvoPrivateConfShareNotifyCallback::OnReceiveWhiteBoardNotify, &board);
}

void OnAuxScreenSize(const Notice& notice) {
    const auto* size = notice.Record<UIMSG_NOTIFY_AUX_SCREEN_SIZE_INFO>();
    if (!size) return;
    // The record names the participant by user number, but the application is told the user id.
    const uint32_t userId = ParticipantUserHelper::GetInstance().GetUserIdByUserNo(size->userNo);
    const tagAuxSizeInfo info{size->width, size->height, userId};
    // An id of 0 means that no participant was found for the number, and a size that belongs to
    // nobody is not reported.
    if (userId != 0) Tell(&IQvoPrivateConfShareNotifyCallback::OnAuxScreenSizeChangedNotify, &info);
}

// Runs for each notification, with or without registered callbacks. The handlers must therefore
// update the stored state before they call Tell or independently of it.
constexpr Row kShareRows[] = {
    {UIMSG_NOTIFY_DATACONF_JOINRESULT,
     [](const Notice& notice) {
         if (const auto* join = notice.Record<UIMSG_NOTIFY_DATACONF_JOINRESULT>()) {
             // Kept even if no callback object hears of it. The callback then gets the result
             // unconverted together with parts of the same record.
             GetTold().shareConf = *join;
             Tell(&IQvoPrivateConfShareNotifyCallback::OnShareConfJoinNotify, notice.result, " ",
                  join->confHandle, join->isSupportShareStrategy, join->isAuxShare);
         }
     },
     "NativeSDKConfShareJoinNotify"},
    {UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, OnShowControl},
    {UIMSG_NOTIFY_DATACONF_SHOW_RECV, OnShowRecv},
    {UIMSG_NOTIFY_DATACONF_ANNO_STATUS,
     [](const Notice& notice) { CallbackToQvosdkHelper::OnSharingStateNotify(notice.result == 1); },
     "OnShareAnnoStatusChange"},
    {UIMSG_NOTIFY_DATACONF_SHOW_WB, OnShowWhiteBoard},
    {UIMSG_NOTIFY_DATACONF_REMOTECONTROL_STATUS,
     ConvertedRecord<&IQvoPrivateConfShareNotifyCallback::OnShareRemoteControlStatusNotify,
                     &ConflogicDataConvert::QvoSDKToRemoteControlStatus>,
     "OnShareRemoteControlStatusNotify"},
    {UIMSG_NOTIFY_DATACONF_NAME_CHANGE,
     ConvertedRecord<&IQvoPrivateConfShareNotifyCallback::OnShareMemberNameChangeNotify,
                     &ConflogicDataConvert::QvoSDKToDataMemberInfo>,
     "OnShareMemberNameChangeNotify"},
    {UIMSG_NOTIFY_DATACONF_LEAVE, Plain<&IQvoPrivateConfShareNotifyCallback::OnShareConfLeaveNotify>,
     "OnShareConfLeaveNotify"},
    {UIMSG_NOTIFY_DATACONF_APPSHARINGSTATE,
     [](const Notice& notice) {
         // The data of this number is a plain number and not a record.
         Tell(&IQvoPrivateConfShareNotifyCallback::OnShareConfAppSharingStateNotify, notice.data.AsNumber());
     },
     "OnShareConfAppSharingStateNotify"},
    {UIMSG_NOTIFY_DATA_SHARE_RECONNECT_RESULT,
     Plain<&IQvoPrivateConfShareNotifyCallback::OnShareReconnectResult>, "OnShareReconnectResult"},
    {UIMSG_NOTIFY_DATA_RECV_SHARE_FAILED, Plain<&IQvoPrivateConfShareNotifyCallback::OnRecvDataShareFailed>,
     "OnRecvDataShareFailed"},
    {UIMSG_NOTIFY_DATACONF_RECV_WBDATA, Plain<&IQvoPrivateConfShareNotifyCallback::OnWhiteBoardRenderNotify>,
     "OnWhiteBoardRenderNotify"},
    {UIMSG_NOTIFY_DATA_SHARE_OUT_OF_MEMORY,
     Plain<&IQvoPrivateConfShareNotifyCallback::OnShareOutOfMemoryNotify>, "OnShareOutOfMemoryNotify"},
    {UIMSG_NOTIFY_DATACONF_START_ANNOTATION_RESULT,
     Plain<&IQvoPrivateConfShareNotifyCallback::OnStartAnnotationNotify>,
     "NativeSDKConfShareStartAnnotationResult"},
    {UIMSG_NOTIFY_DATACONF_IND_ANNOTATION_NOTIFY,
     [](const Notice& notice) {
         // Stays zero without a record. The callback is made all the same, with the result
         // unconverted.
         tagIndependentAnnoInfo info{};
         if (const auto* source = notice.Record<UIMSG_NOTIFY_DATACONF_IND_ANNOTATION_NOTIFY>()) {
             COPY_FIELDS(info, *source, status, hwnd, width, height, ppix, ppiy, userNo, isSelf, userId,
                         qvoUserId, errorCode);
         }
         Tell(&IQvoPrivateConfShareNotifyCallback::OnIndependentAnnoNotify, notice.result, &info);
     },
     "NativeSDKConfIndAnnotationNotify"},
    {UIMSG_NOTIFY_DATACONF_SCREEN_DATA_CHANGED,
     Plain<&IQvoPrivateConfShareNotifyCallback::OnScreenDataChangedNotify>},
    {UIMSG_NOTIFY_DATACONF_SCREEN_SIZE_INFO,
     [](const Notice& notice) {
         // Result and parameter carry the two dimensions here, so neither may be read as an error
         // code: 1920 and 1080 become {1920, 1080, 0}.
         const tagSizeInfo size{static_cast<uint32_t>(notice.result), notice.param, 0};
         Tell(&IQvoPrivateConfShareNotifyCallback::OnScreenSizeChangedNotify, &size);
     },
     "NativeSDKConfScreenSizeChangedNotify"},
    {UIMSG_NOTIFY_SHARING_CODEC_TYPE_NOTIFY,
     Plain<&IQvoPrivateConfShareNotifyCallback::OnSharingCodecTypeNotify>,
     "NativeSDKConfSharingCodecTypeNotify"},
    {UIMSG_NOTIFY_START_SHARE_RESULT_NOTIFY,
     [](const Notice& notice) {
         // The same callback that OnShowControl uses, with an empty share and the code taken from
         // the parameter. Unlike there, a code outside the expected range is not replaced.
         const tagScreenShareInfo none{};
         Tell(&IQvoPrivateConfShareNotifyCallback::OnStartDataShareNotify,
              DataConvert::ConvertShareErrorCode(notice.param), "", &none);
     }},
    {UIMSG_NOTIFY_LOAD_WINDOW, OnLoadWindow},
    {UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE, OnReceiveDataShare},
    {UIMSG_NOTIFY_AUX_START_ANNOTATION_RESULT,
     Plain<&IQvoPrivateConfShareNotifyCallback::OnAuxStartAnnotationNotify>,
     "NativeSDKConfAuxStartAnnotationResult"},
    {UIMSG_NOTIFY_DATACONF_SWITCH_CAPTURE_TYPE_NOTIFY,
     Plain<&IQvoPrivateConfShareNotifyCallback::OnShareCaptureTypeNeedSwitchNotify>,
     "OnShareCaptureTypeNeedSwitchNotify"},
    {UIMSG_NOTIFY_RECV_KEY_FRAME,
     [](const Notice& notice) {
         // A pointer to a user id, so a missing record can be told from an id of 0.
         const auto* userId = notice.Record<UIMSG_NOTIFY_RECV_KEY_FRAME>();
         if (!userId) return LOG(Warn) << "data is nullptr!";
         LOG(Info) << "userId: " << *userId;
         Tell(&IQvoPrivateConfShareNotifyCallback::OnRecvKeyFrameNotify, *userId);
     }},
    {UIMSG_NOTIFY_AUX_SCREEN_SIZE_INFO, OnAuxScreenSize, "NativeSDKConfAuxScreenSizeChangedNotify"},
};

// Finds the row for a number by binary search and runs it. Dispatch offers each number to several
// tables, so a miss is normal and is not logged. The table is taken as a reference to an array
// because its size must be known for the search.
template <size_t N>
void Deliver(const Row (&rows)[N], uint32_t msgId, const Notice& notice) {
    // Gives the first row whose number is not smaller, which may be a different number or the end
    // of the table.
    const Row* row = std::ranges::lower_bound(rows, msgId, {}, &Row::msgId);
    // The test for the end must come first, since there is no row to read there.
    if (row == std::end(rows) || row->msgId != msgId) return;
    if (row->log) LOG(Info) << row->log;
    row->deliver(notice);
}

// An unsorted table would make the binary search miss rows without any sign, so the order is
// checked when compiling. Two rows with the same number pass this check, but Deliver would run
// only the first of them.
static_assert(std::ranges::is_sorted(kConfCtrlRows, {}, &Row::msgId),
              "in the order of notifications.h, for Deliver");
static_assert(std::ranges::is_sorted(kConfMgrRows, {}, &Row::msgId),
              "in the order of notifications.h, for Deliver");
static_assert(std::ranges::is_sorted(kDeviceRows, {}, &Row::msgId),
              "in the order of notifications.h, for Deliver");
static_assert(std::ranges::is_sorted(kShareRows, {}, &Row::msgId),
              "in the order of notifications.h, for Deliver");
// Fails the compilation if a row built with Record, ConvertedRecord, ConvertedResult or Helper
// expects a type other than the one listed for its number.
static_assert(std::ranges::all_of(kConfCtrlRows, &Row::HasItsRecord),
              "a row reads the record that NoticeRecords.h names");
static_assert(std::ranges::all_of(kConfMgrRows, &Row::HasItsRecord),
              "a row reads the record that NoticeRecords.h names");
static_assert(std::ranges::all_of(kDeviceRows, &Row::HasItsRecord),
              "a row reads the record that NoticeRecords.h names");
static_assert(std::ranges::all_of(kShareRows, &Row::HasItsRecord),
              "a row reads the record that NoticeRecords.h names");

}  // namespace

// Offers the notification to the tables one after the other. They are independent: a number found
// in one is still looked up in the next, and a missing callback object skips only its own table.
void UIDispatcher::Dispatch(uint32_t msgId, int result, uint32_t param, const NotifyData& data) {
    const Notice notice{result, param, data};
    // The condition covers the whole table, whichever of its callback objects a row uses.
    if (HasConfMgrCallbacks()) Deliver(kConfMgrRows, msgId, notice);
    // Both objects are needed, even for rows that call only one of them.
    if (Slot<IQvoConfCtrlResultCallback>().Get() && Slot<IQvoConfCtrlNotifyCallback>().Get())
        Deliver(kConfCtrlRows, msgId, notice);
    // Read once and used twice, so that the decision to deliver and the decision to remember the
    // result below agree.
    const bool hasDeviceCallback = Slot<IQvoConfDeviceNotifyCallback>().Get() != nullptr;
    if (hasDeviceCallback) Deliver(kDeviceRows, msgId, notice);
    if (msgId == UIMSG_NOTIFY_BP_RESULT_NOTIFY) {
        // Remembers the latest background result that no device callback could hear. A result that
        // was offered to the callback clears it. The optional keeps a missed result of 0 apart
        // from none at all.
        m_missedBackgroundResult = hasDeviceCallback ? std::nullopt : std::optional(result);
    }
    // Also without callback objects for shares, because the application may register them later and ask what
    // is shared.
    Deliver(kShareRows, msgId, notice);
}
