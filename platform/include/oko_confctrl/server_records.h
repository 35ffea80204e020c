#pragma once

#include <cstdint>

// The conference servers and how to reach them: addresses, links, detection, joining without the management
// server, and the speech and translation services. Records belong to the caller, as in request_records.h.

/// One server, with all addresses through which it can be reached.
struct tagCONFCTRL_S_SERVER_INFO {
    char server_addr[256];
    char backup_server_addr[256];
    char server_addr_ipv6[256];
    char backup_server_addr_ipv6[256];
    char guaranteeHttpProxyIpv4[256];
    char guaranteeHttpProxyIpv6[256];
    uint16_t server_port;
    char domain[256];
    char signal_proxy_server_addr[256];
    uint16_t signal_proxy_server_port;
};
static_assert(sizeof(tagCONFCTRL_S_SERVER_INFO) == 2052);

/// The servers of another region, for conferences that are hosted there.
struct tagCONFCTRL_S_RELATION_SERVER {
    char regionName[64];
    tagCONFCTRL_S_SERVER_INFO confCtrlServer;
    tagCONFCTRL_S_SERVER_INFO confMngServer;
    uint32_t isUseConfManageSignalProxy;
    uint32_t isUseConfCtrlSignalProxy;
    uint32_t isUseWebsocketProxy;
};
static_assert(sizeof(tagCONFCTRL_S_RELATION_SERVER) == 4180);

inline constexpr uint32_t kMaxRelationServers = 10;

struct tagCONFCTRL_S_SERVER_PARAM {
    tagCONFCTRL_S_SERVER_INFO confMngServer;
    tagCONFCTRL_S_SERVER_INFO confCtrlServer;
    tagCONFCTRL_S_SERVER_INFO websocketServer;
    tagCONFCTRL_S_SERVER_INFO msServer;
    char siteLabel[64];
    char reserved1[128];
    uint32_t isUseConfManageSignalProxy;
    uint32_t isUseConfCtrlSignalProxy;
    uint32_t isUseWebsocketProxy;
    char regionName[64];
    uint16_t relationCount;
    tagCONFCTRL_S_RELATION_SERVER relations[kMaxRelationServers];
};
static_assert(sizeof(tagCONFCTRL_S_SERVER_PARAM) == 50280);

/// Opens a link to the conference servers after a login, or to the speech or translation service. For these
/// two services, the server is in `serverParam.confMngServer`, and the fields after `shouldSwitchRegion` are
/// filled as well.
struct tagCONFCTRL_S_START_WSS_PARAM {
    char token[512];  ///< secret
    char userAgent[256];
    tagCONFCTRL_S_SERVER_PARAM serverParam;
    uint32_t serverFlags;  ///< bit 0: there is a management server, bit 1: a conference-control server
    char deviceId[128];
    uint32_t isSwitchTemplateOrRegion;
    char* jwtToken;     ///< secret, from malloc; after the call it belongs to the library; may be null
    char* accessToken;  ///< the same for the speech and translation services
    uint32_t shouldSwitchRegion;
    char projectId[129];
    char taskUuid[129];
    char localAuthAppId[129];
    char bindText2[129];
    char urlPath[256];
    uint32_t useProxy;
};

struct tagCONFCTRL_S_HTTP_PROXY_PARAM {
    uint32_t reserved1;
    char proxyServerUrl[256];
    uint32_t proxyServerPort;
    char proxyAccount[256];
    char proxyPassword[192];  ///< secret
};
static_assert(sizeof(tagCONFCTRL_S_HTTP_PROXY_PARAM) == 712);

// Joining by a link, or without the management server.

struct tagCONFCTRL_S_LINK_CONF_RANDOM_PARAM {
    char confId[16];
    char passwordValue[192];  ///< secret
    uint32_t hasLogined;
};
static_assert(sizeof(tagCONFCTRL_S_LINK_CONF_RANDOM_PARAM) == 212);

struct tagCONFCTRL_S_QUERY_CONF_FOR_JOIN_PARAM {
    char confId[16];
    char confPassword[192];  ///< secret
    char random[128];
};
static_assert(sizeof(tagCONFCTRL_S_QUERY_CONF_FOR_JOIN_PARAM) == 336);

