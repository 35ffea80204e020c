/*
 * Books, changes and cancels single conferences, repeating conferences and their occurrences, and
 * lists and changes the user's meeting rooms. A request method hands m_answers the event that will
 * bring the result, a Request that describes what was asked, and a function that sends it. The
 * result arrives later through kRows in a handler, which takes the waiting request from m_answers
 * before it tells the UI, the application's callback or telemetry. Handlers whose answer names a
 * conference first let IsDue decide whether the answer belongs to a request made here. A logout
 * refuses the waiting requests that are marked as having passwords.
 */
#include "conffactory/Bookings.h"

#include <algorithm>
#include <span>

#include "conffactory/CallOkoWrapper.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/SipRegister.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "oko_confctrl/events.h"
#include "oko_confctrl/operations.h"
#include "people/ConfRecords.h"
#include "qvo/notifications.h"
#include "qvo/private.h"
#include "qvo/sdk/conf_info.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"
#include "util/PublicUtil.h"

namespace {

constexpr uint32_t kCtdCall = 2;
// The server type that is logged and sent to telemetry when a booking failed or when ToLocal did
// not keep the library's value.
constexpr int32_t kUnknownServer = 6;
// Data sharing is part of both kinds of conference; the video kind only adds its own bit.
constexpr uint32_t kAudioConf = QVO_CONF_MEDIA_AUDIO | QVO_CONF_MEDIA_DATA;
constexpr uint32_t kVideoConf = kAudioConf | QVO_CONF_MEDIA_VIDEO;

uint32_t IsAudioOnly(uint32_t mediaType) {
    // The cast keeps the lowest eight bits, so a higher bit has no influence: 0x100 is judged like
    // 0.
    return !PublicUtil::IsVideoMediaType(static_cast<uint8_t>(mediaType));
}

/// Whether only an e-mail can reach the attendee.
bool IsEmailAttendee(const tagQvoAttendeeInfo& attendee) {
    // The name is required too. An attendee with name and e-mail counts, but one more way to reach
    // him, such as a number or an account, rules him out, and so does a missing name.
    return attendee.name[0] && attendee.email[0] && !attendee.number[0] && !attendee.sms[0] &&
           !attendee.accountId[0] && !attendee.userUuid[0];
}

/// Empty for a failure, which may have no record.
std::string_view IdOf(const auto* answer) {
    // The empty text matters to IsDue, whose comparison accepts no request for an answer without
    // an id.
    return answer ? answer->confId : "";
}
std::string_view SubjectOf(const tagCONFCTRL_S_CREATE_CONF_RESULT* booked) {
    return booked ? booked->subject : "";
}

/// Some servers have no conferences that repeat.
bool AreCyclesOff() {
    return Cfg(CFG_SINK_MODE_115) != 0;
}

}  // namespace

// The event in a row must be the one that the request method names when it asks. Change both
// together, or the answer goes to a handler that finds no such request.
const MsgRow<Bookings> Bookings::kRows[] = {
    {CONFCTRL_E_EVT_TRELLAN_BOOK_CONF_RESULT, &Bookings::OnBookConfResult},
    {CONFCTRL_E_EVT_MODIFY_CONF_RESULT, &Bookings::OnModifyConfResult},
    {CONFCTRL_E_EVT_DELETE_CONF_RESULT, &Bookings::OnRecvDeleteConfResult},
    {CONFCTRL_E_EVT_BOOK_CYCLE_CONF_RESULT, &Bookings::OnBookCycleConfResult},
    {CONFCTRL_E_EVT_MODIFY_CYCLE_CONF_RESULT, &Bookings::OnModifyCycleConfResult},
    {CONFCTRL_E_EVT_MODIFY_SUB_CYCLE_CONF_RESULT, &Bookings::OnModifySubCycleConfResult},
    {CONFCTRL_E_EVT_CANCEL_CYCLE_CONF_RESULT, &Bookings::OnCancelCycleConfResult},
    {CONFCTRL_E_EVT_CANCEL_SUB_CYCLE_CONF_RESULT, &Bookings::OnCancelSubCycleConfResult},
    {CONFCTRL_E_EVT_GET_VMR_LIST_RESULT, &Bookings::OnRecvGetVmrListResult},
    {CONFCTRL_E_EVT_CHANGE_VMR_INFO_RESULT, &Bookings::OnChangeVmrInfoResult},
};

