#ifndef QVO_CAPI_INIT_RECORDS_H
#define QVO_CAPI_INIT_RECORDS_H

/** Types for init.h. Texts are UTF-8 and end with a zero. If a text is too long for a field of the library,
 * that field stays empty. */

#include "qvo/types.h"

/** For qvo_set_init_param. Set the record to zero, then fill in what you need. Only `log_path` is required.
 * But set `log_level` too: 0 leaves the log nearly empty. */
typedef struct tagQvoConfInitParam {
    char log_path[512]; /**< the folder for log files. A folder that other accounts of the computer can write
                           to is refused */
    uint32_t log_level; /**< a tagLoggerLevel. With 0, which is QVO_LOG_ERROR, only failures are logged. Use
                           QVO_LOG_INFO, so that the log can explain what a user reports */
    char reserved1[256];
    char ring_path[512];    /**< the folder of the ring tones */
    char picture_path[512]; /**< the picture that is sent while the camera sends none */
    char reserved2[584];
    char terminal_type[64]; /**< a name for the kind of client, for the logs: any text */
    char app_version[64];
    char reserved3[64];
    char os_name[16];
    char reserved4[8324];
    char config_file_path[512]; /**< the folder for the user's settings; if empty, one in the home folder */
    char reserved5[128];
    char device_guid[128]; /**< names this computer; if empty, the library makes an id and keeps it */
    uint64_t init_flags[7];
    char rtc_log_path[512]; /**< no log path, in spite of the name: the folder of librtc_sdk.so, if it is not
                               beside this library */
    char reserved6[512];
    uint32_t server_multi_pic_type;
    uint32_t rtc_engine_enabled; /**< 1: also starts the second media engine, which some conferences need */
    char app_info[128];          /**< the application's name for the media servers; if empty, `app_version` */
    char nmx_init_text[512];
    uint32_t nmx_init_flag;
} tagQvoConfInitParam;

typedef enum tagLoggerLevel QVO_32BIT {
    QVO_LOG_ERROR = 0,
    QVO_LOG_WARN = 1,
    QVO_LOG_INFO = 2,
    QVO_LOG_DEBUG = 3
} tagLoggerLevel;

/** How powerful the computer is. */
typedef enum tagCPU_LEVEL QVO_32BIT {
    CPU_LEVEL_NONE = 0, /**< not known */
    CPU_LEVEL_SUPER_LOW = 9,
    CPU_LEVEL_LOW = 10,
    CPU_LEVEL_MIDDLE = 11,
    CPU_LEVEL_HIGH = 12
} tagCPU_LEVEL;

/** The paths of the models for a virtual background, one for each way of computing it, and of the library
 * that runs them. */
typedef struct tagQvoVirtualBackgroundModelPaths {
    char npuPath[512];
    char vinoPath[512];
    char mnnPath[512];
    char procPath[512];
} tagQvoVirtualBackgroundModelPaths;

typedef struct tagQvoVoicePrompts {
    uint32_t disableMutePrompt; /**< 1: no voice says that the microphone was muted or opened */
} tagQvoVoicePrompts;

/** Passed unchanged to the media engine's usage reports. */
typedef struct tagTrackInfo {
    char content[640];
} tagTrackInfo;

typedef enum tagQvoPairRoleType QVO_32BIT { QVO_PAIR_ROLE_NONE = 0 } tagQvoPairRoleType;
typedef enum tagQvoCallPairReasonType QVO_32BIT { QVO_CALL_PAIR_REASON_NONE = 0 } tagQvoCallPairReasonType;
typedef struct tagQvoCallPairAcceptInfo tagQvoCallPairAcceptInfo;

/** Receives every notification of qvo/notifications.h, on the library's own thread. That header tells what
 * `result`, `param` and `data` are for each one. `data` is valid only during the call. `extra` has no
 * meaning. */
typedef void (*QvoNotifyCallback)(unsigned int msgId, int result, unsigned int param, const void* data,
                                  unsigned int extra);

/** Encrypts or decrypts a piece of sound. It writes at most `*outputLen` bytes, sets `*outputLen` to their
 * number and returns 0. It is called on the media engine's threads, so it must be quick and must not wait for
 * the library. */
typedef uint32_t (*QvoAudioCryptFunc)(char* input, int inputLen, char* output, int* outputLen);

#ifdef __cplusplus
static_assert(sizeof(tagQvoConfInitParam) == 13416);
static_assert(sizeof(tagTrackInfo) == 640);
#endif

#endif
