#ifndef QVO_CAPI_DISPLAY_H
#define QVO_CAPI_DISPLAY_H

/** How the conference draws, encodes and enhances media, and how well it arrives.
 *
 *  Any thread may call these functions. They wait for the logic thread and return a code of
 * qvo/result_codes.h, 0 for success, unless a comment says otherwise; what their arguments point to is not
 * used after the call. */

#include "qvo/capi/display_qos.h"
#include "qvo/capi/display_records.h"
#include "qvo/capi/init_records.h"

/* ---- Drawing ---- */

/** Only `renderType` and `displayType` count, and only for pictures of others, from the next
 * IConfCtrl::GeneralWatch on, until the user leaves the conference. How the own picture is mirrored:
 * qvo_media_set_render_mirror_policy. */
QVO_API int qvo_conf_set_video_render(const tagQvoVideoRenderInfo* videoWndInfo);
/** Kept, without effect: returns 0. */
QVO_API int qvo_conf_set_video_render_ext(const tagQvoVideoRenderInfo* videoRenderInfo);
/** SDKERR_INVALID_ARGUMENT for the own picture in the audience of a webinar: it appears there when a host
 * makes the user an attendee. */
QVO_API int qvo_conf_set_video_window(unsigned int count, const tagQvoVideoWndBasicInfo* videoWndInfo);
QVO_API int qvo_conf_get_video_render_mode(unsigned int* renderMode);
/** Does not wait. */
QVO_API int qvo_conf_set_screen_mode(tagQvoScreenModeType screenMode);
QVO_API int qvo_conf_set_mobile_remote_view_handle(const tagQvoMobileRemoteViewHandleInfo* handleInfo);
/* These two return at once, and so does qvo_conf_set_audio_mix. They count for one conference: the user's, or
 * the next one when he is in none. */
QVO_API int qvo_conf_update_share_render_frame_mode(unsigned int mode);
QVO_API int qvo_conf_update_annot_cursor_capture_status(unsigned int bPauseCursorCapture);

/* ---- Quality and resolution of video ---- */

QVO_API int qvo_conf_set_video_quality(tagQvoVideoQualityMode mode);
QVO_API int qvo_conf_switch_resolution(tagQvoVideoResolutionMode mode);
QVO_API int qvo_conf_set_high_resolution_priority(unsigned int enableHighResolutionPriority);
/** Counts from the next conference on. */
QVO_API int qvo_conf_enable_conf_high_resolution(unsigned int enable);
/** These two are kept, without effect: they return 0. */
QVO_API int qvo_conf_set_high_resolution(unsigned int enableHighResolution);
QVO_API int qvo_conf_enable_high_resolution_svc_mode(unsigned int enableHighResolutionSvcMode);
/** Returns the index of the camera in use, as qvo_media_set_device_index takes it. */
QVO_API int qvo_conf_get_camera_index_in_used(void);

/* ---- Processing of pictures ---- */

/** Needs qvo_set_virtual_background_model_path. SDKERR_FAILED in conferences on the second media engine.
 * Mode 1 shows the picture behind the user, 0 ends the virtual background. OnVirtualBackgroundErrorNotify
 * tells what became of loading its model, and qvo_conf_get_backgroud_process_result also that there is none.
 * A picture that cannot be read is told as QVO_BG_FAILED_8, again with each preview and conference: others
 * see the room. */
QVO_API int qvo_conf_set_virtual_background(int mode, const char* fileName);
/** Shows no picture: those come from files. */
QVO_API int qvo_conf_set_virtual_background_memory(int mode, unsigned char* data, unsigned int width,
                                                   unsigned int height);
/** Leaves the virtual background to the media server, with the picture of qvo_conf_set_media_capbility:
 * without `enableVirtualBackground` there, it is switched off. Answered by
 * OnCloudVirtualBackgroundErrorNotify. */
QVO_API int qvo_conf_enable_cloud_virtual_background(unsigned int enable);
/** Writes the state of the virtual background's model and returns it as well. */
QVO_API int qvo_conf_get_backgroud_process_result(tagQvoBgTypeErr* result);
QVO_API int qvo_conf_set_face_beauty(unsigned int enable);
/** Without an effect in conferences on the second media engine. */
QVO_API int qvo_conf_set_brighten(unsigned int enable);
QVO_API int qvo_conf_set_media_capbility(const tagQvoMediaCapbilityParam* capbilityParam);

/* ---- Processing of sound ---- */

/** Models are named by the media engine, such as "down_anr" and "aires". SDKERR_INVALID_ARGUMENT for one that
 * it does not know: the second one knows "aires" and "mos". */
QVO_API int qvo_conf_enable_audio_model(const char* modelName, tagQvoAudioModelCfgType cfgType);
QVO_API int qvo_conf_set_up_audio_tnr(tagQvoUpAudioTnrLevel level);
/** Sends the microphone's sound as it is. */
QVO_API int qvo_conf_set_up_disable_vqe(unsigned int enable);
/** Without an effect in conferences on the second media engine. */
QVO_API int qvo_conf_set_original_sound_param(unsigned int enableMusicMode, unsigned int aec);
QVO_API int qvo_conf_set_win_board_audio_optimize(unsigned int enable);
/** Mixes the computer's sound into the own voice. In a conference on the first media engine,
 * OnStartAudioMixResult answers once the microphone is heard; on the second one nothing is mixed. */
QVO_API int qvo_conf_set_audio_mix(unsigned int enable);

/* ---- A mobile network's modem ---- */

QVO_API int qvo_conf_get_modem_threshold(int* high, int* low);
QVO_API int qvo_conf_get_pri_dscp(int* dscp);
QVO_API int qvo_conf_modem_threshold_event(int rate, int lowBufferTime, int highBufferTime);
QVO_API int qvo_conf_notify_get_modem_buf(void);
QVO_API int qvo_conf_response_modem_buf(int rate, int lowBufferTime, int highBufferTime);

/* ---- How well media arrives: left as it is unless the conference runs on that engine ---- */

QVO_API int qvo_conf_get_nmx_qos_data(tagQvoRtcDialogStreamInfo* streamInfo);
QVO_API int qvo_conf_get_rtc_qos_data(tagQvoRtcDialogStreamInfo* streamInfo);

/* ---- The computer and its user; the three that return nothing or take the processor do not wait ---- */

QVO_API int qvo_conf_get_cpu_level_from_config(tagQvoDeviceInfoForGetCpu* deviceInfo, tagCPU_LEVEL* cpuLevel);
/** `support` tells whether the application's list of special computers has an answer. */
QVO_API int qvo_conf_get_special_device_cpu_level(tagQvoSpecialDeviceBusinessTypeMask type,
                                                  tagCPU_LEVEL* cpuLevel, unsigned int* support);
QVO_API int qvo_conf_set_cpu_and_pc_info(const tagQvoCpuAndPcParam* cpuAndPcInfo);
QVO_API void qvo_conf_set_device_extension_info(const tagQvoDeviceExtensionInfo* deviceExtensionInfo);
QVO_API void qvo_conf_set_performance_indicator_info(const tagGlobalPerformanceIndicatorInfo* indicatorInfo);
/** The name in conferences from the next one on. In a running one: qvo_conf_attendee_change_name. What is set
 * while the user is joining, or on his way back after a break, is lost: the servers' name for him counts. */
QVO_API int qvo_conf_set_selfinfo(const tagQvoNameInfo* nameInfo);
/** Whether messages may run across the picture. */
QVO_API int qvo_conf_get_barrage_switch(unsigned int* barrageSwitch);

#endif