Bookings::Bookings() : m_answers(*this, kRows) {}

// ---- One conference ----

tagSDKERR Bookings::BookConf(const tagQvoBookConfInfo* info) {
    LOG(Info) << "start";
    if (!info) return SDKERR_INVALID_ARGUMENT;
    UtEventNotify::StartUtEvent("ut_index_book_conf");
    // A null list counts as empty whatever numOfAttendee says, so that the count below does not
    // read through a null pointer.
    const auto attendees = info->attendees ? std::span(info->attendees, info->numOfAttendee)
                                           : std::span<const tagQvoAttendeeInfo>();
    // A new conference has no id yet, so its subject is what OnBookConfResult can compare. The two
    // counts wait here for telemetry, because the answer is not asked for them: with three
    // attendees, one of whom has only a name and an e-mail, they are 3 and 1.
    const Request request{
        .hasPasswords = true,
        .attendees = static_cast<int32_t>(info->numOfAttendee),
        .emailAttendees = static_cast<int32_t>(std::ranges::count_if(attendees, IsEmailAttendee)),
        .about = info->subject};
    LOG(Info) << "bookInfo->exConfigInfo.isOpenWaitingRoom: " << info->exConfigInfo.isOpenWaitingRoom << ", "
              << SdkPrivateCallConfManager::ConfServerTypeToStr(SipRegister::GetInstance().GetConfMode())
              << ", bookInfo->isUseServerAutoInvite: " << info->isUseServerAutoInvite
              << ", bookInfo->exConfigInfo.callInRestriction:" << info->exConfigInfo.callInRestriction;
    // The function refers to info and other locals by reference, so it may run only until this
    // method returns. ChangeVmrInfo, whose request may be sent twice, gives its function a copy
    // instead.
    return m_answers.Ask(CONFCTRL_E_EVT_TRELLAN_BOOK_CONF_RESULT, request,
                         [&] { return oko_confctrl_book_conf(*ToOko(*info)); });
}

tagSDKERR Bookings::BookCtdConf(const tagQvoBookConfInfo* info) {
    if (!info) return SDKERR_INVALID_ARGUMENT;
    // Unlike BookConf, this is refused while the factory is busy. Both refusals come before
    // StartUtEvent, so a request that is not sent begins no telemetry event.
    if (GetConfFactory()->IsBusy()) return SDKERR_CONF_EXIST;
    LOG(Info) << "start";
    UtEventNotify::StartUtEvent("ut_index_book_conf");
    const auto okoInfo = ToOko(*info);
    // These fields are set after ToOko, so they override whatever the conversion put there.
    okoInfo->isCtd = 1;
    okoInfo->callType = kCtdCall;
    okoInfo->isAudioOnly = IsAudioOnly(info->mediaType);
    LOG(Info) << "bookInfo->exConfigInfo.callInRestriction:" << info->exConfigInfo.callInRestriction
              << ", okoBookInfo.is_ctd :" << okoInfo->isCtd
              << ",isUseServerAutoInvite:" << info->isUseServerAutoInvite;
    // The event and the library function are the same as for BookConf. What tells the two apart is
    // isCtd in the request, which OnBookConfResult passes on to the application's callback.
    return m_answers.Ask(CONFCTRL_E_EVT_TRELLAN_BOOK_CONF_RESULT,
                         {.hasPasswords = true, .isCtd = true, .about = info->subject},
                         [&] { return oko_confctrl_book_conf(*okoInfo); });
}

tagSDKERR Bookings::ModifyConf(const tagQvoModifyConfInfo* info) {
    LOG(Info) << "start";
    if (!info) return SDKERR_INVALID_ARGUMENT;
    UtEventNotify::StartUtEvent("ut_index_modify_conf");
    const auto okoInfo = ToOko(*info);
    okoInfo->isAudioOnly = IsAudioOnly(info->mediaType);
    LOG(Info) << "modifyInfo->exConfigInfo.callInRestriction:" << info->exConfigInfo.callInRestriction
              << " isUseServerAutoInvite:" << info->isUseServerAutoInvite;
    // The conference exists already, so the request is recognised by its id and not by its
    // subject.
    return m_answers.Ask(CONFCTRL_E_EVT_MODIFY_CONF_RESULT, {.about = info->confId},
                         [&] { return oko_confctrl_modify_conf(*okoInfo); });
}

