#ifndef QVO_CAPI_PAIRING_H
#define QVO_CAPI_PAIRING_H

/** Pairing with a room device by the code it shows. Any thread may call these functions; they return a code
 * of qvo/result_codes.h once the attempt has started, and its outcome comes as a callback or notification. */

#include "qvo/types.h"

/** All three texts are needed. */
typedef struct tagStartPairParam {
    char pairCode[256];
    char filePath[512]; /**< folder for the device's certificate */
    char deviceUuid[128];
} tagStartPairParam;

/** Answered by OnStartQrCodePairResult. */
QVO_API int qvo_conf_start_qr_code_pair(const tagStartPairParam* pairParam);
/** The same while another pairing is going on. Answered by OnStartQrCodePairForceResult. */
QVO_API int qvo_conf_start_qr_code_pair_force(const tagStartPairParam* pairParam);
/** Answered by OnEndQrCodePairResult. */
QVO_API int qvo_conf_end_qr_code_pair(void);
/** Joins the conference that the paired device is in. Answered by OnJoinPairConfResult. */
QVO_API int qvo_conf_join_pair_conf(const char* confId);

#endif