struct tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM {
    char confId[16];
    char confPassword[192];  ///< secret
    char random[128];
    char userName[129];
    char selfConfName[256];
    tagCONFCTRL_S_SERVER_INFO serverParam;
    uint32_t isUseSignalProxy;
};
static_assert(sizeof(tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM) == 2780);

struct tagCONFCTRL_S_LINK_JOIN_AUTH_PARAM {
    char confId[16];
    char passwordValue[192];  ///< secret
    char domain[128];
    tagCONFCTRL_S_SERVER_INFO serverParam;
    uint32_t isUseSignalProxy;
};
static_assert(sizeof(tagCONFCTRL_S_LINK_JOIN_AUTH_PARAM) == 2392);

struct tagCONFCTRL_S_START_CONFCTRL_WSS_PARAM {
    char token[512];  ///< secret
    char* jwtToken;   ///< secret, from malloc; after the call it belongs to the library; may be null
    char userAgent[256];
    tagCONFCTRL_S_SERVER_INFO conf_control_server;
    char deviceId[128];
    uint32_t use_conf_ctrl_signal_proxy;
    char requestId[9];  ///< comes back with CONFCTRL_E_EVT_CONFCTRL_WEBSOCKT_LINK_STATUS_NOTIFY
    char nearbyMediaNodeName[64];
    uint32_t hasNoGuaranteedAddress;
};

// Detection. A result carries the serial number or the request id of its request.

struct tagCONFCTRL_S_CONF_MNG_DETECT_PARAM {
    tagCONFCTRL_S_SERVER_INFO serverParam;
    uint32_t isUseSignalProxy;
    char requestId[33];
    uint32_t reqType;
};
static_assert(sizeof(tagCONFCTRL_S_CONF_MNG_DETECT_PARAM) == 2096);

struct SinglePortDetectParam {
    char addr[256];
    uint32_t port;
    uint32_t type;
};
static_assert(sizeof(SinglePortDetectParam) == 264);

struct AnyPortDetectEntry {
    uint32_t itemCount;
    SinglePortDetectParam items[3];
};

struct AnyPortDetectParam {
    uint32_t entryCount;
    AnyPortDetectEntry entries[6];
};
static_assert(sizeof(AnyPortDetectParam) == 4780);

struct DetectSrvsEntry {
    uint32_t reserved1;
    char addr[256];
};

/// The addresses that the next oko_confctrl_detect_net measures. The place of an address in the list says
/// what it is for.
struct DetectSrvsParam {
    uint32_t serverCount;
    DetectSrvsEntry servers[6];
};
static_assert(sizeof(DetectSrvsParam) == 1564);

// Speech of a digital human.

/// A room in which a digital human speaks. To ask for a token of the speech service, only the project, the
/// voice and the language are filled in.
struct tagCONFCTRL_S_AVATRIX_ROOM_INFO {
    char drivenAccount[128];
    char secondaryId[32];
    int32_t language;
    char zavoRoomId[64];
    char zavoProjectId[64];
    char zavoRobotId[64];
    char ttsAddress[256];
    int32_t driveType;
    char ttsVoiceAssetId[64];
    int32_t ttsExtra;
    int32_t ttsSpeed;
    int32_t ttsVolume;
    int32_t ttsSr;
};

struct tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM {
    char requestId[64];
    char zavoProjectId[64];
    char reserved1[64];
    char ttsVoiceAssetId[64];
    char text[2048];
    int32_t ttsExtra;
    int32_t ttsSpeed;
    int32_t ttsVolume;
    int32_t ttsSr;
};
static_assert(sizeof(tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM) == 2320);

struct tagCONFCTRL_S_ZAVO_JOB_STATE_PARAM {
    char zavoRoomId[64];
    char zavoProjectId[64];
    char zavoRobotId[64];
    int32_t state;  ///< 0 speaking, 1 silent
    char drivenAccount[128];
    char reserved1[128];
    char ttsVoiceAssetId[64];
    int32_t driveType;
    int32_t language;
};
static_assert(sizeof(tagCONFCTRL_S_ZAVO_JOB_STATE_PARAM) == 524);

struct tagCONFCTRL_S_LOCAL_SUBTITLE_PARAM {
    char drivenAccount[256];
    int32_t language;
    int32_t isFinalText;
    char text[2048];
    int32_t isDriven;  ///< the text was spoken, too
};
