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
    /// The results stand in the order of the request and live until the call returns.
    virtual void OnPingResult(uint32_t scene, const tagQvoPingResult* results, uint32_t count) = 0;
};

/// What the client's own libraries share among themselves. Any thread.
class CommonUtilPrivateManager {
public:
    static CommonUtilPrivateManager& getInst();

    // The user's settings outlive the process. Both pairs work on the same entries. The functions with an
    // integer result return 0 or the database's error code; nothing is written unless all of it is.
    bool addConfigInfo(const std::string& key, const std::string& value);
    bool queryConfigInfoByKey(const std::string& key, std::string& value);
    int SingleAddConfigCache(const QvoConfigCache& entry);
    int BatchAddConfigCache(const QvoConfigCache* entries, uint32_t count);
    /// `count` says how many entries there is room for, and then how many were filled: 1, or 0 with an error.
    int QueryConfigCacheByKey(const std::string& key, QvoConfigCache* entries, int32_t* count);

    // Stored secrets, see EncryptUtils.
    std::string EncryptThenBase64Encode(std::string_view secret);
    /// Fails, and leaves the buffer empty, when the text was tampered with or the secret does not fit.
    bool Base64DecodeThenDecrypt(std::string_view stored, char* secret, size_t capacity);

    /// Masks a name, an address or a number for the log.
    std::string FilterWord(std::string_view text, int32_t type = 2);

    /// Takes a list such as "192.0.2.1:443;192.0.2.2" apart.
    std::vector<std::string> ParseIPList(std::string_view list);
    /// Leaves in a list of addresses those that speak the same version of IP as the media server. When there
    /// are none, the list stays as it is.
    void CheckSbcAddressByMrcIp(char* addresses, const char* mrcIp, size_t capacity);

    /// Pings all targets and reports once, on a thread of its own. The callback object must live until then.
    int StartPingAddr(const tagQvoPingParam* targets, uint32_t count, uint32_t scene,
                      QvoPingCallBack* callback);

private:
    CommonUtilPrivateManager() = default;
};

}  // namespace commonutil
