/*
 * Drives a digital human through a text-to-speech service. The reply to GetToken opens a link,
 * SetText sends texts over it, and the speech comes back in base64 fragments. These are decoded,
 * cut into frames of 10 ms, brought to the conference's sample rate and pushed to AudioMix.
 * Failures of the token, the link or the fragments go to the reconnector, which can begin again
 * from the token. m_voice knows whether the voice is ready and speaking, and a closed microphone
 * holds back both texts and speech unless only the user hears them.
 */
#include "assistant/DigitalHumanTTS.h"

#include <cstring>

#include "assistant/ServiceLink.h"
#include "devicemgr/DeviceManager.h"
#include "msgcenter/EngineFollower.h"
#include "oko_commonlib/base64.h"
#include "oko_commonlib/string_helper.h"
#include "oko_confctrl/server_operations.h"
#include "oko_httptrans.h"
#include "oko_os_adapter/vesk.h"
#include "people/CurrentConf.h"
#include "people/CurrentStay.h"
#include "util/AudioMix.h"
#include "util/Config.h"
#include "util/Copy.h"
#include "util/Log.h"

namespace {

// One frame lasts 10 ms, so speech at 16000 samples per second has 160 samples in a frame.
constexpr int32_t kFramesPerSecond = 100;

}  // namespace

// ---- The service: a token first, then a link ----

void DigitalHumanTTS::GetToken() {
    LOG(Info) << "zavoRoomInfo changed, zavoProjectId: " << LogStream::FilterWord(m_taskInfo.zavoProjectId)
              << ", ttsVoiceAssetId: " << LogStream::FilterWord(m_taskInfo.ttsVoiceAssetId);
    tagCONFCTRL_S_AVATRIX_ROOM_INFO request{};
    COPY_FIELDS(request, m_taskInfo, zavoProjectId, ttsVoiceAssetId, language);
    // The token itself comes later, in HandleGetZavoTtsTokenResult. Only the result of sending the
    // request is handed over here.
    m_reconnector.AwaitService(oko_confctrl_get_avatrix_tts_token(m_confHandle, request));
}

void DigitalHumanTTS::HandleGetZavoTtsTokenResult(const OkoMsgData& msg) {
    if (!msg.data.Data()) {
        LOG(Error) << "params is null, reconnect";
        m_reconnector.ReConnect(TaskReconnector::kUsualDelay);
        return;
    }
    const SecretText accessToken{std::string_view(PayloadText(msg))};
    if (accessToken.empty()) {
        LOG(Error) << "accessToken is null, reconnect";
        m_reconnector.ReConnect(TaskReconnector::kUsualDelay);
        AddAiInterpretEvent(1, {{"stage", "getToken"}});
        return;
    }
    CreateTtsChat(accessToken);
    if (!IsRunning()) return;  // the link was refused once too often, and the task has been given up
    // The servers could call any user an interpreter, so the user must have accepted the task. The microphone
    // is switched only once. If a task starts again, or another one starts, the microphone stays as the user
    // has set it since.
    const bool maySwitchMic = IsLocalSpeaker() || CurrentWishes().isTaskAcceptedByUser;
    // The flag is set only if switching is allowed. While the user has not accepted the task it
    // stays false, so a later token can still switch the microphone. The argument mutes a user who
    // alone hears the interpreter and opens the microphone of the others.
    if (maySwitchMic && !std::exchange(m_hasSwitchedMic, true)) {
        EngineFollower::Get().MuteSelf(IsLocalSpeaker());
    }
}

