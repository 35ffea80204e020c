#ifndef QVO_CAPI_DISPLAY_H
#define QVO_CAPI_DISPLAY_H

/** How video is drawn, encoded and enhanced, and how well sound and pictures arrive.
 *
 * Any thread may call these functions. They wait for the library's own thread and return a code of
 * qvo/result_codes.h, 0 for success, unless a comment says otherwise. Arguments are copied. */

#include "qvo/capi/display_qos.h"
#include "qvo/capi/display_records.h"
#include "qvo/capi/init_records.h"

/* ---- Drawing ---- */

/** Sets how the pictures of other participants are drawn. Only `renderType` and `displayType` are used. They
 * hold from the next IConfCtrl::GeneralWatch on, until the user leaves the conference. For the user's own
 * picture call qvo_media_set_render_mirror_policy. */
QVO_API int qvo_conf_set_video_render(const tagQvoVideoRenderInfo* videoWndInfo);
/** Has no effect: returns 0. */
QVO_API int qvo_conf_set_video_render_ext(const tagQvoVideoRenderInfo* videoRenderInfo);
/** Sets the windows that show the user's own picture. Returns SDKERR_INVALID_ARGUMENT in the audience of a
 * webinar; the picture appears when a host lets the user speak or makes the user an attendee. A window is
 * kept for the next conference, so set 0 before you close it. */
QVO_API int qvo_conf_set_video_window(unsigned int count, const tagQvoVideoWndBasicInfo* videoWndInfo);
QVO_API int qvo_conf_get_video_render_mode(unsigned int* renderMode);
/** Does not wait. */
QVO_API int qvo_conf_set_screen_mode(tagQvoScreenModeType screenMode);
QVO_API int qvo_conf_set_mobile_remote_view_handle(const tagQvoMobileRemoteViewHandleInfo* handleInfo);
/* The next two functions do not wait. They hold for the current conference, or for the next one if the user
 * is in none. */
QVO_API int qvo_conf_update_share_render_frame_mode(unsigned int mode);
QVO_API int qvo_conf_update_annot_cursor_capture_status(unsigned int bPauseCursorCapture);

/* ---- Quality and resolution of video ---- */

/** Sets the quality of received videos in place of the company's setting, until the process ends. It takes
 * effect with the next IConfCtrl::GeneralWatch. Has no effect in conferences on the second media engine. */
QVO_API int qvo_conf_set_video_quality(tagQvoVideoQualityMode mode);
QVO_API int qvo_conf_switch_resolution(tagQvoVideoResolutionMode mode);
QVO_API int qvo_conf_set_high_resolution_priority(unsigned int enableHighResolutionPriority);
/** Holds from the next conference on. */
QVO_API int qvo_conf_enable_conf_high_resolution(unsigned int enable);
/** This function and the next have no effect: they return 0. */
QVO_API int qvo_conf_set_high_resolution(unsigned int enableHighResolution);
QVO_API int qvo_conf_enable_high_resolution_svc_mode(unsigned int enableHighResolutionSvcMode);
/** Returns the index of the camera in use, as qvo_media_set_device_index takes it. */
QVO_API int qvo_conf_get_camera_index_in_used(void);

/* ---- Processing of pictures ---- */

/** Shows the picture `fileName` behind the user (`mode` 1), or ends the virtual background (0). Call
 * qvo_set_virtual_background_model_path before. Returns SDKERR_FAILED in conferences on the second media
 * engine, which has no virtual backgrounds.
 *
 * The others never see the user's room meanwhile: the camera stays closed as long as the virtual background
 * is missing. OnVirtualBackgroundErrorNotify reports why, also when the user joins a conference:
 * QVO_BG_LOADING if the camera opens by itself when the model is loaded, QVO_BG_FAILED_8 if the picture
 * cannot be read, QVO_BG_NOT_LOADED if the computer or the media engine cannot do it. QVO_BG_READY means that
 * the room is hidden. After a failure, the user can open the camera again with another picture or without
 * one. After a logout there is no virtual background any more, which is reported as QVO_BG_NOT_LOADED. */
QVO_API int qvo_conf_set_virtual_background(int mode, const char* fileName);
/** Shows no picture: the library reads pictures only from files. */
QVO_API int qvo_conf_set_virtual_background_memory(int mode, unsigned char* data, unsigned int width,
                                                   unsigned int height);
