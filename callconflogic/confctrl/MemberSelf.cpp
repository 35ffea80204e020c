// The user as one of the members: names, role, microphone, and the first information on the conference. Also
// the participant whose raised hand is shown.

#include <algorithm>
#include <charconv>

#include "confctrl/CallConfController.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "confctrl/record/LocalRecorder.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/AudioChipEncryptUtil.h"
#include "oko_cfg.h"
#include "oko_confctrl/operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentStay.h"
#include "people/People.h"
#include "people/SortConfSet.h"
#include "people/SortedContainer.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxDataConfMang.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/OwnedRecord.h"

namespace {

/// The number that the digits in the text make. Only the last 19 digits count. 0 if there are none.
uint64_t ConvertNumToInt64(std::string_view number) {
    constexpr size_t kMaxDigits = 19;
    std::string digits;
    std::ranges::copy_if(number, std::back_inserter(digits), [](char c) { return c >= '0' && c <= '9'; });
    if (digits.size() > kMaxDigits) digits.erase(0, digits.size() - kMaxDigits);
    uint64_t value = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), value);
    return value;
}

/// Marks in sound and pictures, by which a leak can be traced, are made from the user's number.
void AddSelfNumberToDataGuard(std::string_view number) {
    const int32_t audio = Cfg(CFG_DATA_GUARD_AUDIO);
    const int32_t video = Cfg(CFG_DATA_GUARD_VIDEO);
    if (audio == 0 && video == 0) return;
    const uint64_t key = ConvertNumToInt64(number);  // 0 for a guest without a number
    OkoSetGlobalCfg(CFG_DATA_GUARD_KEY1, &key, sizeof key);
    OkoSetGlobalCfg(CFG_DATA_GUARD_KEY2, &key, sizeof key);
    // Numbers of a few digits appear everywhere in the log, so they are not masked.
    constexpr uint64_t kSmallestMaskedNumber = 100'000;
    if (key >= kSmallestMaskedNumber) LogStream::AddSensitiveWord(std::to_string(key));
    LOG(Info) << "enableDataGuardAudio: " << audio << ", enableDataGuardVideo: " << video
              << ", number: " << LogStream::FilterWord(number);
    if (audio) CallAuxNativeSdkFunc(sorvik::nmx::AUX_NATIVE_SDK_FUNC_SET_DATA_GUARD_AUDIO, {.param1 = 1});
}

}  // namespace

// ---- Each attendee list with the user in it ----

void ConfMemberManager::UpdateSelfInfo(tagQvoMemberInfo& self) {
    ConfInfoRecord& detail = Detail();
    SelfInfo& known = detail.m_selfInfo;
    // The servers do not count a whiteboard as a share.
    if (AuxDataConfMang::GetInstance()->IsInWbSharing()) self.isSharing = 1;
    UpdateSelfMute(self);
    OkoSetGlobalInt32Cfg(CFG_SELF_ROLE, self.role);
    HandleSelfRoleChange(self);

    TakeSelfName(self.name);
    if (strcmp(known.aliasCN, self.aliasCN) != 0) SetCfgText(CFG_SELF_ALIAS_CN, self.aliasCN);
    if (strcmp(known.aliasEN, self.aliasEN) != 0) SetCfgText(CFG_SELF_ALIAS_EN, self.aliasEN);
    if (self.isAnonymous && !known.isAnonymous) ConfOwner::Get().ConfigPublicConfParamCache();
    if (self.isListenOriginalVoice == 1) DeviceManager::GetInstance().CloseDownOriginSoundAgc(true);
    const bool wasCohost = known.isCohost != 0;

    COPY_FIELDS(known, self, aliasCN, aliasEN, isHandup, number, rtcUserId, thirdAccount, userId, isAnonymous,
                userUuid, accountId, orgId, interpreterState, isInterpreter, hasConfirm, interpretValue,
                firstLanguage, secondLanguage, listenChannel, speakChannel, isCreator, canBeSetAsAudience,
                isSharing, isInviteShare, shareMode, isListenOriginalVoice, excludeOriginalVoiceSubType,
                userAgent, isCohost, participantId, localRecordState, audioRecordState,
                hasLocalRecordPermission, hasLocalRecordCapability, capability42, arAssistState,
                isCollaborator, askHelpStatus, forbidden, permissionChangeReason,
                hasWaitingRoomChatCapability, hasRetrieveHostPermission, viewPriority, projectionRole);
    known.role = detail.confStatus.confRole = self.role;
    if (!wasCohost && self.isCohost) SubscribeWaitingList();
    if (wasCohost && !self.isCohost && detail.confStatus.confRole != QVOSDK::CONF_ROLE_CHAIRMAN)
        ClearWaitingList();

    LOG(Info) << "userId:" << self.userId << ", participantId:" << self.participantId
              << ", isCohost:" << self.isCohost << ", clientCapabilities:" << self.clientCapabilities
              << ", hasLocalRecordPrivildge:" << self.hasLocalRecordPermission
              << ", arAssistState:" << self.arAssistState << ", isCollaborator:" << self.isCollaborator
              << ", askHelpStatus:" << self.askHelpStatus
              << ", hasRetrieveHostPermission:" << self.hasRetrieveHostPermission
              << ", viewPriority:" << self.viewPriority << ", forbidden:" << self.forbidden;
    CallbackToQvosdkHelper::OnSelfStateInfoChanged(detail);
    TellWhoSelfIs();
}

