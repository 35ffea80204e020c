#pragma once

#include <cstdint>

// The data conference: screens, windows, cameras, whiteboards and annotation for all participants. Requests
// return 0 for success and may come from any thread. Their records and texts stay with the caller. Callbacks
// come on a thread of this library, never during a request.

/// The library's parts. All three are loaded together.
enum : uint32_t {
    CONF_COMPONENT_BASE = 1,
    CONF_COMPONENT_AS = 2,    ///< sharing a screen, a window or a camera
    CONF_COMPONENT_WB = 512,  ///< documents and the whiteboard
    CONF_COMPONENT_ALL = CONF_COMPONENT_BASE | CONF_COMPONENT_AS | CONF_COMPONENT_WB,
};

/// Events of the conference and of its components (events.h). `data` is valid during the call; messages.h
/// says what it points to.
using DataConfDataCallback = void (*)(uint32_t confHandle, uint32_t msgId, uint32_t param1, uint32_t param2,
                                      void* data, uint32_t length);

/// The same messages, for an application that wants to receive them itself.
using DataConfAppCallback = void (*)(unsigned int confHandle, int msgId, unsigned int param1,
                                     unsigned long param2, void* data, int length);

struct tagOkoConfInitInfo {
    uint32_t version;  ///< 1
    uint32_t flag;
    uint8_t logLevel[3];
    char logPath[256];
    char tempPath[256];
    uint32_t initValue1;
    uint32_t initValue2;
    uint32_t initValue3;
    uint8_t initValue4;
    char reserved1[131];
};
static_assert(sizeof(tagOkoConfInitInfo) == 668);

struct DataConfNewInfo {
    uint32_t confId;
    uint32_t userId;
    uint32_t confType;    ///< 1 or 8
    uint32_t capability;  ///< 0x4000000: other participants can control its screen
    char confText2[32];
    char confText4[256];
    char confText5[16];
    char confText7[64];
    char confText10[128];
    char bestAddr[128];
    char msAddr[128];
    char confText3[32];
    char confText8[128];
    const char* userInfo;     ///< XML; may be null
    uint16_t userInfoLength;  ///< including the terminating zero
    uint32_t cascadeIdHigh;
    uint32_t cascadeIdLow;
    uint32_t confCtrlHandle;
    uint32_t isVideoWithoutEngine;
    uint32_t isNmxConf;
    uint32_t threadNum;
    uint32_t customThreadType;
    uint32_t boolShowAnnotatorName;
    uint32_t dataConfParam3;
    uint32_t boolAnnotatorDynamicBackground;
    uint32_t disable_D3D9_render;
    uint32_t disable_increase_share_frame_rate;
    char server_port_1[32];
    char server_port_2[32];
    char server_udp_port[32];
    char server_tcp_port[32];
    uint32_t mediaTransMode;
    char sbcdomian[128];
    uint32_t isSpecialDevice;
    uint32_t specialDeviceLevel;
    uint32_t enableH264Hardware;
    uint32_t enableMagnification;
    uint32_t collaborateShare;
    uint32_t enableCollaborateShare;
    uint32_t clientType;
};

/// What the data conference needs to know of the media engine's room.
struct DataConfSessionInfo {
    uint32_t channelId;
    uint32_t sessionId;
    uint64_t userNo;
    char serverAddr[128];
    char udpPort[32];
    char tcpPort[32];
};
static_assert(sizeof(DataConfSessionInfo) == 208);

struct tagOkoCpuLevelResult {
    uint32_t level;
    uint32_t reserved1[2];
};

/// Reports which server address was chosen, or that none answered. `type`: 2 success, 3 time-out, 4 failure.
/// `address` may be null.
using OkoConfPingCallback = void (*)(uint32_t pingId, const char* address, uint8_t type, uint32_t reserved1,
                                     uint32_t reserved2, uint32_t value);

/// Shared content as a picture, valid during the call.
struct tagOkoRecordBitmap {
    uint32_t hasPicture;
    const void* data;
    uint32_t width;
    uint32_t height;  ///< even
    uint32_t format;  ///< 0 BGRA, 1 RGBA, 2 I420 with its planes one after another
    uint64_t userNo;  ///< the participant who shares
};
using OkoConfRecordCallback = void (*)(uint32_t componentId, const tagOkoRecordBitmap* bitmap);

// The library.

[[nodiscard]] int oko_conf_init(uint32_t version, const tagOkoConfInitInfo& info);
/// After this function has returned, no callback comes.
[[nodiscard]] int oko_conf_uninit();
[[nodiscard]] int oko_conf_set_log_path(const char* path);
/// `addresses` are `count` texts of 128 bytes each. The callback gets the id that is written to `pingId`.
[[nodiscard]] int oko_conf_ping_request(const char (*addresses)[128], uint32_t count,
                                        OkoConfPingCallback callback, uint32_t timeoutMs, uint32_t* pingId,
                                        uint32_t reserved, uint32_t hasProxy, uint32_t isWaitMode);

// One conference, in the order of the calls.

int oko_conf_set_local_ip(const char* localIp);
[[nodiscard]] int oko_conf_new(DataConfDataCallback callback, const DataConfNewInfo& info, uint32_t option,
                               uint32_t* confHandle);
[[nodiscard]] int oko_conf_reg_component_callback(uint32_t confHandle, uint32_t componentId,
                                                  DataConfDataCallback callback);
/// Null removes the callback.
[[nodiscard]] int oko_conf_set_data_callback(uint32_t confHandle, DataConfAppCallback callback);
/// Null removes the callback.
[[nodiscard]] int oko_conf_reg_record_callback(uint32_t confHandle, uint32_t componentId,
                                               OkoConfRecordCallback callback);
/// The outcome comes as CONF_MSG_ON_CONFERENCE_JOIN.
[[nodiscard]] int oko_conf_join(uint32_t confHandle);
[[nodiscard]] int oko_conf_load_component(uint32_t confHandle, uint32_t componentIds);
int oko_conf_init_session(uint32_t confHandle, const DataConfSessionInfo& session);
[[nodiscard]] int oko_conf_heart(uint32_t confHandle);
int oko_conf_leave(uint32_t confHandle);
[[nodiscard]] int oko_conf_release(uint32_t confHandle);

// While the conference runs.

/// Asks for the right to share (1) or gives it back (0). `tokenType` has the values of COMPT_TOKEN_MSG, which
/// brings the answer.
[[nodiscard]] int oko_conf_operate_token(uint32_t confHandle, uint32_t userId, uint8_t operType,
                                         uint32_t tokenType, uint32_t reserved1, uint32_t reserved2);
int oko_conf_update_param(uint32_t confHandle, const char* key, const char* value, uint32_t valueLength);
int oko_conf_mediatrans_mode_notify(uint32_t confHandle, uint32_t mode);
[[nodiscard]] int oko_conf_set_max_recv_band_width(uint32_t confHandle, uint32_t bandwidth);
[[nodiscard]] int oko_conf_adjust_cpu_level(uint32_t confHandle, uint32_t level,
                                            tagOkoCpuLevelResult* result);
