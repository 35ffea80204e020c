// The audience of a webinar and the waiting room.

#include "confctrl/CallConfController.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "confctrl/MemberPrint.h"
#include "confctrl/record/LocalRecorder.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/ConfRequests.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/MemberRecords.h"
#include "people/ParticipantUserHelper.h"
#include "people/SortedContainer.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "qvo_utils/public_util.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

enum Mode : uint32_t { kNewOrChanged = 0, kRemoved = 1 };
constexpr uint32_t kWholeList = 0;

template <class Entry>
std::span<const Entry> EntriesOf(const Entry* entries, uint32_t count) {
    return {entries, entries ? count : 0};
}

}  // namespace

/// A participant who is in the audience or in the waiting room is removed from those who have left.
bool ConfMemberManager::ClearSameOfflineMember(uint32_t userId) {
    MemberLists& lists = MemberLists::Get();
    if (!lists.offline.IsExistMem(userId)) return false;
    LOG(Info) << "clearSameOfflineMember" << userId;
    lists.DeleteMember(userId);
    return true;
}

// ---- The audience ----

static void UpdateRaisedHand(uint32_t userId) {
    MemberLists& lists = MemberLists::Get();
    const SortAudienceMap::Ptr known = lists.audience.Share(userId);
    if (known && known->isHandup) {
        lists.audienceHandsUp.Add(known);
    } else {
        lists.audienceHandsUp.Delete(userId);
    }
}

/// The same as HandleEarlierConnection for members (MemberAttendees.cpp).
static bool HandleEarlierConnection(const tagCONFCTRL_S_AUDIENCE& entry) {
    MemberLists& lists = MemberLists::Get();
    const std::string pid(copying::TextOf(entry.participantId));
    const uint32_t userId = ParticipantUserHelper::GetInstance().FindRejoined(pid.c_str());
    if (!lists.audience.Find(userId)) return false;
    const SortAudienceMap::Ptr earlier = lists.audienceRejoins.Find(userId);
    const bool isEarlier = earlier && earlier->participantId == pid;
    if (entry.mode == kRemoved) {
        if (isEarlier) lists.audienceRejoins.Take(userId);  // the later connection is a rejoin
        return true;
    }
    if (!isEarlier) return false;
    lists.audienceRejoins.Update(
        std::make_shared<tagQvoAudienceInfo>(SortAudienceMap::Renewed(*earlier, entry)));
    return true;
}

/// If the later of two connections with the same names leaves first, the earlier one takes its place. Returns
/// false if the entry still has to be handled.
static bool ReplaceLaterConnection(const tagCONFCTRL_S_AUDIENCE& entry) {
    if (entry.mode != kRemoved) return false;
    ParticipantUserHelper& participants = ParticipantUserHelper::GetInstance();
    MemberLists& lists = MemberLists::Get();
    const uint32_t userId =
        participants.GetUserIdByPid(ParticipantId(copying::TextOf(entry.participantId)), false);
    const SortAudienceMap::Ptr known = lists.audienceRejoins.Take(userId);
    if (!known || known->participantId == copying::TextOf(entry.participantId)) return false;
    tagQvoAudienceInfo earlier = *known;
    // The later connection may be that of a panelist now, who keeps the userId.
    const bool isUserIdInUse = lists.video.Find(userId) || lists.audio.Find(userId);
    earlier.userId = participants.AssignUserId(isUserIdInUse ? 0 : userId, earlier);
    lists.audience.Add(earlier);
    UpdateRaisedHand(earlier.userId);
    return !isUserIdInUse;
}

void ConfMemberManager::HandleAudienceListUpdate(const OkoMsgData& msg) {
    const auto* list = Payload<tagCONFCTRL_S_AUDIENCE_LIST>(msg);
    if (!list) return;
    PrintAudienceInfo(*list);
    const WatchedPeople watched;
    DealAudienceListData(*list);
    FindActiveSpeaker();
    AuxDataConfMang::GetInstance()->HandleAttendeeListUpdate();
    // The user may have been moved to the audience since the join.
    if (!RestoreWishes()) watched.ShowWhoCameBack();
}

