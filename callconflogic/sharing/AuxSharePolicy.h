#pragma once

#include <atomic>
#include <map>
#include <set>
#include <source_location>
#include <string>

#include "dataconf/DataShareTimeOutManager.h"
#include "msgcenter/Again.h"
#include "sharing/AuxOwnShare.h"
#include "sharing/AuxRemoteControl.h"
#include "sharing/AuxShareRequests.h"
#include "sharing/AuxShareWbQuorba.h"
#include "sharing/AuxShareWbService.h"

/// The participants whose shares the user watches at the moment. Any thread may call IsEmpty.
class SharerSet {
public:
    void Set(std::set<uint32_t> userIds) {
        m_userIds = std::move(userIds);
        m_isEmpty = m_userIds.empty();
    }
    bool IsEmpty() const { return m_isEmpty; }
    uint32_t First() const { return m_userIds.empty() ? 0 : *m_userIds.begin(); }
    auto begin() const { return m_userIds.begin(); }
    auto end() const { return m_userIds.end(); }

private:
    std::set<uint32_t> m_userIds;
    std::atomic<bool> m_isEmpty{true};
};

/// Shares over the auxiliary stream of the NMX engine, where several participants may share at the same time.
/// The engine reports shares and annotations with its own ids. The application is told of them when the
/// userIds of all these participants are known. Each conference has a policy of its own.
class AuxSharePolicy final : public AuxShareRequests {
public:
    AuxSharePolicy();
    std::unique_ptr<SharePolicy> ForNextConf() const override;

    // ---- The conference: AuxShareLife.cpp ----
    void SetDataConfParam(uint32_t confHandle) override;
    void TellMultiShareSupport() override;
    void JoinDataConfSuccess() override;
    void LeaveConfByReconnect(uint32_t isLeaveConf) override;
    void LeaveConfProc() override;
    void StopShareByReconnect() override;
    void ReStartShareAfterReconnect() override;

    bool IsInDataConf() override;
    bool IsInSharing() override;
    bool IsInSendShare() override;
    bool IsInSendScreenShare() override;
    bool IsInWbSharing() override;
    bool IsInSharingCamera() override;
    bool IsInRecvSharing(uint32_t userId) override;
    uint32_t GetRecordedSharer(uint32_t preferred) override;
    bool IsAuxMultiShare() override;

