#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace commonutil {

/// An entry of the user's settings.
struct QvoConfigCache {
    std::string m_strKey;
    std::string m_strValue;
};

struct tagQvoPingParam {
    uint32_t addrType;
    char address[256];
    uint32_t count;
    uint32_t timeout;  ///< milliseconds
    uint32_t reserved1;
    uint32_t reserved2;
};

struct tagQvoPingResult {
    char address[256];
    uint32_t sentCount;
    uint32_t lostCount;
    uint32_t delay;  ///< milliseconds on average; 0 when nothing came back
};

class QvoPingCallBack {
public:
    virtual ~QvoPingCallBack() = default;
    /// The results are in the order of the request, and valid during the call.
    virtual void OnPingResult(uint32_t scene, const tagQvoPingResult* results, uint32_t count) = 0;
};

/// What the client's own libraries share with each other. Any thread.
class CommonUtilPrivateManager {
public:
    static CommonUtilPrivateManager& getInst();

    // The user's settings, which are kept after the process has ended. Both groups of functions work on the
    // same entries. Functions with an integer result return 0 or the database's error code. If one entry
    // cannot be written, none is.
    bool addConfigInfo(const std::string& key, const std::string& value);
    bool queryConfigInfoByKey(const std::string& key, std::string& value);
    int SingleAddConfigCache(const QvoConfigCache& entry);
    int BatchAddConfigCache(const QvoConfigCache* entries, uint32_t count);
    /// `count` says how many entries fit, and returns how many were filled: 1, or 0 after an error.
    int QueryConfigCacheByKey(const std::string& key, QvoConfigCache* entries, int32_t* count);

    // Stored secrets. See EncryptUtils.
    std::string EncryptThenBase64Encode(std::string_view secret);
    /// If the text was changed, or the secret does not fit, this fails and leaves the buffer empty.
    bool Base64DecodeThenDecrypt(std::string_view stored, char* secret, size_t capacity);

    /// Masks a name, an address or a number for the log.
    std::string FilterWord(std::string_view text, int32_t type = 2);

    /// Splits a list such as "192.0.2.1:443;192.0.2.2".
    std::vector<std::string> ParseIPList(std::string_view list);
    /// Removes from the list all addresses with another IP version than the media server's. If none would be
    /// left, the list stays unchanged.
    void CheckSbcAddressByMrcIp(char* addresses, const char* mrcIp, size_t capacity);

    /// Pings all targets and reports once, on a separate thread. The callback object must exist until then.
    int StartPingAddr(const tagQvoPingParam* targets, uint32_t count, uint32_t scene,
                      QvoPingCallBack* callback);

private:
    CommonUtilPrivateManager() = default;
};

}  // namespace commonutil
