#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <source_location>
#include <string>
#include <string_view>

#include "conffactory/FactoryState.h"
#include "conffactory/FactorySubjects.h"
#include "conffactory/IConfFactory.h"
#include "conffactory/Join.h"
#include "conffactory/JoinOutcome.h"
#include "conffactory/LeftConfs.h"
#include "conffactory/Stay.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "telemetry/UtEventParams.h"

class ConfJoin;
class ConfPair;
class IConfPolicy;
class Invitation;

/// The one implementation of IConfFactory. Its sources stand beside this header, one for each subject.
class ConfFactory final : public IConfFactory {
public:
    /// Ends everything that Init began. The end of a conference is not reported to the application. Called
    /// when the library ends.
    void Close();

    // Used only by parts of the conference itself.
    ConfReconnector& Reconnector() { return m_stay->reconnector; }
    JoinOutcome& GetJoinOutcome() { return m_joinOutcome; }
    Join* GetJoin() { return m_join.get(); }  ///< the running join, or null
    void LeaveForPushedMsg(tagQvoLeaveConfMode leaveMode);
    void KeepOwnName();  ///< keeps the account's name before a guest's name replaces it
    /// Drops the present name, because the next account would join under it. The kept name is used again.
    void ForgetOwnName();
    /// Uses this name in one conference. For a guest who joins without a login, which would set the name.
    void TakeGuestName(const std::string& name);
    void DropGuestName();
    /// Ends the guest's name when the current conference ends. Before that, a rejoin would show the account's
    /// name.
    void EndGuestName();
    /// Notes the account's names, which have just replaced the name `before`. A guest keeps the guest's name
    /// until the conference is left.
    void NoteOwnNames(const tagQvoNameInfo& names, const std::string& before);
    /// Uses the name that a login has given the user, unless the application has set another one.
    void TakeAccountName(const std::string& name);
    FactorySubjects& Subjects() { return m_subjects; }
    /// Whether the user has asked to join and the servers have not answered yet.
    bool IsJoinUnanswered() const;
    /// The id with which the user has joined, also while the user waits to be let in. Empty outside of a
    /// conference.
    std::string JoinedConfId() const;
    /// Copies the parameters of the join, if there is one.
    void CopyJoin(tagQvoOneKeyEnterConfParamEx& to) const;
    /// The password with which the user can rejoin this conference in the present role.
    static const char* PresentPassword(const ConfInfoRecord& conf);
    /// Has an effect only if this conference is being joined or was joined.
    void UpdateJoinConfPassword(const std::string& confId, const SecretText& generalPwd);
    /// The user is in the conference, and not only joining or waiting.
    void NoteInside();
    void SubscribeAgain();  ///< a break may have ended the subscriptions
    void JoinCreatedConf(const tagQvoOneKeyEnterConfParamEx& param);
    /// Begins a join, or goes on with one that has waited. EnterConfByConfId would refuse the second, because
    /// the waiting join makes the user busy.
    tagSDKERR JoinById(const std::string& confId, const SecretText& confPwd,
                       const tagQvoConfAdvanceSet& wanted);
    /// Ends the user's wait for a host, so that another conference can be joined. Returns false if the user
    /// does not wait for a host. With `isInvited`, the connection to the servers is kept, because the
    /// invitation has come over it.
    bool GiveUpWaiting(bool isInvited = false);
    /// Brings the user back to the main conference when a breakout conference refuses the user. Returns false
    /// if the user was not joining one.
    bool ReturnFromBreakout(int result);
    /// Brings the user to the main conference when the user's breakout conference has ended. Returns false if
    /// the user is in none.
    bool ReturnFromClosedBreakout();
    /// Brings the user back to the live stream of a webinar, if the user left it to raise a hand and was
    /// refused.
    bool ReturnToLiveWebinar(int result);
    // See ConfJoin.
    bool HandleNoAnswer();
    bool AskForRoomAgain();
    void StopAskingForRoom();
    SecretText MainConfPwd() const;              ///< for the return from a breakout conference
    void CloseDevicesOpenedForBreakout() const;  ///< before that return
    /// Microphone and camera stay closed after that return, whatever they were before.
    void ForgetDevicesOfMainConf();
    /// Reports that the running creation has failed. If the conference is created after all, it is left or
    /// ended. Returns false if no creation runs.
    bool FailCreation(tagSDKERR result);
    /// Refuses a call or an invitation without asking the user.
    static int AutoRejectConf(uint32_t confHandle);

