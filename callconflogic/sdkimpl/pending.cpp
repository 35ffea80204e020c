#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "util/Pending.h"

// clang-format off
QVO_PENDING int ConfSDKInterfaceImpl::CreateConf(const tagQvoCreateConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CreateP2PConf(const tagQvoCreateConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::BookConf(const tagQvoBookConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::BookCtdConf(const tagQvoBookConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::BookCycleConf(const tagQvoBookCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ModifyConf(const tagQvoModifyConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ModifyCycleConf(const tagQvoModifyCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CancelConf(const char*, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CancelCycleConf(const QVOSDK::tagCancelCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ChangeVmrInfo(const tagQvoChangeVmrInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::GetVmrList() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::GetConfInfo(const tagQvoGetConfInfoParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::QueryHistoryConflist(uint64_t, uint64_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::QueryLocalHistoryConflist(uint64_t, uint64_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::QueryHistoryConfAttendee(const char*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::QueryHistoryConfRecordFile(const char*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::UpdateHistoryConfInfo(const tagQvoHistoryConfInfoParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CheckAbnormalLeaveMeetingInfo(const QVOSDK::tagQvoCheckInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::QueryAbnormalLeaveMeetingInfo(const char*, QVOSDK::tagQvoQueryAbnormalLeaveConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING void ConfSDKInterfaceImpl::ClearConfInfo() {}
QVO_PENDING int ConfSDKInterfaceImpl::SetConfRunningMode(QVOSDK::tagConfRunningMode) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SubscribeConfNotifys(int32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::JoinByConfId(const char*, const char*, const tagQvoConfAdvanceSet*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::JoinOneKeyEx(const tagQvoOneKeyEnterConfParamEx*, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::JoinCascadingConf(const char*, const char*, const char*, const tagQvoConfAdvanceSet*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::JoinConfWithNonce(const tagQvoNonceConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AnonymousEnterConfWithConfId(const tagQvoAnonymousConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AnonymousQuickEnterConf(const tagQvoAnonymousConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LinkEnterConf(const tagQvoLinkConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LinkEnterConfWithVerifyCode(const tagQvoLinkConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LinkEnterConfWithPasswordValue(const tagQvoRandomConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CheckNeedSliderAuth(const char*, const char*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RefreshSlider() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RequestVerifyCode(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::JoinAnonymousConfByVerifyCode(const char*, int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::JoinPairConf(const char*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AcceptConf(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AcceptConfEx(uint32_t, uint32_t, const tagQvoDeviceState*, tagQvoProjectionRole) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RejectConf(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LeaveConf() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LeaveConfEx(tagQvoLeaveConfMode, tagSDKERR) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::EndConf(tagQvoEndConfMode) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::PauseConf(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::Handle3LWebinarPullStreamResult(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DoWhenSimCall(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::IsInConf() { return 0; }
QVO_PENDING bool ConfSDKInterfaceImpl::IsAnonymousQuickJoin() { return 0; }
QVO_PENDING void ConfSDKInterfaceImpl::ClearJoinFlags() {}
QVO_PENDING int ConfSDKInterfaceImpl::RemoveWaitingAttendee(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::InitPairServer(tagQvoPairRoleType, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::UninitPairServer() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AcceptPairRequest(const tagQvoCallPairAcceptInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CancelPair(uint32_t, tagQvoCallPairReasonType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::PairSendJoinConfInfo(uint32_t, const std::string&) { return SDKERR_FAILED; }
QVO_PENDING void ConfSDKInterfaceImpl::SetMediaTransMode(const std::string&, uint32_t) {}
QVO_PENDING uint32_t ConfSDKInterfaceImpl::GetMediaTransMode() { return 0; }
QVO_PENDING void ConfSDKInterfaceImpl::SetConfExtendConfig(const tagQvoConfExtendConfig&) {}
QVO_PENDING int ConfSDKInterfaceImpl::GetConfExtendConfig(tagQvoConfExtendConfig&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ConfigTlsParam(const tagQvoTlsParam&) { return SDKERR_FAILED; }
QVO_PENDING void ConfSDKInterfaceImpl::SetHasProxy(uint32_t) {}
QVO_PENDING int ConfSDKInterfaceImpl::CorpHasPstn() { return 0; }
QVO_PENDING int ConfSDKInterfaceImpl::HasAiConfRecordPrivilege() { return 0; }
QVO_PENDING int ConfSDKInterfaceImpl::AddAttendee(const tagQvoAttendeeInfo*, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AddAttendeeByPwd(const tagQvoAddAttendeeWithPwdParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CallAttendee(const char*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CallSecondaryDialing(const QVOSDK::tagSecondaryDialingInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::HangupAttendee(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RemoveAttendee(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::MuteAttendee(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::MuteAll(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetAllowAttendeeUnmute(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetAutoMute(QVOSDK::tagTerminalType, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AttendeeChangeName(const char*, tagQvoRenameType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ChairManRename(uint32_t, const char*, tagQvoRenameType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AllowAttendeeRename(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AttendeeHandsup(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::BroadcastAttendee(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::BroadcastAuxPic(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::BroadcastMultiPicture(const QVOSDK::tagBroadcastMultiPictureInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RollCallAttendee(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AllowAttendeeOpenCamera(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetCallInRestriction(tagQvoCallInRestrictionType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LockConf(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SendChatMessage(const QVOSDK::tagSendChatMessageInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::QueryChatMessage(const QVOSDK::tagQueryChatMessageInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetCustomInfo(const char*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetExtendConfDuration(tagQvoExtendConfType, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RequestChairmanRight(const char*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ReleaseChairmanRight() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RetrieveChairmanRight() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::TransferChairmanRight(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetCoHostRight(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::QvoConfSwitchRoleByChairman(uint32_t, tagQvoConfRole) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::GrantAttendeePermission(uint32_t, const std::list<tagQvoPermissionPoint>&, int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ConfPermissionSetMode(const std::list<tagQvoConfPermissionMode>&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::GetSelfPermissionList(std::list<tagQvoForbidden>&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RequestPermission(QVOSDK::tagPermissionPoint) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AnswerPermissionRequest(const QVOSDK::tagPermissionAnswerParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetCameraPermission(int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetChatPermission(QvoChatPermission) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetAnnotationPermission(tagQvoAnnotationPermission, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetDevicePermission(tagQvoDevicePermission) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::InviteOpenCamera(int32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RefuseOpenCamera(int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RefuseOpenMic(int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetDataGuardAudioEnable(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetDataGuardVideoEnable(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetWaterMarkEnable(QVOSDK::tagWaterMarkEnableType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetForbiddenScreenShotsEnable(QVOSDK::tagForbiddenScreenShotsEnableType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetQuestionAnswerMode(QVOSDK::tagQuestionAnswerMode) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CloudRecord(tagQvoCloudRecordType, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CloudLive(tagQvoCloudLiveType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AiConfRecord(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RequestStartCloudRecord() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AnswerStartCloudRecordRequest(const tagQvoAnswerParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RequestLocalRecordPermission() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AnswerLocalRecordPermissionRequest(const tagQvoAnswerParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::StartLocalRecord() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::EndLocalRecord() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SuspendLocalRecord() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ResumeLocalRecord() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LocalRecordGrantAttendee(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LocalRecordSetMode(tagQvoClientRecordMode) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LocalRecordLayout(const QVOSDK::tagRecordLayoutInfo*, const std::vector<QVOSDK::tagRecordWndInfo>&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::EnableAudioLocalRecordFile(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetConfRecordPictureLayoutConfig(const QVOSDK::tagPictureLayoutConfig*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetAudioRecordState(uint32_t, int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetAudioRecordState(QVOSDK::tagAudioRecordState) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::OpenSubtitle(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SubscribeSubtitleLang(QVOSDK::tagTargetLanguageType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetAsrLanguage(tagQvoConfSupportLanguageType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetLanguageChannel(const tagQvoLanguageChannelParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::InterpreterConfirm(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::InviteIntelligentAssistant() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RequestInviteIntelligentAssistant() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::AnswerInviteIntelligentAssistantRequest(const QVOSDK::tagAnswerParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::OperateIntelligentAssistant(QVOSDK::tagIntelligentAssistantOperation) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetShowDigitalMan(QVOSDK::tagDigitalManState) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetAiModelParam(const tagQvoAiModelParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::PrepareDataShare(const tagQvoPrepareDataShareInfo&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ReleasePrepareDataShare() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::UpdateDisplayInfo(const tagQvoDisplayInfo&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataStopShare() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::StartCameraShare(uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::StartMultiScreenShare(QvoWindowHandle, uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::StartCastShare(const tagQvoCastShareConfig*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetSharePreview(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetShareViewAspectRatio(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetConfFrameRate(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataChangeResolution(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetSharingApp(uint32_t, QvoWindowHandle, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetShareStrategy(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataShareAudio(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::QvoConfInviteShare(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::QvoConfAnswerShare(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::LockShare(uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ModifyInterruptSharePermission(tagQvoInterruptSharePermission) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetMultiShareType(QVOSDK::tagMultiShareType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetDataShareWatchParam(uint32_t, tagQvoGeneralWatchResolutionLevel) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetShareQosInfo(const QVOSDK::tagShareQosInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataAttachHwnd(uint32_t, QvoWindowHandle) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataAttachHwnd(uint32_t, QvoWindowHandle, tagRenderMode) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataDetachHwnd(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataAttachIndWnd(QvoWindowHandle) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetTransparentWnd(QvoWindowHandle, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetRendersize(uint32_t, int32_t, int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetSharePaintprop(uint32_t, uint32_t, int32_t, int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetSharePaintprop(uint32_t, float*, int32_t*, int32_t*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetShareRenderScaleOffset(uint32_t, float*, float*, int32_t*, int32_t*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetShareViewFactor(uint32_t, float*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetShareMonitorPPI(uint32_t, float*, float*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::FlushScreendata(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::GetScreenData(const tagAUXScreenData*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::UpdateViewInfo(const tagQvoViewDataInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetZoom(tagQvoDsZoom*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::OkoConfAsAttach(uint32_t, uint32_t, int32_t, QvoWindowHandle, tagRenderMode) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataInputWindowMsg(uint32_t, uint32_t, unsigned long, long, void*, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::OkoConfAsSetParam(uint32_t, const tagQvoAsParam*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::OkoConfAnnoSetWindowAttr(uint32_t, uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::OkoConfSetDataCallback(uint32_t, QvoDataCallback) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::UpdateShareRenderFrameMode(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::UpdateAnnotCursorCaptureStatus(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::ResponseAnnotationRequest(int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataStartAnnotation(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataStopAnnotation(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataClearAnnotation(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataEraseAnnotation(const tagQvoAnnotationSet*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataDrawAnnotationStart(uint32_t, const tagQvoPoint*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataDrawAnnotationUpdate(uint32_t, const tagQvoPoint*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataDrawAnnotationDone(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataHittestlineAnnotation(uint32_t, const tagQvoHitTestLineParam*, tagQvoAnnotationSet*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataHittestrectAnnotation(uint32_t, const tagQvoHitTestRectParam*, tagQvoAnnotationSet*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataIsExistAnnoDets(uint32_t, uint32_t&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetAnnoDynamicBackground(uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetIsShowAnnotatorName(uint32_t&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetShowAnnotatorName(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetBrush(const tagQvoBrushInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetPen(const tagQvoPenInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::PaintAnnotation() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SaveAnnoPic(const tagAuxAnnoWaterMarkItem*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetAnnoFollowPptScreening(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetAnnoWndForeground() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::StartIndAnno(const tagQvoIndStartAnnoInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::StopIndAnno() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::RequestAnnotation(int32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataStartWhiteboard(uint32_t, uint32_t, uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataStopWhiteboard() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetWhiteboardPageInfo(tagQvoPageInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetWhiteboardSurface(uint32_t*, uint32_t*, void**) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataLockWhiteboardSurface(uint32_t*, uint32_t*, void**) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataUnlockWhiteboardSurface() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetWhiteboardOrigin(const tagQvoSize*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetWhiteboardCanvasSize(const tagQvoSize*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::CreateNewPage(uint32_t, tagAuxComponentIID, uint32_t, int32_t, int32_t, uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DeletePage(uint32_t, tagAuxComponentIID, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::GetCurrentPage(uint32_t, tagAuxComponentIID, uint32_t, uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetCurrentPage(uint32_t, tagAuxComponentIID, uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetBgcolor(tagAuxComponentIID, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetPageBgcolor(tagQvoBgColor*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSavePic(uint32_t, const char*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGrantRemoteControlRight(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataRejectRemoteControlRight(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataReleaseRemoteControlRight(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataRequestRemoteControlRight(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetRemoteControlCapacity(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetDataCallback(QvoDataCallback) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataIsInDataConf(uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetMemberCount(uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataGetMemberList(tagQvoDataMemberInfo*, uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataHeartbeat() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataInitDataConfParams(const tagQvoMobileDataConfParams*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataStartBGMDetect() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataStopBGMDetect() { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::DataSetBGMDetectSensitivity(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetTelCallStatus(QVOSDK::tagTelCallStatusType) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::MediaEnableHookFrames(const char*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetAudioMix(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SwitchAudioChipEncrypt(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfSDKInterfaceImpl::EnableE2EE(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfSDKInterfaceImpl::SetE2EEConfig(const QVOSDK::tagE2EEConfig*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetVoipEncDecrFunc(QvoAudioCryptFunc, QvoAudioCryptFunc) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetMobileRemoteViewHandle(const tagQvoMobileRemoteViewHandleInfo&) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetIsInWindowFolded(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::SetVideoResolutionMode(tagQvoVideoResolutionMode) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::GetNmxQosData(tagQvoRtcDialogStreamInfo*) { return SDKERR_FAILED; }
QVO_PENDING int ConfSDKInterfaceImpl::GetRtcQosData(tagQvoRtcDialogStreamInfo*) { return SDKERR_FAILED; }
