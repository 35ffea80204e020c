// Results of creating, booking and querying conferences, and incoming calls.

#include "qvo_utils/public_util.h"
#include "told/ConflogicDataConvert.h"
#include "told/Told.h"
#include "util/DataConvert.h"
#include "util/OwnedRecord.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

using ResultMethod = void (IQvoConfMgrResultCallback::*)(tagSDKERR, const char*);

/// Reports a result if the application follows conferences.
void TellMgrResult(ResultMethod method, int result, const char* message,
                   std::source_location where = std::source_location::current()) {
    if (!HasConfCallbacks()) return;
    // The default argument `where` is evaluated at the call of TellMgrResult, so the line is
    // logged under OnCancelConfResult, for instance, and not under this helper.
    LOG_AT(where, Info) << "start, result: " << result;
    TellResult(method, result, message);
}

// A null record stays null, so the application can tell a result without a conference from a
// record with empty fields. The overload is picked by the record type: this one serves creating
// and booking, the next one the two history queries.
std::shared_ptr<const tagCreateConfResult> Convert(const tagQvoCreateConfResult* conf) {
    if (!conf) return nullptr;
    return ConflogicDataConvert::ConfLogicToQvoSDKCreateConfResult(*conf);
}

std::shared_ptr<const tagHistoryConfListInfo> Convert(const tagQvoHistoryConfList* list) {
    if (!list) return nullptr;
    return ConflogicDataConvert::ConfLogicToQvoSDKHistoryConfListInfo(*list);
}

}  // namespace

// ---- Creating and booking ----

void CallbackToQvosdkHelper::OnCreateConfResult(int result, const char* message,
                                                const tagQvoCreateConfResult* conf) {
    LOG(Info) << (conf ? "param not null OnCreateConfResult" : "param null OnCreateConfResult")
              << ", result:" << result << ", confId: " << (conf ? conf->confId : "");
    // The join state is set before the callbacks are looked at, because it has to be right even
    // when nobody listens. Result 0 gives JOIN_STATUS_IN_CONF; any other value puts it back to
    // JOIN_STATUS_NONE.
    GetTold().detail.joinStatus = result == 0 ? JOIN_STATUS_IN_CONF : JOIN_STATUS_NONE;
    if (HasConfCallbacks())
        TellResult(&IQvoConfMgrResultCallback::OnCreateConfResult, result, message, Convert(conf));
}

void CallbackToQvosdkHelper::OnBookConfResult(int result, const char* message,
                                              const tagQvoCreateConfResult* conf, bool isCtd) {
    if (!HasConfCallbacks()) return;
    LOG(Info) << "OnBookConfResult callback, result:" << result << ", isCtd:" << isCtd;
    // A booking is reported once: with isCtd through the private interface, otherwise through the
    // public one.
    if (isCtd) {
        TellResult(&IQvoPrivateConfMgrResultCallback::OnBookCtdConfResult, result, message, Convert(conf));
    } else {
        TellResult(&IQvoConfMgrResultCallback::OnBookConfResult, result, message, Convert(conf));
    }
}

void CallbackToQvosdkHelper::OnBookCycleConfResult(int result, const char* message,
                                                   const tagQvoCreateConfResult* conf) {
    if (!HasConfCallbacks()) return;
    LOG(Info) << "OnBookCycleConfResult callback, result:" << result;
    TellResult(&IQvoConfMgrResultCallback::OnBookCycleConfResult, result, message, Convert(conf));
}

void CallbackToQvosdkHelper::OnModifyConfResult(int result, const char* message) {
    // Six results, from here to OnCancelSubCycleConfResult, carry just a code and a text. Their
    // callbacks therefore fit ResultMethod, and TellMgrResult does the checking and logging for
    // them.
    TellMgrResult(&IQvoConfMgrResultCallback::OnModifyConfResult, result, message);
}
void CallbackToQvosdkHelper::OnModifyCycleConfResult(int result, const char* message) {
    TellMgrResult(&IQvoConfMgrResultCallback::OnModifyCycleConfResult, result, message);
}
void CallbackToQvosdkHelper::OnModifySubCycleConfResult(int result, const char* message) {
    TellMgrResult(&IQvoConfMgrResultCallback::OnModifySubCycleConfResult, result, message);
}
void CallbackToQvosdkHelper::OnCancelConfResult(int result, const char* message) {
    TellMgrResult(&IQvoConfMgrResultCallback::OnCancelConfResult, result, message);
}
void CallbackToQvosdkHelper::OnCancelCycleConfResult(int result, const char* message) {
    TellMgrResult(&IQvoConfMgrResultCallback::OnCancelCycleConfResult, result, message);
}
void CallbackToQvosdkHelper::OnCancelSubCycleConfResult(int result, const char* message) {
    TellMgrResult(&IQvoConfMgrResultCallback::OnCancelSubCycleConfResult, result, message);
}

