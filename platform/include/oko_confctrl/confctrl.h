#pragma once

#include <cstdint>

#include "oko_confctrl/events.h"

// Conference control: the signalling with the conference servers. Requests may come from any thread and
// return at once. Their outcomes arrive as events, on a thread of this library and never during the request.

/// Receives every event. What the record points to is valid until the record, or a copy of its bytes, is
/// passed to oko_confctrl_free_msg_inner_mem.
using OkoConfctrlNotify = void (*)(uint32_t event, uint32_t param1, uint32_t param2, void* record,
                                   uint32_t length);

/// Returns 0, or an error. Then the library does not start, and returns this error.
[[nodiscard]] int oko_confctrl_init();
/// Ends the event thread. No event arrives after it has returned.
int oko_confctrl_uninit();
int oko_confctrl_log_config(uint32_t level, uint32_t sizeKb, uint32_t count, const char* folder);
void oko_confctrl_register_process_notifiy(OkoConfctrlNotify entry);
/// Frees what the event's record points to. Does nothing for events without such memory. Must not be called
/// after oko_confctrl_uninit.
void oko_confctrl_free_msg_inner_mem(uint32_t event, void* record);
int oko_confctrl_set_local_confname(const char* name);
