#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>

#include "assistant/TaskReconnector.h"
#include "oko_confctrl/event_payloads.h"
#include "qvo/sdk/subtitle.h"
#include "telemetry/UtSend.h"

/// A room in which a digital human says in one language what a certain speaker says.
struct DigitalHumanTaskInfo {
    std::string drivenAccount;  ///< the speaker's account
    std::string secondaryId;
    int32_t language = QVOSDK::TARGET_LANGUAGE_NONE;
    std::string zavoRoomId;
    std::string zavoProjectId;
    std::string zavoRobotId;
    std::string ttsVoiceAssetId;
    std::string ttsAddress;
    int32_t driveType = 0;
    int32_t ttsExtra = 0;
    int32_t ttsSpeed = 0;
    int32_t ttsVolume = 0;
    int32_t ttsSr = 0;  ///< sample rate

    /// A negative speed or volume changes nothing.
    void TakeSpeech(const tagCONFCTRL_S_MODIFY_ZAVO_INFO& change);
};

/// The type of an interpreter whom only the user hears.
inline constexpr int32_t kLocalSpeaker = 3;

/// A task in which a digital human speaks in a room. Each way of driving the digital human is a class of its
/// own. Logic thread only.
class DigitalHumanServer {
public:
    virtual ~DigitalHumanServer() = default;

    void StartTask(const DigitalHumanTaskInfo& room, uint32_t confHandle, const std::string& drivenAccount,
                   int32_t interpreterType);
    void EndTask();
    void EndInterpretation() { m_hasSwitchedMic = false; }

    virtual void SetText(const std::string& text) = 0;  ///< the digital human says the text
    virtual void ModifyZavoInfo(const tagCONFCTRL_S_MODIFY_ZAVO_INFO& change) = 0;
    virtual void HandleMicOrSpkMuteChanged() = 0;

protected:
    enum DriveState : int32_t { DRIVE_SPEAKING = 0, DRIVE_SILENT = 1 };

    /// `giveUp` ends the task, because its service cannot be reached.
    explicit DigitalHumanServer(std::function<void()> giveUp);
    bool IsRunning() const { return m_confHandle != 0; }
    bool IsLocalSpeaker() const { return m_interpreterType == kLocalSpeaker; }
    /// Reports the state to the servers if it is new to them.
    void ReportAvaTrixDriveState(DriveState state);

    // A task begins with the request for a token. After a failure it begins in this way again, in the same
    // room.
    virtual void GetToken() = 0;
    virtual void StopTask() = 0;
    virtual void AddAiInterpretEvent(int32_t result, std::initializer_list<ut::Field> body) = 0;

    std::string m_drivenAccount;
    uint32_t m_confHandle = 0;  // 0 while there is no task
    DigitalHumanTaskInfo m_taskInfo;
    int32_t m_interpreterType = 0;
    // The microphone is switched once, as the interpreter needs it, when the user begins to interpret.
    bool m_hasSwitchedMic = false;
    TaskReconnector m_reconnector;

private:
    DriveState m_state = DRIVE_SILENT;  // as last reported
};