tagSDKERR Bookings::CancelConf(const char* confId, uint32_t endOnlineConf) {
    // As with ModifyConf, the id is kept for comparison with the id in the answer.
    return m_answers.Ask(CONFCTRL_E_EVT_DELETE_CONF_RESULT, {.about = confId},
                         [&] { return CallOkoWrapper::DeleteConf(confId, endOnlineConf); });
}

// Gives m_answers the id from the answer and a test that recognises the request behind it. For
// bookings `about` is the subject, for a change or a cancellation it is the id again. A waiting
// request about "Weekly" fits an answer that has an id and the subject "Weekly"; with an empty id
// the same subject fits nothing. The test copies only the views, so the texts in the message must
// live until IsDue returns.
bool Bookings::IsDue(const OkoMsgData& msg, std::string_view confId, std::string_view about) {
    return m_answers.IsDue(msg, confId,
                           [=](const Request& request) { return !confId.empty() && request.about == about; });
}

void Bookings::OnBookConfResult(const OkoMsgData& msg) {
    const auto* booked = Payload<tagCONFCTRL_S_CREATE_CONF_RESULT>(msg);
    // An answer that is not due, or for which no request is waiting, ends here, and neither the UI
    // nor the application hears of it.
    if (!IsDue(msg, IdOf(booked), SubjectOf(booked))) return;
    const std::optional<Request> request = m_answers.Take(msg);
    if (!request) return;
    const int result = static_cast<int>(msg.param1);
    const uint32_t value = msg.param2;
    int32_t confServerType = kUnknownServer;
    // Stays as constructed when the booking failed, yet its id is read and the record passed on
    // below. An OwnedRecord must therefore hold a record from the start.
    OwnedRecord<tagQvoCreateConfResult> conf;
    if (result == 0 && booked) {
        conf = ToLocal(*booked);
        // ToLocal may change the server type. Only a value that came through unchanged is
        // reported; otherwise kUnknownServer, 6, remains.
        const bool isKnown = booked->confServerType == conf->confServerType;
        if (isKnown) confServerType = conf->confServerType;
    }
    LOG(Info) << "confId: " << conf->confId
              << ", confServerType: " << SdkPrivateCallConfManager::ConfServerTypeToStr(confServerType);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_BOOKCONF_RESULT>(result, value, conf->confId);
    CallbackToQvosdkHelper::OnBookConfResult(result, "", &*conf, request->isCtd);
    // With a second parameter other than 0, the UI and the callback have been told, but this
    // answer adds nothing to telemetry.
    if (value != 0) return;
    UtEventNotify::AddUtEventBookConf(result, conf->confId, confServerType, request->attendees,
                                      request->emailAttendees);
}

void Bookings::OnModifyConfResult(const OkoMsgData& msg) {
    const auto* conf = Payload<tagCONFCTRL_S_CREATE_CONF_RESULT>(msg);
    // The id serves twice, as the answer's id and as the text to compare with the request. Nothing
    // else in the request is needed, so the result of Take is only tested.
    if (!IsDue(msg, IdOf(conf), IdOf(conf)) || !m_answers.Take(msg)) return;
    const int result = static_cast<int>(msg.param1);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_MODIFYCONF_RESULT, result);
    CallbackToQvosdkHelper::OnModifyConfResult(result);
    // The server type comes from the record, so a failure, or an answer without a record, does not
    // finish the telemetry event here.
    if (result == 0 && conf) UtEventNotify::FinishUtEventModifyConf(result, conf->confServerType);
}

void Bookings::OnRecvDeleteConfResult(const OkoMsgData& msg) {
    const auto* info = Payload<tagCONFCTRL_S_DELETE_CONF_RESULT>(msg);
    if (!IsDue(msg, IdOf(info), IdOf(info)) || !m_answers.Take(msg)) return;
    // The record's own result wins over the message's. A record with 9 gives 9 whatever param1 is;
    // a record with 0, or none at all, and param1 7 gives 7. Only if both are 0 has the
    // cancellation succeeded.
    const uint32_t reason = info ? info->result : 0;  // a failure may come with an empty record
    const int result = static_cast<int>(reason ? reason : msg.param1);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DEL_CONF_RESULT, result);
    CallbackToQvosdkHelper::OnCancelConfResult(result);
}

