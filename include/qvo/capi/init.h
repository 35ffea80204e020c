#ifndef QVO_CAPI_INIT_H
#define QVO_CAPI_INIT_H

/** Setting the library up, its paths and process-wide settings, and taking it down.
 *
 * Any thread may call these functions. They return a code of qvo/result_codes.h, 0 for success, and wait for
 * the logic thread unless a comment says otherwise; what their arguments point to is not used after the call.
 *
 * A waiting call needs the thread that reports come on. So never hold a lock during a call that a report
 * takes as well, and never wait inside a report for a thread that calls the library.
 */

#include "qvo/capi/init_records.h"

/* ---- Start and end ---- */

/** Comes first. SDKERR_INVALID_ARGUMENT when `log_path` is empty, SDKERR_FAILED when no file can be written
 * there. It may be tried again then. In a process that is forked afterwards, every call returns a failure. */
QVO_API int qvo_set_init_param(const tagQvoConfInitParam* initParam);
/** Ends the library for this process: whatever is called afterwards returns at once and does nothing. A
 * request that waits otherwise returns a failure, and lists stay as they are. */
QVO_API int qvo_conf_uninit(void);
/** Without an effect. */
QVO_API int qvo_set_platform_type(const tagQvoConfInitParam* initParam);

/** For applications that use the C API alone: receives every notification unless both callback objects of
 * conference management are registered. Null removes it. Does not wait. */
QVO_API void qvo_set_uinotify_callback(QvoNotifyCallback callback);
/** Kept, and never called. */
QVO_API int qvo_set_ulx_init_callback(QvoNotifyCallback callback);

/* ---- Paths. Some refuse a missing or too long one, with a number that is not always a result code ---- */

QVO_API int qvo_set_log_path(const char* logPath, tagLoggerLevel level);
QVO_API int qvo_set_local_record_path(const char* path);
/** These five are kept, without effect. */
QVO_API int qvo_set_bsmodules_path(const char* path);
QVO_API int qvo_set_bsmodules_cpu_path(const char* path);
QVO_API int qvo_set_segcoord_path(const char* path);
QVO_API int qvo_set_segproc_path(const char* path);
QVO_API int qvo_set_srmodules_path(const char* path);
/** Models that judge the quality of received video. */
QVO_API int qvo_set_vqa_modules_path(const char* path);
/** Models that separate a person from the background: without them there is no virtual background. */
QVO_API int qvo_set_virtual_background_model_path(const tagQvoVirtualBackgroundModelPaths* paths);
/** Starts the wake-word engine; SDKERR_FAILED when it runs with this path already. */
QVO_API int qvo_set_wakeup_model_path(const char* path);

/* ---- Process settings; those that return nothing do not wait ---- */

QVO_API void qvo_set_cpu_level(tagCPU_LEVEL level);
/** Processor loads in percent: above the first one video is reduced, below the others it comes back, slowly
 * or quickly. They hold from the next conference on. */
QVO_API void qvo_set_cpu_threshold(unsigned int above, unsigned int belowSlow, unsigned int belowQuick);
/** Kept, without effect. */
QVO_API void qvo_set_cpu_usage(unsigned int enable);
QVO_API void qvo_set_track_info(tagTrackInfo info);
QVO_API int disable_voice_prompts(const tagQvoVoicePrompts* prompts);

/* ---- Audio encryption by a chip ---- */

/** To be set before the encryption is switched on. Switching it off forgets them. */
QVO_API int qvo_set_voip_encrypt_decrypt_function(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt);
/** While on, sound that cannot be encrypted is not sent in conferences that are encrypted from end to end.
 * Others can be joined all the same, and there the functions are not used: see tagMeetingInfo::isChipEncrypt.
 * Encrypted ones on the second media engine cannot be joined: SDKERR_E2EE_SELF_TEST. Switching it on returns
 * SDKERR_FAILED in a conference that is not encrypted, while IDeviceMgr::EnableE2EE is on, and where videos
 * would go out in clear beside it. */
QVO_API int qvo_switch_audio_chip_encrypt(unsigned int isOpen);

/* ---- Pairing with a display: accepted, and nothing is paired ---- */

/** `detail` goes to the login callback of qvo/private.h with LOGIC_EVENT_PAIR_SERVER. */
QVO_API int qvo_init_pair_server(tagQvoPairRoleType role, unsigned int reserved1, unsigned int detail);
QVO_API int qvo_uninit_pair_server(void);
QVO_API int qvo_accept_pair_request(const tagQvoCallPairAcceptInfo* acceptInfo);
QVO_API int qvo_cancel_pair(unsigned int pairId, tagQvoCallPairReasonType reason);
QVO_API int qvo_pair_send_joinconf_info(unsigned int pairId, unsigned int result);

/* ---- Within the current conference ---- */

/** Returns 1 in a conference, also while the user is joining one, while a call rings, and while the library
 * comes back after a break. Does not wait. */
QVO_API int qvo_conf_is_inconf(void);
/** Asks an attendee to share, or takes the request back. Answered by OnInviteShareResult. */
QVO_API int qvo_invite_share(unsigned int userId, unsigned int isShare);
/** Answered by OnAnswerShareResult. */
QVO_API int qvo_answer_share(unsigned int isAccept, unsigned int rejectReason);
/** Answered by OnStartArAssistResult. */
QVO_API int qvo_start_ar_assist(unsigned int arAssistType);

/* ---- Archives, on the caller's thread ---- */

/** Packs a file, or a folder with all it holds, into a new archive. These two return 0 or -1, no result code.
 */
QVO_API int qvo_compress_zip_file(const char* source, const char* target);
/** Unpacks an archive into a folder. An archive that would write elsewhere, or far too much, is refused. */
QVO_API int qvo_decompress_zip_file(const char* source, const char* target);

/* ---- Watchdog: tells the log when the logic thread is blocked or late; times in milliseconds ---- */

/** Checks for a blocked thread every `timerTime`, at least 10000. 100000000 and more end the check. */
QVO_API void qvo_start_block_timer(unsigned int timerTime);
/** Checks for a late thread every `timerTime`, at least 5000. */
QVO_API void qvo_start_delay_timer(unsigned int timerTime);
/** How long the thread may take before it counts as blocked, at least 5000; 0 changes nothing. */
QVO_API void qvo_conf_update_block_time(unsigned long long ts);
/** A time above 800 ends the check for a late thread. */
QVO_API void qvo_conf_update_delay_time(unsigned long long ts);

#endif
