// Usage events about participants: what hosts and attendees do, and their permissions.

#include "qvo/capi/attendee_records.h"
#include "telemetry/UtSend.h"
#include "util/Copy.h"

using namespace ut;

namespace {

// Holds what the last request to add participants contained. The report of its outcome is given
// just a result and the conference's id, so the count, the masked numbers and the accounts have to
// be kept from KeepRequest until AddUtEventAddAttendee reads them.
struct AddedAttendees {
    size_t count = 0;
    std::string numbers;
    Attendees accounts;
};
// There is one slot for all requests, created on first use and never destroyed, so a reference to
// it stays valid until the process ends. A second KeepRequest replaces the values of the first,
// whether or not the first has been reported.
AddedAttendees& LastAdded() {
    static auto& added = *new AddedAttendees;
    return added;
}

/// Reports an operation on participants in the waiting room, or on the permission to join.
int SendOperation(const char* event, int32_t result, UtText confId, Field value = {}) {
    // The result is used three times: for the event itself, through IsSuccess, and unchanged as
    // errorCode. `value` is the one field in which these events differ; an event with nothing to
    // add leaves it as an empty Field.
    return UtSend(Instant(event, result),
                  {{"confId", confId}, IsSuccess(result), {"errorCode", result}, value});
}

int SendRename(const char* event, int32_t result, UtText confId, int32_t renameType) {
    // In the body the result shows through IsSuccess alone, without the errorCode that
    // SendOperation adds. The server type comes from ConfServerType, not from the caller as in
    // SendRecording.
    return UtSend(
        Instant(event, result),
        {{"confId", confId}, IsSuccess(result), IsWebinar(), ConfServerType(), {"renameType", renameType}});
}

int SendBroadcast(UtText confId, Field flag, int32_t userId, int32_t result, const char* failure) {
    // `flag` brings its own key because both kinds of broadcast share this event name:
    // isBroadcasting from AddUtEventBroadcastAttendee, isBroadcastingAuxPic from
    // AddUtEventBroadcastAuxPic. Whoever evaluates the event has to tell them apart by that key.
    // `failure` goes to Outcome together with the result.
    return UtSend(Instant("ut_event_sdk_broadcast_attendee", result), {{"confId", confId},
                                                                       flag,
                                                                       {"attendeeNumber", userId},
                                                                       ConfMode(),
                                                                       IsWebinar(),
                                                                       Outcome(result, failure)});
}

int SendDeviceInvitation(const char* event, int32_t errorCode, UtText confId, UtText pid) {
    // Instant gets no result here, so the error code is found in the body only.
    return UtSend(Instant(event), {{"errorCode", errorCode}, {"confId", confId}, {"pid", pid}});
}

/// Reports a permission. The event has the name of the action in place of the conference's id.
int SendPermission(const char* action, int32_t permissionType, uint32_t errorCode, Field first = {},
                   Field second = {}) {
    // The 0 stands where other events pass their result. A permission with errorCode 7 still goes
    // out with 0 there, and the 7 is in the body only. `first` and `second` come between the role
    // and the error code and stay empty for actions that have nothing to add.
    return UtSend(
        Instant("ut_event_sdk_common_permission", 0, action),
        {{"permissionType", permissionType}, ConfId(), Role(), first, second, {"errorCode", errorCode}});
}

int SendRecordRequest(const char* action, int32_t result, int32_t type, UtText from, UtText to) {
    // The requests about recording share one event name, and the action is told apart by the field
    // "event". The caller gives no conference id; ConfId supplies it. The result goes to Instant
    // and is not repeated in the body.
    return UtSend(Instant("ut_event_sdk_record_request_interact", result), {ConfId(),
                                                                            Role(),
                                                                            IsWebinar(),
                                                                            ConfServerType(),
                                                                            {"from", from},
                                                                            {"to", to},
                                                                            {"type", type},
                                                                            {"event", action}});
}

int SendRecording(const char* event, int32_t result, UtText confId, int32_t serverType, int32_t type,
                  int32_t errorCode, Field more = {}) {
    // `result` and `errorCode` are two separate values of the caller. IsSuccess looks at `result`
    // alone, so a changed errorCode does not change the success that is reported. The server type
    // is the caller's number turned into text.
    return UtSend(Instant(event, result),
                  {{"confId", confId},
                   IsSuccess(result),
                   {"confServerType", UtEventNotify::GetConfServerTypeStr(serverType)},
                   {"type", type},
                   {"errorCode", errorCode},
                   more});
}

}  // namespace

