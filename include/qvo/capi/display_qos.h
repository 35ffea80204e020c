#ifndef QVO_CAPI_DISPLAY_QOS_H
#define QVO_CAPI_DISPLAY_QOS_H

/** How well the streams of the current conference arrive. Loss is in percent, delay and jitter are in
 * milliseconds, bit rates are in kbit/s, and byte rates are in bytes per second. */

#include "qvo/types.h"

typedef struct tagQvoAudioStreamInfo {
    char name[256]; /**< always empty */
    char codecName[32];
    uint32_t bitRate;
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
} tagQvoAudioStreamInfo;

typedef struct tagQvoVideoStreamInfo {
    uint32_t userId;     /**< the sender; 0 for the user's own video */
    char rtcUserId[128]; /**< the sender's id in the first media engine; only for received video */
    char name[256];
    char aliasCN[256]; /**< this field and the next are empty on the second media engine */
    char aliasEN[256];
    char codecName[32];
    uint32_t width;
    uint32_t height;
    uint32_t bitRate;
    uint32_t frameRate;
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
} tagQvoVideoStreamInfo;

/** Shared content. */
typedef struct tagQvoShareStreamInfo {
    uint32_t isRecvShare;
    uint32_t userId;
    char name[256];
    uint32_t width;
    uint32_t height;
    uint32_t frameRate;
    uint32_t reserved1;
    uint64_t byteRate;
    uint32_t codecVersion;
    uint32_t reserved2;
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
    char aliasCN[256];
    char aliasEN[256];
} tagQvoShareStreamInfo;

/** All streams at one moment. It is also the data of UIMSG_NOTIFY_QOS_INFO_CHANGE_NOTIFY. On the second media
 * engine that notification brings no shares: call qvo_conf_get_rtc_qos_data for them. */
typedef struct tagQvoRtcDialogStreamInfo {
    uint32_t audioSendCount;
    tagQvoAudioStreamInfo audioSend[3];
    uint32_t audioRecvCount;
    tagQvoAudioStreamInfo audioRecv[17];
    uint32_t videoSendCount;
    tagQvoVideoStreamInfo videoSend[5];
    uint32_t videoRecvCount;
    tagQvoVideoStreamInfo videoRecv[26];
    uint32_t shareCount; /**< also 1 in a data conference without a share; the entry is zero then */
    tagQvoShareStreamInfo share[3];
    uint32_t isShareValid; /**< whether the share entries were measured */
    char mediaNetworkInfo[16];
} tagQvoRtcDialogStreamInfo;

#ifdef __cplusplus
static_assert(sizeof(tagQvoAudioStreamInfo) == 304);
static_assert(sizeof(tagQvoVideoStreamInfo) == 960);
static_assert(sizeof(tagQvoShareStreamInfo) == 824);
static_assert(sizeof(tagQvoRtcDialogStreamInfo) == 38360);
#endif

#endif
