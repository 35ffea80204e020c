#ifndef QVO_CAPI_INIT_RECORDS_H
#define QVO_CAPI_INIT_RECORDS_H

/** What an application hands over when it sets the library up. Texts are UTF-8 and end with a zero; a text
 * that does not fit its field leaves the field empty. */

#include "qvo/types.h"

/** For qvo_set_init_param. Zero the record, then fill what you use; only `log_path` is required. */
typedef struct tagQvoConfInitParam {
    char log_path[512]; /**< folder of the log files; old ones in it may be deleted, whoever wrote them */
    uint32_t log_level; /**< a tagLoggerLevel */
    char reserved1[256];
    char ring_path[512];    /**< folder of the ring tones */
    char picture_path[512]; /**< the picture shown while a camera sends none */
    char reserved2[584];
    char terminal_type[64];
    char app_version[64];
    char reserved3[64];
    char os_name[16];
    char reserved4[8324];
    char config_file_path[512]; /**< folder of configuration and cache files */
    char reserved5[128];
    char device_guid[128];
    uint64_t init_flags[7];
    char rtc_log_path[512]; /**< the folder of the second media engine's library, used when
                               `rtc_engine_enabled` is 1 */
    char reserved6[512];
    uint32_t server_multi_pic_type;
    uint32_t rtc_engine_enabled; /**< 1 also brings up the second media engine, which some conferences need */
    char app_info[128];          /**< what the media servers see as the application; empty: `app_version` */
    char nmx_init_text[512];
    uint32_t nmx_init_flag;
} tagQvoConfInitParam;

typedef enum tagLoggerLevel QVO_32BIT {
    QVO_LOG_ERROR = 0,
    QVO_LOG_WARN = 1,
    QVO_LOG_INFO = 2,
    QVO_LOG_DEBUG = 3
} tagLoggerLevel;

/** How much the computer can afford. */
typedef enum tagCPU_LEVEL QVO_32BIT {
    CPU_LEVEL_NONE = 0, /**< nobody could tell */
    CPU_LEVEL_SUPER_LOW = 9,
    CPU_LEVEL_LOW = 10,
    CPU_LEVEL_MIDDLE = 11,
    CPU_LEVEL_HIGH = 12
} tagCPU_LEVEL;

/** Where the models for a virtual background lie: one for each way of computing it, and the library that runs
 * them. */
typedef struct tagQvoVirtualBackgroundModelPaths {
    char npuPath[512];
    char vinoPath[512];
    char mnnPath[512];
    char procPath[512];
} tagQvoVirtualBackgroundModelPaths;

typedef struct tagQvoVoicePrompts {
    uint32_t disableMutePrompt; /**< 1: nothing is said when the microphone is muted or opened */
} tagQvoVoicePrompts;

/** Passed on to the media engine's usage tracking as it is. */
typedef struct tagTrackInfo {
    char content[640];
} tagTrackInfo;

typedef enum tagQvoPairRoleType QVO_32BIT { QVO_PAIR_ROLE_NONE = 0 } tagQvoPairRoleType;
typedef enum tagQvoCallPairReasonType QVO_32BIT { QVO_CALL_PAIR_REASON_NONE = 0 } tagQvoCallPairReasonType;
typedef struct tagQvoCallPairAcceptInfo tagQvoCallPairAcceptInfo;

/** Receives every notification (qvo/notifications.h) on the library's logic thread. `data` is a record or
 * text that the id calls for, valid during the call only; qvo/notifications.h tells what `result` and `param`
 * are. `extra` tells nothing. */
typedef void (*QvoNotifyCallback)(unsigned int msgId, int result, unsigned int param, const void* data,
                                  unsigned int extra);

/** Encrypts or decrypts a piece of audio at once: writes at most `*outputLen` bytes, sets their number there
 * and returns 0. Called from the media engine's threads, so be quick and do not wait for the library. */
typedef uint32_t (*QvoAudioCryptFunc)(char* input, int inputLen, char* output, int* outputLen);

#ifdef __cplusplus
static_assert(sizeof(tagQvoConfInitParam) == 13416);
static_assert(sizeof(tagTrackInfo) == 640);
#endif

#endif
