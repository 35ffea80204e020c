#pragma once

#include <cstdint>

// What the library and the NMX engine tell each other when the engine starts, joins a room and leaves one. In
// both directions, texts and arrays are valid only during the call; the receiver copies what it needs later.

namespace sorvik::nmx {

struct SRTCInitParam {
    char deviceId[128];
    char appInfo[128];
    char path[512];
    bool flag;
};

struct SRTCLogParam {
    int32_t level;
    const char* folder;
};

/// What the user does in a room. The values from 4 on are for the rooms of interpreted languages.
enum SRTCRoleType : uint32_t {
    SRTC_ROLE_JOINER = 0,
    SRTC_ROLE_SPEAKER = 1,
    SRTC_ROLE_PLAYER = 2,  ///< receives only
    SRTC_ROLE_LANGUAGE_LISTENER = 4,
    /// An interpreter who also hears the room that the interpreter speaks into.
    SRTC_ROLE_LANGUAGE_SPEAKING_LISTENER = 5,
    SRTC_ROLE_LANGUAGE_SPEAKER = 6,
    SRTC_ROLE_LANGUAGE_INTERPRETER_LISTENING = 7,
    SRTC_ROLE_LANGUAGE_SILENT = 8,  ///< joined in advance; the interpreter will speak into this room later
    SRTC_ROLE_LANGUAGE_AUDIENCE = 9,
};

enum SRTCCloudVirtualBackgroundType : uint32_t {
    SRTC_CLOUD_VIRTUAL_BACKGROUND_ON = 0,
    SRTC_CLOUD_VIRTUAL_BACKGROUND_OFF = 1,
};

struct SRTCJoinParam {
    SRTCRoleType role;
    const char* userId;
    const char* userName;
    const char* joinText1;  ///< signature: a secret
    const char* joinText2;
    const char* mrcAddr;  ///< null: the engine finds the server by itself
    uint64_t joinNumber;
    const char* reserved1;  ///< empty
    const char* corpId;
    uint32_t mrcPort;
    uint32_t joinValue;
    const char* signature;  ///< a secret
    bool cmsEnableAdn;
    bool supportMultiStreamRTCP;
    char imageName[512];  ///< picture of the cloud's virtual background
    SRTCCloudVirtualBackgroundType cloudVirtualBackgroundType;
    bool enableCloudVirtualBackground;
    bool reserved2;
    bool reserved3;
    const char* requestSn;  ///< comes back in onMrcDetectJoinRoomFailed
};

struct SRTCAuxCodec {
    uint32_t cc;
    uint32_t cp;
    uint32_t cs;
};

/// What the two ends of the auxiliary stream have agreed on.
struct SRTCAuxSdpParam {
    static constexpr uint32_t kMaxCodecs = 4;

    uint32_t codecNum;
    SRTCAuxCodec codecs[kMaxCodecs];
    uint32_t mf;
    uint32_t mm;
    uint32_t st;
    uint32_t bt;
};

struct SRTCJoinSucParam {
    SRTCRoleType role;
    const char* userId;
    const char* mediaSrvAddr;
    const char* mediaSrvDomain;
    const char* mediaEipAddr;
    uint32_t mediaSrvUdpPort;
    uint32_t mediaSrvTcpPort;
    uint32_t mediaEipPort;
    uint32_t mediaEipTcpPort;
    uint32_t mediaAdnPort;
    uint32_t mediaAdnTcpPort;
    bool isSupportIce;
    const char* mrcAddr;
    bool mrcEnableAdn;
    bool isSupportAdn;
    bool finalEnableAdn;
    int32_t dnsResult;
    uint64_t userNo;
    uint32_t sid;
    uint32_t cid;
    uint32_t cryptoSuiteType;
    SRTCAuxSdpParam auxSdp;
    SRTCCloudVirtualBackgroundType cloudVirtualBackgroundType;
    bool negoFlag4;  ///< stands before negoFlag3, unlike in the library's record
    bool negoFlag3;
    uint32_t vbgOperate;
    uint32_t vbgResult;
    char vbgMessage[256];
};

enum SRTCLeaveReason : uint32_t {
    SRTC_LEAVE_BY_USER = 0,
    SRTC_LEAVE_TO_REJOIN = 11,  ///< the room is left to be joined again with a new signature
};

enum SRTCConnStateTypes : uint32_t {
    SRTC_CONN_DISCONNECTED = 0,
    SRTC_CONN_CONNECTING = 1,
    SRTC_CONN_CONNECTED = 2,
    SRTC_CONN_RECONNECTING = 3,
    SRTC_CONN_FAILED = 4,
};

enum SRTCConnChangeReason : uint32_t {
    SRTC_CONN_REASON_NONE = 0,
    SRTC_CONN_REASON_LOST = 5,
    SRTC_CONN_REASON_SIGNATURE_EXPIRED = 10,
};

/// The number and the id of one participant in the engine. The engine fills in the missing one.
struct SRTCUserNoInfo {
    uint64_t userNo;
    char userId[72];
};
static_assert(sizeof(SRTCUserNoInfo) == 80);

struct SRTCMediaNetParam {
    uint32_t isAdn;
};

struct SRTCUtPublicParam {
    char accessSubType[16];
    char text2[32];
    char access[16];
    char client[64];
};
static_assert(sizeof(SRTCUtPublicParam) == 128);

struct SRTCCpuAndPcInfo {
    uint32_t coreCount;
    uint32_t reserved1;
    uint32_t uiCpuFrequency;
    char cpuInfo[256];
    char pcInfo[256];
};
static_assert(sizeof(SRTCCpuAndPcInfo) == 524);

struct SRTCDeviceStatus {
    const char* type;  ///< "cpu_freezing"
    uint32_t value;
    const char* desc;
};

/// Functions that the media server performs for the client.
enum SRTCMediaCapType : uint32_t {
    SRTC_MEDIA_CAP_VIRTUAL_BACKGROUND = 0,
    SRTC_MEDIA_CAP_AI_NOISE_REDUCTION = 1,
    SRTC_MEDIA_CAP_PNR_NOISE_REDUCTION = 2,
};

struct SRTCMediaCapControl {
    SRTCMediaCapType type;
    uint32_t operate;  ///< 0 on, 1 off
    char path[512];
    char text[4096];
};
static_assert(sizeof(SRTCMediaCapControl) == 4616);

struct tagSRTCMediaCapControlResult {
    struct Entry {
        uint32_t operate;
        uint32_t result;
        char message[256];
    };
    Entry entries[3];  ///< by SRTCMediaCapType
};
static_assert(sizeof(tagSRTCMediaCapControlResult) == 3 * 264);

}  // namespace sorvik::nmx
