// What the conference server reports by itself: a host switches the user's microphone or camera, roles and
// languages change, and participants are moved or ask for help.

#include <string_view>
#include <utility>

#include "confctrl/CallConfController.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/IConference.h"
#include "confctrl/Interpretation.h"
#include "confctrl/LanguageRejoin.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/event_payloads.h"
#include "oko_confctrl/join_payloads.h"
#include "oko_os_adapter/vesk.h"
#include "people/BreakoutConfs.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/capi/init_records.h"
#include "qvo/notifications.h"
#include "qvo/sdk/attendee.h"
#include "qvo_utils/common_util.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConfEventNotifier.h"
#include "util/CopyBeginning.h"
#include "util/Log.h"
#include "util/Settings.h"

namespace {

// Kinds of terminals as the server numbers them.
constexpr int32_t kHardTerminal = 3;
constexpr int32_t kDesktopClient = 11;
constexpr int32_t kUnregistered = 99;

uint32_t UserIdOf(const char* participantId) {
    return ParticipantUserHelper::GetInstance().GetUserIdByPid(ParticipantId(participantId));
}

bool IsAudioDisconnected(std::source_location where = std::source_location::current()) {
    if (DeviceManager::GetInstance().GetAudioState() != QVOSDK::AUDIO_STATE_DISCONNECTED) return false;
    LOG_AT(where, Warn) << "audio disconnected, so return";
    return true;
}

void MuteSelf(uint32_t isMute) {
    CallConfController::GetInstance().MuteSelf(isMute, 0);
}

/// What the user says on the phone is not meant for the conference.
bool IsOnThePhone() {
    return GetSettings().telCallStatus == QVOSDK::TEL_CALL_ACTIVE;
}

/// 1: no voice prompt is played when the microphone is muted or opened
uint32_t s_disableMutePrompt = 0;

}  // namespace

// ---- Microphones ----

void ConfCtrlManager::HandleMuteAttendee(const OkoMsgData& msg) {
    const auto* notice = Payload<tagCONFCTRL_S_MUTE_ATTENDEE_NOTIFY>(msg);
    if (!notice) return;
    if (notice->isMute) GetDevices().m_devicesToReopen.ForgetMic();
    if (IsAudioDisconnected()) return;
    LOG(Info) << "HandleMuteAttendee in";

    // `isInviteOpenMic`: a host has to ask the user before the microphone opens. It is known with the first
    // list. Because hosts can change it, it does not suffice: the user must have opened the microphone in
    // this conference before.
    const bool mayOpenUnasked = Detail().confInfoNotified && !Detail().confStatus.isInviteOpenMic &&
                                CurrentWishes().isMicOpenedByUser && !IsOnThePhone();
    const bool isAsked = !notice->isMute && !mayOpenUnasked;
    tagQvoMemberInfo self{};
    const bool isFound = GetMemberOrAudienceInfo(Detail().m_selfInfo.userId, &self);
    LOG(Info) << "result = " << isFound << ", isAsked = " << isAsked
              << ", partiInfo.clientDeviceType = " << self.clientDeviceType;

    if (notice->isMute) {
        LOG(Info) << "notify mute true result to UI ckret: " << 0;
        MuteSelf(1);
        ConfEventNotifier::NotifyMutedByHost(1);
    } else if (!isAsked) {
        LOG(Info) << "notify mute false result to UI ckret: " << 0;
        UtEventNotify::StartUtEvent("ut_index_conf_mute_attendee");
        MuteSelf(0);
        ConfEventNotifier::NotifyMutedByHost(0);
    }

    const uint32_t operatorId = UserIdOf(notice->participantId);
    const uint32_t isOpen = notice->isMute == 0;
    constexpr uint32_t kInvitedAsChairman = 2;
    const bool isDesktopOrUnregistered =
        self.clientDeviceType == kUnregistered || self.clientDeviceType == kDesktopClient;
    if (isDesktopOrUnregistered && !isAsked) {
        LOG(Info) << "partiInfo.role = " << self.role;
    } else if (self.clientDeviceType == kHardTerminal && notice->operationType == kInvitedAsChairman) {
        CallbackToQvosdkHelper::OnInvitedOpenMicAsChairNotify(isOpen, operatorId);
    } else {
        CallbackToQvosdkHelper::OnInviteOpenMicNotify(isOpen, notice->operationType, operatorId);
    }
}

/// Whether the user has just asked to unmute all participants. True only once for each request, and only for
/// a short time: the servers may refuse the request, and could otherwise open the microphone at any time
/// later.
bool ConfCtrlManager::IsUnmutingAll() {
    constexpr uint64_t kAnswerTimeout = 20000;  // milliseconds
    const uint64_t askedAt = std::exchange(m_unmuteAllAskedAt, 0);
    return askedAt != 0 && VESK_GetSysRunTimeEx() - askedAt < kAnswerTimeout;
}

