// The conference's side of local recording: its own state, the engine's part and the report to the server.

#include "confctrl/ConferenceBase.h"
#include "confctrl/LocalRecorder.h"
#include "util/Log.h"

namespace {

enum ClientRecordStatus : uint32_t { kNotRecording = 0, kRecording = 1, kRecordingPaused = 2 };

}  // namespace

void ConferenceBase::StartLocalRecord() {
    LOG(Info) << "start";
    m_confInfo.localRecordState = kRecording;
    m_engine.setRecordPath(LocalRecorder::GetRecordFilePath());
    LocalRecorder::StartLocalRecord();
}

void ConferenceBase::StopLocalRecord(RecordStopReason reason) {
    LOG(Info) << "start";
    m_confInfo.localRecordState = kNotRecording;
    const bool wasStarted = LocalRecorder::GetRecordStatus() != LOCAL_RECORD_STATUS_END;
    LocalRecorder::StopLocalRecord(reason);
    ReportClientRecordStatus(kNotRecording, wasStarted);
}

void ConferenceBase::PauseLocalRecord() {
    LOG(Info) << "start";
    m_confInfo.localRecordState = kRecordingPaused;
    const bool wasRecording = IsRecording(LocalRecorder::GetRecordStatus());
    LocalRecorder::PauseLocalRecord();
    ReportClientRecordStatus(kRecordingPaused, wasRecording);
}

void ConferenceBase::ResumeLocalRecord() {
    LOG(Info) << "start";
    m_confInfo.localRecordState = kRecording;
    const bool wasPaused = LocalRecorder::GetRecordStatus() == LOCAL_RECORD_STATUS_PAUSE;
    LocalRecorder::ResumeLocalRecord();
    ReportClientRecordStatus(kRecording, wasPaused);
}

tagSDKERR ConferenceBase::ReportLocalRecordStatus() {
    const LocalRecordStatus status = LocalRecorder::GetRecordStatus();
    LOG(Info) << "localRecordStatus : " << status;
    m_confInfo.localRecordState = IsRecording(status)                   ? kRecording
                                  : status == LOCAL_RECORD_STATUS_PAUSE ? kRecordingPaused
                                                                        : kNotRecording;
    LocalRecorder::ReportClientRecordStatus(m_confInfo.confHandle, m_confInfo.localRecordState);
    return SDKERR_SUCCESS;
}

void ConferenceBase::DestroyLocalRecordForLeave() {
    LocalRecorder::SetConfHandle(0);
    m_engine.disableRecordCallback();
    const LocalRecordStatus status = LocalRecorder::GetRecordStatus();
    if (!IsNmx() || IsRecording(status) || status == LOCAL_RECORD_STATUS_PAUSE) {
        StopLocalRecord(RECORD_STOP_LEAVE_CONF);
    } else {
        LOG(Info) << "local record not started";
    }
    LocalRecorder::UnInit();
}

void ConferenceBase::ReportClientRecordStatus(uint32_t status, bool hasChanged) {
    if (!hasChanged || m_hasLeft || m_confInfo.confHandle == 0) return;
    LocalRecorder::ReportClientRecordStatus(m_confInfo.confHandle, status);
}
