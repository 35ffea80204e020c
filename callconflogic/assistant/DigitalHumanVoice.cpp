/*
 * Overwrites the engine's audio frames at one chosen place with speech from AudioMix, and turns
 * the result of each mix into start and stop messages. MixAvaTrixTtsData does this frame by frame
 * on the engine's threads and ends in HandleFrameMixed. The logic thread sets the place, the
 * readiness and the silence time meanwhile, so the members that both sides use are atomic.
 */
#include "assistant/DigitalHumanVoice.h"

#include <cstring>

#include "devicemgr/DeviceManager.h"
#include "msgcenter/MsgCenter.h"
#include "nmx_sdk/frames.h"
#include "util/AudioMix.h"
#include "util/Log.h"

void DigitalHumanVoice::SpeakInto(Place place) {
    m_place = place;
    AudioMix::GetInstance().SetNeedsMicrophone(place != LOUDSPEAKER);
}

void DigitalHumanVoice::SetSpeaking(bool isSpeaking) {
    m_slienceCnt = 0;
    m_isSpeaking = isSpeaking;
}

void DigitalHumanVoice::MixAvaTrixTtsData(Place place, const sorvik::nmx::SRTCAudioFrame& frame) {
    constexpr uint32_t kLogInterval = 500;  // frames
    if (m_place != place) return;
    m_sampleRate = frame.sampleRate;
    const DeviceManager& devices = DeviceManager::GetInstance();
    if (place == MICROPHONE && !devices.m_micDetail.IsOpen()) return;
    if (place == LOUDSPEAKER && !m_isReady && !m_isSpeaking) return;  // the last speech is still heard
    if (m_frameCount++ % kLogInterval == 0) {
        LOG_FREQUENT(Info) << "audioFrame.sampleRate = " << frame.sampleRate
                           << ", audioFrame.dataLen = " << frame.dataLength
                           << ", IsLocalSpeaker() = " << (place == LOUDSPEAKER);
    }
    std::memset(frame.data, 0, frame.dataLength);
    bool hasTTSAudio =
        AudioMix::GetInstance().MixAudioData(frame.data, frame.dataLength / sizeof *frame.data);
    // A closed loudspeaker gets a silent frame that also counts as one without speech, so the stop
    // message still comes.
    if (place == LOUDSPEAKER && !devices.m_spkDetail.IsOpen()) {
        std::memset(frame.data, 0, frame.dataLength);
        hasTTSAudio = false;
    }
    HandleFrameMixed(hasTTSAudio);
}

void DigitalHumanVoice::HandleFrameMixed(bool hasTTSAudio) {
    // With the default of 5000 ms, 5000 / 10 = 500 silent frames in a row end the speech.
    constexpr uint32_t kFrameTime = 10;  // milliseconds
    const uint32_t silence = hasTTSAudio ? 0 : m_slienceCnt + 1;
    m_slienceCnt = silence;
    if (hasTTSAudio) {
        // The exchange lets only the change from silent to speaking post a message, not every
        // frame with speech.
        if (!m_isSpeaking.exchange(true)) MsgCenter::Post(DIGITAL_HUMAN_START_SPEAKING);
    } else if (silence >= m_digitalSilenceTime / kFrameTime) {
        if (m_isSpeaking.exchange(false)) MsgCenter::Post(DIGITAL_HUMAN_STOP_SPEAKING);
    }
}
