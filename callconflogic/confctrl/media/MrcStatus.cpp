/*
 * Reads the server's JSON reports on the quality of users' media and decides which of them are
 * passed on to m_peers. HandleNetStatus takes either an array, whose entries HandleUser
 * distributes by operType, or one object that names all users still bad. m_badQosUsers keeps the
 * last listed measurement by room and user, good or bad; new ones are compared with it, and
 * HandleWatched and the recovery paths report from it. HandleDeviceStatus shares the parsing
 * helpers but ends in the log.
 */
#include "confctrl/media/MrcStatus.h"

#include <cstring>
#include <set>

#include <json/value.h>

#include "confctrl/IConference.h"
#include "confctrl/media/PeerQuality.h"
#include "confctrl/media/QualityReport.h"
#include "confctrl/media/QualitySettings.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "people/ConfInfoRecord.h"
#include "qvo_utils/public_util.h"
#include "util/Log.h"

namespace {

/// What an entry of the list reports about a user. "User" means any participant here, as in the server's
/// records.
enum OperType : uint32_t {
    kListed = 0,
    kChanged = 1,  // also of users that are not watched
    kSingle = 2,   // reported to the application even if nothing has changed
    kWatched = 3,  // the user of this client now watches this one
    kRecovered = 4,
    // Comes in an object of its own, which lists all users with a bad network in a room.
    kStillBad = 5,
    kUnknown = 6,  // this and all higher values count as kListed
};

enum StatusType : uint32_t { kAudio = 0, kVideo = 1, kAux = 2, kUnknownType = 13 };

// The position in kNames is the result, so the order must agree with StatusType: "aux" is at 2,
// which is kAux. An unlisted name gives the length of the list, 13, which is kUnknownType. Adding
// a name therefore means raising kUnknownType too.
StatusType GetMrcStatusType(const std::string& name) {
    static constexpr const char* kNames[] = {"audio",          "video",     "aux",        "cpu_usage",
                                             "mem_usage",      "gpu_usage", "disk_usage", "cpu_freezing",
                                             "cpu_throttling", "disk_io",   "mic_fault",  "speaker_fault",
                                             "camera_fault"};
    const auto found = std::ranges::find(kNames, name);
    return static_cast<StatusType>(found - std::begin(kNames));
}

// A member that is missing or has another type counts as empty.

const Json::Value& Member(const Json::Value& object, const char* key) {
    // The test comes first because jsoncpp does not allow a lookup by key in arrays, strings or
    // numbers. A missing key gives null.
    return object.isObject() ? object[key] : Json::Value::nullSingleton();
}
std::string Text(const Json::Value& object, const char* key) {
    const Json::Value& value = Member(object, key);
    return value.isString() ? value.asString() : std::string();
}
uint32_t Number(const Json::Value& object, const char* key) {
    const Json::Value& value = Member(object, key);
    // Negative numbers, fractions and numbers in quotes give 0 as well. So a missing operType
    // reads as kListed, and a missing rating as normal.
    return value.isUInt() ? value.asUInt() : 0;
}
OperType OperTypeOf(const Json::Value& report) {
    const uint32_t type = Number(report, "operType");
    return type < kUnknown ? static_cast<OperType>(type) : kListed;
}

// The list may be used only if this returns true. The last parameter is put in front of the log
// texts.
bool ParseList(const std::string& text, Json::Value& list, const char* what) {
    if (!commonutil::PublicUtil::SafeParseJson(text, list)) {
        LOG(Warn) << what << "json string format error";
        return false;
    }
    if (!list.isArray()) LOG(Warn) << what << "json string isn't array";
    return list.isArray();
}

/// The server rates the network as well, and its rating decides between good and bad.
uint32_t QualityOf(const QualityThresholds& thresholds, const MediaQualityReport& stats,
                   uint32_t serverRating) {
    constexpr uint32_t kNormal = 0;
    constexpr uint32_t kBad = 1;
    // Higher values are worse. With rating 0 a measured kBadQuality is lowered to kBadQuality - 1;
    // with rating 1 a good value is raised to kBadQuality. Any other rating leaves the measured
    // value as it is.
    const uint32_t quality = FindQualityEntryIndex(thresholds, stats);
    return serverRating == kNormal ? std::min(quality, kBadQuality - 1)
           : serverRating == kBad  ? std::max(quality, kBadQuality)
                                   : quality;
}

/// Returns how many media were measured.
size_t ParseMrcNetStatusArray(const Json::Value& status, CmsQualityReport& quality) {
    const QualitySettings& settings = QualitySettings::Get();
    size_t count = 0;
    for (const Json::Value& entry : status) {
        const StatusType type = GetMrcStatusType(Text(entry, "type"));
        // Device types and unknown names are skipped and not counted, so the result can be 0 for
        // an array with entries.
        if (type > kAux) continue;
        const QualityThresholds& thresholds = type == kAudio   ? settings.audio
                                              : type == kVideo ? settings.video
                                                               : settings.share;
        MediaQualityReport& medium = type == kAudio   ? quality.audio
                                     : type == kVideo ? quality.video
                                                      : quality.share;
        // The status is 0 at first, because QualityOf needs the other figures in the record before
        // it can find the real one.
        medium = {Number(entry, "packetLoss"), Number(entry, "delay"), Number(entry, "jitter"), 0};
        medium.status = QualityOf(thresholds, medium, Number(entry, "status"));
        ++count;
    }
    return count;
}

}  // namespace

