#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "msgcenter/Again.h"
#include "sharing/SharePolicy.h"
#include "util/LockedSharedPtr.h"

struct OkoMsgData;

/// The entry to sharing, whiteboards, annotation and remote control, both over the data conference and over
/// the media engine's auxiliary stream. Logic thread only, except IsInSharing.
class AuxDataConfMang {
public:
    static AuxDataConfMang& GetInstance();

    /// Mode 1 shares over the auxiliary stream, any other mode over the data conference. A change of the mode
    /// makes a new policy, in which nothing is shared.
    void ConfigShareMode(uint32_t mode);
    bool IsAuxShareMode() const { return m_shareMode == kAuxStream; }
    bool IsSmartBoard() const { return m_quorbaAnnotationMethod == kDrawsByItself; }

    // ---- Functions that do more than call the policy ----
    /// These two also replace the policy if the next conference needs a new one.
    void LeaveConfProc();
    void LeaveConfByReconnect(uint32_t isLeaveConf);
    void InitDataConfParams(const tagQvoMobileDataConfParams* params);
    void OnBigParamNotify(const OkoMsgData& msg);
    /// Separates the application's list of what to watch into videos and shares, and watches the shares.
    void HandleGeneralWatchAux(const std::vector<QVOSDK::tagGeneralWatchItemParam>& items,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& videos,
                               std::vector<QVOSDK::tagGeneralWatchItemParam>& shares);
    /// The first picture of a share has arrived. The arguments are the lower and the upper half of the
    /// sharer's number.
    void HandleDataRecvReady(uint32_t userNoLow, uint32_t userNoHigh);
    void StartScreenShareNotify(tagSDKERR result);
    tagSDKERR PrepareDataShare(const tagQvoPrepareDataShareInfo& info);
    // These settings are kept, and given to each later policy.
    uint32_t SetDataDotFeq(uint32_t feq);  ///< always returns 0
    void SetDataCallback(QvoDataCallback callback);
    void SetSuperResolution(bool enable);
    tagSDKERR SetSkipPrivacyWindowInfo(const std::vector<QvoWindowHandle>& windowIds);
    /// Called before each share, because the engine may have refused these windows earlier. If it refuses
    /// them again, the share must not begin.
    tagSDKERR HideWindowsAgain();
    tagSDKERR UpdateDisplayInfo(const tagQvoDisplayInfo& info);

    /// All other functions belong to the policy: `AuxDataConfMang::GetInstance()->StopShare()`.
    std::shared_ptr<SharePolicy> operator->() const { return m_policy.Get(); }

private:
    enum : uint32_t { kDataConf = 0, kAuxStream = 1 };
    static constexpr uint32_t kDrawsByItself = 1;

    AuxDataConfMang();
    void SwitchSharePolicy();
    void Use(std::unique_ptr<SharePolicy> policy);
    tagSDKERR HideWindows();

    // Other threads read it: a recording may ask whether anything is shared while the logic thread replaces
    // the policy.
    LockedSharedPtr<SharePolicy> m_policy;
    std::atomic<uint32_t> m_shareMode{kDataConf};
    std::atomic<uint32_t> m_quorbaAnnotationMethod{0};  // kDrawsByItself on a smart board
    std::optional<uint32_t> m_dataDotFeq;
    QvoDataCallback m_dataCallback = nullptr;
    bool m_hasSuperResolution = false;
    std::optional<std::vector<QvoWindowHandle>> m_hiddenWindows;  // empty until the application names windows
    Again m_hideAgain{"AuxDataConfMang::HideWindows", [this] { HideWindows(); }};
    std::optional<tagQvoDisplayInfo> m_display;
};
