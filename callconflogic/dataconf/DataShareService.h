#pragma once

#include <atomic>
#include <cstdint>
#include <vector>

#include "dataconf/DataConfInfo.h"
#include "dataconf/DataConfSDKWrapper.h"
#include "msgcenter/MsgTable.h"
#include "qvo/result_codes.h"

struct DataMemberInfo;
class DataLogicManager;

/// What is shared, as the data conference numbers it.
enum DataShareType : uint32_t { DATA_SHARE_SCREEN = 0, DATA_SHARE_WINDOW = 1, DATA_SHARE_CAMERA = 3 };

/// Shares of screens, windows and cameras in the data conference: the user's, from the request for the right
/// to share until that is given back, and those of others. There is one at a time. Logic thread only, but for
/// HasSelfUserID, IsComponentLoaded and IsInScreenSharing.
class DataShareService {
public:
    explicit DataShareService(DataLogicManager& front);

    // ---- The data conference ----
    /// Joined: messages of this conference count from now on.
    void SetDataConfInfo(uint32_t confHandle, const DataConfInfo& info);
    void LeaveDataConf();
    void ClearJoinInfo();
    void HandleUserEnterCallback(const OkoMsgData& msg);
    void HandleUserLeaveCallback(const OkoMsgData& msg);
    uint32_t GetSelfUserID() const { return m_selfUserID; }
    bool HasSelfUserID() const { return m_selfUserID != 0; }
    bool IsComponentLoaded() const { return m_inDataConf; }

    // ---- The share ----
    bool IsInScreenSharing() const { return m_shareOwnerID != 0 && m_isSharing; }
    bool IsSelfSharing() const { return IsInScreenSharing() && IsOwner(); }
    bool IsSelfSharing(DataShareType type) const { return IsSelfSharing() && m_shareType == type; }
    bool IsRecvScreenSharing() const { return IsInScreenSharing() && !IsOwner(); }
    bool IsAnnoStatus() const { return m_hasAnnotation; }
    bool HasRecvKeyFrame() const { return m_hasRecvKeyFrame; }
    uint32_t GetSharingType() const;  ///< a DataShareType
    uint32_t GetCaptureType() const { return m_captureType; }
    tagQvoScreenShareInfo BuildQvoScreenShareInfoData();  ///< of the one received

    // ---- The user's own: Start asks for it, and what becomes of it is reported ----
    void StartMultiScreenShare(QvoWindowHandle shareHwnd, uint32_t index, bool shareAudio,
                               uint32_t shareStrategy);
    void StartCameraShare(const tagOkoShareCamera& camera, uint32_t index, bool shareAudio,
                          uint32_t shareStrategy);
    void StopShareScreen();
    void HandleTokenMsg(const OkoMsgData& msg);
    void SetIsShareAudio(bool shareAudio) { m_shareAudio = shareAudio; }

    // ---- Settings ----
    void SetDataDotFeq(uint32_t frequency);
    void DeployDataDotFeq();
    int PrepareDataShare(const tagQvoPrepareDataShareInfo& info);
    tagSDKERR ReleasePreparedDataShare();
    tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info);
    tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds);

    // ---- Annotation on a layer of its own, which counts as a share ----
    int StartIndAnno(const tagQvoIndStartAnnoInfo& info);
    void StopIndAnno();

private:
    bool IsOwner() const { return m_selfUserID == m_shareOwnerID; }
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
    void RequestToken();
    void SwitchWindow(QvoWindowHandle oldHwnd, uint32_t oldShareStrategy);
    void StartOwnShare();
    void SetSharingDisplay();
    void HandleSharingSession(const OkoMsgData& msg);
    void HandleSharingState(const OkoMsgData& msg);
    void HandleSharingSuccess(uint32_t value);
    void HandleAnnotation(uint32_t value);
    void DealStopSharingState();
    void HandleShareState(const OkoMsgData& msg);
    void NotifyUIShareInfo(const OkoMsgData& msg);
    void ShowScreenShareControl();
    void ClearShareStatus();
    tagQvoScreenShareInfo ShareInfo(const DataMemberInfo* sharer) const;
    void SwitchComputerSound(bool isOn) const;
    void ReportStart(int32_t reason, const char* reasonDesc, bool isTimed) const;
    void ReportClose(int32_t reason, const char* reasonDesc) const;
    void ReportShare(const char* eventName, int32_t shareType, int32_t reason, const char* reasonDesc,
                     bool isTimed) const;

    // ---- Remote control: DataShareControl.cpp ----
    void HandlePriviledgeState(const OkoMsgData& msg);
    void HandleOwnPrivilege(uint32_t action, const DataMemberInfo& self);
    void HandlePrivilegeOnOwnShare(uint32_t action, const DataMemberInfo& other);
    void SetRemoteControlState(bool selfHasControl, bool otherHasControl, uint32_t controller);
    void ShowUIRemoteNotify(uint32_t status, bool isGrantedToSelf, bool isSelf, const DataMemberInfo& member);
    void QuitRemoteControl();
    void ReportRemoteControl(int32_t controlType) const;

    DataLogicManager& m_front;

    // The data conference
    uint32_t m_confHandle = 0;
    DataConfInfo m_confInfo;
    std::atomic<uint32_t> m_selfUserID = 0;
    std::atomic<bool> m_inDataConf = false;  // the component for sharing is there
    bool m_isSupportShareStrategy = false;

    // The share
    std::atomic<uint32_t> m_shareOwnerID = 0;  // the last one's, after it has ended
    std::atomic<bool> m_isSharing = false;
    bool m_hasAnnotation = false;
    uint32_t m_sharingStateFlag1 = 0;
    uint32_t m_sharingStateFlag2 = 0;
    uint32_t m_captureType = 0;
    // … somebody else's
    uint32_t m_recvShareType = 0;
    tagQvoSize m_originalSize{};
    bool m_hasRecvKeyFrame = false;
    // … the user's own
    bool m_isWanted = false;  // from the request until it is stopped, refused or lost
    uint32_t m_shareType = DATA_SHARE_SCREEN;
    QvoWindowHandle m_appShareHwnd = 0;
    tagOkoShareCamera m_cameraInfo{};
    uint32_t m_index = 0;  // of the display or the camera
    bool m_shareAudio = false;
    uint32_t m_shareStrategy = 0;
    bool m_shareSuccessNotified = false;
    uint32_t m_dataDotFeq = 5;

    // Remote control of what is shared
    bool m_selfHasControl = false;
    bool m_otherHasControl = false;
    uint32_t m_controllerUserID = 0;

    MsgTable<DataShareService> m_messages;
};
