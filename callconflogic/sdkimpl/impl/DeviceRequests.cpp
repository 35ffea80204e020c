// Microphones, speakers and cameras: lists, choice, switches, tests.

#include "devicemgr/DeviceManager.h"

#include <algorithm>

#include "confctrl/CallConfController.h"
#include "conffactory/CallOkoWrapper.h"
#include "nmx_sdk/frames.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "qvo/capi/media_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sdkimpl/WithConf.h"
#include "telemetry/UtEventNotify.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/ConfEventNotifier.h"
#include "util/LogValues.h"
#include "util/PublicUtil.h"
#include "util/Settings.h"

namespace {

// Passes the application's requests about microphones, speakers and cameras on to DeviceManager,
// and those about volume and muting to CallOkoWrapper and CallConfController. The switches for
// speaker and camera first correct what is to be reopened later, then either leave a wish with
// CallConfController while device changes are deferred, or check that there is a call and operate
// the device at once. The device records and the reopening flags live in DeviceManager and are
// shared by these methods. Sound provided by the application is configured through the global
// settings, which must be written before the adaptor is told.
DeviceManager& Devices() {
    return DeviceManager::GetInstance();
}

// Gives a pointer into DeviceManager's own record and not a copy, so a caller that holds it sees
// later changes. Null stands for a type without such a record.
const DeviceBaseDetail* DetailOf(tagQvoDeviceType type) {
    switch (type) {
        case QVO_DEVICE_MIC:
            return &Devices().m_micDetail;
        case QVO_DEVICE_SPEAKER:
            return &Devices().m_spkDetail;
        case QVO_DEVICE_CAMERA:
            return &Devices().m_camDetail;
        default:
            return nullptr;
    }
}

/// Some switches work only in a conference. Returns 0 if there is one, else the reason of the refusal.
int RefusalOutsideConf(std::source_location where = std::source_location::current()) {
    // Only the result matters and the id is dropped. The default argument is evaluated where the
    // function is called, so the log names the switch that was refused and not this helper.
    uint32_t callId = 0;
    const int result = CallConfController::GetInstance().GetCurCallId(&callId);
    if (result != SDKERR_SUCCESS) LOG_AT(where, Error) << "get call id error, ret:" << result;
    return result;
}

/// The smallest number of bytes that such a picture can have.
uint64_t MinSizeOf(const tagQvoVideoFrameType& frame) {
    // One side is widened before multiplying. In 32 bits, 65536 by 65536 would give 0, and the
    // size check would then let any buffer pass.
    const uint64_t pixels = uint64_t{frame.width} * frame.height;
    // RGBA takes four bytes per pixel. Every other format is counted as a full plane plus two
    // planes of half the width and height, rounded up: 640 by 480 gives 307200 + 2 * 320 * 240 =
    // 460800 bytes, and 3 by 3 gives 9 + 2 * 2 * 2 = 17.
    const uint64_t size =
        frame.format == sorvik::nmx::SRTCVideoFrame::kRgba
            ? pixels * 4
            : pixels + 2 * ((uint64_t{frame.width} + 1) / 2) * ((uint64_t{frame.height} + 1) / 2);
    // If there are 2^62 pixels, four bytes each come to 2^64, which wraps to 0. The larger value
    // is then the pixel count, which no 32-bit length can reach, so such a frame is still refused.
    return std::max(pixels, size);  // the size may have overflowed
}

}  // namespace

// ---- Lists, choice and volume ----

int ConfSDKInterfaceImpl::MediaGetDevices(tagQvoDeviceType type, tagQvoDeviceInfoNotify* devices) {
    tagSDKERR result = SDKERR_SUCCESS;
    switch (type) {
        case QVO_DEVICE_MIC:
            result = Devices().GetMicDeviceList(devices);
            break;
        case QVO_DEVICE_SPEAKER:
            result = Devices().GetSpeakerDeviceList(devices);
            break;
        case QVO_DEVICE_CAMERA:
            result = Devices().GetCameraDeviceList(devices);
            break;
        default:
            LOG(Error) << "device_type:" << type << ", CRET_PARAM_ERROR";
            return SDKERR_INVALID_ARGUMENT;
    }
    // An unknown type has already returned with its own message, so this one reports only failures
    // of DeviceManager.
    if (result != SDKERR_SUCCESS)
        LOG(Error) << "MediaGetDevices device_type:" << type << ", error:" << result;
    return result;
}