// ---- Networks ----

void MrcStatus::HandleNetStatus(const std::string& json) {
    LOG(Info) << json;
    if (!IsSelfProvingEnabled()) return LOG(Info) << "recvfrom mrc netstatus, but doesn't process!";
    Json::Value reports;
    if (!commonutil::PublicUtil::SafeParseJson(json, reports)) return LOG(Warn) << "json string format error";
    if (reports.isArray()) {
        for (const Json::Value& report : reports) HandleUser(report);
    } else if (OperTypeOf(reports) == kStillBad) {
        ClearBadQosUserList(reports);
    } else {
        LOG(Warn) << "json string isn't array";
    }
}

void MrcStatus::HandleUser(const Json::Value& report) {
    // The room is part of the key, so a user in two rooms has two separate records.
    const User user{Text(report, "roomid"), Text(report, "userid")};
    switch (const OperType operType = OperTypeOf(report)) {
        case kListed:
        case kChanged:
        case kSingle:
            return HandleMeasured(user, Member(report, "status"), operType);
        case kWatched:
            return HandleWatched(user, Number(report, "watchType"));
        case kRecovered:
            return HandleRecovered(user);
        // Reached by kStillBad inside an array, where it has no effect.
        default:
            return;
    }
}

void MrcStatus::HandleMeasured(const User& user, const Json::Value& status, uint32_t operType) {
    // Forgets the user before the status is looked at. The next listed report then counts as new
    // and is told even if its quality is the same.
    if (operType == kSingle) {
        m_badQosUsers.erase(user);
        m_peers.ForgetUnknownSender(user.second);
    }
    if (!status.isArray()) return LOG(Warn) << "status json string isn't array";
    CmsQualityReport quality{};
    const size_t count = ParseMrcNetStatusArray(status, quality);
    KeepOwnVideo(user, quality.video);
    // A single report skips AddBadQosUser and so is not stored. For the others the record is
    // updated before the count is tested, even if no medium was measured.
    const bool isReportDue = operType == kSingle || AddBadQosUser(user, quality, operType);
    if (isReportDue && count > 0) Tell(user, quality);
}

void MrcStatus::KeepOwnVideo(const User& user, const MediaQualityReport& video) {
    const uint32_t self = m_conf.GetConfDetail().m_selfInfo.userId;
    // An own id of 0 means that it is not set; without this test, a media id that maps to 0 would
    // be taken for the user's own.
    if (self != 0 && UserIdOfMedia(user.second) == self) m_ownVideo = video;
}

/// Returns whether the application should be told.
bool MrcStatus::AddBadQosUser(const User& user, const CmsQualityReport& quality, uint32_t operType) {
    // For a new user try_emplace has already stored this quality, so the exchange returns the same
    // values. That is why isNew must be tested below: otherwise the first report would look
    // unchanged.
    const auto [known, isNew] = m_badQosUsers.try_emplace(user, quality);
    const CmsQualityReport before = std::exchange(known->second, quality);
    // Compares the ratings, not the figures. If packet loss goes from 3 to 4 within the same
    // rating, nothing is told, but the record has the new figure.
    const bool isSame = !isNew && before.audio.status == quality.audio.status &&
                        before.video.status == quality.video.status &&
                        before.share.status == quality.share.status;
    const bool isOnlyShareBad = quality.video.status < kBadQuality && quality.share.status >= kBadQuality;
    // The report is held back but stays in m_badQosUsers, so HandleWatched can tell it once the
    // user watches the share.
    if (operType == kChanged && isOnlyShareBad && NMXAdaptor::RtcGetEnableCollaborateShare()) {
        LOG(Info) << "Only share qos is bad, isn't in my watch, don't report to UI";
        return false;
    }
    return !isSame;
}

