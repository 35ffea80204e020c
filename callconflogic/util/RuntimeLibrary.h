#pragma once

#include <memory>
#include <string>

/// A library that is loaded when it is needed. It is never unloaded, because it may have left a thread
/// behind, or data that it frees when a thread of the application ends.
class RuntimeLibrary {
public:
    /// Loads a library. If that fails, returns null and writes the reason to `error`. `folder` must be an
    /// absolute path. If it is empty, the library is loaded from the folder of the lower libraries. The
    /// system's search path is not used, because it may lead to a folder in which another account has put a
    /// library.
    static std::unique_ptr<RuntimeLibrary> Load(const std::string& fileName, const std::string& folder,
                                                std::string& error);

    /// Returns null if the library has no function with this name.
    template <class Function>
    Function Find(const char* name) const {
        return reinterpret_cast<Function>(Address(name));
    }

private:
    explicit RuntimeLibrary(void* handle) : m_handle(handle) {}
    void* Address(const char* name) const;

    void* const m_handle;
};