    enum class Where : uint8_t {
        Out,
        Called,
        Joining,         ///< or creating
        Inside,          ///< in the conference, waiting to be let in, or rejoining after a break
        WaitingForHost,  ///< waiting for a host who is not there: another conference may be joined
        Ending,          ///< the user has ended the conference, and the servers have not confirmed that yet
    };
    /// The only source for whether the user is busy, in a conference, or free to join one. Any thread may
    /// call it. Outside the logic thread, it returns the state after the last task.
    Where Now() const;
    /// Called before each join or creation that the user asks for. The user's request has priority over calls
    /// and invitations: a ringing call is refused, and a conference is left if only the library has accepted
    /// the invitation to it.
    ///
    /// Returns SDKERR_CONF_EXIST if the user is still in a conference, and SDKERR_FAILED if the library was
    /// not started. Both are logged for the caller. With `endsWaiting`, the user may be waiting for a host.
    tagSDKERR PrepareForOwnJoin(bool endsWaiting = false,
                                std::source_location where = std::source_location::current());
    /// Whether the user is in a conference or joining one, and so cannot join another. Logs that for the
    /// caller.
    bool IsBusy(std::source_location where = std::source_location::current()) const;

    // ConfOwner, in its order.
    bool IsInConf() override;
    bool IsConfJoined() override;
    bool HasBeenInside() override { return m_stay->hasBeenInside; }
    bool HasConfOrJoin() override;
    bool IsJoinOutcomePending() override;
    uint32_t GetConfHandle() override;
    bool IsAnonymousJoin() override;
    bool GetIsUseTempToken() override;
    uint32_t GetMeetingConfigParams() override;
    std::shared_ptr<const SortConfSet> GetSortConfSet() override;
    void GetConfEndInfo(tagQvoConfEndInfo* info) override;
    tagSDKERR ConfigPublicConfParamCache() override;
    void UpdateJoinConfPassword(const SecretText& generalPwd) override;
    void HandleJoined(const ConfInfoRecord& conf) override { m_joinOutcome.Succeed(conf); }
    void TellOnceJoined(const std::function<void()>& tell) override { m_joinOutcome.TellOnceJoined(tell); }
    void HandleJoinFailed(int result, const char* message, const tagQvoConflictConfInfo* conflict) override {
        m_joinOutcome.Fail(result, message, conflict);
    }
    tagSDKERR LeaveConfEx(tagQvoLeaveConfMode leaveMode, uint32_t result) override;
    tagSDKERR LeaveAndTell(tagQvoLeaveConfMode leaveMode, tagSDKERR result) override;
    void HandleConfOver() override;
    void DestroyConfJoin() override;
    void ForceLogoutAnonymousConf(tagQvoLeaveConfMode leaveMode) override;
    void FailInRoom(const tagCONFCTRL_S_LEAVE_CONF_PARAM& leaveRequest, tagSDKERR result,
                    const std::string& message) override;
    bool IsSentToWaitingRoomEarly(const OkoMsgData& msg) override;
    void ReturnToWaitingRoom() override;
    void MoveToBreakoutConf(const std::string& confId, const SecretText& confPwd) override;

