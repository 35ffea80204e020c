/*
 * Answers the library's questions about microphones, speakers and cameras, and lets it change and
 * test them. Lists come straight from the simulated devices, while volumes and mutes are read and
 * written in media::Loudness objects that live outside these classes. An operation that changes
 * something first goes through Note, and a result other than 0 is a refusal that is returned
 * before anything is changed. The two device tests start and stop level meters that belong to the
 * engine, which turns their levels into events.
 */
#pragma once

#include "media/devices.h"
#include "media/level_meter.h"
#include "runtime/rtc/rtc_settings.h"

namespace rtc {

class AudioDevices final : public ISRTCAudioDeviceManager {
public:
    AudioDevices(media::LevelMeter& microphone, media::LevelMeter& speaker)
        : m_microphoneLevel(microphone), m_speakerLevel(speaker) {}

    uint32_t getRecordingDevices(SRTCDeviceInfo* devices, uint32_t* count) override {
        return media::WriteDevices(sim::DeviceKind::Microphone, devices, count);
    }
    uint32_t getPlaybackDevices(SRTCDeviceInfo* devices, uint32_t* count) override {
        return media::WriteDevices(sim::DeviceKind::Speaker, devices, count);
    }
    // The name is only noted. Volume and mute are kept for the kind of device, so choosing another
    // one leaves them as they are.
    uint32_t SetRecordingDevice(const char* name) override { return Note("SetRecordingDevice", name); }
    uint32_t SetPlaybackDevice(const char* name) override { return Note("SetPlaybackDevice", name); }
    uint32_t getRecordingDeviceVolume(uint32_t* volume) override { return Read(volume, m_microphone.volume); }
    uint32_t setRecordingDeviceVolume(uint32_t volume) override {
        return Write("setRecordingDeviceVolume", m_microphone.volume, volume);
    }
    uint32_t getPlaybackDeviceVolume(uint32_t* volume) override { return Read(volume, m_speaker.volume); }
    uint32_t setPlaybackDeviceVolume(uint32_t volume) override {
        return Write("setPlaybackDeviceVolume", m_speaker.volume, volume);
    }
    // The flag is a bool, so the library reads 1 for muted and 0 otherwise.
    uint32_t getSystemSpeakerMute(uint32_t* isMute) override { return Read(isMute, m_speaker.isMuted); }
    uint32_t setSystemSpeakerMute(bool isMute) override {
        return Write("setSystemSpeakerMute", m_speaker.isMuted, isMute);
    }

    uint32_t echoTest(uint32_t interval) override {
        if (const uint32_t refusal = Note("echoTest", interval)) return refusal;
        // The interval is taken as milliseconds: echoTest(300) starts the meter with 300 ms.
        m_microphoneLevel.Start(std::chrono::milliseconds(interval));
        return 0;
    }
    uint32_t finishEchoTest() override {
        if (const uint32_t refusal = Note("finishEchoTest")) return refusal;
        m_microphoneLevel.Stop();
        return 0;
    }
    uint32_t startPlaybackDeviceTest(const char* path) override {
        if (const uint32_t refusal = Note("startPlaybackDeviceTest", path)) return refusal;
        // Checked after Note, so a refusal wins over a missing file. The path has no further use:
        // the test consists of the meter alone.
        if (!media::IsFile(path)) return media::kNoSuchFile;
        m_speakerLevel.Start(std::chrono::milliseconds(200));
        return 0;
    }
    uint32_t stopPlaybackDeviceTest() override {
        if (const uint32_t refusal = Note("stopPlaybackDeviceTest")) return refusal;
        m_speakerLevel.Stop();
        return 0;
    }

private:
    // Reading is not noted and cannot be refused. The pointer must not be null, as it is written
    // without a check.
    template <class Value>
    static uint32_t Read(uint32_t* out, const std::atomic<Value>& value) {
        *out = value;
        return 0;
    }
    // Value is deduced from both the atomic and the new value, so the two types must match
    // exactly, such as uint32_t for a volume and bool for a mute.
    template <class Value>
    static uint32_t Write(const char* operation, std::atomic<Value>& value, Value wanted) {
        if (const uint32_t refusal = Note(operation, wanted)) return refusal;
        value = wanted;
        return 0;
    }

    media::LevelMeter& m_microphoneLevel;
    media::LevelMeter& m_speakerLevel;
    media::Loudness& m_microphone = media::LoudnessOf(sim::DeviceKind::Microphone);
    media::Loudness& m_speaker = media::LoudnessOf(sim::DeviceKind::Speaker);
};

class VideoDevices final : public ISRTCVideoDeviceManager {
public:
    uint32_t getVideoDevices(SRTCDeviceInfo* devices, uint32_t* count) override {
        return media::WriteDevices(sim::DeviceKind::Camera, devices, count);
    }
    uint32_t SetVideoDevice(const char* deviceId) override { return Note("SetVideoDevice", deviceId); }
};

}  // namespace rtc
