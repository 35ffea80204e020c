#include "util/Pending.h"
#include "confctrl/LocalRecorder.h"
#include "util/LocalRecordUtil.h"

// Nothing is recorded.

// clang-format off
QVO_PENDING void LocalRecorder::StartLocalRecord() {}
QVO_PENDING void LocalRecorder::StopLocalRecord(uint32_t) {}
QVO_PENDING void LocalRecorder::PauseLocalRecord() {}
QVO_PENDING void LocalRecorder::ResumeLocalRecord() {}
QVO_PENDING LocalRecordStatus LocalRecorder::GetRecordStatus() { return LOCAL_RECORD_STATUS_INIT; }
QVO_PENDING const char* LocalRecorder::GetRecordStatusName(LocalRecordStatus) { return ""; }
QVO_PENDING void LocalRecorder::ReportClientRecordStatus(uint32_t, uint32_t) {}
QVO_PENDING void LocalRecorder::SetConfServiceType(uint32_t) {}
QVO_PENDING void LocalRecorder::SetConfHandle(uint32_t) {}
QVO_PENDING void LocalRecorder::SetConfInfo(const std::string&, const std::string&) {}
QVO_PENDING void LocalRecorder::SetSelfUserInfo(const std::string&, uint32_t) {}
QVO_PENDING void LocalRecorder::UnInit() {}
QVO_PENDING void LocalRecorder::SetRecordPath(const std::string&) {}
QVO_PENDING void LocalRecorder::SetCpuLevel(int32_t) {}
QVO_PENDING void LocalRecorder::SetRecordQuailty(const tagQvoRecordQualityParam&) {}
QVO_PENDING uint32_t LocalRecorder::SetEnableAudioRecordFile(uint32_t) { return 0; }
QVO_PENDING void LocalRecorder::UpdateLocalRecordLayout(const QVOSDK::tagRecordLayoutInfo*, std::span<const QVOSDK::tagRecordWndInfo>, bool) {}
QVO_PENDING std::string LocalRecorder::GetRecordFilePath() { return {}; }
QVO_PENDING void LocalRecorder::ClearConfRecordDirectory() {}
QVO_PENDING void LocalRecorder::EnableNmxVideoRawCallback() {}
QVO_PENDING void LocalRecorder::DisableNmxVideoRawCallback() {}
QVO_PENDING void LocalRecorder::EnableRtcRawCallback() {}
QVO_PENDING void LocalRecorder::DisableRtcRawCallback() {}
QVO_PENDING void LocalRecorder::SetIsRecordData(bool) {}
QVO_PENDING void LocalRecorder::SetWebShareUserNo(uint64_t) {}
QVO_PENDING void LocalRecorder::DataRecordCallback(uint32_t, const tagOkoRecordBitmap*) {}
QVO_PENDING void LocalRecorder::NMXRawDataEncodeVideoFrameOutputCallback(const sorvik::nmx::SRTCEncodedVideoFrame*) {}
QVO_PENDING uint32_t LocalRecorder::HandleLocalRecordEncoderResult(const sorvik::nmx::tagLocalRecordEncoderResult*) { return 0; }
QVO_PENDING void LocalRecorder::WaitForFiles() {}
QVO_PENDING void LocalRecordUtil::AsyncDelOutOfDateFile(const std::string&) {}
QVO_PENDING void LocalRecordUtil::DelOutOfDateFile(const std::string&) {}