    // IConfFactory, in its order.
    int Init() override;
    void UnInit(bool isReconnect) override;
    tagSDKERR CreateConf(const tagQvoCreateConfInfo* info) override;
    tagSDKERR CreateP2PConf(const tagQvoCreateConfInfo* info) override;
    tagSDKERR EnterConfOneKey(const tagQvoOneKeyEnterConfParamEx* param,
                              uint32_t* reserved = nullptr) override;
    tagSDKERR EnterConfOneKeyEx(const tagQvoOneKeyEnterConfParamEx* param) override;
    void SetBreakoutJoinParam(const BreakoutJoinParam* param) override;
    tagSDKERR EnterBreakoutConfOneKey(const std::string& confId, const SecretText& confPwd, bool isReturn,
                                      bool isRejoin) override;
    int ResetConfForRejoin() override;
    tagSDKERR EnterConfByConfId(const std::string& confId, const SecretText& confPwd,
                                const tagQvoConfAdvanceSet* advanceSet) override;
    void SetNonceConfParam(const tagQvoNonceConfInfo* info) override;
    void HandleNonceLoginFailed(uint32_t errorCode) override;
    tagSDKERR BookConf(const tagQvoBookConfInfo* info) override;
    tagSDKERR BookCtdConf(const tagQvoBookConfInfo* info) override;
    tagSDKERR ModifyConf(const tagQvoModifyConfInfo* info) override;
    tagSDKERR AcceptConf(uint32_t confHandle, uint32_t isVideoConf, uint32_t projectionRole) override;
    tagSDKERR RejectConf(uint32_t confHandle) override;
    tagSDKERR EndConf(tagQvoEndConfMode endMode) override;
    tagSDKERR PauseConf(uint32_t isPause) override;
    tagSDKERR Handle3LWebinarPullStreamResult(uint32_t isSuccess) override;
    tagSDKERR Handle3LWebinarAudienceHandsUp() override;
    bool Get3LWebinar() override;
    bool IsInConfOrJoinProcess() override;
    void notifyUploadKeyLog(const tagQvoUploadKeyLogInfo* info) override;
    IConference* SetConfObject(std::unique_ptr<IConference> conf) override;
    IConference* GetConfObject() override;
    tagSDKERR HandleModeSwith(uint32_t viewMode) override;
    uint32_t GetLastLevitateMode() override;
    void HandleDataConfModeSwith(bool isOpen) override;
    tagSDKERR GetConfInfo(const tagQvoGetConfInfoParam* param) override;
    tagSDKERR OpenSvcWatchSwitch(uint32_t isClose, uint32_t value) override;
    void SwitchDataSendingToVideo() override;
    tagSDKERR StartQRCodePair(const std::string& pairCode, const std::string& filePath,
                              const std::string& deviceUuid) override;
    tagSDKERR StartQRCodePairForce(const std::string& pairCode, const std::string& filePath,
                                   const std::string& deviceUuid) override;
    void EndPairWithPeripherals() override;
    tagSDKERR EnableCallPairFeature() override;
    tagSDKERR JoinPairConf(const std::string& confId) override;
    void StartCheckConfTimerOut() override;
    void StopCheckConfTimerOut() override;
    void HandleDeviceHowlStatus(uint32_t status) override;
    tagSDKERR QueryHistoryConflist(uint64_t beginTime, uint64_t endTime) override;
    tagSDKERR QueryHistoryConfAttendee(const std::string& confUuid) override;
    tagSDKERR QueryHistoryConfRecordFile(const std::string& confUuid) override;
    tagSDKERR QueryLocalHistoryConflist(uint64_t beginTime, uint64_t endTime) override;
    tagSDKERR UpdateLocalConfRecordFile(const char* confId, const char* localRecordFile) override;
    tagSDKERR QueryLocalHistoryConfCount(const char* confId, uint32_t* count) override;
    tagSDKERR DeleteLocalHistoryConfInfo(uint64_t olderThan) override;
    void StartConfOperateTimer() override;
    void StopConfOperateTimer() override;
    void SetCpuUsage(uint32_t isDetected) override;
    void SetCpuThreshold(uint8_t above, uint8_t belowSlow, uint8_t belowQuick) override;
    void HandleSwitchTemplateFailed() override;
    void LogoutNonceConf() override;
    void NotifyLeaveConf() override;
    tagSDKERR QueryBasicConfInfo(const char* confId, const char* random) override;
    tagSDKERR QueryNonceByType(QVOSDK::tagNonceType nonceType) override;
    tagSDKERR BookCycleConf(const tagQvoBookCycleConfParam* param) override;
    tagSDKERR ModifyCycleConf(const tagQvoModifyCycleConfParam* param) override;
    tagSDKERR ModifySubCycleConf(const QVOSDK::tagModifySubCycleConfParam* param) override;
    tagSDKERR CancelCycleConf(const QVOSDK::tagCancelCycleConfParam* param) override;
    tagSDKERR CancelSubCycleConf(const QVOSDK::tagCancelSubCycleConfParam* param) override;
    tagSDKERR SubmitConfNotice(const tagCONFCTRL_S_SUBMIT_CONF_NOTICE_PARAM* notice) override;
    tagSDKERR SubscribeSubtitleLang(uint32_t language) override;
    QVOSDK::tagLatestConfNoticeInfo GetLatestConfNoticeInfo() override;
    uint32_t SetLatestConfNoticeChecked() override;
    tagSDKERR SetExtendConfDuration(tagQvoExtendConfType type, uint32_t duration) override;
    tagSDKERR SetAnnotationPermission(tagQvoAnnotationPermission permission, uint32_t isConfLevel) override;
    tagSDKERR SetDevicePermission(tagQvoDevicePermission permission) override;
    tagSDKERR SetConfFrameRate(uint32_t frameRate) override;
    tagSDKERR SetDataConfThreadInfo(const tagQvoDataConfThreadInfo* info) override;
    tagSDKERR HandleAccountLogout() override;
    void InitVoteAfterSwitchRole() override;
    void DestroyConfObject() override;
    QVOSDK::tagJoinStatusType GetJoinStatus() override;
    void OnLoginStatusChanged(uint32_t isSipStatus) override;
    void SetConfCorpID(const std::string& corpId) override;
    void SetAccountCorpID(const std::string& corpId) override;
    void SetAccessType(uint32_t accessType) override;
    tagSDKERR SetUserUuid(const std::string& userUuid) override;
    uint32_t SetLocalRecordParam(uint32_t isWin7UseH264) override;
    void SetRecordQuailty(const tagQvoRecordQualityParam& param) override;
    void SetEnableH264Hardware(uint32_t enable) override;
    void SetEnableMagCapture(uint32_t enable) override;
    void SetDisableVrbk(uint32_t disableUlxVrbk, uint32_t disable360Vrbk) override;
    void SetDisableAudioForceForwording(uint32_t disable) override;
    void SetDisableReconnectWhenParsePacketError(uint32_t disable) override;
    void SetNmxJoinRoomParam(uint32_t disablePortAttackDefense) override;
    tagSDKERR StartShareAnnotation(uint32_t userId) override;
    tagSDKERR RequestLocalRecordPermission() override;
    tagSDKERR RequestStartCloudRecord() override;
    tagSDKERR AnswerStartCloudRecordRequest(const tagQvoAnswerParam* answer) override;
    tagSDKERR AnswerInviteIntelligentAssistantRequest(const tagQvoAnswerParam* answer) override;
    tagSDKERR AnswerLocalRecordPermissionRequest(const tagQvoAnswerParam* answer) override;
    tagSDKERR QueryDocAccessUrl(const tagQvoQueryDocAccessUrlParam* param) override;
    tagSDKERR ClearQueryDocAccessUrlData() override;
    int SetWaitingJoinFlag() override;
    int ClearWaitingJoinFlag() override;
    bool GetWaitingJoinFlag() override;
    void SetConfRegionName(const std::string& regionName) override;
    void SetNetConnectType(tagQvoNetConnectType type) override;
    void TranscodeInfoDotData() override;
    void ReservedNoOp() override;
    void SetMeetingConfigParams(const tagCONFCTRL_S_APP_CONF_CTRL_PARA* param) override;
    tagSDKERR NotifyIpChanged() override;
    tagSDKERR SetServerCodecType(uint32_t type) override;
    uint32_t GetServerCodecType() override;
    tagSDKERR SetServerMultiPicType(uint32_t type) override;
    uint32_t GetServerMultiPicType() override;
    void SetMediaAvailabilityDetectInterval(uint32_t seconds) override;
    void SetIsOfflineJoinConf(bool isOfflineJoin) override;
    bool GetIsOfflineJoinConf() override;
    bool SetIsUseTempToken(bool isUseTempToken) override;
    bool OfflineEnterConfByNonce() override;
    std::string GetSelfPid() override;
    bool CheckConfDetailFlags() override;
    int QueryRegionControlInfo(const tagQvoQueryRegionControlParam* param) override;
    int QueryRegionControlInfoEx(const tagQvoQueryRegionControlExParam* param) override;
    int SendMsgToController(const char* message) override;
    std::string GetKeyLogZipName() override;
    void JoinLanguageRoom(const tagCONFCTRL_S_LANGUAGE_ROOM_INFO* rooms) override;
    void UpdateJoinConfAction(const std::string& action) override;
    tagSDKERR StartProjection(const QVOSDK::tagStartProjectionParam* param) override;
    void StartDnsMrcDomainResolve(const std::string& domainUrl, const std::string& sn) override;
    int StartMrcAddressDetect(const QvoMrcDetectMrcList& list) override;
    void SetRejoinAbnormityLeavedConf(bool isEnabled) override;
    void SetDisableCheckAbnormalLeaveMeetingInfo(bool isDisabled) override;
    void AutoStartRejoinAbnormityLeavedConf() override;
    void CheckStartRejoinAbnormityLeavedConf(const QVOSDK::tagQvoCheckInfo* checkInfo) override;
    tagSDKERR QueryAbnormalLeaveMeetingInfo(const std::string& thirdUserId,
                                            QVOSDK::tagQvoQueryAbnormalLeaveConfInfo* info) override;
    void StartRejoinAbnormityLeavedConf(const QVOSDK::tagQvoCheckInfo* checkInfo) override;
    int ClearPublicConfParamCache() override;
    int QueryPublicConfParamCache(PublicConfParam* param) override;
    void SetSelfAccountInfo(const tagQvoAccountInfo& info) override;
    tagSDKERR EnterCascadingConf(const std::string& cascadeCode, const std::string& confId,
                                 const SecretText& confPwd, const tagQvoConfAdvanceSet* advanceSet) override;
    int HandleEnterCascadingConfResult(const tagQvoJoinCascadingConfResult& result,
                                       uint32_t resultCode) override;
    int ConfigDotSwitch(uint32_t enable) override;
    void SetNmxEngineOption(uint32_t value1, uint32_t value2, uint32_t value3) override;
    int SetMeetingSDKDotSwitch(uint32_t enable) override;
    void SetDataDotFeq(uint32_t frequency) override;
    uint32_t SetEnableSuperResolution(uint32_t capability) override;
    int SetLocalTakeoverModeChange(uint32_t mode) override;
    void HandleMicMuteSelf(uint32_t telCallStatus) override;
    void SetNoNeedFrameCheckListConfig(const std::string& config) override;
    void RejoinDataConf() override;
    bool MatchUserUuid(const std::string& present, const std::string& stored) override;

private:
    friend ConfFactory* GetConfFactory();
    ConfFactory();
    ~ConfFactory() override;  // never called

