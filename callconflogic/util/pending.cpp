#include "util/Pending.h"
#include "util/UtContext.h"

// What other components do not tell yet.

// clang-format off
QVO_PENDING UtContext::Network UtContext::MediaNetwork() { return {}; }
