#pragma once

#include <cstdint>

#include "oko_conf_sdk/conf.h"

// Sharing a screen, a window or a camera, watching what others share, and remote control. A window handle has
// the size of a pointer.

struct tagOkoDisplayInfo {
    uint32_t id;
    char name[256];
    int32_t rotation;
    int32_t width;
    int32_t height;
    int32_t densityDPI;
    int32_t foldState;
};
static_assert(sizeof(tagOkoDisplayInfo) == 280);

struct tagOkoPrepareDataShareInfo {
    uint32_t bShareAudio;
    uint32_t bQualityFirst;
    int32_t pickerStyle;
    uint32_t bSelectDisplay;
    uintptr_t windowId;
    char windowName[512];
    tagOkoDisplayInfo displayInfo;
    uint32_t bUseSurfaceMode;
    const uint32_t* values;
    uint32_t valueCount;
};

struct tagOkoShareCamera {
    char name[256];
    char path[1024];
};
static_assert(sizeof(tagOkoShareCamera) == 1280);

/// `title` belongs to the library and is valid until the next list is requested.
struct tagOkoAppWndInfo {
    uintptr_t hwnd;
    const char* title;
    uint32_t reserved1;
};

/// The value of AS_PARAM_QOS.
struct tagOkoShareQos {
    uint32_t width;
    uint32_t height;
    uint32_t frameRate;
    uint32_t reserved1;
    uint64_t byteRate;
    uint32_t codecVersion;
    uint32_t qosValue1;
    float pktLoss;
    uint32_t rtt;
    uint32_t qosValue2;
    uint32_t reserved2;
};
static_assert(sizeof(tagOkoShareQos) == 48);

/// Ids for oko_conf_as_setparam and oko_conf_as_getparam. The comment names the value's type if it is not one
/// 32-bit word.
enum : uint32_t {
    AS_PARAM_RENDER_VIEW_SIZE = 6,  ///< two words
    AS_PARAM_CAPTURE_TYPE = 9,
    AS_PARAM_VIEW_FACTOR = 10,  ///< double, read only
    AS_PARAM_REMOTE_PPI = 19,   ///< two 16-bit values, read only
    AS_PARAM_CONF_MODE = 27,
    AS_PARAM_SHARE_PROGRAM_TYPE = 31,
    AS_PARAM_DATA_CODEC = 32,
    AS_PARAM_CODEC_PARAM = 33,  ///< six words
    AS_PARAM_PAINT_PROP = 34,   ///< a word (read: a float) and two 16-bit offsets
    AS_PARAM_QOS = 35,          ///< tagOkoShareQos, read only
    AS_PARAM_BG_COLOR = 36,     ///< three words
    AS_PARAM_SHARE_STRATEGY = 37,
    AS_PARAM_DYNAMIC_ANNO_BG = 38,
    AS_PARAM_SHARE_AUDIO = 39,
    AS_PARAM_CAMERA_CAST_TYPE = 44,
    AS_PARAM_REPORT_SHARE_CONTENT = 48,
    AS_PARAM_FILTER_KEYFRAME_REQ = 49,
    AS_PARAM_ANNOTATOR_DYNAMIC_BG = 50,
    AS_PARAM_ANNO_FOLLOW_PPT = 51,
    AS_PARAM_CAMERA_DEVICE_TYPE = 53,
    AS_PARAM_FORBIDDEN_SCREEN_SHOT = 57,
    AS_PARAM_PAUSE_CURSOR_CAPTURE = 64,
    AS_PARAM_VIEW_ASPECT_RATIO = 65,
    AS_PARAM_RENDER_SCALE_OFFSET = 66,  ///< two floats and two 16-bit offsets, read only
    AS_PARAM_RENDER_FRAME_MODE = 67,
    AS_PARAM_CONF_RUNNING_MODE = 68,
    AS_PARAM_REFRESH = 69,  ///< no value
};

struct tagOkoAsParam {
    uint32_t id;
    uint32_t size;
    void* value;
};

int oko_conf_as_setparam(uint32_t confHandle, const tagOkoAsParam& param);
int oko_conf_as_getparam(uint32_t confHandle, const tagOkoAsParam& param);

// Sending.