// Must run before AddUtEventAddAttendee, which reports what is stored here. An empty list is
// stored too, as a count of 0 without numbers.
void UtEventNotify::KeepRequest(std::span<const tagQvoAttendeeInfo> attendees) {
    AddedAttendees& added = LastAdded();
    // Replaces the whole slot. The empty numbers matter: the loop below appends, and would
    // otherwise continue the text of the previous request.
    added = {attendees.size(), {}, AccountsOf(attendees)};
    for (const tagQvoAttendeeInfo& attendee : attendees) {
        // Numbers are masked before they are stored, so the slot never holds them in full. Each is
        // followed by ";", the last one as well: two participants give "a;b;".
        added.numbers += Masked(copying::TextOf(attendee.number)) + ";";
    }
}

// Reports the outcome of the last request that KeepRequest stored. The slot is read and not
// cleared, so a second call without a new request would send the same participants again.
int UtEventNotify::AddUtEventAddAttendee(int32_t result, UtText confId) {
    const AddedAttendees& added = LastAdded();
    // attendeeNum is the number of participants here, sent as text: 3 becomes "3".
    // AddUtEventHandUpDown uses the same key for a user's id.
    return UtSend(Instant("ut_event_sdk_conf_invite", result), {{"confId", confId},
                                                                {"attendeeNum", std::to_string(added.count)},
                                                                ConfMode(),
                                                                {"attendeeNumbers", added.numbers},
                                                                IsSuccess(result),
                                                                IsWebinar(),
                                                                Role(),
                                                                AccountKeys(),
                                                                ConfKeys(),
                                                                AttendeeAccounts(added.accounts)});
}

int UtEventNotify::AddUtEventHangupAttendee(UtText confId, UtText attendeePid, int32_t result) {
    // attendeeNumber carries the participant's pid here, whereas the events for roll call and
    // broadcast put the numeric user id under the same key.
    return UtSend(Instant("ut_event_sdk_hangup_attendee", result),
                  {{"confId", confId},
                   {"attendeeNumber", attendeePid},
                   ConfMode(),
                   IsWebinar(),
                   Outcome(result, "oko_confctrl_hang_up_attendee failed")});
}

int UtEventNotify::AddUtEventAllowUmmute(UtText confId, int32_t allow, int32_t result) {
    // `allow` is sent as the number that came in, under a key written with an underscore, unlike
    // the other keys. Event names and keys are what the receiver goes by, so their spelling has to
    // stay.
    return UtSend(Instant("ut_event_sdk_allow_ummute", result),
                  {{"confId", confId},
                   {"allow_unmute", allow},
                   ConfServerType(),
                   Outcome(result, "oko_confctrl_modify_ummute failed")});
}

int UtEventNotify::AddUtEventAllowAttendeeRename(int32_t result, int32_t allow, UtText confId) {
    // Any value other than 0 counts as allowed, so 1 and 2 give the same flag.
    // AddUtEventAllowUmmute passes its number on unchanged instead.
    return UtSend(Instant("ut_event_sdk_allow_attendee_rename", result), {{"confId", confId},
                                                                          IsSuccess(result),
                                                                          {"isAllowRename", Flag(allow != 0)},
                                                                          IsWebinar(),
                                                                          ConfServerType()});
}

int UtEventNotify::AddUtEventAllowAttendeeOpenCamera(int32_t errorCode, UtText confId, UtText pid,
                                                     uint32_t isAllow) {
    // Built directly because SendDeviceInvitation has no room for isAllow. As there, the error
    // code is in the body and Instant gets no result.
    return UtSend(Instant("ut_event_sdk_allow_attendee_open_camera"),
                  {{"errorCode", errorCode}, {"confId", confId}, {"pid", pid}, {"isAllow", isAllow}});
}

int UtEventNotify::AddUtEventAllowWaitingAttendeeEnter(int32_t result, UtText confId, int32_t isAllowAll,
                                                       int32_t isCurrentMeetingAllow) {
    // SendOperation takes a single extra Field, so the two values are wrapped in one Body.
    return SendOperation(
        "ut_event_sdk_allow_waiting_attendee_enter", result, confId,
        Field(Body({{"isAllowAll", isAllowAll}, {"isCurrentMeetingAllow", isCurrentMeetingAllow}})));
}

