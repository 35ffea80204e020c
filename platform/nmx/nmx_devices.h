/*
 * Declares the managers through which the application lists, selects and adjusts its audio and
 * video devices. Setters go through Note, which records them and may refuse, while the simple
 * audio getters go through Read and always succeed. Volume and mute of the microphone and speaker
 * live in objects of the media layer; the choice of camera is held here under a mutex.
 */
#pragma once

#include <atomic>
#include <mutex>
#include <string>

#include "media/devices.h"
#include "nmx/engine_settings.h"

namespace nmx {

// Engine::getAudioDeviceManager wraps the one instance from Get() before handing it out.
class AudioDevices final : public ISRTCAudioDeviceManager {
public:
    static AudioDevices& Get();

    uint32_t getRecordingDevices(SRTCDeviceInfo* devices, uint32_t* count) override;
    uint32_t getPlaybackDevices(SRTCDeviceInfo* devices, uint32_t* count) override;
    // The choice is only noted; no member of this class keeps it.
    uint32_t SetRecordingDevice(const char* name) override { return Note("SetRecordingDevice", name); }
    uint32_t SetPlaybackDevice(const char* name) override { return Note("SetPlaybackDevice", name); }
    uint32_t getMicSoundDeviceType(const char* path, int32_t* type) override {
        return Read(type, SoundTypeOf(sim::DeviceKind::Microphone, path));
    }
    uint32_t getSpeakerSoundDeviceType(const char* path, int32_t* type) override {
        return Read(type, SoundTypeOf(sim::DeviceKind::Speaker, path));
    }
    uint32_t setDeviceTypeQueryEnable(bool enable) override {
        return Note("setDeviceTypeQueryEnable", enable);
    }

    uint32_t getRecordingDeviceVolume(uint32_t* volume) override { return Read(volume, m_microphone.volume); }
    uint32_t setRecordingDeviceVolume(uint32_t volume) override;
    uint32_t getPlaybackDeviceVolume(uint32_t* volume) override { return Read(volume, m_speaker.volume); }
    uint32_t setPlaybackDeviceVolume(uint32_t volume) override;
    uint32_t getAppVolumeInfo(tagVeskDeviceVolumeInfo* info) override;

    uint32_t getSystemMicMute(uint32_t* isMute) override { return Read(isMute, m_microphone.isMuted); }
    uint32_t setSystemMicMute(bool isMute) override;
    uint32_t getSystemSpeakerMute(uint32_t* isMute) override { return Read(isMute, m_speaker.isMuted); }
    uint32_t setSystemSpeakerMute(bool isMute) override;
    uint32_t getWaveOutMute(uint32_t* isMute) override { return Read(isMute, m_isWaveOutMuted); }
    uint32_t setWaveOutMute(bool isMute) override;
    uint32_t setMicPermission(bool hasPermission) override { return Note("setMicPermission", hasPermission); }

private:
    /// A device that was plugged in later may be of any type.
    static int32_t SoundTypeOf(sim::DeviceKind kind, const char* path) {
        // A built-in device gives 1 and any other path gives 5.
        enum SoundType : int32_t { kBuiltIn = 1, kUnknown = 5 };
        return media::IsBuiltIn(kind, Text(path)) ? kBuiltIn : kUnknown;
    }
    // Converts while copying, so an atomic flag that is true arrives as 1 in a uint32_t. The out
    // pointer must not be null.
    template <class Out, class Value>
    static uint32_t Read(Out* out, const Value& value) {
        *out = static_cast<Out>(value);
        return 0;
    }

    // These are references, not copies: a change made here is seen wherever the media layer uses
    // the same Loudness, and its changes are seen by the getters.
    media::Loudness& m_microphone = media::LoudnessOf(sim::DeviceKind::Microphone);
    media::Loudness& m_speaker = media::LoudnessOf(sim::DeviceKind::Speaker);
    std::atomic<bool> m_isWaveOutMuted{false};
};

// Keeps only the chosen camera id; the list of cameras is asked for anew each time.
class VideoDevices final : public ISRTCVideoDeviceManager {
public:
    static VideoDevices& Get();

    uint32_t getVideoDevices(SRTCDeviceInfo* devices, uint32_t* count) override;
    uint32_t SetVideoDevice(const char* deviceId) override;
    uint32_t getCapture(uint32_t index, uint32_t* maxCap) override;
    uint32_t setMediaConfig(const std::string& config) override {
        return Note("setMediaConfig", config.c_str());
    }

    /// Returns the id of the camera in use: the chosen one, or else the first.
    std::string InUse();

private:
    // Guards m_chosen, which SetVideoDevice writes and InUse may read from another thread.
    std::mutex m_mutex;
    std::string m_chosen;
};

}  // namespace nmx