    // ---- The user's own share: AuxShareSend.cpp ----
    bool CheckInterruptSharePermission() override { return true; }
    tagSDKERR StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, uint32_t shareAudio,
                                    uint32_t shareStrategy, uint32_t isRestart) override;
    tagSDKERR StartCameraShare(uint32_t index, uint32_t shareAudio, uint32_t shareStrategy) override;
    void StopShare() override;
    void SetShareStopFlag() override { m_own.SetScreenLocked(); }
    void SetShareStrategy(uint32_t shareStrategy) override;
    void SetCastShareParam(const tagQvoCastShareConfig* config) override;
    tagSDKERR ShareAudio(uint32_t isOpen) override;
    void UpdateShare() override;
    void StartScreenShareNotify(tagSDKERR result) override;
    void StartScreenShareTrack() override;
    void OnShareAudioResult(bool isSharing, int32_t result) override;

    void EnableRecordCallback() override;
    void DisableRecordCallback() override;
    uint32_t GetRecordCallbackState() override { return m_settings.isRecordCallbackEnabled; }

    // ---- What others share: AuxShareReceive.cpp ----
    void HandleAuxStatusChangeNotify(const std::vector<AuxNotifyRecord>& started,
                                     const std::vector<AuxNotifyRecord>& stopped, uint32_t isAll) override;
    void UpdateAuxWatchList(const std::vector<QVOSDK::tagGeneralWatchItemParam>& shares) override;
    void HandleWatchingUserStartShare(const sorvik::nmx::AuxWatchedUser& user) override;
    void HandleCancelWatchAux(const sorvik::nmx::AuxWatchedUser& user) override;
    void NotifyUIRecvShare(uint64_t userNo) override;
    void HandleRecvShareTimerOutNotify() override;
    void NotifyUiRecvDataShareInfo() override;
    void NotifyLoadWindow() override;
    void ResetShareState() override;
    EngineId SharerIdOf(uint32_t userId) const override;
    bool IsInUse(const EngineId& connection) const override;
    tagSDKERR AttachHwnd(uint32_t userId, QvoWindowHandle hwnd, tagRenderMode renderMode) override;
    void SetSuperResolution(bool enable) override;
    tagSDKERR GetQosData(tagQvoShareStreamInfo* entries, uint32_t* count) override;
    void SetDataDotFeq(uint32_t feq) override;

    // ---- The members: AuxShareMembers.cpp ----
    void RefreshShareMemberState() override;
    void HandleParticipantCountChanged(uint32_t count) override;
    void HandleAttendeeListUpdate() override;
    void UpdateMemberName(const std::string& name, const std::string& number, uint32_t isSharing,
                          int32_t clientDeviceType, const std::string& oldName) override;
    uint32_t GetMemberCount() override;
    void GetMembers(tagQvoDataMemberInfo* members, uint32_t* count) override;

    // ---- Annotation: AuxShareAnnotation.cpp ----
    tagSDKERR ViewerStartAnno(uint32_t userId) override;
    void NotifyAnnotationRequest(uint32_t userId, uint32_t result, uint32_t role) override;
    void SetShareSessionId(const std::string& participantId) override;
    tagSDKERR ResponseAnnotationRequest(int32_t result) override;
    void StartShareAnnotation(uint32_t userId) override;
    tagSDKERR StopShareAnnotation(uint32_t userId) override;
    void ExpectDirectLayer(const EngineId& rtcUserId) override;
    void ForgetDirectLayer() override;
    bool IsUserInAnnotation(uint32_t userId) override;
    bool IsAnnoStatus(uint32_t userId) override;
    void HandleAnnoStatusChangeNotify(const std::vector<AuxAnnoInfo>& started,
                                      const std::vector<AuxAnnoInfo>& stopped) override;
    void OnIndependentAnnoResult(uint32_t status, const AuxAnnoInfo& info) override;
    void CheckSwitchRoleState(bool isToAudience) override;

    // ---- Whiteboard: AuxShareWb.cpp ----
    void StartWhiteBoard(uint32_t width, uint32_t height, uint32_t isPrimaryMonitor, uint32_t shareAudio,
                         uint32_t shareStrategy, uint32_t isRestart) override;
    void StopWhiteBoard() override;
    void HandleWbShareNotify(uint32_t status, uint32_t errorCode, const WbNotifyInfo& board) override;
    void StartWhiteBoardMediaSuccess(const sorvik::nmx::WbBoardInfo& board) override;
    void RecvWhiteBoardDrawDataNotify() override;
    void HandleStartShareTimerOutNotify() override;
    void StartWatchWb(uint32_t userId) override;
    void StopWatchWb() override;
    void GetWbNotifyInfo() override;
    uint32_t GetWbShareOwnerId() override;
    bool IsWhiteBoardOfOtherShown() override;
    uint32_t FindBoardSharer() override;
    void CheckNeedReNoticeRecWhiteBoard(uint32_t userId) override;
    void SetWhiteboardCanvasSize(const tagQvoSize* size) override;

    // ---- Remote control ----
    tagSDKERR RequestRemoteControl(uint32_t userId) override { return m_remoteControl.Request(userId); }
    tagSDKERR ReleaseRemoteControl(uint32_t userId) override { return m_remoteControl.Release(userId); }
    tagSDKERR RejectRemoteControl(uint32_t userId) override { return m_remoteControl.Reject(userId); }
    tagSDKERR GrantRemoteControlRightToAttendee(uint32_t userId, uint32_t isGrant) override {
        return isGrant == 1 ? m_remoteControl.Grant(userId) : m_remoteControl.Revoke(userId);
    }
    void RemoteCtrlNotify(const RemoteControlRecord& record, const EngineId& rtcUserId) override {
        m_remoteControl.OnNotify(record, rtcUserId);
    }
    void RemoteCtrlResult(const RemoteControlRecord& record) override { m_remoteControl.OnResult(record); }
    void RemoteCtrlLost() override { m_remoteControl.OnLost(); }
    tagSDKERR OkoConfAsInputWndMsg(uint32_t, uint32_t message, unsigned long wParam, long lParam, void* data,
                                   uint32_t length) override {
        return m_remoteControl.Input(message, wParam, lParam, data, length);
    }

    // ---- For the objects below that belong to it ----
    uint32_t SelfUserId() const { return m_selfUserId; }
    void HandleOwnWhiteBoard(const WbNotifyInfo& board);  ///< the engine has announced it to the participants
    void TellShareEnded(uint32_t userId);
    const std::string& ConfId() const { return m_confId; }
    /// Whether the user watches this participant's share, or will as soon as there is one.
    bool IsWatching(const EngineId& rtcUserId) const;
    /// Whether the engine has reported an annotation layer of this participant.
    bool IsAnnotating(uint32_t userId) const { return m_annoNotifyMap.contains(RtcUserIdOf(userId)); }
    /// Whether this participant's annotation layer was requested, has not opened yet, and is still wanted.
    bool IsLayerAwaited(uint32_t userId) const {
        const auto due = m_requestedLayers.find(userId);
        return due != m_requestedLayers.end() && due->second;
    }
    bool IsOwnWhiteBoardShown() const { return m_own.IsWhiteBoardShown(); }
    bool IsOtherWhiteBoardThere() { return GetWbService().IsWbSharing(); }
    tagQvoScreenShareInfo OwnShareInfo() const;
    tagSDKERR StopOwnAnnotation();
    void RefuseAnnotation();  ///< refuses all requests that have no answer yet
    void EndRemoteControl() { m_remoteControl.End(); }

