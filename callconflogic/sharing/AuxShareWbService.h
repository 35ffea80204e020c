#pragma once

#include <atomic>
#include <cstdint>
#include <optional>

#include "dataconf/ShareRecords.h"
#include "msgcenter/Again.h"
#include "nmx_sdk/aux_messages.h"
#include "qvo/capi/data_records.h"
#include "qvo/result_codes.h"

class AuxSharePolicy;

/// Somebody else's whiteboard over the auxiliary stream. There is one at a time. Logic thread only, but for
/// IsWbSharing.
class AuxShareWbService {
public:
    explicit AuxShareWbService(AuxSharePolicy& owner);
    virtual ~AuxShareWbService() = default;

    bool IsWbSharing() const { return m_isWbSharing; }  ///< any thread
    bool AwaitsPage() const { return m_board && !m_board->isTold; }
    bool IsWatchingWb() const { return m_board && m_board->isWatched; }
    uint32_t ShareOwnerId() const { return m_board ? m_board->info.userId : 0; }

    // ---- What the engine tells ----
    void HandleRecvWbShareNotify(const WbNotifyInfo& info);
    void StopWhiteBoardNotify(const WbNotifyInfo& info);
    void Leave();  ///< nothing is told of it any more
    void StartWhiteBoardMediaSuccess(const sorvik::nmx::WbBoardInfo& page);
    void RecvWhiteBoardDrawDataNotify();
    void NotifyWbRenderMessage();

    // ---- The people ----
    void HandleAttendeeListUpdate();
    void CheckNeedReNoticeRecWhiteBoard(uint32_t userId);

    // ---- Watching it. Who is watched is so again with the next one that she shares ----
    void StartRecvWb(uint32_t userId);
    bool StopWatchWb();        ///< false when nobody was watched
    void NotifyWbShareInfo();  ///< reports it again

protected:
    /// The sharer is in the member lists.
    virtual void HandleRecvWbResult(const WbNotifyInfo& info);

private:
    /// One whiteboard, until it ends.
    struct Board {
        WbNotifyInfo info;  ///< userId is 0 until the sharer is in the member lists
        bool isWatched = false;
        bool isTold = false;  ///< with the page that it shows
    };

    void Welcome();
    void RecvWhiteBoardSuccess();
    tagQvoWhiteBoardInfo BoardInfo() const;

    AuxSharePolicy& m_owner;
    std::optional<Board> m_board;
    uint32_t m_watchedUserId = 0;
    Again m_watchAgain;
    std::atomic<bool> m_isWbSharing{false};          // whether there is one
    std::optional<sorvik::nmx::WbBoardInfo> m_page;  // may come before its board
};
