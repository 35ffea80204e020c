// The device, the paths, and usage events.

#include "qvo_utils/common_util.h"

#include <dlfcn.h>

#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "track/telemetry.h"
#include "utils/data_folder.h"

namespace commonutil {
namespace {

struct Device {
    std::mutex lock;
    std::string guid;
};

Device& TheDevice() {
    static Device& device = *new Device;
    return device;
}

// A field may fill its array without a terminating null, so the search stops at N: a char[4]
// holding "abcd" gives four characters.
template <size_t N>
std::string Text(const char (&field)[N]) {
    return std::string(field, strnlen(field, N));
}

// The fields are arrays and cannot be null, so the result code and conference id always have a
// value here, even if it is empty.
sim::UserTrack ToUserTrack(const tagQvoUtilSpecialParam& track) {
    return {.type = Text(track.type),
            .eventName = Text(track.eventName),
            .resultCode = Text(track.resultCode),
            .confId = Text(track.confId),
            .args = Text(track.args)};
}

// Finds the mapping that contains the address. The end of a range is exclusive: in 1000-2000,
// address 1fff belongs to it and 2000 does not.
std::string FileMappedAt(const void* address) {
    std::ifstream mappings("/proc/self/maps");
    for (std::string line; std::getline(mappings, line);) {
        uintptr_t begin = 0;
        uintptr_t end = 0;
        if (std::sscanf(line.c_str(), "%" SCNxPTR "-%" SCNxPTR, &begin, &end) != 2) continue;
        const auto wanted = reinterpret_cast<uintptr_t>(address);
        // A mapping without a file has no slash. The minimum then makes substr return an empty
        // text; with npos it would throw.
        if (begin <= wanted && wanted < end) return line.substr(std::min(line.find('/'), line.size()));
    }
    return {};
}

}  // namespace

CommonUtil& CommonUtil::getInst() {
    static CommonUtil instance;
    return instance;
}

// Each library of this client has its own range of error codes, so no conversion is needed.
uint32_t CommonUtil::GetGlobalErrorCode(int32_t code) {
    return static_cast<uint32_t>(code);
}

std::string CommonUtil::GetModulePath(const void* address) {
    Dl_info module;
    // dladdr returns 0 if no loaded module contains the address.
    if (dladdr(address, &module) == 0 || module.dli_fname == nullptr) return {};
    std::filesystem::path file = module.dli_fname;
    // The name may be relative to the folder in which the process was when it loaded the module. By now, the
    // process may be in another folder.
    if (file.is_relative()) file = FileMappedAt(address);
    // Resolves dots in the text alone, without the disk: /opt/app/lib/../bin/x.so gives
    // /opt/app/bin. An empty file name gives an empty folder.
    return file.lexically_normal().parent_path();
}

void CommonUtil::SetDeviceGuid(const std::string& guid) {
    Device& device = TheDevice();
    const std::lock_guard guard(device.lock);
    device.guid = guid;
}

int CommonUtil::GetDeviceGuid(char* buffer, uint32_t size) {
    if (buffer == nullptr || size == 0) return 1;
    Device& device = TheDevice();
    const std::lock_guard guard(device.lock);
    // The terminating null needs a place too: a guid of 36 characters needs 37 bytes. If it does
    // not fit, the caller gets 1 and an empty string. A guid that was never set gives 0 and an
    // empty string.
    const bool fits = device.guid.size() < size;
    buffer[0] = '\0';
    if (fits) memcpy(buffer, device.guid.c_str(), device.guid.size() + 1);
    return fits ? 0 : 1;
}

void CommonUtil::SetUserDataPath(const std::string& folder) {
    SetDataFolder(folder);
}

// Unlike SetUserDataPath, this copies the user's files before it switches. If that fails, the old
// folder stays in use, which the caller can see only through GetUserDataPath.
void CommonUtil::MoveUserDataPath(const std::string& folder) {
    MoveDataFolder(folder);
}

std::string CommonUtil::GetUserDataPath() {
    return DataFolder();
}

int CommonUtil::UTAddUserTrack(const tagQvoUtilSpecialParam& track) {
    telemetry::AddTrack(ToUserTrack(track));
    return 0;
}

int CommonUtil::UTStartEvent(const char* indexName, uint32_t length) {
    if (indexName == nullptr) return 1;
    // The length decides where the name ends, not a null. The calls for one event must count
    // alike: a length that includes the null makes a different key.
    telemetry::StartEvent({indexName, length});
    return 0;
}

int CommonUtil::UTAddSubEvent(const char* indexName, uint32_t length, const tagQvoSubEventParam& step) {
    if (indexName == nullptr) return 1;
    telemetry::AddStep({indexName, length}, {Text(step.subEventName), step.isSuccess});
    return 0;
}

int CommonUtil::UTFinishEvent(const char* indexName, uint32_t length, const tagQvoUtilSpecialParam& track) {
    if (indexName == nullptr) return 1;
    telemetry::FinishEvent({indexName, length}, ToUserTrack(track));
    return 0;
}

// Goes to the calls, not the tracks: sim::TrackCalls finds it and sim::UserTracks does not.
int CommonUtil::UTAddMediaTrack(const tagQvoUtilSpecialParam& track, bool isImmediate) {
    telemetry::AddCall("UTAddMediaTrack", {Text(track.type), Text(track.args), std::to_string(isImmediate)});
    return 0;
}

int CommonUtil::UTUploadData() {
    // Only recorded, nothing is sent. Each call adds one empty argument list to what
    // sim::TrackCalls returns.
    telemetry::AddCall("UTUploadData", {});
    return 0;
}

}  // namespace commonutil
