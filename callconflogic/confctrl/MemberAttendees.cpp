// The attendee list: the participants in the conference, and the state of the conference that comes with it.
// A list contains all participants, or only those who have changed; then the others stay as they were.

#include <bitset>
#include <ctime>
#include <deque>
#include <span>

#include "assistant/DigitalHumanMgr.h"
#include "confctrl/BreakoutNotices.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfHistory.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "confctrl/MemberPrint.h"
#include "confctrl/NMXConfMediaManager.h"
#include "confctrl/RTCConfMediaManager.h"
#include "confctrl/record/LocalRecorder.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/NoticeRecords.h"
#include "people/BreakoutConfs.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentStay.h"
#include "people/KeyLogName.h"
#include "people/MemberRecords.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "people/SortedContainer.h"
#include "qvo/login_events.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "qvo_utils/public_util.h"
#include "sharing/AuxDataConfMang.h"
#include "sharing/WhoShares.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConflogicDataConvert.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"

namespace {

using Member = tagQvoMemberInfo;
using MemberPtr = SortMemberMap::Ptr;

constexpr int32_t kInConf = 0;
constexpr int32_t kHasLeft = 3;
constexpr uint32_t kRemoved = 3;  // removeState
constexpr uint32_t kWholeList = 0;
constexpr size_t kMaxOffline = 300;

uint32_t s_hasAttendeeList = 0;  // since the process began

std::span<const tagCONFCTRL_S_PARTICIPANT> ParticipantsOf(const tagCONFCTRL_S_CONF_STATUS& list) {
    return {list.participants, list.participants ? list.participantCount : 0};
}

// ---- Capabilities ----

constexpr struct {
    size_t index;
    uint32_t Member::*flag;
} kCapabilities[] = {
    {1, &Member::canBeSetAsCohost},
    {2, &Member::hasInviteShareCapability},
    {4, &Member::hasMoveWaitRoomCapability},
    {7, &Member::hasPrivateChatCapability},
    {8, &Member::hasLocalRecordCapability},
    {10, &Member::hasInviteOpenMicCapability},
    {11, &Member::hasInviteOpenCamCapability},
    {12, &Member::capability12},
    {14, &Member::hasRequestAnnotationCapability},
    {23, &Member::hasCIMCapability},
    {24, &Member::hasChipEncryptCapability},
    {37, &Member::capability37},
    {40, &Member::hasModifyCustomInfoInConfCapability},
    {42, &Member::capability42},
};

void ParseCapabilities(Member& member) {
    std::bitset<1024> has;
    ParseIndexListToFlags(member.clientCapabilities, has);
    for (const auto& [index, flag] : kCapabilities) member.*flag = has[index];
    member.hasCapabilities = *member.clientCapabilities != '\0';
}

// ---- The lists ----

enum ListFlag : uint32_t { kNoList = 0, kAudio = 1, kVideo = 2, kOffline = 4, kRealAudio = 8 };

/// Puts a participant into these lists and removes that participant from the others.
void SetMemberListMembership(uint32_t listFlags, const MemberPtr& member) {
    MemberLists& lists = MemberLists::Get();
    if (const bool isOffline = listFlags & kOffline; isOffline != lists.offline.IsExistMem(member->userId)) {
        std::erase(lists.leftInOrder, member->userId);
        if (isOffline) lists.leftInOrder.push_back(member->userId);
    }
    const auto put = [&](SortMemberMap& list, bool isIn) {
        if (isIn) {
            list.Add(member);
        } else {
            list.Delete(member->userId);
        }
    };
    put(lists.audio, listFlags & kAudio);
    put(lists.video, listFlags & kVideo);
    put(lists.offline, listFlags & kOffline);
    put(lists.realAudio, listFlags & kRealAudio);
    put(lists.handsUp, member->isHandup && (listFlags & ~kOffline));
}

/// `specialUserId` is the participant who is host, broadcast or the like. Sets it to `userId`, or clears it
/// if it was `userId` until now.
void UpdateSpecialUserId(uint32_t& specialUserId, uint32_t userId, bool isSpecial) {
    if (isSpecial) {
        specialUserId = userId;
    } else if (specialUserId == userId) {
        specialUserId = 0;
    }
}

void ForgetSpecialUserIds(uint32_t userId) {
    SpecialMembers& special = MemberLists::Get().special;
    for (uint32_t* specialUserId :
         {&special.broadcast, &special.broadcastAuxPic, &special.rollCall, &special.host}) {
        UpdateSpecialUserId(*specialUserId, userId, false);
    }
}

void Remove(const std::shared_ptr<Member>& member) {
    member->removeState = kRemoved;
    SetMemberListMembership(kNoList, member);
    ForgetSpecialUserIds(member->userId);
    SharingParticipant& sharer = MemberLists::Get().sharer;
    if (sharer.participantId == member->participantId) sharer = {};
}

/// A guest who has left cannot be called again, and would only fill the list.
bool CanBeCalled(const Member& member) {
    const Member* before = MemberLists::Get().all.Find(member.userId);
    const bool hasBeenInConf = before && before->state == kInConf;
    const bool hasAddress = *member.number || *member.thirdAccount || *member.accountId;
    return hasAddress && !(member.isAnonymous && hasBeenInConf);
}

/// Only a limited number of absent participants is listed. When a whole list arrives, those who were listed
/// before stay. Otherwise each list would show different ones.
bool HasRoomInOfflineList(const Member& member, uint32_t updateType) {
    const MemberLists& lists = MemberLists::Get();
    return updateType != kWholeList || lists.all.IsExistMem(member.userId) ||
           lists.offline.Size() < kMaxOffline;
}

/// Drops the absent participants who left first. Otherwise the list would grow without limit if a participant
/// joins and leaves again and again under new names.
void LimitAbsentMembers(std::vector<MemberPtr>& changed) {
    MemberLists& lists = MemberLists::Get();
    while (lists.offline.Size() > kMaxOffline) {
        const MemberPtr known = lists.offline.Share(lists.leftInOrder.front());
        lists.leftInOrder.pop_front();
        if (!known) continue;
        const auto removed = std::make_shared<Member>(*known);
        Remove(removed);
        changed.push_back(removed);
    }
}

/// The userId of a member who is in the audience or in the waiting room now, else 0. The attendee list only
/// says that the participant has left.
uint32_t FindInAudienceOrWaitingRoom(const Member& member) {
    if (member.state < kHasLeft) return 0;
    const ParticipantUserHelper& participants = ParticipantUserHelper::GetInstance();
    uint32_t userId = participants.GetUserIdByPid(ParticipantId(member.participantId), false);
    if (userId == 0) userId = participants.FindUserIdByNumberAndType(member.number, member.clientDeviceType);
    const MemberLists& lists = MemberLists::Get();
    return lists.audience.Find(userId) || lists.waiting.Find(userId) ? userId : 0;
}

MemberPtr FindPresent(uint32_t userId) {
    const MemberLists& lists = MemberLists::Get();
    const MemberPtr member = lists.video.Share(userId);
    return member ? member : lists.audio.Share(userId);
}

bool HasLeft(const Member& member) {
    return member.state != kInConf || member.removeState == kRemoved;
}

/// The server may list two connections with the same names: a participant has rejoined, and the server has
/// not noticed the break yet, or there are two participants. Until that is clear, only the later connection
/// is shown. What the server reports about the earlier one is stored in `rejoins`. Returns true if `member`
/// needs no further handling.
bool HandleEarlierConnection(const std::shared_ptr<Member>& member) {
    const uint32_t userId = ParticipantUserHelper::GetInstance().FindRejoined(member->participantId);
    if (!FindPresent(userId)) return false;
    auto& rejoins = MemberLists::Get().rejoins;
    const MemberPtr earlier = rejoins.Find(userId);
    const bool isEarlier = earlier && strcmp(earlier->participantId, member->participantId) == 0;
    if (HasLeft(*member)) {
        if (isEarlier) rejoins.Take(userId);  // the later connection is a rejoin
        return true;
    }
    if (!isEarlier) return false;
    member->userId = userId;
    rejoins.Update(member);
    return true;
}

/// The record of one of two connections that had a common entry in the list. Over the engine, the mark for a
/// share may be that of the other connection, or old. RefreshShareMemberState sets it again.
std::shared_ptr<Member> CopyOfOne(const Member& connection) {
    const auto copy = std::make_shared<Member>(connection);
    if (AuxDataConfMang::GetInstance().IsAuxShareMode()) copy->isSharing = 0;
    return copy;
}

/// If the later of two connections with the same names has left first, returns the earlier one, which is
/// shown from now on. It gets the common userId, unless the later connection still uses that in the audience
/// or in the waiting room.
std::shared_ptr<Member> TakeEarlierConnection(const Member& later) {
    if (!HasLeft(later)) return nullptr;
    ParticipantUserHelper& participants = ParticipantUserHelper::GetInstance();
    MemberLists& lists = MemberLists::Get();
    const uint32_t userId = participants.GetUserIdByPid(ParticipantId(later.participantId), false);
    const MemberPtr known = lists.rejoins.Take(userId);
    if (!known || strcmp(known->participantId, later.participantId) == 0) return nullptr;
    const std::shared_ptr<Member> earlier = CopyOfOne(*known);
    const bool isUserIdInUse = lists.audience.Find(userId) || lists.waiting.Find(userId);
    earlier->userId = participants.AssignUserId(isUserIdInUse ? 0 : userId, *earlier);
    return earlier;
}

void CheckNameChange(const Member& member) {
    const MemberLists& lists = MemberLists::Get();
    const Member* known = lists.video.Find(member.userId);
    if (!known) known = lists.audio.Find(member.userId);
    if (!known) {
        LOG_FREQUENT(Info) << "not find number : "
                           << commonutil::PublicUtil::FilterSensitiveWord(member.number);
        return;
    }
    if (strcmp(known->name, member.name) == 0) return;
    if (known->isSelf) {
        GetSettings().selfConfName = member.name;
        MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_SELF_NAME, 0, 0, member.name,
                                                  static_cast<int>(strlen(member.name)));
    }
    AuxDataConfMang::GetInstance()->UpdateMemberName(member.name, member.number, member.isSharing,
                                                     member.clientDeviceType, known->name);
}

