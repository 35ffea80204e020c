/*
 * Follows one participant's whiteboard from the engine's start event to its end. The start event
 * fills m_board, the page event fills m_page, and the list of participants can supply the sharer's
 * user id; these may come in different orders. Each of them can lead to RecvWhiteBoardSuccess,
 * which tells the application once everything is known. Watching is separate: m_watchedUserId
 * outlives a whiteboard, so the next one of the same participant is picked up again. m_isWbSharing
 * has to change together with m_board.
 */
#include "sharing/AuxShareWbService.h"

#include "dataconf/DataLogicManager.h"
#include "dataconf/ShareFollower.h"
#include "msgcenter/MsgCenter.h"
#include "msgcenter/NoticeRecords.h"
#include "people/ParticipantUserHelper.h"
#include "people/People.h"
#include "qvo/notifications.h"
#include "sharing/AuxCall.h"
#include "sharing/AuxSharePolicy.h"
#include "sharing/WhoShares.h"
#include "telemetry/UtEventNotify.h"
#include "util/LogValues.h"

using namespace sorvik::nmx;

namespace {

constexpr int32_t kUtWhiteBoard = 2;  // the number of whiteboards in usage events

}  // namespace

// The repeat goes through the owner's StartWatchWb, not straight to StartRecvWb, so the engine's
// watch request is sent again too. The id is read when the repeat runs, so it is the participant
// watched by then.
AuxShareWbService::AuxShareWbService(AuxSharePolicy& owner)
    : m_owner(owner),
      m_watchAgain("AuxShareWbService::StartRecvWb", [this] { m_owner.StartWatchWb(m_watchedUserId); }) {}

// ---- Start and end ----

void AuxShareWbService::HandleRecvWbShareNotify(const WbNotifyInfo& info) {
    LOG_VALUES(Info, info.width, info.height, info.userId, info.timeStamp);
    if (m_board && m_board->info.pid == info.pid) return LOG(Info) << "told before";
    // The new whiteboard is in place before the end of the previous one is told, so code that runs
    // during that call finds the new one.
    const std::optional<Board> before = std::exchange(m_board, Board{info});
    // The engine may not report the end of the previous whiteboard.
    if (before) m_owner.TellShareEnded(before->info.userId);
    m_isWbSharing = true;
    if (m_owner.SelfUserId() == 0) m_board->info.userId = 0;  // it may be the user's own, from before a break
    if (m_board->info.userId == 0) {
        LOG(Error) << "userId is invalid. selfUserId: " << m_owner.SelfUserId();
    } else {
        Welcome();
    }
    DataLogicManager::GetInstance().SetIsRecordData(true);
}

/// Tells that the sharer shares, and opens the sharer's annotation layer, which has the strokes.
void AuxShareWbService::Welcome() {
    // A copy, because the calls below go through the owner and could change m_board.
    const WbNotifyInfo info = m_board->info;
    LOG(Info) << "recv wb share. userId: " << info.userId;
    // An audience member gets the whiteboard without this layer.
    if (!IsAudience()) m_owner.StartShareAnnotation(info.userId);
    DealShareState(info.userId, true, true);
    HandleRecvWbResult(info);
}

void AuxShareWbService::HandleRecvWbResult(const WbNotifyInfo& info) {
    RecvWhiteBoardSuccess();
    UtEventNotify::AddUtEventStartRecvAuxWbShare({.width = info.width,
                                                  .height = info.height,
                                                  .userId = info.userId,
                                                  .timeStamp = info.timeStamp,
                                                  .pid = info.pid},
                                                 kUtWhiteBoard);
}

/// The engine may leave out whose whiteboard has ended. Then it means the current one.
void AuxShareWbService::StopWhiteBoardNotify(const WbNotifyInfo& info) {
    // With board A current, a stop for pid B is ignored; a stop for A or with an empty pid ends
    // it.
    const bool isOtherBoard = m_board && !info.pid.empty() && info.pid != m_board->info.pid;
    if (!m_board || isOtherBoard) return LOG(Warn) << "not known: " << info.pid;
    const uint32_t sharer = m_board->info.userId;
    if (m_owner.IsLayerAwaited(sharer)) m_owner.StopShareAnnotation(sharer);
    const bool wasTold = m_board->isTold;
    const bool wasKnown = m_board->info.userId != 0;  // only then a usage event has reported its start
    m_board.reset();
    m_page.reset();
    m_isWbSharing = false;
    // The state is cleared first, so whatever asks during this call finds no whiteboard. That is
    // why the sharer and the two flags were saved above.
    m_owner.TellShareEnded(sharer);
    if (wasTold) MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_SHOW_WB, 0, 0);
    // The request does not name a whiteboard, so it is left out while the user's own is shown.
    if (!m_owner.IsOwnWhiteBoardShown()) CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_STOP_WB_MEDIA);
    if (!wasKnown) return;
    UtEventNotify::AddUtEventDataShare({.eventName = "ut_event_sdk_stop_recv_data_share",
                                        .isSuccess = true,
                                        .shareType = kUtWhiteBoard,
                                        .reasonDesc = "stop receive whiteboard",
                                        .captureType = -2});
}

void AuxShareWbService::Leave() {
    if (!m_board) return;
    // StopWhiteBoardNotify resets m_board, so it gets a copy instead of a reference into the
    // record being destroyed.
    const WbNotifyInfo info = m_board->info;
    StopWhiteBoardNotify(info);
}

// ---- Pages. The application is told when the page, the sharer and the user are known ----

