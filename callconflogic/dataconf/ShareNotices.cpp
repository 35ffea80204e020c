#include "dataconf/ShareNotices.h"

#include <optional>

#include "dataconf/DataConfSDKWrapper.h"
#include "dataconf/ShareFollower.h"
#include "msgcenter/Again.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "oko_confctrl/events.h"
#include "qvo/notifications.h"
#include "qvo/sdk/meeting_info.h"
#include "qvo/sdk/share_callbacks.h"
#include "qvo_utils/common_util.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "telemetry/UtEventNotify.h"
#include "told/UIDispatcher.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/PublicUtil.h"

namespace share {

void OnScreenData(uint32_t value1, uint32_t value2) {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SCREEN_DATA_CHANGED, static_cast<int>(value1), value2);
}

void OnRenderFailed(uint32_t reason) {
    constexpr uint32_t kRenderer = 1;
    const tagSDKERR error = reason == kRenderer ? SDKERR_SHARE_RENDER : SDKERR_SHARE_RENDER_OTHER;
    LOG(Info) << "NotifyUIShareScreenRenderFailed,error:" << error;
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnShareRenderScreenFailedNotify, error);
}

void OnMessage(QVOSDK::tagDataConfNotifyMessageType message) {
    constexpr const char* kNames[] = {"", "MESSAGE_OUT_OF_MEMORY", "MESSAGE_MONITOR_REMOVED",
                                      "COMPT_MSG_AS_ON_SHARINGAPP_NOT_FOREGROUND"};
    static_assert(std::size(kNames) == QVOSDK::DATA_CONF_SHARED_APP_NOT_FOREGROUND + 1,
                  "one name for each tagDataConfNotifyMessageType, in its order");
    LOG(Info) << "OnShareMessageNotify " << kNames[message];
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnShareMessageNotify, message);
}

void OnRecordState(uint32_t state) {
    LOG(Info) << "COMPT_MSG_AS_LOCAL_RECORD_STATE param1: " << state;
    if (state != 0) MsgCenter::Post(LOCALRECORDER_ALLOCATE_BUFFER_FAILED);
}

void OnCodecType(uint32_t codecType) {
    LOG(Info) << "sharing codec type: " << codecType;
    MsgCenter::NotifyUI(UIMSG_NOTIFY_SHARING_CODEC_TYPE_NOTIFY, static_cast<int>(codecType));
}

void OnStartFailed(uint32_t errorCode, bool isTold) {
    MsgCenter::Post(CONFCTRL_E_EVT_DATACONF_START_SHARE_FAILED, errorCode, isTold);
}

void OnInitFailed(uint32_t module, uint32_t errorCode) {
    LOG(Info) << "COMPT_MSG_AS_ON_SHARE_INIT_FAIL";
    MsgCenter::Post(CONFCTRL_E_EVT_DATACONF_SHARE_INIT_FAILED, module, errorCode);
}

void OnSecondMonitorGone(bool isSelfSharing) {
    LOG(Info) << "COMPT_MSG_AS_ON_SECOND_MONITOR_DISCONNECT";
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnDataShareErrorNotify, isSelfSharing,
         SDKERR_SECOND_MONITOR_GONE);
}

void OnAppSharingState(uint32_t state) {
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_APPSHARINGSTATE>(0, 0, uintptr_t{state});
}

void OnCaptureTypeNeedsSwitch() {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SWITCH_CAPTURE_TYPE_NOTIFY);
}

void OnCaptureFallback() {
    if (!Callback<QVOSDK::IQvoPrivateConfShareNotifyCallback>().Get()) return;
    LOG(Info) << "COMPT_MSG_AS_ON_CAPTURE_FALLBACK";
    UtEventNotify::AddUtEventShareCaptureFallback();
    Tell(&QVOSDK::IQvoPrivateConfShareNotifyCallback::OnShareCaptureFallbackNotify);
}

void OnTrackLog(const std::string& confId, uint32_t number, const char* text) {
    commonutil::tagQvoUtilSpecialParam track{};
    std::string args = confId.empty() ? "-" : confId;
    if (*text) args.append("|").append(text);
    CopyText(track.type, std::to_string(number));
    CopyText(track.args, args);
    commonutil::CommonUtil::getInst().UTAddMediaTrack(track, false);
}

/// The type of conference server whose engine sends the computer's sound to the participants. It stays set as
/// long as that engine refuses to end the sound.
static std::optional<uint32_t> s_soundServerType;
static bool s_isSoundWanted = false;

/// Repeated until the engine accepts it; otherwise participants would still hear the sound.
static Again& SoundOffAgain() {
    constexpr uint32_t kNoConf = 0;  // an engine needs no conference handle
    static auto& again = *new Again("SwitchComputerSound", [] {
        if (s_soundServerType) SwitchComputerSound(*s_soundServerType, kNoConf, false);
    });
    return again;
}

tagSDKERR SwitchComputerSound(uint32_t confServerType, uint32_t confHandle, bool isOn) {
    tagSDKERR result = SDKERR_SUCCESS;
    switch (confServerType) {
        case QVOSDK::CONF_SERVER_NMX:
            result = NMXAdaptor::RtcSetShareComputerSound(isOn);
            NMXAdaptor::SetAudioEncoding();
            NMXAdaptor::RtcSetAudioForcedForwarding(NMXAdaptor::RtcGetShareComputerSound());
            break;
        case QVOSDK::CONF_SERVER_RTC:
            result = RTCAdaptor::RtcSetShareComputerSound(isOn);
            break;
        default:
            DataConfSdkWrapper::SetShareAudio(confHandle, isOn);
    }
    const auto wantedServerType = isOn ? std::optional(confServerType) : std::nullopt;
    if (result != SDKERR_SUCCESS) LOG(Error) << "the computer's sound stays as it was: " << result;
    if (result == SDKERR_SUCCESS) s_soundServerType = wantedServerType;
    s_isSoundWanted = isOn;
    // An engine may refuse to switch to the state that it has already.
    if (s_soundServerType == wantedServerType) result = SDKERR_SUCCESS;
    SoundOffAgain().After(isOn ? tagSDKERR{SDKERR_SUCCESS} : result);
    if (isOn && result != SDKERR_SUCCESS) {
        // The engine may share the sound all the same, and the application is told that it does not.
        s_soundServerType = wantedServerType;
        SwitchComputerSound(confServerType, confHandle, false);
    }
    return result;
}

/// Returns false if participants hear the sound only because an engine has refused to end it. The request is
/// repeated, so the sound ends soon.
bool IsComputerHeard() {
    return s_soundServerType && s_isSoundWanted;
}

// With a second monitor, there is room for both the videos and the share.
static bool HasOneMonitor() {
    return !PublicUtil::IsDualMonitor() || PublicUtil::GetMonitorNumber() < 2;
}

void MakeRoom() {
    if (!HasOneMonitor()) return;
    ShareFollower::Get().OpenSvcWatchSwitch(0);
    ShareFollower::Get().ReturnToLastLevitateMode();
}

void ShowVideos() {
    if (!HasOneMonitor()) return;
    ShareFollower::Get().OpenSvcWatchSwitch(1);
    ShareFollower::Get().SwitchDataSendingToVideo();
}

}  // namespace share
