#include "conffactory/AuxDataConfMang.h"
#include "conffactory/ConfReconnector.h"
#include "conffactory/DigitalHumanMgr.h"
#include "util/Pending.h"

// Nobody shares anything.

// clang-format off
QVO_PENDING AuxDataConfMang& AuxDataConfMang::GetInstance() { static auto& instance = *new AuxDataConfMang; return instance; }
QVO_PENDING bool AuxDataConfMang::IsAuxShareMode() { return false; }
QVO_PENDING void AuxDataConfMang::HandleJoinConfResult(const tagQvoSignatureInfo&, uint32_t) {}
QVO_PENDING tagSDKERR AuxDataConfMang::GetDataConfParam(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void AuxDataConfMang::OnBigParamNotify(const OkoMsgData&, IConference*) {}
QVO_PENDING void AuxDataConfMang::JoinDataConfSuccess(const sorvik::nmx::SRTCAuxSdpParam&) {}
QVO_PENDING void AuxDataConfMang::SetConfInfo(const tagQvoAuxDataConfInfo&) {}
QVO_PENDING void AuxDataConfMang::ReJoinDataConf(uint32_t, tagCONFCTRL_S_DATACONF_PARAMS*) {}
QVO_PENDING void AuxDataConfMang::SwitchMediaNet(tagCONFCTRL_S_DATACONF_PARAMS*, uint32_t) {}
QVO_PENDING void AuxDataConfMang::LeaveConfByReconnect(uint32_t) {}
QVO_PENDING void AuxDataConfMang::LeaveConfProc() {}
QVO_PENDING void AuxDataConfMang::CheckSwitchRoleState(bool) {}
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
QVO_PENDING void ConfReconnector::ClearInterpretRejoin() {}
QVO_PENDING void DigitalHumanMgr::HandleMicOrSpkMuteChanged() {}
QVO_PENDING void AuxDataConfMang::UpdateForbiddenScreenShot(bool) {}
QVO_PENDING uint32_t CallAuxNativeSdkFunc(uint32_t, uint64_t, uint64_t, uint64_t, uint64_t, uint64_t, uint64_t) { return SDKERR_FAILED; }
