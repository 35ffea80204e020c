// C functions for devices and the processing of sound.

#include "qvo/capi/media.h"

#include "sdkimpl/ApiCall.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Bounded.h"

// ---- Lists, choice and volume ----

int qvo_media_get_devices(tagQvoDeviceType deviceType, tagQvoDeviceInfoNotify* devices) {
    // The implementation gets this pointer to fill, so null is refused before RunApi is entered.
    QVO_REQUIRE(devices);
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaGetDevices(deviceType, devices); });
}

int qvo_media_set_device_index(tagQvoDeviceType deviceType, unsigned int index) {
    LOG(Info) << "device_type is " << deviceType << ", index is " << index;
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetDeviceIndex(deviceType, index); });
}

// The volume comes back through the pointer and the return value is a result code, unlike
// qvo_get_origin_audio_volume, which returns the volume itself.
int qvo_media_get_device_volume(tagQvoDeviceType deviceType, unsigned int* volume) {
    QVO_REQUIRE(volume);
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaGetDeviceVolume(deviceType, volume); });
}

// No range is tested here or in the two functions below. The number reaches the implementation as
// the caller gave it.
int qvo_media_set_device_volume(tagQvoDeviceType deviceType, unsigned int volume) {
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetDeviceVolume(deviceType, volume); });
}

int qvo_media_set_mic_volume(unsigned int volume) {
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetMicVolume(volume); });
}

int qvo_media_set_speaker_volume(unsigned int volume) {
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetSpeakerVolume(volume); });
}

int qvo_media_get_capture(unsigned int index, unsigned int* maxCap) {
    // The pointer is printed and not followed, so this line can stand before the null test. The
    // cast makes plain that the address is meant and not the number behind it.
    LOG(Info) << "index: " << index << ", maxCap: " << static_cast<void*>(maxCap);
    QVO_REQUIRE(maxCap);
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaGetCapture(index, maxCap); });
}

int qvo_get_sound_device_type(tagQvoDeviceType deviceType, const tagQvoQueryDeviceTypeParam* param,
                              tagQvoSoundDeviceType* soundDeviceType) {
    LOG(Info) << "start";
    QVO_REQUIRE(param);
    return RunApi([&] {
        return ConfSDKInterfaceImpl::MediaGetSoundDeviceType(deviceType, Bounded(param), soundDeviceType);
    });
}

int qvo_device_hardware_info_changed(const tagVeskDeviceInfo* info) {
    LOG(Info) << "in";
    QVO_REQUIRE(info);
    // This function takes the record itself and not a pointer, hence the dereference. What Bounded
    // returns is sure to last only until the end of this expression, which covers the call.
    return RunApi([&] { return ConfSDKInterfaceImpl::DeviceHardwareInfoChanged(*Bounded(info)); });
}

// ---- Switches in a conference ----

int qvo_media_set_mic_mute(unsigned int isMute, tagQvoMicOperatorType micOperatorType) {
    LOG(Info) << "isMute: " << isMute << "micOperatorType: " << micOperatorType;
    // Only muting counts as closing the microphone: isMute 1 makes the condition true, isMute 0
    // makes it false and the call runs without the Closes::Mic treatment.
    return RunApi(ClosingIf(isMute != 0, Closes::Mic,
                            [&] { return ConfSDKInterfaceImpl::MediaSetMicMute(isMute, micOperatorType); }));
}

// Not wrapped in ClosingIf in either direction, unlike the switches for the microphone and the
// camera.
int qvo_media_set_speaker_switch(unsigned int isOpen) {
    LOG(Info) << "isOpen: " << isOpen;
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetSpeakerSwitch(isOpen); });
}

int qvo_media_set_video_switch(unsigned int isOpen) {
    LOG(Info) << "isOpen: " << isOpen;
    // The condition is the reverse of the one for the microphone, because this flag says open and
    // not mute: isOpen 0 counts as closing the camera, isOpen 1 does not.
    return RunApi(ClosingIf(!isOpen, Closes::Camera,
                            [&] { return ConfSDKInterfaceImpl::MediaSetVideoSwitch(isOpen); }));
}

int qvo_media_flip_camera() {
    LOG(Info) << "in";
    return RunApi([] { return ConfSDKInterfaceImpl::MediaFlipCamera(); });
}

int qvo_media_video_control(const tagQvoVideoControlParam* param) {
    QVO_REQUIRE(param);
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaVideoControl(param); });
}

// ---- Camera ----

int qvo_media_set_camera_orient(tagQvoDeviceOrientType oriType) {
    LOG(Info) << "oriType: " << oriType;
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetCameraOrient(oriType); });
}

int qvo_media_set_camera_rotation(unsigned int rotation) {
    LOG(Info) << "rotation: " << rotation;
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetCameraRotation(rotation); });
}

