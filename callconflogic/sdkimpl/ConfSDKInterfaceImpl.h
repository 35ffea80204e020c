/*
 * Declares the layer between the objects that the application calls and the modules that do the
 * work. A service object such as ConfMgrImpl deals with the pointers it was given, enters RunApi
 * and calls one function here, whose code then travels back unchanged as the application's result.
 * The class declares no fields, so state lives in the modules behind it: SetInitParam and Uninit,
 * for instance, work on ModuleInitializer. Parameter types come from two places, the global names
 * of the C interface and the QVOSDK namespace, and the two are not interchangeable.
 */
#pragma once

#include <list>
#include <string>
#include <vector>

#include "qvo/capi.h"

namespace QVOSDK {
// These enums can be declared ahead of their definitions because the underlying type is fixed, and
// that also lets the functions below take them by value. Each definition must repeat uint32_t or
// it will not compile. A fixed type also means that a 32-bit number cast to the enum is a legal
// value even if no enumerator has it, so a switch over one must cope with unknown values.
enum ControlBreakoutType : uint32_t;
enum tagAudioIOType : uint32_t;
enum tagAudioRecordState : uint32_t;
enum tagAudioRouteType : uint32_t;
enum tagAudioState : uint32_t;
enum tagConfRunningMode : uint32_t;
enum tagDigitalManState : uint32_t;
enum tagForbiddenScreenShotsEnableType : uint32_t;
enum tagHookAudioLevel : uint32_t;
enum tagIntelligentAssistantOperation : uint32_t;
enum tagMultiShareType : uint32_t;
enum tagPermissionPoint : uint32_t;
enum tagQuestionAnswerMode : uint32_t;
enum tagServerCodecType : uint32_t;
enum tagServerMultiPicType : uint32_t;
enum tagSpeakingStatus : uint32_t;
enum tagTargetLanguageType : uint32_t;
enum tagTelCallStatusType : uint32_t;
enum tagTerminalType : uint32_t;
enum tagVoiceprintRecordState : uint32_t;
enum tagWaterMarkEnableType : uint32_t;
// Only the names are known here, which is enough for pointers, references and the vector
// references below. A source file that reads a field or creates such a structure has to include
// its definition.
struct tagAddBreakoutSubConfParam;
struct tagAnswerHelpParam;
struct tagAnswerParam;
struct tagAskHelpParam;
struct tagBreakoutConfBasicSetting;
struct tagBroadcastMultiPictureInfo;
struct tagCancelCycleConfParam;
struct tagCancelSubCycleConfParam;
struct tagCreateBreakoutConfParam;
struct tagDeleteBreakoutSubConfParam;
struct tagE2EEConfig;
struct tagGeneralWatchItemParam;
struct tagJoinBreakoutConfByIdParam;
struct tagModifyBreakoutSubConfParam;
struct tagModifySubCycleConfParam;
struct tagMoveBeforeBreakoutConfAttendeeList;
struct tagMoveBreakoutConfAttendeeInfo;
struct tagNoiseReductioCapabilityInfo;
struct tagPermissionAnswerParam;
struct tagPictureLayoutConfig;
struct tagPnrClusterInfo;
struct tagQueryChatMessageInfo;
struct tagQvoCheckInfo;
struct tagQvoQueryAbnormalLeaveConfInfo;
struct tagRecordLayoutInfo;
struct tagRecordWndInfo;
struct tagRemoteVideoRenderInfo;
struct tagReturnConfParam;
struct tagSecondaryDialingInfo;
struct tagSendChatMessageInfo;
struct tagShareQosInfo;
struct tagStartProjectionParam;
struct tagVideoRenderDisplayModeInfo;
struct tagVoiceprintFeature;
}  // namespace QVOSDK
// Stands outside the namespace on purpose of type identity: inside QVOSDK the same name would
// declare a second, unrelated type, and GetAppVolumeInfo would no longer accept the global one.
struct tagVeskDeviceVolumeInfo;

/// What each request of the application does, as one static function. impl/ has a file for each subject. An
/// int is a code of qvo/result_codes.h, unless a comment says otherwise. No function waits: a result that
/// takes time comes later as an event.
///
/// Logic thread only, except for the functions marked "any thread".
class ConfSDKInterfaceImpl {
public:
    // ---- Start, end, paths ----
    static int SetInitParam(const tagQvoConfInitParam* initParam);
    // Reports SDKERR_SUCCESS whatever happens while the modules shut down, so the code cannot be
    // used to find out whether the shutdown went well.
    static int Uninit();
    static int SetPlatformType(const tagQvoConfInitParam* initParam);
    // Takes the same callback type as SetUiNotifyCallback, so the compiler does not notice if the
    // two are mixed up. This one returns a code; the other returns nothing.
    static int SetUlxInitCallback(QvoNotifyCallback callback);
    static void SetUiNotifyCallback(QvoNotifyCallback callback);
    static int SetLogPath(const char* logPath, tagLoggerLevel level);
    static int SetLocalRecordPath(const char* path);
    static int SetBsmodulesPath(const char* path);
    static int SetBsmodulesCpuPath(const char* path);
    static int SetSegProcPath(const char* path);
    static int SetSegCoordPath(const char* path);
    static int SetSrmodulesPath(const char* path);
    static int SetVqaModulesPath(const char* path);
    static int SetVirtualBackGroundProcessModel(const tagQvoVirtualBackgroundModelPaths* paths);
    static int SetWakeupModelPath(const char* path);
    /// These two remove the entries that the watchdog's timers have registered.
    static void QvoConfBlockDetect();
    static void QvoConfDelayDetect();