void CallbackToQvosdkHelper::OnStartProjectionSuccess(const tagStartProjectionResult* info) {
    if (HasConfCallbacks()) Tell(&IQvoConfMgrResultCallback::OnStartProjectionSuccess, info);
}
void CallbackToQvosdkHelper::OnStartProjectionResult(int result, const char*,
                                                     const tagStartProjectionFailedInfo* info) {
    // The callback is OnStartProjectionFailed whatever `result` holds; success has its own method
    // above. The text that comes in is dropped, and the application gets an empty one with the
    // code and the record.
    if (HasConfCallbacks()) TellResult(&IQvoConfMgrResultCallback::OnStartProjectionFailed, result, "", info);
}

// ---- Calls ----

void CallbackToQvosdkHelper::OnConfIncommingNotify(int result, const char* message,
                                                   const tagConfIncommingInfo* info) {
    if (!HasConfCallbacks()) return;
    if (!info) return LOG(Error) << "confIncommingInfo is nullptr";
    LOG(Info) << "OnConfIncommingNotify result:" << result << "vmrConfId: [" << info->vmrConfId << "]";
    // A failed call resets the join state and returns before SaveConfIncommingInfo, so meetingInfo
    // keeps what it held before.
    if (result != 0) {
        GetTold().detail.joinStatus = JOIN_STATUS_NONE;
        return TellResult(&IQvoConfMgrNotifyCallback::OnConfIncommingFailed, result, message);
    }
    // Saved before the application is told, so that meetingInfo already describes this call when
    // the application answers it. HandleRejectConf later takes the conference id from there.
    SaveConfIncommingInfo(*info);
    Tell(&IQvoConfMgrNotifyCallback::OnConfIncommingNotify, info);
}

void CallbackToQvosdkHelper::SaveConfIncommingInfo(const tagConfIncommingInfo& info) {
    LOG(Info) << "SaveConfIncommingInfo";
    tagMeetingInfo& meeting = GetTold().meetingInfo;
    COPY_FIELDS(meeting, info, confId, confServerType, isP2PConf);
    // The subject has another name in each record, so COPY_FIELDS, which uses one name for both
    // sides, can't copy it.
    CopyText(meeting.confSubject, info.subject);
    meeting.mediaType = info.isVideoConf;
}

void CallbackToQvosdkHelper::OnAcceptConfResult(int result, const char* message, uint32_t withVideo) {
    LOG(Info) << "OnAcceptConfResult, result:" << result;
    // Only success changes the join state here; a failed answer leaves it as it was, unlike in
    // OnCreateConfResult. It is set before the check for callbacks, so it holds without a
    // listening application too.
    if (result == 0) GetTold().detail.joinStatus = JOIN_STATUS_IN_CONF;
    if (!HasConfCallbacks()) return;
    const tagAcceptConfResultInfo info{withVideo != 0};
    TellResult(&IQvoConfMgrResultCallback::OnAcceptConfResult, result, message, &info);
}

void CallbackToQvosdkHelper::HandleRejectConf(int result, const char* message, uint32_t isP2P) {
    // A copy is needed, not a pointer into meetingInfo: ClearConfCache runs before the id is used
    // in the end record below.
    const std::string confId = GetTold().meetingInfo.confId;  // of the call
    ClearConfCache();
    if (!HasConfCallbacks() || !HasPrivateConfMgrCallbacks()) return;
    LOG(Info) << "OnRejectConfResult start";
    // The application is told in this order: the result of rejecting, then for a P2P call its
    // record, then the end of the conference.
    TellResult(&IQvoConfMgrResultCallback::OnRejectConfResult, result, message);
    if (isP2P) TellP2PRecord(SDKERR_INVITATION_REJECTED, message);
    tagConfEndInfo end{};
    end.isP2PConf = isP2P;
    CopyText(end.endText, "user reject");
    CopyText(end.confId, confId);
    Tell(&IQvoConfMgrNotifyCallback::OnConfEndedNotify, SDKERR_INVITATION_REJECTED, message, &end);
}