void DigitalHumanTTS::CreateTtsChat(const SecretText& accessToken) {
    constexpr int32_t kUsualSilenceTime = 5000;  // milliseconds
    ConfInfoRecord* conf = CurrentConf();
    if (!conf) {
        LOG(Error) << "pConf is null";
        return;
    }
    const int32_t silenceTime = Cfg(CFG_SILENCE_TIME, kUsualSilenceTime);
    m_voice.SetSilenceTime(static_cast<uint32_t>(silenceTime));
    m_voice.SetSpeaking(false);
    std::string_view address = m_taskInfo.ttsAddress;  // with a scheme and a path
    if (const size_t scheme = address.find("//"); scheme != address.npos) address.remove_prefix(scheme + 2);
    const auto [host, port] = StringHelper::ParseIpAndPort(address.substr(0, address.find('/')));
    LOG(Info) << "start, m_digitalSilenceTime = " << silenceTime
              << ", m_projectId: " << LogStream::FilterWord(m_taskInfo.zavoProjectId) << ", address: " << host
              << ", port: " << port;
    auto link = LinkToService(host, port, accessToken, *conf);
    CopyText(link->projectId, m_taskInfo.zavoProjectId);
    m_reconnector.AwaitService(oko_confctrl_start_tts_wss(*link));
}

void DigitalHumanTTS::HandleTTSWebsocketStatusNotify(const OkoMsgData& msg) {
    const char* errorType = m_reconnector.HandleSocketStatus(msg);
    // The reconnector has to take in the status first, since its answer to IsReconnected is part
    // of the decision. Any status but 0 makes the voice not ready.
    m_voice.SetReady(msg.param1 == 0 && !m_reconnector.IsReconnected());
    AddAiInterpretEvent(static_cast<int32_t>(msg.param1),
                        {{"stage", "socketStatus"}, {"errorType", errorType}});
}

void DigitalHumanTTS::StopTask() {
    LOG(Info) << "start";
    oko_confctrl_stop_tts_wss();
    m_voice.SetReady(false);
    // The room and the handle are still set here, also when EndTask is the caller, so the report
    // reaches the right task. They are not cleared in this method, because a reconnection goes on
    // with them.
    ReportAvaTrixDriveState(DRIVE_SILENT);
    m_textDriveTimes.clear();
    DropSpeech();
}

void DigitalHumanTTS::AddAiInterpretEvent(int32_t result, std::initializer_list<ut::Field> fields) {
    Json::Value body = ut::Body(fields);
    body["taskUuid"] = m_taskInfo.ttsVoiceAssetId;
    UtEventNotify::AddUtEventAiInterpret(result, "tts", body);
}

// ---- Texts ----

/// A digital human does not speak for a user who has closed the microphone.
bool DigitalHumanTTS::IsMicMuteDrive() const {
    // If only the user hears the voice, the state of the microphone does not matter.
    const bool isMuted = !IsLocalSpeaker() && !DeviceManager::GetInstance().m_micDetail.IsOpen();
    if (isMuted) LOG(Info) << "IsMicMuteDrive";
    return isMuted;
}

void DigitalHumanTTS::SetText(const std::string& text) {
    if (IsMicMuteDrive()) return;
    if (text.empty()) {
        LOG(Info) << "text empty";
        return;
    }
    char requestId[10] = {};
    oko_websocket_gen_sequence(requestId, sizeof requestId);
    // The time is kept under the request's number until TtsTextDriveEnd finds it again with the
    // first speech.
    m_textDriveTimes.emplace(requestId, VESK_GetSysRunTimeEx());

    tagCONFCTRL_S_TTS_TEXT_DRIVE_PARAM drive{};
    COPY_FIELDS(drive, m_taskInfo, zavoProjectId, ttsVoiceAssetId, ttsExtra, ttsSpeed, ttsVolume, ttsSr);
    // A room without a sample rate asks for that of the conference, so PushFrame need not convert
    // the speech if the service keeps to it.
    if (drive.ttsSr == 0) drive.ttsSr = static_cast<int32_t>(m_voice.GetSampleRate());
    CopyText(drive.text, text);
    CopyText(drive.requestId, requestId);
    oko_confctrl_tts_text_drive(drive, m_reconnector.IsReconnected());
    AddAiInterpretEvent(0, {{"stage", "textDriveBegin"},
                            {"requestId", requestId},
                            {"message", "speed:" + std::to_string(m_taskInfo.ttsSpeed) +
                                            ",volume:" + std::to_string(m_taskInfo.ttsVolume)}});
}

