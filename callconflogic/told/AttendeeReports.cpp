// Reports about participants: the list of all, and the list of those with video.

#include <unordered_set>

#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "people/BreakoutConfs.h"
#include "people/CurrentConf.h"
#include "people/MemberRecords.h"
#include "people/P2PConfRecord.h"
#include "people/SortedContainer.h"
#include "qvo/capi/data_records.h"
#include "qvo/notifications.h"
#include "qvo_utils/private_manager.h"
#include "qvo_utils/public_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/ConflogicDataConvert.h"
#include "told/Follower.h"
#include "told/PersonRecords.h"
#include "util/DataConvert.h"

using namespace QVOSDK;

namespace qvoconflogic {
namespace {

bool IsSpeaking(uint32_t userId) {
    return std::ranges::count(*GetTold().speakers, userId, &tagConfSpeaker::userId) != 0;
}

// ---- The log, for lists of up to 20 participants ----

std::string Describe(const tagAttendeeInfo& attendee) {
    auto& filter = commonutil::CommonUtilPrivateManager::getInst();
    std::string text = "name=" + filter.FilterWord(attendee.name);
    text += ",number=" + commonutil::PublicUtil::FilterSensitiveWord(attendee.number);
    text += ",email=" + filter.FilterWord(attendee.email, 13);
    text += ",userUuid=" + filter.FilterWord(attendee.userUuid, 1);
    const auto add = [&text](const char* name, int64_t value) {
        text += ',';
        text += name;
        text += '=' + std::to_string(value);
    };
#define QVO_DESCRIBE_FIELD(field) add(#field, attendee.field);
    QVO_FOR_EACH(QVO_DESCRIBE_FIELD, isMute, role, type, isSelf, userId, isHandup, state, isAnonymous,
                 clientDeviceType, isSpeaking, isBroadcasted, isBroadcastedAuxPic, isSharing, cameraState,
                 canBeSetAsCohost, canBeSetAsAudience, confMediaType, isRollCall, hasLocalRecordPermission,
                 hasInviteOpenCamCapability, hasInviteOpenMicCapability, hasInviteShareCapability,
                 hasMoveWaitRoomCapability, hasLocalRecordCapability, hasWaitingRoomChatCapability,
                 hasPrivateChatCapability, hasRequestAnnotationCapability, hasCIMCapability,
                 interpreInfo.firstLanguage, interpreInfo.secondLanguage, interpreInfo.listenChannel,
                 interpreInfo.speakChannel, interpreInfo.hasConfirm, interpreInfo.interpreterState,
                 interpreInfo.isInterpreter, interpreInfo.isListenOriginalVoice,
                 interpreInfo.excludeOriginalVoiceSubType, arAssistState, audioState, viewPriority,
                 projectionRole, aiAttendeeType, hasModifyCustomInfoInConfCapability, audioRecordState)
#undef QVO_DESCRIBE_FIELD
    return text + ';';
}

void LogAttendees(const std::vector<tagAttendeeInfo>& attendees) {
    constexpr size_t kMaxLogged = 20;
    if (attendees.empty() || attendees.size() > kMaxLogged) return;
    std::string text;
    for (const tagAttendeeInfo& attendee : attendees) text += Describe(attendee);
    LOG_FREQUENT(Info) << text;
}

// ---- The list of all ----

/// A participant who has left stays in the list with the last `arAssistState`, so `state` is checked as well.
bool IsArAssisted(const tagAttendeeInfo& attendee) {
    return attendee.arAssistState != 0 && attendee.state == 0;
}

void TellArAssist(int32_t state) {
    GetTold().isArAssistOn = state != 0;
    Tell(&IQvoPrivateConfArAssistNotifyCallback::OnArAssistStateChanged, state);
}

/// Called after an update of the list. The last participant with AR assistance may have ended it, have left,
/// or belong to an earlier conference. Then another participant with assistance is reported, or the end.
void FollowArAssisted() {
    const std::vector<tagAttendeeInfo>& attendees = *GetTold().attendees;
    const ConfInfoRecord* conf = CurrentConf();
    if (!GetTold().isArAssistOn || attendees.empty() || !conf || !conf->hasWholeAttendeeList) return;
    tagAttendeeInfo& last = GetTold().arAssistAttendee;
    const auto isStillAssisted = [&](const tagAttendeeInfo& attendee) {
        return attendee.userId == last.userId && IsArAssisted(attendee);
    };
    if (std::ranges::any_of(attendees, isStillAssisted)) return;
    const auto other = std::ranges::find_if(attendees, &IsArAssisted);
    if (other == attendees.end()) return TellArAssist(0);
    last = *other;
    TellArAssist(other->arAssistState);
}

/// The user's own entry with the microphone's real state, because the servers' list may be late.
tagQvoMemberInfo WithRealMic(tagQvoMemberInfo self) {
    self.isMute = GetTold().micState == 0;
    return self;
}

bool TakeAttendee(tagAttendeeInfo& told, const tagQvoMemberInfo& member) {
    const int32_t arAssistState = told.arAssistState;
    const bool wasArAssisted = IsArAssisted(told);
    const bool isChanged =
        member.isSelf ? TakeParticipant(told, WithRealMic(member)) : TakeParticipant(told, member);
    if (!IsArAssisted(told)) return isChanged;
    if (!wasArAssisted || told.arAssistState != arAssistState) TellArAssist(told.arAssistState);
    if (isChanged) GetTold().arAssistAttendee = told;
    return isChanged;
}

/// Brings the list up to date. Called only when the list is needed, however often participants change.
void RefreshAttendees() {
    const SortMemberMap& all = MemberLists::Get().all;
    const bool isChanged = GetTold().attendees.Follow(all, all.InOrderA(), &TakeAttendee);
    GetTold().isAttendeeListToTell |= isChanged;
    FollowArAssisted();
}

/// Reports the first participant who shares, for the window that shows the share.
void TellSharer() {
    Told& told = GetTold();
    if (!told.isSharerToAnnounce) return;
    const auto sharer = std::ranges::find_if(*told.attendees, &tagAttendeeInfo::isSharing);
    if (sharer == told.attendees->end()) return;
    tagQvoDataMemberInfo info{};
    COPY_FIELDS(info, *sharer, userId, clientDeviceType, name, number, isSelf);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_NAME_CHANGE>(0, 0, &info);
    told.isSharerToAnnounce = false;
}

void TellAttendees() {
    Told& told = GetTold();
    LogAttendees(*told.attendees);
    TellSharer();
    LOG(Info) << "GetAttendeeList end size: " << told.attendees->size();
    Tell(&IQvoConfStateNotifyCallback::OnAttendeeListChanged,
         SharedList<tagAttendeeList>(told.attendees.Share()));
    told.isAttendeeListToTell = false;
    told.needUpdateCustomMultiPic = true;
}

// ---- Calls between two participants ----

bool AreBothInCall() {
    const tagAttendeeSizeInfo& size = GetTold().attendeeSize;
    return CallbackToQvosdkHelper::IsP2PConf() && size.attendeeSize + size.videoAttendeeSize == 2;
}

/// The callee's answer also ends the ringing if other participants have joined first, so that this is no
/// longer a call between two.
void EndRingingIfAnswered() {
    const P2PConfRecord& call = P2PConfRecord::GetInstance();
    const auto hasAnswered = [&call](const tagAttendeeInfo& attendee) {
        const bool hasJoined = !attendee.isSelf && attendee.state == 0 && !attendee.isRinging;
        return hasJoined && call.IsAnsweredBy(attendee.number, attendee.thirdAccount);
    };
    if (!call.IsValid() || call.IsAnswered()) return;
    if (std::ranges::any_of(*GetTold().attendees, hasAnswered)) Follower::Get().OnCalleeRings(false);
}

/// Reports that only one of the two participants can encrypt with a chip.
void CheckChipEncryption() {
    Told& told = GetTold();
    if (told.isChipEncryptChecked || !told.meetingInfo.isSupportE2E) return;
    const SortMemberMap::Order& members = MemberLists::Get().all.InOrderA();
    if (members.size() != 2 || !members[0]->hasCapabilities || !members[1]->hasCapabilities) return;
    if (members[0]->hasChipEncryptCapability == members[1]->hasChipEncryptCapability) return;
    told.isChipEncryptChecked = true;
    LOG(Info) << "OnChipEncryptInconsistentNotify In";
    Tell(&IQvoPrivateConfStateNotifyCallback::OnChipEncryptInconsistentNotify);
}

void StartCallOfTwo() {
    Follower::Get().OnCallOfTwoBegun();
    CheckChipEncryption();
}

// ---- The list of those with video ----

/// Returns true only if another participant is shown or the state has changed. All other changes go to the
/// video windows, without a report of the list.
bool TakeVideoAttendee(tagAttendeeInfo& told, const tagQvoMemberInfo& member) {
    const auto before = std::pair(told.state, told.userId);
    TakeParticipant(told, member);
    return before != std::pair(told.state, told.userId);
}

void RefreshVideoAttendees() {
    Told& told = GetTold();
    if (told.meetingInfo.mediaType != 1 || CallbackToQvosdkHelper::GetAsked().isAcceptedAsAudio) return;
    const SortMemberMap& video = MemberLists::Get().video;
    told.isVideoListToTell |= told.videoAttendees.Follow(video, video.InOrderB(), &TakeVideoAttendee);
}

void LeaveMajorView() {
    const uint32_t majorUserId = GetTold().majorView.userId;
    LOG(Info) << "update remote big userid 0";
    TellMajorVideoUser(0);
    TellView(VideoView::Major, &IQvoVideoInfoNotifyCallback::OnVideoProcessCircleChanged, majorUserId, 0);
    EmptyMajorView();
    TellSuperResolution(STREAM_TYPE_NONE);
}

void TellVideoAttendees() {
    Told& told = GetTold();
    const std::vector<tagAttendeeInfo>& attendees = *told.videoAttendees;
    LogAttendees(attendees);
    LOG(Info) << "m_videoAttendeeList.attendeeSize = " << attendees.size()
              << ", m_selfConfRole = " << told.selfConfRole;
    Tell(&IQvoConfStateNotifyCallback::OnVideoAttendeeListChanged,
         SharedList<tagAttendeeList>(told.videoAttendees.Share()));
    told.isVideoListToTell = false;
}

/// Reports that the participant whom the application has chosen for the large window has left. After a break,
/// the lists come one after the other.
void TellIfChosenHasLeft() {
    Told& told = GetTold();
    const uint32_t chosen = told.specifiedAttendee;
    const bool areListsKnown = told.isAudienceCounted && !told.attendees->empty();
    if (chosen == 0 || IsListedInConf(chosen) || !areListsKnown) return;
    Tell(&IQvoConfCtrlNotifyCallback::OnSpecifiedAttendeeLeaveNotify, chosen);
    if (Callback<IQvoConfCtrlNotifyCallback>().Get()) told.specifiedAttendee = 0;
}

}  // namespace

bool IsListedInConf(uint32_t userId) {
    const MemberLists& lists = MemberLists::Get();
    return lists.video.Find(userId) || lists.audio.Find(userId) || lists.audience.Find(userId);
}

void LeaveMajorViewIfGone() {
    const uint32_t majorUserId = GetTold().majorView.userId;
    if (majorUserId != 0 && !IsListedInConf(majorUserId)) LeaveMajorView();
    TellIfChosenHasLeft();
}

// ---- One participant ----

bool TakeParticipant(tagAttendeeInfo& told, const tagQvoMemberInfo& member) {
    told.isSpeaking = IsSpeaking(member.userId);
    told.joinTime = ConflogicDataConvert::StringToInt64OrZero(member.addTime);
    told.reserved4 = member.reserved3;
    const bool isProfileNew = TAKE_FIELDS(told, member, name, number, userAgent, aliasCN, aliasEN, accountId,
                                          userUuid, thirdAccount, realNameAccount, extendedField, orgId,
                                          isMute, isHandup, isSelf, state, isAnonymous, userId);
    const bool isRoleNew =
        Any(Take(told.role, ConvertAttendeeRoleToQvoSDK(member)),
            Take(told.clientDeviceType, ConvertClientDeviceTypeToQvoSDK(member.clientDeviceType)),
            Take(told.confMediaType, IsVideoMediaType(member.mediaType)));
    const bool isInterpreterNew = TAKE_FIELDS(
        told.interpreInfo, member, firstLanguage, secondLanguage, listenChannel, speakChannel, hasConfirm,
        isInterpreter, interpreterState, isListenOriginalVoice, excludeOriginalVoiceSubType);
    const bool isStateNew =
        TAKE_FIELDS(told, member, askHelpStatus, isBroadcasted, isBroadcastedAuxPic, cameraState, audioState,
                    isSharing, localRecordState, canBeSetAsAudience, hasLocalRecordPermission, isInviteShare,
                    isRollCall, audioRecordState, canBeSetAsCohost, arAssistState, viewPriority,
                    projectionRole, showDigitalMan, aiAttendeeType, isRinging, telCallState, forbidden);
    const bool isCapabilityNew =
        TAKE_FIELDS(told, member, hasInviteOpenMicCapability, hasInviteOpenCamCapability,
                    hasInviteShareCapability, hasMoveWaitRoomCapability, hasLocalRecordCapability,
                    hasPrivateChatCapability, hasWaitingRoomChatCapability, hasRequestAnnotationCapability,
                    hasCIMCapability, hasModifyCustomInfoInConfCapability, capability37, capability42);
    return isProfileNew || isRoleNew || isInterpreterNew || isStateNew || isCapabilityNew;
}

// ---- Changes come in, reports go out ----

void CallbackToQvosdkHelper::NotifyAttendeeListChanged(
    const std::vector<std::shared_ptr<const tagQvoMemberInfo>>& members) {
    constexpr uint32_t kRemoved = 3;
    SortMemberMap& all = MemberLists::Get().all;
    LOG(Info) << "m_attendeeList.attendeeSize = " << GetTold().attendees->size()
              << ", m_allMemList.Size() = " << all.Size() << ", memList.size() = " << members.size();
    for (const auto& member : members) {
        if (member->removeState == kRemoved) {
            all.Delete(member->userId);
        } else if (all.Add(member) && !*member->name) {
            UtEventNotify::AddUtEventParticipantNameEmptyError(
                member->participantId, member->clientDeviceType, member->number, member->state, member->name);
        }
    }
}

void CallbackToQvosdkHelper::OnAttendeeListChanged(bool force) {
    Told& told = GetTold();
    told.isAttendeeListToTell |= force;
    told.attendeeReports.Notify(ConfNotifyRegulator::PauseAfterList(MemberLists::Get().all.Size()));
}

bool TellAttendeeLists(bool isAll) {
    Told& told = GetTold();
    RefreshAttendees();
    const bool isListToTell = told.isAttendeeListToTell || isAll;
    if (isListToTell) TellAttendees();

    const tagAttendeeSizeInfo size{static_cast<uint32_t>(MemberLists::Get().audio.Size()),
                                   static_cast<uint32_t>(MemberLists::Get().video.Size())};
    const bool isSizeNew = TAKE_FIELDS(told.attendeeSize, size, attendeeSize, videoAttendeeSize);
    if (isSizeNew || isAll) {
        if (AreBothInCall()) StartCallOfTwo();
        Tell(&IQvoConfStateNotifyCallback::OnConfAttendeeSizeChanged, &told.attendeeSize);
    }
    AreBothInCall() ? CallbackToQvosdkHelper::AttendeeRingingStateChange() : EndRingingIfAnswered();

    LeaveMajorViewIfGone();
    UpdateViews();
    RefreshVideoAttendees();
    const bool isVideoListToTell = told.isVideoListToTell || (told.meetingInfo.mediaType == 1 && isAll);
    if (isVideoListToTell) TellVideoAttendees();
    return isListToTell || isVideoListToTell;
}

void TellListWith(uint32_t userId) {
    Told& told = GetTold();
    const MemberLists& lists = MemberLists::Get();
    if (told.attendeeReports.IsNotifyDue() && lists.all.Find(userId) && !told.attendees.Has(userId)) {
        RefreshAttendees();
        TellAttendees();
    }
    if (told.audienceReports.IsNotifyDue() && lists.audience.Find(userId) && !told.audience.Has(userId))
        TellChangedAudience();
}

void CallbackToQvosdkHelper::AttendeeRingingStateChange() {
    Told& told = GetTold();
    for (const tagAttendeeInfo& attendee : *told.attendees) {
        if (attendee.isSelf || attendee.state != 0) continue;
        if (attendee.isRinging == 1) {
            told.isRinging = true;
            LOG(Info) << "is still ringing, call not established";
            Follower::Get().OnCalleeRings(true);
        } else if (attendee.isRinging == 0 && told.isRinging) {
            LOG(Info) << "is still ringing, call established";
            Follower::Get().OnCalleeRings(false);
            told.isRinging = false;
        }
    }
}

void CallbackToQvosdkHelper::AnnounceSharer() {
    GetTold().isSharerToAnnounce = true;
}
void CallbackToQvosdkHelper::SetSpecifiedAttendee(uint32_t userId) {
    GetTold().specifiedAttendee = userId;
    TellIfChosenHasLeft();  // perhaps during a break
}

// ---- What the application asks ----

CallbackToQvosdkHelper::List<tagAttendeeInfo> CallbackToQvosdkHelper::GetAttendeeList() {
    RefreshAttendees();
    TellSharer();
    return GetTold().attendees.Share();
}

CallbackToQvosdkHelper::List<tagAttendeeInfo> CallbackToQvosdkHelper::GetVideoAttendeeList() {
    RefreshVideoAttendees();
    return GetTold().videoAttendees.Share();
}

tagAttendeeInfo CallbackToQvosdkHelper::GetArAssistAttendee() {
    return GetTold().arAssistAttendee;
}

CallbackToQvosdkHelper::List<tagAttendeeInfo> CallbackToQvosdkHelper::GetAllAttendeeList() {
    const List<tagAttendeeInfo> attendees = GetAttendeeList();
    const BreakoutConfs::ParticipantList members = BreakoutConfs::GetDynamicBreakoutConfAttendeesList();
    if (members->empty()) return attendees;  // not copied, because copying a long list takes time

    auto all = std::make_shared<std::vector<tagAttendeeInfo>>();
    all->reserve(attendees->size() + members->size());
    *all = *attendees;
    std::unordered_set<std::string> keys;
    for (const tagAttendeeInfo& attendee : *all) keys.insert(BreakoutKeyOf(attendee.number, attendee));
    for (const tagBreakoutConfAttendeeInfo& member : *members) {
        if (!keys.insert(BreakoutKeyOf(member.callNumber, member)).second) continue;
        tagAttendeeInfo& attendee = all->emplace_back();
        CopyText(attendee.number, member.callNumber);
        COPY_FIELDS(attendee, member, userAgent, name, userUuid, orgId, aliasCN, aliasEN);
    }
    LOG(Info) << "GetAllAttendeeList size:" << all->size();
    return all;
}

int CallbackToQvosdkHelper::GetAttendeeByUserId(uint32_t userId, tagAttendeeInfo* attendee) {
    if (!attendee) {
        LOG(Error) << "attendeeInfos is nullptr";
        return SDKERR_INVALID_ARGUMENT;
    }
    for (const SortMemberMap* members :
         {&MemberLists::Get().video, &MemberLists::Get().audio, &MemberLists::Get().offline}) {
        if (const tagQvoMemberInfo* member = members->Find(userId)) {
            *attendee = {};
            TakeParticipant(*attendee, *member);
            attendee->speakable = 1;  // every participant may speak
            return SDKERR_SUCCESS;
        }
    }
    if (const tagQvoAudienceInfo* audience = MemberLists::Get().audience.Find(userId)) {
        *attendee = {};
        TakeParticipant(*attendee, *audience);
        attendee->confMediaType = IsVideoMediaType(audience->mediaType);
        return SDKERR_SUCCESS;
    }
    if (const tagQvoWaitingInfo* waiting = MemberLists::Get().waiting.Find(userId)) {
        *attendee = {};
        TakeParticipant(*attendee, *waiting);
        return SDKERR_SUCCESS;
    }
    if (userId != 0) LOG(Warn) << "user not find, userId: " << userId;
    return SDKERR_NOT_FOUND;
}

}  // namespace qvoconflogic
