#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "msgcenter/LogicTimer.h"
#include "oko_confctrl/request_records.h"

/// The quality of the participants' networks, as their clients or the media server report it. The application
/// shows it beside their pictures, and is told of what affects the user. Participants are named by their pid.
/// Logic thread only.
class PeerQuality {
public:
    PeerQuality();
    void Close() { m_recoverTimer.Stop(); }

    /// Participants whose network was reported as bad, by userId, with the run time of the last bad report.
    using BadUsers = std::map<uint32_t, uint64_t>;
    const BadUsers& GetBadUsers() const { return m_badUsers; }
    void ContinueFrom(const BadUsers& badUsers);
    void ForgetOthers();  ///< participants of the next conference report a bad network anew

    void HandleRecvPoorNetworkQuality(const std::string& from, const CmsQualityReport& quality);
    /// Called once a second. Tries reports again that came before their senders were in the member list.
    void ReplayUnknownSenders();
    /// Called when a newer report replaces the one that waits here.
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
