#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "msgcenter/MsgTable.h"

/// One address at which a media relay (MRC) may answer.
struct QvoMrcDetectAddr {
    std::string addr;
    uint32_t port = 0;
    uint32_t useProxy = 0;
    uint32_t isDomain = 0;
};
struct QvoMrcDetectMrcList {
    std::string sn;  ///< names the room join that needs the address
    std::vector<QvoMrcDetectAddr> addrs;
};

/// The way to the media relay (MRC) of a room: what its name stands for, and which of its addresses answers.
/// Several rooms may be on their way; each has its text (sn), under which NMXAdaptor gets what is found.
/// Logic thread only.
class MediaRelay {
public:
    static MediaRelay& GetInstance();

    void StartDnsMrcDomainResolve(const std::string& domainUrl, const std::string& sn);
    /// Only in a conference. What is returned is 0 when there will be a result.
    int StartMrcAddressDetect(const QvoMrcDetectMrcList& list);

private:
    MediaRelay();
    void HandleMrcDnsResolveResult(const OkoMsgData& msg);
    void HandleDetectMrcResult(const OkoMsgData& msg);
    void HandleJoinRoomFailed(const OkoMsgData& msg);

    std::string m_mrcDetectSn;  // of the latest search
    static const MsgRow<MediaRelay> kRows[];
    MsgTable<MediaRelay> m_messages;
};