// ---- The state of the conference ----

/// The password that the user joined with may be changed during the conference. Then a rejoin uses the new
/// one.
void UpdateJoinPassword(SecretText& joinPassword, const ConfPasswords& before,
                        const tagCONFCTRL_S_CONF_STATUS& list) {
    if (joinPassword.empty()) return;
    const char* newPassword = joinPassword == before.chairmanPwd   ? list.chairmanPwd
                              : joinPassword == before.generalPwd  ? list.generalPwd
                              : joinPassword == before.audiencePwd ? list.audiencePwd
                                                                   : "";
    if (*newPassword && !(joinPassword == newPassword)) joinPassword = SecretText(newPassword);
}

/// The folders of recordings are named after the main conference, also in a breakout conference.
void NameRecordings(const ConfStatus& status) {
    if (status.isBreakoutSubConf) {
        const QVOSDK::tagBasicConfInfoInBreakoutConf main = BreakoutConfs::GetBreakoutConfInfo();
        if (*main.confSubject) {
            LOG_FREQUENT(Info) << "in breakoutconf, use mainConfInfo info";
            return LocalRecorder::SetConfInfo(main.confSubject, main.confId);
        }
    }
    LocalRecorder::SetConfInfo(status.confSubject, status.confId);
}

/// Tells a user who watches a webinar as a live stream who shares in it.
void TellLiveWebinarShare(const tagCONFCTRL_S_CONF_STATUS& list) {
    const uint32_t lastSharer = CallbackToQvosdkHelper::GetLiveWebinarShareInfo().userId;
    const ParticipantUserHelper& participants = ParticipantUserHelper::GetInstance();
    bool isLastSharerListed = false;
    for (const tagCONFCTRL_S_PARTICIPANT& participant : ParticipantsOf(list)) {
        const EngineId rtcUserId(copying::TextOf(participant.rtcUserId));
        const ParticipantId pid(copying::TextOf(participant.participantId));
        const uint32_t userId = rtcUserId.empty() ? participants.GetUserIdByPid(pid)
                                                  : participants.GetUserIdByRtcUserId(rtcUserId);
        isLastSharerListed |= userId == lastSharer && userId != 0;
        if (!participant.isSharing) continue;
        QVOSDK::tagLiveWebinarShareInfo share{participant.isSharing, userId, {}};
        CopyText(share.name, participant.name);
        return CallbackToQvosdkHelper::OnShareStateForLiveWebinarAudience(&share);
    }
    if (!isLastSharerListed) return;
    QVOSDK::tagLiveWebinarShareInfo remainingShare{};  // several participants may share at once
    for (const auto& member : MemberLists::Get().all.InOrderA()) {
        if (!member->isSharing) continue;
        COPY_FIELDS(remainingShare, *member, userId, name);
        remainingShare.isInSharing = 1;
        break;
    }
    CallbackToQvosdkHelper::OnShareStateForLiveWebinarAudience(&remainingShare);
}

