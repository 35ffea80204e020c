#pragma once

#include <functional>
#include <map>
#include <string_view>
#include <utility>
#include <vector>

#include "assistant/DigitalHumanServer.h"
#include "assistant/DigitalHumanVoice.h"
#include "msgcenter/MsgTable.h"
#include "oko_confctrl/events.h"
#include "util/Secret.h"

/// Lets a service turn texts into speech. The digital human's voice brings the speech into the conference.
class DigitalHumanTTS final : public DigitalHumanServer {
public:
    explicit DigitalHumanTTS(std::function<void()> giveUp) : DigitalHumanServer(std::move(giveUp)) {}

    DigitalHumanVoice& Voice() { return m_voice; }

    void SetText(const std::string& text) override;
    void ModifyZavoInfo(const tagCONFCTRL_S_MODIFY_ZAVO_INFO& change) override;
    void HandleMicOrSpkMuteChanged() override;

private:
    void GetToken() override;
    void StopTask() override;
    void AddAiInterpretEvent(int32_t result, std::initializer_list<ut::Field> body) override;

    // ---- The service ----
    bool IsExpected(const OkoMsgData&) const { return IsRunning(); }
    void HandleGetZavoTtsTokenResult(const OkoMsgData& msg);
    void CreateTtsChat(const SecretText& accessToken);
    void HandleTTSWebsocketStatusNotify(const OkoMsgData& msg);

    // ---- Its speech ----
    void HandleGetTtsVoiceData(const OkoMsgData& msg);
    void AddRspTtsTextInfoFrangment(const tagCONFCTRL_S_TTS_VOICE_DATA& fragment);
    void TtsTextDriveEnd(std::string_view requestId);
    void QueueSpeech(std::string_view speech, size_t samplesPerFrame, bool isEnd);
    void PushFrame();
    void DropSpeech();
    void HandleSpeakingChanged(const OkoMsgData&);
    bool IsMicMuteDrive() const;

    DigitalHumanVoice m_voice;
    // When texts were sent, by request. An entry ends when the first speech of its text comes.
    std::map<std::string, uint64_t, std::less<>> m_textDriveTimes;
    std::vector<int16_t> m_frameBuf;  // 10 ms of speech that is being put together
    size_t m_frameFill = 0;           // bytes
    int16_t m_lastSample = 0;         // of the frame before

    static constexpr MsgRow<DigitalHumanTTS> kMessages[] = {
        {CONFCTRL_E_EVT_GET_AVATRIX_TTS_VOICE_DATA, &DigitalHumanTTS::HandleGetTtsVoiceData},
        {CONFCTRL_E_EVT_GET_AVATRIX_TTS_TOKEN, &DigitalHumanTTS::HandleGetZavoTtsTokenResult},
        {CONFCTRL_E_EVT_TTS_WEBSOCKT_STATUS_NOTIFY, &DigitalHumanTTS::HandleTTSWebsocketStatusNotify},
        {DIGITAL_HUMAN_START_SPEAKING, &DigitalHumanTTS::HandleSpeakingChanged},
        {DIGITAL_HUMAN_STOP_SPEAKING, &DigitalHumanTTS::HandleSpeakingChanged}};
    MsgTable<DigitalHumanTTS> m_messages{*this, kMessages, CK_MSG_MODULE_OKO, &DigitalHumanTTS::IsExpected};
};
