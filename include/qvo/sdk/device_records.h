#pragma once

// Devices, volumes, voiceprints and noise reduction, for the device callbacks and IDeviceMgr.

#include "qvo/capi/notice_records.h"
#include "qvo/types.h"

namespace QVOSDK {

// ---- Device lists ----

struct tagCameraDeviceItem {
    uint32_t index;
    uint32_t id;
    char name[256];
    char deviceId[1024];
    uint32_t reserved1;
    uint32_t isUsing;
    uint32_t position;
    uint32_t connectType;
};

/// A microphone or a speaker.
struct tagAudioDeviceItem {
    uint32_t index;
    uint32_t id;
    uint32_t soundDeviceType;     ///< a tagQvoSoundDeviceType
    uint32_t ulxSoundDeviceType;  ///< the same, from the media engine
    char name[256];
    char deviceId[1024];
    char devicePath[1024];
    uint32_t reserved1;
    uint32_t isUsing;
    uint32_t isWhiteListDevice;
};

struct tagCameraDeviceInfo {
    uint32_t count;
    tagCameraDeviceItem* items;
};

struct tagMicDeviceInfo {
    uint32_t count;
    tagAudioDeviceItem* items;
};

struct tagSpkDeviceInfo {
    uint32_t count;
    tagAudioDeviceItem* items;
};

// ---- Camera and computer ----

enum tagCameraState : uint32_t {
    CAMERA_STATE_CLOSED = 0,
    CAMERA_STATE_OPEN = 1,
    CAMERA_STATE_UNAVAILABLE = 2,  ///< there is no camera, or the open camera fails
};

struct tagCameraStartErrorInfo {
    tagCameraStartErrorType errorType;
    char message[1024];
};

/// What this computer can do with the camera's picture: 0, or one bit of the media engine's mask.
enum tagAlgoAbility : uint32_t {
    ALGO_ABILITY_NONE = 0,
    ALGO_ABILITY_UNKNOWN = 0xFFFFFFFF,  ///< not known yet
};

/// The state of the virtual background's model. The values are those of tagQvoBgTypeErr.
enum tagBgTypeErr : uint32_t {
    BG_TYPE_NO_MODEL_PATH = 3,
    BG_TYPE_READY = 5,
    BG_TYPE_FAILED_7 = 7,
    BG_TYPE_FAILED_8 = 8,
    BG_TYPE_LOADING = 9,
    BG_TYPE_FAILED_ON_ABLE_COMPUTER = 11,
    BG_TYPE_NOT_LOADED = 12,
};

/// How the library has changed the user's video because of the processor's load.
enum tagCPUAutoCtrlResult : uint32_t {
    CPU_AUTO_CTRL_NONE = 0,
};

enum tagWinClientType : uint32_t {
    WIN_CLIENT_UNKNOWN = 0,
    WIN_CLIENT_DESKTOP = 1,
    WIN_CLIENT_VIRTUAL_DESKTOP = 2,
    WIN_CLIENT_VIRTUAL_APPLICATION = 3,
    WIN_CLIENT_REMOTE_SESSION = 4,
};

struct tagTqWorkspacePluginVersion {
    char version[256];
};

/// A function that the media server provides, and the result of switching it on or off.
struct tagMediaCapControlResult {
    uint32_t operate;  ///< 0: it was to be switched on; 1: off
    uint32_t errorCode;
    char message[256];
};

// ---- Sound ----

enum tagAudioIOType : uint32_t {
    AUDIO_IO_INPUT = 0,
    AUDIO_IO_OUTPUT = 1,
    AUDIO_IO_BOTH = 2,
};

/// Where a mobile device plays the sound. The media engine may know more values. Has no effect on a computer.
enum tagAudioRouteType : uint32_t {
    AUDIO_ROUTE_DEFAULT = 0,
};

/// How much of the sound a temporary recording contains.
enum tagHookAudioLevel : uint32_t {
    HOOK_AUDIO_LEVEL_NONE = 0,
    HOOK_AUDIO_LEVEL_DEFAULT = 3,
};

struct tagDeviceVolumeInfo {
    uint32_t deviceType;  ///< 0 microphone, 1 speaker
    uint32_t volume;
    uint32_t isMute;
};

/// Another application has taken the sound device, or has released it.
struct tagQvoAudioInterruptSTRU {
    uint32_t sourceType;
    uint32_t forceType;
    uint32_t hintType;
};

/// A function of the operating system for sound has failed, or works again.
struct tagAudioDeviceSysApiErrorInfo {
    uint32_t errorCode;
    uint32_t deviceType;  ///< 0 microphone, 1 speaker
    uint32_t values[3];
    char message[256];
    uint32_t isCleared;
};

// ---- Voiceprint and noise reduction ----

enum tagVoiceprintRecordState : uint32_t {
    VOICEPRINT_RECORD_STOP = 0,
    VOICEPRINT_RECORD_START = 1,
};

struct tagVoiceprintRecordResult {
    char path[4096];
    uint32_t length;
    uint32_t result;
    uint32_t reserved1;
    uint32_t reserved2;
};

struct tagVoiceprintFeature {
    char content[4096];
    uint32_t length;
};

/// Voices that noise reduction does not remove.
struct tagPnrClusterInfo {
    uint32_t update;  ///< 0: only the switch is used
    char content[4096];
    uint32_t length;
};

/// Noise reduction distorts the user's voice.
struct tagPnrDamageInfo {
    uint32_t value1;
    uint32_t value2;
};

struct tagNoiseReductioCapabilityInfo {
    uint32_t type;  ///< 0: none; 2: by the media server; 3: the same, with the voice in `content`
    char content[4096];
};

static_assert(sizeof(tagCameraDeviceItem) == 1304);
static_assert(sizeof(tagAudioDeviceItem) == 2332);
static_assert(sizeof(tagVoiceprintRecordResult) == 4112);

}  // namespace QVOSDK

/// The volume that the operating system has set for this application.
struct tagVeskDeviceVolumeInfo {
    uint32_t volume;
    uint32_t isMute;
};
