#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "sharing/SharePolicy.h"
#include "util/LockedSharedPtr.h"

struct OkoMsgData;

/// The door to sharing, whiteboard, annotation and remote control, whether they run over the data conference
/// or over the engine's auxiliary stream. Logic thread only, but for IsInSharing.
class AuxDataConfMang {
public:
    static AuxDataConfMang& GetInstance();

    /// Mode 1 shares over the auxiliary stream. Another mode than before begins with nothing shared.
    void ConfigShareMode(uint32_t mode);
    bool IsAuxShareMode() const { return m_shareMode == kAuxStream; }
    bool IsSmartBoard() const { return m_quorbaAnnotationMethod == kDrawsByItself; }

    // ---- Decided here ----
    /// Also leave nothing behind for the next conference.
    void LeaveConfProc();
    void LeaveConfByReconnect(uint32_t isLeaveConf);
    void InitDataConfParams(const tagQvoMobileDataConfParams* params);
    void OnBigParamNotify(const OkoMsgData& msg);
    /// Sorts what the application wants to see into remote videos and shares, and begins to watch the shares.
    void HandleGeneralWatchAux(const std::vector<QVOSDK::tagGeneralWatchItemParam>& items,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& videos,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& shares);
    /// The first picture of a share has come; the sharer's number in two halves, the lower one first.
    void HandleDataRecvReady(uint32_t userNoLow, uint32_t userNoHigh);
    void StartScreenShareNotify(tagSDKERR result);
    tagSDKERR PrepareDataShare(const tagQvoPrepareDataShareInfo& info);
    // These also hold for policies to come.
    uint32_t SetDataDotFeq(uint32_t feq);  ///< always 0
    void SetSuperResolution(bool enable);
    tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds);
    void HideWindowsAgain();  ///< before a share: that may have been refused earlier
    tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info);

    /// Everything else is up to the policy: `AuxDataConfMang::GetInstance()->StopShare()`.
    std::shared_ptr<SharePolicy> operator->() const { return m_policy.Get(); }

private:
    enum : uint32_t { kDataConf = 0, kAuxStream = 1 };
    static constexpr uint32_t kDrawsByItself = 1;

    AuxDataConfMang();
    void SwitchSharePolicy();
    void Use(std::unique_ptr<SharePolicy> policy);

    // Read by other threads too: a recording asks whether anything is shared while the policy is replaced.
    LockedSharedPtr<SharePolicy> m_policy;
    std::atomic<uint32_t> m_shareMode{kDataConf};
    std::atomic<uint32_t> m_quorbaAnnotationMethod{0};  // of a smart board
    std::atomic<uint32_t> m_dataDotFeq{0};
    bool m_hasSuperResolution = false;
    std::optional<std::vector<QvoWindowHandle>> m_hiddenWindows;  // once somebody has named them
    std::optional<tagQvoDisplayInfo> m_display;
};
