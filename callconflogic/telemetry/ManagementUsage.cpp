// Usage events about creating, booking, changing and querying conferences, calls between two participants,
// projection and pairing.

#include "oko_confctrl/event_payloads.h"
#include "qvo/capi/booking_records.h"
#include "telemetry/UtContext.h"
#include "telemetry/UtSend.h"
#include "util/PublicUtil.h"

using namespace ut;

namespace {

/// The values of a request that its event will report when the result has come. They include no passwords and
/// no pointers.
struct Request {
    Json::Value members;
    Attendees attendees;
};

Field Subject(const char* subject) {
    return {"subject", PublicUtil::MaskString(subject, PublicUtil::MASK_SECOND_TO_FOURTH)};
}

/// The fields that all booking records have.
Field CommonFields(const auto& request) {
    const tagQvoConfExConfigInfo& settings = request.exConfigInfo;
    return Field(Body({{"mediaType", request.mediaType},
                       Subject(request.subject),
                       {"startTime", request.startTime},
                       {"noPassword", request.noPassword},
                       {"recordType", request.recordType},
                       {"isSendNotify", settings.isSendNotify},
                       {"isSendSms", settings.isSendSms},
                       {"isSendCalendarNotify", settings.isSendCalendarNotify},
                       {"isUseServerAutoInvite", request.isUseServerAutoInvite},
                       {"allowGuestStartConf", settings.allowGuestStartConf},
                       {"joinBeforeHostTime", settings.joinBeforeHostTime},
                       {"supportMultiShare", settings.supportMultiShare}}));
}

Field NewConfFields(const tagQvoBookConfInfo& request) {
    return Field(Body({{"confLen", request.confLen},
                       {"timeZone", request.timeZone},
                       {"confResType", request.confResType},
                       {"vmrFlag", request.vmrFlag}}));
}

Field Muting(const auto& request) {
    return Field(Body({{"autoMuteMode", request.autoMuteMode},
                       {"hardTerminalAutoMuteMode", request.hardTerminalAutoMuteMode}}));
}

Field WaitingRoom(const auto& request) {
    return {"isOpenWaitingRoom", request.exConfigInfo.isOpenWaitingRoom};
}

Field Cycle(const auto& request) {
    return Field(Body({{"startDate", request.startDate},
                       {"endDate", request.endDate},
                       {"cycleType", request.cycleType},
                       {"interval", request.interval},
                       {"preRemindDays", request.preRemindDays}}));
}

Attendees AttendeesOf(const auto& request) {
    if (request.attendees == nullptr) return {};
    return AccountsOf({request.attendees, request.numOfAttendee});
}

Request Describe(const tagQvoBookConfInfo& request) {
    return {Body({CommonFields(request), NewConfFields(request), Muting(request), WaitingRoom(request)}),
            AttendeesOf(request)};
}

Request Describe(const tagQvoModifyConfInfo& request) {
    return {Body({{"confId", request.confId}, CommonFields(request), Muting(request), WaitingRoom(request)}),
            AttendeesOf(request)};
}

Request Describe(const tagQvoBookCycleConfParam& request) {
    const tagQvoBookConfInfo& base = request.bookBaseInfo;
    return {Body({CommonFields(base),
                  NewConfFields(base),
                  Cycle(request),
                  {"isExperienceConf", base.isExperienceConf}}),
            AttendeesOf(base)};
}

Request Describe(const tagQvoModifyCycleConfParam& request) {
    const tagQvoModifyConfInfo& base = request.modifyBaseInfo;
    return {Body({{"confId", base.confId}, CommonFields(base), WaitingRoom(base), Cycle(request)}),
            AttendeesOf(base)};
}

Json::Value Describe(const UtModifySubCycleConf& request) {
    return Body({{"subConfID", request.subConfId},
                 {"confId", request.confId},
                 {"confMediaType", request.confMediaType},
                 {"startTime", request.startTime},
                 {"confLen", request.confLen},
                 {"isAutoRecord", request.isAutoRecord},
                 {"callInRestriction", request.callInRestriction},
                 {"allowGuestStartConf", request.allowGuestStartConf},
                 {"joinBeforeHostTime", request.joinBeforeHostTime}});
}

Json::Value Describe(const UtCancelCycleConf& request) {
    return Body({{"confId", request.confId}, {"endOnlineConf", request.endOnlineConf}});
}

Json::Value Describe(const UtCancelSubCycleConf& request) {
    return Body({{"confId", request.confId}, {"subConfUUID", request.subConfUuid}});
}

/// The newest request of each kind.
struct Requests {
    Request book = Describe(tagQvoBookConfInfo{});
    Request modify = Describe(tagQvoModifyConfInfo{});
    Request bookCycle = Describe(tagQvoBookCycleConfParam{});
    Request modifyCycle = Describe(tagQvoModifyCycleConfParam{});
    Json::Value modifySubCycle = Describe(UtModifySubCycleConf{});
    Json::Value cancelCycle = Describe(UtCancelCycleConf{});
    Json::Value cancelSubCycle = Describe(UtCancelSubCycleConf{});
};

Requests& KeptRequests() {
    static auto& requests = *new Requests;
    return requests;
}

Field ConcurrentParticipants() {
    return {"concurrentParticipants", UtEventNotify::State().concurrentParticipants};
}

Field SupportMultiShare() {
    return {"supportMultiShare", KeptRequests().modifyCycle.members["supportMultiShare"]};
}

int SendBooking(const Event& event, int32_t result, const Request& request, Field more = {}) {
    return UtSend(event, {Field(request.members), IsSuccess(result), ConcurrentParticipants(), more,
                          AccountKeys(), AttendeeAccounts(request.attendees)});
}

/// The values of a conference that the user creates.
Field Creation(int32_t result, const tagQvoCreateConfInfo& info) {
    const UtContext::Devices devices = UtContext::Get().MediaDevices();
    const bool isVideo = PublicUtil::IsVideoMediaType(static_cast<uint8_t>(info.mediaType));
    return Field(Body({{"mediaType", info.mediaType},
                       Subject(info.subject),
                       {"isMicOpen", Flag(devices.isMicOpen)},
                       When(isVideo, {"isCameraOpen", Flag(devices.isCameraOpen)}),
                       When(isVideo, {"isRecordConf", Flag(info.isRecordConf != 0)}),
                       {"needPassword", Flag(info.noPassword == 0)},
                       IsSuccess(result),
                       ConcurrentParticipants(),
                       Muting(info),
                       {"supportMultiShare", info.exConfigInfo.supportMultiShare}}));
}

}  // namespace

