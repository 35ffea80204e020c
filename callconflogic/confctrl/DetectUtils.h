#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"

struct AnyPortProbeResult;
struct tagQvoLoginProxy;

/// Asks which ports answer. If no answer comes, the request ends after 15 seconds without a report.
struct DetectGeneralReq {
    enum Scene : uint32_t { kEnterConf = 0, kNoStreamPorts = 1, kNoStreamIce = 4, kMediaAvailability = 5 };

    Scene detectScene = kNoStreamPorts;
    std::string detectAddr = {};  ///< of the media server
    uint32_t port = 0;
    uint32_t tcpPort = 0;
    std::vector<std::string> zubAddrList = {};  ///< gateways
    uint32_t nostreamSecond = 0;
    /// The first two scenes report the gateway port that answered, the others the whole result.
    std::function<void(bool isSuccess, uint32_t port)> onPort = {};
    std::function<void(const DetectGeneralReq& request, const AnyPortProbeResult& result)> onResult = {};
};

/// The state of one part of the network.
struct DetectDetailInfo {
    enum Part : int32_t { kOuterNet = 2, kMeetingNet = 3, kMediaServer = 4, kMedia = 5 };

    int32_t part = 0;
    int32_t averageDelay = -1;
    int32_t discard = -1;
};

/// Asks for the state of the parts of the network. One answer comes, after at most 15 seconds, with what is
/// known by then. If the request is refused, no answer comes.
struct DetectNetDetailReq {
    bool withMedia = false;  ///< also the path to the media server
    uint32_t nostreamSecond = 0;
    std::function<void(const DetectNetDetailReq& request, const std::vector<DetectDetailInfo>& details)>
        onDetails = {};
};

/// Finds out which paths through the network are open. The caller decides what follows. Logic thread only.
class DetectUtils {
public:
    static DetectUtils& GetInstance();

    // ---- The media server of the conference ----
    void SetMediaIp(const std::string& ip);
    const std::string& GetMediaIp() const { return m_mediaIp; }
    void SetMediaPort(uint32_t port);
    void SetMediaSupportIce(uint32_t isSupportIce);
    /// `address` may contain a port.
    void SetMsAddr(const std::string& address);
    const std::string& GetMsAddr() const { return m_msAddr; }

    // ---- Detection ----
    /// For usage events: the conference that a detection is for.
    struct Conf {
        std::string confId;
        std::string attendeeNum;  ///< the user's number
        std::string pid;
        int64_t joinRoomTime = 0;  ///< seconds since 1970
        uint32_t isLinkUnestablish = 0;
    };
    void SetConf(const Conf& conf) { m_conf = conf; }
    const Conf& GetConf() const { return m_conf; }
    int StartDetect(const DetectGeneralReq& request);
    int StartDetectNetDetail(const DetectNetDetailReq& request);
    /// Called when the conference has ended. Drops the requests that still wait for an answer, because they
    /// were about it.
    void ForgetRequests();

    /// How media pass the firewall: through a gateway (0, 3) or through a tunnel (1). Only tests set it so
    /// far.
    uint32_t GetMediaFireWallMode() const { return m_mediaFireWallMode; }
    void SetMediaFireWallMode(uint32_t mode) { m_mediaFireWallMode = mode; }
    static constexpr uint32_t kNoPort = 0;
    uint32_t GetCurrentPort() const { return m_currentPort; }  ///< the gateway port that answered last
    void SetCurrentPort(uint32_t port);
    /// Counts how often in a row the media have not come back. Returns 1, 2, 3, 1, … with each call.
    uint32_t CountNoStreamSeries();
    void SetNoStreamSeriesTime(uint32_t count);  ///< 0 when a join begins

    // ---- The login ----
    void SetDetectLoginParams(const tagQvoLoginProxy&) {}  ///< probes find their proxy by themselves
    /// The address of the gateway. It decides in which region to probe.
    void SetYelAddress(const std::string& address);

private:
    /// The addresses in a detail request to conference control. Each part of the network has its own place.
    static constexpr size_t kSlots = 6;

    struct GeneralDetect {
        DetectGeneralReq request;
        uint32_t delayTime = 0;  // seconds
    };
    struct DetailDetect {
        DetectNetDetailReq request;
        std::array<bool, kSlots> isAwaited{};
        std::vector<DetectDetailInfo> details = {};
        uint32_t delayTime = 0;
    };

    DetectUtils();

    uint32_t GetDetectSn();
    void Store(uint32_t sn, const DetectGeneralReq& request);
    void Store(uint32_t sn, DetailDetect detect);
    void OnDetectTimerCallback();
    void Finish(uint32_t sn);

    void DetectEnterConf(uint32_t sn, const DetectGeneralReq& request);
    void DetectNostream(uint32_t sn, const DetectGeneralReq& request);
    void DetectNmxNostream(uint32_t sn, const DetectGeneralReq& request);
    int StartDetectNetDetailZub(const DetectNetDetailReq& request);
    int StartDetectNetDetailStg(const DetectNetDetailReq& request);

    void OnDetectAnyPortResult(const OkoMsgData& msg);
    void OnDetectZubDetailResult(const OkoMsgData& msg);
    void OnDetectSingleNetDetailResult(const OkoMsgData& msg);
    void DealDetectResult(const OkoMsgData& msg);

    static const MsgRow<DetectUtils> kMessages[];

    Conf m_conf;
    std::string m_mediaIp;
    uint32_t m_mediaPort = 0;
    uint32_t m_isSupportIce = 0;
    std::string m_msAddr;
    uint32_t m_mediaFireWallMode = 0;
    uint32_t m_currentPort = kNoPort;
    uint32_t m_noStreamSeriesTime = 0;
    std::string m_yelAddress;
    std::string m_outerUrl;
    std::string m_bussinessUrl;

    uint32_t m_lastSn = 100000;
    std::map<uint32_t, GeneralDetect> m_generalDetects;
    std::map<uint32_t, DetailDetect> m_detailDetects;
    LogicTimer m_timer;

    MsgTable<DetectUtils> m_messages;
};