void ConfCtrlManager::HandleMuteAllNotify(const OkoMsgData& msg) {
    const bool isOpen = msg.param1 == 0;
    LOG(Info) << "mute all mic is open : " << isOpen;
    // Compared by participant id, because the user may not be in a list yet.
    const bool isByUser = SelfPid() == PayloadText(msg);
    // The microphone has been open until now. So if the next list shows it as muted, the host has done that,
    // even if the last list showed the same.
    const bool wasMicOpen = DeviceManager::GetInstance().m_micDetail.IsOpen();
    if (!isOpen && wasMicOpen && !isByUser) Detail().selfMutedAt = Detail().m_lastNmxMuteState = 0;
    if (!ConfOwner::Get().IsInConf() || !PayloadText(msg)[0]) return;

    const uint32_t operatorId = UserIdOf(PayloadText(msg));
    LOG(Info) << "inviter user id : " << operatorId;
    if (!isOpen && !isByUser) GetDevices().m_devicesToReopen.ForgetMic();
    if (IsAudioDisconnected()) return;
    // While the user is still joining, no list will show that the host has muted the microphone, because the
    // library reports its state after this. In a breakout conference that the user rejoins, the first list
    // comes before that report and does not count yet.
    const bool isJoining = !Detail().m_hasRecvPartInfo || Detail().muteSelfCheckPending;
    if (!isOpen && !isByUser && isJoining) MuteSelf(1);
    if (!isByUser) {
        constexpr uint32_t kAllParticipants = 3;
        CallbackToQvosdkHelper::OnInviteOpenMicNotify(isOpen, kAllParticipants, 0);
    } else if (isOpen && IsUnmutingAll() && Detail().selfMutedAt == 0 && !IsOnThePhone()) {
        LOG(Info) << "unmute self";
        MuteSelf(0);
        CurrentWishes().isMicOpenedByUser = DeviceManager::GetInstance().m_micDetail.IsOpen();
    }
}

void ConfCtrlManager::HandleRefuseOpenMic(const OkoMsgData& msg) {
    if (PayloadText(msg)[0]) CallbackToQvosdkHelper::OnRefuseOpenMicNotify(UserIdOf(PayloadText(msg)));
}

// ---- Cameras ----

void ConfCtrlManager::HandleInviteOpenCameraNotify(const OkoMsgData& msg) {
    const auto* invitation = Payload<tagCONFCTRL_S_INVITE_OPEN_CAMERA>(msg);
    if (!invitation) {
        LOG(Warn) << "msgData->pObjParam is nullptr";
        return;
    }
    const bool isRequiredToJoin = std::string_view(invitation->inviteKind) == "onlyAllowOpenCameraToJoin";
    CallbackToQvosdkHelper::OnInviteOpenCameraNotify(msg.param1, UserIdOf(invitation->participantId),
                                                     isRequiredToJoin);
}

void ConfCtrlManager::HandleRefuseOpenCamera(const OkoMsgData& msg) {
    if (PayloadText(msg)[0]) CallbackToQvosdkHelper::OnRefuseOpenCameraNotify(UserIdOf(PayloadText(msg)));
}

// ---- Roles and languages ----

void ConfCtrlManager::HandleSwitchRole(const OkoMsgData& msg) {
    if (msg.param1 != Detail().confHandle) return;
    const auto newRole = static_cast<int32_t>(msg.param2);
    const int32_t currentRole = Detail().confStatus.confRole;
    LOG(Info) << "handle switch role to: " << newRole;
    const bool isMoveToAudience =
        currentRole == QVOSDK::CONF_ROLE_ATTENDEE && newRole == QVOSDK::CONF_ROLE_AUDIENCE;
    const bool isMoveFromAudience =
        currentRole == QVOSDK::CONF_ROLE_AUDIENCE && newRole == QVOSDK::CONF_ROLE_ATTENDEE;
    // A host has taken back a change of role that was not complete yet. The lists may not show that.
    const bool isChangeRevoked = newRole == currentRole && m_conf.IsSwitchingRole();
    if (!isMoveToAudience && !isMoveFromAudience && !isChangeRevoked) {
        LOG(Error) << "role error: " << newRole << ", " << currentRole;
        return;
    }
    const tagQvoSwitchRoleNotify startNotice{msg.param2, 0};
    MsgCenter::NotifyUI<UIMSG_NOTIFY_SWITCH_ROLE_NOTIFY>(newRole, 0, &startNotice);
    isChangeRevoked ? m_conf.SwitchRoleEnd(newRole) : m_conf.SwitchRoleStart(newRole);
}

