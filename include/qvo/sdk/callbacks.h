#pragma once

// All callback interfaces.

#include "qvo/sdk/assist_callbacks.h"
#include "qvo/sdk/ctrl_callbacks.h"
#include "qvo/sdk/device_callbacks.h"
#include "qvo/sdk/mgr_callbacks.h"
#include "qvo/sdk/share_callbacks.h"
#include "qvo/sdk/state_callbacks.h"