void DigitalHumanTTS::ModifyZavoInfo(const tagCONFCTRL_S_MODIFY_ZAVO_INFO& change) {
    if (copying::TextOf(change.account) != m_drivenAccount) {
        LOG(Warn) << "modifyAccont is not equal drivenAccount";
        return;
    }
    LOG(Info) << "modify ttsSpeed = " << change.ttsSpeed << ", ttsVolume = " << change.ttsVolume;
    // SetText copies speed and volume for each text, so the change holds from the next text on and
    // the link stays open.
    m_taskInfo.TakeSpeech(change);
}

void DigitalHumanTTS::HandleMicOrSpkMuteChanged() {
    // Opening the microphone needs no action, as the next text is simply spoken. Closing it also
    // discards speech that is already queued.
    if (!IsMicMuteDrive()) return;
    DropSpeech();
    ReportAvaTrixDriveState(DRIVE_SILENT);
}

// ---- The speech, which comes in fragments ----

void DigitalHumanTTS::HandleGetTtsVoiceData(const OkoMsgData& msg) {
    const auto* fragment = Payload<tagCONFCTRL_S_TTS_VOICE_DATA>(msg);
    if (!fragment) return;
    const std::string_view errorCode = copying::TextOf(fragment->errorCode);
    if (errorCode == "0") return AddRspTtsTextInfoFrangment(*fragment);
    if (errorCode == "401") {
        LOG(Error) << "recv error, auth fail, reconnect immediately";
        // A refused token is retried with a delay of its own. The other errors wait for the usual
        // one.
        m_reconnector.HandleServiceError(TaskReconnector::kAuthFailDelay);
    } else {
        LOG(Error) << "recv error = " << errorCode << ", reconnect";
        m_reconnector.HandleServiceError(TaskReconnector::kUsualDelay);
    }
    AddAiInterpretEvent(
        0,
        {{"stage", "voiceData"}, {"errorType", errorCode}, {"message", copying::TextOf(fragment->message)}});
}

void DigitalHumanTTS::AddRspTtsTextInfoFrangment(const tagCONFCTRL_S_TTS_VOICE_DATA& fragment) {
    constexpr int32_t kLowestRate = 8000;
    constexpr int32_t kHighestRate = 192000;
    if (IsMicMuteDrive()) return;
    const std::string_view text = copying::TextOf(fragment.voiceData);
    LOG(Info) << "rspTtsTextInfo.is_end = " << fragment.is_end << ", encrytDataLen = " << text.size();
    if (text.empty()) return;
    m_voice.SetSpeaking(true);
    ReportAvaTrixDriveState(DRIVE_SPEAKING);

    const std::string speech = GLX_BASE64Decode(text);
    if (speech.empty()) {
        LOG(Error) << "GLX_BASE64Decode failed, iLen: " << speech.size() << ", reconnect";
        m_reconnector.HandleServiceError(TaskReconnector::kUsualDelay);
        return;
    }
    m_reconnector.HandleServiceSuccess();
    TtsTextDriveEnd(copying::TextOf(fragment.requestId));
    // The limits give frames of 80 to 1920 samples. A rate below 100 would give a frame of no
    // samples, and the loop in QueueSpeech would then never use up the speech.
    if (fragment.sample_rate < kLowestRate || fragment.sample_rate > kHighestRate) {
        LOG(Error) << "sample_rate is " << fragment.sample_rate;
        return;
    }
    QueueSpeech(speech, static_cast<size_t>(fragment.sample_rate / kFramesPerSecond), fragment.is_end != 0);
}