int UtEventNotify::AddUtEventMoveToWaitingRoom(int32_t result, UtText confId) {
    // Passes no extra value, so the event does not say who was moved.
    return SendOperation("ut_event_sdk_move_to_waiting_room", result, confId);
}

int UtEventNotify::AddUtEventRemoveWaitingAttendee(int32_t result, UtText confId, int32_t isRemoveAll) {
    // The event tells whether the whole waiting room was emptied, but not which participant was
    // removed otherwise.
    return SendOperation("ut_event_sdk_remove_waiting_attendee", result, confId,
                         {"isRemoveAll", isRemoveAll});
}

int UtEventNotify::AddUtEventOpenWaitingRoom(int32_t result, UtText confId, int32_t isOpen) {
    // One event serves for opening and closing; isOpen tells which of the two was asked for, and
    // the result whether it worked.
    return SendOperation("ut_event_sdk_open_waiting_room", result, confId, {"isOpen", isOpen});
}

int UtEventNotify::AddUtEventSetCallInRestriction(int32_t result, UtText confId, int32_t restriction) {
    // The restriction is sent as a number, without a check of its range.
    return SendOperation("ut_event_sdk_set_call_in_restriction", result, confId,
                         {"restriction", restriction});
}

int UtEventNotify::AddUtEventConfInterruptSharePermission(int32_t result, UtText confId,
                                                          uint32_t permission) {
    return SendOperation("ut_event_sdk_conf_interrupt_share_permission", result, confId,
                         {"permission", permission});
}

/// The event has `isHanding` in place of the result.
int UtEventNotify::AddUtEventHandUpDown(UtText confId, int32_t userId, int32_t isHanding, int32_t result) {
    // The real result is therefore found through Outcome only. The key attendeeNum holds the
    // user's id, not a count.
    return UtSend(Instant("ut_event_sdk_hand_up_down", isHanding),
                  {{"confId", confId},
                   {"attendeeNum", userId},
                   {"isHanding", isHanding},
                   Role(),
                   IsWebinar(),
                   ConfServerType(),
                   Outcome(result, "oko_confctrl_handup failed")});
}

// Differs from AddUtEventSelfRename in the event's name alone, so a field added to SendRename
// appears in both.
int UtEventNotify::AddUtEventChairmanRename(int32_t result, UtText confId, int32_t renameType) {
    return SendRename("ut_event_sdk_chairman_rename", result, confId, renameType);
}

int UtEventNotify::AddUtEventSelfRename(int32_t result, UtText confId, int32_t renameType) {
    return SendRename("ut_event_sdk_self_rename", result, confId, renameType);
}

int UtEventNotify::AddUtEventRetrieveChairman(int32_t result, UtText confId) {
    // The same fields as in SendRename, but without a renameType.
    return UtSend(Instant("ut_event_sdk_retrieve_chairman", result),
                  {{"confId", confId}, IsSuccess(result), IsWebinar(), ConfServerType()});
}

int UtEventNotify::AddUtEventRollcallAttendee(UtText confId, int32_t isRollCall, int32_t userId) {
    // Takes no result, so the event says that a roll call was started or ended for this user, not
    // whether that worked.
    return UtSend(Instant("ut_event_sdk_rollcall_attendee"), {{"confId", confId},
                                                              {"isRollCall", isRollCall},
                                                              {"attendeeNumber", userId},
                                                              ConfMode(),
                                                              IsWebinar()});
}

// The result comes before the user's id here, but after it in SendBroadcast. Both are int32_t, so
// the compiler would accept them the wrong way round.
int UtEventNotify::AddUtEventBroadcastAttendee(UtText confId, int32_t isBroadcasting, int32_t result,
                                               int32_t userId) {
    return SendBroadcast(confId, {"isBroadcasting", isBroadcasting}, userId, result,
                         "qvo_conf_broadcast_attendee failed");
}

