#ifndef QVO_CAPI_MEDIA_H
#define QVO_CAPI_MEDIA_H

/** Choosing and testing devices, switching them in a call, and how sound and pictures are processed.
 *
 * Any thread may call these functions. They wait for the logic thread and return a code of
 * qvo/result_codes.h, 0 for success, unless a comment says otherwise. What changes later (a device that came
 * or went, a file that ended) comes through the notifications.
 *
 * The second media engine does less. In its conferences these return 0 without an effect:
 * qvo_media_set_camera_rotation, qvo_media_set_window_resolution, qvo_media_set_audio_low_latency,
 * qvo_media_set_audio_vqe_model, qvo_media_set_bypass_system_APOs, qvo_media_set_howling_control and
 * qvo_enable_super_resolution. */

#include "qvo/capi/media_records.h"

/* ---- Lists, choice and volume ---- */

QVO_API int qvo_media_get_devices(tagQvoDeviceType deviceType, tagQvoDeviceInfoNotify* devices);
/** Takes the device at this index of the list. An index past its end stands for the first microphone or
 * speaker, and is SDKERR_DEVICE_NOT_FOUND for a camera.
 * OnMicDevicesChanged, OnSpeakerDevicesChanged or OnCameraDevicesChanged tells of another choice. */
QVO_API int qvo_media_set_device_index(tagQvoDeviceType deviceType, unsigned int index);
QVO_API int qvo_media_get_device_volume(tagQvoDeviceType deviceType, unsigned int* volume);
/** From 0 to 100. OnDeviceVolumeChanged tells of it, as of the next two. */
QVO_API int qvo_media_set_device_volume(tagQvoDeviceType deviceType, unsigned int volume);
QVO_API int qvo_media_set_mic_volume(unsigned int volume);
QVO_API int qvo_media_set_speaker_volume(unsigned int volume);
/** What the camera at `index` can capture at most. SDKERR_FAILED on the second media engine. */
QVO_API int qvo_media_get_capture(unsigned int index, unsigned int* maxCap);
QVO_API int qvo_get_sound_device_type(tagQvoDeviceType deviceType, const tagQvoQueryDeviceTypeParam* param,
                                      tagQvoSoundDeviceType* soundDeviceType);
QVO_API int qvo_device_hardware_info_changed(const tagVeskDeviceInfo* info);

/* ---- Switches in a call: SDKERR_NOT_IN_CALL_OR_CONF outside of one ---- */

/** Answered by OnMicStateNotify. While the user joins, this and the next two count for the conference. */
QVO_API int qvo_media_set_mic_mute(unsigned int isMute, tagQvoMicOperatorType micOperatorType);
/** Answered by OnSpeakerStateNotify. */
QVO_API int qvo_media_set_speaker_switch(unsigned int isOpen);
/** Answered by OnCameraStateNotify, unless the camera is so already. */
QVO_API int qvo_media_set_video_switch(unsigned int isOpen);
/** Takes the other camera of a mobile device. */
QVO_API int qvo_media_flip_camera(void);
QVO_API int qvo_media_video_control(const tagQvoVideoControlParam* param);

/* ---- Camera ---- */

QVO_API int qvo_media_set_camera_orient(tagQvoDeviceOrientType oriType);
/** Turns the picture of the camera in use, in quarter turns, and that of each camera that is chosen later. */
QVO_API int qvo_media_set_camera_rotation(unsigned int rotation);
QVO_API int qvo_media_set_fold_state(tagVeskGlobalFoldState foldState);
QVO_API int qvo_set_dev_folded_state(tagQvoDevFoldedStateType state);
QVO_API int qvo_media_get_using_camera_position(tagQvoCameraPosition* position);
/** Whether the own picture of the camera at that position is shown mirrored. */
QVO_API int qvo_media_set_render_mirror_policy(tagQvoCameraPosition position, unsigned int mirrorType);
/** Between start and stop, OnFirstVideoFrameNotify tells that the camera works, OnCameraCheckNotify what is
 * wrong. */
QVO_API int qvo_media_start_camera_check(void);
QVO_API int qvo_media_stop_camera_check(void);
/** While on, pictures come from qvo_media_set_ext_capture_input instead of a camera. The computer needs one
 * all the same, else the own video cannot be opened. Returns 1 in conferences on the second media engine,
 * which takes none. */
QVO_API int qvo_media_set_external_capture(unsigned int enable);
/** `data` is copied or used up before the call returns. */
QVO_API int qvo_media_set_ext_capture_input(const tagQvoVideoFrameType* frameType, unsigned char* data,
                                            unsigned int length);
