#ifndef QVO_CAPI_CLIENT_H
#define QVO_CAPI_CLIENT_H

/** Telling the library about the application, its user, its network and its servers, and asking back.
 *
 * Any thread may call these functions. Those that return a value wait for the logic thread unless a comment
 * says otherwise, and return a code of qvo/result_codes.h, 0 for success. Texts and records are copied. */

#include "qvo/capi/client_records.h"

/* ---- Servers and network ---- */

QVO_API int qvo_conf_config_tls_param(const tagQvoTlsParam* tlsParam);
QVO_API int qvo_conf_set_public_param(const tagQvoUtilPublicParam* publicParam);
/** The computer's addresses, separated by ";". To be called whenever they change, and by a client of guests
 * before they join: without a login that names them, no join goes past a management server that is away. */
QVO_API int qvo_conf_set_local_ip(const char* localIp);
QVO_API void qvo_conf_set_origin_server_addr(const char* addr);
QVO_API void qvo_conf_set_has_proxy(unsigned int hasProxy);
/** Reports a proxy failure to the usage statistics. */
QVO_API void qvo_conf_set_proxy_dot_data(void);
/** Does not wait. */
QVO_API int qvo_conf_deploy_data_dot_feq(void);

/* ---- The application and its user ---- */

/** Does not wait. */
QVO_API int qvo_conf_set_terminal_type(const char* terminalType);
QVO_API int qvo_conf_set_client_capability(const tagQvoSupportCapability* capability);
QVO_API int qvo_conf_set_user_setting_info(const tagQvoUserSettingParam* userSetting);
QVO_API int qvo_conf_set_upload_key_log(unsigned int isUpload, unsigned int isUserConfig);
/** Whether the collaboration application is calling. Does not wait. */
QVO_API int qvo_conf_set_zimtel_app(unsigned int isZimtel);
QVO_API int qvo_conf_distribute_app_user_id(const char* userId);

/* ---- Questions ---- */

/** Not a result code: 1 when the corporation may call telephones. */
QVO_API int qvo_conf_corp_has_pstn(void);
QVO_API int qvo_conf_get_conf_extend_config(tagQvoConfExtendConfig* extendConfig);
QVO_API int qvo_conf_get_is_workspace_device(unsigned int* isWorkspaceDevice);
QVO_API int qvo_conf_get_win_client_type(tagQvoWinClientType* winClientType);
/** Counts, on the caller's thread, one use of a trusted application. */
QVO_API void qvo_conf_add_corp_trust_action_count(const char* corpTrustAppId);

#endif