int ConfSDKInterfaceImpl::MediaSetDeviceIndex(tagQvoDeviceType type, uint32_t index) {
    tagSDKERR ret = SDKERR_SUCCESS;
    const DeviceBaseDetail* detail = DetailOf(type);
    // Also the reason why the switch below needs no default: other types never get that far.
    if (!detail) return SDKERR_INVALID_ARGUMENT;
    // Must be read before the switch, because detail shows the live record and would afterwards
    // give the new choice.
    const std::optional<uint32_t> previousIndex = detail->Find();
    switch (type) {
        case QVO_DEVICE_MIC:
            ret = Devices().SetMicIndex(index);
            break;
        case QVO_DEVICE_SPEAKER:
            ret = Devices().SetSpkIndex(index);
            break;
        case QVO_DEVICE_CAMERA: {
            ret = Devices().SetCamIndex(index);
            // The preview follows only if the camera itself could be chosen. Its own result is
            // logged but not returned, so a failing preview does not make the request fail.
            if (ret != SDKERR_SUCCESS) break;
            const tagSDKERR retForPreview = Devices().SetCamIndexForPreview(index);
            LOG_VALUES(Info, retForPreview);
            break;
        }
    }
    if (ret != SDKERR_SUCCESS) UtEventNotify::AddUtEventMediaSetDeviceFailed(type, index, ret);
    // The application is told only of a real change, so choosing the device already in use stays
    // silent. An empty optional differs from index 0, so going from no device to the first one
    // counts as a change.
    if (ret == SDKERR_SUCCESS && detail->Find() != previousIndex) {
        qvoconflogic::CallbackToQvosdkHelper::OnDevicesInfoChangedNotify(type, detail->deviceList,
                                                                         detail->CurrentIndex(), false);
    }
    LOG_VALUES(Info, ret);
    return ret;
}

int ConfSDKInterfaceImpl::MediaGetDeviceVolume(tagQvoDeviceType type, uint32_t* volume) {
    if (type == QVO_DEVICE_MIC) return CallOkoWrapper::GetMicVolume(volume);
    if (type == QVO_DEVICE_SPEAKER) return CallOkoWrapper::GetSpkVolume(volume);
    // Cameras and unknown types have no volume; the output is left untouched for them.
    return SDKERR_INVALID_ARGUMENT;
}

int ConfSDKInterfaceImpl::MediaSetDeviceVolume(tagQvoDeviceType type, uint32_t volume) {
    if (type == QVO_DEVICE_MIC) return CallOkoWrapper::SetMicVolume(volume);
    if (type == QVO_DEVICE_SPEAKER) return CallOkoWrapper::SetSpkVolume(volume);
    return SDKERR_INVALID_ARGUMENT;
}

int ConfSDKInterfaceImpl::MediaSetMicVolume(uint32_t volume) {
    return CallOkoWrapper::SetMicVolume(volume);
}
int ConfSDKInterfaceImpl::MediaSetSpeakerVolume(uint32_t volume) {
    return CallOkoWrapper::SetSpkVolume(volume);
}

int ConfSDKInterfaceImpl::GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info) {
    return Devices().GetAppVolumeInfo(info);
}

