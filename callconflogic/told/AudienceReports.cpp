// Reports about the audience of a webinar and about participants in the waiting room.

#include <bitset>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "people/People.h"
#include "people/SortedContainer.h"
#include "qvo/notifications.h"
#include "told/ConflogicDataConvert.h"
#include "told/PersonRecords.h"
#include "util/DataConvert.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

/// The numbers of the capabilities that a client has.
using Capabilities = std::bitset<1024>;

// Turns the list of numbers in the text into one flag for each number, so that the functions below
// test a capability by its position. There is room for the positions 0 to 1023.
Capabilities CapabilitiesOf(const char* text) {
    Capabilities capabilities;
    ParseIndexListToFlags(text, capabilities);
    return capabilities;
}

}  // namespace

// Copies a member of the audience into the application's record and returns whether a copied value
// differs. The role, the media type and isSpeaking are set without a comparison, so a member who
// merely begins to speak does not make this return true.
bool TakeParticipant(tagAttendeeInfo& told, const tagQvoAudienceInfo& member) {
    told.role = CONF_ROLE_AUDIENCE;
    told.confMediaType = 1;
    told.isSpeaking = std::ranges::count(*GetTold().speakers, member.userId, &tagConfSpeaker::userId) != 0;
    const Capabilities capabilities = CapabilitiesOf(member.clientCapabilities);
    // The three results are kept in variables of their own. If the calls stood in the returned
    // expression, || would stop at the first change and leave the later fields old.
    const bool isProfileNew =
        TAKE_FIELDS(told, member, name, aliasCN, aliasEN, number, extendedField, realNameAccount, isMute,
                    isHandup, isSelf, state, isAnonymous, userId, orgId, accountId, userUuid, thirdAccount,
                    userAgent, speakable, audioState);
    const bool isDeviceNew =
        Any(Take(told.clientDeviceType, ConvertClientDeviceTypeToQvoSDK(member.clientDeviceType)),
            Take(told.cameraState, IsCameraSeen(member)));
    // The index is the capability's number in the client's list: a list with 17 in it sets
    // hasWaitingRoomChatCapability.
    const bool isCapabilityNew = Any(
        Take(told.canBeSetAsCohost, capabilities[1]), Take(told.hasInviteShareCapability, capabilities[2]),
        Take(told.hasMoveWaitRoomCapability, capabilities[4]),
        Take(told.hasPrivateChatCapability, capabilities[7]),
        Take(told.hasLocalRecordCapability, capabilities[8]),
        Take(told.hasInviteOpenMicCapability, capabilities[10]),
        Take(told.hasInviteOpenCamCapability, capabilities[11]), Take(told.capability12, capabilities[12]),
        Take(told.hasRequestAnnotationCapability, capabilities[14]),
        Take(told.hasWaitingRoomChatCapability, capabilities[17]),
        Take(told.hasCIMCapability, capabilities[23]),
        Take(told.hasModifyCustomInfoInConfCapability, capabilities[40]));
    return isProfileNew || isDeviceNew || isCapabilityNew;
}

// Works like the function above, but with fewer fields. The device type is copied without
// conversion, and speaking, camera and the other capabilities are not touched.
bool TakeParticipant(tagAttendeeInfo& told, const tagQvoWaitingInfo& participant) {
    told.role = CONF_ROLE_WAITING;
    told.confMediaType = 1;
    const Capabilities capabilities = CapabilitiesOf(participant.clientCapabilities);
    const bool isProfileNew = TAKE_FIELDS(
        told, participant, name, aliasCN, aliasEN, isAnonymous, clientDeviceType, userId, orgId, accountId,
        userUuid, thirdAccount, number, waitingState, isHandup, userAgent, extendedField, realNameAccount);
    const bool isCapabilityNew = Any(Take(told.hasWaitingRoomChatCapability, capabilities[17]),
                                     Take(told.hasCIMCapability, capabilities[23]),
                                     Take(told.hasModifyCustomInfoInConfCapability, capabilities[40]));
    return isProfileNew || isCapabilityNew;
}

// The lists are also brought up to date when the application asks for them, like that of the attendees. So
// they are right while no callback object needs them, and tell who speaks now.

