// Features of a conference that have notifications of their own.

#include "oko_confctrl/event_payloads.h"
#include "people/ConfInfoRecord.h"
#include "qvo/private_records.h"
#include "telemetry/UtEventNotify.h"
#include "told/ConfEventNotifier.h"
#include "told/ConflogicDataConvert.h"
#include "told/Told.h"
#include "util/OwnedRecord.h"
#include "util/WebAddress.h"

using namespace QVOSDK;

namespace qvoconflogic {
// ---- The picture that the host has composed for all participants ----

void TellCustomMultiPic() {
    // Keeps the record and the list that it points to in one allocation, so that they live equally
    // long.
    struct Content {
        QvoListImpl<tagCustomMultiPicItemInfo> items;
        CustomMultiPicInfo info;
    };
    NoteIfMissed();
    const Told& told = GetTold();
    const auto content = std::make_shared<Content>(Content{{}, told.customMultiPic});
    // The items are copied into a vector of their own. Later changes in Told do not reach a report
    // that is already on its way.
    content->items.append(
        std::make_shared<const std::vector<tagCustomMultiPicItemInfo>>(told.customMultiPicItems));
    // Set only now that the content is in its final place. A pointer set before make_shared would
    // point into the temporary object.
    content->info.picInfoList = &content->items;
    // This shared pointer points to the record but owns the whole content, so the list exists as
    // long as anybody holds the record.
    Tell(&IQvoConfStateNotifyCallback::OnCustomMultiPicChanged,
         std::shared_ptr<const CustomMultiPicInfo>(content, &content->info));
}

// The application is told as well and receives a picture without items.
void ResetCustomMultiPic() {
    GetTold().customMultiPic = {};
    GetTold().customMultiPicItems.clear();
    TellCustomMultiPic();
}

void CallbackToQvosdkHelper::OnCustomMultiPicChanged(const tagQvoCustomMultiPicInfo* info,
                                                     uint32_t /*isMultiPicMode*/) {
    LOG(Info) << "start";
    Told& told = GetTold();
    // Everything is cleared first, so nothing of the previous picture remains. If info is null,
    // the empty picture is what gets reported.
    told.customMultiPic = {};
    told.customMultiPicItems.clear();
    if (info) {
        COPY_FIELDS(told.customMultiPic, *info, totalWidth, totalHeight, picNum, picMode, activeIndex,
                    imageType, isChairViewMultiPic, operatorName);
        // The number comes from the sender and is limited to the entries that the array really
        // has.
        const size_t count = std::min<size_t>(info->picNum, std::size(info->picInfos));
        for (size_t i = 0; i < count; ++i) {
            COPY_FIELDS(told.customMultiPicItems.emplace_back(), info->picInfos[i], picIndex, left, top,
                        width, height, isSharing, userId);
        }
    }
    TellCustomMultiPic();
    // Cleared by each notification, including one without a picture, since Told is now up to date.
    told.needUpdateCustomMultiPic = false;
}

void CallbackToQvosdkHelper::SetConfModeType(uint32_t mode) {
    // Only stored. Nothing is reported to the application.
    GetTold().Status().confModeType = mode;
}

bool CallbackToQvosdkHelper::NeedUpdateCustomMultiPic() {
    return GetTold().needUpdateCustomMultiPic;
}

void CallbackToQvosdkHelper::GetCustomMultiInfo(CustomMultiPicInfo* info) {
    const Told& told = GetTold();
    // The list belongs to the caller. Copying the whole record below overwrites the pointer to it,
    // so it is saved here and put back afterwards.
    QvoList<tagCustomMultiPicItemInfo>* items = info->picInfoList;
    *info = told.customMultiPic;
    info->picInfoList = items;
    // Without a list the caller still gets the other fields.
    if (!items) return LOG(Warn) << "GetConfCustomMultiPic fail, picInfoList empty";
    // Adds to the list and does not clear it, so a caller who reuses a list has to empty it first.
    items->append(std::make_shared<const std::vector<tagCustomMultiPicItemInfo>>(told.customMultiPicItems));
}

// ---- The picture that the server has composed ----

void CallbackToQvosdkHelper::OnServerMultiPicChanged(const tagServerMultiPicInfo* info) {
    if (!info) return LOG(Warn) << "serverMultiPicInfo is null ";
    Told& told = GetTold();
    LOG(Info) << "multiPicState: " << told.serverMultiPic.multiPicState << " vasType: " << info->vasType
              << " shareType: " << info->shareType;
    // Has to be compared before the next line overwrites the kept record.
    const bool isStateNew = told.serverMultiPic.multiPicState != info->multiPicState;
    told.serverMultiPic = *info;
    told.heard.views.hasServerMultiPic = false;
    NoteIfMissed();
    if (isStateNew) {
        // State 0 means that there is no composed picture any more, so the video information that
        // belongs to it is emptied.
        if (info->multiPicState == 0) SetServerMultiPicVideoInfo({});
        UtEventNotify::AddUtEventServerMultipicState(info->multiPicState, info->participantId);
    }
    // Reported even if the state is the same, because other fields of the record may have changed.
    Tell(&IQvoConfStateNotifyCallback::OnServerMultiPicChanged, info);
}

// Copies the last record that OnServerMultiPicChanged has kept. `info` must not be null.
void CallbackToQvosdkHelper::GetServerMultiPictureInfo(tagServerMultiPicInfo* info) {
    *info = GetTold().serverMultiPic;
}

// ---- States that are also kept if no callback object is registered ----

void CallbackToQvosdkHelper::OnConfCtrlStateNotify(uint32_t state) {
    GetTold().confCtrlState = state;
    Tell(&IQvoConfStateNotifyCallback::OnConfCtrlStateNotify, state);
}

void CallbackToQvosdkHelper::OnSupportSecondaryDialingNotify(uint32_t isSupport) {
    GetTold().supportSecondaryDialing = isSupport;
    Tell(&IQvoConfStateNotifyCallback::OnSupportSecondaryDialingNotify, isSupport);
}

/// Keeps a value that each connection reports again. Returns whether the application knows another one.
static bool KeepAndCompare(uint32_t ConfStatus::*field, uint32_t value) {
    Told& told = GetTold();
    // If a separate record of what the application has heard exists, that one is compared,
    // otherwise the kept status. Example: the application has heard 1, and a missed report changed
    // the status to 0. When 1 arrives, it equals what was heard and need not be reported. This
    // must be read before KeepReported stores the new value.
    const uint32_t known = told.heard.status ? (*told.heard.status).*field : told.Status().*field;
    told.KeepReported(field, value);
    NoteIfMissed();
    return known != value;
}

void CallbackToQvosdkHelper::OnIntelligentAssistantStateChanged(tagIntelligentAssistantState state) {
    // A value that is reported again after a reconnection ends here if the application already
    // knows it.
    if (!KeepAndCompare(&ConfStatus::intelligentAssistantState, state)) return;
    Tell(&IQvoConfStateNotifyCallback::OnIntelligentAssistantStateNotify, state);
}

void CallbackToQvosdkHelper::OnQuestionAnswerModeChanged(tagQuestionAnswerMode mode) {
    if (!KeepAndCompare(&ConfStatus::questionAnswerMode, mode)) return;
    Tell(&IQvoConfStateNotifyCallback::OnQuestionAnswerModeChangedNotify, mode);
}

void CallbackToQvosdkHelper::OnVirtualHumanDriveStateChanged(uint32_t isDrive) {
    // Not compared with the previous value, so a repeated state is also reported again.
    GetTold().virtualHumanDriveState = isDrive;
    Tell(&IQvoConfStateNotifyCallback::OnVirtualHumanDriveStateChanged, isDrive);
}

void CallbackToQvosdkHelper::OnCommercialStatusChanged(int status) {
    LOG(Info) << "OnCommercialStatusChanged status:" << status;
    // Each status other than 0 counts as true, also a negative one.
    GetTold().commercialStatus = status != 0;  // also kept for an application that asks or registers later
    if (HasConfCallbacks())
        Tell(&IQvoConfStateNotifyCallback::OnCommercialStatusChanged, GetTold().commercialStatus);
}

void CallbackToQvosdkHelper::OnSensitiveWordChanged(std::vector<tagSensitiveWordInfo> words) {
    LOG(Info) << "sensitive word changed. size=" << words.size();
    Told& told = GetTold();
    // Remembers that there were words before they are replaced below. The |= keeps an earlier
    // true: if three words are followed by two empty lists, the second one finds nothing stored,
    // but the flag stays set.
    told.heard.hasSensitiveWords |= !told.sensitiveWords->empty();
    told.sensitiveWords.Replace(std::move(words));
    if (told.sensitiveWords->empty()) return;  // their end is reported in the next conference
    // Shares the list that has just been stored, so it has to come after Replace.
    Tell(&IQvoConfStateNotifyCallback::OnSensitiveWordChanged,
         SharedList<tagSensitiveWordList>(GetSensitiveWordInfo()));
}

CallbackToQvosdkHelper::List<tagSensitiveWordInfo> CallbackToQvosdkHelper::GetSensitiveWordInfo() {
    return GetTold().sensitiveWords.Share();
}

// ---- Notices ----

void CallbackToQvosdkHelper::OnExtendConfNotify(const tagCONFCTRL_S_EXTEND_CONF_NOTIFY* info) {
    if (!info) return;
    // A participant in the audience gets no notice of the end or extension. It is only logged.
    if (GetTold().selfConfRole == CONF_ROLE_AUDIENCE) return LOG(Info) << "audience no need to notify";
    tagConfEndNotifyInfo end{};
    COPY_FIELDS(end, *info, uiReturnCode, finalEndTime, serverCurrentTime);
    Tell(&IQvoPrivateConfCtrlNotifyCallback::OnExtendConfNotify, &end);
}

void CallbackToQvosdkHelper::OnVoteInfoNotify(const tagQvoVoteInfo* info) {
    if (!info) return;
    LOG(Info) << "OnVoteInfoNotify in";
    tagVoteInfo vote{};
    COPY_FIELDS(vote, *info, voteStatus, voteType);
    // The address is not copied with the other fields, because it has to pass through
    // WebAddressOnly first.
    CopyText(vote.voteUrl, WebAddressOnly(copying::TextOf(info->voteUrl)));
    // Read by EndVote, which reports an end only for a vote that is open. Status 0 closes it.
    GetTold().isVoteOpen = vote.voteStatus != 0;
    Tell(&IQvoPrivateConfStateNotifyCallback::OnVoteInfoNotify, &vote);
}

void CallbackToQvosdkHelper::EndVote() {
    // The exchange makes a second call do nothing, so an open vote is ended only once. If the last
    // status was already 0, nothing is sent either.
    if (!std::exchange(GetTold().isVoteOpen, false)) return;
    // A zeroed record has status 0, the same value by which OnVoteInfoNotify recognizes a closed
    // vote.
    const tagVoteInfo none{};
    Tell(&IQvoPrivateConfStateNotifyCallback::OnVoteInfoNotify, &none);
}

void CallbackToQvosdkHelper::OnRecordWhenEndConfNotify(const tagQvoRecordWhenEndInfo* info) {
    // Without a record there is nothing to report, so the application is not called.
    if (!info) return;
    tagRecordWhenEndInfo record{};
    COPY_FIELDS(record, *info, haveRecord, recordType, isChairMan, isCreator, hasCreator, creator);
    Tell(&IQvoConfCtrlNotifyCallback::OnRecordWhenEndConfNotify, &record);
}

void CallbackToQvosdkHelper::OnRecvMsgFromControllerNotify(const std::string& message) {
    if (!Callback<IQvoConfYelResultCallback>().Get()) return;
    Tell(&IQvoConfYelNotifyCallback::OnRecvMsgFromControllerNotify, message);
}

void CallbackToQvosdkHelper::OnImageAuditResultNotify(const tagCONFCTRL_S_IMAGE_AUDIT_RESULT* info) {
    if (!HasConfCallbacks() || !info) return;
    tagConfServiceAuditTaskResult task{};
    COPY_FIELDS(task, *info, code, fileId, auditResult, operation);
    Tell(&IQvoConfMgrNotifyCallback::OnAuditTaskNotify, &task);
}

void CallbackToQvosdkHelper::OnUploadKeyLogNotify(const tagQvoUploadKeyLogInfo* info) {
    LOG(Info) << "OnUploadKeyLogNotify ";
    if (!info || !HasPrivateConfMgrCallbacks()) return;
    tagUploadKeyLogInfo upload{};
    COPY_FIELDS(upload, *info, value, text1, text2, text3, text4, text5);
    Tell(&IQvoPrivateConfMgrNotifyCallback::OnUploadKeyLogNotify, &upload);
}

/// The application is not told of a failed authentication. Whether it should be is not decided.
void CallbackToQvosdkHelper::OnWebsocketAuthFail(uint32_t wsType) {
    LOG(Warn) << "OnWebsocketAuthFail (1:MGMT,2:CTRL) m_wsType = " << wsType;
}

/// Only a user who may chat with all participants can have missed messages.
void CallbackToQvosdkHelper::OnReQueryChatMessageNotify() {
    constexpr uint32_t kChatForEverybody = 1;
    const Told& told = GetTold();
    // The permission is kept separately for the waiting room, the meeting and the breakout room.
    // One of them is enough: 0, 1, 0, 0 leads to a notice, but 2, 0, 0, 0 does not.
    const uint32_t types[] = {told.waitingRoomDynamic.imType, told.waitingRoom.imType,
                              told.meetingInfo.imType, told.breakoutImType};
    if (!std::ranges::count(types, kChatForEverybody)) return;
    Tell(&IQvoConfCtrlNotifyCallback::OnReQueryChatMessageNotify);
}

// ---- Recording in the cloud, and live streams ----

void CallbackToQvosdkHelper::OnConfCloudRecordErrorNotify(uint32_t error) {
    constexpr int32_t kErrorNotice = 9;
    LOG(Info) << "in " << error;
    const MeetingIdentity meeting = CurrentOrLastMeeting();
    // Recorded as failed in each case. The error itself goes along as the last value.
    UtEventNotify::AddUtEventCloudRecord(SDKERR_FAILED, meeting.confId, meeting.confServerType, kErrorNotice,
                                         error);
    Tell(&IQvoConfStateNotifyCallback::OnConfCloudRecordErrorNotify, error, "");
}

void CallbackToQvosdkHelper::OnOperateCloudRecordResult(int result, uint32_t cloudRecordType) {
    LOG(Info) << "OnOperateCloudRecordResult in";
    // Without a callback object for results, ConfEventNotifier is not told either.
    if (!Callback<IQvoConfCtrlResultCallback>().Get()) return;
    TellResult(&IQvoConfCtrlResultCallback::OnOperateCloudRecordResult, result, "", cloudRecordType);
    // The application gets the type as it is, while the notifier only learns whether it is 0.
    ConfEventNotifier::NotifyCloudRecordResult(result, cloudRecordType == 0);
}

void CallbackToQvosdkHelper::OnOperateCloudLiveResult(int result, uint32_t type) {
    LOG(Info) << "OnOperateCloudLiveResult in";
    if (!Callback<IQvoConfCtrlResultCallback>().Get()) return;
    // Only type 1 counts as true, here and for the notifier. Any other type, such as 0 or 2, is
    // passed on as false.
    TellResult(&IQvoConfCtrlResultCallback::OnOperateCloudLiveResult, result, "", type == 1);
    ConfEventNotifier::NotifyLiveStream(result, type == 1);
}

}  // namespace qvoconflogic
