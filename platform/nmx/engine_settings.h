/*
 * Supplies the engine methods that change nothing in the simulated world. Each passes its own name
 * and arguments to Note and returns the result, where 0 means accepted and another number is a
 * refusal. Structures passed by pointer go through Optional, arrays become spans, and outputs go
 * through Zero before the call is noted. No settings are stored here, so no method depends on an
 * earlier call to another. The names and argument positions matter beyond the note, because the
 * table of answers looks them up.
 */
#pragma once

#include <span>

#include "media/note.h"
#include "nmx_sdk/engine.h"

namespace nmx {

using namespace sorvik::nmx;

using media::Note;
using media::Optional;
using media::Put;
using media::Text;
using media::Zero;

// Returned when the present state does not allow an operation, for example when the user is in no
// meeting. Success is 0 throughout, so callers can test the result as a condition.
constexpr uint32_t kRefused = 1;

/// Settings, and operations that have no effect on the simulated world.
class EngineSettings : public ISRTCEngine {
public:
    // ---- Start ----
    uint32_t setLogParam(bool enable, const SRTCLogParam* param) override {
        // Optional turns the pointer into a value, so the contents of the structure are noted and
        // not its address.
        return Note("setLogParam", enable, Optional(param));
    }
    uint32_t setConfigFilePath(const char* path) override { return Note("setConfigFilePath", path); }
    // Each size is noted right after its text, which keeps the positions of the signature.
    uint32_t setTerminalParam(const char* first, uint32_t firstSize, const char* second,
                              uint32_t secondSize) override {
        return Note("setTerminalParam", first, firstSize, second, secondSize);
    }
    uint32_t setTerminalType(const char* terminalType) override {
        return Note("setTerminalType", terminalType);
    }
    // The structure is not looked at; the note only shows that the call was made.
    uint32_t setTerminalInfo(const tagVeskDeviceInfo*) override { return Note("setTerminalInfo"); }
    // Neither callback is kept, so nothing here can call them later. The note does not tell
    // whether they were null.
    uint32_t setUtSubEventCallbacks(SRTCUtSubEventCallback, SRTCUtSubEventCallback) override {
        return Note("setUtSubEventCallbacks");
    }
    // The callback is dropped here as well.
    uint32_t setMsgDotCountCallback(SRTCMsgDotCountCallback) override {
        return Note("setMsgDotCountCallback");
    }
    uint32_t setInitSwitchA(bool highResolutionSvc) override {
        return Note("setInitSwitchA", highResolutionSvc);
    }
    uint32_t setInitSwitchB(bool enable) override { return Note("setInitSwitchB", enable); }
    uint32_t setInitSwitchC(bool enable) override { return Note("setInitSwitchC", enable); }
    uint32_t setInitSwitchD(bool hardCodecForced) override { return Note("setInitSwitchD", hardCodecForced); }
    // The flag is noted as passed, so true means disabled. It is not turned round to match the
    // `enable` of setH265.
    uint32_t setInitSwitchE(bool h265Disabled) override { return Note("setInitSwitchE", h265Disabled); }
    uint32_t enableInitSwitchF(bool enable) override { return Note("enableInitSwitchF", enable); }
    // The value may be negative and is noted with its sign.
    uint32_t setInitOptions(int32_t value, bool enable) override {
        return Note("setInitOptions", value, enable);
    }
    uint32_t setExternalAudioCapture(bool enable, int32_t sampleRate, int32_t channels) override {
        return Note("setExternalAudioCapture", enable, sampleRate, channels);
    }
    uint32_t enableFeatureA(bool enable) override { return Note("enableFeatureA", enable); }
    uint32_t enableFeatureB(bool enable) override { return Note("enableFeatureB", enable); }
    uint32_t enableFeatureC(bool enable) override { return Note("enableFeatureC", enable); }
    uint32_t enableFeatureD(bool enable) override { return Note("enableFeatureD", enable); }
    uint32_t enableFeatureE(bool enable) override { return Note("enableFeatureE", enable); }
    uint32_t setStatsInterval(uint32_t interval) override { return Note("setStatsInterval", interval); }
    uint32_t setVolumeIndicationMode(uint32_t mode) override { return Note("setVolumeIndicationMode", mode); }
    // The reserved number is noted too, which makes the option the second argument of the note.
    uint32_t setStoredOption(uint32_t reserved, uint32_t option) override {
        return Note("setStoredOption", reserved, option);
    }
    // The text is noted as it is; it is not parsed, so malformed JSON is not detected here.
    uint32_t setParameters(const char* json) override { return Note("setParameters", json); }