int UtEventNotify::AddUtEventBroadcastAuxPic(UtText confId, int32_t isBroadcasting, int32_t result,
                                             int32_t userId) {
    // Shares the event name with AddUtEventBroadcastAttendee; the flag's key and the failure text
    // make the difference. The last two parameters change places here as well.
    return SendBroadcast(confId, {"isBroadcastingAuxPic", isBroadcasting}, userId, result,
                         "qvo_conf_broadcast_aux_pic failed");
}

int UtEventNotify::AddUtEventSwitchRole(int32_t result, UtText confId, int32_t destRole) {
    // The same body as in AddUtEventSwitchRoleByChairman. The event's name is what separates the
    // two, so they must not be merged under one name.
    return UtSend(Instant("ut_event_sdk_switch_role", result),
                  {{"confId", confId}, IsSuccess(result), {"destRole", destRole}});
}

int UtEventNotify::AddUtEventSwitchRoleByChairman(int32_t result, UtText confId, int32_t destRole) {
    return UtSend(Instant("ut_event_sdk_switch_role_by_chairman", result),
                  {{"confId", confId}, IsSuccess(result), {"destRole", destRole}});
}

// The three events of this kind have the same fields and differ by name: one for an invitation,
// two for refusals.
int UtEventNotify::AddUtEventInviteOpenCamera(int32_t errorCode, UtText confId, UtText pid) {
    return SendDeviceInvitation("ut_event_sdk_invite_open_camera", errorCode, confId, pid);
}

int UtEventNotify::AddUtEventRefuseOpenCamera(int32_t errorCode, UtText confId, UtText pid) {
    return SendDeviceInvitation("ut_event_sdk_refuse_open_camera", errorCode, confId, pid);
}

int UtEventNotify::AddUtEventRefuseOpenMic(int32_t errorCode, UtText confId, UtText pid) {
    return SendDeviceInvitation("ut_event_sdk_refuse_open_mic", errorCode, confId, pid);
}

// ---- Permissions ----

int UtEventNotify::AddUtEventRequestCommonPermission(int32_t permissionType, uint32_t errorCode) {
    // The text given here is not the event's name but the action. The event itself is
    // ut_event_sdk_common_permission for each of these methods.
    return SendPermission("ut_event_sdk_request_common_permission", permissionType, errorCode);
}

int UtEventNotify::AddUtEventAnswerCommonPermissionRequest(int32_t permissionType, uint32_t errorCode) {
    return SendPermission("ut_event_sdk_answer_common_permission_request", permissionType, errorCode);
}

// `to` stands before `from` in the parameters, while the methods about recording take `from`
// first. Both are UtText, so swapped arguments compile and give an event with the wrong direction.
int UtEventNotify::AddUtEventRecvCommonPermissionRequest(int32_t permissionType, uint32_t errorCode,
                                                         UtText to, UtText from) {
    return SendPermission("ut_event_sdk_recv_common_permission_request", permissionType, errorCode,
                          {"from", from}, {"to", to});
}

int UtEventNotify::AddUtEventRecvAnswerCommonPermissionRequest(int32_t permissionType, uint32_t errorCode,
                                                               UtText to, UtText from) {
    // `from` and `to` are handed over with their keys, so their order in the event does not depend
    // on the order of the parameters.
    return SendPermission("ut_event_sdk_recv_answer_common_permission_request", permissionType, errorCode,
                          {"from", from}, {"to", to});
}

int UtEventNotify::AddUtEventCommonPermissionGrantAttendee(int32_t permissionType, uint32_t errorCode,
                                                           UtText pid, uint32_t operation) {
    // Both free places are used: the pid says who is concerned, and the operation goes out as the
    // caller's number.
    return SendPermission("ut_event_sdk_common_permission_grant_attendee", permissionType, errorCode,
                          {"pid", pid}, {"operation", operation});
}

int UtEventNotify::AddUtEventSetCommonPermissionMode(int32_t permissionType, uint32_t errorCode,
                                                     int32_t scope) {
    // Fills just the first free place; the second keeps its empty default.
    return SendPermission("ut_event_sdk_set_common_permission_mode", permissionType, errorCode,
                          {"scope", scope});
}

// ---- Who may record ----

int UtEventNotify::AddUtEventRequestLocalRecordPermission(int32_t result, int32_t type, UtText from,
                                                          UtText to) {
    // The name passed here ends up in the field "event". It has to be unique among these methods,
    // as nothing else in the body tells a request from an answer.
    return SendRecordRequest("ut_event_sdk_request_local_record_permission", result, type, from, to);
}