int ConfSDKInterfaceImpl::MediaGetSoundDeviceType(tagQvoDeviceType type,
                                                  const tagQvoQueryDeviceTypeParam* param,
                                                  tagQvoSoundDeviceType* soundDeviceType) {
    // Has to come first, since the next step already writes through the pointer. That write
    // precedes the check of the type, so a refused type still leaves a defined value for the
    // caller.
    if (!soundDeviceType) {
        LOG(Error) << "sound_device_type is nullptr";
        return SDKERR_INVALID_ARGUMENT;
    }
    *soundDeviceType = QVO_SOUND_DEVICE_NONE;
    if (type != QVO_DEVICE_MIC && type != QVO_DEVICE_SPEAKER) {
        LOG(Error) << "device_type:" << type << ", CRET_PARAM_ERROR";
        return SDKERR_INVALID_ARGUMENT;
    }
    *soundDeviceType = static_cast<tagQvoSoundDeviceType>(
        Devices().CheckSoundDeviceType(param->name, param->devicePath, type));
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::DeviceHardwareInfoChanged(const tagVeskDeviceInfo& info) {
    NMXAdaptor::RtcUpdateDevicdGuid(info);
    Devices().DeviceHardWareChanged(info);
    return SDKERR_SUCCESS;
}

// ---- Switches ----

int ConfSDKInterfaceImpl::MediaSetMicMute(uint32_t isMute, tagQvoMicOperatorType operatorType) {
    LOG(Info) << "in";
    UtEventNotify::StartUtEvent("ut_index_conf_mute_attendee");
    // Noted only when opening, and before the attempt, so the click counts even if unmuting fails.
    if (!isMute) Devices().NoteClickToOpen(QVO_DEVICE_MIC);
    const int result = CallConfController::GetInstance().MuteSelf(isMute, operatorType == 0);
    // A wish to be muted is kept even if muting failed, but a wish to speak only once it has
    // succeeded. After a failed unmute the earlier wish therefore stands, while a failed mute
    // still sets it to false.
    if (isMute || result == SDKERR_SUCCESS) CurrentWishes().isMicOpenedByUser = !isMute;
    if (result == SDKERR_SUCCESS) ConfEventNotifier::NotifyMicMuteState(isMute);
    return result;
}

int ConfSDKInterfaceImpl::MediaSetSpeakerSwitch(uint32_t isOpen) {
    LOG(Info) << "in";
    // A speaker that the user has closed stays closed when the computer's sound is connected again.
    if (!isOpen) Devices().m_devicesToReopen.speaker = Devices().m_devicesToReopen.missingSpeaker = false;
    // While changes are deferred, only the wish is kept and the check for a call is skipped. The
    // flags above are cleared in either case.
    if (CallConfController::AreDeviceChangesDeferred()) {
        return CallConfController::KeepDeviceWish(QVO_DEVICE_SPEAKER, isOpen != 0);
    }
    if (const int refusal = RefusalOutsideConf()) return refusal;
    return Devices().OpenSpeaker(isOpen != 0);
}

int ConfSDKInterfaceImpl::MediaSetVideoSwitch(uint32_t isOpen) {
    LOG(Info) << "in";
    int result = SDKERR_SUCCESS;
    // Closing by hand also cancels a later automatic reopening. This comes before the checks
    // below, so it holds even if the request itself is then refused.
    if (!isOpen) Devices().m_devicesToReopen.ofSpeaker.camera = false;
    if (isOpen) Devices().NoteClickToOpen(QVO_DEVICE_CAMERA);
    if (CallConfController::AreDeviceChangesDeferred()) {
        result = CallConfController::KeepDeviceWish(QVO_DEVICE_CAMERA, isOpen != 0);
    } else {
        result = RefusalOutsideConf();
        if (result == SDKERR_SUCCESS) {
            // Switched by the user, and not because a camera was added or removed.
            Devices().m_camDetail.isSwitched = true;
            result = Devices().OpenCamera(isOpen ? kDeviceOpen : kDeviceClosed, true);
        }
    }
    // Also reached when the wish was merely kept, so the application is told the state that was
    // asked for, although the camera has not been touched here yet.
    if (result == SDKERR_SUCCESS) ConfEventNotifier::NotifyVideoState(isOpen);
    return result;
}

int ConfSDKInterfaceImpl::OpenSystemMic(uint32_t isOpen) {
    LOG(Info) << "isOpen: " << isOpen;
    return Devices().OpenSystemMic(isOpen != 0);
}

int ConfSDKInterfaceImpl::MuteSystemSpeaker(uint32_t isMute) {
    return Devices().SetSysSpkMute(isMute != 0);
}
int ConfSDKInterfaceImpl::GetSystemSpeakerMute(uint32_t* isMute) {
    return Devices().GetSysSpkMute(isMute);
}
int ConfSDKInterfaceImpl::GetSystemMicrophoneMute(uint32_t* isMute) {
    return Devices().GetSysMicMute(isMute);
}
int ConfSDKInterfaceImpl::EnableLocalAudio(QVOSDK::tagAudioIOType type, uint32_t enable) {
    return Devices().EnableLocalAudio(type, enable != 0);
}

// ---- Cameras ----

int ConfSDKInterfaceImpl::GetCameraIndexInUsed() {
    // The index is returned in place of an error code, so callers must not compare it with
    // SDKERR_SUCCESS.
    const uint32_t index = Devices().m_camDetail.CurrentIndex();
    LOG(Info) << "curUsingIndex: " << index;
    return index;
}

int ConfSDKInterfaceImpl::MediaGetUsingCameraPosition(tagQvoCameraPosition& position) {
    // A constant answer: no device is asked, and it does not depend on the camera in use.
    position = QVO_CAMERA_DESKTOP;
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::MediaGetCapture(uint32_t index, uint32_t* maxCap) {
    return Devices().GetCapture(index, maxCap);
}

int ConfSDKInterfaceImpl::MediaSetCameraOrient(tagQvoDeviceOrientType orient) {
    LOG(Info) << "oriType : " << orient;
    return Devices().SetCamOrient(orient);
}

int ConfSDKInterfaceImpl::MediaSetCameraRotation(uint32_t rotation) {
    LOG(Info) << "camera rotation : " << rotation;
    return Devices().SetCamRotation(rotation);
}

int ConfSDKInterfaceImpl::MediaFlipCamera() {
    LOG(Info) << "in";
    // Needs a call just as the switches do, but is not kept as a wish while device changes are
    // deferred.
    if (const int refusal = RefusalOutsideConf()) return refusal;
    return Devices().SwitchCamera();
}

int ConfSDKInterfaceImpl::MediaSetFoldState(tagVeskGlobalFoldState foldState) {
    return Devices().MediaSetFoldState(foldState);
}

int ConfSDKInterfaceImpl::SetDevFoldedState(tagQvoDevFoldedStateType state) {
    LOG(Info) << " state is " << state;
    // This state goes to PublicUtil, whereas MediaSetFoldState hands its own to DeviceManager.
    // Setting one does not set the other here.
    PublicUtil::SetDevFoldedState(state);
    return SDKERR_SUCCESS;
}

// ---- Tests and previews ----

int ConfSDKInterfaceImpl::StartCameraCheck() {
    return Devices().StartCameraCheck();
}

int ConfSDKInterfaceImpl::StopCameraCheck() {
    Devices().StopCameraCheck();
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::StartSpeakerCheck(uint32_t loopCount, const char* filePath, int32_t* playHandle) {
    const tagSDKERR result = Devices().StartPlayFile(loopCount, filePath, playHandle, true);
    // Levels are collected only once the file is playing. The handle written by StartPlayFile is
    // what StopSpeakerCheck needs to end both.
    if (result == SDKERR_SUCCESS) Devices().StartCollectionSpkLevel();
    return result;
}

int ConfSDKInterfaceImpl::StopSpeakerCheck(int32_t playHandle) {
    const tagSDKERR result = Devices().StopPlayFile(playHandle);
    // If the file could not be stopped, for example, the collection goes on, because the sound may
    // still be playing.
    if (result == SDKERR_SUCCESS) Devices().StopCollectionSpkLevel();
    return result;
}

int ConfSDKInterfaceImpl::MediaStartPlayFile(uint32_t loopCount, const char* filePath, int32_t* playHandle) {
    const tagSDKERR result = Devices().StartPlayFile(loopCount, filePath, playHandle, false);
    if (result == SDKERR_SUCCESS) Devices().StartCollectionSpkLevel();
    return result;
}

int ConfSDKInterfaceImpl::MediaStopPlayFile(int32_t playHandle) {
    const tagSDKERR result = Devices().StopPlayFile(playHandle);
    // Unlike StopSpeakerCheck, this ends the collection whether or not the file could be stopped.
    Devices().StopCollectionSpkLevel();
    return result;
}

int ConfSDKInterfaceImpl::MediaOpenAudioPreview(uint32_t* sessionId) {
    return Devices().OpenAudioPreview(sessionId);
}

int ConfSDKInterfaceImpl::MediaStopAudioPreview(uint32_t sessionId) {
    return Devices().StopAudioPreview(sessionId);
}

/// Does nothing, because the camera's picture is previewed in the windows of SetVideoWindow.
int ConfSDKInterfaceImpl::MediaOpenPreview() {
    return SDKERR_SUCCESS;
}

int ConfSDKInterfaceImpl::MediaClosePreview() {
    LOG(Info) << "no need closepreview";
    return SDKERR_SUCCESS;
}

uint32_t ConfSDKInterfaceImpl::GetVideoPreviewState() {
    return NMXAdaptor::RtcGetVideoPreviewState();
}

// ---- Pictures and sound that the application provides ----

int ConfSDKInterfaceImpl::MediasetExternalCapture(uint32_t enable) {
    LOG(Info) << "start, enable: " << enable;
    const tagSDKERR result = Devices().SetExternalVideoCapture(enable != 0);
    // The switch is passed on in any case, but outside a conference a failure is answered as
    // success. The braces give both branches the same type.
    return GetConfFactory()->IsInConf() ? result : tagSDKERR{SDKERR_SUCCESS};
}

int ConfSDKInterfaceImpl::MediasetExtCaptureInput(const tagQvoVideoFrameType* frameType, unsigned char* data,
                                                  uint32_t length) {
    constexpr uint32_t kMaxRotation = 3;  // quarter turns

    if (!frameType || !data) {
        LOG(Error) << "frame is null";
        return SDKERR_INVALID_ARGUMENT;
    }
    // Keeps the lower layers from reading past the end of the buffer. An RGBA frame of 640 by 480
    // needs at least 1228800 bytes; a longer buffer is accepted. The null check has to come before
    // this, because the frame is read here.
    if (length < MinSizeOf(*frameType)) {
        LOG(Error) << "frame is too short: " << length;
        return SDKERR_INVALID_ARGUMENT;
    }
    return WithConf([&](IConference&) -> int {
        uint32_t callId = 0;
        // The result can be ignored because the id starts at 0: if none is filled in, the next
        // check refuses the frame.
        CallConfController::GetInstance().GetCurCallId(&callId);
        if (callId == 0) {
            LOG(Error) << "callId is null, not need put frame";
            return SDKERR_FAILED;
        }
        // One of the two states is enough, so frames are still taken while the camera is not open
        // but is meant to stay open.
        if (!Devices().m_camDetail.IsOpen() && !Devices().m_camDetail.IsToStayOpen()) {
            LOG(Error) << "camera is close, not need put frame";
            return SDKERR_CAMERA_CLOSED;
        }
        if (frameType->rotation > kMaxRotation) {
            LOG(Error) << "rotation is out of range";
            return SDKERR_INVALID_ARGUMENT;
        }
        // Only the pointer to the picture is put into the record, so the caller's buffer must stay
        // valid during this call.
        return Devices().SetExtCaptureInput(
            {frameType->format, frameType->width, frameType->height, data, length, frameType->rotation});
    });
}

int ConfSDKInterfaceImpl::MediasetExternalAudioCapture(uint32_t enable, uint32_t sampleRate,
                                                       uint32_t channels) {
    LOG(Info) << "enable: " << enable;
    const ConfInfoRecord* conf = CurrentConf();
    // Only enabling is refused, and before any setting is touched. Switching off still works in
    // such a conference, and without a conference both directions are accepted.
    if (enable && conf && conf->m_confServerType == QVOSDK::CONF_SERVER_RTC) return SDKERR_FAILED;
    // A reference into the global settings, so the assignments below take effect there at once.
    // The copy made next is what a failure is rolled back to.
    Settings::ExternalAudio& kept = GetSettings().externalAudio;
    const Settings::ExternalAudio before = kept;
    // IConfService::EnableExternalAudioCapture names no format, so the last one holds.
    static Settings::ExternalAudio lastFormat;
    if (sampleRate != 0) lastFormat = {0, sampleRate, channels};
    kept = {enable, sampleRate, channels};
    // After a call with 1, 48000, 2 and one with 0, 0, 0, the settings hold only zeros, but
    // lastFormat still has 48000 and 2. A following 1, 0, 0 is therefore stored as 1, 48000, 2.
    if (enable && sampleRate == 0) kept = {enable, lastFormat.sampleRate, lastFormat.channels};
    // Before the adaptor is ready the choice merely stays in the settings, and storing it counts
    // as success.
    if (!NMXAdaptor::IsInitFinish()) return SDKERR_SUCCESS;
    // Takes no arguments, so the settings must already hold the new values. If it fails they
    // return to the old ones, so that they do not claim a state that was not reached.
    const tagSDKERR result = NMXAdaptor::TellExternalAudioCapture();
    if (result != SDKERR_SUCCESS) kept = before;
    return static_cast<int>(result);
}
