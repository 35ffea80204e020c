#pragma once

/// Frees both watchdog timers. Called in the shutdown, on any thread except a timer's.
void StopWatchdog();