void ConfMemberManager::DealAudienceListData(const tagCONFCTRL_S_AUDIENCE_LIST& list) {
    ConfInfoRecord& detail = Detail();
    if (detail.m_isEnterWaitingRoom) {
        LOG(Error) << "isEnterWaitingRoom,return";
        return;
    }
    MemberLists& lists = MemberLists::Get();
    const auto rejoins = lists.audienceRejoins;
    if (list.msgMode == kWholeList) {
        lists.audience.Clear();
        lists.audienceHandsUp.Clear();
        lists.audienceRejoins = {};
    }
    bool isAttendeeRemoved = false;
    ParticipantUserHelper& participants = ParticipantUserHelper::GetInstance();
    for (const tagCONFCTRL_S_AUDIENCE& entry : EntriesOf(list.audiences, list.updateCount)) {
        tagQvoAudienceInfo reported = ToLocal(entry);
        if (HandleEarlierConnection(entry) || ReplaceLaterConnection(entry)) continue;
        // The list leaves out an unchanged type, but participants are recognised by it.
        if (!entry.clientDeviceTypeChanged) {
            const uint32_t userId = participants.GetUserIdByPid(ParticipantId(reported.participantId), false);
            const tagQvoAudienceInfo* before = lists.audience.Find(userId);
            if (before) reported.clientDeviceType = before->clientDeviceType;
        }
        reported.userId = participants.GenerateAudienceUserId(reported);
        isAttendeeRemoved |= ClearSameOfflineMember(reported.userId);
        LOG(Info) << "userId = " << reported.userId << ", mode = " << reported.mode
                  << ", participantId = " << reported.participantId << ", isSelf = " << reported.isSelf;
        const SortAudienceMap::Ptr old = lists.audience.Share(reported.userId);
        if (entry.mode == kNewOrChanged) lists.audience.Update(entry, reported);
        if (entry.mode == kRemoved) lists.audience.Delete(reported.userId);

        const SortAudienceMap::Ptr known = lists.audience.Share(reported.userId);
        if (old && known && strcmp(old->name, known->name) != 0) {  // the data conference has a list of names
            AuxDataConfMang::GetInstance()->UpdateMemberName(known->name, known->number, 0,
                                                             known->clientDeviceType, old->name);
        }
        UpdateRaisedHand(reported.userId);
        if (known && reported.isSelf) UpdateSelfInAudience(entry, reported);
    }
    if (list.msgMode != kWholeList) participants.ForgetUnlisted();
    lists.audienceRejoins.KeepTimes(rejoins);
    FollowRejoins();
    LOG(Info) << "audience update selfUserId:" << detail.m_selfInfo.userId;
    lists.audience.PrintSortList();
    TellAudience();
    if (isAttendeeRemoved) {
        LOG(Info) << "report attendee";
        CallbackToQvosdkHelper::OnAttendeeListChanged(true);
    }
    m_views.ReplayCustomMultiPic();
    TellConfState();
}

void ConfMemberManager::TellAudience() {
    const SortAudienceMap& audience = MemberLists::Get().audience;
    ConfStatus& status = Detail().confStatus;
    UpdateHandsUp();
    status.audienceSize = audience.Size();
    LOG(Info) << "m_audienceList.Size() = " << status.audienceSize
              << ", stateInfo.handsupCount = " << status.handsupCount;
    CallbackToQvosdkHelper::OnAudienceListChanged();
}

/// The same as SeparateConnections, for the audience. Returns whether the list has changed.
bool ConfMemberManager::SeparateAudience() {
    MemberLists& lists = MemberLists::Get();
    ParticipantUserHelper& participants = ParticipantUserHelper::GetInstance();
    bool isChanged = false;
    for (const SortAudienceMap::Ptr& known : lists.audienceRejoins.TakeOverdue()) {
        const SortAudienceMap::Ptr later = lists.audience.Share(known->userId);
        tagQvoAudienceInfo earlier = *known;
        earlier.userId = participants.AssignUserId(later ? 0 : known->userId, earlier);
        lists.audience.Add(earlier);
        UpdateRaisedHand(earlier.userId);
        isChanged = true;
        if (later) participants.AssignUserId(later->userId, *later);
    }
    return isChanged;
}

