#pragma once

// Shares, whiteboards, annotation and remote control, for the share callbacks.

#include "qvo/capi/notice_records.h"
#include "qvo/types.h"

namespace QVOSDK {

// ---- Shares ----

/// A share. In a data conference the ids are those of its members: the `dataUserId` of
/// qvo_conf_data_get_memberlist, which also tells the userId. Where the media engine carries the shares, the
/// ids are userIds.
struct tagScreenShareInfo {
    uint32_t confHandle;
    uint32_t selfUserId;
    uint32_t isAppShare;  ///< 1: a window is shared, not a display
    uint32_t sharingStateFlag1;
    uint32_t sharingStateFlag2;
    uint32_t isSupportShareStrategy;
    char name[256];  ///< this field and the next five describe the participant who shares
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
    uint32_t shareType;  ///< 0 a screen, 1 a window, 3 a camera
    uint32_t
        isReceived;  ///< in a list always 0: there a share is the user's own if shareUserId is selfUserId
};

struct tagScreenShareInfoList {
    uint32_t count;
    tagScreenShareInfo* items;
};

enum tagDataShareStopReason : uint32_t {
    DATA_SHARE_STOP_NORMAL = 0,
    DATA_SHARE_STOP_RECONNECT = 1,
    DATA_SHARE_STOP_SCREEN_LOCKED = 2,  ///< comes only where the media engine carries the shares
    DATA_SHARE_STOP_CAMERA_UNPLUGGED = 3,
    DATA_SHARE_STOP_NOT_ENCRYPTED = 4,  ///< IDeviceMgr::EnableE2EE was switched on in a data conference
};

struct tagDataShareStopInfo {
    uint32_t code;  ///< 1: the user's share; 0: another participant's share
    tagDataShareStopReason reason;
};

enum tagShareConnectStatus : uint32_t {
    SHARE_CONNECT_STATUS_NONE = 0,
};

enum tagSharingStopReason : uint32_t {
    SHARING_STOP_REASON_NONE = 0,
};

enum tagShareType : uint32_t {
    SHARE_TYPE_NONE = 0,
};

enum tagShareWatchingStatus : uint32_t {
    SHARE_WATCHING_STATUS_NONE = 0,
};

enum tagShareCaptureState : uint32_t {
    SHARE_CAPTURE_STATE_NONE = 0,
};

/// How the library takes the picture of the shared screen.
enum tagShareCaptureType : uint32_t {
    SHARE_CAPTURE_TYPE_1 = 1,
    SHARE_CAPTURE_TYPE_2 = 2,
    SHARE_CAPTURE_TYPE_3 = 3,
    SHARE_CAPTURE_TYPE_OTHER = 4,
};

enum tagShareAudioState : uint32_t {
    SHARE_AUDIO_ON = 1,
    SHARE_AUDIO_OFF = 2,
};

/// How a share's pictures are encoded. The data conference defines the number; an application does not need
/// it.
enum tagSharingCodecType : uint32_t {
    SHARING_CODEC_DEFAULT = 0,
};

enum tagDataConfNotifyMessageType : uint32_t {
    DATA_CONF_OUT_OF_MEMORY = 1,
    DATA_CONF_MONITOR_REMOVED = 2,
    DATA_CONF_SHARED_APP_NOT_FOREGROUND = 3,
};

/// How many participants may share at the same time.
enum tagMultiShareType : uint32_t {
    MULTI_SHARE_NONE = 0,
    MULTI_SHARE_SINGLE = 1,
    MULTI_SHARE_MULTIPLE = 2,
};

/// How participants may share, as the conference server reports it. It is always 0 in the simulated world.
enum tagConfShareMode : uint32_t {
    CONF_SHARE_MODE_DEFAULT = 0,
};

struct tagSizeInfo {
    uint32_t width;
    uint32_t height;
    uint32_t reserved1;
};

struct tagAuxSizeInfo {
    uint32_t width;
    uint32_t height;
    uint32_t userId;
};

// ---- Whiteboard ----

/// A whiteboard. The ids are those of tagScreenShareInfo.
struct tagWhiteBoardInfo {
    uint32_t confHandle;
    uint32_t docId;
    uint32_t pageId;
    uint32_t selfUserId;
    uint32_t isSender;
    char number[256];  ///< this field and the next five describe the participant who shares it; empty if that
                       ///< is the user
    char name[256];
    uint32_t shareUserId;
    uint64_t shareUserNo;
    uint64_t timeStamp;
    uint32_t clientDeviceType;
    uint32_t isReceived;
};

// ---- Annotation ----

enum tagIndependentAnnoStatus : uint32_t {
    INDEPENDENT_ANNO_START = 0,
    INDEPENDENT_ANNO_STOP = 1,
    INDEPENDENT_ANNO_STARTED = 2,
    INDEPENDENT_ANNO_STOPPED = 3,
};

/// An independent annotation, and the share that it lies on.
struct tagIndependentAnnoInfo {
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
};

// ---- Remote control and members ----

enum tagRemoteControlState : uint32_t {
    REMOTE_CONTROL_STARTED = 0,
    REMOTE_CONTROL_ENDED = 1,
    REMOTE_CONTROL_REJECTED = 2,
    REMOTE_CONTROL_REQUESTED = 3,
};

struct tagRemoteControlStatus {
    tagRemoteControlState status;
    char number[128];  ///< who controls or is controlled; may be the user
    char name[256];
    uint32_t isGrantedToSelf;  ///< 1: the user begins to control another participant's screen
    uint32_t isSelf;  ///< 1: the user controls, or has asked to; 0: the participant controls the user's
                      ///< screen, or has asked to
    uint32_t userId;  ///< a `dataUserId`, for the user's answer
};

struct tagDataMemberInfo {
    uint32_t dataUserId;  ///< the participant's id in the data conference
    uint32_t userId;
    uint32_t clientDeviceType;
    char name[256];
    char number[256];
    uint32_t isSelf;
    uint32_t isRemoteController;
    uint32_t isRemoteControlUnsupported;
};

static_assert(sizeof(tagWhiteBoardInfo) == 560);
static_assert(sizeof(tagRemoteControlStatus) == 400);
static_assert(sizeof(tagDataMemberInfo) == 536);

}  // namespace QVOSDK