/// Reports a call that came while the user was busy. P2PConfRecord has no record of it.
void CallbackToQvosdkHelper::HandleAutoRejectConf(const tagQvoConfIncomingInfo& call, const char* message) {
    tagP2PConfRecordInfo record{};
    CopyText(record.calleeInfo.uuid, call.calleeUuid);
    COPY_FIELDS(record.callerInfo, call, thirdAccount, name, number, aliasCN, aliasEN, extendedField, uuid,
                corpId);
    record.isVideoConf = IsVideoMediaType(call.mediaType);
    // The call was never taken up, so it starts and ends at the same moment: all four times get
    // callTime, and the duration comes out as 0.
    record.startTime = record.endTime = record.startTimeStamp = record.endTimeStamp =
        static_cast<int64_t>(call.callTime);
    // Number, name and account identify a person, so they go through FilterSensitiveWord before
    // they are logged.
    const auto hidden = [](const char* text) { return commonutil::PublicUtil::FilterSensitiveWord(text); };
    LOG(Info) << "callerInfo.number: " << hidden(record.callerInfo.number)
              << ", callerInfo.name: " << hidden(record.callerInfo.name)
              << ", callerInfo.thirdAccount: " << hidden(record.callerInfo.thirdAccount)
              << ", startTimeStamp: " << record.startTimeStamp;
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnP2PConfRecordNotify, SDKERR_INVITATION_REJECTED, message,
         &record);
}

// ---- The list of conferences ----

/// The list is also kept for an application that asks for it later.
void CallbackToQvosdkHelper::OnConfListInfoChanged(const tagQvoConfList* list) {
    LOG(Info) << "OnConfListInfoChanged start";
    /// The items point to arrays that `owner` owns.
    struct Content {
        // The items are wiped before the vector frees their memory. explicit_bzero is used because
        // a plain memset on memory about to be freed may be optimised away.
        ~Content() {
            for (tagConfListItem& item : items) explicit_bzero(static_cast<void*>(&item), sizeof item);
        }
        // Declared before `items` and so destroyed after them: the arrays outlive the items that
        // point to them.
        OwnedRecord<tagConfListInfo> owner;
        std::vector<tagConfListItem> items;
    };
    auto content = std::make_shared<Content>();
    if (list) content->owner = ConflogicDataConvert::ConfLogicToQvoSDKConfListResult(*list);
    content->items.assign(content->owner->confListItem,
                          content->owner->confListItem + content->owner->confListSize);
    // The aliasing constructor of shared_ptr points at `items` but counts references to the whole
    // Content, so the arrays live as long as anyone holds the list. A new list replaces the
    // pointer and leaves the old vector alone, so callers of GetConfListInfo can go on reading
    // theirs.
    GetTold().confList = {content, &content->items};
    if (HasConfCallbacks()) Tell(&IQvoConfMgrNotifyCallback::OnConfListInfoChanged, content->owner.Share());
}

CallbackToQvosdkHelper::List<tagConfListItem> CallbackToQvosdkHelper::GetConfListInfo() {
    return GetTold().confList;
}
void CallbackToQvosdkHelper::ClearConfListInfo() {
    // An empty list rather than a null pointer: GetConfBaseInfo dereferences confList without a
    // test.
    GetTold().confList = std::make_shared<const std::vector<tagConfListItem>>();
}

int CallbackToQvosdkHelper::GetConfBaseInfo(const char* confId, tagConfBaseInfo* out) {
    // The first item with this id is copied and gives 0. Without a match, `out` is left untouched
    // and the result is 1.
    for (const tagConfListItem& conf : *GetTold().confList) {
        if (copying::TextOf(conf.confId) != copying::TextOf(confId)) continue;
        *out = conf;
        // The assignment above also copied the pointer. It is cleared together with the count
        // because the array can be freed once another list arrives, while `out` belongs to the
        // caller.
        out->subConfInfo = nullptr;  // the list owns this array
        out->numOfSubConf = 0;
        return 0;
    }
    return 1;
}

// ---- Results of queries ----

void CallbackToQvosdkHelper::OnQueryBasicConfInfoResult(int result, const char* message,
                                                        const tagQvoBasicConfInfo* info) {
    LOG(Info) << "OnQueryBasicConfInfoResult";
    if (!HasPrivateConfMgrCallbacks()) return;
    const OwnedRecord<tagBasicConfInfo> basic;
    // Unlike with Convert, a null info doesn't lead to a null record: `basic` is shared in its
    // default state. The const applies to the owner, not to the record it holds, which is filled
    // in here.
    if (info) ConflogicDataConvert::ConfLogicToQvoSDKBasicConfInfo(*info, *basic);
    TellResult(&IQvoPrivateConfMgrResultCallback::OnQueryBasicConfInfoResult, result, message, basic.Share());
}

