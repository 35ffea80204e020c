#pragma once

/// Registers the library's UtContext, which answers the questions of usage events.
void ConnectUsageEvents();