static void RefreshAudience() {
    Told& told = GetTold();
    const SortAudienceMap& audience = MemberLists::Get().audience;
    const auto take = [](tagAttendeeInfo& item, const tagQvoAudienceInfo& member) {
        return TakeParticipant(item, member);
    };
    // The mark is added to, not overwritten, because a refresh uses up the difference. If
    // GetAudienceList takes over a new member first, the refresh before the next report finds
    // nothing new, and only the mark still leads to the callback.
    told.isAudienceToTell |= told.audience.Follow(audience, audience.InOrder(), take);
}

static void RefreshWaitingList() {
    Told& told = GetTold();
    const SortWaitingMap& waiting = MemberLists::Get().waiting;
    const auto take = [](tagAttendeeInfo& item, const tagQvoWaitingInfo& participant) {
        return TakeParticipant(item, participant);
    };
    told.isWaitingListToTell |= told.waitingList.Follow(waiting, waiting.InOrder(), take);
}

bool TellChangedAudience() {
    // Returns before the refresh and before any mark is cleared, so a change stays due until there
    // is a callback object.
    if (!HasConfCallbacks()) return false;
    Told& told = GetTold();
    RefreshAudience();
    // Taken before the condition, which would skip it whenever the list has changed. With this
    // mark the list is reported even if it is the same as before.
    const bool wasHeard = TakeMark(told.heard.hasAudience);
    if (!std::exchange(told.isAudienceToTell, false) && !wasHeard) return false;
    LOG(Info) << "audience list changed, size:" << told.audience->size();
    Tell(&IQvoConfStateNotifyCallback::OnAudienceListChanged,
         SharedList<tagAttendeeList>(told.audience.Share()));
    return true;
}

bool TellAudienceList() {
    GetTold().isAudienceCounted = true;
    // The views are brought up to date before the list is reported, and also when there is no
    // callback object. The returned value speaks of the report alone.
    LeaveMajorViewIfGone();
    UpdateViews();
    return TellChangedAudience();
}

bool TellWaitingList() {
    if (!HasConfCallbacks()) {
        // Unlike the audience, the waiting list has this extra step when nobody can be told. The
        // list itself is not refreshed then.
        KeepWhatWasKnown();
        return false;
    }
    Told& told = GetTold();
    RefreshWaitingList();
    const bool wasHeard = TakeMark(told.heard.hasWaiting);
    if (!std::exchange(told.isWaitingListToTell, false) && !wasHeard) return false;
    LOG(Info) << "waiting list changed, size:" << told.waitingList->size();
    Tell(&IQvoConfStateNotifyCallback::OnWaitingListChanged,
         SharedList<tagAttendeeList>(told.waitingList.Share()));
    return true;
}

/// Reports the whole list to an application that takes numbered notifications, and returns whether there is
/// one. If the last list has been reported, its memory is used again, because new memory takes far longer
/// than copying.
template <uint32_t msgId, class Record>
static bool NotifyList(const std::vector<const Record*>& participants,
                       std::shared_ptr<std::vector<Record>>& records) {
    const bool hasReceiver = UIDispatcher::GetInstance().HasNotifyReceiver();
    // The count is 0 before the first list and above 1 while an earlier notification still holds
    // the records. A new vector is made in both cases, so that records in use are not overwritten.
    // An empty list also gets a new one, which lets go of the memory of a long list.
    if (participants.empty() || records.use_count() != 1) records = std::make_shared<std::vector<Record>>();
    records->clear();
    if (hasReceiver) {
        // An eighth is added so that a growing list does not need new memory each time: 800
        // participants reserve 900 places, and the next 100 fit in.
        if (records->capacity() < participants.size())
            records->reserve(participants.size() + participants.size() / 8);
        for (const Record* participant : participants) records->push_back(*participant);
    }
    // The pointer leads to the first record but shares ownership of the whole vector. As long as a
    // receiver keeps it, use_count above is more than 1. The number of records is passed
    // separately, since the pointer does not tell it.
    MsgCenter::NotifyUI<msgId>(static_cast<int>(participants.size()), 0,
                               std::shared_ptr<Record>(records, records->data()));
    return hasReceiver;
}

