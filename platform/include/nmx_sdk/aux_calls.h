#pragma once

#include <cstdint>

// Functions of the engine's auxiliary stream, which are called by number, and the data that belongs to each
// number. "User number" is the engine's number of the participant whose share is meant. "Filled in" means
// that the engine writes the data before the call returns.

namespace sorvik::nmx {

/// The comment names what the call takes: parameters, data, or nothing.
enum AuxNativeSdkFunc : uint32_t {
    // ---- The user's own share ----
    AUX_NATIVE_SDK_FUNC_STOP_SHARE = 9,
    AUX_NATIVE_SDK_FUNC_SET_SHARE_STRATEGY = 10,       ///< data: a word
    AUX_NATIVE_SDK_FUNC_SET_FRAME_RATE = 11,           ///< param1
    AUX_NATIVE_SDK_FUNC_PREPARE_SCREEN_SHARE = 21,     ///< AuxScreenShare
    AUX_NATIVE_SDK_FUNC_START_MULTI_SHARE_MEDIA = 22,  ///< where several participants may share at a time
    AUX_NATIVE_SDK_FUNC_START_SHARE_MEDIA = 23,        ///< where only one participant may share
    AUX_NATIVE_SDK_FUNC_PREPARE_CAMERA_SHARE = 24,     ///< AuxCameraShare
    /// There are so many participants that H.264 has to save bandwidth.
    AUX_NATIVE_SDK_FUNC_MANY_PARTICIPANTS = 40,
    AUX_NATIVE_SDK_FUNC_SET_SUPPORT_MULTI_SHARE = 41,  ///< data: a word
    AUX_NATIVE_SDK_FUNC_CAMERA_SHARE_DEVICE = 43,      ///< tagOkoShareCamera, filled in
    AUX_NATIVE_SDK_FUNC_SET_DATA_GUARD_AUDIO = 45,     ///< param1
    AUX_NATIVE_SDK_FUNC_SET_APP_SHARE_HWND = 58,       ///< AuxAppWindow
    AUX_NATIVE_SDK_FUNC_FORBID_SCREEN_SHOTS = 57,      ///< param1
    AUX_NATIVE_SDK_FUNC_PAUSE_CURSOR_CAPTURE = 61,     ///< param1

    // ---- What others share ----
    AUX_NATIVE_SDK_FUNC_GET_VIEW_FACTOR = 12,         ///< AuxViewFactor
    AUX_NATIVE_SDK_FUNC_FLUSH_SCREEN_DATA = 27,       ///< param4: user number
    AUX_NATIVE_SDK_FUNC_ATTACH_HWND = 42,             ///< AuxAttachWindow
    AUX_NATIVE_SDK_FUNC_SKIP_FRAME_CHECK = 44,        ///< data: user number
    AUX_NATIVE_SDK_FUNC_SET_DATA_DOT_FREQUENCY = 59,  ///< param1; data: user number
    AUX_NATIVE_SDK_FUNC_SET_SUPER_RESOLUTION = 60,    ///< param1; data: user number
    AUX_NATIVE_SDK_FUNC_SET_MAX_RECV_BANDWIDTH = 62,  ///< param1; param2: not 0 when a conference is left
    AUX_NATIVE_SDK_FUNC_SET_VIEW_ASPECT_RATIO = 63,   ///< param1; data: user number
    AUX_NATIVE_SDK_FUNC_REFRESH_RECORD_LAYOUT = 54,

    // ---- Annotation ----
    AUX_NATIVE_SDK_FUNC_SET_TRANSPARENT_WND = 2,  ///< AuxTransparentWindow
    AUX_NATIVE_SDK_FUNC_IS_EXIST_ANNO = 3,        ///< param4: user number; data, filled in: a word
    AUX_NATIVE_SDK_FUNC_HIT_TEST_RECT = 4,        ///< AuxHitTest
    AUX_NATIVE_SDK_FUNC_HIT_TEST_LINE = 5,        ///< AuxHitTest
    AUX_NATIVE_SDK_FUNC_ERASE_ANNO = 6,           ///< AuxEraseAnno
    AUX_NATIVE_SDK_FUNC_SAVE_PICTURE = 7,         ///< param4: user number; data: the path as a text
    AUX_NATIVE_SDK_FUNC_CLEAR_ANNO = 8,           ///< param4: user number
    AUX_NATIVE_SDK_FUNC_STOP_ANNO = 13,           ///< param4: user number
    AUX_NATIVE_SDK_FUNC_START_ANNO = 15,          ///< AuxStartAnno
    AUX_NATIVE_SDK_FUNC_ANNO_FOLLOW_PPT = 16,     ///< param1
    AUX_NATIVE_SDK_FUNC_PAINT_ANNO = 26,
    AUX_NATIVE_SDK_FUNC_SET_SHOW_ANNOTATOR_NAME = 37,    ///< param1
    AUX_NATIVE_SDK_FUNC_IS_SHOW_ANNOTATOR_NAME = 38,     ///< data, filled in: a word
    AUX_NATIVE_SDK_FUNC_SAVE_ANNO_PICTURE = 39,          ///< data: the application's watermark record
    AUX_NATIVE_SDK_FUNC_SET_ANNO_WINDOW_ATTRIBUTE = 51,  ///< AuxAnnoWindowAttribute

