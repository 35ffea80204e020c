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

/// A participant's whiteboard over the auxiliary stream. There is one at a time. Logic thread only, except
/// IsWbSharing.
class AuxShareWbService {
public:
    explicit AuxShareWbService(AuxSharePolicy& owner);
    virtual ~AuxShareWbService() = default;

    bool IsWbSharing() const { return m_isWbSharing; }  ///< any thread
    bool AwaitsPage() const { return m_board && !m_board->isTold; }
    bool IsWatchingWb() const { return m_board && m_board->isWatched; }
    uint32_t ShareOwnerId() const { return m_board ? m_board->info.userId : 0; }
    EngineId SharerId() const { return m_board ? m_board->info.pid : EngineId(); }
    /// The same, and also finds a sharer that has just been listed. After a break this may be the user.
    uint32_t FindSharer() const;

    // ---- Events of the engine ----
    void HandleRecvWbShareNotify(const WbNotifyInfo& info);
    void StopWhiteBoardNotify(const WbNotifyInfo& info);
    void Leave();  ///< ends the whiteboard, because the conference ends
    void StartWhiteBoardMediaSuccess(const sorvik::nmx::WbBoardInfo& page);
    void RecvWhiteBoardDrawDataNotify();
    void NotifyWbRenderMessage();

    // ---- Changes in the list of participants ----
    void HandleAttendeeListUpdate();
    void CheckNeedReNoticeRecWhiteBoard(uint32_t userId);

    // ---- Watching. It goes on with the next whiteboard of the same participant ----
    void StartRecvWb(uint32_t userId);
    bool StopWatchWb();        ///< returns false if no participant was watched
    void NotifyWbShareInfo();  ///< reports the whiteboard to the application again

protected:
    /// Called when the list of participants has the sharer.
    virtual void HandleRecvWbResult(const WbNotifyInfo& info);

private:
    struct Board {
        WbNotifyInfo info;  ///< userId is 0 until the list of participants has the sharer
        bool isWatched = false;
        bool isTold = false;  ///< the application knows of the whiteboard and its page
    };

    void Welcome();
    void RecvWhiteBoardSuccess();
    tagQvoWhiteBoardInfo BoardInfo() const;

    AuxSharePolicy& m_owner;
    std::optional<Board> m_board;
    uint32_t m_watchedUserId = 0;
    Again m_watchAgain;
    std::atomic<bool> m_isWbSharing{false};          // whether m_board has a value, for other threads
    std::optional<sorvik::nmx::WbBoardInfo> m_page;  // the engine may report it before the whiteboard
};