/** Lets the media server make the virtual background, with the picture of qvo_conf_set_media_capbility. If
 * `enableVirtualBackground` is 0 there, the virtual background is switched off. Answered by
 * OnCloudVirtualBackgroundErrorNotify (not in C); before a conference, the answer comes when the user has
 * joined it. Returns SDKERR_FAILED in conferences on the second media engine. */
QVO_API int qvo_conf_enable_cloud_virtual_background(unsigned int enable);
/** Returns the state of the virtual background, and also writes it to `result`. */
QVO_API int qvo_conf_get_backgroud_process_result(tagQvoBgTypeErr* result);
QVO_API int qvo_conf_set_face_beauty(unsigned int enable);
/** Has no effect in conferences on the second media engine. */
QVO_API int qvo_conf_set_brighten(unsigned int enable);
QVO_API int qvo_conf_set_media_capbility(const tagQvoMediaCapbilityParam* capbilityParam);

/* ---- Processing of sound ---- */

/** Switches a model for sound on or off. The media engine defines the names, such as "down_anr" and "aires".
 * Returns SDKERR_INVALID_ARGUMENT for a name that the engine does not know; the second media engine knows
 * "aires" and "mos". */
QVO_API int qvo_conf_enable_audio_model(const char* modelName, tagQvoAudioModelCfgType cfgType);
QVO_API int qvo_conf_set_up_audio_tnr(tagQvoUpAudioTnrLevel level);
/** Sends the microphone's sound without any processing. */
QVO_API int qvo_conf_set_up_disable_vqe(unsigned int enable);
/** Has no effect in conferences on the second media engine. */
QVO_API int qvo_conf_set_original_sound_param(unsigned int enableMusicMode, unsigned int aec);
QVO_API int qvo_conf_set_win_board_audio_optimize(unsigned int enable);
/** Mixes the computer's sound into the user's voice, also without a share. This ends when it is switched off,
 * at the logout, and when an invitation brings the user into a conference. Does not wait. On the first media
 * engine OnStartAudioMixResult (not in C) comes when the microphone is heard. The second mixes nothing. */
QVO_API int qvo_conf_set_audio_mix(unsigned int enable);

/* ---- A mobile network's modem ---- */

QVO_API int qvo_conf_get_modem_threshold(int* high, int* low);
QVO_API int qvo_conf_get_pri_dscp(int* dscp);
QVO_API int qvo_conf_modem_threshold_event(int rate, int lowBufferTime, int highBufferTime);
QVO_API int qvo_conf_notify_get_modem_buf(void);
QVO_API int qvo_conf_response_modem_buf(int rate, int lowBufferTime, int highBufferTime);

/* ---- How well sound and pictures arrive ---- */

/* Each function works for one media engine, and leaves the record unchanged if the conference runs on the
 * other. */

QVO_API int qvo_conf_get_nmx_qos_data(tagQvoRtcDialogStreamInfo* streamInfo);
QVO_API int qvo_conf_get_rtc_qos_data(tagQvoRtcDialogStreamInfo* streamInfo);

/* ---- The computer and its user ---- */

/* The functions without a result do not wait, nor does qvo_conf_set_cpu_and_pc_info. */

QVO_API int qvo_conf_get_cpu_level_from_config(tagQvoDeviceInfoForGetCpu* deviceInfo, tagCPU_LEVEL* cpuLevel);
/** `support` is 1 if the application's list of special computers has this one. */
QVO_API int qvo_conf_get_special_device_cpu_level(tagQvoSpecialDeviceBusinessTypeMask type,
                                                  tagCPU_LEVEL* cpuLevel, unsigned int* support);
QVO_API int qvo_conf_set_cpu_and_pc_info(const tagQvoCpuAndPcParam* cpuAndPcInfo);
QVO_API void qvo_conf_set_device_extension_info(const tagQvoDeviceExtensionInfo* deviceExtensionInfo);
QVO_API void qvo_conf_set_performance_indicator_info(const tagGlobalPerformanceIndicatorInfo* indicatorInfo);
/** Sets the user's name for the next conference. In a conference call qvo_conf_attendee_change_name. A name
 * that is set while the user joins or rejoins a conference is lost, because the name that the server has is
 * used. A null pointer returns 0 and changes nothing. */
QVO_API int qvo_conf_set_selfinfo(const tagQvoNameInfo* nameInfo);
/** Asks whether messages may move across the picture. */
QVO_API int qvo_conf_get_barrage_switch(unsigned int* barrageSwitch);

#endif
