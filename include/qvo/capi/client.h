#ifndef QVO_CAPI_CLIENT_H
#define QVO_CAPI_CLIENT_H

/** Tells the library about the application, its user, its network and its servers, and asks for settings.
 *
 * Any thread may call these functions. Functions with a result wait for the library's own thread unless a
 * comment says otherwise, and return a code of qvo/result_codes.h, 0 for success. Arguments are copied. */

#include "qvo/capi/client_records.h"

/* ---- Servers and network ---- */

QVO_API int qvo_conf_config_tls_param(const tagQvoTlsParam* tlsParam);
QVO_API int qvo_conf_set_public_param(const tagQvoUtilPublicParam* publicParam);
/** Sets the computer's IP addresses, separated by ";". Call it each time they change, for example because the
 * user has switched on a VPN. An application for guests must call it before the first join: if the management
 * server cannot be reached, a join without these addresses fails. */
QVO_API int qvo_conf_set_local_ip(const char* localIp);
QVO_API void qvo_conf_set_origin_server_addr(const char* addr);
QVO_API void qvo_conf_set_has_proxy(unsigned int hasProxy);
/** Reports a failure of the application's proxy to the usage statistics. */
QVO_API void qvo_conf_set_proxy_dot_data(void);
/** Does not wait. */
QVO_API int qvo_conf_deploy_data_dot_feq(void);

/* ---- The application and its user ---- */

/** Does not wait. */
QVO_API int qvo_conf_set_terminal_type(const char* terminalType);
/** Tells the conference servers which functions the application has. They offer the user nothing else. Call
 * it after the start of the library and before the first join. */
QVO_API int qvo_conf_set_client_capability(const tagQvoSupportCapability* capability);
QVO_API int qvo_conf_set_user_setting_info(const tagQvoUserSettingParam* userSetting);
/** Allows (1) or refuses (0) the upload of logs: for the user with `isUserConfig` 1, otherwise for the
 * company. A user who refuses it also refuses the upload of sound. The company cannot change that. */
QVO_API int qvo_conf_set_upload_key_log(unsigned int isUpload, unsigned int isUserConfig);
/** Tells whether this application is the collaboration application. Does not wait. */
QVO_API int qvo_conf_set_zimtel_app(unsigned int isZimtel);
/** Names the user in usage events. An empty id changes nothing: the last one holds until the account logs
 * out. */
QVO_API int qvo_conf_distribute_app_user_id(const char* userId);

/* ---- Questions ---- */

/** Returns 1 if the user's corporation may call telephones, otherwise 0; this is no result code. */
QVO_API int qvo_conf_corp_has_pstn(void);
QVO_API int qvo_conf_get_conf_extend_config(tagQvoConfExtendConfig* extendConfig);
QVO_API int qvo_conf_get_is_workspace_device(unsigned int* isWorkspaceDevice);
QVO_API int qvo_conf_get_win_client_type(tagQvoWinClientType* winClientType);
/** Counts one use of a trusted application, on the caller's thread. */
QVO_API void qvo_conf_add_corp_trust_action_count(const char* corpTrustAppId);

#endif
