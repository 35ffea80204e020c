#include "confctrl/record/RecordContext.h"
#include "util/Pending.h"

// A recording asks these of components that do not exist yet: nobody is seen, nothing is shared, nobody is told.

// clang-format off
QVO_PENDING bool RecordContext::IsRejoining() { return false; }
QVO_PENDING RecordViews RecordContext::GetViews() { return {}; }
QVO_PENDING std::optional<RecordContext::Member> RecordContext::FindMember(uint32_t) { return {}; }
QVO_PENDING bool RecordContext::IsSharing() { return false; }
QVO_PENDING bool RecordContext::IsSharerPicked() { return false; }
QVO_PENDING uint32_t RecordContext::FindSharer(uint64_t) { return 0; }
QVO_PENDING void RecordContext::EnableSharedContent(bool) {}
QVO_PENDING void RecordContext::UpdateShareLayout() {}
QVO_PENDING void RecordContext::EnableMixedAudio(bool) {}
QVO_PENDING void RecordContext::EnableVideo(bool) {}
QVO_PENDING void RecordContext::NotifyState(const QVOSDK::tagLocalRecordPathInfo&) {}
QVO_PENDING void RecordContext::NotifyStop(QVOSDK::tagLocalRecordStopReason) {}
QVO_PENDING void RecordContext::NotifyError(QVOSDK::tagLocalRecordingErrorType) {}