/// Measures how long it took until the first speech of a text came. The text's number follows an "@".
void DigitalHumanTTS::TtsTextDriveEnd(std::string_view requestId) {
    const size_t at = requestId.find('@');
    if (at == requestId.npos) return;
    const auto sent = m_textDriveTimes.find(requestId.substr(at + 1));
    if (sent == m_textDriveTimes.end()) return;
    const uint64_t interval = VESK_GetSysRunTimeEx() - sent->second;
    AddAiInterpretEvent(0, {{"stage", "ttsTextDriveEnd"},
                            {"requestId", sent->first},
                            {"message", "intervalTime:" + std::to_string(interval) + "ms"}});
    // Later fragments of the same text no longer find an entry, so each text is measured once.
    m_textDriveTimes.erase(sent);
}

/// Cuts speech into the engine's frames. The rest of a fragment begins the first frame of the next one.
void DigitalHumanTTS::QueueSpeech(std::string_view speech, size_t samplesPerFrame, bool isEnd) {
    // A new sample rate changes the size of a frame. The samples left over from the old rate do
    // not fit and are dropped.
    if (m_frameBuf.size() != samplesPerFrame) {
        m_frameBuf.assign(samplesPerFrame, 0);
        m_frameFill = 0;
    }
    char* const frame = reinterpret_cast<char*>(m_frameBuf.data());
    const size_t frameSize = samplesPerFrame * sizeof m_frameBuf[0];
    // The fill is counted in bytes, because a fragment may end in the middle of a sample. At 24000
    // samples per second a frame of 16-bit samples has 480 bytes: a fragment of 1000 bytes gives
    // two frames and leaves 40 bytes.
    while (!speech.empty()) {
        const size_t count = speech.copy(frame + m_frameFill, frameSize - m_frameFill);
        speech.remove_prefix(count);
        m_frameFill += count;
        if (m_frameFill == frameSize) PushFrame();
    }
    // The last frame of a text is filled up with silence. Otherwise its rest would wait and be
    // played at the start of the next text.
    if (isEnd && m_frameFill > 0) {
        std::memset(frame + m_frameFill, 0, frameSize - m_frameFill);
        PushFrame();
    }
}

/// The conference takes only frames of its own sample rate. Others are converted: each new sample lies
/// between two of the speech, the first ones after the end of the frame before.
void DigitalHumanTTS::PushFrame() {
    // Both callers rely on this to begin the next frame at the front of the buffer.
    m_frameFill = 0;
    const size_t size = m_frameBuf.size();
    const size_t wantedSize = m_voice.GetSampleRate() / kFramesPerSecond;
    if (wantedSize == 0 || wantedSize == size)
        return AudioMix::GetInstance().PushAudioData(m_frameBuf.data(), size);
    std::vector<int16_t> frame(wantedSize);
    for (size_t i = 0; i < wantedSize; ++i) {
        // From 160 to 480 samples, the first new sample has next 0 and share 1/3, so it lies a
        // third of the way from m_lastSample to the first sample. The third has next 1 and share 0
        // and equals the first sample.
        const size_t next = (i + 1) * size / wantedSize;
        const auto share = static_cast<float>((i + 1) * size % wantedSize) / static_cast<float>(wantedSize);
        const float before = next == 0 ? m_lastSample : m_frameBuf[next - 1];
        // For the last new sample next equals size, which is past the buffer. Its share is 0, so
        // the value of after does not count.
        const float after = next == size ? before : m_frameBuf[next];
        frame[i] = static_cast<int16_t>(before + (after - before) * share);
    }
    m_lastSample = m_frameBuf.back();
    AudioMix::GetInstance().PushAudioData(frame.data(), frame.size());
}

void DigitalHumanTTS::DropSpeech() {
    m_frameFill = 0;
    // The next speech then rises from silence and not from the end of speech that was cut off.
    m_lastSample = 0;
    m_voice.SetSpeaking(false);
    AudioMix::GetInstance().ClearAudioDatalist();
}

void DigitalHumanTTS::HandleSpeakingChanged(const OkoMsgData&) {
    // The state is read from m_voice and not from the message. Repeated messages do no harm, since
    // only a changed state is reported.
    ReportAvaTrixDriveState(m_voice.IsSpeaking() ? DRIVE_SPEAKING : DRIVE_SILENT);
}
