#pragma once

#include "nmx_sdk/event_handler.h"

/// Brings every event of the NMX engine to the logic thread: to NMXNotifyImpl, mostly. An event owns copies
/// of all it carries, and the engine's thread never waits for it.
sorvik::nmx::ISRTCEngineEventHandler& GetNMXNotifyAdaptor();
sorvik::nmx::ISRTCInformalEventHandler& GetNMXInformalEventHandler();
