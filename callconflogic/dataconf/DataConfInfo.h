#pragma once

#include <cstdint>
#include <string>

#include "qvo/sdk/meeting_info.h"

/// The parameters for joining a data conference. The fields named confText… are passed on as the server has
/// sent them.
struct DataConfInfo {
    uint32_t confCtrlHandle = 0;
    std::string confId;  ///< a decimal number
    std::string confText2;
    std::string confText3;
    std::string confText4;
    std::string confText5;
    std::string userid;  ///< a decimal number
    std::string confText7;
    std::string confText8;
    std::string selfBindNumber;
    std::string confText10;
    std::string confText11;
    std::string confText12;
    std::string siteTypeChar;  ///< "1" for a conference over several sites
    uint32_t cascadeIdHigh = 0;
    uint32_t cascadeIdLow = 0;
    std::string userInfoXml;

    // ---- Its servers: addresses with or without a port, in lists ----
    std::string stgAddress;
    std::string sbcAddress;
    std::string sbcAddressList;  ///< other servers, for the next try after a failure
    std::string sbcdomian;
    std::string serverIP;
    uint32_t sbcReselect = 1;
    uint32_t netConnectType = 0;  ///< 1 intranet, 2 internet, 0 unknown
    std::string server_port_1;
    std::string server_port_2;
    std::string server_udp_port;
    std::string server_tcp_port;

    // ---- Codec. Rates are in kbit/s ----
    uint32_t dataCodecVer = 0;
    uint32_t ulDecodeVerType = 0;
    uint32_t ulMaxEncodeBitRate = 0;
    uint32_t ulMaxDecodeBitRate = 0;
    uint32_t ulEnableDetectHigh = 0;
    uint32_t ulDetectHighEncodeBitRate = 0;
    uint32_t ulDetectHighDecodeBitRate = 0;

    // ---- Settings ----
    uint32_t option = 0;  ///< bit 23 extended, bit 7 extended sharing of screens
    std::string logPath;
    QVOSDK::tagConfServerType confServerType = QVOSDK::CONF_SERVER_MCU;  ///< the default has no media engine
    uint32_t isVideoConf = 0;
    uint32_t shareProgrameType = 0;
    uint32_t limitThreadSwitch = 0;
    uint32_t boolShowAnnotatorName = 0;
    uint32_t boolAnnotatorDynamicBackground = 0;
    uint32_t dataConfParam3 = 0;
    uint32_t dataConfParam4 = 0;
    uint32_t disable_D3D9_render = 0;
    uint32_t disable_increase_share_frame_rate = 0;
    uint32_t collaborateShare = 0;  ///< 1 if shares run over the media engine
};
