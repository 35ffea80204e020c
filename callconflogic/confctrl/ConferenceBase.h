#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "confctrl/BreakoutNotices.h"
#include "confctrl/ConfCtrlManager.h"
#include "confctrl/ConfEngine.h"
#include "confctrl/ConfMemberManager.h"
#include "confctrl/ConfSpeakers.h"
#include "confctrl/ConfViews.h"
#include "confctrl/IConfPolicy.h"
#include "confctrl/IConference.h"
#include "msgcenter/Again.h"
#include "msgcenter/LogicTimer.h"
#include "people/ConfInfoRecord.h"
#include "qvo/capi/join_records.h"
#include "util/Attempts.h"

namespace QVOSDK {
struct tagJoinShareConfParamInfo;
}
struct tagCONFCTRL_S_LEAVE_CONF_PARAM;
struct tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM;

/// What conferences on both media engines have in common. They differ in the virtual functions at the end.
class ConferenceBase : public IConference {
public:
    ~ConferenceBase() override;
    void Close() override;

    ConfInfoRecord& GetConfDetail() override { return m_confInfo; }
    ConfMemberManager* GetConfMemMgr() override { return &m_confMemMgr; }
    ConfSpeakers& GetConfSpeakers() override { return m_speakers; }
    ConfCtrlManager* GetConfCtrlMgr() override { return &m_confCtrlMgr; }
    IConfPolicy* GetConfPolicy() override { return m_confPolicy.get(); }

    tagSDKERR LeaveConfEx(uint32_t leaveMode, uint32_t result) override;
    tagSDKERR EndConf(uint32_t endType) override;
    tagSDKERR PauseConf(uint32_t isPause) override;
    void OnConfPauseStateChange(uint32_t isPaused) override;
    void ClearConfData() override;
    tagSDKERR ResetAfterLeave(uint32_t leaveMode) override;
    void ForgetLists() override;

    void HandleReportJoinConfResult(const OkoMsgData& msg) override;
    bool ReportJoinLater() override;
    void HandleReportDeviceIndNotify(const OkoMsgData& msg) override;
    void HandleBigParamNotify(uint32_t result, tagCONFCTRL_S_DATACONF_PARAMS* bigParam,
                              uint32_t netSwitchType) override;

    void StartLocalRecord() override;
    void StopLocalRecord(RecordStopReason reason) override;
    void PauseLocalRecord() override;
    void ResumeLocalRecord() override;
    tagSDKERR ReportLocalRecordStatus() override;
    void DestroyLocalRecordForLeave() override;

    void SwitchRoleStart(int32_t destRole) override;
    void SwitchRoleEnd(int32_t destRole) override;
    bool IsSwitchingRole() const override { return m_switchRoleDestRole != -1; }
    uint32_t RoleInRoom() const override;
    tagSDKERR RtcSetUserRole(uint32_t role) override;
    tagSDKERR ChangeSelfName(const std::string& name) override { return m_engine.changeSelfName(name); }

    void SetCpuDetectEnable(uint32_t isEnabled) override;

    /// The media room could not be joined.
    void HandleRtcNotifyJoinRoomFailure(uint32_t error, const std::string& reason);
    /// Called when a media room was joined. From now on the user hears the participants, except in the
    /// audience of a paused webinar.
    void OpenRemoteSound();

protected:
    explicit ConferenceBase(const ConfEngine& engine);

    /// The last step of construction, when the engine's parts exist. Returns false in a video conference on a
    /// platform that cannot show videos. Then the conference has no policy, and no lists.
    template <class VideoPolicy>
    bool Start(bool isVideo) {
        return StartWith(isVideo && CanWatchVideo() ? std::make_unique<VideoPolicy>(*this) : nullptr,
                         isVideo);
    }