// ---- A conference that repeats ----

tagSDKERR Bookings::BookCycleConf(const tagQvoBookCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    // The refusal goes out twice: through the callback that would otherwise bring the answer, and
    // as the return value. The callback takes a record, so it gets a zeroed one. A null argument,
    // by contrast, is reported by the return value alone.
    if (AreCyclesOff()) {
        const tagQvoCreateConfResult none{};
        CallbackToQvosdkHelper::OnBookCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF, "", &none);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    const tagQvoConfExConfigInfo& config = param->bookBaseInfo.exConfigInfo;
    LOG(Info) << "allowGuestStartConf:" << config.allowGuestStartConf
              << " joinBeforeHostTime:" << config.joinBeforeHostTime
              << " isExperienceConf:" << config.isExperienceConf
              << "forbidScreenShots:" << config.forbidScreenShots;
    UtEventNotify::StartUtEvent("ut_index_book_cycle_conf");
    // When the answer comes, telemetry is given only the result and the conference id. The details
    // of the request have to be handed over here, while they are at hand.
    UtEventNotify::KeepRequest(*param);
    const auto okoInfo = ToOko(*param);
    okoInfo->bookBaseInfo.isAudioOnly = IsAudioOnly(param->bookBaseInfo.mediaType);
    // Matched by subject, as in BookConf, because there is no id before the answer.
    return m_answers.Ask(CONFCTRL_E_EVT_BOOK_CYCLE_CONF_RESULT,
                         {.hasPasswords = true, .about = param->bookBaseInfo.subject},
                         [&] { return oko_confctrl_book_cycle_conf(*okoInfo); });
}