void AuxShareWbService::StartWhiteBoardMediaSuccess(const WbBoardInfo& page) {
    LOG_VALUES(Info, m_owner.SelfUserId(), page.docId, page.pageId, IsWbSharing());
    // A repeat of page 2 of document 1 is dropped after the application was told of it, but goes
    // on if the whiteboard is still waiting for its page.
    const bool isSamePage = m_page && m_page->docId == page.docId && m_page->pageId == page.pageId;
    if (isSamePage && !AwaitsPage()) {
        return LOG(Error) << "already in wb share.";
    }
    m_page = page;
    if (m_board) m_board->isTold = false;
    RecvWhiteBoardSuccess();
}

void AuxShareWbService::RecvWhiteBoardSuccess() {
    if (!m_board || !m_page || m_board->isTold || m_owner.SelfUserId() == 0 || m_board->info.userId == 0)
        return;
    const tagQvoWhiteBoardInfo info = BoardInfo();
    // isTold stays false here, so a later change in the list of participants tries again.
    if (info.shareUserId == 0) return LOG(Error) << "get participant info failed";
    m_board->isTold = true;
    LOG(Info) << "recv wb share. shareOwnerID: " << info.shareUserId;
    ShareFollower::Get().HandleDataConfModeSwith(true);
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_SHOW_WB>(1, 0, &info);
    // Resumes watching when the participant who is already watched starts another whiteboard,
    // whose isWatched begins as false.
    if (!m_board->isWatched && info.shareUserId == m_watchedUserId) StartRecvWb(m_watchedUserId);
}

uint32_t AuxShareWbService::FindSharer() const {
    if (!m_board || m_board->info.userId != 0) return ShareOwnerId();
    return ParticipantUserHelper::GetInstance().GetUserIdByRtcUserId(m_board->info.pid);
}

void AuxShareWbService::HandleAttendeeListUpdate() {
    if (!m_board) return;
    if (m_board->info.userId != 0) return RecvWhiteBoardSuccess();
    const uint32_t userId = FindSharer();
    LOG(Info) << "pid: " << m_board->info.pid << ", userId: " << userId;
    if (userId == 0) return;
    m_board->info.userId = userId;
    if (userId != m_owner.SelfUserId()) return Welcome();
    const WbNotifyInfo own = m_board->info;  // the user started it before the first list of participants
    m_board.reset();
    m_isWbSharing = false;
    m_owner.HandleOwnWhiteBoard(own);
}

void AuxShareWbService::CheckNeedReNoticeRecWhiteBoard(uint32_t userId) {
    if (userId == ShareOwnerId()) RecvWhiteBoardSuccess();
}

void AuxShareWbService::NotifyWbShareInfo() {
    if (!m_board || !m_board->isTold) return;  // it will be reported when the sharer is known
    const tagQvoWhiteBoardInfo info = BoardInfo();
    MsgCenter::NotifyUI<UIMSG_NOTIFY_DATACONF_SHOW_WB>(1, 0, &info);
}

/// Leaves out the sharer if that participant is not in the lists.
tagQvoWhiteBoardInfo AuxShareWbService::BoardInfo() const {
    tagQvoWhiteBoardInfo info{};
    info.selfUserId = m_owner.SelfUserId();
    if (m_page) COPY_FIELDS(info, *m_page, docId, pageId);
    if (!m_board) return info;
    const WbNotifyInfo& board = m_board->info;
    info.timeStamp = board.timeStamp;
    tagQvoMemberInfo member{};
    if (!GetMemberOrAudienceInfo(board.userId, &member)) return info;
    CopyText(info.number, member.participantId);  // applications identify the sharer by this id
    CopyText(info.name, member.name);
    info.shareUserId = board.userId;
    info.shareUserNo = board.userNo;
    info.clientDeviceType = ShareDeviceType(member.clientDeviceType);
    return info;
}

// ---- Watching ----

void AuxShareWbService::StartRecvWb(uint32_t userId) {
    // Stored before the check, so a request that comes before that participant's whiteboard is not
    // lost: RecvWhiteBoardSuccess takes it up later.
    m_watchedUserId = userId;
    if (!m_board || userId != m_board->info.userId) {
        return LOG(Error) << "user id is not correct, userId=" << userId
                          << ", m_shareOwnerID=" << ShareOwnerId();
    }
    NotifyWbRenderMessage();
    if (m_board->isWatched) return;
    const auto result = static_cast<tagSDKERR>(CallAuxNativeSdkFunc(AUX_NATIVE_SDK_FUNC_RECV_WB));
    // The whiteboard counts as watched only if the engine accepted the request. After a failure
    // isWatched stays false, so a repeat gets past the check above.
    m_board->isWatched = m_watchAgain.After(result) == SDKERR_SUCCESS;
}
bool AuxShareWbService::StopWatchWb() {
    if (std::exchange(m_watchedUserId, 0) == 0) return false;
    LOG(Info) << "stop recv wb";
    m_watchAgain.Stop();
    if (m_board) m_board->isWatched = false;
    return true;
}

void AuxShareWbService::RecvWhiteBoardDrawDataNotify() {
    if (!m_owner.IsOwnWhiteBoardShown() && !IsWatchingWb()) return LOG(Info) << "not sending or watching";
    NotifyWbRenderMessage();
}
void AuxShareWbService::NotifyWbRenderMessage() {
    MsgCenter::NotifyUI(UIMSG_NOTIFY_DATACONF_RECV_WBDATA);
}
