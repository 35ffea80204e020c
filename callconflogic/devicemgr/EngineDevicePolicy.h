/*
 * Carries out device requests for a media engine by calling static functions of the adaptor given
 * as template argument, and turns each logged result into a log line that names the requesting
 * method. The selection methods look the device up in the lists that DeviceManager holds, so those
 * lists must be filled before a microphone, speaker or camera can be chosen. Switching the camera
 * goes through selection, rotation and rendering in that order, and asks the derived class which
 * way a camera faces and how its picture is mirrored. No state is kept here: lists, orientation
 * and display type are read from DeviceManager at each call.
 */
#pragma once

#include <source_location>
#include <string>
#include <utility>
#include <vector>

#include "devicemgr/DeviceManager.h"
#include "devicemgr/IDevicePolicy.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/sdk/device_records.h"
#include "util/EngineCommon.h"
#include "util/Log.h"

/// An engine's answer to a request.
class EngineAnswer {
public:
    // The default argument is evaluated where the object is made, so `where` names the method that
    // creates the answer, not this constructor. Pass no location from a shared helper unless the
    // log should name that helper. The constructor is not explicit, so a plain result code can
    // become an answer by initialization.
    EngineAnswer(tagSDKERR code, std::source_location where = std::source_location::current())
        : m_code(code), m_where(where) {}

    /// Logs the request and its answer with the caller's name, and returns the answer.
    template <class... Parts>
    tagSDKERR Log(const Parts&... request) const {
        // Success is logged as Info, every other code as Error. When the level is off nothing is
        // formatted, but the caller has already evaluated the arguments. The parts are streamed in
        // order with nothing between them, so each caller puts separators and spaces into its own
        // text.
        const LogStream::Level level = m_code == SDKERR_SUCCESS ? LogStream::Info : LogStream::Error;
        if (LogStream::IsOn(level)) {
            (logging::Line(logging::kModule, level, LogSite::At(m_where)) << ... << request)
                << ", ret:" << m_code;
        }
        return m_code;
    }

private:
    // Kept unchanged from construction, so Log returns exactly the code that the engine gave,
    // whether or not a line was written.
    tagSDKERR m_code;
    std::source_location m_where;
};

/// The device functions that are the same on both media engines, each with its own adaptor.
template <class Adaptor>
class EngineDevicePolicy : public IDevicePolicy {
public:
    // The overrides are virtual, so in practice an adaptor must offer every static function used
    // by them, or the class does not compile for it.
    tagSDKERR GetDeviceListFromUlx(uint32_t deviceType, std::vector<DeviceBaseInfo>& devices) override;
    tagSDKERR SetMicIndex(uint32_t index) override;
    tagSDKERR SetSpkIndex(uint32_t index) override;
    tagSDKERR SetCamIndex(uint32_t index) override;
    tagSDKERR SetCamOrient(uint32_t camIndex, const PublicUtil::VideoSetInfo& info) override;
    tagSDKERR SwitchCamera(uint32_t camIndex) override;
    tagSDKERR EnableLocalAudio(QVOSDK::tagAudioIOType direction, bool enable) override;

