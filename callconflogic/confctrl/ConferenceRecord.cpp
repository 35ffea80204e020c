// The conference's side of local recording: its own state, the engine's part and the report to the server.

#include "confctrl/ConferenceBase.h"
#include "confctrl/record/LocalRecorder.h"
#include "util/Log.h"

void ConferenceBase::StartLocalRecord() {
    LOG(Info) << "start";
    LocalRecorder::StartLocalRecord(m_engine.setRecordPath);
}

void ConferenceBase::StopLocalRecord(RecordStopReason reason) {
    LOG(Info) << "start";
    // The status must be read before the recorder changes it, because afterwards it no longer
    // tells whether there was anything to stop. Pausing and resuming follow the same pattern.
    const bool wasStarted = LocalRecorder::GetRecordStatus() != LOCAL_RECORD_STATUS_END;
    LocalRecorder::StopLocalRecord(reason);
    ReportClientRecordStatus(wasStarted);
}

void ConferenceBase::PauseLocalRecord() {
    LOG(Info) << "start";
    // Pausing a recording that is already paused is no change and sends no report.
    const bool wasRecording = IsRecording(LocalRecorder::GetRecordStatus());
    LocalRecorder::PauseLocalRecord();
    ReportClientRecordStatus(wasRecording);
}

void ConferenceBase::ResumeLocalRecord() {
    LOG(Info) << "start";
    const bool wasPaused = LocalRecorder::GetRecordStatus() == LOCAL_RECORD_STATUS_PAUSE;
    LocalRecorder::ResumeLocalRecord();
    ReportClientRecordStatus(wasPaused);
}

// Reports without asking whether anything changed, and returns success whatever becomes of the
// report.
tagSDKERR ConferenceBase::ReportLocalRecordStatus() {
    LOG(Info) << "localRecordStatus : " << LocalRecorder::GetRecordStatus();
    LocalRecorder::ReportClientRecordStatus(m_confInfo.confHandle, LocalRecorder::GetClientRecordStatus());
    return SDKERR_SUCCESS;
}

void ConferenceBase::DestroyLocalRecordForLeave() {
    LocalRecorder::SetConfHandle(0);
    m_engine.disableRecordCallback();
    const LocalRecordStatus status = LocalRecorder::GetRecordStatus();
    // With IsNmx, a recorder that is neither recording nor paused is left alone. Otherwise the
    // stop runs for every status.
    if (!IsNmx() || IsRecording(status) || status == LOCAL_RECORD_STATUS_PAUSE) {
        StopLocalRecord(RECORD_STOP_LEAVE_CONF);
    } else {
        LOG(Info) << "local record not started";
    }
    LocalRecorder::UnInit();
}

// The single gate for reports after a change: nothing is sent after leaving or without a
// conference handle.
void ConferenceBase::ReportClientRecordStatus(bool hasChanged) {
    if (!hasChanged || m_hasLeft || m_confInfo.confHandle == 0) return;
    LocalRecorder::ReportClientRecordStatus(m_confInfo.confHandle, LocalRecorder::GetClientRecordStatus());
}