    // ---- Pages and whiteboard ----
    AUX_NATIVE_SDK_FUNC_NEW_PAGE = 17,  ///< AuxPage, also for the next three
    AUX_NATIVE_SDK_FUNC_DELETE_PAGE = 18,
    AUX_NATIVE_SDK_FUNC_SET_CURRENT_PAGE = 19,
    AUX_NATIVE_SDK_FUNC_GET_CURRENT_PAGE = 20,
    AUX_NATIVE_SDK_FUNC_SET_BG_COLOR = 28,       ///< AuxBgColor
    AUX_NATIVE_SDK_FUNC_SET_PAGE_BG_COLOR = 29,  ///< data: five words, as the application gives them
    AUX_NATIVE_SDK_FUNC_SET_ZOOM = 30,           ///< data: six words, as the application gives them
    AUX_NATIVE_SDK_FUNC_SET_CANVAS_SIZE = 31,    ///< AuxCanvasSize
    AUX_NATIVE_SDK_FUNC_SET_ORIGIN = 32,         ///< data: two words
    AUX_NATIVE_SDK_FUNC_GET_PAGE_INFO = 33,      ///< AuxPageInfo
    AUX_NATIVE_SDK_FUNC_LOCK_SURFACE = 34,       ///< AuxSurface
    AUX_NATIVE_SDK_FUNC_UNLOCK_SURFACE = 35,
    AUX_NATIVE_SDK_FUNC_GET_SURFACE = 36,     ///< AuxSurface
    AUX_NATIVE_SDK_FUNC_START_WB_MEDIA = 46,  ///< AuxWbMedia
    AUX_NATIVE_SDK_FUNC_STOP_WB_MEDIA = 52,
    AUX_NATIVE_SDK_FUNC_RECV_WB = 55,   ///< the user begins to see another participant's whiteboard
    AUX_NATIVE_SDK_FUNC_WATCH_WB = 56,  ///< param1: whether the user watches a whiteboard

    // ---- Everything else ----
    AUX_NATIVE_SDK_FUNC_SET_CONF_DATA_CALLBACK = 47,  ///< a conference handle and a function
    AUX_NATIVE_SDK_FUNC_SET_DATA_CALLBACK = 48,       ///< data: a function
    AUX_NATIVE_SDK_FUNC_SET_AS_PARAM = 49,            ///< tagOkoAsParam
    AUX_NATIVE_SDK_FUNC_INPUT_WND_MSG = 50,           ///< AuxInput
    AUX_NATIVE_SDK_FUNC_REMOTE_CTRL = 53,             ///< AuxRemoteControlRecord
};

struct AuxScreenShare {
    uintptr_t shareHwnd;  ///< 0: a whole screen
    uint32_t isPrimaryMonitor;
    uint32_t shareAudio;
    uint32_t shareStrategy;
    uint32_t index;
};
struct AuxCameraShare {
    uint32_t index;
    uint32_t shareStrategy;
    char cameraName[256];
    char cameraPath[1024];
};
/// A window that is added to the shared windows, or removed from them.
struct AuxAppWindow {
    uintptr_t hwnd;
    uint32_t isAdd;
    uint32_t index;
};

struct AuxViewFactor {
    float viewFactor;  ///< filled in
    uint64_t userNo;
};
struct AuxAttachWindow {
    uintptr_t hwnd;
    uint64_t userNo;
    uint32_t renderMode;
};
struct AuxTransparentWindow {
    uintptr_t hwnd;
    uint32_t transparent;
};

/// `shape` points to a line or a rectangle of four words, followed by the mode. The ids of the strokes that
/// were hit belong to the engine, and live until the next hit test.
struct AuxHitTest {
    uint64_t userNo;
    const void* shape;
    const uint32_t** annoIds;
    uint32_t* count;
};
struct AuxEraseAnno {
    uint64_t userNo;
    const uint32_t* annoIds;
    uint32_t count;
};
struct AuxStartAnno {
    uint32_t reserved1[3];
    uint32_t width;
    uint32_t height;
    uint32_t reserved2;
    uint32_t ppix;
    uint32_t ppiy;
    uint64_t userNo;  ///< the participant who annotates
};
struct AuxAnnoWindowAttribute {
    uint64_t userNo;
    uint32_t attribute;
    uint32_t value;
};

struct AuxPage {
    uint64_t userNo;
    uint32_t ciid;  ///< the component of the data conference that the document belongs to
    uint32_t docId;
    uint32_t pageId;
    int32_t width;
    int32_t height;
    uint32_t sync;          ///< 1: for all participants
    uint32_t* foundPageId;  ///< filled in: the new page, or the current one
};
struct AuxBgColor {
    uint32_t ciid;
    uint32_t color;
    uint32_t reserved1[3];
};
struct AuxCanvasSize {
    int32_t width;
    int32_t height;
    uint32_t reserved1;
    uint32_t isReceived;  ///< the whiteboard of another participant
};
/// Addresses to which the engine writes each value.
struct AuxPageInfo {
    uint32_t* reserved1;
    int32_t* width;
    int32_t* height;
    int32_t* orgX;
    int32_t* orgY;
    float* zoomPercent;
};
/// Addresses to which the engine writes the whiteboard's picture and its size. The picture belongs to the
/// engine.
struct AuxSurface {
    uint32_t* width;
    uint32_t* height;
    void** surface;
};
struct AuxWbMedia {
    uint32_t width;
    uint32_t height;
    uint64_t userNo;  ///< the participant who shares it
};

/// What the user does in the window of a screen that the user controls.
struct AuxInput {
    uint64_t controlledUserNo;
    uint32_t message;
    uintptr_t wParam;
    intptr_t lParam;
    void* data;
    uint32_t length;
};
/// Tells which participant begins or stops to control whose screen. The engine's notices contain this record,
/// too.
struct AuxRemoteControlRecord {
    enum Action : uint32_t { kDelete = 0, kAdd = 1, kRequest = 3, kReject = 4 };

    uint64_t controllerUserNo = 0;
    uint64_t controlledUserNo = 0;
    Action action = kDelete;
    uint32_t result = 0;
};

}  // namespace sorvik::nmx
