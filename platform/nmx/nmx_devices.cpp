/*
 * Carries device changes between the application and the simulated devices. Setters first pass
 * through Note, which can refuse them, and then store the new state; for the volume and mute of
 * the microphone and speaker, TellVolume reports the result to the handler. In the other
 * direction, the engine's listener methods turn plugging, faults and changes of the application's
 * volume into events. All these events go through Engine, so the handler is called on the engine's
 * thread and not on that of the caller.
 */
#include "nmx/nmx_devices.h"

#include "nmx/nmx_engine.h"
#include "qvo/sdk/device_records.h"

using sim::DeviceKind;

namespace nmx {
namespace {

// Reads both values before posting, so the handler gets the state at the time of the call even if
// it changes before the event runs. Setters must therefore store their value first.
void TellVolume(SRTCDeviceType type, const media::Loudness& loudness) {
    Engine::Get().Raise([type, volume = loudness.volume.load(),
                         isMuted = loudness.isMuted.load()](ISRTCEngineEventHandler& handler) {
        handler.onDeviceVolumeChanged(type, volume, isMuted);
    });
}

}  // namespace

void Engine::OnDevice(DeviceKind kind, const media::Device& device, bool isPlugged) {
    // Capturing by value copies the whole device, which keeps the strings behind c_str() alive
    // until the handler returns.
    Raise([=](ISRTCEngineEventHandler& handler) {
        handler.onDeviceStateChanged(device.id.c_str(), device.name.c_str(),
                                     static_cast<SRTCDeviceType>(kind),
                                     isPlugged ? SRTC_DEVICE_ADDED : SRTC_DEVICE_REMOVED);
    });
}

void Engine::OnFault(DeviceKind kind, uint32_t error) {
    // A camera fault is reported together with the preview state, other faults with the kind of
    // device.
    if (kind == DeviceKind::Camera) {
        Happen("onCameraStatus", m_room.own.isPreviewing.load(), error);
    } else {
        Happen("onLocalAudioSysApiErrNotify", kind, error);
    }
}
void Engine::OnApplicationVolume() {
    const media::Loudness& loudness = media::ApplicationLoudness();
    Happen("onAppVolumeChanged", SRTC_DEVICE_SPEAKER, loudness.volume.load(), loudness.isMuted.load());
}

AudioDevices& AudioDevices::Get() {
    // The object is never deleted, so no destructor runs at exit while other threads may still use
    // it.
    static auto& devices = *new AudioDevices;
    return devices;
}

uint32_t AudioDevices::getRecordingDevices(SRTCDeviceInfo* devices, uint32_t* count) {
    return media::WriteDevices(DeviceKind::Microphone, devices, count);
}
uint32_t AudioDevices::getPlaybackDevices(SRTCDeviceInfo* devices, uint32_t* count) {
    return media::WriteDevices(DeviceKind::Speaker, devices, count);
}

uint32_t AudioDevices::setRecordingDeviceVolume(uint32_t volume) {
    if (const uint32_t refusal = Note("setRecordingDeviceVolume", volume)) return refusal;
    m_microphone.volume = volume;
    TellVolume(SRTC_DEVICE_MICROPHONE, m_microphone);
    return 0;
}
uint32_t AudioDevices::setPlaybackDeviceVolume(uint32_t volume) {
    if (const uint32_t refusal = Note("setPlaybackDeviceVolume", volume)) return refusal;
    m_speaker.volume = volume;
    TellVolume(SRTC_DEVICE_SPEAKER, m_speaker);
    return 0;
}
uint32_t AudioDevices::setSystemMicMute(bool isMute) {
    if (const uint32_t refusal = Note("setSystemMicMute", isMute)) return refusal;
    m_microphone.isMuted = isMute;
    TellVolume(SRTC_DEVICE_MICROPHONE, m_microphone);
    return 0;
}
uint32_t AudioDevices::setSystemSpeakerMute(bool isMute) {
    if (const uint32_t refusal = Note("setSystemSpeakerMute", isMute)) return refusal;
    m_speaker.isMuted = isMute;
    TellVolume(SRTC_DEVICE_SPEAKER, m_speaker);
    return 0;
}
uint32_t AudioDevices::setWaveOutMute(bool isMute) {
    if (const uint32_t refusal = Note("setWaveOutMute", isMute)) return refusal;
    // Kept in this object only; unlike the system mutes, it raises no volume event.
    m_isWaveOutMuted = isMute;
    return 0;
}

uint32_t AudioDevices::getAppVolumeInfo(tagVeskDeviceVolumeInfo* info) {
    if (const uint32_t refusal = Note("getAppVolumeInfo")) return refusal;
    const media::Loudness& loudness = media::ApplicationLoudness();
    *info = {loudness.volume, loudness.isMuted};
    return 0;
}

VideoDevices& VideoDevices::Get() {
    static auto& devices = *new VideoDevices;
    return devices;
}
uint32_t VideoDevices::getVideoDevices(SRTCDeviceInfo* devices, uint32_t* count) {
    return media::WriteDevices(DeviceKind::Camera, devices, count);
}
uint32_t VideoDevices::SetVideoDevice(const char* deviceId) {
    if (const uint32_t refusal = Note("SetVideoDevice", deviceId)) return refusal;
    const std::lock_guard lock(m_mutex);
    m_chosen = Text(deviceId);
    return 0;
}
std::string VideoDevices::InUse() {
    const std::lock_guard lock(m_mutex);
    const std::vector<media::Device> cameras = media::DevicesOf(DeviceKind::Camera);
    // A chosen id is returned even if that camera is not in the list. With no choice and no
    // camera, the result is empty.
    return m_chosen.empty() && !cameras.empty() ? cameras.front().id : m_chosen;
}
uint32_t VideoDevices::getCapture(uint32_t index, uint32_t* maxCap) {
    constexpr uint32_t kLines = 1080;
    *maxCap = kLines;
    return Note("getCapture", index);
}

}  // namespace nmx