    // ---- Identity and network ----
    uint32_t setAppId(const char* appId) override { return Note("setAppId", appId); }
    // Only noted: the user of the simulated meeting does not change with it.
    uint32_t setUserId(const char* userId) override { return Note("setUserId", userId); }
    uint32_t setRtcUrl(const char* url) override { return Note("setRtcUrl", url); }
    // Both ids are texts of the same type, so only their order tells them apart in the note.
    uint32_t setConfId(const char* confId, const char* subConfId) override {
        return Note("setConfId", confId, subConfId);
    }
    uint32_t setLocalIp(const char* ip) override { return Note("setLocalIp", ip); }
    // No connection is attempted, so a proxy that cannot be reached makes no difference to the
    // result.
    uint32_t setNetworkProxy(const char* uri, uint32_t port, const char* userName,
                             const char* password) override {
        return Note("setNetworkProxy", uri, port, userName, password);
    }
    // No file is opened: the paths are noted as texts, whether or not they exist.
    uint32_t setCaVerify(bool verify, const char* caCertPath, const char* crlPaths,
                         const char* domainSuffix) override {
        return Note("setCaVerify", verify, caCertPath, crlPaths, domainSuffix);
    }
    uint32_t setMediaTransMode(const char* mode, uint32_t setType) override {
        return Note("setMediaTransMode", mode, setType);
    }
    uint32_t switchMediaNet(const SRTCMediaNetParam* param) override {
        return Note("switchMediaNet", Optional(param));
    }
    // There is no row for this name in the table of answers, so no event follows from there.
    uint32_t startMrcDetect() override { return Note("startMrcDetect"); }
    // The answer to this call passes requestSn to onMrcDetectJoinRoomFailed and finds it as the
    // second noted argument. Swapping the two here would hand the result to the handler instead.
    uint32_t setMrcDetectResult(const char* result, const char* requestSn) override {
        return Note("setMrcDetectResult", result, requestSn);
    }
    uint32_t getModemThreshold(int32_t* high, int32_t* low) override {
        // Comes before the note, so the outputs are handled even if the call is then refused. The
        // pointers themselves are not noted.
        Zero(high, low);
        return Note("getModemThreshold");
    }
    uint32_t getPriorityDscp(int32_t* dscp) override {
        // Same order as in getModemThreshold, for the same reason.
        Zero(dscp);
        return Note("getPriorityDscp");
    }
    // The low time comes before the high one, whereas getModemThreshold has its high output first.
    // All are int32_t, so the compiler does not notice a swap.
    uint32_t modemThresholdEvent(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime) override {
        return Note("modemThresholdEvent", rate, lowBufferTime, highBufferTime);
    }
    // Takes the same three numbers as modemThresholdEvent; only the noted name tells the two calls
    // apart.
    uint32_t responseModemBuf(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime) override {
        return Note("responseModemBuf", rate, lowBufferTime, highBufferTime);
    }
    uint32_t notifyGetModemBuf() override { return Note("notifyGetModemBuf"); }

    // ---- Telemetry and the computer ----
    uint32_t setUtPublicParam(const SRTCUtPublicParam* param) override {
        return Note("setUtPublicParam", Optional(param));
    }
    uint32_t setAccessSubType(const char* accessSubType) override {
        return Note("setAccessSubType", accessSubType);
    }
    // Two times of the same type, told apart by position only. The clock of the simulated world is
    // not touched.
    uint32_t setServerUtcTime(uint64_t serverUtcTime, uint64_t baseTime) override {
        return Note("setServerUtcTime", serverUtcTime, baseTime);
    }
    // The pointer is ignored, so the content of the track info does not show in the note.
    uint32_t setTrackInfo(const tagTrackInfo*) override { return Note("setTrackInfo"); }
    uint32_t setMediaDotConfig(uint32_t first, uint32_t second, uint32_t third) override {
        return Note("setMediaDotConfig", first, second, third);
    }
    uint32_t setEnableCHRParam(bool enable) override { return Note("setEnableCHRParam", enable); }
    uint32_t setCpuAndPcInfo(const SRTCCpuAndPcInfo* info) override {
        return Note("setCpuAndPcInfo", Optional(info));
    }
    // A number and not a bool, so values other than 0 and 1 are noted as they are.
    uint32_t setAuxCpuAutoControl(uint32_t isRaise) override { return Note("setAuxCpuAutoControl", isRaise); }
    uint32_t reportDeviceStatus(const SRTCDeviceStatus* status) override {
        return Note("reportDeviceStatus", Optional(status));
    }
    // The result of Note doubles as the count: an accepted call reports 0 errors, and a refusal
    // code would read as that many.
    int32_t getRecvCheckErrDataNum() override { return static_cast<int32_t>(Note("getRecvCheckErrDataNum")); }

