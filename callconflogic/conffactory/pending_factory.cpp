/*
 * Answers the ConfFactory calls with fixed results, as a factory that has no conference and starts
 * none. Methods returning tagSDKERR report SDKERR_FAILED, queries give false, zero, null or an
 * empty value, and the void methods do nothing. The bodies neither read their arguments nor store
 * anything, so the calls need no order and a setter has no effect on the getter next to it. The
 * answers have to agree with each other, because callers combine them: WaitingRoom, for one, looks
 * at both the handle and the conference object.
 */
#include "conffactory/ConfFactory.h"
#include "qvo/capi/attendee_records.h"
#include "util/Pending.h"

// clang-format off
QVO_PENDING int ConfFactory::Init() { return 0; }
// Holds nothing to free, so it may be called without Init, or more than once.
QVO_PENDING void ConfFactory::UnInit(bool) {}
// The failure comes back at once and nothing has been started, so a caller must not go on to wait
// for the result of a join.
QVO_PENDING tagSDKERR ConfFactory::CreateConf(const tagQvoCreateConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::CreateP2PConf(const tagQvoCreateConfInfo*) { return SDKERR_FAILED; }
// The uint32_t behind the second pointer is not written, even on this failure. A caller that reads
// it afterwards finds its own earlier value, so it should be initialised before the call.
QVO_PENDING tagSDKERR ConfFactory::EnterConfOneKey(const tagQvoOneKeyEnterConfParamEx*, uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx*) { return SDKERR_FAILED; }
QVO_PENDING void ConfFactory::SetBreakoutJoinParam(const BreakoutJoinParam*) {}
// Plain int methods return 0 where tagSDKERR methods return SDKERR_FAILED. Code that tests for 0
// as success therefore goes on from here, although nothing has been reset.
QVO_PENDING int ConfFactory::ResetConfForBreakoutLeave() { return 0; }
// The secret comes in by reference and is neither copied nor kept, so its lifetime stays entirely
// with the caller.
QVO_PENDING tagSDKERR ConfFactory::EnterBreakoutConfOneKey(const std::string&, const SecretText&, bool, bool) { return SDKERR_FAILED; }
QVO_PENDING int ConfFactory::ResetConfForRejoin() { return 0; }
QVO_PENDING tagSDKERR ConfFactory::EnterConfByConfId(const std::string&, const SecretText&, const tagQvoConfAdvanceSet*) { return SDKERR_FAILED; }
// The pointer is not dereferenced, so null is accepted. With no return value, the caller gets no
// sign of whether the parameters were taken up.
QVO_PENDING void ConfFactory::SetNonceConfParam(const tagQvoNonceConfInfo*) {}
QVO_PENDING void ConfFactory::HandleNonceLoginFailed(uint32_t) {}
QVO_PENDING tagSDKERR ConfFactory::BookConf(const tagQvoBookConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::BookCtdConf(const tagQvoBookConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::ModifyConf(const tagQvoModifyConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::AcceptConf(uint32_t, uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::RejectConf(uint32_t) { return SDKERR_FAILED; }
// Leaving and ending report failure too, in line with there being no conference. A caller's own
// cleanup must not depend on success here.
QVO_PENDING tagSDKERR ConfFactory::LeaveConfEx(tagQvoLeaveConfMode, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::EndConf(tagQvoEndConfMode) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::PauseConf(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::Handle3LWebinarPullStreamResult(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::Handle3LWebinarAudienceHandsUp() { return SDKERR_FAILED; }
QVO_PENDING bool ConfFactory::Get3LWebinar() { return false; }
// This answer, IsInConf, IsConfJoined and HasConfOrJoin are all false and have to stay consistent
// with a null GetConfObject and a zero GetConfHandle. If one changed alone, a caller could believe
// in a conference that it cannot reach.
QVO_PENDING bool ConfFactory::IsInConfOrJoinProcess() { return false; }
QVO_PENDING bool ConfFactory::IsInConf() { return false; }
QVO_PENDING bool ConfFactory::IsConfJoined() { return false; }
QVO_PENDING void ConfFactory::notifyUploadKeyLog(const tagQvoUploadKeyLogInfo*) {}
// Ownership moves into the parameter, so the conference passed in is destroyed with it and is not
// stored. The result is null, and a raw pointer that the caller took beforehand dangles after the
// call.
QVO_PENDING IConference*ConfFactory::SetConfObject(std::unique_ptr<IConference>) { return {}; }
// Gives null, so callers have to test it before use. WaitingRoom does so: its hand result is then
// handled in the waiting room and not passed to a conference's manager.
QVO_PENDING IConference*ConfFactory::GetConfObject() { return {}; }
QVO_PENDING tagSDKERR ConfFactory::HandleModeSwith(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING uint32_t ConfFactory::GetLastLevitateMode() { return 0; }
QVO_PENDING void ConfFactory::HandleDataConfModeSwith(bool) {}
QVO_PENDING tagSDKERR ConfFactory::GetConfInfo(const tagQvoGetConfInfoParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::OpenSvcWatchSwitch(uint32_t, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING void ConfFactory::SwitchDataSendingToVideo() {}
QVO_PENDING tagSDKERR ConfFactory::StartQRCodePair(const std::string&, const std::string&, const std::string&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::StartQRCodePairForce(const std::string&, const std::string&, const std::string&) { return SDKERR_FAILED; }
QVO_PENDING void ConfFactory::EndPairWithPeripherals() {}
QVO_PENDING tagSDKERR ConfFactory::EnableCallPairFeature() { return SDKERR_FAILED; }
// There is no join object behind this, so repeated calls are harmless and need no check first.
QVO_PENDING void ConfFactory::DestroyConfJoin() {}
QVO_PENDING bool ConfFactory::IsSimCallIncoming() { return false; }
// The argument is not remembered: after a call with 1, IsSimCallIncoming still answers false.
QVO_PENDING uint32_t ConfFactory::SetSimCallIncoming(uint32_t) { return 0; }
QVO_PENDING tagSDKERR ConfFactory::JoinPairConf(const std::string&) { return SDKERR_FAILED; }
// An empty shared_ptr, not a pointer to an empty set. Callers must test it before they dereference
// it.
QVO_PENDING std::shared_ptr<const SortConfSet> ConfFactory::GetSortConfSet() { return {}; }
// Returns false for both true and false, so the result does not echo the argument, and
// IsInConfOrJoinProcess does not change with it.
QVO_PENDING bool ConfFactory::SetInJoinProcess(bool) { return false; }
// No timer is started, so starts and stops need not be balanced and no timeout follows from this
// call.
QVO_PENDING void ConfFactory::StartCheckConfTimerOut() {}
QVO_PENDING void ConfFactory::StopCheckConfTimerOut() {}
QVO_PENDING void ConfFactory::HandleDeviceHowlStatus(uint32_t) {}
QVO_PENDING tagSDKERR ConfFactory::QueryHistoryConflist(uint64_t, uint64_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::QueryHistoryConfAttendee(const std::string&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::QueryHistoryConfRecordFile(const std::string&) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::QueryLocalHistoryConflist(uint64_t, uint64_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::UpdateLocalConfRecordFile(const char*, const char*) { return SDKERR_FAILED; }
// The count behind the pointer is left as it was. The error code has to be checked first, because
// an untouched variable could be mistaken for a count.
QVO_PENDING tagSDKERR ConfFactory::QueryLocalHistoryConfCount(const char*, uint32_t*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::DeleteLocalHistoryConfInfo(uint64_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::AddLocalHistoryConfInfo(const tagQvoHistoryConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING void ConfFactory::StartConfOperateTimer() {}
QVO_PENDING void ConfFactory::StopConfOperateTimer() {}
QVO_PENDING void ConfFactory::SetCpuUsage(uint32_t) {}
QVO_PENDING void ConfFactory::SetCpuThreshold(uint8_t, uint8_t, uint8_t) {}
// A value-initialised threshold, not the three values given to SetCpuThreshold. After
// SetCpuThreshold(50, 70, 90) the result is the same as before it.
QVO_PENDING CpuThreshold ConfFactory::GetCpuThreshold() { return {}; }
QVO_PENDING void ConfFactory::HandleSwitchTemplateFailed() {}
QVO_PENDING void ConfFactory::LogoutNonceConf() {}
QVO_PENDING void ConfFactory::NotifyLeaveConf() {}
QVO_PENDING tagSDKERR ConfFactory::QueryBasicConfInfo(const char*, const char*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::QueryNonceByType(QVOSDK::tagNonceType) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::BookCycleConf(const tagQvoBookCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::ModifyCycleConf(const tagQvoModifyCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::CancelCycleConf(const QVOSDK::tagCancelCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::SubmitConfNotice(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::SubscribeSubtitleLang(uint32_t) { return SDKERR_FAILED; }
// Returns a value-initialised record by value, so the caller owns its copy, and marking the notice
// as checked below does not alter it.
QVO_PENDING QVOSDK::tagLatestConfNoticeInfo ConfFactory::GetLatestConfNoticeInfo() { return {}; }
QVO_PENDING uint32_t ConfFactory::SetLatestConfNoticeChecked() { return 0; }
QVO_PENDING tagSDKERR ConfFactory::SetExtendConfDuration(tagQvoExtendConfType, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::SetAnnotationPermission(tagQvoAnnotationPermission, uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::SetDevicePermission(tagQvoDevicePermission) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::SetConfFrameRate(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::SetDataConfThreadInfo(const tagQvoDataConfThreadInfo*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::HandleAccountLogout(bool) { return SDKERR_FAILED; }
QVO_PENDING void ConfFactory::InitVoteAfterSwitchRole() {}
QVO_PENDING void ConfFactory::DestroyConfObject() {}
// The one number here that is not 0: the status is -1, also after SetJoinStatus. A test for 0 and
// a test for a negative value thus give different answers.
QVO_PENDING int32_t ConfFactory::GetJoinStatus() { return -1; }
QVO_PENDING void ConfFactory::SetJoinStatus(int32_t) {}
QVO_PENDING void ConfFactory::OnLoginStatusChanged(uint32_t) {}
QVO_PENDING void ConfFactory::SetConfCorpID(const std::string&) {}
QVO_PENDING void ConfFactory::SetAccountCorpID(const std::string&) {}
QVO_PENDING void ConfFactory::SetAccessType(uint32_t) {}
QVO_PENDING tagSDKERR ConfFactory::SetUserUuid(const std::string&) { return SDKERR_FAILED; }
// The new password is not kept, so a later join cannot rely on this call and must be given the
// password itself.
QVO_PENDING void ConfFactory::UpdateJoinConfPassword(const SecretText&) {}
QVO_PENDING void ConfFactory::NoStreamNotify(uint32_t) {}
QVO_PENDING uint32_t ConfFactory::SetLocalRecordParam(uint32_t) { return 0; }
QVO_PENDING void ConfFactory::SetRecordQuailty(const tagQvoRecordQualityParam&) {}
QVO_PENDING void ConfFactory::SetEnableH264Hardware(uint32_t) {}
QVO_PENDING void ConfFactory::SetEnableMagCapture(uint32_t) {}
QVO_PENDING void ConfFactory::SetDisableVrbk(uint32_t, uint32_t) {}
QVO_PENDING void ConfFactory::SetDisableAudioForceForwording(uint32_t) {}
QVO_PENDING void ConfFactory::SetDisableReconnectWhenParsePacketError(uint32_t) {}
QVO_PENDING void ConfFactory::SetNmxJoinRoomParam(uint32_t) {}
QVO_PENDING void ConfFactory::NotifyVoiceDetect() {}
QVO_PENDING void ConfFactory::NotifyMicInputLevelChange(uint32_t) {}
QVO_PENDING void ConfFactory::NotifySpkOutputLevelChange(uint32_t) {}
QVO_PENDING void ConfFactory::NotifyAudioStartPlayResult(uint32_t) {}
QVO_PENDING tagSDKERR ConfFactory::StartShareAnnotation(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::RequestLocalRecordPermission() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::RequestStartCloudRecord() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::AnswerStartCloudRecordRequest(const tagQvoAnswerParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::AnswerInviteIntelligentAssistantRequest(const tagQvoAnswerParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::AnswerLocalRecordPermissionRequest(const tagQvoAnswerParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam*) { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::ClearQueryDocAccessUrlData() { return SDKERR_FAILED; }
// Returns 0 and leaves no flag behind, so GetWaitingJoinFlag answers false between a set and a
// clear as well.
QVO_PENDING int ConfFactory::SetWaitingJoinFlag() { return 0; }
QVO_PENDING int ConfFactory::ClearWaitingJoinFlag() { return 0; }
QVO_PENDING bool ConfFactory::GetWaitingJoinFlag() { return false; }
QVO_PENDING void ConfFactory::SetConfRegionName(const std::string&) {}
QVO_PENDING void ConfFactory::SetNetConnectType(tagQvoNetConnectType) {}
// The value-initialised type, whatever SetNetConnectType was given.
QVO_PENDING tagQvoNetConnectType ConfFactory::GetNetConnectType() { return {}; }
QVO_PENDING bool ConfFactory::GetIsConfirmedByClient() { return false; }
QVO_PENDING void ConfFactory::TranscodeInfoDotData() {}
QVO_PENDING void ConfFactory::ReservedNoOp() {}
QVO_PENDING void ConfFactory::SetMeetingConfigParams(const tagCONFCTRL_S_APP_CONF_CTRL_PARA*) {}
// The setter takes a pointer to a structure and this returns a single number, so the two are not a
// pair that gives back what was put in.
QVO_PENDING uint32_t ConfFactory::GetMeetingConfigParams() { return 0; }
QVO_PENDING tagSDKERR ConfFactory::NotifyIpChanged() { return SDKERR_FAILED; }
QVO_PENDING tagSDKERR ConfFactory::SetServerCodecType(uint32_t) { return SDKERR_FAILED; }
// Agrees with the setter above: it reports failure, and the type stays 0. The multi-picture pair
// below behaves in the same way.
QVO_PENDING uint32_t ConfFactory::GetServerCodecType() { return 0; }
QVO_PENDING tagSDKERR ConfFactory::SetServerMultiPicType(uint32_t) { return SDKERR_FAILED; }
QVO_PENDING uint32_t ConfFactory::GetServerMultiPicType() { return 0; }
QVO_PENDING void ConfFactory::SetEchoDetectNotifyInterval(uint32_t) {}
QVO_PENDING uint32_t ConfFactory::GetEchoDetectNotifyInterval() { return 0; }
QVO_PENDING void ConfFactory::SetMediaAvailabilityDetectInterval(uint32_t) {}
QVO_PENDING void ConfFactory::SetIsOfflineJoinConf(bool) {}
QVO_PENDING bool ConfFactory::GetIsOfflineJoinConf() { return false; }
// The result is false for true as well, so it must not be read as the flag's new value.
QVO_PENDING bool ConfFactory::SetIsUseTempToken(bool) { return false; }
QVO_PENDING bool ConfFactory::GetIsUseTempToken() { return false; }
// False means that no join was begun. The cached record is not read or taken over, so it stays the
// caller's to keep or free.
QVO_PENDING bool ConfFactory::OfflineEnterConfByNonce(const CachedNonceJoin*) { return false; }
QVO_PENDING void ConfFactory::NMXMediaReJoinConf() {}
QVO_PENDING bool ConfFactory::HasConfOrJoin() { return false; }
// An empty id, so a comparison with a participant's real id finds no match and no participant is
// taken for the user.
QVO_PENDING std::string ConfFactory::GetSelfPid() { return {}; }
// Zero stands for no conference. IsOfThisConf in WaitingRoom then counts a rejoin as under way if
// the rejoin flag is set, and passes this 0 on to MayBeAbout.
QVO_PENDING uint32_t ConfFactory::GetConfHandle() { return 0; }
QVO_PENDING bool ConfFactory::CheckConfDetailFlags() { return false; }
QVO_PENDING int ConfFactory::QueryRegionControlInfo(const tagQvoQueryRegionControlParam*) { return 0; }
QVO_PENDING int ConfFactory::QueryRegionControlInfoEx(const tagQvoQueryRegionControlExParam*) { return 0; }
QVO_PENDING int ConfFactory::SendMsgToController(const char*) { return 0; }
QVO_PENDING std::string ConfFactory::GetKeyLogZipName() { return {}; }
// Has neither a return value nor an effect on the record, so the caller cannot tell from the call
// whether it was filled. A record initialised beforehand keeps its initial values.
QVO_PENDING void ConfFactory::GetConfEndInfo(tagQvoConfEndInfo*) {}
QVO_PENDING void ConfFactory::JoinLanguageRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO*) {}
QVO_PENDING void ConfFactory::UpdateJoinConfAction(const std::string&) {}
QVO_PENDING tagSDKERR ConfFactory::StartProjection(const QVOSDK::tagStartProjectionParam*) { return SDKERR_FAILED; }
QVO_PENDING void ConfFactory::StartDnsMrcDomainResolve(const std::string&, const std::string&) {}
QVO_PENDING int ConfFactory::StartMrcAddressDetect(const QvoMrcDetectMrcList&) { return 0; }
QVO_PENDING void ConfFactory::SetRejoinAbnormityLeavedConf(bool) {}
QVO_PENDING void ConfFactory::SetDisableCheckAbnormalLeaveMeetingInfo(bool) {}
QVO_PENDING void ConfFactory::AutoStartRejoinAbnormityLeavedConf() {}
QVO_PENDING void ConfFactory::CheckStartRejoinAbnormityLeavedConf(const QVOSDK::tagQvoCheckInfo*) {}
// As with the other queries that fill a record, the output stays untouched when this failure is
// returned, so the code has to be checked before the record is read.
QVO_PENDING tagSDKERR ConfFactory::QueryAbnormalLeaveMeetingInfo(const std::string&, QVOSDK::tagQvoQueryAbnormalLeaveConfInfo*) { return SDKERR_FAILED; }
QVO_PENDING void ConfFactory::StartRejoinAbnormityLeavedConf(const QVOSDK::tagQvoCheckInfo*) {}
QVO_PENDING tagSDKERR ConfFactory::ConfigPublicConfParamCache() { return SDKERR_FAILED; }
QVO_PENDING int ConfFactory::ClearPublicConfParamCache() { return 0; }
// Returns 0 without writing to the output, so the zero alone does not show that the record holds
// cached parameters.
QVO_PENDING int ConfFactory::QueryPublicConfParamCache(PublicConfParam*) { return 0; }
QVO_PENDING void ConfFactory::RestartDetectAfterSwitchMedia(const MediaNetworkInfo*) {}
QVO_PENDING void ConfFactory::SetSelfAccountInfo(const tagQvoAccountInfo&) {}
QVO_PENDING void ConfFactory::HandleInterpreterRoomChanged() {}
// Null, so a call to a DigitalHumanMgr method through this pointer needs a test first.
QVO_PENDING DigitalHumanMgr*ConfFactory::GetDigitalHumanMgr() { return {}; }
QVO_PENDING tagSDKERR ConfFactory::EnterCascadingConf(const std::string&, const std::string&, const SecretText&, const tagQvoConfAdvanceSet*) { return SDKERR_FAILED; }
QVO_PENDING int ConfFactory::HandleEnterCascadingConfResult(const tagQvoJoinCascadingConfResult&, uint32_t) { return 0; }
QVO_PENDING int ConfFactory::ConfigDotSwitch(uint32_t) { return 0; }
QVO_PENDING void ConfFactory::SetNmxEngineOption(uint32_t, uint32_t, uint32_t) {}
QVO_PENDING int ConfFactory::SetMeetingSDKDotSwitch(uint32_t) { return 0; }
QVO_PENDING void ConfFactory::SetDataDotFeq(uint32_t) {}
QVO_PENDING uint32_t ConfFactory::SetEnableSuperResolution(uint32_t) { return 0; }
QVO_PENDING void ConfFactory::HandleDataHighLoseRate() {}
QVO_PENDING int ConfFactory::SetLocalTakeoverModeChange(uint32_t) { return 0; }
QVO_PENDING void ConfFactory::HandleMicMuteSelf(uint32_t) {}
QVO_PENDING void ConfFactory::SetNoNeedFrameCheckListConfig(const std::string&) {}
// False for each name, including one that was passed to SetNoNeedFrameCheckListConfig, so callers
// treat the name as not listed.
QVO_PENDING bool ConfFactory::IsInNoNeedFrameCheckList(const std::string&) { return false; }
QVO_PENDING void ConfFactory::RejoinDataConf() {}
// False even for two equal ids, so a caller takes its path for a different user.
QVO_PENDING bool ConfFactory::MatchUserUuid(const std::string&, const std::string&) { return false; }
// Like UnInit, it has nothing to release, so the order of the two does not matter.
QVO_PENDING void ConfFactory::Close() {}
QVO_PENDING void ConfFactory::ForwardJoinConfResultToConfJoin(const tagQvoSignatureInfo&, uint32_t) {}
QVO_PENDING void ConfFactory::StartMediaAvailabilityTimer(bool) {}
QVO_PENDING void ConfFactory::StopMediaAvailabilityTimer() {}
// The parameters arrive by reference and no copy is made, so no creation follows later and the
// caller need not keep them alive.
QVO_PENDING void ConfFactory::DeferCreateConf(const tagQvoCreateConfInfo&) {}