// Not interchangeable with qvo_set_dev_folded_state. That one takes another enum,
// tagQvoDevFoldedStateType, and reaches SetDevFoldedState.
int qvo_media_set_fold_state(tagVeskGlobalFoldState foldState) {
    LOG(Info) << "foldState: " << foldState;
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetFoldState(foldState); });
}

int qvo_set_dev_folded_state(tagQvoDevFoldedStateType state) {
    LOG(Info) << "state is " << state;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetDevFoldedState(state); });
}

int qvo_media_get_using_camera_position(tagQvoCameraPosition* position) {
    QVO_REQUIRE(position);
    // The implementation takes a reference, so the pointer is dereferenced here and has to be
    // tested first.
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaGetUsingCameraPosition(*position); });
}

int qvo_media_set_render_mirror_policy(tagQvoCameraPosition position, unsigned int mirrorType) {
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetRenderMirrorPolicy(position, mirrorType); });
}

// The counterpart is qvo_media_stop_camera_check. Neither function tests whether a check is
// running; that is left to the implementation.
int qvo_media_start_camera_check() {
    LOG(Info) << "in";
    return RunApi([] { return ConfSDKInterfaceImpl::StartCameraCheck(); });
}

int qvo_media_stop_camera_check() {
    LOG(Info) << "in";
    return RunApi([] { return ConfSDKInterfaceImpl::StopCameraCheck(); });
}

int qvo_media_set_external_capture(unsigned int enable) {
    return RunApi([&] { return ConfSDKInterfaceImpl::MediasetExternalCapture(enable); });
}

int qvo_media_set_ext_capture_input(const tagQvoVideoFrameType* frameType, unsigned char* data,
                                    unsigned int length) {
    return RunApi([&] { return ConfSDKInterfaceImpl::MediasetExtCaptureInput(frameType, data, length); });
}

int qvo_media_set_window_resolution(const tagWindowResolutionParam* param) {
    QVO_REQUIRE(param);
    // Passes the caller's own record by dereferencing it, without Bounded, which is why the null
    // test above is needed.
    return RunApi([&] { return ConfSDKInterfaceImpl::SetWindowResolution(*param); });
}

int qvo_remove_svc_video_window() {
    LOG(Info) << "start";
    return RunApi([] { return ConfSDKInterfaceImpl::RemoveSvcVideoWindow(); });
}

// ---- Previews, playback and tests ----

int qvo_media_open_preview(unsigned int, unsigned int) {
    // Both parameters are unnamed and ignored, so the preview opens in the same way whatever the
    // caller passes. Removing them would change the C signature that callers are built against.
    return RunApi([] { return ConfSDKInterfaceImpl::MediaOpenPreview(); });
}

int qvo_media_close_preview() {
    return RunApi([] { return ConfSDKInterfaceImpl::MediaClosePreview(); });
}

unsigned int qvo_media_get_video_preview_state() {
    LOG(Info) << "start";
    // The result is a state and not an SDKERR code, so RunApi gets 0 as a second argument, like
    // the other functions here that return a value. An error code returned from here would look
    // like a state to the caller.
    return RunApi([] { return ConfSDKInterfaceImpl::GetVideoPreviewState(); }, 0);
}

// The id that comes back through sessionId is the one to give to qvo_media_stop_audio_preview, so
// the caller has to keep it.
int qvo_media_open_audio_preview(unsigned int* sessionId) {
    QVO_REQUIRE(sessionId);
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaOpenAudioPreview(sessionId); });
}

int qvo_media_stop_audio_preview(unsigned int sessionId) {
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaStopAudioPreview(sessionId); });
}

int qvo_media_start_play_file(unsigned int loopCount, const char* filePath, int* playHandle) {
    // One test covers both pointers. An empty path passes it and is left to the implementation, as
    // is a loopCount of 0.
    QVO_REQUIRE(filePath && playHandle);
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaStartPlayFile(loopCount, filePath, playHandle); });
}

int qvo_media_stop_play_file(int playHandle) {
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaStopPlayFile(playHandle); });
}

// Has the same parameters as qvo_media_start_play_file but reaches StartSpeakerCheck. Its handle
// belongs to qvo_media_stop_speaker_check, not to qvo_media_stop_play_file.
int qvo_media_start_speaker_check(unsigned int loopCount, const char* filePath, int* playHandle) {
    LOG(Info) << "in";
    QVO_REQUIRE(filePath && playHandle);
    return RunApi([&] { return ConfSDKInterfaceImpl::StartSpeakerCheck(loopCount, filePath, playHandle); });
}

int qvo_media_stop_speaker_check(int playHandle) {
    LOG(Info) << "in";
    return RunApi([&] { return ConfSDKInterfaceImpl::StopSpeakerCheck(playHandle); });
}

// ---- Processing of sound ----