    // ---- Rooms ----
    uint32_t setMainRoomId(const char* roomId) override { return Note("setMainRoomId", roomId); }
    // Only noted; nothing here applies the option to the next join.
    uint32_t setNextJoinOption(bool isNoStream) override { return Note("setNextJoinOption", isNoStream); }
    uint32_t setJoinOption(bool disablePortAttackDefense) override {
        return Note("setJoinOption", disablePortAttackDefense);
    }
    // The role is noted for the room but not given to any member of the simulated meeting.
    uint32_t setRoomUserRole(const char* roomId, SRTCRoleType role) override {
        return Note("setRoomUserRole", roomId, role);
    }
    uint32_t enableWaitingRoomMode(bool enable) override { return Note("enableWaitingRoomMode", enable); }
    // Notes isPending unchanged: true means still pending, although the name of the method speaks
    // of confirmed.
    uint32_t setInterpreterLocalConfirmed(bool isPending) override {
        return Note("setInterpreterLocalConfirmed", isPending);
    }
    uint32_t setInterpreterWorking(const char* roomId, bool isWorking) override {
        return Note("setInterpreterWorking", roomId, isWorking);
    }
    uint32_t enableSrtp(bool enable) override { return Note("enableSrtp", enable); }

    // ---- Sound in and out ----
    uint32_t adjustRecordingVolume(uint32_t volume) override { return Note("adjustRecordingVolume", volume); }
    // The volume is neither limited nor scaled. Unlike the device volumes in AudioDevices, it is
    // not stored and raises no event.
    uint32_t adjustPlaybackVolume(uint32_t volume) override { return Note("adjustPlaybackVolume", volume); }
    // The noted text repeats the name of the method by hand, here with its capital letter. Whoever
    // renames a method has to change both, or lookups by name no longer match.
    uint32_t MuteAllRemoteAudio(bool isMute) override { return Note("MuteAllRemoteAudio", isMute); }
    uint32_t setAudioRouteMode(uint32_t mode) override { return Note("setAudioRouteMode", mode); }
    uint32_t setBypassSystemAPOS() override { return Note("setBypassSystemAPOS"); }
    uint32_t StartAudioPreview() override { return Note("StartAudioPreview"); }
    // Accepted even without a preview that was started before, since no state is kept.
    uint32_t StopAudioPreview() override { return Note("StopAudioPreview"); }
    uint32_t setMicLevelTimer(bool enable) override { return Note("setMicLevelTimer", enable); }
    uint32_t setSpkLevelTimer(bool enable) override { return Note("setSpkLevelTimer", enable); }
    uint32_t setAudioSampleRate(uint32_t sampleRate) override {
        return Note("setAudioSampleRate", sampleRate);
    }
    uint32_t setAudioCodecSampleRate(uint32_t sampleRate) override {
        return Note("setAudioCodecSampleRate", sampleRate);
    }
    // Encoding and capture are separate flags, so all four combinations can be noted.
    uint32_t setLocalAudioEncode(bool needEncoder, bool needCapture) override {
        return Note("setLocalAudioEncode", needEncoder, needCapture);
    }
    uint32_t setAudioForcedForwarding(bool enable) override {
        return Note("setAudioForcedForwarding", enable);
    }
    uint32_t setShareComputerSound(bool enable) override { return Note("setShareComputerSound", enable); }
    // The table of answers has a row for this name: the flag becomes the first argument of
    // onRecvAudioShare, and a planned failure the second. setShareComputerSound above has no such
    // row.
    uint32_t enableAudioShare(bool enable) override { return Note("enableAudioShare", enable); }
    uint32_t setAudioFrameOutputFormat(const SRTCExternalAudioFrame* frame) override {
        return Note("setAudioFrameOutputFormat", Optional(frame));
    }
    uint32_t enableSpecifyNodesAudio(bool enable, int32_t param) override {
        return Note("enableSpecifyNodesAudio", enable, param);
    }
    // The folder is neither created nor written to.
    uint32_t configAudioFrequency(bool enable, uint32_t period, const char* folder) override {
        return Note("configAudioFrequency", enable, period, folder);
    }

