// The results of the requests. Most are a row of the table; those that need more have a handler.

#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "confctrl/Interpretation.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfOfEvent.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/event_records.h"
#include "oko_confctrl/operations.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "qvo/private_records.h"
#include "qvo/sdk/ctrl_records.h"
#include "qvo_utils/common_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"

namespace {

// One answer in the form the rows of the table work with. ReadOutcome fills it, then HandleResult
// hands it to the row's `report` and `tell`. `confId` and `selfPid` are not copies: inside a
// conference they point into the conference record, so an Outcome must not be kept longer than the
// handling of the message.
struct Outcome {
    int code = 0;
    uint32_t value = 0;      ///< what the request asked for, if the event tells
    bool hasRecord = false;  ///< the event has a record with the value
    bool isInConf = false;
    const char* confId = "";  ///< empty outside a conference, as is selfPid
    const char* selfPid = "";
    uint32_t serverType = 0;
    /// Whether the user is host on the new connection. Set if the result belongs to an earlier connection.
    std::optional<bool> isHostNow;

    // Reduces the code to two values for a usage event that takes a plain verdict next to the
    // exact code. Any code other than 0, a time-out included, becomes SDKERR_FAILED.
    int SuccessOrFailed() const { return code == 0 ? SDKERR_SUCCESS : SDKERR_FAILED; }
};
using OutcomeHandler = void (*)(const Outcome& r);

// Ties one result event to what is done with it. The handlers are plain function pointers, so
// lambdas used here cannot capture anything; whatever they need has to come through Outcome.
struct ResultRow {
    uint32_t event;
    OutcomeHandler tell;                            ///< reports to the application
    // The default does nothing, so HandleResult can call `report` for every row without a null
    // check.
    OutcomeHandler report = [](const Outcome&) {};  ///< sends the usage event, before `tell`
    // Stands in for the value when the event brings neither a record nor a value in its
    // parameters. For example, a chat permission result without them is reported with 1, and a
    // language result with kNoLanguageChannel.
    uint32_t valueWithoutRecord = 0;
};

// The notification is a template argument and not a parameter, so that each instance has the
// signature of OutcomeHandler and fits straight into a row.
template <uint32_t notification>
void Notify(const Outcome& r) {
    MsgCenter::NotifyUI(notification, r.code, r.value);
}
// For notifications that go out with the code alone. The requested value is left out here, though
// `report` in the same row may still use it.
template <uint32_t notification>
void NotifyCode(const Outcome& r) {
    MsgCenter::NotifyUI(notification, r.code);
}
/// After a rejoin the user has the role of the new connection, whatever the result of the earlier request. If
/// the request has no effect any more, the application is told of a time-out.
template <uint32_t notification, bool isHost>
void NotifyRole(const Outcome& r) {
    // `isHost` is the role that a success should lead to. Example: a request for the host role
    // succeeds with code 0, but the user has rejoined and `isHostNow` is false; false differs from
    // true, so a time-out is told. Without a rejoin `isHostNow` is empty, value_or yields `isHost`
    // itself, and the code passes unchanged. Failures keep their own code in either case.
    const bool isWithoutEffect = r.code == 0 && r.isHostNow.value_or(isHost) != isHost;
    MsgCenter::NotifyUI(notification, isWithoutEffect ? int{SDKERR_TIMEOUT} : r.code, r.value);
}
// Adapts callbacks that take a code and a message. The message is empty, and the requested value
// is not passed on, so callbacks that need it have their own lambda in the table.
template <void (*report)(int, const char*)>
void Tell(const Outcome& r) {
    report(r.code, "");
}

// Handles the answer for the user's own hand. It has to reconcile two things: a wish that may have
// changed since the request, and requests that the library sent by itself and the application does
// not know of.
void NotifyHandsUp(const Outcome& r) {
    // A reference, because the reset below must change the shared wish and not a copy.
    std::optional<bool>& wish = CurrentWishes().hand.wanted;
    // The user has asked for the opposite since.
    const bool isOutdated = r.hasRecord && wish != (r.value != 0);
    // A failed request ends the wish, unless the answer is outdated. Example: the user raises the
    // hand and lowers it again, so the wish is false; if the raise (value 1) then fails, false
    // differs from true and the newer wish is kept. An answer without a record cannot be matched,
    // and so its failure does clear the wish.
    if (r.code != 0 && !isOutdated) wish.reset();
    // The mark is taken and cleared in one step, so it covers a single answer. If it stayed set,
    // the success of the user's next request would be swallowed.
    const bool isForApplication = !std::exchange(CurrentWishes().hand.isAnswerForLibrary, false);
    // A success that only the library waited for is kept quiet. A failure is reported whoever
    // asked, since the hand is then not as the user expects.
    if (isForApplication || r.code != 0) Notify<UIMSG_NOTIFY_HANDS_UP_OR_DOWN_RESULT>(r);
}

// Reports the result of choosing a language. The order matters: Interpretation deals with the
// failure first, then the application is told, and only then are the user's own rooms reported.
void TellLanguageChannel(const Outcome& r) {
    // Runs for every failure, a time-out included. The narrower test for a refusal further down
    // applies only to the report of the rooms.
    if (r.code != 0) Interpretation::Current().HandleRefusal();
    // After a rejoin the library asks for the earlier language, and the user may choose another one
    // meanwhile. In an NMX conference another answer follows for that choice, so this one is not reported.
    const auto& wanted = CurrentWishes().languages;
    const bool isNmx = r.serverType == QVOSDK::CONF_SERVER_NMX;
    // Example: channel 1 is restored after a rejoin while the user has already chosen channel 2.
    // The success for 1 differs from the wanted 2 and is dropped. All of these conditions must
    // hold: a failure, an answer without a record or a missing wish still leads to a report.
    if (r.code == 0 && r.hasRecord && isNmx && wanted && wanted->listenChannel != r.value) return;
    CallbackToQvosdkHelper::OnSetLanguageChannelResult(r.code, r.value);
    // The servers may list the user with a language that was to be restored. If they did not answer, the
    // report would come late as well, and could end what the user chooses next.
    const bool isRefused = r.code != 0 && r.code != SDKERR_TIMEOUT;
    if (isRefused && isNmx) Interpretation::Current().ReportOwnRooms();
}

// clang-format off
#define UT(call)         [](const Outcome& r) { UtEventNotify::call; }
// Sends the event only if the answer has a record. Without one, `r.value` may be no more than the
// default of the row, and the usage data would show a choice that nobody made.
#define UT_VALUE(call)   [](const Outcome& r) { if (r.hasRecord) UtEventNotify::call; }
// Sends the event only inside a conference, because outside one `confId` and `selfPid` are empty
// and the event could not be assigned to a conference.
#define UT_IN_CONF(call) [](const Outcome& r) { if (r.isInConf) UtEventNotify::call; }
// For operations whose usage event needs just a name and the code. Breakout results with a type or
// a number to add go through AddUtEventBreakout instead.
#define UT_BREAKOUT(operation) UT(FinishUtEventOperateBreakoutConfResult(operation, r.code, ""))

// A row lists `tell` before `report`, although `report` runs first. The table is used in three
// places: PlainResults binds its events to HandleResult, HandleResult looks the row up, and
// IsOfThisConf accepts its events for an earlier connection of the same stay. A new row therefore
// takes part in all three, and must be fit to be reported late. Each event should have one row, as
// the lookup stops at the first.
constexpr ResultRow kResults[] = {
    // Microphones, cameras, names and hands
    {CONFCTRL_E_EVT_MUTE_CONF_RESULT, Notify<UIMSG_NOTIFY_MUTE_CONF_RESULT>, UT(AddUtEventMuteConf(UtMuteTarget::Conf, r.confId, r.value, r.code, "", true))},
    {CONFCTRL_E_EVT_MODIFY_UNMUTE_RESULT, Notify<UIMSG_NOTIFY_MODIFY_UNMUTE_RESULT>},
    {CONFCTRL_E_EVT_REFUSE_OPEN_MIC_RESULT, Tell<CallbackToQvosdkHelper::OnRefuseOpenMicResult>, UT_IN_CONF(AddUtEventRefuseOpenMic(r.code, r.confId, r.selfPid))},
    {CONFCTRL_E_EVT_INVITE_OPEN_CAMERA_RESULT, Tell<CallbackToQvosdkHelper::OnInviteOpenCameraResult>, UT_IN_CONF(AddUtEventInviteOpenCamera(r.code, r.confId, r.selfPid))},
    {CONFCTRL_E_EVT_REFUSE_OPEN_CAMERA_RESULT, Tell<CallbackToQvosdkHelper::OnRefuseOpenCameraResult>, UT_IN_CONF(AddUtEventRefuseOpenCamera(r.code, r.confId, r.selfPid))},
    {CONFCTRL_E_EVT_SET_CAMERA_PERMISSION_RESULT, [](const Outcome& r) { CallbackToQvosdkHelper::OnSetCameraPermissionResult(r.code, "", r.value); }},
    {CONFCTRL_E_EVT_RENAME_SITE_RESULT, NotifyCode<UIMSG_NOTIFY_RENAME_SITE_RESULT>, UT(AddUtEventSelfRename(r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_CHAIRMAN_RENAME_RESULT, NotifyCode<UIMSG_NOTIFY_CHAIRMAN_RENAME_RESULT>, UT(AddUtEventChairmanRename(r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_ALLOW_ATTENDEE_RENAME_RESULT, Notify<UIMSG_NOTIFY_ALLOW_ATTENDEERENAME_RESULT>, UT(AddUtEventAllowAttendeeRename(r.code, r.value, r.confId))},
    {CONFCTRL_E_EVT_HANDUP_RESULT, NotifyHandsUp},
    {CONFCTRL_E_EVT_HANDDOWN_ATTENDEE_RESULT, Notify<UIMSG_NOTIFY_HANDS_DOWN_ATTENDEE_RESULT>},

    // Participants, and which of them everybody sees
    {CONFCTRL_E_EVT_ADD_ATTENDEE_RESULT, NotifyCode<UIMSG_NOTIFY_ADD_ATTENDEE_RESULT>, UT(AddUtEventAddAttendee(r.code, r.confId))},
    {CONFCTRL_E_EVT_DEL_ATTENDEE_RESULT, NotifyCode<UIMSG_NOTIFY_DEL_ATTENDEE_RESULT>},
    {CONFCTRL_E_EVT_HANGUP_ATTENDEE_RESULT, Notify<UIMSG_NOTIFY_HANGUP_ATTENDEE_RESULT>},
    {CONFCTRL_E_EVT_BROADCAST_ATTENDEE_RESULT, Notify<UIMSG_NOTIFY_BROADCAST_RESULT>},
    {CONFCTRL_E_EVT_CANCEL_BROADCAST_ATTENDEE_RESULT, Notify<UIMSG_NOTIFY_CANCEL_BROADCAST_RESULT>},
    {CONFCTRL_E_EVT_BROADCAST_AUX_PIC_RESULT, [](const Outcome& r) { CallbackToQvosdkHelper::OnBroadcastAuxPicResult(commonutil::CommonUtil::GetGlobalErrorCode(r.code), "", 1); }},
    {CONFCTRL_E_EVT_CANCEL_BROADCAST_AUX_PIC_RESULT, [](const Outcome& r) { CallbackToQvosdkHelper::OnBroadcastAuxPicResult(commonutil::CommonUtil::GetGlobalErrorCode(r.code), "", 0); }},
    {CONFCTRL_E_EVT_ALLOW_AUDIENCE_SPEAK_RESULT, Notify<UIMSG_NOTIFY_ALLOW_AUDIENCE_SPEAK_RESULT>, UT_VALUE(FinishUtEventAllowAudienceSpeak(r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_ALLOW_AUDIENCE_JOIN_RESULT, Notify<UIMSG_NOTIFY_ALLOW_AUDIENCE_JOIN_RESULT>, UT_VALUE(FinishUtEventAllowAudienceJoin(r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_SET_AUDIENCE_VIDEO_LAYOUT_RESULT, Notify<UIMSG_NOTIFY_SET_AUDIENCE_LAYOUT_RESULT>, UT_VALUE(FinishUtEventSetAudienceVideoLayout(r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_OPEN_WAITING_ROOM_RESULT, Notify<UIMSG_NOTIFY_OPEN_WAITING_ROOM_RESULT>, UT_IN_CONF(AddUtEventOpenWaitingRoom(r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_MOVE_TO_WAITING_ROOM_RESULT, Notify<UIMSG_NOTIFY_MOVE_TO_WAITING_ROOM_RESULT>, UT_IN_CONF(AddUtEventMoveToWaitingRoom(r.code, r.confId))},
    {CONFCTRL_E_EVT_REMOVE_WAITING_ATTENDEE_RESULT, Notify<UIMSG_NOTIFY_REMOVE_WAITING_ATTENDEE_RESULT>, UT_IN_CONF(AddUtEventRemoveWaitingAttendee(r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_SET_CALL_IN_RESTRICTION_RESULT, Notify<UIMSG_NOTIFY_SET_CALL_IN_RESTRICTION_RESULT>, UT_IN_CONF(AddUtEventSetCallInRestriction(r.code, r.confId, r.value))},

    // Roles
    {CONFCTRL_E_EVT_REQ_CHAIRMAN_RESULT, NotifyRole<UIMSG_NOTIFY_REQ_CHAIRMAN_RESULT, true>},
    {CONFCTRL_E_EVT_REALSE_CHAIRMAN_RESULT, NotifyRole<UIMSG_NOTIFY_RELEASE_CHAIRMAN_RESULT, false>},
    {CONFCTRL_E_EVT_TRANSFER_CHAIRMAN_RESULT, NotifyRole<UIMSG_NOTIFY_TRANSFER_CHAIRMAN_RESULT, false>},
    {CONFCTRL_E_EVT_RETRIEVE_CHAIRMAN_RESULT, NotifyRole<UIMSG_NOTIFY_RETRIEVE_CHAIRMAN_RESULT, true>, UT(AddUtEventRetrieveChairman(r.code, r.confId))},

    // Sharing, annotation and assistance
    {CONFCTRL_E_EVT_LOCK_SHARE_RESULT, Notify<UIMSG_NOTIFY_LOCK_SHARE_RESULT>, UT_VALUE(FinishUtEventConfLock(UtLock::Share, r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_LOCK_SHARE_EX_RESULT, Notify<UIMSG_NOTIFY_LOCK_SHARE_EX_RESULT>, UT_VALUE(FinishUtEventConfLock(UtLock::Share, r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_MODIFY_INTERRUPT_SHARE_PERMISSION_RESULT, Notify<UIMSG_NOTIFY_MODIFY_INTERRUPT_SHARE_PERMISSION_RESULT>, UT_VALUE(AddUtEventConfInterruptSharePermission(r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_SET_MULTISHARE_TYPE_RESULT, Tell<CallbackToQvosdkHelper::OnSetMultiShareTypeResult>},
    {CONFCTRL_E_EVT_SET_ANNOTATION_PERMISSION_RESULT, [](const Outcome& r) { CallbackToQvosdkHelper::OnSetAnnotationPermissionResult(r.code, "", 0); }},
    {CONFCTRL_E_EVT_SET_CONF_ANNOTATION_PERMISSION_RESULT, [](const Outcome& r) { CallbackToQvosdkHelper::OnSetAnnotationPermissionResult(r.code, "", 1); }},
    {CONFCTRL_E_EVT_START_AR_ASSIST_RESULT, Tell<CallbackToQvosdkHelper::OnStartArAssistResult>},
    {CONFCTRL_E_EVT_SWITCH_PROJECTION_TO_CONF_RESULT, Tell<CallbackToQvosdkHelper::OnSwitchProjectionToConfResult>, UT(FinishUtEventSwitchProjectionToConfResult(r.code))},

    // The conference as a whole
    {CONFCTRL_E_EVT_LOCK_CONF_RESULT, Notify<UIMSG_NOTIFY_LOCK_CONF_RESULT>, UT_VALUE(FinishUtEventConfLock(UtLock::Conf, r.code, r.confId, r.value))},
    {CONFCTRL_E_EVT_SET_CHAT_PERMISSION_RESULT, Notify<UIMSG_NOTIFY_SET_CHAT_PERMISSION_RESULT>, UT(AddUtEventMuteConf(UtMuteTarget::Chat, r.confId, r.value, r.code, "", true)), 1},
    {CONFCTRL_E_EVT_SET_CONF_PERMISSION_MODE_RESULT, Tell<CallbackToQvosdkHelper::OnSetConfPermissionModeResult>},
    {CONFCTRL_E_EVT_GRANT_ATTENDEE_PERMISSION_RESULT, Tell<CallbackToQvosdkHelper::OnGrantAttendeePermissionResult>},
    {CONFCTRL_E_EVT_SET_EXTEND_CONF_DURATION_RESULT, Tell<CallbackToQvosdkHelper::OnSetExtendConfDurationResult>},
    {CONFCTRL_E_EVT_SET_EXTEND_FIELD_RESULT, [](const Outcome&) {}, [](const Outcome& r) { if (r.code) UtEventNotify::AddUtEventSetExtendFieldResult(r.code); }},
    {CONFCTRL_E_EVT_SET_LANGUAGE_CHANNEL_RESULT, TellLanguageChannel, UT(AddUtEventSetLanguageChannel(r.code, r.value)), kNoLanguageChannel},
    {CONFCTRL_E_EVT_AI_CONF_RECORD_RESULT, Notify<UIMSG_NOTIFY_AI_CONF_RECORD_RESULT>},
    {CONFCTRL_E_EVT_SET_CLIENT_REC_MODE_RESULT, Notify<UIMSG_NOTIFY_LOCAL_RECORD_MODE_CHANGE>, UT(AddUtEventSetRecordMode(r.SuccessOrFailed(), r.confId, r.serverType, r.value, r.code))},

    // Breakout conferences
    {CONFCTRL_E_EVT_CONFCTRL_CREATE_BC_RESULT, Tell<CallbackToQvosdkHelper::OnCreateBreakoutConfResult>, UT_BREAKOUT("CreateBreakoutConf")},
    {CONFCTRL_E_EVT_CONFCTRL_ADJUST_BC_ATTENDEES_RESULT, Tell<CallbackToQvosdkHelper::OnMoveAttendeeBeforeBreakoutConfResult>, UT_BREAKOUT("MoveAttendeeBeforeBreakoutConf")},
    {CONFCTRL_E_EVT_CONFCTRL_ADD_SUB_BC_RESULT, Tell<CallbackToQvosdkHelper::OnAddBreakoutSubConfResult>, UT_BREAKOUT("AddBreakoutSubConf")},
    {CONFCTRL_E_EVT_CONFCTRL_MODIFY_SUB_BC_RESULT, Tell<CallbackToQvosdkHelper::OnModifyBreakoutSubConfResult>, UT_BREAKOUT("ModifyBreakoutSubConf")},
    {CONFCTRL_E_EVT_CONFCTRL_DELETE_SUB_BC_RESULT, Tell<CallbackToQvosdkHelper::OnDeleteBreakoutSubConfResult>, UT_BREAKOUT("DeleteBreakoutSubConf")},
    {CONFCTRL_E_EVT_CONFCTRL_SET_BC_PURE_RESULT, Tell<CallbackToQvosdkHelper::OnSetBreakoutConfBasicSettingResult>, UT_BREAKOUT("SetBreakoutConfBasicSetting")},
    {CONFCTRL_E_EVT_CONFCTRL_SUBSCRIBE_CONF_NOTIFYS_RESULT, Tell<CallbackToQvosdkHelper::OnSubscribeConfNotifysResult>, UT_BREAKOUT("SubscribeConfNotifys")},
};

#undef UT
#undef UT_VALUE
#undef UT_IN_CONF
#undef UT_BREAKOUT
// clang-format on

constexpr OkoEventParams ParamsOf(uint32_t event) {
    // A linear search through the shared table of events, which tells how the two parameters of a
    // message are to be read.
    for (const OkoEventRow& row : kOkoEventRows) {
        if (row.event == event) return row.params;
    }
    // For an event that is not listed, ReadOutcome then takes the code from `param2` and ignores
    // `param1` as a source of the result.
    return OkoEventParams::None;
}

uint32_t UserIdOf(const char* participantId) {
    return ParticipantUserHelper::GetInstance().GetUserIdByPid(ParticipantId(participantId));
}

// Both conditions are needed: there must be a current conference record, and its owner must count
// the user as being in the conference.
bool IsInConf() {
    return CurrentConf() && ConfOwner::Get().IsInConf();
}

// Turns the raw message into an Outcome. The events differ in where they put the code and the
// value, and this is the one place where the rows of the table have that sorted out.
Outcome ReadOutcome(const OkoMsgData& msg, const ConfInfoRecord& detail, uint32_t valueWithoutRecord) {
    const OkoEventParams params = ParamsOf(msg.msgId);
    // In these two layouts the code comes in `param1`. In the others it is in `param2`. Reading
    // the wrong one would turn some other number into an error code, or a failure into a success.
    const bool isResultFirst = params == OkoEventParams::Result || params == OkoEventParams::ResultValue;

    Outcome r;
    r.code = isResultFirst ? msg.param1 : msg.param2;
    const uint32_t* record = Payload<uint32_t>(msg);
    r.hasRecord = record != nullptr;
    // The sources in order of preference: the record, then `param2` if the layout puts the value
    // there, then the default of the row. Example: with ResultValue, no record and `param2` = 1,
    // the value is 1 while `hasRecord` stays false, so handlers that test `hasRecord` still treat
    // it as not matched.
    r.value = record ? *record : params == OkoEventParams::ResultValue ? msg.param2 : valueWithoutRecord;
    r.isInConf = IsInConf();
    // While the user moves to a breakout conference, there is no handle yet. Then the result counts as one of
    // this connection.
    const bool isOfEarlierConnection =
        CurrentConf() != &detail || (detail.confHandle && !MayBeAbout(msg, detail.confHandle));
    // Left empty for an answer of the present connection, which is how NotifyRole knows that it
    // need not compare roles.
    if (isOfEarlierConnection) r.isHostNow = detail.confStatus.confRole == QVOSDK::CONF_ROLE_CHAIRMAN;
    r.serverType = detail.mediaServerType;
    // Outside a conference the two texts keep their empty defaults, so the usage events do not
    // carry the ids of a conference that the user has left.
    if (r.isInConf) {
        r.confId = detail.confStatus.confId;
        r.selfPid = detail.m_selfInfo.participantId;
    }
    return r;
}

// Appends the value to the label, so that "moveType:" with 2 is sent as the text "moveType:2".
void AddUtEventBreakout(const char* operation, int code, const char* label, uint32_t value) {
    UtEventNotify::FinishUtEventOperateBreakoutConfResult(operation, code, label + std::to_string(value));
}

}  // namespace

void ConfCtrlManager::HandleResultsOnly() {
    // The library asks for these again when the user has rejoined, whatever the results were.
    constexpr uint32_t kRepeatedByLibrary[] = {CONFCTRL_E_EVT_SET_LANGUAGE_CHANNEL_RESULT,
                                               CONFCTRL_E_EVT_JOIN_LANGAGE_CHANNEL_NOTIFY_RESULT,
                                               CONFCTRL_E_EVT_OPEN_SUBTITLE_RESULT};
    for (const MsgRow<ConfCtrlManager>& row : Messages()) {
        const bool isRepeatedByLibrary = std::ranges::count(kRepeatedByLibrary, row.msgId) > 0;
        // IsAnswer gets a message with nothing but its id filled in, so the decision here rests on
        // the kind of event and not on the content of a real message.
        if (IsAnswer({.msgId = row.msgId}) && !isRepeatedByLibrary) m_messages.Register(row.msgId);
    }
}

// Decides whether a message may still be handled. Messages about the present conference pass at
// once; others pass only if they are a mere outcome and belong to the same stay.
bool ConfCtrlManager::IsOfThisConf(const OkoMsgData& msg) const {
    if (m_conf.IsAboutThisConf(msg)) return true;
    // The request was sent before a break or a move to a breakout conference, and is answered after it.
    // Results that only tell the outcome are still reported. The others could undo the present state.
    constexpr uint32_t kOutcomeOnly[] = {CONFCTRL_E_EVT_ASYN_ADD_ATTENDEE_RESULT,
                                         CONFCTRL_E_EVT_MUTE_ATTENDEE_RESULT,
                                         CONFCTRL_E_EVT_ALLOW_WAITING_ATTENDEE_ENTER_RESULT,
                                         CONFCTRL_E_EVT_SET_COHOST_RESULT,
                                         CONFCTRL_E_EVT_INIVTE_SHARE_RESULT,
                                         CONFCTRL_E_EVT_ANSWER_SHARE_RESULT,
                                         CONFCTRL_E_EVT_SWITCH_ROLE_BY_CHAIRMAN_RESULT,
                                         CONFCTRL_E_EVT_ALLOW_ATTENDEE_RECORD_RESULT};
    // The language result is in the table but is excepted here: its handler does more than report,
    // since a failure also makes Interpretation act on the present state.
    const bool isPlain = std::ranges::count(kResults, msg.msgId, &ResultRow::event) > 0 &&
                         msg.msgId != CONFCTRL_E_EVT_SET_LANGUAGE_CHANNEL_RESULT;
    // Both parts must hold. An outcome from an earlier stay is dropped even if its event is in one
    // of the lists. `param1` serves here to identify the connection that the answer came from.
    return (isPlain || std::ranges::count(kOutcomeOnly, msg.msgId) > 0) && IsOfThisStay(msg.param1);
}

// Serves all rows of the table. An event without a row is passed over silently, so binding this
// method to an event has no effect until the table has a row for it.
void ConfCtrlManager::HandleResult(const OkoMsgData& msg) {
    for (const ResultRow& row : kResults) {
        if (row.event != msg.msgId) continue;
        // The outcome is read once and shared by both handlers, so that the usage event and the
        // application get the same code and value.
        const Outcome outcome = ReadOutcome(msg, Detail(), row.valueWithoutRecord);
        LOG(Info) << MsgCenter::GetMsgDesc(msg.module, msg.msgId) << " = " << outcome.code;
        row.report(outcome);
        return row.tell(outcome);
    }
}

// Gives every row the same method, which then finds its row again by the id of the message. The
// list is built from the table, so the two cannot drift apart.
std::vector<MsgRow<ConfCtrlManager>> ConfCtrlManager::PlainResults() {
    std::vector<MsgRow<ConfCtrlManager>> rows;
    for (const ResultRow& row : kResults) rows.push_back({row.event, &ConfCtrlManager::HandleResult});
    return rows;
}

// ---- Attendees ----

void ConfCtrlManager::HandleAsynAddAttendeeResult(const OkoMsgData& msg) {
    // The overall code goes out before the list is looked at. The application thus gets an answer
    // even if the details are missing and the method ends early below.
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ASYN_ADD_ATTENDEE_RESULT, static_cast<int>(msg.param2));
    const auto* results = Payload<tagCONFCTRL_S_ADD_ATTENDEE_RESULT>(msg);
    if (!results || !results->attendees || results->count == 0) {
        LOG(Error) << "attendeeSize is 0";
        return;
    }
    const OwnedRecord<QVOSDK::tagAddAttendeeResultList> list;
    list->count = results->count;
    // The array must have as many elements as `count` says, since the loop below and readers of
    // the list rely on it. The check above has ruled out a count of 0 and a null source.
    list->attendees = list.NewArray<QVOSDK::tagAddAttendeeResultInfo>(results->count);
    for (uint32_t i = 0; i < results->count; ++i) {
        COPY_FIELDS(list->attendees[i], results->attendees[i], number, accountId, orgId, result);
        // Copied on its own because the names differ: the description in the answer becomes the
        // extended field of the application's record.
        CopyText(list->attendees[i].extendedField, results->attendees[i].returnDesc);
    }
    // Only shared once it is completely filled, so the receiver does not see a half-copied list.
    CallbackToQvosdkHelper::OnAsyncAddAttendeeResult(list.Share());
}

void ConfCtrlManager::HandleCallAttendeeResult(const OkoMsgData& msg) {
    // A result without a participant id is dropped altogether, even if it is a failure, because
    // the application could not tell whom it is about.
    if (const char* pid = PayloadText(msg); *pid) {
        MsgCenter::NotifyUI<UIMSG_NOTIFY_CALL_ATTENDEE_RESULT>(msg.param2, 0, pid);
    }
}

void ConfCtrlManager::HandleMuteAttendeeResult(const OkoMsgData& msg) {
    const auto* muted = Payload<tagCONFCTRL_S_MUTE_ATTENDEE_RESULT>(msg);
    // Only the usage event depends on the record. The application is notified below in any case.
    if (muted) {
        // Starts out zeroed, so that the usage event has defined values for whatever the lookup
        // does not fill in.
        tagQvoMemberInfo member{};
        GetMemberOrAudienceInfo(UserIdOf(muted->participantId), &member);
        tagQvoDeviceInfoNotify microphones{};
        DeviceManager::GetInstance().GetMicDeviceList(&microphones);
        UtEventNotify::FinishUtEventMuteAttendee(msg.param2,
                                                 {.confId = IsInConf() ? Detail().confStatus.confId : "",
                                                  .microphones = microphones,
                                                  .isMute = muted->isMute,
                                                  .name = member.name,
                                                  .number = member.number,
                                                  .isSelf = member.isSelf != 0});
    }
    // Without a record 0 is passed, which is the same value as for an unmute. The code is then the
    // only reliable part of the notification.
    MsgCenter::NotifyUI(UIMSG_NOTIFY_MUTE_ATTENDEE_RESULT, msg.param2, muted ? muted->isMute : 0);
}

// Tells the outcome of letting someone in from the waiting room, and on a failure puts the state
// of the waiting people back to 0.
void ConfCtrlManager::HandleAllowWaitingAttendeeEnterResult(const OkoMsgData& msg) {
    const auto* allowed = Payload<tagCONFCTRL_S_ALLOW_WAITING_RESULT>(msg);
    // Without the record it is not known whether one person or all were meant, so no state can be
    // put back and only the code is told.
    if (!allowed) return MsgCenter::NotifyUI(UIMSG_NOTIFY_ALLOW_WAITING_ATTENDEE_ENTER_RESULT, msg.param2);
    // Two independent bits. Example: flags 3 mean everybody and the current meeting, 2 everybody
    // without that limit, and 1 a single person with it.
    const bool isAll = allowed->flags & 2;
    const bool isCurrentMeeting = allowed->flags & 1;
    if (IsInConf()) {
        UtEventNotify::AddUtEventAllowWaitingAttendeeEnter(msg.param2, Detail().confStatus.confId, isAll,
                                                           isCurrentMeeting);
    }
    MsgCenter::NotifyUI(UIMSG_NOTIFY_ALLOW_WAITING_ATTENDEE_ENTER_RESULT, msg.param2, isAll);

    // On a success the states are left alone here. Outside a conference there are none to put
    // back.
    if (msg.param2 == 0 || !IsInConf()) return;
    // With the bit for everybody set, the participant id is not looked at. Otherwise it names the
    // one person whose state is cleared.
    isAll ? ResetAllWaitingMemberStates(0) : SetWaitingMemberState(UserIdOf(allowed->participantId), 0);
}

// ---- Roles and permissions ----

void ConfCtrlManager::HandleSetCohostResult(const OkoMsgData& msg) {
    // Without a record the zeroed result is still sent along with the code, with a user id of 0.
    // The application is given the address of this local variable, which is valid only during the
    // call.
    tagQvoSetCohostResult result{};
    if (const auto* cohost = Payload<tagCONFCTRL_S_SET_COHOST_RESULT>(msg)) {
        COPY_FIELDS(result, *cohost, isSet, participantId);
        result.userId = UserIdOf(cohost->participantId);
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_SET_COHOST_RESULT>(msg.param2, 0, &result);
}

// Passes one answer to three receivers: the notification, the callback and the usage event. All
// are called without a record too, and then get a zeroed result.
void ConfCtrlManager::HandleSwitchRoleByChairmanResult(const OkoMsgData& msg) {
    tagQvoSwitchRoleResult result{};
    tagQvoMemberInfo member{};
    if (const auto* switched = Payload<tagCONFCTRL_S_SWITCH_ROLE_PARAM>(msg)) {
        result = {UserIdOf(switched->participantId), switched->confRole};
        // Looked up for the callback, which also wants to know whether the person is a cohost. The
        // answer itself does not tell.
        GetMemberOrAudienceInfo(result.userId, &member);
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_SWITCH_ROLE_BY_CHAIRMAN_RESULT>(msg.param2, 0, &result);
    CallbackToQvosdkHelper::OnSwitchRoleByChairmanResult(msg.param2, result, member.isCohost);
    UtEventNotify::AddUtEventSwitchRoleByChairman(msg.param2, IsInConf() ? Detail().confStatus.confId : "",
                                                  result.confRole);
}

void ConfCtrlManager::HandleGrantAttendeeRecordResult(const OkoMsgData& msg) {
    tagQvoGrantLocalRecordResult result{};
    if (const auto* granted = Payload<tagCONFCTRL_S_ALLOW_RECORD_RESULT>(msg)) {
        result = {UserIdOf(granted->participantId), granted->isAllow};
        // Inside the test for the record, because the event names the participant and the
        // permission. The notification below goes out either way.
        UtEventNotify::AddUtEventRecordGrantAttendee(msg.param2 == 0 ? SDKERR_SUCCESS : SDKERR_FAILED,
                                                     Detail().confStatus.confId, Detail().mediaServerType,
                                                     granted->participantId, granted->isAllow, msg.param2);
    }
    MsgCenter::NotifyUI<UIMSG_NOTIFY_LOCAL_RECORD_GRANT_ATTENDEE_RESULT>(msg.param2, 0, &result);
}

void ConfCtrlManager::HandleAllowAttendeeOpenCameraResult(const OkoMsgData& msg) {
    if (IsInConf()) {
        const ConfInfoRecord& detail = Detail();
        // The code is in `param1` for this event, not in `param2` as for the neighbouring ones.
        // What was asked for is taken from `m_allowOpenCamera`, as the message is not read for it.
        UtEventNotify::AddUtEventAllowAttendeeOpenCamera(msg.param1, detail.confStatus.confId,
                                                         detail.m_selfInfo.participantId, m_allowOpenCamera);
    }
    CallbackToQvosdkHelper::OnAllowAttendeeOpenCameraResult(msg.param1);
}

// ---- Recording and languages ----

void ConfCtrlManager::HandleOperateRecordResult(const OkoMsgData& msg) {
    const uint32_t code = msg.param1;
    const uint32_t operation = msg.param2;  // 0 stop, 1 start
    ConfInfoRecord& detail = Detail();
    const bool isDue = m_recordAnswersDue > 0;  // if not, it may be an answer from the previous conference
    // A failed answer counts as well, because it too settles a request. The test above keeps the
    // counter from falling below 0 when an unexpected answer arrives.
    if (isDue) --m_recordAnswersDue;
    if (code != 0) {
        LOG(Error) << "start/end record failed:" << code;
    } else if (operation <= 1) {
        LOG(Info) << (operation == 1 ? "start record success" : "end record success");
        // Only an awaited answer may change the recording state. One from the previous conference
        // is still logged and reported, but would otherwise show a recording here that does not
        // exist.
        if (isDue) detail.m_isRecord = operation;
    }
    // The callback numbers the operations differently: stop, here 0, becomes 1, and start, here 1,
    // becomes 0. Any other operation is passed as 3.
    CallbackToQvosdkHelper::OnOperateCloudRecordResult(code, operation == 0 ? 1 : operation == 1 ? 0 : 3);
    UtEventNotify::AddUtEventCloudRecord(code == 0 ? SDKERR_SUCCESS : SDKERR_FAILED, detail.confStatus.confId,
                                         detail.mediaServerType, operation, code);
}

// Keeps three values in step: `hasSubtitles` of the conference is what was last accepted,
// `hasSubtitles` of the wishes is what the user wants, and `isSubtitleOpen` is set once an answer
// settles the matter.
void ConfCtrlManager::HandleOpenSubtitleResult(const OkoMsgData& msg) {
    const uint32_t* requested = Payload<uint32_t>(msg);
    // An answer without a record belongs to the last request.
    const uint32_t isOpen = requested ? *requested : CurrentWishes().hasSubtitles;
    LOG(Info) << "msgData->param2 = " << msg.param2;
    // The user has asked for the opposite since, and either waits for that answer or has it already.
    const bool isOutdated = requested && (isOpen != 0) != (CurrentWishes().hasSubtitles != 0);
    // The answer to the newer request has already been handled, so this late one must not
    // overwrite the accepted state.
    if (isOutdated && !CurrentWishes().isSubtitleResultDue) return;
    // Noted even for an outdated answer, because it is what the next failure falls back to.
    // Example: the user opens the subtitles and closes them again. The success for opening sets 1
    // here and ends below. If closing then fails, the value is still 1, and the wish returns to 1
    // as well.
    if (msg.param2 == 0) Detail().hasSubtitles = isOpen;
    if (isOutdated) return;
    // A success without a record is left out: its value was itself taken from the wish, so it
    // confirms nothing beyond that. After a failure the wish goes back to the accepted state.
    if (requested || msg.param2 != 0) {
        Detail().isSubtitleOpen = CurrentWishes().hasSubtitles = Detail().hasSubtitles;
    }
    // The library itself asks again on each new connection. Of these answers only a failure is reported.
    const bool isForApplication = std::exchange(CurrentWishes().isSubtitleResultDue, false);
    if (isForApplication || msg.param2 != 0) {
        MsgCenter::NotifyUI(UIMSG_NOTIFY_OPEN_SUBTITLE_RESULT, msg.param2, isOpen);
    }
}

void ConfCtrlManager::HandleInterpreterConfirmResult(const OkoMsgData& msg) {
    if (msg.param2) LOG(Error) << "interpreter confirm failed, msgData->param2: " << msg.param2;
    UtEventNotify::AddUtEventInterpreterConfirm(msg.param2);
    // Taken out whatever the result is, so that these languages can be restored at most once and
    // not by the answer to a later task.
    const auto earlierLanguages = std::exchange(Interpretation::Current().languagesBeforeTask, std::nullopt);
    // Only a failure brings the earlier languages back, and only if there is no newer choice,
    // which has precedence.
    if (msg.param2 && earlierLanguages && !CurrentWishes().languages)
        CurrentWishes().languages = earlierLanguages;
    // This answer is about giving the task back, not about accepting it. It ends here, so that it
    // neither clears an unanswered confirmation nor reaches the application as one.
    if (bool& isGivenBack = Interpretation::Current().isTaskGivenBack) {
        if (msg.param2) isGivenBack = false;  // the task is still the user's
        return;
    }
    Interpretation::Current().unansweredConfirm.reset();
    // Only this kind of server has the adaptor that must know of the confirmation. A failure is
    // passed on as not confirmed.
    if (Detail().mediaServerType == QVOSDK::CONF_SERVER_NMX) {
        NMXAdaptor::SetInterpreterLocalConfirmed(msg.param2 == 0);
    }
    MsgCenter::NotifyUI(UIMSG_NOTIFY_INTERPRETER_CONFIRM_RESULT, msg.param2);
}

// ---- Breakout conferences ----

void ConfCtrlManager::HandleControlBCResult(const OkoMsgData& msg) {
    const uint32_t* type = Payload<uint32_t>(msg);
    // Without the type the callback could not say which operation was answered, so nothing is
    // reported, not even a failure.
    if (!type) return;
    AddUtEventBreakout("ControlBreakoutConf", msg.param2, "controlBreakoutType:", *type);
    CallbackToQvosdkHelper::OnControlBreakoutConfResult(msg.param2, "",
                                                        static_cast<QVOSDK::ControlBreakoutType>(*type));
}

void ConfCtrlManager::HandleBCAskHelpResult(const OkoMsgData& msg) {
    // Without a record the type stays 0 and the number empty, but the code is still reported.
    QVOSDK::tagAskHelpResult result{};
    if (const auto* requested = Payload<tagCONFCTRL_S_ASK_HELP_RESULT>(msg)) {
        COPY_FIELDS(result, *requested, askHelpType, callNumber);
    }
    AddUtEventBreakout("AskHelp", msg.param2, "AskHelp:", result.askHelpType);
    CallbackToQvosdkHelper::OnAskHelpResult(msg.param2, "", &result);
}

void ConfCtrlManager::HandleBCAnswerHelpResult(const OkoMsgData& msg) {
    // Used when the answer has no record, so that the application does not take a missing type for
    // type 0.
    constexpr uint32_t kNoAnswer = 4;
    QVOSDK::tagAnswerHelpResult result{.answerHelpType = kNoAnswer, .askerBreakoutId = {}};
    if (const auto* answered = Payload<tagCONFCTRL_S_ANSWER_HELP_RESULT>(msg)) {
        COPY_FIELDS(result, *answered, answerHelpType, askerBreakoutId);
    }
    AddUtEventBreakout("AnswerHelp", msg.param2, "answerHelpType:", result.answerHelpType);
    CallbackToQvosdkHelper::OnAnswerHelpResult(msg.param2, "", &result);
}

void ConfCtrlManager::HandleBCMoveAttendeeResult(const OkoMsgData& msg) {
    const uint32_t* moveType = Payload<uint32_t>(msg);
    // A missing record is reported as type 0, since the callback expects a result in any case.
    const QVOSDK::tagMoveBreakoutConfAttendeeResult result{moveType ? *moveType : 0};
    AddUtEventBreakout("MoveAttendeeInBreakoutConf", msg.param2, "moveType:", result.moveType);
    CallbackToQvosdkHelper::OnMoveAttendeeResult(msg.param2, "", &result);
}

/// The answer to PreLeaveConf: whether the user may leave for another conference.
void ConfCtrlManager::HandlePreLeaveConfResult(const OkoMsgData& msg) {
    // The running timer is the sign that a request is pending. An answer that comes after the
    // time-out is ignored, as the user would otherwise be moved although the request has been
    // given up.
    if (!m_preLeaveTimer.IsRunning()) {
        LOG(Warn) << "no request to leave for another conference is pending";
        return;
    }
    // Stopped before anything else is done, so that the time-out cannot also settle a request that
    // has just been answered.
    m_preLeaveTimer.Stop();
    const auto* target = Payload<tagCONFCTRL_S_PRE_LEAVE_CONF_RESULT>(msg);
    // The record has precedence, then the code of the message. If there is no record and the code
    // is 0, the result is a failure, because there is no conference to move to. A result of 0
    // therefore implies that `target` is not null.
    const uint32_t result = target ? target->result : msg.param2 ? msg.param2 : uint32_t{SDKERR_FAILED};
    UtEventNotify::FinishUtEventOperateBreakoutConfResult(
        "PreLeaveConf", result, std::string("current confId:") + Detail().confStatus.confId);
    // The user stays, so the application is told and the list of participants has to be requested
    // again.
    if (result != 0) {
        CallbackToQvosdkHelper::OnPreLeaveConfResult(static_cast<int>(result));
        return SubscribeMembers();
    }
    // `target` can be used without a test, since a missing record has become a failure above. The
    // password is wrapped at once and not kept as plain text here.
    ConfOwner::Get().MoveToBreakoutConf(target->confId, SecretText(target->confPwd));
}

/// After a request to leave, the server sends no more lists of participants. If the user stays, the library
/// subscribes to them again, and retries until that is accepted. Otherwise the list would never change again.
/// This subscription is answered, and so it also tells whether the user is still in the conference.
void ConfCtrlManager::SubscribeMembers() {
    m_membersAgain.After(oko_confctrl_subscribe_conf_info(Detail().confHandle));
}

// ---- Region control ----

void ConfCtrlManager::HandleQueryRegionControlResult(const OkoMsgData& msg) {
    // Two queries share this method and the same record. Only the id of the message tells which
    // logic event the application is waiting for.
    const uint32_t logicEvent = msg.msgId == CONFCTRL_E_EVT_QUERY_REGION_CONTROL_INFO_RESULT
                                    ? LOGIC_EVENT_REGION_CONTROL_INFO
                                    : LOGIC_EVENT_REGION_CONTROL_INFO_EX;
    LOG(Info) << "msgData->param1 = " << msg.param1 << ", msgData->param2 = " << msg.param2;
    const auto* region = Payload<tagCONFCTRL_S_REGION_CONTROL_INFO>(msg);
    // Then the event goes out without data. This includes a code of 0 with a missing record, so a
    // receiver must check for the data and not only for the code.
    if (!region || msg.param1 != 0) {
        MsgCenter::GetInstance().NotifyLogicEvent(logicEvent, msg.param1, msg.param2);
        return;
    }
    tagQvoRegionControlInfo info{};
    COPY_FIELDS(info, *region, countryCode, regionUrl, regionText);
    // The size goes along with the address because the receiver gets untyped data. The record is a
    // local variable, so its address is valid only during the call.
    MsgCenter::GetInstance().NotifyLogicEvent(logicEvent, 0, msg.param2, &info, sizeof info);
}

// ---- Invitations to share ----

template <uint32_t msgId>
static void TellShareResult(const OkoMsgData& msg) {
    // Both kinds of answer carry the same record, so one template serves them. Without the record,
    // the zeroed outcome is sent with the code. The template argument is the notification to send,
    // not the id of the incoming message.
    tagQvoShareStateResult outcome{};
    if (const auto* answer = Payload<tagCONFCTRL_S_INVITE_SHARE_INFO>(msg)) {
        const ParticipantId pid(copying::TextOf(answer->participantId));
        // The braces fill the fields in the order of their declaration, so a change to that order
        // in the record would swap the two values.
        outcome = {answer->isShare, ParticipantUserHelper::GetInstance().GetUserIdByPid(pid)};
    }
    MsgCenter::NotifyUI<msgId>(static_cast<int>(msg.param2), 0, &outcome);
}

void ConfCtrlManager::HandleInviteShareResult(const OkoMsgData& msg) {
    TellShareResult<UIMSG_NOTIFY_INVITE_SHARE_RESULT>(msg);
}
void ConfCtrlManager::HandleAnswerShareResult(const OkoMsgData& msg) {
    TellShareResult<UIMSG_NOTIFY_ANSWER_SHARE_RESULT>(msg);
}
