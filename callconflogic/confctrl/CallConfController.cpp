#include "confctrl/CallConfController.h"

#include "devicemgr/DeviceManager.h"
#include "nmxadaptor/RawDataCallback.h"
#include "oko_confctrl/operations.h"
#include "oko_confctrl/server_operations.h"
#include "oko_os_adapter/vesk.h"
#include "people/ConfInfoRecord.h"
#include "people/ConfOwner.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "people/ParticipantUserHelper.h"
#include "qvo/result_codes.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "util/Config.h"
#include "util/Log.h"

namespace {

/// An MCU conference mutes the user by participant id.
int MuteInMcuConf(const ConfInfoRecord& detail, uint32_t isMute) {
    const SelfInfo& self = detail.m_selfInfo;
    const ParticipantId pid = self.userId ? ParticipantUserHelper::GetInstance().GetPidByUserId(self.userId)
                                          : ParticipantId(self.participantId);
    if (self.userId == 0) {
        LOG(Error) << "UserId invalid, confId:" << detail.confStatus.confId
                   << " confHandle:" << detail.confHandle;
        tagQvoDeviceInfoNotify microphones{};
        DeviceManager::GetInstance().GetMicDeviceList(&microphones);
        UtEventNotify::AddUtEventMuteSelf(
            SDKERR_INVALID_SELF_USER_ID,
            {detail.confStatus.confId, microphones, isMute, self.name, self.number, true});
    }
    return oko_confctrl_mute_attendee(detail.confHandle, pid.c_str(), isMute);
}

}  // namespace

CallConfController& CallConfController::GetInstance() {
    static auto& instance = *new CallConfController;
    return instance;
}

int CallConfController::GetCurCallId(uint32_t* callId) {
    *callId = 0;
    const ConfInfoRecord* conf = CurrentConf();
    if (!ConfOwner::Get().IsInConf() || !conf) {
        LOG(Info) << "Not in call or conf";
        return SDKERR_NOT_IN_CALL_OR_CONF;
    }
    *callId = conf->callId;
    return SDKERR_SUCCESS;
}

bool CallConfController::IsConfExpected() {
    return !CurrentConf() && (ConfOwner::Get().HasConfOrJoin() || CurrentRejoin().IsBetweenConnections());
}

bool CallConfController::AreDeviceChangesDeferred() {
    return IsConfExpected() || (!CurrentConf() && ConfOwner::Get().IsInConf());
}

int CallConfController::KeepDeviceWish(tagQvoDeviceType type, bool isOpen) {
    DeviceManager& devices = DeviceManager::GetInstance();
    LOG(Info) << "device " << type << ", kept for the conference: " << isOpen;
    if (const tagSDKERR refusal = isOpen ? devices.RefusalToOpen(type) : tagSDKERR{SDKERR_SUCCESS})
        return refusal;
    if (type == QVO_DEVICE_CAMERA) {
        devices.m_camDetail.status = isOpen;
        devices.m_camDetail.isSwitched = true;
        devices.m_camDetail.isFailing = false;
        devices.m_camDetail.runningModeOpen = isOpen && IsSavingMode();
    } else {
        DeviceBaseDetail& device = type == QVO_DEVICE_MIC ? devices.m_micDetail : devices.m_spkDetail;
        device.status = isOpen;
        device.isSwitched = true;
    }
    const int32_t state =
        type == QVO_DEVICE_CAMERA ? devices.m_camDetail.StateForApplication() : int32_t{isOpen};
    qvoconflogic::CallbackToQvosdkHelper::OnDeviceStateChangeNotify(type, state);
    return SDKERR_SUCCESS;
}