[[nodiscard]] int oko_conf_prepare_data_share_info(uint32_t confHandle,
                                                   const tagOkoPrepareDataShareInfo& info);
[[nodiscard]] int oko_conf_release_prepared_data_share_info(uint32_t confHandle);
[[nodiscard]] int oko_conf_update_display_info(uint32_t confHandle, const tagOkoDisplayInfo& info);
[[nodiscard]] int oko_conf_as_set_sharetype(uint32_t confHandle, uint32_t shareType);
[[nodiscard]] int oko_conf_as_set_sharing_display(uint32_t confHandle, uint32_t index);
[[nodiscard]] int oko_conf_as_setsharingapp(uint32_t confHandle, uintptr_t hwnd, uint32_t flag);
[[nodiscard]] int oko_conf_as_set_sharing_camera(uint32_t confHandle, const tagOkoShareCamera& camera);
[[nodiscard]] int oko_conf_as_get_sharing_camera(uint32_t confHandle, tagOkoShareCamera* camera);
/// `count` says how many windows fit into `windows`, and returns how many there are.
[[nodiscard]] int oko_conf_as_getapplist(uint32_t confHandle, tagOkoAppWndInfo* windows, uint32_t* count);
[[nodiscard]] int oko_conf_set_skip_privacy_window(uint32_t confHandle, const uintptr_t* windows,
                                                   uint32_t count);
[[nodiscard]] int oko_conf_as_start(uint32_t confHandle);
[[nodiscard]] int oko_conf_as_start_new(uint32_t confHandle);
[[nodiscard]] int oko_conf_as_stop(uint32_t confHandle);
[[nodiscard]] int oko_conf_as_resolution_changed(uint32_t confHandle, uint32_t width, uint32_t height,
                                                 uint32_t bitsPerPixel);
[[nodiscard]] int oko_conf_as_flush_screendata(uint32_t confHandle);
[[nodiscard]] int oko_conf_as_set_data_dot_frequence(uint32_t confHandle, uint32_t frequency);
[[nodiscard]] int oko_conf_as_set_capture_trace(uint32_t confHandle, uint32_t enable);
[[nodiscard]] int oko_conf_set_encoder_method(uint32_t confHandle, uint32_t method);
[[nodiscard]] int oko_conf_set_share_role(uint32_t confHandle, uint32_t role);
[[nodiscard]] int oko_conf_set_frame_rate(uint32_t confHandle, uint32_t frameRate);
/// May also be called while there is no conference, with 0 as the handle.
int oko_conf_set_surfaceview_handle(uint32_t confHandle, uintptr_t surface);
/// Makes a separate view for what another device casts.
int oko_conf_as_view_create(uint32_t confHandle, uint32_t width, uint32_t height, uint32_t bitsPerPixel);
[[nodiscard]] int oko_conf_as_view_updata_data_ex(uint32_t confHandle, uint32_t value1, uint32_t value2,
                                                  uint32_t value3, uint32_t value4, uint32_t value5,
                                                  uint32_t value6);

// Receiving.

/// Channels of a share that a window can show.
inline constexpr uint32_t kShareViewChannel = 5;

[[nodiscard]] int oko_conf_as_attach(uint32_t confHandle, uint32_t channel, uintptr_t hwnd,
                                     uint32_t renderMode);
[[nodiscard]] int oko_conf_as_detach(uint32_t confHandle, uint32_t channel);
/// What the user does in the window of a screen that the user controls.
[[nodiscard]] int oko_conf_as_inputwndmsg(uint32_t confHandle, uint32_t message, uintptr_t wParam,
                                          intptr_t lParam, void* data, uint32_t length);
[[nodiscard]] int oko_conf_as_set_transparentwindow(uint32_t confHandle, uintptr_t hwnd, uint32_t flag);
/// Saves the received picture together with its annotations.
[[nodiscard]] int oko_conf_as_save(uint32_t confHandle, const char* path);

// Remote control.

inline constexpr uint32_t kPrivilegeControl = 1;

[[nodiscard]] int oko_conf_as_request_privilege(uint32_t confHandle, uint32_t privilege);
/// `action`: 0 release, 1 grant, 4 reject.
[[nodiscard]] int oko_conf_as_set_privilege(uint32_t confHandle, uint32_t userId, uint32_t privilege,
                                            uint32_t action);
