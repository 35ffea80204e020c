#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "msgcenter/MsgTable.h"
#include "oko_commonlib/person_ids.h"
#include "qvo/result_codes.h"
#include "qvo/sdk/breakout.h"
#include "util/Secret.h"

struct tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM;
struct tagQvoQueryRegionControlExParam;
struct tagQvoQueryRegionControlParam;
struct tagQvoRecordWhenEndInfo;
struct tagQvoVoicePrompts;
struct ConfInfoRecord;
class IConference;

/// The requests to conference control in a conference, their results, and what conference control reports by
/// itself. A request returns 0 when it has been sent, or a result code. The server decides which participant
/// may do what. The outcome comes as an event, which changes the state and is reported to the application.
/// Participants are named by their userId. Logic thread only.
class ConfCtrlManager {
public:
    explicit ConfCtrlManager(IConference& conf);

    /// Handles no more events, so that the manager of the next conference gets them.
    void Close() {
        m_messages.Close();
        GiveUpPreLeave();
    }
    /// Called after Close, while the user rejoins or is in the waiting room. The application still hears the
    /// results of its requests.
    void HandleResultsOnly();

    // ---- Microphones, cameras, names and hands ----
    tagSDKERR MuteAttendee(uint32_t userId, uint32_t isMute);
    tagSDKERR MuteConf(uint32_t allowUnmute);
    tagSDKERR UnmuteConf();
    tagSDKERR EnableAttendeeUnmute(uint32_t isAllow);
    tagSDKERR SetMusicMode(uint32_t enable);
    void SetAllowAttendeeOpenCamera(uint32_t isAllow);  ///< for the usage event; the caller sends the request
    tagSDKERR AttendeeRename(const std::string& newName, uint32_t renameType);  ///< renames the user
    tagSDKERR ChairManRename(uint32_t userId, const std::string& newName, uint32_t renameType);
    tagSDKERR AllowAttendeeRename(uint32_t isAllow);
    tagSDKERR AttendeeHandsupSelf(uint32_t userId);  ///< raises the hand
    tagSDKERR AttendeeHandsup(uint32_t userId);      ///< lowers it
    /// With disableMutePrompt = 1 no voice prompt is played when the microphone is muted or opened. Holds for
    /// all conferences.
    static tagSDKERR DisableVoicePrompts(const tagQvoVoicePrompts& prompts);

    // ---- Participants, and which of them everybody sees ----
    tagSDKERR HangupAttendee(uint32_t userId);
    tagSDKERR CallAttendee(uint32_t userId);  ///< never called: the server calls by itself
    tagSDKERR BroadcastAttendee(uint32_t userId);
    tagSDKERR CancelBroadcastAttendee(uint32_t userId);
    tagSDKERR BroadcastAuxPic(uint32_t userId);
    tagSDKERR CancelBroadcastAuxPic(uint32_t userId);
    tagSDKERR AllowAudienceSpeak(uint32_t userId, uint32_t isAllow);
    tagSDKERR AllowAudienceJoin(uint32_t isAllow);
    tagSDKERR SetAudienceVideoLayout(uint32_t viewMode);
    tagSDKERR OpenWaitingRoom(uint32_t isOpen);
    /// Lets one participant in from the waiting room, or all of them.
    tagSDKERR AllowWaitingAttendeeEnter(uint32_t userId, uint32_t isAllowAll, uint32_t isCurrentMeetingAllow);
    tagSDKERR MoveToWaitingRoom(uint32_t userId);
    tagSDKERR SetCallInRestriction(uint32_t restriction);

    // ---- Roles ----
    tagSDKERR RequestChairmanRight(const SecretText& chairmanPwd);
    tagSDKERR ReleaseChairmanRight();
    tagSDKERR RetrieveChairmanRight();
    tagSDKERR TransferChairmanRight(uint32_t userId);
    tagSDKERR SetCoHostRight(uint32_t userId, uint32_t isSet);
    /// While the conference is paused, this returns 0, and the refusal is reported as the request's result.
    tagSDKERR SwitchRoleByChairman(uint32_t userId, uint32_t confRole);

