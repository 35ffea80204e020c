#pragma once

#include <atomic>
#include <cstdint>
#include <optional>

#include "conffactory/ShareRecords.h"
#include "dataconf/DataShareTimeOutManager.h"
#include "nmx_sdk/aux_messages.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

class AuxSharePolicy;

/// The whiteboard over the auxiliary stream, whoever shares it. There is one at a time. Logic thread only,
/// but for IsWbSharing.
class AuxShareWbService {
public:
    struct StartParam {
        uint32_t width = 0;
        uint32_t height = 0;
        uint32_t isPrimaryMonitor = 0;
        uint32_t shareAudio = 0;
        uint32_t shareStrategy = 0;
    };

    explicit AuxShareWbService(AuxSharePolicy& owner) : m_owner(owner) {}
    virtual ~AuxShareWbService() = default;

    bool IsWbSharing() const { return m_isWbSharing; }  ///< any thread
    bool IsWbSender() const { return m_isWbSender; }
    bool IsWatchingWb() const { return m_isWatchingWb; }
    bool IsSharingAudio() const { return m_startParam.shareAudio != 0; }
    uint32_t ShareOwnerId() const { return m_shareOwnerID; }

    // ---- The user's own ----
    void StartWhiteBoard(const StartParam& param, bool useOldTimeStamp);
    void StopWhiteBoard();
    tagSDKERR ShareAudio(uint32_t isOpen);
    /// Stops it for the sake of another share. True when there was one; then `needReStart` is set.
    bool CheckIsInWbShare(bool& needReStart);
    void CheckNeedReStartShare();
    void HandleStartShareTimerOutNotify();
    void LeaveConfProc();

    // ---- What the engine tells ----
    void HandleWbShareNotify(uint32_t status, uint32_t errorCode, const WbNotifyInfo& info,
                             bool isAnnotating);
    /// False when it is no news, or has to wait.
    bool StartWhiteBoardMediaSuccess(const sorvik::nmx::WbBoardInfo& board);
    void
    StartWhiteBoardAfterAnno();  ///< the user's own annotation has begun, without which there are no strokes
    void RecvWhiteBoardDrawDataNotify();
    void NotifyWbRenderMessage();

    // ---- The people ----
    void HandleAttendeeListUpdate();
    void CheckNeedReNoticeRecWhiteBoard(uint32_t userId);

    // ---- Watching somebody else's ----
    void StartRecvWb(uint32_t userId);
    void StopWatchWb();
    void NotifyWbShareInfo();  ///< reports it again

protected:
    /// A whiteboard of somebody whom the member lists have.
    virtual void HandleRecvWbResult(const WbNotifyInfo& info);
    virtual void StartMedia();
    void RecvWhiteBoardSuccess();
    void CallStartMedia(uint32_t width, uint32_t height) const;
    bool IsSelfKnown() const;

    StartParam m_startParam;
    std::optional<sorvik::nmx::WbBoardInfo> m_wbMediaCache;  // came before the user was in the member lists

private:
    void StartWbShareNotify(uint32_t errorCode, bool isAnnotating);
    void StartWhiteBoardSuccess();
    void HandleRecvWbShareNotify(const WbNotifyInfo& info);
    void StopWhiteBoardNotify(uint32_t shareUserId);
    void HandleWbNotifyCache();
    void HandleWbMediaCache();
    tagQvoWhiteBoardInfo BoardInfo() const;
    bool DescribeSharer(tagQvoWhiteBoardInfo& info) const;

    AuxSharePolicy& m_owner;
    uint64_t m_selfTimeStamp = 0;  // the engine's, by which it continues the user's whiteboard
    bool m_needReStart = false;    // waits until the share that runs has ended
    DataShareTimeOutManager m_timeOutManager;

    std::atomic<bool> m_isWbSharing{false};
    bool m_isWbSender = false;
    bool m_isWbMediaStarted = false;
    bool m_isWatchingWb = false;
    bool m_needReNotice = false;  // the sharer was not in the member lists
    uint32_t m_shareOwnerID = 0;
    uint64_t m_shareUserNo = 0;
    uint64_t m_shareTimeStamp = 0;
    uint32_t m_docId = 0;
    uint32_t m_pageId = 0;
    std::optional<WbNotifyInfo> m_wbNotifyCache;  // of somebody who is not in the member lists yet
};
