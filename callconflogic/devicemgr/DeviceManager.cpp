#include "devicemgr/DeviceManager.h"

DeviceManager& DeviceManager::GetInstance() {
    static auto& instance = *new DeviceManager;
    return instance;
}

DeviceManager::DeviceManager() = default;