    tagSDKERR SetCaptureRotaion(uint32_t camIndex, uint32_t captureRotation) override {
        return EngineAnswer(Adaptor::RtcSetCaptureRotation(camIndex, captureRotation))
            .Log("set rtc capture rotaion index:", camIndex, ", captureRotaion:", captureRotation);
    }
    tagSDKERR SetDisplayRotaion(int32_t renderType, uint32_t displayRotation) override {
        return EngineAnswer(Adaptor::RtcSetDisplayRotation())
            .Log("set rtc display renderType:", renderType, ", displayRotation:", displayRotation);
    }
    tagSDKERR SetRemoteOrientation(int32_t orientation) override {
        return EngineAnswer(Adaptor::RtcSaveDevideOrientation(orientation))
            .Log("set rtc remote orientation,", orientation);
    }
    tagSDKERR SetVideoRender(const VideoRenderParam& param) override {
        return EngineAnswer(Adaptor::RtcSetVideoRender(param.renderType, param.displayType, 0,
                                                       param.mirrorType, param.devideOrientation))
            .Log("set rtc video renderType:", param.renderType, ", displayType:", param.displayType,
                 ", mirrorType", param.mirrorType, ", devideOrientation", param.devideOrientation);
    }
    // This and the next three go straight to the adaptor and leave no log line here.
    bool MayFilm() override { return Adaptor::MayFilm(); }
    void SetVideoPreview(QvoWindowHandle view) override { Adaptor::SetVideoPreview(view); }
    tagSDKERR SetExternalVideoCapture(bool enable) override {
        return Adaptor::SetExternalVideoCapture(enable);
    }
    tagSDKERR SetExtCaptureInput(const ExtVideoFrameInfo& frame) override {
        return Adaptor::SetExtCaptureInput(frame);
    }

    // The adaptor knows muting, not opening, so the flag is inverted: OpenSpeaker(true) calls
    // RtcMuteSpk(false). OpenMic does the same.
    tagSDKERR OpenSpeaker(bool open) override {
        return EngineAnswer(Adaptor::RtcMuteSpk(!open)).Log("rtc open speaker, isOpen:", open);
    }
    tagSDKERR OpenMic(bool open) override {
        return EngineAnswer(Adaptor::RtcMuteMic(!open)).Log("rtc open mic, isOpen:", open);
    }
    // The adaptor's stop takes no handle; `playHandle` only appears in the log. DevicePlayback
    // keeps track of the one sound that is running.
    tagSDKERR StopRing(int32_t playHandle) override {
        return EngineAnswer(Adaptor::RtcMediaStopPlay()).Log("rtc stop ring ", playHandle);
    }

    tagSDKERR SetHowlingDetection(bool enable) override {
        return EngineAnswer(Adaptor::RtcEnableHowlingDetect(enable))
            .Log("set howling detection rtc, enable:", enable);
    }
    tagSDKERR SetHowlingControl(bool enable) override {
        return EngineAnswer(Adaptor::RtcEnableHowlingControl(enable))
            .Log("set howling control rtc, enable:", enable);
    }
    tagSDKERR SetActiveOriginSound(bool enable) override {
        return EngineAnswer(Adaptor::RtcSetEnableOriginalVoice(enable))
            .Log("RtcSetEnableOriginalVoice", enable);
    }
    // Makes no adaptor call: the request is logged and answered with success.
    tagSDKERR CloseDownOriginSoundAgc(bool enable) override {
        return EngineAnswer(SDKERR_SUCCESS).Log("SetDownOriginSoundAgc, enable", enable);
    }
    tagSDKERR SetBoardAudioOptimize(bool enable) override {
        return EngineAnswer(Adaptor::RtcSetAudioOptimize(enable))
            .Log("set audio optimize rtc, enable", enable);
    }
    tagSDKERR SetVoiceBasedDenoising(bool enable) override {
        return EngineAnswer(Adaptor::RtcEnableVoiceBasedDenoising(enable))
            .Log("SetVoiceBasedDenoising start: ", enable);
    }
    tagSDKERR SetMicAutoVolume(bool enable) override {
        return EngineAnswer(Adaptor::ConfigAudioVqeAvc(enable)).Log("ConfigAudioVqeAvc isOpen: ", enable);
    }
    tagSDKERR EnableAudioModel(const std::string& modelName, int32_t type) override {
        return EngineAnswer(Adaptor::EnableAudioModel(modelName, type))
            .Log("EnableAudioModel ", modelName, " type: ", type);
    }
    tagSDKERR SetSuperResolution(bool enable, int32_t mediaType) override {
        return EngineAnswer(Adaptor::RtcSetSuperResolution(enable, mediaType))
            .Log("bEnable: ", enable, ", mediaType: ", mediaType);
    }
    uint32_t GetEnableSuperResolution() override { return Adaptor::RtcGetEnableSuperResolution(); }
    tagSDKERR SetBypassSystemAPOS() override { return Adaptor::RtcSetBypassSystemAPOS(); }
    // This and the next one answer with success without calling the adaptor. A derived class can
    // still override them.
    tagSDKERR EnableSendShareAudioMixData(bool) override { return SDKERR_SUCCESS; }
    tagSDKERR EnableSaveTempAudioRecordFile(bool, int32_t) override { return SDKERR_SUCCESS; }

protected:
    // SwitchCamera needs this to work out the rotation for the new camera, and SetCamOrient needs
    // MirrorType for the local picture.
    virtual bool IsFrontCamera(uint32_t camIndex) const = 0;
    virtual int32_t MirrorType(uint32_t camIndex) const = 0;

