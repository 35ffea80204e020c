/*
 * Gives many operations of the library's engine interface a plain answer: the call is noted with
 * its name and arguments, and the result of Note is returned, 0 for success or else a refusal.
 * Engine derives from this class and overrides the operations that do more, such as
 * muteAllRemoteAudio and pushLocalVideo. Those overrides do not call the versions here, so each
 * has to note its call itself, or the call would go unrecorded.
 */
#pragma once

#include <span>

#include "media/note.h"
#include "media/sound.h"
#include "rtc_sdk/engine.h"

namespace rtc {

using namespace sorvik::rtc;
using media::Note;
using media::Optional;
using media::Text;

/// Settings, and operations that have no effect on the simulated world.
class EngineSettings : public ISRTCEngine {
public:
    // ---- Start ----
    uint32_t setNetworkProxy(bool enable, const SRTCProxyParam* proxy) override {
        // The proxy may be null, so its password is read only if there is one; otherwise null is
        // noted in its place.
        return Note("setNetworkProxy", enable, proxy ? proxy->password : nullptr, Optional(proxy));
    }
    uint32_t enableStats(bool enable) override { return Note("enableStats", enable); }
    uint32_t setLogParam(const SRTCLogParam* param) override { return Note("setLogParam", Optional(param)); }
    uint32_t setVolumeIndicationMode(uint32_t mode) override { return Note("setVolumeIndicationMode", mode); }
    // Only notes the interval. The override in Engine also passes it to the room.
    uint32_t setStatsInterval(uint32_t interval) override { return Note("setStatsInterval", interval); }
    uint32_t setAppId(const char* appId) override { return Note("setAppId", appId); }
    uint32_t setParameters(const char* json) override { return Note("setParameters", json); }

    // ---- Room ----
    uint32_t setAccessResourceType(uint32_t type) override { return Note("setAccessResourceType", type); }
    uint32_t ChangeUserName(const char* name) override { return Note("ChangeUserName", name); }

    // ---- Sound ----
    uint32_t pushLocalAudio(bool enable) override { return Note("pushLocalAudio", enable); }
    uint32_t muteAllRemoteAudio(bool isMute) override { return Note("muteAllRemoteAudio", isMute); }
    uint32_t adjustPlaybackVolume(uint32_t volume) override { return Note("adjustPlaybackVolume", volume); }
    uint32_t setShareComputerSound(bool enable) override { return Note("setShareComputerSound", enable); }
    uint32_t enableHowlingDetect(bool enable) override { return Note("enableHowlingDetect", enable); }
    uint32_t enableVoiceBasedDenoising(bool enable) override {
        return Note("enableVoiceBasedDenoising", enable);
    }
    // Unlike StartAudioFile, this does not look for the file, so a wrong path succeeds unless Note
    // refuses.
    uint32_t LoadVoiceActivityDetectionModel(uint32_t modelType, const char* path) override {
        return Note("LoadVoiceActivityDetectionModel", modelType, path);
    }
    uint32_t UnloadVoiceActivityDetectionModel(uint32_t modelType) override {
        return Note("UnloadVoiceActivityDetectionModel", modelType);
    }
    // The two unnamed numbers are neither noted nor used; only the path and the loop count are
    // recorded.
    uint32_t StartAudioFile(const char* path, uint32_t, int32_t loopCount, uint32_t) override {
        const uint32_t refusal = Note("StartAudioFile", path, loopCount);
        // A refusal comes first, then the check of the file: with refusal 5 the result is 5 even
        // if the file is missing, and with refusal 0 it is 0 or kNoSuchFile.
        return refusal ? refusal : media::IsFile(path) ? 0 : media::kNoSuchFile;
    }
    uint32_t StopAudioFile() override { return Note("StopAudioFile"); }

    // ---- Video ----
    uint32_t pushLocalVideo(bool enable) override { return Note("pushLocalVideo", enable); }
    uint32_t pullAllRemoteVideo(bool enable) override { return Note("pullAllRemoteVideo", enable); }
    uint32_t SwitchCamera() override { return Note("SwitchCamera"); }
    // The path is noted but not checked, so a missing image is no error here.
    uint32_t setVideoPaddingImage(const char* path, uint32_t mode) override {
        return Note("setVideoPaddingImage", path, mode);
    }
    // Only notes the frame. The override in Engine also shows it as the user's own picture.
    uint32_t setExtCaptureInput(const SRTCExternalVideoFrame* frame) override {
        return Note("setExtCaptureInput", Optional(frame));
    }
    uint32_t SetVideoBeauty(bool enable, float smoothness, float lightness) override {
        return Note("SetVideoBeauty", enable, smoothness, lightness);
    }
    uint32_t setVideoEncodeParam(uint32_t maxBandWidth, const SRTCEncodeLevel* levels,
                                 uint32_t count) override {
        // The span covers count entries, so levels has to point to at least that many. The count
        // is noted as well, after the entries.
        return Note("setVideoEncodeParam", maxBandWidth, std::span(levels, count), count);
    }
    uint32_t setVideoEncodeMode(uint32_t mode) override { return Note("setVideoEncodeMode", mode); }
    uint32_t setRemoteRenderParam(const char* userId, uint32_t displayType, uint32_t mirrorMode) override {
        return Note("setRemoteRenderParam", userId, displayType, mirrorMode);
    }
    uint32_t SetRenderParam(uint32_t displayType, uint32_t mirrorMode) override {
        return Note("SetRenderParam", displayType, mirrorMode);
    }
    // The window handle is noted as a plain number; nothing is drawn to it.
    uint32_t setVideoWindow(uintptr_t render, uint32_t displayType) override {
        return Note("setVideoWindow", render, displayType);
    }
    uint32_t setupLocalView(uintptr_t view) override { return Note("setupLocalView", view); }
};

}  // namespace rtc
