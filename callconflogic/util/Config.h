#pragma once

#include <cstdint>
#include <string>

#include "oko_cfg.h"

/// The values of the process-wide configuration that this library reads or writes, by their ids. Other
/// libraries and the application's client read and write them too. A switch is 0 or 1.
enum ConfigId : uint32_t {
    // ---- The client and the computer ----
    CFG_RECORD_H264 = 0,          ///< a switch: recordings have H.264 pictures
    CFG_RENDER_BUS_SUPPORT = 7,   ///< a switch
    CFG_RENDER_BUS_TYPE = 8,      ///< 0 to 2, depends on the processor
    CFG_CUSTOM_THREAD_TYPE = 11,  ///< this and the next are for the data conference
    CFG_THREAD_NUM = 12,
    CFG_CLIENT_TYPE = 15,             ///< a tagQvoWinClientType
    CFG_CAPTURE_TYPE = 22,            ///< how the data conference captures a screen
    CFG_CAMERA2 = 28,                 ///< a switch
    CFG_BYPASS_MIC_EFFECTS = 31,      ///< a tagAUDIO_SWITCH_STATUS: the system's sound effects
    CFG_BYPASS_SPEAKER_EFFECTS = 32,  ///< the same
    CFG_PLATFORM_TYPE = 42,
    CFG_TRACK_INFO = 57,              ///< a tagTrackInfo
    CFG_CAMERA = 60,                  ///< the device's id
    CFG_CPU_LEVEL = 66,               ///< a tagCPU_LEVEL
    CFG_USE_IPV6 = 69,                ///< a switch
    CFG_PREVIEW_CAMERA = 73,          ///< also a device's id
    CFG_PERFORMANCE_INDICATOR = 149,  ///< a UtState::PerformanceIndicatorCfg

    // ---- The user ----
    CFG_SELF_ALIAS_CN = 34,  ///< texts
    CFG_SELF_ALIAS_EN = 35,
    CFG_SELF_NAME = 40,
    CFG_ACCOUNT_EXTENDED_FIELD = 51,
    CFG_SELF_ROLE = 107,  ///< a QVOSDK::tagConfRole; -1 outside a conference

    // ---- The servers of the account ----
    CFG_DEPLOY_MODE = 89,  ///< 1: there is no management server; -1: not known
    /// 1: the application has to be told of the expiry when the conference is over.
    CFG_TOKEN_EXPIRY_IS_DUE = 90,
    CFG_SERVER_DEPLOY_MODE = 91,  ///< the mode to return to after the conference, or -1
    CFG_SINK_MODE_92 = 92,        ///< 1: there is no management server either; the same holds for 114 and 115
    CFG_SERVER_CODEC_TYPE = 93,   ///< a QVOSDK::tagServerCodecType
    CFG_SERVER_MULTI_PIC_TYPE = 94,  ///< a QVOSDK::tagServerMultiPicType
    CFG_SINK_MODE_114 = 114,
    CFG_SINK_MODE_115 = 115,  ///< 1: there are also no repeating conferences, and no history on the server
    CFG_NETWORK_PROXY_ERROR = 129,  ///< an OkoProxyErrorInfo
    CFG_PROXY_ACCOUNT = 130,        ///< an OkoProxyAccount
    CFG_SERVER_ADDRESSES = 146,     ///< the servers of the last join, for other libraries
    CFG_KEEP_LOCAL_HISTORY = 148,   ///< a switch; 1 if it was never set

    // ---- Joins and conferences ----
    CFG_HAS_VIDEO = 29,       ///< a switch: the joined conference has video
    CFG_IS_REJOINING = 56,    ///< a switch: the conference or the share ends only to begin again
    CFG_JOIN_SWITCH_61 = 61,  ///< this and the next are switched off when a join succeeds
    CFG_JOIN_SWITCH_62 = 62,
    CFG_FORBID_SCREEN_SHOTS = 64,         ///< a switch
    CFG_SIM_CALL = 77,                    ///< the state of a call by mobile phone; 0 is none
    CFG_IS_IN_CONF_OR_JOIN_PROCESS = 78,  ///< a switch
    CFG_NO_LIVE_WEBINAR_AUDIENCE = 85,    ///< a switch
    CFG_DATA_GUARD_AUDIO = 108,           ///< switches: sound and pictures are marked
    CFG_DATA_GUARD_VIDEO = 109,
    CFG_DATA_GUARD_KEY1 = 110,  ///< the user's number, 64 bits; the same in both
    CFG_DATA_GUARD_KEY2 = 111,
    CFG_CONF_RUNNING_MODE = 144,  ///< a QVOSDK::tagConfRunningMode

    // ---- Media ----
    CFG_INIT_OPTION = 17,  ///< passed to the NMX engine when it starts
    CFG_INIT_OPTION_SWITCH = 18,
    CFG_ORIGIN_AUDIO_VOLUME = 33,  ///< of the original voice while an interpreter speaks; 0: unchanged
    CFG_SILENCE_TIME = 44,    ///< milliseconds of silence after which a digital human's words are complete
    CFG_AUX_VIEW_SHARE = 58,  ///< 1: the user may see what is shared; -1: not known
    CFG_SWITCH_NET_ON_LOSS = 104,  ///< a switch
    CFG_ASYNC_MRC_DETECT = 132,  ///< a switch: the room is joined while the library still looks for its relay
    CFG_MRC_CONNECT_TIMEOUT = 133,  ///< seconds
    CFG_IS_VOICE_SENT = 135,        ///< a switch: the user speaks
    CFG_ENABLE_SELF_PROVING = 139,  ///< a switch: each client proves its own network

    // ---- Sharing ----
    CFG_SHOW_ANNOTATOR_NAME = 1,  ///< a switch
    CFG_COLLABORATE_SHARE = 3,    ///< switches of the account: shares may run over the media engine
    CFG_COLLABORATE = 4,
    CFG_COLLABORATE_SWITCH = 30,  ///< the switch of the conference
    CFG_PARTICIPANT_COUNT = 38,
    CFG_IS_H264_SHARING = 39,      ///< a switch
    CFG_SHARER = 75,               ///< who shares: a SharerInfo
    CFG_IS_CAMERA_UNPLUGGED = 76,  ///< a switch: a camera's share has ended because the camera was unplugged
};

inline int32_t Cfg(ConfigId id, int32_t defaultValue = 0) {
    return OkoGetGlobalInt32CfgWithDefVal(id, defaultValue);
}
/// Whether the running mode is CONF_RUNNING_SAVING, which saves the computer's resources.
inline bool IsSavingMode() {
    return Cfg(CFG_CONF_RUNNING_MODE) == 1;
}
inline void SetCfgText(ConfigId id, const char* text) {
    OkoSetGlobalCfg(id, text, static_cast<uint32_t>(std::char_traits<char>::length(text) + 1));
}
