// RTCAdaptor: microphones, speakers and cameras: their lists, the devices in use, and volumes.

#include <vector>

#include "msgcenter/ClosingClick.h"
#include "rtcadaptor/RTCAdaptor.h"
#include "rtcadaptor/RTCEngine.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/LogValues.h"

using namespace sorvik::rtc;
using AudioDevices = ISRTCAudioDeviceManager;

// The entries are added whatever the result is, so a caller that needs a complete list must check
// the returned code as well as the vector.
tagSDKERR RTCAdaptor::RtcGetMediaDevice(std::vector<DeviceBaseInfo>& devices, uint32_t deviceType) {
    std::vector<SRTCDeviceInfo> listed;
    const tagSDKERR result = ListEngineDevices(deviceType, RtcAudioDevices(), RtcVideoDevices(), listed);
    // Counts within this listing, not within the vector. If `devices` already holds 2 entries and
    // 3 are listed, the new ones stand at positions 2 to 4 but have the indexes 0 to 2.
    int32_t index = 0;
    for (const SRTCDeviceInfo& device : listed) {
        DeviceBaseInfo& info = devices.emplace_back();
        info.index = index++;
        COPY_FIELDS(info, device, name, deviceId);
    }
    return result;
}

// ---- Choosing ----

tagSDKERR RTCAdaptor::RtcSetMicIndex(const std::string& name) {
    // Only the log and the trace get this form of the name; the engine needs the real one to find
    // the device.
    const std::string loggedName = HideOwnNames(name);
    LOG(Info) << "rtcDeviceName = " << loggedName;
    return RtcAudioDevices()
        .Call(&AudioDevices::SetRecordingDevice, name.c_str())
        .Trace("SetRecordingDevice called. rtcDeviceName: %s", loggedName.c_str());
}
tagSDKERR RTCAdaptor::RtcSetSpkIndex(const std::string& name) {
    const std::string loggedName = HideOwnNames(name);
    LOG(Info) << "rtcDeviceName = " << loggedName;
    return RtcAudioDevices()
        .Call(&AudioDevices::SetPlaybackDevice, name.c_str())
        .Trace("SetPlaybackDevice called. rtcDeviceName: %s", loggedName.c_str());
}

/// Chooses the camera and opens it. The answer to the choice decides: an engine may refuse to switch on what
/// is on.
tagSDKERR RTCAdaptor::RtcSetCamIndex(const std::string& deviceId) {
    const std::string loggedId = HideDeviceId(deviceId);
    LOG(Info) << "deviceId = " << loggedId;
    const auto devices = RtcVideoDevices();
    // Without a device manager nothing has been changed yet, neither in the engine nor in the
    // camera's state.
    if (!devices) return SDKERR_INVALID_ARGUMENT;
    const EngineCall call = devices.Call(&ISRTCVideoDeviceManager::SetVideoDevice, deviceId.c_str());
    // The next call opens the camera and sends the picture. The user may have closed the camera meanwhile.
    const auto isOpening = [] { return !ClosingClick::IsWaiting(Closes::Camera); };
    // The device has been chosen by now, but the picture is not sent and camera.Open is not
    // reached, so the closing wins over this request.
    if (!isOpening()) return SDKERR_FAILED;
    // The condition itself goes along, not just its answer from the line above, so that it can be
    // asked again when the call is made.
    const EngineCall push = Rtc().CallToOpen(isOpening, &ISRTCEngine::pushLocalVideo, true);
    call.Trace("SetVideoDevice called. deviceId: %s, rtcRet: %u, rtcMuteRet: %u", loggedId.c_str(),
               call.Raw(), push.Raw());
    // Only the result of SetVideoDevice is passed on. If the choice succeeds and pushLocalVideo is
    // refused because the picture is already being sent, the refusal appears in the trace but does
    // not count as a failure to open.
    return RtcEngine::Get().camera.Open(deviceId, call);
}
// The engine's call takes no index: it switches from the present camera, and `captureIndex` serves
// the trace only.
tagSDKERR RTCAdaptor::RtcFilpCamera(uint32_t captureIndex) {
    return Rtc()
        .Call(&ISRTCEngine::SwitchCamera)
        .Trace("SwitchCamera called. captureIndex: %u", captureIndex);
}
// Asks the system for nothing; the answer depends only on whether there is an engine.
tagSDKERR RTCAdaptor::RtcMicPermission() {
    return Rtc() ? SDKERR_SUCCESS : SDKERR_INVALID_ARGUMENT;
}

// ---- Tests of devices ----

