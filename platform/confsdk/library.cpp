// Start and end of the library and of its conferences, and the search for a server.

#include "confsdk/conference.h"

#include <string>
#include <vector>

#include "bounded.h"

using namespace confsdk;

namespace {

// This is the join result when the world says that the conference's server cannot be reached. It
// travels in param1 of CONF_MSG_ON_CONFERENCE_JOIN, not in the return value.
constexpr uint32_t kServerUnreachable = 131;
constexpr uint16_t kServerPort = 443;
constexpr uint32_t kStrategySupported = 2;

bool s_isInitialised = false;  // guarded by the world's lock

// Cuts the port off: "host:443" gives "host". Without a colon, find returns npos and the whole
// address is kept.
std::string HostOf(const std::string& address) {
    return address.substr(0, address.find(':'));
}

/// The user has left the data conference, or has lost it for another reason.
void Leave(Access& world, Conference& conf) {
    // The meeting may be gone by now, so both pointers can be null. The flags below are cleared
    // even then. A second call finds them false and stops nothing twice, which lets
    // oko_conf_release call this after oko_conf_leave.
    Meeting* meeting = world.FindMeeting(conf.meetingId);
    Member* user = meeting ? meeting->User() : nullptr;
    if (std::exchange(conf.hasShareToken, false) && user && user->record.isSharing) world.StopShare(*user);
    if (user && conf.isJoined) world.StopWhiteBoard(*user);
    conf.isJoined = false;
}

}  // namespace

// ---- The library ----

int oko_conf_init(uint32_t version, const tagOkoConfInitInfo& info) {
    // A planned refusal returns before Start, so the library's thread is not running after a
    // failed call.
    if (const int refusal = sim::NoteCall(__func__, version, info).refusal) return refusal;
    Start();
    const Access world;
    s_isInitialised = true;
    return 0;
}

int oko_conf_uninit() {
    sim::NoteCall(__func__);
    {
        // This scope ends the Access object, and with it the hold on the world, before End stops
        // the thread.
        Access world;
        // A second call stops here and does not reach End.
        if (!std::exchange(s_isInitialised, false)) return kNotInitialized;
        // Each pass must remove the conference it was given, because the loop ends only when
        // AnyConference finds none. Conferences left over are reported as misuse, then taken out
        // of the meeting like released ones.
        while (Conference* conf = AnyConference()) {
            sim::ReportMisuse("oko_conf_uninit before oko_conf_release of " + std::to_string(conf->handle));
            Leave(world, *conf);
            RemoveConference(conf->handle);
        }
    }
    End();
    return 0;
}

int oko_conf_set_log_path(const char* path) {
    return sim::NoteCall(__func__, path).refusal;
}

int oko_conf_set_local_ip(const char* localIp) {
    return sim::NoteCall(__func__, localIp).refusal;
}

/// The first server that can be reached counts as the best.
int oko_conf_ping_request(const char (*addresses)[128], uint32_t count, OkoConfPingCallback callback,
                          uint32_t timeoutMs, uint32_t* pingId, uint32_t, uint32_t hasProxy,
                          uint32_t isWaitMode) {
    enum Result : uint8_t { kSuccess = 2, kTimeout = 3, kFailure = 4 };
    // The counter is shared by all calls and is raised only while Access is held.
    static uint32_t lastPingId = 0;
    // The addresses are copied before anything else. Each must end with a null character within
    // its 128 bytes.
    const std::vector<std::string> servers(addresses, addresses + count);
    std::string serverList;
    for (const std::string& server : servers) serverList += (serverList.empty() ? "" : ";") + server;
    const sim::Fate fate = sim::NoteCall(__func__, serverList.c_str(), timeoutMs, hasProxy, isWaitMode);
    if (fate.refusal) return fate.refusal;

    Access world;
    *pingId = ++lastPingId;
    std::string best;
    // The order of the list decides. Once best is set, the remaining servers are no longer asked
    // about.
    for (const std::string& server : servers) {
        if (best.empty() && world.IsReachable(HostOf(server))) best = server;
    }
    // A planned failure wins even if a server was found.
    const Result result = fate.failure ? kFailure : best.empty() ? kTimeout : kSuccess;
    // A timeout is told only after the caller's full time: with timeoutMs 3000 and no reachable
    // server, the callback runs after 3000 ms. Other results use the planned delay.
    const sim::milliseconds wait = result == kTimeout ? sim::milliseconds(timeoutMs) : fate.delay;
    // Without a planned answer the request still succeeds and the caller has its ping id, but the
    // callback does not come.
    if (fate.answers == 0) return 0;
    // The id is copied by value because the caller's variable may be gone when the timer fires.
    // best is copied too, so the text given to the callback lives as long as the call.
    sim::After(wait, [=, id = *pingId] {
        Post([=] { callback(id, result == kSuccess ? best.c_str() : nullptr, result, 0, 0, 0); });
    });
    return 0;
}

// ---- A conference ----

int oko_conf_new(DataConfDataCallback callback, const DataConfNewInfo& info, uint32_t option,
                 uint32_t* confHandle) {
    *confHandle = 0;
    const sim::Fate fate = sim::NoteCall(__func__, option, info);
    // The handle was set to 0 first, so a caller sees 0 after each failing return.
    if (fate.refusal) return fate.refusal;
    Access world;
    const Meeting* meeting = world.UsersMeeting();
    // A user who is in no meeting gets the same code as a library that was not started.
    if (!s_isInitialised || !meeting) return kNotInitialized;
    Conference& conf = NewConference();
    conf.callback = callback;
    conf.self = info.userId;
    // The meeting is remembered by id and looked up again for each request, so a meeting that has
    // ended gives null instead of a dangling pointer.
    conf.meetingId = meeting->info.id;
    conf.server = info.bestAddr;
    conf.canBeControlled = (info.capability & kCanBeControlled) != 0;
    conf.areNamesShown = info.boolShowAnnotatorName != 0;
    *confHandle = conf.handle;
    return 0;
}