/// Reports the sound of shares whose senders were not in the list before.
void ReplayShareSound() {
    for (const std::string& rtcUserId : CallbackToQvosdkHelper::GetPendingSoundSharers()) {
        CallbackToQvosdkHelper::OnAudioRecvShareSoundNotify(rtcUserId, 1);
    }
}

/// "2026-12-22 23:55" in UTC, from milliseconds since 1970 or from a date. Empty if the text is no time.
std::string FormatStartTime(std::string_view time) {
    time_t seconds = ConflogicDataConvert::StringToInt64OrZero(time);
    if (seconds == 0) seconds = ConflogicDataConvert::ZeroTimeZoneToLocalTimeZone(time);
    tm parts{};
    char text[32] = {};
    if (seconds > 0 && gmtime_r(&seconds, &parts)) strftime(text, sizeof text, "%Y-%m-%d %H:%M", &parts);
    return text;
}

}  // namespace

uint32_t ConfMemberManager::GetSubscribeConfFlag() {
    return s_hasAttendeeList;
}

// ---- A list arrives ----

bool ConfMemberManager::IsOfThisConf(const OkoMsgData& msg) const {
    return m_conf.IsAboutThisConf(msg);
}

void ConfMemberManager::HandleAttendeeListUpdate(const OkoMsgData& msg) {
    const auto* list = Payload<tagCONFCTRL_S_CONF_STATUS>(msg);
    if (!list) return;
    ConfInfoRecord& detail = Detail();
    if (detail.m_isEnterWaitingRoom) {
        LOG(Info) << "isEnterWaitingRoom,return";
        return;
    }
    RejoinState& reconnector = CurrentRejoin();
    if (reconnector.IsBetweenConnections()) return LOG(Info) << "a list of the lost connection";
    if (!reconnector.ConfirmConf(list->confId, list->confUuid)) {
        LOG(Warn) << "the conference is over, and this is the next one with its id";
        return ConfOwner::Get().HandleConfOver();
    }
    PrintMemberInfo(*list);
    if (list->participantCount != 0) s_hasAttendeeList = 1;
    NotifyUIConfInfo(*list);
    NotifyUIAudienceInfo(*list);
    m_conf.OnConfPauseStateChange(list->isPaused);
    DealAttendeeListData(*list);
    RecordConfInfoToDb(*list);
    SetCommercialStatus(static_cast<int32_t>(list->commercialStatus));
    FindActiveSpeaker();
    detail.confStatus.confStateType = 2;
    CallbackToQvosdkHelper::ReportMeetingInfo(detail);
}