/// Tells the user's id and number to the parts of the library that need them. Also called if the user is in
/// the audience.
void ConfMemberManager::TellWhoSelfIs() {
    const SelfInfo& self = Detail().m_selfInfo;
    LocalRecorder::SetSelfUserInfo(self.userId);
    AddSelfNumberToDataGuard(self.number);
    // A wish that the lists show need not be requested again after a break.
    StayWishes& wishes = CurrentWishes();
    if (wishes.name == self.name) wishes.name.clear();
    const bool isShown = wishes.hand.wanted == (self.isHandup != 0);
    if (isShown && !m_conf.IsRejoiningToRaiseHand()) wishes.hand.wanted.reset();
}

void ConfMemberManager::TakeSelfName(const char* name) {
    SelfInfo& self = Detail().m_selfInfo;
    if (strcmp(self.name, name) == 0) return;
    LOG(Info) << "update name by cms list, new name: " << LogStream::FilterWord(name);
    TakeNameFromServers(name);
    m_conf.ChangeSelfName(name);
    CopyText(self.name, name);
}

void ConfMemberManager::HandleSelfRoleChange(const tagQvoMemberInfo& self) {
    const ConfStatus& status = Detail().confStatus;
    const int32_t oldRole = status.confRole;
    if (self.role == oldRole) return;
    UtEventNotify::State().selfRole = self.role;
    if (Detail().m_confServerType == QVOSDK::CONF_SERVER_MCU) return;

    if (oldRole == QVOSDK::CONF_ROLE_AUDIENCE)
        m_conf.SwitchRoleEnd(QVOSDK::CONF_ROLE_ATTENDEE);  // a host takes part as well
    if (self.role == QVOSDK::CONF_ROLE_CHAIRMAN && status.isSupportWaitingRoom) SubscribeWaitingList();
    if (self.role == QVOSDK::CONF_ROLE_CHAIRMAN || oldRole == QVOSDK::CONF_ROLE_AUDIENCE) {
        ConfOwner::Get().ConfigPublicConfParamCache();
    } else if (self.role == QVOSDK::CONF_ROLE_ATTENDEE && !self.isCohost) {
        ClearWaitingList();
    }
}

/// A user who joins as host has no change of role, and an earlier subscription may have been refused. So this
/// checks with each list.
void ConfMemberManager::FollowWaitingRoom() {
    const ConfInfoRecord& detail = Detail();
    const SelfInfo& self = detail.m_selfInfo;
    const bool isHost = (self.role == QVOSDK::CONF_ROLE_CHAIRMAN || self.isCohost) &&
                        detail.m_confServerType != QVOSDK::CONF_SERVER_MCU;
    if (isHost && detail.confStatus.isSupportWaitingRoom && !m_isWaitingListSubscribed)
        SubscribeWaitingList();
}

/// Only hosts see the waiting list.
void ConfMemberManager::SubscribeWaitingList() {
    m_isWaitingListSubscribed =
        oko_confctrl_subscribe_by_msg(Detail().confHandle, 1, "WaitingListNotify,WaitingRoomImNotify") == 0;
}
void ConfMemberManager::ClearWaitingList() {
    m_isWaitingListSubscribed = false;
    MemberLists::Get().waiting.Clear();
    CallbackToQvosdkHelper::OnWaitingListChanged();
}

// ---- The microphone here and its state on the server ----