int oko_conf_reg_component_callback(uint32_t confHandle, uint32_t componentId,
                                    DataConfDataCallback callback) {
    // Registering a component again replaces its earlier callback.
    return Request(__func__, confHandle, componentId).Do([=](Scene& scene) {
        scene.conf.componentCallbacks[componentId] = callback;
    });
}

int oko_conf_set_data_callback(uint32_t confHandle, DataConfAppCallback callback) {
    return Request(__func__, confHandle).Do([=](Scene& scene) { scene.conf.appCallback = callback; });
}

int oko_conf_join(uint32_t confHandle) {
    return Request(__func__, confHandle).Do([](Scene& scene) {
        Conference& conf = scene.conf;
        Meeting* meeting = scene.FindMeeting();
        // The braces turn the enumerator into an int, since all returns of this lambda must have
        // one type.
        if (!meeting) return int{kNoSuchConference};
        const bool isReachable = scene.world.IsReachable(conf.server);
        const uint32_t result = scene.fate.failure ? scene.fate.failure
                                : isReachable      ? 0
                                                   : kServerUnreachable;

        tagCONF_CONNECT_STATUS status{};
        strcpy_s(status.serverIp, sizeof status.serverIp, conf.server.c_str());
        status.connectPort = kServerPort;
        // This field holds just 0 or 1. The code itself, for example 131, goes into the join event
        // below.
        status.connectResult = result != 0;
        // The connection status is raised first and without the fate, so planned delays and
        // repeats affect only the join answer.
        conf.Raise({CONF_MSG_ON_JOIN_CONF_CONNECT_STATUS, 0, 0, Bytes(status)});
        conf.Raise(scene.fate, {CONF_MSG_ON_CONFERENCE_JOIN, result});
        // This is set at once, not when the answer arrives, so oko_conf_load_component is accepted
        // even while a delayed answer is on its way. A failed join still returns 0 and is told by
        // the event.
        conf.isJoined = result == 0;
        return 0;
    });
}

int oko_conf_load_component(uint32_t confHandle, uint32_t componentIds) {
    return Request(__func__, confHandle, componentIds).Do([=](Scene& scene) {
        Conference& conf = scene.conf;
        if (!conf.isJoined) return int{kNotPossible};
        // The list of participants comes first, because shares refer to it.
        Meeting* meeting = scene.FindMeeting();
        if (meeting) conf.Follow(*meeting);
        for (const uint32_t component : {CONF_COMPONENT_BASE, CONF_COMPONENT_AS, CONF_COMPONENT_WB}) {
            // componentIds is a set of bits. Bits outside these three are stored in components but
            // get no event.
            if (componentIds & component) {
                conf.Raise({CONF_MSG_ON_COMPONENT_LOAD, 0, component, Bytes(kStrategySupported)});
            }
        }
        conf.components |= componentIds;
        if (meeting) conf.Follow(*meeting);
        return 0;
    });
}

int oko_conf_init_session(uint32_t confHandle, const DataConfSessionInfo& session) {
    return Request(__func__, confHandle, session).Accept();
}

int oko_conf_heart(uint32_t confHandle) {
    return Request(__func__, confHandle).Do([](Scene& scene) {
        return scene.conf.isJoined ? 0 : int{kNotPossible};
    });
}

int oko_conf_leave(uint32_t confHandle) {
    // The conference itself stays, so its handle is valid until oko_conf_release.
    return Request(__func__, confHandle).Do([](Scene& scene) { Leave(scene.world, scene.conf); });
}

int oko_conf_release(uint32_t confHandle) {
    return Request(__func__, confHandle).Do([=](Scene& scene) {
        // This only reports a wrong order of calls. The release is carried out regardless.
        const auto expect = [=](bool isDone, const char* before) {
            if (!isDone)
                sim::ReportMisuse("oko_conf_release before " + std::string(before) + " of " +
                                  std::to_string(confHandle));
        };
        expect(!scene.conf.isJoined, "oko_conf_leave");
        expect(!scene.conf.isPrepared, "oko_conf_release_prepared_data_share_info");
        Leave(scene.world, scene.conf);
        // scene.conf refers to the removed conference from here on and must not be used.
        RemoveConference(confHandle);
    });
}

// ---- While the conference runs ----

int oko_conf_update_param(uint32_t confHandle, const char* key, const char* value, uint32_t valueLength) {
    return Request(__func__, confHandle, key, value, valueLength).Accept();
}

int oko_conf_mediatrans_mode_notify(uint32_t confHandle, uint32_t mode) {
    return Request(__func__, confHandle, mode).Accept();
}

int oko_conf_set_max_recv_band_width(uint32_t confHandle, uint32_t bandwidth) {
    return Request(__func__, confHandle, bandwidth).Accept();
}

int oko_conf_adjust_cpu_level(uint32_t confHandle, uint32_t level, tagOkoCpuLevelResult* result) {
    // The requested level is echoed as the one in force. On a refusal, result stays as it was.
    return Request(__func__, confHandle, level).Do([=](Scene&) { result->level = level; });
}
