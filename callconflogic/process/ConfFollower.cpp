#include "process/ConfFollower.h"

#include "assistant/DigitalHumanMgr.h"
#include "confctrl/CallConfController.h"
#include "confctrl/IConference.h"
#include "confctrl/Interpretation.h"
#include "conffactory/ConfFactory.h"
#include "devicemgr/DeviceManager.h"
#include "devicemgr/WakeupAdaptor.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/P2PConfRecord.h"
#include "qvo/sdk/attendee.h"
#include "sharing/AuxDataConfMang.h"
#include "sharing/SoundMark.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/Follower.h"
#include "util/Config.h"
#include "util/LanguageChannels.h"
#include "util/Log.h"

using QVOSDK::tagInterpreterInfo;

namespace {

/// Forgets the user's choice of a language if the servers have taken that language away. Otherwise a rejoin
/// would restore it. If the servers have not answered a newer choice yet, that choice is kept.
void ForgetTakenLanguage(const tagInterpreterInfo& before, const tagInterpreterInfo& now) {
    const bool isLanguageTaken = before.listenChannel > kOriginalSound && now.listenChannel == kOriginalSound;
    const bool isChangingLanguage =
        Interpretation::Current().IsChanging() || CallbackToQvosdkHelper::GetIsSettingLanguageChannel();
    auto& wanted = CurrentWishes().languages;
    if (isLanguageTaken && !isChangingLanguage && wanted && wanted->listenChannel == before.listenChannel) {
        wanted->listenChannel = kOriginalSound;
    }
}

/// Leaves rooms of languages that the server has taken from the user.
void LeaveTakenRooms(IConference& conf, const tagInterpreterInfo& before, const tagInterpreterInfo& now) {
    const auto hasNoLanguage = [](const tagInterpreterInfo& info) {
        return info.hasConfirm == 0 && info.listenChannel == kOriginalSound &&
               info.speakChannel == kOriginalSound;
    };
    const bool wasInterpreter = before.isInterpreter != 0 && before.hasConfirm != 0;

    // An interpreter whose task was changed stays in the old task's rooms until the new one is accepted. Only
    // an interpreter has a silent room.
    const bool hasSilentRoom = !NMXAdaptor::GetRoomInfo(NMXAdaptor::kSilentRoom).roomId.empty();
    const bool hasRooms = wasInterpreter || hasSilentRoom;

    const bool isChannelDeleted = !hasNoLanguage(before) && hasNoLanguage(now);
    if (isChannelDeleted) LOG(Info) << "attendee deleted channel by server";
    if ((hasRooms && now.isInterpreter == 0) || isChannelDeleted) {
        LOG(Info) << "LeaveAllInterpretRoom for self info changed";
        conf.LeaveAllInterpretRoom();
        Interpretation::Current().HandleLanguagesTaken();
        // Otherwise a rejoin would restore the old language, unless the user is just choosing another one.
        const bool isChoosing = CallbackToQvosdkHelper::GetIsSettingLanguageChannel() != 0;
        if (hasSilentRoom && now.isInterpreter == 0 && !isChoosing) CurrentWishes().languages.reset();
    }
    // The servers may have taken away only the task, and still list the user as a listener of that language.
    // If they do it in two updates, the user has left the rooms with the first one.
    const bool isTaskTaken = (hasRooms || before.hasConfirm) && !now.isInterpreter && !now.hasConfirm;
    if (isTaskTaken && now.listenChannel != kOriginalSound &&
        !CallbackToQvosdkHelper::GetIsSettingLanguageChannel()) {
        Interpretation::Current().ReportOwnRooms();
    }
    if (wasInterpreter && before.listenChannel != kOriginalSound && now.listenChannel == kOriginalSound &&
        !Interpretation::Current().IsChanging()) {
        LOG(Info) << "attendee deleted channel by server";
        LOG(Info) << "LeaveListenInterpretRoom for self info changed";
        conf.LeaveStaleListenRoom();
    }
    // The servers have taken the task away and give it back now, but have kept the confirmation. The user has
    // left the rooms, and is asked again.
    if (!before.isInterpreter && before.hasConfirm && now.isInterpreter && now.hasConfirm)
        Interpretation::Current().GiveTaskBack();
}

void FollowInterpretation(IConference& conf, const tagInterpreterInfo& before,
                          const tagInterpreterInfo& now) {
    ForgetTakenLanguage(before, now);
    LeaveTakenRooms(conf, before, now);
    if (before.isListenOriginalVoice != now.isListenOriginalVoice ||
        before.excludeOriginalVoiceSubType != now.excludeOriginalVoiceSubType ||
        (before.listenChannel == kOriginalSound && now.listenChannel != kOriginalSound)) {
        conf.RtcSetEnableOriginalChannel(now.isListenOriginalVoice, now.excludeOriginalVoiceSubType);
    }
    if (before.hasConfirm != now.hasConfirm) NMXAdaptor::SetInterpreterLocalConfirmed(now.hasConfirm);
}

class ConfFollower : public qvoconflogic::Follower {
    void OnSentToWaitingRoom() override { CallConfController::SetAudioRecordState(0, 0); }
    void OnConnected(QVOSDK::tagJoinStatusType joinStatus) override {
        if (!HasMoved(joinStatus)) DeviceManager::GetInstance().AddUtEventDeviceList();
    }
    void OnEnded() override { GetConfFactory()->SubscribeSubtitleLang(0); }

