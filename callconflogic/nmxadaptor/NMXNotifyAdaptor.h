#pragma once

#include "nmx_sdk/event_handler.h"

/// Brings every event of the NMX engine to the logic thread: to NMXNotifyImpl, mostly. An event owns copies
/// of all it carries, and the engine's thread never waits for it.
sorvik::nmx::ISRTCEngineEventHandler& GetNMXNotifyAdaptor();
sorvik::nmx::ISRTCInformalEventHandler& GetNMXInformalEventHandler();

// The steps of the engine's own work, for the timed usage event that they belong to. Any thread.
void AddSubUtEventStartFunc(const char* index, const char* subEventName);
void AddSubUtEventFinishFunc(const char* index, const char* subEventName);