void UtEventNotify::KeepRequest(const tagQvoBookConfInfo& request) {
    KeptRequests().book = Describe(request);
}
void UtEventNotify::KeepRequest(const tagQvoModifyConfInfo& request) {
    KeptRequests().modify = Describe(request);
}
void UtEventNotify::KeepRequest(const tagQvoBookCycleConfParam& request) {
    KeptRequests().bookCycle = Describe(request);
}
void UtEventNotify::KeepRequest(const tagQvoModifyCycleConfParam& request) {
    KeptRequests().modifyCycle = Describe(request);
}
void UtEventNotify::KeepRequest(const UtModifySubCycleConf& request) {
    KeptRequests().modifySubCycle = Describe(request);
}
void UtEventNotify::KeepRequest(const UtCancelCycleConf& request) {
    KeptRequests().cancelCycle = Describe(request);
}
void UtEventNotify::KeepRequest(const UtCancelSubCycleConf& request) {
    KeptRequests().cancelSubCycle = Describe(request);
}

int UtEventNotify::AddUtEventCreateConf(int32_t result, const tagQvoCreateConfInfo& info, UtText confId,
                                        UtText serverType) {
    Event event = Instant("ut_event_sdk_create_conf", result, confId);
    event.addsConfKeys = false;  // they would be the ids of the last conference
    return UtSend(event, {Creation(result, info),
                          {"confId", confId},
                          {"confServerType", serverType},
                          {"confResType", info.confResType},
                          {"vmrFlag", info.vmrFlag},
                          {"isOpenWaitingRoom", Flag(info.exConfigInfo.isOpenWaitingRoom != 0)},
                          AccountKeys(),
                          AttendeeAccounts(AttendeesOf(info))});
}

