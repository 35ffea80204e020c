#include "nmx/engine.h"

namespace nmx {
namespace {

using sim::milliseconds;

constexpr uint32_t kBusy = 1;
constexpr milliseconds kLengthOfSounds{1000};
/// Lines of a picture by the level that is asked for.
constexpr uint32_t kLines[] = {90, 180, 360, 720, 1080};

}  // namespace

uint32_t Engine::StartAudioFile(const char* path, uint32_t, int32_t loopCount, uint32_t,
                                bool isSpeakerCheck) {
    if (const uint32_t refusal = Note("StartAudioFile", path, loopCount, isSpeakerCheck)) return refusal;
    Raise([](auto& handler) { handler.onAudioStartPlayResultNotify(0); });
    if (loopCount > 0) {
        sim::After(kLengthOfSounds * loopCount,
                   [this] { Raise([](auto& handler) { handler.onStopAudioFileNotify(0); }); });
    }
    return 0;
}
uint32_t Engine::StopAudioFile() {
    return Note("StopAudioFile");
}

uint32_t Engine::getOriginAudioVolume() {
    return m_originVolume;
}
uint32_t Engine::setOriginAudioVolume(uint32_t volume) {
    if (const uint32_t refusal = Note("setOriginAudioVolume", volume)) return refusal;
    m_originVolume = volume;
    return 0;
}

uint32_t Engine::startPreview(uint32_t kind, const char* deviceId) {
    if (const uint32_t refusal = Note("startPreview", kind, deviceId)) return refusal;
    if (m_isPreviewing.exchange(true)) return kBusy;
    Raise([id = std::string(deviceId ? deviceId : "")](auto& handler) {
        handler.onLocalVideoStateChanged(SRTC_LOCAL_VIDEO_CAPTURING, SRTC_LOCAL_VIDEO_REASON_OK, id.c_str());
        handler.onFirstVideoFrameNotify(true);
    });
    return 0;
}
uint32_t Engine::stopPreview() {
    if (const uint32_t refusal = Note("stopPreview")) return refusal;
    m_isPreviewing = false;
    return 0;
}
bool Engine::getVideoPreviewState() {
    return m_isPreviewing;
}

/// The videos of those whose cameras are open begin to arrive.
uint32_t Engine::setupAllRemoteView(uint32_t count, const SRTCRemoteView* views) {
    if (const uint32_t refusal = Note("setupAllRemoteView", count, std::span(views, count))) return refusal;
    sim::Access world;
    const sim::Meeting* meeting = world.UsersMeeting();
    for (uint32_t i = 0; meeting && i < count; ++i) {
        const std::string id = views[i].userId ? views[i].userId : "";
        const sim::Member* member = const_cast<sim::Meeting*>(meeting)->FindById(id);
        if (!member || !member->record.cameraState) continue;
        const uint32_t lines = kLines[std::min<size_t>(views[i].level, std::size(kLines) - 1)];
        Raise([room = meeting->roomId, id, lines](auto& handler) {
            handler.onFirstRemoteVideoDecoded(room.c_str(), id.c_str(), lines * 16 / 9, lines);
        });
    }
    return 0;
}
uint32_t Engine::setupAllRemoteViewForBatch(uint32_t count, const SRTCRemoteView* views) {
    return setupAllRemoteView(count, views);
}

}  // namespace nmx