    /// If the user becomes the host, or was the host, the user's share goes on unchanged.
    void OnSelfRoleChanged(QVOSDK::tagConfRole before, QVOSDK::tagConfRole role) override {
        if (before != QVOSDK::CONF_ROLE_CHAIRMAN && role != QVOSDK::CONF_ROLE_CHAIRMAN) {
            AuxDataConfMang::GetInstance()->CheckSwitchRoleState(role == QVOSDK::CONF_ROLE_AUDIENCE);
        }
        GetConfFactory()->InitVoteAfterSwitchRole();
    }
    void OnSelfRoleKept(QVOSDK::tagConfRole role) override {
        OkoSetGlobalInt32Cfg(CFG_SELF_ROLE, static_cast<int32_t>(role));
    }

    void OnSelfInterpretationChanged(const tagInterpreterInfo& before,
                                     const tagInterpreterInfo& now) override {
        IConference* conf = GetConfFactory()->GetConfObject();
        if (conf && conf->GetConfDetail().m_confServerType == QVOSDK::CONF_SERVER_NMX) {
            FollowInterpretation(*conf, before, now);
        }
    }

    void OnSoundSwitched() override {
        const ConfInfoRecord* conf = CurrentConf();
        if (!conf || conf->confStatus.simultaneousInterpretationType != 1) return;
        DigitalHumanMgr::GetInstance().HandleMicOrSpkMuteChanged();
    }

    void OnCallOfTwoBegun() override {
        DeviceManager::GetInstance().StopRingAndIvr();
        // If the call was answered before, this is a rejoin after a break.
        if (!P2PConfRecord::GetInstance().IsAnswered()) OnCalleeRings(false);
    }
    void OnCalleeRings(bool isRinging) override {
        P2PConfRecord::GetInstance().SetAttendeeRingingState(!isRinging);
        P2PConfRecord::GetInstance().UpdateStartTime();
    }

    /// CFG_IS_CAMERA_UNPLUGGED is the reason for the end of this share only.
    void OnOwnShareStopped() override {
        OkoSetGlobalInt32Cfg(CFG_IS_CAMERA_UNPLUGGED, 0);
        OkoSetGlobalInt32Cfg(CFG_IS_REJOINING, 0);
    }

    void OnInterpretationClosed() override {
        if (IConference* conf = GetConfFactory()->GetConfObject()) conf->LeaveAllInterpretRoom();
        Interpretation::Current().HandleLanguagesTaken();
        CurrentWishes().languages.reset();  // otherwise a rejoin would restore it
    }

    /// The assistant listens to the conference while it is open.
    void OnVoiceAssistantChanged(bool isOpen) override { WakeupAdaptor::ListenToConf(isOpen); }

    void OnDataGuardAudioChanged(uint32_t enable) override { MarkSound(enable != 0); }

    void OnScreenShotsForbidden(bool isForbidden) override {
        OkoSetGlobalInt32Cfg(CFG_FORBID_SCREEN_SHOTS, isForbidden);
        AuxDataConfMang::GetInstance()->FollowScreenShotBan();
    }
};

}  // namespace

void ConnectFollower() {
    static auto& follower = *new ConfFollower;
    qvoconflogic::Follower::Set(follower);
}
