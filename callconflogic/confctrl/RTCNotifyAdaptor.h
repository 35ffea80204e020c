#pragma once

#include "rtc_sdk/event_handler.h"

/// Brings every event of the RTC engine to the logic thread, mostly to RTCNotifyImpl. An event owns copies of
/// all that it carries, and the engine's thread never waits for it.
sorvik::rtc::ISRTCEngineEventHandler& GetRTCNotifyAdaptor();
