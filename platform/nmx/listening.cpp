// What the engine finds out about the sound on the user's side.

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "media/sound.h"
#include "nmx/nmx_engine.h"
#include "oko_os_adapter/vesk.h"

namespace nmx {

uint32_t Engine::Listen(Noise noise, bool isOn, uint32_t refusal) {
    if (refusal == 0) m_isListening[static_cast<size_t>(noise)] = isOn;
    return refusal;
}
uint32_t Engine::startBGMDetect() {
    return Listen(Noise::Music, true, Note("startBGMDetect"));
}
uint32_t Engine::stopBGMDetect() {
    return Listen(Noise::Music, false, Note("stopBGMDetect"));
}
uint32_t Engine::enableHowlingDetect(bool enable) {
    return Listen(Noise::Howling, enable, Note("enableHowlingDetect", enable));
}
uint32_t Engine::setEchoDetectConfig(bool enable, uint32_t interval) {
    return Listen(Noise::Echo, enable, Note("setEchoDetectConfig", enable, interval));
}

void Engine::OnHowling(bool isOn) {
    if (ListensFor(Noise::Howling)) Happen(isOn ? "onHowlingUpDetected" : "onHowlingDownDetected", 1);
}
void Engine::OnOwnVoice(bool isHeard) {
    Happen("onAudioPacketVadNotify", isHeard);
}

// ---- Voiceprints ----

/// Starts or ends the recording of a voiceprint. At the end, its length is reported.
uint32_t Engine::RecordVoice(bool isOn) {
    std::unique_lock lock(m_connectionMutex);
    const uint64_t now = VESK_GetSysRunTimeEx();
    if (m_voiceStart.has_value() == isOn) return kRefused;
    if (isOn) {
        m_voiceStart = now;
        return 0;
    }
    m_voiceLength = static_cast<uint32_t>(now - *std::exchange(m_voiceStart, std::nullopt));
    const uint32_t length = m_voiceLength;
    lock.unlock();
    Happen("onVoiceprintRecordResultNotify", "", length);
    return 0;
}

uint32_t Engine::saveVoiceprintRecordFile(const char* folder) {
    if (const uint32_t refusal = Note("saveVoiceprintRecordFile", folder)) return refusal;
    constexpr uint32_t kFrameMs = 10;
    constexpr uint32_t kLongestMs = 60'000;  // longer recordings are cut off
    constexpr size_t kSamplesOfFrame = 160;
    std::unique_lock lock(m_connectionMutex);
    const uint32_t length = std::min(std::exchange(m_voiceLength, 0), kLongestMs);
    lock.unlock();
    if (length == 0) return kRefused;

    const std::string path = std::filesystem::path(Text(folder)) / "voiceprint.pcm";
    std::ofstream file(path, std::ios::binary);
    const media::Voice user{.userId = {}, .userNo = 1, .volume = 50};
    for (uint64_t frame = 0; frame < length / kFrameMs; ++frame) {
        media::Samples samples(kSamplesOfFrame);
        media::AddVoice(samples, user, frame);
        file.write(reinterpret_cast<const char*>(samples.data()),
                   static_cast<std::streamsize>(samples.size() * sizeof samples[0]));
    }
    if (!file.flush()) return kRefused;
    Happen("onVoiceprintRecordResultNotify", path.c_str(), length);
    return 0;
}

}  // namespace nmx
