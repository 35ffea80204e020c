// What the engine measures: volumes, streams and the computer.

#include "media/records.h"
#include "nmx/informal.h"
#include "nmx/nmx_engine.h"

namespace nmx {

/// The interval is only for volumes. Streams and the computer are measured at a fixed interval.
uint32_t Engine::setStatsInterval(uint32_t interval) {
    if (const uint32_t refusal = Note("setStatsInterval", interval)) return refusal;
    m_room.SetVolumeInterval(std::chrono::milliseconds(interval));
    return 0;
}

uint64_t Engine::getTotalPacketCount() {
    return m_room.CountPackets();
}
void Engine::OnPackets(const std::string& roomId, uint64_t count) {
    Informal::Get().TellPackets(roomId, count);
}

void Engine::OnVolumes(const media::RoomMedia& flow) {
    const auto volumes = media::Volumes<SRTCVolumeInfo>(flow);
    const std::shared_ptr<SRTCVolumeInfo[]> sharedVolumes(new SRTCVolumeInfo[volumes.size()]);
    std::ranges::copy(volumes, sharedVolumes.get());
    Tell(&ISRTCEngineEventHandler::onUserVolumeStats, flow.roomId.c_str(), sharedVolumes,
         static_cast<uint32_t>(volumes.size()), media::Loudest(volumes));
}

namespace {

tagGlobalSysInfo InfoOf(const media::Usage& usage) {
    return {.deviceCpu = usage.cpu,
            .usCurrentCpuSpeed = usage.gigahertz,
            .appCpu = usage.ownCpu,
            .threadCount = static_cast<int32_t>(usage.ownThreads),
            .handleCount = static_cast<int32_t>(usage.ownHandles),
            .ullTotalPhys = usage.totalMemory,
            .ullPrivateWS = usage.ownMemory,
            .ullPrivateUsage = usage.ownMemoryAndSwap,
            .uiMemoryUsageRatio = static_cast<int32_t>(usage.memory),
            .pageFileUsageRatio = static_cast<int32_t>(usage.swap),
            .diskUsageRate = usage.disk};
}

}  // namespace

void Engine::OnMeasured(const media::RoomMedia& flow) {
    const char* room = flow.roomId.c_str();
    const auto sound = media::SoundStats<SRTCLocalAudioStats>(flow.network);
    Tell(&ISRTCEngineEventHandler::onAudioStats, room, &sound, 1u, &sound, 1u);

    const auto sent = media::PictureStats<SRTCLocalVideoStats>(flow.sent, flow.network);
    const auto received = media::PictureStats<SRTCRemoteVideoStats>(flow.received, flow.network);
    Tell(&ISRTCEngineEventHandler::onVideoStats, room, sent.data(), static_cast<uint32_t>(sent.size()),
         received.data(), static_cast<uint32_t>(received.size()));

    const auto own = media::QualityOf<SRTCQualityInfo>(flow, flow.user.userId);
    const auto others = media::ReceivedQualities<SRTCQualityInfo>(flow);
    Tell(&ISRTCEngineEventHandler::onNetworkQuality, &own, 1u, others.data(),
         static_cast<uint32_t>(others.size()));

    const tagGlobalSysInfo computer = InfoOf(m_computer.Measure());
    Tell(&ISRTCEngineEventHandler::onSystemInfoDetectNotify, &computer);
}

uint32_t Engine::getSystemInfo(tagGlobalSysInfo* info) {
    if (const uint32_t refusal = Note("getSystemInfo")) return refusal;
    *info = InfoOf(m_computer.Measure());
    return 0;
}

}  // namespace nmx