    // ---- Messages ----
    void OnConfEnded(const OkoMsgData& msg);
    void OnConfInComingResult(const OkoMsgData& msg);
    void OnCreateConfResult(const OkoMsgData& msg);
    void OnBeTransToConfInd(const OkoMsgData& msg);
    void OnEndConfResult(const OkoMsgData& msg);
    void HandleWebsocketFail(const OkoMsgData& msg);
    void OnConfConnected(const OkoMsgData& msg);
    void OnTransToConfResult(const OkoMsgData& msg);
    void OnSubscribeConfResult(const OkoMsgData& msg);
    void OnReportJoinConfResult(const OkoMsgData& msg);
    void OnConferenceStateNotify(const OkoMsgData& msg);
    void OnWebSocketReconnerWithRefreshToken(const OkoMsgData& msg);
    void OnWebSocketReconnerWithRefreshUserData(const OkoMsgData& msg);
    void OnParticipantReachMaxNumNotify(const OkoMsgData& msg);
    void OnQvoLoginNotify(const OkoMsgData& msg);
    void OnInviteIncommingNotify(const OkoMsgData& msg);
    void HandleWebsocketAuthFail(const OkoMsgData& msg);
    void HandleIncomingHangup(const OkoMsgData& msg);
    void OnScanJoinConfByProxyResult(const OkoMsgData& msg);
    void HandleTransferChairManNotify(const OkoMsgData& msg);
    void HandleCreateWssInfoNotify(const OkoMsgData& msg);
    void HandleJoinConfActionNotify(const OkoMsgData& msg);
    void HandleParticipantInConfResult(const OkoMsgData& msg);
    void HandleYelMngLinkStatusChange(const OkoMsgData& msg);
    void OnMoveBreakoutConfAttendeeNotify(const OkoMsgData& msg);
    void OnWebinarAudienceIsPaused(const OkoMsgData& msg);
    void HandleHangupAttendeeResult(const OkoMsgData& msg);
    void HandleSwitchServiceTemplate(const OkoMsgData& msg);
    void HandleInviteHangupInfo(const OkoMsgData& msg);
    void HandleSendP2PConfRecordNotify(const OkoMsgData& msg);
    static const MsgRow<ConfFactory> kMessages[];

