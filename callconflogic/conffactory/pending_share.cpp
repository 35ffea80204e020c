#include "conffactory/AuxDataConfMang.h"
#include "conffactory/ConfFactory.h"
#include "conffactory/DigitalHumanMgr.h"
#include "util/Pending.h"

// Nobody shares anything.

// clang-format off
QVO_PENDING AuxDataConfMang& AuxDataConfMang::GetInstance() { static auto& instance = *new AuxDataConfMang; return instance; }
QVO_PENDING void AuxDataConfMang::ConfigShareMode(uint32_t) {}
QVO_PENDING bool AuxDataConfMang::IsAuxShareMode() { return false; }
QVO_PENDING uint32_t AuxDataConfMang::SetDataDotFeq(uint32_t) { return 1; }
QVO_PENDING uint32_t AuxDataConfMang::DeployDataDotFeq() { return 1; }
QVO_PENDING void AuxDataConfMang::SetSuperResolution(bool) {}
QVO_PENDING void AuxDataConfMang::HandleJoinConfResult(const tagQvoSignatureInfo& result, uint32_t handle) { ConfFactory::GetInstance().ForwardJoinConfResultToConfJoin(result, handle); }
QVO_PENDING tagSDKERR AuxDataConfMang::GetDataConfParam(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::OnBigParamNotify(const OkoMsgData&, IConference*) {}
QVO_PENDING void AuxDataConfMang::JoinDataConfSuccess(const sorvik::nmx::SRTCAuxSdpParam&) {}
QVO_PENDING void AuxDataConfMang::SetConfInfo(const tagQvoAuxDataConfInfo&) {}
QVO_PENDING void AuxDataConfMang::ReJoinDataConf(uint32_t, tagCONFCTRL_S_DATACONF_PARAMS*) {}
QVO_PENDING void AuxDataConfMang::SwitchMediaNet(tagCONFCTRL_S_DATACONF_PARAMS*, uint32_t) {}
QVO_PENDING void AuxDataConfMang::LeaveConfByReconnect(uint32_t) {}
QVO_PENDING void AuxDataConfMang::LeaveConfProc() {}
QVO_PENDING void AuxDataConfMang::CheckSwitchRoleState(bool) {}
QVO_PENDING void AuxDataConfMang::RefreshShareMemberState() {}
QVO_PENDING void AuxDataConfMang::HandleParticipantCountChanged(uint32_t) {}
QVO_PENDING void AuxDataConfMang::HandleAttendeeListUpdate() {}
QVO_PENDING void AuxDataConfMang::HandleSharingParticipantState(uint32_t) {}
QVO_PENDING void AuxDataConfMang::HandleAllMemberInfo(const SharerInfo&) {}
QVO_PENDING void AuxDataConfMang::CheckNeedReNoticeRecWhiteBoard(uint32_t) {}
QVO_PENDING void AuxDataConfMang::UpdateMemberName(const std::string&, const std::string&, uint32_t, int32_t) {}
QVO_PENDING tagSDKERR AuxDataConfMang::StartMultiScreenShare(QvoWindowHandle, uint32_t, uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::StartCameraShare(uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::StartWhiteBoard(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void AuxDataConfMang::StopShare() {}
QVO_PENDING void AuxDataConfMang::StopWhiteBoard() {}
QVO_PENDING tagSDKERR AuxDataConfMang::HandleCameraShareDeviceChange(tagOkoShareCamera*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::SetConfFrameRate(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::SetRecvMaxBandwidth(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::EnableRecordCallback() {}
QVO_PENDING uint32_t AuxDataConfMang::GetRecordCallbackState() { return 0; }
QVO_PENDING bool AuxDataConfMang::IsInSharing() { return false; }
QVO_PENDING bool AuxDataConfMang::IsInSendShare() { return false; }
QVO_PENDING bool AuxDataConfMang::IsInSendScreenShare() { return false; }
QVO_PENDING bool AuxDataConfMang::IsInWbSharing() { return false; }
QVO_PENDING bool AuxDataConfMang::IsInSharingCamera() { return false; }
QVO_PENDING bool AuxDataConfMang::IsInRecvSharing(uint32_t) { return false; }
QVO_PENDING void AuxDataConfMang::HandleGeneralWatchAux(const std::vector<QVOSDK::tagGeneralWatchItemParam>&, std::vector<QVOSDK::tagGeneralWatchItemParam>&, std::vector<QVOSDK::tagGeneralWatchItemParam>&) {}
QVO_PENDING void AuxDataConfMang::HandleDataRecvReady(uint32_t, uint32_t) {}
QVO_PENDING void AuxDataConfMang::NotifyUiRecvDataShareInfo() {}
QVO_PENDING void AuxDataConfMang::GetWbNotifyInfo() {}
QVO_PENDING uint32_t AuxDataConfMang::GetWbShareOwnerId() { return 0; }
QVO_PENDING tagSDKERR AuxDataConfMang::ViewerStartAnno(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::StartShareAnnotation(uint32_t) {}
QVO_PENDING void AuxDataConfMang::NotifyAnnotationRequest(uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void AuxDataConfMang::SetShareSessionId(const std::string&) {}
QVO_PENDING bool AuxDataConfMang::IsUserInAnnotation(uint32_t) { return false; }
QVO_PENDING bool AuxDataConfMang::IsAnnoStatus(uint32_t) { return false; }
QVO_PENDING void AuxDataConfMang::HandleAuxStatusChangeNotify(const std::vector<AuxNotifyRecord>&, const std::vector<AuxNotifyRecord>&, uint32_t) {}
QVO_PENDING void AuxDataConfMang::StartScreenShareNotify(tagSDKERR) {}
QVO_PENDING void AuxDataConfMang::OnShareAudioResult(bool, int32_t) {}
QVO_PENDING void AuxDataConfMang::HandleAnnoStatusChangeNotify(const std::vector<AuxAnnoInfo>&, const std::vector<AuxAnnoInfo>&) {}
QVO_PENDING void AuxDataConfMang::OnIndependentAnnoResult(uint32_t, const AuxAnnoInfo&) {}
QVO_PENDING void AuxDataConfMang::HandleWbShareNotify(uint32_t, uint32_t, const WbNotifyInfo&) {}
QVO_PENDING void AuxDataConfMang::RemoteCtrlNotify(const RemoteControlRecord&, const std::string&) {}
QVO_PENDING void AuxDataConfMang::RemoteCtrlResult(const RemoteControlRecord&) {}

QVO_PENDING void DigitalHumanMgr::EndTask() {}
QVO_PENDING void DigitalHumanMgr::PlaybackAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame*) {}
QVO_PENDING void DigitalHumanMgr::RecordAudioFrameCallback(const sorvik::nmx::SRTCAudioFrame*) {}
QVO_PENDING tagSDKERR AuxDataConfMang::PrepareDataShare(const tagQvoPrepareDataShareInfo&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::ReleasePrepareDataShare() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::UpdateDisplayInfo(const tagQvoDisplayInfo&) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::SetCastShareParam(const tagQvoCastShareConfig*) {}
QVO_PENDING tagSDKERR AuxDataConfMang::SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>&) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::SetSharePreview(uint32_t) {}
QVO_PENDING void AuxDataConfMang::SetShareStrategy(uint32_t) {}
QVO_PENDING tagSDKERR AuxDataConfMang::ShareAudio(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::ChangeResolution(uint32_t, uint32_t) {}
QVO_PENDING void AuxDataConfMang::SetConfRunningMode(uint32_t) {}
QVO_PENDING void AuxDataConfMang::AttachHwnd(uint32_t, QvoWindowHandle, tagRenderMode) {}
QVO_PENDING void AuxDataConfMang::DetachHwnd(uint32_t) {}
QVO_PENDING void AuxDataConfMang::SetTransparentWnd(QvoWindowHandle, uint32_t) {}
QVO_PENDING void AuxDataConfMang::SetRenderViewSize(uint32_t, int32_t, int32_t) {}
QVO_PENDING void AuxDataConfMang::SetViewAspectRatio(uint32_t, uint32_t) {}
QVO_PENDING void AuxDataConfMang::SetZoom(tagQvoDsZoom*) {}
QVO_PENDING void AuxDataConfMang::SetSharePaintprop(uint32_t, uint32_t, int32_t, int32_t) {}
QVO_PENDING void AuxDataConfMang::GetSharePaintprop(uint32_t, float*, int32_t*, int32_t*) {}
QVO_PENDING void AuxDataConfMang::GetShareRenderScaleOffset(uint32_t, float*, float*, int32_t*, int32_t*) {}
QVO_PENDING void AuxDataConfMang::GetShareViewFactor(uint32_t, float*) {}
QVO_PENDING tagSDKERR AuxDataConfMang::GetShareMonitorPPI(uint32_t, float*, float*) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::UpdateViewDataInfo(const tagQvoViewDataInfo*) {}
QVO_PENDING void AuxDataConfMang::UpdateShareRenderFrameMode(uint32_t) {}
QVO_PENDING void AuxDataConfMang::UpdateAnnotCursorCaptureStatus(uint32_t) {}
QVO_PENDING void AuxDataConfMang::FlushScreendata(uint32_t) {}
QVO_PENDING void AuxDataConfMang::GetScreenData(const tagAUXScreenData*) {}
QVO_PENDING tagSDKERR AuxDataConfMang::GetQosData(tagQvoShareStreamInfo*, uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::StopShareAnnotation(uint32_t) {}
QVO_PENDING void AuxDataConfMang::DrawAnnotationStart(uint32_t, const tagQvoPoint*) {}
QVO_PENDING void AuxDataConfMang::DrawAnnotationUpdate(uint32_t, const tagQvoPoint*) {}
QVO_PENDING void AuxDataConfMang::DrawAnnotationDone(uint32_t, uint32_t) {}
QVO_PENDING void AuxDataConfMang::DataEraseAnnotation(const tagQvoAnnotationSet*) {}
QVO_PENDING void AuxDataConfMang::ClearAnnotation(uint32_t) {}
QVO_PENDING void AuxDataConfMang::DataHittestlineAnnotation(uint32_t, const tagQvoHitTestLineParam*, tagQvoAnnotationSet*) {}
QVO_PENDING void AuxDataConfMang::DataHittestrectAnnotation(uint32_t, const tagQvoHitTestRectParam*, tagQvoAnnotationSet*) {}
QVO_PENDING void AuxDataConfMang::IsExistAnnoDets(uint32_t, uint32_t*) {}
QVO_PENDING void AuxDataConfMang::SetAnnoPen(const tagQvoPenInfo*) {}
QVO_PENDING void AuxDataConfMang::SetAnnoBrush(const tagQvoBrushInfo*) {}
QVO_PENDING void AuxDataConfMang::SetAnnoFollowPptScreening(uint32_t) {}
QVO_PENDING void AuxDataConfMang::SetForegroundAnnoWindow() {}
QVO_PENDING tagSDKERR AuxDataConfMang::SetAnnotWindowAttribute(uint32_t, uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING uint32_t AuxDataConfMang::GetIsShowAnnotatorName() { return {}; }
QVO_PENDING void AuxDataConfMang::SetShowAnnotatorName(uint32_t) {}
QVO_PENDING void AuxDataConfMang::PaintAnnotation() {}
QVO_PENDING void AuxDataConfMang::SaveAnnoPic(const tagAuxAnnoWaterMarkItem*) {}
QVO_PENDING tagSDKERR AuxDataConfMang::ResponseAnnotationRequest(int32_t) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::CreateNewPage(uint32_t, tagAuxComponentIID, uint32_t, int32_t, int32_t, uint32_t*) {}
QVO_PENDING void AuxDataConfMang::DeletePage(uint32_t, tagAuxComponentIID, uint32_t, uint32_t) {}
QVO_PENDING void AuxDataConfMang::SetCurrentPage(uint32_t, tagAuxComponentIID, uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void AuxDataConfMang::GetCurrentPage(uint32_t, tagAuxComponentIID, uint32_t, uint32_t*) {}
QVO_PENDING void AuxDataConfMang::SetBgcolor(tagAuxComponentIID, uint32_t) {}
QVO_PENDING void AuxDataConfMang::SetPageBgcolor(tagQvoBgColor*) {}
QVO_PENDING void AuxDataConfMang::SetWhiteboardCanvasSize(const tagQvoSize*) {}
QVO_PENDING void AuxDataConfMang::SetWhiteboardOrigin(const tagQvoSize*) {}
QVO_PENDING void AuxDataConfMang::GetWhiteboardPageInfo(tagQvoPageInfo*) {}
QVO_PENDING void AuxDataConfMang::GetWhiteboardSurface(uint32_t*, uint32_t*, void**) {}
QVO_PENDING void AuxDataConfMang::LockWhiteboardSurface(uint32_t*, uint32_t*, void**) {}
QVO_PENDING void AuxDataConfMang::UnlockWhiteboardSurface() {}
QVO_PENDING tagSDKERR AuxDataConfMang::SavePic(uint32_t, const char*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::RequestRemoteControl(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::ReleaseRemoteControl(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::RejectRemoteControl(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::GrantRemoteControlRightToAttendee(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR AuxDataConfMang::OkoConfAsInputWndMsg(uint32_t, uint32_t, unsigned long, long, void*, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING bool AuxDataConfMang::IsInDataConf() { return false; }
QVO_PENDING uint32_t AuxDataConfMang::GetMemberCount() { return {}; }
QVO_PENDING void AuxDataConfMang::GetMembers(tagQvoDataMemberInfo*, uint32_t*) {}
QVO_PENDING void AuxDataConfMang::InitDataConfParams(const tagQvoMobileDataConfParams*) {}
QVO_PENDING void AuxDataConfMang::SetAsParam(uint32_t, const tagQvoAsParam*) {}
QVO_PENDING void AuxDataConfMang::SetDataCallback(QvoDataCallback) {}
QVO_PENDING void DigitalHumanMgr::HandleInterpreterBindAvaTrixRoom() {}
QVO_PENDING void DigitalHumanMgr::LeaveConf() {}
QVO_PENDING void DigitalHumanMgr::SetFinalSubtitleMsg(const tagQvoSubtitleInfoEx&) {}

QVO_PENDING void DigitalHumanMgr::HandleMicOrSpkMuteChanged() {}
QVO_PENDING void AuxDataConfMang::UpdateForbiddenScreenShot(bool) {}
QVO_PENDING uint32_t CallAuxNativeSdkFunc(uint32_t, uint64_t, uint64_t, uint64_t, uint64_t, uint64_t, uint64_t) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::SetDataConfParam(uint32_t) {}
QVO_PENDING void AuxDataConfMang::HandleStartShareTimerOutNotify() {}
QVO_PENDING void AuxDataConfMang::HandleRecvShareTimerOutNotify() {}
QVO_PENDING void AuxDataConfMang::StartScreenShareTrack() {}
QVO_PENDING void AuxDataConfMang::UpdateShare() {}
QVO_PENDING void AuxDataConfMang::SetShareStopFlag() {}
QVO_PENDING void AuxDataConfMang::StopShareByReconnect() {}
QVO_PENDING void AuxDataConfMang::ReStartShareAfterReconnect() {}
QVO_PENDING void AuxDataConfMang::HandleWatchingUserStartShare(const sorvik::nmx::AuxWatchedUser&) {}
QVO_PENDING void AuxDataConfMang::HandleCancelWatchAux(const sorvik::nmx::AuxWatchedUser&) {}
QVO_PENDING void AuxDataConfMang::StartWhiteBoardMediaSuccess(const sorvik::nmx::WbBoardInfo&) {}
QVO_PENDING void AuxDataConfMang::RecvWhiteBoardDrawDataNotify() {}
