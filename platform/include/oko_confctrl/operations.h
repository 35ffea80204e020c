#pragma once

// All requests to the conference-control library, grouped by subject. A request for one conference takes the
// conference's handle first. It returns 0 when the library has accepted it, or an error code. The outcome of
// an accepted request arrives later as an event; event_records.h names the event of each request. Any thread
// may call, and no call waits for a server.

#include "oko_confctrl/attendee_operations.h"
#include "oko_confctrl/conf_operations.h"
#include "oko_confctrl/server_operations.h"