/// The state of the conference comes with the attendee list, which may come later than this one.
void ConfMemberManager::TellConfState() const {
    if (Detail().m_hasRecvPartInfo) CallbackToQvosdkHelper::OnConfStateInfoChanged(Detail());
}

/// Called if the user is in the audience.
void ConfMemberManager::UpdateSelfInAudience(const tagCONFCTRL_S_AUDIENCE& entry,
                                             const tagQvoAudienceInfo& reported) {
    ConfInfoRecord& detail = Detail();
    SelfInfo& self = detail.m_selfInfo;
    const tagQvoAudienceInfo& known = *MemberLists::Get().audience.Find(reported.userId);
    // The microphone is opened by the user, or by a host if the conference allows that, but never by a list.
    // For a user who may speak, a list does not close it either if it only repeats an earlier state, as after
    // a break.
    const bool isKnownMuteState = WasMutedRecently() || detail.m_lastNmxMuteState;
    const bool mayMicStayOpen = known.speakable && isKnownMuteState;
    DeviceManager& devices = DeviceManager::GetInstance();
    if (known.isMute && !mayMicStayOpen) devices.OpenMic(false);
    detail.m_lastNmxMuteState = known.isMute;
    const bool isMuteHoldOn = detail.confStatus.muteReconcileHold != 0;
    if (entry.isMuteChanged && !entry.isMute && !devices.m_micDetail.IsOpen() && !isMuteHoldOn) {
        // The servers list an open microphone that is closed. They are told, so that no participant waits for
        // the user to speak. With `selfMutedAt`, the next list does not close a microphone that a host opens
        // meanwhile.
        detail.selfMutedAt = VESK_GetSysRunTimeEx();
        oko_confctrl_ind_dev_status(detail.confHandle, 1, 0);
    }
    if (entry.mode == kNewOrChanged && reported.role != detail.confStatus.confRole) {
        UtEventNotify::State().selfRole = reported.role;
        m_conf.SwitchRoleEnd(reported.role);
        ConfOwner::Get().ConfigPublicConfParamCache();
    }
    TakeSelfName(known.name);
    // A host no longer lets the user speak. So the devices close, and do not open by themselves, even if the
    // user becomes a panelist later.
    if (self.speakable && !known.speakable) {
        if (devices.m_micDetail.IsOpen()) CallConfController::GetInstance().MuteSelf(1, 0);
        if (devices.m_camDetail.IsOpen() || devices.m_camDetail.IsToStayOpen()) {
            devices.OpenCamera(kDeviceClosed, true);
            MsgCenter::NotifyUI(UIMSG_NOTIFY_DEVICES_STATE, QVO_DEVICE_CAMERA,
                                devices.m_camDetail.StateForApplication());
        }
        devices.m_devicesToReopen.ForgetMic();
        CurrentWishes().isMicOpenedByUser = false;
    }

    constexpr uint32_t kMayRecord = 1;  // a bit of `forbidden`, in spite of its name
    COPY_FIELDS(self, known, role, isHandup, aliasCN, aliasEN, number, rtcUserId, userAgent, extendedField,
                realNameAccount, userId, speakable, isAnonymous, participantId, speakChannel, listenChannel,
                thirdAccount, userUuid, accountId, orgId);
    COPY_FIELDS(self, reported, isListenOriginalVoice, excludeOriginalVoiceSubType);
    self.forbidden &= ~kMayRecord;
    self.hasLocalRecordPermission = self.hasRetrieveHostPermission = self.isCohost = 0;
    self.localRecordState = self.audioRecordState = 0;
    if (m_isWaitingListSubscribed) ClearWaitingList();
    self.isSharing = self.isInviteShare = self.canBeSetAsAudience = 0;
    self.interpreterState = self.isInterpreter = self.hasConfirm = 0;  // the audience has no interpreters
    LOG(Info) << "isHandup = " << self.isHandup << ", userId = " << self.userId
              << ", speakable = " << self.speakable
              << ", isMicOpen = " << DeviceManager::GetInstance().m_micDetail.IsOpen()
              << ", speakChannel = " << self.speakChannel << ", listenChannel = " << self.listenChannel;
    TellWhoSelfIs();
    TransAudienceRtcRole(self.speakable);
    ReopenDevicesOfSpeaker();
    TellConfState();
    CallbackToQvosdkHelper::OnSelfStateInfoChanged(detail);
    CallbackToQvosdkHelper::ReportMeetingInfo(detail);  // it contains the user's role
}