    // ---- Sharing and assistance ----
    tagSDKERR InviteShare(uint32_t userId, uint32_t isShare);
    tagSDKERR AnswerShare(uint32_t isAccept, uint32_t rejectReason);
    tagSDKERR ModifyInterruptSharePermission(uint32_t permission);
    tagSDKERR RequestAnnotation(uint32_t userId);
    tagSDKERR SwitchProjectionToConf();
    tagSDKERR StartArAssist(uint32_t arAssistType);

    // ---- Breakout conferences. A null record is refused ----
    tagSDKERR CreateBreakoutConf(const QVOSDK::tagCreateBreakoutConfParam* param);
    tagSDKERR SetBreakoutConfBasicSetting(const QVOSDK::tagBreakoutConfBasicSetting* setting);
    tagSDKERR ControlBreakoutConf(QVOSDK::ControlBreakoutType type);
    tagSDKERR AddBreakoutSubConf(const QVOSDK::tagAddBreakoutSubConfParam* param);
    tagSDKERR ModifyBreakoutSubConf(const QVOSDK::tagModifyBreakoutSubConfParam* param);
    tagSDKERR DeleteBreakoutSubConf(const QVOSDK::tagDeleteBreakoutSubConfParam* param);
    tagSDKERR MoveAttendeeBeforeBreakoutConf(const QVOSDK::tagMoveBeforeBreakoutConfAttendeeList* list);
    tagSDKERR MoveAttendeeInBreakoutConf(const QVOSDK::tagMoveBreakoutConfAttendeeInfo* info);
    tagSDKERR AskHelp(const QVOSDK::tagAskHelpParam* param);
    tagSDKERR AnswerHelp(const QVOSDK::tagAnswerHelpParam* param);
    /// Asks the server to let the user out of this conference, before the user joins another one of the same
    /// breakout.
    tagSDKERR PreLeaveConf(const tagCONFCTRL_S_PRE_LEAVE_CONF_PARAM& param);
    bool IsPreLeavePending() const { return m_preLeaveTimer.IsRunning(); }
    void GiveUpPreLeave();  ///< the user leaves in another way, or rejoins after a break

    // ---- Recording and live streaming ----
    tagSDKERR OperateCloudRecord(uint32_t operateType, uint32_t isOpenSummary);  ///< 0 start, 1 stop, 2 start
    tagSDKERR OperateCloudLive(uint32_t cloudLiveType);                          ///< 1 start
    tagSDKERR StartAiConfRecord();
    tagSDKERR SetAiConfRecord();  ///< stops the recording
    tagSDKERR GrantAttendeeRecord(uint32_t userId);
    tagSDKERR UnGrantAttendeeRecord(uint32_t userId);
    // The state of the cloud recording and of the live stream, as the server reports it with each attendee
    // list.
    void UpdateRecordInfo(uint32_t isRecord, uint32_t recordType, uint32_t haveRecord, uint32_t recordStatus);
    void UpdateLiveInfo(uint32_t liveStatus, uint32_t recordType);

    // ---- Settings and queries ----
    tagSDKERR SetChatPermission(uint32_t permission);
    tagSDKERR OpenSubtitle(uint32_t isOpen);
    tagSDKERR SubscribeConfNotifys(uint32_t subscribeCollection, uint32_t isOpen);
    tagSDKERR QueryRegionControl(const tagQvoQueryRegionControlParam& param);
    tagSDKERR QueryRegionControlEx(const tagQvoQueryRegionControlExParam& param);

    /// What the application is told about the cloud recording at the end of the conference. Nothing if there
    /// is none.
    std::optional<tagQvoRecordWhenEndInfo> GetCloudRecording() const;

