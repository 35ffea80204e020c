#pragma once

#include "rtc_sdk/event_handler.h"

/// Brings every event of the RTC engine to the logic thread: to RTCNotifyImpl, mostly. An event owns copies
/// of all it carries, and the engine's thread never waits for it.
sorvik::rtc::ISRTCEngineEventHandler& GetRTCNotifyAdaptor();