void ConfMemberManager::FindActiveSpeaker() {
    if (NMXConfMediaManager* media = m_conf.GetNMXConfMediaMgr()) media->HandleRtcNotifyAcitveSpeakerCache();
    if (RTCConfMediaManager* media = m_conf.GetRTCConfMediaMgr()) media->HandleRtcNotifyAcitveSpeakerCache();
}

/// Reports the conference, its state and its participants to the application.
static void TellList(const ConfInfoRecord& detail, bool isFirstWithParticipants) {
    bool isMeetingChanged = CallbackToQvosdkHelper::HandleForbiddenMobileViewShareState(detail);
    CallbackToQvosdkHelper::HandleSupportForbiddenScreenShots(detail);
    isMeetingChanged |= CallbackToQvosdkHelper::HandleSupportForbiddenMobileViewShare(detail);
    CallbackToQvosdkHelper::ReportMeetingInfo(detail, isFirstWithParticipants || isMeetingChanged);
    CallbackToQvosdkHelper::OnConfStateInfoChanged(detail);
    CallbackToQvosdkHelper::OnAttendeeListChanged();
}

/// Cohosts and interpreters may always unmute.
static bool IsUnmuteForbidden(const tagCONFCTRL_S_CONF_STATUS& list) {
    return !list.isAllowUnmute && !CallbackToQvosdkHelper::MayAlwaysUnmute();
}

/// Stores what the list says about the conference itself.
static void StoreConfState(IConference& conf, const tagCONFCTRL_S_CONF_STATUS& list) {
    ConfInfoRecord& detail = conf.GetConfDetail();
    ConfStatus& status = detail.confStatus;
    const size_t uuidLength = strlen(status.confUuid);
    detail.mediaServerType = detail.m_confServerType;
    UpdateJoinPassword(detail.m_confSecretText, status, list);
    UpdateStatus(status, list);
    detail.speakerAccounts.assign(
        list.speakerAccounts, list.speakerAccounts + (list.speakerAccounts ? list.speakerAccountCount : 0));
    if (strlen(status.confUuid) != uuidLength) ConfOwner::Get().ConfigPublicConfParamCache();
    NameRecordings(status);
    conf.GetConfCtrlMgr()->UpdateRecordInfo(status.cloudRecordState, status.recordType,
                                            status.cloudRecordOccurred, status.cloudRecordState);
    conf.GetConfCtrlMgr()->UpdateLiveInfo(status.cloudLiveState, status.recordType);
    detail.hasWholeAttendeeList |= list.updateType == kWholeList;
}

static void TellShares(const ConfInfoRecord& detail, const tagCONFCTRL_S_CONF_STATUS& list,
                       bool isMultiShareChanged) {
    AuxDataConfMang& share = AuxDataConfMang::GetInstance();
    if (isMultiShareChanged) share->TellMultiShareSupport();
    share->RefreshShareMemberState();
    if (detail.isLiveWebinarAudience) TellLiveWebinarShare(list);
}

/// The conference decides whether the other participants are told of a poor network.
static void ApplyQualitySwitches(IConference& conf, const tagCONFCTRL_S_CONF_STATUS& list) {
    NMXConfMediaManager* media = conf.GetNMXConfMediaMgr();
    if (!media) return;
    ConfStatus& status = conf.GetConfDetail().confStatus;
    if (status.mediaStatus) media->UpdateMediaStatusSwitch(status.mediaStatus);
    if (list.enableQosBroadcast == status.enableQosBroadcast) return;
    status.enableQosBroadcast = list.enableQosBroadcast;
    media->SetPoorNetworkCmsSwitch(status.enableQosBroadcast);
    LOG(Info) << "stateInfo.confExtendConfig.enableQosBroadcast = " << status.enableQosBroadcast;
}

