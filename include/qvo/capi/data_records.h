#ifndef QVO_CAPI_DATA_RECORDS_H
#define QVO_CAPI_DATA_RECORDS_H

/** Types for data.h: shares, annotation, whiteboards and remote control. */

#include "qvo/types.h"

/* ---- What is shared ---- */

/** A display of this computer. */
typedef struct tagQvoDisplayInfo {
    int32_t id;
    char name[256];
    int32_t rotation;
    int32_t width;
    int32_t height;
    int32_t densityDPI;
    int32_t foldState;
} tagQvoDisplayInfo;

typedef struct tagQvoPrepareDataShareInfo {
    uint32_t bShareAudio;   /**< 1: also shares the computer's sound */
    uint32_t bQualityFirst; /**< 1: sharp pictures; 0: smooth movement */
    int32_t pickerStyle;
    uint32_t bSelectDisplay;
    QvoWindowHandle windowId; /**< 0: the display is shared */
    char windowName[512];
    tagQvoDisplayInfo displayInfo;
    uint32_t bUseSurfaceMode;
    const uint32_t* values; /**< passed to the capture unchanged */
    uint32_t valueCount;
} tagQvoPrepareDataShareInfo;

/** A share of what a phone or another device sends to this computer. */
typedef struct tagQvoCastShareConfig {
    char text[64]; /**< passed on to the media engine */
    uint32_t cameraCastType;
    uint32_t shareAudio;
    uint32_t width;
    uint32_t height;
    uint32_t frameRate;
    uint32_t captureType;
    uint32_t cameraDeviceType;
} tagQvoCastShareConfig;

/** A window that can be shared. */
typedef struct tagQvoAppWndInfo {
    QvoWindowHandle hwnd;
    char title[1024];
    uint32_t reserved1;
} tagQvoAppWndInfo;

/** A share that has begun: the data of UIMSG_NOTIFY_DATACONF_SHOW_CONTROL, UIMSG_NOTIFY_DATACONF_SHOW_RECV
 * and UIMSG_NOTIFY_LOAD_WINDOW. UIMSG_NOTIFY_AUX_RECEIVE_DATA_SHARE brings an array of them, also with the
 * user's own share; its `result` is the length.
 *
 * In a data conference the ids are those of its members: the `dataUserId` of qvo_conf_data_get_memberlist,
 * which also tells the userId. Where the media engine carries the shares, the ids are userIds. */
typedef struct tagQvoScreenShareInfo {
    uint32_t confHandle;
    uint32_t selfUserId;
    uint32_t isAppShare; /**< 1: a window is shared, not a display */
    uint32_t sharingStateFlag1;
    uint32_t sharingStateFlag2;
    uint32_t isSupportShareStrategy;
    char name[256]; /**< this field and the next four describe the participant who shares */
    uint32_t clientDeviceType;
    char number[256];
    uint32_t shareUserId;
    uint64_t shareUserNo;
    uint64_t timeStamp;
    uint32_t width;
    uint32_t height;
    uint32_t hasAnnotation;
    QvoWindowHandle shareHwnd;
    uint32_t isRemoteControlUnsupported;
    uint32_t shareType;
} tagQvoScreenShareInfo;

/** UIMSG_NOTIFY_DATACONF_JOINRESULT: the user can share, and see shares. */
typedef struct tagQvoDataConfJoinResult {
    uint32_t confHandle;
    uint32_t isSupportShareStrategy;
    uint32_t isAuxShare;
} tagQvoDataConfJoinResult;

/** UIMSG_NOTIFY_AUX_SCREEN_SIZE_INFO: the size of a share's picture. */
typedef struct tagQvoAuxScreenSize {
    uint32_t width;
    uint32_t height;
    uint64_t userNo; /**< the participant who shares */
} tagQvoAuxScreenSize;

/* ---- Showing a share ---- */

typedef enum tagRenderMode QVO_32BIT {
    QVO_RENDER_MODE_DEFAULT = 0,
    QVO_RENDER_MODE_VIRTUAL_DESKTOP = 10
} tagRenderMode;

typedef struct tagQvoViewDataInfo {
    uint32_t userId;
    uint32_t values[6]; /**< the data conference defines them */
} tagQvoViewDataInfo;

/** The media engine defines this record and fills it. */
typedef struct tagAUXScreenData tagAUXScreenData;

/** A setting of application sharing. */
typedef struct tagQvoAsParam {
    uint8_t id;
    void* value;
    uint32_t size;
} tagQvoAsParam;

/* ---- Annotation ---- */

/** A place on a whiteboard or a shared screen, from the upper left corner. Data conferences measure in 1/1440
 * inch; qvo_conf_data_get_share_monitorppi tells how many pixels of a shared screen an inch has. */
typedef struct tagQvoPoint {
    int32_t x;
    int32_t y;
} tagQvoPoint;

/** The conference service defines the numbers of this record and the next, such as those of colours. They are
 * in its documents. */
typedef struct tagQvoPenInfo {
    uint32_t values[4];
} tagQvoPenInfo;

typedef struct tagQvoBrushInfo {
    uint32_t values[2];
} tagQvoBrushInfo;

#define QVO_MAX_ANNOTATION_IDS 1024

/** Strokes that a hit test has found, or that are to be erased. */
typedef struct tagQvoAnnotationSet {
    uint32_t userId;
    uint32_t count;
    uint32_t ids[QVO_MAX_ANNOTATION_IDS];
} tagQvoAnnotationSet;

typedef struct tagQvoHitTestLineParam {
    int32_t startX;
    int32_t startY;
    int32_t endX;
    int32_t endY;
    uint32_t hitMode;
} tagQvoHitTestLineParam;

