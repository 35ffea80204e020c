/*
 * Simulates the computer's speakers, microphones and cameras for the device managers of the
 * engine. One list of names per kind, guarded by a mutex, feeds the enumeration methods, while
 * sim::PlugDevice and sim::UnplugDevice change it and then raise an event through Engine. The
 * volume and mute setters note the call first, and only if it is not refused do they store the
 * value and, except for the wave-out mute, report it. The observer methods only note their calls.
 */
#include "nmx/devices.h"

#include <algorithm>

#include "nmx/engine.h"

namespace nmx {
namespace {

using sim::DeviceKind;

// Names stay in the order in which they were plugged in, which is also the order that callers see.
// Hold the mutex for each access to the lists.
struct Plugged {
    std::mutex mutex;
    std::map<DeviceKind, std::vector<std::string>> names{
        {DeviceKind::Speaker, {"Speaker 1", "Speaker 2"}},
        {DeviceKind::Microphone, {"Microphone 1", "Microphone 2"}},
        {DeviceKind::Camera, {"Camera 1", "Camera 2"}}};
};
// The object is created on first use and never destroyed, so it can still be used while the
// program shuts down.
Plugged& GetPlugged() {
    static auto& plugged = *new Plugged;
    return plugged;
}

// The id depends on the name alone: "Camera 1" gives "id:Camera 1", and a device that is plugged
// in again gets its old id back.
std::string IdOf(const std::string& name) {
    return "id:" + name;
}

// Copies at most N - 1 characters and writes no terminator, so the field must be zeroed
// beforehand. With a field of 4, "abcdef" becomes "abc".
template <size_t N>
void Put(char (&field)[N], const std::string& text) {
    text.copy(field, N - 1);
}

/// The caller's array gets as many as fit into it.
uint32_t Write(DeviceKind kind, SRTCDeviceInfo* devices, uint32_t* count) {
    // On entry, count holds the size of the array; on return, the number of entries written. With
    // two cameras, a count of 8 becomes 2, and a count of 1 stays 1. Both the count and the array
    // are used without a null check.
    Plugged& plugged = GetPlugged();
    const std::lock_guard lock(plugged.mutex);
    const std::vector<std::string>& names = plugged.names[kind];
    *count = std::min(*count, static_cast<uint32_t>(names.size()));
    for (uint32_t i = 0; i < *count; ++i) {
        // Clears what the caller left in the entry; the Put calls below depend on it for their
        // terminators.
        devices[i] = {};
        Put(devices[i].name, names[i]);
        Put(devices[i].deviceId, IdOf(names[i]));
        Put(devices[i].devicePath, "/dev/" + names[i]);
    }
    return 0;
}

// The name is captured by value because the event runs later. The cast requires DeviceKind and
// SRTCDeviceType to number the kinds alike.
void Tell(DeviceKind kind, const std::string& name, SRTCDeviceState state) {
    Engine::Get().Raise([=](ISRTCEngineEventHandler& handler) {
        handler.onDeviceStateChanged(IdOf(name).c_str(), name.c_str(), static_cast<SRTCDeviceType>(kind),
                                     state);
    });
}

// Volume and mute are read now, not when the handler runs, so each event shows the state at the
// time of its own change.
void TellVolume(SRTCDeviceType type, const Loudness& loudness) {
    Engine::Get().Raise([type, volume = loudness.volume.load(),
                         isMuted = loudness.isMuted.load()](ISRTCEngineEventHandler& handler) {
        handler.onDeviceVolumeChanged(type, volume, isMuted);
    });
}

}  // namespace

AudioDevices& AudioDevices::Get() {
    static auto& devices = *new AudioDevices;
    return devices;
}

uint32_t AudioDevices::getRecordingDevices(SRTCDeviceInfo* devices, uint32_t* count) {
    return Write(DeviceKind::Microphone, devices, count);
}
uint32_t AudioDevices::getPlaybackDevices(SRTCDeviceInfo* devices, uint32_t* count) {
    return Write(DeviceKind::Speaker, devices, count);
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
    // The volume is kept while muted, and the event carries both: muting at volume 40 reports 40
    // and true.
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
    // Only stored; unlike the two mutes above, it raises no event.
    m_isWaveOutMuted = isMute;
    return 0;
}

VideoDevices& VideoDevices::Get() {
    static auto& devices = *new VideoDevices;
    return devices;
}
uint32_t VideoDevices::getVideoDevices(SRTCDeviceInfo* devices, uint32_t* count) {
    return Write(DeviceKind::Camera, devices, count);
}
// The answer is the same for every index, and it is written before the call is noted, so even a
// refused call sets it. maxCap must not be null.
uint32_t VideoDevices::getCapture(uint32_t index, uint32_t* maxCap) {
    constexpr uint32_t kLines = 1080;
    *maxCap = kLines;
    return Note("getCapture", index);
}

Observers& Observers::Get() {
    static auto& observers = *new Observers;
    return observers;
}
// As in the other register methods below, the observer is not kept. Only whether one was passed is
// noted, which leaves its address out of the note.
uint32_t Observers::registerAudioFrameObserver(ISRTCAudioFrameObserver* observer) {
    return Note("registerAudioFrameObserver", observer != nullptr);
}
uint32_t Observers::registerVideoFrameObserver(ISRTCVideoFrameObserver* observer) {
    return Note("registerVideoFrameObserver", observer != nullptr);
}
uint32_t Observers::registerSpecifyNodesVqeObserver(ISRTCSpecifyNodesAudioFrameObserver* observer) {
    return Note("registerSpecifyNodesVqeObserver", observer != nullptr);
}
uint32_t Observers::registerSpecifyNodesMicInObserver(ISRTCSpecifyNodesMicInAudioFrameObserver* observer) {
    return Note("registerSpecifyNodesMicInObserver", observer != nullptr);
}
uint32_t Observers::registerPacketFrameObserver(ISRTCPacketFrameObserver* observer) {
    return Note("registerPacketFrameObserver", observer != nullptr);
}

}  // namespace nmx

// The inner block releases the mutex before the event is raised, and by then the list already has
// the device. Plugging in the same name twice lists it twice.
void sim::PlugDevice(DeviceKind kind, const std::string& name) {
    {
        nmx::Plugged& plugged = nmx::GetPlugged();
        const std::lock_guard lock(plugged.mutex);
        plugged.names[kind].push_back(name);
    }
    nmx::Tell(kind, name, sorvik::nmx::SRTC_DEVICE_ADDED);
}

void sim::UnplugDevice(DeviceKind kind, const std::string& name) {
    {
        nmx::Plugged& plugged = nmx::GetPlugged();
        const std::lock_guard lock(plugged.mutex);
        // Removes every entry with this name. The event follows even if there was none.
        std::erase(plugged.names[kind], name);
    }
    nmx::Tell(kind, name, sorvik::nmx::SRTC_DEVICE_REMOVED);
}
