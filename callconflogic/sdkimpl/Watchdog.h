#pragma once

/// Frees both watchdog timers; part of the shutdown. Any thread but a timer's.
void StopWatchdog();
