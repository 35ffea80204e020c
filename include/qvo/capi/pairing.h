#ifndef QVO_CAPI_PAIRING_H
#define QVO_CAPI_PAIRING_H

/** Pairing with a room device by the code that the device shows.
 *
 * Any thread may call these functions. They return a code of qvo/result_codes.h when the attempt has started.
 * Only failures are reported; after a success no device stays connected. */

#include "qvo/types.h"

/** No text may be empty. */
typedef struct tagStartPairParam {
    char pairCode[256];
    char filePath[512]; /**< the folder for the device's certificate */
    char deviceUuid[128];
} tagStartPairParam;

/** Starts a pairing. OnStartQrCodePairResult reports a failure. */
QVO_API int qvo_conf_start_qr_code_pair(const tagStartPairParam* pairParam);
/** Starts a pairing even if another one is under way. OnStartQrCodePairForceResult reports a failure. */
QVO_API int qvo_conf_start_qr_code_pair_force(const tagStartPairParam* pairParam);
/** Gives up a pairing, or ends one that has succeeded. The report of its start comes with
 * SDKERR_PAIRING_ENDED, as after a logout. If no pairing was started, or if it has failed,
 * OnEndQrCodePairResult comes with SDKERR_PAIRING_NO_TOKEN. The C notification function is told of neither.
 */
QVO_API int qvo_conf_end_qr_code_pair(void);
/** Not supported yet. Answered by OnJoinPairConfResult with a failure. */
QVO_API int qvo_conf_join_pair_conf(const char* confId);

#endif
