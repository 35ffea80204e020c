#pragma once

#include <string>

#include "qvo/capi/init_records.h"

/// Brings the lower libraries up in their order, and takes them down again. Logic thread only.
class ModuleInitializer {
public:
    static ModuleInitializer& GetInstance();

    int SetInitParam(const tagQvoConfInitParam* initParam);
    int UnInit();
    /// Every desktop is platform type 0, whatever the record calls it.
    int SetPlatformType(const tagQvoConfInitParam* initParam);

private:
    ModuleInitializer() = default;

    std::string m_logPath;
};
