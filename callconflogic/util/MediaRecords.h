#pragma once

#include <cstdint>
#include <string>

#include "nmx_sdk/room.h"
#include "qvo/sdk/quality_records.h"
#include "qvo/types.h"
#include "util/Secret.h"

namespace QVOSDK {
struct tagMediaFrameBuffer;
}

// Records that the adaptors of the media engines share with the rest of the library.

// ---- Rooms ----

/// The addresses at which the media relay (MRC) of a room may be reached.
struct MrcAddresses {
    std::string mrcDomain;
    std::string mrcExternalIp;
    std::string mrcInternalIp;
    std::string mrcIp;
    std::string backupMrcDomain;
    std::string backupMrcExternalIp;
    std::string backupMrcInternalIp;
    std::string extraMrcAddr1;
    std::string backupMrcIp;
    std::string extraMrcAddr2;

    bool operator==(const MrcAddresses&) const = default;
};

/// What conference control sends for joining a media room.
struct MediaRoomInfo {
    std::string roomId;
    SecretText joinText1;  ///< signature of the room
    std::string joinText2;
    std::string joinText3;  ///< the user's id in the room
    SecretText signature;
    uint64_t joinNumber = 0;
    uint32_t joinValue = 0;
    uint32_t mrcPort = 0;
    MrcAddresses mrc;
};

/// The conference's own room.
struct MainRoomInfo : MediaRoomInfo {
    uint32_t role = 0;         ///< 0 attendee, 1 host, 2 audience, which only receives media
    uint32_t joinMicMode = 0;  ///< 1: the user joins with a closed microphone; otherwise as the user wants
    uint32_t forbiddenOpenCamera = 0;
    uint32_t supportMultiStreamRTCP = 0;
    uint32_t serverCodecType = 0;
    sorvik::nmx::SRTCAuxSdpParam sdpParams{};
};

/// What the user does in the room of a language.
enum class InterpretRole : uint32_t {
    Listener = 0,
    Speaker = 1,
    ListeningInterpreter = 2,
    SpeakingListener = 3,  ///< an interpreter who also hears the room that the interpreter speaks into
    Silent = 4,            ///< joined in advance; the interpreter will speak into this room later
    Audience = 5,
};

/// The room of an interpreted language.
struct InterpretRoomInfo : MediaRoomInfo {
    static constexpr uint32_t kNoChannel = 37;

    InterpretRole joinType = InterpretRole::Listener;
    uint32_t channel = kNoChannel;
};

/// The user, and how the user has joined the conference.
struct RoomUserInfo {
    std::string confId;
    std::string joinText;
    SecretText confPwd;
    uint32_t inviteMode = 0;
};

struct NetworkProxy {
    std::string uri;
    uint32_t port = 0;
    std::string userName;
    SecretText password;  ///< encrypted, then converted to Base64
};

// ---- What comes with a joined room ----

struct tagQvoMrcNegoInfo {
    uint32_t finalEnableAdn;
    uint32_t isSupportAdn;
    uint32_t negoFlag3;
    uint32_t negoFlag4;
};

struct tagQvoMediaSiteInfo {
    char mediaSrvAddr[256];
    char mediaSrvDomain[256];
    char mediaEipAddr[256];
    uint16_t mediaSrvUdpPort;
    uint16_t mediaSrvTcpPort;
    uint16_t mediaEipPort;
    uint16_t mediaEipTcpPort;
    uint16_t mediaAdnPort;
    uint16_t mediaAdnTcpPort;
    uint32_t isSupportIce;
    char mrcAddr[256];
};
static_assert(sizeof(tagQvoMediaSiteInfo) == 1040);

/// The user's identity on the auxiliary stream, and its server.
struct tagQvoAuxDataConfInfo {
    uint32_t cid;
    uint32_t sid;
    uint64_t userNo;
    uint32_t userId;
    uint16_t mediaSrvUdpPort;
    char mediaSrvAddr[128];
};
static_assert(sizeof(tagQvoAuxDataConfInfo) == 152);

struct tagQvoAuxDataJoinInfo {
    tagQvoAuxDataConfInfo confInfo;
    sorvik::nmx::SRTCAuxSdpParam auxSdp;
};

struct tagQvoMediaCapControlResult {
    uint32_t vbgOperate;
    uint32_t vbgResult;
    char message[256];
};
static_assert(sizeof(tagQvoMediaCapControlResult) == 264);

// ---- Devices ----

struct DeviceBaseInfo {
    int32_t index = 0;
    std::string name;
    std::string deviceId;
    std::string devicePath;
    int32_t soundDeviceType = 0;
    int32_t ulxSoundDeviceType = 0;
    int32_t pt = 0;
    int32_t connectType = 3;
    std::string extraInfo;
    int32_t extraValue1 = 0;
    int32_t extraValue2 = 0;
    bool isWhiteListDevice = false;
};

/// Limits for the user's video, in kbit/s.
struct MaxBandWidthConfig {
    uint32_t maxBandWidth = 4096;
    uint32_t value2 = 4096;
    uint32_t highResolutionMaxBandWidth = 8192;
    uint32_t value4 = 5120;
};

struct H265Config {
    uint32_t enable = 0;
    uint32_t delayTime = 0;
};

// ---- Frames ----

/// A picture that the library gives to an engine. The engine copies it.
struct ExtVideoFrameInfo {
    uint32_t format = 100;  ///< 100: I420
    uint32_t width = 0;
    uint32_t height = 0;
    const uint8_t* data = nullptr;
    uint32_t dataLength = 0;
    uint32_t rotation = 0;
};

/// Encrypts or decrypts a packet in place. Called on a thread of the engine.
using MediaCryptFunc = void (*)(QVOSDK::tagMediaFrameBuffer* buffer);

struct E2EEEngineConfig {
    uint32_t enable = 0;
    MediaCryptFunc audioEncrytFunc = nullptr;
    MediaCryptFunc videoEncrytFunc = nullptr;
    MediaCryptFunc audioDecrytFunc = nullptr;
    MediaCryptFunc videoDecrytFunc = nullptr;
};

// ---- Watching ----

struct SvcBaseWatchInfo {
    uint32_t userId = 0;
    uint32_t ssrc = 0;
    uint32_t width = 0;
    uint32_t height = 0;
};

/// A participant's video to receive, and its window.
struct SvcBindDecoderInfo : SvcBaseWatchInfo {
    QvoWindowHandle render = 0;
    std::string pid;  ///< the participant's id in the engine; empty: the participant who speaks
    uint32_t renderView = 0;
    QVOSDK::tagWatchType watchType = QVOSDK::WATCH_NORMAL;
    uint32_t decFrameRate = 0;
    uint32_t isCombined = 0;
    uint32_t combineCoordinates[6] = {};
    uint32_t decWidth = 0;
    uint32_t reserved1 = 0;
    uint32_t displayMode = 0;
    uint32_t auxValue = 0;
    uint32_t isMultiPicture = 0;
    uint32_t isCameraOpen = 0;
};
