#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "msgcenter/LogicTimer.h"
#include "oko_confctrl/request_records.h"

/// How the networks of the others do, as their clients or the media server report it. The application draws
/// it beside their pictures, and is told of what the user suffers from. People are named by their pid. Logic
/// thread only.
class PeerQuality {
public:
    PeerQuality();
    void Close() { m_recoverTimer.Stop(); }

    /// Who was told as bad, by userId: the running time of the last bad report.
    using BadUsers = std::map<uint32_t, uint64_t>;
    const BadUsers& GetBadUsers() const { return m_badUsers; }
    void ContinueFrom(const BadUsers& badUsers);
    void ForgetOthers();  ///< whoever comes along tells anew when he does badly

    void HandleRecvPoorNetworkQuality(const std::string& from, const CmsQualityReport& quality);
    /// Once a second: tries reports again that came before their senders were in the member list.
    void ReplayUnknownSenders();
    /// Such a report has been overtaken by another one.
    void ForgetUnknownSender(const std::string& from) { m_unknownSenders.erase(from); }

private:
    struct UnknownSender {
        uint32_t retryCount = 0;
        CmsQualityReport quality{};
    };

    bool Handle(const std::string& from, const CmsQualityReport& quality);
    void HandleCmsBroadQos(uint32_t userId, uint32_t quality);
    void HandleCmsBroadBadRecover();

    std::map<std::string, UnknownSender> m_unknownSenders;
    BadUsers m_badUsers;
    LogicTimer m_recoverTimer;
};
