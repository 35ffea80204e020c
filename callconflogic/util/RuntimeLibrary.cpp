/*
 * Opens a shared library by its full path and looks up functions in it. Load settles the folder,
 * refuses a relative one and wraps the handle that Address later searches.
 */
#include "util/RuntimeLibrary.h"

#include <dlfcn.h>

#include <filesystem>

#include "oko_cfg.h"
#include "qvo_utils/common_util.h"
#include "util/Path.h"

namespace {

void* Open(const std::string& path) {
    // RTLD_NOW makes a missing symbol fail here, not at a later call.
    return dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL | RTLD_NODELETE);
}

std::string FolderOfLibraries() {
    // The address of a function in a lower library leads to their folder.
    return commonutil::CommonUtil::GetModulePath(reinterpret_cast<const void*>(&OkoGetGlobalCfg));
}

}  // namespace

std::unique_ptr<RuntimeLibrary> RuntimeLibrary::Load(const std::string& fileName, const std::string& folder,
                                                     std::string& error) {
    const std::string from = folder.empty() ? FolderOfLibraries() : folder;
    if (!std::filesystem::path(from).is_absolute()) {
        error = "not an absolute folder: " + from;
        return nullptr;
    }
    if (void* handle = Open(path::Join(from, fileName))) {
        return std::unique_ptr<RuntimeLibrary>(new RuntimeLibrary(handle));
    }
    // Must come straight after the failed dlopen, since another dl call may replace the message.
    error = dlerror();
    return nullptr;
}

void* RuntimeLibrary::Address(const char* name) const {
    return dlsym(m_handle, name);
}