    /// Returns the device at `index`. If there is none, returns the first device and sets `index` to its own
    /// index. Returns null if the list is empty.
    static const DeviceBaseInfo* Choose(const DeviceBaseDetail& detail, uint32_t& index) {
        // The result points into the list, so it must not be used after the list has changed. A
        // valid `index` is a position in the list and stays as it is. With three devices, 2 gives
        // the last one, while 5 gives the first and becomes that device's own `index` field.
        const auto& devices = detail.deviceList;
        if (devices.empty()) return nullptr;
        if (index < devices.size()) return &devices[index];
        index = devices.front().index;
        return &devices.front();
    }
    static bool HasConference() { return CurrentConf() != nullptr; }
};

template <class Adaptor>
tagSDKERR EngineDevicePolicy<Adaptor>::GetDeviceListFromUlx(uint32_t deviceType,
                                                            std::vector<DeviceBaseInfo>& devices) {
    devices.clear();
    // The answer is made here but logged at the end, so the device list comes before the result in
    // the log. The loop also runs after a failure, over whatever the adaptor has put into the
    // cleared list.
    const EngineAnswer answer = Adaptor::RtcGetMediaDevice(devices, deviceType);
    std::string text;
    for (DeviceBaseInfo& device : devices) {
        auto& manager = DeviceManager::GetInstance();
        device.ulxSoundDeviceType =
            manager.CheckUlxSoundDeviceType(device.name, device.devicePath, deviceType);
        // Must follow the line above, because TypeByName takes the type that was just stored.
        device.soundDeviceType = manager.TypeByName(device.name, device.ulxSoundDeviceType, deviceType);
        // The name goes through HideOwnNames before it is logged, and the device path is left out.
        // Keep both in mind when adding fields.
        text += "name: " + HideOwnNames(device.name) + ", index: " + std::to_string(device.index) +
                ", pt: " + std::to_string(device.pt) +
                ", connectType: " + std::to_string(device.connectType) +
                ", isWhiteListDevice: " + std::to_string(device.isWhiteListDevice) + ";";
    }
    LOG(Info) << "device list->" << text;
    return answer.Log("RtcGetMediaDevice ", deviceType);
}

// The engine selects microphones and speakers by name, but cameras by `deviceId`. `index` is a
// copy, so a replacement made by Choose shows in the log line and not at the caller.
template <class Adaptor>
tagSDKERR EngineDevicePolicy<Adaptor>::SetMicIndex(uint32_t index) {
    const DeviceBaseInfo* device = Choose(DeviceManager::GetInstance().m_micDetail, index);
    if (!device) return SDKERR_DEVICE_NOT_FOUND;
    return EngineAnswer(Adaptor::RtcSetMicIndex(device->name)).Log("set rtc mic index:", index);
}

template <class Adaptor>
tagSDKERR EngineDevicePolicy<Adaptor>::SetSpkIndex(uint32_t index) {
    const DeviceBaseInfo* device = Choose(DeviceManager::GetInstance().m_spkDetail, index);
    if (!device) return SDKERR_DEVICE_NOT_FOUND;
    return EngineAnswer(Adaptor::RtcSetSpkIndex(device->name)).Log("set rtc spk index:", index);
}