    // ---- Sound processing ----
    uint32_t setAudioVqeModel(int32_t model) override { return Note("setAudioVqeModel", model); }
    uint32_t SetUlxVqeParam(const char* param) override { return Note("SetUlxVqeParam", param); }
    uint32_t enableDownstreamAnr(bool enable) override { return Note("enableDownstreamAnr", enable); }
    uint32_t enableVoiceBasedDenoising(bool enable) override {
        return Note("enableVoiceBasedDenoising", enable);
    }
    uint32_t enablePassHardwareParam(bool enable) override { return Note("enablePassHardwareParam", enable); }
    // No model is read, so a wrong path is not noticed here.
    uint32_t LoadVoiceActivityDetectionModel(uint32_t modelType, const char* path) override {
        return Note("LoadVoiceActivityDetectionModel", modelType, path);
    }
    // Works without an earlier load of the same type, as loaded models are not tracked.
    uint32_t UnloadVoiceActivityDetectionModel(uint32_t modelType) override {
        return Note("UnloadVoiceActivityDetectionModel", modelType);
    }
    // Detected howling is not a result of this call. onHowlingUpDetected and onHowlingDownDetected
    // are occasions of their own in the table of answers.
    uint32_t enableHowlingDetect(bool enable) override { return Note("enableHowlingDetect", enable); }
    uint32_t enableHowlingControl(bool enable) override { return Note("enableHowlingControl", enable); }
    // The interval starts no timer. Echo reports come only from the occasion
    // onEchoDetectionNotify.
    uint32_t setEchoDetectConfig(bool enable, uint32_t interval) override {
        return Note("setEchoDetectConfig", enable, interval);
    }
    uint32_t setAnomalySoundDetectConfig(bool enable, uint32_t interval) override {
        return Note("setAnomalySoundDetectConfig", enable, interval);
    }
    uint32_t setBGMDetectSensitivity(int32_t level) override {
        return Note("setBGMDetectSensitivity", level);
    }
    // Starts nothing that would end in a result; onBGMDetectResult is a separate occasion.
    uint32_t startBGMDetect() override { return Note("startBGMDetect"); }
    uint32_t stopBGMDetect() override { return Note("stopBGMDetect"); }
    // Three flags in a row are easy to mix up: (true, false, true) means enabled, without the
    // music mode and with aec.
    uint32_t setOriginalSound(bool enable, bool hiFiMusicMode, bool aec) override {
        return Note("setOriginalSound", enable, hiFiMusicMode, aec);
    }
    uint32_t setOriginalChannel(uint32_t mode) override { return Note("setOriginalChannel", mode); }
    uint32_t setOriginAudioVolumeRecover(bool recover) override {
        return Note("setOriginAudioVolumeRecover", recover);
    }
    // No recording is saved. The result event, onVoiceprintRecordResultNotify, has its own
    // occasion.
    uint32_t saveVoiceprintRecordFile(const char* folder) override {
        return Note("saveVoiceprintRecordFile", folder);
    }
    uint32_t ExtractAudioEMB(uint32_t reserved, uint32_t first, uint32_t second) override {
        return Note("ExtractAudioEMB", reserved, first, second);
    }

