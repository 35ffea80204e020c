/*
 * Answers calls to DataLogicManager and DataShareTimeOutManager as long as no share exists:
 * yes-or-no queries give false, numbers are 0, methods with a result code give SDKERR_FAILED and
 * void methods return at once. Apart from GetInstance and the timer constructor at the end, no
 * body reads or writes a member, so nothing carries over from one call to the next and no order of
 * calls matters. Arguments are left untouched too. A caller must therefore initialise its output
 * variables before a call, and keeps ownership of whatever it passes in.
 */
#include "util/Pending.h"
#include "dataconf/DataLogicManager.h"
#include "dataconf/DataShareTimeOutManager.h"

// clang-format off
QVO_PENDING DataLogicManager& DataLogicManager::GetInstance() { static auto& instance = *new DataLogicManager; return instance; }
// The conference info is not kept, so IsInDataConf still answers false after a join and
// LeaveDataConf has nothing to undo.
QVO_PENDING void DataLogicManager::JoinConf(const DataConfInfo&) {}
QVO_PENDING void DataLogicManager::LeaveDataConf() {}
QVO_PENDING void DataLogicManager::ClearDataConf() {}
QVO_PENDING void DataLogicManager::ClearDataInfo() {}
QVO_PENDING void DataLogicManager::ClearBeforeMigration() {}
// The type is not stored. GetCurrentShareType returns 0 afterwards, whatever was passed here.
QVO_PENDING void DataLogicManager::SetShareTypeAfterMigration(uint32_t) {}
QVO_PENDING void DataLogicManager::JoinDataConfSuccess() {}
QVO_PENDING void DataLogicManager::SetConfInitSession(const tagQvoAuxDataConfInfo&) {}
QVO_PENDING void DataLogicManager::HeartBeat() {}
// This and the state queries below are constants that agree with each other: without a data
// conference there is no sending, receiving or annotating. Callers that branch on them take the
// path without a share.
QVO_PENDING bool DataLogicManager::IsInDataConf() const { return false; }
QVO_PENDING bool DataLogicManager::IsInSharing() const { return false; }
QVO_PENDING bool DataLogicManager::IsSendSharing() const { return false; }
QVO_PENDING bool DataLogicManager::IsInRecvSharing() const { return false; }
QVO_PENDING bool DataLogicManager::IsInRecvScreenShare() const { return false; }
QVO_PENDING bool DataLogicManager::IsInRecvCameraShare() const { return false; }
QVO_PENDING bool DataLogicManager::IsInSharingCamera() const { return false; }
QVO_PENDING bool DataLogicManager::IsAnnoStatus() const { return false; }
QVO_PENDING bool DataLogicManager::IsInRemoteAnnotation() const { return false; }
QVO_PENDING bool DataLogicManager::HasRecvKeyFrame() const { return false; }
// Empty braces value-initialise the uint32_t result, so this is 0, as in the other numeric queries
// that return {}.
QVO_PENDING uint32_t DataLogicManager::GetCurrentShareType() const { return {}; }
QVO_PENDING uint32_t DataLogicManager::GetCaptureType() const { return {}; }
// The failure is known as soon as the call returns. No timer is started and no notice follows, so
// the caller must treat the result as final.
QVO_PENDING tagSDKERR DataLogicManager::StartMultiScreenShare(QvoWindowHandle, uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::StartCameraShare(uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
// Unlike the two starts above it returns nothing, so a caller can only see from IsInSharing, which
// stays false, that no share is running.
QVO_PENDING void DataLogicManager::StartWhiteBoard(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) {}
// May be called without a share and more than once, because no start method leaves anything behind
// that would need stopping.
QVO_PENDING void DataLogicManager::StopShare() {}
QVO_PENDING void DataLogicManager::StopWB() {}
QVO_PENDING void DataLogicManager::StartShareAfterStop() {}
QVO_PENDING tagSDKERR DataLogicManager::ShareAudio(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::SetShareStrategy(uint32_t) { return SDKERR_FAILED; }
// Fails before anything is reserved. The failure of ReleasePreparedDataShare is consistent with
// that: there is nothing prepared to give back.
QVO_PENDING tagSDKERR DataLogicManager::PrepareDataShare(const tagQvoPrepareDataShareInfo&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::ReleasePreparedDataShare() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::UpdateDisplayInfo(const tagQvoDisplayInfo&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>&) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::SetSharingAppHwnd(uint32_t, QvoWindowHandle, uint32_t) {}
// Neither the array nor the count is written. A count that was 16 before the call is still 16
// afterwards, so the result must be checked before entries are read.
QVO_PENDING tagSDKERR DataLogicManager::GetAppWindowList(tagQvoAppWndInfo*, uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::HandleCameraShareDeviceChange(tagOkoShareCamera*) { return SDKERR_FAILED; }
// The pointer is neither followed nor kept, so the configuration may go out of scope as soon as
// the call returns.
QVO_PENDING void DataLogicManager::StartCastShare(const tagQvoCastShareConfig*) {}
QVO_PENDING void DataLogicManager::SetSharePreview(uint32_t) {}
QVO_PENDING tagSDKERR DataLogicManager::SetConfFrameRate(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::ChangeResolution(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::FlushScreendata() {}
QVO_PENDING void DataLogicManager::SetDataDotFeq(uint32_t) {}
QVO_PENDING void DataLogicManager::DeployDataDotFeq() {}
QVO_PENDING void DataLogicManager::OnCapTypeChange(uint32_t) {}
QVO_PENDING void DataLogicManager::HandleStartShareTimerOutNotify() {}
QVO_PENDING void DataLogicManager::HandleSharingParticipantState(uint32_t) {}
QVO_PENDING void DataLogicManager::UpdateSharerInfo(const SharerInfo&) {}
// DataShareTimeOutManager has a method of the same name. This one does not forward to it.
QVO_PENDING void DataLogicManager::StopDataShareTimer() {}
QVO_PENDING void DataLogicManager::StopShareTimer() {}
// The window handle is not stored. The window stays the caller's alone, and DetachHwnd has nothing
// to let go of.
QVO_PENDING void DataLogicManager::AttachHwnd(QvoWindowHandle, tagRenderMode) {}
QVO_PENDING void DataLogicManager::DetachHwnd() {}
QVO_PENDING void DataLogicManager::setTransparentWindow(QvoWindowHandle, uint32_t) {}
QVO_PENDING void DataLogicManager::SetRenderViewSize(int32_t, int32_t) {}
QVO_PENDING void DataLogicManager::SetViewAspectRatio(uint32_t) {}
QVO_PENDING tagSDKERR DataLogicManager::UpdateViewDataInfo(const tagQvoViewDataInfo*) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::UpdateShareRenderFrameMode(uint32_t) {}
QVO_PENDING void DataLogicManager::UpdateConfRunningMode(uint32_t) {}
// The factor is not written on failure, so the caller needs a default of its own to go on with.
// GetRemotePPI behaves the same way for both of its values.
QVO_PENDING tagSDKERR DataLogicManager::GetShareViewFactor(float*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::GetRemotePPI(float*, float*) { return SDKERR_FAILED; }
// No result tells the caller that the three values were left alone, so they must hold usable
// defaults before the call. The same goes for the four values of GetShareRenderScaleOffset.
QVO_PENDING void DataLogicManager::getPaintProp(float*, int32_t*, int32_t*) {}
QVO_PENDING void DataLogicManager::setPaintProp(uint32_t, int32_t, int32_t) {}
QVO_PENDING void DataLogicManager::GetShareRenderScaleOffset(float*, float*, int32_t*, int32_t*) {}
QVO_PENDING void DataLogicManager::GetQosData(tagQvoShareStreamInfo*) {}
QVO_PENDING tagSDKERR DataLogicManager::SetRecvMaxBandwidth(uint32_t, uint32_t) { return SDKERR_FAILED; }
// The answer is 0 for both values of the flag, so no bandwidth is set aside for data.
QVO_PENDING uint32_t DataLogicManager::AssignBandWidthForData(bool) { return {}; }
QVO_PENDING void DataLogicManager::SetCPUAutoControlResult(uint32_t, uint32_t*) {}
// This and the next three operations fail alike, so control of a screen is neither asked for,
// given back, refused nor granted.
QVO_PENDING tagSDKERR DataLogicManager::RequestRemoteControl() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::ReleaseRemoteControl() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::RejectRemoteControl(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR DataLogicManager::GrantRemoteControlRightToAttendee(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::SetRemoteControlCapacity(uint32_t) {}
QVO_PENDING void DataLogicManager::sendDataConfWndMsg(QvoWindowHandle, uint32_t, uintptr_t, intptr_t, uintptr_t) {}
QVO_PENDING void DataLogicManager::StartShareAnnotation() {}
QVO_PENDING void DataLogicManager::StopShareAnnotation() {}
// The points of a stroke are not collected. After a start, updates and createAnnoDone,
// IsExistAnnoDets still returns 0.
QVO_PENDING void DataLogicManager::DrawAnnotationStart(const tagQvoPoint&) {}
QVO_PENDING void DataLogicManager::AnnotationCreateUpdate(const tagQvoPoint&) {}
QVO_PENDING void DataLogicManager::createAnnoDone() {}
QVO_PENDING void DataLogicManager::EraseAnnotation(const tagQvoAnnotationSet*) {}
QVO_PENDING void DataLogicManager::ClearAnnotation() {}
// The set is not written, not even emptied. Only a caller that passes an empty set can read the
// outcome as nothing hit; the same holds for the rectangle test.
QVO_PENDING void DataLogicManager::HitTestAnnotationLine(const tagQvoHitTestLineParam*, tagQvoAnnotationSet*) {}
QVO_PENDING void DataLogicManager::HitTestAnnotationRect(const tagQvoHitTestRectParam*, tagQvoAnnotationSet*) {}
QVO_PENDING uint32_t DataLogicManager::IsExistAnnoDets() { return {}; }
QVO_PENDING void DataLogicManager::setAnnoPenAttr(const tagQvoPenInfo&) {}
QVO_PENDING void DataLogicManager::SetAnnoBrush(const tagQvoBrushInfo&) {}
QVO_PENDING void DataLogicManager::SetAnnoFollowPptScreening(uint32_t) {}
QVO_PENDING void DataLogicManager::SetForegroundAnnoWindow() {}
// The choice is not remembered: after a call with 1, IsShowAnnotatorName still returns 0.
QVO_PENDING void DataLogicManager::SetShowAnnotatorName(uint32_t) {}
QVO_PENDING uint32_t DataLogicManager::IsShowAnnotatorName() { return {}; }
QVO_PENDING void DataLogicManager::SetEnableAnnonatorDynamicBackground(bool) {}
// Declared as int, so the SDKERR_FAILED enumerator converts implicitly. Callers compare with the
// same codes as for tagSDKERR.
QVO_PENDING int DataLogicManager::GetAnnoDynamicBackground(uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::SetAnnoDynamicBackgroundAbility(uint32_t) {}
QVO_PENDING void DataLogicManager::UpdateForbiddenScreenShot(uint32_t) {}
QVO_PENDING void DataLogicManager::UpdateAnnotCursorCaptureStatus(uint32_t) {}
// Differs from SaveAnnoPic below only in the case of the first letter. This one takes a string and
// returns a result, the other takes watermark items and returns nothing.
QVO_PENDING tagSDKERR DataLogicManager::saveAnnoPic(const std::string&) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::SaveAnnoPic(const tagAuxAnnoWaterMarkItem*) {}
QVO_PENDING int DataLogicManager::AttachIndWindow(QvoWindowHandle) { return SDKERR_FAILED; }
QVO_PENDING int DataLogicManager::StartIndAnno(const tagQvoIndStartAnnoInfo*) { return SDKERR_FAILED; }
QVO_PENDING int DataLogicManager::StopIndAnno() { return SDKERR_FAILED; }
// Nothing is written through the last pointer, so a value read from it afterwards is the caller's
// own.
QVO_PENDING void DataLogicManager::CreateNewPage(tagAuxComponentIID, uint32_t, int32_t, int32_t, uint32_t*) {}
QVO_PENDING void DataLogicManager::DeletePage(tagAuxComponentIID, uint32_t, uint32_t) {}
QVO_PENDING void DataLogicManager::SetCurrentPage(tagAuxComponentIID, uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void DataLogicManager::GetCurrentPage(tagAuxComponentIID, uint32_t, uint32_t*) {}
QVO_PENDING void DataLogicManager::SetBgcolor(tagAuxComponentIID, uint32_t) {}
QVO_PENDING void DataLogicManager::SetPageBgcolor(const tagQvoBgColor*) {}
QVO_PENDING void DataLogicManager::SetZoom(const tagQvoDsZoom*) {}
QVO_PENDING void DataLogicManager::SetWhiteboardCanvasSize(const tagQvoSize&, uint32_t) {}
QVO_PENDING void DataLogicManager::SetWhiteboardOrigin(int32_t, int32_t) {}
QVO_PENDING void DataLogicManager::GetWhiteboardPageInfo(tagQvoPageInfo*) {}
QVO_PENDING void DataLogicManager::FlushWhiteBoardData() {}
// Neither the two numbers nor the surface pointer is set. A caller should start with a null
// pointer and test it before reading pixels.
QVO_PENDING void DataLogicManager::getWBSurfaceBMP(uint32_t*, uint32_t*, void**) {}
// No lock is taken in spite of the name, so UnlockWhiteboardSurface has nothing to release and a
// missing unlock blocks nobody.
QVO_PENDING void DataLogicManager::getWBLockSurfaceBMP(uint32_t*, uint32_t*, void**) {}
QVO_PENDING void DataLogicManager::UnlockWhiteboardSurface() {}
// An array sized from this count has no entries. GetMembers does not write its own count, so that
// must start at 0 to agree.
QVO_PENDING uint32_t DataLogicManager::GetMemberCount() { return {}; }
QVO_PENDING void DataLogicManager::GetMembers(tagQvoDataMemberInfo*, uint32_t*) {}
QVO_PENDING void DataLogicManager::UpdateMemberName(const std::string&, const std::string&, uint32_t, int32_t) {}
// Enabling is not recorded, and GetRecordCallbackState returns 0 before and after.
QVO_PENDING void DataLogicManager::EnableRecordCallback() {}
QVO_PENDING void DataLogicManager::DisableRecordCallback() {}
QVO_PENDING uint32_t DataLogicManager::GetRecordCallbackState() const { return {}; }
QVO_PENDING void DataLogicManager::SetIsRecordData(bool) {}
QVO_PENDING int DataLogicManager::EnableHookFrames(bool) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::InitDataConfParams(const tagQvoMobileDataConfParams*) {}
QVO_PENDING void DataLogicManager::SetLogPath(const std::string&, uint32_t) {}
QVO_PENDING int DataLogicManager::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo*) { return SDKERR_FAILED; }
QVO_PENDING void DataLogicManager::SetMediaTransMode(uint32_t, uint32_t) {}
QVO_PENDING void DataLogicManager::SetHasProxy(uint32_t) {}
QVO_PENDING void DataLogicManager::SetPingWaitMode(uint32_t) {}
// The message is neither read, changed nor freed, so it remains with whoever passed it.
QVO_PENDING void DataLogicManager::HandleAuxNativeSDKMsg(sorvik::nmx::AuxNativeSdkMsg*) {}
// No timer is started here, so no timeout arrives later and the matching stop has nothing to
// cancel.
QVO_PENDING void DataShareTimeOutManager::StartDataShareTimer() {}
QVO_PENDING void DataShareTimeOutManager::StartWhiteBoardDataShareTimer() {}
QVO_PENDING void DataShareTimeOutManager::StopDataShareTimer() {}
QVO_PENDING void DataShareTimeOutManager::StartShareTimer() {}
QVO_PENDING void DataShareTimeOutManager::StopShareTimer() {}
QVO_PENDING void DataShareTimeOutManager::UpdateSharerInfo(const SharerInfo&) {}
QVO_PENDING void DataShareTimeOutManager::AddShareReconnectEvent(uint32_t, uint32_t) const {}
// Both timers are built here because each takes its callback in the constructor. The callbacks
// have empty bodies, so an expiry would change nothing.
QVO_PENDING DataShareTimeOutManager::DataShareTimeOutManager() : m_dataShareTimer("", [] {}), m_recvShareTimer("", [] {}) {}
