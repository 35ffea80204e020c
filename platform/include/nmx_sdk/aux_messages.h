#pragma once

#include <cstdint>

// What the engine reports about its auxiliary stream through onAuxNativeSdkMsg.

namespace sorvik::nmx {

/// Every message in use: number and name.
#define NMX_AUX_MESSAGES(X)                                         \
    X(1, AUX_NATIVE_SDK_MSG_JOIN)                                   \
    X(2, AUX_NATIVE_SDK_MSG_SCREEN_DATA)                            \
    X(3, AUX_NATIVE_SDK_MSG_SCREEN_SIZE)                            \
    X(4, AUX_NMX_SDK_MSG_UPDATE_SHARE_DATA)                         \
    X(5, AUX_NATIVE_SDK_MSG_TRACK_LOG)                              \
    X(6, AUX_NATIVE_SDK_MSG_START_SHARE_RESULT)                     \
    X(7, AUX_NATIVE_SDK_MSG_SCREEN_RENDER_FAIL)                     \
    X(8, AUX_NATIVE_SDK_MSG_OUT_OF_MEMORY)                          \
    X(9, AUX_NATIVE_SDK_MSG_MONITOR_REMOVED)                        \
    X(10, AUX_NATIVE_SDK_MSG_ANNO_DYNAMIC_BG_CAP)                   \
    X(11, AUX_NATIVE_SDK_MSG_LOCAL_RECORD_STATE)                    \
    X(12, AUX_NATIVE_SDK_MSG_SHARE_CODEC_TYPE)                      \
    X(13, AUX_NATIVE_SDK_MSG_START_SHARE_FAILED)                    \
    X(14, AUX_NATIVE_SDK_MSG_SHARE_INIT_FAIL)                       \
    X(15, AUX_NATIVE_SDK_MSG_SECOND_MONITOR_DISCONNECT)             \
    X(16, AUX_NATIVE_SDK_MSG_STOP_ANNO_NOTIFY)                      \
    X(17, AUX_NATIVE_SDK_MSG_RECV_FIRST_KEY_FRAME_NOTIFY)           \
    X(18, AUX_NATIVE_SDK_MSG_DOWN_STREAM_READY)                     \
    X(19, AUX_NATIVE_SDK_MSG_ANNO_ADD_NAME_DISPLAY)                 \
    X(20, AUX_NATIVE_SDK_MSG_START_SHARE_FAILED_DOTDATA)            \
    X(21, AUX_NATIVE_SDK_MSG_CAPTURE_TYPE)                          \
    X(24, AUX_NATIVE_SDK_MSG_LOAD_WINDOW)                           \
    X(25, AUX_NATIVE_SDK_MSG_WATCH_USER_START_SHARE)                \
    X(26, AUX_NATIVE_SDK_MSG_WATCH_USER_RECEIVE_SHARE)              \
    X(27, AUX_NATIVE_SDK_MSG_APP_SHARING_STATE)                     \
    X(28, AUX_NATIVE_SDK_MSG_SHARE_CAPTURE_TYPE_SWITCH)             \
    X(29, AUX_NATIVE_SDK_MSG_SHARE_SCREEN_LOCK)                     \
    X(30, AUX_NATIVE_SDK_MSG_CALCEL_WATCH_USER_RECEIVE_SHARE)       \
    X(31, AUX_NATIVE_SDK_MSG_NMX_COMMON_TRACK)                      \
    X(33, AUX_NATIVE_SDK_MSG_ENABLE_SR_RESULT)                      \
    X(34, AUX_NATIVE_SDK_MSG_HIGH_LOSS_RATE)                        \
    X(36, AUX_NATIVE_SDK_MSG_STOP_SHARE_BY_REINIT_NOTIFY)           \
    X(37, AUX_NATIVE_SDK_MSG_RESTART_SHARE_BY_REINIT_NOTIFY)        \
    X(38, AUX_NATIVE_SDK_MSG_MAIN_THREAD_BLOCK_NOTIFY)              \
    X(39, AUX_NATIVE_SDK_MSG_SHARINGAPP_NOT_FOREGROUND)             \
    X(40, AUX_NATIVE_SDK_MSG_CAPTURE_FALLBACK)                      \
    X(50, AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY) \
    X(51, AUX_NATIVE_SDK_MSG_WHITEBOARD_DRAW_DATA_NOTIFY)           \
    X(70, AUX_NATIVE_SDK_MSG_REMOTE_CONTROL_DELETE_NOTIFY)

enum AuxNativeSdkMsgType : uint32_t {
#define NMX_AUX_MESSAGE_ID(id, name) name = id,
    NMX_AUX_MESSAGES(NMX_AUX_MESSAGE_ID)
#undef NMX_AUX_MESSAGE_ID
};

// What the messages carry. AUX_NATIVE_SDK_MSG_RECV_FIRST_KEY_FRAME_NOTIFY has the 64-bit user number of the
// participant who shares. Messages that are not named here have at most a code or a state in param1 or
// param2.

/// AUX_NATIVE_SDK_MSG_SCREEN_DATA.
struct AuxScreenDataChange {
    uint32_t value1;
    uint32_t value2;
};

/// AUX_NATIVE_SDK_MSG_JOIN.
struct AuxJoinInfo {
    uint32_t confHandle;  ///< of the auxiliary share
    uint32_t isSupportShareStrategy;
    uint32_t reserved1;
};

/// AUX_NATIVE_SDK_MSG_SCREEN_SIZE.
struct AuxScreenSize {
    int32_t width;
    int32_t height;
    uint64_t userNo;  ///< the participant who shares
};

/// AUX_NATIVE_SDK_MSG_STOP_ANNO_NOTIFY.
struct AuxAnnoStop {
    uint64_t reserved1[5];
    uint64_t userNo;  ///< the participant who annotated
};

/// The AUX_NATIVE_SDK_MSG_…WATCH_USER… messages.
struct AuxWatchedUser {
    uint64_t userNo;
    uint32_t watchType;
};

/// AUX_NATIVE_SDK_MSG_WHITEBOARD_START_SHARE_SUCCESS_NOTIFY.
struct WbBoardInfo {
    uint32_t reserved1;
    uint32_t docId;
    uint32_t pageId;
    char reserved2[336];
    uint32_t isNative;
};
static_assert(sizeof(WbBoardInfo) == 352);

/// AUX_NATIVE_SDK_MSG_NMX_COMMON_TRACK: a measurement for usage events. `data` is one of the following
/// records and comes from malloc. The receiver frees it, too.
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
/// The bit rate that a receiver allows its sender.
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
