#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"

class MediaNet;
struct AnyPortProbeResult;
struct ConfInfoRecord;
struct DetectGeneralReq;

/// Where the media of the conference come from.
struct MediaNetworkInfo {
    std::string mediaIpAddr;
    uint32_t mediaPort = 0;
    uint32_t mediaValue = 0;
};

/// Media of a conference have stopped to arrive: what is tried, and when, and what the application is told.
/// Also looks now and then whether they could flow over UDP. Logic thread only.
class NoStream {
public:
    explicit NoStream(MediaNet& net);
    static NoStream& Current();  ///< that of the user's stay. There is one once there is a ConfOwner
    void Close();                ///< neither observes nor waits for anything from now on

    /// Every five seconds without media; 0 when they are back.
    void NoStreamNotify(uint32_t second);
    void HandleDataHighLoseRate();
    /// The media come from another address now.
    void RestartDetectAfterSwitchMedia(const MediaNetworkInfo* media);

    void StartMediaAvailabilityTimer(bool isFirst);
    void StopMediaAvailabilityTimer();
    static void SetMediaAvailabilityDetectInterval(uint32_t seconds);
    void ResetMediaTransSwitchCount() { m_tcp2udpCount = 0; }

private:
    bool IsNeedToDetect() const;
    bool IsNeedToDetectNoStream(const ConfInfoRecord& info) const;
    void StartNoStreamPortDetect();
    void StartDetect(const ConfInfoRecord& info, uint32_t scene);
    void StartNoStreamNetDetail();
    void DetectNoStreamCallback(bool isSuccess, uint32_t zubPort);
    void AskToReEnter(bool isSuccess, uint32_t zubPort);
    void DetectCallback(const DetectGeneralReq& request, const AnyPortProbeResult& result);
    void ChooseTransportWithoutStream(const DetectGeneralReq& request, const AnyPortProbeResult& result,
                                      bool isUdpOk, bool isTcpOk, bool areMediaBack);
    void ReconsiderTransport(const DetectGeneralReq& request, const AnyPortProbeResult& result, bool isUdpOk,
                             bool isTcpOk);
    void MediaAvailabilityTimterProc();
    void OnDetectNetworkWithoutMedia(const OkoMsgData& msg);

    MediaNet& m_net;
    std::shared_ptr<const bool> m_isOpen = std::make_shared<bool>(true);  // for detections under way
    uint32_t m_noStreamSecond = 0;
    uint32_t m_lastZubPort = 0;   // the gateway's when media began to stay away
    uint32_t m_tcp2udpCount = 0;  // how often the transport has gone back to UDP
    LogicTimer m_mediaAvailability;
    LogicTimer m_firstMediaCheck;
    static const MsgRow<NoStream> kRows[];
    MsgTable<NoStream> m_messages;
};
