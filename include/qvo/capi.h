#ifndef QVO_CAPI_H
#define QVO_CAPI_H

/** The whole C API. */

#include "qvo/capi/init.h"
#include "qvo/result_codes.h"

#endif
