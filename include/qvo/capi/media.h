#ifndef QVO_CAPI_MEDIA_H
#define QVO_CAPI_MEDIA_H

/** Choosing and testing devices, opening and closing them in a call, and processing sound and pictures.
 *
 * Any thread may call these functions. They wait for the library's own thread and return a code of
 * qvo/result_codes.h, 0 for success, unless a comment says otherwise.
 *
 * The C notification function is not told that a device was plugged in or removed: call qvo_media_get_devices
 * again, or register an IQvoConfDeviceNotifyCallback.
 *
 * In conferences on the second media engine these return 0 but have no effect: qvo_media_set_camera_rotation,
 * qvo_media_set_window_resolution, qvo_media_set_audio_low_latency, qvo_media_set_audio_vqe_model,
 * qvo_media_set_bypass_system_APOs, qvo_media_set_howling_control and qvo_enable_super_resolution. */

#include "qvo/capi/media_records.h"

/* ---- Lists, choice and volume ---- */

QVO_API int qvo_media_get_devices(tagQvoDeviceType deviceType, tagQvoDeviceInfoNotify* devices);
/** Chooses the device at this index of the list. If there is no such index, the first microphone or speaker
 * is chosen, and SDKERR_DEVICE_NOT_FOUND is returned for a camera. If the choice changes,
 * OnMicDevicesChanged, OnSpeakerDevicesChanged or OnCameraDevicesChanged comes (not in C). */
QVO_API int qvo_media_set_device_index(tagQvoDeviceType deviceType, unsigned int index);
QVO_API int qvo_media_get_device_volume(tagQvoDeviceType deviceType, unsigned int* volume);
/** Sets the volume, from 0 to 100. OnDeviceVolumeChanged (not in C) reports the new volume. The next two
 * functions do the same for one device. */
QVO_API int qvo_media_set_device_volume(tagQvoDeviceType deviceType, unsigned int volume);
QVO_API int qvo_media_set_mic_volume(unsigned int volume);
QVO_API int qvo_media_set_speaker_volume(unsigned int volume);
/** Asks for the largest picture that the camera at `index` can take. Returns SDKERR_FAILED on the second
 * media engine. */
QVO_API int qvo_media_get_capture(unsigned int index, unsigned int* maxCap);
QVO_API int qvo_get_sound_device_type(tagQvoDeviceType deviceType, const tagQvoQueryDeviceTypeParam* param,
                                      tagQvoSoundDeviceType* soundDeviceType);
QVO_API int qvo_device_hardware_info_changed(const tagVeskDeviceInfo* info);

/* ---- Opening and closing devices: SDKERR_NOT_IN_CALL_OR_CONF outside of a call and a conference ---- */

/** Mutes the microphone (1) or opens it (0). Answered by OnMicStateNotify. While the user joins a conference,
 * this and the next two set how the device will be in it. All three return SDKERR_DEVICE_NOT_FOUND if the
 * computer has no such device to open. In the audience of a webinar, microphone and camera stay closed until
 * a host lets the user speak: SDKERR_MEDIA_PERMISSION_10. While the webinar is paused, the microphone stays
 * closed in any case: SDKERR_CONF_PAUSED. Whether a host has forbidden it is not checked: open the microphone
 * only if IConfState::GetConfIsAllowUnmute returns 1, or the user is a host or an interpreter. */
QVO_API int qvo_media_set_mic_mute(unsigned int isMute, tagQvoMicOperatorType micOperatorType);
/** Answered by OnSpeakerStateNotify. */
QVO_API int qvo_media_set_speaker_switch(unsigned int isOpen);
/** Opens (1) or closes (0) the camera. Answered by OnCameraStateNotify, unless nothing changes. Returns
 * SDKERR_MEDIA_NOT_READY if the user hides the room and the virtual background has failed. Whether a host has
 * forbidden it is not checked: see IConfState::GetIsAllowOpenCamera. */
QVO_API int qvo_media_set_video_switch(unsigned int isOpen);
/** Changes to the other camera of a mobile device. */
QVO_API int qvo_media_flip_camera(void);
QVO_API int qvo_media_video_control(const tagQvoVideoControlParam* param);

/* ---- Camera ---- */

QVO_API int qvo_media_set_camera_orient(tagQvoDeviceOrientType oriType);
/** Turns the camera's picture by `rotation` quarter turns. This also holds for each camera that is chosen
 * later. */
QVO_API int qvo_media_set_camera_rotation(unsigned int rotation);
QVO_API int qvo_media_set_fold_state(tagVeskGlobalFoldState foldState);
QVO_API int qvo_set_dev_folded_state(tagQvoDevFoldedStateType state);
QVO_API int qvo_media_get_using_camera_position(tagQvoCameraPosition* position);
/** Sets whether the user's own picture is shown mirrored, for the camera at this position. */
QVO_API int qvo_media_set_render_mirror_policy(tagQvoCameraPosition position, unsigned int mirrorType);
/** Tests the camera, until qvo_media_stop_camera_check: OnFirstVideoFrameNotify (not in C) comes if the
 * camera works, and OnCameraCheckNotify with the reason if it does not. */