template <class Adaptor>
tagSDKERR EngineDevicePolicy<Adaptor>::SetCamIndex(uint32_t index) {
    const DeviceBaseInfo* device = Choose(DeviceManager::GetInstance().m_camDetail, index);
    if (!device) return SDKERR_DEVICE_NOT_FOUND;
    return EngineAnswer(Adaptor::RtcSetCamIndex(device->deviceId)).Log("set rtc cam index:", index);
}

template <class Adaptor>
tagSDKERR EngineDevicePolicy<Adaptor>::SetCamOrient(uint32_t camIndex, const PublicUtil::VideoSetInfo& info) {
    LOG(Info) << "set rtc cam orient, camIndex:" << camIndex;
    SetCaptureRotaion(camIndex, info.captureRotation);
    const auto& render = DeviceManager::GetInstance().m_userDeviceConfig.localRender;
    // Outside a conference the local picture is rendered with orientation 0, whatever `info` says.
    // The display type comes from the stored settings, so a new orientation leaves it as the user
    // has it.
    const int32_t orientation = HasConference() ? info.displayRotation : 0;
    return SetVideoRender({RENDER_LOCAL, render.displayType, MirrorType(camIndex), orientation});
}

template <class Adaptor>
tagSDKERR EngineDevicePolicy<Adaptor>::SwitchCamera(uint32_t camIndex) {
    const int32_t orientType = DeviceManager::GetInstance().m_camDetail.orientType;
    LOG(Info) << "rtc SwitchCamera  curCamIndex:" << camIndex << ",orientType:" << orientType;
    // Any nonzero code ends the switch, which relies on SDKERR_SUCCESS being 0. The camera is
    // selected first, so no rotation is applied if that is refused.
    if (const tagSDKERR result = SetCamIndex(camIndex)) return result;

    // Computed anew at each switch, because the facing can differ between cameras and a conference
    // changes the result.
    const auto info = PublicUtil::GetVideoSetInfo(orientType, IsFrontCamera(camIndex), HasConference());
    if (const tagSDKERR result = SetCamOrient(camIndex, info)) return result;
    return EngineAnswer(Adaptor::RtcFilpCamera(camIndex)).Log("rtc RtcFilpCamera ", camIndex);
}

template <class Adaptor>
tagSDKERR EngineDevicePolicy<Adaptor>::EnableLocalAudio(QVOSDK::tagAudioIOType direction, bool enable) {
    // The audience of a paused webinar hears nothing. The sound begins when the webinar goes on.
    const bool isHeard = enable && !IsAudienceInPause();
    // Only the output follows `isHeard`; the microphone direction follows `enable` alone. The log
    // shows the requested value, so in a pause it can say the output was enabled while the adaptor
    // got false.
    switch (direction) {
        case QVOSDK::AUDIO_IO_INPUT:
            return EngineAnswer(Adaptor::EnableAudioUpstream(enable)).Log("EnableAudioUpstream ", enable);
        case QVOSDK::AUDIO_IO_OUTPUT:
            return EngineAnswer(Adaptor::EnableAudioDownstream(isHeard))
                .Log("EnableAudioDownstream ", enable);
        // Both directions are tried even if the first fails. With codes 0 for input and 5 for
        // output the result is SDKERR_FAILED, and only the log keeps the two codes.
        case QVOSDK::AUDIO_IO_BOTH: {
            const uint32_t input = Adaptor::EnableAudioUpstream(enable);
            const uint32_t output = Adaptor::EnableAudioDownstream(isHeard);
            return EngineAnswer(input || output ? SDKERR_FAILED : SDKERR_SUCCESS)
                .Log("EnableAudio duplex, inputRet=", input, ",outputRet=", output);
        }
        // An unknown direction changes nothing and counts as success.
        default:
            return SDKERR_SUCCESS;
    }
}
