// What tests let other participants do in this engine.

#include <json/json.h>

#include "nmx/nmx_engine.h"
#include "sim/nmx.h"

namespace sim {
// Makes a new document and a 1920 by 1080 page in it on every call, then shows that page as the
// member's whiteboard. The page needs the document's id, so the order is fixed. A participant for
// whom no member is found is skipped silently.
void StartAuxWhiteBoard(const Participant& who) {
    Access world;
    Member* member = world.FindMember(who.Handle());
    if (!member) return;
    Papers& papers = member->meeting->papers;
    const uint32_t docId = papers.NewDocument(CONF_COMPONENT_WB);
    world.ShowWhiteBoard(*member, docId, papers.NewPage(CONF_COMPONENT_WB, docId, 1920, 1080));
}
void StopAuxWhiteBoard(const Participant& who) {
    Access world;
    if (Member* member = world.FindMember(who.Handle())) world.StopWhiteBoard(*member);
}

void StartAnnotating(const Participant& who) {
    Access world;
    if (Member* member = world.FindMember(who.Handle())) world.SetAnnotating(*member, true);
}
void StopAnnotating(const Participant& who) {
    Access world;
    if (Member* member = world.FindMember(who.Handle())) world.SetAnnotating(*member, false);
}

void ControlScreen(const Participant& who, ScreenControl action) {
    // The id is copied into the closure, so the event does not depend on `who` still existing when
    // the handler runs.
    RaiseNmxEvent([=, userId = who.RtcUserId()](auto& handler) {
        sorvik::nmx::tagSRTCRcInfo info{};
        // std::string::copy adds no terminating zero. The struct is zeroed and one byte is kept
        // back, so an id that is too long is cut but still ends with a zero.
        userId.copy(info.userId, sizeof info.userId - 1);
        handler.onRcActionNotify(static_cast<sorvik::nmx::tagSRTCRcAction>(action), &info);
    });
}

void ShareSound(const Participant& who, bool isOn) {
    Access world;
    Member* member = world.FindMember(who.Handle());
    // Repeating the present value returns before Touch, so the member is marked as changed only
    // when the value really changes.
    if (!member || member->sharesSound == isOn) return;
    member->sharesSound = isOn;
    world.Touch(*member);
}

// ---- What the media servers notice about a participant ----

namespace {

constexpr uint32_t kListed = 0;
constexpr uint32_t kRecovered = 4;

/// An entry of a report, with the fields that all entries have.
Json::Value ReportOf(const Member& who, uint32_t operType) {
    Json::Value report;
    report["operType"] = operType;
    report["userid"] = who.record.rtcUserId;
    report["roomid"] = who.meeting->roomId;
    return report;
}
// `seenNetwork` has to be set, because it is dereferenced without a test. TellNetworkOf assigns it
// just before the call, and TellNetworks skips members without it.
Json::Value NetworkOf(const Member& who) {
    const Network& network = *who.seenNetwork;
    const media::NetworkQuality passage{network.lossPercent, static_cast<uint32_t>(network.delay.count()),
                                        static_cast<uint32_t>(network.jitter.count())};
    constexpr uint32_t kGood = 2;
    // A quality above 2 counts as bad: operType is then 0 and both media get status 1. At 2 or
    // below, operType is 4 and the status is 0.
    const bool isBad = passage.Quality() > kGood;
    Json::Value report = ReportOf(who, isBad ? kListed : kRecovered);
    // A member has one `seenNetwork`, so audio and video get the same figures. The first append
    // turns the unset "status" into an array.
    for (const char* type : {"audio", "video"}) {
        Json::Value medium;
        medium["type"] = type;
        medium["packetLoss"] = passage.packetLoss;
        medium["delay"] = passage.delay;
        medium["jitter"] = passage.jitter;
        medium["status"] = isBad ? 1u : 0u;
        report["status"].append(medium);
    }
    return report;
}
/// Tells the user, who has to be in the same room. `make` (member) returns the report.
template <class Make>
void Tell(const Participant& who, const char* event, Make make) {
    // The single report is wrapped in an array, the form in which TellNetworks sends the reports
    // of several members.
    Json::Value list(Json::arrayValue);
    {
        // The Access ends with this block, before Happen. The event is therefore not raised while
        // this function holds the world.
        Access world;
        Member* member = world.FindMember(who.Handle());
        if (!member) return;
        // `make` runs before the check on the user, so what it changes stays even if nobody is
        // told. A network stored while the user is outside is reported by TellNetworks once the
        // user joins.
        list.append(make(*member));
        const Member* user = member->meeting->User();
        if (!user || !user->isInRoom) return;
    }
    nmx::Engine::Get().Happen(event, Json::FastWriter().write(list).c_str());
}

}  // namespace

void TellNetworkOf(const Participant& who, const Network& network) {
    Tell(who, "onMrcNetStatusNotify", [&](Member& member) {
        member.seenNetwork = network;
        return NetworkOf(member);
    });
}

void TellFreezingOf(const Participant& who, bool isFreezing) {
    Json::Value device;
    device["type"] = "cpu_freezing";
    device["value"] = isFreezing ? 1u : 0u;
    device["desc"] = isFreezing ? "system freezed" : "system freezing recover";
    Json::Value devices(Json::arrayValue);
    devices.append(device);
    // `devices` is captured by reference, which is enough because Tell runs the lambda before it
    // returns.
    Tell(who, "onMrcDeviceStatusNotify", [&](const Member& member) {
        // operType is the same for the start and the end of freezing. What tells them apart is the
        // device's `value`, 1 or 0, and its text.
        Json::Value report = ReportOf(member, kListed);
        // Here "status" is a string that contains the JSON array, not a nested array as in
        // NetworkOf. A reader has to parse it a second time.
        report["status"] = Json::FastWriter().write(devices);
        return report;
    });
}

}  // namespace sim