int UtEventNotify::AddUtEventPingResult(const tagQvoCreateConfInfo& info, const UtPingResult& ping) {
    constexpr int32_t kCreationFailed = 3;
    return UtSend(
        Direct("ut_event_sdk_create_conf", kCreationFailed),
        {Creation(kCreationFailed, info), {"confId", std::to_string(kCreationFailed)}, PingFigures(ping)});
}

int UtEventNotify::AddUtEventCallFailedState(uint32_t errorCode, uint32_t confctrlState, uint32_t isP2P) {
    return UtSend(Instant("ut_event_sdk_call_failed_state"),
                  {{"errorCode", errorCode}, {"confctrlState", confctrlState}, {"isP2P", isP2P}});
}

int UtEventNotify::AddUtEventBookConf(int32_t result, UtText confId, int32_t serverType,
                                      int32_t numOfAttendee, int32_t numOfEmailAttendee) {
    return SendBooking(Direct("ut_event_sdk_book_conf", result), result, KeptRequests().book,
                       Field(Body({{"confId", confId},
                                   {"confServerType", GetConfServerTypeStr(serverType)},
                                   {"numOfAttendee", numOfAttendee},
                                   {"numOfEmailAttendee", numOfEmailAttendee}})));
}

int UtEventNotify::FinishUtEventBookCycleConf(int32_t result, UtText confId) {
    return SendBooking(DirectTimed("ut_index_book_cycle_conf", "ut_event_sdk_book_cycle_conf", result),
                       result, KeptRequests().bookCycle, {"confId", confId});
}

int UtEventNotify::FinishUtEventModifyConf(int32_t result, int32_t serverType) {
    Event event = DirectTimed("ut_index_modify_conf", "ut_event_sdk_modify_conf", result);
    event.confId = KeptRequests().modify.members["confId"].asString();
    return SendBooking(event, result, KeptRequests().modify, {"confMode", GetConfServerTypeStr(serverType)});
}

int UtEventNotify::FinishUtEventModifyCycleConf(int32_t result) {
    return SendBooking(DirectTimed("ut_index_modify_cycle_conf", "ut_event_sdk_modify_cycle_conf", result),
                       result, KeptRequests().modifyCycle);
}

int UtEventNotify::FinishUtEventModifySubCycleConf(int32_t result) {
    return UtSend(DirectTimed("ut_index_modify_sub_cycle_conf", "ut_event_sdk_modify_sub_cycle_conf", result),
                  {Field(KeptRequests().modifySubCycle), IsSuccess(result), SupportMultiShare()});
}

int UtEventNotify::FinishUtEventCancelCycleConf(int32_t result) {
    return UtSend(DirectTimed("ut_index_cancel_cycle_conf", "ut_event_sdk_cancel_cycle_conf", result),
                  {Field(KeptRequests().cancelCycle), IsSuccess(result), SupportMultiShare()});
}

int UtEventNotify::FinishUtEventCancelSubCycleConf(int32_t result) {
    return UtSend(DirectTimed("ut_index_cancel_sub_cycle_conf", "ut_event_sdk_cancel_sub_cycle_conf", result),
                  {Field(KeptRequests().cancelSubCycle), IsSuccess(result), SupportMultiShare()});
}

int UtEventNotify::AddUtEventGetConfInfo(UtText confId, int32_t reason, int32_t isSuccess, int32_t serverType,
                                         bool isTimed) {
    constexpr char kEvent[] = "ut_event_sdk_get_conf_info";
    return UtSend(isTimed ? Timed("ut_index_get_conf_info", kEvent, reason) : Instant(kEvent, reason),
                  {{"confId", confId},
                   {"reason", reason},
                   {"isSuccess", isSuccess},
                   {"confServerType", GetConfServerTypeStr(serverType)},
                   IsWebinar(),
                   ConfKeys()});
}

int UtEventNotify::AddUtEventGetConfBigParam(UtText confId, int32_t result, int32_t isSuccess,
                                             UtText sbcAddress, UtText msAddress, int32_t firewallMode) {
    return UtSend(Instant("ut_event_sdk_get_conf_big_param", result),
                  {{"confId", confId},
                   {"isSuccess", isSuccess},
                   {"sbcAddress", sbcAddress},
                   {"msAddress", msAddress},
                   {"firewallMode", firewallMode != 0 ? "SBC_MODE" : "STG_MODE"}});
}

