#pragma once

#include <cstdint>
#include <string>

namespace commonutil {

/// A usage event. Set all bytes to zero before filling it. Every text ends with a zero.
struct tagQvoUtilSpecialParam {
    char type[16];
    char eventName[256];
    char resultCode[256];
    char confId[256];
    char args[8192];  ///< JSON
    uint32_t reserved1;
};
static_assert(sizeof(tagQvoUtilSpecialParam) == 8980);

/// A step of a timed event.
struct tagQvoSubEventParam {
    char subEventName[256];
    bool isSuccess;
};
static_assert(sizeof(tagQvoSubEventParam) == 257);

/// What all libraries of the client share. Any thread. Results are 0 for success.
class CommonUtil {
public:
    static CommonUtil& getInst();

    /// Converts an error code of any library to the code that the application receives. 0 stays 0.
    static uint32_t GetGlobalErrorCode(int32_t code);
    /// Returns the folder of the library or program that contains this function or text, without a separator
    /// at the end.
    static std::string GetModulePath(const void* address);

    void SetDeviceGuid(const std::string& guid);
    /// If the text does not fit, this fails and leaves the buffer empty.
    int GetDeviceGuid(char* buffer, uint32_t size);

    /// Sets where the user's settings and keys are kept from now on. The default is the folder "qvo_conf" in
    /// the desktop's data folder of the user.
    void SetUserDataPath(const std::string& folder);
    /// Does the same, and keeps what the user has stored: if the new folder contains no files of this
    /// library, the files of the previous folder are copied there. Nothing changes when other accounts of the
    /// computer can write to the new folder.
    ///
    /// Earlier versions of the library lack this function. Then the settings stay in the default folder.
    [[gnu::weak]] void MoveUserDataPath(const std::string& folder);
    /// Returns that folder, and makes it if necessary. Other accounts of the computer cannot read it.
    std::string GetUserDataPath();

    // Usage events. They are reported at once, or timed: from a start, over steps, to the end. The index name
    // connects the calls of one timed event.
    int UTAddUserTrack(const tagQvoUtilSpecialParam& track);
    int UTStartEvent(const char* indexName, uint32_t length);
    int UTAddSubEvent(const char* indexName, uint32_t length, const tagQvoSubEventParam& step);
    int UTFinishEvent(const char* indexName, uint32_t length, const tagQvoUtilSpecialParam& track);
    int UTAddMediaTrack(const tagQvoUtilSpecialParam& track, bool isImmediate);
    int UTUploadData();

private:
    CommonUtil() = default;
};

}  // namespace commonutil
