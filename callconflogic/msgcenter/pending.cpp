// clang-format off
#include "msgcenter/CallbackToQvosdkHelper.h"
#include "msgcenter/UIDispatcher.h"
#include "util/Pending.h"

// Drops its four arguments and holds none of them, so the sender's memory behind the NotifyData
// need not outlive the call. The definition stands above the namespace because UIDispatcher is a
// global class, and a member can only be defined in a namespace that encloses its class.
QVO_PENDING void UIDispatcher::Dispatch(uint32_t, int, uint32_t, const NotifyData&) {}

namespace qvoconflogic {

// Makes one getter from one row of the list. The text of `otherwise` lands behind the return, so
// it must convert to `type`. The rows pass four fields, so `value` has to be accepted, but it is
// not used here. An argument with a comma outside of parentheses would count as two.
#define QVO_PENDING_GETTER(type, name, otherwise, value) QVO_PENDING type CallbackToQvosdkHelper::name() { return otherwise; }
// Expands to one definition per row. A getter with a row in the list must not be written out by
// hand below as well, because the compiler rejects a second body for the same member.
QVO_CONF_STATE_VALUES(QVO_PENDING_GETTER)

QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagAttendeeInfo> CallbackToQvosdkHelper::GetAttendeeList() { return std::make_shared<const std::vector<QVOSDK::tagAttendeeInfo>>(); }
// The pointer is not null: it leads to an empty vector, so a caller can loop over it or ask for
// its size without a check. The vector is const, so no caller can change it for another holder.
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagAttendeeInfo> CallbackToQvosdkHelper::GetVideoAttendeeList() { return std::make_shared<const std::vector<QVOSDK::tagAttendeeInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagAttendeeInfo> CallbackToQvosdkHelper::GetAudienceList() { return std::make_shared<const std::vector<QVOSDK::tagAttendeeInfo>>(); }
// Makes a new vector on each call. Two calls give different pointers to equal, empty contents, so
// a caller must compare the contents and not the pointers to find out whether something has
// changed.
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagAttendeeInfo> CallbackToQvosdkHelper::GetWaitingList() { return std::make_shared<const std::vector<QVOSDK::tagAttendeeInfo>>(); }
// The return type stands before the function's name, where the class scope does not apply yet. So
// List needs the class name in front of it, while names in the parameter list or the body do not.
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagConfSpeaker> CallbackToQvosdkHelper::GetSpeakerList() { return std::make_shared<const std::vector<QVOSDK::tagConfSpeaker>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagAttendeeInfo> CallbackToQvosdkHelper::GetAllAttendeeList() { return std::make_shared<const std::vector<QVOSDK::tagAttendeeInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagConfLanguageChannelInfo> CallbackToQvosdkHelper::GetConfSimuInterpret() { return std::make_shared<const std::vector<QVOSDK::tagConfLanguageChannelInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagConfLanguageChannelInfo> CallbackToQvosdkHelper::GetConfSubtitleLanguageSrc() { return std::make_shared<const std::vector<QVOSDK::tagConfLanguageChannelInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagConfLanguageChannelInfo> CallbackToQvosdkHelper::GetConfSubtitleLanguageDst() { return std::make_shared<const std::vector<QVOSDK::tagConfLanguageChannelInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagConfPermissionMode> CallbackToQvosdkHelper::GetConfPermissionMode() { return std::make_shared<const std::vector<QVOSDK::tagConfPermissionMode>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagLiveAddrTypeInfo> CallbackToQvosdkHelper::GetLiveAddrTypeList() { return std::make_shared<const std::vector<QVOSDK::tagLiveAddrTypeInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagSensitiveWordInfo> CallbackToQvosdkHelper::GetSensitiveWordInfo() { return std::make_shared<const std::vector<QVOSDK::tagSensitiveWordInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagBreakoutSubConfInfo> CallbackToQvosdkHelper::GetSubConfListBeforeBreakoutConf() { return std::make_shared<const std::vector<QVOSDK::tagBreakoutSubConfInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagBreakoutSubConfInfo> CallbackToQvosdkHelper::GetSubConfListInBreakoutConf() { return std::make_shared<const std::vector<QVOSDK::tagBreakoutSubConfInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagBreakoutConfAttendeeInfo> CallbackToQvosdkHelper::GetAttendeesListBeforeBreakoutConf() { return std::make_shared<const std::vector<QVOSDK::tagBreakoutConfAttendeeInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagBreakoutConfAttendeeInfo> CallbackToQvosdkHelper::GetAttendeeListSupportBreakoutConf() { return std::make_shared<const std::vector<QVOSDK::tagBreakoutConfAttendeeInfo>>(); }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagBreakoutConfAttendeeInfo> CallbackToQvosdkHelper::GetAttendeeListInBreakoutConf() { return std::make_shared<const std::vector<QVOSDK::tagBreakoutConfAttendeeInfo>>(); }
// Reports failure and leaves the caller's struct as it was. A caller must look at the result
// before it reads the struct, which still holds whatever it held before the call.
QVO_PENDING int CallbackToQvosdkHelper::GetAttendeeByUserId(uint32_t, QVOSDK::tagAttendeeInfo*) { return SDKERR_FAILED; }
// Has no result that could say that nothing was written. A caller must initialise the struct
// itself, because the fields keep their old values, which may be indeterminate in a local variable
// without an initialiser.
QVO_PENDING void CallbackToQvosdkHelper::GetCustomMultiInfo(QVOSDK::CustomMultiPicInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::GetServerMultiPictureInfo(QVOSDK::tagServerMultiPicInfo*) {}
QVO_PENDING int CallbackToQvosdkHelper::GetWaitingRoomInfo(QVOSDK::tagWaitingRoomInfo*) { return SDKERR_FAILED; }
// The empty braces value-initialise the result: a number or an enumeration becomes zero, and a
// plain struct gets its default member values, with zero or empty for the other members. An
// enumeration need not have a name for zero, so a switch over such a result needs a default
// branch.
QVO_PENDING QVOSDK::AnnotationPermission CallbackToQvosdkHelper::GetAnnotationPermission(uint32_t) { return {}; }
QVO_PENDING QVOSDK::tagResourceUsageInfo CallbackToQvosdkHelper::GetResourceUsage(QVOSDK::tagResourceUsageInfoType) { return {}; }
QVO_PENDING QVOSDK::tagNameInfo CallbackToQvosdkHelper::GetVideoNameByUserId(uint32_t, uint32_t) { return {}; }
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetVideoIsMuteByUserId(uint32_t, uint32_t) { return {}; }
QVO_PENDING QVOSDK::tagAudioState CallbackToQvosdkHelper::GetVideoAudioStateByUserId(uint32_t, uint32_t) { return {}; }
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetVideoIsHandupByUserId(uint32_t, uint32_t) { return {}; }
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetVideoIsHighLightByUserId(uint32_t) { return {}; }
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetVideoIsProcessCircle(uint32_t, uint32_t) { return {}; }
QVO_PENDING QVOSDK::StreamType CallbackToQvosdkHelper::GetVideoStreamType(uint32_t, uint32_t) { return {}; }
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetVideoNetQuality(uint32_t, uint32_t) { return {}; }
QVO_PENDING QVOSDK::tagTelCallStatusType CallbackToQvosdkHelper::GetVideoCallStatusByUserId(uint32_t) { return {}; }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagConfListItem> CallbackToQvosdkHelper::GetConfListInfo() { return std::make_shared<const std::vector<QVOSDK::tagConfListItem>>(); }
QVO_PENDING int CallbackToQvosdkHelper::GetConfBaseInfo(const char*, QVOSDK::tagConfBaseInfo*) { return SDKERR_FAILED; }
QVO_PENDING void CallbackToQvosdkHelper::ClearConfListInfo() {}
QVO_PENDING QVOSDK::tagConfPairState CallbackToQvosdkHelper::GetConfPairState() { return {}; }
// Stores nothing, so GetConfPairState gives the same default before and after. For example,
// SetConfPairState(1) followed by GetConfPairState() still gives the value-initialised state.
QVO_PENDING void CallbackToQvosdkHelper::SetConfPairState(uint32_t) {}
QVO_PENDING QVOSDK::tagWaitingRoomDynamicInfo CallbackToQvosdkHelper::GetWaitingRoomDynamicInfo() { return {}; }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagWaitingRoomManagerInfo> CallbackToQvosdkHelper::GetWaitingRoomManagerList() { return std::make_shared<const std::vector<QVOSDK::tagWaitingRoomManagerInfo>>(); }
QVO_PENDING QVOSDK::tagScreenShareInfo CallbackToQvosdkHelper::GetRecvDataSharingInfo() { return {}; }
QVO_PENDING CallbackToQvosdkHelper::List<QVOSDK::tagScreenShareInfo> CallbackToQvosdkHelper::GetRecvAuxSharingInfoList() { return std::make_shared<const std::vector<QVOSDK::tagScreenShareInfo>>(); }
QVO_PENDING QVOSDK::tagWhiteBoardInfo CallbackToQvosdkHelper::GetRecvWhiteBoardInfo() { return {}; }
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetSelfArAssistState() { return {}; }
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetConfArAssistState() { return {}; }
QVO_PENDING QVOSDK::tagAttendeeInfo CallbackToQvosdkHelper::GetArAssistAttendee() { return {}; }
QVO_PENDING QVOSDK::tagAlgoAbility CallbackToQvosdkHelper::GetAlgoAbility() { return {}; }
// Starts no query. The error comes back at once, so a caller must take it as the end of the
// request and not wait for a result later.
QVO_PENDING int CallbackToQvosdkHelper::QueryBasicConfInfo(const char*, const char*) { return SDKERR_FAILED; }
QVO_PENDING int CallbackToQvosdkHelper::QueryNonceByType(QVOSDK::tagNonceType) { return SDKERR_FAILED; }
QVO_PENDING int CallbackToQvosdkHelper::SubmitConfNotice(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM&) { return SDKERR_FAILED; }
QVO_PENDING QVOSDK::tagLatestConfNoticeInfo CallbackToQvosdkHelper::GetLatestConfNoticeInfo() { return {}; }
// Gives a plain zero, where QueryBasicConfInfo gives SDKERR_FAILED, so a caller cannot test both
// in the same way.
QVO_PENDING uint32_t CallbackToQvosdkHelper::SetLatestConfNoticeChecked() { return {}; }
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetConfServerType() { return {}; }
// The result is zero. Passed on to GetAttendeeByUserId, it leads to SDKERR_FAILED, as every number
// does there, so a chain of the two ends in the caller's error branch.
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetMaxSpeakerUserId() { return {}; }
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetShareEnableNmx() { return {}; }
// The braces give false for a bool, so this check and the three below send a caller into its false
// branch. For the two device checks, false reads as a device without trouble, although no device
// has been asked.
QVO_PENDING bool CallbackToQvosdkHelper::IsP2PConf() { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::IsMicMissingOrFailed() { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::IsSpeakerMissingOrFailed() { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::IsForbiddenToUnmute() { return {}; }
// Returns a reference, so the object must outlive the call, and a static one does. All callers
// share it: what one writes, the next one reads, for the rest of the process. The language guards
// only its creation against several threads, not the later writes.
QVO_PENDING JoinProgress& CallbackToQvosdkHelper::GetJoinProgress() { static JoinProgress nothing; return nothing; }
QVO_PENDING void CallbackToQvosdkHelper::SetIsInConfOrJoinProcess(uint32_t, const char*, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::SetIsJoinBySdk(uint32_t, const char*) {}
// This overload and the next are told apart by the type of the argument alone. A call with nothing
// but empty braces would be ambiguous, so the caller has to name the type that it means.
QVO_PENDING void CallbackToQvosdkHelper::OnJoinConfSuccess(const ConfInfoRecord&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnJoinConfSuccess(const tagQvoSignatureInfo&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnJoinConfFailed(int, const char*, const tagQvoConflictConfInfo*) {}
// The answer does not depend on the code: IsNoErrorOrSpecificError(SDKERR_SUCCESS) gives false,
// just as another code does.
QVO_PENDING bool CallbackToQvosdkHelper::IsNoErrorOrSpecificError(int) { return {}; }
QVO_PENDING void CallbackToQvosdkHelper::OnPreLeaveConfResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnJoinStatusChanged(QVOSDK::tagJoinStatusType) {}
QVO_PENDING void CallbackToQvosdkHelper::OnConfConnectNotify(const ConfInfoRecord&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnConfEndedNotify(int, const char*, const tagQvoConfEndInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnEndConfResult(int, const char*, const char*, int) {}
QVO_PENDING void CallbackToQvosdkHelper::OnLeaveConfResult(int, const char*) {}
// The first argument is a reference to a std::string. A caller with a const char* gets a temporary
// string, whose constructor must not be given null; that would go wrong before this body is
// reached. The second pointer is not followed here.
QVO_PENDING void CallbackToQvosdkHelper::OnAbnormalLeaveMeetingNotify(const std::string&, const tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnJoinShareConfParamNotify(const QVOSDK::tagJoinShareConfParamInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnConfNoStreamNotify(const tagQvoNoStreamInfo*) {}
// Among the methods here that begin with On, this is the only one with a result. It is
// SDKERR_FAILED, so a caller that checks it takes its error branch.
QVO_PENDING int CallbackToQvosdkHelper::OnConfNoStreamRecoverNotify() { return SDKERR_FAILED; }
QVO_PENDING void CallbackToQvosdkHelper::OnNoStreamEndConfNotify(int, int) {}
QVO_PENDING void CallbackToQvosdkHelper::OnMediaTransModeNotify(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnDataConfJoinNotify() {}
QVO_PENDING void CallbackToQvosdkHelper::OnDataConfLeaveNotify() {}
QVO_PENDING void CallbackToQvosdkHelper::OnTmpUserInfoNotify(const QVOSDK::tagTmpUserInfo*) {}
// The getters above build their answers afresh, so they give the same before and after this call.
// Of the objects here, only the one behind GetJoinProgress can hold changed state, and this call
// does not reset it.
QVO_PENDING void CallbackToQvosdkHelper::ClearConfCache() {}
QVO_PENDING void CallbackToQvosdkHelper::ClearVideoViewInfo(bool) {}
QVO_PENDING void CallbackToQvosdkHelper::ResetCachedTime() {}
QVO_PENDING void CallbackToQvosdkHelper::OnCreateConfResult(int, const char*, const tagQvoCreateConfResult*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnBookConfResult(int, const char*, const tagQvoCreateConfResult*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnBookCycleConfResult(int, const char*, const tagQvoCreateConfResult*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnModifyConfResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnModifyCycleConfResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnModifySubCycleConfResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnCancelConfResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnCancelCycleConfResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnCancelSubCycleConfResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnAcceptConfResult(int, const char*, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::HandleRejectConf(int, const char*, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::HandleAutoRejectConf(const tagQvoConfIncomingInfo&, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnConfIncommingNotify(int, const char*, const QVOSDK::tagConfIncommingInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::SaveConfIncommingInfo(const QVOSDK::tagConfIncommingInfo&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnConfListInfoChanged(const tagQvoConfList*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnStartProjectionSuccess(const QVOSDK::tagStartProjectionResult*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnStartProjectionResult(int, const char*, const QVOSDK::tagStartProjectionFailedInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnQueryBasicConfInfoResult(int, const char*, const tagQvoBasicConfInfo*) {}
// The last two arguments are both plain texts, so the compiler does not notice if a caller swaps
// them.
QVO_PENDING void CallbackToQvosdkHelper::OnQueryNonceByTypeResult(int, QVOSDK::tagNonceType, const char*, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnQueryHistoryConflistResult(int, const char*, const tagQvoHistoryConfList*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnQueryLocalHistoryConflistResult(int, const char*, const tagQvoHistoryConfList*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnQueryHistoryConfRecordFileResult(int, const char*, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnQueryHistoryConfAttendeeResult(int, const char*, const tagQvoHistoryConfAttendeeList*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnRequestVerifycodeResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnCheckNeedSliderAuthResult(int, const char*, const tagQvoSliderInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnConfStateInfoChanged(const ConfInfoRecord&) {}
// If a flag such as this last one has a default value, that belongs in the class declaration; to
// repeat it here would not compile.
QVO_PENDING void CallbackToQvosdkHelper::ReportMeetingInfo(const ConfInfoRecord&, bool) {}
QVO_PENDING void CallbackToQvosdkHelper::ReportMeetingInfo(const tagQvoSignatureInfo&) {}
// This and the two overloads below answer false without reading the record. A new record and an
// unchanged one get the same answer, so a caller that saves only after a yes does not save.
QVO_PENDING bool CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(const ConfInfoRecord&) { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(const tagQvoSignatureInfo&) { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::IsNeedSaveMeetingInfo(const tagQvoCreateConfResult&) { return {}; }
QVO_PENDING void CallbackToQvosdkHelper::HandleIsPause(uint32_t) {}
// This and the five methods below answer false for whatever record they get. A caller that joins
// the answers with a logical or, starting from false, still has false after all six.
QVO_PENDING bool CallbackToQvosdkHelper::HandleViewShareState(const ConfInfoRecord&, bool) { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::HandleForbiddenMobileViewShareState(const ConfInfoRecord&) { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::HandleSupportForbiddenMobileViewShare(const ConfInfoRecord&) { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::HandleSupportForbiddenScreenShots(const ConfInfoRecord&) { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::HandleForbiddenScreenShotsEnable(const ConfInfoRecord&) { return {}; }
QVO_PENDING bool CallbackToQvosdkHelper::HandleIsOnlyOpenCamera(const ConfInfoRecord&) { return {}; }
QVO_PENDING void CallbackToQvosdkHelper::OnBroadcastInfoChanged(uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnBroadcastAuxPicInfoChanged(uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnRollCallInfoChanged(uint32_t, uint32_t, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnCommercialStatusChanged(int) {}
QVO_PENDING void CallbackToQvosdkHelper::OnCustomMultiPicChanged(const tagQvoCustomMultiPicInfo*, uint32_t) {}
QVO_PENDING bool CallbackToQvosdkHelper::NeedUpdateCustomMultiPic() { return {}; }
QVO_PENDING void CallbackToQvosdkHelper::OnServerMultiPicChanged(const QVOSDK::tagServerMultiPicInfo*) {}
// Takes the vector by value. A caller that still needs its own passes it and pays for a copy; one
// that does not can move it in. The elements are destroyed with the parameter, as nothing here
// takes them over.
QVO_PENDING void CallbackToQvosdkHelper::OnSensitiveWordChanged(std::vector<QVOSDK::tagSensitiveWordInfo>) {}
QVO_PENDING void CallbackToQvosdkHelper::OnExtendConfNotify(const tagCONFCTRL_S_EXTEND_CONF_NOTIFY*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnVoteInfoNotify(const tagQvoVoteInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnRecordWhenEndConfNotify(const tagQvoRecordWhenEndInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnRecvMsgFromControllerNotify(const std::string&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnConfCtrlStateNotify(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnSupportSecondaryDialingNotify(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnEnableAnnotatorDynamicBackground(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnRequestAnnotationPermissionChange(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnIntelligentAssistantStateChanged(QVOSDK::tagIntelligentAssistantState) {}
QVO_PENDING void CallbackToQvosdkHelper::OnQuestionAnswerModeChanged(QVOSDK::tagQuestionAnswerMode) {}
QVO_PENDING void CallbackToQvosdkHelper::OnVirtualHumanDriveStateChanged(uint32_t) {}
// The shared pointer comes by value, so the record lives at least until the body ends. No second
// reference is kept here, so after that it lives only as long as others hold it.
QVO_PENDING void CallbackToQvosdkHelper::OnSubConfListInBreakoutConfNotify(std::shared_ptr<const QVOSDK::tagConfInfoInBreakoutConf>) {}
QVO_PENDING void CallbackToQvosdkHelper::OnMoveBreakoutConfAttendeeNotify(const tagCONFCTRL_S_BREAKOUT_MOVED_NOTIFY*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnReQueryChatMessageNotify() {}
QVO_PENDING void CallbackToQvosdkHelper::OnWebsocketAuthFail(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnConfCloudRecordErrorNotify(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnOperateCloudRecordResult(int, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnOperateCloudLiveResult(int, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnImageAuditResultNotify(const tagCONFCTRL_S_IMAGE_AUDIT_RESULT*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnUploadKeyLogNotify(const tagQvoUploadKeyLogInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnSelfStateInfoChanged(const ConfInfoRecord&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnSelfRoleChanged(const ConfInfoRecord&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnSelfShareModeChanged(const ConfInfoRecord&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnInviteOpenCameraNotify(uint32_t, uint32_t, uint32_t) {}
// The record comes by reference, also when the first argument is an error, so a caller that has no
// record must pass an empty one.
QVO_PENDING void CallbackToQvosdkHelper::OnSwitchRoleByChairmanResult(int, const tagQvoSwitchRoleResult&, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::SetIsSettingLanguageChannel(uint32_t) {}
// Gives zero whatever the setter above was told: after SetIsSettingLanguageChannel(1), the answer
// is still 0.
QVO_PENDING uint32_t CallbackToQvosdkHelper::GetIsSettingLanguageChannel() { return {}; }
QVO_PENDING void CallbackToQvosdkHelper::OnSetLanguageChannelResult(int, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::NotifyAttendeeListChanged(const std::vector<tagQvoMemberInfo>&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnAttendeeListChanged(bool) {}
QVO_PENDING void CallbackToQvosdkHelper::OnAttendeeListChangedOnlyNotify(bool, bool) {}
QVO_PENDING void CallbackToQvosdkHelper::AnnounceSharer() {}
QVO_PENDING void CallbackToQvosdkHelper::SetSpecifiedAttendee(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::AttendeeRingingStateChange() {}
QVO_PENDING void CallbackToQvosdkHelper::OnSpeakerListChanged(const tagQvoSpeakerInfoList&) {}
QVO_PENDING void CallbackToQvosdkHelper::NotifyMaxSpeakerToViews(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnAudienceListChanged() {}
QVO_PENDING void CallbackToQvosdkHelper::OnAudienceInfoSizeChanged(const tagQvoAudienceSizeInfo*) {}
QVO_PENDING bool CallbackToQvosdkHelper::IsCachedTripleChanged(const tagQvoAudienceSizeInfo&) { return {}; }
QVO_PENDING void CallbackToQvosdkHelper::OnAudienceListLimitChanged(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnWaitingListChanged() {}
QVO_PENDING void CallbackToQvosdkHelper::OnWaitingRoomInfoNotify(const tagQvoWaitingRoomInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnWaitingRoomDynamicInfoNotify(const QVOSDK::tagWaitingRoomDynamicInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnWaitingRoomManagerList(std::vector<QVOSDK::tagWaitingRoomManagerInfo>) {}
QVO_PENDING void CallbackToQvosdkHelper::OnWaitingRoomSelfNameChanged(const std::string&, const std::string&, const std::string&, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnGuestWaitingBeforeConfInfoChanged(const tagQvoSignatureInfo&) {}
// This overload takes a tagSDKERR, while OnBookConfResult and its like take the error as an int.
// The type of the argument alone selects between this one and the one above.
QVO_PENDING void CallbackToQvosdkHelper::OnGuestWaitingBeforeConfInfoChanged(tagSDKERR) {}
QVO_PENDING void CallbackToQvosdkHelper::OnLiveWebinarAudienceInfo(const QVOSDK::tagLiveWebinarInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnShareStateForLiveWebinarAudience(const QVOSDK::tagLiveWebinarShareInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::InitLocalRender(QvoWindowHandle) {}
QVO_PENDING void CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfo(const SvcVideoViewInfo&, bool) {}
QVO_PENDING void CallbackToQvosdkHelper::UpdateRtcMajorVideoViewInfoByUserid(uint32_t, QvoWindowHandle) {}
// The map is only borrowed and no entry is copied, so the caller may change or clear it right
// after the return. GetViews gives a fresh object whatever the map has held.
QVO_PENDING void CallbackToQvosdkHelper::UpdateRtcNormalVideoViewInfoMap(const std::map<uint32_t, SvcVideoViewInfo>&) {}
QVO_PENDING void CallbackToQvosdkHelper::SetServerMultiPicVideoInfo(const SvcVideoViewInfo&) {}
QVO_PENDING void CallbackToQvosdkHelper::NotifyUIChangeStreamType(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::NotifyUILocalStreamType() {}
QVO_PENDING void CallbackToQvosdkHelper::NotifyUISuperResolutionStateChanged(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnSuperResolutionEnabled(uint32_t, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::SetSuperResolutionEnable(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::UpdateNotifySpeakerListFlag(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::PickMajorVideoUser(uint32_t, const std::string&) {}
QVO_PENDING SvcVideoViewInfo CallbackToQvosdkHelper::GetVideoViewInfoByUserid(uint32_t) { return {}; }
// Static for the same reason as in GetJoinProgress, but const, so that callers cannot change what
// others read. The empty braces matter: a const object of a class without a constructor or default
// member values needs an initialiser to compile.
QVO_PENDING const SvcVideoViewInfo& CallbackToQvosdkHelper::GetMajorVideoInfo() { static const SvcVideoViewInfo nothing{}; return nothing; }
QVO_PENDING std::string CallbackToQvosdkHelper::GetServerMultiPicStreamId() { return {}; }
// The pointer is not null, and each call makes a new object that the caller may hold for as long
// as it likes. The body belongs to the class scope, so Views needs no prefix there, unlike in the
// return type.
QVO_PENDING std::shared_ptr<const CallbackToQvosdkHelper::Views> CallbackToQvosdkHelper::GetViews() { return std::make_shared<const Views>(); }
QVO_PENDING void CallbackToQvosdkHelper::OnNetQualityChanged(const std::vector<tagQvoWndNetQuality>&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnVideoNetQualityChanged(uint32_t, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnLocalNetQualityChanged(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::RefrashVideoNetQualityInfo() {}
QVO_PENDING void CallbackToQvosdkHelper::ClearVideoQualityLevels() {}
QVO_PENDING void CallbackToQvosdkHelper::OnVideoProcessCircleChanged(const tagQvoProcessCircle*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnMcuCaptureTypeChanged(const tagQvoCaptureTypeInfo*) {}
QVO_PENDING void CallbackToQvosdkHelper::SetEnvCheckConfig(const std::vector<tagEnvCheckNotifyConfig>&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnSystemInfoNotify(const sorvik::nmx::tagGlobalSysInfo&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnDeviceStateChangeNotify(uint32_t, int) {}
QVO_PENDING void CallbackToQvosdkHelper::OnDevicesInfoChangedNotify(uint32_t, const DeviceBaseDetail&, bool) {}
QVO_PENDING void CallbackToQvosdkHelper::OnDeviceSizeChanged(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnMicInputLevelChanged(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnSpkOutputLevelChanged(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnBackgroundProcessNotify(QVOSDK::tagAlgoAbility) {}
QVO_PENDING void CallbackToQvosdkHelper::OnConfigChanged() {}
QVO_PENDING void CallbackToQvosdkHelper::OnFirstVideoFrameNotify(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnCameraStartErrorNotify(QVOSDK::tagCameraStartErrorType, const std::string&, bool) {}
QVO_PENDING void CallbackToQvosdkHelper::OnAudioDeviceSysApiErrorNotify(const sorvik::nmx::SRTCAudioDeviceErrInfo&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnVoiceprintRecordResultNotify(const QVOSDK::tagVoiceprintRecordResult*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnAudioRecvShareSoundNotify(const std::string&, uint32_t) {}
QVO_PENDING const PendingShareSound& CallbackToQvosdkHelper::GetPendingShareSound() { static const PendingShareSound nothing{}; return nothing; }
QVO_PENDING bool CallbackToQvosdkHelper::IsNeedReportAudioEchoDetected(const QVOSDK::tagAudioEchoDetectedInfo&) { return {}; }
QVO_PENDING void CallbackToQvosdkHelper::OnNetworkProxyErrorNotify(uint32_t, const void*, uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::SetDataSharingInfo(const QVOSDK::tagScreenShareInfo&) {}
// Takes the list by value, as OnSensitiveWordChanged does, and lets it go.
// GetRecvAuxSharingInfoList builds its own empty list, so after a call with two entries it still
// returns none.
QVO_PENDING void CallbackToQvosdkHelper::SetAuxSharingInfoList(std::vector<QVOSDK::tagScreenShareInfo>) {}
QVO_PENDING void CallbackToQvosdkHelper::SetRecvWhiteBoardInfo(const QVOSDK::tagWhiteBoardInfo&) {}
QVO_PENDING void CallbackToQvosdkHelper::OnSharingStateNotify(uint32_t) {}
QVO_PENDING void CallbackToQvosdkHelper::OnRecvRequestAnnotationNotify() {}
// The unsigned number comes first here, while OnApplyDocOperateRightResult begins with an int.
// Integers convert into each other without an error, so a caller that mixes up the order still
// compiles.
QVO_PENDING void CallbackToQvosdkHelper::OnRequestAnnotationResult(uint32_t, int, int) {}
QVO_PENDING void CallbackToQvosdkHelper::OnApplyDocOperateRightResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnDeleteDocumentResult(int) {}
QVO_PENDING void CallbackToQvosdkHelper::OnQueryDocAccessUrlResult(int, const char*, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnQueryDocFileListsResult(int, const tagQvoDocFileList*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnCreateFolderResult(int, const char*) {}
QVO_PENDING void CallbackToQvosdkHelper::OnStartQrCodePairResult(int, const char*, int) {}
// The text is not copied. A handler that needs it after the call has to make its own copy, because
// a plain pointer says nothing about how long the memory lives.
QVO_PENDING void CallbackToQvosdkHelper::OnEndQrCodePairResult(int, const char*) {}

}  // namespace qvoconflogic