/// The order of the steps matters. The state of the conference is stored first, because the participants are
/// handled according to it. The application is told of the participants before it is told which of them to
/// show.
void ConfMemberManager::DealAttendeeListData(const tagCONFCTRL_S_CONF_STATUS& list) {
    if (!m_conf.GetConfPolicy()) {
        LOG(Error) << "m_pConf->GetConfPolicy() is nullptr";
        return;
    }
    // What this list changes is found out before it is stored.
    ConfInfoRecord& detail = Detail();
    const ConfStatus& status = detail.confStatus;
    const bool isFirstWithParticipants = status.imType == 0 && list.participantCount != 0;
    const bool isMultiShareChanged = status.supportMultiShare != list.supportMultiShare;
    const bool wasAudioShownAsVideo = status.showAudioMembersAsVideo != 0;
    const bool hasMuteHoldEnded = status.muteReconcileHold && !list.muteReconcileHold;
    const bool wasAllowedToUnmute = status.isAllowUnmute || !detail.m_hasRecvPartInfo;
    const uint32_t interpretationType = status.simultaneousInterpretationType;
    const bool wasUnconfirmed = CurrentRejoin().IsConfUnconfirmed();

    // If this list is the first to say that the user may not unmute, its mute state closes an open
    // microphone, even if the last list had the same state.
    const bool isMicOpen = DeviceManager::GetInstance().m_micDetail.IsOpen();
    if (wasAllowedToUnmute && isMicOpen && IsUnmuteForbidden(list))
        detail.selfMutedAt = detail.m_lastNmxMuteState = 0;
    StoreConfState(m_conf, list);
    const WatchedPeople watched;
    const ConfViews::People shown = DealAllMemberInfo(list, wasAudioShownAsVideo);
    // If the user may not unmute, neither the end of a phone call nor a new microphone opens it. This is
    // checked here, because the list has told by now whether the user is a cohost or an interpreter.
    if (wasAllowedToUnmute && IsUnmuteForbidden(list))
        GetDevices().m_devicesToReopen.micBeforePhoneCall = GetDevices().m_devicesToReopen.missingMic = false;
    if (status.simultaneousInterpretationType != interpretationType)
        DigitalHumanMgr::GetInstance().HandleInterpreterBindAvaTrixRoom();
    if (hasMuteHoldEnded) HandleEndOfMuteHold();
    FollowWaitingRoom();

    TellShares(detail, list, isMultiShareChanged);
    TellMembers(isFirstWithParticipants);
    ApplyQualitySwitches(m_conf, list);
    m_views.HandleConfModeTypeChange(shown);
    ReplayShareSound();
    const bool isFirstList = !std::exchange(detail.m_hasRecvPartInfo, 1);
    RejoinState& reconnector = CurrentRejoin();
    reconnector.hasListCome = true;
    if (*list.confUuid) {
        reconnector.confUuids[list.confId] = list.confUuid;
        reconnector.isConfDoubtful = false;
    }
    if (wasUnconfirmed && !reconnector.IsConfUnconfirmed()) reconnector.HandleConfirmed();
    if (isFirstList) HandleFirstAttendeeListChanged();
    ShowMembers(shown);
    if (isFirstList) CallbackToQvosdkHelper::OnFirstAttendeeListDone(detail);
    if (!RestoreWishes()) watched.ShowWhoCameBack();
}

std::vector<EngineId> ConfMemberManager::WatchedPeople::Ids() {
    std::vector<EngineId> ids;
    for (const QVOSDK::tagGeneralWatchItemParam& item : CurrentWishes().videos) {
        if (item.userId == 0) continue;  // this window shows the speaker
        const bool isShare =
            item.watchType == QVOSDK::WATCH_AUX_SHARE || item.watchType == QVOSDK::WATCH_AUX_WHITEBOARD;
        ids.push_back(isShare ? AuxDataConfMang::GetInstance()->SharerIdOf(item.userId)
                              : CameraIdOf(item.userId));
    }
    return ids;
}

void ConfMemberManager::WatchedPeople::ShowWhoCameBack() const {
    if (Ids() != m_ids) CurrentRejoin().RestoreVideos();
}

/// Reports all lists of participants to the application, and how many participants there are.
void ConfMemberManager::TellMembers(bool isFirstWithParticipants) {
    CountMembers();
    const ConfStatus& status = Detail().confStatus;
    AuxDataConfMang::GetInstance()->HandleParticipantCountChanged(status.videoMemberCount +
                                                                  status.audioMemberCount);
    UpdateHandsUp();
    UpdateViewShare();
    TellList(Detail(), isFirstWithParticipants);
}

void ConfMemberManager::ShowMembers(const ConfViews::People& shown) {
    AuxDataConfMang::GetInstance()->HandleAttendeeListUpdate();
    m_views.HandleBroadcastAuxPicNotify(shown);
    m_views.ReplayCustomMultiPic();
}