typedef struct tagQvoHitTestRectParam {
    int32_t left;
    int32_t top;
    int32_t right;
    int32_t bottom;
    uint32_t hitMode;
} tagQvoHitTestRectParam;

/** Where the picture with its strokes is saved, and its watermark. */
typedef struct tagAuxAnnoWaterMarkItem {
    uint32_t value1;
    uint32_t value2;
    uint32_t value3;
    uint16_t value4;
    uint16_t value5;
    uint32_t value6;
    char path[1024];
} tagAuxAnnoWaterMarkItem;

/** An independent annotation, and the share that it lies on. */
typedef struct tagQvoIndStartAnnoInfo {
    uint32_t status;
    QvoWindowHandle hwnd;
    uint32_t width;
    uint32_t height;
    uint32_t ppix;
    uint32_t ppiy;
    uint64_t userNo;
    uint32_t isSelf;
    char userId[128];
    uint32_t qvoUserId;
    uint32_t errorCode;
} tagQvoIndStartAnnoInfo;

/* ---- Whiteboard ---- */

/** The part of the data conference that a document belongs to. */
typedef enum tagAuxComponentIID QVO_32BIT {
    QVO_COMPONENT_SHARE = 2,
    QVO_COMPONENT_WHITEBOARD = 512
} tagAuxComponentIID;

typedef struct tagQvoSize {
    int32_t width;
    int32_t height;
} tagQvoSize;

typedef struct tagQvoPageInfo {
    uint32_t reserved1;
    int32_t width;
    int32_t height;
    int32_t orgX;
    int32_t orgY;
    float zoomPercent;
} tagQvoPageInfo;

typedef struct tagQvoBgColor {
    uint32_t ciid;
    uint32_t docId;
    uint32_t pageId;
    uint32_t color;
    uint32_t sync; /**< 1: for all participants */
} tagQvoBgColor;

typedef struct tagQvoDsZoom {
    uint32_t ciid;
    uint32_t docId;
    uint32_t zoomType;
    uint32_t zoomPercent;
    uint32_t reserved1;
    uint32_t sync; /**< 1: for all participants */
} tagQvoDsZoom;

/** A whiteboard that has begun: the data of UIMSG_NOTIFY_DATACONF_SHOW_WB. The ids are those of
 * tagQvoScreenShareInfo. */
typedef struct tagQvoWhiteBoardInfo {
    uint32_t confHandle;
    uint32_t docId;
    uint32_t pageId;
    uint32_t selfUserId;
    uint32_t isSender; /**< 1: it is the user's own whiteboard; then `number` and `name` are empty */
    char number[256];  /**< of the participant who shares it; a participantId where the media engine carries
                          the shares */
    char name[256];
    uint32_t shareUserId;
    uint64_t shareUserNo;
    uint64_t timeStamp;
    uint32_t clientDeviceType;
} tagQvoWhiteBoardInfo;

/* ---- Remote control and members ---- */

typedef enum tagQvoRemoteControlState QVO_32BIT {
    QVO_REMOTE_CONTROL_STARTED = 0,
    QVO_REMOTE_CONTROL_ENDED = 1,
    QVO_REMOTE_CONTROL_REJECTED = 2,
    QVO_REMOTE_CONTROL_REQUESTED = 3
} tagQvoRemoteControlState;

/** The data of UIMSG_NOTIFY_DATACONF_REMOTECONTROL_STATUS. */
typedef struct tagQvoRemoteControlStatus {
    uint32_t status;  /**< a tagQvoRemoteControlState */
    char number[128]; /**< who controls or is controlled; may be the user */
    char name[256];
    uint32_t isGrantedToSelf; /**< 1: the user begins to control another participant's screen */
    uint32_t isSelf; /**< 1: the user controls, or has asked to; 0: the participant controls the user's
                        screen, or has asked to */
    uint32_t userId; /**< a `dataUserId`, for the user's answer */
} tagQvoRemoteControlStatus;

/** A member of the data conference. Also the data of UIMSG_NOTIFY_DATACONF_NAME_CHANGE. */
typedef struct tagQvoDataMemberInfo {
    uint32_t dataUserId; /**< the member's id within the data conference */
    uint32_t userId;
    uint32_t clientDeviceType;
    char name[256];
    char number[256];
    uint32_t isSelf;
    uint32_t isRemoteController;
    uint32_t isRemoteControlUnsupported;
} tagQvoDataMemberInfo;

/* ---- Set-up ---- */

typedef struct tagQvoMobileDataConfParams {
    char path1[512];
    uint32_t reserved1;
    uint32_t xdpi;
    uint32_t ydpi;
    uint32_t logLevel;
    int32_t clientDeviceType;
    uint32_t reserved2;
    char path2[512];
    uint32_t quorbaAnnotationMethod; /**< 1: an electronic whiteboard draws the strokes by itself */
    uint32_t reserved3;
    uint32_t reserved4;
} tagQvoMobileDataConfParams;

typedef struct tagQvoDataConfThreadInfo {
    uint32_t threadNum;
    int32_t customThreadType;
} tagQvoDataConfThreadInfo;

/** Receives the data conference's own events, on its thread. `data` is valid only during the call. */
typedef void (*QvoDataCallback)(unsigned int confHandle, int msgId, unsigned int param1, unsigned long param2,
                                void* data, int dataLen);

#ifdef __cplusplus
static_assert(sizeof(tagQvoDisplayInfo) == 280);
static_assert(sizeof(tagQvoCastShareConfig) == 92);
static_assert(sizeof(tagAuxAnnoWaterMarkItem) == 1044);
static_assert(sizeof(tagQvoBgColor) == 20);
static_assert(sizeof(tagQvoDsZoom) == 24);
static_assert(sizeof(tagQvoRemoteControlStatus) == 400);
static_assert(sizeof(tagQvoDataMemberInfo) == 536);
#endif

#endif
