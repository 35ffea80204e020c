#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

/// A new folder, which is removed with this object.
class TempFolder {
public:
    TempFolder() : m_path(std::filesystem::temp_directory_path() / "qvo_test_XXXXXX") {
        if (mkdtemp(m_path.data()) == nullptr) std::abort();
    }
    ~TempFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(m_path, ignored);
    }
    TempFolder(const TempFolder&) = delete;
    TempFolder& operator=(const TempFolder&) = delete;

    const std::string& Path() const { return m_path; }

private:
    std::string m_path;
};
