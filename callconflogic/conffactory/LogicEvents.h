#pragma once

#include <cstdint>

/// Numbered events for the client's login (MsgCenter::NotifyLogicEvent), as far as conferences cause them.
enum LogicEvent : uint32_t {
    LOGIC_EVENT_NONCE_LOGOUT = 4,
    LOGIC_EVENT_WEBSOCKET_FAILED = 7,
    LOGIC_EVENT_PUSHED_MSG = 11,
    LOGIC_EVENT_PUSHED_RESULT = 13,
    LOGIC_EVENT_UPLOAD_KEY_LOG = 14,
    LOGIC_EVENT_SELF_NAME = 15,  ///< the user's name in conferences
    LOGIC_EVENT_SWITCH_TEMPLATE = 16,  ///< to another corporation's or region's servers; zeros: back again
    LOGIC_EVENT_REFRESH_TOKEN = 17,
    LOGIC_EVENT_INVITATION_SETTING = 22,
    LOGIC_EVENT_CORP_PARAM_CHANGED = 24,
    LOGIC_EVENT_CORP_REAL_TIME_PARAM = 25,
    LOGIC_EVENT_SERVER_DOMAIN_CHANGED = 26,
    LOGIC_EVENT_CONF_STARTED = 29,  ///< the user is among its members
    LOGIC_EVENT_UPLOAD_AUDIO_LOG = 30,
    LOGIC_EVENT_CORP_TYPE_CHANGED = 31,
    LOGIC_EVENT_SHARE_VMR = 32,
    LOGIC_EVENT_REGION_SWITCH_FAILED = 33,
    LOGIC_EVENT_CONF_LEFT = 35,
    LOGIC_EVENT_REFRESH_USER_DATA = 37,
    LOGIC_EVENT_LOGIN_AGAIN = 38,   ///< after a conference without management server
    LOGIC_EVENT_MNG_DETECTED = 39,  ///< whether the management server can be reached
    LOGIC_EVENT_REGION_SWITCHED = 41,
    LOGIC_EVENT_NMX_JOIN_STARTED = 42,
    LOGIC_EVENT_CASCADE = 50,
    LOGIC_EVENT_TOKEN_EXPIRED = 52,
    LOGIC_EVENT_DEPLOY_MODE = 53,
};

/// With LOGIC_EVENT_DEPLOY_MODE: how the service's servers are set up from now on.
struct DeployMode {
    int32_t mode;
    int32_t isRecovery;  ///< back to what it was before the conference
    int32_t reason;
};
static_assert(sizeof(DeployMode) == 12);

/// With LOGIC_EVENT_CONF_STARTED.
struct StartedConf {
    char participantId[128];
    char confId[16];
};
static_assert(sizeof(StartedConf) == 144);