/// A user in the audience who may speak takes part in the media room; the others only receive.
void ConfMemberManager::TransAudienceRtcRole(uint32_t speakable) {
    constexpr uint32_t kJoiner = 0;
    constexpr uint32_t kPlayer = 2;
    constexpr uint32_t kPlayerInLanguageRoom = 5;
    const uint32_t rtcRole = Detail().rtcRole;
    LOG(Info) << "speakable = " << speakable;
    const uint32_t role = speakable ? kJoiner : kPlayer;
    if (rtcRole != (speakable ? kPlayer : kJoiner)) return;
    LOG(Info) << "my rtc role trans to " << (speakable ? "joiner" : "player");
    if (speakable) m_conf.LeaveLiveStream();
    m_conf.RtcSetUserRole(role);
    DeviceManager& devices = DeviceManager::GetInstance();
    if (speakable && devices.m_userDeviceConfig.localRender.render)
        devices.CreateRenderWithSavedSetting(RENDER_LOCAL);  // the engine has refused it until now

    std::string languageRoomId = NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).roomId;
    if (languageRoomId.empty()) languageRoomId = NMXAdaptor::GetRoomInfo(NMXAdaptor::kListenRoom).roomId;
    if (languageRoomId.empty()) {
        LOG(Info) << "languageRoomId is empty";
        return;
    }
    m_conf.RtcSetUserRoleInRoom(languageRoomId, speakable ? kJoiner : kPlayerInLanguageRoom);
}

/// Each join closes the devices of the audience. Only the first lists after it tell whether the user may
/// still speak, and whether hosts have muted all participants meanwhile. They come in any order.
void ConfMemberManager::ReopenDevicesOfSpeaker() {
    if (!Detail().m_hasRecvPartInfo || Detail().m_selfInfo.userId == 0) return;
    DeviceManager& devices = DeviceManager::GetInstance();
    const auto wanted = std::exchange(devices.m_devicesToReopen.ofSpeaker, {});
    if (!MaySpeak()) return;
    const ConfStatus& status = Detail().confStatus;
    const bool mustBeMuted =
        Detail().joinMicMode == kJoinWithClosedMic || (status.isAllMuted && !status.isAllowUnmute);
    if (wanted.mic && !mustBeMuted) {
        const int result = CallConfController::GetInstance().MuteSelf(0, 0);
        devices.m_devicesToReopen.KeepMic(static_cast<tagSDKERR>(result));
    }
    if (wanted.camera) devices.ReopenCamera();
}

// ---- The waiting room, which only hosts see ----

void ConfMemberManager::HandleWaitingListUpdate(const OkoMsgData& msg) {
    ConfInfoRecord& detail = Detail();
    const auto* list = Payload<tagCONFCTRL_S_WAITING_LIST>(msg);
    if (!list || (detail.m_selfInfo.role != QVOSDK::CONF_ROLE_CHAIRMAN && !detail.m_selfInfo.isCohost))
        return;
    PrintWaitingInfo(*list);

    SortWaitingMap& waiting = MemberLists::Get().waiting;
    if (list->msgMode == kWholeList) waiting.Clear();
    LOG(Info) << "param->num_of_waiting = " << list->updateCount;
    for (const tagCONFCTRL_S_WAITING& entry : EntriesOf(list->waitings, list->updateCount)) {
        tagQvoWaitingInfo participant = ToLocal(entry);
        participant.userId = ParticipantUserHelper::GetInstance().GenerateWaitingUserId(participant);
        LOG(Info) << "waitingInfo.userId = " << participant.userId
                  << ", waitingInfo.mode = " << participant.mode
                  << ", waitingInfo.participantId = " << participant.participantId
                  << ", waitingInfo.waitingState = " << participant.waitingState;
        if (entry.mode == kNewOrChanged) waiting.Update(entry, participant);
        if (entry.mode == kRemoved) waiting.Delete(participant.userId);
        if (ClearSameOfflineMember(participant.userId)) CallbackToQvosdkHelper::OnAttendeeListChanged(true);
    }
    detail.confStatus.waitingSize = waiting.Size();
    CallbackToQvosdkHelper::OnWaitingListChanged();
}

