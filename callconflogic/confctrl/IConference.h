#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "qvo/result_codes.h"
#include "qvo/sdk/meeting_info.h"

enum RecordStopReason : uint32_t;
struct ConfInfoRecord;
struct OkoMsgData;
struct tagCONFCTRL_S_DATACONF_PARAMS;
class ConfCtrlManager;
class ConfMemberManager;
class ConfSpeakers;
class IConfPolicy;
class NMXConferenceImpl;
class NMXConfMediaManager;
class RTCConferenceImpl;
class RTCConfMediaManager;

/// The conference that the user is in: its information record, the managers for control, members and media,
/// and what can be done with it as a whole. The conference factory owns it. Logic thread only.
class IConference {
public:
    virtual ~IConference() = default;

    /// Handles no more events, and clears the lists that other objects read. The owner calls this before it
    /// gives the object up. It then frees the object with Retire, because one of its methods may be running.
    virtual void Close() = 0;

    // ---- The parts of the conference ----
    virtual NMXConferenceImpl* GetNMXConference() { return nullptr; }  ///< null on the other engine
    virtual RTCConferenceImpl* GetRTCConference() { return nullptr; }
    virtual ConfInfoRecord& GetConfDetail() = 0;
    virtual ConfMemberManager* GetConfMemMgr() = 0;
    virtual ConfSpeakers& GetConfSpeakers() = 0;
    virtual ConfCtrlManager* GetConfCtrlMgr() = 0;
    virtual NMXConfMediaManager* GetNMXConfMediaMgr() { return nullptr; }
    virtual RTCConfMediaManager* GetRTCConfMediaMgr() { return nullptr; }
    virtual IConfPolicy* GetConfPolicy() = 0;  ///< null if the client can receive nothing
    /// Whether an event of conference control may be about this conference.
    bool IsAboutThisConf(const OkoMsgData& event);

    // ---- Leaving, ending, pausing ----
    /// With QVO_LEAVE_CONF_TO_REJOIN the user rejoins at once, and the devices stay as they are. `result` is
    /// for the usage event.
    virtual tagSDKERR LeaveConfEx(uint32_t leaveMode, uint32_t result) = 0;
    virtual tagSDKERR EndConf(uint32_t endType) = 0;
    virtual tagSDKERR PauseConf(uint32_t isPause) = 0;
    virtual void OnConfPauseStateChange(uint32_t isPaused) = 0;
    virtual void ClearConfData() = 0;  ///< ends media and lists, while conference control stays
    virtual tagSDKERR ResetAfterLeave(uint32_t leaveMode) = 0;
    /// Called when a user who watched the live stream joins the media room. The lists that come now belong to
    /// another connection.
    virtual void ForgetLists() = 0;

    // ---- Answers of conference control that the factory and the share policies pass on ----
    virtual void HandleReportJoinConfResult(const OkoMsgData& msg) = 0;
    /// The servers were too busy to register the user. Reports the join again after a pause. Returns false if
    /// this has gone on for long enough.
    virtual bool ReportJoinLater() = 0;
    virtual void HandleReportDeviceIndNotify(const OkoMsgData& msg) = 0;
    /// `netSwitchType` is the network after a switch of media networks, else 0. The chosen server is written
    /// into `bigParam`.
    virtual void HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* bigParam,
                                      uint32_t netSwitchType) = 0;
    /// Sets whether the user's hand is raised as soon as the join is through. Returns the earlier value.
    virtual bool SetJoinResultFlag(bool /*isWanted*/) { return false; }
    /// Whether the user is leaving the live stream for the media room in order to raise a hand.
    virtual bool IsRejoiningToRaiseHand() const { return false; }

    // ---- Local recording ----
    virtual void StartLocalRecord() = 0;
    virtual void StopLocalRecord(RecordStopReason reason) = 0;
    virtual void PauseLocalRecord() = 0;
    virtual void ResumeLocalRecord() = 0;
    virtual tagSDKERR ReportLocalRecordStatus() = 0;
    virtual void DestroyLocalRecordForLeave() = 0;

    // ---- The user's role: 0 full participant, 2 audience ----
    virtual void SwitchRoleStart(int32_t destRole) = 0;
    /// The lists show the user in the new role. The event that begins the change may have been lost.
    virtual void SwitchRoleEnd(int32_t destRole) = 0;
    virtual bool IsSwitchingRole() const = 0;
    /// The user's role in a media room that is joined now; 2 only receives. The lists may not show it yet.
    virtual uint32_t RoleInRoom() const = 0;
    virtual tagSDKERR RtcSetUserRole(uint32_t role) = 0;
    virtual void RtcSetUserRoleInRoom(const std::string& /*roomId*/, uint32_t /*role*/) {}
    /// Called when the user may speak. A user who has only watched the live stream needs a media room for
    /// that, and rejoins.
    void LeaveLiveStream();
    virtual tagSDKERR ChangeSelfName(const std::string& name) = 0;

    /// Also ends a share that has not begun, or that is kept until the connection is restored.
    static void StopOwnShares();

    // ---- Rooms of interpreted languages ----
    virtual void LeaveAllInterpretRoom() {}
    /// Leaves the room that the user listens in, unless it is also the room that the user speaks into, or the
    /// silent room.
    virtual void LeaveStaleListenRoom() {}
    virtual void RtcSetEnableOriginalChannel(uint32_t /*isInclude*/, uint32_t /*subType*/) {}

    // ---- Media ----
    virtual void RegisterRawDataCallback() = 0;
    virtual void SetCpuDetectEnable(uint32_t isEnabled) = 0;
};

/// Makes a conference on the engine of its server type, 1 (NMX) or 5 (RTC). It handles the events of
/// conference control at once, so the conference before it has to be closed first.
std::unique_ptr<IConference> MakeConference(bool isVideo, QVOSDK::tagConfServerType confServerType);

/// Keeps a conference that was closed because its connection has broken, or because the user is in the
/// waiting room. It still reports the results of its requests, until there is another conference or null is
/// passed here.
void KeepForAnswers(std::unique_ptr<IConference> lost);

/// The conference that the user is in, or null. Call this again after anything that may end the conference.
/// Logic thread only.
IConference* CurrentConference();
/// Called by the conference factory, which owns the conference. CurrentConf() is its record.
void SetCurrentConference(IConference* conf);