    // ---- The objects that it owns (ConfFactory.cpp) ----
    void Publish();
    void DropConfJoin();
    void DropConfAndJoin();
    void EndStay();
    void DestroyLocalRecord();

    // ---- Creating and joining (ConfFactoryCreate.cpp, ConfFactoryJoin.cpp) ----
    void UpdateSelfInfoFromCreateconf(const tagQvoCreateConfInfo& info);
    tagSDKERR StartCreation(const tagQvoCreateConfInfo& info);
    void DropCreation();
    static void TellCreationFailed(tagSDKERR result);
    bool BeginJoin(const std::string& confId, const SecretText& confPwd);
    bool CheckJoinConf(const tagQvoOneKeyEnterConfParamEx& param);
    bool NeedSwitchRegionJoinConf();
    static std::unique_ptr<ConfJoin> NewConfJoin(int32_t confServerType);
    tagSDKERR BeginWith(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle);
    tagSDKERR EnterWithNewConfJoin(const tagQvoOneKeyEnterConfParamEx& param, uint32_t confHandle,
                                   std::unique_ptr<Invitation> invitation = nullptr);
    tagSDKERR JoinByNonce();
    void CleanConfCache();

    // ---- Calls and invitations (ConfFactoryIncoming.cpp) ----
    bool IsJustRejected(const tagQvoConfIncomingInfo& call) const;
    void Ring(const tagQvoConfIncomingInfo& call, std::unique_ptr<Invitation> invitation = nullptr);
    void EndRinging();
    void NoteLeftByUser();
    void JoinByInvitation(const tagQvoConfIncomingInfo& call, std::unique_ptr<Invitation> invitation,
                          bool isOwnChoice);
    void GiveUpWaitingForCall();
    tagSDKERR AcceptMcuConfInvite(uint32_t confHandle, uint32_t isVideoConf);
    tagSDKERR AcceptByJoining(int32_t confServerType, uint32_t isVideoConf, uint32_t projectionRole,
                              std::unique_ptr<Invitation> invitation);