void SetWaitingMemberState(uint32_t userId, uint32_t state) {
    SortWaitingMap& waiting = MemberLists::Get().waiting;
    const tagQvoWaitingInfo* known = waiting.Find(userId);
    if (!known) return;
    tagQvoWaitingInfo participant = *known;
    participant.waitingState = state;
    waiting.Add(participant);
    CallbackToQvosdkHelper::OnWaitingListChanged();
}

void ResetAllWaitingMemberStates(uint32_t state) {
    SortWaitingMap& waiting = MemberLists::Get().waiting;
    for (const tagQvoWaitingInfo* known : SortWaitingMap::Order(waiting.InOrder())) {
        tagQvoWaitingInfo participant = *known;
        participant.waitingState = state;
        waiting.Add(participant);
    }
    CallbackToQvosdkHelper::OnWaitingListChanged();
}

tagSDKERR ConfMemberManager::RemoveWaitingAttendee(uint32_t userId, uint32_t isRemoveAll) {
    LOG(Info) << "RemoveWaitingAttendee isRemoveAll = " << isRemoveAll;
    const SortWaitingMap& waiting = MemberLists::Get().waiting;
    SortWaitingMap::Order participants;
    if (isRemoveAll) {
        participants = waiting.InOrder();
    } else if (const tagQvoWaitingInfo* participant = waiting.Find(userId)) {
        participants = {participant};
    } else {
        LOG(Error) << "user not found, return";
        return SDKERR_INVALID_ARGUMENT;
    }
    std::vector<tagCONFCTRL_S_REMOVE_WAITING_ITEM> items;
    for (const tagQvoWaitingInfo* participant : participants) {
        LOG(Info) << "participant_id = " << participant->participantId
                  << " number = " << commonutil::PublicUtil::FilterSensitiveWord(participant->number);
        COPY_FIELDS(items.emplace_back(), *participant, number, participantId);
    }
    return ConfRequests::Note<CONFCTRL_E_EVT_REMOVE_WAITING_ATTENDEE_RESULT>(
        oko_confctrl_remove_waiting_attendee(
            Detail().confHandle, {isRemoveAll != 0, static_cast<uint32_t>(items.size()), items.data()}));
}

/// The host has sent the user back to the waiting room. The conference object ends here.
void ConfMemberManager::HandleMoveToWaitingRoom(const OkoMsgData& msg) {
    if (ConfOwner::Get().IsSentToWaitingRoomEarly(msg)) return;
    ConfInfoRecord& detail = Detail();
    detail.m_isEnterWaitingRoom = 1;
    m_conf.ClearConfData();
    LOG(Info) << "HandleMoveToWaitingRoom in";
    tagQvoWaitingRoomInfo room{};
    COPY_FIELDS(room, detail.confStatus, confId, confSubject);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_WAITING_ROOM_INFO>(SDKERR_SUCCESS, 0, &room);
    CallbackToQvosdkHelper::OnWaitingRoomInfoNotify(&room);
    CallbackToQvosdkHelper::OnJoinStatusChanged(QVOSDK::JOIN_STATUS_WAITING_ROOM);
    CallbackToQvosdkHelper::OnAttendeeListChanged(true);
    m_conf.StopLocalRecord(RECORD_STOP_WAITING_ROOM);
    ConfOwner::Get().ReturnToWaitingRoom();
}
