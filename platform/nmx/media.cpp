// Files that are played, previews, sound, and the pictures of other participants.

#include <algorithm>

#include "media/records.h"
#include "nmx/nmx_devices.h"
#include "nmx/nmx_engine.h"

namespace nmx {
namespace {

using sim::milliseconds;

constexpr uint32_t kBusy = 1;
constexpr uint32_t kOnlySound = 1;  // the id of the only sound: a new one replaces it
constexpr milliseconds kLengthOfSounds{1000};

}  // namespace

uint32_t Engine::StartAudioFile(const char* path, uint32_t, int32_t loopCount, uint32_t,
                                bool isSpeakerCheck) {
    if (!media::IsFile(path)) {
        Note("StartAudioFile", path, loopCount, isSpeakerCheck);
        return media::kNoSuchFile;
    }
    const sim::Fate fate = Happen("StartAudioFile", path, loopCount, isSpeakerCheck);
    if (fate.refusal || fate.failure) return static_cast<uint32_t>(fate.refusal);
    const uint64_t sound = ++m_sound;
    if (loopCount > 0) {
        sim::After(kLengthOfSounds * loopCount, [this, sound] {
            if (m_sound == sound) Raise([](auto& handler) { handler.onStopAudioFileNotify(kOnlySound); });
        });
    }
    return 0;
}
uint32_t Engine::StopAudioFile() {
    if (const uint32_t refusal = Note("StopAudioFile")) return refusal;
    ++m_sound;
    return 0;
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
    if (m_room.own.isPreviewing) {
        const uint32_t refusal = Note("startPreview", kind, deviceId);
        return refusal ? refusal : kBusy;
    }
    const sim::Fate fate = Happen("startPreview", kind, deviceId);
    if (fate.refusal || fate.failure) return static_cast<uint32_t>(fate.refusal);
    m_room.own.isPreviewing = true;
    m_observers.GetFrames().Wake();
    return 0;
}
uint32_t Engine::stopPreview() {
    if (const uint32_t refusal = Note("stopPreview")) return refusal;
    m_room.own.isPreviewing = false;
    return 0;
}
bool Engine::getVideoPreviewState() {
    return m_room.own.isPreviewing;
}

/// Switched on, the video still has to be unmuted.
uint32_t Engine::enableLocalVideo(bool enable) {
    if (const uint32_t refusal = Note("enableLocalVideo", enable)) return refusal;
    if (!enable) m_room.own.hasCamera = false;
    return 0;
}
uint32_t Engine::muteLocalVideo(bool isMute) {
    if (isMute || m_room.own.hasCamera) {
        if (const uint32_t refusal = Note("muteLocalVideo", isMute)) return refusal;
        m_room.own.hasCamera = !isMute;
        return 0;
    }
    const sim::Fate fate = Happen("muteLocalVideo", isMute, VideoDevices::Get().InUse().c_str());
    if (!fate.refusal && !fate.failure) m_room.own.hasCamera = true;
    return static_cast<uint32_t>(fate.refusal);
}
uint32_t Engine::setExternalVideoCapture(bool enable) {
    if (const uint32_t refusal = Note("setExternalVideoCapture", enable)) return refusal;
    m_room.own.isExternal = enable;
    return 0;
}
uint32_t Engine::setExtCaptureInput(const SRTCExternalVideoFrame* frame, uint32_t rotation) {
    if (const uint32_t refusal = Note("setExtCaptureInput", Optional(frame), rotation)) return refusal;
    if (m_room.own.isExternal) m_observers.GetFrames().ShowOwn(media::PictureOf(frame));
    return 0;
}
uint32_t Engine::setVideoProcessFrameRate(uint32_t frameRate) {
    if (const uint32_t refusal = Note("setVideoProcessFrameRate", frameRate)) return refusal;
    m_room.own.frameRate = std::min(frameRate, media::kUsualFrameRate);  // the camera cannot make more
    return 0;
}

// ---- Sound ----

uint32_t Engine::adjustRecordingVolume(uint32_t volume) {
    if (const uint32_t refusal = Note("adjustRecordingVolume", volume)) return refusal;
    m_room.own.hasMicrophone = volume != 0;
    return 0;
}
uint32_t Engine::MuteAllRemoteAudio(bool isMute) {
    if (const uint32_t refusal = Note("MuteAllRemoteAudio", isMute)) return refusal;
    m_room.own.hearsOthers = !isMute;
    return 0;
}
uint32_t Engine::setAudioSampleRate(uint32_t sampleRate) {
    if (const uint32_t refusal = Note("setAudioSampleRate", sampleRate)) return refusal;
    m_observers.GetFrames().SetSampleRate(sampleRate);
    return 0;
}

/// Starts or stops the regular reports of a level.
static uint32_t Switch(const char* operation, media::LevelMeter& meter, bool enable) {
    constexpr milliseconds kInterval{200};
    if (const uint32_t refusal = Note(operation, enable)) return refusal;
    enable ? meter.Start(kInterval) : meter.Stop();
    return 0;
}
uint32_t Engine::setMicLevelTimer(bool enable) {
    return Switch("setMicLevelTimer", m_microphoneLevel, enable);
}
uint32_t Engine::setSpkLevelTimer(bool enable) {
    return Switch("setSpkLevelTimer", m_speakerLevel, enable);
}

void Engine::OnActiveSpeaker(const EngineId& speaker) {
    Tell(&ISRTCEngineEventHandler::onActiveSpeaker, speaker.c_str());
}
void Engine::OnSpeakingWhileMuted() {
    Tell(&ISRTCEngineEventHandler::onVoiceDetectNotify);
}

// ---- Pictures of other participants ----

/// Videos and shares are requested separately. A request without videos is for shares, and does not change
/// the videos.
uint32_t Engine::setupAllRemoteView(uint32_t count, const SRTCRemoteView* views) {
    if (const uint32_t refusal = Note("setupAllRemoteView", count, std::span(views, count))) return refusal;
    std::vector<media::Wish> videos;
    std::vector<media::Wish> shares;
    for (const SRTCRemoteView& view : std::span(views, count)) {
        const uint32_t lines = media::LinesOf(view.level);
        (view.isAux ? shares : videos).push_back({EngineId(Text(view.userId)), lines, view.decFrameRate});
    }
    if (videos.empty() || !shares.empty()) m_room.Watch(true, std::move(shares));
    if (!videos.empty()) m_room.Watch(false, std::move(videos));
    return 0;
}
uint32_t Engine::setupAllRemoteViewForBatch(uint32_t count, const SRTCRemoteView* views) {
    return setupAllRemoteView(count, views);
}
/// Ends all videos until the library requests videos again.
uint32_t Engine::muteAllRemoteVideo(bool isMute) {
    if (const uint32_t refusal = Note("muteAllRemoteVideo", isMute)) return refusal;
    if (isMute) m_room.Watch(false, {});
    return 0;
}
void Engine::OnFirstPicture(const std::string& roomId, const media::Stream& picture) {
    Tell(&ISRTCEngineEventHandler::onFirstRemoteVideoDecoded, roomId.c_str(), picture.person.userId.c_str(),
         picture.width, picture.height);
}

}  // namespace nmx
