// The processing of sound, and whether the computer's sound is connected to the conference.

#include "confctrl/CallConfController.h"
#include "confctrl/ConfCtrlManager.h"
#include "conffactory/JoinOutcome.h"
#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/attendee_operations.h"
#include "people/ConfInfoRecord.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo_utils/common_util.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/ResultCodes.h"

namespace {

DeviceManager& Devices() {
    return DeviceManager::GetInstance();
}

/// Returns 0 if the user's microphone may open when the computer's sound is connected again, else the reason
/// why not.
tagSDKERR MicRefusal() {
    // The first reason that applies is returned, so the order of the checks is part of the result.
    // A user who may not speak and also has no microphone gets code 10, not 8. Without a
    // conference record, this first check is skipped.
    if (CurrentConf() && !MaySpeak()) return SDKERR_MEDIA_PERMISSION_10;
    if (IsAudienceInPause()) return SDKERR_CONF_PAUSED;
    if (Devices().m_micDetail.deviceList.empty() || CallbackToQvosdkHelper::HasMicFailed())
        return SDKERR_MEDIA_PERMISSION_8;
    if (CallbackToQvosdkHelper::GetConfIsEnterWaitingRoom()) return SDKERR_MEDIA_PERMISSION_7;
    // The waiting room and a join that is not finished give the same code, so the caller cannot
    // tell them apart.
    if (!GetConfFactory()->IsConfJoined()) return SDKERR_MEDIA_PERMISSION_7;
    // Before the first list of participants, only the answer to the join tells whether the microphone has to
    // stay closed. The list does not close a microphone that the servers believe to be open.
    const ConfInfoRecord* conf = CurrentConf();
    // Example: the user joined with a closed microphone, and no list has arrived yet. Then
    // joinMicMode forbids opening. Once the list is there, joinMicMode no longer counts, and only
    // IsForbiddenToUnmute decides. Without a record, nothing is forbidden here.
    const bool isForbidden = conf && (conf->m_hasRecvPartInfo ? CallbackToQvosdkHelper::IsForbiddenToUnmute()
                                                              : conf->joinMicMode == kJoinWithClosedMic);
    return isForbidden ? SDKERR_MEDIA_PERMISSION_9 : SDKERR_SUCCESS;
}

tagSDKERR RestoreMic() {
    // This result remains if no join is under way and there is no conference either.
    tagSDKERR result = SDKERR_CONF_NOT_EXIST;
    const bool isConfKnown =
        CallConfController::AreDeviceChangesDeferred() || GetConfFactory()->GetConfObject();
    // The phone is checked before the two ways of opening, so a call on the phone wins over both a
    // running join and an existing conference.
    if (isConfKnown && Devices().RefusalToOpen(QVO_DEVICE_MIC) == kRefusalOnThePhone) {
        result = kRefusalOnThePhone;
        // OperateAudioState has already cleared the flag to reopen the microphone, so the wish has
        // to be recorded again here. Otherwise it would be lost with the refusal.
        Devices().m_devicesToReopen.KeepMic(result);
    } else if (CallConfController::AreDeviceChangesDeferred()) {
        // MicRefusal is not asked on this path, because it refuses as long as the conference is
        // not joined.
        result = ConfSDKInterfaceImpl::MediaSetMicMute(0, QVO_MIC_OPERATOR_SELF);
    } else if (GetConfFactory()->GetConfObject()) {
        result = MicRefusal();
        if (result == SDKERR_SUCCESS)
            result = ConfSDKInterfaceImpl::MediaSetMicMute(0, QVO_MIC_OPERATOR_SELF);
    }
    // The result is told in every case, whether the microphone was opened or not.
    CallbackToQvosdkHelper::OnRestoreMicOpenNotify(result);
    return result;
}

tagSDKERR RestoreSpeaker() {
    // Unlike RestoreMic, this asks for no conference. A speaker only has to be present and not to
    // have failed.
    const bool hasSpeaker =
        !Devices().m_spkDetail.deviceList.empty() && !CallbackToQvosdkHelper::HasSpeakerFailed();
    tagSDKERR result = hasSpeaker ? SDKERR_SUCCESS : SDKERR_MEDIA_PERMISSION_17;
    if (result == SDKERR_SUCCESS) result = ConfSDKInterfaceImpl::MediaSetSpeakerSwitch(1);
    CallbackToQvosdkHelper::OnRestoreSpkOpenNotify(result);
    return result;
}

/// Closes microphone and speaker when the computer's sound is disconnected from the conference. When it is
/// connected again, opens those that were open before.
tagSDKERR OperateAudioState(QVOSDK::tagAudioState state) {
    // After long sleep, the microphone stays closed until the user opens it.
    CurrentRejoin().CheckSleep();
    int result = SDKERR_SUCCESS;
    // This is a reference to the shared record, which SetStatusWhenDisconnectAudio fills too. What
    // is written below decides which devices open at the next connection.
    DevicesToReopen& devicesToReopen = Devices().m_devicesToReopen;
    // This must not count as a switch of the devices by the user, so these values are restored below.
    const bool isMicSwitched = Devices().m_micDetail.isSwitched;
    const bool isSpeakerSwitched = Devices().m_spkDetail.isSwitched;
    const bool isMicOpenedByUser = CurrentWishes().isMicOpenedByUser;
    if (state == QVOSDK::AUDIO_STATE_DISCONNECTED) {
        // Outside of a conference, the devices are as the last conference has left them. The next join
        // chooses them anew. So their state counts only if the user is in a conference, or has switched them
        // since the request to join.
        const bool isInside = CallConfController::IsConfExpected() || GetConfFactory()->GetConfObject();
        // Example: a join has been requested, but there is no conference yet. If the user has
        // switched the microphone since then, its state counts. If not, it is left over from the
        // last conference and is ignored. Inside a conference, it counts without any switch.
        const auto doesStateCount = [&](bool isSwitched) {
            return isInside || (isSwitched && CallConfController::AreDeviceChangesDeferred());
        };
        // A flag that is already set stays set. When the sound is disconnected twice in a row, the
        // microphone is closed the second time, yet it is still remembered as open from the first.
        // Both states must be read before the devices are closed below.
        const bool wasMicOpen =
            devicesToReopen.mic || (doesStateCount(isMicSwitched) && Devices().m_micDetail.IsToStayOpen());
        // Closing the devices may itself change the record, so it is copied here and put back
        // afterwards. Only then are the two flags set to what was found before closing.
        const DevicesToReopen before = devicesToReopen;
        // The speaker counts as open unless it was closed. In a first call, it may not have been opened yet,
        // and the user wants to hear the call.
        const bool wasSpeakerOpen =
            devicesToReopen.speaker ||
            (doesStateCount(isSpeakerSwitched) && Devices().m_spkDetail.status != kDeviceClosed);
        result = ConfSDKInterfaceImpl::MediaSetMicMute(1, QVO_MIC_OPERATOR_SELF);
        // The speaker is closed only if closing the microphone succeeded. Otherwise it is left as
        // it is, and the microphone's error is returned.
        if (result == SDKERR_SUCCESS) result = ConfSDKInterfaceImpl::MediaSetSpeakerSwitch(0);
        devicesToReopen = before;
        devicesToReopen.mic = wasMicOpen;
        devicesToReopen.speaker = wasSpeakerOpen;
        result = commonutil::CommonUtil::GetGlobalErrorCode(result);
        if (isInside && Devices().m_micDetail.IsOpen()) {  // the engine has refused to close it
            state = QVOSDK::AUDIO_STATE_CONNECTED;
            // The sound counts as connected again, so nothing is left to reopen. The flags must
            // not survive, or a later connection would act on them.
            devicesToReopen.mic = devicesToReopen.speaker = false;
            // This corrects the state that SetAudioState has recorded. SetAudioState itself must
            // not be called here, since it would run this whole function again.
            ConfSDKInterfaceImpl::SetAudioStateOnly(state);
        }
    } else {
        // The flag is read and cleared in one step, before RestoreMic runs. A device is thus
        // reopened once per disconnection, and a wish that RestoreMic records again is not wiped
        // out. A device that was not open before counts as success.
        const tagSDKERR mic =
            std::exchange(devicesToReopen.mic, false) ? RestoreMic() : tagSDKERR{SDKERR_SUCCESS};
        // The speaker is restored even if the microphone has failed.
        const tagSDKERR speaker =
            std::exchange(devicesToReopen.speaker, false) ? RestoreSpeaker() : tagSDKERR{SDKERR_SUCCESS};
        // If both fail, the microphone's error is returned, because it comes first in the list.
        // The speaker's error is still told by RestoreSpeaker.
        result = static_cast<int>(FirstFailure({mic, speaker}));
    }
    // All paths of both branches have to reach this point. An early return above would leave the
    // changes made here looking like the user's own.
    Devices().m_micDetail.isSwitched = isMicSwitched;
    Devices().m_spkDetail.isSwitched = isSpeakerSwitched;
    CurrentWishes().isMicOpenedByUser = isMicOpenedByUser;
    // The state told may differ from the requested one: it is the connected state if the
    // microphone could not be closed.
    CallbackToQvosdkHelper::OnAudioStateNotify(state);
    return result;
}

}  // namespace