/// Whether the microphone was closed or opened a moment ago. Then a list that shows it as muted may be out of
/// date.
bool ConfMemberManager::WasMutedRecently() const {
    constexpr uint64_t kMaxListDelay = 5000;  // milliseconds
    const uint64_t mutedAt = Detail().selfMutedAt;
    return mutedAt != 0 && VESK_GetSysRunTimeEx() - mutedAt < kMaxListDelay;
}

/// Whether a host has muted all participants during the break and forbidden them to unmute. Then the user is
/// muted as well.
bool ConfMemberManager::WasMutedWhileAway(const tagQvoMemberInfo& self) const {
    const ReconnectInfo& lastBreak = CurrentRejoin().GetReconnectInfo();
    if (!lastBreak.isReconnectJoin || lastBreak.wereAllMuted) return false;
    const ConfStatus& status = Detail().confStatus;
    const bool mayAlwaysUnmute =
        self.role == QVOSDK::CONF_ROLE_CHAIRMAN || self.isCohost || self.isInterpreter;
    return status.isAllMuted && !status.isAllowUnmute && !mayAlwaysUnmute;
}

void ConfMemberManager::UpdateSelfMute(tagQvoMemberInfo& self) {
    constexpr uint32_t kMuteCheckDelay = 1000;  // milliseconds
    ConfInfoRecord& detail = Detail();
    DeviceManager& devices = DeviceManager::GetInstance();
    const bool isMcu = detail.m_confServerType == QVOSDK::CONF_SERVER_MCU;
    LOG(Info) << "IsOpenMic: " << devices.m_micDetail.IsOpen()
              << ", isSelfFirstJoinConf: " << detail.isSelfFirstJoinConf << ", isMute: " << self.isMute
              << ", m_lastNmxMuteState: " << detail.m_lastNmxMuteState;
    if (std::exchange(detail.isSelfFirstJoinConf, 0)) {
        if (WasMutedWhileAway(self)) {
            devices.OpenMic(false);
        } else if (isMcu || detail.joinMicMode > kJoinWithClosedMic) {
            detail.muteSelfCheckPending = 1;
            m_muteSelfTimer.Start(kMuteCheckDelay);
        } else if (detail.joinMicMode == kJoinWithClosedMic) {
            devices.OpenMic(false);
        }
    }

    const bool isOpen = devices.m_micDetail.IsOpen();
    uint32_t muteState = m_listedMute = self.isMute;
    if (detail.muteSelfCheckPending) {
        detail.confStatus.isServiceSelfMute = self.isMute;
    } else if (isOpen == (self.isMute != 0) && !detail.confStatus.muteReconcileHold) {
        if (!self.isMute) {
            LOG(Info) << "set server mic to ture";
            const int error = isMcu ? oko_confctrl_mute_attendee(detail.confHandle, self.participantId, 1)
                                    : oko_confctrl_ind_dev_status(detail.confHandle, 1, 0);
            muteState = self.isMute = 1;
            if (error == 0) m_listedMute = 1;  // otherwise it is reported again
        } else if (WasMutedRecently() || (!isMcu && self.isMute == detail.m_lastNmxMuteState)) {
            LOG(Info) << "server mic State not changed，no need operate";
            self.isMute = 0;  // the list is older than what the user has switched
        } else {
            LOG(Info) << "set local mic to ture";
            devices.OpenMic(false);
        }
    }
    // While the server changes who is muted (`muteReconcileHold`), its state is not stored, so that it counts
    // as new afterwards. It is stored if the microphone already agrees with it.
    if (!detail.confStatus.muteReconcileHold || isOpen == (muteState == 0)) {
        detail.m_lastNmxMuteState = muteState;
    }
}

/// Called when `muteReconcileHold` ends. The list that ends it may not contain the user, so the last known
/// state is used. In the audience the user is muted at once.
void ConfMemberManager::HandleEndOfMuteHold() {
    tagQvoMemberInfo self{};
    const SelfInfo& known = Detail().m_selfInfo;
    if (known.role == QVOSDK::CONF_ROLE_AUDIENCE || !GetMemberOrAudienceInfo(known.userId, &self)) return;
    self.isMute = m_listedMute;
    UpdateSelfMute(self);
}