QVO_API int qvo_media_set_window_resolution(const tagWindowResolutionParam* param);
/** Kept, without effect: returns 0 in a conference. */
QVO_API int qvo_remove_svc_video_window(void);

/* ---- Previews, playback and tests ---- */

/** These two are kept, without effect: they return 0. The own picture appears once qvo_conf_set_video_window
 * has named a window of type 2, and the camera films until that window is 0. */
QVO_API int qvo_media_open_preview(unsigned int reserved1, unsigned int reserved2);
QVO_API int qvo_media_close_preview(void);
/** Returns 1 while the own picture is previewed. */
QVO_API unsigned int qvo_media_get_video_preview_state(void);
/** Starts a microphone test: OnMicInputLevelChanged brings its level. SDKERR_FAILED while one runs. */
QVO_API int qvo_media_open_audio_preview(unsigned int* sessionId);
QVO_API int qvo_media_stop_audio_preview(unsigned int sessionId);
/** Plays a sound file `loopCount` times, or with 0 until it is stopped, in place of the one before. Answered
 * by OnAudioStartPlayResult; OnStopPlayAudioFileNotify tells when it ends by itself, or when a ring or a
 * prompt of the conference takes its place. */
QVO_API int qvo_media_start_play_file(unsigned int loopCount, const char* filePath, int* playHandle);
QVO_API int qvo_media_stop_play_file(int playHandle);
/** Answered like qvo_media_start_play_file. */
QVO_API int qvo_media_start_speaker_check(unsigned int loopCount, const char* filePath, int* playHandle);
QVO_API int qvo_media_stop_speaker_check(int playHandle);

/* ---- Processing of sound ---- */

QVO_API int qvo_media_set_audio_low_latency(unsigned int bEnable);
QVO_API int qvo_media_set_audio_vqe_model(tagQvoAudioVqeModel model);
/** Goes around the system's own sound processing; `direction` is 0 for the microphone, 1 for the speaker. */
QVO_API int qvo_media_set_bypass_system_APOs(unsigned int direction,
                                             tagAUDIO_SWITCH_STATUS audioSwitchStatus);
/** Suppresses acoustic feedback. */
QVO_API int qvo_media_set_howling_control(unsigned int bEnable);
/** Reports acoustic feedback. OnDevicesHowlStatusNotify tells of it. */
QVO_API int qvo_media_set_howling_detect(unsigned int bEnable);
QVO_API int qvo_media_set_mic_auto_volume(unsigned int enable);
QVO_API int qvo_media_set_music_mode(unsigned int bEnable);
/** Hands the conference's mixed sound to the application in pieces of `period` milliseconds: 10, or 50 and
 * more: OnAudioFrameNotify. Without an effect in conferences on the second media engine. Ends when a host
 * sends the user back to the waiting room or moves him to the audience: ask again after that. */
QVO_API int qvo_media_set_audio_rawdata_output_config(unsigned int enable, int period);
/** While on, sound comes from IDeviceMgr::SetAudioFrameOutputFormat instead of a microphone. Without an
 * effect in conferences on the second media engine. */
QVO_API int qvo_media_set_external_audio_capture(unsigned int enable, unsigned int sampleRate,
                                                 unsigned int channels);
/** How loud the original voice stays under an interpreter, 1 to 100; the getter returns the volume itself. */
QVO_API int qvo_set_origin_audio_volume(unsigned int volume);
QVO_API int qvo_set_origin_audio_volume_recover(unsigned int recover);
QVO_API unsigned int qvo_get_origin_audio_volume(void);
/** Kept, without effect: returns 0. */
QVO_API int qvo_switch_audio_auto_router(unsigned int isOpen);
/** These two are accepted, at once and without an effect. */
QVO_API int qvo_media_set_hands_free(unsigned int enable);
QVO_API int qvo_media_set_has_other_audio_device(unsigned int enable);

/* ---- Models and enhancement ---- */

QVO_API int qvo_media_set_ai_model_param(const tagQvoAiModelParam* param);
/** `mediaType` is 0 for video and 2 for shared content. Returns 1 when this computer cannot, or the
 * login has not allowed it. OnSuperResolutionStateChangedNotify tells what has come of it. */
QVO_API int qvo_enable_super_resolution(unsigned int enable, unsigned int mediaType);
QVO_API unsigned int qvo_media_get_enable_super_resolution(void);
/** Takes JSON: {"params": {"enableHook": true}}. */
QVO_API int qvo_media_enable_hook_frames(const char* params);

#endif