/// The first list may not contain the user or confirm the conference, so this waits for one that does. It
/// does not wait for the user in the audience, whose list comes later.
bool ConfMemberManager::RestoreWishes() {
    ReopenDevicesOfSpeaker();
    const ConfInfoRecord& detail = Detail();
    const bool isSelfKnown =
        detail.m_selfInfo.userId != 0 || detail.confStatus.confRole == QVOSDK::CONF_ROLE_AUDIENCE;
    if (!detail.m_hasRecvPartInfo || !isSelfKnown || CurrentRejoin().IsConfUnconfirmed()) return false;
    if (!std::exchange(CurrentRejoin().isRestoreDue, false)) return false;
    CurrentRejoin().RestoreWishes();
    return true;
}

// ---- The participants in it ----

/// The participants whose pictures all participants are shown, as a host has chosen.
static ConfViews::People ShownParticipants(uint32_t self) {
    constexpr uint32_t kChosenView = 2;
    const SpecialMembers& special = MemberLists::Get().special;
    const bool isPresenter = self != 0 && (special.broadcast == self || special.rollCall == self);
    return {.rollCallUserId = special.rollCall,
            .broadCastUserId = special.broadcast,
            .broadCastAuxPicUserId = special.broadcastAuxPic,
            .watchUserId = isPresenter && special.viewType == kChosenView ? special.viewUserId : 0,
            .viewType = special.viewType};
}

/// The participants whom a list has changed.
struct ConfMemberManager::Changes {
    uint32_t updateType = 1;  ///< kWholeList, or only what is new
    std::vector<MemberPtr> members;
    ShareChanges shares;
};

/// Lists the participants without video among the videos, or not any more, as the conference wants it now.
void ConfMemberManager::SortAudioMembers(Changes& changes) {
    const MemberLists& lists = MemberLists::Get();
    const bool isVideo = Detail().confStatus.showAudioMembersAsVideo != 0;
    std::vector<std::shared_ptr<Member>> members;
    for (const Member* known : (isVideo ? lists.audio : lists.realAudio).InOrderA()) {
        members.push_back(std::make_shared<Member>(*known));
    }
    for (const std::shared_ptr<Member>& member : members) {
        if (!isVideo) member->mediaType = 1;  // as the servers have told it
        DealMember(member, changes);
    }
}

ConfViews::People ConfMemberManager::DealAllMemberInfo(const tagCONFCTRL_S_CONF_STATUS& list,
                                                       bool wasAudioShownAsVideo) {
    ParticipantUserHelper& participants = ParticipantUserHelper::GetInstance();
    Changes changes{list.updateType};
    const bool isInAudience = Detail().confStatus.confRole == QVOSDK::CONF_ROLE_AUDIENCE;
    if (wasAudioShownAsVideo != (Detail().confStatus.showAudioMembersAsVideo != 0)) SortAudioMembers(changes);
    for (const tagCONFCTRL_S_PARTICIPANT& participant : ParticipantsOf(list)) {
        const std::shared_ptr<Member> member(new Member(ToLocal(participant)));
        // Newer servers may have more states. They mean nothing for a user who takes part: otherwise, a host
        // could not mute the user.
        if (member->isSelf && member->state > kHasLeft && !isInAudience) member->state = kInConf;
        if (HandleEarlierConnection(member)) continue;
        if (const std::shared_ptr<Member> earlier = TakeEarlierConnection(*member)) {
            DealMember(earlier, changes);
            if (earlier->userId == participants.GetUserIdByPid(ParticipantId(member->participantId)))
                continue;
        }
        member->userId = FindInAudienceOrWaitingRoom(*member);
        if (member->userId != 0) {
            LOG(Info) << "become audience or waiting,do not neep process" << member->userId;
            member->removeState = kRemoved;
        } else {
            member->userId = participants.GenerateUserId(*member);
        }
        DealMember(member, changes);
        if (member->isSelf && !HasLeft(*member)) {
            SpecialMembers& special = MemberLists::Get().special;
            special.viewType = participant.viewType;
            special.viewUserId =
                participants.GetUserIdByPid(ParticipantId(copying::TextOf(participant.viewPid)), false);
        }
    }
    FollowRejoins();
    return TellChanges(changes);
}

void ConfMemberManager::DealMember(const std::shared_ptr<Member>& member, Changes& changes) {
    changes.members.push_back(member);
    const ConfInfoRecord& detail = Detail();
    member->confServerType = detail.m_confServerType;
    if (member->removeState == kRemoved) return Remove(member);
    if (member->state == kInConf) {
        DealOnlineMember(member);
    } else if (!member->display && !member->delType && !detail.confStatus.isBreakoutSubConf &&
               CanBeCalled(*member) && HasRoomInOfflineList(*member, changes.updateType)) {
        member->isCohost = 0;
        member->isRollCall = 0;
        SetMemberListMembership(kOffline, member);
        ForgetSpecialUserIds(member->userId);
    } else {
        Remove(member);
    }

    AuxDataConfMang& share = AuxDataConfMang::GetInstance();
    if (!share.IsAuxShareMode()) changes.shares.Follow(*member);
    share->CheckNeedReNoticeRecWhiteBoard(member->userId);
    if (member->isSharing && !member->isSelf) {
        SharerInfo sharer{};
        COPY_FIELDS(sharer, *member, participantId, clientDeviceType);
        OkoSetGlobalCfg(CFG_SHARER, &sharer, sizeof sharer);
        share->HandleAllMemberInfo(sharer);
    }
}