/// A moment after the join, the microphone and its state on the server have settled. If only one of them is
/// closed, the other one is closed as well.
void ConfMemberManager::HandleMuteSelfNotify() {
    ConfInfoRecord& detail = Detail();
    const bool isServiceSelfMute = detail.confStatus.isServiceSelfMute != 0;
    const bool isSelfMute = !DeviceManager::GetInstance().m_micDetail.IsOpen();
    LOG(Info) << "isServiceSelfMute = " << isServiceSelfMute << ", isSelfMute = " << isSelfMute;
    if (!std::exchange(detail.muteSelfCheckPending, 0)) return;
    if (isServiceSelfMute && !isSelfMute) {
        DeviceManager::GetInstance().OpenMic(false);
        CallbackToQvosdkHelper::OnSelfStateInfoChanged(detail);
    } else if (!isServiceSelfMute && isSelfMute) {
        CallConfController::GetInstance().ReportClosedMic();
    }
}

// ---- The first attendee list: the conference's information, once ----

void ConfMemberManager::NotifyUIConfInfo(const tagCONFCTRL_S_CONF_STATUS& list) {
    ConfInfoRecord& detail = Detail();
    // While the user rejoins a breakout conference, its lists keep coming before the user is back.
    if (detail.confInfoNotified || CurrentRejoin().IsRejoiningConf()) return;
    COPY_FIELDS(detail.confStatus, list, chairmanPwd, generalPwd);
    ConfOwner::Get().UpdateJoinConfPassword(SecretText(copying::TextOf(list.generalPwd)));

    const OwnedRecord<tagQvoConfInfo> record;
    tagQvoConfListInfo& info = record->confListInfo;
    COPY_FIELDS(info, list, chairmanPwd, generalPwd, confId);
    CopyText(info.vmrConferenceId, detail.vmrConfId);
    const std::shared_ptr<const SortConfSet> confSet = ConfOwner::Get().GetSortConfSet();
    for (const tagQvoConfListInfo& planned : confSet->Confs()) {
        if (copying::TextOf(planned.confId) != copying::TextOf(list.confId)) continue;
        COPY_FIELDS(detail.confStatus, planned, chairJoinUri, guestJoinUri, audienceJoinUri);
        COPY_FIELDS(info, planned, chairJoinUri, guestJoinUri, audienceJoinUri, subject, startTime, endTime,
                    accessNum, mediaType, supportWaitingRoom);
        info.exConfigInfo.isOpenWaitingRoom = planned.exConfigInfo.isOpenWaitingRoom;
    }
    LOG(Info) << "confSet.size() = " << confSet->Confs().size()
              << ", ckConfInfo.confListInfo.confId = " << info.confId;
    MsgCenter::NotifyUI<UIMSG_NOTIFY_CONF_INFO_WHEN_MEMBER_LIST_CHANGE>(0, 0, record.Share());
    detail.confInfoNotified = 1;

    constexpr uint32_t kMultiShare = 2;
    UtState& usage = UtEventNotify::State();
    usage.confServerType = detail.m_confServerType;
    usage.confUuid = copying::TextOf(list.confUuid);
    UtEventNotify::MarkConfInfoNotifyTime();
    const DeviceManager& devices = DeviceManager::GetInstance();
    UtEventNotify::FinishUtEventJoinConfRemote(
        {.confId = info.confId,
         .micState = devices.m_micDetail.IsOpen(),
         .cameraState = devices.m_camDetail.IsOpen(),
         .mediaType = detail.confStatus.mediaType,
         .isChipEncrypt = detail.isChipEncrypt != 0 && AudioChipEncryptUtil::IsEnabled(),
         .isAuxMultiShare = list.multiShareType == kMultiShare});
}

// ---- Raised hands. One participant is named for all of them, as long as that hand is up ----

void ConfMemberManager::UpdateHandsUp() {
    const MemberLists& lists = MemberLists::Get();
    ConfStatus& status = Detail().confStatus;
    status.memberHandsupCount = lists.handsUp.Size();
    status.audienceHandsupCount = lists.audienceHandsUp.Size();
    status.handsupCount = status.memberHandsupCount + status.audienceHandsupCount;

    const auto show = [&status](const auto* participant) {
        if (!participant) return false;
        CopyText(status.handupName, participant->name);
        status.handupUserId = participant->userId;
        return true;
    };
    if (show(lists.handsUp.Find(status.handupUserId)) ||
        show(lists.audienceHandsUp.Find(status.handupUserId)))
        return;
    status.handupName[0] = '\0';
    status.handupUserId = 0;
    if (lists.handsUp.Size()) {
        show(lists.handsUp.InOrderA().front());
    } else if (lists.audienceHandsUp.Size()) {
        show(lists.audienceHandsUp.InOrder().front());
    }
}