void ConfCtrlManager::HandleJoinLanChannelNotify(const OkoMsgData& msg) {
    constexpr uint32_t kListenChanged = 0;
    constexpr uint32_t kBothChanged = 2;
    LOG(Info) << "HandleJoinLanChannelNotify in";
    const auto* joined = Payload<tagCONFCTRL_S_JOIN_LANGUAGE_CHANNEL_RESULT>(msg);
    if (!joined) {
        UtEventNotify::AddUtEventSetLanguageChannel(msg.param2, kNoLanguageChannel);
        CallbackToQvosdkHelper::OnSetLanguageChannelResult(msg.param2, kNoLanguageChannel);
        return;
    }

    const bool isSentByLibrary =
        msg.param2 == kBothChanged && std::exchange(Interpretation::Current().isReportByLibrary, false);
    bool isDirectionUndone = false;
    if (joined->result == 0) {
        // If the interpreter has changed direction since, this room is silent by now. Its language is needed
        // to rejoin it.
        if (NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId == joined->secondRoomId) {
            NMXAdaptor::UpdateRoomInfo(joined->secondRoomId, joined->secondChannel, NMXAdaptor::kSilentRoom);
        }
        if (!Interpretation::Current().IsReported(joined->firstRoomId, joined->secondRoomId)) {
            return LOG(Info) << "the user has changed rooms since";
        }
        Interpretation::Current().HandleReportAnswered();
        if (msg.param2 != kListenChanged) Interpretation::Current().isDirectionUnconfirmed = false;
        const uint32_t oldChannel = NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).channel;
        NMXAdaptor::UpdateRoomInfo(joined->firstRoomId, joined->firstChannel, NMXAdaptor::kListenRoom);
        NMXAdaptor::UpdateRoomInfo(joined->secondRoomId, joined->secondChannel, NMXAdaptor::kSpeakRoom);
        const uint32_t newChannel = NMXAdaptor::GetRoomInfo(NMXAdaptor::kSpeakRoom).channel;
        LOG(Info) << "oldChannel = " << oldChannel << ", newChannel = " << newChannel;
        if (oldChannel != newChannel) Interpretation::Current().HandleInterpreterRoomChanged();
        NMXAdaptor::SetInterpreterWorking(joined->firstRoomId, joined->isWorking);
        LanguageRejoin::Current().NMXMediaInterpretWorkStateRecord(joined->firstRoomId, joined->isWorking);
    } else if (!isSentByLibrary) {
        isDirectionUndone = msg.param2 != kListenChanged && Interpretation::Current().UndoDirectionChange();
        Interpretation::Current().ReportOwnRooms();
    }
    UtEventNotify::AddUtEventSetLanguageChannel(joined->result, kNoLanguageChannel);
    if (isSentByLibrary) return;
    // After a refusal the user still hears the language that the application knows. ReportOwnRooms has told
    // it to the servers again.
    if (joined->result && !isDirectionUndone) return;
    // The user may have chosen another language since. Then the answer to that choice is reported.
    const auto& wanted = CurrentWishes().languages;
    if (joined->result == 0 && wanted && wanted->listenChannel != joined->firstChannel) return;
    CallbackToQvosdkHelper::OnSetLanguageChannelResult(joined->result, joined->firstChannel);
}

// ---- Breakout conferences ----

void ConfCtrlManager::HandleBCMoveAttendeeNotify(const OkoMsgData& msg) {
    const auto* move = Payload<tagCONFCTRL_S_MOVE_BREAKOUT_PARAM>(msg);
    if (!move) return;
    QVOSDK::tagMoveBreakoutConfAttendeeInfo info{};
    COPY_FIELDS(info, *move, callNumber, userAgent, moveType, targetBreakoutId, targetBreakoutName,
                operatorName);
    ConfOwner::Get().TellOnceJoined([info] { CallbackToQvosdkHelper::OnMoveAttendeeNotify(&info); });
}

void ConfCtrlManager::HandleAskHelpNotify(const OkoMsgData& msg) {
    const auto* asker = Payload<tagCONFCTRL_S_ASK_HELP_PARAM>(msg);
    if (!asker) return;
    QVOSDK::tagAskHelpParam info{};
    COPY_FIELDS(info, *asker, askHelpType, askerBreakoutId, callNumber, userAgent);
    CopyBeginning(info.askerBreakoutName, asker->askerBreakoutName);
    CopyBeginning(info.askerName, asker->askerName);
    CopyBeginning(info.askerNameCn, asker->askerAliasCN);
    CopyBeginning(info.askerNameEn, asker->askerAliasEN);
    CallbackToQvosdkHelper::OnAskHelpNotify(&info);
}

