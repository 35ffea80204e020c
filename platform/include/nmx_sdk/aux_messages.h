#pragma once

#include <cstdint>

// What the engine tells of its auxiliary stream through onAuxNativeSdkMsg: types, and the records that come
// with them. Numbers that are missing here mean nothing to anybody.

namespace sorvik::nmx {

/// With what comes along: param1, param2 or a record. Unless it is said, there is none.
enum AuxNativeSdkMsgType : uint32_t {
    AUX_NATIVE_SDK_MSG_JOIN = 1,         ///< AuxJoinInfo
    AUX_NATIVE_SDK_MSG_SCREEN_DATA = 2,  ///< two words
    AUX_NATIVE_SDK_MSG_SCREEN_SIZE = 3,  ///< AuxScreenSize
    AUX_NMX_SDK_MSG_UPDATE_SHARE_DATA = 4,
    AUX_NATIVE_SDK_MSG_TRACK_LOG = 5,  ///< a text; param1 is a number for it
    AUX_NATIVE_SDK_MSG_START_SHARE_RESULT = 6,
    AUX_NATIVE_SDK_MSG_SCREEN_RENDER_FAIL = 7,  ///< param1: 1 the renderer's own fault
    AUX_NATIVE_SDK_MSG_OUT_OF_MEMORY = 8,
    AUX_NATIVE_SDK_MSG_MONITOR_REMOVED = 9,
    AUX_NATIVE_SDK_MSG_ANNO_DYNAMIC_BG_CAP = 10,  ///< param1: the ability
    AUX_NATIVE_SDK_MSG_LOCAL_RECORD_STATE = 11,   ///< param1: not 0 without memory
    AUX_NATIVE_SDK_MSG_SHARE_CODEC_TYPE = 12,     ///< param2: the type
    AUX_NATIVE_SDK_MSG_START_SHARE_FAILED = 13,   ///< param2: why
    AUX_NATIVE_SDK_MSG_SHARE_INIT_FAIL = 14,      ///< param1: the module; param2: why
    AUX_NATIVE_SDK_MSG_SECOND_MONITOR_DISCONNECT = 15,
    AUX_NATIVE_SDK_MSG_STOP_ANNO_NOTIFY = 16,             ///< AuxAnnoStop
    AUX_NATIVE_SDK_MSG_RECV_FIRST_KEY_FRAME_NOTIFY = 17,  ///< param1, param2: the sharer's number
    AUX_NATIVE_SDK_MSG_DOWN_STREAM_READY = 18,
    AUX_NATIVE_SDK_MSG_ANNO_ADD_NAME_DISPLAY = 19,       ///< SRTCAnnoName; to be handed back with a name
    AUX_NATIVE_SDK_MSG_START_SHARE_FAILED_DOTDATA = 20,  ///< param2: why
    AUX_NATIVE_SDK_MSG_CAPTURE_TYPE = 21,                ///< param1: the type
    AUX_NATIVE_SDK_MSG_LOAD_WINDOW = 24,
    AUX_NATIVE_SDK_MSG_WATCH_USER_START_SHARE = 25,    ///< AuxWatchedUser
    AUX_NATIVE_SDK_MSG_WATCH_USER_RECEIVE_SHARE = 26,  ///< AuxWatchedUser
    AUX_NATIVE_SDK_MSG_APP_SHARING_STATE = 27,         ///< a word
    AUX_NATIVE_SDK_MSG_SHARE_CAPTURE_TYPE_SWITCH = 28,
    AUX_NATIVE_SDK_MSG_SHARE_SCREEN_LOCK = 29,
    AUX_NATIVE_SDK_MSG_CALCEL_WATCH_USER_RECEIVE_SHARE = 30,  ///< AuxWatchedUser
    AUX_NATIVE_SDK_MSG_NMX_COMMON_TRACK = 31,                 ///< AuxCommonTrack
    AUX_NATIVE_SDK_MSG_ENABLE_SR_RESULT = 33,                 ///< param1: whether super resolution is on
    AUX_NATIVE_SDK_MSG_HIGH_LOSS_RATE = 34,
    AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY = 36,
    AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY = 37,
    AUX_NATIVE_SDK_MSG_MAIN_THREAD_BLOCK_NOTIFY = 38,  ///< a text
    AUX_NATIVE_SDK_MSG_SHARINGAPP_NOT_FOREGROUND = 39,
    AUX_NATIVE_SDK_MSG_CAPTURE_FALLBACK = 40,
    AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY = 50,  ///< WbBoardInfo
    AUX_NATIVE_SDK_MSG_WHITEBOARD_DRAW_DATA_NOTIFY = 51,
    AUX_NATIVE_SDK_MSG_REMOTE_CONTROL_DELETE_NOTIFY = 70,
};

struct AuxJoinInfo {
    uint32_t confHandle;  ///< of the auxiliary share
    uint32_t isSupportShareStrategy;
    uint32_t reserved1;
};

struct AuxScreenSize {
    int32_t width;
    int32_t height;
    uint64_t userNo;  ///< who shares
};

struct AuxAnnoStop {
    uint64_t reserved1[5];
    uint64_t userNo;  ///< who has annotated
};

struct AuxWatchedUser {
    uint64_t userNo;
    uint32_t watchType;
};

struct WbBoardInfo {
    uint32_t reserved1;
    uint32_t docId;
    uint32_t pageId;
    char reserved2[336];
    uint32_t isNative;
};
static_assert(sizeof(WbBoardInfo) == 352);

/// A measurement for usage events. `data` is one of the following records and comes from malloc; the receiver
/// owns it too.
struct AuxCommonTrack {
    enum Kind : uint32_t { kIdrRequest = 0, kJitterBufferReinit = 1, kTmmbr = 2, kCpuControl = 3 };
    Kind kind;
    void* data;
};
struct AuxIdrRequest {
    uint32_t mediaType;
    uint32_t reason;
    uint32_t ssrc;
    uint32_t count;
};
struct AuxJitterBufferReinit {
    uint32_t reason;
    uint32_t ssrc;
    uint32_t mediaType;
};
/// How much a receiver allows its sender.
struct AuxTmmbr {
    uint16_t mediaType;
    uint32_t tmmbr;
    uint16_t state;
    uint16_t stateType;
    uint16_t lostRate;
    uint16_t curRecBitrate;
    uint16_t curSendBitrate;
    int16_t jitter;
    int16_t delay;
    uint32_t maxTmmbr;
};
struct AuxCpuControl {
    uint32_t operateResult;
    uint16_t level;
    uint32_t height;
};

}  // namespace sorvik::nmx
