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

/// Finds the media relay (MRC) of a room: resolves its name, and finds out which of its addresses answers.
/// Several rooms may be joined at the same time. The text `sn` names the join to which a result belongs.
/// NMXAdaptor gets the results. Logic thread only.
class MediaRelay {
public:
    static MediaRelay& GetInstance();

    void StartDnsMrcDomainResolve(const std::string& domainUrl, const std::string& sn);
    /// Fails outside of a conference. Returns 0 if a result will follow.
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