ConfViews::People ConfMemberManager::TellChanges(Changes& changes) {
    const ConfInfoRecord& detail = Detail();
    LimitAbsentMembers(changes.members);
    if (changes.updateType != kWholeList) ParticipantUserHelper::GetInstance().ForgetUnlisted();
    CallbackToQvosdkHelper::NotifyAttendeeListChanged(changes.members);
    if (changes.shares.HasAny() && !detail.isLiveWebinarAudience) {
        AuxDataConfMang::GetInstance()->HandleSharingParticipantState(changes.shares.IsAnotherSharing());
    }
    // In the audience, the user is in a list that comes later. A user who watches the live stream is in none.
    if (detail.m_selfInfo.userId != 0 || detail.isLiveWebinarAudience) {
        CallbackToQvosdkHelper::OnSelfStateInfoChanged(detail);
    }

    return ShownParticipants(detail.m_selfInfo.userId);
}

void ConfMemberManager::DealOnlineMember(const std::shared_ptr<Member>& member) {
    SpecialMembers& special = MemberLists::Get().special;
    CheckNameChange(*member);
    ParseCapabilities(*member);
    if (member->isSelf) {
        constexpr uint32_t kConfirmed = 2;
        const uint32_t before = Detail().m_selfInfo.interpreterState;
        UpdateSelfInfo(*member);
        if (before != kConfirmed && Detail().m_selfInfo.interpreterState == kConfirmed) {
            DigitalHumanMgr::GetInstance().HandleInterpreterBindAvaTrixRoom();
        }
        special.isCreator = member->isCreator != 0;
    }

    UpdateSpecialUserId(special.broadcast, member->userId, member->isBroadcasted);
    UpdateSpecialUserId(special.broadcastAuxPic, member->userId, member->isBroadcastedAuxPic);
    UpdateSpecialUserId(special.host, member->userId, member->role == QVOSDK::CONF_ROLE_CHAIRMAN);
    UpdateSpecialUserId(special.rollCall, member->userId, member->isRollCall);

    const bool hasVideo = PublicUtil::IsVideoMediaType(static_cast<uint8_t>(member->mediaType));
    if (!hasVideo && Detail().confStatus.showAudioMembersAsVideo) {
        member->mediaType = 2;
        member->cameraState = 3;
        SetMemberListMembership(kVideo | kRealAudio, member);
    } else {
        SetMemberListMembership(hasVideo ? kVideo : kAudio, member);
    }
}

// ---- Two connections with the same names ----

/// Runs the timer while some later connections are only assumed to be rejoins.
void ConfMemberManager::FollowRejoins() {
    constexpr uint32_t kSecond = 1000;
    const MemberLists& lists = MemberLists::Get();
    if (lists.rejoins.IsEmpty() && lists.audienceRejoins.IsEmpty()) {
        m_rejoinTimer.Stop();
    } else if (!m_rejoinTimer.IsRunning()) {
        m_rejoinTimer.StartRepeating(kSecond);
    }
}

/// Whether the application knows this connection by what it shares, draws or controls. A data conference has
/// numbers of its own for that, so there the answer is always no.
static bool IsInUse(const Member& connection) {
    return AuxDataConfMang::GetInstance()->IsInUse(EngineId(connection.rtcUserId));
}

/// Whether the application's windows for the common userId show the earlier of two connections: its share, or
/// else its camera. Then it keeps the userId. Otherwise the later one does: if the participant has rejoined,
/// it is the one that is alive.
static bool IsEarlierKept(const Member& earlier, const Member& later) {
    constexpr uint32_t kCameraOpen = 1;
    if (IsInUse(earlier) != IsInUse(later)) return IsInUse(earlier);
    return earlier.cameraState == kCameraOpen && later.cameraState != kCameraOpen;
}

