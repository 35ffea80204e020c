#pragma once

#include <cstdint>

// The configuration of the process: values with numeric ids, shared by all libraries. Any thread.

/// Copies the value into `buffer`, and adds a terminating zero if there is room. Returns 0, or an errno value
/// when the id was never written or the buffer is too small. The buffer then stays unchanged.
int OkoGetGlobalCfg(uint32_t id, void* buffer, uint32_t size);
int OkoSetGlobalCfg(uint32_t id, const void* value, uint32_t size);

/// Also returns the default when the stored value is not a 32-bit number.
int32_t OkoGetGlobalInt32CfgWithDefVal(uint32_t id, int32_t defaultValue);
int OkoSetGlobalInt32Cfg(uint32_t id, int32_t value);

/// Calls `callback` after every write of the id, even if the value stays the same. The call comes on the
/// writing thread, with no lock held. Adding the same callback again has no effect.
using OkoCfgCallback = void (*)(uint32_t id, const void* value, uint32_t size);
int OkoGlobalCfgAddCallback(uint32_t id, OkoCfgCallback callback);
