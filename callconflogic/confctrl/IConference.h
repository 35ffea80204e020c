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

    /// Ends everything that others can see of this object. Whoever drops it calls this first, and frees it
    /// with Retire: one of its own methods may be running.
    virtual void Close() = 0;

    // ---- What belongs to it ----
    virtual NMXConferenceImpl* GetNMXConference() { return nullptr; }  ///< null on the other engine
    virtual RTCConferenceImpl* GetRTCConference() { return nullptr; }
    virtual ConfInfoRecord& GetConfDetail() = 0;
    virtual ConfMemberManager* GetConfMemMgr() = 0;
    virtual ConfSpeakers& GetConfSpeakers() = 0;
    virtual ConfCtrlManager* GetConfCtrlMgr() = 0;
    virtual NMXConfMediaManager* GetNMXConfMediaMgr() { return nullptr; }
    virtual RTCConfMediaManager* GetRTCConfMediaMgr() { return nullptr; }
    virtual IConfPolicy* GetConfPolicy() = 0;  ///< null when nothing can be watched
    /// Whether an event of conference control may be about it.
    bool IsMeant(const OkoMsgData& event);

    // ---- Leaving, ending, pausing ----
    /// QVO_LEAVE_CONF_TO_REJOIN leaves to join again at once: the devices stay as they are. `result` is for
    /// the usage event.
    virtual tagSDKERR LeaveConfEx(uint32_t leaveMode, uint32_t result) = 0;
    virtual tagSDKERR EndConf(uint32_t endType) = 0;
    virtual tagSDKERR PauseConf(uint32_t isPause) = 0;
    virtual void OnConfPauseStateChange(uint32_t isPaused) = 0;
    virtual void ClearConfData() = 0;  ///< media and lists, while conference control stays
    virtual tagSDKERR ResetAfterLeave(uint32_t leaveMode) = 0;
    /// Who watched a live stream joins the room: the lists that come now are another connection's.
    virtual void ForgetLists() = 0;

    // ---- Answers of conference control that the factory and the share policies pass on ----
    virtual void HandleReportJoinConfResult(const OkoMsgData& msg) = 0;
    virtual void HandleReportDeviceIndNotify(const OkoMsgData& msg) = 0;
    /// `netSwitchType` is the network after a switch of media networks, else 0. The record takes over the
    /// server that was chosen.
    virtual void HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* bigParam,
                                      uint32_t netSwitchType) = 0;
    /// Whether the user's hand is to go up as soon as the join is through. Returns what held before.
    virtual bool SetJoinResultFlag(bool /*isWanted*/) { return false; }
    /// He leaves a live stream for a place inside, where his hand is to go up.
    virtual bool IsComingInForHand() const { return false; }

    // ---- Local recording ----
    virtual void StartLocalRecord() = 0;
    virtual void StopLocalRecord(RecordStopReason reason) = 0;
    virtual void PauseLocalRecord() = 0;
    virtual void ResumeLocalRecord() = 0;
    virtual tagSDKERR ReportLocalRecordStatus() = 0;
    virtual void DestroyLocalRecordForLeave() = 0;

    // ---- The user's role: 0 full participant, 2 audience ----
    virtual void SwitchRoleStart(int32_t destRole) = 0;
    /// The lists have the user in his new role. That notice may have been lost which begins the change.
    virtual void SwitchRoleEnd(int32_t destRole) = 0;
    virtual bool IsSwitchingRole() const = 0;
    /// The one to join a media room with, 2 for those who only receive. No list may have it yet.
    virtual uint32_t RoleInRoom() const = 0;
    virtual tagSDKERR RtcSetUserRole(uint32_t role) = 0;
    virtual void RtcSetUserRoleInRoom(const std::string& /*roomId*/, uint32_t /*role*/) {}
    /// Somebody who watches a live stream is to be heard: he joins again, since he has no media room yet.
    void LeaveLiveStream();
    virtual tagSDKERR ChangeSelfName(const std::string& name) = 0;

    // ---- Rooms of interpreted languages ----
    virtual void LeaveAllInterpretRoom() {}
    /// Leaves the room listened to, unless the user also speaks or waits in it.
    virtual void LeaveStaleListenRoom() {}
    virtual void RtcSetEnableOriginalChannel(uint32_t /*isInclude*/, uint32_t /*subType*/) {}

    // ---- Media ----
    virtual void RegisterRawDataCallback() = 0;
    virtual void SetCpuDetectEnable(uint32_t isEnabled) = 0;
};

/// A conference on the engine of its server type, 1 (NMX) or 5 (RTC). It takes the events of conference
/// control at once: the conference before it has to be closed by then.
std::unique_ptr<IConference> MakeConference(bool isVideo, QVOSDK::tagConfServerType confServerType);

/// One that is closed because its connection has broken, or the user waits at the door: it still tells what
/// has become of the requests there, until there is another one or null is kept.
void KeepForAnswers(std::unique_ptr<IConference> lost);

/// The conference that the user is in, or null. Ask again after whatever may end it. Logic thread only.
IConference* CurrentConference();
/// For its owner, the conference factory. CurrentConf() is its record.
void SetCurrentConference(IConference* conf);
