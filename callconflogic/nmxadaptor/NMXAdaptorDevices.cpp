// NMXAdaptor: microphones, speakers and cameras: their lists, the devices in use, and volumes.

#include <vector>

#include "msgcenter/ClosingClick.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "nmxadaptor/NmxEngine.h"
#include "nmxadaptor/NmxFrameObservers.h"
#include "util/Copy.h"
#include "util/EngineCommon.h"
#include "util/Log.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;
using AudioDevices = ISRTCAudioDeviceManager;
using VideoDevices = ISRTCVideoDeviceManager;

// The devices found are appended to the caller's vector, which is not cleared first. The index
// counts from 0 within this listing: if the vector already holds two entries, the first new one
// stands at position 2 but has index 0.
tagSDKERR NMXAdaptor::RtcGetMediaDevice(std::vector<DeviceBaseInfo>& devices, uint32_t deviceType) {
    std::vector<SRTCDeviceInfo> listed;
    const tagSDKERR result = ListEngineDevices(deviceType, NmxAudioDevices(), NmxVideoDevices(), listed);
    // A failed listing returns before the caller's vector is touched.
    if (result != SDKERR_SUCCESS) return result;
    int32_t index = 0;
    for (const SRTCDeviceInfo& device : listed) {
        // This reference holds only until the vector next grows, so it must not be used beyond one
        // pass of the loop.
        DeviceBaseInfo& info = devices.emplace_back();
        info.index = index++;
        COPY_FIELDS(info, device, name, deviceId, devicePath, pt, connectType, extraInfo, extraValue1,
                    extraValue2, isWhiteListDevice);
    }
    return SDKERR_SUCCESS;
}

// ---- Choosing ----

tagSDKERR NMXAdaptor::RtcSetMicIndex(const std::string& name) {
    return NmxAudioDevices().Call(&AudioDevices::SetRecordingDevice, name.c_str());
}
tagSDKERR NMXAdaptor::RtcSetSpkIndex(const std::string& name) {
    return NmxAudioDevices().Call(&AudioDevices::SetPlaybackDevice, name.c_str());
}

/// Chooses the camera and opens it. The answer to the choice decides: an engine may refuse to switch on what
/// is on.
tagSDKERR NMXAdaptor::RtcSetCamIndex(const std::string& deviceId) {
    const auto devices = NmxVideoDevices();
    // Without a device manager the method stops before local video is switched on, and the camera
    // state is not told of an attempt.
    if (!devices) return SDKERR_FAILED;
    const EngineCall call = devices.Call(&VideoDevices::SetVideoDevice, deviceId.c_str());
    RtcEnableLocalVideo(true);  // the end of a conference switches it off
    // The next call sends the picture. If the user has closed the camera while the engine opened it, the gate
    // closes it now.
    const auto isOpening = [] { return !ClosingClick::IsWaiting(Closes::Camera); };
    // The test is a function and not a stored value, so that CallToOpen can ask again after this
    // line. If a click to close is already waiting here, no unmute is sent, but the choice of the
    // device is still recorded.
    if (!isOpening()) return NmxEngine::Get().camera.Open(deviceId, call);
    const EngineCall unmute = Nmx().CallToOpen(isOpening, &ISRTCEngine::muteLocalVideo, false);
    // The unmute's answer goes into this trace only. The temporary string from HideDeviceId lives
    // until the end of the statement, so its c_str() must not be kept for later.
    call.Trace("SetVideoDevice called. deviceId: %s, rtcRet: %u, rtcMuteRet: %u",
               HideDeviceId(deviceId).c_str(), call.Raw(), unmute.Raw());
    return NmxEngine::Get().camera.Open(deviceId, call);
}

uint32_t NMXAdaptor::SetPreviewDevice(const std::string& deviceId) {
    return Nmx().Call(&ISRTCEngine::setPreviewDevice, deviceId.c_str()).Raw();
}

uint32_t NMXAdaptor::GetCapture(uint32_t index, uint32_t* maxCap) {
    return NmxVideoDevices().Call(&VideoDevices::getCapture, index, maxCap).Raw();
}

uint32_t NMXAdaptor::RtcGetMicSoundDeviceType(const std::string& devicePath, int32_t* soundDeviceType) {
    *soundDeviceType = 0;
    // The output was set to 0 first, so the caller reads 0 if the call writes nothing. That write
    // also means soundDeviceType must not be null.
    return NmxAudioDevices()
        .Call(&AudioDevices::getMicSoundDeviceType, devicePath.c_str(), soundDeviceType)
        .Raw();
}
uint32_t NMXAdaptor::RtcGetSpkSoundDeviceType(const std::string& devicePath, int32_t* soundDeviceType) {
    *soundDeviceType = 0;
    // The same rule holds as for the microphone: the output is 0 unless the call writes it, and
    // the pointer must not be null.
    return NmxAudioDevices()
        .Call(&AudioDevices::getSpeakerSoundDeviceType, devicePath.c_str(), soundDeviceType)
        .Raw();
}

