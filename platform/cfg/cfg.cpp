// The process-wide configuration: values by their ids.

#include "oko_cfg.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <shared_mutex>
#include <unordered_map>

namespace {

// Readers take the lock shared, writers exclusively, and it guards both maps.
struct Store {
    std::shared_mutex lock;
    std::unordered_map<uint32_t, std::vector<char>> values;
    std::unordered_map<uint32_t, std::vector<OkoCfgCallback>> callbacks;
};

// Never destroyed, so threads that still run while the process exits can use it.
Store& TheStore() {
    static Store& store = *new Store;
    return store;
}

/// Some values are passwords, so a previous value must not stay in freed memory.
void Replace(std::vector<char>& stored, const void* value, size_t size) {
    if (stored.size() != size) {
        if (!stored.empty()) explicit_bzero(stored.data(), stored.size());
        stored = std::vector<char>(size);
    }
    // With size 0 the value may be null, which memcpy must not get.
    if (size > 0) memcpy(stored.data(), value, size);
}

}  // namespace

int OkoGetGlobalCfg(uint32_t id, void* buffer, uint32_t size) {
    if (buffer == nullptr) return EINVAL;
    Store& store = TheStore();
    const std::shared_lock guard(store.lock);
    const auto found = store.values.find(id);
    if (found == store.values.end()) return ENOENT;
    const std::vector<char>& value = found->second;
    // Checked before copying, so a buffer that is too small stays untouched.
    if (value.size() > size) return ERANGE;
    std::copy(value.begin(), value.end(), static_cast<char*>(buffer));
    // The zero is added only if there is room: 4 bytes get one in a buffer of 5, but none in a
    // buffer of 4.
    if (value.size() < size) static_cast<char*>(buffer)[value.size()] = '\0';
    return 0;
}

int OkoSetGlobalCfg(uint32_t id, const void* value, uint32_t size) {
    if (value == nullptr && size > 0) return EINVAL;
    Store& store = TheStore();
    std::vector<OkoCfgCallback> callbacks;
    {
        const std::lock_guard guard(store.lock);
        // Size 0 stores an empty value, which OkoGetGlobalCfg then finds instead of returning
        // ENOENT.
        Replace(store.values[id], value, size);
        const auto found = store.callbacks.find(id);
        if (found != store.callbacks.end()) callbacks = found->second;
    }
    // Runs on a copy of the list after the lock is released, so a callback may itself read or set
    // values here.
    for (const OkoCfgCallback callback : callbacks) callback(id, value, size);
    return 0;
}

int32_t OkoGetGlobalInt32CfgWithDefVal(uint32_t id, int32_t defaultValue) {
    Store& store = TheStore();
    const std::shared_lock guard(store.lock);
    const auto found = store.values.find(id);
    int32_t value = defaultValue;
    // A value of any other size, such as a text of 3 bytes, gives the default.
    if (found != store.values.end() && found->second.size() == sizeof value) {
        memcpy(&value, found->second.data(), sizeof value);
    }
    return value;
}

int OkoSetGlobalInt32Cfg(uint32_t id, int32_t value) {
    return OkoSetGlobalCfg(id, &value, sizeof value);
}

int OkoGlobalCfgAddCallback(uint32_t id, OkoCfgCallback callback) {
    if (callback == nullptr) return EINVAL;
    Store& store = TheStore();
    const std::lock_guard guard(store.lock);
    std::vector<OkoCfgCallback>& callbacks = store.callbacks[id];
    // A function that is added twice for an id is still called once per change.
    if (std::find(callbacks.begin(), callbacks.end(), callback) == callbacks.end())
        callbacks.push_back(callback);
    return 0;
}