bool NotifyAudience() {
    const bool isNotified = NotifyList<UIMSG_NOTIFY_AUDIENCELIST_UPDATE>(
        MemberLists::Get().audience.InOrder(), GetTold().notifiedAudience);
    // The callback report stands on the left so that it is made even if the notification has
    // already been sent.
    return TellAudienceList() || isNotified;
}

bool NotifyWaitingList() {
    const bool isNotified = NotifyList<UIMSG_NOTIFY_WAITINGLIST_UPDATE>(MemberLists::Get().waiting.InOrder(),
                                                                        GetTold().notifiedWaitingList);
    return TellWaitingList() || isNotified;
}

void CallbackToQvosdkHelper::OnAudienceListChanged() {
    Told& told = GetTold();
    told.isAudienceCounted = true;
    // Only asks for a report. The pause depends on the present size of the audience, so it is
    // worked out anew for each request.
    told.audienceReports.Notify(ConfNotifyRegulator::PauseAfterList(MemberLists::Get().audience.Size()));
}

void CallbackToQvosdkHelper::OnCameraInAudienceChanged(uint32_t userId) {
    // Checked first, so that a user outside the audience neither touches an entry nor causes a
    // report.
    if (!MemberLists::Get().audience.Find(userId)) return;
    GetTold().audience.Touch(userId);
    OnAudienceListChanged();
}

void CallbackToQvosdkHelper::OnWaitingListChanged() {
    GetTold().waitingListReports.Notify(
        ConfNotifyRegulator::PauseAfterList(MemberLists::Get().waiting.Size()));
}

CallbackToQvosdkHelper::List<tagAttendeeInfo> CallbackToQvosdkHelper::GetAudienceList() {
    RefreshAudience();
    return GetTold().audience.Share();
}
CallbackToQvosdkHelper::List<tagAttendeeInfo> CallbackToQvosdkHelper::GetWaitingList() {
    RefreshWaitingList();
    return GetTold().waitingList.Share();
}

// ---- Sizes ----

void CallbackToQvosdkHelper::OnAudienceInfoSizeChanged(const tagQvoAudienceSizeInfo* sizes) {
    if (!sizes) return;
    LOG(Info) << "OnAudienceInfoSizeChanged in";
    tagShowAudienceSizeInfo& told = GetTold().audienceSizes;
    // Nothing is compared here. A caller that wants to know whether the sizes are new must ask
    // IsCachedTripleChanged before this call, because afterwards the stored sizes equal the given
    // ones.
    COPY_FIELDS(told, *sizes, showAudienceMode, audienceCountReal, audienceCountMultiple);
    Tell(&IQvoConfStateNotifyCallback::OnAudienceInfoSizeChanged, &told);
}

bool CallbackToQvosdkHelper::IsCachedTripleChanged(const tagQvoAudienceSizeInfo& sizes) {
    const auto key = [](const auto& info) {
        return std::tuple(info.showAudienceMode, info.audienceCountReal, info.audienceCountMultiple);
    };
    // Asking uses up the mark. If it was set, the first call returns true even for equal sizes,
    // and a second call with the same sizes returns false.
    const bool wasHeard = std::exchange(GetTold().heard.hasAudienceSizes, false);
    return wasHeard || key(GetTold().audienceSizes) != key(sizes);
}

void CallbackToQvosdkHelper::OnAudienceListLimitChanged(uint32_t limit) {
    Told& told = GetTold();
    const uint32_t limitOfLastConf = std::exchange(told.heard.audienceListLimit, 0);
    const uint32_t oldLimit = std::exchange(told.audienceListLimit, limit);
    if (limit != oldLimit) PublishValues();
    // An unchanged limit is not reported, with one exception: it is 0, and the application still
    // knows another limit from the last conference. If that was 500 and the stored limit is
    // already 0, a new 0 is reported as a change from 500. The remembered limit has been cleared
    // above, so this happens once.
    if (limit == oldLimit && (limit != 0 || limitOfLastConf == 0)) return;
    LOG(Info) << "OnAudienceListLimitChanged, oldAudienceListLimit:"
              << (oldLimit ? oldLimit : limitOfLastConf) << ", newAudienceListLimit:" << limit;
    Tell(&IQvoConfStateNotifyCallback::OnAudienceListLimitChanged, limit);
}

}  // namespace qvoconflogic