tagSDKERR Bookings::ModifyCycleConf(const tagQvoModifyCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    if (AreCyclesOff()) {
        CallbackToQvosdkHelper::OnModifyCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    const tagQvoConfExConfigInfo& config = param->modifyBaseInfo.exConfigInfo;
    LOG(Info) << "allowGuestStartConf:" << config.allowGuestStartConf
              << " joinBeforeHostTime:" << config.joinBeforeHostTime;
    UtEventNotify::StartUtEvent("ut_index_modify_cycle_conf");
    UtEventNotify::KeepRequest(*param);
    const auto okoInfo = ToOko(*param);
    okoInfo->modifyBaseInfo.isAudioOnly = IsAudioOnly(param->modifyBaseInfo.mediaType);
    // The request carries nothing to compare: OnModifyCycleConfResult goes straight to Take
    // without IsDue. The other changes and cancellations of cycles and occurrences work the same
    // way.
    return m_answers.Ask(CONFCTRL_E_EVT_MODIFY_CYCLE_CONF_RESULT, {},
                         [&] { return oko_confctrl_modify_cycle_conf(*okoInfo); });
}

tagSDKERR Bookings::CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    if (AreCyclesOff()) {
        CallbackToQvosdkHelper::OnCancelCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    UtEventNotify::StartUtEvent("ut_index_cancel_cycle_conf");
    UtEventNotify::KeepRequest(UtCancelCycleConf{param->confId, param->endOnlineConf});
    LOG(Info) << "confId:" << param->confId << " endOnlineConf:" << param->endOnlineConf;
    // Starts zeroed, and only the listed fields are copied. A field added to the records must be
    // added to the list too, or the library receives 0 for it.
    tagCONFCTRL_S_CANCEL_CYCLE_CONF_PARAM request{};
    COPY_FIELDS(request, *param, confId, endOnlineConf);
    return m_answers.Ask(CONFCTRL_E_EVT_CANCEL_CYCLE_CONF_RESULT, {},
                         [&] { return oko_confctrl_cancel_cycle_conf(request); });
}

void Bookings::OnBookCycleConfResult(const OkoMsgData& msg) {
    const auto* booked = Payload<tagCONFCTRL_S_BOOK_CYCLE_CONF_RESULT>(msg);
    // The subject recognises the request, just as for a single booking; the record may be missing,
    // and then both texts are empty.
    if (!IsDue(msg, IdOf(booked), SubjectOf(booked)) || !m_answers.Take(msg)) return;
    const int result = static_cast<int>(msg.param1);
    OwnedRecord<tagQvoCreateConfResult> conf;
    // After a failure the callback still gets a record, the one that was constructed above, and
    // must look at the result first.
    if (result == 0 && booked) conf = ToLocal(*booked);
    UtEventNotify::FinishUtEventBookCycleConf(result, conf->confId);
    CallbackToQvosdkHelper::OnBookCycleConfResult(result, "", &*conf);
}

void Bookings::OnModifyCycleConfResult(const OkoMsgData& msg) {
    // Only the message is used to find the request, since this answer is not read for an id. The
    // result in param1 is all that is passed on.
    if (!m_answers.Take(msg)) return;
    CallbackToQvosdkHelper::OnModifyCycleConfResult(static_cast<int>(msg.param1));
    UtEventNotify::FinishUtEventModifyCycleConf(static_cast<int32_t>(msg.param1));
}

void Bookings::OnCancelCycleConfResult(const OkoMsgData& msg) {
    if (!m_answers.Take(msg)) return;
    CallbackToQvosdkHelper::OnCancelCycleConfResult(static_cast<int>(msg.param1));
    UtEventNotify::FinishUtEventCancelCycleConf(static_cast<int32_t>(msg.param1));
}

// ---- One of its occurrences ----

tagSDKERR Bookings::ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    if (AreCyclesOff()) {
        CallbackToQvosdkHelper::OnModifySubCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    LOG(Info) << "confId:" << param->confId << " subConfID:" << param->subConfID
              << " confMediaType:" << param->confMediaType << " startTime:" << param->startTime
              << " confLen:" << param->confLen << " isAutoRecord:" << param->isAutoRecord
              << " recordAuthType:" << param->recordAuthType
              << " callInRestriction:" << param->callInRestriction
              << " allowGuestStartConf:" << param->allowGuestStartConf
              << " allowGuestStartConfTime:" << param->allowGuestStartConfTime;
    UtEventNotify::StartUtEvent("ut_index_modify_sub_cycle_conf");
    // Telemetry gets the values as the application gave them, before the media type and the call
    // restriction are converted below.
    UtEventNotify::KeepRequest(UtModifySubCycleConf{
        .confId = param->confId,
        .subConfId = param->subConfID,
        .confMediaType = param->confMediaType,
        .startTime = static_cast<int64_t>(param->startTime),
        .confLen = param->confLen,
        .isAutoRecord = param->isAutoRecord,
        .callInRestriction = param->callInRestriction,
        .allowGuestStartConf = param->allowGuestStartConf,
        .joinBeforeHostTime = param->allowGuestStartConfTime,
    });
    tagCONFCTRL_S_MODIFY_SUB_CYCLE_CONF_PARAM request{};
    // confMediaType and callInRestriction are left out of the list because they are not copied as
    // they are but converted in the next steps.
    COPY_FIELDS(request, *param, confId, subConfID, startTime, utcStartTime, confLen, isAutoRecord,
                recordAuthType, allowGuestStartConf, allowGuestStartConfTime);
    // The application gives a flag, while the library gets a set of media bits: 0 becomes audio
    // and data, and any other value becomes audio, data and video.
    request.confMediaType = param->confMediaType ? kVideoConf : kAudioConf;
    // Values from 0 to 3 pass unchanged and others are replaced by 0: 3 stays 3, but 5 becomes 0.
    const bool isRestrictionKnown = param->callInRestriction >= 0 && param->callInRestriction <= 3;
    request.callInRestriction = isRestrictionKnown ? param->callInRestriction : 0;
    LOG(Info) << "conf_media_type:" << request.confMediaType;
    return m_answers.Ask(CONFCTRL_E_EVT_MODIFY_SUB_CYCLE_CONF_RESULT, {},
                         [&] { return oko_confctrl_modify_sub_cycle_conf(request); });
}

tagSDKERR Bookings::CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param) {
    if (!param) return SDKERR_INVALID_ARGUMENT;
    if (AreCyclesOff()) {
        CallbackToQvosdkHelper::OnCancelSubCycleConfResult(SDKERR_CYCLE_AND_HISTORY_OFF);
        return SDKERR_CYCLE_AND_HISTORY_OFF;
    }
    UtEventNotify::StartUtEvent("ut_index_cancel_sub_cycle_conf");
    // Kept for telemetry before sending, since OnCancelSubCycleConfResult has only the result to
    // give it.
    UtEventNotify::KeepRequest(UtCancelSubCycleConf{param->confId, param->subConfID});
    LOG(Info) << "confId:" << param->confId << " sub_conf_uuid:" << param->subConfID
              << " endOnlineConf:" << param->endOnlineConf;
    tagCONFCTRL_S_CANCEL_SUB_CYCLE_CONF_PARAM request{};
    COPY_FIELDS(request, *param, confId, subConfID, endOnlineConf);
    return m_answers.Ask(CONFCTRL_E_EVT_CANCEL_SUB_CYCLE_CONF_RESULT, {},
                         [&] { return oko_confctrl_cancel_sub_cycle_conf(request); });
}

