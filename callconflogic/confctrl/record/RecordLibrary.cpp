/*
 * Loads the recording library on first use and hands the same object to later callers. A mutex
 * makes callers on other threads wait for a load in progress.
 */
#include "confctrl/record/RecordLibrary.h"

#include <mutex>

#include "qvo_utils/common_util.h"
#include "util/Log.h"
#include "util/RuntimeLibrary.h"

namespace {

constexpr char kFileName[] = "libqvo_record.so";

struct Loaded {
    std::mutex mutex;
    const RecordLibrary* library = nullptr;
};

std::string FolderOfThisLibrary() {
    static const char here = 0;
    return commonutil::CommonUtil::GetModulePath(&here);
}

}  // namespace

const RecordLibrary* RecordLibrary::Load(std::string& error) {
    // Never destroyed, so threads that still run while the process exits can lock it.
    static Loaded& loaded = *new Loaded;
    const std::lock_guard lock(loaded.mutex);
    // A failure leaves this null, so the next call tries again.
    if (loaded.library) return loaded.library;

    const auto file = RuntimeLibrary::Load(kFileName, FolderOfThisLibrary(), error);
    const auto get = file ? file->Find<const RecordLibrary* (*)()>("QvoRecordLibrary") : nullptr;
    if (get) return loaded.library = get();
    if (file) error = std::string(kFileName) + " has no recording";
    LOG(Error) << "Recordings cannot be written: " << error;
    return nullptr;
}
