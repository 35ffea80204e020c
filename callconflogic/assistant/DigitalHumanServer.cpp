/*
 * Keeps what the ways of driving a digital human have in common: the room, the conference handle,
 * the main speaker's account and the state last reported. StartTask stores these and asks the
 * derived class for a token, and EndTask stops the derived class before it clears them. After a
 * failure the reconnector goes through the same StopTask and GetToken, with the stored room still
 * in place.
 */
#include "assistant/DigitalHumanServer.h"

#include <utility>

#include "oko_confctrl/server_operations.h"
#include "util/Copy.h"
#include "util/Log.h"

void DigitalHumanTaskInfo::TakeSpeech(const tagCONFCTRL_S_MODIFY_ZAVO_INFO& change) {
    if (change.ttsSpeed >= 0) ttsSpeed = change.ttsSpeed;
    if (change.ttsVolume >= 0) ttsVolume = change.ttsVolume;
}

DigitalHumanServer::DigitalHumanServer(std::function<void()> giveUp)
    : m_reconnector(TaskReconnector::TASK_DIGITAL_HUMAN, false,
                    {[this] { StopTask(); }, [this] { GetToken(); }, std::move(giveUp)}) {}

void DigitalHumanServer::StartTask(const DigitalHumanTaskInfo& room, uint32_t confHandle,
                                   const std::string& drivenAccount, int32_t interpreterType) {
    LOG(Info) << "zavoProjectId = " << LogStream::FilterWord(room.zavoProjectId)
              << ", zavoRoomId = " << room.zavoRoomId
              << ", zavoRobotId = " << LogStream::FilterWord(room.zavoRobotId)
              << ", ttsVoiceAssetId = " << LogStream::FilterWord(room.ttsVoiceAssetId)
              << ", ttsSr = " << room.ttsSr << ", confHandle = " << confHandle
              << ", drivenAccount = " << LogStream::FilterWord(drivenAccount);
    m_taskInfo = room;
    m_confHandle = confHandle;
    m_drivenAccount = drivenAccount;
    // The old type must be read before it is overwritten. Going from type 3 to 1 needs the
    // microphone the other way round, so it may be switched again. Going from 1 to 2 leaves it
    // alone.
    const bool wasLocalSpeaker = IsLocalSpeaker();
    m_interpreterType = interpreterType;
    if (IsLocalSpeaker() != wasLocalSpeaker) m_hasSwitchedMic = false;
    GetToken();
}

void DigitalHumanServer::EndTask() {
    LOG(Info) << "start";
    // This comes first because stopping may still report silence, which needs the room, the
    // account and the handle cleared below.
    StopTask();
    m_taskInfo = {};
    m_confHandle = 0;
    m_drivenAccount.clear();
    m_reconnector.StopReconnect();
    AddAiInterpretEvent(0, {{"stage", "DigitalHumanEndTask"}});
}

void DigitalHumanServer::ReportAvaTrixDriveState(DriveState state) {
    // The state starts as silent, so a task that stops before it has spoken reports nothing.
    if (state == m_state) return;
    LOG(Info) << "m_state = " << m_state << ", state = " << state;
    m_state = state;
    tagCONFCTRL_S_ZAVO_JOB_STATE_PARAM report{};
    COPY_FIELDS(report, m_taskInfo, zavoRoomId, zavoProjectId, zavoRobotId, ttsVoiceAssetId, driveType,
                language);
    CopyText(report.drivenAccount, m_drivenAccount);
    report.state = state;
    oko_confctrl_report_zavo_job_state(m_confHandle, report);
    AddAiInterpretEvent(0, {{"stage", "driveState"}, {"message", "state:" + std::to_string(state)}});
}