uint32_t NMXAdaptor::RtcSetUlxDeviceTypeQueryEnable(bool enable) {
    const auto devices = NmxAudioDevices();
    // This only logs and does not return. The Call below still runs on the empty handle, and its
    // raw answer goes to the caller.
    if (!devices) LOG(Error) << "RtcSetUlxDeviceTypeQueryEnable has no device manager";
    return devices.Call(&AudioDevices::setDeviceTypeQueryEnable, enable).Raw();
}

uint32_t NMXAdaptor::RtcSetUlxMediaConfig(const std::string& config) {
    const auto devices = NmxVideoDevices();
    // As above, a missing manager adds a log line but does not end the method.
    if (!devices) LOG(Error) << "RtcSetUlxMediaConfig has no device manager";
    return devices.Call(&VideoDevices::setMediaConfig, config).Raw();
}

// ---- Volumes and mutes of the system ----

tagSDKERR NMXAdaptor::RtcGetMicVolume(uint32_t* volume) {
    return NmxAudioDevices().Read(&AudioDevices::getRecordingDeviceVolume, volume,
                                  "getRecordingDeviceVolume called. micVolume");
}
tagSDKERR NMXAdaptor::RtcGetSpkVolume(uint32_t* volume) {
    return NmxAudioDevices().Read(&AudioDevices::getPlaybackDeviceVolume, volume,
                                  "getPlaybackDeviceVolume called. volume");
}
// The volume is passed on unchanged, with no range check here. It is the system's recording level,
// apart from the 0 or 10 that RtcMuteMic sets within the engine.
tagSDKERR NMXAdaptor::RtcSetMicVolume(uint32_t volume) {
    return NmxAudioDevices()
        .Call(&AudioDevices::setRecordingDeviceVolume, volume)
        .Trace("setRecordingDeviceVolume called. micVolume: %u", volume);
}
tagSDKERR NMXAdaptor::RtcSetSpkVolume(uint32_t volume) {
    return NmxAudioDevices()
        .Call(&AudioDevices::setPlaybackDeviceVolume, volume)
        .Trace("setPlaybackDeviceVolume called. volume: %u", volume);
}
tagSDKERR NMXAdaptor::GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info) {
    return NmxAudioDevices().Call(&AudioDevices::getAppVolumeInfo, info);
}

tagSDKERR NMXAdaptor::RtcGetSysMicMuteState(uint32_t* isMute) {
    return NmxAudioDevices().Read(&AudioDevices::getSystemMicMute, isMute,
                                  "RtcGetSysMicMuteState called. isMute");
}
tagSDKERR NMXAdaptor::RtcGetSysSpkMuteState(uint32_t* isMute) {
    return NmxAudioDevices().Read(&AudioDevices::getSystemSpeakerMute, isMute,
                                  "RtcGetSysSpkMuteState called. isMute");
}
tagSDKERR NMXAdaptor::RtcGetWaveOutMuteState(uint32_t* isMute) {
    return NmxAudioDevices().Read(&AudioDevices::getWaveOutMute, isMute,
                                  "RtcGetWaveOutMuteState called. isMute");
}
tagSDKERR NMXAdaptor::RtcMuteSystemMic(bool isMute) {
    LOG_VALUES(Info, isMute);
    return NmxAudioDevices().Call(&AudioDevices::setSystemMicMute, isMute);
}
tagSDKERR NMXAdaptor::RtcSetSysSpkMuteState(bool isMute) {
    LOG(Info) << "RtcSetSysSpkMuteState in mute %d " << isMute;
    return NmxAudioDevices()
        .Call(&AudioDevices::setSystemSpeakerMute, isMute)
        .Trace("RtcSetSysSpkMuteState called. isMute: %d", isMute);
}
tagSDKERR NMXAdaptor::RtcSetWaveOutMuteState(bool isMute) {
    LOG(Info) << "RtcSetWaveOutMuteState in mute %d " << isMute;
    return NmxAudioDevices()
        .Call(&AudioDevices::setWaveOutMute, isMute)
        .Trace("RtcSetWaveOutMuteState called. isMute: %d", isMute);
}
tagSDKERR NMXAdaptor::RtcMicPermission(bool hasPermission) {
    return NmxAudioDevices()
        .Call(&AudioDevices::setMicPermission, hasPermission)
        .Trace("setMicPermission called. isHaveMicPermission: %d", hasPermission);
}