    bool IsNmx() const { return m_engine.serverType == QVOSDK::CONF_SERVER_NMX; }
    bool IsVideoConf() const;
    /// Whether the media room was joined and the outcome of the join was reported. The engine may report the
    /// joined room again, when it has reconnected by itself.
    bool HasBegun() const;
    /// Called when the media room is joined. Tells the application and the server, and starts what runs
    /// during a conference.
    void HandleRoomJoined(const tagQvoMediaSiteInfo& site);
    void StoreMediaSite(const tagQvoMediaSiteInfo& site);
    tagCONFCTRL_S_REPORT_JOIN_CONF_PARAM DevicesInRoom() const;  ///< as reported to the servers with the join
    /// The engine has left its room by itself, so the user leaves the conference. Returns false if the user
    /// has not been in the conference yet, or if the engine is in another one by now.
    bool HandleRoomLost(uint32_t reason, tagQvoLeaveConfMode leaveMode);
    tagCONFCTRL_S_LEAVE_CONF_PARAM LeaveRequest(bool isRejoin = false) const;

    virtual void CloseEngine() = 0;
    /// Leaves the media room, and the rooms of languages.
    virtual tagSDKERR LeaveMediaRooms() = 0;
    /// True when the join goes on with another media server.
    virtual bool RefreshMediaServer(uint32_t /*error*/, const std::string& /*reason*/) { return false; }
    virtual void HandleJoinReported() {}  ///< the server has accepted the report of the join
    virtual void HandlePaused() {}
    virtual void HandleStarted() {}
    virtual void HandleRoleSwitched(int32_t /*role*/) {}

    const ConfEngine& m_engine;
    ConfInfoRecord m_confInfo;
    /// What the data conference needs to join the media room. Not known while `userNo` is 0.
    tagQvoAuxDataConfInfo m_auxDataConfInfo{};

private:
    static bool CanWatchVideo();
    bool StartWith(std::unique_ptr<IConfPolicy> videoPolicy, bool isVideo);
    void LeaveRooms();

    void ReportJoinToServer();
    void HandleNoAttendeeList();
    void ReportDevicesAgain();
    void ReportDevices();
    using Report = int(uint32_t confHandle, uint32_t value);
    void ReportAgain(Report* report, uint32_t shown, uint32_t value);
    void FollowPause();
    static void CloseMicInPause();
    void NotifyConnected();

    void GetDataConfParam();
    void RetryDataConfParam();
    QVOSDK::tagJoinShareConfParamInfo ShareConfParam(const tagCONFCTRL_S_DATACONF_PARAMS& bigParam) const;
    void MoveDataConf(const tagCONFCTRL_S_DATACONF_PARAMS& bigParam);
    void StartJoinData(const tagCONFCTRL_S_DATACONF_PARAMS& bigParam);
    bool IsPausedForAudience() const;
    void SetRemoteSound();
    void HideParticipants();
    void StopTimers();

    void ReportClientRecordStatus(bool hasChanged);
    bool m_hasLeft = false;  ///< the user has left for good, and the servers were told
    void GiveUpRoleSwitch();
    void SubscribeAudience();
    static void TellRoleSwitch(int32_t destRole, uint32_t outcome);

    std::unique_ptr<IConfPolicy> m_confPolicy;
    LogicTimer m_bigParamTimer;
    LogicTimer m_listTimer;  // runs from the join to the first list of attendees
    Attempts m_reportAttempts;
    uint32_t m_joinReports = 0;     // since the last answer
    bool m_isJoinReported = false;  // the server has accepted the report of the join
    LogicTimer m_devicesTimer;
    struct RepeatedReport {
        uint32_t value = 0;
        bool isAccepted = false;
    };
    std::map<Report*, RepeatedReport> m_repeatedReports;
    bool m_isInPause = false;
    Again m_soundAgain;
    Again m_hidingAgain;
    LogicTimer m_switchRoleTimer;
    int32_t m_switchRoleDestRole = -1;  // -1 while no change of role is under way
    Again m_roleAgain;
    Again m_audienceAgain;
    ConfViews m_views;
    ConfSpeakers m_speakers;
    BreakoutNotices m_breakouts;
    ConfMemberManager m_confMemMgr;
    ConfCtrlManager m_confCtrlMgr;
};
