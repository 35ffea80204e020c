#pragma once

#include "nmx_sdk/event_handler.h"

/// Brings every event of the NMX engine to the logic thread, mostly to NMXNotifyImpl. An event owns copies of
/// all that it carries, and the engine's thread never waits for it.
sorvik::nmx::ISRTCEngineEventHandler& GetNMXNotifyAdaptor();
sorvik::nmx::ISRTCInformalEventHandler& GetNMXInformalEventHandler();