    // ---- Creating, booking, changing and asking about conferences ----
    static int CreateConf(const tagQvoCreateConfInfo* info);
    static int CreateP2PConf(const tagQvoCreateConfInfo* info);
    static int BookConf(const tagQvoBookConfInfo* info);
    static int BookCtdConf(const tagQvoBookConfInfo* info);
    static int BookCycleConf(const tagQvoBookCycleConfParam* param);
    static int ModifyConf(const tagQvoModifyConfInfo* info);
    static int ModifyCycleConf(const tagQvoModifyCycleConfParam* param);
    // ConfMgrImpl calls this with Bounded(param), not with the application's own pointer. The same
    // holds for the two cancel functions for cycle conferences below.
    static int ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param);
    static int CancelConf(const char* confId, uint32_t flag);
    static int CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param);
    static int CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param);
    static int ChangeVmrInfo(const tagQvoChangeVmrInfo* vmrInfo);
    // Has no parameter to write a list to, and the int is only the code of the request. The list
    // itself therefore cannot be read from this call.
    static int GetVmrList();
    static int GetConfInfo(const tagQvoGetConfInfoParam* param);
    // The int tells whether the request was accepted, not how many conferences were found. Both
    // times have the same type, so a call with begin and end exchanged still compiles.
    static int QueryHistoryConflist(uint64_t beginTime, uint64_t endTime);
    static int QueryLocalHistoryConflist(uint64_t beginTime, uint64_t endTime);
    static int QueryHistoryConfAttendee(const char* confUuid);
    static int QueryHistoryConfRecordFile(const char* confUuid);
    // Takes the global structure, while the application fills the one from QVOSDK. ConfMgrImpl
    // bridges them by copying confId and localRecordFile, so a further field used here must also
    // be added to that copy.
    static int UpdateHistoryConfInfo(const tagQvoHistoryConfInfoParam* param);
    static int CheckAbnormalLeaveMeetingInfo(const QVOSDK::tagQvoCheckInfo* checkInfo);
    // info is not const and belongs to the caller. ConfMgrImpl refuses a null thirdUserId or info
    // before it gets here and passes the application's pointer on directly, without a copy in
    // between.
    static int QueryAbnormalLeaveMeetingInfo(const char* thirdUserId,
                                             QVOSDK::tagQvoQueryAbnormalLeaveConfInfo* info);
    static void ClearConfInfo();
    static int SetConfRunningMode(QVOSDK::tagConfRunningMode mode);
    static int SubscribeConfNotifys(int32_t subscribeCollection, uint32_t isOpen);

    // ---- Joining and leaving ----
    static int JoinByConfId(const char* confId, const char* confPwd, const tagQvoConfAdvanceSet* advanceSet);
    static int JoinOneKeyEx(const tagQvoOneKeyEnterConfParamEx* param);
    // The cascade code comes first, which moves confId to second place, one later than in
    // JoinByConfId. Take care when turning a call of one into the other, as the strings all have
    // the same type.
    static int JoinCascadingConf(const char* cascadeCode, const char* confId, const char* confPwd,
                                 const tagQvoConfAdvanceSet* advanceSet);
    static int JoinConfWithNonce(const tagQvoNonceConfInfo* info);
    static int AnonymousEnterConfWithConfId(const tagQvoAnonymousConfInfo* info);
    static int AnonymousQuickEnterConf(const tagQvoAnonymousConfInfo* info);
    static int LinkEnterConf(const tagQvoLinkConfInfo* info);
    static int LinkEnterConfWithVerifyCode(const tagQvoLinkConfInfo* info);
    // Takes tagQvoRandomConfInfo, unlike the two link functions above, which share
    // tagQvoLinkConfInfo. A structure filled for those cannot be passed here.
    static int LinkEnterConfWithPasswordValue(const tagQvoRandomConfInfo* info);
    static int CheckNeedSliderAuth(const char* phoneNumber, const char* extraText);
    static int RefreshSlider();
    static int RequestVerifyCode(uint32_t sliderPointX, uint32_t costSlideTime);
    static int JoinAnonymousConfByVerifyCode(const char* verifyCode, int32_t autoRegMode);
    static int JoinPairConf(const char* confId);
    static int AcceptConf(uint32_t confHandle, uint32_t isVideoConf);
    // Adds the device state and the projection role to what AcceptConf takes. The state is passed
    // by pointer and the role by value, so only the state can be left null by a caller.
    static int AcceptConfEx(uint32_t confHandle, uint32_t isVideoConf, const tagQvoDeviceState* deviceState,
                            tagQvoProjectionRole projectionRole);
    static int RejectConf(uint32_t confHandle);
    static int LeaveConf();
    /// Leaves, and reports the end with `result` as its reason. 0 means that the user has left.
    static int LeaveConfEx(tagQvoLeaveConfMode leaveMode, tagSDKERR result);
    static int EndConf(tagQvoEndConfMode endMode);
    static int PauseConf(uint32_t isPause);
    static int Handle3LWebinarPullStreamResult(uint32_t isSuccess);
    static int DoWhenSimCall(uint32_t isSimCallEnd);
    // The 0 or 1 is an answer and not a code, so it must not go through code that compares an int
    // with SDKERR_SUCCESS.
    static int IsInConf();  ///< any thread; returns 0 or 1

    // ---- Breakout conferences, waiting room, audience ----
    static int CreateBreakoutConf(const QVOSDK::tagCreateBreakoutConfParam* param);
    static int SetBreakoutConfBasicSetting(const QVOSDK::tagBreakoutConfBasicSetting* setting);
    static int ControlBreakoutConf(QVOSDK::ControlBreakoutType type);
    static int AddBreakoutSubConf(const QVOSDK::tagAddBreakoutSubConfParam* param);
    static int ModifyBreakoutSubConf(const QVOSDK::tagModifyBreakoutSubConfParam* param);
    static int DeleteBreakoutSubConf(const QVOSDK::tagDeleteBreakoutSubConfParam* param);
    static int MoveAttendeeBeforeBreakoutConf(const QVOSDK::tagMoveBeforeBreakoutConfAttendeeList* list);
    static int MoveAttendeeInBreakoutConf(const QVOSDK::tagMoveBreakoutConfAttendeeInfo* info);
    static int JoinBreakoutConfById(const QVOSDK::tagJoinBreakoutConfByIdParam* param);
    static int ReturnMainconf(const QVOSDK::tagReturnConfParam* param);
    static int AskHelp(const QVOSDK::tagAskHelpParam* param);
    static int AnswerHelp(const QVOSDK::tagAnswerHelpParam* param);
    static int OpenWaitingRoom(uint32_t isOpen);
    // Takes the person first and the two switches after. All three are uint32_t, so (7, 0, 1) and
    // (0, 7, 1) both compile: the first names user 7, the second puts 7 into isAllowAll.
    static int AllowWaitingAttendeeEnter(uint32_t userId, uint32_t isAllowAll,
                                         uint32_t isCurrentMeetingAllow);
    // Has the same shape as the function above but one switch fewer. MoveToWaitingRoom below has
    // no switch at all, so it handles one person per call.
    static int RemoveWaitingAttendee(uint32_t userId, uint32_t isRemoveAll);
    static int MoveToWaitingRoom(uint32_t userId);
    static int AllowAudienceJoin(uint32_t isAllow);
    static int AllowAudienceSpeak(uint32_t userId, uint32_t isAllow);
    static int SetAudienceVideoLayout(tagQvoAudienceLayoutType viewMode);

    // ---- Pairing, projection, the room's controller ----
    static int StartQrCodePair(const tagStartPairParam* param);
    static int StartQrCodePairForce(const tagStartPairParam* param);
    static int EndQrCodePair();
    static int InitPairServer(tagQvoPairRoleType role, uint32_t detail);
    static int UninitPairServer();
    static int AcceptPairRequest(const tagQvoCallPairAcceptInfo* acceptInfo);
    static int CancelPair(uint32_t pairId, tagQvoCallPairReasonType reason);
    // The message is a std::string here, while SendMsgToController takes a C string. Passing a
    // null char pointer here fails while the string is being built, before the function starts.
    static int PairSendJoinConfInfo(uint32_t pairId, const std::string& message);
    static int SendMsgToController(const char* message);
    static int StartProjection(const QVOSDK::tagStartProjectionParam* param);
    static int SwitchProjectionToConf();
    static int QvoConfStartArAssist(uint32_t arAssistType);

    // ---- The client, its network and its user ----
    static int ConfigTlsParam(const tagQvoTlsParam& param);
    static int SetClientCapability(const tagQvoSupportCapability* capability);
    static int SetUserSettingInfo(const tagQvoUserSettingParam* userSetting);
    // Takes the type as text. It is unrelated to the enum QVOSDK::tagTerminalType, which
    // SetAutoMute uses.
    static void SetTerminalType(const std::string& terminalType);
    static int SetZimtelApp(uint32_t isZimtel);
    static int SetLocalIp(const char* localIp);
    // Returns void, like several setters in this group, so a caller has no code to hand to the
    // application and cannot report that the setting failed.
    static void SetOriginServerAddr(const std::string& addr);
    static void SetHasProxy(uint32_t hasProxy);
    static void SetProxyDotData();
    static int SetUTPublicParam(const tagQvoUtilPublicParam& param);
    static void SetTrackInfo(const tagTrackInfo& info);
    static int ResetConfData();
    static void DeployDataDotFeq();
    static int SetUploadKeyLog(uint32_t isUpload, uint32_t isUserConfig);
    static int SetSelfInfo(const tagQvoNameInfo* nameInfo);
    static int SetLocalLanguage(const char* language);
    static void SetCpuAndPcInfo(const tagQvoCpuAndPcParam& info);
    static void SetPerformanceIndicatorInfo(const tagGlobalPerformanceIndicatorInfo& info);
    static void SetDeviceExtensionInfo(const tagQvoDeviceExtensionInfo& info);
    static int SetCpuLevel(tagCPU_LEVEL level);
    // The int is the code, and the level comes back through cpuLevel. deviceInfo is not const
    // either, so a caller should not count on its fields being unchanged afterwards.
    static int GetCpuLevelFromConfig(tagQvoDeviceInfoForGetCpu* deviceInfo, tagCPU_LEVEL* cpuLevel);
    // Gives two answers beside the code: the level and, in support, a separate number. Both are
    // references, so the caller needs a variable for each even if it wants only one.
    static int GetSpecialDeviceCpuLevel(tagQvoSpecialDeviceBusinessTypeMask type, tagCPU_LEVEL& cpuLevel,
                                        uint32_t& support);
    // The three limits share one type and stand in the order above, slow below, quick below.
    // Exchanging the last two compiles without a warning.
    static void SetCpuThreshold(uint32_t above, uint32_t belowSlow, uint32_t belowQuick);
    static void SetCpuUsage(uint32_t enable);
    static int GetWinClientType(tagQvoWinClientType* type);
    static int GetIsWorkspaceDevice(uint32_t* isWorkspaceDevice);
    // Here 1 means yes, while a 1 from an ordinary function is a code: ConfMgrImpl, for example,
    // returns 1 for a null pointer. Keep the two kinds of int apart when wrapping this.
    static int CorpHasPstn();                                        ///< returns 0 or 1
    static int HasAiConfRecordPrivilege();                           ///< returns 0 or 1
    static int AddCorpTrustActionCount(const char* corpTrustAppId);  ///< any thread

    // ---- Participants ----
    static int AddAttendee(const tagQvoAttendeeInfo* attendees, uint32_t count);
    static int AddAttendeeByPwd(const tagQvoAddAttendeeWithPwdParam* param);
    static int CallAttendee(const char* number);
    static int CallSecondaryDialing(const QVOSDK::tagSecondaryDialingInfo* info);
    static int HangupAttendee(uint32_t userId);
    static int RemoveAttendee(uint32_t userId);
    static int MuteAttendee(uint32_t userId, uint32_t isMute);
    // The first argument is the switch, since there is no user to name. Changing a call of
    // MuteAttendee(userId, 1) into this one needs the arguments rewritten, because (userId, 1)
    // would still compile.
    static int MuteAll(uint32_t isMute, uint32_t allowUnmute);
    static int SetAllowAttendeeUnmute(uint32_t isAllow);
    // The enum comes first. A plain number does not convert to it, so a call with the two
    // arguments exchanged is rejected by the compiler, unlike the functions that take two
    // uint32_t.
    static int SetAutoMute(QVOSDK::tagTerminalType type, uint32_t isMute);
    static int AttendeeChangeName(const char* newName, tagQvoRenameType renameType);
    static int ChairManRename(uint32_t userId, const char* newName, tagQvoRenameType renameType);
    static int AllowAttendeeRename(uint32_t isAllow);
    static int AttendeeHandsup(uint32_t userId, uint32_t isHanding);
    static int BroadcastAttendee(uint32_t userId, uint32_t isBroadcasting);
    static int BroadcastAuxPic(uint32_t userId, uint32_t isBroadcasting);
    static int BroadcastMultiPicture(const QVOSDK::tagBroadcastMultiPictureInfo* info);
    static int RollCallAttendee(uint32_t userId);
    static int AllowAttendeeOpenCamera(uint32_t isAllow);
    static int SetCallInRestriction(tagQvoCallInRestrictionType restriction);
    static int LockConf(uint32_t isLock);
    static int SendChatMessage(const QVOSDK::tagSendChatMessageInfo* info);
    static int QueryChatMessage(const QVOSDK::tagQueryChatMessageInfo* info);
    static int SetCustomInfo(const char* customInfo);
    static int SetExtendConfDuration(tagQvoExtendConfType type, uint32_t duration);

    // ---- Host, roles and permissions ----
    static int RequestChairmanRight(const char* chairmanPwd);
    static int ReleaseChairmanRight();
    static int RetrieveChairmanRight();
    static int TransferChairmanRight(uint32_t userId);
    static int SetCoHostRight(uint32_t userId, uint32_t isSet);
    static int QvoConfSwitchRoleByChairman(uint32_t userId, tagQvoConfRole role);
    // The points come in one list and the single operation applies to the call as a whole.
    // Granting one point and withdrawing another therefore takes two calls.
    static int GrantAttendeePermission(uint32_t userId, const std::list<tagQvoPermissionPoint>& points,
                                       int32_t operation);
    static int ConfPermissionSetMode(const std::list<tagQvoConfPermissionMode>& modes);
    // The list is not emptied first. A caller that uses the same list twice finds both answers in
    // it: with 3 entries each time it ends with 6, so clear it before asking again.
    static int GetSelfPermissionList(std::list<tagQvoForbidden>& permissions);  ///< appends
    static int RequestPermission(QVOSDK::tagPermissionPoint point);
    static int AnswerPermissionRequest(const QVOSDK::tagPermissionAnswerParam* param);
    static int SetCameraPermission(int32_t permission);
    static int SetChatPermission(QvoChatPermission permission);
    static int SetAnnotationPermission(tagQvoAnnotationPermission permission, uint32_t value);
    static int SetDevicePermission(tagQvoDevicePermission permission);
    // userId is signed here and in the two refusals below, but unsigned in MuteAttendee and most
    // of its neighbours. An id of 3000000000 would arrive as -1294967296, so convert it back to
    // uint32_t before comparing it with the ids used elsewhere.
    static int InviteOpenCamera(int32_t userId, uint32_t isOpen);
    static int RefuseOpenCamera(int32_t userId);
    static int RefuseOpenMic(int32_t userId);
    static int SetDataGuardAudioEnable(uint32_t isEnabled);
    static int SetDataGuardVideoEnable(uint32_t isEnabled);
    static int SetWaterMarkEnable(QVOSDK::tagWaterMarkEnableType type);
    static int SetForbiddenScreenShotsEnable(QVOSDK::tagForbiddenScreenShotsEnableType type);
    static int SetQuestionAnswerMode(QVOSDK::tagQuestionAnswerMode mode);

    // ---- Recording and live streaming ----
    static int CloudRecord(tagQvoCloudRecordType type, uint32_t openSummary);
    static int CloudLive(tagQvoCloudLiveType type);
    static int AiConfRecord(uint32_t isOpen);
    static int RequestStartCloudRecord();
    static int AnswerStartCloudRecordRequest(const tagQvoAnswerParam* param);
    static int RequestLocalRecordPermission();
    static int AnswerLocalRecordPermissionRequest(const tagQvoAnswerParam* param);
    static int StartLocalRecord();
    static int EndLocalRecord();
    static int SuspendLocalRecord();
    static int ResumeLocalRecord();
    static int LocalRecordGrantAttendee(uint32_t userId, uint32_t enable);
    static int LocalRecordSetMode(tagQvoClientRecordMode mode);
    // The layout is a pointer and may be null as far as the type goes, while the windows come as a
    // vector that carries its own length. An empty vector is a valid argument in C++ and has to be
    // handled.
    static int LocalRecordLayout(const QVOSDK::tagRecordLayoutInfo* layout,
                                 const std::vector<QVOSDK::tagRecordWndInfo>& windows);
    static int EnableAudioLocalRecordFile(uint32_t enable);
    static int SetConfRecordPictureLayoutConfig(const QVOSDK::tagPictureLayoutConfig* config);
    /// Hands the conference's mixed sound to the application, in pieces of `duration` milliseconds.
    static int SetAudioRecordState(uint32_t enable, int32_t duration);
    // An overload of the function above, chosen by the number of arguments. A plain number does
    // not convert to the enum, so SetAudioRecordState(1) does not compile, and the two cannot be
    // confused.
    static int SetAudioRecordState(QVOSDK::tagAudioRecordState state);
    static int ControlVoiceprintRecord(QVOSDK::tagVoiceprintRecordState state);
    static int SaveVoiceprintRecordFile(uint32_t isSave);
    static int RegisterVoiceprint(const QVOSDK::tagVoiceprintFeature* feature);

    // ---- Subtitles, interpretation, the assistant ----
    static int OpenSubtitle(uint32_t isOpen);
    static int SubscribeSubtitleLang(QVOSDK::tagTargetLanguageType language);
    static int SetAsrLanguage(tagQvoConfSupportLanguageType language);
    // The languages are passed in one const structure, so this function cannot write anything back
    // to the caller through it.
    static int SetLanguageChannel(const tagQvoLanguageChannelParam* param);
    static int InterpreterConfirm(uint32_t isAccept);
    static int InviteIntelligentAssistant();
    static int RequestInviteIntelligentAssistant();
    static int AnswerInviteIntelligentAssistantRequest(const QVOSDK::tagAnswerParam* param);
    static int OperateIntelligentAssistant(QVOSDK::tagIntelligentAssistantOperation operation);
    static int SetShowDigitalMan(QVOSDK::tagDigitalManState state);
    static int SetAiModelParam(const tagQvoAiModelParam* param);
    // The answer is written through the pointer, and the int says only whether that worked. Read
    // the structure after checking the code.
    static int GetAICapability(tagQvoAICapability* capability);

    // ---- Sharing ----
    static int PrepareDataShare(const tagQvoPrepareDataShareInfo& info);
    static int UpdateDisplayInfo(const tagQvoDisplayInfo& info);
    static int DataStopShare();
    static void SetShareStrategy(uint32_t shareStrategy);
    // Returns tagSDKERR where its neighbours return int. A lambda that returns this in one branch
    // and an int in another does not compile unless its return type is written out or one value is
    // cast.
    static tagSDKERR ShareAudio(uint32_t isOpen);
    static int StartCameraShare(uint32_t cameraIndex, uint32_t shareAudio, uint32_t isQualityFirst);
    // Here the window comes first and the index second, so the sound and quality switches are
    // arguments three and four. In StartCameraShare they are two and three.
    static int StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                     uint32_t isQualityFirst);
    // Five uint32_t in a row: the size, then three switches. For a 1920 by 1080 board the call
    // begins (1920, 1080, ...). Nothing is returned, so a start that fails cannot be seen from the
    // call.
    static void StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor,
                                uint32_t shareAudio, uint32_t isQualityFirst);
    static int SetConfFrameRate(uint32_t frameRate);
    static int QvoConfInviteShare(uint32_t userId, uint32_t isShare);
    static int QvoConfAnswerShare(uint32_t isAccept, uint32_t rejectReason);
    // Three switches of one type, and the first two act on different things: the lock itself and
    // the share that is running now. Check the order at the call, since the compiler accepts any
    // of them.
    static int LockShare(uint32_t isLock, uint32_t cancelCurrentShare, uint32_t isLockShareEx);
    static int ModifyInterruptSharePermission(tagQvoInterruptSharePermission permission);
    static int SetMultiShareType(QVOSDK::tagMultiShareType type);
    static int SetDataShareWatchParam(uint32_t isWatching, tagQvoGeneralWatchResolutionLevel resolutionLevel);
    static int SetShareQosInfo(const QVOSDK::tagShareQosInfo* info);

    // ---- How shares are shown ----
    /// Shows a share in this window. How it is drawn depends on the kind of computer.
    static int DataAttachHwnd(uint32_t userId, QvoWindowHandle hwnd);
    // Asks the caller for the conference handle, the channel and the render mode, which
    // DataAttachHwnd does not. Here the way of drawing is the caller's choice.
    static int OkoConfAsAttach(uint32_t confHandle, uint32_t userId, int32_t channelType,
                               QvoWindowHandle hwnd, tagRenderMode renderMode);
    // The callback is given together with a conference handle, so a caller that changes to another
    // handle has to set it again for that one.
    static int OkoConfSetDataCallback(uint32_t confHandle, QvoDataCallback callback);
    static int SetDataConfThreadInfo(const tagQvoDataConfThreadInfo* threadInfo);

    // ---- Annotation ----
    static int DataStartAnnotation(uint32_t userId);
    static int StartIndAnno(const tagQvoIndStartAnnoInfo* info);
    static int StopIndAnno();
    // The user is a signed number here, while DataStartAnnotation takes an unsigned one.
    static int RequestAnnotation(int32_t userId);
    static int ResponseAnnotationRequest(int32_t result);

    // ---- Documents ----
    static int CreateConfDoc(const tagQvoCreateFolderParam* param);
    static int DelDocFolder(const tagQvoDeleteFileParam* param);
    static int GetDocFileList(const tagQvoQueryFileListsParam* param);
    static int QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param);
    static int ApplyDocOperateRight(const tagQvoApplyDocOperRightParam* param);

    // ---- Devices: lists, choice, switches ----
    static int MediaGetDevices(tagQvoDeviceType type, tagQvoDeviceInfoNotify* devices);
    static int MediaSetDeviceIndex(tagQvoDeviceType type, uint32_t index);
    static int MediaGetDeviceVolume(tagQvoDeviceType type, uint32_t* volume);
    // Takes the volume by value, while the getter above writes it through a pointer. Adding an &
    // by mistake is caught by the compiler, as a pointer does not convert to uint32_t.
    static int MediaSetDeviceVolume(tagQvoDeviceType type, uint32_t volume);
    static int MediaSetMicVolume(uint32_t volume);
    static int MediaSetSpeakerVolume(uint32_t volume);
    static int MediaGetCapture(uint32_t index, uint32_t* maxCap);
    static int MediaGetSoundDeviceType(tagQvoDeviceType type, const tagQvoQueryDeviceTypeParam* param,
                                       tagQvoSoundDeviceType* soundDeviceType);
    static int DeviceHardwareInfoChanged(const tagVeskDeviceInfo& info);
    // Returns the index directly, so a camera index must not be taken for an error code.
    // MediaSetDeviceIndex, by contrast, takes an index and returns a code.
    static int GetCameraIndexInUsed();  ///< returns the index
    // Writes into a reference, while most getters in this group write through a pointer. A caller
    // must have a variable ready and cannot pass null to skip the answer.
    static int MediaGetUsingCameraPosition(tagQvoCameraPosition& position);
    static int MediaSetCameraOrient(tagQvoDeviceOrientType orient);
    static int MediaSetCameraRotation(uint32_t rotation);
    static int MediaFlipCamera();
    static int MediaSetFoldState(tagVeskGlobalFoldState foldState);
    static int SetDevFoldedState(tagQvoDevFoldedStateType state);
    static int StartCameraCheck();
    static int StopCameraCheck();
    // The switch means muted, while the speaker and video switches below mean open. So 1 silences
    // the microphone here but turns the device on there.
    static int MediaSetMicMute(uint32_t isMute, tagQvoMicOperatorType operatorType);
    static int MediaSetSpeakerSwitch(uint32_t isOpen);
    static int MediaSetVideoSwitch(uint32_t isOpen);
    static int OpenSystemMic(uint32_t isOpen);
    static int GetSystemMicrophoneMute(uint32_t* isMute);
    static int MuteSystemSpeaker(uint32_t isMute);
    static int GetSystemSpeakerMute(uint32_t* isMute);
    static int GetAppVolumeInfo(tagVeskDeviceVolumeInfo* info);
    // The enum chooses the side and the number switches it. Since a number does not convert to the
    // enum, exchanged arguments are refused by the compiler.
    static int EnableLocalAudio(QVOSDK::tagAudioIOType type, uint32_t enable);

    // ---- The computer's sound, connected to the conference or not ----
    static int SetAudioStateOnly(QVOSDK::tagAudioState state);
    /// Also closes or opens the devices.
    static int SetAudioState(QVOSDK::tagAudioState state);
    static int SetDisconnectAudioConfig(uint32_t value);
    // ConfMgrImpl sets its variable to 0, calls this and ignores the code. A path that fails
    // without writing to value therefore reaches the application as 0.
    static int GetDisconnectAudioConfig(uint32_t& value);
    // The microphone comes before the speaker. Both are uint32_t, so (1, 0) and (0, 1) compile
    // alike but leave opposite devices on.
    static int SetStatusWhenDisconnectAudio(uint32_t micOn, uint32_t spkOn);
    static int SetSpeakingState(QVOSDK::tagSpeakingStatus status);
    static int SetTelCallStatus(QVOSDK::tagTelCallStatusType status);

    // ---- Previews, playback, media that the application provides ----
    static int MediaOpenPreview();
    static int MediaClosePreview();
    static uint32_t GetVideoPreviewState();  ///< returns 0 or 1
    // Gives the session number that MediaStopAudioPreview takes. Keep it as long as the preview
    // runs, for there is no stop function without it.
    static int MediaOpenAudioPreview(uint32_t* sessionId);
    static int MediaStopAudioPreview(uint32_t sessionId);
    // The handle comes back through playHandle and is what MediaStopPlayFile needs. The int
    // returned is a code; passing that to the stop function compiles, since both are 32-bit signed
    // numbers on the usual platforms.
    static int MediaStartPlayFile(uint32_t loopCount, const char* filePath, int32_t* playHandle);
    static int MediaStopPlayFile(int32_t playHandle);
    // Has the same parameters as MediaStartPlayFile but its own stop function. Hand its handle to
    // StopSpeakerCheck, not to MediaStopPlayFile.
    static int StartSpeakerCheck(uint32_t loopCount, const char* filePath, int32_t* playHandle);
    static int StopSpeakerCheck(int32_t playHandle);
    static int MediasetExternalCapture(uint32_t enable);
    // length describes data, so the two must be changed together. data is not const, so a caller
    // that still needs the frame should not assume that its bytes stay as they were.
    static int MediasetExtCaptureInput(const tagQvoVideoFrameType* frameType, unsigned char* data,
                                       uint32_t length);
    // The switch, the rate and the channels have one type. (1, 48000, 2) is stereo at 48 kHz,
    // while (1, 2, 48000) compiles just as well.
    static int MediasetExternalAudioCapture(uint32_t enable, uint32_t sampleRate, uint32_t channels);
    static int MediaEnableHookFrames(const char* params);
    static int SetAudioFrameOutputFormat(const std::vector<int16_t>& samples);

    // ---- Processing of sound ----
    static int EnableAudioModel(const char* modelName, tagQvoAudioModelCfgType type);
    static int EnablePnr(uint32_t enable);
    // Adds a structure to the switch. EnablePnr and EnablePnrDetect have none, so this is the only
    // one of the three where a null pointer can occur.
    static int EnablePnrCluster(uint32_t enable, const QVOSDK::tagPnrClusterInfo* info);
    static int EnablePnrDetect(uint32_t enable);
    static int SetUpAudioTnr(tagQvoUpAudioTnrLevel level);
    static int SetAudioVqeModel(tagQvoAudioVqeModel model);
    static int SetNoiseReductionCapablility(const QVOSDK::tagNoiseReductioCapabilityInfo* info);
    static int MediaSetMicAutoVolume(uint32_t enable);
    static int MediaSetAudioLowLatency(uint32_t enable);
    // direction is a plain number but status has a type of its own, so the code and not the
    // signature has to deal with a direction it does not know.
    static int SetBypassSystemAPOs(uint32_t direction, tagAUDIO_SWITCH_STATUS status);
    static int SetWinBoardAudioOptimize(uint32_t enable);
    static int SetHowlingCheck(uint32_t enable);
    static int SetHowlingControl(uint32_t enable);
    static int SetMusicMode(uint32_t enable);
    static int SetActiveOriginSound(uint32_t enable);
    static int SetOriginalSoundParams(uint32_t enableMusicMode, uint32_t aec);
    static int SetOriginAudioVolume(uint32_t volume);
    static int SetOriginAudioVolumeRecover(uint32_t recover);
    // Returns the volume itself, so there is no way to report a failure here. SetOriginAudioVolume
    // above returns a code, and its result must not be read as the volume that was set.
    static uint32_t GetOriginAudioVolume();  ///< returns the volume
    // The switch comes before the enum, the reverse of EnableLocalAudio.
    static int EnableSaveTempAudioRecordFile(uint32_t enable, QVOSDK::tagHookAudioLevel level);
    static int EnableSendShareAudioMixData(uint32_t enable);
    static int SetAudioMix(uint32_t enable);
    static int SetAudioRouteMode(QVOSDK::tagAudioRouteType mode);
    static int SwitchAudioAutoRouter(uint32_t isOpen);
    static int SwitchAudioChipEncrypt(uint32_t isOpen);
    static tagSDKERR EnableE2EE(uint32_t enable);
    static tagSDKERR SetE2EEConfig(const QVOSDK::tagE2EEConfig* config);
    // Both functions have the same type, with encryption first. If they are exchanged it still
    // compiles, and each direction then uses the wrong one.
    static int SetVoipEncDecrFunc(QvoAudioCryptFunc encrypt, QvoAudioCryptFunc decrypt);
    static int SetVoiceprintFilePath(const char* path);
    static int SetSampleTraceFilePath(const std::string& path);
    static int DisableVoicePrompts(const tagQvoVoicePrompts& prompts);

    // ---- Watching and drawing videos ----
    static int GeneralWatch(std::vector<QVOSDK::tagGeneralWatchItemParam>& watches);
    static int RemoveSvcVideoWindow();
    static int SetMobileRemoteViewHandle(const tagQvoMobileRemoteViewHandleInfo& info);
    static int SetWindowResolution(const tagWindowResolutionParam& param);
    static int SupportMaxStream(uint32_t isSupport);
    static int SetVideoRender(const tagQvoVideoRenderInfo* info);
    static int SetVideoRenderExt(const tagQvoVideoRenderInfo* info);
    // The count comes before the array, the other way round from AddAttendee. The array must hold
    // at least count windows.
    static int SetVideoWindow(uint32_t count, const tagQvoVideoWndBasicInfo* windows);
    static int GetVideoRenderMode(uint32_t& renderMode);
    static int SetVideoDisplayMode(const QVOSDK::tagVideoRenderDisplayModeInfo& info);
    static int SetVideoPreview(QvoWindowHandle view);
    // Needs the camera's index beside the window, while SetVideoPreview takes only a window and so
    // leaves the choice of camera to something else.
    static int SetCameraSharePreview(QvoWindowHandle render, uint32_t cameraIndex);
    static int SetRemoteVideoRender(const QVOSDK::tagRemoteVideoRenderInfo& info);
    static int MediaSetRenderMirrorPolicy(tagQvoCameraPosition position, uint32_t mirrorType);
    static int MediaVideoControl(const tagQvoVideoControlParam* param);
    static int SetScreenMode(tagQvoScreenModeType mode);
    static int SetIsInWindowFolded(uint32_t isFolded);

    // ---- Quality and processing of videos ----
    static int SetVideoResolutionMode(tagQvoVideoResolutionMode mode);
    static int SetVideoQualityMode(tagQvoVideoQualityMode mode);
    static int SetHighResolution(uint32_t enable);
    static int SetHighResolutionPriority(uint32_t enable);
    static int SetHighResolutionSvcMode(uint32_t enable);
    static int EnableConfHighResolution(uint32_t enable);
    static int EnableSuperResolution(uint32_t enable, uint32_t mediaType);
    // Has no mediaType, although EnableSuperResolution takes one. The answer is a single 0 or 1
    // and cannot tell for which media type it holds.
    static uint32_t MediaGetEnableSuperResolution();  ///< returns 0 or 1
    static int EnableCloudVirtualBackground(uint32_t enable);
    static int SetVirtualBackground(int32_t mode, const char* fileName);
    // No length is passed for data, only the width and height of the picture. The buffer must be
    // as large as those two and the pixel format require, because the function cannot check its
    // size.
    static int SetVirtualBackgroundMemory(int32_t mode, unsigned char* data, uint32_t width, uint32_t height);
    static int GetBackgroudProcessResult(tagQvoBgTypeErr* result);
    static int SetFaceBeauty(uint32_t enable);
    static int SetBrighten(uint32_t enable);
    static int SetMediaCapbility(const tagQvoMediaCapbilityParam* param);
    // The switch is a negative one: 1 means disabled, so H.265 stays available with 0. Do not pass
    // on an enable value without turning it round.
    static void SetH265Disabled(uint32_t disabled);
    static void SetHardCodecForced(uint32_t forced);
    // ConfMgrImpl passes the application's value on as it came, without comparing it with the
    // known enumerators. The same holds for SetServerMultiPicType below.
    static int SetServerCodecType(QVOSDK::tagServerCodecType type);
    static int SetServerMultiPicType(QVOSDK::tagServerMultiPicType type);

    // ---- Network and statistics ----
    static int GetModemThreshold(int32_t& high, int32_t& low);
    static int GetPriorityDscp(int32_t& dscp);
    static int ModemThresholdEvent(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime);
    static int NotifyGetModemBuf();
    // Has the same three parameters in the same order as ModemThresholdEvent, so the compiler
    // cannot tell one call from the other if the wrong name is used.
    static int ResponseModemBuf(int32_t rate, int32_t lowBufferTime, int32_t highBufferTime);
    static int GetNmxQosData(tagQvoRtcDialogStreamInfo* info);
    // Fills the same structure type as GetNmxQosData. Using one variable for both calls may
    // overwrite the first answer, so give each its own.
    static int GetRtcQosData(tagQvoRtcDialogStreamInfo* info);
    // The switch is written through the pointer and the int is the code. Testing the returned int
    // as if it were the switch compiles but gives the wrong answer.
    static int GetBarrageSwitch(uint32_t* barrageSwitch);
};