namespace {

// Gate for the device tests: they need an engine whose initialisation has finished, not just one
// that exists. Otherwise the returned reference is empty and carries SDKERR_INVALID_ARGUMENT, so
// the calls chained to it need no check of their own.
EngineRef<AudioDevices> StartedAudioDevices(RtcWhere where = RtcWhere::current()) {
    if (RTCAdaptor::IsInitFinish()) return RtcAudioDevices(where);
    return EngineRef<AudioDevices>(nullptr, SDKERR_INVALID_ARGUMENT, where).LogMissing("not init, failed");
}

}  // namespace

tagSDKERR RTCAdaptor::RtcStartMicDeviceTest(uint32_t interval) {
    const EngineCall call = StartedAudioDevices()
                                .Call(&AudioDevices::echoTest, interval)
                                .Trace("echoTest called, intervalInMilliseconds : %u", interval)
                                .LogFailure("RtcStartMicDeviceTest failed, rtcRet : ");
    // Set only on success, as RtcFinishMicDeviceTest relies on it. A failed start does not clear
    // it either, so a test that was already running can still be finished.
    if (call == SDKERR_SUCCESS) RtcEngine::Get().isMicTestRunning = true;
    return call;
}
tagSDKERR RTCAdaptor::RtcFinishMicDeviceTest() {
    // A reference, so the assignment below changes the engine's shared state and not a copy.
    bool& isRunning = RtcEngine::Get().isMicTestRunning;
    // Finishing twice, or without a start, counts as success and does not reach the engine.
    if (!isRunning) return SDKERR_SUCCESS;
    const EngineCall call = StartedAudioDevices()
                                .Call(&AudioDevices::finishEchoTest)
                                .Trace("finishEchoTest called")
                                .LogFailure("RtcFinishMicDeviceTest failed, rtcRet : ");
    // If the engine fails to finish, the test still counts as running and a later call tries
    // again. Clearing the flag regardless would turn that later call into an empty success.
    isRunning = call != SDKERR_SUCCESS;
    return call;
}
tagSDKERR RTCAdaptor::RtcPlaybackDeviceTest(const std::string& path) {
    return StartedAudioDevices()
        .Call(&AudioDevices::startPlaybackDeviceTest, path.c_str())
        .LogFailure("RtcPlaybackDeviceTest failed, rtcRet : ");
}
// Unlike the microphone test, no flag is kept for playback, so a finish without a start goes to
// the engine and its answer is returned.
tagSDKERR RTCAdaptor::RtcFinishPlaybackDeviceTest() {
    return StartedAudioDevices()
        .Call(&AudioDevices::stopPlaybackDeviceTest)
        .LogFailure("RtcFinishPlaybackDeviceTest failed, rtcRet : ");
}

// ---- Volumes and mutes of the system ----

tagSDKERR RTCAdaptor::RtcGetMicVolume(uint32_t* volume) {
    // The getters share Read, which takes the engine's getter, the caller's variable and the text
    // for the log.
    return RtcAudioDevices().Read(&AudioDevices::getRecordingDeviceVolume, volume,
                                  "RtcGetMicVolume called. micVolume");
}
tagSDKERR RTCAdaptor::RtcGetSpkVolume(uint32_t* volume) {
    return RtcAudioDevices().Read(&AudioDevices::getPlaybackDeviceVolume, volume,
                                  "getPlaybackDeviceVolume called. volume");
}
tagSDKERR RTCAdaptor::RtcSetMicVolume(uint32_t volume) {
    // The volume is passed on unscaled and unchecked, here and for the speaker, so the caller must
    // keep to the engine's range.
    return RtcAudioDevices()
        .Call(&AudioDevices::setRecordingDeviceVolume, volume)
        .Trace("setRecordingDeviceVolume called. micVolume: %u", volume);
}
tagSDKERR RTCAdaptor::RtcSetSpkVolume(uint32_t volume) {
    return RtcAudioDevices()
        .Call(&AudioDevices::setPlaybackDeviceVolume, volume)
        .Trace("setPlaybackDeviceVolume called. volume: %u", volume);
}
tagSDKERR RTCAdaptor::RtcGetSysSpkMuteState(uint32_t* isMute) {
    return RtcAudioDevices().Read(&AudioDevices::getSystemSpeakerMute, isMute,
                                  "RtcGetSysSpkMuteState called. isMute");
}
tagSDKERR RTCAdaptor::RtcSetSysSpkMuteState(bool isMute) {
    return RtcAudioDevices()
        .Call(&AudioDevices::setSystemSpeakerMute, isMute)
        .Trace("RtcSetSysSpkMuteState called. isMute: %d", isMute);
}