int qvo_media_set_audio_low_latency(unsigned int bEnable) {
    LOG(Info) << "bEnable = " << bEnable;
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetAudioLowLatency(bEnable); });
}

int qvo_media_set_audio_vqe_model(tagQvoAudioVqeModel model) {
    LOG(Info) << "model = " << model;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetAudioVqeModel(model); });
}

int qvo_media_set_bypass_system_APOs(unsigned int direction, tagAUDIO_SWITCH_STATUS audioSwitchStatus) {
    LOG(Info) << "direction: " << direction << ", audioSwitchStatus: " << audioSwitchStatus;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetBypassSystemAPOs(direction, audioSwitchStatus); });
}

int qvo_media_set_howling_control(unsigned int bEnable) {
    LOG(Info) << "bEnable: " << bEnable;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetHowlingControl(bEnable); });
}

// Detection and control of howling are separate switches. This one reaches SetHowlingCheck, the
// one above SetHowlingControl, and neither changes the other from here.
int qvo_media_set_howling_detect(unsigned int bEnable) {
    LOG(Info) << "bEnable: " << bEnable;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetHowlingCheck(bEnable); });
}

int qvo_media_set_mic_auto_volume(unsigned int enable) {
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaSetMicAutoVolume(enable); });
}

int qvo_media_set_music_mode(unsigned int bEnable) {
    LOG(Info) << "bEnable: " << bEnable;
    return RunApi([&] { return ConfSDKInterfaceImpl::SetMusicMode(bEnable); });
}

// The implementation has quite another name, SetAudioRecordState, which is the one to search for
// when following this call.
int qvo_media_set_audio_rawdata_output_config(unsigned int enable, int period) {
    return RunApi([&] { return ConfSDKInterfaceImpl::SetAudioRecordState(enable, period); });
}

int qvo_media_set_external_audio_capture(unsigned int enable, unsigned int sampleRate,
                                         unsigned int channels) {
    // sampleRate and channels are passed on even if enable is 0, so the implementation decides
    // whether they count.
    return RunApi(
        [&] { return ConfSDKInterfaceImpl::MediasetExternalAudioCapture(enable, sampleRate, channels); });
}

int qvo_set_origin_audio_volume(unsigned int volume) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::SetOriginAudioVolume(volume); });
}

int qvo_set_origin_audio_volume_recover(unsigned int recover) {
    LOG(Info) << "start";
    return RunApi([&] { return ConfSDKInterfaceImpl::SetOriginAudioVolumeRecover(recover); });
}

unsigned int qvo_get_origin_audio_volume() {
    LOG(Info) << "start";
    // The volume itself is returned, so RunApi again gets 0 as its second argument and not an
    // error code.
    return RunApi([] { return ConfSDKInterfaceImpl::GetOriginAudioVolume(); }, 0);
}

int qvo_switch_audio_auto_router(unsigned int isOpen) {
    LOG(Info) << "isOpen : " << isOpen;
    return RunApi([&] { return ConfSDKInterfaceImpl::SwitchAudioAutoRouter(isOpen); });
}

int qvo_media_set_hands_free(unsigned int) {
    // Accepted without effect: the argument has no name, nothing is logged and RunApi is not
    // entered. Success here does not mean that the sound has moved to another device.
    return SDKERR_SUCCESS;
}

int qvo_media_set_has_other_audio_device(unsigned int) {
    // Has no effect either. The caller's statement about other audio devices is dropped, so
    // nothing in the library can depend on it through this function.
    return SDKERR_SUCCESS;
}

// ---- Models and enhancement ----

int qvo_media_set_ai_model_param(const tagQvoAiModelParam* param) {
    LOG(Info) << "start!";
    // Only a null record is refused. Its fields are not looked at here and go to SetAiModelParam
    // through Bounded.
    QVO_REFUSE_IF(!param, "fail, param is empty");
    return RunApi([&] { return ConfSDKInterfaceImpl::SetAiModelParam(Bounded(param)); });
}

// Both numbers go on unchecked. qvo_media_get_enable_super_resolution reads a value back but takes
// no mediaType, so it cannot be asked about one type.
int qvo_enable_super_resolution(unsigned int enable, unsigned int mediaType) {
    return RunApi([&] { return ConfSDKInterfaceImpl::EnableSuperResolution(enable, mediaType); });
}

unsigned int qvo_media_get_enable_super_resolution() {
    LOG(Info) << "in";
    // The caller reads this result as a switch, which is why it gets 0 as the second argument: a
    // nonzero error code would look like enabled.
    return RunApi([] { return ConfSDKInterfaceImpl::MediaGetEnableSuperResolution(); }, 0);
}

int qvo_media_enable_hook_frames(const char* params) {
    LOG(Info) << "start ";
    return RunApi([&] { return ConfSDKInterfaceImpl::MediaEnableHookFrames(params); });
}