int UtEventNotify::AddUtEventRequestStartCloudRecord(int32_t result, int32_t type, UtText from, UtText to) {
    return SendRecordRequest("ut_event_sdk_request_start_cloud_record", result, type, from, to);
}

int UtEventNotify::AddUtEventAnswerLocalRecordPermissionRequest(int32_t result, int32_t type, UtText from,
                                                                UtText to) {
    // Answers have the same fields as requests. Whether the answer was yes or no can be told at
    // most from the numbers that the caller passes.
    return SendRecordRequest("ut_event_sdk_answer_local_record_permission_request", result, type, from, to);
}

int UtEventNotify::AddUtEventAnswerStartCloudRecordRequest(int32_t result, int32_t type, UtText from,
                                                           UtText to) {
    return SendRecordRequest("ut_event_sdk_answer_start_cloud_record_request", result, type, from, to);
}

int UtEventNotify::AddUtEventRecvLocalRecordPermissionRequest(int32_t result, int32_t type, UtText from,
                                                              UtText to) {
    // The "recv" names mark the side that receives a request or an answer, so one exchange can
    // give an event on either side.
    return SendRecordRequest("ut_event_sdk_recv_local_record_permission_request", result, type, from, to);
}

int UtEventNotify::AddUtEventRecvStartCloudRecordRequest(int32_t result, int32_t type, UtText from,
                                                         UtText to) {
    return SendRecordRequest("ut_event_sdk_recv_start_cloud_record_request", result, type, from, to);
}

int UtEventNotify::AddUtEventRecvAnswerLocalRecordPermissionRequest(int32_t result, int32_t type, UtText from,
                                                                    UtText to) {
    return SendRecordRequest("ut_event_sdk_recv_answer_local_record_permission_request", result, type, from,
                             to);
}

int UtEventNotify::AddUtEventRecvAnswerStartCloudRecordRequest(int32_t result, int32_t type, UtText from,
                                                               UtText to) {
    return SendRecordRequest("ut_event_sdk_recv_answer_start_cloud_record_request", result, type, from, to);
}

int UtEventNotify::AddUtEventRecordRequestInteract(int32_t result, int32_t type, UtText event) {
    // Uses the same event name as SendRecordRequest, but with other fields: the result is in the
    // body as well, `from` and `to` are absent, and the action comes from the caller instead of
    // being fixed.
    return UtSend(Instant("ut_event_sdk_record_request_interact", result), {ConfId(),
                                                                            Role(),
                                                                            IsWebinar(),
                                                                            ConfServerType(),
                                                                            {"type", type},
                                                                            {"result", result},
                                                                            {"event", event}});
}

int UtEventNotify::AddUtEventRecordGrantAttendee(int32_t result, UtText confId, int32_t serverType,
                                                 UtText attendeeNumber, int32_t type, int32_t errorCode) {
    // attendeeNumber is a text that the caller supplies, and it is passed on without the masking
    // that KeepRequest applies.
    return SendRecording("ut_event_sdk_record_grant_attendee", result, confId, serverType, type, errorCode,
                         {"attendeeNumber", attendeeNumber});
}

int UtEventNotify::AddUtEventSetRecordMode(int32_t result, UtText confId, int32_t serverType, int32_t type,
                                           int32_t errorCode) {
    // Adds no further field, so SendRecording ends with its empty default.
    return SendRecording("ut_event_sdk_set_record_mode", result, confId, serverType, type, errorCode);
}

int UtEventNotify::AddUtEventCloudRecord(int32_t result, UtText confId, int32_t serverType, int32_t type,
                                         int32_t errorCode) {
    return SendRecording("ut_event_sdk_cloud_record", result, confId, serverType, type, errorCode);
}

// `operateType` is the last parameter, after errorCode. Four of the parameters are int32_t in a
// row or nearly so; check their order at each call, since the compiler cannot.
int UtEventNotify::AddUtEventCloudLive(int32_t result, UtText confId, int32_t serverType, int32_t type,
                                       int32_t errorCode, int32_t operateType) {
    return SendRecording("ut_event_sdk_cloud_live", result, confId, serverType, type, errorCode,
                         {"operateType", operateType});
}
