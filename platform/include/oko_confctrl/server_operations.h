#pragma once

#include <cstddef>
#include <cstdint>

#include "oko_confctrl/request_records.h"
#include "oko_confctrl/server_records.h"

// Servers and links: their addresses and states, detection, joining without the management server, and the
// services that have links of their own.

/// States of a link, as its status queries return them.
inline constexpr uint32_t kLinkConnected = 5;
inline constexpr uint32_t kLinkConnecting = 6;
inline constexpr uint32_t kLinkReconnecting = 8;

// The conference servers.

int oko_confctrl_start_wss(const tagCONFCTRL_S_START_WSS_PARAM& param);
int oko_confctrl_create_wss_link();
int oko_confctrl_clean_token();
int oko_confctrl_destory_wss_and_set_status();
[[nodiscard]] uint32_t oko_confctrl_get_confctrl_status();
/// Link 0 leads to the conference-control server, link 1 to the management server.
[[nodiscard]] uint32_t oko_confctrl_get_link_status(uint32_t link);
/// Writes the name and a terminating zero. If the name does not fit, the buffer is left empty.
int oko_confctrl_get_region_name(char* name, uint32_t size);
[[nodiscard]] int oko_confctrl_switch_region_name(const char* regionName);
/// `size` includes the terminating zero.
int oko_confctrl_set_yel_server(const char* address, uint32_t size);
[[nodiscard]] int oko_confctrl_set_anonymous_server_params(const tagCONFCTRL_S_SERVER_INFO& server);
int oko_confctrl_http_set_proxy(const tagCONFCTRL_S_HTTP_PROXY_PARAM& proxy);
[[nodiscard]] int oko_confctrl_ip_changed(uint32_t confHandle);
/// 1: no media arrive. 0: they arrive again.
int oko_confctrl_nostream_notify(uint32_t isNoStream);
int oko_confctrl_conf_operate_timeout();
int oko_confctrl_enable_chip_encrypt(uint32_t enable);
[[nodiscard]] int oko_confctrl_send_msg_to_controller(const char* message);

// Detection.

int oko_confctrl_detect_any_port(uint32_t sn, const AnyPortDetectParam& param);
int oko_confctrl_detect_single_port(uint32_t sn, const SinglePortDetectParam& param);
[[nodiscard]] int oko_confctrl_set_detect_srvs(const DetectSrvsParam& param);
/// Raises one event for each address of oko_confctrl_set_detect_srvs.
[[nodiscard]] int oko_confctrl_detect_net(uint32_t sn);
[[nodiscard]] int oko_confctrl_conf_mng_detect(const tagCONFCTRL_S_CONF_MNG_DETECT_PARAM& param);

// Joining by a link, or without the management server.

[[nodiscard]] int oko_confctrl_get_link_conf_random(const tagCONFCTRL_S_LINK_CONF_RANDOM_PARAM& param);
[[nodiscard]] int oko_confctrl_link_join_auth_conf(const tagCONFCTRL_S_LINK_JOIN_AUTH_PARAM& param);
[[nodiscard]] int oko_confctrl_query_conf_info_for_join(uint32_t reserved,
                                                        const tagCONFCTRL_S_QUERY_CONF_FOR_JOIN_PARAM& param);
[[nodiscard]] int oko_confctrl_query_user_token(const tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM& param);
[[nodiscard]] int oko_confctrl_start_confctrl_wss(const tagCONFCTRL_S_START_CONFCTRL_WSS_PARAM& param);

// Projection to a room device.

[[nodiscard]] int oko_confctrl_start_projection(const tagCONFCTRL_S_START_PROJECTION_PARAM& param);
[[nodiscard]] int oko_confctrl_loacl_projection(const tagCONFCTRL_S_LOCAL_PROJECTION_PARAM& param);
[[nodiscard]] int oko_confctrl_switch_projection_to_conf(uint32_t confHandle);

// Speech and translation.

int oko_confctrl_get_avatrix_tts_token(uint32_t confHandle, const tagCONFCTRL_S_AVATRIX_ROOM_INFO& room);
int oko_confctrl_start_tts_wss(const tagCONFCTRL_S_START_WSS_PARAM& param);
int oko_confctrl_stop_tts_wss();
int oko_confctrl_tts_text_drive(const tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM& param, uint32_t isReconnected);
int oko_confctrl_report_zavo_job_state(uint32_t confHandle, const tagCONFCTRL_S_ZAVO_JOB_STATE_PARAM& param);
int oko_confctrl_report_local_subtitle(uint32_t confHandle, const tagCONFCTRL_S_LOCAL_SUBTITLE_PARAM& param);
int oko_confctrl_start_kvt_wss(const tagCONFCTRL_S_START_WSS_PARAM& param);
int oko_confctrl_stop_kvt_wss();