// ---- The computer's sound, connected to the conference or not ----

int ConfSDKInterfaceImpl::SetAudioStateOnly(QVOSDK::tagAudioState state) {
    // The comparison relies on AUDIO_STATE_DISCONNECTED being the highest valid value. A state
    // added after it would be refused here.
    if (state > QVOSDK::AUDIO_STATE_DISCONNECTED) return SDKERR_INVALID_ARGUMENT;
    // This is written anew on each call, so a choice made while no conference is known also clears
    // an earlier one.
    CurrentWishes().isSoundChosen = JoinOutcome::GetInstance().IsConfKnown();
    return Devices().SetAudioState(state);
}

int ConfSDKInterfaceImpl::SetAudioState(QVOSDK::tagAudioState state) {
    // The state is recorded first, and the devices are touched only if that succeeded.
    if (const int result = SetAudioStateOnly(state)) {
        LOG(Error) << "SetAudioStateOnly ret: " << result;
        return result;
    }
    // If this fails, the recorded state stays as it is, except where OperateAudioState itself sets
    // it back to connected.
    const tagSDKERR result = OperateAudioState(state);
    if (result != SDKERR_SUCCESS) LOG(Error) << "OperateAudioState ret: " << result;
    return result;
}

int ConfSDKInterfaceImpl::SetDisconnectAudioConfig(uint32_t value) {
    Devices().SetDisconnectAudioConfig(value);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::GetDisconnectAudioConfig(uint32_t& value) {
    value = Devices().GetDisconnectAudioConfig();
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetStatusWhenDisconnectAudio(uint32_t micOn, uint32_t spkOn) {
    // Nothing opens at once. With micOn 1 and spkOn 0, the next connection tries to open the
    // microphone and leaves the speaker alone. The microphone also counts as opened by the user,
    // which the speaker has no equivalent for here.
    Devices().m_devicesToReopen.mic = CurrentWishes().isMicOpenedByUser = micOn != 0;
    Devices().m_devicesToReopen.speaker = spkOn != 0;
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetSpeakingState(QVOSDK::tagSpeakingStatus status) {
    return WithConfHandle([&](uint32_t confHandle) {
        // Every status other than speaking is sent as not speaking.
        return oko_confctrl_speaking_status(confHandle, status == QVOSDK::SPEAKING_STATUS_SPEAKING);
    });
}

// ---- Noise, echo, howling ----

int ConfSDKInterfaceImpl::EnableAudioModel(const char* modelName, tagQvoAudioModelCfgType type) {
    LOG(Info) << "isOpen: " << type;
    return Devices().EnableAudioModel(modelName, type);
}

int ConfSDKInterfaceImpl::SetUpAudioTnr(tagQvoUpAudioTnrLevel level) {
    LOG(Info) << "set audio TNR, level: " << level;
    return Devices().SetAudioTnr(level);
}

int ConfSDKInterfaceImpl::SetAudioVqeModel(tagQvoAudioVqeModel model) {
    return Devices().SetAudioVqeModel(model);
}

int ConfSDKInterfaceImpl::SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info) {
    return Devices().SetNoiseReductionCapablility(info);
}

int ConfSDKInterfaceImpl::MediaSetMicAutoVolume(uint32_t enable) {
    LOG(Info) << "start: " << enable;
    return Devices().SetMicAutoVolume(enable != 0);
}

int ConfSDKInterfaceImpl::MediaSetAudioLowLatency(uint32_t enable) {
    LOG(Info) << "bEnable: " << enable;
    return NMXAdaptor::SetAudioLowLatency(enable);
}

int ConfSDKInterfaceImpl::SetBypassSystemAPOs(uint32_t direction, tagAUDIO_SWITCH_STATUS status) {
    constexpr ConfigId kBypass[] = {CFG_BYPASS_MIC_EFFECTS, CFG_BYPASS_SPEAKER_EFFECTS};  // by direction

    // Direction 0 is the microphone and 1 the speaker, following the order of the table. From 2
    // upwards, the error is logged and no setting is written.
    if (direction < std::size(kBypass)) {
        OkoSetGlobalInt32Cfg(kBypass[direction], static_cast<int32_t>(status));
    } else {
        LOG(Error) << "direction is incorrect";
    }
    // This call takes no arguments, so the setting has to be written before it. It is also made
    // after a wrong direction, and its result is the one returned.
    return Devices().SetBypassSystemAPOS();
}

int ConfSDKInterfaceImpl::SetWinBoardAudioOptimize(uint32_t enable) {
    LOG(Info) << "enable: " << enable;
    return Devices().SetBoardAudioOptimize(enable != 0);
}

int ConfSDKInterfaceImpl::SetHowlingCheck(uint32_t enable) {
    LOG(Info) << "isEnable = " << enable;
    // The wish is stored first, so it is kept even if there is no media room yet to apply it to.
    PublicUtil::SetHowlingCheck(enable != 0);
    const tagSDKERR result = Devices().SetHowlingCheck(enable != 0);
    // Only the missing media is turned into success. Any other error reaches the caller.
    return result == SDKERR_MEDIA_NOT_READY ? 0 : static_cast<int>(result);  // each media room is told again
}

int ConfSDKInterfaceImpl::SetHowlingControl(uint32_t enable) {
    PublicUtil::SetHowlingControl(enable != 0);
    return Devices().SetHowlingControl(enable != 0);
}

int ConfSDKInterfaceImpl::DisableVoicePrompts(const tagQvoVoicePrompts& prompts) {
    LOG(Info) << "disableMutePrompt: " << prompts.disableMutePrompt;
    // This is a static call and needs no conference, so prompts can be switched off before
    // joining.
    return ConfCtrlManager::DisableVoicePrompts(prompts);
}

// ---- Music and original sound ----

int ConfSDKInterfaceImpl::SetMusicMode(uint32_t enable) {
    // Music mode belongs to the conference and fails without one, and the event is counted only
    // inside it. The original sound below is set on the devices instead and does not look for a
    // conference.
    return WithConf({"SetMusicMode fail, conf not exist"}, [&](ConfCtrlManager& control) {
        LOG(Info) << "enable music mode:" << enable;
        UtEventNotify::StartUtEvent("ut_index_event_sdk_set_music_mode");
        return control.SetMusicMode(enable);
    });
}

int ConfSDKInterfaceImpl::SetActiveOriginSound(uint32_t enable) {
    LOG(Info) << "enable: " << enable;
    return Devices().SetActiveOriginSound(enable != 0);
}

int ConfSDKInterfaceImpl::SetOriginalSoundParams(uint32_t enableMusicMode, uint32_t aec) {
    LOG(Info) << "enableMusicMode: " << enableMusicMode << ", aec: " << aec;
    return Devices().SetOriginalSoundParams(enableMusicMode != 0, aec != 0);
}

uint32_t ConfSDKInterfaceImpl::GetOriginAudioVolume() {
    return NMXAdaptor::RtcGetOriginAudioVolume();
}

int ConfSDKInterfaceImpl::SetOriginAudioVolume(uint32_t volume) {
    return NMXAdaptor::RtcSetOriginAudioVolume(volume);
}

int ConfSDKInterfaceImpl::SetOriginAudioVolumeRecover(uint32_t recover) {
    return NMXAdaptor::RtcSetOriginAudioVolumeRecover(recover != 0);
}

// ---- Noise reduction that knows the user's voice ----

int ConfSDKInterfaceImpl::EnablePnr(uint32_t enable) {
    LOG(Info) << "enable: " << enable;
    return Devices().EnablePnr(enable != 0);
}

int ConfSDKInterfaceImpl::EnablePnrCluster(uint32_t enable, const QVOSDK::tagPnrClusterInfo* info) {
    LOG(Info) << "enable: " << enable;
    return Devices().EnablePnrCluster(enable != 0, info);
}

int ConfSDKInterfaceImpl::EnablePnrDetect(uint32_t enable) {
    LOG(Info) << "enable: " << enable;
    return Devices().EnablePnrDetect(enable != 0);
}

int ConfSDKInterfaceImpl::SetVoiceprintFilePath(const char* path) {
    return Devices().SetVoiceprintFilePath(path);
}

int ConfSDKInterfaceImpl::ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state) {
    LOG(Info) << "state: " << state;
    return Devices().ControlVoiceprintRecord(state);
}

int ConfSDKInterfaceImpl::SaveVoiceprintRecordFile(uint32_t save) {
    LOG(Info) << "isSavePnrFile: " << save;
    return Devices().SaveVoiceprintRecordFile(save != 0);
}

int ConfSDKInterfaceImpl::RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature) {
    return Devices().RegisterVoiceprint(feature);
}