    /// Hands an event to its handler, or ignores it.
    void Dispatch(const OkoMsgData& msg) { m_messages.Dispatch(msg); }

private:
    struct Person;

    static std::span<const MsgRow<ConfCtrlManager>> Messages();
    static std::vector<MsgRow<ConfCtrlManager>> PlainResults();
    void HandleResult(const OkoMsgData& msg);
    void HandleAsynAddAttendeeResult(const OkoMsgData& msg);
    void HandleCallAttendeeResult(const OkoMsgData& msg);
    void HandleMuteAttendeeResult(const OkoMsgData& msg);
    void HandleAllowWaitingAttendeeEnterResult(const OkoMsgData& msg);
    void HandleSetCohostResult(const OkoMsgData& msg);
    void HandleSwitchRoleByChairmanResult(const OkoMsgData& msg);
    void HandleGrantAttendeeRecordResult(const OkoMsgData& msg);
    void HandleAllowAttendeeOpenCameraResult(const OkoMsgData& msg);
    void HandleOperateRecordResult(const OkoMsgData& msg);
    void HandleOpenSubtitleResult(const OkoMsgData& msg);
    void HandleInterpreterConfirmResult(const OkoMsgData& msg);
    void HandleControlBCResult(const OkoMsgData& msg);
    void HandleBCAskHelpResult(const OkoMsgData& msg);
    void HandleBCAnswerHelpResult(const OkoMsgData& msg);
    void HandleBCMoveAttendeeResult(const OkoMsgData& msg);
    void HandlePreLeaveConfResult(const OkoMsgData& msg);
    void HandlePreLeaveLost();
    void SubscribeMembers();
    void HandleQueryRegionControlResult(const OkoMsgData& msg);
    void HandleInviteShareResult(const OkoMsgData& msg);
    void HandleAnswerShareResult(const OkoMsgData& msg);
    void HandleMuteAttendee(const OkoMsgData& msg);
    bool IsUnmutingAll();
    void HandleMuteAllNotify(const OkoMsgData& msg);
    void HandleRefuseOpenMic(const OkoMsgData& msg);
    void HandleInviteOpenCameraNotify(const OkoMsgData& msg);
    void HandleRefuseOpenCamera(const OkoMsgData& msg);
    void HandleSwitchRole(const OkoMsgData& msg);
    void HandleJoinLanChannelNotify(const OkoMsgData& msg);
    void HandleBCMoveAttendeeNotify(const OkoMsgData& msg);
    void HandleAskHelpNotify(const OkoMsgData& msg);
    void HandleAnswerHelpNotify(const OkoMsgData& msg);
    void HandleStopBreakoutConfNotify(const OkoMsgData& msg);
    void HandleIvrPlayNotify(const OkoMsgData& msg);
    void HandleWaitingStateResetNotify(const OkoMsgData& msg);
    void HandleConfMngStateNotify(const OkoMsgData& msg);
    void HandleIntelligentAssistantStateNotify(const OkoMsgData& msg);
    void HandleSensitiveWordUpdate(const OkoMsgData& msg);

    ConfInfoRecord& Detail() const;
    bool IsOfThisConf(const OkoMsgData& msg) const;
    static ParticipantId FindPid(const Person& person);
    template <class... Params, class... Args>
    tagSDKERR AskAbout(const Person& person, int (*request)(uint32_t, const char*, Params...), Args... args);

    IConference& m_conf;
    uint32_t m_allowOpenCamera = 0;
    // How many answers are still due, if a VRQ server records.
    uint32_t m_recordAnswersDue = 0;
    // Run time at which the user asked to unmute all participants. That opens the user's microphone as well.
    uint64_t m_unmuteAllAskedAt = 0;
    LogicTimer m_preLeaveTimer;  // runs while PreLeaveConf waits for its answer
    Again m_membersAgain{"ConfCtrlManager::SubscribeMembers", [this] { SubscribeMembers(); }};
    MsgTable<ConfCtrlManager> m_messages;
};
