// The connection to the media servers: over which relay, which of a conference's two networks, and which
// transport.

#include "media/servers.h"
#include "nmx/nmx_engine.h"
#include "qvo_utils/public_util.h"

namespace nmx {
namespace {

constexpr uint32_t kNoneReachable = 90000021;

// JoinOver dereferences FindServer(relay) without a null check; it may do so because this test
// fails for a relay that FindServer does not know.
bool IsReachable(const std::string& relay) {
    sim::Access world;
    return media::FindServer(relay) && world.IsReachable(relay);
}

}  // namespace

// ---- The relay ----

uint32_t Engine::setRtcUrl(const char* url) {
    if (const uint32_t refusal = Note("setRtcUrl", url)) return refusal;
    const std::lock_guard lock(m_connectionMutex);
    m_url = Text(url);
    return 0;
}

uint32_t Engine::setCaVerify(bool verify, const char* caCertPath, const char* crlPaths,
                             const char* domainSuffix) {
    if (const uint32_t refusal = Note("setCaVerify", verify, caCertPath, crlPaths, domainSuffix))
        return refusal;
    const std::lock_guard lock(m_connectionMutex);
    // JoinOver requires the relay's name to end with this text, and every name ends with an empty
    // one. Passing false therefore also drops a suffix that was set earlier.
    m_domainSuffix = verify ? Text(domainSuffix) : "";
    return 0;
}

/// Only these of the named settings have an effect here.
uint32_t Engine::setParameters(const char* json) {
    if (const uint32_t refusal = Note("setParameters", json)) return refusal;
    Json::Value params;
    if (!commonutil::PublicUtil::SafeParseJson(Text(json), params) || !params.isObject()) return kRefused;
    if (const Json::Value& ips = params["experimental.backup_ip"]; ips.isArray()) {
        const std::lock_guard lock(m_connectionMutex);
        // Only the first entry counts. An empty array or a first entry that is not a string clears
        // the preference, while a missing key leaves it as it was.
        m_preferredIp = !ips.empty() && ips[0].isString() ? ips[0].asString() : "";
    }
    if (params.isMember("experimental.audio.publish.vqe.pnr_detect")) Listen(Noise::Damage, true, 0);
    const Json::Value& recording = params["voiceprint.controlrecord.state"];
    // A missing or non-integer state leaves the voice recording alone and still counts as success.
    return recording.isInt() ? RecordVoice(recording.asInt() != 0) : 0;
}

/// The name of a relay stands for several addresses. One of them may have been set as preferred.
std::string Engine::AddressOf(const std::string& relay) {
    const std::lock_guard lock(m_connectionMutex);
    const media::Server* server = media::FindServer(relay);
    // An unknown relay, or one already given by its address, is returned unchanged.
    if (!server || relay != server->relay) return relay;
    // The preferred address applies only if it belongs to this same server; a preference for
    // another relay is ignored here.
    return media::FindServer(m_preferredIp) == server ? m_preferredIp : server->externalIp;
}

// Returns a copy made under the lock, so the caller can go on using it while another thread sets a
// new URL.
std::string Engine::GetUrl() {
    const std::lock_guard lock(m_connectionMutex);
    return m_url;
}

// Ends in one of three ways: the join goes to m_room, it is parked in m_waiting while a detection
// runs, or it is answered with kNoneReachable.
void Engine::JoinOver(const std::string& relay, media::JoinRequest request, const sim::Fate& fate) {
    // AddressOf locks m_connectionMutex itself. The mutex is not recursive, so this has to come
    // before the block that locks it below.
    request.relay = AddressOf(relay);
    bool isReachable = IsReachable(relay) && IsReachable(request.relay);
    {
        const std::lock_guard lock(m_connectionMutex);
        // A relay shows a certificate for its name, also if it is asked by its address.
        if (isReachable) {
            // With the suffix ".media", a relay named "a.media" passes and "a.other" does not. A
            // mismatch is then treated just like an unreachable relay.
            isReachable = std::string_view(media::FindServer(relay)->relay).ends_with(m_domainSuffix);
        }
        if (isReachable) {
            // m_usualServer keeps this address even if the accelerated server replaces it in the
            // request below, so that switchMediaNet can return to it.
            m_usualServer = request.mediaServer = media::FindServer(relay)->address;
        } else if (m_isDetecting) {
            // The fate is stored with the request, so the delay and number of answers planned for
            // this join still apply once setMrcDetectResult resumes it.
            m_waiting[request.requestSn] = {request, fate};
            return;
        }
    }
    // The request is captured by copy because the answer can run after this call has returned.
    if (!isReachable) return Answer(fate, [=, this](auto&) { OnRefused(request, kNoneReachable); });
    {
        sim::Access world;
        const sim::Meeting* meeting = media::FindRoom(world, request.roomId);
        if (request.wantsAcceleratedNetwork && meeting && meeting->info.hasSecondNetwork)
            request.mediaServer = media::kAcceleratedServer;
    }
    m_room.Join(request, fate);
}

// ---- Joins that wait until a relay is found that answers ----

uint32_t Engine::startMrcDetect() {
    if (const uint32_t refusal = Note("startMrcDetect")) return refusal;
    const std::lock_guard lock(m_connectionMutex);
    // From now until setMrcDetectResult, a join whose relay fails is kept instead of refused.
    m_isDetecting = true;
    return 0;
}

/// `result` contains the relay's address before a "|". Without an address, no relay has answered.
uint32_t Engine::setMrcDetectResult(const char* result, const char* requestSn) {
    // "relay7|30" gives "relay7", and "|30" gives an empty string. Text without a "|" is taken
    // whole.
    const std::string relay = Text(result).substr(0, Text(result).find('|'));
    std::unique_lock lock(m_connectionMutex);
    // Cleared before JoinOver runs, so a join that fails again with the detected relay is refused
    // and does not wait a second time.
    m_isDetecting = false;
    const auto waiting = m_waiting.extract(Text(requestSn));
    // The extracted node belongs to this function, so it can be used without the lock, which
    // JoinOver needs to take again.
    lock.unlock();
    if (!waiting) return Note("setMrcDetectResult", result, requestSn);
    if (relay.empty()) return static_cast<uint32_t>(Happen("setMrcDetectResult", result, requestSn).refusal);
    JoinOver(relay, waiting.mapped().request, waiting.mapped().fate);
    return Note("setMrcDetectResult", result, requestSn);
}

// ---- Network and transport ----

uint32_t Engine::setMediaTransMode(const char* mode, uint32_t setType) {
    constexpr uint32_t kNow = 1;  // other types only say which modes are allowed
    if (const uint32_t refusal = Note("setMediaTransMode", mode, setType)) return refusal;
    if (setType != kNow) return 0;
    const bool usesTcp = Text(mode) == "tcp";
    // exchange returns the previous value, so setting the transport already in use sends no
    // notification.
    if (m_room.own.usesTcp.exchange(usesTcp) == usesTcp) return 0;
    if (const std::string room = m_room.Look().roomId; !room.empty()) TellMediaNetwork(room);
    return 0;
}

uint32_t Engine::switchMediaNet(const SRTCMediaNetParam* param) {
    if (const uint32_t refusal = Note("switchMediaNet", Optional(param))) return refusal;
    const std::string room = m_room.Look().roomId;
    {
        sim::Access world;
        const sim::Meeting* meeting = media::FindRoom(world, room);
        // Without a current meeting, or in one that has no second network, there is nothing to
        // switch to.
        if (!meeting || !meeting->info.hasSecondNetwork) return kRefused;
    }
    std::unique_lock lock(m_connectionMutex);
    const std::string server = Optional(param).isAdn ? media::kAcceleratedServer : m_usualServer;
    lock.unlock();
    // The switch comes first, because TellMediaNetwork reads the server back from m_room.
    m_room.SwitchTo(server);
    TellMediaNetwork(room);
    return 0;
}

void Engine::TellMediaNetwork(const std::string& roomId) {
    const std::string server = m_room.MediaServer();
    const bool isAccelerated = server == media::kAcceleratedServer;
    const media::Ports ports = isAccelerated ? media::kAcceleratedPorts : media::kPorts;
    MediaNetworkInfo info{.transMode = "", .mediaIpAddr = "", .port = ports.udp, .tcpPort = ports.tcp};
    Put(info.transMode, m_room.own.usesTcp ? "tcp" : "udp");
    Put(info.mediaIpAddr, server);
    // Play looks this name up with FindAnswer, so its spelling has to match the row there.
    Happen("onMediaNetwrokInfoNotify", roomId.c_str(), info);
}

}  // namespace nmx