    // ---- The user's video ----
    uint32_t enableLocalVideo(bool enable) override { return Note("enableLocalVideo", enable); }
    uint32_t muteLocalVideo(bool isMute) override { return Note("muteLocalVideo", isMute); }
    uint32_t setVideoMuteImage(const char* path, uint32_t mode) override {
        return Note("setVideoMuteImage", path, mode);
    }
    uint32_t setPreviewDevice(const char* deviceId) override { return Note("setPreviewDevice", deviceId); }
    // The view is noted as a plain number and never used as a window here.
    uint32_t setVideoPreview(uintptr_t view) override { return Note("setVideoPreview", view); }
    uint32_t SwitchCamera(uint32_t captureIndex) override { return Note("SwitchCamera", captureIndex); }
    uint32_t enableCamera2(bool enable) override { return Note("enableCamera2", enable); }
    uint32_t startCameraCheck() override { return Note("startCameraCheck"); }
    uint32_t stopCameraCheck() override { return Note("stopCameraCheck"); }
    uint32_t setExternalVideoCapture(bool enable) override { return Note("setExternalVideoCapture", enable); }
    // The frame goes through Optional, and the rotation is noted as a separate second argument.
    uint32_t setExtCaptureInput(const SRTCExternalVideoFrame* frame, uint32_t rotation) override {
        return Note("setExtCaptureInput", Optional(frame), rotation);
    }
    uint32_t setVideoBeauty(bool enable) override { return Note("setVideoBeauty", enable); }
    uint32_t setVideoBrighten(bool enable) override { return Note("setVideoBrighten", enable); }
    uint32_t setVideoProcessFrameRate(uint32_t frameRate) override {
        return Note("setVideoProcessFrameRate", frameRate);
    }
    uint32_t setVideoEncodeMode(uint32_t mode) override { return Note("setVideoEncodeMode", mode); }
    // The levels become a span, so their contents are noted. The pointer must lead to at least
    // `count` elements; null is fine with a count of 0. For three levels the note holds the
    // bandwidth, the three levels, the number 3 and the CPU level.
    uint32_t setVideoEncodeParam(uint32_t maxBandWidth, const SRTCEncodeLevel* levels, uint32_t count,
                                 uint32_t cpuLevel) override {
        return Note("setVideoEncodeParam", maxBandWidth, std::span(levels, count), count, cpuLevel);
    }
    uint32_t setKeyFrameInterval(int32_t interval) override { return Note("setKeyFrameInterval", interval); }
    // The delay is noted even when `enable` is false.
    uint32_t setH265(bool enable, uint32_t delayTime) override { return Note("setH265", enable, delayTime); }

    // ---- Windows and received videos ----
    uint32_t setVideoWindow(uintptr_t render, uint32_t renderType) override {
        return Note("setVideoWindow", render, renderType);
    }
    uint32_t setViewOption(uint32_t viewMode) override { return Note("setViewOption", viewMode); }
    uint32_t setupLocalView(uintptr_t view) override { return Note("setupLocalView", view); }
    uint32_t muteAllRemoteVideo(bool isMute) override { return Note("muteAllRemoteVideo", isMute); }
    // Takes no flag, unlike muteAllRemoteVideo, so the note can only mean muting.
    uint32_t muteAllRemoteAux() override { return Note("muteAllRemoteAux"); }
    // The return value is the usual result of Note and not a number of streams: 0 means accepted.
    uint32_t supportMaxStream(bool isDataShare) override { return Note("supportMaxStream", isDataShare); }
    uint32_t setWindowResolution(uint32_t width, uint32_t height) override {
        return Note("setWindowResolution", width, height);
    }
    // As the result of Note is returned, an accepted call gives mode 0.
    int32_t getVideoRenderMode() override { return static_cast<int32_t>(Note("getVideoRenderMode")); }

    // ---- Local recording ----
    uint32_t startLocalRecord(const char* path) override { return Note("startLocalRecord", path); }
    // The structure comes by value, so it cannot be null and needs no Optional.
    uint32_t setLocalRecordParam(SRTCLocalRecordParam param) override {
        return Note("setLocalRecordParam", param);
    }
    // The frame is noted but not written to a recording, whether or not startLocalRecord was
    // called.
    uint32_t pushRecordVideoFrame(const SRTCExternalVideoFrame* frame) override {
        return Note("pushRecordVideoFrame", Optional(frame));
    }
    // The callback is not kept, so it is not called from here.
    uint32_t setRecordCallback(SRTCRecordCallback) override { return Note("setRecordCallback"); }