void Bookings::OnModifySubCycleConfResult(const OkoMsgData& msg) {
    if (!m_answers.Take(msg)) return;
    CallbackToQvosdkHelper::OnModifySubCycleConfResult(static_cast<int>(msg.param1));
    UtEventNotify::FinishUtEventModifySubCycleConf(static_cast<int32_t>(msg.param1));
}

void Bookings::OnCancelSubCycleConfResult(const OkoMsgData& msg) {
    // As for the other changes to cycles, an answer without a waiting request is dropped before
    // the callback and telemetry.
    if (!m_answers.Take(msg)) return;
    CallbackToQvosdkHelper::OnCancelSubCycleConfResult(static_cast<int>(msg.param1));
    UtEventNotify::FinishUtEventCancelSubCycleConf(static_cast<int32_t>(msg.param1));
}

// ---- The user's own meeting rooms (VMR) ----

tagSDKERR Bookings::GetVmrList() {
    // The server is looked up inside the function, when the question is sent, and not when
    // GetVmrList is called. If the question is sent again, it goes to the server that is set by
    // then.
    return m_answers.AskForList(CONFCTRL_E_EVT_GET_VMR_LIST_RESULT, {.hasPasswords = true}, [] {
        return CallOkoWrapper::GetVmrList(CallOkoWrapper::GetServers().server);
    });
}

// The function owns a copy of the change, because a second sending may come when the caller's
// `info` no longer exists. The request is marked as having passwords although its own answer only
// reports a result, so a logout refuses it as well.
tagSDKERR Bookings::ChangeVmrInfo(const tagQvoChangeVmrInfo& info) {
    // After the change, the library asks for the list, whose answer contains passwords.
    constexpr bool kListFollows = true;
    // The change may be sent twice, because the result is the same.
    return m_answers.AskForList(
        CONFCTRL_E_EVT_CHANGE_VMR_INFO_RESULT, {.hasPasswords = kListFollows},
        [change = WipedRecord(info)] { return CallOkoWrapper::ChangeVmrInfo(*change); });
}

void Bookings::HandleLogout() {
    // This concerns the bookings, single, CTD or repeating, and both meeting room requests. Other
    // changes and cancellations do not set the mark, so a logout does not refuse them here.
    m_answers.Refuse(SDKERR_NOT_LOGGED_IN, [](const Request& request) { return request.hasPasswords; });
}

void Bookings::OnRecvGetVmrListResult(const OkoMsgData& msg) {
    if (!m_answers.Take(msg)) return;
    const auto* okoInfo = ListOf<tagCONFCTRL_S_VMR_INFO>(msg);
    // The list is dereferenced below as soon as this is 0, so ResultOf must give another value
    // when there is no list. A failure is reported to the UI without a list.
    const int result = ResultOf(msg, okoInfo);
    if (result) return MsgCenter::NotifyUI(UIMSG_NOTIFY_GET_VMR_LIST_RESULT, result);
    // The UI gets a converted record under shared ownership, so the notice does not depend on how
    // long the message lives.
    const std::shared_ptr<tagQvoVmrInfo> info = ToLocal(*okoInfo);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_GET_VMR_LIST_RESULT>(result, 0, info);
}

void Bookings::OnChangeVmrInfoResult(const OkoMsgData& msg) {
    if (!m_answers.Take(msg)) return;
    const int result = static_cast<int>(msg.param1);
    MsgCenter::NotifyUI(UIMSG_NOTIFY_CHANGE_VMR_INFO_RESULT, result);
    // A failed change ends with its notice. After a successful one the list is fetched anew, and
    // the UI gets it in a second notice through OnRecvGetVmrListResult.
    if (result) return;
    LOG(Info) << "get vmrlist by change";
    GetVmrList();
}
