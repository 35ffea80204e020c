#ifndef QVO_CAPI_PAIRING_H
#define QVO_CAPI_PAIRING_H

/** Pairing with a room device by the code it shows. Any thread may call these functions; they return a code
 * of qvo/result_codes.h once the attempt has started. A failure comes as a callback or notification; nothing
 * tells of a success, and no device is held afterwards. */

#include "qvo/types.h"

/** All three texts are needed. */
typedef struct tagStartPairParam {
    char pairCode[256];
    char filePath[512]; /**< folder for the device's certificate */
    char deviceUuid[128];
} tagStartPairParam;

/** OnStartQrCodePairResult tells of a failure. */
QVO_API int qvo_conf_start_qr_code_pair(const tagStartPairParam* pairParam);
/** The same while another pairing is going on. OnStartQrCodePairForceResult tells of a failure. */
QVO_API int qvo_conf_start_qr_code_pair_force(const tagStartPairParam* pairParam);
/** Gives up an attempt, or ends one that went well: the report of its start tells SDKERR_PAIRING_ENDED, as it
 * does after a logout. When nothing was started, or the start has failed, OnEndQrCodePairResult tells
 * SDKERR_PAIRING_NO_TOKEN. The C notification function hears neither. */
QVO_API int qvo_conf_end_qr_code_pair(void);
/** Without an effect yet. Answered by OnJoinPairConfResult with a failure. */
QVO_API int qvo_conf_join_pair_conf(const char* confId);

#endif
