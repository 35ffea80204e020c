#pragma once

// All requests to the conference-control library, by what they are about. Those for one conference take its
// handle first. A request returns 0 when the library has accepted it, else its error code; the outcome of an
// accepted one arrives later as an event (event_records.h names it for each request). Any thread may call,
// and nothing waits for a server.

#include "oko_confctrl/attendee_operations.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/server_operations.h"