    // ---- Sharing ----
    uint32_t setCollaborate(bool enable) override { return Note("setCollaborate", enable); }
    // Engine has a method of this name that also remembers whether the user has a smart board;
    // here the call is only noted.
    uint32_t setAuxInitParam(const SRTCAuxInitParam* param) override {
        return Note("setAuxInitParam", Optional(param));
    }
    uint32_t setAuxSdpParams(const SRTCAuxSdpParam* param) override {
        return Note("setAuxSdpParams", Optional(param));
    }
    uint32_t setAuxConfRunningMode(uint32_t mode) override { return Note("setAuxConfRunningMode", mode); }
    // The count stands before the views, the reverse of setVideoEncodeParam, and the note keeps
    // that order. At least `count` views must exist at the pointer.
    uint32_t setupAllRemoteAux(uint32_t count, const SRTCAuxView* views) override {
        return Note("setupAllRemoteAux", count, std::span(views, count));
    }
    // The record is noted as a whole; the auxiliary call in it is not carried out.
    uint32_t sendAuxData(const AuxNativeSdkCallRecord* call) override {
        return Note("sendAuxData", Optional(call));
    }
    uint32_t prepareDataShare(const SRTCPrepareDataShareParam* param) override {
        return Note("prepareDataShare", Optional(param));
    }
    // Needs no earlier prepareDataShare, because nothing was reserved there.
    uint32_t releasePrepareDataShare() override { return Note("releasePrepareDataShare"); }
    uint32_t AuxUpdateShare(uint64_t timeStamp) override { return Note("AuxUpdateShare", timeStamp); }
    uint32_t changeShareResolution(uint32_t width, uint32_t height) override {
        return Note("changeShareResolution", width, height);
    }
    uint32_t setSharePreview(uint32_t preview) override { return Note("setSharePreview", preview); }
    // The windows are noted one by one, followed by their number. An empty list with a count of 0
    // is valid.
    uint32_t setSkipPrivacyWindowInfo(const int32_t* windows, uint32_t count) override {
        return Note("setSkipPrivacyWindowInfo", std::span(windows, count), count);
    }
    uint32_t updateDisplayInfo(const SRTCDisplayInfo* info) override {
        return Note("updateDisplayInfo", Optional(info));
    }

    // ---- Received shares ----
    uint32_t setAuxRenderViewSize(uint64_t userNo, uint32_t width, uint32_t height) override {
        // The user number is not checked against the members of a meeting, so an unknown one is
        // accepted too.
        return Note("setAuxRenderViewSize", userNo, width, height);
    }
    uint32_t updateAuxViewDataInfo(const SRTCViewDataInfo* info) override {
        return Note("updateAuxViewDataInfo", Optional(info));
    }
    uint32_t updateAuxShareRenderFrameMode(uint32_t mode) override {
        return Note("updateAuxShareRenderFrameMode", mode);
    }
    uint32_t getAuxScreenData(tagAUXScreenData* data) override {
        // Comes before the note, so that the caller's structure is handled whatever Note returns.
        // No screen content is supplied.
        Zero(data);
        return Note("getAuxScreenData");
    }

    // ---- Annotation ----
    uint32_t setAnnotationName(const SRTCAnnoName* name) override {
        return Note("setAnnotationName", Optional(name));
    }
    // Only notes the point. The versions of the three draw methods in Engine also note the call,
    // and then build a stroke and put it on a shared page.
    uint32_t drawAnnotationStart(uint64_t userNo, int32_t x, int32_t y) override {
        return Note("drawAnnotationStart", userNo, x, y);
    }
    uint32_t drawAnnotationUpdate(uint64_t userNo, int32_t x, int32_t y) override {
        return Note("drawAnnotationUpdate", userNo, x, y);
    }
    // In this version `done` makes no difference, as there is no stroke to keep or discard.
    uint32_t drawAnnotationDone(uint64_t userNo, bool done) override {
        return Note("drawAnnotationDone", userNo, done);
    }
    // The note holds nothing but the four numbers, so their order is all that tells them apart.
    uint32_t setAnnotationPen(uint32_t value1, uint32_t value2, uint32_t value3, uint32_t value4) override {
        return Note("setAnnotationPen", value1, value2, value3, value4);
    }
    uint32_t setAuxAnnoBrush(uint32_t value1, uint32_t value2) override {
        return Note("setAuxAnnoBrush", value1, value2);
    }
    uint32_t setForegroundAnnoWindow() override { return Note("setForegroundAnnoWindow"); }
};

/// The same for ISRTCInformal.
class InformalSettings : public ISRTCInformal {
public:
    // Frees nothing: the object that queryInterface hands out is not deleted by this call.
    uint32_t releaseInformal() override { return Note("releaseInformal"); }
    uint32_t setRenderParam(const SRTCRenderParam* param) override {
        return Note("setRenderParam", Optional(param));
    }
    uint32_t setCaptureParam(const SRTCCaptureParam* param) override {
        return Note("setCaptureParam", Optional(param));
    }
    // The model file is not opened, and the mode is not checked.
    uint32_t enableVideoQualityAssessment(uint32_t mode, const char* modelPath) override {
        return Note("enableVideoQualityAssessment", mode, modelPath);
    }
    uint32_t getAlgoInfo(SRTCAlgoInfo* info) override {
        // The output is handled before the note, as in the getters of EngineSettings.
        Zero(info);
        return Note("getAlgoInfo");
    }
};

}  // namespace nmx
