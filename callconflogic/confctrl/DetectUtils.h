#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct AnyPortProbeResult;

/// Asks which ports answer. A request that gets no answer ends without a word after 15 seconds.
struct DetectGeneralReq {
    enum Scene : uint32_t { kNoStreamPorts = 1, kNoStreamIce = 4, kMediaAvailability = 5 };

    Scene detectScene = kNoStreamPorts;
    std::string detectAddr = {};  ///< of the media server
    uint32_t port = 0;
    uint32_t tcpPort = 0;
    std::vector<std::string> zubAddrList = {};  ///< gateways
    uint32_t nostreamSecond = 0;
    /// Which gateway port answered, for the first scene; the other two have the result as it came.
    std::function<void(bool isSuccess, uint32_t port)> onPort = {};
    std::function<void(const DetectGeneralReq& request, const AnyPortProbeResult& result)> onResult = {};
};

/// How one part of the network does.
struct DetectDetailInfo {
    enum Part : int32_t { kOuterNet = 2, kMeetingNet = 3, kMediaServer = 4, kMedia = 5 };

    int32_t part = 0;
    int32_t averageDelay = -1;
    int32_t discard = -1;
};

/// Asks how the parts of the network do. Always answered once an answer is due, if only by nothing.
struct DetectNetDetailReq {
    bool withMedia = false;  ///< also the way to the media
    uint32_t nostreamSecond = 0;
    std::function<void(const DetectNetDetailReq& request, const std::vector<DetectDetailInfo>& details)>
        onDetails = {};
};

struct tagQvoLoginProxy;

/// Finds out which ways through the network are open. Logic thread only.
class DetectUtils {
public:
    static DetectUtils& GetInstance();

    // ---- The media server of the conference ----
    void SetMediaIp(const std::string& ip);
    void SetMsAddr(const std::string&) {}
    void SetYelAddress(const std::string&) {}
    std::string GetMediaIp() const;
    void SetMediaPort(uint32_t port);
    void SetMediaSupportIce(uint32_t isSupportIce);

    // ---- Detection ----
    /// For usage events: the conference that a detection is for.
    struct Conf {
        std::string confId;
        std::string attendeeNum;  ///< the user's number
        std::string pid;
        int64_t joinRoomTime;  ///< seconds since 1970
        uint32_t isLinkUnestablish;
    };
    void SetConf(const Conf& conf);
    int StartDetect(const DetectGeneralReq& request);
    int StartDetectNetDetail(const DetectNetDetailReq& request);

    /// Whether media pass the firewall through a gateway (0, 3) or through the tunnel (1).
    uint32_t GetMediaFireWallMode() const;
    static constexpr uint32_t kNoPort = 0;
    uint32_t GetCurrentPort() const;  ///< the gateway port that answered last
    void SetCurrentPort(uint32_t port);
    /// How often in a row media have stayed away for good: 1, 2, 3, 1, … with each call.
    uint32_t CountNoStreamSeries();
    void SetNoStreamSeriesTime(uint32_t count);  ///< 0 when a join begins

    // ---- The login ----
    void SetDetectLoginParams(const tagQvoLoginProxy& proxy);
};
