#include "util/RuntimeLibrary.h"

#include <dlfcn.h>

#include "oko_cfg.h"
#include "qvo_utils/common_util.h"
#include "util/Path.h"

namespace {

void* Open(const std::string& path) {
    return dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
}

void* OpenWhereLibrariesAre(const std::string& fileName) {
    const void* neighbour = reinterpret_cast<const void*>(&OkoGetGlobalCfg);
    const std::string folder = commonutil::CommonUtil::GetModulePath(neighbour);
    void* handle = Open(path::Join(folder, fileName));
    return handle ? handle : Open(fileName);
}

}  // namespace

std::unique_ptr<RuntimeLibrary> RuntimeLibrary::Load(const std::string& fileName, const std::string& folder,
                                                     std::string& error) {
    void* handle = folder.empty() ? OpenWhereLibrariesAre(fileName) : Open(path::Join(folder, fileName));
    if (handle) return std::unique_ptr<RuntimeLibrary>(new RuntimeLibrary(handle));
    error = dlerror();
    return nullptr;
}

RuntimeLibrary::~RuntimeLibrary() {
    dlclose(m_handle);
}

void* RuntimeLibrary::Address(const char* name) const {
    return dlsym(m_handle, name);
}
