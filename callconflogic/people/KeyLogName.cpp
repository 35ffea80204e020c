#include "people/KeyLogName.h"

#include <algorithm>
#include <mutex>

namespace {

std::mutex s_mutex;
std::string& s_name = *new std::string;  // under the lock

/// Replaces all characters but letters, digits, "-" and "_". The ids come from the servers, and a file name
/// must not lead to another folder.
std::string SafeForFileName(std::string_view id) {
    std::string text(id);
    std::ranges::replace_if(
        text,
        [](unsigned char c) {
            return !(c >= '0' && c <= '9') && !(c >= 'a' && c <= 'z') && !(c >= 'A' && c <= 'Z') &&
                   c != '-' && c != '_';
        },
        '_');
    return text;
}

}  // namespace

void keylogname::Set(std::string_view confId, std::string_view participantId) {
    std::string name;
    if (!confId.empty() && !participantId.empty()) {
        name = SafeForFileName(confId) + '_' + SafeForFileName(participantId) + ".zip";
    }
    std::lock_guard lock(s_mutex);
    s_name = std::move(name);
}

std::string keylogname::Get() {
    std::lock_guard lock(s_mutex);
    return s_name;
}
