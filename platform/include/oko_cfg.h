#pragma once

#include <cstdint>

// The process-wide configuration: values under numeric ids, shared by all libraries. Any thread.

/// Copies the value into `buffer`, and ends it with a zero where there is room. Returns 0, or an errno value
/// when the id was never written or the buffer is too small; it is then left alone.
int OkoGetGlobalCfg(uint32_t id, void* buffer, uint32_t size);
int OkoSetGlobalCfg(uint32_t id, const void* value, uint32_t size);

/// The default also stands for a value that is no 32-bit number.
int32_t OkoGetGlobalInt32CfgWithDefVal(uint32_t id, int32_t defaultValue);
int OkoSetGlobalInt32Cfg(uint32_t id, int32_t value);

/// Calls `callback` after every write of the id, also of the same value, on the writing thread, with no lock
/// held. Adding it again changes nothing.
using OkoCfgCallback = void (*)(uint32_t id, const void* value, uint32_t size);
int OkoGlobalCfgAddCallback(uint32_t id, OkoCfgCallback callback);