int CallConfController::MuteSelf(uint32_t isMute, uint32_t isSelfOperation) {
    LOG(Info) << "mute self, is mute:" << isMute << " is self operation:" << isSelfOperation;
    DeviceManager& devices = DeviceManager::GetInstance();
    // Unless this call is refused, the user's choice counts, and nothing reopens the microphone later.
    const bool isRefused = isMute == 0 && devices.RefusalToOpen(QVO_DEVICE_MIC) != SDKERR_SUCCESS;
    if (!isRefused) {
        devices.m_devicesToReopen.ForgetMic();
        devices.m_devicesToReopen.ofSpeaker.mic = false;
    }
    if (AreDeviceChangesDeferred()) return KeepDeviceWish(QVO_DEVICE_MIC, isMute == 0);
    if (!ConfOwner::Get().IsInConf()) {
        LOG(Error) << "not in conf and not in call";
        return SDKERR_NOT_IN_CALL_OR_CONF;
    }
    ConfInfoRecord* conf = CurrentConf();
    if (!conf) return SDKERR_NOT_IN_CALL_OR_CONF;
    const bool wasOpen = devices.m_micDetail.IsOpen();
    if (const tagSDKERR result = devices.OpenMic(isMute == 0)) return result;
    // The lists that the logic thread reads next may be older than this call, and show the user as muted. But
    // if the microphone was open already, or while the servers change who is muted, a host has muted the
    // user. The same holds if a list has already shown the user as muted before this call.
    const bool isOpened = !isMute && !wasOpen && !conf->confStatus.muteReconcileHold;
    if (isMute || (isOpened && conf->m_lastNmxMuteState == 0)) conf->selfMutedAt = VESK_GetSysRunTimeEx();
    if (!isMute && !ConfOwner::Get().IsJoinOutcomePending() && std::exchange(conf->isSelfFirstJoinConf, 0)) {
        conf->m_lastNmxMuteState = 1;  // the servers' first report about the user is older than this
    }

    if (conf->m_confServerType == QVOSDK::CONF_SERVER_MCU) return MuteInMcuConf(*conf, isMute);
    // The pending check reads the servers' list, which is older than this call, and would close the
    // microphone again.
    if (!isMute) conf->muteSelfCheckPending = 0;
    // The user is moving to a breakout conference. The join there reports the microphone.
    if (conf->confHandle == 0) return SDKERR_SUCCESS;
    // The user may change this again before the connection is back. If the servers listed the older state
    // then, the library would close an open microphone.
    if (oko_confctrl_get_confctrl_status() != kLinkConnected) return SDKERR_SUCCESS;
    conf->reportedMute = isMute;
    // The logic thread may be busy for longer than `selfMutedAt` counts, before it reads the older lists.
    if (isOpened) conf->m_lastNmxMuteState = 1;
    // The microphone has been switched, even if this report fails.
    if (const int result = oko_confctrl_ind_dev_status(conf->confHandle, isMute, isSelfOperation)) {
        LOG(Error) << "oko_confctrl_ind_dev_status failed: " << result;
    }
    return SDKERR_SUCCESS;
}

void CallConfController::ReportClosedMic() {
    DevicesToReopen& devicesToReopen = GetDevices().m_devicesToReopen;
    // MuteSelf would forget that the microphone is to open again.
    const DevicesToReopen previous = devicesToReopen;
    MuteSelf(1, 0);
    devicesToReopen = previous;
}

void CallConfController::ReportMicAfterBreak() {
    ConfInfoRecord* conf = CurrentConf();
    const uint32_t isMute = !GetDevices().m_micDetail.IsOpen();
    if (!conf || conf->confHandle == 0) return;
    // If the user closed the microphone just before the break, the servers may receive that report only now,
    // although they still list it as open. So an open microphone is reported again.
    const bool isReopened = std::exchange(conf->reportedMute, isMute) && !isMute;
    if (conf->m_lastNmxMuteState == isMute && !isReopened) return;
    conf->selfMutedAt = VESK_GetSysRunTimeEx();
    oko_confctrl_ind_dev_status(conf->confHandle, isMute, 1);
}

int CallConfController::ReportAudioRecordState(uint32_t confHandle, bool isOn) {
    UtEventNotify::AddUtEventAudioRecordStatus(isOn);
    const int result = oko_confctrl_set_audio_record_state(confHandle, isOn);
    CurrentWishes().audioRecordState = isOn;
    return result;
}

int CallConfController::SetAudioRecordState(uint32_t enable, int32_t duration) {
    // Milliseconds.
    constexpr int32_t kShortestBlock = 50;
    constexpr int32_t kOneFrame = 10;

    const int32_t blockDuration = duration == kOneFrame ? kOneFrame : std::max(duration, kShortestBlock);
    auto& rawData = RawDataCallbackManager::GetInstance();
    rawData.SetMixedAudioBufferParam(static_cast<uint32_t>(blockDuration), enable != 0);
    rawData.GetNmxRawDataCallback().SetNMXRawDataMixedAudioFrameOutputCallback(
        0, enable ? &RawDataCallbackManager::NMXRawDataMixedAudioFrameToUI : nullptr);
    if (!enable) CurrentWishes().audioRecordState = 0;
    const ConfInfoRecord* conf = CurrentConf();
    if (conf && conf->confHandle) {
        if (!enable || IsSoundGivenToApplication()) ReportAudioRecordState(conf->confHandle, enable != 0);
    } else {
        // The servers are told after the next join, or when the user is let in from the waiting room.
        LOG(Warn) << "conf not exist.";
    }
    return SDKERR_SUCCESS;
}

bool CallConfController::IsSoundGivenToApplication() {
    const ConfInfoRecord* conf = CurrentConf();
    const bool isRtc = conf && conf->m_confServerType == QVOSDK::CONF_SERVER_RTC;
    return !isRtc && RawDataCallbackManager::GetInstance().IsMixedSoundWanted();
}
