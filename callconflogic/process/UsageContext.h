#pragma once

/// Lets usage events ask the rest of the library.
void ConnectUsageEvents();
