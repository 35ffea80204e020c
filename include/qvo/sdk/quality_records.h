#pragma once

// How well sound and pictures arrive, how busy the computer is, and which videos the user watches.

#include "qvo/capi/notice_records.h"
#include "qvo/types.h"

enum tagQvoGeneralWatchResolutionLevel : uint32_t;

namespace QVOSDK {

// ---- Streams ----
// Loss is in percent, delay and jitter are in milliseconds, bit rates are in kbit/s, and byte rates are in
// bytes per second.

struct tagAudioQOSInfo {
    uint32_t isLocalData;  ///< 1: sent; 0: received
    char name[256];        ///< always empty
    char codecName[32];
    uint32_t bitRate;
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
    char mediaNetworkInfo[16];
};

struct tagVideoQOSInfo {
    uint32_t isLocalData;
    char name[256];
    char codecName[32];
    uint32_t width;
    uint32_t height;
    char resolution[32];  ///< such as "1280*720"
    uint32_t bitRate;
    uint32_t frameRate;
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
    uint32_t userId;  ///< 0 for the user's own video
};

/// A share. In a data conference the names are empty.
struct tagDataConfStreamInfo {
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
};

struct tagDataConfQOSInfo {
    uint32_t shareCount;  ///< also 1 in a data conference without a share; the entry is zero then
    tagDataConfStreamInfo share[3];
};

/// What the application itself has measured about a share.
struct tagShareQosInfo {
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
};

// ---- Reports ----

struct tagAudioShareAudioInfo {
    uint32_t userId;
    uint32_t bShareAudio;
};

struct tagMediaQualityInfo {
    uint32_t packetLoss;
    uint32_t delay;
    uint32_t jitter;
    uint32_t status;  ///< 0 good, 1 bad, 2 very bad
};

/// A participant's network is too slow for what the participant sends.
struct tagPoorNetWorkQualityInfo {
    uint32_t userId;
    char name[256];
    char aliasCN[256];
    char aliasEN[256];
    char accountId[129];
    char userUuid[129];
    char number[128];
    uint32_t isSelf;
    tagMediaQualityInfo audio;
    tagMediaQualityInfo video;
    tagMediaQualityInfo share;
    char orgId[64];
};

struct tagVideoResolutionItem {
    uint32_t userId;  ///< 0 for the user's own video
    uint32_t isLocalData;
    uint32_t width;
    uint32_t height;
};

struct tagVideoResolutionList {
    uint32_t count;
    tagVideoResolutionItem* items;
};

// ---- The computer ----

enum tagResourceUsageInfoType : uint32_t {
    RESOURCE_USAGE_CURRENT = 0,
    RESOURCE_USAGE_AVERAGE = 1,
};

/// Memory is in KiB, frequencies are in GHz, processor loads are from 0 to 1, and the other rates are in
/// percent. `coreCount` and `cpuStandardFrequence` are the values of qvo_conf_set_cpu_and_pc_info, or 0.
struct tagResourceUsageInfo {
    uint32_t coreCount;
    float cpuCurFrequence;
    float cpuStandardFrequence;
    float totalCPUUsageRatio;
    float appCPUUsage;
    uint64_t totalMem;
    uint64_t totalMemUsage;
    uint64_t appMemUsage;
    uint32_t sysHandleCount;
    uint32_t pageFileUsageRatio;
    float diskUsageRate;
    float gpuTotalUsageRate;  ///< -1: there is no graphics processor
};

enum tagResourceUsageChangedType : uint32_t {
    RESOURCE_USAGE_CPU = 1,
    RESOURCE_USAGE_MEMORY = 2,
    RESOURCE_USAGE_PAGE_FILE = 3,
    RESOURCE_USAGE_CPU_FREQUENCY = 4,
    RESOURCE_USAGE_HANDLES = 5,
    RESOURCE_USAGE_DISK = 6,
    RESOURCE_USAGE_GPU = 7,
};

struct tagResourceUsageChangedInfo {
    tagResourceUsageChangedType type;
    uint32_t isExceeded;
};

struct tagResourceUsageChangedInfoList {
    uint32_t count;
    tagResourceUsageChangedInfo* items;
};

// ---- Watching ----

enum tagWatchType : uint32_t {
    WATCH_SPEAKER = 0,  ///< the participant who speaks, in a large window
    WATCH_CHOSEN = 1,   ///< one participant, in a large window
    WATCH_NORMAL = 2,
    WATCH_SERVER_MULTI_PIC = 3,
    WATCH_AUX_SHARE = 5,
    WATCH_AUX_WHITEBOARD = 6,
};

/// A video to watch, and its window. Fill in the first four fields; the others may stay 0.
struct tagGeneralWatchItemParam {
    uint32_t userId;
    QvoWindowHandle render;
    tagWatchType watchType;
    tagQvoGeneralWatchResolutionLevel resolutionLevel;
    uint32_t renderView;
    uint32_t decFrameRate;
    uint32_t isCombined;  ///< 1: several videos share the window, each at its coordinates
    uint32_t combineCoordinates[6];
    uint32_t decWidth;
    uint32_t reserved1;
    uint32_t displayMode;
    uint32_t auxValue;
    uint32_t auxWidth;
    uint32_t auxHeight;
};

struct tagRemoteVideoRenderInfo {
    QvoWindowHandle render;
    int32_t orientation;
};

struct tagVideoRenderDisplayModeInfo {
    uint32_t renderType;
    uint32_t displayType;
};

static_assert(sizeof(tagDataConfStreamInfo) == 824);
static_assert(sizeof(tagPoorNetWorkQualityInfo) == 1276);
static_assert(sizeof(tagResourceUsageInfo) == 64);

}  // namespace QVOSDK