void CallbackToQvosdkHelper::OnQueryNonceByTypeResult(int result, tagNonceType type, const char* nonce,
                                                      const char* extra) {
    LOG(Info) << "OnQueryNonceByTypeResult in";
    if (!HasPrivateConfMgrCallbacks()) return;
    // Here the type stands between the code and the text, an order TellResult doesn't offer, so
    // the int is converted with GetGlobalErrorCode by hand and Tell is used.
    Tell(&IQvoPrivateConfMgrResultCallback::OnQueryNonceByTypeResult,
         commonutil::CommonUtil::GetGlobalErrorCode(result), type, nonce, extra);
}

void CallbackToQvosdkHelper::OnQueryHistoryConflistResult(int result, const char* message,
                                                          const tagQvoHistoryConfList* list) {
    LOG(Info) << "OnQueryHistoryConflistResult";
    if (!HasPrivateConfMgrCallbacks()) return;
    TellResult(&IQvoPrivateConfMgrResultCallback::OnQueryHistoryConflistResult, result, message,
               Convert(list));
}

void CallbackToQvosdkHelper::OnQueryLocalHistoryConflistResult(int result, const char* message,
                                                               const tagQvoHistoryConfList* list) {
    LOG(Info) << "OnQueryLocalHistoryConflistResult";
    if (!HasPrivateConfMgrCallbacks()) return;
    TellResult(&IQvoPrivateConfMgrResultCallback::OnQueryLocalHistoryConflistResult, result, message,
               Convert(list));
}

void CallbackToQvosdkHelper::OnQueryHistoryConfRecordFileResult(int result, const char* message,
                                                                const char* fileUrl) {
    LOG(Info) << "OnQueryHistoryConfRecordFileResult";
    if (!HasPrivateConfMgrCallbacks()) return;
    TellResult(&IQvoPrivateConfMgrResultCallback::OnQueryHistoryConfRecordFileResult, result, message,
               fileUrl);
}

void CallbackToQvosdkHelper::OnQueryHistoryConfAttendeeResult(int result, const char* confId,
                                                              const tagQvoHistoryConfAttendeeList* list) {
    LOG(Info) << "CallbackToQvosdkHelper::OnQueryHistoryConfAttendeeResult";
    if (!HasPrivateConfMgrCallbacks()) return;
    std::shared_ptr<const tagHistoryConfAttendeeResult> attendees;
    if (list) attendees = ConflogicDataConvert::ConfLogicToQvoSDKHistoryConfAttendeeResult(*list);
    // The conference id takes the place of the text, so that the application can match the answer
    // to its query.
    TellResult(&IQvoPrivateConfMgrResultCallback::OnQueryHistoryConfAttendeeResult, result, confId,
               attendees);
}

void CallbackToQvosdkHelper::OnRequestVerifycodeResult(int result, const char* message) {
    if (!HasConfCallbacks() || !HasPrivateConfMgrCallbacks()) return;
    LOG(Info) << "OnRequestVerifycodeResult callback, result:" << result;
    TellResult(&IQvoPrivateConfMgrResultCallback::OnRequestVerifycodeResult, result, message);
}

void CallbackToQvosdkHelper::OnCheckNeedSliderAuthResult(int result, const char* message,
                                                         const tagQvoSliderInfo* slider) {
    if (!HasConfCallbacks() || !HasPrivateConfMgrCallbacks()) return;
    // Reads the flag and resets it in one step, so it counts for a single answer. If it was set,
    // this answer goes to OnCheckNeedSliderAuthResultForAnonymous, and the next one to the plain
    // callback unless the flag is set again.
    const bool isAnonymous = std::exchange(GetAsked().isAnonymousSliderCheck, false);
    LOG(Info) << "OnCheckNeedSliderAuthResult callback:";
    tagSliderInfo info{};
    if (slider) {
        LOG(Info) << "m_isAnonymousCheckSlider: " << isAnonymous;
        COPY_FIELDS(info, *slider, shadowImagePath, sliderImagePath, pointY);
    }
    // Null is passed on as null: the zeroed `info` is not handed over as if slider data had come.
    TellResult(isAnonymous ? &IQvoPrivateConfMgrResultCallback::OnCheckNeedSliderAuthResultForAnonymous
                           : &IQvoPrivateConfMgrResultCallback::OnCheckNeedSliderAuthResult,
               result, message, slider ? &info : nullptr);
}

}  // namespace qvoconflogic
