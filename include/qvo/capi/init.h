#ifndef QVO_CAPI_INIT_H
#define QVO_CAPI_INIT_H

/** Starting and ending the library, its paths, and settings for the whole process.
 *
 * Any thread may call these functions. They return a code of qvo/result_codes.h, 0 for success, and wait for
 * the library's own thread unless a comment says otherwise. Arguments are copied: the caller may free them
 * after the call.
 *
 * Reports come on the library's own thread, and a waiting call needs that thread. So never hold a lock during
 * a call if a report takes the same lock, and never wait inside a report for another thread that calls the
 * library.
 */

#include "qvo/capi/init_records.h"

/* ---- Start and end ---- */

/** Starts the library. Call it before everything else except qvo_set_uinotify_callback and the registration
 * of callback objects. Returns SDKERR_INVALID_ARGUMENT if `log_path` is empty, and SDKERR_FAILED if no file
 * can be written there; the application may then try again. If the process forks later, every call in the new
 * process returns a failure. */
QVO_API int qvo_set_init_param(const tagQvoConfInitParam* initParam);
/** Ends the library for this process; it cannot be started again. Later calls return at once and do nothing:
 * requests return a failure, and lists stay unchanged. Waits until the film of a local recording is complete.
 * If the process exits without this call, the end of a film may be missing, or all of a short one. */
QVO_API int qvo_conf_uninit(void);
/** Has no effect. */
QVO_API int qvo_set_platform_type(const tagQvoConfInitParam* initParam);

/** Sets the function that receives all notifications in an application that uses C alone. It is not called
 * while both callback objects of conference management are registered. Null removes it. Does not wait. */
QVO_API void qvo_set_uinotify_callback(QvoNotifyCallback callback);
/** Has no effect: the function is never called. */
QVO_API int qvo_set_ulx_init_callback(QvoNotifyCallback callback);

/* ---- Paths ---- */

/* If a path is null or too long, some of these functions return a number that is not a result code. */

QVO_API int qvo_set_log_path(const char* logPath, tagLoggerLevel level);
/** Sets the folder for local recordings. The history cannot name films in a path with a semicolon. If the
 * path has more than 470 bytes, OnLocalRecordStateNotify may name no folder, although the recording runs. */
QVO_API int qvo_set_local_record_path(const char* path);
/** The next five have no effect. */
QVO_API int qvo_set_bsmodules_path(const char* path);
QVO_API int qvo_set_bsmodules_cpu_path(const char* path);
QVO_API int qvo_set_segcoord_path(const char* path);
QVO_API int qvo_set_segproc_path(const char* path);
QVO_API int qvo_set_srmodules_path(const char* path);
/** Sets the folder of the models that judge the quality of received video. */
QVO_API int qvo_set_vqa_modules_path(const char* path);
/** Sets the models that separate the user from the background. The virtual background does not work without
 * them. */
QVO_API int qvo_set_virtual_background_model_path(const tagQvoVirtualBackgroundModelPaths* paths);
/** Starts the wake-word engine. Returns SDKERR_FAILED if it runs with this path already. */
QVO_API int qvo_set_wakeup_model_path(const char* path);

/* ---- Settings for the whole process. Functions without a result do not wait ---- */

QVO_API void qvo_set_cpu_level(tagCPU_LEVEL level);
/** Sets limits for the processor's load, in percent. Above `above` the library reduces shares, and
 * also videos after SdkPrivateCallConfManager::EnableCpuAutoControl(1). Below `belowSlow` it raises them
 * again slowly, and below `belowQuick` quickly. The limits hold from the next conference on. */
QVO_API void qvo_set_cpu_threshold(unsigned int above, unsigned int belowSlow, unsigned int belowQuick);
/** Has no effect. */
QVO_API void qvo_set_cpu_usage(unsigned int enable);
QVO_API void qvo_set_track_info(tagTrackInfo info);
QVO_API int disable_voice_prompts(const tagQvoVoicePrompts* prompts);

/* ---- Encryption of sound by a chip ---- */

/** Sets the two functions that encrypt and decrypt sound. Call it before qvo_switch_audio_chip_encrypt(1);
 * qvo_switch_audio_chip_encrypt(0) removes the functions. */
QVO_API int qvo_set_voip_encrypt_decrypt_function(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt);
/** Switches the encryption of sound by a chip on or off.
 *
 * While it is on:
 * - In an encrypted conference, sound that cannot be encrypted is not sent, and 0 returns SDKERR_FAILED.
 * - If such a conference runs on the second media engine, joining it fails with SDKERR_E2EE_SELF_TEST.
 * - In all other conferences the functions are not used: see tagMeetingInfo::isChipEncrypt.
 * - If an encrypted conference is not encrypted any more after a break, the library does not return to it.
 *
 * Switching it on returns SDKERR_FAILED without both functions, in a conference that is not encrypted, and
 * while IDeviceMgr::EnableE2EE is on. */
QVO_API int qvo_switch_audio_chip_encrypt(unsigned int isOpen);

/* ---- Pairing with a display. These functions accept the request, but no display is paired ---- */

/** Passes `detail` to the login callback of qvo/private.h, with LOGIC_EVENT_PAIR_SERVER. */
QVO_API int qvo_init_pair_server(tagQvoPairRoleType role, unsigned int reserved1, unsigned int detail);
QVO_API int qvo_uninit_pair_server(void);
QVO_API int qvo_accept_pair_request(const tagQvoCallPairAcceptInfo* acceptInfo);
QVO_API int qvo_cancel_pair(unsigned int pairId, tagQvoCallPairReasonType reason);
QVO_API int qvo_pair_send_joinconf_info(unsigned int pairId, unsigned int result);

/* ---- In the current conference ---- */

/** Returns 1 while the user is in a conference, joins one or rejoins one after a break, and while a call
 * rings. Does not wait. */
QVO_API int qvo_conf_is_inconf(void);
/** Asks a participant to share (1), or takes that request back (0). Answered by OnInviteShareResult. */
QVO_API int qvo_invite_share(unsigned int userId, unsigned int isShare);
/** Answers a participant who has asked the user to share. Answered by OnAnswerShareResult. */
QVO_API int qvo_answer_share(unsigned int isAccept, unsigned int rejectReason);
/** Answered by OnStartArAssistResult (not in C). */
QVO_API int qvo_start_ar_assist(unsigned int arAssistType);

/* ---- Archives. The work is done on the caller's thread ---- */

/** Packs a file, or a folder with everything in it, into a new zip archive. This function and the next return
 * 0 or -1, not a result code. */
QVO_API int qvo_compress_zip_file(const char* source, const char* target);
/** Unpacks a zip archive into a folder. Refuses an archive that would write outside of the folder, or far too
 * much. */
QVO_API int qvo_decompress_zip_file(const char* source, const char* target);

/* ---- Watchdog ---- */

/* It writes to the log when the library's own thread is blocked or late. All times are in milliseconds. */

/** Checks every `timerTime` whether the thread is blocked. The least value is 10000; 100000000 or more ends
 * the check. */
QVO_API void qvo_start_block_timer(unsigned int timerTime);
/** Checks every `timerTime` whether the thread is late. The least value is 5000. */
QVO_API void qvo_start_delay_timer(unsigned int timerTime);
/** Sets how long the thread may be busy before it counts as blocked. The least value is 5000; 0 changes
 * nothing. */
QVO_API void qvo_conf_update_block_time(unsigned long long ts);
/** Ends the check for a late thread if `ts` is above 800. A smaller value changes nothing. */
QVO_API void qvo_conf_update_delay_time(unsigned long long ts);

#endif
