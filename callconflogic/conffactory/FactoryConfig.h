#pragma once

#include <cstdint>
#include <string>

#include "oko_cfg.h"

/// Values of the process-wide configuration that the factory reads or writes, by their ids.
enum FactoryCfg : uint32_t {
    CFG_HAS_VIDEO = 29,  ///< the joined conference
    CFG_SELF_ALIAS_CN = 34,
    CFG_SELF_ALIAS_EN = 35,
    CFG_SELF_NAME = 40,
    CFG_ACCOUNT_EXTENDED_FIELD = 51,
    CFG_IS_LEAVING_TO_REJOIN = 56,
    CFG_JOIN_SWITCH_61 = 61,  ///< off when a join succeeds, as the next one
    CFG_JOIN_SWITCH_62 = 62,
    CFG_FORBID_SCREEN_SHOTS = 64,
    CFG_USE_IPV6 = 69,
    CFG_JOIN_SWITCH_77 = 77,
    CFG_NO_LIVE_WEBINAR_AUDIENCE = 85,
    CFG_DEPLOY_MODE = 89,  ///< 1 has no management server
    CFG_TOKEN_EXPIRY_IS_DUE = 90,
    CFG_SERVER_DEPLOY_MODE = 91,
    CFG_SINK_MODE_92 = 92,
    CFG_SERVER_CODEC_TYPE = 93,
    CFG_SERVER_MULTI_PIC_TYPE = 94,
    CFG_SWITCH_NET_ON_LOSS = 104,
    CFG_SERVER_DEPLOY_MODE_107 = 107,
    CFG_SINK_MODE_114 = 114,
    CFG_SINK_MODE_115 = 115,  ///< also has no cycle conferences, and no history on the server
    CFG_NETWORK_PROXY_ERROR = 129,
    CFG_ASYNC_MRC_DETECT = 132,
    CFG_CONF_RUNNING_MODE = 144,  ///< a QVOSDK::tagConfRunningMode
    CFG_SERVER_ADDRESSES = 146,
    CFG_KEEP_LOCAL_HISTORY = 148,
};

inline int32_t Cfg(FactoryCfg id, int32_t defaultValue = 0) {
    return OkoGetGlobalInt32CfgWithDefVal(id, defaultValue);
}
inline void SetCfgText(FactoryCfg id, const char* text) {
    OkoSetGlobalCfg(id, text, static_cast<uint32_t>(std::char_traits<char>::length(text) + 1));
}

/// The links of conference control, for oko_confctrl_get_link_status.
enum OkoLink : uint32_t { kConfCtrlLink = 0, kMngLink = 1 };