private:
    /// Values that the next conference's policy takes over.
    struct Settings {
        bool isRecordCallbackEnabled = false;
        // The engine's time stamps, with which it continues the user's share.
        uint64_t timeStamp = 0;
        uint64_t whiteBoardTimeStamp = 0;
    };

    /// Whether this share is the user's own. Until the user has a userId, the engine's id decides.
    bool IsOwn(uint32_t userId, const EngineId& pid) const;
    bool IsInScreenShare() const { return m_own.IsScreenShown() || !m_shareUserSet.IsEmpty(); }
    void LogState(std::source_location where = std::source_location::current()) const;
    /// An annotation layer has opened, or was refused. The share that it was for may have ended meanwhile.
    void OnLayerStarted(const AuxAnnoInfo& info, bool isSelf, bool isWbSharing);

    void KeepShare() const;

    void UpdateSharers();
    void HandleStopped(const AuxNotifyRecord& record);
    void HandleStarted(const AuxNotifyRecord& record);
    bool ResolveSharers(bool isSelfNew);
    tagQvoScreenShareInfo ShareInfo(const AuxNotifyRecord& record);
    static void DescribeSharer(uint32_t userId, tagQvoScreenShareInfo& info);
    void ReportShareStarted(const AuxNotifyRecord& record) const;
    void StopRecvTimer(std::source_location where = std::source_location::current());
    void SwitchSuperResolution(AuxNotifyRecord& record, bool enable) const;
    void CheckDeviceTypeByWatch(uint32_t userId, uint64_t userNo) const;
    void ShowAnnotationOf(uint32_t userId, const EngineId& rtcUserId);

    void HandleAnnotator(const AuxAnnoInfo& info);
    uint32_t StartAnnoProc(const AuxAnnoInfo& info) const;
    void StopAnnoProc(uint32_t userId);
    void AnswerAnnotationRequest(uint32_t answer);
    tagSDKERR EndDrawingOfParticipants();
    void OnOwnLayerTimeOut();

    /// A smart board has a service of its own.
    AuxShareWbService& GetWbService();

    Settings m_settings;
    /// Repeated until the engine accepts it; otherwise a recording would have no shares.
    Again m_recordAgain{"AuxSharePolicy::EnableRecordCallback", [this] { EnableRecordCallback(); }};

    // ---- The conference ----
    std::string m_confId;
    uint32_t m_selfUserId = 0;  // 0 until the first list of participants
    bool m_isListed = false;    // such a list has come since this policy was made
    uint32_t m_participantCount = 0;

    // ---- What is shared. Other threads read these ----
    std::atomic<uint32_t> m_confHandle{0};
    std::atomic<bool> m_isJoined{false};
    AuxOwnShare m_own{*this};
    LogicTimer m_restartLimit;
    SharerSet m_shareUserSet;  // participants who share while the user watches them

    // ---- What others share, by the engine's id of the sharer ----
    std::map<EngineId, AuxNotifyRecord> m_auxNotifyMap;
    bool m_hasSuperResolution = false;  // for shares that are large enough
    // Participants on the application's list of what to watch, with their userIds.
    std::map<EngineId, uint32_t> m_auxWatchMap;
    DataShareTimeOutManager m_dataShareTimeOutManager;  // limits the wait for a share's first picture

    // ---- Annotation ----
    std::map<EngineId, AuxAnnoInfo> m_annoNotifyMap;  // by the engine's id of the annotator
    std::set<uint32_t> m_annoStatusSet;               // userIds whose layers are open
    // By userId: true for a requested layer, false if it is not wanted any more.
    std::map<uint32_t, bool> m_requestedLayers;
    LogicTimer m_ownLayerLimit;  // limits the wait for the user's own layer
    // The participant whose layer the application has requested from the engine directly.
    uint32_t m_directLayerUserId = 0;
    /// Repeated until the engine accepts it; otherwise participants would still see what the user has drawn.
    Again m_stopLayerAgain{"AuxSharePolicy::StopShareAnnotation", [this] {
                               const auto due = m_requestedLayers.find(m_selfUserId);
                               const bool isUnwanted = due != m_requestedLayers.end() && !due->second;
                               if (isUnwanted) StopShareAnnotation(m_selfUserId);
                           }};
    // Participant ids of participants who have asked to draw on the user's share.
    std::vector<std::string> m_annotationAskers;   // without an answer yet
    std::vector<std::string> m_allowedAnnotators;  // allowed, as long as the user's layer is open

    AuxShareWbService m_wbService{*this};
    AuxShareWbQuorba m_wbQuorba{*this};
    AuxRemoteControl m_remoteControl{*this};
};