// Brings no new measurement: what was stored is told if the watched medium is bad. Type 1 looks at
// the share, 2 does nothing, and any other value, also a missing one, looks at the video.
void MrcStatus::HandleWatched(const User& user, uint32_t watchType) {
    constexpr uint32_t kShare = 1;
    constexpr uint32_t kNothing = 2;
    const auto known = m_badQosUsers.find(user);
    if (known == m_badQosUsers.end() || watchType == kNothing) return;
    const CmsQualityReport& quality = known->second;
    const MediaQualityReport& watched = watchType == kShare ? quality.share : quality.video;
    if (watched.status >= kBadQuality) Tell(user, quality);
}

void MrcStatus::HandleRecovered(const User& user) {
    KeepOwnVideo(user, {});
    m_peers.ForgetUnknownSender(user.second);
    // Tells of the recovery only if there was a record, so a repeated event stays silent. The
    // empty report has status 0 for all media.
    if (m_badQosUsers.erase(user)) Tell(user, {});
}

/// The networks of users who are not listed are good again. Without a room, this holds for all rooms.
void MrcStatus::ClearBadQosUserList(const Json::Value& report) {
    const Json::Value& users = Member(report, "userids");
    std::string room;
    std::set<User> stillBad;
    if (users.isArray()) {
        room = Text(report, "roomid");
        for (const Json::Value& user : users) stillBad.emplace(room, Text(user, "userid"));
        LOG(Info) << "mrcNotifyAllBadQosUser.size() = " << stillBad.size()
                  << ", userList.size() = " << users.size();
    } else {
        LOG(Warn) << "userids json string isn't array";
    }
    // With room A and user 2 still bad, the records A/2, A/3 and B/4 lose just A/3. If the list of
    // users is unreadable, room and set are both empty and every record goes. Nothing called in
    // here may change m_badQosUsers, because erase_if is walking through it.
    std::erase_if(m_badQosUsers, [&](const auto& entry) {
        const User& user = entry.first;
        if (stillBad.contains(user) || (!room.empty() && user.first != room)) return false;
        KeepOwnVideo(user, {});
        Tell(user, {});
        m_peers.ForgetUnknownSender(user.second);
        return true;
    });
}

void MrcStatus::Tell(const User& user, const CmsQualityReport& quality) {
    // The text closes a bracket that the log line below opens, as in "audio(".
    const auto text = [](const MediaQualityReport& medium) {
        return std::to_string(medium.status) + "," + std::to_string(medium.packetLoss) + "," +
               std::to_string(medium.delay) + "," + std::to_string(medium.jitter) + ")";
    };
    LOG(Info) << "mrc net_status_notify from(" << user.second << ") audio(" << text(quality.audio)
              << " video(" << text(quality.video) << " share(" << text(quality.share);
    // The room is not passed on; m_peers knows users by their media id alone.
    m_peers.HandleRecvPoorNetworkQuality(user.second, quality);
}

// ---- Computers: for the log only ----

void MrcStatus::HandleDeviceStatus(const std::string& json) {
    Json::Value reports;
    if (!ParseList(json, reports, "")) return;
    std::string devices;
    size_t count = 0;
    for (const Json::Value& report : reports) {
        Json::Value status;
        // Here the status is a string that contains JSON itself, so it is parsed a second time,
        // unlike in the network reports. A bad one skips its report, and the others are still
        // read.
        if (!ParseList(Text(report, "status"), status, "status ")) continue;
        for (const Json::Value& device : status) {
            const std::string type = Text(device, "type");
            if (GetMrcStatusType(type) == kUnknownType) continue;
            // Describes the first known device and counts the rest: two reports with 2 and 3 known
            // devices log a size of 5 and a root size of 2.
            if (count++ == 0) {
                devices = ", devices[0].type = " + type +
                          ", devices[0].value = " + std::to_string(Number(device, "value")) +
                          ", devices[0].desc = " + Text(device, "desc") +
                          ", devices[0].from = " + Text(report, "userid");
            }
        }
    }
    LOG(Info) << "devices.size() = " << count << ", root.size() = " << reports.size() << devices;
}
