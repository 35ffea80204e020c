#pragma once

#include <list>
#include <string>

#include "confctrl/record/YuvUtil.h"

/// Names as pictures. Keeps the fifty that were used last. One thread at a time.
class RecordNameCacheMgr {
public:
    static constexpr size_t kMaxNames = 50;

    /// Null when the name cannot be drawn. Valid until the next call.
    const I420Picture* GetNameImage(const std::string& name);

private:
    struct RecordNameCache {
        std::string name;
        I420Picture picture;
    };
    std::list<RecordNameCache> m_names;  // the latest used first
};