int UtEventNotify::AddUtEventSubscribeConfNotifys(int32_t subscribeCollection, bool isOpen) {
    return UtSend(Instant("ut_event_sdk_subscribe_conf_notifys"),
                  {ConfId(), {"subscribeCollection", subscribeCollection}, {"isOpen", isOpen}});
}

int UtEventNotify::FinishUtEventConfLock(UtLock lock, int32_t result, UtText confId, uint32_t lockState) {
    return UtSend(lock == UtLock::Conf
                      ? DirectTimed("ut_index_conf_lock_conf", "ut_event_sdk_conf_lock_conf", result)
                      : DirectTimed("ut_index_conf_lock_share", "ut_event_sdk_conf_lock_share", result),
                  {{"confId", confId},
                   {"lockState", lockState != 0 ? "lock" : "unlock"},
                   IsSuccess(result),
                   Role(),
                   ConfServerType(),
                   IsWebinar(),
                   ConfKeys()});
}

int UtEventNotify::FinishUtEventConfPause(int32_t result, UtText confId, uint32_t isPause) {
    return UtSend(DirectTimed("ut_index_conf_pause", "ut_event_sdk_conf_pause", result),
                  {{"confId", confId},
                   {"isPause", isPause},
                   IsSuccess(result),
                   Role(),
                   ConfServerType(),
                   IsWebinar(),
                   ConfKeys()});
}

int UtEventNotify::FinishUtEventStartProjectionResult(int32_t result) {
    return UtSend(
        DirectTimed("ut_index_event_start_projection_result", "ut_event_sdk_start_projection_result"),
        {{"result", result}, ConfKeys()});
}

int UtEventNotify::FinishUtEventSwitchProjectionToConfResult(int32_t result) {
    return UtSend(DirectTimed("ut_index_event_switch_projection_to_conf_result",
                              "ut_event_sdk_switch_projection_to_conf_result"),
                  {ConfId(), {"result", result}, ConfKeys()});
}

int UtEventNotify::AddUtEventConfInviteResult(UtText confId, int32_t hangUpType) {
    return UtSend(Instant("ut_event_sdk_conf_invite_result"),
                  {{"apiName", "INVITETOJOIN"}, {"confId", confId}, {"hangUpType", hangUpType}});
}

int UtEventNotify::AddUtEventNmxP2pConf(int32_t event, int32_t result, int32_t reason) {
    return UtSend(Instant("ut_event_sdk_nmx_p2p_conf"),
                  {IsSuccess(result),
                   {"reason", reason},
                   {"event", event},
                   ConfId(),
                   {"type", State().joinConfType},
                   {"cameraState", Flag(UtContext::Get().MediaDevices().isCameraOpen)},
                   {"confCorpId", State().confCorpId},
                   {"accountCorpId", State().accountCorpId}});
}

int UtEventNotify::AddUtEventSecondaryDialing(uint32_t errorCode) {
    return UtSend(Instant("ut_event_sdk_secondary_dialing"), {{"errorCode", errorCode}});
}

int UtEventNotify::AddUtEventUploadPstnMissCallFail(const tagCONFCTRL_S_PSTN_MISS_CALL_INFO& call,
                                                    int32_t result) {
    return UtSend(Instant("ut_event_sdk_upload_pstn_miss_call_fail"),
                  {{"callType", call.callType},
                   {"callerName", Masked(call.callerName)},
                   {"callNumber", Masked(call.callNumber)},
                   {"calledName", Masked(call.calledName)},
                   {"calledUserId", Masked(call.calledUserId)},
                   {"calledTime", call.calledTime},
                   {"failedReason", call.failedReason},
                   {"notifyFailedReson", result}});
}

int UtEventNotify::AddUtEventQrPair(int32_t result, int32_t errorCode, UtText deviceName) {
    return UtSend(Instant("ut_event_sdk_qr_pair", result),
                  {IsSuccess(result), {"errorCode", errorCode}, {"deviceName", deviceName}});
}

int UtEventNotify::AddUtEventQrCancelPair(int32_t code) {
    return UtSend(Instant("ut_event_sdk_qr_cancel_pair"), {IsSuccess(code), {"errorCode", code}});
}
