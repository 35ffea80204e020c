#pragma once

#include <memory>
#include <string>

/// A library that is loaded when somebody wants it, and unloaded with this object.
class RuntimeLibrary {
public:
    /// Null when it cannot be loaded; `error` says why. Without a folder, which must be absolute, it is
    /// looked for beside the lower libraries. Never searched for by name: whoever can name a folder would
    /// have his code run.
    static std::unique_ptr<RuntimeLibrary> Load(const std::string& fileName, const std::string& folder,
                                                std::string& error);
    ~RuntimeLibrary();
    RuntimeLibrary(const RuntimeLibrary&) = delete;
    RuntimeLibrary& operator=(const RuntimeLibrary&) = delete;

    /// Null when the library has no function of this name.
    template <class Function>
    Function Find(const char* name) const {
        return reinterpret_cast<Function>(Address(name));
    }

private:
    explicit RuntimeLibrary(void* handle) : m_handle(handle) {}
    void* Address(const char* name) const;

    void* const m_handle;
};
