#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>

#include "oko_confctrl/request_records.h"

namespace Json {
class Value;
}
class IConference;
class PeerQuality;

/// What the media server (MRC) reports of the networks and computers of the user and all participants, as
/// JSON. Only networks matter. Each user with a bad network is kept here until the server reports a better
/// one. As in the server's records, "user" means any participant here. Logic thread only.
class MrcStatus {
public:
    MrcStatus(IConference& conf, PeerQuality& peers) : m_conf(conf), m_peers(peers) {}

    using User = std::pair<std::string, std::string>;  ///< room and user id
    using BadUsers = std::map<User, CmsQualityReport>;
    const BadUsers& GetBadUsers() const { return m_badQosUsers; }
    void ContinueFrom(const BadUsers& badUsers) { m_badQosUsers = badUsers; }
    void ForgetOthers() {
        m_badQosUsers.clear();
        m_ownVideo = {};  // it was one of these measurements
    }

    void HandleNetStatus(const std::string& json);
    static void HandleDeviceStatus(const std::string& json);

    /// The user's own video, as the server last measured it.
    const MediaQualityReport& GetOwnVideo() const { return m_ownVideo; }

private:
    /// Keeps the measurement if `user` is the user of this client.
    void KeepOwnVideo(const User& user, const MediaQualityReport& video);
    void HandleUser(const Json::Value& report);
    void HandleMeasured(const User& user, const Json::Value& status, uint32_t operType);
    void HandleWatched(const User& user, uint32_t watchType);
    void HandleRecovered(const User& user);
    void ClearBadQosUserList(const Json::Value& report);

    bool AddBadQosUser(const User& user, const CmsQualityReport& quality, uint32_t operType);
    void Tell(const User& user, const CmsQualityReport& quality);

    IConference& m_conf;
    PeerQuality& m_peers;
    BadUsers m_badQosUsers;
    MediaQualityReport m_ownVideo{};
};
