#pragma once

#include <cstdint>

// Sharing over the NMX engine's auxiliary stream: screens, windows, cameras, whiteboards, annotation and
// remote control.

struct tagOkoRecordBitmap;

/// Filled by the engine.
struct tagAUXScreenData {
    uint32_t values[2];
};

namespace sorvik::nmx {

struct SRTCAuxInitParam {
    uint32_t clientDeviceType;
    uint32_t xdpi;
    uint32_t ydpi;
    uint32_t reserved2;
    char path2[512];
    uint32_t quorbaAnnotationMethod;
    uint32_t reserved3;
    uint32_t reserved4;
};
static_assert(sizeof(SRTCAuxInitParam) == 540);

struct SRTCAuxView {
    static constexpr uint32_t kMaxViews = 2;

    uintptr_t render;
    const char* pid;
    uint32_t renderMode;
    uint32_t watchType;
};

struct SRTCScreenShareParam {
    uintptr_t shareHwnd;  ///< 0: a whole screen
    uint32_t index;       ///< of the screen
    uint32_t shareAudio;
    uint32_t shareStrategy;
    uint32_t isAppShare;
    uint64_t timeStamp;  ///< the start time of the share that this one continues, or 0
};

struct SRTCCameraShareParam {
    uint32_t shareStrategy;
    uint32_t shareAudio;
    char cameraName[256];
    char cameraPath[1024];
};
static_assert(sizeof(SRTCCameraShareParam) == 1288);

struct SRTCWbShareParam {
    uint32_t width;
    uint32_t height;
    uint64_t timeStamp;
};
static_assert(sizeof(SRTCWbShareParam) == 16);

struct SRTCCastShareParam {
    char text[64];
    uint32_t cameraCastType;
    uint32_t shareAudio;
    uint32_t width;
    uint32_t height;
    uint32_t frameRate;
    uint32_t captureType;
    uint32_t cameraDeviceType;
};
static_assert(sizeof(SRTCCastShareParam) == 92);

struct SRTCDisplayInfo {
    int32_t id;
    char name[256];
    int32_t rotation;
    int32_t width;
    int32_t height;
    int32_t densityDPI;
    int32_t foldState;
};
static_assert(sizeof(SRTCDisplayInfo) == 280);

struct SRTCPrepareDataShareParam {
    uint32_t bShareAudio;
    uint32_t bQualityFirst;
    int32_t pickerStyle;
    uint32_t bSelectDisplay;
    uintptr_t windowId;
    char windowName[256];
    SRTCDisplayInfo displayInfo;
    uint32_t bUseSurfaceMode;
    const uint32_t* values;
    uint32_t valueCount;
};

/// A participant's annotation, which has a layer of its own.
struct SRTCIndAnnoParam {
    uint32_t width;
    uint32_t height;
    uint32_t ppix;
    uint32_t ppiy;
    bool isSelf;
    char userId[64];
};
static_assert(sizeof(SRTCIndAnnoParam) == 84);

struct SRTCAnnoName {
    uint64_t userNo;
    char name[256];
};
static_assert(sizeof(SRTCAnnoName) == 264);

/// How a received share lies in its window.
struct SRTCViewDataInfo {
    uint32_t values[7];
};

struct SRTCAuxStreamStats {
    uint64_t userNo;
    uint32_t isRecvShare;
    uint32_t width;
    uint32_t height;
    uint32_t frameRate;
    uint64_t byteRate;
    uint32_t codecVersion;
    uint32_t reserved1;
    float packetLoss;
    uint32_t delay;
    uint32_t jitter;
};
static_assert(sizeof(SRTCAuxStreamStats) == 56);

/// A call of one of the auxiliary stream's numbered functions (aux_calls.h), with the data that belongs to
/// it.
struct AuxNativeSdkCallRecord {
    uint32_t functionId;
    uint32_t param1;
    uint32_t param2;
    uint32_t param3;
    uint64_t param4;
    const void* data;
    uint32_t dataLength;
};

/// A message from the auxiliary stream. The data comes from malloc. The receiver frees it.
struct AuxNativeSdkMsg {
    uint32_t type;
    uint32_t param1;
    uint32_t param2;
    void* data;
    uint32_t dataLength;
};

/// Gets pictures of shared content for the local recording, in the form that the data conference uses, too.
/// Called on a thread of the engine.
using SRTCRecordCallback = void (*)(uint32_t componentId, const tagOkoRecordBitmap* bitmap);

/// A participant's request to another participant, or the answer to one.
enum SRTCRemoteControlAction : uint32_t {
    SRTC_RC_GRANT = 0,
    SRTC_RC_REQUEST = 1,
    SRTC_RC_REJECT = 2,
    SRTC_RC_RELEASE = 3,
    SRTC_RC_REVOKE = 4,
    SRTC_RC_REFUSE = 5,  ///< another participant already controls the screen
};

// ---- Events ----

enum tagSRTCAuxStatus : uint32_t {
    SRTC_AUX_OWN_START = 0,  ///< the answer to the user's own request
    SRTC_AUX_LIST = 3,       ///< the list of participants who share has changed
};

struct tagSRTCAuxInfoItem {
    uint32_t kind;  ///< 0: the stream is being sent; all other values: it has stopped
    uint32_t value1;
    uint32_t value2;
    uint32_t value3;
    uint32_t width;
    uint32_t height;
    uint32_t value4;
    char userId[68];
    uint64_t userNo;
    uint32_t shareMode;
    uint32_t shareType;
    uint64_t timeStamp;
};
static_assert(sizeof(tagSRTCAuxInfoItem) == 120);

struct tagSRTCAuxInfo {
    uint32_t size;
    const tagSRTCAuxInfoItem* items;
    uint32_t isAll;
};

enum tagSRTCAnnoStatus : uint32_t {
    SRTC_ANNO_OWN_START = 0,  ///< this and the next one answer the user's own requests
    SRTC_ANNO_OWN_STOP = 1,
    SRTC_ANNO_STARTED = 2,
    SRTC_ANNO_STOPPED = 3,
};

struct tagSRTCAnnoInfoItem {
    tagSRTCAnnoStatus status;
    uint32_t errorCode;
    uint32_t width;
    uint32_t height;
    uint32_t ppix;
    uint32_t ppiy;
    uint64_t userNo;
    char userId[68];
};
static_assert(sizeof(tagSRTCAnnoInfoItem) == 104);

struct tagSRTCAnnoInfo {
    uint32_t size;
    const tagSRTCAnnoInfoItem* items;
};

enum tagSRTCWbStatus : uint32_t {
    SRTC_WB_OWN_START = 0,  ///< this and the next one answer the user's own requests
    SRTC_WB_OWN_STOP = 1,
    SRTC_WB_STARTED = 2,
    SRTC_WB_STOPPED = 3,
};

struct tagSRTCWbInfo {
    uint32_t errorCode;
    uint32_t width;
    uint32_t height;
    char userId[68];
    uint64_t userNo;
    uint64_t timeStamp;
};
static_assert(sizeof(tagSRTCWbInfo) == 96);

enum tagSRTCRcAction : uint32_t {
    SRTC_RC_NOTIFY_ADD = 0,
    SRTC_RC_NOTIFY_REQUEST = 1,
    SRTC_RC_NOTIFY_REJECT = 2,
    SRTC_RC_NOTIFY_DELETE = 3,
};

struct tagSRTCRcInfo {
    uint32_t errorCode;
    char userId[68];
};

}  // namespace sorvik::nmx