/// The server has not reported in time that the earlier connection has ended. So the application is told of
/// both.
void ConfMemberManager::SeparateConnections() {
    MemberLists& lists = MemberLists::Get();
    ParticipantUserHelper& participants = ParticipantUserHelper::GetInstance();
    const WatchedPeople watched;
    Changes changes;
    for (const MemberPtr& known : lists.rejoins.TakeOverdue()) {
        const MemberPtr listed = FindPresent(known->userId);
        const std::shared_ptr<Member> earlier = CopyOfOne(*known);
        if (!listed) {  // the later connection has another number, and so another userId already
            participants.AssignUserId(earlier->userId, *earlier);
            DealMember(earlier, changes);
            continue;
        }
        const std::shared_ptr<Member> later = CopyOfOne(*listed);
        // If `showAudioMembersAsVideo` is set, a participant without video is listed as one with video.
        // DealMember needs the real media type.
        if (lists.realAudio.Find(known->userId)) later->mediaType = 1;
        const auto& [keeping, other] =
            IsEarlierKept(*earlier, *later) ? std::pair(earlier, later) : std::pair(later, earlier);
        other->userId = participants.AssignUserId(0, *other);
        participants.AssignUserId(keeping->userId, *keeping);  // last, because the number stands for this one
        LOG(Info) << "userId " << keeping->userId << " has two connections, the other one is "
                  << other->userId;
        DealMember(earlier, changes);
        DealMember(later, changes);
    }
    const bool isAudienceChanged = SeparateAudience();
    FollowRejoins();
    if (!changes.members.empty()) {
        const ConfViews::People shown = TellChanges(changes);
        AuxDataConfMang::GetInstance()->RefreshShareMemberState();
        TellMembers(false);
        m_views.HandleConfModeTypeChange(shown);
        ShowMembers(shown);
    }
    if (isAudienceChanged) {
        TellAudience();
        TellConfState();
    }
    watched.ShowWhoCameBack();
}

// ---- What follows from the participants ----

void ConfMemberManager::CountMembers() {
    const MemberLists& lists = MemberLists::Get();
    ConfStatus& status = Detail().confStatus;
    Detail().isCreator = lists.special.isCreator;
    status.videoMemberCount = lists.video.Size();
    status.audioMemberCount = lists.audio.Size();
    status.offlineMemberCount = lists.offline.Size();
    status.hasHost = lists.special.host != 0;
    status.confHost = lists.special.host;
}

/// Reports whether the user may see shares. A call between two participants becomes a conference when a third
/// joins.
void ConfMemberManager::UpdateViewShare() {
    ConfStatus& status = Detail().confStatus;
    const uint32_t presentCount = status.videoMemberCount + status.audioMemberCount;
    if (!status.isP2PConf) {
        CallbackToQvosdkHelper::HandleViewShareState(Detail(), !m_breakouts.HasSetting());
    } else if (presentCount == 2) {
        CallbackToQvosdkHelper::HandleViewShareState(Detail(), true);
    }
    if (presentCount + status.offlineMemberCount > 2) status.isP2PConf = 0;
}

void ConfMemberManager::NotifyUIAudienceInfo(const tagCONFCTRL_S_CONF_STATUS& list) {
    const bool isWebinar = Detail().m_isWebinar != 0;
    tagQvoAudienceSizeInfo sizes{};
    if (isWebinar) COPY_FIELDS(sizes, list, showAudienceMode, audienceCountReal, audienceCountMultiple);
    LOG_FREQUENT(Info) << "showAudienceMode: " << sizes.showAudienceMode
                       << ", audienceCountReal: " << sizes.audienceCountReal
                       << ", audienceCountMultiple: " << sizes.audienceCountMultiple;
    if (CallbackToQvosdkHelper::IsCachedTripleChanged(sizes)) {
        MsgCenter::NotifyUI<UIMSG_NOTIFY_QUERY_ATTENDEE_NUMBER_NOTIFY>(0, 0, &sizes);
        CallbackToQvosdkHelper::OnAudienceInfoSizeChanged(&sizes);
    }
    CallbackToQvosdkHelper::OnAudienceListLimitChanged(isWebinar ? list.audienceListLimit : 0);
}

/// Called once in each conference.
void ConfMemberManager::HandleFirstAttendeeListChanged() {
    LOG(Info) << "notify login start conf";
    tagQvoStartedConf started{};
    CopyText(started.participantId, Detail().m_selfInfo.participantId);
    CopyText(started.confId, Detail().confStatus.confId);
    keylogname::Set(started.confId, started.participantId);
    MsgCenter::GetInstance().NotifyLogicEvent(LOGIC_EVENT_CONF_STARTED, 0, 0, &started, sizeof started);
}

/// Adds the conference to the local history. Tried with each list until the history has accepted it.
void ConfMemberManager::RecordConfInfoToDb(const tagCONFCTRL_S_CONF_STATUS& list) {
    if (m_hasRecordConfInfo->exchange(true)) return;
    tagQvoHistoryConfInfo info{};
    COPY_FIELDS(info, list, confId, mediaType, scheduserName);
    CopyText(info.subject, list.confSubject);
    CopyText(info.vmrConferenceId, Detail().vmrConfId);
    CopyText(info.startTime, FormatStartTime(copying::TextOf(list.startTime)));
    info.reserved3 = list.historyValue;
    const auto tryAgain = [isAdded = m_hasRecordConfInfo] { *isAdded = false; };
    if (ConfHistory::AddLocalHistoryConfInfo(&info, tryAgain)) tryAgain();
}