QVO_API int qvo_media_start_camera_check(void);
QVO_API int qvo_media_stop_camera_check(void);
/** While it is on, the application delivers the pictures (qvo_media_set_ext_capture_input) instead of a
 * camera. The computer needs a camera all the same; otherwise the user's video cannot be opened. Nothing is
 * sent before the first picture. In a conference on the second media engine this returns 1, although the
 * engine takes the pictures; there the camera counts as closed until the first one comes. */
QVO_API int qvo_media_set_external_capture(unsigned int enable);
/** Delivers one picture. The caller may free `data` after the call. */
QVO_API int qvo_media_set_ext_capture_input(const tagQvoVideoFrameType* frameType, unsigned char* data,
                                            unsigned int length);
QVO_API int qvo_media_set_window_resolution(const tagWindowResolutionParam* param);
/** Has no effect: returns 0 in a conference. */
QVO_API int qvo_remove_svc_video_window(void);

/* ---- Previews, playback and tests ---- */

/** This function and the next have no effect: they return 0. To show the user's own picture before a
 * conference, call qvo_conf_set_video_window with a window of type 2. The camera films until that window is
 * set to 0. */
QVO_API int qvo_media_open_preview(unsigned int reserved1, unsigned int reserved2);
QVO_API int qvo_media_close_preview(void);
/** Returns 1 while the user's own picture is shown before a conference. */
QVO_API unsigned int qvo_media_get_video_preview_state(void);
/** Starts a microphone test: OnMicInputLevelChanged reports the level. Returns SDKERR_FAILED while another
 * test runs. */
QVO_API int qvo_media_open_audio_preview(unsigned int* sessionId);
QVO_API int qvo_media_stop_audio_preview(unsigned int sessionId);
/** Plays a sound file `loopCount` times; 0 plays it until it is stopped. It replaces a file that is being
 * played. Answered by OnAudioStartPlayResult. OnStopPlayAudioFileNotify (not in C) comes when the file ends
 * by itself, or when a ring tone or a prompt of the conference replaces it. */
QVO_API int qvo_media_start_play_file(unsigned int loopCount, const char* filePath, int* playHandle);
QVO_API int qvo_media_stop_play_file(int playHandle);
/** Tests the speaker with a sound file. Answered like qvo_media_start_play_file. */
QVO_API int qvo_media_start_speaker_check(unsigned int loopCount, const char* filePath, int* playHandle);
QVO_API int qvo_media_stop_speaker_check(int playHandle);

/* ---- Processing of sound ---- */

QVO_API int qvo_media_set_audio_low_latency(unsigned int bEnable);
QVO_API int qvo_media_set_audio_vqe_model(tagQvoAudioVqeModel model);
/** Bypasses the system's own processing of sound. `direction` is 0 for the microphone, 1 for the speaker. */
QVO_API int qvo_media_set_bypass_system_APOs(unsigned int direction,
                                             tagAUDIO_SWITCH_STATUS audioSwitchStatus);
/** Suppresses acoustic feedback. */
QVO_API int qvo_media_set_howling_control(unsigned int bEnable);
/** Detects acoustic feedback, and reports it by OnDevicesHowlStatusNotify. */
QVO_API int qvo_media_set_howling_detect(unsigned int bEnable);
QVO_API int qvo_media_set_mic_auto_volume(unsigned int enable);
QVO_API int qvo_media_set_music_mode(unsigned int bEnable);
/** Delivers the conference's mixed sound to OnAudioFrameNotify, in pieces of `period` milliseconds: 10, or 50
 * and more. It has no effect in conferences on the second media engine. It ends when a host moves the user to
 * the waiting room or to the audience: call it again after that. */
QVO_API int qvo_media_set_audio_rawdata_output_config(unsigned int enable, int period);
/** While it is on, the application delivers the sound (IDeviceMgr::SetAudioFrameOutputFormat) instead of a
 * microphone. Conferences on the second media engine have only the microphone's sound: there, switching it on
 * returns SDKERR_FAILED. If it was on before such a conference, no report says that it has no effect, and
 * participants hear the microphone while it is open. */
QVO_API int qvo_media_set_external_audio_capture(unsigned int enable, unsigned int sampleRate,
                                                 unsigned int channels);
/** Sets how loud the original voice is while the user listens to an interpreter, from 1 to 100. */
QVO_API int qvo_set_origin_audio_volume(unsigned int volume);
QVO_API int qvo_set_origin_audio_volume_recover(unsigned int recover);
QVO_API unsigned int qvo_get_origin_audio_volume(void);
/** Has no effect: returns 0. */
QVO_API int qvo_switch_audio_auto_router(unsigned int isOpen);
/** This function and the next have no effect: they return 0 at once. */
QVO_API int qvo_media_set_hands_free(unsigned int enable);
QVO_API int qvo_media_set_has_other_audio_device(unsigned int enable);

/* ---- Models and enhancement ---- */

QVO_API int qvo_media_set_ai_model_param(const tagQvoAiModelParam* param);
/** Makes received pictures sharper. `mediaType` is 0 for video and 2 for shares. Returns 1 if this computer
 * cannot do it, or if the login has not allowed it. OnSuperResolutionStateChangedNotify (not in C) reports
 * whether it is on. */
QVO_API int qvo_enable_super_resolution(unsigned int enable, unsigned int mediaType);
QVO_API unsigned int qvo_media_get_enable_super_resolution(void);
/** `params` is JSON: {"params": {"enableHook": true}}. */
QVO_API int qvo_media_enable_hook_frames(const char* params);

#endif
