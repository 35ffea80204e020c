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

/// The address from which the media of the conference come.
struct MediaNetworkInfo {
    std::string mediaIpAddr;
    uint32_t mediaPort = 0;
    uint32_t mediaValue = 0;
};

/// Handles media that have stopped arriving: what is tried and when, and what the application is told. Also
/// checks now and then whether media could go over UDP. Logic thread only.
class NoStream {
public:
    explicit NoStream(MediaNet& net);
    static NoStream& Current();  ///< that of the user's stay; there is one as soon as there is a ConfOwner
    void Close();                ///< handles no more events, and stops its timers

    /// Called every five seconds without media. `second` is 0 when they are back.
    void NoStreamNotify(uint32_t second);
    void HandleDataHighLoseRate();
    /// The media come from another address now.
    void RestartDetectAfterSwitchMedia(const MediaNetworkInfo* media);

    void StartMediaAvailabilityTimer(bool isFirst);
    void StopMediaAvailabilityTimer();
    static void SetMediaAvailabilityDetectInterval(uint32_t seconds);
    void ResetMediaTransSwitchCount() { m_tcp2udpCount = 0; }

private:
    void NoteBreak() const;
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
    // Expires with Close. Then a detection under way does not call back.
    std::shared_ptr<const bool> m_isOpen = std::make_shared<bool>(true);
    uint32_t m_noStreamSecond = 0;
    uint32_t m_lastZubPort = 0;   // the gateway's port when media stopped arriving
    uint32_t m_tcp2udpCount = 0;  // how often the transport has gone back to UDP
    LogicTimer m_mediaAvailability;
    LogicTimer m_firstMediaCheck;
    static const MsgRow<NoStream> kRows[];
    MsgTable<NoStream> m_messages;
};
