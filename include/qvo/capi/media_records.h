#ifndef QVO_CAPI_MEDIA_RECORDS_H
#define QVO_CAPI_MEDIA_RECORDS_H

/** Types for media.h: cameras, microphones, speakers, and pictures that the application delivers. */

#include "qvo/types.h"

/* ---- Devices ---- */

typedef enum tagQvoDeviceType QVO_32BIT {
    QVO_DEVICE_MIC = 0,
    QVO_DEVICE_SPEAKER = 1,
    QVO_DEVICE_CAMERA = 2
} tagQvoDeviceType;

typedef enum tagQvoSoundDeviceType QVO_32BIT {
    QVO_SOUND_DEVICE_NONE = 0,
    QVO_SOUND_DEVICE_BUILT_IN = 1,
    QVO_SOUND_DEVICE_EARPHONE = 2,
    QVO_SOUND_DEVICE_BLUETOOTH = 3,
    QVO_SOUND_DEVICE_EXTERNAL = 4,
    QVO_SOUND_DEVICE_UNKNOWN = 5
} tagQvoSoundDeviceType;

typedef struct tagQvoDeviceInfo {
    uint32_t index; /**< the argument of qvo_media_set_device_index */
    char name[256];
    uint32_t reserved1;
    char deviceId[256];
    char devicePath[128];
    uint32_t soundDeviceType;    /**< a tagQvoSoundDeviceType, from the lists that the application has set */
    uint32_t ulxSoundDeviceType; /**< the same, from the media engine */
    int32_t pt;                  /**< the position of a camera */
    char extraInfo[128];
    int32_t extraValue1;
    int32_t extraValue2;
    int32_t connectType;
    uint32_t isWhiteListDevice;
} tagQvoDeviceInfo;

#define QVO_MAX_DEVICES 32

/** All devices of one type. */
typedef struct tagQvoDeviceInfoNotify {
    tagQvoDeviceInfo devices[QVO_MAX_DEVICES];
    uint32_t deviceCount;
    uint32_t reserved1;
    uint32_t reserved2;
    uint32_t isClosed;      /**< 1: the device in use is closed */
    uint32_t curUsingIndex; /**< the index of the device in use */
} tagQvoDeviceInfoNotify;

/** A microphone or speaker for qvo_get_sound_device_type. */
typedef struct tagQvoQueryDeviceTypeParam {
    char name[256];
    char devicePath[256];
} tagQvoQueryDeviceTypeParam;

/** A description of this computer. */
typedef struct tagVeskDeviceInfo {
    char brand[64];
    char cpu[256];
    char deviceModel[64];
    char deviceGuid[128];
    char osName[16];
    char osVersion[400];
    char thirdAppVersion[32];
} tagVeskDeviceInfo;

/* ---- Camera ---- */

typedef enum tagQvoCameraPosition QVO_32BIT {
    QVO_CAMERA_BACK = 0,
    QVO_CAMERA_FRONT = 1,
    QVO_CAMERA_UNKNOWN = 2,
    QVO_CAMERA_DESKTOP = 3 /**< a computer's camera */
} tagQvoCameraPosition;

/** How the device is held, in quarter turns. */
typedef enum tagQvoDeviceOrientType QVO_32BIT {
    QVO_DEVICE_ORIENT_0 = 0,
    QVO_DEVICE_ORIENT_1 = 1,
    QVO_DEVICE_ORIENT_2 = 2,
    QVO_DEVICE_ORIENT_3 = 3
} tagQvoDeviceOrientType;

/** The state of a foldable device. A change between the first and the third state keeps the camera. */
typedef enum tagVeskGlobalFoldState QVO_32BIT {
    VESK_FOLD_STATE_UNKNOWN = 0,
    VESK_FOLD_STATE_1 = 1,
    VESK_FOLD_STATE_2 = 2,
    VESK_FOLD_STATE_3 = 3
} tagVeskGlobalFoldState;

typedef enum tagQvoDevFoldedStateType QVO_32BIT {
    QVO_DEV_UNFOLDED = 0,
    QVO_DEV_FOLDED = 1
} tagQvoDevFoldedStateType;

/** The format of a picture that the application delivers instead of a camera. */
typedef struct tagQvoVideoFrameType {
    uint32_t format; /**< 206: RGBA, four bytes for each pixel. All other values: I420, with the planes Y, U
                        and V */
    uint32_t width;
    uint32_t height;
    uint32_t rotation; /**< 0 to 3 quarter turns */
} tagQvoVideoFrameType;

/** Has no effect. */
typedef struct tagQvoVideoControlParam {
    uint32_t operation;
} tagQvoVideoControlParam;

/** The size of the window in which received videos are shown. */
typedef struct tagWindowResolutionParam {
    uint32_t width;
    uint32_t height;
} tagWindowResolutionParam;

/* ---- Audio ---- */

typedef enum tagQvoMicOperatorType QVO_32BIT {
    QVO_MIC_OPERATOR_SELF = 0, /**< the user has pressed the button */
    QVO_MIC_OPERATOR_OTHER = 1
} tagQvoMicOperatorType;

/** How voices are enhanced. A media engine may know more values; the simulated one ignores all of them. */
typedef enum tagQvoAudioVqeModel QVO_32BIT {
    QVO_AUDIO_VQE_NONE = 0,
    QVO_AUDIO_VQE_DEFAULT = 1
} tagQvoAudioVqeModel;

typedef enum tagAUDIO_SWITCH_STATUS QVO_32BIT {
    AUDIO_SWITCH_OFF = 0,
    AUDIO_SWITCH_ON = 1
} tagAUDIO_SWITCH_STATUS;

/** A model that the media engine loads or unloads. */
typedef struct tagQvoAiModelParam {
    uint32_t confServerType; /**< the media engine: 1 or 5 */
    uint32_t loadType;       /**< 1 loads the model, 0 unloads it */
    uint32_t modelType;      /**< 2, 3 or 7 to 12; all other values mean 1 */
    char modelPath[512];
} tagQvoAiModelParam;

#ifdef __cplusplus
static_assert(sizeof(tagQvoDeviceInfo) == 804);
static_assert(sizeof(tagVeskDeviceInfo) == 960);
static_assert(sizeof(tagQvoAiModelParam) == 524);
#endif

#endif
