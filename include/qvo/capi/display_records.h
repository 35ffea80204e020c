#ifndef QVO_CAPI_DISPLAY_RECORDS_H
#define QVO_CAPI_DISPLAY_RECORDS_H

/** Types for display.h: how video is drawn and encoded, and what the library wants to know about the
 * computer. */

#include "qvo/types.h"

/* ---- Drawing ---- */

/** How one kind of video is drawn. */
typedef struct tagQvoVideoRenderInfo {
    int32_t renderType; /**< 0 received, 1 the user's own, 2 the user's own before a conference */
    uint32_t displayType;
    uint32_t mirrorType;
    uint32_t devideOrientation;
} tagQvoVideoRenderInfo;

/** A window for the user's own picture. */
typedef struct tagQvoVideoWndBasicInfo {
    uint32_t wndType; /**< 0: the picture in a conference; 1: no effect, since IConfCtrl::GeneralWatch shows
                         the others; all other values: the picture before a conference, only on the first
                         media engine */
    QvoWindowHandle render; /**< the window. An entry with all bits set is skipped */
    uint32_t displayType;
    uint32_t renderView;
} tagQvoVideoWndBasicInfo;

/** Has no effect on computers. */
typedef struct tagQvoMobileRemoteViewHandleInfo {
    uint32_t values[9];
} tagQvoMobileRemoteViewHandleInfo;

typedef enum tagQvoScreenModeType QVO_32BIT { QVO_SCREEN_MODE_DEFAULT = 0 } tagQvoScreenModeType;

typedef enum tagQvoVideoQualityMode QVO_32BIT { QVO_VIDEO_QUALITY_DEFAULT = 0 } tagQvoVideoQualityMode;

/** The largest video that this computer receives. */
typedef enum tagQvoVideoResolutionMode QVO_32BIT {
    QVO_VIDEO_RESOLUTION_720P = 1,
    QVO_VIDEO_RESOLUTION_AUTO = 2, /**< 1080p, or less on a slow computer */
    QVO_VIDEO_RESOLUTION_360P = 3,
    QVO_VIDEO_RESOLUTION_180P = 4 /**< in conferences on the second media engine: no limit */
} tagQvoVideoResolutionMode;

/* ---- Processing ---- */

/** The picture behind the user when the media server replaces the background. */
typedef struct tagQvoMediaCapbilityParam {
    char imageName[512];
    uint32_t enableVirtualBackground;
} tagQvoMediaCapbilityParam;

/** The state of the virtual background's model. */
typedef enum tagQvoBgTypeErr QVO_32BIT {
    QVO_BG_NO_ENGINE = 0,
    QVO_BG_NO_MODEL_PATH = 3,
    QVO_BG_READY = 5,
    QVO_BG_FAILED_7 = 7,
    QVO_BG_FAILED_8 = 8,
    QVO_BG_LOADING = 9,
    QVO_BG_FAILED_ON_ABLE_COMPUTER = 11,
    QVO_BG_NOT_LOADED = 12
} tagQvoBgTypeErr;

typedef enum tagQvoAudioModelCfgType QVO_32BIT {
    QVO_AUDIO_MODEL_OFF = 0,
    QVO_AUDIO_MODEL_ON = 1,
    QVO_AUDIO_MODEL_UNSET = 2
} tagQvoAudioModelCfgType;

/** How much of short noises, such as key strokes, is removed from the user's voice. */
typedef enum tagQvoUpAudioTnrLevel QVO_32BIT {
    QVO_AUDIO_TNR_OFF = 0,
    QVO_AUDIO_TNR_LOW = 1,
    QVO_AUDIO_TNR_DEFAULT = 2
} tagQvoUpAudioTnrLevel;

/* ---- The computer and its user ---- */

/** The user's name in conferences. */
typedef struct tagQvoNameInfo {
    char confName[256];
    char aliasCN[256];
    char aliasEN[256];
} tagQvoNameInfo;

typedef struct tagQvoCpuAndPcParam {
    uint32_t coreCount;
    uint32_t reserved1;
    uint32_t uiCpuFrequency; /**< MHz */
    char cpuInfo[256];
    char pcInfo[64];
} tagQvoCpuAndPcParam;

/** Power and firmware, for the usage reports. */
typedef struct tagGlobalPerformanceIndicatorInfo {
    uint32_t ACLineStatus;
    uint32_t BatteryFlag;
    uint32_t PowerMode;
    char BIOSReleaseDate[32];
    char BIOSVersion[64];
    uint32_t CPUBaseSpeed;
    uint32_t CPUMaxSpeed;
} tagGlobalPerformanceIndicatorInfo;

typedef struct tagQvoDeviceExtensionInfo {
    char accessPointBSSID[512]; /**< of the wireless network */
} tagQvoDeviceExtensionInfo;

/** A computer, for qvo_conf_get_cpu_level_from_config. */
typedef struct tagQvoDeviceInfoForGetCpu {
    uint32_t reserved1[17];
    uint32_t memory;
    uint32_t cpuFrequency; /**< MHz; 0 if not known */
    uint32_t physicalCore;
    uint32_t logicalCore;
    uint32_t threadNum;
    char cpuBrand[256];
} tagQvoDeviceInfoForGetCpu;

/** The functions that the application's list of special computers can decide about. */
typedef enum tagQvoSpecialDeviceBusinessTypeMask QVO_32BIT {
    QVO_SPECIAL_DEVICE_VIRTUAL_BACKGROUND = 1,
    QVO_SPECIAL_DEVICE_VIDEO_H264_HARDWARE = 2,
    QVO_SPECIAL_DEVICE_CAMERA2 = 4,
    QVO_SPECIAL_DEVICE_CODING = 16,
    QVO_SPECIAL_DEVICE_ALL = 255
} tagQvoSpecialDeviceBusinessTypeMask;

#ifdef __cplusplus
static_assert(sizeof(tagQvoDeviceExtensionInfo) == 512);
static_assert(sizeof(tagQvoMediaCapbilityParam) == 516);
#endif

#endif
