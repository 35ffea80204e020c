#pragma once

// What all participants of a conference see: one participant, or a picture that the host or the server has
// composed. Also the request to open a camera.

#include "qvo/types.h"

namespace QVOSDK {

template <typename T>
class QvoList;

enum tagConfModeType : uint32_t {
    CONF_MODE_FREE = 0,
    CONF_MODE_MULTI_PICTURE = 1,
    CONF_MODE_ROLL_CALL = 2,
    CONF_MODE_BROADCAST = 3,
    CONF_MODE_LOCKED = 4,  ///< all participants see what the host sees
};

/// What a video window shows.
enum StreamType : uint32_t {
    STREAM_TYPE_NONE = 1,
    STREAM_TYPE_VIDEO = 2,
    STREAM_TYPE_AUDIO = 3,  ///< a participant without video, who has a window all the same
};

/// What the audience of a webinar sees.
enum tagAudienceLayoutType : uint32_t {
    AUDIENCE_LAYOUT_DEFAULT = 1,
    AUDIENCE_LAYOUT_GALLERY = 2,
};

/// Whether only participants with an open camera are shown, as the conference server reports it. It is always
/// 0 in the simulated world.
enum OnlyOpenCameraShowState : uint32_t {
    ONLY_OPEN_CAMERA_SHOW_DEFAULT = 0,
};

struct tagBroadcastInfo {
    uint32_t isBroadcasting;
    uint32_t userId;
    char userName[256];
    uint32_t watchUserId;
};

/// All participants see what one participant shares.
struct tagBroadcastAuxPicInfo {
    uint32_t isBroadcastingAuxPic;
    uint32_t userId;
    char userName[256];
};

struct tagRollCallInfo {
    uint32_t isRollCalling;
    uint32_t userId;
    char userName[256];
    uint32_t watchUserId;
};

struct tagInviteOpenCameraInfo {
    uint32_t isOpen;
    uint32_t inviterUserId;
    uint32_t inviteReason;
};

// ---- Composed pictures ----

struct tagCustomMultiPicItemInfo {
    uint32_t picIndex;
    uint32_t left;
    uint32_t top;
    uint32_t width;
    uint32_t height;
    uint32_t isSharing;  ///< 1: shows what the participant shares
    uint32_t userId;
};

struct CustomMultiPicInfo {
    uint32_t totalWidth;
    uint32_t totalHeight;
    uint32_t picNum;
    uint32_t picMode;
    int32_t activeIndex;
    uint32_t imageType;
    uint32_t isChairViewMultiPic;
    char operatorName[256];
    QvoList<tagCustomMultiPicItemInfo>* picInfoList;
};

struct tagServerMultiPicInfo {
    char confId[16];
    uint32_t multiPicState;
    char participantId[128];
    uint32_t vasType;
    uint32_t shareType;
};

struct tagBroadcastMultiPictureInfo {
    uint32_t isBroadcasting;
    uint32_t multiPictureType;
};

static_assert(sizeof(tagCustomMultiPicItemInfo) == 28);
static_assert(sizeof(tagServerMultiPicInfo) == 156);

}  // namespace QVOSDK