// ---- Mutes within the conference ----

namespace {

// Mutes within the conference work through the engine's volume and not through the system mute.
// Unmuting asks for 10, whatever volume the engine had before.
constexpr uint32_t kSilent = 0;
constexpr uint32_t kFullVolume = 10;

}  // namespace

// Mutes the microphone in three steps: it marks the mute as due for the audio observer, lets the
// microphone state run the volume change, and clears the mark on success. The waiting room mode
// follows at the end.
tagSDKERR NMXAdaptor::RtcMuteMic(bool isMute) {
    const auto engine = Nmx();
    std::atomic<bool>& isMuteDue = NmxFrameObservers::Get().audio.isMuteDue;
    // The mark is set before the engine is asked, so the observer can already see it while the
    // volume change is under way. An unmute, or a missing engine, clears it.
    isMuteDue = engine && isMute;
    // The lambda holds the local engine handle by reference, so it must not be stored and run
    // after this method returns.
    const tagSDKERR result = NmxEngine::Get().microphone.Set(isMute, [&](bool isSilent) {
        // The volume follows the value that the microphone state passes in, not isMute directly.
        // Keep it so, since that state decides what is asked of the engine.
        return engine.Call(&ISRTCEngine::adjustRecordingVolume, isSilent ? kSilent : kFullVolume)
            .Trace("adjustRecordingVolume called. isMute: %d", isSilent);
    });
    // After a failed mute the mark stays true, so the observer still sees that silence is due. For
    // an unmute it was already false.
    if (result == SDKERR_SUCCESS) isMuteDue = false;
    // This runs even when the volume change failed, and its outcome does not alter the result
    // returned.
    RtcEnableWaitingRoomMode(isMute);
    return result;
}
tagSDKERR NMXAdaptor::RtcMuteSpk(bool isMute) {
    LOG_VALUES(Info, isMute);
    // The speaker goes through its own state object in the same way, but there is no mark for an
    // observer. The engine is fetched inside the lambda, at the moment the volume is changed.
    return NmxEngine::Get().speaker.Set(isMute, [](bool isSilent) {
        return Nmx()
            .Call(&ISRTCEngine::adjustPlaybackVolume, isSilent ? kSilent : kFullVolume)
            .Trace("adjustPlaybackVolume called. isMute: %d", isSilent);
    });
}
// This mutes the remote audio without going through the speaker state, so it and RtcMuteSpk are
// separate switches: undoing one does not undo the other.
tagSDKERR NMXAdaptor::RtcSetMuteAllAudio(bool isMute) {
    return Nmx(SDKERR_SUCCESS)
        .Call(&ISRTCEngine::MuteAllRemoteAudio, isMute)
        .Trace("MuteAllRemoteAudio called. isMute: %d", isMute);
}

// ---- Tests of devices, and sound files ----

tagSDKERR NMXAdaptor::RtcMediaOpenAudioPreview() {
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::StartAudioPreview).Trace("StartAudioPreview called.");
}
tagSDKERR NMXAdaptor::RtcMediaStopAudioPreview() {
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::StopAudioPreview).Trace("StopAudioPreview called.");
}
tagSDKERR NMXAdaptor::RtcMediaSetMicLevelTimer(bool enable) {
    return Nmx(SDKERR_SUCCESS)
        .Call(&ISRTCEngine::setMicLevelTimer, enable)
        .Trace("RtcMediaSetMicLevelTimer called.");
}
tagSDKERR NMXAdaptor::RtcMediaSetSpkLevelTimer(bool enable) {
    return Nmx(SDKERR_SUCCESS)
        .Call(&ISRTCEngine::setSpkLevelTimer, enable)
        .Trace("RtcMediaSetSpkLevelTimer called.");
}

tagSDKERR NMXAdaptor::RtcMediaStartPlay(int32_t loopCount, const std::string& path, int32_t* playHandle,
                                        bool isSpeakerCheck) {
    *playHandle = 1;
    // The handle was set to 1 before this call, so the caller gets 1 even if the start fails.
    // Judge success by the result and not by the handle.
    return Nmx(SDKERR_SUCCESS)
        .Call(&ISRTCEngine::StartAudioFile, path.c_str(), 0, loopCount, 0, isSpeakerCheck)
        .Trace("StartAudioFile called. playFile: %s", LogStream::FilterWord(path).c_str());
}
// No handle is taken: the engine is simply told to stop its audio file.
tagSDKERR NMXAdaptor::RtcMediaStopPlay() {
    return Nmx(SDKERR_SUCCESS).Call(&ISRTCEngine::StopAudioFile).Trace("StopAudioFile called.");
}
