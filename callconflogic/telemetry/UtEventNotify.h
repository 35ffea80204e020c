/*
 * Turns what happens in and around a conference into named usage events and hands them to the
 * telemetry library. An event gets its data from two sources: the arguments, often a record from
 * UtEventParams.h, and state that earlier calls such as SetConfId, StartJoinConfTiming and
 * KeepRequest have stored. The functions are static and share that state, so order matters: store
 * first, report next, and call ForgetConf once nothing more is to be counted for the conference. A
 * timed event also needs StartUtEvent before its Finish function. AddUtEvent and FinishUtEvent,
 * near the end, take a name and a finished body and form the general way out.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "telemetry/UtEventParams.h"
#include "telemetry/UtState.h"

namespace Json {
// A declaration is enough here, as the functions take the value by reference. A source file that
// builds or reads a body has to include the jsoncpp header itself.
class Value;
}
namespace sorvik::nmx {
// Has to be declared inside sorvik::nmx. The same name declared in the global namespace would be a
// different type, and AddUtEventPerformanceIndicator would then not accept the engine's sample.
struct tagGlobalSysInfo;
}
struct CmsQualityReport;
struct DeviceBaseInfo;
struct SvcBindDecoderInfo;
// Used as the element of a std::span parameter. The function can be declared with the incomplete
// type, but a caller needs the full definition before it builds the span, because a span steps
// through its elements by their size.
struct tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM;
struct tagCONFCTRL_S_BREAKOUT_SETTING_PARAM;
struct tagCONFCTRL_S_CONF_AUTHINFO;
struct tagCONFCTRL_S_IMAGE_AUDIT_RESULT;
struct tagCONFCTRL_S_MOVE_BREAKOUT_PARAM;
struct tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT;
struct tagCONFCTRL_S_PSTN_MISS_CALL_INFO;
struct tagCONFCTRL_S_LINK_JOIN_AUTH_PARAM;
struct tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM;
struct tagCONFCTRL_S_UT_EVENT_ARGS;
struct tagGlobalPerformanceIndicatorInfo;
// Used both through a span, in KeepRequest, and through a pointer with a count, in
// AddAttendeeAccountsForParam. With the pointer form the caller is responsible for a count that
// matches the array.
struct tagQvoAttendeeInfo;
struct tagQvoBookConfInfo;
struct tagQvoBookCycleConfParam;
struct tagQvoCreateConfInfo;
struct tagQvoDisplayInfo;
struct tagQvoMediaCapControlResult;
struct tagQvoModifyConfInfo;
struct tagQvoModifyCycleConfParam;
struct tagQvoPrepareDataShareInfo;

/// Reports usage events: what users do with the library, and how well it works. There is one function for
/// each event, with the event's name. It passes the event to the telemetry library at once, and returns that
/// library's result (0 for success), which callers may ignore.
///
/// `AddUtEvent…` reports that something has happened. `FinishUtEvent…` ends a timed event that
/// StartUtEvent("ut_index_…") has begun, and reports how long it took.
///
/// Logic thread only, except for the functions marked "any thread".
class UtEventNotify {
public:
    // Returns a reference that can be changed, not a copy, so a write through it affects the
    // events that follow. The logic thread rule of the class holds here too: a caller on another
    // thread must not use this as a shortcut around the functions marked for any thread.
    static UtState& State();

    // ---- Timed events: any thread ----
    static void StartUtEvent(UtText indexName);
    // Records a step inside a timed event. `indexName` has to be the same text that StartUtEvent
    // was given, since it is the only parameter that ties the step to its event.
    static int AddUtSubEventSucceeded(UtText indexName, UtText subEventName);
    // Takes no error code or reason. If the cause of a failure matters, it has to be reported with
    // the event that ends the timing.
    static int AddUtSubEventFailed(UtText indexName, UtText subEventName);

    // ---- The conference and the join that events belong to ----
    static void SetConfId(const std::string& confId);
    // The parameter names do not tell the two texts apart, and swapping them compiles, so keep the
    // order that existing callers use.
    static int SetConfInfoParam(UtText first, UtText second);
    // Stores a number for later events and sends nothing itself. An event reported before this
    // call cannot contain the new value, because events are passed on at once.
    static void SetConcPart(uint32_t concurrentParticipants);
    /// `joinType` is a UtJoinType. Call this first: it resets all values of the join.
    static void StartJoinConfTiming(int32_t joinType);
    // Report whatever should still count for the last conference before this call. Afterwards, an
    // event function without a `confId` parameter has no conference left to refer to.
    static void ForgetConf();  ///< later events do not belong to the last conference
    // Takes no time as an argument, so the moment of the call is what counts. Call it when the
    // application is notified, not later from queued work, or GetConfInfoNotifyElapsedTime is
    // based on a moment that is too late.
    static void MarkConfInfoNotifyTime();
    // May run while the logic thread reads or resets the values of the join, so the stored text
    // needs protection against access from both threads, and must be an owned copy: `state` is a
    // view that the caller keeps valid only during the call.
    static void UpdateCurrentJoinConfState(UtText state);     ///< any thread
    static void UpdatJoinConfCryptoSuiteType(uint32_t type);  ///< any thread
    // Accumulates, although its name suggests a replacement: a call with address A and then one
    // with address B leaves both for the event. Calling it again is therefore no way to correct an
    // earlier address.
    static void UpdateCurrentNmxDomainUrls(UtText url);       ///< adds an address
    static void UpdateIsYelLogined(bool isLogined);
    // Call this after StartJoinConfTiming. That function resets the values of the join, so an
    // action set before it would be missing from the join event.
    static void UpdateJoinConfAction(UtText action);
    static void SetIsAsynDetectMrcAddress(bool isAsync);
    /// The next join event reports the value as "<actionType>_<argsKey>".
    static void AddUtEventArgsNotify(const tagCONFCTRL_S_UT_EVENT_ARGS& args);

    // ---- Requests whose events come with their results. The newest of each kind is kept ----
    static void KeepRequest(const tagQvoBookConfInfo& request);
    // The overload is chosen by the type of the request, and the kinds are kept apart: keeping a
    // modification leaves a kept booking in place. Within one kind the newer request replaces the
    // older. If request A is followed by request B before the result of A arrives, that result is
    // reported with the data of B.
    static void KeepRequest(const tagQvoModifyConfInfo& request);
    static void KeepRequest(const tagQvoBookCycleConfParam& request);
    static void KeepRequest(const tagQvoModifyCycleConfParam& request);
    // The texts in this record are views that the caller guarantees only during the call, while
    // the request has to last until its result arrives. What is kept must therefore own its texts;
    // storing the record as it is would leave dangling views.
    static void KeepRequest(const UtModifySubCycleConf& request);
    static void KeepRequest(const UtCancelCycleConf& request);
    // Identifies the single conference by `subConfUuid`, whereas UtModifySubCycleConf uses
    // `subConfId`. Both are texts, so the compiler does not notice if one is passed for the other.
    static void KeepRequest(const UtCancelSubCycleConf& request);
    static void KeepRequest(const tagCONFCTRL_S_QUERY_USER_TOKEN_PARAM& request);
    static void KeepRequest(const tagCONFCTRL_S_LINK_JOIN_AUTH_PARAM& request);
    // Takes a view of the caller's array, which may go away after the call, so the attendees have
    // to be copied to be kept. One attendee still has to be passed as a span of length 1, since a
    // plain tagQvoAttendeeInfo matches none of the overloads.
    static void KeepRequest(std::span<const tagQvoAttendeeInfo> addedAttendees);

    // ---- Joining, leaving and reconnecting ----
    static int AddUtEventGetConfAuthInfo(int32_t result, const tagCONFCTRL_S_CONF_AUTHINFO& authInfo,
                                         int32_t serverType);
    // Takes just the outcome. The type, action, state and addresses of the join have to be stored
    // before this call, beginning with StartJoinConfTiming, because the event is sent at once and
    // cannot be completed later.
    static int AddUtEventJoinConf(int32_t result, UtText reason);
    /// Never called: no ping is made for a join that fails.
    static int AddUtEventJoinConfLocal(UtText confId, int32_t joinType, const UtPingResult& ping);
    // `joinType` is unsigned here but signed in StartJoinConfTiming. A negative value would be
    // converted without an error: -1 would arrive as 4294967295.
    static int AddUtEventJoinConfByCache(UtText confId, uint32_t joinType);
    static int AddUtEventNonceJoinConf(UtText confId, UtText nonce, int32_t clientType);
    // Fields of the record that a caller does not set keep their defaults, empty or 0. The event
    // cannot tell such a 0 from a state that really is 0, so fill in what is known.
    static int FinishUtEventJoinConfRemote(const UtJoinConfRemote& conf);
    static int FinishUtEventJoinConfTimeStatistics(UtText label, UtText confId);
    // Has no parameters, so anything the event says about the conference must come from stored
    // state. As it may run on any thread, that state has to be readable while the logic thread
    // changes it.
    static int FinishUtEventWaitingEnterConfTimeStatistics();  ///< any thread
    static int FinishUtEventSelfInMeetingResult(int32_t result,
                                                const tagCONFCTRL_S_PARTICIPANT_IN_CONF_RESULT* info);
    // `leaveMode`, `serverType` and `reason` are neighbouring integers, so a changed order
    // compiles and gives wrong statistics. The conference is passed in, which lets a caller name
    // the one being left whatever the current one is.
    static int AddUtEventLeaveConf(UtText confId, int32_t leaveMode, int32_t serverType, int32_t reason);
    static int AddUtEventPreLeave(UtText preLeaveConfId, int32_t leaveType);
    // Takes the result before the conference, unlike AddUtEventLeaveConf. `confId` and `reason`
    // are both texts, so check their order at the call.
    static int AddUtEventEndConfLocal(int32_t result, UtText confId, UtText reason, int32_t serverType);
    static int FinishUtEventEndConf(int32_t result);
    // The outcome is a flag here, not a result code. Passing a code of 0 for success would convert
    // to false and report a failure, so compare the code with 0 first.
    static int AddUtEventRejoinConfByReconnect(UtText confId, bool isSuccess, int32_t rejoinType,
                                               int32_t tryCount);
    static int AddUtEventRecallByNetworkChange(UtText confId, int32_t reconnectStatus, int32_t breakReason);
    static int FinishUtEventRejoinRtcConfFromLiveWebinar(int32_t result);
    static int AddUtEventLiveWebinarAudience(uint32_t isLiveWebinarAudience);
    static int AddUtEventBoardInvitedJoinConf(int32_t result, int32_t errorCode);
    static int AddUtEventParticipantNameEmptyError(UtText pid, int32_t clientType, UtText number,
                                                   int32_t state, UtText name);

    // ---- Joining without the management server, and anonymously ----
    static int AddUtEventStartOfflineJoin(UtText confId, int32_t joinType, bool hasUseOfflineJoin);
    static int AddUtEventOfflineJoinFailed(UtText confId, int32_t joinType, int32_t result);
    static int AddUtEventOfflineJoinQueryConfInfo(int32_t result, UtText confId);
    // `wss.token` arrives unmasked. It has to be masked before it is written to the body, and must
    // not reach a log or another event on the way. Keep this in mind when adding fields or passing
    // the whole record on.
    static int AddUtEventOfflineJoinRestartConfctlrWss(const UtOfflineJoinWss& wss);
    // `requestId` is the only parameter that links this outcome to its
    // AddUtEventOfflineJoinRestartConfctlrWss event, so pass the same text to both.
    static int AddUtEventOfflineJoinRestartConfctlrWssResult(UtText requestId, bool isSuccess);
    static int FinishUtEventOfflineJoinConfMgrHttpsDetect(uint32_t result);
    // The result is a text here, while the other two Finish functions for an offline join take
    // numbers.
    static int FinishUtEventOfflineJoinSignalProxyDetect(UtText result);
    static int FinishUtEventOfflineJoinQueryConfToken(int32_t result);
    // `addrs` holds several addresses in one text, with their number beside it. Build both from
    // the same list, or the event contradicts itself.
    static int AddUtEventGuaranteedIpAddresses(UtText addrs, int32_t addrNums, UtText resolveAddrs);
    static int AddUtEventAnonyAuthorizeConf(int32_t result, const UtAnonyAuthorizeConf& answer);
    static int AddUtEventAnonyGetConfInfo(int32_t result, const UtAnonyConfInfo& answer);
    // Takes the lengths of the two images, not their contents. The lengths and `pointY` have the
    // same type, so their order needs care.
    static int AddUtEventAnonyGetSlider(UtText confId, int32_t result, int32_t shadowImageLen,
                                        int32_t cutImageLen, int32_t pointY, UtText expire);
    static int AddUtEventAnonyCheckSlider(UtText confId, int32_t result, UtText expire);
    static int AddUtEventAnonySendSms(int32_t result, UtText confId);

    // ---- The network around a conference ----
    /// Reports the ping that is made after a conference could not be created.
    static int AddUtEventPingResult(const tagQvoCreateConfInfo& createInfo, const UtPingResult& ping);
    // Set `targetType` explicitly. Its default of 0 is neither a media relay (1) nor ADN (2), so a
    // record with only the addresses filled in does not say where the media went.
    static int AddUtEventSwitchMediaNet(const UtMediaNetSwitch& netSwitch);
    static int AddUtEventAdnResult(const UtAdnResult& adn);
    static int AddUtEventMrcDetectResult(bool isSuccess, UtText address);
    static int AddUtEventApplyRefreshNmxResult(int32_t result, UtText reason, uint32_t applyReasonCode);
    static int AddUtEventGetRtcSignature(UtText confId, int32_t serverType);
    /// The other parameters are only used with message type 0.
    static int AddUtEventNetworProxyError(uint32_t msgType, uint32_t requestType = 0, uint32_t linkType = 0,
                                          UtText url = {}, uint32_t errorCode = 0);
    // The numbers are ordered by part of the network: delay and discard of the outer part, then
    // delay and discard of the meeting part.
    static int AddUtEventWebsocketError(int32_t outerDelay, int32_t outerDiscard, int32_t meetingDelay,
                                        int32_t meetingDiscard);
    static int AddUtEventSwitchGlobalRegion(uint32_t mode);
    static int AddUtEventWinClientType(int32_t clientType);

    // ---- Creating, booking and changing conferences ----
    static int AddUtEventCreateConf(int32_t result, const tagQvoCreateConfInfo& createInfo, UtText confId,
                                    UtText serverType);
    static int AddUtEventCallFailedState(uint32_t errorCode, uint32_t confctrlState, uint32_t isP2P);
    static int AddUtEventBookConf(int32_t result, UtText confId, int32_t serverType, int32_t numOfAttendee,
                                  int32_t numOfEmailAttendee);
    static int FinishUtEventBookCycleConf(int32_t result, UtText confId);
    static int FinishUtEventModifyConf(int32_t result, int32_t serverType);
    static int FinishUtEventModifyCycleConf(int32_t result);
    static int FinishUtEventModifySubCycleConf(int32_t result);
    static int FinishUtEventCancelCycleConf(int32_t result);
    static int FinishUtEventCancelSubCycleConf(int32_t result);
    // `isTimed` decides whether this ends a timed event, despite the Add in its name. Pass true
    // only if StartUtEvent has run for it. `reason` and `isSuccess` are both int32_t, so swapping
    // them compiles.
    static int AddUtEventGetConfInfo(UtText confId, int32_t reason, int32_t isSuccess, int32_t serverType,
                                     bool isTimed);
    static int AddUtEventGetConfBigParam(UtText confId, int32_t result, int32_t isSuccess, UtText sbcAddress,
                                         UtText msAddress, int32_t firewallMode);
    static int AddUtEventSubscribeConfNotifys(int32_t subscribeCollection, bool isOpen);
    // One function serves two locks, and `lock` selects which one is reported. The timed event
    // begun with StartUtEvent has to be the one for the same lock, or start and end do not belong
    // together.
    static int FinishUtEventConfLock(UtLock lock, int32_t result, UtText confId, uint32_t lockState);
    static int FinishUtEventConfPause(int32_t result, UtText confId, uint32_t isPause);
    static int FinishUtEventStartProjectionResult(int32_t result);
    static int FinishUtEventSwitchProjectionToConfResult(int32_t result);
    static int AddUtEventConfInviteResult(UtText confId, int32_t hangUpType);
    /// A call of two people. `event`: 1 created, 2 ended, 3 accepted, 4 refused.
    static int AddUtEventNmxP2pConf(int32_t event, int32_t result, int32_t reason);
    static int AddUtEventSecondaryDialing(uint32_t errorCode);
    static int AddUtEventUploadPstnMissCallFail(const tagCONFCTRL_S_PSTN_MISS_CALL_INFO& call,
                                                int32_t result);
    static int AddUtEventQrPair(int32_t result, int32_t errorCode, UtText deviceName);
    /// Never called: a pairing ends by itself.
    static int AddUtEventQrCancelPair(int32_t code);

    // ---- Breakout conferences, votes, languages and the assistant ----
    static int AddUtEventCreateBreakoutConf(int32_t groupNumber, int32_t breakoutType, UtText defaultName);
    static int AddUtEventControlBreakoutConf(int32_t controlType);
    // Has no result parameter: it reports that the action was taken, not how it ended. The outcome
    // goes through FinishUtEventOperateBreakoutConfResult. Here just the name is passed, while
    // modifying and deleting identify the subconference by its id.
    static int AddUtEventAddBreakoutSubconf(UtText breakoutName);
    static int AddUtEventModifyBreakoutSubconf(UtText breakoutId, UtText breakoutName);
    static int AddUtEventDeleteBreakoutSubconf(UtText breakoutId);
    static int AddUtEventSetBreakoutConfBasicInfo(const tagCONFCTRL_S_BREAKOUT_SETTING_PARAM& setting,
                                                  UtText bye);
    /// Reports one event for each attendee.
    static int AddUtEventMoveAttendeeBeforeBreakoutConf(
        std::span<const tagCONFCTRL_S_ADJUST_BREAKOUT_ITEM> attendees);
    static int AddUtEventMoveAttendeeInBreakoutConf(const tagCONFCTRL_S_MOVE_BREAKOUT_PARAM& move);
    // The three flags are in the order camera, microphone, speaker, the same as in
    // AddUtEventReturnMainConf.
    static int AddUtEventJoinBreakoutConfById(UtText breakoutId, bool isCamOn, bool isMicOn, bool isSpkOn);
    static int AddUtEventReturnMainConf(UtText mainConfId, bool isCamOn, bool isMicOn, bool isSpkOn);
    // Shared by several breakout operations, so `operateName` is what tells their results apart.
    // It ends a timed event, so the operation has to be started with StartUtEvent.
    static int FinishUtEventOperateBreakoutConfResult(UtText operateName, int32_t result, UtText extraInfo);
    static int AddUtEventAskHelp(const UtAskHelp& help);
    static int AddUtEventAnswerHelp(int32_t answerHelpType, UtText askerBreakoutId);
    static int AddUtEventInitVote(int32_t result, const UtVote& vote, bool isExistVote, UtText h5Url);
    static int AddUtEventGetVoteNonce(int32_t result, const UtVote& vote, UtText nonce);
    /// `action` is "tts", "kvt" or "findMgr".
    static int AddUtEventAiInterpret(int32_t result, UtText action, const Json::Value& body);
    static int AddUtEventInterpreterConfirm(int32_t result);
    // The source language comes before the target language, and the result comes last. All three
    // are int32_t, so a wrong order compiles.
    static int AddUtEventOpenSubtitle(UtText confId, bool isOpen, int32_t srcLang, int32_t dstLang,
                                      int32_t result);
    static int AddUtEventOpenSummary(bool isOpenSummary, bool autoPublishSummary);
    static int AddUtEventAuditTask(const tagCONFCTRL_S_IMAGE_AUDIT_RESULT& audit);
    static int AddUtEventCorpTrustActionCount(UtText goalAppId);
    static int AddUtEventSetExtendFieldResult(int32_t result);

    // ---- What the host and the attendees do with each other ----
    static int AddUtEventAddAttendee(int32_t result, UtText confId);
    static int AddUtEventHangupAttendee(UtText confId, UtText attendeePid, int32_t result);
    // Takes `allow` before `result`, while AddUtEventAllowAttendeeRename takes `result` before
    // `allow`. With the wrong order, an allow of 1 that gave result 0 would be reported as a
    // refusal with result 1.
    static int AddUtEventAllowUmmute(UtText confId, int32_t allow, int32_t result);
    static int AddUtEventAllowAttendeeRename(int32_t result, int32_t allow, UtText confId);
    static int AddUtEventAllowAttendeeOpenCamera(int32_t errorCode, UtText confId, UtText pid,
                                                 uint32_t isAllow);
    static int AddUtEventAllowWaitingAttendeeEnter(int32_t result, UtText confId, int32_t isAllowAll,
                                                   int32_t isCurrentMeetingAllow);
    static int AddUtEventMoveToWaitingRoom(int32_t result, UtText confId);
    static int AddUtEventRemoveWaitingAttendee(int32_t result, UtText confId, int32_t isRemoveAll);
    static int AddUtEventOpenWaitingRoom(int32_t result, UtText confId, int32_t isOpen);
    static int AddUtEventSetCallInRestriction(int32_t result, UtText confId, int32_t restriction);
    static int AddUtEventConfInterruptSharePermission(int32_t result, UtText confId, uint32_t permission);
    // Identifies the attendee by the numeric `userId`, whereas AddUtEventHangupAttendee uses the
    // text `pid`. The two are not interchangeable.
    static int AddUtEventHandUpDown(UtText confId, int32_t userId, int32_t isHanding, int32_t result);
    static int AddUtEventChairmanRename(int32_t result, UtText confId, int32_t renameType);
    static int AddUtEventSelfRename(int32_t result, UtText confId, int32_t renameType);
    static int AddUtEventRetrieveChairman(int32_t result, UtText confId);
    static int AddUtEventRollcallAttendee(UtText confId, int32_t isRollCall, int32_t userId);
    static int AddUtEventBroadcastAttendee(UtText confId, int32_t isBroadcasting, int32_t result,
                                           int32_t userId);
    static int AddUtEventBroadcastAuxPic(UtText confId, int32_t isBroadcasting, int32_t result,
                                         int32_t userId);
    static int AddUtEventSwitchRole(int32_t result, UtText confId, int32_t destRole);
    // Has the same parameters as AddUtEventSwitchRole, so the choice of function is what records
    // that the chairman made the change.
    static int AddUtEventSwitchRoleByChairman(int32_t result, UtText confId, int32_t destRole);
    static int AddUtEventInviteOpenCamera(int32_t errorCode, UtText confId, UtText pid);
    static int AddUtEventRefuseOpenCamera(int32_t errorCode, UtText confId, UtText pid);
    static int AddUtEventRefuseOpenMic(int32_t errorCode, UtText confId, UtText pid);

    // ---- Permissions, and who may record ----
    static int AddUtEventRequestCommonPermission(int32_t permissionType, uint32_t errorCode);
    static int AddUtEventAnswerCommonPermissionRequest(int32_t permissionType, uint32_t errorCode);
    // `to` comes before `from` here and in AddUtEventRecvAnswerCommonPermissionRequest. The
    // recording functions below take `from` first. Copying a call from one group to the other
    // would reverse sender and receiver without an error.
    static int AddUtEventRecvCommonPermissionRequest(int32_t permissionType, uint32_t errorCode, UtText to,
                                                     UtText from);
    static int AddUtEventRecvAnswerCommonPermissionRequest(int32_t permissionType, uint32_t errorCode,
                                                           UtText to, UtText from);
    static int AddUtEventCommonPermissionGrantAttendee(int32_t permissionType, uint32_t errorCode, UtText pid,
                                                       uint32_t operation);
    static int AddUtEventSetCommonPermissionMode(int32_t permissionType, uint32_t errorCode, int32_t scope);
    // `type` is 1 for the action itself, and 2 for its result.
    static int AddUtEventRequestLocalRecordPermission(int32_t result, int32_t type, UtText from, UtText to);
    // Reporting both phases takes two calls: type 1 when the action happens, and type 2 once its
    // result is known. For a successful result that second call starts with (0, 2); swapped, it
    // would report result 2 with a type that does not exist.
    static int AddUtEventRequestStartCloudRecord(int32_t result, int32_t type, UtText from, UtText to);
    static int AddUtEventAnswerLocalRecordPermissionRequest(int32_t result, int32_t type, UtText from,
                                                            UtText to);
    static int AddUtEventAnswerStartCloudRecordRequest(int32_t result, int32_t type, UtText from, UtText to);
    static int AddUtEventRecvLocalRecordPermissionRequest(int32_t result, int32_t type, UtText from,
                                                          UtText to);
    static int AddUtEventRecvStartCloudRecordRequest(int32_t result, int32_t type, UtText from, UtText to);
    static int AddUtEventRecvAnswerLocalRecordPermissionRequest(int32_t result, int32_t type, UtText from,
                                                                UtText to);
    static int AddUtEventRecvAnswerStartCloudRecordRequest(int32_t result, int32_t type, UtText from,
                                                           UtText to);
    static int AddUtEventRecordRequestInteract(int32_t result, int32_t type, UtText event);
    // `result` and `errorCode` are separate values at opposite ends of the parameter list, so pass
    // both.
    static int AddUtEventRecordGrantAttendee(int32_t result, UtText confId, int32_t serverType,
                                             UtText attendeeNumber, int32_t type, int32_t errorCode);
    static int AddUtEventSetRecordMode(int32_t result, UtText confId, int32_t serverType, int32_t type,
                                       int32_t errorCode);
    static int AddUtEventCloudRecord(int32_t result, UtText confId, int32_t serverType, int32_t type,
                                     int32_t errorCode);
    static int AddUtEventCloudLive(int32_t result, UtText confId, int32_t serverType, int32_t type,
                                   int32_t errorCode, int32_t operateType);

    // ---- Muting, the audience and the conference's settings ----
    /// Ends the timed event `indexName`. If that is empty, reports an event without a time.
    static int AddUtEventMuteAttendee(UtText indexName, int32_t result, const UtMute& mute);
    // Takes no index name, unlike AddUtEventMuteAttendee, so it suits just the one timed event it
    // is written for. `mute.microphones` is a reference: it has to be bound when the record is
    // created, and the device list must live until the call returns.
    static int FinishUtEventMuteAttendee(int32_t result, const UtMute& mute);
    static int AddUtEventMuteSelf(int32_t result, const UtMute& mute);
    // `target` selects between muting the conference and muting the chat. `isMute` comes before
    // `result`, and `isTimed` may be true only after a matching StartUtEvent.
    static int AddUtEventMuteConf(UtMuteTarget target, UtText confId, int32_t isMute, int32_t result,
                                  UtText reason, bool isTimed);
    static int FinishUtEventAllowAudienceJoin(int32_t result, UtText confId, uint32_t isAllow);
    static int FinishUtEventAllowAudienceSpeak(int32_t result, UtText confId, uint32_t isAllow);
    static int FinishUtEventSetAudienceVideoLayout(int32_t result, UtText confId, uint32_t viewMode);
    static int AddUtEventConfBroadcastMultiPic(UtText confId, int32_t picNum, int32_t picMode,
                                               int32_t activeIndex);
    static int AddUtEventServerMultipicState(uint32_t state, UtText pid);
    // The new mode comes before the previous one. AddUtEventImTypeChange has the opposite order,
    // old before new, so a change from 1 to 2 is passed as (2, 1) here and as (1, 2) there.
    static int AddUtEventConfModeTypeChange(UtText confId, int32_t modeType, int32_t preModeType,
                                            UtText watchInfo, int32_t isLocked);
    /// Reports nothing if the types are equal.
    static int AddUtEventImTypeChange(int32_t oldType, int32_t newType, UtText notifyName);
    static int AddUtEventSetCustomInfo(int32_t result);
    static int AddUtEventSetForbiddenScreenShots(int32_t setValue, int32_t result);
    /// `waterMarkType` is 0 for the watermark, 1 for the data guard of sound, and 2 for that of video.
    static int AddUtEventSetWaterMark(int32_t setValue, int32_t result, int32_t waterMarkType);
    static int AddUtEventSetDevicePermission(UtText confId, UtText pid, int32_t permission, int32_t role,
                                             int32_t isCall);
    static int AddUtEventSetLanguageChannel(int32_t result, int32_t channelType);
    static int AddUtEventForbiddenMobileViewShare(UtText confId);

    // ---- Devices: 0 microphones, 1 speakers, 2 cameras ----
    static int AddUtEventOpenCamera(int32_t errorCode, int32_t deviceCount, const DeviceBaseInfo& camera,
                                    uint32_t isOpen);
    // Has the same signature as AddUtEventOpenCamera, so a camera's DeviceBaseInfo would be
    // accepted here too. `deviceCount` is the second argument, after the error code.
    static int AddUtEventOpenSpeaker(int32_t errorCode, int32_t deviceCount, const DeviceBaseInfo& speaker,
                                     uint32_t isOpen);
    /// ";" separates the names. `soundDeviceType` is only used for microphones and speakers.
    static int AddUtEventCameraDeviceChange(int32_t deviceType, int32_t deviceCount, UtText deviceNames,
                                            UtText currDevName, int32_t soundDeviceType);
    static int AddUtEventCameraStart(uint32_t errorCode);
    // `deviceType` follows the numbering of this section, so 2 means that a camera could not be
    // set.
    static int AddUtEventMediaSetDeviceFailed(int32_t deviceType, uint32_t deviceIndex, int32_t errorCode);
    static int AddUtEventEnableLocalAudio(int32_t audioIOType, uint32_t enable);
    // `deviceType` is a text here, not one of the numbers 0 to 2.
    static int AddUtEventSysAudioDeviceState(UtText deviceType, uint32_t isMute);
    static int AddUtEventDeviceExtensionInfo(UtText confId, UtText accessPointBSSID);

    // ---- The camera's picture, displays and effects ----
    static int AddUtEventMirrorOrRotationParam(UtText type, uint32_t mirrorType, uint32_t rotationIndex);
    static int AddUtEventDisplayInfo(const tagQvoDisplayInfo& display);
    static int AddUtEventFoldState(int32_t foldState);
    // Expects the server type as a text. A caller that has the number can convert it with
    // GetConfServerTypeStr.
    static int AddUtEventPreviewParam(UtText confId, UtText confServerType, bool previewIsOpen);
    /// Never called: the library does not observe that frame.
    static int AddUtEventVideoBigwinFirstFrame(UtText confId, UtText recordConfId);
    static int AddUtEventMediaSetSuperResolution(uint32_t enabled, uint32_t mediaType, int32_t serverType);
    static int AddUtEventSetSuperResolutionModelPath(UtText modelPath);
    static int AddUtEventPluginInfo(UtText confId, int32_t serverType, const UtPluginInfo& plugin);
    // Takes no arguments, so the time it reports has to come from state that was stored while the
    // plugin was in use.
    static int AddUtEventPluginInfoUsingTime();
    static int AddUtEventCloudVrbkTypeResult(int32_t type, UtText confId, UtText pid);
    /// `type` is 0 for the virtual background, 1 for noise reduction by AI, and 2 for PNR.
    static int AddUtEventMediaCapControlResult(const tagQvoMediaCapControlResult& result, int32_t type);

    // ---- Sound ----
    static int AddUtEventConfigVqeParam(UtText param, int32_t source);
    static int AddUtEventOriginalVoiceParam(UtText confId, bool enableOriginalVoice, bool enableHiFiMusicMode,
                                            bool enableAec);
    // The values form two pairs, each with the nominal rate first and the real one second: the
    // device's samples, then the codec's.
    static int AddUtEventAudioSampleRate(int32_t sample, int32_t realSample, int32_t codecSample,
                                         int32_t realCodecSample);
    static int AddUtEventReInitJb(uint32_t mediaType, int32_t reason, uint32_t ssrc);
    // `level` has 16 bits, so a larger number is cut off when it is passed: 65536 would arrive as
    // 0.
    static int AddUtEventCpuAutoControlResult(int32_t operateResult, uint16_t level, uint32_t height);
    static int AddUtEventEchoNotifyUi(UtText pid, uint32_t isSelf);
    static int AddUtEventSetAutoMute(int32_t terminalType, bool mute);
    static int AddUtEventAudioRecordStatus(uint32_t status);
    static int AddUtEventIvrPlay(UtText playId);
    static int AddUtEventStartRingPlayNoFile(UtText playId);

    // ---- Streams, quality and the computer ----
    static void SetPerformanceIndicatorInfo(const tagGlobalPerformanceIndicatorInfo& info);
    /// Reports when the processor has been slowed down for some time, and when it has recovered.
    static int AddUtEventPerformanceIndicator(const sorvik::nmx::tagGlobalSysInfo& sample);
    // The address records each have their own port, proxy flag and result, while the seconds and
    // `availabilityDetect` apply to the whole detection.
    static int AddUtEventNmxNoStream(uint32_t noStreamSeconds, std::span<const UtProbedAddress> addresses,
                                     uint32_t availabilityDetect);
    // Leave a field of `detail` at -1 if nothing was measured. Writing 0 instead would claim a
    // measurement without any delay or loss.
    static int AddUtEventConfNoStreamNew(const UtNoStreamDetail& detail,
                                         std::span<const std::string> mediaAddrs);
    /// Never called: pings are made when a conference connects or cannot be created.
    static int AddUtEventPingStatistics(UtText eventName, const UtPingStatistics& statistics);
    static int AddUtEventConfHowl(UtText confId, int32_t isMute, UtText reason);
    // Each kind of media has packet loss, delay and jitter for sending and receiving, so a call
    // carries 3 x 2 x 3 = 18 numbers besides the level. They default to 0, not -1, so a stream
    // that does not exist looks like one without loss.
    static int AddUtEventLocalNetworkSignalLevel(int32_t level, const UtMediaStats& audio,
                                                 const UtMediaStats& video, const UtMediaStats& share);
    static int AddUtEventReportPoorNetwordQuality(UtText direction, const CmsQualityReport& quality);
    static int AddUtEventAppBroadcastPoorNetwork(UtText confId, UtText operType);
    /// `send` and `recv` may be null.
    static int AddUtEventAudioQuality(UtText confId, int32_t sendQuality, int32_t recvQuality,
                                      const UtStreamStats* send, const UtStreamStats* recv);
    static int AddUtEventAdjustAppMaxRecvBw(UtText adjust, int32_t bandwidth);
    // `tmmbr` has 32 bits, but the current bit rates have 16. Assigning 70000 to one of those
    // would wrap to 4464, so the values have to be in the unit that the engine uses.
    static int AddUtEventTmmbrInfoTrack(const UtTmmbrInfo& info);
    static int AddUtEventSendKeyFrameRequst(uint32_t mediaType, uint32_t reason, uint32_t count,
                                            uint32_t ssrc);
    static int AddUtEventRecvKeyFrame(UtText confId, uint32_t userId, UtText pid, bool isAux, uint32_t width);
    // Ends a timed event, while AddUtEventRecvKeyFrame reports a key frame without a time. It
    // needs a StartUtEvent from when the wait began.
    static int FinishUtEventRecvKeyFrame(UtText confId, uint32_t userId, UtText pid);
    /// Reports one event for each video or share.
    static int AddUtEventWatchAux(UtText confId, std::span<const SvcBindDecoderInfo> watches);
    // A UtWatch owns its `pid`, unlike records made of UtText, so a list of them can outlive the
    // source of the texts. `checkResult` is one value for the whole list.
    static int AddUtEventWatchAttendee(UtText confId, std::span<const UtWatch> watches, int32_t checkResult);

    // ---- Sharing and the data conference ----
    static int AddUtEventDataShare(const UtDataShare& share);
    static int AddUtEventDataconfShareInitFail(uint32_t moduleType, uint32_t errCode);
    static int AddUtEventDataconfStartShareFail(uint32_t errCode);
    static int AddUtEventDataShareReconnect(UtText confId, bool isInDataConf, uint32_t state,
                                            int32_t portType);
    static int AddUtEventIsShareAudio(bool isShareAudio);
    // A `reason` of 0 means joined. With `isTimed` set, StartUtEvent must have run before, and the
    // addresses and firewall mode are used as well. Without it those three have no effect.
    static int AddUtEventJoinDataConf(const UtJoinDataConf& join);
    static int AddUtEventJoinDataConfCtrlConnectStatus(const UtDataConfConnection& connection);
    static int AddUtEventJoinDataConfMspConnected(UtText confId);
    static int AddUtEventStartRecvAuxDataShare(UtText confId, const UtReceivedShare& share,
                                               int32_t shareType);
    // Has no `confId`, unlike the function for a data share, so the conference can come only from
    // stored state. Call it while that state still describes the conference.
    static int AddUtEventStartRecvAuxWbShare(const UtReceivedShare& share, int32_t shareType);
    // Takes the same record as the two start functions. Passing the same `userId` and `pid` lets
    // the start and the end of a share be matched.
    static int AddUtEventStopRecvDataShare(UtText confId, const UtReceivedShare& share, int32_t shareType);
    static int AddUtEventRecvShareTimeout(UtText confId, bool inDataConf, UtText sharerPid, UtText localIp);
    static int AddUtEventRemoteControl(int32_t controlType, UtText confId);
    static int AddUtEventRequestAnnotation(UtText confId, int32_t result, int32_t type, UtText from,
                                           UtText to);
    static int AddUtEventSetAnnotationPermission(const UtAnnotationPermission& permission);
    static int AddUtEventShareCaptureFallback();
    static int AddUtEventSharemodeChange(UtText confId, UtText pid, int32_t shareMode);
    static int AddUtEventPrepareDataShare(const tagQvoPrepareDataShareInfo& info);

    // ---- Local recording ----
    static int AddUtEventLocalRecord(const UtLocalRecord& record);
    // `fileSizeArray` is one text with the sizes of several files, so the caller has to format the
    // list.
    static int AddUtEventLocalRecordFileControl(UtText confId, int32_t serverType, int32_t type,
                                                UtText fileSizeArray, bool fileExist);
    static int AddUtEventLocalRecordFirstAudioFrameHandleTime(int32_t result, bool isFfmpegPolicy,
                                                              UtText confId, int32_t serverType, int32_t type,
                                                              UtText handleTime);
    // The caller supplies the complete JSON body. It is a std::string, so the rule that null
    // counts as empty does not apply: a null char pointer must not be passed here.
    static int AddUtEventLocalRecordLayoutInfo(const std::string& body);  ///< JSON
    static int AddUtEventLocalRecordLayoutMode(uint32_t mode);
    // The fields follow FFmpeg's own calls, such as swr_init and avformat_write_header. A step
    // that was not run stays at 0, the same as one that took less than a millisecond.
    static int AddUtEventFfmpegInitTime(const UtFfmpegInitTime& time);
    static int AddUtEventLocalRecordTransCode(const UtLocalRecordTransCode& info);
    static int AddUtEventSpecialCharstrInMakedirFail(UtText specialChar);

    // ---- The functions that UtSend (telemetry/UtSend.h) uses to send events ----
    static int AddUtEvent(UtText eventName, int32_t result, UtText confId, const std::string& body);
    // Ends the event that StartUtEvent began under `indexName`, and reports it as `eventName`.
    // These are two different texts, so swapping them compiles but would no longer match the
    // start.
    static int FinishUtEvent(UtText indexName, UtText eventName, int32_t result, UtText confId,
                             const std::string& body);
    static void UploadUtData();
    // PerformanceIndicatorCfgChanged has the form of a callback: an id, an untyped pointer and a
    // size. It may run on any thread, so it has to check id and size before reading the value, and
    // protect what it stores for the logic thread.
    static void InitCfgNotifyCallback();
    /// Any thread.
    static void PerformanceIndicatorCfgChanged(uint32_t id, const void* value, uint32_t size);

    /// Adds "confId", "subConfId" and "breakoutId" if the user is in a conference.
    static void AddConfIdAndBreakoutIdForParam(UtText eventName, Json::Value& body);
    // For bodies that are already text. `body` stays unchanged, so the caller has to send the
    // returned string; AddConfIdAndBreakoutIdForParam changes its JSON value in place instead.
    static std::string AddConfIdAndBreakoutIdForString(UtText eventName, const std::string& body);
    /// Adds the attendees' accounts, unless that makes the body too long to be sent.
    static void AddAttendeeAccountsForParam(const tagQvoAttendeeInfo* attendees, uint32_t count,
                                            Json::Value& body);
    // Returns a plain pointer, which a UtText parameter takes without copying, so the text must
    // stay valid until the event has been sent.
    static const char* GetConfServerTypeStr(int32_t serverType);
    static const char* GetCurrentConfServerTypeStr();
    // Describes the conference of the join, while GetCurrentConfServerTypeStr describes the
    // current one. Choose by what the event is about.
    static const char* GetJoinConfServerTypeStr();
    // A result of 0 can also mean that no join is running, so it is no proof of a very fast join.
    static double GetJoinConfElapsedTime();        ///< milliseconds; 0 without a join
    // Here -1 marks the missing value, as 0 could be a real time. Check for it before using the
    // number in a calculation.
    static double GetConfInfoNotifyElapsedTime();  ///< milliseconds since the join began; -1 if the
                                                   ///< application has not heard of the conference yet
    /// Whether the list differs from the one of the last call for this type of device.
    static bool CheckDeviceChange(int32_t deviceType, UtText deviceList);
};

/// A phone or a tablet, whose microphones and speakers have no names.
bool IsMobilePlatform();
