#pragma once

#include <atomic>
#include <cstdint>
#include <set>

#include "dataconf/DataConfSDKWrapper.h"
#include "msgcenter/Again.h"
#include "msgcenter/MsgTable.h"
#include "qvo/result_codes.h"

struct DataMemberInfo;
class DataConference;

/// Shares of screens, windows and cameras in one data conference. There is one at a time: the user's, which
/// OwnShare starts and ends, or that of a participant. Logic thread only, except IsInScreenSharing.
class DataShareService {
public:
    explicit DataShareService(DataConference& conf);
    void Leave();  ///< the data conference is left

    bool IsInScreenSharing() const { return m_isSharing; }
    bool IsSelfSharing() const { return m_isSharing && m_isOwn; }
    bool IsRecvScreenSharing() const { return m_isSharing && !m_isOwn; }
    /// `userId` is the sharer's userId or number in the data conference, or 0 for any sharer.
    bool IsReceivedFrom(uint32_t userId) const;
    bool IsAnnoStatus() const { return m_hasAnnotation; }
    bool HasRecvKeyFrame() const { return m_hasRecvKeyFrame; }
    uint32_t GetSharingType() const;  ///< a DataShareType
    uint32_t GetCaptureType() const { return m_captureType; }
    tagQvoScreenShareInfo BuildQvoScreenShareInfoData();  ///< of the received share
    tagQvoScreenShareInfo ShareInfo(uint32_t sharerId) const;

    /// The user's own share has begun, or has ended.
    void SetIsOwn(bool isOwn);

    int StopAnnotation();
    int RequestRemoteControl();
    int ReleaseRemoteControl();
    /// Allows a participant to control the user's share, until it ends, or takes that back.
    int GrantRemoteControl(uint32_t dataUserId, bool isGranted);
    /// Refuses a request. Also takes back what the user has allowed this participant before.
    int RejectRemoteControl(uint32_t dataUserId);
    /// The user's share ends or shows something else, which no participant may control unasked.
    void EndControlOfOwnShare();
    void HandleUserLeave(uint32_t dataUserId);

    // ---- Settings ----
    void DeployDataDotFeq();
    int PrepareDataShare(const tagQvoPrepareDataShareInfo& info);
    tagSDKERR ReleasePreparedDataShare();

private:
    bool IsOfThisConf(const OkoMsgData& msg) const;
    template <auto Notice>
    void Tell(const OkoMsgData& msg) {
        Notice(msg);
    }
    void HandleComponentLoad(const OkoMsgData& msg);
    void HandleScreenSize(const OkoMsgData& msg);
    void HandleCaptureType(const OkoMsgData& msg);
    void HandleStartFailed(const OkoMsgData& msg);
    void HandleInitFailed(const OkoMsgData& msg);
    void HandleSecondMonitorGone(const OkoMsgData& msg);
    void HandleAnnoDynamicBackground(const OkoMsgData& msg);
    void HandleScreenLock(const OkoMsgData& msg);
    static const MsgRow<DataShareService> kMessages[];

    // ---- The life of a share: DataShareLife.cpp ----
    void HandleSharingSession(const OkoMsgData& msg);
    void HandleSharingState(const OkoMsgData& msg);
    void HandleReceived(uint32_t shareType, uint32_t value);
    void HandleAnnotation(uint32_t value);
    void EndAnnotation();
    void DealStopSharingState();
    void HandleShareState(const OkoMsgData& msg);
    void ReportReceived(bool isOn, bool isWindow);
    void NotifyUIShareInfo(const OkoMsgData& msg);

    // ---- Remote control: DataShareControl.cpp ----
    void HandlePriviledgeState(const OkoMsgData& msg);
    void HandleOwnPrivilege(uint32_t action, const DataMemberInfo& self);
    void HandlePrivilegeOnOwnShare(uint32_t action, const DataMemberInfo& other);
    void SetRemoteControlState(bool selfHasControl, bool otherHasControl, uint32_t controller);
    void ShowUIRemoteNotify(uint32_t status, bool isGrantedToSelf, bool isSelf, const DataMemberInfo& member);
    void QuitRemoteControl();
    void ReportRemoteControl(int32_t controlType) const;
    bool IsController(uint32_t dataUserId) const {
        return m_otherHasControl && m_controllerUserID == dataUserId;
    }
    int TakeControlBack(uint32_t dataUserId);

    DataConference& m_conf;
    bool m_isSupportShareStrategy = false;
    bool m_isPrepared = false;

    // The share
    std::atomic<bool> m_isSharing = false;
    bool m_isOwn = false;
    uint32_t m_sharerId = 0;  // the sharer of the last session
    bool m_hasAnnotation = false;
    uint32_t m_sharingStateFlag1 = 0;
    uint32_t m_sharingStateFlag2 = 0;
    uint32_t m_captureType = 0;
    // The share of a participant
    uint32_t m_recvShareType = 0;
    tagQvoSize m_originalSize{};
    bool m_hasRecvKeyFrame = false;
    bool m_isReceptionReported = false;  // a usage event has reported its start

    // Remote control of what is shared
    bool m_selfHasControl = false;
    bool m_otherHasControl = false;
    uint32_t m_controllerUserID = 0;
    bool m_hasAskedForControl = false;
    /// The user has allowed these participants to control this share, and the server has not given them the
    /// control yet. Once it has, they have to ask again.
    std::multiset<uint32_t> m_allowedToControl;
    uint32_t m_takenBackFrom = 0;
    /// Repeated until the library accepts it; otherwise the participant would stay in control.
    Again m_takeBackAgain{"DataShareService::TakeControlBack", [this] { TakeControlBack(m_takenBackFrom); }};

    MsgTable<DataShareService> m_messages;
};