    // ---- Leaving (ConfFactoryLeave.cpp, ConfFactoryRejoin.cpp) ----
    void LeaveAndReportEnd(tagQvoLeaveConfMode leaveMode, uint32_t result, const char* message);
    bool FailPendingJoin(uint32_t result, const char* message);
    void EndPendingJoin();
    tagSDKERR DestroyConfAllInOne(tagQvoLeaveConfMode leaveMode);
    void ForgetJoinData();
    void UseName(const std::string& name);
    void UseAliases();  ///< sets the aliases that belong to the present name; a guest has none
    void StopAwaitingEnd();
    void FinishEnding(uint32_t result);
    bool NeedsLoginAfterConf() const;
    int ResetConfForBreakoutLeave();
    void KeepCloudRecording();
    tagSDKERR ReportRecordingAndLogs(bool isForRejoin);
    void LeaveForGood(tagQvoLeaveConfMode leaveMode, tagSDKERR result);
    static void SwitchTemplateBack();
    void EndConfByCall(const tagQvoConfEndInfo& endInfo);
    std::string ConfIdForEnd();
    bool IsTooOld(const PublicConfParam& param);
    bool IsOwnConf(const PublicConfParam& param, const std::string& thirdUserId);

    // ---- The conference's state and members (ConfFactoryState.cpp) ----
    void HandleSubscribedWhileWaiting(uint32_t result);
    void HandleSubscribeFailure(uint32_t result, uint64_t joinTime, bool wasSubscribed, bool isWaiting);
    bool RejoinUnreported(uint32_t result);
    void SetCameraStateToOko();
    void OnConfPauseStateChange(uint32_t isPaused);
    IConfPolicy* WatchPolicy() const;
    tagSDKERR LeaveLiveWebinar(int32_t reason, const char* text);

    // ---- Pairing, and reports after a conference (ConfFactoryRequests.cpp, ConfFactoryReports.cpp) ----
    void OnUploadKeyLogNotify();
    static std::string AssignmentThirdUserid();

    FactorySettings m_settings;
    FactoryLogin m_login;
    ConfServers m_servers;
    // A move to a breakout conference or back, which begins when the servers let the user leave the present
    // one.
    BreakoutJoinParam m_move;
    std::optional<RingingCall> m_call;  // ends with its conference object
    RejectedCall m_rejectedCall;
    LeftConfs m_leftConfs;
    std::optional<EndingConf> m_ending;
    std::atomic<Where> m_now{Where::Out};  // for other threads; written by Publish

    // One of their own methods may be running when they are dropped, so they are freed after the running
    // task.
    std::unique_ptr<Join> m_join;  // made and dropped by its outcome
    JoinOutcome m_joinOutcome{m_join};
    std::unique_ptr<ConfJoin> m_confJoin;
    std::unique_ptr<IConference> m_conf;
    std::unique_ptr<Stay> m_stay = std::make_unique<Stay>();
    std::unique_ptr<ConfPair> m_confPair;

    FactorySubjects m_subjects{*m_confPair};

    struct Timers {
        explicit Timers(ConfFactory& factory);
        LogicTimer ending;
        LogicTimer crashRecord;
        LogicTimer ringing;
    };
    std::optional<Timers> m_timers;
    std::optional<MsgTable<ConfFactory>> m_messages;
};

/// The only object. Folders below this one see it as ConfOwner.
ConfFactory* GetConfFactory();
