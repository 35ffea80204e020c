/*
 * Answers the media engines' layer: it supplies the handlers for engine events and passes requests
 * about devices, microphone and shares on to the managers in charge. Most calls are plain
 * forwarding. MuteSelf and OnCameraUnplugged decide something themselves, from the device state
 * and the current share. ConnectMediaFollower registers the one instance, which is never deleted.
 */
#include "process/MediaFollower.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "assistant/DigitalHumanMgr.h"
#include "confctrl/CallConfController.h"
#include "confctrl/NMXNotifyAdaptor.h"
#include "confctrl/NMXNotifyImpl.h"
#include "confctrl/RTCNotifyAdaptor.h"
#include "confctrl/record/LocalRecorder.h"
#include "dataconf/DataLogicManager.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/EngineFollower.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/RawDataCallback.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/sdk/attendee.h"
#include "sharing/AuxDataConfMang.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"
#include "util/Settings.h"

namespace {

class MediaFollower : public EngineFollower {
    sorvik::nmx::ISRTCEngineEventHandler* NmxEvents() override { return &GetNMXNotifyAdaptor(); }
    sorvik::nmx::ISRTCInformalEventHandler* NmxInformalEvents() override {
        return &GetNMXInformalEventHandler();
    }
    sorvik::rtc::ISRTCEngineEventHandler* RtcEvents() override { return &GetRTCNotifyAdaptor(); }

    /// The digital human hears both sides of the conference.
    void OnNmxStarted() override {
        // Both directions are registered under the same number, so the two calls have to be
        // changed together.
        constexpr uint32_t kDigitalHuman = 2;
        NmxRawDataCallback& callbacks = RawDataCallbackManager::GetInstance().GetNmxRawDataCallback();
        callbacks.SetNMXRawDataRecordAudioFrameOutputCallback(kDigitalHuman,
                                                              &DigitalHumanMgr::RecordAudioFrameCallback);
        callbacks.SetNMXRawDataPlaybackAudioFrameOutputCallback(kDigitalHuman,
                                                                &DigitalHumanMgr::PlaybackAudioFrameCallback);
    }

    void OnNmxRoomAsked(bool isAudience, uint32_t joinMicMode) override {
        DeviceManager::GetInstance().OpenForRoom(isAudience, joinMicMode);
    }

    void OnNmxRoomRefused(const std::string& roomId, uint32_t error, const char* reason) override {
        NMXNotifyImpl::HandleRtcNotifyJoinRoomFailure(roomId, error, reason);
    }

    void OnBackgroundChanged() override { DeviceManager::GetInstance().FollowBackground(); }

    void OnCollaborationChanged(bool isSharing) override {
        // A dot calls AuxDataConfMang itself, an arrow the object that its operator returns. The
        // two are not interchangeable.
        AuxDataConfMang& share = AuxDataConfMang::GetInstance();
        share.ConfigShareMode(isSharing);
        share->SetConfRunningMode(static_cast<uint32_t>(Cfg(CFG_CONF_RUNNING_MODE)));
    }
    void SetShareSuperResolution(bool enable) override {
        AuxDataConfMang::GetInstance().SetSuperResolution(enable);
    }

    bool IsRecordingLocally() override { return IsRecording(LocalRecorder::GetRecordStatus()); }

    void ListDevices(tagQvoDeviceType deviceType) override {
        DeviceManager::GetInstance().GetDeviceInfoFromUlx(deviceType);
    }
    tagSDKERR ApplyMic() override {
        return DeviceManager::GetInstance().ApplyMic(GetDevices().m_micDetail.IsToStayOpen());
    }
    /// During a phone call the microphone opens only when the call is over. While the computer's sound is
    /// disconnected, it opens when that is connected again, and without a microphone when one is plugged in.
    void MuteSelf(bool isMute) override {
        // If the library itself opens the microphone, the library also closes it when the digital human ends.
        const DeviceState& devices = GetDevices();
        // Has to be read before the call below, which may change the device state. A microphone
        // that is only waiting to be reopened counts as open: unmuting it leaves isMicOpenedByUser
        // alone, while unmuting one that was neither open nor waiting clears it.
        const bool wasOpen = devices.m_micDetail.IsToStayOpen() || devices.m_devicesToReopen.HasMic();
        if (!isMute && !wasOpen) CurrentWishes().isMicOpenedByUser = false;
        const int result = CallConfController::GetInstance().MuteSelf(isMute, true);
        // The result is handed over whether it is a success or an error, since KeepMic decides by
        // it what to remember for later.
        GetDevices().m_devicesToReopen.KeepMic(static_cast<tagSDKERR>(result));
    }
    void PublishComputer() override { DeviceManager::GetInstance().PublishComputer(); }

    /// Ends the user's share if the shared camera was unplugged.
    void OnCameraUnplugged(const std::string& deviceId) override {
        AuxDataConfMang& share = AuxDataConfMang::GetInstance();
        if (!share->IsInSendShare() || !share->IsInSharingCamera()) {
            LOG(Info) << "no camera is shared";
            return;
        }
        // Zeroed, so that the texts are empty if the call fills in nothing; the check below then
        // ends the function. The views point into `shared` and must not outlive it.
        tagOkoShareCamera shared{};
        share->HandleCameraShareDeviceChange(&shared);
        const std::string_view name = copying::TextOf(shared.name);
        const std::string_view path = copying::TextOf(shared.path);
        if (name.empty() || path.empty()) {
            LOG(Error) << "camera info is null";
            return;
        }
        const std::vector<DeviceBaseInfo>& cameras = GetDevices().m_camDetail.deviceList;
        // Cameras of the same model can share a name, so the path has to match too. For a camera
        // without a devicePath the deviceId takes its place: with an empty devicePath and the
        // deviceId "cam1", it matches a shared path of "cam1".
        const auto camera = std::ranges::find_if(cameras, [&](const DeviceBaseInfo& each) {
            return each.name == name && (each.devicePath.empty() ? each.deviceId : each.devicePath) == path;
        });
        // If several cameras are unplugged at once, the first event has already removed all of them from the
        // list.
        const bool isShared = camera == cameras.end() || camera->deviceId == deviceId;
        LOG(Info) << "bFindCameraId" << isShared;
        // The shared camera is still listed under another deviceId, so a different camera was
        // unplugged and the share goes on.
        if (!isShared) return;
        // Set before the share stops, so that the reason can be read while the stop is handled.
        // ConfFollower::OnOwnShareStopped sets it back to 0.
        OkoSetGlobalInt32Cfg(CFG_IS_CAMERA_UNPLUGGED, 1);
        share->StopShare();
    }

    bool IsAuxShareMode() override { return AuxDataConfMang::GetInstance().IsAuxShareMode(); }

    void ControlShare(bool mayUseMore) override {
        // The limits apply to the user's own share, so without one neither the data share nor the
        // engine is told.
        if (!AuxDataConfMang::GetInstance()->IsInSendShare()) return;
        uint32_t result = 0;
        DataLogicManager::GetInstance().SetCPUAutoControlResult(mayUseMore, &result);
        NMXAdaptor::SetAuxCpuAutoControl(mayUseMore);
    }
};

}  // namespace

void ConnectMediaFollower() {
    static auto& follower = *new MediaFollower;
    EngineFollower::Set(follower);
}