/// A user who joins is told how good the networks of all participants are at present.
void nmx::Engine::TellNetworks(const std::string& roomId) {
    Json::Value list(Json::arrayValue);
    {
        sim::Access world;
        const sim::Meeting* meeting = world.FindRoom(roomId);
        if (!meeting) return;
        for (const auto& [handle, member] : meeting->members) {
            const bool isInside = member->place == sim::Place::Inside;
            if (isInside && member->seenNetwork) list.append(sim::NetworkOf(*member));
        }
    }
    // The reports go out together in one event, after the Access has ended. If there are none, no
    // event is raised.
    if (!list.empty()) Happen("onMrcNetStatusNotify", Json::FastWriter().write(list).c_str());
}

namespace sim {

// ---- The user's surroundings ----

using nmx::Engine;

void PlayMusic() {
    if (Engine::Get().ListensFor(Engine::Noise::Music)) Engine::Get().Happen("onBGMDetectResult");
}
void Echo(const Participant& who) {
    if (!Engine::Get().ListensFor(Engine::Noise::Echo)) return;
    Engine::Get().Happen("onEchoDetectionNotify", who.RtcUserId().c_str());
}
void DistortVoice() {
    constexpr uint32_t kSimilarity = 40;  // how much the voice still resembles the original, in per cent
    if (Engine::Get().ListensFor(Engine::Noise::Damage))
        Engine::Get().Happen("onVoicePnrDetectNotify", kSimilarity);
}
// Unlike music, echo and damaged voice, this event does not depend on ListensFor. The same holds
// for GarblePackets.
void InterruptSound(uint32_t hint) {
    Engine::Get().Happen("onAudioInterruptNotify", hint);
}
void GarblePackets(uint32_t reason) {
    Engine::Get().Happen("onPacketParseErrorNotify", 0, reason);
}

void RaiseNmxEvent(std::function<void(sorvik::nmx::ISRTCEngineEventHandler&)> event) {
    nmx::Engine::Get().Raise(std::move(event));
}
void RaiseAuxMessage(uint32_t type, uint32_t param1, uint32_t param2, const void* record, size_t length) {
    // The record travels as a pointer with a length, so zero bytes inside it do not end it.
    nmx::Engine::Get().RaiseAux(type, param1, param2, {static_cast<const char*>(record), length});
}

}  // namespace sim
