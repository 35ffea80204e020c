#include "utils/data_folder.h"

#include <sys/stat.h>

#include <cstdlib>
#include <filesystem>

namespace commonutil {
namespace {

std::string DefaultFolder() {
    if (const char* data = getenv("XDG_DATA_HOME"); data != nullptr && *data == '/') {
        return std::string(data) + "/qvo_conf";
    }
    if (const char* home = getenv("HOME"); home != nullptr && *home == '/') {
        return std::string(home) + "/.local/share/qvo_conf";
    }
    return "/dev/null/qvo_conf";  // cannot be made, and whoever needs it is told so
}

struct Place {
    std::mutex lock;
    std::string folder = DefaultFolder();
};

Place& ThePlace() {
    static Place& place = *new Place;
    return place;
}

}  // namespace

std::string DataFolder() {
    Place& place = ThePlace();
    const std::lock_guard guard(place.lock);
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(place.folder).parent_path(), ignored);
    mkdir(place.folder.c_str(), 0700);
    return place.folder;
}

void SetDataFolder(const std::string& folder) {
    Place& place = ThePlace();
    const std::lock_guard guard(place.lock);
    place.folder = folder.empty() ? DefaultFolder() : folder;
}

}  // namespace commonutil
