#pragma once

#include <cstdint>
#include <string>

namespace commonutil {

/// A usage event. Zeroed before it is filled; every text ends with a zero.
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

/// What every library of the client shares. Any thread. Results are 0 for success.
class CommonUtil {
public:
    static CommonUtil& getInst();

    /// The code that the application receives for a code of any library. 0 stays 0.
    static uint32_t GetGlobalErrorCode(int32_t code);
    /// The folder of the library or program that this function or text belongs to, with no separator at its
    /// end.
    static std::string GetModulePath(const void* address);

    void SetDeviceGuid(const std::string& guid);
    /// Fails, and leaves the buffer empty, when the text does not fit.
    int GetDeviceGuid(char* buffer, uint32_t size);

    /// Where the user's settings and keys are kept from now on, instead of "qvo_conf" in the data folder that
    /// the desktop gives to each user.
    void SetUserDataPath(const std::string& folder);
    /// The same, and brings along what the user has stored: a folder without files of ours gets copies of
    /// those from the folder before. Nothing changes when other accounts of the computer can write to the new
    /// folder.
    void MoveUserDataPath(const std::string& folder);
    /// That folder, made if need be; nobody else may look into it.
    std::string GetUserDataPath();

    // Usage events: at once, or timed from a start over its steps to the end, paired by the index name.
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