// ---- Where sound goes ----

int ConfSDKInterfaceImpl::SetAudioRouteMode(QVOSDK::tagAudioRouteType mode) {
    LOG(Info) << "set route mode: " << mode;
    // The device manager's call gives no result to pass on, so the caller always gets success.
    Devices().SetAudioRouteMode(mode);
    return SDKERR_SUCCESS;
}

/// Computers have no automatic router.
int ConfSDKInterfaceImpl::SwitchAudioAutoRouter(uint32_t isOpen) {
    LOG(Info) << "isOpen : " << isOpen;
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetAudioFrameOutputFormat(const std::vector<int16_t>& samples) {
    // The length is the number of samples, not of bytes: 480 samples are passed as 480, although
    // they take 960 bytes. The pointer belongs to the caller's vector and is valid only as long as
    // that is unchanged.
    return Devices().SetAudioFrameOutputFormat(samples.data(), static_cast<uint32_t>(samples.size()));
}

int ConfSDKInterfaceImpl::EnableSendShareAudioMixData(uint32_t enable) {
    return Devices().EnableSendShareAudioMixData(enable != 0);
}

int ConfSDKInterfaceImpl::EnableSaveTempAudioRecordFile(uint32_t enable, QVOSDK::tagHookAudioLevel level) {
    Devices().EnableSaveTempAudioRecordFile(enable != 0, level);
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::SetSampleTraceFilePath(const std::string& path) {
    // The pointer is valid only as long as the caller's string lives, so it must not be relied on
    // after this call.
    Devices().SetSampleTraceFilePath(path.c_str());
    return SDKERR_SUCCESS;
}
