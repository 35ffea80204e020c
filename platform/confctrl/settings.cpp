#include "confctrl/settings.h"

#include <algorithm>
#include <mutex>

#include "oko_commonlib/log_stream.h"
#include "oko_confctrl/confctrl.h"

namespace {

struct LocalName {
    std::mutex mutex;
    std::string name;
};

LocalName& GetLocalName() {
    static auto* name = new LocalName;
    return *name;
}

}  // namespace

/// All libraries of the platform write to one log, which limits the size of its files by itself.
int oko_confctrl_log_config(uint32_t level, uint32_t, uint32_t, const char* folder) {
    if (!folder || !*folder || !LogStream::SetFolder(folder)) return 1;
    LogStream::SetLevel(static_cast<LogStream::Level>(std::min<uint32_t>(level, LogStream::Debug)));
    return 0;
}

int oko_confctrl_set_local_confname(const char* name) {
    LocalName& local = GetLocalName();
    std::lock_guard lock(local.mutex);
    local.name = name ? name : "";
    return 0;
}

namespace confctrl {

std::string LocalConfName() {
    LocalName& local = GetLocalName();
    std::lock_guard lock(local.mutex);
    return local.name;
}

}  // namespace confctrl