void ConfCtrlManager::HandleAnswerHelpNotify(const OkoMsgData& msg) {
    const auto* answer = Payload<tagCONFCTRL_S_ANSWER_HELP_PARAM>(msg);
    if (!answer) return;
    QVOSDK::tagAnswerHelpParam info{};
    COPY_FIELDS(info, *answer, answerHelpType, askerBreakoutId);
    CallbackToQvosdkHelper::OnAnswerHelpNotify(&info);
}

void ConfCtrlManager::HandleStopBreakoutConfNotify(const OkoMsgData&) {
    BreakoutConfs::ForgetPresent();
    ConfOwner::Get().TellOnceJoined([] { CallbackToQvosdkHelper::OnStopBreakoutConfNotify(); });
}

// ---- Voice prompts ----

tagSDKERR ConfCtrlManager::DisableVoicePrompts(const tagQvoVoicePrompts& prompts) {
    LOG(Info) << "disable mute prompts: " << prompts.disableMutePrompt;
    s_disableMutePrompt = prompts.disableMutePrompt;
    return SDKERR_SUCCESS;
}

void ConfCtrlManager::HandleIvrPlayNotify(const OkoMsgData& msg) {
    const auto* prompt = Payload<tagCONFCTRL_S_IVR_PLAY_INFO>(msg);
    if (!prompt) {
        LOG(Error) << "param is error";
        return;
    }
    constexpr std::string_view kMuted = "3600029";
    constexpr std::string_view kUnmuted = "3600049";
    if (s_disableMutePrompt && (prompt->ivrId == kMuted || prompt->ivrId == kUnmuted)) {
        LOG(Error) << "not allowed to play mute or unmute";
        return;
    }
    UtEventNotify::AddUtEventIvrPlay(prompt->ivrId);
    if (prompt->isStop) {
        DeviceManager::GetInstance().StopRingAndIvr();
    } else {
        DeviceManager::GetInstance().StartRing(prompt->ivrId, prompt->playMode == 0, true, prompt->playTime);
    }
}

// ---- The waiting room and the management server ----

void ConfCtrlManager::HandleWaitingStateResetNotify(const OkoMsgData& msg) {
    LOG(Info) << "HandleWaitingStateReset in";
    const char* pid = PayloadText(msg);
    if (!*pid) {
        LOG(Error) << "pid is null ";
        return;
    }
    SetWaitingMemberState(UserIdOf(pid), 0);
    CallbackToQvosdkHelper::OnAllowWaitingAttendeeEnterNotify(msg.param2);
    LOG(Info) << "end";
}

void ConfCtrlManager::HandleConfMngStateNotify(const OkoMsgData& msg) {
    Detail().m_confMngNotOk = msg.param2;
    LOG(Info) << "m_confMngNotOk: " << msg.param2;
}

// ---- The assistant, and sensitive words ----

void ConfCtrlManager::HandleIntelligentAssistantStateNotify(const OkoMsgData& msg) {
    constexpr uint32_t kFailed = 6;
    const auto* notice = Payload<tagCONFCTRL_S_INTELLIGENT_ASSISTANT_STATE>(msg);
    if (!notice || !m_conf.GetConfPolicy()) {
        LOG(Error) << "params is null";
        return;
    }
    ConfStatus& status = Detail().confStatus;
    status.intelligentAssistantState = notice->state;
    status.questionAnswerMode = notice->questionAnswerMode;
    CallbackToQvosdkHelper::OnIntelligentAssistantStateChanged(
        static_cast<QVOSDK::tagIntelligentAssistantState>(notice->state));
    if (notice->state == kFailed && notice->errorCode != 0) {
        CallbackToQvosdkHelper::OnIntelligentAssistantNotify(
            commonutil::CommonUtil::GetGlobalErrorCode(static_cast<int32_t>(notice->errorCode)));
    }
    CallbackToQvosdkHelper::OnQuestionAnswerModeChanged(
        static_cast<QVOSDK::tagQuestionAnswerMode>(notice->questionAnswerMode));
}

void ConfCtrlManager::HandleSensitiveWordUpdate(const OkoMsgData& msg) {
    const auto* list = Payload<tagCONFCTRL_S_SENSITIVE_WORD_LIST>(msg);
    if (!list) {
        LOG(Error) << "param is null!";
        return;
    }
    if (!list->sensitive_words) LOG(Warn) << "empty sensitive_words";
    std::vector<QVOSDK::tagSensitiveWordInfo> words(list->sensitive_words ? list->count : 0);
    for (size_t i = 0; i < words.size(); ++i) {
        COPY_FIELDS(words[i], list->sensitive_words[i], word, wordType);
    }
    CallbackToQvosdkHelper::OnSensitiveWordChanged(std::move(words));
}
